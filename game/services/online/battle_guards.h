// Small records around an online battle: returns from the background, the last void game, and when stamps were sent.
// Those of one game are objects of that game, so that the next one of a series begins without them.
#pragma once

#include <string_view>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

class PvPConnection;

// Who leaves the program too often or too long during a battle counts as disconnected.
class BattleBackgroundResumeKeeper {
 public:
  static constexpr int LIMIT_ELAPSED_SECONDS = 8, LIMIT_RESUME_TIMES = 3;

  void Pause();
  void Resume(PvPConnection* play);      // nothing unless it was paused
  void Excuse() { startTime_.reset(); }  // a return that does not count: between two games

 private:
  bool IsLegalResume(double elapsedSeconds);

  std::optional<double> startTime_;
  int resumeTimes_ = 0;
};

// So that the main scene does not take up again a battle that has ended as a no-game.
namespace NoGameDisplayRecord {
void SaveLastNoGameNo(std::string_view battleNo);
bool IsMatchLastNoGameNo(std::string_view battleNo);
}  // namespace NoGameDisplayRecord

// They go to the server with the game's record.
class ChatTimeRegister {
 public:
  void Register(double unixMilliseconds);
  JsonNode GetStampLogJSON() const;

 private:
  std::vector<double> times_;
};

}  // namespace game
