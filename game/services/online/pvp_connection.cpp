/*
 * Carries encrypted JSON messages over one replaceable socket and turns what comes back into
 * states, signals and callbacks. Socket events are posted to the main thread with the number of
 * their socket, and Receive sorts messages into authentication, the opponent's disconnection,
 * commands for the subclass, and refusals. A send's callbacks wait in sends_ and the last error
 * callback also in errorCallBack_, so Complete, Error and DisconnectForReconnect must agree on who
 * has been told already. The live channel at the end authenticates once its socket is open and
 * keeps the last invitation.
 */
#include "game/services/online/pvp_connection.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/run/frame_loop.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "engine/run/workers.h"
#include "game/services/online/game_commands.h"
#include "game/services/server/ciphers.h"

namespace game {

std::shared_ptr<PvPNetwork> PvPNetwork::Own() {
  struct Program {
    // Shared by pointer, so that connections made with it see the same background flag and the
    // same choice of port.
    std::shared_ptr<PvPNetwork> network = std::make_shared<PvPNetwork>(
        PvPNetwork{[](const std::string& url, WebSocketEvents events) {
                     return GamePlatform().WebSockets().ConnectAsync(url, std::move(events));
                   },
                   [] { return PayloadCipher::OfRequests().Key(); }, [] { return GamePlatform().device->IsOnline(); },
                   [] { return GamePlatform().device->LocalAddress() != "0.0.0.0"; }});
  };
  return LoopState<Program>().network;
}

PvPConnection::PvPConnection(std::string name, std::shared_ptr<PvPNetwork> network)
    : Name(std::move(name)), network_(std::move(network)) {}

PvPConnection::~PvPConnection() = default;

bool PvPConnection::IsAlive() const {
  return socket_ && socket_->IsAlive();
}

bool PvPConnection::AuthSucceed() const {
  // Relies on the order of the enumerators: COMEIN_GUEST lies in the range, DISCONNECTED and both
  // errors come after it.
  return state_ >= PvPConnectionState::AUTH_SUCCEED && state_ <= PvPConnectionState::DISCONNECTED_OPPONENT;
}

bool PvPConnection::IsError() const {
  return state_ == PvPConnectionState::SERVICE_ERROR || state_ == PvPConnectionState::SOCKET_ERROR;
}

bool PvPConnection::Disconnected() const {
  // UNKNOWN is also the state while a socket is opening, so a session that is not open yet counts
  // as disconnected.
  return state_ == PvPConnectionState::UNKNOWN || state_ == PvPConnectionState::DISCONNECTED;
}

std::string PvPConnection::DebugMessage() const {
  return Format("{0}::State: {1}, Disconnected: {2}, ErrorMessage:{3}",
                {Name, EnumName(state_), Disconnected() ? "True" : "False", ErrorMessage});
}

// --- routines

double PvPConnection::Now() {
  return GameTime().RealtimeSinceStartup();
}

void PvPConnection::UpdateEveryFrame() {
  // One subscription serves all later sockets. It holds a weak pointer, or the loop would keep the
  // connection alive.
  if (frames_) return;
  frames_ = GameLoop().On(FrameLoop::Stage::INPUT, [weak = weak_from_this()] {
    if (const auto self = weak.lock()) self->Update();
  });
}

// A step may stop or replace its own routine.
void PvPConnection::Advance(Steps& routine) {
  // The copy keeps the routine alive while it runs; the comparison afterwards spares a new routine
  // that the step has put in its place.
  const Steps running = routine;
  if (running && !running->MoveNext() && routine == running) routine = nullptr;
}

// --- opening

std::string PvPConnection::WithReservedPort(std::string url) {
  const size_t scheme = url.find("://");
  const size_t hostEnd = std::min(url.find_first_of("/?#", scheme == url.npos ? 0 : scheme + 3), url.size());
  if (std::string_view(url).substr(0, hostEnd).ends_with(":80")) url.replace(hostEnd - 2, 2, "10080");
  return url;
}

Steps PvPConnection::CreateSocket(std::string server, std::string session, std::uint64_t userId, OnError error,
                                  std::optional<double> limitSeconds) {
  Server = std::move(server);
  Session = std::move(session);
  UserId = userId;
  // Before errorCallBack_ is set, because dropping the dead socket clears that callback.
  if (socket_ && !IsAlive()) Disconnect();
  errorCallBack_ = std::move(error);
  if (IsAlive()) co_return;

  Open(network_->TryReservedPort ? WithReservedPort(Server) : Server);
  const double start = Now();
  // Any other state ends the wait, a failure too, so the caller has to look at the state
  // afterwards.
  while (state_ == PvPConnectionState::UNKNOWN) {
    co_yield NEXT_FRAME;
    if (limitSeconds && Now() - start > *limitSeconds && state_ == PvPConnectionState::UNKNOWN) {
      state_ = PvPConnectionState::SOCKET_ERROR;
    }
  }
}

// Gives a function for the socket's thread, which has `call` run on ours unless that socket has been dropped by then.
template <class... Values>
std::function<void(Values...)> PvPConnection::HandedOver(std::function<void(Values...)> call) {
  return [home = MainThread(), weak = weak_from_this(), socketNo = socketNo_,
          call = std::make_shared<const std::function<void(Values...)>>(std::move(call))](Values... values) {
    // The capture copies the values, also where Values is a reference, since the socket's text may
    // be gone when the call runs. Holding self during the call lets the handlers in Open use a
    // bare this.
    home->Post([=] {
      const auto self = weak.lock();
      if (self && self->socketNo_ == socketNo) (*call)(values...);
    });
  };
}

void PvPConnection::Open(const std::string& url) {
  using Text = const std::string&;
  const std::function<void()> opened = [this] { state_ = PvPConnectionState::OPENED; };
  const std::function<void(Text)> message = [this](Text text) { Receive(text); };
  const std::function<void(Text)> error = [this](Text text) { Error(PvPConnectionState::SOCKET_ERROR, text); };
  const std::function<void(int, Text, bool)> closed = [this](int code, Text reason, bool wasClean) {
    Error(PvPConnectionState::DISCONNECTED,
          Format("code:{0} reason:{1} wasClean{2}", {NumberText(code), reason, wasClean ? "True" : "False"}));
  };
  UpdateEveryFrame();
  state_ = PvPConnectionState::UNKNOWN;
  socket_ =
      network_->ConnectAsync(url, {HandedOver(opened), HandedOver(message), HandedOver(error), HandedOver(closed)});
}

// --- messages

void PvPConnection::Send(const JsonNode& action, OnSuccess success, OnError error) {
  // A callback may release the last owner of this connection.
  const auto self = shared_from_this();
  if (network_->IsBackgroundApp || !socket_) {
    if (error) error(network_->IsBackgroundApp ? "application is running in background." : "WebSocket is null.");
    return;
  }
  // From here on the server's errors go to this sender, even if he gave no callback; the previous
  // one keeps only his entry in sends_.
  errorCallBack_ = error;

  // The callbacks stay on this thread.
  const int sendNo = ++sendNo_;
  sends_[sendNo] = {std::move(success), std::move(error)};
  const std::function<void(bool)> completed = [this, sendNo](bool isSent) { Complete(sendNo, isSent); };
  const JsonNode message = JsonNode::Object({{"memid", UserId}, {"data", action}});
  socket_->SendAsync(AES::EncryptStringToBytes(network_->PayloadKey(), message.Write()), HandedOver(completed));
}

void PvPConnection::Complete(int sendNo, bool isSent) {
  // Taken out before any callback runs, as that may send again. No entry means that the sender was
  // forgotten or his socket dropped.
  const auto send = sends_.extract(sendNo);
  if (!send) return;
  if (isSent) return send.mapped().success ? send.mapped().success() : void();
  // With sends 1 and 2 both failing, 1 is told through its own entry, since errorCallBack_ belongs
  // to 2. For 2 the callback is cleared here, so that a later socket error does not tell him
  // twice.
  if (sendNo == sendNo_ && !std::exchange(errorCallBack_, nullptr)) return;  // he has heard of an error already
  if (send.mapped().error) send.mapped().error(ErrorMessage.empty() ? "null" : std::string(ErrorMessage));
}

void PvPConnection::Receive(const std::string& text) {
  JsonNode message;
  try {
    message = JsonNode::Parse(AES::DecryptStringFromBytes(network_->PayloadKey(), text));
  } catch (const std::exception& error) {
    // What cannot be decrypted or parsed costs the socket, whereas a refusal by the server below
    // leaves it open.
    return Error(PvPConnectionState::SOCKET_ERROR, error.what());
  }

  const JsonNode& data = message["data"];
  const std::string_view action = data["action"].Value();
  const bool isSuccess = WireBoolean(message["success"]);
  if (isSuccess && action == "auth") {
    state_ = PvPConnectionState::AUTH_SUCCEED;
  } else if (isSuccess && action == "disconnect") {
    OnDisconnectMessage();
    ImmideatlyDisconnectEnemyHandler.Raise();
  } else if (isSuccess && !data.Has("message")) {
    ReceivedCMD(action, data);
  } else {
    const std::string error(data["message"].Value());
    OnRefused(error);
    Error(PvPConnectionState::SERVICE_ERROR, error);
  }
}

void PvPConnection::OnDisconnectMessage() {
  DisconnectEnemyHandler.Raise();
}

void PvPConnection::Error(PvPConnectionState state, std::string message) {
  if (message.empty()) message = "null";
  network_->TryReservedPort = !network_->TryReservedPort;
  ErrorMessage = message;
  state_ = state;
  // The callback may drop or replace the socket; the number keeps Disconnect away from a new one.
  const int socketNo = socketNo_;
  // Cleared before the call, so that it hears once and may send again, which sets a new callback.
  if (const OnError error = std::exchange(errorCallBack_, nullptr)) error(message);
  if (state == PvPConnectionState::SOCKET_ERROR && socketNo == socketNo_) Disconnect();
}

// --- ending

void PvPConnection::DisconnectForReconnect() {
  if (!socket_) return;
  std::exchange(socket_, nullptr)->CloseAsync();
  // Makes events of the old socket that are still on their way stale.
  ++socketNo_;
  state_ = PvPConnectionState::DISCONNECTED;
  // An empty callback means that Error or Complete has told the last sender. If sends 4 and 5 are
  // open and 5 has heard, only 4 is added to abandoned_.
  const bool hasLastHeard = !std::exchange(errorCallBack_, nullptr);
  for (const auto& [sendNo, send] : std::exchange(sends_, {})) {  // nobody will tell any more what became of these
    if (send.error && !(sendNo == sendNo_ && hasLastHeard)) abandoned_.push_back(send.error);
  }
  if (abandoned_.empty()) return;
  // Posted, so that no sender's callback runs in the middle of the drop and ForgetSenders can
  // still silence them.
  MainThread()->Post([weak = weak_from_this()] {
    const auto self = weak.lock();
    if (!self) return;
    for (const OnError& error : std::exchange(self->abandoned_, {})) error("WebSocket is null.");
  });
}

void PvPConnection::Disconnect(const std::string& message) {
  if (!socket_) return;
  const auto self = shared_from_this();
  // The text is gone after this; the error callback has received its own copy in Error.
  ErrorMessage.clear();
  DisconnectForReconnect();
  InvokeDisconnectPlayerCallBack(message);
}

void PvPConnection::InvokeDisconnectPlayerCallBack(const std::string& message) {
  const auto self = shared_from_this();
  OnGivenUp();
  DisconnectPlayerHandler.Raise(message);
  if (const auto action = std::exchange(OnDisconnectPlayer, nullptr)) action();
  // Disconnect has let go of the socket before. Called directly, this closes it but keeps its
  // number, so its closing event still counts.
  if (socket_) socket_->CloseAsync();
}

void PvPConnection::ForgetSenders() {
  // Callbacks can wait in all three places; a completion that arrives later finds no entry and
  // does nothing.
  errorCallBack_ = nullptr;
  sends_.clear();
  abandoned_.clear();
}

// --- the live channel

PvPLiveConnection::PvPLiveConnection(std::string name, std::shared_ptr<PvPNetwork> network)
    : PvPConnection(name.empty() ? "LIVE" : name, std::move(network)) {}

void PvPLiveConnection::Connect(std::string server, std::string session, std::uint64_t userId, int strength,
                                OnError error) {
  const auto self = shared_from_this();
  const Steps opening = CreateSocket(std::move(server), std::move(session), userId, error);
  connectRoutine_ = OpenAndAuthenticate(opening, strength, std::move(error));
  Advance(connectRoutine_);
}

Steps PvPLiveConnection::OpenAndAuthenticate(Steps opening, int strength, OnError error) {
  while (opening->MoveNext()) co_yield NEXT_FRAME;
  // The opening has failed, and its error has gone to the callback given to CreateSocket.
  if (!HasSocket() || Disconnected()) co_return;
  Send(JsonNode::Object(
           {{"action", "auth"}, {"session", Session}, {"have_enough_stamina", "true"}, {"strength", strength}}),
       {}, std::move(error));
}

void PvPLiveConnection::Leave(const std::function<void(bool)>& callback) {
  // The order matters: a running routine could still authenticate, and senders not yet forgotten
  // would be told of the drop. The disconnect handlers are still raised if there was a socket.
  connectRoutine_ = nullptr;
  ForgetSenders();
  Disconnect();
  if (callback) callback(false);
}

void PvPLiveConnection::Update() {
  Advance(connectRoutine_);
}

void PvPLiveConnection::ReceivedCMD(std::string_view action, const JsonNode& data) {
  if (action == "set") return;
  if (action != "invited") {
    return Error(PvPConnectionState::SERVICE_ERROR, "Undefined action received. action is " + std::string(action));
  }
  const auto owner = TryReadNumber<std::uint64_t>(data["owner"].Value());
  // Returns before any field is written, so an earlier invitation stays whole.
  if (!owner) return ReportException(std::runtime_error("An invitation names no owner."));
  OpponentId = *owner;
  RoomId = data["roomid"].Value();
  InviteType = data["invite_type"].Value();
  PlayServer = data["server"].Value();
  PvPType = data["pvp_type"].Value();
  DeckKind = data["deck_kind"].Value();
  BoardId = data["board_type_id"].Value();
  PvPGroup = data["pvp_group"].Value();
  // Last, so that whoever sees the state finds the fields filled.
  SetState(PvPConnectionState::INVITED_FROM_HOST);
}

}  // namespace game
