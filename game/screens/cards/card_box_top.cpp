// The root of the card box's tab: twelve buttons, and the way of every link that leads into the tab.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/cards.h"
#include "game/definitions/app/screens/decks.h"
#include "game/definitions/app/screens/growth.h"
#include "game/definitions/app/screens/stamps.h"
#include "game/screens/cards/card_box_top_view.h"
#include "game/screens/cards/cards.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/card_requests.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/deck_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Enter first gets past the checks and fetches info_, then MoveToContent either pushes the linked
// screen or builds the menu. Taps on the menu take the same way through MoveToContent, so links
// and buttons follow one set of rules.
class CardBoxTopViewController : public AppViewController {
 public:
  explicit CardBoxTopViewController(DisplayObjectContainer& container)
      : AppViewController(
            container, Content::CARD_BOX_TOP, "駒箱",
            {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::CARD_BOX, .ProfileHeaderHidden = false}) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    GetNavigationBar()->SetHiddenRightItemContainer(true);
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
    ConnectPvP();
  }

  void Disappear(bool animated) override {
    // Has to be read before topView_ is cleared. If a link led straight on and no menu was built,
    // the history becomes empty and the next menu opens unscrolled.
    scrollHistory_ = topView_ ? std::optional(topView_->ScrollY()) : std::nullopt;
    topView_ = nullptr;
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
    if (auto* bar = GetNavigationBar()) bar->SetHiddenRightItemContainer(false);
    AppViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    // No destination counts as a link to the menu itself, which also decides the flag that
    // CheckNews gets.
    const game::Content::Name destination =
        DestinationContent == Content::UNKNOWN ? Content::CARD_BOX_TOP : DestinationContent;
    // While the cached answer is still good, info_ survives from the last visit, and the loop
    // below, with its checks and its request, is skipped.
    if (APICacheTable::Required(APICacheKeys::CARD_BOX_INFO)) info_.reset();
    // Each refusal is told to the player and then everything is tried again; the loop ends only
    // when Prepare has gone through or something other than an API error is thrown.
    while (!info_) {
      co_await PrepareOrTell(destination);
    }
    co_await MoveToContent(destination);
  }

  Task<> PrepareOrTell(game::Content::Name destination) {
    // C++ does not allow co_await inside a catch block, so the error is carried out of it and told
    // afterwards. By then Prepare's input lock is gone too, and the player can answer the dialog.
    APIError failure;
    try {
      co_await Prepare(destination);
      co_return;
    } catch (const APIErrorException& refusal) {
      failure = refusal.APIError;
    }
    co_await TellAPIError(failure);
  }

  Task<> Prepare(game::Content::Name destination) {
    const InputLock lock;
    co_await CheckAssetLastModified();
    co_await CheckLoginBonus();
    co_await CheckNews(destination == Content::CARD_BOX_TOP);
    Task<std::shared_ptr<CardBoxInfoModel>> asking = AsyncAPICache::RetrieveAsync<CardBoxInfoModel>(
        APICacheKeys::CARD_BOX_INFO, [] { return CardBoxAPIRepository::Info(APIClock::Now()); });
    const std::shared_ptr<CardBoxInfoModel> info = co_await asking;
    co_await LoadSwfBundles(LinkageSWF::CARD_BOX, LinkageSWF::EVO_ITEM_BOX);
    // Set last on purpose: a failure in any step above leaves it empty, and Enter's loop runs all
    // of them again.
    info_ = *info;
  }

  // Whenever the player stays here, he finds the menu.
  Task<> MoveToContent(game::Content::Name destination) {
    if (destination == Content::DECK_DATABASE_TOP && info_->DeckDatabaseStatus.IsMaintenance()) {
      co_await Tell(std::nullopt, info_->DeckDatabaseStatus.Message);
    } else if (PushScreenOf(destination)) {
      co_return;
    }
    // After a tap the menu is already there and is kept; after a link it has yet to be built.
    if (!topView_) {
      co_await AddTopView();
    }
    if (destination == Content::STOCK_DECK_LIST) Flows::Start(StockDeckFlow());
  }

  // Tells whether a screen was pushed. False, as for CARD_BOX_TOP, makes MoveToContent show the
  // menu.
  bool PushScreenOf(game::Content::Name destination) {
    const NavigationOptions options = CurrentNavigationOptions;
    switch (destination) {
      using namespace game::Content;
      case CARD_BOX_SALE:
      case CARD_BOX_POSSESSION:
      case CARD_BOX_POWER_UP_TOP:
      case CARD_BOX_EVOLUTION_TOP:
      case CARD_BOX_HELPER_LIST:
      case DECK_FORMATION:
      case STAMP_TOP:
        return Push(destination, UNKNOWN, options);
      // All three go by way of the bank's top, which pushes the deposit or the withdrawal itself
      // when it appears.
      case CARD_BANK_TOP:
      case CARD_BANK_DEPOSIT:
      case CARD_BANK_WITHDRAW:
        return Push(CARD_BANK_TOP, destination, options);
      // The detail is reached through the list as well; the options go along to say what was asked
      // for.
      case CARD_BOX_EVENT_NOTIFICATION:
      case CARD_BOX_EVENT_NOTIFICATION_DETAIL:
        return Push(CARD_BOX_EVENT_NOTIFICATION, UNKNOWN, options);
      case EVOLUTION_BOX:
        return Push(destination);
      case DECK_DATABASE_TOP:
        // Notes the visit before leaving, as Build asks this same cache whether the latest update
        // is new to the player.
        DeckDatabaseCache::Top().Save(APIClock::Now());
        return Push(destination, UNKNOWN, options);
      default:
        return false;
    }
  }

  Task<> AddTopView() {
    // info_ may have been kept from an earlier visit, so it is brought to the present time before
    // the bonuses are shown.
    info_ = info_->Clone(APIClock::Now());
    const InputLock lock;
    // Only a pattern: UpdateHelpers clones it for each helper, so it has to live until Build has
    // returned.
    const ObjectRef thumbnail = co_await LoadTemplate("canvas/thumbnail", "CardThumbnail");
    const ObjectRef view = co_await LoadTemplate("canvas/card_box_top", "CardBoxTop");
    Build(*view, *thumbnail);
  }

  void Build(SceneObject& view, const SceneObject& thumbnail) {
    AddBonusPlateToNavigationBar(info_->PowerUpBonusList.List());
    ShowCanvas(view, CameraHelper::Canvas_Camera_9());
    topView_ = &view.AddComponent<CardBoxTopView>();
    // Must come before the updates below: it fills the table of buttons in which they look up
    // theirs, and sizes the content that SetScrollY moves.
    topView_->Initialize(info_->PowerUpBonusList.Exists(), WhileAlive([this](game::Content::Name destination) {
                           Run(MoveToContent(destination), OnFailure::STAY);
                         }));
    const DeckDatabaseStatusModel& database = info_->DeckDatabaseStatus;
    topView_->UpdateMaintenance(DeckDatabaseCache::Top().IsNew(database.LatestUpdateTime),
                                database.IsMaintenance() ? std::optional("メンテナンス中") : std::nullopt);
    topView_->UpdateHelpers(*UserManager::Instance().User().Helper, thumbnail);
    if (scrollHistory_) topView_->SetScrollY(*scrollHistory_);
  }

  std::optional<CardBoxInfoModel> info_;  // there once the checks have been passed
  // Doubles as the sign that the menu has been built, which MoveToContent and Disappear go by.
  Handle<CardBoxTopView> topView_;
  std::optional<float> scrollHistory_;
};

}  // namespace

ScreenPtr MakeCardBoxTop(DisplayObjectContainer& container) {
  return std::make_shared<CardBoxTopViewController>(container);
}

}  // namespace game
