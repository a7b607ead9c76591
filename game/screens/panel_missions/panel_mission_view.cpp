/*
 * Draws a board that it only points at, so whoever changes the model has to call Refresh to bring
 * the tabs, banner and panels up to date. Show builds the tab strip and the table once and then
 * goes through the same Refresh. Taps are passed out through the callbacks, and the view itself
 * changes nothing in the model. The scrolling, stamping and reward tasks are for the caller to
 * await one after another, while the model still marks the reached missions as unpaid.
 */
#include "game/screens/panel_missions/panel_mission_view.h"

#include <cmath>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/tween.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/thumbnails/profile_cells.h"
#include "game/ui/widgets/canvas/canvas_tabs.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"

namespace game {
namespace {

constexpr Vector2 PANEL_SIZE{322, 350};
constexpr int COLUMNS = 3;
constexpr float SHEET_WIDTH = 1024;

void Write(const SceneObject& root, std::string_view path, std::string text) {
  NodeAt(root, path).GetComponent<CanvasText>()->text = std::move(text);
}

// A mission of the tab, or what the whole tab brings.
struct PanelView : Component, ITableViewContent {
  using RewardCallback = std::function<void(const ImmutableRewardModel&)>;

  SceneObject& ContentSceneObject() const override { return Object(); }
  void Destroy() override { Tap(nullptr); }

  void Display(const PanelMissionGoal& goal, int design, RewardCallback rewardTapped) {
    const bool isComplete = goal.Status == ClearStatus::COMPLETE;
    const auto& designs = *Plate().GetComponent<UIContainer>();
    NodeAt(Plate(), "Face").GetComponent<CanvasImage>()->color = designs.colors.at(static_cast<std::size_t>(design));
    auto& reward = NodeAt<QuestRewardThumbnail>(Plate(), "Reward");
    reward.DisplayAmount = true;
    // The goal is copied into the action, as the board it came from can be replaced while the cell
    // lives on.
    reward.Initialize([goal, rewardTapped = std::move(rewardTapped)](const auto&) { rewardTapped(*goal.Reward); });
    reward.UpdateView(goal.Reward ? &*goal.Reward : nullptr, isComplete);
    Write(Plate(), "Desc", goal.Description);
    Write(Plate(), "ClearCount", NumberText(goal.ClearCount) + " / " + NumberText(goal.MaxClearCount));
    const float progress = goal.Progress();
    SceneObject& fill = NodeAt(Plate(), "Counter/Gauge/Fill");
    fill.SetActive(progress > 0);
    fill.transform.SetLocalScale({progress, 1, 1});
    // The last colour of the list is for a full gauge and the one before it for a gauge under way.
    // With six colours, index 5 is used from a progress of 1 on and index 4 below it.
    fill.GetComponent<CanvasImage>()->color =
        designs.colors.at(progress >= 1 ? designs.colors.size() - 1 : designs.colors.size() - 2);
    // Cells are reused, so a stamp from an earlier use is cleared here. A reached but unpaid
    // mission gets its stamp from Stamp() alone.
    NodeAt<CompleteStamp>(Plate(), "Achieve").Hide();
    NodeAt(Plate(), "Complete").SetActive(isComplete);
  }

  void Tap(std::function<void()> action) { Plate().GetComponent<Button>()->onClick = std::move(action); }
  Steps Stamp() const { return NodeAt<CompleteStamp>(Plate(), "Achieve").DoComplete(); }

 private:
  SceneObject& Plate() const { return NodeAt(Object(), "Plate"); }
};

}  // namespace

void PanelMissionView::Show(const PanelMissionModel& board, double now, Callbacks callbacks) {
  board_ = &board;
  callbacks_ = std::move(callbacks);
  Write(Object(), "Safe/Board/Term/Limit", ChromeParts::EndText(board.ToTime, "開催期間"));
  Write(Object(), "Safe/Board/Term/RemainingTime", ChromeParts::RestText(now, board.ToTime));
  NodeAt(Object(), "CompleteView").SetActive(false);
  AddTabs();
  AddTable();
  Refresh(true);
}

void PanelMissionView::AddTabs() {
  SceneObject& strip = NodeAt(Object(), "Safe/TabView");
  const int count = static_cast<int>(board_->Tabs().size());
  strip.SetActive(count > 1);
  // A single tab needs no strip, so the board takes its room. tabs_ stays empty then, which
  // ShowTabs checks for.
  if (count < 2) {
    constexpr float TAB_BAR = 179, NAVIGATION_BAR = 130;  // what the board leaves free
    return RectOf(NodeAt(Object(), "Safe/Board")).Fill(0, TAB_BAR, 0, NAVIGATION_BAR);
  }
  tabs_ = &strip.GetOrAddComponent<BadgedTabView>();
  tabs_->Initialize(board_->CurrentTabIndex(), count, [this](int tab) { callbacks_.tab(tab); });
}

void PanelMissionView::AddTable() {
  SceneObject& panel = NodeAt(Object(), "Templates/PanelView");
  panel.GetOrAddComponent<PanelView>();
  table_ = &NodeAt(Object(), "Safe/Board/SectionTableView").AddComponent<CanvasSectionTableView>();
  table_->Init(10, 20);
  table_->Columns = COLUMNS;
  // Centres the columns: (1024 - 3 * 322) / 2 leaves 29 on the left.
  table_->StartX = (SHEET_WIDTH - COLUMNS * PANEL_SIZE.x) / 2;
  table_->RegisterCell<PanelView>(panel);
  // The delegates ask the board for its current tab at each call, so a change of tab needs no new
  // table.
  table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(board_->CurrentTab().Missions.size()); };
  table_->DelegateCellSize = [](IndexPath) { return PANEL_SIZE; };
  table_->DelegateCell = [this](IndexPath path) {
    auto* cell = table_->ReuseCell<PanelView>(path);
    if (!cell) cell = table_->CreateCell<PanelView>(path);
    const TabData& tab = board_->CurrentTab();
    const MissionData& mission = tab.Missions.at(static_cast<std::size_t>(path.Index));
    cell->Display(mission, tab.DesignType, callbacks_.reward);
    const bool isComplete = mission.Status == ClearStatus::COMPLETE;
    // A completed mission is given an empty action, or a reused cell would keep the tap of the
    // mission it showed before.
    cell->Tap(isComplete ? std::function<void()>() : [this, mission] { callbacks_.mission(mission); });
    return cell;
  };
}

// A new tab starts at the top; after a payment or a reload the player keeps his place.
void PanelMissionView::Refresh(bool scrollsToTop) {
  ShowTabs();
  ShowBanner();
  table_->UpdateVisibleCells();
  if (scrollsToTop) table_->ScrollToTop();
  const TabData& tab = board_->CurrentTab();
  NodeAt<PanelView>(Object(), "Safe/Board/CompletePanel")
      .Display(tab.CompleteMission, tab.DesignType, callbacks_.reward);
}

void PanelMissionView::ShowTabs() const {
  if (!tabs_) return;
  std::vector<int> badges;
  std::vector<bool> areNew;
  for (const TabData& tab : board_->Tabs()) {
    badges.push_back(tab.Badge);
    areNew.push_back(tab.IsNew);
  }
  tabs_->UpdateBadge(badges);
  tabs_->UpdateNew(areNew);
}

// It scrolls with the panels.
void PanelMissionView::ShowBanner() {
  const TabData& tab = board_->CurrentTab();
  // The old banner goes first, whatever the new tab has; otherwise banners would pile up with each
  // refresh.
  if (banner_) table_->RemoveItemFromTop(*banner_);
  banner_ = nullptr;
  if (tab.BannerUrl.empty()) return;
  banner_ = &table_->AddItem(NodeAt(Object(), "Templates/Banner"));
  table_->AddItemToTop(*banner_, 10, 10);
  const SceneObject& banner = banner_->Object();
  NodeAt(banner, "Picture").GetComponent<MaterialImage>()->Load(tab.BannerUrl);
  if (!tab.NewsUrl.empty())
    banner.GetComponent<Button>()->onClick = [this, url = tab.NewsUrl] { callbacks_.banner(url); };
}

float PanelMissionView::ViewportHeight() const {
  return table_->ScrollView().viewport->Size().y;
}

float PanelMissionView::ContentHeight() const {
  return table_->ContentView().Size().y;
}

// The pair holds the target, as a normalized position, and the duration. The tween runs linearly
// because the curve is applied in move; easing both would bend it twice. From 1 to 0.4, half of
// the time gives 0.7. The table is checked at each step, since it can be destroyed on the way.
Task<> PanelMissionView::ScrollTo(std::pair<float, float> position) {
  const float from = table_->ScrollView().NormalizedPosition().y;
  const auto move = [table = table_, from, to = position.first](float share) {
    if (table) table->ScrollView().SetNormalizedPosition({0, EaseType::easeInOutQuart(from, to, share)});
  };
  const Steps moving = Tween::Create(0, 1, position.second, 0, Easing::linear)->OnUpdate(move)->ToRoutine();
  return moving;
}

// Stamps only panels that have a visible cell, so the caller scrolls to them first, and only while
// the board still says ACHIEVE, so it has to run before the missions are cleared. The stamps are
// awaited together, not one by one.
Task<> PanelMissionView::StampAchieved() {
  std::vector<std::shared_ptr<TaskState>> stamps;
  for (const PanelView* panel : table_->VisibleCells<PanelView>()) {
    const auto index = static_cast<std::size_t>(panel->IndexPath.Index);
    if (board_->CurrentTab().Missions.at(index).Status != ClearStatus::ACHIEVE) continue;
    Task<> stamp = panel->Stamp();
    stamps.push_back(stamp.Operation());
  }
  return WhenAll(std::move(stamps));
}

Task<> PanelMissionView::ShowCompleteReward() {
  SceneObject& view = NodeAt(Object(), "CompleteView");
  SceneObject& content = NodeAt(view, "Content");
  auto& reward = NodeAt<QuestRewardThumbnail>(content, "Reward");
  reward.DisplayAmount = true;
  const PanelMissionGoal& goal = board_->CurrentTab().CompleteMission;
  reward.UpdateView(goal.Reward ? &*goal.Reward : nullptr, false);
  const auto grow = [place = ObjectRef(&content)](float scale) {
    if (place) place->transform.SetLocalScale({scale, scale, 1});
  };
  // Shrunk before it becomes active, so that it is not seen at full size for a moment.
  grow(0);
  const ObjectRef shown = &view;
  view.SetActive(true);
  const Steps steps = Tween::Create(0, 1, 0.6f, 0, Easing::easeInOutExpo)->OnUpdate(grow)->ToRoutine();
  co_await steps;
  const CompletionSource<> tapped;
  shown->GetComponent<Button>()->onClick = [tapped] { tapped.SetResult(); };
  co_await tapped.GetTask();
  if (shown) shown->SetActive(false);
}

// Pause and focus can both report the same return, so resumed may be called twice for it. Before
// Show it is still empty.
void PanelMissionView::TellReturn(bool isBack) const {
  if (isBack && callbacks_.resumed) callbacks_.resumed();
}

}  // namespace game
