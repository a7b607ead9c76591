/*
 * Checks the order of events and states of a video player whose opener is OpenDarkVideo, so that
 * no real film is needed. Time passes by frames of the loop, and told gathers one letter for each
 * event.
 */
#include <gtest/gtest.h>

#include "engine/media/video_player.h"
#include "engine/run/frame_loop.h"
#include "engine/run/object.h"

using namespace engine;

TEST(Video, TheStandInReportsEverythingInOrder) {
  FrameLoop loop;
  auto& player = SceneObject::Create("film").AddComponent<VideoPlayer>();
  player.opener = OpenDarkVideo;
  std::string told;
  player.AddListener(
      [&](VideoPlayer&, VideoEvent event, const std::string&) { told += "RFE!"[static_cast<int>(event)]; });
  player.OpenMedia("movie.mp4", false);
  EXPECT_EQ(player.MediaPath(), "movie.mp4");
  EXPECT_FALSE(player.IsOpened());
  EXPECT_EQ(player.Width(), 0);
  loop.Frame();
  EXPECT_EQ(told, "RF");
  EXPECT_TRUE(player.IsOpened());
  EXPECT_GT(player.Width(), player.Height());
  // Opened without playing, so these 5 seconds do not count.
  loop.Frame(5);
  EXPECT_FALSE(player.IsFinished());
  player.Play();
  loop.Frame(0.5f);
  EXPECT_TRUE(player.IsPlaying());
  loop.Frame(0.5f);
  EXPECT_EQ(told, "RFE");
  EXPECT_TRUE(player.IsFinished());
  EXPECT_FALSE(player.IsPlaying());
  player.Play();  // again
  EXPECT_FALSE(player.IsFinished());
  player.loop = true;
  // Three seconds cross the end of the film, which lasts one, without another E.
  for (int i = 0; i < 5; ++i) loop.Frame(0.6f);
  EXPECT_TRUE(player.IsPlaying());
  EXPECT_EQ(told, "RFE");

  // Closing from inside a listener must hold back the events that would follow, so R comes without
  // F.
  player.AddListener([](VideoPlayer& itself, VideoEvent, const std::string&) { itself.CloseMedia(); });
  player.OpenMedia("other.mp4", true);
  loop.Frame();
  EXPECT_EQ(told, "RFER");
  EXPECT_EQ(player.MediaPath(), "");
}
