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

  JsonNode Save(const std::string& name, bool isFavorite) {
    const JsonNode data =
        JsonNode::Object({{"deck_kind", "normal"}, {"deck_no", 2}, {"name", name}, {"favorite", isFavorite}});
    return Ask("/stockdeck/save", data.Write())["stock_deck"];
  }
};

TEST_F(DeckServer, AFullWarehouseLosesTheVeryEntryThatItHasNamed) {
  for (int i = 1; i < 100; ++i) EXPECT_FALSE(Save(NumberText(i), i != 7).Has("oldest_deck_name"));
  EXPECT_EQ(Save("last", false)["oldest_deck_name"].Value(), "7");
  EXPECT_EQ(Save("over", true)["oldest_deck_name"].Value(), "last");
  EXPECT_THROW(Ask("/stockdeck/detail", R"({"deck_id":7})"), Refusal);

  const JsonNode status = Ask("/stockdeck/favorite", R"({"deck_id":100,"favorite":true})")["stock_deck"];
  EXPECT_EQ(status["stock_cnt"].Value(), "100");
  EXPECT_FALSE(status.Has("oldest_deck_name"));
  EXPECT_THROW(Save("no room", false), Refusal);
}

TEST_F(DeckServer, AStoredDeckComesBackWithTheCardsThatAreStillOwned) {
  Save("spare", false);
  std::vector<std::string> cards = player.Deck("normal", 2).cardUqIds;
  player.RemoveCard(cards.back());
  cards.pop_back();
  Ask("/stockdeck/load", R"({"deck_kind":"royal_battle","group_no":2,"deck_no":3,"deck_id":1})");
  EXPECT_EQ(player.Deck("royal_battle", 3, 2).cardUqIds, cards);
  EXPECT_EQ(player.Deck("royal_battle", 3, 2).name, "spare");
}

TEST_F(DeckServer, RefusesADeckWithAForeignCardOrOneCardTwice) {
  const std::string owned = player.cards[0].uqId;
  for (const std::string& second : {owned, std::string("nobody's"), std::string("RENTAL-1")}) {
    const JsonNode places =
        JsonNode::Array({JsonNode::Object({{"card_uqid", owned}}), JsonNode::Object({{"card_uqid", second}})});
    const JsonNode data = JsonNode::Object({{"deck_kind", "normal"}, {"deck_no", 4}, {"deck_card", places}});
    EXPECT_THROW(Ask("/deck/setdeck", data.Write()), Refusal) << second;
  }
}

struct DeckAdvice : DeckServer {
  DeckAdvice() {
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
      recommendation.SetResponse(RecommendDeck(recommendation.CreateRequest(box), catalog), box);
      recommendation.SetCompletionDeck(kept, box);
      const CardDeckModel& deck = *recommendation.CompletionCardDeck;
      EXPECT_EQ(deck.GetIncompleteReasons(), std::vector<IncompleteDeckReason>{});
      EXPECT_LE(deck.GetCostTotal(), cost);
      EXPECT_GT(deck.GetCostTotal(), cost * 3 / 4);
      EXPECT_TRUE(deck.Contains(box.front()->UqId));
      EXPECT_TRUE(type == UNKNOWN || DeckTypeSpecification::GetDeckType(deck) == type);
    }
  }
  EXPECT_THROW(RecommendDeck(AIDeckRecommendModel(kept, 30, UNKNOWN, "", 0).CreateRequest(box), catalog), Refusal);
}

TEST_F(DeckAdvice, NamesNoLeaderWhoseSkillPassesOverLeaders) {
  player.cards.clear();
  for (const char* common : {"c79", "c80", "c82", "c83"})
    for (int i = 0; i < 4; ++i) player.AddCard(catalog, common, 1, now);
  for (const char* strong : {"c55", "c58", "c02"}) player.AddCard(catalog, strong, strong[1] == '5' ? 50 : 1, now);
  const CardDeckModel none(1, std::make_shared<DeckKindInfoModel>(DeckKind::NORMAL, JsonNode::Object()));
  const JsonNode deck =
      RecommendDeck(AIDeckRecommendModel(none, 200, DeckType::UNKNOWN, "", 0).CreateRequest(Box()), catalog)["deck"];
  const auto cardAt = [&](std::size_t place) { return player.Card(deck[place]["card_uqid"].Value()).cardId; };
  std::set<std::string> chosen;
  for (std::size_t place = 0; place < deck.Count(); ++place) chosen.insert(cardAt(place));
  EXPECT_TRUE(chosen.contains("c55") && chosen.contains("c58"));
  EXPECT_EQ(cardAt(0), "c02");
}

}  // namespace
}  // namespace standin
