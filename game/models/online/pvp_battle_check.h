// The server's verdict on an online battle that was left unfinished.
#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "game/definitions/app/app_model.h"

namespace game {

// UNKNOWN is also the default handed to ParseEnum below, so it is no verdict.
NAMED_ENUM(PvPCheckStatus, UNKNOWN, OWNER_WIN, OPPONENT_WIN, DRAW, UNSETTLED, NOPLAYER_NOGAME, NOPLAYER_NOPENALTY,
           NOPLAYER_PENALTY);

struct ImmutablePvPBattleCheckModel {
  std::string BattleNo;
  double StartTime;
  PvPCheckStatus Result;
  std::uint64_t OwnerUserId, OpponentUserId;
  bool IsNPC;
  std::string PvPType;

  // The battle number comes from the caller, not from the node; numbers and flags have a default
  // of zero or false.
  ImmutablePvPBattleCheckModel(std::string battleNo, const JsonNode& node)
      : BattleNo(std::move(battleNo)),
        StartTime(AppModel::ParseJSONValue(node, "start_time", 0.0)),
        Result(AppModel::ParseEnum(node, "result", PvPCheckStatus::UNKNOWN)),
        OwnerUserId(AppModel::ParseJSONValue(node, "owner_user_id", std::uint64_t{0})),
        OpponentUserId(AppModel::ParseJSONValue(node, "opponent_user_id", std::uint64_t{0})),
        IsNPC(AppModel::ParseJSONValue(node, "opponent_is_npc", false)),
        PvPType(node["pvp_type"].Value()) {}

  // The verdict and the id must both fit: for OWNER_WIN with owner 7 and opponent 9, 7 gives true
  // and 9 false. False alone does not mean a loss, since a draw, an unsettled battle or a
  // stranger's id gives it too.
  bool IsWin(std::uint64_t userId) const {
    return (Result == PvPCheckStatus::OWNER_WIN && userId == OwnerUserId) ||
           (Result == PvPCheckStatus::OPPONENT_WIN && userId == OpponentUserId);
  }
};

}  // namespace game
