// The small games that stand before some gachas: stopping a watch on time, and tapping as often as possible. Their
// result decides what the draws that follow can win.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/decimal.h"
#include "game/definitions/rewards/result_messages.h"

namespace game {

enum class GachaGame { TIMER, MASH };

std::string_view GachaGameName(GachaGame game);  // which begins its members and ends its paths

// How far the player has come with a game. The server keeps it; screens change their copy as the answers come.
struct GachaGameStatusModel {
  GachaGame Game;
  bool IsGacha = false;     // a result is fixed, and the gacha can be drawn
  std::string Token{};      // of the next request
  bool IsProgress = false;  // a play has begun, and no result is fixed yet
  int RetryCount = 0;       // how often it can be played again
  int SpinRemainCount = 0;  // draws that are left

  static std::optional<GachaGameStatusModel> ReadIfSent(const JsonNode& gacha);

  void EndPlay(std::string newToken, int retryCount);
};

// What the server says to the end of a play.
struct GachaGameEndResultModel {
  bool IsLast;  // the result is fixed
  std::string Token;
  int RetryCount;
  std::string PopUpText;
  bool IsJust;  // stopped on the very time
  std::vector<ResultMessageModel> ResultMessages;

  GachaGameEndResultModel(GachaGame game, const JsonNode& node, const RewardReader& reader);
};

// The watch of one try, in seconds.
class TimerGachaTime {
 public:
  static constexpr int DEFAULT_BASE_TIME = 7000, MAX_TIME = 30000;  // milliseconds

  explicit TimerGachaTime(int baseTimeMilliSeconds);

  void AddSeconds(Decimal seconds);
  void ResetTime() { time_ = {}; }

  const Decimal& Time() const { return time_; }
  int MilliSecondsToInt() const;
  bool IsTimeOver() const;
  Decimal RoundingTime() const;  // to hundredths, towards the time to be met
  Decimal DiffTime() const { return RoundingTime() - base_; }
  std::string DisplayTime() const;      // "07:25"
  std::string DisplayBaseTime() const;  // "7.5"
  std::string DisplayDiffTime() const;  // "+0.25秒"

 private:
  Decimal base_, time_;
};

// The taps of one play.
class MashGachaCountModel {
 public:
  static constexpr int PHASE_COUNT = 55, MAX_CONFIRM_COUNT = 220, MAX_DISPLAY_COUNT = 999;

  int Count() const { return count_; }
  void AddCount(int count) { count_ = count_ + count > MAX_DISPLAY_COUNT ? MAX_DISPLAY_COUNT : count_ + count; }
  void ResetCount() { count_ = 0; }
  int Phase() const { return count_ / PHASE_COUNT; }
  bool IsChangePhase() const { return count_ % PHASE_COUNT == 0; }
  bool IsConfirm() const { return count_ >= MAX_CONFIRM_COUNT; }
  bool IsMaxDisplayCount() const { return count_ >= MAX_DISPLAY_COUNT; }

 private:
  int count_ = 0;
};

}  // namespace game
