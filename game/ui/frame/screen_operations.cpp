#include "game/ui/frame/screen_operations.h"

#include <utility>

#include "game/base/device/mail.h"
#include "game/definitions/app/screens/web.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/pvp_live.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/bridge/battle_transition.h"
#include "game/ui/frame/card_screens.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/tab_bar_controller.h"

namespace game {
namespace {

DisplayObjectContainer& ModalLayer() {
  DisplayObjectContainer* layer = CameraHelper::ModalLayer();
  if (!layer) throw std::logic_error("There is no layer for modals.");
  return *layer;
}

// The modal is destroyed when it calls `closed`; the caller's own callback follows.
template <class Modal>
void PresentModal(DisplayObjectContainer& container, Modal modal, Content::Name destination = Content::UNKNOWN,
                  const NavigationOptions& options = {}) {
  const auto made = std::make_shared<std::weak_ptr<AppViewController>>();
  modal.closed = [made, closed = std::move(modal.closed)](auto&&... result) {
    const auto callback = closed;  // the modal may drop this function when it is destroyed
    const ScreenPtr screen = std::exchange(*made, {}).lock();
    if (!screen) return;
    screen->Destroy();
    if (callback) callback(result...);
  };
  const ScreenPtr screen = Screens::Make(container, modal);
  *made = screen;
  AppViewController::Present(screen, destination, options);
}

bool IsBeforeFirstGuideClear() {
  return TutorialFlagList::GUIDE_PROGRESS.IsNotClearGuide1();
}

}  // namespace

// --- modals

void PresentModalWebViewController(DisplayObjectContainer& container, WebViewScreen page) {
  PresentModal(container, std::move(page));
}

void PresentModalWebViewController(AppViewController& from, WebViewScreen page) {
  page.closed = from.WhileAlive([&from, closed = std::move(page.closed)](const WebViewResult& result) {
    if (!WebViewLink::ToGloryModeSkillBadge(result.text)) {
      if (closed) closed(result);
    } else if (AppNavigationController* stack = from.NavigationController()) {
      stack->PushViewController(Screens::Make(from.Container(), GloryModeSkillBadgeScreen()));
    }
  });
  PresentModal(ModalLayer(), std::move(page));
}

Task<> ReadWebPage(Content::Name content, std::string url) {
  const CompletionSource<> read;
  WebViewScreen page{.content = content, .url = std::move(url), .closed = [read](const auto&) { read.SetResult(); }};
  PresentModal(ModalLayer(), std::move(page));
  return read.GetTask();
}

void PresentCorvaneChannel(std::function<void(const WebViewResult&)> finishCallback) {
  UserManager::Instance().ReadCorvaneChannel();
  const auto closed = [finishCallback = std::move(finishCallback)](const WebViewResult& result) {
    UserPrefs::SetCorvaneChCheckedTime(APIClock::Now());
    if (finishCallback) finishCallback(result);
  };
  PresentModal(ModalLayer(), WebViewScreen{.content = Content::WEBVIEW,
                                           .url = StaticData::Instance().CorvaneCh.URL,
                                           .hash = IsBeforeFirstGuideClear() ? "#beginner" : "",
                                           .closed = closed});
}

void PresentModalPurchaseController(PurchaseScreen purchase, Content::Name destinationContent) {
  PresentModal(ModalLayer(), std::move(purchase), destinationContent);
}

void PresentEventDeckModalNavigationController(EventDeckScreen decks, int targetDeckNo) {
  AppViewController::Present(Screens::Make(ModalLayer(), decks), Content::UNKNOWN, {.DeckNo = targetDeckNo});
}

void PresentFavoriteModal(FavoriteScreen favorites) {
  PresentModal(ModalLayer(), std::move(favorites));
}

Task<> PresentOfferWalls(std::vector<OfferWallModel> walls) {
  if (walls.empty()) co_return;
  const CompletionSource<std::string> closed;
  OfferWallScreen screen{std::move(walls), [closed](const std::string& link) { closed.SetResult(link); }};
  PresentModal(ModalLayer(), std::move(screen));
  const std::string link = co_await closed.GetTask();
  if (!link.empty()) MainSceneHelper::NavigateByLink(link);
}

void PresentUserDelete(UserDeleteScreen deletion) {
  PresentModal(ModalLayer(), std::move(deletion));
}

// --- the checks at the root of a tab

Steps CheckAssetLastModified() {
  const Task<bool> checking = AssetLastModifiedChecker::Check();
  if (!checking.IsDone()) co_yield checking.Operation();
  if (!checking.Operation()->value.value_or(false)) co_return;
  AlertsFactory::CreateAssetModified([](auto&&...) {
    if (MainScene* scene = MainScene::Instance()) scene->BackToTitle(MainSceneHelper::GetSelectedTabContent(), true);
  });
  for (;;) co_yield NEXT_FRAME;
}

Steps CheckLoginBonus() {
  if (!FirstPlayHelper::StatusCompleted() && !FirstPlayHelper::RequiredStartGacha()) co_return;
  const CompletionSource<> ended;
  Flows::Start(LoginBonusFlow{[ended] { ended.SetResult(); }});
  if (!ended.IsDone()) co_yield ended.GetTask().Operation();
}

bool IsEventMovieDue() {
  return StaticData::Instance().EventMovie.ForcePreviewRequired(APIClock::Now());
}

Steps CheckNews(bool required) {
  if (!required || IsBeforeFirstGuideClear()) co_return;
  if (IsEventMovieDue() || !NewsChecker::Check()) co_return;
  Task<> reading = ReadWebPage(Content::WEBVIEW_NEWS);
  co_yield reading.Operation();
}

// --- before a battle

namespace {

void AnswerBattleCheck(AppViewController& from, int requireStamina, BattleDisableReason reason,
                       const std::function<void(BattleDisableReason)>& callback) {
  const auto again = from.WhileAlive([&from, requireStamina, reason, callback](bool isMended) {
    isMended ? CheckCanPlayBattle(from, requireStamina, callback) : callback(reason);
  });
  const auto ifAgreed = [](void (*resume)()) {
    return [resume](const auto& alert, int) {
      if (alert.IsSelectPositive()) resume();
    };
  };
  switch (reason) {
    case BattleDisableReason::OK:
      return callback(reason);
    case BattleDisableReason::MAX_BOX_SLOT:
      return Flows::Start(MaxBoxSlotFlow{again});
    case BattleDisableReason::STAMINA_CONSUMED:
      return Flows::Start(StaminaRecoveryFlow{StaminaRecoveryReason::BATTLE, again});
    case BattleDisableReason::STAMINA_SHORT:
      AlertsFactory::CreateShortStamina(requireStamina, [again](auto&&...) { again(false); });
      return;
    case BattleDisableReason::EXIST_UNCOMPLETE_CPU_BATTLE:
      AlertsFactory::CreateExistUncompleteBattle(ifAgreed(BattleNavigator::ResumeQuestBattle));
      return;
    case BattleDisableReason::PVP_PENALTY_NOW:
      AlertsFactory::CreatePvPPenaltyNow(BattleTransition::BattleEndTimeEstimate(), nullptr);
      return;
    case BattleDisableReason::PVP_PENALTY_RESULT:
      AlertsFactory::CreatePvPPenaltyComplete(BattleTransition::IsVoid(), ifAgreed(BattleNavigator::ResumePvPBattle));
      return;
  }
}

}  // namespace

void CheckCanPlayBattle(AppViewController& from, int requireStamina,
                        std::function<void(BattleDisableReason)> callback) {
  ApplicationLock::Lock();
  const auto answer =
      from.WhileAlive([&from, requireStamina, callback = std::move(callback)](BattleDisableReason reason) {
        ApplicationLock::Unlock();
        AnswerBattleCheck(from, requireStamina, reason, callback);
      });
  Flows::Start(CanBattleFlow{requireStamina, answer});
}

void ShowModeAPIError(AppViewController& screen, const APIError& error, bool isPop) {
  const bool isUndecided = error.Status == APIStatus::ERRORS_BATTLE_CLASSUNDECIDED ||
                           error.Status == APIStatus::ERRORS_PVPBATTLE_SKARVELQUALIFYINGUNDECIDED;
  screen.ShowAPIError(error, isPop && !isUndecided, [&screen, isUndecided] {
    if (!isUndecided) return;
    TopInfoAPICache().Clear();
    screen.NavigationController()->PopToTopViewController(Content::UNKNOWN, {});
  });
}

void ConfirmRequestMail(std::string callFrom) {
  AlertsFactory::CreateConfirmMailAppForRequest([callFrom = std::move(callFrom)](const auto& alert, int) {
    if (alert.IsSelectPositive()) Mail::OpenRequest(UserPrefs::UserId(), callFrom);
  });
}

void ConnectPvP() {
  PvPReadyHelper::ActivatePvPLive(true);
}

void DisconnectPvP() {
  PvPReadyHelper::ActivatePvPLive(false);
}

// --- agreements and news

// --- Agreements

namespace {

constexpr int SHOW_DETAILS = 0, AGREE = 1;

Task<int> AskForAgreement(const std::string& title, const std::string& message, bool hasDetails) {
  std::vector<AlertButton> buttons = {{"同意する", AlertButtonStyle::DARK_BROWN_1, AGREE}, AlertButton::Close()};
  if (hasDetails) buttons.insert(buttons.begin(), {"詳細を見る", AlertButtonStyle::DARK_BROWN_1, SHOW_DETAILS});
  Alert& alert = Alert::Create(title, message, nullptr, buttons);
  alert.SetMessageLeftAlignment();
  return alert.WaitUntilSelected();
}

// False, after the alert, when the server has not taken it.
Task<bool> RecordAgreement(int flagId, int value) {
  const InputLock lock;
  const CompletionSource<std::optional<APIError>> answered;
  UserManager::Instance().ProgressTutorialStatus(
      flagId, value, [answered](const auto&) { answered.SetResult(std::nullopt); },
      [answered](const APIError& error) { answered.SetResult(error); });
  const std::optional<APIError> error = co_await answered.GetTask();
  if (!error) co_return true;
  co_await TellAPIError(*error);
  co_return false;
}

// Asks until he agrees or refuses. Without a flag nothing is recorded.
Task<bool> ConfirmAgreement(std::string title, std::string message, std::string detailsUrl, std::optional<int> flagId,
                            int value) {
  for (;;) {
    const int answer = co_await AskForAgreement(title, message, !detailsUrl.empty());
    if (answer == AGREE) break;
    if (answer != SHOW_DETAILS) co_return false;
    co_await ReadWebPage(Content::WEBVIEW, detailsUrl);
  }
  if (!flagId) co_return true;
  co_return co_await RecordAgreement(*flagId, value);
}

}  // namespace

Task<bool> AgreementController::Present(std::string title, std::string message, const TutorialFlag* tutorialFlag) {
  if (tutorialFlag && tutorialFlag->IsCompleted()) co_return true;
  Task<bool> asking = tutorialFlag ? ConfirmAgreement(title, message, "", tutorialFlag->Id, tutorialFlag->COMPLETE)
                                   : ConfirmAgreement(title, message, "", std::nullopt, 0);
  co_return co_await asking;
}

const char* const AgreementMastersShiftController::MastersShiftMessage =
    "2022年2月実施のアップデート以降、シーズン専用デッキへのデッキルール追加と適用クラスの変更がありました。\n"
    "また2022年4月実施のアップデートでシーズン専用・闘技場専用デッキに同デッキ使用制限が追加されました。\n"
    "詳細をご確認いただき同意の上ご利用ください。";

Task<bool> AgreementMastersShiftController::Present(std::string title, std::string message,
                                                    std::string mastersShiftMessage, std::string webViewURL,
                                                    TutorialFlag tutorialFlag) {
  constexpr int AGREED_TO_TERMS = 2;
  if (tutorialFlag.IsCompleted()) co_return true;
  if (tutorialFlag.GetValue() == TutorialFlag::START_VALUE) {
    if (const bool hasAgreed = co_await ConfirmAgreement(title, message, "", tutorialFlag.Id, AGREED_TO_TERMS);
        !hasAgreed)
      co_return false;
  }
  co_return co_await ConfirmAgreement(title, mastersShiftMessage, webViewURL, tutorialFlag.Id, tutorialFlag.MaxValue);
}

Task<std::string> OpenNews() {
  UserManager::Instance().ReadNews();
  NewsChecker::SaveDisplayUnixTime();
  const std::shared_ptr<JsonNode> news = co_await GetNewsAPICache().RetrieveAsync<JsonNode>();
  std::string url((*news)["news_url"].Value());
  if (url.empty()) throw APIErrorException(APIStatus::EXCEPTION);
  co_return url;
}

}  // namespace game
