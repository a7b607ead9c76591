/*
 * Checks what a player's own profile makes of an answer and of his edits: names, titles,
 * favourites, tags, stamps, messages, reward names and his place among the holders of a tag. The
 * user model comes first and shows how one change reaches several places, since a new form of a
 * card replaces the favourite and clears the helper, and a new comment also appears on the profile
 * card. The other tests each read one list and then look at its order, its slots or its limits.
 */
#include "game/models/profile/login_user.h"
#include "game/models/profile/player_tags.h"
#include "game/models/profile/profile_card.h"
#include "game/models/profile/stamps.h"
#include "game/models/profile/tag_achievements.h"
#include "game/models/shared/message.h"
#include "game/models/shared/shared_records.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

using Profile = Collection;

TEST_F(Profile, OfTheLoginUserFollowsHisFavouritesAndHisComment) {
  // Nearly each entry has a flaw or a rival: markup and a line break in the name, negative
  // progress, a null tag, too many titles and two classes. "helper" has to be there, as its cards
  // are set further down.
  const JsonNode answer =
      Json(R"({"user_id":"77","user_name":"A<size=900>\nB","user_uqid":"123456789012","exp_progress":-5,"tag1":null,
    "display_title":["CUP","none","class_match","skarvel"],"class_match":{"class_id":"si_2"},"class_match_class_id":"br_3",
    "leader_card":{"card_id":"c03","level":1},"helper":{"evil":null},
    "profile_card":{"base_item_id":"sea","name_item_id":"ribbon","profile_item_id":"slip","chara":{"card_id":"c01"},
      "profile_panel":[{"item_node":"user_comment","value":"old"}]}})");
  LoginUserModel user(answer);
  // The "<" becomes a wide one, so the name cannot open a tag, and the line break is dropped. The
  // twelve digits are shown in groups of four.
  EXPECT_EQ(user.Username + user.DisplayUserUqId(), "A＜size=900>B1234  5678  9012");
  // "none" is skipped and the first two titles fill the list, so the last one is left out, and
  // adding it by hand throws.
  EXPECT_EQ(user.DisplayTitles.ToJSON().Write(), R"(["cup","class_match"])");
  EXPECT_THROW(user.DisplayTitles.Add(DisplayTitle::SKARVEL), DisplayTitleLenghException);
  // The class inside class_match wins over class_match_class_id.
  EXPECT_EQ(user.ClassMatchClassId, ClassMatchId::SI_2);
  // Progress stops at 0 and the push setting is on when it is not sent. The leader stays empty
  // although leader_card was sent; below he follows the favourites.
  EXPECT_TRUE(user.ExpProgress == 0 && user.TrainingBattlePush && !user.LeaderCard && !user.Tag1);

  const MetaCard god = FromMaster("c01", "p1");
  // The same card is given twice and is kept once, in its first place.
  user.SetFavorites({god, FromMaster("c02", "p2"), god});
  user.Helper->SetHelperCard(god);
  EXPECT_TRUE(user.UpdateCardIfRequired(FromMaster("c03", "p1")));  // it has become a demon
  EXPECT_EQ(CardIdsOf(user.Favorite.ToList()), (Ids{"c03", "c02"}));
  EXPECT_EQ(user.LeaderCard->Id, "c03");
  // The new form belongs to another tribe, so the card leaves the helper's place for gods and is
  // not moved to the one for demons.
  EXPECT_FALSE(user.Helper->Item(Tribe::GOD) || user.Helper->Item(Tribe::DEMON) || user.Helper->Item(Tribe::GIANT));

  user.ChangeUserComment("new");
  EXPECT_EQ(std::get<std::string>(user.ProfileCard->Items.at(0).Value), "new");
  // A user that was read from nothing must take null tags and show an empty id instead of blank
  // groups.
  LoginUserModel nobody;
  nobody.ChangeTags(nullptr, nullptr);
  EXPECT_EQ(nobody.DisplayUserUqId(), "");
}

TEST_F(Profile, TagsAreEditedByTheirSlots) {
  // "a" holds the first slot, "b" the second, and "c" is free.
  TagListModel list(Json(
      R"({"tag":[{"tag_id":"a","count":1},{"tag_id":"b","count":1500},{"tag_id":"c"}],"tag1":{"tag_id":"a"},"tag2":{"tag_id":"b"}})"));
  std::vector<std::pair<EditProcess, EditMode>> edits;
  // The first value is skipped because it comes before the clicks; the seven clicks below then
  // give seven edits. The list of edits is declared first, so it outlives the subscription that
  // writes to it.
  const Subscription heard = list.OnEditAsObservable().Skip(1).Subscribe(
      [&](const TagListModel::Edit& edit) { edits.emplace_back(edit.Process, edit.Mode); });
  list.OnClickCell(list.GetTagAt(1));
  list.OnClickCell(list.GetTagAt(2));
  list.OnClickTagButton(EditMode::Tag1);
  list.OnClickTagButton(EditMode::Tag2);
  for (int index : {0, 1, 2}) list.OnClickCell(list.GetTagAt(index));
  using enum EditProcess;
  // One entry for each click, in order. With no slot being edited, clicking "b" takes it out of
  // its slot and clicking "c" just picks it. From the first slot button on, the mode stays Tag1,
  // even when the second button or another cell is clicked.
  EXPECT_EQ(edits, (decltype(edits){{RemoveTag, EditMode::Tag2},
                                    {Cell, EditMode::Non},
                                    {Non, EditMode::Tag1},
                                    {Swap, EditMode::Tag1},
                                    {RemoveTag, EditMode::Tag1},
                                    {Swap, EditMode::Tag1},
                                    {Tag, EditMode::Tag1}}));
  list.SetSort(TagSort::COUNT);
  // "b" has the highest count and comes first. Its 1500 is cut to 999.
  EXPECT_EQ(list.GetTagAt(0)->Count, 999);
}

TEST_F(Profile, StampsKnowTheirPages) {
  StampSetModel set(Json(
      R"({"stamp":[{"stamp_id":"a"},{"stamp_id":"b"}],"stamp_set":[{"stamp_id":["a"]},{"stamp_id":["","x","b"]}]})"));
  // Two pages were sent, and the longer of them has three places.
  EXPECT_EQ(std::pair(set.SetCount, set.SlotCount), std::pair(2, 3));
  // Clearing the place of "a" leaves that of "b" as it was.
  set.UpdateStampSetIndexes({{set.StampList[0].get(), std::nullopt}});
  EXPECT_FALSE(set.StampList[0]->SetIndex);
  // The empty id and the unknown "x" keep their places on the page, so "b" is at place 2 and not
  // at 0.
  EXPECT_EQ(set.StampList[1]->SetIndex, (StampSetIndex{1, 2}));
}

TEST_F(Profile, MessagesTellTheirLinksApart) {
  const ImmutableMessageListModel list(Json(R"({"message":[{"type":"nothing"},
    {"type":"others","button_text":"go","link_url":"link_to:webview:http://a/?s={$session}"},
    {"type":1,"button_text":"go","link_url":"webview:file:///x"}, {"type":1,"link_url":"gacha"}]})"));
  // The message of type "nothing" is dropped, which moves the others up by one.
  ASSERT_EQ(list.Count(), 3);
  // The leading parts of the link are removed, http becomes https and the session is filled in.
  EXPECT_EQ(list.Messages[0].GetWebViewUrl("s1"), "https://a/?s=s1");
  // A link into the web view counts as internal by its form, but an address with file gives no URL
  // to open.
  EXPECT_TRUE(list.Messages[1].IsInternalLinkUrl() && !list.Messages[1].GetWebViewUrl("s1"));
  EXPECT_FALSE(list.Messages[2].IsInternalLinkUrl());
}

TEST(RewardNames, KeepTheirAmountWhenShortened) {
  const auto repeated = [](int count) {
    std::string text;
    while (count-- > 0) text += "駒";
    return text;
  };
  IReward reward;
  // 37 signs and the amount make 40. The result has 26 + 1 + 3 = 30, so the name gives way and the
  // amount stays.
  reward.DetailName = repeated(37) + "×12";
  EXPECT_EQ(RewardExtentions::TruncatedDescription(reward), repeated(26) + "…×12");
  reward.DetailName = repeated(30);
  // Exactly 30 signs are left as they are. They are counted as characters; in UTF-8 these take
  // three bytes each.
  EXPECT_EQ(RewardExtentions::TruncatedDescription(reward), repeated(30));
}

// The server's list may lack the player himself, or know an older count of his.
TEST(TagAchievements, PutTheLoginUserWhereHisOwnCountBelongs) {
  // Reads the players, lets the user with the given id take his place and returns the ids in their
  // new order.
  const auto idsAfter = [](const char* json, std::uint64_t self) {
    TagAchievementPlayersModel players(JsonNode::Parse(json));
    UserModel user;
    user.UserId = self;
    players.UpdateOwnTagAchievement(user);
    std::vector<std::uint64_t> ids;
    for (const TagAchievementPlayerModel& player : players.Players) ids.push_back(player.User.UserId);
    return ids;
  };
  // Ends after the inner object, so each caller adds the last brace. Two of the players share the
  // count 3.
  const std::string rows = R"({"total_count":3,"tag_display_player":[{"user_id":1,"count":5,"order_no":1},
      {"user_id":2,"count":3,"order_no":2},{"user_id":3,"count":3,"order_no":3}]})";
  using Ids = std::vector<std::uint64_t>;
  // With an equal count the user goes before the others who have it.
  EXPECT_EQ(idsAfter((R"({"own_count":3,"all":)" + rows + "}").c_str(), 9), (Ids{1, 9, 2, 3}));
  EXPECT_EQ(idsAfter((R"({"own_count":1,"friend":)" + rows + "}").c_str(), 9), (Ids{1, 2, 3, 9}));
  // He is already in the list with 3. His own 7 replaces that and moves him to the front, without
  // a second entry.
  EXPECT_EQ(idsAfter((R"({"own_count":7,"all":)" + rows + "}").c_str(), 3), (Ids{3, 1, 2}));
  // Without an own count nothing is known about him, and the list stays as it was.
  EXPECT_EQ(idsAfter((R"({"all":)" + rows + "}").c_str(), 9), (Ids{1, 2, 3}));
  EXPECT_EQ(idsAfter(R"({"own_count":2,"all":{}})", 9), Ids{9});
}

}  // namespace
}  // namespace game
