/*
 * Plays a user at a text field: keys, typed and composed text and the mouse go through the input
 * as window events, and the text left in the field is compared. After each event a frame runs and
 * the text is laid out again, because moves between lines and clicks depend on where the
 * characters stand. Cursor and marks are mostly not read but made visible by typing a character in
 * their place.
 */
#include "engine/draw/text_entry.h"

#include <gtest/gtest.h>

#include "engine/draw/input.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"

namespace engine {
namespace {

using Kind = WindowEvent::Kind;

// A field of 100 pixels, in which five kana find room in a line.
struct TextEntryTest : testing::Test {
  std::unique_ptr<Screen> screen = OpenMemoryScreen(200, 200);
  FrameLoop loop;
  Input input{loop};
  std::shared_ptr<TextEntry> entry;

  void Open(const std::string& text, TextRule rule = {}) {
    entry = std::make_shared<TextEntry>(text, std::move(rule));
    input.OpenKeyboard(entry);
    // Lays out the text once, so that the first key already finds lines to move in.
    Frame();
  }
  void Frame(float seconds = 1 / 30.0f) {
    loop.Frame(seconds);
    const std::string shown = entry->Shown();
    // The run only looks into the string, which therefore has to live until the layout is done. A
    // blank stands in for an empty text, so that there is still a line for the cursor.
    const TextRun run{.text = shown.empty() ? std::string_view(" ") : shown, .size = 20};
    // Five characters of size 20 need 100 pixels. The extra half keeps rounding from pushing the
    // fifth one into the next line.
    entry->ShowAs(LayOutText({&run, 1}, {.width = 100.5f, .wraps = true}), Matrix::Moved(50, 50));
  }
  void Mouse(Kind kind, float x, float y) {
    input.Feed({kind, 0, x, y, {}});
    Frame();
    // The press is passed on only after the frame, since the touch with its position does not
    // exist before. As the field is not part of a scene here, the test has to do this itself.
    if (kind == Kind::TOUCH_BEGAN && entry->IsOpen()) entry->Press(0, input.Touches()[0].position);
  }
  // "Left", "C+S+Left" with the keys held, "'text" typed, "~text" composed, "tap" somewhere else.
  void Do(const std::string& deed) {
    if (deed == "tap") {
      for (const Kind kind : {Kind::TOUCH_BEGAN, Kind::TOUCH_ENDED}) {
        // The corner at (1, 1) lies outside the field, which starts at (50, 50).
        input.Feed({kind, 0, 1, 1, {}});
        Frame();
      }
      return;
    }
    WindowEvent event{Kind::KEY_DOWN, 0, 0, 0, deed};
    if (deed[0] == '\'') event = {Kind::TEXT, 0, 0, 0, deed.substr(1)};
    if (deed[0] == '~') event = {Kind::COMPOSING, 0, 0, 0, deed.substr(1)};
    // "C+" has to come first in a deed, while "S+" is found anywhere in it. What follows the last
    // plus is the key, so "C+S+Left" becomes "Left" with both keys held.
    event.isControl = deed.starts_with("C+");
    event.isShift = deed.find("S+") != deed.npos;
    if (event.isControl || event.isShift) event.text = deed.substr(deed.rfind('+') + 1);
    input.Feed(event);
    Frame();
  }
  // The text, with a "|" where the cursor is, or in place of what is marked.
  std::string After(std::initializer_list<const char*> deeds) {
    for (const char* deed : deeds) Do(deed);
    // Typed text replaces what is marked: two times "S+Left" in three characters leaves the first
    // one and the bar.
    Do("'|");
    return entry->Text();
  }
};

TEST_F(TextEntryTest, IsEditedLikeAnyFieldOfADesktop) {
  const struct {
    const char* text;
    std::initializer_list<const char*> deeds;
    const char* result;
  } cases[] = {
      {"勝利者", {}, "勝利者|"},
      {"勝利者", {"C+A", "C+V", "End"}, "勝利者|"},  // the clipboard holds no text yet
      {"勝利者", {"Left", "Left", "'大"}, "勝大|利者"},
      {"勝利者", {"Home", "Delete", "Right"}, "利|者"},
      {"勝利者", {"S+Left", "S+Left"}, "勝|"},
      {"勝利者", {"S+Left", "S+Left", "Left"}, "勝|利者"},
      {"勝利者", {"C+A", "Backspace"}, "|"},
      {"勝利者", {"C+A", "C+C", "End", "S+Insert", "C+V"}, "勝利者勝利者勝利者|"},
      {"勝利者", {"S+Left", "C+X", "Home", "C+V"}, "者|勝利"},
      {"one two", {"C+Left", "C+Left"}, "|one two"},
      {"one two  ", {"C+Backspace"}, "one |"},
      {"one two", {"Home", "C+Delete"}, "| two"},
      {"竜の速攻デッキ", {"C+Backspace"}, "竜の速攻|"},
      {"か\u3099", {"Backspace"}, "|"},  // a letter of two characters
      {"勝\U00020BB7", {"Left", "Delete"}, "勝|"},
      {"一二三四五六七", {"Up"}, "一二|三四五六七"},  // two lines
      {"一二三四五六七", {"Home"}, "一二三四五|六七"},
      {"一二三四五六七", {"Up", "End", "Left"}, "一二三四|五六七"},
      {"一二三四五六七", {"Up", "End", "Home"}, "|一二三四五六七"},
      {"一二三四五六七", {"C+Home", "Down", "Down"}, "一二三四五六七|"},
      // An input method: the keys are its own until it is done.
      {"勝", {"~り", "Backspace", "Left", "Return", "'利"}, "勝利|"},
      {"勝者", {"Left", "~り", "~", "'利"}, "勝利|者"},
      {"あき", {"~こ", "tap"}, "あきこ|"},
      {"あき", {"~こ", "tap", "'こ"}, "あきこ|"},  // it hands over by itself what was taken already
      {"あき", {"~こ", "tap", "~こ", "'こ"}, "あきここ|"},
  };
  for (const auto& c : cases) {
    // Each case gets a new field but the same screen and input, and the clipboard lasts from one
    // to the next. The case that pastes nothing therefore has to stay ahead of those that copy.
    Open(c.text);
    EXPECT_EQ(After(c.deeds), c.result) << c.text;
  }
}

TEST_F(TextEntryTest, WhatIsForbiddenGoesFirstAndWhatStoodThereIsNotCut) {
  // Allows digits only, and four at most. Wide digits are turned into plain ones, and letters and
  // dots are dropped before counting, so "12" still takes the first two digits of "a.b.c.３４５６".
  const TextRule digits{{DigitsOf}, 4};
  const struct {
    TextRule rule;
    const char *text, *typed, *result;
  } cases[] = {
      {digits, "1", "x２-３", "123"},        {digits, "12", "a.b.c.３４５６", "1234"},
      {digits, "1234", "5", "1234"},         {{{}, 4}, "勝利者", "か\u3099き", "勝利者"},  // half a letter is none
      {{{}, 4}, "勝\n利", "\t者", "勝利者"},
  };
  for (const auto& c : cases) {
    Open(c.text, c.rule);
    Do("'" + std::string(c.typed));
    EXPECT_EQ(entry->Text(), c.result) << c.typed;
  }
  Open("234", digits);
  Do("Home");
  // There is room for one more character, so the typed text is cut after its first digit and the
  // 234 behind the cursor stays.
  Do("'1999");
  EXPECT_EQ(entry->Text(), "1234");
}

TEST_F(TextEntryTest, TheMouseSetsTheCursorAndMarks) {
  Open("一二三四五 six");
  // 58 / 20 = 2.9, which is nearest to the gap after the third character.
  Mouse(Kind::TOUCH_BEGAN, 50 + 58, 60);
  Mouse(Kind::TOUCH_ENDED, 50 + 58, 60);
  Do("'-");
  EXPECT_EQ(entry->Text(), "一二三-四五 six");
  Do("Backspace");

  // Lets a second pass, so that the next press is not taken for the second of a double click.
  Frame(1);
  // The press is nearest to the gap after the first character (22 / 20 = 1.1) and the drag ends
  // nearest to that after the fourth (79 / 20 = 3.95). The three between them are marked and
  // replaced.
  Mouse(Kind::TOUCH_BEGAN, 50 + 22, 60);
  Mouse(Kind::TOUCH_MOVED, 50 + 79, 60);
  EXPECT_EQ(input.Touches()[0].delta, Vector2());  // no list scrolls meanwhile
  Mouse(Kind::TOUCH_ENDED, 50 + 79, 60);
  Do("'-");
  EXPECT_EQ(entry->Text(), "一-五 six");

  for (const int clicks : {2, 3}) {
    Open("one two");
    for (int i = 0; i < clicks; ++i) {
      Mouse(Kind::TOUCH_BEGAN, 52, 60);
      Mouse(Kind::TOUCH_ENDED, 52, 60);
    }
    // Two clicks mark the word and leave the blank behind it, three mark everything.
    EXPECT_EQ(After({}), clicks == 2 ? "| two" : "|");
  }
}

TEST_F(TextEntryTest, ItsCursorBlinksAndThenRests) {
  Open("勝");
  const auto isCursorSeen = [&] {
    Texture picture(100, 30);
    entry->DrawMarks(*PaintInto(picture), {}, {1, 1, 1, 1});
    // The cursor stands behind one character of 20 pixels, hence at column 20.
    return picture.GetPixel(20, 10).a > 0.5f;
  };
  EXPECT_TRUE(isCursorSeen());
  Frame(0.6f);
  EXPECT_FALSE(isCursorSeen());
  // A key makes the cursor visible at once, even in the dark half of its beat.
  Do("Right");
  EXPECT_TRUE(isCursorSeen());
  // Ten seconds more than the 0.6 after which it was dark. It is seen all the same, because by now
  // it has stopped blinking.
  Frame(10.6f);
  EXPECT_TRUE(isCursorSeen());
}

}  // namespace
}  // namespace engine
