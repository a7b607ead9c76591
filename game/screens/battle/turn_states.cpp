// One turn of either side: a pass, or the draw and then a placement, which the player taps, the computer chooses or
// the other client sends.

#include "engine/draw/camera.h"
#include "engine/draw/hits.h"
#include "engine/run/container.h"
#include "engine/run/time.h"
#include "game/base/crash_report.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/invalid_place_exception.h"
#include "game/battle/guide/battle_scenario.h"
#include "game/battle/opponent/game_ai.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/screens/battle/guide/battle_guide.h"
#include "game/screens/battle/online_scene.h"
#include "game/screens/battle/online_views.h"
#include "game/screens/battle/states.h"
#include "game/services/app/application.h"
#include "game/services/app/application_settings.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/online/own_move.h"
#include "game/services/sdk/device_bridges.h"
#include "game/services/server/endpoints.h"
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
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_setup.h"
#include "game/stage/shows/combo_hints.h"
#include "game/stage/shows/confusion.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {
namespace {

// The course of a turn that both sides share. Start() draws, then runs either Move() or Pass(),
// and at last picks the next state, so a subclass supplies just Move(). Side() decides whose deck,
// hand and registries the helpers work on, which is why they serve both subclasses unchanged.
class SideTurnState : public BattleState {
 public:
  SideTurnState(BattleMain& main, bool isPlayers) : BattleState(main), isPlayers_(isPlayers) {}
  // The menu's callbacks capture this state, so the menu must not stay open after it is gone.
  ~SideTurnState() override { CloseBattleMenu(); }

  // Steps are run one after the other, each co_yield waiting for its routine. The order matters:
  // the draw can decide the battle, and it can fill an empty hand, so the choice between result,
  // move and pass comes after it.
  Steps Start() final {
    Game().SetTurnStartTime();
    if (main_.Online()) co_yield main_.Online()->StartTurn(isPlayers_);
    // What stands inside may happen once a turn. Run again, it would count the turn twice and draw
    // one card too many.
    if (!Game().IsAlreadyDrawnThisTurn()) {  // it has when a give-up was taken back
      if (isPlayers_) Game().BattleKPI.AddTurnCount();
      if (BossSpeaksNow()) co_yield ShowOpeningLines();
      // Without a cell to place on, a side passes without drawing, even if its deck still holds
      // cards.
      if (!Deck().IsEmpty() && Game().Board().HasPuttableCell(Side())) co_yield Draw();
    }

    // With a result already there, neither Move() nor Pass() runs, so the turn is counted here
    // before the short wait.
    if (main_.Battle->HasResult()) {
      ++Game().TurnCount;
      co_yield Routine2::Wait(1);
    } else if (Game().Board().HasPuttableCell(Side()) && !Hand().empty()) {
      co_yield Move();
    } else {
      co_yield Pass();
    }
    // Move() may have left with GIVEUP chosen in the menu. NextState() would overwrite that
    // choice, so it runs just when nothing has been chosen yet.
    if (Next() == State::UNKNOWN) NextState();
  }

 protected:
  virtual Steps Move() = 0;

  Region Side() const { return isPlayers_ ? Game().PlayersRegion() : Game().OpponentsRegion(); }
  BattleDeck& Deck() const { return Game().GetDeckByRegion(Side()); }
  BattleCardList Hand() const { return Deck().BackStage.Entries(Game().Model().SkillActivityRegistry, Side()); }
  RegistryFacade& Registries() const { return Game().Model().Registries; }

  // Lets the HUD button and the back key open the same menu. The caller's open runs once the menu
  // is shown and close is handed to the menu, so a state can halt its own input meanwhile. Online
  // the menu gets an empty function in place of quit, so it cannot lead to GIVEUP from here.
  void EnableMenu(std::function<void()> open, std::function<void()> close) {
    const auto show = [this, open = std::move(open), close = std::move(close)] {
      const auto quit = [this] { ChangeState(State::GIVEUP); };
      BattleMenuView::Instance()->Show(main_.Online() ? std::function<void()>() : quit, close);
      CharaDetailPresentation::Hide();
      GamePiece::SetIsInteraction(false);
      open();
    };
    menuButton_ = EnemyUIView::Instance()->EnableMenu(show);
    // An alert takes precedence over the key. Otherwise the key closes a menu that is shown, and
    // opens one just while menuButton_ holds a subscription, so it follows the state of the
    // button.
    backKey_ = HardKeyInputService::RegisterBackEvent([this, show] {
      if (CanvasAlert::IsActive()) return;
      if (BattleMenuView::IsShow())
        BattleMenuView::Instance()->Close(true);
      else if (menuButton_)
        show();
    });
  }

  // The destructor comes through here too, at a time when the HUD may already be gone, hence the
  // null test.
  void DisableMenu() {
    if (EnemyUIView* hud = EnemyUIView::Instance()) hud->DisableMenu(menuButton_);
  }

  void CloseBattleMenu() {
    DisableMenu();
    if (BattleMenuView::IsShow()) BattleMenuView::Instance()->Close(false);
  }

  // The registration is handed over as a function instead of being run here, so that an error it
  // throws is caught by the overload below and ends the battle in the same way as a refused cell.
  Routine2Ptr Place(const PlaceCommand& command) {
    const auto choose = [&] { return RegisterChoices(Game(), Side(), command.UqId); };
    return Place(choose, Location(command.Col, command.Row), command.Time);
  }

  // Changes the model at once, and gives what shows it. Null when the rules refuse, which ends the battle.
  Routine2Ptr Place(const std::function<BattleCardPtr()>& choose, Location cell, int time) {
    // The card's choices are registered first, so that they are in place when PutPiece() changes
    // the model. All of this happens during the call itself; what the caller still has to yield is
    // the showing of it.
    try {
      const BattleCardPtr card = choose();
      const Routine2Ptr shown = Game().PutPiece(Side(), card, cell, TraverseContext::NORMAL, time);
      // The placement is already in the model, so the snapshot names the other side's turn as the
      // one to go on with. Naming this side would let it move twice.
      main_.RecordSnapshoot(OthersTurn(), RecoveryState::NORMAL_RECOVERING, true);
      StageTurns::LeaveHand(*card, isPlayers_);
      return Routine2::Serial({shown, StageTurns::Settle()});
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
      // An error that is no refusal gives 5001 for either side. A refused placement gives 5016 on
      // the player's turn and 5017 on the opponent's. Online, an error on the opponent's turn is
      // reported to the server as well, whichever code it has.
      const bool isRefused = dynamic_cast<const InvalidPlaceException*>(&error) != nullptr;
      const char* code = !isRefused ? "5001" : isPlayers_ ? "5016" : "5017";
      BattleErrorRegistory::RegisterError(std::runtime_error(ToMessage(BattleMessage::InvalidPutPiece, {code})));
      if (!isPlayers_ && main_.Online()) Endpoints::PvPBattleProblemReportAPI(main_.Battle->BattleNO, code).SendLog();
      return nullptr;
    }
  }

 private:
  State OthersTurn() const { return isPlayers_ ? State::OPPONENT_TURN : State::PLAYERS_TURN; }

  // Compares for equality, so the lines come on exactly one turn count of the first wave: 11 in
  // the first-play mode, 1 otherwise. Which side has that turn makes no difference.
  bool BossSpeaksNow() const {
    return Wave() == 1 && Game().TurnCount == (ApplicationSettings::IsGameModeFirstPlay() ? 11 : 1);
  }

  Steps ShowOpeningLines() const {
    if (ApplicationSettings::IsGameModeFirstPlay()) AudioManager::PlayAudioEvent(SE::FIRST_BATTLE_VOICE1);
    co_yield BossSerif(Environment().BossSerif.GetSerifBefore());
    co_yield CountView::ShowAll();
  }

  Steps Draw() const {
    if (isPlayers_) VibrateService::TurnVibrate();
    // Wrapped in Lazy, the draw from the deck is left to the moment when the staging runs it, not
    // done while this line builds the routine.
    const Routine2Ptr draw = Routine2::Lazy([this] { return Game().Draw(Side(), TraverseContext::NORMAL); });
    co_yield StageTurns::Staging(draw);
    // The drawn card can end the battle. The result updated here is what Start() looks at next,
    // and hints are set up just for a player whose battle goes on.
    if (!Game().UpdateBattleResult(IsLastWave()) && isPlayers_) InitializeHints();
  }

  // A new player is to place his third card. Where a script tells the cell, it is the only one that is lit.
  void InitializeHints() const {
    // Indexing the third card needs at least three entries. With two cards, or outside the
    // first-play mode, the hints cover the whole hand; with three or more in that mode they cover
    // cards[2] alone. Without a guide or a prescribed move, cell stays empty and no single cell is
    // singled out.
    const BattleCardList& cards = Deck().BackStage.AllEntries();
    BattleGuide* guide = CurrentGuide();
    const std::optional<PlaceCommand> move = guide ? guide->PrescribedMove() : std::nullopt;
    const auto cell = move ? std::optional(Location{move->Col, move->Row}) : std::nullopt;
    if (!ApplicationSettings::IsGameModeFirstPlay() || cards.size() < 3)
      return ComboablePresentation::Initialize(Game(), Hand(), cell);
    ComboablePresentation::Initialize(Game(), {cards[2]}, cell);
    ComboablePresentation::UpdateCellColor(cards[2], true);
  }

  // The menu and the card details are put away first, so that nothing lies over the message. The
  // model passes after the alert has closed itself, when its callback completes the task awaited
  // here.
  Steps Pass() {
    CloseBattleMenu();
    CharaDetailPresentation::Hide();
    GamePiece::SetIsInteraction(false);
    const CompletionSource<> read;
    Alert::CreateAutoClose(std::nullopt, isPlayers_ ? "あなたはパスです" : "相手はパスです", 3,
                           [read] { read.SetResult(); });
    co_yield read.GetTask().Operation();
    co_yield Game().Pass(TraverseContext::NORMAL);
    co_yield StageTurns::Settle();
  }

  // The order of the tests matters, because UpdateBattleResult() changes the battle as well as
  // answering. It is reached just when no error is registered and no result is set.
  void NextState() {
    const bool isOver =
        BattleErrorRegistory::IsInvalidBattle() || main_.Battle->HasResult() || Game().UpdateBattleResult(IsLastWave());
    ChangeState(isOver ? State::END : OthersTurn());
  }

  const bool isPlayers_;
  Subscription menuButton_, backKey_;
};

// --- the player

// What a finger that comes down in this frame asks for.
struct PlayersTurnInteraction {
  // Set by a tap on the ConfusedSubmit button or on a puttable cell while the roulette runs. In
  // both cases cell stays empty.
  bool stopsRoulette = false;
  std::optional<Location> cell = {};  // on which the selected piece may be placed

  // An empty value means that the tap asks for nothing. That is the answer unless a touch has
  // begun in this very frame, no detail view, alert or chat is open, and a card is selected in the
  // hand.
  static PlayersTurnInteraction Read() {
    const KWEventSystem* touches = KWEventSystem::Instance();
    if (!touches || !KWEventSystem::HasTouch() || touches->GetPhase() != TouchPhase::Began) return {};
    if (CharaDetailView::IsShow() || CanvasAlert::IsActive() || ChatPresentation::IsChatOpened()) return {};
    if (!BackstagePresentation::Of(true).HasSelectedFigure()) return {};

    const Vector2 position = KWEventSystem::GetPosition();
    const bool isRoulette = ConfusePresentation::IsDoingRoulette();
    // A button swallows the tap: the cell behind it is not looked at, even when the button means
    // nothing here.
    if (const KWButton* button = touches->ButtonAt(position)) {
      return {isRoulette && button->Object().GetComponentInParent<ConfusedSubmit>() != nullptr};
    }
    const GameBoardCellView* cell = CheckCellHit(position);
    if (!cell || !ComboablePresentation::CanPutPiece(*cell)) return {};
    // The tapped cell is dropped on purpose, since chance picks the cell for a confused card.
    if (isRoulette) return {true};
    return {false, cell->Location()};
  }

  // Looks at the first hit alone. If that object does not belong to a cell, the tap counts as a
  // miss, even when a later hit would be one.
  static const GameBoardCellView* CheckCellHit(Vector2 position) {
    const std::vector<RayHit> hits = CastRay(CameraWork::Camera()->ScreenRay(position));
    return hits.empty() ? nullptr : hits.front().object->GetComponentInParent<GameBoardCellView>();
  }
};

// Waits frame by frame until decision_ is filled. A tap fills it through Take(), and online the
// end of the time fills it through Timeout(); both go through Decide(), which shuts off further
// input. Only then does Move() change the model.
class PlayersTurnState final : public SideTurnState {
 public:
  explicit PlayersTurnState(BattleMain& main) : SideTurnState(main, true) {}

  ~PlayersTurnState() override {
    StopInteraction();
    if (IBattleUI* hud = UIView::GetUI(true)) hud->HideCursor();  // when the program ends it may have gone first
  }

 private:
  struct Decision {
    BattleCardPtr card;
    Location cell;
    // Empty for a card that is not confused, which skips the roulette steps in Move(). 0 stops a
    // roulette that is already running; 1.5 lets one run for a moment when the time ran out before
    // it had started.
    std::optional<float> rouletteSeconds;  // of a confused card: how much longer it runs
  };

  Steps Move() override {
    if (main_.Online()) {
      // Filled before StartInteraction(), which tests online_ to decide whether the menu is
      // offered.
      online_.emplace([this] { Timeout(); });
      co_yield online_->WaitStartPvPInteraction();
    }
    BackstagePresentation::Of(true).CreateCursor();
    StartInteraction();
    while (!decision_) {
      co_yield NEXT_FRAME;
      // Set by the menu's quit. Leaving without a placement keeps GIVEUP as the next state.
      if (Next() == State::GIVEUP) co_return;
      if (online_) online_->ThrowIfFailed();
      // Off while the menu is open. A timeout that decided during this frame's wait has cleared it
      // too, so a tap in the same frame cannot decide a second time.
      if (detectsInteraction_) Take(PlayersTurnInteraction::Read());
      if (refusal_) {
        // Emptied before the reaction is shown, or the next round of the loop would react to the
        // same refusal again.
        const BattleGuide::Refusal refusal = *std::exchange(refusal_, std::nullopt);
        co_yield React(refusal);
        if (refusal.hasLost) co_return;
      }
    }

    // The cell has been settled already; the roulette just comes to rest on it. The pause after it
    // lets the player see where it stopped before the card is placed.
    if (decision_->rouletteSeconds) {
      AudioManager::PlayAudioEvent(SE::TAP_SELECT());
      if (*decision_->rouletteSeconds > 0) co_yield Routine2::Wait(*decision_->rouletteSeconds);
      co_yield ConfusePresentation::FixRoulette(decision_->cell);
      co_yield Routine2::Wait(0.3f);
    }
    // Null means that the error is already registered, so there is nothing to show and Start()
    // goes on to choose the next state.
    const Routine2Ptr shown = SendTurn(decision_->card, decision_->cell);
    if (!shown) co_return;
    co_yield shown;
    if (!Game().CheckEndOfGame()) co_yield BattleVoice::SayBossVoice(*GetBossCard(), *Game().OpponentsDeck);
    if (online_) co_yield online_->WaitAllowNextState();
  }

  // A tap that stops the roulette has no cell, so it decides and returns at the second line. A tap
  // on a cell is first put to the guide; if that refuses, just refusal_ is set, nothing is
  // decided, and Move() shows the reaction.
  void Take(const PlayersTurnInteraction& tap) {
    const BattleCardPtr card = BackstagePresentation::Of(true).SelectedCard();
    if (tap.stopsRoulette) Decide({card, ChooseByChance(*card), 0});
    if (!tap.cell) return;
    if (BattleGuide* guide = CurrentGuide()) refusal_ = guide->Refuse(*card, *tap.cell);
    if (!refusal_) Decide({card, *tap.cell, std::nullopt});
  }

  // To a move that a lesson does not allow. Nothing has happened yet.
  Steps React(BattleGuide::Refusal refusal) {
    // No tap may count while the reaction is shown. After a refusal that does not lose, input
    // comes back and the player tries again; after one that does, it stays off, the hand is
    // unselected and the battle is ended.
    StopInteraction();
    co_yield WaitForPlayer(refusal.reaction);
    if (!refusal.hasLost) co_return StartInteraction();
    BackstagePresentation::Of(true).UnSelectGameFigure();
    BackstagePresentation::Of(true).UnSelectGameFigureEvenLocked();
    ComboablePresentation::Dispose(true);
    BattleScenario::ForceEndBattle(Game(), false);
  }

  void Timeout() {
    BackstagePresentation& hand = BackstagePresentation::Of(true);
    const auto [card, cell] = ChooseMoveAtTimeout(Game());
    // Read before the selection and Update() below, which hand the presentation another card and
    // may change the answer.
    const bool wasRunning = ConfusePresentation::IsDoingRoulette();
    hand.RemoveCursor();
    hand.SelectGameFigure(card->UqId);
    ConfusePresentation::Update(card->UqId);
    if (!Registries().ConfusionRegistry.IsConfusing(card->UqId)) return Decide({card, cell, std::nullopt});
    // Called for the choices it registers. Its cell is not used; the one from
    // ChooseMoveAtTimeout() stands.
    ChooseByChance(*card);
    Decide({card, cell, wasRunning ? 0 : 1.5f});
  }

  // Online it is on its way from now on.
  void Decide(Decision decision) {
    // Input ends before anything is stored, so a decision is not followed by another. After the
    // move the parameter is spent, so the call below reads decision_.
    StopInteraction();
    CloseBattleMenu();
    decision_ = std::move(decision);
    if (online_) online_->Place(Game(), *decision_->card, decision_->cell);
  }

  // The choices for the card lie in the battle's registries, where the hand has put them.
  Routine2Ptr SendTurn(const BattleCardPtr& card, Location cell) {
    const double thought = GameTime().RealtimeSinceStartup() - thinkStartTime_;
    Game().BattleKPI.SetElapsedTime(card->UqId, static_cast<float>(thought), Game().TurnCount);
    ComboablePresentation::Dispose(true);
    CharaDetailPresentation::Reset();
    if (online_) return Place(online_->Command());  // just as the other client does
    // Redraw targets are the slots other than the card's own, and are finalized at the last moment
    // before the placement. Being inside choose, a failure here is caught by Place().
    const auto choose = [&] {
      if (IsRedraw(card->Skill_Primary->Type)) {
        Registries().RedrawTargetRegistry.FinalizeRedrawTarget(card->UqId,
                                                               GetCurrentSlotsExceptOne(Deck().BackStage, *card));
      }
      return card;
    };
    return Place(choose, cell, Game().services().Records->GetTurnStartTime());
  }

  // Where a confused card goes.
  Location ChooseByChance(const BattleCard& card) const {
    // The seed takes the battle's number, an id, the turn and the wave, so the same card in the
    // same turn gives the same inputs. The choices use the card's id; the cell uses a fixed one
    // and so does not depend on which card is placed.
    const auto seedOf = [this](std::string_view id) {
      return RandomSeed(main_.Battle->BattleNO, id, true, Game().TurnCount, Wave());
    };
    const RandomSeed seed = seedOf(card.UqId);
    const ISkillDef& skill = *card.Skill_Primary;
    RegistryFacade& registries = Registries();
    registries.TwinSkillSelectionRegistry.SelectChildAtRandom(card, &seed);
    // The amount is registered just for a skill that lets it be selected; for others the second
    // half is not run and the value is false.
    const bool isConsume3 =
        CanSelectConsumeSoulAmount(skill.Type) && registries.SoulRegistry.RegisterAtRandom(Side(), card.UqId, seed);
    registries.RedrawTargetRegistry.SetRedrawTargetAtRandom(card, GetCurrentSlotsExceptOne(Deck().BackStage, card),
                                                            seed);
    if (IsElementTranfer(skill)) registries.ElementalZoneService.SelectElementalZone(skill.UqId, ElementalZoneType::Ao);

    IBackStagePiece* piece = BackstagePresentation::Of(true).BattleUI().GetBackStagePieceByUqID(card.UqId);
    // Shows the chosen amount on the piece in the hand. A missing piece is skipped, and the
    // registered choice holds all the same.
    if (piece && skill.Type != SkillType::SOUL_CONSUMER && registries.SoulRegistry.IsActivated(Side())) {
      piece->SelectConsumeSoul(isConsume3);
    }
    return ConfusionRegistry::DecideLoction(seedOf("1234"), Game().Board().PuttableCells(Side()));
  }

  // Runs at the start, after a refusal that does not lose, and when the menu closes. Opening the
  // menu ends the button's subscription through StopInteraction(), so each new start subscribes
  // again. The general highlights are left out when a card is already selected.
  void StartInteraction() {
    if (ApplicationSettings::IsGameModeQuest() || online_) {
      EnableMenu([this] { StopInteraction(); }, [this] { StartInteraction(); });
    }
    if (!BackstagePresentation::Of(true).HasSelectedFigure()) {
      ComboablePresentation::HighlightPuttableCells();
      ComboablePresentation::HighlightBSSkillIcons(true);
    }
    detectsInteraction_ = true;
    GamePiece::SetIsInteraction(true);
    PieceView::SetCanSelect(true);
  }

  void StopInteraction() {
    DisableMenu();
    detectsInteraction_ = false;
    PieceView::SetCanSelect(false);
  }

  // Taken when the state is made, so the time reported in SendTurn() also covers the opening
  // lines, the draw and any roulette.
  const double thinkStartTime_ = GameTime().RealtimeSinceStartup();
  bool detectsInteraction_ = false;
  std::optional<Decision> decision_;
  std::optional<BattleGuide::Refusal> refusal_;
  // Empty offline. The rest of the class tests it to tell the two kinds of battle apart.
  std::optional<OnlineTurn> online_;
};

// --- the opponent

class OpponentsTurnState final : public SideTurnState {
 public:
  // Starts in the constructor, so pieces can be looked at, and online the menu opened, while the
  // opponent is still drawing.
  explicit OpponentsTurnState(BattleMain& main) : SideTurnState(main, false) { StartInteraction(); }

 private:
  void StartInteraction() {
    GamePiece::SetIsInteraction(true);
    if (main_.Online()) EnableMenu([this] { DisableMenu(); }, [this] { StartInteraction(); });
  }

  Steps Move() override {
    PlaceCommand command;
    if (main_.Online()) {
      const Routine2Ptr recording = ComboablePresentation::RecordSkillLocations(Game(), Hand());
      co_yield recording;
      co_yield PvP::Instance().Game_Opponent(command);
    }
    // True offline, and online when the wait above has brought no command. The computer then moves
    // for the opponent.
    if (!command.HasCommand()) {
      const auto choosing = Choose();
      co_yield choosing.Operation();
      if (!ResultOf(choosing)) co_return;
      command = *ResultOf(choosing);
    }
    CloseBattleMenu();
    // Opening the menu switches this off, and the turn may have closed it before the player did,
    // so it is switched on again.
    GamePiece::SetIsInteraction(true);
    const Routine2Ptr shown = Place(command);
    if (shown) co_yield shown;
  }

  // Nothing: the player has given up waiting for the service that scores moves.
  Task<std::optional<PlaceCommand>> Choose() const {
    if (!BattleContext::Instance().AdvancedGameAI.ReqiredPutPiece(Wave())) {
      const GameAI computer(ApplicationSettings::GetGameMode(), Environment().HasCustomOrder(), CurrentGuide());
      co_return co_await computer.PutPiece(Game());
    }
    for (bool isRetry = false;; isRetry = true) {
      // Kept outside the handler because C++ does not allow co_await inside a catch block, and the
      // alert below has to be awaited. Errors of other types are not caught and leave the loop.
      std::string failure;
      try {
        EnemyUIView::Instance()->ShowThinking();
        PlaceCommand command = co_await AskMoveScoringService(Game(), isRetry);
        EnemyUIView::Instance()->HideThinking();
        co_return command;
      } catch (const AIServerException& error) {
        failure = error.what();
      }
      Alert& alert =
          Alert::Create(std::nullopt, ToMessage(BattleMessage::AdvancedAIProblem), "再接続する", "あきらめる");
      const int answer = co_await alert.WaitUntilSelected();
      EnemyUIView::Instance()->HideThinking();
      if (answer != AlertIndex::NEGATIVE) continue;
      // Registered so that NextState() ends the battle, as Move() returns without a placement.
      BattleErrorRegistory::RegisterError(AIServerException(failure));
      co_return std::nullopt;
    }
  }
};

}  // namespace

// Gathers what the service needs for one move: the game, its record as JSON and the definition of
// the board that belongs to the current wave. Errors pass through to the caller, which decides
// whether to ask again.
Task<PlaceCommand> AskMoveScoringService(const GameMaster& game, bool isRetry) {
  BattleContext& context = BattleContext::Instance();
  const BattleEnvironment& environment = context.BattleEnvironment;
  return context.AdvancedGameAI.PutPiece(
      {game, *Application::Services().Resolve<IMoveScoringService>(), AdvancedGameAI::KifuMode(environment),
       game.services().Records->ToJson(),
       context.GameBoardRegistry.Definition(environment.GetEnvByWaveId(game.Battle->WaveID).BoardId), isRetry});
}

// The state classes are local to this file, so other code gets them through these two functions as
// plain BattleState objects.
std::unique_ptr<BattleState> MakePlayersTurnState(BattleMain& main) {
  return std::make_unique<PlayersTurnState>(main);
}

std::unique_ptr<BattleState> MakeOpponentsTurnState(BattleMain& main) {
  return std::make_unique<OpponentsTurnState>(main);
}

}  // namespace game
