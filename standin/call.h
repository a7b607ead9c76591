// One request to the game server, as the features see it, and the table of their paths.
#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/describe.h"
#include "standin/player.h"
#include "standin/request.h"
#include "standin/store.h"

namespace standin {

class PlayServer;

// The players and what is kept about them, at a moment. It does not know who asks: whatever tells something about a
// given player takes this and his id, and so tells everybody the same. What is changed is stored when the request ends.
class Records {
 public:
  Records(double now, Store& store, const Catalog& catalog)
      : now(now), requestTime(now), store(store), catalog(catalog) {}
  Records(const Records&) = delete;

  double now;  // Unix milliseconds: the request's time, or that of what is being settled (AtMoment)
  const double requestTime;
  Store& store;  // for what belongs to no player
  const Catalog& catalog;

  Player* Find(std::int64_t id);  // null when there is none
  Player& Get(std::int64_t id);   // refuses the request when there is none
  // What a feature keeps about somebody beside the Player, also about those of the lists: an object, empty at first.
  // Change it in place.
  JsonNode DocumentOf(const std::string& feature, std::int64_t id);
  // The same as a struct with Describe, whose members the stored object has by their names. A feature keeps its
  // documents in one of the two ways.
  template <class T>
  T& RecordOf(const std::string& feature, std::int64_t id) {
    return *static_cast<T*>(FindRecord(feature, id, ValueTypeOf<T>(), [] { return std::shared_ptr<void>(new T()); }));
  }
  // A player, or one of the lists (rivals.h). Whoever has deleted his account is gone for others, too: what ties them
  // to him is read as tied to nobody.
  bool Exists(std::int64_t id);
  JsonNode Existing(const JsonNode& people);  // of ids, or of entries with an "id", those of people who exist
  bool IsDeleted(std::string_view uqId) const { return store.Get("deleted uqid", uqId).has_value(); }

 protected:
  struct Document {
    JsonNode json;  // or a record:
    std::shared_ptr<void> record;
    const ValueType* type = nullptr;
    std::string stored;  // as it was read

    std::string Write() const;
  };

  void* FindRecord(const std::string& feature, std::int64_t id, const ValueType& type,
                   const std::function<std::shared_ptr<void>()>& make);

  std::map<std::int64_t, Player> players_;
  std::map<std::pair<std::string, std::int64_t>, Document> documents_;

 private:
  std::string StoredDocument(const std::string& feature, std::int64_t id);
};

// As long as it lives, it is that time for whoever looks at the records: what has ended is settled as of then, and a
// battle counts where it has begun. A moment that is still to come is now: a clock was ahead when it was noted.
class AtMoment {
 public:
  AtMoment(Records& records, double moment)
      : records_(records), now_(std::exchange(records.now, std::min(moment, records.requestTime))) {}
  ~AtMoment() { records_.now = now_; }
  AtMoment(const AtMoment&) = delete;

 private:
  Records& records_;
  const double now_;
};

class Call : public Records, public Request {
 public:
  Call(JsonNode data, double now, Store& store, const Catalog& catalog, std::string liveServer)
      : Records(now, store, catalog), Request(std::move(data)), liveServer(std::move(liveServer)) {}

  const std::string liveServer;
  const PlayServer* play = nullptr;  // who listens for invitations, and who is in a room

  Player& Me();        // whose session it carries
  JsonNode Changes();  // of what he owns, since the request began
  // The answer with all of them at its top, where the client looks for them. The server does this to each answer; a
  // feature that keeps one, to give it again, does so before.
  JsonNode WithChanges(const JsonNode& answer);
  void NoteGiven(std::string_view list, const JsonNode& item);  // to him, beside the Player; "profile_card_box"
  void Tell(const Gains& earlier);  // with the changes, although he has had them before this request
  JsonNode Document(const std::string& feature) { return DocumentOf(feature, Me().id); }

  Player& Add(Player player);
  void Delete(std::int64_t id);  // with all that is kept about him

  // Everybody else of whom something has been changed that a feature keeps.
  std::vector<std::int64_t> ChangedOthers() const;

  void SetCaller(Player& player);
  bool HasCaller() const { return me_ != nullptr; }
  void Save();

 private:
  friend class AsPlayer;

  Player* me_ = nullptr;
  std::optional<Player> before_;
  JsonNode given_ = JsonNode::Object();
};

// As long as it lives, the request is that player's: what he is given is his, and no news for who has asked.
class AsPlayer {
 public:
  AsPlayer(Call& call, Player& player);
  ~AsPlayer();
  AsPlayer(const AsPlayer&) = delete;

 private:
  Call& call_;
  Player* const me_;
  const std::optional<Player> before_;
  const JsonNode given_;
};

struct Route {
  std::function<JsonNode(Call&)> answer;  // gives the answer's "data"; a missing node is an empty object
  bool needsSession = true;
};
using Routes = std::map<std::string, Route, std::less<>>;  // by path, as "/deck/list"

}  // namespace standin
