// The board alone, with the packed art and the pools, seen by the battle's camera at rest.
#pragma once

#include "engine/bundles/resources.h"
#include "game/battle/board/board.h"
#include "game/battle/setup/game_initiative.h"
#include "game/services/assets/assets_initializer.h"
#include "game/stage/board/board_view.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/camera_work.h"
#include "game/stage/sequence/stage_state.h"
#include "tests/support/vector_screen.h"
#include "tools/folders.h"

namespace game {

// Sets up the board once for each test: art and pools first, then the board built from an empty
// model. Crash reports are cleared at the start and turned into test failures at the end, so an
// error swallowed by a routine still fails the test.
struct BoardTest : VectorScreenTest {
  BoardTest() {
    ClearCrashReports();
    AssetsInitializer::RegisterAssetTypes();
    Resources::SetFolder(ContentPath("shipped/Android"));
    for (const char* bundle :
         {"battleparticle/battleparticle", "swf/battle/battleui_common", "swf/battle/battle_effect_1_15_0"})
      Provide(bundle);
    Load(LinkageSWF::COMMON_NUMBER);
    ProvideIcons();
    CameraWork::CreateRig(nullptr);
    BattleEmbededResourceLoader::Initialize();
    Run(BattleObjectPool::Initialize(1, GameMode::PVP));
    board = &GameBoardFactory::CreateGameBoard(nullptr);
    board->Build(GameBoardModel(JsonNode()));
  }
  ~BoardTest() override {
    BattleObjectPool::Destroy();
    StopStageRoutines();
    StageStates().Clear();
    // Read last, so that reports made while the pools and routines are taken down count as well.
    for (const CrashReport& report : CrashReports()) ADD_FAILURE() << report.message;
  }

  static void Provide(const std::string& bundle) {
    AssetBundleManager::AddLoadedAssetBundle(bundle,
                                             AssetBundle::LoadFromFile(ContentPath("server/Android/" + bundle)));
  }

  void Run(Steps steps) {
    const RoutineHandle routine = StartStageRoutine(std::move(steps));
    // The limit of 300 frames makes a stuck routine fail the test instead of hanging it.
    // ASSERT_TRUE leaves only Run, so the caller goes on after a failure.
    for (int frame = 0; frame < 300 && !routine->IsDone(); ++frame) Frames(1);
    ASSERT_TRUE(routine->IsDone());
  }

  // The location must lie on the board, since the result is dereferenced.
  GameBoardCellView& Cell(int col, int row) const { return *board->GetCellByLocation({col, row}); }

  Handle<GameBoardView> board;

 private:
  // The pieces of these tests have no skill icons.
  void ProvideIcons() {
    // A bundle with an empty asset list lets the icon bundle count as loaded.
    WriteFile(folder.Path() + "/icons", MakeBundle(JsonNode::Object({{"assets", JsonNode::Array()}}), {}));
    AssetBundleManager::AddLoadedAssetBundle("ui/battle/boardcomboicon",
                                             AssetBundle::LoadFromFile(folder.Path() + "/icons"));
  }
};

}  // namespace game
