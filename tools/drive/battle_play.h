// Playing a battle by taps.
#pragma once

#include "tools/drive/player.h"

namespace drive {

// Nothing while there is no such thing to be touched.
std::optional<engine::Vector2> PlaceOfCell(int column, int row);
std::optional<engine::Vector2> PlaceOfHandPiece(int slot);

// Does the next thing that a battle asks of the player, if there is one: selects a piece, places it, or taps a line or
// a notice away. True when it has placed. Whoever has already looked at this frame hands his look on.
bool AttendBattle(Player& player, const Sight& sight = {}, bool keepsOneOfEach = false);

// These two are empty unless the battle waits for the player's move.
std::optional<engine::Vector2> PlaceOfCard(const std::string& cardId);  // in his hand
std::string DescribeBattle();  // all words and numbers, the discs with their figures, and the hand

std::string DescribePosition();  // what both players of a battle must know alike: the turn, the board and the HP

}  // namespace drive
