/*
 * Simulates WebSocket lines with two queues each, filled by Pass and emptied by Carry. A client's
 * text is decrypted in Socket::SendAsync, shown to OnPassage and parked until it is due; Carry
 * then gives it to the rooms, whose answers return through Pass and are encrypted again. Closing a
 * socket merely sets wantsClose, and Carry raises the events that open, feed and end a line.
 * DrivenTime::Until calls the network's Carry and then runs one frame, so nothing arrives inside
 * the call that sent it.
 */
#include "tests/game/services/online/test_network.h"

#include <optional>

#include "engine/run/time.h"
#include "game/services/server/ciphers.h"

namespace game {

// Shared by lines_ and its Socket, so either may let go first. toServer holds plain JSON text,
// toClient holds text that is encrypted already. Each end has its own flag because the two can
// notice a break at different times.
struct MemoryNetwork::Line {
  struct Parcel {
    double due;
    std::string text;
  };

  int id;
  std::string member;
  bool isLive;
  WebSocketEvents events;
  std::deque<Parcel> toServer{}, toClient{};
  bool isOpen = false, wantsClose = false, hasClientEnded = false, hasServerEnded = false;
  std::optional<double> clientNotices{}, serverNotices{};  // of a line that is broken
};

class MemoryNetwork::Socket final : public WebSocket {
 public:
  Socket(MemoryNetwork& network, std::shared_ptr<Line> line) : network_(network), line_(std::move(line)) {}
  ~Socket() override { CloseAsync(); }

  void SendAsync(std::string text, std::function<void(bool)> completed) override {
    // A cut line counts as alive until its client notices, so a send on it reports success
    // although Pass drops the text.
    const bool isSent = IsAlive() && !line_->wantsClose;
    if (isSent) {
      const JsonNode message = JsonNode::Parse(AES::DecryptStringFromBytes(KEY, text));
      const JsonNode& data = message["data"];
      const JsonNode& name = data.Has("content") ? data["content"]["cmd"] : data["action"];
      network_.Pass(*line_, {line_->member, true, std::string(name.Value()), message});
    }
    completed(isSent);
  }
  bool IsAlive() const override { return line_->isOpen && !line_->hasClientEnded; }
  void CloseAsync() override { line_->wantsClose = true; }
  void Close() override { CloseAsync(); }

 private:
  MemoryNetwork& network_;
  const std::shared_ptr<Line> line_;
};

MemoryNetwork::MemoryNetwork()
    : rooms_({Url(false), [this](std::string_view session, std::string_view) { return session == ValidSession; },
              [this](int id, const std::string&, std::string_view name, const JsonNode& message) {
                // at() throws for an id that has left lines_. Carry erases a line only after both
                // ends are over, so the rooms can still answer during Close.
                Line& line = *lines_.at(id);
                Pass(line, {line.member, false, std::string(name), message});
              },
              DrivenTime::Now}) {}

MemoryNetwork::~MemoryNetwork() = default;

std::shared_ptr<PvPNetwork> MemoryNetwork::NetworkOf(const std::string& member) {
  const auto connect = [this, member](const std::string& url, WebSocketEvents events) {
    Urls.push_back(url);
    const auto line = std::make_shared<Line>(Line{++lastLine_, member, url.ends_with("/live"), std::move(events)});
    lines_[line->id] = line;
    return std::make_shared<Socket>(*this, line);
  };
  return std::make_shared<PvPNetwork>(
      PvPNetwork{connect, [] { return std::string(KEY); }, [this, member] { return IsReachable(member); }});
}

bool MemoryNetwork::IsReachable(const std::string& member) const {
  const auto outage = outageEnds_.find(member);
  return outage == outageEnds_.end() || DrivenTime::Now() >= outage->second;
}

void MemoryNetwork::Pass(Line& line, Passage passage) {
  if (OnPassage && !line.clientNotices) OnPassage(passage);
  // The hook may have cut the line itself, so the break is tested again before anything is queued.
  if (passage.isLost || line.clientNotices) return;
  const std::string text = passage.message.Write(JsonScalars::Typed);
  const Line::Parcel parcel{DrivenTime::Now() + passage.delay,
                            passage.isToServer ? text : AES::EncryptStringToBytes(KEY, text)};
  std::deque<Line::Parcel>& queue = passage.isToServer ? line.toServer : line.toClient;
  queue.insert(passage.overtakes ? queue.begin() : queue.end(), 1 + passage.isDoubled, parcel);
}

void MemoryNetwork::Cut(const std::string& member, Break how) {
  const double now = DrivenTime::Now();
  outageEnds_[member] = now + how.outage;
  for (const auto& [id, line] : lines_) {
    if (line->member != member || line->clientNotices) continue;
    line->clientNotices = now + how.clientNotices;
    line->serverNotices = now + how.serverNotices;
    line->toServer.clear();
    line->toClient.clear();
  }
}

void MemoryNetwork::Deliver(const std::string& member, const JsonNode& content) {
  const JsonNode data = JsonNode::Object({{"action", "game"}, {"content", content}});
  const JsonNode message = JsonNode::Object({{"success", true}, {"data", data}});
  DeliverText(member, AES::EncryptStringToBytes(KEY, message.Write(JsonScalars::Typed)));
}

void MemoryNetwork::DeliverText(const std::string& member, const std::string& text) {
  for (const auto& [id, line] : lines_) {
    // Goes round Pass, so OnPassage does not see it. Being due at 0, it needs no waiting once it
    // is at the front.
    if (line->member == member && !line->clientNotices) line->toClient.push_back({0, text});
  }
}

void MemoryNetwork::Carry() {
  const double now = DrivenTime::Now();
  for (const auto& [id, line] : lines_) Carry(*line, now);
  // A second round, after each line has served the rooms: an answer queued without delay during
  // the first reaches its client in the same Carry, even on a line with a lower id.
  for (const auto& [id, line] : lines_) {
    for (auto& queue = line->toClient; !queue.empty() && queue.front().due <= now; queue.pop_front()) {
      if (!line->hasClientEnded) line->events.message(queue.front().text);
    }
  }
  std::erase_if(lines_, [](const auto& entry) { return entry.second->hasClientEnded && entry.second->hasServerEnded; });
}

// Its opening, its way to the server, and its end.
void MemoryNetwork::Carry(Line& line, double now) {
  if (!line.isOpen) {
    line.isOpen = !RefusesConnections && IsReachable(line.member) && !line.clientNotices;
    // A refused line is over at both ends and leaves without rooms_.Close, as rooms_.Open was not
    // called for it.
    line.hasClientEnded = line.hasServerEnded = !line.isOpen;
    if (!line.isOpen) return line.events.error("no connection");
    rooms_.Open(line.id, line.isLive);
    line.events.opened();
  }
  while (!line.toServer.empty() && line.toServer.front().due <= now) {
    const JsonNode message = JsonNode::Parse(line.toServer.front().text);
    // Popped before Take, because an answer can reach OnPassage, and a hook that calls Cut clears
    // this very queue.
    line.toServer.pop_front();
    rooms_.Take(line.id, message);
  }
  const bool isClosed = line.wantsClose && line.toServer.empty();
  // On a broken line the server waits for its own moment even if the client has asked to close;
  // otherwise it ends once toServer has drained.
  if (!line.hasServerEnded && (line.serverNotices ? now >= *line.serverNotices : isClosed)) {
    line.hasServerEnded = true;
    rooms_.Close(line.id);
  }
  if (!line.hasClientEnded && (isClosed || (line.clientNotices && now >= *line.clientNotices))) {
    line.hasClientEnded = true;
    line.events.closed(isClosed ? 1000 : 1006, "", isClosed);
  }
}

// --- time

double DrivenTime::Now() {
  return GameTime().RealtimeSinceStartup();
}

bool DrivenTime::Until(const std::function<bool()>& condition, double mostSeconds) {
  // The condition is tested before the clock, so one that comes true in the last frame still
  // counts. With FRAME at 0.1 the default 60 seconds are about 600 frames.
  for (const double end = Now() + mostSeconds; !condition();) {
    if (Now() >= end) return false;
    network_.Carry();
    GameLoop().Frame(FRAME);
  }
  return true;
}

void DrivenTime::Pass(double seconds) {
  Until([] { return false; }, seconds);
}

DrivenTime::Pair DrivenTime::Meet(const std::string& hostId, const std::string& guestId) {
  const auto guestsNetwork = network_.NetworkOf(guestId);
  const auto host = std::make_shared<PvPPlayConnection>("", network_.NetworkOf(hostId));
  const auto guest = std::make_shared<PvPPlayConnection>("", guestsNetwork);
  const auto live = std::make_shared<PvPLiveConnection>("", guestsNetwork);
  // live must be connected before the host invites, as it brings the guest PlayServer and RoomId.
  // Both ids have to be decimal, or std::stoull throws.
  live->Connect(network_.Url(true), "session", std::stoull(guestId), 100, {});
  host->Connect(network_.Url(false), "session", std::stoull(hostId), {});
  if (!Until([&] { return live->AuthSucceed() && host->AuthSucceed(); })) return {};
  host->CreateRoom("pvp", guestId, "QU", JsonNode::Object({{"board_type_id", "1"}}), {}, {});
  if (!Until([&] { return live->InvitedFromHost(); })) return {};
  live->Leave();
  guest->Connect(live->PlayServer, "session", std::stoull(guestId), {});
  if (!Until([&] { return guest->AuthSucceed(); })) return {};
  guest->EnterRoom(live->RoomId, {}, {});
  if (!Until([&] { return guest->EnteredRoomAsGuest() && host->ComeinOpponent(); })) return {};
  return {host, guest};
}

}  // namespace game
