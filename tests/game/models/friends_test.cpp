/*
 * Checks how a list of friends is filtered, sorted and split into sections by the time since each
 * last played. FriendRows filters the full list, hands the result to the table together with the
 * direction and the present time, and then reads the sections back as one string. That order is
 * needed, because the table answers from what it was last given.
 */
#include "game/models/profile/friends.h"

#include <gtest/gtest.h>

namespace game {
namespace {

constexpr double FRIENDS_DAY = 86'400'000, FRIENDS_NOW = 100 * FRIENDS_DAY;

// Named A, B, C ...; each became a friend after the one before, and every second one is protected.
FriendList FriendsAbsentFor(std::initializer_list<double> days) {
  FriendList friends;
  for (const double absence : days) {
    const auto player = std::make_shared<FriendModel>();
    // The id equals the place in the list, so Delete(3) below removes D.
    player->UserId = friends.size();
    player->Username = std::string(1, static_cast<char>('A' + friends.size()));
    player->LastPlayTime = FRIENDS_NOW - absence * FRIENDS_DAY;
    player->RegisterTime = static_cast<double>(friends.size());
    player->IsProtect = friends.size() % 2 == 1;
    friends.push_back(player);
  }
  return friends;
}

// The names of each section, with a bar behind it.
std::string FriendRows(FriendListTable& table, const FriendListSortFilter& filter, FriendSort sort) {
  table.SetFilteredFriends(filter.Filter(table.AllFriends(), "", sort), FriendDefinition::IsDescending(sort),
                           FRIENDS_NOW);
  std::string rows;
  for (int section = 0; section < table.TotalSectionCount(sort); ++section) {
    for (int i = 0; i < table.CountInSection(sort, section); ++i) rows += table.Friend(sort, section, i)->Username;
    rows += '|';
  }
  return rows;
}

TEST(Friends, StandInSectionsByWholeDaysSinceTheyPlayed) {
  FriendListTable table(FriendsAbsentFor({61, 3.9, 4, 0, 60.5, 0}));
  FriendListSortFilter filter;
  // Only whole days count: 3.9 is 3 and joins the first section, 60.5 is 60 and stays out of the
  // last. D and F are equal and keep their order in both directions.
  EXPECT_EQ(FriendRows(table, filter, FriendSort::LAST_PLAY_TIME_NEW), "DFB|C|||E|A|");
  EXPECT_EQ(table.GetSectionTitle(0) + table.GetSectionTitle(5), "3日以内にプレイそれ以上前にプレイ");
  EXPECT_EQ(FriendRows(table, filter, FriendSort::LAST_PLAY_TIME_OLD), "A|E|||C|BDF|");
  // The titles turn round with the direction that SetFilteredFriends was given.
  EXPECT_EQ(table.GetSectionTitle(0) + table.GetSectionTitle(5), "60日より前にプレイ3日以内にプレイ");
  EXPECT_EQ(FriendRows(table, filter, FriendSort::REGISTER_TIME_NEW), "FEDCBA|");

  filter.ChangeFilterProtect(true);
  table.Delete(3);
  // B, D and F are protected, and D has just been deleted.
  EXPECT_EQ(FriendRows(table, filter, FriendSort::REGISTER_TIME_OLD), "BF|");
}

}  // namespace
}  // namespace game
