#include "game/ui/chrome/navigation_bar.h"

#include <utility>

#include "engine/display/text_field.h"
#include "game/base/view/layout_utils.h"
#include "game/models/profile/login_user.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/buttons/swf_button.h"

namespace game {
namespace {

std::shared_ptr<UIButtonSwf> ButtonOn(DisplayObjectContainer& clip, std::function<void()> action) {
  return std::make_shared<UIButtonSwf>(clip, [action = std::move(action)](UIButtonSwf&) {
    if (action) action();
  });
}

}  // namespace

NavigationBar::NavigationBar(NavigationBarKind kind, std::function<void()> back)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "NavigationBar")), kind_(kind) {
  AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "back_btn"), std::move(back)));
  ToContentScale();
  x = (LayoutUtils::STAGE_W - 1024 * scaleX) / 2;
  SetStyle(NavigationBarStyle::BROWN);
  SetIsBackable(false);
  Lock(kind == NavigationBarKind::PVP_READY);
}

void NavigationBar::SetTitle(const std::optional<std::string>& title) {
  AsTextField(AsMovieClip(Asset(), "title_mc"), "title_txt")->SetText(title.value_or(""));
  SetHidden(!title);
}

void NavigationBar::SetSubTitle(const std::optional<std::string>& subTitle) {
  AsTextField(AsMovieClip(Asset(), "title_mc"), "subTitle_txt")->SetText(subTitle.value_or(""));
}

void NavigationBar::SetTitleColor(const Color& color) {
  ColorTo(*AsMovieClip(Asset(), "title_mc"), color, 0);
}

void NavigationBar::SetTitleIcon(NavigationBarTitleIcon icon) {
  AsMovieClip(AsMovieClip(Asset(), "title_mc"), "icon_mc")->visible = icon != NavigationBarTitleIcon::UNKNOWN;
}

void NavigationBar::SetStyle(NavigationBarStyle style) {
  if (style != NavigationBarStyle::UNKNOWN) AsMovieClip(Asset(), "base_mc")->gotoAndStop(static_cast<int>(style));
}

void NavigationBar::SetIsBackable(bool isBackable) {
  const bool showsButton = isBackable && kind_ != NavigationBarKind::PVP_READY;
  AsMovieClip(Asset(), "back_btn")->visible = showsButton;
  AsMovieClip(Asset(), "title_mc")->x = showsButton ? 120 : 5;
}

void NavigationBar::SetShadowHidden(bool isHidden) {
  AsMovieClip(Asset(), "shadow_mc")->visible = !isHidden;
}

void NavigationBar::SetHiddenRightItemContainer(bool isHidden) {
  AsTextField(Asset(), "right_txt")->visible = !isHidden;
}

void NavigationBar::UpdateUserData(const LoginUserModel& user) {
  if (kind_ == NavigationBarKind::CARD_BOX)
    AsTextField(Asset(), "right_txt")->SetText("ゴールド " + std::to_string(user.Gold));
}

void NavigationBar::Lock(bool isLock) {
  isLocked_ = isLock;
  AppDisplayObjectContainer::Lock(isLock);
}

ModalCloseButton::ModalCloseButton(std::function<void()> close, std::function<void()> back)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "ModalCloseButton")) {
  AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "close_btn"), std::move(close)));
  AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "back_btn"), std::move(back)));
  ToContentScale();
  x = (LayoutUtils::STAGE_W - 1024 * scaleX) / 2;
  y = LayoutUtils::STAGE_H - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT - LayoutUtils::FOOTER_CLOSE_H;
  SetBackable(false);
}

void ModalCloseButton::SetBackable(bool isBackable) {
  AsMovieClip(Asset(), "back_btn")->visible = isBackable;
}

}  // namespace game
