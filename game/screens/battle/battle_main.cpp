/*
 * Runs the battle scene from loading to teardown. OnStart launches Open, which fetches the views,
 * loads the stage and then either resumes a saved quest or starts the state loop. RunStates makes
 * one state at a time, waits for its Start and asks it for the next, until UNKNOWN ends the loop.
 * The states share what BattleMain holds: the battle, the current GameMaster, the snapshot and the
 * HP carried between battles. A failure leads to END, and a failure in END leads back to the main
 * scene.
 */
#include "game/screens/battle/battle_main.h"

#include "engine/run/loop_state.h"
#include "engine/run/scene.h"
#include "game/base/crash_report.h"
#include "game/base/version.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/game_initiative.h"
#include "game/battle/setup/skill_group_recovery.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/quests.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/screens/battle/battle.h"
#include "game/screens/battle/guide/battle_guide.h"
#include "game/screens/battle/online_scene.h"
#include "game/screens/battle/states.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/application_settings.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/asset_bundle_preloader.h"
#include "game/services/data/start_checks.h"
#include "game/stage/results/result_screen.h"
#include "game/stage/sequence/recovery_view.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_setup.h"
#include "game/stage/sequence/world_scene.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/frame/bridge/battle_transition.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/overlays/dialogs.h"
#include "game/ui/widgets/overlays/tutorial_overlays.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

// Each battle has a record of its own: that of the one before may still be on its way to the server.
GameMaster::Services BattleMain::NewServices() {
  // The services keep a pointer and a reference into this singleton, so a GameMaster made with
  // them must be gone before the context is destroyed; OnDestroy keeps to that order.
  const BattleContext& context = BattleContext::Instance();
  std::shared_ptr<IBattleConstant> constant = std::make_shared<StandardBattleConstant>(context.BattleEnvironment);
  if (ApplicationSettings::GetGameMode() == GameMode::PLAYBACK)
    constant = std::make_shared<KihuPlaybackBattleConstant>(context.KihuPlaybackModel);
  return {constant,
          std::make_shared<BattleRecords>(std::string(ApplicationVersion)),
          nullptr,
          nullptr,
          &context.MasterUqidRegistry,
          [&context](int waveId) { return context.AdvancedGameAI.IsAdvancedAIMode(waveId); }};
}

namespace {

// A view that failed to load in mid battle could only leave a gap: what battles show is fetched before they begin.
Task<> FetchViews(BattleMain& main) {
  // Ends only when a fetch succeeds. The missing bundles are looked up anew in each round, so a
  // retry asks for what is lacking then.
  for (;;) {
    const auto fetch = AssetBundleManager::SearchAssetsAsync(
        AssetBundlePreloader::MissingBundles({{"ui", "battle"}, {"ui", "common"}}), true);
    co_await fetch;
    if (!fetch->HasError()) co_return;

    CrashReportHelper::Log(fetch->error());
    // The indicator gives way to the alert while the player decides, and the background is shown
    // behind it. Both calls to the indicator must stay paired around the wait.
    ApplicationLock::HideIndicator();
    main.ShowGround();
    co_await AlertsFactory::CreateDownloadError(ApplicationLock::LastProgress(), nullptr).WaitUntilSelected();
    ApplicationLock::ShowIndicator();
  }
}

Steps LoadScene() {
  // The stage comes first, because the hint panel and the dialogs are put on the overlay canvas of
  // the current scene.
  co_yield StageSetup::LoadScene();
  co_yield HintPanel::Initialize(*CurrentScene().UIOverlayCanvas);
  co_yield Dialog::Initialize(*CurrentScene().UIOverlayCanvas);
}

std::unique_ptr<BattleState> MakeState(State state, BattleMain& main) {
  using Maker = std::unique_ptr<BattleState> (*)(BattleMain&);
  constexpr std::pair<State, Maker> MAKERS[] = {
      {State::START_UP, MakeStartupState},
      {State::START_PvP, MakePvPState},
      {State::START_ROYALBATTLE, MakeRoyalBattleIntegrationState},
      {State::START_QUEST, MakeQuestState},
      {State::SETUP, MakeBattleSetupState},
      {State::PLAYERS_TURN, MakePlayersTurnState},
      {State::OPPONENT_TURN, MakeOpponentsTurnState},
      {State::END, MakeBattleEndState},
      {State::GIVEUP, MakeGiveupState},
      {State::KIHU_PLAYBACK_SETUP, MakeKihuPlaybackSetupState},
      {State::KIHU_PLAYBACK, MakeKihuPlaybackState},
  };
  // A state without an entry raises std::logic_error. RunStates catches it like any failure of a
  // state, so a new State value needs a line in the table or the battle goes to END.
  for (const auto& [known, make] : MAKERS) {
    if (known == state) return make(main);
  }
  throw std::logic_error("The battle scene has no state " + NumberText(static_cast<int>(state)) + ".");
}

// A fault costs the battle, and never leaves the player in it.
State AfterFailureOf(State failed) {
  BattleErrorRegistory::RegisterError(std::runtime_error(ToMessage(BattleMessage::RecoveryFailed)));
  // A failure in PLAYERS_TURN leads to END, so the battle is still closed in the usual way. If END
  // itself fails, going there again could repeat for ever, so the scene is left and UNKNOWN stops
  // the loop.
  if (failed != State::END) return State::END;
  MainBattleBridge::BackToMain();
  return State::UNKNOWN;
}

}  // namespace

void RegisterBattleScene() {
  // The scene is registered under the enum's name, and its object is created only when the scene
  // is opened.
  GameScenes().Register(std::string(EnumName(ApplicationScene::Name::BattleMain)),
                        [] { SceneObject::Create("BattleMain").AddComponent<BattleMain>(); });
  Flows::Register<QuestRecoveryFlow>(
      [](const auto& flow) { flow.done(BattleRecovery::IsRequiredRecoveryQuest(QuestSnapshots())); });
  Flows::Register<PrepareFirstPlayFlow>([](const auto& flow) {
    MainBattleBridge::SetFirstPlayInfo();
    flow.done();
  });
  RegisterOnlineSettlement();
}

// --- the scene

void BattleMain::OnCreate() {
  ApplicationLock::ShowIndicator();
  FPSManager::ChangeFPS(FPS::LOW);
  // The lines below write to CurrentScene(), so the stage is opened before them.
  StageSetup::Open(ApplicationSettings::GetGameMode());
  CurrentScene().FromIntro = FirstPlayHelper::RequiredIntro();
  if (!ApplicationSettings::IsGameModePvP() && !ApplicationSettings::IsGameModePlayback())
    CurrentScene().Guide = std::make_shared<BattleGuide>(ApplicationSettings::GetGameMode());
  snapshot_ = snapshots_.New();
  // What follows is for PvP alone. In other modes online_ stays null, which the rest of the class
  // uses as its test for an online battle.
  if (!ApplicationSettings::IsGameModePvP()) return;
  snapshot_->GameMode = GameMode::PVP;
  online_ = std::make_shared<OnlineScene>(*this);
}

void BattleMain::OnStart() {
  opening_ = Open();
}

Task<> BattleMain::Open() {
  try {
    co_await FetchViews(*this);
    co_await LoadScene();
    // An online battle that is already settled has nothing left to play, so it goes straight to
    // END.
    if (online_ && SettledPvPBattle::Waiting()) co_return ChangeState(State::END);
    if (!BattleRecovery::IsRequiredRecoveryQuest(snapshots_)) co_return ChangeState(State::START_UP);

    ApplicationLock::Unlock();
    BattleTransition::ResetStatus();
    ShowGround();
    std::unique_ptr<BattleSnapShoot> resumed = co_await BattleRecovery::RecoveryQuest(snapshots_, NewServices());
    // Null means that there is no battle to resume, and no state is started from here.
    if (resumed) StartRecovery(std::move(resumed));
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    // UNKNOWN is not END, so a failed opening also goes through END.
    ChangeState(AfterFailureOf(State::UNKNOWN));
  }
}

void BattleMain::OnPause(bool isPaused) {
  CurrentScene().IsBackgroundApp = isPaused;
  if (online_) online_->OnPause(isPaused);
}

void BattleMain::OnDestroy() {
  // The tasks are let go first, since they use all that is taken down below.
  opening_ = states_ = {};
  online_ = nullptr;
  RemoveClearView();
  RemoveGround();
  HintPanel::Finalizer();
  Dialog::Finalizer();
  StageSetup::Close();
  snapshot_ = nullptr;
  // The current and the previous game go before the context is destroyed, as their services point
  // into it. The snapshot, which also holds a game, is dropped just above for the same reason.
  GameMaster = previous_ = nullptr;
  BattleContext::Instance().Destroy();
  LoopState<SkillBadgeRegistry>() = {};
  BattleTransition::ResetStatus();
  BattleErrorRegistory::Reset();
  BattleCampaign::Uninstall();
}

void BattleMain::RemoveClearView() {
  // The member is emptied before Destroy is called, so a second call finds nothing to do.
  if (const auto view = std::exchange(ClearView, nullptr)) view->Destroy();
}

void BattleMain::ShowGround() {
  // Does nothing when a background is already up or the world scene is there, so it can be called
  // from several places.
  if (ground_ || WorldScene::IsInitialized()) return;
  ground_ = SwfUtils::AddToDisplayList(std::make_shared<BackgroundView>(), false, Layer::BACKGROUND);
}

void BattleMain::RemoveGround() {
  EndView(ground_);
}

// --- the states

void BattleMain::ChangeState(State state) {
  // The old loop is dropped before RunStates is called. With the second assignment alone, the new
  // loop would be made while the old one still existed.
  states_ = {};
  states_ = RunStates(state);
}

Task<> BattleMain::RunStates(State state) {
  while (state != State::UNKNOWN) {
    // END may follow a failed opening, when the background can still be on the screen, so it is
    // not removed here.
    if (state != State::END) RemoveGround();
    try {
      // The state object lives for one round and is destroyed before the next is made. What has to
      // outlast it belongs in BattleMain.
      const std::unique_ptr<BattleState> current = MakeState(state, *this);
      co_await current->Start();
      state = current->Next();
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
      state = AfterFailureOf(state);
    }
  }
}

// --- the model

void BattleMain::GameStart() {
  // Starts a new game for the current wave. The decks are clones, so what the game does to them
  // leaves the registry's decks as they were.
  const BattleContext& context = BattleContext::Instance();
  const auto player = context.DeckRegistry.CloneDeck(PlayerType::PLAYER, Battle->WaveID);
  const auto opponent = context.DeckRegistry.CloneDeck(PlayerType::OPPONENT, Battle->WaveID);
  // HP left from the battle before is carried over, but never above the deck's full HP: 900 left
  // with a full HP of 800 gives 800. At 0 or less nothing was carried, and the deck keeps its own
  // HP.
  if (Battle->ReqRecoverHP() && prevHP_ > 0) player->CurrentHP = std::min(prevHP_, player->OriginalTotalHP);

  // The namespace is needed because the member GameMaster hides the class of that name.
  const auto game = std::make_shared<game::GameMaster>(Battle, NewServices());
  game->Initialize(player, opponent, *context.GameBoardRegistry.CurrentGameBoard);
  // The caches are built from both decks once the game is initialized, and before the stage is
  // given the game.
  game->Model().Registries.SummonsRegistory.BuildSummonCache(*player, *opponent);
  game->Model().Registries.MetamorphosisRegistry.BuildMetamorphosisCache(*player, *opponent);
  GameStart(game);
}

// Shared by new and resumed games. The stage gets the game before it is moved into the member,
// because the parameter is empty after that.
void BattleMain::GameStart(std::shared_ptr<game::GameMaster> game) {
  BattleErrorRegistory::Reset();
  StageSetup::GameStart(*game);
  GameMaster = std::move(game);
}

void BattleMain::Reset() {
  // With no game running, prevHP_ and previous_ keep their values, so calling this twice does not
  // lose the HP. The old game stays alive in previous_ until another Reset replaces it or the
  // scene is destroyed.
  if (!GameMaster) return;
  prevHP_ = GameMaster->PlayersDeck->CurrentHP;
  previous_ = std::exchange(GameMaster, nullptr);
}

void BattleMain::RecordSnapshoot(State startAt, RecoveryState recoveryState, bool isAsync,
                                 std::optional<DateTime> battleStartTime) {
  // The stage memory and the PvP data are put into the snapshot first, so that they are there when
  // it is recorded.
  snapshot_->StageMemory = BattleRecovery::MemoryOfStage();
  if (online_) snapshot_->PvP = PvP::Instance();
  snapshot_->RecordSnapshoot(startAt, GameMaster, recoveryState, isAsync, battleStartTime);
}

void BattleMain::StartRecovery(std::unique_ptr<BattleSnapShoot> snapshot) {
  // Replaces the empty snapshot from OnCreate, so later records go into the resumed one.
  snapshot_ = std::move(snapshot);
  snapshot_->Mode = SnapShootMode::RECOVERY;
  BattleContext& context = BattleContext::Instance();
  // The environment read below is part of the context that this restores, so the order matters.
  snapshot_->Restore(context);
  const BattleEnvironment& stage = context.BattleEnvironment;
  MainBattleBridge::SetBattleToMain(stage.IsEvent() ? Content::VS_CPU_TOP : Content::QUEST_AREA, stage.AreaID);

  const std::shared_ptr<game::GameMaster> game = snapshot_->GameMaster;
  Battle = game->Battle;
  // A normal recovery goes on with the saved game itself. If the player had given up or the game
  // was already decided, only END is left to run.
  if (snapshot_->RecoveryState == RecoveryState::NORMAL_RECOVERING) {
    SkillGroupIdRegistry::Recovery(*game, context.DeckRegistry.EnemysDecks);
    GameStart(game);
    return ChangeState(Battle->Result == BattleResult::GIVEUP || game->CheckEndOfGame() ? State::END : State::START_UP);
  }

  // From here on the saved game is not continued: only its battle and some HP are taken over, and
  // the states begin again from START_UP.
  context.DeckRegistry.ResetSkills();
  if (snapshot_->IsStartupOnMultipleBattleStage()) {
    Battle->NextBattle();
    // Stands in for Reset, which would take the HP from a running game: GameStart applies it when
    // the battle asks for HP to be carried over.
    prevHP_ = game->PlayersDeck->CurrentHP;
  } else {
    OpponentHP = game->OpponentsDeck->CurrentHP;
  }
  ChangeState(State::START_UP);
}

}  // namespace game
