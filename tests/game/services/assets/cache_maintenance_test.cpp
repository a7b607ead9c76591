/*
 * Checks two kinds of upkeep of the disk cache: building its index anew after a loss, and deleting
 * files that no manifest knows. For the first, the fixture fills a device from two packed servers,
 * spoils one file and one list and deletes the index. Each test then starts the program again on
 * the same device and looks at what Initialize makes of the checksum lists that the servers send.
 * The second part cleans once before the manifests are known and once after.
 */
#include <algorithm>

#include "engine/base/compress.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/bundles/manifest.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "tests/game/services/assets/cache_fixture.h"

using namespace game;

namespace {

using Cache = AssetBundleCacheManager;
using enum CacheErrorType;

// A device that has everything from two content servers, but has lost its index.
class LostIndex : public testing::TestWithParam<int> {
 protected:
  LostIndex() {
    Write("old/common/a.txt", "old");
    Write("old/damaged/a.txt", "damaged");
    Write("old/unlisted/a.txt", "unlisted");
    Write("new/common/a.txt", "new");
    Write("new/home/a.txt", "home");
    ProgramRun run(device.Path());
    EXPECT_EQ(run.Initialize(), NONE);
    for (const char* name : {"new", "old"}) {  // of what both have, the device holds the older one
      const std::string folder = server / name;
      PackFolders({sources / name}, folder, {.suffix = name});
      for (const std::string& path : ListFiles(folder + "/Android")) {
        const std::string bundle = path.substr(path.rfind('/') + 1);
        // Leaves out the checksum list and the hash of the manifest, which are no bundles.
        if (!bundle.starts_with("crc") && bundle != "manifesthash") Download(bundle, "v1", ReadFile(path));
      }
    }
    // Still listed by the old server, but the added byte makes its checksum wrong.
    WriteFile(PathOf("damaged"), ReadFile(PathOf("damaged")) + "x");
    // The opposite case: the file is intact, but the list no longer confirms it.
    ChangeChecksums("old", [](JsonNode& list) { list.Remove("unlisted"); });
    DeleteFile(device / "data/versions");
  }

  void Write(const std::string& path, const std::string& text) { WriteFile(sources / path, text); }

  // The list is packed JSON, so it is unpacked, changed in place and written back in the same
  // form.
  template <class Change>
  void ChangeChecksums(const std::string& name, const Change& change) {
    const std::string path = server / (name + "/Android/crc-" + name + ".json");
    JsonNode list = JsonNode::Parse(Gunzip(ReadFile(path)));
    change(list);
    WriteFile(path, Gzip(list.Write(JsonScalars::Typed)));
  }

  // Both servers are registered each time, the old one first, but only those named here answer.
  void Serve(ProgramRun& run, const std::vector<std::string>& names) {
    for (const std::string& name : {std::string("old"), std::string("new")}) {
      AssetBundleManager::SetAssetBundleManifestInfo("https://" + name, name);
      if (std::ranges::count(names, name)) run.Http().HostDirectory("https://" + name + "/", server / name);
    }
  }

  // Reads the manifest straight from the server's folder, so the expected hash does not depend on
  // what the program fetched.
  std::string HashOf(const std::string& name, const std::string& bundle) {
    const auto manifest = AssetBundle::LoadFromFile(server / (name + "/Android/Android-" + name));
    return manifest->LoadAsset<AssetBundleManifest>("AssetBundleManifest")->GetAssetBundleHash(bundle).Text();
  }

  // Reads the saved file and not the memory of the cache, so it shows what the next start would
  // find.
  std::vector<std::string> Indexed() {
    std::vector<std::string> names;
    const AssetBundleCacheVersions index(ReadFile(device / "data/versions"));
    for (const auto& [name, entry] : index.Entries()) names.push_back(name);
    return names;
  }

  TemporaryDirectory device, server, sources;
  LogCapture log;
};

using Names = std::vector<std::string>;

}  // namespace

// Runs each test without worker threads and with three, and the results must be the same.
INSTANTIATE_TEST_SUITE_P(WorkerThreads, LostIndex, testing::Values(0, 3));

TEST_P(LostIndex, IsBuiltAnewFromWhatTheServersConfirm) {
  ProgramRun run(device.Path(), GetParam());
  Serve(run, {"old", "new"});
  EXPECT_EQ(run.Initialize(), NONE);
  // The device holds the older "common", which the old server confirms, and "home" comes from the
  // new one. "damaged" fails its checksum and "unlisted" is in no list.
  EXPECT_EQ(Indexed(), (Names{"common", "home"}));
  // The files were stored as version "v1". The rebuilt entries carry the hashes from the servers'
  // manifests instead.
  EXPECT_TRUE(Cache::IsVersionCached("common", HashOf("old", "common")));
  EXPECT_TRUE(Cache::IsVersionCached("home", HashOf("new", "home")));
  EXPECT_FALSE(FileExists(PathOf("damaged")) || FileExists(PathOf("unlisted")));
  // One request for each list. No bundle is downloaded again.
  ASSERT_EQ(run.Http().Requests().size(), 2u);
  EXPECT_TRUE(run.Http().Requests()[0].url.starts_with("https://old/Android/crc-old.json?t=1"));
}

TEST_P(LostIndex, LeavesOutAServerThatDoesNotAnswer) {
  ProgramRun run(device.Path(), GetParam());
  Serve(run, {"new"});
  EXPECT_EQ(run.Initialize(), NONE);
  // "common" is missing because the new server lists other content under that name, and the server
  // that could confirm the older file is silent.
  EXPECT_EQ(Indexed(), Names{"home"});
  // The file is kept here, although the test above sees it deleted: the silent server might still
  // have confirmed it.
  EXPECT_TRUE(FileExists(PathOf("unlisted")));
}

TEST_P(LostIndex, IsEmptyAndTheCacheTooWhenNothingIsConfirmed) {
  // An empty list is a valid answer, unlike the unreadable ones below. The new server is silent
  // here too, but as not one file is confirmed, the whole cache is emptied.
  ChangeChecksums("old", [](JsonNode& list) { list = JsonNode::Object(); });
  ProgramRun run(device.Path(), GetParam());
  Serve(run, {"old"});
  EXPECT_EQ(run.Initialize(), NONE);
  EXPECT_EQ(ReadFile(device / "data/versions"), R"({"names":[],"entries":[]})");
  EXPECT_TRUE(ListFiles(Cache::CacheFileBasePath(), "", Depth::Anywhere).empty());
  // The emptied cache must still accept downloads.
  EXPECT_TRUE(Download("common", "v1", "bytes"));
}

TEST_P(LostIndex, StaysLostWhileTheListIsUnreadable) {
  // In turn: no packed data at all, an array instead of an object, a checksum that is no number,
  // and a name that occurs twice.
  for (const std::string& list : {std::string("<html>Please log in</html>"), Gzip("[1]"), Gzip(R"({"common":"x"})"),
                                  Gzip(R"({"common":1,"common":2})")}) {
    ProgramRun run(device.Path(), GetParam());
    Serve(run, {"new"});
    run.Http().Handle("https://old/", [&](const HttpRequest&) { return FakeHttpAnswer{.body = list}; });
    EXPECT_THROW(run.Initialize(), std::runtime_error);
    // Saving must not write an index after the failed start. The next start would take it for a
    // good one and not look for the files any more.
    Cache::SaveAssetBundleCacheVersions();
    EXPECT_FALSE(FileExists(device / "data/versions"));
  }
  ProgramRun run(device.Path(), GetParam());
  Serve(run, {"old", "new"});
  EXPECT_EQ(run.Initialize(), NONE);
  // The files have survived the failed starts, so good lists bring the same result as if nothing
  // had happened.
  EXPECT_EQ(Indexed(), (Names{"common", "home"}));
}

// --- Unused files

namespace {

std::vector<float> Clean(ProgramRun& run) {
  std::vector<float> progress;
  run.Await(Cache::CleanUnusedCache([&](float value) { progress.push_back(value); }));
  return progress;
}

}  // namespace

TEST(CacheCleaning, DeletesWhatNoManifestKnows) {
  TemporaryDirectory device;
  ProgramRun run(device.Path());
  run.Initialize();
  WriteFile(device / "data/audio/old.ogg", "sound");
  // No manifest is known yet, so nothing can be called unused. The progress goes from 5 straight
  // to 100 and the folder stays.
  EXPECT_EQ(Clean(run), (std::vector<float>{0, 5, 100}));
  EXPECT_TRUE(DirectoryExists(device / "data/audio"));

  TemporaryDirectory server;
  WriteFile(server / "source/known/a.txt", "known");
  PackFolders({server / "source"}, server.Path());
  run.Http().HostDirectory("https://server/", server.Path());
  SceneObject::Create("Managers").AddComponent<AssetOperationManager>();
  AssetBundleManager::SetAssetBundleManifestInfo("https://server", "");
  const auto manifests = AssetBundleManager::Initialize("1");
  // Wraps the operation in a task so that Await can run the frames for it.
  run.Await(engine::Task<>(manifests));
  ASSERT_EQ(manifests->error(), "");

  // "known" gets neither the content nor the version that the server has, yet it is kept below:
  // for cleaning, the name decides.
  for (const char* name : {"a", "b", "c", "d", "known"}) Download(name, "v1", "bytes");
  EXPECT_EQ(Clean(run), (std::vector<float>{0, 5, 10, 90, 100}));
  EXPECT_FALSE(DirectoryExists(device / "data/audio"));
  // Both have to go, the entry in the index and the file.
  EXPECT_FALSE(Cache::IsCached("a") || FileExists(PathOf("a")));
  EXPECT_TRUE(Cache::IsCached("known") && FileExists(PathOf("known")));
  EXPECT_TRUE(Cache::IsCached("Android"));  // the manifest itself
}
