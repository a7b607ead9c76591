/*
 * Runs the bundle preloader against a local content server and checks which bundles reach the
 * cache, which stay loaded and what the two callbacks hear. The fixture writes the source bundles,
 * connects, starts the audio and then registers the cards, possessions and static data from which
 * the preloader draws its list. A test starts a preload and drives it with Run or with single
 * frames. The callbacks append to two vectors that are not emptied between the preloads of one
 * test.
 */
#include "game/definitions/cards/card_type_info.h"
#include "game/definitions/cards/master_registries.h"
#include "game/services/assets/asset_bundle_preloader.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "tests/game/services/assets/bundle_fixture.h"
#include "tools/folders.h"

namespace game {
namespace {

struct PreloadTest : ContentServerTest {
  PreloadTest() {
    RegisterAudioAssets();
    RegisterAudioBankAssets();
    SceneObject::Create("Sounds").AddComponent<AudioManager>();
    for (const char* bank : {"global", "embed_global", "festival"}) {
      WriteFile(folder / ("source/audio/bank/" + std::string(bank) + "/bank.txt"), "event ring SE\n  bell A4 0.3\n");
    }
    WriteFile(folder / "source/audioengine/mixer/mixer.json",
              ReadFile(SourcePath("content/sounds/audioengine/mixer/mixer.json")));
    WriteFile(folder / "source/cardtype/cardtype/CardTypeInfoList.json", R"([{"iconSprite":"plain"}])");
    // The list mixes wanted and unwanted bundles: alert comes in two texture variants, and
    // alert.atc8, swf/other/b and chara/piece/foreign must stay behind.
    for (const char* bundle : {"canvas/dialog", "canvas/alert.dxt5", "canvas/alert.atc8", "swf/main/deck",
                               "swf/other/b", "chara/piece/owned", "chara/piece/named", "chara/piece/foreign"}) {
      Write(bundle, bundle);
    }
    Connect();
    Run(AudioManager::Initialize());

    CardDTO card;
    card.Id = "c01";
    card.AssetId = "owned";
    const auto masters = std::make_shared<MasterRegistries>();
    masters->Cards.UpdateMaster({card});
    container.BindInstance<MasterRegistries>(masters);
    // Possession holds c01 twice and a card x that the master lacks, so the preloader has to cope
    // with duplicates and unknown cards. Through the master, c01 leads to the bundle
    // chara/piece/owned.
    UserManager::Instance().CardBoxPossession = CardBoxPossession(CardBoxSummary(JsonNode::Parse(
        R"({"card":[{"card_id":"c01","card_uqid":"1"},{"card_id":"c01","card_uqid":"2"},{"card_id":"x","card_uqid":"3"}]})")));
    StaticData::RegisterStaticData(JsonNode::Parse(R"({"preload_card_assets":["named","unknown"],
            "special_banks":[{"bank_key":"festival","begin":"2020-01-01 00:00:00","end":"2099-01-01 00:00:00"}]})"),
                                   1.7e12);
  }
  // The list is reached through a static Instance(), so entries loaded by a test would outlive the
  // fixture. An empty list takes their place.
  ~PreloadTest() override { CardTypeInfoList::CreateInstance({}); }

  Steps Preload(bool isOpening = false) {
    return AssetBundlePreloader::Preload(
        isOpening, container, [this](float progress) { progresses.push_back(progress); },
        [this](const std::string& text, CacheErrorType) { errors.push_back(text); });
  }
  static bool IsCached(std::string_view bundle) { return AssetBundleManager::IsVersionCached(bundle).isCached; }

  Container container;
  std::vector<float> progresses;
  std::vector<std::string> errors;
};

TEST_F(PreloadTest, BringsWhatLaterScreensNeed) {
  Task<> run = Preload();
  EXPECT_TRUE(AssetBundlePreloader::preloading());
  // While one preload is under way, a second call gives null instead of starting another.
  EXPECT_EQ(Preload(), nullptr);
  Run(std::move(run));
  EXPECT_FALSE(AssetBundlePreloader::preloading());
  for (const char* wanted : {"canvas/dialog", "canvas/alert.dxt5", "swf/main/deck", "chara/piece/owned",
                             "chara/piece/named", "audio/bank/global", "audio/bank/festival", "cardtype/cardtype"}) {
    EXPECT_TRUE(IsCached(wanted)) << wanted;
    // Only audio bundles are kept loaded, the rest are merely cached: audio/bank/global must be
    // loaded, swf/main/deck must not.
    EXPECT_EQ(IsLoaded(wanted), std::string(wanted).starts_with("audio/")) << wanted;
  }
  for (const char* other : {"canvas/alert.atc8", "swf/other/b", "chara/piece/foreign"}) {
    EXPECT_FALSE(IsCached(other)) << other;
  }
  EXPECT_TRUE(AudioManager::GetAudioClipBundler("festival"));
  EXPECT_EQ(CardTypeInfoList::Instance().Length(), 1);
  ASSERT_FALSE(progresses.empty());
  EXPECT_EQ(progresses.back(), 1);
  // Taking off the final 1 lets the loop check that full progress was not told early. It also
  // makes the later check of back() count, since that 1 can then only come from the second
  // preload.
  progresses.pop_back();
  for (float progress : progresses) EXPECT_LE(progress, 0.99f);

  server = nullptr;  // nothing is missing any more
  Run(Preload());
  EXPECT_EQ(progresses.back(), 1);
  EXPECT_TRUE(errors.empty());
}

TEST_F(PreloadTest, CanBeTriedAgainAfterAFailureOrAStop) {
  server = nullptr;
  Run(Preload());
  ASSERT_EQ(errors.size(), 1u);
  EXPECT_NE(errors[0].find("WebRequest Error"), std::string::npos) << errors[0];

  Task<> stopped = Preload();
  loop.Frame();
  // Assigning an empty task drops the preload after its first frame. The flag must fall with it,
  // or the next Preload() would return null.
  stopped = {};
  EXPECT_FALSE(AssetBundlePreloader::preloading());
  Connect();
  Run(Preload());
  EXPECT_EQ(progresses.back(), 1);
}

TEST_F(PreloadTest, NeedsEveryBundleOfTheOpening) {
  // The opening asks for more than a normal preload, which succeeds with the same server content.
  Run(Preload(true));
  ASSERT_EQ(errors.size(), 1u);  // the artwork of the first battle is not on this server
  EXPECT_NE(errors[0].find("swf/"), std::string::npos) << errors[0];
}

}  // namespace
}  // namespace game
