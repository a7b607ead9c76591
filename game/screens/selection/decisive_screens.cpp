// The road into a decisive battle: the worlds of a category, the areas of a world, the stages of an area, the helper.

#include "game/definitions/app/screens/quests.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/screens/selection/selection.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/selection_requests.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/card_tribe_cells.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/deck_menu_entries.h"
#include "game/ui/selection/battle_cells.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/selection/battle_detail_screen.h"
#include "game/ui/selection/battle_list_screens.h"
#include "game/ui/selection/battle_plates.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Where stages are locked by tags, the player is told once how to find out which.
void ExplainTagLocks(const AppViewController& screen, const BattleAreaPtr& area, std::function<void()> next) {
  // The next step runs at once when the area asks for no alert or its id is already in the cache;
  // otherwise it waits in the alert's callback.
  if (!area->IsDisplayUnlockAlert() || BattleStageCache::ExistsBattleStageUnlock(area->Id)) return next();
  AlertsFactory::CreateUnlockStageCondition(screen.WhileAlive([area, next](const CanvasAlert&, int) {
    // The area is noted when the alert calls back, not when it opens, so one that got no answer is
    // shown again. The note is stored with the area's end time, by which the next line clears out
    // the notes that have expired.
    BattleStageCache::ReadBattleStageUnlock(area->Id, area->ToTime);
    BattleStageCache::RemoveExpireBattleStageUnlock(APIClock::Now());
    next();
  }));
}

// Lets the player pick a helper for the battle. The helpers of all tribes come in one request and
// stay in helpers_; the tabs merely point shown_ at another part of them. Cells know nothing but
// their index, so drawing, tapping and card details go through HelperAt, and shown_ has to be set
// before the list gets a cell count.
class SelectHelperViewController : public AbstractBattleDetailViewController {
 public:
  SelectHelperViewController(DisplayObjectContainer& container, const SelectHelperScreen& screen)
      : AbstractBattleDetailViewController(container, game::Content::SELECT_BATTLE_HELPER, screen.area),
        selected_(screen.selected) {
    Title = "助っ人選択";
    Look.ProfileHeaderHidden = true;
  }

 private:
  using HelperList = ReadNow<BattleHelperListModel>;

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::HELPER, LinkageSWF::CARD_TRIBE_CELL);
    // RemoveViews leaves helpers_ in place, so entering again rebuilds the views without a second
    // request.
    if (!helpers_) {
      helpers_ = co_await BattleHelperAPICache().RetrieveAsync<HelperList>();
    }
    // The views come after both waits: they cut their clips from the HELPER bundle, and ShowTab
    // dereferences helpers_.
    AddViews();
  }

  void AddViews() override {
    // Clearing first lets AddViews be called again without stacking a second set of views on the
    // first.
    RemoveViews();
    const Rectangle& rect = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
    // The offsets below are in units of the design width and shrink or grow with the content. If
    // rect is half as wide as PSD_W, scale is 0.5 and the caption sits 40 below the top instead of
    // 80.
    const float scale = rect.width / LayoutUtils::PSD_W;
    const auto symbol = BattleClip("HelperTabView", LinkageSWF::HELPER);
    caption_ =
        ChromeParts::Place(View(), symbol->GetMovieClip("HelperText"), rect.x + rect.width / 2, rect.y + 80 * scale);
    const auto tabs = std::make_shared<TabView>(symbol->GetMovieClip("HelperTab"), 0, 3,
                                                [this](TabView&, int index) { ShowTab(index); });
    tabs_ = ChromeParts::Place(View(), tabs, rect.x - 14 * scale, caption_->y + 50 * scale);
    AppDisplayObjectContainer::Scale(*caption_, scale);
    AppDisplayObjectContainer::Scale(*tabs_, scale);

    // The list takes what the tabs leave of rect. With rect.y 100, a height of 800 and top at 250,
    // it is 100 + 800 - 250 = 650 high.
    const float top = tabs_->y + tabs_->TabHeight();
    // Index 0 puts the list behind the caption and the tabs, which were added before it.
    list_ = View().AddChildAt(
        std::make_shared<ListView<HelperCell>>(
            nullptr, [this] { return CreateCell(); }, [this](HelperCell& cell) { cell.Update(HelperAt(cell)); }),
        0);
    list_->SetMaskEnabled(true);
    list_->UpdateTableRect({rect.x, top, rect.width, rect.y + rect.height - top}, 0, 30, 30);
    // This comes last because ShowTab uses both tabs_ and list_. A rebuilt screen therefore starts
    // on the first tab again.
    ShowTab(0);
  }

  void RemoveViews() override {
    EndView(list_);
    EndView(tabs_);
    if (caption_) std::exchange(caption_, nullptr)->RemoveFromParent();
  }

  void ShowTab(int index) {
    // Tabs count from 0 and the tribes shown here from 1, so tabs 0, 1 and 2 stand for tribe
    // values 1, 2 and 3. The pointer is changed before the cell count, since cells that are
    // redrawn read their helper through it.
    shown_ = (*helpers_)[static_cast<Tribe>(index + 1)];
    tabs_->Update(index);
    list_->UpdateCellCount(static_cast<int>(shown_->size()));
    list_->ScrollToTop();
  }

  std::shared_ptr<HelperCell> CreateCell() {
    // Both callbacks look up the helper at the moment of the tap, from the index the cell has
    // then. A cell that has moved to another row or tab thus answers for what it shows, not for
    // what it was created with.
    const auto showCard = [this](AbstractCell& cell, bool) {
      // A helper without a card ignores the request for details. The detail screen is handed a
      // clone, not the card in the list.
      if (const MetaCard& card = HelperAt(cell).HelperCard) CardDetailFactory::PresentOther(card->Clone(), {}, nullptr);
    };
    auto cell = std::make_shared<HelperCell>(
        showCard, [this](AbstractCell& chosen) { Run(selected_(HelperAt(chosen)), OnFailure::STAY); });
    // An area without a sound of its own leaves the cell's usual one.
    if (!area_->StageSelectClick.empty()) cell->SetSelectionSe(area_->StageSelectClick);
    return cell;
  }

  // The reference points into the vector behind shown_, so it is good only as long as that list is
  // kept. An index past the end throws instead of reading beyond it.
  const BattleHelperModel& HelperAt(const AbstractCell& cell) const {
    return shown_->at(static_cast<std::size_t>(cell.Index));
  }

  // The helper is passed by value, so the task has its own copy while it runs, even if the player
  // switches tabs meanwhile.
  std::function<Task<>(BattleHelperModel)> selected_;
  std::shared_ptr<HelperList> helpers_;
  const std::vector<BattleHelperModel>* shown_ = nullptr;  // those of one tribe
  std::shared_ptr<MovieClip> caption_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<ListViewBase> list_;
};

// Lists the stages of one area and starts the challenge of the one tapped. The area is brought up
// to date before the views are built from it, and a clock tick then watches for the end of half
// price. RemoveViews undoes this in the opposite order.
class SelectBattleStageViewController : public AbstractBattleDetailViewController {
 public:
  SelectBattleStageViewController(DisplayObjectContainer& container, const BattleStageListScreen& screen)
      : AbstractBattleDetailViewController(container, game::Content::BATTLE_STAGE_LIST, screen.area) {
    Title = "ステージ選択";
  }

 private:
  Task<> Enter() override {
    PlayEventAudioIfRequired();
    co_await LoadSwfBundles(LinkageSWF::MISSION_PROGRESS);
    UpdateBattleAreaModel();
    AddViews();
    // The tick is registered after AddViews because OnTick reloads list_.
    tick_ = APIClock::RegisterTickEvent([this](double now) { OnTick(now); });
  }

  void AddViews() override {
    constexpr float CELL_HEIGHT_OFFSET = -7;
    AbstractBattleDetailViewController::AddViews();
    list_ = View().AddChild(std::make_shared<ListView<BattleStageEventCell>>(
        nullptr, [this] { return CreateCell(); }, [this](BattleStageEventCell& cell) { UpdateCell(cell); }));
    list_->SetScrollBarHidden(true);
    list_->UpdateTableRect(GetContentRect(), CELL_HEIGHT_OFFSET, 30, 30);
    // The progress view exists just for areas with a mission over all stages, and its button opens
    // the ranking of that mission's group. It is a child of the scrolled content, so it moves
    // along with the cells.
    if (area_->AllMission) {
      progress_ = std::make_shared<BattleStageMissionProgressView>(
          [this] { Push(Screens::Make(Container(), AllMissionRankingScreen{area_->AllMission->GroupId})); });
      progress_->Update(*area_->AllMission);
      list_->AddScrollViewChild(progress_, 0, 15);
    }
    list_->UpdateCellCount(area_->StageCount());
  }

  void RemoveViews() override {
    // The tick goes first, so that none can reach a list that has been ended. The progress view is
    // ended before the list that holds it.
    tick_ = nullptr;
    EndView(progress_);
    EndView(list_);
    AbstractBattleDetailViewController::RemoveViews();
  }

  std::shared_ptr<BattleStageEventCell> CreateCell() {
    auto cell = std::make_shared<BattleStageEventCell>([this](AbstractCell& tapped) { SelectStage(tapped.Index); });
    if (!area_->StageSelectClick.empty()) cell->Button().SeClickEnabled = area_->StageSelectClick;
    return cell;
  }

  void UpdateCell(BattleStageEventCell& cell) const {
    // The cost is worked out for the present moment at every update, which is why reloading the
    // cells is enough to change the prices. The first argument below says that stamina is short: 9
    // against a cost of 10 gives true, 10 against 10 gives false.
    const int cost = BattleAreaHelper::GetStageStaminaNow(area_.get(), cell.Index, APIClock::Now());
    cell.Update(UserManager::Instance().User().CurrentStamina < cost, cost, *area_, *area_->GetStageAt(cell.Index));
  }

  // The costs are shown anew when half price has ended.
  void OnTick(double now) {
    // While half price lasts, each tick ends here. The first tick without it redraws the cells and
    // gives up the subscription, so an area with no such bonus is redrawn once and then left
    // alone.
    if (area_->BonusList.ExistHalfStaminaBonusNow(now)) return;
    list_->ReloadVisibleCells();
    // This stays the last statement: it drops the subscription whose callback is running.
    tick_ = nullptr;
  }

  void SelectStage(int index) {
    // The checks run in order: the session, the alert about recommended rules, then the lock. The
    // lock is checked inside the callback, so a locked stage still shows its rules first.
    if (!ValidateInSession()) return;
    const auto stage = area_->GetStageAt(index);
    ShowRecommendRuleAlert(*this, *stage, [this, stage, index] {
      if (ValidateUnlocked(*stage)) ChallengeStage(index);
    });
  }

  std::shared_ptr<ListViewBase> list_;
  std::shared_ptr<BattleStageMissionProgressView> progress_;
  Subscription tick_;
};

// Lists the areas of a world that has several, with the world itself as a header in the navigation
// bar. Enter refreshes the world, builds header and list, and then goes straight on to an area if
// the navigation options name one. A tap and such a link share CheckCanPlayEvent, so both meet the
// same checks.
class SelectBattleAreaViewController : public RebuiltViewController {
 public:
  SelectBattleAreaViewController(DisplayObjectContainer& container, std::shared_ptr<BattleWorldModel> world)
      : RebuiltViewController(
            container, Content::UNKNOWN, "ステージ選択",
            {.PreferredNavigationBarStyle = NavigationBarStyle::PURPLE,
             .PreferredNavigationBarTitleIcon = BattleDefinition::GetNavigationBarTitleIcon(world->Category),
             .ProfileHeaderHidden = false}),
        world_(std::move(world)) {}

 private:
  Task<> Enter() override {
    if (!world_->WorldPageBgm.empty()) AudioUtils::PlayBGM(world_->WorldPageBgm);
    co_await NextFrame();  // the stack has dressed its bar by then
    // The refresh comes before the header, the cells and the choice of the area to open, as all of
    // them read the world's areas.
    world_->UpdateAll(APIClock::Now());
    AddHeader();
    AddList();
    // This follows the building of the views, so the player who comes back from the stages finds
    // the list behind them.
    if (const BattleAreaPtr area = GetNavigationBattleArea()) CheckCanPlayEvent(area);
  }

  void AddHeader() {
    // The header is the cell of the world list, made without a tap callback. It hangs on the
    // navigation bar and not on this screen's view, so RemoveViews has to take it off there.
    header_ = std::make_shared<BattleAreaWorldCell>();
    header_->Update(world_);
    header_->SetFlagIconVisibility(false);
    header_->SetNotificationIconVisibility(false);
    header_->SetDeckRuleLabelVisibility(false);
    GetNavigationBar()->SetHeaderFrame(header_, false);
  }

  void AddList() {
    const std::vector<BattleAreaPtr>& areas = world_->BattleAreaList.Areas;
    // The lambda outlives this function inside the cells. Its reference is to the vector within
    // world_, not to a local, so that vector has to stay in place as long as the list does.
    const auto areaOf = [&areas](const AbstractCell& cell) { return areas.at(static_cast<std::size_t>(cell.Index)); };
    const auto create = [this, areaOf] {
      return std::make_shared<BattleAreaGrandBattleCell>(
          [this, areaOf](AbstractCell& cell) { CheckCanPlayEvent(areaOf(cell)); });
    };
    list_ =
        View().AddChild(std::make_shared<ListView<BattleAreaGrandBattleCell>>(nullptr, create, [areaOf](auto& cell) {
          cell.Update(areaOf(cell));
          // The label is hidden after every update, so it stays hidden whichever area the cell
          // takes on.
          cell.SetEntryRuleLabelVisibility(false);
        }));
    list_->SetScrollBarHidden(true);
    const float top = LayoutUtils::PROFILE_HEADER_H + GetNavigationBar()->BaseHeight();
    list_->UpdateTableRect(LayoutUtils::CalculateContentRect(top, LayoutUtils::TAB_BAR_H, true, true), -20, 5, 30);
    // The smaller number wins: of 8 areas with a maximum of 5, five are shown; of 3 areas, three.
    // The count thus stays within what areaOf can look up.
    list_->UpdateCellCount(std::min(world_->BattleAreaList.MaxAreaCount, static_cast<int>(areas.size())));
    // One timer drives the header and the visible cells, so their messages change together.
    messageTimer_.Start(TimmingSync::BONUS_INTERVAL, [this] {
      header_->AnimateNextMessageIfExists();
      for (const auto& cell : list_->VisibleCells()) cell->AnimateNextMessageIfExists();
    });
  }

  void RemoveViews() override {
    // The timer is stopped before the views go, because its callback uses both header_ and list_.
    messageTimer_.Stop();
    if (header_ && HasNavigationBar()) GetNavigationBar()->SetHeaderFrame(nullptr, false);
    EndView(header_);
    EndView(list_);
  }

  // The one that a link or the last battle names. Who has just cleared an area stays here to see the next one open.
  BattleAreaPtr GetNavigationBattleArea() const {
    const BattleAreaPtr area = world_->BattleAreaList.GetBattleArea(CurrentNavigationOptions.BattleId);
    const auto& before = CurrentNavigationOptions.BattleAreaJustBefore;
    // Say the battle was in area 7, uncleared before and cleared now. If area 8 is the latest
    // release, the result is null and the player stays on this list; if 7 is itself the latest, it
    // opens again. An area cleared earlier opens too, and an unknown id gives null.
    const bool isJustCleared = area && before && before->Id == area->Id && !before->IsCleared() && area->IsCleared();
    return isJustCleared && area != world_->LatestReleaseArea() ? nullptr : area;
  }

  void CheckCanPlayEvent(const BattleAreaPtr& area) {
    if (!BattleAreaHelper::IsInSessionNow(world_.get(), APIClock::Now())) {
      AlertsFactory::CreateDeactiveEvent(world_->Name);
      return;
    }
    // A locked area does nothing, without an alert, whether it was tapped or named by a link.
    if (area->Flag == BattleFlag::LOCKED) return;
    const auto open = [this, area] { Push(Screens::Make(Container(), BattleStageListScreen{area})); };
    ShowRecommendRuleAlert(*this, *area,
                           [this, area, open] { area->NeedTags ? ExplainTagLocks(*this, area, open) : open(); });
  }

  std::shared_ptr<BattleWorldModel> world_;
  std::shared_ptr<BattleAreaWorldCell> header_;
  std::shared_ptr<ListView<BattleAreaGrandBattleCell>> list_;
  TimmingSync messageTimer_;
};

// The decisive battles, or the towers.
class VsCpuBattleCategoryViewController : public AbstractBattleCategoryViewController {
 public:
  // Towers get no filter list; the other categories get one for their battles.
  VsCpuBattleCategoryViewController(DisplayObjectContainer& container, const BattleCategoryScreen& screen)
      : AbstractBattleCategoryViewController(container, screen.info,
                                             screen.info->Meta->Category == BattleCategory::TOWER
                                                 ? nullptr
                                                 : BattleFilterFactory::CreateFilterList<BattleAreaPtr>()) {}

 private:
  using World = std::shared_ptr<BattleWorldModel>;

  // Whoever comes back from one that has ended finds those that have begun since.
  Task<> CreateAdditionalAppearTask() override {
    const std::shared_ptr<VsCpuModel> model = co_await VsCpuAPICache().RetrieveAsync<ReadNow<VsCpuModel>>();
    // If the category is missing from the new model, the screen keeps the info it had.
    if (const auto info = model->GetCategoryInfoAt(GetBattleCategory())) categoryInfo_ = info;
  }

  std::shared_ptr<BattleAreaCellSwf> CreateCell() override {
    return std::make_shared<BattleAreaWorldCell>([this](AbstractCell& cell) { SelectCell(cell.Index); });
  }

  void SelectBattle(const BattleAreaPtr& battle, const NavigationOptions& options) override {
    AbstractBattleCategoryViewController::SelectBattle(battle, options);
    if (!BattleAreaHelper::IsInSessionNow(battle.get(), APIClock::Now())) return ShowDeactiveAlert(battle.get());
    const World world = std::dynamic_pointer_cast<BattleWorldModel>(battle);
    // A battle that is not a world cannot be opened here, so the alert is given a callback that
    // leaves the screen.
    if (!world) return ShowDeactiveAlert(nullptr, [this] { Pop(); });
    const auto open = [this, world, options] { OpenWorld(world, options); };
    ShowRecommendRuleAlert(*this, *world, [this, world, open] {
      const BattleAreaPtr single = world->AsEventBattle();
      // The explanation needs a single area to speak of. A world without one opens directly, and
      // CheckCanPlayEvent explains the tags later for the area that is chosen.
      world->NeedTags&& single ? ExplainTagLocks(*this, single, open) : open();
    });
  }

  void OpenWorld(const World& world, const NavigationOptions& options) {
    // Towers are sorted out first. Of the rest, a world with several areas shows its area list,
    // while one with a single area skips it and goes to the stages. The options travel along so
    // that a link can lead further than the next screen.
    if (const auto tower = world->AsTowerBattle())
      Push(MakeTowerTop(Container(), tower), Content::UNKNOWN, options);
    else if (world->HasMultipleAreas())
      Push(std::make_shared<SelectBattleAreaViewController>(Container(), world), Content::UNKNOWN, options);
    else
      PushSelectBattleStageViewController(world->AsEventBattle(), options);
  }
};

}  // namespace

// Screens::Make is called with BattleStageListScreen above, so this has to run before an area is
// opened. The area list is not registered, as OpenWorld constructs it directly.
void RegisterDecisiveScreens() {
  Screens::Register<BattleCategoryScreen>(Screens::Maker<VsCpuBattleCategoryViewController, BattleCategoryScreen>);
  Screens::Register<BattleStageListScreen>(Screens::Maker<SelectBattleStageViewController, BattleStageListScreen>);
  Screens::Register<SelectHelperScreen>(Screens::Maker<SelectHelperViewController, SelectHelperScreen>);
}

}  // namespace game
