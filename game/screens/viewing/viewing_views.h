// What the viewing screens show, on copies of the templates of "uiview/viewing".
#pragma once

#include <functional>

#include "engine/run/component.h"
#include "game/models/modes/viewing.h"

namespace game {

class CanvasSectionTableView;

// On "ViewingListView".
class ViewingListView : public Component {
 public:
  // Once. `onSelect` hears the place of the game that was tapped.
  void Show(std::shared_ptr<const ViewingInfoModel> info, std::function<void(int index)> onSelect, float scrollY);
  float ScrollY() const;

 private:
  std::shared_ptr<const ViewingInfoModel> info_;
  std::function<void(int)> onSelect_;
  Handle<CanvasSectionTableView> table_;
};

// On "ViewingDetailView": the selected game.
class ViewingDetailView : public Component {
 public:
  struct Actions {
    std::function<void(VoteTarget)> selectLeader, vote;
    std::function<void()> watch;
  };

  void Initialize(const SceneObject& thumbnail, const Actions& actions);  // once, with the template of a card
  void Display(const ViewingInfoModel& info);
  void OnChangeVoteTarget(VoteTarget target);
};

}  // namespace game
