/*
 * Lays out the master records for MessagePack and builds the profile-card master from text tables.
 * Each layout serves both directions: the Members object passed in decides whether a field is read
 * or written, so one list of calls keeps reader and writer in step. The lists of a whole master go
 * through a helper that refuses a missing one, and two text fields go through one that fills a gap
 * from a neighbouring field. The table reader produces the same profile-card records that these
 * layouts describe.
 */
#include "game/services/data/master_file.h"

#include "game/definitions/cards/master_table.h"

namespace game {
namespace {

// A text that takes another's value when the file has none.
void TextOr(Members& m, std::string_view name, std::string& text, const std::string& standard) {
  if (!m.IsReading()) {
    m(name, text);
    return;
  }
  // The optional tells an absent member from an empty one: a text that is present but empty stays
  // empty, and only an absent one takes the standard.
  std::optional<std::string> present;
  m(name, present);
  text = present ? std::move(*present) : standard;
}

// A master without one of its lists is none: taking it would empty what the program knows.
template <class Row>
void Rows(Members& m, std::string_view name, std::vector<Row>& rows) {
  if (!m.IsReading()) {
    m(name, rows);
    return;
  }
  std::optional<std::vector<Row>> present;
  m(name, present);
  // Thrown before the target is touched, so the caller's list keeps its content. A list that is
  // present but empty passes.
  if (!present) throw MessagePackError("The master has no " + std::string(name) + ".");
  rows = std::move(*present);
}

}  // namespace

void Describe(Members& m, CardDTO& row) {
  m("Id", row.Id)("No", row.No)("Name", row.Name)("Kana", row.Kana)("Document", row.Document)("RootId", row.RootId);
  m("OriginalId", row.OriginalId)("Rarity", row.Rarity)("MaxLevel", row.MaxLevel)("Element", row.Element);
  m("SkillId", row.SkillId)("SkillMaxLevel", row.SkillMaxLevel);
  m("ComboSkillId", row.ComboSkillId)("ComboSkillMaxLevel", row.ComboSkillMaxLevel);
  m("BaseHp", row.BaseHp)("CoefficientHp", row.CoefficientHp);
  m("BaseAttack", row.BaseAttack)("CoefficientAttack", row.CoefficientAttack);
  m("Cost", row.Cost)("DeckLimitCount", row.DeckLimitCount)("BaseExp", row.BaseExp)("SpecialExp", row.SpecialExp);
  m("SalePrice", row.SalePrice)("SaleReverseCoin", row.SaleReverseCoin);
  m("CoefficientNeedPowerUpGold", row.CoefficientNeedPowerUpGold)("Type", row.Type);
  m("CvType", row.CvType)("VoiceActor", row.VoiceActor)("VoiceEndDt", row.VoiceEndDt);
  m("ExpTableType", row.ExpTableType)("CvRich", row.CvRich)("CvIntroVoiceNum", row.CvIntroVoiceNum);
  // Needs row.Id to be read already, so it must stay behind the first call: a card with Id "c1"
  // and no AssetId gets "c1".
  TextOr(m, "AssetId", row.AssetId, row.Id);
  m("ReleaseDt", row.ReleaseDt)("EvolutionState", row.EvolutionState);
  m("MaxHpPlus", row.MaxHpPlus)("MaxAttackPlus", row.MaxAttackPlus);
  m("NotificationTargetCardId", row.NotificationTargetCardId)("IsEvolutionMaterial", row.IsEvolutionMaterial);
  m("GeneralEvolutionStartDt", row.GeneralEvolutionStartDt);
}

void Describe(Members& m, SkillGroupDTO& row) {
  m("GroupId", row.GroupId)("Desc", row.Desc)("Keep", row.Keep)("Icon", row.Icon)("Birth", row.Birth);
  m("Exec", row.Exec)("Die", row.Die)("Cond", row.Cond)("CondSt", row.CondSt)("Method", row.Method)("Const", row.Const);
}

void Describe(Members& m, SkillDTO& row) {
  m("ID", row.ID)("GroupId", row.GroupId)("Name", row.Name)("Var", row.Var);
}

void Describe(Members& m, SkillLevelDTO& row) {
  m("ID", row.ID)("Level", row.Level)("EffectValue", row.EffectValue);
}

void Describe(Members& m, CardEvolutionsDTO& row) {
  m("SourceCardID", row.SourceCardID)("EvolutionCardID", row.EvolutionCardID)("EvolutionType", row.EvolutionType);
}

void Describe(Members& m, CardLevelDTO& row) {
  m("ExpTableType", row.ExpTableType)("Level", row.Level)("IncreaseExp", row.IncreaseExp);
}

void Describe(Members& m, SkillSearchDTO& row) {
  m("Id", row.Id)("Name", row.Name)("Keyword", row.Keyword);
  TextOr(m, "KeywordCombo", row.KeywordCombo, row.Keyword);
  m("OrderNo", row.OrderNo)("ReleasedData", row.ReleasedData);
}

void Describe(Members& m, MasterRows& rows) {
  Rows(m, "CardMastList", rows.Cards);
  Rows(m, "SkillGroupDtos", rows.SkillGroups);
  Rows(m, "SkillDtos", rows.Skills);
  Rows(m, "SkillLevelDtos", rows.SkillLevels);
  Rows(m, "CardEvolutionsDtos", rows.CardEvolutions);
  Rows(m, "CardLevelDtos", rows.CardLevels);
  Rows(m, "SkillSearchDTOs", rows.SkillSearch);
}

// Absent grades are skipped and leave no gap, so an index in the result equals the slot only if no
// earlier slot is empty. With slots 0 and 2 filled the result has two texts and MaxGrade gives 2.
std::vector<std::string> ProfileCardSkinItemDTO::GradeParts() const {
  std::vector<std::string> parts;
  for (const std::optional<std::string>& part : GradePartsJson) {
    if (part) parts.push_back(*part);
  }
  return parts;
}

void ProfileCardSkinItemDTO::Describe(Members& m) {
  m("Category", Category)("ItemId", ItemId)("Name", Name)("Rarity", Rarity);
  // The array is spread over five named members, and slot 0 is grade 1. A longer array would need
  // its further slots named here, too.
  m("Grade1PartsJson", GradePartsJson[0])("Grade2PartsJson", GradePartsJson[1])("Grade3PartsJson", GradePartsJson[2]);
  m("Grade4PartsJson", GradePartsJson[3])("Grade5PartsJson", GradePartsJson[4]);
  m("DataJson", DataJson)("SkinCoin", SkinCoin)("SaleSkinCoin", SaleSkinCoin);
}

void ProfileCardCharaDTO::Describe(Members& m) {
  m("CardId", CardId)("Rarity", Rarity)("SkinCoin", SkinCoin)("SaleSkinCoin", SaleSkinCoin);
}

void ProfileCardMaster::Describe(Members& m) {
  Rows(m, "ProfileCardItems", ProfileCardItems);
  Rows(m, "ProfileCardCharas", ProfileCardCharas);
}

ProfileCardMaster ReadProfileCardTables(const std::string& folder) {
  constexpr const char* FIRST_GRADE_TEXT = "#f5ead4";  // the colour that it has otherwise is hard to read on red
  ProfileCardMaster master;
  MasterTable skins(folder + "/profile_skins.txt");
  skins.Read([&] {
    ProfileCardSkinItemDTO skin;
    skin.Category = skins.Text("Category");
    skin.ItemId = skins.Text("Id");
    skin.Name = skins.Text("Name");
    skin.Rarity = skins.Value<int>("Rarity");
    const auto grades = skins.Value<std::size_t>("Grades");
    // Must come before the loop below, which takes the count as its bound for writing into the
    // array. Zero is refused because slot 0 is filled in any case.
    if (grades < 1 || grades > skin.GradePartsJson.size()) skins.Fail("a skin has from one to five grades");
    const std::string particle = skins.Text("Particle");
    skin.GradePartsJson[0] = JsonNode::Object({{"text_color", FIRST_GRADE_TEXT}}).Write();
    // With three grades, slots 1 and 2 are filled here and 3 and 4 stay absent, so MaxGrade gives
    // 3. A grade without a particle gets "{}", because an absent slot would not count as a grade.
    for (std::size_t grade = 1; grade < grades; ++grade)
      skin.GradePartsJson[grade] = particle.empty() ? "{}" : JsonNode::Object({{"particle", particle}}).Write();
    skin.SkinCoin = skins.Value<int>("SkinCoin");
    skin.SaleSkinCoin = skins.Value<int>("SaleSkinCoin");
    skins.Text("Look");  // is for the painter
    master.ProfileCardItems.push_back(std::move(skin));
  });
  MasterTable charas(folder + "/profile_charas.txt");
  charas.Read([&] {
    // The braces fill ProfileCardCharaDTO by position, so this order must follow that of its
    // fields. The last three are all ints, and a swap among them would still compile.
    master.ProfileCardCharas.push_back({charas.Text("Card"), charas.Value<int>("Rarity"), charas.Value<int>("SkinCoin"),
                                        charas.Value<int>("SaleSkinCoin")});
  });
  return master;
}

}  // namespace game
