// The ready-made alerts of the exchange shops.
#pragma once

#include "game/models/shop/shop_definition.h"
#include "game/services/assets/asset_name.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/alerts/input_alerts.h"

namespace game {

namespace ShopDefinition {
// Defined in shop_alerts.cpp. Its result rests on the order of the ShopType values, so check it
// when adding a currency.
Color GetTextColor(ShopType type);  // of its prices
}

namespace AlertsFactory {

// The callback may be left out in the Alert declarations here, but this alert offers a choice
// between selling and closing, which is lost without one.
Alert& CreateCantBuyShortReverseCoin(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateBuyCardSaleError(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateBuyCardSaleEnter(const CanvasAlert::Callback& callback = nullptr);
// usedReverseCoin is the amount spent, not the amount left.
Alert& CreateBuyEventCompleted(const std::string& name, long long usedReverseCoin,
                               const CanvasAlert::Callback& callback = nullptr);
Alert& CreateBuyEventAlreadyExchanged(const std::string& name, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateBuyEventOutOfSchedule(const std::string& name, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantBuyShortBattleCoin(const CanvasAlert::Callback& callback = nullptr);
// The card comes first and the missing condition second, as in CreateCantBuyNotGetDeckMaster; both
// are strings, so a swap compiles.
Alert& CreateCantBuyNotReachClass(const std::string& cardName, const std::string& needClassName,
                                  const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantBuyNotGetDeckMaster(const std::string& cardName, const std::string& needDeckMasterName,
                                     const CanvasAlert::Callback& callback = nullptr);
// Needs the coin's display name, not its id; CreateShopItemBuyConfirm takes the id instead.
Alert& CreateCantBuyShortEventCoin(const std::string& eventCoinName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardTradeConfirm(const std::string& goodsName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardTradeComplete(const std::string& goodsName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantCardTradeForTooMany(int maxNum, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantCardTradeForProtect(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantCardTradeForUsingLeaderCard(const std::string& usingDeckName,
                                             const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantCardTradeForFavoriteCard(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantCardTradeForCreateDeck(const CanvasAlert::Callback& callback = nullptr);
// confirmMessages is a finished text that is placed inside the question.
Alert& CreateMaterialCardStateCheck(const std::string& confirmMessages,
                                    const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantBuyShortRoyalMedal(const std::string& royalMedalName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantBuyShortSkinCoin(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantBuyMaxPosession(const std::string& itemName, const CanvasAlert::Callback& callback = nullptr);

// price is shown as given and is not read from the item. eventCoinId has no default, so shops with
// other currencies have to pass something, though it is ignored.
Alert& CreateShopItemBuyConfirm(ShopType shopType, const AbstractShopItemModel& item, long long price,
                                const std::string& eventCoinId, const CanvasAlert::Callback& callback = nullptr);
// For events, which are confirmed by name and priced in reverse coins.
Alert& CreateBuyEventConfirm(const std::string& eventName, long long reverseCoin,
                             const CanvasAlert::Callback& callback = nullptr);
// Pass the price of the whole exchange as total, next to the count. The kind chooses the wording,
// and some kinds do not show the count.
Alert& CreateBuyShopItemCompleted(ShopType shopType, ShopItemType kind, const std::string& name, int count,
                                  long long total, const std::string& usedCoinName,
                                  const CanvasAlert::Callback& callback = nullptr);
// Has no total parameter: it is boughtCount times the item's current price, in skin points.
// afterSkinCount is the number held after the exchange, and the grade is mentioned from 2 upwards.
Alert& CreateBuyShopSkinItemCompleted(const AbstractShopItemModel& item, int boughtCount, int afterSkinCount,
                                      const CanvasAlert::Callback& callback = nullptr);
// The only declaration here that returns an InputAlert and requires a callback. Unlike in
// CreateShopItemBuyConfirm, the icon is chosen by the caller.
InputAlert& CreateShopItemInputCount(ShopType shopType, const AssetName& icon, const AbstractShopItemModel& item,
                                     int count, bool overRemainCount, const InputAlert::Callback& callback);

}  // namespace AlertsFactory

}  // namespace game
