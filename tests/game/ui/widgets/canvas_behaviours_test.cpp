/*
 * Drives canvas behaviours frame by frame on a screen in memory and reads back what they leave in
 * their components. The tests build their objects in code, set the fields and move the loop on by
 * hand, so nothing here waits for real time. The sound test needs more: its fixture packs the
 * sound folder into a bundle and brings the audio manager up before the test body runs.
 */
#include "game/ui/widgets/canvas/canvas_behaviours.h"

#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/draw/texture.h"
#include "engine/draw/window.h"
#include "engine/media/audio_output.h"
#include "game/services/assets/audio_manager.h"
#include "tests/game/services/assets/bundle_fixture.h"
#include "tools/folders.h"

namespace game {
namespace {

struct BehaviourTest : testing::Test {
  FrameLoop loop;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(1024, 1536);
  Canvas& canvas = AddCanvas(14);

  // Returns the component itself, because the service shortens the text in place and the tests
  // read it back from there.
  CanvasText& AddText(const std::string& text, Vector2 size, bool wraps) {
    auto& shown = AddRect(canvas.Object(), "Text", size).Object().AddComponent<CanvasText>();
    shown.text = text;
    shown.wraps = wraps;
    return shown;
  }
};

TEST_F(BehaviourTest, LongTextsEndInDots) {
  CanvasText& fitting = AddText("称号", {200, 30}, false);
  UITextEllipsisOverflowService::Apply(fitting);
  EXPECT_EQ(fitting.text, "称号");

  CanvasText& line = AddText("闘技場の覇者と呼ばれた者", {200, 30}, false);
  UITextEllipsisOverflowService::Apply(line);
  EXPECT_EQ(line.text, "闘技場の覇者と…");
  // A second pass over a text that already ends in dots must not shorten it further.
  UITextEllipsisOverflowService::Apply(line);
  EXPECT_EQ(line.text, "闘技場の覇者と…");

  // The box is narrower but wraps and is taller, so nine characters stay where the single line
  // kept seven.
  CanvasText& block = AddText("闘技場の覇者と呼ばれた者", {120, 62}, true);
  UITextEllipsisOverflowService::Apply(block);
  EXPECT_EQ(block.text, "闘技場の覇者と呼ば…");

  // With no room for a character and the dots, the text becomes empty instead of showing lone
  // dots.
  CanvasText& narrow = AddText("闘技場", {30, 30}, false);
  UITextEllipsisOverflowService::Apply(narrow);
  EXPECT_EQ(narrow.text, "");
}

TEST_F(BehaviourTest, ChildrenAreShownInTurn) {
  SceneObject& parent = AddRect(canvas.Object(), "Parent").Object();
  for (const char* name : {"First", "Second"}) AddRect(parent, name);
  parent.AddComponent<BlinkChildren>();
  // A reference, so each later check reads the current alpha. The group is there although the test
  // adds none.
  const auto& alpha = parent.GetComponent<CanvasGroup>()->alpha;
  const auto run = [&](float seconds) {
    // Adding a half before the cast rounds to the nearest frame: 1.05 s gives 105 frames even if
    // the product falls just below 105.
    for (int i = 0; i < static_cast<int>(seconds * 100 + 0.5f); ++i) loop.Frame(0.01f);
  };
  const auto isShown = [&](size_t child) { return parent.Children()[child]->ActiveSelf(); };
  EXPECT_TRUE(isShown(0) && !isShown(1));
  EXPECT_EQ(alpha, 0);
  run(1);
  EXPECT_EQ(alpha, 1);
  // The clock is now at 2.05 s, just past the change from the first child to the second.
  run(1.05f);
  EXPECT_TRUE(!isShown(0) && isShown(1));
  run(1);
  EXPECT_EQ(alpha, 1);

  // Switching the parent off and on starts again with the first child.
  parent.SetActive(false);
  parent.SetActive(true);
  EXPECT_TRUE(isShown(0));
  run(1);
  EXPECT_EQ(alpha, 1) << "it goes on after a pause";
}

struct ButtonSoundTest : BundleTest {
  ButtonSoundTest() {
    RegisterAudioAssets();
    RegisterAudioBankAssets();
    SceneObject::Create("Sounds").AddComponent<AudioManager>();
    PackFolders({SourcePath("content/sounds")}, folder / "shipped", {.isShipped = true});
    AssetBundleManager::InitializeForEmbedAssets(folder / "shipped");
    // The result is dropped, so the loop below runs frames until the manager reports that it is
    // ready. The bank is loaded after that.
    Forget(AudioManager::Initialize());
    while (!AudioManager::IsInitialized()) loop.Frame();
    Wait(AudioManager::LoadBankAsync("EMBED_GLOBAL"));
  }
  AudioOutput sounds;
};

TEST_F(ButtonSoundTest, EachUseOfAControlSoundsOnce) {
  SceneObject& object = SceneObject::Create("Toggle");
  auto& toggle = object.AddComponent<Toggle>();
  auto& sound = object.AddComponent<ButtonSE>();
  sound.Setup();
  // Setting up twice must not make one use sound twice, which the single playing event below
  // proves.
  sound.Setup();
  loop.Frame();
  const auto& playing = AudioManager::GetPlayingEventsWithType(AudioType::SE);
  toggle.SetIsOn(true);
  ASSERT_EQ(playing.size(), 1u);
  EXPECT_EQ(playing[0]->Clip()->Name(), "sfx_sys002");
  // The name is changed after Setup and still counts, so it is read when the control is used.
  sound.seClick = "sfx_sys004";
  toggle.SetIsOn(false);
  ASSERT_EQ(playing.size(), 2u);
  EXPECT_EQ(playing[1]->Clip()->Name(), "sfx_sys004");
}

TEST_F(BehaviourTest, AFilmIsSeenOnceItIsTheRightOne) {
  SceneObject& screenObject = AddRect(canvas.Object(), "Movie").Object();
  auto& player = screenObject.AddComponent<VideoPlayer>();
  player.opener = OpenDarkVideo;
  player.OpenMedia("old.mp4", true);
  SceneObject& area = AddRect(screenObject, "Area").Object();
  // The display is not handed the player, which sits on the parent object.
  auto& movie = area.AddComponent<MovieDisplay>();
  movie.display = &AddRect(area, "Display").Object().AddComponent<CanvasRawImage>();
  movie.indicator = &AddRect(area, "Indicator").Object();
  movie.pauseIcon = &AddRect(area, "Pause").Object();
  movie.videoPath = "new.mp4";
  const auto isSeen = [&] { return movie.display->IsEnabled() && !movie.indicator->ActiveSelf(); };
  // The player has a film open, but its path differs from videoPath, so the picture stays hidden.
  for (int i = 0; i < 3; ++i) loop.Frame();
  EXPECT_FALSE(isSeen());

  player.OpenMedia("new.mp4", true);
  for (int i = 0; i < 3; ++i) loop.Frame();
  EXPECT_TRUE(isSeen());
  EXPECT_TRUE(movie.display->texture);
  EXPECT_FALSE(movie.pauseIcon->ActiveSelf());
  player.Pause();
  loop.Frame();
  EXPECT_TRUE(movie.pauseIcon->ActiveSelf());
}

}  // namespace
}  // namespace game
