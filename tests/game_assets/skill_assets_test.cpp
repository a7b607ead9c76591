/*
 * Checks how a skill id leads to its icon, colour and effects, and how pictures of skill names are
 * drawn and kept. The fixture writes two small bundles, registers them as loaded and then runs
 * SkillAssetMapper::Initialize, so the map must be in place before that. Lookups go from the id to
 * its group and from there to a preset that several groups may share. Names are asked for through
 * routines and arrive in a callback, some frames later or at once if the material exists.
 */
#include "game/assets/skill_assets.h"

#include "engine/canvas/canvas_templates.h"
#include "game/assets/render_skill_name_manager.h"
#include "game/base/engine_utils.h"
#include "game/definitions/skill_def.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

struct SkillAssetsTest : VectorScreenTest {
  SkillAssetsTest() {
    RegisterSkillAssets();
    RegisterSkillNameTemplate();
    engine::CanvasTemplates::RegisterTemplateAssets();
    // An id such as DMG_S1_3 belongs to the group DMG_S1, which names the preset strike and so the
    // icon Sword.
    Add("battleparticle/battleparticle", {{"name", "SkillAssetMap"}, {"file", "SkillAssetMap.json"}},
        R"({"presets":{"strike":{"SkillIcon":"Sword","StatusIcon":"S","Color":"Purple_Orange","UIEffects":["a","b"]},
                       "heal":{"SkillIcon":"Leaf","Color":"Green"}},
            "groups":{"DMG_S1":"strike","DMG_S2":"strike","DMG":"strike","HL_S1":"heal","HL":"heal"}})");
    Add("canvas/rendertexture", {{"name", "SkillNameCamera"}, {"file", "templates.txt"}, {"kind", "template"}},
        "template SkillNameCamera 200 40\n  node Name 200 40\n    text \"\" size 30 color #ffffff\n  object Name\n"
        "  component SkillColorPicker #ffffff #00ff00 #ff0000 #ff0000\n");
    Run(SkillAssetMapper::Initialize());
  }
  // The second pair of the entry must be the file, since its value names the content inside the
  // bundle. The bundle itself is written under the part of its name after the slash.
  void Add(const std::string& name, std::vector<std::pair<std::string, std::string>> entry,
           const std::string& content) {
    JsonNode asset = JsonNode::Object({});
    for (const auto& [key, value] : entry) asset.Set(key, value);
    const JsonNode index = JsonNode::Object({{"name", name}, {"assets", JsonNode::Array({asset})}});
    const std::string file = folder.Path() + "/" + name.substr(name.find('/') + 1);
    WriteFile(file, MakeBundle(index, {{entry[1].second, content}}));
    AssetBundleManager::AddLoadedAssetBundle(name, AssetBundle::LoadFromFile(file));
  }

  // The runner of asset operations has no component here.
  void Run(Steps steps) {
    SceneObject::Create("Runner").AddComponent<AssetOperationManager>();
    const auto routine = SceneObject::Create("Host").AddComponent<AssetOperationManager>().StartRoutine(steps);
    // Twenty frames are the limit, so steps that never end make the test fail and not hang.
    for (int i = 0; i < 20 && !routine->IsDone(); ++i) loop.Frame();
    ASSERT_TRUE(routine->IsDone());
  }

  static std::shared_ptr<ISkillDef> Definition(std::string id) {
    auto definition = std::make_shared<ImmutableSkillModel>();
    definition->Id = std::move(id);
    definition->Name = "名";
    return definition;
  }
};

TEST_F(SkillAssetsTest, SkillsOfOneLookShareItsChanges) {
  EXPECT_EQ(SkillAssetMapper::GetSkillAssetId("DMG_S1_3", SkillAssetType::ICON), "Sword");
  // Group ids are found in lower case too.
  EXPECT_EQ(SkillAssetMapper::GetSkillColorByGroupId("dmg_s1"), SkillColor::Purple_Orange);
  EXPECT_EQ(SkillAssetMapper::GetUIEffects("DMG_S1_1").size(), 2u);
  EXPECT_EQ(SkillAssetMapper::RegisterForceSkillColor("DMG_S1_1", SkillColor::Blue), SkillColor::Purple_Orange);
  // DMG_S1 and DMG_S2 share the preset strike, so a colour forced through one shows in the other.
  // The call above gives back the colour that was there before.
  EXPECT_EQ(SkillAssetMapper::GetSkillColor("DMG_S2_1"), SkillColor::Blue);
  // This id has no entry in the map and still gets an answer.
  EXPECT_EQ(SkillAssetMapper::GetSkillAssetId("NullSkillDef", SkillAssetType::TEXT), "null");
  // A group missing from the map is an error, and so is asking for a colour as an asset id.
  EXPECT_THROW(SkillAssetMapper::GetSkillColor("NEW_S1_1"), std::out_of_range);
  EXPECT_THROW(SkillAssetMapper::GetSkillAssetId("HL_S1_1", SkillAssetType::COLOR), std::invalid_argument);
}

TEST_F(SkillAssetsTest, ADesireSkillBearsTheIconOfItsWish) {
  auto desire = std::make_shared<DesireSkillModel>();
  desire->Id = "DMG_S1_1";
  desire->DesireChild = Definition("PR_S1_1");
  desire->DesireChild->Type = SkillType::PROTECTION;
  desire->DesireChild->Method = "BySkillDamaged";
  // Sword comes from the skill's own group. The wish's group PR_S1 is not in the map, so the
  // ending has to come from its other fields, such as the type and method set here.
  EXPECT_EQ(SkillPresentation::ToSkillIconAssetData(*desire).AssetId, "SwordPRSKILL");
  EXPECT_EQ(SkillPresentation::ToSkillIconAssetData(*Definition("HL_S1_1")).AssetId, "Leaf");
}

TEST_F(SkillAssetsTest, EachNameIsDrawnOnceForEachSize) {
  Run(RenderSkillNameManager::Initialize());
  SceneObject::Create("Names").AddComponent<RenderSkillNameManager>();
  std::vector<std::shared_ptr<Material>> got;
  const auto ask = [&](int width) {
    EngineUtils::StartAsyncRoutine(RenderSkillNameManager::GetMaterial(
        Definition("HL_S1_1"), width, 40, [&](const std::shared_ptr<Material>& material) { got.push_back(material); }));
  };
  // The two requests for 200 are served together in the first frame and share one material; the
  // width of 100 has to wait for the second.
  ask(200), ask(200), ask(100);
  EXPECT_TRUE(got.empty());
  loop.Frame();
  ASSERT_EQ(got.size(), 2u);
  EXPECT_EQ(got[0], got[1]);
  loop.Frame();
  ASSERT_EQ(got.size(), 3u);
  EXPECT_EQ(got[2]->MainTexture()->Width(), 100);
  ask(200);
  // The material for this size exists, so the callback runs within the call.
  EXPECT_EQ(got.size(), 4u);  // at once
  RenderSkillNameManager::ClearAll();
  // ClearAll destroys the materials even though got still holds them, so users must ask again, and
  // the next request waits for a new drawing.
  EXPECT_TRUE(got[0]->IsDestroyed());
  ask(200);
  EXPECT_EQ(got.size(), 4u);
  loop.Frame(), loop.Frame();
  EXPECT_EQ(got.size(), 5u);
}

}  // namespace
}  // namespace game
