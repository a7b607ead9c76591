/*
 * Collects bounce skills in queues and fires them from there, with a check on the room in the hand
 * before one is queued. FindAndSet puts a skill into one of two queues of the RoutingVisitor, the
 * own one for combos and the opponent's for countdowns, and Invoke then works through that queue.
 * Both pass over other bounce types. Flips do not use the queues here: they are only checked
 * against the free slots of the moment.
 */
#include "game/battle/states/bounce_service.h"

#include <algorithm>

#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/skill_location_registry.h"

namespace game::BounceService {

static bool IsBounce(const Skill& skill, BounceType type) {
  return skill.Type() == SkillType::BOUNCE && skill.Effect()->BounceType() == type;
}

// Compares UqIds without their composite postfix, so that a skill generated by a composite one
// still finds the bounce skill that belongs with it. Gives null when no primary bounce skill of
// this type that lives by a clock matches.
static SkillPtr FindBounceSkill(BounceType type, const Skill& skill, const TurnStateMachine& machine) {
  const auto found = std::ranges::find_if(machine.AllSkills, [&](const SkillPtr& other) {
    return other->IsPrimary() && IsBounce(*other, type) && SkillUtils::IsLifeTimeClockSkill(*other) &&
           SkillUtils::TrimCompositeSkillUqIDPostfix(other->UqId()) ==
               SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId());
  });
  return found == machine.AllSkills.end() ? nullptr : *found;
}

void FindAndSet(BounceType type, const Skill& skill, RoutingVisitor& routing) {
  if (type != BounceType::Combo && type != BounceType::CountDown) return;
  const bool isCombo = type == BounceType::Combo;
  ModelVisitor& mVisitor = routing.MVisitor;
  const BattleDeck& deck = isCombo ? *mVisitor.Deck_self : *mVisitor.Deck_opponent;
  const int inHand = static_cast<int>(deck.BackStage.AllEntries().size()) - isCombo;  // the placed card will leave
  if (inHand >= BackStage::ENTRY_SIZE) return;
  const SkillPtr bounce = FindBounceSkill(type, skill, routing.StateMachine);
  if (!bounce) return;

  // When the hand would be full, the piece that was queued first stays on the board.
  SkillList& queue = isCombo ? routing.Invoked_BounceSkills_Self : routing.Invoked_BounceSkills_Opponent;
  auto isQueued = [&](const SkillPtr& other) { return isCombo || IsBounce(*other, type); };
  // The check above left at least one free place, so this can hold only with something queued. If
  // ENTRY_SIZE were 5, with 4 in hand and 1 queued, 4 + 1 >= 5 drops the queued one and the new
  // one takes its place.
  if (inHand + std::ranges::count_if(queue, isQueued) >= BackStage::ENTRY_SIZE) {
    const auto first = std::ranges::find_if(queue, isQueued);
    if (first != queue.end()) {
      // Held here because the erase makes `first` invalid.
      const SkillPtr dropped = *first;
      queue.erase(first);
      if (!isCombo) {
        mVisitor.Kill(*dropped);
        const SkillList& watchers = routing.StateMachine.GetSkills(Step::S10B);
        const auto watcher = std::ranges::find(watchers, dropped->UqId(), &Skill::UqId);
        if (watcher != watchers.end()) mVisitor.Kill(**watcher);
      }
    }
  }
  queue.push_back(bounce);
}

void Invoke(BounceType type, RoutingVisitor& routing) {
  if (type != BounceType::Combo && type != BounceType::CountDown) return;
  ModelVisitor& mVisitor = routing.MVisitor;
  // A copy, so that a skill which changes the queue while it fires cannot disturb the loop.
  const SkillList queue =
      type == BounceType::Combo ? routing.Invoked_BounceSkills_Self : routing.Invoked_BounceSkills_Opponent;
  for (const SkillPtr& skill : queue) {
    if (!IsBounce(*skill, type)) continue;
    skill->Invoke(mVisitor, routing.StateMachine);
    mVisitor.Kill(*skill);
    // A card that is back in the hand fires nothing more.
    std::erase_if(routing.StateMachine.GetSkills(Step::S10B), [&](const SkillPtr& other) {
      if (!SkillUtils::NearlyEquals(*other, *skill)) return false;
      mVisitor.Kill(*other);
      mVisitor.SkillLocationRegistry.UnRegister(*other);
      return true;
    });
  }
}

bool IsInvokableFlipBounce(const ModelVisitor& mVisitor, const Skill& skill) {
  return IsBounce(skill, BounceType::Flip) && mVisitor.Deck_opponent->BackStage.HasEmptySlots();
}

}  // namespace game::BounceService
