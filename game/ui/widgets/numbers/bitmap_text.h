// Short texts and numbers that are put together from the frames of a clip.
#pragma once

#include "game/ui/widgets/numbers/bitmap_font_display.h"

namespace game {

enum class BitmapTextType { PIECE, POWER_UP, COUNTER, STAGE_NO };
enum class TextBaseline { TOP, MIDDLE, BOTTOM };

// The frame of a glyph's "chars_mc" is its character's code.
class BitmapText : public AppDisplayObjectContainer {
 public:
  using Alignment = BitmapFontDisplay::Align;
  BitmapText(BitmapTextType type, Alignment align, TextBaseline baseline);

  // These take effect with the next text.
  float CharRotation = 0, LetterSpace;
  Alignment Align;
  const BitmapTextType Type;

  const std::string& Text() const { return text_; }
  void SetText(std::string text);
  void FontSize(int size, int normal);
  void AdjustMaxWidth(float maxWidth);  // from now on; 0 and less: any

 private:
  TextBaseline baseline_;
  std::string text_;
  float maxWidth_ = -1, fontScale_ = 0, blankWidth_ = 0;
};

// Fills the clips "digit_0" and on from the left; what is left over is hidden.
class DigitNumberView : public AppDisplayObjectContainer {
 public:
  DigitNumberView(std::shared_ptr<MovieClip> asset, int value, int digit, float adjustDigitsX);
};

}  // namespace game
