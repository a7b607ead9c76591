// Lets two players who know of each other agree on something through the play server, as the partners of a tag battle
// do. A client answers only invitations of its own type. Its owner sets the time limits, by Leave.
#pragma once

#include "game/base/signal_of.h"
#include "game/services/online/ready/invite_connection.h"

namespace game {

struct LiveStatusEventArgs;

struct InviteEventArgs {
  std::string OpponentId;
};

struct InvitationCompleteEventArgs {
  std::shared_ptr<PvPPlayConnection> Play;  // in the room
  bool IsHost;
  std::string OpponentId;
};

class InviteCommunicator {
 public:
  InviteCommunicator(OnlineClient client, std::string inviteType);
  ~InviteCommunicator() { Destroy(); }

  SignalOf<const InviteEventArgs&> InviteEvent;
  SignalOf<const PvPReadyOpponentRejectEventArgs&> OpponentRejectEvent;
  SignalOf<const PvPReadyOpponentLeaveEventArgs&> OpponentLeaveEvent;
  SignalOf<const InvitationCompleteEventArgs&> ReadyCompleteEvent;
  SignalOf<const PvPReadyActionErrorEventArgs&> ActionErrorEvent;

  bool RunningReadyProccess() const { return isRunning_; }
  bool IsDestroy() const { return isDestroyed_; }

  void AuthLive();
  // `accepted` runs between the guest's acceptance and the completion. False only once it is destroyed.
  bool Invite(std::string playServer, std::uint64_t opponentId, PvPReadyType type, Steps accepted);
  void Accept(bool accepted, JsonNode acceptInfo = {});
  void Leave();
  void Destroy();

 private:
  Steps Listen();
  Steps Host(Steps accepted);
  Steps CheckDisconnectedOpponent();
  void StopAllRoutines();
  void ReadyComplete();
  void OnLiveStatus(const LiveStatusEventArgs& status);
  void OnActionError(PvPReadyStatus status, const std::string& message);

  InviteConnection connection_;
  RoutineSlot host_, guest_, check_;
  Subscription liveStatus_;
  bool isRunning_ = false, isDestroyed_ = false;
};

}  // namespace game
