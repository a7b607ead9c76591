/*
 * Checks the player's cards as a collection: comparing and cloning them, sorting, searching,
 * filtering, tracking ownership, and selling from the card bank. Most tests build a few cards by
 * hand, run one helper and compare the resulting unique ids in order. CardSorter is configured
 * through static setters, so what one step sets stays in force for the sorts that follow it. In
 * the bank, cards are counts for each card id and become single cards only when converted.
 */
#include "engine/base/crash_report.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/models/cards/card_bank.h"
#include "game/models/cards/card_filter.h"
#include "game/models/cards/card_possession.h"
#include "game/models/cards/card_sort.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

using Cards = Collection;

TEST_F(Cards, AreEqualWhateverTheirFlagsAndRenameTheirSkills) {
  // Both are constant pointers to cards that can still be changed.
  const MetaCard card = FromMaster("c01", "p1"), copy = card->Clone();
  copy->IsProtect = true;
  EXPECT_TRUE(*copy == *card);
  copy->HP += 1;
  EXPECT_FALSE(*copy == *card);

  copy->SetTempCardUqId("Deck", 2);
  // The temporary id is made of the given name, the card id and the number. It is passed on to the
  // copy's skills, while the original's keep "p1".
  EXPECT_EQ(copy->Skill_Secondary->UqId, "Temp-Deck-c01-2");
  EXPECT_EQ(card->Skill_Secondary->UqId, "p1");
  EXPECT_FALSE(MetaCardModel::UnreleasedCard()->HasId());
  EXPECT_TRUE(MetaCardModel::UnreleasedCard()->Skill_Primary->IsNull());
}

TEST_F(Cards, KeepTheSkillThatAnAdjustmentLeavesAlone) {
  // Only the primary is filled in; the missing secondary means "keep the card's own".
  CardSkillAdjust adjust;
  adjust.Primary = FromMaster("c02", "p1")->Skill_Primary;
  const MetaCard shown = FromMaster("c01", "p1")->CloneWithSkillAdjust(&adjust);
  EXPECT_EQ(shown->Skill_Primary->Id, "HL_S1");
  EXPECT_EQ(shown->Skill_Secondary->Id, "DMG_SC1");
}

TEST_F(Cards, SortByTheirChains) {
  // The cards are made to tie on some keys, so the expected orders also show how later keys of
  // each chain break ties. Changing one field here can move cards in several of the cases.
  const MetaCard a = HandMadeCard("a", Tribe::DRAGON, 9), b = HandMadeCard("b", Tribe::GOD, 9);
  const MetaCard c = HandMadeCard("c", Tribe::UNKNOWN, 1), d = HandMadeCard("d", Tribe::GOD, 9);
  a->Rarity = Rarity::RATE_9;
  a->RootCardId = "b";
  b->ReferenceNo = 7;
  d->Rarity = Rarity::RATE_8;
  d->Skill_Primary = FromMaster("c02", "d")->Skill_Primary;  // HL_S1
  a->Skill_Primary = FromMaster("c01", "a")->Skill_Primary;  // BF_S1
  // Puts c first for FAVORITE; the rest follow in the same order as for RARITY.
  CardSorter::SetFavoriteTest([](const MetaCardModel& card) { return card.UqId == "c"; });
  const MetaCards cards = {a, b, c, d};
  const std::pair<CardSort, Ids> cases[] = {
      {CardSort::UNKNOWN, {"a", "b", "c", "d"}},  {CardSort::GETTIME, {"c", "d", "b", "a"}},
      {CardSort::ELEMENT, {"d", "b", "a", "c"}},  {CardSort::RARITY, {"a", "d", "c", "b"}},
      {CardSort::COST, {"d", "b", "a", "c"}},     {CardSort::SKILL1, {"a", "d", "c", "b"}},
      {CardSort::FAVORITE, {"c", "a", "d", "b"}}, {CardSort::ROOT_CARD_ID, {"d", "b", "a", "c"}},
  };
  for (const auto& [key, order] : cases) EXPECT_EQ(UqIdsOf(CardSorter::Sort(cards, key)), order) << EnumName(key);
  // A deck breaks the tie between b and d the other way round from the plain cost sort.
  EXPECT_EQ(UqIdsOf(CardSorter::DeckSort(cards, CardSort::COST)), (Ids{"b", "d", "a", "c"}));

  // Once a lookup is set, the icon decides: "y" for HL_S1 comes before "z" for BF_S1, so d and a
  // change places.
  CardSorter::SetSkillIconLookup([](const ISkillDef& skill) { return skill.Id == "BF_S1" ? "z" : "y"; });
  EXPECT_EQ(UqIdsOf(CardSorter::Sort(cards, CardSort::SKILL1)), (Ids{"d", "a", "c", "b"}));

  CardBoxModel box({HandMadeCard("x"), HandMadeCard("y"), c});
  for (int time = 0; time < 2; ++time) {
    box.SortByCostOrder();
    EXPECT_EQ(UqIdsOf(box.Cards()), (Ids{"c", "y", "x"}));  // ties are reversed too, but only once
  }
}

TEST_F(Cards, AreFoundByNameWhateverTheScript) {
  const MetaCard witch = HandMadeCard("魔女Ａ"), dragon = HandMadeCard("竜");
  dragon->KanaName = "ピクシー";
  // Full-width and plain letters match each other regardless of case, as do hiragana and katakana,
  // and the reading is searched as well as the name. The sound mark still counts, so ひ does not
  // find ピ. Spaces are ignored, and a text of spaces alone finds everything.
  const std::pair<const char*, Ids> cases[] = {
      {"ぴく", {"竜"}}, {"ひ", {}}, {"a", {"魔女Ａ"}}, {"ク　シ", {"竜"}}, {"  ", {"魔女Ａ", "竜"}}};
  for (const auto& [text, found] : cases)
    EXPECT_EQ(UqIdsOf(FilterHelper::FilterName({witch, dragon}, text)), found) << text;
}

TEST_F(Cards, StaySelectedWhenTheirValuesChange) {
  using enum CardStatusFilterType;
  const MetaCards cards = {HandMadeCard("a"), HandMadeCard("b"), HandMadeCard("c")},
                  selected = {HandMadeCard("b", Tribe::GOD, 1)};
  cards[2]->Level = 2;
  EXPECT_EQ(UqIdsOf(FilterHelper::FilterByCardStatus(cards, selected, {SELECTED})), Ids{"b"});
  // Filters of different sorts narrow each other: c is unselected too, but its level of 2 rules it
  // out. SELECTED with UNSELECTED are alternatives and let all cards through.
  EXPECT_EQ(UqIdsOf(FilterHelper::FilterByCardStatus(cards, selected, {UNSELECTED, NO_POWERUP})), Ids{"a"});
  EXPECT_EQ(FilterHelper::FilterByCardStatus(cards, selected, {SELECTED, UNSELECTED}), cards);
}

TEST_F(Cards, AreOwnedUntilTheLastCopyHasGone) {
  CardBoxPossession possession(CardBoxSummary(Json(R"({"card":[{"card_id":"c01","card_uqid":"p1"}]})")));
  possession.Add(*FromMaster("c01", "p2"));
  // p2 is still a c01, so the card stays in possession after p1 goes.
  possession.RemoveWithUqId("p1");
  EXPECT_TRUE(possession.InPossession("c01"));
  // The same unique id now stands for c02, which takes away the last c01. Possessed still
  // remembers that it was once owned.
  possession.Add(*FromMaster("c02", "p2"));  // it has evolved
  EXPECT_FALSE(possession.InPossession("c01"));
  EXPECT_TRUE(possession.Possessed("c01"));
  EXPECT_EQ(CardBoxSummary(possession.Summary().ToJSON()).PossessionCardIds(), Ids{"c02"});
  // An entry without a unique id is refused with an exception.
  EXPECT_THROW(CardBoxSummary(Json(R"({"card":[{"card_id":"c01"}]})")), std::invalid_argument);
}

TEST_F(Cards, OfTheBankAreSoldByCountAndUnknownOnesStay) {
  CardBankModel bank(
      Json(R"({"card_bank":[{"card_id":"c01","count":2},{"card_id":"c02","count":3},{"card_id":"new","count":1}]})"));
  const ReferenceMetaCardUseCase generator(MetaCardModel::Generator(), masters);
  CardReference catalogue(generator);
  // One card is made for each unit of the count, numbered from 0, and only for ids that pass the
  // test.
  EXPECT_EQ(UqIdsOf(CardBankCardConverter(generator, masters.Cards)
                        .ToMetaCards(bank.Cards(), [](const MetaCardModel& card) { return card.Id == "c01"; })),
            (Ids{"CardBank-c01-0", "CardBank-c01-1"}));

  CardBankSaleCardListModel sale = CardBankSaleFactory::SaleCards(bank.Cards(), catalogue);
  sale.Select("c01", 1);
  // Selecting the maximum after selecting one sets the count to the maximum instead of adding to
  // it.
  sale.SelectAllMax("c01");
  sale.SelectAllMax("c02");
  sale.SelectAllMax("new");
  EXPECT_EQ(sale.SaleStats().Gold, 40);
  EXPECT_EQ(sale.SelectedSaleCards().front()->CardId(), "c02");

  // The entries give what is left, not what was sold: c01 keeps one and c02 is used up.
  const std::vector entries = {CardBankCardModel(Json(R"({"card_id":"c01","count_after":1})")),
                               CardBankCardModel(Json(R"({"card_id":"c02","count_after":0})")),
                               CardBankCardModel(Json(R"({"card_id":"c03","count_after":4})"))};
  // The sale list drops c02 and does not take in c03, whereas the bank's Merge adds it. "new" is
  // not mentioned in the entries, so the bank keeps it.
  sale.SaleComplete(entries);
  bank.Merge(entries);
  ASSERT_EQ(sale.Count(), 1);
  EXPECT_EQ(sale.SaleCardAt("c01")->Card->CardCount, 1);
  EXPECT_TRUE(sale.SelectionEmpty());
  EXPECT_EQ(bank.ToJSON().Write(JsonScalars::Typed),
            R"({"card_bank":[{"card_id":"c01","count":1},{"card_id":"c03","count":4},{"card_id":"new","count":1}]})");
  // Crash reports are kept outside the fixture, so they are cleared here rather than left for the
  // next test.
  ClearCrashReports();
}

}  // namespace
}  // namespace game
