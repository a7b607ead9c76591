/*
 * Lays out the bar at the top of a screen, the frame that can hang from it, and the closing button
 * of modal screens. In the bar, the title shares its row with the right items, so whatever moves
 * either of them ends in FitTitle, which squeezes the text into the room left. Right items are
 * rebuilt by SetRightItems and laid out again when the user's data change. Destroy ends that
 * subscription before the items.
 */
#include "game/ui/chrome/navigation_bar.h"

#include "engine/base/text.h"
#include "game/base/view/layout_utils.h"
#include "game/services/data/user_manager.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using namespace ChromeParts;

NavigationBarHeaderFrameView::NavigationBarHeaderFrameView(
    const std::shared_ptr<INavigationBarHeaderFrameDetail>& detail) {
  AddAsset();
  const auto base = Asset()->AddChild(detail->CreateHeaderFrameBase());
  // A detail that is itself a display object is shown inside the frame; one that is not supplies
  // just the base.
  if (const auto view = std::dynamic_pointer_cast<DisplayObjectContainer>(detail)) {
    const auto window = Place(*Asset(), std::make_shared<DisplayObjectContainer>(), CONTAINER_X);
    // The window ends above the footer of the base, so that tall contents are cut off there
    // instead of covering it.
    window->clipRect = {0, 0, view->width(), base->height() + base->y - FRAME_FOOTER_HEIGHT};
    window->clipEnabled = true;
    Place(*window, view, view->x, detail->GetDetailOffsetY());
  }
  Scale(*Asset(), LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR.width / LayoutUtils::PSD_W);
  // The width is read after the scaling above, otherwise the frame would be off centre.
  Asset()->x = (LayoutUtils::STAGE_W - Asset()->width()) / 2;
  Asset()->y = LayoutUtils::SCALE_X * NAVIGATION_BAR_OFFSET_Y;
}

NavigationBar::NavigationBar(NavigationBarKind kind, std::function<void()> back)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "NavigationBar")), kind_(kind) {
  const auto container = AsMovieClip(Asset(), "container_mc"), left = AsMovieClip(container, "left_mc");
  base_ = AsMovieClip(container, "base_mc");
  back_ = AsMovieClip(left, "back_btn");
  AsMovieClip(left, "btnArea_mc")->alpha = 0;
  title_ = Place(*left, std::make_shared<DisplayObjectContainer>(), TITLE_X_1);
  const auto format =
      CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_LIGHT, 48, TextFormat::LEFT);
  titleText_ = Place(*title_, AddDestroyableItem(std::make_shared<DropshadowTextView>(format, 1024, 144)), 10, 31);
  rightContainer_ = Place(*container, std::make_shared<DisplayObjectContainer>());
  subTitle_ = AsMovieClip(container, "subTitle_mc");
  subTitleText_ =
      Place(*subTitle_, Field(CorvaneText::FONT_MINCYO, ColorUtils::HexToColor(0x111312), 32, TextFormat::RIGHT, 302),
            -16, 17);
  // The button is built on the whole of left_mc, which also holds the title, and not on the arrow
  // clip alone.
  button_ = AddDestroyableItem(std::make_shared<UIButtonSwf>(*left, [back = std::move(back)](UIButtonSwf& button) {
    if (back && button.Enabled()) back();
  }));
  // With the default colour for the disabled state, the title does not change its look on screens
  // without a way back.
  button_->DisabledColor = UIButtonColor::DEFAULT_COLOR;
  button_->SeClickDisabled.clear();
  Scale(*Asset(), LayoutUtils::SCALE_X);

  SetStyle(NavigationBarStyle::BROWN);
  SetSubTitle(std::nullopt);
  // This must precede the hiding for PVP_READY below: once the back button's scale is 0,
  // SetIsBackable returns early and would leave the button enabled and the title unplaced.
  SetIsBackable(false);
  SetRightItems();
  if (kind == NavigationBarKind::PVP_READY) SetHiddenBackButton(true);
  userUpdates_ = UserManager::Instance().UpdateUserDataEvent.Subscribe([this](const UserDataUpdateEventArgs&) {
    for (const auto& item : rightItems_) item->Update();
    // An update can change the width of an item, which moves those after it and the end of the
    // title.
    LayoutRightItems();
  });
}

const std::string& NavigationBar::Title() const {
  return titleText_->text();
}

void NavigationBar::SetTitle(const std::optional<std::string>& title) {
  titleText_->SetText(title.value_or(""));
  // No title and an empty title differ: just the first hides.
  SetHidden(!title);
  FitTitle();
}

// Some titles are the servers' own, and longer than the room beside the right items.
void NavigationBar::FitTitle() {
  constexpr float GAP = 14;
  // The last right item is the leftmost, so its x is where the title's room ends.
  const float end = rightItems_.empty() ? LayoutUtils::PSD_W : rightItems_.back()->x;
  const float room = end - GAP - title_->x - titleText_->x, width = titleText_->Label->textWidth();
  // With the end at 900, title_ at 100 and the text at 20, the room is 766, and a text 900 wide
  // gets a scale of about 0.85. The width comes from the label inside the scaled view, so repeated
  // calls do not shrink it further. Without any room the scale stays 1.
  titleText_->scaleX = room > 0 && width > room ? room / width : 1;
}

void NavigationBar::SetSubTitle(const std::optional<std::string>& subTitle) {
  const std::string text = subTitle.value_or("");
  subTitle_->visible = !text.empty();
  // Texts of 8 or more UTF-16 units are set tighter; a character outside the basic plane counts as
  // two.
  SetLetterSpacing(*subTitleText_, Utf16Length(text) < 8 ? 0 : -4);
  subTitleText_->SetText(text);
}

void NavigationBar::SetTitleColor(const Color& color) {
  SetColor(*titleText_->Label, color);
}

void NavigationBar::SetTitleIcon(NavigationBarTitleIcon icon) {
  if (titleIcon_) std::exchange(titleIcon_, nullptr)->RemoveFromParent();
  if (icon != NavigationBarTitleIcon::UNKNOWN)
    titleIcon_ = IconFactory::AtFrame(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, "Icon_NavigationBar"), icon);
  if (titleIcon_) title_->AddChild(titleIcon_);
  // The icon takes room from the text, so the title has to be fitted again.
  titleText_->x = titleIcon_ ? 100 : 20;
  FitTitle();
}

void NavigationBar::SetStyle(NavigationBarStyle style) {
  const int frame = static_cast<int>(style);
  // The style's number is the frame of the base. A number past the last frame shows frame 1, and
  // UNKNOWN keeps the present one.
  if (style != NavigationBarStyle::UNKNOWN) base_->gotoAndStop(frame <= base_->totalFrames() ? frame : 1);
}

void NavigationBar::SetShadowHidden(bool isHidden) {
  AsMovieClip(base_, "shadow_mc")->visible = !isHidden;
}

bool NavigationBar::IsBackable() const {
  return button_->Enabled();
}

void NavigationBar::SetIsBackable(bool isBackable) {
  // Scale 0 is the mark of a hidden back button; while it is set, neither the button nor the
  // title's place changes.
  if (back_->scaleX == 0) return;
  button_->SetEnabled(isBackable);
  back_->visible = isBackable;
  title_->x = isBackable ? TITLE_X_2 : TITLE_X_1;
  FitTitle();
}

void NavigationBar::SetHiddenBackButton(bool isHidden) {
  // Hiding also locks the bar. Showing the button again restores its scale alone, and the lock
  // stays until Lock(false).
  if (isHidden) Lock(true);
  Scale(*back_, isHidden ? 0 : 1);
}

void NavigationBar::Lock(bool isLock) {
  isLocked_ = isLock;
  AppDisplayObjectContainer::Lock(isLock);
}

void NavigationBar::SetRightItems(RightItems items) {
  // The old items are ended, not merely detached, so the new list must not contain any of them.
  for (auto& item : rightItems_) EndView(item);
  rightItems_ = std::move(items);
  // The layout and the updates use items without a test for null, so empty entries go first.
  std::erase(rightItems_, nullptr);
  for (const auto& item : rightItems_) rightContainer_->AddChild(item);
  LayoutRightItems();
}

void NavigationBar::SetRightItems() {
  RightItems items;
  if (kind_ == NavigationBarKind::CARD_BOX) items.push_back(std::make_shared<NavigationBarRightItemGold>());
  if (kind_ == NavigationBarKind::MENU) items.push_back(std::make_shared<NavigationBarRightItemFriend>());
  if (kind_ == NavigationBarKind::PURCHASE) items.push_back(std::make_shared<NavigationBarRightLabelStarPiece>());
  // Kinds not named above get an empty list, which also clears earlier items.
  SetRightItems(std::move(items));
}

void NavigationBar::LayoutRightItems() {
  float edge = LayoutUtils::PSD_W;
  for (const auto& item : rightItems_) {
    // The edge moves left from PSD_W. A first item 200 wide with an offset of -10 stands at PSD_W
    // - 210; a second one 100 wide stands a further SPACING + 100 to its left.
    edge +=
        (item == rightItems_.front() ? item->ContainerOffset.x : -NavigationBarRightItem::SPACING) - item->ShownWidth();
    item->x = edge;
    item->y = item->ContainerOffset.y;
  }
  FitTitle();
}

void NavigationBar::SetHeaderFrame(const std::shared_ptr<INavigationBarHeaderFrameDetail>& detail, bool isBelow) {
  EndView(headerFrame_);
  if (detail)
    headerFrame_ = AddChildAt(std::make_shared<NavigationBarHeaderFrameView>(detail), isBelow ? 0 : numChildren());
}

float NavigationBar::BaseHeight() const {
  // With a frame, the height reaches to the frame's lower edge without its shadow.
  return headerFrame_ ? headerFrame_->AssetY() + headerFrame_->height() - headerFrame_->ShadowOffset()
                      : LayoutUtils::NAV_BAR_H;
}

void NavigationBar::Destroy() {
  // Dropped first, so that an update of the user's data cannot reach items that are being ended.
  userUpdates_ = nullptr;
  SetRightItems(RightItems());
  AppDisplayObjectContainer::Destroy();
}

// Its artwork ships with the program, as the title opens modal screens too.
ModalCloseButton::ModalCloseButton(std::function<void()> close, std::function<void()> back)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "ModalCloseButtonBackable")) {
  const auto closeClip = AsMovieClip(Asset(), "close_btn"), room = AsMovieClip(closeClip, "base_mc");
  room->mouseEnabled = room->mouseChildrenEnabled = false;  // only what is seen takes taps
  AddDestroyableItem(ButtonOn(*closeClip, std::move(close)));
  backButton_ = AddDestroyableItem(ButtonOn(*AsMovieClip(Asset(), "back_btn"), std::move(back)));
  backButton_->DisabledColor = UIButtonColor::DEFAULT_COLOR;
  backButton_->SetEnabled(false);
  Scale(*Asset(), LayoutUtils::SCALE_X);
  LayoutUtils::BottomLeft(*this, 0, 0, true);
}

void ModalCloseButton::SetBackable(bool isBackable) {
  // Repeating the present state returns here and does not start the motion again.
  if (std::exchange(isBackable_, isBackable) == isBackable) return;
  constexpr float TIME = 0.1f;
  const auto close = AsMovieClip(Asset(), "close_btn"), back = AsMovieClip(Asset(), "back_btn");
  const auto base = AsMovieClip(close, "base_mc"), text = AsMovieClip(close, "text_mc");
  // Dividing by the scale gives the full width even while an earlier motion is under way. A base
  // 300 wide at scale 0.75 is 400 whole; a back button of 100 leaves 300, so the target scale is
  // 0.75.
  const float whole = base->width() / base->scaleX, left = whole - (isBackable ? back->width() : 0);
  ScaleXTo(*base, left / whole, TIME, 0, true, "easeOutExpo");
  // The text moves to the middle of what is left of the base: with the base at 400 and 300 left,
  // to 250.
  MoveTo(base->x - left / 2, text->y, TIME, text.get(), 0, true);
  // Taps follow the new state at once, without waiting for the slide to end.
  backButton_->SetEnabled(isBackable);
  back->visible = isBackable;
  MoveTo(isBackable ? 0 : -back->width(), 0, TIME, back.get(), 0, true);
}

}  // namespace game
