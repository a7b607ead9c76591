// An online battle from its start until both players have registered it. The server sees no move: the first result
// holds, and gives both what is theirs. A battle that both have left at once is played out by whoever comes back first.
// Whoever went on alone tells how it has ended, however late.
#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/record_text.h"
#include "game/definitions/decks/room_kinds.h"
#include "standin/deck_judge.h"
#include "standin/features/championship.h"
#include "standin/features/class_match.h"
#include "standin/features/colosseum.h"
#include "standin/features/cups.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/features/royal_battle.h"
#include "standin/features/series.h"
#include "standin/features/tournaments.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/play/play_server.h"
#include "standin/series.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr double MINUTE = 60'000, DAY = 24 * 60 * MINUTE;
constexpr double TOLD_ARE_KEPT = 7 * DAY, OTHERS_ARE_KEPT = 365 * DAY;
constexpr double SILENCE_OF_THE_GONE = 2 * MINUTE;  // those who play ask every 45 seconds
// Whoever cannot play a battle out, for want of its snapshot, asks again and again.
constexpr int MOST_REQUESTS_TO_PLAY_OUT = 8;

struct OnlinePay {
  int gold, exp, battleCoins;
};
constexpr OnlinePay WINNERS_PAY{600, 30, 3}, LOSERS_PAY{200, 10, 1};

struct Fighter {
  std::int64_t id = 0;
  int deckNo = 1;
  double lastHeard = 0;
  bool hasLeft = false;                    // the board
  bool playsAlone = false;                 // he was still on the board when the other came back from it
  bool isAccused = false;                  // of a move against the rules: he wins nothing
  bool isVoid = false;                     // for him: he cannot tell how it has ended
  int requestsToPlayOut = 0;               // to him, who has come back
  bool hasRegistered = false;              // the result
  std::optional<bool> offersFriendship{};  // as his registration has told
  JsonNode answer{};                       // that he gets when he does: missing until the battle has ended
  Gains gains{};                           // of which it tells him

  void Describe(Members& m) {
    m("id", id)("deck_no", deckNo)("last_heard", lastHeard)("has_left", hasLeft)("has_registered", hasRegistered);
    m("answer", answer)("gains", gains)("offers_friendship", offersFriendship);
    m("plays_alone", playsAlone)("accused", isAccused)("void", isVoid)("requests_to_play_out", requestsToPlayOut);
  }
};

struct OnlineBattle {
  std::string no, type, colosseumId{}, tournamentId{}, room{};
  double startTime = 0;
  bool isAgainstComputer = false;
  Fighter owner{}, opponent{};
  std::string winner{};  // "owner", "opponent" or, of a void one, "nobody"; empty until its end

  void Describe(Members& m) {
    m("no", no)("type", type)("colosseum_id", colosseumId)("tournament", tournamentId)("room", room);
    m("start_time", startTime);
    m("is_npc", isAgainstComputer)("owner", owner)("opponent", opponent)("winner", winner);
  }

  bool IsVoidFor(const Fighter& fighter) const { return winner == "nobody" || fighter.isVoid; }
  Fighter& Of(std::int64_t playerId) { return owner.id == playerId ? owner : opponent; }
  Fighter& Against(const Fighter& fighter) { return &fighter == &owner ? opponent : owner; }
  std::string_view NameOf(const Fighter& fighter) const { return &fighter == &owner ? "owner" : "opponent"; }
};

// A registration's answer, before anything is added.
JsonNode NothingGiven() {
  return JsonNode::Object({{"is_friend", false}});
}

OnlineBattle Read(const std::string& stored) {
  return ReadRecord<OnlineBattle>(JsonNode::Parse(stored));
}

// Refuses one that is unknown or not the caller's.
OnlineBattle Numbered(Call& call, std::string_view no) {
  const std::optional<std::string> stored = call.store.Get("online battle", no);
  if (!stored) throw Refusal{APIStatus::ERRORS_PVPBATTLE_EXPIRED};
  OnlineBattle battle = Read(*stored);
  if (battle.Of(call.Me().id).id != call.Me().id) throw Refusal{APIStatus::ERRORS_REGIST_STRANGER};
  return battle;
}

void Save(Call& call, const OnlineBattle& battle) {
  const bool isTold = battle.owner.hasRegistered && (battle.isAgainstComputer || battle.opponent.hasRegistered);
  call.store.Put("online battle", battle.no, WriteRecord(battle),
                 call.now + (isTold ? TOLD_ARE_KEPT : OTHERS_ARE_KEPT));
}

// The caller's next main scene need not ask about it.
void Close(Call& call, const OnlineBattle& battle) {
  if (OpenOnlineBattleOf(call) == battle.no) call.store.Erase("open online battle", NumberText(call.Me().id));
}

double Since(const Call& call, double time) {
  return call.now - Happened(time, call.now);
}

bool IsInRoom(const Call& call, const OnlineBattle& battle, const Fighter& fighter) {
  return call.play && call.play->IsInRoom(NumberText(fighter.id), battle.room);
}

// Whoever has come back need not wait for him.
bool IsGone(const Call& call, const OnlineBattle& battle, const Fighter& other) {
  if (battle.isAgainstComputer || other.isAccused || (other.hasLeft && !other.playsAlone)) return true;
  if (Since(call, battle.startTime) > LONGEST_BATTLE) return true;
  return !IsInRoom(call, battle, other) && Since(call, other.lastHeard) > SILENCE_OF_THE_GONE;
}

// Nobody plays out a game of a series, and its main scene never asks for penalties.
void EndIfVoid(Call& call, OnlineBattle& battle) {
  if (battle.winner.empty() && IsOfSeries(battle.type) && EndSeriesIfLeft(call)) battle.winner = "nobody";
}

// As the client calls it. Whoever has come back plays out what nobody else does, but takes no victory from one who had
// gone on without him.
std::string StateFor(const Call& call, OnlineBattle& battle, Fighter& own) {
  Fighter& other = battle.Against(own);
  if (battle.winner.empty() && own.hasLeft && !own.isVoid) {
    other.playsAlone = other.playsAlone || IsInRoom(call, battle, other);
    if (!IsGone(call, battle, other)) return "unsettled";
    const bool canPlayOut = !own.isAccused && (other.isAccused || !other.playsAlone);
    own.isVoid = !canPlayOut || ++own.requestsToPlayOut > MOST_REQUESTS_TO_PLAY_OUT;
    if (!own.isVoid) return "noplayer_nopenalty";
  }
  if (battle.IsVoidFor(own)) return "noplayer_nogame";
  return battle.winner.empty() ? "unsettled" : battle.winner + "_win";
}

// --- What it costs

// The page of such battles, with "stamina" and the "bonus" that may halve it. Practice has none.
JsonNode PageOf(const Call& call, std::string_view type) {
  const Catalog& world = call.catalog;
  const auto event = [&](const char* menu, const char* id) {
    for (const JsonNode& each : world.Json("versus.json")["menu"][menu]["event"].Items())
      if (each[id].Value() == call.Text(id, "")) return each;
    throw Refusal{APIStatus::PARAMETER_INVALID};
  };
  if (type == "CM" || type == "GM") return world.Json("class_match.json");
  if (type == "CP") return event("cup", "cup_id");
  if (type == "CS") return event("colosseum", "colosseum_id");
  if (type == "CB") return world.Json("tournaments.json");
  if (type == "RB") return world.Json("royal_battle.json");
  return type.starts_with('L') ? world.Json("championship.json")["round"][type.substr(1)] : JsonNode();
}

// The player has seen the price before the search: what was in force then still counts.
bool IsHalved(const Call& call, const JsonNode& bonuses) {
  constexpr double BEFORE_THE_SEARCH = MINUTE, LONGEST_SEARCH = MINUTE;
  const double search = std::clamp(call.Real("matching_time_sec", 0) * 1000, 0.0, LONGEST_SEARCH);
  const std::vector<std::string> named = call.Has("bonus") ? call.Texts("bonus") : std::vector<std::string>();
  return std::ranges::any_of(Held(call, bonuses).Items(), [&](const JsonNode& bonus) {
    const auto time = [&](const char* key) { return ReadNumber<double>(bonus[key].Value()); };
    return bonus["bonus_type"].Value() == "SH" && std::ranges::count(named, bonus["bonus_id"].Value()) > 0 &&
           time("from_time") <= call.now && call.now - search - BEFORE_THE_SEARCH <= time("to_time");
  });
}

// --- Who may fight

}  // namespace

JsonNode DeckRule(Call& call, std::string_view type, const std::string& offered) {
  const JsonNode page = type == "CB" ? TournamentRule(call) : PageOf(call, type);
  const std::string kind = type == "CM"            ? "class_match"
                           : type == "GM"          ? "glory_mode"
                           : type == "CP"          ? "cup"
                           : page.Has("deck_kind") ? std::string(page["deck_kind"].Value())
                           : offered.empty()       ? "normal"  // a lent deck is of no kind
                                                   : offered;
  if (!offered.empty() && kind != offered) throw Refusal{APIStatus::ERRORS_PVPBATTLE_INVALIDDECKKIND};
  JsonNode rule = RuleOfKind(call.catalog, kind).Set("deck_kind", kind);
  if (type != "CB" && type != "L1" && type != "L2") return rule;
  JsonNode bans = JsonNode::Array();
  for (const JsonNode& list : {rule["ban_card_id"], page["ban_card_id"]})
    for (const JsonNode& id : list.Items()) bans.Add(id);
  for (const JsonMember& member : page.Members()) rule.Set(member.Key(), member.value);
  return rule.Set("ban_card_id", bans);
}

namespace {

// A battle names the event of its mode, and none of another one; only a game of a series names that.
void RequireOneMode(const Call& call, const std::string& type) {
  using enum game::PvPReadyType;
  constexpr std::pair<const char*, std::string_view> EVENTS[] = {
      {"colosseum_id", "CS"}, {"cup_id", "CP"}, {"custom_battle_id", "CB"}};
  if (EnumNamed<game::PvPReadyType>(type).value_or(UNKNOWN) <= SLEEPING)
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_NOSUCHTYPE};
  const auto isOthers = [&](const auto& event) { return call.Has(event.first) != (event.second == type); };
  if (std::ranges::any_of(EVENTS, isOthers) || call.Has("game_no") != IsOfSeries(type))
    throw Refusal{APIStatus::PARAMETER_INVALID};
}

// The deck that the request names for that side. Lent ones need no judge, and are for practice.
void JudgeSide(Call& call, const std::string& side, Player& player) {
  if (const std::string key = side + "_trial_deck_id"; call.Has(key)) {
    if (PageOf(call, call.Text("pvp_type"))) throw Refusal{APIStatus::ERRORS_PVPBATTLE_TRIALDECKNOTAVAILABLE};
    const auto isNamed = [id = call.Text(key)](const auto& row) { return row.at(0) == id; };
    if (std::ranges::none_of(call.catalog.Table("trial_decks.txt"), isNamed))
      throw Refusal{APIStatus::ERRORS_DECK_NOSUCHDECK};
    return;
  }
  const std::string kind = call.Text(side + "_deck_kind");
  const JsonNode rule = DeckRule(call, call.Text("pvp_type"), kind);
  const JsonNode deck =
      WithBorrowedCards(call, player.id, player.DeckJson(player.Deck(kind, call.Int(side + "_deck_no"))));
  std::vector<std::string> cardIds;
  for (const JsonNode& card : deck["deck_card"].Items()) cardIds.emplace_back(card["card_id"].Value());
  JudgeDeck(call.catalog, cardIds, rule);
}

// --- From the start to the result

// How a player stands in the mode that is to be fought; nothing where it has no places.
JsonNode StandingIn(Call& call, std::string_view type, std::int64_t playerId) {
  if (type == "GM") return GloryStandingOf(call, playerId);
  if (type == "CP") return CupStandingOf(call, playerId);
  if (type == "CB") return TournamentStandingOf(call, playerId);
  return type.starts_with('L') ? ChampionshipStandingOf(call, playerId) : JsonNode();
}

JsonNode StartJson(Call& call, std::string_view no, std::string_view type, std::int64_t owner, std::int64_t opponent) {
  const JsonNode stamps =
      JsonNode::Object({{"owner", StampSetsOf(call, owner)}, {"opponent", StampSetsOf(call, opponent)}});
  const JsonNode& world = call.catalog.Json("versus.json");
  JsonNode json = JsonNode::Object({{"pvp_battle_no", no},
                                    {"stamp_set", stamps},
                                    {"owner_demo_asset_id", world["opening_film"]},
                                    {"opponent_demo_asset_id", world["opening_film"]},
                                    {"challenge_list", world["challenge_list"]}});
  for (const auto& [side, id] : {std::pair{"owner_", owner}, {"opponent_", opponent}}) {
    if (!call.Find(id) && type != "CB") continue;  // elsewhere those whom the computer plays have no places
    for (const JsonMember& member : StandingIn(call, type, id).Members())
      json.Set(side + std::string(member.Key()), member.value);
  }
  return json;
}

JsonNode StartOnline(Call& call) {
  const std::int64_t me = call.Me().id, other = call.Id("opponent_user_id");
  const std::string type = call.Text("pvp_type");
  const bool isComputer = call.Flag("opponent_is_npc");
  Player* person = isComputer ? nullptr : call.Find(other);
  if (other == me || (isComputer ? call.Find(other) || !Rivals::Has(call.catalog, other) : !person))
    throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};
  RequireOneMode(call, type);

  const std::string next =
      NumberText(ReadNumber<std::int64_t>(call.store.Get("last", "online battle").value_or("100000")) + 1);
  const std::string no = BeginGameOfSeries(call, next);
  if (no != next) return StartJson(call, no, type, me, other);
  std::string room;
  if (!IsOfSeries(type)) {
    if (person) room = UseAcceptance(call, other, "pvp", type);
    for (Player* player : {&call.Me(), person}) {
      if (!player) continue;
      const AsPlayer him(call, *player);
      LeaveLastBattle(call);
      RequireOpen(call, type);
    }
    JudgeSide(call, "owner", call.Me());
    if (person) JudgeSide(call, "opponent", *person);
    TakeStamina(call, type, other);
  }
  call.store.Put("last", "online battle", no);
  const auto fighter = [&](std::int64_t id, const char* deckNo) {
    return Fighter{.id = id, .deckNo = call.Int(deckNo, 1), .lastHeard = call.now};
  };
  Save(call, {.no = no,
              .type = type,
              .colosseumId = call.Text("colosseum_id", ""),
              .tournamentId = call.Text("custom_battle_id", ""),
              .room = room,
              .startTime = call.now,
              .isAgainstComputer = isComputer,
              .owner = fighter(me, "owner_deck_no"),
              .opponent = fighter(other, "opponent_deck_no")});
  BeginTournamentBattle(call, call.Text("custom_battle_id", ""), me, other);
  call.store.Put("open online battle", NumberText(me), no, call.now + OTHERS_ARE_KEPT);
  if (person) call.store.Put("open online battle", NumberText(other), no, call.now + OTHERS_ARE_KEPT);
  return StartJson(call, no, type, me, other);
}

OnlineBattle OpenBattle(Call& call, APIStatus withoutOne) {
  const std::optional<std::string> no = OpenOnlineBattleOf(call);
  if (!no) throw Refusal{withoutOne};
  return Numbered(call, *no);
}

// For a guest whose host has gone before he could tell the number.
JsonNode Recovery(Call& call) {
  const OnlineBattle battle = OpenBattle(call, APIStatus::ERRORS_PVPBATTLE_EXPIRED);
  if (NumberText(battle.owner.id) != call.Text("owner_user_id") ||
      NumberText(battle.opponent.id) != call.Text("opponent_user_id"))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_EXPIRED};
  return StartJson(call, battle.no, battle.type, battle.owner.id, battle.opponent.id);
}

JsonNode Check(Call& call) {
  OnlineBattle battle = Numbered(call, call.Text("pvp_battle_no"));
  Fighter& own = battle.Of(call.Me().id);
  own.lastHeard = call.now;
  EndIfVoid(call, battle);
  const std::string result = StateFor(call, battle, own);
  Save(call, battle);
  if (battle.IsVoidFor(own)) Close(call, battle);
  return JsonNode::Object({{"result", result},
                           {"owner_user_id", battle.owner.id},
                           {"opponent_user_id", battle.opponent.id},
                           {"opponent_is_npc", battle.isAgainstComputer},
                           {"start_time", battle.startTime},
                           {"pvp_type", battle.type}});
}

// Only the main scene asks this: so the caller has left the board. Nobody is punished here.
JsonNode PenaltyCheck(Call& call) {
  OnlineBattle battle = OpenBattle(call, APIStatus::ERRORS_PVPBATTLE_NOPENALTY);
  Fighter& own = battle.Of(call.Me().id);
  own.hasLeft = true;
  Save(call, battle);
  return JsonNode::Object({{"pvp_battle_no", battle.no},
                           {"pvp_type", battle.type},
                           {"status", "none"},
                           {"opponent_user_id", battle.Against(own).id}});
}

void Count(Call& call, bool hasWon) {
  JsonNode tally = BattleTallyOf(call, call.Me().id);
  const auto add = [&](const char* key, int more) { tally.Set(key, ReadNumber<int>(tally[key].Value()) + more); };
  add("battle_count", 1);
  add("battle_won_count", hasWon);
  call.store.Put("online tally", NumberText(call.Me().id), tally.Write(JsonScalars::Typed));
}

// Those of world/versus.json, with what they give.
void TellCampaigns(Call& call, JsonNode answer) {
  const JsonNode& campaigns = call.catalog.Json("versus.json")["campaign"];
  if (!campaigns) return;
  answer.Set("campaign", campaigns.Clone());
  for (const JsonNode& campaign : campaigns.Items())
    if (campaign.Has("reward")) Give(call, campaign["reward"]);
}

// The caller's part of the result.
void GiveResult(Call& call, const OnlineBattle& battle, std::int64_t opponent, Fighter& own) {
  Player& me = call.Me();
  const Player before = me;
  const bool hasWon = battle.winner == battle.NameOf(own);
  const OnlinePay& pay = hasWon ? WINNERS_PAY : LOSERS_PAY;
  me.purse.Gain("gold", pay.gold);
  me.purse.Gain("battle_coin", pay.battleCoins);
  if (!IsOfSeries(battle.type)) me.GainExp(pay.exp);  // a series gives it at its end
  Count(call, hasWon);
  if (battle.isAgainstComputer) CountAgainstComputer(call, hasWon);
  const bool isOfSeason = battle.type == "CM" || battle.type == "GM";
  CountBattle(call, {.hasWon = hasWon, .isOnline = true, .isOfSeason = isOfSeason});
  own.answer = NothingGiven();
  RecordRankedBattle(call, battle.type, own.deckNo, hasWon, own.answer);
  RecordCupBattle(call, battle.type, hasWon, own.answer);
  RecordColosseumBattle(call, battle.colosseumId, hasWon, own.answer);
  RecordRoyalGame(call, battle.type, hasWon, own.answer);
  RecordTournamentBattle(call, battle.tournamentId, opponent, hasWon, own.answer);
  RecordChampionshipBattle(call, battle.type, own.deckNo, hasWon, own.answer);
  TellCampaigns(call, own.answer);
  own.gains = Gains::Between(before, me);
}

// Both have it at once, whoever of them tells how it has ended, and in the terms in which it has begun.
void GiveResults(Call& call, OnlineBattle& battle) {
  const AtMoment began(call, battle.startTime);
  for (Fighter* fighter : {&battle.owner, &battle.opponent}) {
    const bool isPerson = fighter == &battle.owner || !battle.isAgainstComputer;
    Player* player = isPerson && !fighter->answer && !fighter->isVoid ? call.Find(fighter->id) : nullptr;
    if (!player) continue;
    const AsPlayer him(call, *player);
    GiveResult(call, battle, battle.Against(*fighter).id, *fighter);
  }
}

JsonNode RegistOnline(Call& call) {
  Player& me = call.Me();
  OnlineBattle battle = Numbered(call, call.Text("pvp_battle_no"));
  Fighter &own = battle.Of(me.id), &other = battle.Against(own);
  const std::string result = call.Text("result");
  if (result != "win" && result != "lose") throw Refusal{APIStatus::ERRORS_REGIST_NOSUCHRESULT};
  EndIfVoid(call, battle);
  const Fighter& best = result == "win" ? own : other;
  if (battle.IsVoidFor(own) || best.isAccused) throw Refusal{APIStatus::ERRORS_PVPBATTLE_ALREADYNOGAME};
  const std::string_view winner = battle.NameOf(best);
  if (!battle.winner.empty() && battle.winner != winner) throw Refusal{APIStatus::ERRORS_REGIST_CONFLICTRESULT};
  battle.winner = winner;
  if (own.answer) {
    call.Tell(own.gains);
  } else {
    FinishGameOfSeries(call, battle.no, result == "win");
    GiveResults(call, battle);
  }
  if (!std::exchange(own.hasRegistered, true)) {
    const AtMoment began(call, battle.startTime);
    CountMission(call, "challenge",
                 call.Has("clear_challenge_list") ? std::ssize(call.Ids("clear_challenge_list")) : 0);
  }
  if (!own.offersFriendship) own.offersFriendship = OffersFriendship(call, other.id);
  Save(call, battle);
  Close(call, battle);
  JsonNode answer = own.answer.Clone().Set("is_friend", !*own.offersFriendship);
  AddGrowth(answer, own.gains.Without(me), me);
  return answer;
}

// A program ends its battle when the other one sends what the rules forbid. Who of them is right, nobody can tell: so
// the other can lose, but not win or play it out, and the caller need not wait for him.
JsonNode ReportProblem(Call& call) {
  OnlineBattle battle = Numbered(call, call.Text("pvp_battle_no"));
  const std::string problem = call.Text("problem_id");
  const bool isOpen = battle.winner.empty() && !battle.isAgainstComputer;
  if (!isOpen || (problem != "5017" && problem != "5001")) return {};
  battle.Against(battle.Of(call.Me().id)).isAccused = true;
  if (IsOfSeries(battle.type)) {  // nobody plays it out
    battle.winner = "nobody";
    FinishGameOfSeries(call, battle.no, std::nullopt);
  }
  Save(call, battle);
  return {};
}

JsonNode Acknowledge(Call& call) {
  Numbered(call, call.Text("pvp_battle_no"));
  return {};
}

}  // namespace

void RequireOpen(Call& call, std::string_view pvpType) {
  if (pvpType == "CM" || pvpType == "GM") RequireSeason(call, pvpType == "GM");
  if (pvpType == "CP") RequireCup(call);
  if (pvpType == "CB") RequireTournament(call);
  if (pvpType == "CS") RequireColosseum(call);
  if (pvpType == "RB") RequireRoyalBattle(call);
  if (pvpType.starts_with('L')) RequireRound(call, pvpType.substr(1));
}

void LeaveLastBattle(Call& call) {
  if (IsInSeries(call)) throw Refusal{APIStatus::ERRORS_START_STRANGER};
  const std::optional<std::string> no = OpenOnlineBattleOf(call);
  const std::optional<std::string> stored = no ? call.store.Get("online battle", *no) : std::nullopt;
  OnlineBattle last = stored ? Read(*stored) : OnlineBattle();
  Fighter& own = last.Of(call.Me().id);
  if (!stored || !last.winner.empty()) return;
  if (!own.hasLeft && IsInRoom(call, last, own)) throw Refusal{APIStatus::ERRORS_START_STRANGER};
  if (!last.isAgainstComputer) return;
  own.isVoid = true;
  Save(call, last);
}

void TakeStamina(Call& call, std::string_view pvpType, std::int64_t opponent) {
  const JsonNode page = PageOf(call, pvpType);
  if (!page) return;
  const int whole = ReadNumber<int>(page[pvpType == "GM" ? "glory_stamina" : "stamina"].Value());
  const int price = IsHalved(call, page["bonus"]) ? whole / 2 : whole;
  call.Me().SpendStamina(price);
  if (Player* other = call.Find(opponent)) other->SpendStamina(price);
}

std::optional<std::string> OpenOnlineBattleOf(Call& call) {
  return call.store.Get("open online battle", NumberText(call.Me().id));
}

void UpdateOnlineBattles(Call& call) {
  for (const std::string& no : call.store.Keys("online battle")) {
    OnlineBattle battle = Read(call.store.Get("online battle", no).value());
    for (Fighter* fighter : {&battle.owner, &battle.opponent})
      if (!call.Exists(fighter->id)) fighter->answer = NothingGiven();
    Save(call, battle);
  }
}

JsonNode BattleTallyOf(Records& records, std::int64_t playerId) {
  if (const auto own = records.store.Get("online tally", NumberText(playerId))) return JsonNode::Parse(*own);
  const JsonNode& before = records.catalog.Json("beginning.json")["online_battles"];
  return before ? before.Clone() : JsonNode::Object({{"battle_count", 0}, {"battle_won_count", 0}});
}

void AddOnlineBattleRoutes(Routes& routes) {
  routes["/pvpbattle/start"] = {StartOnline};
  routes["/pvpbattle/recovery"] = {Recovery};
  routes["/pvpbattle/check"] = {Check};
  routes["/pvpbattle/penaltycheck"] = {PenaltyCheck};
  routes["/pvpbattle/penaltyexpiate"] = {
      [](Call&) -> JsonNode { throw Refusal{APIStatus::ERRORS_PVPBATTLE_NOPENALTY}; }};
  routes["/pvpbattle/regist"] = {RegistOnline};
  routes["/pvpbattle/gamerecord"] = {Acknowledge};
  routes["/pvpbattle/problemreport"] = {ReportProblem};
}

}  // namespace standin
