// The log of a replay: where the replayed battle differs from its record. It goes with crash reports.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

class KihuPlaybackModel;

class KihuPlaybackLog {
 public:
  std::string ToString() const { return text_; }

  void Log(std::string_view log);
  void StartLog(const KihuPlaybackModel& target);  // forgets what was logged before
  void Pass() { Log("Pass"); }
  void LogStamp(std::string_view owner, std::string_view stempType);

  // HP as the replay has them: of the viewed side and of the other one, with extra HP.
  struct HP {
    int Current;
    int Max;
  };
  void LogTurnStatus(const KihuPlaybackModel& target, int turnCount, HP player, HP enemy);
  void LogDraw(const KihuPlaybackModel& target, int turnCount);
  void LogSet(const KihuPlaybackModel& target, int turnCount);
  // `actual`: the replay's own result; missing when it has none.
  void LogTurnResult(const KihuPlaybackModel& target, int turnCount, const JsonNode& actual);

  // What a member of results means. Raises an error for one that no result ever had.
  static std::string_view GetResultStr(std::string_view key);

 private:
  void LogCard(std::string_view what, const KihuPlaybackModel& target, int turnCount, const JsonNode& identifier);

  std::string text_;
};

}  // namespace game
