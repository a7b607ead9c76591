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
class AbstractSlideItemView;
class ScrollView;
class TopButton;

class AbstractVsTopViewController : public AppViewController {
 public:
  void Disappear(bool animated) override;

 protected:
  AbstractVsTopViewController(DisplayObjectContainer& container, game::Content::Name content, std::string title,
                              NavigationBarStyle style, NavigationBarTitleIcon icon,
                              std::shared_ptr<MutableTopInfoModel> topInfo);

  using Buttons = std::vector<std::pair<BattleCategory, std::shared_ptr<TopButton>>>;

  // Null for a category that has no button.
  virtual std::shared_ptr<TopButton> CreateButton(const std::shared_ptr<MovieClip>& header,
                                                  const BattleCategoryMetaModel& meta,
                                                  std::function<void()> selected) = 0;
  virtual float LayoutButtons(const Buttons& buttons);  // in a column; gives their height
  virtual void SelectCategory(BattleCategory category) = 0;
  virtual void MoveToContent(game::Content::Name content, const NavigationOptions& options) = 0;
  virtual GestureType GetUsableGestureType() const = 0;
  virtual ScreenPtr CreateNextSwipeViewController() = 0;  // null when there is none, which the player has been told

  void AddViews(std::shared_ptr<AbstractVsModel> model, std::string_view headerSymbol);  // which holds the buttons
  // Calls back at once without a warning, else when the player takes the challenge.
  void ShowRecommendAlert(const std::string& recommendAlert, std::function<void()> challenge);
  bool IsOfItsDay() const override { return true; }
  static void ProgressCheckMarkTutorialStatus(BattleCategory category);
  Task<> LeavingOnAPIError(Task<> work);  // tells of a failed request, and pops

  std::shared_ptr<MutableTopInfoModel> topInfo_;
  std::shared_ptr<AbstractVsModel> model_;

 private:
  float AddSlideBannerView();  // gives its height
  void SelectBanner(const BannerModel& banner);
  void AddScrollView(float bannerHeight, std::string_view headerSymbol);
  float AddButtons(std::string_view headerSymbol);  // gives their height
  void RemoveViews();
  void OnAPIError(const APIError& error);
  void LockViews(bool isLocked);
  void OnSwipe(float way, GestureType gesture);

  std::shared_ptr<AbstractSlideItemView> slideBanner_;
  std::shared_ptr<AppDisplayObjectContainer> topView_;
  Buttons buttons_;
  std::shared_ptr<ScrollView> scrollView_;
  std::shared_ptr<SwipeRecognizerSwf> swipeRecognizer_;
  std::optional<float> scrollHistory_;
  Subscription highlights_;
};

}  // namespace game
