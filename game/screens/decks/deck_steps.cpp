/*
 * Holds the steps that the deck screens share: waiting for requests while telling errors, asking
 * questions, filling the navigation bar and opening a card's detail. The asking functions turn
 * alert callbacks into tasks, so a screen can await an answer in line. TellingErrors is the base
 * for requests: it turns an API exception into a value once the player has been told, and Register
 * sorts that value into an outcome. Callbacks that use a screen after a call has returned are
 * wrapped in its WhileAlive.
 */
#include "game/screens/decks/deck_steps.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/definitions/app/screens.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_area.h"
#include "game/models/decks/deck_types.h"
#include "game/services/app/application_lock.h"
#include "game/services/server/api_error.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/widgets/motion/loops.h"

namespace game::DeckSteps {
namespace {

Task<bool> IsAnsweredYes(Task<int> answer) {
  const int index = co_await answer;
  // Any index but the positive one counts as a no.
  co_return index == AlertIndex::POSITIVE;
}

CardSpecialInfo SpecialInfoOf(const CardOfDeck& shown) {
  return shown.kind->GetCardSpecialInfo(*shown.card, DeckAreaOf(shown.battleArea.get()));
}

}  // namespace

// --- Waiting

Task<std::optional<APIError>> TellingErrors(Task<> task) {
  std::optional<APIError> error;
  try {
    co_await task;
    co_return std::nullopt;
  } catch (const APIErrorException& failure) {
    // Only copied here, because C++ does not allow co_await inside a catch handler; the telling
    // waits until after it.
    error = failure.APIError;
  }
  co_await TellAPIError(*error);
  co_return error;
}

// Sends the request under the lock and tells any API error. ABANDONED marks the errors after which
// the edit can be given up, FAILED all other API errors.
Task<Registration> Register(Task<> request) {
  const std::optional<APIError> error = co_await TellingErrors(UnderLock(std::move(request)));
  if (!error) co_return Registration::DONE;
  co_return APIStatusHelper::IsSetDeckCancelableError(error->Status) ? Registration::ABANDONED : Registration::FAILED;
}

// --- Asking

Task<bool> Confirmed(Alert& question) {
  // The alert is used only while this call runs, so the reference need not outlive it; the task
  // holds just the pending answer.
  return IsAnsweredYes(question.WaitUntilSelected());
}

Task<std::optional<Typed>> AskText(const std::function<void(const InputAlert::Callback&)>& createAlert) {
  const CompletionSource<std::optional<Typed>> answer;
  // The completion source is captured by value, since the alert answers after this function has
  // returned.
  createAlert([answer](const InputAlert& alert, int) {
    const std::string text = IsBlank(alert.Text()) ? "" : alert.Text();
    answer.SetResult(alert.IsSelectPositive() ? std::optional(Typed{text, alert.IsChecked()}) : std::nullopt);
  });
  return answer.GetTask();
}

Task<std::optional<Typed>> AskName(bool isDeckSet, const std::string& currentName) {
  // Capturing by reference works because AskText calls this lambda before it returns, while the
  // parameters are still there.
  return AskText([&](const InputAlert::Callback& answer) {
    AlertsFactory::CreateChangeDeckName(StockDeckDefinition::StockDeckName(StockType::DECK, isDeckSet), currentName,
                                        answer);
  });
}

Task<std::string> AskDeckCode() {
  const std::optional<Typed> code = co_await AskText(AlertsFactory::CreateInputDeckIdAlert);
  // Spaces around a typed or pasted code are cut off.
  co_return code ? std::string(Trim(code->text)) : "";
}

Task<bool> MayReplace(const DeckStore& store, const CardDeckModel& deck) {
  const CardDecks& decks = store.GetDeckListModel(deck.Kind())->AllDecks();
  const auto present = std::ranges::find(decks, deck.No, &CardDeckModel::No);
  const auto isKept = [&deck](const MetaCard& card) { return deck.Contains(card->UqId); };
  // Asks only if a card would be lost. If the present deck holds a and b, a new deck of a, b and c
  // replaces it without a question, but one of a and c would drop b and asks. An empty or absent
  // deck never asks, and a mere change of order does not either.
  if (present == decks.end() || std::ranges::all_of((*present)->Cards(), isKept)) co_return true;
  Task<bool> asking = Confirmed(Alert::Create(
      "デッキ編成",
      Format("{0}「{1}」を、このデッキで上書きしますか？", {DeckDefinition::Name(deck.Kind()), (*present)->DeckName()}),
      AlertLabel::POSITIVE, AlertLabel::NEGATIVE));
  const bool isSure = co_await asking;
  co_return isSure;
}

// Not a plain test: on false it has also put up an alert with the reason.
bool CanRecommend(const DeckStore& store, DeckKind kind) {
  const AIDeckStatusModel& status = store.AIDeckStatus;
  if (status.GetAIDeckStatus(kind) == AIDeckStatus::OK) return true;
  Alert::Create(status.GetAlertTitle(kind), status.GetAlertMessage(kind));
  return false;
}

// --- The navigation bar

void ShowDeckRule(AppViewController& from, const DeckKindInfoModel& info, bool hasDetailButton) {
  // The info is copied because the alert outlives this call; the screen is held by reference and
  // guarded by WhileAlive.
  const auto answered = [&from, info](const CanvasAlert& alert, int) {
    if (alert.IsSelectPositive()) ShowRulePage(from, info);
  };
  AlertsFactory::CreateDeckKindRule(info, hasDetailButton, from.WhileAlive(answered));
}

void ShowRulePage(AppViewController& from, const DeckKindInfoModel& info) {
  if (!info.Url.empty()) PresentModalWebViewController(from, {.url = info.Url});
}

void AppearWithKind(AppViewController& screen, DeckStore& store, DeckKind kind, bool hasRuleDetail) {
  store.ChangeContext(kind);
  LoopAnimationSynchronizer::Start();
  NavigationBar* bar = screen.GetNavigationBar();
  if (!bar) return;
  // Takes over the bar's look from the screen below, so it does not change on a push. With nothing
  // below, the screen keeps its own.
  if (const AppViewController* below = screen.NavigationController()->PreviousViewController(screen)) {
    screen.Look.PreferredNavigationBarStyle = below->Look.PreferredNavigationBarStyle;
    screen.Look.PreferredNavigationBarTitleIcon = below->Look.PreferredNavigationBarTitleIcon;
  }
  const auto item = std::make_shared<NavigationBarRightItemDeckKind>(kind);
  item->SetInfoSelectCallback(screen.WhileAlive(
      [&screen, info = store.GetDeckKindInfo(kind), hasRuleDetail] { ShowDeckRule(screen, *info, hasRuleDetail); }));
  bar->SetRightItems({item});
  bar->SetHiddenRightItemContainer(false);
}

void ClearRightItems(AppViewController& screen) {
  if (NavigationBar* bar = screen.GetNavigationBar()) bar->SetRightItems();
}

// --- A card's detail

void PresentDetail(AppViewController& from, const CardOfDeck& shown, CardDetailFactory::PosessionClosed closed) {
  // Rented and temporary cards get the read-only detail, and then the closed callback is not
  // called.
  if (shown.card->HasRentalCardUqId() || shown.card->HasTempCardUqId()) return PresentReadOnly(shown);

  PossessionCardDetailContext context = shown.menuStore ? PossessionCardDetailContext::WithMenu(shown.menuStore)
                                                        : PossessionCardDetailContext::WithoutMenu();
  context.BattleArea = shown.battleArea;
  context.SpecialInfo = SpecialInfoOf(shown);
  if (shown.deck) {
    // The index comes from the deck as it is and the cards from its adjusted clone, so this relies
    // on both having the same order.
    context.SkillUnInvokableFlag = SkillUnInvokableDeckService::Flag(shown.deck->CloneWithSkillAdjust().Cards(),
                                                                     shown.deck->SearchIndexByUqId(shown.card->UqId));
  }
  const auto done = [&from, closed = std::move(closed)](const PosessionCardDetailCloseParams& result) {
    // UNKNOWN means the detail was simply closed, and the caller's callback runs. Any other
    // destination is followed through the card box navigator instead, without that callback.
    if (result.ToContent == Content::UNKNOWN) return closed(result);
    if (AppNavigationController* stack = from.NavigationController()) CardBoxNavigator::FromCardDetail(*stack, result);
  };
  CardDetailFactory::PresentPosession(shown.card, context, from.WhileAlive(done));
}

void PresentReadOnly(const CardOfDeck& shown) {
  CardDetailFactory::PresentOther(shown.card->Clone(), SpecialInfoOf(shown), nullptr);
}

}  // namespace game::DeckSteps
