/*
 * Runs one shared fade cycle and lets rotating labels follow it. Start launches a coroutine that
 * writes alpha, direction and a count of cycles into the loop's state; each RotationLabelView
 * reads these every frame and picks its label by the count. Views therefore change labels
 * together, and their labels stay invisible while the cycle has not been started.
 */
#include "game/ui/widgets/motion/loops.h"

#include "engine/run/loop_state.h"
#include "game/base/waiting/routine_host.h"

namespace game {

namespace LoopAnimationSynchronizer {
namespace {

struct LoopsState {
  RoutineHandle cycle;
  float alpha = 0;
  int direction = 0, count = 0;
};

Steps Cycle(LoopsState& state) {
  constexpr float STEP = 0.25f;
  for (;;) {
    co_yield WaitForSeconds(0.1f);
    // Five frames from 0: 0.25, 0.5, 0.75, 1 and 1.25, after which alpha is set back to 1.
    for (state.direction = 1; state.alpha <= 1;) {
      state.alpha += STEP;
      co_yield NEXT_FRAME;
    }
    state.alpha = 1;
    co_yield WaitForSeconds(1.5f);
    for (state.direction = -1; state.alpha >= 0;) {
      state.alpha -= STEP;
      co_yield NEXT_FRAME;
    }
    state.alpha = 0;
    co_yield WaitForSeconds(0.1f);
    // Counted while alpha is 0, so that the labels are exchanged unseen.
    ++state.count;
  }
}

}  // namespace

void Start() {
  Stop();
  LoopsState& state = LoopState<LoopsState>();
  state.cycle = EngineUtils::StartAsyncRoutine(Cycle(state));
}

void Stop() {
  if (IsAnimating()) EngineUtils::StopAsyncRoutine(LoopState<LoopsState>().cycle);
  LoopState<LoopsState>() = {};
}

bool IsAnimating() {
  const RoutineHandle& cycle = LoopState<LoopsState>().cycle;
  return cycle && !cycle->IsDone();
}

float CurrentAlpha() {
  return LoopState<LoopsState>().alpha;
}

int CurrentFadeDirection() {
  return LoopState<LoopsState>().direction;
}

int Count() {
  return LoopState<LoopsState>().count;
}

}  // namespace LoopAnimationSynchronizer

void RotationLabelView::Update(std::vector<Label> labels, Action onUpdateAction) {
  Stop();
  labels_ = std::move(labels);
  // Show and OnUpdate use the entries unchecked, and the turns are counted over those left: of
  // three with one null, count 3 shows index 1.
  std::erase(labels_, nullptr);
  onUpdateAction_ = std::move(onUpdateAction);
  // Before the listener is added, as OnUpdate divides by the number of labels.
  if (labels_.empty()) return;
  addEventListener(Event::ENTER_FRAME, [this] { OnUpdate(); });
  Show(0);
}

void RotationLabelView::Update(const LinkageSWF::Entry& artwork, const std::vector<std::string>& symbols,
                               Action onUpdateAction) {
  std::vector<Label> labels;
  for (const std::string& symbol : symbols) {
    const auto clip = LinkageSWF::CreateMovieClip(artwork, symbol);
    if (clip) clip->mouseEnabled = clip->mouseChildrenEnabled = false;
    labels.push_back(clip);
  }
  Update(std::move(labels), std::move(onUpdateAction));
}

void RotationLabelView::Show(std::size_t index) {
  RemoveAllChildren();
  index_ = index;
  const Label label = AddChild(labels_[index]);
  // Hidden until OnUpdate takes over the cycle's alpha, so that a new label does not flash.
  label->alpha = 0;
  if (onUpdateAction_) onUpdateAction_(*label);
}

void RotationLabelView::OnUpdate() {
  using namespace LoopAnimationSynchronizer;
  DisplayObject& label = *labels_[index_];
  label.alpha = CurrentAlpha();
  // With way_ at 20, alpha 0.25 gives 15 on the way in and -15 on the way out, and alpha 1 gives
  // 0. Without the clamp, 1.25 would carry the label past its place.
  label.y = way_ * static_cast<float>(CurrentFadeDirection()) * (1 - std::clamp(label.alpha, 0.0f, 1.0f));
  if (const std::size_t turn = static_cast<std::size_t>(Count()) % labels_.size(); turn != index_) Show(turn);
}

void RotationLabelView::Stop() {
  removeAllEventListeners(Event::ENTER_FRAME);
  RemoveAllChildren();
  labels_.clear();
}

void RotationLabelView::Destroy() {
  Stop();
  onUpdateAction_ = nullptr;
  AppDisplayObjectContainer::Destroy();
}

EffectView::EffectView(const std::shared_ptr<MovieClip>& effect) : BlinkView(effect) {
  if (effect) LoopFrame(*effect, 30);
}

void EffectView::Destroy() {
  Asset()->removeAllEventListeners(Event::ENTER_FRAME);
  BlinkView::Destroy();
}

}  // namespace game
