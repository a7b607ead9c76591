/*
 * Checks how a JSON document of settings, registered together with a moment in time, turns into
 * asset lists, decorations that last for a while and tap sounds drawn by weight. Register puts a
 * document into the shared StaticData instance and hands that instance back, so what a test reads
 * depends on the registration before it. The tap sounds are built straight from a node, with a
 * random source that the test controls.
 */
#include "game/services/data/static_data.h"

#include <gtest/gtest.h>

#include "engine/device/platform.h"
#include "engine/run/frame_loop.h"
#include "game/base/time/date_time_utils.h"
#include "tests/temporary_directory.h"

namespace game {
namespace {

// Dates without a zone are read at +09:00 too, else "past" would still run at this moment, which
// is 03:00 UTC.
const double NOON_OF_MAY_DAY = DateTimeUtils::ToUtcUnixTimeFromString("2024/05/01 12:00", "+09:00");

class StaticDataTest : public ::testing::Test {
 protected:
  static const StaticData& Register(std::string_view json) {
    StaticData::RegisterStaticData(JsonNode::Parse(json), NOON_OF_MAY_DAY);
    return StaticData::Instance();
  }
  TemporaryDirectory folder_;
  FrameLoop loop_;
  Platform platform_{{.folder = folder_.Path()}};
};

TEST_F(StaticDataTest, ContentServersAreListedInTheirOrder) {
  const AssetSetting& asset = Register(R"({"asset_bundle_ver": "12", "preload_card_assets": ["a1", "b2"],
      "asset_bundle_paths_2022": [{"path": "https://a/"}, {"path": "https://b/", "suffix": "-2022"}]})")
                                  .Asset;
  EXPECT_EQ(asset.AssetBundleVersion, "12");
  EXPECT_EQ(asset.PreloadCardAssets, (std::vector<std::string>{"a1", "b2"}));
  ASSERT_EQ(asset.AssetBundlePaths().size(), 2u);
  EXPECT_EQ(asset.AssetBundlePaths()[0].Suffix, "");
  EXPECT_EQ(asset.AssetBundlePaths()[1].Path, "https://b/");

  EXPECT_TRUE(Register("{}").Asset.AssetBundlePaths().empty()) << "a new document replaces the old one";
}

TEST_F(StaticDataTest, EventsDecorateTheGameForATime) {
  const StaticData& data = Register(R"({
      "home_bgm": [{"from": "2024/04/01", "to": "2024/05/01 12:00", "bgm": "past"},
                   {"from": "soon", "to": "2024/06/01", "bgm": "broken"},
                   {"from": "2024/05/01 12:00", "to": "2024/06/01", "bgm": "spring"}],
      "home_bg": [{"from": "2024/05/01", "to": "2024/06/01", "texture": "meadow", "texture_logo": ""}],
      "title_calls": [{"begin": "2024/05/01", "end": "2024/06/01", "event_name": "call"}],
      "special_banks": [{"begin": "2024/05/01", "end": "2024/06/01", "bank_key": "SPRING"},
                        {"begin": "2024/05/01", "end": "2024/05/01", "bank_key": "OVER"},
                        {"bank_key": "ALWAYS"}]})");
  // "past" ends at this very moment and "spring" begins at it, so a start counts and an end does
  // not. The unreadable start of "broken" costs just that entry.
  EXPECT_EQ(data.HomeSetting.GetEventHomeBGM(NOON_OF_MAY_DAY), "spring");
  EXPECT_EQ(data.HomeSetting.GetEventHomeBGTexture(NOON_OF_MAY_DAY), "meadow");
  EXPECT_EQ(data.HomeSetting.GetHomeLogoTexture(NOON_OF_MAY_DAY), "default_logo");
  EXPECT_EQ(data.TitleCall.Name(NOON_OF_MAY_DAY), "call");
  // Banks are picked at registration. OVER has an empty span, and ALWAYS, having no dates, is left
  // out.
  EXPECT_EQ(data.SpecialBanks, std::vector<std::string>{"SPRING"});

  // Sixty days in milliseconds lead to June 30, past all the ends above.
  const double summer = NOON_OF_MAY_DAY + 60 * 86400e3;
  EXPECT_EQ(data.HomeSetting.GetEventHomeBGM(summer), std::nullopt);
  EXPECT_EQ(data.TitleCall.Name(summer), std::nullopt);
}

TEST(TapSE, IsDrawnByWeight) {
  const JsonNode node = JsonNode::Parse(
      R"({"from": "2024/05/01", "to": "2024/06/01", "per": {"never": "0", "cat": "1", "default": "2", "dog": "1"}})");
  // The settings are built anew for each draw, so a later change of the node is seen. The weights
  // add up to 4: 0.2 becomes 0.8 and falls to "cat", 0.5 becomes 2 and falls to "default", 0.9
  // becomes 3.6 and falls to "dog".
  const auto draw = [&](double random, double now = NOON_OF_MAY_DAY) {
    return TapSESettings(node, [random] { return random; }).DrawSE(now);
  };
  EXPECT_EQ(draw(0), "never");
  EXPECT_EQ(draw(0.2), "cat");
  EXPECT_EQ(draw(0.5), "sfx_sys002");
  EXPECT_EQ(draw(0.9), "dog");
  EXPECT_EQ(draw(0.2, 0), "sfx_sys002") << "outside the event";

  // The copied node still refers to the same data. One unreadable weight spoils the whole table,
  // else 0 would draw "never" again.
  JsonNode(node["per"]).Set("cat", "often");
  EXPECT_EQ(draw(0), "sfx_sys002") << "a broken table";
}

}  // namespace
}  // namespace game
