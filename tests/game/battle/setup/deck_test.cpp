/*
 * Checks how a deck is drawn from, shuffled, renamed, cloned, sent to another player and kept for
 * each wave. A BattleDeck deals its cards into a hand, BackStage, and leaves the others in
 * RestCards, while a MasterUqidRegistry remembers which master card a generated id came from.
 * DeckRegistry builds one deck for each wave from a given deck and hands out clones of it. In the
 * exchange, the guest takes over the host's deck from JSON, then the map of ids, and ends with the
 * same cards in the same order.
 */
#include <gtest/gtest.h>

#include "engine/base/describe.h"
#include "engine/base/snapshot.h"
#include "engine/base/text.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/card_list.h"
#include "game/battle/setup/deck_registry.h"
#include "game/battle/setup/master_uqid_registry.h"
#include "game/definitions/battles/random_seed.h"
#include "tests/support/sample_master.h"

namespace game {
namespace {

// Each id is followed by a blank, the last one too, so an id like p01 takes four characters.
std::string Ids(const BattleCardList& cards) {
  std::string ids;
  for (const BattleCardPtr& card : cards) ids += card->UqId + " ";
  return ids;
}

// A shuffle that can be repeated.
BattleDeck::NewGuid Chance(int seed) {
  // The state lives in the closure, so the same seed gives the same numbers. Unsigned arithmetic
  // may wrap round, and the shift drops one bit so that the result fits an int and is not
  // negative.
  return [state = static_cast<unsigned>(seed)]() mutable {
    state = state * 1103515245 + 12345;
    return static_cast<int>(state >> 1);
  };
}

TEST(BattleDeck, DrawsAndTakesBack) {
  BattleDeck deck(1, "p02", SampleMaster().Deck("player"));
  EXPECT_EQ(deck.TotalHP, 16 * 500);
  EXPECT_EQ(deck.TotalATK, 16 * 300);
  EXPECT_EQ(deck.Leader->UqId, "p02");
  EXPECT_EQ(deck.AllCards[15]->AtlasIndex(), 15);

  // Moves the first four of the 16 cards to the hand, which leaves 12. With the hand full there is
  // nothing to draw, hence the null below.
  deck.InitializeBackStage();
  EXPECT_EQ(Ids(deck.BackStage.AllEntries()), "p01 p02 p03 p04 ");
  EXPECT_EQ(deck.RestCards.size(), 12u);
  EXPECT_EQ(deck.RemoveThenDrawOne(), nullptr);

  const RandomSeed seed("1", "p09", true, 3, 1);
  EXPECT_EQ(deck.ReturnToRestCards(1, seed)->UqId, "p02");
  // The slot was emptied by the call before, so there is nothing left to return.
  EXPECT_EQ(deck.ReturnToRestCards(1, seed), nullptr);
  const int place = IndexOf(deck.RestCards, "p02");
  EXPECT_LT(place, 12);  // never the last one
  // An equal deck with an equal seed has to put the card back in the same place, or two players'
  // decks would drift apart.
  BattleDeck same(1, "p02", SampleMaster().Deck("player"));
  same.InitializeBackStage();
  same.ReturnToRestCards(1, seed);
  EXPECT_EQ(IndexOf(same.RestCards, "p02"), place);

  // A consumed card leaves RestCards but can still be looked up by its index. Index 16 lies behind
  // the last of the 16 cards and gives null.
  EXPECT_EQ(deck.ConsumeCardByIndex(15)->UqId, "p16");
  EXPECT_EQ(deck.GetCardByIndex(15)->UqId, "p16");
  EXPECT_EQ(IndexOf(deck.RestCards, "p16"), -1);
  EXPECT_EQ(deck.ConsumeCardByIndex(16), nullptr);
}

TEST(BattleDeck, AnEnemysFirstCardLeads) {
  // For the enemy's id the requested leader e05 is passed over in favour of the first card. Other
  // decks look for the name and have no leader if it is missing.
  EXPECT_EQ(BattleDeck(BattleDeck::ENEMY_DECK_ID, "e05", SampleMaster().Deck("enemy")).Leader->UqId, "e01");
  EXPECT_EQ(BattleDeck(1, "nobody", SampleMaster().Deck("enemy")).Leader, nullptr);

  // The hit points add up to 70 + 30 = 100, and "order" becomes PutIndex. The given id "x" is not
  // kept: the leader gets one of 36 characters.
  const auto scripted = BattleDeck::InitializeWithJSON(
      JsonNode::Parse(R"([{"card_id":"1","card_uqid":"x","hp":"70"},{"card_id":"2","hp":"30","order":"4"}])"));
  EXPECT_EQ(scripted->Id, BattleDeck::ENEMY_DECK_ID);
  EXPECT_EQ(scripted->CurrentHP, 100);
  EXPECT_EQ(scripted->Leader->Id, "1");
  EXPECT_EQ(scripted->Leader->UqId.size(), 36u);
  EXPECT_EQ(scripted->Cards[1]->PutIndex, 4);
}

TEST(BattleDeck, ShufflesWithTheLeaderFirst) {
  BattleDeck deck(1, "p05", SampleMaster().Deck("player"));
  const BattleCardPtr helper = SampleMaster().Card("c09", "helper");
  // The helper joins AllCards and the hit points, 17 * 500, but neither Cards nor TotalATK, which
  // stay at 16. Its atlas index follows those of the deck's own cards, 0 to 15.
  deck.Shuffle(helper, Chance(1));
  EXPECT_EQ(deck.AllCards.size(), 17u);
  EXPECT_EQ(deck.AllCards[0]->UqId, "p05");
  EXPECT_EQ(deck.RestCards, deck.AllCards);
  EXPECT_FALSE(std::ranges::is_sorted(deck.AllCards, {}, &ICard::UqId));
  EXPECT_EQ(helper->AtlasIndex(), 16);
  EXPECT_EQ(deck.Cards.size(), 16u);
  EXPECT_EQ(deck.CurrentHP, 17 * 500);
  EXPECT_EQ(deck.OriginalTotalHP, 17 * 500);
  EXPECT_EQ(deck.TotalATK, 16 * 300);

  // Takes the places to put first, counted in the deck's original order: 3 and 0 bring p04 and p01
  // to the front, and p02, p03 and the others follow as they were. The helper of the shuffle
  // before is gone.
  deck.Shuffle(std::array{3, 0});
  EXPECT_EQ(Ids(deck.AllCards).substr(0, 16), "p04 p01 p02 p03 ");
  EXPECT_EQ(deck.AllCards.size(), 16u);
}

TEST(BattleDeck, NamesCardsByTheirPlaces) {
  MasterUqidRegistry uqids;
  BattleDeck deck(1, "p01", SampleMaster().Deck("player"));
  // An id is made of a prefix, the place in two digits and the card's own id, so place 15 with c08
  // ends in 15_c08. The card's skill takes over the same id.
  deck.ReproduceDeckCardsUqid(uqids);
  EXPECT_EQ(deck.AllCards[0]->UqId, "6087_00_c01");
  EXPECT_EQ(deck.AllCards[15]->UqId, "6087_15_c08");
  EXPECT_EQ(deck.AllCards[15]->Skill_Primary->UqId, "6087_15_c08");
  EXPECT_EQ(uqids.CanvertToMasterUqid("6087_15_c08"), "p16");
  // The ids of the first round are taken, so a second round has to make different ones. Both lead
  // back to p01, but the way from p01 finds the first.
  deck.ReproduceDeckCardsUqid(uqids);
  EXPECT_NE(deck.AllCards[0]->UqId, "6087_00_c01");
  EXPECT_EQ(uqids.CanvertToMasterUqid(deck.AllCards[0]->UqId), "p01");
  EXPECT_EQ(uqids.ToGenaratedUqid("p01"), "6087_00_c01");  // the oldest
}

TEST(BattleDeck, ClonesShareCardsButNotTheHand) {
  MasterUqidRegistry uqids;
  BattleDeck deck(1, "p01", SampleMaster().Deck("player"));
  deck.InitializeBackStage();
  // A clone shares the cards of AllCards but has objects of its own in the hand. Changing its
  // region or hit points therefore does not touch the deck it came from.
  const auto clone = deck.Clone();
  clone->CurrentHP -= 100;
  clone->SetRegion(Region::WHITE);
  clone->RemoveThenDrawOne();
  EXPECT_EQ(deck.CurrentHP, 8000);
  EXPECT_EQ(clone->AllCards, deck.AllCards);
  EXPECT_EQ(Ids(clone->BackStage.AllEntries()), Ids(deck.BackStage.AllEntries()));
  EXPECT_NE(clone->BackStage.AllEntries()[0], deck.BackStage.AllEntries()[0]);
  EXPECT_EQ(clone->BackStage.AllEntries()[0]->Skill_Primary->Region, Region::WHITE);

  // Plain copying, unlike Clone, shares the cards in the hand as well. The lists themselves are
  // separate, so a card returned in the copy leaves the clone's hand full and its 12 other cards
  // as they were.
  BattleDeck copy = *clone;
  EXPECT_EQ(copy.BackStage.AllEntries(), clone->BackStage.AllEntries());
  copy.ReturnToRestCards(0, RandomSeed(1));
  EXPECT_EQ(clone->RestCards.size(), 12u);
  EXPECT_FALSE(clone->BackStage.HasEmptySlots());
}

// --- the exchange between two players

struct Exchange : testing::Test {
  // Both clients build the same deck and shuffle it in their own ways.
  struct Client {
    MasterUqidRegistry uqids;
    DeckRegistry decks;

    explicit Client(int seed) {
      BattleCardList cards = SampleMaster().Deck("player");
      for (std::size_t i = 0; i < cards.size(); ++i) {
        // Ids and names with Japanese letters, a quote and a backslash show whether the text
        // survives being written to JSON and read back.
        cards[i]->Override_UqId("練習デッキ-" + std::to_string(i), nullptr);
        cards[i]->Name_JP = "火の精霊「\\\"〜" + std::to_string(i);
      }
      // Copied out first, because the cards are moved into the deck below.
      const std::string leader = cards[2]->UqId;
      decks.RegisterPlayersDecks(1, BattleDeck(1, leader, std::move(cards)), true,
                                 {.Uqids = uqids, .NewGuid = Chance(seed)});
    }
    std::shared_ptr<BattleDeck> Deck() const { return decks.CloneDeck(PlayerType::PLAYER, 1); }
  };
  // Different seeds give different orders, without which the exchange would prove nothing. The
  // decks are cloned from the clients and must be declared after them.
  Client host{1}, guest{2};
  std::shared_ptr<BattleDeck> hostsDeck = host.Deck(), guestsDeck = guest.Deck();

  // Goes through text and back, so the guest shares no nodes with the host's deck.
  JsonNode Sent() const { return JsonNode::Parse(hostsDeck->ToJSON_simple(host.uqids).Write()); }

  // Pairs each id with its master card, so two lists are equal just when the order, the ids and
  // the registries agree.
  static std::string Masters(const BattleCardList& cards, const MasterUqidRegistry& uqids) {
    std::string masters;
    for (const BattleCardPtr& card : cards) masters += card->UqId + "=" + uqids.CanvertToMasterUqid(card->UqId) + " ";
    return masters;
  }
};

TEST_F(Exchange, EndsWithEqualDecks) {
  ASSERT_NE(Masters(guestsDeck->RestCards, guest.uqids), Masters(hostsDeck->RestCards, host.uqids));
  const JsonNode sent = Sent();
  // The deck takes over the sent cards, and the next line gives the registry the sent map. The
  // comparisons look at ids together with masters and so need both.
  guestsDeck->Replace(sent, guest.uqids);
  guest.uqids.Replace(sent["map"]);
  EXPECT_EQ(Masters(guestsDeck->RestCards, guest.uqids), Masters(hostsDeck->RestCards, host.uqids));
  EXPECT_EQ(Masters(guestsDeck->BackStage.AllEntries(), guest.uqids),
            Masters(hostsDeck->BackStage.AllEntries(), host.uqids));
  EXPECT_EQ(guestsDeck->ToJSON_simple(guest.uqids).Write(), sent.Write());
}

TEST_F(Exchange, RefusesWhatIsNotThisDeck) {
  // Damages a freshly sent deck and expects an exception that names the trouble. The guest's deck
  // is written out before and after, because a refused exchange must not leave it half replaced.
  const auto refuses = [&](const char* message, auto damage) {
    SCOPED_TRACE(message);
    JsonNode sent = Sent();
    damage(sent);
    const std::string before = guestsDeck->ToJSON_simple(guest.uqids).Write();
    try {
      guestsDeck->Replace(sent, guest.uqids);
      ADD_FAILURE() << "took it";
    } catch (const PvPInitializeException& error) {
      EXPECT_TRUE(Contains(error.what(), message)) << error.what();
    }
    EXPECT_EQ(guestsDeck->ToJSON_simple(guest.uqids).Write(), before);
  };
  const std::string first = hostsDeck->RestCards[0]->UqId;
  refuses("total HP should be 8000, but 7999", [](JsonNode& sent) { sent.Set("hp", 7999); });
  refuses("total HP should be 8000, but much", [](JsonNode& sent) { sent.Set("hp", "much"); });
  // The temporary JsonNode refers to the same list, so removing from it changes what is sent.
  refuses("11 cards and a hand of 4", [](JsonNode& sent) { JsonNode(sent["rest"]).Remove(11); });
  refuses("unknown\n", [](JsonNode& sent) { JsonNode(sent["rest"]).Set(3, JsonNode::Object({{"uid", "unknown"}})); });
  // The first card stands in two places now, and the message has to name it.
  refuses(first.c_str(), [](JsonNode& sent) { JsonNode(sent["rest"]).Set(3, sent["rest"][0]); });
  // The number of cards is still 16, but a hand of five is refused nevertheless.
  refuses("a hand of 5", [](JsonNode& sent) {
    JsonNode(sent["backstage"]).Add(sent["rest"][11]);
    JsonNode(sent["rest"]).Remove(11);
  });
  refuses("0 cards", [](JsonNode& sent) { sent.Remove("rest"); });
}

// --- waves

TEST(DeckRegistry, GivesEachWaveADeck) {
  MasterUqidRegistry uqids;
  DeckRegistry decks;
  const BattleCardPtr helper = SampleMaster().Card("c09", "helper");
  const BattleDeck deck(1, "p03", SampleMaster().Deck("player"));
  // Three waves, each with the leader first in the hand and 17 - 4 = 13 cards left, the helper
  // included. Each wave is shuffled anew, and the deck passed in stays as it was.
  decks.RegisterPlayersDecks(3, deck, true, {uqids, helper, Chance(5)});
  ASSERT_EQ(decks.PlayersDecks.size(), 3u);
  for (const auto& wave : decks.PlayersDecks) {
    EXPECT_EQ(wave->BackStage.AllEntries()[0], deck.Leader);
    EXPECT_EQ(wave->RestCards.size(), 13u);
    EXPECT_EQ(wave->TotalHP, 17 * 500);
  }
  EXPECT_NE(decks.PlayersDecks[0]->AllCards, decks.PlayersDecks[1]->AllCards);
  EXPECT_EQ(uqids.CanvertToMasterUqid(helper->UqId), "helper");
  EXPECT_EQ(deck.AllCards.size(), 16u);

  const auto enemy = std::make_shared<BattleDeck>(BattleDeck::ENEMY_DECK_ID, "e01", SampleMaster().Deck("enemy"));
  // Wave ids count from 1, so the function picks the second deck, EnemysDecks[1], for shuffling.
  decks.RegisterEnemyDecks({enemy, enemy}, [](int waveId) { return waveId == 2; }, {uqids, helper, Chance(5)});
  EXPECT_EQ(decks.EnemysDecks[0]->AllCards, enemy->AllCards);  // in their order, and no helper
  EXPECT_NE(decks.EnemysDecks[1]->AllCards, enemy->AllCards);
  EXPECT_EQ(decks.GetAllDeckCards(true).size(), 9u);

  // The clone can be changed without touching the registered deck, until Replace puts it in a
  // wave's place.
  const auto clone = decks.CloneDeck(PlayerType::PLAYER, 2);
  clone->CurrentHP = 1;
  EXPECT_EQ(decks.PlayersDecks[1]->CurrentHP, 17 * 500);
  decks.Replace(PlayerType::OPPONENT, 2, clone);
  EXPECT_EQ(decks.CloneDeck(PlayerType::OPPONENT, 2)->CurrentHP, 1);

  const auto fails = [&](const std::string& message, auto act) {
    try {
      act();
      ADD_FAILURE() << message;
    } catch (const std::exception& error) {
      EXPECT_EQ(error.what(), message);
    }
  };
  fails("PLAYER waveId <<4>> has no deck", [&] { decks.CloneDeck(PlayerType::PLAYER, 4); });
  fails("invalid players type:AI", [&] { decks.Replace(PlayerType::AI, 1, clone); });
}

TEST(DeckRegistry, ComesBackFromASnapshot) {
  MasterUqidRegistry uqids;
  DeckRegistry decks, restored;
  decks.RegisterPlayersDecks(2, BattleDeck(1, "p03", SampleMaster().Deck("player")), true, {uqids, {}, Chance(5)});
  DescribedTypes types;
  AddCardTypes(types);
  const std::string text = WriteSnapshot(decks, types);
  ReadSnapshot(text, restored, types);
  // Writing the restored registry again must give the same text, so nothing that the snapshot
  // holds was lost on the way.
  EXPECT_EQ(WriteSnapshot(restored, types), text);
  const BattleDeck& deck = *restored.PlayersDecks[1];
  EXPECT_EQ(deck.BackStage.AllEntries()[0], deck.Leader);
  // Both waves share the leader's card, and reading must give them one object again, not two equal
  // ones. Its atlas index 2 is the place of p03 counted from 0.
  EXPECT_EQ(restored.PlayersDecks[0]->Leader, deck.Leader);
  EXPECT_EQ(deck.Leader->AtlasIndex(), 2);
  EXPECT_EQ(deck.RestCards.size(), 12u);
}

}  // namespace
}  // namespace game
