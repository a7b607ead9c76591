// The context of one action: one draw, placement, pass, gimmick placement or trial placement. Every step, condition,
// value method and effect reads and writes the action through it. In its names, "self" is the acting side.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/decimal.h"
#include "game/battle/board/step.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/random_seed.h"

namespace game {

enum class AccumulateType : int;
enum class AntiDamageInterest : int;
enum class DamageCalculationContext : int;
enum class DamageElement : std::uint64_t;
enum class HP_ModifierType : int;
enum class SkillActivity : int;

class ClockSkillWatcherRegistry;
class CurseExtractor;
class CurseRegistry;
class EnhancedSkillRegistry;
class AntiDamageSkillRegistry;
class TrapComboStatusManager;
struct BattleModel;
struct BounceInfo;
struct ChangedClock;
struct CursedPiecesInfo;
struct CurseSkillsInfo;
struct GenerativeInfo;
struct IBattleConstant;
struct IceInfo;
struct RevivalInfo;
struct ShiftCurseInfo;
struct SwapInfo;
struct TurnStartHP;
struct UndeadInfo;
struct WedgeInfo;

// Flags of an action's kind.
enum class TraverseContext : int {
  NONE = 0,
  NORMAL = 1,
  SIMULATION = 2,
  GIMMIC = 4,
  AI_LEARNING = 8,
  DRAWING = 16,
  PUTTING = 32,
  PASSING = 64,
  AUTO_BATTLE = 128,
};
constexpr TraverseContext operator|(TraverseContext a, TraverseContext b) {
  return static_cast<TraverseContext>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool Has(TraverseContext context, TraverseContext flag) {
  return (static_cast<int>(context) & static_cast<int>(flag)) != 0;
}

// Whether the action counts in the play statistics.
constexpr bool IsRequierdKPILog(TraverseContext context) {
  using enum TraverseContext;
  return !Has(context, SIMULATION | GIMMIC | AI_LEARNING | AUTO_BATTLE);
}

class ModelVisitor {
 public:
  static constexpr int GimmickTurnCount = 99;

  // What an action starts from. References outlive it; pointers may be null.
  struct Setup {
    TraverseContext Context = TraverseContext::NONE;
    Region TurnRegion = Region::UNKNOWN;
    Region PlayersRegion = Region::UNKNOWN;
    int TurnCount = 0;
    BattleCardPtr Card;  // placed, or placed last by the drawing side; null in a pass
    BattleDeck& Deck_self;
    BattleDeck& Deck_opponent;
    const FlipLineList* FLines = nullptr;  // null in a pass
    BattleModel& Model;
    game::Battle& Battle;
    const IBattleConstant& Constant;
    BattleRecords* Records = nullptr;  // null: the action is not recorded
    BattleKPI* KPI = nullptr;
  };
  explicit ModelVisitor(const Setup& setup);

  // For conditions that are asked outside a battle: knows one side and its deck, every registry is empty.
  ModelVisitor(Region region, BattleDeck& deck, const IBattleConstant& constant);
  ~ModelVisitor();
  ModelVisitor(const ModelVisitor&) = delete;
  ModelVisitor& operator=(const ModelVisitor&) = delete;

 private:
  struct Owned;
  ModelVisitor(const Setup& setup, std::unique_ptr<Owned> owned);
  explicit ModelVisitor(std::pair<Setup, std::unique_ptr<Owned>> start);

  std::unique_ptr<Owned> owned_;  // what the references below to this action's own things refer to

 public:
  // --- the battle
  RegistryFacade& Registries;  // what skills keep between steps and turns
  GameBoardModel& Board;
  game::Battle& Battle;
  const IBattleConstant& Constant;
  game::FlipCounter& FlipCounter;
  game::SkillActivityRegistry& SkillActivityRegistry;
  game::SkillLocationRegistry& SkillLocationRegistry;
  game::ClockSkillWatcherRegistry& ClockSkillWatcherRegistry;
  game::AntiDamageSkillRegistry& AntiDamageSkillRegistry;
  game::TrapComboStatusManager& TrapComboStatusManager;
  game::CurseExtractor& CurseExtractor;
  const TurnStartHP& AtTurnStart;
  std::array<int, 4>& HeatDamage;   // see BattleModel
  bool& HasRegisteredOpeningHands;  // likewise
  game::BattleRecords* BattleRecords = nullptr;
  game::BattleKPI* BattleKPI = nullptr;

  // --- the action
  Region TurnRegion = Region::UNKNOWN;  // the acting side
  Region PlayersRegion = Region::UNKNOWN;
  Region OpponentsRegion = Region::UNKNOWN;
  int TurnCount = 0;
  BattleCardPtr Card;
  BattleDeck* Deck_self = nullptr;
  BattleDeck* Deck_opponent = nullptr;
  const FlipLineList* FLines = nullptr;
  RoutingVisitor* RVisitor = nullptr;  // the current walk
  bool IsClockBombTraverse = false;
  StepPath Path;
  StepPath ClockBombTraversePath;
  std::string Debug;

  // --- as things stood before it
  int ATK_Init = 0;
  int Self_CurrentHP_BeforeATK = 0;
  int Self_TotalHP_BeforeATK = 0;
  int Opponent_CurrentHP_BeforeATK = 0;
  int Opponent_TotalHP_BeforeATK = 0;
  const std::vector<GameBoardCellModel>& FilledCell_BeforePutPiece;  // copies of the cells
  std::vector<IceInfo> ICedPieces_BeforePutPiece;
  std::vector<WedgeInfo> WedgeInfos_BeforePutPiece;

  // --- what it does
  DamageRegistry& DmgRegistry;
  game::ConversionRegistry& ConversionRegistry;
  game::AntiDamageSkillService& AntiDamageSkillService;
  game::EnhancedSkillRegistry& EnhancedSkillRegistry;
  game::CellModifyRegistroy& CellModifyRegistroy;
  CurseRegistry& Curse;

  GameBoardCellModel* FlippedCell = nullptr;  // the copy, as it was before, of the one being flipped right now
  int FlippedCell_IceCount = 0;
  int CellPoint = 0;
  SkillPtr PlacedSkill;
  std::vector<Location> InvokedComboLoc;
  SkillList EntriedAura;
  SkillList DeadAura;
  SkillList InvokedCompositeChildSkill;
  SkillList InvokedAvoidSkills;
  BattleCardList FlippedCards;  // sent to the cemetery
  std::vector<GenerativeInfo> SummonInfos;
  std::vector<GenerativeInfo> MetamorphosisInfos;
  std::vector<RevivalInfo> RevivalInfos;
  std::vector<BounceInfo> BounceInfos;
  std::vector<SwapInfo> SwapList_ESC;
  std::vector<SwapInfo> SwapList_SG;
  std::vector<ShiftCurseInfo> ShiftedCurseSkills;
  std::vector<ChangedClock> ChangedClockCount;
  std::vector<ChangedClock> ChangedClockCountByCell;

  // --- kind of action
  void SetContext(TraverseContext context) { context_ = context; }
  TraverseContext Context() const { return context_; }
  bool IsPuttingTraverse() const { return Has(context_, TraverseContext::PUTTING); }
  bool IsDrawingTraverse() const { return Has(context_, TraverseContext::DRAWING); }
  bool IsPassTraverse() const { return Has(context_, TraverseContext::PASSING); }
  bool IsGimicTraverse() const { return Has(context_, TraverseContext::GIMMIC); }
  bool IsSimulation() const { return Has(context_, TraverseContext::SIMULATION); }
  bool IsAutoBattle() const { return Has(context_, TraverseContext::AUTO_BATTLE); }
  bool IsGimmickTurn() const { return TurnCount == GimmickTurnCount; }
  bool IsPlayersTurn() const { return TurnRegion == PlayersRegion; }
  int WaveID() const;
  bool IsRecording() const { return BattleRecords != nullptr; }

  // --- HP and attack
  // A side's HP with extra HP, were all amounts of this action up to `context` applied.
  int CalculateHP(SkillTarget target, DamageCalculationContext context) const;
  Decimal ATK_Bonus() const;
  std::vector<const GameBoardCellModel*> FilledCells_AtSkillInvoking() const;
  void RegistCellPoint(int point) { CellPoint += point; }

  // --- chance
  RandomSeed GetRandomSeed(std::string_view skillUqID, bool isSkillPrimary) const;
  RandomSeed GetRandomSeedForQuestionCell() const;

  // --- statistics
  void AddSkillInvokeTimes(const Skill& skill);
  void AddGenerativeForKPI(const GenerativeInfo& generative, int turn);

  // --- life of skills (see SkillActivityRegistry)
  void ForceResetActivity(const Skill& skill);
  void Kill(const Skill& skill);
  void Wait(const Skill& aura);
  void Avoid(const Skill& skill);
  void ScapeGoat(const Skill& skill);
  void Ice(const Skill& skill);
  void DeIce(const Skill& skill);
  void Repair(const Skill& skill);
  bool IsStarted(const Skill& skill) const;
  bool IsFrozen(const Skill& skill) const;
  bool IsPrevented(const Skill& skill) const;
  bool IsDead(const Skill& skill) const;
  bool IsActivateAura(const Skill& aura) const;
  bool IsWaitingAura(const Skill& aura) const;

  // --- where skills stand
  std::optional<Location> GetSkillLocation(const Skill& skill) const;
  std::optional<Location> GetSkillLocation(const ISkillDef& definition) const;
  bool HasLocation(const Skill& skill) const;
  bool HasLocation(const ISkillDef& definition) const;
  bool IsLocationAt(Location location, const Skill& skill) const;
  GameBoardCellModel* GetCellBySKillLocation(const Skill& skill) const;  // null without a location
  bool IsSameLocation(const Skill& skill, const Skill& other) const;

  // --- flips
  bool IsFlippedLocation(Location location) const;
  bool IsFlipped(const Skill& skill) const;
  void KillFlippedCounter(const SkillList& skills);
  bool IsPutThisTurn(std::string_view cardUqId) const;

  // --- children of composite skills
  void AddInvokedCompositeChildSkill(const SkillPtr& skill);
  bool IsInvokedCompositeChild(const Skill& skill) const;
  SkillList GetInvokedCompositeChildSkills(const Skill& skill) const;
  bool IsGeneratedCompositeChildByMetamorphosis(const ISkillDef& definition) const;

  // --- penetration: after FixPenetrateFlag the answer no longer changes in this action
  bool IsPenetrating() const;
  void FixPenetrateFlag();

  // --- amounts written straight into the damage registry
  void RegisterATK(const Decimal& initAtk);
  void RegisterFlipBonus(const Decimal& flipBonus);
  void DrainDMGToOpponent(const Skill& skill, const Decimal& drain);
  void FireWallToSelf(const Decimal& dmg);
  void FireWallToEnemy(const Decimal& dmg);
  void BolideToEnemy(const Skill& skill, const Decimal& dmg, const Decimal& enhancedDmg);
  void ThunderboltToOpponent(const Skill& skill, const Decimal& damage);
  void RegisterThunderboltByConvert(const Decimal& thunderboltDamage);
  void RegisterThunderboltByWedge();
  void WaveDMGToOpponent(const Skill& skill, int wave);
  void SetHpExpand(const Skill& skill, const Decimal& increaseHp);
  void RegisterSacrifice(const Skill& skill, int sacrifice);
  void RegisterCurse(const std::string& skillUqId, const std::string& cardUqId, const Decimal& curseDmg,
                     bool isSimulation);
  void RegisterBackstageEnhance();
  void RegisterBackstageCoercion();
  void RegisterPlacedPieceBuffDebbuff();

  // --- amounts handed to the anti-damage services; nothing in a simulation
  void HealToSelf(const SkillPtr& skill, const Decimal& heal);
  void AddSkillDamage(const SkillPtr& skill, const Decimal& dmg);
  void PoisonToOpponent(const SkillPtr& skill, const Decimal& poison);
  void DrainHealToSelf(const SkillPtr& skill, const Decimal& drain);
  void RegisterThunderboltChakra(const SkillPtr& skill, const Decimal& heal);
  void RegisterFireWallChakra(SkillTarget target, const SkillPtr& skill, const Decimal& heal);
  void RegisterCurseChakra(const SkillPtr& skill, const Decimal& heal);
  void RegisterSkillDmgChakra(const SkillPtr& skill, const Decimal& heal);
  void RegisterAtkChakra(const SkillPtr& skill, const Decimal& heal);

  // --- what each effect produced, by its key: uqid and slot, for a chakra also the interest
  static std::string ToEffectToValueKey(const Skill& skill);
  static std::string ToEffectToValueKeyForChakra(const Skill& skill);
  std::unordered_map<std::string, Decimal> EffectToValue;
  std::unordered_map<std::string, Decimal> SacrificeToValue;

  // --- snapshots and sums
  void SnapshootDMG(DmgType dmgType);
  int TotalDMG_ToOpponent_WithProtection() const;
  bool IsRegisteredSacrifice() const;
  Decimal GetAccumulatedDmg(AccumulateType accumulateType) const;  // of any kind
  Decimal GetAccumulatedDmg(AccumulateType accumulateType, HP_ModifierType kind) const;

  // --- souls
  bool HasSoulDamage(DmgType type) const;
  bool HasSoulUserDamage(DmgType type) const;
  void RegisterDamageByReservation(DmgType type);
  bool HasSkillDamage() const;

  // --- buffs, undead, conversions
  void RegisterBuff(const std::string& uqId, const SkillPtr& skill, const Decimal& value, bool isKeep);
  void RegisterCoercionValue(const std::string& uqId, const SkillPtr& skill, int value);
  const UndeadInfo& GetUndeadInfo(DmgType dmgType) const;
  bool ReqUndeadHealByPoison() const;

  // The skills that the steps of a simulated walk collected but did not run still count for orders.
  void ReportSkillsToOrders(const RoutingVisitor& routing);

  // Removes what a side's defeat at an earlier stage makes impossible.
  void TryToAvoidDamage();

  // --- traps avoided and repaired, by the skill that did it
  void AddAvoidedTrap(const Skill& avoidSkill, const SkillPtr& targetTrap);
  SkillList GetAvoidedTraps(const Skill& avoidSkill) const;
  SkillList GetAllAvoidedTraps() const;
  void AddRepairedTraps(const Skill& repairSkill, const SkillList& targetTraps);
  SkillList GetRepairedTraps(const Skill& repairSkill) const;
  SkillList GetAllRepairedTraps() const;

  // --- cemetery; changes do nothing in a simulation
  void AddToCemetery(const BattleCardPtr& card, Region cardRegion);
  void RemoveFromCemetery(const BattleCardPtr& card);
  void Revival(GameBoardCellModel& cell, const BattleCardPtr& card, TurnStateMachine& machine);
  BattleCardList GetCemetery(Region region, bool exceptFlippedCard) const;
  Region GetOriginalRegion(const Skill& skill) const;
  bool IsRevivedSkill(const Skill& skill) const;

  // --- curses
  bool IsCursedSkill(const Skill& skill) const;
  CursedPiecesInfo GetAllCursedPieces(const BattleCardPtr& placedCard) const;  // by side
  CursedPiecesInfo GetAllUncursedPieces() const;
  CurseSkillsInfo GetAllCurseSkills(const BattleCardPtr& card) const;

  // --- totals of the acting side's hand
  void UpdateBackStageBuffInfo();
  void UpdateBackStageCoercionInfo();
  Decimal GetBackStageBuffTotal(const std::string& uqid) const;
  int GetBackStageCoercionTotal(const std::string& uqid) const;

  // --- clocks, swaps and the rest
  void ModifyClockCount(const Skill& skill, const ChangedClock& modifyInfo);
  bool IsScapeGoatTarget(const Skill& targetSkill) const;
  std::optional<Location> GetScapeGoatTargetLocation(const Skill& targetSkill) const;
  int GetLastCardIndex(PlayerType playerType) const;  // of the acting card in that player's deck, or -1

 private:
  void RegisterChakra(SkillTarget target, const SkillPtr& skill, const Decimal& heal);
  const SwapInfo* FindScapeGoat(const Skill& targetSkill) const;

  // Traps by the uqid of a skill without its composite ending, in the order in which skills came.
  using TrapsBySkill = std::vector<std::pair<std::string, SkillList>>;
  static void AddTraps(TrapsBySkill& traps, const Skill& skill, const SkillList& added);
  static SkillList TrapsOf(const TrapsBySkill& traps, const Skill& skill);
  static SkillList AllTraps(const TrapsBySkill& traps);

  TraverseContext context_ = TraverseContext::NONE;
  Decimal extraHp_self_;
  Decimal extraHp_opponent_;
  RandomSeeds seeds_;
  std::optional<bool> fixedPenetrating_;  // set: no longer changes
  TrapsBySkill avoidedTraps_;
  TrapsBySkill repairedTraps_;
  std::unordered_map<std::string, Decimal> backStageBuffTotal_;
  std::unordered_map<std::string, int> backStageCoercionTotal_;
};

}  // namespace game
