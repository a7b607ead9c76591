// What the play server and the live server do, without their network: rooms for two, and the invitations to them.
// For one thread at a time.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "standin/names.h"

namespace standin {

class PlayRooms {
 public:
  using ClientId = int;  // from 1
  using SessionCheck = std::function<bool(std::string_view session, std::string_view memberId)>;

  static constexpr double EMPTY_ROOM_SECONDS = 300;  // for which both may be away

  struct Surroundings {
    std::string playUrl;
    SessionCheck isSessionOf;
    // One message for that client, of that member or "". `name` is the command that it relays, else its action or
    // error.
    std::function<void(ClientId, const std::string& memberId, std::string_view name, const JsonNode& message)> send;
    std::function<double()> seconds;
  };
  explicit PlayRooms(Surroundings surroundings) : around_(std::move(surroundings)) {}

  void Open(ClientId id, bool isLive);
  void Take(ClientId id, const JsonNode& message);
  void Close(ClientId id);

  std::vector<ClientId> ClientsOf(std::string_view memberId) const;  // "*": of everybody
  std::vector<std::string> Listeners() const;                        // the members who can be invited
  std::vector<std::string> Players() const;                          // those who are in a room
  // Owner and guest of each room whose guest has accepted the invitation, until one of them leaves.
  std::vector<std::pair<std::string, std::string>> Pairs() const;
  std::size_t RoomCount() const { return rooms_.size(); }

 private:
  struct Client {
    bool isLive = false;
    std::string memberId{};  // empty until it has authenticated
    std::string roomId{};
  };
  struct Seat {
    std::string memberId;
    ClientId client = 0;  // 0: not connected
    bool isAway = false;  // he has lost his connection, and may come back
  };
  struct Room {
    Seat owner, guest;
    double lastSeen = 0;
    bool isAccepted = false;
  };

  void Authenticate(ClientId id, const JsonNode& message);
  void Create(ClientId id, const JsonNode& data);
  void Enter(ClientId id, const std::string& roomId);
  void Relay(ClientId id, const JsonNode& content);
  void LeaveRoom(ClientId id, std::string_view tellOther);
  ClientId FindOpponent(ClientId id) const;
  void Answer(ClientId id, const JsonNode& data);
  void Refuse(ClientId id, std::string_view error);

  const Surroundings around_;
  std::map<ClientId, Client> clients_;
  std::map<std::string, Room> rooms_;
  int lastRoom_ = 0;
};

}  // namespace standin
