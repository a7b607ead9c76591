/*
 * Provides a tinted ground for the whole stage, a busy indicator, and a wrapper that shows or
 * hides a child. BackgroundView keeps its style and place apart from the clip that draws them, so
 * AddBase can replace the clip and ShowPlace can put the new one on the same place.
 */
#include "game/ui/widgets/views/backgrounds.h"

#include <utility>

#include "game/base/view/layout_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {
namespace {

struct Ground {
  const char* symbol;
  int color;
};

// The patterned styles share one symbol and differ only in their tint. Styles without a case, such
// as DEBUG and WHITE, get the white rectangle.
Ground GroundOf(BackgroundStyle style) {
  switch (style) {
    case BackgroundStyle::BLACK:
      return {"BlackRectangle", 0x000000};
    case BackgroundStyle::PATTERN_BROWN:
    case BackgroundStyle::GOD:
      return {"NormalBg", 0xD3A374};
    case BackgroundStyle::PATTERN_RED:
      return {"NormalBg", 0xDB9681};
    case BackgroundStyle::DEMON:
      return {"NormalBg", 0xAD74A9};
    case BackgroundStyle::DRAGON:
      return {"NormalBg", 0xB55C5F};
    case BackgroundStyle::EVENT:
      return {"NormalBg", 0xAA9E92};
    default:
      return {"WhiteRectangle", 0xFFFFFF};
  }
}

// In the order of ActivityIndicatorStyle, whose value is the index.
constexpr const char* INDICATORS[] = {"Loading", "ActivityIndicator", "ActivityIndicator_black"};

}  // namespace

BackgroundView::BackgroundView(BackgroundStyle style, float toAlpha, bool mouseEnabled) {
  AddBase(style, toAlpha, mouseEnabled);
}

void BackgroundView::ChangeStyle(BackgroundStyle newStyle) {
  if (newStyle == BackgroundStyle::UNKNOWN || newStyle == style_) return;
  // Opacity and touch are read from the old base before AddBase removes it; without a base the new
  // one is opaque and takes touches.
  AddBase(newStyle, base_ ? base_->alpha : 1, !base_ || base_->mouseEnabled);
}

void BackgroundView::ShowPlace(std::string_view name) {
  // Only a view of the name is kept, and AddBase reads it again, so the characters must live as
  // long as this object uses them.
  place_ = name;
  if (!base_) return;
  if (name.empty())
    base_->gotoAndStop(1);
  else
    base_->gotoAndStop(name);
}

void BackgroundView::AddBase(BackgroundStyle newStyle, float toAlpha, bool mouseEnabled) {
  RemoveBase();
  style_ = newStyle;
  const Ground ground = GroundOf(newStyle);
  // Index 0 keeps the ground below the children added earlier.
  base_ = AddChildAt(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, ground.symbol), 0);
  base_->colorTransform = ColorUtils::HexToColor(ground.color);
  base_->alpha = toAlpha;
  base_->SetWidth(LayoutUtils::STAGE_W);
  base_->SetHeight(LayoutUtils::STAGE_H);
  base_->mouseEnabled = base_->mouseChildrenEnabled = mouseEnabled;
  ShowPlace(place_);
}

void BackgroundView::RemoveBase() {
  if (const auto base = std::exchange(base_, nullptr)) base->RemoveFromParent();
}

ActivityIndicator::ActivityIndicator(ActivityIndicatorStyle style)
    : AppDisplayObjectContainer(
          LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, INDICATORS[static_cast<int>(style)])) {
  Lock(true);
}

void ActivityIndicator::StartAnimation() {
  visible = true;
  AssetAsMovieClip()->Play();
}

void ActivityIndicator::StopAnimation() {
  visible = false;
  AssetAsMovieClip()->Stop();
}

void Display::Initialize(std::shared_ptr<DisplayObject> child) {
  child_ = std::move(child);
  if (child_) AddChild(child_);
}

// The coroutine holds its own pointer, so the display lives until the step after the next frame is
// done. With alpha 0 it is made invisible too, not just transparent.
Steps Display::Become(std::shared_ptr<DisplayObject> display, float toAlpha) {
  display->visible = toAlpha > 0;
  display->alpha = toAlpha;
  co_yield NEXT_FRAME;
}

}  // namespace game
