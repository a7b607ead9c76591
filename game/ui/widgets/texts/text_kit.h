// The texts of the vector screens: faces, colours, ready-made styles, and fields that are used again.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/enum_names.h"
#include "game/base/view/text_utils.h"
#include "game/ui/widgets/texts/text_colors.h"
#include "game/ui/widgets/views/view.h"

namespace game {

namespace FontFace {
inline constexpr const char *RODIN = "FOT-Rodin Pro", *MODEMIN = "FOT-ModeMinA Std", *MARVERICK = "Maverick",
                            *MARVERICK_ITALIC = "Maverick Italic";
}

enum class FMT {
  MODEMIN_BLACK_48,
  MODEMIN_BLACK_44,
  MODEMIN_BLACK_40,
  MODEMIN_WHITE_48,
  MODEMIN_WHITE_44,
  MODEMIN_WHITE_36,
  MODEMIN_WHITE_35,
  RODIN_WHITE_34,
  RODIN_WHITE_32,
  RODIN_WHITE_29,
  RODIN_WHITE_29_TINY_LINE,
  RODIN_WHITE_28_TINY_LINE,
  RODIN_WHITE_27,
  RODIN_WHITE_26,
  RODIN_WHITE_25,
  MINCHO_53,
  GOTHIC_39,
  MINCHO_44,
  GOTHIC_32,
};

namespace CorvaneText {

inline constexpr const char *FONT_MINCYO = FontFace::MODEMIN, *FONT_GOTHIC = FontFace::RODIN,
                            *FONT_NUMBER = FontFace::MARVERICK, *FONT_NUMBER_ITALIC = FontFace::MARVERICK_ITALIC;

std::shared_ptr<TextFormat> CreateFormat(std::string_view fontName, const Color& color, float fontSize, int align,
                                         bool wordWrap = false, float lineHeight = 1.2f);
std::shared_ptr<TextFormat> CreateFormat_JP(FMT format);   // a new one
std::shared_ptr<TextFormat> GetTextFormat_JP(FMT format);  // shared: not to be changed
std::shared_ptr<TextField> CreateTF(std::string_view fontface, int size, std::uint32_t color, int align = 0,
                                    float leading = 1.2f, float letterSpacing = 2);
std::shared_ptr<TextField> CreateField(std::shared_ptr<TextFormat> format);
// The field wraps as the format says and becomes three lines high.
void SetTextFormat(TextField& field, std::shared_ptr<TextFormat> format);

}  // namespace CorvaneText

namespace EngineTTFBitmapTextFieldExtensions {
void FitToWidth(TextField& target, float maxWidth);  // presses the text together where it would be wider
}

// Pools of fields; each cell of a list borrows its own.
enum class TTFCacheKey {
  UNKNOWN = 0,
  CARD_DETAIL_SKILL_DESC = 1,
  CHARACTER_NAME = 2,
  CLASS_MATCH_STATUS = 3,
  CLASS_NAME = 4,
  CELL_USER_COMMENT = 5,
  CELL_DESCRIPTION = 6,
  CELL_XP = 7,
  CELL_VC_NAME = 8,
  CELL_VC_DESC = 9,
  CELL_VC_SALE_TO_TIME = 10,
  CELL_VC_SALE_REMAIN_COUNT = 11,
  COLOSSEUM_REWARD_CELL = 12,
  BONUS_PLATE_TEXT = 13,
  BASIC_BANNER_CELL_MESSAGE = 14,
  MISSION_CELL = 15,
  COMMON = 16,
  GIFTBOX_CELL = 17,
};

namespace TTFCache {
// Only COMMON gives a field as new, in that format; the others give one as it was left.
std::shared_ptr<TextField> Get(TTFCacheKey key, const std::shared_ptr<TextFormat>& format);
void Cache(const std::shared_ptr<TextField>& field);  // back into its pool, off its parent, with no text
bool Empty(TTFCacheKey key);
}  // namespace TTFCache

// A label that borrows its field.
class CachedText : public AppDisplayObjectContainer {
 public:
  void AddText(const std::shared_ptr<TextFormat>& format);
  std::string Text() const;  // nothing without a field
  void SetText(std::string_view text);
  bool Empty() const { return TTFCache::Empty(key_); }  // no field lies ready
  bool MouseEnabled() const { return field_ && field_->mouseEnabled; }
  void SetMouseEnabled(bool enabled);
  void Destroy() override;

 protected:
  TTFCacheKey key_ = TTFCacheKey::UNKNOWN;
  std::shared_ptr<TextField> field_;
};

// A text with a black copy behind it.
class DropshadowTextView : public AppDisplayObjectContainer, public ICustomTTFBitmapTextField {
 public:
  DropshadowTextView(const std::shared_ptr<TextFormat>& labelFormat, float toWidth, float toHeight, float offsetX = 0,
                     float offsetY = 4);
  std::shared_ptr<TextField> Label, Shadow;

  const TextField& FrontTextField() const override { return *Label; }
  void SetText(std::string_view text) override;
  void SetTextFormat(std::shared_ptr<TextFormat> format) override;
  float Width() const { return Label->width(); }
  void SetTextWidth(float width);  // of both fields
  float Height() const { return Label->height(); }
  bool MultilineEneble() const { return Label->multiline(); }
  void SetMultilineEneble(bool multiline);
  void Destroy() override;
};

// The largest size at which a skill's description fits its plate.
struct SkillDescriptionLayoutInfo {
  explicit SkillDescriptionLayoutInfo(std::string_view description, bool isTwinView = false);
  std::shared_ptr<TextFormat> Format;
  int OffsetY = 0;
};

}  // namespace game
