// The root of the gacha tab: a plate for each gacha that can be drawn. Every draw begins and ends here.
#include "game/base/loggers.h"
#include "game/definitions/app/screens/gacha.h"
#include "game/definitions/app/screens/web.h"
#include "game/models/gacha/pick_up.h"
#include "game/models/shop/purchase_results.h"
#include "game/screens/gacha/bingo.h"
#include "game/screens/gacha/gacha.h"
#include "game/screens/gacha/gacha_launch.h"
#include "game/screens/gacha/gacha_plates.h"
#include "game/screens/gacha/games/gacha_game_screen.h"
#include "game/screens/gacha/pick_up_lists.h"
#include "game/screens/gacha/ticket_list.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/gacha_requests.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/frame/tab_bar_controller.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/tutorial_view.h"
#include "game/ui/shop/shop_top_header.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Enter fetches the list, builds the plates and the header, and leads a new player if need be. The
// plates come back through the callbacks set in ShowPlates. A draw or a pick-up choice pushes
// another screen, and selectedGachaId_ remembers the plate to scroll to when ShowPlates runs
// again. Callbacks that use this screen are wrapped in WhileAlive, since plates, alerts or a
// pushed screen may call late.
class GachaTopViewController : public AppViewController {
 public:
  explicit GachaTopViewController(DisplayObjectContainer& container)
      : AppViewController(container, Content::GACHA_TOP, "ガチャ",
                          {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::GACHA,
                           .PreferredNavigationBarShadowHidden = true,
                           .ProfileHeaderHidden = false}) {
    // After a purchase both cached lists are out of date, so the next request must fetch them
    // anew. Updates without purchase data leave the cache alone. The handler touches no member of
    // this screen, so it needs no WhileAlive.
    userUpdates_ = UserManager::Instance().UpdateUserDataEvent.Subscribe([](const UserDataUpdateEventArgs& update) {
      if (!update.PurchaseSyncData) return;
      APICacheTable::Unset(APICacheKeys::GACHA_LIST);
      APICacheTable::Unset(APICacheKeys::VC_ITEM_LIST);
    });
  }

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    // Launch sets this just before it pushes the draw. Were it not cleared on return, each later
    // draw would be taken for a second tap and dropped.
    isPushing_ = false;
    // MarkNewTickets uses this item without a test, so it has to exist before Enter reaches
    // ShowHeader.
    tickets_ = std::make_shared<NavigationBarRightItemGachaTicketList>(WhileAlive([this] { ShowTickets(); }));
    GetNavigationBar()->SetRightItems({tickets_, std::make_shared<NavigationBarRightItemCard>()});
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
  }

  void Disappear(bool animated) override {
    // ShowHeader adds a new header each time Enter gets that far, so the old one is ended here;
    // otherwise they would pile up.
    EndView(header_);
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
    if (auto* bar = GetNavigationBar()) bar->SetRightItems();
    AppViewController::Disappear(animated);
  }

  // As long as the first gacha is still required, the back button must not take the player away
  // from it.
  bool BackableByAndroidBackButton() const override { return !FirstPlayHelper::RequiredStartGacha(); }

 private:
  Task<> Enter() override {
    // The flag outlives a visit to a pushed screen, so coming back does not repeat the checks.
    // Only the draw's classRefused callback clears it again.
    if (!isChecked_) {
      co_await Check();
    }
    // The old list is dropped first, so that a return shows the present state. RetrieveList leaves
    // null behind after an API error, which brings the next round.
    for (list_ = nullptr; !list_;) {
      co_await RetrieveList();
    }
    // An empty list is an error only outside maintenance. This path returns before the common end
    // of Enter, so it has to reconnect for battles itself.
    if (!list_->Status.IsMaintenance && list_->Count() == 0) {
      ConnectPvP();
      Alert::Create("ガチャ", "現在ガチャが開催されていません。マスター設定を確認してください。");
      co_return;
    }
    // With the maintenance display there are no plates, but the header below is still shown. That
    // is why plates_ is tested wherever it is used later.
    if (!list_->MaintenanceDisplayRequired()) {
      const ObjectRef card = co_await LoadTemplate("canvas/thumbnail", "CardThumbnail");
      const ObjectRef view = co_await LoadTemplate("canvas/gacha", "GachaTop");
      ShowPlates(*view, *card);
    }
    ApplicationLock::Unlock();
    ConnectPvP();
    ShowHeader();
    if (const Gacha first = list_->StartGacha(); first && plates_ && FirstPlayHelper::RequiredStartGacha()) {
      co_await Delay(0.3f);  // in which the plates find their places
      co_await LeadToStartGacha(first);
    }
  }

  bool IsOfItsDay() const override { return true; }

  // A new player is told of it once, unless he draws at once; then he can tap nothing but its two buttons.
  Task<> LeadToStartGacha(Gacha first) {
    // The order is that of the rectangles in `buttons`: index 0 is the draw button, index 1 the
    // detail button. The last hint's answer can therefore be taken as a wish directly; change both
    // together.
    enum Wish { DRAW, READ };
    const auto part = [this](std::string_view path) {
      return plates_->FirstPlatePart(path, CameraHelper::Canvas_Camera_9());
    };
    // The rectangles are measured once and used for all hints, so the plates must have settled
    // before. If one part is missing, there is no guidance and the player is left to the normal
    // screen.
    const auto plate = part(""), detail = part("Head/DetailButton"), draw = part("Buttons/Row/Button1");
    if (!plate || !detail || !draw) co_return;
    const std::vector<Rectangle> plates{*plate, *draw, *detail}, details{*detail, *detail}, buttons{*draw, *detail};
    std::optional<int> wish;
    // In the first two hints index 0 means no wish. In `plates` 1 is the draw button and 2 the
    // detail button, so tapped - 1 gives DRAW or READ. `details` holds its rectangle twice so that
    // there is an index 1 to tap. On a later visit isLed_ is already true and both hints are
    // skipped.
    if (!std::exchange(isLed_, true)) {
      if (const int tapped = co_await ShowTutorial(TutorialStep::Gacha, plates); tapped > 0) wish = tapped - 1;
      if (!wish) {
        if (const int tapped = co_await ShowTutorial(TutorialStep::GachaDetailButton, details); tapped > 0) wish = READ;
      }
    }
    // An empty wish differs from DRAW too, so the loop then goes straight to the two buttons.
    // Reading the page leads back to the same question; only DRAW ends it.
    while (wish != DRAW) {
      if (wish == READ) {
        co_await ReadWebPage(Content::WEBVIEW, first->DescriptionURL);
      }
      wish = co_await ShowTutorial(TutorialStep::GachaExecButton, buttons);
    }
    co_await Launch(first, 0);
  }

  // Only when the player comes from another tab.
  Task<> Check() {
    // The steps run one after the other, and the flag is set last: if one of them throws, the next
    // Enter begins again with the first.
    co_await CheckAssetLastModified();
    co_await CheckLoginBonus();
    co_await CheckNews(FirstPlayHelper::StatusCompleted());
    co_await LoadSwfBundles(LinkageSWF::GACHA);
    isChecked_ = true;
  }

  // Without the list there is nothing here, so it is asked for until it comes.
  Task<> RetrieveList() {
    // C++ allows no co_await inside a catch block, so the error is copied out and shown after it.
    // Other exceptions are not caught here and end Enter as well.
    APIError failure;
    try {
      list_ = co_await GachaAPIRepository::GetList();
      co_return;
    } catch (const APIErrorException& refusal) {
      failure = refusal.APIError;
    }
    co_await ShowAPIErrorAsync(failure);
  }

  void ShowPlates(SceneObject& view, const SceneObject& card) {
    plates_ = &view.AddComponent<GachaTopPlatesView>();
    ShowCanvas(view, CameraHelper::Canvas_Camera_9());
    // Turns a method that takes just the gacha into a callback which does nothing once this screen
    // has gone.
    const auto open = [this](void (GachaTopViewController::*action)(const Gacha&)) {
      return WhileAlive([this, action](const Gacha& gacha) { (this->*action)(gacha); });
    };
    // The entry for movieEnded is the one callback without WhileAlive: it captures nothing and
    // only sends a log.
    plates_->Show(
        *list_, APIClock::Now(), card,
        {.select = WhileAlive([this](const Gacha& gacha, int button) { Run(Launch(gacha, button), OnFailure::STAY); }),
         .showDetail = open(&GachaTopViewController::ShowDetail),
         .showBingo = open(&GachaTopViewController::ShowBingo),
         .choosePickUp = open(&GachaTopViewController::ChoosePickUp),
         .selectCard = WhileAlive(
             [this](const Gacha& gacha, int index, bool isLongTouch) { SelectCard(gacha, index, isLongTouch); }),
         .movieEnded = [](const Gacha& gacha, int banner) { Endpoints::GachaMovieEndAPI(gacha->Id, banner).SendLog(); },
         .showLaw =
             WhileAlive([this] { PresentModalWebViewController(*this, {.url = StaticData::Instance().LawURL}); })});
    // This must follow Show, which gives the view its plates. The result is ignored, because the
    // gacha may have left the list in the meantime.
    if (!selectedGachaId_.empty()) plates_->ScrollTo(selectedGachaId_);
  }

  void ShowHeader() {
    // Needs list_ and tickets_, so the header comes only after the list has been fetched.
    MarkNewTickets();
    header_ = View().AddChild(std::make_shared<GachaShopTopViewBase>(
        list_->VCItemList, list_->Status,
        StarPieceHeaderActions{WhileAlive([] {
                                 KPILogger::SendWithUserDetail("Gacha", "Buy_Star_Pieces_button");
                                 PresentModalPurchaseController(PurchaseScreen());
                               }),
                               WhileAlive([] {
                                 KPILogger::SendWithUserDetail("Gacha", "Piece_Box_Expansion_Button");
                                 Flows::Start(AddMaxBoxSlotFlow{[](bool) { ConnectPvP(); }});
                               })}));
  }

  void MarkNewTickets() {
    tickets_->UpdateNewIcon(GachaTicketCache::IsNewAllGachaticket(list_->OpenedGachaTicketFirstGetLatestTime,
                                                                  list_->ClosedGachaTicketFirstGetLatestTime));
  }

  // --- Drawing

  // Nobody is invited to a battle while he draws.
  Task<> Launch(Gacha gacha, int button) {
    // Done before the first co_await, so that no invitation arrives during preparation. A path
    // that stays on this screen has to connect again, as the one without a draw does below.
    DisconnectPvP();
    // As long as IsGacha is false the small game comes first; once it is true, the same button
    // goes on to the draw itself.
    if (gacha->Game && !gacha->Game->IsGacha) {
      selectedGachaId_ = gacha->Id;
      Push(MakeGachaGame(Container(), gacha));
      co_return;
    }
    // An empty result means that no draw takes place. The plates stay, and nothing has been
    // remembered or pushed.
    std::optional<GachaDraw> draw = co_await PrepareGachaDraw(list_, gacha, button);
    if (!draw) {
      ConnectPvP();
      co_return;
    }
    // The test stands after the co_await because two taps can both be waiting in the preparation.
    // The first to return finds false and sets true; the second finds true and stops before Push.
    if (std::exchange(isPushing_, true)) co_return;  // two taps at once are one draw
    selectedGachaId_ = gacha->Id;
    APICacheTable::Unset(APICacheKeys::VC_ITEM_LIST);
    // Makes the next Enter run Check again. The draw screen keeps this callback, hence WhileAlive.
    draw->classRefused = WhileAlive([this] { isChecked_ = false; });
    Push(MakeGachaDraw(Container(), *draw));
  }

  // --- What else the plates lead to

  void ShowDetail(const Gacha& gacha) { PresentModalWebViewController(*this, {.url = gacha->DescriptionURL}); }

  // The plate hands over a reference, but RetrieveBingo takes the gacha by value: its coroutine
  // goes on after this call has returned and needs a copy of its own. The same holds for Launch.
  void ShowBingo(const Gacha& gacha) { Run(RetrieveBingo(gacha), OnFailure::STAY); }

  Task<> RetrieveBingo(Gacha gacha) {
    // One-more gachas have their own endpoint, and the sheet is told of the same flag, so both
    // must come from the same gacha.
    const APIRequest request = gacha->IsOneMoreGacha ? Endpoints::GachaOneMoreBingoStatusAPI(gacha->Id)
                                                     : Endpoints::GachaBingoStatusAPI(gacha->Id);
    const JsonNode data = co_await UnderLock(request.SendAsync());
    const ImmutableGachaBingoModel sheet(data, CurrentRewardReader(), gacha->IsOneMoreGacha);
    if (!sheet.Exists()) co_return;
    co_await PlayGachaBingo(sheet);
  }

  void SelectCard(const Gacha& gacha, int index, bool isLongTouch) {
    // Stays null if the gacha has none of the three sources, and then nothing opens. Recommended
    // cards come before the two lists, and only they send a log.
    MetaCard card;
    if (!gacha->RecommendCards.empty()) {
      card = gacha->RecommendCards.at(static_cast<size_t>(index));
      Endpoints::GachaPickupDetailAPI(gacha->Id, card->Id).SendLog();
    } else if (gacha->PSCharaList) {
      card = gacha->PSCharaList->Top().at(static_cast<size_t>(index))->PSChara;
    } else if (gacha->PSGroupList) {
      const PSGroupModel& group = *gacha->PSGroupList->Top().at(static_cast<size_t>(index));
      // On a group a short tap opens its characters, and a long one falls through to the detail of
      // the group's card. For the other two sources the length of the touch makes no difference.
      if (!isLongTouch) {
        selectedGachaId_ = gacha->Id;
        Push(MakePSCharaList(Container(), gacha->Id, group.PSGroupCharaList));
        return;
      }
      card = group.PSChara();
    }
    if (card) CardDetailFactory::PresentOther(card, std::nullopt, nullptr);
  }

  void ChoosePickUp(const Gacha& gacha) {
    // Set before the push, so that ShowPlates finds the plate again on return.
    selectedGachaId_ = gacha->Id;
    if (gacha->PSCharaList) Push(MakePSCharaList(Container(), gacha->Id, gacha->PSCharaList));
    if (gacha->PSGroupList) Push(MakePSGroupList(Container(), gacha->Id, gacha->PSGroupList));
  }

  void ShowTickets() {
    // The ticket button is there from Appear on, so the list may still be null and the plates
    // missing. An empty id means that there is no plate to go to.
    PresentGachaTicketList(WhileAlive([this](const std::string& targetGachaId) {
      if (list_) MarkNewTickets();
      if (plates_ && !targetGachaId.empty()) plates_->ScrollTo(targetGachaId);
    }));
  }

  // Null while Enter is fetching. Launch also hands it to the preparation of a draw.
  std::shared_ptr<GachaListModel> list_;
  Handle<GachaTopPlatesView> plates_;
  std::shared_ptr<GachaShopTopViewBase> header_;
  std::shared_ptr<NavigationBarRightItemGachaTicketList> tickets_;
  std::string selectedGachaId_;  // to whose plate he comes back
  bool isChecked_ = false, isPushing_ = false, isLed_ = false;
  Subscription userUpdates_;
};

}  // namespace

// The class is hidden in the unnamed namespace; other files get the screen only through this
// function.
ScreenPtr MakeGachaTop(DisplayObjectContainer& container) {
  return std::make_shared<GachaTopViewController>(container);
}

void RegisterGachaScreens() {
  Screens::RegisterTab(TabContent::GACHA, [](MainTabBarController& tabs) {
    AudioUtils::PlayBGM("mus013");
    return std::make_shared<TabNavigationController>(tabs, NavigationBarKind::GACHA, MakeGachaTop);
  });
}

}  // namespace game
