/*
 * Finds opponents by asking the server, and keeps the player's ticket in the queue. Search and
 * SearchNear repeat their request, each time with the ticket from the answer before, until one
 * brings somebody; the lookups by id and for friends ask once and hold no ticket. The ticket lives
 * in a Place shared with the reader of the pending answer, so LeaveTicket can arrange that even a
 * ticket which arrives later is given back. SearchNear also needs the position from
 * LocationHelper, whose failures end the search as exceptions.
 */
#include "game/services/online/ready/opponent_searcher.h"

#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/services/sdk/device_bridges.h"
#include "game/services/server/endpoints.h"

namespace game {
namespace {

struct LastMatchingTime {
  double seconds = 0;
};

Endpoints::OptionalText UnlessEmpty(const std::string& text) {
  return text.empty() ? std::nullopt : Endpoints::OptionalText(text);
}

APIRequest LeaveRequest(PvPReadyType type, DeckKind deckKind, Endpoints::OptionalText ticket,
                        Endpoints::OptionalText pvpGroup) {
  using namespace Endpoints;
  using enum PvPReadyType;
  // These leave requests need the ticket and nothing else; QU also needs the deck kind, and FN
  // both that and the group.
  constexpr std::pair<PvPReadyType, APIRequest (*)(OptionalText)> BY_TICKET_ALONE[] = {
      {CM, PvPBattleClassMatchLeaveAPI}, {GM, PvPBattleGloryModeLeaveAPI},    {CS, PvPBattleColosseumLeaveAPI},
      {CP, PvPBattleCupLeaveAPI},        {CB, PvPBattleCustomBattleLeaveAPI}, {L1, PvPBattleSkarvelLeaveAPI},
      {L2, PvPBattleSkarvelLeaveAPI},    {L3, PvPBattleSkarvelLeaveAPI},      {RB, PvPBattleRoyalBattleLeaveAPI}};
  if (type == FN) return PvPBattleNearSearchLeaveAPI(deckKind, ticket, pvpGroup);
  if (type == QU) return PvPBattleQuickSearchLeaveAPI(deckKind, ticket);
  for (const auto& [known, leave] : BY_TICKET_ALONE) {
    if (known == type) return leave(ticket);
  }
  // A kind without a leave request yields a default one, where RequestFor throws.
  return {};
}

[[noreturn]] void FailToLocate(std::string message) {
  throw APIErrorException(APIError(APIStatus::LOCATION_INVALID, std::move(message)));
}

// The service stops however the lookup ends.
struct RunningLocationService {
  explicit RunningLocationService(float accuracy) { GamePlatform().device->StartLocation(accuracy); }
  RunningLocationService(const RunningLocationService&) = delete;
  ~RunningLocationService() { GamePlatform().device->StopLocation(); }
};

}  // namespace

double& PvPOpponentSearcher::MacthingTimeSeconds() {
  return LoopState<LastMatchingTime>().seconds;
}

PvPOpponentSearcher::PvPOpponentSearcher(OnlineClient client, double assetLastModified)
    : client_(std::move(client)), assetLastModified_(assetLastModified) {}

APIRequest PvPOpponentSearcher::RequestFor(const MatchingTerms& terms) const {
  using namespace Endpoints;
  // Read at each call, so an attempt sends the ticket that the answer before it brought.
  const OptionalText ticket = UnlessEmpty(place_->ticket), season = UnlessEmpty(terms.Season),
                     date = UnlessEmpty(terms.Date);
  const SearchDeck deck = terms.Deck.value_or(SearchDeck());
  const double assets = assetLastModified_;
  switch (terms.Type) {
    case PvPReadyType::QU:
      return PvPBattleQuickSearchAPI(ticket, deck, assets);
    case PvPReadyType::CM:
      return PvPBattleClassMatchAPI(ticket, deck.No, season, date, assets);
    case PvPReadyType::GM:
      return PvPBattleGloryModeAPI(ticket, deck.No, season, date, assets);
    case PvPReadyType::CS:
      return PvPBattleColosseumAPI(terms.AreaId, ticket, deck, assets);
    case PvPReadyType::CP:
      return PvPBattleCupAPI(terms.AreaId, deck.No, ticket, assets);
    case PvPReadyType::CB:
      return PvPBattleCustomBattleAPI(terms.AreaId, deck.No, ticket, assets);
    case PvPReadyType::L1:
    case PvPReadyType::L2:
    case PvPReadyType::L3:
      // A missing deck is sent as missing here, while the kinds above fall back on a default
      // SearchDeck.
      return PvPBattleSkarvelAPI(ticket, terms.Deck ? std::optional(deck.No) : std::nullopt, terms.DeckGroupNo,
                                 terms.Season, terms.Round, assets);
    case PvPReadyType::RB:
      return PvPBattleRoyalBattleAPI(ticket, terms.DeckGroupNo.value_or(0), terms.TermId, terms.Date, assets);
    default:
      throw std::invalid_argument("Nobody is matched for a battle of the kind " + std::string(EnumName(terms.Type)));
  }
}

// Until LeaveTicket the ticket is kept for the next request; afterwards it goes straight back.
void PvPOpponentSearcher::Place::Take(const JsonNode& answer) {
  const std::string told(answer["ticket"].Value());
  giveBack ? giveBack(told) : void(ticket = told);
}

void PvPOpponentSearcher::BeginSearch(DeckKind deckKind, std::string pvpGroup) {
  // A new Place for each search: an answer still due from the last one writes to its old Place and
  // cannot overwrite this ticket.
  place_ = std::make_shared<Place>();
  targetDeckKind_ = deckKind;
  pvpGroup_ = std::move(pvpGroup);
}

Task<MatchedOpponent> PvPOpponentSearcher::Search(MatchingTerms terms) {
  const bool isRanked = terms.Type == PvPReadyType::CM || terms.Type == PvPReadyType::GM;
  const float interval = isRanked ? RETRY_CLASS_MATCH_INTERVAL : RETRY_INTERVAL;
  // Only QU takes the kind from the deck; LeaveTicket needs it later for the leave request.
  BeginSearch(terms.Type == PvPReadyType::QU && terms.Deck ? terms.Deck->Kind : targetDeckKind_, pvpGroup_);
  const auto read = [place = place_](const JsonNode& data) {
    // Taken even when nobody was found, since the next request must carry it.
    place->Take(data);
    if (!data.Has("user_id")) return MatchedOpponent();
    return MatchedOpponent{std::make_shared<PvPBattleOpponentModel>(data), std::string(data["game_token"].Value())};
  };
  // Waits before each request, first for START_INTERVAL and then for the interval of the kind. A
  // failed request throws out of the loop, and the ticket stays in place_ until LeaveTicket.
  for (float seconds = START_INTERVAL;; seconds = interval) {
    co_await Delay(seconds);
    if (MatchedOpponent found = co_await client_.Ask(RequestFor(terms), read); found.Opponent) co_return found;
  }
}

Task<PvPBattleOpponentListModel> PvPOpponentSearcher::SearchNear(DeckKind deckKind, std::string pvpGroup) {
  constexpr float ACCURACY_IN_METRES = 500;
  BeginSearch(deckKind, pvpGroup);
  const auto read = [place = place_](const JsonNode& data) {
    place->Take(data);
    return PvPBattleOpponentListModel(data);
  };
  for (float seconds = START_INTERVAL;; seconds = RETRY_INTERVAL) {
    co_await Delay(seconds);
    // Asked anew for each attempt, so the position follows a player who moves.
    const engine::Location here = co_await LocationHelper::RetrieveLocation(ACCURACY_IN_METRES);
    if (PvPBattleOpponentListModel near = co_await client_.Ask(
            Endpoints::PvPBattleNearSearchAPI(deckKind, UnlessEmpty(place_->ticket), UnlessEmpty(pvpGroup),
                                              here.latitude, here.longitude, assetLastModified_),
            read);
        near.Count() > 0)
      co_return near;
  }
}

Task<PvPOpponentPtr> PvPOpponentSearcher::SearchUserUqId(DeckKind deckKind, const std::string& userUqId) const {
  return client_.Ask(Endpoints::PvPBattleIdSearchAPI(deckKind, userUqId, assetLastModified_),
                     [](const JsonNode& data) { return std::make_shared<PvPBattleOpponentModel>(data); });
}

Task<PvPBattleOpponentListModel> PvPOpponentSearcher::SearchFriendList(DeckKind deckKind) const {
  return client_.Ask(Endpoints::PvPBattleFriendAPI(deckKind, assetLastModified_), [](const JsonNode& data) {
    PvPBattleOpponentListModel friends(data);
    friends.ChangeIsFriends(true);
    return friends;
  });
}

void PvPOpponentSearcher::LeaveTicket(PvPReadyType type) {
  // Only the first call for a Place sets the function. It holds copies of what it needs, so it
  // still works once the fields below are cleared or the searcher is gone.
  if (!place_->giveBack) {
    place_->giveBack = [client = client_, type, kind = targetDeckKind_, group = pvpGroup_](const std::string& ticket) {
      LeaveMatchingTicket(client, type, kind, ticket, group);
    };
    // With ticket A held and a request under way that brings B, A goes back here and B as soon as
    // Take receives it.
    place_->giveBack(std::exchange(place_->ticket, ""));
  }
  targetDeckKind_ = DeckKind::UNKNOWN;
  pvpGroup_.clear();
}

void PvPOpponentSearcher::LeaveMatchingTicket(const OnlineClient& client, PvPReadyType type, DeckKind deckKind,
                                              const std::string& ticket, const std::string& pvpGroup) {
  // Without a ticket there is nothing to give back. No callback is passed, so nobody hears how the
  // request ends.
  if (!ticket.empty()) client.Send(LeaveRequest(type, deckKind, ticket, UnlessEmpty(pvpGroup)));
}

Task<engine::Location> LocationHelper::RetrieveLocation(float accuracyInMetres) {
  Device& device = *GamePlatform().device;
  if (!device.IsLocationAllowed()) {
    const std::vector<std::string> names{AndroidPermissionHelper::ACCESS_FINE_LOCATION,
                                         AndroidPermissionHelper::ACCESS_COARSE_LOCATION};
    const std::vector<bool> granted = co_await AndroidPermissionHelper::Check(names);
    // One of the two permissions is enough: fine refused and coarse granted counts 1 and passes.
    if (std::count(granted.begin(), granted.end(), true) == 0)
      FailToLocate("位置情報サービスが無効です。設定アプリで位置情報サービスを許可してください。");
  }

  // Started only after the permission check and alive until the return or a throw, so LastLocation
  // is read while the service still runs. An accuracy of zero or less means DEFAULT_ACCURACY.
  const RunningLocationService service(accuracyInMetres > 0 ? accuracyInMetres : DEFAULT_ACCURACY);
  // Counts waits of one second. From a start of 3 the counter goes to 2 and 1 and the loop
  // continues; the third wait brings it to 0 and ends in the time-out.
  for (int waits = MatchingTimeoutSetting::FriendNear - 5;
       device.GetLocationStatus() == LocationStatus::Initializing;) {
    co_await Delay(1);
    if (--waits > 0) continue;
    FailToLocate(
        "位置情報を取得できませんでした。タイムアウトしました。時間をおいてもう一度お試しください。\n\n"
        "端末の位置情報設定がオフの場合はオンにしてください。");
  }
  if (device.GetLocationStatus() == LocationStatus::Failed)
    FailToLocate("位置情報を取得できませんでした。設定アプリでこのアプリの位置情報サービスの設定を許可してください。");
  co_return device.LastLocation();
}

}  // namespace game
