/*
 * Turns SWF entries into bundle names, passes these to the bundle manager to hold, load or unload,
 * and creates movie clips from bundles in memory. Creating a clip does not start a load: it goes
 * through IsLoadedSwf, which also makes the bundle known to Symbols, and yields null while the
 * bundle has not finished loading.
 */
#include "game/assets/linkage_swf.h"

#include "engine/base/text.h"
#include "engine/display/symbols.h"

namespace game::LinkageSWF {
namespace {

// Symbols knows a file by this text, so registering and creating must both use it. The folder
// plays no part: the file "Menu" gives "Resources/Menu.swf".
std::string SourceOf(const Entry& entry) {
  return "Resources/" + std::string(entry.file) + ".swf";
}

std::vector<std::string> BundleNames(const std::vector<Entry>& entries) {
  std::vector<std::string> names;
  for (const Entry& entry : entries) names.push_back(GetSwfBundleName(entry));
  return names;
}

}  // namespace

// Folder "UI" and file "Menu" give "swf/ui/menu", which is then mapped to its variant. Loading,
// unloading and lookup all take the name from here, so they address the same bundle.
std::string GetSwfBundleName(const Entry& entry) {
  return AssetBundleManager::RemapVariantName(
      ToLower("swf/" + std::string(entry.folder) + "/" + std::string(entry.file)));
}

std::string GetSwfFileName(const Entry& entry) {
  return GetSwfBundleName(entry) + ".swf";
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

// More than a query: a positive answer also registers the bundle, without which the create
// functions below would have no symbols to draw on.
bool IsLoadedSwf(const Entry& entry) {
  const std::string bundle = GetSwfBundleName(entry);
  const auto loaded = AssetBundleManager::GetLoadFinishedAssetBundle(bundle);
  if (!loaded) return false;
  Symbols::RegisterBundle(bundle, SourceOf(entry), loaded);  // nothing when it is known already
  return true;
}

std::shared_ptr<MovieClip> CreateMovieClip(const Entry& entry, std::string_view linkageName) {
  return IsLoadedSwf(entry) ? Symbols::CreateMovieClip(SourceOf(entry), linkageName) : nullptr;
}

std::shared_ptr<Scale9MovieClip> CreateScale9MovieClip(const Entry& entry, std::string_view linkageName) {
  return IsLoadedSwf(entry) ? Symbols::CreateScale9MovieClip(SourceOf(entry), linkageName) : nullptr;
}

std::shared_ptr<MovieClip> CreateRect(float alpha) {
  auto rect = CreateMovieClip(EMBED_ASSETS, "WhiteRectangle");
  if (rect) rect->alpha = alpha;
  return rect;
}

std::shared_ptr<MovieClip> CreateRect(float width, float height, const Color& color) {
  auto rect = CreateRect();
  // Null while the bundle of EMBED_ASSETS is not loaded; callers have to expect that.
  if (!rect) return nullptr;
  rect->SetWidth(width);
  rect->SetHeight(height);
  rect->colorTransform = color;
  return rect;
}

}  // namespace game::LinkageSWF
