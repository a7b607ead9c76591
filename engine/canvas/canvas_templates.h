// Templates of canvas screens, described as text (content/templates/README.md tells how).
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/description.h"
#include "engine/draw/renderers.h"
#include "engine/run/object.h"

namespace engine::CanvasTemplates {

using SpriteFinder = std::function<std::shared_ptr<const SpriteImage>(const std::string& name)>;

// What a line "component NAME WORDS" adds to its node: for the program's own kinds of components.
using ComponentMaker = std::function<void(SceneObject& node, const std::vector<std::string>& words)>;
void RegisterComponent(std::string name, ComponentMaker make);

// Makes the templates and animators of one description known, and replaces those of the same names. Broken ones raise a
// DescriptionError and change nothing.
void Register(std::string_view source, std::string_view description, const SpriteFinder& sprites = nullptr);

// Null for an unknown name.
SceneObject* Find(std::string_view name);
// The same, or a stand-in: an empty root whose container grows what code asks for. It is logged once.
SceneObject& Get(std::string_view name);

// Makes SceneTemplate known to the bundles: each template of a "templates.txt", with the sprites beside it.
void RegisterTemplateAssets();

}  // namespace engine::CanvasTemplates
