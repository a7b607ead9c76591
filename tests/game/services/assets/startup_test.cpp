/*
 * Follows the start of the program: setting up the asset managers, choosing texture variants,
 * fetching the manifest from the content servers and recovering when the device refuses access to
 * files. Settings reach the setup through StaticData, so a test registers an address before it
 * expects success. Device traits are replaced before the code that reads them runs.
 */
#include "game/services/app/application_persistent_data_path.h"
#include "game/services/assets/assets_initializer.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/static_data.h"
#include "tests/closed_folder.h"
#include "tests/game/services/assets/bundle_fixture.h"

namespace game {
namespace {

struct StartUp : ContentServerTest {
  // The server's settings name this address.
  void Know(const std::string& address) {
    const JsonNode paths = JsonNode::Array({JsonNode::Object({{"path", address}})});
    const JsonNode settings = JsonNode::Object({{"asset_bundle_ver", "12"}, {"asset_bundle_paths_2022", paths}});
    StaticData::RegisterStaticData(settings, 0);
  }
  void Serve() {
    Write("icons", "icons");
    // The order matters: packing takes in what was written before, and the settings can only name
    // the address once the server exists.
    Pack();
    server = std::make_unique<FileServer>(folder / "server");
    Know(server->Url());
  }
};

TEST_F(StartUp, BringsManagersAndShippedArtwork) {
  for (const std::string file : {"assets", "downloadandhint", "numbers"}) {
    WriteFile(folder / ("embed/swf/embed/" + file + "/symbols.txt"), "");
  }
  PackFolders({folder / "embed"}, folder / "shipped", {.isShipped = true});
  Run(AssetsInitializer::Initialize(folder / "shipped"));
  EXPECT_TRUE(LinkageSWF::CreateRect());
  EXPECT_EQ(AssetBundleManager::ActiveVariants(), std::vector<std::string>({"dxt5"}));

  // A change to an empty scene shows that the cache manager outlives the scene in which it was
  // made.
  GameScenes().Register("next", [] {});
  GameScenes().Load("next");
  for (int i = 0; i < 3; ++i) loop.Frame();
  EXPECT_TRUE(GameScenes().FindComponent<AssetBundleCacheManager>());
}

TEST_F(StartUp, KnowsTheTexturesOfPhones) {
  PackFolders({}, folder / "shipped", {.isShipped = true});
  auto& device = StandIn<DesktopDevice>(platform.device);
  device.kind = Device::Kind::Android;
  device.graphicsDevice = "Adreno (TM) 640";
  // The task is kept in a variable because dropping it would end the start. It is not run to its
  // end, since only the choice of variant matters here and the shipped folder is empty.
  const Task<> start = AssetsInitializer::Initialize(folder / "shipped");
  FramesUntil([] { return AssetBundleManager::ActiveVariants() == std::vector<std::string>({"atc8"}); });
}

TEST_F(StartUp, AsksForTheBundlesOfItsSystem) {
  StandIn<DesktopDevice>(platform.device).kind = Device::Kind::IPhone;
  AssetBundleManager::SetAssetBundleManifestInfo("https://content", "2022");
  const auto& server = AssetBundleManager::ManifestInfos().front();
  // Only the joined text is checked, so the split between base and manifest name is free. The
  // system's name appears both as folder and as prefix of the manifest.
  EXPECT_EQ(server.baseURL + server.manifestName, "https://content/iOS/iOS-2022");
}

TEST_F(StartUp, LearnsWhatTheContentServersHave) {
  Serve();
  Run(AssetBundleSetup::Setup());
  EXPECT_EQ(Load("icons"), "icons");
}

TEST_F(StartUp, TellsWhatWentWrong) {
  // Each stage has its own exception: first no address is known at all, then an address is known
  // but nobody answers there.
  EXPECT_THROW(Run(AssetBundleSetup::Setup()), AssetBundleSetupPathException);
  Know("http://127.0.0.1:1");
  EXPECT_THROW(Run(AssetBundleSetup::Setup()), AssetBundleSetupDownloadManifestException);

  // Works after all, once the server answers.
  Serve();
  Run(AssetBundleSetup::Setup());
  EXPECT_EQ(Load("icons"), "icons");
}

TEST_F(StartUp, TellsWhenTheDeviceRefusesAccess) {
  Serve();
  // The cache manager is initialized first so that its temporary folder is known before it is
  // closed. The folder stays closed while Setup runs.
  Run(AssetBundleCacheManager::Initialize());
  const Closed directory(AssetBundleCacheManager::TempFileBasePath());
  EXPECT_THROW(Run(AssetBundleSetup::Setup()), AssetBundleUnauthlizedAccessException);
}

TEST_F(StartUp, TriesStrongerRemediesUntilNoneIsLeft) {
  StandIn<DesktopDevice>(platform.device).filesDirectory = folder / "files";
  Write("icons", "icons");
  Connect();
  Load("icons");
  const auto isCached = [] { return AssetBundleManager::IsVersionCached("icons").isCached; };
  const auto restart = [&] { Run(AssetBundleCacheManager::Initialize()); };
  AssetBundleUnauthlizedAccessHandler handler;

  // Without this save the restart below would have no list of cached versions to read back.
  AssetBundleCacheManager::SaveAssetBundleCacheVersions();
  // Each call goes one step further. The first forgets the cached versions only until a restart,
  // the second loses them for good, the third moves the data path from "data" to "files", and the
  // fourth finds nothing left and sets MaxError.
  handler.Handle();
  EXPECT_FALSE(isCached());
  restart();
  EXPECT_TRUE(isCached());

  handler.Handle();
  restart();
  EXPECT_FALSE(isCached());

  EXPECT_EQ(ApplicationPersistentDataPath::Path(), folder / "data");
  handler.Handle();
  EXPECT_EQ(ApplicationPersistentDataPath::Path(), folder / "files");
  EXPECT_FALSE(handler.MaxError());
  handler.Handle();
  EXPECT_TRUE(handler.MaxError());
}

}  // namespace
}  // namespace game
