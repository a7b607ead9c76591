/*
 * Opens the detail screens of cards and leads on from them to power-up, evolution or another part
 * of the card box. The Present functions wrap the caller's callback and hand it to one template,
 * which creates the detail, remembers it and puts it on display. When the detail closes it is
 * destroyed first and its result reported afterwards. CardBoxNavigator turns such a result into
 * navigation: while a deck is being built it mostly pushes onto the current stack, otherwise it
 * switches to the card box tab.
 */
#include "game/ui/cards/card_detail.h"

#include "engine/base/text.h"
#include "engine/display/stage.h"
#include "engine/draw/camera.h"
#include "engine/run/loop_state.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/decks.h"
#include "game/definitions/app/screens/growth.h"
#include "game/services/server/api_clock.h"
#include "game/ui/cards/detail/detail_variants.h"
#include "game/ui/cards/detail/zoom_view.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/menus/details.h"

namespace game {

// --- What goes in and what comes out

PossessionCardDetailContext PossessionCardDetailContext::WithMenu(std::shared_ptr<IDeckStore> deckStore) {
  return {.DeckStore = std::move(deckStore)};
}

PossessionCardDetailContext PossessionCardDetailContext::WithBankDepositMenu(std::shared_ptr<IDeckStore> deckStore,
                                                                             const CardBankModel& cardBank) {
  return {.DeckStore = std::move(deckStore), .SpecialInfo = CardSpecialInfo::CreateCardBankInfo(cardBank)};
}

CardBankCardDetailContext CardBankCardDetailContext::WithMenu(const CardBankModel& cardBank) {
  return {CardSpecialInfo::CreateCardBankInfo(cardBank)};
}

std::optional<NavigationOptions> PosessionCardDetailCloseParams::ToNavigationOptions() const {
  if (ToContent == Content::UNKNOWN) return std::nullopt;
  // A notification is about its own target card, so CardId comes from there; CardUqId stays that
  // of the card shown. Card must not be null unless the target is UNKNOWN.
  const bool isForNotification = ToContent == Content::CARD_BOX_EVENT_NOTIFICATION_DETAIL;
  return NavigationOptions{.CardUqId = Card->UqId,
                           .CardId = isForNotification ? Card->NotificationTargetCardId : Card->Id};
}

bool CardBankCardDetailCloseParams::ToEventNotification() const {
  // An id of nothing but blanks counts as none.
  return !RemoveWhiteSpace(EventNotificationCardId).empty();
}

std::optional<NavigationOptions> CardBankCardDetailCloseParams::NavigationOptions() const {
  if (!ToEventNotification()) return std::nullopt;
  // Within this method the plain name means the method itself, so the type needs its namespace.
  return game::NavigationOptions{.CardId = EventNotificationCardId};
}

// --- Opening

namespace CardDetailFactory {
namespace {

// Kept per loop. The weak pointer lets a closed detail go, and it knows only the one presented
// last.
struct OpenCardDetail {
  std::weak_ptr<AppViewController> current;
  Handle<Camera> cameraOutsideMainScene;
};

DisplayObjectContainer& DetailStage() {
  if (MainScene::Instance()) return CameraHelper::CardDetailStage();
  // A reference, so that the camera added below is stored and the next detail outside the main
  // scene uses it again.
  Handle<Camera>& camera = LoopState<OpenCardDetail>().cameraOutsideMainScene;
  if (!camera) camera = &CameraHelper::AddStageCamera("95-CardDetail", 95);
  return CameraHelper::StageOf(*camera);
}

// `report` gets the detail once it is destroyed.
template <class Detail, class... Arguments>
void Present(std::function<void(const Detail&)> report, const Arguments&... arguments) {
  // The closing callback captures the report but not the detail, which would otherwise keep itself
  // alive. The cast back is valid because the callback is given to this one Detail.
  const auto detail = std::make_shared<Detail>(DetailStage(), arguments..., [report](CardDetailViewController& closed) {
    // The report runs on a detail that is already destroyed, so whatever the closing params are
    // read from must survive Destroy. In return, the caller can open the next screen without this
    // one in the way.
    closed.Destroy();
    report(static_cast<const Detail&>(closed));
  });
  // Stored before presenting, so that Destroy below can find the detail from then on.
  LoopState<OpenCardDetail>().current = detail;
  AppViewController::Present(detail);
}

// Takes the base type, so one wrapper serves the reference and the other players' details alike.
// An empty callback is allowed.
auto WithoutResult(std::function<void()> closed) {
  return [closed = std::move(closed)](const CardDetailViewController&) {
    if (closed) closed();
  };
}

}  // namespace

void PresentPosession(const MetaCard& card, const PossessionCardDetailContext& context, PosessionClosed closed) {
  // No card before means there is no change to show; the rest is the same as after a power-up.
  PresentPowerUp(nullptr, card, context, std::move(closed));
}

void PresentPowerUp(const MetaCard& before, const MetaCard& after, const PossessionCardDetailContext& context,
                    PosessionClosed closed) {
  const auto report = [closed](const PosessionCardDetailViewController& detail) {
    if (closed) closed(detail.PosessionCloseParams());
  };
  // `after` is dereferenced and must not be null, while `before` may be.
  Present<PosessionCardDetailViewController>(report, *after, before, context);
}

void PresentReference(const std::string& cardId, std::optional<CardSpecialInfo> specialInfo,
                      std::function<void()> closed) {
  Present<ReferenceCardDetailViewController>(WithoutResult(std::move(closed)), cardId, specialInfo);
}

void PresentOther(const MetaCard& card, std::optional<CardSpecialInfo> specialInfo, std::function<void()> closed) {
  Present<OthersCardDetailViewController>(WithoutResult(std::move(closed)), *card, specialInfo);
}

void PresentCardBank(const std::string& cardId, const CardBankCardDetailContext& context, BankClosed closed) {
  const auto report = [closed](const CardBankCardDetailViewController& detail) {
    if (closed) closed(detail.BankCloseParams());
  };
  Present<CardBankCardDetailViewController>(report, cardId, context);
}

void Destroy() {
  // Calls the detail directly and not through the closing callback made in Present. If it is
  // already gone, nothing happens.
  if (const ScreenPtr detail = LoopState<OpenCardDetail>().current.lock()) detail->Destroy();
}

// Lets other parts open details through flows, without depending on these functions. Call it
// before the first such flow is started.
void RegisterFlows() {
  CardDetailZoomView::RegisterScene();
  MainCaches::OnResetViewCache(CardDetailViewController::ClearCache);
  Flows::Register<PrepareCardDetailFlow>([](const auto&) { CardDetailViewController::Create(); });
  Flows::Register<ReferenceCardDetailFlow>(
      [](const auto& flow) { PresentReference(flow.cardId, std::nullopt, flow.closed); });
  Flows::Register<OtherCardDetailFlow>([](const auto& flow) { PresentOther(flow.card, std::nullopt, flow.closed); });
  Flows::Register<PossessionCardDetailFlow>([](const auto& flow) {
    // The callback is copied out of the flow, since the detail closes long after this handler has
    // returned. Of the result only the card is passed on.
    PresentPosession(flow.card, PossessionCardDetailContext::WithoutMenu(), [closed = flow.closed](const auto& result) {
      if (closed) closed(result.Card);
    });
  });
}

}  // namespace CardDetailFactory

// --- Going on

namespace CardBoxNavigator {
namespace {

// A deck formation anywhere on the stack counts. Changing the tab would lead away from the
// unfinished deck, so the functions below push instead.
bool IsBuildingDeck(const AppNavigationController& navigation) {
  return navigation.Contains(Content::DECK_FORMATION);
}

// It takes the place of a screen of growth that is on the stack already.
template <class Screen>
void PushGrowth(AppNavigationController& navigation, const MetaCard& card) {
  const ScreenPtr screen = Screens::Make(navigation.ContentView(), Screen{card});
  // The order matters: with both the list and an evolution screen on the stack, the new screen
  // goes in at the list. If none of the three is there, it is simply pushed.
  for (const Content::Name known :
       {Content::CARD_BOX_EVOLUTION_LIST, Content::CARD_BOX_EVOLUTION, Content::CARD_BOX_POWER_UP}) {
    if (navigation.Contains(known)) return navigation.PopAndPushViewController(known, screen);
  }
  navigation.PushViewController(screen);
}

// Screen matters only while a deck is being built; otherwise inCardBox names the destination and
// the card travels as its unique id. The signature does not depend on Screen, which lets Evolution
// pick an instance at run time.
template <class Screen>
void GoToGrowth(AppNavigationController& navigation, const MetaCard& card, Content::Name inCardBox) {
  if (IsBuildingDeck(navigation)) return PushGrowth<Screen>(navigation, card);
  MainSceneHelper::SelectTab(TabContent::CARD_BOX, inCardBox, {.CardUqId = card->UqId});
}

void EventNotification(AppNavigationController& navigation, const std::string& cardId) {
  if (!IsBuildingDeck(navigation))
    return MainSceneHelper::SelectTab(TabContent::CARD_BOX, Content::CARD_BOX_EVENT_NOTIFICATION_DETAIL,
                                      {.CardId = cardId});
  navigation.PushViewController(Screens::Make(navigation.ContentView(), EventNotificationDetailScreen{cardId}));
}

}  // namespace

void PowerUp(AppNavigationController& navigation, const MetaCard& card) {
  GoToGrowth<PowerUpScreen>(navigation, card, Content::CARD_BOX_POWER_UP_TOP);
}

void Evolution(AppNavigationController& navigation, const MetaCard& card) {
  // Counted at the API clock's time. Two or more evolutions open the list to choose from, one goes
  // straight to the evolution screen. Outside deck building both lead to the same content.
  const bool hasChoice = card->GetEvolutionCardsCount(APIClock::Now()) > 1;
  const auto go = hasChoice ? GoToGrowth<EvolutionCardListScreen> : GoToGrowth<EvolutionScreen>;
  go(navigation, card, Content::CARD_BOX_EVOLUTION_TOP);
}

void FromCardDetail(AppNavigationController& navigation, const PosessionCardDetailCloseParams& result) {
  // Only the notification and the default use these options; power-up and evolution work from the
  // card. For a notification, CardId is already the target card's id.
  const NavigationOptions options = result.ToNavigationOptions().value_or(NavigationOptions());
  switch (result.ToContent) {
    case Content::CARD_BOX_POWER_UP_TOP:
      return PowerUp(navigation, result.Card);
    case Content::CARD_BOX_EVOLUTION_TOP:
      return Evolution(navigation, result.Card);
    case Content::CARD_BOX_EVENT_NOTIFICATION_DETAIL:
      return EventNotification(navigation, options.CardId);
    default:
      // Other destinations change the tab even while a deck is being built.
      return MainSceneHelper::SelectTab(TabContent::CARD_BOX, result.ToContent, options);
  }
}

}  // namespace CardBoxNavigator
}  // namespace game
