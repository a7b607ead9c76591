#include "standin/tags.h"

#include <algorithm>
#include <array>

#include "engine/base/number_text.h"
#include "standin/refusal.h"

namespace standin {
namespace {

constexpr std::array COUNTS = {1, 5, 15, 30, 60};                                 // from which a level begins
constexpr std::array PLATES = {"blue_1", "green_2", "red_3", "red_3", "gold_5"};  // templates/tag/baselevel

TagKind Read(const std::vector<std::string>& row) {
  return {.id = row.at(0),
          .rarity = ReadNumber<int>(row.at(1)),
          .achievement = ReadNumber<int>(row.at(3)),
          .rarityName = row[2],
          .name = row.at(4),
          .description = row.at(5)};
}

}  // namespace

int TagKind::LevelOf(std::int64_t count) {
  return std::max(1, static_cast<int>(std::ranges::upper_bound(COUNTS, count) - COUNTS.begin()));
}

JsonNode TagKind::LevelJson(int level) const {
  return JsonNode::Object({{"tag_id", id},
                           {"tag_name", name},
                           {"tag_icon", id},
                           {"tag_base", PLATES.at(level - 1)},
                           {"tag_level", level},
                           {"max_level", MAX_LEVEL}});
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

void NoteNewTag(Call& call, std::string_view id, std::int64_t count) {
  const std::int64_t before = call.Me().purse.Of("tag", id);
  JsonNode all = call.Document("tags");
  if (!all.Has(id)) all.Set(id, JsonNode::Object({{"from_time", before > 0 ? call.Me().joinTime : call.now}}));
  JsonNode(all[id]).Set("latest_get_time", call.now);
  if (before > 0 && TagKind::LevelOf(before + count) > TagKind::LevelOf(before))
    JsonNode(all[id]).Set("latest_levelup_time", call.now);
}

}  // namespace standin
