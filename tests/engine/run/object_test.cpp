/*
 * Checks what scene objects and components promise over their lives: the order of hooks,
 * references that empty themselves, destruction from within, copying, searching, sibling order and
 * scene loads. The fixture owns the frame loop and a log; Witness components write the hooks they
 * hear into that log, and tests compare it with the expected sequence. SetActive and DestroyNow
 * work at once while Destroy and Load wait for a frame, so it matters where Frame is called.
 * Frames of 0.001 s keep fixed updates out of the sequence.
 */
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/run/cancellation.h"
#include "engine/run/component.h"
#include "engine/run/frame_loop.h"
#include "engine/run/scene.h"

namespace engine {
namespace {

using Log = std::vector<std::string>;

// Writes every hook that it hears into a log.
class Witness : public Component {
 public:
  Witness() = default;
  Witness(Log& log, std::string name) : log_(&log), name_(std::move(name)) {}
  // A copy writes to the same log under a marked name: "a" becomes "a'".
  void CopyFrom(const Witness& original, const Copies&) {
    log_ = original.log_;
    name_ = original.name_ + "'";
  }

 protected:
  void Say(const char* what) { log_->push_back(name_ + " " + what); }
  void OnCreate() override { Say("create"); }
  void OnEnable() override { Say("enable"); }
  void OnStart() override { Say("start"); }
  void OnFixedUpdate() override { Say("fixed"); }
  void OnUpdate() override { Say("update"); }
  void OnLateUpdate() override { Say("late"); }
  void OnDisable() override { Say("disable"); }
  void OnDestroy() override { Say("destroy"); }
  void OnPause(bool paused) override { Say(paused ? "pause" : "resume"); }
  void OnFocus(bool focused) override { Say(focused ? "focus" : "blur"); }
  void OnQuit() override { Say("quit"); }

 private:
  Log* log_ = nullptr;
  std::string name_;
};

class ObjectTest : public testing::Test {
 protected:
  Log Take() { return std::exchange(log, {}); }
  // Declared before the loop and therefore destroyed after it: hooks that run when the loop ends
  // can still write here.
  Log log;
  FrameLoop loop;
};

TEST_F(ObjectTest, HooksComeInOrder) {
  SceneObject& object = SceneObject::Create("a");
  object.AddComponent<Witness>(log, "a");
  EXPECT_EQ(Take(), (Log{"a create", "a enable"}));
  // Long enough for two fixed steps, which come after the start and before the update.
  loop.Frame(0.045f);
  EXPECT_EQ(Take(), (Log{"a start", "a fixed", "a fixed", "a update", "a late"}));
  object.SetActive(false);
  loop.Frame(0.001f);
  EXPECT_EQ(Take(), (Log{"a disable"}));
  object.SetActive(true);
  loop.Frame(0.001f);
  EXPECT_EQ(Take(), (Log{"a enable", "a update", "a late"}));
  // Takes effect at the end of the next frame, so the object still hears that frame's update and
  // late update.
  object.Destroy();
  loop.Frame(0.001f);
  EXPECT_EQ(Take(), (Log{"a update", "a late", "a disable", "a destroy"}));
}

TEST_F(ObjectTest, HooksWaitForTheFirstActivation) {
  SceneObject& parent = SceneObject::Create("parent");
  parent.SetActive(false);
  SceneObject& child = SceneObject::Create("child", &parent);
  child.AddComponent<Witness>(log, "c");
  // d is switched off itself, so the activation creates it without enabling it, and later it hears
  // destroy with no disable before it.
  child.AddComponent<Witness>(log, "d").SetEnabled(false);
  loop.Frame();
  EXPECT_EQ(Take(), Log());
  parent.SetActive(true);
  EXPECT_EQ(Take(), (Log{"c create", "c enable", "d create"}));
  parent.SetActive(false);
  parent.DestroyNow();
  EXPECT_EQ(Take(), (Log{"c disable", "c destroy", "d destroy"}));

  SceneObject& never = SceneObject::Create("never");
  never.SetActive(false);
  never.AddComponent<Witness>(log, "n");
  bool isCancelled = false;
  // The object was never active and so hears no hooks, yet its token is cancelled. The
  // subscription has to be held, because dropping it would end the callback.
  Subscription subscription = never.DestroyToken().OnCancel([&] { isCancelled = true; });
  never.DestroyNow();
  EXPECT_EQ(Take(), Log());
  EXPECT_TRUE(isCancelled);
}

TEST_F(ObjectTest, PauseFocusAndQuitReachEveryone) {
  SceneObject::Create("a").AddComponent<Witness>(log, "a");
  loop.Frame(0.001f);
  Take();
  loop.SetPaused(true);
  loop.Frame();
  loop.Frame();
  EXPECT_EQ(Take(), (Log{"a pause"}));
  loop.SetPaused(false);
  loop.SetFocused(false);
  loop.Frame(0.001f);
  EXPECT_EQ(Take(), (Log{"a blur", "a resume", "a update", "a late"}));
  loop.Quit();
  loop.Frame();
  EXPECT_TRUE(loop.HasQuit());
  EXPECT_EQ(Take(), (Log{"a quit"}));
}

TEST_F(ObjectTest, AnErrorInAHookStopsNobodyElse) {
  struct Faulty : Component {
    void OnUpdate() override { throw std::runtime_error("broken"); }
  };
  // The count below is exact, so reports from earlier tests have to go first.
  ClearCrashReports();
  SceneObject& object = SceneObject::Create("a");
  object.AddComponent<Faulty>();
  object.AddComponent<Witness>(log, "a");
  loop.Frame(0.001f);
  EXPECT_EQ(CrashReports().size(), 1u);
  EXPECT_EQ(log.back(), "a late");
}

// Switches itself or its object off while it is created, as templates do that hide until they are needed.
TEST_F(ObjectTest, AComponentMaySwitchItselfOffWhenCreated) {
  struct Shy : Witness {
    using Witness::Witness;
    void OnCreate() override {
      Say("create");
      // Creation is not over yet, so this must not bring the enable hook; and as the object is
      // inactive by the end of creation, none follows.
      SetEnabled(true);
      Object().SetActive(false);
    }
  };
  SceneObject& object = SceneObject::Create("a");
  object.AddComponent<Shy>(log, "a");
  loop.Frame();
  EXPECT_EQ(Take(), (Log{"a create"}));
}

TEST_F(ObjectTest, ReferencesReadEmptyOnceTheObjectIsGone) {
  SceneObject& parent = SceneObject::Create("parent");
  ObjectRef child = &SceneObject::Create("child", &parent);
  Handle<Component> component = &child->AddComponent<Witness>(log, "c");
  parent.Destroy();
  EXPECT_TRUE(child) << "until destruction has happened";
  loop.Frame();
  EXPECT_FALSE(child);
  EXPECT_EQ(component, nullptr);
  // Access through an empty reference throws instead of reaching for an object that is gone.
  EXPECT_THROW(child->SetActive(true), std::logic_error);
  ObjectRef next = &SceneObject::Create("next");  // takes the old one's place in memory or in the table
  EXPECT_FALSE(child);
  EXPECT_NE(next, child);
}

TEST_F(ObjectTest, AComponentMayDestroyItsObjectWhileItRuns) {
  struct Suicidal : Component {
    int value = 1;
    void OnUpdate() override {
      Object().DestroyNow();
      // The component is destroyed but its hook still runs, so its memory must last until the hook
      // returns. The calls below must also do no harm on an object that has just been destroyed.
      value = 2;
      StartRoutine(Run());
      Object().KeepAcrossLoads();
      Object().SetSiblingIndex(0);
      EXPECT_TRUE(DestroyToken().IsCancelled());
      EXPECT_TRUE(Object().DestroyToken().IsCancelled());
    }
    Steps Run() {
      for (;; ++value) co_yield NEXT_FRAME;
    }
  };
  SceneObject& object = SceneObject::Create("a");
  object.AddComponent<Suicidal>();
  object.AddComponent<Witness>(log, "a");
  loop.Frame(0.001f);
  EXPECT_EQ(log.back(), "a destroy");
  // Gives the routine started in the hook a chance to go on; it would change value in a component
  // that is gone.
  loop.Frame(0.001f);
}

struct Last : Component {
  // Empty lambdas by default, since calling an empty std::function throws.
  std::function<void()> onDisable = [] {}, onDestroy = [] {};
  void OnDisable() override { onDisable(); }
  void OnDestroy() override { onDestroy(); }
};

TEST_F(ObjectTest, WhatIsBornBelowADyingObjectDiesWithIt) {
  SceneObject& parent = SceneObject::Create("parent");
  ObjectRef born;
  // Runs inside DestroyNow, before the child's destroy hook, which needs born to be set. The
  // newcomer is below a parent that is already dying, so it must hear no hooks, and moving it to
  // the root must not save it.
  parent.AddComponent<Last>().onDisable = [&] {
    born = &SceneObject::Create("born", &parent);
    born->AddComponent<Witness>(log, "born");
    born->SetSiblingIndex(0);
  };
  SceneObject::Create("child", &parent).AddComponent<Last>().onDestroy = [&] { born->SetParent(nullptr); };
  parent.DestroyNow();
  EXPECT_FALSE(born);
  EXPECT_EQ(log, Log());
}

TEST_F(ObjectTest, MovingTheParentDoesNotSaveADyingObject) {
  SceneObject& kept = SceneObject::Create("kept");
  kept.KeepAcrossLoads();
  SceneObject& parent = SceneObject::Create("parent");
  ObjectRef child = &SceneObject::Create("child", &parent);
  child->AddComponent<Witness>(log, "c");
  // Both calls come in the middle of the destruction: one moves the branch that the child hangs
  // on, the other asks to wake the child again. Neither may stop the destruction or bring another
  // enable.
  child->AddComponent<Last>().onDisable = [&] {
    parent.SetParent(&kept);
    child->SetActive(true);
  };
  Take();
  child->DestroyNow();
  EXPECT_FALSE(child);
  EXPECT_EQ(log, (Log{"c disable", "c destroy"}));
  EXPECT_TRUE(parent.Children().empty());
}

TEST_F(ObjectTest, DestructionCanWait) {
  ObjectRef object = &SceneObject::Create("a");
  object->Destroy(0.5f);
  // Four frames make 0.4 s, short of the 0.5 s; the fifth reaches it.
  for (int i = 0; i < 4; ++i) loop.Frame(0.1f);
  EXPECT_TRUE(object);
  loop.Frame(0.1f);
  EXPECT_FALSE(object);
}

struct Link : Component {
  ObjectRef inside, outside;
  std::vector<Handle<Link>> links;
  int value = 0, forgotten = 0;
  // copies turns a reference to something inside the copied tree into one to its counterpart and
  // leaves others as they are. forgotten is left out here and so keeps its initial 0 in a copy.
  void CopyFrom(const Link& original, const Copies& copies) {
    inside = copies(original.inside);
    outside = copies(original.outside);
    links = copies(original.links);
    value = original.value;
  }
};

TEST_F(ObjectTest, ACopyRefersToItsOwnParts) {
  SceneObject& other = SceneObject::Create("other");
  SceneObject& original = SceneObject::CreateTemplate("template");
  SceneObject& child = SceneObject::Create("child", &original);
  child.transform.SetLocalPosition({1, 2, 3});
  child.layer = 5;
  child.SetActive(false);
  Link& link = original.AddComponent<Link>();
  Link& childLink = child.AddComponent<Link>();
  link.inside = &child;
  link.outside = &other;
  link.links = {&childLink, &link};
  link.value = link.forgotten = 7;

  SceneObject& copy = original.Clone();
  Link& copied = *copy.GetComponent<Link>();
  SceneObject& copiedChild = *copy.Find("child");
  EXPECT_EQ(copied.inside, &copiedChild);
  EXPECT_EQ(copied.outside, &other);
  EXPECT_EQ(copied.links[0], copiedChild.GetComponent<Link>());
  EXPECT_EQ(copied.links[1], &copied);
  EXPECT_EQ(copied.value, 7);
  EXPECT_EQ(copied.forgotten, 0);
  EXPECT_EQ(copiedChild.transform.LocalPosition(), (Vector3{1, 2, 3}));
  EXPECT_EQ(copiedChild.layer, 5);
  EXPECT_TRUE(copy.ActiveInHierarchy());
  EXPECT_FALSE(copiedChild.ActiveSelf());
  EXPECT_FALSE(original.ActiveInHierarchy()) << "a template never wakes";
}

TEST_F(ObjectTest, WhatCannotBeCopiedSaysSo) {
  // Without a default constructor no new one can be made for the copy. It sits on the child, so
  // Clone has to notice it below the object it is called on.
  struct Fixed : Component {
    explicit Fixed(int) {}
  };
  SceneObject& object = SceneObject::Create("a");
  SceneObject::Create("b", &object).AddComponent<Fixed>(1);
  EXPECT_THROW(object.Clone(), std::logic_error);
}

TEST_F(ObjectTest, ObjectsAreFound) {
  // Not a component itself: a search by this type must find the component that also inherits it.
  struct Named {
    virtual ~Named() = default;
  };
  struct NamedLink : Link, Named {};
  // Created first and under the same names, so a search that did not skip inactive objects could
  // return these.
  SceneObject& hidden = SceneObject::Create("Cam");
  SceneObject::Create("Back", &hidden);
  hidden.SetActive(false);
  SceneObject& cam = SceneObject::Create("Cam", &SceneObject::Create("root"));
  SceneObject& back = SceneObject::Create("Back", &cam);
  back.tag = "BACK";
  NamedLink& named = back.AddComponent<NamedLink>();

  EXPECT_EQ(GameScenes().FindObject("Cam"), &cam);
  EXPECT_EQ(GameScenes().FindObject("Cam/Back"), &back);
  EXPECT_EQ(GameScenes().FindObject("Back/Cam"), nullptr);
  EXPECT_EQ(GameScenes().FindComponent<Named>(), &named);
  EXPECT_EQ(back.GetComponentInParent<Link>(), &named);
  EXPECT_EQ(hidden.GetComponentsInChildren<Link>(true).size(), 0u);
  back.SetActive(false);
  EXPECT_EQ(cam.GetComponentInChildren<Link>(), nullptr);
  EXPECT_EQ(cam.GetComponentInChildren<Link>(true), &named);
}

TEST_F(ObjectTest, SiblingsHaveAnOrder) {
  SceneObject& parent = SceneObject::Create("parent");
  for (const char* name : {"a", "b", "c"}) SceneObject::Create(name, &parent);
  auto order = [&] {
    std::string names;
    for (SceneObject* child : parent.Children()) names += child->name;
    return names;
  };
  parent.Find("c")->SetSiblingIndex(0);
  EXPECT_EQ(order(), "cab");
  // A place beyond the end counts as the last one: cab becomes cba.
  parent.Find("a")->SetSiblingIndex(99);
  EXPECT_EQ(order(), "cba");
  EXPECT_EQ(parent.Find("b")->SiblingIndex(), 1);
  EXPECT_THROW(parent.SetParent(parent.Find("a")), std::logic_error);
}

TEST_F(ObjectTest, ASingleLoadReplacesAllButWhatIsKept) {
  Scenes& scenes = GameScenes();
  scenes.Register("Main", [&] { SceneObject::Create("main").AddComponent<Witness>(log, "m"); });
  scenes.Register("Extra", [&] { SceneObject::Create("extra"); });
  ObjectRef old = &SceneObject::Create("old");
  old->AddComponent<Witness>(log, "o");
  SceneObject& service = SceneObject::Create("service");
  // Asked for on the child, yet the root above it has to survive the load as well.
  SceneObject::Create("below", &service).KeepAcrossLoads();
  Take();

  auto load = scenes.Load("Main");
  // Load has changed nothing so far: the old objects stay until the next frame.
  EXPECT_FALSE(load->IsDone());
  EXPECT_TRUE(old);
  loop.Frame(0.001f);
  EXPECT_TRUE(load->IsDone());
  EXPECT_FALSE(old);
  EXPECT_EQ(Take(), (Log{"o disable", "o destroy", "m create", "m enable", "m start", "m update", "m late"}));
  EXPECT_EQ(scenes.FindObject("service"), &service);

  scenes.Load("Extra", LoadMode::ADDITIVE);
  loop.Frame();
  EXPECT_EQ(scenes.Find("Extra")->Roots().size(), 1u);
  EXPECT_EQ(scenes.Active().name, "Main");
  // Goes into the active scene, which is still Main after an additive load, and so outlives the
  // unloading of Extra.
  SceneObject::Create("new");
  scenes.Unload("Extra");
  loop.Frame();
  EXPECT_EQ(scenes.Find("Extra"), nullptr);
  EXPECT_NE(scenes.FindObject("new"), nullptr);
  EXPECT_THROW(scenes.Load("Unknown"), std::logic_error);
}

}  // namespace
}  // namespace engine
