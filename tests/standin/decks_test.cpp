/*
 * Sends JSON requests about stored and edited decks, then reads the answers and the player's
 * record, and expects a Refusal where a request breaks a rule. The tests of advice build client
 * models from the player's cards, turn them into a question for RecommendDeck and judge the deck
 * that comes back. The requests and the tests share one player, so a test may change his cards
 * directly and see the next answer follow.
 */
#include "engine/base/number_text.h"
#include "engine/run/frame_loop.h"
#include "game/definitions/cards/card_generator.h"
#include "game/models/cards/card_box.h"
#include "game/models/decks/deck_recommend.h"
#include "game/models/decks/deck_types.h"
#include "standin/deck_advice.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

struct DeckServer : OnePlayer {
  DeckServer() : OnePlayer({"experienced"}, "experienced/") {}

  // Stores normal deck 2 and gives back only the stock_deck part of the answer, where
  // oldest_deck_name stands once the next save would push an entry out.
  JsonNode Save(const std::string& name, bool isFavorite) {
    const JsonNode data =
        JsonNode::Object({{"deck_kind", "normal"}, {"deck_no", 2}, {"name", name}, {"favorite", isFavorite}});
    return Ask("/stockdeck/save", data.Write())["stock_deck"];
  }
};

TEST_F(DeckServer, AFullWarehouseLosesTheVeryEntryThatItHasNamed) {
  // Ids follow the order of saving, from 1. With 99 entries nothing is named; the 100th names "7",
  // the only earlier one that is no favourite. Saving "over" removes it and names "last", whose id
  // is 100.
  for (int i = 1; i < 100; ++i) EXPECT_FALSE(Save(NumberText(i), i != 7).Has("oldest_deck_name"));
  EXPECT_EQ(Save("last", false)["oldest_deck_name"].Value(), "7");
  EXPECT_EQ(Save("over", true)["oldest_deck_name"].Value(), "last");
  EXPECT_THROW(Ask("/stockdeck/detail", R"({"deck_id":7})"), Refusal);

  // Entry 100 was the only one left that could give way. As a favourite it stays, so nothing is
  // named and the next save is refused.
  const JsonNode status = Ask("/stockdeck/favorite", R"({"deck_id":100,"favorite":true})")["stock_deck"];
  EXPECT_EQ(status["stock_cnt"].Value(), "100");
  EXPECT_FALSE(status.Has("oldest_deck_name"));
  EXPECT_THROW(Save("no room", false), Refusal);
}

TEST_F(DeckServer, AStoredDeckComesBackWithTheCardsThatAreStillOwned) {
  Save("spare", false);
  // Copied before the card goes. The loaded deck must be this list without its last card, in the
  // same order.
  std::vector<std::string> cards = player.Deck("normal", 2).cardUqIds;
  player.RemoveCard(cards.back());
  cards.pop_back();
  Ask("/stockdeck/load", R"({"deck_kind":"royal_battle","group_no":2,"deck_no":3,"deck_id":1})");
  EXPECT_EQ(player.Deck("royal_battle", 3, 2).cardUqIds, cards);
  EXPECT_EQ(player.Deck("royal_battle", 3, 2).name, "spare");
}

TEST_F(DeckServer, RefusesADeckWithAForeignCardOrOneCardTwice) {
  const std::string owned = player.cards[0].uqId;
  // The first place is the same in each round, so the second decides: the same card again, or an
  // id that is not among the player's cards.
  for (const std::string& second : {owned, std::string("nobody's"), std::string("RENTAL-1")}) {
    const JsonNode places =
        JsonNode::Array({JsonNode::Object({{"card_uqid", owned}}), JsonNode::Object({{"card_uqid", second}})});
    const JsonNode data = JsonNode::Object({{"deck_kind", "normal"}, {"deck_no", 4}, {"deck_card", places}});
    EXPECT_THROW(Ask("/deck/setdeck", data.Write()), Refusal) << second;
  }
}

struct DeckAdvice : DeckServer {
  DeckAdvice() {
    // The client's tables are filled from the server's catalog, so that both sides judge by the
    // same cards.
    UpdateMasters(masters, catalog.Master());
    MetaCardModel::Inject(std::make_shared<CardGeneratorFacade>(masters, [] { return 1000.0; }));
  }
  MetaCards Box() const {
    MetaCards box;
    for (const OwnedCard& card : player.cards) {
      if (!catalog.IsMaterial(card.cardId)) box.push_back(MetaCardModel::FromMaster(card.Json()));
    }
    return box;
  }

  // Cards, the leader first.
  std::vector<std::string> Recommended() const {
    const CardDeckModel none(1, std::make_shared<DeckKindInfoModel>(DeckKind::NORMAL, JsonNode::Object()));
    const JsonNode question = AIDeckRecommendModel(none, 200, DeckType::UNKNOWN, "", 0).CreateRequest(Box());
    std::vector<std::string> deck;
    for (const JsonNode& card : RecommendDeck(question, catalog)["deck"].Items())
      deck.push_back(player.Card(card["card_uqid"].Value()).cardId);
    return deck;
  }

  const FrameLoop loop;
  MasterRegistries masters;
};

// The client's own rules are the judge.
TEST_F(DeckAdvice, KeepsTheRulesAndTheFixedCards) {
  const MetaCards box = Box();
  const JsonNode rule =
      JsonNode::Parse(R"({"deck_cost":200,"aura_limit_count":1,"leader_only_card_id":["c11","c13","c27"],
    "card_rarity_rule":[{"rarity":["rate_9"],"cost_min":0,"cost_max":999,"deck_limit_count":2}]})");
  CardDeckModel kept(1, std::make_shared<DeckKindInfoModel>(DeckKind::NORMAL, rule));
  kept.AddCard(box.front());

  using enum DeckType;
  for (const DeckType type : {UNKNOWN, COMBINATION, CONTROL, BEATDOWN, DECK}) {
    for (const int cost : {120, 200}) {
      SCOPED_TRACE(std::string(EnumName(type)) + " " + NumberText(cost));
      AIDeckRecommendModel recommendation(kept, cost, type, "", 0);
      // The answer is read against the box that was asked about. CompletionCardDeck is read only
      // after SetCompletionDeck has joined the answer to the kept card.
      recommendation.SetResponse(RecommendDeck(recommendation.CreateRequest(box), catalog), box);
      recommendation.SetCompletionDeck(kept, box);
      const CardDeckModel& deck = *recommendation.CompletionCardDeck;
      EXPECT_EQ(deck.GetIncompleteReasons(), std::vector<IncompleteDeckReason>{});
      EXPECT_LE(deck.GetCostTotal(), cost);
      // With the line above, this asks for a cost of 91 to 120 where 120 is allowed, and of 151 to
      // 200 where 200 is.
      EXPECT_GT(deck.GetCostTotal(), cost * 3 / 4);
      EXPECT_TRUE(deck.Contains(box.front()->UqId));
      EXPECT_TRUE(type == UNKNOWN || DeckTypeSpecification::GetDeckType(deck) == type);
    }
  }
  EXPECT_THROW(RecommendDeck(AIDeckRecommendModel(kept, 30, UNKNOWN, "", 0).CreateRequest(box), catalog), Refusal);
}

// Who leads the best of these cards and sixteen commons?
TEST_F(DeckAdvice, NamesALeaderWhoseSkillWorks) {
  const struct {
    std::vector<const char*> cards;
    std::string_view leader;
  } cases[] = {
      {{"c15", "c11"}, "c11"},                                  // strong skills come with small numbers
      {{"c54", "c55", "c12"}, "c54"},                           // souls pass over the leader, but strike by themselves
      {{"c55", "c58", "c01"}, "c01"}, {{"c71", "c01"}, "c01"},  // nobody uses the stars that he would bring
      {{"c71", "c72", "c01"}, "c71"},
  };
  for (const auto& [cards, leader] : cases) {
    player.cards.clear();
    // Four kinds, four times each, at level 1: enough to fill up a deck, and weak beside the named
    // cards at level 30.
    for (const char* common : {"c79", "c80", "c82", "c83"})
      for (int i = 0; i < 4; ++i) player.AddCard(catalog, common, 1, now);
    for (const char* card : cards) player.AddCard(catalog, card, 30, now);
    const std::vector<std::string> deck = Recommended();
    for (const char* card : cards) EXPECT_EQ(std::ranges::count(deck, card), 1) << card;
    EXPECT_EQ(deck[0], leader);
  }
}

TEST_F(DeckAdvice, TakesWhoNeedsAPartnerOnlyWithHim) {
  player.cards.clear();
  // Two each of nine kinds: without the two c72 there are sixteen others to choose from. One c71
  // is then enough to bring c72 in.
  for (const char* card : {"c01", "c02", "c05", "c07", "c10", "c12", "c14", "c22", "c72"})
    for (int i = 0; i < 2; ++i) player.AddCard(catalog, card, 30, now);
  EXPECT_EQ(std::ranges::count(Recommended(), "c72"), 0);
  player.AddCard(catalog, "c71", 30, now);
  EXPECT_GT(std::ranges::count(Recommended(), "c72"), 0);
}

}  // namespace
}  // namespace standin
