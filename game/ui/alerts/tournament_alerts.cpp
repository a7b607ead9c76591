/*
 * Builds the alerts for joining, reserving and setting up tournaments, and for finding, lending to
 * and leaving a tag partner. Some questions take a CanvasAlert::Callback and others a function of
 * one bool, which WhetherPositive adapts so that Ask accepts both. Short texts stand here as
 * literals, and values are either filled into placeholders or joined with +. The last function
 * differs from the rest: it reads the schedule to decide whether an alert is needed and returns
 * nullptr if not, while the others build one on every call.
 */
#include "game/ui/alerts/tournament_alerts.h"

#include "game/base/text/html_utils.h"
#include "game/base/time/date_time_utils.h"
#include "game/models/selection/battle_area.h"
#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace AlertsFactory {

// isPositive receives a bool instead of the alert and a button index; WhetherPositive turns it
// into the kind of callback Ask takes.
Alert& ConfirmCancelCustomBattle(const std::function<void(bool)>& isPositive) {
  return Ask("開催中止", "本当に、この大会の開催を中止しますか?", WhetherPositive(isPositive));
}

// A bet below 1 counts as free: 0 selects BATTLE_JOIN_FREE, which needs the name alone, while 100
// selects BATTLE_JOIN_COIN, which takes the bet first and then the name.
Alert& CreateBattleJoin(const std::string& battleName, int betBattleCoin, const CanvasAlert::Callback& callback) {
  // Both branches spell out Words because a braced list cannot be an operand of ?:.
  return Ask(
      "参加",
      betBattleCoin < 1 ? Words(BATTLE_JOIN_FREE, battleName) : Words(BATTLE_JOIN_COIN, betBattleCoin, battleName),
      callback);
}

// Warns about another tournament the player has reserved: battleName is that one, while the
// question is about joining the present one.
Alert& CreateReservationStartWithinMinutes(const std::string& battleName, double withinMilliSeconds,
                                           const std::function<void(bool)>& isPositive) {
  // 60000 milliseconds make a minute, and the cast drops the fraction: 1800000 gives 30, 1790000
  // gives 29, and anything under a minute gives 0.
  return Ask("通知登録大会確認",
             {"{0}分以内に始まる大会「{1}」に通知登録をしています。\nこちらの大会に参加しますか？",
              static_cast<long long>(withinMilliSeconds / 60000), battleName},
             WhetherPositive(isPositive));
}

Alert& CreateConfirmInviteFriend(const CanvasAlert::Callback& callback) {
  return Ask("戦友を招待", "選択した戦友に大会参加の招待を送りますか？\n※戦友の招待は１大会につき１回までとなります。",
             callback);
}

// count is the number of friends invited and is shown as given.
Alert& CreateCompleteInviteFriend(int count, const CanvasAlert::Callback& callback) {
  return Tell("戦友を招待", {"{0}名の戦友に大会参加の招待を送りました。", count}, callback);
}

Alert& CreateAlreadyStarted(const CanvasAlert::Callback& callback) {
  return Ask("途中参加確認", "この大会はすでに始まっています。\n途中参加になりますが、参加しますか？", callback);
}

// Meant for a player who wants to join without having the required piece in the box.
// CreateRequiredCardNoPossessionAlert covers the same lack for the player who sets the tournament
// up.
Alert& CreateRequiredCardNoPossessionJoinAlert(const CanvasAlert::Callback& callback) {
  return Tell("編成指定駒",
              "この大会で指定されている編成指定駒が駒箱にないため、大会に参加できません。\n駒バンクにあ"
              "る場合は引き出してください。",
              callback);
}

// Covers a contradiction in the settings: the concept promises a required piece, but none is
// chosen. The text names both ways out.
Alert& CreateConceptErrorAlert(const CanvasAlert::Callback& callback) {
  return Tell("設定エラー",
              "大会コンセプトに「編成指定駒あり」が指定されていますが、編成指定駒が指定されていません。"
              "\n大会コンセプトを変更するか、編成指定駒を指定してください。",
              callback);
}

// Another conflict in the settings, where one piece is both required and banned.
Alert& CreateBanRequiredCardAlert(const CanvasAlert::Callback& callback) {
  return Tell("設定エラー", "編成指定駒に禁止駒が指定されています。禁止駒を編成指定駒から外してください。", callback);
}

Alert& CreateRequiredCardNoPossessionAlert(const CanvasAlert::Callback& callback) {
  return Tell("設定エラー", "編成指定駒に指定した駒を所持していないので、大会を開催することができません。", callback);
}

Alert& CreateConfirmRequiredCardRuleAlert(const CanvasAlert::Callback& callback) {
  return Tell("編成指定駒",
              "この大会は編成指定駒が設定されています。\n大会画面を確認して編成指定駒を1体以上編成してください。",
              callback);
}

Alert& CreateCupBanCard(const CanvasAlert::Callback& callback) {
  return Tell("コスト超過駒", "この駒はコスト超過しているので編成指定できません。", callback);
}

// The 30 minutes are written into the text twice and come from no parameter, so both places must
// change together with the real notice time.
Alert& CreateConfirmReservation(const std::string& name, const std::function<void(bool)>& isPositive) {
  return Ask("通知登録",
             "「" + name +
                 "」を参加希望大会として通知登録しますか？\n\n[注意]\n大会開始の30分前から「参加する」"
                 "を押して参加を確定させてください。\n大会開始30分前に通知ダイアログ等でお知らせします。"
                 "(多少のタイムラグが発生する可能性があります)",
             WhetherPositive(isPositive));
}

// name is the tournament already reserved, not the one the player is about to reserve; the text
// calls the latter この大会.
Alert& CreateOverlapReservation(const std::string& name, const std::function<void(bool)>& isPositive) {
  return Ask("通知登録",
             "この大会と参加時間が重なる大会「" + name + "」を通知登録済みです。本当にこの大会を通知登録しますか？",
             WhetherPositive(isPositive));
}

Alert& CreateCancelReservation(const std::string& name, const std::function<void(bool)>& isPositive) {
  return Ask("通知登録キャンセル", "「" + name + "」への通知登録をキャンセルしますか?", WhetherPositive(isPositive));
}

// The limit of three is part of the text, so it has to be edited whenever the limit changes.
Alert& CreateMaxReservation(const CanvasAlert::Callback& callback) {
  return Tell("", "3つの大会に通知登録しているためこれ以上通知登録をすることはできません。", callback);
}

Alert& CreateConfirmOverlapSchedule(const std::function<void(bool)>& isPositive) {
  return Ask("カスタム大会設定",
             "このまま開催設定をすると、自分の参加通知登録している大会への参加ができない場合があります"
             "。\nよろしいでしょうか?",
             WhetherPositive(isPositive));
}

// The title comes from the caller and the text is the shared one for favourites, filled with
// maxNum.
Alert& CreateCantSelectForTooMany(const std::string& title, int maxNum, const CanvasAlert::Callback& callback) {
  return Tell(title, {CANT_FAVORITE_FOR_TOO_MANY, maxNum}, callback);
}

Alert& CreateCompleteTagColosseumSearchId(const std::string& playerName, const CanvasAlert::Callback& callback) {
  return Tell("お誘い完了", {"{0}さんがお誘いを承認するまでお待ちください。", HtmlUtils::UserName(playerName)},
              callback);
}

Alert& CreateTagEstablished(const std::string& playerName, const CanvasAlert::Callback& callback) {
  return Tell(
      "タッグ成立！",
      {"{0}さんとタッグが成立しました！駒レンタルを設定して、バトルに挑もう！", HtmlUtils::UserName(playerName)},
      callback);
}

Alert& CreateTagEstablishFailed(const std::string& playerName, const CanvasAlert::Callback& callback) {
  return Tell("タッグ不成立", {"{0}さんが離脱しました。", HtmlUtils::UserName(playerName)}, callback);
}

// Here the partner was taken by another player, whereas CreateTagEstablishFailed reports that the
// player left.
Alert& CreatePartnerAlreadyEstablish(const std::string& playerName, const CanvasAlert::Callback& callback) {
  return Tell("タッグ不成立",
              {"{0}さんは別のプレイヤーとタッグ成立したためタッグを組むことができません。",
               HtmlUtils::UserName_Canvas(playerName)},
              callback);
}

// Has its own labels, 取消 and やめる, since a plain cancel label would be unclear in a question about
// cancelling.
Alert& CreateCancelTagColosseumApply(const std::string& playerName, const CanvasAlert::Callback& callback) {
  return Ask("お誘い取消", {"{0}さんへのお誘いを取消しますか？", HtmlUtils::UserName_Canvas(playerName)}, callback,
             "取消", "やめる");
}

Alert& CreateCompleteCancelTagColosseumApply(const CanvasAlert::Callback& callback) {
  return Tell("お誘い取消完了", "お誘いを取消しました。", callback);
}

// Lists what the player loses by ending the tag before asking. The line breaks are set by hand
// within the sentences, so a change of wording means placing them again.
Alert& CreateConfirmTagDisbandAlert(const CanvasAlert::Callback& callback) {
  return Ask("タッグ解消",
             "タッグを解消すると、そのタッグ\n仲間と進行中のチャレンジで\n・タッグ仲間専用チャレンジ進"
             "捗\n・共同チャレンジ進捗\n・駒レンタルの貸し借り\nがリセットされます。\n\nタッグを解消し"
             "ますか？",
             callback, "解消", "やめる");
}

Alert& CreateTagDisbandCompleteAlert(const std::string& tagPlayerName, const CanvasAlert::Callback& callback) {
  return Tell("タッグ解消", tagPlayerName + "さんとのタッグを解消しました。", callback);
}

// The piece comes first and the deck second, both as plain strings that are joined into the text
// unchanged.
Alert& CreateCardLendAlert(const std::string& cardName, const std::string& deckName,
                           const CanvasAlert::Callback& callback) {
  return Tell("駒を借りる",
              cardName + "を借りました！\n " + deckName + "で編成可能になりました。\n さっそくデッキに編成しよう!",
              callback);
}

// Takes no callback and passes nullptr, so the caller learns nothing when the alert is closed.
Alert& CreateAllLentCardsAlert() {
  return Tell("", "貸し出している駒はタッグ仲間が全て使用しているため設定の変更ができません。", nullptr);
}

// The deadline fills {0} and the count {1}, the reverse of the parameter order. toTime is lowered
// by 1000 before formatting; for a time in milliseconds that is one second, so a deadline at 00:00
// shows as 23:59 of the day before.
Alert& CreateComfirmChangeStockChallenge(int changeableCount, double toTime, const CanvasAlert::Callback& callback) {
  return Ask("チャレンジ入替",
             {"このチャレンジをあきらめて他のチャレンジに入替ますか?\n※{0}\nまでにあと{1}回だけ入替できます。",
              DateTimeUtils::Format24ShortFromUnixTime(toTime - 1000, true), changeableCount},
             callback);
}

// Goes to Alert::Create directly because it sets its own button list: a request button with its
// own colour and the POSITIVE index, followed by the standard close button.
Alert& CreateRentalTutorialAlert(const CanvasAlert::Callback& callback) {
  const std::vector<AlertButton> buttons{{"リクエストする", DARK_BROWN_1, AlertIndex::POSITIVE}, AlertButton::Close()};
  return Alert::Create("駒をリクエストしよう！",
                       "借りたい駒をタッグ仲間にリクエストしよう！\nタッグ仲間がその駒を持っていれば貸し出しが可能だ！",
                       callback, buttons);
}

// action takes no arguments, so a lambda wraps it and drops the alert and the index. The lambda
// keeps a copy, since the reference may no longer be valid when the alert is answered.
Alert& CreateEndOfMonthError(const std::function<void()>& action) {
  return Tell("設定エラー",
              "シーズン専用デッキ、グローリー専用デッキを使う大会は、月末日の21時以降に重なる日時には開催できません。",
              [action](const CanvasAlert&, int) {
                // Calling an empty std::function throws, so a caller without an action may pass
                // nullptr.
                if (action) action();
              });
}

// The list names the settings that are reset when the banner changes, so it has to match what the
// caller really resets.
Alert& IkusaRuleAlert(const CanvasAlert::Callback& callback) {
  return Ask(
      "戦カスタム大会設定確認",
      "このバナーに変更すると、\n・最大デッキコスト\n・デッキ属性制限\n・使用可能デッキ\n・盤面指定\n・編成指定駒の指定"
      "\n・使用できない駒の指定\nがリセットされ戦ルールのものに変\n更になります。\n変更してよいですか？",
      callback);
}

Alert& DeckValidationAlert() {
  return Tell("", "このデッキはケストロヴァの戦2023公式ルールを満たしていないため、バトルすることはできません。",
              nullptr);
}

// isPromoter selects the reason: true means the player hosts a tournament, false that the player
// has joined another one.
Alert& CreateAlreadyJoined(bool isPromoter, const CanvasAlert::Callback& callback) {
  return Tell("",
              isPromoter ? "大会を開催設定しているため、他の大会には参加できません。"
                         : "別の大会に参加しているため、この大会に参加することはできません。",
              callback);
}

// Returns a pointer so that nullptr can mean that no alert is needed; callers must test it. An
// alert comes back only for a tag battle that is between battles with a battle term coming next.
Alert* CreateTagQuickSearchNextBattleAlertIfRequired(const AbstractBattleAreaModel& colosseum) {
  const BattleScheduleModel* current = colosseum.CurrentSchedule;
  // The null test on current has to stand before current->Term is read. During a battle term there
  // is nothing to wait for, so no alert is built.
  if (!colosseum.IsTagBattle || !current || current->Term == BattleScheduleTerm::BATTLE) return nullptr;
  const BattleScheduleModel* next = colosseum.ScheduleList->GetNext(current);
  // If the schedule ends here or another term than a battle follows, no start time can be promised
  // and the function gives up.
  if (!next || next->Term != BattleScheduleTerm::BATTLE) return nullptr;
  // Tell returns a reference, and & turns it into the pointer result. The time shown is the start
  // of the next term, which the test above has confirmed to be a battle.
  return &Tell("タッグ不成立",
               "ただいま準備期間中のためおまかせマッチングが成立しづらい状況です。\n\n次のバトル開始の\n" +
                   DateTimeUtils::Format24LongFromUnixTime(next->FromTime, true) + "\nを待って再度お試し下さい。",
               nullptr);
}

}  // namespace AlertsFactory

}  // namespace game
