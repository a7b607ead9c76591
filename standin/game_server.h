// The game server and the matching host without their network: a request's body in, its answer out. For one thread at
// a time.
#pragma once

#include <string>
#include <string_view>

#include "game/services/server/ciphers.h"
#include "standin/call.h"
#include "standin/faults.h"

namespace standin {

class GameServer {
 public:
  GameServer(const std::string& file, const Catalog& catalog, PayloadCipher cipher, double now);

  std::string cardMasterUrl, skinMasterUrl, liveServer;
  const PlayServer* play = nullptr;

  JsonNode Open(std::string_view path, std::string_view body) const;  // what is asked; raises a Refusal

  // The whole answer, not enciphered yet. Each request is one transaction of the store.
  JsonNode Answer(std::string_view path, std::string_view body, const Faults& faults, double now);
  JsonNode Envelope(APIStatus status, const Faults& faults, double now) const;  // an answer without data

  // For the servers beside it, which know a player without his session: one transaction of the store, too. Raises a
  // Refusal when there is no such player.
  JsonNode ActFor(std::int64_t playerId, double now, const std::function<JsonNode(Call&)>& act);

  // He reads it in the game, from wherever he came to it: the deed "page news".
  void CountPage(std::string_view page, std::string_view session, double now);

  std::string PageNow(std::string_view html, double now);  // terms.h

  bool IsSessionOf(std::string_view session, std::string_view userId, double now);
  void ExpireSessions();

 private:
  // One transaction of the store. Whoever answers nothing has changed nothing.
  JsonNode Transact(const JsonNode& data, double now, const std::function<JsonNode(Call&)>& act);
  JsonNode RunOnce(Call& call, std::string_view path, const Route& route);

  Store store_;
  const Catalog& catalog_;
  const PayloadCipher cipher_;
  const Routes routes_;
};

}  // namespace standin
