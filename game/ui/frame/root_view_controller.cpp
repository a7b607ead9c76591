#include "game/ui/frame/root_view_controller.h"

#include <stdexcept>
#include <utility>

#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/definitions/app/screens.h"
#include "game/models/decks/deck.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/card_requests.h"
#include "game/services/data/menu_highlight_scheduler.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"

namespace game {
namespace {

struct Purchases {
  std::uint64_t recoveredFor = 0;  // once in a run for each player
};

// What all screens may use without loading it.
std::vector<LinkageSWF::Entry> SharedArtwork() {
  using namespace LinkageSWF;
  return {COMMON_CARDTYPE,
          COMMON_ICON,
          COMMON_NUMBER,
          COMMON_PARTICLES,
          COMMON_SEASONMATCH_PLATE_S,
          COMMON_SKILL_ICON,
          COMMON_LABEL_BUTTON,
          CARD_DETAIL,
          CHARACTER,
          DECK,
          EMBED_DOWNLOAD_HINT,
          FRIEND,
          MAIN_ASSETS,
          MAIN_PIECE,
          PVP_READY,
          TAG_CELL};
}

// A card detail that cannot be built keeps nobody from playing.
void PrepareCardDetail() {
  try {
    Flows::Start(PrepareCardDetailFlow());
  } catch (const std::exception& error) {
    std::string cause = "その他問題でエラー発生";
    if (!LinkageSWF::IsLoadedSwf(LinkageSWF::COMMON_CARDTYPE)) cause = "印アイコンロードエラー";
    if (!LinkageSWF::IsLoadedSwf(LinkageSWF::CARD_DETAIL)) cause = "駒詳細SWFロードエラー";
    CrashReportHelper::Log(error.what());
    CrashReportHelper::LogException(
        std::runtime_error(cause + ", FirstPlayStatus : " + std::string(EnumName(FirstPlayHelper::Status()))));
  }
}

// Where the last battle or the return to the title has asked the main scene to begin. It is asked once.
MainStartNavigation TakeStartNavigation() {
  MainStartNavigation start{MainSceneFirstTab::Tab()};
  const BattleNavigator::WayBack& wayBack = BattleNavigator::Return();
  if (const auto link = NavigationLink::Create(wayBack.Link)) {
    if (link->TargetTab != TabContent::UNKNOWN) start = {link->TargetTab, link->TargetContent, link->TargetOptions};
  } else if (wayBack.ToMain != Content::UNKNOWN) {
    start = BattleNavigator::GetMainStartNavigation();
  }
  BattleNavigator::ResetBattleJustBefore();
  MainSceneFirstTab::Reset();
  return start;
}

void BackToTitle() {
  if (MainScene* scene = MainScene::Instance()) scene->BackToTitle(TabContent::UNKNOWN, false);
}

}  // namespace

RootViewController::RootViewController(DisplayObjectContainer& container, bool refreshUserData)
    : AppViewController(container), refreshUserData_(refreshUserData) {}

void RootViewController::Appear(bool, game::Content::Name destinationContent,
                                const NavigationOptions& navigationOptions) {
  AppViewController::Appear(false, destinationContent, navigationOptions);
  Run(Start(), OnFailure::STAY);
}

void RootViewController::Destroy() {
  MenuHighlightScheduler::Stop();
  isInited_ = false;
  if (const auto tabs = std::exchange(tabs_, nullptr)) tabs->Destroy();
  if (const auto layer = std::exchange(readyLayer_, nullptr)) layer->Destroy();
  profileHeader_ = nullptr;
  AppViewController::Destroy();
}

Task<> RootViewController::Start() {
  const InputLock lock;
  try {
    co_await RefreshUserData();
    MenuHighlightScheduler::Run();
    if (const bool areTaken = co_await TakeFirstSteps(); !areTaken) co_return;
    co_await LoadSharedViews();
    co_await CheckRecoveryIfRequired();
    co_await CreateViewControllers();
  } catch (...) {
    ShowFailure(std::current_exception(), BackToTitle);  // without the tabs there is no other way on
  }
}

Task<> RootViewController::RefreshUserData() {
  while (refreshUserData_) {
    const CompletionSource<std::optional<APIError>> answered;
    UserManager::Instance().RetrieveUserData([answered](const auto& error) { answered.SetResult(error); });
    const std::optional<APIError> error = co_await answered.GetTask();
    if (!error) co_return;
    co_await ShowAPIErrorAsync(*error);
  }
}

// False when one of them has led out of the main scene.
Task<bool> RootViewController::TakeFirstSteps() {
  while (FirstPlayHelper::RequiredTribeTest()) {
    const CompletionSource<bool> ended;
    Flows::Start(TribeTestFlow{View(), navigationBroker_, [ended](bool isChosen) { ended.SetResult(isChosen); }});
    if (const bool isChosen = co_await ended.GetTask(); isChosen) continue;
    BackToTitle();
    co_return false;
  }
  if (FirstPlayHelper::RequiredIntro()) {
    Flows::Start(IntroFlow{View(), WhileAlive(BattleNavigator::MoveToFirstPlay)});
  } else if (FirstPlayHelper::RequiredFirstPlay()) {
    ApplicationLock::Lock();  // until the battle is there
    BattleNavigator::MoveToFirstPlay();
  } else if (FirstPlayHelper::RequiredHowToBattle()) {
    co_await MoveToHowToBattle();
  } else {
    co_return true;
  }
  co_return false;
}

Task<> RootViewController::MoveToHowToBattle() {
  for (;;) {
    Task<int> read;
    try {
      const CardDeck deck = co_await BattleRepository::GetDeck(DeckKind::NORMAL, 1);
      co_await BattleNavigator::MoveToHowToBattle(*deck);
      co_return;
    } catch (const APIErrorException& failure) {
      read = AlertsFactory::CreateAPIError(failure.APIError, nullptr, "リトライ").WaitUntilSelected();
    }
    co_await read;
  }
}

Task<> RootViewController::LoadSharedViews() {
  co_await LoadSwfBundles(SharedArtwork());
  Task<> background = LoadCanvasBundles({"card_detail_bg"});
  co_await background;
  PrepareCardDetail();
}

Task<> RootViewController::CheckRecoveryIfRequired() {
  const std::uint64_t player = UserManager::Instance().User().UserId;
  if (!FirstPlayHelper::StatusCompleted() || LoopState<Purchases>().recoveredFor == player) co_return;
  const CompletionSource<> ended;
  Flows::Start(PurchaseRecoveryFlow{*CameraHelper::ModalLayer(), false, [ended] { ended.SetResult(); }});
  co_await ended.GetTask();
  LoopState<Purchases>().recoveredFor = player;
}

Task<> RootViewController::CreateViewControllers() {
  const MainStartNavigation start = TakeStartNavigation();
  tabs_ = std::make_shared<MainTabBarController>(navigationBroker_, screenShotModeBroker_, View(), start.StartTab);
  tabBarController_ = tabs_.get();
  readyLayer_ = Screens::Make(CameraHelper::PvPReadyLayer(), ReadyLayerScreen{*tabs_});
  profileHeader_ = std::make_unique<ProfileHeaderController>(navigationBroker_);
  co_await tabs_->LoadTabBar();

  readyLayer_->AppearAndEnter(false, game::Content::UNKNOWN, NavigationOptions());  // builds it
  readyLayer_->Disappear(false);
  tabs_->AppearAndEnter(false, start.StartContent, start.StartNavigationOptinos);
  isInited_ = true;
}

}  // namespace game
