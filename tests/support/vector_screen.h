// A screen with the vector stage on it, as the widgets find it in the game.
//
//   struct PlateTest : VectorScreenTest {
//     PlateTest() { Load(LinkageSWF::DECK, "symbol NamePlate frames 4"); }
//   };
//   auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::DECK, "NamePlate");
//   Frames(3);
#pragma once

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/bundles/pack.h"
#include "engine/canvas/animator.h"
#include "engine/device/platform.h"
#include "engine/display/stage.h"
#include "engine/display/symbols.h"
#include "engine/draw/input.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "tests/temporary_directory.h"

namespace game {

// The members bring up the log, folder, loop and screen first, and the constructor body then adds
// the stage. A test that derives from this can therefore call Load in its own constructor.
struct VectorScreenTest : testing::Test {
  explicit VectorScreenTest(int width = 1024, int height = 1536) : screen(OpenMemoryScreen(width, height)) {
    SceneObject& object = SceneObject::Create(std::string(SwfUtils::CAMERA_FOR_SWF));
    auto& camera = object.AddComponent<Camera>();
    camera.depth = 10;
    camera.cullingMask = 0;
    stage = object.AddComponent<StageCamera>().stage;
    SceneObject::Create("AssetManagers").AddComponent<AssetOperationManager>();
    SwfUtils::Initialize();
    LayoutUtils::SetUp();
    Load(LinkageSWF::EMBED_ASSETS);
    Load(LinkageSWF::EMBED_NUMBERS);
  }
  ~VectorScreenTest() override {
    // A destructor's body runs before the members go, so the loop, the screen and the folder still
    // exist while the stage is disposed of and the symbols are unloaded.
    SwfUtils::DisposeStage();
    for (const std::string& name : symbols_) Symbols::UnloadSwf(name);
  }

  // The artwork is there from now on; what the description lacks is made up.
  void Load(const LinkageSWF::Entry& entry, std::string_view description = {}) {
    const std::string name = LinkageSWF::GetSwfBundleName(entry);
    const std::string file = folder.Path() + "/" + std::string(entry.file);
    const JsonNode asset = JsonNode::Object({{"name", "symbols"}, {"file", "symbols.txt"}});
    const JsonNode index = JsonNode::Object({{"name", name}, {"assets", JsonNode::Array({asset})}});
    // The bundle holds a single text asset. Without a description that text is empty, and the
    // bundle is written and loaded all the same.
    WriteFile(file, MakeBundle(index, {{"symbols.txt", std::string(description)}}));
    AssetBundleManager::AddLoadedAssetBundle(name, AssetBundle::LoadFromFile(file));
    symbols_.push_back(name);
  }

  // With the default step, Frames(3) moves time on by a tenth of a second.
  void Frames(int count, float seconds = 1 / 30.0f) {
    for (int i = 0; i < count; ++i) loop.Frame(seconds);
  }

  LogCapture log;
  TemporaryDirectory folder;
  FrameLoop loop;
  Platform platform;
  std::unique_ptr<Screen> screen;
  Input input{loop};
  // Members are made in the order of their declaration and go in reverse. Input and both
  // subscriptions take the loop, so they must stay below it: made after it, gone before it.
  Subscription lists = RunDisplayLists(loop), animators = RunAnimators(loop);
  std::shared_ptr<Stage> stage;

 private:
  std::vector<std::string> symbols_;
};

}  // namespace game
