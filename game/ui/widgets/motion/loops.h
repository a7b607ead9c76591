// What fades and plays over and over on the vector screens, on all of them in step.
// The one cycle of all labels that take turns: in, hold, out.
#pragma once

#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/icons/badges.h"

namespace game {

namespace LoopAnimationSynchronizer {

void Start();  // from the beginning, also while it runs
void Stop();
bool IsAnimating();
float CurrentAlpha();        // overshoots 0 and 1 for a frame
int CurrentFadeDirection();  // 1 in, -1 out, 0 stopped
int Count();                 // of the cycles since the start

}  // namespace LoopAnimationSynchronizer

// Shows one label with each cycle. It slides in by `distance` along y, and on out.
class RotationLabelView : public AppDisplayObjectContainer {
 public:
  using Label = std::shared_ptr<DisplayObject>;
  using Action = std::function<void(DisplayObject& newLabel)>;

  RotationLabelView(int direction, int distance) : way_(static_cast<float>(direction * distance)) {}
  void Update(std::vector<Label> labels, Action onUpdateAction = nullptr);  // they stay their owner's
  void Update(const LinkageSWF::Entry& artwork, const std::vector<std::string>& symbols,
              Action onUpdateAction = nullptr);
  void Stop();
  void Destroy() override;

 private:
  void Show(std::size_t index);
  void OnUpdate();

  float way_;
  std::vector<Label> labels_;
  std::size_t index_ = 0;
  Action onUpdateAction_;
};

// Plays a clip at 30 frames a second.
class EffectView : public BlinkView {
 public:
  explicit EffectView(const std::shared_ptr<MovieClip>& effect);
  void Destroy() override;
};

}  // namespace game
