// What leads the player through a battle: the first one, the lesson on how to battle, the lessons on openings, and in
// any quest the panels and recommended cards of its stage. It lasts as long as the battle scene.
#pragma once

#include <optional>

#include "engine/base/json.h"
#include "game/battle/guide/standard_moves.h"
#include "game/definitions/battles/game_mode.h"
#include "game/screens/battle/guide/guide_stage.h"
#include "game/stage/sequence/stage_scene.h"

namespace game {

class BattleGuide final : public IStageGuide, public IGuidedMoves {
 public:
  explicit BattleGuide(GameMode mode) : mode_(mode) {}

  Steps Load();  // what it shows; once the stage is known

  std::optional<PlaceCommand> PrescribedMove();  // none: the player may place what he likes where he likes
  // Whether the player may place that card there. If not, `reaction` is played before he may go on, or has lost.
  struct Refusal {
    Steps reaction;
    bool hasLost = false;
  };
  std::optional<Refusal> Refuse(const BattleCard& card, Location cell);

  Steps ShowEndingPanel(int waveId, bool isLost);  // after the battle
  Steps ShowStory();                               // of the first battle, once it is won
  Steps ExplainReward(Vector2 middle) { return stage_.ExplainReward(middle); }

  // --- for the stage
  bool IsPlayingByTheBook() const override;
  Routine2Ptr Decorate(Step at, Routine2Ptr routine, int waveId, int turnCount, RoutingVisitor& routing) override;
  std::optional<Panel> FindTutorialPanel(int waveId, Step at, int cardIndex) override;
  Steps ShowRecommendBalloon(const BattleDeck& deck, int turnCount, float delay) override;
  Steps LogIntroBattleStart() override;
  Steps ShowAndHideRevengeBalloon() override;
  Steps RemoveAllUI() override;

  // --- for the opponent
  PlaceCommand GetScenario(const GameMaster& game) override;
  std::optional<ScenarioLocationInfo> GetBookMove(int turnCount) override;

 private:
  const StandardMovesScenario* Opening();  // null: none is taught
  bool IsScripted(int turnCount) const;
  Steps SetupFirstPlayViews();
  bool Frames(Step at, int turnCount);  // whether the board's frame changes there

  const GameMode mode_;
  GuideStage stage_;
  std::optional<StandardMovesScenario> opening_;
  ObjectRef balloon_, story_;
};

// Of the battle that is being played; null in other modes.
BattleGuide* CurrentGuide();

}  // namespace game
