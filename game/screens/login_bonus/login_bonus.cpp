#include "game/screens/login_bonus/login_bonus.h"

#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/base/time/date_time_utils.h"
#include "game/screens/login_bonus/login_bonus_views.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/menus/result_messages_controller.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// A tab waits for whatever runs here, and it is an extra: no failure may keep the player from his game.
Task<> Survive(Task<> task) {
  try {
    co_await task;
  } catch (const Cancelled&) {
    throw;
  } catch (const APIErrorException&) {
    // The next tab asks again.
  } catch (...) {
    CrashReportHelper::LogException(std::current_exception());
  }
}

Task<> RetrieveRecord() {
  const InputLock lock;
  const CompletionSource<> retrieved;
  UserManager::Instance().RetrieveUserData([retrieved](const auto&) { retrieved.SetResult(); });
  co_await retrieved.GetTask();
}

class LoginBonusController : public AppViewController {
 public:
  LoginBonusController(DisplayObjectContainer& container, LoginBonusListModel bonuses, std::function<void()> closed)
      : AppViewController(container), bonuses_(std::move(bonuses)), closed_(std::move(closed)) {}

 private:
  Task<> Enter() override {
    co_await Survive(Show());
    const std::string link = std::move(link_);
    const auto closed = closed_;
    Destroy();
    closed();
    if (!link.empty()) MainSceneHelper::NavigateByLink(link);
  }

  Task<> Show() {
    co_await LoadSwfBundles(LinkageSWF::LOGIN_BONUS);
    View().AddChild(std::make_shared<BackgroundView>(0.6f));
    for (const LoginBonusPage& page : LoginBonusPages(bonuses_)) {
      co_await Present(page.make());
      if (!page.messages || page.messages->IsEmptyMessage()) continue;
      const std::optional<ResultMessageCallbackInfo> chosen =
          co_await ResultMessagesController::Present(*page.messages);
      if (chosen) link_ = chosen->Link;
    }
    // What is shown late tells the amounts of that time.
    const bool isInDoubt = UserManager::Instance().ArePossessionsInDoubt();
    if (!LoginBonusListModel::Exists(bonuses_.DailyLoginBonus) && !isInDoubt) co_return;
    co_await RetrieveRecord();
  }

  Task<> Present(std::shared_ptr<LoginBonusView> view) {
    View().AddChild(view);
    const LockPause pause;
    const CompletionSource<> closed;
    view->Show([closed] { closed.SetResult(); });
    const Subscription backKey = HardKeyInputService::RegisterClosing([closed] { closed.SetResult(); });
    co_await closed.GetTask();
    co_await NextFrame();  // the button that was tapped is still at work
    EndView(view);
  }

  const LoginBonusListModel bonuses_;
  const std::function<void()> closed_;
  std::string link_;  // that the player has chosen in a message
};

struct LastCheck {
  double time = 0;
};

// At the latest when the next day begins here.
double NextCheckTime(double now) {
  const DateTime tomorrow = DateTime::FromUnixTime(now).value().ToLocal().Date() + TimeSpan::FromDays(1);
  return std::min(LoginBonusDateChecker::GetNextCheckTime(now), tomorrow.ToUtc().UnixTime());
}

Task<> Check() {
  // A later one than the next was noted down by a clock that was ahead.
  const double now = APIClock::Now(), next = UserPrefs::LoginBonusNextCheckTime();
  const double before = std::exchange(LoopState<LastCheck>().time, now);
  if (now < next && next <= NextCheckTime(now)) co_return;
  const APIRequest request = Endpoints::LoginBonusAPI();
  const bool isRepeated = IsUnanswered(request);
  const InputLock lock;
  const auto read = [](const JsonNode& data) { return LoginBonusListModel(data, CurrentRewardReader()); };
  const LoginBonusListModel bonuses = co_await SendPaying(request, read);
  APICacheTable::Unset(APICacheKeys::GACHA_LIST);
  // The bonus of another time of day may have become due since the first attempt.
  if (!isRepeated) UserPrefs::SetLoginBonusNextCheckTime(NextCheckTime(APIClock::Now()));
  if (!bonuses.ExistNewLoginBonus()) {
    if (before == 0 || DateTimeUtils::IsSameLocalDate(before, now)) co_return;
    co_await RetrieveRecord();  // he has played on past midnight, and that day counts, too
    co_return;
  }

  const CompletionSource<> closed;
  AppViewController::Present(
      std::make_shared<LoginBonusController>(*CameraHelper::ModalLayer(), bonuses, [closed] { closed.SetResult(); }));
  co_await closed.GetTask();
}

Task<> RunFlow(std::function<void()> done) {
  co_await Survive(Check());
  done();
}

}  // namespace

void RegisterLoginBonus() {
  Flows::Register<LoginBonusFlow>(
      [](const LoginBonusFlow& flow) { MainScene::Instance()->RunTask(RunFlow(flow.done)); });
}

}  // namespace game
