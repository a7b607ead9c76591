// The menu of the online modes.

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/badges.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/screens/selection/selection.h"
#include "game/screens/selection/versus_menus.h"
#include "game/screens/selection/vs_player_buttons.h"
#include "game/screens/selection/vs_top_base.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/paying.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/static_data.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/mode_screens.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Recasts the campaigns as banners so that the model can treat them alike; a campaign without a
// message gets an empty description.
std::vector<BannerModel> MissionCampaigns() {
  std::vector<BannerModel> campaigns;
  for (const CampaignMessageModel& campaign : StaticData::Instance().PvPBattleMissionCampaigns) {
    campaigns.push_back(
        {.Description = campaign.Message.value_or(""), .FromTime = campaign.FromTime, .ToTime = campaign.ToTime});
  }
  return campaigns;
}

// The mode that a link to this content leads into; UNKNOWN for others.
BattleCategory ModeOf(Content::Name content) {
  // Several contents can share a mode: the entry term and the battle term of a custom battle both
  // give CUSTOM_BATTLE. The finer target is not lost, as MoveToContent hands the content on to
  // Open beside the mode.
  switch (content) {
    case Content::BATTLE_CATEGORY_COLOSSEUM:
      return BattleCategory::COLOSSEUM;
    case Content::BATTLE_CATEGORY_CUP:
      return BattleCategory::CUP;
    case Content::BATTLE_CATEGORY_SKARVEL:
      return BattleCategory::SKARVEL;
    case Content::PRACTICE_BATTLE_TOP:
      return BattleCategory::PRACTICE;
    case Content::CLASS_MATCH_TOP:
      return BattleCategory::CLASS_MATCH;
    case Content::ROYAL_BATTLE:
    case Content::ROYAL_BATTLE_SKILL_BADGE_LIST:
      return BattleCategory::ROYAL_BATTLE;
    case Content::VIEWING_TOP:
      return BattleCategory::VIEWING;
    case Content::CUSTOM_BATTLE_TOP:
    case Content::CUSTOM_BATTLE_ENTRY_TERM:
    case Content::CUSTOM_BATTLE_BATTLE_TERM:
      return BattleCategory::CUSTOM_BATTLE;
    default:
      return BattleCategory::UNKNOWN;
  }
}

// Loads the state of the online modes, shows the menu or the maintenance notice, and opens the
// mode that is asked for. Taps, links, banners and the navigation bar item all meet in
// MoveToContent, which settles the mode and its warnings before Open pushes the screen. The model
// in vsPlayer_ must be loaded before any of this, which ShowCategories sees to.
class VsPlayerTopViewController : public AbstractVsTopViewController {
 public:
  VsPlayerTopViewController(DisplayObjectContainer& container, const VsPlayerTopScreen& screen)
      : AbstractVsTopViewController(container, Content::VS_PLAYER_TOP, "逆転バトル", NavigationBarStyle::RED,
                                    NavigationBarTitleIcon::VS_PLAYER, screen.topInfo) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    AudioUtils::PlayBGM(HomeBGM::Current());
  }

  // The shared views go first, then what this menu added by itself: the maintenance notice and the
  // item in the navigation bar.
  void Disappear(bool animated) override {
    AbstractVsTopViewController::Disappear(animated);
    EndView(maintenanceView_);
    GetNavigationBar()->SetRightItems();
  }

 private:
  // The wrapper covers the whole load, so an API error in either request ends in OnAPIError.
  Task<> Enter() override { return LeavingOnAPIError(ShowCategories()); }

  Task<> ShowCategories() {
    const InputLock lock;
    // The bundles must be there before AddViews, which creates the header clip from VS_TOP and the
    // balloons from BATTLE_COMMON.
    co_await LoadSwfBundles(LinkageSWF::VS_TOP, LinkageSWF::BATTLE_COMMON);
    const PvPBattleStatusModel status = co_await VsPlayerTopRepository::GetPvpBattleStatus();
    co_await RetrieveVsData();

    // The menu is built in maintenance too; the notice is added after it.
    AddViews(vsPlayer_, "VsPlayerTopViewHeader");
    SetNavigationBarRightItems(status.IsOK);
    if (status.IsOK) {
      // A link that led here is followed at once. When neither the destination nor the battle ids
      // name a mode, MoveToContent does nothing and the menu stays.
      MoveToContent(DestinationContent, NavigationOptions(CurrentNavigationOptions));
    } else {
      maintenanceView_ = View().AddChild(std::make_shared<MaintenanceView>(status.Title, status.Message, 800));
      maintenanceView_->SetContentRect(LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR, true);
    }
  }

  Task<> RetrieveVsData() {
    // An expired model has to leave the cache first, or the retrieval below could give the same
    // one back. On the first visit there is no model to judge.
    if (vsPlayer_ && vsPlayer_->IsExpired(APIClock::Now())) VsPlayerAPICache().Clear();
    vsPlayer_ = co_await VsPlayerAPICache().RetrieveAsync<ReadNow<VsPlayerModel>>();
    // Campaigns and visit times are not part of the answer and are filled in after each retrieval.
    // They must be in place before AddViews, which updates the model and builds the buttons from
    // it.
    vsPlayer_->SetMissionCampaigns(MissionCampaigns());
    vsPlayer_->Meta(BattleCategory::SKARVEL).LastVisitTime = SkarvelCache::Top().Time();
    vsPlayer_->Meta(BattleCategory::VIEWING).LastVisitTime = ViewingCache::Top().Time();
  }

  void SetNavigationBarRightItems(bool canPlay) {
    const auto& skarvel = vsPlayer_->Meta<SkarvelMetaModel>(BattleCategory::SKARVEL);
    // The callback captures this, hence WhileAlive: the bar is not owned by this controller.
    GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemSkarvel>(
        canPlay, skarvel.RoundExists(), skarvel.SkarvelTermName(),
        WhileAlive([this] { MoveToContent(Content::BATTLE_CATEGORY_SKARVEL, {}); }))});
  }

  std::shared_ptr<TopButton> CreateButton(const std::shared_ptr<MovieClip>& header, const BattleCategoryMetaModel& meta,
                                          std::function<void()> selected) override {
    return CreateVsPlayerButton(header, *vsPlayer_, meta.Category, std::move(selected));
  }
  float LayoutButtons(const Buttons& buttons) override { return LayoutVsPlayerButtons(buttons); }

  // --- Opening a mode

  void SelectCategory(BattleCategory category) override {
    // Only a tap on a button gets here. Links and banners call MoveToContent directly and leave
    // the check mark as it is.
    ProgressCheckMarkTutorialStatus(category);
    MoveToContent(BattleDefinition::GetContent(category), {});
  }

  void MoveToContent(game::Content::Name content, const NavigationOptions& options) override {
    // A battle id outweighs the content: a link to the cups whose BattleId belongs to a colosseum
    // opens the colosseums. BattleIds are tried only if BattleId finds nothing.
    BattleCategory linked = vsPlayer_->GetCategoryByBattleId(options.BattleId, APIClock::Now());
    if (linked == BattleCategory::UNKNOWN)
      linked = vsPlayer_->GetCategoryByBattleIds(options.BattleIds, APIClock::Now());
    if (linked != BattleCategory::UNKNOWN) content = BattleDefinition::GetContent(linked);

    const BattleCategory mode = ModeOf(content);
    if (mode == BattleCategory::UNKNOWN) return;
    // Royal battle has its own checks for maintenance and lock, so it takes neither the
    // recommendation alert nor Open.
    if (mode == BattleCategory::ROYAL_BATTLE) return PushRoyalBattleViewController(options);
    // Practice and viewing open without a recommendation alert.
    if (mode == BattleCategory::PRACTICE || mode == BattleCategory::VIEWING) return Open(mode, content, options);
    // Mode, content and options are copied into the callback, which may run long after this call
    // if the player has to answer an alert first.
    ShowRecommendAlert(vsPlayer_->Meta(mode).RecommendEntryRule.RecommendAlert,
                       [this, mode, content, options] { Open(mode, content, options); });
  }

  // Expects a mode that MoveToContent has let through, so the last branch is left with class match
  // and viewing, which are pushed by their content alone.
  void Open(BattleCategory mode, game::Content::Name content, const NavigationOptions& options) {
    if (mode == BattleCategory::SKARVEL) {
      Run(LeavingOnAPIError(RetrieveSkarvelInfo(options)), OnFailure::STAY);
    } else if (mode == BattleCategory::CUSTOM_BATTLE) {
      const CustomBattleTopScreen screen{vsPlayer_->GetCustomBattleBanners(APIClock::Now())};
      // The content goes along as the destination, so a link to the entry term is not reduced to
      // the top screen.
      Push(Screens::Make(Container(), screen), content, options);
    } else if (mode == BattleCategory::PRACTICE) {
      Push(MakePracticeBattleTop(Container(), vsPlayer_), Content::UNKNOWN, options);
    } else if (mode == BattleCategory::COLOSSEUM || mode == BattleCategory::CUP) {
      Push(MakeVsPlayerBattleCategory(Container(), vsPlayer_->GetCategoryInfoAt(mode)), Content::UNKNOWN, options);
    } else {
      Push(content, Content::UNKNOWN, options);
    }
  }

  void PushRoyalBattleViewController(const NavigationOptions& options) {
    const auto& meta = vsPlayer_->Meta<RoyalBattleMetaModel>(BattleCategory::ROYAL_BATTLE);
    // Maintenance outranks the lock: with a status message and the flag LOCKED, only the
    // maintenance alert appears.
    if (!meta.StatusMessage.empty())
      Alert::Create("メンテナンス中", meta.StatusMessage);
    else if (meta.Flag == BattleFlag::LOCKED)
      Alert::Create(std::nullopt, meta.UnlockAlert);
    else
      Push(Content::ROYAL_BATTLE, DestinationContent, options);
  }

  // Options are taken by value because the coroutine outlives the call: the navigation bar item
  // passes a temporary that is gone once MoveToContent returns.
  Task<> RetrieveSkarvelInfo(NavigationOptions options) {
    // Keeps input locked until the term screen has been pushed, so a second tap cannot start
    // another request.
    const InputLock lock;
    const SkarvelInfoModel info = co_await AskForNews<ReadNow<SkarvelInfoModel>>(Endpoints::SkarvelInfoAPI());
    // The season is worked out for the time of the answer, not of the tap.
    const SkarvelTermScreen screen{info.GetSeasonContext(APIClock::Now()), info.Result};
    Push(Screens::Make(Container(), screen), Content::UNKNOWN, options);
  }

  // The one direction that changes menus; OnSwipe calls the maker below only for this gesture.
  GestureType GetUsableGestureType() const override { return GestureType::SWIPE_TO_RIGHT; }
  ScreenPtr CreateNextSwipeViewController() override { return Screens::Make(Container(), VsCpuTopScreen{topInfo_}); }

  // The same object that AddViews stores as model_, kept here under its full type for what only
  // the versus menu has.
  std::shared_ptr<VsPlayerModel> vsPlayer_;
  // Set only when the status is not OK.
  std::shared_ptr<MaintenanceView> maintenanceView_;
};

}  // namespace

// Has to run before anything asks Screens for one of these; the controller class is not visible
// outside this namespace.
void RegisterVersusMenus() {
  Screens::Register<VsPlayerTopScreen>(Screens::Maker<VsPlayerTopViewController, VsPlayerTopScreen>);
  Screens::Register<AllMissionRankingScreen>(MakeAllMissionRanking);
}

}  // namespace game
