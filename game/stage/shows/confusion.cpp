/*
 * Sends a marker hopping over the puttable cells in random order while a confused card is
 * selected, and brings it to rest on a given cell. Update starts or stops the stage routine of the
 * hops, and SlowDown runs beside that routine and slows it through the shared Pace. Initialize
 * must have run first: without a game no card counts as confused and no roulette starts.
 */
#include "game/stage/shows/confusion.h"

#include "engine/base/number_text.h"
#include "engine/run/loop_state.h"
#include "game/base/numbers/legacy_random.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/skills/skill.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/props.h"

namespace game {
namespace {

using R = Routine2;

struct Pace {
  int RouletteDelay = 2;  // frames on a cell, after the one in which the marker came
};

// `game` is null before Initialize and after Destroy. The flag, not the handle, tells whether a
// roulette is on.
struct Confusion {
  const GameMaster* game = nullptr;
  bool isDoingRoulette = false;
  RoutineHandle roulette;
};

bool IsConfused(std::string_view cardUqId) {
  const GameMaster* game = StageState<Confusion>().game;
  return game && game->Model().Registries.ConfusionRegistry.IsConfusing(cardUqId);
}

void MoveHighlight(Location location) {
  SelectedCellPresentation::ChangeLocation(location);
  AudioManager::PlayAudioEvent(SE::CONFUSION_ROULETTE);
}

// No round begins where the one before has ended.
Steps Roulette(std::vector<Location> cells) {
  LegacyRandom random;
  const int count = static_cast<int>(cells.size());
  // An empty list ends the routine here; looping on it would never yield and would hang the frame.
  while (count > 0) {
    // The last index holds the cell where the former round ended, so the first draw leaves it out.
    // With two cells Next(0, 1) can give only 0, and the marker goes to and fro.
    for (int i = 0; i < count - 1; ++i) std::swap(cells[i], cells[random.Next(i, i == 0 ? count - 1 : count)]);
    for (const Location cell : cells) {
      MoveHighlight(cell);
      // The pace is read anew in each frame, so SlowDown also stretches the stay on the present
      // cell. A delay of 2 makes three frames.
      for (int frame = 0; frame <= LoopState<Pace>().RouletteDelay; ++frame) co_yield NEXT_FRAME;
    }
  }
}

Steps SlowDown(Location location, float min, float append) {
  if (!StageState<Confusion>().game) co_return;
  // `speed` keeps the fraction that the rounded delay drops: from 2 by 0.15 a frame, the delay
  // turns 3 at 2.6, in the fourth step, and 7 is reached after 34.
  for (float speed = static_cast<float>(LoopState<Pace>().RouletteDelay); speed < min;) {
    speed += append;
    LoopState<Pace>().RouletteDelay = KWMath::RoundToInt(speed);
    co_yield NEXT_FRAME;
  }
  StopStageRoutine(StageState<Confusion>().roulette);
  LoopState<Pace>().RouletteDelay = 1;
  // Waits min + 1 frames before the last hop, 8 for a `min` of 7, just as long as a cell's stay at
  // that delay.
  for (float frame = 0; frame < min + 1; ++frame) co_yield NEXT_FRAME;
  MoveHighlight(location);
  // Lowered last, so IsDoingRoulette holds until the marker rests. A later StopRoulette then does
  // nothing and leaves the marker shown.
  StageState<Confusion>().isDoingRoulette = false;
}

}  // namespace

namespace ConfusePresentation {

Routine2Ptr Initialize(const GameMaster& game) {
  return R::Func([&game] { StageState<Confusion>().game = &game; });
}

void Destroy() {
  StopStageRoutine(std::exchange(StageState<Confusion>(), {}).roulette);
}

bool IsDoingRoulette() {
  return StageState<Confusion>().isDoingRoulette;
}

void Update(std::string_view selectedCardUqId) {
  if (IsConfused(selectedCardUqId))
    StartRoulette(StageState<Confusion>().game->CurrentRegion());
  else
    StopRoulette();
}

void StartRoulette(Region region) {
  Confusion& state = StageState<Confusion>();
  if (!state.game || std::exchange(state.isDoingRoulette, true)) return;
  SelectedCellPresentation::Show();
  state.roulette = StartStageRoutine(Roulette(state.game->Board().PuttableCells(region)));
}

void StopRoulette() {
  Confusion& state = StageState<Confusion>();
  if (!std::exchange(state.isDoingRoulette, false)) return;
  StopStageRoutine(state.roulette);
  SelectedCellPresentation::Hide();
}

Routine2Ptr FixRoulette(Location loc, float min, float append) {
  return R::FromEnumerator(SlowDown(loc, min, append));
}

Routine2Ptr UpdateConfuseEffect(const ModelVisitor& mVisitor) {
  const ConfusionRegistry& registry = mVisitor.Registries.ConfusionRegistry;
  if (!registry.HasAnyConfusion()) return R::Empty();
  const bool isPlayers = mVisitor.IsPlayersTurn();
  const Routine2Ptr marks = R::Lazy(
      [isPlayers, cards = registry.GetAllConfusedCards()] { return Props::Hud(isPlayers).UpdateConfuseEffect(cards); });
  return R::Serial({R::Parallel({marks, PlaySound(SE::CONFUSION_EXEC)}), isPlayers ? R::Empty() : R::Wait(2)});
}

Routine2Ptr HideConfusionEffect() {
  return R::Func([] {
    Props::Hud(true).HideConfuseEffect();
    Props::Hud(false).HideConfuseEffect();
  });
}

bool IsRequiredConfuseEffect(std::string_view uqId, bool isPlayersTurn) {
  return isPlayersTurn && IsConfused(uqId);
}

Routine2Ptr PutPieceEffectTask(const JsonNode& putRecord, std::string_view uqId, bool isPlayersTurn) {
  if (!IsRequiredConfuseEffect(uqId, isPlayersTurn)) return R::Empty();
  const auto whole = [&](const char* key) { return TryReadNumber<int>(putRecord[key].Value()).value_or(0); };
  // The card id is copied, since the view may be gone when the routine runs.
  return R::Serial(
      {R::Func([card = std::string(uqId)] { Update(card); }), R::Wait(1), FixRoulette({whole("x"), whole("y")})});
}

}  // namespace ConfusePresentation

}  // namespace game
