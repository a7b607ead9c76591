// What is typed into a field, with all that a desktop's fields know: a cursor, a marked part, the clipboard, and what
// an input method is still composing. A field opens one with `Input::OpenKeyboard` and shows it in each frame; of keys
// and of the input method it hears from the input.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/text.h"
#include "engine/base/text_boundaries.h"
#include "engine/draw/text_layout.h"

namespace engine {

struct WindowEvent;

// What a field lets through. Its text is a single line, which may be wrapped.
struct TextRule {
  using Converter = std::string (*)(std::string_view text);
  std::vector<Converter> converters{};  // each gets what the one before it has left
  int characterLimit = 0;               // UTF-16 units; 0: any number

  std::string Convert(std::string_view text) const;
  std::string Apply(std::string_view text) const;  // converted first, then cut
};

class TextEntry {
 public:
  enum class Kind : uint8_t { Default, NumberPad, NamePhonePad };  // the keyboard that a phone shows on its screen

  TextEntry(std::string_view text, TextRule rule, Kind keyboard = Kind::Default);
  ~TextEntry() { Close(); }
  TextEntry(const TextEntry&) = delete;
  TextEntry& operator=(const TextEntry&) = delete;

  const Kind kind;
  const std::string& Text() const { return text_; }
  void SetText(std::string_view text);  // the cursor goes behind it
  bool IsOpen() const { return isOpen_; }
  bool IsComposing() const { return !composing_.empty(); }
  void Close();  // what was being composed belongs to the text

  // --- For the field that shows it

  std::string Shown() const;  // the text, and in its place what is being composed
  // In each frame: how the field has laid out what is shown (of nothing, a blank), and where, in pixels from the
  // screen's upper left corner.
  void ShowAs(TextLayout layout, const Matrix& toScreen);
  // The cursor, what is marked, and the line below what is being composed: over that text, in its colour.
  void DrawMarks(Painter& painter, const Matrix& matrix, const Color& ink) const;
  // A finger or the mouse came down on the text, where a touch has its place. That sets the cursor; twice marks a word,
  // three times everything, as the first press does to a number. Until it is lifted it marks what it moves over, and
  // nobody else sees it move.
  void Press(int64_t finger, Vector2 place);

 private:
  friend class Input;
  using Step = std::size_t(std::string_view text, std::size_t from, TextUnit unit);

  void Take(const WindowEvent& event);  // typed, composed, or a key
  void TakeKey(const WindowEvent& event);
  void TakeShortcut(char letter);
  void TakeOver();  // what is being composed
  void DragTo(Vector2 onScreen);

  std::size_t MarkBegin() const { return std::min(cursor_, anchor_); }
  std::size_t MarkEnd() const { return std::max(cursor_, anchor_); }
  void Replace(std::size_t from, std::size_t to, std::string_view typed);
  void Insert(std::string_view typed) { Replace(MarkBegin(), MarkEnd(), typed); }
  void Erase(Step& step, TextUnit unit);
  void Copy() const;
  void MoveTo(std::size_t cursor, bool isMarking = false, bool isLineEnd = false);
  void MoveTo(const TextSpot& spot, bool isMarking);
  void MoveToLine(int step, bool isMarking);
  uint32_t IndexOf(std::size_t byte) const { return static_cast<uint32_t>(Utf16OfByte(text_, byte)); }
  TextSpot Cursor() const;

  const TextRule rule_;
  std::string text_;
  std::size_t cursor_ = 0, anchor_ = 0;  // bytes; what lies between them is marked
  bool isLineEnd_ = false;               // the cursor stands behind a line that was broken there, not before the next
  bool isOpen_ = true;

  std::string composing_;
  uint32_t chosenBegin_ = 0, chosenEnd_ = 0;  // the part of it that is being converted, in UTF-16 units
  std::string takenOver_;                     // the input method may still hand it over itself

  TextLayout layout_;
  Matrix toScreen_;
  std::optional<int64_t> finger_;  // the one that marks
  Vector2 pressed_;
  int presses_ = 0;
  double pressedAt_ = 0, usedAt_ = 0;  // real time
};

}  // namespace engine
