/*
 * Fills a guide's screen: one tab per guide, a table of task cells and a footer button with the
 * reward for the whole guide. Initialize comes before all else, since it sets the table, the tabs
 * and the thumbnail template that the other methods use. Show then stores its own copy of the
 * guide, and the table's delegates read their rows from that copy. Taps leave through the
 * callbacks in Taps; nothing here changes a guide's state.
 */
#include "game/screens/guide/guide_view.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "game/ui/thumbnails/canvas_thumbnails.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/canvas_tabs.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {
namespace {

constexpr Vector2 CELL_SIZE{320, 384};
constexpr int COLUMNS = 3;

// The node at `path` must carry a CanvasText.
void Write(const SceneObject& root, std::string_view path, std::string text) {
  NodeAt(root, path).GetComponent<CanvasText>()->text = std::move(text);
}

// The reward stands in the node's middle. Its thumbnail is made when the node first shows one.
void ShowReward(SceneObject& place, const SceneObject& original, const std::optional<ImmutableRewardModel>& reward) {
  // A place that has shown a reward before already holds its thumbnail, so reused cells don't pile
  // up clones.
  auto* thumbnail = place.GetComponentInChildren<RewardThumbnail>(true);
  if (!thumbnail && reward) {
    SceneObject& copy = original.Clone(&place);
    copy.SetActive(true);
    thumbnail = &copy.GetOrAddComponent<RewardThumbnail>();
    thumbnail->Initialize(true, false, false, nullptr);
  }
  // Without a reward an older thumbnail is hidden and kept for the next one. With a reward it
  // can't be null on the next line, as it was found or has just been made.
  if (thumbnail) thumbnail->Object().SetActive(reward.has_value());
  if (reward) thumbnail->Display(*reward, false);
}

// Behind the numbers; each guide has its own.
Color PlateOf(int guideNo) {
  constexpr int COLOURS[] = {0x8A601A, 0x3F6A98, 0x347850, 0x8A4C98, 0xAC4834};
  // Guide 1 takes the first colour and guide 6 takes it again: (6 - 1) % 5 = 0. Numbers below 1
  // also fall on the first.
  return ColorUtils::HexToColor(COLOURS[std::max(guideNo - 1, 0) % std::size(COLOURS)]);
}

// A status outside these three, such as UNKNOWN, turns all three marks off. COMPLETE and LOCK
// share the shade.
void ShowStatus(const SceneObject& root, MissionStatus status) {
  using enum MissionStatus;
  NodeAt(root, "Shade").SetActive(status == COMPLETE || status == LOCK);
  NodeAt(root, "Achieve").SetActive(status == ACHIEVE);
  NodeAt(root, "Complete").SetActive(status == COMPLETE);
}

class GuidePanelCell : public Component, public ITableViewContent {
 public:
  SceneObject& ContentSceneObject() const override { return Object(); }
  void Destroy() override { Button().Setup(nullptr); }

  void Initialize(const std::function<void(int)>& selected) {
    // The index is read at the tap, not captured, so a reused cell reports the row it shows now.
    Button().Initialize([this, selected](UIButton&) { selected(IndexPath.Index); });
  }

  void Display(const GuidePanelModel& panel, const SceneObject& thumbnail) {
    const SceneObject& face = NodeAt(Object(), "Button/Base");
    // 3 of 4 gives 0.75 and 5 of 4 is capped at 1. A task with a ClearCount of 0 counts as full,
    // which also avoids dividing by zero.
    const float share = panel.ClearCount > 0 ? std::min(1.0f, static_cast<float>(panel.Count) / panel.ClearCount) : 1;
    CanvasImage& plate = *NodeAt(face, "Plate").GetComponent<CanvasImage>();
    plate.top = plate.bottom = PlateOf(panel.GuideNo);
    Write(face, "Number", NumberText(panel.PanelNo, 2));
    Write(face, "Desc", panel.Description);
    Write(face, "Bar/Text", NumberText(panel.Count) + "/" + NumberText(panel.ClearCount));
    CanvasRect& fill = RectOf(NodeAt(face, "Bar/Fill"));
    fill.SetAnchors({0, 0}, {share, 1});
    NodeAt(face, "Bar/Fill/Full").SetActive(share >= 1);
    NodeAt(face, "Bar").SetActive(panel.Status != MissionStatus::ACHIEVE);  // the button takes its place
    ShowReward(NodeAt(face, "Reward"), thumbnail, panel.Reward);
    ShowStatus(face, panel.Status);
    NodeAt(face, "Lock").SetActive(panel.Status == MissionStatus::LOCK);
    Button().SetEnable(panel.Status != MissionStatus::LOCK);
  }

 private:
  UIButton& Button() const { return NodeAt<UIShiftDownButton>(Object(), "Button"); }
};

}  // namespace

void GuideView::Initialize(int guideCount, int currentIndex, SceneObject& tabs, SceneObject& thumbnail, Taps taps) {
  thumbnail_ = &thumbnail;
  thumbnail.SetParent(&NodeAt(Object(), "Templates"), false);

  // The template's own words are for other lists.
  SceneObject& place = NodeAt(Object(), "Safe/Tabs");
  tabs.SetParent(&place, false);
  tabs.SetActive(true);
  UIContainer& faces = *NodeAt(tabs, "TabButton/Button").GetComponent<UIContainer>();
  // Copied before the clear below, because every tab needs this pair again. Three guides end up
  // with three strings and six sprites.
  const std::vector<std::shared_ptr<const SpriteImage>> onAndOff(faces.sprites.begin(), faces.sprites.begin() + 2);
  faces.strings.clear();
  faces.sprites.clear();
  for (int i = 1; i <= guideCount; ++i) {
    faces.strings.push_back("ガイド" + NumberText(i));
    faces.sprites.insert(faces.sprites.end(), onAndOff.begin(), onAndOff.end());
  }
  tabs_ = &tabs.AddComponent<CanvasTabView>();
  tabs_->Initialize(currentIndex, guideCount, std::move(taps.tab));
  // Later guides start locked: with currentIndex 1 of 4, tabs 2 and 3 are closed until Unlock.
  for (int i = currentIndex + 1; i < guideCount; ++i) tabs_->LockAt(i, true);

  auto& footer = NodeAt<UIShiftDownButton>(Object(), "Safe/Footer/Button");
  footer.Initialize([completion = taps.completion](UIButton&) { completion(); });

  SceneObject& cell = NodeAt(Object(), "Templates/GuidePanelCell");
  cell.GetOrAddComponent<GuidePanelCell>();
  auto& table = NodeAt(Object(), "Safe/SectionTableView").AddComponent<CanvasSectionTableView>();
  table_ = &table;
  table.Init(20, 20);
  table.Columns = COLUMNS;
  table.StartX = 32;
  table.RegisterCell<GuidePanelCell>(cell);
  // Until the first Show there is no guide and so no rows, which keeps DelegateCell from reading
  // an empty guide_.
  table.DelegateNumOfCellsInSection = [this](int) { return guide_ ? static_cast<int>(guide_->Panels.size()) : 0; };
  table.DelegateCellSize = [](IndexPath) { return CELL_SIZE; };
  table.DelegateCell = [this, selected = taps.panel](IndexPath path) {
    auto* cell = table_->ReuseCell<GuidePanelCell>(path);
    if (!cell) {
      cell = table_->CreateCell<GuidePanelCell>(path);
      // The tap handler is set once, when the cell is made. Display runs for new and reused cells
      // alike.
      cell->Initialize(selected);
    }
    cell->Display(guide_->Panels.at(path.Index), *thumbnail_);
    return cell;
  };
}

void GuideView::Show(const GuideModel& guide, bool scrollsToTop) {
  // Must come before the table updates, since its delegates read guide_.
  guide_ = guide;
  table_->UpdateVisibleCells();
  if (scrollsToTop) table_->ScrollToTop();

  const SceneObject& face = NodeAt(Object(), "Safe/Footer/Button/Base");
  // A guide without a completion entry becomes UNKNOWN, so the footer shows no mark and no reward.
  const MissionStatus status = guide.Complete ? guide.Complete->Status : MissionStatus::UNKNOWN;
  ShowReward(NodeAt(face, "Reward"), *thumbnail_, guide.Complete ? guide.Complete->Reward : std::nullopt);
  ShowStatus(face, status);
}

void GuideView::Unlock(int index) {
  // The lock comes off first, so that the tab chosen next is an open one.
  tabs_->LockAt(index, false);
  tabs_->ChangeTab(index);
}

Rectangle GuideView::PanelRect(int index, const Camera& camera) const {
  // The table is used as a single section, so the panel's index is the row in section 0.
  return table_->GetCellRect({0, index}, camera);
}

Rectangle GuideView::CompletionRect(const Camera& camera) const {
  return RectOf(NodeAt(Object(), "Safe/Footer/Button")).ScreenArea(camera);
}

}  // namespace game
