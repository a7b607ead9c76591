// Before the first turn: the host registers the battle, and the guest takes over from him everything that chance or the
// server has decided. Both then stand on the same position.
//
//   guest WHO    host /start    host PREPARING (initiative, decks, board)    host STARTING (battle number)    guest
//   /check
#pragma once

#include <optional>
#include <stdexcept>
#include <string>

#include "game/services/online/pvp.h"
#include "game/services/server/api_error.h"

namespace game {

namespace Endpoints {
struct PvPStart;
}
struct ImmutablePvPBattleStartModel;

// Why the guest could not be told from a stranger.
struct StrangerBattleException : std::runtime_error {
  using std::runtime_error::runtime_error;
};
struct PvPTimeOutException : std::runtime_error {
  using std::runtime_error::runtime_error;
};
struct SendMessageFailureException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct PvPStartFailure {
  enum Kind {
    ERROR,         // of the data, or of a request
    DISCONNECTED,  // the opponent has left
    REFUSED,       // the server has not started the battle: see Status and Link
  };
  Kind What;
  std::string Message;  // for the player
  APIStatus Status = APIStatus::SUCCESS;
  std::string Link{};
};

// The session needs its scene. As long as this lives it hears when the other side fails; afterwards nobody does.
class PvPHandshake {
 public:
  struct Terms {
    std::string DataSyncFailure, OpponentLeave;  // what the player reads
    std::string ExtraHP{};                       // unless the server or the host names a handicap
    double AssetLastModified = 0;
    std::function<void(int opponentDeckNo)> CheckOpponentDeckNo{};
  };
  PvPHandshake(PvP& session, Terms terms);
  PvPHandshake(const PvPHandshake&) = delete;
  ~PvPHandshake();

  // These end early with a failure.
  Steps LoadBoard();          // before the scene makes its game: the host's, or for the guest a standard one meanwhile
  Steps Run();                // with that game
  Steps Unless(Steps steps);  // runs them, unless or until the start has failed

  const std::optional<PvPStartFailure>& Failure() const { return failure_; }
  bool IsContinued() const { return isContinued_; }  // the host has left a started battle to the guest and the computer

  // Begins the game record, after a snapshot. `music` is that of the battle's kind.
  void StartRecording(std::string_view music) const;

 private:
  Steps LoadNamedBoard();
  Steps Exchange();
  Steps CheckStranger();
  void Introduce(std::function<void(bool isSent)> done);
  Steps Agree();  // throws for data that do not fit
  Steps PrepareBattle();
  Steps StartBattle();
  void OnErrorNotification(const JsonNode& content);
  void FailDataSync(const std::exception_ptr& error);
  void TellOther(std::string_view failure);
  void Fail(PvPStartFailure failure);

  Steps CallPvPStartAPI();
  std::optional<Endpoints::PvPStart> StartRequest() const;
  void TellGuestOf(APIError error);
  Steps SendPreparing();
  Steps SendStarting();
  void DecideInitiative() const;
  JsonNode PreparingMessage() const;
  JsonNode StartingMessage() const;

  Steps AcceptPreparing();
  Steps AcceptStarting();
  void ApplyPreparing(const JsonNode& content);
  void ApplyStarting(const JsonNode& content) const;
  Steps DealAlone();
  Steps TryContinueGuestTask();
  void TakeStart(const ImmutablePvPBattleStartModel& start) const;
  void TakeRules(const ImmutablePvPBattleStartModel& start) const;
  void TakeStandings(const ImmutablePvPBattleStartModel& start) const;

  PvP& session_;
  IPvPScene& scene_;
  const std::shared_ptr<PvPPlayConnection> play_;
  const Terms terms_;
  JsonNode stampNode_;
  bool isPrepared_ = false, isContinued_ = false;
  std::optional<PvPStartFailure> failure_;
  Subscription notifications_;
};

}  // namespace game
