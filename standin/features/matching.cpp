// Who plays online against whom: the queues of the matching host, the search for a known player, and both decks.
//
// In this small world everybody is everybody's neighbour.
#include <cmath>

#include "engine/base/crypt.h"
#include "engine/base/number_text.h"
#include "game/definitions/app/app_model.h"
#include "standin/computer_player.h"
#include "standin/features/class_match.h"
#include "standin/features/colosseum.h"
#include "standin/features/cups.h"
#include "standin/features/decks.h"
#include "standin/features/features.h"
#include "standin/features/series.h"
#include "standin/features/tournaments.h"
#include "standin/play/play_server.h"

namespace standin {
namespace {

constexpr int POLLS_FOR_OTHERS = 5;         // some 16 seconds, if anybody else is connected
constexpr double TICKET_LIFE = 10'000;      // after its last poll
constexpr double INVITATION_COMES = 8'000;  // to whoever has been named to another, unless that one is gone
constexpr double SILENCE_IS_KEPT = 60'000;  // of whoever has been named and did not fight
constexpr double MATCHES_ARE_KEPT = 600'000, ACCEPTANCES_ARE_KEPT = 7 * 86'400'000.0;

// --- Players

bool IsListening(const Call& call, std::int64_t id) {
  return call.play && call.play->IsListening(NumberText(id));
}

// {"percent", "run"} of how he has fared against the computer. world/handicap.json may say how he begins.
Handicap HandicapOf(Call& call) {
  const JsonNode known = call.Document("against computer");
  const JsonNode& from = known.Has("percent") ? known : call.catalog.Json("handicap.json");
  const Handicap usual;
  return {AppModel::ParseJSONValue(from, "percent", usual.percent), AppModel::ParseJSONValue(from, "run", usual.run)};
}

Challenge ChallengeOf(Call& call, std::string_view type) {
  Challenge challenge{.rule = DeckRule(call, type, call.Text("deck_kind", "")), .percent = HandicapOf(call).percent};
  const JsonNode deck = Decks::Brought(call, challenge.rule["deck_kind"].Value());
  for (const JsonNode& card : deck["deck_card"].Items())
    challenge.deck.push_back({std::string(card["card_id"].Value()), ReadNumber<int>(card["level"].Value())});
  return challenge;
}

// One of the computer's own players, or somebody of the lists, for whom it plays.
JsonNode ComputerJson(Call& call, std::int64_t id, const Challenge& challenge) {
  const std::int64_t player = ComputerPlayer::Is(call.catalog, id) ? id : ComputerPlayer::IdAt(call.catalog, id);
  JsonNode cards = JsonNode::Array();
  for (const OwnedCard& card : ComputerPlayer::DeckFor(call.catalog, player, challenge))
    cards.Add(card.Json().Set("ownership", "own"));
  return OpponentJson(call, id)
      .Set("is_npc", true)
      .Set("npc_deck_token", "deck-of-" + NumberText(id))
      .Set("npc_deck", JsonNode::Object({{"deck_no", 1}, {"name", ""}, {"deck_card", cards}}))
      .Set("class_match_class_id", ClassMatchStatusOf(call)["class_id"]);  // he is of the caller's own class
}

// All but the caller.
std::vector<std::int64_t> Others(Call& call, std::string_view kind) {
  std::vector<std::int64_t> ids;
  for (const std::string& key : call.store.Keys(kind)) ids.push_back(ReadNumber<std::int64_t>(key));
  std::erase(ids, call.Me().id);
  return ids;
}

// --- Tickets: {"ticket", "queue", "polls", "until", "named_until", "group"}, one for each player

JsonNode TicketOf(Call& call, std::int64_t id) {
  const std::optional<std::string> stored = call.store.Get("ticket", NumberText(id));
  const JsonNode ticket = stored ? JsonNode::Parse(*stored) : JsonNode();
  return ticket && ReadNumber<double>(ticket["until"].Value()) > call.now ? ticket : JsonNode();
}

void Keep(Call& call, std::int64_t id, const JsonNode& ticket) {
  call.store.Put("ticket", NumberText(id), ticket.Write(), call.now + TICKET_LIFE);
}

bool IsNamed(const Call& call, const JsonNode& ticket) {
  return ticket.Has("named_until") && call.now < ReadNumber<double>(ticket["named_until"].Value());
}

// In which somebody searches. His invitation does not tell it.
std::string EventOf(const Call& call) {
  for (const char* key : {"colosseum_id", "cup_id", "custom_battle_id"})
    if (call.Has(key)) return call.Text(key);
  return "";
}

std::string PairKey(Call& call, std::int64_t guest) {
  return NumberText(call.Me().id) + " " + NumberText(guest);
}

// The caller is told of him, and will invite him.
void Name(Call& call, std::int64_t id) {
  Keep(call, id, TicketOf(call, id).Clone().Set("named_until", call.now + INVITATION_COMES));
  call.store.Put("match", PairKey(call, id), EventOf(call), call.now + MATCHES_ARE_KEPT);
  call.store.Put("unanswered", PairKey(call, id), NumberText(call.now), call.now + SILENCE_IS_KEPT);
}
bool WasSilent(Call& call, std::int64_t id) {
  const std::optional<std::string> named = call.store.Get("unanswered", PairKey(call, id));
  return named && std::abs(call.now - ReadNumber<double>(*named)) < SILENCE_IS_KEPT;
}

// Those wait in one queue who ask the same path about the same event. Two who have chosen their decks can only fight
// with decks of one kind; whoever is found nearby is invited, and chooses then.
std::string QueueOf(const Call& call, const std::string& path) {
  std::string queue = path;
  for (const char* key : {"colosseum_id", "cup_id", "custom_battle_id", "round", "term_id", "pvp_group"})
    queue += " " + call.Text(key, "");
  if (path == "nearsearch") return queue;
  const std::string kind = call.Text("deck_kind", "");
  return queue + " " + (kind.empty() ? "normal" : kind);
}

JsonNode RenewTicket(Call& call, const std::string& path) {
  JsonNode ticket = TicketOf(call, call.Me().id);
  if (!ticket || ticket["ticket"].Value() != call.Text("ticket", "")) {
    const std::string text = ToHex(Md5(NumberText(call.Me().id) + " " + NumberText(call.now)));
    ticket = JsonNode::Object({{"ticket", text}, {"queue", QueueOf(call, path)}, {"polls", 0}});
  }
  ticket.Set("polls", ReadNumber<int>(ticket["polls"].Value()) + 1).Set("until", call.now + TICKET_LIFE);
  if (call.Has("deck_group_no")) ticket.Set("group", call.Int("deck_group_no"));
  Keep(call, call.Me().id, ticket);
  return ticket;
}

// Partners fight their colosseum side by side, each his own battles.
bool CanMeet(Call& call, std::int64_t id) {
  return IsListening(call, id) && !IsPartner(call, call.Text("colosseum_id", ""), id);
}

std::vector<std::int64_t> WaitingWith(Call& call, const JsonNode& mine) {
  std::vector<std::int64_t> ids = Others(call, "ticket");
  std::erase_if(ids, [&](std::int64_t id) {
    const JsonNode ticket = TicketOf(call, id);
    return ticket["queue"].Value() != mine["queue"].Value() || IsNamed(call, ticket) || !CanMeet(call, id);
  });
  return ids;
}

// Of them. Nobody is kept from others by one who searches and never plays: the computer plays him then.
std::vector<std::int64_t> OpponentsFor(Call& call, const JsonNode& mine) {
  std::vector<std::int64_t> ids = WaitingWith(call, mine);
  std::erase_if(ids, [&](std::int64_t id) { return WasSilent(call, id); });
  return ids;
}

// Nobody is there who could begin to search, too.
bool IsAlone(Call& call) {
  return std::ranges::none_of(Others(call, "player"), [&](std::int64_t id) { return CanMeet(call, id); });
}

std::string TypeOf(const Call& call, const std::string& queue) {
  static const std::map<std::string, std::string> types = {{"classmatch", "CM"}, {"glorymode", "GM"},
                                                           {"cup", "CP"},        {"custombattle", "CB"},
                                                           {"colosseum", "CS"},  {"royalbattle", "RB"}};
  if (queue == "skarvel") return "L" + call.Text("round");
  const auto known = types.find(queue);
  return known == types.end() ? "QU" : known->second;
}

// Only one of a pair learns of the other, and invites him; the other polls on in vain.
JsonNode Match(Call& call, const std::string& path) {
  RequireOpen(call, TypeOf(call, path));
  const JsonNode mine = RenewTicket(call, path);
  const bool takesDeckGroups = IsOfSeries(TypeOf(call, path));
  const std::vector<std::int64_t> waiting = takesDeckGroups ? WaitingWith(call, mine) : OpponentsFor(call, mine);
  JsonNode answer = JsonNode::Object();
  if (IsNamed(call, mine)) return answer.Set("ticket", mine["ticket"]);

  if (!waiting.empty()) {
    const JsonNode his = TicketOf(call, waiting.front());
    Name(call, waiting.front());
    answer = OpponentJson(call, waiting.front());
    if (takesDeckGroups) {
      answer.Set("game_token", mine["ticket"]);
      MatchForSeries(call, std::string(mine["ticket"].Value()), TypeOf(call, path), waiting.front(),
                     call.Int("deck_group_no"), ReadNumber<int>(his["group"].Value()));
    }
  } else if (!takesDeckGroups && (ReadNumber<int>(mine["polls"].Value()) >= POLLS_FOR_OTHERS || IsAlone(call))) {
    const auto battles = ReadNumber<std::int64_t>(BattleTallyOf(call, call.Me().id)["battle_count"].Value());
    const std::int64_t rival = path == "custombattle" ? TournamentRival(call, battles) : 0;
    answer = ComputerJson(call, rival > 0 ? rival : ComputerPlayer::IdAt(call.catalog, battles),
                          ChallengeOf(call, TypeOf(call, path)));
  }
  if (answer.Has("user_id")) call.store.Erase("ticket", NumberText(call.Me().id));
  return answer.Set("ticket", mine["ticket"]);
}

JsonNode LeaveQueue(Call& call) {
  if (TicketOf(call, call.Me().id)["ticket"].Value() == call.Text("ticket"))
    call.store.Erase("ticket", NumberText(call.Me().id));
  return {};
}

// --- Players whom one chooses oneself

JsonNode ListOf(Call& call, const std::vector<std::int64_t>& ids) {
  JsonNode opponents = JsonNode::Array();
  for (const std::int64_t id : ids) opponents.Add(OpponentJson(call, id));
  return JsonNode::Object({{"opponent", opponents}});
}

JsonNode NearSearch(Call& call) {
  const JsonNode mine = RenewTicket(call, "nearsearch");
  return ListOf(call, WaitingWith(call, mine)).Set("ticket", mine["ticket"]);
}

// Whoever searches is left alone: an invitation would end his search.
JsonNode Friends(Call& call) {
  std::vector<std::int64_t> ids = FriendsOf(call, call.Me().id);
  std::erase_if(ids, [&](std::int64_t id) { return !IsListening(call, id) || TicketOf(call, id); });
  return ListOf(call, ids);
}

JsonNode IdSearch(Call& call) {
  return OpponentJson(call, IdOfUqId(call, call.Text("user_uqid")));
}

JsonNode Opponent(Call& call) {
  const std::int64_t id = call.Id("user_id");
  if (!call.Flag("opponent_is_npc")) return OpponentJson(call, id);
  if (!Rivals::Has(call.catalog, id)) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};
  return ComputerJson(call, id, {});
}

// --- Decks

JsonNode FullDeck(Call& call, Player& owner, std::string_view numberKey) {
  const int groupNo = call.Int("opponent_group_no", 0);
  const OwnedDeck& deck = owner.Deck(call.Text("deck_kind"), call.Int(numberKey), groupNo);
  if (deck.cardUqIds.empty()) throw Refusal{APIStatus::ERRORS_DECK_NOSUCHDECK};
  return WithBorrowedCards(call, owner.id, owner.DeckJson(deck));
}

// Only whoever has agreed to fight him sees it, and he himself.
JsonNode OpponentsDeck(Call& call) {
  Player& owner = call.Get(call.Id("opponent_user_id"));
  const std::string me = NumberText(call.Me().id), his = NumberText(owner.id);
  if (call.play && me != his && !call.play->Accepted(his, me) && !call.play->Accepted(me, his))
    throw Refusal{APIStatus::ERRORS_START_STRANGER};
  return FullDeck(call, owner, "opponent_deck_no");
}

// --- Boards: those of the fixed list. The flat board, "0", is its first.

JsonNode BoardDetails(Call& call) {
  const JsonNode& all = call.catalog.FixedAnswers().at("/common/getboard")["board"];
  JsonNode boards = JsonNode::Array();
  for (const std::string& id : call.Texts("board_id")) {
    if (id == "0") boards.Add(all[0].Clone().Set("id", id));
    for (const JsonNode& board : all.Items()) {
      if (board["id"].Value() == id) boards.Add(board);
    }
  }
  if (boards.Count() == 0) throw Refusal{APIStatus::PARAMETER_INVALID};
  return JsonNode::Object({{"board", boards}});
}

}  // namespace

JsonNode OpponentJson(Call& call, std::int64_t id) {
  JsonNode person = PersonJson(call, id);
  if (person.Has("deleted")) return person;
  person.Set("profile_card", ProfileCardsOf(call, person)[std::size_t{0}]);
  return person.Set("play_server", call.play ? call.play->PlayUrl() : "").Set("realtime", IsListening(call, id));
}

std::string UseAcceptance(Call& call, std::int64_t guest, std::string_view type, std::string_view pvpType) {
  if (!call.play) return "";
  const auto meeting = call.play->Accepted(NumberText(guest), NumberText(call.Me().id));
  if (!meeting) throw Refusal{APIStatus::ERRORS_START_STRANGER};
  const PlayRooms::Invitation& said = meeting->invitation;
  const bool isChosen = pvpType.starts_with('F');  // by the caller, among friends and neighbours
  const bool isAgreed = said.type == type && said.pvpType == pvpType && said.group == call.Text("pvp_group", "") &&
                        said.deckKind == call.Text("owner_deck_kind", said.deckKind) &&
                        said.deckKind == call.Text("opponent_deck_kind", said.deckKind) &&
                        (isChosen || call.store.Get("match", PairKey(call, guest)) == EventOf(call));
  if (!isAgreed || call.store.Get("used acceptance", meeting->id)) throw Refusal{APIStatus::ERRORS_START_STRANGER};
  call.store.Put("used acceptance", meeting->id, "", call.now + ACCEPTANCES_ARE_KEPT);
  for (const char* kind : {"match", "unanswered"}) call.store.Erase(kind, PairKey(call, guest));
  return meeting->id;
}

void CountAgainstComputer(Call& call, bool hasWon) {
  const Handicap next = HandicapOf(call).After(hasWon);
  call.Document("against computer").Set("percent", next.percent).Set("run", next.run);
}

JsonNode MatchPartner(Call& call) {
  const JsonNode mine = RenewTicket(call, "tagquicksearch");
  JsonNode answer = JsonNode::Object({{"ticket", mine["ticket"]}});
  const std::vector<std::int64_t> waiting = WaitingWith(call, mine);
  if (IsNamed(call, mine) || waiting.empty()) return answer;
  Name(call, waiting.front());
  call.store.Erase("ticket", NumberText(call.Me().id));
  return answer.Set("partner", waiting.front())
      .Set("match_token", mine["ticket"])
      .Set("play_server", call.play->PlayUrl());
}

void AddMatchingRoutes(Routes& routes) {
  for (const std::string queue :
       {"quicksearch", "classmatch", "glorymode", "colosseum", "cup", "custombattle", "skarvel", "royalbattle"}) {
    routes["/pvpbattle/" + queue] = {[queue](Call& call) { return Match(call, queue); }};
    routes["/pvpbattle/" + queue + "leave"] = {LeaveQueue};
  }
  routes["/colosseum/tagquicksearchleave"] = {LeaveQueue};
  routes["/common/getboarddetail"] = {BoardDetails, false};
  routes["/pvpbattle/nearsearch"] = {NearSearch};
  routes["/pvpbattle/nearsearchleave"] = {LeaveQueue};
  routes["/pvpbattle/friend"] = {Friends};
  routes["/pvpbattle/idsearch"] = {IdSearch};
  routes["/pvpbattle/opponent"] = {Opponent};
  routes["/pvpbattle/deck"] = {[](Call& call) { return FullDeck(call, call.Me(), "deck_no"); }};
  routes["/pvpbattle/opponentdeck"] = {OpponentsDeck};
}

}  // namespace standin
