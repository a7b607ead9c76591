// The menu of the battles against the computer: quests, decisive battles and the tower.

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/display/text_field.h"
#include "game/base/engine_utils.h"
#include "game/definitions/battles/battle_category.h"
#include "game/screens/selection/selection.h"
#include "game/screens/selection/vs_top.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/rotating_messages.h"
#include "game/ui/chrome/status_labels.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/texts/cell_texts.h"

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

class VsCpuButton : public VsTopButton {
 public:
  VsCpuButton(const std::shared_ptr<MovieClip>& clip, const BattleCategoryMetaModel& meta,
              MenuHighlightTarget highlight, std::function<void()> selected)
      : VsTopButton(clip), highlight_(highlight) {
    AddMarks(meta);
    AddMessage(meta);
    AddWarnings(meta);
    button_ = AddDestroyableItem(ChromeParts::ButtonOn(*clip, std::move(selected)));
    if (blinkList_.empty()) return;
    ColorTo(*AsMovieClip(clip, "base_mc"), UIButtonColor::DISABLED_COLOR, 0);
    blinking_ = EngineUtils::StartAsyncRoutine(Blink(blinkList_));
  }

  Vector2 BaseSize() const override { return {960, hasMessage_ ? 245.0f : 197.0f}; }
  void CheckMenuHighlight() override { button_->UpdateHighlight(MenuHighlightScheduler::EnabledAt(highlight_)); }

  void Destroy() override {
    EngineUtils::StopAsyncRoutine(blinking_);
    VsTopButton::Destroy();
  }

 private:
  using Labels = std::vector<std::shared_ptr<DisplayObject>>;

  template <class View, class... Arguments>
  std::shared_ptr<View> Add(float toX, float toY, Arguments... arguments) {
    return AddDestroyableItem(ChromeParts::Place(*Asset(), std::make_shared<View>(arguments...), toX, toY));
  }

  void AddMarks(const BattleCategoryMetaModel& meta) {
    const float clearMarkX =
        meta.Flag == BattleFlag::NEW ? 930 - Add<NewIcon>(845, -5, NewIconType::CELL)->width() : 940;
    const TutorialClearMarkFlag* clearMark = TutorialFlagList::GetTutorialClearMarkFlag(meta.Category);
    Add<VsCategoryButtonBlinkLabel>(clearMarkX, 0)->Update(clearMark && clearMark->IsDisplayRequired());
    if (meta.Notification) Add<NotificationIconView>(-25, -12)->Update(true);
  }

  void AddMessage(const BattleCategoryMetaModel& meta) {
    hasMessage_ = meta.ToTimeExists() || meta.BonusExists();
    if (!hasMessage_) return;
    const auto bar = AddDestroyableItem(
        ChromeParts::Place(*Asset(), RotationMessageDurationView::CreateFooterDurationBar(), 0, 177));
    if (!meta.ToTimePrefix.empty()) bar->ToTimePrefix = meta.ToTimePrefix;
    bar->Update(ColorUtils::HexToColor(0xFFD740), meta.ToTime, &meta.BonusList);
    bar->StartAutoRotation();
  }

  void AddWarnings(const BattleCategoryMetaModel& meta) {
    if (meta.RecommendEntryRule.HasRule()) {
      const auto label = Add<RecommendLabelView>(20, 5);
      label->Update(meta.RecommendEntryRule, LabelSize::LARGE);
      blinkList_.push_back(label);
    }
    if (meta.BattleCategoryStatus != BattleCategoryStatus::NORMAL) {
      const auto label = Add<BattleCategoryStatusLabel>(160, 10, LabelSize::LARGE);
      label->Update(meta.BattleCategoryStatus);
      blinkList_.push_back(label);
    }
  }

  // In turns: each fades in, stays, and fades out.
  static Steps Blink(Labels labels) {
    for (const auto& label : labels) label->alpha = 0;
    for (std::size_t turn = 0;; turn = (turn + 1) % labels.size()) {
      for (int degrees = 10; degrees <= 180; degrees += 10) {
        labels[turn]->alpha = std::max(std::sin(static_cast<float>(degrees) * std::numbers::pi_v<float> / 180), 0.0f);
        if (degrees == 90) co_yield WaitForSeconds(1.2f);
        co_yield NEXT_FRAME;
      }
    }
  }

  MenuHighlightTarget highlight_;
  std::shared_ptr<UIButtonSwf> button_;
  Labels blinkList_;
  RoutineHandle blinking_;
  bool hasMessage_ = false;
};

class VsCpuTopViewController : public AbstractVsTopViewController {
 public:
  VsCpuTopViewController(DisplayObjectContainer& container, const VsCpuTopScreen& screen)
      : AbstractVsTopViewController(container, Content::VS_CPU_TOP, "ソロプレイ", NavigationBarStyle::BLUE,
                                    NavigationBarTitleIcon::VS_CPU, screen.topInfo) {}

  void Appear(bool animated, game::Content destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    if (destination == Content::QUEST_AREA) return OpenQuests(options);
    Run(Enter(), OnFailure::POP);
  }

 private:
  Task<> Enter() {
    ApplicationLock::Lock();
    Task<> loading = WaitFor(LoadSwfBundles({LinkageSWF::VS_TOP, LinkageSWF::BATTLE_COMMON}));
    co_await loading;
    try {
      Task<std::shared_ptr<ReadNow<VsCpuModel>>> asking = VsCpuAPICache().RetrieveAsync<ReadNow<VsCpuModel>>();
      const std::shared_ptr<VsCpuModel> model = co_await asking;
      ApplicationLock::Unlock();
      AddViews(model);
      MoveToContent(DestinationContent, NavigationOptions(CurrentNavigationOptions));
    } catch (const APIErrorException& failure) {
      OnAPIError(failure.APIError);
    }
  }

  std::shared_ptr<VsTopButton> CreateButton(const BattleCategoryMetaModel& meta,
                                            std::function<void()> selected) override {
    const SoloCategory* solo = std::ranges::find(CATEGORIES, meta.Category, &SoloCategory::category);
    if (solo == std::end(CATEGORIES)) return nullptr;
    const auto header = LinkageSWF::CreateMovieClip(LinkageSWF::VS_TOP, "VsCpuTopViewHeader");
    return std::make_shared<VsCpuButton>(AppDisplayObjectContainer::AsMovieClip(header, solo->clip), meta,
                                         solo->highlight, std::move(selected));
  }

  void SelectCategory(BattleCategory category) override {
    if (category == BattleCategory::QUEST || Screens::Exists<BattleCategoryScreen>())
      ProgressCheckMarkTutorialStatus(category);
    MoveToContent(BattleDefinition::GetContent(category), {});
  }

  void MoveToContent(game::Content content, const NavigationOptions& options) override {
    const BattleCategory linked = model_->GetCategoryByBattleId(options.BattleId, APIClock::Now());
    if (linked != BattleCategory::UNKNOWN) content = BattleDefinition::GetContent(linked);
    if (content == Content::QUEST_AREA) OpenQuests(options);
    if (content == Content::BATTLE_CATEGORY_DECISIVE) OpenCategory(BattleCategory::DECISIVE, options);
    if (content == Content::BATTLE_CATEGORY_TOWER) OpenCategory(BattleCategory::TOWER, options);
  }

  void OpenQuests(NavigationOptions options) { Push(MakeQuestList(Container()), Content::UNKNOWN, options); }

  void OpenCategory(BattleCategory category, const NavigationOptions& options) {
    if (!Screens::Exists<BattleCategoryScreen>()) return Screens::Refuse(BattleDefinition::GetContent(category));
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
  Screens::Register<VsCpuTopScreen>(Screens::Maker<VsCpuTopViewController, VsCpuTopScreen>);
}

}  // namespace game
