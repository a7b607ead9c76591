// The base of most screens of this feature: one scrolling page, and what several of them open.
//
// A screen derives from it inside its .cpp, overrides CreateScrollContentView, and calls AddScrollView when its data
// and artwork are there.
#pragma once

#include "game/models/modes/custom_battle_lists.h"
#include "game/ui/frame/rebuilt_screen.h"

namespace game {

class ScrollView;

class AbstractCustomBattleViewController : public RebuiltViewController {
 public:
  static const std::string TITLE;

 protected:
  AbstractCustomBattleViewController(DisplayObjectContainer& container, game::Content::Name content,
                                     std::string title = TITLE);

  // --- The page. Its content is built in units of the design.

  virtual std::shared_ptr<AppDisplayObjectContainer> CreateScrollContentView() { return nullptr; }
  virtual bool ScrollMaskEnabled() const { return false; }
  virtual float GetContentTopMargin() const;
  virtual float GetContentBottomMargin() const;  // a screen with a footer adds its height
  virtual Rectangle GetContentRect() const;
  virtual float GetScrollTopPadding() const { return 20 * GetResizedScale(); }
  virtual float GetScrollBottomPadding() const { return 80 * GetResizedScale(); }
  float GetResizedScale() const;

  void AddScrollView();                          // in place of an earlier one, at its scroll position
  void RemoveViews() override;                   // an override calls it last
  void UpdateScrollContentHeight(float height);  // of the design
  void ScrollY(float toY, float time);
  void ForgetScrollPosition() { scrollHistory_ = std::nullopt; }  // the next page begins at its top
  void SetScrollEnabled(bool enabled);
  ScrollView* Scroll() const { return scroll_.get(); }  // null: there is none

  // --- What several screens do

  Task<> RetrieveBoardDetail(CustomBattleAreaPtr area);  // unless it has them
  void PresentShareModalViewController(const CustomBattleAreaModel& area);
  // `dismissed` is told whether the player stays.
  void PresentDeckListViewController(const CustomBattleAreaPtr& area, std::function<void(bool stays)> dismissed);
  static void OpenTwitterSearchHashTag(const std::string& hashTag);
  static void OpenIkusaPage();  // of the official rules
  void PresentGloryModeBanCardList();
  void PopToTop(game::Content::Name destination = {}, const NavigationOptions& options = {});

 private:
  std::shared_ptr<ScrollView> scroll_;
  std::shared_ptr<AppDisplayObjectContainer> content_;
  std::optional<float> scrollHistory_;
};

}  // namespace game
