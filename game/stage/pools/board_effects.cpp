/*
 * Shows the lasting effects of skills on the cells of the board and lays ice over them. Each
 * registered effect is an entry with its key, its cell and the object borrowed from a battle pool;
 * removing the entry gives the object back to the pool its id points to. Ice is stored in the
 * oldest entry of the cell, whose own effect is hidden until the thaw, and a cell without an entry
 * gets one for the ice alone. The battle's pools must be filled before, or nothing appears.
 */
#include "game/stage/pools/board_effects.h"

#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "engine/draw/renderers.h"
#include "game/battle/board/cell_filter.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/skill_looks.h"

namespace game {
namespace {

using IceFxType = BoardEffects::IceFxType;

constexpr int TRAP_CYCLE_TIME = 4;
constexpr float BREAK_TIME = 1.5f;

// Tests only the start, so an id that already has its colour ending is still recognised.
bool IsFireWallFxId(std::string_view fxId) {
  return fxId.starts_with("B_FW") || fxId.starts_with("B_HLFW");
}

bool IsDeadlyPoisonFxId(std::string_view fxId) {
  return Contains(fxId, "B_PS_DEADLY");
}

// POOLS follows the order of IceFxType without UNKNOWN: INTRO is 1 and takes index 0, TRAP_PIECE
// is 5 and takes index 4. Callers must keep UNKNOWN out, as it would give index -1.
SceneObjectPool& IcePool(IceFxType type) {
  constexpr PoolId POOLS[] = {PoolId::IceIntroPool, PoolId::IceOutroPool, PoolId::IcePiecePool,
                              PoolId::IceBlankPiecePool, PoolId::IceTrapPiecePool};
  return BattleObjectPool::Get(POOLS[static_cast<int>(type) - 1]);
}

void Play(SceneObject& effect, std::string_view fxId) {
  const int cycle = BoardEffects::IsTrapFxId(fxId) ? TRAP_CYCLE_TIME : BattleParticleUtils::PARTICLE_CYCLE_TIME;
  BattleParticleUtils::PlayParticle(effect, cycle, fxId != "BreakFx");
}

// Null where there is nothing to show.
SceneObject* TakeEffect(const std::string& fxId, GameBoardCellView& cell, const Skill& skill) {
  // This pool lends components rather than plain objects, so the poison is told its cell here and
  // the object behind it is handed on.
  if (IsDeadlyPoisonFxId(fxId)) {
    DeadlyPoison* poison = BattleObjectPool::DeadlyPoisonPools().New();
    if (poison) poison->Location = &cell.Object();
    return poison ? &poison->Object() : nullptr;
  }
  if (fxId == "BreakFx") {
    SceneObjectPool& pool = BattleObjectPool::Get(PoolId::BreakFXPool);
    SceneObject* effect = pool.New();
    // Comes back by itself after BREAK_TIME, without a call to ReturnEffect.
    if (effect) ReturnToPool::After(BREAK_TIME, *effect, pool);
    return effect;
  }
  SceneObjectPool& pool = BattleObjectPool::GetPool(SkillAssetType::BOARD_EFFECT, fxId);
  if (!IsFireWallFxId(fxId)) return pool.New();
  // The pattern is settled before anything is borrowed, so a wall without one takes no copy out of
  // the pool.
  const CellPattern pattern = BoardEffects::GetFireWallCellPattern(skill);
  SceneObject* effect = pattern == CellPattern::NONE ? nullptr : pool.New();
  if (!effect) return nullptr;
  // The range picture is chosen by frame: patterns count from 1 after NONE and frames from 0, so
  // pattern 3 shows frame 2.
  for (ParticleSystem* system : effect->GetComponentsInChildren<ParticleSystem>(true))
    if (system->Object().name == "Fire_range") system->sheetFrame = static_cast<int>(pattern) - 1;
  return effect;
}

// Has to pick the pool by the same id tests as TakeEffect, because a pool ignores objects that are
// not its own.
void ReturnEffect(const std::string& fxId, SceneObject& effect) {
  if (IsDeadlyPoisonFxId(fxId))
    BattleObjectPool::DeadlyPoisonPools().Return(effect.GetComponent<DeadlyPoison>());
  else
    BattleObjectPool::GetPool(SkillAssetType::BOARD_EFFECT, fxId).Return(&effect);
}

}  // namespace

BoardEffects& BoardEffects::Instance() {
  return StageState<BoardEffects>();
}

// Accepts "B_T" and endings of capital letters such as "B_T_AB_CD", but not "B_T1" or "B_T_a".
bool BoardEffects::IsTrapFxId(std::string_view fxId) {
  static const Regex trap("^B_T((_[A-Z]+)+)?$");
  return trap.IsMatch(fxId);
}

// "B_FW" becomes "B_FW_Red" for the player's side. The ending is part of the pool's key, so the
// pool must have been built under the full id.
std::string BoardEffects::ModifyFxId(std::string_view fxId, bool isPlayers) {
  return std::string(fxId) + (!IsFireWallFxId(fxId) ? "" : isPlayers ? "_Red" : "_Blue");
}

// A trap shows only while it is active. The player's own trap has its own effect, while every trap
// of the other side shows the same "B_T". Other skills show one only if they are kept.
std::string BoardEffects::GetBoardFxIdBySkill(const Skill& skill, const TrapComboStatusManager& traps,
                                              Region playersRegion) {
  const bool isPlayers = skill.Region() == playersRegion;
  if (skill.IsTrap()) {
    if (!traps.IsActiveTrap(skill)) return {};
    return isPlayers ? SkillAssetMapper::GetSkillAssetId(skill.Id(), SkillAssetType::BOARD_EFFECT) : "B_T";
  }
  return skill.IsKeep() ? ModifyFxId(SkillPresentation::GetBoardEffectId(skill), isPlayers) : "";
}

// The pattern of a live fire wall effect wins; without one it is read from the parameter of the
// skill's definition.
CellPattern BoardEffects::GetFireWallCellPattern(const Skill& skill) {
  if (skill.Effect() && skill.Effect()->Type() == SkillType::FIRE_WALL) return skill.Effect()->Parameters().Pattern;
  return CellFilter(skill.SkillDef()->Param).Pattern();
}

// "abc_comp2" gives "abc", so the children of a composite share one entry, and only the first of
// them to be shown puts an effect on the board.
std::string BoardEffects::KeyOf(const Skill& skill) {
  static const Regex childEnding("_comp\\d+");
  return childEnding.Replace(skill.UqId(), "");
}

std::vector<BoardEffects::Mark> BoardEffects::Marks() const {
  std::vector<Mark> marks;
  for (const BoardEffectInfo& entry : entries_) {
    if (!entry.ParticleId.empty()) marks.push_back({entry.UqId, entry.ParticleId, entry.Place});
  }
  return marks;
}

const BoardEffects::BoardEffectInfo* BoardEffects::Find(std::string_view key) const {
  const auto found = std::ranges::find(entries_, key, &BoardEffectInfo::UqId);
  return found == entries_.end() ? nullptr : &*found;
}

// Several skills can stand on one cell; this gives the oldest. The pointer holds only until
// entries_ changes.
BoardEffects::BoardEffectInfo* BoardEffects::FirstAt(Location location) {
  const auto found = std::ranges::find(entries_, location, &BoardEffectInfo::Place);
  return found == entries_.end() ? nullptr : &*found;
}

// Counts a frozen entry as absent. ShowBoardFX asks Find instead, so a skill under ice is not
// shown a second time.
bool BoardEffects::Has(std::string_view key) const {
  const BoardEffectInfo* entry = Find(key);
  return entry && !entry->IsFrozen();
}

SceneObject* BoardEffects::GetBoardParticle(std::string_view key) const {
  return Has(key) ? Find(key)->BoardEffect.Get() : nullptr;
}

std::string BoardEffects::GetBoardParticleFxID(std::string_view key) const {
  const BoardEffectInfo* entry = Find(key);
  return entry ? entry->ParticleId : "";
}

Routine2Ptr BoardEffects::ShowBoardFX(std::string fxId, GameBoardCellView& onCell, SkillPtr skill, bool noRegist,
                                      const Vector3& localPosition, const Vector3& localScale,
                                      const Quaternion& localRotation) {
  if (fxId.empty() || fxId == "null") return Routine2::Empty();
  // The arguments are copied because the step runs later, when default vectors are long gone. The
  // cell is held by a handle, as it may have been destroyed by then.
  return Routine2::Func([=, cell = Handle<GameBoardCellView>(&onCell)] {
    const std::string key = KeyOf(*skill);
    if (!cell || (!noRegist && Instance().Find(key))) return;
    SceneObject* effect = TakeEffect(fxId, *cell, *skill);
    if (!effect) return;
    // Placing comes first, since the local values are relative to the parent it gives.
    BattleParticleUtils::PlaceOnBoard(*effect, cell->Object());
    effect->transform.SetLocalPosition(localPosition);
    effect->transform.SetLocalScale(localScale);
    effect->transform.SetLocalRotation(localRotation);
    // With noRegist there is no entry, so neither the Remove methods nor ResetAll will give this
    // effect back.
    if (!noRegist) Instance().entries_.push_back({key, cell->Location(), fxId, effect});
    Play(*effect, fxId);
  });
}

// The stable partition keeps the oldest first, which FirstAt relies on. Ended entries leave the
// list before their objects go back, so the list is already consistent while the pools reset them.
void BoardEffects::RemoveIf(const std::function<bool(const BoardEffectInfo&)>& test) {
  const auto removed = std::ranges::stable_partition(entries_, std::not_fn(test));
  const std::vector<BoardEffectInfo> ended(removed.begin(), removed.end());
  entries_.erase(removed.begin(), removed.end());
  for (const BoardEffectInfo& entry : ended) {
    if (entry.BoardEffect) ReturnEffect(entry.ParticleId, *entry.BoardEffect);
    ReturnIceFX(entry.IceType, entry.IceEffect.Get());
  }
}

// An empty location equals no place and removes nothing.
void BoardEffects::RemoveBoardEffect(std::optional<Location> location) {
  RemoveIf([&](const BoardEffectInfo& entry) { return entry.Place == location; });
}

void BoardEffects::RemoveBoardEffect(const std::string& key) {
  RemoveIf([&](const BoardEffectInfo& entry) { return entry.UqId == key; });
}

void BoardEffects::ResetAll() {
  RemoveIf([](const BoardEffectInfo&) { return true; });
}

void BoardEffects::SetIceParticle(GameBoardCellView& cell, Region playersRegion) {
  if (!FirstAt(cell.Location())) entries_.push_back({"Ice" + cell.Location().ToString(), cell.Location()});
  // Looked up again after the insertion, which may have moved the entries.
  BoardEffectInfo& entry = *FirstAt(cell.Location());
  if (entry.IsFrozen()) return;
  // A trap effect decides before the chara does, and a cell with neither gets the blank ice.
  entry.IceType = IsTrapFxId(entry.ParticleId) ? IceFxType::TRAP_PIECE
                  : cell.Chara()               ? IceFxType::PIECE
                                               : IceFxType::BLANK_PIECE;
  // Hidden but still borrowed, so that RemoveIceParticle can play the same object again.
  if (entry.BoardEffect) entry.BoardEffect->SetActive(false);
  entry.IceEffect = GetIceFX(entry.IceType, cell.Object());
  // With no ice left in the pool the entry still counts as frozen.
  if (!entry.IceEffect) return;
  // The icon is off only over a piece of the player's own side; empty cells and the other side's
  // pieces show it.
  if (SceneObject* icon = entry.IceEffect->Find("ICE_Icon_L"))
    icon->SetActive(!cell.HasPiece() || cell.Piece()->Region() != playersRegion);
  BattleParticleUtils::PlayParticle(*entry.IceEffect, true);
}

void BoardEffects::RemoveIceParticle(const GameBoardCellView& cell) {
  BoardEffectInfo* entry = FirstAt(cell.Location());
  if (!entry) return;
  // Type and object are cleared as they are returned, so the entry is no longer frozen and the ice
  // cannot go back twice.
  ReturnIceFX(std::exchange(entry->IceType, IceFxType::UNKNOWN), std::exchange(entry->IceEffect, nullptr).Get());
  // An entry that only held ice is removed. Its key is copied first, because the removal moves and
  // erases the very entry it is compared with.
  if (entry->BoardEffect)
    Play(*entry->BoardEffect, entry->ParticleId);
  else
    RemoveBoardEffect(std::string(entry->UqId));
}

SceneObject* BoardEffects::GetIceFX(IceFxType type, SceneObject& parent) {
  SceneObject* ice = type == IceFxType::UNKNOWN ? nullptr : IcePool(type).New();
  if (ice) BattleParticleUtils::PlaceOnBoard(*ice, parent);
  return ice;
}

void BoardEffects::ReturnIceFX(IceFxType type, SceneObject* ice) {
  if (type != IceFxType::UNKNOWN) IcePool(type).Return(ice);
}

SceneObject* BoardEffects::GetRepairFX(SceneObject& parent) {
  SceneObject* effect = BattleObjectPool::Get(PoolId::RepairFXPool).New();
  if (effect) BattleParticleUtils::PlaceUnder(*effect, parent);
  return effect;
}

void BoardEffects::ShowRepairFX(SceneObject* effect) {
  if (effect) effect->SetActive(true);
}

void BoardEffects::ReturnRepairFX(SceneObject* effect, float seconds) {
  if (effect) ReturnToPool::After(seconds, *effect, BattleObjectPool::Get(PoolId::RepairFXPool));
}

}  // namespace game
