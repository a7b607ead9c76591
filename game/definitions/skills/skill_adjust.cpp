/*
 * Turns a season's rows of skill changes into adjusted skills for a card, with a type for each
 * badge. From reads the rows, and CreateCardSkillAdjust finds the card's row and has CreateSkill
 * build both skills. A row either names another skill, which the SkillReplacer builds, or brings
 * values that WithValues merges into a clone of the card's skill.
 */
#include "game/definitions/skills/skill_adjust.h"

#include <algorithm>

#include "game/base/text/json_node_utils.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

SkillAdjustType ParseSkillAdjustType(const JsonNode& adjustment) {
  const std::string_view type = adjustment["skill_adjust_type"].Value();
  return type == "up"       ? SkillAdjustType::PLUS
         : type == "down"   ? SkillAdjustType::MINUS
         : type == "adjust" ? SkillAdjustType::ADJUST
                            : SkillAdjustType::NONE;
}

// Gives the skill a parameter tree of its own, as construction left it, in which `values` replace those that are there.
void Override(ISkillDef& skill, const JsonNode& values) {
  // The merge below writes into the tree, so it gets a clone and BuiltParam stays as it was.
  skill.Override_Param(skill.BuiltParam.Clone());
  // The values come flat, without naming their section, so they are offered to each section in
  // turn.
  for (std::string_view section : {"param", "var", "const"}) JsonNodeUtils::MergeParam(values, skill.Param[section]);
}

std::shared_ptr<ISkillDef> WithValues(const ISkillDef& original, const JsonNode& data, std::string& generativeName) {
  std::shared_ptr<ISkillDef> skill = original.Clone();
  if (skill->IsNull()) return skill;
  const JsonNode& values = data["param"];
  // A twin's values belong to its two children; its own tree is left alone.
  if (const TwinSkillModel* twin = skill->AsTwin()) {
    Override(*twin->TwinChild_First, values["skill_value1"]);
    Override(*twin->TwinChild_Second, values["skill_value2"]);
    return skill;
  }
  // Unlike a twin, this does not return: the child takes wish_value, then the skill itself is
  // merged below as well.
  if (const DesireSkillModel* desire = skill->AsDesire()) {
    Override(*desire->DesireChild, values["wish_value"]);
  } else if (skill->Type == SkillType::SUMMON) {
    generativeName = skill->BuiltParam["param"]["summon"].Value();
  } else if (skill->IsMetamorphosis) {
    generativeName = skill->BuiltParam["param"]["trans"].Value();
  }
  skill->Override_Param(skill->BuiltParam.Clone());
  // Here data goes in whole, since its "param" key matches the section of that name in Param.
  JsonNodeUtils::MergeParam(data, skill->Param);
  return skill;
}

}  // namespace

SkillAdjustType CardSkillAdjust::GetAdjustType(bool isPrimary) const {
  // Without a built skill the answer is NONE, even if the row names a type.
  if (!(isPrimary ? Primary : Secondary)) return SkillAdjustType::NONE;
  return isPrimary ? PrimaryAdjustType : SecondaryAdjustType;
}

// The server's "value" is renamed to "param", the name of the section in a skill's tree, so that
// WithValues can merge the data as it stands. The alternative ids are read from the renamed data,
// so their members have to stay declared after it.
SkillAdjust::SkillAdjust(const JsonNode& row)
    : CardId(row["card_id"].Value()),
      PrimaryAdjustType(ParseSkillAdjustType(row["skill1_adjust"])),
      SecondaryAdjustType(ParseSkillAdjustType(row["skill2_adjust"])),
      skillAdjustData_(JsonNodeUtils::RenameKey(row["skill1_adjust"], "value", "param")),
      comboAdjustData_(JsonNodeUtils::RenameKey(row["skill2_adjust"], "value", "param")),
      alternativeSkillId_(skillAdjustData_["skill_id"].Value()),
      alternativeComboId_(comboAdjustData_["skill_id"].Value()) {
  // The same keys that WithValues hands to the halves of a twin. A half without values keeps NONE.
  const JsonNode& values = skillAdjustData_["param"];
  if (values.Has("skill_value1")) Child1AdjustType = PrimaryAdjustType;
  if (values.Has("skill_value2")) Child2AdjustType = PrimaryAdjustType;
}

SkillAdjustType SkillAdjust::AdjustType() const {
  // One type for the whole card: PLUS with PLUS or NONE stays PLUS, NONE with MINUS gives MINUS,
  // and PLUS with MINUS gives ADJUST.
  if (PrimaryAdjustType == SecondaryAdjustType || SecondaryAdjustType == SkillAdjustType::NONE)
    return PrimaryAdjustType;
  return PrimaryAdjustType == SkillAdjustType::NONE ? SecondaryAdjustType : SkillAdjustType::ADJUST;
}

std::shared_ptr<ISkillDef> SkillAdjust::CreateSkill(const ICard& card, bool isPrimary, const SkillReplacer& replacer,
                                                    std::string& generativeName) const {
  const ISkillDef* skill = (isPrimary ? card.Skill_Primary : card.Skill_Secondary).get();
  if (card.Id != CardId || !skill) return nullptr;
  const std::string& alternative = isPrimary ? alternativeSkillId_ : alternativeComboId_;
  // Another skill wins over new values. It is built with the old one's unique id, level and place,
  // and generativeName is not written on this path.
  if (!alternative.empty())
    return replacer.CreateAdjustedSkill(card, skill->UqId, alternative, skill->Level, skill->MaxLevel,
                                        skill->IsPrimary);
  const JsonNode& data = isPrimary ? skillAdjustData_ : comboAdjustData_;
  return data == nullptr ? nullptr : WithValues(*skill, data, generativeName);
}

SkillAdjustCollection SkillAdjustCollection::FromSkarvel(const JsonNode& node) {
  return From(node, "skill");
}
SkillAdjustCollection SkillAdjustCollection::FromRoyalBattle(const JsonNode& node) {
  return From(node, "skill_adjust");
}

SkillAdjustCollection SkillAdjustCollection::From(const JsonNode& node, std::string_view rows) {
  SkillAdjustCollection collection;
  collection.FromTime = AppModel::ParseJSONValue(node, "from_time", 0.0);
  collection.ToTime = AppModel::ParseJSONValue(node, "to_time", 0.0);
  for (const JsonNode& item : node[rows].Items()) {
    SkillAdjust row(item);
    const auto known = std::ranges::find(collection.rows_, row.CardId, &SkillAdjust::CardId);
    // A later row for the same card replaces the earlier one where it stands: A, B, A leaves the
    // second A, then B. With one row per card, FindSkillAdjust can stop at the first match.
    if (known == collection.rows_.end())
      collection.rows_.push_back(std::move(row));
    else
      *known = std::move(row);
  }
  collection.RawData = node;
  return collection;
}

std::vector<std::string> SkillAdjustCollection::GetAllSkillAdjustCardIds() const {
  std::vector<std::string> ids;
  for (const SkillAdjust& row : rows_) ids.push_back(row.CardId);
  return ids;
}

std::vector<std::string> SkillAdjustCollection::GetCardIds(SkillAdjustType type) const {
  std::vector<std::string> ids;
  for (const SkillAdjust& row : rows_) {
    if (row.AdjustType() == type) ids.push_back(row.CardId);
  }
  return ids;
}

// The pointer leads into rows_, so it holds only while the collection lives and its rows stay
// unchanged.
const SkillAdjust* SkillAdjustCollection::FindSkillAdjust(std::string_view cardId) const {
  const auto found = std::ranges::find(rows_, cardId, &SkillAdjust::CardId);
  return found == rows_.end() ? nullptr : &*found;
}

SkillAdjustType SkillAdjustCollection::GetSkillAdjustType(std::string_view cardId) const {
  const SkillAdjust* row = FindSkillAdjust(cardId);
  return row ? row->AdjustType() : SkillAdjustType::NONE;
}

std::shared_ptr<CardSkillAdjust> SkillAdjustCollection::CreateCardSkillAdjust(const ICard& card,
                                                                              const SkillReplacer& replacer) const {
  const SkillAdjust* row = FindSkillAdjust(card.Id);
  if (!row) return nullptr;
  auto adjust = std::make_shared<CardSkillAdjust>();
  adjust->AdjustType = row->AdjustType();
  adjust->PrimaryAdjustType = row->PrimaryAdjustType;
  adjust->SecondaryAdjustType = row->SecondaryAdjustType;
  adjust->Child1AdjustType = row->Child1AdjustType;
  adjust->Child2AdjustType = row->Child2AdjustType;
  // Both calls share one GenerativeName, so a name from the secondary skill replaces one from the
  // primary.
  adjust->Primary = row->CreateSkill(card, true, replacer, adjust->GenerativeName);
  adjust->Secondary = row->CreateSkill(card, false, replacer, adjust->GenerativeName);
  adjust->IsAlternativePrimary = row->HasAlternativeSkillId();
  adjust->IsAlternativeSecondary = row->HasAlternativeComboId();
  return adjust;
}

}  // namespace game
