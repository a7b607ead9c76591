// The matchmaking answers of the modes that tell more than the opponent.
#pragma once

#include "game/models/modes/class_match.h"
#include "game/models/online/pvp_opponent.h"

namespace game {

struct GloryModeOpponentModel {
  PvPOpponentPtr Opponent;
  int Point = 0, ChallengePoint = 0;
  GloryModeProgressCount OpponentProgressCount;

  explicit GloryModeOpponentModel(const JsonNode& node);
};

struct SkarvelOpponentModel {
  PvPOpponentPtr Opponent;
  std::string GameToken;  // of the series that the server has made for the two

  explicit SkarvelOpponentModel(const JsonNode& node);
};

struct RoyalBattleOpponentModel : SkarvelOpponentModel {
  int EloRating = 0;

  explicit RoyalBattleOpponentModel(const JsonNode& node);
};

}  // namespace game
