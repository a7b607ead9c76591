// What ships inside the program and is read at once, by a path without ending: "GameBoardTemplates/Textures/question"
// is the asset "question" of the shipped bundle "resources/gameboardtemplates/textures".
#pragma once

#include "engine/bundles/asset_bundle.h"

namespace engine::Resources {

// The folder in which the shipped bundles of this platform lie; for as long as the frame loop runs.
void SetFolder(std::string folder);

// The bundle that has an asset of that path; null when none has.
AssetBundle* BundleOf(std::string_view path);

// Null when there is none.
template <class T>
std::shared_ptr<T> Load(std::string_view path) {
  AssetBundle* bundle = BundleOf(path);
  return bundle ? bundle->LoadAsset<T>(path.substr(path.rfind('/') + 1)) : nullptr;
}

}  // namespace engine::Resources
