/*
 * Steers draws towards rarity groups whose cost lies near a moving target cost. InitializeSafeDraw
 * counts the deck and sets the first target, GetDrawRank picks a group by weight, and DrawnCard
 * takes the card out of the counts and shifts the target. Weigh must run after each such change,
 * as the weights depend on both. InitializeSafeDraw has to return true before the other two are
 * used.
 */
#include "game/battle/setup/safe_draw_table.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

struct Group {
  int cost;
  std::vector<Rarity> rarities;
};

using enum Rarity;
// The position in this table is the group number that the counts, factors and weights share.
const Group GROUPS[SafeDrawTable::Groups] = {
    {30, {RATE_10}},
    {20, {RATE_9_1, RATE_9}},
    {15, {RATE_8_1, RATE_7_1, RATE_6_1}},
    {10, {RATE_8, RATE_7, RATE_6}},
    {5, {RATE_5, RATE_4, RATE_3, RATE_2, RATE_1}},
};

}  // namespace

SafeDrawTable::SafeDrawTable(const JsonNode& safeDraw)
    : safeDrawRate_(AppModel::ParseJSONValue(safeDraw, "safe_draw_rate", 0.0f)),
      carryOverRate_(AppModel::ParseJSONValue(safeDraw, "carry_over_rate", 0.0f)),
      adjustmentRate_(AppModel::ParseJSONValue(safeDraw, "adjustment_rate", 0.0f)) {}

int SafeDrawTable::GroupOf(const BattleCard& card) const {
  for (int g = 0; g < Groups; ++g) {
    if (std::ranges::find(GROUPS[g].rarities, card.Rarity) != GROUPS[g].rarities.end()) return g;
  }
  CrashReportHelper::LogException(std::out_of_range(card.Id + "のレアリティが設定されていません。"));
  // Callers leave such a card out of the group counts, though it still counts towards the deck's
  // size and average cost.
  return -1;
}

bool SafeDrawTable::InitializeSafeDraw(const BattleDeck& deck) {
  if (safeDrawRate_ == 0) return false;
  const BattleCardList& cards = deck.AllCards;
  // The leader lookup and the divisions below rely on this check: it also rules out an empty deck.
  if (std::ranges::count(cards, true, &BattleCard::IsLeader) != 1) {
    throw std::invalid_argument("the safe draw needs a deck with one leader");
  }

  int total = 0;
  numberDeckParRarity_ = {};
  for (const BattleCardPtr& card : cards) {
    total += card->Cost;
    if (const int group = GroupOf(*card); group >= 0) ++numberDeckParRarity_[group];
  }
  deckNum_ = static_cast<int>(cards.size());
  averageCost_ = static_cast<float>(total) / static_cast<float>(deckNum_);
  leaderCost_ = static_cast<float>((*std::ranges::find(cards, true, &BattleCard::IsLeader))->Cost);
  const auto [least, most] = std::ranges::minmax_element(cards, {}, &BattleCard::Cost);
  minCost_ = static_cast<float>((*least)->Cost);
  maxCost_ = static_cast<float>((*most)->Cost);
  // The average cancels out, so the first target is the leader's cost: with average 10 and leader
  // 20 it is 20.
  drawCost_ = averageCost_ + (leaderCost_ - averageCost_);
  Weigh();
  return true;
}

void SafeDrawTable::Weigh() {
  for (int g = 0; g < Groups; ++g) {
    const float distance = (static_cast<float>(GROUPS[g].cost) - drawCost_) / averageCost_ * adjustmentRate_;
    // Adding 1 keeps the divisor at 1 or more. For group cost 30, target 20, average 10 and
    // adjustment 0.5 the factor is 1.5, so a share of 0.3 weighs 0.2.
    correctionFactors_[g] = std::abs(distance) + 1;
    const float share = static_cast<float>(numberDeckParRarity_[g]) / static_cast<float>(deckNum_);
    relativeWeights_[g] = share / correctionFactors_[g];
  }
}

std::span<const Rarity> SafeDrawTable::GetDrawRank(float safeDrawProbability, float probability) const {
  if (safeDrawProbability > safeDrawRate_) return {};
  float sum = 0;
  for (float weight : relativeWeights_) sum += weight;
  for (int g = 0; g < Groups; ++g) {
    // Dividing by the sum makes the weights add up to 1. With 0.1, 0.1, 0.2, 0.4 and 0.2, a
    // probability of 0.3 falls to 0.2, 0.1 and then -0.1, which picks the third group.
    probability -= relativeWeights_[g] / sum;
    if (probability <= 0) return GROUPS[g].rarities;
  }
  CrashReportHelper::LogException(std::runtime_error("各Rarityをドローする確率の総和が1を超えています。"));
  return {};
}

void SafeDrawTable::DrawnCard(const BattleCard& drawnCard) {
  // After the last card there is nothing left to weigh, and Weigh would divide by zero.
  if (--deckNum_ == 0) return;
  if (const int group = GroupOf(drawnCard); group >= 0) --numberDeckParRarity_[group];
  const float compensationCost = (averageCost_ - leaderCost_) / 15;
  // A cheap draw raises the next target, a dear one lowers it. With average 10, leader 25, target
  // 25, a drawn cost of 15 and carry-over 0.5, this gives 5 + 10 - 1 = 14.
  const float target =
      (drawCost_ - static_cast<float>(drawnCard.Cost)) * carryOverRate_ + averageCost_ + compensationCost;
  drawCost_ = KWMath::Clamp(target, minCost_, maxCost_);
  Weigh();
}

}  // namespace game
