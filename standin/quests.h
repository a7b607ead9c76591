// The battles against the computer, and how far a player has come in them: the quests of content/world/quests.txt, and
// the decisive battles and the tower of events.txt. The quests are one row of stages, and so is each event: clearing a
// stage opens the next.
#pragma once

#include <optional>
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
  std::vector<std::string> cardIds;     // the leader first
  JsonNode panels = JsonNode::Array();  // for beginners, as the answer tells them; and a hint after a defeat
  std::string advice{};
  JsonNode mind{};  // how the advanced opponent plays it; null: the simple one does
};

struct QuestStage {
  std::string id, name, hint;
  int stamina = 0, exp = 0, gold = 0;  // what a battle costs, and what each win brings
  std::string firstClearCard;          // these two come once; empty and 0: none
  int starPieces = 0;
  std::vector<QuestWave> waves;
  int bossTribe = 0;  // of the last wave's leader, who speaks these lines
  JsonNode linesBefore = JsonNode::Array(), linesAfter = JsonNode::Array();

  JsonNode items = JsonNode::Array();  // for evolutions; a win announces them, but no box keeps them yet
  std::vector<std::string> drops;      // cards that each win brings
  std::string hiddenOffer;             // with this text the last wave is offered as a hidden battle
  bool canRetry = true;
  int prize = 0;  // star pieces for the first win, which a dialog tells, as it does these messages
  JsonNode messages = JsonNode::Array();

  std::string lesson;                        // on an opening, by its key; empty: none
  JsonNode extra = JsonNode::Object();       // such as the film before the battle, as the answer tells them
  JsonNode recommended = JsonNode::Array();  // cards for the player's turns, as the answer tells them

  bool isOfEvent = false;                 // a decisive battle, which is open anew each month, too
  bool isFloor = false;                   // of a tower: it is fought with the tower's decks, and anew each month
  int missionGroup = 0;                   // its damage counts for that mission of all players
  JsonNode members = JsonNode::Object();  // that its record has besides: entry rules, deck rules and the like

  // The first stage of a lesson shows the opening, and is won by whoever looks on.
  bool IsDemonstration() const { return !lesson.empty() && id.ends_with('1'); }
  int OpenWaves() const { return static_cast<int>(waves.size()) - !hiddenOffer.empty(); }
  JsonNode EnemyDeckJson(bool isForBeginner = false) const;  // the answer of "/battle/enemydeck"
};

struct QuestArea {
  std::string id, worldId, name;
  std::vector<QuestStage> stages;
  JsonNode members = JsonNode::Object();  // those about decks hold for its stages too
};

// In Unix milliseconds; both ends are inside.
struct Term {
  double from, to;

  bool Holds(double now) const { return from <= now && now <= to; }
};

// A time of each day, in minutes.
struct DailyHours {
  int from, to;

  Term On(double now) const;  // that day's
};

// Stages that open one after another.
struct StageRow {
  std::string id, kind, name;  // of an event; its kind is the client's "event_type"
  std::optional<DailyHours> hours, halfStamina;
  JsonNode members = JsonNode::Object();
  std::vector<QuestArea> areas;

  bool IsTower() const { return kind == "tower"; }
  Term TermAt(double now) const;  // today's hours; without any, this month
  JsonNode BonusJson(double now) const;
};

namespace Quests {

// A mistake in a file raises std::invalid_argument, which quotes its line.
StageRow Row(const Catalog& catalog);
std::vector<StageRow> Events(const Catalog& catalog);

QuestStage Stage(const Catalog& catalog, std::string_view stageId);  // refuses an unknown one
// Also refuses one that the player has not reached, or whose event is not being held. Its stamina is what it costs him,
// who has read it a little earlier.
QuestStage OpenStage(Call& call, std::string_view stageId);
void CheckEntry(Call& call, const QuestStage& stage,
                const OwnedDeck& deck);  // refuses a rank or a cost against its rules

// Who has exchanged coins for an event has a time of his own besides: his document "opened events" tells its end, by
// the event's first area.
Term TermFor(Call& call, const StageRow& event);
std::string Season(double now);  // of the tower, as "202612"

bool IsTopOfTower(const Catalog& catalog, const QuestStage& stage);
bool IsCleared(Records& records, std::int64_t playerId, const QuestStage& stage);
bool IsPassed(Records& records, std::int64_t playerId, const QuestStage& stage);  // cleared or skipped
bool IsCleared(Call& call, const QuestStage& stage);                              // by the caller
bool IsPassed(Call& call, const QuestStage& stage);
int ClearedAreas(Call& call);                           // of the quests. Asked at each request: it reads no battles
bool MarkCleared(Call& call, const QuestStage& stage);  // true the first time
void MarkSkipped(Call& call, const QuestStage& stage);

// Its record for a list, with that flag.
JsonNode StageJson(const QuestStage& stage, int no, std::string_view flag);

}  // namespace Quests

void SetMembers(JsonNode& record, const JsonNode& members);

}  // namespace standin
