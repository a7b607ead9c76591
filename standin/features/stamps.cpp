// The stamps of world/stamps.txt, and the pages on which a player has arranged his: "pages" of his document "stamps",
// an array of ids each.
#include <algorithm>
#include <set>

#include "engine/base/number_text.h"
#include "standin/features/features.h"

namespace standin {
namespace {

constexpr std::size_t PAGES = 3, SLOTS = 9;
constexpr std::size_t REACTION = 1, WAY = 2, OWNED = 3, HOW_TO_GET = 4;  // columns

bool IsOwned(const std::vector<std::string>& row) {
  return row.at(OWNED) == "own";
}

JsonNode PagesOf(Call& call, std::int64_t playerId) {
  if (const JsonNode kept = call.DocumentOf("stamps", playerId)["pages"]) return kept;
  JsonNode pages = JsonNode::Array();
  const Catalog::Rows& rows = call.catalog.Table("stamps.txt");
  for (std::size_t page = 0; page < PAGES; ++page) {
    JsonNode ids = JsonNode::Array();
    for (std::size_t slot = 0; slot < SLOTS; ++slot) ids.Add(page == 0 ? rows.at(slot)[0] : "");
    pages.Add(ids);
  }
  return pages;
}

JsonNode StampList(Call& call) {
  JsonNode stamps = JsonNode::Array(), sets = JsonNode::Array();
  for (const std::vector<std::string>& row : call.catalog.Table("stamps.txt")) {
    JsonNode stamp =
        JsonNode::Object({{"stamp_id", row[0]}, {"category_id", row.at(WAY)}, {"how_to_get", row.at(HOW_TO_GET)}});
    if (IsOwned(row)) stamp.Set("get_time", call.Me().joinTime);
    stamps.Add(stamp);
  }
  for (const JsonNode& page : PagesOf(call, call.Me().id).Items()) sets.Add(JsonNode::Object({{"stamp_id", page}}));
  JsonNode ways = JsonNode::Array();
  for (const char* label : {"はじめから", "イベント", "シーズンマッチ"}) {
    const int no = static_cast<int>(ways.Count());
    ways.Add(JsonNode::Object({{"category_id", no + 1}, {"type_id", no}, {"label", label}}));
  }
  return JsonNode::Object({{"stamp", stamps}, {"stamp_category", ways}, {"stamp_set", sets}});
}

JsonNode SaveStamps(Call& call) {
  std::set<std::string> owned, placed;
  for (const std::vector<std::string>& row : call.catalog.Table("stamps.txt"))
    if (IsOwned(row)) owned.insert(row[0]);
  JsonNode pages = JsonNode::Array();
  for (const JsonNode& set : call.data["stamp_set"].Items()) {
    for (const JsonNode& id : set["stamp_id"].Items()) {
      const std::string stamp(id.Value());
      if (stamp.empty()) continue;
      if (!owned.contains(stamp)) throw Refusal{APIStatus::ERRORS_STAMPSAVE_NOSUCHSTAMP};
      if (!placed.insert(stamp).second) throw Refusal{APIStatus::ERRORS_STAMPSAVE_STAMPDUPLICATED};
    }
    if (set["stamp_id"].Count() != SLOTS) throw Refusal{APIStatus::PARAMETER_INVALID};
    pages.Add(set["stamp_id"].Clone());
  }
  if (pages.Count() != PAGES) throw Refusal{APIStatus::PARAMETER_INVALID};
  call.Document("stamps").Set("pages", pages);
  return {};
}

}  // namespace

JsonNode StampSetsOf(Call& call, std::int64_t playerId) {
  const Catalog::Rows& rows = call.catalog.Table("stamps.txt");
  JsonNode sets = JsonNode::Array();
  std::size_t lastUsed = 0;  // the empty pages behind it are left out
  for (const JsonNode& page : PagesOf(call, playerId).Items()) {
    JsonNode stamps = JsonNode::Array();
    for (const JsonNode& id : page.Items()) {
      const auto row = std::ranges::find_if(rows, [&](const auto& one) { return one[0] == id.Value(); });
      if (row == rows.end()) {
        stamps.Add(JsonNode::Object({{"stamp_id", ""}}));
        continue;
      }
      stamps.Add(JsonNode::Object({{"stamp_id", id}, {"behaviour", row->at(REACTION)}}));
      lastUsed = sets.Count();
    }
    sets.Add(JsonNode::Object({{"set_no", static_cast<int>(sets.Count()) + 1}, {"stamp", stamps}}));
  }
  while (sets.Count() > lastUsed + 1) sets.Remove(sets.Count() - 1);
  return sets;
}

void AddStampRoutes(Routes& routes) {
  routes["/stamp/list"] = {StampList};
  routes["/stamp/save"] = {SaveStamps};
}

}  // namespace standin
