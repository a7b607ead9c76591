// The profile top: a tab for each page that there is, and the page that is chosen.
#include <array>

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/profile.h"
#include "game/models/decks/mode_rules.h"
#include "game/models/selection/top_info.h"
#include "game/screens/profile/player_screens.h"
#include "game/screens/profile/profile.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/profile_screens.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr float TAB_MARGIN = 20;  // room for the badges

// Holds the tabs and up to three pages. A page is made when its tab is first chosen, hidden when
// another is chosen, and destroyed together with this screen, so it keeps what it has loaded while
// the player moves between tabs.
class ProfileTopViewController : public AppViewController {
 public:
  ProfileTopViewController(DisplayObjectContainer& container, const ProfileTopScreen& screen)
      : AppViewController(container, Content::PROFILE_TOP, "プロフィール",
                          {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::PROFILE_TOP,
                           .PreferredNavigationBarShadowHidden = true}),
        topInfo_(screen.topInfo) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    // The hint button is put on the bar at each Appear and taken off in Disappear, so that it does
    // not stay for the next screen.
    GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemHint>(
        [] { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_PROFILE); })});
    GloryModeSetting::Update(APIClock::Now());
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
  }

  void Disappear(bool animated) override {
    HidePages();
    GetNavigationBar()->SetRightItems();
    AppViewController::Disappear(animated);
  }

  void Destroy() override {
    // A second call must not save the times or move the background again.
    if (IsDestroyed()) return;
    EndView(tabs_);
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
    const double now = APIClock::Now();
    // A page exists only if its tab was opened, and just then is the time of the visit saved. The
    // new mark of a tab that was not opened therefore stays for the next visit.
    if (At(TAGS)) ProfileCache::TagList().Save(now);
    if (At(ACHIEVEMENTS)) ProfileCache::TagAchievement().Save(now);
    for (const ScreenPtr& page : pages_) {
      if (page) page->Destroy();
    }
    AppViewController::Destroy();
  }

 private:
  // PAGES is the number of pages: it sizes pages_ and ends the range of the tabs.
  enum Page { CARDS, TAGS, ACHIEVEMENTS, PAGES };

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::PROFILE);
    co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_PROFILE);
    // Enter can find the tabs already there. They are built once, but their marks are brought up
    // to date each time, and MoveToContent needs them in either case.
    if (!tabs_) AddTabs();
    MarkTabs();
    MoveToContent(DestinationContent);
  }

  void AddTabs() {
    tabs_ = View().AddChild(
        std::make_shared<TabView>(LinkageSWF::CreateMovieClip(LinkageSWF::PROFILE, "Tab"), CARDS, PAGES,
                                  [this](TabView&, int index) { SelectTab(static_cast<Page>(index)); }));
    using namespace LayoutUtils;
    tabs_->Layout(SCALE_X_EXCLUDE_TAB_NAV_BAR, SAFE_AREA_TOP_HEIGHT + NAV_BAR_H - 1, TAB_MARGIN);
    tabs_->SetNewIconY(2);
  }

  // Compares the latest times in topInfo_ with those saved in the caches. The number on the tags
  // comes straight from topInfo_, so once SelectTab has set it to 0, the next call shows 0.
  void MarkTabs() {
    tabs_->UpdateNewAt(CARDS, ProfileCache::SkinCoinShop().IsNew(topInfo_->ProfileCardInfo.ProfileCardItemLatestTime));
    tabs_->UpdateNewAt(TAGS, ProfileCache::TagList().IsNew(topInfo_->TagInfo.TagLatestTime));
    tabs_->UpdateBadgeNumberAt(TAGS, topInfo_->TagInfo.Badge);
    tabs_->UpdateNewAt(ACHIEVEMENTS, ProfileCache::TagAchievement().IsNew(topInfo_->TagInfo.TagDisplayLatestTime));
  }

  // A link can lead to the titles, which lie behind the tags.
  void MoveToContent(game::Content::Name destination) {
    if (destination == game::Content::TITLE_EDIT) {
      tabs_->Update(TAGS);
      // If the push succeeds, no page is opened beneath the titles here. If it fails, the tags,
      // which are now the selected tab, open as usual.
      if (Push(destination)) return;
    }
    SelectTab(static_cast<Page>(tabs_->SelectedIndex));
  }

  // The pages are hidden first, so that one at most is shown. Choosing the tags counts as having
  // seen them and clears the badge in the shared model.
  void SelectTab(Page page) {
    HidePages();
    if (page == TAGS) topInfo_->TagInfo.Badge = 0;
    if (!At(page)) pages_[page] = Make(page);
    At(page)->AppearAndEnter(true, game::Content::UNKNOWN, {});
  }

  ScreenPtr Make(Page page) {
    // The room that a page leaves free for the tabs, unscaled: a TabView::PSD_HEIGHT of 100 would
    // give 120.
    constexpr float top = TabView::PSD_HEIGHT + TAB_MARGIN;
    const ScreenPtr made = page == CARDS  ? Screens::Make(Container(), ProfileCardsPage{topInfo_, top})
                           : page == TAGS ? Screens::Make(Container(), ProfileTagsPage{topInfo_, top})
                                          : Screens::Make(Container(), ProfileAchievementsPage{topInfo_, top});
    made->BePageOf(*this);
    return made;
  }

  void HidePages() {
    for (const ScreenPtr& page : pages_) {
      // Pages that are already hidden are skipped, so each Disappear answers one appearance.
      if (page && page->IsAppeared()) page->Disappear(false);
    }
  }

  const ScreenPtr& At(Page page) const { return pages_[page]; }

  // Shared with the pages, which are handed the same object and not a copy.
  std::shared_ptr<MutableTopInfoModel> topInfo_;
  std::shared_ptr<TabView> tabs_;
  std::array<ScreenPtr, PAGES> pages_;
};

}  // namespace

void RegisterProfileScreens() {
  RegisterPlayerInfo();
  RegisterTagDetail();
  RegisterTagList();
  RegisterAchievements();
  // Registered under its content name, by which MoveToContent pushes it.
  Screens::Register(Content::TITLE_EDIT, MakeTitleEditor);
  Screens::Register<ProfileTopScreen>(Screens::Maker<ProfileTopViewController, ProfileTopScreen>);
}

}  // namespace game
