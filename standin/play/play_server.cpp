/*
 * Puts PlayRooms on the network: messages are deciphered on their way in and enciphered on their
 * way out, where a waiting Fault can lose or delay them. Each event of the socket server goes
 * through Change, which holds lock_ and afterwards copies who listens and who meets. The questions
 * about presence read these copies under presenceLock_ alone, so they need not wait for a change.
 * A thread of its own sends what was delayed. Whoever needs both locks takes lock_ first.
 */
#include "standin/play/play_server.h"

#include <algorithm>

#include "game/services/server/ciphers.h"

namespace standin {

using std::chrono::steady_clock;

PlayServer::PlayServer(std::string payloadKey, PlayRooms::SessionCheck isSessionOf, int wishedPort)
    : key_(std::move(payloadKey)) {
  std::lock_guard guard(lock_);  // nobody is served before all is there
  server_ = std::make_unique<WebSocketServer>(
      WebSocketServer::Events{[this](ClientId id, const std::string& path) {
                                Change([&] { rooms_->Open(id, path.starts_with("/live")); });
                              },
                              [this](ClientId id, const std::string& text) { Change([&] { Take(id, text); }); },
                              [this](ClientId id) { Change([&] { rooms_->Close(id); }); }},
      wishedPort);
  rooms_.emplace(PlayRooms::Surroundings{
      PlayUrl(), std::move(isSessionOf), std::bind_front(&PlayServer::Send, this),
      [] { return std::chrono::duration<double>(steady_clock::now().time_since_epoch()).count(); }});
  // It has to wait for lock_ as well; if it ran before rooms_ was there, its loop would end at
  // once.
  holder_ = std::thread([this] { SendHeld(); });
}

PlayServer::~PlayServer() {
  {
    // Without rooms_, Change turns late events away and SendHeld ends its loop. The lock is given
    // back before the join, or the thread could not wake up.
    std::lock_guard guard(lock_);
    rooms_.reset();
  }
  // Else the thread might sleep on for up to an hour.
  heldChanged_.notify_all();
  // Before the server goes, through which the thread sends. What is still held is dropped.
  holder_.join();
  server_ = nullptr;
}

void PlayServer::Change(const std::function<void()>& change) {
  std::lock_guard guard(lock_);
  if (!rooms_) return;
  change();
  std::lock_guard presence(presenceLock_);
  listeners_ = rooms_->Listeners();
  meetings_ = rooms_->Meetings();
}

bool PlayServer::IsListening(std::string_view memberId) const {
  std::lock_guard guard(presenceLock_);
  return std::ranges::count(listeners_, memberId) > 0;
}

// A seat counts only while its player is connected.
bool PlayServer::IsInRoom(std::string_view memberId, std::string_view meetingId) const {
  std::lock_guard guard(presenceLock_);
  return std::ranges::any_of(meetings_, [&](const PlayRooms::Meeting& each) {
    return each.id == meetingId &&
           ((each.isOwnerHere && each.owner == memberId) || (each.isGuestHere && each.guest == memberId));
  });
}

std::optional<PlayRooms::Meeting> PlayServer::Accepted(std::string_view guestId, std::string_view ownerId) const {
  std::lock_guard guard(presenceLock_);
  const auto found = std::ranges::find_if(meetings_, [&](const PlayRooms::Meeting& each) {
    return each.isAccepted && each.guest == guestId && each.owner == ownerId;
  });
  return found == meetings_.end() ? std::nullopt : std::optional(*found);
}

void PlayServer::Take(ClientId id, const std::string& text) {
  JsonNode message;
  // Covers only deciphering and parsing, so that an error from the rooms is not taken for an
  // unreadable message.
  try {
    message = JsonNode::Parse(AES::DecryptStringFromBytes(key_, text));
  } catch (const std::exception&) {  // enciphered with another key, or damaged
    return server_->Close(id, 1007, "unreadable");
  }
  rooms_->Take(id, message);
}

// The rooms call this from within Change, so lock_ is held, which guards faults_ and held_.
void PlayServer::Send(ClientId id, const std::string& memberId, std::string_view name, const JsonNode& message) {
  const auto fault = std::ranges::find_if(faults_, [&](const Fault& waiting) {
    return waiting.name == name && (waiting.memberId == "*" || waiting.memberId == memberId);
  });
  std::optional<double> delay = 0;
  if (fault != faults_.end()) {
    // Read before the fault may be erased. No delay at all means that the message is lost. A fault
    // with a count of 2 hits two messages and is gone.
    delay = fault->delaySeconds;
    if (--fault->count <= 0) faults_.erase(fault);
  }
  if (!delay) return;

  std::string text = AES::EncryptStringToBytes(key_, message.Write(JsonScalars::Typed));
  // Even without a delay, a message queues behind those held for its client, so that none
  // overtakes another.
  if (*delay <= 0 && !held_.contains(id)) return server_->Send(id, std::move(text));
  const auto wait = std::chrono::duration_cast<steady_clock::duration>(std::chrono::duration<double>(*delay));
  held_[id].push_back({steady_clock::now() + wait, std::move(text)});
  heldChanged_.notify_all();
}

void PlayServer::SendHeld() {
  std::unique_lock guard(lock_);
  while (rooms_) {
    const Time now = steady_clock::now();
    Time next = now + std::chrono::hours(1);
    for (auto& [id, line] : held_) {
      // Only the front is looked at: one that waits five seconds holds back those behind it, even
      // if they are due.
      for (; !line.empty() && line.front().until <= now; line.pop_front()) server_->Send(id, line.front().text);
      if (!line.empty()) next = std::min(next, line.front().until);
    }
    // Send takes any entry for a queue, so an empty one left here would hold up the next message
    // for no reason.
    std::erase_if(held_, [](const auto& entry) { return entry.second.empty(); });
    // Gives lock_ back while it waits. Waking early does no harm, since the loop reckons
    // everything anew.
    heldChanged_.wait_until(guard, next);
  }
}

void PlayServer::Cut(std::string_view memberId) {
  std::lock_guard guard(lock_);
  for (ClientId id : rooms_->ClientsOf(memberId)) server_->Cut(id);
}

void PlayServer::Add(Fault fault) {
  std::lock_guard guard(lock_);
  faults_.push_back(std::move(fault));
}

// What is already held still goes out at its time.
void PlayServer::ClearFaults() {
  std::lock_guard guard(lock_);
  faults_.clear();
}

}  // namespace standin
