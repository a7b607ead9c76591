/*
 * Runs one turn of an online battle from either side. Game_TurnOwner syncs the start, lets the
 * player place a piece and sends the result; Game_Opponent mirrors it, taking the start and then a
 * move. The online variant repeats a command until the other side returns the wanted GameStatus,
 * and answers what it receives with such a status. Its waits, except the one for its own
 * connection, end once the session holds another sequence, so callers must expect to come back
 * without a message.
 */
#include "game/services/online/pvp_sequence.h"

#include "engine/run/time.h"
#include "game/base/crash_report.h"
#include "game/base/numbers/chance.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/place_command.h"

namespace game {
namespace {

// Of real time.
class SequenceTimer {
 public:
  double Elapsed() const { return GameTime().RealtimeSinceStartup() - start_; }

 private:
  double start_ = GameTime().RealtimeSinceStartup();
};

// Yields before it looks at the clock, so even zero seconds cost one frame.
Steps WaitRealSeconds(double seconds) {
  const SequenceTimer timer;
  do {
    co_yield NEXT_FRAME;
  } while (timer.Elapsed() < seconds);
}

// --- the other client

class Opponent_Online final : public PvPSequence {
 public:
  // Create passes this exception on when the session has no PlayServer.
  explicit Opponent_Online(PvP& session) : PvPSequence(PvPOpponentState::ONLINE, session), play_(session.PlayServer) {
    if (!play_) throw std::logic_error("An online opponent needs a play connection.");
  }

  Steps SyncGameState(CommandType command, JsonNode content, GameStatus next) override {
    const SequenceTimer silence;
    bool isAcknowledged = false, wasRefused = false;
    // Stands in until the first send, since an answer may arrive while the connection is still
    // awaited.
    auto attempt = std::make_shared<Attempt>();
    play_->ClearPendingCmd();
    // Holds `attempt` by reference, so an answer acts on the newest send. Another state than
    // `next` schedules a repeat; a name that is no GameStatus is passed over.
    const Subscription answers = play_->Listen(CommandType::RETURN_STATE, [&](const JsonNode& answer) {
      const auto status = EnumNamed<GameStatus>(answer["state"].Value());
      if (status == next) isAcknowledged = true;
      if (status && status != next) attempt->RepeatIn(MISMATCH_SECONDS);
    });
    // `silence` runs from the start of the routine, and repeats do not reset it.
    const auto waits = [&] { return !isAcknowledged && GoesOnWaiting(silence); };

    do {
      // A routine begun on a replaced sequence must not enter this wait, which never returns if no
      // connection comes.
      if (IsCurrent()) co_yield AwaitConnection();
      attempt = Send(command, content);
      while (waits() && !attempt->IsOver()) {
        // A first refusal is waited out for REFUSAL_SECONDS; a second in a row gives the other
        // side to the computer. A refusal followed by somebody's return to the room does not
        // count.
        if (attempt->isRefused && wasRefused) session_.ChangeState(PvPOpponentState::BUSY);
        co_yield NEXT_FRAME;
      }
      wasRefused = attempt->isRefused && !attempt->isSomebodyBack;
    } while (waits());
    // Also reached when the sequence was replaced without an acknowledgement, so the status moves
    // on to `next` either way.
    play_->ClearPendingAction();
    play_->SetGameStatus(next);
  }

  Steps Accept(CommandType command, GameStatus next, Apply apply) override {
    JsonNode content;
    const std::vector<CommandType> expected = {command};
    co_yield Receive(expected, content);
    if (content == nullptr) co_return;
    // Must come before ReturnState: if it throws, the message stays unacknowledged.
    if (apply) apply(content);
    play_->ReturnState(content, next);
  }

 private:
  static constexpr double CONNECTION_SECONDS = 10, MISMATCH_SECONDS = 5, FAILURE_SECONDS = 1;
  static constexpr double REFUSAL_SECONDS = PvPPlayConnection::GRACE_SECONDS + 1;

  // One send of a command, and why it has to be repeated.
  struct Attempt {
    bool isSomebodyBack = false;  // in the room: what was under way may be lost
    bool isRefused = false;       // because the opponent is away
    std::optional<double> repeatAt;

    // The first date stands. A mismatch at second 100 sets 105, and a failure at 102, which would
    // ask for 103, leaves it there.
    void RepeatIn(double seconds) { repeatAt = repeatAt.value_or(GameTime().RealtimeSinceStartup() + seconds); }
    bool IsOver() const { return isSomebodyBack || (repeatAt && GameTime().RealtimeSinceStartup() >= *repeatAt); }
  };

  bool IsCurrent() const { return session_.IsCurrent(*this); }

  bool GoesOnWaiting(const SequenceTimer& silence) {
    // OnDisconnectEnemy may replace this sequence, hence the second question to IsCurrent.
    if (IsCurrent() && silence.Elapsed() > session_.SilenceLimitSeconds) session_.OnDisconnectEnemy();
    return IsCurrent();
  }

  std::shared_ptr<Attempt> Send(CommandType command, const JsonNode& content) {
    // Shared with both callbacks, because they can fire after SyncGameState has moved on to a
    // newer attempt.
    const auto attempt = std::make_shared<Attempt>();
    play_->SetPendingAction([attempt] { attempt->isSomebodyBack = true; });
    play_->Game(command, content, {}, [attempt, play = play_.get()](const std::string& error) {
      // An absent opponent is no fault of our connection, so only other errors reconnect, and not
      // when somebody's return already calls for a new send.
      attempt->isRefused = error == PlayServerErrorCode::OPPONTN_OFFLINE;
      attempt->RepeatIn(attempt->isRefused ? REFUSAL_SECONDS : FAILURE_SECONDS);
      if (!attempt->isRefused && !attempt->isSomebodyBack) play->Reconnect();
    });
    return attempt;
  }

  Steps AwaitConnection() {
    if (play_->IsConnectionAvailable()) co_return;
    play_->Reconnect();
    for (const SequenceTimer timer; timer.Elapsed() < CONNECTION_SECONDS;) {
      co_yield NEXT_FRAME;
      if (play_->IsConnectionAvailable()) co_return;
    }
    play_->StopReconnectTask();
    // Gives up after 10 seconds and holds its caller here for good, so the pending command is not
    // sent.
    for (;;) co_yield NEXT_FRAME;
  }

  // The first of these commands to come, of those that `isUsable`; `content` stays missing when the opponent is gone.
  Steps Receive(std::vector<CommandType> commands, JsonNode& content, bool (*isUsable)(const JsonNode&) = nullptr) {
    std::vector<Subscription> listening;
    for (CommandType command : commands) {
      // The first usable message wins; later ones find `content` filled. An unusable one is
      // dropped and the wait goes on.
      listening.push_back(play_->Listen(command, [&content, isUsable](const JsonNode& arrived) {
        if (content == nullptr && (!isUsable || isUsable(arrived))) content = arrived;
      }));
    }
    for (const SequenceTimer silence; content == nullptr && GoesOnWaiting(silence);) co_yield NEXT_FRAME;
  }

  Steps LetMeStartInput() override { return SyncGameState(CommandType::TURN_START_SYNC, {}, GameStatus::PUT_PIECE); }
  Steps AcceptStartInput() override { return Accept(CommandType::TURN_START_SYNC, GameStatus::PUT_PIECE, {}); }

  static bool IsTimeOut(const JsonNode& move) { return move["cmd"].Value() == EnumName(CommandType::I_TIME_OUT); }
  // A timeout counts even without a piece.
  static bool IsMove(const JsonNode& move) { return move.Has("pieceID") || IsTimeOut(move); }

  Steps AcceptPutPiece(PlaceCommand& command) override {
    JsonNode move;
    const std::vector<CommandType> expected = {CommandType::PLACED_PIECE, CommandType::I_TIME_OUT};
    co_yield Receive(expected, move, IsMove);
    // No move at all, because the opponent is gone, is treated as a timeout too.
    command.IsTimeout = move == nullptr || IsTimeOut(move);
    if (move == nullptr) co_return;

    play_->ReturnState(move, GameStatus::PRESENTATION);
    // The timeout is acknowledged first. With no piece to place, the computer takes over the other
    // side; with one, the piece is placed as in a normal move.
    if (!move.Has("pieceID")) co_return session_.ChangeState(PvPOpponentState::BUSY);
    command.Place(WireInteger(move["col"]), WireInteger(move["row"]), move["pieceID"].Value(),
                  WireInteger(move["time"]));
  }

  const std::shared_ptr<PvPPlayConnection> play_;
};

// --- the computer, which pauses as a distant player would

class Opponent_Offline : public PvPSequence {
 public:
  explicit Opponent_Offline(PvP& session, PvPOpponentState state = PvPOpponentState::BUSY)
      : PvPSequence(state, session) {}

  Steps SyncGameState(CommandType, JsonNode, GameStatus) override { co_yield NEXT_FRAME; }
  // Never calls `apply`: there is no message to take.
  Steps Accept(CommandType, GameStatus, Apply) override { co_return; }

 private:
  // A random share of 0.4 gives a pause of 0.7 seconds.
  static Steps FakeWaiting() { return WaitRealSeconds(0.5 + 0.5 * MathUtils::RandomShare()); }

  Steps LetMeStartInput() override { return FakeWaiting(); }
  Steps AcceptStartInput() override { return FakeWaiting(); }

  Steps AcceptPutPiece(PlaceCommand& command) override {
    co_yield WaitRealSeconds(session_.Scene().ThinkingTime());
    // Chooses no piece itself, only marks the command as timed out.
    command.IsTimeout = true;
  }
};

class Opponent_AdvsancedAI final : public Opponent_Offline {
 public:
  explicit Opponent_AdvsancedAI(PvP& session) : Opponent_Offline(session, PvPOpponentState::ADVANCED_AI) {}

 private:
  Steps LetMeStartInput() override { co_yield NEXT_FRAME; }

  Steps AcceptPutPiece(PlaceCommand& command) override {
    const Task<PlaceCommand> asking = session_.Scene().AskAdvancedAI();
    co_yield asking.Operation();
    // A failed request costs this move, and the session changes to BUSY instead of asking the
    // service again.
    if (const std::exception_ptr& error = asking.Operation()->Error()) {
      CrashReportHelper::LogException(error);
      command.IsTimeout = true;
      co_return session_.ChangeState(PvPOpponentState::BUSY);
    }
    const PlaceCommand& move = *asking.Operation()->value;
    command.Place(move.Col, move.Row, move.UqId, 0);
  }
};

}  // namespace

// Any state besides ONLINE and BUSY gets the scoring service.
std::shared_ptr<PvPSequence> PvPSequence::Create(PvPOpponentState state, PvP& session) {
  if (state == PvPOpponentState::ONLINE) return std::make_shared<Opponent_Online>(session);
  if (state == PvPOpponentState::BUSY) return std::make_shared<Opponent_Offline>(session);
  return std::make_shared<Opponent_AdvsancedAI>(session);
}

Steps PvPSequence::Game_TurnOwner(PlaceCommand& command, std::function<void()> allowInput,
                                  std::function<void()> timeout) {
  co_yield LetMeStartInput();
  allowInput();
  session_.Scene().Game().SetTurnStartTime();
  co_yield CountDown(command);

  // Settled before timeout() runs: a piece that `timeout` puts into the command is still sent, but
  // as I_TIME_OUT.
  const CommandType type = command.HasCommand() ? CommandType::PLACED_PIECE : CommandType::I_TIME_OUT;
  if (type == CommandType::I_TIME_OUT) timeout();
  co_yield SyncGameState(type, command.PlaceInfo.Clone(), GameStatus::PRESENTATION);
}

Steps PvPSequence::CountDown(const PlaceCommand& command) {
  // Shared, so that the scene may call back even after this routine has gone.
  const auto isOver = std::make_shared<bool>(false);
  session_.Scene().ShowRemainTime([isOver] { *isOver = true; });
  while (!*isOver && !command.HasCommand()) co_yield NEXT_FRAME;
  session_.Scene().HideRemainTime();
}

Steps PvPSequence::Game_Opponent(PlaceCommand& command) {
  session_.Scene().ShowWaitingOpponent(true);
  co_yield AcceptStartInput();
  session_.Scene().ShowWaitingOpponent(false);
  session_.Scene().ShowThinking(true);
  co_yield AcceptPutPiece(command);
  session_.Scene().ShowThinking(false);
}

}  // namespace game
