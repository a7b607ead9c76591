// The guide's tabs, its tasks and the reward for a whole guide.
#pragma once

#include <functional>

#include "engine/draw/rectangle.h"
#include "engine/run/component.h"
#include "game/models/modes/guide.h"

namespace engine {
class Camera;
}

namespace game {

class CanvasSectionTableView;
class CanvasTabView;

class GuideView : public Component {
 public:
  struct Taps {
    std::function<void(int index)> tab, panel;
    std::function<void()> completion;
  };
  // `tabs` and `thumbnail` are copies of the templates of those names; the view takes them over.
  void Initialize(int guideCount, int currentIndex, SceneObject& tabs, SceneObject& thumbnail, Taps taps);

  void Show(const GuideModel& guide, bool scrollsToTop);
  void Unlock(int index);  // and chooses its tab

  // In stage pixels.
  Rectangle PanelRect(int index, const Camera& camera) const;
  Rectangle CompletionRect(const Camera& camera) const;

 private:
  std::optional<GuideModel> guide_;
  Handle<CanvasSectionTableView> table_;
  Handle<CanvasTabView> tabs_;
  ObjectRef thumbnail_;
};

}  // namespace game
