// Scene objects to copy, found by a path such as "GameBoardTemplates/Star". Each comes from a builder that the program
// registers, or from the program's resources (content/templates/resources); where neither has it, a stand-in shows its
// name, runs a particle clock and is logged once.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/run/object.h"

namespace engine::Templates {

// The builder gets the template's root, which bears the path's last name, and adds components and children to it.
void Register(std::string path, std::function<void(SceneObject&)> build);

// Made at the first call; null where there is none.
SceneObject* Find(std::string_view path);
// The same, or a stand-in.
SceneObject& Get(std::string_view path);

// A child with a coloured plate and its name on it, for builders whose art is still missing.
SceneObject& AddPlate(SceneObject& parent, std::string_view name, float width = 1, float height = 1);

}  // namespace engine::Templates
