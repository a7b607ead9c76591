// Watches over the deck numbers of an online battle: a mismatch becomes a crash report, and changes nothing else.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>

#include "game/definitions/decks/room_kinds.h"

namespace game {

class PvPReadyException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

struct PvPReadyLog {
  static PvPReadyLog& Instance();  // the program's own

  std::optional<std::string> ReceivedFromOpponentDeckNo;
  int SelectedOwnDeckNo = 0;

  void CheckSendOwnDeckNo(PvPReadyType type, bool isHost, int deckNo) const;
  static void CheckOpponentDeckNo(PvPReadyType type, bool isHost, const std::optional<std::string>& before,
                                  const std::optional<std::string>& received);
  void CheckPvPBattleStartOpponentDeckNo(PvPReadyType type, int deckNo) const;
};

}  // namespace game
