/*
 * Runs both roles of an invitation over one InviteConnection, with a routine slot each for
 * listening, inviting and watching for the opponent's departure. AuthLive starts the listener and
 * the watcher, Invite adds the host's routine, and either role ends in ReadyComplete, which stops
 * all three. A failed step idles for ever once it has reported to OnActionError, so that handler
 * stops the routines before it decides what the owner hears.
 */
#include "game/services/online/ready/invite_communicator.h"

#include "game/services/data/user_manager.h"

namespace game {

InviteCommunicator::InviteCommunicator(OnlineClient client, std::string inviteType)
    : connection_(std::move(client), std::move(inviteType), "Invite_", false,
                  std::bind_front(&InviteCommunicator::OnActionError, this)),
      liveStatus_(
          UserManager::Instance().LiveStatusEvent.Subscribe(std::bind_front(&InviteCommunicator::OnLiveStatus, this))) {
}

void InviteCommunicator::Destroy() {
  Leave();
  liveStatus_ = nullptr;
  // Leave returns at once when this is set, so it comes last. The destructor may then call Destroy
  // a second time without effect.
  isDestroyed_ = true;
}

void InviteCommunicator::Leave() {
  if (isDestroyed_) return;
  isRunning_ = false;
  StopAllRoutines();
  connection_.LeaveLive();
  connection_.LeavePlay(false, true);
}

void InviteCommunicator::StopAllRoutines() {
  guest_.Stop();
  host_.Stop();
  check_.Stop();
}

void InviteCommunicator::AuthLive() {
  if (isDestroyed_) return;
  StopAllRoutines();
  connection_.LeavePlay(false, true);
  isRunning_ = false;
  check_.Start(CheckDisconnectedOpponent());
  guest_.Start(Listen());
}

Steps InviteCommunicator::Listen() {
  constexpr int COMPLETION_SECONDS = 5;
  co_yield connection_.WaitAuthLiveAsGuest();
  co_yield connection_.WaitInviteAsGuest();
  // Reads the invitation off Live, so it must run before LeaveLive swaps in a fresh connection.
  // When the invitation is not taken, the host's routine goes on undisturbed.
  const bool isTaken = connection_.TakeInvitation();
  isRunning_ = true;
  connection_.LeaveLive();
  if (!isTaken) co_return;
  // The inviter may be the very player he has invited himself; the host's routine would then act
  // on the play connection meant for the guest.
  host_.Stop();

  co_yield connection_.WaitAuthPlay();
  co_yield connection_.WaitEnterRoomAsGuest();
  if (connection_.MismatchInviteType()) co_return AuthLive();
  co_yield NEXT_FRAME;
  // Set before the event, since a handler may call Accept at once, and Accept reports an error
  // while this is false.
  connection_.WaitingConfirmAcceptAsGuest = true;
  InviteEvent.Raise({connection_.OpponentId});
  co_yield connection_.WaitConfirmAcceptAsGuest();
  co_yield connection_.SendGameAcceptToHost(true);
  JsonNode completion;
  co_yield connection_.ReceiveGame(CommandType::MATCHING_COMPLETION, COMPLETION_SECONDS,
                                   "ホストの成立受信の待機にタイムアウトしました。", completion);
  ReadyComplete();
}

void InviteCommunicator::Accept(bool accepted, JsonNode acceptInfo) {
  if (isDestroyed_ || !connection_.WaitingConfirmAcceptAsGuest)
    return OnActionError(PvPReadyStatus::ERRORS_INVALID_STATUS, "バトルの承諾に失敗しました。");
  // A refusal sends no command; the host learns of it from the departure.
  accepted ? connection_.SetAcceptStateAsGuest(std::move(acceptInfo)) : Leave();
}

bool InviteCommunicator::Invite(std::string playServer, std::uint64_t opponentId, PvPReadyType type, Steps accepted) {
  if (isDestroyed_) return false;
  if (!connection_.StartInviteAsHost(std::move(playServer), opponentId, type)) return true;
  isRunning_ = true;
  check_.Start(CheckDisconnectedOpponent());
  host_.Start(Host(std::move(accepted)));
  return true;
}

Steps InviteCommunicator::Host(Steps accepted) {
  co_yield connection_.WaitAuthPlay();
  co_yield connection_.WaitCreateRoomAsHost(JsonNode::Object());
  co_yield connection_.WaitAcceptInviteAsHost();
  co_yield accepted;
  const JsonNode completion = JsonNode::Object({{"completion", true}});
  co_yield connection_.SendGame(CommandType::MATCHING_COMPLETION, completion, "成立送信に失敗しました");
  connection_.LeaveLive();
  ReadyComplete();
}

void InviteCommunicator::ReadyComplete() {
  // isRunning_ stays true, which keeps OnLiveStatus from calling AuthLive and so dropping the
  // connection handed over here.
  connection_.ReadyCompleted = true;
  StopAllRoutines();
  ReadyCompleteEvent.Raise({connection_.Play, connection_.IsHost, connection_.OpponentId});
}

Steps InviteCommunicator::CheckDisconnectedOpponent() {
  while (!connection_.DisconnectedOpponent()) co_yield NEXT_FRAME;
  // Copied first because LeavePlay clears these fields. The events come last, so a handler finds
  // the listener already started again.
  const Invitation ended = connection_;
  const PvPReadyOpponentLeaveEventArgs who{ended.RoomId, ended.OpponentId};
  StopAllRoutines();
  connection_.LeavePlay(true, true);
  AuthLive();
  if (ended.WaitingAcceptInviteAsHost)
    OpponentRejectEvent.Raise(who);
  else if (ended.ReadyStarted)
    OpponentLeaveEvent.Raise(who);
}

void InviteCommunicator::OnLiveStatus(const LiveStatusEventArgs& status) {
  if (!status.IsLiveMaintenance) return isRunning_ ? void() : AuthLive();
  const bool isAwaited = connection_.IsAwaited();
  Leave();
  if (isAwaited) ActionErrorEvent.Raise(PvPReadyActionErrorEventArgs::Maintenance());
}

void InviteCommunicator::OnActionError(PvPReadyStatus status, const std::string& message) {
  StopAllRoutines();
  if (!message.empty()) return ActionErrorEvent.Raise({status, message});
  if (connection_.IsAwaited()) return ActionErrorEvent.Raise(PvPReadyActionErrorEventArgs::CutOff());
  // A live connection lost while no meeting is awaited ends here with SOCKET_ERROR and no message:
  // Leave clears isRunning_, and the next status without maintenance calls AuthLive.
  status == PvPReadyStatus::SOCKET_ERROR ? Leave() : AuthLive();
}

}  // namespace game
