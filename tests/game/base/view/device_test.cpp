#include <gtest/gtest.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/device/platform.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "game/base/view/device_type.h"
#include "game/base/view/share.h"
#include "tests/temporary_directory.h"

namespace game {
namespace {

using EngineUtils::OSType;

struct DeviceTest : testing::Test {
  LogCapture log;
  FrameLoop loop;
  Platform platform;
  // Refers into platform, which must therefore be declared before it.
  DesktopDevice& device = StandIn<DesktopDevice>(platform.device);
};

TEST_F(DeviceTest, TabletsAreToldByTheirShape) {
  struct Case {
    Device::Kind kind;
    int width, height;
    OSType type;
    bool isTablet;
  };
  // Height over width decides: 2200 / 1600 = 1.375 is a tablet, 1920 / 1200 = 1.6 is not. 1333 /
  // 1000 gets the type of its own, while 2048 / 1536 gets the plain one. An iPhone stays a phone
  // even with a square screen.
  for (auto [kind, width, height, type, isTablet] : {
           Case{Device::Kind::Android, 1536, 2048, OSType::ANDROID_TABLET, true},
           Case{Device::Kind::Android, 1000, 1333, OSType::ANDROID_TABLET_RATIO_4_BY_3, true},
           Case{Device::Kind::Android, 1600, 2200, OSType::ANDROID_TABLET, true},
           Case{Device::Kind::Android, 1200, 1920, OSType::ANDROID, false},
           Case{Device::Kind::IPhone, 1000, 1000, OSType::IOS, false},
           Case{Device::Kind::Computer, 1000, 1400, OSType::EDITOR_TABLET, true},
       }) {
    device.kind = kind;
    auto screen = OpenMemoryScreen(width, height);
    EXPECT_EQ(EngineUtils::GetOSType(), type) << width << " x " << height;
    EXPECT_EQ(EngineUtils::IsTablet(), isTablet);
  }
}

TEST_F(DeviceTest, SharesAPartOfTheScreen) {
  TemporaryDirectory directory;
  SetDataDirectory(directory / "data");
  auto screen = OpenMemoryScreen(40, 30);
  Task<std::optional<std::string>> sharing = Share::ShareCapture({10, 5, 20.9f, 10}, "look", "https://example.com");
  // The bound makes a task that never ends fail the assertion below instead of hanging the test.
  for (int i = 0; i < 3 && !sharing.IsDone(); ++i) {
    loop.Frame();
    screen->Draw();
  }
  ASSERT_TRUE(sharing.IsDone());
  const std::string path = directory / "data/shared/capture.png";
  EXPECT_EQ(device.done,
            (std::vector<std::string>{"share look https://example.com " + path, "copy look\nhttps://example.com"}));
  EXPECT_EQ(sharing.Operation()->value->value(), path);
  auto picture = Texture::Load(path);
  // The width of 20.9 is cut to whole pixels, not rounded up to 21.
  EXPECT_EQ(picture->Width(), 20);
  EXPECT_EQ(picture->Height(), 10);
}

TEST_F(DeviceTest, SharesNoOldPicture) {
  TemporaryDirectory directory;
  SetDataDirectory(directory / "data");
  // A directory in the picture's place makes writing fail.
  MakeDirectory(directory / "data/shared/capture.png");  // so that it cannot be written
  auto screen = OpenMemoryScreen(40, 30);
  Task<std::optional<std::string>> sharing = Share::ShareCapture({0, 0, 10, 10}, "look", "");
  for (int i = 0; i < 3; ++i) loop.Frame();
  EXPECT_TRUE(sharing.IsDone());
  // The task still ends, but neither sharing nor copying is requested, so no earlier file can go
  // out by mistake.
  EXPECT_TRUE(device.done.empty());
}

}  // namespace
}  // namespace game
