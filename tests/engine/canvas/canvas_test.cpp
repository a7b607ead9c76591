// Canvases: where rectangles lie, what a finger hits, and what animators report.
#include <gtest/gtest.h>

#include "engine/base/files.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/canvas/ui_container.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "engine/run/scene.h"
#include "tools/folders.h"

namespace engine {
namespace {

// A screen twice as large as the canvas's reference size.
struct CanvasTest : testing::Test {
  // Members are destroyed in reverse order, so the animators' subscription and the screen are gone
  // before the loop they were declared after.
  FrameLoop loop;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(2048, 3072);
  Subscription animators = RunAnimators(loop);
  Canvas& canvas = AddCanvas(14);
  CanvasPointers pointers;

  // The plate lies around its parent's middle unless a position is given. It gives an object
  // something that pointers can hit.
  CanvasImage& AddPlate(SceneObject& parent, Vector2 size, Vector2 position = {}) {
    return AddRect(parent, "Plate", size, position).Object().AddComponent<CanvasImage>();
  }
  // Canvas units from the middle, y up.
  void Touch(TouchPhase phase, float x, float y) {
    // One canvas unit is two pixels here, so {75, 0} becomes pixel {1174, 1536}. The id stays 1,
    // which makes successive calls one finger. Only the beginning needs the camera; later phases
    // go on with what that finger began.
    const engine::Touch touch{1, {1024 + 2 * x, 1536 + 2 * y}, {}, phase};
    if (phase == TouchPhase::Began)
      pointers.Begin(touch, *canvas.camera);
    else
      pointers.Continue(touch);
  }
};

// Each case gets a rectangle of its own under the same canvas, and its area is read without a
// frame or an explicit update in between.
TEST_F(CanvasTest, RectanglesFollowTheirAnchors) {
  // Sizes double on the way to pixels. In the last case the anchors span the whole width, so the
  // size is added to it: 1024 - 24 = 1000 units give 2000 pixels, starting at 24. Its height of
  // 100 units ends at the lower edge: 3072 - 200 = 2872.
  struct {
    Vector2 min, max, pivot, size;
    Vector3 position;
    Rectangle expected;  // pixels from the screen's upper left corner
  } cases[] = {
      {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {100, 50}, {0, 0, 0}, {924, 1486, 200, 100}},
      {{0, 1}, {0, 1}, {0, 1}, {100, 50}, {10, -20, 0}, {20, 40, 200, 100}},      // upper left corner
      {{0, 0}, {1, 0}, {0.5f, 0}, {-24, 100}, {0, 0, 0}, {24, 2872, 2000, 200}},  // along the lower edge
  };
  for (const auto& c : cases) {
    CanvasRect& rect = AddRect(canvas.Object(), "Rect");
    rect.SetAnchors(c.min, c.max);
    rect.pivot = c.pivot;
    rect.sizeDelta = c.size;
    rect.SetAnchoredPosition(c.position);
    const Rectangle area = rect.ScreenArea(*canvas.camera);
    EXPECT_NEAR(area.x, c.expected.x, 0.5f);
    EXPECT_NEAR(area.y, c.expected.y, 0.5f);
    EXPECT_NEAR(area.width, c.expected.width, 0.5f);
    EXPECT_NEAR(area.height, c.expected.height, 0.5f);
  }
}

// A position written straight to the transform has to survive the next layout, which takes it over
// as the anchored position instead of putting {10, 20} back.
TEST_F(CanvasTest, ARectangleMovedByItsTransformStaysThere) {
  CanvasRect& rect = AddRect(canvas.Object(), "Rect", {100, 100}, {10, 20});
  rect.Object().transform.SetLocalPosition({50, 60, 0});
  canvas.UpdateNow();
  EXPECT_EQ(rect.AnchoredPosition(), (Vector3{50, 60, 0}));
  // The anchor goes from the middle to the right edge, 512 units further on. The anchored x stays
  // 50, so the local x becomes 512 + 50 = 562.
  rect.SetAnchors({1, 0.5f}, {1, 0.5f});
  canvas.UpdateNow();  // anchors move the picture and keep the position
  EXPECT_EQ(rect.AnchoredPosition(), (Vector3{50, 60, 0}));
  EXPECT_EQ(rect.Object().transform.LocalPosition(), (Vector3{562, 60, 0}));
}

// Two full-width squares of size 100 stand side by side around the middle, each 200 pixels wide,
// so their centres lie 100 pixels left and right of x = 1024.
TEST_F(CanvasTest, AColourOfTheMarkupReplacesThatOfTheText) {
  auto& words = AddRect(canvas.Object(), "Words", {400, 100}).Object().AddComponent<CanvasText>();
  words.text = "<color=#ff0000>■</color>■";
  words.fontSize = 100;
  words.align = TextAlign::CENTER;
  words.verticalAlign = CanvasText::Vertical::MIDDLE;
  // With blue as the text's own colour, multiplying it with the red of the markup would give
  // black, so this tells replacing from tinting. The second round also shows that a changed colour
  // reaches a text that was already drawn.
  for (const Color& own : {Color{0, 0, 1, 1}, Color{0, 1, 0, 1}}) {
    words.color = own;
    canvas.UpdateNow();
    screen->Draw();
    const auto picture = screen->Capture();
    EXPECT_EQ(picture->GetPixel(1024 - 100, 1536), (Color{1, 0, 0, 1}));
    EXPECT_EQ(picture->GetPixel(1024 + 100, 1536), own);
  }
}

// The column starts 10 high and is fitted to its rows. The paddings count from the left, top,
// right and bottom, as the sums below use them.
TEST_F(CanvasTest, ColumnsGrowWithTheirChildren) {
  CanvasRect& column = AddRect(canvas.Object(), "Column", {200, 10});
  auto& group = column.Object().AddComponent<LayoutGroup>();
  group.padding = {5, 6, 7, 8};
  group.spacing = 10;
  column.Object().AddComponent<ContentSizeFitter>();
  CanvasRect* rows[3];
  for (CanvasRect*& row : rows) row = &AddRect(column.Object(), "Row", {100, 40});
  // An inactive row takes up neither its height nor a gap, so the third row directly follows the
  // first.
  rows[1]->Object().SetActive(false);
  canvas.UpdateNow();
  // Upper padding, row, gap, row and lower padding make 104. The positions below are those of the
  // row's middle, measured from the column's upper left corner with y up: 5 + 50 = 55 across and 6
  // + 40 + 10 + 20 = 76 down.
  EXPECT_FLOAT_EQ(column.Size().y, 6 + 40 + 10 + 40 + 8);
  EXPECT_FLOAT_EQ(rows[2]->AnchoredPosition().x, 5 + 50);
  EXPECT_FLOAT_EQ(rows[2]->AnchoredPosition().y, -(6 + 40 + 10 + 20));
}

// The face reaches from x = -100 to 100 and the cover from 50 to 100. A tap at 75 therefore meets
// both, and the cover, added later, lies in front.
TEST_F(CanvasTest, ButtonsTakeClicksThatEndOnThem) {
  auto& face = AddPlate(canvas.Object(), {200, 100});
  auto& button = face.Object().AddComponent<Button>();
  int clicks = 0;
  button.onClick = [&] { ++clicks; };
  auto& cover = AddPlate(canvas.Object(), {50, 100}, {75, 0});  // above the right end
  cover.color.a = 0;                                            // it still takes pointers

  // Reading the count also sets it back to zero, so each expectation sees the clicks of its own
  // tap alone.
  const auto tap = [&](float from, float to) {
    Touch(TouchPhase::Began, from, 0);
    Touch(TouchPhase::Ended, to, 0);
    return std::exchange(clicks, 0);
  };
  EXPECT_EQ(tap(0, 0), 1);
  EXPECT_EQ(tap(0, 300), 0);  // let go outside
  EXPECT_EQ(tap(75, 75), 0);  // covered
  // A plate that takes no pointer lets the touch through to the button behind it, though it is
  // still there.
  cover.takesPointer = false;
  EXPECT_EQ(tap(75, 75), 1);
  button.interactable = false;
  EXPECT_EQ(tap(0, 0), 0);
}

// The log joins all three callbacks in one string, so it checks their order and number as well as
// the texts they bring.
TEST_F(CanvasTest, AFieldIsTypedIntoWhereItWasTapped) {
  Input input(loop);
  auto& field = AddPlate(canvas.Object(), {300, 100}).Object().AddComponent<InputField>();
  field.label = &AddRect(field.Object(), "Text", {300, 100}).Object().AddComponent<CanvasText>();
  field.label->fontSize = 40;
  field.label->align = TextAlign::CENTER;
  field.SetText("勝者");
  std::string told;
  field.onBeginEdit = [&] { told += "opened "; };
  field.onValueChanged = [&](const std::string& text) { told += text + " "; };
  field.onEndEdit = [&](const std::string&) { told += "closed "; };
  // Window events are fed to the input first and then a frame is run, so that the field has dealt
  // with them before the next step looks at it.
  const auto type = [&](WindowEvent::Kind kind, const char* text) {
    input.Feed({kind, 0, 0, 0, text});
    loop.Frame();
  };
  // Two letters of size 40, centred, reach from -40 to 40 and meet at 0. A tap at x = 3 is nearest
  // to that gap, so typing goes on between them.
  Touch(TouchPhase::Began, 3, 30);
  Touch(TouchPhase::Ended, 3, 30);
  // Text still being composed appears in the label at the caret, but is not reported as a change:
  // the log has no entry for it. The committed letter then takes its place.
  type(WindowEvent::Kind::COMPOSING, "り");
  EXPECT_EQ(field.label->text, "勝り者");
  type(WindowEvent::Kind::TEXT, "利");
  Touch(TouchPhase::Began, -90, 30);  // once more: before the first letter
  type(WindowEvent::Kind::TEXT, "大");
  // Return ends the editing. The second tap moved the caret within the same session, which is why
  // \"opened\" stands in the log once.
  type(WindowEvent::Kind::KEY_DOWN, "Return");
  EXPECT_EQ(told, "opened 勝利者 大勝利者 closed ");
}

// The window shows 300 of 900 units, so the content can move from 0 to 600. The button fills the
// content, and every drag here begins on it.
TEST_F(CanvasTest, AScrolledListTakesTheDragFromItsButtonsAndSpringsBack) {
  CanvasRect& window = AddRect(canvas.Object(), "List", {400, 300});
  ScrollRect& scroll = AddScrollRect(window.Object());
  scroll.content->sizeDelta = {0, 900};
  auto& row = AddPlate(scroll.content->Object(), {400, 900});
  int clicks = 0;
  row.Object().AddComponent<Button>().onClick = [&] { ++clicks; };
  loop.Frame();
  // A vertical position of 1 is the upper end of the list and 0 the lower end.
  EXPECT_FLOAT_EQ(scroll.NormalizedPosition().y, 1);

  Touch(TouchPhase::Began, 0, 0);
  // The drag is made of small steps, as a finger makes it. Within the range the content follows
  // one to one: ten steps of 10 move it by 100.
  for (int i = 1; i <= 10; ++i) Touch(TouchPhase::Moved, 0, static_cast<float>(i) * 10);
  EXPECT_NEAR(scroll.content->AnchoredPosition().y, 100, 0.5f);
  Touch(TouchPhase::Ended, 0, 100);
  // The finger is still over the button when it lifts, yet no click may come, since the list has
  // taken the touch over.
  EXPECT_EQ(clicks, 0);

  // No frame has run since the last release, so the content still lies at 100. Dragging 300 down
  // would bring it to -200 if it followed freely; beyond the end at 0 it has to lag behind that.
  Touch(TouchPhase::Began, 0, 0);
  for (int i = 1; i <= 30; ++i) Touch(TouchPhase::Moved, 0, static_cast<float>(i) * -10);
  EXPECT_LT(scroll.content->AnchoredPosition().y, 0);
  EXPECT_GT(scroll.content->AnchoredPosition().y, -200);  // it follows ever more slowly
  Touch(TouchPhase::Ended, 0, -300);
  // Springing back happens in frames, not at the release, so enough of them are run for the
  // content to come to rest.
  for (int i = 0; i < 120; ++i) loop.Frame();
  EXPECT_NEAR(scroll.content->AnchoredPosition().y, 0, 0.5f);
}

// In a list that scrolls up and down lie a slider, whose handle is at its right end, and a row that scrolls across.
TEST_F(CanvasTest, ADragAlongAListBelongsToTheListWhateverItBeginsOn) {
  // The list is 300 high around the canvas's middle, so its upper edge is at y = 150, and its
  // content hangs from there.
  ScrollRect& list = AddScrollRect(AddRect(canvas.Object(), "List", {400, 300}).Object());
  list.content->sizeDelta = {0, 900};
  // Here y is the depth below the content's upper edge, 450 being half of its 900 units. A depth
  // of 50 lies at y = 100 on the canvas and one of 200 at y = -50, which is where the touches
  // below begin.
  const auto inList = [&](float y) -> SceneObject& {
    return AddPlate(list.content->Object(), {200, 40}, {0, 450 - y}).Object();
  };
  auto& slider = inList(50).AddComponent<Slider>();
  // At value 1 the handle's middle is at the slider's right end, x = 100, so it reaches from 80 to
  // 120 and sticks out by half.
  slider.handle = &RectOf(AddPlate(slider.Object(), {40, 40}).Object());
  slider.SetValue(1);
  ScrollRect& row = AddScrollRect(inList(200));
  row.horizontal = true, row.vertical = false;
  row.content->sizeDelta = {600, 40};
  loop.Frame();

  enum { NOTHING, LIST, ROW, SLIDER };
  // The slider runs from x = -100 to 100. A held handle keeps its distance to the finger: gripped
  // at 110 and dragged by -50, its middle goes from 100 to 50, which is (50 + 100) / 200 = 0.75.
  // Beside the handle the finger's own place counts: it ends at -40, which gives 0.3.
  const struct {
    const char* what;
    Vector2 from, way;
    int moves;
    float value;
  } cases[] = {{"up from the slider", {0, 100}, {3, 50}, LIST, 1},
               {"down from its handle", {110, 100}, {0, -50}, LIST, 1},
               {"the handle, held by its outer half", {110, 100}, {-50, 5}, SLIDER, 0.75f},
               {"beside the handle", {-60, 100}, {20, 5}, SLIDER, 0.3f},
               {"a mere touch", {0, 100}, {0, 0}, SLIDER, 0.5f},
               {"up from the row", {0, -50}, {0, 50}, LIST, 1},
               {"along the row", {0, -50}, {-50, 8}, ROW, 1}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    // Every case starts from the same state: slider at its right end, list at the top, row at its
    // left end. The frame lets this settle before the positions are noted.
    slider.SetValue(1);
    for (ScrollRect* scroll : {&list, &row}) scroll->SetNormalizedPosition({0, 1});
    loop.Frame();
    const Vector3 listAt = list.content->AnchoredPosition(), rowAt = row.content->AnchoredPosition();
    Touch(TouchPhase::Began, c.from.x, c.from.y);
    // Two moves let the first one settle whose drag it is and the second carry it on. In the case
    // without any way both stay on the spot.
    for (const float share : {0.5f, 1.0f})
      Touch(TouchPhase::Moved, c.from.x + share * c.way.x, c.from.y + share * c.way.y);
    Touch(TouchPhase::Ended, c.from.x + c.way.x, c.from.y + c.way.y);
    // No frame runs between the touch and these checks, so a difference comes from the drag itself
    // and not from springing back. Exactly the expected one may have moved.
    EXPECT_EQ(list.content->AnchoredPosition().y != listAt.y, c.moves == LIST);
    EXPECT_EQ(row.content->AnchoredPosition().x != rowAt.x, c.moves == ROW);
    EXPECT_NEAR(slider.Value(), c.value, 0.01f);
  }
}

TEST_F(CanvasTest, ACopiedListScrollsItsOwnContent) {
  CanvasRect& window = AddRect(canvas.Object(), "List", {400, 300});
  ScrollRect& scroll = AddScrollRect(window.Object());
  scroll.content->sizeDelta = {0, 900};
  // The clone has to point to the content cloned along with it. If it kept the pointer to the
  // first list's content, the next line would scroll the original.
  auto* copy = window.Object().Clone(&canvas.Object()).GetComponent<ScrollRect>();
  copy->SetNormalizedPosition({0, 0});
  // The lower end is reached once the hidden part has passed: 900 - 300 = 600.
  EXPECT_FLOAT_EQ(copy->content->AnchoredPosition().y, 600);
  EXPECT_FLOAT_EQ(scroll.content->AnchoredPosition().y, 0);
}

TEST_F(CanvasTest, ADisabledListLetsGoOfItsContent) {
  CanvasRect& window = AddRect(canvas.Object(), "List", {400, 300});
  ScrollRect& scroll = AddScrollRect(window.Object());
  // The range is 899700 units, so a move by 2 changes the normalized position by about 0.000002.
  // It must be reported all the same.
  scroll.content->sizeDelta = {0, 900000};
  int told = 0;
  const Subscription watch = scroll.onValueChanged.Subscribe([&] { ++told; });
  loop.Frame();
  // What the first frame may have reported while the list settled is not counted.
  told = 0;
  scroll.content->SetAnchoredPosition({0, 2, 0});  // next to nothing of such a list
  // The second frame shows that one change is told once and not again in every later frame.
  loop.Frame();
  loop.Frame();
  EXPECT_EQ(told, 1);

  Touch(TouchPhase::Began, 0, 0);
  for (int i = 1; i <= 10; ++i) {
    Touch(TouchPhase::Moved, 0, static_cast<float>(i) * -30);
    loop.Frame();
  }
  // The list is switched off in the middle of a drag beyond its end, and the finger lifts while it
  // is off. If it still believed itself held after being switched on, it would not spring back.
  scroll.SetEnabled(false);
  Touch(TouchPhase::Ended, 0, -300);
  scroll.SetEnabled(true);
  for (int i = 0; i < 120; ++i) loop.Frame();
  EXPECT_NEAR(scroll.content->AnchoredPosition().y, 0, 0.5f);  // nobody holds it any more
}

// The pivot is the upper left corner and lies at {200, 0}. The point is canvas position {220,
// -10}, so it is {20, -10} away from the pivot, and a scale of 2 halves that to {10, -5}.
TEST_F(CanvasTest, ScreenPointsHaveTheirPlaceInARectangle) {
  CanvasRect& rect = AddRect(canvas.Object(), "Rect", {100, 50}, {200, 0});
  rect.pivot = {0, 1};
  rect.GetTransform().SetLocalScale({2, 2, 1});
  const auto place = rect.ToLocal(*canvas.camera, {1024 + 2 * 220.0f, 1536 - 2 * 10.0f});
  ASSERT_TRUE(place);
  EXPECT_NEAR(place->x, 10, 0.01f);
  EXPECT_NEAR(place->y, -5, 0.01f);
}

TEST(RichText, TagsChangeTheStyleOfWhatFollows) {
  const std::vector<TextRun> text =
      ParseRichText("a<color=#FF0000>b<size=50%>c</size></color><b>d<color=\"yellow\">e<sprite name=\"f\" tint=1>",
                    TextRun{.size = 40, .color = {1, 1, 1, 1}});
  // The size of 50% is taken from the base of 40 and makes 20. A closing tag restores what was
  // there before it opened. A tag that is not understood, here the b, stays in the text as
  // written, and a sprite becomes a run of its own that carries its name and the current style.
  struct {
    std::string_view text;
    float size;
    Color color;
  } expected[] = {{"a", 40, {1, 1, 1, 1}},    {"b", 40, {1, 0, 0, 1}}, {"c", 20, {1, 0, 0, 1}},
                  {"<b>d", 40, {1, 1, 1, 1}}, {"e", 40, {1, 1, 0, 1}}, {"f", 40, {1, 1, 0, 1}}};
  // The loop indexes both lists, so a differing length has to end the test here.
  ASSERT_EQ(text.size(), std::size(expected));
  for (size_t i = 0; i < text.size(); ++i) {
    EXPECT_EQ(text[i].text, expected[i].text);
    EXPECT_FLOAT_EQ(text[i].size, expected[i].size);
    EXPECT_EQ(text[i].color, expected[i].color);
  }
}

// The README's example must be right.
std::string Example() {
  // The example is the text between the first bare fence and the next one. The 4 skips the three
  // marks and the line break, so the opening fence must not name a language.
  const std::string text = ReadFile(SourcePath("content/templates/README.md"));
  const size_t begin = text.find("```\n") + 4;
  return text.substr(begin, text.find("```", begin) - begin);
}

TEST_F(CanvasTest, CopiesOfATemplateFindTheirOwnParts) {
  CanvasTemplates::Register("example", Example());
  SceneObject& notice = CanvasTemplates::Get("Notice").Clone(&canvas.Object());
  auto& slots = *notice.GetComponent<UIContainer>();
  // Parts are found by index or by name. For an unknown name the plain form returns null while the
  // typed form throws; an index beyond the list throws in both uses here.
  EXPECT_EQ(slots.GetObject<CanvasText>(0)->text, "お知らせ");
  EXPECT_EQ(slots.GetObject("Close"), notice.Find("Close"));
  EXPECT_EQ(slots.GetObject("Open"), nullptr);
  EXPECT_THROW(slots.GetObject<Button>("Open"), std::out_of_range);
  EXPECT_THROW(slots.GetObject(2), std::out_of_range);
  EXPECT_EQ(slots.strings, std::vector<std::string>{"閉じる"});
  // 20 units above the lower edge
  EXPECT_NEAR(RectOf(*notice.Find("Close")).ScreenArea(*canvas.camera).Bottom(), 1536 + 2 * (210 - 20), 1);

  // The second description begins with a proper template and fails only at a part it does not
  // have. That A cannot be found afterwards shows that a refused description leaves nothing
  // behind.
  for (const char* broken :
       {"template A 10", "template A 10 10\n  object B", "animator A\n  event end x", "node A 1 1"})
    EXPECT_THROW(CanvasTemplates::Register("broken", broken), DescriptionError) << broken;
  EXPECT_EQ(CanvasTemplates::Find("A"), nullptr);
}

// A name without a description still gives an object to clone. Its container grows on typed
// requests instead of throwing: asking for index 3 makes four entries, 0 to 3.
TEST_F(CanvasTest, AMissingTemplateGrowsWhatCodeAsksFor) {
  SceneObject& copy = CanvasTemplates::Get("Nobody drew this").Clone(&canvas.Object());
  auto& slots = *copy.GetComponent<UIContainer>();
  EXPECT_NE(slots.GetObject<Button>(3), nullptr);
  EXPECT_EQ(slots.objects.size(), 4u);
  EXPECT_NE(slots.GetObject<CanvasText>("Title"), nullptr);
  EXPECT_EQ(slots.GetObject("HighlightParticle"), nullptr);  // whoever asks so can do without
}

// Notes what an animator sends to the object it sits on. The value's name is ignored, so the
// latest value wins, and -1 shows that none has come yet.
struct Listener : Component, AnimatorReceiver {
  std::vector<std::string> messages;
  float value = -1;
  void OnAnimatorEvent(const std::string& message) override { messages.push_back(message); }
  void OnAnimatorValue(std::string_view, float newValue) override { value = newValue; }
};

TEST_F(CanvasTest, AnimatorsWithoutArtReportWhatProgramsWaitFor) {
  SceneObject& object = SceneObject::Create("Dialog");
  auto& listener = object.AddComponent<Listener>();
  auto& animator = object.AddComponent<Animator>();
  // Makes one change, checks that it reported nothing at once, then runs 60 frames and hands over
  // the messages, leaving the list empty for the next change.
  const auto messagesAfter = [&](auto change) {
    change();
    EXPECT_TRUE(listener.messages.empty());  // never within the call
    for (int i = 0; i < 60; ++i) loop.Frame();
    return std::exchange(listener.messages, {});
  };
  using Messages = std::vector<std::string>;
  // A flag that is already false changes nothing, so nothing is played or reported.
  EXPECT_EQ(messagesAfter([&] { animator.SetBool("visible", false); }), Messages{});
  EXPECT_EQ(messagesAfter([&] { animator.SetBool("visible", true); }), Messages{"shown"});
  // The time goes on counting past the end of the state, so a value above 1 means it has finished.
  EXPECT_GT(animator.GetState().normalizedTime, 1);
  EXPECT_EQ(messagesAfter([&] { animator.SetBool("visible", false); }), Messages{"hidden"});
  EXPECT_EQ(messagesAfter([&] { animator.SetTrigger("CountDown"); }), (Messages{"UpdateCount", "FinishCountDown"}));

  // While the object is inactive its animator keeps the new parameter but plays nothing. The
  // message comes once the object is active again.
  object.SetActive(false);
  EXPECT_EQ(messagesAfter([&] { animator.SetBool("Show", true); }), Messages{});
  EXPECT_EQ(messagesAfter([&] { object.SetActive(true); }), Messages{"ShowEnd"});
}

TEST_F(CanvasTest, DescribedAnimatorsDriveValuesAtTheSpeedOfAParameter) {
  Animator::RegisterController("Bar",
                               "state Bar/Fill 1\n value alpha\n speed BarSpeed\n event end full\nfill set -> Fill");
  SceneObject& object = SceneObject::Create("Bar");
  auto& listener = object.AddComponent<Listener>();
  auto& animator = object.AddComponent<Animator>();
  animator.SetController("Bar");
  animator.SetFloat("BarSpeed", 2);
  animator.SetTrigger("fill");
  // Four frames of 0.0625 make 0.25 seconds. At speed 2 that is 0.5 of a state lasting 1 second.
  for (int i = 0; i < 4; ++i) loop.Frame(0.0625f);
  EXPECT_NEAR(listener.value, 0.5f, 0.001f);
  EXPECT_EQ(animator.GetState(animator.GetLayerIndex("Bar")).fullPath, "Bar.Fill");
  // Speed 0 holds the state where it is: the value stays, and the event at its end does not come.
  animator.SetFloat("BarSpeed", 0);
  for (int i = 0; i < 10; ++i) loop.Frame();
  EXPECT_NEAR(listener.value, 0.5f, 0.001f);
  EXPECT_TRUE(listener.messages.empty());
  // The transition leads to a state C that is not described, so the controller is refused when it
  // is registered.
  EXPECT_THROW(Animator::RegisterController("Broken", "state A 1\nb on -> C"), std::invalid_argument);
}

TEST_F(CanvasTest, StatesBeginChainAndReachOtherNodesEvenInSlowFrames) {
  CanvasTemplates::Register("banner", R"(
template Banner 200 100
  animated BannerMotion
  node Words 20 20 at 30 0
  node Light 20 20 hidden
  node Mark 20 20
    text ""
    when Done on and Kind > 0
    says Kind "none" "one" "two"
animator BannerMotion
  state Play 0.5
    entry
    moves x -100 0 of Words
    value alpha of Words
    shows Light at 0.25
    event 0.4 Marker
    next Play if Kind = 9
    next Rest
  state Rest 0
    sets Done 1
  Again set and Kind = 2 from Rest -> Play
)");
  SceneObject& banner = CanvasTemplates::Get("Banner").Clone(&canvas.Object());
  auto& animator = *banner.GetComponent<Animator>();
  auto &events = banner.AddComponent<Listener>(), &values = banner.Find("Words")->AddComponent<Listener>();
  // The entry state applies on cloning, before any frame. Its movement is an offset to the
  // described place: 30 - 100 = -70. Mark stays hidden because Done is not set yet.
  EXPECT_EQ(animator.GetState().name, "Play");
  EXPECT_EQ(RectOf(*banner.Find("Words")).AnchoredPosition().x, -70);
  EXPECT_FALSE(banner.Find("Mark")->ActiveSelf());

  animator.SetInteger("Kind", 1);
  // Play lasts 0.5 seconds and ends within the second frame of 0.3. That frame must still deliver
  // what lay on the way, once, and bring the movement to its exact end. Kind is not 9, so Rest
  // follows and sets Done, which shows Mark.
  for (int i = 0; i < 5; ++i) loop.Frame(0.3f);
  EXPECT_EQ(events.messages, std::vector<std::string>{"Marker"});
  EXPECT_EQ(RectOf(*banner.Find("Words")).AnchoredPosition().x, 30);
  EXPECT_EQ(values.value, 1);
  EXPECT_TRUE(banner.Find("Light")->ActiveSelf() && banner.Find("Mark")->ActiveSelf());
  // The texts are counted from zero, so Kind 1 picks the second one.
  EXPECT_EQ(banner.Find("Mark")->GetComponent<CanvasText>()->text, "one");

  // The transition needs both the trigger and Kind = 2. With Kind 1 the trigger alone leaves the
  // animator in Rest.
  for (const auto& [kind, state] : {std::pair{1, "Rest"}, {2, "Play"}}) {
    animator.SetInteger("Kind", kind);
    animator.SetTrigger("Again");
    loop.Frame();
    EXPECT_EQ(animator.GetState().name, state);
  }
}

TEST_F(CanvasTest, AnimatorsMoveTheNodesOfTheirTemplate) {
  CanvasTemplates::Register("lamp", R"(
template Lamp 200 100
  animated LampMotion
  node Light 20 20 at 30 40
    image #ffffff
  moves in alpha 0 1
  moves out alpha 1 0
  moves swing y 0 10 returns of Light
animator LampMotion
  state In 0.25
    value in
  state Swing/Swing 0.5
    value swing
    loops
  lit on -> In
  lit on -> Swing)");
  SceneObject& lamp = CanvasTemplates::Get("Lamp").Clone(&canvas.Object());
  // This is a reference into the component, so the check at the end reads the value of that
  // moment.
  const auto& alpha = lamp.GetComponent<CanvasGroup>()->alpha;
  EXPECT_EQ(alpha, 0);
  lamp.GetComponent<Animator>()->SetBool("lit", true);
  const auto height = [&] { return lamp.Find("Light")->GetComponent<CanvasRect>()->AnchoredPosition().y; };
  // A swing lasts 0.5 seconds, so each frame of 0.125 is a quarter of it. It rises by 10 from 40
  // and returns within one round, and the fifth frame is already in the next. The fade on the
  // other layer takes 0.25 seconds and is long complete.
  const float heights[] = {45, 50, 45, 40, 45};  // there, back, and again
  for (const float expected : heights) {
    loop.Frame(0.125f);
    EXPECT_NEAR(height(), expected, 0.01f);
  }
  EXPECT_EQ(alpha, 1);
}

TEST_F(CanvasTest, ABalloonGrowsWithItsText) {
  CanvasTemplates::Register("balloon", R"(
template Balloon 10 10
  row 5 padding 20 30 20 30 middle
  fits 1000
  node Icon 60 60 hidden
  node Text 10 10
    text "A" size 24
    fits 300
  node Mark 50 50 free)");
  SceneObject& balloon = CanvasTemplates::Get("Balloon").Clone(&canvas.Object());
  const auto size = [&] {
    canvas.UpdateNow();
    return RectOf(balloon).Size();
  };
  // The layout runs in the first initializer, so the text's size is read after it is up to date.
  const Vector2 small = size(), text = RectOf(*balloon.Find("Text")).Size();
  // Padding adds 20 + 20 across and 30 + 30 down. The hidden icon and the free mark add nothing.
  EXPECT_EQ(small, text + (Vector2{40, 60}));
  balloon.Find("Text")->GetComponent<CanvasText>()->text = std::string(200, 'A');
  EXPECT_GT(size().y, 2 * text.y + 60);
  // The text wraps at 300, and with the padding the balloon may be 340 wide at most.
  EXPECT_LE(size().x, 340);
  balloon.Find("Icon")->SetActive(true);
  EXPECT_GT(size().x, 300);
}

TEST_F(CanvasTest, ANameLeavesRoomForWhatStandsBesideIt) {
  CanvasTemplates::Register("plate", R"(
template Plate 10 10
  row 6 middle
  fits 400
  node Title 200 60 hidden
  node Name 10 60
    text "" size 48
    fits 400
    squeezes)");
  SceneObject& plate = CanvasTemplates::Get("Plate").Clone(&canvas.Object());
  SceneObject& name = *plate.Find("Name");
  name.GetComponent<CanvasText>()->text = std::string(100, 'A');
  const auto widths = [&] {
    canvas.UpdateNow();
    return Vector2{RectOf(plate).Size().x, RectOf(name).Size().x};
  };
  EXPECT_EQ(widths(), (Vector2{400, 400}));
  plate.Find("Title")->SetActive(true);
  // Out of 400 the title takes 200 and the gap 6, which leaves 194 for the name.
  EXPECT_EQ(widths(), (Vector2{400, 194}));
  // The name must get its full width back, so squeezing may not overwrite the width it asks for.
  plate.Find("Title")->SetActive(false);
  EXPECT_EQ(widths(), (Vector2{400, 400}));
}

}  // namespace
}  // namespace engine
