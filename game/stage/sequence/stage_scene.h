// The scene in which a stage stands, as its views see it: the running battle, the canvases, and whoever takes part from
// above (the online opponent, guides). The battle scene fills it in; what is absent adds nothing.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/run/object.h"
#include "engine/run/routine.h"
#include "game/battle/board/presentation.h"

namespace game {

class GameBoardCellView;
class HPBarView;
class PresentationVisitor;
enum class GameMode : int;

// Render layers. Lights dim only 0 to 6.
namespace StageLayer {
inline constexpr int WORLD = 0;
inline constexpr int MARKS = 14;                  // on the board, never dimmed
inline constexpr int BOARD_PARTICLE = 15;         // objects tagged "BOARD_PARTICLE" ...
inline constexpr int HIDDEN_BOARD_PARTICLE = 17;  // ... which no camera sees during a close-up
}  // namespace StageLayer

// A choice of the local player that the online opponent is told of. The numbers are those of the play connection.
struct HandChoice {
  enum Kind {
    SELECT_PIECE = 8,
    SELECT_TWINCHILD,
    SELECT_CONSUMESOUL,
    SELECT_REDRAWTARGET,
    SELECT_ELEMENT,
    SELECT_HOROSTATUS
  };
  Kind Command;
  std::string Id;      // of the card or the twin child
  int Value = 0;       // 1 for three souls; the slot; the element; the status
  long long Time = 0;  // milliseconds since the turn began
};

// What scripted battles and lessons add to the steps of an action.
class IStageGuide {
 public:
  struct Panel {
    std::string Title, Body;
    std::string TutorialId;        // of its picture; empty: it shows the body
    std::function<void()> Remove;  // so that it is shown only once
  };

  virtual ~IStageGuide() = default;
  virtual bool IsPlayingByTheBook() const = 0;  // an opening lesson
  // The routine to play in place of a step's own, in the lesson that is being played.
  virtual Routine2Ptr Decorate(Step at, Routine2Ptr routine, int waveId, int turnCount, RoutingVisitor& routing) = 0;
  virtual std::optional<Panel> FindTutorialPanel(int waveId, Step at, int cardIndex) = 0;
  virtual Steps ShowRecommendBalloon(const BattleDeck& deck, int turnCount, float delay) = 0;
  // The first battle of a new player.
  virtual Steps LogIntroBattleStart() = 0;
  virtual Steps ShowAndHideRevengeBalloon() = 0;
  virtual Steps RemoveAllUI() = 0;
};

struct StageScene {
  GameMaster* Game = nullptr;  // null between two battles
  GameMode Mode{};
  bool IsPvPHost = true;
  bool FromIntro = false;
  bool IsBackgroundApp = false;

  ObjectRef Root;  // "Battle": what lies below it ends with the stage
  ObjectRef BattleUICanvas, UIOverlayCanvas, UIOverlayContentRoot, ResultViewCanvas;

  std::function<void(const HandChoice&)> Announce;
  std::shared_ptr<IStageGuide> Guide;

  int TurnCount() const;  // 0 without a battle. While an action is shown it is already the next one's
  int WaveID() const;     // 1 without a battle
  bool IsGameModePvP() const;
  bool IsGameModeFirstPlay() const;
  bool IsGameModePlayback() const;
};

StageScene& CurrentScene();  // ends with the stage

}  // namespace game
