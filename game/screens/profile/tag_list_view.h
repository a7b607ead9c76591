// What the page of the player's own tags shows.
#pragma once

#include <functional>

#include "engine/run/component.h"
#include "game/models/profile/player_tags.h"

namespace game {

class CanvasSectionTableView;
struct UserStatusViewDTO;

// On the copy of "TagListView".
class TagListView : public Component {
 public:
  struct Commands {
    std::function<void()> editTitles, sort, removeAll;
    std::function<void(EditMode slot)> editSlot;
    std::function<void(int index, bool isLongTouch)> select;
  };
  // The list must outlive this; the cell and the label are copies of their templates.
  void SetUp(float top, const TagListModel& list, SceneObject& cell, SceneObject& label, const Commands& commands);

  void ShowName(const UserStatusViewDTO& status);
  void ShowSort(std::string_view name);
  void ShowProfileTags();
  void ShowMode();  // which slot is being edited
  void ShowTags();
  void ScrollToTop();

 private:
  void AddTable(SceneObject& cell, const std::function<void(int, bool)>& select);
  SceneObject& At(std::string_view node) const;

  const TagListModel* list_ = nullptr;
  Handle<CanvasSectionTableView> table_;
  ObjectRef notice_;  // at the top of the table while a slot is being edited
};

}  // namespace game
