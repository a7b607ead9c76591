// The stand-in of the servers of online play, on the loopback address: rooms for two, and the invitations to them.
#pragma once

#include <map>
#include <mutex>
#include <string>

#include "engine/base/json.h"
#include "engine/net/websocket_server.h"
#include "game/base/names.h"

namespace game {

class PlayServer {
 public:
  explicit PlayServer(std::string payloadKey);  // the key that the clients encipher with
  ~PlayServer();

  std::string PlayUrl() const { return server_->Url("/play"); }
  std::string LiveUrl() const { return server_->Url("/live"); }

  // From now on every session but this one is turned away.
  void AcceptSession(std::string session);
  void CutAll();  // as a broken network does

 private:
  using ClientId = engine::WebSocketServer::Client;
  struct Client {
    std::string memberId;
    std::string roomId;
    bool isLive = false;
    bool isAuthenticated = false;
  };
  struct Room {
    std::string owner, guest;  // member ids; no guest yet: empty
  };

  void Take(ClientId id, const std::string& text);
  void Act(ClientId id, Client& client, const JsonNode& data);
  void Create(ClientId id, Client& client, const JsonNode& data);
  void Enter(ClientId id, Client& client, const std::string& roomId);
  void Leave(ClientId id, Client& client);
  void TakeClosed(ClientId id);
  ClientId FindOpponent(ClientId id, const Client& client) const;  // 0: not connected
  void Send(ClientId id, JsonNode data);
  void Refuse(ClientId id, std::string_view error);

  const std::string key_;
  std::mutex lock_;
  std::map<ClientId, Client> clients_;
  std::map<std::string, Room> rooms_;
  std::string session_;
  int lastRoom_ = 0;
  std::unique_ptr<engine::WebSocketServer> server_;
};

}  // namespace game
