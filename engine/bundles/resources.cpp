#include "engine/bundles/resources.h"

#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/run/loop_state.h"

namespace engine::Resources {
namespace {

struct Store {
  std::string folder;
  std::map<std::string, std::shared_ptr<AssetBundle>> bundles;  // null: there is no such file
};

}  // namespace

void SetFolder(std::string folder) {
  LoopState<Store>() = {std::move(folder), {}};
}

AssetBundle* BundleOf(std::string_view path) {
  Store& store = LoopState<Store>();
  const size_t slash = path.rfind('/');
  if (store.folder.empty() || slash == std::string_view::npos) return nullptr;
  const std::string file = store.folder + "/resources/" + ToLower(path.substr(0, slash));
  const auto [place, isNew] = store.bundles.try_emplace(file);
  // A bundle cannot bear the name of a folder of others: it is the one named "_" in that folder.
  for (const std::string& candidate : {file, file + "/_"})
    if (isNew && !DirectoryExists(candidate) && FileExists(candidate))
      place->second = AssetBundle::LoadFromFile(candidate);
  AssetBundle* bundle = place->second.get();
  return bundle && bundle->Contains(path.substr(slash + 1)) ? bundle : nullptr;
}

}  // namespace engine::Resources
