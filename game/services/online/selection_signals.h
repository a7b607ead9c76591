// What a player chooses in his hand before he places. Each choice is told to the other client, so that both game
// records hold it with the same time. It is sent once: the placement carries what counts.
#pragma once

#include <string>
#include <vector>

#include "game/services/online/pvp.h"

namespace game {

struct SelectionSignal {
  CommandType Command;  // from SELECT_PIECE to SELECT_HOROSTATUS
  std::string Id{};     // of the card or the twin child
  int Value = 0;        // 1 for three souls; the slot; the element; the horoscope's status
  int Time = 0;         // milliseconds since the turn began

  JsonNode ToContent() const;
  static SelectionSignal FromContent(CommandType command, const JsonNode& content);

  void Send(const PvP& session) const;  // nothing against a computer player
};

// Writes the opponent's choices into the record of the session's game, as long as the subscriptions are held.
[[nodiscard]] std::vector<Subscription> StartSelectionReceivers(PvP& session);

}  // namespace game
