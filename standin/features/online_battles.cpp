// An online battle from its start until both players have registered it. The server sees no move: the first result
// holds, and a battle that both have left is played out by whoever comes back first.
#include <algorithm>

#include "engine/base/number_text.h"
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
#include "standin/play/play_server.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr double MINUTE = 60'000;
constexpr double NO_GAME_TIME = 15 * MINUTE, BATTLES_ARE_KEPT = 7 * 24 * 60 * MINUTE;
constexpr double SILENCE_OF_THE_GONE = 2 * MINUTE;  // those who play ask every 45 seconds

struct OnlinePay {
  int gold, exp, battleCoins;
};
constexpr OnlinePay WINNERS_PAY{600, 30, 3}, LOSERS_PAY{200, 10, 1};

// {"no", "type", "start_time", "is_npc", "winner", and for "owner" and "opponent":
//  {"id", "deck_no", "last_heard", "has_left", "answer": that of his registration}}
class OnlineBattle {
 public:
  OnlineBattle(Call& call, JsonNode json) : call_(call), json_(std::move(json)) {}

  // Refuses one that is unknown or not the caller's.
  static OnlineBattle Numbered(Call& call, std::string_view no) {
    const std::optional<std::string> stored = call.store.Get("online battle", no);
    if (!stored) throw Refusal{APIStatus::ERRORS_PVPBATTLE_EXPIRED};
    const OnlineBattle battle(call, JsonNode::Parse(*stored));
    if (battle.Own()["id"].Value() != NumberText(call.Me().id)) throw Refusal{APIStatus::ERRORS_REGIST_STRANGER};
    return battle;
  }

  void Save() const {
    call_.store.Put("online battle", json_["no"].Value(), json_.Write(JsonScalars::Typed),
                    call_.now + BATTLES_ARE_KEPT);
  }

  const JsonNode& operator[](std::string_view key) const { return json_[key]; }
  bool IsOwner() const { return json_["owner"]["id"].Value() == NumberText(call_.Me().id); }
  JsonNode Own() const { return json_[IsOwner() ? "owner" : "opponent"]; }
  JsonNode Other() const { return json_[IsOwner() ? "opponent" : "owner"]; }
  bool IsAgainstComputer() const { return ReadNumber<bool>(json_["is_npc"].Value()); }
  // Nobody plays out a game of a series, and its main scene never asks for penalties.
  bool IsVoid() const {
    if (json_.Has("winner")) return false;
    if (IsOfSeries(json_["type"].Value())) return HaveBothLeftSeries(call_);
    return Since(json_["start_time"]) > NO_GAME_TIME && IsAbandoned();
  }

  std::string Result() const {
    if (json_.Has("winner")) return std::string(json_["winner"].Value()) + "_win";
    if (IsVoid()) return "noplayer_nogame";
    return IsAbandoned() ? "noplayer_nopenalty" : "unsettled";
  }

  void Decide(bool hasWon) {
    const std::string_view winner = hasWon == IsOwner() ? "owner" : "opponent";
    if (json_.Has("winner") && json_["winner"].Value() != winner)
      throw Refusal{APIStatus::ERRORS_REGIST_CONFLICTRESULT};
    json_.Set("winner", winner);
  }

  // The caller's next main scene need not ask about it.
  void Close() const {
    if (OpenOnlineBattleOf(call_) == json_["no"].Value()) call_.store.Erase("open online battle", Own()["id"].Value());
  }

 private:
  double Since(const JsonNode& time) const { return call_.now - Happened(ReadNumber<double>(time.Value()), call_.now); }

  bool IsAbandoned() const {
    const JsonNode other = Other();
    const bool isInRoom = call_.play && call_.play->IsInRoom(other["id"].Value());
    const bool isGone = other.Has("has_left") || (!isInRoom && Since(other["last_heard"]) > SILENCE_OF_THE_GONE);
    return Own().Has("has_left") && (IsAgainstComputer() || isGone);
  }

  Call& call_;
  JsonNode json_;
};

// --- What it costs

// The page of such battles, with "stamina" and the "bonus" that may halve it. Practice has none.
JsonNode PageOf(const Call& call, std::string_view type) {
  const Catalog& world = call.catalog;
  const auto event = [&](const char* menu, const char* id) {
    for (const JsonNode& each : world.Json("versus.json")["menu"][menu]["event"].Items())
      if (each[id].Value() == call.data[id].Value()) return each;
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
  constexpr double BEFORE_THE_SEARCH = MINUTE;
  const double search = TryReadNumber<double>(call.data["matching_time_sec"].Value()).value_or(0) * 1000;
  return std::ranges::any_of(Held(call, bonuses).Items(), [&](const JsonNode& bonus) {
    const auto time = [&](const char* key) { return ReadNumber<double>(bonus[key].Value()); };
    const auto isNamed = [&](const JsonNode& id) { return id.Value() == bonus["bonus_id"].Value(); };
    return bonus["bonus_type"].Value() == "SH" && std::ranges::any_of(call.data["bonus"].Items(), isNamed) &&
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

// The deck that the request names for that side. Lent ones need no judge.
void JudgeSide(Call& call, const std::string& side, Player& player) {
  if (call.data.Has(side + "_trial_deck_id")) return;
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
  const std::string me = NumberText(call.Me().id), other = call.Text("opponent_user_id");
  const bool isComputer = call.Flag("opponent_is_npc");
  if (other == me || (!isComputer && !call.store.Get("player", other))) throw Refusal{APIStatus::ERRORS_MEMBER_DELETED};

  const std::string next =
      NumberText(ReadNumber<std::int64_t>(call.store.Get("last", "online battle").value_or("100000")) + 1);
  const std::string no = BeginGameOfSeries(call, next);
  const std::string type = call.Text("pvp_type");
  if (no != next) return StartJson(call, no, type, call.Me().id, ReadNumber<std::int64_t>(other));
  if (!IsOfSeries(type)) {
    RequireOpen(call, type);
    JudgeSide(call, "owner", call.Me());
    if (!isComputer) JudgeSide(call, "opponent", call.Get(ReadNumber<std::int64_t>(other)));
    TakeStamina(call, type, ReadNumber<std::int64_t>(other));
  }
  call.store.Put("last", "online battle", no);
  const auto side = [&](const std::string& id, const char* deckNo) {
    return JsonNode::Object({{"id", id}, {"last_heard", call.now}, {"deck_no", call.data[deckNo]}});
  };
  OnlineBattle(call, JsonNode::Object({{"no", no},
                                       {"type", type},
                                       {"colosseum_id", call.data["colosseum_id"]},
                                       {"start_time", call.now},
                                       {"is_npc", isComputer},
                                       {"tournament", call.data["custom_battle_id"].Value()},
                                       {"owner", side(me, "owner_deck_no")},
                                       {"opponent", side(other, "opponent_deck_no")}}))
      .Save();
  BeginTournamentBattle(call, call.data["custom_battle_id"].Value(), call.Me().id, ReadNumber<std::int64_t>(other));
  call.store.Put("open online battle", me, no, call.now + BATTLES_ARE_KEPT);
  if (!isComputer) call.store.Put("open online battle", other, no, call.now + BATTLES_ARE_KEPT);
  return StartJson(call, no, type, call.Me().id, ReadNumber<std::int64_t>(other));
}

OnlineBattle OpenBattle(Call& call, APIStatus withoutOne) {
  const std::optional<std::string> no = OpenOnlineBattleOf(call);
  if (!no) throw Refusal{withoutOne};
  return OnlineBattle::Numbered(call, *no);
}

// For a guest whose host has gone before he could tell the number.
JsonNode Recovery(Call& call) {
  const OnlineBattle battle = OpenBattle(call, APIStatus::ERRORS_PVPBATTLE_EXPIRED);
  if (battle["owner"]["id"].Value() != call.Text("owner_user_id") ||
      battle["opponent"]["id"].Value() != call.Text("opponent_user_id"))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_EXPIRED};
  const auto idOf = [&](const char* side) { return ReadNumber<std::int64_t>(battle[side]["id"].Value()); };
  return StartJson(call, battle["no"].Value(), battle["type"].Value(), idOf("owner"), idOf("opponent"));
}

JsonNode Check(Call& call) {
  const OnlineBattle battle = OnlineBattle::Numbered(call, call.Text("pvp_battle_no"));
  battle.Own().Set("last_heard", call.now);
  battle.Save();
  if (battle.IsVoid()) battle.Close();
  return JsonNode::Object({{"result", battle.Result()},
                           {"owner_user_id", battle["owner"]["id"]},
                           {"opponent_user_id", battle["opponent"]["id"]},
                           {"opponent_is_npc", battle.IsAgainstComputer()},
                           {"start_time", battle["start_time"]},
                           {"pvp_type", battle["type"]}});
}

// Only the main scene asks this: so the caller has left the board. Nobody is punished here.
JsonNode PenaltyCheck(Call& call) {
  const OnlineBattle battle = OpenBattle(call, APIStatus::ERRORS_PVPBATTLE_NOPENALTY);
  battle.Own().Set("has_left", true);
  battle.Save();
  return JsonNode::Object({{"pvp_battle_no", battle["no"]},
                           {"pvp_type", battle["type"]},
                           {"status", "none"},
                           {"opponent_user_id", battle.Other()["id"]}});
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

JsonNode RegistOnline(Call& call) {
  OnlineBattle battle = OnlineBattle::Numbered(call, call.Text("pvp_battle_no"));
  const std::string result = call.Text("result");
  if (result != "win" && result != "lose") throw Refusal{APIStatus::ERRORS_REGIST_NOSUCHRESULT};
  if (battle.IsVoid()) throw Refusal{APIStatus::ERRORS_PVPBATTLE_ALREADYNOGAME};
  const bool hasWon = result == "win";
  battle.Decide(hasWon);
  if (battle.Own().Has("answer")) return battle.Own()["answer"];
  FinishGameOfSeries(call, battle["no"].Value(), hasWon);

  Player& me = call.Me();
  const Player before = me;
  const OnlinePay& pay = hasWon ? WINNERS_PAY : LOSERS_PAY;
  me.purse.Gain("gold", pay.gold);
  me.purse.Gain("battle_coin", pay.battleCoins);
  if (!IsOfSeries(battle["type"].Value())) me.GainExp(pay.exp);  // a series gives it at its end
  Count(call, hasWon);
  if (battle.IsAgainstComputer()) CountAgainstComputer(call, hasWon);
  const bool isOfSeason = battle["type"].Value() == "CM" || battle["type"].Value() == "GM";
  CountBattle(call, {.hasWon = hasWon, .isOnline = true, .isOfSeason = isOfSeason});
  CountMission(call, "challenge", static_cast<std::int64_t>(call.data["clear_challenge_list"].Count()));
  JsonNode ranked = JsonNode::Object();
  const int deckNo = TryReadNumber<int>(battle.Own()["deck_no"].Value()).value_or(1);
  RecordRankedBattle(call, battle["type"].Value(), deckNo, hasWon, ranked);
  RecordCupBattle(call, battle["type"].Value(), hasWon, ranked);
  RecordColosseumBattle(call, battle["colosseum_id"].Value(), hasWon, ranked);
  RecordRoyalGame(call, battle["type"].Value(), hasWon, ranked);
  const auto opponent = ReadNumber<std::int64_t>(battle.Other()["id"].Value());
  RecordTournamentBattle(call, battle["tournament"].Value(), opponent, hasWon, ranked);
  RecordChampionshipBattle(call, battle["type"].Value(), deckNo, hasWon, ranked);
  // Nobody is asked to befriend who is gone.
  JsonNode answer = JsonNode::Object({{"is_friend", !call.Exists(opponent) || IsFriend(call, opponent)}});
  for (const JsonMember& member : ranked.Members()) answer.Set(member.Key(), member.value);
  AddGrowth(answer, before, me);
  TellCampaigns(call, answer);
  answer = call.WithChanges(answer);
  battle.Own().Set("answer", answer.Clone());
  battle.Save();
  battle.Close();
  return answer;
}

JsonNode Acknowledge(Call& call) {
  OnlineBattle::Numbered(call, call.Text("pvp_battle_no"));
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

JsonNode BattleTallyOf(Records& records, std::int64_t playerId) {
  if (const auto own = records.store.Get("online tally", NumberText(playerId))) return JsonNode::Parse(*own);
  return JsonNode::Object({{"battle_count", 0}, {"battle_won_count", 0}});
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
  routes["/pvpbattle/problemreport"] = {Acknowledge};
}

}  // namespace standin
