// What happens when a store is full: nothing is lost, and the player reads where it is.
#include <limits>

#include "engine/base/number_text.h"
#include "standin/gifts.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

// Some gifts below spell this id out in their JSON, so it has to be changed there too.
constexpr const char* ARCHER = "c60";
// Keys are compared as texts: 1, 10, 11 to 19, 2, 20 and so on up to 8 and 9. So 9 is the last of
// the 40.
constexpr std::int64_t FIRST = 1, LAST = 9, PLAYERS = 40;  // in the order of their keys

// Starts with an empty gift box and no free place for cards, so each test opens as much room as it
// needs.
struct FullStores : OnePlayer {
  FullStores() {
    // Asking for the list brings the greeting. It has to come before the box is emptied, or it
    // would turn up later and upset the counts.
    Gifts();  // which greet him
    Do([](Call& call) { call.Document("gifts").Set("gifts", JsonNode::Array()); });
    LeaveRoomFor(0);
  }

  // Materials take no place in the box. With 16 other cards, LeaveRoomFor(2) sets 18 places.
  void LeaveRoomFor(int cards) {
    const auto fights = [&](const OwnedCard& card) { return !catalog.IsMaterial(card.cardId); };
    player.boxSlots = static_cast<int>(std::ranges::count_if(player.cards, fights)) + cards;
  }
  auto ArcherCount() const { return std::ranges::count(player.cards, ARCHER, &OwnedCard::cardId); }

  void GiveArchers(int count) {
    Do([&](Call& call) {
      Give(call, JsonNode::Object({{"reward_type", "CARD"}, {"card_id", ARCHER}, {"amount", count}}));
    });
  }
  JsonNode Gifts() { return Ask("/giftbox/list", R"({"range_from": 1, "count": 50})")["gift_box"]; }
  // Joins the texts of all messages; an empty result means that the home has nothing to tell.
  std::string ReadAtHome() {
    std::string texts;
    for (const JsonNode& message : Ask("/top/info")["message"].Items()) texts += message["text"].Value();
    return texts;
  }
};

TEST_F(FullStores, ACardWithoutRoomWaitsAsAGiftAndTheHomeSaysSoOnce) {
  // One of the three archers fits. The other two become a single gift, which the home reports as
  // ×2 at the first visit and no more at the second.
  LeaveRoomFor(1);
  GiveArchers(3);
  EXPECT_EQ(ArcherCount(), 1);
  ASSERT_EQ(Gifts().Count(), 1u);
  EXPECT_NE(ReadAtHome().find("×2"), std::string::npos);
  EXPECT_EQ(ReadAtHome(), "");

  // The gift is received as a whole or not at all.
  const std::string request = R"({"gift_id": )" + std::string(Gifts()[0]["gift_id"].Value()) + "}";
  // The gift holds two archers. With room for one, he keeps 1 and the gift stays; with room for
  // two, he has 3 and it is gone.
  for (const int room : {1, 2}) {
    LeaveRoomFor(room);
    Ask("/giftbox/receive", request);
    EXPECT_EQ(ArcherCount(), room == 2 ? 3 : 1);
    EXPECT_EQ(Gifts().Count(), room == 2 ? 0u : 1u);
  }
}

TEST_F(FullStores, WhatHisGiftsHeldIsNamedTogether) {
  // Room for both pairs of archers, so that no gift has to stay behind.
  LeaveRoomFor(4);
  Do([](Call& call) {
    for (const char* reward :
         {R"({"reward_type": "vc", "amount": 5})", R"({"reward_type": "CARD", "card_id": "c60", "amount": 2})",
          R"({"reward_type": "vc", "amount": 3})", R"({"reward_type": "tag", "tag_id": "heart"})",
          R"({"reward_type": "gold", "amount": 3000})", R"({"reward_type": "CARD", "card_id": "c60", "amount": 2})"})
      AddGift(call, JsonNode::Parse(reward), "お礼です。");
  });
  const std::string archers = catalog.Card(ARCHER).Name + "×4";
  // Six gifts make four lines, in the order in which each kind first came: 5 + 3 is 8 and 2 + 2 is
  // 4.
  EXPECT_EQ(Ask("/giftbox/receiveall", R"({"count": 50})")["message"].Value(),
            "6件のギフトを受け取りました。\n\n・星のかけら×8\n・" + archers + "\n・みんなの戦友×1\n・3,000ゴールド");
}

TEST_F(FullStores, TheBankTakesTheGiftsThatItHasRoomFor) {
  player.bank = {{ARCHER, 9998}};
  // A place in the bank holds 9999. The gift of two does not fit on top of 9998 and stays whole;
  // the single one after it does, so a gift without room must not stop the rest.
  for (const int count : {2, 1}) GiveArchers(count);
  Do([](Call& call) { Give(call, JsonNode::Object({{"reward_type", "CARD"}, {"card_id", "c79"}})); });
  const JsonNode answer = Ask("/giftbox/sendcardbank", R"({"count": 50})");
  // Part of it went and part did not, so the answer carries both messages.
  EXPECT_TRUE(answer.Has("message") && answer.Has("error_message"));
  ASSERT_EQ(player.bank.size(), 2u);
  EXPECT_EQ(player.bank[0].count, 9999);
  ASSERT_EQ(Gifts().Count(), 1u);
  EXPECT_EQ(Gifts()[0]["amount"].Value(), "2");
}

// Clients read 32 bits: with more than that he could never log in again.
TEST_F(FullStores, APurseHoldsNoMoreThanClientsCanRead) {
  // 6,000,000,000 in all, where 32 bits end at 2,147,483,647.
  for (int i = 0; i < 3; ++i) player.purse.Gain("gold", 2'000'000'000);
  EXPECT_LE(ReadNumber<std::int64_t>(player.UserJson(catalog)["gold"].Value()), std::numeric_limits<int>::max());
}

// Nobody's places are taken by people whom he has not chosen: neither at first, nor when he has made room.
TEST_F(Requests, WhoeverComesToACrowdedWorldCanStillChooseHisFriends) {
  for (std::int64_t id = 1; id <= PLAYERS; ++id) Enter(id);
  std::map<std::int64_t, std::vector<std::int64_t>> friends;
  // A list can be outdated by people who are looked up after it, so the second round replaces
  // those of the first before anything is compared.
  const auto look = [&](Call& call) {
    for (std::int64_t id = 1; id <= PLAYERS; ++id) friends[id] = FriendsOf(call, id);
  };
  Do(FIRST, look);
  Do(FIRST, look);  // by now they have all met
  const auto knows = [&](std::int64_t id, std::int64_t other) { return std::ranges::count(friends[id], other) > 0; };
  for (std::int64_t id = 1; id <= PLAYERS; ++id) {
    // Each of them could meet 39 others. Stopping at 20 leaves ten of the 30 places that the next
    // test fills.
    EXPECT_LE(friends[id].size(), 20u) << id;
    for (std::int64_t other = 1; other < id; ++other)
      EXPECT_EQ(knows(id, other), knows(other, id)) << id << " " << other;
  }

  // Exactly one less: nobody may move up into the place that he has cleared.
  const std::size_t before = friends[FIRST].size();
  Ask(FIRST, "/friend/delete", JsonNode::Object({{"user_id", friends[FIRST].back()}}));
  Do(FIRST, look);
  EXPECT_EQ(friends[FIRST].size(), before - 1);
}

TEST_F(Requests, NobodyGetsMoreFriendsThanHeHasRoomFor) {
  for (std::int64_t id = 1; id <= PLAYERS; ++id) Enter(id);
  // Ids 10 to 39 are 30 friends, written straight into his document. LAST, who is 9, is not among
  // them.
  Do(FIRST, [](Call& call) {
    JsonNode friends = JsonNode::Array();
    for (std::int64_t id = LAST + 1; id < PLAYERS; ++id)
      friends.Add(JsonNode::Object({{"id", id}, {"regist_time", 0}}));
    call.Document("friends").Set("friends", friends);
  });
  // His own list is emptied, so a refusal can come only from the other side being full.
  Do(LAST, [](Call& call) {
    const JsonNode request = JsonNode::Object({{"id", FIRST}, {"no", "9-1"}});
    call.Document("friends").Set("friends", JsonNode::Array()).Set("requests", JsonNode::Array({request}));
  });
  // Turns the thrown refusal into its status, and an accepted request into SUCCESS, which then
  // fails the comparison.
  const auto refusal = [&](const char* path, const JsonNode& data) {
    try {
      Ask(LAST, path, data);
    } catch (const Refusal& refused) {
      return refused.status;
    }
    return APIStatus::SUCCESS;
  };
  EXPECT_EQ(refusal("/friend/agree", JsonNode::Object({{"friend_request_no", "9-1"}})),
            APIStatus::ERRORS_FRIEND_MAXFRIENDCOUNTTO);
  EXPECT_EQ(refusal("/friend/apply", JsonNode::Object({{"user_id", FIRST}})),
            APIStatus::ERRORS_FRIEND_MAXFRIENDCOUNTTO);
  EXPECT_EQ(Ask(FIRST, "/friend/list")["friend"].Count(), 30u);
}

}  // namespace
}  // namespace standin
