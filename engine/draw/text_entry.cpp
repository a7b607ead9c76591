/*
 * Typed text, pasted text, deletions and what an input method composed all pass through Replace,
 * which filters and shortens the new piece and puts the cursor behind it. Window events arrive in
 * Take, which lets keys through to TakeKey only while nothing is being composed. Cursor and anchor
 * are byte offsets into the text, but layouts count UTF-16 units, so places are converted in both
 * directions. Line moves, presses and drags rely on the layout and matrix last given to ShowAs.
 */
#include "engine/draw/text_entry.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/draw/window.h"
#include "engine/run/time.h"

namespace engine {

// --- What a field lets through

std::string TextRule::Convert(std::string_view text) const {
  std::string left(text);
  // Line breaks and tabs go here. The parameter is unsigned so that the bytes of UTF-8 sequences
  // do not count as negative and vanish.
  std::erase_if(left, [](unsigned char c) { return c < ' '; });
  for (const Converter converter : converters) left = converter(left);
  return left;
}

std::string TextRule::Apply(std::string_view text) const {
  std::string left = Convert(text);
  if (characterLimit <= 0) return left;
  const std::size_t end = ByteOfUtf16(left, static_cast<std::size_t>(characterLimit));
  // Moves the cut back to the beginning of a letter, so that one straddling the limit goes as a
  // whole.
  left.resize(BeginOfUnit(left, end, TextUnit::LETTER));
  return left;
}

// --- The text

TextEntry::TextEntry(std::string_view text, TextRule rule, Kind keyboard) : kind(keyboard), rule_(std::move(rule)) {
  SetText(text);
}

void TextEntry::SetText(std::string_view text) {
  text_ = rule_.Apply(text);
  MoveTo(text_.size());
}

void TextEntry::Close() {
  // Cleared before TakeOver, which would otherwise switch text input on again. A second call, such
  // as the destructor's, does nothing.
  if (!std::exchange(isOpen_, false)) return;
  TakeOver();
  if (HasGameScreen()) GameScreen().SetTextInput(false);
}

// Forbidden signs go before anything is cut; what is too long then is what was typed, not what stood there.
void TextEntry::Replace(std::size_t from, std::size_t to, std::string_view typed) {
  const std::string before = text_.substr(0, from), after = text_.substr(to);
  std::string piece = rule_.Convert(typed);
  std::string text = rule_.Convert(before + piece + after);
  const auto limit = static_cast<std::size_t>(std::max(rule_.characterLimit, 0));
  // Each round shortens only the typed piece and converts anew, since converters may change the
  // length. With a limit of 5, "xyz" typed behind "abcd" makes 7 units: 2 are in excess, "x"
  // stays, and the text is "abcdx". An empty piece ends the loop even if the rest is still too
  // long.
  for (std::size_t length; limit > 0 && !piece.empty() && (length = Utf16Length(text)) > limit;) {
    const std::size_t own = Utf16Length(piece), excess = std::min(length - limit, own);
    piece.resize(BeginOfUnit(piece, ByteOfUtf16(piece, own - excess), TextUnit::LETTER));
    text = rule_.Convert(before + piece + after);
  }
  text_ = std::move(text);
  // Converting only the part up to the cursor tells where it lands once converters have added or
  // removed signs; the minimum keeps it inside the text.
  MoveTo(std::min(rule_.Convert(before + piece).size(), text_.size()));
}

// What the field puts there itself, such as the blanks in a number, comes back at once: then the next letter goes, too.
void TextEntry::Erase(Step& step, TextUnit unit) {
  if (cursor_ != anchor_) return Insert("");
  const std::string before = text_;
  const std::size_t start = cursor_;
  // Each round removes one unit more, counted from the same start in the old text, until the text
  // differs or its edge is reached. If a converter restores the blank in "1 234", Backspace behind
  // it next removes "1 " and leaves "234".
  for (std::size_t end = start, next; text_ == before && (next = step(before, end, unit)) != end; end = next)
    Replace(std::min(start, next), std::max(start, next), "");
}

void TextEntry::Copy() const {
  if (cursor_ != anchor_ && HasGameScreen())
    GameScreen().SetClipboard(text_.substr(MarkBegin(), MarkEnd() - MarkBegin()));
}

// --- The cursor

void TextEntry::MoveTo(std::size_t cursor, bool isMarking, bool isLineEnd) {
  cursor_ = cursor;
  isLineEnd_ = isLineEnd;
  // Unless marking, the anchor follows the cursor, which leaves nothing marked.
  if (!isMarking) anchor_ = cursor;
  usedAt_ = GameTime().RealtimeSinceStartup();
}

void TextEntry::MoveTo(const TextSpot& spot, bool isMarking) {
  MoveTo(BeginOfUnit(text_, ByteOfUtf16(text_, spot.index), TextUnit::LETTER), isMarking, spot.isLineEnd);
}

void TextEntry::MoveToLine(int step, bool isMarking) {
  const int line = LineOf(layout_, Cursor()) + step;
  if (line < 0) return MoveTo(0, isMarking);
  if (line >= static_cast<int>(layout_.lineWidths.size())) return MoveTo(text_.size(), isMarking);
  // Keeps the caret's present x, so the cursor lands at the nearest gap between letters in the new
  // line.
  MoveTo(SpotInLine(layout_, line, CaretAt(layout_, Cursor()).x), isMarking);
}

// --- Keys

void TextEntry::Take(const WindowEvent& event) {
  using Kind = WindowEvent::Kind;
  // Only the next event is compared with what was taken over, so the same words typed later are
  // not swallowed.
  const std::string handedOver = std::exchange(takenOver_, "");
  if (event.kind == Kind::TEXT) {
    composing_.clear();
    if (event.text != handedOver) Insert(event.text);
  } else if (event.kind == Kind::COMPOSING) {
    // An empty composition may come just before the text itself, so the memory is kept for one
    // more event.
    if (event.text.empty()) takenOver_ = handedOver;
    if (!event.text.empty() && cursor_ != anchor_) Insert("");
    composing_ = event.text;
    const auto length = static_cast<int>(Utf16Length(composing_));
    // A negative start puts the cursor at the end. Otherwise the part is held within the
    // composition: of 4 units, start 1 and count 9 give 1 to 4.
    const int begin = event.chosen < 0 ? length : std::min(event.chosen, length);
    chosenBegin_ = static_cast<uint32_t>(begin);
    chosenEnd_ = static_cast<uint32_t>(std::clamp(begin + event.chosenCount, begin, length));
    usedAt_ = GameTime().RealtimeSinceStartup();
  } else if (composing_.empty()) {  // else the keys are the input method's
    TakeKey(event);
  }
}

void TextEntry::TakeKey(const WindowEvent& event) {
  const std::string& key = event.text;
  const bool isMarking = event.isShift, isMarked = cursor_ != anchor_;
  const TextUnit unit = event.isControl ? TextUnit::WORD : TextUnit::LETTER;
  // Far beyond either end of a line, so SpotInLine returns its first or last spot.
  constexpr float FAR = 1e9f;
  // Without Shift, Left and Right first collapse a marked part to that side. Home and End with
  // Control, and Delete with Shift, must be tested before the plain keys.
  if (key == "Left")
    MoveTo(isMarked && !isMarking ? MarkBegin() : StepBack(text_, cursor_, unit), isMarking);
  else if (key == "Right")
    MoveTo(isMarked && !isMarking ? MarkEnd() : StepOn(text_, cursor_, unit), isMarking);
  else if (key == "Up" || key == "Down")
    MoveToLine(key == "Up" ? -1 : 1, isMarking);
  else if (key == "Home" && event.isControl)
    MoveTo(0, isMarking);
  else if (key == "End" && event.isControl)
    MoveTo(text_.size(), isMarking);
  else if (key == "Home" || key == "End")
    MoveTo(SpotInLine(layout_, LineOf(layout_, Cursor()), key == "Home" ? -FAR : FAR), isMarking);
  else if (key == "Backspace")
    Erase(StepBack, unit);
  else if (key == "Delete" && event.isShift)
    TakeShortcut('X');
  else if (key == "Delete")
    Erase(StepOn, unit);
  else if (key == "Insert" && (event.isControl || event.isShift))
    TakeShortcut(event.isControl ? 'C' : 'V');
  else if (event.isControl && key.size() == 1)
    TakeShortcut(key[0]);
}

void TextEntry::TakeShortcut(char letter) {
  if (letter == 'A') {
    // Set first, because a marking move leaves the anchor where it is.
    anchor_ = 0;
    MoveTo(text_.size(), true);
  }
  if (letter == 'C' || letter == 'X') Copy();
  if (letter == 'X') Insert("");
  if (letter != 'V' || !HasGameScreen()) return;
  if (const std::string text = GameScreen().Clipboard(); !text.empty()) Insert(text);  // it may hold a picture
}

void TextEntry::TakeOver() {
  if (composing_.empty()) return;
  const std::string text = std::exchange(composing_, "");
  Insert(text);
  takenOver_ = text;
  if (isOpen_ && HasGameScreen()) GameScreen().SetTextInput(true);
}

// --- The mouse

void TextEntry::Press(int64_t finger, Vector2 place) {
  constexpr double SOON = 0.4;  // seconds
  constexpr float NEAR = 12;    // pixels
  // Touches count y from the bottom, the layout's matrix from the top.
  const Vector2 onScreen{place.x, static_cast<float>(GameScreen().Height()) - place.y};
  const double now = GameTime().RealtimeSinceStartup();
  const bool isAgain = presses_ > 0 && now - pressedAt_ < SOON && Distance(onScreen, pressed_) < NEAR;
  const bool isNumber = presses_ == 0 && kind == Kind::NumberPad;  // is typed anew rather than corrected
  // Quick presses near each other count 1, 2, 3 and then 1 again.
  presses_ = isAgain ? presses_ % 3 + 1 : 1;
  finger_ = finger;
  pressed_ = onScreen;
  pressedAt_ = now;
  MoveTo(SpotAt(layout_, toScreen_.Inverse() * onScreen), false);
  if (isNumber) TakeShortcut('A');
  if (presses_ == 1) return;
  const bool isWord = presses_ == 2;
  // At the end of the text no letter follows the cursor, so the last one counts as touched.
  const std::size_t touched = cursor_ == text_.size() ? StepBack(text_, cursor_, TextUnit::LETTER) : cursor_;
  anchor_ = isWord ? BeginOfUnit(text_, touched, TextUnit::WORD) : 0;
  MoveTo(isWord ? EndOfUnit(text_, touched, TextUnit::WORD) : text_.size(), true);
}

void TextEntry::DragTo(Vector2 onScreen) {
  constexpr float TREMOR = 4;  // pixels
  // Keeps a trembling finger from shrinking the word or text that a repeated press has just
  // marked.
  if (presses_ > 1 && Distance(onScreen, pressed_) < TREMOR) return;
  MoveTo(SpotAt(layout_, toScreen_.Inverse() * onScreen), true);
}

// --- What is seen

std::string TextEntry::Shown() const {
  return std::string(text_).insert(cursor_, composing_);
}

TextSpot TextEntry::Cursor() const {
  if (composing_.empty()) return {IndexOf(cursor_), isLineEnd_};
  return {IndexOf(cursor_) + chosenEnd_};
}

void TextEntry::ShowAs(TextLayout layout, const Matrix& toScreen) {
  layout_ = std::move(layout);
  toScreen_ = toScreen;
  if (!isOpen_ || !HasGameScreen()) return;
  // The caret has no width of its own, so the area gets a narrow one at the part being converted.
  Rectangle area = CaretAt(layout_, {IndexOf(cursor_) + chosenBegin_, isLineEnd_});
  area.width = area.height / 16;
  area.height *= 1.15f;  // with the line below it
  GameScreen().SetTextInputArea(toScreen_.Around(area));
}

void TextEntry::DrawMarks(Painter& painter, const Matrix& matrix, const Color& ink) const {
  constexpr float MARKED = 0.3f, LINE = 1 / 16.0f, CHOSEN_LINE = 1 / 8.0f;
  const auto underline = [&](uint32_t from, uint32_t to, float thickness) {
    for (const Rectangle& area : AreasOf(layout_, from, to)) {
      const float height = area.height * thickness;
      DrawRectangle(painter, matrix, {area.x, area.Bottom() - height / 2, area.width, height}, ink);
    }
  };
  if (!composing_.empty()) {
    const uint32_t begin = IndexOf(cursor_);
    underline(begin, begin + static_cast<uint32_t>(Utf16Length(composing_)), LINE);
    underline(begin + chosenBegin_, begin + chosenEnd_, CHOSEN_LINE);
  } else {
    for (const Rectangle& area : AreasOf(layout_, IndexOf(MarkBegin()), IndexOf(MarkEnd())))
      DrawRectangle(painter, matrix, area, ink.WithAlpha(ink.a * MARKED));
  }
  // It blinks, but not for ever: a screen that nobody uses stands still.
  constexpr double AWAKE = 10;  // seconds
  const double unused = GameTime().RealtimeSinceStartup() - usedAt_;
  // Shown in the first half of each second since the last use: visible at 3.2, hidden at 3.7, and
  // steady from 10 on.
  if (unused < AWAKE && std::fmod(unused, 1) >= 0.5) return;
  Rectangle caret = CaretAt(layout_, Cursor());
  caret.width = caret.height / 11;
  caret.x -= caret.width / 2;
  DrawRectangle(painter, matrix, caret, ink);
}

}  // namespace engine
