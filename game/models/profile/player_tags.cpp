/*
 * Keeps a player's tags in a sortable list and runs the editing of the two profile slots. Clicks
 * on a slot button or a tag cell do not alter the slots; they publish through edit_ what is to be
 * done. The slots change in EditEndProfileTags, which also ends the editing mode. The current mode
 * lives in mode_, and both click handlers decide by it and by what the slots hold.
 */
#include "game/models/profile/player_tags.h"

#include <algorithm>
#include <stdexcept>

#include "game/definitions/app/app_model.h"

namespace game {
namespace {

constexpr int MAX_COUNT = 999;

// An empty slot is a null tag and matches no id.
bool HasId(const TagDetail& tag, std::string_view tagId) {
  return tag && tag->Tag.Id == tagId;
}

}  // namespace

// The tag and the player's possession of it lie in the same node. Count is capped here, so 1500 is
// stored as 999 and GetTotalCount adds up capped numbers.
TagDetailModel::TagDetailModel(const JsonNode& node)
    : Tag(node),
      FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      Count(std::min(AppModel::ParseJSONValue(node, "count", 0), MAX_COUNT)),
      LatestGetTime(AppModel::ParseJSONValue(node, "latest_get_time", 0.0)),
      LatestLevelUpTime(AppModel::ParseJSONValue(node, "latest_levelup_time", 0.0)),
      Description(AppModel::ParseJSONValue(node, "desc", "")),
      AchievementId(AppModel::ParseJSONValue(node, "tag_display_id", 0)),
      UserNum(AppModel::ParseJSONValue(node, "user_num", -1)),
      RarityName(AppModel::ParseJSONValue(node, "tag_rarity_name", "")),
      RarityLevel(AppModel::ParseJSONValue(node, "rarity_level", 0)) {}

TagDetail TagDetailModel::ReadIfSent(const JsonNode& node) {
  return node.Kind() == JsonKind::Object ? std::make_shared<TagDetailModel>(node) : nullptr;
}

TagDetailLevelListModel::TagDetailLevelListModel(const JsonNode& node)
    : OwnTagLevel(AppModel::ParseJSONValue(node, "own_tag_level", 1)),
      MaxLevel(AppModel::ParseJSONValue(node, "max_level", 1)) {
  // The maximum is sent once for the list, so it is written into the tag of each level as it is
  // added.
  for (const JsonNode& level : node["tag"].Items()) levels_.emplace_back(level).Tag.MaxLevel = MaxLevel;
}

// A negative index becomes a huge unsigned number in the cast, so at() throws for it as well.
const TagDetailModel& TagDetailLevelListModel::DetailAtIndex(int index) const {
  return levels_.at(static_cast<std::size_t>(index));
}

TagListModel::TagListModel(const JsonNode& node)
    : BattleWonCount(AppModel::ParseJSONValue(node, "battle_won_count", 0)),
      LoginCount(AppModel::ParseJSONValue(node, "login_count", 0)),
      profileTags_(ProfileTags(TagDetailModel::ReadIfSent(node["tag1"]), TagDetailModel::ReadIfSent(node["tag2"]))),
      mode_(ModeChange()),
      edit_(Edit()) {
  for (const JsonNode& item : node["tag"].Items()) {
    auto tag = std::make_shared<TagDetailModel>(item);
    // Count() is still the size before this tag is added, so the numbers start at 0. It must be
    // set now because the list holds pointers to const.
    tag->OrderNo = Count();
    tags_.push_back(std::move(tag));
  }
}

// Counts of 3, 0 and 2 give 2 here and 5 in GetTotalCount.
int TagListModel::GetCount() const {
  return static_cast<int>(std::ranges::count_if(tags_, &TagDetailModel::IsGet));
}

int TagListModel::GetTotalCount() const {
  int total = 0;
  for (const TagDetail& tag : tags_) total += tag->Count;
  return total;
}

TagDetail TagListModel::GetTagAt(int index) const {
  return index >= 0 && index < Count() ? tags_[static_cast<std::size_t>(index)] : nullptr;
}

// Copies the pointers and not the details, and keeps the order of the last sort.
std::vector<TagDetail> TagListModel::Filter(const std::function<bool(const TagDetailModel&)>& predicate) const {
  std::vector<TagDetail> kept = tags_;
  std::erase_if(kept, [&](const TagDetail& tag) { return !predicate(*tag); });
  return kept;
}

void TagListModel::SetSort(TagSort sort) {
  if (EnumName(sort).empty()) return;
  // The negated key puts the largest first, and OrderNo settles ties: counts 5, 9, 5 in server
  // order come out as 9, then the first 5, then the second. Where each key is 0, OrderNo alone
  // decides and the server's order returns.
  std::ranges::sort(tags_, {}, [sort](const TagDetail& tag) {
    const double key = sort == TagSort::COUNT ? tag->Count : sort == TagSort::GETTIME ? tag->LatestGetTime : 0;
    return std::pair(-key, tag->OrderNo);
  });
}

std::optional<int> TagListModel::GetProfileTagNumber(std::string_view tagId) const {
  // Without this a slot whose tag has an empty id would match.
  if (tagId.empty()) return std::nullopt;
  if (HasId(Tag1(), tagId)) return 1;
  if (HasId(Tag2(), tagId)) return 2;
  return std::nullopt;
}

TagDetail TagListModel::GetSelectProfileTag(game::EditMode state) const {
  switch (state) {
    case game::EditMode::Non:
      return nullptr;
    case game::EditMode::Tag1:
      return Tag1();
    case game::EditMode::Tag2:
      return Tag2();
  }
  throw std::out_of_range("state");
}

bool TagListModel::IsEditingTagFromId(std::string_view tagId) const {
  return HasId(GetSelectProfileTag(edit_.Value().Mode), tagId);
}

// With no slot in edit, a click opens that slot; a click on the open slot closes it. If Tag1 is
// open and Tag2 is clicked, the result is a Swap with the mode left at Tag1, unless both slots are
// empty, when the edit just moves to Tag2. ScrollToTop is false in both cases of the other slot.
void TagListModel::OnClickTagButton(game::EditMode button) {
  const game::EditMode current = EditMode();
  const bool isOtherSlot = current != game::EditMode::Non && current != button;
  const bool isSwap = isOtherSlot && !IsEmptyProfileTags();
  const game::EditMode next = isSwap ? current : current == button ? game::EditMode::Non : button;
  // Sent before the edit, so that whoever hears the edit finds the new mode in EditMode().
  mode_.Send({next, !isOtherSlot});
  edit_.Send({isSwap ? EditProcess::Swap : EditProcess::Non, next});
}

// Say the slots hold A and B and Tag1 is open: clicking A sends RemoveTag, B sends Swap and C
// sends Tag. With no slot open, A or B sends RemoveTag and C sends Cell. The target must not be
// null.
void TagListModel::OnClickCell(TagDetail target) {
  const game::EditMode mode = EditMode();
  const game::EditMode slot = HasId(Tag1(), target->Tag.Id)   ? game::EditMode::Tag1
                              : HasId(Tag2(), target->Tag.Id) ? game::EditMode::Tag2
                                                              : game::EditMode::Non;
  if (slot == game::EditMode::Non) {
    edit_.Send({mode == game::EditMode::Non ? EditProcess::Cell : EditProcess::Tag, mode, std::move(target)});
  } else if (mode == game::EditMode::Non || mode == slot) {
    // Names the slot that holds the tag, since mode may be Non here.
    edit_.Send({EditProcess::RemoveTag, slot, std::move(target)});
  } else {
    edit_.Send({EditProcess::Swap, mode, std::move(target)});
  }
}

void TagListModel::EditEndProfileTags(TagDetail tag1, TagDetail tag2) {
  // The tags go first, so that listeners to the end of editing already see the new ones.
  profileTags_.Send({std::move(tag1), std::move(tag2)});
  mode_.Send(ModeChange());
}

}  // namespace game
