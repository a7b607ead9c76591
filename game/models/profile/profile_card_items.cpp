/*
 * Reads the owned copies of card items from JSON, works out which are surplus, writes them for a
 * sale and describes a single item for display. The id's key depends on the category: "card_id"
 * for a character, "item_id" for a skin, both in reading and in writing. A ProfileCardItemList
 * hands out references and pointers to its own entries, so it must outlive their use.
 * ProfileCardItemService instead keeps one joined list of skins and characters, and asks the
 * generator for the master's side of an item at each call.
 */
#include "game/models/profile/profile_card_items.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/base/time/date_time_utils.h"

namespace game {

namespace {

const char* IdKeyOf(ProfileCardItemCategory category) {
  return ProfileCardDefinition::IsChara(category) ? "card_id" : "item_id";
}

std::string DayOfLatestCopy(const ProfileCardPossession& possession) {
  return DateTimeUtils::FormatFromUnixTime(possession.LatestGetTime, true, "yyyy/MM/dd");
}

}  // namespace

ProfileCardPossession ProfileCardPossession::Read(const JsonNode& node, ProfileCardItemCategory category) {
  // A missing id raises std::invalid_argument before an entry is made; a character has its own
  // message, so the check below is in effect for skins. Count and time are optional and fall back
  // to 0.
  if (ProfileCardDefinition::IsChara(category) && !node.Has("card_id"))
    throw std::invalid_argument("ProfileCardPossessionCharaのCardIdにnullは指定できません。");
  if (!node.Has(IdKeyOf(category))) throw std::invalid_argument("ProfileCardItemIdのItemIdにnullは指定できません。");
  return {{category, std::string(node[IdKeyOf(category)].Value())},
          AppModel::ParseJSONValue<std::int64_t>(node, "count", 0),
          AppModel::ParseJSONValue(node, "latest_get_time", 0.0)};
}

ProfileCardItemList::ProfileCardItemList(const JsonNode& node) {
  for (const JsonMember& member : node.Members()) {
    // Keys are matched without regard to case, so "frame" finds FRAME. A key that names no
    // category, or whose value is not a container, is passed over rather than refused.
    const auto category =
        EnumNamed<ProfileCardItemCategory>(ToUpper(member.Key())).value_or(ProfileCardItemCategory::UNKNOWN);
    if (category == ProfileCardItemCategory::UNKNOWN || !member.value.IsContainer()) continue;
    if (items_.contains(category) && !ProfileCardDefinition::IsChara(category))
      throw FormatError("The list of items has a category twice: " + std::string(member.Key()));
    // Emptying the list first matters for characters, the one category that may come twice: the
    // later list replaces the earlier one instead of adding to it.
    ProfileCardPossessions& items = items_[category] = {};
    for (const JsonNode& item : member.value.Items()) items.push_back(ProfileCardPossession::Read(item, category));
  }
}

const ProfileCardPossessions& ProfileCardItemList::GetAllItems(ProfileCardItemCategory category) const {
  // The result is a reference, so the empty list has to live on after the call; it is shared by
  // all lists.
  static const ProfileCardPossessions NONE;
  const auto found = items_.find(category);
  return found == items_.end() ? NONE : found->second;
}

// Searches in the order of the JSON and gives the first match. The pointer leads into this list
// and must not outlive it.
const ProfileCardPossession* ProfileCardItemList::Find(ProfileCardItemCategory category,
                                                       std::string_view itemId) const {
  for (const ProfileCardPossession& item : GetAllItems(category)) {
    if (item.ItemId.Value == itemId) return &item;
  }
  return nullptr;
}

// Two surplus copies of a character give its "card_id", the category "chara" in lower case and a
// "sale_count" of 2.
JsonNode ProfileCardExtraItemModel::ToJSON() const {
  JsonNode node = JsonNode::Object();
  node.Set(IdKeyOf(ItemId.Category), ItemId.Value);
  node.Set("category", ToLower(EnumName(ItemId.Category)));
  node.Set("sale_count", ExtraCount);
  return node;
}

ProfileCardExtraItemListModel::ProfileCardExtraItemListModel(const std::vector<ProfileCardCharaModel>& charaMasters,
                                                             const ProfileCardPossessions& charas,
                                                             const std::vector<ProfileCardSkinModel>& skinMasters,
                                                             const ProfileCardPossessions& skins) {
  for (const ProfileCardPossession& chara : charas) {
    const auto isIt = [&](const ProfileCardCharaModel& master) { return master.Card->Id == chara.ItemId.Value; };
    // One copy of a character is kept: of 3 owned, 2 are surplus.
    if (chara.Count > 1 && std::ranges::any_of(charaMasters, isIt))
      AllExtraItems.push_back({chara.ItemId, chara.Count - 1});
  }
  for (const ProfileCardPossession& skin : skins) {
    const auto master = std::ranges::find_if(
        skinMasters, [&](const ProfileCardSkinModel& model) { return skin.ItemId.Equals(model.Category, model.Id); });
    // A skin keeps as many copies as it has grades: with 3 grades and 5 copies, 2 are surplus,
    // while exactly 3 copies leave none and add no entry.
    if (master != skinMasters.end() && skin.Count > master->MaxGrade())
      AllExtraItems.push_back({skin.ItemId, skin.Count - master->MaxGrade()});
  }
}

ProfileCardItemSaleResultModel::ProfileCardItemSaleResultModel(const JsonNode& node, const RewardReader& reader)
    : DistRewards(node, reader) {
  for (const JsonNode& item : node["profile_card_item"].Items())
    ProfileCardItem.push_back(ImmutableBeforeAfterModel<std::int64_t>::Read(item, "count"));
}

ProfileCardItemService::ProfileCardItemService(const IProfileCardModelGenerator& generator,
                                               ProfileCardPossessions skins, const ProfileCardPossessions& charas)
    : generator_(generator), owned_(std::move(skins)) {
  owned_.insert(owned_.end(), charas.begin(), charas.end());
}

ProfileCardPossession ProfileCardItemService::PossessionOf(const ProfileCardItemId& id) const {
  // The whole id is compared, category and value, so a skin and a character with the same value
  // are not mixed up. What is not owned comes back with a count and a time of 0, which lets the
  // detail methods describe it too.
  const auto found = std::ranges::find(owned_, id, &ProfileCardPossession::ItemId);
  return found == owned_.end() ? ProfileCardPossession{id} : *found;
}

PossessionSkinItemDetailDTO ProfileCardItemService::DetailSkinDTO(const ProfileCardItemId& id) const {
  const ProfileCardSkinCategory category = ProfileCardDefinition::SkinCategory(id.Category);
  const ProfileCardSkinModel skin = generator_.CreateSkin(category, id.Value);
  const ProfileCardPossession owned = PossessionOf(id);
  std::vector<ProfileCardSkinAssetDTO> assets;
  // Grades count from 1, as SkinDTO looks up its part at grade - 1. Every grade gets a picture,
  // however few copies are owned; the current grade is given apart and is 0 without a copy.
  for (int grade = 1; grade <= skin.MaxGrade(); ++grade)
    assets.push_back(ProfileCardSkinAssetDTO::WithSkin(category, SkinDTO(skin, grade)));
  return {skin, skin.Grade(owned.Count), skin.MaxGrade(), DayOfLatestCopy(owned), owned.Count, std::move(assets)};
}

PossessionCharaDetailDTO ProfileCardItemService::DetailCharaDTO(const ProfileCardItemId& id) const {
  const ProfileCardCharaModel chara = generator_.CreateChara(id.Value);
  const ProfileCardPossession owned = PossessionOf(id);
  return {chara.Card, chara.Rarity, chara.SkinCoin, DayOfLatestCopy(owned), owned.Count};
}

}  // namespace game
