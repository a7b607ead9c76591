// The world in which the board stands: its lights, its backdrop and the field of blocks, as each stage dresses them.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/draw/texture.h"
#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"

namespace game {

// All objects are null before Initialize and after DestroyWorld.
namespace WorldScene {

void Initialize();  // once; out of sight until Show
bool IsInitialized();
void Show();
void Hide();
void DestroyWorld();

SceneObject* World();  // boards are built below it
SceneObject* Scene();
SceneObject* Wall();
SceneObject* AreaBlocks();
SceneObject* Lights();

}  // namespace WorldScene

namespace StageFactory {
// Loads the stage's pictures and settings and builds it; where one is missing the built-in stage stands in.
Routine2Ptr CreateStage(std::string stageAssetID, bool useEmbedResource);
}  // namespace StageFactory

namespace StageBuilder {

// Does nothing, and says so, unless all three are there.
bool Build(std::shared_ptr<Texture> cylinderTex, std::shared_ptr<Texture> cubeTex, const std::string* settingText);

// From one wave's board to the next: the field slides by, and the new board arrives where the old one stood.
// `scrollOnUpdate` is called for each step of the first half.
Routine2Ptr Scroll(SceneObject& prevBoard, SceneObject& currBoard, float time, std::function<void()> scrollOnUpdate,
                   std::function<void()> reachedHalf);

}  // namespace StageBuilder
}  // namespace game
