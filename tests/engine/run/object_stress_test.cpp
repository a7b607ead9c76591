// Hooks, routines and tasks that create, move, copy, switch and destroy objects at random, themselves included: each
// component must still hear its hooks in order, and nothing may be left over or used after its end.
#include <gtest/gtest.h>

#include <random>

#include "engine/run/component.h"
#include "engine/run/frame_loop.h"
#include "engine/run/scene.h"
#include "engine/run/task.h"

namespace engine {
namespace {

class Chaos;

// Shared by every Chaos through the playground pointer. alive counts components between
// constructor and destructor, and depth counts nested calls of Act.
struct Playground {
  std::mt19937 random;
  std::vector<ObjectRef> objects;
  int alive = 0;
  int depth = 0;

  int Draw(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
  // May give an empty reference: the list is empty at first, and objects that die during a frame
  // stay listed until it has ended.
  ObjectRef Pick() { return objects.empty() ? ObjectRef() : objects[random() % objects.size()]; }
  void Create(SceneObject* parent);
  void Act();
};
Playground* playground = nullptr;

class Chaos : public Component {
 public:
  enum State { NEW, OFF, ON, GONE };
  Chaos() { ++playground->alive; }
  ~Chaos() override { --playground->alive; }
  State Now() const { return state_; }

 private:
  // The state changes before Act runs, because Act may switch or destroy this very component, and
  // the hooks that follow must find the new state.
  void Go(State from, State to) {
    EXPECT_EQ(state_, from);
    state_ = to;
    if (playground->Draw(4) == 0) playground->Act();
  }
  void OnCreate() override { Go(NEW, OFF); }
  void OnEnable() override { Go(OFF, ON); }
  void OnStart() override {
    if (playground->Draw(3) == 0) StartRoutine(Step(4));
    if (playground->Draw(3) == 0) RunTask(Wait(4));
    Go(ON, ON);
  }
  void OnUpdate() override { Go(ON, ON); }
  void OnDisable() override { Go(ON, OFF); }
  void OnDestroy() override { Go(OFF, GONE); }

  // Nesting comes to an end because i stays below count: Step(4) yields at most Step(3), and
  // Step(0) ends at once.
  Steps Step(int count) {
    for (int i = 0; i < count; ++i) {
      co_yield NEXT_FRAME;
      if (playground->Draw(5) == 0) playground->Act();
      if (playground->Draw(5) == 0) co_yield Step(i);
      if (playground->Draw(5) == 0) co_yield StartRoutine(Step(i));
    }
  }
  Task<> Wait(int count) {
    for (int i = 0; i < count; ++i) {
      co_await Delay(0.02f);
      if (playground->Draw(5) == 0) playground->Act();
      co_await Step(i);
    }
  }

  State state_ = NEW;
};

void Playground::Create(SceneObject* parent) {
  SceneObject& object = SceneObject::Create("object", parent);
  // Listed before its components are added, so that their hooks can already pick it.
  objects.push_back(&object);
  for (int i = Draw(3); i > 0; --i) object.AddComponent<Chaos>();
}

void Playground::Act() {
  // Hooks call Act and Act sets off hooks, so the recursion needs a limit.
  if (depth == 4) return;
  ++depth;
  ObjectRef object = Pick(), other = Pick();
  // Below 200 objects the draw is 0 to 11. From 200 on it is 3 to 10, which leaves out creation (0
  // to 2) and cloning (11).
  int action = objects.size() < 200 ? Draw(12) : 3 + Draw(8);
  if (action < 3) {
    Create(other.Get());
  } else if (object) {
    Chaos* component = object->GetComponent<Chaos>();
    bool canMove = true;
    // An object can't go below itself or its own descendants, so the walk from the new parent to
    // the root must not meet it. An empty other skips the walk and means a move to the root.
    for (SceneObject* above = other.Get(); above; above = above->Parent()) canMove &= above != object.Get();
    if (action == 3) object->Destroy(0.05f * static_cast<float>(Draw(3)));
    if (action == 4) object->DestroyNow();
    if (action == 5 || action == 6) object->SetActive(Draw(2));
    if (action == 7 && canMove) object->SetParent(other.Get());
    if (action == 8 && component) component->SetEnabled(Draw(2));
    if (action == 9 && component) component->RemoveFromObjectNow();
    if (action == 10 && Draw(9) == 0) object->KeepAcrossLoads();
    if (action == 10 && Draw(9) == 0) GameScenes().Load("next", Draw(9) ? LoadMode::ADDITIVE : LoadMode::SINGLE);
    // Limits what one clone can add, as a copy may land inside its original and be copied with it
    // next time.
    if (action == 11 && object->GetComponentsInChildren<Chaos>(true).size() < 20) {
      objects.push_back(&object->Clone(other.Get()));
    }
  }
  --depth;
}

TEST(ObjectStress, HooksMayDoAnything) {
  for (unsigned seed = 0; seed < 50; ++seed) {
    SCOPED_TRACE(seed);
    Playground chaos;
    playground = &chaos;
    chaos.random.seed(seed);
    {
      // The loop ends before chaos does, since hooks that run at its end still use the playground.
      FrameLoop loop;
      GameScenes().Register("next", [&] { chaos.Create(nullptr); });
      for (int frame = 0; frame < 40; ++frame) {
        for (int i = 0; i < 10; ++i) chaos.Act();
        loop.Frame(0.01f);
        std::erase_if(chaos.objects, [](const ObjectRef& object) { return !object; });
        for (const ObjectRef& object : chaos.objects) {
          Chaos* component = object->GetComponent<Chaos>();
          if (!component) continue;
          EXPECT_EQ(component->Now() == Chaos::ON, component->IsActiveAndEnabled());
        }
      }
    }
    EXPECT_EQ(chaos.alive, 0);
    if (HasFailure()) break;
  }
}

}  // namespace
}  // namespace engine
