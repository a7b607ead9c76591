// The small screens between a search and the battle: whom to invite, the wait for him, and how it has ended.
#include "game/definitions/app/screens/versus.h"
#include "game/screens/versus/opponent_views.h"
#include "game/screens/versus/ready_layer.h"
#include "game/services/online/ready/opponent_searcher.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"

namespace game {
namespace {

// For both sides of an invitation: the one who waits for an answer and the one who has accepted.
constexpr int TIMEOUT_SECONDS_CONNECTING = 30;

class PvPInviteViewController final : public AbstractPvPReadyViewController {
 public:
  PvPInviteViewController(PvPReadyNavigationController& layer, PvPReadyType type, PvPOpponentPtr opponent)
      : AbstractPvPReadyViewController(layer, type, Content::PVP_INVITE, "対戦相手 招待中"),
        opponent_(std::move(opponent)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractPvPReadyViewController::Appear(animated, destination, options);
    OnBackKey(Cancelling());
    KeepAwake();
    // A null opponent is allowed and means that nobody was found. The player is told, and no
    // invitation goes out.
    if (!opponent_) return TellAndCancel(INVITE_TITLE, "対戦相手が見つかりません。時間をおき再度お試しください。");
    // The wait and its countdown are shown only after Invite has reported success. Otherwise the
    // player would wait for an answer to an invitation that was never made.
    if (!layer_.Ready.Invite(ReadyType, Info().TargetDeckKind, opponent_, GetBoaradId(), Info().PvPGroup))
      return TellAndCancel(INVITE_TITLE, CANNOT_INVITE_MESSAGE);
    ShowView(std::make_shared<ConnectingView>("InviteView", TIMEOUT_SECONDS_CONNECTING,
                                              Failing(PvPFailureReason::TIMEOUT), Cancelling()));
  }

 private:
  const PvPOpponentPtr opponent_;
};

class PvPOpponentListViewController final : public AbstractPvPReadyViewController {
 public:
  PvPOpponentListViewController(PvPReadyNavigationController& layer, PvPReadyType type,
                                PvPBattleOpponentListModel opponents, std::string reservedTicket)
      : AbstractPvPReadyViewController(layer, type, Content::PVP_BATTLE_OPPONENT_LIST, "対戦相手一覧"),
        opponents_(std::move(opponents.Opponents)),
        reservedTicket_(std::move(reservedTicket)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractPvPReadyViewController::Appear(animated, destination, options);
    // The index comes from a cell of the view, which got its list from opponents_ in the same
    // order. With an empty list the view makes no cells, so nothing calls this.
    const auto invite = [this](int index) {
      Push(std::make_shared<PvPInviteViewController>(layer_, ReadyType, opponents_.at(index)));
    };
    // The two ways out differ: `back` cancels the whole preparation, while `search` only pops this
    // screen and returns to the one below it.
    const OpponentListView::Actions actions{
        .select = WhileAlive(invite),
        .showLeaderCard = WhileAlive([this](int index) { ShowLeaderCardOf(*opponents_.at(index)); }),
        .back = Cancelling(),
        .search = WhileAlive([this] { Pop(); })};
    ShowView(std::make_shared<OpponentListView>(ReadyType, opponents_, actions));
    OnBackKey(Cancelling());
  }

  void Disappear(bool animated) override {
    // The exchange hands the ticket over and clears the field, so a second Disappear does not give
    // the same one back again. It happens before the base class lets the screen go, while type,
    // deck kind and group are still at hand.
    PvPOpponentSearcher::LeaveMatchingTicket(layer_.Ready.Client(), ReadyType, Info().TargetDeckKind,
                                             std::exchange(reservedTicket_, ""), Info().PvPGroup);
    AbstractPvPReadyViewController::Disappear(animated);
  }

 private:
  // Const, because the indexes that the view reports must keep pointing at the same opponents.
  const std::vector<PvPOpponentPtr> opponents_;
  std::string reservedTicket_;  // keeps him on the lists of those nearby
};

// Sends nothing itself. It shows the wait after the player has accepted, and fails with TIMEOUT
// when the countdown ends before the preparation has moved on.
class PvPInviteAcceptViewController final : public AbstractPvPReadyViewController {
 public:
  PvPInviteAcceptViewController(PvPReadyNavigationController& layer, PvPReadyType type)
      : AbstractPvPReadyViewController(layer, type, Content::PVP_INVITE_ACCEPT, "通信中") {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractPvPReadyViewController::Appear(animated, destination, options);
    ShowView(std::make_shared<ConnectingView>("ConnectingView", TIMEOUT_SECONDS_CONNECTING,
                                              Failing(PvPFailureReason::TIMEOUT), Cancelling()));
    OnBackKey(Cancelling());
  }
};

class PvPReadyFailureViewController final : public AbstractPvPReadyViewController {
 public:
  PvPReadyFailureViewController(PvPReadyNavigationController& layer, PvPReadyType type, PvPFailureReason reason)
      : AbstractPvPReadyViewController(layer, type, Content::PVP_READY_FAILED, "対戦準備 失敗"), reason_(reason) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractPvPReadyViewController::Appear(animated, destination, options);
    // The button of the view and the back key do the same: both cancel the preparation.
    ShowView(std::make_shared<PvPReadyFailureView>(ReadyType, reason_, Cancelling()));
    OnBackKey(Cancelling());
  }

 private:
  const PvPFailureReason reason_;
};

// The last step before the battle. Unlike the other screens here it sets no back key handler and
// offers no way to cancel.
class ReadyCompletedViewController final : public AbstractPvPReadyViewController {
 public:
  ReadyCompletedViewController(PvPReadyNavigationController& layer, PvPReadyType type, std::function<void()> completed)
      : AbstractPvPReadyViewController(layer, type, Content::PVP_READY_COMPLETED, "対戦成立", &layer.Container()),
        completed_(std::move(completed)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractPvPReadyViewController::Appear(animated, destination, options);
    ShowView(std::make_shared<ReadyCompletedView>(WhileAlive([this] {
      // The field is emptied before the call, so `completed` runs at most once even if the view
      // reports its end again. The local copy keeps the function alive should it destroy this
      // screen while it runs. A null one is skipped.
      if (const auto completed = std::exchange(completed_, nullptr)) completed();
    })));
  }

 private:
  // Null once it has been called.
  std::function<void()> completed_;
};

}  // namespace

// The screen takes over the ticket and gives it up when it disappears, so the caller must not
// leave with it as well.
ScreenPtr MakeOpponentList(PvPReadyNavigationController& layer, PvPReadyType type, PvPBattleOpponentListModel opponents,
                           std::string reservedTicket) {
  return std::make_shared<PvPOpponentListViewController>(layer, type, std::move(opponents), std::move(reservedTicket));
}

ScreenPtr MakeInviteAccept(PvPReadyNavigationController& layer, PvPReadyType type) {
  return std::make_shared<PvPInviteAcceptViewController>(layer, type);
}

ScreenPtr MakeReadyFailure(PvPReadyNavigationController& layer, PvPReadyType type, PvPFailureReason reason) {
  return std::make_shared<PvPReadyFailureViewController>(layer, type, reason);
}

ScreenPtr MakeReadyCompleted(PvPReadyNavigationController& layer, PvPReadyType type, std::function<void()> completed) {
  return std::make_shared<ReadyCompletedViewController>(layer, type, std::move(completed));
}

// Does nothing for an opponent without a leader card. The detail gets a card object of its own, so
// it does not depend on how long the opponent's model lives.
void ShowLeaderCardOf(const PvPBattleOpponentModel& opponent) {
  if (opponent.LeaderCard) Flows::Start(OtherCardDetailFlow{std::make_shared<MetaCardModel>(*opponent.LeaderCard)});
}

}  // namespace game
