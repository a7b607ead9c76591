/*
 * Gives each engine object a ticket that turns invalid when the object ends, and carries out what
 * concerns one object alone, such as its place among siblings, searches below it and its tokens.
 * Requests to create, copy, move, activate or destroy go to the World of the running frame loop,
 * and routines and tasks to their hosts there, so these need a living loop.
 */
#include "engine/run/object.h"

#include <algorithm>
#include <stdexcept>

#include "engine/run/cancellation.h"
#include "engine/run/frame_parts.h"

namespace engine {
namespace {

// Which tickets are valid: the lower half of a ticket is a place in this table, the upper half what must stand there.
// It outlives everything, so that references in static objects can always be asked.
struct Tickets {
  // Place 0 is taken from the start and not handed out, so a ticket of 0 can stand for no object.
  std::vector<uint32_t> current{0};
  std::vector<uint32_t> free;
};
Tickets* tickets = nullptr;

// Reuses the place freed last, or adds one whose count starts at 1. The first ticket is 1 << 32 |
// 1; once its object has ended, the same place gives 2 << 32 | 1.
uint64_t NewTicket() {
  if (!tickets) tickets = new Tickets;
  if (tickets->free.empty()) {
    tickets->free.push_back(static_cast<uint32_t>(tickets->current.size()));
    tickets->current.push_back(1);
  }
  uint32_t place = tickets->free.back();
  tickets->free.pop_back();
  return uint64_t{tickets->current[place]} << 32 | place;
}

}  // namespace

bool IsAlive(uint64_t ticket) {
  // A ticket other than 0 came from NewTicket, so the table exists by the time it is read.
  return ticket && tickets->current[static_cast<uint32_t>(ticket)] == ticket >> 32;
}

void ThrowDestroyed() {
  throw std::logic_error("the object does not exist or has been destroyed");
}

EngineObject::EngineObject() : ticket_(NewTicket()) {}

EngineObject::~EngineObject() {
  EndTicket();
}

void EngineObject::EndTicket() {
  // The destructor calls this too, perhaps after an earlier call. Freeing the place twice would
  // give two objects the same ticket.
  if (!IsAlive(ticket_)) return;
  uint32_t place = static_cast<uint32_t>(ticket_);
  ++tickets->current[place];
  tickets->free.push_back(place);
}

EngineObject* Copies::Find(uint64_t ticket) const {
  // A binary search: pairs_ must be sorted by ticket, or copies are missed.
  auto found = std::lower_bound(pairs_.begin(), pairs_.end(), ticket,
                                [](const auto& pair, uint64_t wanted) { return pair.first < wanted; });
  return found != pairs_.end() && found->first == ticket ? found->second : nullptr;
}

SceneObject::SceneObject(std::string objectName) : name(std::move(objectName)), transform(*this) {}

// Children and components are owned through plain pointers, so one that is to outlive this object
// must leave its list first.
SceneObject::~SceneObject() {
  for (SceneObject* child : children_) delete child;
  for (Component* component : components_) delete component;
}

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
  return LoopParts().world.Create(std::move(name), parent, false);
}

SceneObject& SceneObject::CreateTemplate(std::string name) {
  return LoopParts().world.Create(std::move(name), nullptr, true);
}

void SceneObject::SetActive(bool active) {
  // Changes the object's own flag alone; Refresh then brings it and everything below it into line.
  isActiveSelf_ = active;
  LoopParts().world.Refresh(*this);
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPose) {
  LoopParts().world.Move(*this, parent, keepWorldPose);
}

std::vector<SceneObject*>& SceneObject::Siblings() const {
  return parent_ ? parent_->children_ : scene_->roots_;
}

int SceneObject::SiblingIndex() const {
  const auto& siblings = Siblings();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  if (isDoomed_) return;
  auto& siblings = Siblings();
  // The object must be in the list: SiblingIndex gives the list's size for one that is not, and
  // nothing can be erased there.
  siblings.erase(siblings.begin() + SiblingIndex());
  // Clamped after the removal: of four siblings three are left, so an index of 9 becomes 3, the
  // last place.
  siblings.insert(siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size())), this);
}

void SceneObject::KeepAcrossLoads() {
  LoopParts().world.KeepAcrossLoads(*this);
}

// Takes one name off the path at each level. Siblings may share a name, so if the rest is not
// found below one, the next of that name is tried. Inactive objects are found too.
SceneObject* SceneObject::Find(std::string_view path) const {
  std::string_view first = path.substr(0, path.find('/'));
  for (SceneObject* child : children_) {
    if (child->name != first) continue;
    if (first.size() == path.size()) return child;
    if (SceneObject* found = child->Find(path.substr(first.size() + 1))) return found;
  }
  return nullptr;
}

void SceneObject::Attach(std::unique_ptr<Component> component, const ComponentKind& kind) {
  LoopParts().world.Attach(*this, std::move(component), kind);
}

std::vector<Component*> SceneObject::ComponentsBelow(bool includeInactive) const {
  std::vector<Component*> found;
  auto collect = [&](auto& self, const SceneObject& object) -> void {
    // An inactive object shuts out its whole branch; if this object itself is inactive, the result
    // is empty.
    if (!includeInactive && !object.isActive_) return;
    found.insert(found.end(), object.components_.begin(), object.components_.end());
    for (SceneObject* child : object.children_) self(self, *child);
  };
  collect(collect, *this);
  return found;
}

SceneObject& SceneObject::Clone(SceneObject* parent) const {
  return LoopParts().world.Clone(*this, parent);
}

void SceneObject::Destroy(float afterSeconds) {
  LoopParts().world.DestroyLater(*this, afterSeconds);
}
void SceneObject::DestroyNow() {
  LoopParts().world.Destroy(*this);
}

CancellationToken SceneObject::DestroyToken() {
  // Made at the first request. Once the ticket has ended, the token comes back already cancelled,
  // so a late caller does not wait in vain.
  if (!destroyed_) destroyed_ = std::make_unique<CancellationSource>();
  if (!IsAlive(Ticket())) destroyed_->Cancel();
  return destroyed_->Token();
}

Component::Component() = default;
Component::~Component() = default;

void Component::SetEnabled(bool enabled) {
  isEnabled_ = enabled;
  // Before the component is attached only the flag is kept, and no frame loop is needed.
  if (object_) LoopParts().world.Refresh(*this);
}

RoutineHandle Component::StartRoutine(Steps steps) {
  return LoopParts().routines.Start(this, std::move(steps));
}

void Component::StopRoutine(const RoutineHandle& routine) {
  LoopParts().routines.Stop(routine);
}

void Component::StopRoutine(const Steps& steps) {
  if (!owned_ || !steps) return;
  for (const RoutineHandle& routine : owned_->routines) {
    // Passes a copy of the handle, because stopping may remove the list entry that routine refers
    // to.
    if (routine->WasStartedWith(steps)) return StopRoutine(RoutineHandle(routine));
  }
}

void Component::StopAllRoutines() {
  if (!owned_) return;
  // Walks a copy of the list, since stopping changes the original.
  for (const RoutineHandle& routine : std::vector(owned_->routines)) StopRoutine(routine);
}

void Component::RunTask(Task<void> task) {
  // A component that is gone takes on no more tasks; this one is not handed to the host.
  if (life_ == Life::GONE) return;
  if (!owned_) owned_ = std::make_unique<Owned>();
  owned_->hasTasks = true;
  LoopParts().tasks.Run(this, std::move(task));
}

void Component::CallLater(float seconds, std::function<void()> call) {
  // The host keeps the call even after the component has gone; the handle then turns it into
  // nothing.
  LoopParts().tasks.CallLater(seconds, [self = Handle<Component>(this), call = std::move(call)] {
    if (self) call();
  });
}

CancellationToken Component::DestroyToken() {
  if (!owned_) owned_ = std::make_unique<Owned>();
  if (!owned_->destroyed) owned_->destroyed.emplace();
  // Cancels again for a source first made after the destruction, so that its token reports it too.
  if (life_ == Life::GONE) owned_->destroyed->Cancel();
  return owned_->destroyed->Token();
}

void Component::RemoveFromObject() {
  LoopParts().world.DestroyLater(*this, 0);
}
void Component::RemoveFromObjectNow() {
  LoopParts().world.Destroy(*this);
}

}  // namespace engine
