/*
 * Turns the callbacks of the live and play connections into steps that a routine waits on frame by
 * frame. Connecting goes through Reach, which starts an attempt, polls for success and lets
 * PvPErrorHelper judge an error; commands go through SendGame and ReceiveGame. A host names his
 * opponent and play server in StartInviteAsHost, while a guest copies them from Live in
 * TakeInvitation, and both then authenticate on Play. A step that cannot succeed calls the error
 * callback through Fail and idles until its owner stops it.
 */
#include "game/services/online/ready/invite_connection.h"

#include "engine/base/text.h"
#include "game/base/waiting/routine_host.h"
#include "game/definitions/app/app_model.h"
#include "game/services/online/play_connection.h"
#include "game/services/online/ready/ready_events.h"

namespace game {

void RoutineSlot::Start(Steps steps) {
  Stop();
  // Kept before the start, because the first step runs at once and may already call Stop on this
  // slot.
  steps_ = steps;
  EngineUtils::StartAsyncRoutine(std::move(steps));
}

void RoutineSlot::Stop() {
  // The slot is emptied before the routine is stopped, so a nested call finds nothing to do.
  if (const Steps steps = std::exchange(steps_, nullptr)) EngineUtils::StopAsyncRoutine(steps);
}

InviteConnection::InviteConnection(OnlineClient client, std::string inviteType, std::string namePrefix, bool retries,
                                   OnActionError onActionError)
    : Client(std::move(client)),
      inviteType_(std::move(inviteType)),
      userId_(Client.Session().UserId),
      retries_(retries),
      onActionError_(std::move(onActionError)) {
  Live = std::make_shared<PvPLiveConnection>(namePrefix + "Live_UserId_" + NumberText(userId_), Client.Network);
  Play = std::make_shared<PvPPlayConnection>(namePrefix + "Play_UserId_" + NumberText(userId_), Client.Network);
}

InviteConnection::~InviteConnection() = default;

bool InviteConnection::DisconnectedOpponent() const {
  return Play->DisconnectedOpponent();
}

void InviteConnection::LeaveLive() {
  // The fresh connection is in place before the old one leaves, so Live is never null; what the
  // old one knew of an invitation goes with it.
  std::exchange(Live, std::make_shared<PvPLiveConnection>(Live->Name, Client.Network))->Leave();
}

void InviteConnection::LeavePlay(bool alreadyClosed, bool force) {
  // The handlers go even when a completed invitation stays: the battle uses the connection from
  // then on, and this object must not react to it.
  Play->UnSubscribeAll();
  Play->OnDisconnectPlayer = nullptr;
  if (ReadyCompleted && !force) return;
  ReplacePlay(alreadyClosed);
  ResetSession();
}

// Leaves the invitation's fields alone, which lets Reach change the connection between two
// attempts and still know the server and the room.
void InviteConnection::ReplacePlay(bool alreadyClosed) {
  const auto old = std::exchange(Play, std::make_shared<PvPPlayConnection>(Play->Name, Client.Network));
  alreadyClosed || !old->IsAlive() ? old->Destroy() : old->LeaveThenDestroy();
}

Steps InviteConnection::Fail(PvPReadyStatus status, std::string message) {
  onActionError_(status, message);
  for (;;) co_yield NEXT_FRAME;
}

// --- Connecting

Steps InviteConnection::Reach(ConnectionStep step, std::function<void(OnError)> start,
                              std::function<bool()> isReached) {
  using Verdict = PvPErrorHelper::Verdict;
  // One helper serves all attempts of the step, so its retry count runs on across them.
  for (PvPErrorHelper helper(step, IsHost);;) {
    // Each attempt has its own text, so a late callback of an earlier one cannot spoil the next or
    // write to a routine that is gone. An empty text is replaced below, because empty means that
    // no error has come.
    const auto error = std::make_shared<std::string>();
    start([error](const std::string& text) { *error = text.empty() ? "The socket has closed." : text; });
    while (!isReached() && (error->empty() || !retries_)) co_yield NEXT_FRAME;
    // Looked at before the error, so success wins when both come in one frame. Without retries_
    // the loop above ends in no other way.
    if (isReached()) co_return;

    const Verdict verdict = helper.Judge(*error);
    if (verdict.action == Verdict::COUNTS_AS_DONE) co_return;
    if (verdict.action == Verdict::GIVE_UP) co_yield Fail(verdict.status, verdict.message);
    // Both `start` and `isReached` look up Live or Play at each call, so the next attempt uses the
    // replacement.
    if (verdict.needsNewConnection) step == ConnectionStep::AUTH_LIVE ? LeaveLive() : ReplacePlay(false);
    co_yield WaitForSeconds(verdict.delaySeconds);
    // The connecting lambdas ask for Client.Session() again on the next attempt and so pick up the
    // renewed one.
    if (verdict.action == Verdict::RETRY_NEW_SESSION) {
      const Task<> renewing = Client.RetrieveNewSession();
      co_yield renewing.Operation();
    }
  }
}

Steps InviteConnection::WaitAuthLiveAsGuest() {
  const auto connect = [this](OnError error) {
    if (Live->AuthSucceed()) return;
    const ImmutableSessionModel session = Client.Session();
    Live->Connect(session.LiveServer, session.Session, userId_, Client.Strength(), std::move(error));
  };
  return Reach(ConnectionStep::AUTH_LIVE, connect, [this] { return Live->AuthSucceed(); });
}

Steps InviteConnection::WaitAuthPlay() {
  const auto connect = [this](OnError error) {
    Play->Connect(PlayServer, Client.Session().Session, userId_, std::move(error));
  };
  return Reach(ConnectionStep::AUTH_PLAY, connect, [this] { return Play->AuthSucceed(); });
}

// --- Host

bool InviteConnection::StartInviteAsHost(std::string playServer, std::uint64_t opponentId, PvPReadyType type) {
  if (!OpponentId.empty()) return false;
  IsHost = ReadyStarted = true;
  PlayServer = std::move(playServer);
  OpponentId = NumberText(opponentId);
  PvPType = type;
  return true;
}

Steps InviteConnection::WaitCreateRoomAsHost(JsonNode payload) {
  const auto create = [this, payload](OnError error) {
    Play->CreateRoom(inviteType_, OpponentId, EnumName(PvPType), payload, nullptr, std::move(error));
  };
  // A guest who refuses at once may have come and gone within one frame.
  const auto isCreated = [this] {
    return Play->EnteredRoomAsHost() || Play->ComeinOpponent() || Play->DisconnectedOpponent();
  };
  // Set before the room exists, so that a guest who leaves during the creation is reported as a
  // refusal.
  WaitingAcceptInviteAsHost = true;
  co_yield Reach(ConnectionStep::CREATE_ROOM_AS_HOST, create, isCreated);
  RoomId = Play->RoomId;
}

Steps InviteConnection::WaitAcceptInviteAsHost() {
  co_yield ReceiveGame(CommandType::ACCEPT_INVITE, std::nullopt, "", AcceptInfo);
  WaitingAcceptInviteAsHost = false;
}

// --- Guest

Steps InviteConnection::WaitInviteAsGuest() {
  // Two who invite each other must not both turn guest. With the ids 7 and 9, player 9 stays in
  // the second loop and remains host, while 7 goes on and takes the invitation.
  while (!Live->InvitedFromHost()) {
    if (Live->IsError() || Live->Disconnected()) co_yield Fail(PvPReadyStatus::SOCKET_ERROR, "");
    co_yield NEXT_FRAME;
  }
  while (IsHost && OpponentId == NumberText(Live->OpponentId) && userId_ > Live->OpponentId) co_yield NEXT_FRAME;
}

bool InviteConnection::TakeInvitation() {
  const std::string inviter = NumberText(Live->OpponentId);
  if (ReadyCompleted || (IsHost && inviter != OpponentId)) return false;
  // Clears the fields, so it precedes the assignments; `inviter` is already a copy. The unforced
  // form is enough, as a completed invitation has been turned away above.
  LeavePlay(false, false);
  OpponentId = inviter;
  RoomId = Live->RoomId;
  PlayServer = Live->PlayServer;
  InvitedType = Live->InviteType;
  BoardId = Live->BoardId;
  PvPGroup = Live->PvPGroup;
  PvPType = EnumNamed<PvPReadyType>(ToUpper(Live->PvPType)).value_or(PvPReadyType::UNKNOWN);
  TargetDeckKind = EnumNamed<DeckKind>(ToUpper(Live->DeckKind)).value_or(DeckKind::UNKNOWN);
  return true;
}

Steps InviteConnection::WaitEnterRoomAsGuest() {
  const auto enter = [this](OnError error) { Play->EnterRoom(RoomId, nullptr, std::move(error)); };
  return Reach(ConnectionStep::ENTER_ROOM_AS_GUEST, enter, [this] { return Play->EnteredRoomAsGuest(); });
}

Steps InviteConnection::WaitConfirmAcceptAsGuest() {
  // The caller must set WaitingConfirmAcceptAsGuest before this step runs, or the wait ends at
  // once.
  ReadyStarted = true;
  while (WaitingConfirmAcceptAsGuest) co_yield NEXT_FRAME;
}

void InviteConnection::SetAcceptStateAsGuest(JsonNode acceptInfo) {
  AcceptInfo = std::move(acceptInfo);
  WaitingConfirmAcceptAsGuest = false;
}

Steps InviteConnection::SendGameAcceptToHost(JsonNode accept) {
  JsonNode content = JsonNode::Object({{"accept", std::move(accept)}});
  // Taken out, so it goes with one acceptance only; an empty one is left out of the message.
  if (const JsonNode info = std::exchange(AcceptInfo, JsonNode())) content.Set("info", info);
  return SendGame(CommandType::ACCEPT_INVITE, content, "対戦の承諾送信に失敗しました。");
}

// --- Commands

Steps InviteConnection::SendGame(CommandType command, JsonNode content, std::string failureMessage) {
  // Shared with the callbacks, which may still run after the routine has been stopped. CONNECTING
  // stands for no answer yet.
  const auto status = std::make_shared<PvPReadyStatus>(PvPReadyStatus::CONNECTING);
  Play->Game(
      command, content, [status] { *status = PvPReadyStatus::OK; },
      [status](const std::string& error) { *status = PvPErrorHelper::ToStatus(error); });
  while (*status == PvPReadyStatus::CONNECTING) co_yield NEXT_FRAME;
  if (*status != PvPReadyStatus::OK) co_yield Fail(*status, failureMessage);
}

Steps InviteConnection::ReceiveGame(CommandType command, std::optional<int> limitSeconds, std::string timeoutMessage,
                                    JsonNode& received) {
  struct Wait {
    std::optional<JsonNode> content;
    bool isOver = false;
  };
  const auto wait = std::make_shared<Wait>();
  Play->CheckPendingCommandOrListenOneShot(
      command, [wait](const JsonNode& content) { wait->content = content; }, limitSeconds,
      [wait] { wait->isOver = true; });
  // The content is tested first, so an answer that comes together with the time-out still counts.
  while (!wait->content) {
    if (wait->isOver) co_yield Fail(PvPReadyStatus::ERRORS_PVP_TIMEOUT, timeoutMessage);
    if (DisconnectedInWaitingDeck) co_yield FailCutOff();
    co_yield NEXT_FRAME;
  }
  // This refers to the caller's variable, which must outlive the step: Listen passes its own
  // local, WaitAcceptInviteAsHost a member.
  received = *wait->content;
}

void InviteConnection::SetWaitingDeckStates() {
  Play->OnDisconnectPlayer = [this] { DisconnectedInWaitingDeck = true; };
}

Steps InviteConnection::FailCutOff() {
  const PvPReadyActionErrorEventArgs why = PvPReadyActionErrorEventArgs::CutOff();
  return Fail(why.Status, why.Message);
}

}  // namespace game
