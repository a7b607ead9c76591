/*
 * Keeps a stock of souls for each side that placements draw down, and beside it a power that
 * multiplies reserved damage; the soul registry and the spiritual power each hold a list of
 * reservations of their own. ReserveDamage fills such a list, RegisterDamageByReservation deals
 * from it for the side whose turn it is, and entries stay until that side's are cleared. Souls are
 * opened by Initialize, which ConsumeSoul needs, and an emptied stock is filled again by
 * ResetSoul. The sacrifice cost at the end stands alone and reads nothing but the skill's
 * parameters and the deck.
 */
#include "game/battle/states/souls.h"

#include <algorithm>

#include "engine/base/describe.h"
#include "engine/base/number_text.h"
#include "game/base/numbers/legacy_random.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/enhanced_skill_registry.h"

namespace game {

// --- reserved damage

void SoulDamage::ReserveDamage(const SkillPtr& skill, DamageElement type, int damage) {
  // A zero amount leaves no entry, so HasDamageReservation never answers yes for nothing.
  // Reserving twice for one skill makes two entries, and both are dealt.
  if (damage != 0) reservations_.Write().push_back({skill, type, damage});
}

std::vector<DamageReservation> SoulDamage::GetDamageReservation(Region side) const {
  std::vector<DamageReservation> result;
  std::ranges::copy_if(*reservations_, std::back_inserter(result),
                       [&](const DamageReservation& reserved) { return reserved.Skill->Region() == side; });
  return result;
}

std::vector<DamageReservation> SoulDamage::GetDamageReservation(Region side, DamageElement type) const {
  std::vector<DamageReservation> result = GetDamageReservation(side);
  std::erase_if(result, [&](const DamageReservation& reserved) { return reserved.Type != type; });
  return result;
}

// Compares with NearlyEquals, not by identity, and in the order of reservation. The pointer leads
// into the list itself, so don't hold it across a call that reserves or clears.
const DamageReservation* SoulDamage::GetDamageReservation(const ISkillDef& skill) const {
  for (const DamageReservation& reserved : *reservations_) {
    if (SkillUtils::NearlyEquals(*reserved.Skill, skill)) return &reserved;
  }
  return nullptr;
}

bool SoulDamage::HasDamageReservation(Region side, DamageElement type) const {
  return std::ranges::any_of(*reservations_, [&](const DamageReservation& reserved) {
    return reserved.Type == type && reserved.Skill->Region() == side;
  });
}

// Gives the kind under which the enhancement of a reservation is looked up. Each element named
// here also has a branch in RegisterDamageByReservation; a new one needs both.
SkillType SoulDamageTypeToSkillType(DamageElement type) {
  switch (type) {
    case DamageElement::SkillDmg:
      return SkillType::DAMAGE;
    case DamageElement::Thunder:
      return SkillType::THUNDERBOLT;
    case DamageElement::Poison:
      return SkillType::POISON;
    case DamageElement::Heal:
      return SkillType::HEAL;
    default:
      return SkillType::UNKNOWN;
  }
}

void SoulDamage::RegisterDamageByReservation(ModelVisitor& mVisitor, DamageElement type, int coefficient) const {
  const SkillType kind = SoulDamageTypeToSkillType(type);
  // The loop runs over a copy, so the calls below may reserve or clear without disturbing it.
  for (const auto& [skill, reservedType, damage] : GetDamageReservation(mVisitor.TurnRegion, type)) {
    // Starting from a Decimal keeps the whole product out of int. With coefficient 3, damage 200
    // and an enhancement of 1.5 the amount is 900.
    const Decimal amount = Decimal(coefficient) * damage * mVisitor.EnhancedSkillRegistry.GetEnhanceTotal(kind, *skill);
    if (type == DamageElement::SkillDmg)
      mVisitor.AddSkillDamage(skill, amount);
    else if (type == DamageElement::Thunder)
      mVisitor.ThunderboltToOpponent(*skill, amount);
    else if (type == DamageElement::Poison)
      mVisitor.PoisonToOpponent(skill, amount);
    else if (type == DamageElement::Heal)
      mVisitor.HealToSelf(skill, amount);
  }
}

void SoulDamage::ClearDamageReservation(Region side) {
  if (!reservations_->empty()) {
    std::erase_if(reservations_.Write(),
                  [&](const DamageReservation& reserved) { return reserved.Skill->Region() == side; });
  }
}

DamageElement ToSoulDamageType(const Skill* skill) {
  return skill ? skill->Effect()->DamageType() : DamageElement::Unknown;
}

// --- souls

void SoulRegistry::Initialize(Region side, std::string_view skillUqId, int maxSoul, int flipPower) {
  SoulInfo& soul = souls_(side);
  // The first skill to open souls keeps them; others change nothing until it quits.
  if (soul.IsActivated()) return;
  soul.Activated = skillUqId;
  soul.MaxSoul = maxSoul;
  // Souls left over from an earlier opening are carried on. If 2 remained at Quit and the next
  // skill brings a maximum of 6, the side goes on with 2 of 6.
  if (soul.CurrentSoul == 0) soul.CurrentSoul = maxSoul;
  soul.Consume3.clear();
  soul.ConsumedSoul = 0;
  soul.FlipPower = flipPower;
  ClearDamageReservation(side);
}

void SoulRegistry::Quit(Region side, std::string_view skillUqId) {
  SoulInfo& soul = souls_(side);
  // Only the skill that opened the souls can close them. The current stock, the maximum and the
  // reservations are left as they are.
  if (!soul.IsActivated() || soul.Activated != skillUqId) return;
  soul.Activated.clear();
  soul.Consume3.clear();
  soul.LiberatedSoul = 0;
  soul.FlipPower = 0;
}

static bool IsAmong(const std::vector<std::string>& uqIds, std::string_view uqId) {
  return std::ranges::find(uqIds, uqId) != uqIds.end();
}

// A mark alone is not enough: it counts only while three souls are there. Marks can outlast a
// stock of zero and take effect again after a refill.
bool SoulRegistry::IsConsume3(Region side, std::string_view cardUqId) const {
  return souls_(side).CurrentSoul >= 3 && IsAmong(souls_(side).Consume3, cardUqId);
}

bool SoulRegistry::UpdateConsume3(Region side, std::string_view cardUqId, bool isConsume3) {
  if (isConsume3) return RegisterConsume3(side, cardUqId);
  UnregisterConsume3(side, cardUqId);
  return true;
}

bool SoulRegistry::RegisterConsume3(Region side, std::string_view cardUqId) {
  SoulInfo& soul = souls_(side);
  // Refusing a card that is already marked keeps each uqid in the list at most once.
  if (soul.CurrentSoul < 3 || IsAmong(soul.Consume3, cardUqId)) return false;
  soul.Consume3.emplace_back(cardUqId);
  return true;
}

void SoulRegistry::UnregisterConsume3(Region side, std::string_view cardUqId) {
  std::erase(souls_(side).Consume3, cardUqId);
}

bool SoulRegistry::RegisterAtRandom(Region side, std::string_view cardUqId, const RandomSeed& seed) {
  if (!IsActivated(side)) return false;
  // The generator is made anew from the seed, so the draw hangs on the seed alone. Only a 1 marks
  // the card; any other draw takes away an earlier mark.
  UpdateConsume3(side, cardUqId, LegacyRandom(seed.Seed).Next(0, 2) == 1);
  // Answers with the state, not the draw: a 1 with fewer than three souls still gives false.
  return IsConsume3(side, cardUqId);
}

bool SoulRegistry::ConsumeSoul(Region side, std::string_view cardUqId) {
  SoulInfo& soul = souls_(side);
  // The cost must be settled before the stock is lowered, since IsConsume3 reads the stock. A cost
  // of 3 can therefore always be paid from an open stock.
  const int cost = IsConsume3(side, cardUqId) ? 3 : 1;
  if (!soul.IsActivated() || soul.CurrentSoul < cost) return false;
  soul.CurrentSoul -= cost;
  soul.ConsumedSoul = cost;
  // With 1 or 2 left no card can take three, so all marks go: 5 souls less 3 leave 2. At exactly 0
  // they stay.
  if (soul.CurrentSoul == 1 || soul.CurrentSoul == 2) soul.Consume3.clear();
  return true;
}

void SoulRegistry::LiberateSoul(Region side) {
  SoulInfo& soul = souls_(side);
  // An empty stock returns early, so a second call doesn't overwrite LiberatedSoul with 0.
  if (soul.CurrentSoul == 0) return;
  soul.LiberatedSoul = soul.CurrentSoul;
  soul.CurrentSoul = 0;
}

void SoulRegistry::ResetSoul(Region side) {
  SoulInfo& soul = souls_(side);
  soul.ConsumedSoul = 0;
  ClearDamageReservation(side);
  // Only an empty stock is refilled: 0 of 6 becomes 6, while 2 of 6 stays 2.
  if (soul.IsActivated() && soul.CurrentSoul < 1) soul.CurrentSoul = soul.MaxSoul;
}

void SoulRegistry::SetSoul(Region side, int current, int max) {
  souls_(side).MaxSoul = max;
  souls_(side).CurrentSoul = std::min(current, max);
}

// --- spiritual power

void SpiritualPower::ResetPower(Region side) {
  // Power that was not liberated is carried into later turns, together with its reservations.
  if (!IsLiberated(side)) return;
  power_(side) = 0;
  liberated_(side) = false;
  ClearDamageReservation(side);
}

void SpiritualPower::ClearDamageInfoIfNotLiberated(Region side) {
  if (!IsLiberated(side)) ClearDamageReservation(side);
}

void SpiritualPower::RegisterDamageByReservation(ModelVisitor& mVisitor, DamageElement type) const {
  SoulDamage::RegisterDamageByReservation(mVisitor, type, CurrentPower(mVisitor.TurnRegion));
}

// --- sacrifice

int Sacrifice::Calc(const ISkillDef& definition, const BattleDeck* deck) {
  // What the skill itself says comes before what its level says.
  auto read = [&](std::string_view key) -> std::optional<float> {
    for (std::string_view section : {"var", "param"}) {
      const JsonNode& node = definition.Param[section][key];
      // The first section that has the key decides, even if its value can't be read as a number;
      // that counts as 0 and the next section is not asked.
      if (node != nullptr) return TryReadNumber<float>(node.Value()).value_or(0.0f);
    }
    return std::nullopt;
  };
  // A fixed cost wins over a percentage and is cut, not rounded: 150.9 costs 150.
  if (const std::optional<float> fixed = read("sacrifice_absl")) return static_cast<int>(*fixed);
  const std::optional<float> percent = deck ? read("sacrifice_per") : std::nullopt;
  if (!percent) return 0;
  // The percentage is multiplied by the HP first and by 0.01 last; in float another order can tip
  // a half the other way. 12.5 percent of 2000 goes through 25000 to 250.
  const float product = *percent * static_cast<float>(deck->TotalHP);
  return KWMath::RoundToInt(product * 0.01f);
}

void DamageReservation::Describe(Members& m) {
  m("Skill", Skill)("Type", Type)("Damage", Damage);
}
void SoulDamage::Describe(Members& m) {
  m("DamageReservations", reservations_);
}
void SoulRegistry::SoulInfo::Describe(Members& m) {
  m("Activated", Activated)("MaxSoul", MaxSoul)("CurrentSoul", CurrentSoul)("Consume3", Consume3);
  m("ConsumedSoul", ConsumedSoul)("LiberatedSoul", LiberatedSoul)("FlipPower", FlipPower);
}
void SoulRegistry::Describe(Members& m) {
  // The base comes along explicitly, since the reservations live there.
  SoulDamage::Describe(m);
  m("SoulInfos", souls_);
}
void SpiritualPower::Describe(Members& m) {
  SoulDamage::Describe(m);
  m("Power", power_)("Liberated", liberated_);
}

}  // namespace game
