#include "game/services/app/application_settings.h"

#include "engine/run/loop_state.h"

namespace game::ApplicationSettings {
namespace {

struct State {
  GameMode mode = GameMode::UNKNOWN;
};

}  // namespace

GameMode GetGameMode() {
  return LoopState<State>().mode;
}

void SetGameMode(GameMode mode) {
  LoopState<State>().mode = mode;
}

}  // namespace game::ApplicationSettings
