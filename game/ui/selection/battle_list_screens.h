// The bases of the screens that list battles, one large cell for each.
#pragma once

#include <optional>

#include "game/models/selection/battle_category_info.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/menus/menu_entries.h"
#include "game/ui/widgets/motion/presentation.h"

namespace game {

class BattleAreaCellSwf;
class BoxHeader;
class SectionTableView;

// The stages of an area, as an entry of the table of screens.
struct BattleStageListScreen {
  BattleAreaPtr area;
};

// Calls back at once where the server has sent no warning for that area or stage, else if the player takes the
// challenge. Nothing is called once the screen is destroyed.
void ShowRecommendRuleAlert(const AppViewController& screen, const BattleAccess& battle, std::function<void()> enter);

// Whether the area opens: one that is locked does not, and one that waits for the guide offers the guide instead.
bool PassAreaLock(const AbstractBattleAreaModel& area);

class AbstractBattleListViewController : public AppViewController {
 public:
  using BattleFilter = std::shared_ptr<FilterInfoList<BattleAreaPtr>>;

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  // Without a filter it has no header.
  AbstractBattleListViewController(DisplayObjectContainer& container, game::Content::Name content, std::string title,
                                   ScreenLook look, BattleFilter filter);

  virtual std::vector<BattleAreaPtr> GetActiveBattleList() = 0;
  virtual void SelectBattle(const BattleAreaPtr& battle, const NavigationOptions& options) = 0;
  virtual BattleCategory GetBattleCategory() const = 0;
  virtual float GetContentTopMargin() const { return filter_ ? 98 : 20; }
  virtual Rectangle GetListViewContentRect() const;
  virtual std::shared_ptr<BattleAreaCellSwf> CreateCell();  // whose tap calls SelectCell
  virtual float GetCellHeight() const { return 325; }
  virtual void CompleteAppearTask();  // reads the battles; AddViews is left to the screen
  virtual void AddViews();
  virtual void UpdateTimmingSync();  // every three seconds

  void SelectCell(int index);
  BattleAreaPtr FindActiveBattle(std::string_view battleId, BattleEventType eventType) const;  // null: none is listed
  int GetEventBattleTypeIndex(BattleEventType eventType) const;                                // -1: none is listed
  void ScrollToIndex(int index);
  void PushSelectBattleStageViewController(const BattleAreaPtr& battle, const NavigationOptions& options);

 private:
  void UpdateActiveBattleList();
  void AddFilterView();
  void AddSectionTableView();
  void RemoveViews();
  void OnSelectFilter();

  BattleFilter filter_;
  std::vector<BattleAreaPtr> battles_;
  std::optional<float> scrollHistory_;
  TimmingSync messageTimer_;
  std::shared_ptr<BoxHeader> filterHeader_;
  std::shared_ptr<SectionTableView> table_;
};

// The battles of one category. It appears by itself: after the category's hint it builds its list and selects the
// battle that its options name, if that is listed.
class AbstractBattleCategoryViewController : public AbstractBattleListViewController {
 public:
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;

 protected:
  AbstractBattleCategoryViewController(DisplayObjectContainer& container, std::shared_ptr<BattleCategoryInfoModel> info,
                                       BattleFilter filter = nullptr);

  virtual Task<> CreateAdditionalAppearTask();  // between the hint and the list, under the lock
  void CompleteAppearTask() override;
  std::vector<BattleAreaPtr> GetActiveBattleList() override;
  BattleCategory GetBattleCategory() const override { return categoryInfo_->Meta->Category; }
  // Brings the category up to date; an override goes on from there.
  void SelectBattle(const BattleAreaPtr& battle, const NavigationOptions& options) override;
  void ShowDeactiveAlert(const AbstractBattleAreaModel* battle, std::function<void()> closed = nullptr) const;

  std::shared_ptr<BattleCategoryInfoModel> categoryInfo_;

 private:
  Task<> Enter() override;
  bool IsOfItsDay() const override { return true; }
};

}  // namespace game
