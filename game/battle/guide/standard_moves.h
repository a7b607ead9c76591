// The six lessons on openings: C, windmill and X, for whoever moves first and for the other. Each has three stages with
// the same moves: they are shown, practised, and asked for.
#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "engine/base/enum_names.h"
#include "game/battle/guide/guided_turn.h"
#include "game/battle/opponent/game_ai.h"

namespace game {

NAMED_ENUM(StandardMovesType, Unknown, Black_C, White_C, Black_W, White_W, Black_X, White_X);

StandardMovesType ToStandardMovesType(std::string_view stageKey);  // "black_c"; Unknown: an ordinary stage

// What a wrong cell brings.
enum class PunishmentType { NONE, ALERT, GAMEOVER };

class StandardMovesScenario {
 public:
  // The last character of the stage's id tells which of the three it is. Throws for any other.
  StandardMovesScenario(StandardMovesType type, std::string_view stageId);

  GuidedTurn TurnAt(int turnCount) const;  // empty once the lesson has ended
  std::optional<ScenarioLocationInfo> OpponentsMove(int turnCount) const;
  std::optional<Location> RequiredCell(int turnCount) const;  // of the player; none: he is free
  PunishmentType Punishment() const { return static_cast<PunishmentType>(wave_ - 1); }
  int TurnsLeft(int turnCount) const;  // after this one; negative once the lesson has ended

 private:
  struct Opening;
  struct Move;
  static const Opening& Find(StandardMovesType type);
  static std::span<const Opening> Openings();

  const Move* MoveAt(int turnCount) const;  // null: the lesson has ended
  std::vector<GuideTask> Demonstrate(const Move& move, int turnCount) const;
  std::vector<GuideTask> Announce(int turnCount) const;

  const Opening& opening_;
  int wave_;
};

}  // namespace game
