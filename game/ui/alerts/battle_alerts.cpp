/*
 * Turns schedule terms, times and deck rules into the words of alerts about choosing a battle. The
 * helpers at the top build the longer texts, and the functions below pass them to Tell for a
 * notice or to Ask for a question with two labels. The words are settled when the alert is made
 * and do not follow the clock afterwards. Entering, skipping or leaving a battle is left to the
 * callback.
 */
#include "game/ui/alerts/battle_alerts.h"

#include "game/base/time/date_time_utils.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_rule.h"
#include "game/ui/alerts/alert_bodies.h"
#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace {

// Shared by the schedule texts and the glory mode alert, so that their times look alike.
std::string LocalTime(double time) {
  return DateTimeUtils::Format24LongFromUnixTime(time, true);
}

// toTime is the end of the current term. Where the text says "until", 1000 is taken off, so that
// it names a moment still inside the term; the results are announced for the end itself. With a
// toTime of 50000, RESULT and TRUCE format 49000 and TOTALIZATION formats 50000.
std::string WhyNoBattle(BattleScheduleTerm term, double toTime) {
  switch (term) {
    case BattleScheduleTerm::RESULT:
      return "結果掲載期間中のためバトルできません。\n" + LocalTime(toTime - 1000) + "まで";
    case BattleScheduleTerm::TOTALIZATION:
      return "対戦期間は終了しました。結果発表は\n" + LocalTime(toTime) + "！";
    case BattleScheduleTerm::TRUCE:
      return "休戦期間中のためバトルできません。\n" + LocalTime(toTime - 1000) + "まで";
    // Any other term ends up here, also one added to the enum later, and toTime is then not used.
    default:
      return "バトルの開催期間中ではありません。";
  }
}

// When trial decks are allowed too, the word "デッキ" in the first name gives way to "・", which joins
// the two names: "通常デッキ" would become "通常・" followed by the trial deck's name. Without trial decks
// the name stays whole.
std::string UsableDecks(const DeckRuleModel& rule) {
  const std::string name(DeckDefinition::Name(rule.DeckKind));
  return rule.UsableTrialDeck ? Replace(name, "デッキ", "・").append(DeckDefinition::Name(DeckKind::TRIAL_DECK)) : name;
}

// One line for each rule that departs from the normal, in the order of the tests, which is the
// order shown. A cost cut with a leader rule gives "コスト調整\nリーダー駒制限\n". Each line ends in a line
// break, the last one included, and without such rules the result is empty.
std::string Adjustments(const DeckRuleModel& rule) {
  std::string lines;
  if (!rule.DeckCostCuts.empty()) lines += "コスト調整\n";
  if (rule.ElementCorrection) lines += "属性補正\n";
  if (rule.IsSkarvelRule) lines += "スキルバッジ適用\n";
  // IsIkusaRule changes the wording of the ban here and also adds the closing line below, so such
  // a rule with banned pieces yields two lines.
  if (rule.HasBanCard()) lines += rule.IsIkusaRule ? "大会禁止駒\n" : "期間中NG駒\n";
  if (rule.DeckLimitCount.HasRule()) lines += "同キャラ使用制限数の変更\n";
  if (rule.RarityRules.HasRule()) lines += "S以上駒枚数制限\n";
  if (rule.AuraLimitCount.HasRule()) lines += "オーラスキル枚数制限\n";
  if (rule.LeaderOnlyRule.HasRule()) lines += "リーダー駒制限\n";
  if (rule.IsIkusaRule) lines += "S以上編成指定駒\n";
  return lines;
}

}  // namespace

namespace AlertsFactory {

Alert& CreateAlreadyClearColosseum(const CanvasAlert::Callback& callback) {
  return Tell("報酬獲得済", CLEAR_COLOSSEUM, callback);
}

// An empty name is replaced by a general phrase, so the sentence still has a subject.
Alert& CreateDeactiveEvent(const std::string& areaName, const CanvasAlert::Callback& callback) {
  return Tell("イベント", {DEACTIVE_EVENT, areaName.empty() ? "指定されたイベント" : areaName}, callback);
}

Alert& CreateOutOfBattleScheduleTerm(const std::string& battleName, BattleScheduleTerm currentTerm,
                                     double currentTermToTime, const CanvasAlert::Callback& callback) {
  return Tell(battleName, WhyNoBattle(currentTerm, currentTermToTime), callback);
}

// nextScheduleTime is finished text, not a time to be formatted. With isTrunc and "10:00", the
// truce sentence is followed by "次は、\n10:00\nから!"; if it is empty, only the first sentence
// remains.
Alert& CreateBattlePreparationTruncTerm(const std::string& battleName, const std::string& nextScheduleTime,
                                        bool isTrunc, const CanvasAlert::Callback& callback) {
  return Tell(
      battleName,
      (isTrunc ? "ただいま休戦期間中です。\n" : "ただいま準備期間中です。\n") +
          (nextScheduleTime.empty() ? "" : (isTrunc ? "次は、\n" : "対戦は、\n") + nextScheduleTime + "\nから!"),
      callback);
}

Alert& CreateBattleCountLimit(const std::string& battleName, const CanvasAlert::Callback& callback) {
  return Tell(battleName, BATTLE_COUNT_LIMIT, callback);
}

Alert& CreateCantEditEventDeck(const CanvasAlert::Callback& callback) {
  return Tell("", "現在、専用デッキは編集できません。", callback);
}

Alert& CreateCantRetrieveEventDeck(const std::string& eventName, const CanvasAlert::Callback& callback) {
  return Tell(eventName, "現在、専用デッキを取得できません。", callback);
}

Alert& CreateEmptyOpponent(const CanvasAlert::Callback& callback) {
  return Tell("バトル", EMPTY_OPPONENT, callback);
}

Alert& CreateOfflineOpponent(const std::string& username, const CanvasAlert::Callback& callback) {
  return Tell("バトル", {OFFLINE_OPPONENT, username}, callback);
}

Alert& CreateCantSearchOwnId(const CanvasAlert::Callback& callback) {
  return Tell("対戦相手検索", CANNOT_SEARCH_OWN_ID, callback);
}

Alert& CreatePvPPenaltyBattleAI(const CanvasAlert::Callback& callback) {
  return Tell("AI対戦中", PVP_PENALTY_BATTLE_AI, callback);
}

Alert& CreateTowerFloorCleard(const CanvasAlert::Callback& callback) {
  return Tell("塔", CLEAR_TOWER_FLOOR, callback);
}

Alert& CreateNextPossibleStage(int stageNo, const CanvasAlert::Callback& callback) {
  return Tell("塔", {NEXT_POSSIBLE_STAGE, stageNo}, callback);
}

// The second placeholder adds "or above" to the class name. It stays empty for a class that
// IsDiamondMaster accepts, so that class is named alone.
Alert& CreateLimitClassStage(ClassMatchId limitClassId, const CanvasAlert::Callback& callback) {
  return Tell("塔",
              {"この階層に挑戦するには、シーズンマッチの前月の最高到達クラスが{0}{1}である必要があります。",
               ClassMatchDefinition::GetClassName(limitClassId),
               DisplayTitleDefinition::IsDiamondMaster(limitClassId) ? "" : "以上"},
              callback);
}

// Both labels are given, so the callback must check for the positive choice before it skips
// anything.
Alert& CreateTowerSkipCheck(const std::string& title, const std::string& message,
                            const CanvasAlert::Callback& callback) {
  return Ask(title, message, callback, "スキップ", "閉じる");
}

Alert& CreateTowerSkip(const CanvasAlert::Callback& callback) {
  return Tell("塔", TOWER_SKIP, callback);
}

Alert& CreateAlreadyTowerSkip(const CanvasAlert::Callback& callback) {
  return Tell("塔", ALREADY_TOWER_SKIP, callback);
}

Alert& CreateBattleRecommendEntry(const std::string& title, const std::string& message,
                                  const CanvasAlert::Callback& callback) {
  return Ask(title, message, callback, "挑 戦", "閉じる");
}

Alert& CreateOutOfBattleSchedule(const CanvasAlert::Callback& callback) {
  return Tell("", OUT_OF_BATTLE_SECHEDULE, callback);
}

// A time of 0 or less counts as unknown and leaves out the second sentence. Nothing is taken off
// the time, unlike in WhyNoBattle, because it names a start and not an end. Nobody is told when
// the alert closes.
Alert& CreateGloryTruceTerm(double nextBattleTime) {
  return Tell(
      "グローリーモード",
      "ただいま休戦期間中です。" + (nextBattleTime > 0 ? "\n次は\n" + LocalTime(nextBattleTime) + "\nから!" : ""),
      nullptr);
}

Alert& CreateUnlockCondition(const std::string& message, const CanvasAlert::Callback& callback) {
  return Tell("解放条件", message, callback);
}

Alert& CreateUnlockStageCondition(const CanvasAlert::Callback& callback) {
  return Tell("解放条件", "ステージ解放に必要なプレイヤータグはロックされた各ステージをタップで確認できます。",
              callback);
}

// Begins with an empty message and builds the content from a banner and rows. The rows are added
// in reading order, so moving a call moves its row.
Alert& CreateBattleRule(const DeckRuleModel& deckRule, bool mapTypeExists, const std::string& bannerUrl,
                        const CanvasAlert::Callback& callback) {
  Alert& alert = Tell("バトルルール概要", "", callback);
  alert.SetBanner({bannerUrl, AlertImageSize::NORMAL});
  AlertBodies::AddRuleRow(alert, "使用デッキ", UsableDecks(deckRule));
  // A cost of 0 or less means there is no limit to show, so the row is left out. The special mark
  // follows the number when IsDeckCostOverRank is set.
  if (deckRule.DeckCost > 0)
    AlertBodies::AddRuleRow(alert, "最大コスト",
                            NumberText(deckRule.DeckCost) + (deckRule.IsDeckCostOverRank ? "　※特別ルール" : ""));
  if (deckRule.IsIkusaRule) AlertBodies::AddRuleRow(alert, "属性制限", "その他デッキ使用不可");
  // Added without a condition: with no adjustments, the row is given an empty text.
  AlertBodies::AddRuleRow(alert, "駒調整", Adjustments(deckRule));
  if (mapTypeExists) AlertBodies::AddRuleRow(alert, "盤面", "特殊盤面");
  return alert;
}

}  // namespace AlertsFactory

}  // namespace game
