// The decisive battles with their helpers and missions, and the tower.

#include <algorithm>
#include <functional>

#include "engine/base/number_text.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/quests.h"
#include "standin/rivals.h"

namespace standin {
namespace {

// --- Rankings

struct Ranker {
  // What the score counts is up to the ScoreOf that is passed: damage for the missions, floors for
  // the tower.
  std::int64_t id, score;
};
using ScoreOf = std::function<std::int64_t(std::int64_t id)>;

// The best first. Nobody is in it before he has a score.
std::vector<Ranker> Ranked(Call& call, bool friendsOnly, const ScoreOf& scoreOf) {
  // The caller is added by hand and last, so that he is ranked among the others.
  std::vector<std::int64_t> ids = friendsOnly ? FriendsOf(call, call.Me().id) : OthersOf(call);
  ids.push_back(call.Me().id);
  std::vector<Ranker> rankers;
  for (const std::int64_t id : ids)
    if (const std::int64_t score = scoreOf(id); score > 0) rankers.push_back({id, score});
  // Stable, so people with equal scores keep their order from the list of ids, the caller behind
  // the others.
  std::ranges::stable_sort(rankers, std::greater(), &Ranker::score);
  return rankers;
}

// Equals share one.
std::int64_t PlaceOf(const Ranker& ranker, const std::vector<Ranker>& rankers) {
  // Finds the first with that score, which needs the list sorted by score. Scores of 90, 70, 70
  // and 50 get the places 1, 2, 2 and 4.
  return std::ranges::find(rankers, ranker.score, &Ranker::score) - rankers.begin() + 1;
}

// Without a score he is not in the list, and the answer then has no "my_ranking" at all rather
// than a zero.
void AddOwnPlace(Call& call, const std::vector<Ranker>& rankers, JsonNode json) {
  const auto me = std::ranges::find(rankers, call.Me().id, &Ranker::id);
  if (me != rankers.end()) json.Set("my_ranking", PlaceOf(*me, rankers));
}

JsonNode RankingJson(Call& call, const std::vector<Ranker>& rankers, std::string_view scoreKey) {
  // The rows are put into the answer before they are filled, which relies on both nodes sharing
  // their content.
  JsonNode rows = JsonNode::Array(), answer = JsonNode::Object({{"ranking", rows}});
  for (const Ranker& ranker : rankers)
    rows.Add(PersonJson(call, ranker.id).Set("ranking", PlaceOf(ranker, rankers)).Set(scoreKey, ranker.score));
  AddOwnPlace(call, rankers, answer);
  return answer;
}

// A player's best of this month, in his document "missions".
std::string DamageKey(const Records& records, int group) {
  // The season is part of the key, so a new one starts without a best and nothing has to be reset.
  return NumberText(group) + " " + Quests::Season(records.now);
}
std::int64_t BestMissionDamage(Records& records, std::int64_t id, int group) {
  // Rivals have no document with a best; their damage is worked out from the time within the
  // month. Real players' bests are read from what RecordMissionDamage wrote.
  if (const std::optional<Rival> rival = Rivals::Find(records.catalog, id)) {
    // A row without data of its own, used just to get the term around the present moment.
    const Term month = StageRow().TermAt(records.now);
    return rival->DamageBy(records.now, month.from, month.to);
  }
  const JsonNode best = records.DocumentOf("missions", id)[DamageKey(records, group)];
  // No entry for this season reads as 0, and Ranked leaves such a player out.
  return TryReadNumber<std::int64_t>(best.Value()).value_or(0);
}

std::vector<Ranker> RankedByDamage(Call& call, int group, bool friendsOnly) {
  return Ranked(call, friendsOnly, [&](std::int64_t id) { return BestMissionDamage(call, id, group); });
}

JsonNode MissionRanking(Call& call) {
  // Any type other than "friend" ranks everybody.
  const std::vector<Ranker> rankers = RankedByDamage(call, call.Int("group_id"), call.Text("type") == "friend");
  return RankingJson(call, rankers, "point");
}

// --- Decisive battles

// A recommended rank is told only to those below it, with a warning.
JsonNode Advised(Call& call, JsonNode record) {
  const std::optional<int> rank = TryReadNumber<int>(record["recommend_rank_lower"].Value());
  // Comparing with an empty optional gives false, so a record without a recommended rank falls
  // through to the removal, and *rank is read only when it has a value. A player of exactly the
  // recommended rank gets no warning.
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
  // Looks at two stages alone: the last one passed means cleared, just the first one passed means
  // begun, which is sent as "UNKNOWN". Passed includes floors that were skipped.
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
    // The first stage is always open; each other one opens when the stage before it is cleared.
    const bool isOpen = !previous || Quests::IsCleared(call, *previous);
    const char* flag = !isOpen ? "LOCKED" : Quests::IsCleared(call, stage) ? "CLEARED" : "NEW";
    JsonNode record = Quests::StageJson(stage, static_cast<int>(stages.Count()) + 1, flag);
    // True for the first locked stage only. With the first stage cleared and the second open, the
    // third is told to wait for the second, while the fourth is just "LOCKED".
    if (!isOpen && wasOpen) {
      record.Set("how_to_unlock", "「" + previous->name + "」クリアで解放");
      record.Set("unlock_alert",
                 "「" + stage.name + "」に挑戦するには、\n「" + previous->name + "」をクリアしてください。");
    }
    stages.Add(Advised(call, record));
    // Both are carried over for the next stage, so they may change only after this one's record is
    // done.
    previous = &stage;
    wasOpen = isOpen;
  }
  return stages;
}

JsonNode DecisiveAreaJson(Call& call, const StageRow& event, std::size_t index) {
  const QuestArea& area = event.areas[index];
  JsonNode record = EventAreaRecord(call, event, area, static_cast<int>(index) + 1);
  record.Set("stage", DecisiveStagesJson(call, area));
  // Replaces the flag that EventAreaRecord has set: an area stays locked until the last stage of
  // the one before it is cleared.
  if (index > 0 && !Quests::IsCleared(call, event.areas[index - 1].stages.back()))
    record.Set("flag", "LOCKED").Set("how_to_unlock", "「" + event.areas[index - 1].name + "」クリアで解放");
  // The first stage's group speaks for the whole area; 0 means that it has no mission.
  if (const int group = area.stages[0].missionGroup; group > 0) {
    JsonNode mission = JsonNode::Object({{"group_id", group}});
    // Without damage this season the mission carries its group id alone, with neither a best nor a
    // place.
    if (const std::int64_t best = BestMissionDamage(call, call.Me().id, group); best > 0) {
      mission.Set("my_best", best);
      AddOwnPlace(call, RankedByDamage(call, group, false), mission);
    }
    record.Set("all_mission", mission);
  }
  // With a single area the event's members are given on the area too. The area's own follow, so
  // where both have the same name the area's value is set last.
  if (event.areas.size() == 1) SetMembers(record, event.members);
  SetMembers(record, area.members);
  // Has to come after the members, because the recommended rank that it checks comes with them.
  return Advised(call, record);
}

// HelperOf builds this text again to check a token, so both change together.
std::string HelperTokenOf(std::int64_t id) {
  return "helper-" + NumberText(id);
}

// Everybody lends the cards that his record names.
JsonNode Helpers(Call& call) {
  JsonNode lists = JsonNode::Object();
  // Made beforehand, so a tribe for which nobody lends a card is still sent as an empty list.
  for (const char* tribe : {"god", "evil", "dragon"}) lists.Set(tribe, JsonNode::Array());
  for (const std::int64_t id : OthersOf(call)) {
    JsonNode person = PersonJson(call, id);
    const bool isFriend = person["is_friend"].Value() == "true";
    person.Set("helper_token", HelperTokenOf(id)).Set("relation", isFriend ? "FRIEND" : "GUEST");
    // Somebody who lends for several tribes gets an entry for each. Every entry is a clone, as it
    // carries a card of its own.
    for (const JsonMember& lent : person["helper"].Members())
      JsonNode(lists[lent.Key()]).Add(person.Clone().Set("helper_card", lent.value));
  }
  return JsonNode::Object({{"helper_list", lists}});
}

// --- The tower

// Of this season.
struct TowerClimb {
  // Stays a default row, with no floors, when the catalogue has no tower.
  StageRow event;
  std::vector<QuestStage> floors;         // from the ground up
  // Both count from the ground, so "passed" is also the index of the next floor, and "skippable"
  // is one past the last that can be skipped. With three floors passed, "skip_enable" on the
  // fourth and fifth but not on the sixth, they are 3 and 5.
  std::size_t passed = 0, skippable = 0;  // behind the last that can be skipped from where he stands

  explicit TowerClimb(Call& call) {
    const std::vector<StageRow> events = Quests::Events(call.catalog);
    const auto tower = std::ranges::find_if(events, &StageRow::IsTower);
    if (tower == events.end()) return;
    // Copied out, because the list of events ends with the constructor.
    event = *tower;
    floors = event.areas.at(0).stages;
    while (passed < floors.size() && Quests::IsPassed(call, floors[passed])) ++passed;
    // Starts at the next floor, so it is never below "passed"; when the two are equal, nothing can
    // be skipped.
    skippable = passed;
    while (skippable < floors.size() && floors[skippable].members.Has("skip_enable")) ++skippable;
  }

  // The one that the request asks about.
  static TowerClimb Asked(Call& call) {
    TowerClimb climb(call);
    // A season that is over is refused, as when the tower was still on the screen while the month
    // changed. Past this check there is at least one floor, which Friends needs.
    if (climb.floors.empty() || call.Text("tower_season") != Quests::Season(call.now))
      throw Refusal{APIStatus::ERRORS_BATTLE_INVALIDTOWERSEASON};
    return climb;
  }

  std::size_t IndexOf(std::string_view stageId) const {
    const auto floor = std::ranges::find(floors, stageId, &QuestStage::id);
    if (floor == floors.end()) throw Refusal{APIStatus::ERRORS_TOWERSKIP_NOSUCHSTAGE};
    return static_cast<std::size_t>(floor - floors.begin());
  }

  // The highest that somebody has cleared.
  int FloorOf(Records& records, std::int64_t id) const {
    if (const std::optional<Rival> rival = Rivals::Find(records.catalog, id)) {
      const Term month = event.TermAt(records.now);
      return rival->FloorBy(records.now, month.from, month.to);
    }
    // Searches from the top down, so skipped floors in between do not end the count: with 1, 2 and
    // 4 cleared and 3 skipped the answer is 4. It is the floor's number, not its index, and 0 when
    // none is cleared.
    std::size_t floor = floors.size();
    while (floor > 0 && !Quests::IsCleared(records, id, floors[floor - 1])) --floor;
    return static_cast<int>(floor);
  }

  // The caller's friends by floors. One stands above his highest; who has cleared them all stays on the top.
  std::vector<std::vector<std::int64_t>> Friends(Call& call) const {
    // The number of the highest cleared floor is also the index of the one above it: 4 cleared
    // puts a friend at index 4, the fifth floor, and none cleared at index 0. In a tower of ten,
    // 10 would lie outside and becomes 9. An empty tower must not get here, as size() - 1 would
    // wrap around.
    std::vector<std::vector<std::int64_t>> friends(floors.size());
    for (const std::int64_t id : FriendsOf(call, call.Me().id))
      friends[std::min(static_cast<std::size_t>(FloorOf(call, id)), floors.size() - 1)].push_back(id);
    return friends;
  }
};

// The menu's record of it; the floors come when it is opened.
JsonNode TowerRecord(Call& call, const StageRow& event) {
  JsonNode record = EventAreaRecord(call, event, event.areas.at(0), 1);
  return record.Set("tower_season", Quests::Season(call.now)).Set("desc_url", call.catalog.Host() + "/pages/tower");
}

JsonNode TowerDetail(Call& call) {
  const TowerClimb climb = TowerClimb::Asked(call);
  const auto friends = climb.Friends(call);
  JsonNode floors = JsonNode::Array(), record = TowerRecord(call, climb.event);
  // The top floor comes first. The index is unsigned, so it is compared before it is lowered; a
  // test for >= 0 would never end.
  for (std::size_t index = climb.floors.size(); index-- > 0;) {
    const QuestStage& floor = climb.floors[index];
    const char* behind = Quests::IsCleared(call, floor) ? "CLEARED" : "SKIPPED";
    // Below the player a floor is cleared or skipped, his next one is "YOU", and those above are
    // "NEW". When he has passed them all, none is "YOU".
    const char* flag = index < climb.passed ? behind : index == climb.passed ? "YOU" : "NEW";
    JsonNode told = Quests::StageJson(floor, static_cast<int>(index) + 1, flag);
    // The mark stays only on floors that FloorsToSkip would accept. Others may carry it in the
    // table, but lie behind him or beyond one that cannot be skipped.
    if (index < climb.passed || index >= climb.skippable) told.Remove("skip_enable");
    floors.Add(told.Set("cleared_friend_count", friends[index].size()));
  }
  SetMembers(record, RuleOfNextFloor(call));
  // May be lower than the floor he stands on, since skipped floors do not count as cleared.
  return record.Set("stage", floors).Set("cleared_max_floor", climb.FloorOf(call, call.Me().id));
}

// All from the next one up to the one that is named.
std::vector<QuestStage> FloorsToSkip(Call& call, const TowerClimb& climb) {
  const std::size_t last = climb.IndexOf(call.Text("stage_id"));
  // Nothing but passed <= last < skippable gets through, so the result holds at least one floor
  // and none that must be fought.
  if (last < climb.passed) throw Refusal{APIStatus::ERRORS_TOWERSKIP_ALREADYCLEARED};
  if (last >= climb.skippable) throw Refusal{APIStatus::ERRORS_TOWERSKIP_INCLUDEINVALIDSTAGE};
  const auto floor = [&](std::size_t index) { return climb.floors.begin() + static_cast<std::ptrdiff_t>(index); };
  // The end is exclusive, hence the + 1: with 3 passed and index 4 named, it takes the fourth and
  // fifth floors.
  return {floor(climb.passed), floor(last + 1)};
}

JsonNode TowerSkipCheck(Call& call) {
  const TowerClimb climb = TowerClimb::Asked(call);
  const std::size_t count = FloorsToSkip(call, climb).size();
  // Turns the index into a floor's number. With 3 passed and two to skip, the text names floors 4
  // to 5; a single floor is named alone. Nothing is marked yet, and TowerSkip checks the request
  // anew.
  const std::string first = "第" + NumberText(climb.passed + 1) + "層";
  const std::string which = count == 1 ? first : first + "から第" + NumberText(climb.passed + count) + "層まで";
  return JsonNode::Object({{"title", "階層スキップ"},
                           {"message", which + "をスキップしますか？\nスキップした階層の報酬は受け取れません。"}});
}

JsonNode TowerSkip(Call& call) {
  // The floors are copied into a vector before the first is marked, so they outlive the temporary
  // climb, and marking does not shift the range.
  for (const QuestStage& floor : FloorsToSkip(call, TowerClimb::Asked(call))) Quests::MarkSkipped(call, floor);
  return {};
}

JsonNode TowerFriends(Call& call) {
  const TowerClimb climb = TowerClimb::Asked(call);
  // Has to be a copy: Friends returns a temporary, and a reference to one of its elements would
  // dangle after this line.
  const std::vector<std::int64_t> there = climb.Friends(call)[climb.IndexOf(call.Text("stage_id"))];
  JsonNode friends = JsonNode::Array();
  for (const std::int64_t id : there) friends.Add(PersonJson(call, id));
  return JsonNode::Object({{"friend", friends}});
}

JsonNode TowerRanking(Call& call) {
  const TowerClimb climb = TowerClimb::Asked(call);
  // Ranks by cleared floors, so skipping does not raise anybody, and friends who have cleared none
  // are left out.
  const std::vector<Ranker> rankers = Ranked(call, true, [&](std::int64_t id) { return climb.FloorOf(call, id); });
  return RankingJson(call, rankers, "cleared_floor");
}

// The client takes an event only as a world, even one of a single area.
JsonNode EventWorldJson(Call& call, const StageRow& event) {
  JsonNode areas = JsonNode::Array();
  for (std::size_t index = 0; index < event.areas.size(); ++index)
    areas.Add(event.IsTower() ? TowerRecord(call, event) : DecisiveAreaJson(call, event, index));
  // The world's flag runs from the first stage of the first area to the last stage of the last.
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

JsonNode RuleOfNextFloor(Call& call) {
  const TowerClimb climb(call);
  JsonNode rule = JsonNode::Object();
  // Covers a finished tower and a missing one, where both numbers are 0. Unlike TowerClimb::Asked
  // this does not refuse, so the list of decks still works without a tower.
  if (climb.passed >= climb.floors.size()) return rule;
  const JsonNode& members = climb.floors[climb.passed].members;
  for (const char* key : {"deck_cost", "deck_cost_cut"})
    if (members.Has(key)) rule.Set(key, members[key]);
  return rule;
}

// Whoever was offered can be taken: a list that is still shown may name a friend of before.
std::int64_t HelperOf(Call& call, std::string_view token) {
  // Without a hyphen find gives npos, and npos + 1 is 0, so the whole token is read; what is no
  // number becomes 0.
  const auto id = TryReadNumber<std::int64_t>(token.substr(token.find('-') + 1)).value_or(0);
  // Building the token again from the id catches a wrong prefix and other spellings of a number:
  // "helper-007" is not "helper-7".
  if (token != HelperTokenOf(id) || !call.Exists(id)) throw Refusal{APIStatus::ERRORS_HELPER_INVALIDTOKEN};
  return id;
}

void RecordMissionDamage(Call& call, int missionGroup, std::int64_t damage) {
  // Read before the new damage is stored, as the mission depends on the change from one to the
  // other.
  const std::int64_t before = BestMissionDamage(call, call.Me().id, missionGroup);
  std::int64_t best = 0;
  for (const std::int64_t id : OthersOf(call)) best = std::max(best, BestMissionDamage(call, id, missionGroup));
  // Without own > 0 a battle without damage would lead as long as nobody else has a score.
  const auto leads = [best](std::int64_t own) { return own > 0 && own >= best; };  // equals share the first place
  // Counts only when this battle brings him to the first place. If the others' best is 500 and his
  // own 300, then 500 counts; 700 after it does not, because he led already.
  if (leads(damage) && !leads(before)) CountMission(call, "best_damage");
  // Keeps the higher of the two, so a weaker battle does not lower his best.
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
