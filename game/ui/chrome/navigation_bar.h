// The bar above the screens of a stack, and the buttons below a modal one.
//
//   GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemHint>(showHint)});  // when shown
//   GetNavigationBar()->SetRightItems();                                                          // when hidden
#pragma once

#include <optional>

#include "engine/run/signal.h"
#include "game/definitions/app/navigation_styles.h"
#include "game/ui/chrome/navigation_items.h"

namespace game {

enum class NavigationBarKind { PLAIN, CARD_BOX, GACHA, MENU, PURCHASE, SHOP, PVP_BATTLE, PVP_READY };

class DropshadowTextView;

// What a screen hangs below the bar. It stays the screen's.
struct INavigationBarHeaderFrameDetail {
  virtual ~INavigationBarHeaderFrameDetail() = default;
  virtual std::shared_ptr<DisplayObject> CreateHeaderFrameBase() = 0;
  virtual float GetDetailOffsetY() const = 0;
};

class NavigationBarHeaderFrameView : public AppDisplayObjectContainer {
 public:
  static constexpr float NAVIGATION_BAR_OFFSET_Y = 102, CONTAINER_X = 198, FRAME_FOOTER_HEIGHT = 74,
                         FRAME_FOOTER_SHADOW_HEIGHT = 28;

  explicit NavigationBarHeaderFrameView(const std::shared_ptr<INavigationBarHeaderFrameDetail>& detail);
  float ShadowOffset() const { return AssetScale() * FRAME_FOOTER_SHADOW_HEIGHT; }
  float AssetY() const { return Asset()->y; }
  float AssetScale() const { return Asset()->scaleX; }
};

class NavigationBar : public AppDisplayObjectContainer {
 public:
  static constexpr float TITLE_X_1 = 5, TITLE_X_2 = 120;  // without and with the back button
  using RightItems = std::vector<std::shared_ptr<NavigationBarRightItem>>;

  NavigationBar(NavigationBarKind kind, std::function<void()> back);

  const std::string& Title() const;
  void SetTitle(const std::optional<std::string>& title);  // without one the bar is hidden
  void SetSubTitle(const std::optional<std::string>& subTitle);
  void SetTitleColor(const Color& color);
  void SetTitleIcon(NavigationBarTitleIcon icon);
  void SetStyle(NavigationBarStyle style);
  void SetShadowHidden(bool isHidden);
  bool Hidden() const { return !Asset()->visible; }
  void SetHidden(bool isHidden) { Asset()->visible = !isHidden; }  // a header frame stays

  bool IsBackable() const;
  void SetIsBackable(bool isBackable);
  void SetHiddenBackButton(bool isHidden);  // hiding it also locks the bar
  bool Locked() const { return isLocked_; }
  void Lock(bool isLock) override;

  // From the right edge leftwards. They follow the user's data.
  void SetRightItems(RightItems items);
  void SetRightItems();  // those of its kind
  void LayoutRightItems();
  void SetHiddenRightItemContainer(bool isHidden) { rightContainer_->visible = !isHidden; }
  // The first of exactly that class; null without.
  template <class T>
  T* GetRightItem() const {
    for (const auto& item : rightItems_)
      if (const NavigationBarRightItem& known = *item; typeid(known) == typeid(T)) return static_cast<T*>(item.get());
    return nullptr;
  }

  void SetHeaderFrame(const std::shared_ptr<INavigationBarHeaderFrameDetail>& detail, bool isBelow);  // null: none
  float BaseHeight() const;
  float FrameShadowHeight() const { return headerFrame_ ? headerFrame_->ShadowOffset() : 0; }
  float ResizedScale() const { return Asset()->scaleX; }
  void Destroy() override;

 private:
  void FitTitle();

  NavigationBarKind kind_;
  std::shared_ptr<MovieClip> base_, back_, titleIcon_;
  std::shared_ptr<DisplayObjectContainer> title_, subTitle_, rightContainer_;
  std::shared_ptr<DropshadowTextView> titleText_;
  std::shared_ptr<TextField> subTitleText_;
  std::shared_ptr<UIButtonSwf> button_;
  std::shared_ptr<NavigationBarHeaderFrameView> headerFrame_;
  RightItems rightItems_;
  Subscription userUpdates_;
  bool isLocked_ = false;
};

class ModalCloseButton : public AppDisplayObjectContainer {
 public:
  ModalCloseButton(std::function<void()> close, std::function<void()> back);
  bool Backable() const { return isBackable_; }
  void SetBackable(bool isBackable);  // the close button makes room

 private:
  std::shared_ptr<UIButtonSwf> backButton_;
  bool isBackable_ = false;
};

}  // namespace game
