// The menu of the battles against the computer: quests, decisive battles and the tower.

#include <algorithm>

#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/quests.h"
#include "game/definitions/battles/battle_category.h"
#include "game/screens/selection/selection.h"
#include "game/screens/selection/top_button.h"
#include "game/screens/selection/vs_top_base.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/status_labels.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/screen_table.h"

namespace game {
namespace {

struct SoloCategory {
  BattleCategory category;
  std::string_view clip;
  MenuHighlightTarget highlight;
};

constexpr SoloCategory CATEGORIES[] = {
    {BattleCategory::QUEST, "quest_btn", MenuHighlightTarget::QUEST},
    {BattleCategory::DECISIVE, "kessen_btn", MenuHighlightTarget::DECISIVE},
    {BattleCategory::TOWER, "tower_btn", MenuHighlightTarget::TOWER},
};

void DressSoloButton(TopButton& button, const BattleCategoryMetaModel& meta) {
  const float newIconWidth = button.AddNewIcon(meta);
  const TutorialClearMarkFlag* clearMark = TutorialFlagList::GetTutorialClearMarkFlag(meta.Category);
  button.AddToButton(std::make_shared<VsCategoryButtonBlinkLabel>(), newIconWidth > 0 ? 930 - newIconWidth : 940, 0)
      ->Update(clearMark && clearMark->IsDisplayRequired());
  button.AddNotificationIcon(meta);
  button.AddFooterMessage(meta, 177, 48);
  button.AddRotationMessages(meta, TopButton::Warnings::BOTH);
}

class VsCpuTopViewController : public AbstractVsTopViewController {
 public:
  VsCpuTopViewController(DisplayObjectContainer& container, const VsCpuTopScreen& screen)
      : AbstractVsTopViewController(container, Content::VS_CPU_TOP, "ソロプレイ", NavigationBarStyle::BLUE,
                                    NavigationBarTitleIcon::VS_CPU, screen.topInfo) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    if (destination == Content::QUEST_AREA) OpenQuests(options);
  }

 private:
  Task<> Enter() override { return LeavingOnAPIError(ShowCategories()); }

  Task<> ShowCategories() {
    const InputLock lock;
    co_await LoadSwfBundles(LinkageSWF::VS_TOP, LinkageSWF::BATTLE_COMMON);
    const std::shared_ptr<VsCpuModel> model = co_await VsCpuAPICache().RetrieveAsync<ReadNow<VsCpuModel>>();
    AddViews(model, "VsCpuTopViewHeader");
    MoveToContent(DestinationContent, NavigationOptions(CurrentNavigationOptions));
  }

  std::shared_ptr<TopButton> CreateButton(const std::shared_ptr<MovieClip>& header, const BattleCategoryMetaModel& meta,
                                          std::function<void()> selected) override {
    const SoloCategory* solo = std::ranges::find(CATEGORIES, meta.Category, &SoloCategory::category);
    if (solo == std::end(CATEGORIES)) return nullptr;
    const auto button = std::make_shared<TopButton>(TopButton::AsMovieClip(header, solo->clip), std::move(selected));
    DressSoloButton(*button, meta);
    button->IsHighlighted = [solo] { return MenuHighlightScheduler::EnabledAt(solo->highlight); };
    return button;
  }

  void SelectCategory(BattleCategory category) override {
    ProgressCheckMarkTutorialStatus(category);
    MoveToContent(BattleDefinition::GetContent(category), {});
  }

  void MoveToContent(game::Content::Name content, const NavigationOptions& options) override {
    const BattleCategory linked = model_->GetCategoryByBattleId(options.BattleId, APIClock::Now());
    if (linked != BattleCategory::UNKNOWN) content = BattleDefinition::GetContent(linked);
    if (content == Content::QUEST_AREA) OpenQuests(options);
    if (content == Content::BATTLE_CATEGORY_DECISIVE) OpenCategory(BattleCategory::DECISIVE, options);
    if (content == Content::BATTLE_CATEGORY_TOWER) OpenCategory(BattleCategory::TOWER, options);
  }

  void OpenQuests(NavigationOptions options) { Push(MakeQuestList(Container()), Content::UNKNOWN, options); }

  void OpenCategory(BattleCategory category, const NavigationOptions& options) {
    const auto info = model_->GetCategoryInfoAt(category);
    ShowRecommendAlert(info->Meta->RecommendEntryRule.RecommendAlert, [this, info, options] {
      Push(Screens::Make(Container(), BattleCategoryScreen{info}), Content::UNKNOWN, options);
    });
  }

  GestureType GetUsableGestureType() const override { return GestureType::SWIPE_TO_LEFT; }
  ScreenPtr CreateNextSwipeViewController() override { return Screens::Make(Container(), VsPlayerTopScreen{topInfo_}); }
};

}  // namespace

void RegisterSelectionScreens() {
  RegisterDecisiveScreens();
  Screens::Register<VsCpuTopScreen>(Screens::Maker<VsCpuTopViewController, VsCpuTopScreen>);
}

}  // namespace game
