// How the turns of an online battle are kept in step with whoever plays the other side: his client, our own computer
// opponent, or the service that scores moves. The session can replace its sequence at any time; a routine of the online
// one notices that within a frame, and finishes by itself.
#pragma once

#include <functional>
#include <memory>

#include "game/services/online/pvp.h"

namespace game {

class PvPSequence {
 public:
  // Takes a message of the start. What it throws ends the routine that has waited for the message.
  using Apply = std::function<void(const JsonNode& content)>;

  static std::shared_ptr<PvPSequence> Create(PvPOpponentState state, PvP& session);
  virtual ~PvPSequence() = default;

  const PvPOpponentState State;

  // Whoever runs a routine holds the sequence.
  Steps Game_TurnOwner(PlaceCommand& command, std::function<void()> allowInput, std::function<void()> timeout);
  Steps Game_Opponent(PlaceCommand& command);

  // Ends when the other side has acknowledged with `next`, or is gone. When our own connection is lost for good it
  // tells of that, and never ends.
  virtual Steps SyncGameState(CommandType command, JsonNode content, GameStatus next) = 0;
  // Ends when that command has been taken and acknowledged with `next`, or the other side is gone.
  virtual Steps Accept(CommandType command, GameStatus next, Apply apply) = 0;

 protected:
  PvPSequence(PvPOpponentState state, PvP& session) : State(state), session_(session) {}

  virtual Steps LetMeStartInput() = 0;
  virtual Steps AcceptStartInput() = 0;
  virtual Steps AcceptPutPiece(PlaceCommand& command) = 0;

  PvP& session_;

 private:
  Steps CountDown(const PlaceCommand& command);
};

}  // namespace game
