// How a new player's first battle ends: with the end of the story, and with first rewards. It is registered nowhere,
// and has no result screen.

#include "game/base/loggers.h"
#include "game/battle/board/battle_model.h"
#include "game/screens/battle/end_state.h"
#include "game/screens/battle/guide/battle_guide.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/sounds.h"
#include "game/services/server/request_values.h"
#include "game/stage/hud/first_play_views.h"
#include "game/stage/sequence/stage_state.h"
#include "game/ui/frame/bridge/battle_calls.h"
#include "game/ui/widgets/overlays/tutorial_overlays.h"

namespace game {
namespace {

// In seconds; it spaces the hand, the texts and the rewards alike.
constexpr float PAUSE = 0.5f;

Steps PointAtTheCorner() {
  // Whoever taps within this half second never sees the hand.
  co_yield WaitForSeconds(PAUSE);
  const UIAnchor corner = UIAnchor::RightBottom({-120, 290});
  co_yield HandCursor::Show(corner, CursorType::UpHand, PointerType::Tap);
}

// Anywhere; meanwhile a hand asks for it.
Steps WaitStageTap() {
  const RoutineHandle hand = StartStageRoutine(PointAtTheCorner());
  co_yield UIUtils::WaitGlobalTouch();
  // Stopped before the hand is hidden. After a tap at 0.3 seconds the routine would otherwise
  // still bring the hand up at 0.5.
  StopStageRoutine(hand);
  co_yield HandCursor::Hide();
  AudioManager::PlayAudioEvent(SE::TAP_SELECT());
}

// The text is taken by value, because the routine needs it beyond the call that started it.
Steps Say(FirstRewardView& view, std::string text) {
  co_yield view.ShowPreparationText(text);
  co_yield WaitStageTap();
  co_yield view.HidePreparationText();
  co_yield WaitForSeconds(PAUSE);
}

Steps Present(FirstRewardView& view, FirstRewardView::Kind kind, std::string picture, std::string text) {
  constexpr float UNTIL_SEEN = 0.3f;
  co_yield view.ShowReward(kind, picture, text);
  // Taps are not waited for until the reward has been seen for 0.3 seconds and its sound has
  // started.
  co_yield WaitForSeconds(UNTIL_SEEN);
  AudioManager::PlayAudioEvent(SE::UPGRADE_SUCCESS_BETTER);
  co_yield WaitStageTap();
  co_yield view.RemoveReward();
  view.RemoveParticle();
  co_yield WaitForSeconds(PAUSE);
}

Steps OpeningBattleEnd() {
  // The report is awaited before music and gifts begin.
  const Task<> telling = MainBattleBridge::CallFirstPlayLogAPI(FirstPlayLogId::INTRO_END, true);
  co_yield telling.Operation();
  AdLogger::SendCompleteHowToBattle();
  AudioUtils::PlayBGM("mus054");
  co_yield WaitForSeconds(0.7f);

  FirstRewardView& view = FirstRewardView::Create();
  co_yield Say(view, "さあ、戦いの準備を始めよう\n戦いに役立つアイテムを\nプレゼントするよ");
  co_yield Present(view, FirstRewardView::Kind::Star, "p4_2_item", "1個で体力を回復！\n5個でガチャが1回引けるよ！");
  co_yield Present(view, FirstRewardView::Kind::Gold, "p4_3_item", "ゴールドは仲間を強化したり\n進化させるのに必要");
  co_yield Say(view, "次は一緒に戦う仲間を選ぼう");
}

class FirstPlayEndState final : public BattleEndState {
 public:
  using BattleEndState::BattleEndState;

 private:
  // Settles the result if there is none yet, then runs ending, film and gifts in this order. The
  // battle view is taken down last, after all of them.
  Steps EndingTask() override {
    if (!main_.Battle->HasResult()) Game().UpdateBattleResult(IsLastWave());
    co_yield ShowEnding();
    // The call is made before the film and awaited after it, so the film does not have to wait for
    // the server.
    const Task<> logging = MainBattleBridge::CallFirstPlayLogAPI(FirstPlayLogId::INTRO_BATTLE_END, false);
    // Without a guide there is no film, and the gifts follow directly.
    if (BattleGuide* guide = CurrentGuide()) co_yield guide->ShowStory();
    co_yield logging.Operation();
    co_yield OpeningBattleEnd();
    RemoveBattleView();
  }
};

}  // namespace

std::unique_ptr<BattleState> MakeFirstPlayEndState(BattleMain& main) {
  return std::make_unique<FirstPlayEndState>(main);
}

}  // namespace game
