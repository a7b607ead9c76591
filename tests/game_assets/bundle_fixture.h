// Folders that become bundles, and a frame loop that loads them.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/bundles/pack.h"
#include "engine/run/frame_loop.h"
#include "game/assets/asset_bundle_manager.h"
#include "tests/temporary_directory.h"

namespace game {

struct BundleTest : testing::Test {
  BundleTest() { SceneObject::Create("AssetManagers").AddComponent<AssetOperationManager>(); }

  // A file "note.txt" in a folder, from which one bundle is made.
  void Write(const std::string& bundle, const std::string& text, const std::string& description = {}) {
    WriteFile(folder / ("source/" + bundle + "/note.txt"), text);
    if (!description.empty()) WriteFile(folder / ("source/" + bundle + "/bundle.json"), description);
  }

  // Frames until it has ended, at most that many.
  template <class T>
  T& Wait(const std::shared_ptr<T>& operation, int frames = 100) {
    while (operation->keepWaiting() && frames-- > 0) loop.Frame();
    EXPECT_FALSE(operation->keepWaiting());
    return *operation;
  }

  bool IsLoaded(const std::string& name) { return AssetBundleManager::GetLoadFinishedAssetBundle(name) != nullptr; }

  LogCapture log;
  TemporaryDirectory folder;
  FrameLoop loop;
};

}  // namespace game
