// The cup of world/versus.json, which is held again and again.
#include "standin/features/cups.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "standin/features/decks.h"
#include "standin/features/features.h"
#include "standin/numbers.h"
#include "standin/terms.h"

namespace standin {
namespace {

// One player's record for one edition of the cup. It carries the cup's name and battle times along
// with the counters, so that past editions can still be ranked and named when the catalog
// describes another one.
struct CupStanding : TermStanding {
  std::string name;         // of the cup
  double from = 0, to = 0;  // its battles

  void Describe(Members& m) {
    TermStanding::Describe(m);
    m("name", name)("from", from)("to", to);
  }
};

// The present cup, and how somebody stands in it and in those before.
class Cup {
 public:
  // Takes only the first event of the menu. Without one, json_ and all_ stay empty, so callers
  // must ask IsHeld before Standing, Place or AddTo, which read all_.front().
  Cup(Records& call, std::int64_t playerId) : call_(call), playerId_(playerId) {
    const JsonNode& cups = call.catalog.Json("versus.json")["menu"]["cup"]["event"];
    if (cups.Count() == 0) return;
    json_ = Held(call, cups[0]);
    // A new edition starts from a blank standing, whatever the earlier one was. The entries here
    // are copies: a change to them lasts only once Keep has written it back.
    all_ = Record().From(NumberOf<std::int64_t>(json_, "edition"), [](const CupStanding*) { return CupStanding(); });
    CupStanding& now = all_.front();
    now.name = json_["cup_name"].Value();
    now.from = NumberOf<double>(Term("battle"), "from_time");
    now.to = NumberOf<double>(Term("battle"), "to_time");
  }
  explicit Cup(Call& call) : Cup(call, call.Me().id) {}

  bool IsHeld() const { return static_cast<bool>(json_); }
  const JsonNode& Json() const { return json_; }
  const CupStanding& Standing() const { return all_.front(); }

  // The catalog's members go in first, so the player's own numbers win where a key occurs in both.
  // The node is passed by value, yet the caller sees what is set, as Info relies on.
  void AddTo(JsonNode json) const {
    for (const JsonMember& member : json_.Members()) json.Set(member.Key(), member.value);
    const CupStanding& now = Standing();
    json.Set("ranking", Place()).Set("point", now.point).Set("win_cnt", now.wins);
    json.Set("play_cnt", now.battles).Set("continuous_win_cnt", now.streak);
  }

  // Takes the points of all players from the records of that edition; whoever has not fought in it
  // yields nullopt instead of a score.
  PointRace RaceOf(const CupStanding& standing) const {
    return {.from = standing.from,
            .to = standing.to,
            .players = PlayersIn<CupStanding>(call_, "cup", standing.term, [](const CupStanding& each) {
              return each.HasFought() ? std::optional(each.point) : std::nullopt;
            })};
  }
  int PlaceIn(const CupStanding& standing) const { return RaceOf(standing).PlaceOf(call_, playerId_); }
  int Place() const { return PlaceIn(Standing()); }

  // The first threshold that the place does not exceed decides, so the list has to run from the
  // smallest up. With thresholds of 10 and 100, say, place 50 takes the second title and place 101
  // is "amateur".
  std::string TitleAt(int place) const {
    const auto& titles = json_["ranking_threshold"].Items();
    const auto title =
        std::ranges::find_if(titles, [&](const auto& each) { return place <= NumberOf(each, "threshold"); });
    return title == titles.end() ? "amateur" : std::string((*title)["title_id"].Value());
  }

  // Of the last cup in which he has fought, once its results are out.
  const CupStanding* Result() const {
    return IsHeld() ? LastResult(all_, call_.now >= NumberOf<double>(Term("result"), "from_time")) : nullptr;
  }
  JsonNode Best() const {
    std::vector<std::pair<int, std::string>> places;
    for (const CupStanding& each : all_) places.emplace_back(PlaceIn(each), each.name);
    return BestPlace(places);
  }

  // Keep has to come before anybody asks for the new place, because RaceOf reads the records and
  // not all_.
  JsonNode CountBattle(bool hasWon) {
    const JsonNode told = CountForPoints(all_.front(), hasWon);
    Record().Keep(all_.front());
    return told;
  }
  // Works on a copy, since Result hands out a const standing; the mark that it was told is kept
  // only when it is new.
  bool TellResultOnce(CupStanding result) {
    const bool isNew = TellOnce(result.told, result.battles);
    if (isNew) Record().Keep(result);
    return isNew;
  }

 private:
  Standings<CupStanding>& Record() const { return call_.RecordOf<Standings<CupStanding>>("cup", playerId_); }
  // A schedule needs a "battle" term for the constructor and a "result" term for Result; a missing
  // one throws.
  const JsonNode& Term(std::string_view name) const {
    for (const JsonNode& term : json_["schedule"].Items())
      if (term["term"].Value() == name) return term;
    throw std::invalid_argument("A cup has no term " + std::string(name));
  }

  Records& call_;
  const std::int64_t playerId_;
  JsonNode json_;
  // The present edition is in front; empty while no cup is held.
  std::vector<CupStanding> all_;
};

// For the routes, which cannot answer without a cup; the other callers test IsHeld themselves and
// leave the cup out.
Cup HeldCup(Call& call) {
  Cup cup(call);
  if (!cup.IsHeld()) throw Refusal{APIStatus::PARAMETER_INVALID};
  return cup;
}

JsonNode Info(Call& call) {
  JsonNode info = Decks::RuleOf(call, "cup");
  HeldCup(call).AddTo(info);
  // The same count under a second key; it can be read only after AddTo has set it.
  return info.Set("battle_cnt", info["play_cnt"]);
}

JsonNode Ranking(Call& call) {
  const Cup cup = HeldCup(call);
  const JsonNode ranking = cup.RaceOf(cup.Standing()).Ranking(call, call.Text("type") == "friend");
  for (JsonNode row : ranking.Items()) row.Set("curr_cup_title_id", cup.TitleAt(NumberOf(row, "ranking")));
  return JsonNode::Object({{"ranking", ranking}});
}

// Nobody plays for it here: the player looks at the others.
JsonNode CampaignRanking(Call& call) {
  const JsonNode ranking = PointRace().Ranking(call, call.Text("type") == "friend");
  // Invents a time from the place: place 1 lies 3,600,000 before now and place 3 lies 10,800,000
  // before it, so better places are later.
  for (JsonNode row : ranking.Items()) row.Set("achieve_tme", call.now - 3'600'000.0 * NumberOf(row, "ranking"));
  return JsonNode::Object({{"ranking", ranking}});
}

}  // namespace

void AddCup(Call& call, JsonNode json) {
  const Cup cup(call);
  if (cup.IsHeld()) cup.AddTo(json);
}

void RequireCup(Call& call) {
  const Cup cup(call);
  // Both ends of the term count as inside, and any "battle" term of the schedule will do.
  const auto isBattle = [&](const JsonNode& term) {
    return term["term"].Value() == "battle" && NumberOf<double>(term, "from_time") <= call.now &&
           call.now <= NumberOf<double>(term, "to_time");
  };
  if (std::ranges::none_of(cup.Json()["schedule"].Items(), isBattle))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_CUPOUTOFSCHEDULE};
  // No limit in the catalog means as many battles as he likes. With a limit of 5, he is let in
  // with 4 battles counted and refused with 5.
  if (cup.Json().Has("battle_cnt_limit") && cup.Standing().battles >= NumberOf(cup.Json(), "battle_cnt_limit"))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_REACHLIMITBATTLECNT};
}

void TellLastCup(Call& call, JsonNode& answer) {
  Cup cup(call);
  const CupStanding* result = cup.Result();
  // Asking marks the result as told, so a later call adds nothing to its answer.
  if (!result || !cup.TellResultOnce(*result)) return;
  const int place = cup.PlaceIn(*result);
  answer.Set("cup_result", JsonNode::Object({{"cup_id", cup.Json()["cup_id"]},
                                             {"cup_title_id", cup.TitleAt(place)},
                                             {"ranking", place},
                                             {"point", result->point}}));
}

void RecordCupBattle(Call& call, std::string_view type, bool hasWon, JsonNode& answer) {
  if (type != "CP") return;
  Cup cup(call);
  if (!cup.IsHeld()) return;
  const JsonNode counted = cup.CountBattle(hasWon);
  // The place is worked out after CountBattle, so it includes this battle.
  answer.Set("cup", counted.Clone().Set("cup_id", cup.Json()["cup_id"]).Set("ranking", cup.Place()));
}

JsonNode CupStandingOf(Records& call, std::int64_t playerId) {
  const Cup cup(call, playerId);
  if (!cup.IsHeld()) return JsonNode::Object();
  return JsonNode::Object({{"ranking", cup.Place()}, {"continuous_win_cnt", cup.Standing().streak}});
}

Honours CupHonoursOf(Records& call, std::int64_t playerId) {
  const Cup cup(call, playerId);
  if (!cup.IsHeld()) return {};
  const CupStanding* result = cup.Result();
  // The title stays empty until a result is out, while the best place is looked up regardless.
  return {result ? cup.TitleAt(cup.PlaceIn(*result)) : "", cup.Best()};
}

void AddCupRoutes(Routes& routes) {
  routes["/cup/info"] = {Info};
  routes["/cup/ranking"] = {Ranking};
  routes["/cp_gw/ranking"] = {CampaignRanking};
}

}  // namespace standin
