/*
 * Keeps the scenes' object trees and takes components through creation, enabling, start, frame
 * hooks and destruction. Create, Clone and Attach bring things in; Refresh then works out from the
 * flags who is active and runs the hooks that follow. A created component gets a slot in created_,
 * which is walked by index because hooks may add slots or empty them meanwhile. Destroy runs the
 * last hooks and ends the tickets, but the memory waits in graves_ until RunDestructions. Scene
 * loads and unloads queue up until RunSceneChanges, which reports through the operation that Ask
 * returned.
 */
#include <algorithm>
#include <stdexcept>

#include "engine/base/crash_report.h"
#include "engine/run/frame_parts.h"

namespace engine {
namespace {

// An error in a hook is reported, and the others go on.
template <class Call>
void Guard(Call call) {
  try {
    call();
  } catch (...) {
    ReportException(std::current_exception());
  }
}

template <class Call>
void ForEachBelow(SceneObject& object, Call call) {
  call(object);
  for (SceneObject* child : object.Children()) ForEachBelow(*child, call);
}

}  // namespace

// Scene 0 takes what is kept across loads: Unload refuses that index and a single load clears from
// 1 on. The nameless second scene gives active_ a target before anything is loaded.
World::World() {
  scenes_.push_back(std::make_unique<Scene>("kept"));
  scenes_.push_back(std::make_unique<Scene>(""));
  active_ = scenes_.back().get();
}

World::~World() {
  for (const auto& scene : scenes_) {
    for (SceneObject* root : scene->roots_) delete root;
  }
  for (SceneObject* root : templates_.roots_) delete root;
}

// An object that already has a place must go through Remove first, because Siblings() depends on
// the parent and scene that are overwritten here.
void World::Insert(SceneObject& object, SceneObject* parent, Scene& scene) {
  object.parent_ = parent;
  bool isDoomed = parent && parent->isDoomed_;  // what is created below a dying object dies with it
  if (object.scene_ != &scene || isDoomed) {
    ForEachBelow(object, [&](SceneObject& below) {
      below.scene_ = &scene;
      below.isDoomed_ |= isDoomed;
    });
  }
  object.Siblings().push_back(&object);
}

void World::Remove(SceneObject& object) {
  std::erase(object.Siblings(), &object);
}

SceneObject& World::Create(std::string name, SceneObject* parent, bool isTemplate) {
  auto* object = new SceneObject(std::move(name));
  // A parent decides the scene, whatever isTemplate says. A root among the templates stays
  // inactive, so its components get no OnCreate there.
  Insert(*object, parent, parent ? *parent->scene_ : isTemplate ? templates_ : *active_);
  Refresh(*object);
  return *object;
}

void World::Move(SceneObject& object, SceneObject* parent, bool keepWorldPose) {
  if (parent == object.parent_ || object.isDoomed_ || (parent && parent->isDoomed_)) return;
  for (SceneObject* above = parent; above; above = above->parent_) {
    if (above == &object) throw std::logic_error("an object cannot be put below itself");
  }
  // Read before the parent changes, since Keep has to restore the pose that the object had under
  // the old one.
  Affine place = object.transform.LocalToWorld();
  Quaternion rotation = object.transform.Rotation();
  Remove(object);
  Insert(object, parent, parent ? *parent->scene_ : *object.scene_);
  object.transform.Changed();
  if (keepWorldPose) object.transform.Keep(place, rotation);
  Refresh(object);
}

void World::KeepAcrossLoads(SceneObject& object) {
  SceneObject* root = &object;
  while (root->parent_) root = root->parent_;
  if (root->isDoomed_) return;
  Remove(*root);
  Insert(*root, nullptr, *scenes_.front());
}

void World::Attach(SceneObject& object, std::unique_ptr<Component> component, const ComponentKind& kind) {
  component->object_ = &object;
  component->kind_ = &kind;
  // The links are set before Refresh, which may run OnCreate at once. On an inactive object the
  // component stays NEW until a later Refresh finds the object active.
  object.components_.push_back(component.get());
  Refresh(*component.release());
}

void World::Refresh(SceneObject& object) {
  // All flags change before the first hook runs, so that every hook sees the same picture.
  std::vector<Component*> changed;
  auto update = [&](auto& self, SceneObject& below, bool isParentActive) -> void {
    bool isActive = isParentActive && below.isActiveSelf_ && !below.isDoomed_;
    // Children depend on this flag and their own, so when it stays the same nothing below can
    // change. Switching on a child of an inactive parent ends here, for example.
    if (isActive == below.isActive_) return;
    below.isActive_ = isActive;
    changed.insert(changed.end(), below.components_.begin(), below.components_.end());
    for (SceneObject* child : below.children_) self(self, *child, isActive);
  };
  update(update, object, object.parent_ ? object.parent_->isActive_ : object.scene_ != &templates_);
  for (Component* component : changed) {
    // Routines end when the object goes inactive; disabling just the component does not stop them
    // here. The flag is read anew because an earlier hook in this loop may have switched the
    // object back.
    if (!component->object_->isActive_) component->StopAllRoutines();
    Refresh(*component);
  }
}

void World::Refresh(Component& component) {
  using Life = Component::Life;
  // During OnCreate the life is CREATING, so a nested Refresh returns here and the outer call
  // settles the on state afterwards. Components that are ending or gone get no more hooks from
  // here.
  if (component.life_ != Life::NEW && component.life_ != Life::CREATED) return;
  if (component.life_ == Life::NEW) {
    if (!component.object_->isActive_) return;
    component.life_ = Life::CREATING;
    // The slot must exist before OnCreate runs: if that hook destroys the component, Release
    // empties the slot at placeInWorld_.
    component.placeInWorld_ = created_.size();
    created_.push_back({&component});
    Guard([&] { component.OnCreate(); });
    if (component.life_ == Life::GONE) return;
    component.life_ = Life::CREATED;
  }
  bool isOn = component.IsActiveAndEnabled();
  if (isOn == component.isOn_) return;
  // Set before the hook, so that OnEnable may disable its own component: the nested Refresh sees
  // it as on and calls OnDisable.
  component.isOn_ = isOn;
  // Switched on, off and on again before its start, a component is listed twice; RunStarts passes
  // over the second entry by isStarted_.
  if (isOn && !component.isStarted_) toStart_.push_back(&component);
  Guard([&] { isOn ? component.OnEnable() : component.OnDisable(); });
}

SceneObject& World::Clone(const SceneObject& original, SceneObject* parent) {
  Copies copies;
  std::unique_ptr<SceneObject> copy = CopyTree(original, copies);
  // The pairs lead from an original's ticket to its copy. They are complete and sorted before the
  // first copy function gets them, so a component may refer to one that comes later in the tree.
  std::sort(copies.pairs_.begin(), copies.pairs_.end());
  for (auto& [component, from] : copies.components_) {
    if (from->kind_->copy) from->kind_->copy(*component, *from, copies);
  }
  SceneObject& made = *copy.release();
  Insert(made, parent, parent ? *parent->scene_ : *active_);
  // Comes after the fields are copied, so OnCreate and OnEnable already see the values of the
  // original.
  Refresh(made);
  return made;
}

std::unique_ptr<SceneObject> World::CopyTree(const SceneObject& original, Copies& copies) {
  std::unique_ptr<SceneObject> copy(new SceneObject(original.name));
  copy->tag = original.tag;
  copy->layer = original.layer;
  copy->isActiveSelf_ = original.isActiveSelf_;
  copy->transform.SetLocalPosition(original.transform.LocalPosition());
  copy->transform.SetLocalRotation(original.transform.LocalRotation());
  copy->transform.SetLocalScale(original.transform.LocalScale());
  copies.pairs_.emplace_back(original.ticket_, copy.get());
  for (Component* component : original.components_) {
    // Throwing here leaves the world as it was: the unfinished copy still belongs to its
    // unique_ptr and has not been inserted.
    if (!component->kind_->make) {
      throw std::logic_error("a component of " + original.name + " cannot be copied: it has no default constructor");
    }
    std::unique_ptr<Component> made = component->kind_->make();
    made->object_ = copy.get();
    made->kind_ = component->kind_;
    made->isEnabled_ = component->isEnabled_;
    copies.pairs_.emplace_back(component->ticket_, made.get());
    copies.components_.emplace_back(made.get(), component);
    copy->components_.push_back(made.release());
  }
  for (SceneObject* child : original.children_) {
    std::unique_ptr<SceneObject> childCopy = CopyTree(*child, copies);
    childCopy->parent_ = copy.get();
    copy->children_.push_back(childCopy.release());
  }
  return copy;
}

void World::RunStarts() {
  // Release merely empties slots, so they are closed up here once more than a quarter are empty:
  // of 100 slots, 25 empty ones stay and 26 are removed. The places must be renumbered, as Release
  // writes through them.
  if (gone_ * 4 > created_.size()) {
    std::erase_if(created_, [](const Created& created) { return !created.component; });
    for (size_t i = 0; i < created_.size(); ++i) created_[i].component->placeInWorld_ = i;
    gone_ = 0;
  }
  for (size_t i = 0; i < toStart_.size(); ++i) {  // who is created by a start hook starts too
    Component* component = toStart_[i].Get();
    // One that is off now leaves the list unstarted; its next switching on enters it again.
    // isStarted_ is set before the hook, so a start that throws is not repeated.
    if (!component || !component->isOn_ || component->isStarted_) continue;
    component->isStarted_ = true;
    Guard([&] { component->OnStart(); });
  }
  toStart_.clear();
}

void World::RunHook(void (Component::*hook)(), Component::FrameHook kind) {
  // The count is fixed first, so components created by these hooks wait for the next round. The
  // slot is copied because created_ may move in memory when a hook adds to it.
  size_t count = created_.size();
  for (size_t i = 0; i < count; ++i) {
    const auto [component, lacks] = created_[i];
    if (!component || lacks & kind || !component->isOn_ || !component->isStarted_) continue;
    Guard([component, hook] { (component->*hook)(); });
    // The call may have changed lacks_. Once the bit of this hook is set in the slot, later rounds
    // skip the component without touching it.
    created_[i].lacks = component->lacks_;  // if it has gone, it still lies in its grave
  }
}

// Unlike RunHook this also reaches components that are disabled or not started yet, but not those
// created during the round.
template <class Call>
void World::TellAll(Call call) {
  size_t count = created_.size();
  for (size_t i = 0; i < count; ++i) {
    if (Component* component = created_[i].component) Guard([&] { call(*component); });
  }
}

void World::RunFixedUpdates() {
  RunHook(&Component::OnFixedUpdate, Component::FIXED_UPDATE);
}
void World::RunUpdates() {
  RunHook(&Component::OnUpdate, Component::UPDATE);
}
void World::RunLateUpdates() {
  RunHook(&Component::OnLateUpdate, Component::LATE_UPDATE);
}
void World::TellPause(bool isPaused) {
  TellAll([&](Component& component) { component.OnPause(isPaused); });
}
void World::TellFocus(bool isFocused) {
  TellAll([&](Component& component) { component.OnFocus(isFocused); });
}
void World::TellQuit() {
  TellAll([](Component& component) { component.OnQuit(); });
}

void World::DestroyLater(EngineObject& target, float seconds) {
  FrameTime::Microseconds now = LoopParts().time.TimeInMicroseconds();
  // With 0 seconds the target is due at the next RunDestructions, as a time equal to now counts as
  // due. Until then it lives on undisturbed.
  doomed_.push_back({&target, now + FrameTime::ToMicroseconds(seconds)});
}

// The last a component hears. Its token is cancelled while it still stands, then its tasks are dropped.
void World::Release(Component& component) {
  using Life = Component::Life;
  if (component.life_ == Life::ENDING || component.life_ == Life::GONE) return;
  // ENDING comes before the first hook, so a hook that destroys the component again does not run
  // its last hooks twice. One that is still NEW has no slot and gets no OnDestroy.
  Life life = std::exchange(component.life_, Life::ENDING);
  if (std::exchange(component.isOn_, false)) Guard([&] { component.OnDisable(); });
  if (life != Life::NEW) {
    created_[component.placeInWorld_].component = nullptr;
    ++gone_;
    Guard([&] { component.OnDestroy(); });
  }
  component.life_ = Life::GONE;
  component.StopAllRoutines();
  if (!component.owned_) return;
  if (component.owned_->destroyed) component.owned_->destroyed->Cancel();
  if (component.owned_->hasTasks) LoopParts().tasks.DropTasksOf(component);
}

// Works in stages over all roots: mark everything doomed, disable it, run the last hooks, then end
// the tickets and bury. Roots already doomed are left to the call that marked them.
void World::Destroy(std::vector<SceneObject*> roots) {
  std::erase_if(roots, [](SceneObject* root) { return root->isDoomed_; });
  for (SceneObject* root : roots) {
    ForEachBelow(*root, [](SceneObject& below) { below.isDoomed_ = true; });
  }
  for (SceneObject* root : roots) Refresh(*root);
  for (SceneObject* root : roots) {
    for (Component* component : root->ComponentsBelow(true)) Release(*component);
  }
  // Only now do the references read empty: until here every hook could reach everything.
  for (SceneObject* root : roots) {
    if (!IsAlive(root->ticket_)) continue;  // a hook has destroyed what stood above it
    std::vector<SceneObject*> objects;
    ForEachBelow(*root, [&](SceneObject& below) { objects.push_back(&below); });
    // All tokens are cancelled before the first ticket ends, so whoever is told can still reach
    // every object in the list.
    for (SceneObject* object : objects) {
      if (object->destroyed_) object->destroyed_->Cancel();
    }
    for (SceneObject* object : objects) {
      for (Component* component : object->components_) component->EndTicket();
      object->EndTicket();
    }
    // Just the root is unlinked; what hangs below stays attached and goes into the grave with it.
    Remove(*root);
    graves_.emplace_back(root);
  }
}

void World::Destroy(Component& component) {
  Release(component);
  // The inner call passed Release at once and did the burial. Going on would put the component
  // into graves_ twice.
  if (!IsAlive(component.ticket_)) return;  // destroyed by its own hook
  component.EndTicket();
  std::erase(component.object_->components_, &component);
  graves_.emplace_back(&component);
}

// Repeats until nothing is due, because last hooks may doom more with no delay. The graves are
// likewise emptied until none are left, each time from a list taken out, as destructors may bury
// others.
void World::RunDestructions() {
  for (;;) {
    FrameTime::Microseconds now = LoopParts().time.TimeInMicroseconds();
    auto isLater = [&](const Doomed& doomed) { return doomed.at > now; };
    // Later ones stay in front and due ones gather behind, both in their old order: with now at
    // 500, the times 400, 900, 500 become 900, 400, 500. The due ones move to their own list
    // because hooks may add to doomed_.
    auto due = std::stable_partition(doomed_.begin(), doomed_.end(), isLater);
    if (due == doomed_.end()) break;
    std::vector<Doomed> targets(due, doomed_.end());
    doomed_.erase(due, doomed_.end());
    for (const Doomed& doomed : targets) {
      EngineObject* target = doomed.target.Get();
      if (auto* object = dynamic_cast<SceneObject*>(target)) {
        Destroy(*object);
      } else if (auto* component = dynamic_cast<Component*>(target)) {
        Destroy(*component);
      }
    }
  }
  while (!graves_.empty()) std::exchange(graves_, {}).clear();
  // Scenes go after the objects, which may still point to them through scene_.
  sceneGraves_.clear();
}

void World::Clear() {
  // The limit ends the loop even if hooks keep creating objects. Newer scenes come before older
  // ones and templates last, but all go in one Destroy, so hooks can reach across scenes.
  for (int pass = 0; pass < 9; ++pass) {  // the last hooks of some create others
    std::vector<SceneObject*> roots;
    for (size_t i = scenes_.size(); i-- > 0;) {
      roots.insert(roots.end(), scenes_[i]->roots_.begin(), scenes_[i]->roots_.end());
    }
    roots.insert(roots.end(), templates_.roots_.begin(), templates_.roots_.end());
    if (roots.empty()) break;
    Destroy(std::move(roots));
  }
  RunDestructions();
}

std::shared_ptr<AsyncOperation> World::Ask(Change change, std::string_view name) {
  auto operation = std::make_shared<TaskState>();
  changes_.push_back({change, std::string(name), operation});
  return operation;
}

void World::RunSceneChanges() {
  // Counted beforehand: changes that builders or hooks ask for meanwhile wait for the next call.
  for (size_t left = changes_.size(); left > 0; --left) {
    SceneChange change = std::move(changes_.front());
    changes_.pop_front();
    try {
      change.change == Change::UNLOAD ? Unload(change.name) : Load(change.name, change.change == Change::LOAD_SINGLE);
      change.operation->Finish();
    } catch (...) {
      change.operation->Finish(std::current_exception());
    }
  }
}

void World::Load(const std::string& name, bool isSingle) {
  Scene* active = active_;
  size_t old = scenes_.size();
  active_ = scenes_.emplace_back(std::make_unique<Scene>(name)).get();
  // With "kept", A and B loaded, old is 3 and the new scene has index 3; Unload(1, 3) drops A and
  // B, and the new one moves to index 1. An additive load makes its scene active just while the
  // builder runs.
  if (isSingle) {
    active = active_;
    Unload(1, old);  // what its hooks create lands in the new scene
  }
  try {
    builders_.find(name)->second();
  } catch (...) {
    active_ = active;
    throw;
  }
  active_ = active;
}

void World::Unload(const std::string& name) {
  // Searches from the back, so of several scenes with one name the latest goes.
  size_t place = scenes_.size() - 1;
  while (place > 0 && scenes_[place]->name != name) --place;
  if (place == 0) throw std::logic_error("the scene " + name + " is not loaded");
  // Another scene must be active before the hooks run, since new objects land there. If just
  // "kept" and this one exist, an empty scene is added at index 2 and takes over.
  if (scenes_[place].get() == active_) {
    if (scenes_.size() == 2) scenes_.push_back(std::make_unique<Scene>(""));
    active_ = scenes_[place == 1 ? 2 : 1].get();
  }
  Unload(place, place + 1);
}

void World::Unload(size_t first, size_t end) {
  std::vector<SceneObject*> roots;
  for (size_t i = first; i < end; ++i) {
    roots.insert(roots.end(), scenes_[i]->roots_.begin(), scenes_[i]->roots_.end());
  }
  Destroy(std::move(roots));
  for (size_t i = first; i < end; ++i) {  // what hooks have put here meanwhile
    for (SceneObject* left : std::exchange(scenes_[i]->roots_, {})) Insert(*left, nullptr, *active_);
  }
  auto from = scenes_.begin() + static_cast<ptrdiff_t>(first), to = scenes_.begin() + static_cast<ptrdiff_t>(end);
  // The scenes are kept until RunDestructions, as buried objects and callers may still hold
  // pointers to them.
  std::move(from, to, std::back_inserter(sceneGraves_));
  scenes_.erase(from, to);
}

void Scenes::Register(std::string name, std::function<void()> builder) {
  world_.builders_[std::move(name)] = std::move(builder);
}

std::shared_ptr<AsyncOperation> Scenes::Load(std::string_view name, LoadMode mode) {
  if (!world_.builders_.contains(name)) throw std::logic_error("no scene is called " + std::string(name));
  return world_.Ask(mode == LoadMode::SINGLE ? World::Change::LOAD_SINGLE : World::Change::LOAD_ADDITIVE, name);
}

// Whether the scene is loaded is checked when the change runs, because a load queued earlier may
// bring it in. Load, by contrast, throws here for an unknown name.
std::shared_ptr<AsyncOperation> Scenes::Unload(std::string_view name) {
  return world_.Ask(World::Change::UNLOAD, name);
}

Scene* Scenes::Find(std::string_view name) const {
  for (Scene* scene : Loaded()) {
    if (scene->name == name) return scene;
  }
  return nullptr;
}

std::vector<Scene*> Scenes::Loaded() const {
  std::vector<Scene*> loaded;
  for (const auto& scene : world_.scenes_) loaded.push_back(scene.get());
  return loaded;
}

Scene& Scenes::Active() const {
  return *world_.active_;
}

// The first active object that the test accepts; its own children come before its next sibling.
template <class Test>
SceneObject* Scenes::FirstActive(Test test) const {
  auto search = [&](auto& self, SceneObject& object) -> SceneObject* {
    // An inactive object hides its whole subtree. Templates are not searched, as they are not
    // among scenes_.
    if (!object.ActiveInHierarchy()) return nullptr;
    if (SceneObject* found = test(object)) return found;
    for (SceneObject* child : object.Children()) {
      if (SceneObject* found = self(self, *child)) return found;
    }
    return nullptr;
  };
  for (const auto& scene : world_.scenes_) {
    for (SceneObject* root : scene->Roots()) {
      if (SceneObject* found = search(search, *root)) return found;
    }
  }
  return nullptr;
}

// The first part of the path may name an object at any depth. For "Menu/Button" the search goes on
// to the next "Menu" if this one has no active "Button".
SceneObject* Scenes::FindObject(std::string_view path) const {
  std::string_view first = path.substr(0, path.find('/'));
  return FirstActive([&](SceneObject& object) -> SceneObject* {
    if (object.name != first) return nullptr;
    if (first.size() == path.size()) return &object;
    SceneObject* found = object.Find(path.substr(first.size() + 1));
    return found && found->ActiveInHierarchy() ? found : nullptr;
  });
}

std::vector<SceneObject*> Scenes::FindAllWithTag(std::string_view tag) const {
  std::vector<SceneObject*> found;
  // The test accepts nothing, which drives the search through all active objects.
  FirstActive([&](SceneObject& object) -> SceneObject* {
    if (object.tag == tag) found.push_back(&object);
    return nullptr;
  });
  return found;
}

}  // namespace engine
