#include "game/ui/alerts/shop_alerts.h"

#include "game/base/html_utils.h"
#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace AlertsFactory {

Alert& CreateCantBuyShortReverseCoin(const CanvasAlert::Callback& callback) {
  return Ask("交換不可", PURCHASE_SHORT_REVERSE_COIN, callback, "売 却", "閉じる");
}

Alert& CreateBuyCardSaleError(const CanvasAlert::Callback& callback) {
  return Tell("セール期間外", PURCHASE_SALE_ERROR, callback);
}

Alert& CreateBuyCardSaleEnter(const CanvasAlert::Callback& callback) {
  return Tell("セール開催", PURCHASE_SALE_ENTER, callback);
}

Alert& CreateBuyEventCompleted(const std::string& name, long long usedReverseCoin,
                               const CanvasAlert::Callback& callback) {
  return Ask("交換完了",
             {PURCHASED_EVENT, HtmlUtils::EventName_Canvas(name), HtmlUtils::ReverseCoin_Canvas(usedReverseCoin)},
             callback, "挑 戦", "閉じる");
}

Alert& CreateBuyEventAlreadyExchanged(const std::string& name, const CanvasAlert::Callback& callback) {
  return Tell("交換不可", {PURCHASED_EVENT_ALREADY_EXCHANGED, HtmlUtils::EventName_Canvas(name)}, callback);
}

Alert& CreateBuyEventOutOfSchedule(const std::string& name, const CanvasAlert::Callback& callback) {
  return Tell("交換不可", {PURCHASED_EVENT_OUT_OF_SCHEDULE, HtmlUtils::EventName_Canvas(name)}, callback);
}

Alert& CreateCantBuyShortBattleCoin(const CanvasAlert::Callback& callback) {
  return Tell("交換不可", PURCHASE_SHORT_BATTLE_COIN, callback);
}

Alert& CreateCantBuyNotReachClass(const std::string& cardName, const std::string& needClassName,
                                  const CanvasAlert::Callback& callback) {
  return Tell("交換不可", {PURCHASE_NOT_REACH_CLASS, HtmlUtils::CardName_Canvas(cardName), needClassName}, callback);
}

Alert& CreateCantBuyNotGetDeckMaster(const std::string& cardName, const std::string& needDeckMasterName,
                                     const CanvasAlert::Callback& callback) {
  return Tell("交換不可", {PURCHASE_NOT_GET_DECK_MASTER, HtmlUtils::CardName_Canvas(cardName), needDeckMasterName},
              callback);
}

Alert& CreateCantBuyShortEventCoin(const std::string& eventCoinName, const CanvasAlert::Callback& callback) {
  return Tell("交換不可", eventCoinName + "が不足しているため交換できません。", callback);
}

Alert& CreateCardTradeConfirm(const std::string& goodsName, const CanvasAlert::Callback& callback) {
  return Ask("交換確認", {CONFIRM_CARD_TRADE, goodsName}, callback);
}

Alert& CreateCardTradeComplete(const std::string& goodsName, const CanvasAlert::Callback& callback) {
  return Tell("交換確認", {COMPLETE_CARD_TRADE, goodsName}, callback);
}

Alert& CreateCantCardTradeForTooMany(int maxNum, const CanvasAlert::Callback& callback) {
  return Tell("駒交換", {CANT_CARD_TRADE_FOR_TOO_MANY, maxNum}, callback);
}

Alert& CreateCantCardTradeForProtect(const CanvasAlert::Callback& callback) {
  return Tell("駒交換", CANT_CARD_TRADE_FOR_PROTECT, callback);
}

Alert& CreateCantCardTradeForUsingLeaderCard(const std::string& usingDeckName, const CanvasAlert::Callback& callback) {
  return Tell("駒交換", {CANT_CARD_TRADE_FOR_LEADER_CARD, usingDeckName}, callback);
}

Alert& CreateCantCardTradeForFavoriteCard(const CanvasAlert::Callback& callback) {
  return Tell("駒交換", CANT_CARD_TRADE_FOR_FAVORITE_CARD, callback);
}

Alert& CreateMaterialCardStateCheck(const std::string& confirmMessages, const CanvasAlert::Callback& callback) {
  return Ask("駒交換", {MATERIAL_CARD_STATE_CHECK, confirmMessages}, callback);
}

Alert& CreateCantBuyShortRoyalMedal(const std::string& royalMedalName, const CanvasAlert::Callback& callback) {
  return Tell("交換不可", royalMedalName + "が不足しているため交換できません。", callback);
}

Alert& CreateCantBuyShortSkinCoin(const CanvasAlert::Callback& callback) {
  return Tell("交換不可", "スキンポイントが足りないので交換できません。", callback);
}

Alert& CreateCantBuyMaxPosession(const std::string& itemName, const CanvasAlert::Callback& callback) {
  return Tell("スキンパーツ交換", "この" + itemName + "は上限まで所持しているため交換できません。", callback);
}

}  // namespace AlertsFactory

}  // namespace game
