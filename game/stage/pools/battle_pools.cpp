/*
 * Builds the pools of a battle and finds them again by a string key in one PoolSet that belongs to
 * the stage. The base pools are filled from embedded resources, while the others are cloned from
 * asset bundles by routines that first hold the bundle and then build. A key is bound to the type
 * it was built with, since the lookup casts without a check, and a key that was not built leads to
 * an empty pool. Destroying takes back whatever is out, then ends the pools and at last lets go of
 * the bundles.
 */
#include "game/stage/pools/battle_pools.h"

#include <map>

#include "engine/draw/scene_template.h"
#include "game/base/scene_objects.h"
#include "game/battle/setup/game_initiative.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/damage_display.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/hud/board_marks.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/late_damage.h"

namespace game::BattleObjectPool {
namespace {

using Item = ObjectPoolBase::Item;
using Recipe = ObjectPoolBase::Recipe;
using Resource = BattleEmbededResource;
using enum PoolId;
using enum UI_Effects;

const std::string PARTICLES = "battleparticle/battleparticle", COMBO_ICONS = "ui/battle/boardcomboicon";
constexpr int EFFECT_COPIES = 3, MARKER_COPIES = 6, CELLS = 36;

// The pools of plain scene objects. Those out of the particle bundle do not grow, unless it says so.
struct Row {
  PoolId id;
  // Doubles as the key of the pool, so it has to match the name that the pool is built under.
  std::string_view name;  // of its template
  // Copies made up front; where the pool does not grow, this is also the limit.
  int size;
  UI_Effects effect = UNKNOWN;  // that needs it
  bool grows = false;
};
// Of the first four rows only name and size are used, as their copies come from the embedded
// resources.
constexpr Row ROWS[] = {
    {StarPool, "Star", 10},
    {WinPieceEffectPool, "PieceStar", 10},
    {LosePieceEffecPool, "Smoke", 10},
    {FBSubPool, "fbsub", 15},
    {ComboIconPool, "BoardComboIcon", 18, UNKNOWN, true},
    {WaveDispWinPool, "YOUWIN", 1},
    {WaveDispLosePool, "YOULOSE", 1},
    {WaveDispGameOverPool, "GAMEOVER", 1},
    {WaveDispStageClearPool, "STAGECLEAR", 1},
    {WaveDispFinalBattlePool, "FINALBATTLE", 1},
    {WaveDispExtraBattlePool, "EXTRABATTLE", 1},
    {WaveDispFinishPool, "FINISH", 1},
    {DeadlyUpdatePool, "PS_DEADLY_UPDATE", 5, UI_DEADLY_POISON, true},
    {IceIntroPool, "ICE_INTRO", CELLS, UI_ICE},
    {IceOutroPool, "ICE_OUTRO", CELLS, UI_ICE},
    {IcePiecePool, "ICE_PIECE", CELLS, UI_ICE},
    {IceBlankPiecePool, "ICE_PIECE_BLANK", CELLS, UI_ICE},
    {IceTrapPiecePool, "ICE_PIECE_TRAP", CELLS, UI_ICE},
    {RepairFXPool, "REP_FX", 10, UI_REP},
    {ConvertDamageSmokePool, "CNVDMGSMOKE", 1, UI_CNVDMG},
    {ConvertDrainSmokePool, "CNVDRSMOKE", 1, UI_CNVDR},
    {ConvertPoisonSmokePool, "CNVPSSMOKE", 1, UI_CNVPS},
    {ConvertFireWallSmokePool, "CNVFWSMOKE", 1, UI_CNVFW},
    {ConvertHealSmokePool, "CNVHLSMOKE", 1, UI_CNVHL},
    {ConvertThunderboltSmokePool, "CNVTBSMOKE", 1, UI_CNVTB},
    {SpiritualPowerToDamageSmokePool, "SPDMGSMOKE", 10, UI_SPDMG},
    {SpiritualPowerToThunderboltSmokePool, "SPTBSMOKE", 10, UI_SPTB},
    {SpiritualPowerToPoisonSmokePool, "SPPSSMOKE", 10, UI_SPPS},
    {AntiHeal_Skill_Pool, "ANTIHEAL_SKILL_SMOKE", 15, UI_ANTIHEAL_SKILL},
    {RevivalFXPool, "RV_FX", CELLS, UI_RV},
    {MetamorphosisPool, "METAMORPHOSIS_FX", 32, UI_MTMR},
    {SpiritualPowerBoardEffectPool, "SOUL_FX_COUNT", 12, UI_SOUL},
    {BreakFXPool, "BreakFx", 8, BreakFx},
    {DamageFieldFXPool, "OVL_DF", 18, UI_DF},
    {DamageFieldFXStrongPool, "DF_FX_STRONG", 18, UI_DF},
    {DamageFieldFXWeakPool, "DF_FX_WEAK", 18, UI_DF},
    {ElementAoPool, "ELEMENT_AO_FX", 6, UI_ELEM},
    {ElementAkaPool, "ELEMENT_AKA_FX", 6, UI_ELEM},
    {ElementMidoriPool, "ELEMENT_MIDORI_FX", 6, UI_ELEM},
};

// Does not check for a missing row, so each PoolId needs one in ROWS.
const Row& RowOf(PoolId id) {
  return *std::ranges::find(ROWS, id, &Row::id);
}

// Members end in reverse order, so the pools go before the artwork and the bundles are let go.
struct PoolSet {
  bool isInitialized = false;
  std::map<std::string, std::shared_ptr<AssetAsyncOperation>> bundles;  // held until the set is destroyed
  std::shared_ptr<AssetAsyncOperation> artwork;
  std::map<std::string, std::unique_ptr<ObjectPoolBase>, std::less<>> pools;  // by a name that stands for one type
};

PoolSet& Set() {
  return StageState<PoolSet>();
}

// T must be the type that the key was built with, because the cast is not checked. For an unknown
// key it gives a pool with an empty recipe, one for each T: without a create function it makes
// nothing, so callers need no test for a missing pool.
template <class T>
ObjectPool<T>& Named(std::string_view key) {
  const auto found = Set().pools.find(key);
  if (found != Set().pools.end()) return static_cast<ObjectPool<T>&>(*found->second);
  struct Absent {
    ObjectPool<T> pool{Recipe()};
  };
  return StageState<Absent>().pool;
}

// The first pool under a key stays and later ones are skipped. The pool is complete before it
// enters the map, so a create that throws leaves no empty entry behind.
template <class T>
void Build(const std::string& key, Recipe recipe) {
  if (Set().pools.contains(key)) return;
  auto pool = std::make_unique<ObjectPool<T>>(std::move(recipe));
  Set().pools[key] = std::move(pool);
}

// Counts from 1: "Star" with index 0 becomes "Star1".
std::string Numbered(std::string_view name, int index) {
  return std::string(name) + std::to_string(index + 1);
}

// The thing is what callers borrow, the object is what the pool hides and parents. For a plain
// scene object both are the same; otherwise the thing is the component T, added if the object
// lacks it.
template <class T>
Item ItemOn(SceneObject& object) {
  if constexpr (std::is_same_v<T, SceneObject>)
    return {&object, &object};
  else
    return {&object.GetOrAddComponent<T>(), &object};
}

// The recipe stays in the pool and captures name as a view, so the text must outlive the pool, as
// the literals passed below do.
template <class View>
void BuildViews(const std::string& key, std::string_view name, int size, View& (*create)(const std::string&)) {
  Build<View>(key, {.label = key,
                    .size = size,
                    .create = [=](int index) { return ItemOn<View>(create(Numbered(name, index)).Object()); },
                    .reset = [](const Item& item) { static_cast<View&>(*item.thing).Reset(); }});
}

// The key is the enumerator's own name. MarkerPool, FBPool and the rows of the first four pools
// find these by that spelling, so renaming an enumerator means changing them too.
template <class T = SceneObject>
void BuildEmbedded(Resource resource, int size, int layer) {
  const std::string name(EnumName(resource));
  const auto create = [=](int index) {
    SceneObject& copy = EngineUtils::CreateParticle(BattleEmbededResourceLoader::Load(resource), layer);
    copy.name = Numbered(name, index);
    return ItemOn<T>(copy);
  };
  Build<T>(name, {.label = name, .size = size, .create = create});
}

// Gives a routine of two steps, hold and build. The key names the pool, while name is the template
// in the bundle; they differ where one template name could serve several asset types.
template <class T = SceneObject>
Routine2Ptr BuildFromBundle(const std::string& bundleName, std::string key, std::string name, int size, bool grows) {
  // The first pool of a bundle starts the load, and later ones wait for that same operation
  // instead of holding the bundle again.
  const auto hold = [bundleName]() -> Steps {
    auto& load = Set().bundles[bundleName];
    if (!load) load = AssetBundleManager::HoldAll({bundleName});
    return load;
  };
  const auto build = [=] {
    // Destroy may have run during the wait. The new set then has no hold on the bundle, and
    // nothing must be built into it.
    if (Set().pools.contains(key) || !Set().bundles.contains(bundleName)) return;
    std::string error;
    const auto bundle = AssetBundleManager::GetLoadFinishedAssetBundle(bundleName, &error);
    if (!bundle) throw std::runtime_error("The effects of " + bundleName + " are not there: " + error);
    // A missing bundle is an error, but a missing template only means no pool, and the getters
    // then give the empty one.
    const auto original = bundle->LoadAsset<SceneTemplate>(name);
    if (!original) return;
    const auto create = [original, name](int index) {
      SceneObject& copy = original->Object().Clone();
      copy.name = Numbered(name, index);
      return ItemOn<T>(copy);
    };
    Build<T>(key, {.label = name, .size = size, .grows = grows, .create = create});
  };
  return Routine2::Serial(Routine2::Lazy(hold), Routine2::Func(build));
}

// Uses the row's name as both key and template, which is how Get finds the pool later.
Routine2Ptr BuildRow(PoolId id) {
  const Row& row = RowOf(id);
  const std::string name(row.name);
  return BuildFromBundle(id == ComboIconPool ? COMBO_ICONS : PARTICLES, name, name, row.size, row.grows);
}

template <class T>
Routine2Ptr BuildTyped(const std::string& name, int size, bool grows) {
  return BuildFromBundle<T>(PARTICLES, name, name, size, grows);
}

// Pieces and charas scale with the number of battles: a battleTotal of 3 gives 8 * 3 + 28 = 52
// pieces and 8 * 3 + 17 = 41 charas.
void BuildBasePools(int battleTotal) {
  BuildViews("cellView", "Cell_", 72, GameBoardFactory::CreateEmptyCellView);
  BuildViews("pieces", "Piece_", 8 * battleTotal + 28, GameBoardFactory::CreateGamePiece);
  BuildViews("charas", "Chara", 8 * battleTotal + 17, GameBoardFactory::CreateChara);
  BuildEmbedded(Resource::Star, RowOf(StarPool).size, 15);
  BuildEmbedded(Resource::PieceStar, RowOf(WinPieceEffectPool).size, 16);
  BuildEmbedded(Resource::Smoke, RowOf(LosePieceEffecPool).size, 16);
  BuildEmbedded(Resource::fbsub, RowOf(FBSubPool).size, 15);
  BuildEmbedded<FireBall>(Resource::FireBall, 15, 16);
  for (Resource marker : {Resource::puttableCell_slight, Resource::puttableCell, Resource::puttableCell_skill,
                          Resource::puttableCell_combo})
    BuildEmbedded(marker, MARKER_COPIES, 0);
  // The display is handed over without a scene object, so the item itself keeps it alive through
  // kept.
  const auto createAttack = [](int) {
    const auto display = std::make_shared<ATKDisplay>();
    return Item{.thing = display.get(), .kept = display};
  };
  // With no object to switch off or destroy, the pool's usual clean-up does nothing here. Sleep
  // and the destroy function do that work instead.
  Build<ATKDisplay>(
      "atkDisp", {.label = "atkDisp",
                  .size = 2,
                  .create = createAttack,
                  .reset = [](const Item& item) { static_cast<ATKDisplay&>(*item.thing).Sleep(); },
                  .destroy = [](const Item& item) { static_cast<ATKDisplay&>(*item.thing).DamageDisplay::Destroy(); }});
}

// Only the banners listed for the mode get a pool; asking Get for another, such as the losing one
// in PLAYBACK, gives an empty pool.
std::vector<PoolId> BannersOf(GameMode mode) {
  if (mode == GameMode::PLAYBACK) return {WaveDispWinPool, WaveDispFinishPool};
  if (mode == GameMode::PVP) return {WaveDispWinPool, WaveDispLosePool};
  return {WaveDispWinPool, WaveDispExtraBattlePool, WaveDispFinalBattlePool, WaveDispStageClearPool,
          WaveDispGameOverPool};
}

// Keeps equal ids of different types apart: BOARD_EFFECT with "B_T" gives "BOARD_EFFECTB_T".
std::string PoolKeyOf(SkillAssetType type, std::string_view fxId) {
  return std::string(EnumName(type)) + std::string(fxId);
}

}  // namespace

bool IsInitialized() {
  return Set().isInitialized;
}

// The base pools come first, then artwork and bundle pools load side by side. The flag is set only
// by the last step, so IsInitialized stays false while anything is loading or if a step fails.
Routine2Ptr Initialize(int battleTotal, GameMode gameMode) {
  if (IsInitialized()) return Routine2::Empty();
  const auto holdArtwork = []() -> Steps {
    return Set().artwork = LinkageSWF::HoldSwfs(
               {LinkageSWF::BATTLE_UI_COMMON, LinkageSWF::BATTLE_EFFECT, LinkageSWF::COMMON_NUMBER});
  };
  const Routine2Ptr loads = Routine2::Parallel(Routine2::Lazy(holdArtwork), BuildRow(ComboIconPool));
  for (PoolId banner : BannersOf(gameMode)) loads->Add(BuildRow(banner));
  return Routine2::Serial(Routine2::Func([battleTotal] { BuildBasePools(battleTotal); }), loads,
                          Routine2::Func([] { Set().isInitialized = true; }));
}

void Destroy() {
  // All come back before any pool goes: a view gives back what it has borrowed from other pools.
  for (auto& [key, pool] : Set().pools) pool->ReturnAll();
  for (auto& [key, pool] : Set().pools) pool->Destroy();
  // Puts a fresh set in place, which also clears the flag so that Initialize can run again. The
  // old set lets go of its bundles at the end of this function, after the pools have destroyed
  // their copies.
  const PoolSet ended = std::exchange(Set(), {});
}

SceneObjectPool& Get(PoolId pool) {
  return Named<SceneObject>(RowOf(pool).name);
}
SceneObjectPool& GetPool(SkillAssetType type, std::string_view fxId) {
  return Named<SceneObject>(PoolKeyOf(type, fxId));
}
SceneObjectPool& MarkerPool(BattleEmbededResource marker) {
  return Named<SceneObject>(EnumName(marker));
}
ObjectPool<GameBoardCellView>& CellPool() {
  return Named<GameBoardCellView>("cellView");
}
ObjectPool<GamePiece>& PiecePool() {
  return Named<GamePiece>("pieces");
}
ObjectPool<GameChara>& CharaPool() {
  return Named<GameChara>("charas");
}
ObjectPool<FireBall>& FBPool() {
  return Named<FireBall>("FireBall");
}
ObjectPool<ATKDisplay>& ATKDispPool() {
  return Named<ATKDisplay>("atkDisp");
}
ObjectPool<DeadlyPoison>& DeadlyPoisonPools() {
  return Named<DeadlyPoison>("B_PS_DEADLY");
}
ObjectPool<FireWallView>& FireWallRedPool() {
  return Named<FireWallView>("FW_FX_RED");
}
ObjectPool<FireWallView>& FireWallBluePool() {
  return Named<FireWallView>("FW_FX_BLUE");
}
ObjectPool<WedgeDisplay>& WedgePool() {
  return Named<WedgeDisplay>("WDG_FX");
}

// One effect can need several pools: UI_ICE builds five rows, and UI_DEADLY_POISON its typed pool
// plus the row of DeadlyUpdatePool. An effect without any gives an empty routine.
Routine2Ptr InitializeSkillUIObjectPool(UI_Effects fxId) {
  const Routine2Ptr builds = Routine2::Serial();
  if (fxId == UI_DEADLY_POISON) builds->Add(BuildTyped<DeadlyPoison>("B_PS_DEADLY", 5, true));
  if (fxId == UI_WDG) builds->Add(BuildTyped<WedgeDisplay>("WDG_FX", CELLS, false));
  if (fxId == UI_FW)
    for (const char* name : {"FW_FX_RED", "FW_FX_BLUE"}) builds->Add(BuildTyped<FireWallView>(name, CELLS, false));
  // UNKNOWN marks rows that no effect asks for, like the banners, so it must not match them.
  for (const Row& row : ROWS)
    if (row.effect == fxId && fxId != UNKNOWN) builds->Add(BuildRow(row.id));
  return builds;
}

// An id that names no UI_Effects becomes UNKNOWN and builds nothing. For other types the key
// carries the type, but the template is looked up by the bare id; the pool starts with three
// copies and grows.
Routine2Ptr InitializeSceneObjectPool(SkillAssetType type, const std::string& fxId) {
  if (type == SkillAssetType::UI_EFFECT)
    return InitializeSkillUIObjectPool(EnumNamed<UI_Effects>(fxId).value_or(UNKNOWN));
  return BuildFromBundle(PARTICLES, PoolKeyOf(type, fxId), fxId, EFFECT_COPIES, true);
}

int ObjectsInUse() {
  int count = 0;
  for (const auto& [key, pool] : Set().pools) count += pool->InUse();
  return count;
}

}  // namespace game::BattleObjectPool
