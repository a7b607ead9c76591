// Products of the store for real money: star pieces, or those of one pack below its plate.
//
// In the order in which the player meets it: what was interrupted is finished first; then the products are loaded with
// his limits; a tap charges, credits, and tells him. Whatever fails has an alert, and most of them close the screen.
#include "game/screens/purchase/purchase_screen.h"

#include "engine/base/number_text.h"
#include "game/base/loggers.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/shop.h"
#include "game/screens/purchase/birthday.h"
#include "game/screens/purchase/product_views.h"
#include "game/screens/purchase/recovery.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/static_data.h"
#include "game/services/purchase/purchase_helper.h"
#include "game/services/sdk/tembril_error.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/purchase_alerts.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/menus/result_messages_controller.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr int PACK_LABEL = 21;

constexpr const char* OVER_PAID_LIMIT = "有償分の星のかけらの所持上限を超過しているため、購入できません。";
constexpr const char* CONTACT = "\n\nお問い合わせコード：s605";

std::string TitleFor(const ImmutablePurchaseSaleModel* sale) {
  if (!sale) return "星のかけら購入";
  if (sale->Type == TembrilProductType::STRUCTURE) return "セット購入";
  return sale->Type == TembrilProductType::PACK ? "パック購入" : "購入";
}

// Why a product of a pack cannot be had now.
const char* ReasonOf(PurchaseState state) {
  switch (state) {
    case PurchaseState::PENDING:
      return "このアイテムの購入は保留になっています。購入処理を完了するためには支払いを行ってください。"
             "支払い完了後、アプリ内でメッセージが表示されますので、案内に従って購入処理を完了させてください。"
             "購入処理の完了後、アイテムが付与されます。\n"
             "※保留中の購入処理があるアイテムは、上記購入処理を完了するまで、同じアイテムを購入することができません。"
             "※保留中の購入処理のキャンセルを行う場合は、ストア側にお問い合わせください。";
    case PurchaseState::LIMITED:
      return "本パックはおひとり様いずれか1種1回限り購入可能です。"
             "保留になっているパックの購入処理を完了するために支払いを行ってください。\n"
             "※保留中の購入処理のキャンセルを行う場合は、ストア側にお問い合わせください。";
    default:
      return "本パックはおひとり様いずれか1種1回限り購入可能です。これ以上購入できません。";
  }
}

// One visit to the store. Enter and Select run their work through Try, so a failure is told in one
// place and closes the screen. ShowGoods fills products_, limits_ and balance_ before anything is
// drawn; drawing and buying read them without asking whether they are there.
class PurchaseViewController : public RebuiltViewController {
 public:
  using Closed = std::function<void(bool purchased, game::Content::Name toContent)>;

  PurchaseViewController(DisplayObjectContainer& container, const PurchaseScreen& purchase, Closed closed)
      : RebuiltViewController(container,
                              purchase.saleProduct ? Content::PURCHASE_SPECIAL_PACK : Content::PURCHASE_STAR_PIECE,
                              TitleFor(purchase.saleProduct.get())),
        sale_(purchase.saleProduct),
        closesOnPurchased_(purchase.closeOnPurchased),
        closed_(std::move(closed)) {}

  bool Purchased = false;

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    RebuiltViewController::Appear(animated, destination, options);
    AttributionLogger::TrackEvent(AttributionLogger::Setting().PurchasePageView);
  }

  // Not in the middle of anything.
  void Close() {
    // A Close under the lock is dropped, not put off, so a caller that holds the lock must release
    // it first, as Try does.
    if (ApplicationLock::IsLocked()) return;
    // closed_ is emptied before it is called, so a second Close finds null and does nothing.
    if (const Closed closed = std::exchange(closed_, nullptr)) closed(Purchased, toContent_);
  }

 private:
  // --- Appearing

  // A failure closes the screen when the player has read of it.
  Task<> Try(Task<> work) {
    // C++ allows no co_await inside a handler, so the exception is kept here and told after the
    // try block.
    std::exception_ptr failure;
    try {
      co_await work;
      co_return;
    } catch (const Cancelled&) {
      throw;
    } catch (...) {
      failure = std::current_exception();
    }
    co_await TellPurchaseFailure(failure);
    ApplicationLock::Unlock();  // it may have been entering
    Close();
  }

  Task<> Enter() override { return Try(ShowGoods()); }

  // The order matters. The artwork has to be there before ShowProducts makes clips from it;
  // recovery comes before the balance, so that what it credits can be counted in it; and
  // RetrieveStates reads products_, which must be loaded by then. Whether something was recovered
  // makes no difference here.
  Task<> ShowGoods() {
    co_await LoadSwfBundles(LinkageSWF::PURCHASE);
    co_await RecoverPurchases(true);
    balance_ = co_await PurchaseHelper::GetRemainingStarPieces();
    Task<MutablePurchaseProductListModel> askingProducts =
        PurchaseHelper::RetrievePurchaseProductList(sale_ ? sale_->Label : 0);
    products_ = co_await askingProducts;
    co_await RetrieveLimits();
    co_await RetrieveStates();
    ShowProducts();
  }

  Task<> RetrieveLimits() {
    ageZone_ = co_await PurchaseHelper::GetTembrilAgeZone();
    const PurchaseAgeZone zone = ageZone_ ? ageZone_->AgeZone : PurchaseAgeZone::NOT_REGISTERED;
    co_await TakeLimits(Endpoints::PurchaseLimitAPI(zone));
  }

  Task<> TakeLimits(APIRequest request) {
    // The lambda takes a copy of ageZone_, so the answer is read with the zone known at the time
    // of asking. limits_ is replaced only when the answer has come; after a failed request the
    // former limits stand.
    Task<ImmutablePurchaseAgeRangeModel> asking = request.SendAsync(
        [zone = ageZone_](const JsonNode& data) { return ImmutablePurchaseAgeRangeModel(data, zone); });
    limits_ = co_await asking;
  }

  Task<> RetrieveStates() {
    // For star pieces states_ stays empty, and StateOf then gives AVAILABLE. For a pack the states
    // are asked for only if IsChoosableLimitedPack holds; otherwise the map is built from empty
    // ones.
    if (!sale_) co_return;
    const SpecialPackSpecification pack(sale_);
    PurchaseTransactionStates states;
    if (pack.IsChoosableLimitedPack(products_)) {
      states = co_await PurchaseHelper::CheckProductsTransactionStates(products_.ProductIds());
    }
    states_ = pack.GetPurchaseStatesMap(products_, states);
  }

  // --- The list

  PurchaseValidationService Validation() const { return {limits_.value(), balance_.value()}; }
  PurchaseState StateOf(const ImmutablePurchaseProductModel& product) const {
    const auto found = states_.find(product.Id);
    return found == states_.end() ? PurchaseState::AVAILABLE : found->second;
  }

  // Builds the views from nothing, and again after RegisterBirthday or CorrectConsumedYen has
  // dealt with the limits. The footer is made before the list because its height bounds the list's
  // rectangle.
  void ShowProducts() {
    using namespace LayoutUtils;
    RemoveViews();
    footer_ = std::make_shared<PurchaseViewFooter>([this](int page) { ShowLaw(page); }, [this] { Close(); });
    footer_->Update(*limits_);

    const auto create = [this] {
      return std::make_shared<StarPieceCell>([this](AbstractCell& cell) { Select(cell.Index); });
    };
    const auto update = [this](StarPieceCell& cell) {
      const ImmutablePurchaseProductModel& product = products_.All().at(static_cast<std::size_t>(cell.Index));
      const PurchaseState state = StateOf(product);
      cell.Update(product, Validation().Purchasable(product.Price) && state == PurchaseState::AVAILABLE,
                  state == PurchaseState::PENDING);
    };
    // Heights follow the product, not GetRect of the cell: at a scale of 0.5 a product on sale
    // takes 168 and another 136. list_ is read at the time of the call, so no height may be asked
    // for before it is assigned.
    const auto height = [this](int index) {
      return list_->ResizedScale() * StarPieceCell::Height(products_.All().at(static_cast<std::size_t>(index)).IsSale);
    };
    list_ = std::make_shared<ListView<StarPieceCell>>(nullptr, create, update, nullptr, height);
    View().AddChild(list_);
    View().AddChild(footer_);
    list_->UpdateTableRect(CalculateContentRect(NAV_BAR_H, footer_->ActualHeight(), true, true), 0, 30, 30);
    if (sale_) {
      plate_ = std::make_shared<PurchaseSpecialPackPlateView>(*sale_, [this] { ShowDetail(); });
      list_->AddScrollViewChild(plate_, 0, 30);
      list_->SetScrollBarHidden(true);
    } else {
      list_->AddScrollViewChild(CreatePurchaseClip("WarningText"), 0, 24);
    }
    ShowCells();
    if (sale_) list_->AddScrollViewChild(CreatePurchaseClip("WarningText"), 10, 20, true);
  }

  void ShowCells() { list_->UpdateCellCount(static_cast<int>(products_.All().size())); }

  void RemoveViews() override {
    EndView(plate_);
    EndView(list_);
    EndView(footer_);
  }

  void ShowLaw(int page) {
    const StaticData& pages = StaticData::Instance();
    PresentModalWebViewController(*this, {.url = page == 0 ? pages.LawURL : pages.PurchaseLawURL});
  }
  void ShowDetail() { PresentModalWebViewController(*this, {.url = sale_->DescURL}); }

  // --- Buying

  void Select(int index) {
    if (ApplicationLock::IsLocked()) return;
    Run(Try(SelectProduct(products_.All().at(static_cast<std::size_t>(index)))), OnFailure::STAY);
  }

  // The product is taken by value here and in the steps after it: products_ can change while they
  // are waiting, and a reference into its list could dangle.
  Task<> SelectProduct(ImmutablePurchaseProductModel product) {
    if (const PurchaseState state = StateOf(product); state != PurchaseState::AVAILABLE) {
      co_await Tell(std::nullopt, std::string(ReasonOf(state)) + CONTACT);
      co_return;
    }
    // Fewer times left than the sale allows means that he has bought it before: with SaleTimes 3,
    // a remainder of 2 asks, a remainder of 3 goes straight on. Any answer but the positive one
    // ends without a message.
    if (product.SaleType == TembrilProductType::STRUCTURE && product.SaleRemainTimes < product.SaleTimes) {
      if (const int answer =
              co_await Alert::Create("購入確認", product.Name + "を過去に購入しています。再度購入しますか?",
                                     AlertLabel::POSITIVE, AlertLabel::NEGATIVE)
                  .WaitUntilSelected();
          answer != AlertIndex::POSITIVE)
        co_return;
    }
    co_await Purchase(product);
  }

  // Checks the price against the limits and balance held now and picks one way on.
  // RegisterBirthday comes back here with new limits, so the check is made again before anything
  // is charged. Reasons without a case of their own are told as the limit.
  Task<> Purchase(ImmutablePurchaseProductModel product) {
    Task<> next;
    switch (Validation().DisableReason(product.Price)) {
      case PurchaseDisableReason::OK:
        next = Charge(product);
        break;
      case PurchaseDisableReason::NOT_REGISTERED_AGE_ZONE:
        next = RegisterBirthday(product);
        break;
      case PurchaseDisableReason::OVER_PAID_VC_LIMIT:
        next = Tell(std::nullopt, OVER_PAID_LIMIT);
        break;
      default:
        next = TellLimit();
    }
    co_await next;
  }

  Task<> TellLimit() {
    return AlertsFactory::CreatePurchaseProductLimitOverAlert(limits_->GetAgeZoneDescription()).WaitUntilSelected();
  }

  // The store would charge him also on a device that is no longer his, and nothing would be credited there.
  Task<> Charge(ImmutablePurchaseProductModel product) {
    // This stands outside the try block: a failure here comes before the charge and goes up to
    // Try. Inside it, an APIErrorException would be taken for a purchase that was charged but not
    // credited, and be synced.
    co_await UnderLock(TakeLimits(Endpoints::PurchaseLimitAPI(PurchaseAgeZone::UNKNOWN)));
    Task<> next;
    try {
      const std::optional<ImmutablePurchaseSyncModel> credit = co_await UnderLock(PurchaseHelper::Purchase(product));
      if (!credit) co_return;  // another purchase is under way
      AttributionLogger::TrackEvent(AttributionLogger::Setting().Purchase, product.Price);
      next = Finish(product, *credit);
    } catch (const APIErrorException&) {
      next = TellAndSync(std::current_exception());
    } catch (const TembrilException& error) {
      next = OnStoreError(product, error.TembrilError.value_or(TembrilError()), std::current_exception());
    }
    co_await next;
  }

  // Brings the screen up to date from the credit instead of loading again: with 3000 spent this
  // month, a price of 980 makes MonthlyAmount 3980. The data is changed before the footer and the
  // cells are drawn from it, and Purchased before the first wait, so that a Dismiss during the
  // messages reports the purchase.
  Task<> Finish(ImmutablePurchaseProductModel product, ImmutablePurchaseSyncModel credit) {
    Purchased = true;
    limits_->MonthlyAmount += product.Price;
    balance_ = balance_->Purchase(credit.VCCountPaid);
    products_.SyncPurchase(product.Id, &credit.NewSaleList, APIClock::Now());
    footer_->Update(*limits_);
    ShowCells();
    co_await TellOf(credit.ResultMessageList, product.Name);
    if (closesOnPurchased_) Close();
  }

  Task<> TellOf(const ResultMessageListModel& messages, const std::string& name) {
    if (!sale_) return AlertsFactory::CreateStarPiecePurchased().WaitUntilSelected();
    if (messages.Messages().empty()) return AlertsFactory::CreateSpecialPackPurchased(name).WaitUntilSelected();
    return Present(messages);
  }

  Task<> Present(ResultMessageListModel messages) {
    const std::optional<ResultMessageCallbackInfo> chosen =
        co_await ResultMessagesController::Present(std::move(messages));
    toContent_ = chosen ? chosen->ToContent : Content::UNKNOWN;
  }

  // --- What the store or the server objects to

  // It was charged: the device tells the server until that has credited it.
  Task<> TellAndSync(std::exception_ptr failure) {
    co_await TellPurchaseFailure(failure);
    co_await Sync();
  }

  // SendPendingPurchases tells an APIErrorException itself, so after one of those too the screen
  // reports a purchase and closes. Other failures go up to Try, which closes without setting
  // Purchased.
  Task<> Sync() {
    co_await SendPendingPurchases();
    Purchased = true;
    Close();
  }

  // The alert comes first whatever the code. Telling it also ends the lock, under which a later
  // Close would do nothing.
  Task<> OnStoreError(ImmutablePurchaseProductModel product, TembrilError error, std::exception_ptr failure) {
    co_await TellPurchaseFailure(failure);
    const std::string& code = error.ErrorCode;
    Task<> next;
    if (error.ResponseCode == 511 || code == "PRODUCT_TRANSACTION_EXISTS") {
      next = FinishTransaction();
    } else if (code == "PLAYER_AGE_UNKNOWN") {
      next = RegisterBirthday(product);
    } else if (code == "MONTHLY_TOTAL_AMOUNT_OVER") {
      next = CorrectConsumedYen(product.Price, error);
    } else if (code == "EXCEEDED_PRODUCT_QUANTITY_LIMIT") {  // he has it already, and perhaps nobody knows
      PurchaseHelper::KeepForSync({product.UniqueKey, product.Id, product.Name, product.Price, 0});
      next = Sync();
    } else {
      const bool waits = code == "PENDING_TRANSACTION_OCCURED";  // for him to pay at a shop
      // A cancelled purchase and a payment still awaited leave the screen open. A payment that has
      // just become pending does so for star pieces, where sale_ is null, and for sales of no
      // special type, but closes a special pack. Codes not named in this method close it.
      const bool stays = code == "PURCHASING_CANCELLED" || code == "PENDING_TRANSACTION_PAYMENT_WAITING" ||
                         (waits && !(sale_ && PurchaseDefinition::IsSpecialProductType(sale_->Type)));
      if (!stays) Close();
      co_return;
    }
    co_await next;
  }

  Task<> FinishTransaction() {
    // False goes straight to recovery, for the error has just pointed to an open transaction. If
    // nothing is recovered, the screen stays.
    if (const bool isRecovered = co_await RecoverPurchases(false); isRecovered) {
      Purchased = true;
      Close();
    }
  }

  Task<> RegisterBirthday(ImmutablePurchaseProductModel product) {
    const std::optional<Birthday> birthday = co_await EnterBirthday();
    if (!birthday) co_return;
    if (birthday->year < 1 || birthday->month < 1) {
      co_await Tell(std::nullopt, "西暦と月を正しく設定してください。");
      co_return;
    }
    // The lock covers the way from the platform to the redrawn list and ends before the alert. If
    // a step in between fails, Try releases it.
    ApplicationLock::Lock();
    co_await PurchaseHelper::SetBirthdayToTembril(birthday->year, birthday->month);
    co_await RetrieveLimits();
    ShowProducts();
    ApplicationLock::Unlock();
    // Told only when the price fits the new limits; otherwise Purchase has a message of its own
    // for him.
    if (limits_->AgeZone == PurchaseAgeZone::RANGE_2 &&
        limits_->DisableReason(product.Price) == PurchaseDisableReason::OK) {
      co_await AlertsFactory::CreateAgeRangeAlert(limits_->GetAgeZoneTitle(), limits_->GetAgeZoneDescription())
          .WaitUntilSelected();
    }
    co_await Purchase(product);
  }

  // The store knows of a month that was dearer than the server thought. Without a number nothing is corrected.
  Task<> CorrectConsumedYen(int price, TembrilError error) {
    ApplicationLock::Lock();
    const std::optional<int> consumed = ConsumedYen(error);
    if (consumed) {
      co_await TakeLimits(Endpoints::PurchaseSetConsumedYenAPI(*consumed));
    }
    ShowProducts();
    ApplicationLock::Unlock();
    // If the limits now allow the price, nothing is bought here; he has to tap again.
    if (limits_->DisableReason(price) == PurchaseDisableReason::OK) co_return;
    co_await TellLimit();
  }

  // A detail of {"consumed_yen": 4200} gives 4200. No detail is read as an empty object, and text
  // that is not JSON gives nothing instead of an exception.
  static std::optional<int> ConsumedYen(const TembrilError& error) {
    try {
      return TryReadNumber<int>(JsonNode::Parse(error.ErrorDetailJSON.value_or("{}"))["consumed_yen"].Value());
    } catch (const JsonError&) {
      return std::nullopt;
    }
  }

  std::shared_ptr<const ImmutablePurchaseSaleModel> sale_;  // null: star pieces are sold
  bool closesOnPurchased_;
  Closed closed_;
  game::Content::Name toContent_ = Content::UNKNOWN;

  MutablePurchaseProductListModel products_;
  std::map<int, PurchaseState> states_;
  std::optional<ImmutableTembrilGetAgeZoneModel> ageZone_;
  std::optional<ImmutablePurchaseAgeRangeModel> limits_;
  std::optional<TembrilPlatformProductBalanceModel> balance_;

  std::shared_ptr<ListView<StarPieceCell>> list_;
  std::shared_ptr<PurchaseSpecialPackPlateView> plate_;
  std::shared_ptr<PurchaseViewFooter> footer_;
};

// The modal around the store, which gives the caller the result. It ends by the view's closed
// callback or by Dismiss, and both go through Close.
class PurchaseNavigationController : public ModalNavigationController {
 public:
  PurchaseNavigationController(DisplayObjectContainer& container, const PurchaseScreen& purchase)
      : ModalNavigationController(container, purchase.connectLiveServerOnDestroy, NavigationBarKind::PURCHASE),
        purchase_(purchase) {}

 private:
  ScreenPtr CreateTopViewController(game::Content::Name) override {
    const auto closed =
        WhileAlive([this](bool purchased, game::Content::Name toContent) { Close(purchased, toContent); });
    screen_ = std::make_shared<PurchaseViewController>(ContentView(), purchase_, closed);
    return screen_;
  }

  // Goes past the lock check in the view's own Close and gives no destination, even if the
  // messages had led to one. screen_ is null until the top view is made, which counts as nothing
  // bought.
  void Dismiss() override { Close(screen_ && screen_->Purchased, Content::UNKNOWN); }

  void Close(bool purchased, game::Content::Name toContent) {
    // Whichever way comes first empties the callback, so the caller hears of the end once.
    if (const auto closed = std::exchange(purchase_.closed, nullptr)) closed(purchased, toContent);
  }

  PurchaseScreen purchase_;
  std::shared_ptr<PurchaseViewController> screen_;
};

}  // namespace

std::shared_ptr<AppViewController> MakePurchaseModal(DisplayObjectContainer& container,
                                                     const PurchaseScreen& purchase) {
  return std::make_shared<PurchaseNavigationController>(container, purchase);
}

}  // namespace game
