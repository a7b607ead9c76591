/*
 * Runs the tabs of canvas screens and fills small marks such as badges and icons. A tab view
 * clones one template button for each tab; a tap on a button goes to the view, which tells all its
 * buttons the chosen index and then calls the owner. The badged variant puts such a view on its
 * own object and collects the badges from its buttons. Texts, sprites and named nodes come from
 * containers on the nodes, and Initialize has to run before the other methods of the tab classes,
 * because it fills the handles they use.
 */
#include "game/ui/widgets/canvas/canvas_tabs.h"

#include <stdexcept>
#include <utility>

#include "engine/base/log.h"
#include "engine/canvas/ui_container.h"
#include "game/definitions/app/navigation_styles.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/icons/badges.h"

namespace game {
namespace {

constexpr float UNCHOSEN_TAB_DROP = 15;

UIContainer& TabSlots(const Component& part) {
  return part.Object().GetOrAddComponent<UIContainer>();
}

}  // namespace

void CanvasTabButton::Initialize(int index, std::function<void(int)> callback) {
  index_ = index;
  tab_ = &ListedNode<UIButton>(Object(), "Button");
  // The list needs a string for each tab; at() throws when this one has none.
  ListedNode<CanvasText>(tab_->Object(), "Label").text = TabSlots(*tab_).strings.at(static_cast<std::size_t>(index));
  tab_->Initialize([index, callback = std::move(callback)](UIButton&) { callback(index); });
  tab_->DisabledColor = {0.4f, 0.4f, 0.4f, 1};
}

void CanvasTabButton::ChangeTab(int selectedIndex) {
  const bool isSelected = selectedIndex == index_;
  // The chosen tab takes no taps, so the callback is not repeated for a tab that is already open.
  tab_->SetRaycast(!isSelected);
  // Sprites lie in pairs: tab 2 shows sprite 4 when it is chosen and sprite 5 when it is not.
  ListedNode<CanvasImage>(tab_->Object(), "Base").sprite = TabSlots(*tab_).GetSprite(2 * index_ + (isSelected ? 0 : 1));
  ListedNode<CanvasRect>(tab_->Object(), "Base").SetAnchoredPosition({0, isSelected ? 0 : -UNCHOSEN_TAB_DROP, 0});
}

bool CanvasTabButton::IsLock() const {
  // The lock has no field of its own: a tab is locked exactly while its button is disabled.
  return !tab_->Enable();
}

void CanvasTabButton::SetIsLock(bool isLock) {
  tab_->SetEnable(!isLock);
  // The mark is optional and belongs to the tab's own container, not to that of its button.
  if (SceneObject* lock = TabSlots(*this).GetObject("Lock")) lock->SetActive(isLock);
}

// Meant to run once for a view, since each run adds its buttons to those already there. The first
// tab is chosen without calling the owner.
void CanvasTabView::Initialize(int currentIndex, int tabCount, std::function<void(int)> callback) {
  const SceneObject& original = *TabSlots(*this).GetObject(0);
  SceneObject& row = ListedNode<CanvasRect>(Object(), "TabContent").Object();
  for (int index = 0; index < tabCount; ++index) {
    SceneObject& copy = original.Clone(&row);
    copy.SetActive(true);
    buttons_.push_back(&copy.AddComponent<CanvasTabButton>());
    buttons_.back()->Initialize(index, [this, callback](int tapped) {
      // The tabs change first, so the owner's callback already finds the new state.
      ChangeTab(tapped);
      if (callback) callback(tapped);
    });
  }
  ChangeTab(currentIndex);
}

void CanvasTabView::ChangeTab(int index) {
  for (const auto& button : buttons_) button->ChangeTab(index);
  ListedNode<CanvasImage>(Object(), "Line").sprite = TabSlots(*this).GetSprite(index);
}

void CanvasTabView::LockAt(int index, bool isLock) {
  // With three tabs 0 to 2 are accepted; -1 and 3 are logged and change nothing.
  if (index < 0 || index >= std::ssize(buttons_)) return LogError("タブの範囲外を指定しています。");
  buttons_[static_cast<std::size_t>(index)]->SetIsLock(isLock);
}

void CountBadge::UpdateBadge(int count) {
  ListedNode<CanvasText>(Object(), "Badge").text = std::to_string(count);
  Object().SetActive(count != 0);
}

void BadgedTabView::Initialize(int currentIndex, int tabCount, std::function<void(int)> callback) {
  auto& tabs = Object().AddComponent<CanvasTabView>();
  tabs.Initialize(currentIndex, tabCount, std::move(callback));
  // Badges are collected in the order of the buttons, so place i in both lists belongs to tab i.
  for (const auto& button : tabs.TabButtons()) {
    countBadges_.push_back(&ListedNode<CountBadge>(button->Object(), "CountBadge"));
    newBadges_.push_back(&ListedNode<FadeBadge>(button->Object(), "NewBadge"));
    newBadges_.back()->DoFade();
  }
}

// A shorter list leaves the remaining badges as they are; a longer one throws at the first surplus
// entry, after the earlier ones were updated.
void BadgedTabView::UpdateBadge(const std::vector<int>& counts) {
  for (std::size_t i = 0; i < counts.size(); ++i) countBadges_.at(i)->UpdateBadge(counts[i]);
}

void BadgedTabView::UpdateNew(const std::vector<bool>& areNew) {
  for (std::size_t i = 0; i < areNew.size(); ++i) newBadges_.at(i)->SetIsActive(areNew[i]);
}

void IconTypeView::Display(IconType iconType, float scale) {
  // CUP at a scale of 0.5 becomes 49 x 49.
  ListedNode<CanvasRect>(Object(), "Icon").sizeDelta = IconSize(iconType) * scale;
  ListedNode<CanvasImage>(Object(), "Icon").sprite = TabSlots(*this).GetSprite(static_cast<int>(iconType));
}

Vector2 IconTypeView::IconSize(IconType iconType) {
  using enum IconType;
  // There is no default, so a type that gets no case here ends at the throw below.
  switch (iconType) {
    case UNKNOWN:
      return {1, 1};
    case CLASSMATCH:
      return {103, 108};
    case SKARVEL:
    case INFO:
      return {109, 109};
    case VIEWING:
      return {106, 106};
    case GLORY_MODE:
      return {79, 87};
    case CUP:
    case COLOSSEUM:
    case TRAINING:
    case CUSTOM:
    case QUEST:
    case KESSEN:
    case TOWER:
    case VSPLAYER:
    case DECK:
      return {98, 98};
  }
  throw std::out_of_range("iconType");
}

void ModalView::Initialize(std::function<void()> closeCallback) {
  ListedNode<UIShiftDownButton>(Object(), "FooterButton").Initialize([close = std::move(closeCallback)](UIButton&) {
    if (close) close();
  });
}

}  // namespace game
