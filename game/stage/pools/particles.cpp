/*
 * Starts battle effects and puts them in their place. An effect is switched off, given its timing
 * and switched on again; placing hangs it below a parent or a board cell. An effect without a pool
 * is loaded from its bundle, copied, given a time to live and only then handed to the code that
 * places it.
 */
#include "game/stage/pools/particles.h"

#include "engine/draw/renderers.h"
#include "game/base/scene_objects.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/sequence/effect_components.h"
#include "game/stage/sequence/stage_scene.h"

namespace game::BattleParticleUtils {

void PlayParticle(SceneObject& particle, bool sync, ParticleSystem* target) {
  PlayParticle(particle, PARTICLE_CYCLE_TIME, sync, target);
}

void PlayParticle(SceneObject& particle, int cycleSeconds, bool sync, ParticleSystem* target) {
  // Off while the synchronizer is set up and on again last, so an effect that was already running
  // starts anew with the new cycle, not halfway through the old one.
  particle.SetActive(false);
  auto& synchronizer = particle.GetOrAddComponent<ParticleSynchronizer>();
  synchronizer.Cycletime = cycleSeconds;
  synchronizer.UseGlobalTimeline = sync;
  synchronizer.TargetParticle = target;
  synchronizer.Resync();
  particle.SetActive(true);
}

void PlaceUnder(SceneObject& object, SceneObject& parent, const Vector3& position, const Vector3& scale) {
  object.SetParent(&parent, false);
  object.transform.SetLocalPosition(position);
  object.transform.SetLocalRotation({});
  object.transform.SetLocalScale(scale);
}

void PlaceOnBoard(SceneObject& particle, SceneObject& cell) {
  PlaceUnder(particle, cell);
  particle.tag = BOARD_PARTICLE;
  EngineUtils::SetLayer(particle, StageLayer::WORLD);
}

Routine2Ptr LoadOnce(std::string fxId, float lifeTime, std::function<void(SceneObject&)> place) {
  return Routine2::Lazy([=] {
    const auto load = AssetBundleUtils::LoadBattleParticle(fxId, true);
    return Routine2::Serial(load, Routine2::Func([=] {
                              const auto original = load->GetAsset<SceneTemplate>();
                              if (!original) return;
                              SceneObject& copy = original->Object().Clone();
                              // The end is set before placing, so `place` may still destroy the
                              // copy earlier, as LoadOnto does when its cell is gone.
                              copy.Destroy(lifeTime);
                              place(copy);
                            }));
  });
}

Routine2Ptr LoadOnto(std::string fxId, float lifeTime, SceneObject& cell) {
  // The load can outlast the cell, hence a reference that can be tested instead of a plain one.
  return LoadOnce(std::move(fxId), lifeTime, [cell = ObjectRef(&cell)](SceneObject& effect) {
    cell ? PlaceOnBoard(effect, *cell) : effect.Destroy();
  });
}

}  // namespace game::BattleParticleUtils
