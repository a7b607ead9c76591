// Of a pair only one learns of the other, and invites him (the host); the other hears of it while he searches, too (the
// guest). Each sees the other for a quarter of a minute and may decline. The host registers the pair.
#include "game/screens/colosseum/quick_search.h"

#include "game/base/view/device_type.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/colosseum.h"
#include "game/models/modes/colosseum.h"
#include "game/screens/colosseum/partner_views.h"
#include "game/screens/colosseum/requests.h"
#include "game/services/app/application_lock.h"
#include "game/services/online/ready/invite_communicator.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/ready_footers.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using Area = std::shared_ptr<const ColosseumAreaModel>;
using Found = std::shared_ptr<const TagColosseumPlayerModel>;
using enum TagQuickSearchContext::SearchResult;

// Runs the quick search as a modal of three screens that share one session. The first asks the
// server again and again through a queue ticket and also listens for an invitation. What comes of
// it, a partner or nobody, is pushed as the second screen, and agreeing there pushes the third,
// where the two invite, accept and register over the shared communicator. A failure or a success
// goes through the base class, which shows an alert before the session's dismiss closes the modal
// and hands the result to the caller; a cancel calls dismiss directly. Going back to the first
// screen starts a new search.
constexpr int SEARCH_SECONDS = 30, DECISION_SECONDS = 15;

// The player's place among those who search. The server keeps it until he leaves, so a ticket that comes when he has
// left already is given back at once.
class SearchQueue : public std::enable_shared_from_this<SearchQueue> {
 public:
  explicit SearchQueue(std::string colosseumId) : colosseumId_(std::move(colosseumId)) {}

  // The first question carries no ticket; later ones send the ticket of the last answer, by which
  // the server knows the player again. The callback holds the queue itself, so an answer still
  // finds it after the screen has gone.
  Task<TagQuickSearchResultModel> Ask() {
    // Set before sending, so that a Leave during the request is seen when the answer comes.
    isIn_ = true;
    const CompletionSource<TagQuickSearchResultModel> answered;
    Endpoints::TagQuickSearchAPI(colosseumId_, ticket_)
        .Send(
            [self = shared_from_this(), answered](const JsonNode& data) {
              const TagQuickSearchResultModel result(data);
              self->ticket_ = result.Ticket;
              // Leave had no ticket to return if it ran before the first answer, so this late one
              // is returned here.
              if (!self->isIn_) self->GiveBackTicket();
              answered.SetResult(result);
            },
            APIRequest::FailureOf(answered.GetTask().Operation()));
    return answered.GetTask();
  }

  void Leave() {
    // The exchange lets a second call do nothing. That happens in the normal course: calling the
    // search off stops it, and the screen's Disappear stops it again.
    if (std::exchange(isIn_, false)) GiveBackTicket();
  }

 private:
  void GiveBackTicket() const {
    if (ticket_) Endpoints::TagQuickSearchLeaveAPI(colosseumId_, *ticket_).Send();
  }

  const std::string colosseumId_;
  std::optional<std::string> ticket_;
  // True from a question until Leave, whether or not a ticket has come yet.
  bool isIn_ = false;
};

// What the three screens share.
struct QuickSearch {
  Area colosseum;
  std::function<void(const TagQuickSearchContext&)> dismiss;
  // One connection for all three screens, so an invitation made or received on one screen still
  // holds on the next.
  InviteCommunicator communicator{OnlineClient::LoggedIn(), "tag"};
};
using Session = std::shared_ptr<QuickSearch>;

class AbstractTagColosseumQuickSearchiewController : public AppViewController {
 public:
  AbstractTagColosseumQuickSearchiewController(DisplayObjectContainer& container, Session session)
      : AppViewController(
            container, game::Content::TAG_COLOSSEUM_SEARCH_QUICK_SEARCH, "おまかせマッチング",
            {.PreferredNavigationBarStyle = NavigationBarStyle::PURPLE,
             .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::COLOSSEUM,
             .PreferredNavigationBarSubTitle = std::string(BattleDefinition::GetName(BattleCategory::COLOSSEUM))}),
        session_(std::move(session)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    // The screens bring their own ways out, such as a cancel or back button in the view or footer.
    GetNavigationBar()->SetHiddenBackButton(true);
  }

  void Disappear(bool animated) override {
    // The communicator outlives the screen and some handlers hold a bare `this`, so the
    // subscriptions must go with the screen. It also keeps a covered screen from answering events
    // meant for the one above it. Appear subscribes anew.
    events_.clear();
    AppViewController::Disappear(animated);
  }

 protected:
  InviteCommunicator& Communicator() const { return session_->communicator; }

  // Any of them leaves no partner.
  void OnFailedMeeting(const std::function<void()>& failed) {
    // One handler serves events with different arguments and ignores them all.
    const auto handle = WhileAlive([failed](auto&&...) { failed(); });
    events_.push_back(Communicator().OpponentRejectEvent.Subscribe(handle));
    events_.push_back(Communicator().OpponentLeaveEvent.Subscribe(handle));
    // The reason must be noted before the handler runs, because the handler may lead to
    // EndWithoutPartner, which picks its text by `ownFault_`.
    events_.push_back(Communicator().ActionErrorEvent.Subscribe([this, handle](const PvPReadyActionErrorEventArgs& e) {
      const auto cutOff = PvPReadyActionErrorEventArgs::CutOff(),
                 maintenance = PvPReadyActionErrorEventArgs::Maintenance();
      if (e.Status == cutOff.Status) ownFault_ = cutOff.Message;
      if (e.Message == maintenance.Message) ownFault_ = maintenance.Message;
      handle();
    }));
  }

  // The first end counts. The player reads why before the search closes, whatever else he has to read.
  void End(TagQuickSearchContext context, const std::function<Alert&()>& alert) {
    // One break-up can arrive as several events, say a leave and then the time-out. The first sets
    // the flag and the rest return here, before their alert is even created, which is why the
    // alert comes as a function.
    if (std::exchange(hasEnded_, true)) return;
    // Subscriptions and connection end before the alert opens, so nothing from the partner can
    // interfere while the player reads.
    events_.clear();
    Communicator().Destroy();
    Run(TellAndDismiss(context, alert().WaitUntilSelected()), OnFailure::STAY);
  }
  void EndTimedOut() {
    End({TIMEOUT}, []() -> Alert& { return Alert::Create("タッグ不成立", "タッグ申込が\n時間切れになりました。"); });
  }
  void EndWithoutPartner(const UserModel& partner) {
    // The lambda may capture by reference, since End calls it before returning. When the fault
    // lies with the player's own connection or with maintenance, that text replaces the one naming
    // the partner; the result is REJECTED either way.
    End({REJECTED}, [&]() -> Alert& {
      return ownFault_.empty() ? AlertsFactory::CreateTagEstablishFailed(partner.Username)
                               : Alert::Create("タッグ不成立", ownFault_);
    });
  }
  void EndWithError(const APIError& error) {
    // RegisterTag and LookUp get here with their input lock still in scope, and the player must be
    // able to answer the alert.
    ApplicationLock::Unlock();
    End({ERROR, error.Status}, [&]() -> Alert& { return AlertsFactory::CreateAPIError(error, nullptr); });
  }
  bool HasEnded() const { return hasEnded_; }

  const Session session_;
  std::vector<Subscription> events_;

 private:
  // Both parameters are values, because End returns long before the player has answered and the
  // coroutine goes on without it.
  Task<> TellAndDismiss(TagQuickSearchContext context, Task<int> reading) {
    co_await reading;
    session_->dismiss(context);
  }

  bool hasEnded_ = false;
  std::string ownFault_;  // why it is not the partner who has left
};

// --- The pair-to-be: the host invites, the guest accepts

class TagColosseumQuickSearchApplyViewController final : public AbstractTagColosseumQuickSearchiewController {
 public:
  // `isInvited`: he is the guest, or the partner has invited him already.
  TagColosseumQuickSearchApplyViewController(DisplayObjectContainer& container, Session session,
                                             TagQuickSearchResultModel result, Found partner, bool isInvited)
      : AbstractTagColosseumQuickSearchiewController(container, std::move(session)),
        result_(std::move(result)),
        partner_(std::move(partner)),
        isInvited_(isInvited) {}

  bool BackableByAndroidBackButton() const override { return false; }

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractTagColosseumQuickSearchiewController::Appear(animated, destination, options);
    view_ = View().AddChild(std::make_shared<TagColosseumFoundPartnerView>(*partner_));
    // The flag is read when the time is up, not when the footer is made. If the player has not
    // agreed by then, it is a plain time-out; if he has, the server may already hold the pair and
    // is asked.
    footer_ = View().AddChild(std::make_shared<TagColosseumApproveWaitingFooter>(
        DECISION_SECONDS, WhileAlive([this] { hasAgreed_ ? AskTheServer() : EndTimedOut(); })));
    OnFailedMeeting([this] { hasAgreed_ ? AskTheServer() : EndWithoutPartner(*partner_); });
    // Both may have found each other and invited at once. An invitation from this very partner
    // then counts as consent and is accepted; one from somebody else ends the meeting.
    events_.push_back(Communicator().InviteEvent.Subscribe([this](const InviteEventArgs& invitation) {
      invitation.OpponentId == NumberText(partner_->UserId) ? Agree() : EndWithoutPartner(*partner_);
    }));
    events_.push_back(
        Communicator().ReadyCompleteEvent.Subscribe([this](auto&&...) { Run(Complete(), OnFailure::STAY); }));
    // An invited player only accepts. Otherwise he is the host: he invites, and hands over
    // RegisterTag as the steps to run once the guest has accepted. If the invitation cannot be
    // made, the search ends at once.
    if (isInvited_)
      Agree();
    else if (!Communicator().Invite(result_.PlayServer.value_or(""), partner_->UserId, PvPReadyType::CS, RegisterTag()))
      EndWithoutPartner(*partner_);
  }

  void Disappear(bool animated) override {
    EndView(view_);
    EndView(footer_);
    AbstractTagColosseumQuickSearchiewController::Disappear(animated);
  }

 private:
  void Agree() {
    // Set before accepting, so that a failure from here on leads to the server's answer and not
    // straight to "no partner".
    hasAgreed_ = true;
    Communicator().Accept(true);
  }

  // The server may have made them a pair before they lost each other.
  void AskTheServer() {
    // The time-out and a leaving partner can both lead here; one round of questions is enough.
    if (!std::exchange(isAsking_, true)) Run(LearnWhetherPaired(), OnFailure::STAY);
  }

  Task<> LearnWhetherPaired() {
    constexpr int QUESTIONS = 3;
    constexpr float PAUSE = 3;
    const InputLock lock;
    bool isPaired = false;
    // Asks up to three times, at once and then three seconds after each answer. With three answers
    // of "no" that is at 0, 3 and 6 seconds plus the time of the replies. A failed request counts
    // as "no", and the loop also stops when the screen has ended in another way.
    for (int asked = 0; !isPaired && asked < QUESTIONS && !HasEnded(); ++asked) {
      Task<> pause = Delay(asked > 0 ? PAUSE : 0);
      co_await pause;
      Task<bool> asking = IsPartner(session_->colosseum->Id, partner_->UserId);
      try {
        isPaired = co_await asking;
      } catch (const APIErrorException&) {
      }
    }
    // Stays empty unless the pair exists. If the loop stopped because the screen had ended,
    // EndWithoutPartner changes nothing, since End takes the first end only.
    Task<> telling;
    if (isPaired)
      telling = Complete();
    else
      EndWithoutPartner(*partner_);
    if (telling) co_await telling;
  }

  // Between the guest's acceptance and the completion, for which he waits five seconds. It never ends when it fails.
  Steps RegisterTag() {
    // From here the server may record the pair even if the connection breaks, so a later failure
    // must ask it first.
    hasAgreed_ = true;
    const InputLock lock;
    const std::string& id = session_->colosseum->Id;
    const Task<std::optional<APIError>> registering = ErrorOf(SendForPartner(
        Endpoints::TagQuickSearchSuccessAPI(id, partner_->UserId, result_.MatchToken), id, partner_->UserId));
    co_yield registering.Operation();
    if (const std::optional<APIError> error = *registering.Operation()->value) {
      EndWithError(*error);
      // Ending the steps would let the communicator go on to the completion, although the
      // registration has failed.
      for (;;) co_yield NEXT_FRAME;
    }
  }

  Task<> Complete() {
    // The completion event and the server's answer both lead here, so the pair may have been told
    // already.
    if (HasEnded()) co_return;
    footer_->Hide();
    view_->ShowCompletedText();
    co_await Delay(1);
    End({TAG_SUCCESS}, [this]() -> Alert& { return AlertsFactory::CreateTagEstablished(partner_->Username); });
  }

  const TagQuickSearchResultModel result_;
  const Found partner_;
  const bool isInvited_;
  // `hasAgreed_` is set by the guest's acceptance or the host's registration, and decides what a
  // failure means.
  bool hasAgreed_ = false, isAsking_ = false;
  std::shared_ptr<TagColosseumFoundPartnerView> view_;
  std::shared_ptr<TagColosseumApproveWaitingFooter> footer_;
};

// --- Whom the search has found, or that it has found nobody

class TagColosseumQuickSearchResultViewController final : public AbstractTagColosseumQuickSearchiewController {
 public:
  // `host` has invited the player; then the result is empty.
  TagColosseumQuickSearchResultViewController(DisplayObjectContainer& container, Session session,
                                              TagQuickSearchResultModel result, Found host)
      : AbstractTagColosseumQuickSearchiewController(container, std::move(session)),
        result_(std::move(result)),
        partner_(host ? host : result_.FoundUser),
        isInvited_(host != nullptr) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractTagColosseumQuickSearchiewController::Appear(animated, destination, options);
    partner_ ? ShowPartner() : ShowNobody();
  }

  void Disappear(bool animated) override {
    EndView(view_);
    EndView(footer_);
    AbstractTagColosseumQuickSearchiewController::Disappear(animated);
  }

 private:
  void ShowPartner() {
    // Subscribed only when there is a partner, since the handler dereferences him.
    OnFailedMeeting([this] { EndWithoutPartner(*partner_); });
    events_.push_back(Communicator().InviteEvent.Subscribe([this](const InviteEventArgs& invitation) {
      // Only noted, because the player has yet to agree himself. If he then presses the button,
      // the next screen accepts this invitation and does not send one of its own.
      if (invitation.OpponentId == NumberText(partner_->UserId)) isInvited_ = true;
    }));
    view_ = View().AddChild(std::make_shared<TagColosseumFoundPartnerView>(*partner_));
    const auto footer = std::make_shared<PvPReadyCountDownFooter>(
        ReadySymbol("TagInviteFooter"), "back_btn",
        PvPReadyCountDownFooter::Actions{WhileAlive([this] { Apply(); }), WhileAlive([this] { Pop(); }),
                                         WhileAlive([this] { EndTimedOut(); })});
    footer->StartCountDown(DECISION_SECONDS);
    footer_ = View().AddChild(footer);
  }

  void Apply() {
    Push(std::make_shared<TagColosseumQuickSearchApplyViewController>(Container(), session_, result_, partner_,
                                                                      isInvited_));
  }

  void ShowNobody() {
    // Left but not destroyed, since the player may go back and search again over the same
    // communicator.
    Communicator().Leave();
    AlertsFactory::CreateTagQuickSearchNextBattleAlertIfRequired(*session_->colosseum);
    const auto words = ReadySymbol("TagPartnerNotFoundText");
    words->gotoAndStop(1);
    const auto text = std::make_shared<AppDisplayObjectContainer>(words);
    PlaceInMiddle(*text, 0.45f);
    view_ = View().AddChild(text);
    // Either the modal closes as cancelled, with no further alert, or the screen is popped and the
    // search beneath begins again.
    footer_ = View().AddChild(std::make_shared<ResearchFooter>(WhileAlive([this] { session_->dismiss({CANCEL}); }),
                                                               WhileAlive([this] { Pop(); })));
  }

  // Must stay declared before `partner_`, whose initializer reads it.
  const TagQuickSearchResultModel result_;
  const Found partner_;  // null: nobody
  bool isInvited_;
  std::shared_ptr<AppDisplayObjectContainer> view_;
  std::shared_ptr<AbstractFooterView> footer_;
};

// --- The search

class TagColosseumQuickSearchViewController final : public AbstractTagColosseumQuickSearchiewController,
                                                    public IModalDismissable {
 public:
  TagColosseumQuickSearchViewController(DisplayObjectContainer& container, Session session)
      : AbstractTagColosseumQuickSearchiewController(container, std::move(session)),
        queue_(std::make_shared<SearchQueue>(session_->colosseum->Id)) {}

  // Also when the player comes back from what was found: then all begins anew.
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractTagColosseumQuickSearchiewController::Appear(animated, destination, options);
    EngineUtils::ScreenSleepTimeOut(NEVER);
    // Subscribed before the connection goes live, so that an early invitation is not missed.
    events_.push_back(Communicator().InviteEvent.Subscribe(
        [this](const InviteEventArgs& invitation) { OnInvited(invitation.OpponentId); }));
    Communicator().AuthLive();
    // When the time runs out, an empty result without a host is shown, which the next screen takes
    // as nobody found.
    view_ = View().AddChild(std::make_shared<ConnectingView>("SearchTagPartnerView", SEARCH_SECONDS,
                                                             WhileAlive([this] { ShowResult({}, nullptr); }),
                                                             WhileAlive([this] { DismissModal(); })));
    searching_ = Search();
  }

  void Disappear(bool animated) override {
    StopSearch();
    EngineUtils::ScreenSleepTimeOut(AS_THE_DEVICE_IS_SET);
    AbstractTagColosseumQuickSearchiewController::Disappear(animated);
  }

  void Destroy() override {
    // This screen lies at the bottom of the modal, so the shared connection ends with it and not
    // with the screens above.
    Communicator().Destroy();
    AbstractTagColosseumQuickSearchiewController::Destroy();
  }

  // The player calls it off.
  void DismissModal() override {
    AlertsFactory::CreateTagQuickSearchNextBattleAlertIfRequired(*session_->colosseum);
    StopSearch();
    session_->dismiss({CANCEL});
  }

 private:
  Task<> Search() {
    constexpr float FIRST_PAUSE = 0.3f, PAUSE = 4;
    // The pause runs from one answer to the next question. If replies took no time, questions
    // would go out at 0.3, 4.3, 8.3 and so on to 28.3 seconds: eight within the thirty.
    for (float seconds = FIRST_PAUSE;; seconds = PAUSE) {
      co_await Delay(seconds);
      std::optional<APIError> error;
      TagQuickSearchResultModel result;
      Task<TagQuickSearchResultModel> asking = queue_->Ask();
      try {
        result = co_await asking;
      } catch (const APIErrorException& failure) {
        error = failure.APIError;
      }
      if (error) {
        StopSearch();
        co_return EndWithError(*error);
      }
      if (result.FoundUser) co_return ShowResult(result, nullptr);
    }
  }

  void StopSearch() {
    // The task is dropped before the place is given up; another question after leaving would put
    // the player back into the queue.
    searching_ = {};
    queue_->Leave();
    EndView(view_);
  }

  void ShowResult(TagQuickSearchResultModel result, Found host) {
    Push(std::make_shared<TagColosseumQuickSearchResultViewController>(Container(), session_, std::move(result),
                                                                       std::move(host)));
  }

  void OnInvited(const std::string& hostId) {
    // An invitation goes before the player's own search. StopSearch must come first, because it
    // empties `searching_`, which then holds the lookup so that Disappear can stop that too.
    StopSearch();
    searching_ = LookUp(hostId);
  }

  // The id is taken by value, as the event's arguments are gone when the coroutine resumes. The
  // invitation carries just the id, so the host's player data must be fetched before he can be
  // shown.
  Task<> LookUp(std::string hostId) {
    const InputLock lock;
    std::optional<APIError> error;
    Found host;
    Task<TagColosseumSearchModel> asking = Endpoints::ColosseumTagIdSearchAPIWithUserId(session_->colosseum->Id, hostId)
                                               .SendAsync<TagColosseumSearchModel>();
    try {
      const TagColosseumSearchModel found = co_await asking;
      host = std::make_shared<TagColosseumPlayerModel>(found);
    } catch (const APIErrorException& failure) {
      error = failure.APIError;
    }
    error ? EndWithError(*error) : ShowResult({}, host);
  }

  static constexpr int NEVER = -1, AS_THE_DEVICE_IS_SET = -2;  // does the screen sleep

  // Shared, because a request under way keeps it alive beyond this screen.
  const std::shared_ptr<SearchQueue> queue_;
  std::shared_ptr<ConnectingView> view_;
  Task<> searching_;
};

}  // namespace

void PresentTagQuickSearch(Area colosseum, std::function<void(const TagQuickSearchContext&)> dismissed) {
  const auto modal = std::make_shared<ModalNavigationController>(*CameraHelper::ModalLayer(), true);
  // The modal owns the screens, the screens the session, and the session this function. A strong
  // pointer here would close the circle and keep them all alive.
  const auto dismiss = [weak = std::weak_ptr(modal), dismissed](const TagQuickSearchContext& context) {
    const auto open = weak.lock();
    // After the first call the modal is destroyed, so a second one stops here and the caller hears
    // one result.
    if (!open || open->IsDestroyed()) return;
    open->Disappear(false);
    open->Destroy();
    dismissed(context);
  };
  AppViewController::Present(modal);
  const auto session = std::make_shared<QuickSearch>(std::move(colosseum), dismiss);
  modal->PushViewController(std::make_shared<TagColosseumQuickSearchViewController>(modal->ContentView(), session));
}

}  // namespace game
