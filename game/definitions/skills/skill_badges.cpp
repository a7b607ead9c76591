/*
 * Records which skills an adjustment changed, so that badges can be looked up by card, by skill
 * and by single value. RegisterBadgeInfo keeps one table for primary and one for secondary skills,
 * with a row per card id that collects the unique ids of its copies, and returns the skill to use.
 * ApplySkillBadge does this for a card in battle and puts the skills on it. The getters read the
 * rows until Reset clears them.
 */
#include "game/definitions/skills/skill_badges.h"

#include <algorithm>

#include "engine/base/crypt.h"
#include "game/base/text/json_node_utils.h"

namespace game {
namespace {

std::vector<std::string> Differences(const ISkillDef& before, const ISkillDef& after) {
  return JsonNodeUtils::GetDifference(before.Param, after.Param);
}

// Collects the names that HasBadge looks up. Twins are compared half by half; otherwise the skill
// itself fills the first list and a wish's child the second.
void FindVariables(const ISkillDef& before, const ISkillDef& after, SkillBadgeInfo& info) {
  const TwinSkillModel *twinBefore = before.AsTwin(), *twinAfter = after.AsTwin();
  if (twinBefore && twinAfter) {
    info.Variables = Differences(*twinBefore->TwinChild_First, *twinAfter->TwinChild_First);
    info.Variables_Second = Differences(*twinBefore->TwinChild_Second, *twinAfter->TwinChild_Second);
    return;
  }
  info.Variables = Differences(before, after);
  const DesireSkillModel *wishBefore = before.AsDesire(), *wishAfter = after.AsDesire();
  if (wishBefore && wishAfter) info.Variables_Second = Differences(*wishBefore->DesireChild, *wishAfter->DesireChild);
}

}  // namespace

std::shared_ptr<ISkillDef> SkillBadgeRegistry::RegisterBadgeInfo(const ICard* card,
                                                                 const std::shared_ptr<ISkillDef>& before,
                                                                 const CardSkillAdjust* badge, bool isPlayingBattle,
                                                                 const Factory& factory) {
  // Null means that nothing was registered, as it does below for an id already known;
  // ApplySkillBadge then keeps the skill that the card has.
  if (!card || !before || before->IsNull()) return nullptr;
  if (!badge) return before;
  const bool isPrimary = before->IsPrimary;
  const std::shared_ptr<ISkillDef>& after = isPrimary ? badge->Primary : badge->Secondary;
  const bool isAlternative = isPrimary ? badge->IsAlternativePrimary : badge->IsAlternativeSecondary;
  const bool hasAfter = after && !after->IsNull();
  // In battle a skill without an id gets a random one, or a second copy of the card would be taken
  // for the first.
  const std::string uqId = isPlayingBattle && before->UqId.empty() ? RandomGuid() : before->UqId;

  // The flag is the index: 1 for primary skills, 0 for secondary ones.
  Table& table = tables_[isPrimary];
  const auto known = std::ranges::find(table, card->Id, &SkillBadgeInfo::CardId);
  if (known != table.end()) {
    if (std::ranges::find(known->UqId, uqId) != known->UqId.end()) return nullptr;
    known->UqId.push_back(uqId);
  } else {
    SkillBadgeInfo info;
    info.CardId = card->Id;
    info.UqId = {uqId};
    info.IsPrimary = isPrimary;
    info.SkillAdjustType = isPrimary ? badge->PrimaryAdjustType : badge->SecondaryAdjustType;
    info.IsAlternative = isAlternative;
    // Another skill is marked as a whole, so its value lists stay empty and HasBadge finds nothing
    // in them.
    if (!isAlternative && hasAfter) FindVariables(*before, *after, info);
    info.GenerativeName = badge->GenerativeName;
    info.OwnnerSkillAdjustType = badge->AdjustType;
    // The row has to be in before other cards are visited. If A summons B and B summons A, the
    // second visit to A finds this row and goes no further.
    table.push_back(std::move(info));

    // The cards to follow are those of the replacing skill if there is one, else those of the
    // skill before its change.
    const ISkillDef* inForce = isAlternative ? after.get() : before.get();
    if (!isPlayingBattle && inForce && factory) {
      const auto registerCard = [&](const std::shared_ptr<ICard>& other) {
        if (!other) return;
        const std::shared_ptr<const CardSkillAdjust> own = factory(*other);
        RegisterBadgeInfo(other.get(), other->Skill_Primary, own.get(), false, factory);
        RegisterBadgeInfo(other.get(), other->Skill_Secondary, own.get(), false, factory);
      };
      registerCard(inForce->Summon);
      if (inForce->IsMetamorphosisRoot) std::ranges::for_each(inForce->GenerativeCards, registerCard);
    }
  }
  // If new values built no skill, the old one stays in use.
  return isAlternative || hasAfter ? after : before;
}

void SkillBadgeRegistry::ApplySkillBadge(const CardSkillAdjust* badge, BattleCard& card, const Factory& factory) {
  if (!badge) return;
  const auto changed = [&](const std::shared_ptr<ISkillDef>& skill) {
    const std::shared_ptr<ISkillDef> after = RegisterBadgeInfo(&card, skill, badge, true, factory);
    return after ? after : skill;
  };
  // Both skills are worked out before the card is changed, so each starts from what the card had.
  const std::shared_ptr<ISkillDef> skill = changed(card.Skill_Primary), combo = changed(card.Skill_Secondary);
  card.Override_Skill(skill, combo);
}

void SkillBadgeRegistry::Reset() {
  for (Table& table : tables_) table.clear();
}

const SkillBadgeInfo& SkillBadgeRegistry::GetSkillBadgeInfo(std::string_view cardBadgeId, bool isPrimary) const {
  static const SkillBadgeInfo none;
  const Table& table = tables_[isPrimary];
  const auto found = std::ranges::find(table, cardBadgeId, &SkillBadgeInfo::CardId);
  // A miss gives the shared empty record, whose empty CardId is what HasAnyBadge tests for.
  return cardBadgeId.empty() || found == table.end() ? none : *found;
}

SkillAdjustType SkillBadgeRegistry::GetSkillBadgeType(std::string_view cardBadgeId, bool isPrimary) const {
  return GetSkillBadgeInfo(cardBadgeId, isPrimary).SkillAdjustType;
}

bool SkillBadgeRegistry::IsAlternativeBadge(std::string_view cardBadgeId, bool isPrimary) const {
  return GetSkillBadgeInfo(cardBadgeId, isPrimary).IsAlternative;
}

bool SkillBadgeRegistry::HasBadge(std::string_view cardBadgeId, std::string_view variableName, bool isPrimary,
                                  bool isSecondVariables) const {
  const SkillBadgeInfo& info = GetSkillBadgeInfo(cardBadgeId, isPrimary);
  const std::vector<std::string>& names = isSecondVariables ? info.Variables_Second : info.Variables;
  return std::ranges::find(names, variableName) != names.end();
}

bool SkillBadgeRegistry::HasAnyBadge(std::string_view cardId) const {
  // A row of type NONE counts here too, unlike in UqIdToCardId.
  return !GetSkillBadgeInfo(cardId, true).CardId.empty() || !GetSkillBadgeInfo(cardId, false).CardId.empty();
}

std::pair<std::string, std::string> SkillBadgeRegistry::UqIdToCardId(std::string_view uqId) const {
  const auto find = [&](const Table& table) -> std::string {
    for (const SkillBadgeInfo& info : table) {
      // A card with one adjusted skill can have rows in both tables. Skipping NONE leaves the
      // other side of the pair empty.
      if (info.SkillAdjustType != SkillAdjustType::NONE && std::ranges::find(info.UqId, uqId) != info.UqId.end())
        return info.CardId;
    }
    return "";
  };
  return {find(tables_[true]), find(tables_[false])};
}

void SkillBadgeRegistry::ConvertUqId(const std::function<std::string(const std::string& uqId)>& newUqId) {
  for (Table& table : tables_) {
    // Ids are replaced in place, so later lookups by unique id need the new ones.
    for (SkillBadgeInfo& info : table) std::ranges::transform(info.UqId, info.UqId.begin(), newUqId);
  }
}

}  // namespace game
