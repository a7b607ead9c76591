/*
 * Runs a battle turn by turn: Draw, PutPiece and Pass each build a BattleAction, let the state
 * machine walk its steps with one ModelVisitor, and then Settle the outcome on decks and cells. A
 * new battle needs Initialize first and then SetDeckRegion. Whose turn it is follows from
 * TurnCount, which PutPiece and Pass raise and Draw does not. PutPiece_Simulation tries a
 * placement on a Clone and settles nothing. Records and collectors are optional.
 */
#include "game/battle/board/game_master.h"

#include <algorithm>

#include "engine/base/saturate.h"
#include "engine/base/snapshot.h"
#include "game/base/crash_report.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/board/action.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/cell_modify_registroy.h"
#include "game/battle/board/invalid_place_exception.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_constant.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Writes what an action has done to a side: what exceeds the total becomes extra HP.
void UpdateDeckModel(BattleDeck& deck, SkillTarget side, ModelVisitor& mVisitor, DamageCalculationContext stage) {
  const DmgType total =
      side == SkillTarget::SELF ? DmgType::SELF_INCLEASED_TOTAL_HP : DmgType::ENEMY_INCLEASED_TOTAL_HP;
  // The total grows first, since the HP below is capped by it. With a total of 1000, an hp of 1200
  // becomes 1000 current and 200 extra; an hp of 800 stays 800 with 0 extra.
  deck.ExpandTotalHP(mVisitor.DmgRegistry.Value(total).ToInt());
  const int hp = mVisitor.CalculateHP(side, stage);
  deck.CurrentHP = std::min(hp, deck.TotalHP);
  deck.UpdateExtraHp(std::max(0, SaturatedDifference(hp, deck.TotalHP)));
}

Routine2Ptr PresentationOf(BattleAction& action) {
  return action.Collector ? action.Holding(action.Collector->Presentation()) : Routine2::Empty();
}

}  // namespace

GameMaster::GameMaster(std::shared_ptr<game::Battle> battle, Services services)
    : Battle(std::move(battle)), model_(std::make_unique<BattleModel>()), services_(std::move(services)) {}

GameMaster::~GameMaster() = default;

// Starts afresh on turn 1. The model is replaced as a whole, registries included, so SetDeckRegion
// has to come after this: it fills those registries and needs both decks.
void GameMaster::Initialize(std::shared_ptr<BattleDeck> player, std::shared_ptr<BattleDeck> opponent,
                            const GameBoardModel& board) {
  PlayersDeck = std::move(player);
  OpponentsDeck = std::move(opponent);
  TurnCount = 1;
  DrawnTurn.clear();
  BattleKPI = game::BattleKPI(*PlayersDeck, services_.Uqids);
  ReversalCountModel = {};
  *model_ = BattleModel();
  model_->Board = board;
}

void GameMaster::SetPresenters(std::shared_ptr<ITurnStatePresentation> steps,
                               std::shared_ptr<IPresentationVisitorFactory> collectors) {
  services_.StepPresentation = std::move(steps);
  services_.CollectorFactory = std::move(collectors);
}

GameBoardModel& GameMaster::Board() const {
  return model_->Board;
}
TurnStateMachine& GameMaster::TStateMachine() const {
  return model_->TStateMachine;
}

// --- sides and turns

void GameMaster::SetDeckRegion() {
  // The side with the initiative is BLACK. The decks get their regions first because
  // PlayersRegion() below reads the region back from the deck.
  PlayersDeck->SetRegion(HasPlayerInitiative ? Region::BLACK : Region::WHITE);
  OpponentsDeck->SetRegion(HasPlayerInitiative ? Region::WHITE : Region::BLACK);
  BattleKPI.PlayersRegion = PlayersRegion();
  RegistryFacade& registries = model_->Registries;
  registries.DragonBloodRegistry.Initialize(*PlayersDeck, *OpponentsDeck);
  // Emptied before it is filled, so that a second call keeps no entries of the earlier one.
  registries.SummonsRegistory = {};
  registries.SummonsRegistory.BuildSummonCache(*PlayersDeck, *OpponentsDeck);
  registries.MetamorphosisRegistry = {};
  registries.MetamorphosisRegistry.BuildMetamorphosisCache(*PlayersDeck, *OpponentsDeck);
}

Region GameMaster::PlayersRegion() const {
  return PlayersDeck ? PlayersDeck->Region : Region::UNKNOWN;
}

Region GameMaster::OpponentsRegion() const {
  return OpponentsDeck ? OpponentsDeck->Region : Region::UNKNOWN;
}

Region GameMaster::CurrentRegion() const {
  const bool isOddTurn = TurnCount % 2 != 0;
  // With the initiative the player moves on odd turns, without it on even ones: on turn 2 without
  // it, false == false gives the player. As SetDeckRegion makes the side with the initiative
  // BLACK, the odd turns are BLACK's.
  return isOddTurn == HasPlayerInitiative ? PlayersRegion() : OpponentsRegion();
}

bool GameMaster::IsAlreadyDrawnThisTurn() const {
  // Draw notes its turn in this list, and the answer turns false again once PutPiece or Pass
  // raises TurnCount.
  return std::ranges::find(DrawnTurn, TurnCount) != DrawnTurn.end();
}

BattleDeck& GameMaster::GetDeckByRegion(Region region) const {
  // Once the regions are set, whatever is not the player's region gives the opponent's deck,
  // UNKNOWN included.
  return region == PlayersRegion() ? *PlayersDeck : *OpponentsDeck;
}

BackStage& GameMaster::GetBackStage(Region region) const {
  return GetDeckByRegion(region).BackStage;
}

GameMaster::Acting GameMaster::ActingDecks() const {
  const Region region = CurrentRegion();
  return {GetDeckByRegion(region), GetDeckByRegion(BattleUtils::Invert(region))};
}

// --- end of the game

bool GameMaster::CheckEndOfGame() const {
  // Qualified because the member of the same name hides the free function.
  return game::CheckEndOfGame(Board(), *PlayersDeck, *OpponentsDeck, HasPlayerInitiative).HasResult();
}

bool GameMaster::UpdateBattleResult(bool isLastWave) {
  return Battle->UpdateBattleResult(Board(), *PlayersDeck, *OpponentsDeck, TurnCount, isLastWave, HasPlayerInitiative);
}

// --- what the actions share

ModelVisitor::Setup GameMaster::VisitorSetup(Region region, const BattleCardPtr& card, const FlipLineList* fList,
                                             TraverseContext context, bool reqRecords) {
  // Self and opponent follow TurnCount, while TurnRegion is what the caller passed; the two agree
  // only when the caller passes the region whose turn it is.
  const Acting decks = ActingDecks();
  return {
      .Context = context,
      .TurnRegion = region,
      .PlayersRegion = PlayersRegion(),
      .TurnCount = TurnCount,
      .Card = card,
      .Deck_self = decks.deck,
      .Deck_opponent = decks.other,
      .FLines = fList,
      .Model = *model_,
      .Battle = *Battle,
      .Constant = *services_.Constant,
      .Records = reqRecords ? Recorder() : nullptr,
      .KPI = &BattleKPI,
  };
}

void GameMaster::Walk(BattleAction& action, Step begin, Step end) {
  // Each walk gets a routing of its own but uses the action's one MVisitor, so what one range of
  // steps gathers is there for the next, as in Pass. MVisitor must be emplaced and Collector set
  // before the call.
  RoutingVisitor& routing = action.AddWalk(*action.MVisitor, TStateMachine(), begin, end);
  routing.Collector = action.Collector.get();
  routing.StepPresentation = services_.StepPresentation.get();
  routing.CollectorFactory = services_.CollectorFactory.get();
  TStateMachine().Traverse(routing);
}

// The action is over: both sides' HP and the cells change.
void GameMaster::Settle(ModelVisitor& mVisitor, DamageCalculationContext stage) {
  BattleDeck& self = *mVisitor.Deck_self;
  BattleDeck& opponent = *mVisitor.Deck_opponent;
  const float selfBefore = self.HPPercent(), opponentBefore = opponent.HPPercent();
  // Registered under the current turn, so Settle has to run before TurnCount is raised.
  model_->Registries.RevengeRegistry.Register(TurnCount, mVisitor.DmgRegistry);
  UpdateDeckModel(self, SkillTarget::SELF, mVisitor, stage);
  UpdateDeckModel(opponent, SkillTarget::ENEMY, mVisitor, stage);
  if (IsRequierdKPILog(mVisitor.Context()) && !mVisitor.IsPassTraverse()) {
    ReversalCountModel.CheckReversal(selfBefore, self.HPPercent(), opponentBefore, opponent.HPPercent());
  }
  mVisitor.CellModifyRegistroy.Modify(Board());
}

// --- the game record

BattleRecords* GameMaster::Recorder() const {
  // A recorder without a start counts as none, so callers need to test just for null.
  return services_.Records && services_.Records->Start() ? services_.Records.get() : nullptr;
}

void GameMaster::OnPreparePvPBattle(const BattleRecordInfo& pvpInfo) {
  if (services_.Records) services_.Records->InitializePvP(*this, pvpInfo, services_.Uqids);
}
void GameMaster::OnPreparePvEBattle(const BattleRecordInfo& info) {
  if (services_.Records) services_.Records->InitializePvE(*this, info, services_.Uqids);
}
void GameMaster::SetBattleStartTime() {
  if (services_.Records) services_.Records->SetStartTime();
}
void GameMaster::SetTurnStartTime() {
  if (services_.Records) services_.Records->SetTurnStartTime();
}

// Tries each hand card on each cell, a twin card with both halves.
void GameMaster::RecordSkillLocations(Region region, BattleRecords& records) {
  // Each trial clones the model: 5 cards on 10 cells make 50 clones, and up to 100 when the cards
  // are twins.
  const auto record = [&](const BattleCardPtr& card, Location cell) {
    const auto simulated = PutPiece_Simulation(region, card, cell);
    const auto info = CardSkillLocationInfo::Of(*simulated->MVisitor, simulated->IsTwinSecond);
    if (info) records.SetCardSkillLocationInfo(*info);
  };
  TwinSkillSelectionRegistry& twins = model_->Registries.TwinSkillSelectionRegistry;
  for (const BattleCardPtr& card : BattleCardList(GetBackStage(region).AllEntries())) {
    const TwinSkillModel* twin = card->Skill_Primary->AsTwin();
    for (Location cell : Board().PuttableCells(region)) {
      if (twin && !twin->IsAlterna()) {
        // The choice is switched in this model, since the simulation reads it here and clones it.
        // It is put back before the second trial, which then runs with the half that was really
        // chosen.
        const std::string chosen = twins.GetCurrentTwinChild(twin->UqId);
        twins.RegisterSelectedTwinChild(*twin, twins.IsSelectedTwinSecond(*twin) ? 0 : 1);  // no choice: the first
        record(card, cell);
        twins.RegisterSelectedTwinChild(twin->UqId, chosen);
      }
      record(card, cell);
    }
  }
}

// --- the three actions

Routine2Ptr GameMaster::Draw(Region region, TraverseContext context) {
  BattleRecords* const records = Recorder();
  model_->Registries.InitializeForTurnStart();
  if (records) records->SetPreDrawSituation(*this);
  DrawnTurn.push_back(TurnCount);
  model_->Registries.DoLazyRemoving();

  const auto action = std::make_shared<BattleAction>();
  const Acting decks = ActingDecks();
  // The snapshots of the filled cells and of HP have to come before the walk and Settle, or they
  // could show the result of this action.
  Board().FilledCells_AtTurnStart = Board().CopyFilledCells();
  model_->AtTurnStart = TurnStartHP::Of(decks.deck, decks.other);
  // A draw encloses nothing, so the visitor gets the action's FLines while they are empty. Their
  // address stays good as long as the shared action lives.
  ModelVisitor& mVisitor = action->MVisitor.emplace(VisitorSetup(
      region, decks.deck.BackStage.LastSubmit(), &action->FLines, context | TraverseContext::DRAWING, true));

  if (services_.CollectorFactory) {
    action->Collector =
        services_.CollectorFactory->CreateForDraw(context, Battle->WaveID, IsPlayersTurn(), action->FLines);
  }
  // An exception ends the walk only: Settle still applies what was gathered up to then. PutPiece
  // and Pass let theirs through to the caller.
  try {
    Walk(*action, Step::START, Step::S2K);
  } catch (const std::exception& error) {  // the turn must go on
    CrashReportHelper::LogException(error);
  }

  Settle(mVisitor, DamageCalculationContext::DRAW);
  model_->Registries.DoLazyRemoving();
  if (records) {
    records->SetPrePutSituation(*this, mVisitor);
    const bool isForServer =
        !IsPlayersTurn() && services_.IsAdvancedAIMode && services_.IsAdvancedAIMode(Battle->WaveID);
    // Compares the caller's own context, without the DRAWING flag that was added for the visitor.
    if (context == TraverseContext::AI_LEARNING || isForServer) RecordSkillLocations(region, *records);
  }
  if (IsRequierdKPILog(context)) BattleKPI.LastTurn = TurnCount;
  return PresentationOf(*action);
}

Routine2Ptr GameMaster::PutPiece(Region region, BattleCardPtr card, Location location, TraverseContext context,
                                 int putTime) {
  // Checked before anything is touched, so a refused card leaves the board and the registries as
  // they were.
  ValidatePlace(region, card);
  Board().FilledCells_AtTurnStart = Board().CopyFilledCells();
  const auto action = std::make_shared<BattleAction>();
  // The reference names the action's own copy, which the visitor points to, and not a temporary.
  const FlipLineList& fList = action->FLines = Board().PutPiece(region, card, location);
  model_->SkillLocationRegistry.Register(*card, location);
  RegistryFacade& registries = model_->Registries;
  registries.SenkiRegistry.Register(region, registries.BackstageSenkiRegistry.GetSenkiByBackstageUqid(card->UqId));

  ModelVisitor& mVisitor =
      action->MVisitor.emplace(VisitorSetup(region, card, &fList, context | TraverseContext::PUTTING, true));
  if (services_.CollectorFactory) {
    action->Collector = services_.CollectorFactory->CreateForPutPiece(context, Battle->WaveID, IsPlayersTurn(), fList);
  }
  // The board already shows the placed and flipped pieces during this walk, which is why a stopped
  // placement has to be undone afterwards.
  Walk(*action, Step::S3A, Step::END);

  // A placement that was stopped gives the enclosed pieces back.
  if (mVisitor.DmgRegistry.Pick(DmgType::FLIP_BONUS) == 0) Board().Undo(fList);
  Settle(mVisitor, DamageCalculationContext::CALUCULATE_ALL);
  mVisitor.Deck_self->BackStage.Submit(card);
  if (BattleRecords* records = Recorder()) records->SetPostPutSituation(*this, mVisitor, location, putTime);
  model_->FlipCounter.AddFlipCount(mVisitor);
  if (IsRequierdKPILog(context)) {
    BattleKPI.AddCellTypePiecePlaced(card->UqId, location);
    BattleKPI.CellPoint += mVisitor.CellPoint;
  }
  // Raised near the end: Settle registers under TurnCount, and CurrentRegion would already name
  // the other side.
  ++TurnCount;
  return PresentationOf(*action);
}

Routine2Ptr GameMaster::Pass(TraverseContext context) {
  BattleRecords* const records = Recorder();
  if (records) records->SetPrePassSituation(*this);
  const Acting decks = ActingDecks();
  Board().FilledCells_AtTurnStart = Board().CopyFilledCells();
  model_->AtTurnStart = TurnStartHP::Of(decks.deck, decks.other);
  const auto action = std::make_shared<BattleAction>();
  // There is no card and there are no lines; FlipCounter turns the missing lines into an entry of
  // 0 flips without a place.
  ModelVisitor& mVisitor = action->MVisitor.emplace(
      VisitorSetup(CurrentRegion(), nullptr, nullptr, context | TraverseContext::PASSING, true));
  if (services_.CollectorFactory) {
    action->Collector = services_.CollectorFactory->Create_For_Pass(context, Battle->WaveID, IsPlayersTurn());
  }
  // A pass walks three separate ranges of steps on the same visitor, where a placement goes from
  // S3A to END without a break.
  Walk(*action, Step::S2A, Step::S2K);
  Walk(*action, Step::S3L, Step::S3L);
  Walk(*action, Step::S4G, Step::END);

  Settle(mVisitor, DamageCalculationContext::CALUCULATE_ALL);
  if (records) records->SetPostPassSituation(mVisitor);
  model_->FlipCounter.AddFlipCount(mVisitor);
  if (IsRequierdKPILog(context)) BattleKPI.LastTurn = TurnCount;
  ++TurnCount;
  return PresentationOf(*action);
}

void GameMaster::ValidatePlace(Region region, const BattleCardPtr& card) const {
  if (!card) throw InvalidPlaceException("card is null.\n");
  if (card->UqId.empty()) throw InvalidPlaceException("card internalID is invalid.\n");
  const BattleDeck& deck = GetDeckByRegion(region);
  if (!deck.BackStage.IsEntried(model_->SkillActivityRegistry, deck.Region, card->UqId)) {
    throw InvalidPlaceException("there's no such a card '" + card->UqId + "' in the entried cards. try again.");
  }
}

// --- trial placements and copies

std::unique_ptr<GameMaster::Simulated> GameMaster::PutPiece_Simulation(Region region, const BattleCardPtr& card,
                                                                       Location location) const {
  // The result owns the clone together with the visitor that refers to it. It stays on the heap
  // because the visitor is given the address of its FLines, which must not move.
  auto simulated = std::make_unique<Simulated>();
  simulated->Model = Clone();
  simulated->IsTwinSecond = model_->Registries.TwinSkillSelectionRegistry.IsSelectedTwinSecond(*card->Skill_Primary);
  simulated->Model->SimulatePutPiece(*simulated, region, card, location);
  return simulated;
}

// Runs on the clone. It walks from S3A to END as PutPiece does but leaves out Settle and Submit.
// That matters because a clone shares its decks with the original, and both of these would change
// the real ones.
void GameMaster::SimulatePutPiece(Simulated& simulated, Region region, const BattleCardPtr& card, Location location) {
  Board().FilledCells_AtTurnStart = Board().CopyFilledCells();
  simulated.FLines = Board().PutPiece(region, card, location);

  // Only the placed card's own skill stands on the cell while the placement is tried.
  const SkillDefList& waiting = TStateMachine().Creating(Step::S3D);
  const auto found = std::ranges::find_if(
      waiting, [&](const SkillDefPtr& definition) { return definition->UqId == card->Skill_Primary->UqId; });
  // Copied out of the list, so that UnRegister below does not depend on the list staying the same
  // during the walk.
  const SkillDefPtr placed = found == waiting.end() ? nullptr : *found;
  if (placed) model_->SkillLocationRegistry.Register(*placed, location);

  simulated.MVisitor.emplace(
      VisitorSetup(region, card, &simulated.FLines, TraverseContext::SIMULATION | TraverseContext::PUTTING, false));
  simulated.Routing.emplace(*simulated.MVisitor, TStateMachine(), Step::S3A, Step::END);
  TStateMachine().Traverse(*simulated.Routing);
  if (placed) model_->SkillLocationRegistry.UnRegister(*placed);
}

std::unique_ptr<GameMaster> GameMaster::Clone() const {
  // Of the services only Constant is carried over, so the copy has no records and no collectors.
  // Battle is copied as a value, which is why clearing IsPvE leaves the original's flag alone.
  auto copy =
      std::make_unique<GameMaster>(std::make_shared<game::Battle>(*Battle), Services{services_.Constant, {}, {}, {}});
  copy->Battle->IsPvE = false;
  // The decks are shared, not copied: a change made to them through the clone reaches the running
  // battle.
  copy->PlayersDeck = PlayersDeck;
  copy->OpponentsDeck = OpponentsDeck;
  copy->HasPlayerInitiative = HasPlayerInitiative;
  copy->TurnCount = TurnCount;
  copy->DrawnTurn = DrawnTurn;
  *copy->model_ = model_->Clone();
  return copy;
}

void GameMaster::Describe(Members& m) {
  m("Battle", Battle)("PlayersDeck", PlayersDeck)("OpponentsDeck", OpponentsDeck);
  m("HasPlayerInitiative", HasPlayerInitiative)("TurnCount", TurnCount)("DrawnTurn", DrawnTurn)("Model", *model_);
  m("BattleKPI", BattleKPI)("ReversalCountModel", ReversalCountModel);
  // The uqids come from services_, which is not stored, so the KPI gets them again once reading is
  // over. A GameMaster that is read into must therefore already have its services.
  m.AfterReading([this] { BattleKPI.UseUqids(services_.Uqids); });
}

const DescribedTypes& GameMaster::StoredTypes() {
  // Built on the first call; later calls return the same object.
  static const DescribedTypes types = [] {
    DescribedTypes all;
    AddClockSkillDefTypes(all);
    AddCardTypes(all);
    return all;
  }();
  return types;
}

}  // namespace game
