// A canvas with the templates of some bundles, and a finger for it.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/bundles/pack.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/pointer.h"
#include "engine/device/platform.h"
#include "engine/draw/input.h"
#include "engine/draw/picture_assets.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "game/assets/asset_bundle_manager.h"
#include "game/base/view/layout_utils.h"
#include "game/widgets/canvas_view.h"
#include "tests/temporary_directory.h"

namespace game {

// Members are built in the order they are declared, before the constructor's body runs. So the log
// captures from the start, the loop exists before the input and the animators that take it, and
// destruction runs the other way round.
struct CanvasWidgetTest : testing::Test {
  CanvasWidgetTest() {
    ClearCrashReports();
    RegisterPictureAssets();
    CanvasTemplates::RegisterTemplateAssets();
    RegisterCanvasWidgets();
    SceneObject::Create("AssetManagers").AddComponent<AssetOperationManager>();
  }
  // A crash report recorded during a test fails it here, even when the test itself looked for
  // none.
  ~CanvasWidgetTest() override {
    for (const CrashReport& report : CrashReports()) ADD_FAILURE() << report.message;
  }

  // Goes the whole way of a bundle: text source, packed file, loaded bundle. The source folder is
  // kept, so a second call packs the earlier bundles again as well.
  void Load(const std::string& bundle, const std::string& templates) {
    MakeDirectory(folder.Path() + "/source/" + bundle);
    WriteFile(folder.Path() + "/source/" + bundle + "/templates.txt", templates);
    PackFolders({folder.Path() + "/source"}, folder.Path() + "/packed");
    AssetBundleManager::AddLoadedAssetBundle(bundle,
                                             AssetBundle::LoadFromFile(folder.Path() + "/packed/Android/" + bundle));
  }
  void LoadCommonTemplates() {
    Load("ui/common/commonui", ReadFile(SOURCE_DIR "/content/templates/ui/common/commonui/templates.txt"));
  }

  // The default step is a sixteenth of a second, which a float holds exactly: 16 frames make 1
  // second without rounding.
  void Frames(int count, float seconds = 0.0625f) {
    for (int i = 0; i < count; ++i) loop.Frame(seconds);
  }
  // Until the steps have ended; false when they go on for ever.
  bool Finishes(const Steps& steps, int mostFrames = 100) {
    const RoutineHandle routine = runner.StartRoutine(steps);
    // The check comes before the frame, so steps that end at once cost none. The default of 100
    // frames allows 6.25 seconds.
    for (int i = 0; i < mostFrames && !routine->IsDone(); ++i) Frames(1);
    return routine->IsDone();
  }

  void Feed(WindowEvent::Kind kind) {
    WindowEvent event;
    event.kind = kind;
    event.x = event.y = 5;
    input.Feed(event);
    Frames(1);
  }
  // On the middle of a canvas object.
  void Touch(TouchPhase phase, SceneObject& object) {
    // Brought up to date first, so that the place is read after changes made since the last frame.
    canvas.UpdateNow();
    const Vector3 place = canvas.camera->WorldToScreen(object.transform.Position());
    const engine::Touch touch{1, {place.x, place.y}, {}, phase};
    // Beginning a touch needs the camera; the later phases are told from other touches by the same
    // number 1.
    if (phase == TouchPhase::Began)
      pointers.Begin(touch, *canvas.camera);
    else
      pointers.Continue(touch);
  }
  void Tap(SceneObject& object) {
    Touch(TouchPhase::Began, object);
    Touch(TouchPhase::Ended, object);
  }

  struct Runner : Component {};

  LogCapture log;
  TemporaryDirectory folder;
  FrameLoop loop;
  Platform platform;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(1024, 1536);
  Input input{loop};
  Subscription animators = RunAnimators(loop);
  Canvas& canvas = AddCanvas(14);
  Runner& runner = SceneObject::Create("Runner").AddComponent<Runner>();
  CanvasPointers pointers;
};

}  // namespace game
