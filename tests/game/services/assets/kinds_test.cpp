/*
 * Tests how assets are named, matched and sorted, and how the loaders for single kinds of assets
 * work on shipped bundles. The name tests call plain functions. The others build on KindsTest:
 * they write sources below folder/source, turn them into bundles with Ship(), start a load and run
 * frames until it is done. Materials are found under the bundle name, an underscore and the asset
 * name. ViewTest adds a canvas template and a parent object for views made from it.
 */
#include "engine/canvas/canvas_templates.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/definitions/rewards/shop_item.h"
#include "game/services/assets/asset_bundle_loader.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/image_store.h"
#include "game/services/assets/kw_resources.h"
#include "game/services/assets/natural_order.h"
#include "tests/game/services/assets/picture_fixture.h"

namespace game {
namespace {

TEST(AssetNames, AreThoseOfTheContent) {
  EXPECT_EQ(AssetNameTable::CoinIcon(ShopType::SKIN_COIN_CHARA), AssetNameTable::CoinIcon("skin_coin"));
  EXPECT_EQ(AssetNameTable::Card("g01").Material(), "chara/Piece/g01_g01");
  EXPECT_EQ(AssetNameTable::CardDetailBackground(Tribe::GOD), (AssetName{"canvas/card_detail_bg", "GOD"}));
  EXPECT_EQ(AssetNameTable::SeasonMatchRuleBanner(""), (AssetName{"sesonmatchrulebanner/", ""}));
}

TEST(AssetNames, AreFoundByTheirDirectoriesAndVariant) {
  struct Case {
    const char* name;
    std::optional<std::string_view> variant;
    std::vector<std::string> directories;
    bool matches;
  };
  // Directories are compared from the front and only by their beginnings, so "gachaticket" matches
  // "gacha", while a name with fewer parts than asked for does not match. A name without a variant
  // suits any wanted variant; a name with another one is refused.
  for (const auto& [name, variant, directories, matches] : std::initializer_list<Case>{
           {"chara/piece/g01", {}, {"chara", "piece"}, true},
           {"chara/main/g01", {}, {"chara", "piece"}, false},
           {"chara", {}, {"chara", "piece"}, false},
           {"chara", {}, {"chara"}, true},
           {"gachaticket/gold", {}, {"gacha"}, true},
           {"canvas/alert.atc8", "atc8", {"canvas"}, true},
           {"canvas/alert.dxt5", "atc8", {"canvas"}, false},
           {"canvas/alert", "atc8", {"canvas"}, true},
       }) {
    EXPECT_EQ(AssetBundleUtils::IsMatchingName(name, variant, directories), matches) << name;
  }
}

TEST(NaturalOrder, CountsNumbersByTheirValue) {
  // Strictly ascending, so each pair can be checked in both directions. Digits compare by value, 2
  // before 10, and of equal values the one without a leading zero comes first. The last two
  // numbers are too large for a signed 64-bit integer, so the comparison cannot rest on converting
  // them to one.
  const std::vector<std::optional<std::string_view>> inOrder{std::nullopt,
                                                             "",
                                                             "2",
                                                             "a7",
                                                             "a07",
                                                             "a 9 b2",
                                                             "a9 b10",
                                                             "b",
                                                             "b1",
                                                             "b1c",
                                                             "item2",
                                                             "item10",
                                                             "item99999999999999999998",
                                                             "item99999999999999999999"};
  for (size_t i = 0; i < inOrder.size(); ++i) {
    EXPECT_EQ(NaturalStringComparer::Compare(inOrder[i], inOrder[i]), 0);
    for (size_t j = i + 1; j < inOrder.size(); ++j) {
      EXPECT_LT(NaturalStringComparer::Compare(inOrder[i], inOrder[j]), 0) << i << " " << j;
      EXPECT_GT(NaturalStringComparer::Compare(inOrder[j], inOrder[i]), 0) << i << " " << j;
    }
  }
}

struct KindsTest : PictureTest {
  KindsTest() {
    // A local static is initialized once, so the templates are registered a single time however
    // many tests build this fixture.
    static const bool known = (CanvasTemplates::RegisterTemplateAssets(), true);
    EXPECT_TRUE(known);
  }
};

TEST_F(KindsTest, ChecksumsOfFilesNeedNoLargeBuffer) {
  WriteFile(folder / "digits", "123456789");
  // Nine characters through a buffer of four take three reads, 4 + 4 + 1, so the sum must be
  // carried from one to the next. 0xCBF43926 is the well-known CRC-32 check value for these
  // digits.
  char buffer[4];
  EXPECT_EQ(AssetBundleUtils::CRC32(folder / "digits", buffer), 0xCBF43926u);
}

TEST_F(KindsTest, UnusedAssetsAreFreedForAllWhoAskAtOnce) {
  // While one unloading runs, further callers get the same operation. Once it has ended, the next
  // call starts a new one.
  const auto unloading = KWResources::UnloadUnusedAssets();
  EXPECT_EQ(KWResources::UnloadUnusedAssets(), unloading);
  EXPECT_TRUE(KWResources::IsUnloading());
  Frames(1);
  EXPECT_FALSE(KWResources::IsUnloading());
  EXPECT_NE(KWResources::UnloadUnusedAssets(), unloading);
}

TEST_F(KindsTest, PicturesOfOneKindComeAndGoTogether) {
  WriteFile(folder / "source/skillfilter/dmg_s1/skillfilter_DMG_S1.png", Png());
  WriteFile(folder / "source/chara/piece/g01/g01.png", Png());
  WriteFile(folder / "source/canvas/card_detail_bg/ALL.png", Png());
  // Bundles are built from the sources present at this moment, so all files must be written
  // before.
  Ship();
  const AssetName background = AssetNameTable::CardDetailBackground(Tribe::ALL);
  Wait(AssetBundleUtils::PreloadCardDetailBackground());
  for (const auto& load :
       {AssetBundleUtils::LoadSkillFilterIconMaterial("DMG_S1"), AssetBundleUtils::LoadCharaMaterial("g01", "piece"),
        AssetBundleLoader::LoadMaterial(background)}) {
    EXPECT_TRUE(Wait(load).GetMaterial()) << load->error();
  }
  AssetBundleUtils::UnloadSkillFilterIconMaterial("DMG_S1");
  // The bundle part of the key is in lower case, while the asset part keeps its capitals.
  EXPECT_FALSE(MaterialManager::Loaded("skillfilter/dmg_s1_skillfilter_DMG_S1"));

  AssetBundleUtils::UnloadAllCharaMaterials();
  EXPECT_FALSE(MaterialManager::Loaded("chara/piece/g01_g01"));

  EXPECT_TRUE(AssetBundleLoader::LoadedMaterial(background));
  // The background was both preloaded and loaded, yet this one call frees the material and its
  // bundle.
  AssetBundleUtils::UnloadCardDetailBackground();
  EXPECT_FALSE(AssetBundleLoader::LoadedMaterial(background));
  EXPECT_FALSE(IsLoaded(background.Bundle));
}

TEST_F(KindsTest, TheTableOfCardTypesIsAnAsset) {
  WriteFile(folder / "source/cardtype/cardtype/CardTypeInfoList.json",
            R"([{"iconSprite":"plain"},{"iconSprite":"stone","name_jp":"強化","isReinforce":true}])");
  Ship();
  // The loader is a routine and needs a component to run it. The image store serves only as that
  // host.
  SceneObject::Create("Host").AddComponent<ImageStore>().StartRoutine(AssetBundleUtils::LoadCardTypeInfoList());
  Frames(10);
  EXPECT_EQ(CardTypeInfoList::Instance().Item(1).name_jp, "強化");
  EXPECT_TRUE(CardTypeInfoList::Instance().IsReinforceCardType(1));
  // The instance is shared by the whole program, so the table is emptied again for the tests that
  // follow.
  CardTypeInfoList::CreateInstance({});
}

struct Plate : Component {};

struct ViewTest : KindsTest {
  ViewTest() {
    CanvasTemplates::RegisterComponent("Plate", [](SceneObject& node, const auto&) { node.AddComponent<Plate>(); });
    // The template has a Plate at its root and a child named Inner. The test of the copy looks at
    // that child to see whether the parent's layer 5 reaches below the root.
    WriteFile(folder / "source/canvas/plates/templates.txt",
              "template GoldPlate 40 20\n  component Plate\n  node Inner 10 10\n");
    Ship();
    parent->layer = 5;
  }
  const AssetName name{"canvas/plates", "GoldPlate"};
  const ObjectRef parent = &SceneObject::Create("Parent");
};

TEST_F(ViewTest, IsACopyOfItsTemplateBelowTheParent) {
  Task<Handle<Plate>> loading = AssetBundleLoader::LoadViewWithHidden<Plate>(name, parent.Get(), {});
  Frames(10);
  ASSERT_TRUE(loading.IsDone());
  loading.Operation()->ThrowIfFailed();
  const Handle<Plate> view = *loading.Operation()->value;
  ASSERT_TRUE(view);
  EXPECT_EQ(view->Object().Parent(), parent.Get());
  // The hidden variant hands over an inactive view, so the caller decides when it appears.
  EXPECT_FALSE(view->Object().ActiveSelf());
  EXPECT_EQ(view->Object().Children()[0]->layer, 5);
  EXPECT_TRUE(IsLoaded(name.Bundle));  // until the caller ends its use
}

TEST_F(ViewTest, IsNotMadeForSomeoneWhoIsGone) {
  CancellationSource impatience;
  Task<Handle<Plate>> cancelled = AssetBundleLoader::LoadView<Plate>(name, parent.Get(), impatience.Token());
  Task<Handle<Plate>> orphaned = AssetBundleLoader::LoadView<Plate>(name, parent.Get(), {});
  // Both loads are still under way when one loses its caller and the other its parent. Neither
  // counts as an error: the tasks finish with an empty handle.
  impatience.Cancel();
  parent->DestroyNow();
  Frames(10);
  for (auto* task : {&cancelled, &orphaned}) {
    ASSERT_TRUE(task->IsDone());
    task->Operation()->ThrowIfFailed();
    EXPECT_FALSE(*task->Operation()->value);
  }
}

TEST_F(ViewTest, SaysWhatIsMissing) {
  // First the bundle exists but lacks the template, then the bundle itself is missing. Both
  // surface as an exception from ThrowIfFailed(), not as an empty handle.
  for (const AssetName& missing : {AssetName{"canvas/plates", "Silver"}, AssetName{"canvas/nowhere", "GoldPlate"}}) {
    Task<Handle<Plate>> loading = AssetBundleLoader::LoadView<Plate>(missing, nullptr, {});
    Frames(10);
    ASSERT_TRUE(loading.IsDone());
    EXPECT_THROW(loading.Operation()->ThrowIfFailed(), std::runtime_error);
  }
}

}  // namespace
}  // namespace game
