#include "standin/older_worlds.h"

#include <iterator>

#include "engine/base/crypt.h"
#include "engine/base/message_pack.h"
#include "engine/base/number_text.h"
#include "standin/player.h"

namespace standin {
namespace {

void Rename(Store& store, const char* kind, const std::string& key, const char* newKind, const std::string& newKey) {
  const std::optional<std::string> value = store.Get(kind, key);
  if (value && !store.Get(newKind, newKey)) store.Put(newKind, newKey, *value);
  store.Erase(kind, key);
}

// Their last login has come into the midst of the record, whose members have no names.
struct PlayerWithoutLastLogin : Player {
  void Describe(Members& m) { DescribeWith(m, false); }
};

void KnowLastLogins(Store& store) {
  for (const std::string& id : store.Keys("player")) {
    const std::string record = store.Get("player", id).value();
    try {
      ReadMessagePack<Player>(BytesOf(record));
    } catch (const MessagePackError&) {
      const Player player = ReadMessagePack<PlayerWithoutLastLogin>(BytesOf(record));
      store.Put("player", id, TextOf(WriteMessagePack(player)));
    }
  }
}

void KeepFriendsAsDocuments(Store& store) {
  for (const std::string& id : store.Keys("friends")) Rename(store, "friends", id, "document friends", id);
}

void CountFromFirstDay(Store& store) {
  Rename(store, "first season", "", "world", "first day");
}

// In order. None is ever taken out or changed: the number of those that a world has behind it stands in it.
constexpr void (*STEPS[])(Store&) = {KnowLastLogins, KeepFriendsAsDocuments, CountFromFirstDay};

}  // namespace

NewerWorld::NewerWorld()
    : std::runtime_error("A newer version of the game has been used here. Update this one: it would lose what it does "
                         "not know.") {}

void BringUpToDate(Store& store) {
  constexpr int TODAY = std::size(STEPS);
  const int done = ReadNumber<int>(store.Get("world", "steps").value_or("0"));
  if (done > TODAY) throw NewerWorld();
  if (done == TODAY) return;
  Store::Transaction transaction(store);
  for (int step = done; step < TODAY; ++step) STEPS[step](store);
  store.Put("world", "steps", NumberText(TODAY));
  transaction.Commit();
}

}  // namespace standin
