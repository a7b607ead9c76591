/*
 * Seats two players in a room and passes messages between them. A connection comes in through
 * Open, and Take lets it do nothing before "auth" has told whose it is. Live connections only wait
 * for invitations; on the others a player creates a room, enters it, plays and leaves. A client's
 * roomId and a seat's client point at each other, so whoever changes one has to change the other.
 * A lost connection keeps its seat as away, while leaving on purpose gives it up.
 */
#include "standin/play/play_rooms.h"

#include "engine/base/crypt.h"
#include "engine/base/number_text.h"

namespace standin {

// Room numbers begin at 1 again with each start. This random part, put before them in Meetings,
// keeps the ids of two runs apart.
PlayRooms::PlayRooms(Surroundings surroundings) : around_(std::move(surroundings)), run_(ToHex(RandomBytes(8))) {}

void PlayRooms::Open(ClientId id, bool isLive) {
  clients_[id] = {isLive};
}

void PlayRooms::Close(ClientId id) {
  if (!clients_.contains(id)) return;
  // Before the erase, since LeaveRoom looks the client up.
  LeaveRoom(id, "disconnect");
  clients_.erase(id);
}

void PlayRooms::Take(ClientId id, const JsonNode& message) {
  const auto found = clients_.find(id);
  if (found == clients_.end()) return;
  const Client& client = found->second;
  const JsonNode& data = message["data"];
  const std::string_view action = data["action"].Value();

  // Has to come before the check below, which nobody passes without having authenticated.
  if (action == "auth") return Authenticate(id, message);
  // Every message names its member again. The test for empty stops a newcomer whose memid is empty
  // as well, which would otherwise match.
  if (client.memberId.empty() || client.memberId != message["memid"].Value()) {
    return Refuse(id, client.isLive ? "errors.live.auth.nomemid" : "errors.play.auth.nomemid");
  }
  // Above the next line, so that live connections get their pong, too.
  if (action == "ping") return Answer(id, JsonNode::Object({{"action", "pong"}}));
  if (client.isLive) return Refuse(id, "errors.live.unknown.action");
  if (action == "create") return Create(id, data);
  if (action == "enter") return Enter(id, std::string(data["roomid"].Value()));
  if (action == "game") return Relay(id, data["content"]);
  if (action != "leave") return Refuse(id, "errors.play.unknown.action");
  // Does nothing for somebody in no room; he gets his "exit" all the same.
  LeaveRoom(id, "leave");
  Answer(id, JsonNode::Object({{"action", "exit"}}));
}

void PlayRooms::Authenticate(ClientId id, const JsonNode& message) {
  Client& client = clients_.at(id);
  const std::string errors = client.isLive ? "errors.live.auth." : "errors.play.auth.";
  const std::string_view memberId = message["memid"].Value(), session = message["data"]["session"].Value();
  if (memberId.empty()) return Refuse(id, errors + "nomemid");
  if (session.empty()) return Refuse(id, errors + "nodata.session");
  // A connection may authenticate again, but not as somebody else, since its seat bears the first
  // member's id.
  if ((!client.memberId.empty() && client.memberId != memberId) || !around_.isSessionOf(session, memberId)) {
    return Refuse(id, errors + "invalid.sessiondata");
  }
  client.memberId = memberId;
  Answer(id, JsonNode::Object({{"action", "auth"}}));
}

void PlayRooms::Create(ClientId id, const JsonNode& data) {
  Client& host = clients_.at(id);
  const std::string rival(data["rival"].Value());
  // ClientsOf would take "*" for everybody. And with himself as rival, both seats would bear one
  // name, by which Enter could not tell them apart.
  if (rival.empty() || rival == "*" || rival == host.memberId) return Refuse(id, "errors.play.invalid.rival");
  std::vector<ClientId> invited = ClientsOf(rival);
  // The rival's play connections are dropped: only live ones are told of invitations.
  std::erase_if(invited, [this](ClientId other) { return !clients_.at(other).isLive; });
  if (invited.empty()) return Refuse(id, "errors.play.offline.rival");

  // Only now, so that a refused "create" leaves him in the room where he was.
  LeaveRoom(id, "leave");
  const double now = around_.seconds();
  // Abandoned rooms are swept only when somebody creates a new one. If the last player was cut off
  // at second 1000, the room is still kept at 1300 and goes after that. One connected player is
  // enough to keep it.
  std::erase_if(rooms_, [now](const auto& entry) {
    const Room& room = entry.second;
    return !room.owner.client && !room.guest.client && now - room.lastSeen > EMPTY_ROOM_SECONDS;
  });
  host.roomId = NumberText(++lastRoom_);
  GiveUpOthers(host.memberId, host.roomId);
  const auto said = [&](const char* member) { return std::string(data[member].Value()); };
  rooms_[host.roomId] = {
      {host.memberId, id}, {rival}, {said("invite_type"), said("pvp_type"), said("deck_kind"), said("pvp_group")}, now};
  Answer(id, JsonNode::Object({{"action", "create"}, {"roomid", host.roomId}}));

  JsonNode invitation = JsonNode::Object(
      {{"action", "invited"}, {"roomid", host.roomId}, {"server", around_.playUrl}, {"owner", host.memberId}});
  // Passed on as they came. The board_type_id is not kept in the room, so Meetings does not know
  // it.
  for (const char* member : {"invite_type", "pvp_type", "deck_kind", "board_type_id", "pvp_group"}) {
    invitation.Set(member, data[member]);
  }
  for (ClientId listener : invited) Answer(listener, invitation);
}

// Whoever goes into another room will not come back to one from which he was cut off.
void PlayRooms::GiveUpOthers(const std::string& memberId, const std::string& roomId) {
  // A seat that he holds with another connection keeps its client; only the hope of his return
  // ends, and with it the acceptance.
  for (auto& [no, room] : rooms_) {
    if (no == roomId || (room.owner.memberId != memberId && room.guest.memberId != memberId)) continue;
    room.isAccepted = false;
    (room.owner.memberId == memberId ? room.owner : room.guest).isAway = false;
  }
  // After the loop, which an erase inside would upset. A room that waited for nobody but him goes
  // now.
  std::erase_if(rooms_, [](const auto& entry) { return entry.second.IsLeft(); });
}

// Also whoever has lost his connection comes back this way. His old one, if we still have it, is out without a word.
void PlayRooms::Enter(ClientId id, const std::string& roomId) {
  Client& client = clients_.at(id);
  if (roomId.empty()) return Refuse(id, "errors.play.invalid.roomid");
  if (client.roomId == roomId) return Refuse(id, "errors.play.alreadyenter.room");
  // He is out of his old room even if the new one then turns out to be closed or full.
  LeaveRoom(id, "leave");
  const auto found = rooms_.find(roomId);
  if (found == rooms_.end()) return Refuse(id, "errors.play.closed.room");
  Room& room = found->second;
  // Whoever is not the owner is measured against the guest's seat, which has borne the rival's
  // name since Create. So a third player is refused, even while that seat is free.
  Seat& seat = client.memberId == room.owner.memberId ? room.owner : room.guest;
  if (seat.memberId != client.memberId) return Refuse(id, "errors.play.overcount.room");

  GiveUpOthers(client.memberId, roomId);
  // Otherwise the old connection, when it closes, would run LeaveRoom on this room and empty a
  // seat that is no longer its own.
  if (seat.client) clients_.at(seat.client).roomId.clear();
  seat = {seat.memberId, id};
  client.roomId = roomId;
  const std::string& owner = room.owner.memberId;
  Answer(id, JsonNode::Object({{"action", "enter"}, {"client", seat.memberId}, {"owner", owner}, {"roomid", roomId}}));
  if (const ClientId other = FindOpponent(id))
    Answer(other, JsonNode::Object({{"action", "comein"}, {"owner", owner}}));
}

// Whoever is alone hears that his rival is offline, and never that the room is closed: that would end his battle.
void PlayRooms::Relay(ClientId id, const JsonNode& content) {
  const ClientId other = FindOpponent(id);
  if (!other) return Refuse(id, "errors.play.offline.rival");
  Room& room = rooms_.at(clients_.at(id).roomId);
  // Counts only from the guest; the same command from the owner is just passed on. It takes an
  // owner who is connected, or we do not get here.
  if (room.guest.client == id && content["cmd"].Value() == "ACCEPT_INVITE") room.isAccepted = true;
  Answer(other, JsonNode::Object({{"action", "game"}, {"content", content}}));
}

// A room ends when its last player leaves of his own accord. Else it waits for those who may come back.
void PlayRooms::LeaveRoom(ClientId id, std::string_view tellOther) {
  // Has to be asked before the next line empties the roomId by which it searches.
  const ClientId other = FindOpponent(id);
  const auto found = rooms_.find(std::exchange(clients_.at(id).roomId, {}));
  if (found == rooms_.end()) return;
  Room& room = found->second;
  Seat& seat = room.owner.client == id ? room.owner : room.guest;
  // The name stays, so that he can enter again; only a lost connection leaves him away.
  seat = {seat.memberId, 0, tellOther == "disconnect"};
  // An acceptance outlives a lost connection, but not a player who leaves on purpose.
  room.isAccepted = room.isAccepted && seat.isAway;
  room.lastSeen = around_.seconds();
  if (other) {
    Answer(other, JsonNode::Object({{"action", tellOther}}));
  } else if (room.IsLeft()) {
    rooms_.erase(found);
  }
}

// 0 stands both for no room and for an empty seat opposite, which works because client ids begin
// at 1.
PlayRooms::ClientId PlayRooms::FindOpponent(ClientId id) const {
  const auto found = rooms_.find(clients_.at(id).roomId);
  if (found == rooms_.end()) return 0;
  const Room& room = found->second;
  return room.owner.client == id ? room.guest.client : room.owner.client;
}

// "*" includes connections that have not authenticated.
std::vector<PlayRooms::ClientId> PlayRooms::ClientsOf(std::string_view memberId) const {
  std::vector<ClientId> ids;
  for (const auto& [id, client] : clients_) {
    if (memberId == "*" || client.memberId == memberId) ids.push_back(id);
  }
  return ids;
}

// A member with two live connections is listed twice.
std::vector<std::string> PlayRooms::Listeners() const {
  std::vector<std::string> members;
  for (const auto& [id, client] : clients_) {
    if (client.isLive && !client.memberId.empty()) members.push_back(client.memberId);
  }
  return members;
}

std::vector<PlayRooms::Meeting> PlayRooms::Meetings() const {
  std::vector<Meeting> meetings;
  for (const auto& [no, room] : rooms_) {
    meetings.push_back({run_ + "-" + no, room.owner.memberId, room.guest.memberId, room.owner.client != 0,
                        room.guest.client != 0, room.isAccepted, room.invitation});
  }
  return meetings;
}

void PlayRooms::Answer(ClientId id, const JsonNode& data) {
  // A relayed message goes by the command inside it, so that an order to lose or delay can pick a
  // single command of the game.
  const JsonNode& name = data.Has("content") ? data["content"]["cmd"] : data["action"];
  around_.send(id, clients_.at(id).memberId, name.Value(), JsonNode::Object({{"success", true}, {"data", data}}));
}

void PlayRooms::Refuse(ClientId id, std::string_view error) {
  around_.send(id, clients_.at(id).memberId, error,
               JsonNode::Object({{"success", false}, {"data", JsonNode::Object({{"message", error}})}}));
}

}  // namespace standin
