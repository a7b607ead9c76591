/*
 * Runs the tab bar: selection, highlights and the room made for the back button. Construct must
 * come first, since it stores the callback and adds the button components that the highlights and
 * colours look up. Taps pass through Select, which updates the frames before it tells the
 * callback. OnUpdate moves backShare_ towards 0 or 1, and Arrange turns that share into widths and
 * positions.
 */
#include "game/ui/chrome/main_tab_bar.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_rect.h"
#include "engine/canvas/ui_container.h"
#include "engine/run/time.h"
#include "game/services/data/menu_highlight_scheduler.h"
#include "game/ui/widgets/buttons/canvas_button.h"

namespace game {

namespace {

struct Tab {
  TabContent content;
  bool (*isHighlighted)();
};

using namespace MenuHighlightScheduler;
// Arrange walks this table, so the order of the entries is the order on the screen.
constexpr std::array<Tab, 5> TABS{{{TabContent::MENU, TabMenuEnabled},
                                   {TabContent::GACHA, TabGachaEnabled},
                                   {TabContent::PVP_BATTLE, TabBattleEnabled},
                                   {TabContent::SHOP, TabShopEnabled},
                                   {TabContent::CARD_BOX, TabCardBoxEnabled}}};  // from the right
constexpr float TAB_WIDTH = 1024.0f / 5, SLIDE_TIME = 0.1f;

}  // namespace

SceneObject& MainTabBar::ButtonOf(TabContent tab) const {
  // Objects are found by the names of the enum's values, so the template and the enum must change
  // together.
  return *Object().GetComponent<UIContainer>()->GetObject(tab == TabContent::UNKNOWN ? "BackButton" : EnumName(tab));
}

void MainTabBar::Construct(std::function<void(TabContent)> selectCallback) {
  selectCallback_ = std::move(selectCallback);
  const auto bind = [this](TabContent tab) {
    auto& button = ButtonOf(tab).AddComponent<UIShiftDownButton>();
    button.Initialize([this, tab](UIButton&) {
      // The lock is tested at the tap and stops taps alone; a direct call of Select still works.
      if (!isLocked_) Select(tab, true);
    });
    button.PressedColor = UIButtonColor::DEFAULT_COLOR;
  };
  bind(TabContent::UNKNOWN);
  for (const Tab& tab : TABS) bind(tab.content);
  highlights_ = RegisterEvent([this](const MenuHighlightEventArgs&) { CheckHighlights(); });
  // The event tells later changes, so the present state is fetched once here.
  CheckHighlights();
  Arrange();
}

void MainTabBar::Select(TabContent newContent, bool requiredCallback) {
  // The back button leaves the selected tab and its frame as they are, though the callback still
  // receives UNKNOWN.
  if (newContent != TabContent::UNKNOWN) selected_ = newContent;
  for (const Tab& tab : TABS) ButtonOf(tab.content).Find("Base/Frame")->SetActive(tab.content == selected_);
  if (requiredCallback) selectCallback_(newContent);
}

void MainTabBar::CheckHighlights() {
  for (const Tab& tab : TABS) ButtonOf(tab.content).GetComponent<UIButton>()->UpdateHighlight(tab.isHighlighted());
}

void MainTabBar::OnUpdate() {
  // The clamp ends on exactly 0 or 1, so this comparison does become true and the layout work
  // stops.
  if (backShare_ == (isBackable_ ? 1 : 0)) return;
  // A frame of 0.025 seconds moves the share by about a quarter, so the slide takes some four
  // frames.
  backShare_ = std::clamp(backShare_ + (isBackable_ ? 1 : -1) * GameTime().DeltaTime() / SLIDE_TIME, 0.0f, 1.0f);
  Arrange();
}

void MainTabBar::Arrange() {
  // Tabs are 204.8 wide alone and about 183.1 beside the back button, which leaves it some 108 of
  // the 1024. Positions run leftwards from 0 at the right edge; at share 0 the back button would
  // start at -1024, beyond the bar, and is inactive.
  const float width = TAB_WIDTH * std::lerp(1.0f, ScaleS, backShare_);
  float right = 0;
  for (const Tab& tab : TABS) {
    CanvasRect& rect = RectOf(ButtonOf(tab.content));
    rect.sizeDelta.x = width;
    rect.SetAnchoredPosition({right - width / 2, 0, 0});
    right -= width;
  }
  CanvasRect& back = RectOf(ButtonOf(TabContent::UNKNOWN));
  back.SetAnchoredPosition({right - back.sizeDelta.x / 2, 0, 0});
  back.Object().SetActive(backShare_ > 0);
}

void MainTabBar::SetColor(const Color& color) {
  Object().GetComponent<UIContainer>()->GetObject<CanvasImage>("Content")->color = color;
  for (const Tab& tab : TABS) ButtonOf(tab.content).GetComponent<UIButton>()->UpdateNormalColor(color);
  ButtonOf(TabContent::UNKNOWN).GetComponent<UIButton>()->UpdateNormalColor(color);
}

Rectangle MainTabBar::GetGachaRect() const {
  return RectOf(ButtonOf(TabContent::GACHA)).ScreenArea(*Object().GetComponentInParent<Canvas>()->camera);
}

}  // namespace game
