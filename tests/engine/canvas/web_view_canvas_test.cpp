// What is drawn for a web page comes and goes with the page.
#include "engine/canvas/web_view_canvas.h"

#include <gtest/gtest.h>

#include "engine/canvas/controls.h"
#include "engine/device/web_view.h"
#include "engine/draw/window.h"
#include "engine/run/scene.h"

namespace engine {
namespace {

// A page is drawn into the scene as an object that follows the page's state from frame to frame.
// SetUp shows a loaded page and runs one frame, so each test starts with the drawing present; the
// tests then change the page or the drawing and run another frame before they look again.
struct WebViewCanvasTest : testing::Test {
  FrameLoop loop;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(1024, 1536);
  std::unique_ptr<WebViewCanvas> drawing = std::make_unique<WebViewCanvas>(loop);
  // Declared before the page, whose callback writes into it, so it outlives the page.
  std::vector<std::string> heard;
  std::unique_ptr<WebViewPanel> page = std::make_unique<WebViewPanel>(
      WebViewPanel::Page{.contents = "<p>Read<p>this<a href=app:close>Close</a>"}, nullptr, false,
      NativeWebView::Events{[this](const std::string& said) { heard.push_back(said); }});

  void SetUp() override {
    page->SetVisible(true);
    page->LoadUrl("https://a.example/");
    loop.Frame();
    ASSERT_TRUE(Drawn());
  }
  // Searches anew on each call and gives null once the drawing is gone.
  static SceneObject* Drawn() { return GameScenes().FindObject("Web page"); }
};

TEST_F(WebViewCanvasTest, AClosedPageSaysNothingAndIsNoLongerSeen) {
  Button& close = *Drawn()->GetComponentInChildren<Button>();
  close.onClick();
  page = nullptr;
  // The button still exists until the next frame, but its click must no longer reach the listener.
  close.onClick();  // in the same frame
  EXPECT_EQ(heard, (std::vector<std::string>{"hideIndicator", "close"}));
  loop.Frame();
  EXPECT_FALSE(Drawn());
}

TEST_F(WebViewCanvasTest, APageThatIsStillLoadingCoversNothing) {
  page = std::make_unique<WebViewPanel>(WebViewPanel::Page{}, nullptr, false, NativeWebView::Events{});
  page->SetVisible(true);
  loop.Frame();
  EXPECT_FALSE(Drawn());
}

TEST_F(WebViewCanvasTest, APageFollowsItsMargins) {
  page->SetMargins(0, 100, 0, 200);
  loop.Frame();
  Drawn()->GetComponent<Canvas>()->UpdateNow();
  // The screen is 1536 high, and 100 above and 200 below are left free.
  EXPECT_FLOAT_EQ(RectOf(*Drawn()->Find("Page")).Size().y, 1236);
}

TEST_F(WebViewCanvasTest, NothingStaysOnTheScreenWhenTheDrawingEnds) {
  drawing = nullptr;
  loop.Frame();
  EXPECT_FALSE(Drawn());
  // The drawing's camera has to go too, although the page itself still exists.
  EXPECT_TRUE(Camera::All().empty());
}

}  // namespace
}  // namespace engine
