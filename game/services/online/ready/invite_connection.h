// One player's side of an invitation: his two connections, what he has learnt, and the steps of both roles.
//
// A step is a routine that does nothing until it is run. One that fails calls the error callback, whose owner stops it.
#pragma once

#include <optional>
#include <string>

#include "engine/run/routine.h"
#include "game/services/online/game_commands.h"
#include "game/services/online/ready/error_helper.h"
#include "game/services/online/ready/online_client.h"

namespace game {

class PvPLiveConnection;

// Runs one routine at a time across scenes, and ends it with itself. The routine may stop or replace itself.
class RoutineSlot {
 public:
  RoutineSlot() = default;
  RoutineSlot(const RoutineSlot&) = delete;
  ~RoutineSlot() { Stop(); }

  void Start(Steps steps);  // its first step runs at once
  void Stop();

 private:
  Steps steps_;
};

// What goes with the play connection.
struct Invitation {
  bool IsHost = false;
  std::string OpponentId, RoomId, PlayServer, InvitedType, BoardId, PvPGroup;
  PvPReadyType PvPType = PvPReadyType::UNKNOWN;
  DeckKind TargetDeckKind = DeckKind::UNKNOWN;
  JsonNode AcceptInfo;  // guest: what he adds to his acceptance. Host: the acceptance

  bool WaitingConfirmAcceptAsGuest = false, WaitingAcceptInviteAsHost = false;
  bool ReadyStarted = false;    // from now on a departure is worth telling
  bool ReadyCompleted = false;  // the own side has all it needs
  bool DisconnectedInWaitingDeck = false;

  // A meeting of which somebody has been told. However it ends, he must hear of it: he has nothing else to go by.
  bool IsAwaited() const { return ReadyStarted && !ReadyCompleted; }
};

class InviteConnection : public Invitation {
 public:
  using OnActionError = std::function<void(PvPReadyStatus status, const std::string& message)>;

  // Without `retries` the steps that connect wait for ever after an error.
  InviteConnection(OnlineClient client, std::string inviteType, std::string namePrefix, bool retries,
                   OnActionError onActionError);
  InviteConnection(const InviteConnection&) = delete;
  virtual ~InviteConnection();

  const OnlineClient Client;
  std::shared_ptr<PvPLiveConnection> Live;  // never null, like Play
  std::shared_ptr<PvPPlayConnection> Play;

  bool MismatchInviteType() const { return InvitedType != inviteType_; }
  bool DisconnectedOpponent() const;

  void LeaveLive();
  // Forgets the invitation. A completed one has gone to the battle with its connection, and stays unless it is forced.
  void LeavePlay(bool alreadyClosed, bool force);

  // --- Host
  bool StartInviteAsHost(std::string playServer, std::uint64_t opponentId,
                         PvPReadyType type);  // false: one is under way
  Steps WaitCreateRoomAsHost(JsonNode payload);
  Steps WaitAcceptInviteAsHost();

  // --- Guest
  Steps WaitAuthLiveAsGuest();
  Steps WaitInviteAsGuest();  // of two who invite each other, that of the greater id never ends
  bool TakeInvitation();      // false: he is inviting somebody else himself
  Steps WaitEnterRoomAsGuest();
  Steps WaitConfirmAcceptAsGuest();
  void SetAcceptStateAsGuest(JsonNode acceptInfo);
  Steps SendGameAcceptToHost(JsonNode accept);

  // --- Both
  Steps WaitAuthPlay();
  void SetWaitingDeckStates();  // from now on the loss of the own connection ends every wait
  Steps SendGame(CommandType command, JsonNode content, std::string failureMessage);
  // Leaves the content in `received`. The time-out is an error with that message.
  Steps ReceiveGame(CommandType command, std::optional<int> limitSeconds, std::string timeoutMessage,
                    JsonNode& received);

 protected:
  virtual void ResetSession() { static_cast<Invitation&>(*this) = {}; }
  Steps Fail(PvPReadyStatus status, std::string message);  // never ends
  Steps FailCutOff();

 private:
  using OnError = std::function<void(const std::string&)>;
  Steps Reach(ConnectionStep step, std::function<void(OnError)> start, std::function<bool()> isReached);
  void ReplacePlay(bool alreadyClosed);

  const std::string inviteType_;
  const std::uint64_t userId_;
  const bool retries_;
  const OnActionError onActionError_;
};

}  // namespace game
