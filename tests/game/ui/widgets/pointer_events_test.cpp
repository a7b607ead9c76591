/*
 * Checks how touches on a stage become pointer events for display objects and the lists around
 * them. The fixture puts a button into a list, and each listener adds a word to one shared string,
 * so a test compares the exact order of what was told. Reading that string empties it, which
 * splits a gesture into its steps. Later tests cover listeners that change or fail during an
 * event, stages above one another, and touches after a change of scene.
 */
#include "game/ui/widgets/input/pointer_events.h"

#include "engine/canvas/canvas_element.h"
#include "engine/run/scene.h"
#include "tests/game/ui/widgets/pointer_fixture.h"

namespace game {
namespace {

using Kind = PointerEvent::Kind;

struct PointerEventsTest : TouchTest {
  // A list with a button in it, both of which write down what they are told.
  std::shared_ptr<Plate> list = AddPlate(*stage, 100, 100, 600, 1000), button = AddPlate(*list, 50, 50, 200, 100);
  std::string told;

  void WriteDown(DisplayObject& object, std::string name) {
    auto& trigger = DisplayObjectEventTrigger::Register(object);
    // The words stand in the order of the event kinds, because the loop turns its index into a
    // kind.
    constexpr const char* WORDS[] = {"enter", "exit", "down", "up", "click", "potential", "begin", "drag", "end"};
    for (int kind = 0; kind < 9; ++kind) {
      // The line is built now and held by the listener itself, since the loop's index and the name
      // are gone when an event comes.
      trigger.AddListener(static_cast<Kind>(kind),
                          [this, line = name + " " + WORDS[kind] + "; "](auto&) { told += line; });
    }
  }
  std::string Told() { return std::exchange(told, ""); }
};

TEST_F(PointerEventsTest, TapReachesTheButtonAndThenItsList) {
  WriteDown(*list, "list");
  WriteDown(*button, "button");
  // The button covers 150 to 350 across and 150 to 250 down on the stage, so this point lies on it
  // and (200, 600) only on the list.
  Press(200, 200);
  EXPECT_EQ(Told(), "button enter; list enter; button down; list down; button potential; list potential; ");
  Release(200, 200);
  EXPECT_EQ(Told(), "button up; list up; button click; list click; button exit; list exit; ");
}

TEST_F(PointerEventsTest, DragStaysWithThePressedObject) {
  WriteDown(*list, "list");
  WriteDown(*button, "button");
  Press(200, 200);
  Told();
  // Five pixels are too few to start a drag, and a press that moves without one tells nothing.
  Move(200, 205);
  EXPECT_EQ(Told(), "");
  Move(200, 600);
  // Leaving the button is told to the whole chain, so the list is left and entered again. The drag
  // itself still goes to the button first, and its release brings no click.
  EXPECT_EQ(Told(), "button exit; list exit; list enter; button begin; list begin; button drag; list drag; ");
  Release(200, 600);
  EXPECT_EQ(Told(), "button up; list up; button end; list end; list exit; ");
}

TEST_F(PointerEventsTest, ListIsToldTheEndThoughThePressedButtonIsGone) {
  WriteDown(*list, "list");
  WriteDown(*button, "button");
  Press(200, 200);
  Move(200, 300);
  Told();
  button->RemoveFromParent();
  // With the last pointer of the test dropped as well, the drag has to go on without the object it
  // began on.
  button = nullptr;
  Move(200, 400);
  EXPECT_EQ(Told(), "list drag; ");
  Release(200, 400);
  EXPECT_EQ(Told(), "list up; list end; list exit; ");
}

TEST_F(PointerEventsTest, PlacesAreStagePoints) {
  Vector2 place;
  DisplayObjectEventTrigger::Register(*list).AddListener(
      Kind::DOWN, [&](const PointerEvent& event) { place = DisplayObjectRaycaster::GetMousePosition(event); });
  Press(110, 130);
  // The list begins at (100, 100), so a place within the list would be (10, 30).
  EXPECT_EQ(place, Vector2(110, 130));
  EXPECT_EQ(DisplayObjectRaycaster::ObjectUnderEventPosition(), list.get());
}

TEST_F(PointerEventsTest, HeldButtonAndListAreToldEveryFrame) {
  int button_ = 0, list_ = 0;
  DisplayObjectEventTrigger::Register(*button).OnUpdatePointerDown([&](auto&) { ++button_; });
  DisplayObjectEventTrigger::Register(*list).OnUpdatePointerDown([&](auto&) { ++list_; });
  Press(200, 200);
  // How often the press itself already calls the listener is left open; the test counts from here
  // and expects exactly one call per frame.
  const int first = button_;
  EXPECT_GE(first, 1);
  loop.Frame();
  loop.Frame();
  EXPECT_EQ(button_, first + 2);
  EXPECT_EQ(list_, button_);
  Release(200, 200);
  const int last = button_;
  loop.Frame();
  EXPECT_EQ(button_, last);

  // Who listens after the release knows nothing of a press whose listeners went away.
  Press(200, 200);
  // The button loses its trigger while it is held and the release finds no listeners. A press
  // remembered in spite of that would make the new listener below count.
  DisplayObjectEventTrigger::Unregister(*button);
  Release(200, 200);
  int later = 0;
  DisplayObjectEventTrigger::Register(*button).OnUpdatePointerDown([&](auto&) { ++later; });
  loop.Frame();
  EXPECT_EQ(later, 0);
}

TEST_F(PointerEventsTest, OneTriggerPerObjectAndUnregisterClearsIt) {
  auto& trigger = DisplayObjectEventTrigger::Register(*button);
  trigger.AddListener(Kind::CLICK, [&](auto&) { told += "first; "; });
  EXPECT_EQ(&DisplayObjectEventTrigger::Register(*button), &trigger);
  // Listeners may unregister their own object in the middle of an event. The third one is then no
  // longer told, and the new one hears only the next tap.
  trigger.AddListener(Kind::CLICK, [&](auto&) {
    told += "second; ";
    DisplayObjectEventTrigger::Unregister(*button);
    DisplayObjectEventTrigger::Register(*button).AddListener(Kind::CLICK, [&](auto&) { told += "new; "; });
  });
  trigger.AddListener(Kind::CLICK, [&](auto&) { told += "third; "; });
  Tap(200, 200);
  EXPECT_EQ(Told(), "first; second; ");
  Tap(200, 200);
  EXPECT_EQ(Told(), "new; ");
  DisplayObjectEventTrigger::UnregisterAll();
  EXPECT_FALSE(DisplayObjectEventTrigger::IsRegistered(*button));
  Tap(200, 200);
  EXPECT_EQ(Told(), "");
}

TEST_F(PointerEventsTest, FailingListenerIsReportedAndTheOthersAreTold) {
  DisplayObjectEventTrigger::Register(*button).AddListener(Kind::CLICK,
                                                           [](auto&) { throw std::runtime_error("oops"); });
  WriteDown(*list, "list");
  Tap(200, 200);
  // The exception from the button's listener ends neither the event nor the test: the list still
  // gets its click and the message goes to the log.
  EXPECT_NE(Told().find("list click"), std::string::npos);
  EXPECT_TRUE(log.Contains("oops"));
}

TEST_F(PointerEventsTest, HighestCameraTakesTheTouch) {
  WriteDown(*button, "button");
  auto dialog = AddStage(20);
  auto veil = AddPlate(*dialog, 0, 0, 1024, 500);
  Tap(200, 200);
  EXPECT_EQ(Told(), "");  // a veil without listeners blocks, too
  // Both switches have to be off before the touch falls through to the stage below.
  veil->mouseEnabled = veil->mouseChildrenEnabled = false;
  Tap(200, 200);
  EXPECT_NE(Told().find("button click"), std::string::npos);
  // What comes up under a resting finger leaves no click below.
  Press(200, 200);
  veil->mouseEnabled = true;
  Release(200, 200);
  EXPECT_EQ(Told().find("button click"), std::string::npos);
}

TEST_F(PointerEventsTest, StageEventsStillReachTextFieldsAndOthers) {
  // No trigger is registered here; the plain stage event has to arrive without one, and it stops
  // once the list is off the stage.
  list->addEventListener(Event::CLICK, [&](Event& event) { told += "click at " + std::to_string(int(event.stageX)); });
  Tap(200, 200);
  EXPECT_EQ(Told(), "click at 200");
  stage->RemoveChild(list);
  Tap(200, 200);
  EXPECT_EQ(Told(), "");
}

TEST_F(PointerEventsTest, SecondEventSystemGoesAway) {
  SceneObject& second = SceneObject::Create("Touches of the next scene");
  second.AddComponent<UniqueEventSystem>();
  const ObjectRef object = &second;
  // The second system is gone after one frame. Were both alive, a tap would be told twice; the
  // first and last "click" are at the same place only if there is no second one.
  loop.Frame();
  EXPECT_FALSE(object);
  WriteDown(*button, "button");
  Tap(200, 200);
  const std::string once = Told();
  EXPECT_EQ(once.find("click"), once.rfind("click"));
}

TEST_F(PointerEventsTest, TouchesGoOnInTheNextScene) {
  GameScenes().Register("Next", [&] {
    // The fixture's stage is replaced by one of the new scene, so the plate and the tap belong to
    // what was just loaded.
    stage = AddStage(0);
    WriteDown(*AddPlate(*stage, 0, 0, 500, 500), "next");
  });
  GameScenes().Load("Next");
  // The tap waits for a frame after the load, so that the new scene is there to receive it.
  loop.Frame();
  Tap(200, 200);
  EXPECT_NE(Told().find("next click"), std::string::npos);
}

}  // namespace
}  // namespace game
