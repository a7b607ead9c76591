// What a battle did to the player's rank, for the screens that show its result.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/saturate.h"
#include "game/definitions/rewards/rewards.h"

namespace game {

struct RankUpInfo {
  int EXP_Before = 0;
  int EXP_After = 0;
  int Rank_Before = 0;
  int Rank_After = 0;
  // The limits that a rank raises.
  int Stamina_Before = 0;
  int Stamina_After = 0;
  int DeckCost_Before = 0;
  int DeckCost_After = 0;
  int Friends_Before = 0;
  int Friends_After = 0;
  int BoxSlot_Before = 0;
  int BoxSlot_After = 0;
  std::vector<int> ExpTable;  // the experience at which Rank_Before begins, the next rank and so on
  int MaxRank = 0;

  static RankUpInfo CreateFromJSON(const JsonNode& json);

  bool DidRankUp() const { return Rank_Before < Rank_After; }
  int AquiredEXP() const { return SaturatedDifference(EXP_After, EXP_Before); }
  bool IsMaxRank() const { return Rank_Before >= MaxRank; }

  void Describe(Members& m);
};

class ExpTable {
 public:
  explicit ExpTable(const RankUpInfo& rankupInfo) : table_(rankupInfo.ExpTable), rankBefore_(rankupInfo.Rank_Before) {}

  int RankToNextExp(int rank) const;  // the experience at which the rank ends; the last rank repeats its beginning
  int ExpToRank(int exp) const;       // at the very end of a rank it is still held

 private:
  std::vector<int> table_;
  int rankBefore_;
};

// One reward as result screens show it.
struct Reward {
  RewardType Type = RewardType::UNKNOWN;
  std::string AssetId;
  game::Rarity Rarity = game::Rarity::UNKNOWN;
  game::RarityType RarityType = game::RarityType::UNKNOWN;
  bool IsFirstAquiredChara = false;
  std::string Name;

  bool IsCard() const { return Type == RewardType::CARD; }
  bool IsItem() const { return Type == RewardType::EVOITEM; }
  bool IsEventCoin() const { return Type == RewardType::EVENT_COIN; }
  bool IsEqual(const Reward& reward) const;  // the same thing, whether it is new or not

  void Describe(Members& m);
};

}  // namespace game
