// Souls, which placements use up, and the spiritual power that soul skills raise until it breaks loose. Both reserve
// damage and heals that later steps of the action deal.
//
// Both registries live as long as the battle; copies and snapshots keep all of them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/copy_on_write.h"
#include "game/battle/fwd.h"
#include "game/battle/states/by_side.h"
#include "game/definitions/app/common_definition.h"

namespace game {

enum class DamageElement : std::uint64_t;

struct DamageReservation {
  SkillPtr Skill;
  DamageElement Type{};
  int Damage = 0;

  void Describe(Members& m);
};

class SoulDamage {
 public:
  void ReserveDamage(const SkillPtr& skill, DamageElement type, int damage);

  // By side or by skill. Of a skill the first one, or null.
  std::vector<DamageReservation> GetDamageReservation(Region side) const;
  std::vector<DamageReservation> GetDamageReservation(Region side, DamageElement type) const;
  const DamageReservation* GetDamageReservation(const ISkillDef& skill) const;
  bool HasDamageReservation(Region side, DamageElement type) const;

  void Describe(Members& m);

 protected:
  // Deals what the acting side has reserved, `coefficient` times. It stays reserved.
  void RegisterDamageByReservation(ModelVisitor& mVisitor, DamageElement type, int coefficient) const;
  void ClearDamageReservation(Region side);

 private:
  CopyOnWrite<std::vector<DamageReservation>> reservations_;
};

class SoulRegistry : public SoulDamage {
 public:
  // Souls are open for a side from Initialize to Quit, by the skill that opened them.
  void Initialize(Region side, std::string_view skillUqId, int maxSoul, int flipPower);
  void Quit(Region side, std::string_view skillUqId);
  void QuitAll() { souls_ = {}; }
  bool IsActivated(Region side) const { return souls_(side).IsActivated(); }
  bool IsSoulConsumer(Region side, std::string_view cardUqId) const { return souls_(side).Activated == cardUqId; }

  int CurrentSoul(Region side) const { return souls_(side).CurrentSoul; }
  int MaxSoul(Region side) const { return souls_(side).MaxSoul; }
  int ConsumedSoul(Region side) const { return souls_(side).ConsumedSoul; }
  int LiberatedSoul(Region side) const { return souls_(side).LiberatedSoul; }
  int FlipPower(Region side) const { return souls_(side).FlipPower; }

  // --- hand cards that are to take three souls instead of one
  bool IsConsume3(Region side, std::string_view cardUqId) const;
  bool UpdateConsume3(Region side, std::string_view cardUqId, bool isConsume3);  // false: refused
  bool RegisterConsume3(Region side, std::string_view cardUqId);
  void UnregisterConsume3(Region side, std::string_view cardUqId);
  bool RegisterAtRandom(Region side, std::string_view cardUqId, const RandomSeed& seed);  // what was chosen

  bool ConsumeSoul(Region side, std::string_view cardUqId);  // false: there were not enough
  void LiberateSoul(Region side);
  void ResetSoul(Region side);  // the side's turn ends
  void SetSoul(Region side, int current, int max);

  void RegisterDamageByReservation(ModelVisitor& mVisitor, DamageElement type) const {
    SoulDamage::RegisterDamageByReservation(mVisitor, type, 1);
  }

  void Describe(Members& m);

 private:
  struct SoulInfo {
    std::string Activated;  // uqid of the skill that opened them, or empty
    int MaxSoul = 0;
    int CurrentSoul = 0;
    std::vector<std::string> Consume3;  // uqids of cards
    int ConsumedSoul = 0;               // by this turn's placement
    int LiberatedSoul = 0;              // what was left when they were liberated
    int FlipPower = 0;                  // of the skill, for display

    bool IsActivated() const { return !Activated.empty(); }
    void Describe(Members& m);
  };

  BySide<SoulInfo> souls_;
};

class SpiritualPower : public SoulDamage {
 public:
  int CurrentPower(Region side) const { return power_(side); }
  void AddPower(Region side, int power) { power_(side) += power; }
  void SetCurrentPower(Region side, int power) { power_(side) = power; }

  bool IsLiberated(Region side) const { return liberated_(side); }
  void Liberate(Region side) { liberated_(side) = true; }
  void ResetPower(Region side);  // the side's turn ends: liberated power is gone
  void ClearDamageInfoIfNotLiberated(Region side);

  void RegisterDamageByReservation(ModelVisitor& mVisitor, DamageElement type) const;  // as often as there is power

  void Describe(Members& m);

 private:
  BySide<int> power_;
  BySide<bool> liberated_;
};

DamageElement ToSoulDamageType(const Skill* skill);  // 0 for what is no soul skill
SkillType SoulDamageTypeToSkillType(DamageElement type);

// The HP that a skill costs its own side.
namespace Sacrifice {
int Calc(const ISkillDef& definition, const BattleDeck* deck);  // a percentage costs nothing without a deck
}

}  // namespace game
