// The base of the screens that show one battle area below its header, and the road from one of its stages into the
// battle: deck, helper, start.
#pragma once

#include "game/models/selection/battle_area.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

class BattleAreaHeaderViewSwf;

// The choice of a helper, as an entry of the table of screens. What `selected` starts runs on that screen, which tells
// of its failure and stays.
struct SelectHelperScreen {
  BattleAreaPtr area;
  std::function<Task<>(BattleHelperModel helper)> selected;
};

class AbstractBattleDetailViewController : public AppViewController {
 public:
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  AbstractBattleDetailViewController(DisplayObjectContainer& container, game::Content::Name content,
                                     BattleAreaPtr area);

  virtual void AddViews();  // removes them all, and adds the header
  virtual void RemoveViews();
  virtual std::shared_ptr<BattleAreaHeaderViewSwf> CreateHeaderView();
  float GetHeaderBannerBottom() const;
  Rectangle GetContentRect() const;  // between the header and the tab bar

  void UpdateBattleAreaModel();
  void PlayEventAudioIfRequired() const;
  void PresentDescription(const std::string& url);
  void AddNavigationBarRightItemDescription(const std::string& url);
  void RemoveNavigationBarRightItem();

  // --- Checks. Each tells the player why he cannot go on.

  bool ValidateInSession() const;
  static bool ValidateUnlocked(const BattleStageModel& stage);
  // Asks whether he can pay the stage and has room for its rewards; if so, he chooses his deck and the battle begins.
  void ChallengeStage(int stageIndex);

  BattleAreaPtr area_;
  std::shared_ptr<BattleAreaHeaderViewSwf> headerView_;

 private:
  void PushSelectDeckViewController(const std::shared_ptr<BattleStageModel>& stage);
};

}  // namespace game
