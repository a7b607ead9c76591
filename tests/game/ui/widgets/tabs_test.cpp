/*
 * Drives a TabView over a small vector strip with taps, locks, a hidden tab, badges and new marks,
 * and reads the outcome back from clip frames, positions and child counts. The fixture puts the
 * view on the display list, and its callback notes the tapped indices in taps. While that callback
 * runs, SelectedIndex still holds the old tab. After LockAt the tests call Update(0) before they
 * look at the tabs.
 */
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

// ShortTab has four frames where Tab has five, so the third tab lacks the frame 5 of a locked tab
// and has to show its lock by colour.
constexpr const char* STRIP = R"(
symbol Strip
  clip tab_1_btn 0 0 like Tab
  clip tab_2_btn 200 0 like Tab
  clip tab_3_btn 400 0 like ShortTab
  clip base_mc 0 0 frames 3
    plate 0 110 600 12 #e6b720

symbol Tab frames 5
  plate 0 0 200 122 #3d2e27

symbol ShortTab frames 4
  plate 0 0 200 122 #3d2e27
)";

struct TabsTest : VectorScreenTest {
  TabsTest() {
    Load(LinkageSWF::RANKING, STRIP);
    Load(LinkageSWF::COMMON_ICON);
    Load(LinkageSWF::MAIN_ASSETS, "symbol NewIcon_L\n  plate 0 0 144 60 #e60012");
    SceneObject::Create("Touches").AddComponent<UniqueEventSystem>();
    strip = LinkageSWF::CreateMovieClip(LinkageSWF::RANKING, "Strip");
    tabs = SwfUtils::AddToDisplayList(std::make_shared<TabView>(strip, 0, 3, [this](TabView& view, int index) {
      EXPECT_NE(view.SelectedIndex, index);
      taps.push_back(index);
    }));
  }
  std::shared_ptr<TabButton> Tab(int index) const {
    std::shared_ptr<TabButton> found;
    for (auto& child : strip->Children()) {
      auto tab = std::dynamic_pointer_cast<TabButton>(child);
      if (tab && tab->Index == index) found = tab;
    }
    return found;
  }
  std::vector<int> ShownFrames() const {
    std::vector<int> frames;
    for (int i = 0; i < 3; ++i) frames.push_back(Tab(i)->AssetAsMovieClip()->currentFrame());
    return frames;
  }
  // Touch and release go into separate frames, so the press is handled before its end arrives.
  void Tap(float x, float y) {
    for (auto kind : {WindowEvent::Kind::TOUCH_BEGAN, WindowEvent::Kind::TOUCH_ENDED}) {
      input.Feed({kind, 0, x, y, {}});
      Frames(1);
    }
  }

  std::shared_ptr<MovieClip> strip;
  std::shared_ptr<TabView> tabs;
  std::vector<int> taps;
};

TEST_F(TabsTest, ATapTellsTheOwnerAndSelects) {
  // Frame 4 is the selected look and frame 1 the idle one; tab 0 starts selected.
  EXPECT_EQ(ShownFrames(), (std::vector{4, 1, 1}));
  Tap(300, 60);
  EXPECT_EQ(taps, std::vector{1});
  EXPECT_EQ(tabs->SelectedIndex, 1);
  EXPECT_EQ(ShownFrames(), (std::vector{1, 4, 1}));
  // Frames count from 1, so index 1 puts base_mc on frame 2.
  EXPECT_EQ(strip->FindMovieClip("base_mc")->currentFrame(), 2);
  Tap(300, 60);
  EXPECT_EQ(taps, std::vector{1});
}

TEST_F(TabsTest, ALockedTabTakesNoTaps) {
  tabs->LockAt(1, true, true);
  tabs->LockAt(2, true, false);
  // There are three tabs, so index 7 must pass without effect.
  tabs->LockAt(7, true, true);
  tabs->Update(0);
  EXPECT_EQ(ShownFrames(), (std::vector{4, 5, 1}));
  EXPECT_EQ(Tab(2)->Asset()->colorTransform, UIButtonColor::DISABLED_COLOR);
  Tap(300, 60);
  Tap(500, 60);
  EXPECT_TRUE(taps.empty());
  tabs->LockAt(1, false, false);
  tabs->LockAt(2, false, false);
  tabs->Update(0);
  EXPECT_EQ(Tab(2)->Asset()->colorTransform, Color());
  Tap(500, 60);
  EXPECT_EQ(taps, std::vector{2});
}

TEST_F(TabsTest, TabsCloseUpOverAHiddenOne) {
  tabs->DeactiveAt(1);
  EXPECT_EQ(Tab(0)->x, 0);
  // Tab 2 moves from 400 to the 200 that hidden tab 1 leaves free.
  EXPECT_EQ(Tab(2)->x, 200);
  tabs->Layout(0.9f, 100, 10);
  // The height is 122 * 0.9 = 109.8, and the y below equals 100 + 0.9 * 10 = 109.
  EXPECT_FLOAT_EQ(tabs->TabHeight(), 109.8f);
  EXPECT_FLOAT_EQ(tabs->y, 109);
}

TEST_F(TabsTest, MarksComeAndGo) {
  EXPECT_EQ(tabs->GetBadgeNumberAt(0), -1);
  tabs->UpdateBadgeNumberAt(0, 12);
  EXPECT_EQ(tabs->GetBadgeNumberAt(0), 12);
  tabs->UpdateTextAt(0, "12");  // there are no texts yet
  tabs->AddTabText();
  tabs->UpdateTextAt(0, "12");
  const int children = Tab(1)->numChildren();
  tabs->UpdateNewAt(1, true);
  // Asking twice must not add a second mark, hence one child more and not two.
  tabs->UpdateNewAt(1, true);
  ASSERT_EQ(Tab(1)->numChildren(), children + 1);
  const auto mark = Tab(1)->GetChildAt(children);
  EXPECT_EQ(mark->x, 200 - 72 - 10);
  tabs->SetNewIconY(20);
  EXPECT_EQ(mark->y, 20);
  tabs->UpdateNewAt(1, false);
  EXPECT_EQ(Tab(1)->numChildren(), children);
  tabs->Destroy();
  Frames(2);
}

// The owner of the tabs may leave for another screen at once.
TEST_F(TabsTest, ATapMayEndTheView) {
  strip = LinkageSWF::CreateMovieClip(LinkageSWF::RANKING, "Strip");
  tabs->RemoveFromParent();
  tabs = SwfUtils::AddToDisplayList(std::make_shared<TabView>(strip, 0, 3, [this](TabView&, int) {
    // The callback drops the last references the test holds to the view and its strip while the
    // tap is still being handled, so the view must survive until the call returns.
    tabs->Destroy();
    tabs->RemoveFromParent();
    tabs.reset();
    strip.reset();
  }));
  Tap(300, 60);
  EXPECT_EQ(tabs, nullptr);
}

}  // namespace
}  // namespace game
