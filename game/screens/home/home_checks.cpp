#include "game/screens/home/home_checks.h"

#include "engine/run/loop_state.h"
#include "game/base/date_time_utils.h"
#include "game/models/selection/top_info.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/bridge/battle_status.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"

namespace game::HomeChecks {
namespace {

void ApplyOnce(MutableTopInfoModel& topInfo) {
  UserManager& users = UserManager::Instance();
  if (const auto status = std::exchange(topInfo.TutorialStatus, std::nullopt)) users.ChangeTutorialStatus(status);
  if (topInfo.UnlockContents) APICacheTable::Unset(APICacheKeys::VS_PLAYER);
  if (const auto rewards = std::exchange(topInfo.DistRewards, std::nullopt)) users.MergeDistRewards(*rewards);
}

}  // namespace

Task<> LockAfter(Task<bool> flow) {
  co_await flow;
  ApplicationLock::Lock();
}

Task<std::shared_ptr<MutableTopInfoModel>> RetrieveTopInfo() {
  std::shared_ptr<MutableTopInfoModel> topInfo;
  while (!topInfo) {
    ApplicationLock::Lock();
    Task<> read;
    try {
      auto asking = TopInfoAPICache().RetrieveAsync<ReadNow<MutableTopInfoModel>>();
      topInfo = co_await asking;
    } catch (const APIErrorException& failure) {
      read = TellAPIError(failure.APIError);
    }
    if (read) co_await read;
  }
  ApplyOnce(*topInfo);
  if (topInfo->ResultMessageList && !topInfo->ResultMessageList->IsEmptyMessage()) {
    Task<> telling = Pass<ResultMessagesFlow>(topInfo);
    co_await telling;
    topInfo->ResultMessageList.reset();
  }
  co_return topInfo;
}

Task<bool> CheckLatestBattleStatus() {
  if (!FirstPlayHelper::StatusCompleted()) co_return true;
  Task<TransitionStatus> polling = BattleStatusHelper::PollUntilNewStatus();
  const TransitionStatus status = co_await polling;
  if (status == TransitionStatus::TO_QUEST) {
    BattleNavigator::ResumeQuestBattle();
    co_return false;
  }

  Task<int> reading;
  if (BattleStatusHelper::TakeHomePenaltyPvPCompleteAlert())
    reading = AlertsFactory::CreatePvPPenaltyComplete(nullptr).WaitUntilSelected();
  else if (BattleStatusHelper::TakeHomePenaltyPvPAlert())
    reading = AlertsFactory::CreatePvPPenaltyNow(BattleStatusHelper::BattleEndTime(), nullptr).WaitUntilSelected();
  if (!reading) co_return true;

  ApplicationLock::Unlock();
  const int button = co_await reading;
  ApplicationLock::Lock();
  if (button == AlertIndex::POSITIVE) BattleNavigator::ResumePvPBattle();
  co_return button != AlertIndex::POSITIVE;
}

Task<> CheckCorvaneCh() {
  const CorvaneChSetting& channel = StaticData::Instance().CorvaneCh;
  if (channel.RegularShowTimeEmpty() || TutorialFlagList::GUIDE_PROGRESS.IsNotClearGuide1()) co_return;
  if (!Screens::Exists<WebViewScreen>()) co_return;
  const DateTime checked = DateTimeUtils::ToJapaneaseDateTime(UserPrefs::CorvaneChCheckedTime());
  if (channel.GetLatestCorvaneChPresentTime(APIClock::Now()) <= checked) co_return;

  ApplicationLock::Unlock();
  const CompletionSource<bool> closed;
  PresentCorvaneChannel([closed](const WebViewResult&) { closed.SetResult(true); });
  Task<> watching = LockAfter(closed.GetTask());
  co_await watching;
}

Task<> CheckUnlockContent(std::shared_ptr<MutableTopInfoModel> topInfo) {
  return Pass<UnlockContentsFlow>(
      std::exchange(topInfo->UnlockContents, std::nullopt).value_or(std::vector<BattleCategory>()));
}

bool ForceMissionDisplayRequired(const MutableTopInfoModel& topInfo, double now) {
  return !TutorialFlagList::GUIDE_PROGRESS.IsNotClearGuide1() && topInfo.MissionInfo.IsOpen &&
         !DateTimeUtils::IsSameLocalDate(UserPrefs::GetLastForceDisplayMissionTime(), now);
}

}  // namespace game::HomeChecks
