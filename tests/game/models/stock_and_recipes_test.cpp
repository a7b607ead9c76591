/*
 * Checks how saved decks are sorted, given their details and loaded into a store, how card ids
 * become a preview deck, and how a deck is completed from a recommendation. Short JSON texts and
 * hand-made cards feed the models directly. A preview first matches ids with owned and banked
 * cards, and a second step keeps the owned ones as a deck. A recommendation needs its answer set
 * before the completion deck is built from it.
 */
#include <algorithm>

#include "engine/base/number_text.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/models/cards/card_bank.h"
#include "game/models/decks/deck_recipe.h"
#include "game/models/decks/deck_recommend.h"
#include "game/models/decks/stock_deck.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

// --- The warehouse

using Warehouse = Collection;

TEST_F(Warehouse, SortsByEachOrderAndBearsWithEntriesWithoutCards) {
  const JsonNode entries = Json(R"([
    {"deck_id":1,"name":"う","save_time":10,"deck_type":"control","deck_kind":"cup","leader_card":{"card_id":"c01","level":3}},
    {"deck_id":2,"name":"あ","save_time":30,"deck_type":"deck","leader_card":{"card_id":"c01","level":1}},
    {"deck_id":3,"group_name":"い","deck":[],"favorite":true,"deck_kind":"tower"},
    {"deck_id":4,"name":"あ","save_time":40,"deck_type":"control","leader_card":{"card_id":"c01","level":2}}])");
  using enum StockDeckSort;
  // Saving times 40, 30 and 10 put decks 4, 2 and 1 in that order, and deck 3 last because it has
  // none. The same order settles ties: the two decks named あ come as 4, 2, and those without a
  // favorite mark as 4, 2, 1. LEADER goes by level here, 3, 2, 1, with the leaderless deck last.
  const std::pair<StockDeckSort, std::vector<int>> cases[] = {{SAVE_DATE, {4, 2, 1, 3}},   {FAVORITE, {3, 4, 2, 1}},
                                                              {TRIBE, {2, 4, 1, 3}},       {LEADER, {1, 4, 2, 3}},
                                                              {SAVED_GROUP, {3, 4, 2, 1}}, {ALPHABET, {4, 2, 3, 1}}};
  for (const auto& [sort, expected] : cases) {
    StockDeckListModel list(StockType::DECK, entries);
    list.Sort(sort, {DeckKind::NORMAL, DeckKind::CUP});
    std::vector<int> ids;
    for (const StockDeck& entry : list.Stocks) ids.push_back(entry->Id);
    EXPECT_EQ(ids, expected) << EnumName(sort);
  }
}

TEST_F(Warehouse, GivesEveryDeckOfASetItsRecordWhateverTheDetailHolds) {
  for (const char* detail :
       {R"({"deck":[{"deck_no":2,"name":"甲"}]})", R"({"deck":[{"deck_no":2,"name":"甲"},{},{},{}]})"}) {
    // The set has two decks, while the details hold one and four entries. The set decides the
    // count, and deck 5, which gets no name, shows its number in two digits.
    StockDeckModel set(StockType::DECK, Json(R"({"deck":[{"deck_no":2},{"deck_no":5}],"deck_recipe":null})"));
    set.ParseDetail(Json(detail));
    const CardDecks decks = set.CardDecksOfAll();
    ASSERT_EQ(decks.size(), 2u);
    EXPECT_EQ(decks[0]->DeckName(), "甲");
    EXPECT_EQ(decks[1]->DeckName(), "デッキ05");
    EXPECT_FALSE(set.DeckRecipe);
  }
}

TEST_F(Warehouse, AsksBeforeItOverwritesAndRefusesWhatIsNotOwned) {
  const MetaCard owned = HandMadeCard("a"), sold = HandMadeCard("b");
  // The box holds a but not b. Deck 1 is already filled and deck 2 is empty, and that difference
  // decides whether loading needs a confirmation.
  const auto store =
      std::make_shared<DeckStore>(DeckStoreContext{}, 1, CardBoxModel(MetaCards{owned}), Json(R"({"deck":{"list":[
    {"deck_no":1,"deck_card":[{"ownership":"own","card_uqid":"a"}]},{"deck_no":2}]}})"));
  const auto into = [&](int no) { return StockDeckLoadContext::Deck(store, store->TargetDeckList()->DeckByNo(no)); };
  const StockDeckModel deck(StockType::DECK, Json("{}")), recipe(StockType::RECIPE, Json("{}"));
  using enum StockDecKLoadStatus;
  EXPECT_EQ(into(1).CheckLoadStatus(deck, {owned, sold}), NEED_CONFIRM);
  EXPECT_EQ(into(2).CheckLoadStatus(deck, {owned}), OK);
  // A saved deck with none of its cards owned is refused, while a recipe with the same card
  // passes.
  EXPECT_EQ(into(2).CheckLoadStatus(deck, {sold}), ALL_CARD_NOT_POSESSIONS);
  EXPECT_EQ(into(2).CheckLoadStatus(recipe, {sold}), OK);

  EXPECT_FALSE(into(1).LoadableContext(true));
  EXPECT_FALSE(StockDeckLoadContext::DeckGroup(store).LoadableContext(false));
  EXPECT_FALSE(StockDeckLoadContext::None().LoadableContext(true));
}

// --- Deck codes

struct Recipes : Collection {
  // c03 evolves into c04.
  Recipes() {
    // The members below are built before this body runs, so the service exists before the masters
    // learn of the evolution. The test with c03 and c04 relies on the service seeing this change.
    rows.CardEvolutions = {{"c03", "c04", 1}};
    std::ranges::find(rows.Cards, "c04", &CardDTO::Id)->EvolutionState = 1;
    UpdateMasters(masters, rows);
  }

  CardDeckModel Preview(const Ids& cardIds, const MetaCards& owned, std::string_view bank = "[]") const {
    const CardDeckModel source(3, std::make_shared<DeckKindInfoModel>(DeckKind::NORMAL));
    return service.CreatePreviewDeck(source,
                                     DeckRecipeModel("code", JsonNode::Object({{"card", ArrayOfTexts(cardIds)}})),
                                     CardBankModel(JsonNode::Object({{"card_bank", Json(bank)}})), owned);
  }

  static std::vector<CardDisableReason> ReasonsOf(const CardDeckModel& deck) {
    std::vector<CardDisableReason> reasons;
    for (const DeckCardModel& entry : deck.DeckCards())
      reasons.push_back(DeckRecipePreviewService::DisableReason(entry));
    return reasons;
  }

  ReferenceMetaCardUseCase references{MetaCardModel::Generator(), masters};
  // Takes the use case declared above it, so the two members must keep this order.
  DeckRecipePreviewService service{masters, references};
};

TEST_F(Recipes, UseEachOwnedCopyOnceAndTheBestFirst) {
  const MetaCard weak = FromMaster("c01", "weak"), strong = FromMaster("c01", "strong");
  // Level counts before HPPlus: strong at level 9 becomes the leader although weak has an HPPlus
  // of 50.
  strong->Level = 9;
  weak->HPPlus = 50;
  const CardDeckModel deck = Preview({"c01", "c01", "c01"}, {weak, strong});
  EXPECT_EQ(deck.GetLeaderCard(), strong);
  EXPECT_EQ(deck[1], weak);
  EXPECT_EQ(ReasonsOf(deck).at(2), CardDisableReason::NOT_POSESSION);
  EXPECT_EQ(DeckRecipePreviewService::CreateOwnCardsDeck(deck).Cards(), (MetaCards{strong, weak}));
}

TEST_F(Recipes, SayWhereEachLackingCardCouldComeFrom) {
  const CardDeckModel deck = Preview({"c04", "c04", "c04", "c04"}, {FromMaster("c03", "u")},
                                     R"([{"card_id":"c04","count":1},{"card_id":"c03","count":1}])");
  using enum CardDisableReason;
  // The four copies of c04 use up the sources one by one: the banked c04, the owned c03 that can
  // evolve, the banked c03, and then nothing.
  EXPECT_EQ(ReasonsOf(deck), (std::vector{BANK_DEPOSIT, PRE_EVOLVE, PRE_EVOLVE_BANK, NOT_POSESSION}));
  EXPECT_TRUE(DeckRecipePreviewService::CreateOwnCardsDeck(deck).IsEmpty());
}

TEST_F(Recipes, WithoutTheirLeaderAreLedByTheRarestOwnedCard) {
  const MetaCard common = FromMaster("c01", "common"), rare = FromMaster("c02", "rare");
  rare->Rarity = Rarity::RATE_9;
  for (const char* leader : {"c05", "unknown"}) {
    const CardDeckModel own =
        DeckRecipePreviewService::CreateOwnCardsDeck(Preview({leader, "c01", "c02"}, {common, rare}));
    EXPECT_EQ(own.GetLeaderCard(), rare) << leader;
    EXPECT_EQ(own.CardCount(), 2);
    EXPECT_EQ(own.No, 3);
  }
  // A recipe of forty ids is cut to sixteen cards, even when none is owned.
  EXPECT_EQ(Preview(Ids(40, "c01"), {}).CardCount(), 16);
  EXPECT_TRUE(Preview({}, {common}).IsEmpty());
}

// --- Recommendations

using Recommendations = Collection;

TEST_F(Recommendations, BeginWithACostThatTheRuleAndTheDeckAllow) {
  const std::vector costs{180, 145, 140, 80};
  // Without a deck cost the highest cost within the rule wins, or the last one if none fits, as
  // with 60. For a deck of 143 the lowest cost that covers it is 145. For 170 that would be 180,
  // which a rule of 150 forbids, so 145 is expected. Nothing covers 190, which leads to 80.
  const std::tuple<int, std::optional<int>, int> cases[] = {{250, {}, 180},  {150, {}, 145},  {60, {}, 80},
                                                            {200, 143, 145}, {150, 170, 145}, {200, 190, 80}};
  for (const auto& [ruleMax, deckCost, expected] : cases)
    EXPECT_EQ(FirstRecommendCost(costs, ruleMax, deckCost), expected);
}

TEST_F(Recommendations, OfferNeitherBannedCardsNorThoseThatTheGroupHasUsedUp) {
  const MetaCard used = HandMadeCard("a"), second = HandMadeCard("a"), banned = HandMadeCard("b"),
                 last = HandMadeCard("c"), spare = HandMadeCard("c");
  second->UqId = "a2", spare->UqId = "c2";
  // With a limit of 1, the c in deck 2 uses up the group's share, so the spare is not offered.
  // Card a may appear twice, so a2 is offered with 2 - 1 = 1. That lower limit belongs to a copy:
  // the card in the box keeps its 2.
  last->DeckLimitCount = spare->DeckLimitCount = 1;
  const CardBoxModel box(MetaCards{used, second, banned, last, spare});
  const auto group = CardDeckListModel::CreateRoyalDeck(1, "", Json(R"({"ban_card_id":["b"]})"), Json(R"([{"deck_no":1},
    {"deck_no":2,"deck_card":[{"ownership":"own","card_uqid":"a"},{"ownership":"own","card_uqid":"c"}]}])"),
                                                        &box);

  const MetaCards offered = AIDeckPosessionCardsSpec::CreateRequestCards(box.Cards(), group, *group.DeckByNo(1));
  ASSERT_EQ(UqIdsOf(offered), Ids{"a2"});
  EXPECT_EQ(offered[0]->DeckLimitCount, 1);
  EXPECT_EQ(second->DeckLimitCount, 2);
}

TEST_F(Recommendations, AskInTextsAndTakeOnlyUsableCardsFromTheAnswer) {
  const MetaCards usable{HandMadeCard("a"), HandMadeCard("b")};
  CardDeckModel kept(2, std::make_shared<DeckKindInfoModel>(DeckKind::NORMAL, Json(R"({"aura_limit_count":2})")));
  kept.AddCard(usable[0]);
  AIDeckRecommendModel recommendation(kept, 150, DeckType::UNKNOWN, "", 2500);
  EXPECT_EQ(recommendation.RequestId, "2");
  EXPECT_EQ(
      recommendation.CreateRequest({}).Write(JsonScalars::Typed),
      R"({"deck_archetype":"unknown","deck_cost":"150","fixed_card_uqid":["a"],"card_box":[],"aura_num_limit":"2"})");

  recommendation.SetResponse(
      Json(R"({"deck":[{"card_uqid":"x"},{"card_uqid":"b"},{"card_uqid":"b"},{"card_uqid":"a"}]})"), usable);
  recommendation.SetCompletionDeck(kept, usable);
  // The unknown x is dropped, but the double b stays in the answer until the deck is built, where
  // it counts once. The deck follows the order of the answer, so b leads although a was the kept
  // card.
  EXPECT_EQ(recommendation.ResponseCardIds, (Ids{"b", "b", "a"}));
  EXPECT_EQ(recommendation.CompletionCardDeck->DeckCardIds(), (Ids{"b", "a"}));
  EXPECT_EQ(recommendation.CompletionCardDeck->LeaderCardUqId(), "b");
  EXPECT_EQ(recommendation.CompletionCardDeck->No, 2);
}

}  // namespace
}  // namespace game
