/*
 * Carries a royal battle series into its next game: opens it if it has no number yet, lets the
 * player choose a deck, swaps deck numbers with the opponent, loads both decks and starts the
 * battle. Run keeps four guarded tasks going side by side: Prepare and the watchers of the series,
 * the opponent and the connection. They share the members, and the first to call End fixes
 * outcome_. Run then drops all four and hands the outcome to the state. A surrender, a
 * disconnection and an error take the same way out as a game that can begin.
 */
#include "game/services/online/royal_battle_half_time.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/run/time.h"
#include "game/base/crash_report.h"
#include "game/models/decks/deck.h"
#include "game/services/data/static_data.h"
#include "game/services/server/endpoints.h"

namespace game {
namespace {

constexpr double REPEAT_SECONDS = 3;                           // of a command, and of a request that has failed
constexpr double CHECK_SECONDS = 4, FAILED_CHECK_SECONDS = 8;  // between two questions how the series stands
constexpr double MOST_SECONDS_TO_OPEN = 60;
constexpr double SILENCE_SECONDS = 10;        // after which the guest asks the server for the number
constexpr double DECK_SECONDS = 31;           // for the choice, with the way of its end
constexpr double REPORT_SECONDS = 5;          // after that, an opponent who is away is reported
constexpr double WAY_TO_BATTLE_SECONDS = 30;  // for the guest, once the decks are known
constexpr double MOST_SECONDS_BEHIND = 120;   // after the choice: then the game is void
constexpr int DECK_ATTEMPTS = 3, CHECK_ATTEMPTS = 5, REPORT_ATTEMPTS = 5;

constexpr const char* OPENING_FAILED = "5019";
constexpr const char* PLAYER_OFFLINE = "5020";
constexpr const char* OPPONENT_OFFLINE = "5021";
constexpr const char* UNKNOWN_SERIES = "5022";

constexpr const char* OPPONENT_GONE = "対戦相手との通信が切れたため、あなたの勝利となりました。";
constexpr const char* PLAYER_GONE = "通信が切断され、再接続しましたが準備時間を過ぎました。\nあなたの敗北となります。";

bool IsSurrender(RoyalBattleGameStatus standing) {
  return standing == RoyalBattleGameStatus::BATTLE2_SURRENDER || standing == RoyalBattleGameStatus::BATTLE3_SURRENDER;
}

bool HasEnded(RoyalBattleGameStatus standing) {
  return IsSurrender(standing) || IsDisconnect(standing) || IsDisconnectBoth(standing) || IsEnd(standing) ||
         standing == RoyalBattleGameStatus::GAME_EXPIRED;
}

// The setting of the static data in seconds, so 45000 milliseconds give 45; the constant serves
// when there is no setting.
double SecondsToOpen() {
  const std::optional<TimeSpan>& setting = StaticData::Instance().RoyalbattleEstablishmentTimeoutSeconds;
  return setting ? setting->TotalMilliseconds() / 1000 : MOST_SECONDS_TO_OPEN;
}

// Why a report that the opponent has gone is refused.
bool HasMovedOn(APIStatus status) {
  return status == APIStatus::ERRORS_PVPGAME_ALREADYSURRENDER ||
         status == APIStatus::ERRORS_PVPGAME_ALREADYDISCONNECT ||
         status == APIStatus::ERRORS_PVPGAME_ALREADYBATTLESTART;
}
// With these the report belongs to no running series, so WatchOpponent ends with an error instead
// of trying again.
bool IsOfNoSeries(APIStatus status) {
  return status == APIStatus::ERRORS_PVPGAME_EXPIRED || status == APIStatus::ERRORS_GAMENO_INVALIDFORMAT ||
         status == APIStatus::ERRORS_GAMENO_NOTMATCHLASTPLAY ||
         status == APIStatus::ERRORS_PVPGAME_INVALIDPROGRESSTOKEN;
}

bool IsNetworkFailure(const APIErrorException& failure) {
  return failure.APIError.Status == APIStatus::WEB_EXCEPTION;
}

}  // namespace

RoyalBattleHalfTime::RoyalBattleHalfTime(RoyalBattleState& state, PvP& session, IHalfTimeScene& scene)
    : state_(state), series_(state.Series), session_(session), scene_(scene), play_(session.PlayServer) {
  // Everything below uses play_ without asking whether it is null.
  if (!play_) throw std::logic_error("A series is played over a play connection.");
}

RoyalBattleHalfTime::~RoyalBattleHalfTime() {
  // Covers a Run that was dropped before it reached its own reset of the flag.
  session_.IsBetweenGames = false;
}

double RoyalBattleHalfTime::Now() {
  return GameTime().RealtimeSinceStartup();
}

// --- The frame

Task<> RoyalBattleHalfTime::Run() {
  session_.ForgetLastGame();
  session_.IsBetweenGames = true;
  play_->UnSubscribe(CommandType::WHO);  // of the last game
  play_->SwitchPvPConnectionMethod();
  const auto takeDeckNo = [this](const JsonNode& content) { TakeDeckNo(content); };
  // Zero lies in the past for WatchSeries, so it asks as soon as it looks again instead of waiting
  // out its 4 or 8 seconds.
  const auto hastenCheck = [this](const JsonNode&) { nextCheck_ = 0; };  // a surrender counts when the server says so
  listening_ = {play_->Listen(CommandType::DECK_NO, takeDeckNo), play_->Listen(CommandType::SURRENDER, hastenCheck)};

  std::vector<Task<>> tasks;
  tasks.push_back(Guard(Prepare()));
  tasks.push_back(Guard(WatchSeries()));
  tasks.push_back(Guard(WatchOpponent()));
  tasks.push_back(Guard(WatchConnection()));
  while (!outcome_) {
    co_await NextFrame();
  }
  // Tasks and listeners go before anything is told, so neither a watcher nor a late message acts
  // on the series while the player reads.
  tasks.clear();
  listening_.clear();
  // An outcome with neither result nor error means that the game can begin; the choice is ended
  // from here only in the other cases.
  if (outcome_->Result != BattleResult::UNKNOWN || outcome_->Error) scene_.EndChoice();
  if (outcome_->Error) state_.Interrupt(outcome_->Error);
  if (series_.HasFailed()) play_->LeaveThenDestroy();  // the opponent need not wait until the error has been read
  for (const SeriesNotice& notice : outcome_->Notices) {
    co_await scene_.Tell(notice.Title, notice.Text);
  }
  session_.IsBetweenGames = false;
  if (outcome_->Error) co_return;
  outcome_->Result == BattleResult::UNKNOWN ? state_.StartBattle() : state_.EndBattle(outcome_->Result);
}

// Keeps the first outcome and ignores later ones. The returned task never completes, so whoever
// awaits it goes no further and is destroyed by Run. Callers rely on this: the code after such a
// co_await may assume that the case is dealt with.
Task<> RoyalBattleHalfTime::End(Outcome outcome) {
  if (!outcome_) outcome_ = std::move(outcome);
  return CompletionSource<>().GetTask();
}

Task<> RoyalBattleHalfTime::Fail(std::string_view contactCode) {
  const std::string message = scene_.FailureMessage(contactCode);
  return End({.Notices = {{message}}, .Error = std::make_shared<std::runtime_error>(message)});
}

// Turns an exception of a task into an outcome, without which Run would go on waiting. End stores
// the outcome during the call, so its task need not be awaited. An API error is told with its own
// message; any other is logged and ends without a notice.
Task<> RoyalBattleHalfTime::Guard(Task<> work) {
  Task<> over;
  try {
    co_await work;
  } catch (const APIErrorException& failure) {
    over = End({.Notices = {{failure.APIError.Message}}, .Error = std::make_shared<APIErrorException>(failure)});
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    over = End({.Error = std::make_shared<std::runtime_error>(error.what())});
  }
}

// Sends the command at once and again every 3 seconds, while isHeard is asked each frame, so an
// answer ends the wait early. Nothing is sent if it has been heard already. With 10 seconds to go
// and no answer it sends at about 0, 3, 6 and 9, and returns at about 12, because the last
// interval is waited out.
Task<> RoyalBattleHalfTime::Say(CommandType command, JsonNode content, std::function<bool()> isHeard, double end) {
  while (!isHeard() && Now() < end) {
    play_->Game(command, content.Clone());
    for (const double again = Now() + REPEAT_SECONDS; Now() < again && !isHeard();) {
      co_await NextFrame();
    }
  }
}

// --- From the opening to the game

Task<> RoyalBattleHalfTime::Prepare() {
  if (series_.GameNo.empty()) {
    Task<> opening = session_.IsHost ? OpenAsHost() : OpenAsGuest();
    co_await opening;
  }
  // Read before the situation is renewed, so it tells the round as it stood when the preparation
  // began.
  const bool isFirstGame = series_.Round() == 1;
  const JsonNode situation = co_await scene_.Ask(series_.ProgressRequest());
  series_.SetBattleSituation(situation);
  if (series_.IsClosed()) {
    // The result is already in the series, so Conclude needs no standing and only turns it into an
    // outcome. It does not come back for a closed series.
    co_await Conclude(RoyalBattleGameStatus::UNKNOWN);
  }
  if (isFirstGame) {
    co_await scene_.ShowOpponent();
  }
  // The scene decides when the 31 seconds begin, by calling back; they are not counted from this
  // call.
  Task<SeriesDeckChoice> choosing = scene_.ChooseDeck([this] { expires_ = Now() + DECK_SECONDS; });
  const SeriesDeckChoice choice = co_await choosing;
  // No number means that the player gives up. End does not come back, so the number is there for
  // the lines below.
  if (!choice.DeckNo) {
    Outcome surrender;
    surrender.Result = BattleResult::GIVEUP_PLAYER;
    co_await End(surrender);
  }
  series_.PlayerPrepareDeckTimeSeconds = choice.Seconds;
  co_await ExchangeDeckNumbers(*choice.DeckNo);
  co_await LoadDecks();
  if (session_.IsHost) {
    co_await AwaitGuest();
  }
  // Left empty on purpose: without result and error, Run starts the battle.
  Outcome game;
  co_await End(game);
}

// The guest who has not got the number accepts once more, and is told again.
Task<> RoyalBattleHalfTime::OpenAsHost() {
  const auto take = [this](const JsonNode&) {
    hasOpponentCalled_ = true;
    // Before the number exists the call is only noted; the number then goes out at the end of this
    // method.
    if (!series_.GameNo.empty()) play_->Game(CommandType::SEND_GAMENO, JsonNode::Object({{"gameNo", series_.GameNo}}));
  };
  listening_.push_back(play_->Listen(CommandType::ACCEPT_ROYALBATTLE_START, take));
  const auto isOver = [this] { return hasOpponentCalled_ || play_->HasOpponentLeft(); };
  co_await Say(CommandType::ROYALBATTLE_START, JsonNode::Object(), isOver, Now() + SecondsToOpen());
  // Say also returns when the time is up or the opponent has left, so only the flag shows that he
  // has answered.
  if (!hasOpponentCalled_) {
    co_await Fail(CodeOfSilence());
  }

  const RoyalBattleModel::Match& match = series_.Matched;
  std::string code;
  try {
    const JsonNode answer =
        co_await scene_.Ask(Endpoints::RoyalBattleStartAPI(match.GameToken, match.ReadyType, match.RoomId));
    series_.GameNo = answer["game_no"].Value();
  } catch (const APIErrorException& refusal) {
    code = ToContactCode(refusal.APIError.Status).value_or(OPENING_FAILED);
  }
  // Fails outside the handler, where co_await is allowed. An answer without a number ends here as
  // well, with OPENING_FAILED.
  if (series_.GameNo.empty()) {
    Task<> failing = Fail(code.empty() ? OPENING_FAILED : code);
    co_await failing;
  }
  play_->Game(CommandType::SEND_GAMENO, JsonNode::Object({{"gameNo", series_.GameNo}}));
}

Task<> RoyalBattleHalfTime::OpenAsGuest() {
  const auto takeCall = [this](const JsonNode&) { hasOpponentCalled_ = true; };
  const auto takeNumber = [this](const JsonNode& content) {
    if (series_.GameNo.empty()) series_.GameNo = content["gameNo"].Value();
  };
  listening_.push_back(play_->Listen(CommandType::ROYALBATTLE_START, takeCall));
  listening_.push_back(play_->Listen(CommandType::SEND_GAMENO, takeNumber));
  const double end = Now() + SecondsToOpen();
  while (!hasOpponentCalled_ && Now() < end && !play_->HasOpponentLeft()) {
    co_await NextFrame();
  }
  const auto isHeard = [this] { return !series_.GameNo.empty(); };
  if (hasOpponentCalled_) {
    co_await Say(CommandType::ACCEPT_ROYALBATTLE_START, JsonNode::Object(), isHeard, Now() + SILENCE_SECONDS);
  }
  // The host may have opened it before he was lost.
  while (series_.GameNo.empty()) {
    const std::string found = co_await AskGameNo();
    // The host's number may have arrived while the server was being asked; then that one is kept.
    if (series_.GameNo.empty()) series_.GameNo = found;
    if (!series_.GameNo.empty()) break;
    // Tested only after the question, so a guest without a number has asked the server at least
    // once, even if the time was up or the host gone. If the host had called, the failure is
    // UNKNOWN_SERIES, otherwise it depends on who is offline.
    if (Now() >= end || play_->HasOpponentLeft()) {
      Task<> failing = Fail(hasOpponentCalled_ ? UNKNOWN_SERIES : CodeOfSilence());
      co_await failing;
    }
    co_await Say(CommandType::ACCEPT_ROYALBATTLE_START, JsonNode::Object(), isHeard, Now() + REPEAT_SECONDS);
  }
}

const char* RoyalBattleHalfTime::CodeOfSilence() const {
  // The own connection comes first: while it is down, the opponent's silence proves nothing about
  // him.
  if (!play_->IsConnectionAvailable()) return PLAYER_OFFLINE;
  return play_->IsOpponentAway() ? OPPONENT_OFFLINE : OPENING_FAILED;
}

// Empty when the server has none, or does not answer.
Task<std::string> RoyalBattleHalfTime::AskGameNo() {
  try {
    const JsonNode answer = co_await scene_.Ask(Endpoints::BattleNoAPI());
    co_return std::string(answer["game_no"].Value());
  } catch (const APIErrorException& failure) {
    CrashReportHelper::LogException(failure);
  }
  co_return std::string();
}

// The host answers each number with his own, so the guest says his until he has both.
Task<> RoyalBattleHalfTime::ExchangeDeckNumbers(int own) {
  ownDeckNo_ = own;
  const auto isHeard = [this] { return HasOpponentChosen(); };
  // TakeDeckNo answers only once the host has chosen. A number that came earlier has had no answer
  // yet, so it gets one here.
  if (session_.IsHost && isHeard()) SendDeckNo();
  if (!session_.IsHost) {
    // Has no limit of its own. A guest who never hears a number is released by one of the
    // watchers, which ends the whole half time.
    co_await Say(CommandType::DECK_NO, DeckNoContent(), isHeard, std::numeric_limits<double>::max());
  }
  while (!isHeard()) {
    co_await NextFrame();
  }
}

// One that has played is no choice, whatever his client says.
bool RoyalBattleHalfTime::HasOpponentChosen() const {
  const std::vector<int> locked = series_.Situation->BattlePrepare.OpponentInfo.LockedDeckNos();
  // If deck 2 has been played, a received 2 leaves this side waiting until another number takes
  // its place.
  return opponentsDeckNo_ && std::ranges::count(locked, *opponentsDeckNo_) == 0;
}

JsonNode RoyalBattleHalfTime::DeckNoContent() const {
  // value() throws while nothing has been chosen, so this may be called only after
  // ExchangeDeckNumbers has stored the own number.
  return JsonNode::Object({{"deckNo", NumberText(ownDeckNo_.value())},
                           {"deckGroupNo", NumberText(series_.Matched.PlayerDeckGroupNo)},
                           {"round", NumberText(series_.Round())}});
}

void RoyalBattleHalfTime::SendDeckNo() {
  play_->Game(CommandType::DECK_NO, DeckNoContent());
}

// The ready room has a command of the same name, and one of the last game can be late.
void RoyalBattleHalfTime::TakeDeckNo(const JsonNode& content) {
  const auto deckNo = TryReadNumber<int>(content["deckNo"].Value());
  // The ready room writes deck_no and not deckNo, so its message fails the first test. A number
  // from round 1 that arrives in round 2 fails the second. A message that names no round is
  // accepted.
  if (!deckNo || (content.Has("round") && WireInteger(content["round"]) != series_.Round())) return;
  opponentsDeckNo_ = deckNo;
  // The host answers repeated numbers too, in case his last answer was lost. The guest must not do
  // the same, or the two would answer each other without end.
  if (session_.IsHost && ownDeckNo_) SendDeckNo();
}

// Both sides ask for both, so they play with the same cards.
Task<> RoyalBattleHalfTime::LoadDecks() {
  const RoyalBattleModel::Match& match = series_.Matched;
  const ElementCorrectionModel correction = series_.Situation->RoyalBattleInfo.RoundElementCorrection(series_.Round());
  std::vector<CardDeckModel> decks;
  // The own deck comes first, because TakeDecks below is given decks[0] as the own and decks[1] as
  // the opponent's. Both get the same correction of the round.
  for (const bool isOwn : {true, false}) {
    Task<JsonNode> asking = isOwn ? AskDeck(session_.Player.ID, match.PlayerDeckGroupNo, ownDeckNo_.value())
                                  : AskDeck(session_.Opponent.ID, match.EnemyDeckGroupNo, opponentsDeckNo_.value());
    const JsonNode answer = co_await asking;
    decks.emplace_back(std::make_shared<DeckKindInfoModel>(DeckKind::ROYAL_BATTLE), answer, nullptr);
    decks.back().ApplyElementCorrection(correction);
  }
  scene_.TakeDecks(std::move(decks[0]), std::move(decks[1]));
}

// Tries three times with 3 seconds in between; the third failure goes on to Guard and ends the
// half time. The id is taken by value, so the coroutine has its own copy while it waits.
Task<JsonNode> RoyalBattleHalfTime::AskDeck(std::string userId, int groupNo, int deckNo) {
  for (int attempt = 1;; ++attempt) {
    try {
      co_return co_await scene_.Ask(
          Endpoints::PvPBattleOpponentDeckAPI(userId, deckNo, DeckKind::ROYAL_BATTLE, std::nullopt, groupNo));
    } catch (const APIErrorException& failure) {
      if (attempt >= DECK_ATTEMPTS) throw;
    }
    co_await Delay(REPEAT_SECONDS);
  }
}

// Once he says who he is, he has both decks and stands before the board. Until then he can still be lost here.
Task<> RoyalBattleHalfTime::AwaitGuest() {
  const auto hasCome = [this] { return std::ranges::count(play_->Pending(), CommandType::WHO) > 0; };
  // WHO is only looked for among the pending messages and stays there. The wait ends after 30
  // seconds, but goes on for as long as the opponent counts as away, which leaves the decision
  // about him to the watchers.
  for (const double end = Now() + WAY_TO_BATTLE_SECONDS; !hasCome() && (Now() < end || play_->IsOpponentAway());) {
    co_await NextFrame();
  }
}

// --- The watchers

Task<> RoyalBattleHalfTime::WatchSeries() {
  for (int failures = 0;;) {
    while (series_.GameNo.empty() || Now() < nextCheck_) {
      co_await NextFrame();
    }
    auto standing = RoyalBattleGameStatus::UNKNOWN;
    try {
      const JsonNode answer = co_await scene_.Ask(Endpoints::RoyalBattleCheckAPI(series_.GameNo));
      standing = ImmutableRoyalBattleCheckModel(series_.GameNo, answer).GameStatus;
      nextCheck_ = Now() + CHECK_SECONDS;
      failures = 0;
    } catch (const APIErrorException& failure) {
      // Network failures are not counted. Of the others, the fifth without a success in between is
      // thrown, and Guard makes it the outcome.
      if (!IsNetworkFailure(failure) && ++failures >= CHECK_ATTEMPTS) throw;
      nextCheck_ = Now() + FAILED_CHECK_SECONDS;
    }
    if (HasEnded(standing)) {
      // Comes back only if the series is still open after the server has been asked for the
      // result; then the next check tries again.
      co_await Conclude(standing);
    }
    // Reached after a failed check too, so a player who cannot reach the server does not wait here
    // for ever.
    if (IsChoiceOver(MOST_SECONDS_BEHIND)) {
      Task<> over = End({.Error = std::make_shared<RoyalBattleNoGameException>()});
      co_await over;
    }
  }
}

// The server may know better: it refuses to hear of somebody who is just coming back, and the next check tells of a
// series that has ended in another way. Whom it goes on refusing, though he cannot be reached, is left behind.
Task<> RoyalBattleHalfTime::WatchOpponent() {
  double nextReport = 0;
  for (int refusals = 0;;) {
    co_await NextFrame();
    if (!play_->IsOpponentAway()) refusals = 0;
    // Reports only an opponent who is away now, 5 seconds after the choice at the earliest and 3
    // seconds after the last refused report. His return sets the count of refusals back to zero.
    if (!play_->IsOpponentAway() || !IsChoiceOver(REPORT_SECONDS) || Now() < nextReport) continue;
    // While our own connection is down, the absence may be ours, and nothing is reported.
    if (!play_->IsConnectionAvailable()) continue;
    Outcome outcome{BattleResult::BYE_PLAYER, {{OPPONENT_GONE}}};
    // Set before the request, because WatchSeries may learn of the disconnection before this
    // answer arrives, and Conclude must then know that it was the opponent's.
    hasReported_ = true;
    try {
      co_await scene_.Ask(Endpoints::RoyalBattleDisconnectAPI(series_.GameNo, series_.ProgressToken()));
    } catch (const APIErrorException& refusal) {
      const APIStatus status = refusal.APIError.Status;
      CrashReportHelper::Log("/api/pvpgame/disconnectに失敗：" + std::string(EnumName(status)));
      nextReport = Now() + REPEAT_SECONDS;
      // Makes WatchSeries ask at once, since a refusal can mean that the series already stands
      // differently.
      nextCheck_ = 0;
      if (IsNetworkFailure(refusal) || HasMovedOn(status)) continue;
      const SeriesNotice message{refusal.APIError.Message};
      if (IsOfNoSeries(status)) {
        // Such a series cannot go on, so the first refusal of this kind ends it with an error and
        // without a result.
        outcome = {.Notices = {message}, .Error = std::make_shared<APIErrorException>(refusal)};
      } else if (++refusals < REPORT_ATTEMPTS) {
        continue;
      } else {
        outcome.Notices = {message, {OPPONENT_GONE}};
      }
    }
    co_await End(outcome);
  }
}

// A connection that has given itself up is mended once more, as long as somebody waits for us.
Task<> RoyalBattleHalfTime::WatchConnection() {
  for (;;) {
    co_await NextFrame();
    if (!play_->IsConnectionAvailable() && !play_->IsPlayerDisconnected()) play_->SwitchPvPConnectionMethod();
  }
}

// Asks for the result if the series is still open, and turns it into an outcome. It returns only
// when the series is open even then; otherwise it stops in End.
Task<> RoyalBattleHalfTime::Conclude(RoyalBattleGameStatus standing) {
  if (!series_.IsClosed()) {
    std::optional<RoyalBattleAbendStatus> absence;
    // The standing does not say here who was lost. If we have reported the opponent, it is taken
    // to be him, otherwise ourselves.
    if (IsDisconnect(standing))
      absence = hasReported_ ? RoyalBattleAbendStatus::OPPONENT_DISCONNECTED : RoyalBattleAbendStatus::DISCONNECTED;
    try {
      const JsonNode answer = co_await scene_.Ask(series_.ProgressRequest(absence));
      // An answer without a result is passed over, so the Situation that we have stays in place.
      if (answer.Has("game_result")) series_.SetBattleSituation(answer);
    } catch (const APIErrorException& failure) {
      CrashReportHelper::LogException(failure);
    }
  }
  if (!series_.IsClosed()) co_return;
  Outcome outcome;
  // The result decides, and the standing only explains a win: by surrender if it says so,
  // otherwise by the opponent's absence. What is neither won nor lost ends as a void game.
  if (series_.GameResult() == BattleResult::WIN && IsSurrender(standing)) {
    outcome = {BattleResult::GIVEUP_OPPONENT, {{"対戦相手が降参しました。", "降参"}}};
  } else if (series_.GameResult() == BattleResult::WIN) {
    outcome = {BattleResult::BYE_PLAYER, {{OPPONENT_GONE}}};
  } else if (series_.GameResult() == BattleResult::LOSE) {
    outcome = {BattleResult::BYE_OPPONENT, {{PLAYER_GONE}}};
  } else {
    outcome.Error = std::make_shared<RoyalBattleNoGameException>();
  }
  co_await End(outcome);
}

}  // namespace game
