// Asks the matching host for an opponent, again and again, with the ticket of its last answer.
//
// Every search is a task, which fails with an APIErrorException. Dropping it ends the search; it must not outlive its
// searcher. The ticket stays on the server until LeaveTicket.
#pragma once

#include <optional>
#include <string>

#include "engine/device/device.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/models/online/pvp_opponent.h"
#include "game/services/online/ready/online_client.h"
#include "game/services/server/request_values.h"

namespace game {

// Seconds that the search screens count down.
namespace MatchingTimeoutSetting {
inline constexpr int ClassMatch = 30, QuickBattle = 30, Colosseum = 30, FriendNear = 40;
}

// What the server pairs by. Each kind of battle sends some of it.
struct MatchingTerms {
  PvPReadyType Type = PvPReadyType::QU;
  std::optional<Endpoints::SearchDeck> Deck = {};
  std::optional<int> DeckGroupNo = {};
  std::string AreaId = {}, Season = {}, Date = {}, TermId = {};
  int Round = 0;
};

struct MatchedOpponent {
  PvPOpponentPtr Opponent;
  std::string GameToken;  // of a series of royal battles
};

class PvPOpponentSearcher {
 public:
  static constexpr float START_INTERVAL = 0.5f, RETRY_INTERVAL = 4, RETRY_CLASS_MATCH_INTERVAL = 3;  // seconds

  static double& MacthingTimeSeconds();  // that the last successful search took

  PvPOpponentSearcher(OnlineClient client, double assetLastModified);

  Task<MatchedOpponent> Search(MatchingTerms terms);  // for the kinds that are matched automatically
  Task<PvPBattleOpponentListModel> SearchNear(DeckKind deckKind, std::string pvpGroup);  // until somebody is near
  Task<PvPOpponentPtr> SearchUserUqId(DeckKind deckKind, const std::string& userUqId) const;
  Task<PvPBattleOpponentListModel> SearchFriendList(DeckKind deckKind) const;

  const std::string& Ticket() const { return place_->ticket; }  // empty: none is held
  void LeaveTicket(PvPReadyType type);                          // and one that is still on its way
  static void LeaveMatchingTicket(const OnlineClient& client, PvPReadyType type, DeckKind deckKind,
                                  const std::string& ticket, const std::string& pvpGroup);

 private:
  // Of one search in the server's queue. Answers keep it, also those that come when the search is over.
  struct Place {
    std::string ticket{};
    std::function<void(const std::string& ticket)> giveBack{};  // once the search has been left

    void Take(const JsonNode& answer);
  };
  void BeginSearch(DeckKind deckKind, std::string pvpGroup);
  APIRequest RequestFor(const MatchingTerms& terms) const;

  OnlineClient client_;
  double assetLastModified_;
  std::shared_ptr<Place> place_ = std::make_shared<Place>();
  DeckKind targetDeckKind_ = DeckKind::UNKNOWN;
  std::string pvpGroup_;
};

namespace LocationHelper {
inline constexpr float DEFAULT_ACCURACY = 10;
Task<engine::Location> RetrieveLocation(float accuracyInMetres);  // fails with LOCATION_INVALID, and tells why
}  // namespace LocationHelper

}  // namespace game
