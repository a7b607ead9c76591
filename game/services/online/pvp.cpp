/*
 * Keeps the one online battle session: its record, its play connection and how the opponent is
 * played at present. Turns are handed to a sequence chosen by the opponent's state, and a lost
 * opponent, or a lost link against an advanced AI, exchanges that sequence for the busy one.
 * Beside this a checker asks the game server at intervals about the battle. Initialize clears the
 * former session before it takes the new one, while ForgetLastGame keeps the connection for
 * another game.
 */
#include "game/services/online/pvp.h"

#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/crash_report.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/game_master.h"
#include "game/services/online/pvp_sequence.h"
#include "game/services/server/endpoints.h"

namespace game {

// Asks the game server now and then whether it still takes the battle for running.
class PvPStatusChecker {
 public:
  static constexpr double INTERVAL = 45;

  PvPStatusChecker(PvP& session, std::function<void(PvP::StatusFailure)> failed)
      : session_(session), task_(Run(std::move(failed))) {}

  PvPCheckStatus CurrentStatus = PvPCheckStatus::UNKNOWN;
  // Until the first question has been dealt with, the time of creation stands in.
  double LastPvPStatusCheckTimeBefore = GameTime().UnixTime();

  // Zero makes the wait in Run end at its next step.
  void CheckImmideatly() { nextCheck_ = 0; }
  // Ends the questions but not the object, so the last status and its time can still be read.
  void Stop() { task_ = {}; }

 private:
  Steps Run(std::function<void(PvP::StatusFailure)> failed) {
    // Held for the whole run, so that the questions keep to this battle.
    const std::shared_ptr<const Battle> battle = session_.Scene().Game().Battle;
    for (;;) {
      while (GameTime().RealtimeSinceStartup() < nextCheck_) co_yield NEXT_FRAME;
      const Task<JsonNode> asking = session_.Scene().Ask(Endpoints::PvPBattleCheckAPI(battle->BattleNO));
      co_yield asking.Operation();

      // Read after the answer: a bad status or an error counts only while our own link stands,
      // otherwise it is asked again later.
      const bool isConnected = !session_.PlayServer->IsPlayerDisconnected();
      try {
        asking.Operation()->ThrowIfFailed();
        CurrentStatus = ImmutablePvPBattleCheckModel(battle->BattleNO, *asking.Operation()->value).Result;
        // Nothing is left to watch, so this ends without calling failed.
        if (battle->HasResult() || CurrentStatus == PvPCheckStatus::NOPLAYER_NOGAME) co_return;
        // Only an unsettled battle goes on being checked; another status is reported once and ends
        // the run.
        if (CurrentStatus != PvPCheckStatus::UNSETTLED && isConnected) co_return failed(CurrentStatus);
      } catch (const APIErrorException& exception) {
        const APIError& error = exception.APIError;
        // A web exception is passed over and the question repeated; other errors are logged and
        // reported.
        if (isConnected && error.Status != APIStatus::WEB_EXCEPTION) {
          CrashReportHelper::LogException(
              std::runtime_error(Format("{0} {1}", {EnumName(error.Status), error.Message})));
          co_return failed(error.Status);
        }
      }
      // Counted from the answer, not the question: one that arrives at 50 leads to the next at 95.
      nextCheck_ = GameTime().RealtimeSinceStartup() + INTERVAL;
      LastPvPStatusCheckTimeBefore = GameTime().UnixTime();
    }
  }

  PvP& session_;
  double nextCheck_ = GameTime().RealtimeSinceStartup() + INTERVAL;
  // Declared last, so that the fields which Run reads are set before it is created, and it is
  // destroyed before them.
  Task<> task_;
};

PvP& PvP::Instance() {
  return LoopState<PvP>();
}

PvP::PvP() = default;
PvP::~PvP() = default;

void PvP::Initialize(PvPRecord record, std::shared_ptr<PvPPlayConnection> play) {
  Destroy();
  static_cast<PvPRecord&>(*this) = std::move(record);
  InitializePvPType(PvPTypeDetail);
  PlayServer = std::move(play);
  if (!PlayServer) return;

  enemyDisconnects_ = PlayServer->DisconnectEnemyHandler.Subscribe([this] {
    // Between two games the loss is left alone here, as no turn is being played.
    if (!IsBetweenGames) OnDisconnectEnemy();
  });
  // The weak reference to the subscription tells whether this session still stands; after Destroy
  // the callback declines.
  PlayServer->InsteadOfReconnect = [this, alive = std::weak_ptr(enemyDisconnects_)] {
    if (alive.expired() || !IsVSAdvancedAI) return false;
    ChangeState(PvPOpponentState::BUSY);
    return true;
  };
  CrashReportHelper::Log(ToString());
}

IPvPScene& PvP::Scene() const {
  if (!scene_) throw std::logic_error("The online battle has no scene.");
  return *scene_;
}

void PvP::Destroy() {
  enemyDisconnects_ = nullptr;
  statusChecker_ = nullptr;
  sequence_ = nullptr;
  // Taken out of the member first, so that whatever the connection calls while closing finds no
  // PlayServer, and a waiting Leave stops.
  if (const auto play = std::exchange(PlayServer, nullptr)) play->Destroy();
  static_cast<PvPRecord&>(*this) = {};
  AllBonusList.reset();
  ChallengeList = {};
  IsVSAdvancedAI = IsBetweenGames = false;
  unreachableCount_ = 0;
}

void PvP::ForgetLastGame() {
  statusChecker_ = nullptr;
  sequence_ = nullptr;
  IsEnemyDisconnected = false;
  Host = Guest = {};
}

// --- turns

std::shared_ptr<PvPSequence> PvP::Sequence() {
  if (!sequence_) ChangeState(PvPOpponentState::ONLINE);
  return sequence_;
}

PvPOpponentState PvP::OpponentState() const {
  return sequence_ ? sequence_->State : PvPOpponentState::ONLINE;
}

void PvP::ChangeState(PvPOpponentState state) {
  sequence_ = PvPSequence::Create(state, *this);
  if (PlayServer) PlayServer->NoticesChanged.Raise();
}

void PvP::OnDisconnectEnemy() {
  IsEnemyDisconnected = true;
  ChangeState(PvPOpponentState::BUSY);
}

Steps PvP::Game_TurnOwner(PlaceCommand& command, std::function<void()> allowInput, std::function<void()> timeout) {
  // The local reference keeps this sequence alive to the end of the turn, even if ChangeState
  // replaces the member meanwhile.
  const auto sequence = Sequence();
  co_yield sequence->Game_TurnOwner(command, allowInput, timeout);
}

Steps PvP::Game_Opponent(PlaceCommand& command) {
  const auto sequence = Sequence();
  co_yield sequence->Game_Opponent(command);
}

bool PvP::IsNetworkOnline() {
  // Counts calls in a row: the first unreachable one still passes as online, the second does not,
  // and a reachable one starts again at zero.
  unreachableCount_ = !PlayServer || PlayServer->Network().IsReachable() ? 0 : unreachableCount_ + 1;
  return unreachableCount_ < 2;
}

// --- the game server's view

void PvP::StartPvPStatusCheck(std::function<void(StatusFailure)> failed) {
  if (!IsOpponentNPC() && PlayServer) statusChecker_ = std::make_unique<PvPStatusChecker>(*this, std::move(failed));
}

void PvP::StopPvPStatusCheck() {
  if (statusChecker_) statusChecker_->Stop();
}

void PvP::CheckPvPStatusImmediatly() {
  if (statusChecker_) statusChecker_->CheckImmideatly();
}

std::optional<PvPCheckStatus> PvP::CurrentPvPStatus() const {
  // Empty means that no checker exists; UNKNOWN means that one has had no answer yet.
  return statusChecker_ ? std::optional(statusChecker_->CurrentStatus) : std::nullopt;
}

double PvP::LastPvPStatusCheckTimeBefore() const {
  return statusChecker_ ? statusChecker_->LastPvPStatusCheckTimeBefore : GameTime().UnixTime();
}

// --- the end

void PvP::StopHeartBeat() {
  if (PlayServer) PlayServer->StopHeartBeat();
}

Steps PvP::Leave() {
  const auto play = PlayServer;
  if (!play) co_return;
  // Shared with the callbacks, which may come after this routine is gone. A failure counts as done
  // too, so the wait does not hang on it.
  const auto isDone = std::make_shared<bool>(false);
  play->Leave([isDone] { *isDone = true; }, [isDone](const std::string&) { *isDone = true; });
  while (!*isDone && play == PlayServer) co_yield NEXT_FRAME;
}

}  // namespace game
