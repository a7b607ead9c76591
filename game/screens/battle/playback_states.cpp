// A recorded online game is watched: the rules play it again from its decks, its placements and its choices.

#include <algorithm>

#include "engine/run/container.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/base/numbers/chance.h"
#include "game/base/text/json_node_utils.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/device_type.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/gimmic.h"
#include "game/battle/setup/skill_group_recovery.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/models/modes/viewing.h"
#include "game/screens/battle/end_state.h"
#include "game/screens/battle/lent_views.h"
#include "game/screens/battle/online_views.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/device_setting.h"
#include "game/services/online/pvp.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/gimmic_views.h"
#include "game/stage/hud/battle_menu.h"
#include "game/stage/playback/playback_presentation.h"
#include "game/stage/results/clear_view.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/camera_work.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/stage_setup.h"
#include "game/stage/shows/combo_hints.h"
#include "game/stage/shows/confusion.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/notices.h"
#include "game/ui/widgets/motion/floating.h"

namespace game {
namespace {

KihuPlaybackModel& Playback() {
  return BattleContext::Instance().KihuPlaybackModel;
}

// --- the set-up

// The two players become those of an online battle without a connection.
class RecordedPlayers final : public IPlaybackVersus {
 public:
  void Initialize(PvPReadyType type, const Player& player, const Player& opponent) override {
    PvP::Instance().Initialize(
        {.IsHost = !Playback().UseGuestView(), .PvPTypeDetail = type, .Player = Of(player), .Opponent = Of(opponent)});
  }
  void SetCupBattleInfo(CupStanding host, CupStanding guest) override {
    PvP& pvp = PvP::Instance();
    for (const auto& [shown, told] : {std::pair{&pvp.Host, host}, {&pvp.Guest, guest}}) {
      shown->ContinuousWinCount = told.ContinuousWins;
      shown->Ranking = told.Ranking;
    }
  }
  void SetGloryModeBattleInfo(int hostWins, int hostLosses, int guestWins, int guestLosses) override {
    PvP::Instance().Host = {.WinCount = hostWins, .LoseCount = hostLosses};
    PvP::Instance().Guest = {.WinCount = guestWins, .LoseCount = guestLosses};
  }

 private:
  static BattlePlayer Of(const Player& player) {
    const JsonNode told = JsonNode::Object({{"class", player.ClassMatchId}, {"rank", player.LastClassRankId}});
    return {.Name = player.Name,
            .ClassMatchId = AppModel::ParseEnum(told, "class", ClassMatchId::UNKNOWN),
            .LastClassRankId = AppModel::ParseEnum(told, "rank", ClassRankId::UNKNOWN),
            .DeckKind = player.DeckKind};
  }
};

void AskForGame(const PlaybackAPIIn& request, std::function<void(PlaybackAPIOut)> success,
                std::function<void(std::string_view)> failure) {
  const auto answered = [=](const JsonNode& data) {
    try {
      success(PlaybackAPIOut(data));
    } catch (const JsonError& error) {
      CrashReportHelper::LogException(error);
      failure(KihuPlaybackIssue(request.PvPBattleNo).what());
    }
  };
  Endpoints::ViewingWatchAPI(request.PickUpTerm, request.PvPBattleNo, request.Vote)
      .Send(answered, [failure](const APIError& error) { failure(error.Message); });
}

std::shared_ptr<BattleDeck> BuildRecordedDeck(bool isHost) {
  const auto generator = Application::Services().Resolve<CardGeneratorFacade>();
  BattleCardList cards;
  for (const JsonNode& record : Playback().GetDeckInDrawOrder(isHost)) {
    BattleCard& card = *cards.emplace_back(generator->CreateBattleCard(Playback().ApiOut.GetCardJsonByUqId(record)));
    card.ATK = JsonNodeUtils::ToValue(record["atk"], card.ATK);
    card.HP = JsonNodeUtils::ToValue(record["hp"], card.HP);
    ModelConvertor::ApplyBadges(card, Playback().SkillAdjusts, LoopState<SkillBadgeRegistry>());
  }
  if (cards.empty()) throw std::runtime_error("マスターと棋譜のデッキが不整合");
  const std::string leader = cards.front()->UqId;
  return std::make_shared<BattleDeck>(1, leader, std::move(cards));
}

class KihuPlaybackSetupState final : public BattleState {
 public:
  using BattleState::BattleState;

  Steps Start() override {
    const auto answer = std::make_shared<std::optional<PlaybackAPIOut>>();
    co_yield CallPlaybackAPI(AskForGame, Playback().PlaybackAPIIn, std::bind_front(Keep, answer), RegisterError);
    if (!*answer) co_return ChangeState(State::END);
    Register(std::move(**answer));

    const Task<std::string> loading = MainBattleBridge::InitializePvPBoard(Playback().BoardId);
    co_yield loading.Operation();
    if (!ResultOf(loading).empty()) {
      RegisterError("盤面の取得に失敗しました：" + Playback().BoardId);
      co_return ChangeState(State::END);
    }
    RegisterDecks();
    StartGame();

    co_yield BattleWarmup::InitializeSwfBundles_PvPCommon();
    ApplicationLock::HideIndicator();
    Overlay2DCamera::ActivateSafeArea(true);
    PvPLoadingView::SetNavLabel("観戦準備");
    co_yield PvPLoadingView::Show();
    StartRecording();
    PlayBattleBGM();
    Playback().Log.StartLog(Playback());
    ChangeState(State::SETUP);
  }

 private:
  static void Keep(const std::shared_ptr<std::optional<PlaybackAPIOut>>& place, PlaybackAPIOut answer) {
    *place = std::move(answer);
  }
  static void RegisterError(std::string_view message) {
    BattleErrorRegistory::RegisterError(std::runtime_error(std::string(message)));
  }

  static void Register(PlaybackAPIOut answer) {
    RecordedPlayers players;
    const std::string now = NumberText(static_cast<std::int64_t>(APIClock::Now()));
    Playback().Register(std::move(answer),
                        {Environment(), players, now, MathUtils::RandomShare(), DeviceSetting::ExcitementEnabled()});
  }

  // Nothing is shuffled, so each card gets the uqid that it had, and with it its chance.
  static void RegisterDecks() {
    BattleContext& context = BattleContext::Instance();
    const auto host = BuildRecordedDeck(true), guest = BuildRecordedDeck(false);
    const bool isGuestViewed = Playback().UseGuestView();
    context.DeckRegistry.RegisterPlayersDecks(1, isGuestViewed ? *guest : *host, false, {context.MasterUqidRegistry});
    context.DeckRegistry.RegisterEnemyDecks(isGuestViewed ? *host : *guest, false, {context.MasterUqidRegistry});
    LoopState<SkillBadgeRegistry>().ConvertUqId(
        [&context](const std::string& uqId) { return context.MasterUqidRegistry.ToGenaratedUqid(uqId); });
  }

  void StartGame() const {
    Environment().RegisterBoardInfo(Playback().StageAssetId, Playback().BoardId);
    main_.GameStart();
    main_.Battle->Start(Playback().BattleNo(), false);
    Game().SetPlayerInitiative(KihuPlaybackGameInitiative(Playback()).DecideAttackFirst());
    Game().SetDeckRegion();
    Playback().SetupExtraHp(Game());
    SkillGroupIdRegistry::Recovery(Game(), BattleContext::Instance().DeckRegistry.EnemysDecks);
    Gimmic::SetupGimmicModels(Game(), &Gimmic::Presentation());
  }

  // The replay writes a record of its own, against which the log holds the given one.
  void StartRecording() const {
    Game().OnPreparePvEBattle({.IsHost = !Playback().UseGuestView(),
                               .IsOpponentNPC = true,
                               .PlayerID = std::to_string(Environment().UserId),
                               .StageAssetID = Playback().StageAssetId,
                               .BattleID = NumberText(Wave()),
                               .BoardId = Playback().BoardId,
                               .IsPvP = true});
  }
};

// --- one turn

class KihuPlaybackState final : public BattleState {
 public:
  using BattleState::BattleState;
  ~KihuPlaybackState() override { KihuPlaybackPresentation::SetupMenuButton(nullptr); }

  Steps Start() override {
    EngineUtils::ScreenSleepTimeOut(-1);
    KihuPlaybackPresentation::SetupMenuButton([&main = main_] { OnDownMenu(main); });
    GamePiece::SetIsInteraction(!BattleMenuView::IsShow());
    DumpStatus();
    KihuPlaybackPresentation::InitializeAudience();
    KihuPlaybackPresentation::PlayGaya(GayaContext::TurnStart, Game(), isPlayers_);

    const auto draw = [this] { return Draw(); };
    if (CanPlace()) co_yield StageTurns::Staging(Routine2::Lazy(draw));
    if (Game().UpdateBattleResult(true)) {
      ++Game().TurnCount;
      co_yield Routine2::Wait(1);
    } else if (CanPlace() && !Hand().empty()) {
      co_yield SelectAndPlace();
    } else {
      co_yield Pass();
    }
    NextState();
  }

 private:
  Region Side() const { return isPlayers_ ? Game().PlayersRegion() : Game().OpponentsRegion(); }
  bool CanPlace() const { return !Game().GetDeckByRegion(Side()).IsEmpty() && Game().Board().HasPuttableCell(Side()); }
  BattleCardList Hand() const {
    return Game().GetBackStage(Side()).Entries(Game().Model().SkillActivityRegistry, Side());
  }

  void DumpStatus() const {
    const auto hpOf = [](const BattleDeck& deck) {
      return KihuPlaybackLog::HP{deck.CurrentHP + deck.CurrentExtraHp(), deck.TotalHP};
    };
    Playback().Log.LogTurnStatus(Playback(), turn_, hpOf(*Game().PlayersDeck), hpOf(*Game().OpponentsDeck));
    Playback().Log.LogDraw(Playback(), turn_);
  }

  Steps Draw() const {
    if (const std::string_view sky = Playback().GetSetRecord(turn_)["hs"].Value(); !sky.empty()) {
      Game().Model().Registries.HoroscopeService.ForceSetHoroscopeStatus(
          Side(), sky == "d" ? HoroscopeStatus::DIURNAL : HoroscopeStatus::NOCTURNAL);
    }
    return Routine2::Serial({Game().Draw(Side(), TraverseContext::NORMAL), StageTurns::Settle()});
  }

  Steps Pass() const {
    Playback().Log.Pass();
    const CompletionSource<> read;
    Alert::CreateAutoClose(std::nullopt, Side() == Region::BLACK ? "先攻はパスです" : "後攻はパスです", 3,
                           [read] { read.SetResult(); });
    co_yield read.GetTask().Operation();
    co_yield Game().Pass(TraverseContext::NORMAL);
    co_yield StageTurns::Settle();
  }

  // Null, and the battle's error, when the record does not say which.
  BattleCardPtr RecordedCard() const {
    try {
      const std::string_view uqId = Playback().CharaIndentifierToUqid(Playback().GetPutCharaIndentifier(turn_));
      if (BattleCardPtr card = Game().GetBackStage(Side()).GetCardByUqId(uqId)) return card;
      throw KihuPlaybackIssue(Playback().BattleNo());
    } catch (const KihuPlaybackIssue& issue) {
      CrashReportHelper::LogException(issue);
      BattleErrorRegistory::RegisterError(issue);
      return nullptr;
    }
  }

  Steps SelectAndPlace() {
    const BattleCardPtr card = RecordedCard();
    if (!card) co_return;
    const JsonNode& set = Playback().GetSetRecord(turn_);
    Select(card, set);
    const bool isConfused = ConfusePresentation::IsRequiredConfuseEffect(card->UqId, isPlayers_);
    co_yield ConfusePresentation::PutPieceEffectTask(set, card->UqId, isPlayers_);
    const float pause = isConfused ? 0.5f : 1;
    co_yield Routine2::Wait(pause);
    if (const Routine2Ptr shown = PutPiece(card, set)) co_yield shown;
  }

  void Select(const BattleCardPtr& card, const JsonNode& set) const {
    if (isPlayers_) {
      ComboablePresentation::Initialize(Game(), Hand());
      ComboablePresentation::HighlightPuttableCells();
      ComboablePresentation::HighlightBSSkillIcons(true);
    }
    BackstagePresentation& hand = BackstagePresentation::Of(isPlayers_);
    hand.SelectGameFigure(card->UqId);
    if (isPlayers_) ComboablePresentation::UpdateCellColor(card, true);

    const int souls = JsonNodeUtils::ToValue(set["cs"], 0);
    if (IsTwinSkill(*card->Skill_Primary)) {
      hand.SelectTwinChild(std::string(set["s"]["s"].Value()), isPlayers_);
    } else if (IsElementTranfer(*card->Skill_Primary)) {
      if (const std::optional<ElementalZoneType> element = RecordedElement()) hand.SelectElemental(*element);
    } else if (souls >= 1) {
      hand.SelectConsumeSoul(souls == 3, isPlayers_);
    }
  }

  std::optional<ElementalZoneType> RecordedElement() const {
    const auto selections = Playback().SelectingCardRecord(turn_).Items();
    if (selections.empty() || selections.back()["el"].Items().empty()) return std::nullopt;
    const std::string_view letter = selections.back()["el"].Items().back()["e"].Value();
    return letter == "r" ? ElementalZoneType::Aka : letter == "g" ? ElementalZoneType::Midori : ElementalZoneType::Ao;
  }

  // Null when the rules refuse.
  Routine2Ptr PutPiece(const BattleCardPtr& card, const JsonNode& set) const {
    Playback().Log.LogSet(Playback(), turn_);
    Routine2Ptr shown;
    try {
      const Location cell(JsonNodeUtils::ToValue(set["x"], 0), JsonNodeUtils::ToValue(set["y"], 0));
      shown = Game().PutPiece(Side(), card, cell, TraverseContext::NORMAL, 0);
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
      BattleErrorRegistory::RegisterError(std::runtime_error(ToMessage(BattleMessage::InvalidPutPiece, {"5016"})));
      return nullptr;
    }
    ComboablePresentation::Dispose(isPlayers_);
    StageTurns::LeaveHand(*card, isPlayers_);
    DumpResult();
    return Routine2::Serial({shown, StageTurns::Settle()});
  }

  // The log is for developers: what it cannot write, as of a newer client, must not end the game.
  void DumpResult() const {
    const auto& turns = Game().services().Records->Battle;
    const bool hasResult = turn_ <= std::ssize(turns) && turns[turn_ - 1]->Result;
    try {
      Playback().Log.LogTurnResult(
          Playback(), turn_,
          hasResult ? JsonNode::Parse(BattleRecords::ToJson(*turns[turn_ - 1]->Result, false)) : JsonNode());
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
    }
  }

  void NextState() {
    const bool hasFailed = BattleErrorRegistory::IsInvalidBattle();
    if (!hasFailed && !Game().UpdateBattleResult(true)) return ChangeState(State::KIHU_PLAYBACK);
    if (!hasFailed) KihuPlaybackPresentation::PlayGaya(GayaContext::BattleEnd, Game(), isPlayers_);
    if (BattleMenuView::IsShow()) BattleMenuView::Instance()->Close(false);
    ChangeState(State::END);
  }

  // The game goes on behind the menu, which so outlives this turn.
  static void OnDownMenu(BattleMain& main) {
    CharaDetailPresentation::Hide();
    GamePiece::SetIsInteraction(false);
    BattleMenuView::Instance()->Show([&main] { QuitPlayback(main); }, [] { GamePiece::SetIsInteraction(true); });
  }

  static void QuitPlayback(BattleMain& main) {
    Playback().IsQuit = true;
    main.ChangeState(State::END);
  }

  const int turn_ = Game().TurnCount;
  const bool isPlayers_ = Playback().IsPlayersTurn(turn_);
};

// --- the end

class KihuPlaybackEndState final : public BattleEndState {
 public:
  using BattleEndState::BattleEndState;
  ~KihuPlaybackEndState() override {
    KihuPlaybackPresentation::Reset();
    PvPVSPresentation::Destroy();
    PvPLoadingView::Destroy();
    PvP::Instance().Destroy();
  }

 private:
  Steps EndingTask() override {
    using enum BattleWarmup::ResultCanvasView;
    co_yield InitializeResultPanel(CanvasBackgroundDisplay);
    co_yield InitializeResultPanel(BackButtonView);
    co_yield InitializeResultPanel(WinnerView);
    co_yield BattleWarmup::InitializeSwfBundles_PlaybackEnd();
    if (!Playback().IsQuit) co_yield ShowEnding();
    KihuPlaybackPresentation::HideUI();
    KihuPlaybackPresentation::Reset();
    EngineUtils::ScreenSleepTimeOut(-2);  // nothing moves any more
    co_yield ShowClearView(PlaybackEndView::Create(Result(), Winner(), ResultScreenActions()));
    RemoveBattleView();

    for (const PlaybackAPIOutMessage& message : Playback().ApiOut.Message) {
      const Task<> reading = Tell(message.Title, message.Text);
      co_yield reading.Operation();
    }
    co_yield WaitTapClearView(Pressed::Back);
    ApplicationLock::Lock();
    co_yield CallLogApi();
  }

  static ViewingWinner Winner() {
    const JsonNode told = Playback().GetWinner();
    const ViewingPlayerModel winner(told, JsonNodeUtils::ToValue(told["initiative"], false));
    return {winner.LeaderCard ? winner.LeaderCard->AssetId : "",
            winner.IsFirstTurn,
            winner.Rank,
            winner.BattleWonCount,
            winner.ContinuousWinCount,
            winner.Ranking};
  }

  // Whether it arrives changes nothing for the player.
  static Steps CallLogApi() {
    const CompletionSource<> answered;
    const auto done = [answered](const auto&) { answered.SetResult(); };
    Endpoints::ViewingWatchLogAPI(Playback().PlaybackAPIIn.PickUpTerm, Playback().PlaybackAPIIn.PvPBattleNo)
        .Send(done, done);
    return answered.GetTask().Operation();
  }
};

}  // namespace

Steps RevealPlayback(GameMaster& game) {
  const PvPVSPresentation::Player player{game.PlayersDeck->Leader, PvP::Instance().Player.Name};
  const PvPVSPresentation::Player enemy{game.OpponentsDeck->Leader, PvP::Instance().Opponent.Name};
  co_yield KihuPlaybackPresentation::BuildPlaybackView(Playback());
  KihuPlaybackPresentation::StartAmbientSound();
  co_yield RevealFaceToFace(player, enemy, StageSetup::ShowWorld);
  KihuPlaybackPresentation::ShowUI();
}

std::unique_ptr<BattleState> MakeKihuPlaybackSetupState(BattleMain& main) {
  return std::make_unique<KihuPlaybackSetupState>(main);
}

std::unique_ptr<BattleState> MakeKihuPlaybackState(BattleMain& main) {
  return std::make_unique<KihuPlaybackState>(main);
}

std::unique_ptr<BattleState> MakeKihuPlaybackEndState(BattleMain& main) {
  return std::make_unique<KihuPlaybackEndState>(main);
}

}  // namespace game
