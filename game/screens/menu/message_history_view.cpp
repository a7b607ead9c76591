#include "game/screens/menu/message_history_view.h"

#include <stdexcept>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/base/date_time_utils.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"

namespace game {
namespace {

constexpr Vector2 kCellSize{966, 206};
constexpr float kPadding = 20, kSheetWidth = 1024;

struct MessageHistoryCell : Component, ITableViewContent {
  SceneObject& ContentSceneObject() const override { return Object(); }
  void Destroy() override { Plate().GetComponent<Button>()->onClick = nullptr; }

  void SetView(const ImmutableMessageModel& message, std::function<void()> onSelect) {
    Write("Title", message.Title());
    Write("Message", message.Text);
    Write("Date", DateTimeUtils::Format24ShortFromUnixTime(message.ReceivedTime, true));
    Plate().GetComponent<Button>()->onClick = std::move(onSelect);
  }

 private:
  SceneObject& Plate() const { return NodeAt(Object(), "Plate"); }
  void Write(std::string_view part, std::string text) const {
    NodeAt(Plate(), part).GetComponent<CanvasText>()->text = std::move(text);
  }
};

}  // namespace

void MessageHistoryListView::Show(std::vector<ImmutableMessageModel> messages, std::function<void(int)> onSelect) {
  messages_ = std::move(messages);
  onSelect_ = std::move(onSelect);
  SceneObject& cellTemplate = NodeAt(Object(), "Templates/MessageHistoryCell");
  cellTemplate.GetOrAddComponent<MessageHistoryCell>();

  // The table and its cells hang below this view, and go with it.
  auto& table = NodeAt(Object(), "Safe/SectionTableView").AddComponent<CanvasSectionTableView>();
  table.Init(kPadding, kPadding);
  table.StartX = (kSheetWidth - kCellSize.x) / 2;
  table.RegisterCell<MessageHistoryCell>(cellTemplate);
  table.DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(messages_.size()); };
  table.DelegateCellSize = [](IndexPath) { return kCellSize; };
  table.DelegateCell = [this, &table](IndexPath path) {
    auto* cell = table.ReuseCell<MessageHistoryCell>(path);
    if (!cell) cell = table.CreateCell<MessageHistoryCell>(path);
    cell->SetView(messages_.at(static_cast<size_t>(path.Index)), [this, path] { onSelect_(path.Index); });
    return cell;
  };
  table.UpdateVisibleCells();
}

}  // namespace game
