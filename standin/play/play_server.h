// The stand-in of the servers of online play, on the loopback address. Safe from every thread.
#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/net/websocket_server.h"
#include "standin/play/play_rooms.h"

namespace standin {

class PlayServer {
 public:
  // With the key that the clients encipher with. On a free port when that one is 0 or taken. `isSessionOf` is asked on
  // the server's thread.
  PlayServer(std::string payloadKey, PlayRooms::SessionCheck isSessionOf, int wishedPort = 0);
  ~PlayServer();

  int Port() const { return server_->Port(); }
  std::string PlayUrl() const { return server_->Url("/play"); }
  std::string LiveUrl() const { return server_->Url("/live"); }

  // These never wait for a session check, so whoever answers those may ask them.
  bool IsListening(std::string_view memberId) const;  // he can be invited
  bool IsInRoom(std::string_view memberId, std::string_view meetingId) const;
  // In which the guest has accepted the owner's invitation, and is with him.
  std::optional<PlayRooms::Meeting> Accepted(std::string_view guestId, std::string_view ownerId) const;

  // --- faults. "*" stands for every member.
  void Cut(std::string_view memberId = "*");  // as a broken network does
  struct Fault {
    std::string name;            // of the messages: a game command, an action or an error
    std::string memberId = "*";  // to whom they go
    int count = 1;
    std::optional<double> delaySeconds = {};  // of real time, for those behind it too. Without: they are lost
  };
  void Add(Fault fault);
  void ClearFaults();

 private:
  using ClientId = PlayRooms::ClientId;
  using Time = std::chrono::steady_clock::time_point;
  struct Held {
    Time until;
    std::string text;
  };

  void Change(const std::function<void()>& change);
  void Take(ClientId id, const std::string& text);
  void Send(ClientId id, const std::string& memberId, std::string_view name, const JsonNode& message);
  void SendHeld();

  const std::string key_;
  std::mutex lock_;  // for what follows
  std::unique_ptr<engine::WebSocketServer> server_;
  std::optional<PlayRooms> rooms_;  // empty when the server ends
  std::vector<Fault> faults_;
  std::map<ClientId, std::deque<Held>> held_;
  std::condition_variable heldChanged_;
  std::thread holder_;

  mutable std::mutex presenceLock_;
  std::vector<std::string> listeners_;
  std::vector<PlayRooms::Meeting> meetings_;
};

}  // namespace standin
