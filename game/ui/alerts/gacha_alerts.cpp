/*
 * Builds the fixed alerts for gacha draws, missions, bulk gift receiving and trial decks. Notices
 * go through Tell, with one button, and choices through Ask, with two; where a text carries
 * values, its template comes first and the values follow in the order of the placeholders. A
 * callback from the caller is handed on unchanged to the alert. Two alerts get their body filled
 * after creation, and one bypasses both helpers to list its own buttons.
 */
#include "game/ui/alerts/gacha_alerts.h"

#include "game/base/text/html_utils.h"
#include "game/base/time/date_time_utils.h"
#include "game/services/assets/sounds.h"
#include "game/ui/alerts/alert_bodies.h"
#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace {

// In Japan, where the hour after midnight is the 24th.
std::string TimeOfDay(double time) {
  // The formula turns hour 0 into 24 and leaves the others alone: 0 gives 23 % 24 + 1 = 24, while
  // 13 gives 36 % 24 + 1 = 13. So half past midnight reads 24:30.
  const DateTime clock = DateTimeUtils::ToJapaneaseDateTime(time);
  return NumberText((clock.Hour() + 23) % 24 + 1, 2) + ":" + NumberText(clock.Minute(), 2);
}

}  // namespace

namespace AlertsFactory {

Alert& CreateShortGold(long long shortGold, const CanvasAlert::Callback& callback) {
  return Ask("ゴールド不足", {SHORT_GOLD, shortGold}, callback, "売 却", "閉じる");
}

Alert& CreateShortEventCoinGacha(const std::string& eventCoinName, const CanvasAlert::Callback& callback) {
  return Tell(eventCoinName + "不足", {SHORT_EVENTCOIN_GACHA, eventCoinName}, callback);
}

Alert& CreateConfirmGoldGacha(int requireGold, const CanvasAlert::Callback& callback) {
  return Ask("ガチャ確認", {GOLD_GACHA_CONFIRM, requireGold}, callback);
}

Alert& CreateGachaLimitError(double resetTime) {
  return Tell("ガチャ", {DREAM_GACHA_LIMITED, TimeOfDay(resetTime)}, nullptr);
}

Alert& CreateAcceptGachaConfirm(int rest, const CanvasAlert::Callback& callback) {
  // A positive answer keeps the result and gives up the redraws that are left; in the next alert
  // it gives up the drawn cards instead.
  return Ask("ガチャ結果確認",
             {"今回のガチャ結果で確定してもよろしいですか？\n(あと<font color=#f6960"
              "0>{0}</font>回引き直せます)",
              rest},
             callback);
}

Alert& CreateCpChoiceGachaConfirms(int rest, const CanvasAlert::Callback& callback) {
  return Ask("引き直し確認",
             {"引いた駒を入手せずに、ガチャトップに戻ります。よろしいですか？\n(引き直しの残り回数 <"
              "color=#965000>{0}</color>)",
              rest},
             callback);
}

Alert& CreateGachaTermEndAlert(const CanvasAlert::Callback& callback) {
  return Tell("開催期間終了",
              "開催期間が終了したためガチャの引き直しを実行することはできませんでした。今回のガチャ結果"
              "で確定します。",
              callback);
}

Alert& CreateComfirmChangeMission(const CanvasAlert::Callback& callback) {
  return Ask("ミッション入替", MISSION_CHANGE, callback);
}

Alert& CreateReceiveMissionReward(const std::string& name, RewardType rewardType,
                                  const CanvasAlert::Callback& callback) {
  // Only MAX_BOX_SLOT has a text of its own; the other reward types share one. Both texts get the
  // name after HtmlUtils has converted it.
  return WithSound(SE::MISSION_ALERT,
                   Tell("ミッション報酬獲得!",
                        {rewardType == RewardType::MAX_BOX_SLOT ? MISSION_GET_EXPANSION_REWARD : MISSION_GET_REWARD,
                         HtmlUtils::EvoItemName_Canvas(name)},
                        callback));
}

Alert& CreateMissionOutOfSchedule(const CanvasAlert::Callback& callback) {
  return Tell("期限切れ", "このミッションの期限が過ぎています。ミッションを入れ替えます。", callback);
}

Alert& CreateSendCardBankConfirm(const CanvasAlert::Callback& callback) {
  return Ask("一括受取", GIFT_SEND_CARDBANK_CONFIRM, callback);
}

Alert& CreateSelectSaleReceiveCategory(int maxCount, const CanvasAlert::Callback& callback) {
  std::vector<AlertButton> buttons;
  // Each button reports its place in this list, because size() is read before the push: 0 for the
  // first label, 5 for the last. Reordering the labels changes the numbers that callbacks get.
  for (const char* label : {"全種受取", "直接駒バンクへ預ける", "キャラ駒以外を受取", "強化印駒以外を受取",
                            "ガチャチケットのみ受取", "ギフトBOX内の駒売却"})
    buttons.push_back({label, DARK_BROWN_1, static_cast<int>(buttons.size())});
  // Added after the loop, so that it does not shift the numbers of the six choices.
  buttons.push_back(AlertButton::Close());
  // There is no title at all here, and maxCount only fills the text; it limits nothing by itself.
  return Alert::Create(
      std::nullopt, Words("受取期限の迫っているものから\n最大{0}件まで一括で受取・\n売却できます。", maxCount).Text(),
      callback, buttons);
}

Alert& CreateDeckImageAlert(const std::string& deckImageName, const CanvasAlert::Callback& callback) {
  // The title and text stay empty because the two pictures carry the content.
  Alert& alert = Tell("", "", callback, "戻る");
  AlertBodies::ShowPicture(alert.AddBodyTop("DeckGachaText"), {"sprite/gacha", "deck_gacha_text"});
  AlertBodies::AddPicture(alert, AssetNameTable::TrialDeck(deckImageName));
  return alert;
}

Alert& CreateGachaBagUpAlert(int upType, float upBefore, float upAfter, bool isBagUpMax,
                             const CanvasAlert::Callback& callback) {
  Alert& alert = Tell("出現確率アップ", isBagUpMax ? Words(GACHA_BAGUP) : Words(" "), callback);
  const SceneObject& header = alert.AddBodyTop("GachaBagUpHeader");
  // Find gives null for a type without a picture, and then none is switched on. Before and After,
  // in contrast, must exist in the header.
  if (SceneObject* picture = header.Find("Type" + NumberText(upType))) picture->SetActive(true);
  header.Find("Before")->GetComponent<CanvasText>()->text = FixedText(upBefore, 1);
  header.Find("After")->GetComponent<CanvasText>()->text = FixedText(upAfter, 1);
  return alert;
}

}  // namespace AlertsFactory

}  // namespace game
