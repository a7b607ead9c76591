// The mana of both sides, and what each skill has consumed in this turn.
//
// The mana lives as long as the battle; copies and snapshots keep it. What was consumed counts from one draw to the
// next: a copy for trial placements starts without it, a full copy and snapshots keep it.
#pragma once

#include <string>
#include <vector>

#include "engine/base/copy_on_write.h"
#include "game/battle/fwd.h"
#include "game/battle/skills/skill_words.h"
#include "game/battle/states/by_side.h"

namespace game {

struct Mana {
  ManaColor Color = ManaColor::None;
  SkillPtr Owner;  // who made it

  void Describe(Members& m);
};

class ManaRegistry {
 public:
  void Resister(Region side, const Mana& mana, int count);  // of both colours: so many of each
  void UnResister(Region side, ManaColor color, int amount);

  // None counts as Both; of the side BOTH all mana counts, whatever its colour.
  int Count(Region side, ManaColor color) const;
  int CountAtTurnStart(Region side, ManaColor color) const;
  void InitializeTurnStartManaInfo() { turnStart_ = mana_; }  // a draw ends

  void Describe(Members& m);

 private:
  using Tokens = CopyOnWrite<std::vector<Mana>>;  // the oldest first

  static int Count(const BySide<Tokens>& mana, Region side, ManaColor color);

  BySide<Tokens> mana_;
  BySide<Tokens> turnStart_;
};

class ManaConsumption {
 public:
  void Comsume(const ISkillDef& skill, ManaRegistry& mana, Region side, ManaColor color, int count);
  int ComsumeCount(const ISkillDef& skill, Region side, ManaColor color) const;  // by its first consumption

  void Describe(Members& m);

 private:
  struct ManaConsumptionInfo {
    game::Region Region = game::Region::UNKNOWN;
    std::string ConsumerUqid;
    int ConsumedWhiteMana = 0;
    int ConsumedBlackMana = 0;

    void Describe(Members& m);
  };

  CopyOnWrite<std::vector<ManaConsumptionInfo>> consumed_;
};

}  // namespace game
