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

// How somebody stands in the present cup, {"name", "from", "to": of its battles, "point", "battles", "wins", "streak",
// "told"}, and in those before.
class Standing {
 public:
  explicit Standing(Call& call) : Standing(call, call.Me().id) {}
  Standing(Records& call, std::int64_t playerId) : call_(call), playerId_(playerId) {
    const JsonNode& cups = call.catalog.Json("versus.json")["menu"]["cup"]["event"];
    if (cups.Count() == 0) return;
    cup_ = Held(call, cups[0]);
    all_ = StandingsOf(call.DocumentOf("cup", playerId), ReadNumber<std::int64_t>(cup_["edition"].Value()),
                       [](const JsonNode&) { return JsonNode::Object(); });
    const JsonNode& battles = Term("battle");
    Json().Set("name", cup_["cup_name"]).Set("from", battles["from_time"]).Set("to", battles["to_time"]);
  }

  bool Exists() const { return static_cast<bool>(cup_); }
  const JsonNode& Cup() const { return cup_; }
  JsonNode Json() const { return all_.front(); }

  void AddTo(JsonNode json) const {
    for (const JsonMember& member : cup_.Members()) json.Set(member.Key(), member.value);
    json.Set("ranking", Place()).Set("point", NumberOf(Json(), "point")).Set("win_cnt", NumberOf(Json(), "wins"));
    json.Set("play_cnt", NumberOf(Json(), "battles")).Set("continuous_win_cnt", NumberOf(Json(), "streak"));
  }

  PointRace RaceOf(const JsonNode& standing) const {
    return {.from = NumberOf<double>(standing, "from"),
            .to = NumberOf<double>(standing, "to"),
            .players = PlayersIn(call_, "cup", standing["term"], [](const JsonNode& each) {
              return NumberOf(each, "battles") > 0 ? std::optional(NumberOf(each, "point")) : std::nullopt;
            })};
  }
  int PlaceIn(const JsonNode& standing) const { return RaceOf(standing).PlaceOf(call_, playerId_); }
  int Place() const { return PlaceIn(Json()); }

  std::string TitleAt(int place) const {
    const auto& titles = cup_["ranking_threshold"].Items();
    const auto title =
        std::ranges::find_if(titles, [&](const auto& each) { return place <= NumberOf(each, "threshold"); });
    return title == titles.end() ? "amateur" : std::string((*title)["title_id"].Value());
  }

  // Of the last cup in which he has fought, once its results are out.
  JsonNode Result() const {
    return Exists() ? LastResult(all_, call_.now >= NumberOf<double>(Term("result"), "from_time")) : JsonNode();
  }
  JsonNode Best() const {
    std::vector<std::pair<int, std::string>> places;
    for (const JsonNode& each : all_) places.emplace_back(PlaceIn(each), each["name"].Value());
    return BestPlace(places);
  }

 private:
  const JsonNode& Term(std::string_view name) const {
    for (const JsonNode& term : cup_["schedule"].Items())
      if (term["term"].Value() == name) return term;
    throw std::invalid_argument("A cup has no term " + std::string(name));
  }

  Records& call_;
  const std::int64_t playerId_;
  JsonNode cup_;
  std::vector<JsonNode> all_;
};

JsonNode Info(Call& call) {
  const Standing standing(call);
  if (!standing.Exists()) throw Refusal{APIStatus::PARAMETER_INVALID};
  JsonNode info = Decks::RuleOf(call, "cup");
  standing.AddTo(info);
  return info.Set("battle_cnt", info["play_cnt"]);
}

JsonNode Ranking(Call& call) {
  const Standing standing(call);
  if (!standing.Exists()) throw Refusal{APIStatus::PARAMETER_INVALID};
  const JsonNode ranking = standing.RaceOf(standing.Json()).Ranking(call, call.Text("type") == "friend");
  for (JsonNode row : ranking.Items()) row.Set("curr_cup_title_id", standing.TitleAt(NumberOf(row, "ranking")));
  return JsonNode::Object({{"ranking", ranking}});
}

// Nobody plays for it here: the player looks at the others.
JsonNode CampaignRanking(Call& call) {
  const JsonNode ranking = PointRace().Ranking(call, call.Text("type") == "friend");
  for (JsonNode row : ranking.Items()) row.Set("achieve_tme", call.now - 3'600'000.0 * NumberOf(row, "ranking"));
  return JsonNode::Object({{"ranking", ranking}});
}

}  // namespace

void AddCup(Call& call, JsonNode json) {
  const Standing standing(call);
  if (standing.Exists()) standing.AddTo(json);
}

void RequireCup(Call& call) {
  const Standing standing(call);
  const auto isBattle = [&](const JsonNode& term) {
    return term["term"].Value() == "battle" && NumberOf<double>(term, "from_time") <= call.now &&
           call.now <= NumberOf<double>(term, "to_time");
  };
  const JsonNode& cup = standing.Cup();
  if (std::ranges::none_of(cup["schedule"].Items(), isBattle))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_CUPOUTOFSCHEDULE};
  if (cup.Has("battle_cnt_limit") && NumberOf(standing.Json(), "battles") >= NumberOf(cup, "battle_cnt_limit"))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_REACHLIMITBATTLECNT};
}

void TellLastCup(Call& call, JsonNode& answer) {
  const Standing standing(call);
  const JsonNode result = standing.Result();
  if (!result || !TellOnce(result, "told", NumberOf(result, "battles"))) return;
  const int place = standing.PlaceIn(result);
  answer.Set("cup_result", JsonNode::Object({{"cup_id", standing.Cup()["cup_id"]},
                                             {"cup_title_id", standing.TitleAt(place)},
                                             {"ranking", place},
                                             {"point", result["point"]}}));
}

void RecordCupBattle(Call& call, std::string_view type, bool hasWon, JsonNode& answer) {
  if (type != "CP") return;
  const Standing standing(call);
  if (!standing.Exists()) return;
  answer.Set(
      "cup",
      CountForPoints(standing.Json(), hasWon).Set("cup_id", standing.Cup()["cup_id"]).Set("ranking", standing.Place()));
}

JsonNode CupStandingOf(Records& call, std::int64_t playerId) {
  const Standing standing(call, playerId);
  if (!standing.Exists()) return JsonNode::Object();
  return JsonNode::Object({{"ranking", standing.Place()}, {"continuous_win_cnt", NumberOf(standing.Json(), "streak")}});
}

Honours CupHonoursOf(Records& call, std::int64_t playerId) {
  const Standing standing(call, playerId);
  if (!standing.Exists()) return {};
  const JsonNode result = standing.Result();
  return {result ? standing.TitleAt(standing.PlaceIn(result)) : "", standing.Best()};
}

void AddCupRoutes(Routes& routes) {
  routes["/cup/info"] = {Info};
  routes["/cup/ranking"] = {Ranking};
  routes["/cp_gw/ranking"] = {CampaignRanking};
}

}  // namespace standin
