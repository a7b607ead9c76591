/*
 * Shows messages in a cell list that pulls its data through callbacks. The component owns the
 * messages and the tap handler; the list asks it for the count and has cells filled by index, and
 * a tap returns that index to the owner.
 */
#include "game/screens/menu/message_history_view.h"

#include <stdexcept>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "game/base/time/date_time_utils.h"
#include "game/ui/widgets/lists/cell_list.h"

namespace game {
namespace {

struct MessageHistoryCell : Component, ITableViewContent {
  SceneObject& ContentSceneObject() const override { return Object(); }
  // Dropping the handler also drops what it captured, among it the pointer to the list view.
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
  // Both members are set before the table exists, since its callbacks read them through `this`.
  messages_ = std::move(messages);
  onSelect_ = std::move(onSelect);
  auto& table = AddCellList<MessageHistoryCell>(
      Object(), "MessageHistoryCell", {.top = 20, .bottom = 20}, [this] { return messages_.size(); },
      [this](MessageHistoryCell& cell, int index) {
        // The index is captured by value, so a cell filled again for another row gets a handler
        // for that row.
        cell.SetView(messages_.at(static_cast<std::size_t>(index)), [this, index] { onSelect_(index); });
      });
  table.UpdateVisibleCells();
}

}  // namespace game
