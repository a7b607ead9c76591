// The player's missions, as world/missions.json lists them. Each asks for a number of deeds: of today, of its term, or
// of all times. One that "follows" another appears when that one's reward was received. What was reached in a term can
// be received for a week after its end. What he has not taken by then, and at midnight what he has not taken of the
// day, comes as gifts.
#include "standin/features/missions.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "standin/dates.h"
#include "standin/features/championship.h"
#include "standin/features/features.h"
#include "standin/gifts.h"
#include "standin/settling.h"
#include "standin/tags.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr std::string_view TYPES[] = {"daily", "event", "total", "all"};
constexpr int DAYS_TO_RECEIVE = 7;
constexpr std::int64_t ENDED = 1'000'000;   // is added to the id of one that has ended: it may be held again already
constexpr std::int64_t THOSE_WHO_LEFT = 0;  // under whom the battles of deleted accounts are kept

std::int64_t Number(const JsonNode& node) {
  return TryReadNumber<std::int64_t>(node.Value()).value_or(0);
}

int Today(const Call& call) {
  return DayOf(call.now);
}

// On which something begins or ends; 0: never.
int DayAt(const JsonNode& time) {
  const std::int64_t moment = Number(time);
  return moment > 0 ? DayOf(static_cast<double>(moment)) : 0;
}

// One list of a player. What he has done with it lies in his document.
class MissionList {
 public:
  MissionList(Call& call, std::string type)
      : call_(call),
        type_(std::move(type)),
        offer_(Held(call, call.catalog.Json("missions.json")[type_])),
        record_(call.Document("mission lists")) {
    JsonNode missions = offer_["mission"];
    AddCopies(missions, "id");
    DropClosed(missions, call.now);
    if (type_ != "daily") AddEnded(missions);
  }

  bool Runs() const { return type_ != "all" || offer_; }

  JsonNode Json() const {
    JsonNode json = offer_ ? offer_.Clone() : JsonNode::Object();
    json.Remove("spare");
    json.Remove("others_a_day");
    JsonNode missions = JsonNode::Array();
    for (const JsonNode& mission : Shown()) missions.Add(JsonOf(mission));
    if (type_ == "all") {
      json.Set("total_progress", Total(offer_)).Set("own_progress", Own(offer_));
    }
    return json.Set("mission", missions).Set("badge", Badge()).Set("changeable", FindSpare() ? 1 : 0);
  }

  int Badge() const {
    return static_cast<int>(std::ranges::count_if(Shown(), [this](const auto& mission) { return IsReached(mission); }));
  }
  bool HasNew() const {
    return std::ranges::any_of(Shown(), [this](const auto& mission) { return !Has("seen", mission); });
  }
  void Read() {
    for (const JsonNode& mission : Shown()) Note("seen", mission);
  }

  // What the answer tells of the list afterwards.
  JsonNode Receive(const JsonNode& mission) {
    Give(call_, mission["reward"]);
    Note("received", mission);
    JsonNode changed = JsonNode::Array();
    for (const JsonNode& other : Shown())
      if (IsAfter(other, mission) || (IsOfTheList(other) && !IsOfTheList(mission))) changed.Add(JsonOf(other));
    return changed;
  }

  std::vector<JsonNode> Reached() const {
    std::vector<JsonNode> reached = Shown();
    std::erase_if(reached, [this](const JsonNode& mission) { return !IsReached(mission); });
    return reached;
  }

  // What he has reached and could take until then comes by itself.
  void SendRest(int end) {
    const auto isOver = [&](const JsonNode& mission) {
      return type_ == "daily" || (mission.Has("ended") && DayAt(mission["to_time"]) == end);
    };
    bool goesOn = true;
    while (std::exchange(goesOn, false)) {  // one may be reached by having received others
      for (const JsonNode& mission : Reached()) {
        if (!isOver(mission)) continue;
        const std::string what = Replace(mission["desc"].Value(), "\n", "");
        AddGift(call_, mission["reward"], "ミッション「" + what + "」の報酬です。");
        Note("received", mission);
        goesOn = true;
      }
    }
  }

  // Nobody asks for the reward of what he has not done: he has done it before midnight.
  bool IsOfYesterday(const JsonNode& mission) const { return type_ == "daily" && !Has("received", mission); }

  JsonNode Exchange(const JsonNode& mission) {
    const JsonNode spare = FindSpare();
    if (!spare) throw Refusal{APIStatus::ERRORS_MISSION_ALREADYCHANGED};
    if (IsReached(mission) || IsOfTheList(mission)) throw Refusal{APIStatus::ERRORS_MISSION_INVALIDSTATUS};
    const JsonNode exchange = JsonNode::Object({{"id", mission["id"]}, {"by", spare["id"]}});
    Part("exchanged").Set(type_, WithNote(Part("exchanged")[type_], Today(call_), exchange));
    return JsonNode::Object({{"mission", JsonOf(spare)}});
  }

  JsonNode Clear(const JsonNode& mission) {
    if (!mission["link"].Value().starts_with("link_to:")) throw Refusal{APIStatus::ERRORS_MISSION_INVALIDMISSIONID};
    Note("visited", mission);
    CountMission(call_, mission["deed"].Value());  // the browser in which he reads it does not say who he is
    return JsonNode::Object({{"mission", JsonOf(mission)}});
  }

  JsonNode Find(std::string_view id) const {
    for (const JsonNode& mission : Shown())
      if (NumberText(IdOf(mission)) == id) return mission;
    throw Refusal{APIStatus::ERRORS_MISSION_OUTOFSCHEDULE};
  }

  bool IsReached(const JsonNode& mission) const {
    return !Has("received", mission) && CountFor(mission) >= Number(mission["clear_cnt"]);
  }

 private:
  // Those whose rewards still wait for him, with the end of their term as "ended". No term is shorter than the time to
  // receive them, so all were held when that began.
  void AddEnded(JsonNode missions) const {
    const double then = Beginning(Today(call_) - DAYS_TO_RECEIVE);
    JsonNode held = Held(call_.store, then, call_.catalog.Json("missions.json")[type_])["mission"];
    AddCopies(held, "id");
    DropClosed(held, then);
    for (JsonNode mission : held.Items()) {
      const int end = DayAt(mission["to_time"]);
      if (end == 0 || end > Today(call_) || IsOfTheList(mission) || !WasThere(mission)) continue;
      mission.Set("ended", mission["to_time"]).Set("to_time", Beginning(end + DAYS_TO_RECEIVE)).Set("term", "reward");
      if (IsReached(mission)) missions.Add(mission);
    }
  }
  // Whoever has done nothing in a term has no part in what all have reached.
  bool WasThere(const JsonNode& mission) const {
    const JsonNode deeds = call_.Document("deeds");
    return std::ranges::any_of(deeds.Members(),
                               [&](const JsonMember& deed) { return CountIn(mission, call_.Me().id, deed.Key()) > 0; });
  }
  // In the term of what is held.
  std::int64_t CountIn(const JsonNode& held, std::int64_t playerId, std::string_view deed) const {
    return CountOf(call_, playerId, deed, DayAt(held["from_time"]),
                   DayAt(held[held.Has("ended") ? "ended" : "to_time"]));
  }
  static std::int64_t IdOf(const JsonNode& mission) {
    return Number(mission["id"]) + (mission.Has("ended") ? ENDED : 0);
  }

  static bool IsAfter(const JsonNode& mission, const JsonNode& other) {
    return mission.Has("follows") && mission["follows"].Value() == other["id"].Value();
  }
  static bool IsOfTheList(const JsonNode& mission) { return mission.Has("is_complete_mission"); }

  JsonNode Part(std::string_view name) const {
    if (!record_.Has(name)) JsonNode(record_).Set(name, JsonNode::Object());
    return record_[name];
  }
  // What was noted holds for the mission's term, and for that day if it is a daily one.
  std::string KeyOf(const JsonNode& mission) const {
    const std::string id(mission["id"].Value());
    return type_ == "daily" ? id : InEdition(mission, id);
  }
  void Note(std::string_view part, const JsonNode& mission) {
    if (Has(part, mission)) return;
    Part(part).Set(KeyOf(mission), WithNote(Part(part)[KeyOf(mission)], Today(call_)));
  }
  bool Has(std::string_view part, const JsonNode& mission) const {
    const JsonNode noted = Part(part)[KeyOf(mission)];
    return noted && (type_ != "daily" || NoteOf(noted, Today(call_)));
  }

  JsonNode Exchanged() const {  // today
    return NoteOf(Part("exchanged")[type_], Today(call_));
  }
  JsonNode FindSpare() const { return Exchanged() ? JsonNode() : offer_["spare"][std::size_t{0}]; }

  std::vector<JsonNode> Shown() const {
    const JsonNode exchanged = Exchanged();
    std::vector<JsonNode> shown;
    for (const JsonNode& mission : offer_["mission"].Items()) {
      const bool isGone = exchanged && exchanged["id"].Value() == mission["id"].Value();
      const JsonNode& own = isGone ? offer_["spare"][std::size_t{0}] : mission;
      const auto receivedBefore = [&](const JsonNode& other) { return IsAfter(own, other) && Has("received", other); };
      const auto followsReceived = [&](const JsonNode& other) { return IsAfter(other, own) && Has("received", own); };
      const auto& all = offer_["mission"].Items();
      const bool isOpen = !own.Has("follows") || std::ranges::any_of(all, receivedBefore);
      if (isOpen && std::ranges::none_of(all, followsReceived)) shown.push_back(own);
    }
    return shown;
  }

  // What everybody has done together in a term, and his part of it. Those of the lists play all day long.
  std::int64_t Own(const JsonNode& held) const { return CountIn(held, call_.Me().id, "battle"); }
  std::int64_t Total(const JsonNode& held) const {
    const double end = held.Has("ended") ? static_cast<double>(Number(held["ended"])) : call_.now;
    const double days = (end - static_cast<double>(Number(held["from_time"]))) / 86'400'000;
    std::int64_t total = std::llround(std::floor(days * static_cast<double>(Number(offer_["others_a_day"]))));
    const auto add = [&](std::int64_t player) { total += CountIn(held, player, "battle"); };
    add(THOSE_WHO_LEFT);
    for (const std::string& player : call_.store.Keys("player")) add(ReadNumber<std::int64_t>(player));
    return total;
  }

  std::int64_t CountFor(const JsonNode& mission) const {
    if (type_ == "all") return Total(mission.Has("ended") ? mission : offer_);
    if (Has("visited", mission)) return Number(mission["clear_cnt"]);
    if (!IsOfTheList(mission)) {
      const std::string_view deed = mission["deed"].Value();
      return type_ == "daily" ? CountToday(call_, deed) : CountIn(mission, call_.Me().id, deed);
    }
    return std::ranges::count_if(
        Shown(), [this](const JsonNode& other) { return !IsOfTheList(other) && Has("received", other); });
  }

  JsonNode JsonOf(const JsonNode& mission) const {
    JsonNode json = WithWay(mission);
    for (const char* key : {"deed", "follows", "ended"}) json.Remove(key);
    const bool isReceived = Has("received", mission);
    return json.Set("id", IdOf(mission))
        .Set("reward", Described(call_, mission["reward"]))
        .Set("cnt", std::min(CountFor(mission), Number(mission["clear_cnt"])))
        .Set("status", isReceived           ? "complete"
                       : IsReached(mission) ? "achieve"
                                            : "progress")
        .Set("is_new", Has("seen", mission) ? 0 : 1);
  }

  Call& call_;
  const std::string type_;
  const JsonNode offer_, record_;
};

// The days on which something ends for which he has done something, and what he has not taken is sent to him.
struct MissionEnds {
  int day = 0;  // whose missions are among them
  std::set<int> ends{}, boards{};

  void Describe(Members& m) { m("day", day)("ends", ends)("boards", boards); }
};

MissionEnds& EndsOf(Call& call) {
  return call.RecordOf<MissionEnds>("mission ends", call.Me().id);
}

void NoteEnds(Call& call) {
  MissionEnds& known = EndsOf(call);
  if (known.day == Today(call)) return;
  known.day = Today(call);
  known.ends.insert(Today(call) + 1);
  for (const char* type : {"event", "all"}) {
    const JsonNode missions = Held(call, call.catalog.Json("missions.json")[type]["mission"]);
    for (const JsonNode& mission : missions.Items())
      if (const int end = DayAt(mission["to_time"]); end > 0 && IsOpen(mission, call.now))
        known.ends.insert(end + DAYS_TO_RECEIVE);
  }
  if (const double end = EndOfPanelBoard(call); end > 0) known.boards.insert(DayOf(end));
}

void SendRest(Call& call) {
  const int end = *EndsOf(call).ends.begin();
  const AtMoment last(call, call.now - 1);
  for (const char* type : {"daily", "event", "all"}) MissionList(call, type).SendRest(end);
  EndsOf(call).ends.erase(end);
  EndsOf(call).day = 0;  // a clock may have been ahead, and he goes on
}

void SendRestOfBoard(Call& call) {
  const AtMoment last(call, call.now - 1);
  SendRestOfPanelBoard(call);
  EndsOf(call).boards.erase(EndsOf(call).boards.begin());
  EndsOf(call).day = 0;
}

JsonNode Lists(Call& call) {
  JsonNode lists = JsonNode::Object({{"bannerlist", Held(call, call.catalog.Json("missions.json")["bannerlist"])}});
  for (const std::string_view type : TYPES)
    if (const MissionList list(call, std::string(type)); list.Runs()) lists.Set(type, list.Json());
  return lists;
}

JsonNode ReceiveReward(Call& call) {
  MissionList list(call, call.Text("type"));
  const JsonNode mission = list.Find(call.Text("id"));
  if (!list.IsReached(mission))
    throw Refusal{list.IsOfYesterday(mission) ? APIStatus::ERRORS_MISSION_OUTOFSCHEDULE
                                              : APIStatus::ERRORS_MISSION_INVALIDSTATUS};
  const JsonNode changed = list.Receive(mission);
  return call.Changes().Set("mission", changed);
}

JsonNode ReceiveAll(Call& call) {
  MissionList list(call, call.Text("type"));
  JsonNode rewards = JsonNode::Array();
  for (const JsonNode& mission : list.Reached()) {
    list.Receive(mission);
    rewards.Add(Described(call, mission["reward"]));
  }
  if (rewards.Count() == 0 && call.Text("type") == "daily") throw Refusal{APIStatus::ERRORS_MISSION_OUTOFSCHEDULE};
  if (rewards.Count() == 0) throw Refusal{APIStatus::ERRORS_MISSION_NOREWARDS};
  return call.Changes().Set("reward_list", rewards).Set("mission_list", Lists(call));
}

}  // namespace

// {"ever": 12, "days": {DAY: 2}}: of the last hundred days on which he did it each is known by itself.
static JsonNode DaysOf(const JsonNode& done) {
  if (done.Has("days")) return done["days"];
  JsonNode days = JsonNode::Object();
  if (!done) return days;
  // Once only the last day was known. What came before it counts as done on the eve.
  const std::int64_t last = Number(done["day"]), ofLast = Number(done["today"]);
  const int day = NotedDay(static_cast<double>(last));
  days.Set(NumberText(day - 1), Number(done["ever"]) - ofLast);
  return days.Set(NumberText(day), ofLast);
}

std::int64_t CountToday(Call& call, std::string_view deed) {
  return CountOf(call, deed, Today(call), Today(call) + 1);
}

void CountMission(Call& call, std::string_view deed, std::int64_t times) {
  CountForChampionship(call, deed, times);
  JsonNode deeds = call.Document("deeds");
  const std::int64_t ever = Number(deeds[deed]["ever"]) + times;
  const JsonNode days = WithNote(DaysOf(deeds[deed]), Today(call), CountToday(call, deed) + times);
  deeds.Set(deed, JsonNode::Object({{"ever", ever}, {"days", days}}));
  NoteEnds(call);
}

void LeaveMissions(Records& records, std::int64_t playerId) {
  JsonNode left = records.DocumentOf("deeds", THOSE_WHO_LEFT);
  JsonNode days = DaysOf(left["battle"]);
  for (const JsonMember& noted : DaysOf(records.DocumentOf("deeds", playerId)["battle"]).Members()) {
    const int day = NotedDay(ReadNumber<double>(noted.Key()));
    days = WithNote(days, day, Number(NoteOf(days, day)) + Number(noted.value));
  }
  left.Set("battle", JsonNode::Object({{"days", days}}));
}

void AddEndedMissions(Call& call, std::vector<Due>& due) {
  const auto& [day, ends, boards] = EndsOf(call);
  if (!ends.empty()) due.push_back({Beginning(*ends.begin()), SendRest});
  if (!boards.empty()) due.push_back({Beginning(*boards.begin()), SendRestOfBoard});
}

void CountBattle(Call& call, const FoughtBattle& battle) {
  CountMission(call, "battle");
  if (battle.isOnline) CountMission(call, "online_battle");
  if (battle.isOfSeason) CountMission(call, "season_battle");
  if (!battle.hasWon) return;
  CountMission(call, "win");
  if (battle.isOnline) CountMission(call, "online_win");
  if (battle.isOfEvent) CountMission(call, "event_win");
}

std::int64_t CountOf(Call& call, std::string_view deed, int since, int until) {
  return CountOf(call, call.Me().id, deed, since, until);
}

std::int64_t CountOf(Records& records, std::int64_t playerId, std::string_view deed, int since, int until) {
  const JsonNode done = records.DocumentOf("deeds", playerId)[deed];
  if (since == 0) return Number(done["ever"]);
  const int last = DayOf(records.now) + 1;  // west of where he was an hour ago, that may have been tomorrow
  std::int64_t count = 0;
  for (const JsonMember& noted : DaysOf(done).Members())
    if (const int day = NotedDay(ReadNumber<double>(noted.Key()));
        day >= since && day <= last && (until == 0 || day < until))
      count += Number(noted.value);
  return count;
}

JsonNode Described(const Call& call, const JsonNode& reward) {
  JsonNode described = reward.Clone();
  const auto add = [&](const JsonNode& known) {
    for (const JsonMember& member : known.Members())
      if (!described.Has(member.Key())) described.Set(member.Key(), member.value);
  };
  for (const std::string kind : {"evoitem", "event_coin", "gacha_ticket"})
    if (reward.Has(kind + "_id")) add(call.catalog.Item(kind, reward[kind + "_id"].Value()));
  if (reward.Has("box_id")) {
    add(call.catalog.Json("profile_cards.json")["kinds"][reward["box_id"].Value()]);
    described.Remove("inside");
  }
  if (reward.Has("card_id") && !reward.Has("level")) described.Set("level", 1);
  if (reward.Has("tag_id")) add(TagKind::Find(call.catalog, reward["tag_id"].Value()).LevelJson(1));
  return described;
}

JsonNode WithWay(const JsonNode& mission) {
  constexpr std::pair<std::string_view, std::string_view> WAYS[] = {
      {"battle", "quest"},        {"win", "quest"},          {"online_battle", "vsplayer"},
      {"online_win", "vsplayer"}, {"challenge", "vsplayer"}, {"draw", "gacha"},
      {"sell", "cardbox"},        {"power_up", "cardbox"},   {"evolve", "cardbox"}};
  JsonNode json = mission.Clone();
  const auto way =
      std::ranges::find(WAYS, mission["deed"].Value(), &std::pair<std::string_view, std::string_view>::first);
  if (way != std::end(WAYS) && !mission.Has("link")) json.Set("link", way->second);
  return json;
}

JsonNode MissionInfo(Call& call) {
  int badge = 0;
  bool isNew = false, runsForAll = false;
  for (const std::string_view type : TYPES) {
    const MissionList list(call, std::string(type));
    if (!list.Runs()) continue;
    badge += list.Badge();
    isNew = isNew || list.HasNew();
    runsForAll = runsForAll || type == "all";
  }
  return JsonNode::Object({{"is_open", Number(call.catalog.Json("welcome.json")["opens_missions"])},
                           {"is_new", isNew ? 1 : 0},
                           {"is_open_all_mission", runsForAll ? 1 : 0},
                           {"is_notification", badge > 0 ? 1 : 0},
                           {"badge", badge}});
}

void AddMissionRoutes(Routes& routes) {
  routes["/mission/list"] = {Lists};
  routes["/mission/receivereward"] = {ReceiveReward};
  routes["/mission/receiveallreward"] = {ReceiveAll};
  routes["/mission/changemission"] = {[](Call& call) {
    MissionList list(call, call.Text("type"));
    return list.Exchange(list.Find(call.Text("id")));
  }};
  routes["/mission/clearmission"] = {[](Call& call) {
    MissionList list(call, call.Text("type"));
    return list.Clear(list.Find(call.Text("id")));
  }};
  routes["/mission/checkmission"] = {[](Call& call) {
    MissionList(call, call.Text("type")).Read();
    return JsonNode();
  }};
}

}  // namespace standin
