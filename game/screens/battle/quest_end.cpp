// How a battle against the computer ends: the server's word and the result screen; and the way on, to the next wave,
// another try or a hidden battle.

#include "game/base/view/device_type.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/record/battle_kpi_dto.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/screens/battle/end_state.h"
#include "game/screens/battle/guide/battle_guide.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/application_settings.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/server/request_values.h"
#include "game/stage/hud/notices.h"
#include "game/stage/pools/battle_audio.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/results/clear_view.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/bridge/battle_calls.h"
#include "game/ui/frame/bridge/battle_rewards.h"
#include "game/ui/frame/bridge/battle_services.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/main_scene.h"

namespace game {
namespace {

RewardRegistry& Rewards() {
  return BattleContext::Instance().RewardRegistry;
}

// The answer is taken by value, so the coroutine keeps its own copy while it waits on one dialog
// after another. A tower reward takes precedence: when the answer holds both, the quest reward
// gets no dialog here.
Task<> ShowRewardDialogs(ImmutableBattleResultModel answer) {
  const bool isOfTower = answer.Tower && answer.Tower->HasReward();
  if (isOfTower || answer.QuestReward) {
    Task<> reward = isOfTower ? MainBattleBridge::ShowTowerRewardDialog(*answer.Tower->Reward)
                              : MainBattleBridge::ShowQuestRewardDialog(*answer.QuestReward);
    co_await reward;
  }
  co_await MainBattleBridge::ShowGrandBattleMessageDialog(answer.ResultMessageList);
  co_await MainBattleBridge::ShowStampMessageDialog(answer.ResultStampList);
}

// EndingTask drives the whole end. It reports progress, then WIN goes to the next wave, CLEAR may
// first offer the hidden battle, and whatever is left goes to PvERegisterTask for registration and
// the result screen. Both server calls set isRefused_, and once it is set no further step is
// taken. The way on within the scene is a change of state to START_UP, which EndingTask reads back
// through Next().
class QuestEndState final : public BattleEndState {
 public:
  using BattleEndState::BattleEndState;

 private:
  Steps EndingTask() override {
    Settle();
    // Giving up plays no ending, adds no KPI entry and registers nothing; the progress call is the
    // only thing sent, and it closes the snapshot as well.
    if (Result() == BattleResult::GIVEUP) {
      ApplicationLock::Lock();
      co_yield CallProgress();
      co_return;
    }
    Overlay2DCamera::ActivateSafeArea(true);
    if (IsRecovering()) {
      co_yield BattleAudioBank::LoadBasicBank();
      co_yield BossAnimation();
    } else {
      co_yield ShowEnding();
    }
    // Must come before CallProgress and CallRegist, since both build their statistics from
    // AllBattleKPIs and would else miss this wave.
    BattleContext::Instance().AllBattleKPIs.AddBattleKPI(Wave(), main_.Battle->TryCount, Game().BattleKPI,
                                                         Game().Board());

    ApplicationLock::ShowIndicator();
    co_yield CallProgress();
    if (isRefused_) co_return;
    if (Result() == BattleResult::WIN) co_return StartNextWave();
    // If the player accepts, ExtraBattleTask has already asked for START_UP, so registration is
    // skipped and the battle goes on. If the player declines, the state is unchanged and the clear
    // is registered as usual.
    if (Result() == BattleResult::CLEAR && Environment().ExtraBattle.HasExtraBattle()) co_yield ExtraBattleTask();
    if (Next() != State::START_UP) co_yield PvERegisterTask();
  }

  Steps ShowHints() const override {
    BattleGuide* guide = CurrentGuide();
    return guide ? guide->ShowEndingPanel(Wave(), Result() == BattleResult::LOSE) : Routine2::Empty();
  }

  // --- the server

  // Also after a refusal, which would else be resumed and refused again for a week.
  void CloseSnapshot() const { main_.Snapshot().AbandonRecovery(); }

  // Fills the battle record, sends it, then asks the server to accept the progress. An empty
  // result counts as a refusal. On a refusal or a surrender the snapshot is closed and any rewards
  // in the answer are left alone.
  Steps CallProgress() {
    const std::shared_ptr<BattleRecords>& record = Game().services().Records;
    record->SetTryCount(main_.Battle->TryCount);
    record->SetGameResult(Game());
    MainBattleBridge::SendBattleRecords(record, Game().HasPlayerInitiative,
                                        nullptr);  // the progress hears of an expiry too

    const BattleKPIDTO statistics(Game(), BattleContext::Instance().AllBattleKPIs);
    const auto asking =
        MainBattleBridge::CallBattleProgressAPI(*main_.Battle, Game().ReversalCountModel.Count, statistics);
    co_yield WaitForServer(asking.Operation());
    const auto& wave = ResultOf(asking);
    isRefused_ = !wave;
    if (isRefused_ || Result() == BattleResult::GIVEUP) co_return CloseSnapshot();

    Rewards().SetRewards({.Rewards = wave->Rewards, .CardRewards = wave->Cards, .TotalRewards = wave->Rewards});
    // EndingTask looks at ExtraBattle as soon as this routine ends, so the server's offer has to
    // be stored here.
    Environment().SetExtraBattle(wave->ExtraBattle);
  }

  // Registers the battle's outcome and keeps the answer for QuestEndProcess. The damage sent is
  // the HP the opponent has lost: with a total of 5000 and 1200 left, 3800.
  Steps CallRegist() {
    const BattleDeck& opponent = *Game().OpponentsDeck;
    const BattleKPIDTO statistics(Game(), BattleContext::Instance().AllBattleKPIs);
    const ExtraHP extraHP = Game().PlayersDeck->ExtraHp.value_or(ExtraHP());
    const Endpoints::ResultExtras extras{statistics, extraHP, BattleCampaign::RegisterParameters()};
    const auto asking =
        MainBattleBridge::CallBattleRegistAPI(*main_.Battle, opponent.TotalHP - opponent.CurrentHP, extras);
    co_yield WaitForServer(asking.Operation());
    const auto& answer = ResultOf(asking);
    // Comes before the refusal is checked, so that either answer ends the recovery of this battle.
    CloseSnapshot();
    isRefused_ = !answer;
    if (isRefused_) co_return;

    MainBattleBridge::ConvertAndRegisterRewardModel(*answer);
    answer_ = answer;
  }

  // --- the result screen

  // A loss that may be tried again is registered only when the player has declined.
  Steps PvERegisterTask() {
    const bool isLost = Result() == BattleResult::LOSE, isRetryEnable = Environment().IsRetryEnable;
    const bool offersRetry = isLost && isRetryEnable;
    // When a retry is offered this call is put off, and isRefused_ is still false from the
    // progress call, so the screen is shown.
    if (!offersRetry) co_yield CallRegist();
    if (isRefused_) co_return;

    co_yield BattleWarmup::InitializeCanvasBundles_PvEBattleEnd(isLost, isRetryEnable, InitializeResultPanel);
    co_yield BattleWarmup::InitializeSwfBundles_BattleEnd(isLost, isRetryEnable);
    // The reward cards come from the registration just made; a loss has none to preload.
    if (!isLost) co_yield PreloadRewardCharas();
    const std::shared_ptr<BattleClearView> view = CreateClearView(Result(), isRetryEnable);
    co_yield ShowClearView(view);
    if (ApplicationSettings::IsGameModeHowToBattle() && !isLost && CurrentGuide())
      co_yield CurrentGuide()->ExplainReward(view->FstTimeRewardLabelGlobalLoc());
    RemoveBattleView();

    co_yield ShowCampaignAlerts(true);
    // Each round waits for one tap. Without a retry on offer the first tap ends the loop. With
    // one, declining ends it, a successful payment leaves for START_UP, and a failed or cancelled
    // payment returns to the same view for another tap. The how-to mode never enters the loop.
    while (!ApplicationSettings::IsGameModeHowToBattle()) {
      co_yield WaitTapClearView(Pressed::GiveUp);
      if (!offersRetry || !IsRetry()) break;
      CameraHelper::SetFallbackModalLayer(Overlay2DCamera::Stage().get());
      const Task<bool> paying = MainBattleBridge::UseContinueGameItem([this] { CountRetry(); });
      co_yield paying.Operation();
      if (ResultOf(paying)) co_return ChangeState(State::START_UP);
    }
    // The player has declined the retry, so the loss is final and the registration put off above
    // is made now. It may be refused too, hence the check that follows.
    if (offersRetry) {
      ApplicationLock::Lock();
      co_yield CallRegist();
      ApplicationLock::Unlock();
    }
    // The friend request is held back only after a declined retry; a loss that offered none still
    // gets it.
    if (!isRefused_) co_yield QuestEndProcess(!offersRetry);
  }

  // Each asset is loaded once even if several cards share it: ids A, B, A give A, B. The large
  // picture depends on the device, the piece picture does not.
  static Steps PreloadRewardCharas() {
    std::vector<std::string> assetIds;
    for (const auto& card : Rewards().RewardCards) {
      if (std::ranges::count(assetIds, card->AssetId) == 0) assetIds.push_back(card->AssetId);
    }
    const std::string size = EngineUtils::IsTablet() ? "Main" : "512";
    co_yield AssetBundleUtils::PreloadCharas(size, true, assetIds);
    co_yield AssetBundleUtils::PreloadCharas("Piece", true, assetIds);
  }

  Steps QuestEndProcess(bool offersFriend) const {
    const Task<> reading = ShowRewardDialogs(*answer_);
    co_yield reading.Operation();
    ResultOf(reading);

    const std::optional<ExtraPlayer>& helper = Environment().ExtraPlayer;
    // Only a helper who is not yet a friend can be asked, and never in the how-to mode.
    if (!offersFriend || !helper || helper->IsFriend || ApplicationSettings::IsGameModeHowToBattle()) co_return;
    const Task<bool> asking = MainBattleBridge::ApplyFriend(main_.Battle->BattleNO, false);
    co_yield asking.Operation();
  }

  // --- going on in the same scene

  void StartNextWave() {
    // Recorded before NextBattle changes the battle; CountRetry does the reverse and records after
    // its changes. The recovery state tells the two kinds of snapshot apart.
    main_.RecordSnapshoot(State::START_QUEST, RecoveryState::NEXT_BATTLE_RECOVERING, false);
    main_.Battle->NextBattle();
    ChangeState(State::START_UP);
  }

  // Runs as the callback of the payment. The HP is reset first because OpponentHP is copied from
  // the deck afterwards, and the snapshot comes last so that it is taken with the new try and HP
  // in place.
  void CountRetry() const {
    Game().OpponentsDeck->ResetExpandedHP();
    main_.Battle->Retry();
    main_.OpponentHP = Game().OpponentsDeck->CurrentHP;
    main_.RecordSnapshoot(State::START_QUEST, RecoveryState::RETRY_RECOVERING, false);
  }

  Steps ExtraBattleTask() {
    // A copy, so the offer stays the same across the waits below.
    const ExtraBattleNotification offer = Environment().ExtraBattle;
    if (!BattleObjectPool::IsInitialized()) co_yield BattleObjectPoolFactory::BuildBattleObjectPool(Game());
    // EndingTask put up the indicator for the server call; it is taken away so that the player can
    // answer the alert.
    ApplicationLock::Unlock();
    const WaveDisplay banner(WaveDisplayType::EXTRA_BATTLE,
                             [sound = offer.SE] { AudioManager::PlayAudioEvent(sound); });
    co_yield banner.PlayAndRemove();

    const Task<int> asking = AlertsFactory::CreateImageLinkAlert("隠しバトル出現！", offer.HTMLText,
                                                                 {offer.BannerURL, AlertImageSize::NORMAL},
                                                                 {"dummyText", "挑戦"}, "やめる", nullptr)
                                 .WaitUntilSelected();
    co_yield asking.Operation();
    // The hidden battle's deck follows those of the ordinary waves, so with 3 waves at least 4
    // enemy decks are needed.
    const bool hasDeck = Environment().Waves < std::ssize(BattleContext::Instance().DeckRegistry.EnemysDecks);
    if (!hasDeck || ResultOf(asking) != AlertIndex::POSITIVE) co_return;
    // Precedes StartNextWave, which records the snapshot, so that the environment has already been
    // switched by then.
    Environment().StartExtraBattle();
    StartNextWave();
  }

  bool isRefused_ = false;  // by the server, for good; the player has read why
  // Empty until CallRegist has been accepted. QuestEndProcess dereferences it unchecked, so it may
  // run only after that.
  std::optional<ImmutableBattleResultModel> answer_;
};

}  // namespace

std::unique_ptr<BattleState> MakeQuestEndState(BattleMain& main) {
  return std::make_unique<QuestEndState>(main);
}

}  // namespace game
