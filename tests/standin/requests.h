// Players' requests to the game server's features, without a network and a client, in a world that lies in memory.
#pragma once

#include <gtest/gtest.h>

#include "standin/features/features.h"
#include "standin/settling.h"
#include "tools/folders.h"

namespace standin {

inline constexpr double DAY = 86'400'000;

// As long as it lives, the computer is in that time zone.
struct InZone {
  explicit InZone(const char* zone) {
    setenv("TZ", zone, 1);
    tzset();
  }
  ~InZone() {
    unsetenv("TZ");
    tzset();
  }
  InZone(const InZone&) = delete;
};

struct Requests : testing::Test {
  explicit Requests(const std::vector<std::string>& variants = {"experienced"})
      : catalog(SourcePath("content"), "http://localhost", variants) {}

  void Enter(std::int64_t id) {
    Call call(JsonNode(), now, store, catalog, "");
    call.Add(Player::New(id, catalog, now, "experienced/"));
    call.Save();
  }
  Player Record(std::int64_t id) { return *Call(JsonNode(), now, store, catalog, "").Find(id); }

  // Acts as the server does for a request of that player: unless it raises something, what it changes is kept.
  template <class Act>
  void Do(std::int64_t who, Act act, const JsonNode& data = JsonNode::Object()) {
    Call call(JsonNode::Parse(data.Write()), now, store, catalog, "");  // each scalar a text, as the client sends it
    call.SetCaller(*call.Find(who));
    SettleEnded(call);
    act(call);
    if (call.HasCaller()) SettleReached(call);  // he may have deleted his account
    changes = call.HasCaller() ? call.Changes() : JsonNode::Object();
    call.Save();
  }
  JsonNode Ask(std::int64_t who, const std::string& path, const JsonNode& data = JsonNode::Object()) {
    JsonNode answer;
    Do(
        who, [&](Call& call) { answer = AllRoutes(catalog).at(path).answer(call); }, data);
    return answer;
  }

  double now = 1750000000000.0;
  JsonNode changes;  // which the last answer tells at its top
  Catalog catalog;
  Store store{":memory:"};
};

// With one player, whom a test may change between his requests.
struct OnePlayer : Requests {
  explicit OnePlayer(const std::vector<std::string>& variants = {"experienced"}, const std::string& folder = "")
      : Requests(variants), player(Player::New(1, catalog, now, folder)) {}

  template <class Act>
  void Do(Act act, const JsonNode& data = JsonNode::Object()) {
    Call call(JsonNode(), now, store, catalog, "");
    call.Add(player);
    call.Save();
    Requests::Do(player.id, act, data);
    player = Record(player.id);
  }
  JsonNode Ask(const std::string& path, std::string_view data = "{}") {
    JsonNode answer;
    Do([&](Call& call) { answer = AllRoutes(catalog).at(path).answer(call); }, JsonNode::Parse(data));
    return answer;
  }

  Player player;
};

}  // namespace standin
