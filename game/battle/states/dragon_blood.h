// Dragon blood: a gauge for each side, which some skills fill and others use up. What is missing hurts their own side.
//
// Lives as long as the battle; copies and snapshots keep all of it.
#pragma once

#include <vector>

#include "engine/base/copy_on_write.h"
#include "engine/base/enum_names.h"
#include "game/battle/fwd.h"
#include "game/battle/states/by_side.h"

namespace game {

// A consumption that grows with a number of pieces, or a fixed one.
NAMED_ENUM(DBConsumeType, WHISPER, FIXED);

class DragonBloodRegistry {
 public:
  static constexpr int MaxBlood = 999;

  void CheckLeader(const BattleCardPtr& leader);  // only some leaders let their side gain blood

  // The settlement of a turn.
  void Process(RoutingVisitor& routing, ModelVisitor& mVisitor, TurnStateMachine& machine);

  int Current() const { return current_; }
  int Last() const { return last_; }  // before the last settlement
  int Gain() const { return gain_; }  // in the last settlement, like the next two
  int Consume() const { return consume_; }
  int Damage() const { return damage_; }
  bool HasDrgonBloodExpansion() const { return hasExpansion_; }
  bool Processed() const { return processed_; }

  // What each skill gained (above 0) or consumed (below 0) in the last settlement, and its damage.
  struct RegisteredBlood {
    SkillPtr Skill;
    int Value = 0;
    int Damage = 0;

    void Describe(Members& m);
  };
  const std::vector<RegisteredBlood>& RegisteredValue() const { return *registered_; }

  void Describe(Members& m);

 private:
  void RegisterGain(const SkillPtr& skill);
  void RegisterConsume(const SkillPtr& skill, ModelVisitor& mVisitor);

  int current_ = 0;
  int gain_ = 0;
  int consume_ = 0;
  int damage_ = 0;
  int last_ = 0;
  bool hasExpansion_ = false;
  bool processed_ = false;
  CopyOnWrite<SkillList> keepSkills_;  // settle in every turn
  CopyOnWrite<std::vector<RegisteredBlood>> registered_;
};

class DragonBloodRegistryFacade : public BySide<DragonBloodRegistry> {
 public:
  void Initialize(const BattleDeck& player, const BattleDeck& opponent);
};

bool IsDragonBlood(const ISkillDef& definition);
bool IsDragonBloodExpansion(const ISkillDef& definition);

}  // namespace game
