/*
 * Reads what a battle changed in the player's rank and converts between ranks and experience.
 * ExpTable copies the thresholds and the starting rank out of a RankUpInfo; entry 0 belongs to
 * that starting rank, so both conversions are offsets from it.
 */
#include "game/definitions/rewards/rank_up.h"

#include <algorithm>
#include <stdexcept>

#include "game/definitions/cards/card_json.h"

namespace game {

RankUpInfo RankUpInfo::CreateFromJSON(const JsonNode& json) {
  RankUpInfo info;
  // Each limit comes as two keys with a common stem, such as rank_before and rank_after.
  const auto read = [&](const std::string& key, int& before, int& after) {
    before = CardInteger(json[key + "_before"]);
    after = CardInteger(json[key + "_after"]);
  };
  read("exp", info.EXP_Before, info.EXP_After);
  read("rank", info.Rank_Before, info.Rank_After);
  read("max_stamina", info.Stamina_Before, info.Stamina_After);
  read("max_cost", info.DeckCost_Before, info.DeckCost_After);
  read("max_friend", info.Friends_Before, info.Friends_After);
  read("max_box_slot", info.BoxSlot_Before, info.BoxSlot_After);
  for (const JsonNode& item : json["exp_table"].Items()) info.ExpTable.push_back(ReadNumber<int>(item.Value()));
  info.MaxRank = CardInteger(json["max_rank"]);
  return info;
}

void RankUpInfo::Describe(Members& m) {
  m("EXP_Before", EXP_Before)("EXP_After", EXP_After)("Rank_Before", Rank_Before)("Rank_After", Rank_After);
  m("Stamina_Before", Stamina_Before)("Stamina_After", Stamina_After);
  m("DeckCost_Before", DeckCost_Before)("DeckCost_After", DeckCost_After);
  m("Friends_Before", Friends_Before)("Friends_After", Friends_After);
  m("BoxSlot_Before", BoxSlot_Before)("BoxSlot_After", BoxSlot_After)("ExpTable", ExpTable)("MaxRank", MaxRank);
}

// With a starting rank of 10 and the table 100, 250, 450, rank 10 gives 250 and rank 11 gives 450.
// Rank 12 is the top and gives 450 again. Rank 9 still gives 100, rank 8 throws invalid_argument,
// and rank 13 makes at() throw out_of_range, as an empty table does.
int ExpTable::RankToNextExp(int rank) const {
  if (rank < 0) throw std::invalid_argument("invalid rank");
  const int place = rank - rankBefore_ + 1;
  if (place < 0) throw std::invalid_argument("set invalid rank_before maybe:" + NumberText(rankBefore_));
  const bool isTop = place == static_cast<int>(table_.size()) && !table_.empty();
  return table_.at(isTop ? place - 1 : place);
}

// With the same table, 250 is still rank 10, 251 is rank 11, and anything above 450 is rank 12.
// Values below 100 also give 10, since the search skips entry 0; that skip is why an empty table
// must return first.
int ExpTable::ExpToRank(int exp) const {
  if (exp < 0) throw std::invalid_argument("invalid value");
  if (table_.empty()) return rankBefore_;
  const auto next = std::find_if(table_.begin() + 1, table_.end(), [exp](int threshold) { return threshold >= exp; });
  return rankBefore_ + static_cast<int>(next - table_.begin()) - 1;
}

bool Reward::IsEqual(const Reward& reward) const {
  return Type == reward.Type && AssetId == reward.AssetId && Rarity == reward.Rarity && RarityType == reward.RarityType;
}

void Reward::Describe(Members& m) {
  m("AssetId", AssetId)("Type", Type)("Rarity", Rarity)("RarityType", RarityType);
  m("IsFirstAquiredChara", IsFirstAquiredChara)("Name", Name);
}

}  // namespace game
