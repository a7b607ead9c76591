/*
 * Fills the master registries with small handmade rows and checks what their queries make of them.
 * Each registry has to get its rows through UpdateMaster before it is asked, and a later update
 * replaces what the earlier one held. The order of rows matters in several places, since it
 * settles ties and the order of results. The current time is passed in by the caller.
 */
#include "game/definitions/cards/master_registries.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using Texts = std::vector<std::string>;

CardDTO Card(std::string id, int no, std::optional<std::int64_t> release, std::string original = "") {
  CardDTO card;
  card.Id = std::move(id);
  card.No = no;
  card.ReleaseDt = release;
  card.OriginalId = std::move(original);
  return card;
}

TEST(CardMaster, KnowsReleasedCardsAndVariants) {
  CardMasterRegistry cards;
  // Numbers 1 and 9999 are the outermost ones listed; 0 and 10000 fall outside. A release time
  // that is missing or zero also keeps a card out.
  cards.UpdateMaster({Card("a", 1, 100), Card("last", 9999, 100, "x"), Card("hidden", 0, 100, "x"),
                      Card("beyond", 10000, 100), Card("undated", 5, std::nullopt), Card("zero", 5, 0)});
  Texts released;
  for (const CardDTO* card : cards.GetReferenceCardDTOs(100)) released.push_back(card->Id);
  EXPECT_EQ(released, (Texts{"a", "last"}));
  // The release moment itself counts as released, so 100 is in and 99.5 is not.
  EXPECT_FALSE(cards.IsReleased("a", 99.5));
  EXPECT_FALSE(cards.IsReleased("unknown", 100));
  ASSERT_TRUE(cards.GetOriginalCardIdMap().Find("x"));
  // The original's id comes first even though no card has it, and the variants follow in row
  // order, including the hidden one.
  EXPECT_EQ(*cards.GetOriginalCardIdMap().Find("x"), (Texts{"x", "last", "hidden"}));
  // Unknown ids are skipped and unreleased cards are kept, in the order asked for.
  EXPECT_EQ(cards.GetAssetIds(Texts{"zero", "unknown", "a"}), (Texts{"zero", "a"}));
  EXPECT_THROW(cards.GetCardDTO("unknown"), std::invalid_argument);
  EXPECT_THROW(cards.UpdateMaster({Card("b", 1, 1), Card("b", 2, 1)}), std::invalid_argument);
}

TEST(CardLevels, TellTheWayToTheNextLevel) {
  CardLevelMasterRegistry levels;
  levels.UpdateMaster({{7, 1, 0}, {7, 2, 50}, {7, 3, 150}});
  // Level 2 spans 50 to 150. At 120 that is 120 - 50 = 70 gained, 150 - 120 = 30 to go, and 70 of
  // 100 as percent.
  const std::tuple<int, std::int64_t, float, std::int64_t, std::int64_t> cases[] = {
      {2, 120, 70, 30, 70},   // level, experience; percent, to go, gained
      {2, 900, 100, 0, 100},  // more than the level takes
      {2, 10, 0, 140, 0},     // less than it begins with
      {3, 200, 0, 0, 0},      // the last one
      {0, 0, 0, 0, 0},        // before the first
  };
  for (const auto& [level, exp, progress, next, gained] : cases) {
    const auto data = levels.GetCardLevelData(7, level, exp);
    EXPECT_EQ(std::tuple(data.Progress, data.NextLevelExp, data.CurrentLevelExp), std::tuple(progress, next, gained))
        << level << " " << exp;
  }
  EXPECT_EQ(levels.GetExp(7, 3), 150);
  // A missing level gives 0, while a missing first key throws.
  EXPECT_EQ(levels.GetExp(7, 4), 0);
  EXPECT_THROW(levels.GetExp(8, 1), std::invalid_argument);
}

TEST(CardEvolutions, ListAlsoTheOtherForms) {
  CardEvolutionsMasterRegistry evolutions;
  const auto list = [&](const char* id) {
    Texts ways;
    for (const CardEvolutionsDTO& row : evolutions.GetCardEvolutions(id))
      ways.push_back(row.SourceCardID + row.EvolutionCardID);
    return ways;
  };
  evolutions.UpdateMaster({{"A", "B", 1}, {"A", "C", 2}});
  // B has no row of its own, so it gets those of its source A, without the one that leads to B
  // itself.
  EXPECT_EQ(list("B"), (Texts{"AC"}));

  // Of two cards that become the same one, the last decides on its other forms.
  evolutions.UpdateMaster({{"A", "B", 1}, {"A", "C", 2}, {"D", "B", 1}});
  EXPECT_EQ(list("A"), (Texts{"AB", "AC"}));
  // D is now the source that counts for B, and its single way leads to B, so nothing is left.
  EXPECT_EQ(list("B"), Texts{});
  EXPECT_EQ(list("C"), (Texts{"AB"}));
  EXPECT_EQ(list("D"), (Texts{"DB"}));
  EXPECT_EQ(list("unknown"), Texts{});
  // Direct sources come first in row order, then C, which can reach B as another form of A.
  EXPECT_EQ(evolutions.GetSourceCardIds("B"), (Texts{"A", "D", "C"}));
}

TEST(SkillMasters, KeepTheOrderOfTheirRows) {
  SkillLevelMasterRegistry levels;
  levels.UpdateMaster({{"s", 1, "a"}, {"s", 3, "b"}, {"t", 9, "c"}, {"s", 3, "d"}, {"s", 2, "e"}});
  // Of two rows with the highest level the first wins, though both stay in the list.
  EXPECT_EQ(levels.GetMaxSkillLevel("s").EffectValue, "b");
  EXPECT_EQ(levels.GetSkillLevel("s").size(), 4);

  SkillSearchMasterRegistry search;
  search.UpdateMaster(
      {{"1", "", "", "", 2, 10}, {"2", "", "", "", 1, 10}, {"3", "", "", "", 2, 10}, {"4", "", "", "", 0, 11}});
  Texts ids;
  for (const SkillSearchDTO& row : search.GetReleasedSearchDTOs(10)) ids.push_back(row.Id);
  // Rows are sorted by their fifth value, and equal ones keep their order. Row 4 would lead with
  // 0, but its time of 11 is still to come.
  EXPECT_EQ(ids, (Texts{"2", "1", "3"}));
}

}  // namespace
}  // namespace game
