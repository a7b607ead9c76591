// What the solo and the versus menu share: banners, a scrolling column of buttons, one for each category of battles,
// and the swipe that exchanges one menu for the other.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "game/models/selection/vs_top.h"
#include "game/services/data/menu_highlight_scheduler.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/widgets/input/swipe_recognizer.h"

namespace game {

class MutableTopInfoModel;
class ScrollView;

class VsTopButton : public AppDisplayObjectContainer {
 public:
  using AppDisplayObjectContainer::AppDisplayObjectContainer;

  virtual Vector2 BaseSize() const = 0;  // in units of the design
  virtual void CheckMenuHighlight() = 0;
};

class AbstractVsTopViewController : public AppViewController {
 public:
  void Disappear(bool animated) override;

 protected:
  AbstractVsTopViewController(DisplayObjectContainer& container, game::Content content, std::string title,
                              NavigationBarStyle style, NavigationBarTitleIcon icon,
                              std::shared_ptr<MutableTopInfoModel> topInfo);

  // Null for a category that has no button.
  virtual std::shared_ptr<VsTopButton> CreateButton(const BattleCategoryMetaModel& meta,
                                                    std::function<void()> selected) = 0;
  virtual void SelectCategory(BattleCategory category) = 0;
  virtual void MoveToContent(game::Content content, const NavigationOptions& options) = 0;
  virtual GestureType GetUsableGestureType() const = 0;
  virtual ScreenPtr CreateNextSwipeViewController() = 0;  // null when there is none, which the player has been told

  void AddViews(std::shared_ptr<AbstractVsModel> model);
  // Calls back at once without a warning, else when the player takes the challenge.
  void ShowRecommendAlert(const std::string& recommendAlert, std::function<void()> challenge);
  static void ProgressCheckMarkTutorialStatus(BattleCategory category);
  void OnAPIError(const APIError& error);

  std::shared_ptr<MutableTopInfoModel> topInfo_;
  std::shared_ptr<AbstractVsModel> model_;

 private:
  float AddSlideBannerView();  // gives its height
  void SelectBanner(const BannerModel& banner);
  void AddScrollView(float bannerHeight);
  float AddButtons();  // gives their height
  void RemoveViews();
  void LockViews(bool isLocked);
  void OnSwipe(float way, GestureType gesture);

  std::shared_ptr<AppDisplayObjectContainer> slideBanner_, topView_;
  std::vector<std::shared_ptr<VsTopButton>> buttons_;
  std::shared_ptr<ScrollView> scrollView_;
  std::shared_ptr<SwipeRecognizerSwf> swipeRecognizer_;
  std::optional<float> scrollHistory_;
  Subscription highlights_;
};

}  // namespace game
