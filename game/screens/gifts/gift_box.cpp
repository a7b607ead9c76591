// The gift box: a tab for what waits and one for what was received, page by page.
#include "game/models/missions/gift_box.h"

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/missions.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/models/selection/top_info.h"
#include "game/screens/gifts/gift_box_views.h"
#include "game/screens/gifts/gifts.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/local_notifications.h"
#include "game/services/data/offer_manager.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/gacha_alerts.h"
#include "game/ui/cards/max_box_slot.h"
#include "game/ui/chrome/receive_all_footer.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// PAGE goes out as `count` with each request for a list. MOST_AT_ONCE is the `count` of the
// requests that move many gifts, and the alert that offers them gets the same number.
constexpr int PAGE = 50, MOST_AT_ONCE = 50;
constexpr int WAITING_TAB = 0, NUM_OF_TABS = 2;

std::shared_ptr<MovieClip> GiftClip(std::string_view symbol) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::GIFTBOX, symbol);
}

APIRequest Receiving(std::string_view path) {
  return APIRequest(path, APIFlags::MASTER_CHECK | APIFlags::TRANSACTION);
}

// Shared by the single and the bulk receiving, so both read the answer into the same model, with
// the reward reader that is current when the answer comes.
Task<ReceiveGiftModel> SendReceiving(const APIRequest& request) {
  return SendPaying(request, [](const JsonNode& data) { return ReceiveGiftModel(data, CurrentRewardReader()); });
}

// The type adds at most one filter: EXCLUDE_CARD sends exclude=card, ONLY_GACHA_TICKET sends
// only=gacha_ticket. A type that no line names goes out with the count alone.
APIRequest ReceiveAllRequest(GiftBoxReceiveType type) {
  using enum GiftBoxReceiveType;
  APIRequest request = Receiving("/giftbox/receiveall");
  if (type == EXCLUDE_CARD) request.With("exclude", "card");
  if (type == EXCLUDE_REINFORCE_CARD) request.With("exclude", "reinforce_card");
  if (type == ONLY_GACHA_TICKET) request.With("only", "gacha_ticket");
  return request.With("count", MOST_AT_ONCE);
}

// Only cards need room: any other reward, or a card reward without its card, passes. Reinforce
// cards and normal ones fill separate boxes, so a full normal box does not hold back a reinforce
// card.
bool HasRoomFor(const ImmutableGiftModel& gift) {
  const auto* reward = gift.Reward.ToItem<CardReward>();
  if (!reward || !reward->Card) return true;
  const LoginUserModel& user = UserManager::Instance().User();
  const bool isMaterial = CardTypeInfoList::Instance().IsReinforceCardType(reward->Card->CardType);
  return isMaterial ? !user.IsMaxReinforceBoxSlot() : !user.IsMaxNormalBoxSlot();
}

// `gifts_` holds one tab at a time, and the cells, badge, footer and paging all go by it. A change
// of tab runs ShowTab, LoadPage and ShowGifts in that order. ShowGifts brings the views in line
// with the model, so call it after each change to `gifts_`.
class GiftBoxViewController : public RebuiltViewController {
 public:
  explicit GiftBoxViewController(DisplayObjectContainer& container, const GiftBoxScreen& screen = {})
      : RebuiltViewController(container, Content::GIFTBOX, "ギフトBOX",
                              {.PreferredNavigationBarStyle = NavigationBarStyle::TEAL,
                               .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::GIFTBOX,
                               .PreferredNavigationBarTitleColor = CorvaneText::COLOR_YELLOW_ULTRA_LIGHT,
                               .PreferredNavigationBarShadowHidden = true,
                               .ContentNavigationBarShadowRequired = true}),
        topInfo_(screen.topInfo) {}

  void Disappear(bool animated) override {
    if (topInfo_) {
      topInfo_->GiftBoxInfo.IsNew = false;
      // The badge comes from the waiting tab even if the other one is shown. Without tabs, or with
      // a negative number there, the home keeps the count it had.
      if (tabs_ && tabs_->GetBadgeNumberAt(WAITING_TAB) >= 0)
        topInfo_->GiftBoxInfo.Badge = tabs_->GetBadgeNumberAt(WAITING_TAB);
    }
    // Nobody waits for this answer, as the screen is going; ShowTab, which stays, waits for its
    // own check.
    if (gifts_.HasNew()) APIRequest("/giftbox/check").SendLog();
    RebuiltViewController::Disappear(animated);
  }

 private:
  // --- the lists

  // What he has received stays so.
  bool IsOfItsDay() const override { return tabs_ && tabs_->SelectedIndex == WAITING_TAB; }

  // The bundles come first because AddViews makes its clips from them. The views come before the
  // page because ShowGifts writes to them as soon as it has arrived.
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::GIFTBOX, LinkageSWF::CARD_BOX);
    gifts_.Clear();
    AddViews();
    co_await LoadPage(WAITING_TAB, true);
  }

  void AddViews() {
    RemoveViews();
    empty_ = GiftClip("GiftBoxEmpty");
    empty_->StopAll();
    // A cell knows just its index, so the gift is looked up at the moment of the tap or update.
    // The lambda returns a copy, which stays valid when `gifts_` is cleared later.
    const auto at = [this](const AbstractCell& cell) { return gifts_.List().at(static_cast<std::size_t>(cell.Index)); };
    const GiftBoxCell::Callbacks callbacks = {
        .show = [this, at](AbstractCell& cell) { Run(Show(at(cell)), OnFailure::STAY); },
        .receive = [this, at](AbstractCell& cell) { Receive(at(cell)); },
        .reward = [this,
                   at](AbstractCell& cell) { RewardDetailViewControllerFactory::Present(at(cell).Reward, *this); }};
    list_ = View().AddChild(std::make_shared<ListView<GiftBoxCell>>(
        empty_, [callbacks] { return std::make_shared<GiftBoxCell>(callbacks); },
        [this, at](GiftBoxCell& cell) { cell.Update(shownAt_, at(cell)); }, [this] { OnScrollToBottom(); }));
    list_->SetMaskEnabled(true);

    const auto strip = GiftClip("GiftBoxTab");
    // The status bar is built on a clip of the strip and stays inside it. Its position is
    // therefore in the strip's units, which ShowGifts has to scale.
    status_ = std::make_shared<GiftBoxStatusBar>(strip->GetMovieClip("status_mc"));
    strip->AddChild(status_);
    tabs_ = View().AddChild(
        std::make_shared<TabView>(strip, WAITING_TAB, NUM_OF_TABS, [this](TabView&, int tab) { OnSelectTab(tab); }));
    tabs_->Layout(LayoutUtils::CONTENT_SCALE(), LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR.y, GiftBoxStatusBar::TOP_MARGIN);
    footer_ = View().AddChild(
        std::make_shared<ReceiveAllFooter>(GiftClip("GiftBoxFooter"), [this] { Run(ChooseMany(), OnFailure::POP); }));
    // Hidden until ShowGifts knows whether anything waits, so that no count of 0 appears while the
    // first page loads.
    status_->visible = footer_->visible = false;
  }

  // AddViews calls this before it builds anything, so on the first Enter there is no status bar
  // yet. The bar lies within the strip and is destroyed before it.
  void RemoveViews() override {
    if (status_) status_->Destroy();
    status_ = nullptr;
    EndView(list_);
    EndView(tabs_);
    EndView(footer_);
  }

  void OnSelectTab(int tab) { Run(ShowTab(tab), OnFailure::POP); }

  // Its first steps are those before the strip changes: they concern the tab that is left.
  Task<> ShowTab(int tab) {
    // Held until the coroutine ends, across both requests, which also keeps OnScrollToBottom from
    // asking for another page meanwhile.
    const InputLock lock;
    // `gifts_` still holds the tab that is left. The check is awaited, so the request for the list
    // goes out after the check has ended.
    if (gifts_.HasNew()) {
      tabs_->UpdateNewAt(tabs_->SelectedIndex, false);
      co_await Check();
    }
    // The tab is handed over because SelectedIndex may still name the old one when the request is
    // built. ReceiveMany passes the current tab, which makes this a reload.
    co_await LoadPage(tab, true);
    list_->ScrollToTop();
  }

  // The server learns that the player has seen them. That it does not is no reason to stop him.
  static Task<> Check() {
    const CompletionSource<> ended;
    // Success and failure share this one ending, so a failed request completes the task just as an
    // answered one does. It holds its own copy of the source, since Check returns before the
    // answer comes.
    const auto end = [ended](const auto&) { ended.SetResult(); };
    APIRequest("/giftbox/check").Send(end, end);
    return ended.GetTask();
  }

  // The next page, or the first one in place of all that is shown.
  Task<> LoadPage(int tab, bool isFirst) {
    const InputLock lock;
    // The range counts from 1: with 50 gifts held, the next request starts at 51. After one of
    // them is received and removed, 49 are held and it starts at 50.
    Task<JsonNode> asking = APIRequest(tab == WAITING_TAB ? "/giftbox/list" : "/giftbox/histlist")
                                .With("range_from", isFirst ? 1 : static_cast<int>(gifts_.List().size()) + 1)
                                .With("count", PAGE)
                                .SendAsync();
    const JsonNode page = co_await asking;
    // The old gifts go only once the new page is here. Until then the cells can still look theirs
    // up, and a request that fails leaves the list as it was.
    if (isFirst) gifts_.Clear();
    gifts_.Add(page, CurrentRewardReader());
    ShowGifts();
  }

  // A list that is still moving can reach its end again while the next page is on its way.
  void OnScrollToBottom() {
    // With a TotalCount of 120 the list grows to 50, 100 and 120, and then no more is asked for.
    if (ApplicationLock::IsLocked() || std::ssize(gifts_.List()) >= gifts_.TotalCount) return;
    Run(LoadPage(tabs_->SelectedIndex, false), OnFailure::POP);
  }

  void ShowGifts() {
    // One moment for all cells: those that scroll in later reckon the time left from it too, until
    // the next ShowGifts.
    shownAt_ = APIClock::Now();
    const int tab = tabs_->SelectedIndex;
    // Decided by the gifts and not by the tab, so an empty waiting tab has neither status bar nor
    // footer.
    const bool isWaiting = gifts_.HasUnopened();
    status_->visible = footer_->visible = isWaiting;
    status_->SetNumber(gifts_.TotalCount);
    // Disappear reads this badge back for the home, so it must follow each change of the list.
    tabs_->UpdateBadgeNumberAt(tab, isWaiting ? gifts_.TotalCount : 0);
    tabs_->UpdateNewAt(tab, gifts_.HasNew());
    tabs_->SetNewIconY(-8);

    // In the strip's units this is 18 without the status bar and 98 with it. It is scaled together
    // with the bar's y before the strip's own y is added.
    const float status = GiftBoxStatusBar::TOP_MARGIN + (isWaiting ? GiftBoxStatusBar::HEIGHT : 0);
    const float top = tabs_->y + (status_->y + status) * LayoutUtils::CONTENT_SCALE();
    const float bottom = LayoutUtils::TAB_BAR_H + (isWaiting ? footer_->Height() : 0);
    list_->UpdateTableRect(LayoutUtils::CalculateContentRect(top, bottom, false, true), -4, 44, 30, 0);
    list_->UpdateCellCount(static_cast<int>(gifts_.List().size()));
    // Frames count from 1 and tabs from 0: the waiting tab shows frame 1, the received one frame
    // 2.
    empty_->gotoAndStop(tab + 1);
    // Received gifts have an ExpireTime as well, but there it limits how long they are displayed,
    // so that tab must not touch the notification.
    if (tab == WAITING_TAB) LocalNotificationHelper::Known().GiftClosestExpireTime = gifts_.GetClosestExpireTime();
  }

  // --- one gift

  Task<> Show(ImmutableGiftModel gift) {
    // The gift is taken by value because the coroutine outlives the tap, and the list may change
    // while the alert is open.
    const Handle<Alert> alert = co_await GiftAlert::CreateAsync(gift, nullptr);
    if (const int answer = co_await alert->WaitUntilSelected(); answer == AlertIndex::POSITIVE) Receive(gift);
  }

  void Receive(const ImmutableGiftModel& gift) {
    if (HasRoomFor(gift)) return Run(ReceiveOne(gift), OnFailure::POP);
    // After an expansion Receive starts over and tests the room again, so the alert comes back if
    // there is still none. WhileAlive covers a screen that has gone before the answer.
    MaxBoxSlotAlertController::Confirm(WhileAlive([this, gift](bool isExpanded) {
      if (isExpanded) Receive(gift);
    }));
  }

  Task<> ReceiveOne(ImmutableGiftModel gift) {
    const InputLock lock;
    Task<ReceiveGiftModel> asking = SendReceiving(Receiving("/giftbox/receive").With("gift_id", gift.Id));
    const ReceiveGiftModel received = co_await asking;
    // The gift is taken out locally, without a reload, which keeps the player's place in the list.
    // If it has not arrived or is no longer listed, nothing is redrawn.
    if (received.HasArrived() && gifts_.Remove(gift.Id)) ShowGifts();
    const std::vector<OfferWallModel> offers = OfferManager::GetOfferWalls(APIClock::Now());
    // The alert with the result appears only if there are no offer walls to present.
    if (offers.empty()) Alert::Create(received.Title, received.Message);
    co_await PresentOfferWalls(offers);
  }

  // --- many

  Task<> ChooseMany() {
    const int chosen = co_await AlertsFactory::CreateSelectSaleReceiveCategory(MOST_AT_ONCE).WaitUntilSelected();
    // A negative answer means that nothing was chosen. Any other is cast straight to the enum, so
    // the alert's indices must match the values of GiftBoxReceiveType.
    if (chosen < 0) co_return;
    const auto type = static_cast<GiftBoxReceiveType>(chosen);
    if (type == GiftBoxReceiveType::SALL_CARD_IN_GIFTBOX) {
      Push(MakeGiftSale(Container()));
      co_return;
    }
    APIRequest request = ReceiveAllRequest(type);
    if (type == GiftBoxReceiveType::SEND_CARD_BANK) {
      if (const int answer = co_await AlertsFactory::CreateSendCardBankConfirm().WaitUntilSelected();
          answer != AlertIndex::POSITIVE)
        co_return;
      // Replaces the request built above: the card bank has its own path and takes no filter, and
      // it is reached only after a second confirmation.
      request = Receiving("/giftbox/sendcardbank").With("count", MOST_AT_ONCE);
    }
    co_await ReceiveMany(request);
  }

  Task<> ReceiveMany(APIRequest request) {
    const InputLock lock;
    const ReceiveGiftModel received = co_await SendReceiving(request);
    // One answer can carry both texts. They share the title and are shown one after the other, and
    // empty ones are skipped.
    for (const std::string& message : {received.Message, received.ErrorMessage}) {
      if (message.empty()) continue;
      co_await Tell(received.Title, message);
    }
    co_await SettlePossessions();  // it may be the answer to an earlier attempt
    co_await PresentOfferWalls(OfferManager::GetOfferWalls(APIClock::Now()));
    // Many gifts may have gone, so the first page is fetched anew instead of taking them out one
    // by one.
    co_await ShowTab(tabs_->SelectedIndex);
  }

  const std::shared_ptr<MutableTopInfoModel> topInfo_;  // the home's; null: it was opened from the menu
  MutableGiftListModel gifts_;                          // of the tab that is shown
  double shownAt_ = 0;
  std::shared_ptr<MovieClip> empty_;
  std::shared_ptr<ListView<GiftBoxCell>> list_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<GiftBoxStatusBar> status_;
  std::shared_ptr<ReceiveAllFooter> footer_;
};

}  // namespace

// Opened with a GiftBoxScreen, the controller gets the home's model to update; opened by its
// content name, it falls back on the default screen and has none.
void RegisterGiftScreens() {
  Screens::Register<GiftBoxScreen>(Screens::Maker<GiftBoxViewController, GiftBoxScreen>);
  Screens::Register(Content::GIFTBOX, Screens::Maker<GiftBoxViewController>);
}

}  // namespace game
