/*
 * Checks how the uses of a bundle are counted, with bundles packed into a local folder so that no
 * server takes part. A bundle stays in memory while a use of it is left. Uses come from
 * references, searches, awaited loads and load operations, and some end with their object while
 * others have to be given back by name. The tests let such uses overlap, end them in different
 * orders, also during a load, and ask IsLoaded after each step.
 */
#include "game/services/assets/asset_bundle_manager.h"
#include "tests/game/services/assets/bundle_fixture.h"

namespace game {
namespace {

// The bundles that come with the program.
struct ShippedBundles : BundleTest {
  ShippedBundles() {
    AssetBundleManager::SetActiveVariants({"dxt5"});
    Write("screen", "a screen");
    // Both variants are packed, but only dxt5 is active, so the text of the asset shows which one
    // was chosen.
    Write("icons.dxt5", "for desk computers");
    Write("icons.atc8", "for others");
    PackFolders({folder / "source"}, folder / "shipped", {.isShipped = true});
    AssetBundleManager::InitializeForEmbedAssets(folder / "shipped");
  }
};

TEST_F(ShippedBundles, GiveTheirAssetsInTheVariantOfThisDevice) {
  auto load = AssetBundleManager::LoadAssetAsync<std::string>("Icons", "note");
  // No frame has run yet, so there is no asset, and asking early must do no harm to the load.
  EXPECT_EQ(load->GetAsset<std::string>(), nullptr);
  const auto text = Wait(load).GetAsset<std::string>();
  ASSERT_TRUE(text);
  EXPECT_EQ(*text, "for desk computers");
  EXPECT_TRUE(IsLoaded("icons.dxt5"));
}

TEST_F(ShippedBundles, StayAsLongAsSomeoneUsesThem) {
  BundleReference first = AssetBundleManager::Hold("screen");
  const auto search = AssetBundleManager::SearchAssetAsync("screen", "note", false);
  AssetBundleManager::UnloadAssetBundle("screen");  // nothing while it loads
  EXPECT_TRUE(Wait(search).success);

  first.Release();
  // A reference counts once. If the second call counted too, it would take away the use that
  // belongs to the search.
  first.Release();
  EXPECT_TRUE(IsLoaded("screen"));
  // The search was made with false and so leaves its use behind, to be given back by name.
  AssetBundleManager::UnloadAssetBundle("screen");
  EXPECT_FALSE(IsLoaded("screen"));
}

TEST_F(ShippedBundles, GoAfterTheLoadWhenNobodyWantsThemAnyMore) {
  // The returned reference is dropped in this line, while the load has only begun. The load still
  // runs to its end and the bundle goes then.
  AssetBundleManager::Hold("screen");
  for (int i = 0; i < 5; ++i) loop.Frame();
  EXPECT_FALSE(IsLoaded("screen"));
}

TEST_F(ShippedBundles, AreGivenBackOnceByAnOperationThatUnloads) {
  BundleReference other = AssetBundleManager::Hold("screen");
  const auto use = [&] {
    return AssetBundleManager::LoadAssetAsync<std::string>("screen", "note", LoadAssetType::Asset, true);
  };
  auto taken = use(), dropped = use();
  Wait(dropped);
  // The first call gives the use of this operation back. The others still return the asset but
  // must not give back again, or they would use up the two uses that remain.
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(taken->GetAsset<std::string>());
  EXPECT_TRUE(IsLoaded("screen"));
  other.Release();
  EXPECT_TRUE(IsLoaded("screen"));
  // Nobody asked this operation for its asset, so its end has to give the use back.
  dropped = nullptr;
  EXPECT_FALSE(IsLoaded("screen"));
}

TEST_F(ShippedBundles, KeepALaterLoadApartFromAnEarlierOne) {
  BundleReference old = AssetBundleManager::Hold("screen");
  Wait(AssetBundleManager::SearchAssetAsync("screen", "", false));
  // Two uses are left here, that of the reference and that of the search, and the bundle goes all
  // the same.
  AssetBundleManager::UnloadAssetBundles("scr");
  EXPECT_FALSE(IsLoaded("screen"));

  BundleReference renewed = AssetBundleManager::Hold("screen");
  // With true the search gives its own use back, so the renewed reference alone keeps the bundle.
  Wait(AssetBundleManager::SearchAssetAsync("screen", "", true));
  // This reference belongs to the load that has already ended and must not count against the later
  // one.
  old.Release();
  EXPECT_TRUE(IsLoaded("screen"));
}

TEST_F(ShippedBundles, StayWithTheScreenThatHoldsThem) {
  auto other = AssetBundleManager::Hold("icons");
  auto screen = AssetBundleManager::HoldAll({"screen", "icons"});
  Wait(screen);
  EXPECT_TRUE(IsLoaded("screen") && IsLoaded("icons.dxt5"));
  // The end of the combined operation gives back all that it held. The icons stay because of the
  // other reference.
  screen = nullptr;
  EXPECT_FALSE(IsLoaded("screen"));
  EXPECT_TRUE(IsLoaded("icons.dxt5"));

  // One that goes during its load takes nothing away from others, and leaves nothing behind.
  screen = AssetBundleManager::HoldAll({"icons", "screen", "nowhere", "icons", "icons", "screen"});
  loop.Frame();
  screen = nullptr;
  for (int i = 0; i < 5; ++i) loop.Frame();
  EXPECT_FALSE(IsLoaded("screen"));
  EXPECT_TRUE(IsLoaded("icons.dxt5"));
  other.Release();
  EXPECT_FALSE(IsLoaded("icons.dxt5"));
}

TEST_F(ShippedBundles, CanBeAwaited) {
  const auto load = [&] {
    Task<std::shared_ptr<std::string>> task =
        AssetBundleManager::LoadAssetAsync<std::string>(AssetName{"Screen", "note"}, CancellationToken());
    FramesUntil([&] { return task.IsDone(); });
    return *task.Operation()->value;
  };
  const auto first = load();
  ASSERT_TRUE(first);
  EXPECT_EQ(*first, "a screen");
  // The bundle is in memory already, so the task is done without a single frame.
  auto again = AssetBundleManager::LoadAssetAsync<std::string>(AssetName{"screen", "note"}, CancellationToken());
  EXPECT_TRUE(again.IsDone());

  // Each awaited load leaves a use of its own, and two were made, so only the second unload
  // removes the bundle.
  AssetBundleManager::UnloadAssetBundle("screen");
  EXPECT_TRUE(IsLoaded("screen"));
  AssetBundleManager::UnloadAssetBundle("screen");
  EXPECT_FALSE(IsLoaded("screen"));
}

TEST_F(ShippedBundles, AreLoadedSeveralAtATimeAndTheFirstErrorEndsThemAll) {
  // An empty name among the others is no error and does not keep the progress from reaching 1.
  auto all = AssetBundleManager::SearchAssetsAsync({"screen", "", "icons"}, false);
  EXPECT_FALSE(Wait(all).HasError());
  EXPECT_EQ(all->progress(), 1);

  auto failed = AssetBundleManager::SearchAssetsAsync({"screen", "nowhere"}, false);
  EXPECT_EQ(Wait(failed).error(),
            "One of in progress operations has error: Failed downloading bundle nowhere from : Invalid "
            "AssetBundleName: nowhere");
}

}  // namespace
}  // namespace game
