// A large number in Japanese groups of digits, followed by what it counts. It needs LinkageSWF::MISSION_PROGRESS.
#pragma once

#include <optional>

#include "game/ui/widgets/numbers/number_style.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class JPNDigitsText;

class MissionProgressText : public AppDisplayObjectContainer {
 public:
  struct Style {
    std::string_view digitsSymbol;  // its frames are the units of the groups
    NumberStyle numberStyle;
    float digitFontSize;
    Color unitColor;
    float unitFontSize;
    float digitsScale, digitPaddingRight, numberPaddingRight;
  };
  explicit MissionProgressText(const Style& style);

  // Without groups it shows dashes.
  void Update(const std::optional<std::vector<int>>& groups, std::string_view unit, bool digitsShown, float unitY);
  float TextWidth() const { return unit_->x + unit_->width(); }

 private:
  std::shared_ptr<JPNDigitsText> digits_;
  std::shared_ptr<TextField> unit_;
};

}  // namespace game
