// Somebody else's tournament, which the player can join.
#include "game/definitions/app/screens/tournaments.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/screens/tournaments/term_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/input_alerts.h"
#include "game/ui/alerts/tournament_alerts.h"

namespace game {
namespace {

using Password = std::optional<std::string>;

// The tournament keeps the term with which it was opened: the server tells whoever is late.
class CustomBattleJoinDetailViewController : public CustomBattlePageViewController {
 public:
  // The base class is initialized before found_, so found.area is read before found is moved from.
  // The order holds because of the class layout, not because of how the list is written.
  CustomBattleJoinDetailViewController(DisplayObjectContainer& container, FoundCustomBattle found)
      : CustomBattlePageViewController(container, game::Content::CUSTOM_BATTLE_ENTRY_DETAIL, found.area, "大会詳細"),
        found_(std::move(found)) {}

 private:
  // The reservations are loaded here, before the player can join, because CheckReservations later
  // reads them without asking the server. The two requests run one after the other.
  Task<> Retrieve() override {
    tickers_ = co_await CustomBattleAPIRepository::UpdateTicker(area_->Id);
    co_await found_.reservations->RetrieveReservationList();
  }

  std::shared_ptr<CustomBattleTermView> CreatePage() override {
    using enum TermPart;
    const auto page = std::make_shared<CustomBattleTermView>(
        *area_, TermPage{"CustomBattleEntryDetailView", {TICKER, SNS, RULES}}, CommonActions());
    page->UpdateTicker(tickers_);
    return page;
  }

  std::shared_ptr<AbstractFooterView> CreateFooter() override {
    const auto footer = std::make_shared<CustomBattlePriceFooterView>(CustomBattlePriceFooterView::TextType::JOIN,
                                                                      [this] { OnJoin(); });
    // A negative price is shown as 0.
    footer->UpdatePrice(std::max(area_->BetBattleCoin, 0));
    footer->UpdateLockIcon(area_->PasswordExists);
    footer->ToDarken(CustomBattleDefinition::AlreadyJoin(found_.joinAs));
    return footer;
  }

  // --- Joining: what he has, the password, the question, and what else he wants to play soon

  void OnJoin() {
    // The first condition that holds decides, so the password is asked only of a player who has
    // not joined yet and owns the required cards. A tournament without a password goes straight to
    // the question, with nullopt in its place.
    if (CustomBattleDefinition::AlreadyJoin(found_.joinAs)) {
      AlertsFactory::CreateAlreadyJoined(found_.joinAs == CustomBattleJoinAs::PROMOTER);
    } else if (!area_->DeckRule->RequiredCardRule.CanJoin(
                   UserManager::Instance().CardBoxPossession.CardIdsInPosession())) {
      AlertsFactory::CreateRequiredCardNoPossessionJoinAlert();
    } else if (area_->PasswordExists) {
      ShowInputPasswordAlert("合言葉を入力してください。");
    } else {
      ShowConfirmJoinAlert(std::nullopt);
    }
  }

  // Serves both the first question and the one after a wrong password, which differ only in the
  // message. Any answer but the positive one ends the attempt without a request.
  void ShowInputPasswordAlert(std::string_view message) {
    constexpr int MAX_LENGTH = 10;
    InputAlert::CreatePassword("合言葉", message, "", MAX_LENGTH, WhileAlive([this](const InputAlert& alert, int) {
                                 if (alert.IsSelectPositive()) ShowConfirmJoinAlert(alert.Text());
                               }));
  }

  // The password is copied into the callback, since the alert is answered long after this method
  // has returned.
  void ShowConfirmJoinAlert(const Password& password) {
    AlertsFactory::CreateBattleJoin(area_->Name, area_->BetBattleCoin,
                                    WhileAlive([this, password](const CanvasAlert& alert, int) {
                                      if (alert.IsSelectPositive()) CheckReservations(password);
                                    }));
  }

  void CheckReservations(const Password& password) {
    // Settled here and carried through the alert below. If the battle begins while the player
    // still reads it, the request goes out with false, and the answer ALREADYSTARTED leads to a
    // new question in OnJoinError.
    const bool joinAfterStart = area_->CurrentScheduleTerm() == BattleScheduleTerm::BATTLE;
    const double now = APIClock::Now();
    const auto* soon = found_.reservations->ReservationList().FindReservationStartWithin150Minutes(area_->Id, now);
    // With no other reservation close by there is nothing to ask, and the request goes out at
    // once.
    if (!soon) return Run(Join(password, joinAfterStart), OnFailure::STAY);
    AlertsFactory::CreateReservationStartWithinMinutes(soon->Name,
                                                       std::max(soon->ScheduleList->TimeUntilFirstBattle(now), 0.0),
                                                       WhileAlive([this, password, joinAfterStart](bool isPositive) {
                                                         if (isPositive)
                                                           Run(Join(password, joinAfterStart), OnFailure::STAY);
                                                       }));
  }

  // The password is taken by value because the coroutine outlives the caller's reference. The lock
  // is held to the end, so a second tap cannot send a second request while the first is under way.
  Task<> Join(Password password, bool joinAfterStart) {
    const InputLock lock;
    std::optional<APIError> refusal;
    try {
      co_await CustomBattleAPIRepository::Join(area_->Id, password, found_.from, joinAfterStart);
    } catch (const APIErrorException& failure) {
      // Only a refusal by the server is kept and answered below. Any other exception leaves the
      // coroutine and is handled by Run, under OnFailure::STAY.
      refusal = failure.APIError;
    }
    // After success this screen is popped from the stack, and the top goes on to the term screen
    // of the tournament just joined.
    refusal ? OnJoinError(*refusal, password) : PopToTop(game::Content::CUSTOM_BATTLE_ENTRY_TERM);
  }

  // Some refusals lead back into joining, others only inform the player. The password comes along
  // so that a new attempt need not ask for it again.
  void OnJoinError(const APIError& error, const Password& password) {
    using enum APIStatus;
    switch (error.Status) {
      case ERRORS_CUSTOMBATTLE_ALREADYSTARTED:
        AlertsFactory::CreateAlreadyStarted(WhileAlive([this, password](const CanvasAlert& alert, int) {
          // The same password is sent again, now with joinAfterStart set. The reservations are not
          // checked a second time.
          if (alert.IsSelectPositive()) Run(Join(password, true), OnFailure::STAY);
        }));
        break;
      case ERRORS_CUSTOMBATTLE_INVALIDPASSWORD:
        // The new password takes the whole way again: the question, the reservations, then the
        // request.
        ShowInputPasswordAlert("合言葉が間違っています。もう一度入力してください。");
        break;
      case ERRORS_CONSUMEBATTLECOIN_SHORTAGEBATTLECOIN:
      case ERRORS_CUSTOMBATTLE_CANNOTJOIN:
      case ERRORS_CUSTOMBATTLE_ALREADYJOIN:
        // The callback leads back to the top, since on this screen the player can do no more about
        // these refusals.
        ShowAPIError(error, false, [this] { PopToTop(); });
        break;
      case ERRORS_CUSTOMBATTLE_ENTRYOUTOFSCHEDULE:
      case ERRORS_CUSTOMBATTLE_ALREADYCANCELED:
      case ERRORS_CUSTOMBATTLE_ALREADYFULL:
        ShowAPIError(error, true);
        break;
      default:
        ShowAPIError(error, false);
    }
  }

  const FoundCustomBattle found_;
  std::vector<TickerModel> tickers_;
};

}  // namespace

ScreenPtr MakeCustomBattleJoinDetail(DisplayObjectContainer& container, FoundCustomBattle found) {
  return std::make_shared<CustomBattleJoinDetailViewController>(container, std::move(found));
}

}  // namespace game
