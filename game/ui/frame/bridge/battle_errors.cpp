/*
 * Turns a failed battle into text for the player and keeps the one failure record that the rest of
 * the game asks about. The wording half holds no state: a message kind and its arguments give the
 * text, and the two reason functions find the contact code that goes into it. The record half
 * lives in LoopState and is filled by two separate registrations, one for the exception and one
 * for the API status with its link. Neither clears what the other has written; only Reset empties
 * both.
 */
#include "game/ui/frame/bridge/battle_errors.h"

#include "engine/run/loop_state.h"
#include "game/battle/opponent/advanced_game_ai.h"

namespace game {
namespace {

constexpr const char* UNKNOWN_REASON = "5006";

// Only RegisterError sets isStored, so a registered API status alone does not make the battle
// invalid.
struct BattleFailure {
  bool isStored = false, isOfAIServer = false;
  std::string message, backDestination;
  std::optional<APIStatus> status;
};

BattleFailure& Failure() {
  return LoopState<BattleFailure>();
}

// Expects the stored version first and the present one second. Any other number of arguments gives
// the contact code 5007 instead of reading beyond the list.
std::string GetVersionStr(const std::vector<std::string>& versions) {
  if (versions.size() != 2) return "お問い合わせコード：5007";
  return "バトル中断時のバージョン：" + versions[0] + "\n現在のバージョン：" + versions[1];
}

}  // namespace

std::string ToMessage(BattleMessage message, const std::vector<std::string>& arguments) {
  using enum BattleMessage;
  // The emptiness check keeps front() off an empty list, and such a message then shows 5006.
  const std::string reason = arguments.empty() ? UNKNOWN_REASON : arguments.front();
  const std::string error = "エラーが発生しました。\n", code = "\n\nお問い合わせコード：";
  const std::string askUs = "画面を撮影するか、お問い合わせコードをメモし、詳細をそえてお問い合わせください。";
  const std::string notResumed = "中断していたソロプレイバトルが再開できませんでした。\n";
  const std::string goodLine = "\n(ケストロヴァは通信状態の良いところでプレイしてください。)";
  switch (message) {
    case PvERecovery:
      return "前回のvsCPUバトルが途中で終了しました。再開しますか？";
    case DisposeHistoryConfimation:
      return "前回のvsCPUバトルは再開できなくなりますが、本当に再開しなくてよろしいですか？";
    case OpponentLeave:
      return "バトルが始まる前に対戦相手が離脱しました。";
    case DeSerializeFailed:
      return notResumed + askUs + code + "5008";
    case PvERecoveryUnMatchVersion:
      return notResumed +
             "アプリのアップデートを行うと、アップデート前に中断していたソロプレイバトルは再開できませんので、"
             "ご注意ください。\n\n" +
             GetVersionStr(arguments);
    case RegisterFailed:
      return error + askUs + code + reason;
    case NetworkDisconnection:
      return "通信が切断しました。" + goodLine;
    case RecoveryFailed:
      return error + askUs + code + "5001";
    case DetectedPlayerNetworkDisconnection:
    case PvPStatusCheckFailed:
    case PvPDataSyncFailure:
      return "通信エラーが発生しました。" + goodLine + code + reason;
    case AdvancedAIProblem:
      return "バトル中に通信エラーが発生しました。";
    case KihuPlaybackIssue:
    case InvalidPutPiece:
      return error + askUs + "\n\nエラーNo：" + reason;
    case FailureRoyalBattle:
      return "ロイヤルバトルを\n開始できませんでした。" + code + reason;
    case UNKNOWN:
      break;
  }
  // UNKNOWN leaves the switch and ends here, as would a new kind that has no case yet.
  throw std::invalid_argument("unknown message:" + std::string(EnumName(message)));
}

std::string GetRegisterFailedReason(APIStatus status) {
  return ToContactCode(status).value_or(UNKNOWN_REASON);
}

std::string GetRegisterFailedReason(PvPCheckStatus status) {
  using enum PvPCheckStatus;
  constexpr std::pair<PvPCheckStatus, const char*> CODES[] = {{OWNER_WIN, "5002"},
                                                              {OPPONENT_WIN, "5003"},
                                                              {NOPLAYER_NOGAME, "5018"},
                                                              {NOPLAYER_NOPENALTY, "5004"},
                                                              {NOPLAYER_PENALTY, "5005"}};
  // OPPONENT_WIN gives "5003", for example. A status that is not in the table falls through to
  // 5006.
  for (const auto& [known, code] : CODES) {
    if (known == status) return code;
  }
  return UNKNOWN_REASON;
}

namespace BattleErrorRegistory {

void Reset() {
  Failure() = {};
}

void RegisterError(const std::exception& error) {
  Failure().isStored = true;
  // The cast works on the address, so another kind of exception gives null instead of throwing.
  // The flag is written each time, and a later ordinary error therefore clears it.
  Failure().isOfAIServer = dynamic_cast<const AIServerException*>(&error) != nullptr;
  Failure().message = error.what();
}

void RegisterAPIErrorStatus(APIStatus status, std::string link) {
  Failure().status = status;
  Failure().backDestination = std::move(link);
}

bool IsInvalidBattle() {
  return Failure().isStored;
}

bool IsAIServerError() {
  return Failure().isOfAIServer;
}

bool IsBattleStartFailed() {
  using enum APIStatus;
  const std::optional<APIStatus> status = Failure().status;
  // An empty optional equals none of these values, so without a registered status the answer is
  // false.
  return status == ERRORS_BATTLESTART_ASSETUNMATCHED || status == ERRORS_PVPBATTLESTART_ASSETUNMATCHED ||
         status == ERRORS_BATTLE_CLASSUNDECIDED || status == ERRORS_PVPBATTLE_CLASSUNDECIDED;
}

const std::string& ErrorMessage() {
  return Failure().message;
}

const std::string& BackDestination() {
  return Failure().backDestination;
}

}  // namespace BattleErrorRegistory
}  // namespace game
