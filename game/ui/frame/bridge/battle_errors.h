// What the player reads when a battle fails, and the failure that ends the running one.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/enum_names.h"
#include "game/base/names.h"
#include "game/models/online/pvp_battle_check.h"
#include "game/services/server/api_status.h"

namespace game {

NAMED_ENUM(BattleMessage, UNKNOWN, PvERecovery, DisposeHistoryConfimation, OpponentLeave, DeSerializeFailed,
           PvERecoveryUnMatchVersion, RegisterFailed, NetworkDisconnection, RecoveryFailed,
           DetectedPlayerNetworkDisconnection, PvPStatusCheckFailed, AdvancedAIProblem, KihuPlaybackIssue,
           InvalidPutPiece, FailureRoyalBattle, PvPDataSyncFailure);

// The arguments are the code that the player quotes to the support, or the stored and the present version.
std::string ToMessage(BattleMessage message, const std::vector<std::string>& arguments = {});
std::string GetRegisterFailedReason(APIStatus status);
std::string GetRegisterFailedReason(PvPCheckStatus status);

// Kept until the end state has shown it.
namespace BattleErrorRegistory {
void Reset();
void RegisterError(const std::exception& error);  // in place of an earlier one
void RegisterAPIErrorStatus(APIStatus status, std::string link);
bool IsInvalidBattle();
bool IsAIServerError();
bool IsBattleStartFailed();  // in a way that only a new login mends
const std::string& ErrorMessage();
const std::string& BackDestination();
}  // namespace BattleErrorRegistory

}  // namespace game
