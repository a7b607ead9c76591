// The stand-in of the servers of online play, on the loopback address: rooms for two, and the invitations to them.
#pragma once

#include <map>
#include <mutex>
#include <string>

#include "engine/base/json.h"
#include "engine/net/websocket_server.h"
#include "standin/names.h"

namespace standin {

class PlayServer {
 public:
  using SessionCheck = std::function<bool(std::string_view session, std::string_view memberId)>;

  // With the key that the clients encipher with. On a free port when that one is 0 or taken.
  PlayServer(std::string payloadKey, SessionCheck isSessionOf, int wishedPort = 0);
  ~PlayServer();

  int Port() const { return server_->Port(); }
  std::string PlayUrl() const { return server_->Url("/play"); }
  std::string LiveUrl() const { return server_->Url("/live"); }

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
  const SessionCheck isSessionOf_;
  std::mutex lock_;
  std::map<ClientId, Client> clients_;
  std::map<std::string, Room> rooms_;
  int lastRoom_ = 0;
  std::unique_ptr<engine::WebSocketServer> server_;
};

}  // namespace standin
