// The component that shows web pages.
#include "game/ui/widgets/overlays/web_view_host.h"

#include <gtest/gtest.h>

#include "engine/device/platform.h"
#include "engine/run/frame_loop.h"

namespace game {
namespace {

TEST(WebViewBehaviour, ShowsOnePageAndPassesOnWhatItSays) {
  FrameLoop loop;
  // The platform stands in for a real browser: its page sends the greeting as a message and has
  // the given contents.
  Platform platform({.webPage = {.greeting = "ready?x=<b>", .contents = "Page"}});
  auto& host = SceneObject::Create("Page").AddComponent<WebViewBehaviour>();
  std::string told;
  host.FromJSCallback = [&](const std::string& message) { told += message + ";"; };
  host.ErrorCallback = [&](const std::string& message) { told += "!" + message; };
  EXPECT_TRUE(host.Hidden());
  EXPECT_THROW(host.EvaluateJS("f()"), std::logic_error);

  const auto& pages = WebViewPanel::All();
  host.Show("https://a.example/", 100.9f, 50, true);
  // Show leaves the page to the next frame. The margin of 100.9 is cut to 100.
  EXPECT_TRUE(pages.empty());
  loop.Frame();
  ASSERT_EQ(pages.size(), 1u);
  EXPECT_FALSE(host.Hidden());
  EXPECT_EQ(pages[0]->GetMargins().top, 100);
  EXPECT_TRUE(pages[0]->IsTransparent());
  loop.Frame();
  pages[0]->Fail("gone");
  // The message arrives unchanged, special characters included, and errors take their own
  // callback.
  EXPECT_EQ(told, "ready?x=<b>;!gone");

  host.Show("https://b.example/", 0, 0, false);
  // The old page goes at once, and of two requests in one frame the last one wins.
  host.Show("https://c.example/", 0, 0, false);
  EXPECT_TRUE(pages.empty());
  loop.Frame();
  ASSERT_EQ(pages.size(), 1u);
  EXPECT_EQ(pages[0]->Url(), "https://c.example/");
  host.SetHidden(true);
  EXPECT_TRUE(host.Hidden());

  // Switching the component off removes its page, and switching it on again does not bring it
  // back.
  host.SetEnabled(false);
  host.SetEnabled(true);
  loop.Frame();
  EXPECT_TRUE(pages.empty());
}

}  // namespace
}  // namespace game
