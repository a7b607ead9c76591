/*
 * Builds the alerts of the exchange shops: refusals, questions before an exchange, the count input
 * and the results. The confirmations for shop items and events share ConfirmExchange, which shows
 * the price as a coin row in the colour GetTextColor gives for the currency. For a finished item
 * exchange, AmountText turns currency and total into a phrase and Exchanged sets it into the
 * sentence for the item kind. No builder checks whether an exchange is allowed; the caller decides
 * that and picks the alert.
 */
#include "game/ui/alerts/shop_alerts.h"

#include "game/base/text/html_utils.h"
#include "game/ui/alerts/alert_bodies.h"
#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

// Depends on the order of the ShopType values as well as on their names. A new value above
// SKIN_COIN takes the skin colour, and one between ROYAL_MEDAL_1 and SKIN_COIN the medal colour,
// unless it gets its own test.
Color ShopDefinition::GetTextColor(ShopType type) {
  using namespace CorvaneText;
  // The three exact matches return before the range tests, so wherever these values stand in the
  // enum they cannot be taken for medals or skin coins.
  if (type == ShopType::REVERSE_COIN) return COLOR_REVERSE_COIN;
  if (type == ShopType::BATTLE_COIN) return COLOR_BATTLE_COIN;
  if (type == ShopType::EVENT_COIN) return COLOR_EVENT_COIN;
  // The higher bound has to be tested first: a value from SKIN_COIN upwards would also pass the
  // ROYAL_MEDAL_1 test if that came first. Values below both bounds fall through to the plain
  // colour at the end.
  return type >= ShopType::SKIN_COIN       ? COLOR_SKIN_COIN
         : type >= ShopType::ROYAL_MEDAL_1 ? COLOR_ROYAL_MEDAL
                                           : Color{0, 0, 0, 1};
}

namespace {

// Common to CreateShopItemBuyConfirm and CreateBuyEventConfirm. The title follows from the item
// kind, the message is the bare item name, and the price stands in the coin row rather than in the
// text.
Alert& ConfirmExchange(ShopItemType kind, const std::string& name, const AssetName& icon, long long price,
                       const Color& color, const CanvasAlert::Callback& callback) {
  Alert& alert = Ask(ShopDefinition::AlertTitle(kind), name, callback, "交 換", AlertLabel::CLOSE);
  // Colours the name only; the price gets its own colour through AddCoin below.
  alert.SetMessageColor(CorvaneText::COLOR_DARK_PINK);
  AlertBodies::AddCoin(alert, icon, price, color);
  return alert;
}

// Returns the currency's name followed by its formatted total. eventCoinName matters for
// EVENT_COIN alone, so callers with another currency may pass an empty string.
std::string AmountText(ShopType type, long long total, const std::string& eventCoinName) {
  using namespace HtmlUtils;
  switch (type) {
    case ShopType::REVERSE_COIN:
      return "逆転コイン" + ReverseCoin_Canvas(total);
    case ShopType::BATTLE_COIN:
      return "バトルコイン" + BattleCoin_Canvas(total);
    case ShopType::EVENT_COIN:
      // The brackets are needed because + binds tighter than ?:. Without them an empty
      // eventCoinName would give イベントコイン with no amount after it.
      return (eventCoinName.empty() ? "イベントコイン" : eventCoinName) + EventCoin_Canvas(total);
    // The three medals share one format, and RoyalMedalName(type) tells them apart in the text.
    case ShopType::ROYAL_MEDAL_1:
    case ShopType::ROYAL_MEDAL_2:
    case ShopType::ROYAL_MEDAL_3:
      return ShopDefinition::RoyalMedalName(type) + RoyalMedal_Canvas(total);
    case ShopType::SKIN_COIN:
    case ShopType::SKIN_COIN_CHARA:
      return "合計スキンポイント" + SkinCoin_Canvas(total);
    // A type without a case gives an empty phrase, so the sentence built from it names no price.
    default:
      return "";
  }
}

// The name of a currency holds its amount.
Words Exchanged(ShopItemType kind, const std::string& name, int count, const std::string& amount) {
  using enum ShopItemType;
  // Each case picks a text and the values for its placeholders, so the order of the values has to
  // follow the text chosen. A new item kind needs a case here to get a sentence.
  switch (kind) {
    case CARD:
      return {BUY_CARD, name, count, amount};
    case EVOITEM:
    case TAG:
    case PROFILE_CARD_BOX:
      return {BUY_EVOITEM, name, count, amount};
    // The count is left out for these kinds, which makes amount the second value and not the third
    // as in the cases above.
    case GOLD:
    case REVERSE_COIN:
    case BATTLE_COIN:
    case SKIN_COIN:
      return {BUY_COIN, name, amount};
    case GACHA_TICKET:
      return {BUY_GACHA_TICKET, name, count, amount};
    // Mentions no count either, and joins the strings directly instead of filling a text.
    case PROFILE_CARD_CHARA:
      return name + "を" + amount + "で交換しました。";
    // amount is the price of all the sets together, hence 合計. For the name X and a count of 3 the
    // sentence begins X3個を合計.
    case SET:
      return {"{0}{1}個を合計{2}で交換しました。", name, count, amount};
    // Gives an empty message. EVENT lands here too, but the result of an event exchange has its
    // own builder, CreateBuyEventCompleted.
    default:
      return "";
  }
}

}  // namespace

namespace AlertsFactory {

// Uses Ask where the other shortage alerts use Tell, because the player gets a way on: 売 却 (sell)
// next to 閉じる (close). The callback has to tell the two apart.
Alert& CreateCantBuyShortReverseCoin(const CanvasAlert::Callback& callback) {
  return Ask("交換不可", PURCHASE_SHORT_REVERSE_COIN, callback, "売 却", "閉じる");
}

Alert& CreateBuyCardSaleError(const CanvasAlert::Callback& callback) {
  return Tell("セール期間外", PURCHASE_SALE_ERROR, callback);
}

Alert& CreateBuyCardSaleEnter(const CanvasAlert::Callback& callback) {
  return Tell("セール開催", PURCHASE_SALE_ENTER, callback);
}

// Also offers a next step, 挑 戦 (challenge) or 閉じる. The name and the spent coins are formatted by
// the HtmlUtils helpers before they fill the text.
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

// The card name is formatted with CardName_Canvas, while the class name goes in as it is.
Alert& CreateCantBuyNotReachClass(const std::string& cardName, const std::string& needClassName,
                                  const CanvasAlert::Callback& callback) {
  return Tell("交換不可", {PURCHASE_NOT_REACH_CLASS, HtmlUtils::CardName_Canvas(cardName), needClassName}, callback);
}

Alert& CreateCantBuyNotGetDeckMaster(const std::string& cardName, const std::string& needDeckMasterName,
                                     const CanvasAlert::Callback& callback) {
  return Tell("交換不可", {PURCHASE_NOT_GET_DECK_MASTER, HtmlUtils::CardName_Canvas(cardName), needDeckMasterName},
              callback);
}

// eventCoinName starts the sentence and has no fallback as in AmountText, so it must not be empty.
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

Alert& CreateCantCardTradeForCreateDeck(const CanvasAlert::Callback& callback) {
  return Tell("駒交換", "デッキを1つも作成できなくなるので素材駒にできません。", callback);
}

// confirmMessages goes into the text as one string, so a caller with several messages has to join
// them first.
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

// eventCoinId is read only for EVENT_COIN; for the other shops its value makes no difference.
Alert& CreateShopItemBuyConfirm(ShopType shopType, const AbstractShopItemModel& item, long long price,
                                const std::string& eventCoinId, const CanvasAlert::Callback& callback) {
  // CoinIcon gets nothing but the shop type, which does not say which event coin is meant, so
  // event coins look up their icon by id.
  const AssetName icon = shopType == ShopType::EVENT_COIN ? AssetNameTable::EventCoinIcon(eventCoinId, "s")
                                                          : AssetNameTable::CoinIcon(shopType);
  return ConfirmExchange(item.GetItemType(), item.Name, icon, price, ShopDefinition::GetTextColor(shopType), callback);
}

// Takes a name and a price in place of an item model, and fixes the currency to reverse coins.
Alert& CreateBuyEventConfirm(const std::string& eventName, long long reverseCoin,
                             const CanvasAlert::Callback& callback) {
  // One constant feeds both the icon and the colour, so the two cannot drift apart.
  constexpr ShopType SHOP = ShopType::REVERSE_COIN;
  return ConfirmExchange(ShopItemType::EVENT, eventName, AssetNameTable::CoinIcon(SHOP), reverseCoin,
                         ShopDefinition::GetTextColor(SHOP), callback);
}

// total is the price of the whole exchange and is not multiplied by count here: three items at 200
// each need count 3 and total 600. usedCoinName is used only when shopType is EVENT_COIN.
Alert& CreateBuyShopItemCompleted(ShopType shopType, ShopItemType kind, const std::string& name, int count,
                                  long long total, const std::string& usedCoinName,
                                  const CanvasAlert::Callback& callback) {
  return Tell("交換完了",
              Exchanged(kind, HtmlUtils::EvoItemName_Canvas(name), count, AmountText(shopType, total, usedCoinName)),
              callback);
}

// Works out the total itself from the item's current price, so the caller passes only counts: the
// number just bought and the number held afterwards.
Alert& CreateBuyShopSkinItemCompleted(const AbstractShopItemModel& item, int boughtCount, int afterSkinCount,
                                      const CanvasAlert::Callback& callback) {
  // 1LL comes first so that the multiplication is done in long long; in int, 50000 * 50000 would
  // already overflow. Two pieces at 300 give 600.
  const std::string amount = AmountText(ShopType::SKIN_COIN, 1LL * boughtCount * item.CurrentPrice(), "");
  const Words bought("{0}を{1}個、{2}で交換しました。", HtmlUtils::EvoItemName_Canvas(item.Name), boughtCount, amount);
  const Words grade("\n{0}のグレード{1}までを獲得しました。", item.Name, afterSkinCount);
  // The grade line is added only above 1. With afterSkinCount 1 the exchange sentence stands
  // alone; with 3 a second line says that grades up to グレード3 were obtained.
  return Tell("交換完了", bought.Text() + (afterSkinCount > 1 ? grade.Text() : ""), callback);
}

// Asks how many to exchange and shows the price of a single item; the total is left to the code
// that receives the count.
InputAlert& CreateShopItemInputCount(ShopType shopType, const AssetName& icon, const AbstractShopItemModel& item,
                                     int count, bool overRemainCount, const InputAlert::Callback& callback) {
  // For items sold in units the red warning asks the player to check the total number. Its closing
  // line breaks leave an empty line before the item name, which follows in the same message; other
  // items start with the name at once.
  const std::string warning =
      item.IsMultipleBuyable() ? "<color=#c00010>※アイテム単位にご注意いただき\n合計個数をご確認ください。</color>\n\n"
                               : "";
  InputAlert& alert = InputAlert::CreateCount(ShopDefinition::GetName(item.GetItemType()) + "交換", warning + item.Name,
                                              count, 2, "交換", AlertLabel::CLOSE, callback);
  // EACH marks the price as that of one item, as the count is not chosen yet. ConfirmExchange
  // leaves this argument out.
  AlertBodies::AddCoin(alert, icon, item.CurrentPrice(), ShopDefinition::GetTextColor(shopType),
                       AlertBodies::Amount::EACH);
  // Only adds a red footer saying that the remaining exchanges are exceeded. The count is not
  // changed, so the caller still has to deal with the excess.
  if (overRemainCount)
    alert.SetFooterMessage("<color=#c00010>残りの交換回数を超えています。</color>", 32, TextAlign::CENTER);
  return alert;
}

}  // namespace AlertsFactory

}  // namespace game
