// The first page of the profile: the player's own cards, one at a time, and the ways to all that is done with them.
#include "engine/canvas/controls.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/app/screens/profile.h"
#include "game/models/selection/top_info.h"
#include "game/screens/profile_cards/card_page_view.h"
#include "game/screens/profile_cards/card_screens.h"
#include "game/screens/profile_cards/profile_cards.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/data/profile_card_changes.h"
#include "game/services/data/profile_card_master.h"
#include "game/services/data/profile_card_repository.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/profile_screens.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/details.h"
#include "game/ui/profile_cards/item_details.h"
#include "game/ui/profile_cards/profile_card_view.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

constexpr const char* SET_MAIN = "メイン設定";

// Shows one card of cards_ at a time, chosen by index_. Entering fetches the list anew and builds
// the view from it, also on the way back from another screen, which is why index_ and changes_
// live here and not in the view. The editors receive the same list and index.
class ProfileCardListViewController : public AppViewController {
 public:
  ProfileCardListViewController(DisplayObjectContainer& container, const ProfileCardsPage& page)
      : AppViewController(container, Content::PROFILE_TOP, "プロフィール"), topInfo_(page.topInfo), top_(page.top) {}

 private:
  Task<> Enter() override {
    co_await ProfileCardChanges::WaitUntilSent();  // the list must know them
    // Comes before the view, whose SetUp needs the number of cards for its dots.
    co_await Retrieve();
    const ObjectRef view = co_await LoadTemplate("canvas/profile_card_list", "ProfileCardListCanvas");
    view_ = &view->AddComponent<ProfileCardListView>();
    view_->SetUp(top_, cards_->Count(), Commands());
    if (cards_->Status.IsOK) {
      co_await AddCards();
    } else {
      view_->ShowClosed(cards_->Status.Message);
    }
    ShowCanvas(*view, CameraHelper::Canvas_Camera_9());
    // Last, because it measures the sheet and depends on whether the news line was turned on by
    // AddCards or off by ShowClosed.
    view_->FitIntoRoom();
    // The failure is that of a choice which he made just before he left the editor.
    if (const std::exception_ptr failure = changes_ ? changes_->TakeUntold() : nullptr) ShowFailure(failure);
  }

  Task<> Retrieve() {
    const ProfileCardList cards = co_await ProfileCardRepository::Get();
    // A new list replaces the old one instead of overwriting it, so a screen that still holds the
    // old pointer keeps a consistent list. The user's own main card is brought into step with it.
    cards_ = std::make_shared<ProfileCardList>(cards);
    UserManager::Instance().ChangeProfileCard(cards_->Main());
  }

  ProfileCardListView::Commands Commands() {
    return {.turn = [this](int step) { ShowCard(index_ + step); },
            .setMain =
                [this] {
                  // After a failed change the order of the cards is uncertain, so they are fetched
                  // again; if that fails too, there is nothing dependable to show, hence POP
                  // instead of STAY.
                  const auto askAnew = WhileAlive([this] { Run(SeeHowTheyLie(), OnFailure::POP); });
                  Run(ShowFailureOf(SetMain(), askAnew), OnFailure::STAY);
                },
            .editCard =
                [this] {
                  // Made for the card now shown, and kept so that Enter can ask it for a failure
                  // that the editor no longer told.
                  changes_ = std::make_shared<ProfileCardChanges>(cards_, index_);
                  Push(MakeCardEditor(Container(), changes_));
                },
            .editPanel = [this] { Push(MakePanelEditor(Container(), cards_, index_)); },
            .openShop =
                [this] {
                  Push(Screens::Make(Container(), SkinCoinShopScreen{cards_->SurplusProfileCardItemLatestGetTime}));
                },
            .openLikes = [this] { OpenLikes(); },
            .openNews =
                [this](ProfileCardNews news) {
                  // Both arms of the conditional must have the same type; the cast drops the
                  // result of Push.
                  news == ProfileCardNews::LIKE ? OpenLikes() : void(Push(MakeBoxList(Container(), topInfo_)));
                }};
  }

  Task<> AddCards() {
    card_ = co_await ProfileCardView::Create(&view_->Page());
    if (card_) card_->SetButtonCallback(WhileAlive([this] { Run(ShowLarge(), OnFailure::STAY); }));
    const TopProfileCardInfoModel& news = topInfo_->ProfileCardInfo;
    const double surplus = cards_->SurplusProfileCardItemLatestGetTime;
    // Without surplus goods the time is 0, and the cache isn't asked about them.
    view_->ShowShopNews(ProfileCache::SkinCoinShop().IsNew(news.ProfileCardItemLatestTime),
                        surplus > 0 && ProfileCache::SkinCoinShopCategory("SALE").IsNew(surplus));
    ShowCard(index_);
    const int likes = Look().Like.LikeCount;
    view_->ShowLikes(likes);
    // The increase is measured against the count that OpenLikes stores.
    view_->ShowNews(news.ProfileCardBoxBadge, ProfileCache::IncreasedLikeCount(likes));
  }

  // The last card is followed by the first.
  void ShowCard(int index) {
    // With three cards, index 3 becomes 0 and -1 becomes 2. It also brings a remembered index back
    // to 0 when a newly fetched list has become shorter.
    index_ = index < 0 ? cards_->Count() - 1 : index < cards_->Count() ? index : 0;
    if (card_) card_->ShowCard(Look());
    view_->ShowIndex(index_, index_ == ProfileCardList::MainCardIndex);
  }

  // Dereferences what Find returns, so index_ must lie within the list. ShowCard sees to that
  // before it calls this, and AddCards goes through ShowCard first.
  ProfileCardDTO Look() const { return ProfileCardView::LookOf(*cards_->Find(index_), UserManager::Instance().User()); }

  // Over everything, until the next tap.
  Task<> ShowLarge() {
    // Holds input back until the coroutine ends, when the card is drawn and each way of closing is
    // in place.
    const InputLock lock;
    const ObjectRef view = co_await LoadTemplate("canvas/profile_card_detail", "ProfileCardDetailCanvas");
    // Shared by a tap on the background, a tap on the card and the back key. The view may have
    // gone already, so it is tested; dropping the registration gives the back key back to the
    // page.
    const auto close = [this, view] {
      if (view) view->Destroy();
      backKey_ = nullptr;
    };
    view->GetComponent<Button>()->onClick = close;
    backKey_ = HardKeyInputService::RegisterClosing(close);
    // The background appears before the card has loaded. If no card can be made, it can still be
    // closed by its own button.
    ShowCanvas(*view, CameraHelper::Canvas_Camera_29());
    const Handle<ProfileCardView> card = co_await ProfileCardView::Create(&NodeAt(*view, "Card"));
    if (card) card->ShowCard(Look());
    if (card) card->SetButtonCallback(close);
  }

  Task<> SetMain() {
    if (const int answer = co_await Alert::Create(SET_MAIN,
                                                  "このプロフィールカードをメインに設定しますか？\n\n"
                                                  "※メインに設定すると対戦前後に相手にこのカードが表示されます。",
                                                  "設定", AlertLabel::CLOSE)
                               .WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return;
    // Taken after the answer, since the question itself needs the player's input.
    const InputLock lock;
    // The server comes first: if it throws, the local list and the user's main card stay as they
    // were, and the caller's askAnew fetches the truth.
    co_await ProfileCardRepository::SetMain(index_);
    cards_->SetMainCard(index_);
    UserManager::Instance().ChangeProfileCard(cards_->Main());
    // The new main card is now found at MainCardIndex, so the page moves there with it instead of
    // staying at the old index.
    ShowCard(ProfileCardList::MainCardIndex);
    // Not awaited: the coroutine ends here and releases the input lock while the message is still
    // open.
    Alert::Create(SET_MAIN, "設定しました。");
  }

  // Another main card may have been chosen, though the player has read of an error.
  Task<> SeeHowTheyLie() {
    const InputLock lock;
    co_await Retrieve();
    // The order may differ from the one the player saw, so the old index could point at another
    // card.
    ShowCard(ProfileCardList::MainCardIndex);
  }

  void OpenLikes() {
    // Stored before the list opens, so that likes seen there aren't announced as news on the way
    // back.
    ProfileCache::SaveLikeCount(Look().Like.LikeCount);
    Push(MakeLikeReceiveList(Container()));
  }

  std::shared_ptr<MutableTopInfoModel> topInfo_;
  float top_;
  std::shared_ptr<ProfileCardList> cards_;
  int index_ = ProfileCardList::MainCardIndex;  // stays while other screens are open
  // Null until the editor has been opened from here, which Enter allows for.
  std::shared_ptr<ProfileCardChanges> changes_;
  Handle<ProfileCardListView> view_;
  Handle<ProfileCardView> card_;
  Subscription backKey_;  // while a card is shown large
};

// For an item of which only the name is known, as on web pages.
Task<> ShowDetail(ProfileCardItemDetailFlow flow) {
  const InputLock lock;
  const ProfileCardItemList owned = co_await ProfileCardRepository::GetAllItems();
  // A category that can't be parsed becomes UNKNOWN instead of stopping the flow here.
  const ProfileCardItemId id(AppModel::ParseEnum(flow.category, ProfileCardItemCategory::UNKNOWN), flow.itemId);
  // Gets the owned items of this one category and all owned characters, enough to describe either
  // kind.
  const ProfileCardItemService items(ProfileCardModelGenerator::Instance(), owned.GetAllItems(id.Category),
                                     owned.GetAllCharas());
  if (id.IsChara())
    PresentItemDetail(items.DetailCharaDTO(id), flow.closed);
  else
    PresentItemDetail(items.DetailSkinDTO(id), FirstGrade::FIRST, flow.closed);
}

}  // namespace

// Ties these screens to their page types and contents, so that others can open them without
// knowing the classes.
void RegisterProfileCardScreens() {
  // Nobody awaits the flow, so failures are handled within it. The closed callback goes both to
  // the detail and to the failure notice, so the caller hears of the end either way.
  Flows::Register<ProfileCardItemDetailFlow>(
      [](const ProfileCardItemDetailFlow& flow) { Forget(ShowFailureOf(ShowDetail(flow), flow.closed)); });
  Screens::Register<ProfileCardsPage>(Screens::Maker<ProfileCardListViewController, ProfileCardsPage>);
  Screens::Register(Content::PROFILE_CARD_SALE_ITEM, MakeItemSale);
  RegisterSkinCoinShopTop();
}

}  // namespace game
