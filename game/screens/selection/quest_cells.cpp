/*
 * Fills the rows of two scrolling lists, quest areas and battle stages, from their models, and
 * passes taps on as row indices. A list view gives its table a count, a filler and an initializer;
 * the cell that is filled finds its nodes by path and writes the model's values into them. The
 * cells keep hardly any state of their own, so what they show is only as fresh as the last update.
 * The table must have been made before the stamina can be refreshed.
 */
#include "game/screens/selection/quest_cells.h"

#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/lists/cell_list.h"
#include "game/ui/widgets/texts/cell_texts.h"

namespace game {
namespace {

constexpr float HEADER_HEIGHT = 328, HINT_HEIGHT = 49;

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
    // The index is read when the tap comes, not when the callback is made, so a cell that has
    // since been given another row reports the row it shows now.
    Button().Initialize([this, selected](UIButton&) { selected(IndexPath.Index); });
    Face("NewBadge").GetOrAddComponent<FadeBadge>().DoFade("QuestNew");
  }

  // One flag drives both badges, so NEW and CLEARED exclude each other and any other flag hides
  // both. The notification mark does not depend on it.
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
    // A negative frame becomes a huge unsigned number here and so ends at the first sprite too:
    // with 3 sprites, 2 gives sprite 2, while 3 and -1 both give sprite 0.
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
    // An area with LOCKED_GUIDE can be tapped even if it is locked; the tap then reaches the
    // screen, which checks the lock itself.
    Button().SetEnable(area.Flag == BattleFlag::LOCKED_GUIDE || !area.IsLocked());
    // The panel follows the unlock text and not the lock, so a locked area without such a text
    // shows no panel.
    Part("Lock").SetActive(!area.HowToUnlock.empty());
    Write(Part("Lock/Text"), area.HowToUnlock);
  }

  void UpdateBanner(const QuestAreaModel& area) {
    const std::string& banner = area.BannerInfo.BannerAssetName;
    // The exchange stores the new name and yields the old one, so a refresh with the same banner
    // does not load the picture again.
    if (banner != std::exchange(banner_, banner)) {
      Face("Banner").GetComponent<MaterialImage>()->Load("eventbanner/" + banner, banner);
    }
    if (SceneObject* name = Face("Banner").Find("Name")) Write(*name, area.Name);  // seen until the picture is there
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
    // The boss's tribe picks the frame for all three images, each from its own list of sprites.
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
    // The thumbnail gets a pointer into the stage's own optional, or null when there is no reward.
    Reward().UpdateView(stage.Reward ? &*stage.Reward : nullptr, stage.IsClear());
  }

  // Apart from UpdateView, so that the list can rewrite this one number when the costs change.
  void UpdateStamina(int stamina) { Write(Face("StaminaText"), NumberText(stamina)); }

 private:
  QuestRewardThumbnail& Reward() const {
    return Part("QuestStageReward/Reward").GetOrAddComponent<QuestRewardThumbnail>();
  }
};

}  // namespace

void QuestListView::UpdateView(QuestAreas areas, float topPadding, std::optional<float> scrollY, SelectIndex selected) {
  // The callbacks hold copies of the vector, so the count and the rows agree and the models stay
  // alive whatever the caller does with its list.
  table_ = &AddCellList<BattleAreaQuestCell>(
      Object(), "QuestAreaCell", {.top = topPadding}, [areas] { return areas.size(); },
      [areas](auto& cell, int index) { cell.UpdateView(*areas.at(static_cast<std::size_t>(index))); },
      [selected](auto& cell) { cell.Initialize(selected); });
  table_->UpdateVisibleCells();
  table_->SetScrollBarHidden(true);
  if (scrollY) table_->SetScrollY(*scrollY);
}

void QuestHeaderView::ShowBanner(const QuestAreaModel& area) {
  // Borrows the list's cell for its banner alone: neither Initialize nor UpdateView is called
  // here, so taps, marks and lock are not set up.
  NodeAt(Object(), "Safe/Header/QuestAreaCell").GetOrAddComponent<BattleAreaQuestCell>().UpdateBanner(area);
}

void QuestStageListView::ShowStageCells(QuestStages stages, const std::string& tapSound, SelectIndex selected,
                                        SelectIndex selectedReward) {
  // Stored first, because the table's callbacks read this member through the view and not a copy.
  stages_ = std::move(stages);
  table_ = &AddCellList<BattleStageQuestCell>(
      Object(), "QuestStageCell", {.top = HEADER_HEIGHT}, [this] { return stages_.size(); },
      [this](auto& cell, int index) { cell.UpdateView(*stages_.at(static_cast<std::size_t>(index))); },
      [=](auto& cell) { cell.Initialize(tapSound, selected, selectedReward); });
  // The capture asks the old delegate for the plain size once, before the new one replaces it. A
  // plain height of 200 stays 200 without a hint and becomes 249 with one. This has to be set
  // before the cells are first laid out.
  table_->DelegateCellSize = [this, size = table_->DelegateCellSize({})](IndexPath path) {
    const bool hasHint = !stages_.at(static_cast<std::size_t>(path.Index))->HintText.empty();
    return size + Vector2{0, hasHint ? HINT_HEIGHT : 0};
  };
  table_->UpdateVisibleCells();
  table_->SetScrollBarHidden(true);
}

void QuestStageListView::UpdateStamina() {
  // Only cells in view need the new number; the others read it from their stage when UpdateView
  // fills them.
  for (auto* cell : table_->VisibleCells<BattleStageQuestCell>()) {
    cell->UpdateStamina(stages_.at(static_cast<std::size_t>(cell->IndexPath.Index))->BonusStamina);
  }
}

}  // namespace game
