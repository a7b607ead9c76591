// One battle: the only entry for a draw, a placement and a pass, and the answers between them.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/describe.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/presentation.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/fwd.h"
#include "game/battle/record/battle_kpi.h"

namespace engine {
class DescribedTypes;
}

namespace game {

class BattleAction;
struct BattleRecordInfo;

class GameMaster {
 public:
  // What a battle works with beside itself. Who records and who shows it may be null.
  struct Services {
    std::shared_ptr<const IBattleConstant> Constant;
    std::shared_ptr<BattleRecords> Records;
    std::shared_ptr<ITurnStatePresentation> StepPresentation;
    std::shared_ptr<IPresentationVisitorFactory> CollectorFactory;
    const MasterUqidRegistry* Uqids = nullptr;  // outlives the battle; null: cards have kept their uqids
    // Whether a server plays the opponent of this wave. Its record tells where its hand cards would fire their skills.
    std::function<bool(int waveId)> IsAdvancedAIMode{};
  };

  GameMaster(std::shared_ptr<game::Battle> battle, Services services);
  ~GameMaster();
  GameMaster(const GameMaster&) = delete;
  GameMaster& operator=(const GameMaster&) = delete;

  void Initialize(std::shared_ptr<BattleDeck> player, std::shared_ptr<BattleDeck> opponent,
                  const GameBoardModel& board);

  // Who shows the actions from now on; null: nobody.
  void SetPresenters(std::shared_ptr<ITurnStatePresentation> steps,
                     std::shared_ptr<IPresentationVisitorFactory> collectors);

  // --- the three actions. The model has changed when they return; the routine only shows what has happened.
  // It keeps the action's visitors alive, and must not be played once this battle is gone.
  Routine2Ptr Draw(Region region, TraverseContext context);
  Routine2Ptr PutPiece(Region region, BattleCardPtr card, Location location, TraverseContext context, int putTime);
  Routine2Ptr Pass(TraverseContext context);

  // Throws InvalidPlaceException when the card may not be placed from the hand.
  void ValidatePlace(Region region, const BattleCardPtr& card) const;

  // What a placement would bring about, tried on a copy.
  struct Simulated;
  std::unique_ptr<Simulated> PutPiece_Simulation(Region region, const BattleCardPtr& card, Location location) const;

  // --- copies
  std::unique_ptr<GameMaster> Clone() const;  // for trial placements: decks are shared and only read

  // --- the game record, if there is one. It is written from its start on.
  void OnPreparePvPBattle(const BattleRecordInfo& pvpInfo);
  void OnPreparePvEBattle(const BattleRecordInfo& info);
  void SetBattleStartTime();
  void SetTurnStartTime();

  // --- sides and turns: BLACK always moves first
  void SetPlayerInitiative(bool value) { HasPlayerInitiative = value; }
  void SetDeckRegion();
  Region PlayersRegion() const;
  Region OpponentsRegion() const;
  Region CurrentRegion() const;
  bool IsPlayersTurn() const { return CurrentRegion() == PlayersRegion(); }
  bool IsAlreadyDrawnThisTurn() const;
  BattleDeck& GetDeckByRegion(Region region) const;  // the opponent's for what is not the player's side
  BackStage& GetBackStage(Region region) const;

  // --- end of the game
  bool CheckEndOfGame() const;
  bool UpdateBattleResult(bool isLastWave);  // writes the result when the game has ended

  // The context of an action of the side whose turn it is.
  ModelVisitor::Setup VisitorSetup(Region region, const BattleCardPtr& card, const FlipLineList* fList,
                                   TraverseContext context, bool reqRecords);

  std::shared_ptr<game::Battle> Battle;
  std::shared_ptr<BattleDeck> PlayersDeck;
  std::shared_ptr<BattleDeck> OpponentsDeck;
  bool HasPlayerInitiative = false;
  int TurnCount = 1;
  std::vector<int> DrawnTurn;  // the turns in which a draw was made
  game::BattleKPI BattleKPI;
  game::ReversalCountModel ReversalCountModel;

  BattleModel& Model() const { return *model_; }
  GameBoardModel& Board() const;
  TurnStateMachine& TStateMachine() const;
  const Services& services() const { return services_; }

  void Describe(Members& m);
  static const DescribedTypes& StoredTypes();  // the classes in a stored battle

 private:
  struct Acting {
    BattleDeck& deck;
    BattleDeck& other;
  };
  Acting ActingDecks() const;
  void Walk(BattleAction& action, Step begin, Step end);
  void Settle(ModelVisitor& mVisitor, DamageCalculationContext stage);
  BattleRecords* Recorder() const;  // null: nothing is recorded
  void RecordSkillLocations(Region region, BattleRecords& records);
  void SimulatePutPiece(Simulated& simulated, Region region, const BattleCardPtr& card, Location location);

  std::unique_ptr<BattleModel> model_;
  Services services_;
};

// The copy keeps alive what the visitor refers to.
struct GameMaster::Simulated {
  std::unique_ptr<GameMaster> Model;
  FlipLineList FLines;
  std::optional<ModelVisitor> MVisitor;
  std::optional<RoutingVisitor> Routing;
  bool IsTwinSecond = false;  // the second half of a twin skill was chosen
};

}  // namespace game
