/*
 * Leads from a tapped button to a GachaDraw, or to nothing if the draw is not to happen.
 * PrepareGachaDraw fixes the kind and the number of draws, then goes round: the limit, the cost,
 * Validate, and after an OK the Confirm alert. With another result TellReason speaks to the
 * player, and its true sends the loop round again. No draw is carried out and no currency is taken
 * here.
 */
#include "game/screens/gacha/gacha_launch.h"

#include "game/definitions/app/screens/cards.h"
#include "game/models/gacha/pick_up.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/gacha_alerts.h"
#include "game/ui/alerts/purchase_alerts.h"
#include "game/ui/cards/max_box_slot.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"

namespace game {
namespace {

using Kind = GachaDraw::Kind;

struct Cost {
  int price = 0;
  bool isTicket = false;
  EventCoin coin{};  // null: in gold or star pieces
};

// The order decides. A start gacha is START whatever its type, and the flags from CP_CHOICE down
// are looked at for PREMIUM alone. A type that is neither EVENTCOIN nor PREMIUM comes out as GOLD,
// UNKNOWN too, which PrepareGachaDraw turns away afterwards.
Kind KindOf(const GachaModel& gacha) {
  if (gacha.IsStartGacha) return Kind::START;
  if (gacha.Type == GachaType::EVENTCOIN) return Kind::EVENT_COIN;
  if (gacha.Type != GachaType::PREMIUM) return Kind::GOLD;
  if (gacha.IsCpChoiceGacha) return Kind::CP_CHOICE;
  if (gacha.IsOneMoreGacha || gacha.Game) return Kind::ONE_MORE;
  if (gacha.IsDeckGacha) return Kind::DECK;
  return gacha.IsSummervacationGacha ? Kind::SUMMER_VACATION : Kind::PREMIUM;
}

// A null coin is passed on as a holding of 0.
GachaDisableReason Validate(const GachaModel& gacha, const Cost& cost) {
  const LoginUserModel& user = UserManager::Instance().User();
  if (gacha.Type == GachaType::PREMIUM) return GachaValidator::ValidatePremium(user, cost.price, cost.isTicket);
  if (gacha.Type != GachaType::EVENTCOIN) return GachaValidator::ValidateGold(user, cost.price);
  return GachaValidator::ValidateEventCoin(user, cost.price, cost.coin ? cost.coin->EventCoin : 0);
}

Task<> OfferPurchase(int missing) {
  const int answer = co_await AlertsFactory::CreateShortStarPiece(missing).WaitUntilSelected();
  if (answer == AlertIndex::POSITIVE) PresentModalPurchaseController(PurchaseScreen());
}

Task<> OfferSale(long long missing) {
  const int answer = co_await AlertsFactory::CreateShortGold(missing).WaitUntilSelected();
  if (answer == AlertIndex::POSITIVE) MainSceneHelper::SelectTab(TabContent::CARD_BOX, Content::CARD_BOX_SALE);
}

// What he can do about it. True: he has made room, and it is worth another look.
Task<bool> TellReason(GachaDisableReason reason, Cost cost) {
  const LoginUserModel& user = UserManager::Instance().User();
  if (reason == GachaDisableReason::MAX_BOX_SLOT) {
    // Makes the controller's callback awaitable: the coroutine rests here until SetResult is
    // called.
    const CompletionSource<bool> chosen;
    MaxBoxSlotAlertController::Confirm([chosen](bool isExpanded) { chosen.SetResult(isExpanded); });
    co_return co_await chosen.GetTask();
  }
  if (reason == GachaDisableReason::SHORT_EVENTCOIN) {
    const std::string name = cost.coin ? cost.coin->CoinName : "イベントコイン";
    co_await AlertsFactory::CreateShortEventCoinGacha(name).WaitUntilSelected();
    co_return false;
  }
  // What is neither SHORT_GOLD nor handled above is taken as a lack of star pieces. The alert gets
  // the difference: a price of 300 with 120 in hand gives 180.
  Task<> offering = reason == GachaDisableReason::SHORT_GOLD ? OfferSale(cost.price - user.Gold)
                                                             : OfferPurchase(cost.price - user.VC);
  co_await offering;
  // False even if he took the offer: nobody waits here for the purchase or the sale, so he has to
  // tap again.
  co_return false;
}

// A chosen character goes before a chosen group. A null list and a list without a choice count
// alike.
std::optional<GachaPickUp> PickUpOf(const GachaModel& gacha) {
  if (const PSCharaModel* chosen = gacha.PSCharaList ? gacha.PSCharaList->Selected() : nullptr)
    return GachaPickUp{chosen->PSChara};
  if (const PSGroupModel* chosen = gacha.PSGroupList ? gacha.PSGroupList->Selected() : nullptr)
    return GachaPickUp{chosen->PSChara(), chosen->PSGroupingName, chosen->PSGroupCharaList->Count()};
  return std::nullopt;
}

Task<bool> Confirm(Gacha gacha, Cost cost) {
  Handle<Alert> alert;
  if (gacha->Type == GachaType::PREMIUM) {
    // The ticket's name is read through GachaTicket, so isTicket may be true only where that is
    // set.
    Task<Handle<Alert>> opening = AlertsFactory::CreateConfirmPremiumGacha(
        cost.price, cost.isTicket ? gacha->GachaTicket->GachaTicketName : "", PickUpOf(*gacha), nullptr);
    alert = co_await opening;
  } else if (gacha->Type == GachaType::EVENTCOIN) {
    Task<Handle<Alert>> opening = AlertsFactory::CreateConfirmEventCoinGacha(cost.coin ? cost.coin->CoinName : "",
                                                                             cost.price, PickUpOf(*gacha), nullptr);
    alert = co_await opening;
  } else {
    alert = &AlertsFactory::CreateConfirmGoldGacha(cost.price);
  }
  const int answer = co_await alert->WaitUntilSelected();
  co_return answer == AlertIndex::POSITIVE;
}

}  // namespace

// The shared list and the gacha are taken by value, so the coroutine holds them itself while
// alerts are open.
Task<std::optional<GachaDraw>> PrepareGachaDraw(std::shared_ptr<const GachaListModel> list, Gacha gacha, int button) {
  GachaDraw draw{.kind = KindOf(*gacha), .gacha = gacha, .button = button};
  if (gacha->IsStartGacha) co_return draw;  // it is free, and what it gives can be drawn again
  if (gacha->Type == GachaType::UNKNOWN) co_return std::nullopt;
  // On a miracle plate the button is the index of a face, not a size: button 2 is the third face
  // and still one draw. Elsewhere button 1 means ten.
  draw.times = button == 0 || gacha->IsMiracle() ? 1 : 10;

  while (true) {
    if (gacha->Type == GachaType::PREMIUM && !gacha->AvailableGacha(draw.times)) {
      co_await AlertsFactory::CreateGachaLimitError(gacha->ResetTime).WaitUntilSelected();
      co_return std::nullopt;
    }
    // Worked out anew in each round, because the clock and the user's holdings may have changed
    // while an alert was open.
    const Cost cost{gacha->GetRequiredPrice(draw.times), gacha->GetUseGachaTicket(draw.times),
                    list->EventCoinOf(*gacha, APIClock::Now())};
    const GachaDisableReason reason = Validate(*gacha, cost);
    if (reason == GachaDisableReason::OK) {
      const bool wantsIt = co_await Confirm(gacha, cost);
      co_return wantsIt ? std::optional(draw) : std::nullopt;
    }
    if (!co_await TellReason(reason, cost)) co_return std::nullopt;
  }
}

}  // namespace game
