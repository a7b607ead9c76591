// Texts for places and win counts that the server has rounded, such as 500 and "位以内".
#pragma once

#include <cstdint>
#include <string_view>

namespace game::NumberExtentions {

// The server's value for a place outside the ranking.
inline constexpr std::int64_t OUTSIDE_RANKING = 99999;

constexpr std::int64_t RoundedRanking(std::int64_t ranking) {
  return ranking == OUTSIDE_RANKING ? 10000 : ranking;
}
constexpr std::string_view RoundedRankingUnit(std::int64_t ranking) {
  return ranking == OUTSIDE_RANKING ? "位圏外" : "位以内";
}
constexpr std::int64_t RoundedWonCount(std::int64_t wonCount) {
  return wonCount == 0 ? 1000 : wonCount;
}
constexpr std::string_view RoundedWonCountUnit(std::int64_t wonCount) {
  return wonCount == 0 ? "勝未満" : "勝以上";
}

}  // namespace game::NumberExtentions
