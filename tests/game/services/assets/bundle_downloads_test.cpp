/*
 * Follows bundles from a content server through the disk cache into memory, and looks at what is
 * left behind when one of these steps fails. Most tests write source folders, then call Connect,
 * which packs them, starts a local file server and initialises the cache and the manager, and then
 * load with Load or Hold while the frame loop runs. The server's file and the cached file are
 * separate copies, so a test can delete or spoil one of them and tell from the result which one
 * was read. The last test puts a fake transport in place of the server to see the order of the
 * requests.
 */
#include <signal.h>
#include <sys/resource.h>

#include "engine/base/crash_report.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/draw/scene_template.h"
#include "engine/net/fake_http.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/assets/asset_bundle_downloads.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "tests/closed_folder.h"
#include "tests/game/services/assets/bundle_fixture.h"

namespace game {
namespace {

using Downloads = ContentServerTest;

// Asks the cache itself for the place, so that the tests which spoil a cached file need not know
// how the cache names its files.
std::string CacheFile(const std::string& bundle) {
  return AssetBundleCacheManager::GetCacheFilePath(AssetBundleCacheManager::GetFileName(bundle));
}

// Does not shrink when it is packed.
std::string Noise(size_t size) {
  std::string noise(size, ' ');
  // The fixed start makes the text the same at each call, so a loaded bundle can be compared with
  // a second Noise of the same size.
  uint64_t state = 1;
  // The top byte is taken because the low bits of such a generator repeat after short periods. The
  // first state is 6364136223846793005 + 1442695040888963407 = 7806831264735756412, and shifted
  // right by 56 bits that gives 108, the letter "l".
  for (char& c : noise) c = static_cast<char>((state = state * 6364136223846793005u + 1442695040888963407u) >> 56);
  return noise;
}

TEST_F(Downloads, BringABundleOnceForEachOfItsVersions) {
  Write("swf/icon.dxt5", "first");
  Connect();
  EXPECT_FALSE(AssetBundleManager::IsVersionCached("swf/icon.dxt5").isCached);
  // Neither the case nor the variant has to be given: the name is found as swf/icon.dxt5 because
  // the fixture makes dxt5 the active variant.
  EXPECT_EQ(Load("SWF/Icon"), "first");
  EXPECT_TRUE(AssetBundleManager::IsVersionCached("swf/icon.dxt5").isCached);
  // The operation inside Load gives the bundle back when it ends, so the bundle has left memory
  // and only the cached file remains.
  EXPECT_FALSE(IsLoaded("swf/icon.dxt5"));

  // With the file gone from the server, the text can only come from the cache.
  DeleteFile(ServerFile("swf/icon.dxt5"));
  EXPECT_EQ(Load("swf/icon"), "first");

  // The same name now has other content. After Connect the manifest asks for another version, so
  // what the cache holds under this name no longer counts and the bundle is fetched again.
  Write("swf/icon.dxt5", "second");
  Connect();
  EXPECT_FALSE(AssetBundleManager::IsVersionCached("swf/icon.dxt5").isCached);
  EXPECT_EQ(Load("swf/icon"), "second");
}

TEST_F(Downloads, BringWhatABundleDependsOnAndKeepThatAsLong) {
  // Each description names one direct need only. The colours reach the screen by way of the icons.
  Write("screen", "a screen", R"({"dependencies":["icons"]})");
  Write("icons", "icons", R"({"dependencies":["colours"]})");
  Write("colours", "colours");
  Connect();
  // The unload by name below ends this one use while the reference itself still exists.
  const BundleReference early = AssetBundleManager::Hold("screen");
  FramesUntil([&] { return IsLoaded("screen"); });
  EXPECT_TRUE(IsLoaded("icons") && IsLoaded("colours"));

  // The icons came for the screen. Now they are wanted for themselves, with all that they need.
  BundleReference icons = AssetBundleManager::Hold("icons");
  FramesUntil([&] { return IsLoaded("icons"); });
  AssetBundleManager::UnloadAssetBundle("screen");
  EXPECT_FALSE(IsLoaded("screen"));
  EXPECT_TRUE(IsLoaded("icons") && IsLoaded("colours"));

  // What was unloaded by force comes back when it is needed.
  AssetBundleManager::UnloadAssetBundle("colours", true);
  // Asking for the icons is more than a question: the look makes the manager bring back the
  // colours they lack, and the wait ends only when both are there.
  FramesUntil([&] { return IsLoaded("icons"); });
  EXPECT_TRUE(IsLoaded("colours"));
  // This was the last use of the icons, and nothing else needed the colours, so both go at once.
  icons.Release();
  EXPECT_FALSE(IsLoaded("icons") || IsLoaded("colours"));
}

TEST_F(Downloads, HandABundleOutAlthoughADependencyFailed) {
  Write("screen", "a screen", R"({"dependencies":["gone"]})");
  Write("gone", "gone");
  Connect();
  // The manifest that Connect fetched still lists this bundle, so its download is tried and fails
  // at the server.
  DeleteFile(ServerFile("gone"));
  EXPECT_EQ(Load("screen"), "a screen");
  EXPECT_EQ(Load("gone").substr(0, 46), "Failed downloading bundle gone from http://127");
}

TEST_F(Downloads, GoOnWhereTheServerFailedOnceItIsBack) {
  // 40 MiB that packing cannot shrink, so that the transfer is still under way when the server
  // goes.
  Write("large", Noise(40 << 20));
  Write("small", "small");
  Connect();
  const BundleReference large = AssetBundleManager::Hold("large");
  for (int i = 0; i < 5; ++i) loop.Frame(), usleep(1000);
  // Destroying the server breaks the connection in the middle of the download.
  server = nullptr;
  std::string error;
  // A null bundle may mean that it is still loading or that it failed. Only a text in error tells
  // the two apart.
  FramesUntil([&] { return !AssetBundleManager::GetLoadFinishedAssetBundle("large", &error) && !error.empty(); });
  EXPECT_NE(error.find("WebRequest Error\nurl: http://127.0.0.1:"), std::string::npos) << error;
  EXPECT_NE(Load("small").find("WebRequest Error"), std::string::npos);

  Connect();
  EXPECT_EQ(Load("small"), "small");
  // Load returns error messages as strings too, so the size of 41943040 shows that the real
  // content came.
  EXPECT_EQ(Load("large").size(), 40u << 20);
}

TEST_F(Downloads, RefuseWhatIsNoBundleAndTryItAgainLater) {
  Write("page", "page");
  Write("empty", "empty");
  Connect();
  // Kept so that the real files can be put back later without a second Connect. The manifest stays
  // the same throughout, and only the answers of the server change.
  const std::string page = ReadFile(ServerFile("page")), empty = ReadFile(ServerFile("empty"));
  WriteFile(ServerFile("page"), "<html>Please log in to this network</html>");
  WriteFile(ServerFile("empty"), "");
  EXPECT_NE(Load("page").find("AssetBundle.LoadFromFile failed: page"), std::string::npos);
  EXPECT_NE(Load("empty").find("Downloaded Bytes is Zero: http://"), std::string::npos);
  // An answer that cannot be opened as a bundle must not count as cached, or the load below would
  // find it again instead of asking the server.
  EXPECT_FALSE(AssetBundleManager::IsVersionCached("page").isCached);

  WriteFile(ServerFile("page"), page);
  WriteFile(ServerFile("empty"), empty);
  EXPECT_EQ(Load("page"), "page");
  EXPECT_EQ(Load("empty"), "empty");
}

TEST_F(Downloads, ReplaceFilesOfTheCacheThatBroke) {
  Write("cut", "cut");
  Write("flipped", Noise(100000));
  Connect();
  // Fills the cache, and both bundles leave memory again, so the next loads have to read the files
  // that are spoiled here.
  Load("cut"), Load("flipped");
  WriteFile(CacheFile("cut"), "PK");
  std::string content = ReadFile(CacheFile("flipped"));
  // One flipped bit leaves the size as it was, so this damage shows only in the content, unlike
  // that of the file cut to two bytes.
  content[50000] ^= 1;
  WriteFile(CacheFile("flipped"), content);

  // The load that finds the damage fails, and the one after it brings a good copy. Nothing was
  // downloaded for the first, so no address stands after "from".
  EXPECT_EQ(Load("cut"), "Failed downloading bundle cut from : Asset File broken.");
  EXPECT_EQ(Load("cut"), "cut");
  EXPECT_NE(Load("flipped").find("is damaged"), std::string::npos);
  EXPECT_EQ(Load("flipped"), Noise(100000));
}

TEST_F(Downloads, ReplaceArtworkThatBroke) {
  const LinkageSWF::Entry icons = LinkageSWF::COMMON_ICON;
  const std::string bundle = LinkageSWF::GetSwfBundleName(icons);
  // The noise makes the file long enough for the byte at 50000 to lie inside it. Its line breaks
  // become spaces because the rest of a broken line would be read as further instructions instead
  // of as part of the "#" line.
  WriteFile(folder / ("source/" + bundle + "/symbols.txt"), "symbol Star\n# " + Replace(Noise(100000), "\n", " "));
  Connect();
  const auto load = [&] {
    Wait(LinkageSWF::LoadSwf(icons));
    return LinkageSWF::CreateMovieClip(icons, "Star") != nullptr;
  };
  EXPECT_TRUE(load());
  // Without this the next load could use the artwork in memory and would not notice the damaged
  // file.
  LinkageSWF::UnloadSwf(icons);
  EXPECT_FALSE(LinkageSWF::CreateMovieClip(icons, "Star"));

  std::string content = ReadFile(CacheFile(bundle));
  content[50000] ^= 1;
  WriteFile(CacheFile(bundle), content);
  // The check spans both steps of load, the wait and the making of the clip, so it does not matter
  // which of them meets the damage.
  EXPECT_THROW(load(), DamagedBundleError);
  // The failed attempt has to be given up as well before the artwork can be brought anew.
  LinkageSWF::UnloadSwf(icons);
  EXPECT_TRUE(load());
}

// The player reads the same about both, but what has come and cannot be used is for us to mend.
TEST_F(Downloads, ReportAPageWithASlipAndNoBrokenConnection) {
  CanvasTemplates::RegisterTemplateAssets();
  // Both pages have the same slip in their third line, "buton". One of them is then deleted from
  // the server, so that its load fails before anyone can read the slip.
  for (const std::string name : {"gone", "slip"})
    WriteFile(folder / ("source/" + name + "/templates.txt"), "template Page 100 50\n  node Close 10 10\n    buton\n");
  Connect();
  DeleteFile(ServerFile("gone"));
  ClearCrashReports();
  const auto load = [](const std::string& bundle) {
    return AssetBundleManager::LoadAssetAsync<SceneTemplate>(bundle, "Page");
  };
  EXPECT_TRUE(Wait(load("gone")).HasError());
  EXPECT_TRUE(CrashReports().empty());
  EXPECT_TRUE(Wait(load("slip")).HasError());
  // Ends the test if there is no report, because the next line reads the first one.
  ASSERT_EQ(CrashReports().size(), 1u);
  EXPECT_NE(CrashReports()[0].message.find("templates.txt, line 3: "), std::string::npos) << CrashReports()[0].message;
  // These reports were provoked, and must not be left for whatever looks at the list afterwards.
  ClearCrashReports();
}

// The index of the cache cannot be saved either, which must not keep the operation from ending.
TEST_F(Downloads, EndWithAnErrorWhenTheDiskIsFull) {
  Write("large", Noise(300000));
  Write("broken", "broken");
  Connect();
  Load("broken");
  // This copy is spoiled in the cache, so its load has to report the damage although there is no
  // room for a new one.
  WriteFile(CacheFile("broken"), "PK");

  // A write beyond the file size limit raises this signal, which ends the process by default. When
  // it is ignored, the write fails with an error instead, much as on a full disk.
  signal(SIGXFSZ, SIG_IGN);
  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  rlimit full = before;
  // Only the soft limit is lowered, so the process may raise it again afterwards without special
  // rights.
  full.rlim_cur = 10;
  setrlimit(RLIMIT_FSIZE, &full);
  // Both results are kept and compared only after the limit is lifted, because the message of a
  // failed check may itself go to a file.
  const std::string large = Load("large"), broken = Load("broken");
  setrlimit(RLIMIT_FSIZE, &before);

  EXPECT_NE(large.find("DownloadHandler Error(override): failed to write cache when downloading: large."),
            std::string::npos)
      << large;
  EXPECT_EQ(broken, "Failed downloading bundle broken from : Asset File broken.");
  // The part of the large bundle that was begun must not stay behind in the temporary folder.
  EXPECT_TRUE(ListFiles(AssetBundleCacheManager::TempFileBasePath()).empty());
  EXPECT_EQ(Load("large").size(), 300000u);
  EXPECT_EQ(Load("broken"), "broken");
}

TEST_F(Downloads, TellThatTheDeviceRefusedAccess) {
  Write("icons", "icons");
  Connect();
  // Has to be a named variable: an unnamed object would end with this line, before the search
  // begins.
  const Closed directory(AssetBundleCacheManager::TempFileBasePath());
  auto all = AssetBundleManager::SearchAssetsAsync({"icons"}, true);
  // The kind of the error must come through the operation that combines the searches, not only its
  // text.
  EXPECT_EQ(Wait(all).errorType(), CacheErrorType::UNAUTHORIZED_ACCESS) << all->error();
}

// --- The start

TEST_F(Downloads, TakeABundleFromTheFirstServerThatHasIt) {
  server = std::make_unique<FileServer>(folder / "servers");
  // Each server packs its own year as the text of "both", so the loaded text tells which server it
  // came from. The order of registration puts 2021 first.
  for (const std::string name : {"2021", "2022"}) {
    WriteFile(folder / (name + "/both/note.txt"), name);
    WriteFile(folder / (name + "/only" + name + "/note.txt"), name);
    PackFolders({folder / name}, folder / ("servers/" + name), {.suffix = name});
    AssetBundleManager::SetAssetBundleManifestInfo(server->Url("/" + name), name);
  }
  Run(AssetBundleCacheManager::Initialize());
  EXPECT_EQ(Wait(AssetBundleManager::Initialize("")).error(), "");
  EXPECT_EQ(AssetBundleManager::GetAllAssetBundleNames(), std::vector<std::string>({"both", "only2021", "only2022"}));
  EXPECT_EQ(Load("both"), "2021");
  EXPECT_EQ(Load("only2022"), "2022");

  // Only the second server loses its hash. The first still answers.
  DeleteFile(folder / "servers/2022/Android/manifesthash");
  const auto failed = AssetBundleManager::Initialize("7");
  EXPECT_EQ(Wait(failed).error(), "One of in progress operations has error: Failed to get manifesthash.\nurl:" +
                                      server->Url("/2022/Android/manifesthash?v=7") +
                                      "\nresponse:404\nerror:HTTP status 404");
  // One failed server leaves no names at all, not even those of the server that answered.
  EXPECT_TRUE(AssetBundleManager::GetAllAssetBundleNames().empty());
}

TEST_F(Downloads, KeepBundlesAsLongAsTheSettingsSay) {
  Write("chara/main/hero", "hero");
  Write("chara/mainframe", "frame");
  Write("swf/icon", "icon");
  // The two settings overlap: the first asks for "chara" and "main", the second for "chara" alone,
  // with the days once as a number and once as a string.
  WriteFile(folder / "source/expirationsettings/a.json", R"({"directoryRequirements":["chara","main"],"dates":7})");
  WriteFile(folder / "source/expirationsettings/b.json", R"({"directoryRequirements":["chara"],"dates":"30"})");
  Connect();
  Wait(AssetBundleManager::InitializeExpirationSettings());
  EXPECT_EQ(AssetBundleManager::ValidDays("chara/main/hero"), 7);
  // "main" also matches the start of "mainframe". If whole directory names were compared, only the
  // second setting would apply here and the result would be 30.
  EXPECT_EQ(AssetBundleManager::ValidDays("chara/mainframe"), 7);
  // No setting fits this path, which gives 0.
  EXPECT_EQ(AssetBundleManager::ValidDays("swf/icon"), 0);
  // The bundle with the settings is given back once they have been read.
  EXPECT_FALSE(IsLoaded("expirationsettings"));
}

// --- With a network that answers when the test wants it

TEST(DownloadQueue, SendsFourAtATimeInTheOrderOfTheRequests) {
  LogCapture log;
  TemporaryDirectory folder;
  SetDataDirectory(folder / "data");
  FrameLoop loop;
  Platform platform;
  SceneObject::Create("AssetManagers").AddComponent<AssetOperationManager>();
  const std::vector<std::string> names = {"a", "b", "c", "d", "e", "f"};
  for (const std::string& name : names) WriteFile(folder / ("source/" + name + "/note.txt"), name);
  PackFolders({folder / "source"}, folder / "server");
  auto& http = StandIn<FakeHttpTransport>(platform.http);
  http.HostDirectory("/", folder / "server");
  AssetBundleManager::SetAssetBundleManifestInfo("http://content", "");
  auto cache = AssetBundleCacheManager::Initialize();
  auto manifests = AssetBundleManager::Initialize("");
  // The fake network answers within a few frames, so a fixed number is enough, and the check after
  // the loop guards that.
  for (int i = 0; i < 10; ++i) loop.Frame();
  ASSERT_FALSE(manifests->keepWaiting());

  // The start has sent requests of its own, which must not be counted.
  const size_t before = http.Requests().size();
  const auto sent = [&] {
    std::string all;
    for (size_t i = before; i < http.Requests().size(); ++i) {
      // Takes the character before the question mark: a URL that goes on after "/a" with "?" gives
      // "a". This works because each name has a single letter.
      const std::string& url = http.Requests()[i].url;
      all += url.substr(url.find('?') - 1, 1);
    }
    return all;
  };
  // Keeps the references alive, as a dropped one would give its bundle back at once.
  std::vector<BundleReference> held;
  for (const std::string& name : names) held.push_back(AssetBundleManager::Hold(name));
  // Four requests leave during the calls to Hold, before any frame has run. The other two follow
  // in order once earlier ones have ended.
  EXPECT_EQ(sent(), "abcd");
  for (int i = 0; i < 5; ++i) loop.Frame();
  EXPECT_EQ(sent(), "abcdef");
}

}  // namespace
}  // namespace game
