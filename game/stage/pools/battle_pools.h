// The pools of a battle. They are filled before its first turn and end together.
//
//   SceneObjectPool& pool = BattleObjectPool::Get(PoolId::RevivalFXPool);
//   if (SceneObject* effect = pool.New()) { ...; ReturnToPool::After(1.5f, *effect, pool); }
//
// A pool that this battle has not built is an empty one: it gives null and takes nothing back.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/enum_names.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/services/assets/skill_assets.h"
#include "game/stage/pools/object_pool.h"

namespace game {

class ATKDisplay;
class DeadlyPoison;
class FireBall;
class FireWallView;
class GameBoardCellView;
class GameChara;
class GamePiece;
class WedgeDisplay;
enum class BattleEmbededResource : int;
enum class GameMode : int;

// What the skill map may ask for by name.
NAMED_ENUM(UI_Effects, UNKNOWN, UI_CHARGE, UI_CNF, UI_CRS, UI_HL, UI_PS, UI_DEADLY_POISON, UI_FW, UI_ICE, UI_REP,
           UI_CNVDMG, UI_CNVDR, UI_CNVPS, UI_CNVFW, UI_CNVHL, UI_CNVTB, UI_SPDMG, UI_SPTB, UI_SPPS, UI_ANTIHEAL_SKILL,
           UI_RV, UI_WDG, UI_MTMR, UI_SOUL, BreakFx, UI_DF, UI_DF_STRONG, UI_DF_WEAK, UI_ELEM);

// The pools of plain scene objects.
enum class PoolId {
  StarPool,
  WinPieceEffectPool,
  LosePieceEffecPool,
  FBSubPool,
  ComboIconPool,
  WaveDispWinPool,
  WaveDispLosePool,
  WaveDispGameOverPool,
  WaveDispStageClearPool,
  WaveDispFinalBattlePool,
  WaveDispExtraBattlePool,
  WaveDispFinishPool,
  DeadlyUpdatePool,
  IceIntroPool,
  IceOutroPool,
  IcePiecePool,
  IceBlankPiecePool,
  IceTrapPiecePool,
  RepairFXPool,
  ConvertDamageSmokePool,
  ConvertDrainSmokePool,
  ConvertPoisonSmokePool,
  ConvertFireWallSmokePool,
  ConvertHealSmokePool,
  ConvertThunderboltSmokePool,
  SpiritualPowerToDamageSmokePool,
  SpiritualPowerToThunderboltSmokePool,
  SpiritualPowerToPoisonSmokePool,
  AntiHeal_Skill_Pool,
  RevivalFXPool,
  MetamorphosisPool,
  SpiritualPowerBoardEffectPool,
  BreakFXPool,
  DamageFieldFXPool,
  DamageFieldFXStrongPool,
  DamageFieldFXWeakPool,
  ElementAoPool,
  ElementAkaPool,
  ElementMidoriPool,
};

namespace BattleObjectPool {

bool IsInitialized();
// What every battle of that mode needs. The embedded resources are loaded before.
Routine2Ptr Initialize(int battleTotal, GameMode gameMode);
void Destroy();  // also what is half built

SceneObjectPool& Get(PoolId pool);
SceneObjectPool& GetPool(SkillAssetType type, std::string_view fxId);  // INVOKE_EFFECT or BOARD_EFFECT
SceneObjectPool& MarkerPool(BattleEmbededResource marker);             // of one of the four highlights
ObjectPool<GameBoardCellView>& CellPool();
ObjectPool<GamePiece>& PiecePool();
ObjectPool<GameChara>& CharaPool();
ObjectPool<FireBall>& FBPool();
ObjectPool<ATKDisplay>& ATKDispPool();
ObjectPool<DeadlyPoison>& DeadlyPoisonPools();
ObjectPool<FireWallView>& FireWallRedPool();
ObjectPool<FireWallView>& FireWallBluePool();
ObjectPool<WedgeDisplay>& WedgePool();

// These skip what exists, and what the bundle lacks.
Routine2Ptr InitializeSkillUIObjectPool(UI_Effects fxId);
Routine2Ptr InitializeSceneObjectPool(SkillAssetType type, const std::string& fxId);  // also UI_EFFECT

int ObjectsInUse();  // of all pools

}  // namespace BattleObjectPool

namespace BattleObjectPoolFactory {

// The base pools, and one for every effect that a skill of either side can come to show. The opponent's decks are those
// of all waves.
Routine2Ptr BuildBattleObjectPool(const GameMaster& game);
Routine2Ptr BuildBattleObjectPool_Skill(const SkillDefList& skills, bool isPlayers);

}  // namespace BattleObjectPoolFactory
}  // namespace game
