/*
 * Asks the server for the home's record and deals, one task after another, with whatever the
 * player has to be told around it. RetrieveTopInfo yields a shared record whose one-time parts are
 * moved out when they are used, so the same record does not tell them twice. Where
 * CheckLatestBattleStatus or CheckRemindChangeDeviceLink returns false, the player has already
 * been sent elsewhere and the home must not go on. Flows and pages that answer by callback become
 * tasks through a CompletionSource, whose copies share one result.
 */
#include "game/screens/home/home_checks.h"

#include "engine/run/loop_state.h"
#include "game/base/loggers.h"
#include "game/base/time/date_time_utils.h"
#include "game/definitions/app/screens/web.h"
#include "game/models/selection/top_info.h"
#include "game/screens/home/navigator_panels.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/local_notifications.h"
#include "game/services/data/paying.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/chrome/main_tab_bar.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/bridge/battle_status.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/tab_bar_controller.h"

namespace game::HomeChecks {
namespace {

// The tutorial status is moved out, so the same record applies it once. UnlockContents is only
// looked at here, because CheckUnlockContent takes it out later.
void ApplyOnce(MutableTopInfoModel& topInfo) {
  UserManager& users = UserManager::Instance();
  if (const auto status = std::exchange(topInfo.TutorialStatus, std::nullopt)) users.ChangeTutorialStatus(status);
  if (topInfo.UnlockContents) APICacheTable::Unset(APICacheKeys::VS_PLAYER);
  LocalNotificationHelper::Known().MissionRewardRequired = topInfo.MissionInfo.IsNotification;
  LocalNotificationHelper::Known().GiftClosestExpireTime = topInfo.GiftBoxInfo.ClosestExpireTime;
}

// A failure does not hold the player up.
Task<> ProgressFirstPlay(int value) {
  // One callback serves success and failure, so the task ends either way.
  const CompletionSource<> answered;
  const auto end = [answered](const auto&) { answered.SetResult(); };
  UserManager::Instance().ProgressTutorialStatus(TutorialFlagList::GUIDE_FIRSTPLAY.Id, value, end, end);
  return UnderLock(answered.GetTask());
}

// Runs detached, so it has to fill found on both ways out: an API error counts as no news.
Task<> LookForNews(CompletionSource<bool> found) {
  bool hasNews = false;
  try {
    const JsonNode answer = co_await AskBesideNews(Endpoints::TopInfoAPI());
    const ReadNow<MutableTopInfoModel> topInfo(answer);
    hasNews = topInfo.ResultMessageList && !topInfo.ResultMessageList->IsEmptyMessage();
    // The messages read here are not passed on, so the cached record is dropped to make the next
    // RetrieveTopInfo ask the server for them.
    if (hasNews) APICacheTable::Unset(APICacheKeys::TOP_INFO);
  } catch (const APIErrorException&) {
    // He hears of them later.
  }
  found.SetResult(hasNews);
}

// Until he has read it, or it is over.
Task<> TellThatBattleGoesOn() {
  const Handle<Alert> alert = &AlertsFactory::CreatePvPPenaltyNow(BattleStatusHelper::BattleEndTime(), nullptr);
  const Subscription listening = BattleStatusHelper::RegisterEvent([alert](TransitionStatus) {
    if (alert && !BattleStatusHelper::IsPvPPenalty()) alert->Dismiss();
  });
  co_await alert->WaitUntilSelected();
}

}  // namespace

Task<std::shared_ptr<MutableTopInfoModel>> RetrieveTopInfo() {
  using Answer = ReadNow<MutableTopInfoModel>;
  const auto ask = [] { return AskForNews<Answer>(Endpoints::TopInfoAPI()); };
  std::shared_ptr<MutableTopInfoModel> topInfo;
  while (!topInfo) {
    // A co_await may not stand in a catch block, so the failure is told by a task that is awaited
    // after it, before the loop asks again.
    Task<> read;
    try {
      topInfo = co_await AsyncAPICache::RetrieveAsync<Answer>(APICacheKeys::TOP_INFO, ask);
    } catch (const APIErrorException& failure) {
      read = TellAPIError(failure.APIError);
    }
    if (read) co_await read;
  }
  ApplyOnce(*topInfo);
  co_await AudioUtils::StopAndPlayBGM(HomeBGM::Current());
  co_return topInfo;
}

Task<bool> HasNews() {
  const CompletionSource<bool> found;
  Forget(LookForNews(found));  // for an answer tells its news once, and he may leave before it comes
  return found.GetTask();
}

// During the first play it lets the player through without polling. A quest to resume ends the
// check at once; otherwise the notice of a running penalty comes first, and the one of its end may
// follow directly.
Task<bool> CheckLatestBattleStatus() {
  if (!FirstPlayHelper::StatusCompleted()) co_return true;
  const TransitionStatus status = co_await BattleStatusHelper::PollUntilNewStatus();
  if (status == TransitionStatus::TO_QUEST) {
    BattleNavigator::ResumeQuestBattle();
    co_return false;
  }

  if (BattleStatusHelper::TakeHomePenaltyPvPAlert()) {
    co_await TellThatBattleGoesOn();
  }
  if (!BattleStatusHelper::TakeHomePenaltyPvPCompleteAlert()) co_return true;

  const int button =
      co_await AlertsFactory::CreatePvPPenaltyComplete(BattleTransition::IsVoid(), nullptr).WaitUntilSelected();
  if (button == AlertIndex::POSITIVE) BattleNavigator::ResumePvPBattle();
  co_return button != AlertIndex::POSITIVE;
}

// A new player who still needs the welcome sees the panel too, but with no reminder set he gets
// true and stays.
Task<bool> CheckRemindChangeDeviceLink() {
  UserManager& users = UserManager::Instance();
  if (!users.User().RemindChangeDeviceLink && !TutorialFlagList::GUIDE_FIRSTPLAY.IsDisplayWelcomeReqiured())
    co_return true;
  co_await NavigatorPanels::PresentChangeDevice();
  if (!users.User().RemindChangeDeviceLink) co_return true;
  users.ReadRemindChangeDeviceLink();
  MainSceneHelper::TabBarController()->Select(TabContent::MENU, Content::WEBVIEW_CHANGE_DEVICE_MENU);
  co_return false;
}

Task<> CheckCorvaneCh() {
  const CorvaneChSetting& channel = StaticData::Instance().CorvaneCh;
  if (channel.RegularShowTimeEmpty() || TutorialFlagList::GUIDE_PROGRESS.IsNotClearGuide1()) co_return;
  // A due movie takes precedence, and the channel is passed over this time.
  if (IsEventMovieDue()) co_return;
  const double checked = APIClock::Happened(UserPrefs::CorvaneChCheckedTime());
  // With the latest present time at 12:00, a last check at 12:05 ends here, and one at 11:50 goes
  // on to the channel.
  if (channel.GetLatestCorvaneChPresentTime(APIClock::Now()) <= DateTimeUtils::ToJapaneaseDateTime(checked)) co_return;

  const CompletionSource<bool> closed;
  PresentCorvaneChannel([closed](const WebViewResult&) { closed.SetResult(true); });
  co_await closed.GetTask();
}

Task<> CheckUnlockContent(std::shared_ptr<MutableTopInfoModel> topInfo) {
  // The flow is started even with an empty list, which is also what a second call on the same
  // record passes. The task ends when the flow calls its last member.
  return Pass<UnlockContentsFlow>(
      std::exchange(topInfo->UnlockContents, std::nullopt).value_or(std::vector<BattleCategory>()));
}

// --- after the home is built

Task<> PresentEventMovie() {
  if (!IsEventMovieDue()) co_return;
  const EventMovieSetting& movie = StaticData::Instance().EventMovie;
  // Noted before the start, so the id is kept even if the movie does not play to its end.
  UserPrefs::SetEventMoviePlayVersion(movie.MovieId);
  const CompletionSource<bool> ended;
  Flows::Start(EventMovieFlow{movie.URL, [ended](bool wasPlayed) { ended.SetResult(wasPlayed); }});
  if (const bool wasPlayed = co_await ended.GetTask(); wasPlayed) {
    co_await ReadWebPage(Content::WEBVIEW_NEWS);
  }
}

Task<bool> StartFirstPlayTutorial(std::optional<Rectangle> guideButton) {
  const TutorialFirstPlayFlag& flag = TutorialFlagList::GUIDE_FIRSTPLAY;
  if (!FirstPlayHelper::StatusCompleted() || flag.IsAllCompleted()) co_return false;
  // Read before ProgressFirstPlay can change the flag, so a player just welcomed goes on to the
  // guide even when that request has failed.
  const bool isWelcomed = flag.IsDisplayWelcomeReqiured();
  if (isWelcomed) {
    co_await NavigatorPanels::PresentWelcome();
    co_await ProgressFirstPlay(flag.DISPLAY_GUIDE_FOCUS_REQUIRED);
  }
  if (!isWelcomed && !flag.IsDisplayGuideFocusRequired()) co_return false;
  if (!guideButton) co_return false;

  // He has to tap the guide button himself, so the pause is held from here until the function
  // returns.
  const LockPause pause;
  co_await Pass<GuideButtonFocusFlow>(*guideButton);
  // ProgressFirstPlay is no coroutine: the request is made at this call, and the tracking event
  // does not wait for its answer.
  Task<> noting = ProgressFirstPlay(flag.DISPLAY_GUIDE_FOCUS_COMPLETED);
  AttributionLogger::TrackEvent(AttributionLogger::Setting().TutorialComplete);
  co_await noting;
  co_return true;
}

void FocusGachaTabButton() {
  Flows::Start(GachaTabFocusFlow{MainSceneHelper::TabBarController()->TabBar()->GetGachaRect(),
                                 [] { MainSceneHelper::TabBarController()->Select(TabContent::GACHA); }});
}

// Due once per local date, not every 24 hours: last shown at 23:50, it is due again at 00:10. It
// reads the stored time but does not set it.
bool ForceMissionDisplayRequired(const MutableTopInfoModel& topInfo, double now) {
  return !TutorialFlagList::GUIDE_PROGRESS.IsNotClearGuide1() && topInfo.MissionInfo.IsOpen &&
         !DateTimeUtils::IsSameLocalDate(UserPrefs::GetLastForceDisplayMissionTime(), now);
}

}  // namespace game::HomeChecks
