/*
 * Checks text entry from raw window events up to the views built on a field. Touches, typed text
 * and keys are fed in one at a time with a frame after each, because they are handled as frames
 * run. The views filter what comes in, judge whether it is valid and report changes and focus,
 * which the fixture gathers into one string. Comparing that string shows the order of the reports
 * and also that nothing extra was reported.
 */
#include "game/ui/widgets/input/pointer_events.h"
#include "game/ui/widgets/texts/name_search_header.h"
#include "game/ui/widgets/texts/text_converters.h"
#include "game/ui/widgets/texts/text_input.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

// The standard converter keeps half-width kana and many brackets and marks but drops yen signs,
// backslashes, blanks, underscores, straight quotes, emoji and even a kanji beyond the basic
// plane. A lone voicing mark goes, while a kana with its mark built in stays. The space converter
// also removes the wide blank, tabs and line breaks.
TEST(TextConverters, LetThroughWhatIsMeantTo) {
  EXPECT_EQ(StandardInputTextConverter("ab¥c\\￥"), "abc");
  EXPECT_EQ(StandardInputTextConverter("ｱ漢字 かな_1０゛が"), "ｱ漢字 かな_1０が");
  EXPECT_EQ(StandardInputTextConverter("星😀★𠮷"), "星");
  EXPECT_EQ(StandardInputTextConverter("[a]{b}-~「。」・”’\"'　<½"), "[a]{b}-~「。」・”’");
  EXPECT_EQ(HiraganaTextConverter("ぁガが1んヴー"), "ぁがん");
  EXPECT_EQ(SpaceTextConverter(" a\u3000b\tc\n"), "abc");
}

struct InputFieldTest : VectorScreenTest {
  InputFieldTest() {
    SceneObject::Create("Touches").AddComponent<UniqueEventSystem>();
    Load(LinkageSWF::CARD_BOX, R"(
symbol Field
  plate 0 0 600 120 #e6deca
symbol CardBoxNameSearch
  clip input_mc 0 0
    plate 0 0 600 60 #e6deca
  clip button_mc 620 0 frames 2
    plate 0 0 60 60 #87756f
)");
  }
  template <class View>
  std::shared_ptr<View> Make() {
    // Puts the view on the stage and records its reports. The subscriptions are kept as members,
    // so a second call replaces those of the first view.
    auto view = stage->AddChild(std::make_shared<View>(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, "Field")));
    typed = view->InputTextChangeEvent([this](const InputTextChangeEventArg& change) {
      told += change.Text + (change.IsValidate ? " ok; " : " no; ");
    });
    focus = view->InputTextFocusEvent(
        [this](const InputTextFocusEventArg& change) { told += change.IsFocus ? "opened; " : "closed; "; });
    return view;
  }
  void Tap(float x, float y) {
    for (auto kind : {WindowEvent::Kind::TOUCH_BEGAN, WindowEvent::Kind::TOUCH_ENDED}) {
      input.Feed({kind, 0, x, y, {}});
      Frames(1);
    }
  }
  void Type(std::string text) {
    input.Feed({WindowEvent::Kind::TEXT, 0, 0, 0, std::move(text)});
    Frames(1);
  }
  void Key(std::string key) {
    input.Feed({WindowEvent::Kind::KEY_DOWN, 0, 0, 0, std::move(key)});
    Frames(1);
  }
  // Empties the record as it reads it, so each check covers only what happened since the one
  // before.
  std::string Told() { return std::exchange(told, ""); }
  Subscription typed, focus;
  std::string told;
};

TEST_F(InputFieldTest, TapTypeAndReturn) {
  auto view = Make<InputUsernameView>();
  view->SetPlaceholderText("名前");
  Tap(300, 60);
  // Opening also reports the text as it stands. It is empty and therefore not valid, hence the
  // bare "no".
  EXPECT_EQ(Told(), "opened;  no; ");
  Type(" あ");
  Type(" い");
  Type("い");
  EXPECT_EQ(Told(), "あ ok; あい ok; あいい ok; ");
  Key("Return");
  EXPECT_EQ(Told(), "closed; ");
  EXPECT_EQ(view->Username(), "あいい");
  EXPECT_EQ(stage->focus(), nullptr);
  EXPECT_TRUE(view->InputField().visible);
  Type("う");
  EXPECT_EQ(Told(), "");

  // A destroyed view ignores SetText: the text stays as it was and nobody is told.
  view->Destroy();
  view->SetText("え");
  EXPECT_EQ(view->Text(), "あいい");
  EXPECT_EQ(Told(), "");
}

TEST_F(InputFieldTest, TextSetWhileTypingStays) {
  auto view = Make<InputDeckNameView>();
  view->SetUpButtonControl();
  Tap(300, 60);
  Type("x");
  // The field is open, so the new text must also reach what the keyboard edits; otherwise the 1
  // would be added to the old x.
  view->SetText("デッキ");
  Type("1");
  EXPECT_EQ(view->DeckName(), "デッキ1");
  view->SetText("   ");
  EXPECT_FALSE(view->Valid());
  // Another field takes the keyboard over.
  auto other =
      stage->AddChild(std::make_shared<InputDeckNameView>(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, "Field")));
  Told();
  // Only the first view is recorded, so its "closed" is the single report. What is typed next must
  // go to the new field alone.
  other->FocusInputText();
  EXPECT_EQ(Told(), "closed; ");
  Type("二");
  EXPECT_EQ(other->Text(), "二");
  EXPECT_EQ(view->Text(), "   ");
}

// There is no other place than the field in which the player could see what the keyboard holds.
TEST_F(InputFieldTest, BackspaceTakesAwayWhatIsSeen) {
  auto view = Make<InputDeckNameView>();
  Tap(300, 60);
  Type("一二三四五六七八九十");
  Told();
  Type("★");
  // A character that is filtered out leaves the text as it was, so there is no report at all.
  EXPECT_EQ(Told(), "");
  // Ten characters are valid and the eleventh is not. It stays visible and is reported as invalid,
  // so one Backspace makes the name valid again.
  Type("百");
  EXPECT_EQ(Told(), "一二三四五六七八九十百 no; ");  // too long: it is not cut in silence
  Key("Backspace");
  EXPECT_EQ(Told(), "一二三四五六七八九十 ok; ");
  view->SetText("");
  Type("新");
  EXPECT_TRUE(view->InputField().visible);
  EXPECT_EQ(view->Text(), "新");
}

TEST_F(InputFieldTest, TheFirstDragOverATextMarksIt) {
  auto view = Make<InputDeckNameView>();
  view->SetText("暁の騎士団");
  const auto touch = [&](WindowEvent::Kind kind, float x) {
    input.Feed({kind, 0, x, 60, {}});
    Frames(1);
  };
  // The drag that marks the text is also the touch that opens the field. As everything is marked,
  // the typed character replaces the whole text.
  touch(WindowEvent::Kind::TOUCH_BEGAN, 20);
  for (const float x : {60.0f, 300.0f, 580.0f}) touch(WindowEvent::Kind::TOUCH_MOVED, x);
  touch(WindowEvent::Kind::TOUCH_ENDED, 580);
  Type("新");
  EXPECT_EQ(view->Text(), "新");
}

TEST_F(InputFieldTest, CancelledTouchOpensNothing) {
  auto view = Make<InputDeckNameView>();
  input.Feed({WindowEvent::Kind::TOUCH_BEGAN, 0, 300, 60, {}});
  Frames(1);
  // The window loses focus between press and release, which cancels the touch, so the field must
  // not open.
  input.Feed({WindowEvent::Kind::FOCUS_LOST, 0, 0, 0, {}});
  Frames(1);
  EXPECT_EQ(Told(), "");
}

TEST_F(InputFieldTest, DisabledFieldStaysClosed) {
  auto view = Make<InputDeckNameView>();
  view->Disabled();
  Tap(300, 60);
  EXPECT_EQ(Told(), "");
}

TEST_F(InputFieldTest, UserIdsStandInGroups) {
  auto view = Make<InputUserIdView>();
  view->FocusInputText();
  // Wide digits become plain ones. Eleven digits are split into groups of four with two blanks
  // between; an id is valid with twelve, and the x is dropped.
  Type("123４５67890１");
  EXPECT_EQ(view->Text(), "1234  5678  901");
  EXPECT_FALSE(view->Valid());
  Type("2x");
  EXPECT_EQ(view->Text(), "1234  5678  9012");
  EXPECT_EQ(view->Id(), "123456789012");
  EXPECT_TRUE(view->Valid());
  view->SetId("000011112222");
  Key("Backspace");
  EXPECT_EQ(view->Id(), "00001111222");
  // Eleven digits less four leave seven. A Backspace spent on blanks alone would leave more.
  for (int i = 0; i < 4; ++i) Key("Backspace");  // the blanks before a group go with the digit before them
  EXPECT_EQ(view->Id(), "0000111");
}

// Whoever types Japanese presses the button while his last word is still being composed.
TEST_F(InputFieldTest, WhatIsBeingComposedIsTakenOverByATapElsewhere) {
  auto view = Make<InputUsernameView>();
  Tap(300, 60);
  Type("あき");
  input.Feed({WindowEvent::Kind::COMPOSING, 0, 0, 0, "こ"});
  Frames(1);
  // Text leaves out what is still being composed, while the field on the screen already shows it.
  // The tap elsewhere makes it part of the text, and no closing is reported.
  EXPECT_EQ(view->Text(), "あき");
  EXPECT_EQ(view->InputField().text(), "あきこ");
  Told();
  Tap(900, 1500);
  EXPECT_EQ(view->Text(), "あきこ");
  EXPECT_EQ(Told(), "あきこ ok; ");
}

TEST_F(InputFieldTest, ATapSetsTheCursor) {
  auto view = Make<InputDeckNameView>();
  view->SetText("竜の速攻");
  // The first tap falls between the second and third characters and the second before the first,
  // so each dash lands where the finger was and not at the end.
  for (const float x : {300.0f, 1.0f}) {  // the one that opens it does, too
    Tap(x, 60);
    Type("-");
    Frames(20);
  }
  EXPECT_EQ(view->Text(), "-竜の-速攻");
}

TEST_F(InputFieldTest, SearchBarClearsAndCloses) {
  std::string searched;
  auto bar = stage->AddChild(std::make_shared<NameSearchHeaderView>(
      [&](const std::optional<std::string>& text) { searched += text ? "[" + *text + "]" : "none"; },
      [&](bool isVisible) { searched += isVisible ? " shown " : " hidden "; }));
  bar->Open();
  EXPECT_EQ(searched, "");
  Tap(100, 30);
  Type("abc");
  EXPECT_EQ(std::exchange(searched, ""), "[][abc]");
  // The button does two things: with text in the field it clears it, and with none it closes the
  // bar. So the first tap reports an empty search and only the second reports hidden.
  Tap(650, 30);
  EXPECT_EQ(std::exchange(searched, ""), "none[]");
  Tap(650, 30);
  EXPECT_EQ(std::exchange(searched, ""), " hidden ");
  bar->SetNameSearchText("竜", true);
  EXPECT_EQ(std::exchange(searched, ""), "[竜] shown ");
  // The flag in the second report isn't the visibility of the bar: with the text kept it says
  // shown although the bar is now hidden.
  bar->Toggle();
  EXPECT_EQ(std::exchange(searched, ""), " shown ");  // the text stays
  EXPECT_FALSE(bar->visible);
}

}  // namespace
}  // namespace game
