// A canvas with the templates of some bundles, and a finger for it.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/bundles/pack.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/device/platform.h"
#include "engine/draw/input.h"
#include "engine/draw/picture_assets.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/ui/widgets/canvas/canvas_view.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace game {

struct CanvasWidgetTest : testing::Test {
  CanvasWidgetTest() {
    // The destructor fails the test for each report, so those left by an earlier test must go
    // first.
    ClearCrashReports();
    RegisterPictureAssets();
    CanvasTemplates::RegisterTemplateAssets();
    RegisterCanvasWidgets();
    SceneObject::Create("AssetManagers").AddComponent<AssetOperationManager>();
    SceneObject::Create("Touches").AddComponent<UniqueEventSystem>();
  }
  // Turns crash reports into test failures, so an error that was caught and reported during a
  // frame does not pass unnoticed.
  ~CanvasWidgetTest() override {
    for (const CrashReport& report : CrashReports()) ADD_FAILURE() << report.message;
  }

  // Packs the whole source folder again and adds the one bundle under its name. Other files that a
  // test has put into that bundle's source folder beforehand are packed with it, while its
  // templates.txt is overwritten.
  void Load(const std::string& bundle, const std::string& templates) {
    MakeDirectory(folder.Path() + "/source/" + bundle);
    WriteFile(folder.Path() + "/source/" + bundle + "/templates.txt", templates);
    PackFolders({folder.Path() + "/source"}, folder.Path() + "/packed");
    AssetBundleManager::AddLoadedAssetBundle(bundle,
                                             AssetBundle::LoadFromFile(folder.Path() + "/packed/Android/" + bundle));
  }
  void LoadCommonTemplates() {
    // The looks and the templates are joined into one text, with the looks first.
    Load("ui/common/commonui", ReadFile(SourcePath("content/looks.txt")) +
                                   ReadFile(SourcePath("content/templates/ui/common/commonui/templates.txt")));
  }

  // The default step is 1/16 s, which a float holds exactly, so 16 frames add up to one second
  // without rounding.
  void Frames(int count, float seconds = 0.0625f) {
    for (int i = 0; i < count; ++i) loop.Frame(seconds);
  }
  // Until the steps have ended; false when they go on for ever.
  bool Finishes(const Steps& steps, int mostFrames = 100) {
    const RoutineHandle routine = runner.StartRoutine(steps);
    // The limit keeps steps that hang from blocking the test: 100 frames are 6.25 s of game time.
    for (int i = 0; i < mostFrames && !routine->IsDone(); ++i) Frames(1);
    return routine->IsDone();
  }

  // A finger at a place of the window, in a frame that takes no time.
  void Feed(WindowEvent::Kind kind, Vector2 place = {5, 5}) {
    input.Feed({kind, 0, place.x, place.y, {}});
    // No time passes, so a press does not eat into a hold: four frames of 0.1 s after it are 0.4
    // s.
    Frames(1, 0);
  }
  // On the middle of a canvas object, or so many pixels right of it.
  void Feed(WindowEvent::Kind kind, SceneObject& object, float away = 0) {
    // Brings the layout up to date first, or the finger could land where the object stood before.
    canvas.UpdateNow();
    const Vector3 place = canvas.camera->WorldToScreen(object.transform.Position());
    // The camera counts y from the bottom and the window from the top: on 1536 pixels, 1500
    // becomes 36.
    Feed(kind, {place.x + away, static_cast<float>(screen->Height()) - place.y});
  }
  void Press(SceneObject& object) { Feed(WindowEvent::Kind::TOUCH_BEGAN, object); }
  void Move(SceneObject& object, float away) { Feed(WindowEvent::Kind::TOUCH_MOVED, object, away); }
  void Release(SceneObject& object, float away = 0) { Feed(WindowEvent::Kind::TOUCH_ENDED, object, away); }
  void Tap(SceneObject& object) { Press(object), Release(object); }

  // Has no behaviour of its own; it is there to run routines for Finishes.
  struct Runner : Component {};

  LogCapture log;
  TemporaryDirectory folder;
  // Input and the animators are attached to the loop, so it must stay declared above them: members
  // are built in order and destroyed in reverse.
  FrameLoop loop;
  Platform platform;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(1024, 1536);
  Input input{loop};
  Subscription animators = RunAnimators(loop);
  Canvas& canvas = AddCanvas(14);
  Runner& runner = SceneObject::Create("Runner").AddComponent<Runner>();
};

}  // namespace game
