// The program as far as a stage needs it: frames, a screen in memory, and the packed content from a server of its own.
//
//   StageHarness harness;
//   gallery::SampleBattle battle(SampleMaster(), {.player = "c09,c03"});
//   harness.Build(battle.Game);
//   EXPECT_TRUE(harness.Play(battle.Play([](const BattleCard*) {})));
//   harness.Close();  // before the battle ends its life
#pragma once

#include <chrono>
#include <cstdlib>
#include <thread>

#include "engine/base/files.h"
#include "engine/canvas/animator.h"
#include "engine/device/platform.h"
#include "engine/display/stage.h"
#include "engine/draw/input.h"
#include "engine/draw/window.h"
#include "engine/media/audio_output.h"
#include "engine/run/frame_loop.h"
#include "game/battle/board/stage_memory.h"
#include "game/services/assets/asset_operation.h"
#include "game/stage/sequence/stage_setup.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "tests/support/sample_master.h"
#include "tests/temporary_directory.h"
#include "tools/gallery/artwork.h"
#include "tools/gallery/sample_battle.h"

namespace game {

// For whoever wants more random battles than the tests play.
inline int NumberFromEnvironment(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

class StageHarness {
 public:
  StageHarness() {
    SceneObject::Create("Touches").AddComponent<UniqueEventSystem>();
    sounds_.FollowFrames();
    while (!artwork_.IsReady()) Frame();
    artwork_.Check();
  }
  ~StageHarness() { StageSetup::Close(); }

  float FrameSeconds = 1 / 30.0f;

  // Loads take no time of the game's.
  void Frame() {
    loop_.Frame(FrameSeconds);
    for (int waited = 0; AssetOperationManager::inProgress() && waited < 50'000; ++waited) {
      std::this_thread::sleep_for(std::chrono::microseconds(200));
      loop_.Frame(0);
    }
  }
  void Wait(float seconds) {
    for (; seconds > 0; seconds -= FrameSeconds) Frame();
  }

  // False: they have not ended in that time, and were stopped.
  bool Play(Steps steps, float seconds = 1800) {
    bool hasEnded = false;
    SceneObject& host = SceneObject::Create("Host");
    host.AddComponent<Component>().StartRoutine(
        Routine2::Serial({std::move(steps), Routine2::Func([&] { hasEnded = true; })}));
    for (; !hasEnded && seconds > 0; seconds -= FrameSeconds) Frame();
    host.DestroyNow();
    return hasEnded;
  }

  bool Build(GameMaster& game, GameMode mode = GameMode::QUEST) {
    StageSetup::Open(mode);
    return Play(StageSetup::BuildAll(game, LOOK), 60);
  }
  bool Resume(GameMaster& game, StageMemory memory) {
    StageSetup::Open(GameMode::QUEST);
    return Play(StageSetup::BuildResumed(game, LOOK, std::move(memory)), 60);
  }
  void Close() {
    StageSetup::Close();
    Wait(1);
  }

 private:
  inline static const StageLook LOOK{.StageAssetId = "hvn1", .StageName = "Test", .Boss = nullptr};

  struct DataFolder : TemporaryDirectory {
    DataFolder() { SetDataDirectory(*this / "data"); }
  };

  DataFolder folder_;
  FrameLoop loop_;
  Platform platform_{{.hasNetwork = true, .folder = DataDirectory()}};
  std::unique_ptr<Screen> screen_ = OpenMemoryScreen(1024, 1536);
  Input input_{loop_};
  Subscription lists_ = RunDisplayLists(loop_), animators_ = RunAnimators(loop_);
  AudioOutput sounds_;
  gallery::Artwork artwork_;
};

}  // namespace game
