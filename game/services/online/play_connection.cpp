/*
 * Carries a player through a room on one socket, frame by frame. Update advances the opening or
 * the reconnection, then runs the link check, the listeners' time limits and the opponent's grace.
 * What the server says enters at ReceivedCMD, which changes the state or hands a game command by
 * way of OnGame to Dispatch, where a listener takes it or it is kept. Room messages go out through
 * SendInRoom, which refuses them while a reconnection runs. Only after SwitchPvPConnectionMethod
 * has set keepsRoom_ does Update mend a broken socket.
 */
#include "game/services/online/play_connection.h"

#include "engine/base/number_text.h"
#include "engine/run/time.h"
#include "game/services/online/live_status.h"

namespace game {
namespace {

constexpr double ANSWER_SECONDS = 8;  // for an authentication, and for a new entry
// At the longest a reconnection takes about 12 + 3 x (1 + 4 + 8 + 8) = 75 s, the two eights being
// the answers to authentication and entry.
constexpr double NETWORK_SECONDS = 12, PAUSE_SECONDS = 1, OPENING_SECONDS = 4;  // of a reconnection
constexpr int RECONNECTION_ATTEMPTS = 3;

template <class Value>
std::vector<CommandType> CommandsOf(const std::map<CommandType, Value>& map) {
  std::vector<CommandType> types;
  for (const auto& entry : map) types.push_back(entry.first);
  return types;
}

}  // namespace

PvPPlayConnection::PvPPlayConnection(std::string name, std::shared_ptr<PvPNetwork> network)
    : PvPConnection(name.empty() ? "PLAY" : name, std::move(network)) {}

PvPPlayConnection::~PvPPlayConnection() = default;

void PvPPlayConnection::Update() {
  Advance(connecting_);
  // Stands before the next line, so that a reconnection begun here is advanced in the same frame.
  if (keepsRoom_ && !IsConnectionAvailable()) Reconnect();
  Advance(reconnecting_);
  // The copy keeps the check alive while it runs, even if it leads to StopHeartBeat, which lets go
  // of the member.
  if (const auto check = liveStatus_) check->Update(Now());
  ExpireListeners();
  WatchGrace();
}

// --- the room

void PvPPlayConnection::Connect(std::string server, std::string session, std::uint64_t userId, OnError error) {
  // Holds the connection until the end of the call, as a callback may drop the last outside
  // reference to it.
  const auto self = shared_from_this();
  if (isDestroyed_) return Send({}, {}, std::move(error));
  // The callback is copied here, because the next line moves it away.
  const Steps opening = CreateSocket(std::move(server), std::move(session), userId, error);
  connecting_ = OpenAndAuthenticate(opening, std::move(error));
  Advance(connecting_);
}

Steps PvPPlayConnection::OpenAndAuthenticate(Steps opening, OnError error) {
  while (opening->MoveNext()) co_yield NEXT_FRAME;
  if (!HasSocket() || Disconnected()) co_return;
  for (const Steps steps = Authenticate(error); steps->MoveNext();) co_yield NEXT_FRAME;
  // Without authentication no check is started, so an opening that failed is not pinged.
  if (AuthSucceed()) StartHeartBeat();
}

// A refusal, or the end of the socket, has reached `error` by itself.
Steps PvPPlayConnection::Authenticate(OnError error) {
  if (!AuthSucceed()) SetState(PvPConnectionState::OPENED);
  Send(JsonNode::Object({{"action", "auth"}, {"session", Session}}), {}, error);
  // Any change of the state ends the wait, so a state that is still open afterwards means that 8
  // seconds went by without an answer.
  for (const double end = Now() + ANSWER_SECONDS; IsOpend() && Now() <= end;) co_yield NEXT_FRAME;
  if (IsOpend() && error) error("Auth timeout");
}

void PvPPlayConnection::CreateRoom(std::string_view inviteType, std::string_view rivalId, std::string_view pvpType,
                                   const JsonNode& payload, OnSuccess success, OnError error) {
  JsonNode action =
      JsonNode::Object({{"invite_type", inviteType}, {"action", "create"}, {"rival", rivalId}, {"pvp_type", pvpType}});
  // The payload's members lie beside the fixed ones, not under a key of their own.
  for (const JsonMember& member : payload.Members()) action.Set(member.Key(), member.value);
  SendInRoom(action, std::move(success), std::move(error));
}

void PvPPlayConnection::EnterRoom(std::string_view roomId, OnSuccess success, OnError error) {
  SendInRoom(JsonNode::Object({{"action", "enter"}, {"roomid", roomId}}), std::move(success), std::move(error));
}

// The socket of a reconnection belongs to that until the room has been entered.
void PvPPlayConnection::SendInRoom(const JsonNode& action, OnSuccess success, OnError error) {
  if (reconnecting_) return error ? error("WebSocket is null.") : void();
  ResetHeartBeat();
  Send(action, std::move(success), std::move(error));
}

void PvPPlayConnection::Leave(OnSuccess success, OnError error) {
  const auto self = shared_from_this();
  // Cleared before the refusals below, so that even a refused leave keeps Update from mending the
  // socket.
  keepsRoom_ = false;
  const char* refusal = RoomId.empty()             ? "you're not in any room"
                        : !Network().IsReachable() ? "you're offline."
                        : !HasSocket()             ? "websocket is null."
                                                   : nullptr;
  if (refusal) return error ? error(refusal) : void();
  SendInRoom(JsonNode::Object({{"action", "leave"}, {"roomid", RoomId}}), std::move(success), std::move(error));
}

void PvPPlayConnection::LeaveThenDestroy() {
  if (IsAlive()) Leave({}, {});
  Destroy();  // a socket that is closed sends first what it has
}

void PvPPlayConnection::Disconnect(const std::string& message) {
  // Also clears keepsRoom_; otherwise the next Update would take the intended end for a broken
  // link and reconnect.
  StopHeartBeat();
  PvPConnection::Disconnect(message);
}

void PvPPlayConnection::Destroy(const std::string& message) {
  const auto self = shared_from_this();
  // Set before anything else: ending the grace calls subscribers, and one that calls Destroy again
  // returns here, while SwitchPvPConnectionMethod starts no new check.
  if (std::exchange(isDestroyed_, true)) return;
  connecting_ = nullptr;
  ForgetSenders();
  StopReconnectTask();
  EndGrace();
  listeningCmd_.clear();
  pendingCmd_.clear();
  pendingAction_ = nullptr;
  InsteadOfReconnect = nullptr;
  Disconnect(message);
}

// --- what the server says

void PvPPlayConnection::ReceivedCMD(std::string_view action, const JsonNode& data) {
  if (action == "game") {
    OnGame(data["content"]);
  } else if (action == "create") {
    RoomId = data["roomid"].Value();
    SetState(PvPConnectionState::ENTERED_ROOM_AS_HOST);
  } else if (action == "enter") {
    OnEnter(data);
  } else if (action == "comein") {
    opponentAwaySince_.reset();
    // Only the owner moves on to this state; the guest keeps the one from his own entry.
    if (data["owner"].Value() == NumberText(UserId)) SetState(PvPConnectionState::COMEIN_GUEST);
    EndGrace();
    RunPendingActions();
  } else if (action == "leave") {
    // Starts no grace, only the time of absence, so HasOpponentLeft turns true 15 seconds from
    // here without the handler being raised.
    NoteOpponentAway();
    SetState(PvPConnectionState::DISCONNECTED_OPPONENT);
  } else if (action == "pong") {
    Dispatch(CommandType::BEAT_ECHO, {});
  } else if (action != "exit") {
    Error(PvPConnectionState::SERVICE_ERROR, "Undefined action received.");
  }
}

void PvPPlayConnection::OnEnter(const JsonNode& data) {
  // The entry of somebody else changes nothing here.
  if (data["client"].Value() != NumberText(UserId)) return;
  const auto owner = TryReadNumber<std::uint64_t>(data["owner"].Value());
  if (!owner) return ReportException(std::runtime_error("The entry into a room names no owner."));
  RoomId = data["roomid"].Value();
  // With our id 7, an owner 7 makes us the host and leaves OpponentId alone; an owner 9 becomes
  // the opponent and we are the guest.
  if (*owner != UserId) OpponentId = *owner;
  SetState(*owner == UserId ? PvPConnectionState::ENTERED_ROOM_AS_HOST : PvPConnectionState::ENTERED_ROOM_AS_GEUST);
  // Comes last, because OnReentered may send at once and needs the RoomId and the state set above.
  if (reconnecting_) OnReentered();
}

void PvPPlayConnection::OnGame(const JsonNode& content) {
  // Whatever he sends proves that he is there, even a command whose name is not known and which is
  // dropped below.
  opponentAwaySince_.reset();
  EndGrace();
  const auto type = EnumNamed<CommandType>(content["cmd"].Value());
  if (!type) return;
  // He has not had our acknowledgement. Kept, a placement would be played a second time.
  if (type == acknowledgedType_ && content.Write() == acknowledged_) return SendState(returnedState_);
  Dispatch(*type, content);
}

// --- commands

void PvPPlayConnection::Game(CommandType type, JsonNode content, OnSuccess success, OnError error) {
  if (content == nullptr) content = JsonNode::Object();
  content.Set("cmd", EnumName(type));
  SendInRoom(JsonNode::Object({{"action", "game"}, {"roomid", RoomId}, {"content", content}}), std::move(success),
             std::move(error));
}

void PvPPlayConnection::Game(CommandType type, OnSuccess success, OnError error) {
  Game(type, JsonNode::Object(), std::move(success), std::move(error));
}

void PvPPlayConnection::Dispatch(CommandType type, const JsonNode& content) {
  // Listeners whose subscription has been let go are removed first, so that a command for them is
  // kept like one without a listener. One-shots have no owner and stay.
  std::erase_if(listeningCmd_, [](const auto& entry) { return entry.second.owner && entry.second.owner->expired(); });
  const auto listener = listeningCmd_.find(type);
  if (listener == listeningCmd_.end()) {
    if (!IsHertBeatCommandType(type)) pendingCmd_[type] = content;
    return;
  }
  // Copied, since the callback may remove or replace its own entry while it runs.
  const OnCommand callback = listener->second.callback;
  // A one-shot that ran out of time keeps its entry with an empty callback. A late reply is
  // swallowed here instead of being kept for the next listener.
  if (!callback) return;
  // Erased before the call, so that the callback can listen for the same type again without losing
  // the new entry.
  if (!listener->second.owner) listeningCmd_.erase(listener);
  try {
    callback(content);
  } catch (const std::exception& error) {
    ReportException(error);
  }
}

void PvPPlayConnection::ListenOneShot(CommandType type, OnCommand callback, std::optional<int> limitSeconds,
                                      std::function<void()> timeout) {
  // Without a limit the expiry below is the present moment, and a timeout would run at the next
  // check.
  if (!limitSeconds) timeout = nullptr;
  if (timeout) UpdateEveryFrame();
  // Replaces an earlier listener of the type. The owner stays empty, which marks a one-shot.
  // Registered at 100 with a limit of 10, it expires at 110.
  listeningCmd_[type] = {std::move(callback), std::move(timeout), Now() + limitSeconds.value_or(0)};
}

void PvPPlayConnection::CheckPendingCommandOrListenOneShot(CommandType type, OnCommand callback,
                                                           std::optional<int> limitSeconds,
                                                           std::function<void()> timeout) {
  // A kept command is taken out before the callback runs, so it is delivered once. Here an
  // exception reaches the caller, whereas Dispatch reports it.
  if (const auto kept = pendingCmd_.extract(type)) return callback(kept.mapped());
  ListenOneShot(type, std::move(callback), limitSeconds, std::move(timeout));
}

Subscription PvPPlayConnection::Listen(CommandType type, OnCommand callback) {
  // The subscription is nothing but a sign of life: the entry holds it weakly, and once the caller
  // drops it, the next Dispatch removes the listener.
  const Subscription subscription = std::make_shared<CommandType>(type);
  listeningCmd_[type] = {.callback = callback, .owner = subscription};
  // The kept command is delivered before the caller has the subscription in hand; the local one
  // keeps the listener valid until then.
  if (const auto kept = pendingCmd_.extract(type)) Dispatch(type, kept.mapped());
  return subscription;
}

void PvPPlayConnection::ExpireListeners() {
  for (auto& [type, listener] : listeningCmd_) {
    if (!listener.timeout || Now() < listener.expire) continue;
    // Marks the entry as expired for Dispatch. With the timeout taken out as well, later checks
    // pass over it.
    listener.callback = nullptr;
    return std::exchange(listener.timeout, nullptr)();  // which may change the listeners: another's turn comes later
  }
}

void PvPPlayConnection::UnSubscribe(CommandType type) {
  pendingCmd_.erase(type);
  listeningCmd_.erase(type);
}

void PvPPlayConnection::UnSubscribeAll() {
  listeningCmd_.clear();
  std::erase_if(pendingCmd_, [](const auto& entry) {
    return entry.first != CommandType::WHO && entry.first != CommandType::ROYALBATTLE_START;
  });
}

void PvPPlayConnection::ClearPendingCmd() {
  pendingCmd_.clear();
}

std::vector<CommandType> PvPPlayConnection::Listening() const {
  return CommandsOf(listeningCmd_);
}

std::vector<CommandType> PvPPlayConnection::Pending() const {
  return CommandsOf(pendingCmd_);
}

// --- acknowledgements

void PvPPlayConnection::ReturnState(const JsonNode& content, game::GameStatus status) {
  // Type and full text are remembered together, so that OnGame can tell a repeated command from a
  // new one of the same type.
  acknowledgedType_ = EnumNamed<CommandType>(content["cmd"].Value());
  acknowledged_ = content.Write();
  // Kept twice, because SetGameStatus may move the first on, while a repeated acknowledgement has
  // to carry the state given back then.
  gameStatus_ = returnedState_ = status;
  SendState(status);
}

void PvPPlayConnection::SendState(game::GameStatus status) {
  // The connection keeps this callback, so it does not outlive it.
  Game(CommandType::RETURN_STATE, JsonNode::Object({{"state", EnumName(status)}}), {},
       [this](const std::string&) { hasPendingReturnState_ = true; });
}

void PvPPlayConnection::SetPendingAction(std::function<void()> action) {
  pendingAction_ = std::move(action);
}

void PvPPlayConnection::ClearPendingAction() {
  pendingAction_ = nullptr;
}

void PvPPlayConnection::RunPendingActions() {
  // Both are cleared before they run: an action may set the next one, and an acknowledgement that
  // fails again sets its flag anew.
  if (const auto action = std::exchange(pendingAction_, nullptr)) action();
  if (std::exchange(hasPendingReturnState_, false)) SendState(returnedState_);
}

// --- the checks of the link

void PvPPlayConnection::StartHeartBeat() {
  // Leaves a running check alone, so the opponent check of a battle is not exchanged for pings.
  if (!liveStatus_) liveStatus_ = MakeHeartBeat(*this, Now());
}

void PvPPlayConnection::StopHeartBeat() {
  liveStatus_ = nullptr;
  keepsRoom_ = false;
}

void PvPPlayConnection::ResetHeartBeat() {
  if (liveStatus_) liveStatus_->Reset(Now());
}

void PvPPlayConnection::SwitchPvPConnectionMethod() {
  if (isDestroyed_) return;
  // Replaces the heart beat outright, unlike StartHeartBeat.
  liveStatus_ = MakeOpponentLiveStatus(*this, Now());
  keepsRoom_ = true;
}

double PvPPlayConnection::LastTimeBefore() const {
  // Without a check the present is given, so that no delay appears.
  return liveStatus_ ? liveStatus_->LastTimeBefore : GameTime().UnixTime();
}

// --- the opponent is away

bool PvPPlayConnection::HasOpponentLeft() const {
  // Away since 100 means left from 115 on, whether or not a grace is running.
  return opponentAwaySince_ && Now() >= *opponentAwaySince_ + GRACE_SECONDS;
}

void PvPPlayConnection::NoteOpponentAway() {
  // The first moment counts: noted at 100 and again at 108, it stays 100.
  opponentAwaySince_ = opponentAwaySince_.value_or(Now());
}

void PvPPlayConnection::OnDisconnectMessage() {
  NoteOpponentAway();
  // A certain grace is not prolonged by a second message; an uncertain one is replaced by a full
  // 15 seconds.
  if (!grace_ || !grace_->isCertain) grace_ = {Now() + GRACE_SECONDS, true};
  NoticesChanged.Raise();
}

void PvPPlayConnection::OnRefused(const std::string& error) {
  if (error == PlayServerErrorCode::OPPONTN_OFFLINE) NoteOpponentAway();
  // A refusal starts no grace. It only confirms a running one, such as that which OnReentered has
  // left open.
  if (grace_ && error == PlayServerErrorCode::OPPONTN_OFFLINE) grace_->isCertain = true;
}

void PvPPlayConnection::WatchGrace() {
  // While we are away ourselves his time may run out, but nothing is concluded from it until the
  // reconnection is over.
  if (!grace_ || reconnecting_ || Now() < grace_->end) return;
  const bool isGone = grace_->isCertain;
  // Ended before the state changes, so that those who are told find no grace any more.
  EndGrace();
  if (!isGone) return;
  SetState(PvPConnectionState::DISCONNECTED_OPPONENT);
  DisconnectEnemyHandler.Raise();
}

void PvPPlayConnection::EndGrace() {
  if (std::exchange(grace_, std::nullopt)) NoticesChanged.Raise();
}

// --- we are away

bool PvPPlayConnection::IsConnectionAvailable() const {
  return !reconnecting_ && IsAlive();
}

void PvPPlayConnection::Reconnect() {
  if (InsteadOfReconnect && InsteadOfReconnect()) return;
  if (reconnecting_ || isDestroyed_) return;
  DisconnectForReconnect();
  reconnecting_ = ReconnectThenEnterRoom();
  NoticesChanged.Raise();
}

// OnReentered ends it.
Steps PvPPlayConnection::ReconnectThenEnterRoom() {
  // Both the network and its address are needed, and the limit covers the wait for the two
  // together.
  for (const double end = Now() + NETWORK_SECONDS; !Network().IsReachable() || !Network().HasAddress();) {
    if (Now() >= end) co_return StopReconnectTask();
    co_yield NEXT_FRAME;
  }
  // Success needs no test here: OnReentered drops this routine. Reaching the end of the loop means
  // that the attempts failed or the server reported an error.
  for (int attempt = 0; attempt < RECONNECTION_ATTEMPTS && State() != PvPConnectionState::SERVICE_ERROR; ++attempt) {
    DisconnectForReconnect();
    for (const double end = Now() + PAUSE_SECONDS; Now() < end;) co_yield NEXT_FRAME;
    for (const Steps steps = TryToReenter(); steps->MoveNext();) co_yield NEXT_FRAME;
  }
  StopReconnectTask();
}

// Ends when it has failed.
Steps PvPPlayConnection::TryToReenter() {
  // Failures of a single attempt are not passed on to the player. A service error keeps its state,
  // because the loop of attempts stops on it.
  const OnError closeQuietly = [this](const std::string&) {
    if (State() != PvPConnectionState::SERVICE_ERROR) DisconnectForReconnect();
  };
  for (const Steps steps = CreateSocket(Server, Session, UserId, closeQuietly, OPENING_SECONDS); steps->MoveNext();) {
    co_yield NEXT_FRAME;
  }
  if (!IsOpend()) co_return;
  for (const Steps steps = Authenticate(closeQuietly); steps->MoveNext();) co_yield NEXT_FRAME;
  if (!AuthSucceed()) co_return;
  Send(JsonNode::Object({{"action", "enter"}, {"roomid", RoomId}}), {}, closeQuietly);
  // An entry ends this through OnReentered, so the loop runs out only on a lost link or after 8
  // seconds.
  for (const double end = Now() + ANSWER_SECONDS; AuthSucceed() && Now() <= end;) co_yield NEXT_FRAME;
}

void PvPPlayConnection::OnReentered() {
  // Has to come first: SendInRoom refuses everything while this is set, including the question and
  // the pending actions below.
  reconnecting_ = nullptr;
  opponentAwaySince_.reset();  // unless the next message to him is refused
  ForgetSenders();
  NoticesChanged.Raise();
  if (grace_) {  // we would not have heard of his return, so we ask: the server refuses when he is still away
    // With an end at 105 and the time at 100 the grace now lasts until 108. If no refusal makes it
    // certain by then, it ends without counting him as gone.
    grace_ = {std::max(grace_->end, Now() + ANSWER_SECONDS), false};
    Game(CommandType::OPPONENT_LIVE_STATUS);
  }
  RunPendingActions();
}

void PvPPlayConnection::StopReconnectTask() {
  InvokeDisconnectPlayerCallBack(std::string(CONNECTION_FAILED));
}

void PvPPlayConnection::OnGivenUp() {
  // Otherwise the next Update would find the socket broken and begin all over again.
  keepsRoom_ = false;
  if (std::exchange(reconnecting_, nullptr)) NoticesChanged.Raise();
}

}  // namespace game
