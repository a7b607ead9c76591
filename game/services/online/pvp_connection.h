// A session with the play server or the live server: one socket, its cipher, its state and its errors.
//
// Everything happens on the main thread: what the socket's thread hears is handed over in order, and what an earlier
// socket still has to say is ignored. Make connections with std::make_shared; any callback may drop or end its own.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "engine/net/websocket.h"
#include "engine/run/routine.h"
#include "game/base/signal_of.h"

namespace game {

// What the connections of one client share.
struct PvPNetwork {
  std::function<std::shared_ptr<WebSocket>(const std::string& url, WebSocketEvents events)> ConnectAsync;
  std::function<std::string()> PayloadKey;
  std::function<bool()> IsReachable = [] { return true; };
  std::function<bool()> HasAddress = [] { return true; };
  bool IsBackgroundApp = false;  // then nothing is sent
  bool TryReservedPort = false;  // changes with every error

  static std::shared_ptr<PvPNetwork> Own();  // the program's: its platform, and the key of its server settings
};

NAMED_ENUM(PvPConnectionState, UNKNOWN, OPENED, AUTH_SUCCEED, INVITED_FROM_HOST, ENTERED_ROOM_AS_HOST,
           ENTERED_ROOM_AS_GEUST, COMEIN_GUEST, DISCONNECTED_OPPONENT, DISCONNECTED, SERVICE_ERROR, SOCKET_ERROR);

class PvPConnection : public std::enable_shared_from_this<PvPConnection> {
 public:
  using OnSuccess = std::function<void()>;
  using OnError = std::function<void(const std::string& error)>;

  PvPConnection(const PvPConnection&) = delete;
  virtual ~PvPConnection();

  const std::string Name;
  std::string Server, Session, RoomId;
  std::uint64_t UserId = 0, OpponentId = 0;
  std::string ErrorMessage;  // of the last error

  // The own side has lost the session. The message is for the player, or empty.
  SignalOf<const std::string&> DisconnectPlayerHandler;
  std::function<void()> OnDisconnectPlayer;     // once, after that
  SignalOf<> DisconnectEnemyHandler;            // in a room: when the opponent has not come back in time
  SignalOf<> ImmideatlyDisconnectEnemyHandler;  // as soon as he is gone

  PvPConnectionState State() const { return state_; }
  bool IsAlive() const;
  bool IsOpend() const { return state_ == PvPConnectionState::OPENED; }
  bool AuthSucceed() const;  // also in the states that follow from it
  bool DisconnectedOpponent() const { return state_ == PvPConnectionState::DISCONNECTED_OPPONENT; }
  bool IsError() const;
  bool Disconnected() const;
  std::string DebugMessage() const;
  PvPNetwork& Network() const { return *network_; }

  // `success`: it has been written to the socket. The server's errors name no request: they go to whoever has sent
  // last, also after his success, and so does the end of the socket.
  void Send(const JsonNode& action, OnSuccess success = {}, OnError error = {});

  virtual void Disconnect(const std::string& message = {});              // nothing without a socket
  void InvokeDisconnectPlayerCallBack(const std::string& message = {});  // tells of the loss, and closes

  static std::string WithReservedPort(std::string url);  // 10080 for a port 80

 protected:
  PvPConnection(std::string name, std::shared_ptr<PvPNetwork> network);

  // The routines of a connection wait with NEXT_FRAME alone, and Update steps them.
  virtual void Update() = 0;  // once a frame, from the first opening on
  static void Advance(Steps& routine);
  static double Now();

  // Ends when the socket is open or has failed. One that is alive is kept.
  Steps CreateSocket(std::string server, std::string session, std::uint64_t userId, OnError error,
                     std::optional<double> limitSeconds = {});
  bool HasSocket() const { return socket_ != nullptr; }
  void DisconnectForReconnect();  // tells nobody
  void SetState(PvPConnectionState state) { state_ = state; }
  void Error(PvPConnectionState state, std::string message);
  void UpdateEveryFrame();
  void ForgetSenders();  // they hear nothing more

  virtual void ReceivedCMD(std::string_view action, const JsonNode& data) = 0;
  virtual void OnDisconnectMessage();            // of the opponent
  virtual void OnRefused(const std::string&) {}  // by the server, before the last sender hears of it
  virtual void OnGivenUp() {}

 private:
  struct Sending {
    OnSuccess success;
    OnError error;
  };

  template <class... Values>
  std::function<void(Values...)> HandedOver(std::function<void(Values...)> call);
  void Open(const std::string& url);
  void Complete(int sendNo, bool isSent);
  void Receive(const std::string& text);

  const std::shared_ptr<PvPNetwork> network_;
  std::shared_ptr<WebSocket> socket_;
  int socketNo_ = 0;  // events of other numbers are stale
  PvPConnectionState state_ = PvPConnectionState::UNKNOWN;
  OnError errorCallBack_;  // of the last send, until it has been called
  int sendNo_ = 0;
  std::map<int, Sending> sends_;    // that the socket has not completed yet
  std::vector<OnError> abandoned_;  // of sends whose socket was dropped; they hear of it in the next frame
  Subscription frames_;
};

// The channel on which a player waits to be invited.
class PvPLiveConnection final : public PvPConnection {
 public:
  explicit PvPLiveConnection(std::string name = {}, std::shared_ptr<PvPNetwork> network = PvPNetwork::Own());

  // Of the last invitation, with RoomId and OpponentId.
  std::string InviteType, PlayServer, PvPType, DeckKind, BoardId, PvPGroup;

  void Connect(std::string server, std::string session, std::uint64_t userId, int strength, OnError error);
  void Leave(const std::function<void(bool)>& callback = {});
  bool InvitedFromHost() const { return State() == PvPConnectionState::INVITED_FROM_HOST; }

 private:
  void Update() override;
  void ReceivedCMD(std::string_view action, const JsonNode& data) override;
  Steps OpenAndAuthenticate(Steps opening, int strength, OnError error);

  Steps connectRoutine_;
};

}  // namespace game
