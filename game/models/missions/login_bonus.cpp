/*
 * Reads the login bonuses of one answer and tells which of them has something to hand out.
 * LoginBonusModel turns the sent index into DistReward, and whether that is filled decides a row's
 * status, the current timely bonus and whether a special one counts as new. The date checker
 * stands apart and works out when to look again.
 */
#include "game/models/missions/login_bonus.h"

#include <algorithm>
#include <cmath>

#include "game/base/time/date_time_utils.h"
#include "game/models/shared/record_reading.h"

namespace game {

LoginBonusRewardModel::LoginBonusRewardModel(const JsonNode& node, const RewardReader& reader)
    : Reward(node, reader), IsPickup(AppModel::ParseJSONValue(node, "pickup", false)) {}

LoginBonusModel::LoginBonusModel(LoginBonusKind kind, const JsonNode& node, const RewardReader& reader)
    : Kind(kind), Rewards(ReadRecords<LoginBonusRewardModel>(node["reward"], reader)) {
  int increaseLoginCount = -1, distReward = -1;
  const ReadFields read(node);
  read("id", Id)("title", Title)("banner_url", BannerURL)("progress", Progress)("dist_reward", distReward);
  read("increase_login_count", increaseLoginCount)("continuous_login_count", ContinuousLoginCount);
  read("remain", Remain)("continuous_login_cycle", ContinuousLoginCycle)("gacha_pack_open_day", GachaPackOpenDay);
  read("from_time", FromTime)("to_time", ToTime)("receive_time", ReceiveTime);
  // Comes after the fields are read, since it replaces any title that was sent for a daily bonus.
  if (kind == LoginBonusKind::DAILY) Title = "通算" + NumberText(increaseLoginCount) + "日目のボーナス";
  // The index counts from 0: with 7 rewards, 0 to 6 are taken, while 7 or the initial -1 leaves
  // DistReward empty.
  if (distReward >= 0 && distReward < std::ssize(Rewards))
    DistReward = Rewards[static_cast<std::size_t>(distReward)].Reward;
}

LoginBonusItemStatus LoginBonusModel::GetStatus(int row) const {
  // With a progress of 3, row 4 is STILL and row 2 is END; row 3 is ACTIVE while there is a reward
  // to hand out, else END.
  if (Progress < row) return LoginBonusItemStatus::STILL;
  return Progress == row && DistReward ? LoginBonusItemStatus::ACTIVE : LoginBonusItemStatus::END;
}

std::string LoginBonusModel::Duration() const {
  const auto day = [](double time) { return DateTimeUtils::FormatFromUnixTime(time, true, DateTimeUtils::FORMAT_DAY); };
  return day(FromTime) + " - " + day(ToTime);
}

std::string LoginBonusModel::ReceiveTimeDescription() const {
  if (ReceiveTime <= 0) return "受取期間：なし";
  return "受取期間：" + DateTimeUtils::FormatFromUnixTime(ReceiveTime, true, DateTimeUtils::FORMAT_DAY) + " まで";
}

LoginBonusListModel::LoginBonusListModel(const JsonNode& node, const RewardReader& reader) {
  using enum LoginBonusKind;
  const auto read = [&](std::string_view key, LoginBonusKind kind) {
    std::optional<LoginBonusModel> bonus;
    // A key that was not sent leaves the bonus empty, which the callers take for none.
    if (ReadFields::IsSent(node, key)) bonus.emplace(kind, node[key], reader);
    return bonus;
  };
  DailyLoginBonus = read("daily_login_bonus", DAILY);
  ContinuousLoginBonus = read("continuous_login_bonus", CONTINUOUS);
  BeginnerLoginBonus = read("beginner_login_bonus", BEGINNER);
  ComebackLoginBonus = read("comeback_login_bonus", COMEBACK);
  // The messages are read from the same node as the comeback bonus, so they exist only along with
  // it.
  if (ComebackLoginBonus) ComebackMessages.emplace(node["comeback_login_bonus"], reader);
  for (const auto& [key, kind] : {std::pair("morning_login_bonus", MORNING), std::pair("afternoon_login_bonus", NOON),
                                  std::pair("night_login_bonus", NIGHT)}) {
    if (auto bonus = read(key, kind)) TimelyLoginBonuses.push_back(*std::move(bonus));
  }
  for (const JsonNode& special : node["sp_login_bonus"].Items()) Specials.emplace_back(SPECIAL, special, reader);
}

const LoginBonusModel* LoginBonusListModel::CurrentTimely() const {
  // The first match wins, in the order morning, noon, night in which the constructor adds them.
  const auto current =
      std::ranges::find_if(TimelyLoginBonuses, [](const auto& bonus) { return bonus.DistReward.has_value(); });
  return current == TimelyLoginBonuses.end() ? nullptr : &*current;
}

LoginBonusKind LoginBonusListModel::NextTimely(LoginBonusKind kind) {
  using enum LoginBonusKind;
  // Goes round: night, like any other kind, leads back to morning.
  return kind == MORNING ? NOON : kind == NOON ? NIGHT : MORNING;
}

bool LoginBonusListModel::ExistNewLoginBonus() const {
  return Exists(DailyLoginBonus) || CurrentTimely() || Exists(BeginnerLoginBonus) || Exists(ComebackLoginBonus) ||
         std::ranges::any_of(Specials, [](const auto& bonus) { return bonus.DistReward.has_value(); });
}

double LoginBonusDateChecker::GetNextCheckTime(double now) {
  constexpr double HOUR = 3'600'000, JAPAN = 9 * HOUR, INTERVAL = 6 * HOUR;
  // Times are in milliseconds. Shifting to Japanese time puts the steps at 0, 6, 12 and 18 o'clock
  // there, and shifting back gives Unix time again. For a now of 0, which is 9:00 in Japan, 9 / 6
  // is floored to 1, the next step is 2 * 6 = 12 o'clock, and the result is 3 hours. The added 1
  // makes the result later than now even exactly on a step: 12:00 gives 18:00.
  return (std::floor((now + JAPAN) / INTERVAL) + 1) * INTERVAL - JAPAN;
}

}  // namespace game
