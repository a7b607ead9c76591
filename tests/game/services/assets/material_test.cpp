/*
 * Tests the manager that shares materials between their users, whether the picture comes from a
 * bundle or from the web. Each load of the same picture counts as one use and each plain unload
 * gives one back; the material is destroyed with the last. Unloading by force ignores the count.
 * Wait() runs a load to its end before a test looks at the result.
 */
#include "game/base/view/swf_utils.h"
#include "game/services/assets/material_manager.h"
#include "tests/game/services/assets/picture_fixture.h"

namespace game {
namespace {

struct MaterialTest : PictureTest {
  MaterialTest() {
    WriteFile(folder / "source/chara/piece/g01/g01.png", Png());
    WriteFile(folder / "source/tag/icon/star/star.png", Png());
    Ship();
  }
};

TEST_F(MaterialTest, IsSharedByAllWhoAskAndGoesWithTheLastOfThem) {
  const auto first = MaterialManager::LoadMaterialAsync("chara/piece/g01", "g01");
  const auto second = MaterialManager::LoadMaterialAsync("chara/piece/g01", "g01");
  MaterialManager::UnloadMaterial("chara/piece/g01", "g01");  // nothing while it loads
  const auto material = Wait(first).GetMaterial();
  ASSERT_TRUE(material);
  EXPECT_EQ(material->MainTexture()->Width(), 4);
  EXPECT_EQ(Wait(second).GetMaterial(), material);
  EXPECT_FALSE(IsLoaded("chara/piece/g01"));  // the picture needs its bundle no more

  // Two loads made two uses, and the unload during loading took none away. So the first unload
  // here leaves the material alive and the second destroys it.
  MaterialManager::UnloadMaterial("chara/piece/g01", "g01");
  EXPECT_EQ(MaterialManager::GetLoadedMaterial("chara/piece/g01_g01"), material);
  EXPECT_FALSE(material->IsDestroyed());
  MaterialManager::UnloadMaterial("chara/piece/g01", "g01");
  EXPECT_FALSE(MaterialManager::Loaded("chara/piece/g01_g01"));
  EXPECT_TRUE(material->IsDestroyed());
}

TEST_F(MaterialTest, IsTakenFromEveryoneByForce) {
  const auto chara = MaterialManager::LoadMaterialAsync("chara/piece/g01", "g01");
  const auto icon = MaterialManager::LoadMaterialAsync("tag/icon/star", "star");
  Wait(chara), Wait(icon);
  // A second use of the same picture, so the unload by prefix below has to override a count of 2.
  Wait(MaterialManager::LoadMaterialAsync("chara/piece/g01", "g01"));

  MaterialManager::UnloadAllMaterials("chara/");
  EXPECT_FALSE(MaterialManager::Loaded("chara/piece/g01_g01"));
  EXPECT_TRUE(MaterialManager::Loaded("tag/icon/star_star"));

  const auto late = MaterialManager::LoadMaterialAsync("tag/icon/star", "star");
  MaterialManager::UnloadMaterial("tag/icon/star_star", true);
  Wait(late);  // it still held the old one, and does not bring it back
  EXPECT_FALSE(MaterialManager::Loaded("tag/icon/star_star"));
}

TEST_F(MaterialTest, TellsEveryoneWhyItFailedUntilItIsTriedAgain) {
  const std::string url = "https://pictures/banner.png";
  for (const char* body : {"", "<html>Busy</html>"}) {
    web.Handle("/banner.png",
               [body](const HttpRequest&) { return FakeHttpAnswer{.status = *body ? 200 : 503, .body = body}; });
    const auto load = MaterialManager::LoadMaterialFromWebAsync(url);
    const auto other = MaterialManager::LoadMaterialFromWebAsync(url);
    const std::string error = Wait(load).error();
    EXPECT_TRUE(error.starts_with("WWW(Web Image) Error\nurl: " + url + "\nerror: ")) << error;
    EXPECT_EQ(Wait(other).error(), error);
    EXPECT_FALSE(load->GetMaterial());
  }
  web.Handle("/banner.png", [](const HttpRequest&) { return FakeHttpAnswer{.body = Png()}; });
  EXPECT_TRUE(Wait(MaterialManager::LoadMaterialFromWebAsync(url)).GetMaterial());
  EXPECT_TRUE(Wait(MaterialManager::LoadMaterialFromWebAsync(url)).GetMaterial());
  // Each failed round sent one request for its two loads, and the first good load sent the third.
  // The last load was served from the material already there.
  EXPECT_EQ(web.Requests().size(), 3u);

  const auto missing = MaterialManager::LoadMaterialAsync("chara/piece/g01", "g99");
  EXPECT_TRUE(Wait(missing).error().starts_with("MaterialTextureRequest Error: "));
}

TEST_F(MaterialTest, ServesTheVectorStage) {
  MaterialManager::Initialize();
  web.Handle("/icon.png", [](const HttpRequest&) { return FakeHttpAnswer{.body = Png()}; });
  const auto holder = std::make_shared<DisplayObjectContainer>();
  SwfUtils::DrawExternalImage("https://pictures/icon.png", holder, 30, 20);
  Frames(5);
  ASSERT_EQ(holder->numChildren(), 1);
  // The picture is 4 pixels wide, so 30 can only come from the size asked for.
  EXPECT_EQ(holder->width(), 30);
  SwfUtils::ClearAll();
  // Clearing the stage must also give back its use of the material, or the picture would stay
  // loaded.
  EXPECT_FALSE(MaterialManager::Loaded("https://pictures/icon.png"));
}

}  // namespace
}  // namespace game
