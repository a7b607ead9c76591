// The screens at the end of a battle. Where one waits for a tap, it gets one every few seconds.
#include "game/battle/setup/reward_registry.h"
#include "game/definitions/battles/game_mode.h"
#include "game/stage/results/clear_view.h"
#include "game/stage/results/result_panels.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/stage_setup.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

RewardRegistry SampleRewards() {
  RewardRegistry registry;
  registry.RankUpInfo = {80, 420, 3, 5, 12, 14, 40, 44, 20, 20, 50, 55, {60, 150, 300, 520}, 99};
  const auto card = [](const char* id, Rarity rarity, bool isNew) {
    return Reward{RewardType::CARD, id, rarity, RarityType::A, isNew, id};
  };
  registry.Rewards = {{.Type = RewardType::GOLD, .AssetId = "1250", .Name = ""},
                      card("c10", Rarity::RATE_9, true),
                      card("c21", Rarity::RATE_6, false),
                      card("c34", Rarity::RATE_4, false),
                      card("c45", Rarity::RATE_2, false)};
  return registry;
}

class Ending : public Component {
 public:
  Steps Run() {
    const BattleResult result = EnumNamed<BattleResult>(Setting("result", "CLEAR")).value();
    const BattleClearView::Situation situation{.result = result,
                                               .isRetryEnable = Setting("retry", "1") == "1",
                                               .hasChanceFstTmReward = true,
                                               .headerLabel = "天空の回廊 -はじまりの草原-",
                                               .category = BattleCategory::TOWER};
    StageSetup::Open(GameMode::QUEST);
    co_yield StageSetup::LoadScene();
    co_yield BattleWarmup::InitializeCanvasBundles_PvEBattleEnd(result == BattleResult::LOSE, situation.isRetryEnable,
                                                                InitializeResultPanel);
    const auto screen = BattleClearView::Create(situation, SampleRewards(), ResultActions());
    StartRoutine(Tap());
    co_yield screen->Show();
  }

 private:
  static Steps Tap() {
    for (int taps = 0; taps < 2; ++taps) {
      co_yield Routine2::Wait(3.5f);
      TouchDetector::Tap();
    }
  }
  void OnDestroy() override { StageSetup::Close(); }
};

const Page RESULT{"result", "The end of a quest (--set result=CLEAR|LOSE|GIVEUP, retry=0)", [] {
                    auto& ending = SceneObject::Create("Ending").AddComponent<Ending>();
                    ending.StartRoutine(ending.Run());
                  }};

}  // namespace
}  // namespace gallery
