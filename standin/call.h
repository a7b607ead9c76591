// One request to the game server, as the features see it, and the table of their paths.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "standin/player.h"
#include "standin/store.h"

namespace standin {

class PlayServer;

// The players and what is kept about them, at a moment. It does not know who asks: whatever tells something about a
// given player takes this and his id, and so tells everybody the same. What is changed is stored when the request ends.
class Records {
 public:
  Records(double now, Store& store, const Catalog& catalog) : now(now), store(store), catalog(catalog) {}
  Records(const Records&) = delete;

  const double now;  // Unix milliseconds
  Store& store;      // for what belongs to no player
  const Catalog& catalog;

  Player* Find(std::int64_t id);  // null when there is none
  Player& Get(std::int64_t id);   // refuses the request when there is none
  // What a feature keeps about somebody beside the Player, also about those of the lists: an object, empty at first.
  // Change it in place.
  JsonNode DocumentOf(const std::string& feature, std::int64_t id);
  // A player, or one of the lists (rivals.h). Whoever has deleted his account is gone for others, too: what ties them
  // to him is read as tied to nobody.
  bool Exists(std::int64_t id);
  JsonNode Existing(const JsonNode& people);  // of ids, or of entries with an "id", those of people who exist
  bool IsDeleted(std::string_view uqId) const { return store.Get("deleted uqid", uqId).has_value(); }

 protected:
  std::map<std::int64_t, Player> players_;
  std::map<std::pair<std::string, std::int64_t>, JsonNode> documents_;
};

class Call : public Records {
 public:
  Call(JsonNode data, double now, Store& store, const Catalog& catalog, std::string liveServer)
      : Records(now, store, catalog), data(std::move(data)), liveServer(std::move(liveServer)) {}

  const JsonNode data;
  const std::string liveServer;
  const PlayServer* play = nullptr;  // who listens for invitations, and who is in a room

  // The request's keys. One that is missing or of another kind refuses it.
  std::string Text(std::string_view key) const;
  int Int(std::string_view key) const;
  bool Flag(std::string_view key) const;
  std::vector<std::string> Texts(std::string_view key) const;

  Player& Me();        // whose session it carries
  JsonNode Changes();  // of what he owns, since the request began
  // The answer with all of them at its top, where the client looks for them. The server does this to each answer; a
  // feature that keeps one, to give it again, does so before.
  JsonNode WithChanges(const JsonNode& answer);
  void NoteGiven(std::string_view list, const JsonNode& item);  // to him, beside the Player; "profile_card_box"
  JsonNode Document(const std::string& feature) { return DocumentOf(feature, Me().id); }

  Player& Add(Player player);
  void Delete(std::int64_t id);  // with all that is kept about him

  void SetCaller(Player& player);
  bool HasCaller() const { return me_ != nullptr; }
  void Save();

 private:
  template <class T>
  T Number(std::string_view key) const;

  Player* me_ = nullptr;
  std::optional<Player> before_;
  JsonNode given_ = JsonNode::Object();
};

struct Route {
  std::function<JsonNode(Call&)> answer;  // gives the answer's "data"; a missing node is an empty object
  bool needsSession = true;
};
using Routes = std::map<std::string, Route, std::less<>>;  // by path, as "/deck/list"

}  // namespace standin
