/*
 * Keeps the values of the guards in play and answers what they add up to for one side. Register
 * splits a guard into one PCDO for each kind of damage and writes these to protectionCounters_,
 * which the totals read and the removals thin out. The first registration also goes to
 * firstRegistered_, which nothing here removes from, so a guard's first value can be asked for
 * after it has gone. Entries leave by a reset, by the death of their skill, or, once marked, only
 * when DoLazyRemoving runs. Apart from that, the model remembers which guards were split by
 * interest and gives their parts ids.
 */
#include "game/battle/states/protection_counter_model.h"

#include <algorithm>
#include <stdexcept>

#include "game/base/numbers/rounding.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/battle/states/skill_activity_registry.h"

namespace game {

// The UqId alone does not tell the parts of a split guard apart, which is why PCDO::IsOf compares
// the interest as well.
static bool IsSameSkill(const Skill& a, const Skill& b) {
  return a.IsPrimary() == b.IsPrimary() && a.UqId() == b.UqId();
}

// Compares the interest of the whole skill, not the single kind in Type, so all entries made by
// one registration match together.
bool PCDO::IsOf(const game::Skill& skill, AntiDamageInterest skillInterest, bool isExtra) const {
  return IsExtra == isExtra && SkillInterest == skillInterest && IsSameSkill(*Skill, skill);
}

// --- totals

Decimal ProtectionCounterModel::GetValueInternal(Region region, AntiDamageType antiDamageType, AntiDamageInterest type,
                                                 bool isExtra, const SkillActivityRegistry& activity) const {
  const bool isProtection = antiDamageType == AntiDamageType::PROTECTION;
  std::optional<Decimal> total;
  std::vector<const Skill*> counted;  // a skill counts once, against however many kinds of damage it stands
  for (const PCDO& entry : *protectionCounters_) {
    if (entry.AntiDamageType != antiDamageType || !Flag(type, entry.Type) || entry.IsExtra != isExtra ||
        entry.Skill->Region() != region)
      continue;
    const Skill& skill = *entry.Skill;
    // The entry is only passed over, not removed, so it counts again once the skill is no longer
    // frozen or prevented.
    if (activity.IsFrozen(skill) || activity.IsPrevented(skill)) continue;
    // A protection of 0.5 against two kinds has two entries; counting both would give 0.25 instead
    // of 0.5.
    if (std::ranges::any_of(counted, [&](const Skill* other) { return *other == skill; })) continue;
    counted.push_back(&skill);
    // Protections multiply and the others add up: protections of 0.5 and 0.8 give 0.4, while
    // counters of 1.5 and 0.5 give 2. With no entry the result is the neutral value, 1 or 0.
    total = !total ? entry.Value : isProtection ? *total * entry.Value : *total + entry.Value;
  }
  return total.value_or(isProtection ? 1 : 0);
}

// Includes dragon and curse scales, which RegisterScale enters as PROTECTION.
Decimal ProtectionCounterModel::GetTotalProtectionValue(Region region, const SkillActivityRegistry& activity,
                                                        AntiDamageInterest type) const {
  return GetValueInternal(region, AntiDamageType::PROTECTION, type, false, activity);
}

// Leaves out counter heals, which are entered as COUNTERHEAL, and extras, which have their own
// total.
Decimal ProtectionCounterModel::GetTotalCounterValue(Region region, const SkillActivityRegistry& activity,
                                                     AntiDamageInterest type) const {
  return GetValueInternal(region, AntiDamageType::COUNTER, type, false, activity);
}

Decimal ProtectionCounterModel::GetTotalCounterExtraValue(Region region, const SkillActivityRegistry& activity,
                                                          AntiDamageInterest type) const {
  return GetValueInternal(region, AntiDamageType::COUNTER, type, true, activity);
}

// Only freezing switches a brake off here; unlike the totals, this does not ask whether the skill
// is prevented.
bool ProtectionCounterModel::HasBrake(Region region, AntiDamageInterest interest,
                                      const SkillActivityRegistry& activity) const {
  return std::ranges::any_of(*protectionCounters_, [&](const PCDO& entry) {
    return entry.AntiDamageType == AntiDamageType::BRAKE && Flag(interest, entry.Type) &&
           entry.Skill->Region() == region && !activity.IsFrozen(*entry.Skill);
  });
}

// --- registering

bool ProtectionCounterModel::IsRegistered(const Skill& skill, bool isExtra) const {
  // Does not look at the AntiDamageType, so a skill entered by AddCounterValue is refused by
  // AddCounterHealToOppenet, and the other way round. Extras are looked up apart from the rest.
  return std::ranges::any_of(*protectionCounters_, [&, interest = ToAntiDamageInterest(skill)](const PCDO& entry) {
    return entry.IsOf(skill, interest, isExtra);
  });
}

void ProtectionCounterModel::Register(const SkillPtr& skill, AntiDamageInterest interests, AntiDamageType type,
                                      const Decimal& value, bool isExtra) {
  if (interests == AntiDamageInterest::None) return;
  const AntiDamageInterest skillInterest = ToAntiDamageInterest(*skill);
  // Settled before the loop: asked inside it, the second kind of a new guard would find the first
  // one and be missing from firstRegistered_.
  const bool isFirst = std::ranges::none_of(
      *firstRegistered_, [&](const PCDO& entry) { return entry.IsOf(*skill, skillInterest, isExtra); });
  // Each flag becomes an entry of its own with the same value and skillInterest, so a guard
  // against two kinds gives two entries.
  ForEachFlag(interests, [&](AntiDamageInterest interest) {
    const PCDO entry{skill, interest, type, value, skillInterest, isExtra};
    protectionCounters_.Write().push_back(entry);
    if (isFirst) firstRegistered_.Write().push_back(entry);
  });
}

// A second call for the same skill changes nothing, so the value given first stands until the
// entry is removed.
void ProtectionCounterModel::AddProtectionToOpponent(const SkillPtr& skill, const Decimal& value) {
  if (skill->Type() != SkillType::PROTECTION || IsRegistered(*skill, false)) return;
  Register(skill, ToAntiDamageInterest(*skill), AntiDamageType::PROTECTION, value);
}

void ProtectionCounterModel::AddCounterValue(const SkillPtr& skill, const Decimal& counterValue) {
  if (!ProtectionCounterHelper::IsCounter(*skill) || IsRegistered(*skill, false)) return;
  Register(skill, ToAntiDamageInterest(*skill), AntiDamageType::COUNTER, counterValue);
}

// Checks only for an earlier extra, so a counter can hold a plain value and an extra side by side.
void ProtectionCounterModel::AddCounterExtra(const SkillPtr& skill, const Decimal& extraValue) {
  if (!ProtectionCounterHelper::IsCounter(*skill) || IsRegistered(*skill, true)) return;
  Register(skill, ToAntiDamageInterest(*skill), AntiDamageType::COUNTER, extraValue, true);
}

void ProtectionCounterModel::AddCounterHealToOppenet(const SkillPtr& skill, const Decimal& healValue) {
  if (!ProtectionCounterHelper::IsCounter(*skill) || IsRegistered(*skill, false)) return;
  Register(skill, ToAntiDamageInterest(*skill), AntiDamageType::COUNTERHEAL, healValue);
}

void ProtectionCounterModel::RegisterScale(const SkillPtr& skill, AntiDamageInterest interests,
                                           ModelVisitor& mVisitor) {
  // A value that follows the number of cursed pieces is taken anew each time.
  if (GetSkillCalcMethod(*skill, "RangeValueByCursedPieces")) {
    const AntiDamageInterest interest = ToAntiDamageInterest(*skill);
    // The old entries go first, or the scale would be held twice. firstRegistered_ keeps the value
    // of the first time, because Register finds the skill there already.
    std::erase_if(protectionCounters_.Write(), [&](const PCDO& entry) { return entry.IsOf(*skill, interest, false); });
  } else if (IsRegistered(*skill, false)) {
    return;
  }
  // Clamped to the range 0 to 1, so a scale can neither raise the product of the protections nor
  // turn it negative; 1.3 becomes 1. The skill must have a method, as it is used without a check.
  Register(skill, interests, AntiDamageType::PROTECTION, KWMath::Clamp01(skill->Method()->Value(mVisitor, *skill)));
}

// Other types are ignored, so any skill may be offered. The entry is filed under Curse whatever
// the skill's own interest, and GetCurseProtectionSkills looks for it there.
void ProtectionCounterModel::AddCurseProtection(const SkillPtr& skill, ModelVisitor& mVisitor) {
  if (skill->Type() == SkillType::CURSE_SCALE) RegisterScale(skill, AntiDamageInterest::Curse, mVisitor);
}

void ProtectionCounterModel::AddDragonScale(const SkillPtr& skill, ModelVisitor& mVisitor) {
  if (skill->Type() == SkillType::DRAGON_SCALE) RegisterScale(skill, AntiDamageInterest::DragonScale, mVisitor);
}

void ProtectionCounterModel::AddBrake(const SkillPtr& skill) {
  if (skill->Type() != SkillType::BRAKE || IsRegistered(*skill, false)) return;
  // HasBrake never reads the 1; it asks only whether an entry is there.
  Register(skill, ToAntiDamageInterest(*skill), AntiDamageType::BRAKE, 1);
}

// --- removing

// With a skill that matches go its guards against other kinds, but not the fixed parts of its counters.
void ProtectionCounterModel::ResetCounter(Region region, AntiDamageInterest interest, AntiDamageType types) {
  // Holds copies, not references, because the erase below moves and destroys entries of the vector
  // they come from.
  std::vector<PCDO> matching;
  for (const PCDO& entry : *protectionCounters_) {
    if ((region == Region::BOTH || entry.Skill->Region() == region) && Flag(types, entry.AntiDamageType) &&
        entry.Type == interest)
      matching.push_back(entry);
  }
  // Leaves before Write, so that data shared with a copy is not split off for nothing.
  if (matching.empty()) return;
  std::erase_if(protectionCounters_.Write(), [&](const PCDO& entry) {
    return std::ranges::any_of(matching,
                               [&](const PCDO& match) { return entry.IsOf(*match.Skill, match.SkillInterest, false); });
  });
}

// Resets against Atk and Skill take counter heals along; the one against Poison looks for plain
// counters only.
static constexpr auto COUNTER_AND_HEAL = static_cast<AntiDamageType>(static_cast<int>(AntiDamageType::COUNTER) |
                                                                     static_cast<int>(AntiDamageType::COUNTERHEAL));

void ProtectionCounterModel::ResetPhysicalCounter(Region region) {
  ResetCounter(region, AntiDamageInterest::Atk, COUNTER_AND_HEAL);
}
void ProtectionCounterModel::ResetSkillCounter(Region region) {
  ResetCounter(region, AntiDamageInterest::Skill, COUNTER_AND_HEAL);
}
void ProtectionCounterModel::ResetPoisonCounter(Region region) {
  ResetCounter(region, AntiDamageInterest::Poison, AntiDamageType::COUNTER);
}

// The extra of a marked counter is not marked: it goes in UpdateProtectionCounterValue once the
// skill is dead, and DoLazyRemoving leaves it alone.
bool ProtectionCounterModel::IsMarked(const PCDO& entry) const {
  return std::ranges::any_of(marked_, [&](const Mark& mark) { return entry.IsOf(*mark.Skill, mark.Interest, false); });
}

// Drops the entries of dead skills except marked ones, which wait for DoLazyRemoving. A skill
// therefore has to be marked before this runs after its death, or its entries are gone already.
void ProtectionCounterModel::UpdateProtectionCounterValue(const SkillActivityRegistry& activity) {
  auto hasEnded = [&](const PCDO& entry) { return activity.IsDead(*entry.Skill) && !IsMarked(entry); };
  if (std::ranges::any_of(*protectionCounters_, hasEnded)) std::erase_if(protectionCounters_.Write(), hasEnded);
}

// Types not listed, such as brakes and heal traps, are not marked, so their entries go with the
// first update after death.
void ProtectionCounterModel::RegistAsLazyRemoving(const SkillPtr& skill) {
  switch (skill->Type()) {
    case SkillType::PROTECTION:
    case SkillType::COUNTER:
    case SkillType::DRAGON_SCALE:
    case SkillType::CURSE_SCALE:
      marked_.push_back({skill, ToAntiDamageInterest(*skill)});
      break;
    default:
      break;
  }
}

void ProtectionCounterModel::DoLazyRemoving() {
  if (marked_.empty()) return;
  std::erase_if(protectionCounters_.Write(), [&](const PCDO& entry) { return IsMarked(entry); });
  // Must come after the erase, which reads the marks through IsMarked.
  marked_.clear();
}

// --- questions

static Decimal FirstValue(const std::vector<PCDO>& entries, const Skill& skill, bool isExtra) {
  const AntiDamageInterest interest = ToAntiDamageInterest(skill);
  for (const PCDO& entry : entries) {
    // The first match will do, since all entries of one registration carry the same value.
    if (entry.IsOf(skill, interest, isExtra)) return entry.Value;
  }
  // A skill that was never entered gives 0, even a protection, whereas the total of no protections
  // is 1.
  return 0;
}

// Reads the first registration, so the answer outlasts resets and removals and does not follow a
// scale that is valued anew.
Decimal ProtectionCounterModel::GetProtectionOrCounterValue(const Skill& skill) const {
  return FirstValue(*firstRegistered_, skill, false);
}

Decimal ProtectionCounterModel::GetCounterExtra(const Skill& skill) const {
  return FirstValue(*firstRegistered_, skill, true);
}

static bool IsScale(SkillType type) {
  return type == SkillType::DRAGON_SCALE || type == SkillType::CURSE_SCALE;
}

std::vector<PCDO> ProtectionCounterModel::GetCurseProtectionSkills(Region region) const {
  std::vector<PCDO> scales;
  for (const PCDO& entry : *protectionCounters_) {
    if (IsScale(entry.Skill->Type()) && entry.Skill->Region() == region && entry.Type == AntiDamageInterest::Curse)
      scales.push_back(entry);
  }
  return scales;
}

// Gives one id for each entry, so a guard against two kinds is listed twice when `interest` covers
// both.
std::vector<std::string> ProtectionCounterModel::GetBrakeTargetSkillUqIds(Region region,
                                                                          AntiDamageInterest interest) const {
  std::vector<std::string> uqIds;
  for (const PCDO& entry : *protectionCounters_) {
    const SkillType type = entry.Skill->Type();
    if ((type == SkillType::PROTECTION || IsScale(type)) && entry.Skill->Region() == region &&
        Flag(interest, entry.Type))
      uqIds.push_back(entry.Skill->UqId());
  }
  return uqIds;
}

// --- guards that were split by interest

void ProtectionCounterModel::RegisterMultipleInterest(const SkillPtr& origin, const SkillList& children) {
  // Does not look for an earlier record of the same origin; GetMultipleInterest would return the
  // older one.
  multipleInterests_.Write().push_back({origin, children});
}

// The pointer leads into the stored list and may dangle after the next RegisterMultipleInterest.
const MultipleAntiDamageSkillInfo* ProtectionCounterModel::GetMultipleInterest(const Skill& origin) const {
  for (const MultipleAntiDamageSkillInfo& info : *multipleInterests_) {
    if (*info.Origin == origin) return &info;
  }
  return nullptr;
}

const MultipleAntiDamageSkillInfo* ProtectionCounterModel::GetMultipleInterestFromChild(const Skill& child) const {
  for (const MultipleAntiDamageSkillInfo& info : *multipleInterests_) {
    if (std::ranges::any_of(info.Children, [&](const SkillPtr& skill) { return *skill == child; })) return &info;
  }
  return nullptr;
}

// Picks the id by type and exact interest: a counter against AtkFire becomes CTR_S_ATKFIRE. With
// no effect, or one that is not a guard, the given id comes back unchanged.
std::string ProtectionCounterModel::ToCompositeChildProtectionCounterId(std::string_view id,
                                                                        const SkillEffect* effect) {
  // An empty id marks a pair that has none, and asking for it ends in the exception: a protection
  // against Wave has an id, a counter against it does not.
  static constexpr struct {
    AntiDamageInterest interest;
    std::string_view protection, counter, brake;
  } Ids[] = {
      {AntiDamageInterest::Atk, "PR_S_ATK", "CTR_S_ATK", "BRK_S_ATK"},
      {AntiDamageInterest::Skill, "PR_S_SKILL", "CTR_S_SKILL", "BRK_S_SKILL"},
      {AntiDamageInterest::Both, "PR_S_BOTH", "CTR_S_BOTH", "BRK_S_ATK_SKILL"},
      {AntiDamageInterest::AtkFire, "PR_S_ATKFIRE", "CTR_S_ATKFIRE", ""},
      {AntiDamageInterest::SkillFire, "PR_S_SKILLFIRE", "CTR_S_SKILLFIRE", ""},
      {AntiDamageInterest::AtkThunderbolt, "PR_S_ATKTB", "CTR_S_ATKTB", ""},
      {AntiDamageInterest::SkillThunderbolt, "PR_S_SKILLTB", "CTR_S_SKILLTB", ""},
      {AntiDamageInterest::Wave, "PR_S_WAV", "", ""},
      {AntiDamageInterest::AtkWave, "PR_S_ATKWAV", "CTR_S_ATKWAV", ""},
      {AntiDamageInterest::SkillWave, "PR_S_SKILLWAV", "CTR_S_SKILLWAV", ""},
  };
  if (!effect) return std::string(id);
  const SkillType type = effect->Type();
  const AntiDamageInterest interest = effect->AntiDamageInterest().value_or(AntiDamageInterest::None);
  const bool isGuard = type == SkillType::PROTECTION || type == SkillType::COUNTER || type == SkillType::BRAKE;
  // A brake that also brakes debuffs keeps its given id unless its interest is Atk, Skill or Both,
  // so it does not reach the exception for want of a row.
  const bool brakesTheAttack = type == SkillType::BRAKE && effect->Parameters().BrakesDebuffs &&
                               interest != AntiDamageInterest::Atk && interest != AntiDamageInterest::Skill &&
                               interest != AntiDamageInterest::Both;
  if (!isGuard || brakesTheAttack) return std::string(id);

  for (const auto& row : Ids) {
    if (row.interest != interest) continue;
    const std::string_view own = type == SkillType::PROTECTION ? row.protection
                                 : type == SkillType::COUNTER  ? row.counter
                                                               : row.brake;
    if (!own.empty()) return std::string(own);
  }
  // Also reached by a guard without an interest, which counts as None and has no row.
  throw std::invalid_argument("unknown AntiDamageInterest: " + std::string(EnumName(interest)));
}

// --- snapshots

void PCDO::Describe(Members& m) {
  m("Skill", Skill)("Type", Type)("AntiDamageType", AntiDamageType)("Value", Value);
  m("SkillInterest", SkillInterest)("IsExtra", IsExtra);
}

void MultipleAntiDamageSkillInfo::Describe(Members& m) {
  m("Origin", Origin)("Children", Children);
}

void ProtectionCounterModel::Mark::Describe(Members& m) {
  m("Skill", Skill)("Interest", Interest);
}

void ProtectionCounterModel::Describe(Members& m) {
  // Both lists are written, since firstRegistered_ cannot be rebuilt from protectionCounters_ once
  // entries have been removed or valued anew.
  m("protectionCounters", protectionCounters_)("firstRegistered", firstRegistered_);
  // The marks belong to the state, too: without them, the next update would drop dead guards that
  // are still waiting for DoLazyRemoving.
  m("multipleInterests", multipleInterests_)("marked", marked_);
}

}  // namespace game
