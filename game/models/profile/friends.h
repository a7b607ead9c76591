// Friends: their records, the answers about them, their orders, and the tables in which lists show players.
#pragma once

#include <algorithm>
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/rewards/result_messages.h"
#include "game/models/profile/player_tags.h"
#include "game/models/profile/user.h"

namespace game {

struct FriendModel : UserModel {
  std::optional<std::string> FriendRequestNo;  // of a request that waits for its answer
  double RegisterTime = 0;
  bool IsProtect = false;  // against removal

  FriendModel() = default;
  explicit FriendModel(const JsonNode& node);
};

using FriendList = std::vector<std::shared_ptr<FriendModel>>;

// The players of one array of an answer.
template <class User>
struct UserListModel {
  std::vector<std::shared_ptr<User>> Users;

  UserListModel(const JsonNode& node, std::string_view arrayName) {
    for (const JsonNode& element : node[arrayName].Items()) Users.push_back(std::make_shared<User>(element));
  }
  int Count() const { return static_cast<int>(Users.size()); }
  const User& Item(int index) const { return *Users.at(static_cast<std::size_t>(index)); }
};

// --- Answers

struct FriendListModel {
  FriendList Friends;

  explicit FriendListModel(const JsonNode& array);
  int Count() const { return static_cast<int>(Friends.size()); }
  void Remove(std::uint64_t userId);
  void ChangeIsFriend(bool isFriend);
};

struct FriendApplyResultModel {
  std::uint64_t UserId;
  std::string UserName;

  explicit FriendApplyResultModel(const JsonNode& node);
};

struct FriendDeleteResultModel {
  ImmutableBeforeAfterModel<int> Result;  // the player's number of friends

  explicit FriendDeleteResultModel(const JsonNode& node);
};

struct FriendAgreeResultModel {
  FriendModel Friend;
  ImmutableBeforeAfterModel<int> CurrentFriend;
  ResultMessageListModel Message;

  FriendAgreeResultModel(const JsonNode& node, const RewardReader& reader);
};

// What the screen about another player shows.
struct PlayerInfoModel {
  TagListModel Tags;
  UserModel User;
  std::vector<std::shared_ptr<const ProfileCard>> ProfileCards;

  explicit PlayerInfoModel(const JsonNode& node);
};

// --- Orders

NAMED_ENUM(FriendSort, UNKNOWN = 0, LAST_PLAY_TIME_NEW = 1, LAST_PLAY_TIME_OLD = 2, REGISTER_TIME_NEW = 3,
           REGISTER_TIME_OLD = 4);

namespace FriendDefinition {

inline constexpr std::array ALL_SORT = {FriendSort::LAST_PLAY_TIME_NEW, FriendSort::LAST_PLAY_TIME_OLD,
                                        FriendSort::REGISTER_TIME_NEW, FriendSort::REGISTER_TIME_OLD};
bool IsDescending(FriendSort sort);
std::string_view SortTitle(FriendSort sort);       // in the menu
std::string_view SortTitleShort(FriendSort sort);  // on the button

}  // namespace FriendDefinition

namespace FriendSorter {
FriendList Sort(FriendSort sort, FriendList friends);  // equals keep their order
}

class FriendListSortFilter {
 public:
  bool IsProtectFilter() const { return isProtectFilter_; }
  void ChangeFilterProtect(bool isProtectFilter) { isProtectFilter_ = isProtectFilter; }

  FriendList Filter(FriendList friends, std::string_view filterName, FriendSort sort) const;
  static FriendList FilterName(FriendList friends, std::string_view filterName);
  FriendList FilterProtectFriend(FriendList friends) const;

 private:
  bool isProtectFilter_ = false;
};

// --- Tables

// Six sections, by the days since a player last played; the latest first where they are descending.
namespace LastPlaySections {
inline constexpr int COUNT = 6;
int SectionOf(const UserModel& user, bool isDescending, double now);
std::string Title(int section, bool isDescending);
}  // namespace LastPlaySections

template <class User>
class UsersLastPlayTimeSectionTable {
 public:
  using Users = std::vector<std::shared_ptr<User>>;

  // Within a section they keep their order.
  UsersLastPlayTimeSectionTable(const Users& users, bool isDescending, double now) : isDescending_(isDescending) {
    for (const auto& user : users) sections_.at(LastPlaySections::SectionOf(*user, isDescending, now)).push_back(user);
  }
  // Whoever played last comes first.
  UsersLastPlayTimeSectionTable(Users users, double now)
      : UsersLastPlayTimeSectionTable(LatestFirst(std::move(users)), true, now) {}

  int TotalSectionCount() const { return LastPlaySections::COUNT; }
  int TotalCount() const { return static_cast<int>(GetAllUsers().size()); }
  int GetUsersCount(int section) const { return static_cast<int>(sections_.at(section).size()); }
  const std::shared_ptr<User>& GetUser(int section, int index) const { return sections_.at(section).at(index); }
  std::string GetLastPlayTitle(int section) const { return LastPlaySections::Title(section, isDescending_); }
  Users GetAllUsers() const {
    Users all;
    for (const Users& section : sections_) all.insert(all.end(), section.begin(), section.end());
    return all;
  }
  void Remove(std::uint64_t userId) {
    for (Users& section : sections_) std::erase_if(section, [=](const auto& user) { return user->UserId == userId; });
  }

 private:
  static Users LatestFirst(Users users) {
    std::ranges::stable_sort(users, std::greater(), [](const auto& user) { return user->LastPlayTime; });
    return users;
  }

  std::array<Users, LastPlaySections::COUNT> sections_;
  bool isDescending_;
};

// What the list of friends shows: in sections for the orders by the last play, else in one.
class FriendListTable {
 public:
  explicit FriendListTable(FriendList allFriends) : all_(std::move(allFriends)) {}

  const FriendList& AllFriends() const { return all_; }
  void SetFilteredFriends(FriendList filteredFriends, bool isDescending, double now);
  void Delete(std::uint64_t deleteUserId);  // he is shown until the next SetFilteredFriends

  static bool IsUseSection(FriendSort sort);
  FriendList AllSelectableFriends(FriendSort sort) const;
  int TotalSectionCount(FriendSort sort) const;
  int CountInSection(FriendSort sort, int section) const;
  std::string GetSectionTitle(int section) const { return sections_.GetLastPlayTitle(section); }
  const std::shared_ptr<FriendModel>& Friend(FriendSort sort, int section, int index) const;

 private:
  FriendList all_, filtered_;
  UsersLastPlayTimeSectionTable<FriendModel> sections_{{}, true, 0};
};

}  // namespace game
