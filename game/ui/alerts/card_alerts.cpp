/*
 * Builds the card sale, favourite, event notification and card bank dialogs by pairing fixed
 * Japanese wording with values from the caller. A plain notice goes through Tell and a two-way
 * question through Ask; CreateMaxBoxSlot builds its own button list, and the count dialogs open an
 * InputAlert. The functions keep no state and do no selling or depositing: they format the text,
 * hand the callback on and return the new alert by reference. Some then add to that alert, such as
 * a price or a sound, before returning it.
 */
#include "game/ui/alerts/card_alerts.h"

#include "game/base/text/html_utils.h"
#include "game/services/assets/sounds.h"
#include "game/ui/alerts/alert_bodies.h"
#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace {

// Puts each entry on its own line and ends the last one too, so {"A", "B"} gives "A\nB\n". An
// empty list gives an empty string instead of a lone newline, which lets callers join the result
// to other text without checking first.
std::string Lines(const std::vector<std::string>& lines) {
  return lines.empty() ? "" : Join(lines, "\n") + "\n";
}

// Shared form of the three bank count dialogs. The owned number is put on its own line under the
// given text and is only displayed: CreateCount is not told of it, so the caller has to compare
// the typed count with bankCount itself.
InputAlert& AskHowMany(const std::string& title, const std::string& what, int bankCount, const char* positiveLabel,
                       const InputAlert::Callback& callback) {
  constexpr int DIGITS = 4;
  return InputAlert::CreateCount(title, what + "\n所持数：" + NumberText(bankCount), 1, DIGITS, positiveLabel, "やめる",
                                 callback);
}

}  // namespace

namespace AlertsFactory {

// maxNum fills the placeholder of the message template, as the arguments after the first do in
// each braced message here.
Alert& CreateCantSaleForTooMany(int maxNum, const CanvasAlert::Callback& callback) {
  return Tell("売却", {CANT_SALE_FOR_TOO_MANY, maxNum}, callback);
}

Alert& CreateCantSaleForUsingLeaderCard(const std::string& deckDescription, const CanvasAlert::Callback& callback) {
  return Tell("売却", {CANT_SALE_FOR_LEADER_CARD, deckDescription}, callback);
}

Alert& CreateCantSaleForFavoriteCard(const CanvasAlert::Callback& callback) {
  return Tell("売却", CANT_SALE_FOR_FAVORITE_CARD, callback);
}

Alert& CreateCantSaleForCreateDeck(const CanvasAlert::Callback& callback) {
  return Tell("売却", CANT_SALE_FOR_CREATE_DECK, callback);
}

Alert& CreateCantSaleForProtect(const CanvasAlert::Callback& callback) {
  return Tell("売却", CANT_SALE_FOR_PROTECT, callback);
}

Alert& CreateCantSaleForEmpty(const CanvasAlert::Callback& callback) {
  return Tell("売却", CANT_SALE_FOR_EMPTY, callback);
}

// Ask takes the positive label before the negative one, so the sale is the positive answer and やめる
// the way out.
Alert& CreateSaleCard(const CanvasAlert::Callback& callback) {
  return Ask("売却確認", SALE_CARD, callback, "売 却", "やめる");
}

Alert& CreateIncludeARankNormalCardsSale(const CanvasAlert::Callback& callback) {
  return Ask("売却確認", INCLUDE_A_RANK_NORMAL_CARDS_SALE, callback, "売 却", "やめる");
}

// Tell builds the alert first and WithSound then gets it, so the sold sound belongs to this one
// alert. The arguments fill the template by position: card word, count, gold, reverse coins. The
// card word is the general キャラ駒, since a sale can cover different cards.
Alert& CreateSaleCardCompleted(int count, long long getGold, long long getReverseCoin,
                               const CanvasAlert::Callback& callback) {
  return WithSound(SE::SOLD, Tell("売却完了",
                                  {CARD_SALE_AFTER, HtmlUtils::CardName_Canvas("キャラ駒"), count,
                                   HtmlUtils::Gold_Canvas(getGold), HtmlUtils::ReverseCoin_Canvas(getReverseCoin)},
                                  callback));
}

// Takes no callback and passes nullptr, so the caller is not told when the notice is closed. The
// card bank's two notices for too high a count use the same message under other titles.
Alert& CreateInvalidInputEvoItem() {
  return Tell("進化アイテム売却", INPUT_COUNT_POSESSION_OVER, nullptr);
}

// The gold shown is the difference of the two balances, not a price: 1000 before and 1300 after
// shows 300. Both balances must therefore frame this sale alone, and swapping them would show a
// negative amount.
Alert& CreateSaleEvolutionItemResult(const std::string& itemName, int count, long long goldBefore, long long goldAfter,
                                     const CanvasAlert::Callback& callback) {
  return WithSound(SE::SOLD, Tell("売却完了",
                                  {SALE_EVOLUTION_ITEM_RESULT, HtmlUtils::EvoItemName_Canvas(itemName), count,
                                   HtmlUtils::Gold_Canvas(goldAfter - goldBefore)},
                                  callback));
}

Alert& CreateSaleOverARankNormalCard(const CanvasAlert::Callback& callback) {
  return Ask("売却確認", SALE_OVER_A_RANK_NORMAL_CARD, callback, "売 却", "やめる");
}

// confirmMessages is set into the template as one finished block, so the caller joins several
// warnings beforehand. No labels are given, which leaves the buttons to Ask.
Alert& CreateSaleCardStateCheck(const std::string& confirmMessages, const CanvasAlert::Callback& callback) {
  return Ask("売却", {SALE_CARD_STATE_CHECK, confirmMessages}, callback);
}

Alert& CreateEventNotificationRegister(int limitCount, const CanvasAlert::Callback& callback) {
  return Tell("イベント駒通知", {EVENT_NOTIFICATION_REGISTER, limitCount}, callback);
}

Alert& CreateEventNotificationRegisterWarning(const CanvasAlert::Callback& callback) {
  return Ask("イベント駒通知", EVENT_NOTIFICATION_REGISTER_WARNING, callback, "登 録", "閉じる");
}

// The positive button is labelled as the list, not as a consent, so the callback should treat that
// answer as a wish to see the registered cards.
Alert& CreateEventNotificationReachLimit(int limitCount, int setCount, const CanvasAlert::Callback& callback) {
  return Ask("イベント駒通知", {EVENT_NOTIFICATION_REACH_LIMIT, limitCount, setCount}, callback, "一 覧", "閉じる");
}

// The text promises that cards in decks, helper cards, cards strengthened with normal ones and
// protected cards are left out. Nothing is filtered here, so the code that makes the selection has
// to keep to the same exclusions, and a change there needs a change of this text.
Alert& CreateConfirmCheckAllCards(const CanvasAlert::Callback& callback) {
  return Ask("一括選択",
             "選択できる駒を一括選択しますか？\n※デッキ使用中、助っ人指定、通常駒で強化済、保護されて"
             "いる駒は選択されません。",
             callback, "一括選択", "やめる");
}

// The number in the message is fixed at 1, unlike the upper limit below, which the caller
// supplies.
Alert& CreateSelectFavoriteShort(const CanvasAlert::Callback& callback) {
  return Tell("お気に入り駒選択", {SHORT_FAVORITE_SELECTED, 1}, callback);
}

Alert& CreateCantFavoriteForTooMany(int maxNum, const CanvasAlert::Callback& callback) {
  return Tell("お気に入り駒選択", {CANT_FAVORITE_FOR_TOO_MANY, maxNum}, callback);
}

Alert& CreateCardBankDepositEmpty(const CanvasAlert::Callback& callback) {
  return Tell("預入確認", "預ける駒を選択してください。", callback);
}

Alert& CreateCardBankDepositConfirm(const CanvasAlert::Callback& callback) {
  return Ask("預入確認", "本当に駒バンクに預けていいです\rか？", callback, "預ける", "やめる");
}

// The listed cards come after the question, separated by a blank line. Lines ends the list with a
// newline of its own.
Alert& CreateCardBankDepositStartWarningConfirm(const std::vector<std::string>& warningList,
                                                const CanvasAlert::Callback& callback) {
  return Ask("駒バンク", "以下の駒も選択されています。駒バンクに預けていいですか？\n\n" + Lines(warningList), callback,
             "預ける", "やめる");
}

// Here the list comes first. Lines ends its last entry and the literal opens with another newline,
// so {"A"} gives "A", a blank line and then the warning. The warning names what a deposit costs:
// levels, skill levels and plus values are reset and protection is lifted.
Alert& CreateCardBankDepositCheckWarningConfirm(const std::vector<std::string>& warningList,
                                                const CanvasAlert::Callback& callback) {
  return Ask("駒バンク",
             Lines(warningList) +
                 "\n駒バンクに預けるとレベル・スキルLv・コンボスキルLv・プラス値はリセットされ、"
                 "保護も解除されます。\n駒バンクに預けますか？",
             callback);
}

Alert& CreateCardBankDepositComplete(const CanvasAlert::Callback& callback) {
  return Tell("預入完了", "駒バンクに預けました。", callback);
}

Alert& CreateCardBankDepositDeckCreationError(const CanvasAlert::Callback& callback) {
  return Tell("駒バンク", "デッキが１つも作成できなくなるので駒バンクに預けられません。", callback);
}

Alert& CreateCardBankDepositFavoriteCardError(const CanvasAlert::Callback& callback) {
  return Tell("駒バンク", "お気に入り駒は駒バンクに預けられません。", callback);
}

Alert& CreateCardBankDepositLeaderCardError(const std::string& deckName, const CanvasAlert::Callback& callback) {
  return Tell("駒バンク", {"{0}でリーダーとして使用中なので駒バンクに預けられません。", deckName}, callback);
}

Alert& CreateCardBankWithdrawComplete(const std::string& cardName, int withdrawCount,
                                      const CanvasAlert::Callback& callback) {
  return Tell("引出完了", {"{0}×{1}体を所持駒へ引き出しました。", HtmlUtils::CardName_Canvas(cardName), withdrawCount},
              callback);
}

Alert& CreateCardBankWithdrawInputCountOver(const CanvasAlert::Callback& callback) {
  return Tell("引出確認", INPUT_COUNT_POSESSION_OVER, callback);
}

// Four arguments fill five places, because {3}, the maximum, is used for both boxes. With
// overNomalBox true, counts 100 and 40 and a maximum of 100, the lines read 100 / 100 and 40 /
// 100. The flag alone picks the box named in the first sentence; the counts are not compared here.
Alert& CreateCardBankWithdrawCardBoxCapacityError(bool overNomalBox, long long currentNomalBox,
                                                  long long currentReinfoceBox, long long maxBoxSlot,
                                                  const CanvasAlert::Callback& callback) {
  return Tell("引出確認",
              {"{0}の最大保有数を越えるため引き出せません。\n\n<現在の保有数>\n通常箱 {1} / "
               "{3}\n強化箱 {2} / {3}",
               overNomalBox ? "通常駒" : "強化駒", currentNomalBox, currentReinfoceBox, maxBoxSlot},
              callback);
}

Alert& CreateCardBankSaleInputCountOver(const CanvasAlert::Callback& callback) {
  return Tell("売却確認", INPUT_COUNT_POSESSION_OVER, callback);
}

// Both totals are printed as given, with no multiplication by saleCount. For 3 cards at 100 gold
// each, the caller passes 300.
Alert& CreateCardBankSaleConfirm(const std::string& cardName, int saleCount, long long totalGold,
                                 long long totalReverseCion, const CanvasAlert::Callback& callback) {
  return Ask("売却確認",
             {"{0} {1}体を、\n合計{2}ゴールドと{3}逆転コインで売却しますか？", HtmlUtils::CardName(cardName), saleCount,
              HtmlUtils::Gold(totalGold), HtmlUtils::ReverseCoin(totalReverseCion)},
             callback, "売却", "やめる");
}

Alert& CreateCardBankSaleComplete(const std::string& cardName, int saleCount, long long totalGold,
                                  long long totalReverseCoin, const CanvasAlert::Callback& callback) {
  return WithSound(SE::SOLD,
                   Tell("売却完了",
                        {"{0} {1}体を、\n合計{2}ゴールドと{3}逆転コインで売却しました。", HtmlUtils::CardName(cardName),
                         saleCount, HtmlUtils::Gold(totalGold), HtmlUtils::ReverseCoin(totalReverseCoin)},
                        callback));
}

// Same message as CreateCardBankDepositComplete, under the bank's general title instead of the one
// for a finished deposit.
Alert& CreateCardBankDebositComplete(const CanvasAlert::Callback& callback) {
  return Tell("駒バンク", "駒バンクに預けました。", callback);
}

Alert& CreateMaxBoxSlot(int currentNormalCard, int currentReinforceCard, int maxBoxSlot,
                        const CanvasAlert::Callback& callback) {
  // A box holding exactly the maximum already counts as full, as does one above it.
  const bool isNormalFull = currentNormalCard >= maxBoxSlot, isReinforceFull = currentReinforceCard >= maxBoxSlot;
  // Names both boxes, or the one that is full. With 200 normal cards, 150 reinforcement cards and
  // a maximum of 200, it is 通常箱. The question mark is left for a call where neither box is full,
  // so callers should open this alert only once a box has reached the maximum.
  const char* full = isNormalFull ? (isReinforceFull ? "通常箱&強化箱" : "通常箱") : (isReinforceFull ? "強化箱" : "?");
  // The maximum is passed twice because it follows each of the two counts; both boxes share one
  // limit.
  const Words message(MAX_BOX_SLOT, full, currentNormalCard, maxBoxSlot, currentReinforceCard, maxBoxSlot);
  // Each button carries its own result constant, so the order here can change without changing
  // what the callback receives. The deposit button stands second yet reports 3.
  const std::vector<AlertButton> buttons{{"駒箱拡張", DARK_BROWN_1, MaxBoxSlotAlert::ADD_CARD_BOX},
                                         {"駒バンクに預ける", DARK_BROWN_1, MaxBoxSlotAlert::DEPOSIT_CARD_BANK},
                                         {"強 化", DARK_BROWN_2, MaxBoxSlotAlert::POWER_UP},
                                         {"売 却", DARK_BROWN_2, MaxBoxSlotAlert::SALE},
                                         {AlertLabel::CLOSE, DARK_BROWN_2, AlertIndex::CLOSE}};
  return Alert::Create("駒保有数", message.Text(), callback, buttons);
}

// The proceeds are added to the alert after Ask has created it, so the template needs only the
// card's name.
Alert& CreateSaleCardConfirm(const std::string& cardName, long long gold, long long reverseCoin,
                             const CanvasAlert::Callback& callback) {
  Alert& alert = Ask("売却確認", {SALE_FROM_CARD_BOX, HtmlUtils::CardName(cardName)}, callback, "売 却", "やめる");
  AlertBodies::AddProceeds(alert, gold, reverseCoin);
  return alert;
}

// The price is marked as EACH because the count is still to be typed and no total is known yet.
// The field takes 2 where the bank dialogs take 4 digits.
InputAlert& CreateSaleEvoItemInput(const std::string& name, long long price, const InputAlert::Callback& callback) {
  InputAlert& alert = InputAlert::CreateCount("進化アイテム売却", name, 1, 2, "売却", AlertLabel::CLOSE, callback);
  AlertBodies::AddCoin(alert, AssetNameTable::CoinIcon("gold"), price, CorvaneText::COLOR_GOLD_DARK,
                       AlertBodies::Amount::EACH);
  return alert;
}

InputAlert& CreateCardBankWithdrawConfirm(const std::string& cardName, int bankCount,
                                          const InputAlert::Callback& callback) {
  return AskHowMany("引出確認", HtmlUtils::CardName(cardName), bankCount, "引き出す", callback);
}

// Takes prices per card, while CreateCardBankSaleConfirm takes totals, so the caller multiplies by
// the typed count between the two dialogs.
InputAlert& CreateCardBankSaleInput(const std::string& cardName, int bankCount, long long goldPerCard,
                                    long long reverseCoinPerCard, const InputAlert::Callback& callback) {
  InputAlert& alert = AskHowMany("売却確認", HtmlUtils::CardName(cardName), bankCount, "売却", callback);
  AlertBodies::AddProceeds(alert, goldPerCard, reverseCoinPerCard, AlertBodies::Amount::EACH);
  return alert;
}

// The instruction, a blank line and the card's name are passed together as the text, so the owned
// number still follows directly under the name.
InputAlert& CreateSaleCardCount(const std::string& title, const std::string& cardName, int bankCount,
                                const InputAlert::Callback& callback) {
  return AskHowMany(title, "売却する数を指定してください。\n\n" + HtmlUtils::CardName(cardName), bankCount, "指定",
                    callback);
}

}  // namespace AlertsFactory

}  // namespace game
