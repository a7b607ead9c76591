// A vector screen that knows what skills look like: DMG_S1 and DMG_S2 share a sword, HL_S1 has a leaf.
#pragma once

#include "engine/canvas/canvas_templates.h"
#include "game/base/waiting/routine_host.h"
#include "game/definitions/skills/skill_def.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "tests/support/vector_screen.h"

namespace game {

// The constructor registers the asset types and adds both bundles before it runs Initialize, which
// reads the skill map from among them. Tests thus begin with the map loaded.
struct SkillScreenTest : VectorScreenTest {
  SkillScreenTest() {
    RegisterSkillAssets();
    RegisterSkillNameTemplate();
    engine::CanvasTemplates::RegisterTemplateAssets();
    Add("battleparticle/battleparticle", {{"name", "SkillAssetMap"}, {"file", "SkillAssetMap.json"}},
        R"({"presets":{"strike":{"SkillIcon":"Sword","StatusIcon":"S","Color":"Purple_Orange","UIEffects":["a","b"]},
                       "heal":{"SkillIcon":"Leaf","Color":"Green"}},
            "groups":{"DMG_S1":"strike","DMG_S2":"strike","DMG":"strike","HL_S1":"heal","HL":"heal"}})");
    Add("canvas/rendertexture", {{"name", "SkillNameCamera"}, {"file", "templates.txt"}, {"kind", "template"}},
        "template SkillNameCamera 200 40\n  node Name 200 40\n    text \"\" size 30 color #ffffff\n  object Name\n"
        "  component SkillColorPicker #ffffff #00ff00 #ff0000 #ff0000\n");
    Run(SkillAssetMapper::Initialize());
  }

  // Drives a routine for at most 20 frames and fails the test if it is not done by then.
  // ASSERT_TRUE leaves only this function, so the caller goes on after a failure.
  void Run(Steps steps) {
    const RoutineHandle routine = EngineUtils::StartAsyncRoutine(std::move(steps));
    for (int i = 0; i < 20 && !routine->IsDone(); ++i) loop.Frame();
    ASSERT_TRUE(routine->IsDone());
  }

  static std::shared_ptr<ISkillDef> Definition(std::string id) {
    auto definition = std::make_shared<ImmutableSkillModel>();
    definition->Id = std::move(id);
    definition->Name = "名";
    return definition;
  }

 private:
  // Writes a real bundle file into the test's folder and registers it as loaded, so that code
  // under test finds it by name. The second pair of `entry` must be the file, as the content is
  // stored under its value.
  void Add(const std::string& name, std::vector<std::pair<std::string, std::string>> entry,
           const std::string& content) {
    JsonNode asset = JsonNode::Object({});
    for (const auto& [key, value] : entry) asset.Set(key, value);
    const JsonNode index = JsonNode::Object({{"name", name}, {"assets", JsonNode::Array({asset})}});
    // Only the part after the slash names the file: "canvas/rendertexture" becomes
    // "rendertexture". A name without a slash is kept whole, since npos + 1 is 0.
    const std::string file = folder.Path() + "/" + name.substr(name.find('/') + 1);
    WriteFile(file, MakeBundle(index, {{entry[1].second, content}}));
    AssetBundleManager::AddLoadedAssetBundle(name, AssetBundle::LoadFromFile(file));
  }
};

}  // namespace game
