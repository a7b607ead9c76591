// The mode of the battle that is about to be played or is being played. It stays the last battle's afterwards.
#pragma once

#include "game/definitions/battles/game_mode.h"

namespace game::ApplicationSettings {

GameMode GetGameMode();
void SetGameMode(GameMode mode);

inline bool IsGameModeUnknown() {
  return GetGameMode() == GameMode::UNKNOWN;
}
inline bool IsGameModeQuest() {
  return GetGameMode() == GameMode::QUEST;
}
inline bool IsGameModePvP() {
  return GetGameMode() == GameMode::PVP;
}
inline bool IsGameModeFirstPlay() {
  return GetGameMode() == GameMode::FIRST_PLAY;
}
inline bool IsGameModeHowToBattle() {
  return GetGameMode() == GameMode::HOW_TO_BATTLE;
}
inline bool IsGameModePlayback() {
  return GetGameMode() == GameMode::PLAYBACK;
}

}  // namespace game::ApplicationSettings
