/*
 * Keeps the profile card boxes that have been loaded so far, with the master data of their kinds,
 * and prepares the result of opening one for display. The list grows by pages through AddBoxList.
 * TotalCount is the server's number and may exceed the number of boxes held here.
 */
#include "game/models/profile/profile_card_boxes.h"

#include <algorithm>
#include <stdexcept>

namespace game {

// Both ids are required, and an empty one throws.
ProfileCardBox ProfileCardBox::Read(const JsonNode& node) {
  if (node["box_uqid"].Value().empty()) throw std::invalid_argument("BoxUqIdはnullです。");
  if (node["box_id"].Value().empty()) throw std::invalid_argument("BoxIdはnullです。");
  return {std::string(node["box_uqid"].Value()), std::string(node["box_id"].Value())};
}

ProfileCardBoxMast ProfileCardBoxMast::Read(const JsonNode& node) {
  const auto text = [&node](std::string_view key) { return std::string(node[key].Value()); };
  return {text("box_id"), text("box_name"), text("desc_url"), text("box_design"),
          AppModel::ParseJSONValue(node, "to_datetime", 0.0)};
}

ProfileCardBoxList::ProfileCardBoxList(const JsonNode& node)
    : TotalCount(AppModel::ParseJSONValue(node, "profile_card_box_count", 0)) {
  for (const JsonNode& box : node["profile_card_box"].Items()) boxes_.push_back(ProfileCardBox::Read(box));
  for (const JsonNode& kind : node["profile_card_box_mast"].Items()) kinds_.push_back(ProfileCardBoxMast::Read(kind));
}

// The pointer leads into boxes_, so do not keep it across AddBoxList or RemoveBox.
const ProfileCardBox* ProfileCardBoxList::FindBox(int index) const {
  return index >= 0 && index < CurrentCount() ? &boxes_[index] : nullptr;
}

// For an unknown id the result carries that id, empty texts and a ToTime of -1, so callers need no
// null check.
ProfileCardBoxMast ProfileCardBoxList::FindBoxMast(std::string_view id) const {
  const auto found = std::ranges::find(kinds_, id, &ProfileCardBoxMast::BoxId);
  return found == kinds_.end() ? ProfileCardBoxMast{.BoxId = std::string(id), .ToTime = -1} : *found;
}

// rangeFrom counts from 1. With 20 boxes held, a page from 21 goes in at offset 20, the end, and
// so does one from 41, because the offset is limited to the present count.
void ProfileCardBoxList::AddBoxList(int rangeFrom, const ProfileCardBoxList& page) {
  TotalCount = page.TotalCount;
  std::vector<ProfileCardBox> all = boxes_;
  all.insert(all.begin() + std::min(rangeFrom - 1, CurrentCount()), page.boxes_.begin(), page.boxes_.end());
  boxes_.clear();
  // Pages can overlap, and the first of equal boxes stays. A, B, C with a page C, D from 3 becomes
  // A, B, C, D, C and then A, B, C, D.
  for (const ProfileCardBox& box : all) {
    if (std::ranges::find(boxes_, box) == boxes_.end()) boxes_.push_back(box);
  }
  // A kind that is already known keeps its present data.
  for (const ProfileCardBoxMast& kind : page.kinds_) {
    if (std::ranges::find(kinds_, kind.BoxId, &ProfileCardBoxMast::BoxId) == kinds_.end()) kinds_.push_back(kind);
  }
}

// TotalCount falls by one even if the box was not loaded, so call this once for each box that is
// gone.
void ProfileCardBoxList::RemoveBox(const std::string& boxUqId) {
  std::erase_if(boxes_, [&](const ProfileCardBox& box) { return box.BoxUqId == boxUqId; });
  --TotalCount;
}

ProfileCardBoxOpenResult::ProfileCardBoxOpenResult(const JsonNode& node)
    : BoxUqId(node["box_uqid"].Value()),
      Category(AppModel::ParseEnum(node, "category", ProfileCardItemCategory::UNKNOWN)),
      CardId(node["card_id"].Value()),
      ItemId(node["item_id"].Value()),
      ProfileCardBoxBeforeAfter(ImmutableBeforeAfterModel<int>::Read(node, "profile_card_box_count")),
      ItemCountBeforeAfter(ImmutableBeforeAfterModel<int>::Read(node, "count")) {}

ProfileCardBoxOpenResultDTO ProfileCardBoxOpenResultDTO::Of(const ProfileCardBoxOpenResult& result,
                                                            const IProfileCardModelGenerator& master) {
  // A card id marks a character, which has no grades, so the grade fields keep their defaults.
  if (!result.CardId.empty()) {
    const ProfileCardCharaModel chara = master.CreateChara(result.CardId);
    return {result.Category, chara.Card->AssetId, chara.Card->Name_JP, chara.Rarity};
  }
  const ProfileCardSkinModel skin =
      master.CreateSkin(ProfileCardDefinition::SkinCategory(result.Category), result.ItemId);
  // The grade follows from the number owned after opening and is at least 1.
  const int grade = std::max(skin.Grade(result.ItemCountBeforeAfter.After), 1);
  // The two skins at the end show the item at grade 1 and at the grade reached.
  return {result.Category,  result.ItemId,       skin.Name, skin.Rarity, grade, result.IsGradeUp(skin.MaxGrade()),
          SkinDTO(skin, 1), SkinDTO(skin, grade)};
}

// The user and the time of the like share one node; a missing time becomes 0.
ProfileCardLikedUser::ProfileCardLikedUser(const JsonNode& node)
    : UserModel(node), LikeReceiveTime(AppModel::ParseJSONValue(node, "like_receive_time", 0.0)) {}

}  // namespace game
