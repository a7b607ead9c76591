// What tournaments bring besides their results: tags that grow, this month's standing, and the event for those who hold
// them. The world's files tell it; nothing of it changes.
#include "engine/base/number_text.h"
#include "standin/features/features.h"
#include "standin/features/tournaments.h"
#include "standin/rivals.h"
#include "standin/tags.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr std::size_t MOST_TOURNAMENTS = 3;

JsonNode TagJson(Call& call, const JsonNode& row) {
  const bool isDone = row["done"].Value() == row["of"].Value();
  JsonNode tag = TagKind::Find(call.catalog, row["tag"].Value()).LevelJson(1);
  for (const char* key : {"term", "exp", "total_exp"}) tag.Set(key, row[key]);
  return tag.Set("status", isDone ? "complete" : "progress")
      .Set("challenge", JsonNode::Object({{"text", row["text"]},
                                          {"exp", row["done"]},
                                          {"total_exp", row["of"]},
                                          {"status", isDone ? "complete" : "progress"}}));
}

JsonNode Challenges(Call& call) {
  const JsonNode world = Held(call, call.catalog.Json("tournament_standings.json"));
  JsonNode answer = JsonNode::Object();
  for (const char* key : {"event", "monthly", "owner"}) {
    JsonNode group = world[key].Clone();
    JsonNode tags = JsonNode::Array();
    for (const JsonNode& row : group["tags"].Items()) tags.Add(TagJson(call, row));
    group.Remove("tags");
    answer.Set(key, group.Set("tag_list", tags));
  }
  return answer;
}

template <int PER_RANK>
JsonNode Players(Call& call) {
  std::vector<Rival> rivals = Rivals::All(call.catalog);
  std::ranges::stable_sort(rivals, std::greater(), &Rival::rank);
  JsonNode players = JsonNode::Array();
  for (const Rival& rival : rivals)
    players.Add(rival.UserJson(call.catalog).Set("order_no", players.Count() + 1).Set("point", rival.rank * PER_RANK));
  return JsonNode::Object({{"tag_display_player", players}});
}

JsonNode ClimaxBattles(Call& call) {
  return JsonNode::Object({{"custom_battle", TournamentsJson(call, TournamentPhase::OVER, MOST_TOURNAMENTS)}});
}

JsonNode OrganiserEvent(Call& call) {
  JsonNode ranked = JsonNode::Array();
  for (const JsonNode& battle : TournamentsJson(call, TournamentPhase::HELD, MOST_TOURNAMENTS).Items()) {
    const int place = static_cast<int>(ranked.Count()) + 1;
    JsonNode row = battle.Clone();
    row.Set("ranking", place).Set("climax_score", 120 - 20 * place).Set("is_climax_battle", place == 1);
    if (battle.Has("battle_cnt")) {  // he takes part
      const bool isPromoter = battle["promoter_user"]["user_id"].Value() == NumberText(call.Me().id);
      row.Set("join_as", isPromoter ? "promoter" : "member");
    }
    ranked.Add(row);
  }
  return Held(call, call.catalog.Json("organiser_event.json")).Set("custom_battle", ranked);
}

}  // namespace

void AddTournamentStandingRoutes(Routes& routes) {
  routes["/custombattle/challenge"] = {Challenges};
  routes["/custombattle/achievementpermanent"] = {Players<13>};
  routes["/custombattle/achievementweekend"] = {Players<4>};
  routes["/custombattle/achievementclimaxbattle"] = {ClimaxBattles};
  routes["/custombattle/createeventranking"] = {OrganiserEvent};
}

}  // namespace standin
