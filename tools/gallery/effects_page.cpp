// Effects side by side on the board, started anew every two seconds. What --set may say:
//
//   names=INV_Heal,BRD_Poison,Tribe_GOD  (of the battle's particles or its special cells)  columns=3  overlay=1
#include "engine/base/text.h"
#include "engine/draw/scene_template.h"
#include "game/base/view/camera_points.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/sequence/stage_setup.h"
#include "game/ui/widgets/motion/floating.h"
#include "tools/folders.h"
#include "tools/gallery/gallery.h"
#include "tools/gallery/sample_battle.h"

namespace gallery {
namespace {

using namespace game;

// Show looks for a name in both, so a name that both contain appears twice.
const std::vector<std::string> BUNDLES = {"battleparticle/battleparticle", "battlegameboard/specialcells"};
// Seconds between two rounds and also the life of each copy, so that one round is gone when the
// next begins.
constexpr float ROUND = 2;

class EffectShelf : public Component {
 public:
  // The order matters: the stage is opened and built first, as the effects need its cells, and the
  // bundles are held before Show asks for them as loaded. The loop never ends, so master lives in
  // the coroutine as long as the routine does.
  Steps Run() {
    const ContentMaster master(ContentPath("master"));
    battle_ = std::make_unique<SampleBattle>(master, SampleBattle::Setup());
    StageSetup::Open(GameMode::QUEST);
    const Steps build = StageSetup::BuildAll(battle_->Game, StageLook());
    co_yield build;
    const Steps held = AssetBundleManager::HoldAll(BUNDLES);
    co_yield held;
    const std::vector<std::string> names = Split(Setting("names",
                                                         "INV_Burn,INV_Heal,INV_Poison,INV_Protection,"
                                                         "INV_Curse,INV_Thunderbolt,INV_Wave,INV_Ice,INV_SakuraHubuki"),
                                                 ",");
    while (true) {
      for (int i = 0; i < std::ssize(names); ++i) Show(names[i], i);
      co_yield WaitForSeconds(ROUND);
    }
  }

 private:
  static void Show(const std::string& name, int index) {
    // The clamp keeps the pitch at 1 or more and rules out a division by zero.
    const int columns = std::clamp(std::stoi(Setting("columns", "3")), 1, Location::Width),
              pitch = Location::Width / columns;
    // Fills row by row, half a pitch down. With three columns and a pitch of 2, index 4 lands in
    // column 2, row 3.
    GameBoardCellView* cell = GameBoardView::CellAt({index % columns * pitch, index / columns * pitch + pitch / 2});
    for (const std::string& bundle : BUNDLES) {
      const auto effects = AssetBundleManager::GetLoadFinishedAssetBundle(bundle);
      // Names that run past the board's cells, or that this bundle lacks, are passed over
      // silently.
      if (!cell || !effects->Contains(name)) continue;
      const auto effect = effects->LoadAsset<SceneTemplate>(name);
      // Any text switches it on, even "0"; only an empty or absent setting leaves it off.
      const bool isOverlay = !Setting("overlay", "").empty();
      // An overlay copy gets no parent and is handed to the particle camera at the cell's place on
      // the screen; otherwise the copy is a child of the cell.
      SceneObject& copy = effect->Object().Clone(isOverlay ? nullptr : &cell->Object());
      if (isOverlay)
        OverlayParticlesCamera::AddSceneObject(copy, EngineUtils::WorldToScreen(cell->GetTransform().Position()));
      copy.Destroy(ROUND);
    }
  }

  // Counterpart of StageSetup::Open in Run.
  void OnDestroy() override { StageSetup::Close(); }

  std::unique_ptr<SampleBattle> battle_;
};

const Page EFFECTS{"effects", "The effects of skills and special cells", [] {
                     auto& shelf = SceneObject::Create("EffectShelf").AddComponent<EffectShelf>();
                     shelf.StartRoutine(shelf.Run());
                   }};

}  // namespace
}  // namespace gallery
