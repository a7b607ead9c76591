/*
 * Sorts a boss's lines from JSON into lists and hands out the list that fits a battle's outcome.
 * Initialize fills one list for before the battle and a win and a lose list each for the normal
 * and the extra ending. The lists are kept by the boss's result while the getters are asked with
 * the player's, so After::For swaps the two.
 */
#include "game/battle/setup/boss_serif.h"

#include "engine/base/describe.h"
#include "game/base/text/json_node_utils.h"

namespace game {
namespace {

// The getters return references, so "no lines" needs an empty list that outlives the call.
const SerifList NOTHING;

// The lines with words; with a key, of those whose result it is.
SerifList ReadLines(const JsonNode& lines, std::string_view result = {}) {
  SerifList list;
  for (const JsonNode& line : lines.Items()) {
    // A line without a result counts as "lose" here, though Serif::Create leaves its Result
    // UNKNOWN. Without a key the result does not matter and only wordless lines are dropped.
    const std::string resultOfLine = JsonNodeUtils::ToValue(line["result"], "lose");
    if (line["serif"].Value().empty() || (!result.empty() && resultOfLine != result)) continue;
    list.push_back(Serif::Create(line));
  }
  return list;
}

}  // namespace

Serif Serif::Create(const JsonNode& json) {
  return {.CharaAsset = JsonNodeUtils::ToValue(json["chara_asset_id"], ""),
          .CharaTribe = JsonNodeUtils::ToValue(json["chara_tribe"], 0),
          .Value = JsonNodeUtils::ToValue(json["serif"], ""),
          .Action = JsonNodeUtils::ToValue(json["action"], BattleUIAction::NONE),
          .Result = JsonNodeUtils::ToValue(json["result"], BattleResult::UNKNOWN)};
}

void Serif::Describe(Members& m) {
  m("CharaAsset", CharaAsset)("CharaTribe", CharaTribe)("Value", Value)("Action", Action)("Result", Result);
}

void BossSerif::After::Read(const JsonNode& lines) {
  // A list is replaced only when lines for it were found, so an array with "win" lines alone keeps
  // the earlier lose list.
  if (SerifList found = ReadLines(lines, "win"); !found.empty()) win = std::move(found);
  if (SerifList found = ReadLines(lines, "lose"); !found.empty()) lose = std::move(found);
}

const SerifList& BossSerif::After::For(BattleResult playerResult) const {
  return playerResult == BattleResult::LOSE ? win : playerResult == BattleResult::CLEAR ? lose : NOTHING;
}

void BossSerif::Initialize(const JsonNode& before, const JsonNode& after, const JsonNode& extra_after) {
  // Unlike the lists for afterwards, this one is emptied by an array that is there but has no
  // words.
  if (before != nullptr) before_ = ReadLines(before);
  normal_.Read(after);
  extra_.Read(extra_after);
}

const SerifList& BossSerif::GetSerifAfter(BattleResult playerResult) const {
  return normal_.For(playerResult);
}

const SerifList& BossSerif::GetSerifExtraAfter(BattleResult playerResult) const {
  return extra_.For(playerResult);
}

// Here the player's victory is WIN, not the CLEAR that After::For expects; any other result gives
// no lines.
const SerifList& BossSerif::GetHowToBattleSerifAfter(BattleResult playerResult) const {
  return playerResult == BattleResult::WIN ? normal_.lose : NOTHING;
}

void BossSerif::Describe(Members& m) {
  m("_before", before_)("_normal_After_LOSE", normal_.lose)("_normal_After_WIN", normal_.win);
  m("_extra_After_LOSE", extra_.lose)("_extra_After_WIN", extra_.win);
}

}  // namespace game
