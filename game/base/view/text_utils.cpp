/*
 * Fits texts to a given space and colours parts of them. Colour tags are first turned into plain
 * text plus runs counted in UTF-16 units, which are then applied to the field. The automatic sizes
 * share one method: measure the text at the smallest size, cut it if it is too wide even there,
 * then scale the size up in proportion to the room left. Formatter does this for vector fields by
 * adding up glyph advances, SetTextWithAutoSize for canvas elements by asking the element itself
 * for its preferred width.
 */
#include "game/base/view/text_utils.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "engine/base/number_text.h"
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_rect.h"
#include "game/base/text/html_utils.h"

namespace game {
namespace {

// The whole view must be hexadecimal: "ff00" gives 65280, while "ffg", an empty view or a number
// beyond 32 bits gives nothing.
std::optional<std::uint32_t> ReadHex(std::string_view digits) {
  std::uint32_t value = 0;
  auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  if (digits.empty() || error != std::errc() || end != digits.data() + digits.size()) return std::nullopt;
  return value;
}

struct ColoredRun {
  std::size_t begin, end;  // in UTF-16 units, the end not included
  Color color;
};

// Takes the tags out of the text; nothing when a colour is no number.
std::optional<std::string> TakeColors(std::string_view value, std::vector<ColoredRun>& runs) {
  // The enclosed text is matched as short as possible, so two coloured words in one text become
  // two runs instead of one that reaches to the last closing tag.
  static const Regex tag(
      R"((?<begin><font\s+[^>]*color\s*=\s*(?:(?<quote>["'])(?<color>.*?)\k<quote>|(?<color>[^\s>]+))[^>]*>))"
      R"((?<text>(.|\n)*?)</font>)",
      RegexFlags::IgnoreCase | RegexFlags::Multiline);
  std::string plain;
  std::size_t done = 0, length = 0;
  // Positions in the source count bytes but runs count UTF-16 units, so the length is kept
  // separately. For "a<font color=#ff0000>bc</font>d" the plain text is "abcd" and the run goes
  // from 1 to 3.
  auto append = [&](std::string_view part) {
    plain += part;
    length += Utf16Length(part);
  };
  for (const RegexMatch& match : tag.Matches(value)) {
    std::string_view color = match["color"];
    // Skips the leading # sign. The limit keeps substr from throwing on an empty colour, which
    // ReadHex then refuses.
    auto rgb = ReadHex(color.substr(std::min<std::size_t>(color.size(), 1)));
    if (!rgb) return std::nullopt;
    append(value.substr(done, match.Position() - done));
    std::size_t begin = length;
    append(match["text"]);
    runs.push_back({begin, length, Color::FromHex(*rgb)});
    done = match.Position() + match.Text().size();
  }
  append(value.substr(done));
  return plain;
}

float Reach(const std::vector<TextUtils::CharacterEnd>& ends) {
  return ends.empty() ? 0 : ends.back().width;
}

// Takes width to grow in proportion to size, with `needed` measured at the smallest size. With
// sizes 20 to 36, 300 available and 200 needed give 30; 400 available gives 40, lowered to 36; 100
// gives 10, raised to 20. `needed` must not be zero, which the callers check.
float SizeThatFills(float available, float needed, const TextUtils::AutoSizing& sizing) {
  float size = available / needed * sizing.min;
  return size < sizing.min ? sizing.min : std::min(size, sizing.max);
}

}  // namespace

void HtmlUtils::SetHtmlText(TextField& target, std::string_view value, int maxLength, std::string_view truncateString) {
  std::vector<ColoredRun> runs;
  auto plain = TakeColors(value, runs);
  // TakeColors may have stored runs before it met the broken colour; they belong to the text
  // without tags and would colour the wrong characters here.
  if (!plain) runs.clear();
  std::string text = plain ? std::move(*plain) : std::string(value);
  // Tags no longer count at this point, unless the text is shown as it stands. With a limit of 5,
  // "abcdefg" becomes "abcd...", so the mark can take the result past the limit.
  if (maxLength > 0 && Utf16Length(text) > static_cast<std::size_t>(maxLength)) {
    text = std::string(Utf16Cut(text, 0, static_cast<std::size_t>(maxLength) - 1)).append(truncateString);
  }
  target.SetText(text);
  std::size_t length = Utf16Length(text);
  for (const ColoredRun& run : runs) {
    // After a cut a run may reach past the text, or start past it and be skipped. The field takes
    // the last character as included, hence the 1 less: a run from 1 to 3 colours 1 and 2.
    std::size_t end = std::min(run.end, length);
    if (run.begin < end) target.AddCharacterColor(static_cast<int>(run.begin), static_cast<int>(end) - 1, run.color);
  }
}

std::string HtmlUtils::Text(std::string_view text, const Color& color) {
  std::string digits;
  for (float part : {color.r, color.g, color.b}) {
    // Clamping keeps each part at two digits; 0.5 becomes 128, written 80. Alpha is not carried
    // over.
    digits += HexText(static_cast<std::uint64_t>(std::lround(std::clamp(part, 0.0f, 1.0f) * 255)), 2);
  }
  return FormatHtmlColor_Canvas(text, ToUpper(digits));
}

std::pair<std::string, std::string> TextUtils::Split(std::string_view text, std::string_view mark) {
  std::vector<std::string> pieces = engine::Split(text, "×");
  return {pieces[0], pieces.size() > 1 ? std::string(mark) + pieces[1] : ""};
}

// Widths add up from the start, letter spacing included. A character with no advance gets no entry
// but still moves the index, and one above 0xFFFF moves it by 2, so indexes stay valid for
// Utf16Cut. It requests no glyphs itself; TextWidth and Formatter do so before they call it.
std::vector<TextUtils::CharacterEnd> TextUtils::CalculateTextWidth(const TextField& field, std::string_view text,
                                                                   float fontSize) {
  std::vector<CharacterEnd> ends;
  float width = 0;
  int index = 0;
  for (std::size_t position = 0; position < text.size();) {
    char32_t character = NextCharacter(text, position);
    if (float advance = field.GetAdvance(character, static_cast<int>(fontSize)); advance != 0) {
      width += advance + field.textFormat()->letterSpacing;
      ends.push_back({index, width});
    }
    index += character > 0xFFFF ? 2 : 1;
  }
  return ends;
}

float TextUtils::TextWidth(const TextField& field, float fontSize) {
  field.RequestGlyphs(field.text(), static_cast<int>(fontSize));
  return Reach(CalculateTextWidth(field, field.text(), fontSize));
}

TextUtils::FittedText TextUtils::Formatter(const TextField& field, std::string_view text, float fieldWidth,
                                           const AutoSizing& sizing) {
  field.RequestGlyphs(std::string(text).append(sizing.trailing).append(sizing.truncate), static_cast<int>(sizing.min));
  auto measure = [&](std::string_view part) { return CalculateTextWidth(field, part, sizing.min); };
  float truncateWidth = Reach(measure(sizing.truncate)), trailingWidth = Reach(measure(sizing.trailing));
  std::vector<CharacterEnd> ends = measure(text);
  float textWidth = Reach(ends);

  std::string shown(text);
  if (trailingWidth + textWidth > fieldWidth && !sizing.truncate.empty()) {
    for (const CharacterEnd& end : ends) {
      // Holds the width of the first stretch that leaves no room for the mark and the trailing
      // text, so the size computed below comes out as the smallest.
      textWidth = end.width;
      if (truncateWidth + textWidth + trailingWidth < fieldWidth) continue;
      shown =
          std::string(Utf16Cut(text, 0, static_cast<std::size_t>(std::max(end.index - 1, 0)))).append(sizing.truncate);
      break;
    }
  }
  auto format = std::make_shared<TextFormat>(*field.textFormat());  // others may share the field's own
  // Room for the mark is counted even when nothing was cut: a field of 100, a text of 40 and a
  // mark of 10 at size 20 give 100 / 50 * 20 = 40, before the upper limit.
  format->size = textWidth == 0 ? std::min(sizing.min, sizing.max)
                                : SizeThatFills(fieldWidth, textWidth + truncateWidth + trailingWidth, sizing);
  return {shown.append(sizing.trailing), std::move(format)};
}

void TextUtils::SetTextWithAutoSize(CanvasText& element, std::string_view text, const AutoSizing& sizing,
                                    const Borders& padding) {
  constexpr float ANY_WIDTH = 1e6f;
  // Measuring overwrites the element's text, so what was measured last stays there until it is
  // replaced. The huge width keeps the text from wrapping.
  auto widthOf = [&](std::string_view shown) {
    element.text = shown;
    return element.PreferredSize(ANY_WIDTH).x;
  };
  const std::string whole = std::string(text).append(sizing.trailing);
  element.fontSize = sizing.min;
  // The padding is already taken off `available`; margins left on while measuring could count it
  // twice. They are set again once measuring is done.
  element.margins = {};
  float needed = widthOf(whole);
  float available = RectOf(element.Object()).Size().x - padding.left - padding.right;
  if (available <= 0 || whole.empty()) {
    element.fontSize = 0;
    return;
  }

  float endWidth = 0;
  if (needed > available && !sizing.truncate.empty()) {
    const std::string end = std::string(sizing.truncate).append(sizing.trailing);
    endWidth = widthOf(end);
    for (std::size_t count = 1, length = Utf16Length(text); count <= length; ++count) {
      // With characters and end mark 10 wide each and 50 available, counts 1 to 3 pass and 4 does
      // not (50 > 50 fails), so three characters and the mark remain.
      if (available > endWidth + widthOf(Utf16Cut(text, 0, count))) continue;
      element.text = std::string(Utf16Cut(text, 0, count - 1)) + end;
      break;
    }
  }
  element.margins = padding;
  element.fontSize =
      needed == 0 ? std::min(sizing.min, sizing.max) : SizeThatFills(available, needed + endWidth, sizing);
}

void TextUtils::AutoSize(CanvasText& element, const AutoSizing& sizing, const Borders& padding) {
  // Works on a copy, because the element's own text is overwritten while it is being measured.
  SetTextWithAutoSize(element, std::string(element.text), sizing, padding);
}

void TextUtils::FitHeightFontSize(CanvasText& element, float minSize, float maxSize) {
  const Vector2 room = RectOf(element.Object()).Size();
  // Starts at the largest size and goes down by 1, so the first size that fits is the one kept.
  // Height is measured at the element's width, with wrapped lines counted; at `minSize` it stops
  // even if the text is still too high.
  element.fontSize = maxSize;
  while (room.y < element.PreferredSize(room.x).y && element.fontSize > minSize) --element.fontSize;
}

}  // namespace game
