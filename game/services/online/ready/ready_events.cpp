/*
 * Judges whether a completed ready room can become a battle, and holds the fixed error texts of
 * the room. Both ErrorMessage methods boil their own data down to the same four faults and hand
 * them to FaultMessage. That adds the faults which both kinds share, and returns an empty text
 * when nothing is wrong.
 */
#include "game/services/online/ready/ready_events.h"

#include "game/base/crash_report.h"
#include "game/models/decks/deck.h"
#include "game/models/modes/royal_battle.h"

namespace game {
namespace {

// What is wrong, each thing by its digit.
struct CompletionFaults {
  bool lacksOwnDeck, lacksOpponentDeck, lacksInfo, contradictsInfo;
};

std::string FaultMessage(std::string_view battle, const PvPReadyCompletion& room, PvPReadyType expected,
                         const CompletionFaults& faults) {
  // The position in the array is the digit, so the entries must keep their order. A host who lacks
  // only the opponent and the board id gets "[45H]".
  const bool digits[] = {expected != room.ReadyType,        faults.lacksOwnDeck,   faults.lacksOpponentDeck,
                         room.Opponent == nullptr,          room.BoardId.empty(),  faults.lacksInfo,
                         expected == PvPReadyType::UNKNOWN, faults.contradictsInfo};
  std::string code;
  for (char digit = '1'; const bool isWrong : digits) {
    if (isWrong) code += digit;
    ++digit;
  }
  if (code.empty()) return {};
  return std::string(battle) + "の準備に失敗しました。もう一度お試しください。\n\n[" + code +
         (room.IsHost ? "H]" : "G]");
}

}  // namespace

PvPReadyActionErrorEventArgs PvPReadyActionErrorEventArgs::Maintenance() {
  return {PvPReadyStatus::ERRORS_INVALID_STATUS, "この機能は現在メンテナンス中です。"};
}

PvPReadyActionErrorEventArgs PvPReadyActionErrorEventArgs::CutOff() {
  return {PvPReadyStatus::SOCKET_ERROR, "接続が切断されました。インターネット接続を確認してください。"};
}

std::string PvPReadyCompleteEventArgs::ErrorMessage(PvPReadyType expectReadyType,
                                                    const AbstractPvPReadyInfoModel* readyInfo) const {
  // A trial deck is exempt from the comparison. A missing deck or info is not a contradiction,
  // since it has a digit of its own.
  const bool isOfOtherKind =
      readyInfo && OwnDeck && !OwnDeck->IsTrialDeck() && OwnDeck->Kind() != readyInfo->TargetDeckKind;
  return FaultMessage("バトル", *this, expectReadyType, {!OwnDeck, !OpponentDeck, !readyInfo, isOfOtherKind});
}

std::string RoyalBattleReadyCompleteEventArgs::ErrorMessage(PvPReadyType expectReadyType,
                                                            const AbstractPvPReadyInfoModel* readyInfo) const {
  const auto* game = dynamic_cast<const IPvPGameReadyInfo*>(readyInfo);
  // Only the host needs the token. Without info of the right type he gets both 6 and 8, a guest
  // only 6.
  const bool lacksToken = IsHost && (!game || game->GameToken.empty());
  std::string message = FaultMessage("ロイヤルバトル", *this, expectReadyType,
                                     {OwnDeckGroupNo.empty(), OpponentDeckGroupNo.empty(), !game, lacksToken});
  if (!message.empty()) CrashReportHelper::LogException(std::runtime_error(message));
  return message;
}

}  // namespace game
