/*
 * Reads profile cards, the panel of facts on them, the boxes their parts come from and the surplus
 * parts, and checks how each handles incomplete answers and edits. Most tests start from one good
 * card and replace a single entry. Lists are then changed by place or by id and read back as one
 * joined string, so that a single comparison covers both content and order.
 */
#include <algorithm>

#include "game/models/profile/profile_card.h"
#include "game/models/profile/profile_card_boxes.h"
#include "game/models/profile/profile_card_lists.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

using Key = ProfileCardPanelItemKey;
using Category = ProfileCardItemCategory;

// A card that can be read as it stands. It has no frame, its two facts spell their nodes in
// different cases, and the ranking is 0, which the first test relies on.
constexpr const char* CARD = R"({"base_item_id":"sea","base_item_grade":2,"name_item_id":"slate","name_item_grade":1,
    "profile_item_id":"slip","profile_item_grade":1,"chara":{"card_id":"c01","x":3,"size":1.5},"like_cnt":0,
    "profile_panel":[{"item_node":"LOGIN_COUNT","value":"12"},
                     {"item_node":"cup_highest_ranking","value":{"ranking":0,"at":"spring"}}]})";

struct ProfileCards : Collection {
  // Parses the text anew for each call, so changes do not reach other cards. With a key, that one
  // entry is replaced; an empty key gives the good card.
  static JsonNode Card(std::string_view key = "", JsonNode value = {}) {
    JsonNode card = Json(CARD);
    return key.empty() ? card : card.Set(key, std::move(value));
  }
};

TEST_F(ProfileCards, AreWholeOrNotThere) {
  const ProfileCardPtr card = ProfileCard::FromJSON(Card());
  // The frame that was not sent adds an empty id, so the three ids join to "sea" + "c01".
  EXPECT_EQ(card->ItemId(Category::BASE) + card->ItemId(Category::CHARA) + card->ItemId(Category::FRAME), "seac01");
  EXPECT_EQ(card->ItemGrade(Category::BASE), 2);
  // A count of 0 does not switch liking off.
  EXPECT_TRUE(card->Like.LikeEnabled && !card->Like.AlreadyLike);
  EXPECT_EQ(PanelItemDTO::Of(card->Items[0]).Description, "12");
  // A ranking of 0 means that there is none and is shown as dashes.
  EXPECT_EQ(PanelItemDTO::Of(card->Items[1]).Ranking, "---");

  // An item of an unknown kind. A panel that holds nothing else is as bad as an empty one.
  const JsonNode unknown = JsonNode::Array({JsonNode::Object({{"item_node", "shoe_size"}})});
  for (const JsonNode& broken : {Card("base_item_id", ""), Card("chara", JsonNode::Object()),
                                 Card("profile_panel", JsonNode::Array()), Card("profile_panel", unknown)}) {
    // FromJSON throws where ReadIfSent gives null for the same card, so the caller chooses whether
    // a broken card stops the reading.
    EXPECT_THROW(ProfileCard::FromJSON(broken), std::invalid_argument);
    EXPECT_EQ(ProfileCard::ReadIfSent(broken), nullptr);  // a player with such a card can still log in
  }
  // A list without cards is an error unless the answer gives a reason for it, as the maintenance
  // status does; then there is no main card.
  EXPECT_THROW(ProfileCardList(JsonNode::Object()), std::invalid_argument);
  EXPECT_EQ(ProfileCardList(Json(R"({"profile_status":"maintenance"})")).Main(), nullptr);
}

TEST_F(ProfileCards, AreKnownByTheirPlaces) {
  JsonNode cards = JsonNode::Array();
  for (const char* base : {"a", "b", "c", "d"}) cards.Add(Card("base_item_id", base));
  ProfileCardList list(JsonNode::Object({{"profile_card", cards}}));
  // The main card is the one in front. Moving place 2 there turns a b c d into c a b d; a mere
  // swap would give c b a d.
  list.SetMainCard(2);
  // After that move, place 1 holds a, so the rope goes to a and not to b.
  list.SetProfileCard(1, list.Find(1)->WithSkin(Category::FRAME, ProfileCardSkin{"rope", 1}));
  std::string order;
  for (int i = 0; i < list.Count(); ++i) order += list.Find(i)->Base.ItemId + list.Find(i)->ItemId(Category::FRAME);
  EXPECT_EQ(order, "caropebd");
}

TEST_F(ProfileCards, TellUpToSixFacts) {
  // The chosen style "gone" is not among the two offered, and the list of favourite decks is
  // empty. The checks below depend on both.
  ProfileCardPanel panel(Json(R"({"profile_panel_item":{"login_count":7,
      "playstyle":[{"id":"calm","name":"のんびり"},{"id":"keen","name":"真剣"}],"favorite_deck_type":[]},
    "profile_panel":[{"item_node":"playstyle","item_id":"gone"},{"item_node":"login_count"}]})"));
  // The panel knows its 17 items whether or not the answer tells something about them.
  EXPECT_EQ(panel.AllPanelItems().size(), 17U);
  EXPECT_EQ(panel.GetDeletedChoiceItemKeys(), std::vector{Key::PLAYSTYLE});
  // A choice that no longer exists falls back to the first one offered.
  EXPECT_EQ(panel.FindSelection(Key::PLAYSTYLE)->ChoiceId, "calm");
  // An empty list of choices gives null, so callers must test the pointer before they go through
  // it.
  EXPECT_EQ(panel.GetChoices(Key::FAVORITE_DECK_TYPE), nullptr);

  // Check returns the selections with the new choice at the end. They are handed to SetSelections,
  // which gives back the items to show.
  const auto chosen = panel.Check(Key::PLAYSTYLE, "keen");
  EXPECT_EQ(chosen.back().ToJSON().Write(), R"({"item_node":"playstyle","item_id":"keen"})");
  const std::vector<ProfileCardPanelItem> shown = panel.SetSelections(chosen);
  EXPECT_EQ(shown.at(0).Key, Key::LOGIN_COUNT);  // in the order of the keys
  // The item shows the name of the choice, while the selection was written with its id.
  EXPECT_EQ(std::get<std::string>(shown.at(1).Value), "真剣");

  using enum ProfileCardPanel::Verdict;
  // Between one and six facts are allowed, so none is TOO_SHORT and seven are TOO_MANY. A choice
  // that is not offered gives NOT_FOUND.
  EXPECT_EQ(panel.ValidateSelections({}), TOO_SHORT);
  EXPECT_EQ(panel.ValidateSelections(ProfileCardPanel::Selections(7, {Key::TAG})), TOO_MANY);
  EXPECT_EQ(panel.ValidateSelections(panel.Check(Key::PLAYSTYLE, "gone")), NOT_FOUND);
}

TEST_F(ProfileCards, BoxesAreListedOnce) {
  // Builds one page of boxes. The total is told apart from the boxes on the page, and just the
  // kind "k" is described.
  const auto page = [](const char* boxes, int total) {
    return ProfileCardBoxList(Json(R"({"profile_card_box_count":)" + std::to_string(total) +
                                   R"(,"profile_card_box":[)" + boxes +
                                   R"(],"profile_card_box_mast":[{"box_id":"k","box_design":"red"}]})"));
  };
  ProfileCardBoxList list = page(R"({"box_uqid":"1","box_id":"k"},{"box_uqid":"2","box_id":"k"})", 3);
  // Box 2 is on both pages and is kept once: 2 + 2 boxes make 3.
  list.AddBoxList(3, page(R"({"box_uqid":"2","box_id":"k"},{"box_uqid":"3","box_id":"x"})", 3));
  EXPECT_EQ(list.CurrentCount(), 3);
  list.RemoveBox("1");
  // With box 1 gone, place 1 holds box 3 and the total has fallen from 3 to 2, hence "32".
  EXPECT_EQ(list.FindBox(1)->BoxUqId + std::to_string(list.TotalCount), "32");
  EXPECT_EQ(list.FindBox(2), nullptr);
  EXPECT_EQ(list.FindBoxMast("k").BoxDesign, "red");
  EXPECT_LT(list.FindBoxMast("x").ToTime, 0);  // a kind that was not told never ends

  // For the 5 passed here the grade goes up when the count afterwards is from 2 to 5. 1 and 6 lie
  // just outside.
  const auto after = [](int count) {
    return ProfileCardBoxOpenResult(JsonNode::Object({{"count_after", count}})).IsGradeUp(5);
  };
  EXPECT_TRUE(!after(1) && after(2) && after(5) && !after(6));
}

TEST_F(ProfileCards, SurplusIsSortedByItsKinds) {
  const auto item = [](Category category, const char* id, int rarity, Tribe tribe, double time) {
    return ProfileCardExtraItemDTO{
        .ExtraItem = {{category, id}, 1}, .Rarity = rarity, .Tribe = tribe, .LatestGetTime = time};
  };
  // Each way of sorting gives another order for these four. The two parts without a tribe are
  // there to show where they go.
  const ProfileCardSorter::ExtraItems items{
      item(Category::CHARA, "dragon", 4, Tribe::DRAGON, 1), item(Category::FRAME, "frame", 5, Tribe::UNKNOWN, 2),
      item(Category::CHARA, "god", 3, Tribe::GOD, 4), item(Category::BASE, "base", 2, Tribe::UNKNOWN, 3)};
  using enum ProfileCardExtraItemSortType;
  // CATEGORY puts the characters last, with god before dragon. GETTIME goes from the newest, 4 3 2
  // 1, and RARITY from the highest, 5 4 3 2. TRIBE starts with the parts that have one and leaves
  // base and frame in the order of their categories.
  for (const auto& [sort, expected] : {std::pair(CATEGORY, "base frame god dragon "),
                                       {GETTIME, "god base frame dragon "},
                                       {RARITY, "frame dragon god base "},
                                       {TRIBE, "god dragon base frame "}}) {
    std::string order;
    for (const auto& sorted : ProfileCardSorter::SortExtraItems(items, sort))
      order += sorted.ExtraItem.ItemId.Value + " ";
    EXPECT_EQ(order, expected);
  }
}

}  // namespace
}  // namespace game
