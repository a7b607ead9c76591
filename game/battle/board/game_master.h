// One battle: the only entry for a draw, a placement and a pass, and the answers between them.
#pragma once

#include <memory>
#include <vector>

#include "game/battle/board/model_visitor.h"
#include "game/battle/board/presentation.h"
#include "game/battle/fwd.h"

namespace game {

class GameMaster {
 public:
  // Whom a battle reports to and asks. All may be null.
  struct Services {
    std::shared_ptr<BattleRecords> Records;
    std::shared_ptr<ITurnStatePresentation> StepPresentation;
    std::shared_ptr<IPresentationVisitorFactory> CollectorFactory;
  };

  explicit GameMaster(std::shared_ptr<game::Battle> battle, Services services = {});
  ~GameMaster();
  GameMaster(const GameMaster&) = delete;
  GameMaster& operator=(const GameMaster&) = delete;

  void Initialize(std::shared_ptr<BattleDeck> player, std::shared_ptr<BattleDeck> opponent, GameBoardModel board);

  // --- the three actions; what they return shows what has already happened
  RoutinePtr Draw(Region region, TraverseContext context);
  RoutinePtr PutPiece(Region region, const BattleCardPtr& card, int col, int row, TraverseContext context, int putTime);
  RoutinePtr Pass(TraverseContext context);

  // Throws InvalidPlaceException when the card may not be placed from the hand.
  void ValidatePlace(Region region, const BattleCardPtr& card) const;

  // What a placement would bring about, tried on a copy.
  struct Simulated;
  std::unique_ptr<Simulated> PutPiece_Simulation(Region region, const BattleCardPtr& card, Location location) const;

  // --- copies
  std::unique_ptr<GameMaster> Clone() const;     // for trial placements: decks are shared and only read
  std::unique_ptr<GameMaster> FullCopy() const;  // a battle of its own, without record and presentation

  // --- sides and turns; BLACK always moves first
  void SetPlayerInitiative(bool value) { HasPlayerInitiative = value; }
  void SetDeckRegion();
  Region PlayersRegion() const;
  Region OpponentsRegion() const;
  Region CurrentRegion() const;
  bool IsPlayersTurn() const { return CurrentRegion() == PlayersRegion(); }
  bool IsAlreadyDrawnThisTurn() const;
  BattleDeck& GetDeckByRegion(Region region) const;
  std::vector<Location> PuttableCells(Region region) const;

  // --- end of the game
  bool CheckEndOfGame() const;
  bool UpdateBattleResult(bool isLastWave);

  // The context of one action; `filledCells` are the pieces that lay before it.
  std::unique_ptr<ModelVisitor> CreateModelVisitor(Region region, const BattleCardPtr& card, const FlipLineList* fList,
                                                   bool reqRecords);

  void Describe(Members& m);

  std::shared_ptr<game::Battle> Battle;
  std::shared_ptr<BattleDeck> PlayersDeck;
  std::shared_ptr<BattleDeck> OpponentsDeck;
  bool HasPlayerInitiative = false;
  int TurnCount = 1;
  std::vector<int> DrawnTurn;

 private:
  struct Model;  // board, step graph, registries and counters: what a copy copies
  std::unique_ptr<Model> model_;
  Services services_;

 public:
  GameBoardModel& Board() const;
  TurnStateMachine& TStateMachine() const;
  RegistryFacade& Registries() const;
  Model& model() const { return *model_; }
};

}  // namespace game
