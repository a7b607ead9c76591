// The quests of content/world/quests.txt, and how far a player has come in them. They are one row of stages: clearing
// one opens the next.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "standin/call.h"

namespace standin {

struct QuestWave {
  std::string mapId;
  JsonNode board;
  int level = 1;
  std::vector<std::string> cardIds;  // the leader first
};

struct QuestStage {
  std::string id, name, hint;
  int stamina = 0, exp = 0, gold = 0;  // what a battle costs, and what each win brings
  std::string firstClearCard;          // these two come once; empty and 0: none
  int starPieces = 0;
  std::vector<QuestWave> waves;
  int bossTribe = 0;  // of the last wave's leader, who speaks these lines
  JsonNode linesBefore = JsonNode::Array(), linesAfter = JsonNode::Array();

  std::vector<std::string> drops;  // cards that each win brings
  std::string hiddenOffer;         // with this text the last wave is offered as a hidden battle
  bool canRetry = true;
  int prize = 0;  // star pieces for the first win, which a dialog tells, as it does these messages
  JsonNode messages = JsonNode::Array();

  int OpenWaves() const { return static_cast<int>(waves.size()) - !hiddenOffer.empty(); }
  JsonNode EnemyDeckJson() const;  // the answer of "/battle/enemydeck"
};

struct QuestArea {
  std::string id, worldId, name;
  std::vector<QuestStage> stages;
};

namespace Quests {

// In the order in which they open. A mistake in the file raises std::invalid_argument, which quotes its line.
std::vector<QuestArea> Areas(const Catalog& catalog);

QuestStage Stage(const Catalog& catalog, std::string_view stageId);  // refuses an unknown one
QuestStage OpenStage(Call& call, std::string_view stageId);          // also one that the player has not reached

bool IsCleared(Call& call, std::string_view stageId);
bool MarkCleared(Call& call, std::string_view stageId);  // true the first time

}  // namespace Quests
}  // namespace standin
