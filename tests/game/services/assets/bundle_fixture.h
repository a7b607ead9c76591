// Folders that become bundles, and a frame loop that loads them.
#pragma once

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>

#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/bundles/pack.h"
#include "engine/device/platform.h"
#include "engine/net/file_server.h"
#include "engine/run/frame_loop.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "tests/temporary_directory.h"

namespace game {

struct BundleTest : testing::Test {
  explicit BundleTest(PlatformOptions options = {}) : platform(std::move(options)) {
    SceneObject::Create("AssetManagers").AddComponent<AssetOperationManager>();
  }

  // A file "note.txt" in a folder, from which one bundle is made.
  void Write(const std::string& bundle, const std::string& text, const std::string& description = {}) {
    WriteFile(folder / ("source/" + bundle + "/note.txt"), text);
    if (!description.empty()) WriteFile(folder / ("source/" + bundle + "/bundle.json"), description);
  }

  // Gives up after 20 seconds with a failed check, so a condition that never comes true cannot
  // hang the tests, but the caller goes on. The first 21 frames follow without a pause, and later
  // ones wait half a millisecond each. The condition is asked once more at the end.
  template <class Condition>
  void FramesUntil(Condition isReached) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    for (int frames = 0; !isReached() && std::chrono::steady_clock::now() < end; ++frames) {
      if (frames > 20) usleep(500);  // the network works meanwhile
      loop.Frame();
    }
    EXPECT_TRUE(isReached());
  }
  void Run(Task<> task) {
    FramesUntil([&] { return task.IsDone(); });
    // Without this a failure inside the task would pass unnoticed.
    task.Operation()->ThrowIfFailed();
  }
  // Throws nothing when the operation failed, so callers ask for its error themselves. The result
  // refers into the operation and is valid only while someone holds that. A temporary lives until
  // the end of the full expression, which is enough for Wait(...).error().
  template <class T>
  T& Wait(const std::shared_ptr<T>& operation) {
    FramesUntil([&] { return !operation->keepWaiting(); });
    return *operation;
  }

  // Needs the full name with its variant, and is false for a failed bundle as for a missing one.
  bool IsLoaded(const std::string& name) { return AssetBundleManager::GetLoadFinishedAssetBundle(name) != nullptr; }

  // Members are destroyed in reverse order: the platform and the loop end before their folder is
  // deleted, and the log outlives them all.
  LogCapture log;
  TemporaryDirectory folder;
  FrameLoop loop;
  Platform platform;
};

// Bundles on a content server.
struct ContentServerTest : BundleTest {
  ContentServerTest() : BundleTest({.hasNetwork = true}) {
    chmod(folder.Path().c_str(), 0755);  // the server reads there, whoever this program plays
    SetDataDirectory(folder / "data");
    MakeDirectory(folder / "data");
    AssetBundleManager::SetActiveVariants({"dxt5"});
  }

  void Pack() {
    PackFolders({folder / "source"}, folder / "server");
    for (const std::string& file : ListFiles(folder / "server", {}, Depth::Anywhere)) chmod(file.c_str(), 0644);
  }
  std::string ServerFile(const std::string& name) { return folder / ("server/Android/" + name); }

  // Packs what was written and does what the start of the program does.
  void Connect() {
    Pack();
    server = std::make_unique<FileServer>(folder / "server");
    // The first server that has a bundle wins, so an address left from an earlier Connect would be
    // asked before the new one.
    AssetBundleManager::ClearAssetBundleManifestInfo();
    AssetBundleManager::SetAssetBundleManifestInfo(server->Url(), "");
    Run(AssetBundleCacheManager::Initialize());
    EXPECT_EQ(Wait(AssetBundleManager::Initialize("5")).error(), "");
  }

  // Returns the text, the error or "no asset", all as a string. The last argument of the load
  // makes its operation give the bundle back, at the latest when it ends with this function, so
  // each Load starts without a use left over from the one before.
  std::string Load(const std::string& bundle) {
    auto load = AssetBundleManager::LoadAssetAsync<std::string>(bundle, "note", LoadAssetType::Asset, true);
    if (Wait(load).HasError()) return load->error();
    const auto text = load->GetAsset<std::string>();
    return text ? *text : "no asset";
  }

  std::unique_ptr<FileServer> server;
};

}  // namespace game
