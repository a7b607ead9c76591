/*
 * Checks single banners and the sliding row of them, in size, fading, tapping, loading and
 * destruction. Single banners are handed their picture directly, while SlideBanner fetches its own
 * through ImageStore from a fake web, whose answers and request count the tests control. Time
 * passes only through Frames, so each expectation belongs to a certain number of frames after the
 * call before it.
 */
#include "game/ui/widgets/views/banner.h"

#include "engine/net/fake_http.h"
#include "game/services/assets/image_store.h"
#include "game/services/assets/material_manager.h"
#include "game/ui/widgets/buttons/page_control.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

struct BannerTest : VectorScreenTest {
  static std::shared_ptr<Material> Picture(int width, int height) {
    return MaterialManager::CreateMaterial(std::make_shared<Texture>(width, height));
  }
  template <class T>
  std::shared_ptr<T> Show(std::shared_ptr<T> view) {
    return SwfUtils::AddToDisplayList(std::move(view));
  }
};

TEST_F(BannerTest, FillsItsBaseWithThePicture) {
  const auto banner = Show(std::make_shared<Banner>("https://pictures/a", 600, 200, Color{}, 0.5f));
  const auto indicator = banner->ShowIndicator();
  // The indicator stands in the middle of the 600 by 200 base. A second call returns the same one
  // and ignores its new position.
  EXPECT_EQ(indicator->x, 300);
  EXPECT_EQ(indicator->y, 100);
  EXPECT_EQ(banner->ShowIndicator(10, 10), indicator);
  EXPECT_EQ(indicator->x, 300);

  // The picture is twice as large as the base and is scaled down to it. It starts invisible, has
  // still not begun to show after 28 frames and is fully there after 48.
  banner->SetMaterial(Picture(1200, 400), 1);
  EXPECT_FALSE(indicator->parent());
  EXPECT_FLOAT_EQ(banner->width(), 600);
  EXPECT_FLOAT_EQ(banner->height(), 200);
  EXPECT_EQ(banner->alpha, 0);
  Frames(28);
  EXPECT_EQ(banner->alpha, 0);
  Frames(20);
  EXPECT_EQ(banner->alpha, 1);
}

TEST_F(BannerTest, IsAsLargeAsItsPictureWithoutABase) {
  const auto banner = Show(std::make_shared<Banner>("https://pictures/a"));
  banner->SetMaterial(Picture(40, 30));
  EXPECT_EQ(banner->width(), 40);
  banner->SetMaterial(nullptr);
  EXPECT_EQ(banner->width(), 0);
}

TEST_F(BannerTest, IsTappedAsAWhole) {
  const auto banner = Show(std::make_shared<Banner>("https://pictures/a", 600, 200, Color{}));
  EXPECT_FALSE(banner->Enabled());
  std::string tapped;
  banner->SetUpButton([&](Banner& source) { tapped += source.BannerURL; });
  // Null neither removes the handler set before nor adds a second one: the address is heard
  // exactly once.
  banner->SetUpButton(nullptr);
  banner->Button()->Select();
  EXPECT_EQ(tapped, "https://pictures/a");
  banner->Destroy();
}

struct SlideBannerTest : BannerTest {
  SlideBannerTest() {
    web.Handle("/", [](const HttpRequest&) { return FakeHttpAnswer{.body = Texture(50, 20).EncodePng()}; });
    // The store has to exist before a banner loads, since it is reached through
    // ImageStore::Instance.
    SceneObject::Create("Images").AddComponent<ImageStore>();
  }
  std::shared_ptr<SlideBanner> Make() {
    const std::vector<std::string> urls{"https://pictures/1", "https://pictures/2", "https://pictures/3"};
    return Show(std::make_shared<SlideBanner>(urls, Vector2{500, 200}, 1.0f, 0.2f, true));
  }
  static DisplayObjectContainer& Child(DisplayObjectContainer& parent, int index) {
    return dynamic_cast<DisplayObjectContainer&>(*parent.GetChildAt(index));
  }
  // It is initialised after the base class has set up the platform and before the constructor body
  // above adds its answer.
  FakeHttpTransport& web = StandIn<FakeHttpTransport>(platform.http);
};

TEST_F(SlideBannerTest, ShowsItsPicturesInTurn) {
  const auto banner = Make();
  DisplayObjectContainer &window = Child(*banner, 1), &strip = Child(window, 0);
  const auto dots = std::dynamic_pointer_cast<PageControlSwf>(banner->GetChildAt(2));
  // Pictures stand 500.5 apart, half a unit more than their width, so the third is at 2 * 500.5 =
  // 1001.
  EXPECT_EQ(strip.GetChildAt(1)->x, 500.5f);
  EXPECT_EQ(strip.GetChildAt(2)->x, 1001);
  banner->Load(250, 100);
  EXPECT_FALSE(dots->visible);
  Frames(26);
  EXPECT_TRUE(dots->visible);
  EXPECT_EQ(window.alpha, 1);
  // The strip moves left by one picture per turn, and after the third it is back at 0. The dots
  // must name the same picture.
  for (auto [index, x] : {std::pair{1, -500.5f}, {2, -1001.0f}, {0, 0.0f}}) {
    Frames(30);
    EXPECT_EQ(dots->SelectedIndex(), index);
    EXPECT_NEAR(strip.x, x, 1);
  }
  banner->Destroy();
}

TEST_F(SlideBannerTest, WaitsForAPictureThatFails) {
  bool isThere = false;
  web.Handle("/2", [&](const HttpRequest&) {
    return isThere ? FakeHttpAnswer{.body = Texture(50, 20).EncodePng()} : FakeHttpAnswer{.status = 404};
  });
  const auto banner = Make();
  banner->Load(250, 100);
  Frames(60);
  EXPECT_EQ(banner->numChildren(), 4) << "the indicator turns";
  // One request for the first picture and one for the failing second. The third is not asked for
  // while the second is missing.
  EXPECT_EQ(web.Requests().size(), 2u) << "not asked again and again";
  isThere = true;
  Frames(60);
  // The fourth child was the indicator. It goes once a later attempt has brought the missing
  // picture.
  EXPECT_EQ(banner->numChildren(), 3);
  banner->Destroy();
}

TEST_F(SlideBannerTest, StopsWhenItIsDestroyed) {
  const auto loading = Make(), sliding = Make();
  sliding->Load(0, 0);
  Frames(20);
  // Without this the second banner would find its pictures in the store, and nothing would be
  // under way when it is destroyed.
  ImageStore::Instance()->ClearAll();
  loading->Load(0, 0);
  loading->Destroy();
  sliding->Destroy();
  // Counted after both are destroyed: a load or a slide that went on in the next 100 frames would
  // show up as a further request or a crash report.
  const size_t requests = web.Requests().size();
  Frames(100);
  EXPECT_EQ(web.Requests().size(), requests);
  EXPECT_EQ(CrashReports().size(), 0u);
}

}  // namespace
}  // namespace game
