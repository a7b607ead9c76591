/*
 * Works out when each kind of reminder is due, hands those that lie ahead to the device and later
 * settles which have been shown. One table ties a kind to its settings, its preference key and the
 * function that finds its time. RegisterIfRequiredAll sends the plan and stores a record under
 * each key; UnregisterAll compares those records with the clock and tells the server of the ones
 * past. Both need now in the device's time, since the records are written in it.
 */
#include "game/services/data/local_notifications.h"

#include "engine/base/preferences.h"
#include "engine/base/text.h"
#include "engine/device/notifications.h"
#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/time/date_time_utils.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/static_settings.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"

namespace game::LocalNotificationHelper {
namespace {

using LocalNotificationSetting::Reminder;

constexpr const char *REMINDER_CHANNEL = "default_channel", *REMINDER_TITLE = "ケストロヴァ";
constexpr std::string_view FIRE_DATE_FORMAT = "MM/dd/yyyy HH:mm:ss";

// When a kind is to be shown; the first day of the calendar stands for never.
struct Firing {
  DateTime date{};
  std::string subject{};  // of its message
};

DateTime AtTimeOfDay(DateTime day, const Reminder& setting) {
  // The date is only there to make the text parse and is taken off again: "20:00:00" becomes 20
  // hours, added to the midnight of day. A Time in another form makes value() throw.
  const DateTime time = DateTime::Parse("2000/01/01 " + std::string(setting.Time), "yyyy/MM/dd HH:mm:ss").value();
  return day.Date() + (time - time.Date());
}

DateTime DeviceTime(double unixTime) {
  return DateTimeUtils::FromUnixTime(unixTime).ToLocal();
}

Firing OnTheDayBefore(double unixTime, const Reminder& setting) {
  if (unixTime <= 0 || DateTimeUtils::FromUnixTime(unixTime) == DateTimeUtils::INVALID_DATETIME) return {};
  // The day is counted in the device's calendar, so the time is converted first. An end on 10 May
  // at 03:00 with a setting of 20:00 gives 9 May at 20:00.
  return {AtTimeOfDay(DeviceTime(unixTime) - TimeSpan::FromDays(1), setting)};
}

Firing AfterAbsence(DateTime now, const Reminder& setting) {
  return {now + TimeSpan::FromHours(setting.Hours)};
}

Firing ForMissionReward(DateTime now, const Reminder& setting) {
  // This is today's time even if it has gone by; Plan then drops it, and nothing is set for
  // tomorrow.
  return Known().MissionRewardRequired ? Firing{AtTimeOfDay(now, setting)} : Firing{};
}

Firing ForLoginBonus(DateTime now, const Reminder& setting) {
  if (!Known().BeginnerLoginBonusRequired) return {};
  const DateTime earliest = now + TimeSpan::FromHours(setting.Hours), date = AtTimeOfDay(earliest, setting);
  // With now at 10:00, 12 hours and a setting of 20:00, the earliest is 22:00; 20:00 that day is
  // too soon, so it becomes 20:00 the day after.
  return {date < earliest ? date + TimeSpan::FromDays(1) : date};
}

Firing OnTheWeekend(DateTime now, const Reminder& setting) {
  // Gives 1 to 7 days, never 0: from day 5 to day 6 it is 1, from day 6 to day 6 it is 7. Adding 6
  // keeps the remainder from going negative. Whole weeks are then added up to the minimum, so 1
  // becomes 8 where Days is 3.
  int days = (static_cast<int>(setting.DayOfWeek.value()) - static_cast<int>(now.DayOfWeek()) + 6) % 7 + 1;
  while (days < setting.Days) days += 7;
  return {AtTimeOfDay(now + TimeSpan::FromDays(days), setting)};
}

Firing ForExpiringGift(DateTime, const Reminder& setting) {
  return OnTheDayBefore(Known().GiftClosestExpireTime, setting);
}

Firing ForFullStock(DateTime now, const Reminder& setting) {
  return Known().ClassMatchStockRewardCount >= setting.StockMaxCount ? Firing{AtTimeOfDay(now, setting)} : Firing{};
}

Firing ForSeasonEnd(DateTime, const Reminder& setting) {
  return OnTheDayBefore(Known().ClassMatchSeasonBattleToTime, setting);
}

// So many hours before the next of the tickets' times.
Firing ForTicket(DateTime now, const Reminder& setting, double (*timeOf)(const GachaTicketCache::GachaTicketJSON&)) {
  const TimeSpan ahead = TimeSpan::FromHours(setting.Hours);
  // The search starts ahead of now by the same hours that are taken off below, so the reminder
  // does not fall in the past. With 3 hours at 12:00, it looks from 15:00 on, and a ticket at
  // 16:00 is announced at 13:00.
  const auto ticket = GachaTicketCache::GetCachedGachaTicketForNotification((now + ahead).ToUtc().UnixTime(), timeOf);
  if (!ticket || DateTimeUtils::FromUnixTime(timeOf(*ticket)) == DateTimeUtils::INVALID_DATETIME) return {};
  return {DeviceTime(timeOf(*ticket)) - ahead, ticket->GachaTicketName};
}

Firing ForTicketStart(DateTime now, const Reminder& setting) {
  // A ticket that wants no notice gives 0 in place of its time.
  return ForTicket(now, setting, [](const auto& one) { return one.NotificationStart ? one.AvailableFromTime : 0.0; });
}

Firing ForTicketEnd(DateTime now, const Reminder& setting) {
  return ForTicket(now, setting, [](const auto& one) { return one.NotificationBeforeEnd ? one.AvailableToTime : 0.0; });
}

struct ReminderKind {
  int id;
  std::string_view key;  // in the preferences
  const Reminder& setting;
  Firing (*firing)(DateTime now, const Reminder&);
};

// The ids have to run from 1 in the order of the rows, because RegisterIfRequiredAll finds a row
// again at id - 1.
const ReminderKind REMINDER_KINDS[] = {
    {1, "_RemindNotification_", LocalNotificationSetting::Remind, AfterAbsence},
    {2, "_MissionRewardNotification_", LocalNotificationSetting::MissionReward, ForMissionReward},
    {3, "_BeginnerLoginBonusNotification_", LocalNotificationSetting::BeginnerLoginBonus, ForLoginBonus},
    {4, "_WeeklyRemindNotification_", LocalNotificationSetting::Weekly, OnTheWeekend},
    {5, "_GiftExpiredNotification_", LocalNotificationSetting::GiftExpired, ForExpiringGift},
    {6, "_ClassMatchStockMaxNotification_", LocalNotificationSetting::ClassMatchStockMax, ForFullStock},
    {7, "_ClassMatchSeasonNotification_", LocalNotificationSetting::ClassMatchSeason, ForSeasonEnd},
    {8, "_GachaTicketStartNotification_", LocalNotificationSetting::GachaTicketStart, ForTicketStart},
    {9, "_GachaTicketBeforeEndNotification_", LocalNotificationSetting::GachaTicketBeforeEnd, ForTicketEnd},
};

// Nothing where none is stored, or none that can be read.
std::optional<DateTime> StoredFireDate(const Preferences& preferences, std::string_view key) {
  if (!preferences.HasKey(key)) return std::nullopt;
  try {
    return DateTime::Parse(JsonNode::Parse(preferences.GetString(key))["mFireDate"].Value(), FIRE_DATE_FORMAT);
  } catch (const JsonError&) {
    return std::nullopt;
  }
}

// Whether it has been shown.
bool Unregister(const ReminderKind& kind, DateTime now) {
  Preferences& preferences = *GamePlatform().preferences;
  const std::optional<DateTime> fireDate = StoredFireDate(preferences, kind.key);
  // The record goes whatever its date, so one reminder is counted and reported at most once.
  preferences.DeleteKey(kind.key);
  // The clock alone decides: a date before now counts as shown, one equal to now does not.
  if (!fireDate || *fireDate >= now) return false;
  // The count has a key of its own and so outlives the record.
  const std::string countKey = std::string(kind.key) + "Count";
  preferences.SetInt(countKey, preferences.GetInt(countKey) + 1);
  return true;
}

}  // namespace

Occasions& Known() {
  return LoopState<Occasions>();
}

std::vector<PlannedReminder> Plan(DateTime now) {
  std::vector<PlannedReminder> plan;
  for (const ReminderKind& kind : REMINDER_KINDS) {
    const Firing firing = kind.firing(now, kind.setting);
    // An empty Firing has the first day of the calendar, which is never after now, and so drops
    // out here too.
    if (firing.date > now) plan.push_back({kind.id, firing.date, Replace(kind.setting.Message, "{0}", firing.subject)});
  }
  return plan;
}

void Init() {
  // Newer Android systems show nothing that is sent to a channel they do not know, so this has to
  // run before reminders are sent.
  GamePlatform().localNotifications->CreateChannel(REMINDER_CHANNEL, REMINDER_TITLE, "default channel",
                                                   LocalNotifications::Importance::Default);
}

void RegisterIfRequiredAll(DateTime now) {
  if (!UserManager::Instance().Session.OperatingPush) return;
  // This has to come first: it cancels all notices and deletes the records, and would take the new
  // ones with them if it ran after the loop.
  UnregisterAll(now);
  for (const PlannedReminder& reminder : Plan(now)) {
    GamePlatform().localNotifications->Send({reminder.Id, REMINDER_TITLE, reminder.Message, 1,
                                             reminder.FireDate.ToUtc().UnixTime(), REMINDER_CHANNEL, "icon_small",
                                             "icon_large"});
    const JsonNode record = JsonNode::Object(
        {{"data", NumberText(reminder.Id)}, {"mFireDate", reminder.FireDate.Format(FIRE_DATE_FORMAT)}});
    GamePlatform().preferences->SetString(REMINDER_KINDS[reminder.Id - 1].key, record.Write());
  }
}

void UnregisterAll(DateTime now) {
  for (const ReminderKind& kind : REMINDER_KINDS) {
    // Unregister stands first so that records are cleared and counted without a valid session too;
    // only the report to the server is then left out.
    if (Unregister(kind, now) && UserManager::Instance().HaveValidSession()) {
      Endpoints::ReadPushNotificationAPI(kind.setting.PushId).Send();
    }
  }
  // This does not depend on the records, so a notice whose record is gone or unreadable is
  // cancelled as well.
  GamePlatform().localNotifications->CancelAll();
}

}  // namespace game::LocalNotificationHelper
