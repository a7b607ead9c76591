// Sample battles on the real stage, one after another. What --set may say:
//
//   seed=1  player=DECK  opponent=DECK  (or card ids: player=c10,c11)  stage=hvn1  cards=FOLDER  log=1
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/run/time.h"
#include "game/battle/setup/battle_deck.h"
#include "game/stage/sequence/stage_setup.h"
#include "tools/folders.h"
#include "tools/gallery/gallery.h"
#include "tools/gallery/sample_battle.h"

namespace gallery {
namespace {

using namespace game;

class Exhibition : public Component {
 public:
  Steps Run() {
    // Lives in the routine's frame, so it outlasts every battle that is made from it.
    const ContentMaster master(Setting("cards", ContentPath("master")));
    const StageLook look{.StageAssetId = Setting("stage", "hvn1"), .StageName = "Exhibition", .Boss = nullptr};
    // A seed that does not start with a number makes stoi throw before a stage is opened.
    SampleBattle::Setup setup{std::stoi(Setting("seed", "1")), Setting("player", "player"),
                              Setting("opponent", "enemy")};
    const auto tell = [this](const BattleCard* card) { Tell(card); };
    // Runs without end, one seed further each time: seed=5 is followed by 6. The stage is closed
    // before the next battle replaces the old one.
    for (;; ++setup.seed) {
      battle_ = std::make_unique<SampleBattle>(master, setup);
      StageSetup::Open(GameMode::QUEST);
      co_yield StageSetup::BuildAll(battle_->Game, look);
      co_yield battle_->Play(tell);
      co_yield Routine2::Wait(3);
      StageSetup::Close();
    }
  }

 private:
  void OnUpdate() override {
    // Frames in which game time stands still do not count. The number runs on from one battle to
    // the next.
    if (GameTime().DeltaTime() > 0) ++frames_;
  }
  // Leaving in mid-battle means that Run does not reach its own Close.
  void OnDestroy() override { StageSetup::Close(); }

  void Tell(const BattleCard* card) const {
    if (!card || Setting("log", "").empty()) return;
    LogInfo("frame " + NumberText(frames_) + ": " + card->Id + " (" + card->Skill_Primary->Id + ") has been shown");
  }

  std::unique_ptr<SampleBattle> battle_;
  int frames_ = 0;
};

const Page BATTLE{"battle", "Two sample decks play each other", [] {
                    auto& exhibition = SceneObject::Create("Exhibition").AddComponent<Exhibition>();
                    exhibition.StartRoutine(exhibition.Run());
                  }};

}  // namespace
}  // namespace gallery
