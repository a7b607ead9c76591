// Pictures of canvas screens that come from bundles and from the web.
#include "engine/net/fake_http.h"
#include "game/services/assets/image_store.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "tests/game/ui/widgets/canvas_fixture.h"

namespace game {
namespace {

TEST_F(CanvasWidgetTest, APictureShowsItsLastLoadAlone) {
  // The pictures differ in width, so the width of the rectangle tells which one is shown.
  const auto png = [](int width) { return Texture(width, 10).EncodePng(); };
  auto& web = StandIn<FakeHttpTransport>(platform.http);
  web.Handle("/wide", [&](const HttpRequest&) { return FakeHttpAnswer{.body = png(30)}; });
  web.Handle("/lost", [&](const HttpRequest&) { return FakeHttpAnswer{.status = 404}; });
  MakeDirectory(folder.Path() + "/source/pictures");
  // Has to be written before Load, which packs the folder as it stands.
  WriteFile(folder.Path() + "/source/pictures/small.png", png(20));
  Load("pictures", "");
  auto& store = SceneObject::Create("Images").AddComponent<ImageStore>();

  SceneObject& spinner = AddRect(canvas.Object(), "Spinner").Object();
  CanvasRect& rect = AddRect(canvas.Object(), "Picture", {50, 50});
  auto& image = rect.Object().AddComponent<MaterialImage>();
  image.indicator = &spinner;
  // Lets the rectangle take the size of the picture in place of its own 50 by 50.
  image.updateSize = true;

  image.Load("https://pictures/wide");
  EXPECT_TRUE(spinner.ActiveSelf());
  store.GetImage("https://pictures/lost");  // another one's
  // Replaces the web load that is still under way; when the wide picture arrives late, it must not
  // take over.
  image.Load("pictures", "small");          // before that one has come
  Frames(5);
  EXPECT_FALSE(spinner.ActiveSelf());
  EXPECT_EQ(rect.Size().x, 20);

  // No frame runs before the check, so a picture the store already holds is shown at once.
  image.Load("https://pictures/wide");  // it is there by now
  EXPECT_EQ(rect.Size().x, 30);
  // After a failed load the picture stays hidden and the spinner goes on.
  image.Load("https://pictures/lost");
  Frames(5);
  EXPECT_TRUE(spinner.ActiveSelf());
  EXPECT_FALSE(rect.Object().GetComponent<CanvasRawImage>()->IsEnabled());
  image.Load("pictures", "small");
  // Drops the load before a frame can finish it, so the spinner stays as the failure left it.
  image.StopLoad();
  Frames(5);
  EXPECT_TRUE(spinner.ActiveSelf());

  WriteFile(folder.Path() + "/source/pictures/large.png", png(40));
  // Packs the bundle again with the large picture in it and adds it under the same name.
  Load("pictures", "");
  image.Load("pictures", "large");
  // The load must survive this and show its picture once the object is active again.
  rect.Object().SetActive(false);  // its screen goes away for a while
  Frames(5);
  rect.Object().SetActive(true);
  Frames(1);
  EXPECT_EQ(rect.Size().x, 40);
}

}  // namespace
}  // namespace game
