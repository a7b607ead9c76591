// The channel on which a player makes or enters a room, and then talks to the other client until the battle has ended.
#pragma once

#include <map>
#include <vector>

#include "game/services/online/game_commands.h"
#include "game/services/online/pvp_connection.h"

namespace game {

class ILiveStatus;

class PvPPlayConnection final : public PvPConnection {
 public:
  using OnCommand = std::function<void(const JsonNode& content)>;

  static constexpr double GRACE_SECONDS = 15;  // for an opponent to come back
  static constexpr std::string_view CONNECTION_FAILED =
      "通信に失敗しました。\n安定したネットワーク環境でプレイしてください。";

  explicit PvPPlayConnection(std::string name = {}, std::shared_ptr<PvPNetwork> network = PvPNetwork::Own());
  ~PvPPlayConnection() override;

  // --- the room. Success means that the message has gone out; what came of it shows in the state.
  void Connect(std::string server, std::string session, std::uint64_t userId, OnError error);  // and authenticate
  void CreateRoom(std::string_view inviteType, std::string_view rivalId, std::string_view pvpType,
                  const JsonNode& payload, OnSuccess success, OnError error);
  void EnterRoom(std::string_view roomId, OnSuccess success, OnError error);
  void Leave(OnSuccess success, OnError error);
  void LeaveThenDestroy();  // the connection may be dropped at once: the message still goes out
  void Disconnect(const std::string& message = {}) override;
  void Destroy(const std::string& message = {});  // it stays callable, and every send fails

  bool EnteredRoomAsHost() const { return State() == PvPConnectionState::ENTERED_ROOM_AS_HOST; }
  bool EnteredRoomAsGuest() const { return State() == PvPConnectionState::ENTERED_ROOM_AS_GEUST; }
  bool ComeinOpponent() const { return State() == PvPConnectionState::COMEIN_GUEST; }

  // --- commands. A type has one listener; what comes without one is kept, the latest of each type.
  void Game(CommandType type, JsonNode content, OnSuccess success = {}, OnError error = {});  // adds "cmd" to it
  void Game(CommandType type, OnSuccess success = {}, OnError error = {});
  void ListenOneShot(CommandType type, OnCommand callback, std::optional<int> limitSeconds = {},
                     std::function<void()> timeout = {});
  void CheckPendingCommandOrListenOneShot(CommandType type, OnCommand callback, std::optional<int> limitSeconds = {},
                                          std::function<void()> timeout = {});
  [[nodiscard]] Subscription Listen(CommandType type, OnCommand callback);  // for a kept one and all that follow
  void UnSubscribe(CommandType type);
  // What opens a battle or a series stays, if it is kept: the other may get there before we have left our menus.
  void UnSubscribeAll();
  void ClearPendingCmd();
  std::vector<CommandType> Listening() const;
  std::vector<CommandType> Pending() const;

  // --- acknowledgements
  game::GameStatus GameStatus() const { return gameStatus_; }
  void SetGameStatus(game::GameStatus status) { gameStatus_ = status; }
  // Acknowledges a command that has been taken; after a failure again, when both are back in the room. Should the
  // command come once more, it is only acknowledged once more.
  void ReturnState(const JsonNode& content, game::GameStatus status);

  // --- staying in touch
  void StartHeartBeat();
  void StopHeartBeat();
  void ResetHeartBeat();
  void SwitchPvPConnectionMethod();  // for the battle: asks after the opponent, and mends a broken socket at once
  double LastTimeBefore() const;     // when the link was last confirmed, in Unix milliseconds

  bool IsConnectionAvailable() const;
  void Reconnect();
  void StopReconnectTask();                             // gives up
  std::function<bool()> InsteadOfReconnect;             // true: the battle does without the socket from now on
  void SetPendingAction(std::function<void()> action);  // runs once, when either side has come back
  void ClearPendingAction();

  // Also when his grace has run out, and until he is heard of again. It is known from what he and the server have said.
  bool IsOpponentAway() const { return opponentAwaySince_.has_value(); }
  bool HasOpponentLeft() const;  // or not come back in time

  // What the player is shown of the link.
  bool IsPlayerDisconnected() const { return reconnecting_ != nullptr; }
  bool IsOpponentDisconnected() const { return grace_.has_value(); }
  SignalOf<> NoticesChanged;

 private:
  struct GameCommand {
    OnCommand callback;  // empty when it has expired
    std::function<void()> timeout = {};
    double expire = 0;
    std::optional<std::weak_ptr<void>> owner = {};  // of one that goes on listening
  };
  struct Grace {
    double end;
    bool isCertain;  // not when he may have come back while we were away ourselves
  };

  void Update() override;
  void ReceivedCMD(std::string_view action, const JsonNode& data) override;
  void OnDisconnectMessage() override;
  void OnRefused(const std::string& error) override;
  void OnGivenUp() override;

  void SendInRoom(const JsonNode& action, OnSuccess success, OnError error);
  Steps OpenAndAuthenticate(Steps opening, OnError error);
  Steps Authenticate(OnError error);
  Steps ReconnectThenEnterRoom();
  Steps TryToReenter();
  void OnReentered();
  void OnEnter(const JsonNode& data);
  void OnGame(const JsonNode& content);
  void NoteOpponentAway();
  void Dispatch(CommandType type, const JsonNode& content);
  void ExpireListeners();
  void WatchGrace();
  void EndGrace();
  void RunPendingActions();
  void SendState(game::GameStatus status);

  Steps connecting_, reconnecting_;
  std::shared_ptr<ILiveStatus> liveStatus_;
  bool keepsRoom_ = false;  // a broken socket is mended unasked
  bool isDestroyed_ = false;
  std::optional<double> opponentAwaySince_;
  std::optional<Grace> grace_;

  std::map<CommandType, GameCommand> listeningCmd_;
  std::map<CommandType, JsonNode> pendingCmd_;
  game::GameStatus gameStatus_ = game::GameStatus::PREPARING;
  game::GameStatus returnedState_ = game::GameStatus::PREPARING;
  std::optional<CommandType> acknowledgedType_;  // the command that it answered
  std::string acknowledged_;
  bool hasPendingReturnState_ = false;
  std::function<void()> pendingAction_;
};

}  // namespace game
