// The common frame of the rankings: the player's own rank below the navigation bar, and perhaps tabs between the two.
//
// When its data has come, a ranking calls AddTabView if it has tabs, then AddStatusBar, then AddRankingView.
#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

class RankingStatusBarView;
class TabView;

class AbstractRankingViewController : public AppViewController {
 public:
  explicit AbstractRankingViewController(DisplayObjectContainer& container, bool hasTabs = false);
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  virtual void AddRankingView() = 0;
  virtual void RemoveRankingView() = 0;
  virtual void RemoveViews();
  virtual std::shared_ptr<RankingStatusBarView> CreateRankingStatusBar() const;
  virtual void AddStatusBar();
  virtual void LayoutStatusBar();
  void RefreshViews() { AddRankingView(); }
  void OnAPIError(const APIError& apiError) { ShowAPIError(apiError, true); }

  const Rectangle contentRect_;
  const float resizedScale_;
  std::shared_ptr<RankingStatusBarView> statusBar_;
};

class AbstractRankingWithTabViewController : public AbstractRankingViewController {
 public:
  explicit AbstractRankingWithTabViewController(DisplayObjectContainer& container)
      : AbstractRankingViewController(container, true) {}

 protected:
  virtual void OnSelectTab(TabView& tabView, int newIndex) = 0;
  virtual std::shared_ptr<MovieClip> CreateRankingTabBase() const = 0;
  void AddTabView(int totalTab);
  void LayoutStatusBar() override;  // nothing until the tabs are there
  void RemoveViews() override;

  std::shared_ptr<TabView> tabs_;
};

}  // namespace game
