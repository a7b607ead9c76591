/*
 * Lays out the frame of a ranking screen and takes it down again. Subclasses supply the ranking
 * itself, and with tabs also the clip and the reaction to a selection. Adding a status bar or tabs
 * ends the earlier ones first, so each can be repeated when data is loaded again.
 */
#include "game/ui/menus/list_screens.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/quests.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/numbers/status_bars.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using namespace LayoutUtils;

// What is as wide as the sheet; its ground may reach further.
void Centre(DisplayObject& view, float scale, float y) {
  view.scaleX = view.scaleY = scale;
  // Half of the width left over goes to each side; a view wider than the stage gets a negative x
  // and overhangs equally.
  view.x = (STAGE_W - PSD_W * scale) / 2;
  view.y = y;
}

}  // namespace

AbstractRankingViewController::AbstractRankingViewController(DisplayObjectContainer& container, bool hasTabs)
    : AppViewController(container, game::Content::EVENT_RANKING, "ランキング",
                        {.PreferredNavigationBarShadowHidden = true, .ContentNavigationBarShadowRequired = hasTabs}),
      contentRect_(RECT_EXCLUDE_TAB_NAV_BAR),
      resizedScale_(contentRect_.width / PSD_W) {}

void AbstractRankingViewController::Disappear(bool animated) {
  AppViewController::Disappear(animated);
  // The views do not outlast an appearance, so the next one has to add them again.
  RemoveViews();
}

void AbstractRankingViewController::Destroy() {
  // Views go before the materials that they may show. After a Disappear this is a second removal,
  // so RemoveRankingView must cope with having nothing to remove.
  RemoveViews();
  AssetBundleUtils::UnloadAllCharaMaterials();
  AppViewController::Destroy();
}

void AbstractRankingViewController::RemoveViews() {
  RemoveRankingView();
  EndView(statusBar_);
}

std::shared_ptr<RankingStatusBarView> AbstractRankingViewController::CreateRankingStatusBar() const {
  return std::make_shared<RankingStatusBarView>();
}

void AbstractRankingViewController::AddStatusBar() {
  EndView(statusBar_);
  // Index 0 puts the bar behind the other children of the view.
  statusBar_ = View().AddChildAt(CreateRankingStatusBar(), 0);
  LayoutStatusBar();
}

void AbstractRankingViewController::LayoutStatusBar() {
  if (statusBar_) Centre(*statusBar_, SCALE_X, SAFE_AREA_TOP_HEIGHT + NAV_BAR_H - 10 * SCALE_X);
}

void AbstractRankingWithTabViewController::AddTabView(int totalTab) {
  EndView(tabs_);
  const auto clip = CreateRankingTabBase();
  clip->StopAll();
  tabs_ = View().AddChild(std::make_shared<TabView>(
      clip, 0, totalTab, WhileAlive([this](TabView& tabs, int index) { OnSelectTab(tabs, index); })));
  Centre(*tabs_, resizedScale_, contentRect_.y + 18 * resizedScale_);
}

void AbstractRankingWithTabViewController::LayoutStatusBar() {
  // Measured from the y that AddTabView has set, so the bar follows the tabs if their place
  // changes and this runs again.
  if (statusBar_ && tabs_) Centre(*statusBar_, resizedScale_, tabs_->y + 110 * resizedScale_);
}

void AbstractRankingWithTabViewController::RemoveViews() {
  EndView(tabs_);
  AbstractRankingViewController::RemoveViews();
}

}  // namespace game
