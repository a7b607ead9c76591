// The menu of the practice battles: the kind of deck, and four ways to an opponent. Each opens the ready layer.

#include "engine/display/text_field.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/selection/vs_player.h"
#include "game/screens/selection/versus_menus.h"
#include "game/services/data/menu_highlight_scheduler.h"
#include "game/services/data/selection_requests.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/chrome/frames.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/rotating_messages.h"
#include "game/ui/chrome/slide_banners.h"
#include "game/ui/decks/deck_menus.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/icons/select_menu_icons.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Shows the four buttons in two panels and reports a tap as a PvPReadyType. It does not decide
// whether the battle may start; that is left to the callback. The buttons are kept in ways_, over
// which both the dimming and the highlights run.
class PracticeBattleTopView : public AppDisplayObjectContainer {
 public:
  PracticeBattleTopView(std::vector<std::string> campaignMessages, std::function<void(PvPReadyType)> selected)
      : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::VS_TOP, "PracticeBattleView")),
        selected_(std::move(selected)) {
    const auto withFriend = AddPanel("withFriend_mc", 704, 0xAA1818), other = AddPanel("other_mc", 354, 0x0A4B88);
    AddButton(withFriend, "near_btn", PvPReadyType::FN, MenuHighlightTarget::PVP_NEAR);
    AddButton(withFriend, "playerId_btn", PvPReadyType::FD, MenuHighlightTarget::PVP_ID);
    AddButton(withFriend, "friend_btn", PvPReadyType::FL, MenuHighlightTarget::PVP_FRIEND);
    AddButton(other, "random_btn", PvPReadyType::QU, MenuHighlightTarget::PVP_QUICK);
    if (!campaignMessages.empty()) AddBalloon(std::move(campaignMessages));
    // The buttons have to be in ways_ by now. This call sets the present state, and the
    // subscription below follows later changes.
    CheckMenuHighlights();
    highlights_ = MenuHighlightScheduler::RegisterEvent([this](const auto&) { CheckMenuHighlights(); });
  }

  // The dimmed buttons still take taps.
  void UpdateWithFriendStatus(bool canBattle) {
    for (const Way& way : ways_) {
      // The random opponent is not one of the friend battles, so its button keeps its color
      // whatever the deck.
      if (way.type == PvPReadyType::QU) continue;
      way.button->UpdateNormalColor(canBattle ? UIButtonColor::DEFAULT_COLOR : UIButtonColor::DISABLED_COLOR);
    }
  }

  void Destroy() override {
    // The subscription ends before the buttons are destroyed, since its callback touches them.
    highlights_ = nullptr;
    AppDisplayObjectContainer::Destroy();
  }

 private:
  // Ties a button to the battle it starts and to the highlight it listens for.
  struct Way {
    PvPReadyType type;
    MenuHighlightTarget highlight;
    std::shared_ptr<UIButtonSwf> button;
  };

  std::shared_ptr<MovieClip> AddPanel(std::string_view clip, float panelHeight, int color) {
    const auto panel = AsMovieClip(Asset(), clip);
    // Index 0 puts the frame behind what the clip already holds, so the buttons stay visible.
    panel->AddChildAt(std::make_shared<StitchedFrameViewSwf>(panelHeight, ColorUtils::HexToColor(color)), 0);
    return panel;
  }

  void AddButton(const std::shared_ptr<MovieClip>& panel, std::string_view clip, PvPReadyType type,
                 MenuHighlightTarget highlight) {
    const auto button = ChromeParts::ButtonOn(*AsMovieClip(panel, clip), [this, type] { selected_(type); });
    ways_.push_back({type, highlight, AddDestroyableItem(button)});
  }

  void AddBalloon(std::vector<std::string> messages) {
    const auto balloon =
        RotationMessageListView::CreateBalloon(LinkageSWF::CreateMovieClip(LinkageSWF::VS_TOP, "VsBalloon"));
    // The messages are set before the rotation starts, so it has something to turn through.
    AddDestroyableItem(AddChild(balloon))->Update(std::move(messages));
    balloon->StartAutoRotation();
    // The panels move down to make room for the balloon. Without messages this function is not
    // called and they stay where they were.
    Asset()->y = 84;
  }

  void CheckMenuHighlights() {
    for (const Way& way : ways_) way.button->UpdateHighlight(MenuHighlightScheduler::EnabledAt(way.highlight));
  }

  std::function<void(PvPReadyType)> selected_;
  std::vector<Way> ways_;
  Subscription highlights_;
};

// The bar below the navigation bar that names the kind of deck.
class PracticeBattleDeckSelectView : public AppDisplayObjectContainer {
 public:
  explicit PracticeBattleDeckSelectView(std::function<void()> tapped)
      : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::VS_TOP, "PracticeBattleDeckSelectBar")) {
    const auto name = ChromeParts::Field(FontFace::RODIN, ColorUtils::HexToColor(0xCABFB5), 38, TextFormat::LEFT, 600);
    name_ = ChromeParts::Place(*AsMovieClip(Asset(), "text_guide"), name, -4, -5);
    // The clip as a whole is the button, so a tap on the icon or the name counts as well.
    AddDestroyableItem(std::make_shared<UIButtonSwf>(*Asset(), [tapped = std::move(tapped)](auto&) { tapped(); }));
    Scale(*Asset(), LayoutUtils::SCALE_X);
  }

  void Update(DeckKind kind) {
    // The frame numbers follow the clip and not the order of the enum: a cup deck stops at 3,
    // glory mode at 5. A kind that is not in the table leaves the base on its current frame, while
    // the icon and name still change.
    constexpr std::pair<DeckKind, int> FRAMES[] = {
        {DeckKind::NORMAL, 1}, {DeckKind::CLASS_MATCH, 2}, {DeckKind::CUP, 3}, {DeckKind::GLORY_MODE, 5}};
    for (const auto& [shown, frame] : FRAMES) {
      if (shown == kind) AsMovieClip(Asset(), "base")->gotoAndStop(frame);
    }
    // The old icon is taken off first, or they would pile up with each change of kind. The first
    // call has none to remove.
    if (icon_) icon_->RemoveFromParent();
    icon_ = AsMovieClip(Asset(), "icon_guide")->AddChild(SelectMenuIconFactory::DeckKindAt(kind));
    name_->SetText(DeckDefinition::Name(kind));
  }

 private:
  std::shared_ptr<MovieClip> icon_;
  std::shared_ptr<TextField> name_;
};

// Runs the practice menu from the choice of deck to the start of the ready layer. Appear
// subscribes to the deck store and the ready layer, Enter loads and builds, and Leave undoes both.
// When the ready layer closes, decks changed in the meantime can make the whole menu be built
// again.
class PracticeBattleTopViewController : public AppViewController {
 public:
  PracticeBattleTopViewController(DisplayObjectContainer& container, std::shared_ptr<const VsPlayerModel> vsPlayer)
      : AppViewController(container, Content::PRACTICE_BATTLE_TOP, "練習バトル",
                          {.PreferredNavigationBarStyle = NavigationBarStyle::GREEN,
                           .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::PRACTICE,
                           .ProfileHeaderHidden = false}),
        vsPlayer_(std::move(vsPlayer)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemHint>(
        [] { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_PRACTICE_BATTLE); })});
    // An update is merely remembered here, the latest replacing the one before. It is weighed in
    // OnPvPReadyEvent once the ready layer has gone.
    deckUpdates_ = UserManager::Instance().UpdateDeckStoreEvent.Subscribe(
        [this](const DeckStoreUpdateEventArgs& update) { latestDecks_ = update.DeckStore; });
    readyEvents_ = PvPReadyHelper::OnPvPReadyEvent([this](bool isAppear) { OnPvPReadyEvent(isAppear); });
  }

  void Disappear(bool animated) override {
    AppViewController::Disappear(animated);
    GetNavigationBar()->SetRightItems();
    Leave();
  }

  void Destroy() override {
    // Disappear may have called Leave already; by then the subscriptions and views are released,
    // so this second call covers a screen destroyed without it.
    Leave();
    AppViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    co_await useCase_.RetrieveInfo();
    co_await LoadSwfBundles(LinkageSWF::COMMON_SELECT_MENU, LinkageSWF::VS_TOP, LinkageSWF::BATTLE_COMMON);
    co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_PRACTICE_BATTLE);
    // The views wait until the info and the bundles are there, as they show the selected deck and
    // are made from those clips.
    ConnectPvP();
    AddViews();
    // A link may name a way to play, and the ready layer then opens over the finished menu. Other
    // types are dropped by the function itself.
    MoveToPvPReady(CurrentNavigationOptions.PvPReadyType);
  }

  void AddViews() {
    // Messages and banners are chosen for the same moment, so a campaign cannot end between the
    // two.
    const double now = APIClock::Now();
    topView_ = std::make_shared<PracticeBattleTopView>(vsPlayer_->GetPvPCampaignMessages(now),
                                                       WhileAlive([this](PvPReadyType type) { MoveToPvPReady(type); }));
    // Without banners there is no footer, and bannerFooter_ stays null; the layout below depends
    // on that.
    if (std::vector<BannerModel> banners = vsPlayer_->GetPvPCampaignBanners(now); !banners.empty()) {
      const auto open = [this](const BannerModel& banner) {
        PresentModalWebViewController(*this, {.url = banner.Link});
      };
      bannerFooter_ = View().AddChild(std::make_shared<BannerFooterView>(std::move(banners), WhileAlive(open)));
    }
    deckBar_ = std::make_shared<PracticeBattleDeckSelectView>(WhileAlive([this] { PresentDeckGroupViewController(); }));
    // The bar hangs on the navigation bar, outside this screen's view, so it has to be ended on
    // its own in RemoveViews.
    ChromeParts::Place(*GetNavigationBar(), deckBar_, 0, GetNavigationBar()->BaseHeight());
    // This needs both deckBar_ and topView_, so it follows the making of the two.
    ShowSelectedDeckKind();

    Rectangle rect = LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
    // The footer takes its height from the scrolled area: 900 less a footer of 120 leaves 780.
    if (bannerFooter_) rect.height -= bannerFooter_->BaseHeight();
    // The first argument keeps the content clear of the deck bar. A margin of 20 and a bar of 60
    // give 80.
    scroll_ = std::make_shared<ScrollContainerView>(LayoutUtils::CONTENT_TOP_MARGIN + deckBar_->height(), rect);
    scroll_->Build(topView_, {topView_->width(), topView_->height()});
    // Index 0 puts the menu behind the banner footer.
    View().AddChildAt(scroll_, 0);
  }

  void ShowSelectedDeckKind() {
    deckBar_->Update(useCase_.SelectedDeckKind());
    // The friend buttons are dimmed when the selected kind has no valid deck. A tap on them still
    // arrives at MoveToPvPReady, which can answer with an alert.
    topView_->UpdateWithFriendStatus(useCase_.IsValidDeck(useCase_.SelectedDeckKind()));
  }

  void RemoveViews() {
    // The menu is ended before the scroll view that holds it.
    EndView(topView_);
    EndView(bannerFooter_);
    EndView(deckBar_);
    EndView(scroll_);
  }

  void Leave() {
    // The subscriptions go before the views, so a late ready event cannot start to rebuild a menu
    // that is being left.
    deckUpdates_ = readyEvents_ = nullptr;
    RemoveViews();
  }

  // --- What the player does

  void PresentDeckGroupViewController() {
    DeckMenus::PresentBattleDeckKindMenu("デッキグループ", useCase_.BattleDeckKindMenus(), useCase_.SelectedDeckKind(),
                                         WhileAlive([this](DeckKind kind) {
                                           useCase_.ChangeSelectedDeck(kind);
                                           // The answer may come when the views have been removed.
                                           // The choice is still stored, and the next build shows
                                           // it.
                                           if (topView_) ShowSelectedDeckKind();
                                         }));
  }

  void MoveToPvPReady(PvPReadyType type) {
    // The options are used up before any check. Otherwise entering anew, as after a change of
    // decks, would open the ready layer again. The type was passed by value, so clearing them does
    // not affect it.
    CurrentNavigationOptions = {};
    if (!PvPReadyDefinitionExtentions::IsPracticeBattle(type)) return;
    if (!useCase_.CanPlayBattle(type)) {
      AlertsFactory::CreatePracticeBattleDeckNotExist();
      return;
    }
    // The kind is captured when the check starts, so the battle uses the deck that was selected at
    // the tap. Any reason other than OK ends the attempt here.
    CheckCanPlayBattle(*this, 0, [type, kind = useCase_.SelectedDeckKind()](BattleDisableReason reason) {
      if (reason != BattleDisableReason::OK) return;
      PvPReadyHelper::StartPracticeBattle(type, std::make_shared<PracticeBattleReadyInfoModel>(kind));
    });
  }

  // He may have built a deck on the ready layer.
  void OnPvPReadyEvent(bool isAppear) {
    // When the layer appears, the first test ends the function and latestDecks_ is kept. When it
    // closes, the exchange empties the field, so the same update is not weighed twice; the store
    // it yields lives until the condition has been evaluated.
    if (isAppear || !useCase_.CheckNewStatuses(std::exchange(latestDecks_, nullptr).get())) return;
    // The views alone are removed, not the subscriptions, so the rebuilt menu goes on hearing of
    // decks and of the ready layer.
    RemoveViews();
    EnterAnew(OnFailure::POP);
  }

  std::shared_ptr<const VsPlayerModel> vsPlayer_;
  PracticeBattleTopUseCase useCase_;
  std::shared_ptr<DeckStore> latestDecks_;
  Subscription deckUpdates_, readyEvents_;
  std::shared_ptr<PracticeBattleTopView> topView_;
  std::shared_ptr<BannerFooterView> bannerFooter_;
  std::shared_ptr<PracticeBattleDeckSelectView> deckBar_;
  std::shared_ptr<ScrollContainerView> scroll_;
};

}  // namespace

ScreenPtr MakePracticeBattleTop(DisplayObjectContainer& container, std::shared_ptr<const VsPlayerModel> vsPlayer) {
  return std::make_shared<PracticeBattleTopViewController>(container, std::move(vsPlayer));
}

}  // namespace game
