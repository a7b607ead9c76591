/*
 * Shows battle areas as a scrolling list and opens the one that is tapped or named by the
 * navigation options. The active list goes through an optional filter into battles_, which the
 * table's delegates, the searches and the taps all index, so it must be filled before the views
 * are built. A category screen loads its artwork, shows a tutorial hint if one is due, runs an
 * additional task, and then fills and shows the list. The views are torn down on leaving, while
 * the scroll position is kept for the next time.
 */
#include "game/ui/selection/battle_list_screens.h"

#include "game/definitions/app/content_links.h"
#include "game/definitions/app/screens/missions.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/select_menu.h"
#include "game/ui/selection/battle_cells.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

// Runs `enter` at once when there is no warning. Otherwise it runs later, from the alert, and not
// at all if the player declines, so callers must not count on it having run on return.
void ShowRecommendRuleAlert(const AppViewController& screen, const BattleAccess& battle, std::function<void()> enter) {
  const std::string& warning = battle.RecommendEntryRule.RecommendRankAlert;
  if (warning.empty()) return enter();
  AlertsFactory::CreateBattleRecommendEntry("推奨ランク外", warning,
                                            screen.WhileAlive([enter](const CanvasAlert& alert, int) {
                                              if (alert.IsSelectPositive()) enter();
                                            }));
}

bool PassAreaLock(const AbstractBattleAreaModel& area) {
  // LOCKED is refused without a word and LOCKED_GUIDE with an offer to open the guide; other flags
  // pass.
  if (area.Flag != BattleFlag::LOCKED_GUIDE) return area.Flag != BattleFlag::LOCKED;
  Alert::Create("ケストロヴァガイド", area.Name + "は、まだ解放されていません。ケストロヴァガイドを表示しますか？",
                AlertLabel::POSITIVE, AlertLabel::NEGATIVE, [](const CanvasAlert& alert, int) {
                  if (alert.IsSelectPositive())
                    MainSceneHelper::NavigateByLink(ContentDefinition::GetLink(Content::GUIDE));
                });
  // Returned while the alert is still open: the area stays refused even if the player then goes to
  // the guide.
  return false;
}

// --- The list

AbstractBattleListViewController::AbstractBattleListViewController(DisplayObjectContainer& container,
                                                                   game::Content::Name content, std::string title,
                                                                   ScreenLook look, BattleFilter filter)
    : AppViewController(container, content, std::move(title), std::move(look)), filter_(std::move(filter)) {
  Look.ProfileHeaderHidden = false;
  // Reads the member, since the parameter `filter` has already been moved from. With a filter, the
  // box header sits right at the bar's lower edge.
  Look.PreferredNavigationBarShadowHidden = filter_ != nullptr;
}

void AbstractBattleListViewController::Appear(bool animated, game::Content::Name destination,
                                              const NavigationOptions& options) {
  AppViewController::Appear(animated, destination, options);
  const TutorialFlag* hint = TutorialFlagList::GetTutorialHintFlag(GetBattleCategory());
  // A category without a hint gets no button. The button keeps the bare pointer, so the flag must
  // outlive it.
  if (!hint || !HasNavigationBar()) return;
  GetNavigationBar()->SetRightItems(
      {std::make_shared<NavigationBarRightItemHint>([hint] { HintPanelFactory::PresentTutorialHint(*hint); })});
}

void AbstractBattleListViewController::Disappear(bool animated) {
  if (HasNavigationBar()) GetNavigationBar()->SetRightItems();
  // Must come before RemoveViews, which ends the table. If the screen is left before a table was
  // built, the earlier position stays.
  if (table_) scrollHistory_ = table_->ScrollY();
  RemoveViews();
  AppViewController::Disappear(animated);
}

void AbstractBattleListViewController::Destroy() {
  RemoveViews();
  AppViewController::Destroy();
}

Rectangle AbstractBattleListViewController::GetListViewContentRect() const {
  return LayoutUtils::RECT_EXCLUDE_PROFILE_HEADER_NAV_BAR;
}

// Fills battles_ but builds no views; that is left to the derived class, which can then rely on
// the list.
void AbstractBattleListViewController::CompleteAppearTask() {
  ConnectPvP();
  UpdateActiveBattleList();
  AudioUtils::PlayBGM(HomeBGM::Current());
}

void AbstractBattleListViewController::UpdateActiveBattleList() {
  battles_ = GetActiveBattleList();
  // From here on an index means a place in the filtered list, not in the full one.
  if (filter_) battles_ = filter_->Filter(std::move(battles_));
}

void AbstractBattleListViewController::AddViews() {
  RemoveViews();
  if (filter_) AddFilterView();
  AddSectionTableView();
  // Started last, because each tick reads table_.
  messageTimer_.Start(TimmingSync::BONUS_INTERVAL, [this] { UpdateTimmingSync(); });
}

void AbstractBattleListViewController::RemoveViews() {
  // Stopped before the table goes, or a tick could reach for a table that has ended.
  messageTimer_.Stop();
  EndView(filterHeader_);
  EndView(table_);
}

void AbstractBattleListViewController::AddFilterView() {
  filterHeader_ = ChromeParts::Place(View(), std::make_shared<BoxHeader>(), 0,
                                     LayoutUtils::SAFE_AREA_TOP_HEIGHT + LayoutUtils::PROFILE_HEADER_NAV_BAR_H - 1);
  filterHeader_->AddFilterButton([this] { OnSelectFilter(); });
  // The button's state is set just here. It stays right because a changed filter rebuilds all the
  // views.
  filterHeader_->UpdateFilterButton(filter_->IsExistCheckedFilter());
}

void AbstractBattleListViewController::AddSectionTableView() {
  table_ = std::make_shared<SectionTableView>(GetListViewContentRect(), GetContentTopMargin(), 30, 30);
  table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(battles_.size()); };
  table_->DelegateCellSize = [this](IndexPath) { return Vector2{966, GetCellHeight()}; };
  table_->DelegateEmpty = [this] {
    auto text = BattleClip("EventEmptyText");
    // Frame 2 is for a list that is empty while a filter is checked, frame 1 for one that is empty
    // without that. The null test comes first because a list may have no filter.
    text->gotoAndStop(filter_ && filter_->IsExistCheckedFilter() ? 2 : 1);
    return text;
  };
  table_->DelegateCell = [this](IndexPath path) {
    auto cell = table_->ReuseCell<BattleAreaCellSwf>();
    if (!cell) cell = CreateCell();
    // A reused cell still carries its former row, so both index and area are set anew. A cell made
    // for row 0 and reused for row 7 then selects battle 7, since the tap reads Index at that
    // moment.
    cell->Index = path.Index;
    cell->Update(battles_.at(static_cast<std::size_t>(path.Index)));
    return cell;
  };
  // At the bottom of the child order, so the filter header, added earlier, stays in front.
  View().AddChildAt(table_, 0);
  table_->SetMaskEnabled(true);
  table_->UpdateVisibleCells();
  table_->SetScrollBarHidden(true);
  // A first visit has no saved position and starts at the top.
  table_->SetScrollY(scrollHistory_.value_or(ScrollView::TOP));
}

std::shared_ptr<BattleAreaCellSwf> AbstractBattleListViewController::CreateCell() {
  return std::make_shared<BattleAreaEventCell>([this](AbstractCell& cell) { SelectCell(cell.Index); });
}

void AbstractBattleListViewController::UpdateTimmingSync() {
  // One timer turns the messages of all visible cells, so they change together.
  for (const auto& cell : table_->VisibleCells<BattleAreaCellSwf>()) cell->AnimateNextMessageIfExists();
}

void AbstractBattleListViewController::OnSelectFilter() {
  const auto menu = std::make_shared<MultiFilterViewController>(*CameraHelper::ModalLayer(), filter_);
  const auto reload = WhileAlive([this] {
    UpdateActiveBattleList();
    AddViews();
  });
  // The menu stores this callback, so it is captured as a bare pointer; a shared one would make
  // the menu own itself and never be freed. The list is rebuilt only if the choice changed, but
  // the menu closes either way.
  menu->CompleteCallback = [menu = menu.get(), reload] {
    if (menu->IsUpdatedState()) reload();
    menu->Disappear(true);
    menu->Destroy();
  };
  Present(menu);
}

void AbstractBattleListViewController::SelectCell(int index) {
  // Passes a copy of the pointer, so the area lives through the call even if battles_ is replaced
  // meanwhile. An index outside the list throws.
  SelectBattle(BattleAreaPtr(battles_.at(static_cast<std::size_t>(index))), {});
}

BattleAreaPtr AbstractBattleListViewController::FindActiveBattle(std::string_view battleId,
                                                                 BattleEventType eventType) const {
  const auto found =
      std::ranges::find_if(battles_, [&](const auto& battle) { return battle->IsEqualOrInclude(battleId, eventType); });
  // An empty id finds nothing, whatever the search hit. The result is also null for a battle that
  // the filter hides.
  return battleId.empty() || found == battles_.end() ? nullptr : *found;
}

int AbstractBattleListViewController::GetEventBattleTypeIndex(BattleEventType eventType) const {
  const auto found = std::ranges::find(battles_, eventType, &AbstractBattleAreaModel::EventType);
  // Gives the first match: with types A, B, B a search for B yields 1. UNKNOWN or no match yields
  // -1, which ScrollToIndex ignores, so the result can be handed straight to it.
  return eventType == BattleEventType::UNKNOWN || found == battles_.end() ? -1
                                                                          : static_cast<int>(found - battles_.begin());
}

void AbstractBattleListViewController::ScrollToIndex(int index) {
  if (table_ && index >= 0) table_->ScrollToIndexPath({.Index = index}, 0);
}

void AbstractBattleListViewController::PushSelectBattleStageViewController(const BattleAreaPtr& battle,
                                                                           const NavigationOptions& options) {
  // A null battle is ignored, so the result of a failed search may be passed in.
  if (battle && PassAreaLock(*battle))
    Push(Screens::Make(Container(), BattleStageListScreen{battle}), Content::UNKNOWN, options);
}

// --- A category

AbstractBattleCategoryViewController::AbstractBattleCategoryViewController(
    DisplayObjectContainer& container, std::shared_ptr<BattleCategoryInfoModel> info, BattleFilter filter)
    : AbstractBattleListViewController(
          container, BattleDefinition::GetContent(info->Meta->Category),
          std::string(BattleDefinition::GetName(info->Meta->Category)),
          {.PreferredNavigationBarStyle = NavigationBarStyle::PURPLE,
           .PreferredNavigationBarTitleIcon = BattleDefinition::GetNavigationBarTitleIcon(info->Meta->Category)},
          std::move(filter)),
      categoryInfo_(std::move(info)) {}

void AbstractBattleCategoryViewController::Appear(bool animated, game::Content::Name destination,
                                                  const NavigationOptions& options) {
  AbstractBattleListViewController::Appear(animated, destination, options);
  LoopAnimationSynchronizer::Start();
}

Task<> AbstractBattleCategoryViewController::Enter() {
  // Has to come first: BattleClip throws when this artwork is not loaded, and the empty text is
  // made with it.
  co_await LoadSwfBundles(LinkageSWF::BATTLE_COMMON);
  if (const TutorialFlag* hint = TutorialFlagList::GetTutorialHintFlag(GetBattleCategory())) {
    co_await HintPanelFactory::PresentTutorialHintIfRequired(*hint);
  }
  // The place for a derived class to wait for more before the list is read and shown; by default
  // it adds nothing.
  co_await CreateAdditionalAppearTask();
  CompleteAppearTask();
}

Task<> AbstractBattleCategoryViewController::CreateAdditionalAppearTask() {
  co_return;
}

void AbstractBattleCategoryViewController::CompleteAppearTask() {
  AbstractBattleListViewController::CompleteAppearTask();
  // The base call has just filled battles_, which the table reads as it is built.
  AddViews();
  // A copy, because SelectBattle may lead to another screen while the options are still in use.
  const NavigationOptions options = CurrentNavigationOptions;
  if (const BattleAreaPtr named = FindActiveBattle(options.BattleId, options.BattleEventType))
    SelectBattle(named, options);
}

std::vector<BattleAreaPtr> AbstractBattleCategoryViewController::GetActiveBattleList() {
  // The models are brought up to the present first, so that the list is not drawn from an outdated
  // state.
  categoryInfo_->UpdateAll(APIClock::Now());
  return categoryInfo_->GetActiveBattleList(APIClock::Now());
}

// Opens nothing by itself; it just refreshes the models, so that an override calling it first
// decides on their present state.
void AbstractBattleCategoryViewController::SelectBattle(const BattleAreaPtr&, const NavigationOptions&) {
  categoryInfo_->UpdateAll(APIClock::Now());
}

void AbstractBattleCategoryViewController::ShowDeactiveAlert(const AbstractBattleAreaModel* battle,
                                                             std::function<void()> closed) const {
  // A null battle is allowed and gets a general wording in place of the name. `closed` may be
  // empty too.
  AlertsFactory::CreateDeactiveEvent(battle ? battle->Name : "指定されたイベント",
                                     WhileAlive([closed](const CanvasAlert&, int) {
                                       if (closed) closed();
                                     }));
}

}  // namespace game
