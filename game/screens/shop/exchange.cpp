/*
 * Runs one exchange as a coroutine, from the first checks to the server's answer. MayBegin refuses
 * what one piece already rules out, AskForCount gets the number, and then the price and the means
 * are checked again with that number, because the alerts may have stood open for long. The checks
 * tell the player the reason themselves and return false, so their callers just stop. What he
 * holds is read by Held, from the event's record or from a field of the user. After success the
 * possessions are settled, then the completion is told and the opener's callback runs.
 */
#include "game/screens/shop/exchange.h"

#include <algorithm>

#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/models/shop/event_goods.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/shop_alerts.h"
#include "game/ui/cards/max_box_slot.h"
#include "game/ui/cards/notifications/event_notification.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"

namespace game {
namespace {

// Where a player keeps what the shops take. An event's coins lie in its record.
struct Purse {
  ShopType shop;
  std::int64_t LoginUserModel::*held;
};
// The two skin shops draw on the same coin. A shop that is absent here counts as holding 0, so a
// price above 0 is refused.
constexpr Purse PURSES[] = {
    {ShopType::REVERSE_COIN, &LoginUserModel::ReverseCoin},  {ShopType::BATTLE_COIN, &LoginUserModel::BattleCoin},
    {ShopType::ROYAL_MEDAL_1, &LoginUserModel::RoyalMedal1}, {ShopType::ROYAL_MEDAL_2, &LoginUserModel::RoyalMedal2},
    {ShopType::ROYAL_MEDAL_3, &LoginUserModel::RoyalMedal3}, {ShopType::SKIN_COIN, &LoginUserModel::SkinCoin},
    {ShopType::SKIN_COIN_CHARA, &LoginUserModel::SkinCoin},
};

std::int64_t Held(const ShopItemBuyFlow& flow) {
  // The event's record goes first; its shop has no row in the table.
  if (flow.eventCoin) return flow.eventCoin->EventCoin;
  const auto purse = std::ranges::find(PURSES, flow.shopType, &Purse::shop);
  return purse == std::end(PURSES) ? 0 : UserManager::Instance().User().*purse->held;
}

AssetName IconOf(const ShopItemBuyFlow& flow) {
  return flow.eventCoin ? AssetNameTable::EventCoinIcon(flow.eventCoin->EventCoinId, "s")
                        : AssetNameTable::CoinIcon(flow.shopType);
}

// --- Whether he may. Each tells why not.

Task<> TellShortage(const ShopItemBuyFlow& flow) {
  using namespace AlertsFactory;
  if (flow.eventCoin) return CreateCantBuyShortEventCoin(flow.eventCoin->CoinName).WaitUntilSelected();
  if (flow.shopType == ShopType::BATTLE_COIN) return CreateCantBuyShortBattleCoin().WaitUntilSelected();
  if (ShopDefinition::IsRoyalMedalShop(flow.shopType))
    return CreateCantBuyShortRoyalMedal(ShopDefinition::RoyalMedalName(flow.shopType)).WaitUntilSelected();
  // Whatever is left besides the reverse coin counts as skin coins, so a new kind of coin needs
  // its line above this one.
  if (flow.shopType != ShopType::REVERSE_COIN) return CreateCantBuyShortSkinCoin().WaitUntilSelected();
  return CreateCantBuyShortReverseCoin([](const CanvasAlert& alert, int) {  // cards can be sold for them
           if (alert.IsSelectPositive()) MainSceneHelper::SelectTab(TabContent::CARD_BOX, Content::CARD_BOX_SALE);
         })
      .WaitUntilSelected();
}

Task<bool> CanPay(const ShopItemBuyFlow& flow, int count) {
  // Widened before the multiplication, which could pass the range of int: 1,000 pieces at
  // 3,000,000 are 3,000,000,000.
  if (Held(flow) >= std::int64_t{count} * flow.item->CurrentPrice()) co_return true;
  co_await TellShortage(flow);
  co_return false;
}

bool HasRoomFor(const MetaCardModel& card) {
  // There are two boxes with limits of their own; a full one does not bar cards that go into the
  // other.
  const bool isNormal = CardTypeInfoList::Instance().IsNormalCardType(card.CardType);
  return isNormal ? !UserManager::Instance().User().IsOverMaxNormalBoxSlot()
                  : !UserManager::Instance().User().IsOverMaxReinforceBoxSlot();
}

Task<bool> OfferRoom() {
  const CompletionSource<bool> ended;
  // The lambda keeps a copy of the source, through which the answer reaches the task after this
  // function has returned.
  MaxBoxSlotAlertController::Confirm([ended](bool isExpanded) { ended.SetResult(isExpanded); });
  return ended.GetTask();
}

// The class, the price, the room, and a title that some cards of the battle coins ask for.
Task<bool> MayHaveCards(const ShopItemBuyFlow& flow, int count) {
  // Throws if the goods are no card, so callers come here for the kind CARD alone.
  const auto& card = dynamic_cast<const IShopItemCard&>(*flow.item);
  // Classes are compared by id: with 5 needed, 4 is refused and 5 or more passes.
  if (UserManager::Instance().User().ClassMatch.LastHighestClass.Id < card.NeedClassId) {
    co_await AlertsFactory::CreateCantBuyNotReachClass(card.Name, card.NeedClassName).WaitUntilSelected();
    co_return false;
  }
  if (const bool isEnough = co_await CanPay(flow, count); !isEnough) co_return false;
  // Asked again after each expansion, since one may not be enough; the way out is room or a
  // refusal.
  while (!HasRoomFor(*card.Card)) {
    if (const bool isExpanded = co_await OfferRoom(); !isExpanded) co_return false;
  }
  if (flow.shopType != ShopType::BATTLE_COIN || !card.ExistDeckMasterRestricted()) co_return true;
  // The opener supplies deckMasters. If it is left empty, the count is 0 and a restricted card is
  // refused.
  if (std::ranges::count(flow.deckMasters, card.NeedDeckMaster) > 0) co_return true;
  co_await AlertsFactory::CreateCantBuyNotGetDeckMaster(card.Name, card.NeedDeckMasterName).WaitUntilSelected();
  co_return false;
}

bool HasSales(const ShopItemBuyFlow& flow) {
  const ShopItemType kind = flow.item->GetItemType();
  return !flow.eventCoin && kind != ShopItemType::PROFILE_CARD_SKIN && kind != ShopItemType::PROFILE_CARD_CHARA;
}

// Not when a sale has begun or ended since the player saw the price. Only the shops that have sales show others then.
Task<bool> IsPriceTheSame(const ShopItemBuyFlow& flow) {
  if (!HasSales(flow)) co_return true;
  const bool hasEnded = flow.item->IsSaleCloseFromOpenState(APIClock::Now());
  if (!hasEnded && !flow.item->IsSaleOpenFromCloseState(APIClock::Now())) co_return true;
  Task<> telling = (hasEnded ? AlertsFactory::CreateBuyCardSaleError() : AlertsFactory::CreateBuyCardSaleEnter())
                       .WaitUntilSelected();
  co_await telling;
  // The clock is read anew, as the alert may have been open for a while. This comes before the
  // callback, so that a list redrawn by it shows the new price.
  flow.item->UpdateSaleInfo(APIClock::Now());  // also where no list shows the goods
  if (flow.saleStateChanged) flow.saleStateChanged();
  co_return false;
}

Task<bool> MayOwnMore(const AbstractShopItemModel& item) {
  if (!item.IsOverRemainCount(1)) co_return true;
  co_await AlertsFactory::CreateCantBuyMaxPosession(ShopDefinition::GetName(item.GetItemType())).WaitUntilSelected();
  co_return false;
}

// Before he is asked anything. The order depends on the goods.
Task<bool> MayBegin(const ShopItemBuyFlow& flow) {
  using enum ShopItemType;
  const ShopItemType kind = flow.item->GetItemType();
  const bool isSkin = kind == PROFILE_CARD_SKIN || kind == PROFILE_CARD_CHARA;
  if (isSkin) {
    if (const bool isAllowed = co_await MayOwnMore(*flow.item); !isAllowed) co_return false;
  }
  if (kind != CARD) {
    if (const bool isSame = co_await IsPriceTheSame(flow); !isSame) co_return false;
  }
  // Asked for one piece: with 80 coins and a price of 100 he is turned away before he has to
  // choose a number.
  Task<bool> checking = kind == CARD ? MayHaveCards(flow, 1) : CanPay(flow, 1);
  if (const bool isAllowed = co_await checking; !isAllowed) co_return false;
  if (kind != CARD) co_return true;
  // For cards the sale comes last, after class, price, room and title.
  const bool isSame = co_await IsPriceTheSame(flow);
  co_return isSame;
}

// --- How many he wants; 0: none

Task<int> EnterCount(const ShopItemBuyFlow& flow, int preset, bool wasTooMuch) {
  // A refusal ends as 0, which is also what Exchange takes as none wanted.
  const CompletionSource<int> entered;
  AlertsFactory::CreateShopItemInputCount(
      flow.shopType, IconOf(flow), *flow.item, preset, wasTooMuch,
      [entered](const InputAlert& alert, int) { entered.SetResult(alert.IsSelectPositive() ? alert.Count() : 0); });
  return entered.GetTask();
}

Task<int> AskForCount(const ShopItemBuyFlow& flow) {
  const AbstractShopItemModel& item = *flow.item;
  using enum ShopItemType;
  const ShopItemType kind = item.GetItemType();
  // These are exchanged singly: a plain yes gives 1, whatever presetCount says.
  if (kind == EVENT || kind == PROFILE_CARD_CHARA || !flow.asksCount) {
    Task<int> confirming;
    if (kind == EVENT) {
      const std::string title = dynamic_cast<const ShopItemEventModel&>(item).TitleForAlert();
      confirming = AlertsFactory::CreateBuyEventConfirm(title, item.CurrentPrice()).WaitUntilSelected();
    } else {
      const std::string coinId = flow.eventCoin ? flow.eventCoin->EventCoinId : "";
      confirming =
          AlertsFactory::CreateShopItemBuyConfirm(flow.shopType, item, item.CurrentPrice(), coinId).WaitUntilSelected();
    }
    const int answer = co_await confirming;
    co_return answer == AlertIndex::POSITIVE ? 1 : 0;
  }
  int preset = flow.presetCount;
  // Repeats until the number fits or he declines. If 5 remain and he enters 8, he is asked again
  // with 5 as the preset and told it was too much.
  for (bool wasTooMuch = false;; wasTooMuch = true) {
    const int count = co_await EnterCount(flow, preset, wasTooMuch);
    if (count <= 0 || !item.IsOverRemainCount(count)) co_return std::max(count, 0);
    preset = item.RemainCount;
  }
}

// --- The exchange

APIRequest RequestFor(const ShopItemBuyFlow& flow, int count) {
  const int goodsId = flow.item->CurrentGoodsId();
  // Comes before the switch, because an event's shop has one request for all kinds of goods.
  if (flow.eventCoin) return Endpoints::EventCoinShopBuyGoodsAPI(flow.eventCoin->EventCoinId, goodsId, count);
  using enum ShopItemType;
  switch (flow.item->GetItemType()) {
    case EVOITEM:
      return Endpoints::ReverseCoinShopBuyEvoItemAPI(goodsId, count);
    case EVENT:
      // No count is sent; AskForCount gives 1 for events.
      return Endpoints::ReverseCoinShopBuyEventAPI(goodsId);
    case PROFILE_CARD_SKIN:
    case PROFILE_CARD_CHARA:
      // The plain GoodsId, not the current one: HasSales leaves these kinds out.
      return Endpoints::SkinCoinShopBuyGoodsAPI(flow.item->GoodsId, count);
    default:
      break;
  }
  if (flow.shopType == ShopType::REVERSE_COIN) return Endpoints::ReverseCoinShopBuyCardAPI(goodsId, count);
  return flow.shopType == ShopType::BATTLE_COIN ? Endpoints::BattleCoinShopBuyCardAPI(goodsId, count)
                                                : Endpoints::RoyalMedalShopBuyCardAPI(goodsId, count);
}

void TellCompletion(const ShopItemBuyFlow& flow, int count, const ShopBuyResultModel& result) {
  const AbstractShopItemModel& item = *flow.item;
  const long long total = 1LL * count * item.CurrentPrice();
  if (const auto* event = dynamic_cast<const ShopItemEventModel*>(&item)) {
    // The stored answer dates from before the exchange, and the alert can lead straight to that
    // screen, so it must be asked for anew.
    APICacheTable::Unset(APICacheKeys::VS_CPU);
    AlertsFactory::CreateBuyEventCompleted(
        event->TitleForAlert(), total, [battleId = event->BattleId](const CanvasAlert& alert, int) {
          if (alert.IsSelectPositive())
            MainSceneHelper::SelectTab(TabContent::PVP_BATTLE, Content::VS_CPU_TOP, {.BattleId = battleId});
        });
  } else if (item.GetItemType() == ShopItemType::PROFILE_CARD_SKIN) {
    // Without an entry in the result the grade is told as 0.
    const int grade = result.ProfileCardItem.empty() ? 0 : static_cast<int>(result.ProfileCardItem.front().After);
    AlertsFactory::CreateBuyShopSkinItemCompleted(item, count, grade);
  } else {
    const auto* currency = dynamic_cast<const ShopItemCoinModel*>(&item);
    const std::string name = currency ? currency->GetShortNameWithAmount(count) : item.Name;
    AlertsFactory::CreateBuyShopItemCompleted(flow.shopType, item.GetItemType(), name, count, total,
                                              flow.eventCoin ? flow.eventCoin->CoinName : "");
  }
}

// Taken by value: the coroutine outlives the caller's flow, and the checks it awaits hold
// references to this copy.
Task<> Exchange(ShopItemBuyFlow flow) {
  if (const bool isAllowed = co_await MayBegin(flow); !isAllowed) co_return;
  const int count = co_await AskForCount(flow);
  if (count == 0) co_return;
  if (const bool isSame = co_await IsPriceTheSame(flow); !isSame) co_return;  // he has taken his time over it
  // Now with the real number: at 300 a piece, 500 coins were enough for one, but not for two.
  Task<bool> checking =
      flow.item->GetItemType() == ShopItemType::CARD ? MayHaveCards(flow, count) : CanPay(flow, count);
  if (const bool isAllowed = co_await checking; !isAllowed) co_return;

  try {
    Task<ShopBuyResultModel> exchanging = SendPaying(
        RequestFor(flow, count), [](const JsonNode& data) { return ShopBuyResultModel(data, CurrentRewardReader()); });
    const ShopBuyResultModel result = co_await UnderLock(exchanging);
    AudioManager::PlayAudioEvent(SE::SOLD);
    // Must come before the alert and the callback, so that both run on settled possessions.
    co_await SettlePossessions();  // it may be the answer to an earlier attempt
    TellCompletion(flow, count, result);
    if (flow.bought) flow.bought(count, result);
  } catch (const Cancelled&) {
    // Caught ahead of the general handler, which would show a cancellation as a failure.
    throw;
  } catch (const APIErrorException& failure) {
    ShowFailure(std::current_exception());
    if (!IsAnswered(failure.APIError) && flow.saleStateChanged) flow.saleStateChanged();  // it may have taken effect
  } catch (...) {
    ShowFailure(std::current_exception());
  }
}

}  // namespace

void RegisterExchange() {
  // Nobody awaits the task, which is why Exchange shows its failures itself.
  Flows::Register<ShopItemBuyFlow>([](const ShopItemBuyFlow& flow) { Forget(Exchange(flow)); });
}

}  // namespace game
