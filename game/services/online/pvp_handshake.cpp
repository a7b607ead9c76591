/*
 * Brings both sides from the ready room to a started battle with the same decks, board, rules and
 * battle number. The host asks the server to start, then sends PREPARING and STARTING through the
 * session's sequence; the guest checks and applies both. If the host vanishes on the way, the
 * guest asks the server whether the battle exists and goes on alone if so. Failures are mostly
 * recorded in failure_, not thrown: the first one stands, the steps test it before going on, and
 * Unless stops waiting as soon as it is set. The session needs its scene and play connection
 * before a handshake is made.
 */
#include "game/services/online/pvp_handshake.h"

#include <algorithm>
#include <cctype>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/run/time.h"
#include "game/base/crash_report.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/record/start_record.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/game_initiative.h"
#include "game/battle/setup/pvp_battle_start.h"
#include "game/definitions/cards/card.h"
#include "game/services/data/requests/battle_requests.h"
#include "game/services/online/pvp_sequence.h"
#include "game/services/online/royal_battle_state.h"

namespace game {
namespace {

// Used by both sides: so long the host waits for the guest's id, and the guest for a usable
// connection before he sends it.
constexpr int WHO_SECONDS = 10;
constexpr const char* DATA_SYNC_CODE = "5023";       // in a notification: what has been exchanged does not fit
constexpr const char* COLOSSEUM_LINK = "colosseum";  // where the player goes when his partner has left the tag

// The members of STARTING that tell how the sides stand, in their order.
struct StandingMember {
  const char* name;
  // The two pointers are chained: session_.*side.*value is session_.Host.Ranking for the entry
  // "hostRanking".
  PvPStanding PvPRecord::*side;
  int PvPStanding::*value;
};
// StartingMessage writes from these tables and ApplyStarting reads with them, so a changed name
// changes both ends. They are two because stampNode is written between them.
constexpr StandingMember RANKING_MEMBERS[] = {
    {"hostContinuousWinCount", &PvPRecord::Host, &PvPStanding::ContinuousWinCount},
    {"hostRanking", &PvPRecord::Host, &PvPStanding::Ranking},
    {"guestContinuousWinCount", &PvPRecord::Guest, &PvPStanding::ContinuousWinCount},
    {"guestRanking", &PvPRecord::Guest, &PvPStanding::Ranking}};
constexpr StandingMember GLORY_MEMBERS[] = {{"hostWinCount", &PvPRecord::Host, &PvPStanding::WinCount},
                                            {"hostLoseCount", &PvPRecord::Host, &PvPStanding::LoseCount},
                                            {"guestWinCount", &PvPRecord::Guest, &PvPStanding::WinCount},
                                            {"guestLoseCount", &PvPRecord::Guest, &PvPStanding::LoseCount}};

// Throws, so that an Apply function stops at the first bad value and does not reach the lines that
// mark its work as done.
void RequireOfHost(bool holds, const char* otherwise) {
  if (!holds) throw PvPInitializeException(otherwise);
}

// Such ids become parts of paths.
std::string AssetIdOfHost(const JsonNode& node) {
  // Takes unsigned char because isalnum is undefined for negative values. "stage_01" passes,
  // "../a" does not. An empty id passes too; callers that need one test for that themselves.
  const auto isPlain = [](unsigned char letter) { return std::isalnum(letter) || letter == '_' || letter == '-'; };
  RequireOfHost(std::ranges::all_of(node.Value(), isPlain), "invalid asset id.");
  return std::string(node.Value());
}

// Each deck has seen to it that it got its own cards, each once.
void CheckDealtDecks(const GameMaster& game) {
  std::vector<std::string_view> uqIds;
  for (const BattleDeck* deck : {game.PlayersDeck.get(), game.OpponentsDeck.get()}) {
    // A deck smaller than the hand is dealt out completely: with fewer cards than ENTRY_SIZE, the
    // number of cards is what counts.
    RequireOfHost(deck->BackStage.AllEntries().size() == std::min<size_t>(BackStage::ENTRY_SIZE, deck->AllCards.size()),
                  "invalid hand.");
    for (const BattleCardPtr& card : deck->AllCards) {
      RequireOfHost(!card->UqId.empty() && card->UqId.find_first_of("@#") == std::string::npos, "invalid uqid.");
      uqIds.push_back(card->UqId);
    }
  }
  // Sorting puts equal ids side by side, also when one is in each deck, so comparing neighbours is
  // enough.
  std::ranges::sort(uqIds);
  RequireOfHost(std::ranges::adjacent_find(uqIds) == uqIds.end(), "two cards have one uqid.");
}

Endpoints::PvPStartSide StartSideOf(const BattlePlayer& side) {
  return {side.DeckKind, side.Deck->Id, side.TrialDeckId, side.Deck->TotalHP, side.Deck->TotalATK};
}

// For some statuses the table has only their names.
std::string WordsFor(APIStatus status) {
  if (status == APIStatus::WEB_EXCEPTION) return std::string(ErrorMessageGenerator::NETWORK_ERROR_MESSAGE);
  // A status without words comes back as its own enumerator name, which the player should not
  // read; the general system error stands in for it.
  const std::string words = ErrorMessageGenerator::GetAPIStatus(status);
  return words == EnumName(status) ? std::string(ErrorMessageGenerator::API_SYSTEM_ERROR_MESSAGE) : words;
}

// Null after a success.
std::optional<APIError> RefusalOf(const Task<JsonNode>& asking) {
  try {
    // The request must have ended by now. Exceptions other than the API's are not caught and go on
    // to the caller.
    asking.Operation()->ThrowIfFailed();
    return std::nullopt;
  } catch (const APIErrorException& exception) {
    return exception.APIError;
  }
}

}  // namespace

PvPHandshake::PvPHandshake(PvP& session, Terms terms)
    : session_(session), scene_(session.Scene()), play_(session.PlayServer), terms_(std::move(terms)) {
  if (!play_) throw std::logic_error("An online battle begins with a play connection.");
  if (session_.IsOpponentNPC()) {
    // A plain computer player is treated like an opponent who has left, so the computer moves for
    // him. The advanced AI gets its own state in SendPreparing. Neither can send notifications,
    // hence the return.
    if (!session_.IsVSAdvancedAI) session_.OnDisconnectEnemy();
    return;
  }
  play_->SwitchPvPConnectionMethod();
  // The callback uses this, so the subscription must not outlive the handshake.
  notifications_ =
      play_->Listen(CommandType::ERROR_NOTIFICATION, [this](const JsonNode& content) { OnErrorNotification(content); });
}

PvPHandshake::~PvPHandshake() {
  // Only the guest sets a pending action, in Introduce, and it captures this.
  if (!session_.IsHost) play_->ClearPendingAction();
}

// --- both sides

Steps PvPHandshake::Unless(Steps steps) {
  // Runs steps while watching for a failure that arrives from outside them, such as the other
  // side's notification, which would otherwise go unnoticed until a long wait ends.
  if (failure_) co_return;
  const Task<> running = std::move(steps);
  while (!running.IsDone() && !failure_) {
    // The connection has told of a loss only once, perhaps before the start.
    if (play_->HasOpponentLeft() && !session_.IsEnemyDisconnected) session_.OnDisconnectEnemy();
    co_yield NEXT_FRAME;
  }
  // After a failure the steps may be unfinished; an exception is passed on only from steps that
  // have ended.
  if (running.IsDone()) running.Operation()->ThrowIfFailed();
}

Steps PvPHandshake::LoadBoard() {
  // The guest learns the board from PREPARING, and AcceptPreparing loads it then.
  if (!session_.IsHost) co_return scene_.Context().GameBoardRegistry.InitializePvE("");
  co_yield Unless(LoadNamedBoard());
}

Steps PvPHandshake::LoadNamedBoard() {
  const Task<std::string> loading = scene_.LoadBoard(scene_.Context().BattleEnvironment.GetEnvByWaveId(1).BoardId);
  co_yield loading.Operation();
  // Two kinds of failure: the task itself may throw, or it ends normally and returns an error
  // text.
  loading.Operation()->ThrowIfFailed();
  const std::string& error = *loading.Operation()->value;
  if (error.empty()) co_return;
  Fail({PvPStartFailure::ERROR, error});
  TellOther(error);
}

Steps PvPHandshake::Run() {
  return Unless(Exchange());
}

Steps PvPHandshake::Exchange() {
  // Asked before anything is exchanged. A host who leaves later is handled in AcceptPreparing and
  // AcceptStarting, through the server.
  if (!session_.IsHost && session_.IsEnemyDisconnected) {
    co_return Fail({PvPStartFailure::DISCONNECTED, terms_.OpponentLeave});
  }
  // There is an id to compare only when a person is at the other end.
  if (!session_.IsOpponentNPC() && !session_.IsVSAdvancedAI && !session_.IsEnemyDisconnected) co_yield CheckStranger();
  if (failure_) co_return;
  scene_.Context().BattleEnvironment.InitializeStampProxy();

  // Run as a task of its own, so that an exception from any step can be read here and become a
  // data sync failure. Steps that called Fail leave no exception and are not reported again.
  const Task<> exchanging = Agree();
  co_yield exchanging.Operation();
  if (const std::exception_ptr& error = exchanging.Operation()->Error()) {
    CrashReportHelper::Log("イニシアチブとデッキ情報のやり取りに失敗\n" + session_.ToString());
    FailDataSync(error);
  }
}

Steps PvPHandshake::Agree() {
  if (session_.IsHost) co_yield CallPvPStartAPI();
  // Fail does not throw, so each step has to be held back explicitly.
  if (!failure_) co_yield PrepareBattle();
  if (!failure_) co_yield StartBattle();
}

Steps PvPHandshake::PrepareBattle() {
  return session_.IsHost ? SendPreparing() : AcceptPreparing();
}

Steps PvPHandshake::StartBattle() {
  return session_.IsHost ? SendStarting() : AcceptStarting();
}

Steps PvPHandshake::CheckStranger() {
  struct Outcome {
    bool isKnown = false;
    std::exception_ptr error;
  };
  // Shared with the callbacks, which may still be called after this routine has been dropped.
  const auto outcome = std::make_shared<Outcome>();
  const auto end = [outcome](std::exception_ptr error) {
    // The first result stands: a timeout after a matching id changes nothing.
    if (!outcome->isKnown) *outcome = {true, std::move(error)};
  };
  if (session_.IsHost) {
    // The callbacks get a copy of the id and need nothing of the handshake.
    const std::string expected = session_.Opponent.ID;
    const auto compare = [end, expected](const JsonNode& content) {
      const std::string given(content["myId"].Value());
      const StrangerBattleException stranger("opponentId:" + expected + " / fromGuest:" + given);
      end(given == expected ? nullptr : std::make_exception_ptr(stranger));
    };
    play_->CheckPendingCommandOrListenOneShot(CommandType::WHO, compare, WHO_SECONDS, [end, expected] {
      end(std::make_exception_ptr(PvPTimeOutException("opponentId:" + expected)));
    });
  } else {
    // After the limit he sends anyway, and the result of that send decides.
    for (const double limit = GameTime().RealtimeSinceStartup() + WHO_SECONDS;
         !play_->IsConnectionAvailable() && GameTime().RealtimeSinceStartup() < limit;)
      co_yield NEXT_FRAME;
    Introduce([end](bool isSent) {
      const SendMessageFailureException unsent("ホストに自分のIDを送信できなかった");
      end(isSent ? nullptr : std::make_exception_ptr(unsent));
    });
  }
  while (!outcome->isKnown) co_yield NEXT_FRAME;
  if (!outcome->error) co_return;
  // A missing or unsent id is explained to the player as the opponent leaving when he is in fact
  // away, not as a sync failure.
  if (play_->IsOpponentAway()) co_return Fail({PvPStartFailure::DISCONNECTED, terms_.OpponentLeave});
  FailDataSync(outcome->error);
}

// Again when either side has come back, for it may have been lost with a line.
void PvPHandshake::Introduce(std::function<void(bool isSent)> done) {
  // The repeated call comes through here too and so sets the action again. Its result is dropped,
  // since CheckStranger waits for the first send alone.
  play_->SetPendingAction([this] { Introduce([](bool) {}); });
  play_->Game(
      CommandType::WHO, JsonNode::Object({{"myId", session_.Player.ID}}), [done] { done(true); },
      [done](const std::string&) { done(false); });
}

// The words that the player reads are ours, whatever the other client writes, and no link of his is followed but ours.
void PvPHandshake::OnErrorNotification(const JsonNode& content) {
  // A host takes every notification as a sync failure, whatever its code; a guest reads other
  // codes as the status with which the server refused the host.
  if (session_.IsHost || content["code"].Value() == DATA_SYNC_CODE) {
    // Tested before Fail sets it: when a failure is already known, this notification leaves the
    // history alone.
    if (!failure_) scene_.DeletePvPHistory();
    return Fail({PvPStartFailure::ERROR, terms_.DataSyncFailure});
  }
  const auto status = static_cast<APIStatus>(WireInteger(content["code"]));
  const std::string message = WordsFor(status);
  const bool isOurLink = content["link"].Value() == COLOSSEUM_LINK;
  Fail({PvPStartFailure::REFUSED, message.empty() ? terms_.DataSyncFailure : message, status,
        isOurLink ? COLOSSEUM_LINK : ""});
}

void PvPHandshake::FailDataSync(const std::exception_ptr& error) {
  CrashReportHelper::LogException(error);
  // An earlier failure keeps its place here, but the history is deleted and the other side told
  // all the same.
  Fail({PvPStartFailure::ERROR, terms_.DataSyncFailure});
  scene_.DeletePvPHistory();
  TellOther(terms_.DataSyncFailure);
}

// Else he waits for us until he takes us for gone.
void PvPHandshake::TellOther(std::string_view failure) {
  if (session_.IsOpponentNPC()) return;
  const std::string other = session_.IsHost ? "ゲスト" : "ホスト";
  // The receiver goes by the code and shows his own words; OnErrorNotification does not read the
  // message.
  play_->Game(CommandType::ERROR_NOTIFICATION, JsonNode::Object({{"code", DATA_SYNC_CODE}, {"message", failure}}), {},
              [other](const std::string& sendError) {
                CrashReportHelper::LogException(std::runtime_error(Format(
                    "イニシアチブとデッキ情報のやり取りに失敗したので、{0}にエラーを通知しようとしたが失敗した。 {1}",
                    {other, sendError})));
              });
}

void PvPHandshake::Fail(PvPStartFailure failure) {
  // The first failure is taken as the cause. Our own TellOther may bring about others, which must
  // not replace what the player is shown.
  if (!failure_) failure_ = std::move(failure);
}

void PvPHandshake::TakeStandings(const ImmutablePvPBattleStartModel& start) const {
  // The values are given by position: winning streak, ranking, wins, losses, demo asset. The
  // server's owner is the host and its opponent the guest, whichever side this device is.
  session_.Host = {start.OwnerContinuousWinCount, start.OwnerRanking, start.OwnerWinCount, start.OwnerLoseCount,
                   start.OwnerDemoAssetId};
  session_.Guest = {start.OpponentContinuousWinCount, start.OpponentRanking, start.OpponentWinCount,
                    start.OpponentLoseCount, start.OpponentDemoAssetId};
  session_.ChallengeList = start.ChallengeList;
  scene_.Context().BattleEnvironment.SetAvailableStamp(start.StampNode, session_.IsHost);
}

void PvPHandshake::StartRecording(std::string_view music) const {
  const BattleEnvironment& environment = scene_.Context().BattleEnvironment;
  const BattleEnvVO& wave = environment.GetEnvByWaveId(1);
  // Reads the session as the handshake has left it: TakeRules or ApplyPreparing may have replaced
  // the handicap, so a record started earlier could hold the old one.
  scene_.Game().OnPreparePvPBattle({.IsHost = session_.IsHost,
                                    .IsOpponentNPC = session_.IsOpponentNPC(),
                                    .OpponentID = session_.Opponent.ID,
                                    .PlayerID = session_.Player.ID,
                                    .PlayerName = session_.Player.Name,
                                    .OpponentName = session_.Opponent.Name,
                                    .StageID = environment.StageID,
                                    .StageAssetID = wave.StageAssetId,
                                    .Bgm = wave.BattleBGM.empty() ? std::string(music) : wave.BattleBGM,
                                    .BoardId = wave.BoardId,
                                    .ExtraHp = ExtraHP::TrimPercentSymbol(session_.BlackHandicap),
                                    .PvPMetaId = session_.PvPEventBattleId,
                                    .IsPvP = true,
                                    .Badge = session_.SkillAdjustments});
  scene_.SavePvPHistory();
}

// --- the host

Steps PvPHandshake::CallPvPStartAPI() {
  if (session_.EnemyConnectionResult() == true) {
    co_return Fail({PvPStartFailure::DISCONNECTED, "バトル開始前に相手が離脱しました。"});
  }
  // A trial deck has no number of the opponent's own to check.
  if (session_.Opponent.TrialDeckId.empty() && terms_.CheckOpponentDeckNo) {
    terms_.CheckOpponentDeckNo(session_.Opponent.Deck->Id);
  }
  const std::optional<Endpoints::PvPStart> request = StartRequest();
  // The guest is told as well, as after a refusal by the server.
  if (!request) co_return TellGuestOf(APIError(APIStatus::PARAMETER_INVALID, "パラメータが不正です."));
  Task<JsonNode> asking = scene_.Ask(Endpoints::PvPBattleStartAPI(*request));
  co_yield asking.Operation();
  if (const auto refusal = RefusalOf(asking)) {
    // Without an answer it is unknown whether the server has started the battle, so it is asked
    // for a battle between these two. Any other status is a definite refusal.
    if (refusal->Status != APIStatus::WEB_EXCEPTION) co_return TellGuestOf(*refusal);
    asking = scene_.Ask(Endpoints::PvPBattleRecoveryAPI(session_.Player.ID, session_.Opponent.ID));
    co_yield asking.Operation();
    // Reports the refusal of the start, not that of the recovery.
    if (RefusalOf(asking)) co_return TellGuestOf(*refusal);  // nothing has begun, or nobody answers at all
  }
  const ImmutablePvPBattleStartModel start(*asking.Operation()->value);
  if (start.BattleNo.empty()) co_return TellGuestOf(APIError(APIStatus::UNREGISTER_ERROR));
  // Number, standings and rules have to be in place before the messages are built: PREPARING
  // carries the initiative and handicap, STARTING the rest.
  TakeStart(start);
  TakeRules(start);
  stampNode_ = start.StampNode;
}

void PvPHandshake::TakeStart(const ImmutablePvPBattleStartModel& start) const {
  scene_.Game().Battle->Start(start.BattleNo, false);
  TakeStandings(start);
}

void PvPHandshake::TakeRules(const ImmutablePvPBattleStartModel& start) const {
  // A missing handicap falls back to that of the terms; a missing initiative becomes empty, which
  // DecideInitiative takes as a coin toss.
  session_.BlackHandicap = start.ExtraHP.value_or(terms_.ExtraHP);
  session_.ForceInitiative = start.ForceInitiative.value_or("");
}

std::optional<Endpoints::PvPStart> PvPHandshake::StartRequest() const {
  const auto boardId = TryReadNumber<int>(scene_.Context().BattleEnvironment.GetEnvByWaveId(1).BoardId);
  const auto opponentId = TryReadNumber<std::uint64_t>(session_.Opponent.ID);
  // No room id counts as room 0, while a board, opponent or room id that cannot be read as a
  // number prevents the request.
  const auto roomId = TryReadNumber<std::int64_t>(play_->RoomId.empty() ? "0" : play_->RoomId);
  if (!boardId || !opponentId || !roomId) return std::nullopt;

  const PvPReadyType type = session_.PvPTypeDetail;
  // TargetSeason serves two kinds of battle; it is sent in the field that fits the type and left
  // empty in the other.
  const bool hasClasses = type == PvPReadyType::CM || type == PvPReadyType::GM;
  // Null outside a series; game number, round and preparation time are then empty or zero.
  const RoyalBattleState* series = RoyalBattleState::Instance();
  return Endpoints::PvPStart{
      .Type = type,
      .BoardId = *boardId,
      .OpponentId = *opponentId,
      .RoomId = *roomId,
      .MatchingTimeSec = session_.MatchingTimeSeconds,
      .Owner = StartSideOf(session_.Player),
      .Opponent = StartSideOf(session_.Opponent),
      .NpcDeckToken = session_.IsOpponentNPC() ? std::optional(session_.Opponent.NpcDeckToken) : std::nullopt,
      .EventBattleId = session_.PvPEventBattleId,
      .AllBonusList = session_.AllBonusList ? &*session_.AllBonusList : nullptr,
      .ClassMatchSeason = hasClasses ? session_.TargetSeason : "",
      .ClassMatchDate = session_.TargetDate,
      .SkarvelSeason = session_.IsSkarvel() ? session_.TargetSeason : "",
      .PvPGroup = session_.PvPGroup,
      .AssetLastModified = terms_.AssetLastModified,
      .GameNo = series ? series->Series.GameNo : "",
      .GameBattleRound = series ? series->Series.Round() : 0,
      .GameBattlePrepareTimeSec = series ? series->Series.PlayerPrepareDeckTimeSeconds : 0};
}

void PvPHandshake::TellGuestOf(APIError error) {
  // Set before Fail and the message, so both sides get it. It is the one link that the guest's
  // OnErrorNotification accepts.
  if (error.Status == APIStatus::ERRORS_TAGCOLOSSEUM_OPPONENTDISBAND) error.Link = COLOSSEUM_LINK;
  Fail({PvPStartFailure::REFUSED, error.Message, error.Status, error.Link});
  if (session_.IsOpponentNPC()) return;

  const std::string failed = "/api/pvpbattle/startの呼び出しに失敗したので、ゲストにエラーを通知";
  const std::string details = Format("{0} {1} {2}", {EnumName(error.Status), error.Link, error.Message});
  play_->Game(
      CommandType::ERROR_NOTIFICATION,
      JsonNode::Object({{"code", static_cast<int>(error.Status)}, {"link", error.Link}, {"message", error.Message}}),
      [=] { CrashReportHelper::Log(failed + "した。" + details); },
      [=](const std::string& sendError) {
        CrashReportHelper::LogException(
            std::runtime_error(failed + "しようとしたが失敗した。 " + sendError + " " + details));
      });
}

Steps PvPHandshake::SendPreparing() {
  // First, because the message names who begins.
  DecideInitiative();
  scene_.ConvertSkillBadges();
  if (session_.IsVSAdvancedAI) session_.ChangeState(PvPOpponentState::ADVANCED_AI);
  // Held here because the session may replace its sequence while this routine waits.
  const std::shared_ptr<PvPSequence> sequence = session_.Sequence();
  co_yield sequence->SyncGameState(CommandType::PREPARING, PreparingMessage(), GameStatus::STARTING);
  // After the message has been written: the guest gets the decks without this step and applies the
  // handicap to his own copies in ApplyPreparing.
  ExtraHP::ApplyToDeck(scene_.Game(), session_.BlackHandicap);
}

Steps PvPHandshake::SendStarting() {
  const std::shared_ptr<PvPSequence> sequence = session_.Sequence();
  co_yield sequence->SyncGameState(CommandType::STARTING, StartingMessage(), GameStatus::TURN_START_SYNCING);
}

void PvPHandshake::DecideInitiative() const {
  StandardGameInitiative coin(GameMode::PVP, scene_.Context().BattleEnvironment);
  const std::string& rule = session_.ForceInitiative;
  const bool isHostFirst = rule == "owner";
  // With the rule "owner" the host gets true == true and begins, the guest true == false and does
  // not. Any other rule that is not empty gives the guest the first turn. Without a rule the coin
  // decides.
  scene_.Game().SetPlayerInitiative(rule.empty() ? coin.DecideAttackFirst() : isHostFirst == session_.IsHost);
  scene_.Game().SetDeckRegion();
}

JsonNode PvPHandshake::PreparingMessage() const {
  const GameMaster& game = scene_.Game();
  const BattleContext& context = scene_.Context();
  const BattleEnvVO& wave = context.BattleEnvironment.GetEnvByWaveId(1);
  // Sent as an id, which means the same on both devices; "player" and "opponent" are swapped on
  // the other side.
  return JsonNode::Object({{"initiative", game.HasPlayerInitiative ? session_.Player.ID : session_.Opponent.ID},
                           {"deck_host", game.PlayersDeck->ToJSON_simple(context.MasterUqidRegistry)},
                           {"deck_guest", game.OpponentsDeck->ToJSON_simple(context.MasterUqidRegistry)},
                           {"stageAssetID", wave.StageAssetId},
                           {"boardId", wave.BoardId},
                           {"extraHp", session_.BlackHandicap}});
}

JsonNode PvPHandshake::StartingMessage() const {
  JsonNode content = JsonNode::Object({{"battleNo", scene_.Game().Battle->BattleNO}});
  for (const auto& [name, side, value] : RANKING_MEMBERS) content.Set(name, session_.*side.*value);
  // Stamps travel as JSON text within the JSON, and ApplyStarting parses them a second time.
  content.Set("stampNode", stampNode_ ? stampNode_.Write() : "");
  for (const auto& [name, side, value] : GLORY_MEMBERS) content.Set(name, session_.*side.*value);
  content.Set("hostDemoAssetId", session_.Host.DemoAssetId).Set("guestDemoAssetId", session_.Guest.DemoAssetId);
  return content.Set("challenge_list", session_.ChallengeList);
}

// --- the guest

Steps PvPHandshake::AcceptPreparing() {
  const PvPSequence::Apply apply = [this](const JsonNode& content) { ApplyPreparing(content); };
  const std::shared_ptr<PvPSequence> sequence = session_.Sequence();
  co_yield sequence->Accept(CommandType::PREPARING, GameStatus::STARTING, apply);
  // Accept can end without having applied anything, and isPrepared_ tells the two cases apart.
  if (!isPrepared_) co_yield DealAlone();
  // Loaded now because the environment has the board's id only once PREPARING has been applied.
  // The next lines copy that board into the game and need the load to have succeeded.
  if (!failure_) co_yield LoadNamedBoard();
  if (failure_) co_return;
  scene_.Game().Board() = *scene_.Context().GameBoardRegistry.CurrentGameBoard;
  scene_.SavePvPHistory();
}

// As the host would have done it.
Steps PvPHandshake::DealAlone() {
  // Comes first because it brings the rules: the handicap and initiative used below are the
  // server's.
  co_yield TryContinueGuestTask();
  if (failure_) co_return;
  DecideInitiative();
  scene_.ConvertSkillBadges();
  ExtraHP::ApplyToDeck(scene_.Game(), session_.BlackHandicap);
}

Steps PvPHandshake::AcceptStarting() {
  // The recovery has already started the battle, so there is no STARTING to wait for.
  if (isContinued_) co_return;
  const PvPSequence::Apply apply = [this](const JsonNode& content) { ApplyStarting(content); };
  const std::shared_ptr<PvPSequence> sequence = session_.Sequence();
  co_yield sequence->Accept(CommandType::STARTING, GameStatus::TURN_START_SYNCING, apply);
  const Battle& battle = *scene_.Game().Battle;
  // ApplyStarting starts the battle as its last act, so a battle that has not started means that
  // the host's message was not applied.
  if (!battle.IsStarted()) {
    co_yield TryContinueGuestTask();
    co_return;
  }
  // The battle number is the host's word so far; the server has to confirm it before the guest
  // plays on.
  const Task<JsonNode> checking = scene_.Ask(Endpoints::PvPBattleCheckAPI(battle.BattleNO));
  co_yield checking.Operation();
  if (const auto refusal = RefusalOf(checking)) Fail({PvPStartFailure::ERROR, refusal->Message});
}

void PvPHandshake::ApplyPreparing(const JsonNode& content) {
  RequireOfHost(content.Has("initiative"), "initiative is null.");
  RequireOfHost(content.Has("deck_host"), "invalid deck_host value.");
  RequireOfHost(content.Has("deck_guest"), "invalid deck_guest value.");
  RequireOfHost(!content["initiative"].Value().empty(), "invalid initiative value.");
  // Checked before the decks are touched, like the members above.
  const std::string stage = AssetIdOfHost(content["stageAssetID"]), board = AssetIdOfHost(content["boardId"]);
  RequireOfHost(!stage.empty() && !board.empty(), "invalid stage or board.");

  GameMaster& game = scene_.Game();
  BattleContext& context = scene_.Context();
  // The host names the decks by role: his own is deck_host, which is the opponent's here.
  game.PlayersDeck->Replace(content["deck_guest"], context.MasterUqidRegistry);
  game.OpponentsDeck->Replace(content["deck_host"], context.MasterUqidRegistry);
  // Looks at the decks in the game, so it has to follow both replacements.
  CheckDealtDecks(game);
  for (const PlayerType side :
       {PlayerType::PLAYER, PlayerType::OPPONENT}) {  // it is played with a clone, as at the host's
    BattleDeck& deck = side == PlayerType::PLAYER ? *game.PlayersDeck : *game.OpponentsDeck;
    // The registry keeps the deck as dealt, and the game gets a clone, so changes during play do
    // not reach the kept one.
    context.DeckRegistry.Replace(side, 1, std::make_shared<BattleDeck>(deck));
    deck = *context.DeckRegistry.CloneDeck(side, 1);
  }
  context.MasterUqidRegistry.Replace(content["deck_guest"]["map"]);
  // LoadNamedBoard asks the environment for this board afterwards.
  context.BattleEnvironment.RegisterBoardInfo(stage, board);
  game.BattleKPI.InitializeAllCharaStats(*game.PlayersDeck);
  scene_.ConvertSkillBadges();

  // An id that is not ours gives the opponent the first turn.
  game.SetPlayerInitiative(content["initiative"].Value() == session_.Player.ID);
  game.SetDeckRegion();
  session_.BlackHandicap = content.Has("extraHp") ? content["extraHp"].Value() : terms_.ExtraHP;
  const std::string_view share = session_.BlackHandicap;
  // The position of the sign limits the number to three digits: in "150%" it is at index 3 and
  // passes, in "1000%" at index 4 and is refused. It has to come before the handicap is applied.
  RequireOfHost(share.find('%') == share.npos || share.find('%') <= 3, "invalid extraHp value.");  // HP would overflow
  ExtraHP::ApplyToDeck(game, session_.BlackHandicap);
  // Last, so that an exception above leaves it false.
  isPrepared_ = true;
}

void PvPHandshake::ApplyStarting(const JsonNode& content) const {
  RequireOfHost(content.Has("battleNo"), "battleNo is null.");
  RequireOfHost(!content["battleNo"].Value().empty(), "invalid battleNo value.");
  for (const auto& [name, side, value] : RANKING_MEMBERS) session_.*side.*value = WireInteger(content[name]);
  for (const auto& [name, side, value] : GLORY_MEMBERS) session_.*side.*value = WireInteger(content[name]);
  // May be empty, unlike the stage and board in PREPARING.
  session_.Host.DemoAssetId = AssetIdOfHost(content["hostDemoAssetId"]);
  session_.Guest.DemoAssetId = AssetIdOfHost(content["guestDemoAssetId"]);
  session_.ChallengeList = content["challenge_list"];
  if (content.Has("stampNode")) {
    scene_.Context().BattleEnvironment.SetAvailableStamp(JsonNode::Parse(content["stampNode"].Value()), false);
  }
  // After all checks and values, because AcceptStarting takes a started battle as proof that the
  // whole message was applied.
  scene_.Game().Battle->Start(content["battleNo"].Value(), false);
}

// The host is gone, and the server knows whether he had started the battle.
Steps PvPHandshake::TryContinueGuestTask() {
  // The host's id comes first, as in his own recovery request, so here it is the opponent's.
  const Task<JsonNode> asking = scene_.Ask(Endpoints::PvPBattleRecoveryAPI(session_.Opponent.ID, session_.Player.ID));
  co_yield asking.Operation();
  // No battle to continue, or no answer: for the guest it ends as the opponent having left.
  if (RefusalOf(asking)) co_return Fail({PvPStartFailure::DISCONNECTED, terms_.OpponentLeave});
  const ImmutablePvPBattleStartModel start(*asking.Operation()->value);
  TakeStart(start);
  // Once PREPARING has been applied, its handicap is already in the decks and its initiative set,
  // so the rules stay as the host sent them.
  if (!isPrepared_) TakeRules(start);
  // Lets AcceptStarting return at once when the recovery took place during PREPARING.
  isContinued_ = true;
}

}  // namespace game
