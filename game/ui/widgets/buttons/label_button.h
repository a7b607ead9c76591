// Buttons with a word on them, in the styles of alerts.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {

NAMED_ENUM(AlertButtonStyle, UNKONWN = 0, DARK_BROWN_1 = 1, DARK_BROWN_2 = 2, DARK_BROWN_3 = 3, LIGHT_BROWN_1 = 4,
           LIGHT_BROWN_2 = 5, LIGHT_BROWN_3 = 6);

// It needs the artwork of LinkageSWF::COMMON_LABEL_BUTTON.
class UILabelButtonSwf : public AppDisplayObjectContainer {
 public:
  using Callback = std::function<void(UILabelButtonSwf&, int index)>;
  static constexpr float DEFAULT_FONT_SIZE = 56, SMALL_FONT_SIZE = 50;

  UILabelButtonSwf(AlertButtonStyle style, int index, std::string labelName, Callback callback);

  const int Index;  // the caller's; 2000 sounds like closing something
  const std::string LabelName;
  std::shared_ptr<UIShiftDownButtonSwf> Button;  // none once it is destroyed
  // A disabled one is grey, and still takes taps.
  bool Enabled() const { return Button && Button->Enabled(); }
  void SetEnabled(bool enabled);
  void Destroy() override;

 private:
  Callback callback_;
  std::shared_ptr<DropshadowTextView> label_;
};

}  // namespace game
