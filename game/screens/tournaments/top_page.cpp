/*
 * Loads and shows the first tournament page and carries out what is tapped on it. Enter fetches
 * the data, then has the scroll view added, whose content comes from CreateScrollContentView: one
 * of two views, chosen by the schedule term of the player's own tournament. The views get their
 * taps as a bundle of callbacks, which push other screens, start the card detail or open the
 * prize. Info, pickup_ and page_ tie the steps together, and page_ is null whenever no page is up.
 */
#include "game/screens/tournaments/top_page.h"

#include "game/definitions/app/screens/tournaments.h"
#include "game/screens/tournaments/top_views.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/selection_requests.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/result_messages_controller.h"

namespace game {

CustomBattleTopDetailViewController::CustomBattleTopDetailViewController(DisplayObjectContainer& container,
                                                                         CustomBattleReservations reservations,
                                                                         Rectangle contentRect,
                                                                         std::function<void(game::Content::Name)> move)
    : AbstractCustomBattleViewController(container, game::Content::CUSTOM_BATTLE_TOP),
      reservations_(std::move(reservations)),
      contentRect_(contentRect),
      move_(std::move(move)) {
  SendViewToBack();  // behind the tabs of the top
}

Task<> CustomBattleTopDetailViewController::Enter() {
  using enum BattleScheduleTerm;
  const BattleScheduleTerm term = Info->BattleArea->CurrentScheduleTerm();
  Task<std::shared_ptr<CustomBattlePickUpResultModel>> asking;
  // The announced tournaments are asked for unless the player's own one is in ENTRY or BATTLE. A
  // task left unassigned tests false below, so nothing is awaited for it.
  if (term != ENTRY && term != BATTLE) asking = CustomBattleAPIRepository::Pickup();
  Task<> reading = reservations_->RetrieveReservationList();
  if (asking) pickup_ = co_await asking;
  co_await reading;
  // Comes last because the content is built from both answers. If either request throws, Enter
  // ends before any view is added.
  AddScrollView();
}

std::shared_ptr<AppDisplayObjectContainer> CustomBattleTopDetailViewController::CreateScrollContentView() {
  using enum BattleScheduleTerm;
  // One moment serves the whole build, so the terms refreshed here and the minutes written by the
  // views agree.
  const double now = APIClock::Now();
  if (pickup_) {
    for (const auto* list : {&pickup_->FriendPromote, &pickup_->PickUp})
      for (const CustomBattleAreaPtr& battle : list->BattleAreas) battle->UpdateAll(now);
  }
  TopActions actions;
  actions.move = move_;
  actions.prize = [this] { OpenPrize(); };
  // Leaving this callback unset is the signal itself: AddReservationButton compares it with
  // nullptr and disables the button.
  if (reservations_->ReservationList().ReservationExists()) {
    actions.reservations = [this] { Push(MakeCustomBattleReservationList(Container(), reservations_, Info->JoinAs)); };
  }
  // Reads pickup_ only when tapped. The dereference holds because the button is wired in
  // AddFriends, which runs only when the page was given a pickup result with friends' tournaments.
  actions.friends = [this] {
    Push(MakeCustomBattleFriendPromoteList(Container(), reservations_, pickup_->FriendPromote, Info->JoinAs));
  };
  // Unlike a friend's, an announced one that was picked up is opened as one to join, too.
  actions.pickup = [this](CustomBattleAreaPtr battle) {
    Push(
        MakeCustomBattleJoinDetail(Container(), {std::move(battle), CustomBattleSearchType::RECOMMEND, reservations_}));
  };
  actions.friendBattle = [this](CustomBattleAreaPtr battle) {
    // The page may have stood for a while since it was built, so the tournament is brought up to
    // the present moment before its screen opens.
    battle->UpdateAll(APIClock::Now());
    Push(MakeFoundCustomBattle(Container(), {std::move(battle), CustomBattleSearchType::FRIEND, reservations_}));
  };
  actions.card = [](const MetaCard& card) { Flows::Start(ReferenceCardDetailFlow{card->Id}); };

  // Holds references and a raw pointer, so it is valid only while the page is being constructed.
  // The views copy out of it what their callbacks need later.
  const TopPageInfo info{*Info, reservations_->ReservationList(), pickup_.get(), now};
  const BattleScheduleTerm term = Info->BattleArea->CurrentScheduleTerm();
  const bool isOwn = term == RESERVATION || term == ENTRY || term == BATTLE;
  // std::exchange stores the new kind and yields the old one, so the scroll position is dropped
  // only when the page changes kind. Going from false to true forgets it; rebuilding with true
  // again keeps it.
  if (isOwn != std::exchange(showsOwn_, isOwn)) ForgetScrollPosition();
  if (isOwn) return page_ = std::make_shared<CustomBattleTopActiveTermView>(info, std::move(actions));
  const auto page = std::make_shared<CustomBattleTopView>(info, std::move(actions));
  if (const auto& slides = page->PickUpSlideView()) {  // the page stands still while he swipes there
    slides->OnSwiping = [this] { SetScrollEnabled(false); };
    slides->OnSwipeStop = [this] { SetScrollEnabled(true); };
  }
  return page_ = page;
}

// Dropping page_ also tells a ReceivePrize that is still waiting that there is no box left to
// redraw.
void CustomBattleTopDetailViewController::RemoveViews() {
  AbstractCustomBattleViewController::RemoveViews();
  page_ = nullptr;
}

// --- The prize

void CustomBattleTopDetailViewController::OpenPrize() {
  constexpr const char* PRIZE_TITLE = "参加報酬";
  // Three cases: an empty box gives a message, one below its top level asks first, a full one
  // opens at once. With MaxLevel 5, Level 3 asks and Level 5 does not.
  const PrizeModel& prize = Info->Prize;
  if (prize.IsEmpty()) {
    Alert::Create(PRIZE_TITLE, "受け取れる報酬がありません。");
  } else if (prize.Level < prize.MaxLevel) {
    Alert::Create(PRIZE_TITLE, "まだ宝箱が成長できます。もう開けていいですか？", AlertLabel::POSITIVE,
                  AlertLabel::NEGATIVE, WhileAlive([this](const CanvasAlert& alert, int) {
                    // The callback uses this but runs only when the alert is answered, hence the
                    // WhileAlive wrapper around it.
                    if (alert.IsSelectPositive()) Run(ReceivePrize(), OnFailure::STAY);
                  }));
  } else {
    Run(ReceivePrize(), OnFailure::STAY);
  }
}

// When that fails, the box is closed again with what it had.
Task<> CustomBattleTopDetailViewController::ReceivePrize() {
  ApplicationLock::Lock(false, false);
  // Played before the request goes out, so the box already stands open while the answer is
  // awaited.
  co_await page_->RewardView().StartOpenPrizeBoxAnimation();
  ApplicationLock::Lock();
  std::exception_ptr failure;
  try {
    const ReadNow<CustomBattleReceivePrizeModel> received =
        co_await SendPaying<ReadNow<CustomBattleReceivePrizeModel>>(Endpoints::CustomBattleReceivePrizeAPI());
    ApplicationLock::Unlock();
    // Stored before the two steps below. Should either of them throw, the redraw after the catch
    // already shows the new prize and not the one that was received.
    Info->Prize = received.Prize;
    co_await SettlePossessions();  // it may be the answer to an earlier attempt
    co_await ResultMessagesController::Present(received.ResultMessageList);
  } catch (...) {
    // Kept and not rethrown at once, so that the box is redrawn after success and failure alike;
    // the caller still gets the exception at the end.
    failure = std::current_exception();
  }
  // RemoveViews may have cleared page_ during one of the waits.
  if (page_) page_->RewardView().UpdateRewardButton(Info->Prize);
  if (failure) std::rethrow_exception(failure);
}

}  // namespace game
