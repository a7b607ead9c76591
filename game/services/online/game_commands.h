// What the two clients of a room say to each other. Only the names travel, and every value as a text.
#pragma once

#include <string_view>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

NAMED_ENUM(CommandType, DEBUGGING, PREPARING, STARTING, TURN_START_SYNC, PLACED_PIECE, I_TIME_OUT, DECK_NO, CHAT,
           SELECT_PIECE, SELECT_TWINCHILD, SELECT_CONSUMESOUL, SELECT_REDRAWTARGET, SELECT_ELEMENT, SELECT_HOROSTATUS,
           BEAT_ECHO, GET_STATE, RETURN_STATE, OPPONENT_LIVE_STATUS, ERROR_NOTIFICATION, ACCEPT_INVITE,
           MATCHING_COMPLETION, SURRENDER, ROYALBATTLE_START, ACCEPT_ROYALBATTLE_START, SEND_GAMENO, WHO);

// How far a client has come. The five commands from PREPARING to I_TIME_OUT are acknowledged with it.
NAMED_ENUM(GameStatus, DEBUGGING, PREPARING, STARTING, TURN_START_SYNCING, PUT_PIECE, PRESENTATION);

// Signs of life mean nothing later, so they are never kept.
inline bool IsHertBeatCommandType(CommandType type) {
  return type == CommandType::BEAT_ECHO || type == CommandType::OPPONENT_LIVE_STATUS;
}

namespace PlayServerErrorCode {
inline constexpr std::string_view OPPONTN_OFFLINE = "errors.play.offline.rival";
inline constexpr std::string_view CLOSED_ROOM = "errors.play.closed.room";
}  // namespace PlayServerErrorCode

// Values as the wire has them. Neither raises.
int WireInteger(const JsonNode& node);   // 0 for what is no integer
bool WireBoolean(const JsonNode& node);  // every text but "" and "false", in any letter case

}  // namespace game
