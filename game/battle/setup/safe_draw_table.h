// An order of drawing that follows a deck's costs: after cheap cards dear ones become likelier, and the other way
// round. Each draw either takes the deck's next card or first chooses a group of rarities, in single precision
// throughout.
#pragma once

#include <array>
#include <span>

#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "game/definitions/app/common_definition.h"

namespace game {

class SafeDrawTable {
 public:
  static constexpr int Groups = 5;  // of rarities, the dearest first

  // {"safe_draw_rate": how often a group is chosen, "carry_over_rate": the share of a card's distance from the cost
  // aimed at that the next draw makes good, "adjustment_rate": how much groups far from that cost lose}
  explicit SafeDrawTable(const JsonNode& safeDraw);

  // False: the deck keeps its order. Throws for a deck without exactly one leader.
  bool InitializeSafeDraw(const BattleDeck& deck);

  // Both from 0 to 1. Empty: the deck's next card.
  std::span<const Rarity> GetDrawRank(float safeDrawProbability, float probability) const;
  void DrawnCard(const BattleCard& drawnCard);

  // --- as the table stands now
  float DrawCost() const { return drawCost_; }  // the cost that the next draw aims at
  const std::array<float, Groups>& CorrectionFactors() const { return correctionFactors_; }
  const std::array<float, Groups>& RelativeWeights() const { return relativeWeights_; }

 private:
  int GroupOf(const BattleCard& card) const;  // -1, and a report, for a rarity that is in none
  void Weigh();

  float safeDrawRate_;
  float carryOverRate_;
  float adjustmentRate_;
  float averageCost_ = 0;
  float leaderCost_ = 0;
  float maxCost_ = 0;
  float minCost_ = 0;
  float drawCost_ = 0;
  int deckNum_ = 0;  // cards not yet drawn, and those of each group
  std::array<int, Groups> numberDeckParRarity_{};
  std::array<float, Groups> correctionFactors_{};
  std::array<float, Groups> relativeWeights_{};
};

}  // namespace game
