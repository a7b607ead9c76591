// What the top of the season match shows: a page for the class match and perhaps one for the glory mode, over the
// footer that starts a battle.
#pragma once

#include "game/screens/class_match/pager.h"
#include "game/screens/class_match/top_mode.h"

namespace game {

class BattleStartFooterView;
class GloryModeBattleStartFooter;
class GloryModeInfoPlateView;

// What the player may tap.
struct ClassMatchTopActions {
  std::function<void()> start, deck, battleInfo, lockedMode;
  std::function<void()> report, ranking, gloryReport, gloryRanking;  // without the last there is no button for it
  std::function<void(const MetaCard& card)> leader;
  std::function<void(const BannerModel& banner)> banner;
  std::function<void(int page)> pageChanged;
};

// A padlock rattles, bursts and fades.
Task<> PlayUnlocking(std::shared_ptr<AppDisplayObjectContainer> lock);

// One mode's page: how the player stands, today's rules, the rewards that wait, and his reports.
class ClassMatchModeView : public AppDisplayObjectContainer {
 public:
  ClassMatchModeView(const ClassMatchTopModeUseCase& mode, int page, int rulePage, const Rectangle& rect,
                     float paddingTop, float footerHeight, std::shared_ptr<ClassMatchPageManager> manager,
                     const ClassMatchTopActions& actions, std::function<void()> changeMode);

  std::optional<int> CurrentRulePage() const;  // none while the season is totalled
  void UpdateGloryModePlate(const ClassMatchTopModeUseCase& mode);
  Task<> StartUnlockAnimation();
  void HideSideBar() const;
  void ShowSideBar();

 private:
  bool IsClassMatch() const { return page_ == ClassMatchTopModeUseCase::CLASS_MATCH_PAGE; }
  float AddPlate(const ClassMatchTopModeUseCase& mode, const ClassMatchTopActions& actions, float top);
  void AddLock(std::function<void()> tapped);
  void AddRules(const ClassMatchTopModeUseCase& mode, int rulePage, std::shared_ptr<ClassMatchPageManager> manager,
                const ClassMatchTopActions& actions, float top);
  void AddStock(DisplayObjectContainer& plate, const ClassMatchStockReward& stock);

  int page_;
  std::shared_ptr<DisplayObjectContainer> content_;
  std::shared_ptr<AppDisplayObjectContainer> plate_, lock_;
  std::shared_ptr<GloryModeInfoPlateView> gloryPlate_;
  std::shared_ptr<ClassMatchPageView> rules_;
  std::shared_ptr<MovieClip> sideBar_;
};

class ClassMatchTopView : public AppDisplayObjectContainer {
 public:
  struct Pages {
    int rule, gloryRule;  // that the player has left open
  };
  ClassMatchTopView(const ClassMatchTopModeUseCase& mode, const Pages& pages, float paddingTop,
                    const ClassMatchTopActions& actions);

  std::optional<int> CurrentSeasonRulePage() const { return classMatch_->CurrentRulePage(); }
  std::optional<int> CurrentGloryRulePage() const;
  std::optional<int> CurrentTopPage() const;  // none where there is only one

  std::function<void(int page)> SlideCompleteCallback;  // the pages have come to rest
  void ChangeMode(int page);
  void SwitchMode();
  void UpdateFooter(const ClassMatchTopModeUseCase& mode);
  void UpdateGloryModePlate(const ClassMatchTopModeUseCase& mode);
  // The padlocks open.
  Task<> StartUnlockAnimation(const ClassMatchTopModeUseCase& mode);

 private:
  std::shared_ptr<ClassMatchModeView> classMatch_, gloryMode_;
  std::shared_ptr<ClassMatchPageView> pager_;
  std::shared_ptr<BattleStartFooterView> footer_;
  std::shared_ptr<GloryModeBattleStartFooter> gloryFooter_;
};

}  // namespace game
