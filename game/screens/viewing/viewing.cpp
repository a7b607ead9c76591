/*
 * Lets the player pick a recorded game from a list, vote on it and watch it. The list loads the
 * viewing info, marks one pickup as selected and pushes the detail screen with the same shared
 * model. The vote is kept on that pickup, and starting the game reads it back from there. Both
 * screens build their view from a template in Enter, while their common base sets the background
 * and the bar's button in Appear and undoes both in Disappear. Only the list is registered,
 * because the detail screen cannot exist without a model.
 */
#include "game/screens/viewing/viewing.h"

#include "game/definitions/app/screens/modes.h"
#include "game/screens/viewing/viewing_views.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/hint_panels.h"

namespace game {
namespace {

// Lies before the main scene's background, and has one button in the navigation bar.
class ViewingScreen : public AppViewController {
 public:
  ViewingScreen(DisplayObjectContainer& container, game::Content::Name content, std::string title,
                bool profileHeaderHidden)
      : AppViewController(container, content, std::move(title),
                          {.PreferredNavigationBarStyle = NavigationBarStyle::PURPLE,
                           .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::VIEWING,
                           .ProfileHeaderHidden = profileHeaderHidden}) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
    GetNavigationBar()->SetRightItems({RightItem()});
  }

  void Disappear(bool animated) override {
    AppViewController::Disappear(animated);
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
    // The bar may already be gone when the screen leaves, so it is checked here, unlike in Appear.
    if (HasNavigationBar()) GetNavigationBar()->SetRightItems();
  }

 protected:
  // Called on each Appear, because Disappear empties the right side of the bar.
  virtual std::shared_ptr<NavigationBarRightItem> RightItem() = 0;
};

class ViewingDetailViewController : public ViewingScreen {
 public:
  ViewingDetailViewController(DisplayObjectContainer& container, std::shared_ptr<ViewingInfoModel> info)
      : ViewingScreen(container, Content::VIEWING_DETAIL, "観戦選択", true), info_(std::move(info)) {}

 private:
  // SelectedPickup must be set before this screen is entered; Select in the list does so just
  // before the push.
  ViewingPickupModel& Pickup() const { return *info_->SelectedPickup; }

  std::shared_ptr<NavigationBarRightItem> RightItem() override {
    return std::make_shared<NavigationBarRightItemDetail>(WhileAlive(
        [this] { PresentModalWebViewController(*this, {.url = StaticData::Instance().ViewingDescriptionURL}); }));
  }

  Task<> Enter() override {
    // The pickup is shared with the list and outlives this screen, so a vote from an earlier visit
    // would still be on it.
    Pickup().OnVote(VoteTarget::Non);
    // Initialize clones this template, so the reference need not be kept after Enter.
    const ObjectRef thumbnail = co_await LoadTemplate(AssetNameTable::Thumbnail("CardThumbnail"));
    const ObjectRef view = co_await LoadTemplate("uiview/viewing", "ViewingDetailView");
    ShowCanvas(*view, CameraHelper::Canvas_Camera_9());
    view_ = &view->AddComponent<ViewingDetailView>();
    // Has to precede Display, which fills the card thumbnails that Initialize creates.
    view_->Initialize(*thumbnail, {.selectLeader = WhileAlive([this](VoteTarget side) { OnSelectLeader(side); }),
                                   .vote = WhileAlive([this](VoteTarget side) { Vote(side); }),
                                   .watch = WhileAlive([this] { Run(OnWatch(), OnFailure::STAY); })});
    view_->Display(*info_);
    view_->OnChangeVoteTarget(Pickup().VoteTarget);
  }

  // A player without a leader card makes the tap do nothing. The card detail gets a clone, so
  // nothing done there touches the card in the shared model.
  void OnSelectLeader(VoteTarget side) {
    if (const MetaCard& leader = Pickup().ViewingPlayer(side)->LeaderCard)
      CardDetailFactory::PresentOther(leader->Clone(), std::nullopt, nullptr);
  }

  // The model is changed first and the view is told the model's target, not the tapped side, so
  // both agree whatever OnVote decides. The cancel button comes here with Non.
  void Vote(VoteTarget side) {
    Pickup().OnVote(side);
    if (view_) view_->OnChangeVoteTarget(Pickup().VoteTarget);
  }

  // Any answer other than the positive one leaves the screen and the vote as they are.
  Task<> OnWatch() {
    if (const int button =
            co_await Alert::Create("観戦確認", "このバトルを観戦しますか？", AlertLabel::POSITIVE, AlertLabel::NEGATIVE)
                .WaitUntilSelected();
        button == AlertIndex::POSITIVE)
      Watch();
  }

  // An empty vote text means that no side was chosen and is passed on as nullopt, not as an empty
  // string.
  void Watch() {
    const std::string vote(Pickup().Vote());
    BattleNavigator::StartViewing(info_->PickupTerm, Pickup().BattleNo,
                                  vote.empty() ? std::nullopt : std::optional(vote), Pickup().PvPType);
  }

  const std::shared_ptr<ViewingInfoModel> info_;
  Handle<ViewingDetailView> view_;
};

class ViewingListViewController : public ViewingScreen {
 public:
  explicit ViewingListViewController(DisplayObjectContainer& container)
      : ViewingScreen(container, Content::VIEWING_TOP, "タヴェリンビューイング", false) {}

  // The position is read before the base leaves, while the view still exists. There is no view yet
  // if the screen is left while Enter is loading; the old position then stays.
  void Disappear(bool animated) override {
    if (view_) scrollY_ = view_->ScrollY();
    ViewingScreen::Disappear(animated);
  }

  void Destroy() override {
    ViewingCache::Top().Save(APIClock::Now());
    ViewingScreen::Destroy();
  }

 private:
  std::shared_ptr<NavigationBarRightItem> RightItem() override {
    return std::make_shared<NavigationBarRightItemHint>(
        [] { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_VIEWING); });
  }

  Task<> Enter() override {
    co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_VIEWING);
    // Info that has not expired is used again, so coming back from the detail shows the same games
    // in the same order, and the kept scroll position still fits.
    if (!info_ || info_->IsExpired(APIClock::Now())) {
      const ViewingInfoModel info = co_await APIRequest("/viewing/info").SendAsync<ViewingInfoModel>();
      info_ = std::make_shared<ViewingInfoModel>(info);
      // Shuffled only after a load and before the view sees the list, since the index that Select
      // receives counts in this order.
      info_->ShufflePickups(UserManager::Instance().User().UserId);
    }
    const ObjectRef view = co_await LoadTemplate("uiview/viewing", "ViewingListView");
    ShowCanvas(*view, CameraHelper::Canvas_Camera_9());
    view_ = &view->AddComponent<ViewingListView>();
    view_->Show(info_, WhileAlive([this](int index) { Select(index); }), scrollY_);
  }

  // The selection must be stored before the push, because the detail screen reads it through the
  // shared model. An index outside the list throws.
  void Select(int index) {
    info_->SelectedPickup = info_->Pickups.at(static_cast<std::size_t>(index));
    Push(std::make_shared<ViewingDetailViewController>(Container(), info_));
  }

  std::shared_ptr<ViewingInfoModel> info_;
  Handle<ViewingListView> view_;
  float scrollY_ = 0;
};

}  // namespace

void RegisterViewingScreens() {
  Screens::Register(Content::VIEWING_TOP, Screens::Maker<ViewingListViewController>);
}

}  // namespace game
