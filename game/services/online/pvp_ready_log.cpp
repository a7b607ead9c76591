/*
 * Compares the deck numbers that pass between host and guest and reports those that disagree. The
 * exceptions are built only to be logged, never thrown, so the caller simply goes on. The checks
 * read fields of one shared instance, which must be filled in before they run.
 */
#include "game/services/online/pvp_ready_log.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"

namespace game {

PvPReadyLog& PvPReadyLog::Instance() {
  return LoopState<PvPReadyLog>();
}

void PvPReadyLog::CheckSendOwnDeckNo(PvPReadyType type, bool isHost, int deckNo) const {
  if (deckNo == SelectedOwnDeckNo) return;
  CrashReportHelper::LogException(PvPReadyException(
      Format("{0} 相手に送る自分のデッキNoがミスマッチしています。ホスト? {1}: 自分が選択したデッキNo = {2} | "
             "相手に送る自分のデッキNo = {3}",
             {EnumName(type), isHost ? "True" : "False", NumberText(SelectedOwnDeckNo), NumberText(deckNo)})));
}

void PvPReadyLog::CheckOpponentDeckNo(PvPReadyType type, bool isHost, const std::optional<std::string>& before,
                                      const std::optional<std::string>& received) {
  // Passes only if no number was known and one has now come: "2" before and "3" received is
  // reported, and so is nothing received at all.
  if (!before && received) return;
  CrashReportHelper::LogException(PvPReadyException(
      Format("{0} 相手からデッキを受診する前に既に相手のデッキNoが決定しています。ホスト? {1} "
             "受診前のデッキNo = {2}/受診後のデッキNo = {3}",
             {EnumName(type), isHost ? "True" : "False", before.value_or("null"), received.value_or("null")})));
}

void PvPReadyLog::CheckPvPBattleStartOpponentDeckNo(PvPReadyType type, int deckNo) const {
  // Compared as text: 3 matches "3", while a number not yet received matches nothing and is
  // reported as "null".
  if (PvPReadyDefinitionExtentions::IsRoyalBattle(type) || ReceivedFromOpponentDeckNo == NumberText(deckNo)) return;
  CrashReportHelper::LogException(PvPReadyException(
      Format("{0} ゲストから送られたゲストのデッキNoとPvPBattleStartで送信する相手のデッキNoがミスマッチしています。"
             "相手から受け取ったゲストのデッキNo = {1} | PvPBattleStartAPI.IN = {2}",
             {EnumName(type), ReceivedFromOpponentDeckNo.value_or("null"), NumberText(deckNo)})));
}

}  // namespace game
