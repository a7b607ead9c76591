// The particles of growing and of new cards. Each call makes a new object, which the caller destroys.
//
// They lie around the world's origin and are made for a camera ten units before it. Layers are those of cameras.
#pragma once

#include <string_view>

#include "engine/run/object.h"
#include "game/definitions/app/common_definition.h"
#include "game/models/growth/growth_results.h"

namespace game::ParticleFactory {

SceneObject* CreateParticleByName(std::string_view name, int layer, SceneObject* container = nullptr);  // null for ""
SceneObject* CreateParticleByName(std::string_view name, int layer, const Vector3& position,
                                  SceneObject* container = nullptr);

SceneObject& CreateCardRarity(RarityType rarity, int frontLayer, int backLayer);

SceneObject& CreatePowerUpBeforeBack(int layer);
SceneObject* CreatePowerUpMaterialParticle(Tribe tribe, const Vector3& position, int layer);  // of the three tribes
SceneObject& CreatePowerUpLevelUp(PowerUpDegree degree, int frontLayer, int backLayer);       // empty for a failure

SceneObject& CreateEvolutionBefore(int layer);
SceneObject& CreateEvolutionItem(EvolutionItemType type, const Vector3& position, int layer);
SceneObject& CreateEvolutionResult(int frontLayer, int backLayer);  // a back layer of 0: nothing there

SceneObject& CreateTribeTest(int layer);
SceneObject& CreateClassUp(int layer);
SceneObject& CreateSparksParticle(int layer);
SceneObject& CreateGachaBingoParticle(int layer);

// For canvases.
SceneObject& CreateMashGachaParticle(SceneObject& parent);
SceneObject& CreateProfileCardBoxOpenResultParticle(int rarity, SceneObject& parent);
void CreateProfileCardBoxOpenGradeUpResultParticle(SceneObject& backParent, SceneObject& frontParent);

}  // namespace game::ParticleFactory
