#include "standin/play/play_server.h"

#include "engine/base/crypt.h"
#include "engine/base/number_text.h"

namespace standin {

using engine::WebSocketServer;

PlayServer::PlayServer(std::string payloadKey, SessionCheck isSessionOf, int wishedPort)
    : key_(std::move(payloadKey)), isSessionOf_(std::move(isSessionOf)) {
  std::lock_guard guard(lock_);  // nobody is served before `server_` is there
  server_ = std::make_unique<WebSocketServer>(
      WebSocketServer::Events{.opened =
                                  [this](ClientId id, const std::string& path) {
                                    std::lock_guard opening(lock_);
                                    clients_[id].isLive = path.starts_with("/live");
                                  },
                              .message = [this](ClientId id, const std::string& text) { Take(id, text); },
                              .closed = [this](ClientId id) { TakeClosed(id); }},
      wishedPort);
}

PlayServer::~PlayServer() {
  server_ = nullptr;  // its thread ends before the rooms do
}

void PlayServer::CutAll() {
  std::lock_guard guard(lock_);
  for (const auto& [id, client] : clients_) server_->Cut(id);
}

void PlayServer::Send(ClientId id, JsonNode data) {
  const JsonNode message = JsonNode::Object({{"success", true}, {"data", std::move(data)}});
  server_->Send(id, engine::ToHex(engine::Encrypt(message.Write(engine::JsonScalars::Typed), key_)));
}

void PlayServer::Refuse(ClientId id, std::string_view error) {
  const JsonNode message = JsonNode::Object({{"success", false}, {"data", JsonNode::Object({{"message", error}})}});
  server_->Send(id, engine::ToHex(engine::Encrypt(message.Write(engine::JsonScalars::Typed), key_)));
}

void PlayServer::Take(ClientId id, const std::string& text) {
  std::lock_guard guard(lock_);
  Client& client = clients_[id];
  try {
    const JsonNode message = JsonNode::Parse(engine::Decrypt(engine::FromHex(text), key_));
    if (!client.isAuthenticated) client.memberId = message["memid"].Value();
    if (client.memberId != message["memid"].Value()) return Refuse(id, "errors.play.auth");
    Act(id, client, message["data"]);
  } catch (const std::exception&) {  // enciphered with another key, or damaged
    server_->Close(id, 1007, "unreadable");
  }
}

void PlayServer::Act(ClientId id, Client& client, const JsonNode& data) {
  const std::string action(data["action"].Value());
  if (action == "auth") {
    if (client.memberId.empty() || !isSessionOf_(data["session"].Value(), client.memberId))
      return Refuse(id, "errors.play.auth");
    client.isAuthenticated = true;
    return Send(id, JsonNode::Object({{"action", "auth"}}));
  }
  if (!client.isAuthenticated) return Refuse(id, "errors.play.auth");
  if (action == "create") return Create(id, client, data);
  if (action == "enter") return Enter(id, client, std::string(data["roomid"].Value()));
  if (action == "leave") return Leave(id, client);
  if (action == "ping") return Send(id, JsonNode::Object({{"action", "pong"}}));
  if (action == "game") {
    const ClientId opponent = FindOpponent(id, client);
    if (!opponent) return Refuse(id, "errors.play.offline.rival");
    return Send(opponent, JsonNode::Object({{"action", "game"}, {"content", data["content"]}}));
  }
  Refuse(id, "errors.play.unknown.action");
}

void PlayServer::Create(ClientId id, Client& client, const JsonNode& data) {
  client.roomId = "room" + engine::NumberText(++lastRoom_);
  rooms_[client.roomId].owner = client.memberId;
  Send(id, JsonNode::Object({{"action", "create"}, {"roomid", client.roomId}}));

  const std::string rival(data["rival"].Value());
  for (const auto& [invited, waiting] : clients_) {
    if (!waiting.isLive || !waiting.isAuthenticated || waiting.memberId != rival) continue;
    JsonNode invitation = JsonNode::Object(
        {{"action", "invited"}, {"roomid", client.roomId}, {"server", PlayUrl()}, {"owner", client.memberId}});
    for (const char* member : {"invite_type", "pvp_type", "deck_kind", "board_type_id", "pvp_group"})
      if (data[member] != nullptr) invitation.Set(member, data[member]);
    Send(invited, std::move(invitation));
  }
}

// Also whoever has lost the connection comes back this way.
void PlayServer::Enter(ClientId id, Client& client, const std::string& roomId) {
  const auto found = rooms_.find(roomId);
  if (found == rooms_.end()) return Refuse(id, "errors.play.closed.room");
  Room& room = found->second;
  const bool isOwner = client.memberId == room.owner;
  if (!isOwner && !room.guest.empty() && room.guest != client.memberId) return Refuse(id, "errors.play.full.room");
  if (!isOwner) room.guest = client.memberId;
  client.roomId = roomId;
  Send(id,
       JsonNode::Object({{"action", "enter"}, {"client", client.memberId}, {"owner", room.owner}, {"roomid", roomId}}));
  if (const ClientId opponent = FindOpponent(id, client))
    Send(opponent, JsonNode::Object({{"action", "comein"}, {"owner", room.owner}}));
}

void PlayServer::Leave(ClientId id, Client& client) {
  if (const ClientId opponent = FindOpponent(id, client)) Send(opponent, JsonNode::Object({{"action", "leave"}}));
  rooms_.erase(client.roomId);
  client.roomId.clear();
  Send(id, JsonNode::Object({{"action", "exit"}}));
}

void PlayServer::TakeClosed(ClientId id) {
  std::lock_guard guard(lock_);
  const auto found = clients_.find(id);
  if (found == clients_.end()) return;
  const Client client = found->second;
  clients_.erase(found);
  if (const ClientId opponent = FindOpponent(id, client)) Send(opponent, JsonNode::Object({{"action", "disconnect"}}));
}

PlayServer::ClientId PlayServer::FindOpponent(ClientId id, const Client& client) const {
  if (client.roomId.empty()) return 0;
  for (const auto& [other, candidate] : clients_)
    if (other != id && candidate.roomId == client.roomId && candidate.memberId != client.memberId) return other;
  return 0;
}

}  // namespace standin
