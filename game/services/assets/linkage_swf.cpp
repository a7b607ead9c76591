/*
 * Turns an entry into two names, one for its bundle and one under which Symbols knows its artwork.
 * The load functions just hand bundle names to AssetBundleManager and register nothing.
 * Registration happens in the first IsLoadedSwf that finds the bundle loaded, and clip making
 * calls that by itself when its first try brings nothing. So a screen has to load first and create
 * afterwards.
 */
#include "game/services/assets/linkage_swf.h"

#include "engine/base/text.h"
#include "engine/display/symbols.h"
#include "game/services/assets/asset_bundle_manager.h"

namespace game::LinkageSWF {
namespace {

std::string SourceOfEntry(const Entry& entry) {
  // The folder is not part of it, so file names must differ across folders too: DECK gives
  // "Resources/deck_1_13_0.swf".
  return "Resources/" + std::string(entry.file) + ".swf";
}

// Many parts of a screen are clips of their own: artwork that is known already costs no look at its bundle.
template <class Make>
auto Create(const Entry& entry, std::string_view linkageName, Make make) {
  const std::string source = SourceOfEntry(entry);
  auto clip = make(source, linkageName);
  // The first try also fails when the artwork is loaded but not yet registered. IsLoadedSwf makes
  // up for that, and then a second try can succeed.
  return clip || !IsLoadedSwf(entry) ? clip : make(source, linkageName);
}

std::vector<std::string> BundleNames(const std::vector<Entry>& entries) {
  std::vector<std::string> names;
  for (const Entry& entry : entries) names.push_back(GetSwfBundleName(entry));
  return names;
}

}  // namespace

std::string GetSwfBundleName(const Entry& entry) {
  // COMMON_SKILL_ICON gives "swf/common/skillicon_1_12_0" before the variant is chosen.
  return AssetBundleManager::RemapVariantName(
      ToLower("swf/" + std::string(entry.folder) + "/" + std::string(entry.file)));
}

std::shared_ptr<AssetBundleSearchAssetsOperation> HoldSwfs(const std::vector<Entry>& entries) {
  return AssetBundleManager::HoldAll(BundleNames(entries));
}

std::shared_ptr<AssetBundleSearchAssetOperation> LoadSwf(const Entry& entry) {
  return AssetBundleManager::SearchAssetAsync(GetSwfBundleName(entry), {}, false);
}

std::shared_ptr<AssetBundleSearchAssetsOperation> LoadSwfs(const std::vector<Entry>& entries) {
  return AssetBundleManager::SearchAssetsAsync(BundleNames(entries), false);
}

void UnloadSwf(const Entry& entry, bool forced, bool unloadAllLoadedObjects) {
  AssetBundleManager::UnloadAssetBundle(GetSwfBundleName(entry), forced, unloadAllLoadedObjects);
}

void UnloadSwfs(const std::vector<Entry>& entries) {
  for (const Entry& entry : entries) UnloadSwf(entry);
}

void ForceUnloadSwfs(const std::vector<Entry>& entries) {
  for (const Entry& entry : entries) UnloadSwf(entry, true);
}

bool IsLoadedSwf(const Entry& entry) {
  const std::string source = SourceOfEntry(entry);
  if (Symbols::IsRegistered(source)) return true;
  const std::string name = GetSwfBundleName(entry);
  const auto bundle = AssetBundleManager::GetLoadFinishedAssetBundle(name);
  if (!bundle) return false;
  // So the question has an effect: from here on Symbols finds the clips under this source, and the
  // next call ends at the first check.
  Symbols::RegisterBundle(name, source, bundle);
  return true;
}

std::shared_ptr<MovieClip> CreateMovieClip(const Entry& entry, std::string_view linkageName) {
  return Create(entry, linkageName, Symbols::CreateMovieClip);
}

std::shared_ptr<Scale9MovieClip> CreateScale9MovieClip(const Entry& entry, std::string_view linkageName) {
  return Create(entry, linkageName, Symbols::CreateScale9MovieClip);
}

std::shared_ptr<MovieClip> CreateRect(float alpha) {
  // The rectangle is itself a clip from EMBED_ASSETS, so both forms of CreateRect give null until
  // that bundle is loaded.
  auto rect = CreateMovieClip(EMBED_ASSETS, "WhiteRectangle");
  if (rect) rect->alpha = alpha;
  return rect;
}

std::shared_ptr<MovieClip> CreateRect(float width, float height, const Color& color) {
  auto rect = CreateRect();
  if (!rect) return nullptr;
  rect->SetWidth(width);
  rect->SetHeight(height);
  rect->colorTransform = color;
  return rect;
}

}  // namespace game::LinkageSWF
