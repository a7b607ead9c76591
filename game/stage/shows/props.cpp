/*
 * Gives effect presentations their way to the HUDs and the board's cells, and lends them pooled
 * particles for a set time. A lookup without a result gives null or an empty routine, which can
 * stand in a sequence as it is, while a missing HUD throws. Pooled effects are placed and put on
 * the bright layer before they play.
 */
#include "game/stage/shows/props.h"

#include <stdexcept>

#include "engine/draw/window.h"
#include "game/base/scene_objects.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"

namespace game {

IBattleUI& Props::Hud(bool isPlayers) {
  IBattleUI* hud = UIView::GetUI(isPlayers);
  if (!hud) throw std::logic_error("The battle has no HUD.");
  return *hud;
}

// Without a child named Body the whole HUD is the parent, so callers get a valid object either
// way.
SceneObject& Props::HudBody(bool isPlayers) {
  SceneObject& hud = Hud(isPlayers).Object();
  SceneObject* body = hud.Find("Body");
  return body ? *body : hud;
}

Vector2 Props::ScreenSize() {
  return {static_cast<float>(GameScreen().Width()), static_cast<float>(GameScreen().Height())};
}

Routine2Ptr Props::Sound(std::string_view event, bool plays) {
  return plays ? PlaySound(event) : Routine2::Empty();
}

GameBoardCellView* Props::Cell(std::optional<Location> location) {
  return location ? GameBoardView::CellAt(*location) : nullptr;
}

int Props::IceCountOf(const GameBoardCellView& cell) {
  return cell.Count() && cell.Count()->IsIce() ? cell.Count()->IceCount() : 0;
}

void Props::RefreshIce(GameBoardCellView& cell, Region playersRegion) {
  if (IceCountOf(cell) > 0) BoardEffects::Instance().SetIceParticle(cell, playersRegion);
}

// Both checks happen when the routine is built: a hole in the board or a null skill gives an empty
// one.
Routine2Ptr Props::ShowMark(std::string fxId, std::optional<Location> location, const SkillPtr& skill) {
  GameBoardCellView* cell = Cell(location);
  return cell && skill ? BoardEffects::Instance().ShowBoardFX(std::move(fxId), *cell, skill) : Routine2::Empty();
}

void Props::PlaceLit(SceneObject& effect, SceneObject& parent, const Vector3& position) {
  BattleParticleUtils::PlaceUnder(effect, parent, position);
  EngineUtils::SetLayer(effect, StageLayer::MARKS);
}

// The return to the pool is already arranged when the pointer comes back, so a caller must not use
// it beyond those seconds.
SceneObject* Props::PlayPooled(PoolId id, SceneObject& parent, float seconds, const Vector3& position) {
  SceneObjectPool& pool = BattleObjectPool::Get(id);
  SceneObject* effect = pool.New();
  if (!effect) return nullptr;
  PlaceLit(*effect, parent, position);
  BattleParticleUtils::PlayParticle(*effect, false);
  ReturnToPool::After(seconds, *effect, pool);
  return effect;
}

}  // namespace game
