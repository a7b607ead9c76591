/*
 * Reads the kinds of tags from the catalog's table, works out levels from counts, and gives the
 * caller what his deeds have earned. SettleTags compares each deed's count with the number noted
 * in the "tags" document and gives the difference. NoteNewTag keeps its times in the same document
 * under the tag's id, beside "earned", so no tag may have that word as its id.
 */
#include "standin/tags.h"

#include <algorithm>
#include <array>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/features/class_match.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"
#include "standin/quests.h"
#include "standin/refusal.h"

namespace standin {
namespace {

constexpr std::array COUNTS = {1, 5, 15, 30, 60};                                 // from which a level begins
// By level, from 1; LevelJson throws for a level outside 1 to 5.
constexpr std::array PLATES = {"blue_1", "green_2", "red_3", "red_3", "gold_5"};  // templates/tag/baselevel

// A seventh column such as "online_win/1" holds the deed and how many times it takes for one tag.
// With "-" or no such column the deed is empty and times is 0.
TagKind Read(const std::vector<std::string>& row) {
  const bool isEarned = row.size() > 6 && row[6] != "-";
  const std::vector<std::string> deed = isEarned ? Split(row[6], "/") : std::vector<std::string>{"", "0"};
  return {.id = row.at(0),
          .rarity = ReadNumber<int>(row.at(1)),
          .achievement = ReadNumber<int>(row.at(3)),
          .rarityName = row[2],
          .name = row.at(4),
          .description = row.at(5),
          .deed = deed.at(0),
          .times = ReadNumber<int>(deed.at(1)),
          .most = row.size() > 7 ? ReadNumber<int>(row[7]) : 0};
}

// Most are counted when they are done (missions.h); these are seen from what he has.
std::int64_t CountOfDeed(Call& call, const std::string& deed) {
  const Player& me = call.Me();
  if (deed == "kinds") return std::ssize(me.knownCardIds);
  if (deed == "evoitems") {
    std::int64_t gained = 0;
    for (const Purse::Holding& holding : me.purse.Holdings()) gained += holding.kind == "evoitem" ? holding.gained : 0;
    return gained;
  }
  if (deed == "areas") return Quests::ClearedAreas(call);
  if (deed == "upper_class") return ClassesReachedFrom(call, "GO_3");
  return CountOf(call, deed);
}

}  // namespace

int TagKind::LevelOf(std::int64_t count) {
  // Counts the thresholds that are not above the count: 4 gives level 1, 5 gives 2, and 60 or more
  // gives 5. A count of 0 passes none and is raised to level 1.
  return std::max(1, static_cast<int>(std::ranges::upper_bound(COUNTS, count) - COUNTS.begin()));
}

JsonNode TagKind::LevelJson(int level) const {
  return JsonNode::Object({{"tag_id", id},
                           {"tag_name", name},
                           {"tag_icon", id},
                           {"tag_base", PLATES.at(level - 1)},
                           {"tag_level", level},
                           {"max_level", MaxLevel()}});
}

JsonNode TagKind::Json(std::int64_t count) const {
  return LevelJson(LevelOf(count)).Set("count", count);
}

std::vector<TagKind> TagKind::All(const Catalog& catalog) {
  std::vector<TagKind> kinds;
  for (const std::vector<std::string>& row : catalog.Table("tags.txt")) kinds.push_back(Read(row));
  return kinds;
}

TagKind TagKind::Find(const Catalog& catalog, std::string_view id) {
  for (const std::vector<std::string>& row : catalog.Table("tags.txt"))
    if (row[0] == id) return Read(row);
  throw Refusal{APIStatus::PARAMETER_INVALID};
}

void SettleTags(Call& call) {
  JsonNode all = call.Document("tags");
  if (!all.Has("earned")) all.Set("earned", JsonNode::Object());
  JsonNode earned = all["earned"];
  for (const TagKind& kind : TagKind::All(call.catalog)) {
    // A reward has times 0, by which the next line would divide.
    if (kind.deed.empty()) continue;
    // Whole tags only: a count of 37 with times 10 makes 3. If 1 is noted, 2 are given and 3 is
    // noted. A count that has fallen takes nothing back and leaves the note as it is.
    const std::int64_t now = CountOfDeed(call, kind.deed) / kind.times;
    const std::int64_t before = TryReadNumber<std::int64_t>(earned[kind.id].Value()).value_or(0);
    if (now <= before) continue;
    earned.Set(kind.id, now);
    Give(call, JsonNode::Object({{"reward_type", "TAG"}, {"tag_id", kind.id}, {"amount", now - before}}));
  }
}

void NoteNewTag(Call& call, std::string_view id, std::int64_t count) {
  // The purse must not hold the new ones yet, or they would be counted twice below.
  const std::int64_t before = call.Me().purse.Of("tag", id);
  const double now = call.requestTime;  // whenever he has earned it: he may have looked at his tags since
  JsonNode all = call.Document("tags");
  // Somebody who has such tags but no record of them gets the day he joined as the start. An
  // existing from_time stays.
  if (!all.Has(id)) all.Set(id, JsonNode::Object({{"from_time", before > 0 ? call.Me().joinTime : now}}));
  JsonNode(all[id]).Set("latest_get_time", now);
  // The first tags are no rise, however many come at once: from 4 to 5 is noted, from 0 to 5 is
  // not.
  if (before > 0 && TagKind::LevelOf(before + count) > TagKind::LevelOf(before))
    JsonNode(all[id]).Set("latest_levelup_time", now);
}

}  // namespace standin
