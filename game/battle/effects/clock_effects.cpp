// Effects of clocks: they count down, and let a skill end, fire or turn its card into another one; others turn them
// forward and back. Also the order skill.
#include <algorithm>
#include <stdexcept>

#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/clock_skill_watcher_registry.h"
#include "game/battle/states/protection_counter_model.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/states/stellar_stream_service.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

using SkillParamParser::Parse;

// Fires at each count-down of its watcher.
class Clock : public SkillEffect {
 public:
  // The type decides which ending Invoke uses: CLOCKBOMB fires the original skill, LIFETIME ends
  // the watched one.
  explicit Clock(ClockType type) : type_(type) {}

  SkillType Type() const override { return SkillType::CLOCK; }

  // The count is read back after the decrement, so the very call that brings it to 0 already acts;
  // as long as it is above 0, the call does nothing more.
  void Invoke(const SkillPtr& watcher, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    ClockSkillWatcherRegistry& clocks = mVisitor.ClockSkillWatcherRegistry;
    clocks.DecrementDuration(*watcher->SkillDef());
    const int count = clocks.GetDuration(*watcher->SkillDef());
    // A bomb goes off at exactly 0, so a count that is already below 0 doesn't fire it. A life
    // time also ends below 0.
    if (type_ == ClockType::CLOCKBOMB && count == 0) ClockBombCountDownZero(watcher, mVisitor, stateMachine);
    if (type_ == ClockType::LIFETIME && count <= 0) LifeTimeCountDownZero(watcher, mVisitor, stateMachine);
  }

 protected:
  // The skill that was watched ends, with all that it was parted into.
  virtual void LifeTimeCountDownZero(const SkillPtr& watcher, ModelVisitor& mVisitor,
                                     TurnStateMachine& stateMachine) const {
    // Walks a copy of the list, so the loop holds even if ending a skill changes AllSkills.
    for (const SkillPtr& skill : SkillList(stateMachine.AllSkills)) {
      // The watched skill shares the watcher's UqId and primary flag. The test for the
      // definition's class keeps other skills with the same UqId alive.
      const bool isWatched = dynamic_cast<const LifeTimeClockDef*>(skill->SkillDef().get()) &&
                             skill->UqId() == watcher->UqId() && skill->IsPrimary() == watcher->IsPrimary();
      if (!isWatched) continue;
      End(skill, mVisitor);
      // If the skill is one part of a multiple interest, the origin it was parted from is killed
      // with it.
      if (const auto* parted = mVisitor.AntiDamageSkillService.GetMultipleInterestFromChild(*skill)) {
        mVisitor.Kill(*parted->Origin);
      }
      if (!IsStellarStream(*skill->SkillDef())) continue;
      for (const SkillPtr& child : stateMachine.AllSkills) {
        // Children of a stream are found by their UqId, which contains that of the stream: for a
        // stream "c7", a child "c7_1" would match. They end in the same way as the stream itself.
        const bool isItsChild =
            IsStellarStreamChild(*child->SkillDef()) && child->UqId().find(skill->UqId()) != std::string::npos;
        if (isItsChild) End(child, mVisitor);
      }
    }
    // The watcher is killed even if no watched skill was found, so a clock that has run out
    // doesn't go on counting.
    mVisitor.Kill(*watcher);
  }

 private:
  // Ending takes two steps: the skill is killed, and the anti-damage service is told to remove it
  // later.
  static void End(const SkillPtr& skill, ModelVisitor& mVisitor) {
    mVisitor.Kill(*skill);
    mVisitor.AntiDamageSkillService.RegisterAsLazyRemoving(skill);
  }

  // The bomb goes off in the next draw.
  static void ClockBombCountDownZero(const SkillPtr& watcher, ModelVisitor& mVisitor, TurnStateMachine& stateMachine) {
    // The cast is to a reference, so a watcher whose definition is no AbstractSkillDef throws
    // std::bad_cast instead of being passed over.
    const auto& definition = dynamic_cast<const AbstractSkillDef&>(*watcher->SkillDef());
    // The bomb is a new skill made from the definition that the watcher stood in for. It has to go
    // both into the queue of its step, to be fired, and into AllSkills, to be found by others. The
    // watcher is killed afterwards, as its work is done.
    const SkillPtr bomb = SkillFactory::Create(definition.OriginDef, mVisitor);
    stateMachine.GetSkills(Step::S2L).push_back(bomb);
    stateMachine.AllSkills.push_back(bomb);
    mVisitor.Kill(*watcher);
  }

  ClockType type_;
};

// When its time is over, the piece becomes another card.
class Metamorphosis final : public Clock {
 public:
  using Clock::Clock;

  SkillType Type() const override { return SkillType::METAMORPHOSIS; }

 private:
  // Replaces the ending of Clock completely. Here all skills with the watcher's UqId are killed,
  // whatever their definition, because the whole card goes and not just one skill.
  void LifeTimeCountDownZero(const SkillPtr& watcher, ModelVisitor& mVisitor,
                             TurnStateMachine& stateMachine) const override {
    mVisitor.Kill(*watcher);
    SkillPtr metamorphosing;
    for (const SkillPtr& skill : stateMachine.AllSkills) {
      if (skill->UqId() != watcher->UqId()) continue;
      mVisitor.Kill(*skill);
      // The first primary skill is kept as the source of the change. It is killed like the rest,
      // but the pointer keeps the object usable below.
      if (!metamorphosing && skill->IsPrimary()) metamorphosing = skill;
    }
    // Takes the watcher out of the S10B queue, so the queue holds no further call for it.
    std::erase(stateMachine.GetSkills(Step::S10B), watcher);

    const std::optional<Location> location = mVisitor.GetSkillLocation(*watcher);
    // Without a location or a primary skill no new card appears, but the skills killed above stay
    // killed.
    if (!location || !metamorphosing) return;
    // The old registration of the location is dropped before the registry is asked to make the new
    // card on that cell.
    mVisitor.SkillLocationRegistry.UnRegister(*location);
    const std::optional<GenerativeInfo> info = mVisitor.Registries.MetamorphosisRegistry.Metamorphosis(
        metamorphosing, mVisitor.Board.GetCellByLocation(*location), mVisitor, &stateMachine);
    // Only a change that produced a card, and only outside the player's turn, is noted for the
    // KPI.
    if (info && !mVisitor.IsPlayersTurn()) mVisitor.AddGenerativeForKPI(*info, mVisitor.TurnCount);
  }
};

// Haste and delay: turns clock bombs.
class ChangeClockCount final : public SkillEffect {
 public:
  // The two numbers have opposite priorities. For "turn" the level's value goes before the
  // skill's: 2 in the level and 3 in the skill give 2. For the amount the skill's piece_long2 goes
  // first, then the level's, then the level's absl. With none of them the amount is 1 and the
  // turns are 0.
  explicit ChangeClockCount(const JsonNode& param) {
    const JsonNode& level = param["param"];
    const JsonNode& skill = param["var"];
    turnCount_ = WholeNumber(level["turn"] != nullptr ? level["turn"] : skill["turn"], 0);
    const JsonNode& amount = skill["piece_long2"] != nullptr   ? skill["piece_long2"]
                             : level["piece_long2"] != nullptr ? level["piece_long2"]
                                                               : level["absl"];
    amount_ = WholeNumber(amount, 1);
  }

  SkillType Type() const override { return SkillType::HASTE; }
  EffectParameters Parameters() const override { return {.Turns = turnCount_}; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    const auto* picker = dynamic_cast<const FetchSkills*>(&method);
    if (!picker) return;
    ClockSkillWatcherRegistry& clocks = mVisitor.ClockSkillWatcherRegistry;

    SkillList bombs = picker->Skills(mVisitor, *skill, stateMachine.AllSkills, -1);
    // Clocks that can't be turned are dropped before the list is cut, so they take up no places.
    // With an amount of 2 and five fitting bombs, the first two in the picker's order are turned.
    std::erase_if(bombs, [&](const SkillPtr& bomb) { return !CanTurn(*skill, *bomb, clocks); });
    // -1 leaves the list whole. Other negative amounts count as 0 and turn nothing; without the
    // max, the cast to an unsigned type would make them huge.
    if (amount_ != -1 && bombs.size() > static_cast<std::size_t>(std::max(amount_, 0))) {
      bombs.resize(std::max(amount_, 0));
    }
    for (const SkillPtr& bomb : bombs) {
      const int before = clocks.GetDuration(*bomb->SkillDef());
      // One class serves both directions, and the type of the skill decides. With 2 turns and a
      // duration of 5, haste asks for 3 and any other type for 7.
      clocks.AddDuration(*bomb->SkillDef(), skill->Type() == SkillType::HASTE ? -turnCount_ : turnCount_);
      // The count is read back rather than calculated, so the reported change is what the registry
      // really holds.
      const int after = clocks.GetDuration(*bomb->SkillDef());
      mVisitor.ModifyClockCount(*skill, ChangedClock(*bomb, before, after, SkillUtils::GetHasteDelayPriority(*skill),
                                                     mVisitor.GetSkillLocation(*bomb)));
    }
  }

 private:
  // The fallback is only for a missing node. Text that is no number gives 0, and fractions are
  // cut: "2.7" gives 2. An unreadable amount therefore turns no bomb at all, while a missing one
  // turns one.
  static int WholeNumber(const JsonNode& node, int fallback) {
    return node == nullptr ? fallback : static_cast<int>(TryReadNumber<double>(node.Value()).value_or(0));
  }

  // Only watchers of clock bombs can be turned, not life time clocks. The direction is read from
  // the skill's Id here, while Invoke takes it from the type. A bomb at the limit of its direction
  // is left out, and an Id with neither code turns nothing.
  static bool CanTurn(const Skill& skill, const Skill& bomb, const ClockSkillWatcherRegistry& clocks) {
    if (!dynamic_cast<const ClockBombWatcherDef*>(bomb.SkillDef().get())) return false;
    const int count = clocks.GetDuration(*bomb.SkillDef());
    const auto isNamed = [&](std::string_view code) { return skill.Id().find(code) != std::string::npos; };
    return (isNamed("HST") && count > ClockSkillWatcherRegistry::MIN_DURATION) ||
           (isNamed("DLY") && count < ClockSkillWatcherRegistry::MAX_DURATION);
  }

  int turnCount_;
  int amount_;  // -1: all
};

// Gives the side orders that suit the tribe of the skill's card.
class Order final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::ORDER; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    // Deck_self is the deck of the side whose turn it is, so the skill's region has to be compared
    // with TurnRegion to find the deck that holds its card.
    const BattleDeck& deck = skill->Region() == mVisitor.TurnRegion ? *mVisitor.Deck_self : *mVisitor.Deck_opponent;
    const BattleCardPtr card = deck.GetCardByUqId(skill->UqId());
    // The tribe comes from the card, so a skill whose card isn't in the deck can't give orders and
    // throws.
    if (!card) throw std::logic_error("no card " + skill->UqId() + " gives orders");
    mVisitor.Registries.OrderRegistry(mVisitor.TurnRegion).RegisterSkill(*skill, card->Tribe, mVisitor, stateMachine);
  }
};

}  // namespace

// The definition's flag picks the class and the clock type is passed on to either. Metamorphosis
// only replaces the life time ending, so with CLOCKBOMB it would go off like a plain clock.
SkillEffectPtr SkillEffectRegistry::CreateClock(const ISkillDef& definition, ClockType type) {
  if (definition.IsMetamorphosis) {
    return SkillEffectMaker::Named("Metamorphosis", std::make_shared<Metamorphosis>(type));
  }
  return std::make_shared<Clock>(type);
}

std::span<const EffectClass> ClockEffects() {
  // Clock and Metamorphosis have no row, since they need a ClockType and are made by CreateClock.
  static constexpr EffectClass Rows[] = {
      EffectNamed<ChangeClockCount>("ChangeClockCount"),
      EffectNamed<Order>("Order"),
  };
  return Rows;
}

}  // namespace game
