// All the player's cards, and the choice of his favourites among them.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/cards.h"
#include "game/models/cards/card_box.h"
#include "game/screens/cards/cards.h"
#include "game/screens/cards/own_card_list.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/cards/selection_bars.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// For looking only: nothing is chosen here, and both a tap and a long touch open the card's detail
// with the menu for depositing it in the bank.
class PossessionCardBoxViewController : public OwnCardListViewController {
 public:
  explicit PossessionCardBoxViewController(DisplayObjectContainer& container)
      : OwnCardListViewController(container, Content::CARD_BOX_POSSESSION, "所持駒") {}

 private:
  std::shared_ptr<ICardSortInfo> CreateCurrentCardSortInfo() const override {
    return CardSortInfoFactory::GetPosessionCardBox(CurrentCardBoxStateType());
  }

  void OnSelectCard(CardThumbnailSwf& thumbnail) override { PresentCardDetail(thumbnail.Card, WithDepositMenu()); }
};

// The user's favourites follow every tap, so that marks and order do. They are put back unless the server has them.
class FavoriteCardBoxViewController : public OwnCardListViewController {
 public:
  static constexpr int MAX_SELECT_CARDS = 6;

  FavoriteCardBoxViewController(DisplayObjectContainer& container, std::function<void()> dismissCallback)
      : OwnCardListViewController(container, Content::FAVORITE, "お気に入り選択"),
        dismissCallback_(std::move(dismissCallback)),
        firstList_(UserManager::Instance().User().Favorite.ToList()),
        recoveryList_(firstList_),
        editingList_(firstList_) {
    Look.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::FAVORITE;
  }

  // Whether they have changed for good.
  bool Dismiss() {
    // The exchange clears the flag, so a second call, as when Destroy follows the close button,
    // puts nothing back again. Opened with A and B, a tapped but unregistered C is undone and the
    // result is false; once C is registered the result is true.
    if (std::exchange(hasUnregisteredEdits_, false)) UserManager::Instance().ChangeFavorites(recoveryList_);
    return UqIdsOf(UserManager::Instance().User().Favorite.ToList()) != UqIdsOf(firstList_);
  }

  void Destroy() override {
    // Covers the ways out that do not pass the close button, so that unregistered favourites never
    // outlive the screen.
    Dismiss();
    OwnCardListViewController::Destroy();
  }

 private:
  Task<> Load() override { return Prepare({LinkageSWF::CARD_BOX, LinkageSWF::FAVORITE_SELECTION}); }

  void AddViews() override {
    // The bar's two actions are registering the choice and clearing it. After a failed request
    // GoOn takes over, but only while this screen is still alive. The bar is placed before the
    // base adds the box, since GetCardBoxBottomMargin reads its y.
    status_ = std::make_shared<CardBox6SelectionsStatusView>(
        editingList_, [this] { Run(ShowFailureOf(Register(), WhileAlive([this] { GoOn(); })), OnFailure::STAY); },
        [this] { Change({}); }, MAX_SELECT_CARDS);
    AddToBottomCenter(status_, CardBox6SelectionsStatusView::PSD_HEIGHT, -25);
    OwnCardListViewController::AddViews();
    UpdateMaxMessage();
  }
  void RemoveViews() override { EndView(status_); }

  std::shared_ptr<ICardSortInfo> CreateCurrentCardSortInfo() const override {
    return CardSortInfoFactory::GetFavoriteCardBox(CurrentCardBoxStateType());
  }
  float GetContentBottomMargin() const override {
    return LayoutUtils::FOOTER_CLOSE_H + LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT;
  }
  float GetCardBoxBottomMargin() const override { return LayoutUtils::STAGE_H - status_->y; }

  // Five cards leave room for one more and six do not.
  bool IsFull() const { return std::ssize(editingList_) >= MAX_SELECT_CARDS; }

  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    OwnCardListViewController::UpdateThumbnail(thumbnail);
    const bool isChosen = std::ranges::count(editingList_, thumbnail.Card->UqId, &ICard::UqId) > 0;
    thumbnail.LeftIcon(CardIcon::FAVORITE, isChosen);
    thumbnail.SetChecked(isChosen);
    // A full choice marks the chosen cards as well as the rest. They can still be removed, because
    // OnSelectCard looks at the tick before it looks at the limit.
    thumbnail.SetDisableReason(IsFull() ? CardDisableReason::MAX_SELECTED : CardDisableReason::OK);
  }

  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    if (thumbnail.IsLongTouch()) return PresentCardDetail(card, PossessionCardDetailContext::WithoutMenu());
    MetaCards chosen = editingList_;
    // The tick is asked first: with six chosen, tapping one of them takes it out, while tapping a
    // seventh brings the alert and changes nothing. New cards go to the end, so the list keeps the
    // order of choice.
    if (thumbnail.Checked()) {
      std::erase_if(chosen, [&](const MetaCard& other) { return other->UqId == card->UqId; });
    } else if (IsFull()) {
      AlertsFactory::CreateCantFavoriteForTooMany(MAX_SELECT_CARDS);
      return;
    } else {
      chosen.push_back(card);
    }
    Change(std::move(chosen));
  }

  // Taps, clearing and GoOn all pass through here, which keeps the bar, the user's favourites and
  // the thumbnails in step. The list is taken by value, so GoOn can pass editingList_ itself.
  void Change(MetaCards chosen) {
    editingList_ = std::move(chosen);
    hasUnregisteredEdits_ = true;
    status_->SetCards(editingList_);
    UserManager::Instance().ChangeFavorites(editingList_);
    // Sorted by favourites, the order depends on the choice and has to be made again; otherwise
    // new marks are enough. The user's favourites must have been changed by then.
    GetCurrentCardSort() == CardSort::FAVORITE ? ResortCardBox() : UpdateVisibleThumbnails();
    UpdateMaxMessage();
  }

  void UpdateMaxMessage() { BoxView()->UpdateMessage(IsFull() ? std::optional("ErrorsMaxSelected_6") : std::nullopt); }

  Task<> Register() {
    // An empty choice can be edited but not registered: the player gets an alert and no request is
    // sent.
    if (editingList_.empty()) {
      AlertsFactory::CreateSelectFavoriteShort();
      co_return;
    }
    // Held to the end of the coroutine, also when the request throws, so no tap can change the
    // list while it is being sent.
    const InputLock lock;
    co_await SendPaying(Endpoints::CardBoxSetFavoriteAPI(UqIdsOf(editingList_)));
    // Cleared before the callback, because closing leads to Dismiss, which would otherwise put
    // back the list from before the registration.
    hasUnregisteredEdits_ = false;
    UserManager::Instance().ChangeFavorites(editingList_);
    dismissCallback_();
  }

  // After a failure, when the server has told which he has.
  void GoOn() {
    const UserManager& users = UserManager::Instance();
    // If it is in doubt what the user has, the last known list stays the one to return to.
    if (!users.ArePossessionsInDoubt()) recoveryList_ = users.User().Favorite.ToList();
    // Lays the player's choice over the favourites again and marks it as unregistered, so he can
    // retry or leave without losing track of the server's list.
    Change(editingList_);
  }

  const std::function<void()> dismissCallback_;
  const MetaCards firstList_;
  MetaCards recoveryList_;  // the server's
  MetaCards editingList_;   // in the order of their choice
  bool hasUnregisteredEdits_ = false;
  std::shared_ptr<CardBox6SelectionsStatusView> status_;
};

class FavoriteModalNavigationController : public ModalNavigationController {
 public:
  FavoriteModalNavigationController(DisplayObjectContainer& container, const FavoriteScreen& screen)
      : ModalNavigationController(container, true), closed_(screen.closed) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    ModalNavigationController::Appear(animated, destination, options);
    AddCloseButton([this] {
      // Dismiss comes first, so that the user's favourites are settled before the opener hears
      // whether they changed.
      const bool isChanged = TopViewController<FavoriteCardBoxViewController>()->Dismiss();
      // The exchange empties closed_, so the opener is told at most once even if the button's
      // action runs again.
      if (const auto closed = std::exchange(closed_, nullptr)) closed(isChanged);
    });
  }

 private:
  ScreenPtr CreateTopViewController(game::Content::Name) override {
    // The list holds this callback for when its registration succeeds. WhileAlive keeps it from
    // reaching a controller that is gone.
    return std::make_shared<FavoriteCardBoxViewController>(ContentView(), WhileAlive([this] { Dismiss(); }));
  }

  std::function<void(bool isChanged)> closed_;
};

}  // namespace

void RegisterOwnedCardScreens() {
  Screens::Register(Content::CARD_BOX_POSSESSION, Screens::Maker<PossessionCardBoxViewController>);
  // Registered by its screen type, which brings along the opener's closed callback.
  Screens::Register<FavoriteScreen>(Screens::Maker<FavoriteModalNavigationController, FavoriteScreen>);
}

}  // namespace game
