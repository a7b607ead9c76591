// How a battle ends: the question whether to give up; the banner, the server's word and the result screen; and the way
// on, to the next wave, another try, a hidden battle or the main scene.

#include "game/base/loggers.h"
#include "game/base/native_indicator.h"
#include "game/base/view/device_type.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/record/battle_kpi_dto.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/screens/battle/lent_views.h"
#include "game/screens/battle/states.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/application_settings.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/sdk/sign_in_services.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/piece_atlas.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/pools/battle_audio.h"
#include "game/stage/pools/battle_cameras.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/results/clear_view.h"
#include "game/stage/results/end_effect.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_setup.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/sequence/world_scene.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/bridge/battle_calls.h"
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/frame/bridge/battle_rewards.h"
#include "game/ui/frame/bridge/battle_services.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/notices.h"

namespace game {
namespace {

using Pressed = BackButtonEventType;

RewardRegistry& Rewards() {
  return BattleContext::Instance().RewardRegistry;
}

// The states that show the clear view.
class ClearViewState : public BattleState {
 public:
  using BattleState::BattleState;

 protected:
  // It covers the battle, while the HUDs slide away.
  Steps ShowClearView(BattleResult result, bool isRetryEnable) const {
    const BattleEnvironment& stage = Environment();
    SwfUtils::StartInteraction();
    // This is no coroutine, so the view is created and the lock released as soon as the method is
    // called. Only the sounds and movements wait in the returned steps.
    main_.ClearView = BattleClearView::Create({result, isRetryEnable, stage.IsEvent(), stage.HaveChanceFirstPlayReward,
                                               stage.AreaName + " -" + stage.StageName + "-", stage.Category,
                                               stage.AfterPictureURL, stage.AfterSeURL, stage.AfterMovieURL},
                                              Rewards(), ResultScreenActions());
    ApplicationLock::Unlock();
    // The ending sound and the view's entrance follow one another, and the HUDs slide out
    // alongside both.
    return Routine2::Parallel({Routine2::Serial({PlayEndingSound(), main_.ClearView->Show()}),
                               UIPresentation::SlideOut(PlayerType::PLAYER_AND_OPPONENT, false)});
  }

  // Until a button that leads on is pressed; the back key counts as `backKeyIs`.
  Steps WaitTapClearView(Pressed backKeyIs) {
    // Shared by the button handler, the back key handler and this routine, so it stays valid for
    // whichever of them lives longest.
    const auto pressed = std::make_shared<Pressed>();
    main_.ClearView->OnButton([pressed](Pressed button) { *pressed = button; });
    const Subscription backKey = HardKeyInputService::RegisterBackEvent([pressed, backKeyIs] { *pressed = backKeyIs; });
    do {
      co_yield NEXT_FRAME;
      // The press is taken and cleared in one go, so a search that was opened in this frame is not
      // opened again in the next. Of two presses within one frame the later one counts.
      pressed_ = std::exchange(*pressed, Pressed::Unknown);
      const AdviceSupport::Battle lost{main_.Battle->BattleNO, Wave(), main_.Battle->TryCount, false};
      if (pressed_ == Pressed::Search) AdviceSupport::OpenWordSearch(lost);
      if (pressed_ == Pressed::Video) AdviceSupport::OpenVideoSearch(lost);
    } while (pressed_ == Pressed::Unknown || pressed_ == Pressed::Search || pressed_ == Pressed::Video);
    // Later presses must not reach this wait any more. `pressed_` keeps the button that ended it,
    // for IsRetry.
    main_.ClearView->OnButton(nullptr);
  }

  // Has a meaning only after WaitTapClearView. Whether the back key counts as a retry depends on
  // what was passed there: Continue when giving up is in question, GiveUp on the result screen.
  bool IsRetry() const { return pressed_ == Pressed::Retry || pressed_ == Pressed::Continue; }

 private:
  Pressed pressed_ = Pressed::Unknown;
};

// Asks whether to give up while the battle is kept intact beneath the clear view. It leaves either
// for PLAYERS_TURN, with HUDs and music restored, or for END, where BattleEndState takes its short
// path for GIVEUP.
class GiveupState final : public ClearViewState {
 public:
  using ClearViewState::ClearViewState;

  Steps Start() override {
    using enum BattleWarmup::ResultCanvasView;
    GamePiece::SetIsInteraction(false);
    CharaDetailPresentation::Hide();
    co_yield BattleWarmup::InitializeSwfBundles_BattleGiveup();
    co_yield InitializeResultPanel(CanvasBackgroundDisplay);
    co_yield InitializeResultPanel(RewardView);
    co_yield InitializeResultPanel(BackButtonView);
    // Hidden while the question is open, and shown again before the answer is looked at, so that
    // both ways out find it active.
    CurrentScene().UIOverlayCanvas->SetActive(false);
    co_yield ShowClearView(BattleResult::GIVEUP, true);
    // The back key counts as Continue: it returns to the battle and does not give it up.
    co_yield WaitTapClearView(Pressed::Continue);
    CurrentScene().UIOverlayCanvas->SetActive(true);
    if (IsRetry()) co_return BackToPlayersTurn();

    // The HP of both sides and the turn are noted before the change of state, because the end
    // state reports the battle from `main_.Battle`.
    main_.Battle->SetGiveUp(Game().PlayersDeck->CurrentHP, Game().OpponentsDeck->CurrentHP, Game().TurnCount);
    ChangeState(State::END);  // the view stays until the scene is left
  }

 private:
  // Undoes ShowClearView: the view goes, the HUDs return and the music starts anew. The slide is
  // started but not awaited, so the turn begins while the HUDs still move.
  void BackToPlayersTurn() {
    main_.RemoveClearView();
    StartStageRoutine(UIPresentation::SlideIn(PlayerType::PLAYER_AND_OPPONENT));
    PlayBattleBGM();
    ChangeState(State::PLAYERS_TURN);
  }
};

// The device says that it is busy when the answer is still out after a second.
Steps WaitForServer(Steps request) {
  // The destructor takes the indicator away however the wait ends, also when the routine is
  // dropped halfway or the request throws. It runs even if the indicator never appeared.
  struct Indicator {
    ~Indicator() { NativeIndicatorUtils::Disappear(); }
  } indicator;
  // Stepped by hand beside the request. An answer after 0.4 seconds ends the loop before Appear is
  // reached; one after 3 seconds shows the indicator for about the last two.
  const Routine2Ptr patience = Routine2::Then(1, Routine2::Func(NativeIndicatorUtils::Appear));
  // A request that is already done ends the loop at the first test and costs no frame.
  while (request->MoveNext()) {
    patience->MoveNext();
    co_yield NEXT_FRAME;
  }
}

// Closes a wave: settles the result, shows the ending, reports to the server, then goes on or
// leaves. The steps tell each other how things stand by two marks: `isRefused_` stops whatever
// would follow a refusal, and a change to START_UP means that the scene is kept for another wave
// or try.
class BattleEndState final : public ClearViewState {
 public:
  using ClearViewState::ClearViewState;

  Steps Start() override {
    ImmediateEndTask();
    // An invalid battle gets no result, no statistics and no report to the server; after the
    // message it goes straight to Leave.
    if (BattleErrorRegistory::IsInvalidBattle()) {
      co_yield TellError();
    } else {
      Settle();
      co_yield QuestEndTask();
    }
    // START_UP has been set by StartNextWave or by a retry that was paid for. In all other cases
    // the scene is left.
    if (Next() == State::START_UP) {
      ApplicationLock::ShowIndicator();
      WaveCompleteTask();
    } else {
      co_yield Leave();
    }
  }

 private:
  BattleResult Result() const { return main_.Battle->Result; }

  // --- the entry

  static void ImmediateEndTask() {
    StageSetup::EndBattle();
    CharaDetailPresentation::IsPrevent() = true;
    for (const bool isPlayers : {true, false}) {
      IBattleUI* hud = UIView::GetUI(isPlayers);
      // A side without a HUD is passed over, and the other is still cleared.
      if (!hud) continue;
      hud->ClearEffect();
      hud->ClearFx();
      hud->IconStatus().Clear();
    }
  }

  Steps TellError() const {
    // Dropped before the message is shown, so that quitting while it is being read does not leave
    // a broken battle to be resumed.
    main_.Snapshot().AbandonRecovery();
    ApplicationLock::Unlock();
    if (BattleErrorRegistory::IsAIServerError()) co_return;  // the player has chosen it
    const Task<> reading = Tell(std::nullopt, BattleErrorRegistory::ErrorMessage());
    co_yield reading.Operation();
  }

  // A battle that is resumed here has been through this, unless it was interrupted while its last move was shown.
  void Settle() const {
    // A recovery that starts at END comes from the snapshot recorded at the foot of this method,
    // after statistics and result had been set.
    if (IsRecovering() && main_.Snapshot().IsRecoveryStartAt(State::END)) return;
    GameMaster& game = Game();
    game.BattleKPI.SetDataWithBattleRecord(*game.services().Records, game.HasPlayerInitiative);
    game.BattleKPI.CountAquiredCorners(game.Board());
    // A result that is already there is kept, such as that of a player who gave up.
    if (!main_.Battle->HasResult()) game.UpdateBattleResult(IsLastWave());
    // Comes last, so that the snapshot holds the result and the statistics.
    main_.RecordSnapshoot(State::END, RecoveryState::NORMAL_RECOVERING, true);
  }

  Steps QuestEndTask() {
    // Giving up skips the ending, the statistics of the wave and the result screen. The clear view
    // of GiveupState is still up, and only the progress is reported.
    if (Result() == BattleResult::GIVEUP) {
      ApplicationLock::Lock();
      co_yield CallProgress();
      co_return;
    }
    Overlay2DCamera::ActivateSafeArea(true);
    // A resumed battle does not repeat its ending, but loads the basic sound bank instead.
    if (IsRecovering())
      co_yield BattleAudioBank::LoadBasicBank();
    else
      co_yield ShowEnding();
    // Has to precede CallProgress and CallRegist, since both build their statistics from
    // AllBattleKPIs.
    BattleContext::Instance().AllBattleKPIs.AddBattleKPI(Wave(), main_.Battle->TryCount, Game().BattleKPI,
                                                         Game().Board());

    ApplicationLock::ShowIndicator();
    co_yield CallProgress();
    if (isRefused_) co_return;
    // WIN leads to the next wave and registers nothing yet. CLEAR may first offer the hidden
    // battle; if that is accepted, Next() is START_UP and the registration waits until it is over.
    // A loss goes directly to PvERegisterTask.
    if (Result() == BattleResult::WIN) co_return StartNextWave();
    if (Result() == BattleResult::CLEAR && Environment().ExtraBattle.HasExtraBattle()) co_yield ExtraBattleTask();
    if (Next() != State::START_UP) co_yield PvERegisterTask();
  }

  // --- on the board

  Steps ShowEnding() const {
    // Runs on its own while the voice and the banner play; nothing here waits for the bars.
    ExtraHPAnimation();
    PlayBossVoice();
    co_yield AddResultView();
    const SerifList& lines = ClosingLines();
    // With closing lines the banner stands half a second longer before the boss speaks; without
    // them it goes at once.
    if (!lines.empty()) co_yield Routine2::Wait(0.5f);
    BattleResultView::Destroy();
    co_yield BossSerif(lines);
  }

  // Who has lost all his pieces loses all his HP.
  void ExtraHPAnimation() const {
    for (const bool isPlayers : {true, false}) {
      // Only a side with no piece left has its bar run down. This moves the display and leaves the
      // deck's HP alone.
      if (Game().Board().CountPieces(isPlayers ? Game().PlayersRegion() : Game().OpponentsRegion()) > 0) continue;
      StartStageRoutine(UIView::GetUI(isPlayers)->Hpbar().TransitionToZero());
    }
  }

  void PlayBossVoice() const {
    // After WIN the next wave follows, so the boss keeps silent. CLEAR means that he has lost, and
    // anything else that he has won.
    if (Result() == BattleResult::WIN) return;
    AudioUtils::PlayBattleVoice(GetBossCard()->CharacterVoice,
                                Result() == BattleResult::CLEAR ? "lostAsEnemy" : "wonAsEnemy");
  }

  Steps AddResultView() const {
    IBattleUI *player = UIView::GetUI(true), *opponent = UIView::GetUI(false);
    // The winner's region and HUD are passed first, the loser's HUD last, so the sides change
    // places on a loss. Any result other than a win or clear gets the LOSE banner; giving up does
    // not come this far.
    if (main_.Battle->IsWinOrClear()) {
      AudioManager::PlayAudioEvent("jingle001");
      return BattleResultView::Create(Result(), Game().PlayersRegion(), player, opponent).Show;
    }
    StartStageRoutine(AudioUtils::StopBGM());
    AudioManager::PlayAudioEvent("sfx_me002");
    player->HideAuraDisplayAll();
    return BattleResultView::Create(BattleResult::LOSE, Game().OpponentsRegion(), opponent, player).Show;
  }

  const SerifList& ClosingLines() const {
    const game::BossSerif& lines = Environment().BossSerif;
    // The how-to-battle lines take precedence over those of an extra battle, and these over the
    // regular ones.
    if (ApplicationSettings::IsGameModeHowToBattle()) return lines.GetHowToBattleSerifAfter(Result());
    return Environment().IsProgressExtraBattle ? lines.GetSerifExtraAfter(Result()) : lines.GetSerifAfter(Result());
  }

  // --- the server

  // Also after a refusal, which would else be resumed and refused again for a week.
  void CloseSnapshot() const { main_.Snapshot().AbandonRecovery(); }

  Steps CallProgress() {
    const std::shared_ptr<BattleRecords>& record = Game().services().Records;
    // Try count and result are written into the record before it is sent. The sending is not
    // awaited; the progress call below is.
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
    // A battle that was given up is finished here, even when the server agreed. Otherwise the
    // snapshot stays, because the next wave or the registration is still to come. The empty answer
    // of a refusal is never read past this line.
    if (isRefused_ || Result() == BattleResult::GIVEUP) co_return CloseSnapshot();

    // These are the rewards the clear view is given later. The same list serves as the wave's
    // rewards and as the total.
    Rewards().SetRewards({.Rewards = wave->Rewards, .CardRewards = wave->Cards, .TotalRewards = wave->Rewards});
    // QuestEndTask reads this right after the call to decide on the hidden battle.
    Environment().SetExtraBattle(wave->ExtraBattle);
  }

  Steps CallRegist() {
    const BattleDeck& opponent = *Game().OpponentsDeck;
    const BattleKPIDTO statistics(Game(), BattleContext::Instance().AllBattleKPIs);
    const ExtraHP extraHP = Game().PlayersDeck->ExtraHp.value_or(ExtraHP());
    const Endpoints::ResultExtras extras{statistics, extraHP};
    // The server is told the damage done, not the HP left: 50000 in total with 12000 left gives
    // 38000.
    const auto asking =
        MainBattleBridge::CallBattleRegistAPI(*main_.Battle, opponent.TotalHP - opponent.CurrentHP, extras);
    co_yield WaitForServer(asking.Operation());
    const auto& answer = ResultOf(asking);
    // Closed only after the wait, so that an interruption during the request can still be resumed,
    // and before the refusal is looked at, so that it is closed in both cases.
    CloseSnapshot();
    isRefused_ = !answer;
    if (isRefused_) co_return;

    MainBattleBridge::ConvertAndRegisterRewardModel(*answer);
    messages_ = answer->ResultMessageList;
    if (answer->Rank.After > answer->Rank.Before) NoteRank(answer->Rank.Before, answer->Rank.After);
  }

  static void NoteRank(int before, int after) {
    GooglePlayService::UnlockRankAchievement(after);
    // Reports the step over the threshold: 71 to 72 counts, and so does 70 to 74, but 72 to 73
    // does not.
    if (before <= 71 && after > 71) AttributionLogger::TrackEvent(AttributionLogger::Setting().Rank72);
  }

  // --- the result screen

  // A loss that may be tried again is registered only when the player has declined.
  Steps PvERegisterTask() {
    const bool isLost = Result() == BattleResult::LOSE, isRetryEnable = Environment().IsRetryEnable;
    const bool offersRetry = isLost && isRetryEnable;
    // Without an offer of another try the battle is registered first, so the screen opens on a
    // settled result. With one, registering has to wait, since a paid retry continues the same
    // battle.
    if (!offersRetry) co_yield CallRegist();
    if (isRefused_) co_return;

    co_yield BattleWarmup::InitializeCanvasBundles_PvEBattleEnd(isLost, isRetryEnable, InitializeResultPanel);
    co_yield BattleWarmup::InitializeSwfBundles_BattleEnd(isLost, isRetryEnable);
    if (!isLost) co_yield PreloadRewardCharas();
    co_yield ShowClearView(Result(), isRetryEnable);
    // The clear view covers the battle by now. Pools and world are gone after this, so a retry
    // must go through START_UP and cannot simply return to a turn.
    RemoveBattleView();

    // In the how-to-battle mode no button is waited for.
    while (!ApplicationSettings::IsGameModeHowToBattle()) {
      co_yield WaitTapClearView(Pressed::GiveUp);
      // Without an offer any button that leads on ends the wait. With one, a retry that is not
      // paid for goes round again and the player may choose anew.
      if (!offersRetry || !IsRetry()) break;
      const Task<bool> paying = MainBattleBridge::UseContinueGameItem([this] { CountRetry(); });
      co_yield paying.Operation();
      if (ResultOf(paying)) co_return ChangeState(State::START_UP);
    }
    if (offersRetry) {
      // ShowClearView released the lock, and the buttons are still on the screen while the server
      // is asked.
      ApplicationLock::Lock();
      co_yield CallRegist();
      ApplicationLock::Unlock();
    }
    if (!isRefused_) co_yield QuestEndProcess(!offersRetry);
  }

  static Steps PreloadRewardCharas() {
    std::vector<std::string> assetIds;
    for (const auto& card : Rewards().RewardCards) {
      // Each character is loaded once, in the order of first appearance: cards A, B, A give A, B.
      // Both preloads below use this list.
      if (std::ranges::count(assetIds, card->AssetId) == 0) assetIds.push_back(card->AssetId);
    }
    co_yield AssetBundleUtils::PreloadCharas("512", true, assetIds);
    co_yield AssetBundleUtils::PreloadCharas("Piece", true, assetIds);
  }

  Steps QuestEndProcess(bool offersFriend) const {
    const Task<> reading = MainBattleBridge::ShowGrandBattleMessageDialog(messages_);
    co_yield reading.Operation();

    const std::optional<ExtraPlayer>& helper = Environment().ExtraPlayer;
    // A friend request is offered only for a helper who is not a friend yet, and not when a retry
    // had been on offer.
    if (!offersFriend || !helper || helper->IsFriend || ApplicationSettings::IsGameModeHowToBattle()) co_return;
    const Task<bool> asking = MainBattleBridge::ApplyFriend(false, main_.Battle->BattleNO, false);
    co_yield asking.Operation();
  }

  // --- going on in the same scene

  void StartNextWave() {
    // Recorded before NextBattle moves on, so the snapshot is taken while the battle still stands
    // at the finished wave. CountRetry does it the other way round.
    main_.RecordSnapshoot(State::START_QUEST, RecoveryState::NEXT_BATTLE_RECOVERING, false);
    main_.Battle->NextBattle();
    ChangeState(State::START_UP);
  }

  // Handed to UseContinueGameItem as a callback. The expanded HP is reset before CurrentHP is
  // read, and the new try is counted before the snapshot, which so belongs to the coming try.
  void CountRetry() const {
    Game().OpponentsDeck->ResetExpandedHP();
    main_.Battle->Retry();
    main_.OpponentHP = Game().OpponentsDeck->CurrentHP;
    main_.RecordSnapshoot(State::START_QUEST, RecoveryState::RETRY_RECOVERING, false);
  }

  Steps ExtraBattleTask() {
    // A copy, which stays the same through the waits below.
    const ExtraBattleNotification offer = Environment().ExtraBattle;
    if (!BattleObjectPool::IsInitialized()) co_yield BattleObjectPoolFactory::BuildBattleObjectPool(Game());
    // QuestEndTask has left the indicator up, and the alert needs an answer.
    ApplicationLock::Unlock();
    const WaveDisplay banner(WaveDisplayType::EXTRA_BATTLE,
                             [sound = offer.SE] { AudioManager::PlayAudioEvent(sound); });
    co_yield banner.PlayAndRemove();

    const Task<int> asking = AlertsFactory::CreateImageLinkAlert("隠しバトル出現！", offer.HTMLText,
                                                                 {offer.BannerURL, AlertImageSize::NORMAL},
                                                                 {"dummyText", "挑戦"}, "やめる", nullptr)
                                 .WaitUntilSelected();
    co_yield asking.Operation();
    // The extra battle needs a deck beyond those of the regular waves: 3 waves with 4 decks have
    // one, while with 3 decks a yes counts as a no. The caller then goes on to the registration.
    const bool hasDeck = Environment().Waves < std::ssize(BattleContext::Instance().DeckRegistry.EnemysDecks);
    if (!hasDeck || ResultOf(asking) != AlertIndex::POSITIVE) co_return;
    // Must come before StartNextWave, which records the snapshot.
    Environment().StartExtraBattle();
    StartNextWave();
  }

  // --- taking down

  void WaveCompleteTask() const {
    main_.Snapshot().Mode = SnapShootMode::RECORD;
    // Also reached after WIN, when no clear view has been made.
    main_.RemoveClearView();
    BattleContext::Instance().AdvancedGameAI.Reset();
    BattleAudioBank::UnLoadVoice();
  }

  static void RemoveBattleView() {
    StageSetup::ResetUI();
    PieceAtlas::SetVisibleAll(false);
    BattleWarmup::ClearPool();
    BattleObjectPool::Destroy();
    WorldScene::DestroyWorld();
    BattleUICamera::SetEnable(false);
  }

  Steps Leave() const {
    Overlay2DCamera::ActivateSafeArea(false);
    MainBattleBridge::SetMainLink(BattleErrorRegistory::BackDestination());
    ApplicationLock::Lock();
    co_yield NEXT_FRAME;
    // Only the category QUEST reports a result to the main scene, and only CLEAR counts as
    // success.
    if (Environment().Category == BattleCategory::QUEST)
      MainBattleBridge::SetQuestResult(Result() == BattleResult::CLEAR);
    if (BattleErrorRegistory::IsBattleStartFailed()) co_return MainBattleBridge::BackToTitle();

    if (ApplicationSettings::IsGameModeQuest()) AudioUtils::PlayBGM(HomeBGM::Current());
    ApplicationLock::Unlock();
    MainBattleBridge::BackToMain();
  }

  bool isRefused_ = false;  // by the server, for good; the player has read why
  // Filled by CallRegist and shown by QuestEndProcess; empty when the server has nothing to say.
  std::vector<ResultMessageModel> messages_;
};

}  // namespace

std::unique_ptr<BattleState> MakeGiveupState(BattleMain& main) {
  return std::make_unique<GiveupState>(main);
}

std::unique_ptr<BattleState> MakeBattleEndState(BattleMain& main) {
  return std::make_unique<BattleEndState>(main);
}

}  // namespace game
