/*
 * Judges each challenge by a fixed table, which says what figures of the record it concerns and
 * whether their sum or their best turn has to reach the target. IsCleared throws for what it can't
 * judge; JudgeChallenges logs that and goes on with the next.
 */
#include "game/battle/record/battle_challenges.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/battle/record/challenge_utils.h"
#include "game/definitions/app/app_model.h"

namespace game {
namespace {

enum class Figures { DAMAGE, COMBOS, FLIPS };

struct ChallengeKind {
  std::string_view id;
  Figures figures;
  bool isForTheBattle;  // their sum counts; else the best turn
};

// A new id needs only a row here, as long as one of the existing figures serves it.
constexpr ChallengeKind KINDS[] = {{"btl_skilltype_damage", Figures::DAMAGE, true},
                                   {"turn_skilltype_damage", Figures::DAMAGE, false},
                                   {"btl_combo_cnt", Figures::COMBOS, true},
                                   {"turn_combo_cnt", Figures::COMBOS, false},
                                   {"turn_oneshot_cnt", Figures::FLIPS, false}};

bool IsCleared(const JsonNode& challenge, const BattleRecords& record, bool hasPlayerInitiative) {
  const auto kind = std::ranges::find(KINDS, challenge["challenge_id"].Value(), &ChallengeKind::id);
  if (kind == std::end(KINDS)) throw std::invalid_argument("unknown challenge: " + challenge.Write());
  const bool isDamage = kind->figures == Figures::DAMAGE;
  // Damage challenges use param_a for the kind of damage, so their target moves to param_b.
  const int target = AppModel::ParseJSONValue(challenge, isDamage ? "param_b" : "param_a", 0);
  const std::vector<int> turns =
      isDamage ? ChallengeUtils::GetAllHpModifiers(record, hasPlayerInitiative, challenge["param_a"].Value())
      : kind->figures == Figures::COMBOS ? ChallengeUtils::GetAllCombo(record, hasPlayerInitiative)
                                         : ChallengeUtils::GetAllFlips(record, hasPlayerInitiative);
  // Turns of 3, 0 and 4 clear a target of 5 for the battle, their sum being 7, but not for a
  // single turn, where the best is 4.
  if (kind->isForTheBattle) return std::accumulate(turns.begin(), turns.end(), 0) >= target;
  return std::ranges::any_of(turns, [target](int value) { return value >= target; });
}

}  // namespace

std::optional<std::vector<int>> JudgeChallenges(const JsonNode& challengeList, const BattleRecords& record,
                                                bool hasPlayerInitiative) {
  // Tells a battle without challenges from one where none was cleared, which gives an empty list.
  if (challengeList.Items().empty()) return std::nullopt;
  std::vector<int> cleared;
  for (const JsonNode& challenge : challengeList.Items()) {
    // The try stands inside the loop, so one malformed challenge doesn't cost the player the
    // others.
    try {
      if (IsCleared(challenge, record, hasPlayerInitiative))
        cleared.push_back(AppModel::ParseJSONValue(challenge, "id", 0));
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
    }
  }
  return cleared;
}

}  // namespace game
