/*
 * Builds text formats from a table of styles, lends out text fields from pools, and fits texts
 * into a given space. A field from TTFCache::Get carries its pool's key in userData, and Cache
 * uses that key to put it back. CachedText and DropshadowTextView borrow their fields this way and
 * return them in Destroy, so both depend on Destroy being called. SkillDescriptionLayoutInfo
 * measures with a field of its own and keeps only the format it found.
 */
#include "game/ui/widgets/texts/text_kit.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <map>
#include <utility>

#include "engine/base/text.h"
#include "engine/display/tweener.h"
#include "engine/run/loop_state.h"

namespace game {

// --- Formats

namespace CorvaneText {
namespace {

constexpr Color CREAM = ColorUtils::HexToColor(CorvaneColor::WHITE), INK = ColorUtils::HexToColor(CorvaneColor::BLACK);

// One row of STYLES. The number of an FMT value is the index of its row, so a value put into the
// middle of the enum needs its row at the same place.
struct Style {
  const char* font;
  float size;
  Color color;
  float letterSpacing, lineHeight;
};

// In the order of FMT.
constexpr std::array STYLES{
    Style{FONT_MINCYO, 48, INK, 2, 1.2f},
    Style{FONT_MINCYO, 44, INK, 2, 1.2f},
    Style{FONT_MINCYO, 40, INK, 2, 1.2f},
    Style{FONT_MINCYO, 48, CREAM, 2, 1.2f},
    Style{FONT_MINCYO, 44, CREAM, 2, 1.2f},
    Style{FONT_MINCYO, 36, CREAM, 0, 1.2f},
    Style{FONT_MINCYO, 35, CREAM, 1, 1.2f},
    Style{FONT_GOTHIC, 34, CREAM, 0, 1.35f},
    Style{FONT_GOTHIC, 32, CREAM, 0, 1.31f},
    Style{FONT_GOTHIC, 29, CREAM, 0, 1.4f},
    Style{FONT_GOTHIC, 29, CREAM, 0, 1.1f},
    Style{FONT_GOTHIC, 28, CREAM, 0, 1.2f},
    Style{FONT_GOTHIC, 27, CREAM, 0, 1.2f},
    Style{FONT_GOTHIC, 26, CREAM, 0, 1.1f},
    Style{FONT_GOTHIC, 25, CREAM, 0, 1.1f},
    Style{FONT_MINCYO, 53, COLOR_BROWN_DARK, 0, 1},
    Style{FONT_GOTHIC, 39, COLOR_BROWN_DARK, 0, 1},
    Style{FONT_MINCYO, 44, Color{0, 0, 0, 1}, 0, 1},
    Style{FONT_GOTHIC, 32, Color{0, 0, 0, 1}, 0, 1},
};
// GOTHIC_32 is the last value, 18, so there must be 19 rows. This notices a missing row, but not
// two rows in the wrong order; a value added after GOTHIC_32 has to take its place here.
static_assert(STYLES.size() == static_cast<size_t>(FMT::GOTHIC_32) + 1);

}  // namespace

std::shared_ptr<TextFormat> CreateFormat(std::string_view fontName, const Color& color, float fontSize, int align,
                                         bool wordWrap, float lineHeight) {
  auto format = std::make_shared<TextFormat>();
  format->font = fontName;
  format->color = color;
  format->size = fontSize;
  format->align = align;
  format->wordWrap = wordWrap;
  format->lineHeight = lineHeight;
  return format;
}

// A value outside the table makes at() throw, whereas GetTextFormat_JP falls back to a default.
// Letter spacing is set separately because CreateFormat does not take it.
std::shared_ptr<TextFormat> CreateFormat_JP(FMT format) {
  const Style& style = STYLES.at(static_cast<size_t>(format));
  auto made = CreateFormat(style.font, style.color, style.size, TextFormat::LEFT, true, style.lineHeight);
  made->letterSpacing = style.letterSpacing;
  return made;
}

std::shared_ptr<TextFormat> GetTextFormat_JP(FMT format) {
  // Made once, at the first call; later callers get the same objects, so a change to one would
  // show wherever that style is used.
  static const auto formats = [] {
    std::array<std::shared_ptr<TextFormat>, STYLES.size()> made;
    for (size_t i = 0; i < made.size(); ++i) made[i] = CreateFormat_JP(static_cast<FMT>(i));
    return made;
  }();
  const auto index = static_cast<size_t>(format);
  // A negative value turns into a huge index in the cast and so ends at the default too.
  return formats[index < formats.size() ? index : static_cast<size_t>(FMT::RODIN_WHITE_32)];
}

std::shared_ptr<TextField> CreateTF(std::string_view fontface, int size, std::uint32_t color, int align, float leading,
                                    float letterSpacing) {
  auto format = CreateFormat(fontface, ColorUtils::HexToColor(static_cast<int>(color)), static_cast<float>(size), align,
                             true, leading);
  format->letterSpacing = letterSpacing;
  return std::make_shared<TextField>(std::move(format));
}

std::shared_ptr<TextField> CreateField(std::shared_ptr<TextFormat> format) {
  auto field = std::make_shared<TextField>();
  SetTextFormat(*field, std::move(format));
  return field;
}

// Without a format the field stays as it was. The height follows from the size, so a size of 32
// gives 96; a caller that wants another height must set it afterwards.
void SetTextFormat(TextField& field, std::shared_ptr<TextFormat> format) {
  if (!format) return;
  field.SetMultiline(format->wordWrap);
  field.SetHeight(format->size * 3);
  field.SetTextFormat(std::move(format));
}

}  // namespace CorvaneText

void EngineTTFBitmapTextFieldExtensions::FitToWidth(TextField& target, float maxWidth) {
  // Allows one full font size for each UTF-16 unit, so narrow letters may be pressed together
  // earlier than they need. At size 30, ten characters give 300; with a maxWidth of 240 the scale
  // is 0.8 and the field 300 wide, which shows as 240. An empty text gives 0 and keeps scale 1.
  // Text and format must be set before the call.
  const float estimated = target.textFormat()->size * static_cast<float>(Utf16Length(target.text()));
  const bool isTooWide = maxWidth < estimated;
  target.scaleX = isTooWide ? maxWidth / estimated : 1;
  target.SetWidth(isTooWide ? estimated : maxWidth);
}

// --- Pools

namespace TTFCache {
namespace {

using Pools = std::map<TTFCacheKey, std::deque<std::shared_ptr<TextField>>>;

}  // namespace

std::shared_ptr<TextField> Get(TTFCacheKey key, const std::shared_ptr<TextFormat>& format) {
  // The first use of a key creates its empty pool.
  auto& pool = LoopState<Pools>()[key];
  std::shared_ptr<TextField> field;
  if (pool.empty()) {
    field = CorvaneText::CreateField(format);
    field->userData = static_cast<int>(key);
  } else {
    field = std::move(pool.front());
    pool.pop_front();
  }
  // A field taken from one of these pools keeps its old format as well; the one passed in serves
  // only for a new field.
  if (key != TTFCacheKey::COMMON) return field;
  CorvaneText::SetTextFormat(*field, format);
  // The width of a fresh field, measured once, since the last borrower may have changed it. The
  // height is already reset by SetTextFormat.
  static const float WIDTH = TextField().width();
  field->visible = field->mouseEnabled = true;
  field->x = field->y = field->rotation = 0;
  field->scaleX = field->scaleY = field->alpha = 1;
  field->colorTransform = {};
  field->SetWidth(WIDTH);
  return field;
}

void Cache(const std::shared_ptr<TextField>& field) {
  if (!field) return;
  field->RemoveFromParent();
  const auto key = static_cast<TTFCacheKey>(field->userData);
  // Fields of UNKNOWN leave their parent but are not kept, so that pool stays empty and Get makes
  // a new field each time.
  if (key == TTFCacheKey::UNKNOWN) return;
  engine::RemoveTweens(*field);  // they would move it at its next user's
  field->SetText({});
  auto& pool = LoopState<Pools>()[key];
  // A field returned twice must not lie in the pool twice, or two borrowers would get the same
  // one.
  if (std::ranges::find(pool, field) == pool.end()) pool.push_back(field);
}

bool Empty(TTFCacheKey key) {
  return LoopState<Pools>()[key].empty();
}

}  // namespace TTFCache

// --- Labels

void CachedText::AddText(const std::shared_ptr<TextFormat>& format) {
  // A subclass has to set key_ before this; with UNKNOWN the field is never used again.
  field_ = AddChild(TTFCache::Get(key_, format));
}

std::string CachedText::Text() const {
  return field_ ? field_->text() : std::string();
}

void CachedText::SetText(std::string_view text) {
  if (field_) field_->SetText(text);
}

void CachedText::SetMouseEnabled(bool enabled) {
  if (field_) field_->mouseEnabled = enabled;
}

void CachedText::Destroy() {
  // field_ is null afterwards, so a second Destroy returns nothing to the pool and a late SetText
  // has no effect.
  TTFCache::Cache(std::exchange(field_, nullptr));
  AppDisplayObjectContainer::Destroy();
}

namespace {

// Works on a copy, because the label's format may be one that GetTextFormat_JP shares.
std::shared_ptr<TextFormat> ShadowFormat(const TextFormat& labelFormat) {
  auto format = std::make_shared<TextFormat>(labelFormat);
  format->color = {0, 0, 0, 1};
  return format;
}

}  // namespace

DropshadowTextView::DropshadowTextView(const std::shared_ptr<TextFormat>& labelFormat, float toWidth, float toHeight,
                                       float offsetX, float offsetY)
    : Label(TTFCache::Get(TTFCacheKey::COMMON, labelFormat)),
      Shadow(TTFCache::Get(TTFCacheKey::COMMON, ShadowFormat(*labelFormat))) {
  SetTextWidth(toWidth);
  // The shadow is added first so that it lies under the label. Without a positive toHeight both
  // keep the three lines that Get gave them.
  for (const auto& field : {Shadow, Label}) {
    if (toHeight > 0) field->SetHeight(toHeight);
    AddChild(field);
  }
  // COMMON fields start at 0, so the offset is also the distance from the label.
  Shadow->x += offsetX;
  Shadow->y += offsetY;
  Shadow->alpha = 0.5f;
}

void DropshadowTextView::SetText(std::string_view text) {
  if (Label) Label->SetText(text);
  if (Shadow) Shadow->SetText(text);
}

void DropshadowTextView::SetTextFormat(std::shared_ptr<TextFormat> format) {
  // The shadow's copy must be made before the format is moved into the label.
  Shadow->SetTextFormat(ShadowFormat(*format));
  Label->SetTextFormat(std::move(format));
}

void DropshadowTextView::SetTextWidth(float width) {
  Label->SetWidth(width);
  Shadow->SetWidth(width);
}

void DropshadowTextView::SetMultilineEneble(bool multiline) {
  Shadow->SetMultiline(multiline);
  Label->SetMultiline(multiline);
}

void DropshadowTextView::Destroy() {
  // Both fields may go to another borrower now. SetText still tests for them, but the other
  // methods may only be called before this.
  TTFCache::Cache(std::exchange(Label, nullptr));
  TTFCache::Cache(std::exchange(Shadow, nullptr));
  AppDisplayObjectContainer::Destroy();
}

// --- Descriptions of skills

SkillDescriptionLayoutInfo::SkillDescriptionLayoutInfo(std::string_view description, bool isTwinView)
    : OffsetY(isTwinView ? -4 : 0) {
  constexpr float LARGEST = 29, SMALLEST = 10, PLATE_WIDTH = 964;
  const float plateHeight = isTwinView ? 160 : 200;
  Format = CorvaneText::CreateFormat(FontFace::RODIN, ColorUtils::HexToColor(CorvaneColor::WHITE), LARGEST,
                                     TextFormat::LEFT, true, 1.4f);
  if (description.empty()) return;

  TextField field;
  field.SetMultiline(true);
  field.SetWidth(PLATE_WIDTH);
  // One character more: a text that just fits would touch the edge.
  HtmlUtils::SetHtmlText(field, std::string(description) + "M");
  // Takes one off the size until the text fits or size 10 is reached, where it may still be too
  // high. The field gets the format again after each change, so that textHeight is measured with
  // the new values.
  for (field.SetTextFormat(Format); field.textHeight() > plateHeight && Format->size > SMALLEST;
       field.SetTextFormat(Format)) {
    --Format->size;
    // Lines move closer together as the size falls: 1.4 at 29, about 1.09 at 20 and nearly 1 at
    // 10.
    Format->lineHeight = 1 + 0.4f * std::min(1.0f, std::pow(Format->size / LARGEST, 4.0f));
  }
}

}  // namespace game
