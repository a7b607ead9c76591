/*
 * Reads friends and the answers about them, then filters, sorts and groups them for display. A
 * list usually passes through FriendListSortFilter, which ends in FriendSorter, and then into
 * FriendListTable, which splits it by days since the last play. The table answers from the
 * sections or from the flat list depending on the order asked for, so its callers must pass the
 * same order that they sorted by. Friends are shared pointers: a change to one shows wherever it
 * is held.
 */
#include "game/models/profile/friends.h"

#include <stdexcept>

#include "game/base/time/date_time_utils.h"
#include "game/models/cards/card_filter.h"
#include "game/models/profile/profile_card.h"

namespace game {
namespace {

// One row of the table below; isDescending means that the latest time comes first.
struct FriendOrder {
  FriendSort sort;
  std::string_view title, shortTitle;
  bool isDescending;
};

constexpr FriendOrder FRIEND_ORDERS[] = {
    {FriendSort::LAST_PLAY_TIME_NEW, "最終プレイ日（新しい順）", "最終プレイ日(新)", true},
    {FriendSort::LAST_PLAY_TIME_OLD, "最終プレイ日（古い順）", "最終プレイ日(古)", false},
    {FriendSort::REGISTER_TIME_NEW, "戦友登録日（新しい順）", "戦友登録日(新)", true},
    {FriendSort::REGISTER_TIME_OLD, "戦友登録日（古い順）", "戦友登録日(古)", false},
};

// For an order outside the table the answer has UNKNOWN as its sort, empty titles and false. Sort
// detects a missing row by comparing that field.
FriendOrder OrderOf(FriendSort sort) {
  const FriendOrder* order = std::ranges::find(FRIEND_ORDERS, sort, &FriendOrder::sort);
  return order == std::end(FRIEND_ORDERS) ? FriendOrder{FriendSort::UNKNOWN, {}, {}, false} : *order;
}

void RemoveFriend(FriendList& friends, std::uint64_t userId) {
  std::erase_if(friends, [userId](const auto& player) { return player->UserId == userId; });
}

// Must stay ascending, since SectionOf searches it by bisection, and must have one entry fewer
// than COUNT.
constexpr std::array LAST_PLAY_DAY_LIMITS = {3, 7, 14, 30, 60};  // the last section has none

// Converts a place in the limits to a section and back, as mirroring twice changes nothing. With
// six sections in ascending order, place 0 becomes section 5 and section 5 becomes place 0.
int InDirection(int section, bool isDescending) {
  return isDescending ? section : LastPlaySections::COUNT - 1 - section;
}

}  // namespace

// The server sends "is_protect" only with those who are protected, whatever it puts there.
FriendModel::FriendModel(const JsonNode& node)
    : UserModel(node),
      RegisterTime(static_cast<double>(AppModel::ParseJSONValue<std::int64_t>(node, "regist_time", 0))),
      IsProtect(node["is_protect"] != nullptr) {
  // Without the field the optional stays empty, which differs from a number that was sent as empty
  // text.
  if (node["friend_request_no"] != nullptr) FriendRequestNo = node["friend_request_no"].Value();
}

FriendListModel::FriendListModel(const JsonNode& array) {
  for (const JsonNode& element : array.Items()) Friends.push_back(std::make_shared<FriendModel>(element));
}

void FriendListModel::Remove(std::uint64_t userId) {
  RemoveFriend(Friends, userId);
}

void FriendListModel::ChangeIsFriend(bool isFriend) {
  for (const auto& player : Friends) player->IsFriend = isFriend;
}

FriendApplyResultModel::FriendApplyResultModel(const JsonNode& node)
    : UserId(AppModel::ParseJSONValue<std::uint64_t>(node, "user_id", 0)), UserName(node["user_name"].Value()) {}

FriendDeleteResultModel::FriendDeleteResultModel(const JsonNode& node)
    : Result(ImmutableBeforeAfterModel<int>::Read(node, "curr_friend")) {}

FriendAgreeResultModel::FriendAgreeResultModel(const JsonNode& node, const RewardReader& reader)
    : Friend(node), CurrentFriend(ImmutableBeforeAfterModel<int>::Read(node, "curr_friend")), Message(node, reader) {}

PlayerInfoModel::PlayerInfoModel(const JsonNode& node) : Tags(node), User(node) {
  for (const JsonNode& card : node["profile_card"].Items()) {
    // A card that reads as null is left out, so the list holds no null and may be shorter than the
    // array.
    if (ProfileCardPtr read = ProfileCard::ReadIfSent(card)) ProfileCards.push_back(std::move(read));
  }
}

// --- Orders

bool FriendDefinition::IsDescending(FriendSort sort) {
  return OrderOf(sort).isDescending;
}

std::string_view FriendDefinition::SortTitle(FriendSort sort) {
  return OrderOf(sort).title;
}

std::string_view FriendDefinition::SortTitleShort(FriendSort sort) {
  return OrderOf(sort).shortTitle;
}

FriendList FriendSorter::Sort(FriendSort sort, FriendList friends) {
  // UNKNOWN means unsorted and must be handled before the lookup, whose fallback row would match
  // it.
  if (sort == FriendSort::UNKNOWN) return friends;
  const FriendOrder order = OrderOf(sort);
  if (order.sort != sort) throw std::invalid_argument(std::to_string(static_cast<int>(sort)) + " is invalid.");
  // Negating the time gives the descending order while equal times keep their sequence, which
  // reversing a sorted list would not. Times 100 and 300 become -100 and -300, so 300 comes first.
  std::ranges::stable_sort(friends, {}, [&](const auto& player) {
    const double time = FriendListTable::IsUseSection(sort) ? player->LastPlayTime : player->RegisterTime;
    return order.isDescending ? -time : time;
  });
  return friends;
}

FriendList FriendListSortFilter::Filter(FriendList friends, std::string_view filterName, FriendSort sort) const {
  // Both filters run before the sort, so only the remaining friends are sorted.
  return FriendSorter::Sort(sort, FilterProtectFriend(FilterName(std::move(friends), filterName)));
}

FriendList FriendListSortFilter::FilterName(FriendList friends, std::string_view filterName) {
  return FilterHelper::FilterName(std::move(friends), filterName,
                                  [](const auto& player) { return std::vector{player->Username}; });
}

FriendList FriendListSortFilter::FilterProtectFriend(FriendList friends) const {
  // With the switch off, all pass; with it on, only the protected remain.
  if (isProtectFilter_) std::erase_if(friends, [](const auto& player) { return !player->IsProtect; });
  return friends;
}

// --- Tables

int LastPlaySections::SectionOf(const UserModel& user, bool isDescending, double now) {
  // Finds the first limit that is not below the days: 3 gives place 0, 4 gives place 1, and 61 is
  // past the end and gives place 5. In ascending order, 4 days therefore lands in section 4.
  const auto limit = std::ranges::lower_bound(LAST_PLAY_DAY_LIMITS, DateTimeUtils::GetRestDays(user.LastPlayTime, now));
  return InDirection(static_cast<int>(limit - LAST_PLAY_DAY_LIMITS.begin()), isDescending);
}

std::string LastPlaySections::Title(int section, bool isDescending) {
  const int place = InDirection(section, isDescending);
  // The last place has no entry in the limits, so it needs its own title; looking it up would
  // throw.
  if (place == COUNT - 1) return isDescending ? "それ以上前にプレイ" : "60日より前にプレイ";
  return NumberText(LAST_PLAY_DAY_LIMITS.at(static_cast<std::size_t>(place))) + "日以内にプレイ";
}

void FriendListTable::SetFilteredFriends(FriendList filteredFriends, bool isDescending, double now) {
  filtered_ = std::move(filteredFriends);
  // Built from filtered_, because the parameter has been moved from. Friends keep their given
  // order within a section, so the list must arrive sorted, with isDescending matching that sort.
  sections_ = {filtered_, isDescending, now};
}

// Changes the full list only; the filtered list and the sections still hold the friend.
void FriendListTable::Delete(std::uint64_t deleteUserId) {
  RemoveFriend(all_, deleteUserId);
}

bool FriendListTable::IsUseSection(FriendSort sort) {
  return sort == FriendSort::LAST_PLAY_TIME_NEW || sort == FriendSort::LAST_PLAY_TIME_OLD;
}

// In the sectioned orders the sections are joined from top to bottom, which gives the order on
// screen.
FriendList FriendListTable::AllSelectableFriends(FriendSort sort) const {
  return IsUseSection(sort) ? sections_.GetAllUsers() : filtered_;
}

int FriendListTable::TotalSectionCount(FriendSort sort) const {
  return IsUseSection(sort) ? sections_.TotalSectionCount() : 1;
}

// Without sections the number of the section is ignored and the whole filtered list is counted.
int FriendListTable::CountInSection(FriendSort sort, int section) const {
  return IsUseSection(sort) ? sections_.GetUsersCount(section) : static_cast<int>(filtered_.size());
}

// An index out of range throws. The reference points into the table and is good only until the
// next SetFilteredFriends, so copy the pointer to keep the friend longer.
const std::shared_ptr<FriendModel>& FriendListTable::Friend(FriendSort sort, int section, int index) const {
  return IsUseSection(sort) ? sections_.GetUser(section, index) : filtered_.at(static_cast<std::size_t>(index));
}

}  // namespace game
