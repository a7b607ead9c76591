/*
 * Keeps two stocks for the running battle, both in StageState: the built-in templates and
 * textures, named by an enum, and the marks of special cells, read from a bundle. The first is
 * filled at once by Initialize, and its loaders throw until that has happened. The second is
 * filled by a routine that must have ended before marks are instantiated. Each ClearAll puts back
 * an empty state, after which the stock has to be filled again.
 */
#include "game/stage/pools/resources.h"

#include <map>

#include "engine/bundles/resources.h"
#include "engine/draw/templates.h"
#include "game/base/crash_report.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace BattleEmbededResourceLoader {
namespace {

using Resource = BattleEmbededResource;

struct Cache {
  bool isInitialized = false;
  std::map<Resource, std::shared_ptr<Texture>> textures;
};

// A range test, so the order of the enum matters: a texture added outside TribeGod to void_effect
// would be looked up as a template.
bool IsTexture(Resource resource) {
  return resource >= Resource::TribeGod && resource <= Resource::void_effect;
}

std::string_view GetAssetDirectory(Resource resource) {
  if (resource == Resource::WorldScene || resource == Resource::combined) return "Stages/";
  if (resource == Resource::block_base_mesh || resource == Resource::block_corner_mesh)
    return "GameBoardTemplates/Mesh/";
  if (resource >= Resource::AreaBlock1 && resource <= Resource::AreaBlock3) return "Stages/Block/";
  if (resource == Resource::promotion_lose) return "Particles/Battle/BattleUI/";
  return IsTexture(resource) ? "GameBoardTemplates/Textures/" : "GameBoardTemplates/";
}

// NONE is refused even after Initialize, since it names nothing that could be loaded.
Cache& RequireCache(Resource resource) {
  Cache& cache = StageState<Cache>();
  if (!cache.isInitialized || resource == Resource::NONE) {
    throw std::logic_error(std::string(EnumName(resource)) +
                           "がキャッシュされてません。ResourceLoader.Initialize()を呼ぶ必要があります。");
  }
  return cache;
}

}  // namespace

void Initialize() {
  // Filled aside and moved in at the end, so a load that throws leaves the former state as it was.
  Cache cache{.isInitialized = true, .textures = {}};
  for (const EnumTable::Member& member : EnumTableOf(Resource()).Members()) {
    const auto resource = static_cast<Resource>(member.value);
    if (IsTexture(resource))
      cache.textures[resource] = Resources::Load<Texture>(GetAssetPath(resource));
    else
      Templates::Find(GetAssetPath(resource));
  }
  StageState<Cache>() = std::move(cache);
}

void ClearAll() {
  StageState<Cache>() = {};
}

SceneObject& Load(BattleEmbededResource resource) {
  RequireCache(resource);
  return Templates::Get(GetAssetPath(resource));
}

std::shared_ptr<Texture> LoadTexture(BattleEmbededResource resource) {
  // A resource that is no texture has no entry; the index operator then adds an empty one, and the
  // caller gets null.
  return RequireCache(resource).textures[resource];
}

SceneObject& Instantiate(BattleEmbededResource resource, SceneObject* parent) {
  return Load(resource).Clone(parent);
}

// The enum's name is also the file's name: AreaBlock2 gives "Stages/Block/AreaBlock2". Renaming a
// member therefore changes what is loaded.
std::string GetAssetPath(BattleEmbededResource resource) {
  return std::string(GetAssetDirectory(resource)) + std::string(EnumName(resource));
}

}  // namespace BattleEmbededResourceLoader

namespace SpecialCellLoader {
namespace {

const std::string BUNDLE = "battlegameboard/specialcells";

// A type of its own, distinct from the Cache above, so the two stocks lie in separate StageState
// entries.
struct Cache {
  std::shared_ptr<AssetAsyncOperation> bundle;
  std::map<std::string, std::shared_ptr<SceneTemplate>> templates;
};

}  // namespace

Routine2Ptr InitializeExternalResources(std::vector<std::string> assetIds) {
  // The operation is stored in the stage's state as well as waited for, so it is kept until
  // ClearAll or the next call.
  const auto hold = []() -> Steps { return StageState<Cache>().bundle = AssetBundleManager::HoldAll({BUNDLE}); };
  const auto read = [assetIds = std::move(assetIds)] {
    auto& templates = StageState<Cache>().templates;
    templates.clear();
    const auto bundle = AssetBundleManager::GetLoadFinishedAssetBundle(BUNDLE);
    // Without the bundle, or for an id that it lacks, no entry is made; Instantiate then reports
    // that id and returns null.
    for (const std::string& id : assetIds)
      if (auto loaded = bundle ? bundle->LoadAsset<SceneTemplate>(id) : nullptr) templates[id] = std::move(loaded);
  };
  return Routine2::Serial(Routine2::Lazy(hold), Routine2::Func(read));
}

SceneObject* Instantiate(const std::string& assetId) {
  if (assetId.empty()) return nullptr;
  const auto& templates = StageState<Cache>().templates;
  if (const auto found = templates.find(assetId); found != templates.end()) return &found->second->Object().Clone();
  CrashReportHelper::LogException(std::out_of_range("This mark of a special cell was not loaded: " + assetId));
  return nullptr;
}

void ClearAll() {
  StageState<Cache>() = {};
}

}  // namespace SpecialCellLoader
}  // namespace game
