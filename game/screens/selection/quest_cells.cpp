#include "game/screens/selection/quest_cells.h"

#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "game/base/view/layout_utils.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/icons/badges.h"

namespace game {
namespace {

constexpr float CELL_WIDTH = 966, AREA_HEIGHT = 296, STAGE_HEIGHT = 211, STAGE_WITH_HINT_HEIGHT = 260;
constexpr float HEADER_HEIGHT = 328;

// What both kinds of cell are: a button with marks, whose parts lie below the node that moves when it is pressed.
class QuestCell : public Component, public ITableViewContent {
 public:
  SceneObject& ContentSceneObject() const override { return Object(); }
  void Destroy() override { Button().Setup(nullptr); }

 protected:
  UIButton& Button() const { return Part("Button").GetOrAddComponent<UIShiftDownButton>(); }
  SceneObject& Part(std::string_view path) const { return NodeAt(Object(), path); }
  SceneObject& Face(std::string_view path) const { return NodeAt(Part("Button/Base"), path); }

  void InitializeButton(const SelectIndex& selected) {
    Button().Initialize([this, selected](UIButton&) { selected(IndexPath.Index); });
    Face("NewBadge").GetOrAddComponent<FadeBadge>().DoFade("QuestNew");
  }

  void UpdateMarks(BattleFlag flag, bool notification) {
    Face("NewBadge").SetActive(flag == BattleFlag::NEW);
    Face("Clear").SetActive(flag == BattleFlag::CLEARED);
    Face("Notification").SetActive(notification);
  }

  static void Write(SceneObject& part, std::string text) { part.GetComponent<CanvasText>()->text = std::move(text); }

  // From the image's own list; the first for a frame that it lacks.
  template <class Frame>
  static void ShowFrame(SceneObject& image, Frame frame) {
    const auto& sprites = image.GetComponent<UIContainer>()->sprites;
    const auto index = static_cast<std::size_t>(frame);
    image.GetComponent<CanvasImage>()->sprite = sprites.at(index < sprites.size() ? index : 0);
  }
};

class BattleAreaQuestCell : public QuestCell {
 public:
  void Initialize(const SelectIndex& selected) { InitializeButton(selected); }

  void UpdateView(const QuestAreaModel& area) {
    UpdateBanner(area);
    UpdateMarks(area.Flag, area.NotificationEnabled);
    Button().SetEnable(area.Flag == BattleFlag::LOCKED_GUIDE || !area.IsLocked());
    Part("Lock").SetActive(!area.HowToUnlock.empty());
    Write(Part("Lock/Text"), area.HowToUnlock);
  }

  void UpdateBanner(const QuestAreaModel& area) {
    const std::string& banner = area.BannerInfo.BannerAssetName;
    if (banner != std::exchange(banner_, banner)) {
      Face("Banner").GetComponent<MaterialImage>()->Load("eventbanner/" + banner, banner);
    }
    ShowFrame(Face("Frames"), area.QuestType);
    SceneObject& glow = Face("BattleAreaCellVFX");
    glow.SetActive(area.BonusList.Exists());
    if (glow.ActiveSelf()) glow.GetOrAddComponent<RepeatingFade>().Start("QuestBonus");
  }

 private:
  std::string banner_;
};

class BattleStageQuestCell : public QuestCell {
 public:
  void Initialize(const std::string& tapSound, const SelectIndex& selected, const SelectIndex& selectedReward) {
    InitializeButton(selected);
    if (!tapSound.empty()) Button().SeClickEnabled = tapSound;
    Reward().Initialize([this, selectedReward](auto&&...) { selectedReward(IndexPath.Index); });
  }

  void UpdateView(const BattleStageModel& stage) {
    for (const char* image : {"Button/Base/Plate", "Hint/Title", "QuestStageReward/Base"})
      ShowFrame(Part(image), stage.StageBossTribe);
    Write(Face("NoText"), NumberText(stage.No));
    Write(Face("NameText"), ColorStageName(stage.Name));
    Write(Face("BattleWaveText"), NumberText(stage.Waves()));
    UpdateStamina(stage.BonusStamina);
    UpdateMarks(stage.Flag, stage.NotificationEnabled);
    Part("Hint").SetActive(!stage.HintText.empty());
    Write(Part("Hint/HintText"), stage.HintText);
    Part("QuestStageReward/Base").SetActive(stage.Reward.has_value());
    Reward().UpdateView(stage.Reward ? &*stage.Reward : nullptr, stage.IsClear());
  }

  void UpdateStamina(int stamina) { Write(Face("StaminaText"), NumberText(stamina)); }

 private:
  QuestRewardThumbnail& Reward() const {
    return Part("QuestStageReward/Reward").GetOrAddComponent<QuestRewardThumbnail>();
  }
};

// The table and its cells hang below the view, and go with it.
template <class Cell>
CanvasSectionTableView& AddTable(SceneObject& view, std::string_view cellName, float topPadding, std::size_t rows,
                                 std::function<void(Cell&)> initialize, std::function<void(Cell&, int)> fill) {
  SceneObject& cellTemplate = NodeAt(NodeAt(view, "Templates"), cellName);
  cellTemplate.GetOrAddComponent<Cell>();
  auto& table = NodeAt(view, "Safe/SectionTableView").AddComponent<CanvasSectionTableView>();
  table.Init(topPadding, 0);
  table.StartX = (LayoutUtils::PSD_W - CELL_WIDTH) / 2;
  table.RegisterCell<Cell>(cellTemplate);
  table.DelegateNumOfCellsInSection = [rows](int) { return static_cast<int>(rows); };
  table.DelegateCell = [&table, initialize, fill](IndexPath path) {
    Cell* cell = table.ReuseCell<Cell>(path);
    if (!cell) initialize(*(cell = table.CreateCell<Cell>(path)));
    fill(*cell, path.Index);
    return cell;
  };
  return table;
}

}  // namespace

std::string ColorStageName(std::string_view name) {
  const std::size_t end = name.find(']');
  if (end == 0 || end == std::string_view::npos) return std::string(name);
  return "<color=#e5c839>" + std::string(name.substr(0, end + 1)) + "</color>" + std::string(name.substr(end + 1));
}

void QuestListView::UpdateView(QuestAreas areas, float topPadding, std::optional<float> scrollY, SelectIndex selected) {
  table_ = &AddTable<BattleAreaQuestCell>(
      Object(), "QuestAreaCell", topPadding, areas.size(), [selected](auto& cell) { cell.Initialize(selected); },
      [areas](auto& cell, int index) { cell.UpdateView(*areas.at(static_cast<std::size_t>(index))); });
  table_->DelegateCellSize = [](IndexPath) { return Vector2{CELL_WIDTH, AREA_HEIGHT}; };
  table_->UpdateVisibleCells();
  table_->SetScrollBarHidden(true);
  if (scrollY) table_->SetScrollY(*scrollY);
}

void QuestHeaderView::ShowBanner(const QuestAreaModel& area) {
  NodeAt(Object(), "Safe/Header/QuestAreaCell").GetOrAddComponent<BattleAreaQuestCell>().UpdateBanner(area);
}

void QuestStageListView::ShowStageCells(QuestStages stages, const std::string& tapSound, SelectIndex selected,
                                        SelectIndex selectedReward) {
  stages_ = std::move(stages);
  table_ = &AddTable<BattleStageQuestCell>(
      Object(), "QuestStageCell", HEADER_HEIGHT, stages_.size(),
      [=](auto& cell) { cell.Initialize(tapSound, selected, selectedReward); },
      [this](auto& cell, int index) { cell.UpdateView(*stages_.at(static_cast<std::size_t>(index))); });
  table_->DelegateCellSize = [this](IndexPath path) {
    const bool hasHint = !stages_.at(static_cast<std::size_t>(path.Index))->HintText.empty();
    return Vector2{CELL_WIDTH, hasHint ? STAGE_WITH_HINT_HEIGHT : STAGE_HEIGHT};
  };
  table_->UpdateVisibleCells();
  table_->SetScrollBarHidden(true);
}

void QuestStageListView::UpdateStamina() {
  for (auto* cell : table_->VisibleCells<BattleStageQuestCell>()) {
    cell->UpdateStamina(stages_.at(static_cast<std::size_t>(cell->IndexPath.Index))->BonusStamina);
  }
}

}  // namespace game
