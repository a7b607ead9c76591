/*
 * Reads three matchmaking answers, building the opponent from the whole node and then taking the
 * mode's own values from fields of that same node.
 */
#include "game/models/modes/mode_opponents.h"

#include "game/models/shared/record_reading.h"

namespace game {

GloryModeOpponentModel::GloryModeOpponentModel(const JsonNode& node)
    : Opponent(std::make_shared<PvPBattleOpponentModel>(node)) {
  const ReadFields read(node);
  read("point", Point)("challenge_point", ChallengePoint);
  read("battle_progress_win_cnt", OpponentProgressCount.Win)("battle_progress_lose_cnt", OpponentProgressCount.Lose);
}

SkarvelOpponentModel::SkarvelOpponentModel(const JsonNode& node)
    : Opponent(std::make_shared<PvPBattleOpponentModel>(node)) {
  ReadFields{node}("game_token", GameToken);
}

// The base constructor has already read the opponent and the token, so the rating alone is left.
RoyalBattleOpponentModel::RoyalBattleOpponentModel(const JsonNode& node) : SkarvelOpponentModel(node) {
  ReadFields{node}("royal_elo_rating", EloRating);
}

}  // namespace game
