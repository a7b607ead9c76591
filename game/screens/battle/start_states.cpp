// From the beginning of a wave or try to its first turn: the model is made, the server told, and the stage built.

#include <charconv>

#include "game/base/time/date_time_utils.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/guide/battle_scenario.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/game_initiative.h"
#include "game/battle/setup/gimmic.h"
#include "game/screens/battle/guide/battle_guide.h"
#include "game/screens/battle/lent_views.h"
#include "game/screens/battle/online_scene.h"
#include "game/screens/battle/online_views.h"
#include "game/screens/battle/opening.h"
#include "game/screens/battle/states.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/application_settings.h"
#include "game/services/app/first_play_helper.h"
#include "game/services/assets/kw_resources.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/royal_battle_state.h"
#include "game/services/server/api_clock.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/gimmic_views.h"
#include "game/stage/hud/battle_menu.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/pools/battle_audio.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/recovery_view.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_setup.h"
#include "game/stage/sequence/world_scene.h"
#include "game/ui/frame/bridge/battle_calls.h"
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/widgets/motion/presentation.h"

namespace game {
namespace {

// The entry for every mode: loads the first sounds, clears what an earlier battle has left, and
// hands over to the state that suits the mode.
class StartupState final : public BattleState {
 public:
  using BattleState::BattleState;

  Steps Start() override {
    if (!ApplicationSettings::IsGameModeFirstPlay()) co_yield BattleAudioBank::LoadStartUpBank();
    // A resumed battle must keep what main_ holds, since the states after this one still ask its
    // snapshot where to go on.
    if (!IsRecovering()) main_.Reset();
    UpdateVoiceEnable();
    ChangeState(StartOf(ApplicationSettings::GetGameMode()));
  }

 private:
  static void UpdateVoiceEnable() {
    // The time is read once, so that all cards are judged by the same moment.
    const double now = APIClock::Now();
    for (const BattleCardPtr& card : BattleContext::Instance().DeckRegistry.GetAllDeckCards(false)) {
      card->UpdateVoiceEnable(now);
    }
  }

  static State StartOf(GameMode mode) {
    // Only UNKNOWN is refused. Modes not named below, the first play and the lesson among them, go
    // to START_QUEST, where QuestState tells them apart.
    if (mode == GameMode::UNKNOWN) throw std::logic_error("invalid game mode. " + std::string(EnumName(mode)));
    if (mode == GameMode::PVP) return RoyalBattleState::IsAvairable() ? State::START_ROYALBATTLE : State::START_PvP;
    return mode == GameMode::PLAYBACK ? State::KIHU_PLAYBACK_SETUP : State::START_QUEST;
  }
};

// 15 of "q2-15"; 0 when it ends in no number.
int StageNoOf(std::string_view stageId) {
  // Without a hyphen rfind gives npos, and adding 1 wraps it to 0, so the whole text is read: "15"
  // gives 15. For "q2-15" three characters go and "15" is left. When from_chars finds no digits it
  // leaves number at 0, as for "q2" or "q2-".
  stageId.remove_prefix(stageId.rfind('-') + 1);
  int number = 0;
  std::from_chars(stageId.data(), stageId.data() + stageId.size(), number);
  return number;
}

// Prepares a wave against the computer in a fixed order: decks, board and game model, then the
// request to the server, and last the title. A refusal at either call to the server is registered
// and leads to END; otherwise SETUP builds the stage.
class QuestState final : public BattleState {
 public:
  using BattleState::BattleState;

  Steps Start() override {
    // Has to come before the decks, since it may move the battle on, and BuildDeck asks for the
    // wave reached by then.
    if (ApplicationSettings::IsGameModeHowToBattle() && !main_.Battle->IsStarted()) GoOnWithLesson();
    if (!IsRecovering()) {
      const auto decks = MainBattleBridge::BuildDeck(Wave(), false);
      co_yield decks.Operation();
      // Only a refusal by the API is turned into an end of the battle; any other error goes on to
      // whoever runs the state.
      try {
        ResultOf(decks);
      } catch (const APIErrorException& refusal) {
        Register(refusal.APIError);
        co_return ChangeState(State::END);
      }
      SortByRecommendation();
    }
    // Three ways to a game: the first play has its own setup, a battle resumed midway keeps its
    // model and lacks just the cache of summons, and anything else starts a new game on the wave's
    // board.
    if (ApplicationSettings::IsGameModeFirstPlay()) {
      co_yield StartFirstPlay();
    } else if (IsResumedInMidBattle()) {
      RebuildSummonCache();
    } else {
      const bool isLesson = ApplicationSettings::IsGameModeHowToBattle();
      BattleContext::Instance().GameBoardRegistry.InitializePvE(
          isLesson ? "0" : Environment().GetEnvByWaveId(Wave()).BoardId);
      StartGame();
      StartRecording();
    }
    Environment().InitializeStampProxy();

    // IsStarted keeps the request to one for the battle: a lesson continued by GoOnWithLesson has
    // been started there and sends none.
    if (!main_.Battle->IsStarted() && !ApplicationSettings::IsGameModeFirstPlay()) co_yield CallAPI();
    // CallAPI does not raise a refusal but registers it, so it has to be looked for here, before
    // any view is made.
    if (BattleErrorRegistory::IsInvalidBattle()) co_return ChangeState(State::END);

    co_yield BattleWarmup::InitializeSwfBundles_QuestStart();
    // The title comes in the first round and again from the second try on; a later wave on its
    // first try goes without it.
    if (StageSetup::IsFirstRound() || main_.Battle->TryCount >= 2) co_yield ShowBattleStartView();
    PlayBattleBGM();
    const auto startView = BattleStartView::Instance();
    if (startView && Environment().HaveChanceFirstPlayReward) startView->ShowFirstTimeBonus();
    ChangeState(State::SETUP);
  }

 private:
  // Who has left it after its first battle begins with the second, as long as the server keeps it open.
  void GoOnWithLesson() const {
    const std::optional<std::string>& openBattle = UserManager::Instance().User().BattleNo;
    if (FirstPlayHelper::Status() < FirstPlayStatus::FIRST_BATTLE_3 || !openBattle) return;
    // Starting with the number that the server holds open makes IsStarted true, so Start sends no
    // second request for the same battle.
    main_.Battle->Start(*openBattle, true);
    main_.Battle->NextBattle();
    BattleContext::Instance().BattleEnvironment.HaveChanceFirstPlayReward = true;  // nobody learns it twice
  }

  // The server hears nothing of this battle.
  Steps StartFirstPlay() const {
    const Task<std::string> loading = MainBattleBridge::InitializePvPBoard("0");
    co_yield loading.Operation();
    // The loading gives back a text. If it is not empty, the board is set up through InitializePvE
    // instead.
    if (!ResultOf(loading).empty()) BattleContext::Instance().GameBoardRegistry.InitializePvE("0");
    StartGame();
    main_.Battle->Start("", true);
  }

  // Recommended cards come into the player's hand in the turns for which they are meant.
  void SortByRecommendation() const {
    BattleContext& context = BattleContext::Instance();
    // Sorting needs both recommendations and the quest mode; otherwise the decks keep the order in
    // which they were built.
    if (context.Guidance.Recommends.IsEmpty() || !ApplicationSettings::IsGameModeQuest()) return;
    context.DeckRegistry.SortCardsByRecommend(
        Wave(), [&context](const BattleCardList& cards) { return context.Guidance.Recommends.Sort(cards); });
  }

  void StartGame() const {
    // GameStart comes first because Game() throws while there is no GameMaster. The gimmicks come
    // last, so they are set up on a game whose initiative, scenario and HP are settled.
    main_.GameStart();
    Game().SetPlayerInitiative(DecideAttackFirst());
    Game().SetDeckRegion();
    if (ApplicationSettings::IsGameModeFirstPlay()) BattleScenario::SetupFirstPlay(Game());
    // The kept HP is used once: with 1200 in OpponentHP the opponent begins at 1200 and the field
    // goes back to 0, so the next start leaves the deck's own HP alone. Values below 1 mean that
    // nothing was kept.
    if (const int keptHP = std::exchange(main_.OpponentHP, 0); keptHP >= 1) Game().OpponentsDeck->CurrentHP = keptHP;
    Gimmic::SetupGimmicModels(Game(), &Gimmic::Presentation());
  }

  bool DecideAttackFirst() const {
    if (BattleContext::Instance().AdvancedGameAI.IsAdvancedAIMode(Wave())) {
      // A reference into the snapshot, not a copy: whatever the decision leaves in the coin stays
      // there with the rest of the battle.
      AdvancedGameAIInitiative& coin = main_.Snapshot().Initiative;
      coin = {};  // each wave and try has its own
      return coin.DecideAttackFirst();
    }
    return StandardGameInitiative(ApplicationSettings::GetGameMode(), Environment()).DecideAttackFirst();
  }

  void RebuildSummonCache() const {
    // The cache is made again from the board itself. A filled cell may still have no card, hence
    // the test.
    for (const GameBoardCellModel* cell : Game().Board().FilledCells()) {
      if (cell->Card()) Game().Model().Registries.SummonsRegistory.AddCacheIfSummonedIsSummoner(cell->Card());
    }
  }

  void StartRecording() const {
    const BattleEnvironment& environment = Environment();
    const BattleEnvVO& wave = environment.GetEnvByWaveId(Wave());
    // Needs the game that StartGame has just made. The player is entered as host and the opponent
    // as NPC; the board and the scenery are those of the current wave, the area and stage those of
    // the whole quest.
    Game().OnPreparePvEBattle({.IsHost = true,
                               .IsOpponentNPC = true,
                               .PlayerID = std::to_string(environment.UserId),
                               .WorldID = environment.WorldID,
                               .AreaID = NumberText(environment.AreaNo),
                               .StageID = environment.StageID,
                               .StageAssetID = wave.StageAssetId,
                               .BattleID = NumberText(Wave()),
                               .BoardId = wave.BoardId,
                               .Helper = environment.ExtraCard()});
  }

  static void Register(const APIError& refusal) {
    BattleErrorRegistory::RegisterAPIErrorStatus(refusal.Status, refusal.Link);
    BattleErrorRegistory::RegisterError(std::runtime_error(refusal.Message));
  }

  // From the request on the battle may be paid for: who never hears of it is offered it again.
  Steps CallAPI() const {
    // Recorded before the request, so that a break while the answer is under way still finds a
    // battle to resume.
    main_.RecordSnapshoot(State::START_QUEST, RecoveryState::NORMAL_RECOVERING, false,
                          DateTimeUtils::FromUnixTime(APIClock::Now()));
    const auto starting = MainBattleBridge::CallBattleStartAPI(main_.Battle);
    co_yield starting.Operation();
    if (const std::optional<APIError>& error = ResultOf(starting)) co_return Register(*error);
    Game().services().Records->SetBattleNo(main_.Battle->BattleNO);
    // Recorded again once the request has gone through and the records have the battle's number; a
    // refusal returns before this.
    main_.RecordSnapshoot(State::START_QUEST, RecoveryState::NORMAL_RECOVERING, false,
                          DateTimeUtils::FromUnixTime(APIClock::Now()));
  }

  Steps ShowBattleStartView() const {
    Overlay2DCamera::ActivateSafeArea(true);
    if (ApplicationSettings::IsGameModeFirstPlay()) co_return;
    // The opening is prepared for the first round alone, while the title below is also shown on a
    // new try.
    if (StageSetup::IsFirstRound()) co_yield OpeningFacade::Initialize();
    ApplicationLock::Unlock();
    const BattleEnvironment& stage = Environment();
    // There may be no boss card; the title then gets an empty asset name.
    const BattleCardPtr boss = GetLastBossCard();
    const BattleStartView::Title title{
        stage.AreaEnv,   stage.AreaNo,    stage.StageBossTribe,        StageNoOf(stage.StageID), stage.AreaName,
        stage.StageName, stage.IsEvent(), OpeningFacade::IsPlayable(), boss ? boss->AssetId : ""};
    const auto view = BattleStartView::Create(title, StartViewFrame());
    const Routine2Ptr all = Routine2::Parallel(Hosted(OpeningFacade::PlayOpening()), view->Show());
    co_yield all;
  }
};

// Builds the stage behind whichever loading view is up, uncovers it and names the first turn.
// Quests, versus games and playbacks all pass through here; they differ in their look, in the way
// the board is revealed and in whether HP is recovered.
class BattleSetupState final : public BattleState {
 public:
  using BattleState::BattleState;

  // Also clears the first battle's screen when the routine is dropped before Reveal has done so.
  ~BattleSetupState() override { EndFirstPlayScreen(); }

  Steps Start() override {
    // The high rate lasts for building and revealing and is lowered again right after them.
    FPSManager::ChangeFPS(FPS::HIGH);
    if (ApplicationSettings::IsGameModeFirstPlay()) co_yield ShowFirstPlayScreen();
    // A battle resumed in turn 7 sets the counter to 6, a new one to 0.
    TurnStartView::SetCounter(IsRecovering() ? Game().TurnCount - 1 : 0);
    // The old board has to be fetched before Build makes the new one. The flag remembers that
    // there was one, for the slide-in after the reveal.
    const Handle<GameBoardView> previous = WorldScene::IsInitialized() ? GameBoardView::Instance() : nullptr;
    const bool scrolls = previous != nullptr;
    co_yield Build(previous.Get());
    co_yield Reveal();
    FPSManager::ChangeFPS(FPS::LOW);

    if (scrolls) co_yield UIPresentation::SlideIn(PlayerType::PLAYER_AND_OPPONENT);
    // HP comes back only at the start of a quest's wave: a battle resumed midway would otherwise
    // gain it a second time.
    if (!IsResumedInMidBattle() && !ApplicationSettings::IsGameModeFirstPlay() && !IsVersus()) co_yield RecoverHP();
    co_yield StageSetup::ShowOpeningPosition(!IsResumedInMidBattle());
    co_yield KWResources::UnloadUnusedAssets();
    NextState();
  }

 private:
  static bool IsPlayback() { return ApplicationSettings::GetGameMode() == GameMode::PLAYBACK; }
  // A playback has no connection, yet it is dressed like a versus game and gets no recovery of HP.
  bool IsVersus() const { return main_.Online() || IsPlayback(); }

  // The first battle has no title to show while it loads: there are its bar and the tips alone.
  Steps ShowFirstPlayScreen() {
    constexpr bool HAS_SIGN = true, IS_DIMMED = false;
    ApplicationLock::Lock(HAS_SIGN, IS_DIMMED);
    // The container comes first, since the bar and the tips are both placed in it.
    firstPlayScreen_ =
        Overlay2DCamera::AddToDisplayList(std::make_shared<DisplayObjectContainer>(), false, Layer::CONTENT);
    firstPlayBar_ = frame_.createLoadingBar(*firstPlayScreen_, nullptr);
    const Steps showTips =
        frame_.createTipsView(firstPlayScreen_, [this](Part tips) { firstPlayTips_ = std::move(tips); });
    co_yield showTips;
  }
  void EndFirstPlayScreen() {
    // Reveal and the destructor both call this. The pointers are cleared on the way, so a second
    // call finds nothing to do; the parts go before the container that holds them.
    for (Part* part : {&firstPlayBar_, &firstPlayTips_}) {
      if (*part) frame_.destroy(*part);
      *part = nullptr;
    }
    if (const auto screen = std::exchange(firstPlayScreen_, nullptr)) screen->RemoveFromParent();
  }

  void ShowProgress(float fraction) {
    // The caller need not know which loading view is up: the title and the first battle's bar take
    // the value if they exist, and the versus view is told in any case.
    if (const auto view = BattleStartView::Instance()) view->SetProgress(fraction);
    PvPLoadingView::SetProgress(fraction);
    if (firstPlayBar_) frame_.setProgress(firstPlayBar_, fraction);
  }
  Routine2Ptr Progress(float fraction) {
    return Routine2::Func([this, fraction] { ShowProgress(fraction); });
  }

  Routine2Ptr Build(GameBoardView* previous) {
    using namespace StageSetup;
    StageLook look = Look();
    // The look must be complete before the steps below are put together from it.
    if (IsVersus()) DressForVersus(look);
    const Routine2Ptr scroll = previous ? ScrollStage(*previous, IsLastWave()) : Routine2::Empty();
    // Chosen while the sequence is put together: a battle resumed midway gets its pieces back from
    // the snapshot's stage memory, any other loads what the first turn needs.
    const Routine2Ptr pieces = IsResumedInMidBattle()
                                   ? BattleRecovery::RecoveryView(Game(), main_.Snapshot().StageMemory)
                                   : WarmupAssets_FirstPlayersTurn();
    // The wave is captured by value because the function runs later in the sequence, after Build
    // has returned. There may be no menu to fill.
    const auto buildMenu = [wave = Wave()] {
      BattleMenuView* menu = BattleMenuView::Instance();
      if (!menu) return;
      menu->SetStage(Environment());
      menu->SetWaves(wave, Environment().Waves);
    };
    // The steps run one after another, and each mark is set when the work before it is done. The
    // warm-up of the cards reports its own share, spread over 0.25 to 0.5: half the work gives
    // 0.25 + 0.25 * 0.5 = 0.375, and the full share meets the next mark.
    return Routine2::Serial({Progress(0.025f),
                             InitializePools(),
                             Progress(0.15f),
                             CreateBasicViewAndController(look.StageAssetId),
                             Progress(0.2f),
                             Routine2::Func(UnlockUnlessFirstPlay),
                             Routine2::Parallel({scroll, LoadVoice()}),
                             Progress(0.25f),
                             WarmupAssets_FirstRound(BattleContext::Instance().DeckRegistry.GetAllDeckCards(true),
                                                     [this](float share) { ShowProgress(0.25f + 0.25f * share); }),
                             Progress(0.5f),
                             CreateUI(look),
                             Routine2::Func(buildMenu),
                             Progress(0.6f),
                             LoadGeneratives(),
                             Progress(0.7f),
                             AtlasInitializeTask(),
                             Progress(0.75f),
                             pieces,
                             Routine2::Lazy(LoadGuide),
                             Progress(1)});
  }

  // Behind the bar of the first battle the stage can be touched already.
  static void UnlockUnlessFirstPlay() {
    if (!ApplicationSettings::IsGameModeFirstPlay()) ApplicationLock::Unlock();
  }

  // Called through Lazy, so the guide is looked up only when its turn in the sequence comes; a
  // battle without one goes straight on.
  static Steps LoadGuide() {
    BattleGuide* guide = CurrentGuide();
    return guide ? Hosted(guide->Load()) : Routine2::Empty();
  }

  // The scenery stays through all waves, also in a battle that is resumed.
  StageLook Look() const {
    // In wave 3 the scenery and map type are still those of wave 1, while the stage's name and the
    // boss are those of wave 3.
    const BattleEnvironment& environment = Environment();
    return {.StageAssetId = environment.GetEnvByWaveId(1).StageAssetId,
            .StageName = environment.StageNameText(Wave()),
            .Boss = GetBossCard(),
            .MapType = environment.GetMapType(1),
            .IsIkusa = BattleContext::Instance().Ikusa.IsIkusaRuleOpponentDeck};
  }

  Steps Reveal() {
    if (main_.Online()) return RevealVersus(Game());
    if (IsPlayback()) return RevealPlayback(Game());
    return ApplicationSettings::IsGameModeFirstPlay() ? RevealFirstPlay() : RevealStage();
  }

  Steps RevealFirstPlay() {
    constexpr int HERO = 4;  // of the deck's cards
    // Touch is given back and the bar and tips are taken away before the two leaders are shown, or
    // they would stay over the meeting.
    ApplicationLock::Unlock();
    EndFirstPlayScreen();
    const BattleCardPtr hero = Game().PlayersDeck->GetCardByIndex(HERO), enemy = Game().OpponentsDeck->Leader;
    return RevealFaceToFace({hero, hero->Name_JP}, {enemy, enemy->Name_JP}, StageSetup::ShowWorld);
  }

  static Steps RevealStage() {
    // Later waves may have no title, so both uses test for it. Where there is one, its bar runs to
    // the end before the world appears, and it then leaves together with the opening.
    const auto startView = BattleStartView::Instance();
    if (startView) co_yield startView->MakeSureCompleteProgress();
    StageSetup::ShowWorld();
    const Routine2Ptr hidden = startView ? startView->Hide() : Routine2::Empty();
    const Routine2Ptr all = Routine2::Parallel(Hosted(OpeningFacade::HidePlayerTask()), hidden);
    co_yield all;
  }

  Steps RecoverHP() const {
    // The model gains the HP at once and tells how much; the bar only follows. With a gain of 0
    // there is nothing to show.
    const int gain = Game().PlayersDeck->RecoverHP();
    return gain > 0 ? UIView::GetUI(true)->Hpbar().RecoverHP(Game().TurnCount, gain) : Routine2::Empty();
  }

  // Whose turn it is follows from the model, also in a resumed battle.
  void NextState() {
    Game().BattleKPI.PlayersRegion = Game().PlayersRegion();
    Game().SetBattleStartTime();
    // A battle that was broken off at its end goes back there and takes no further turn. Both this
    // and the playback return before the snapshot is switched to recording.
    if (IsResumedInMidBattle() && main_.Snapshot().IsRecoveryStartAt(State::END)) return ChangeState(State::END);
    if (IsPlayback()) return ChangeState(State::KIHU_PLAYBACK);
    main_.Snapshot().Mode = SnapShootMode::RECORD;
    ChangeState(Game().IsPlayersTurn() ? State::PLAYERS_TURN : State::OPPONENT_TURN);
  }

  using Part = BattleStartView::Frame::Part;
  const BattleStartView::Frame frame_ = StartViewFrame();
  // Filled only in the first battle and null otherwise, which is how ShowProgress and
  // EndFirstPlayScreen tell the difference.
  std::shared_ptr<DisplayObjectContainer> firstPlayScreen_;
  Part firstPlayBar_, firstPlayTips_;
};

}  // namespace

// The players are taken by value, so the routine keeps them through its waits. Everything is
// loaded while the loading views still cover the scene; they are hidden just before the meeting,
// which receives showWorld to uncover the board.
Steps RevealFaceToFace(PvPVSPresentation::Player player, PvPVSPresentation::Player enemy,
                       std::function<void()> showWorld) {
  co_yield PvPVSPresentation::Initialize(player.Leader->AssetId, enemy.Leader->AssetId);
  co_yield PvPVSPresentation::LoadPvPStart();
  const Routine2Ptr hidden = Routine2::Parallel(Hosted(OpeningFacade::HidePlayerTask()), PvPLoadingView::Hide());
  co_yield hidden;
  co_yield PvPVSPresentation::Show(1, false, player, enemy, showWorld);
}

std::unique_ptr<BattleState> MakeStartupState(BattleMain& main) {
  return std::make_unique<StartupState>(main);
}

std::unique_ptr<BattleState> MakeQuestState(BattleMain& main) {
  return std::make_unique<QuestState>(main);
}

std::unique_ptr<BattleState> MakeBattleSetupState(BattleMain& main) {
  return std::make_unique<BattleSetupState>(main);
}

}  // namespace game
