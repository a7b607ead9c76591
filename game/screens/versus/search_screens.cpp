// The screens that find an opponent: by the server's matching, nearby, among the friends, or by his id.
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/versus.h"
#include "game/models/decks/deck.h"
#include "game/models/modes/royal_battle.h"
#include "game/models/modes/skarvel.h"
#include "game/screens/versus/ready_layer.h"
#include "game/screens/versus/ready_views.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/ready/opponent_searcher.h"
#include "game/services/sdk/device_bridges.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"

namespace game {
namespace {

constexpr const char* SEARCH_TITLE = "対戦相手検索";

// Holds one running search in searching_. Appear starts it through the subclass's StartSearch, and
// Disappear and Destroy drop it, so a late result cannot reach a screen that is no longer shown.
class AbstractSearchViewController : public AbstractPvPReadyViewController {
 public:
  AbstractSearchViewController(PvPReadyNavigationController& layer, PvPReadyType type, game::Content::Name content,
                               std::string title)
      : AbstractPvPReadyViewController(layer, type, content, std::move(title)),
        searcher_(layer.Ready.Client(), StaticData::Instance().Asset.AssetLastModified) {}

  // StartSearch comes last because it may leave this screen at once, as an expired round does. It
  // runs on every appearance, so subclasses must reset there whatever an earlier search left
  // behind.
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractPvPReadyViewController::Appear(animated, destination, options);
    OnBackKey([this] { CancelSearch(); });
    KeepAwake();
    StartSearch();
  }

  // The ticket is kept here on purpose: ShowOpponents may have handed it to the list it pushed.
  // Destroy gives it up, or a subclass that needs to do so sooner.
  void Disappear(bool animated) override {
    searching_ = {};
    AbstractPvPReadyViewController::Disappear(animated);
  }

  void Destroy() override {
    searching_ = {};
    searcher_.LeaveTicket(ReadyType);
    AbstractPvPReadyViewController::Destroy();
  }

 protected:
  virtual void StartSearch() = 0;
  virtual void CancelSearch() { layer_.CancelPvPReady(); }

  // Ends the whole way to the battle, not just this search. The lock goes first, since a search
  // that took it will not reach ShowOpponents any more.
  virtual void OnSearchAPIError(const APIError& error) {
    ApplicationLock::Unlock();
    layer_.CancelPvPReady();
    // CancelPvPReady may already have removed this screen when the alert is answered, so the
    // callback copies the status and captures neither this nor the error.
    AlertsFactory::CreateAPIError(error, [status = error.Status](auto&&...) {
      if (status == APIStatus::ERRORS_PVPBATTLESTART_ASSETUNMATCHED && MainScene::Instance())
        MainScene::Instance()->BackToTitle(TabContent::PVP_BATTLE, true);
      if (status == APIStatus::ERRORS_PVPBATTLE_CLASSUNDECIDED)
        MainSceneHelper::SelectTab(TabContent::PVP_BATTLE, game::Content::BATTLE_TOP);
    });
  }

  // Ends the search before, if there is one.
  template <class Result, class Found>
  void Search(Task<Result> search, Found found) {
    searching_ = Await(std::move(search), std::move(found));
  }

  // An empty list is a valid argument and stands for nobody found. The lock is released before the
  // push, so that the new screen does not start under it.
  void ShowOpponents(PvPBattleOpponentListModel opponents, std::string reservedTicket = {}) {
    ApplicationLock::Unlock();
    Push(MakeOpponentList(layer_, ReadyType, std::move(opponents), std::move(reservedTicket)));
  }

  PvPOpponentSearcher searcher_;
  Task<> searching_;

 private:
  // Both parameters are taken by value because Search returns long before the coroutine ends;
  // references would dangle after the first co_await.
  template <class Result, class Found>
  Task<> Await(Task<Result> search, Found found) {
    // The callback runs inside the try as well, so an APIErrorException thrown while handling the
    // result ends in OnSearchAPIError too. Exceptions of other types are not caught here.
    try {
      Result result = co_await search;
      found(std::move(result));
    } catch (const APIErrorException& failure) {
      OnSearchAPIError(failure.APIError);
    }
  }
};

// With a countdown, at whose end the empty list offers another search.
class TimedSearchViewController : public AbstractSearchViewController {
 public:
  TimedSearchViewController(PvPReadyNavigationController& layer, PvPReadyType type, game::Content::Name content,
                            int seconds)
      : AbstractSearchViewController(layer, type, content, SEARCH_TITLE), timeoutSeconds_(seconds) {}

 protected:
  // Must run before NoteMatchingTime, which reads the view set here. The end of the countdown and
  // the cancel button go to virtual methods, so a subclass changes either without building another
  // view.
  void ShowCountDown(std::string_view symbol) {
    view_ = &ShowView(std::make_shared<ConnectingView>(symbol, timeoutSeconds_, WhileAlive([this] { TimeoutSearch(); }),
                                                       WhileAlive([this] { CancelSearch(); })));
  }

  // Count() is what is left of the countdown, so the difference is the time waited: with a limit
  // of 60 seconds and 45 left, 15 is stored. The value is static and outlives this screen.
  void NoteMatchingTime() const { PvPOpponentSearcher::MacthingTimeSeconds() = timeoutSeconds_ - view_->Count(); }

  // The ticket is given up before the empty list opens, so that the server does not go on matching
  // a player who has stopped waiting.
  virtual void TimeoutSearch() {
    searcher_.LeaveTicket(ReadyType);
    ShowOpponents({});
  }

 private:
  const int timeoutSeconds_;
  Handle<ConnectingView> view_;
};

// Invites whom the server names, or accepts his invitation.
class SearchMatchingViewController final : public TimedSearchViewController {
 public:
  using TimedSearchViewController::TimedSearchViewController;

  // No list takes over the ticket from this screen, so it is left as soon as the screen goes, not
  // only in Destroy. After a match OnFound has left it already, so the call can come more than
  // once.
  void Disappear(bool animated) override {
    searcher_.LeaveTicket(ReadyType);
    TimedSearchViewController::Disappear(animated);
  }

  // Dropping the search keeps OnFound from inviting someone else while this invitation is being
  // accepted. The countdown runs on, and the flag makes its end wait for the connection instead of
  // showing the empty list.
  bool AcceptInviteAsGuest() override {
    isConnecting_ = true;
    searching_ = {};
    return true;
  }

 private:
  void StartSearch() override {
    const auto* round = dynamic_cast<const SkarvelRoundReadyInfoModel*>(&Info());
    // Checked on each start, before the countdown and the connection exist, so a stale round
    // leaves nothing to undo.
    if (round && round->IsExpired(APIClock::Now()))
      return TellAndCancel("チャンピオンシップ", "チャンピオンシップの情報が古いため、開始できません。");
    // A flag left from an earlier attempt would make the countdown's end wait for a connection
    // that nobody is making.
    isConnecting_ = false;
    ShowCountDown("SearchClassMatchView");
    ConnectPvP();
    Search(searcher_.Search(Terms()), [this](const MatchedOpponent& found) { OnFound(found); });
  }

  // The checks are independent, not alternatives: a round that is also a game with a deck group
  // fills both fields. What the ready info does not offer keeps the default of MatchingTerms, as
  // does a DeckGroupNo of 0.
  MatchingTerms Terms() const {
    MatchingTerms terms{.Type = ReadyType, .Season = Info().TargetSeason, .Date = Info().TargetDate};
    if (const CardDeck& deck = layer_.SelectedDeck) terms.Deck = {deck->Kind(), deck->No, deck->TrialDeckId};
    if (Info().TargetBattleArea) terms.AreaId = Info().TargetBattleArea->Id;
    if (const auto* game = dynamic_cast<const IPvPGameReadyInfo*>(&Info()); game && game->DeckGroupNo > 0)
      terms.DeckGroupNo = game->DeckGroupNo;
    if (const auto* round = dynamic_cast<const SkarvelRoundReadyInfoModel*>(&Info()))
      terms.Round = round->SkarvelRound->No;
    if (const auto* royal = dynamic_cast<const RoyalBattleReadyInfoModel*>(&Info())) terms.TermId = royal->TermId;
    return terms;
  }

  // The waiting time and the token are stored before the battle or the invitation starts. The
  // ticket is left once an opponent is known, and isConnecting_ is set before the invitation, so
  // the countdown can no longer end in an empty list.
  void OnFound(const MatchedOpponent& found) {
    NoteMatchingTime();
    if (auto* game = dynamic_cast<IPvPGameReadyInfo*>(layer_.ReadyInfo.get())) game->GameToken = found.GameToken;
    searcher_.LeaveTicket(ReadyType);
    isConnecting_ = true;
    // An NPC has nobody to answer an invitation, so this battle starts directly.
    if (found.Opponent->IsNPC)
      return layer_.Ready.BattleToNPC(ReadyType, Info().TargetDeckKind, found.Opponent, GetBoaradId());
    // When the invitation went out the screen stays as it is, and the countdown limits the wait.
    // Otherwise the player is told and the way to the battle ends.
    if (layer_.Ready.Invite(ReadyType, Info().TargetDeckKind, found.Opponent, GetBoaradId())) return;
    Alert::Create(INVITE_TITLE, CANNOT_INVITE_MESSAGE);
    layer_.CancelPvPReady();
  }

  // Without an opponent this is the usual empty list. With one, the connection gets 15 seconds
  // more: if the limit is 60 and he was found after 50, the failure comes at 75.
  void TimeoutSearch() override {
    if (!isConnecting_) return TimedSearchViewController::TimeoutSearch();
    searcher_.LeaveTicket(ReadyType);
    // Kept in searching_ so that Disappear also drops this wait; a battle that opens in time is
    // then not followed by a timeout failure.
    searching_ = WaitForConnection();
  }

  Task<> WaitForConnection() {
    constexpr float CONNECTING_TIMEOUT_SECONDS = 15;
    co_await Delay(CONNECTING_TIMEOUT_SECONDS);
    layer_.PushReadyFailure(PvPFailureReason::TIMEOUT);
  }

  // Goes back one screen, where the base would cancel the whole layer.
  void CancelSearch() override { Pop(); }

  // The caches of the area are dropped before the base leaves, so that what is shown next does not
  // rest on the state that led to the error.
  void OnSearchAPIError(const APIError& error) override {
    if (const BattleAreaPtr& area = Info().TargetBattleArea; area && area->IsTagBattle)
      ColosseumAPICaches::UnsetAll(area->Id);
    TimedSearchViewController::OnSearchAPIError(error);
  }

  // True once an opponent was found or an invitation accepted. It only decides what the end of the
  // countdown does.
  bool isConnecting_ = false;
};

class SearchFriendNearViewController final : public TimedSearchViewController {
 public:
  explicit SearchFriendNearViewController(PvPReadyNavigationController& layer)
      : TimedSearchViewController(layer, PvPReadyType::FN, Content::PVP_SEARCH_FRIEND_NEAR,
                                  MatchingTimeoutSetting::FriendNear) {}

 private:
  void StartSearch() override {
    // Disappear keeps the ticket for the list, so on a return from there the old one can still be
    // held and must go before a new search.
    searcher_.LeaveTicket(ReadyType);
    ShowCountDown("SearchFriendNearView");
    Search(searcher_.SearchNear(Info().TargetDeckKind, Info().PvPGroup),
           [this](const PvPBattleOpponentListModel& near) {
             NoteMatchingTime();
             // The ticket travels with the list, which is why it is not left here as OnFound does.
             ShowOpponents(near, near.Ticket);
           });
  }
};

class SearchFriendListViewController final : public AbstractSearchViewController {
 public:
  explicit SearchFriendListViewController(PvPReadyNavigationController& layer)
      : AbstractSearchViewController(layer, PvPReadyType::FL, Content::PVP_SEARCH_FRIEND_LIST, "戦友から探す") {}

 private:
  void StartSearch() override {
    // There is no countdown to cancel, so the lock covers the wait. ShowOpponents and
    // OnSearchAPIError both release it.
    ApplicationLock::Lock();
    Search(searcher_.SearchFriendList(Info().TargetDeckKind),
           [this](const PvPBattleOpponentListModel& friends) { ShowOpponents(friends); });
  }
};

class SearchFriendDirectViewController final : public AbstractSearchViewController {
 public:
  explicit SearchFriendDirectViewController(PvPReadyNavigationController& layer)
      : AbstractSearchViewController(layer, PvPReadyType::FD, Content::PVP_SEARCH_FRIEND_DIRECT, "プレイヤーID入力") {}

 private:
  // Only shows the input; the search itself begins in SearchFor when an id is entered. The field
  // starts with the id that was searched last.
  void StartSearch() override {
    ConnectPvP();
    // Copies the plain id, the form that SearchFor compares, while the view gets the display form.
    // It captures nothing and so does not depend on the screen.
    const auto copyOwnId = [] {
      ClipboardPlugin::Copy(UserManager::Instance().User().UserUqId);
      AlertsFactory::CreateClipboardCopy();
    };
    const SearchFriendDirectView::Actions actions{WhileAlive([this](const std::string& id) { SearchFor(id); }),
                                                  Cancelling(), copyOwnId};
    ShowView(std::make_shared<SearchFriendDirectView>(UserManager::Instance().User().DisplayUserUqId(),
                                                      UserPrefs::InputPvPOpponentUserUqId(), actions));
  }

  void SearchFor(const std::string& id) {
    // Refused before the id is stored and the lock taken, so returning here leaves nothing to
    // restore.
    if (id == UserManager::Instance().User().UserUqId) {
      AlertsFactory::CreateCantSearchOwnId();
      return;
    }
    UserPrefs::SetInputPvPOpponentUserUqId(id);
    ApplicationLock::Lock();
    Search(searcher_.SearchUserUqId(Info().TargetDeckKind, id), [this](const PvPOpponentPtr& opponent) {
      // A player who is not RealTime cannot be offered, so he gives the same empty list as nobody
      // found.
      ShowOpponents(opponent->RealTime ? PvPBattleOpponentListModel(opponent) : PvPBattleOpponentListModel());
    });
  }

  // He may have mistyped: the screen stays.
  void OnSearchAPIError(const APIError& error) override {
    // Another id would not cure unmatched assets, so this error alone takes the base's way out.
    if (error.Status == APIStatus::ERRORS_PVPBATTLESTART_ASSETUNMATCHED)
      return AbstractSearchViewController::OnSearchAPIError(error);
    ShowAPIError(error, false);
  }
};

}  // namespace

// A type that is neither in the table nor FN or FL ends at the input of an id, so a new matched
// mode needs a row here.
ScreenPtr MakeSearch(PvPReadyNavigationController& layer, PvPReadyType type) {
  using enum PvPReadyType;
  using namespace MatchingTimeoutSetting;
  struct Row {
    PvPReadyType type;
    Content::Name content;
    int seconds;
  };
  // The screen is the same class for all rows; only the content and the seconds differ. L2, for
  // example, opens PVP_READY_SKARVEL_ROUND with the Colosseum limit.
  constexpr Row MATCHED[] = {{CM, Content::PVP_READY_CLASS_MATCH, ClassMatch},
                             {GM, Content::PVP_READY_CLASS_MATCH, ClassMatch},
                             {QU, Content::PVP_READY_QUICK_BATTLE, QuickBattle},
                             {CS, Content::PVP_READY_COLOSSEUM, Colosseum},
                             {CP, Content::PVP_READY_CUP, Colosseum},
                             {CB, Content::PVP_READY_CUSTOM_BATTLE, Colosseum},
                             {L1, Content::PVP_READY_SKARVEL_ROUND, Colosseum},
                             {L2, Content::PVP_READY_SKARVEL_ROUND, Colosseum},
                             {L3, Content::PVP_READY_SKARVEL_ROUND, Colosseum},
                             {RB, Content::PVP_READY_ROYAL_BATTLE, Colosseum}};
  if (const Row* row = std::ranges::find(MATCHED, type, &Row::type); row != std::end(MATCHED))
    return std::make_shared<SearchMatchingViewController>(layer, type, row->content, row->seconds);
  if (type == FN) return std::make_shared<SearchFriendNearViewController>(layer);
  if (type == FL) return std::make_shared<SearchFriendListViewController>(layer);
  return std::make_shared<SearchFriendDirectViewController>(layer);
}

}  // namespace game
