/*
 * Keeps a log with one entry per placement or pass and answers questions about the latest ones.
 * AddFlipCount appends at the end, and the queries search backwards from there.
 */
#include "game/battle/board/flip_counter.h"

#include <algorithm>
#include <ranges>

#include "game/battle/board/cell.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/board/model_visitor.h"

namespace game {
namespace {

// The last entry of that player which has a place; or null.
template <class Entries>
auto* LastPlaced(Entries& entries, PlayerType player) {
  for (auto& entry : std::views::reverse(entries)) {
    if (entry.PlayerType == player && entry.PlacedLocation) return &entry;
  }
  // Cast to the type of the other return, so that both agree whether Entries is const or not.
  return static_cast<decltype(&entries[0])>(nullptr);
}

}  // namespace

void FlipCountVO::Describe(Members& m) {
  m("TurnCount", TurnCount)("FlipCount", FlipCount)("PlacedLocation", PlacedLocation)("PlayerType", PlayerType);
}

void FlipCounter::AddFlipCount(const ModelVisitor& mVisitor) {
  FlipCountVO entry;
  entry.TurnCount = mVisitor.TurnCount;
  entry.PlayerType = mVisitor.IsPlayersTurn() ? PlayerType::PLAYER : PlayerType::OPPONENT;
  // A pass has no lines, so its entry counts 0 flips and has no place.
  if (mVisitor.FLines) {
    entry.FlipCount = static_cast<int>(mVisitor.FLines->Flips().size());
    if (mVisitor.FLines->Head()) entry.PlacedLocation = mVisitor.FLines->Head()->Location();
  }
  FlipCount.push_back(entry);
}

int FlipCounter::ExFlipCount(bool isPlayerTurn) const {
  const PlayerType other = isPlayerTurn ? PlayerType::OPPONENT : PlayerType::PLAYER;
  for (const FlipCountVO& entry : std::views::reverse(FlipCount)) {
    // Passes count here too: if the other side passed last, the answer is 0 and not the flips of
    // an earlier placement.
    if (entry.PlayerType == other) return entry.FlipCount;
  }
  return 0;
}

std::optional<Location> FlipCounter::LastPlacedLocation(PlayerType targetType) const {
  const FlipCountVO* entry = LastPlaced(FlipCount, targetType);
  return entry ? entry->PlacedLocation : std::nullopt;
}

void FlipCounter::OverwriteLastPlacedLocation(PlayerType targetType, Location before, Location after) {
  FlipCountVO* entry = LastPlaced(FlipCount, targetType);
  if (!entry) return;
  // Either end of the swap may be the remembered place, so it is followed in both directions.
  // LastPlaced has made sure that PlacedLocation is set.
  if (*entry->PlacedLocation == before) {
    entry->PlacedLocation = after;
  } else if (*entry->PlacedLocation == after) {
    entry->PlacedLocation = before;
  }
}

}  // namespace game
