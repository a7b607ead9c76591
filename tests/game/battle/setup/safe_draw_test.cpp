/*
 * Checks how a deck is ordered by rarity, cost and a seed. SafeDrawTable weighs the rarity groups
 * of the deck it is initialized with and follows the cost of drawn cards;
 * BattleDeck::SortBySafeDraw arranges the deck with its help.
 */
#include <gtest/gtest.h>

#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/master_uqid_registry.h"
#include "game/battle/setup/safe_draw_table.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// The leader costs 20; with the others the average is 15.
BattleDeck CostlyDeck() {
  using enum Rarity;
  const std::pair<Rarity, int> groups[] = {{RATE_10, 1}, {RATE_9, 3}, {RATE_7_1, 4}, {RATE_8, 4}, {RATE_3, 4}};
  BattleCardList cards;
  for (const auto& [rarity, count] : groups) {
    for (int i = 0; i < count; ++i) {
      auto card = std::make_shared<BattleCard>();
      // Letters follow the position, so the second card is b, the leader named below. The last
      // one, p, costs 10: (20 + 10 + 14 * 15) / 16 = 15.
      card->UqId = card->Id = std::string(1, static_cast<char>('a' + cards.size()));
      card->Rarity = rarity;
      card->Cost = cards.size() == 1 ? 20 : cards.size() == 15 ? 10 : 15;
      cards.push_back(card);
    }
  }
  return BattleDeck(1, "b", std::move(cards));
}

JsonNode Rates(float safeDraw, float carryOver, float adjustment) {
  return JsonNode::Object(
      {{"safe_draw_rate", safeDraw}, {"carry_over_rate", carryOver}, {"adjustment_rate", adjustment}});
}

TEST(SafeDraw, WeighsRaritiesByCost) {
  const BattleDeck deck = CostlyDeck();
  SafeDrawTable table(Rates(0.3f, 0.5f, 0.5f));
  ASSERT_TRUE(table.InitializeSafeDraw(deck));
  EXPECT_EQ(table.DrawCost(), 20);
  // A weight is the group's share of the deck divided by its factor: 3/16 / 1 = 0.1875 and 4/16 /
  // 1.5 = 0.1667.
  const float factors[] = {1.333f, 1, 1.167f, 1.333f, 1.5f}, weights[] = {0.0469f, 0.1875f, 0.2143f, 0.1875f, 0.1667f};
  for (int g = 0; g < SafeDrawTable::Groups; ++g) {
    EXPECT_NEAR(table.CorrectionFactors()[g], factors[g], 0.0005);
    EXPECT_NEAR(table.RelativeWeights()[g], weights[g], 0.00005);
  }

  const auto first = [&](float safe, float value) {
    const std::span<const Rarity> rarities = table.GetDrawRank(safe, value);
    return rarities.empty() ? Rarity::UNKNOWN : rarities.front();
  };
  EXPECT_EQ(first(0.3f, 0), Rarity::RATE_10);
  // 0.06 lies past the first group's weight of 0.0469. The other number is held against the safe
  // draw rate: 0.3 still passes, 0.31 gets no rarity.
  EXPECT_EQ(first(0.3f, 0.06f), Rarity::RATE_9_1);
  EXPECT_EQ(first(0.3f, 0.99f), Rarity::RATE_5);
  EXPECT_EQ(first(0.31f, 0), Rarity::UNKNOWN);

  table.DrawnCard(*deck.Leader);
  // Falls from 20 to about 14.67, as the drawn card cost 5 more than the average.
  EXPECT_EQ(table.DrawCost(), 15 + (15.0f - 20) / 15);
}

TEST(SafeDraw, RepeatsAnOrderForASeed) {
  const auto order = [](const JsonNode& rates) {
    MasterUqidRegistry uqids;
    BattleDeck deck = CostlyDeck();
    SafeDrawTable table(rates);
    deck.SortBySafeDraw(7, table, uqids);
    std::string ids;
    for (const BattleCardPtr& card : deck.AllCards) {
      // Whatever UqId the sort leaves on a card, the registry must lead back to its Id.
      EXPECT_EQ(uqids.CanvertToMasterUqid(card->UqId), card->Id);
      ids += card->Id;
    }

    return ids;
  };
  EXPECT_EQ(order(Rates(0, 1, 1)), "abcdefghijklmnop");  // off
  // Holds for seed 7 only; one random number more or fewer in the sort could change it.
  EXPECT_EQ(order(Rates(1, 0.5f, 0.5f)), "bmainopcefdjghkl");
}

}  // namespace
}  // namespace game
