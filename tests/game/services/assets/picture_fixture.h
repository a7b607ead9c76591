// Pictures of one colour, in bundles and on a web server.
#pragma once

#include "engine/device/platform.h"
#include "engine/draw/picture_assets.h"
#include "engine/draw/texture.h"
#include "engine/net/fake_http.h"
#include "tests/game/services/assets/bundle_fixture.h"

namespace game {

struct PictureTest : BundleTest {
  PictureTest() {
    static const bool known = (RegisterPictureAssets(), true);
    EXPECT_TRUE(known);
  }

  static std::string Png(int width = 4, int height = 2) { return Texture(width, height).EncodePng(); }
  // Everything in the folder "source" comes with the program from now on.
  void Ship() {
    PackFolders({folder / "source"}, folder / "shipped", {.isShipped = true});
    AssetBundleManager::InitializeForEmbedAssets(folder / "shipped");
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) loop.Frame();
  }

  FakeHttpTransport& web = StandIn<FakeHttpTransport>(platform.http);
};

}  // namespace game
