// What a player is given for coming back: the answer of "/member/loginbonus". Times are the server's Unix milliseconds.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/definitions/rewards/result_messages.h"

namespace game {

NAMED_ENUM(LoginBonusItemStatus, UNKNOWN, END, ACTIVE, STILL);  // received, handed out by this login, still to come

enum class LoginBonusKind { DAILY, CONTINUOUS, MORNING, NOON, NIGHT, BEGINNER, COMEBACK, SPECIAL };

struct LoginBonusRewardModel {
  ImmutableRewardModel Reward;
  bool IsPickup;  // something to look forward to

  LoginBonusRewardModel(const JsonNode& node, const RewardReader& reader);
};

// One bonus. What is not of its kind keeps its default.
struct LoginBonusModel {
  LoginBonusKind Kind;
  int Id = -1;
  std::string Title, BannerURL;
  std::vector<LoginBonusRewardModel> Rewards;      // one for each day or step
  std::optional<ImmutableRewardModel> DistReward;  // what this login has handed out
  int Progress = -1;                               // the row that was handed out last; -1: none yet

  int ContinuousLoginCount = -1, Remain = -1, ContinuousLoginCycle = -1;  // of CONTINUOUS
  int GachaPackOpenDay = -1;                                              // of COMEBACK
  double FromTime = 0, ToTime = 0, ReceiveTime = 0;

  LoginBonusModel(LoginBonusKind kind, const JsonNode& node, const RewardReader& reader);

  LoginBonusItemStatus GetStatus(int row) const;
  int AchivementCount() const { return ContinuousLoginCycle - Remain; }
  bool IsAchievement() const { return Remain == 0; }
  std::string Duration() const;
  std::string ReceiveTimeDescription() const;
};

struct LoginBonusListModel {
  std::optional<LoginBonusModel> DailyLoginBonus, ContinuousLoginBonus, BeginnerLoginBonus, ComebackLoginBonus;
  std::vector<LoginBonusModel> TimelyLoginBonuses;  // in the order of the day
  std::vector<LoginBonusModel> Specials;
  std::optional<ResultMessageListModel> ComebackMessages;

  LoginBonusListModel(const JsonNode& node, const RewardReader& reader);

  // A bonus counts when this login has handed something out of it.
  static bool Exists(const std::optional<LoginBonusModel>& bonus) { return bonus && bonus->DistReward; }
  const LoginBonusModel* CurrentTimely() const;  // null: none counts
  static LoginBonusKind NextTimely(LoginBonusKind kind);
  bool ExistNewLoginBonus() const;
};

namespace LoginBonusDateChecker {
// The first of 0, 6, 12 and 18 o'clock in Japan after now: by then there may be something new.
double GetNextCheckTime(double now);
}  // namespace LoginBonusDateChecker

}  // namespace game
