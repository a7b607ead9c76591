/*
 * Carries one action through a battle: it binds references to the battle model, so what skills do
 * through it changes that model at once, and adds state that lives only as long as the action. The
 * constructor takes HP and attack as they stand before the action, and skills then add damage
 * entries, infos and kills. CalculateHP works from that early HP and the damage registry, not from
 * the decks. The private Owned part must exist before the references to it are bound, and its
 * anti-damage service is built after all else. Cemetery changes are skipped in a simulation.
 */
#include "game/battle/board/model_visitor.h"

#include <algorithm>
#include <initializer_list>
#include <stdexcept>

#include "game/base/numbers/rounding.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/cell_modify_registroy.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/record/battle_kpi.h"
#include "game/battle/setup/battle_constant.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/skill_words.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/curse_extractor.h"
#include "game/battle/states/curse_registry.h"
#include "game/battle/states/enhanced_skill_registry.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Linear search by the first half of each pair. The result points into the list, so use it before
// the list grows; a const list gives a const pointer, and an unknown id gives null.
template <class List>
auto* FindBySkill(List& list, const std::string& uqId) {
  const auto found = std::ranges::find(list, uqId, &std::ranges::range_value_t<List>::first);
  return found == list.end() ? nullptr : &found->second;
}

}  // namespace

// What belongs to the action alone.
struct ModelVisitor::Owned {
  // Runs before the visitor has members, so all it needs comes from the setup. The protection
  // value handed to the curse registry is the one at the start of the action.
  explicit Owned(const Setup& setup)
      : dmgRegistry(setup.Deck_self.TotalHP, setup.Deck_opponent.TotalHP),
        curseExtractor(setup.Model.TStateMachine, setup.Deck_self, setup.Deck_opponent),
        curse(setup.Model.Registries.ProtectionCounterModel.GetTotalProtectionValue(
            setup.TurnRegion, setup.Model.SkillActivityRegistry, AntiDamageInterest::DragonScale)) {}

  DamageRegistry dmgRegistry;
  game::ConversionRegistry conversionRegistry;
  game::EnhancedSkillRegistry enhancedSkillRegistry;
  game::CellModifyRegistroy cellModifyRegistroy;
  game::CurseExtractor curseExtractor;
  CurseRegistry curse;

  // Made last, for it looks at all the rest of the visitor.
  union ServiceRoom {
    // Builds nothing: the union only reserves room, so that the visitor can bind its reference to
    // the service before the service exists.
    ServiceRoom() {}
    // A union can't tell whether its member was ever built, so ~Owned destroys the service
    // instead.
    ~ServiceRoom() {}
    game::AntiDamageSkillService service;
  } room;
  // Stays false when the visitor's constructor throws before the service is built; the destructor
  // then leaves the raw room alone.
  bool hasService = false;

  // To be called once for each Owned, since a second call would build over a living service. The
  // flag is set after the construction, so a throwing constructor doesn't leave it true.
  void MakeService(ModelVisitor& mVisitor) {
    new (&room.service) game::AntiDamageSkillService(mVisitor);
    hasService = true;
  }
  // The body runs before the members are destroyed, so the service goes while the registries
  // beside it are still there.
  ~Owned() {
    if (hasService) room.service.~AntiDamageSkillService();
  }

  // Of a visitor outside a battle.
  struct NoBattle {
    BattleModel model;
    game::Battle battle;
    BattleDeck opponent;
  };
  // Null for a visitor within a battle. Otherwise it owns the model, battle and opponent that the
  // visitor's references point to.
  std::unique_ptr<NoBattle> noBattle;
};

// The visitor of a real action: the setup's model, decks and battle are borrowed and must outlive
// it.
ModelVisitor::ModelVisitor(const Setup& setup) : ModelVisitor(setup, std::make_unique<Owned>(setup)) {}

// For asking about a deck with no battle around it. Model, battle and opponent are default-made,
// there is no card and there are no flip lines, so the flip bonus is 1; without a KPI object
// nothing is counted.
ModelVisitor::ModelVisitor(Region region, BattleDeck& deck, const IBattleConstant& constant)
    : ModelVisitor([&] {
        // On the heap, because the setup refers to its parts: moving the pointer into Owned later
        // leaves their addresses as they were.
        auto noBattle = std::make_unique<Owned::NoBattle>();
        const Setup setup{.Context = TraverseContext::NONE,
                          .TurnRegion = region,
                          .PlayersRegion = region,
                          .TurnCount = 0,
                          .Card = nullptr,
                          .Deck_self = deck,
                          .Deck_opponent = noBattle->opponent,
                          .FLines = nullptr,
                          .Model = noBattle->model,
                          .Battle = noBattle->battle,
                          .Constant = constant,
                          .Records = nullptr,
                          .KPI = nullptr};
        // Owned reads the model and both decks while it is being built, so noBattle is handed over
        // only afterwards.
        auto owned = std::make_unique<Owned>(setup);
        owned->noBattle = std::move(noBattle);
        return std::pair(setup, std::move(owned));
      }()) {}

// Takes both halves from one value, because the lambda above has to make the setup and its owner
// together. The pair lives until the delegated constructor is done.
ModelVisitor::ModelVisitor(std::pair<Setup, std::unique_ptr<Owned>> start)
    : ModelVisitor(start.first, std::move(start.second)) {}

// The references into Owned need owned_ to be initialized first. Members follow their order of
// declaration in the class, not the order of this list, so keep owned_ ahead of them there.
ModelVisitor::ModelVisitor(const Setup& setup, std::unique_ptr<Owned> owned)
    : owned_(std::move(owned)),
      Registries(setup.Model.Registries),
      Board(setup.Model.Board),
      Battle(setup.Battle),
      Constant(setup.Constant),
      FlipCounter(setup.Model.FlipCounter),
      SkillActivityRegistry(setup.Model.SkillActivityRegistry),
      SkillLocationRegistry(setup.Model.SkillLocationRegistry),
      ClockSkillWatcherRegistry(setup.Model.ClockSkillWatcherRegistry),
      AntiDamageSkillRegistry(setup.Model.AntiDamageSkillRegistry),
      TrapComboStatusManager(setup.Model.TrapComboStatusManager),
      CurseExtractor(owned_->curseExtractor),
      AtTurnStart(setup.Model.AtTurnStart),
      HeatDamage(setup.Model.HeatDamage),
      HasRegisteredOpeningHands(setup.Model.HasRegisteredOpeningHands),
      BattleRecords(setup.Records),
      BattleKPI(setup.KPI),
      TurnRegion(setup.TurnRegion),
      PlayersRegion(setup.PlayersRegion),
      OpponentsRegion(BattleUtils::Invert(setup.PlayersRegion)),
      TurnCount(setup.TurnCount),
      Card(setup.Card),
      Deck_self(&setup.Deck_self),
      Deck_opponent(&setup.Deck_opponent),
      FLines(setup.FLines),
      FilledCell_BeforePutPiece(setup.Model.Board.FilledCells_AtTurnStart),
      DmgRegistry(owned_->dmgRegistry),
      ConversionRegistry(owned_->conversionRegistry),
      AntiDamageSkillService(owned_->room.service),
      EnhancedSkillRegistry(owned_->enhancedSkillRegistry),
      CellModifyRegistroy(owned_->cellModifyRegistroy),
      Curse(owned_->curse),
      context_(setup.Context),
      seeds_(setup.Battle.BattleNO, setup.TurnCount, setup.Battle.WaveID) {
  // Comes before the next line, so that the wedge snapshot is taken with the consume infos already
  // cleared.
  Registries.WedgeRegistry.ClearConsumeInfos(SkillActivityRegistry);
  WedgeInfos_BeforePutPiece = Registries.WedgeRegistry.WedgeInfos();
  ICedPieces_BeforePutPiece = SkillLocationRegistry.GetAllIcedPiece();
  if (Card) ATK_Init = Card->ATK;
  // The HP of both sides is kept as it was before the action. CalculateHP starts from these
  // values, so asking for several stages in turn doesn't count the same damage twice.
  Self_CurrentHP_BeforeATK = Deck_self->CurrentHP;
  Self_TotalHP_BeforeATK = Deck_self->TotalHP;
  extraHp_self_ = Deck_self->CurrentExtraHp();
  Opponent_CurrentHP_BeforeATK = Deck_opponent->CurrentHP;
  Opponent_TotalHP_BeforeATK = Deck_opponent->TotalHP;
  extraHp_opponent_ = Deck_opponent->CurrentExtraHp();
  // Without flip lines the factor is 1, which leaves the product in ATK_Bonus unchanged.
  DmgRegistry.Register(DmgType::FLIP_BONUS, FLines ? FlipBonusOf(FLines->Flips().size()) : Decimal(1));
  // Until here the AntiDamageSkillService reference names raw memory, so nothing earlier in the
  // constructor may use it.
  owned_->MakeService(*this);
}

// Defaulted here and not in the header, because destroying the unique_ptr needs the full
// definition of Owned.
ModelVisitor::~ModelVisitor() = default;

int ModelVisitor::WaveID() const {
  return Battle.WaveID;
}

// --- HP and attack

int ModelVisitor::CalculateHP(SkillTarget target, DamageCalculationContext context) const {
  // SELF is the side that acts, not necessarily the player. The context is passed on to the damage
  // registry to choose the stage, and neither deck is written. Targets other than SELF and ENEMY
  // throw.
  switch (target) {
    case SkillTarget::SELF:
      return KWMath::RoundDecimalToInt(DmgRegistry.Calculate(Self_CurrentHP_BeforeATK, extraHp_self_, target, context));
    case SkillTarget::ENEMY:
      return KWMath::RoundDecimalToInt(
          DmgRegistry.Calculate(Opponent_CurrentHP_BeforeATK, extraHp_opponent_, target, context));
    default:
      throw std::invalid_argument("invalid target: " + std::string(EnumName(target)));
  }
}

// The three bonuses multiply: flip 1.5, cell 2 and buff 1 make 3.
Decimal ModelVisitor::ATK_Bonus() const {
  return DmgRegistry.Value(DmgType::FLIP_BONUS) * DmgRegistry.Value(DmgType::CELL_BUFF) *
         DmgRegistry.Value(DmgType::BUFF_BONUS);
}

// The cells filled when the turn began, plus the head of the flip lines if there is one: four
// cells and a head give five. The pointers are borrowed from the board and the flip lines.
std::vector<const GameBoardCellModel*> ModelVisitor::FilledCells_AtSkillInvoking() const {
  std::vector<const GameBoardCellModel*> cells;
  for (const GameBoardCellModel& cell : Board.FilledCells_AtTurnStart) cells.push_back(&cell);
  if (FLines && FLines->Head()) cells.push_back(FLines->Head());
  return cells;
}

// --- chance and statistics

RandomSeed ModelVisitor::GetRandomSeed(std::string_view skillUqID, bool isSkillPrimary) const {
  // The battle number, turn count and wave were fixed in the constructor; the skill's uqid and the
  // primary flag are added here. Asking again within the action passes the same inputs.
  return seeds_.Of(skillUqID, isSkillPrimary);
}

// There is no skill to name, so the id is empty. The cell's location isn't an input either: two
// question cells in one action ask with the same values.
RandomSeed ModelVisitor::GetRandomSeedForQuestionCell() const {
  return seeds_.Of({}, false);
}

// Counts only on the player's own turn, whereas AddGenerativeForKPI counts for both sides. Without
// a KPI object, or in a context that needs no KPI log, neither does anything.
void ModelVisitor::AddSkillInvokeTimes(const Skill& skill) {
  if (BattleKPI && IsRequierdKPILog(context_) && IsPlayersTurn()) BattleKPI->AddSkillInvokeTimes(skill);
}

void ModelVisitor::AddGenerativeForKPI(const GenerativeInfo& generative, int turn) {
  if (BattleKPI && IsRequierdKPILog(context_)) BattleKPI->AddGenerative(generative, turn);
}

// --- life of skills

void ModelVisitor::ForceResetActivity(const Skill& skill) {
  // This and the calls below write to the model's own registry, so the change outlasts the
  // visitor.
  SkillActivityRegistry.ForceResetActivity(skill);
}
void ModelVisitor::Kill(const Skill& skill) {
  SkillActivityRegistry.Kill(skill);
}
void ModelVisitor::Wait(const Skill& aura) {
  SkillActivityRegistry.Wait(aura);
}
void ModelVisitor::Avoid(const Skill& skill) {
  SkillActivityRegistry.Avoid(skill);
}
void ModelVisitor::ScapeGoat(const Skill& skill) {
  SkillActivityRegistry.ScapeGoat(skill);
}
void ModelVisitor::Ice(const Skill& skill) {
  SkillActivityRegistry.Ice(skill);
}
void ModelVisitor::DeIce(const Skill& skill) {
  SkillActivityRegistry.DeIce(skill);
}
void ModelVisitor::Repair(const Skill& skill) {
  SkillActivityRegistry.Repair(skill);
}
bool ModelVisitor::IsStarted(const Skill& skill) const {
  return SkillActivityRegistry.IsStarted(skill);
}
bool ModelVisitor::IsFrozen(const Skill& skill) const {
  return SkillActivityRegistry.IsFrozen(skill);
}
bool ModelVisitor::IsPrevented(const Skill& skill) const {
  return SkillActivityRegistry.IsPrevented(skill);
}
bool ModelVisitor::IsDead(const Skill& skill) const {
  return SkillActivityRegistry.IsDead(skill);
}
// A skill that is no aura is neither active nor waiting here, so a false answer doesn't mean that
// IsWaitingAura is true.
bool ModelVisitor::IsActivateAura(const Skill& aura) const {
  return aura.IsAura() && SkillActivityRegistry.IsActivateAura(aura);
}
bool ModelVisitor::IsWaitingAura(const Skill& aura) const {
  return aura.IsAura() && SkillActivityRegistry.IsWaitingAura(aura);
}

// --- where skills stand

std::optional<Location> ModelVisitor::GetSkillLocation(const Skill& skill) const {
  return SkillLocationRegistry.GetLocation(skill);
}
std::optional<Location> ModelVisitor::GetSkillLocation(const ISkillDef& definition) const {
  return SkillLocationRegistry.GetLocation(definition);
}
bool ModelVisitor::HasLocation(const Skill& skill) const {
  return SkillLocationRegistry.HasLocation(skill);
}
bool ModelVisitor::HasLocation(const ISkillDef& definition) const {
  return SkillLocationRegistry.HasLocation(definition);
}
bool ModelVisitor::IsLocationAt(Location location, const Skill& skill) const {
  return SkillLocationRegistry.IsLocationAt(location, skill);
}

// Null when the skill has no location. The pointer leads to the battle's own cell, so writing
// through it changes the board.
GameBoardCellModel* ModelVisitor::GetCellBySKillLocation(const Skill& skill) const {
  const std::optional<Location> location = GetSkillLocation(skill);
  return location ? &Board.GetCellByLocation(*location) : nullptr;
}

// Two skills that both lack a location don't count as standing together, hence the check before
// the comparison.
bool ModelVisitor::IsSameLocation(const Skill& skill, const Skill& other) const {
  const std::optional<Location> location = GetSkillLocation(skill);
  return location && location == GetSkillLocation(other);
}

// --- flips

bool ModelVisitor::IsFlippedLocation(Location location) const {
  return FLines && FLines->Flipped(location);
}

// Judged by the cell the skill stands on now. Without flips or without a location the answer is
// false.
bool ModelVisitor::IsFlipped(const Skill& skill) const {
  if (!FLines || FLines->IsEmpty()) return false;
  const std::optional<Location> location = GetSkillLocation(skill);
  return location && FLines->Flipped(*location);
}

void ModelVisitor::KillFlippedCounter(const SkillList& skills) {
  // The counter of a piece that came into play in this action outlives the flip of its own piece.
  const auto isSpared = [&](const Skill& skill) {
    const auto isOther = [&](const SkillPtr& generated) {
      return generated && !SkillUtils::NearlyEquals(*generated->SkillDef(), *skill.SkillDef());
    };
    // With no summons and no revivals both all_of calls hold, so nothing is spared.
    return !std::ranges::all_of(SummonInfos, isOther, &GenerativeInfo::GeneratedSkill_Primary) ||
           !std::ranges::all_of(RevivalInfos, isOther, &RevivalInfo::RevivedSkill_Primary);
  };
  // Walks a copy, so the loop stays valid even if a kill changes the list that the caller passed
  // in.
  for (const SkillPtr& skill : SkillList(skills)) {
    if (IsFlipped(*skill) && !isSpared(*skill)) Kill(*skill);
  }
}

// In a draw the card of the action is not a placed one, so the answer is false. An empty id never
// matches.
bool ModelVisitor::IsPutThisTurn(std::string_view cardUqId) const {
  return !IsDrawingTraverse() && !cardUqId.empty() && Card && Card->UqId == cardUqId;
}

// --- children of composite skills

void ModelVisitor::AddInvokedCompositeChildSkill(const SkillPtr& skill) {
  InvokedCompositeChildSkill.push_back(skill);
}

bool ModelVisitor::IsInvokedCompositeChild(const Skill& skill) const {
  return std::ranges::any_of(InvokedCompositeChildSkill, [&](const SkillPtr& child) { return *child == skill; });
}

// A child is recognised by its uqid containing that of the composite skill, at whatever position.
// New uqid formats must keep this.
SkillList ModelVisitor::GetInvokedCompositeChildSkills(const Skill& skill) const {
  SkillList children;
  std::ranges::copy_if(InvokedCompositeChildSkill, std::back_inserter(children),
                       [&](const SkillPtr& child) { return child->UqId().find(skill.UqId()) != std::string::npos; });
  return children;
}

// Both must hold: a child with this uqid was invoked in this action, and its parent skill is among
// those generated by a metamorphosis.
bool ModelVisitor::IsGeneratedCompositeChildByMetamorphosis(const ISkillDef& definition) const {
  return !MetamorphosisInfos.empty() && std::ranges::any_of(InvokedCompositeChildSkill, [&](const SkillPtr& child) {
    return child->UqId() == definition.UqId;
  }) && ContainsGeneratedPrimarySkillById(MetamorphosisInfos, definition.ParentSkillId);
}

// --- penetration

bool ModelVisitor::IsPenetrating() const {
  // Once fixed, the flag wins. Before that the answer is worked out anew from the skill activity,
  // so it can change as skills are killed during the action.
  if (fixedPenetrating_) return *fixedPenetrating_;
  return Registries.PenetrateRegistory.IsPenetrating(SkillActivityRegistry, TurnRegion,
                                                     Card ? Card->Tribe : Tribe::UNKNOWN);
}

// A second call changes nothing, since IsPenetrating already returns the fixed value.
void ModelVisitor::FixPenetrateFlag() {
  fixedPenetrating_ = IsPenetrating();
}

// --- traps

void ModelVisitor::AddAvoidedTrap(const Skill& avoidSkill, const SkillPtr& targetTrap) {
  if (targetTrap) AddTraps(avoidedTraps_, avoidSkill, {targetTrap});
}
SkillList ModelVisitor::GetAvoidedTraps(const Skill& avoidSkill) const {
  return TrapsOf(avoidedTraps_, avoidSkill);
}
SkillList ModelVisitor::GetAllAvoidedTraps() const {
  return AllTraps(avoidedTraps_);
}
void ModelVisitor::AddRepairedTraps(const Skill& repairSkill, const SkillList& targetTraps) {
  if (!targetTraps.empty()) AddTraps(repairedTraps_, repairSkill, targetTraps);
}
SkillList ModelVisitor::GetRepairedTraps(const Skill& repairSkill) const {
  return TrapsOf(repairedTraps_, repairSkill);
}
SkillList ModelVisitor::GetAllRepairedTraps() const {
  return AllTraps(repairedTraps_);
}

// The children of a composite skill share what it did.
void ModelVisitor::AddTraps(TrapsBySkill& traps, const Skill& skill, const SkillList& added) {
  // The key is the uqid without its composite postfix; TrapsOf must trim in the same way or it
  // won't find the entry. Traps are appended without a check for duplicates.
  std::string uqId = SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId());
  SkillList* list = FindBySkill(traps, uqId);
  if (!list) list = &traps.emplace_back(std::move(uqId), SkillList()).second;
  list->insert(list->end(), added.begin(), added.end());
}

SkillList ModelVisitor::TrapsOf(const TrapsBySkill& traps, const Skill& skill) {
  const SkillList* list = FindBySkill(traps, SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId()));
  return list ? *list : SkillList();
}

// Grouped by skill in the order of their first entry: if A adds t1, B adds t2 and A adds t3, the
// result is t1, t3, t2. A trap under two skills appears twice.
SkillList ModelVisitor::AllTraps(const TrapsBySkill& traps) {
  SkillList all;
  for (const auto& [skill, list] : traps) all.insert(all.end(), list.begin(), list.end());
  return all;
}

// --- cemetery

void ModelVisitor::AddToCemetery(const BattleCardPtr& card, Region cardRegion) {
  // A simulation leaves both the cemetery and FlippedCards alone. Otherwise the two change
  // together, because GetCemetery subtracts one from the other.
  if (IsSimulation()) return;
  Registries.Cemetery.Add(card, cardRegion, Registries.SummonsRegistory, Registries.MetamorphosisRegistry);
  FlippedCards.push_back(card);
}

void ModelVisitor::RemoveFromCemetery(const BattleCardPtr& card) {
  if (IsSimulation()) return;
  Registries.Cemetery.Remove(*card, Registries.SummonsRegistory, Registries.MetamorphosisRegistry);
  // Compares the cards themselves and not their pointers, so another object for an equal card is
  // removed too.
  std::erase_if(FlippedCards, [&](const BattleCardPtr& flipped) { return *flipped == *card; });
}

void ModelVisitor::Revival(GameBoardCellModel& cell, const BattleCardPtr& card, TurnStateMachine& machine) {
  if (!IsSimulation()) Registries.Cemetery.Revival(cell, card, *this, machine);
}

// With exceptFlippedCard set, cards that this action sent to the cemetery are left out, so what
// remains was there before it. Works on its own list, so the registry keeps its cards.
BattleCardList ModelVisitor::GetCemetery(Region region, bool exceptFlippedCard) const {
  BattleCardList cards = Registries.Cemetery.GetCemetery(region);
  if (exceptFlippedCard) {
    std::erase_if(cards, [&](const BattleCardPtr& card) {
      return std::ranges::any_of(FlippedCards, [&](const BattleCardPtr& flipped) { return *flipped == *card; });
    });
  }
  return cards;
}

Region ModelVisitor::GetOriginalRegion(const Skill& skill) const {
  return Registries.Cemetery.GetOriginalRegion(skill.UqId(), skill.Region());
}

// Compares uqids with the primary skill of each revival; entries without one are passed over.
bool ModelVisitor::IsRevivedSkill(const Skill& skill) const {
  return std::ranges::any_of(RevivalInfos, [&](const RevivalInfo& info) {
    return info.RevivedSkill_Primary && info.RevivedSkill_Primary->UqId() == skill.UqId();
  });
}

// --- curses

bool ModelVisitor::IsCursedSkill(const Skill& skill) const {
  // The activity registry is passed with each call, so the extractor sees kills and freezes made
  // earlier in this action.
  return CurseExtractor.IsCursedSkill(SkillActivityRegistry, skill);
}
CursedPiecesInfo ModelVisitor::GetAllCursedPieces(const BattleCardPtr& placedCard) const {
  return CurseExtractor.GetAllCursedPieces(SkillActivityRegistry, placedCard);
}
CursedPiecesInfo ModelVisitor::GetAllUncursedPieces() const {
  return CurseExtractor.GetAllUncursedPieces(SkillActivityRegistry);
}
CurseSkillsInfo ModelVisitor::GetAllCurseSkills(const BattleCardPtr& card) const {
  return CurseExtractor.GetAllCurseSkills(SkillActivityRegistry, card);
}

// --- totals of the acting side's hand

void ModelVisitor::UpdateBackStageBuffInfo() {
  // Stores the totals of the hand as they are now. Later buffs show only after another call, and a
  // card that has left the hand keeps its last value.
  for (const BattleCardPtr& card : Deck_self->BackStage.AllEntries()) {
    backStageBuffTotal_[card->UqId] = Registries.BuffRegistry.GetBuffTotal(card->UqId);
  }
}

void ModelVisitor::UpdateBackStageCoercionInfo() {
  for (const BattleCardPtr& card : Deck_self->BackStage.AllEntries()) {
    backStageCoercionTotal_[card->UqId] = Registries.BuffRegistry.GetCoercion(card->UqId);
  }
}

// A card that was never recorded gets 1, while GetBackStageCoercionTotal gives 0 for it.
Decimal ModelVisitor::GetBackStageBuffTotal(const std::string& uqid) const {
  const auto found = backStageBuffTotal_.find(uqid);
  return found == backStageBuffTotal_.end() ? Decimal(1) : found->second;
}

int ModelVisitor::GetBackStageCoercionTotal(const std::string& uqid) const {
  const auto found = backStageCoercionTotal_.find(uqid);
  return found == backStageCoercionTotal_.end() ? 0 : found->second;
}

// --- clocks, swaps and the rest

void ModelVisitor::ModifyClockCount(const Skill& skill, const ChangedClock& modifyInfo) {
  // Whether a cell caused the change is read from the skill's id: "CELL" anywhere in it sends the
  // entry to the list of changes by cells.
  const bool isByCell = skill.Id().find("CELL") != std::string::npos;
  (isByCell ? ChangedClockCountByCell : ChangedClockCount).push_back(modifyInfo);
}

// The first swap for the target wins. The pointer leads into SwapList_SG, so don't keep it while
// swaps are being added.
const SwapInfo* ModelVisitor::FindScapeGoat(const Skill& targetSkill) const {
  const auto found = std::ranges::find_if(SwapList_SG, [&](const SwapInfo& swap) {
    return swap.targetSkill && swap.targetSkill->UqId() == targetSkill.UqId();
  });
  return found == SwapList_SG.end() ? nullptr : &*found;
}

bool ModelVisitor::IsScapeGoatTarget(const Skill& targetSkill) const {
  return FindScapeGoat(targetSkill) != nullptr;
}

// Empty in two cases: there is no swap for this skill, or the swap found has no location.
std::optional<Location> ModelVisitor::GetScapeGoatTargetLocation(const Skill& targetSkill) const {
  const SwapInfo* swap = FindScapeGoat(targetSkill);
  return swap ? swap->targetLocation : std::nullopt;
}

int ModelVisitor::GetLastCardIndex(PlayerType playerType) const {
  // -1 also covers an action without a card and any player type but PLAYER and OPPONENT.
  if (!Card || (playerType != PlayerType::PLAYER && playerType != PlayerType::OPPONENT)) return -1;
  // Turns player and opponent into acting and other side. On the opponent's turn, OPPONENT gives
  // false == false, hence Deck_self; PLAYER gives true == false, hence Deck_opponent.
  const BattleDeck* deck = (playerType == PlayerType::PLAYER) == IsPlayersTurn() ? Deck_self : Deck_opponent;
  return deck ? deck->GetIndexByCardUqId(Card->UqId) : -1;
}

void ModelVisitor::ReportSkillsToOrders(const RoutingVisitor& routing) {
  // Reports step by step in this order, and skills invoked in steps outside the list are not
  // reported. The routing must have its invoked skills by now, and the registry is the one of the
  // acting side.
  for (Step step : {Step::S4L, Step::S5F, Step::S7F, Step::S8F, Step::S7B, Step::S9B, Step::S9G}) {
    for (const SkillPtr& skill : routing.Invoked(step)) {
      Registries.OrderRegistry(TurnRegion).AddInvokedSkill(*skill, *this);
    }
  }
}

}  // namespace game
