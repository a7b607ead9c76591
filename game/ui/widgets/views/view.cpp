/*
 * Gives views their shared behaviour: holding a piece of artwork, ending what they own, and
 * moving, fading, scaling or turning display objects over time. The animation methods pass their
 * target values to Start, which can end running tweens before it adds the new one. Those that
 * accept a null target fall back to the view itself. Owned items gather in owned_ until Destroy
 * ends them.
 */
#include "game/ui/widgets/views/view.h"

#include <utility>

#include "game/base/view/layout_utils.h"
#include "game/ui/widgets/buttons/swf_button.h"

namespace game {
namespace {

TweenHandle Start(DisplayObject& target, const TweenValues& values, float time, float delay, bool removedTweens,
                  std::string_view transition) {
  // Has to come before AddTween, or the new tween would be removed along with the old ones.
  if (removedTweens) engine::RemoveTweens(target);
  return AddTween(target, values, time, delay, transition);
}

}  // namespace

void AppDisplayObjectContainer::AddAsset(std::shared_ptr<DisplayObjectContainer> asset) {
  if (!asset) asset = std::make_shared<MovieClip>();
  asset_ = asset;
  // Moves the artwork's position to the view: artwork at (40, 20) leaves the view at (40, 20) and
  // itself at (0, 0), so the offset is not counted twice.
  x = std::exchange(asset->x, 0.0f);
  y = std::exchange(asset->y, 0.0f);
  AddChild(std::move(asset));
}

std::shared_ptr<MovieClip> AppDisplayObjectContainer::AsMovieClip(const std::shared_ptr<DisplayObject>& target,
                                                                  std::string_view name) {
  // The cast gives null for a null target as well as for one that is no container, so both end in
  // a null result.
  auto* container = dynamic_cast<DisplayObjectContainer*>(target.get());
  return container ? container->GetMovieClip(name) : nullptr;
}

std::shared_ptr<TextField> AppDisplayObjectContainer::AsTextField(const std::shared_ptr<DisplayObject>& target,
                                                                  std::string_view name) {
  auto* container = dynamic_cast<DisplayObjectContainer*>(target.get());
  return container ? container->GetTextField(name) : nullptr;
}

void AppDisplayObjectContainer::Lock(bool isLock) {
  const auto clip = AssetAsMovieClip();
  // With a movie clip as artwork only that clip is locked, and other children of the view still
  // take touches. Otherwise the whole view is locked.
  DisplayObjectContainer& locked = clip ? static_cast<DisplayObjectContainer&>(*clip) : *this;
  locked.mouseEnabled = locked.mouseChildrenEnabled = !isLock;
}

void AppDisplayObjectContainer::Own(std::shared_ptr<IDestroyable> item) {
  // An item that is added twice is kept once, so Destroy reaches it once. Items must not be null,
  // because Destroy calls them unchecked.
  if (std::ranges::find(owned_, item) == owned_.end()) owned_.push_back(std::move(item));
}

void AppDisplayObjectContainer::Destroy() {
  // Empties owned_ before the calls, so a second or nested Destroy finds nothing left to end.
  for (const auto& item : std::exchange(owned_, {})) item->Destroy();
}

void AppDisplayObjectContainer::Scale(DisplayObject& target, float newScale) {
  target.scaleX = target.scaleY = newScale;
}

void AppDisplayObjectContainer::Scale(DisplayObject& target, float newScale, float maxWidth) {
  Scale(target, newScale);
  if (target.width() <= maxWidth) return;
  // SetWidth changes the horizontal scale, which is then copied to keep the proportions: scale 1.5
  // giving width 300 against a limit of 200 ends at 1 both ways.
  target.SetWidth(maxWidth);
  target.scaleY = target.scaleX;
}

float AppDisplayObjectContainer::ToContentScale() {
  Scale(*this, LayoutUtils::CONTENT_SCALE());
  return scaleX;
}

TweenHandle AppDisplayObjectContainer::ColorTo(DisplayObject& target, const Color& color, float time, float delay,
                                               bool removedTweens) {
  // A time of 0 skips the tween and sets the colour at once, without waiting for the delay.
  if (time != 0) return Start(target, {.colorTransform = color}, time, delay, removedTweens, {});
  if (removedTweens) engine::RemoveTweens(target);
  target.colorTransform = color;
  return nullptr;
}

TweenHandle AppDisplayObjectContainer::FadeIn(DisplayObject* target, float time, float delay, bool removedTweens,
                                              std::string_view transition) {
  DisplayObject& shown = target ? *target : *this;
  // Takes effect at once, so the target is already transparent while the delay runs.
  shown.alpha = 0;
  shown.visible = true;
  return Start(shown, {.alpha = 1}, time, delay, removedTweens, transition);
}

TweenHandle AppDisplayObjectContainer::FadeOut(DisplayObject* target, float time, float delay, bool removedTweens,
                                               std::string_view transition) {
  DisplayObject& shown = target ? *target : *this;
  // Alpha is left as it is, so the fade starts from the present value, even halfway through a fade
  // in.
  shown.visible = true;
  return Start(shown, {.alpha = 0}, time, delay, removedTweens, transition);
}

TweenHandle AppDisplayObjectContainer::MoveTo(float toX, float toY, float time, DisplayObject* target, float delay,
                                              bool removedTweens, std::string_view transition) {
  DisplayObject& moved = target ? *target : *this;
  // Callers hang callbacks on the tween, so there is one even when it takes no time.
  TweenHandle tween = Start(moved, {.x = toX, .y = toY}, std::max(time, 0.0f), delay, removedTweens, transition);
  // Puts the target in place now, so a caller that reads the position straight afterwards sees the
  // end value. A delay does not hold this back.
  if (time <= 0) moved.x = toX, moved.y = toY;
  return tween;
}

TweenHandle AppDisplayObjectContainer::ScaleTo(DisplayObject& target, float toScale, float time, float delay,
                                               bool removedTweens, std::string_view transition) {
  return Start(target, {.scaleX = toScale, .scaleY = toScale}, time, delay, removedTweens, transition);
}

TweenHandle AppDisplayObjectContainer::ScaleXTo(DisplayObject& target, float toScale, float time, float delay,
                                                bool removedTweens, std::string_view transition) {
  // Names only the horizontal scale; ScaleYTo does the same for the vertical one, so the two axes
  // can be animated apart.
  return Start(target, {.scaleX = toScale}, time, delay, removedTweens, transition);
}

TweenHandle AppDisplayObjectContainer::ScaleYTo(DisplayObject& target, float toScale, float time, float delay,
                                                bool removedTweens, std::string_view transition) {
  return Start(target, {.scaleY = toScale}, time, delay, removedTweens, transition);
}

TweenHandle AppDisplayObjectContainer::RotateTo(DisplayObject& target, float toRotation, float time, float delay,
                                                bool removedTweens, std::string_view transition) {
  return Start(target, {.rotation = toRotation}, time, delay, removedTweens, transition);
}

void AppDisplayObjectContainer::RemoveTweens(const DisplayObject* target) {
  engine::RemoveTweens(target ? *target : *this);
}

void AppDisplayObjectContainer::UpdateHighlightButtonAt(UIButtonSwf* button, bool enabled) {
  if (button) button->UpdateHighlight(enabled);
}

}  // namespace game
