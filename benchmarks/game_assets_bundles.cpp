// What it costs to have a bundle at hand.
#include <benchmark/benchmark.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/bundles/pack.h"
#include "engine/device/platform.h"
#include "engine/net/fake_http.h"
#include "engine/run/frame_loop.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "tests/temporary_directory.h"

namespace game {
namespace {

// A bundle of that many kilobytes in the cache, from the request until its content is read and checked. No frames
// are waited for.
void LoadCachedBundle(benchmark::State& state) {
  LogCapture log;
  TemporaryDirectory folder;
  // Points into the temporary folder before platform and cache are set up, so the cache's files go
  // away with it.
  SetDataDirectory(folder / "data");
  FrameLoop loop;
  Platform platform;
  SceneObject::Create("AssetManagers").AddComponent<AssetOperationManager>();

  // The argument is in kilobytes: 16 makes 16,384 bytes.
  std::string noise(state.range(0) * 1024, ' ');
  uint64_t seed = 1;
  // A linear congruential generator whose unsigned overflow wraps as intended. The top eight bits
  // are taken because the low bits repeat after short periods. Such noise hardly compresses, so
  // the bundle keeps its size, and the fixed seed makes it the same on every run.
  for (char& c : noise) c = static_cast<char>((seed = seed * 6364136223846793005u + 1442695040888963407u) >> 56);
  WriteFile(folder / "source/large/noise.bin", noise);
  PackFolders({folder / "source"}, folder / "server");
  // Requests are answered from the packed folder, without a network.
  StandIn<FakeHttpTransport>(platform.http).HostDirectory("/", folder / "server");
  AssetBundleManager::SetAssetBundleManifestInfo("http://content", "");
  const auto cache = AssetBundleCacheManager::Initialize();
  const auto manifests = AssetBundleManager::Initialize("");
  while (manifests->keepWaiting()) loop.Frame();
  // This first request brings the bundle into the cache. It needs the manifests, hence the wait
  // before it.
  const auto first = AssetBundleManager::SearchAssetAsync("large", "", true);
  while (first->keepWaiting()) loop.Frame();
  // Without this check the loop might measure something other than reading from the cache.
  if (!AssetBundleManager::IsVersionCached("large").isCached) return state.SkipWithError("It is not in the cache.");

  for (auto _ : state) {
    // The reference ends with the iteration, so the next one has to ask for the bundle again.
    const BundleReference large = AssetBundleManager::Hold("large");
    while (!AssetBundleManager::GetLoadFinishedAssetBundle("large")) AssetOperationManager::Step();
    const auto read = AssetBundleManager::GetLoadFinishedAssetBundle("large")->LoadAsset<std::string>("noise");
    // Compares the length only, which costs next to nothing beside the loading.
    if (!read || read->size() != noise.size()) return state.SkipWithError("Its content is missing.");
  }
}
BENCHMARK(LoadCachedBundle)->Arg(16)->Arg(1024)->Unit(benchmark::kMillisecond);

// One glyph of a number or part of a cell, out of artwork that is loaded.
void CreateMovieClip(benchmark::State& state) {
  LogCapture log;
  TemporaryDirectory folder;
  FrameLoop loop;
  const LinkageSWF::Entry numbers = LinkageSWF::COMMON_NUMBER;
  WriteFile(folder / "source/numbers/symbols.txt", "symbol Digit frames 12\n");
  PackFolders({folder / "source"}, folder / "server");
  // Added under the name that belongs to this entry of LinkageSWF, the same entry that the loop
  // asks for, so the loop needs no request.
  AssetBundleManager::AddLoadedAssetBundle(LinkageSWF::GetSwfBundleName(numbers),
                                           AssetBundle::LoadFromFile(folder / "server/Android/numbers"));
  for (auto _ : state) benchmark::DoNotOptimize(LinkageSWF::CreateMovieClip(numbers, "Digit"));
}
BENCHMARK(CreateMovieClip);

}  // namespace
}  // namespace game
