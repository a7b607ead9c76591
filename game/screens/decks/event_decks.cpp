// The list of decks as it is opened before a battle: in a modal, judged by the battle's rule, with a footer in place
// of the tab bar.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/definitions/battles/battle_category.h"
#include "game/models/selection/battle_area.h"
#include "game/screens/decks/deck_list.h"
#include "game/screens/decks/deck_steps.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/ready_footers.h"
#include "game/ui/frame/app_events.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/tab_bar_controller.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// The buttons are laid over two parts of one movie clip and handed over as destroyable items, so
// they end together with the footer.
class EditDeckViewFooter : public AbstractFooterView {
 public:
  EditDeckViewFooter(std::function<void()> complete, std::function<void()> showRule)
      : AbstractFooterView(LinkageSWF::CreateMovieClip(LinkageSWF::PVP_READY, "EditDeckViewFooter")) {
    AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "complete_btn"), std::move(complete)));
    AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "rule_btn"), std::move(showRule)));
    AbstractFooterView::Layout();
  }
};

// Fits the list of decks to one battle by overriding the base's hooks for look, rule, margins,
// artwork and footer. It never closes the modal itself: Complete calls completed_, behind which
// the modal has put its own Dismiss.
class EventDeckListViewController : public DeckListViewController {
 public:
  EventDeckListViewController(DisplayObjectContainer& container, DeckKind kind, PvPReadyType readyType,
                              BattleArea battleArea, std::function<void()> completed)
      : DeckListViewController(container, kind),
        readyType_(readyType),
        battleArea_(std::move(battleArea)),
        completed_(std::move(completed)) {
    // Runs in the body because it reads readyType_ and battleArea_, which the base constructor
    // does not know.
    ChooseLook();
  }

  // The footer belongs to this class and not to the base, so it has to be ended here; AddFooter
  // makes a new one whenever CompleteAppear runs.
  void Disappear(bool animated) override {
    EndView(footer_);
    DeckListViewController::Disappear(animated);
  }

  void Destroy() override {
    EndView(footer_);
    DeckListViewController::Destroy();
  }

  bool BackableByAndroidBackButton() const override { return true; }  // the lesson on decks is not given here

 private:
  // The battle area sets the look first and the ready type may then overrule it, so the order
  // matters. For a practice battle with an area, the area's bar style is replaced by that of the
  // ready type.
  void ChooseLook() {
    namespace Ready = PvPReadyDefinitionExtentions;
    std::optional<BattleAreaFacts> facts;
    if (battleArea_) {
      facts = battleArea_->Facts();
      Look.PreferredNavigationBarStyle = BattleDefinition::GetNavigationBarStyle(battleArea_->Category);
      Look.PreferredNavigationBarTitleIcon = BattleDefinition::GetNavigationBarTitleIcon(battleArea_->Category);
    }
    if (Ready::IsPracticeBattle(readyType_) || Ready::IsSkarvelRound(readyType_))
      Look.PreferredNavigationBarStyle = Ready::NavBarStyle(readyType_);
    // Without a battle area `facts` stays empty and null is passed. The pointer is to a local,
    // good only during this call.
    if (readyType_ != PvPReadyType::UNKNOWN)
      Look.PreferredNavigationBarTitleIcon = Ready::NavBarTitleIcon(readyType_, facts ? &*facts : nullptr);
  }

  // The battle's rule means nothing for decks of another kind.
  BattleArea TargetBattleArea() const override {
    // Worked out on each call, so it follows the kind that is being shown. An area for NORMAL
    // decks gives null while the list shows ROYAL_BATTLE, and ShowBattleRuleAlert then passes no
    // rule.
    return battleArea_ && battleArea_->TargetDeckKind == TargetDeckKind() ? battleArea_ : nullptr;
  }
  PvPReadyType TargetPvPReadyType() const override { return readyType_; }
  float GetChildContentBottomMargin() const override { return LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT; }
  Rectangle DeckViewRect() const override {
    return LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, LayoutUtils::PVP_READY_FOOTER_H, true, true);
  }
  std::vector<LinkageSWF::Entry> Artwork() const override { return {LinkageSWF::DECK, LinkageSWF::PVP_READY}; }

  // The royal list is of this same class and gets its own copy of completed_, so either list can
  // finish the modal. Using up one copy leaves the other filled; LeaveFor makes sure that `closed`
  // still runs only once.
  std::shared_ptr<DeckListViewController> CreateRoyalBattleDeckList() const override {
    return std::make_shared<EventDeckListViewController>(Container(), DeckKind::ROYAL_BATTLE, readyType_, battleArea_,
                                                         completed_);
  }

  void CompleteAppear() override {
    // With no list to show, neither children nor footer are added, and answering the alert is what
    // ends the screen.
    if (!TargetDeckList()) {
      AlertsFactory::CreateCantRetrieveEventDeck(battleArea_ ? battleArea_->Name : "",
                                                 WhileAlive([this](auto&&...) { Complete(); }));
      return;
    }
    AddChildren();
    AddFooter();
    // Both checks below dereference battleArea_ without looking, so they must stay behind this
    // return.
    if (!battleArea_) return;
    CheckRuleFirstAccess();
    if (readyType_ == PvPReadyType::CB) CheckRequiredCardRuleFirstAccess();
  }

  // A failed appearance ends the same way as the complete button, so the player is not left in an
  // empty modal.
  void FailAppear() override { Complete(); }

  void AddFooter() {
    // Ending the old footer first keeps a repeated call from stacking two of them.
    EndView(footer_);
    const auto complete = [this] { Complete(); };
    if (IsRoyalDeckGroupPreviewMode() && PvPReadyDefinitionExtentions::IsRoyalBattle(readyType_))
      footer_ = View().AddChild(std::make_shared<PvPReadyCloseButtonFooter>(readyType_, complete));
    else
      footer_ = View().AddChild(std::make_shared<EditDeckViewFooter>(complete, [this] { ShowBattleRuleAlert(); }));
  }

  // Remembered per battle id: the rule is told on the first entry to a tower, a cup or a cup
  // colosseum, and a later entry with the same id returns early.
  void CheckRuleFirstAccess() {
    const BattleType type = battleArea_->BattleType;
    const bool tellsRule = type == BattleType::TOWER || type == BattleType::CUP || battleArea_->IsCupColosseum;
    if (!tellsRule || UserPrefs::ExistEventDeckRuleAlert(battleArea_->Id)) return;
    ShowDeckRuleAlert();
    UserPrefs::SaveEventDeckRuleAlert(battleArea_->Id);
  }

  // Only one id is remembered here, the last. Entering A, A, B, A shows the alert for the first A,
  // for B and for the last A.
  void CheckRequiredCardRuleFirstAccess() {
    if (!battleArea_->DeckRule || !battleArea_->DeckRule->HasRequiredCard()) return;
    if (UserPrefs::CustomBattleLastJoinedRequiredCardBattle() == battleArea_->Id) return;
    UserPrefs::SetCustomBattleLastJoinedRequiredCardBattle(battleArea_->Id);
    AlertsFactory::CreateConfirmRequiredCardRuleAlert();
  }

  void ShowBattleRuleAlert() {
    if (!TargetDeckList()) return;
    // Captured by value below, so the rule page shows the kind that the alert was about, even if
    // the list has moved to another kind by then.
    const CardDeckModel::Info info = TargetDeckList()->Info();
    const BattleArea area = TargetBattleArea();
    const auto answered = [this, info](const CanvasAlert& alert, int) {
      if (alert.IsSelectPositive()) DeckSteps::ShowRulePage(*this, *info);
    };
    AlertsFactory::CreateBattleDeckRule(*info, area ? area->DeckRule.get() : nullptr, true, WhileAlive(answered));
  }

  // Below the top of the navigation stack this only goes back one level. At the top, completed_ is
  // taken out before it is called: a second tap finds it empty, and the call itself may destroy
  // this screen.
  void Complete() {
    if (!NavigationController()->IsTop()) return Pop();
    if (const auto completed = std::exchange(completed_, nullptr)) completed();
  }

  PvPReadyType readyType_;
  BattleArea battleArea_;
  std::function<void()> completed_;
  std::shared_ptr<AbstractFooterView> footer_;
};

// Gives the list a navigation stack of its own. Every way out runs through LeaveFor: Dismiss gives
// UNKNOWN, and a navigation event of the tab bar gives the content that the player is going to.
class EventDeckModalNavigationController : public ModalNavigationController {
 public:
  // The base is initialised before the members, so connectLiveServerOnDismiss is read before
  // `screen` is moved from.
  EventDeckModalNavigationController(DisplayObjectContainer& container, EventDeckScreen screen)
      : ModalNavigationController(container, screen.connectLiveServerOnDismiss), screen_(std::move(screen)) {
    MainTabBarController* tabs = MainSceneHelper::TabBarController();
    // Without a tab bar there is nothing to follow, and only Dismiss closes the modal.
    if (!tabs) return;
    const auto leave = [this](const NavigationEventArgs& event) { LeaveFor(event.Content); };
    navigation_ = tabs->NavigationEvents.Subscribe(WhileAlive(leave), true);
  }

  void Destroy() override {
    // `closed` may already have destroyed the modal by the time LeaveFor calls Destroy, so a
    // second call must do nothing.
    if (IsDestroyed()) return;
    navigation_ = {};
    ModalNavigationController::Destroy();
    // Comes after the base's Destroy, so the views that could use the materials are gone before
    // these are unloaded.
    if (screen_.clearAllMaterialsOnDestroy) AssetBundleUtils::UnloadAllCharaMaterials();
  }

 private:
  ScreenPtr CreateTopViewController(game::Content::Name) override {
    return std::make_shared<EventDeckListViewController>(ContentView(), screen_.targetDeckKind,
                                                         screen_.targetPvPReadyType, screen_.targetBattleArea,
                                                         WhileAlive([this] { Dismiss(); }));
  }

  void Dismiss() override { LeaveFor(game::Content::UNKNOWN); }

  void LeaveFor(game::Content::Name content) {
    // Taken out before the call, so that the opener hears of the end once at most, even if its
    // answer leads back here. It is told before the modal is destroyed.
    if (const auto closed = std::exchange(screen_.closed, nullptr)) closed(content);
    Destroy();
  }

  EventDeckScreen screen_;
  Subscription navigation_;
};

}  // namespace

ScreenPtr MakeEventDeckModal(DisplayObjectContainer& container, const EventDeckScreen& screen) {
  return std::make_shared<EventDeckModalNavigationController>(container, screen);
}

}  // namespace game
