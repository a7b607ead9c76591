// One turn of either side: a pass, or the draw and then a placement, which the player taps or the computer chooses.

#include "engine/draw/camera.h"
#include "engine/draw/hits.h"
#include "engine/run/container.h"
#include "engine/run/time.h"
#include "game/base/crash_report.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/invalid_place_exception.h"
#include "game/battle/opponent/game_ai.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/screens/battle/states.h"
#include "game/services/app/application.h"
#include "game/services/app/application_settings.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/sdk/device_bridges.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/hud/battle_menu.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/detail_popup.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/pools/battle_audio.h"
#include "game/stage/sequence/camera_work.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/stage_setup.h"
#include "game/stage/shows/combo_hints.h"
#include "game/stage/shows/confusion.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {
namespace {

class SideTurnState : public BattleState {
 public:
  SideTurnState(BattleMain& main, bool isPlayers) : BattleState(main), isPlayers_(isPlayers) {}

  Steps Start() final {
    Game().SetTurnStartTime();
    if (!Game().IsAlreadyDrawnThisTurn()) {  // it has when a give-up was taken back
      if (isPlayers_) Game().BattleKPI.AddTurnCount();
      if (BossSpeaksNow()) co_yield ShowOpeningLines();
      if (!Deck().IsEmpty() && Game().Board().HasPuttableCell(Side())) co_yield Draw();
    }

    if (main_.Battle->HasResult()) {
      ++Game().TurnCount;
      co_yield Routine2::Wait(1);
    } else if (Game().Board().HasPuttableCell(Side()) && !Hand().empty()) {
      co_yield Move();
    } else {
      co_yield Pass();
    }
    if (Next() == State::UNKNOWN) NextState();
  }

 protected:
  virtual Steps Move() = 0;

  Region Side() const { return isPlayers_ ? Game().PlayersRegion() : Game().OpponentsRegion(); }
  BattleDeck& Deck() const { return Game().GetDeckByRegion(Side()); }
  BattleCardList Hand() const { return Deck().BackStage.Entries(Game().Model().SkillActivityRegistry, Side()); }
  RegistryFacade& Registries() const { return Game().Model().Registries; }

  // Changes the model at once, and gives what shows it. Null when the rules refuse, which ends the battle.
  Routine2Ptr Place(const std::function<BattleCardPtr()>& choose, Location cell, int time) {
    try {
      const BattleCardPtr card = choose();
      const Routine2Ptr shown = Game().PutPiece(Side(), card, cell, TraverseContext::NORMAL, time);
      main_.RecordSnapshoot(OthersTurn(), RecoveryState::NORMAL_RECOVERING, true);
      StageTurns::LeaveHand(*card, isPlayers_);
      return Routine2::Serial({shown, StageTurns::CorrectHpBarView()});
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
      const bool isRefused = dynamic_cast<const InvalidPlaceException*>(&error) != nullptr;
      const char* code = !isRefused ? "5001" : isPlayers_ ? "5016" : "5017";
      BattleErrorRegistory::RegisterError(std::runtime_error(ToMessage(BattleMessage::InvalidPutPiece, {code})));
      return nullptr;
    }
  }

 private:
  State OthersTurn() const { return isPlayers_ ? State::OPPONENT_TURN : State::PLAYERS_TURN; }

  bool BossSpeaksNow() const {
    return Wave() == 1 && Game().TurnCount == (ApplicationSettings::IsGameModeFirstPlay() ? 11 : 1);
  }

  Steps ShowOpeningLines() const {
    if (ApplicationSettings::IsGameModeFirstPlay()) AudioManager::PlayAudioEvent("sfx_btl1000");
    co_yield BossSerif(Environment().BossSerif.GetSerifBefore());
    co_yield CountView::ShowAll();
  }

  Steps Draw() const {
    if (isPlayers_) VibrateService::TurnVibrate();
    const Routine2Ptr draw = Routine2::Lazy([this] { return Game().Draw(Side(), TraverseContext::NORMAL); });
    co_yield StageTurns::Staging(draw);
    if (!Game().UpdateBattleResult(IsLastWave()) && isPlayers_) InitializeHints();
  }

  // A new player is to place his third card.
  void InitializeHints() const {
    const BattleCardList& cards = Deck().BackStage.AllEntries();
    if (!ApplicationSettings::IsGameModeFirstPlay() || cards.size() < 3)
      return ComboablePresentation::Initialize(Game(), Hand());
    ComboablePresentation::Initialize(Game(), {cards[2]});
    ComboablePresentation::UpdateCellColor(cards[2], true);
  }

  Steps Pass() const {
    CharaDetailPresentation::Hide();
    GamePiece::SetIsInteraction(false);
    const CompletionSource<> read;
    Alert::CreateAutoClose(std::nullopt, isPlayers_ ? "あなたはパスです" : "相手はパスです", 3,
                           [read] { read.SetResult(); });
    co_yield read.GetTask().Operation();
    co_yield Game().Pass(TraverseContext::NORMAL);
    co_yield StageTurns::CorrectHpBarView();
  }

  void NextState() {
    const bool isOver =
        BattleErrorRegistory::IsInvalidBattle() || main_.Battle->HasResult() || Game().UpdateBattleResult(IsLastWave());
    ChangeState(isOver ? State::END : OthersTurn());
  }

  const bool isPlayers_;
};

// --- the player

// What a finger that comes down in this frame asks for.
struct PlayersTurnInteraction {
  bool stopsRoulette = false;
  std::optional<Location> cell = {};  // on which the selected piece may be placed

  static PlayersTurnInteraction Read() {
    const KWEventSystem* touches = KWEventSystem::Instance();
    if (!touches || !KWEventSystem::HasTouch() || touches->GetPhase() != TouchPhase::Began) return {};
    if (CharaDetailView::IsShow() || CanvasAlert::IsActive()) return {};
    if (!BackstagePresentation::Of(true).HasSelectedFigure()) return {};

    const Vector2 position = KWEventSystem::GetPosition();
    const bool isRoulette = ConfusePresentation::IsDoingRoulette();
    if (const KWButton* button = touches->ButtonAt(position)) {
      return {isRoulette && button->Object().GetComponentInParent<ConfusedSubmit>() != nullptr};
    }
    const GameBoardCellView* cell = CheckCellHit(position);
    if (!cell || !ComboablePresentation::CanPutPiece(*cell)) return {};
    if (isRoulette) return {true};
    return {false, cell->Location()};
  }

  static const GameBoardCellView* CheckCellHit(Vector2 position) {
    const std::vector<RayHit> hits = CastRay(CameraWork::Camera()->ScreenRay(position));
    return hits.empty() ? nullptr : hits.front().object->GetComponentInParent<GameBoardCellView>();
  }
};

class PlayersTurnState final : public SideTurnState {
 public:
  explicit PlayersTurnState(BattleMain& main) : SideTurnState(main, true) {}

  ~PlayersTurnState() override {
    StopInteraction();
    if (BattleMenuView::IsShow()) BattleMenuView::Instance()->Close(false);
    if (IBattleUI* hud = UIView::GetUI(true)) hud->HideCursor();  // when the program ends it may have gone first
  }

 private:
  Steps Move() override {
    const Subscription backKey = HardKeyInputService::RegisterBackEvent([] {
      if (!CanvasAlert::IsActive() && BattleMenuView::IsShow()) BattleMenuView::Instance()->Close(true);
    });
    BackstagePresentation& hand = BackstagePresentation::Of(true);
    hand.CreateCursor();
    StartInteraction();

    PlayersTurnInteraction tap;
    while (!tap.cell && !tap.stopsRoulette) {
      co_yield NEXT_FRAME;
      if (Next() == State::GIVEUP) co_return;
      if (detectsInteraction_) tap = PlayersTurnInteraction::Read();
    }
    StopInteraction();

    const BattleCardPtr card = hand.SelectedCard();
    if (tap.stopsRoulette) {
      AudioManager::PlayAudioEvent(SE::TAP_SELECT());
      tap.cell = ChooseByChance(*card);
      co_yield ConfusePresentation::FixRoulette(*tap.cell);
      co_yield Routine2::Wait(0.3f);
    }
    const Routine2Ptr shown = SendTurn(card, *tap.cell);
    if (!shown) co_return;
    co_yield shown;
    if (!Game().CheckEndOfGame()) co_yield BattleVoice::SayBossVoice(*GetBossCard(), *Game().OpponentsDeck);
  }

  // The choices for the card lie in the battle's registries, where the hand has put them.
  Routine2Ptr SendTurn(const BattleCardPtr& card, Location cell) {
    const double thought = GameTime().RealtimeSinceStartup() - thinkStartTime_;
    Game().BattleKPI.SetElapsedTime(card->UqId, static_cast<float>(thought), Game().TurnCount);
    ComboablePresentation::Dispose(true);
    CharaDetailPresentation::Reset();
    const auto choose = [&] {
      if (IsRedraw(card->Skill_Primary->Type)) {
        Registries().RedrawTargetRegistry.FinalizeRedrawTarget(card->UqId,
                                                               GetCurrentSlotsExceptOne(Deck().BackStage, *card));
      }
      return card;
    };
    return Place(choose, cell, Game().services().Records->GetTurnStartTime());
  }

  // For a confused card: its choices, and its cell.
  Location ChooseByChance(const BattleCard& card) const {
    const auto seedOf = [this](std::string_view id) {
      return RandomSeed(main_.Battle->BattleNO, id, true, Game().TurnCount, Wave());
    };
    const RandomSeed seed = seedOf(card.UqId);
    const ISkillDef& skill = *card.Skill_Primary;
    RegistryFacade& registries = Registries();
    registries.TwinSkillSelectionRegistry.SelectChildAtRandom(card, &seed);
    const bool isConsume3 =
        CanSelectConsumeSoulAmount(skill.Type) && registries.SoulRegistry.RegisterAtRandom(Side(), card.UqId, seed);
    registries.RedrawTargetRegistry.SetRedrawTargetAtRandom(card, GetCurrentSlotsExceptOne(Deck().BackStage, card),
                                                            seed);
    if (IsElementTranfer(skill)) registries.ElementalZoneService.SelectElementalZone(skill.UqId, ElementalZoneType::Ao);

    IBackStagePiece* piece = BackstagePresentation::Of(true).BattleUI().GetBackStagePieceByUqID(card.UqId);
    if (piece && skill.Type != SkillType::SOUL_CONSUMER && registries.SoulRegistry.IsActivated(Side())) {
      piece->SelectConsumeSoul(isConsume3);
    }
    return ConfusionRegistry::DecideLoction(seedOf("1234"), Game().Board().PuttableCells(Side()));
  }

  void StartInteraction() {
    if (ApplicationSettings::IsGameModeQuest())
      menuButton_ = EnemyUIView::Instance()->EnableMenu([this] { OnDownMenu(); });
    if (!BackstagePresentation::Of(true).HasSelectedFigure()) {
      ComboablePresentation::HighlightPuttableCells();
      ComboablePresentation::HighlightBSSkillIcons(true);
    }
    detectsInteraction_ = true;
    GamePiece::SetIsInteraction(true);
    PieceView::SetCanSelect(true);
  }

  void StopInteraction() {
    if (EnemyUIView* hud = EnemyUIView::Instance()) hud->DisableMenu(menuButton_);
    detectsInteraction_ = false;
    PieceView::SetCanSelect(false);
  }

  void OnDownMenu() {
    StopInteraction();
    CharaDetailPresentation::Hide();
    GamePiece::SetIsInteraction(false);
    BattleMenuView::Instance()->Show([this] { ChangeState(State::GIVEUP); }, [this] { StartInteraction(); });
  }

  const double thinkStartTime_ = GameTime().RealtimeSinceStartup();
  bool detectsInteraction_ = false;
  Subscription menuButton_;
};

// --- the computer

class OpponentsTurnState final : public SideTurnState {
 public:
  explicit OpponentsTurnState(BattleMain& main) : SideTurnState(main, false) { GamePiece::SetIsInteraction(true); }

 private:
  Steps Move() override {
    const auto choosing = Choose();
    co_yield choosing.Operation();
    const std::optional<PlaceCommand>& command = ResultOf(choosing);
    if (!command) co_return;
    const auto choose = [&] { return RegisterChoices(Game(), Side(), command->UqId); };
    const Routine2Ptr shown = Place(choose, Location(command->Col, command->Row), command->Time);
    if (shown) co_yield shown;
  }

  // Nothing: the player has given up waiting for the service that scores moves.
  Task<std::optional<PlaceCommand>> Choose() const {
    if (!BattleContext::Instance().AdvancedGameAI.ReqiredPutPiece(Wave())) {
      const GameAI computer(ApplicationSettings::GetGameMode(), Environment().HasCustomOrder(), nullptr);
      Task<PlaceCommand> searching = computer.PutPiece(Game());
      co_return co_await searching;
    }
    for (bool isRetry = false;; isRetry = true) {
      std::string failure;
      try {
        Task<PlaceCommand> asking = PutPieceByAdvancedGameAI(isRetry);
        co_return co_await asking;
      } catch (const AIServerException& error) {
        failure = error.what();
      }
      Alert& alert =
          Alert::Create(std::nullopt, ToMessage(BattleMessage::AdvancedAIProblem), "再接続する", "あきらめる");
      Task<int> deciding = alert.WaitUntilSelected();
      const int answer = co_await deciding;
      EnemyUIView::Instance()->HideThinking();
      if (answer != AlertIndex::NEGATIVE) continue;
      BattleErrorRegistory::RegisterError(AIServerException(failure));
      co_return std::nullopt;
    }
  }

  Task<PlaceCommand> PutPieceByAdvancedGameAI(bool isRetry) const {
    BattleContext& context = BattleContext::Instance();
    EnemyUIView::Instance()->ShowThinking();
    Task<PlaceCommand> asking = context.AdvancedGameAI.PutPiece(
        {Game(), *Application::Services().Resolve<IMoveScoringService>(), AdvancedGameAI::KifuMode(Environment()),
         Game().services().Records->ToJson(),
         context.GameBoardRegistry.Definition(Environment().GetEnvByWaveId(Wave()).BoardId), isRetry});
    PlaceCommand command = co_await asking;
    EnemyUIView::Instance()->HideThinking();
    co_return command;
  }
};

}  // namespace

std::unique_ptr<BattleState> MakePlayersTurnState(BattleMain& main) {
  return std::make_unique<PlayersTurnState>(main);
}

std::unique_ptr<BattleState> MakeOpponentsTurnState(BattleMain& main) {
  return std::make_unique<OpponentsTurnState>(main);
}

}  // namespace game
