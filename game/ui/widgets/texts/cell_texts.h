// The texts and marks that the cells of lists share.
#pragma once

#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {

// The tag in "[tag]name" gets a colour of its own, on canvas screens.
std::string ColorStageName(std::string_view name);

class CellNameText : public CachedText {
 public:
  CellNameText(float maxWidth, int fontSize);
  TextField& FrontTextField() const { return *field_; }
};

class CellDescriptionText : public CachedText {
 public:
  CellDescriptionText(float maxWidth, float maxHeight);
};

// A large number in groups of four digits, each followed by its unit.
class JPNDigitsText : public AppDisplayObjectContainer {
 public:
  // A clip for each group, the lowest first; the frame after a group's number shows its unit.
  JPNDigitsText(const std::vector<std::shared_ptr<MovieClip>>& units, float digitsScale, NumberStyle style,
                float numberSize, float digitPaddingRight, float numberPaddingRight);
  void Update(const std::vector<int>& values);
  void Update();  // "--"

 private:
  struct Group {
    std::shared_ptr<BitmapFontDisplay> number;
    std::shared_ptr<MovieClip> unit;
  };
  std::vector<Group> groups_;
  float digitPaddingRight_, numberPaddingRight_;
};

class NotificationIconView : public AppDisplayObjectContainer {
 public:
  void Update(bool isVisible);
};

}  // namespace game
