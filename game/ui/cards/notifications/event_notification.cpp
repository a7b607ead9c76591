/*
 * Lists the cards for which a notice can be registered, opens the page of one of them, and there
 * registers it or buys it. The list controller fetches its model once and hands the same pointer
 * to the page, which writes new states back into it. The page keeps the server's answer in
 * `detail_`; registering and buying change that model first and then refresh or rebuild the view
 * from it. The modal at the end wraps the same page without a list, and on dismissal reports
 * whether a card was bought.
 */
#include "game/ui/cards/notifications/event_notification.h"

#include "game/base/text/html_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/content_links.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/shop.h"
#include "game/models/cards/card_notifications.h"
#include "game/models/growth/evolution.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/cards/card_box_screens.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/notifications/notification_views.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/app_events.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/tab_bar_controller.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr const char* NOTIFICATION_SCREEN_TITLE = "イベント駒通知・交換";

void FollowLinkOf(Content::Name content) {
  MainSceneHelper::NavigateByLink(ContentDefinition::GetLink(content));
}

// Wraps an action for an alert: it runs on the positive button, and any other answer drops it
// silently.
CanvasAlert::Callback WhenAgreed(std::function<void()> action) {
  return [action = std::move(action)](const CanvasAlert&, int button) {
    if (button == AlertIndex::POSITIVE) action();
  };
}

// The list is fetched once. The page of a card writes its changes into it.
class EventNotificationListViewController : public AbstractCardListViewController {
 public:
  explicit EventNotificationListViewController(DisplayObjectContainer& container)
      : AbstractCardListViewController(container, Content::CARD_BOX_EVENT_NOTIFICATION, NOTIFICATION_SCREEN_TITLE,
                                       CardSortInfoFactory::GetEventNotification(),
                                       CardFilterFactory::CreateEventNotification({})) {}

  // A card id in the options opens that card's page on top of the list straight away, so a link
  // can lead to a single card.
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractCardListViewController::Appear(animated, destination, options);
    if (!options.CardId.empty()) PushDetailViewController(options.CardId);
  }

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::CARD_BOX);
    // Entering again finds the model already there and keeps it, together with whatever the page
    // has written into it meanwhile.
    if (!list_) {
      NotificationListModel list = co_await Endpoints::NotificationListAPI().SendAsync<NotificationListModel>();
      list_ = std::make_shared<NotificationListModel>(std::move(list));
    }
    // Has to follow the fetch, since `GetAllCardList` and the header count both dereference
    // `list_`.
    AddCardBoxView();
    BoxView()->AddLeftItem(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, "CardBoxHeaderRegisteredLabel"),
                           NumberText(list_->Status.SetCount) + "/" + NumberText(list_->Status.LimitCount));
  }

  // Passes the shared pointer, not a copy, so that a registration made on the page shows in this
  // list's marks, order and count.
  void PushDetailViewController(const std::string& cardId) {
    Push(Screens::Make(Container(), EventNotificationDetailScreen{cardId, list_}));
  }

  MetaCards GetAllCardList() const override { return list_->GetNotificationCards(); }

  // A long touch shows the touched card itself, while a tap opens the page under its
  // `NotificationTargetCardId`, which need not be the same id.
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    if (thumbnail.IsLongTouch()) return CardDetailFactory::PresentReference(card->Id, std::nullopt, nullptr);
    PushDetailViewController(card->NotificationTargetCardId);
  }

  void DelegateAppearCard(int, CardThumbnailSwf& thumbnail) override {
    thumbnail.SetIsNotification(RegistrationTimeOf(*thumbnail.Card) > 0);
  }

  // The time is negated so that in ascending order the latest registration leads: times 200 and
  // 100 become -200 and -100, and unregistered cards, with 0, come after both. For other sorts the
  // null result means that there is no key of its own.
  FirstSort CustomSort(CardSort sort) const override {
    if (sort != CardSort::EVENT_NOTIFICATION) return nullptr;
    return [this](const MetaCardModel& card) { return -RegistrationTimeOf(card); };
  }

  // A card without an entry counts as 0, the same value that `Register` writes when a registration
  // is withdrawn; both the mark and the sort rely on this.
  double RegistrationTimeOf(const MetaCardModel& card) const {
    const NotificationCardModel* entry = list_->GetNotificationCardAt(card.Id);
    return entry ? entry->SetNotificationTime : 0;
  }

  std::shared_ptr<NotificationListModel> list_;
};

// The page of one card, used in two settings: pushed by the list, with its model, or placed in the
// modal, without one. `UpdateList` and `Back` are where the two differ.
class EventNotificationDetailViewController : public RebuiltViewController {
 public:
  EventNotificationDetailViewController(DisplayObjectContainer& container, const EventNotificationDetailScreen& screen)
      : RebuiltViewController(container, Content::CARD_BOX_EVENT_NOTIFICATION_DETAIL, NOTIFICATION_SCREEN_TITLE),
        cardId_(screen.cardId),
        list_(screen.list) {}

  // Set by the modal after construction and null when the page comes from the list, so it is
  // tested before each use.
  std::shared_ptr<EvolutionCheckModel> EvolutionCheck;
  bool UpdateRequired = false;  // a card has been bought

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    RebuiltViewController::Appear(animated, destination, options);
    if (auto* bar = GetNavigationBar()) bar->SetHiddenRightItemContainer(true);
  }

 private:
  void RemoveViews() override { EndView(view_); }

  OnFailure WhenEnterFails() const override { return OnFailure::STAY; }

  // Loads the artwork, then the card's details, and builds the view last because it needs both.
  // API and download failures are handled here, each with a message whose closing leaves the page.
  Task<> Enter() override {
    try {
      co_await LoadSwfBundles(LinkageSWF::CARD_TRIBE_CELL, LinkageSWF::EVENT_NOTIFICATION);
      // The clock is read inside the parser, thus when the answer is turned into a model and not
      // when the request is sent.
      Task<NotificationDetailModel> asking = Endpoints::NotificationDetailAPI(cardId_).SendAsync(
          [](const JsonNode& data) { return NotificationDetailModel(data, APIClock::Now()); });
      detail_ = co_await asking;
      UpdateList();
      AddDetailView();
    } catch (const APIErrorException& failure) {
      // This one status leads home instead of back; `GoHome` also drops the stored top
      // information, so that the battle top does not rest on the old copy.
      const bool isUndecided = failure.APIError.Status == APIStatus::ERRORS_NOTIFICATION_CLASSUNDECIDED;
      ShowAPIError(failure.APIError, false, [this, isUndecided] { isUndecided ? GoHome() : Back(); });
    } catch (const DownloadException&) {
      ShowFailure(std::current_exception(), WhileAlive([this] { Back(); }));
    }
  }

  // Also runs after each purchase, so the old view is removed first. The view reports an event by
  // its index, which is looked up in `detail_->Events` at the tap; whoever changes that vector
  // must rebuild the view, or the indices would point at other events.
  void AddDetailView() {
    RemoveViews();
    const EventNotificationDetailView::Callbacks callbacks{
        [](const MetaCard& card) { CardDetailFactory::PresentReference(card->Id, std::nullopt, nullptr); },
        WhileAlive([this] { OnSelectNotification(); }),
        WhileAlive([this](int index) { Navigate(detail_->Events.at(index)); })};
    view_ = View().AddChild(
        std::make_shared<EventNotificationDetailView>(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, *detail_, callbacks));
  }

  // Inside a modal the page is the bottom one, so leaving it means dismissing the modal; elsewhere
  // it is popped.
  void Back() {
    auto* modal = dynamic_cast<IModalDismissable*>(NavigationController());
    modal ? modal->DismissModal() : Pop();
  }

  static void GoHome() {
    APICacheTable::Unset(APICacheKeys::TOP_INFO);
    FollowLinkOf(Content::BATTLE_TOP);
  }

  // --- Registering

  void OnSelectNotification() {
    const NotificationStatusModel& status = detail_->Status;
    // Fixed at the tap and carried by value into `start`, so the request keeps its direction while
    // a question is open.
    const bool wish = !detail_->NotificationCard.IsNotificationRegistered();
    // One that fails may have taken effect all the same: the page asks anew.
    const auto askAnew = WhileAlive([this] { EnterAnew(OnFailure::STAY); });
    const auto start =
        WhileAlive([this, wish, askAnew] { Run(ShowFailureOf(Register(wish), askAnew), OnFailure::STAY); });
    // Checks apply to registering alone; withdrawing goes straight to `start`. At the limit
    // nothing is sent, and agreeing leads to the list. Below it, a card that can already be had
    // through an event is registered only after a warning is accepted.
    if (wish && status.IsLimit()) {
      AlertsFactory::CreateEventNotificationReachLimit(
          status.LimitCount, status.SetCount, WhenAgreed([] { FollowLinkOf(Content::CARD_BOX_EVENT_NOTIFICATION); }));
    } else if (wish && !detail_->Events.empty()) {
      AlertsFactory::CreateEventNotificationRegisterWarning(WhenAgreed(start));
    } else {
      start();
    }
  }

  // Sends the wish, then brings `detail_`, the shared list and the view into line with the answer.
  // If the request throws, none of these has changed and the caller's `askAnew` takes over.
  Task<> Register(bool wish) {
    // Dropped before the request, so that the battle menus are fetched anew even if the call fails
    // after it took effect.
    const InputLock lock;
    // The menus of the battles mark what offers a registered card.
    for (const auto& key : {APICacheKeys::VS_CPU, APICacheKeys::VS_PLAYER, APICacheKeys::QUEST})
      APICacheTable::Unset(key);
    const NotificationStatusModel status =
        co_await Endpoints::NotificationSetNotificationAPI(cardId_, wish).SendAsync<NotificationStatusModel>();
    detail_->Status = status;
    // The answer is read as a status alone, so the time comes from the API clock; 0 stands for not
    // registered.
    detail_->NotificationCard.SetNotificationTime = wish ? APIClock::Now() : 0;
    UpdateList();
    if (wish) {
      co_await AlertsFactory::CreateEventNotificationRegister(status.RestCount()).WaitUntilSelected();
    }
    // Comes after the notice has been answered, whereas the list model was already updated before
    // it.
    view_->Update(detail_->NotificationCard, status);
  }

  // The modal gives the page no list, in which case there is nothing to keep in step.
  void UpdateList() {
    if (!list_) return;
    list_->ReplaceNotificationCard(detail_->NotificationCard);
    list_->Status = detail_->Status;
  }

  // --- Getting the card

  void Navigate(const NotificationEventModel& event) {
    using enum NotificationEventTypes;
    // The first goods pointer that is set decides the way; the type matters only when the event
    // carries no goods.
    const NotificationEventTypes type = event.NotificationEventType;
    if (event.ShopItemEvent) return BuyEvent(event.ShopItemEvent);
    if (event.ShopItemCard) return BuyCard(event.Shop(), event.ShopItemCard, nullptr);
    if (event.ShopItemCardTrade)
      return MainSceneHelper::SelectTab(TabContent::SHOP, Content::SHOP_CARD_TRADE_SELECT,
                                        {.ShopItemCardTrade = event.ShopItemCardTrade});
    // Goods sold as part of a set cannot be bought here, so the player is pointed to the exchange.
    // Otherwise the coin pointer shares ownership with `goods` and points at its member: the coin
    // stays alive as long as the flow needs it, and a new balance written through it lands in the
    // page's own model.
    if (const auto goods = event.ShopItemEventCoin)
      return goods->IsSet ? NavigateEventCoinShop(*goods)
                          : BuyCard(event.Shop(), goods->ShopItemCard, {goods, &goods->EventCoin});
    // The range test depends on the order of the enum: a type inserted between TERM and CUP would
    // follow its link too. Types outside it, MISSION excepted, do nothing.
    if ((type >= TERM && type <= CUP) || type == MISSION) MainSceneHelper::NavigateByLink(event.Link);
  }

  // What is sold out is offered no more.
  void NoteBought(const ShopItem& item, int count) {
    // `Bought` must come before the test of what remains. Events are matched by pointer, so those
    // that share this very item go together. The view is rebuilt even if nothing was erased, since
    // the item itself has changed.
    item->Bought(count);
    const auto isItem = [&item](const NotificationEventModel& event) {
      return event.ShopItemEvent == item || event.ShopItemCard == item ||
             (event.ShopItemEventCoin && event.ShopItemEventCoin->ShopItemCard == item);
    };
    if (item->RemainCount == 0) std::erase_if(detail_->Events, isItem);
    AddDetailView();
  }

  // The item is marked as opened at the current time before the page is rebuilt, so the new view
  // is made from the updated item.
  void BuyEvent(const std::shared_ptr<ShopItemEventModel>& item) {
    const auto bought = [this, item](int count, const ShopBuyResultModel&) {
      item->OpenAt(APIClock::Now());
      NoteBought(item, count);
    };
    Flows::Start(ShopItemBuyFlow{ShopType::REVERSE_COIN, item, nullptr, WhileAlive(bought)});
  }

  void BuyCard(ShopType shop, const ShopItem& item, const std::shared_ptr<EventCoinModel>& coin) {
    // Runs after a successful exchange and only while the page is alive. It takes over the new
    // balance of the coin that was paid with, feeds every card received into the evolution check
    // if there is one, and sets `UpdateRequired` for the modal to read.
    const auto bought = [this, item, coin](int count, const ShopBuyResultModel& result) {
      for (const auto& [coinId, amount] : result.DistRewards.EventCoin) {
        if (coin && coin->EventCoinId == coinId) coin->EventCoin = amount.After;
      }
      for (const MetaCard& card : result.DistRewards.Cards) {
        if (EvolutionCheck) EvolutionCheck->UpdateNewCard(*card);
      }
      UpdateRequired = true;
      NoteBought(item, count);
    };
    // The last two arguments set the count to 1 and skip the question for it.
    Flows::Start(ShopItemBuyFlow{shop, item, coin, WhileAlive(bought), 1, false});
  }

  static void NavigateEventCoinShop(const ShopItemEventCoinNotificationModel& goods) {
    const std::string name = HtmlUtils::FormatHtmlColor_Canvas(goods.ShopItemCard->Card->Name_JP, "b8006a");
    // The id is copied because the alert is answered after this function has returned, when
    // `goods` may no longer exist.
    const auto goThere = [coinId = goods.EventCoin.EventCoinId] {
      MainSceneHelper::SelectTab(TabContent::SHOP, Content::SHOP_EVENT_COIN, {.Tag = coinId});
    };
    Alert::Create(
        "駒交換",
        name + "\n\nは" + goods.EventCoin.EventName + "交換所でセットとして入手可能です。\n交換所をご確認ください。",
        "交換所へ", "閉じる", WhenAgreed(goThere));
  }

  std::string cardId_;
  std::shared_ptr<NotificationListModel> list_;
  std::optional<NotificationDetailModel> detail_;
  std::shared_ptr<EventNotificationDetailView> view_;
};

class EventNotificationModal : public ModalNavigationController {
 public:
  // The page is made here and not on demand, because the check has to be put into it and its
  // result read at the end. Any navigation of the tabs destroys the modal directly, bypassing
  // `Dismiss` and therefore the callback.
  EventNotificationModal(MainTabBarController& tabs, const std::string& cardId,
                         std::shared_ptr<EvolutionCheckModel> evolutionCheck, std::function<void(bool)> dismissCallback)
      : ModalNavigationController(*CameraHelper::ModalLayer(), true),
        page_(std::make_shared<EventNotificationDetailViewController>(ContentView(),
                                                                      EventNotificationDetailScreen{cardId})),
        dismissCallback_(std::move(dismissCallback)),
        navigation_(tabs.NavigationEvents.Subscribe([this](const NavigationEventArgs&) { Destroy(); }, true)) {
    tabBarController_ = &tabs;
    page_->EvolutionCheck = std::move(evolutionCheck);
    AddCloseButton([this] { Dismiss(); });
  }

  // The subscription is released first, so that later navigation does not reach a modal that is
  // already gone.
  void Destroy() override {
    navigation_ = {};
    ModalNavigationController::Destroy();
  }

 private:
  ScreenPtr CreateTopViewController(game::Content::Name) override { return page_; }

  // The guard keeps the callback from being called twice. It runs after the modal is destroyed;
  // `page_` is still held then, so the flag can be read.
  void Dismiss() override {
    if (IsDestroyed()) return;
    Destroy();
    if (dismissCallback_) dismissCallback_(page_->UpdateRequired);
  }

  std::shared_ptr<EventNotificationDetailViewController> page_;
  std::function<void(bool)> dismissCallback_;
  Subscription navigation_;
};

}  // namespace

void EventNotificationModalNavigationController::Create(MainTabBarController& tabBarController,
                                                        const std::string& cardId,
                                                        std::shared_ptr<EvolutionCheckModel> evolutionCheck,
                                                        std::function<void(bool)> dismissCallback) {
  AppViewController::Present(std::make_shared<EventNotificationModal>(
      tabBarController, cardId, std::move(evolutionCheck), std::move(dismissCallback)));
}

// The list opens its page through this table, so both entries must be in place before the list is
// used.
void RegisterEventNotificationScreens() {
  Screens::Register(Content::CARD_BOX_EVENT_NOTIFICATION, Screens::Maker<EventNotificationListViewController>);
  Screens::Register<EventNotificationDetailScreen>(
      Screens::Maker<EventNotificationDetailViewController, EventNotificationDetailScreen>);
}

}  // namespace game
