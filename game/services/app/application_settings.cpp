/*
 * Keeps the current game mode in loop state, UNKNOWN until SetGameMode is first called; the
 * header's questions compare against it.
 */
#include "game/services/app/application_settings.h"

#include "engine/run/loop_state.h"

namespace game::ApplicationSettings {
namespace {

struct SettingsState {
  GameMode mode = GameMode::UNKNOWN;
};

}  // namespace

GameMode GetGameMode() {
  return LoopState<SettingsState>().mode;
}

void SetGameMode(GameMode mode) {
  LoopState<SettingsState>().mode = mode;
}

}  // namespace game::ApplicationSettings
