// The top of the tournaments, to which every road returns. It asks how things stand, tells what has happened, and goes
// on to where the player wants, or builds its own pages.
#include <deque>

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/screens/tournaments/top_page.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/screens/tournaments/tournaments.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/mode_screens.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/result_messages_controller.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Each entry runs through the same steps: load the artwork, fetch info_, follow a tournament named
// in the options, present the result messages, then MoveTo. That either pushes another screen or
// calls AddViews for the tabs and their pages. A step that returns true has left this road
// already, and Enter must stop there. info_ is replaced by each entry and is what the later steps
// decide by, so nothing here may use it before Enter has fetched it.
class CustomBattleTopViewController : public AbstractCustomBattleViewController {
 public:
  CustomBattleTopViewController(DisplayObjectContainer& container, const CustomBattleTopScreen& screen)
      : AbstractCustomBattleViewController(container, game::Content::CUSTOM_BATTLE_TOP), banners_(screen.banners) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractCustomBattleViewController::Appear(animated, destination, options);
    LoopAnimationSynchronizer::Start();
    using Items = NavigationBar::RightItems;
    const auto showHint = [] { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_CUSTOM_BATTLE); };
    if (NavigationBar* bar = GetNavigationBar()) {
      // WhileAlive ties the tap to the life of this controller, since its function uses this. The
      // hint needs nothing from the controller and goes without.
      bar->SetRightItems(Items{std::make_shared<NavigationBarRightItemDetail>(WhileAlive([this] {
                                 PresentModalWebViewController(
                                     *this, {.url = StaticData::Instance().CustomBattle.DescriptionURL});
                               })),
                               std::make_shared<NavigationBarRightItemHint>(showHint)});
    }
  }

  void Disappear(bool animated) override {
    // The navigation bar is not part of this screen, so the items put there in Appear have to be
    // taken back.
    if (NavigationBar* bar = GetNavigationBar()) bar->SetRightItems();
    AbstractCustomBattleViewController::Disappear(animated);
  }

  void Destroy() override {
    // The pages are separate controllers, and RemoveViews only makes them disappear; they are
    // destroyed here, before their owner.
    DestroyPages();
    AbstractCustomBattleViewController::Destroy();
  }

 private:
  // PAGES is no page but their number. It sizes pages_ and the tab view, so a new page goes before
  // it.
  enum Page { DETAIL, CHALLENGES, PAGES };

  // --- Entering

  Task<> Enter() override { return Enter(DestinationContent); }
  bool IsOfItsDay() const override { return true; }

  Task<> Enter(game::Content::Name destination) {
    // Held until the coroutine ends, across each wait and each early return, so that no tap starts
    // something else halfway.
    const InputLock lock;
    std::vector<LinkageSWF::Entry> artwork = TOURNAMENT_ARTWORK;
    artwork.push_back(LinkageSWF::CUSTOM_BATTLE_TOP);
    co_await LoadSwfBundles(std::move(artwork));
    co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_CUSTOM_BATTLE);
    info_ = co_await CustomBattleAPIRepository::GetInfo();
    // Queued, not shown at once: if OpenFound leads away below, the messages wait here for the
    // next entry.
    untold_.push_back(info_->ResultMessageList);

    // These count once, for this appearance.
    const NavigationOptions options = std::exchange(CurrentNavigationOptions, {});
    const std::string& wanted = options.BattleId;
    // His own tournament needs no search. ENTRY_TERM only leads to OpenTerm, which picks the
    // screen by the actual term.
    if (!wanted.empty() && wanted == info_->BattleArea->Id) {
      destination = game::Content::CUSTOM_BATTLE_ENTRY_TERM;
    } else {
      if (const bool isGone = co_await OpenFound(wanted); isGone) co_return;
    }
    // The messages come before any move, so that the player reads them on this screen.
    if (const bool isGone = co_await PresentResultMessages(); isGone) co_return;
    ConnectPvP();
    const std::string ended = EndedMeanwhile(options);
    ended.empty() ? MoveTo(destination) : MoveTo(game::Content::CUSTOM_BATTLE_REPORT_LIST, {.BattleId = ended});
  }

  // The tournament of the battle from which he comes back, if that has ended.
  std::string EndedMeanwhile(const NavigationOptions& options) const {
    // An empty id in the fresh info means that the player has no tournament now. If he comes from
    // a battle in one, it ended in the meantime, and Enter leads him to its report.
    const auto& fought = options.BattleAreaJustBefore;
    const bool isOver = fought && fought->BattleType == BattleType::CUSTOM_BATTLE && info_->BattleArea->Id.empty();
    return isOver ? fought->Id : "";
  }

  // True: another screen is there. It tells of a failure, and the top goes on.
  Task<bool> OpenFound(std::string battleId) {
    if (battleId.empty()) co_return false;
    // A catch block cannot contain co_await, so the error is kept here and shown once the block is
    // left.
    std::optional<APIError> refusal;
    try {
      CustomBattleInput input;
      input.BattleId = battleId;
      const CustomBattleSearchListModel found =
          co_await CustomBattleAPIRepository::Search(CustomBattleSearchType::ID, input);
      // An id that finds nothing is no error: the top goes on as if none had been asked for.
      if (found.BattleAreas.empty()) co_return false;
      Push(MakeCustomBattleJoinDetail(Container(),
                                      {found.BattleAreas.front(), CustomBattleSearchType::ID, reservations_}));
      co_return true;
    } catch (const APIErrorException& failure) {
      refusal = failure.APIError;
    }
    co_await ShowAPIErrorAsync(*refusal);
    co_return false;
  }

  // Also those that came when a link led on at once. True: he has followed a link away from here.
  Task<bool> PresentResultMessages() {
    while (!untold_.empty()) {
      const ResultMessageListModel messages = untold_.front();
      // Taken out before it is shown, so a list is not repeated when its link leads away. The
      // lists behind it stay for the next entry.
      untold_.pop_front();
      if (const bool isGone = co_await PresentList(messages); isGone) co_return true;
    }
    co_return false;
  }

  // Presents one list and follows what the player chose in it. False lets the next list come, also
  // when nothing was chosen or the link points to this very screen.
  Task<bool> PresentList(ResultMessageListModel messages) {
    if (messages.IsEmptyMessage()) co_return false;
    const std::optional<ResultMessageCallbackInfo> chosen = co_await ResultMessagesController::Present(messages);
    if (chosen && chosen->ToContent == game::Content::CUSTOM_BATTLE_BATTLE_TERM) {
      MoveTo(chosen->ToContent);
      co_return true;
    }
    if (chosen && !chosen->Link.empty()) {
      const auto link = NavigationLink::Create(chosen->Link);
      if (link && link->TargetContent == game::Content::CUSTOM_BATTLE_TOP) {
        const std::string& wanted = link->TargetOptions.BattleId;  // none: he is here already
        if (!wanted.empty() && wanted == info_->BattleArea->Id) {
          MoveTo(game::Content::CUSTOM_BATTLE_ENTRY_TERM);
          co_return true;
        }
        if (const bool isGone = co_await OpenFound(wanted); isGone) co_return true;
      } else {
        // The token must be taken before the link is followed. If that makes this screen
        // disappear, the token is cancelled, which is the sign that the player has left.
        const CancellationToken leaving = GetCancellationTokenOnDisappear();
        MainSceneHelper::NavigateByLink(chosen->Link);
        if (leaving.IsCancelled()) co_return true;
      }
    }
    co_return false;
  }

  // --- Going on

  void MoveTo(game::Content::Name content, const NavigationOptions& options = {}) {
    using namespace game::Content;
    // During maintenance each destination ends at the notice that AddViews builds.
    if (info_->Status.IsMaintenance) return AddViews();
    switch (content) {
      case CUSTOM_BATTLE_CREATE:
        if (Allows(info_->Status.CanCreate)) PushOrStay(MakeCustomBattleCreate(Container(), info_, reservations_));
        break;
      case CUSTOM_BATTLE_ENTRY_LIST:
        if (!Allows(info_->Status.CanJoin)) break;
        PushOrStay(MakeCustomBattleSearchList(Container(), info_->BattleArea->AllBoardDetailList,
                                              CustomBattleSearchType::RECOMMEND, {}, reservations_));
        break;
      case CUSTOM_BATTLE_SEARCH:
        if (Allows(info_->Status.CanJoin)) PushOrStay(MakeCustomBattleSearch(Container(), info_, reservations_));
        break;
      case CUSTOM_BATTLE_MEMBER_LIST:
        PushOrStay(MakeCustomBattleMemberList(Container(), *info_->BattleArea));
        break;
      case CUSTOM_BATTLE_REPORT_LIST:
        PushOrStay(MakeCustomBattleReportList(Container()), options);
        break;
      // Both names lead to the same place, because the term may have changed since the destination
      // was chosen.
      case CUSTOM_BATTLE_ENTRY_TERM:
      case CUSTOM_BATTLE_BATTLE_TERM:
        OpenTerm();
        break;
      default:
        AddViews();
    }
  }

  // Tells why something is not allowed. On the way in there are no tabs yet, so the pages are
  // built first and the alert does not stand over an empty screen.
  bool Allows(bool isAllowed) {
    if (isAllowed) return true;
    if (!tabs_) AddViews();
    Alert::Create(std::nullopt, info_->Status.Message);
    return false;
  }

  // A screen that does not exist has told him so; then he needs the pages.
  void PushOrStay(ScreenPtr screen, const NavigationOptions& options = {}) {
    // If the push fails while the tabs are up, they simply stay; building them again would only
    // restart the page.
    if (!Push(std::move(screen), game::Content::UNKNOWN, options) && !tabs_) AddViews();
  }

  // The screen of his own tournament's present term. One whose last term has just passed is asked for anew.
  void OpenTerm() {
    using enum BattleScheduleTerm;
    const CustomBattleAreaPtr& area = info_->BattleArea;
    // The term as it was last worked out, read before UpdateAll sets it by the clock. Say it was
    // ENTRY when info_ came and the battle has begun since: the two differ, and what the server
    // said is out of date.
    const BattleScheduleTerm known = area->CurrentScheduleTerm();
    area->UpdateAll(APIClock::Now());
    const BattleScheduleTerm term = area->CurrentScheduleTerm();
    if (term != known) {
      // The views go first, because RemoveViews still needs the pages to make them disappear. Then
      // the whole entry runs again with new info_ and comes back here; if it fails, the screen is
      // popped.
      RemoveViews();
      DestroyPages();
      return Run(Enter(game::Content::CUSTOM_BATTLE_BATTLE_TERM), OnFailure::POP);
    }
    switch (term) {
      case BATTLE:
        PushOrStay(MakeCustomBattleBattleTerm(Container(), area, info_->GloryModeStatus));
        break;
      case ENTRY:
        PushOrStay(MakeCustomBattleEntryTerm(Container(), area, info_->CanInvite));
        break;
      case RESERVATION:
        PushOrStay(MakeCustomBattleReservationTerm(Container(), area, info_->CanInvite));
        break;
      default:
        // No screen exists for the other terms, so this one closes after the alert.
        Alert::Create(std::nullopt, "現在、エントリー・バトル期間ではありません。",
                      WhileAlive([this](auto&&...) { Pop(); }));
    }
  }

  // --- The pages

  void AddViews() {
    // Clears the old views first, so it can be called again at any time after info_ has come. The
    // choice of tab lives in selected_ and outlasts this.
    RemoveViews();
    if (info_->Status.IsMaintenance) {
      maintenance_ =
          View().AddChild(std::make_shared<MaintenanceView>(info_->Status.Title, info_->Status.Message, 800));
      maintenance_->SetContentRect(GetContentRect(), true);
      return;
    }
    using namespace LayoutUtils;
    constexpr float TAB_MARGIN = 12;
    tabs_ = View().AddChild(
        std::make_shared<TabView>(LinkageSWF::CreateMovieClip(LinkageSWF::CUSTOM_BATTLE_TOP, "Tab"), selected_, PAGES,
                                  [this](TabView&, int index) { SwitchContent(static_cast<Page>(index)); }));
    tabs_->Layout(SCALE_X_EXCLUDE_TAB_NAV_BAR, SAFE_AREA_TOP_HEIGHT + PROFILE_HEADER_NAV_BAR_H, TAB_MARGIN);
    // Banners whose time has passed are dropped for good, and without any left there is no footer.
    std::erase_if(banners_, [](const auto& banner) { return !IDurationableEx::IsDuration(banner, APIClock::Now()); });
    if (!banners_.empty()) {
      footer_ = View().AddChild(
          std::make_shared<BannerFooterView>(banners_, [this](const BannerModel& banner) { OpenBanner(banner); }));
    }
    // Comes after the tabs and the footer, because the margins for the content depend on both and
    // a new page is given its rectangle when it is made.
    SwitchContent(selected_);
  }

  // The pages only disappear and are kept in pages_, so they need not be made again. The views are
  // ended; an empty tabs_ tells Allows and PushOrStay that the pages are not up.
  void RemoveViews() override {
    for (const ScreenPtr& page : pages_) {
      if (page && page->IsAppeared()) page->Disappear(false);
    }
    EndView(tabs_);
    EndView(maintenance_);
    EndView(footer_);
    AbstractCustomBattleViewController::RemoveViews();
  }

  float GetContentTopMargin() const override {
    // The tabs' y counts from the top of the stage, the margin from below the safe area. Tabs at
    // 200 that are 80 high, with a safe area of 40, give 240.
    return tabs_ ? tabs_->y + tabs_->TabHeight() - LayoutUtils::SAFE_AREA_TOP_HEIGHT
                 : LayoutUtils::PROFILE_HEADER_NAV_BAR_H;
  }
  float GetContentBottomMargin() const override {
    return LayoutUtils::TAB_BAR_H + (footer_ ? footer_->BaseHeight() : 0);
  }

  // Shows one page and hides the others. A page is made on the first visit and used again
  // afterwards; if none can be made, the tab stays empty.
  void SwitchContent(Page page) {
    selected_ = page;
    for (const ScreenPtr& other : pages_) {
      if (other && other->IsAppeared()) other->Disappear(false);
    }
    if (!pages_[page]) {
      pages_[page] = page == DETAIL ? MakeDetailPage() : MakeCustomBattleChallenges(Container(), GetContentRect());
      if (!pages_[page]) return;
      pages_[page]->BePageOf(*this);
    }
    // Given on each visit, since a later entry replaces info_ while the page lives on. The cast
    // holds because the DETAIL slot is filled only by MakeDetailPage.
    if (page == DETAIL) static_cast<CustomBattleTopDetailViewController&>(*pages_[page]).Info = info_;
    pages_[page]->AppearAndEnter(true, game::Content::UNKNOWN, {});
  }

  ScreenPtr MakeDetailPage() {
    // The page does not open screens itself but hands its wishes to MoveTo, where maintenance and
    // permissions are checked.
    return std::make_shared<CustomBattleTopDetailViewController>(
        Container(), reservations_, GetContentRect(), [this](game::Content::Name content) { MoveTo(content); });
  }

  void DestroyPages() {
    for (ScreenPtr& page : pages_) {
      // The slot is emptied before the page is destroyed, so pages_ never holds one that is being
      // taken apart. Empty slots are passed over, and a second call does nothing.
      if (const ScreenPtr ended = std::exchange(page, nullptr)) ended->Destroy();
    }
  }

  void OpenBanner(const BannerModel& banner) {
    // This link is a fixed word, not an address, and opens a screen of the game for the banner's
    // event. Others open as web pages.
    if (banner.Link == "custom_battle_create_event")
      Push(MakeCustomBattleCreateEvent(Container(), banner.Id));
    else
      PresentModalWebViewController(*this, {.url = banner.Link});
  }

  std::vector<BannerModel> banners_;
  // One object for the life of this controller, shared with the screens and pages that it makes.
  const CustomBattleReservations reservations_ = std::make_shared<CustomBattleReservationUseCase>();
  CustomBattleInfoPtr info_;
  std::deque<ResultMessageListModel> untold_;  // that came with it
  Page selected_ = DETAIL;
  std::array<ScreenPtr, PAGES> pages_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<MaintenanceView> maintenance_;
  std::shared_ptr<BannerFooterView> footer_;
};

}  // namespace

// The controller is hidden in the unnamed namespace, so the screen table can reach it only through
// this call.
void RegisterTournamentScreens() {
  Screens::Register<CustomBattleTopScreen>(Screens::Maker<CustomBattleTopViewController, CustomBattleTopScreen>);
}

}  // namespace game
