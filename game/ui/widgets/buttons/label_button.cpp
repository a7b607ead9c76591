/*
 * Builds a button from the artwork of its style, lays a centred label over it and passes taps to
 * the caller with the button's index. The inner button does the pressing and sound, while this
 * view owns it, the label and the callback until Destroy.
 */
#include "game/ui/widgets/buttons/label_button.h"

#include <utility>

#include "engine/base/text.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/sounds.h"

namespace game {

UILabelButtonSwf::UILabelButtonSwf(AlertButtonStyle style, int index, std::string labelName, Callback callback)
    : AppDisplayObjectContainer(
          LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_LABEL_BUTTON, "AlertButton_" + std::string(EnumName(style)))),
      Index(index),
      LabelName(std::move(labelName)),
      callback_(std::move(callback)) {
  AssetAsMovieClip()->Stop();
  const bool isHigh = style == AlertButtonStyle::DARK_BROWN_1 || style == AlertButtonStyle::LIGHT_BROWN_1;
  // Low styles get 44. High ones get 56 up to seven UTF-16 units and 50 from eight on; a character
  // outside the basic plane counts as two.
  const float size = !isHigh ? 44 : Utf16Length(LabelName) < 8 ? DEFAULT_FONT_SIZE : SMALL_FONT_SIZE;
  label_ = std::make_shared<DropshadowTextView>(
      CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT, size,
                                TextFormat::CENTER),
      GetWidth(), 1000.0f);
  label_->SetText(LabelName);
  label_->y = isHigh ? 44 : 32;
  Asset()->AddChild(label_);

  Button = std::make_shared<UIShiftDownButtonSwf>(*this, [view = Handle<UILabelButtonSwf>(this)](UIButtonSwf&) {
    if (!view || !view->callback_) return;
    const Callback callback = view->callback_;  // it may destroy the view
    callback(*view, view->Index);
  });
  if (Index == 2000) Button->SeClickEnabled = SE::TAP_CANCEL;
}

void UILabelButtonSwf::SetEnabled(bool enabled) {
  if (Button) Button->SetEnabled(enabled);
}

void UILabelButtonSwf::Destroy() {
  // The callback goes first, so no tap reaches the caller during teardown. Emptying the members
  // before destroying them makes a second call skip them.
  callback_ = nullptr;
  if (const auto button = std::exchange(Button, nullptr)) button->Destroy();
  if (const auto label = std::exchange(label_, nullptr)) label->Destroy();
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
