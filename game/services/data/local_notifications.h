// The reminders that the device shows while the program is in the background. They are planned when it leaves and taken
// back when it returns; the server hears of those that were shown.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "game/base/names.h"

namespace game::LocalNotificationHelper {

// What the screens have learnt, for as long as the program runs. Times are Unix milliseconds.
struct Occasions {
  bool MissionRewardRequired = false, BeginnerLoginBonusRequired = false;
  double GiftClosestExpireTime = 0;
  int ClassMatchStockRewardCount = 0;
  double ClassMatchSeasonBattleToTime = 0;
};
Occasions& Known();

struct PlannedReminder {
  int Id;  // from 1, one for each kind
  DateTime FireDate;
  std::string Message;
};
std::vector<PlannedReminder> Plan(DateTime now);  // in the device's time; only those that lie ahead

void Init();
void RegisterIfRequiredAll(DateTime now);  // in place of earlier ones; none for a player who wants no notices
void UnregisterAll(DateTime now);

}  // namespace game::LocalNotificationHelper
