// Tournaments that players run for each other. Their terms pass with the servers' clock: whoever looks at one brings it
// up to date. The players of world/rivals.txt promote those of world/rival_tournaments.json, again and again, and take
// part in everybody's.
#include "standin/features/tournaments.h"

#include <algorithm>
#include <limits>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/dates.h"
#include "standin/deck_judge.h"
#include "standin/features/features.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/rivals.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr double MINUTE = 60'000, DAY = 24 * 60 * MINUTE;
constexpr double TOTALIZATION = 10 * MINUTE, RESULT = 7 * DAY, INVITATIONS_END = 5 * MINUTE, LATEST_ENTRY = 15 * MINUTE;
constexpr double RIVALS_COME_EVERY = 12'000, FOR_EVER = 1e15;
constexpr int WIN_POINTS = 30, LOSS_POINTS = 10, STREAK_POINTS = 5, LONGEST_STREAK = 5;
constexpr int DIFF_POINTS = 5, MOST_DIFF = 5;  // for each place by which the loser stood higher, up to so many
constexpr std::size_t MAX_RESERVATIONS = 3;
constexpr int MAX_PRIZE = 5, CAPACITY = 1000, TOP_RANKING = 3;
constexpr std::int64_t FIRST_RIVAL_NUMBER = 1000, FIRST_OWN_NUMBER = 100'000;  // the rivals' begin again before it

bool Is(const JsonNode& node, std::string_view key) {
  return NumberOf<bool>(node, key);
}
bool Contains(const JsonNode& array, std::string_view value) {
  return std::ranges::any_of(array.Items(), [value](const JsonNode& each) { return each.Value() == value; });
}

JsonNode Message(std::string_view status, std::string_view text, const std::string& link = {}) {
  JsonNode message =
      JsonNode::Object({{"type", "custom_battle"}, {"status", status}, {"title", "カスタム大会"}, {"text", text}});
  if (!link.empty())
    message.Set("button", JsonNode::Array({JsonNode::Object({{"name", "大会を見る"}, {"link", link}})}));
  return message;
}

JsonNode BoardJson(const JsonNode& id) {
  return JsonNode::Object({{"board_no", "盤面" + std::string(id.Value())}, {"board_id", id}});
}

enum class Phase { RESERVATION, ENTRY, BATTLE, TOTALIZATION, RESULT, OVER };

// {"id", "name", "promoter", "made": when, "announced": since when, "entry_from", "battle_from", "battle_to", its rules
// as requests name them, "members": {id: {"point", "battles", "wins", "streak"}}, "reserved": [id], "cancelled", and
// what has been told: "entry_told", "open_told", "over_told"; "paid": whoever was to get a share of the stakes has it}
class Tournament {
 public:
  Tournament(Call& call, JsonNode json) : json(std::move(json)), call_(call) {
    PartWithTheGone();
    Advance();
  }

  static std::optional<Tournament> Find(Call& call, std::string_view id) {
    const std::optional<std::string> stored = call.store.Get("tournament", id);
    if (!stored) return std::nullopt;
    Tournament found(call, JsonNode::Parse(*stored));
    if (found.At("made") <= call.now + MINUTE) return found;
    return std::nullopt;  // it waits: the clock may be behind
  }
  // Refuses one that nobody knows.
  static Tournament Named(Call& call) {
    if (auto found = Find(call, call.Text("custom_battle_id"))) return std::move(*found);
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOSUCHID};
  }
  static std::vector<Tournament> All(Call& call);

  JsonNode json;

  // Until somebody has looked at how it ended, there may be coins to give back.
  void Save() const {
    const bool isSettled = IsCancelled() || json.Has("over_told") || NumberOf(json, "coin") == 0;
    call_.store.Put("tournament", Id(), json.Write(JsonScalars::Typed),
                    isSettled ? std::optional(At("battle_to") + RESULT) : std::nullopt);
  }

  std::string Id() const { return std::string(json["id"].Value()); }
  std::string Name() const { return std::string(json["name"].Value()); }
  std::int64_t Promoter() const { return NumberOf<std::int64_t>(json, "promoter"); }
  bool IsCancelled() const { return json.Has("cancelled"); }
  bool HasMember(std::int64_t id) const { return json["members"].Has(NumberText(id)); }
  bool IsReservedBy(std::int64_t id) const { return Contains(json["reserved"], NumberText(id)); }
  bool IsLateOpen() const { return Is(json, "late") && Now() == Phase::BATTLE && Left() >= LATEST_ENTRY; }
  double Left() const { return At("battle_to") - call_.now; }
  double EntryLeft() const {
    return Now() < Phase::BATTLE ? At("battle_from") - call_.now : Is(json, "late") ? Left() - LATEST_ENTRY : 0;
  }
  double At(std::string_view time) const { return NumberOf<double>(json, time); }

  Phase Now() const {
    if (call_.now < At("entry_from")) return Phase::RESERVATION;
    if (call_.now < At("battle_from")) return Phase::ENTRY;
    if (call_.now < At("battle_to")) return Phase::BATTLE;
    if (call_.now < At("battle_to") + TOTALIZATION) return Phase::TOTALIZATION;
    return call_.now < At("battle_to") + RESULT ? Phase::RESULT : Phase::OVER;
  }
  bool IsRunning() const { return !IsCancelled() && Now() <= Phase::BATTLE; }

  // --- Who takes part: players, and rivals who come one after another. Those know no password.

  std::vector<std::int64_t> RivalsHere() const {
    std::vector<std::int64_t> rivals;
    const double open = std::min(call_.now, At("battle_from")) - At("entry_from");
    const int places = json.Has("password") ? 0 : 5;
    int here = std::clamp(static_cast<int>(open / RIVALS_COME_EVERY), 0, places);
    for (const std::int64_t id : Rivals::Ids(call_.catalog))
      if (id == Promoter() || here-- > 0) rivals.push_back(id);
    return rivals;
  }
  int MemberCount() const { return static_cast<int>(json["members"].Members().size() + RivalsHere().size()); }
  int ReservedCount() const {
    const double since = std::min(call_.now, At("entry_from")) - At("announced");
    return static_cast<int>(json["reserved"].Count()) + std::clamp(static_cast<int>(since / (20 * MINUTE)), 0, 5);
  }

  // --- The ranking: {"id", "point", "battles", "wins", "streak"}, the best first

  std::vector<JsonNode> Ranking() const {
    std::vector<JsonNode> rows;
    for (const JsonMember& member : json["members"].Members())
      rows.push_back(member.value.Clone().Set("id", member.Key()));
    const double fought = std::clamp(call_.now, At("battle_from"), At("battle_to")) - At("battle_from");
    for (const std::int64_t id : RivalsHere()) {
      const int pace = static_cast<int>(id % 4);
      const int battles = std::min(static_cast<int>(fought / ((4 + pace) * MINUTE)), MostBattles());
      const int wins = battles * (8 - pace) / 11;
      rows.push_back(JsonNode::Object({{"id", id},
                                       {"point", wins * WIN_POINTS + (battles - wins) * LOSS_POINTS},
                                       {"battles", battles},
                                       {"wins", wins},
                                       {"streak", wins % 3}}));
    }
    std::ranges::stable_sort(rows, std::greater(), [](const JsonNode& row) { return NumberOf(row, "point"); });
    return rows;
  }
  int MostBattles() const { return NumberOf(json, "battle_cnt_limit", std::numeric_limits<int>::max()); }
  int PlaceOf(std::int64_t id) const {
    const std::vector<JsonNode> rows = Ranking();
    const auto row = std::ranges::find(rows, NumberText(id), [](const JsonNode& each) { return each["id"].Value(); });
    return row == rows.end() || NumberOf(*row, "battles") == 0 ? 0 : static_cast<int>(row - rows.begin()) + 1;
  }
  JsonNode RankingJson(int most) const {
    JsonNode told = JsonNode::Array();
    for (int place = 0; const JsonNode& row : Ranking()) {
      if (++place > most) break;
      if (NumberOf(row, "battles") == 0) continue;
      told.Add(PersonJson(call_, NumberOf<std::int64_t>(row, "id"))
                   .Set("ranking", place)
                   .Set("point", row["point"])
                   .Set("win_cnt", row["wins"])
                   .Set("continuous_win_cnt", row["streak"])
                   .Set("play_cnt", row["battles"]));
    }
    return told;
  }

  // The closer its two best are to each other, the higher.
  void AddClimax(JsonNode told) const {
    constexpr int CLOSE_FIGHT = 30;
    const std::vector<JsonNode> ranking = Ranking();
    if (ranking.empty() || NumberOf(ranking.front(), "battles") == 0) return;
    const int second = ranking.size() > 1 ? NumberOf(ranking[1], "point") : 0;
    const int margin = NumberOf(ranking.front(), "point") - second;
    told.Set("climax_score", std::max(100 - margin, 0)).Set("is_climax_battle", margin < CLOSE_FIGHT);
  }

  // --- As answers tell it

  // All that binds a deck: the rule of its kind, and what the promoter has added. No rule makes room for a dearer deck
  // than another one allows.
  JsonNode DeckRule() const {
    const JsonNode& world = call_.catalog.Json("tournaments.json");
    const std::string_view kind = json["deck_kind"].Value();
    const JsonNode ofKind = RuleOfKind(call_.catalog, kind);
    JsonNode rule = JsonNode::Object({{"deck_kind", kind}}), bans = JsonNode::Array();
    int cost = Player::MAX_COST;
    const auto add = [&](const JsonNode& from) {
      cost = std::min(cost, NumberOf(from, "deck_cost", cost));
      for (const char* key : {"deck_limit_count", "deck_cost_cut", "leader_only_card_id", "aura_limit_count",
                              "card_rarity_rule", "required_card_id"})
        if (from.Has(key)) rule.Set(key, from[key]);
      for (const JsonNode& id : from["ban_card_id"].Items())
        if (!Contains(bans, id.Value())) bans.Add(id);
    };
    add(ofKind);
    if (Is(json, "masters_rule")) add(world["masters_rule"]);
    add(json);
    if (cost < Player::MAX_COST) rule.Set("deck_cost", cost);
    if (kind == "cup") rule.Set("skarvel_round2_ban_card_id", ofKind["ban_card_id"]);  // these it marks
    for (const JsonNode& type : json["deck_types"].Items())
      rule.Set("need_deck_type_" + std::string(type.Value()), true);
    if (json["concept_id"].Value() == "ikusa")
      rule.Set("ikusa_rule", true).Set("deck_regulation", world["official_regulation"]);
    return rule.Set("ban_card_id", bans);
  }

  JsonNode Json() const {
    const std::int64_t me = call_.Me().id;
    const JsonNode& world = call_.catalog.Json("tournaments.json");
    JsonNode promoter = PersonJson(call_, Promoter());
    promoter.Remove("helper");  // nobody lends cards here
    JsonNode told = JsonNode::Object({{"custom_battle_id", Id()},
                                      {"custom_battle_name", Name()},
                                      {"promoter_user", promoter},
                                      {"schedule", Schedule()},
                                      {"need_user_num", world["need_user_num"]},
                                      {"current_user_num", MemberCount()},
                                      {"current_reserved_user_num", ReservedCount()},
                                      {"stamina", world["stamina"]},
                                      {"bet_battle_coin", NumberOf(json, "coin")},
                                      {"exists_password", json.Has("password")},
                                      {"allow_join_after_start", Is(json, "late")},
                                      {"exists_ranking_diff_point", Is(json, "ranking_diff")},
                                      {"applied_class_match_masters_rule", Is(json, "masters_rule")}});
    for (const char* key : {"battle_cnt_limit", "hash_tag", "concept_id", "is_bonus"})
      if (json.Has(key)) told.Set(key, json[key]);
    const JsonNode rule = DeckRule();
    for (const JsonMember& member : rule.Members()) told.Set(member.Key(), member.value);
    JsonNode boards = JsonNode::Array();
    for (const JsonNode& id : json["boards"].Items()) boards.Add(BoardJson(id));
    told.Set("board_list", boards);
    if (!HasMember(me)) return told;

    const JsonNode& own = json["members"][NumberText(me)];
    if (json.Has("password")) told.Set("password", json["password"]);
    told.Set("ticker", Tickers())
        .Set("point", own["point"])
        .Set("win_cnt", own["wins"])
        .Set("continuous_win_cnt", own["streak"]);
    told.Set("battle_cnt", own["battles"]);
    if (const int place = PlaceOf(me)) told.Set("ranking", place);
    return told.Set("top_ranking", RankingJson(TOP_RANKING));
  }

  JsonNode Tickers() const {
    JsonNode news = JsonNode::Array();
    const auto add = [&](const char* type, const std::string& text) {
      news.Add(JsonNode::Object({{"type", type}, {"text", text}}));
    };
    if (Now() <= Phase::ENTRY) {
      if (Now() == Phase::RESERVATION) add("start", "開催をお楽しみに！");
      for (const std::int64_t id : RivalsHere())
        add("join", Rivals::Find(call_.catalog, id)->name + "が参加しました！");
      return news;
    }
    add("start", "大会が始まりました！");
    const std::vector<JsonNode> ranking = Ranking();
    if (!ranking.empty() && NumberOf(ranking.front(), "battles") > 0) {
      const std::string leader(PersonJson(call_, NumberOf<std::int64_t>(ranking.front(), "id"))["user_name"].Value());
      add("ranking", "首位は" + leader + "！");
      add("point", leader + "が" + std::string(ranking.front()["point"].Value()) + "ptを獲得");
    }
    return news;
  }

  // --- Changes

  void Join(std::int64_t id) {
    JsonNode members = json["members"];
    members.Set(NumberText(id), JsonNode::Object({{"point", 0}, {"battles", 0}, {"wins", 0}, {"streak", 0}}));
    call_.store.Put("tournament of", NumberText(id), Id());
  }
  void Leave(std::int64_t id) {
    JsonNode members = json["members"];
    members.Remove(NumberText(id));
    call_.store.Erase("tournament of", NumberText(id));
    Refund(id);
  }
  // The clock was ahead when it was made, and another one has its number now: whoever has paid for it gets that back.
  void Dissolve() {
    if (json["members"].Count() == 0) return;
    for (const std::int64_t id : Members()) Leave(id);
    Save();
  }
  void Start() {
    const double length = At("battle_to") - At("battle_from");
    json.Set("battle_from", call_.now).Set("battle_to", call_.now + length);
    Advance();
  }
  // Everybody but `exceptFor` is told.
  void CallOff(const char* why, const std::string& text, std::int64_t exceptFor = 0) {
    json.Set("cancelled", why);
    for (const std::int64_t id : Members()) {
      if (id != exceptFor) Tell(id, Message("cancel", text), FOR_EVER);
      Leave(id);
    }
    for (const JsonNode& id : json["reserved"].Items())
      Tell(ReadNumber<std::int64_t>(id.Value()), Message("cancel", text), FOR_EVER);
    json.Set("reserved", JsonNode::Array());
  }
  // He is told when he comes next, if it is still true then. What leads to the tournament is so while that is open.
  void Tell(std::int64_t id, const JsonNode& message, double until) {
    const std::string key = NumberText(id);
    JsonNode messages = JsonNode::Parse(call_.store.Get("tournament news", key).value_or("[]"));
    JsonNode told = message.Clone().Set("until", until);
    if (message.Has("button")) told.Set("leads_to", Id());
    messages.Add(told);
    call_.store.Put("tournament news", key, messages.Write(JsonScalars::Typed));
  }
  void Invite(const std::vector<std::string>& friends) {
    const std::string text = call_.Me().name + "から「" + Name() + "」への招待が届きました。";
    for (const std::string& friendId : friends) {
      const auto id = ReadNumber<std::int64_t>(friendId);
      const JsonNode settings = call_.DocumentOf("settings", id);
      if (!settings.Has("custom_battle_invite_push") || Is(settings, "custom_battle_invite_push"))
        Tell(id, Message("", text, "custom/" + Id()), At(Is(json, "late") ? "battle_to" : "battle_from"));
    }
    json.Set("invited", true);
  }

 private:
  std::vector<std::int64_t> Members() const {
    std::vector<std::int64_t> ids;
    for (const JsonMember& member : json["members"].Members()) ids.push_back(ReadNumber<std::int64_t>(member.Key()));
    return ids;
  }

  void Refund(std::int64_t id) {
    if (const int coins = NumberOf(json, "coin"); coins > 0) {
      AddGift(call_, JsonNode::Object({{"reward_type", "BATTLE_COIN"}, {"amount", coins}}),
              "「" + Name() + "」のバトルコインをお返しします。", id);
    }
  }

  // The three best share what everybody has staked.
  void PayOut() {
    if (json.Has("paid")) return;
    json.Set("paid", true);
    const int pot = NumberOf(json, "coin") * MemberCount();
    const int shares[TOP_RANKING] = {pot - pot / 3 - pot / 6, pot / 3, pot / 6};
    for (const std::int64_t id : Members()) {
      const int place = PlaceOf(id);
      if (place < 1 || place > TOP_RANKING || shares[place - 1] == 0) continue;
      AddGift(call_, JsonNode::Object({{"reward_type", "BATTLE_COIN"}, {"amount", shares[place - 1]}}),
              "「" + Name() + "」で" + NumberText(place) + "位になった賞金です。", id);
    }
  }

  // Without its promoter a tournament cannot begin; one that has begun is fought to its end.
  void PartWithTheGone() {
    JsonNode members = json["members"];
    for (const std::int64_t id : Members()) {
      if (call_.Exists(id)) continue;
      members.Remove(NumberText(id));
      Save();
    }
    json.Set("reserved", call_.Existing(json["reserved"]));
    if (Promoter() == 0 || call_.Exists(Promoter())) return;
    json.Set("promoter", 0);
    if (!IsCancelled() && Now() <= Phase::ENTRY)
      CallOff("promoter", "「" + Name() + "」は、主催者のアカウントが削除されたため中止されました。");
    Save();
  }

  // What the clock has brought since somebody last looked.
  void Advance() {
    if (IsCancelled()) return;
    bool hasChanged = false;
    const auto isFirst = [&](const char* event) {
      constexpr double LONG_AGO = 1;  // once only that it was told was noted
      const double told = json.Has(event) ? TryReadNumber<double>(json[event].Value()).value_or(LONG_AGO) : 0;
      if (Happened(told, call_.now) > 0) return false;
      json.Set(event, call_.now);
      return hasChanged = true;
    };
    if (json.Has("announced") && call_.now >= At("entry_from") && isFirst("entry_told")) {
      const std::string text = "「" + Name() + "」のエントリーが始まりました！";
      for (const JsonNode& id : json["reserved"].Items())
        Tell(ReadNumber<std::int64_t>(id.Value()), Message("entry", text, "custom/" + Id()), At("battle_from"));
      if (HasMember(Promoter())) Tell(Promoter(), Message("entry", text), At("battle_from"));
    }
    if (call_.now >= At("battle_from") && isFirst("open_told")) {
      if (MemberCount() < NumberOf(call_.catalog.Json("tournaments.json"), "need_user_num")) {
        CallOff("few", "参加者が集まらなかったため、「" + Name() + "」は開催されませんでした。");
      } else {
        for (const std::int64_t id : Members())
          Tell(id, Message("open", "「" + Name() + "」が始まりました！"), At("battle_to"));
        if (HasMember(Promoter())) CountTournamentDeed(call_, Promoter(), "held", 1);
      }
    }
    if (!IsCancelled() && Now() > Phase::TOTALIZATION && isFirst("over_told")) {
      for (const std::int64_t id : Members())
        if (const int place = PlaceOf(id); place > 0 && place <= TOP_RANKING)
          CountTournamentDeed(call_, id, "podiums", 1);
      PayOut();
    }
    if (hasChanged) Save();
  }

  JsonNode Schedule() const {
    JsonNode terms = JsonNode::Array();
    const auto add = [&](const char* term, double from, double to) {
      terms.Add(JsonNode::Object({{"term", term}, {"from_time", from}, {"to_time", to}}));
    };
    if (json.Has("announced")) add("reservation", At("announced"), At("entry_from") - 1);
    add("entry", At("entry_from"), At("battle_from") - 1);
    add("battle", At("battle_from"), At("battle_to") - 1);
    add("totalization", At("battle_to"), At("battle_to") + TOTALIZATION - 1);
    add("result", At("battle_to") + TOTALIZATION, At("battle_to") + RESULT);
    return terms;
  }

  Call& call_;
};

// --- The rivals': each row comes again when it is over, counted from the first look at any of them. Their numbers do
// so after some years.

void PromoteRivals(Call& call) {
  const JsonNode& world = call.catalog.Json("rival_tournaments.json");
  const JsonNode& rows = world["battles"];
  const std::size_t copies = NumberOf<std::size_t>(world, "copies", 1);  // for lists that are long
  const std::optional<std::string> known = call.store.Get("tournaments since", "");
  const double before = known ? Happened(ReadNumber<double>(*known), call.now) : 0;
  const double since = before > 0 ? before : call.now;
  if (before == 0) call.store.Put("tournaments since", "", NumberText(since));
  const std::vector<Rival> rivals = Rivals::All(call.catalog);
  for (std::size_t i = 0; i < rows.Count() * copies; ++i) {
    const JsonNode& row = rows[i % rows.Count()];
    const auto minutes = [&](const char* key) { return NumberOf<double>(row, key) * MINUTE; };
    const double length = minutes("announced") + minutes("entry") + minutes("battle");
    const double first = since + minutes("from") - minutes("announced");
    const auto round = static_cast<std::size_t>(std::max((call.now - first) / length, 0.0));
    const auto number = static_cast<std::int64_t>(round * rows.Count() * copies + i);
    const std::string id = NumberText(FIRST_RIVAL_NUMBER + number % (FIRST_OWN_NUMBER - FIRST_RIVAL_NUMBER));
    if (Tournament::Find(call, id)) continue;
    if (const auto other = call.store.Get("tournament", id)) Tournament(call, JsonNode::Parse(*other)).Dissolve();
    const double entry = first + static_cast<double>(round) * length + minutes("announced");
    JsonNode json = row.Clone();
    for (const char* key : {"from", "entry", "battle"}) json.Remove(key);
    if (row.Has("announced")) json.Set("announced", entry - minutes("announced"));
    const auto promoter = std::ranges::find(rivals, row["promoter"].Value(), &Rival::name);
    if (copies > 1) json.Set("name", std::string(row["name"].Value()) + NumberText(i + 1));
    json.Set("id", id)
        .Set("made", call.now)
        .Set("promoter", promoter == rivals.end() ? rivals.front().id : promoter->id)
        .Set("entry_from", entry)
        .Set("battle_from", entry + minutes("entry"))
        .Set("battle_to", entry + minutes("entry") + minutes("battle"))
        .Set("members", JsonNode::Object())
        .Set("reserved", JsonNode::Array());
    if (!json.Has("deck_kind")) json.Set("deck_kind", "normal");
    Tournament(call, json).Save();
  }
}

std::vector<Tournament> Tournament::All(Call& call) {
  PromoteRivals(call);
  std::vector<Tournament> all;
  for (const std::string& id : call.store.Keys("tournament")) {
    if (auto found = Find(call, id)) all.push_back(std::move(*found));
  }
  return all;
}

// In which somebody takes part until its battles are over. The tie stays: the clock may be ahead.
std::optional<Tournament> TournamentOf(Call& call, std::int64_t player) {
  const std::optional<std::string> id = call.store.Get("tournament of", NumberText(player));
  std::optional<Tournament> own = id ? Tournament::Find(call, *id) : std::nullopt;
  return own && own->IsRunning() ? std::move(own) : std::nullopt;
}
std::optional<Tournament> OwnTournament(Call& call) {
  return TournamentOf(call, call.Me().id);
}

// --- Reservations: the player's document has their ids

std::vector<Tournament> ReservedOnes(Call& call) {
  std::vector<Tournament> reserved;
  const JsonNode document = call.Document("tournament reservations");
  for (const JsonNode& id : document["ids"].Items()) {
    auto battle = Tournament::Find(call, id.Value());
    if (battle && battle->IsRunning() && battle->IsReservedBy(call.Me().id)) reserved.push_back(std::move(*battle));
  }
  return reserved;
}

JsonNode Reservations(Call& call) {
  JsonNode battles = JsonNode::Array();
  for (const Tournament& battle : ReservedOnes(call)) battles.Add(battle.Json());
  return JsonNode::Object({{"reservation", battles}});
}

void SetReserved(Call& call, Tournament& battle, bool isReserved) {
  const std::string me = NumberText(call.Me().id);
  JsonNode players = JsonNode::Array(), ids = JsonNode::Array();
  for (const JsonNode& id : battle.json["reserved"].Items())
    if (id.Value() != me) players.Add(id);
  for (const Tournament& other : ReservedOnes(call))
    if (other.Id() != battle.Id()) ids.Add(other.Id());
  if (isReserved) {
    players.Add(me);
    ids.Add(battle.Id());
  }
  battle.json.Set("reserved", players);
  battle.Save();
  call.Document("tournament reservations").Set("ids", ids);
}

JsonNode Reserve(Call& call) {
  Tournament battle = Tournament::Named(call);
  if (!battle.json.Has("announced")) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOTRESERVATION};
  if (battle.IsReservedBy(call.Me().id)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYRESERVED};
  if (battle.IsCancelled() || battle.Now() != Phase::RESERVATION)
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_RESERVATIONOUTOFSCHEDULE};
  if (ReservedOnes(call).size() >= MAX_RESERVATIONS)
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_RESERVATIONREACHLIMITCOUNT};
  SetReserved(call, battle, true);
  return Reservations(call);
}

JsonNode CancelReservation(Call& call) {
  Tournament battle = Tournament::Named(call);
  if (!battle.IsReservedBy(call.Me().id)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOTRESERVED};
  if (battle.Now() != Phase::RESERVATION) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_RESERVATIONCANCELOUTOFSCHEDULE};
  SetReserved(call, battle, false);
  return Reservations(call);
}

bool IsOpenTo(const Tournament& battle) {
  return !battle.IsCancelled() && (battle.Now() <= Phase::ENTRY || battle.IsLateOpen());
}

// Each is told once, by whichever answer comes first.
void TellNews(Call& call, JsonNode& answer) {
  ReservedOnes(call);  // some may have begun
  const std::string me = NumberText(call.Me().id);
  const std::optional<std::string> news = call.store.Get("tournament news", me);
  if (!news) return;
  call.store.Erase("tournament news", me);
  JsonNode messages = JsonNode::Array();
  const JsonNode kept = JsonNode::Parse(*news);
  for (JsonNode message : kept.Items()) {
    const auto aim = message.Has("leads_to") ? Tournament::Find(call, message["leads_to"].Value()) : std::nullopt;
    const bool isTrue = call.now < NumberOf<double>(message, "until", FOR_EVER) && (!aim || IsOpenTo(*aim));
    for (const char* key : {"until", "leads_to"}) message.Remove(key);
    if (isTrue) messages.Add(message);
  }
  if (messages.Count() > 0) answer.Set("message", messages);
}

// --- The prize grows with the battles, and can be taken once a day

JsonNode Prize(Call& call) {
  const JsonNode stored = call.Document("tournament prize");
  const double locked = NumberOf<double>(stored, "locked_until");
  if (call.now < locked && locked < call.now + 2 * DAY)
    return JsonNode::Object({{"level", -1}, {"reset_time", locked}});
  return JsonNode::Object({{"level", NumberOf(stored, "level")}});
}

JsonNode ReceivePrize(Call& call) {
  const int level = NumberOf(Prize(call), "level");
  if (level < 1) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOPRIZE};
  const JsonNode& rewards = call.catalog.Json("tournaments.json")["rewards"];
  const JsonNode& reward = rewards[static_cast<std::size_t>(level - 1)];
  Give(call, reward);
  call.Document("tournament prize").Set("level", 0).Set("locked_until", Beginning(DateHere(call.now + DAY)));
  JsonNode answer = call.Changes();
  JsonNode message = reward.Clone();
  message.Set("type", "custom_battle").Set("title", "参加報酬").Set("text", "参加報酬を受け取りました！");
  return answer.Set("prize", Prize(call).Set("level_before", level)).Set("message", JsonNode::Array({message}));
}

// --- The player's own

JsonNode BoardsJson(Call& call, const JsonNode& ids) {
  JsonNode boards = JsonNode::Array();
  for (const JsonNode& board : call.catalog.FixedAnswers().at("/common/getboard")["board"].Items())
    if (Contains(ids, board["id"].Value())) boards.Add(board);
  return boards;
}

JsonNode Info(Call& call) {
  PromoteRivals(call);
  const JsonNode& world = call.catalog.Json("tournaments.json");
  const std::optional<Tournament> own = OwnTournament(call);
  JsonNode info = own ? own->Json() : JsonNode::Object();
  JsonNode boards = JsonNode::Array();
  for (const JsonNode& id : world["boards"].Items()) boards.Add(BoardJson(id));
  info.Set("custom_battle_board_list", boards).Set("board", BoardsJson(call, world["boards"]));
  for (const char* key :
       {"concept_list", "can_choose_deck_kind", "custom_battle_status", "custom_battle_status_message", "can_create",
        "can_join", "glory_mode_status", "glory_mode_status_message"})
    if (world.Has(key)) info.Set(key, world[key]);
  // Whose cards can be neither demanded nor allowed.
  const JsonNode& bans = call.catalog.Json("deck_kinds.json")["cup"]["rule"]["ban_card_id"];
  info.Set("cup_ban_card_id", bans).Set("skarvel_round2_ban_card_id", bans);
  const bool canInvite = own && !own->json.Has("invited") && call.now < own->At("battle_from") - INVITATIONS_END;
  info.Set("can_invite", canInvite).Set("prize", Prize(call));
  TellNews(call, info);
  return info;
}

JsonNode InfoUpdate(Call& call) {
  const Tournament battle = Tournament::Named(call);
  JsonNode answer = JsonNode::Object();
  TellNews(call, answer);
  if (!answer.Has("message") && battle.Now() > Phase::BATTLE)
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_INFOUPDATEUNAVAILABLE};
  const Phase term = battle.Now();
  return answer
      .Set("status", battle.IsCancelled()         ? "abort"
                     : term == Phase::RESERVATION ? "reservation"
                     : term == Phase::ENTRY       ? "entry"
                                                  : "open")
      .Set("current_user_num", battle.MemberCount())
      .Set("current_reserved_user_num", battle.ReservedCount());
}

JsonNode Create(Call& call) {
  Player& me = call.Me();
  if (OwnTournament(call)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYJOIN};
  const auto number = [&](const char* key) { return call.data.Has(key) ? call.Int(key) : 0; };
  const bool isAnnounced = call.data.Has("battle_from_time");
  const double battle = isAnnounced ? ReadNumber<double>(call.Text("battle_from_time"))
                                    : call.now + number("entry_duration_min") * MINUTE;
  if (isAnnounced && (battle < call.now + 170 * MINUTE || battle > call.now + 3 * DAY))
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_RESERVATIONINVALIDBATTLEFROM};
  if (BoardsJson(call, call.data["board_id_list"]).Count() < call.data["board_id_list"].Count())
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOSUCHBORADID};
  const int coins = call.Int("bet_battle_coin");
  me.purse.Pay("battle_coin", coins, "", APIStatus::ERRORS_CONSUMEBATTLECOIN_SHORTAGEBATTLECOIN);

  const std::int64_t last =
      ReadNumber<std::int64_t>(call.store.Get("last", "tournament").value_or(NumberText(FIRST_OWN_NUMBER)));
  call.store.Put("last", "tournament", NumberText(last + 1));
  JsonNode json = JsonNode::Object({{"id", NumberText(last + 1)},
                                    {"name", call.Text("custom_battle_name")},
                                    {"promoter", me.id},
                                    {"made", call.now},
                                    {"entry_from", isAnnounced ? battle - 30 * MINUTE : call.now},
                                    {"battle_from", battle},
                                    {"battle_to", battle + call.Int("battle_duration_min") * MINUTE},
                                    {"coin", coins},
                                    {"boards", call.data["board_id_list"]},
                                    {"late", call.Flag("allow_join_after_start")},
                                    {"ranking_diff", call.Flag("exists_ranking_diff_point")},
                                    {"members", JsonNode::Object()},
                                    {"reserved", JsonNode::Array()}});
  if (isAnnounced) json.Set("announced", call.now);
  for (const char* key : {"password", "deck_kind", "hash_tag", "concept_id", "ban_card_id", "required_card_id"})
    if (call.data.Has(key)) json.Set(key, call.data[key]);
  for (const char* key : {"deck_cost", "battle_cnt_limit"})
    if (number(key) > 0 && number(key) < Player::MAX_COST) json.Set(key, number(key));
  if (call.data.Has("applied_class_match_masters_rule"))
    json.Set("masters_rule", call.Flag("applied_class_match_masters_rule"));
  JsonNode types = JsonNode::Array();
  for (const char* type : {"combination", "control", "beatdown", "deck"})
    if (call.Flag(std::string("need_deck_type_") + type)) types.Add(type);
  json.Set("deck_types", types);

  Tournament created(call, json);
  created.Join(me.id);
  if (const std::vector<std::string> invited = call.Texts("invite_user_id"); !invited.empty()) created.Invite(invited);
  created.Save();
  return call.Changes();
}

JsonNode Join(Call& call) {
  Tournament battle = Tournament::Named(call);
  Player& me = call.Me();
  if (OwnTournament(call)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYJOIN};
  if (battle.IsCancelled()) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYCANCELED};
  if (battle.Now() != Phase::ENTRY && !battle.IsLateOpen())
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ENTRYOUTOFSCHEDULE};
  if (battle.MemberCount() >= CAPACITY) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYFULL};
  if (battle.json.Has("password") && battle.json["password"].Value() != call.data["password"].Value())
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_INVALIDPASSWORD};
  if (battle.Now() == Phase::BATTLE && !call.Flag("join_after_start"))
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYSTARTED};
  me.purse.Pay("battle_coin", NumberOf(battle.json, "coin"), "",
               APIStatus::ERRORS_CONSUMEBATTLECOIN_SHORTAGEBATTLECOIN);
  battle.Join(me.id);
  battle.Save();
  return call.Changes();
}

JsonNode Start(Call& call) {
  Tournament battle = Tournament::Named(call);
  if (battle.Promoter() != call.Me().id) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOTPROMOTER};
  if (battle.json.Has("announced")) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_RESERVATIONSCHEDULE};
  if (battle.Now() != Phase::ENTRY) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ENTRYOUTOFSCHEDULE};
  if (battle.MemberCount() < NumberOf(call.catalog.Json("tournaments.json"), "need_user_num"))
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_SHORTMEMBER};
  battle.Start();
  call.store.Erase("tournament news", NumberText(call.Me().id));  // he knows
  return {};
}

JsonNode Cancel(Call& call) {
  Tournament battle = Tournament::Named(call);
  const std::int64_t me = call.Me().id;
  if (!battle.HasMember(me)) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_NOTJOIN};
  if (battle.Now() > Phase::ENTRY) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ENTRYOUTOFSCHEDULE};
  const bool isPromoter = battle.Promoter() == me;
  if (isPromoter)
    battle.CallOff("promoter", "「" + battle.Name() + "」は主催者により中止されました。", me);
  else
    battle.Leave(me);
  battle.Save();
  const std::string text = isPromoter ? "」の開催を中止しました。" : "」への参加をやめました。";
  return call.Changes().Set("message", JsonNode::Array({Message("cancel", "「" + battle.Name() + text)}));
}

// --- Finding others

template <class Wanted>
JsonNode Found(Call& call, const char* key, Wanted isWanted, std::size_t most = 1000) {
  JsonNode battles = JsonNode::Array();
  for (const Tournament& battle : Tournament::All(call))
    if (battles.Count() < most && isWanted(battle)) battles.Add(battle.Json());
  return JsonNode::Object({{key, battles}});
}

// A link may be older than the tournament's end.
JsonNode SearchId(Call& call) {
  PromoteRivals(call);
  const std::optional<Tournament> battle = Tournament::Find(call, call.Text("custom_battle_id"));
  if (!battle) return JsonNode::Object({{"custom_battle", JsonNode::Array()}});
  if (battle->IsCancelled()) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ALREADYCANCELED};
  if (!battle->IsRunning()) throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_ENTRYOUTOFSCHEDULE};
  return JsonNode::Object({{"custom_battle", JsonNode::Array({battle->Json()})}});
}

// How long entries are still taken is asked for in steps of ten minutes. The form begins with the last ten, and knows
// no "any": these ask for nothing.
bool FitsEntry(const Tournament& battle, int most) {
  constexpr int STEP = 10;
  const double left = battle.EntryLeft() / MINUTE;
  return most <= STEP || (most - STEP < left && left <= most);
}

JsonNode SearchDetail(Call& call) {
  return Found(call, "custom_battle", [&](const Tournament& battle) {
    const JsonNode& wish = call.data;
    const JsonNode &json = battle.json, rule = battle.DeckRule();
    const auto fits = [&](const char* key, auto isFitting) { return !wish.Has(key) || isFitting(wish[key].Value()); };
    const auto isSo = [&](const char* key, bool is) { return !wish.Has(key) || call.Flag(key) == is; };
    bool isTypeAsked = false, hasType = false;
    for (const char* type : {"combination", "control", "beatdown", "deck"}) {
      const std::string key = "need_deck_type_" + std::string(type);
      if (!wish.Has(key) || !call.Flag(key)) continue;
      isTypeAsked = true;
      hasType = hasType || Is(rule, key) || Is(rule, "ikusa_rule");
    }
    const int cost = NumberOf(rule, "deck_cost", Player::MAX_COST);
    return IsOpenTo(battle) && json["deck_kind"].Value() == wish["deck_kind"].Value() &&
           fits("name", [&](std::string_view name) { return battle.Name().find(name) != std::string::npos; }) &&
           fits("concept_id", [&](std::string_view concept_) { return json["concept_id"].Value() == concept_; }) &&
           fits("battle_duration_min",
                [&](std::string_view minutes) {
                  return ReadNumber<double>(minutes) * MINUTE == battle.At("battle_to") - battle.At("battle_from");
                }) &&
           fits("entry_remain_min",
                [&](std::string_view minutes) { return FitsEntry(battle, ReadNumber<int>(minutes)); }) &&
           isSo("bet_battle_coin", NumberOf(json, "coin") > 0) && isSo("allow_join_after_start", Is(json, "late")) &&
           isSo("exists_card_limitation", rule["ban_card_id"].Count() + rule["required_card_id"].Count() > 0) &&
           (!wish.Has("is_bonus") || !call.Flag("is_bonus") || Is(json, "is_bonus")) && (!isTypeAsked || hasType) &&
           cost >= call.Int("deck_cost_min") && cost <= call.Int("deck_cost_max") &&
           battle.MemberCount() >= call.Int("current_user_num_min") &&
           battle.MemberCount() <= call.Int("current_user_num_max");
  });
}

JsonNode Pickup(Call& call) {
  const std::vector<std::int64_t> friends = FriendsOf(call, call.Me().id);
  const auto isFriends = [&](const Tournament& battle) { return std::ranges::count(friends, battle.Promoter()) > 0; };
  JsonNode answer =
      Found(call, "friend_promote", [&](const Tournament& battle) { return IsOpenTo(battle) && isFriends(battle); });
  return answer.Set("pick_up", Found(
                                   call, "pick_up",
                                   [&](const Tournament& battle) {
                                     return !battle.IsCancelled() && battle.Now() == Phase::ENTRY && !isFriends(battle);
                                   },
                                   5)["pick_up"]);
}

// --- Who takes part

JsonNode MemberList(Call& call) {
  const Tournament battle = Tournament::Named(call);
  JsonNode people = JsonNode::Array();
  for (const JsonNode& row : battle.Ranking()) people.Add(PersonJson(call, NumberOf<std::int64_t>(row, "id")));
  return JsonNode::Object({{"member", people}});
}

JsonNode ReservedMembers(Call& call) {
  const Tournament battle = Tournament::Named(call);
  JsonNode people = JsonNode::Array();
  for (const JsonNode& id : battle.json["reserved"].Items())
    people.Add(PersonJson(call, ReadNumber<std::int64_t>(id.Value())));
  int rivals = battle.ReservedCount() - static_cast<int>(people.Count());
  for (const Rival& rival : Rivals::All(call.catalog))
    if (rival.id != battle.Promoter() && rivals-- > 0) people.Add(PersonJson(call, rival.id));
  return JsonNode::Object({{"member", people}});
}

JsonNode InviteList(Call& call) {
  const std::optional<Tournament> battle =
      call.data.Has("custom_battle_id") ? Tournament::Find(call, call.Text("custom_battle_id")) : std::nullopt;
  JsonNode friends = JsonNode::Array();
  for (const std::int64_t id : FriendsOf(call, call.Me().id)) {
    const bool isBusy = TournamentOf(call, id).has_value();
    const bool isHere = battle && std::ranges::count(battle->RivalsHere(), id) > 0;
    friends.Add(PersonJson(call, id).Set("invite_status", isBusy || isHere ? "joined" : "available"));
  }
  return JsonNode::Object({{"friend", friends}});
}

JsonNode Invite(Call& call) {
  Tournament battle = Tournament::Named(call);
  if (battle.json.Has("invited") || call.now >= battle.At("battle_from") - INVITATIONS_END)
    throw Refusal{APIStatus::ERRORS_CUSTOMBATTLE_CANNOTINVITE};
  battle.Invite(call.Texts("invite_user_id"));
  battle.Save();
  return {};
}

JsonNode RankingOf(Call& call) {
  const Tournament battle = Tournament::Named(call);
  if (battle.IsCancelled()) throw Refusal{APIStatus::ERRORS_RANKING_CUSTOMBATTLENOGAME};
  if (battle.Now() < Phase::BATTLE) throw Refusal{APIStatus::ERRORS_RANKING_CUSTOMBATTLEOUTOFSCHEDULE};
  return JsonNode::Object({{"ranking", battle.RankingJson(100)}});
}

// --- Reports

JsonNode Reports(Call& call) {
  const std::int64_t me = call.Me().id;
  return Found(call, "custom_battle", [&](const Tournament& battle) {
    return !battle.IsCancelled() && battle.HasMember(me) && battle.Now() > Phase::BATTLE && battle.Now() < Phase::OVER;
  });
}

JsonNode ReportDetail(Call& call) {
  const Tournament battle = Tournament::Named(call);
  JsonNode report = battle.Json();
  report.Set("top_ranking", battle.RankingJson(TOP_RANKING));
  if (battle.Now() == Phase::RESULT) battle.AddClimax(report);
  return report;
}

}  // namespace

void RequireTournament(Call& call) {
  const Tournament battle = Tournament::Named(call);
  const std::int64_t me = call.Me().id;
  if (!battle.IsRunning() || battle.Now() != Phase::BATTLE || !battle.HasMember(me))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_CUSTOMBATTLEOUTOFSCHEDULE};
  if (NumberOf(battle.json["members"][NumberText(me)], "battles") >= battle.MostBattles())
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_REACHLIMITBATTLECNT};
}

std::int64_t TournamentRival(Call& call, std::int64_t turn) {
  const std::vector<std::int64_t> rivals = Tournament::Named(call).RivalsHere();
  return rivals.empty() ? 0 : rivals[static_cast<std::size_t>(turn) % rivals.size()];
}

JsonNode TournamentRule(Call& call) {
  return Tournament::Named(call).Json();
}

JsonNode TournamentStandingOf(Call& call, std::int64_t playerId) {
  const auto battle = Tournament::Find(call, call.data["custom_battle_id"].Value());
  if (!battle) return {};
  return JsonNode::Object({{"ranking", battle->PlaceOf(playerId)},
                           {"continuous_win_cnt", NumberOf(battle->json["members"][NumberText(playerId)], "streak")}});
}

void RecordTournamentBattle(Call& call, std::string_view tournamentId, std::int64_t opponent, bool hasWon,
                            JsonNode& answer) {
  std::optional<Tournament> battle = tournamentId.empty() ? std::nullopt : Tournament::Find(call, tournamentId);
  const std::int64_t me = call.Me().id;
  if (!battle || !battle->HasMember(me) || battle->Now() > Phase::TOTALIZATION) return;
  JsonNode own = battle->json["members"][NumberText(me)], result = JsonNode::Object({{"cup_id", battle->Id()}});
  const auto change = [&](const char* key, const std::string& told, int value) {
    result.Set(told + "_before", NumberOf(own, key)).Set(told + "_after", value);
    own.Set(key, value);
  };
  const int streak = hasWon ? NumberOf(own, "streak") + 1 : 0;
  const int place = battle->PlaceOf(me), opponentsPlace = battle->PlaceOf(opponent);
  const int higher = opponentsPlace == 0 ? 0 : (place > 0 ? place : battle->MemberCount()) - opponentsPlace;
  JsonNode detail = JsonNode::Array();
  int points = 0;
  const auto add = [&](const char* type, int more) {
    if (more == 0) return;
    detail.Add(JsonNode::Object({{"type", type}, {"point", more}}));
    points += more;
  };
  add(hasWon ? "win" : "lose", hasWon ? WIN_POINTS : LOSS_POINTS);
  add("continuous_win_cnt", hasWon ? STREAK_POINTS * std::min(streak - 1, LONGEST_STREAK) : 0);
  add("ranking_diff", hasWon && Is(battle->json, "ranking_diff") ? DIFF_POINTS * std::clamp(higher, 0, MOST_DIFF) : 0);
  change("point", "point", NumberOf(own, "point") + points);
  change("battles", "play_cnt", NumberOf(own, "battles") + 1);
  change("wins", "win_cnt", NumberOf(own, "wins") + hasWon);
  change("streak", "continuous_win_cnt", streak);
  battle->Save();
  for (const auto& [deed, count] : {std::pair("battles", 1), std::pair("wins", hasWon ? 1 : 0),
                                    std::pair("streak", streak), std::pair("points", points)})
    CountTournamentDeed(call, me, deed, count);
  GiveTournamentTags(call);
  answer.Set("custom_battle", result.Set("point_detail", detail)
                                  .Set("ranking", battle->PlaceOf(me))
                                  .Set("opponent_ranking_before", opponentsPlace));
  JsonNode prize = call.Document("tournament prize");
  const int growth = Is(battle->json, "is_bonus") ? 2 : 1;
  if (NumberOf(Prize(call), "level") >= 0) prize.Set("level", std::min(NumberOf(prize, "level") + growth, MAX_PRIZE));
}

JsonNode TournamentsJson(Call& call, TournamentPhase phase, std::size_t most) {
  const std::vector<Tournament> all = Tournament::All(call);
  std::vector<std::pair<int, const Tournament*>> found;
  for (const Tournament& battle : all) {
    const bool isWanted =
        phase == TournamentPhase::HELD ? battle.IsRunning() : !battle.IsCancelled() && battle.Now() == Phase::RESULT;
    JsonNode climax = JsonNode::Object();
    battle.AddClimax(climax);
    if (isWanted) found.emplace_back(NumberOf(climax, "climax_score"), &battle);
  }
  std::ranges::stable_sort(found, std::greater(), [](const auto& each) { return each.first; });
  JsonNode battles = JsonNode::Array();
  for (const auto& [score, battle] : found) {
    if (battles.Count() == most) break;
    JsonNode json = battle->Json();
    battle->AddClimax(json);
    battles.Add(json);
  }
  return battles;
}

void UpdateTournaments(Call& call) {
  Tournament::All(call);
}

void AddTournamentRoutes(Routes& routes) {
  const auto add = [&](const std::string& path, JsonNode (*answer)(Call&)) {
    routes["/custombattle/" + path] = {answer};
  };
  add("info", Info);
  add("infoupdate", InfoUpdate);
  add("create", Create);
  add("join", Join);
  add("start", Start);
  add("cancel", Cancel);
  add("receiveprize", ReceivePrize);
  add("searchid", SearchId);
  add("searchdetail", SearchDetail);
  add("recommend", [](Call& call) { return Found(call, "custom_battle", IsOpenTo); });
  add("pickup", Pickup);
  add("reservation", Reserve);
  add("reservationcancel", CancelReservation);
  add("reservationlist", Reservations);
  add("member", MemberList);
  add("reservedmember", ReservedMembers);
  add("invitelist", InviteList);
  add("invite", Invite);
  add("tickerupdate", [](Call& call) { return JsonNode::Object({{"ticker", Tournament::Named(call).Tickers()}}); });
  add("ranking", RankingOf);
  add("report", Reports);
  add("reportdetail", ReportDetail);
}

}  // namespace standin
