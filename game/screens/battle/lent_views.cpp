/*
 * Lends the battle's start and result screens views that belong to the menus. StartViewFrame and
 * ResultScreenActions fill tables of functions, through which those screens create, update and
 * destroy such views without knowing their types. What has to be waited for is returned as a
 * routine: it ends when the notice, card or ending has been closed. The plates and the report page
 * are lent by functions of their own.
 */
#include "game/screens/battle/lent_views.h"

#include "engine/base/number_text.h"
#include "engine/display/stage.h"
#include "game/base/view/layout_utils.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/app/screens/web.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/cards/meta_card.h"
#include "game/definitions/rewards/rank_up.h"
#include "game/screens/battle/states.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/reward_plate.h"
#include "game/ui/chrome/slide_banners.h"
#include "game/ui/chrome/tag_label.h"
#include "game/ui/chrome/waiting_views.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/menus/details.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/thumbnails/character_display.h"
#include "game/ui/thumbnails/item_tooltip.h"
#include "game/ui/widgets/motion/floating.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using Part = std::shared_ptr<DisplayObject>;

Part CreateNavigationBar(const std::string& title) {
  // Icon, subtitle and style follow the category of the current battle, so BattleContext must be
  // set up before the bar is made. The title alone comes from the caller.
  const BattleCategory category = BattleContext::Instance().BattleEnvironment.Category;
  const auto bar = std::make_shared<NavigationBar>(NavigationBarKind::PLAIN, [] {});
  bar->SetTitle(title);
  bar->SetTitleIcon(BattleDefinition::GetNavigationBarTitleIcon(category));
  bar->SetHiddenBackButton(true);
  bar->SetSubTitle(std::string(BattleDefinition::GetName(category, true)));
  bar->SetStyle(BattleDefinition::GetNavigationBarStyle(category));
  return bar;
}

void DestroyAppDisplayObjectContainer(Part& part) {
  // The screens hold their parts as plain display objects. An empty part, or one of another type,
  // is left as it is, and the caller's pointer is not reset.
  if (auto* view = dynamic_cast<AppDisplayObjectContainer*>(part.get())) view->Destroy();
}

// --- while a battle loads

Part CreateLoadingBar(DisplayObjectContainer& container, std::function<void()> completed) {
  const auto bar = std::make_shared<DownloadBarView>(std::move(completed));
  bar->ShowAt(container);
  return bar;
}

// Container and callback are taken by value, since the routine outlives the call while the tips
// load. created is told last, when the view is already showing.
Steps CreateTipsView(std::shared_ptr<DisplayObjectContainer> container, std::function<void(Part)> created) {
  const auto load = AssetBundleUtils::LoadTips();
  co_yield load;
  const auto text = load->GetAsset<std::string>();
  const auto tips = std::make_shared<HintPalletView>(HintType::ALL);
  // Without the asset the view still appears, with an empty text.
  tips->ShowAt(text ? *text : "", *container);
  created(tips);
}

// --- on a result screen

Steps ReachMaxRank(int maxRank) {
  // The particles' camera stays off for as long as the notice is open and comes back when it has
  // been closed.
  co_yield OverlayParticlesCamera::Enabled(false);
  const Task<> reading = Tell("最大ランク到達!", "現在の最大ランクは" + NumberText(maxRank) + "です。");
  co_yield reading.Operation();
  co_yield OverlayParticlesCamera::Enabled(true);
}

// A new card stands between two layers of particles, for which the battle has no cameras of its own.
struct FirstGetDisplay {
  static constexpr int FRONT_LAYER = 10, BACK_LAYER = 11;

  FirstGetDisplay(const Reward& card, std::function<void()> closed) {
    using namespace CameraHelper;
    // The rising numbers stack the cameras from back to front: the floor, particle layer 11, the
    // stage that holds the card's view, and particle layer 10 over it.
    Stage& floor = StageOf(AddStageCamera("2D Camera Back", 50, cameras.Get()));
    AddLayerCamera("3D Camera Back", 51, BACK_LAYER, cameras.Get());
    Stage& front = StageOf(AddStageCamera("2D Camera Front", 52, cameras.Get()));
    AddLayerCamera("3D Camera Front", 53, FRONT_LAYER, cameras.Get());
    view = front.AddChild(std::make_shared<CharacterRarityView>(floor, card.AssetId, card.RarityType, FRONT_LAYER,
                                                                BACK_LAYER, std::move(closed)));
  }
  ~FirstGetDisplay() {
    // The view stands on the stage of one of these cameras, so it is ended before they go. They
    // hang under the scene's root and may already have gone with it, hence the check.
    EndView(view);
    if (cameras) cameras->Destroy();
  }

  // Initialized before the constructor's body runs, which needs it as the parent of its four
  // cameras.
  ObjectRef cameras = &SceneObject::Create("FirstGetDisplay", CurrentScene().Root.Get());
  std::shared_ptr<CharacterRarityView> view;
};

Steps ShowFirstGetRarityDisplay(Reward card) {
  const CompletionSource<> closed;
  // Lives in the routine's frame: view and cameras stay until the card is closed and go when the
  // routine ends. The source is captured by copy, and both copies complete the same task.
  const FirstGetDisplay display(card, [closed] { closed.SetResult(); });
  co_yield closed.GetTask().Operation();
}

// No coroutine: the flow starts at the call, and what is returned just waits for its end. A done
// already set in the flow is replaced.
Steps ShowEventEnding(EventEndingFlow flow) {
  const CompletionSource<> closed;
  flow.done = [closed] { closed.SetResult(); };
  // Has to be set before the flow starts, so that what it presents finds the battle's overlay
  // stage to stand on.
  CameraHelper::SetFallbackModalLayer(Overlay2DCamera::Stage().get());
  Flows::Start(flow);
  return closed.GetTask().Operation();
}

// Kept in the stage's state, so that a plate still showing is ended along with that state.
struct EvItemNamePlate {
  std::shared_ptr<EvolutionItemTooltip> view;
  ~EvItemNamePlate() { EndView(view); }
};

void ShowEvItemNamePlate(const std::string& itemId, const Rectangle& slot) {
  std::shared_ptr<EvolutionItemTooltip>& plate = StageState<EvItemNamePlate>().view;
  // There is one plate at a time: the former is ended before its place in the state is taken by
  // the new one.
  EndView(plate);
  plate = Overlay2DCamera::AddToDisplayList(std::make_shared<EvolutionItemTooltip>(true), true, Layer::OVERLAY);
  // Taps go through the plate to what lies under it.
  plate->mouseEnabled = plate->mouseChildrenEnabled = false;
  // Centred on the slot: with x 100 and width 60 the plate is given 130.
  plate->Update(itemId, slot.x + slot.width / 2, slot.y + 3);
}

// A campaign's banner, which leads to its page, above what it gives for the battle.
struct LetsKestrovaBattleRewardView : AppDisplayObjectContainer {
  explicit LetsKestrovaBattleRewardView(const CampaignRecord& campaign) : AppDisplayObjectContainer(nullptr) {
    // The banner's size places both parts: it is drawn from 70 in the frame, and the reward's
    // plate begins right below it at 70 + 210 = 280.
    constexpr Vector2 BANNER{923, 210};
    const auto frame = ChromeParts::Place(
        *Asset(), LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_CAMPAIGN, "CampainBanner"), -BANNER.x / 2, -300);
    const auto open = [](const BannerModel& banner) {
      // A campaign without a page still shows its banner, but a tap on it does nothing.
      if (!banner.Link.empty())
        PresentModalWebViewController(*Overlay2DCamera::Stage(),
                                      WebViewScreen{.content = Content::WEBVIEW, .url = banner.Link});
    };
    const auto banner = AddDestroyableItem(std::make_shared<DurationBannerView>(BANNER, false, open));
    banner->Update({.BannerUrl = campaign.BannerUrl, .Link = campaign.CampaignBannerUrl}, {});
    ChromeParts::Place(*frame, banner, 0, 70);
    const auto plate = AddDestroyableItem(std::make_shared<RewardPlateView>());
    ChromeParts::Place(*frame, plate, 0, 70 + BANNER.y)->Update({campaign.Reward, CurrentRewardReader()});
    Scale(*Asset(), LayoutUtils::CONTENT_SCALE());
  }
};

// The same plate, for what an event gives.
struct EventRewardView : AppDisplayObjectContainer {
  explicit EventRewardView(const ImmutableRewardModel& reward) : AppDisplayObjectContainer(nullptr) {
    const auto plate = AddDestroyableItem(std::make_shared<RewardPlateView>());
    // Moved back by half its size, so that the plate's middle lies on the view's origin, wherever
    // the result screen puts that.
    ChromeParts::Place(*Asset(), plate, -RewardPlateView::WIDTH / 2, -RewardPlateView::HEIGHT / 2)->Update(reward);
    Scale(*Asset(), LayoutUtils::CONTENT_SCALE());
    mouseEnabled = mouseChildrenEnabled = false;  // a tap on it turns the page
  }
};

}  // namespace

BattleStartView::Frame StartViewFrame() {
  return {.createNavigationBar = CreateNavigationBar,
          .createLoadingBar = CreateLoadingBar,
          .setProgress = [](Part& bar, float progress) { static_cast<IProgressView&>(*bar).SetProgress(progress); },
          .createTipsView = CreateTipsView,
          .destroy = DestroyAppDisplayObjectContainer};
}

std::shared_ptr<DisplayObject> CreateCampaignPlate(const CampaignRecord& campaign) {
  return std::make_shared<LetsKestrovaBattleRewardView>(campaign);
}

void PresentProblemReportWebView(const std::string& pvpBattleNo, std::function<void(bool wasSent)> closed) {
  const WebViewScreen page{.content = Content::WEBVIEW_PROBLEM_REPORT,
                           .url = StaticData::Instance().ProblemReportURL,
                           .closed = [closed](const WebViewResult& result) { closed(result.text == "yes"); },
                           .context = JsonNode::Object({{"pvp_battle_no", pvpBattleNo}})};
  PresentModalWebViewController(*Overlay2DCamera::Stage(), page);
}

// The entries capture nothing, so the table may be copied and kept for as long as the screen
// likes. Several adapt a menu view to the plain arguments the result screen has.
ResultActions ResultScreenActions() {
  ResultActions actions;
  actions.createNavigationBar = CreateNavigationBar;
  actions.destroy = DestroyAppDisplayObjectContainer;
  actions.reachMaxRank = ReachMaxRank;
  actions.showFirstGetRarityDisplay = ShowFirstGetRarityDisplay;
  actions.showCardDetail = [](const MetaCard& card) { Flows::Start(PossessionCardDetailFlow{card}); };
  actions.showEventPicture = [](const auto& picture, const auto& sound) {
    // Picture and movie share one flow: here the movie is left empty, below the picture and the
    // sound are.
    return ShowEventEnding({picture, sound, "", {}});
  };
  actions.showEventMovie = [](const std::string& movie) { return ShowEventEnding({"", "", movie, {}}); };
  actions.showEvItemNamePlate = ShowEvItemNamePlate;
  actions.createRewardPlate = [](const auto& reward) { return std::make_shared<EventRewardView>(reward); };
  actions.drawReward = [](SceneObject& place, const ImmutableRewardModel& reward) {
    // A place may be drawn more than once; its thumbnail is then reused instead of a second one
    // being added. The tags below do the same.
    auto& thumbnail = place.GetOrAddComponent<QuestRewardThumbnail>();
    thumbnail.DisplayAmount = true;
    thumbnail.UpdateView(&reward, false);
  };
  actions.drawTag = [](SceneObject& place, const TagModel& tag) {
    place.GetOrAddComponent<TagLabel>().UpdateTag(&tag, 15, 38);
  };
  actions.drawTagIcon = [](SceneObject& place, const TagModel& tag) {
    place.GetOrAddComponent<TagThumbnail>().UpdateTag(tag, true, true);
  };
  return actions;
}

}  // namespace game
