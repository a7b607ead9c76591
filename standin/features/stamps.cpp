// The stamps of world/stamps.txt. A player's document "stamps" has "got", when he has earned which, and "pages", on
// which he has arranged his: an array of ids each.
#include <algorithm>
#include <set>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"

namespace standin {
namespace {

// A saved arrangement has exactly three pages of nine slots, and empty slots count: a page with
// two stamps still carries seven empty ids.
constexpr std::size_t PAGES = 3, SLOTS = 9;
// Column 0 is the stamp's id and is read as row[0]. DEED holds either "own" or a name and a count
// joined by a slash.
constexpr std::size_t NAME = 1, REACTION = 2, WAY = 3, DEED = 4, HOW_TO_GET = 5;  // columns

// Until the player has saved an arrangement, a default is built on each call and not stored: the
// first nine rows of the table fill page one, the other pages hold nine empty ids. The table
// therefore needs at least nine rows.
JsonNode PagesOf(Records& records, std::int64_t playerId) {
  if (const JsonNode kept = records.DocumentOf("stamps", playerId)["pages"]) return kept;
  JsonNode pages = JsonNode::Array();
  const Catalog::Rows& rows = records.catalog.Table("stamps.txt");
  for (std::size_t page = 0; page < PAGES; ++page) {
    JsonNode ids = JsonNode::Array();
    for (std::size_t slot = 0; slot < SLOTS; ++slot) ids.Add(page == 0 ? rows.at(slot)[0] : "");
    pages.Add(ids);
  }
  return pages;
}

// When he got it; missing: never.
JsonNode GetTime(Call& call, const std::vector<std::string>& row) {
  // A recorded time takes precedence over what the row says.
  if (const JsonNode got = call.Document("stamps")["got"][row[0]]) return got;
  // An "own" stamp counts as held since the player joined, so it needs no entry in "got".
  return row.at(DEED) == "own" ? JsonNode(call.Me().joinTime) : JsonNode();
}

// EarnStamps runs first, so that a stamp whose count has just been reached already has its time in
// this answer.
JsonNode StampList(Call& call) {
  EarnStamps(call);
  JsonNode stamps = JsonNode::Array(), sets = JsonNode::Array();
  for (const std::vector<std::string>& row : call.catalog.Table("stamps.txt")) {
    JsonNode stamp =
        JsonNode::Object({{"stamp_id", row[0]}, {"category_id", row.at(WAY)}, {"how_to_get", row.at(HOW_TO_GET)}});
    stamp.Set("get_time", GetTime(call, row));
    stamps.Add(stamp);
  }
  for (const JsonNode& page : PagesOf(call, call.Me().id).Items()) sets.Add(JsonNode::Object({{"stamp_id", page}}));
  JsonNode ways = JsonNode::Array();
  // The order of the labels decides the numbers: the first gets category_id 1 and type_id 0. The
  // WAY column of the table has to use the same category ids.
  for (const char* label : {"はじめから", "イベント", "シーズンマッチ"}) {
    const int no = static_cast<int>(ways.Count());
    ways.Add(JsonNode::Object({{"category_id", no + 1}, {"type_id", no}, {"label", label}}));
  }
  return JsonNode::Object({{"stamp", stamps}, {"stamp_category", ways}, {"stamp_set", sets}});
}

// All pages are checked before anything is stored, so a refusal leaves the former arrangement in
// place.
JsonNode SaveStamps(Call& call) {
  std::set<std::string> owned, placed;
  for (const std::vector<std::string>& row : call.catalog.Table("stamps.txt"))
    if (GetTime(call, row)) owned.insert(row[0]);
  JsonNode pages = JsonNode::Array();
  for (const Request& set : call.Parts("stamp_set")) {
    JsonNode page = JsonNode::Array();
    for (const std::string& stamp : set.Texts("stamp_id")) {
      page.Add(stamp);
      // An empty slot stays in the page but skips both checks, otherwise the second empty slot
      // would be refused as a duplicate.
      if (stamp.empty()) continue;
      if (!owned.contains(stamp)) throw Refusal{APIStatus::ERRORS_STAMPSAVE_NOSUCHSTAMP};
      // The set spans all pages, so a stamp may be placed only once in the whole arrangement.
      if (!placed.insert(stamp).second) throw Refusal{APIStatus::ERRORS_STAMPSAVE_STAMPDUPLICATED};
    }
    if (page.Count() != SLOTS) throw Refusal{APIStatus::PARAMETER_INVALID};
    pages.Add(page);
  }
  if (pages.Count() != PAGES) throw Refusal{APIStatus::PARAMETER_INVALID};
  call.Document("stamps").Set("pages", pages);
  return {};
}

}  // namespace

// Returns only what this call has newly earned; a second call finds those ids in "got" and passes
// over them. The node "got" shares its content with the player's document, so setting a time there
// is what records it.
JsonNode EarnStamps(Call& call) {
  JsonNode document = call.Document("stamps"), earned = JsonNode::Array();
  if (!document.Has("got")) document.Set("got", JsonNode::Object());
  JsonNode got = document["got"];
  for (const std::vector<std::string>& row : call.catalog.Table("stamps.txt")) {
    const std::vector<std::string> deed = Split(row.at(DEED), "/");
    // "own" splits into one part and is skipped here. With a count of 10 in the deed, a player at
    // 9 is passed over and one at 10 earns the stamp.
    if (deed.size() < 2 || got.Has(row[0]) || CountOf(call, deed[0]) < ReadNumber<int>(deed[1])) continue;
    got.Set(row[0], call.now);
    earned.Add(JsonNode::Object({{"stamp_id", row[0]}, {"stamp_name", row.at(NAME)}}));
  }
  return earned;
}

// Because EarnStamps reports a stamp once, its message is given only by the call that earns it.
void TellOfStamps(Call& call, JsonNode& info) {
  JsonNode messages = JsonNode::Array();
  const JsonNode earned = EarnStamps(call);
  for (const JsonNode& stamp : earned.Items()) {
    const std::string text = "スタンプ「" + std::string(stamp["stamp_name"].Value()) + "」を獲得しました！";
    messages.Add(JsonNode::Object({{"title", "スタンプ獲得"}, {"text", text}}));
  }
  AddMessages(info, messages);
}

JsonNode StampSetsOf(Records& records, std::int64_t playerId) {
  const Catalog::Rows& rows = records.catalog.Table("stamps.txt");
  JsonNode sets = JsonNode::Array();
  std::size_t lastUsed = 0;  // the empty pages behind it are left out
  for (const JsonNode& page : PagesOf(records, playerId).Items()) {
    JsonNode stamps = JsonNode::Array();
    for (const JsonNode& id : page.Items()) {
      // An empty or unknown id becomes an empty slot instead of being dropped, so the stamps
      // behind it keep their positions.
      const auto row = std::ranges::find_if(rows, [&](const auto& one) { return one[0] == id.Value(); });
      if (row == rows.end()) {
        stamps.Add(JsonNode::Object({{"stamp_id", ""}}));
        continue;
      }
      stamps.Add(JsonNode::Object({{"stamp_id", id}, {"behaviour", row->at(REACTION)}}));
      // The page is not added yet, so the count is its own index. If only page three has a stamp,
      // this becomes 2 and all three pages stay; if none has, it stays 0 and the first page alone
      // is returned.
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
