/*
 * Turns touches into pointer events for the components on and above the element that was hit.
 * Begin opens a record for the finger and settles who gets the press, the click and the drag;
 * Continue finds that record by its finger, updates what has been entered, starts a drag once the
 * finger is far enough away, and closes the record on release. Objects are kept as references that
 * are tested before use, since a receiver may destroy them while it is being told.
 */
#include "engine/canvas/pointer.h"

#include <algorithm>
#include <ranges>

#include "engine/base/crash_report.h"
#include "engine/canvas/canvas_element.h"
#include "engine/run/time.h"

namespace engine {
namespace {

using Kind = PointerEvent::Kind;

PointerReceiver* ReceiverOn(const SceneObject& object, Kind kind) {
  for (Component* component : object.Components()) {
    auto* receiver = dynamic_cast<PointerReceiver*>(component);
    if (receiver && component->IsActiveAndEnabled() && receiver->Takes(kind)) return receiver;
  }
  return nullptr;
}

// The search begins with the object itself; null comes back when nothing up to the root takes the
// kind.
SceneObject* NearestThatTakes(SceneObject* object, Kind kind) {
  while (object && !ReceiverOn(*object, kind)) object = object->Parent();
  return object;
}

bool Follows(const SceneObject& object, Vector2 way) {
  // One active drag receiver that refuses this way is enough to pass the whole object over.
  return std::ranges::all_of(object.Components(), [way](const Component* component) {
    const auto* receiver = dynamic_cast<const PointerReceiver*>(component);
    return !receiver || !component->IsActiveAndEnabled() || !receiver->Takes(Kind::DRAG) || receiver->Follows(way);
  });
}

void Tell(const ObjectRef& object, PointerEvent& event, Kind kind) {
  if (!object) return;
  event.kind = kind;
  // The loop runs over a copy of the list, because a receiver may add or remove components. What
  // it throws is reported here, so that the others still hear of the event.
  for (Component* component : std::vector<Component*>(object->Components().begin(), object->Components().end())) {
    auto* receiver = dynamic_cast<PointerReceiver*>(component);
    if (!receiver || !component->IsActiveAndEnabled() || !receiver->Takes(kind)) continue;
    try {
      receiver->OnPointer(event);
    } catch (...) {
      ReportException(std::current_exception());
    }
    if (!object) return;  // it has destroyed itself
  }
}

}  // namespace

CanvasElement* CanvasPointers::Hit(Camera& camera, Vector2 screen) {
  // The last canvas is asked first, and the first hit ends the search.
  for (Canvas* canvas : CanvasesSeenBy(camera) | std::views::reverse)
    if (CanvasElement* hit = canvas->Hit(screen)) return hit;
  return nullptr;
}

void CanvasPointers::Roll(CanvasElement& hit, PointerEvent event) {
  Tell(NearestThatTakes(&hit.Object(), Kind::WHEEL), event, Kind::WHEEL);
}

void CanvasPointers::Enter(Pointer& pointer, SceneObject* hit) {
  std::vector<ObjectRef> now;
  for (SceneObject* object = hit; object; object = object->Parent()) now.push_back(object);
  // The new list is stored before anyone is told. Exits go out before entries, and what is in both
  // lists hears nothing: from one row of a list to the next, the rows are told but the list is
  // not.
  const std::vector<ObjectRef> before = std::exchange(pointer.entered, now);
  for (const ObjectRef& object : before)
    if (std::ranges::find(now, object) == now.end()) Tell(object, pointer.event, Kind::EXIT);
  for (const ObjectRef& object : now)
    if (std::ranges::find(before, object) == before.end()) Tell(object, pointer.event, Kind::ENTER);
}

bool CanvasPointers::Begin(const Touch& touch, Camera& camera) {
  CanvasElement* hit = Hit(camera, touch.position);
  if (!hit) return false;
  // Continue looks a record up by its finger alone, so there may be only one for each.
  std::erase_if(pointers_, [&](const auto& pointer) { return pointer->finger == touch.finger; });
  Pointer& pointer = *pointers_.emplace_back(std::make_unique<Pointer>());
  pointer.finger = pointer.event.pointerId = touch.finger;
  pointer.camera = &camera;
  pointer.event.pressCamera = &camera;
  pointer.event.pressTime = GameTime().RealtimeSinceStartup();
  pointer.event.position = pointer.event.pressPosition = touch.position;

  SceneObject* object = &hit->Object();
  pointer.click = NearestThatTakes(object, Kind::CLICK);
  pointer.press = NearestThatTakes(object, Kind::DOWN);
  // An object that takes clicks but not presses still counts as pressed, so that BeginDrag can
  // tell whether the drag went to another object.
  if (!pointer.press) pointer.press = pointer.click;
  pointer.drag = NearestThatTakes(object, Kind::DRAG);
  Enter(pointer, object);
  Tell(pointer.press, pointer.event, Kind::DOWN);
  for (const ObjectRef& below : std::vector(pointer.entered)) Tell(below, pointer.event, Kind::POTENTIAL_DRAG);
  return true;
}

// Where nobody follows that way, it is the nearest one's all the same, and no click.
void CanvasPointers::BeginDrag(Pointer& pointer) {
  pointer.isDragging = true;
  const Vector2 way = pointer.event.position - pointer.event.pressPosition;
  SceneObject* object = pointer.drag.Get();
  while (object && !Follows(*object, way)) object = NearestThatTakes(object->Parent(), Kind::DRAG);
  if (object) pointer.drag = object;
  // The pressed object hears UP before the drag begins elsewhere. Clearing both references keeps
  // the release from sending a second UP or a click; when pressed and dragged object are the same,
  // a click stays possible.
  if (pointer.press != pointer.drag) {
    Tell(pointer.press, pointer.event, Kind::UP);
    pointer.press = pointer.click = nullptr;
  }
  Tell(pointer.drag, pointer.event, Kind::BEGIN_DRAG);
}

bool CanvasPointers::Continue(const Touch& touch) {
  const auto found = std::ranges::find_if(pointers_, [&](const auto& p) { return p->finger == touch.finger; });
  if (found == pointers_.end()) return false;
  Pointer& pointer = **found;
  pointer.event.pressCamera = pointer.camera.Get();  // it may have gone with its scene
  // Has to be taken before the position is overwritten.
  pointer.event.delta = touch.position - pointer.event.position;
  pointer.event.position = touch.position;
  CanvasElement* hit = pointer.camera ? Hit(*pointer.camera, touch.position) : nullptr;
  SceneObject* below = hit ? &hit->Object() : nullptr;
  pointer.event.phase = TouchPhase::Moved;  // what it leaves on its way does not hear of its end
  Enter(pointer, below);
  pointer.event.phase = touch.phase;

  // Measured from the press, not from the last step, so slow movement counts too: with steps of 4
  // pixels the third one, at 12, begins the drag. DRAG follows in the same call, with only that
  // last step as its delta.
  if (pointer.drag && !pointer.isDragging && Distance(touch.position, pointer.event.pressPosition) >= DRAG_THRESHOLD)
    BeginDrag(pointer);
  if (pointer.isDragging && Length(pointer.event.delta) > 0) Tell(pointer.drag, pointer.event, Kind::DRAG);
  if (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled) return true;

  // The record leaves the list before the receivers are told, and this pointer keeps it alive
  // until the end.
  const std::unique_ptr<Pointer> ended = std::move(*found);
  pointers_.erase(found);
  ended->event.clickTime = GameTime().RealtimeSinceStartup();
  Tell(ended->press, ended->event, Kind::UP);
  // A click needs a release, not a cancel, over something whose nearest click receiver is the one
  // found at the press. Another child of the same button will do.
  const bool isClick = touch.phase == TouchPhase::Ended && ended->click &&
                       ended->click == ObjectRef(NearestThatTakes(below, Kind::CLICK));
  if (isClick) Tell(ended->click, ended->event, Kind::CLICK);
  if (ended->isDragging) Tell(ended->drag, ended->event, Kind::END_DRAG);
  Enter(*ended, nullptr);
  return true;
}

}  // namespace engine
