// The decisive battles with their helpers and missions, and the tower.

#include <algorithm>

#include "engine/base/number_text.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/quests.h"
#include "standin/rivals.h"

namespace standin {
namespace {

// --- Rankings

struct Ranker {
  JsonNode user;
  std::int64_t score;
  bool isMe = false;
};

// The best first, and equals on one place. The player is in it once he has a score.
JsonNode RankingJson(Call& call, std::vector<Ranker> rankers, std::int64_t myScore, std::string_view scoreKey) {
  rankers.push_back({call.Me().UserJson(call.catalog), myScore, true});
  std::erase_if(rankers, [](const Ranker& ranker) { return ranker.score <= 0; });
  std::ranges::stable_sort(rankers, std::greater(), &Ranker::score);
  JsonNode rows = JsonNode::Array(), answer = JsonNode::Object({{"ranking", rows}});
  for (Ranker& ranker : rankers) {
    const auto place = std::ranges::find(rankers, ranker.score, &Ranker::score) - rankers.begin() + 1;
    rows.Add(ranker.user.Set("ranking", place).Set(scoreKey, ranker.score));
    if (ranker.isMe) answer.Set("my_ranking", place);
  }
  return answer;
}

// His best of this month, in the document "missions".
std::string DamageKey(const Call& call, int group) {
  return NumberText(group) + " " + Quests::Season(call.now);
}
std::int64_t BestMissionDamage(Call& call, int group) {
  return TryReadNumber<std::int64_t>(call.Document("missions")[DamageKey(call, group)].Value()).value_or(0);
}
std::int64_t MissionDamageOf(const Rival& rival, double now) {
  const Term month = StageRow().TermAt(now);
  return rival.DamageBy(now, month.from, month.to);
}

JsonNode MissionRankingJson(Call& call, int group, bool friendsOnly) {
  std::vector<Ranker> rankers;
  for (const Rival& rival : RivalsOf(call)) {
    if (rival.isFriend || !friendsOnly) rankers.push_back({rival.UserJson(call), MissionDamageOf(rival, call.now)});
  }
  return RankingJson(call, std::move(rankers), BestMissionDamage(call, group), "point");
}

JsonNode MissionRanking(Call& call) {
  return MissionRankingJson(call, call.Int("group_id"), call.Text("type") == "friend");
}

// --- Decisive battles

// A recommended rank is told only to those below it, with a warning.
JsonNode Advised(Call& call, JsonNode record) {
  const std::optional<int> rank = TryReadNumber<int>(record["recommend_rank_lower"].Value());
  if (call.Me().Rank() < rank)
    return record.Set("recommend_rank_alert",
                      "推奨ランクは" + NumberText(*rank) + "以上です。\nそれでも挑戦しますか？");
  record.Remove("recommend_rank_lower");
  return record;
}

// What the records of an event and of its areas share.
JsonNode EventRecord(Call& call, const StageRow& event, std::string_view flag) {
  const Term term = Quests::TermFor(call, event);
  return JsonNode::Object({{"category", event.IsTower() ? "TOWER" : "DECISIVE"},
                           {"event_type", event.kind},
                           {"flag", flag},
                           {"from_time", term.from},
                           {"to_time", term.to},
                           {"bonus", event.BonusJson(call.now)}});
}

std::string_view FlagOfStages(Call& call, const QuestStage& first, const QuestStage& last) {
  return Quests::IsPassed(call, last) ? "CLEARED" : Quests::IsPassed(call, first) ? "UNKNOWN" : "NEW";
}

JsonNode EventAreaRecord(Call& call, const StageRow& event, const QuestArea& area, int no) {
  JsonNode record = EventRecord(call, event, FlagOfStages(call, area.stages.at(0), area.stages.back()));
  return record.Set("area_id", area.id)
      .Set("area_no", no)
      .Set("area_name", area.name)
      .Set("stage_count", area.stages.size());
}

// The stage behind the first open one tells how it opens.
JsonNode DecisiveStagesJson(Call& call, const QuestArea& area) {
  JsonNode stages = JsonNode::Array();
  const QuestStage* previous = nullptr;
  bool wasOpen = true;
  for (const QuestStage& stage : area.stages) {
    const bool isOpen = !previous || Quests::IsCleared(call, *previous);
    const char* flag = !isOpen ? "LOCKED" : Quests::IsCleared(call, stage) ? "CLEARED" : "NEW";
    JsonNode record = Quests::StageJson(stage, static_cast<int>(stages.Count()) + 1, flag);
    if (!isOpen && wasOpen) {
      record.Set("how_to_unlock", "「" + previous->name + "」クリアで解放");
      record.Set("unlock_alert",
                 "「" + stage.name + "」に挑戦するには、\n「" + previous->name + "」をクリアしてください。");
    }
    stages.Add(Advised(call, record));
    previous = &stage;
    wasOpen = isOpen;
  }
  return stages;
}

JsonNode DecisiveAreaJson(Call& call, const StageRow& event, std::size_t index) {
  const QuestArea& area = event.areas[index];
  JsonNode record = EventAreaRecord(call, event, area, static_cast<int>(index) + 1);
  record.Set("stage", DecisiveStagesJson(call, area));
  if (index > 0 && !Quests::IsCleared(call, event.areas[index - 1].stages.back()))
    record.Set("flag", "LOCKED").Set("how_to_unlock", "「" + event.areas[index - 1].name + "」クリアで解放");
  if (const int group = area.stages[0].missionGroup; group > 0) {
    JsonNode mission = JsonNode::Object({{"group_id", group}});
    if (const std::int64_t best = BestMissionDamage(call, group); best > 0)
      mission.Set("my_best", best).Set("my_ranking", MissionRankingJson(call, group, false)["my_ranking"]);
    record.Set("all_mission", mission);
  }
  if (event.areas.size() == 1) SetMembers(record, event.members);
  SetMembers(record, area.members);
  return Advised(call, record);
}

JsonNode Helpers(Call& call) {
  JsonNode lists = JsonNode::Object();
  for (std::size_t tribe = 0; tribe < Rival::TRIBES.size(); ++tribe) {
    JsonNode list = JsonNode::Array();
    for (const Rival& rival : RivalsOf(call)) list.Add(rival.HelperJson(call, tribe));
    lists.Set(Rival::TRIBES[tribe], list);
  }
  return JsonNode::Object({{"helper_list", lists}});
}

// --- The tower

// Of this season.
struct TowerClimb {
  StageRow event;
  std::vector<QuestStage> floors;  // from the ground up
  std::size_t passed = 0;

  explicit TowerClimb(Call& call) {
    const std::vector<StageRow> events = Quests::Events(call.catalog);
    const auto tower = std::ranges::find_if(events, &StageRow::IsTower);
    if (tower == events.end() || call.Text("tower_season") != Quests::Season(call.now))
      throw Refusal{APIStatus::ERRORS_BATTLE_INVALIDTOWERSEASON};
    event = *tower;
    floors = event.areas.at(0).stages;
    while (passed < floors.size() && Quests::IsPassed(call, floors[passed])) ++passed;
  }

  int ClearedMaxFloor(Call& call) const {
    std::size_t floor = passed;
    while (floor > 0 && !Quests::IsCleared(call, floors[floor - 1])) --floor;
    return static_cast<int>(floor);
  }

  std::size_t IndexOf(std::string_view stageId) const {
    const auto floor = std::ranges::find(floors, stageId, &QuestStage::id);
    if (floor == floors.end()) throw Refusal{APIStatus::ERRORS_TOWERSKIP_NOSUCHSTAGE};
    return static_cast<std::size_t>(floor - floors.begin());
  }

  int FloorOf(const Call& call, const Rival& rival) const {
    const Term month = event.TermAt(call.now);
    return rival.FloorBy(call.now, month.from, month.to);
  }

  // A friend stands on the floor above his highest; who has cleared them all stays on the top.
  std::vector<Rival> FriendsOn(Call& call, std::size_t index) const {
    std::vector<Rival> rivals = RivalsOf(call);
    std::erase_if(rivals, [&](const Rival& rival) {
      return !rival.isFriend || std::min(static_cast<std::size_t>(FloorOf(call, rival)), floors.size() - 1) != index;
    });
    return rivals;
  }
};

// The menu's record of it; the floors come when it is opened.
JsonNode TowerRecord(Call& call, const StageRow& event) {
  JsonNode record = EventAreaRecord(call, event, event.areas.at(0), 1);
  return record.Set("tower_season", Quests::Season(call.now)).Set("desc_url", call.catalog.Host() + "/pages/tower");
}

// The decks are judged by the rules of the floor that comes next.
JsonNode TowerDetail(Call& call) {
  const TowerClimb climb(call);
  JsonNode floors = JsonNode::Array(), record = TowerRecord(call, climb.event);
  for (std::size_t index = climb.floors.size(); index-- > 0;) {
    const QuestStage& floor = climb.floors[index];
    const char* behind = Quests::IsCleared(call, floor) ? "CLEARED" : "SKIPPED";
    const char* flag = index < climb.passed ? behind : index == climb.passed ? "YOU" : "NEW";
    floors.Add(Quests::StageJson(floor, static_cast<int>(index) + 1, flag)
                   .Set("cleared_friend_count", climb.FriendsOn(call, index).size()));
    for (const char* rule : {"deck_cost", "deck_cost_cut"}) {
      if (index == climb.passed && floor.members.Has(rule)) record.Set(rule, floor.members[rule]);
    }
  }
  return record.Set("stage", floors).Set("cleared_max_floor", climb.ClearedMaxFloor(call));
}

// All from the next one up to the one that is named.
std::vector<QuestStage> FloorsToSkip(Call& call, const TowerClimb& climb) {
  const std::size_t last = climb.IndexOf(call.Text("stage_id"));
  if (last < climb.passed) throw Refusal{APIStatus::ERRORS_TOWERSKIP_ALREADYCLEARED};
  std::vector<QuestStage> floors;
  for (std::size_t index = climb.passed; index <= last; ++index) {
    if (!floors.emplace_back(climb.floors[index]).members.Has("skip_enable"))
      throw Refusal{APIStatus::ERRORS_TOWERSKIP_INCLUDEINVALIDSTAGE};
  }
  return floors;
}

JsonNode TowerSkipCheck(Call& call) {
  const TowerClimb climb(call);
  const std::size_t count = FloorsToSkip(call, climb).size();
  const std::string first = "第" + NumberText(climb.passed + 1) + "層";
  const std::string which = count == 1 ? first : first + "から第" + NumberText(climb.passed + count) + "層まで";
  return JsonNode::Object({{"title", "階層スキップ"},
                           {"message", which + "をスキップしますか？\nスキップした階層の報酬は受け取れません。"}});
}

JsonNode TowerSkip(Call& call) {
  for (const QuestStage& floor : FloorsToSkip(call, TowerClimb(call))) Quests::MarkSkipped(call, floor);
  return {};
}

JsonNode TowerFriends(Call& call) {
  const TowerClimb climb(call);
  JsonNode friends = JsonNode::Array();
  for (const Rival& rival : climb.FriendsOn(call, climb.IndexOf(call.Text("stage_id"))))
    friends.Add(rival.UserJson(call));
  return JsonNode::Object({{"friend", friends}});
}

JsonNode TowerRanking(Call& call) {
  const TowerClimb climb(call);
  std::vector<Ranker> rankers;
  for (const Rival& rival : RivalsOf(call)) {
    if (rival.isFriend) rankers.push_back({rival.UserJson(call), climb.FloorOf(call, rival)});
  }
  return RankingJson(call, std::move(rankers), climb.ClearedMaxFloor(call), "cleared_floor");
}

// The client takes an event only as a world, even one of a single area.
JsonNode EventWorldJson(Call& call, const StageRow& event) {
  JsonNode areas = JsonNode::Array();
  for (std::size_t index = 0; index < event.areas.size(); ++index)
    areas.Add(event.IsTower() ? TowerRecord(call, event) : DecisiveAreaJson(call, event, index));
  JsonNode world =
      EventRecord(call, event, FlagOfStages(call, event.areas.at(0).stages.at(0), event.areas.back().stages.back()));
  world.Set("world_id", event.id).Set("world_name", event.name).Set("area_count", areas.Count()).Set("area", areas);
  SetMembers(world, event.members);
  return Advised(call, world);
}

}  // namespace

JsonNode EventCategoriesJson(Call& call) {
  JsonNode decisive = JsonNode::Array(), towers = JsonNode::Array();
  for (const StageRow& event : Quests::Events(call.catalog))
    (event.IsTower() ? towers : decisive).Add(EventWorldJson(call, event));
  return JsonNode::Object(
      {{"decisive", JsonNode::Object({{"event", decisive}})}, {"tower", JsonNode::Object({{"event", towers}})}});
}

void RecordMissionDamage(Call& call, int missionGroup, std::int64_t damage) {
  const std::int64_t before = BestMissionDamage(call, missionGroup);
  std::int64_t best = 0;
  for (const Rival& rival : RivalsOf(call)) best = std::max(best, MissionDamageOf(rival, call.now));
  if (damage > best && before <= best) CountMission(call, "best_damage");
  call.Document("missions").Set(DamageKey(call, missionGroup), std::max(damage, before));
}

void AddEventRoutes(Routes& routes) {
  routes["/battle/helper"] = {Helpers};
  routes["/mission/ranking"] = {MissionRanking};
  routes["/battle/towerdetail"] = {TowerDetail};
  routes["/tower/skipcheck"] = {TowerSkipCheck};
  routes["/tower/skip"] = {TowerSkip};
  routes["/tower/friend"] = {TowerFriends};
  routes["/tower/ranking"] = {TowerRanking};
}

}  // namespace standin
