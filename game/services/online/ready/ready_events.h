// What the ready room tells, and what it hands to the battle. An empty text is one that is not known.
#pragma once

#include <memory>
#include <string>

#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/models/online/pvp_opponent.h"
#include "game/services/server/api_error.h"

namespace game {

class PvPPlayConnection;
struct AbstractPvPReadyInfoModel;

// How a step has ended. The errors are those of the live and the play server, with "_" for their dots.
NAMED_ENUM(PvPReadyStatus, UNKNOWN, OK, CONNECTING, SOCKET_ERROR, ERRORS_LIVE_AUTH_NOMEMID,
           ERRORS_LIVE_AUTH_NODATA_SESSION, ERRORS_LIVE_AUTH_INVALID_SESSIONDATA,
           ERRORS_LIVE_NODATA_HAVE_ENOUGH_STAMINA, ERRORS_LIVE_NODATA_STRENGTH, ERRORS_LIVE_OFFLINE_RIVAL,
           ERRORS_PLAY_AUTH_NOMEMID, ERRORS_PLAY_AUTH_NODATA_SESSION, ERRORS_PLAY_AUTH_INVALID_SESSIONDATA,
           ERRORS_PLAY_INVALID_RIVAL, ERRORS_PLAY_OFFLINE_RIVAL, ERRORS_PLAY_CREATEERROR, ERRORS_PLAY_INVALID_ROOMID,
           ERRORS_PLAY_CLOSED_ROOM, ERRORS_PLAY_OVERCOUNT_ROOM, ERRORS_PLAY_ALREADYENTER_ROOM, ERRORS_PVP_TIMEOUT,
           ERRORS_INVALID_STATUS);

// The frames of the failure's message are numbered by it.
NAMED_ENUM(PvPFailureReason, UNKNOWN = 1, TIMEOUT = 2, REJECTED = 3, EXIT_OPPONENT = 4, API_ERROR = 5);

struct PvPReadyInviteEventArgs {
  PvPReadyType PvPType;
  DeckKind TargetDeckKind;
  std::string PvPGroup;
  PvPOpponentPtr Opponent;
};

// Of the meeting that has ended.
struct PvPReadyOpponentLeaveEventArgs {
  std::string RoomId, OpponentId;
};
using PvPReadyOpponentRejectEventArgs = PvPReadyOpponentLeaveEventArgs;

struct PvPReadyConfirmDeckEventArgs {
  PvPReadyType PvPType;
  PvPOpponentPtr Opponent;
  std::string BoardId;
};

struct PvPReadyActionErrorEventArgs {
  PvPReadyStatus Status;
  std::string Message;  // for the player

  static PvPReadyActionErrorEventArgs Maintenance();  // of the live server, which ends every meeting
  static PvPReadyActionErrorEventArgs CutOff();       // by the own connection
};

struct PvPReadyAPIErrorEventArgs {
  std::string RoomId, OpponentId;
  game::APIError APIError;
};

// What both kinds of completion hand over.
struct PvPReadyCompletion {
  std::shared_ptr<PvPPlayConnection> Play;  // open and in its room; against the computer it has never connected
  PvPReadyType ReadyType = PvPReadyType::UNKNOWN;
  bool IsHost = false;
  PvPOpponentPtr Opponent;
  std::string BoardId;
  double MatchingTimeSeconds = 0;
};

struct PvPReadyCompleteEventArgs : PvPReadyCompletion {
  std::shared_ptr<CardDeckModel> OwnDeck, OpponentDeck;  // as the server has answered them

  // Why no battle can begin with it, for the player; empty when one can.
  std::string ErrorMessage(PvPReadyType expectReadyType, const AbstractPvPReadyInfoModel* readyInfo) const;
};

struct RoyalBattleReadyCompleteEventArgs : PvPReadyCompletion {
  std::string OwnDeckGroupNo, OpponentDeckGroupNo;

  std::string ErrorMessage(PvPReadyType expectReadyType, const AbstractPvPReadyInfoModel* readyInfo) const;
};

}  // namespace game
