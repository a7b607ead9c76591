#pragma once

#include <string>

#include "engine/base/snapshot.h"
#include "game/battle/board/game_master.h"

namespace game {

// To compare two battles: without the serial numbers of skills, which count on from battle to battle.
inline std::string SnapshotOf(const GameMaster& game) {
  std::string text = WriteSnapshot(game, GameMaster::StoredTypes());
  const std::string key = "\"SerialNo\":";
  for (size_t at = text.find(key); at != std::string::npos; at = text.find(key, at)) {
    text.erase(at, text.find_first_of(",}", at) - at);
  }
  return text;
}

}  // namespace game
