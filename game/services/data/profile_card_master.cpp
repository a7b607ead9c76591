/*
 * Keeps the rows that describe skins and characters for profile cards, and turns them into models
 * on request. UpdateMaster replaces what a registry held, so references taken from it before must
 * not be used afterwards. The generator keeps no rows of its own: each call reads the registries
 * again, and a character's card comes from the use case beside them.
 */
#include "game/services/data/profile_card_master.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/text.h"
#include "engine/run/container.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/services/app/application.h"

namespace game {

void ProfileCardSkinMasterRegistry::UpdateMaster(std::vector<ProfileCardSkinItemDTO> rows) {
  rows_ = std::move(rows);
  categories_.Clear();
  // The index holds copies, under the category text just as the row spells it. Clearing it first
  // keeps rows of the previous master from staying beside the new ones.
  for (const ProfileCardSkinItemDTO& row : rows_) categories_[row.Category].push_back(row);
}

const std::vector<ProfileCardSkinItemDTO>& ProfileCardSkinMasterRegistry::GetCategoryItems(
    ProfileCardSkinCategory category) const {
  // A category without rows has no entry, so it throws here rather than giving an empty list;
  // GetItem and MaxGrade inherit that.
  if (const auto* rows = categories_.Find(ToLower(EnumName(category)))) return *rows;
  throw std::invalid_argument(
      Format("The master of profile cards has no skins of the category {0}", {EnumName(category)}));
}

const ProfileCardSkinItemDTO& ProfileCardSkinMasterRegistry::GetItem(ProfileCardSkinCategory category,
                                                                     std::string_view itemId) const {
  const auto& rows = GetCategoryItems(category);
  // Exactly one match will do: an id that occurs twice in its category is refused just like one
  // that is missing.
  if (std::ranges::count(rows, itemId, &ProfileCardSkinItemDTO::ItemId) != 1) {
    throw std::invalid_argument(Format("{0}に{1}: {2}のアイテムは存在しません。",
                                       {"ProfileCardSkinMasterRegistry", EnumName(category), itemId}));
  }
  return *std::ranges::find(rows, itemId, &ProfileCardSkinItemDTO::ItemId);
}

int ProfileCardSkinMasterRegistry::MaxGrade(ProfileCardSkinCategory category) const {
  int highest = 0;
  for (const ProfileCardSkinItemDTO& row : GetCategoryItems(category)) highest = std::max(highest, row.MaxGrade());
  return highest;
}

void ProfileCardCharaRegistry::UpdateMaster(const std::vector<ProfileCardCharaDTO>& rows) {
  rows_.Clear();
  for (const ProfileCardCharaDTO& row : rows) {
    // Must come before the assignment below, which would silently overwrite the first row of the
    // same card.
    if (rows_.Find(row.CardId))
      throw std::invalid_argument("The master of profile cards has a character twice: " + row.CardId);
    rows_[row.CardId] = row;
  }
}

const ProfileCardCharaDTO& ProfileCardCharaRegistry::GetCharaDTO(std::string_view cardId) const {
  if (const ProfileCardCharaDTO* row = rows_.Find(cardId)) return *row;
  throw std::invalid_argument(Format("Id : {0} don't contain in ProfileCardCharaRegistry.", {cardId}));
}

namespace {

ProfileCardSkinModel SkinOfRow(const ProfileCardSkinItemDTO& row) {
  // Empty text stands for no data and gives an empty node, as it is not valid JSON to parse.
  const auto parse = [](const std::string& text) { return text.empty() ? JsonNode() : JsonNode::Parse(text); };
  ProfileCardSkinModel skin{AppModel::ParseEnum(row.Category, ProfileCardSkinCategory::UNKNOWN),
                            row.ItemId,
                            row.Name,
                            row.Rarity,
                            row.SkinCoin,
                            row.SaleSkinCoin};
  // An empty look still adds a node, so the position in GradeParts stays the same as in the row.
  for (const std::string& look : row.GradeParts()) skin.GradeParts.push_back(parse(look));
  skin.Data = parse(row.DataJson);
  return skin;
}

std::vector<ProfileCardSkinModel> SkinsOfRows(const std::vector<ProfileCardSkinItemDTO>& rows) {
  std::vector<ProfileCardSkinModel> skins;
  for (const ProfileCardSkinItemDTO& row : rows) skins.push_back(SkinOfRow(row));
  return skins;
}

}  // namespace

const ProfileCardModelGenerator& ProfileCardModelGenerator::Instance() {
  return *Application::Services().Resolve<ProfileCardModelGenerator>();
}

ProfileCardSkinModel ProfileCardModelGenerator::CreateSkin(ProfileCardSkinCategory category,
                                                           std::string_view id) const {
  return SkinOfRow(master_.Skins.GetItem(category, id));
}

std::vector<ProfileCardSkinModel> ProfileCardModelGenerator::CreateCategorySkins(
    ProfileCardSkinCategory category) const {
  return SkinsOfRows(master_.Skins.GetCategoryItems(category));
}

// Without rows this gives an empty list, whereas CreateCategorySkins throws for a category that
// has none.
std::vector<ProfileCardSkinModel> ProfileCardModelGenerator::CreateAllSkins() const {
  return SkinsOfRows(master_.Skins.GetAllItem());
}

ProfileCardCharaModel ProfileCardModelGenerator::CreateChara(std::string_view cardId) const {
  // Looked up first, so that a card outside the master throws before a reference card is made for
  // it.
  const ProfileCardCharaDTO& row = master_.Charas.GetCharaDTO(cardId);
  return {cards_.CreateReferenceMetaCard(cardId, true), row.Rarity, row.SkinCoin, row.SaleSkinCoin};
}

std::vector<ProfileCardCharaModel> ProfileCardModelGenerator::CreateAllCharas() const {
  std::vector<ProfileCardCharaModel> charas;
  for (const ProfileCardCharaDTO& row : master_.Charas.GetAllChara()) charas.push_back(CreateChara(row.CardId));
  return charas;
}

}  // namespace game
