/*
 * Lets a scoring server choose the opponent's moves. RegisterAIInfo_PvE stores the settings of
 * each wave, which must be there before PutPiece runs, because it looks them up without a
 * fallback. PutPiece sends the record of the battle with a description of the cards, GetQValues
 * turns the scores in the answer into shares of 100, and ToPlaceCommand draws one of them and
 * builds the placement. The settings also carry counters for errors, timeouts and retries, and the
 * card description is cached between moves.
 */
#include "game/battle/opponent/advanced_game_ai.h"

#include <algorithm>
#include <set>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// A node that tests false counts as 0, so optional numbers can be left out of the answer.
int Whole(const JsonNode& number) {
  return number ? ReadNumber<int>(number.Value()) : 0;
}

// The elements of an array, or the values of an object.
std::vector<JsonNode> Children(const JsonNode& json) {
  // Both loops can run without asking for the kind, so the server may send its moves as a list or
  // under keys.
  std::vector<JsonNode> children(json.Items().begin(), json.Items().end());
  for (const JsonMember& member : json.Members()) children.push_back(member.value);
  return children;
}

QValue ReadQValue(const JsonNode& json) {
  QValue value;
  value.q = json["q"] ? ReadNumber<float>(json["q"].Value()) : 0;
  value.x = Whole(json["x"]);
  value.y = Whole(json["y"]);
  // Only the part after the last "-" counts, so "0-2" gives 2. Unlike the other numbers, this one
  // has no fallback to 0.
  value.card_index = ReadNumber<int>(Split(json["card_index"].Value(), "-").back());  // "2" or "0-2"
  value.optional_index = Whole(json["optional_index"]);
  for (const JsonNode& slot : json["redraw_index"].Items()) value.redraw_index.push_back(Whole(slot));
  return value;
}

// --- cards as the server wants to know them

void Replace(JsonNode& values, std::string_view name, const std::string& id) {
  // Changes only entries that are already there. An empty id removes the entry, so the original
  // description never goes out under that name.
  if (!values.Has(name)) return;
  if (id.empty()) {
    values.Remove(name);
  } else {
    values.Set(name, id);
  }
}

JsonNode SkillToJSON(const ISkillDef& skill) {
  JsonNode json = JsonNode::Object({{"id", skill.Id}, {"keep", skill.Keep}});
  const std::string text = skill.ParamStr();
  if (text.empty()) return json;
  const JsonNode param = JsonNode::Parse(text);
  // Pairs of the name in the skill's parameters and the name to send: only "param" is renamed, to
  // "value".
  for (const auto& [from, to] : {std::pair("const", "const"), std::pair("var", "var"), std::pair("param", "value")}) {
    if (!param.Has(from)) continue;
    JsonNode values = param[from].Clone();
    // Values that are not an object have no named entries to replace and are passed on unchanged.
    if (values.Kind() == JsonKind::Object) {  // the ids of other cards in place of their descriptions
      Replace(values, "summon", skill.Summon ? skill.Summon->Id : "");
      Replace(values, "trans", skill.MetamorphosisId);
    }
    json.Set(to, values);
  }
  return json;
}

// Calls itself for the cards that a skill summons or generates, so the whole chain is nested under
// "generative". The recursion ends at cards that bring forth no others, so the chain has to be
// finite.
JsonNode ToJSON(const ICard& card) {
  JsonNode generative = JsonNode::Array();
  // Both skills are dereferenced without a test: a card that lacks one must still have an object
  // there, for which IsNull() is true.
  for (const auto& skill : {card.Skill_Primary, card.Skill_Secondary}) {
    if (skill->Summon) generative.Add(ToJSON(*skill->Summon));
    for (const auto& generated : skill->GenerativeCards) generative.Add(ToJSON(*generated));
  }
  JsonNode json = JsonNode::Object();
  if (generative.Count()) json.Set("generative", generative);
  json.Set("attack", card.ATK);
  json.Set("card_id", card.Id);
  json.Set("card_name", card.Name_JP);
  json.Set("card_reference_no", card.ReferenceNo);
  if (!card.Skill_Primary->IsNull()) json.Set("skill1", SkillToJSON(*card.Skill_Primary));
  if (!card.Skill_Secondary->IsNull()) json.Set("skill2", SkillToJSON(*card.Skill_Secondary));
  return json;
}

}  // namespace

// Despite its name it changes nothing and returns a new value, with the counters at their initial
// state.
AIInfo AIInfo::SetAIInfo(const JsonNode& json) {
  AIInfo info;
  info.composedID = json["composed_id"].Value();
  info.weight = Whole(json["new_ai_weight"]);
  info.rangeMin = Whole(json["ai_range_min"]);
  info.rangeMax = Whole(json["ai_range_max"]);
  return info;
}

void AIInfo::Describe(Members& m) {
  m("composedID", composedID)("weight", weight)("rangeMin", rangeMin)("rangeMax", rangeMax);
  m("errorCount", errorCount)("timeoutCount", timeoutCount)("retryCount", retryCount);
}

void AdvancedGameAI::RegisterAIInfo_PvE(const JsonNode& enemyDecks) {
  if (!enemyDecks) return;
  // Drops the counters along with the old settings. Without any decks the function has already
  // returned, and the earlier settings stay.
  AIInfos.clear();
  int waveId = 0;
  // Incremented before use, so the first deck becomes wave 1.
  for (const JsonNode& deck : enemyDecks.Items()) AIInfos[++waveId] = AIInfo::SetAIInfo(deck["ai_parameter"]);
}

bool AdvancedGameAI::IsAdvancedAIMode(int waveId) const {
  // Wave 0 asks whether any wave at all has data.
  return std::ranges::any_of(
      AIInfos, [&](const auto& wave) { return (waveId == 0 || wave.first == waveId) && wave.second.HasData(); });
}

bool AdvancedGameAI::ReqiredPutPiece(int waveId) const {
  // For a wave from 1 up, the test on the left ensures that at() finds an entry.
  return IsAdvancedAIMode(waveId) && LegacyRandom().Next(100) <= AIInfos.at(waveId).weight;
}

std::string AdvancedGameAI::KifuMode(const BattleEnvironment& environment) {
  return environment.IsPvP() ? "SL" : "PvE";
}

Task<PlaceCommand> AdvancedGameAI::PutPiece(Move move) {
  const int waveId = move.Battle.Battle->WaveID;
  AIInfos.at(waveId).retryCount += move.IsRetry;
  // A copy, taken after the retry has been counted, so the settings used below stay the same
  // across the wait for the server.
  const AIInfo info = AIInfos.at(waveId);
  // Built only while the cache is empty, since describing every card of both decks for each move
  // would repeat the same work.
  if (masterData_.empty()) masterData_ = CreateMasterData(move.Board, move.Battle);

  JsonNode response;
  try {
    MoveScoringRequest request;
    request.ComposedId = info.composedID;
    request.KifuMode = move.KifuMode;
    request.Kifu = move.Kifu;
    request.MasterData = masterData_;
    response = co_await move.Service.Send(std::move(request));
  } catch (const AIServerException& error) {
    // Looked up again instead of keeping a reference, as the entry may have gone while the
    // coroutine was suspended. The exception then goes on to the caller.
    if (const auto wave = AIInfos.find(waveId); wave != AIInfos.end()) {
      ++wave->second.errorCount;
      wave->second.timeoutCount += error.IsTimeout;
    }
    throw;
  }

  // Any fault in the answer, from unreadable numbers to a forbidden cell, is logged here and
  // leaves as an AIServerException, so the caller meets the same type as for a failed request.
  try {
    const std::vector<QValue> values = GetQValues(response);
    LegacyRandom random;
    const PlaceCommand command = ToPlaceCommand(move.Battle, values, info.rangeMin, info.rangeMax, random);
    const std::vector<Location> cells = move.Battle.Board().PuttableCells(move.Battle.OpponentsRegion());
    // The server's choice is checked against the cells that are open on the current board before
    // it is accepted.
    if (std::ranges::find(cells, Location(command.Col, command.Row)) == cells.end()) {
      throw std::runtime_error(
          Format("不正な駒配置場所: [{0},{1}]", {NumberText(command.Col), NumberText(command.Row)}));
    }
    co_return command;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
  throw AIServerException("");
}

std::vector<QValue> AdvancedGameAI::GetQValues(const JsonNode& response) {
  std::vector<QValue> values;
  for (const JsonNode& child : Children(response)) values.push_back(ReadQValue(child));
  if (values.empty()) throw std::runtime_error("q values is null or List Count is zero");
  // Ascending, so the best scores lie at the upper end of the scale, where a high rangeMin keeps
  // the draw. Equal scores stay in the order of the answer.
  std::ranges::stable_sort(values, {}, &QValue::q);

  float sum = 0, edge = 0;
  for (const QValue& value : values) sum += value.q;
  for (QValue& value : values) {
    value.min = edge;
    // Scores that add up to nothing say nothing: then all moves have the same share.
    value.max = edge = (sum > 0 ? value.q / sum * 100 : 100 / static_cast<float>(values.size())) + edge;
  }
  // Rounding may leave the running sum just below 100, and a draw of 100 would then find no move.
  values.back().max = 100;
  return values;
}

PlaceCommand AdvancedGameAI::ToPlaceCommand(const GameMaster& battle, std::span<const QValue> values, int rangeMin,
                                            int rangeMax, LegacyRandom& random) {
  // The limits are clamped to the scale from 0 to 100 that GetQValues lays out.
  const auto drawn = static_cast<float>(random.Next(std::max(0, rangeMin), std::min(100, rangeMax)));
  // Needs the values in ascending order of max, as the first that reaches the number is taken.
  // With upper ends of 25 and 100, a draw of 25 takes the first move and 26 the second.
  const auto value = std::ranges::find_if(values, [&](const QValue& move) { return drawn <= move.max; });
  if (value == values.end()) throw std::runtime_error("[AdvancedGameAI] : q values first is not found");

  const Region side = battle.CurrentRegion();
  const BattleCardPtr card = battle.GetDeckByRegion(side).GetCardByIndex(value->card_index);
  if (!card) throw std::runtime_error("[AdvancedGameAI] : there is no card " + NumberText(value->card_index));
  // The server counts options from 1, so 2 becomes option 1; 0 means that it named none, and the
  // choice is left to chance.
  const int option = value->optional_index ? value->optional_index - 1 : random.Next(2);

  PlaceCommandUqIdCreator pieceId(card->UqId);
  pieceId.AddTwin(TwinSkillSelectionRegistry().SelectChild(*card, option).second);
  SoulRegistry souls = battle.Model().Registries.SoulRegistry;  // a copy: the placement itself makes the choice
  if (option >= 1 && CanSelectConsumeSoulAmount(card->Skill_Primary->Type) && souls.IsActivated(side)) {
    pieceId.AddSoul(souls.RegisterConsume3(side, card->UqId));
  }
  pieceId.AddRedraw(value->redraw_index);
  PlaceCommand command;
  command.Place(value->x, value->y, pieceId.UqId, 0);
  return command;
}

std::string AdvancedGameAI::CreateMasterData(const JsonNode& board, const GameMaster& battle) {
  JsonNode cards = JsonNode::Array();
  std::set<std::string> known;
  for (const BattleDeck* deck : {battle.PlayersDeck.get(), battle.OpponentsDeck.get()}) {
    for (const BattleCardPtr& card : deck->Cards) {
      // Cards are told apart by id alone, so one that occurs several times or in both decks is
      // described once.
      if (known.insert(card->Id).second) cards.Add(ToJSON(*card));
    }
  }
  return JsonNode::Object({{"board", board}, {"card", cards}}).Write();
}

}  // namespace game
