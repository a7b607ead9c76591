#pragma once

#include <algorithm>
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

// Where two texts part; empty for equal ones.
inline std::string FirstDifference(const std::string& a, const std::string& b) {
  if (a == b) return "";
  const auto from = static_cast<size_t>(std::max<ptrdiff_t>(std::ranges::mismatch(a, b).in1 - a.begin() - 80, 0));
  return a.substr(from, 140) + " / " + b.substr(from, 140);
}

}  // namespace game
