/*
 * Tests the asset bundle cache, from the text of its index up to a process killed in the middle of
 * its work. The first tests use an AssetBundleCacheVersions alone and pass texts and times in. The
 * later ones start a ProgramRun on a temporary directory, call Initialize() and store bundles with
 * Download() or with a handler taken through Prepare(), ReceiveData() and Commit(). Changes to the
 * index stay in memory until it is saved, so the file data/versions can lag behind. Making a
 * second ProgramRun on the same directory plays a restart.
 */
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/base/crash_report.h"
#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "engine/bundles/asset_bundle.h"
#include "game/services/app/application_lock.h"
#include "tests/closed_folder.h"
#include "tests/game/services/assets/cache_fixture.h"

using namespace game;

namespace {

using Cache = AssetBundleCacheManager;
using enum CacheErrorType;

// The index tests pass this time in as an argument, so their results do not depend on the clock.
const DateTime NOON(2026, 12, 18, 12, 0, 0);

// Reads the file anew at each call, so it shows what was last saved and not the index in memory.
std::string Versions(const TemporaryDirectory& device) {
  return ReadFile(device / "data/versions");
}

// No file can grow beyond so many bytes.
class FullDisk {
 public:
  // A write beyond the limit raises SIGXFSZ, which by default ends the process. Once the signal is
  // ignored the write fails with an error instead, much as on a full disk. It stays ignored after
  // the destructor.
  explicit FullDisk(rlim_t bytes) {
    signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before_);
    // Only the soft limit is lowered. An unprivileged process cannot raise its hard limit again,
    // so lowering that one too would keep the destructor from restoring the old state.
    const rlimit limit = {bytes, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }

 private:
  rlimit before_;
};

}  // namespace

// --- The index

TEST(CacheVersions, AreStoredAsTheyAlwaysWere) {
  AssetBundleCacheVersions index;
  EXPECT_EQ(index.ToJsonFast(), R"({"names":[],"entries":[]})");
  // The whole text is compared, so the order of the fields, the month before the day and validDays
  // as a string are all fixed: February 8 must give 02/08/2026.
  index.StoreVersion("common", "0123456789abcdef0123456789abcdef", 7, DateTime(2026, 2, 8, 7, 54, 5));
  const std::string text = R"({"names":["common"],"entries":[{"version":"0123456789abcdef0123456789abcdef",)"
                           R"("time":"02/08/2026 07:54:05","validDays":"7"}]})";
  EXPECT_EQ(index.ToJsonFast(), text);
  EXPECT_EQ(AssetBundleCacheVersions(text).ToJsonFast(), text);
}

// Quotes, a line break and a backslash must be escaped on writing and restored on reading, in
// names as well as in versions.
TEST(CacheVersions, AnyTextSurvives) {
  const std::string version = "<html>\n\"not a version\"\\";
  AssetBundleCacheVersions index;
  index.StoreVersion("a\"b", version, 0, NOON);
  EXPECT_TRUE(AssetBundleCacheVersions(index.ToJsonFast()).IsVersionCached("a\"b", version));
}

TEST(CacheVersions, AreReadGenerouslyAndNeverGuessed) {
  // Unknown fields, a number for validDays and entries before names are accepted, and the name "b"
  // without an entry is dropped. Broken JSON or a value of the wrong kind makes the constructor
  // throw, rather than yield part of an index.
  const struct {
    const char* text;
    int count;  // -1: refused
  } cases[] = {
      {R"({"names":["a","b"],"entries":[{"version":"1","validDays":3,"more":[{}]}],"other":{"x":1}})", 1},
      {R"({"entries":[{"version":"1"}],"names":["a"]})", 1},
      {"{}", 0},
      {"", -1},
      {R"({"names":["a"],"entries":[{"version":"1)", -1},
      {R"(["a"])", -1},
      {R"({"names":"a","entries":[]})", -1},
      {R"({"names":["a"],"entries":["1"]})", -1},
      {R"({"names":["a"],"entries":[{"validDays":"soon"}]})", -1},
  };
  for (const auto& [text, count] : cases) {
    try {
      // A size is never -1, so a text that ought to be refused but is read after all fails here.
      EXPECT_EQ(static_cast<int>(AssetBundleCacheVersions(text).Entries().size()), count) << text;
    } catch (const std::exception&) {
      EXPECT_EQ(count, -1) << text;
    }
  }
}

TEST(CacheVersions, ExpireSoManyDaysAfterTheLastUse) {
  AssetBundleCacheVersions index;
  index.StoreVersion("kept", "1", 0, NOON);
  index.StoreVersion("used", "1", 7, NOON);
  index.StoreVersion("unused", "1", 7, NOON);
  // Renewing moves the last use of "used" to day 6. An entry with 0 valid days has no term to
  // renew and an unknown name has no entry, so both give false.
  EXPECT_TRUE(index.UpdateCacheTime("used", NOON + TimeSpan::FromDays(6)));
  EXPECT_FALSE(index.UpdateCacheTime("kept", NOON + TimeSpan::FromDays(6)));
  EXPECT_FALSE(index.UpdateCacheTime("unknown", NOON));

  const TimeSpan second = {TimeSpan::ticksPerSecond};
  // The limit itself still counts as valid: exactly 7 days after the last use nothing goes, one
  // second later "unused" does.
  EXPECT_TRUE(index.RemoveExpiredVersions(NOON + TimeSpan::FromDays(7)).empty());
  EXPECT_EQ(index.RemoveExpiredVersions(NOON + TimeSpan::FromDays(7) + second), std::vector<std::string>{"unused"});
  // Last use on day 6 plus 7 valid days makes day 13, and one second more is too late.
  EXPECT_EQ(index.RemoveExpiredVersions(NOON + TimeSpan::FromDays(13) + second), std::vector<std::string>{"used"});
  EXPECT_TRUE(index.IsCached("kept"));
  // A time that cannot be read counts as expired, so a damaged entry does not stay for good.
  EXPECT_TRUE((AssetBundleCacheEntry{"1", "yesterday", 7}.IsExpred(NOON)));
}

// --- The store

TEST(Cache, KeepsWhatWasDownloadedForTheNextRun) {
  TemporaryDirectory device;
  {
    ProgramRun run(device.Path());
    EXPECT_FALSE(Cache::IsCached("common"));
    EXPECT_EQ(run.Initialize(), NONE);
    SceneObject::Create("Managers").AddComponent<Cache>();
    EXPECT_TRUE(Download("common", "v1", BundleHolding("one")));
    EXPECT_TRUE(Cache::IsVersionCached("common", "v1"));
    // Nothing in this test saves the index by hand. The pause has to write it, and after the next
    // two downloads the quit has to.
    run.loop.SetPaused(true);
    run.loop.Frame();
    run.loop.SetPaused(false);
    EXPECT_TRUE(AssetBundleCacheVersions(Versions(device)).IsCached("common"));

    EXPECT_TRUE(Download("common", "v2", BundleHolding("two")));
    EXPECT_TRUE(Download("home", "v1", BundleHolding("home"), 7));
    run.loop.Quit();
    run.loop.Frame();
  }
  ProgramRun run(device.Path());
  run.platform.preferences->DeleteKey(Cache::PREF_KEY_CACHE_MODE);  // as if they were lost
  std::vector<int> stages;
  ApplicationLock::SetFooter([&](int stage) { stages.push_back(stage); });
  EXPECT_EQ(run.Initialize(), NONE);
  EXPECT_EQ(run.Initialize(), NONE);
  // The first Initialize() passes through six stages. The second finds the index in memory already
  // and reports only the first stage, 45.
  EXPECT_EQ(stages, (std::vector<int>{45, 46, 47, 50, 51, 56, 45}));
  EXPECT_TRUE(Cache::IsVersionCached("common", "v2"));
  EXPECT_FALSE(Cache::IsVersionCached("common", "v1"));
  EXPECT_TRUE(Cache::IsVersionCached("home", "v1"));
  EXPECT_EQ(*AssetBundle::LoadFromFile(PathOf("common"))->LoadAsset<std::string>("text"), "two");
}

TEST(Cache, ANewRunDropsWhatIsMissingExpiredOrUnfinished) {
  TemporaryDirectory device;
  {
    ProgramRun run(device.Path());
    run.Initialize();
    for (const char* name : {"whole", "lost", "old", "odd"}) Download(name, "v1", "bytes", 7);
    // Cuts the path at its last slash and deletes the folder around the bundle, so the index names
    // a bundle whose file and folder are both gone.
    DeleteDirectory(PathOf("lost").substr(0, PathOf("lost").rfind('/')));
    Cache::SaveAssetBundleCacheVersions();
  }
  JsonNode index = JsonNode::Parse(Versions(device));  // lost, odd, old, whole
  // The index is sorted by name, which puts "odd" at 1 and "old" at 2. Both nodes must refer into
  // the index, since index.Write() below has to contain their changes.
  JsonNode odd = index["entries"][1], old = index["entries"][2];
  odd.Set("time", "a while ago");
  old.Set("time", "12/18/2016 07:54:45");
  WriteFile(device / "data/versions", index.Write());
  WriteFile(device / "data/asset_bundle_temp/half.dat", "half");

  ProgramRun run(device.Path());
  EXPECT_EQ(run.Initialize(), NONE);
  const AssetBundleCacheVersions stored(Versions(device));
  EXPECT_EQ(stored.Entries().size(), 1u);
  EXPECT_TRUE(stored.IsCached("whole"));
  EXPECT_FALSE(FileExists(PathOf("old")));
  EXPECT_FALSE(FileExists(PathOf("odd")));
  EXPECT_TRUE(ListFiles(Cache::TempFileBasePath()).empty());
  // The folder was deleted with the lost bundle, so storing it again has to create the folder too.
  EXPECT_TRUE(Download("lost", "v2", "bytes"));
}

TEST(Cache, AnOldCacheStaysFlatUntilItIsWiped) {
  TemporaryDirectory device;
  std::string name = "bundle0";
  // Searches for a name whose file name starts with "0c", so that the folder expected at the end
  // of the test is known beforehand.
  for (int i = 1; !Cache::GetFileName(name).starts_with("0c"); ++i) name = "bundle" + std::to_string(i);
  const std::string file = Cache::GetFileName(name), directory = device / "data/asset_bundle_cache";
  // Where the index lay in old times.
  WriteFile(directory + "/versions",
            R"({"names":[")" + name + R"("],"entries":[{"version":"v1","time":"","validDays":"0"}]})");
  WriteFile(directory + "/" + file, "bytes");

  ProgramRun run(device.Path());
  EXPECT_EQ(run.Initialize(), NONE);
  EXPECT_TRUE(Cache::IsVersionCached(name, "v1"));
  EXPECT_TRUE(Download(name, "v2", "more"));
  // The cache was found with its files side by side, so the new version replaces the file where it
  // lies and no subfolder is used.
  EXPECT_EQ(ReadFile(directory + "/" + file), "more");

  WriteFile(device / "data/audio/old.ogg", "sound");
  WriteFile(device / "data/Movie/old.mp4", "film");
  EXPECT_EQ(Cache::CleanCache(), NONE);
  EXPECT_FALSE(DirectoryExists(device / "data/audio") || DirectoryExists(device / "data/Movie"));
  EXPECT_EQ(Versions(device), R"({"names":[],"entries":[]})");
  EXPECT_EQ(run.platform.preferences->GetInt(Cache::PREF_KEY_CACHE_MODE), 1);
  EXPECT_TRUE(Download(name, "v3", "most"));
  // After the wipe, the first two characters of the file name become a folder: a file 0cXYZ would
  // now lie at 0c/XYZ.
  EXPECT_EQ(ReadFile(directory + "/0c/" + file.substr(2)), "most");
}

TEST(Cache, MovesWithTheDataDirectory) {
  TemporaryDirectory device;
  ProgramRun run(device.Path());
  StandIn<DesktopDevice>(run.platform.device).filesDirectory = device / "files";
  run.Initialize();
  Download("common", "v1", "bytes");
  Cache::SaveAssetBundleCacheVersions();

  // The same place again: what is there counts.
  Cache::ClearOnMemoryAssetBundleCacheVersions();
  ApplicationPersistentDataPath::ClearPath();
  EXPECT_FALSE(Cache::IsCached("common"));
  // Nothing is loaded at this point. Saving must leave the stored index alone, or Initialize()
  // would no longer find "common".
  Cache::SaveAssetBundleCacheVersions();
  EXPECT_EQ(run.Initialize(), NONE);
  EXPECT_TRUE(Cache::IsCached("common"));

  EXPECT_FALSE(ApplicationPersistentDataPath::UsingAndroidFilesDirAlready());
  ApplicationPersistentDataPath::UseAndroidFilesDir();
  EXPECT_TRUE(ApplicationPersistentDataPath::UsingAndroidFilesDirAlready());
  // The index in memory is not cleared by hand here. Changing the directory must be enough to make
  // Initialize() start with the empty cache of the new place.
  EXPECT_EQ(run.Initialize(), NONE);
  EXPECT_FALSE(Cache::IsCached("common"));
  EXPECT_TRUE(Download("common", "v1", "bytes"));
  EXPECT_TRUE(PathOf("common").starts_with(device / "files/asset_bundle_cache"));
}

// --- Downloads

TEST(CacheDownload, AForcedOneLeavesTheCacheAlone) {
  TemporaryDirectory device;
  ProgramRun run(device.Path());
  run.Initialize();
  Download("common", "v1", BundleHolding("cached"));
  // The last argument forces the download. The handler then serves its own bytes, and neither the
  // file nor the version in the cache changes.
  DownloadHandlerPreallocatedBuffer handler("common", "v2", 0, true);
  EXPECT_TRUE(handler.Prepare() && handler.ReceiveData(BundleHolding("forced")) && handler.Commit());
  EXPECT_EQ(*handler.LoadAssetBundle()->LoadAsset<std::string>("text"), "forced");
  EXPECT_TRUE(Cache::IsVersionCached("common", "v1"));
  EXPECT_EQ(*AssetBundle::LoadFromFile(PathOf("common"))->LoadAsset<std::string>("text"), "cached");
}

TEST(CacheDownload, WhatIsNoBundleDoesNotStay) {
  TemporaryDirectory device;
  ProgramRun run(device.Path());
  run.Initialize();
  DownloadHandlerPreallocatedBuffer handler("common", "v1", 0, false);
  // Commit() does not judge the content, so even a login page passes. LoadAssetBundle() is what
  // notices, returns null and takes the entry out of the cache.
  EXPECT_TRUE(handler.Prepare() && handler.ReceiveData("<html>Please log in</html>") && handler.Commit());
  EXPECT_EQ(handler.LoadAssetBundle(), nullptr);
  EXPECT_FALSE(Cache::IsCached("common"));
}

TEST(CacheDownload, AFullDiskCostsOnlyTheNewBundle) {
  TemporaryDirectory device;
  ProgramRun run(device.Path());
  run.Initialize();
  const std::string old = BundleHolding("old");
  EXPECT_TRUE(Download("common", "v1", old));
  Cache::SaveAssetBundleCacheVersions();
  const std::string saved = Versions(device);
  {
    FullDisk disk(100);
    DownloadHandlerPreallocatedBuffer handler("common", "v2", 0, false);
    EXPECT_TRUE(handler.Prepare());
    EXPECT_FALSE(handler.ReceiveData(std::string(200, 'x')));
    // After one failed write the handler refuses further data and the commit, so a file with a gap
    // cannot take the place of the old bundle.
    EXPECT_FALSE(handler.ReceiveData("x"));
    EXPECT_FALSE(handler.Commit());
    EXPECT_EQ(handler.Error(), "failed to write cache when downloading: common.");
    EXPECT_EQ(handler.ErrorType(), NORMAL);
    EXPECT_TRUE(Cache::IsVersionCached("common", "v1"));

    // With "common" alone the index takes 94 bytes and would still fit into 100. The second entry
    // brings it to 166, which makes the save fail.
    Cache::StoreVersion("phantom", "v1", 0);
    EXPECT_THROW(Cache::SaveAssetBundleCacheVersions(), FileError);
  }
  // The failed save must not have touched the stored index, so a new one may replace it only when
  // completely written.
  EXPECT_EQ(Versions(device), saved);
  EXPECT_EQ(ReadFile(PathOf("common")), old);
  Cache::SaveAssetBundleCacheVersions();  // the change is not forgotten
  EXPECT_NE(Versions(device), saved);
}

TEST(CacheDownload, RefusedAccessIsToldFromOtherFailures) {
  TemporaryDirectory device;
  ProgramRun run(device.Path());
  run.Initialize();
  Download("common", "v1", "bytes");
  {
    Closed data(device / "data");
    DownloadHandlerPreallocatedBuffer handler("common", "v2", 0, false);
    EXPECT_FALSE(handler.Prepare());
    EXPECT_EQ(handler.Error(), "failed to prepare downloading: common.");
    EXPECT_EQ(handler.ErrorType(), UNAUTHORIZED_ACCESS);
    EXPECT_EQ(Cache::CleanCache(), UNAUTHORIZED_ACCESS);
  }
  const std::string temporary = Cache::TempFileBasePath();
  DeleteDirectory(temporary);
  // This failure has nothing to do with access rights: a plain file occupies the path of the
  // temporary folder.
  WriteFile(temporary, "a file in place of the folder");
  DownloadHandlerPreallocatedBuffer handler("common", "v2", 0, false);
  EXPECT_FALSE(handler.Prepare());
  EXPECT_EQ(handler.Error(), "failed to prepare downloading: common.");
  // With an index in memory Initialize() would return early. Clearing it makes the full start run,
  // which puts the folder back in place of the file.
  Cache::ClearOnMemoryAssetBundleCacheVersions();
  EXPECT_EQ(run.Initialize(), NONE);
  EXPECT_TRUE(Download("common", "v2", "bytes"));
}

// --- The plug is pulled

namespace {

// Downloads, replaces, saves and wipes until it is killed, and tells of each download.
[[noreturn]] void UseTheCache(const std::string& device, unsigned seed, int told) {
  // Runs in the forked child. It leaves through _exit(), so exit handlers inherited from the test
  // program do not run there, and each code names the step that failed.
  ProgramRun run(device);
  if (run.Initialize() != NONE) _exit(1);
  std::srand(seed);
  for (int version = 0;; ++version) {
    // Just 20 names, so bundles are soon replaced and the kill can also hit a replacement.
    const std::string name = "bundle" + std::to_string(std::rand() % 20);
    const std::string bytes = BundleHolding(name + std::string(std::rand() % 100000, 'x') + "end");
    DownloadHandlerPreallocatedBuffer handler(name, std::to_string(version), 0, false);
    if (!handler.Prepare()) _exit(2);
    // Pieces of 100 bytes make many separate writes, between which the kill can fall.
    for (size_t at = 0; at < bytes.size(); at += 100) handler.ReceiveData(std::string_view(bytes).substr(at, 100));
    if (!handler.Commit()) _exit(3);
    if (write(told, "", 1) != 1) _exit(6);
    if (std::rand() % 5 == 0) Cache::SaveAssetBundleCacheVersions();
    if (std::rand() % 100 == 0 && Cache::CleanCache() != NONE) _exit(4);
    if (std::rand() % 100 == 0) {
      Cache::ClearOnMemoryAssetBundleCacheVersions();
      if (run.Initialize() != NONE) _exit(5);
    }
  }
}

}  // namespace

TEST(SlowCacheKilled, TheNextRunFindsOnlyWholeBundles) {
  TemporaryDirectory device;
  std::srand(7);
  size_t found = 0;
  for (int round = 0; round < 20; ++round) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t child = fork();
    // The round is the seed, so each child draws a different sequence of names, sizes and wipes,
    // the same in every run of the test.
    if (child == 0) UseTheCache(device.Path(), round, ends[1]);
    // The parent must give up its writing end. Otherwise read() would wait forever, instead of
    // reporting the end, if the child died early.
    close(ends[1]);
    char told;
    // Waits for up to 39 finished downloads. The pause of less than 3 milliseconds after it moves
    // the kill to some point within the work that follows.
    for (int downloads = std::rand() % 40; downloads > 0 && read(ends[0], &told, 1) == 1;) --downloads;
    usleep(std::rand() % 3000);
    kill(child, SIGKILL);
    close(ends[0]);
    int status = 0;
    waitpid(child, &status, 0);
    // A child that gave up by itself was not killed by a signal, and its exit code then tells
    // which step went wrong.
    ASSERT_TRUE(WIFSIGNALED(status)) << "ended by itself with " << WEXITSTATUS(status);

    // Read before the new run starts, so this sees the index just as the kill left it. An early
    // kill may leave none.
    if (FileExists(device / "data/versions")) AssetBundleCacheVersions(Versions(device));  // raises if damaged
    ProgramRun run(device.Path());
    ASSERT_EQ(run.Initialize(), NONE);
    const AssetBundleCacheVersions index(Versions(device));
    for (const auto& [name, entry] : index.Entries()) {
      const auto text = AssetBundle::LoadFromFile(PathOf(name))->LoadAsset<std::string>("text");
      // BundleHolding() got the name, a row of x and "end", so a text cut short lacks its ending.
      ASSERT_TRUE(text && text->starts_with(name) && text->ends_with("xend"));
      ++found;
    }
  }
  // Without this the test would pass even if no round had left a bundle to look at.
  EXPECT_GT(found, 0u);
}
