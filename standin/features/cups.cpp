// The cup of world/versus.json. Its terms are counted from the day on which somebody first asks for it; once they are
// over, it is held again.
#include "standin/features/cups.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "standin/features/features.h"

namespace standin {
namespace {

constexpr int WIN_POINTS = 30, STREAK_POINTS = 5, LONGEST_STREAK = 5, LOSS_POINTS = 5;
constexpr int POINTS_FOR_A_RANK = 5;  // how the others stand

int IntOf(const JsonNode& node, std::string_view key) {
  return node.Has(key) ? ReadNumber<int>(node[key].Value()) : 0;
}

// How the caller stands, {"edition", "point", "battles", "wins", "streak", "told"}, and "ended" with what the home has
// to tell him.
class Standing {
 public:
  explicit Standing(Call& call) : call_(call), json_(call.Document("cup")) {
    const JsonNode& cups = call.catalog.Json("versus.json")["menu"]["cup"]["event"];
    if (cups.Count() == 0) return;
    const std::optional<std::string> known = call.store.Get("cup", "began");
    std::string began = known.value_or(NumberText(call.now));
    cup_ = WithDates(cups[0], ReadNumber<double>(began));
    if (known && ToTime() < call.now) {
      if (json_["edition"].Value() == began) End();
      began = NumberText(call.now);
      cup_ = WithDates(cups[0], call.now);
    }
    call.store.Put("cup", "began", began);
    if (json_["edition"].Value() != began) {
      for (const char* key : {"point", "battles", "wins", "streak"}) json_.Set(key, 0);
      json_.Set("edition", began).Set("told", false);
    }
    if (IsResultOut()) End();
  }

  bool Exists() const { return static_cast<bool>(cup_); }
  const JsonNode& Cup() const { return cup_; }
  JsonNode Json() const { return json_; }

  void AddTo(JsonNode json) const {
    for (const JsonMember& member : cup_.Members()) json.Set(member.Key(), member.value);
    json.Set("ranking", Place()).Set("point", json_["point"]).Set("win_cnt", json_["wins"]);
    json.Set("play_cnt", json_["battles"]).Set("continuous_win_cnt", json_["streak"]);
  }

  PointRace Race() const { return {0, IntOf(json_, "battles") > 0, IntOf(json_, "point")}; }
  int Place() const { return Race().Place(call_); }

  std::string TitleAt(int place) const {
    const auto& titles = cup_["ranking_threshold"].Items();
    const auto title =
        std::ranges::find_if(titles, [&](const auto& each) { return place <= IntOf(each, "threshold"); });
    return title == titles.end() ? "amateur" : std::string((*title)["title_id"].Value());
  }

 private:
  double ToTime() const {
    const JsonNode& terms = cup_["schedule"];
    return terms.Count() == 0 ? call_.now : ReadNumber<double>(terms[terms.Count() - 1]["to_time"].Value());
  }

  bool IsResultOut() const {
    return std::ranges::any_of(cup_["schedule"].Items(), [&](const JsonNode& term) {
      return term["term"].Value() == "result" && ReadNumber<double>(term["from_time"].Value()) <= call_.now;
    });
  }

  void End() {
    if (IntOf(json_, "battles") == 0 || json_["told"].Value() == "true") return;
    json_.Set("told", true)
        .Set("ended", JsonNode::Object({{"cup_id", cup_["cup_id"]},
                                        {"cup_title_id", TitleAt(Place())},
                                        {"ranking", Place()},
                                        {"point", json_["point"]}}));
  }

  Call& call_;
  JsonNode json_, cup_;
};

JsonNode Info(Call& call) {
  const Standing standing(call);
  if (!standing.Exists()) throw Refusal{APIStatus::PARAMETER_INVALID};
  JsonNode info = call.catalog.Json("deck_kinds.json")["cup"]["rule"].Clone();
  standing.AddTo(info);
  return info.Set("battle_cnt", standing.Json()["battles"]);
}

JsonNode Ranking(Call& call) {
  const Standing standing(call);
  const JsonNode ranking = standing.Race().Ranking(call, call.Text("type") == "friend");
  for (JsonNode row : ranking.Items()) row.Set("curr_cup_title_id", standing.TitleAt(IntOf(row, "ranking")));
  return JsonNode::Object({{"ranking", ranking}});
}

// Nobody plays for it here: the player looks at the others.
JsonNode CampaignRanking(Call& call) {
  const JsonNode ranking = PointRace().Ranking(call, call.Text("type") == "friend");
  for (JsonNode row : ranking.Items()) row.Set("achieve_tme", call.now - 3'600'000.0 * IntOf(row, "ranking"));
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
    const auto time = [&](const char* key) { return ReadNumber<double>(term[key].Value()); };
    return term["term"].Value() == "battle" && time("from_time") <= call.now && call.now <= time("to_time");
  };
  if (std::ranges::none_of(standing.Cup()["schedule"].Items(), isBattle))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_CUPOUTOFSCHEDULE};
  const JsonNode& cup = standing.Cup();
  if (cup.Has("battle_cnt_limit") && IntOf(standing.Json(), "battles") >= IntOf(cup, "battle_cnt_limit"))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_REACHLIMITBATTLECNT};
}

void TellLastCup(Call& call, JsonNode& answer) {
  JsonNode json = Standing(call).Json();
  if (!json.Has("ended")) return;
  answer.Set("cup_result", json["ended"].Clone());
  json.Remove("ended");
}

void RecordCupBattle(Call& call, std::string_view type, bool hasWon, JsonNode& answer) {
  if (type != "CP") return;
  const Standing standing(call);
  if (!standing.Exists()) return;
  answer.Set(
      "cup",
      CountForPoints(standing.Json(), hasWon).Set("cup_id", standing.Cup()["cup_id"]).Set("ranking", standing.Place()));
}

JsonNode CountForPoints(JsonNode standing, bool hasWon) {
  JsonNode result = JsonNode::Object();
  const auto change = [&](const char* key, const std::string& told, int value) {
    result.Set(told + "_before", IntOf(standing, key)).Set(told + "_after", value);
    standing.Set(key, value);
  };
  const int streak = hasWon ? IntOf(standing, "streak") + 1 : 0;
  const int bonus = hasWon ? STREAK_POINTS * std::min(streak - 1, LONGEST_STREAK) : 0;
  const int points = hasWon ? WIN_POINTS : LOSS_POINTS;
  JsonNode detail = JsonNode::Array({JsonNode::Object({{"type", hasWon ? "win" : "lose"}, {"point", points}})});
  if (bonus > 0) detail.Add(JsonNode::Object({{"type", "continuous_win_cnt"}, {"point", bonus}}));
  change("point", "point", IntOf(standing, "point") + points + bonus);
  change("battles", "play_cnt", IntOf(standing, "battles") + 1);
  change("wins", "win_cnt", IntOf(standing, "wins") + hasWon);
  change("streak", "continuous_win_cnt", streak);
  return result.Set("point_detail", detail);
}

int PointRace::PointsOf(const Rival& rival) const {
  return base + rival.rank * POINTS_FOR_A_RANK;
}

int PointRace::Place(const Call& call) const {
  if (!takesPart) return 0;
  const std::vector<Rival> rivals = Rivals::All(call.catalog);
  return 1 + static_cast<int>(std::ranges::count_if(rivals, [&](const Rival& each) { return PointsOf(each) > point; }));
}

JsonNode PointRace::Ranking(Call& call, bool onlyFriends) const {
  std::vector<std::pair<int, JsonNode>> rows;
  if (takesPart) rows.emplace_back(point, call.Me().UserJson(call.catalog));
  for (const Rival& rival : Rivals::All(call.catalog))
    if (!onlyFriends || rival.isFriend) rows.emplace_back(PointsOf(rival), rival.UserJson(call.catalog));
  std::ranges::stable_sort(rows, std::greater(), [](const auto& row) { return row.first; });
  JsonNode ranking = JsonNode::Array();
  for (int place = 0; const auto& [points, user] : rows)
    ranking.Add(user.Clone().Set("ranking", ++place).Set("point", points));
  return ranking;
}

void AddCupRoutes(Routes& routes) {
  routes["/cup/info"] = {Info};
  routes["/cup/ranking"] = {Ranking};
  routes["/cp_gw/ranking"] = {CampaignRanking};
}

}  // namespace standin
