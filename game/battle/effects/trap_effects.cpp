// Effects on skills that wait: avoiding takes them out of play, repairing brings fired and avoided traps back.
#include <algorithm>
#include <string_view>

#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_filter.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/desire_service.h"
#include "game/battle/states/dragon_blood.h"
#include "game/battle/states/horoscope_service.h"
#include "game/battle/states/protection_counter_model.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/states/souls.h"
#include "game/battle/states/stellar_stream_service.h"
#include "game/battle/states/trap_combo_status.h"

namespace game {
namespace {

// Compares pointers, so two skill objects with equal ids still count as different.
bool Contains(const SkillList& skills, const SkillPtr& skill) {
  return std::ranges::find(skills, skill) != skills.end();
}

// A part of a composite, of a stellar stream or of a horoscope group. Avoid offers such parts to
// its picker only when the filter aims at a family.
bool IsChild(const Skill& skill) {
  return skill.IsCompositeChild() || IsStellarStreamChild(*skill.SkillDef()) ||
         IsHoroscopeGroupChild(*skill.SkillDef());
}

// Children that an avoidance of their family cannot pick by themselves: they go with the skill that it picks.
bool GoesWithParent(const Skill& child, const SkillFilter& filter) {
  const std::string& parent = child.ParentSkillId();
  if (filter.IsAnyDragonScale() || filter.IsTargetSkillType(SkillType::DRAGON_SCALE_BUFF) ||
      filter.IsTargetSkillType(SkillType::DRAGON_SCALE_CURSE_BUFF) ||
      filter.IsTargetSkillType(SkillType::CURSE_SCALE_BUFF)) {
    // The parent's id tells the family. A child whose own type is the scale itself is not held
    // back by that half of the test and can become a target of its own.
    return (child.Type() != SkillType::DRAGON_SCALE && parent.find("DSCL") != std::string::npos) ||
           (child.Type() != SkillType::CURSE_SCALE && parent.find("CSCL") != std::string::npos);
  }
  // Invoke asks this only when AvoidsFamily holds, so with the scale filters handled above, what
  // remains is the filter for fire wall coercion.
  return child.Type() != SkillType::FIRE_WALL && parent.starts_with("FWCOER_");
}

// Has to name the same scale filters as GoesWithParent. One that is missing here would never reach
// that test, and its children would be dropped like those of an ordinary avoidance. A combo filter
// is never a family filter, whatever else it names.
bool AvoidsFamily(const SkillFilter& filter) {
  return !filter.IsCombo() && (filter.IsAnyDragonScale() || filter.IsTargetSkillType(SkillType::DRAGON_SCALE_BUFF) ||
                               filter.IsTargetSkillType(SkillType::DRAGON_SCALE_CURSE_BUFF) ||
                               filter.IsTargetSkillType(SkillType::CURSE_SCALE_BUFF) ||
                               filter.IsTargetSkillType(SkillType::FIRE_WALL_COERCION));
}

// Whether an escape or a scapegoat has just brought the skill's piece where it stands.
bool HasMoved(const Skill& skill, const ModelVisitor& mVisitor) {
  // A swap without a location matches no skill.
  const auto standsAt = [&](const std::optional<Location>& location) {
    return location && mVisitor.IsLocationAt(*location, skill);
  };
  return std::ranges::any_of(mVisitor.SwapList_ESC, standsAt, &SwapInfo::targetLocation) ||
         std::ranges::any_of(mVisitor.SwapList_SG, standsAt, &SwapInfo::swapSkillLocation);
}

// Sorts the skills into targets, which the picker may choose from, and followers, which only come
// along with a chosen card. The picks are then widened by chakra siblings and followers before
// each is avoided.
class Avoid final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::AVOID; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    const auto* picker = dynamic_cast<const FetchSkills*>(&method);
    // A method that cannot pick skills by a filter makes the whole effect do nothing.
    if (!picker) return;
    const SkillFilter& filter = picker->SkillFilter();

    SkillList all = stateMachine.AllSkills;
    // Works on a copy, so the state machine keeps its desire children. They are gone for the rest
    // of this call: they can be neither target nor follower, nor a watcher that AvoidOne looks
    // for.
    std::erase_if(all, [](const SkillPtr& other) { return IsDesireChild(*other->SkillDef()); });

    const bool avoidsFamily = AvoidsFamily(filter);
    SkillList targets, followers;
    for (const SkillPtr& candidate : all) {
      const bool isChild = IsChild(*candidate);
      if (avoidsFamily && isChild && GoesWithParent(*candidate, filter)) {
        // Kept from the picker, so that a follower does not use up a pick. Other children are
        // possible targets under a family filter and are dropped under any other.
        followers.push_back(candidate);
      } else if ((avoidsFamily || !isChild) && CanBeAvoided(*candidate, filter, mVisitor) &&
                 !Contains(targets, candidate)) {
        targets.push_back(candidate);
      }
    }

    SkillList picked = picker->Skills(mVisitor, *skill, targets);
    // Siblings come before followers, because followers are matched against the cards of
    // everything picked so far, siblings included.
    AddChakraSiblings(picked, targets);
    AddFollowers(picked, followers);
    for (const SkillPtr& target : picked) AvoidOne(*skill, target, all, mVisitor);
  }

 private:
  static bool CanBeAvoided(const Skill& candidate, const SkillFilter& filter, const ModelVisitor& mVisitor) {
    // A piece that has just moved escapes every avoidance except one that aims at traps.
    if (!filter.IsTrap() && HasMoved(candidate, mVisitor)) return false;
    // A combo filter takes any skill that gets this far. Other filters pass over dragon blood and
    // skills that have a soul damage type.
    return filter.IsCombo() ||
           (ToSoulDamageType(&candidate) == DamageElement{} && !IsDragonBlood(*candidate.SkillDef()));
  }

  // The chakras of one skill are avoided together.
  static void AddChakraSiblings(SkillList& picked, const SkillList& targets) {
    if (std::ranges::none_of(picked, [](const SkillPtr& skill) { return IsChakra(*skill); })) return;
    // Siblings are judged by the picker's own choice, not by those added in the loop. Since
    // targets holds no skill twice, checking against this copy is enough to keep duplicates out.
    const SkillList first = picked;
    for (const SkillPtr& target : targets) {
      const bool isSibling =
          std::ranges::any_of(first, [&](const SkillPtr& skill) { return skill->UqId() == target->UqId(); });
      // Clock watchers are not added as siblings; AvoidOne kills them together with their life
      // time clock.
      if (isSibling && IsChakra(*target) && !SkillUtils::IsClockWatcher(*target->SkillDef()) &&
          !Contains(first, target)) {
        picked.push_back(target);
      }
    }
  }

  static void AddFollowers(SkillList& picked, const SkillList& followers) {
    std::vector<std::string> pickedCards;
    for (const SkillPtr& skill : picked) {
      // The parts of a composite differ in the postfix of their uqid. Without it they compare
      // equal, which ties a follower to its card.
      pickedCards.push_back(SkillUtils::TrimCompositeSkillUqIDPostfix(skill->UqId()));
    }
    for (const SkillPtr& follower : followers) {
      const std::string card = SkillUtils::TrimCompositeSkillUqIDPostfix(follower->UqId());
      if (std::ranges::find(pickedCards, card) != pickedCards.end()) picked.push_back(follower);
    }
  }

  // Avoids one skill and tidies up what hangs on it: the watchers of a life time clock and the
  // heat of a fire wall, both found by the uqid. A trap is recorded together with its avoider, any
  // other skill only in the list of avoided invoked skills.
  static void AvoidOne(const Skill& avoider, const SkillPtr& target, const SkillList& all, ModelVisitor& mVisitor) {
    mVisitor.Avoid(*target);
    if (SkillUtils::IsLifeTimeClockSkill(*target->SkillDef())) {
      for (const SkillPtr& watcher : all) {
        if (SkillUtils::IsClockWatcher(*watcher->SkillDef()) && watcher->UqId() == target->UqId()) {
          mVisitor.Kill(*watcher);
        }
      }
    }
    if (target->Type() == SkillType::FIRE_WALL || target->Type() == SkillType::FIRE_WALL_COERCION) {
      mVisitor.Board.RemoveHeat(target->UqId());
    }
    if (target->IsTrap()) {
      mVisitor.TrapComboStatusManager.AvoidTrap(*target);
      mVisitor.AddAvoidedTrap(avoider, target);
    } else {
      mVisitor.InvokedAvoidSkills.push_back(target);
    }
  }
};

// Brings back every trap that shares a uqid with a picked skill, even if only one of them was
// picked, but reports one result for each uqid.
class RepairTrap final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::REPAIRTRAP; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    // A copy of both lists: Repair erases from DeadTraps and appends to AllSkills, which would
    // upset a loop over the originals.
    SkillList targets = stateMachine.AllSkills;
    targets.insert(targets.end(), stateMachine.DeadTraps.begin(), stateMachine.DeadTraps.end());
    const SkillList picked = method.Skills(mVisitor, *skill, targets);

    SkillList repaired;  // one for each uqid
    for (const SkillPtr& trap : targets) {
      const auto hasItsUqId = [&](const SkillPtr& other) { return other->UqId() == trap->UqId(); };
      if (!trap->IsTrap() || std::ranges::none_of(picked, hasItsUqId)) continue;
      const SkillPtr result = Repair(trap, mVisitor, stateMachine);
      // The trap has been repaired by now in any case; this only decides whether it is reported
      // too.
      if (std::ranges::none_of(repaired, hasItsUqId)) repaired.push_back(result);
    }
    mVisitor.AddRepairedTraps(*skill, repaired);
  }

 private:
  static SkillPtr Repair(const SkillPtr& trap, ModelVisitor& mVisitor, TurnStateMachine& stateMachine) {
    // Asked before the repair and applied again after it, so that a frozen trap comes back frozen.
    const bool isFrozen = mVisitor.SkillLocationRegistry.IsFrozen(*trap->SkillDef());
    mVisitor.Repair(*trap);
    if (isFrozen) mVisitor.Ice(*trap);
    mVisitor.TrapComboStatusManager.RepairTrap(*trap);
    std::erase(stateMachine.DeadTraps, trap);
    stateMachine.AllSkills.push_back(trap);
    stateMachine.CreateLifeTimeWatcherIfNeed(*trap, mVisitor, mVisitor.TurnRegion);

    if (IsMultipleAntiDamageInterest(*trap)) {
      // Has to come before the parts are fetched, since it registers them. At least one child must
      // exist, as the first one stands for the trap in the report.
      stateMachine.RegisterMultipleInterest(trap, mVisitor);
      const MultipleAntiDamageSkillInfo* parts = mVisitor.AntiDamageSkillService.GetMultipleInterest(*trap);
      if (isFrozen) {
        for (const SkillPtr& child : parts->Children) mVisitor.Ice(*child);
      }
      return parts->Children.front();
    }
    const auto trigger = SkillUtils::IsPieceFlippedTrigger(*trap->SkillDef()) ? AntiDamageTriggerType::Piece
                                                                              : AntiDamageTriggerType::Whole;
    // A trap with a single interest is put on the list of each step at which it can fire. The
    // trigger, a flipped piece or the whole, helps to decide which steps these are.
    for (Step step : ToChildInvokingTimings(*trap, ToAntiDamageInterest(*trap), trigger)) {
      stateMachine.RegisterInvokingSkill(step, trap);
    }
    return trap;
  }
};

}  // namespace

std::span<const EffectClass> TrapEffects() {
  // Static, because the returned span only points at the rows and is read after the function has
  // ended.
  static constexpr EffectClass Rows[] = {EffectNamed<Avoid>("Avoid"), EffectNamed<RepairTrap>("RepairTrap")};
  return Rows;
}

}  // namespace game
