/*
 * Runs what follows the last move of a battle, and the question whether to give up.
 * MakeBattleEndState picks the end for the game mode, whose EndingTask uses the shared steps here:
 * settling the result, the ending on the board, the result screen and the wait for a tap.
 * BattleEndState::Start frames that task: it clears the HUDs before and, unless START_UP has been
 * asked for, leaves the scene after. A battle with an error gets a message in place of the ending.
 * The result screen is kept in BattleMain, so that it can outlast the state which has shown it.
 */
#include "game/screens/battle/end_state.h"

#include "game/base/device/native_indicator.h"
#include "game/base/loggers.h"
#include "game/base/view/device_type.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/screens/battle/lent_views.h"
#include "game/screens/battle/online_views.h"
#include "game/screens/battle/opening.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/application_settings.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/paying.h"
#include "game/services/online/royal_battle_state.h"
#include "game/services/sdk/sign_in_services.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/piece_atlas.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/notices.h"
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
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/frame/bridge/battle_services.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/notices.h"
#include "game/ui/widgets/overlays/tutorial_overlays.h"

namespace game {
namespace {

void NoteRank(const std::optional<RankUpInfo>& info) {
  if (!info || !info->DidRankUp()) return;
  GooglePlayService::UnlockRankAchievement(info->Rank_After);
  // Tracked only when this battle carries the player across the border: from 71 to 72 or from 70
  // to 73, but not from 72 to 73.
  if (info->Rank_Before <= 71 && info->Rank_After > 71)
    AttributionLogger::TrackEvent(AttributionLogger::Setting().Rank72);
}

void ImmediateEndTask() {
  StageSetup::EndBattle();
  CharaDetailPresentation::IsPrevent() = true;
  for (const bool isPlayers : {true, false}) {
    IBattleUI* hud = UIView::GetUI(isPlayers);
    // A side may have no HUD, for instance when the battle ends before its stage is complete.
    if (!hud) continue;
    hud->ClearEffect();
    hud->ClearFx();
    hud->IconStatus().Clear();
  }
}

// Asks whether the player really wants to give up.
class GiveupState final : public ClearViewState {
 public:
  using ClearViewState::ClearViewState;

  // Shows the result screen as a question, with retry enabled. The three panels it needs are
  // prepared one after the other before the view is created. Depending on the answer, the state
  // leads back to the player's turn or on to END.
  Steps Start() override {
    using enum BattleWarmup::ResultCanvasView;
    GamePiece::SetIsInteraction(false);
    CharaDetailPresentation::Hide();
    co_yield BattleWarmup::InitializeSwfBundles_BattleGiveup();
    co_yield InitializeResultPanel(CanvasBackgroundDisplay);
    co_yield InitializeResultPanel(RewardView);
    co_yield InitializeResultPanel(BackButtonView);
    // Hidden only while the question stands. It is shown again before the answer is looked at, so
    // that both ways out find it restored.
    CurrentScene().UIOverlayCanvas->SetActive(false);
    co_yield ShowClearView(CreateClearView(BattleResult::GIVEUP, true));
    // The back key counts as Continue, so pressing it returns to the battle and never gives it up.
    co_yield WaitTapClearView(Pressed::Continue);
    CurrentScene().UIOverlayCanvas->SetActive(true);
    if (IsRetry()) co_return BackToPlayersTurn();

    main_.Battle->SetGiveUp(Game().PlayersDeck->CurrentHP, Game().OpponentsDeck->CurrentHP, Game().TurnCount);
    ChangeState(State::END);  // the view stays until the scene is left
  }

 private:
  // Undoes what ShowClearView has done: the view goes, the HUDs that slid out come back, and the
  // battle music replaces the ending's sound.
  void BackToPlayersTurn() {
    main_.RemoveClearView();
    StartStageRoutine(UIPresentation::SlideIn(PlayerType::PLAYER_AND_OPPONENT));
    PlayBattleBGM();
    ChangeState(State::PLAYERS_TURN);
  }
};

}  // namespace

std::unique_ptr<BattleState> MakeGiveupState(BattleMain& main) {
  return std::make_unique<GiveupState>(main);
}

// A battle can also end while its opening still runs.
std::unique_ptr<BattleState> MakeBattleEndState(BattleMain& main) {
  // Must happen for every mode, so it stands before the choice.
  OpeningFacade::Terminate();
  if (PvPLoadingView::Exists()) PvPLoadingView::SetStyle();  // its ground was the opening's
  switch (ApplicationSettings::GetGameMode()) {
    case GameMode::PVP:
      return MakePvPEndState(main);
    case GameMode::FIRST_PLAY:
      return MakeFirstPlayEndState(main);
    case GameMode::PLAYBACK:
      return MakeKihuPlaybackEndState(main);
    // Takes quests and every mode not named above, lessons among them.
    default:
      return MakeQuestEndState(main);
  }
}

// --- the result screen

std::shared_ptr<BattleClearView> ClearViewState::CreateClearView(BattleResult result, bool isRetryEnable) {
  const BattleEnvironment& stage = Environment();
  // An area "Forest" with a stage "Gate" gives the title "Forest -Gate-".
  return BattleClearView::Create(
      {result, isRetryEnable, stage.HaveChanceFirstPlayReward, stage.AreaName + " -" + stage.StageName + "-",
       stage.Category, stage.AfterPictureURL, stage.AfterSeURL, stage.AfterMovieURL},
      BattleContext::Instance().RewardRegistry, ResultScreenActions());
}

// Not a coroutine itself: the ground is removed, the view stored and the application unlocked as
// soon as it is called. Only the returned steps, with the sound, the view and the sliding HUDs,
// take time.
Steps ClearViewState::ShowClearView(std::shared_ptr<ResultScreen> view) const {
  SwfUtils::StartInteraction();
  main_.RemoveGround();  // it would cover the result
  main_.ClearView = std::move(view);
  NoteRank(BattleContext::Instance().RewardRegistry.RankUpInfo);
  ApplicationLock::Unlock();
  // When the series has another round, the ending's sound is left out and the music goes on.
  const Steps sound = HasNextGame() ? Steps(Routine2::Empty()) : PlayEndingSound();
  return Routine2::Parallel({Routine2::Serial({sound, main_.ClearView->Show()}),
                             UIPresentation::SlideOut(PlayerType::PLAYER_AND_OPPONENT, true)});
}

bool ClearViewState::HasNextGame() {
  // Availability is tested first, so the instance is not touched outside a series.
  return RoyalBattleState::IsAvairable() && RoyalBattleState::Instance()->Series.HasNextRound();
}

Steps ClearViewState::WaitTapClearView(Pressed backKeyIs) {
  // Shared with both callbacks, which may be held by the view and the key service. They write into
  // it, and the loop below picks it up a frame later.
  const auto pressed = std::make_shared<Pressed>();
  main_.ClearView->OnButton([pressed](Pressed button) { *pressed = button; });
  // Lives as long as this coroutine, so the back key is released when the wait ends or is cut
  // short.
  const Subscription backKey = HardKeyInputService::RegisterBackEvent([pressed, backKeyIs] { *pressed = backKeyIs; });
  const AdviceSupport::Battle lost{main_.Battle->BattleNO, Wave(), main_.Battle->TryCount,
                                   ApplicationSettings::IsGameModePvP()};
  do {
    co_yield NEXT_FRAME;
    // Taking the press also clears it, so one tap on a search button opens one search. The loop
    // then goes on, as neither search leads away from the result.
    pressed_ = std::exchange(*pressed, Pressed::Unknown);
    if (pressed_ == Pressed::Search) AdviceSupport::OpenWordSearch(lost);
    if (pressed_ == Pressed::Video) AdviceSupport::OpenVideoSearch(lost);
  } while (pressed_ == Pressed::Unknown || pressed_ == Pressed::Search || pressed_ == Pressed::Video);
  // Further taps on the view, which may remain on screen, must not reach this wait any more.
  main_.ClearView->OnButton(nullptr);
  const std::string& ownSound = Environment().StageSelectClickSE;
  AudioManager::PlayAudioEvent(ownSound.empty() ? SE::TAP_SELECT() : ownSound);
}

// --- the end

BattleEndState::~BattleEndState() {
  EngineUtils::ScreenSleepTimeOut(-2);
}

// With START_UP as the next state the scene is kept for another wave or try, and only the cleaning
// between battles is done. In all other cases the scene is left.
Steps BattleEndState::Start() {
  ImmediateEndTask();
  main_.ShowGround();
  const Steps ending = BattleErrorRegistory::IsInvalidBattle() ? TellError() : EndingTask();
  co_yield ending;
  if (Next() == State::START_UP) co_return WaveCompleteTask();
  co_yield Leave();
}

Steps BattleEndState::TellError() const {
  // While the server's answer to a start is still outstanding, the snapshot is kept, so the quest
  // can be recovered later.
  if (ApplicationSettings::IsGameModeQuest() && !HasUnansweredStart()) main_.Snapshot().AbandonRecovery();
  ApplicationLock::Unlock();
  if (BattleErrorRegistory::IsAIServerError()) co_return;  // the player has chosen it
  const Task<> reading = Tell(std::nullopt, BattleErrorRegistory::ErrorMessage());
  co_yield reading.Operation();
}

// A battle that is resumed here has been through this, unless it was interrupted while its last move was shown.
void BattleEndState::Settle() const {
  // Statistics taken before the interruption are not taken a second time.
  if (IsRecovering() && main_.Snapshot().IsRecoveryStartAt(State::END)) return;
  GameMaster& game = Game();
  game.BattleKPI.SetDataWithBattleRecord(*game.services().Records, game.HasPlayerInitiative);
  if (!RoyalBattleState::IsAvairable()) game.BattleKPI.CountAquiredCorners(game.Board());
  // A result that already stands, such as that of a player who gave up, is not worked out anew
  // from the board. Whether this is the last wave matters for a new one.
  if (!main_.Battle->HasResult()) game.UpdateBattleResult(IsLastWave());
  // Saved after the result is known, so that a recovery starts at END with it. A battle without a
  // game leaves no such snapshot.
  if (Result() != BattleResult::NOGAME) main_.RecordSnapshoot(State::END, RecoveryState::NORMAL_RECOVERING, true);
}

Steps BattleEndState::WaitForServer(Steps request) {
  struct Indicator {
    // A destructor takes the indicator down, even if the routine is dropped while the request is
    // still running.
    ~Indicator() { NativeIndicatorUtils::Disappear(); }
  } indicator;
  const Routine2Ptr patience = Routine2::Then(1, Routine2::Func(NativeIndicatorUtils::Appear));
  // Steps the request by hand, with the timer beside it. An answer after 0.4 seconds ends the loop
  // before the timer has run out, so the indicator never appears. After 1 second it comes up and
  // stays until the answer is there.
  while (request->MoveNext()) {
    patience->MoveNext();
    co_yield NEXT_FRAME;
  }
}

// --- on the board

Steps BattleEndState::ShowHints() const {
  return Routine2::Empty();
}

// The HP animation is merely started, while the banner and the boss are waited for together. The
// hints of the mode follow. Without closing lines the banner is removed and the ending is over,
// otherwise the boss speaks his lines after half a second.
Steps BattleEndState::ShowEnding() const {
  ExtraHPAnimation();
  co_yield Routine2::Parallel(AddResultView(), BossAnimation());
  co_yield ShowHints();
  const SerifList& lines = ClosingLines();
  if (lines.empty()) co_return BattleResultView::Destroy();

  BGShadeView::ShowSerifShade();  // at once: the board would light up between the result and the words
  co_yield Routine2::Wait(0.5f);
  BattleResultView::Destroy();
  const bool isSpoken = ApplicationSettings::IsGameModeFirstPlay();
  if (isSpoken) AudioManager::PlayAudioEvent(SE::FIRST_BATTLE_VOICE2);
  // The ending waits for both the lines and this delay. It is 6 seconds in the first battle, where
  // a voice is playing, and nothing elsewhere.
  const Task<> speaking = Delay(isSpoken ? 6 : 0);  // however fast he taps
  co_yield BossSerif(lines);
  co_yield speaking.Operation();
}

// Who has lost all his pieces loses all his HP.
void BattleEndState::ExtraHPAnimation() const {
  // In other endings the HP bars keep what they show, even at a low value.
  if (main_.Battle->Reason != BattleEndReason::COMPLETE_OCCUPATION) return;
  for (const bool isPlayers : {true, false}) {
    // Both sides are checked on their own: whoever still has a piece on the board keeps his bar.
    if (Game().Board().CountPieces(isPlayers ? Game().PlayersRegion() : Game().OpponentsRegion()) > 0) continue;
    StartStageRoutine(UIView::GetUI(isPlayers)->Hpbar().TransitionToZero());
  }
}

Steps BattleEndState::BossAnimation() const {
  const StageScene& scene = CurrentScene();
  // A WIN in an earlier wave does not beat the boss, so after the first of three waves he says
  // nothing. CLEAR counts in any wave.
  const bool isBeaten = Result() == BattleResult::CLEAR || (Result() == BattleResult::WIN && IsLastWave());
  const bool hasVoice = !scene.IsGameModeFirstPlay() && !scene.IsGameModePlayback();
  if (hasVoice && (isBeaten || Result() == BattleResult::LOSE))
    AudioUtils::PlayBattleVoice(GetBossCard()->CharacterVoice, isBeaten ? "lostAsEnemy" : "wonAsEnemy");
  // The dying effect is for the opponents of online play and playback. Elsewhere the voice alone
  // marks the defeat.
  const bool dies = Result() == BattleResult::WIN && (scene.IsGameModePvP() || scene.IsGameModePlayback());
  return dies ? EnemyUIView::Instance()->ShowEffect(BattleUIAction::DIE) : Routine2::Empty();
}

// The region and the first HUD handed to the banner are the winner's, so they change places on a
// loss. Anything but a win or a clear is shown as LOSE, a battle given up included.
Steps BattleEndState::AddResultView() const {
  IBattleUI *player = UIView::GetUI(true), *opponent = UIView::GetUI(false);
  if (main_.Battle->IsWinOrClear()) {
    AudioManager::PlayAudioEvent(Jingle::BATTLE_WIN);
    return BattleResultView::Create(Result(), Game().PlayersRegion(), player, opponent).Show;
  }
  // Within a series the music must carry over into the next round.
  if (!HasNextGame()) StartStageRoutine(AudioUtils::StopBGM());
  AudioManager::PlayAudioEvent(SE::LOSE);
  player->HideAuraDisplayAll();
  return BattleResultView::Create(BattleResult::LOSE, Game().OpponentsRegion(), opponent, player).Show;
}

const SerifList& BattleEndState::ClosingLines() const {
  const game::BossSerif& lines = Environment().BossSerif;
  // The lesson's lines take precedence, even if the stage is an extra battle.
  if (ApplicationSettings::IsGameModeHowToBattle()) return lines.GetHowToBattleSerifAfter(Result());
  return Environment().IsProgressExtraBattle ? lines.GetSerifExtraAfter(Result()) : lines.GetSerifAfter(Result());
}

Steps BattleEndState::ShowCampaignAlerts(bool beforeResult) {
  const Task<> reading =
      MainBattleBridge::ShowCampaignAlerts(BattleContext::Instance().RewardRegistry.CampaignAlerts(beforeResult));
  co_yield reading.Operation();
}

Steps BattleEndState::ShowUnlockContentsPanel() {
  // A copy, so the loop stays valid if the registry changes while a panel is open.
  const std::vector<std::string> contents = BattleContext::Instance().RewardRegistry.UnlockContents;
  for (const std::string& content : contents) {
    const UIAnchor middle = UIAnchor::CenterMiddle(Vector2());
    co_yield HintPanel::ShowAndClose(middle, "解放条件クリア！", "unlock_" + content);
  }
}

// --- taking down

void BattleEndState::WaveCompleteTask() const {
  ApplicationLock::ShowIndicator();
  main_.Snapshot().Mode = SnapShootMode::RECORD;
  main_.RemoveClearView();
  BattleContext::Instance().AdvancedGameAI.Reset();
  BattleAudioBank::UnLoadVoice();
}

// Takes the board, the pools and the world away while the scene itself still stands. Leave does
// not do this, so an ending that wants it must ask for it.
void BattleEndState::RemoveBattleView() {
  StageSetup::ResetUI();
  PieceAtlas::SetVisibleAll(false);
  BattleWarmup::ClearPool();
  BattleObjectPool::Destroy();
  WorldScene::DestroyWorld();
  BattleUICamera::SetEnable(false);
}

Steps BattleEndState::Leave() const {
  Overlay2DCamera::ActivateSafeArea(false);
  MainBattleBridge::SetMainLink(BattleErrorRegistory::BackDestination());
  // Held until the coroutine ends, so no tap can interfere while the scene is changing.
  const InputLock lock;
  co_yield NEXT_FRAME;
  // Only CLEAR is reported as success: a quest with just some of its waves won is not.
  if (Environment().Category == BattleCategory::QUEST)
    MainBattleBridge::SetQuestResult(Result() == BattleResult::CLEAR);
  // A battle that never started goes back to the title, before any home music is begun.
  if (BattleErrorRegistory::IsBattleStartFailed()) co_return MainBattleBridge::BackToTitle();

  // After the first battle and the lesson the home music is not started here.
  if (!ApplicationSettings::IsGameModeFirstPlay() && !ApplicationSettings::IsGameModeHowToBattle())
    AudioUtils::PlayBGM(HomeBGM::Current());
  MainBattleBridge::BackToMain();
}

}  // namespace game
