/*
 * Runs a strip of tabs. A tap travels from the button inside a tab to the view's closure, which
 * tells the owner first and then calls Update; that selects the matching tab, unselects the others
 * and sets the frame of the shared base clip. An unlocked tab is selected by disabling its button,
 * so the button's disabled frame is the tab's selected look and the current tab takes no more
 * taps. A lock is only noted when it is set, and the next selection paints it.
 */
#include "game/ui/widgets/buttons/tab_view.h"

#include <string>

#include "game/base/view/layout_utils.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/numbers/number_factory.h"

namespace game {

// --- TabButton

TabButton::TabButton(int index, std::shared_ptr<MovieClip> asset, Callback callback)
    : AppDisplayObjectContainer(std::move(asset)), Index(index), container_(std::make_shared<MovieClip>()) {
  // Its children must not take the taps either.
  container_->mouseEnabled = container_->mouseChildrenEnabled = false;
  AddChild(container_);
  const Handle<TabButton> self = this;
  button_ = std::make_shared<UIButtonSwf>(
      *Asset(),
      [self, callback = std::move(callback)](UIButtonSwf&) {
        if (self) callback(*self, self->Index);
      },
      [self](UIButtonSwf& button, ButtonStateFrame state) {
        // A pressed tab raises its contents as a selected one does.
        if (self) self->UpdatePosition(state == ButtonStateFrame::HIGHLIGHTED || !button.Enabled());
      });
  // The frames show the state, so white keeps the button from tinting them too.
  button_->PressedColor = button_->DisabledColor = {1, 1, 1, 1};
  button_->SetEnabledFrame(true);
  // SetEnabledFrame does not repaint; the transition in here brings up the normal frame.
  Select(false);
}

TabButton::~TabButton() = default;

void TabButton::Select(bool isSelect) {
  // An unlocked tab that is selected gets false, which leads to DISABLED, frame 4. A locked one
  // stays enabled even when selected, so it can be tapped again.
  button_->SetEnabled(!isSelect || isLock_);
  UpdatePosition(!button_->Enabled());
  if (!isLock_) return;
  Lock(true);
  // This has to follow SetEnabled, whose transition sets a frame and a colour of its own. Clips
  // with fewer than five frames are greyed instead.
  if (const auto clip = AssetAsMovieClip(); clip && clip->totalFrames() >= LOCKED_FRAME) {
    clip->gotoAndStop(LOCKED_FRAME);
  } else {
    Asset()->colorTransform = UIButtonColor::DISABLED_COLOR;
  }
}

void TabButton::UpdatePosition(bool isSelect) {
  // The contents stand 20 units lower at rest than when the tab is selected or pressed.
  container_->y = isSelect ? 0 : 20;
}

void TabButton::UpdateBadge(int count) {
  // The badge is made with the first count, even a count of 0; until then GetBadgeCount returns
  // -1.
  if (!badge_) {
    badge_ = AddChild(std::make_shared<BadgeNumberView>());
    badge_->y = 15;
  }
  badge_->Update(count);
  // The width is read after Update, since the number may change it: a width of 40 gives an x of
  // 30.
  badge_->x = badge_->width() * 0.5f + 10;
}

int TabButton::GetBadgeCount() const {
  return badge_ ? badge_->GetCount() : -1;
}

void TabButton::UpdateNew(bool isNew) {
  if (isNew && !new_) {
    new_ = AddChild(std::make_shared<NewIcon>(NewIconType::NORMAL));
    // Leaves 10 units free on the right: on a tab 200 wide, an icon 40 wide goes to 150.
    new_->x = Asset()->width() - new_->width() - 10;
    new_->y = 8;
  } else if (!isNew && new_) {
    new_->Destroy();
    RemoveChild(new_);
    new_ = nullptr;
  }
}

void TabButton::SetNewIconY(float y) {
  if (new_) new_->y = y;
}

void TabButton::AddText() {
  // Inside container_ the text moves with the contents and takes no taps.
  text_ = container_->AddChild(std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, NumberStyle::CREAM100,
                                                                   BitmapFontDisplay::Align::RIGHT, 1.0f));
  text_->SetSize(44);
  text_->x = 483, text_->y = 24;
}

void TabButton::SetText(std::string_view value) {
  if (text_) text_->SetString(value);
}

void TabButton::AddCurrentStatusValueText(NumberStyle numberStyle) {
  statusValue_ = container_->AddChild(
      std::make_shared<CurrentStatusValueView>(41.0f, BitmapFontDisplay::Align::RIGHT, numberStyle));
  statusValue_->x = 483, statusValue_->y = 25;
}

void TabButton::SetCurrentStatusValueText(int currentValue, int maxValue) {
  if (statusValue_) statusValue_->Update(currentValue, maxValue);
}

void TabButton::SetCountValueText(int currentValue) {
  if (statusValue_) statusValue_->Update(currentValue);
}

void TabButton::LockTabButton(bool isLock, bool isLockIconVisible) {
  // Noted before the icon is sought, so the tab counts as locked even if there is no icon.
  isLock_ = isLock;
  if (isLock) {
    if (!lock_) lock_ = IconFactory::Lock();
    if (!lock_) return;
    AddChild(lock_);
    lock_->x = (Asset()->width() - lock_->width()) * 0.5f;
    lock_->y = 6;
    lock_->visible = isLockIconVisible;
  } else if (lock_) {
    // lock_ keeps the icon for the next time the tab is locked.
    RemoveChild(lock_);
  }
}

void TabButton::FixFrame(int frame) {
  // With frames on, the next transition would replace the fixed frame. On a locked tab, Select
  // still goes to LOCKED_FRAME.
  button_->SetEnabledFrame(false);
  if (const auto clip = AssetAsMovieClip()) clip->gotoAndStop(frame);
}

void TabButton::Destroy() {
  if (lock_) RemoveChild(lock_);
  // The button goes while the tab's clip is still there, because it needs the clip to unregister
  // its touches.
  button_->Destroy();
  UpdateNew(false);
  if (badge_) badge_->Destroy();
  if (text_) text_->Destroy();
  if (statusValue_) statusValue_->Destroy();
  AppDisplayObjectContainer::Destroy();
}

// --- TabView

TabView::TabView(std::shared_ptr<MovieClip> asset, int currentIndex, int total, Callback callback)
    : AppDisplayObjectContainer(std::move(asset)),
      NumberOfTab(total),
      callback_(std::move(callback)),
      base_(Asset()->FindMovieClip("base_mc")) {
  AssetAsMovieClip()->StopAll();
  const Handle<TabView> self = this;
  for (int i = 0; i < total; ++i) {
    // Clip names count from 1 and indices from 0: index 0 is "tab_1_btn".
    auto clip = AsMovieClip(Asset(), "tab_" + std::to_string(i + 1) + "_btn");
    auto button = std::make_shared<TabButton>(i, std::move(clip), [self](TabButton&, int index) {
      if (self && self->callback_) {
        const Callback told = self->callback_;  // it may end the view
        told(*self, index);
      }
      // SelectedIndex still holds the former tab while the owner is told. A different index that
      // the owner passes to Update in its callback is replaced here by the tapped one.
      if (self) self->Update(index);
    });
    tabButtons_.push_back(Asset()->AddChild(std::move(button)));
  }
  BringBaseToFront();
  Update(currentIndex);
}

void TabView::Update(int index) {
  SelectedIndex = index;
  // An index that matches no tab leaves all of them unselected. The callback is not told of a
  // change made through Update.
  for (const auto& button : tabButtons_) button->Select(button->Index == index);
  if (base_) base_->gotoAndStop(index + 1);
}

void TabView::Layout(float scale, float toY, float psdTopMargin) {
  // Taking out the present scale makes repeated calls agree: 600 wide at scale 0.5 is 1200 of its
  // own, and a new scale of 0.4 makes it 480. The present scale must not be 0.
  const float ownWidth = width() / scaleX;
  scaleX = scaleY = scale;
  x = (LayoutUtils::STAGE_W - ownWidth * scale) / 2;
  y = scale * psdTopMargin + toY;
}

void TabView::BringBaseToFront() {
  if (!base_) return;
  // The base lies over the tabs, so it has to let the taps through.
  base_->mouseEnabled = base_->mouseChildrenEnabled = false;
  Asset()->AddChild(base_);
}

void TabView::SendBaseToBack() {
  if (base_) Asset()->AddChildAt(base_, 0);
}

void TabView::DeactiveAt(int index) {
  // A scale of 0 makes the width 0, so the loop gives this tab no room. With three tabs 100 wide,
  // hiding tab 1 moves tab 2 from 200 to 100.
  At(index).scaleX = 0;
  At(index).visible = false;
  float next = At(0).x;
  for (const auto& button : tabButtons_) {
    button->x = next;
    next += button->width();
  }
}

void TabView::SetNewIconY(float y) {
  for (const auto& button : tabButtons_) button->SetNewIconY(y);
}

void TabView::AddTabText() {
  for (const auto& button : tabButtons_) button->AddText();
}

void TabView::UpdateTextAt(int index, std::string_view value) {
  // Only the upper end is checked; a negative index makes At throw std::out_of_range.
  if (index < NumberOfTab) At(index).SetText(value);
}

void TabView::AddTabCurrentStatusValueText(NumberStyle numberStyle) {
  for (const auto& button : tabButtons_) button->AddCurrentStatusValueText(numberStyle);
}

void TabView::UpdateCurrentStatusValueTextAt(int index, int value1, int value2) {
  if (index < NumberOfTab) At(index).SetCurrentStatusValueText(value1, value2);
}

void TabView::LockAt(int index, bool isLock, bool isLockIconVisible) {
  if (index < NumberOfTab) At(index).LockTabButton(isLock, isLockIconVisible);
}

void TabView::Destroy() {
  for (const auto& button : tabButtons_) button->Destroy();
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
