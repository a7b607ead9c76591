// Placing and playing the effects of a battle.
#pragma once

#include <functional>
#include <string>

#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"

namespace engine {
class ParticleSystem;
}

namespace game::BattleParticleUtils {

inline constexpr int PARTICLE_CYCLE_TIME = 2;
inline constexpr const char* BOARD_PARTICLE = "BOARD_PARTICLE";  // the tag of what lies on the board

// Switches it on anew. With `sync`, all loops of one cycle pulse together, whenever they began.
void PlayParticle(SceneObject& particle, bool sync, ParticleSystem* target = nullptr);
void PlayParticle(SceneObject& particle, int cycleSeconds, bool sync, ParticleSystem* target = nullptr);

// Below the parent, not turned.
void PlaceUnder(SceneObject& object, SceneObject& parent, const Vector3& position = {},
                const Vector3& scale = Vector3::One());
// At the cell's origin, tagged, on the world's layer.
void PlaceOnBoard(SceneObject& particle, SceneObject& cell);

// Loads an effect that has no pool and hands over a copy, which is destroyed after that many seconds. Where the bundle
// lacks it, nothing happens.
Routine2Ptr LoadOnce(std::string fxId, float lifeTime, std::function<void(SceneObject&)> place);
Routine2Ptr LoadOnto(std::string fxId, float lifeTime, SceneObject& cell);  // places it on the board

}  // namespace game::BattleParticleUtils
