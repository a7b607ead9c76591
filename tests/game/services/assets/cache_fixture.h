// Runs of the program on one device.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <memory>
#include <string>

#include "engine/base/files.h"
#include "engine/base/preferences.h"
#include "engine/bundles/pack.h"
#include "engine/device/platform.h"
#include "engine/net/fake_http.h"
#include "engine/run/frame_loop.h"
#include "engine/run/task.h"
#include "game/services/app/application_persistent_data_path.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/assets/download_handler.h"
#include "tests/temporary_directory.h"

// One start of the program. A second object with the same folder finds the files that the first
// one left, which is how tests play a restart.
struct ProgramRun {
  explicit ProgramRun(const std::string& device, int workers = 0) : loop(workers), platform({.folder = device}) {
    engine::SetDataDirectory(device + "/data");
  }

  engine::FakeHttpTransport& Http() { return engine::StandIn<engine::FakeHttpTransport>(platform.http); }

  // Runs frames until the task is done or the time is up, then throws what the task threw. A task
  // without a result has no value to read, hence the condition at compile time.
  template <class T>
  T Await(engine::Task<T> task) {
    const double begin = engine::SystemClock().UnixTime();
    while (!task.IsDone() && engine::SystemClock().UnixTime() < begin + 60000) {
      loop.Frame();
      usleep(100);  // for the workers
    }
    EXPECT_TRUE(task.IsDone());
    task.Operation()->ThrowIfFailed();
    if constexpr (!std::is_void_v<T>) return *task.Operation()->value;
  }
  game::CacheErrorType Initialize() { return Await(game::AssetBundleCacheManager::Initialize()); }

  engine::FrameLoop loop;
  engine::Platform platform;
};

// Makes the bytes of a bundle with a single asset, "text". The file named in the entry has to be
// the same as the key of the content, "text.txt".
inline std::string BundleHolding(const std::string& text) {
  using engine::JsonNode;
  const JsonNode entry = JsonNode::Object({{"name", "text"}, {"file", "text.txt"}});
  return engine::MakeBundle(JsonNode::Object({{"assets", JsonNode::Array({entry})}}), {{"text.txt", text}});
}

inline std::string PathOf(const std::string& bundle) {
  using game::AssetBundleCacheManager;
  return AssetBundleCacheManager::GetCacheFilePath(AssetBundleCacheManager::GetFileName(bundle));
}

// Downloads a bundle, as far as the cache is concerned.
inline bool Download(const std::string& name, const std::string& version, const std::string& bytes, int validDays = 0) {
  // The steps depend on each other and stop at the first that refuses. The bytes need not form a
  // real bundle, and the version is whatever the caller claims.
  game::DownloadHandlerPreallocatedBuffer handler(name, version, validDays, false);
  return handler.Prepare() && handler.ReceiveData(bytes) && handler.Commit();
}
