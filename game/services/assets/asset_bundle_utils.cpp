/*
 * Turns ids and folders into bundle names, asks AssetBundleManager to load or release those
 * bundles, and makes scene objects out of loaded templates. The name filters work on the lists of
 * the manifests and load nothing. Loads go through a few typed wrappers, and a view is a clone of
 * the template that such a load delivers after a wait. Where a load is made with KEPT, the use of
 * the bundle outlasts it and has to be ended by a later unloading call for the same bundle.
 */
#include "game/services/assets/asset_bundle_utils.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/draw/renderers.h"
#include "game/base/scene_objects.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/services/assets/render_skill_name_manager.h"

namespace game {
namespace {

// The table of card types as an asset: [{"iconSprite":"normal","name_jp":"通常","isReinforce":false}]
class CardTypeInfoLoad : public CardTypeInfoList::Load {
 public:
  explicit CardTypeInfoLoad(AssetBundleUtils::Load load) : load_(std::move(load)) {}
  // Also true after a failed load. GetAsset then gives nullopt, which keeps a failure apart from a
  // table without rows.
  bool IsDone() override { return !load_->keepWaiting(); }
  std::optional<std::vector<CardTypeInfo>> GetAsset() override {
    const auto table = load_->GetAsset<JsonNode>();
    if (!table) return std::nullopt;
    std::vector<CardTypeInfo> list;
    for (const JsonNode& type : table->Items()) {
      // The flag is compared as text: only the value true sets it, anything else gives false.
      list.push_back({std::string(type["iconSprite"].Value()), std::string(type["name_jp"].Value()),
                      type["isReinforce"].Value() == "true"});
    }
    return list;
  }

 private:
  AssetBundleUtils::Load load_;
};

// The directory must bring its own slash, as nothing is put between the parts: "stamp/" with "a",
// "" and "b" gives stamp/a and stamp/b. Empty ids are skipped, since they would name the bare
// folder.
std::vector<std::string> BundlesOf(std::string_view directory, const std::vector<std::string>& names) {
  std::vector<std::string> bundles;
  for (const std::string& name : names) {
    if (!name.empty()) bundles.push_back(std::string(directory) + name);
  }
  return bundles;
}

// Two bundles for each directory: "home" gives canvas/home_src and canvas/home. Loading and
// unloading both use this list, so that the uses taken and ended match.
std::vector<std::string> CanvasBundles(const std::vector<std::string>& directories) {
  std::vector<std::string> bundles;
  for (const std::string& directory : directories) {
    bundles.push_back("canvas/" + directory + "_src");
    bundles.push_back("canvas/" + directory);
  }
  return bundles;
}

}  // namespace

// --- What there is

bool AssetBundleUtils::IsMatchingName(std::string_view name, std::optional<std::string_view> variantRequirement,
                                      Names directoryRequirements) {
  // Where the next folder must begin. For swf/battle/x.hd and the folders swf, battle it goes from
  // 0 to 4 to 11. The added 1 steps over the slash and can lead past the end of a short name; the
  // size check comes first because substr would throw there.
  size_t position = 0;
  for (const std::string& directory : directoryRequirements) {
    if (position > name.size() || !name.substr(position).starts_with(directory)) return false;
    position += directory.size() + 1;
  }
  // A name without a dot has no variant and suits any requirement. Otherwise the required text
  // must start right after the last dot: with "hd", tips/a.hd passes (dot at 6, match at 7) and
  // tips/a.sd does not.
  const size_t dot = name.rfind('.');
  return !variantRequirement || dot == std::string_view::npos || name.rfind(*variantRequirement) == dot + 1;
}

// A name is taken once if it fits at least one of the lists. No lists at all give no names, while
// an empty list among them lets through any folder.
std::vector<std::string> AssetBundleUtils::GetFilteredAssetBundleNames(
    bool removeDirectory, std::optional<std::string_view> variantRequirement,
    const std::vector<std::vector<std::string>>& directoryRequirementsList) {
  std::vector<std::string> names;
  for (std::string& name : AssetBundleManager::GetAllAssetBundleNames()) {
    const auto matches = [&](Names directories) { return IsMatchingName(name, variantRequirement, directories); };
    if (!std::ranges::any_of(directoryRequirementsList, matches)) continue;
    // Turns swf/battle/x.hd into x.hd. Without a slash rfind gives npos, which plus 1 wraps to 0,
    // so nothing is erased.
    if (removeDirectory) name.erase(0, name.rfind('/') + 1);
    names.push_back(std::move(name));
  }
  return names;
}

// No variant is required, so a bundle that is listed in several variants appears once for each,
// with its ending.
std::vector<std::string> AssetBundleUtils::NamesBelow(Names directories) {
  return GetFilteredAssetBundleNames(true, std::nullopt, {directories});
}

// Shipped names come first. A bank that is both shipped and listed by a manifest appears twice.
std::vector<std::string> AssetBundleUtils::GetAudioBankAssetNames() {
  std::vector<std::string> banks;
  for (const auto& names :
       {AssetBundleManager::GetShippedAssetBundleNames(), AssetBundleManager::GetAllAssetBundleNames()}) {
    std::ranges::copy_if(names, std::back_inserter(banks), [](const auto& name) { return Contains(name, "/bank/"); });
  }
  return banks;
}

// Asks for the version, not for the cached state: a stamp that a manifest lists counts even before
// it has been downloaded.
bool AssetBundleUtils::StampVersionExists(Name stampId) {
  return !stampId.empty() && AssetBundleManager::IsVersionCached("stamp/" + stampId).version;
}

// The variant has to be chosen before the cache is asked, because the variants of a picture are
// bundles of their own.
bool AssetBundleUtils::IsCharaCached(Name charaId, Name typeName) {
  const std::string bundle = AssetBundleManager::RemapVariantName(ToLower(Chara(charaId, typeName)));
  return AssetBundleManager::IsVersionCached(bundle).isCached;
}

// The sum of one block is the start value for the next, so the file never has to be in memory as a
// whole. The caller's buffer is what the blocks are read into.
uint32_t AssetBundleUtils::CRC32(const std::string& path, std::span<char> buffer) {
  uint32_t sum = 0;
  ReadBlocks(path, buffer, [&](std::string_view block) { sum = Crc32(block, sum); });
  return sum;
}

// --- Kinds that take more than a line

AssetBundleUtils::SearchAll AssetBundleUtils::PreloadCharas(Name typeName, bool autoUnload, Names charaIds) {
  return AssetBundleManager::SearchAssetsAsync(BundlesOf("chara/" + typeName + "/", charaIds), autoUnload);
}

void AssetBundleUtils::UnloadCharas(Name typeName, bool forced, bool unloadAllLoadedObjects, Names charaIds) {
  for (const std::string& bundle : BundlesOf("chara/" + typeName + "/", charaIds)) {
    AssetBundleManager::UnloadAssetBundle(bundle, forced, unloadAllLoadedObjects);
  }
}

void AssetBundleUtils::UnloadAllCharaMaterials() {
  MaterialManager::UnloadAllMaterials("chara/");
  RenderSkillNameManager::ClearAll();
}

// The list asks for its data through this function and stays unaware of bundles; CardTypeInfoLoad
// translates the JSON when it arrives.
Steps AssetBundleUtils::LoadCardTypeInfoList() {
  return CardTypeInfoList::LoadInstance([](std::string_view bundle, std::string_view asset) {
    return std::make_shared<CardTypeInfoLoad>(One<JsonNode>(std::string(bundle), std::string(asset), AUTO));
  });
}

// The asset name stays empty because a load of all assets does not look at it.
AssetBundleUtils::Load AssetBundleUtils::LoadAllEvItems() {
  return AssetBundleManager::LoadAssetAsync<Texture>(EV_ITEM, {}, LoadAssetType::AllAssets, KEPT);
}

std::string AssetBundleUtils::SkillFilter(Name skillId) {
  return "skillfilter/" + ToLower(skillId);
}

// Ids without a known version are dropped first, so that no load is started for them.
AssetBundleUtils::SearchAll AssetBundleUtils::PreloadStamps(Names stampIds) {
  std::vector<std::string> known = stampIds;
  std::erase_if(known, [](const std::string& id) { return !StampVersionExists(id); });
  return AssetBundleManager::SearchAssetsAsync(BundlesOf("stamp/", known), KEPT);
}

void AssetBundleUtils::UnloadStamps(Names stampIds) {
  for (const std::string& id : stampIds) {
    // An empty id would name the bare folder. PreloadStamps takes no use for one either.
    if (id.empty()) continue;
    UnloadStampThumbnailMaterial(id, true);
    EndUse("stamp/" + id, true);
  }
}

AssetBundleUtils::SearchAll AssetBundleUtils::LoadCanvasBundles(Names directories) {
  return AssetBundleManager::SearchAssetsAsync(CanvasBundles(directories), KEPT);
}

void AssetBundleUtils::UnloadCanvasBundles(Names directories) {
  for (const std::string& bundle : CanvasBundles(directories)) EndUse(bundle, false);
}

void AssetBundleUtils::UnloadCardDetailBackground() {
  EndUse("canvas/card_detail_bg", true);
  // Goes through the table of the enum, so a tribe added there is covered without a change here.
  for (const EnumTable::Member& tribe : EnumTableOf(Tribe{}).Members()) {
    const AssetName background = AssetNameTable::CardDetailBackground(static_cast<Tribe>(tribe.value));
    EndShared(background.Bundle, background.Asset, true);
  }
}

// --- Loading

AssetBundleUtils::Load AssetBundleUtils::Picture(Name bundle, Name asset, bool autoUnload) {
  return One<Texture>(bundle, asset, autoUnload);
}
// Sprites and texts are loaded with AUTO; for pictures, templates and searches the caller chooses,
// and with it whether a use remains to be ended.
AssetBundleUtils::Load AssetBundleUtils::Sprite(Name bundle, Name asset) {
  return One<SpriteImage>(bundle, asset, AUTO);
}
AssetBundleUtils::Load AssetBundleUtils::Text(Name bundle, Name asset) {
  return One<std::string>(bundle, asset, AUTO);
}
AssetBundleUtils::Load AssetBundleUtils::Template(Name bundle, Name asset, bool autoUnload) {
  return One<SceneTemplate>(bundle, asset, autoUnload);
}
AssetBundleUtils::Search AssetBundleUtils::Find(Name bundle, Name asset, bool autoUnload) {
  return AssetBundleManager::SearchAssetAsync(bundle, asset, autoUnload);
}
// Goes by the material's key, made from bundle and asset together, and not by the bundle alone.
void AssetBundleUtils::EndShared(Name bundle, Name asset, bool forced) {
  MaterialManager::UnloadMaterial(AssetName{bundle, asset}.Material(), forced);
}

// --- Views out of templates

Task<std::shared_ptr<SceneTemplate>> AssetBundleUtils::Canvas(std::string directory, std::string assetName) {
  // The use of the bundle stays open after the return. A failed load is thrown, but a template
  // that is merely absent comes back as null.
  const Load load = Template("canvas/" + directory, assetName, KEPT);
  co_await load;
  if (load->HasError()) throw std::runtime_error(load->error());
  co_return load->GetAsset<SceneTemplate>();
}

Steps AssetBundleUtils::CreateView(std::function<Load()> request, std::function<void(SceneObject&)> created,
                                   ObjectRef parent, bool hasParent) {
  const Load load = request();
  co_yield load;
  const auto view = load->HasError() ? nullptr : load->GetAsset<SceneTemplate>();
  // A parent that has gone during the wait leaves a null reference, just like no parent at all;
  // hasParent tells them apart. In the first case nothing is created, in the second the copy has
  // no parent. A failed load also ends without a call to created.
  if (view && (parent || !hasParent)) created(view->Object().Clone(parent.Get()));
}

Task<ObjectRef> AssetBundleUtils::CreateViewAsync(AssetName name, ObjectRef parent, CancellationToken token) {
  // Must be noted before the wait, as the reference can become null during it.
  const bool hasParent = parent != nullptr;
  const Load load = Template(name.Bundle, name.Asset, KEPT);
  try {
    co_await WithToken(load, token);
  } catch (const Cancelled&) {
    co_return nullptr;
  }
  // Comes before the error check: once the parent has gone the view is of no use, so even a failed
  // load gives null and is not thrown.
  if (hasParent && !parent) co_return nullptr;
  if (load->HasError()) throw std::runtime_error(load->error());
  const auto view = load->GetAsset<SceneTemplate>();
  if (!view) throw std::runtime_error("「" + name.Asset + "」という名前のテンプレートが見つかりませんでした。");
  SceneObject& object = view->Object().Clone(parent.Get());
  // The whole view is meant to share its parent's layer; without a parent the layer is left alone.
  if (parent) EngineUtils::SetLayer(object, parent->layer);
  co_return &object;
}

}  // namespace game
