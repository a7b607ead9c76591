// The screens of a tournament before its battles: announced or open for entries, for its promoter and for everybody
// else. They ask every few seconds how it stands.
#include "game/definitions/app/screens/tournaments.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/screens/tournaments/term_screens.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/menus/result_messages_controller.h"
#include "game/ui/selection/battle_plates.h"

namespace game {
namespace {

using enum TermPart;
using Footer = std::shared_ptr<AbstractFooterView>;
using Page = std::shared_ptr<CustomBattleTermView>;

constexpr float POLLING_INTERVAL_SECONDS = 4;

// Keeps the page up to date while it is shown. Poll asks the server, Show writes the numbers into
// the shared area and the header, and Follow leaves for the screen that fits the new state.
// Derived classes supply the page and the footer, and say through ConcernsPlayer whether a change
// of term matters to the player.
class AbstractCustomBattleBeforeBattleTermViewController : public CustomBattlePageViewController {
 public:
  AbstractCustomBattleBeforeBattleTermViewController(DisplayObjectContainer& container, game::Content::Name content,
                                                     CustomBattleAreaPtr area, bool canInvite)
      : CustomBattlePageViewController(container, content, std::move(area)), canInvite_(canInvite) {}

  void Disappear(bool animated) override {
    // Stopped before the base takes the screen down, so that no answer arrives for a page that is
    // going away. Destroy does the same.
    StopPolling();
    CustomBattlePageViewController::Disappear(animated);
  }

  void Destroy() override {
    StopPolling();
    CustomBattlePageViewController::Destroy();
  }

 protected:
  // Called after each answer, when the numbers in area_ are already the new ones.
  virtual void OnInfoUpdate() {}
  virtual bool ConcernsPlayer() const { return area_->IsJoined; }  // he follows it from one term to the next
  void OnShown() override {
    if (page_) page_->UpdateInviteButton(canInvite_);
    // Begins when the page is there, because Show writes to its header.
    StartPolling();
  }

  // --- Polling. Whoever asks the player something stops it, and begins anew if nothing comes of that.

  void StartPolling() { polling_ = Poll(); }
  void StopPolling() { polling_ = {}; }
  // Begins anew after a no.
  auto Unless(std::function<void()> action) {
    // The caller has stopped the polling before it asks. After a yes it stays stopped, and the
    // action has to lead away from the screen, load it anew or ask again through Unless.
    return WhileAlive([this, action = std::move(action)](bool isPositive) { isPositive ? action() : StartPolling(); });
  }

  // --- What several of them do

  void EditDeck() {
    StopPolling();
    PresentDeckListViewController(area_, [this](bool stays) {
      if (stays) StartPolling();
    });
  }

  void Invite() {
    if (!canInvite_) {
      Alert::Create(std::nullopt,
                    "この大会では招待を送ることはできません。\n・戦友の招待は1大会につき1回までとなります。\n"
                    "・満員のとき招待は送れません。\n・大会開始5分前以降は招待は送れません。");
      return;
    }
    const auto invited = [this] {
      // Noted here at once, without waiting for the server, so a second tap gets the explanation
      // above.
      canInvite_ = false;
      if (page_) page_->UpdateInviteButton(canInvite_);
    };
    // They may be invited all the same: the top asks how things stand.
    const auto askAnew = [this] { PopToTop(game::Content::CUSTOM_BATTLE_ENTRY_TERM); };
    PresentCustomBattleInviteFriendList(area_->Id, WhileAlive(invited), WhileAlive(askAnew));
  }

  // Leaves it, or calls it off. Whatever comes of it, the top asks anew how things stand.
  void Cancel() { Run(Leave(&AbstractCustomBattleBeforeBattleTermViewController::SendCancel), OnFailure::STAY); }
  // Unlike Cancel, this goes on to the battle term when the server agrees.
  void StartEarly() {
    Run(Leave(&AbstractCustomBattleBeforeBattleTermViewController::SendStart, game::Content::CUSTOM_BATTLE_BATTLE_TERM),
        OnFailure::STAY);
  }

 private:
  // Goes on until something leads elsewhere.
  Task<> Poll() {
    // wait lives outside the rounds: the first request goes out at once, because exchange hands
    // back 0 and stores 4, and each later one waits 4 seconds, also after news that led nowhere.
    for (float wait = 0; IsAppeared();) {
      std::optional<CustomBattleInfoUpdateModel> update;
      std::optional<APIError> end;
      // Leaves on an error that ends the polling or on news. A request that fails otherwise leaves
      // update as it was, so the loop just asks again. update is new in each outer round, so that
      // old news is not presented twice.
      while (!end && !(update && IsNews(*update))) {
        co_await Delay(std::exchange(wait, POLLING_INTERVAL_SECONDS));
        end = co_await Ask(update);
      }
      // Messages and errors wait until the scene has finished what it is doing.
      while (MainSceneHelper::Busy()) {
        co_await NextFrame();
      }
      if (end) {
        ShowAPIError(*end, false, [this] { PopToTop(); });
        co_return;
      }
      const std::optional<ResultMessageCallbackInfo> chosen =
          co_await ResultMessagesController::Present(update->ResultMessageList);
      // A link the player picked in a message goes before the change of term. If neither leads
      // elsewhere, the polling goes on.
      chosen && !chosen->Link.empty() ? FollowLink(chosen->Link) : Follow(*update);
    }
  }

  // Only an error that ends the polling is given back; the others are gone with the next answer.
  Task<std::optional<APIError>> Ask(std::optional<CustomBattleInfoUpdateModel>& update) {
    // Noted in the handler and acted on after it, because C++ allows no co_await inside a catch
    // block.
    bool isSessionExpired = false;  // such a request does not renew it by itself
    try {
      update =
          co_await Endpoints::CustomBattleInfoUpdateAPI(area_->Id).SendAsync<ReadNow<CustomBattleInfoUpdateModel>>();
      Show(*update);
    } catch (const APIErrorException& failure) {
      const APIStatus status = failure.APIError.Status;
      // With these two there is nothing left to ask for under this id, so the polling ends. After
      // any other status the empty result below lets it go on.
      if (status == APIStatus::ERRORS_CUSTOMBATTLE_NOSUCHID ||
          status == APIStatus::ERRORS_CUSTOMBATTLE_INFOUPDATEUNAVAILABLE)
        co_return failure.APIError;
      isSessionExpired = APIStatusHelper::IsSessionExpire(status);
    }
    if (isSessionExpired) {
      co_await UserManager::Instance().RetrieveNewSession();
    }
    co_return std::nullopt;
  }

  void Show(const CustomBattleInfoUpdateModel& update) {
    using enum CustomBattleStatus;
    // The answer carries a number that fits its status: players once entries are open,
    // reservations before that. With other statuses the numbers shown stay as they are.
    if (update.CurrentStatus == ENTRY || update.CurrentStatus == OPEN) {
      area_->CurrentUserNum = update.CurrentUserNum;
      page_->HeaderCell().UpdateEntryNum(area_->CurrentUserNum, area_->NeedUserNum, area_->BattleDurationMin());
    } else if (update.CurrentStatus == RESERVATION) {
      area_->CurrentReservedUserNum = update.CurrentReservationNum;
      page_->HeaderCell().UpdateReservationNum(area_->CurrentReservedUserNum);
    }
    // Comes after area_ is updated, as the promoter's start button depends on the new number of
    // players.
    OnInfoUpdate();
  }

  bool IsNews(const CustomBattleInfoUpdateModel& update) const {
    return !update.ResultMessageList.IsEmptyMessage() || HasMovedOn(update);
  }

  // The status for which this screen is made, told from its content. A different one in an answer
  // means that the tournament has moved on.
  CustomBattleStatus ShownStatus() const {
    return Content == game::Content::CUSTOM_BATTLE_ENTRY_TERM ? CustomBattleStatus::ENTRY
                                                              : CustomBattleStatus::RESERVATION;
  }

  // The message that tells of it comes once, and may have been lost on its way.
  bool HasMovedOn(const CustomBattleInfoUpdateModel& update) const {
    // Example: the player has reserved and looks at the announcement. An answer with ENTRY counts
    // as news even without a message. Without a reservation it does not, and UNKNOWN proves
    // nothing in either case.
    return ConcernsPlayer() && update.CurrentStatus != CustomBattleStatus::UNKNOWN &&
           update.CurrentStatus != ShownStatus();
  }

  void Follow(const CustomBattleInfoUpdateModel& update) {
    using enum CustomBattleStatus;
    if (update.CurrentStatus == ShownStatus()) return;  // the news are about another one
    const auto messages = update.ResultMessageList.GetMessageList(ResultMessageType::CUSTOM_BATTLE);
    // Only the first message about a custom battle counts. Without one, told is UNKNOWN and the
    // status alone decides.
    const ResultMessageStatus told = messages.empty() ? ResultMessageStatus::UNKNOWN : messages.front().Status;
    const CustomBattleStatus status = HasMovedOn(update) ? update.CurrentStatus : UNKNOWN;
    // The stored lists still show the old state, so they are dropped before the top is entered.
    if (status != UNKNOWN) APICacheTable::Unsets(APICacheKeys::CUSTOM_BATTLES);
    // Who has not joined has no battle to go to, even if it is open: someone who had merely
    // reserved is taken to this tournament at the top. A joined player goes to the battle term in
    // the next branch.
    if (told == ResultMessageStatus::ENTRY || status == ENTRY || (status == OPEN && !area_->IsJoined))
      PopToTop(game::Content::UNKNOWN, {.BattleId = area_->Id});
    else if (told == ResultMessageStatus::OPEN || status == OPEN)
      PopToTop(game::Content::CUSTOM_BATTLE_BATTLE_TERM);
    else if (told == ResultMessageStatus::CANCEL || status == ABORT)
      PopToTop();
  }

  // Perhaps to another tournament, which he has reserved or to which he is invited.
  void FollowLink(const std::string& text) {
    const auto link = NavigationLink::Create(text);
    // For the top the way back is taken, with the options of the link, so that no second top is
    // opened over this screen. Other links take the usual way.
    if (link && link->TargetContent == game::Content::CUSTOM_BATTLE_TOP)
      PopToTop(game::Content::UNKNOWN, link->TargetOptions);
    else
      MainSceneHelper::NavigateByLink(text);
  }

  // --- Requests that end this screen

  Task<> SendCancel() {
    const ResultMessageListModel messages = co_await CustomBattleAPIRepository::Cancel(area_->Id);
    // Awaited, so the player has seen the messages before Leave goes to the top.
    co_await ResultMessagesController::Present(messages);
  }

  Task<> SendStart() { co_await CustomBattleAPIRepository::Start(area_->Id); }

  // Runs one of the two requests above and then leaves in either case. A refusal is shown first
  // and leads to the plain top; otherwise the destination applies, where UNKNOWN names no
  // particular screen.
  Task<> Leave(Task<> (AbstractCustomBattleBeforeBattleTermViewController::*send)(),
               game::Content::Name destination = game::Content::UNKNOWN) {
    StopPolling();  // or it would tell of the end, too
    const InputLock lock;
    std::optional<APIError> refusal;
    try {
      co_await (this->*send)();
    } catch (const APIErrorException& failure) {
      refusal = failure.APIError;
    }
    if (refusal)
      ShowAPIError(*refusal, false, [this] { PopToTop(); });
    else
      PopToTop(destination);
  }

  bool canInvite_;
  Task<> polling_;
};

// --- Open for entries

class CustomBattleEntryTermMemberViewController : public AbstractCustomBattleBeforeBattleTermViewController {
 public:
  CustomBattleEntryTermMemberViewController(DisplayObjectContainer& container, CustomBattleAreaPtr area, bool canInvite)
      : AbstractCustomBattleBeforeBattleTermViewController(container, game::Content::CUSTOM_BATTLE_ENTRY_TERM,
                                                           std::move(area), canInvite) {}

 private:
  Page CreatePage() override {
    TermActions actions = CommonActions();
    actions.invite = [this] { Invite(); };
    actions.cancel = [this] { ConfirmCancelJoin(); };
    return std::make_shared<CustomBattleTermView>(
        *area_, TermPage{"CustomBattleEntryTermMemberView", {TICKER, SNS, RULES, BUTTONS}}, std::move(actions));
  }

  Footer CreateFooter() override {
    // The start button is shown already but merely explains that the player has to wait, which is
    // why it is darkened below.
    const auto tellHimToWait = [] { Alert::Create("バトル開始", "まだ大会は\n開始されていません。"); };
    const auto footer = std::make_shared<BattleStartFooterView>(
        area_->TargetDeckKind, [this] { EditDeck(); }, tellHimToWait, false);
    footer->Update(BattleAreaHelper::GetBattleStaminaNow(area_.get(), APIClock::Now()), 0);
    // The count of battles left is shown only if the tournament limits them.
    if (area_->BattleCount.ExistsLimit())
      footer->ShowBattleCountBaloon(area_->BattleCount.RestCount(), BattleScheduleTerm::ENTRY);
    footer->ChangeDarkStartButton(true, true);
    return footer;
  }

  void ConfirmCancelJoin() {
    // Otherwise news could lead away while the question is open. A no starts the polling again
    // through Unless.
    StopPolling();
    std::string message = "この大会への参加をやめますか?";
    // The sentence about returned coins appears only if the player has staked some.
    if (area_->BetBattleCoin > 0) message += "\n\n※バトルコインはギフトBOXに返却されます。";
    Alert::Create("参加をやめる", message, AlertLabel::POSITIVE, AlertLabel::NEGATIVE,
                  [answered = Unless([this] { Cancel(); })](const CanvasAlert& alert, int) {
                    answered(alert.IsSelectPositive());
                  });
  }
};

class AbstractPromoterViewController : public AbstractCustomBattleBeforeBattleTermViewController {
 protected:
  // The name of the page is kept as a pointer and not copied, so it has to be a string literal or
  // live as long as the screen.
  AbstractPromoterViewController(DisplayObjectContainer& container, game::Content::Name content, const char* page,
                                 CustomBattleAreaPtr area, bool canInvite)
      : AbstractCustomBattleBeforeBattleTermViewController(container, content, std::move(area), canInvite),
        symbol_(page) {}

  // Both promoter screens have a button to call the tournament off and one for the deck. Their
  // footers differ in the names passed here, and further buttons can be added to what is returned.
  std::shared_ptr<CustomBattleFooterView> FooterWithCancel(const char* symbol, const char* button) {
    const auto footer = std::make_shared<CustomBattleFooterView>(symbol);
    footer->AddButton(button, [this] {
      AlertsFactory::ConfirmCancelCustomBattle(WhileAlive([this](bool isPositive) {
        if (isPositive) Cancel();
      }));
    });
    footer->AddDeckButton(area_->TargetDeckKind, [this] { EditDeck(); });
    return footer;
  }

 private:
  Page CreatePage() override {
    TermActions actions = CommonActions();
    actions.invite = [this] { Invite(); };
    // The promoter also gets the ADMIN part. Calling it off has its button in the footer, so no
    // cancel action is set for the page.
    return std::make_shared<CustomBattleTermView>(*area_, TermPage{symbol_, {TICKER, SNS, ADMIN, RULES, BUTTONS}},
                                                  std::move(actions));
  }

  const char* const symbol_;
};

class CustomBattleEntryTermPromoterViewController : public AbstractPromoterViewController {
 public:
  CustomBattleEntryTermPromoterViewController(DisplayObjectContainer& container, CustomBattleAreaPtr area,
                                              bool canInvite)
      : AbstractPromoterViewController(container, game::Content::CUSTOM_BATTLE_ENTRY_TERM,
                                       "CustomBattleEntryTermPromoterView", std::move(area), canInvite) {}

 private:
  Footer CreateFooter() override {
    const auto footer = FooterWithCancel("StartCancelFooterView", "cancel_mc");
    // Must be set before OnInfoUpdate, which uses it. Calling that by hand gives the button its
    // right colour before the first answer arrives.
    start_ = footer->AddButton("start_mc", [this] { ConfirmStart(); });
    OnInfoUpdate();
    return footer;
  }

  void OnInfoUpdate() override {
    // This changes the colour alone. The button can still be pressed, and ConfirmStart then
    // explains what is lacking.
    start_->UpdateNormalColor(area_->IsShortUserNum() ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR);
  }

  void ConfirmStart() {
    constexpr const char* TITLE = "大会を開始";
    // Checked at the press, because the number of players changes with each answer.
    if (area_->IsShortUserNum()) {
      Alert::Create(TITLE, "まだ最低参加人数が集まっていません。");
      return;
    }
    Alert::Create(TITLE, "エントリー期間を打ち切って今すぐ、大会を開始しますか?", AlertLabel::POSITIVE,
                  AlertLabel::NEGATIVE, WhileAlive([this](const CanvasAlert& alert, int) {
                    if (alert.IsSelectPositive()) StartEarly();
                  }));
  }

  std::shared_ptr<UIShiftDownButtonSwf> start_;
};

// --- Announced

class CustomBattleReservationTermPromoterViewController : public AbstractPromoterViewController {
 public:
  CustomBattleReservationTermPromoterViewController(DisplayObjectContainer& container, CustomBattleAreaPtr area,
                                                    bool canInvite)
      : AbstractPromoterViewController(container, game::Content::CUSTOM_BATTLE_RESERVATION_TERM,
                                       "CustomBattleReservationTermPromoterView", std::move(area), canInvite) {}

 private:
  Footer CreateFooter() override { return FooterWithCancel("ReservationTermPromoterFooterView", "cencel_btn"); }
};

// Somebody else's: the player can have its beginning told.
class CustomBattleReservationTermMemberViewController : public AbstractCustomBattleBeforeBattleTermViewController {
 public:
  // The base is initialised first and copies the area out of found; only then is found moved into
  // the member. Nobody can be invited from here, hence the false.
  CustomBattleReservationTermMemberViewController(DisplayObjectContainer& container, FoundCustomBattle found)
      : AbstractCustomBattleBeforeBattleTermViewController(container, game::Content::CUSTOM_BATTLE_RESERVATION_TERM,
                                                           found.area, false),
        found_(std::move(found)) {}

 private:
  Task<> Retrieve() override {
    // The page and the footer both ask whether the tournament is reserved, so the list has to be
    // there before they are made.
    co_await found_.reservations->RetrieveReservationList();
    tickers_ = co_await CustomBattleAPIRepository::UpdateTicker(area_->Id);
  }

  Page CreatePage() override {
    const auto page = std::make_shared<CustomBattleTermView>(
        *area_, TermPage{"CustomBattleReservationTermMemberView", {TICKER, SNS, RULES}}, CommonActions());
    if (IsReserved()) page->HeaderCell().ShowAlreadyReservation();
    page->UpdateTicker(tickers_);
    return page;
  }

  Footer CreateFooter() override {
    const auto footer = std::make_shared<CustomBattleFooterView>("ReservationTermMemberFooterView");
    const auto button = footer->AddButton("reservation_btn", [this] { OnReserve(); });
    const auto clip = footer->Asset()->GetMovieClip("reservation_btn"), lock = footer->Asset()->GetMovieClip("lock_mc");
    // The clip has two pictures: frame 2 when it is reserved, frame 1 when it is not.
    clip->gotoAndStop(IsReserved() ? 2 : 1);
    // At the limit, a tournament already reserved keeps its normal colour, because its reservation
    // can still be cancelled.
    if (!IsReserved() && Reservations().IsMaxReservations()) button->UpdateNormalColor(UIButtonColor::DISABLED_COLOR);
    lock->visible = area_->PasswordExists;
    // The lock lies there to be seen; without this it could catch taps meant for the button.
    lock->mouseEnabled = lock->mouseChildrenEnabled = false;
    return footer;
  }

  const CustomBattleReservationListModel& Reservations() const { return found_.reservations->ReservationList(); }
  bool IsReserved() const { return Reservations().AlreadyReserved(area_->Id); }
  // The player has not joined anything yet at this stage, so the reservation takes the place of
  // IsJoined.
  bool ConcernsPlayer() const override { return IsReserved(); }

  void OnReserve() {
    // Returns before the polling is stopped, as this alert asks nothing that would start it again.
    if (!IsReserved() && Reservations().IsMaxReservations()) {
      AlertsFactory::CreateMaxReservation();
      return;
    }
    StopPolling();
    if (IsReserved()) {
      AlertsFactory::CreateCancelReservation(area_->Name,
                                             Unless([this] { Change(found_.reservations->Cancel(area_->Id)); }));
    } else {
      AlertsFactory::CreateConfirmReservation(area_->Name, Unless([this] { CheckOverlap(); }));
    }
  }

  // Reached after a yes, with the polling still stopped. If another reservation overlaps, a second
  // question follows, and a no to that one starts the polling again as well.
  void CheckOverlap() {
    const auto reserve = [this] { Change(found_.reservations->Reserve(area_->Id, found_.from)); };
    const auto* other = Reservations().OverlapReservation(area_->Id, *area_->ScheduleList);
    if (!other) return reserve();
    AlertsFactory::CreateOverlapReservation(other->Name, Unless(reserve));
  }

  // One that fails may have taken effect all the same: the screen asks anew, too.
  void Change(Task<> sending) {
    // Both ways end in a Reload: directly after success, and after the error has been shown
    // otherwise.
    Run(ShowFailureOf(ChangeThenReload(std::move(sending)), WhileAlive([this] { Reload(); })), OnFailure::STAY);
  }

  // Reloading ends this very task, so that nothing may follow it.
  Task<> ChangeThenReload(Task<> sending) {
    const InputLock lock;
    co_await sending;
    Reload();
  }

  void Reload() {
    // Time has passed since the page was made, so the term is worked out anew. If the announcement
    // is over, the top takes the player to this tournament; if not, this screen is taken down and
    // entered again, with the new reservations.
    area_->UpdateAll(APIClock::Now());
    if (!area_->IsReservationTerm()) return PopToTop(game::Content::UNKNOWN, {.BattleId = area_->Id});
    Disappear(false);
    AppearAndEnter(true, game::Content::UNKNOWN, {});
  }

  const FoundCustomBattle found_;
  std::vector<TickerModel> tickers_;
};

}  // namespace

ScreenPtr MakeCustomBattleEntryTerm(DisplayObjectContainer& container, CustomBattleAreaPtr area, bool canInvite) {
  // The user's id decides which of the two screens is made. area is moved only after it has been
  // read here.
  if (area->Promoter.UserId == UserManager::Instance().User().UserId)
    return std::make_shared<CustomBattleEntryTermPromoterViewController>(container, std::move(area), canInvite);
  return std::make_shared<CustomBattleEntryTermMemberViewController>(container, std::move(area), canInvite);
}

ScreenPtr MakeCustomBattleReservationTerm(DisplayObjectContainer& container, CustomBattleAreaPtr area, bool canInvite) {
  // No check of the user here: the caller chooses between this screen and the one for members
  // below.
  return std::make_shared<CustomBattleReservationTermPromoterViewController>(container, std::move(area), canInvite);
}

ScreenPtr MakeCustomBattleReservationTermMember(DisplayObjectContainer& container, FoundCustomBattle found) {
  return std::make_shared<CustomBattleReservationTermMemberViewController>(container, std::move(found));
}

}  // namespace game
