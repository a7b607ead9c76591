/*
 * Checks the display tree from its structure to the pixels it draws: places and sizes of objects,
 * touches, events, clips, texts, tints and art that is missing or damaged. Most tests describe
 * symbols in a small text language, make clips from them, hang them on a stage and then ask for
 * bounds, touch targets or pixels of a texture. The registered symbols and the list of missing art
 * are shared by the whole program, so the fixture resets them around each test. Time passes only
 * through StepDisplayLists().
 */
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/display/movie_clip.h"
#include "engine/display/stage.h"
#include "engine/display/symbols.h"
#include "engine/display/text_field.h"
#include "engine/draw/text_entry.h"
#include "engine/run/frame_loop.h"
#include "tests/damage.h"
#include "tools/folders.h"

namespace engine {
namespace {

// The same bundle goes by three names here: "swf/test" when registered, this source when clips are
// made, and "swf/test.swf" when unloaded. They have to change together.
constexpr const char* SOURCE = "Resources/test.swf";

// Forgets missing art before a test and unloads the bundle after it, so that neither counts nor
// descriptions leak into the next one.
struct DisplayTest : testing::Test {
  DisplayTest() { Symbols::ForgetMissingArt(); }
  ~DisplayTest() override { Symbols::UnloadSwf("swf/test.swf"); }

  void Describe(std::string_view description) { Symbols::RegisterBundle("swf/test", SOURCE, description); }
  std::shared_ptr<MovieClip> Clip(std::string_view name) { return Symbols::CreateMovieClip(SOURCE, name); }
  std::shared_ptr<MovieClip> Plate(float width = 100, float height = 100) {
    // Registers an empty description only when there is none, so a test may describe its own
    // symbols first and still ask for plates.
    if (!Symbols::IsRegistered(SOURCE)) Describe("");
    auto plate = Clip("WhiteRectangle");
    plate->SetWidth(width);
    plate->SetHeight(height);
    return plate;
  }

  LogCapture log;
  std::shared_ptr<Stage> stage = std::make_shared<Stage>();
};

// --- The tree

TEST_F(DisplayTest, AChildHasOnePlaceAndAnIndexPastTheEndMeansTheTop) {
  auto a = std::make_shared<Sprite>(), b = std::make_shared<Sprite>();
  auto first = a->AddChild(std::make_shared<Sprite>()), second = a->AddChild(std::make_shared<Sprite>());
  // Adding to b takes the child out of a without a separate removal.
  b->AddChild(first);
  EXPECT_EQ(a->numChildren(), 1);
  EXPECT_EQ(first->parent(), b.get());
  // Only "second" is left in a, so index 10 is cut to 1, the top.
  a->AddChildAt(first, 10);
  EXPECT_EQ(a->GetChildIndex(first.get()), 1);
  a->SetChildIndex(first.get(), 0);
  EXPECT_EQ(a->GetChildAt(0), first);
  a->AddChild(first);  // again: to the top
  EXPECT_EQ(a->GetChildAt(1), first);
  // a is the parent of first, so this would close a circle.
  EXPECT_THROW(first->AddChild(a), std::invalid_argument);
  // The child outlives its parent here, so the parent has to clear the plain pointer that the
  // child holds to it.
  a.reset();
  EXPECT_EQ(second->parent(), nullptr);
}

TEST_F(DisplayTest, NamesAreLookedUpAmongDirectChildrenOnly) {
  auto root = std::make_shared<MovieClip>();
  auto inner = root->AddChild(std::make_shared<MovieClip>());
  // A grandchild of root, which the lookup must not reach.
  inner->AddChild(std::make_shared<MovieClip>())->name = "back_btn";
  EXPECT_EQ(root->GetMovieClip("back_btn"), nullptr);
  auto text = root->AddChild(std::make_shared<TextField>());
  // The name now fits a direct child of another type. GetMovieClip still gives null, and only
  // GetTextField finds it.
  text->name = "back_btn";
  EXPECT_EQ(root->GetMovieClip("back_btn"), nullptr);
  EXPECT_TRUE(log.Contains("back_btn"));
  EXPECT_EQ(root->GetTextField("back_btn"), text);
}

// --- Sizes

TEST_F(DisplayTest, SettingOneExtentChangesOnlyItsScale) {
  auto holder = std::make_shared<Sprite>();
  auto plate = holder->AddChild(Plate(200, 50));
  // Moving the plate inside the holder does not widen the holder, whose width spans its contents
  // only.
  plate->x = 30;
  EXPECT_FLOAT_EQ(holder->width(), 200);
  holder->scaleY = 3;
  // The contents are 200 wide, so 100 gives a scale of 0.5. The vertical scale of 3 stays, and the
  // height is 50 * 3 = 150.
  holder->SetWidth(100);
  EXPECT_FLOAT_EQ(holder->scaleX, 0.5f);
  EXPECT_FLOAT_EQ(holder->scaleY, 3);
  EXPECT_FLOAT_EQ(holder->height(), 150);
  holder->scaleX = 0;  // how tabs are hidden
  EXPECT_EQ(holder->width(), 0);
  // The scale has to come from the unscaled width, 400 / 200 = 2, since the current width is 0 and
  // gives nothing to divide by.
  holder->SetWidth(400);
  EXPECT_FLOAT_EQ(holder->scaleX, 2);
}

TEST_F(DisplayTest, OnlyVisibleDescendantsCountAndNeverTheOwnVisibility) {
  auto holder = std::make_shared<Sprite>();
  holder->AddChild(Plate(100, 40));
  auto wide = holder->AddChild(Plate(500, 40));
  // The hidden plate would make the holder 500 wide. The holder's own visibility, switched off
  // next, must not change its size.
  wide->visible = false;
  holder->visible = false;
  EXPECT_FLOAT_EQ(holder->width(), 100);
  // An empty sprite has no extent, so even at 900 it does not stretch the bounds.
  auto empty = holder->AddChild(std::make_shared<Sprite>());
  empty->x = 900;
  EXPECT_FLOAT_EQ(holder->width(), 100);
}

TEST_F(DisplayTest, EmptyObjectsSurviveBeingFitted) {
  auto empty = stage->AddChild(std::make_shared<Sprite>());
  // There is nothing to fit, so the scale stays 1.
  empty->SetWidth(300);
  EXPECT_EQ(empty->scaleX, 1);
  // An empty object has the width 0, so this divides by zero. The plate added next is still 100
  // wide and can be touched, so the infinite scale must not stick.
  empty->scaleX = empty->scaleY = 300 / empty->width();  // how callers fit things
  empty->AddChild(Plate());
  EXPECT_FLOAT_EQ(empty->width(), 100);
  EXPECT_EQ(stage->GetObjectUnderPoint(50, 50), empty->GetChildAt(0).get());
}

TEST_F(DisplayTest, BoundsAreGivenInAnyContainer) {
  auto a = stage->AddChild(std::make_shared<Sprite>()), b = stage->AddChild(std::make_shared<Sprite>());
  a->x = 100, a->scaleX = a->scaleY = 2;
  b->y = 50;
  auto plate = a->AddChild(Plate(10, 20));
  plate->x = 5;
  // On the stage the plate begins at 100 + 5 * 2 = 110 and is 20 by 40. Seen from b, which lies 50
  // lower, its y is -50.
  Rectangle bounds = plate->GetBounds(b.get());
  EXPECT_FLOAT_EQ(bounds.x, 110);
  EXPECT_FLOAT_EQ(bounds.y, -50);
  EXPECT_FLOAT_EQ(bounds.width, 20);
  EXPECT_FLOAT_EQ(bounds.height, 40);
  EXPECT_FLOAT_EQ(plate->GetBounds(a.get()).x, 5);
  // The plate's art is 100 wide and is set to 10, a scale of 0.1, which the parent doubles to 0.2.
  EXPECT_FLOAT_EQ(plate->fullMatrix().ScaleX(), 0.2f);
  EXPECT_FLOAT_EQ(plate->globalToLocal({110, 0}).x, 0);
  // A quarter turn puts the plate's height of 20 to the left of its origin at 5, so the left edge
  // is 5 - 20 = -15.
  plate->rotation = 90;
  EXPECT_NEAR(plate->GetBounds(a.get()).x, -15, 1e-4);
}

// --- Touches

TEST_F(DisplayTest, TouchesFindTheTopmostObjectThatTakesThem) {
  auto lower = stage->AddChild(Plate()), upper = stage->AddChild(Plate());
  auto at = [&] { return stage->GetObjectUnderPoint(50, 50); };
  EXPECT_EQ(at(), upper.get());
  upper->alpha = 0;  // hit areas are invisible that way
  EXPECT_EQ(at(), upper.get());
  upper->visible = false;
  EXPECT_EQ(at(), lower.get());
  upper->visible = true;
  // With both switches off, touches fall through to the object below; the object itself is enough
  // to take them again.
  upper->mouseEnabled = upper->mouseChildrenEnabled = false;
  EXPECT_EQ(at(), lower.get());
  upper->mouseEnabled = true;
  EXPECT_EQ(at(), upper.get());

  auto holder = stage->AddChild(std::make_shared<Sprite>());
  auto inner = holder->AddChild(Plate());
  EXPECT_EQ(at(), inner.get());
  // The holder now answers in place of its children, although it draws nothing itself.
  holder->mouseChildrenEnabled = false;
  EXPECT_EQ(at(), holder.get());
  // The point lies at x 50, outside the 40 that stay visible, so the touch goes to what lies under
  // the holder.
  holder->clipRect = {0, 0, 40, 100};
  holder->clipEnabled = true;
  EXPECT_EQ(at(), upper.get());
}

TEST_F(DisplayTest, ClicksReachTheViewBehindAText) {
  auto view = stage->AddChild(std::make_shared<Sprite>());
  auto text = view->AddChild(std::make_shared<TextField>());
  text->SetText("漢字漢字");
  std::vector<std::string> heard;
  // The listeners sit on the view, while the text stays the target of the event. Each one takes
  // the view off the stage and puts it back, which must not lose the click that is under way.
  for (auto type : {Event::MOUSE_DOWN, Event::MOUSE_UP, Event::CLICK})
    view->addEventListener(type, [&](Event& event) {
      heard.push_back(event.type);
      EXPECT_EQ(event.target, text.get());
      view->RemoveFromParent();
      stage->AddChild(view);
    });
  EXPECT_TRUE(stage->PointerDown(5, 5));
  // A pixel of movement between down and up still makes a click.
  EXPECT_TRUE(stage->PointerUp(6, 6));
  EXPECT_EQ(heard, (std::vector<std::string>{"mouseDown", "mouseUp", "click"}));
  EXPECT_FALSE(stage->PointerDown(5, 90));  // inside its box, but below the text
}

TEST_F(DisplayTest, TheFocusTellsTheOldObjectFirst) {
  auto a = stage->AddChild(std::make_shared<TextField>()), b = stage->AddChild(std::make_shared<TextField>());
  std::string heard;
  a->addEventListener(Event::FOCUS_IN, [&] { heard += "a+"; });
  a->addEventListener(Event::FOCUS_OUT, [&] { heard += "a-"; });
  b->addEventListener(Event::FOCUS_IN, [&] { heard += "b+"; });
  stage->SetFocus(a.get());
  stage->SetFocus(b.get());
  // Setting the same focus again tells nobody, so "b+" is heard once.
  stage->SetFocus(b.get());
  EXPECT_EQ(heard, "a+a-b+");
  EXPECT_EQ(stage->focus(), b.get());
}

// --- Events

TEST_F(DisplayTest, ListenersMayComeAndGoWhileTheyAreTold) {
  Sprite sprite;
  std::string heard;
  // Listeners are kept in named variables because removal has to find the same one again; a second
  // adding of the same one is refused.
  EventListener second = [&] { heard += "2"; };
  // While it is told, the first listener removes itself and the second and adds a third. The
  // second is no longer told in this round, and the third waits for the next, so the rounds give
  // "1" and then "3".
  EventListener first = [&] {
    heard += "1";
    sprite.removeEventListener("x", first);
    sprite.removeEventListener("x", second);
    sprite.addEventListener("x", [&] { heard += "3"; });
  };
  EXPECT_TRUE(sprite.addEventListener("x", first));
  EXPECT_FALSE(sprite.addEventListener("x", first));
  EXPECT_TRUE(sprite.addEventListener("x", second));
  EXPECT_TRUE(sprite.dispatchEvent(Event("x")));
  EXPECT_EQ(heard, "1");
  sprite.dispatchEvent(Event("x"));
  EXPECT_EQ(heard, "13");
  EXPECT_TRUE(sprite.removeAllEventListeners("x"));
  // The result tells whether anybody listened, and now nobody does.
  EXPECT_FALSE(sprite.dispatchEvent(Event("x")));
}

TEST_F(DisplayTest, EveryObjectHearsThatItCameToTheStageAndEachFrame) {
  auto root = std::make_shared<Sprite>();
  auto inner = root->AddChild(std::make_shared<Sprite>());
  int added = 0, frames = 0;
  inner->addEventListener(Event::ADDED_TO_STAGE, [&] { ++added; });
  inner->addEventListener(Event::ENTER_FRAME, [&] {
    // The failure in the second frame must not stop the third, so the count still reaches 3.
    if (++frames == 2) throw std::runtime_error("a view fails");
  });
  // The tree is not on a stage yet, so it hears no frames.
  StepDisplayLists(0.033f);
  EXPECT_EQ(frames, 0);
  stage->AddChild(root);
  // The root is already on this stage, so adding it again does not count as arriving.
  stage->AddChild(root);
  EXPECT_EQ(added, 1);
  // Hidden objects go on hearing frames.
  inner->visible = false;
  for (int i = 0; i < 3; ++i) StepDisplayLists(0.033f);
  EXPECT_EQ(frames, 3);
  // Drops the report that the failing listener left behind.
  ClearCrashReports();
  stage->isActive = false;
  StepDisplayLists(0.033f);
  EXPECT_EQ(frames, 3);
}

// --- Clips

constexpr const char* DOOR = R"(
symbol Door frames 20
  label open 5
  plate 0 0 50 50 #808080
  plate 50 0 50 50 #ff0000 in 5-9
  clip handle_mc 10 10 frames 4
    plate 0 0 5 5 #ffffff
  clip lamp_mc 200 0 in open
    plate 0 0 10 10 #ffffff
  text name_txt 0 60 300 40 size 20 color #ffffff "入口"
)";

TEST_F(DisplayTest, ClipsGoToFramesAndLabels) {
  Describe(DOOR);
  auto door = Clip("Door");
  EXPECT_EQ(door->totalFrames(), 20);
  EXPECT_TRUE(door->IsPlaying());
  // Frames count from 1 to 20, and numbers outside are moved to the nearer end.
  struct {
    int asked, shown;
  } cases[] = {{7, 7}, {0, 1}, {-3, 1}, {21, 20}};
  for (auto [asked, shown] : cases) {
    door->gotoAndStop(asked);
    EXPECT_EQ(door->currentFrame(), shown);
  }
  door->gotoAndStop("open");
  EXPECT_EQ(door->currentFrame(), 5);
  // An unknown label leaves a described clip where it is.
  door->gotoAndStop("nowhere");
  EXPECT_EQ(door->currentFrame(), 5);
  // In frame 5 the lamp is shown and reaches from 200 to 210, which sets the width. The text's box
  // is 300 wide, but only its two characters count.
  EXPECT_FLOAT_EQ(door->width(), 210);
  door->gotoAndStop(10);
  EXPECT_FLOAT_EQ(door->GetBounds(door.get()).width, 50);  // neither the lamp nor the red plate
}

TEST_F(DisplayTest, ClipsPlayTwoFramesATickAndBeginAgain) {
  Describe(DOOR);
  auto door = stage->AddChild(Clip("Door"));
  auto still = stage->AddChild(Clip("Door"));
  still->StopAll();
  for (int i = 0; i < 9; ++i) StepDisplayLists(1 / 30.0f);
  // Nine ticks of two frames lead from 1 to 19. The tenth passes the last frame, 20, and begins
  // again at 1.
  EXPECT_EQ(door->currentFrame(), 19);
  StepDisplayLists(1 / 30.0f);
  EXPECT_EQ(door->currentFrame(), 1);
  EXPECT_EQ(still->currentFrame(), 1);
  EXPECT_EQ(still->FindMovieClip("handle_mc")->currentFrame(), 1);
  // The handle has four frames and also moves by two, from 1 to 3 and back, so it does not stop on
  // 2.
  EXPECT_NE(door->FindMovieClip("handle_mc")->currentFrame(), 2);
}

// Views keep references to parts, move them about and add things of their own.
TEST_F(DisplayTest, PartsKeepWhatCodeDidToThemAcrossFrames) {
  Describe(DOOR);
  auto door = Clip("Door"), view = std::make_shared<MovieClip>();
  // The lamp is found in frame 1 already, although it is shown only at the label "open".
  auto handle = door->GetMovieClip("handle_mc"), lamp = door->GetMovieClip("lamp_mc");
  auto added = door->AddChild(Plate(10, 10));
  handle->x = 33;
  handle->gotoAndStop(3);
  view->AddChild(lamp);
  lamp->x = 0;
  // Frame 5 would show the lamp in the door again, and 9 has the red plate without it. Neither may
  // pull the lamp back or reset the handle.
  for (int frame : {5, 1, 9}) door->gotoAndStop(frame);
  EXPECT_EQ(door->GetMovieClip("handle_mc"), handle);
  EXPECT_EQ(handle->x, 33);
  EXPECT_EQ(handle->currentFrame(), 3);
  EXPECT_EQ(added->parent(), door.get());
  EXPECT_EQ(lamp->parent(), view.get());
  EXPECT_FLOAT_EQ(view->width(), 10);
}

TEST_F(DisplayTest, ASymbolCanBeLargerThanItIsDescribed) {
  std::string doors = DOOR;
  // Registers the same door twice, the second time under the name Gate with a scale of 3 in its
  // first line.
  Describe(doors + Replace(doors, "Door frames 20", "Gate frames 20 scale 3"));
  const auto door = Clip("Door"), gate = Clip("Gate");
  // Frame 1 has no lamp and frame 5 has one, so the scale is checked for places as well as for
  // sizes.
  for (const int frame : {1, 5}) {
    door->gotoAndStop(frame), gate->gotoAndStop(frame);
    const Rectangle small = door->GetBounds(door.get()), large = gate->GetBounds(gate.get());
    EXPECT_FLOAT_EQ(large.width, small.width * 3);
    EXPECT_NEAR(large.height, small.height * 3, 2);  // a line of text ends at a whole pixel
  }
}

TEST_F(DisplayTest, NineSliceClipsKeepTheirCorners) {
  Describe(
      "symbol Frame grid 10 10 10 10\n  plate 0 0 10 10 #ff0000\n  plate 10 0 20 10 #00ff00\n  plate 0 10 30 20 "
      "#0000ff\n");
  // The art is 30 by 30 with edges of 10. At a width of 300 only the middle stretches, from 10 to
  // 290.
  auto frame = stage->AddChild(Symbols::CreateScale9MovieClip(SOURCE, "Frame"));
  frame->SetWidth(300);
  Texture picture(400, 100);
  stage->Draw(*PaintInto(picture));
  // Rows count from the bottom, so 95 lies in the top edge. The red corner still ends at 10; plain
  // scaling would carry it on to 100.
  EXPECT_EQ(picture.GetPixel(8, 95).r, 1);
  EXPECT_EQ(picture.GetPixel(12, 95).g, 1);
  EXPECT_EQ(picture.GetPixel(280, 95).g, 1);
  EXPECT_EQ(picture.GetPixel(150, 80).b, 1);
  EXPECT_EQ(picture.GetPixel(301, 80).a, 0);
}

// --- Texts

TEST_F(DisplayTest, TextFieldsHaveABoxButCountAsTheirText) {
  auto format = std::make_shared<TextFormat>();
  format->size = 20;
  auto holder = stage->AddChild(std::make_shared<Sprite>());
  auto field = holder->AddChild(std::make_shared<TextField>(format));
  EXPECT_EQ(holder->height(), 0);
  // For a text this sets the box and leaves the scale at 1.
  field->SetWidth(60);
  field->SetHeight(1000);
  EXPECT_EQ(field->scaleX, 1);
  field->SetText("漢字漢字漢字");
  EXPECT_FLOAT_EQ(field->height(), 1000);
  EXPECT_FLOAT_EQ(holder->height(), 20);
  // Six characters of 20 run past the box of 60. With several lines allowed, three fit in each,
  // which gives 60 by 40.
  EXPECT_FLOAT_EQ(field->textWidth(), 120);  // one line
  field->SetMultiline(true);
  EXPECT_FLOAT_EQ(field->textWidth(), 60);
  EXPECT_FLOAT_EQ(field->textHeight(), 40);
  // The point is inside the box but far below the text. Only an input field takes touches in its
  // whole box.
  EXPECT_EQ(stage->GetObjectUnderPoint(30, 500), nullptr);
  field->isInput = true;
  EXPECT_EQ(stage->GetObjectUnderPoint(30, 500), field.get());
  EXPECT_FLOAT_EQ(field->GetAdvance(U'漢', 33), 33);
}

TEST_F(DisplayTest, FormatsAreSharedAndShowOnceTheyAreSet) {
  auto format = std::make_shared<TextFormat>();
  format->size = 20;
  TextField a(format), b(format);
  for (TextField* field : {&a, &b}) field->SetText("漢");
  // The format is shared, but a field measures anew only when a format is set: a grows to 40 while
  // b stays at 20.
  format->size = 40;
  a.SetTextFormat(a.textFormat());
  EXPECT_FLOAT_EQ(a.textWidth(), 40);
  EXPECT_FLOAT_EQ(b.textWidth(), 20);
}

TEST_F(DisplayTest, ColouredCharactersMayReachPastTheEndAndEndWithTheText) {
  auto format = std::make_shared<TextFormat>();
  format->size = 40;
  format->color = {1, 1, 1, 1};
  auto field = stage->AddChild(std::make_shared<TextField>(format));
  // Draws the stage afresh and reads a pixel in the middle of a character, each being 40 wide.
  auto colorOf = [&](int character) {
    Texture picture(200, 60);
    stage->Draw(*PaintInto(picture));
    return picture.GetPixel(character * 40 + 20, 40);
  };
  field->SetText("■■■");
  // The range begins at the second character and reaches far past the third, which has to be
  // harmless.
  field->AddCharacterColor(1, 99, {1, 0, 0, 1});
  EXPECT_EQ(colorOf(0), (Color{1, 1, 1, 1}));
  EXPECT_EQ(colorOf(2), (Color{1, 0, 0, 1}));
  // The text is the same as before, yet setting it drops the colours.
  field->SetText("■■■");
  EXPECT_EQ(colorOf(2), (Color{1, 1, 1, 1}));
}

TEST_F(DisplayTest, AFieldShowsWhatIsTypedIntoIt) {
  FrameLoop loop;
  auto format = std::make_shared<TextFormat>();
  format->size = 40;
  format->align = TextFormat::CENTER;
  auto field = stage->AddChild(std::make_shared<TextField>(format));
  auto isDrawnAt = [&](int x) {
    Texture picture(100, 60);
    stage->Draw(*PaintInto(picture));
    return picture.GetPixel(x, 30).a > 0.9f;
  };
  const auto entry = std::make_shared<TextEntry>("", TextRule());
  EXPECT_FALSE(isDrawnAt(50));
  // An empty entry can show only its cursor, which stands in the middle because the text is
  // centred.
  field->ShowEntry(entry);
  EXPECT_TRUE(isDrawnAt(50));
  // One character of 40 around the middle reaches from 30 to 70, so the cursor moves to 70. The
  // field shows the change once it is given the entry again.
  entry->SetText("一");
  field->ShowEntry(entry);
  EXPECT_TRUE(isDrawnAt(70));
  field->ShowEntry(nullptr);
  EXPECT_FALSE(isDrawnAt(70));
}

// --- Drawing

TEST_F(DisplayTest, TintsAreInheritedAndClampedOnlyWhenDrawn) {
  auto holder = stage->AddChild(std::make_shared<Sprite>());
  auto plate = holder->AddChild(Plate());
  holder->colorTransform = {1, 0.5f, 1, 1};
  plate->colorTransform = {0.5f, 1, 1, 1};
  auto drawn = [&] {
    Texture picture(100, 100);
    stage->Draw(*PaintInto(picture));
    return picture.GetPixel(50, 50);
  };
  // The factors of holder and plate multiply to 0.5, 0.5 and 1. The alpha of 1.25 is drawn as 1
  // and -0.25 as 0, while the field keeps the value it was given.
  holder->alpha = 1.25f;
  Color color = drawn();
  EXPECT_NEAR(color.r, 0.5f, 0.01f);
  EXPECT_NEAR(color.g, 0.5f, 0.01f);
  EXPECT_EQ(color.a, 1);
  holder->alpha = -0.25f;
  EXPECT_EQ(drawn().a, 0);
  EXPECT_EQ(holder->alpha, -0.25f);
}

TEST_F(DisplayTest, DestroyedMaterialsAreNoLongerDrawn) {
  auto texture = std::make_shared<Texture>(10, 10);
  texture->Fill(0, 0, 10, 10, {1, 1, 1, 1});
  auto material = std::make_shared<Material>("Unlit", texture);
  auto sprite = stage->AddChild(std::make_shared<Sprite>());
  sprite->graphics.DrawMaterial(material, {0, 0, 1, 1}, {0, 0, 10, 10});
  Texture picture(20, 20);
  stage->Draw(*PaintInto(picture));
  EXPECT_EQ(picture.GetPixel(5, 15).a, 1);
  material->Destroy();
  // Clears the first drawing, which would otherwise hide that nothing is drawn any more.
  picture.Fill(0, 0, 20, 20, {0, 0, 0, 0});
  stage->Draw(*PaintInto(picture));
  EXPECT_EQ(picture.GetPixel(5, 15).a, 0);
  // The sprite keeps its size even though its material is gone.
  EXPECT_EQ(sprite->width(), 10);
}

// --- Missing and damaged art

TEST_F(DisplayTest, UndescribedArtIsMadeUpAndLoggedOnce) {
  EXPECT_EQ(Clip("Anything"), nullptr);  // not loaded
  // An empty description is enough to count as loaded; from then on unknown symbols are made up
  // instead of refused.
  Describe("");
  auto clip = Clip("Anything");
  ASSERT_NE(clip, nullptr);
  EXPECT_GT(clip->width(), 0);
  auto overlay = clip->AddChild(std::make_shared<Sprite>());
  // FindMovieClip only looks, while GetMovieClip makes up the part that is missing and gives the
  // same one when asked again.
  EXPECT_EQ(clip->FindMovieClip("close_btn"), nullptr);
  auto button = clip->GetMovieClip("close_btn");
  ASSERT_NE(button, nullptr);
  EXPECT_GT(button->height(), 0);
  EXPECT_NE(button->GetMovieClip("base_mc"), nullptr);
  EXPECT_EQ(clip->GetMovieClip("close_btn"), button);
  ASSERT_NE(clip->GetTextField("name_txt"), nullptr);
  // Made-up parts go below what code has added, so the overlay stays on top.
  EXPECT_EQ(clip->GetChildAt(clip->numChildren() - 1), overlay);
  // A made-up clip has no known length and goes to the frame it is asked for; a made-up label
  // lands behind frame 1.
  clip->gotoAndStop(77);
  EXPECT_EQ(clip->currentFrame(), 77);
  clip->gotoAndStop("rare");
  EXPECT_GT(clip->currentFrame(), 1);
  size_t logged = Symbols::MissingArt().size();
  EXPECT_EQ(logged, 5u);  // the symbol, two parts, a text, a label
  // A second clip of the symbol places its part where the first one did and adds nothing to the
  // list.
  auto again = Clip("Anything");
  EXPECT_EQ(again->GetMovieClip("close_btn")->x, button->x);
  EXPECT_EQ(Symbols::MissingArt().size(), logged);
  Symbols::UnloadSwf("swf/test.swf");
  EXPECT_EQ(Clip("Anything"), nullptr);
  EXPECT_GT(clip->width(), 0);  // live clips keep their art
}

TEST_F(DisplayTest, AnyDamageOfADescriptionGivesAnErrorOrArt) {
  const std::string whole = ReadFile(SourcePath("content/symbols/swf/common/particles/symbols.txt"));
  // Each damaged text has to end in a SymbolError or in art that can be made and drawn.
  Feed<SymbolError>(whole, [&](const std::string& text) {
    // The round before may have left its symbols registered.
    Symbols::UnloadSwf("swf/test.swf");
    Describe(text);
    // Takes the first symbol wherever it stands and later ones only at the start of a line. The 7
    // below is the length of "symbol ", and a name cut off by the end of the text runs to that
    // end.
    for (std::size_t at = text.find("symbol "); at != text.npos; at = text.find("\nsymbol ", at + 1)) {
      const std::size_t name = text.find("symbol ", at) + 7;
      const auto clip = Clip(text.substr(name, text.find_first_of(" \n", name) - name));
      if (clip) stage->AddChild(clip);
    }
    Texture picture(40, 40);
    stage->Draw(*PaintInto(picture));
    // Without this the stage would gather the clips of all rounds.
    stage->RemoveAllChildren();
  });
}

TEST_F(DisplayTest, DescriptionsAreCheckedWithTheLineNamed) {
  struct {
    const char *description, *part;
  } cases[] = {
      {"plate 0 0 1 1 #ffffff", "line 1"},
      {"symbol A\n  plate 0 0 1 #ffffff", "line 2: \"#ffffff\" is no number"},
      {"symbol A\n  plate 0 0 1 1 red", "is no colour"},
      {"symbol A\n    plate 0 0 1 1 #ffffff", "indented too far"},
      {"symbol A\nsymbol A", "twice"},
      {"symbol A\n  clip b 0 0 like C", "There is no symbol C"},
      {"symbol A\n  clip b 0 0 like A", "contains itself"},
      {"symbol A frames 3\n  plate 0 0 1 1 #ffffff in 2-4", "within the 3 frames"},
      {"symbol A\n  plate 0 0 1 1 #ffffff shiny", "has no \"shiny\""},
      {"symbol A\n  words 0 0 10 10 #ffffff \"open", "quotation mark"},
  };
  for (const auto& c : cases) {
    try {
      Describe(c.description);
      // Reached only when a wrong description was accepted.
      ADD_FAILURE() << "accepted: " << c.description;
    } catch (const SymbolError& error) {
      EXPECT_NE(std::string(error.what()).find(c.part), std::string::npos) << error.what();
      EXPECT_NE(std::string(error.what()).find(SOURCE), std::string::npos);
    }
    // A description that fails must leave nothing registered, or the next case would not start
    // clean.
    EXPECT_FALSE(Symbols::IsRegistered(SOURCE));
  }
}

TEST_F(DisplayTest, AFewLinesStandForNoBillions) {
  std::string patterns = "pattern P0\n  plate 0 0 1 1 #ffffff\n", symbols = "symbol S0\n", deep = "symbol A\n";
  // Every level holds the one before nine times, so P15 would stand for 9 to the power of 15
  // plates, about 200 million million, from some 150 lines.
  for (int i = 1; i < 16; ++i) {
    const std::string before = std::to_string(i - 1), name = std::to_string(i);
    patterns += "pattern P" + name + "\n", symbols += "symbol S" + name + "\n";
    for (int time = 0; time < 9; ++time)
      patterns += "  use P" + before + "\n", symbols += "  clip c 0 0 like S" + before + "\n";
  }
  // Nests 199 clips, each two spaces deeper than the last.
  for (int depth = 1; depth < 200; ++depth) deep += std::string(2 * depth, ' ') + "clip c 0 0\n";
  // The last case is a look that refers to itself. All four have to be refused while they are
  // read, before a clip is made from them.
  for (const std::string& description :
       {patterns + "symbol A\n  use P15", symbols, deep, std::string("look a 1 @a\nsymbol A\n  plate @a")})
    EXPECT_THROW(Describe(description), SymbolError) << description.substr(0, 200);
}

// Number displays send each layer to the frame of a digit or a sign.
TEST_F(DisplayTest, GlyphSymbolsShowDigitsAndSigns) {
  Describe("");
  auto glyph = Clip("white84");
  // Nothing has been sent to a digit yet, so the glyph is empty.
  EXPECT_EQ(glyph->width(), 0);
  for (const char* layer : {"outline", "base", "overlay"}) {
    auto clip = glyph->FindMovieClip(layer);
    ASSERT_NE(clip, nullptr) << layer;
    clip->gotoAndStop(8);
    EXPECT_NEAR(clip->width(), 50, 1);
  }
  // Parts are not made up by this lookup, so a layer the glyph lacks is null.
  EXPECT_EQ(glyph->FindMovieClip("highlight"), nullptr);
  // This kind of glyph shows its signs itself instead of through layers, in frames past the first
  // ten.
  auto single = Clip("rainbow84b");
  for (const char* label : {"minus", "max", "Pl_2", "space", "dot"}) {
    single->gotoAndStop(label);
    EXPECT_GT(single->currentFrame(), 10) << label;
    EXPECT_GT(single->width(), 0) << label;
  }
}

TEST_F(DisplayTest, TheScrollBarHasItsPieces) {
  Describe("");
  // FindMovieClip makes nothing up, so the container and all its pieces must come with the symbol,
  // even under an empty description.
  auto container = Clip("ScrollBar")->FindMovieClip("container_mc");
  for (const char* part : {"thumb_mc", "track_mc"})
    for (const char* piece : {"top_mc", "middle_mc", "bottom_mc"})
      EXPECT_GT(container->FindMovieClip(part)->FindMovieClip(piece)->height(), 0);
  EXPECT_GT(container->FindMovieClip("area_mc")->width(), 0);
}

}  // namespace
}  // namespace engine
