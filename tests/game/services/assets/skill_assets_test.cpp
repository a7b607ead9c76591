/*
 * Checks how skills get their icons, colours and drawn names. The first tests ask the mapper and
 * the presentation for asset ids and colours, the enhancing test builds real skills from altered
 * definitions, and the last two follow the name renderer frame by frame. The renderer needs its
 * Initialize and a component in the scene before names are asked for.
 */
#include "game/services/assets/skill_assets.h"

#include "game/battle/skills/skill_factory.h"
#include "tests/support/skill_screen.h"

namespace game {
namespace {

using SkillAssetsTest = SkillScreenTest;

TEST_F(SkillAssetsTest, SkillsOfOneLookShareItsChanges) {
  EXPECT_EQ(SkillAssetMapper::GetSkillAssetId("DMG_S1_3", SkillAssetType::ICON), "Sword");
  // The group id is accepted in lower case although the skill ids are in capitals.
  EXPECT_EQ(SkillAssetMapper::GetSkillColorByGroupId("dmg_s1"), SkillColor::Purple_Orange);
  EXPECT_EQ(SkillAssetMapper::GetUIEffects("DMG_S1_1").size(), 2u);
  // The call returns the colour that held before. The change reaches the whole look, so DMG_S2_1
  // is blue afterwards though only DMG_S1_1 was named.
  EXPECT_EQ(SkillAssetMapper::RegisterForceSkillColor("DMG_S1_1", SkillColor::Blue), SkillColor::Purple_Orange);
  EXPECT_EQ(SkillAssetMapper::GetSkillColor("DMG_S2_1"), SkillColor::Blue);
  EXPECT_EQ(SkillAssetMapper::GetSkillAssetId("NullSkillDef", SkillAssetType::TEXT), "null");
  EXPECT_EQ(SkillPresentation::ToSkillIconAssetData(*Definition("NEW_S1_1")).AssetId, "");  // of a newer card
  EXPECT_THROW(SkillAssetMapper::GetSkillAssetId("HL_S1_1", SkillAssetType::COLOR), std::invalid_argument);
}

TEST_F(SkillAssetsTest, ADesireSkillBearsTheIconOfItsWish) {
  auto desire = std::make_shared<DesireSkillModel>();
  desire->Id = "DMG_S1_1";
  desire->DesireChild = Definition("PR_S1_1");
  desire->DesireChild->Type = SkillType::PROTECTION;
  desire->DesireChild->Method = "BySkillDamaged";
  // The name joins two parts: Sword is the icon of the desire skill's own look, and the rest comes
  // from the protection skill it wishes for.
  EXPECT_EQ(SkillPresentation::ToSkillIconAssetData(*desire).AssetId, "SwordPRSKILL");
  EXPECT_EQ(SkillPresentation::ToSkillIconAssetData(*Definition("HL_S1_1")).AssetId, "Leaf");
}

TEST_F(SkillAssetsTest, AnEnhancingSkillHasTheColourOfWhatItEnhances) {
  const struct {
    const char *condition, *param;
    SkillColor color;
  } cases[] = {
      {"HasSkillOnBoard", R"({"skill":"HL"})", SkillColor::Green},
      {"HasSkillOnBoard", R"({"skill":"heal,damage"})", SkillColor::Yellow},
      {"HasSkillOnBoard", R"({"skill":"HL","is_revenge":"true"})", SkillColor::Yellow},
      {"HasSkillOnBoard", R"({"skill":"HL","convert_skill_option":"only_convert_skill"})", SkillColor::Yellow},
      {"AlwaysSuccess", R"({"skill@AlwaysSuccess":"HL"})", SkillColor::Green},
      {"AlwaysSuccess", R"({"skill":"HL,DMG"})", SkillColor::Yellow},
  };
  for (const auto& test : cases) {
    const auto definition = Definition("BF_S1_1");
    definition->Level = 1;
    definition->Condition = test.condition;
    definition->Effect = "Heal";
    definition->Method = "ByPhysicalDamaged";
    definition->Param = definition->BuiltParam =
        JsonNode::Object({{"param", JsonNode::Parse(R"({"per":30})")}, {"var", JsonNode::Parse(test.param)}});
    EXPECT_EQ(SkillColorUtils::GetEnhanceSkillTargetColor(*SkillFactory::CreateSkill(definition)), test.color)
        << test.condition << test.param;
  }
}

TEST_F(SkillAssetsTest, EachNameIsDrawnOnceForEachSize) {
  Run(RenderSkillNameManager::Initialize());
  SceneObject::Create("Names").AddComponent<RenderSkillNameManager>();
  std::vector<std::shared_ptr<Material>> got;
  const auto ask = [&](int width) {
    EngineUtils::StartAsyncRoutine(RenderSkillNameManager::GetMaterial(
        Definition("HL_S1_1"), width, 40, [&](const std::shared_ptr<Material>& material) { got.push_back(material); }));
  };
  // Nothing is delivered within these calls. The first frame draws width 200 once and answers both
  // of its requests with the same material, and width 100 has to wait for the second frame.
  ask(200), ask(200), ask(100);
  EXPECT_TRUE(got.empty());
  loop.Frame();
  ASSERT_EQ(got.size(), 2u);
  EXPECT_EQ(got[0], got[1]);
  loop.Frame();
  ASSERT_EQ(got.size(), 3u);
  EXPECT_EQ(got[2]->MainTexture()->Width(), 100);
  ask(200);
  EXPECT_EQ(got.size(), 4u);  // at once
  // Clearing destroys the materials already handed out, so holders must not go on using them. The
  // next request for width 200 is no longer answered at once but waits for frames again.
  RenderSkillNameManager::ClearAll();
  EXPECT_TRUE(got[0]->IsDestroyed());
  ask(200);
  EXPECT_EQ(got.size(), 4u);
  loop.Frame(), loop.Frame();
  EXPECT_EQ(got.size(), 5u);
}

TEST_F(SkillAssetsTest, ASkillOfUnknownLookDoesNotHoldUpTheOthers) {
  Run(RenderSkillNameManager::Initialize());
  SceneObject::Create("Names").AddComponent<RenderSkillNameManager>();
  // This counts callbacks, not pictures: the request for the unknown look must be answered too, or
  // its caller would wait forever and block the queue.
  int drawn = 0;
  for (const char* id : {"NEW_S1_1", "HL_S1"}) {
    EngineUtils::StartAsyncRoutine(
        RenderSkillNameManager::GetMaterial(Definition(id), 200, 40, [&](const auto&) { ++drawn; }));
  }
  Frames(3);
  EXPECT_EQ(drawn, 2);
}

}  // namespace
}  // namespace game
