#include "game/ui/chrome/main_tab_bar.h"

#include <array>
#include <utility>

#include "engine/canvas/canvas_rect.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"

namespace game {
namespace {

using enum TabContent;
constexpr std::array TABS{CARD_BOX, SHOP, PVP_BATTLE, GACHA, MENU};  // from the left
constexpr float WIDTH = 1024, BACK_WIDTH = 134, HEIGHT = 160, GAP = 8;

}  // namespace

SceneObject& MainTabBar::ButtonOf(TabContent tab) const {
  return *Object().GetComponent<UIContainer>()->GetObject(tab == UNKNOWN ? "BackButton" : EnumName(tab));
}

void MainTabBar::Construct(std::function<void(TabContent)> selectCallback) {
  selectCallback_ = std::move(selectCallback);
  const auto bind = [this](TabContent tab) {
    ButtonOf(tab).GetComponent<Button>()->onClick = [this, tab] {
      if (!isLocked_) Select(tab, true);
    };
  };
  bind(UNKNOWN);
  for (const TabContent tab : TABS) bind(tab);
  ActiveBackButton(false);
}

void MainTabBar::Select(TabContent newContent, bool requiredCallback) {
  if (newContent != UNKNOWN)
    for (const TabContent tab : TABS) ButtonOf(tab).GetComponent<UIContainer>()->GetObject(0)->SetActive(tab == newContent);
  if (requiredCallback) selectCallback_(newContent);
}

void MainTabBar::ActiveBackButton(bool isActive) {
  ButtonOf(UNKNOWN).SetActive(isActive);
  float left = isActive ? BACK_WIDTH : 0;
  const float width = (WIDTH - left) / TABS.size();
  for (const TabContent tab : TABS) {
    RectOf(ButtonOf(tab)).SetSize({width - GAP, HEIGHT});
    RectOf(ButtonOf(tab)).SetAnchoredPosition({left + width / 2, 0, 0});
    left += width;
  }
}

}  // namespace game
