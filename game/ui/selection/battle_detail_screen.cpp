/*
 * Carries a player from one battle area's screen into a battle. AddViews puts the area's header
 * into the navigation bar, and the content rectangle is measured from that header. ChallengeStage
 * checks stamina first, then pushes the deck choice. The chosen deck leads either to the helper
 * screen or straight to ReadyToCpuBattle, which creates the battle model. The area and the stage
 * travel along that road as shared pointers held by the callbacks.
 */
#include "game/ui/selection/battle_detail_screen.h"

#include "game/base/view/layout_utils.h"
#include "game/models/selection/battle_answers.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/card_requests.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/selection/battle_plates.h"
#include "game/ui/selection/select_battle_deck.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// The deck that fights is the server's.
Task<> ReadyToCpuBattle(BattleAreaPtr area, std::shared_ptr<BattleStageModel> stage, CardDeck deck,
                        std::optional<BattleHelperModel> helper) {
  // A null deck or a trial deck goes into battle as it was passed in. For others just the number
  // is kept: deck 3 chosen in a tower area is fetched again as TOWER deck 3, under the lock.
  if (deck && !deck->IsTrialDeck()) {
    const DeckKind kind = area->BattleType == BattleType::TOWER ? DeckKind::TOWER : DeckKind::NORMAL;
    deck = co_await UnderLock(BattleRepository::GetDeck(kind, deck->No));
  }
  BattleNavigator::MoveToCpuBattle(
      ImmutableBattleModel::Create(area, stage, deck, std::move(helper), area->BonusList.List()));
}

// Wraps a plain action so that both branches of SelectDeckCallback yield a Task. The action is
// taken by value, so the coroutine keeps its own copy.
Task<> CallAsTask(std::function<void()> action) {
  action();
  co_return;
}

}  // namespace

// The base class is initialised before area_, so the category is read from the parameter before it
// is moved away.
AbstractBattleDetailViewController::AbstractBattleDetailViewController(DisplayObjectContainer& container,
                                                                       game::Content::Name content, BattleAreaPtr area)
    : AppViewController(container, content, std::string(BattleDefinition::GetName(area->Category)),
                        {.PreferredNavigationBarStyle = BattleDefinition::GetNavigationBarStyle(area->Category),
                         .PreferredNavigationBarTitleIcon = BattleDefinition::GetNavigationBarTitleIcon(area->Category),
                         .ProfileHeaderHidden = false}),
      area_(std::move(area)) {}

void AbstractBattleDetailViewController::Appear(bool animated, game::Content::Name destination,
                                                const NavigationOptions& options) {
  AppViewController::Appear(animated, destination, options);
  LoopAnimationSynchronizer::Start();
  // PushSelectDeckViewController cuts this connection, and each Appear makes it again.
  ConnectPvP();
}

void AbstractBattleDetailViewController::Disappear(bool animated) {
  AppViewController::Disappear(animated);
  // An appear task still under way must not go on working for a screen whose views are gone.
  StopAppearTask();
  RemoveNavigationBarRightItem();
  RemoveViews();
}

// The bar may be the next screen's by now.
void AbstractBattleDetailViewController::Destroy() {
  if (IsAppeared()) RemoveNavigationBarRightItem();
  RemoveViews();
  AppViewController::Destroy();
}

void AbstractBattleDetailViewController::AddViews() {
  RemoveViews();
  headerView_ = CreateHeaderView();
  // Without a navigation bar the header is still created but not attached, and
  // GetHeaderBannerBottom still measures it.
  if (HasNavigationBar()) GetNavigationBar()->AddChild(headerView_);
}

// AddViews, Disappear and Destroy all call this, so an override must bear running twice, or before
// there are views.
void AbstractBattleDetailViewController::RemoveViews() {
  EndView(headerView_);
}

std::shared_ptr<BattleAreaHeaderViewSwf> AbstractBattleDetailViewController::CreateHeaderView() {
  return std::make_shared<BattleAreaHeaderViewSwf>(area_);
}

float AbstractBattleDetailViewController::GetHeaderBannerBottom() const {
  // Before AddViews there is no header and the plain bar height stands in, so a content rectangle
  // taken that early can differ from the later one.
  return LayoutUtils::PROFILE_HEADER_H + (headerView_ ? headerView_->Bottom() : LayoutUtils::NAV_BAR_H);
}

Rectangle AbstractBattleDetailViewController::GetContentRect() const {
  return LayoutUtils::CalculateContentRect(GetHeaderBannerBottom(), LayoutUtils::TAB_BAR_H, true, true);
}

void AbstractBattleDetailViewController::UpdateBattleAreaModel() {
  area_->UpdateAll(APIClock::Now());
}

void AbstractBattleDetailViewController::PlayEventAudioIfRequired() const {
  // An area that names no music leaves the current music playing.
  if (!area_->EventPageBgm.empty()) AudioUtils::PlayBGM(area_->EventPageBgm);
}

void AbstractBattleDetailViewController::PresentDescription(const std::string& url) {
  PresentModalWebViewController(*this, {.url = url});
}

void AbstractBattleDetailViewController::AddNavigationBarRightItemDescription(const std::string& url) {
  if (!HasNavigationBar()) return;
  GetNavigationBar()->SetRightItems(
      {std::make_shared<NavigationBarRightItemDetail>(WhileAlive([this, url] { PresentDescription(url); }))});
}

void AbstractBattleDetailViewController::RemoveNavigationBarRightItem() {
  if (HasNavigationBar()) GetNavigationBar()->SetRightItems();
}

bool AbstractBattleDetailViewController::ValidateInSession() const {
  if (BattleAreaHelper::IsInSessionNow(area_.get(), APIClock::Now())) return true;
  AlertsFactory::CreateDeactiveEvent(area_->Name);
  return false;
}

bool AbstractBattleDetailViewController::ValidateUnlocked(const BattleStageModel& stage) {
  // The alert text is itself the lock: an empty one means the stage is open.
  if (!stage.UnlockAlert.empty()) AlertsFactory::CreateUnlockCondition(stage.UnlockAlert);
  return stage.UnlockAlert.empty();
}

void AbstractBattleDetailViewController::ChallengeStage(int stageIndex) {
  const int stamina = BattleAreaHelper::GetStageStaminaNow(area_.get(), stageIndex, APIClock::Now());
  CheckCanPlayBattle(*this, stamina, WhileAlive([this, stageIndex](BattleDisableReason reason) {
    // The stage is looked up when the answer comes, not when the question is asked, so the index
    // must still be valid then. A refusal connects PvP again and stays here.
    reason == BattleDisableReason::OK ? PushSelectDeckViewController(area_->GetStageAt(stageIndex)) : ConnectPvP();
  }));
}

void AbstractBattleDetailViewController::PushSelectDeckViewController(const std::shared_ptr<BattleStageModel>& stage) {
  DisconnectPvP();
  const auto pushHelpers = WhileAlive([this, stage](const CardDeck& deck) {
    // Captures the area, not this screen, because it runs later from the helper screen.
    const auto start = [area = area_, stage, deck](BattleHelperModel helper) {
      return ReadyToCpuBattle(area, stage, deck, std::move(helper));
    };
    Push(Screens::Make(Container(), SelectHelperScreen{area_, start}));
  });
  const auto choice =
      std::make_shared<SelectBattleDeckViewController>(Container(), area_->TargetDeckKind, area_, stage);
  choice->SelectDeckCallback = [area = area_, stage, pushHelpers](CardDeck deck) {
    // With a helper, the task ends once the helper screen is pushed, and the battle starts from
    // there. Without one, the task itself fetches the deck and moves to the battle.
    return stage->IsHelperAvailable ? CallAsTask(std::bind(pushHelpers, deck))
                                    : ReadyToCpuBattle(area, stage, deck, std::nullopt);
  };
  Push(choice);
}

}  // namespace game
