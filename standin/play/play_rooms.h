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
  explicit PlayRooms(Surroundings surroundings);

  // What an invitation has said, which the guest has read.
  struct Invitation {
    std::string type;  // "pvp", or "tag" for partners
    std::string pvpType, deckKind, group;
  };
  struct Meeting {
    std::string id;  // of its room: no other one has had it, nor will after the next start
    std::string owner, guest;
    bool isOwnerHere = false, isGuestHere = false;
    bool isAccepted = false;  // by the guest, and neither has left since
    Invitation invitation{};
  };

  void Open(ClientId id, bool isLive);
  void Take(ClientId id, const JsonNode& message);
  void Close(ClientId id);

  std::vector<ClientId> ClientsOf(std::string_view memberId) const;  // "*": of everybody
  std::vector<std::string> Listeners() const;                        // the members who can be invited
  std::vector<Meeting> Meetings() const;                             // a row for each room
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
    Invitation invitation;
    double lastSeen = 0;
    bool isAccepted = false;

    bool IsLeft() const { return !owner.client && !owner.isAway && !guest.client && !guest.isAway; }
  };

  void Authenticate(ClientId id, const JsonNode& message);
  void Create(ClientId id, const JsonNode& data);
  void Enter(ClientId id, const std::string& roomId);
  void GiveUpOthers(const std::string& memberId, const std::string& roomId);
  void Relay(ClientId id, const JsonNode& content);
  void LeaveRoom(ClientId id, std::string_view tellOther);
  ClientId FindOpponent(ClientId id) const;
  void Answer(ClientId id, const JsonNode& data);
  void Refuse(ClientId id, std::string_view error);

  const Surroundings around_;
  const std::string run_;  // of this program
  std::map<ClientId, Client> clients_;
  std::map<std::string, Room> rooms_;
  int lastRoom_ = 0;
};

}  // namespace standin
