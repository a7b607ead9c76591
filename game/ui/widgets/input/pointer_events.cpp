/*
 * Deals out each frame's touches and wheel turns, from the topmost camera down, to the canvases or
 * to the display objects of a stage. A touch on a stage gets a Finger in Begin, which Continue
 * moves along every frame and drops at the end, making enter, exit, drag, release and click events
 * from it. Each event goes to the nearest registered object and then to the registered ones above
 * it, whose triggers call their listeners. Triggers, the object found last and the one event
 * system are shared through the loop's state.
 */
#include "game/ui/widgets/input/pointer_events.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "engine/base/crash_report.h"
#include "engine/display/stage.h"
#include "engine/run/frame_loop.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/waiting/routine_host.h"

namespace game {
namespace {

using Kind = PointerEvent::Kind;

struct PointersState {
  std::unordered_map<uint64_t, DisplayObjectEventTrigger> triggers;  // by the tickets of their objects
  Handle<DisplayObject> found;
  Handle<UniqueEventSystem> system;
};

PointersState& Shared() {
  return LoopState<PointersState>();
}

// It may be the object itself, and is null when nothing up to the root is registered.
DisplayObject* NearestRegistered(DisplayObject* object) {
  while (object && !DisplayObjectEventTrigger::IsRegistered(*object)) object = object->parent();
  return object;
}

}  // namespace

// --- Triggers

DisplayObjectEventTrigger& DisplayObjectEventTrigger::Register(DisplayObject& target) {
  // Registering again returns the same trigger with its listeners. The reference holds while
  // others are added, until a later touch clears out objects that are gone.
  DisplayObjectEventTrigger& trigger = Shared().triggers[target.Ticket()];
  trigger.target_ = &target;
  trigger.isRegistered_ = true;
  return trigger;
}

void DisplayObjectEventTrigger::Unregister(const DisplayObject& target) {
  DisplayObjectEventTrigger* trigger = GetActiveTrigger(target);
  if (!trigger) return;
  trigger->RemoveListeners();
  // The entry is only marked, not erased, because a listener may call this while its own trigger
  // is still in Tell.
  trigger->isRegistered_ = false;
}

void DisplayObjectEventTrigger::UnregisterAll() {
  for (auto& [ticket, trigger] : Shared().triggers) {
    trigger.RemoveListeners();
    trigger.isRegistered_ = false;
  }
}

DisplayObjectEventTrigger* DisplayObjectEventTrigger::GetActiveTrigger(const DisplayObject& target) {
  const auto found = Shared().triggers.find(target.Ticket());
  return found != Shared().triggers.end() && found->second.isRegistered_ ? &found->second : nullptr;
}

void DisplayObjectEventTrigger::AddListener(PointerEvent::Kind eventID, Listener action) {
  // Shared, so that the copy of the list in Tell keeps a listener alive even when it removes
  // itself.
  listeners_.push_back({false, eventID, std::make_shared<const Listener>(std::move(action))});
}

void DisplayObjectEventTrigger::OnUpdatePointerDown(Listener action) {
  // Filed under DOWN because Hold repeats the event of the press, which has that kind.
  listeners_.push_back({true, Kind::DOWN, std::make_shared<const Listener>(std::move(action))});
}

void DisplayObjectEventTrigger::RemoveListeners() {
  listeners_.clear();
  // Tells a running Tell that its copy is outdated, which the list cannot show once new listeners
  // have been added.
  ++removals_;
}

bool DisplayObjectEventTrigger::Takes(PointerEvent::Kind kind) const {
  return std::ranges::find(listeners_, kind, &Entry::kind) != listeners_.end();
}

void DisplayObjectEventTrigger::Tell(const PointerEvent& event, bool isHold) {
  // Listeners added meanwhile wait for the next event. One that throws is reported and the others
  // are still told, but after a removal the rest of the copy is skipped.
  const std::vector<Entry> told = listeners_;  // they may remove all of them, and add new ones
  const int removals = removals_;
  for (const Entry& entry : told) {
    if (entry.isHold != isHold || entry.kind != event.kind) continue;
    try {
      (*entry.action)(event);
    } catch (...) {
      ReportException(std::current_exception());
    }
    if (removals != removals_) return;
  }
}

// Runs on after its caller has returned, so it owns a handle and a copy of the event. Listeners
// therefore see the position of the press, not where the finger has moved since. It ends by itself
// when the target is gone or unregistered.
Steps DisplayObjectEventTrigger::Hold(Handle<DisplayObject> target, PointerEvent event) {
  while (target && IsRegistered(*target)) {
    GetActiveTrigger(*target)->Tell(event, true);
    co_yield NEXT_FRAME;
  }
}

void DisplayObjectEventTrigger::Receive(const PointerEvent& event) {
  if (event.kind == Kind::DOWN || event.kind == Kind::UP) {
    // Stopped on a second DOWN as well, or two routines would repeat side by side when a release
    // was missed.
    if (const RoutineHandle ended = std::exchange(hold_, nullptr)) EngineUtils::StopAsyncRoutine(ended);
  }
  Tell(event, false);
  if (event.kind == Kind::DOWN) hold_ = EngineUtils::StartAsyncRoutine(Hold(target_, event));
}

void DisplayObjectEventTrigger::Send(DisplayObject& target, const PointerEvent& event) {
  // Found before anyone is told: a button may take itself away, and its scroll view still needs the release.
  std::vector<Handle<DisplayObject>> told;
  for (DisplayObject* object = &target; object; object = object->parent())
    if (IsRegistered(*object)) told.push_back(object);
  // The outer objects learn from this what was touched inside the innermost one.
  const Handle<DisplayObject> touched = told.empty() ? nullptr : GetActiveTrigger(*told.front())->RaycastTarget;
  for (const Handle<DisplayObject>& object : told) {
    // Looked up anew for each object, as a listener before it may have unregistered or destroyed
    // it.
    DisplayObjectEventTrigger* trigger = object ? GetActiveTrigger(*object) : nullptr;
    if (!trigger) continue;
    trigger->RaycastTarget = touched;
    trigger->Receive(event);
  }
}

Vector2 DisplayObjectRaycaster::GetMousePosition(const PointerEvent& event) {
  // Touches count from the bottom and stages from the top: at a height of 1080, a y of 200 becomes
  // 880.
  return {event.position.x, static_cast<float>(GameScreen().Height()) - event.position.y};
}

DisplayObject* DisplayObjectRaycaster::ObjectUnderEventPosition() {
  return Shared().found.Get();
}

// --- Touches

struct UniqueEventSystem::Finger {
  Handle<StageCamera> camera;
  PointerEvent event;
  std::vector<Handle<DisplayObject>> path;  // from the object that was pressed up to its stage
  Handle<DisplayObject> pressed, entered;   // the nearest registered ones
  bool isDragging = false;

  // What lies there on this finger's stage, unless a higher camera has something in front of it.
  std::shared_ptr<DisplayObject> Find() const {
    const auto cameras = Camera::All();
    for (auto it = cameras.rbegin(); camera && it != cameras.rend(); ++it) {
      if (CanvasPointers::Hit(**it, event.position)) return nullptr;
      auto* owner = (*it)->Object().GetComponent<StageCamera>();
      if (!owner || !owner->touchEnabled) continue;
      const Vector2 point = DisplayObjectRaycaster::GetMousePosition(event);
      DisplayObject* hit = owner->stage->GetObjectUnderPoint(point.x, point.y);
      // Something hit on another stage in front hides this finger's own, so the finger is then
      // over nothing.
      if (hit) return owner == camera.Get() ? hit->shared_from_this() : nullptr;
    }
    return nullptr;
  }

  void Send(const Handle<DisplayObject>& target, Kind kind) {
    event.kind = kind;
    if (target) DisplayObjectEventTrigger::Send(*target, event);
  }

  // When the pressed object has left the stage meanwhile, what it stood on is told all the same: a list goes on
  // scrolling though the cell under the finger has been reused.
  void SendToPressed(Kind kind) {
    // Asked before sending, because a listener may take the object off the stage and what is
    // around it would then be told twice.
    const bool isOnStage = pressed && pressed->stage();
    Send(pressed, kind);
    if (isOnStage) return;
    // The path runs from the inside out, so this finds the nearest survivor, and Send tells those
    // above it.
    const auto left = std::ranges::find_if(path, [](const auto& object) { return object && object->stage(); });
    if (left != path.end()) Send(*left, kind);
  }

  void Enter(DisplayObject* hit) {
    const Handle<DisplayObject> now = NearestRegistered(hit);
    // Updated even when the registered object stays the same, since the finger may have moved to
    // another child within it.
    if (now) DisplayObjectEventTrigger::GetActiveTrigger(*now)->RaycastTarget = hit;
    if (now == entered) return;
    // The new object is stored before anyone is told, so a nested call does not send EXIT twice.
    // As both events also climb the parents, one shared by the old and the new object gets EXIT
    // and then ENTER.
    Send(std::exchange(entered, now), Kind::EXIT);
    Send(now, Kind::ENTER);
  }
};

namespace {

// The topmost thing there, of a canvas or of a stage.
const void* TargetAt(const PointerEvent& event) {
  const Vector2 point = DisplayObjectRaycaster::GetMousePosition(event);
  const auto cameras = Camera::All();
  for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
    if (const CanvasElement* hit = CanvasPointers::Hit(**camera, event.position)) return hit;
    const auto* owner = (*camera)->Object().GetComponent<StageCamera>();
    if (!owner || !owner->touchEnabled) continue;
    if (const DisplayObject* hit = owner->stage->GetObjectUnderPoint(point.x, point.y)) return hit;
  }
  return nullptr;
}

}  // namespace

UniqueEventSystem::UniqueEventSystem() = default;
UniqueEventSystem::~UniqueEventSystem() = default;

void UniqueEventSystem::OnCreate() {
  // A second system leaves before it listens for input, or each touch would be handled twice.
  if (Shared().system) return Object().Destroy();
  Shared().system = this;
  Object().KeepAcrossLoads();
  input_ = GameLoop().On(FrameLoop::Stage::INPUT, [this] { Step(); });
}

void UniqueEventSystem::Roll(float lines, Vector2 position) {
  constexpr float LINES_A_SCREEN = 12;
  PointerEvent event;
  event.kind = Kind::WHEEL;
  event.position = position;
  // Twelve lines make a full screen: 3 lines at a height of 1080 give a delta of -270.
  event.delta = {0, -lines * static_cast<float>(GameScreen().Height()) / LINES_A_SCREEN};
  const Vector2 point = DisplayObjectRaycaster::GetMousePosition(event);
  const auto cameras = Camera::All();
  for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
    // Set before the event is passed on, as receivers such as PinchZoom ignore one without a
    // camera.
    event.pressCamera = *camera;
    if (CanvasElement* hit = CanvasPointers::Hit(**camera, position)) return CanvasPointers::Roll(*hit, event);
    const auto* owner = (*camera)->Object().GetComponent<StageCamera>();
    DisplayObject* hit = owner && owner->touchEnabled ? owner->stage->GetObjectUnderPoint(point.x, point.y) : nullptr;
    if (hit) return DisplayObjectEventTrigger::Send(*hit, event);
  }
}

void UniqueEventSystem::NoteNewScreen() {
  if (const auto& system = Shared().system) system->newScreenTime_ = GameTime().RealtimeSinceStartup();
}

// Also notes down what it presses.
bool UniqueEventSystem::IsMeantForOther(const Touch& touch) {
  constexpr double LONGEST_DOUBLE_CLICK = 0.4;  // seconds
  const Press before = std::exchange(lastPress_, {GameTime().RealtimeSinceStartup(), touch.position, nullptr});
  PointerEvent event;
  event.position = touch.position;
  // Only compared with the next press and never followed, so it does no harm if the object is gone
  // by then.
  lastPress_.target = TargetAt(event);
  // Swallows the second half of a double click that a new screen has slipped under. After a press
  // at 10.0 and a new screen at 10.1, one at 10.3 in the same place on another target is dropped,
  // while one at 10.5 counts.
  return newScreenTime_ >= before.time && lastPress_.time - before.time < LONGEST_DOUBLE_CLICK &&
         Distance(touch.position, before.position) < CanvasPointers::DRAG_THRESHOLD &&
         lastPress_.target != before.target;
}

void UniqueEventSystem::Step() {
  if (GameInput().Wheel() != 0 && IsActiveAndEnabled()) Roll(GameInput().Wheel(), GameInput().WheelPosition());
  for (const Touch& touch : GameInput().Touches()) {
    // Known touches are carried on even when the system is disabled, so that what was pressed
    // still gets its release; only new ones are refused.
    if (canvases_.Continue(touch) || Continue(touch)) continue;
    // IsMeantForOther comes last because it overwrites the noted press, which only touches that
    // really begin may do.
    if (touch.phase != TouchPhase::Began || !IsActiveAndEnabled() || IsMeantForOther(touch)) continue;
    const auto cameras = Camera::All();
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera)
      if (canvases_.Begin(touch, **camera) || Begin(touch, **camera)) break;
  }
}

bool UniqueEventSystem::Begin(const Touch& touch, Camera& camera) {
  auto* owner = camera.Object().GetComponent<StageCamera>();
  if (!owner || !owner->touchEnabled) return false;
  PointerEvent event;
  event.pointerId = touch.finger;
  event.position = event.pressPosition = touch.position;
  const Vector2 point = DisplayObjectRaycaster::GetMousePosition(event);
  DisplayObject* found = owner->stage->GetObjectUnderPoint(point.x, point.y);
  if (!found) return false;

  // Kept alive until the end, as the listeners called below may remove the object.
  const std::shared_ptr<DisplayObject> hit = found->shared_from_this();
  Shared().found = found;
  std::erase_if(Shared().triggers, [](const auto& entry) { return !entry.second.Target(); });
  const auto finger = std::make_shared<Finger>();
  finger->camera = owner;
  finger->event = event;
  finger->pressed = NearestRegistered(found);
  // Noted now, because an object that is removed later no longer leads to its parents. With
  // nothing registered the path is empty, but the touch is still used up and lower cameras do not
  // get it.
  for (DisplayObject* object = finger->pressed.Get(); object; object = object->parent()) finger->path.push_back(object);
  fingers_.push_back(finger);
  owner->stage->PointerDown(point.x, point.y);
  finger->Enter(hit.get());
  finger->SendToPressed(Kind::DOWN);
  finger->SendToPressed(Kind::POTENTIAL_DRAG);
  return true;
}

bool UniqueEventSystem::Continue(const Touch& touch) {
  const auto place =
      std::ranges::find_if(fingers_, [&](const auto& finger) { return finger->event.pointerId == touch.finger; });
  if (place == fingers_.end()) return false;
  // Holds the finger after it leaves the list, which happens before the last events are sent.
  const std::shared_ptr<Finger> finger = *place;
  const bool isOver = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
  if (isOver || touch.phase == TouchPhase::Began) fingers_.erase(place);
  if (touch.phase == TouchPhase::Began) return false;  // its release was never seen

  PointerEvent& event = finger->event;
  // Taken before the position is overwritten, so it covers just the way since the last frame.
  event.delta = touch.position - event.position;
  event.position = touch.position;
  const std::shared_ptr<DisplayObject> hit = finger->Find();
  Shared().found = hit.get();
  finger->Enter(hit.get());
  // Measured from the press and not from frame to frame, so a slow drag begins too. From then on
  // it is a drag even if the finger returns.
  if (!finger->isDragging && Distance(event.position, event.pressPosition) >= CanvasPointers::DRAG_THRESHOLD) {
    finger->isDragging = true;
    finger->SendToPressed(Kind::BEGIN_DRAG);
  }
  if (finger->isDragging && Length(event.delta) > 0) finger->SendToPressed(Kind::DRAG);
  if (!isOver) return true;

  event.clickTime = GameTime().RealtimeSinceStartup();
  const Vector2 point = DisplayObjectRaycaster::GetMousePosition(event);
  const auto releasedOn = touch.phase == TouchPhase::Ended ? hit : nullptr;  // a cancelled touch clicks nothing
  // Decided before UP is told, since its listeners may move or remove things. Another child of the
  // same registered object is good enough, and a drag that ends on it still clicks.
  const bool isClick =
      releasedOn && finger->pressed && finger->pressed == Handle<DisplayObject>(NearestRegistered(releasedOn.get()));
  if (releasedOn && finger->camera) finger->camera->stage->PointerUp(point.x, point.y);
  // A cancelled touch also gets UP, END_DRAG and EXIT, or a list would go on waiting for its
  // finger. CLICK lies between UP and END_DRAG, and EXIT comes last.
  finger->SendToPressed(Kind::UP);
  if (isClick) finger->SendToPressed(Kind::CLICK);
  if (finger->isDragging) finger->SendToPressed(Kind::END_DRAG);
  finger->Enter(nullptr);
  return true;
}

}  // namespace game
