// How long the cache of downloaded bundles takes to open, with all its files on the disk.
#include <benchmark/benchmark.h>

#include "engine/base/files.h"
#include "engine/base/preferences.h"
#include "engine/device/platform.h"
#include "engine/run/frame_loop.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "tests/temporary_directory.h"

namespace {

using namespace game;
using Cache = AssetBundleCacheManager;

void OpenCache(benchmark::State& state) {
  TemporaryDirectory device;
  // The folder outlives the block below and every iteration, so each opening finds the files that
  // the block has written.
  SetDataDirectory(device / "data");
  {
    // A scope of its own, so this loop and platform are gone before the iterations create theirs.
    FrameLoop loop;
    Platform platform({.folder = device.Path()});
    platform.preferences->SetInt(Cache::PREF_KEY_CACHE_MODE, 1);
    // Saved because every later Platform is built anew on the same folder.
    platform.preferences->Save();
    WriteFile(device / "data/versions", R"({"names":[],"entries":[]})");
    if (Cache::Initialize().Operation()->value != CacheErrorType::NONE) return state.SkipWithError("No cache");
    for (int i = 0; i < state.range(0); ++i) {
      const std::string name = "chara/main/" + std::to_string(100000 + i);
      WriteFile(Cache::GetCacheFilePath(Cache::GetFileName(name)), "bytes");
      // The last argument alternates between 0 and 30.
      Cache::StoreVersion(name, "0123456789abcdef0123456789abcdef", i % 2 * 30);
    }
    // Written once after all entries, not once for each.
    Cache::SaveAssetBundleCacheVersions();
  }
  for (auto _ : state) {
    state.PauseTiming();
    {
      FrameLoop loop;
      Platform platform({.folder = device.Path()});
      // The timer runs for Initialize alone. Creating the frame loop and platform, the check and
      // their destruction at the end of the scope are left out.
      state.ResumeTiming();
      const auto opened = Cache::Initialize();
      state.PauseTiming();
      // No frame is stepped, so the cache must be open as soon as Initialize returns. The first
      // stored name serves as the sample.
      if (!opened.IsDone() || !Cache::IsCached("chara/main/100000")) state.SkipWithError("Not opened");
    }
    state.ResumeTiming();
  }
}
BENCHMARK(OpenCache)->Arg(20000)->Unit(benchmark::kMillisecond);

}  // namespace
