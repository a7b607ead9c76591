/*
 * Decides what a screen has to renew or show: static data, versus boards, assets and news. The
 * asset check asks for the latest change times, and if they are newer it renews the static data
 * and then the boards, whose own check relies on that data. News is due by comparing its times
 * with the time of the last display, which the caller must note through SaveDisplayUnixTime. The
 * board list and the running asset check are shared through the loop state.
 */
#include "game/services/data/start_checks.h"

#include <cmath>
#include <utility>

#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/battles/versus_boards.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"

namespace game {
namespace {

// The list gets its way of fetching here; of a failure it learns only the message.
struct Boards {
  BattleBoardJSON list{[](auto succeeded, auto failed) {
    Endpoints::GetBoardAPI().Send(std::move(succeeded), [failed](const APIError& error) { failed(error.Message); });
  }};
};

// Kept outside the checker so that screens asking at the same time can share one check.
struct AssetCheck {
  Task<bool> running;
};

struct AssetUpdate {
  double assets, cardAssets;

  explicit AssetUpdate(const JsonNode& node)
      : assets(AppModel::ParseJSONValue(node, "asset_last_modified", 0.0)),
        cardAssets(AppModel::ParseJSONValue(node, "card_asset_last_modified", 0.0)) {}
};

// News set for 10:00 and last checked at 9:50 is required at 10:05; once a check at 10:05 is
// noted, it no longer is.
bool IsDueAndUnseen(double time) {
  return time < APIClock::Now() && APIClock::Happened(UserPrefs::NewsCheckedTime()) < time;
}

Task<bool> CheckAssets() {
  std::shared_ptr<AssetUpdate> update;
  Task<std::shared_ptr<AssetUpdate>> asking = GetAssetUpdateAPICache().RetrieveAsync<AssetUpdate>();
  try {
    update = co_await asking;
  } catch (const APIErrorException&) {
    co_return false;  // the next screen asks again
  }
  // A copy, because the renewal below replaces the setting it is compared with.
  const AssetSetting before = StaticData::Instance().Asset;
  // A time of 0 or one that is not newer ends the check without touching the static data.
  if (update->assets == 0 || update->assets <= before.AssetLastModified) co_return false;

  // The cached answer has been used; dropping it makes the next check ask the server afresh.
  APICacheTable::Unset(APICacheKeys::GET_ASSET_UPDATE);
  co_await RenewStaticData();
  // Must follow the renewal, as it takes the boards' change time from the static data.
  co_await RetrieveVersusBoardsIfRequired();
  // Newer assets alone are not enough for true: either the bundle version has changed or the card
  // assets are newer, for example 200 against 100 before.
  co_return StaticData::Instance().Asset.AssetBundleVersion != before.AssetBundleVersion ||
      update->cardAssets > before.CardAssetLastModified;
}

}  // namespace

// A failure ends the task with false instead of an exception, and the old static data stays.
Task<bool> RenewStaticData() {
  const CompletionSource<bool> answered;
  Endpoints::GetStaticDataAPI().Send(
      [answered](const JsonNode& data) {
        // Registered before the result is set, so whoever awaits the task already sees the new
        // data.
        StaticData::RegisterStaticData(data, APIClock::Now());
        answered.SetResult(true);
      },
      [answered](const APIError&) { answered.SetResult(false); });
  return answered.GetTask();
}

bool FirstPlayHelper::TutorialCompleted() {
  return TutorialFlagList::GUIDE_FIRSTPLAY.IsAllCompleted();
}

void FirstPlayHelper::Log(FirstPlayLogId logId, std::function<void(const ImmutableDistRewardsModel&)> success,
                          APIFailure failure) {
  Endpoints::FirstPlayLogAPI(logId).Send(
      [success = std::move(success)](const JsonNode& data) {
        // The user's data is taken over first, before the rewards are read and passed on. An empty
        // success function is allowed.
        UserManager::Instance().TakeOver(data);
        if (success) success({data, CurrentRewardReader()});
      },
      std::move(failure));
}

double NewsChecker::TodayRegularNewsUnixTime() {
  constexpr double MINUTE = 60'000, HOUR = 60 * MINUTE, DAY = 24 * HOUR, JAPAN = 9 * HOUR;
  const NewsSetting& news = StaticData::Instance().News;
  // Negative hours switch the regular news off.
  if (news.RegularShowTimeHours < 0) return 0;
  // The day is cut in Japanese time. At 20:00 UTC it is 05:00 of the next day in Japan, so
  // midnight is 15:00 UTC, and news at 10:30 falls on 01:30 UTC.
  const double midnight = std::floor((APIClock::Now() + JAPAN) / DAY) * DAY - JAPAN;
  return midnight + news.RegularShowTimeHours * HOUR + news.RegularShowTimeMinutes * MINUTE;
}

bool NewsChecker::NewsRequired() {
  return IsDueAndUnseen(TodayRegularNewsUnixTime()) || IsDueAndUnseen(StaticData::Instance().News.SpecialShowUnixTime);
}

bool NewsChecker::Check() {
  if (!NewsRequired()) return false;
  // Dropped only when news is due, so that it is fetched anew. The display is not noted here:
  // Check stays true until SaveDisplayUnixTime is called.
  APICacheTable::Unset(APICacheKeys::NEWS_UPDATE);
  return true;
}

void NewsChecker::SaveDisplayUnixTime() {
  UserPrefs::SetNewsCheckedTime(APIClock::Now());
}

BattleBoardJSON& VersusBoards() {
  return LoopState<Boards>().list;
}

// An error arrives as the task's text, not as an exception; CheckAssets goes on regardless of it.
Task<std::string> RetrieveVersusBoardsIfRequired() {
  const CompletionSource<std::string> result;
  VersusBoards().RetrieveJSONIfRequired(StaticData::Instance().BoardLastModified,
                                        [result](const std::string& error) { result.SetResult(error); });
  return result.GetTask();
}

Task<bool> AssetLastModifiedChecker::Check() {
  if (!FirstPlayHelper::StatusCompleted()) co_return false;
  Task<bool>& running = LoopState<AssetCheck>().running;
  // A check still under way is joined, and all who wait get its answer; a new one starts only when
  // there is none or the last has ended.
  if (!running || running.IsDone()) running = CheckAssets();
  co_return co_await running;
}

}  // namespace game
