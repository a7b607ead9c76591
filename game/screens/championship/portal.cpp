// The portal, which the home opens. It asks once a day, and keeps the answer while the player looks at what it leads
// to.
#include "engine/base/number_text.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/badges.h"
#include "game/definitions/app/screens/modes.h"
#include "game/models/decks/mode_rules.h"
#include "game/screens/championship/championship.h"
#include "game/screens/championship/portal_view.h"
#include "game/screens/championship/seasons.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/static_data.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Only these exact names match; another season still opens, with the UNKNOWN icon.
NavigationBarTitleIcon IconOf(std::string_view seasonName) {
  using enum NavigationBarTitleIcon;
  return seasonName == "1st"   ? SKARVEL_PORTAL_1ST
         : seasonName == "2nd" ? SKARVEL_PORTAL_2ND
         : seasonName == "3rd" ? SKARVEL_PORTAL_3RD
                               : UNKNOWN;
}

// Keeps `portal_` and `scroll_` across rebuilds, while header and list are made anew. Enter
// settles the data, AddViews lays out the views from it, and a tapped banner comes back to Follow
// as an index into the banners of `portal_`.
class SkarvelPortalTopViewController : public RebuiltViewController {
 public:
  explicit SkarvelPortalTopViewController(DisplayObjectContainer& container)
      : RebuiltViewController(
            container, game::Content::SKARVEL_PORTAL,
            NumberText(SkarvelSetting::SeasonYear()) + " " + SkarvelSetting::SeasonName() + "シーズン",
            {.PreferredNavigationBarStyle = NavigationBarStyle::RED,
             .PreferredNavigationBarTitleIcon = IconOf(SkarvelSetting::SeasonName())}) {}

 private:
  bool IsOfItsDay() const override { return true; }

  Task<> Enter() override {
    // Comes first, since the header and the list take their clips from SKARVEL.
    co_await LoadSwfBundles(LinkageSWF::SKARVEL, LinkageSWF::BATTLE_COMMON);
    if (!portal_ || !DateTimeUtils::IsSameLocalDate(asked_, APIClock::Now())) {
      asked_ = APIClock::Now();
      portal_.emplace(co_await Endpoints::SkarvelBannerAPI().SendAsync<ReadNow<SkarvelPortalModel>>());
    }
    // Read again, because the request may have taken a while and the term has to fit the present
    // moment.
    const double now = APIClock::Now();
    // GetNow gives null when no term covers this moment. Then no views are added, and closing the
    // alert leaves the screen.
    if (const BattleScheduleModel* term = portal_->SkarvelSeason.ScheduleList.GetNow(now))
      co_return AddViews(*term, now);
    Alert::Create(std::nullopt, "スケジュールが存在しません。", WhileAlive([this](auto&&...) { Pop(); }), "閉じる");
  }

  void AddViews(const BattleScheduleModel& term, double now) {
    // Clears what an earlier build has left, and stores its scroll position for the SetScrollY at
    // the end.
    RemoveViews();
    const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
    header_ = std::make_shared<SkarvelPortalHeaderView>(
        portal_->SkarvelSeason, term, now, [] { MainSceneHelper::NavigateByLink("skarvel"); },
        [this] { Push(MakeSkarvelRanking(Container(), portal_->SkarvelSeason.BaseInfo.SeasonId)); });
    // The scale has to be set before BaseHeight is asked, as that multiplies by scaleY. The list
    // gets the rest of the rectangle: with a height of 1000 and a header of 400 it takes 600.
    header_->scaleX = header_->scaleY = rect.width / LayoutUtils::PSD_W;
    header_->x = rect.x;
    header_->y = rect.y;
    const Rectangle below{rect.x, rect.y + header_->BaseHeight(), rect.width, rect.height - header_->BaseHeight()};
    const SkarvelPortalActions actions{
        .card = [](const MetaCard& leader) { Flows::Start(OtherCardDetailFlow{leader}); },
        .banner = [this](int index) { Follow(index); }};
    list_ = View().AddChild(std::make_shared<SkarvelPortalScrollView>(*portal_, below, actions));
    // Added after the list, so that what hangs down from the header is drawn over the list's top.
    View().AddChild(header_);
    if (scroll_) list_->SetScrollY(*scroll_);
  }

  void RemoveViews() override {
    if (list_) scroll_ = list_->ScrollY();
    EndView(list_);
    EndView(header_);
  }

  void Follow(int index) {
    const SkarvelPortalBannerModel& banner = portal_->Banners.at(static_cast<std::size_t>(index));
    // Marked as read before leading on, because Read still uses `list_` and `portal_`.
    if (IsNew(banner)) Read(index);
    // The screen may be gone once it has led on.
    const std::string link = banner.Link, summary = "skarvel/summary/";
    // Fixed names and web addresses are tried first, and NavigateByLink gets what is left.
    // "skarvel/summary/X" loses its first 16 characters and gives the season id "X". An empty link
    // leads nowhere, but its banner has been read all the same.
    if (link == "classmatchinfo")
      PresentModalWebViewController(*this, {.url = StaticData::Instance().ClassMatchURL});
    else if (link.starts_with("http://") || link.starts_with("https://"))
      PresentModalWebViewController(*this, {.url = link});
    else if (link == "skillbadge")
      Push(game::Content::SKILL_BADGE_LIST);
    else if (link.starts_with(summary))
      PushSummary(SkarvelSeasonIdModel{link.substr(summary.size())});
    else if (!link.empty())
      MainSceneHelper::NavigateByLink(link);
  }

  void PushSummary(const SkarvelSeasonIdModel& season) {
    Push(MakeSkarvelSummary(Container(), season.Id, season.SeasonLongName()));
  }

  static bool IsNew(const SkarvelPortalBannerModel& banner) {
    return SkarvelCache::Banner(banner.Id).IsNew(banner.FromTime);
  }

  // With its last new banner the whole portal is read.
  void Read(int index) {
    const double now = APIClock::Now();
    SkarvelCache::Banner(portal_->Banners[static_cast<std::size_t>(index)].Id).Save(now);
    list_->UpdateNewIcon(index, false);
    // Asked after the save above, so that the banner just read no longer counts as new. Of three
    // banners with two read, reading the third also stores the time for the portal.
    if (std::ranges::none_of(portal_->Banners, IsNew)) SkarvelCache::Portal().Save(now);
  }

  std::optional<ReadNow<SkarvelPortalModel>> portal_;
  // Goes with `portal_`: Enter asks again once this moment lies on another local day.
  double asked_ = 0;
  std::optional<float> scroll_;
  std::shared_ptr<SkarvelPortalHeaderView> header_;
  std::shared_ptr<SkarvelPortalScrollView> list_;
};

}  // namespace

void RegisterChampionshipPortal() {
  Screens::Register(Content::SKARVEL_PORTAL, Screens::Maker<SkarvelPortalTopViewController>);
}

}  // namespace game
