/*
 * Reads the tables of quests, events and lessons into rows of areas, stages and waves, and decides
 * what a player may enter. Reader takes the lines in order, and a line adds to the event, area,
 * stage or wave named last before it. The tables are read anew for each question, so callers get
 * records of their own and may change them. OpenStage checks times and progress, CheckEntry the
 * deck, and MarkCleared or MarkSkipped store the progress on which later stages depend.
 */
#include "standin/quests.h"

#include <map>
#include <ranges>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "game/models/decks/deck_rule.h"
#include "standin/dates.h"
#include "standin/deck_judge.h"
#include "standin/features/decks.h"

namespace standin {
namespace {

using Words = std::vector<std::string>;

constexpr std::size_t BOARD_SIDE = 6, TROOP_SIZE = 15;
// In milliseconds, as the times here are.
constexpr double MINUTE = 60'000;

// A digit names a card by its place from the end of the troop: '1' gives 15, '2' gives 14 and '9'
// gives 7. A sign that is not in the table throws, and ReadRows reports the line.
JsonNode CellJson(char sign) {
  static const std::map<char, const char*> cells = {
      {'.', "{}"},
      {'B', R"({"v":"B"})"},
      {'W', R"({"v":"W"})"},
      {'x', R"({"t":"ho"})"},
      {'h', R"({"t":"h"})"},
      {'d', R"({"t":"da"})"},
      {'D', R"({"t":"db"})"},
      {'g', R"({"t":"p","ta":"g"})"},
      {'e', R"({"t":"p","ta":"e"})"},
      {'r', R"({"t":"p","ta":"d"})"},
      {'a', R"({"t":"p","ta":"a"})"},
      {'q', R"({"t":"q"})"},
      {'p', R"({"t":"pe"})"},
      {'f', R"({"t":"fi","s":"s"})"},
  };
  // From the end: a card of the first hand would be played a second time.
  if (sign >= '1' && sign <= '9') return JsonNode::Object({{"c", static_cast<int>(TROOP_SIZE) - (sign - '1')}});
  // Parsed anew for each cell, so that the "k" which BoardJson sets on a corner stays with that
  // one cell.
  return JsonNode::Parse(cells.at(sign));
}

// The client finds a board by its text, so "id" comes first.
JsonNode BoardJson(const Words& words) {
  // The words are "board", the id and six rows of six signs. A row that is missing or too short
  // throws.
  JsonNode cells = JsonNode::Array();
  const auto isEdge = [](std::size_t index) { return index == 0 || index == BOARD_SIDE - 1; };
  for (std::size_t row = 0; row < BOARD_SIDE; ++row) {
    for (std::size_t column = 0; column < BOARD_SIDE; ++column) {
      JsonNode cell = CellJson(words.at(2 + row).at(column));
      // An edge in both directions is a corner, so four cells get this.
      if (isEdge(row) && isEdge(column)) cell.Set("k", 1);
      cells.Add(cell);
    }
  }
  return JsonNode::Object({{"id", words.at(1)}, {"w", 1}, {"b", cells}});
}

// The client asks for one move in a hundred more than the weight says.
JsonNode MindJson(int share, int from) {
  // A share of 30 becomes the weight 29, and 1 becomes 0. A share of 0 would need a negative
  // weight and is refused.
  if (share < 1 || share > 100 || from < 0 || from > 99) throw std::invalid_argument("no such percentages");
  return JsonNode::Object(
      {{"composed_id", "quests"}, {"new_ai_weight", share - 1}, {"ai_range_min", from}, {"ai_range_max", 100}});
}

// The number is the stage's place in its area, from 1. Progress is stored under this id, so moving
// stages about in a table hands their progress to others.
std::string StageId(std::string_view area, std::int64_t no) {
  return std::string(area) + "-" + NumberText(no);
}

// "12:00" "13:30"
DailyHours HoursOf(const Words& words) {
  // Minutes since midnight: "13:30" becomes 60 * 13 + 30 = 810.
  const auto minutes = [](const Words& time) { return 60 * std::stoi(time.at(0)) + std::stoi(time.at(1)); };
  return {minutes(Split(words.at(1), ":")), minutes(Split(words.at(2), ":"))};
}

// Holds what later lines refer back to: boards and troops by name, the record that "with" and
// "cut" lines add to, and the current mission group. Boards and troops must be read before the
// waves that use them.
class Reader {
 public:
  explicit Reader(const Catalog& catalog) : catalog_(catalog) {}

  std::vector<StageRow> rows{1};  // the first has what stands before any event

  void Read(const Words& words) {
    const std::string& kind = words.at(0);
    if (kind == "board") {
      boards_[words.at(1)] = BoardJson(words);
    } else if (kind == "troop") {
      ReadTroop(words);
    } else if (kind == "area") {
      ReadArea(words);
    } else if (kind == "event") {
      StageRow& row = rows.emplace_back();
      std::tie(row.id, row.kind, row.name) = std::tie(words.at(1), words.at(2), words.at(3));
      // The copy refers to the same record as the row's, so what is set through members_ arrives
      // in the row. The same holds for areas and stages.
      members_ = row.members;
    } else if (kind == "daily") {
      rows.back().hours = HoursOf(words);
    } else if (kind == "half") {
      rows.back().halfStamina = HoursOf(words);
    } else if (kind == "with") {
      // A value that begins with a bracket is read as a JSON list, anything else is kept as text.
      members_.Set(words.at(1), words.at(2).starts_with('[') ? JsonNode::Parse(words[2]) : JsonNode(words[2]));
    } else if (kind == "cut") {
      ReadCostCut(words);
    } else if (kind == "mission") {
      // Holds for the stages that follow, until another "mission" line or a new area.
      missionGroup_ = std::stoi(words.at(1));
    } else if (kind == "stage") {
      ReadStage(words);
    } else if (kind == "wave") {
      ReadWave(words);
    } else if (kind == "hint") {
      LastStage().hint = words.at(1);
    } else if (kind == "card") {
      LastStage().firstClearCard = KnownCard(words.at(1));
    } else if (kind == "stars") {
      LastStage().starPieces = std::stoi(words.at(1));
    } else if (kind == "item") {
      LastStage().items.Add(JsonNode::Object({{"evoitem_id", words.at(1)},
                                              {"evoitem_name", words.at(2)},
                                              {"type", "jewel"},
                                              {"rarity", 3},
                                              {"count", 1}}));
    } else if (kind == "drop") {
      for (const std::string& id : words | std::views::drop(1)) LastStage().drops.push_back(KnownCard(id));
    } else if (kind == "hidden") {
      LastStage().hiddenOffer = words.at(1);
    } else if (kind == "noretry") {
      LastStage().canRetry = false;
    } else if (kind == "extra") {
      LastStage().extra.Set(words.at(1), words.at(2));
    } else if (kind == "lesson") {
      LastStage().lesson = words.at(1);
    } else if (kind == "recommend") {
      // The first word goes into the list as text, the others as card ids; each line adds one such
      // list.
      JsonNode turn = JsonNode::Array({words.at(1)});
      for (const std::string& id : words | std::views::drop(2)) turn.Add(KnownCard(id));
      LastStage().recommended.Add(turn);
    } else if (kind == "panel") {
      JsonNode panel = JsonNode::Object({{"pattern", words.at(1)}, {"title", words.at(2)}, {"text", words.at(3)}});
      if (words.size() > 4) panel.Set("tutorial_id", words[4]);
      LastWave().panels.Add(panel);
    } else if (kind == "advice") {
      LastWave().advice = words.at(1);
    } else if (kind == "thinks") {
      LastWave().mind = MindJson(std::stoi(words.at(1)), std::stoi(words.at(2)));
    } else if (kind == "prize") {
      LastStage().prize = std::stoi(words.at(1));
    } else if (kind == "message") {
      LastStage().messages.Add(JsonNode::Object({{"title", words.at(1)}, {"text", words.at(2)}}));
    } else if (kind == "before") {
      // The line is spoken by the boss of the last wave so far, so it has to stand after the
      // stage's waves. The same goes for "win" and "lose".
      LastStage().linesBefore.Add(BossLine(words.at(1)));
    } else if (kind == "win" || kind == "lose") {
      JsonNode line = BossLine(words.at(1));
      line.Set("result", kind);
      LastStage().linesAfter.Add(line);
    } else {
      // Like the errors of stoi and at(), this is a logic_error, to which ReadRows adds the file
      // and the line.
      throw std::invalid_argument("no such kind of line");
    }
  }

 private:
  // With no area yet, size() - 1 wraps round to a huge index and at() throws, so a misplaced line
  // is reported as a mistake in the table. LastStage and LastWave work the same way.
  QuestArea& LastArea() { return rows.back().areas.at(rows.back().areas.size() - 1); }
  QuestStage& LastStage() { return LastArea().stages.at(LastArea().stages.size() - 1); }
  QuestWave& LastWave() { return LastStage().waves.at(LastStage().waves.size() - 1); }
  std::string KnownCard(const std::string& id) const { return catalog_.Card(id).Id; }

  // "id*3" stands for three copies, a bare id for one. A second troop of the same name is added to
  // the first and then fails the count.
  void ReadTroop(const Words& words) {
    Words& cards = troops_[words.at(1)];
    for (std::size_t i = 2; i < words.size(); ++i) {
      const Words parts = Split(words[i], "*");
      cards.insert(cards.end(), parts.size() > 1 ? std::stoul(parts[1]) : 1, KnownCard(parts.at(0)));
    }
    if (cards.size() != TROOP_SIZE) throw std::invalid_argument("a troop has fifteen cards");
  }

  void ReadArea(const Words& words) {
    members_ = rows.back().areas.emplace_back(QuestArea{words.at(1), words.at(2), words.at(3), {}}).members;
    missionGroup_ = 0;
  }

  void ReadCostCut(const Words& words) {
    // Either cost, type and rarity for a whole class of cards, or cost and id for a single card,
    // which is then told in full.
    JsonNode cut = JsonNode::Object({{"cost_cut", std::stoi(words.at(1))}});
    if (words.size() > 3)
      cut.Set("type", std::stoi(words[2])).Set("rarity", words[3]);
    else
      cut.Set("card_id", KnownCard(words.at(2))).Set("card", OwnedCard{.uqId = "", .cardId = words[2]}.Json());
    if (!members_.Has("deck_cost_cut")) members_.Set("deck_cost_cut", JsonNode::Array());
    // The temporary refers to the list inside members_, so the cut is added there.
    JsonNode(members_["deck_cost_cut"]).Add(cut);
  }

  void ReadStage(const Words& words) {
    QuestArea& area = LastArea();
    QuestStage& stage = area.stages.emplace_back();
    // The new stage is already in the list, so the first one gets number 1.
    stage.id = StageId(area.id, std::ssize(area.stages));
    stage.name = words.at(1);
    stage.stamina = std::stoi(words.at(2));
    stage.exp = std::stoi(words.at(3));
    stage.gold = std::stoi(words.at(4));
    stage.isFloor = rows.back().IsTower();
    stage.isOfEvent = !rows.back().id.empty() && !stage.isFloor;
    stage.missionGroup = missionGroup_;
    // From here on "with" and "cut" lines belong to this stage, so those meant for the whole area
    // stand before its first stage.
    members_ = stage.members;
    for (const JsonMember& member : area.members.Members()) {
      // Stages take over the deck rules of their area. They are cloned because a "cut" line of one
      // stage would otherwise add to the list of the area and of its other stages.
      if (member.Key().starts_with("deck_")) members_.Set(member.Key(), member.value.Clone());
    }
  }

  // The words after "wave" are map, board, level, boss and troop.
  void ReadWave(const Words& words) {
    QuestWave wave{words.at(1), boards_.at(words.at(2)), std::stoi(words.at(3)), troops_.at(words.at(5))};
    // The boss goes in front of the fifteen, which makes sixteen cards; BossLine finds him there.
    wave.cardIds.insert(wave.cardIds.begin(), KnownCard(words.at(4)));
    // Each wave overwrites it, so the stage ends up with the tribe of its last boss.
    LastStage().bossTribe = static_cast<int>(catalog_.Card(words.at(4)).Element);
    LastStage().waves.push_back(std::move(wave));
  }

  JsonNode BossLine(const std::string& text) {
    const QuestStage& stage = LastStage();
    const CardDTO& boss = catalog_.Card(stage.waves.at(stage.waves.size() - 1).cardIds.front());
    return JsonNode::Object({{"serif", text}, {"chara_asset_id", boss.AssetId}, {"chara_tribe", stage.bossTribe}});
  }

  const Catalog& catalog_;
  std::map<std::string, JsonNode> boards_;
  std::map<std::string, Words> troops_;
  JsonNode members_ = JsonNode::Object();  // of the event, area or stage that was named last
  int missionGroup_ = 0;
};

std::vector<StageRow> ReadRows(const Catalog& catalog, const std::string& file) {
  Reader reader(catalog);
  for (const Words& words : catalog.Table(file)) {
    try {
      reader.Read(words);
    } catch (const std::logic_error& mistake) {
      // Puts the file and the words of the line before the message, since what at() or stoi say
      // would not tell where the mistake is.
      throw std::invalid_argument(file + ": " + Join(words, " ") + ": " + mistake.what());
    }
  }
  return std::move(reader.rows);
}

// A stage with what decides whether it is open.
struct PlacedStage {
  StageRow row;
  QuestStage stage;
  std::optional<QuestStage> previous;
};

// Searches the three files in turn and returns copies, as the rows live no longer than the search.
// An unknown id is refused.
PlacedStage FindStage(const Catalog& catalog, std::string_view stageId) {
  for (const char* file : {"quests.txt", "events.txt", "lessons.txt"}) {
    for (const StageRow& row : ReadRows(catalog, file)) {
      // Kept across the areas of a row, so the first stage of an area follows the last one of the
      // area before. Every row starts without one, so its first stage depends on nothing.
      const QuestStage* previous = nullptr;
      for (const QuestArea& area : row.areas) {
        for (const QuestStage& stage : area.stages) {
          if (stage.id == stageId) return {row, stage, previous ? std::optional(*previous) : std::nullopt};
          previous = &stage;
        }
      }
    }
  }
  throw Refusal{APIStatus::ERRORS_BATTLESTART_NOSUCHSTAGE};
}

// By stage: true, or "skipped".
JsonNode StageProgress(Records& records, std::int64_t playerId) {
  // MarkCleared and MarkSkipped write into what this returns.
  return records.DocumentOf("quests", playerId);
}

// The tower and the decisive battles begin anew each month; what was learnt on an opening stays.
std::string ProgressKey(const Records& records, const QuestStage& stage) {
  // Monthly stages get the season behind their id. A new month thus looks for a key that is not
  // there yet, and nothing has to be deleted. Stages of the quests and those with a lesson keep
  // the bare id.
  const bool isOfMonth = stage.isFloor || (stage.isOfEvent && stage.lesson.empty());
  return isOfMonth ? stage.id + " " + Quests::Season(records.now) : stage.id;
}

}  // namespace

// Decks and boards are filled side by side, one of each per wave, and a deck names its board by
// id. Panels, advice and recommended cards are told to beginners alone.
JsonNode QuestStage::EnemyDeckJson(bool isForBeginner) const {
  JsonNode decks = JsonNode::Array(), boards = JsonNode::Array();
  for (const QuestWave& wave : waves) {
    JsonNode cards = JsonNode::Array();
    for (const std::string& cardId : wave.cardIds) {
      cards.Add(
          JsonNode::Object({{"card_id", cardId}, {"level", wave.level}, {"skill1_level", 1}, {"skill2_level", 1}}));
    }
    JsonNode deck =
        JsonNode::Object({{"map_type_id", wave.mapId}, {"board_type_id", wave.board["id"]}, {"deck_card", cards}});
    if (wave.mind) deck.Set("ai_parameter", wave.mind);
    if (isForBeginner && wave.panels.Count() > 0) deck.Set("tutorial_panel", wave.panels);
    if (isForBeginner && !wave.advice.empty()) deck.Set("lose_hint_text", wave.advice);
    decks.Add(deck);
    boards.Add(wave.board);
  }
  const auto said = [](const JsonNode& lines) { return JsonNode::Object({{"serifs", lines}}); };
  // The lines after the battle serve for both "after" and "extra_after".
  const JsonNode speech =
      JsonNode::Object({{"before", said(linesBefore)}, {"after", said(linesAfter)}, {"extra_after", said(linesAfter)}});
  JsonNode answer = JsonNode::Object({{"enemy_deck", decks}, {"board", boards}, {"extra", extra}, {"speech", speech}});
  if (!lesson.empty()) answer.Set("totorial_id", lesson);
  if (isForBeginner && recommended.Count() > 0) answer.Set("recommend_card", recommended);
  return answer;
}

// --- Times

Term DailyHours::On(double now) const {
  // Counted from the midnight of the day on which `now` falls: 720 minutes are noon.
  const double midnight = Beginning(DateHere(now));
  return {midnight + from * MINUTE, midnight + to * MINUTE};
}

// Without daily hours the term is the current month.
Term StageRow::TermAt(double now) const {
  if (hours) return hours->On(now);
  const DateTime here = DateHere(now), first(here.Year(), here.Month(), 1, 0, 0, 0, DateTime::Kind::Local);
  // 31 days after the first of a month lies in the next month, whatever its length: from 1 April
  // that is 2 May. Taking off the day of the month less one leads back to 1 May.
  const DateTime inNextMonth = first + TimeSpan::FromDays(31);
  return {Beginning(first), Beginning(inNextMonth - TimeSpan::FromDays(inNextMonth.Day() - 1))};
}

// The hours are told for the whole day, whether or not they are running at the moment.
JsonNode StageRow::BonusJson(double now) const {
  if (!halfStamina) return JsonNode::Array();
  const Term term = halfStamina->On(now);
  return JsonNode::Array({JsonNode::Object({{"bonus_id", 1},
                                            {"bonus_type", "SH"},
                                            {"bonus_desc", "消費体力1/2"},
                                            {"from_time", term.from},
                                            {"to_time", term.to}})});
}

std::string Quests::Season(double now) {
  return DateHere(now).Format("yyyyMM");
}

// --- Stages

StageRow Quests::Row(const Catalog& catalog) {
  // Reader starts with one row, so there is a front even for an empty table.
  return std::move(ReadRows(catalog, "quests.txt").front());
}

std::vector<StageRow> Quests::Events(const Catalog& catalog) {
  std::vector<StageRow> rows = ReadRows(catalog, "events.txt");
  // The first row stands for no event.
  rows.erase(rows.begin());
  return rows;
}

// Looks at neither times nor progress, unlike OpenStage.
QuestStage Quests::Stage(const Catalog& catalog, std::string_view stageId) {
  return FindStage(catalog, stageId).stage;
}

// An event may have been opened for this player alone, with its end stored under the id of its
// first area. That counts while the end lies ahead and the common term is not running; with
// nothing stored the end is 0 and the common term stands.
Term Quests::TermFor(Call& call, const StageRow& event) {
  const Term common = event.TermAt(call.now);
  const double end = AppModel::ParseJSONValue(call.Document("opened events"), event.areas.at(0).id, 0.0);
  return end > call.now && !common.Holds(call.now) ? Term{call.now, end} : common;
}

namespace {

// The player has read the price before he has chosen his deck and a helper.
constexpr double TO_CHOOSE_A_DECK = 10 * MINUTE;

bool IsHalved(const StageRow& row, double now) {
  return row.halfStamina && row.halfStamina->On(now).Holds(now);
}

}  // namespace

// Refuses in this order: outside its term, a tower season that is over, a stage whose predecessor
// is not passed. The stage comes back with the stamina that is to be paid now.
QuestStage Quests::OpenStage(Call& call, std::string_view stageId) {
  auto [row, stage, previous] = FindStage(call.catalog, stageId);
  if (!TermFor(call, row).Holds(call.now)) throw Refusal{APIStatus::ERRORS_BATTLESTART_OUTOFSCHEDULE};
  // Floors begin anew with the season, so a client that still shows the last one must not enter a
  // floor of this one.
  if (stage.isFloor && call.Text("tower_season") != Season(call.now))
    throw Refusal{APIStatus::ERRORS_BATTLE_INVALIDTOWERSEASON};
  // A skipped predecessor is enough. A floor of the tower can be passed once in a season, while
  // other stages may be played again.
  if ((previous && !IsPassed(call, *previous)) || (stage.isFloor && IsPassed(call, stage)))
    throw Refusal{APIStatus::ERRORS_BATTLESTART_UNAVAILABLESTAGE};
  // With half stamina until 13:30, an entry at 13:35 still costs half, since it applied ten
  // minutes earlier. An odd price is rounded down: 15 becomes 7.
  if (IsHalved(row, call.now) || IsHalved(row, call.now - TO_CHOOSE_A_DECK)) stage.stamina /= 2;
  return std::move(stage);
}

void Quests::CheckEntry(Call& call, const QuestStage& stage, const OwnedDeck& deck) {
  // Gives an empty optional for a rule that the stage does not have.
  const auto rule = [&](std::string_view key) { return TryReadNumber<int>(stage.members[key].Value()); };
  const Player& me = call.Me();
  // A number is not less than an empty optional, so without the rule every rank may enter.
  if (me.Rank() < rule("need_rank_lower")) throw Refusal{APIStatus::ERRORS_BATTLESTART_RANKOUTOFRANGE};
  if (deck.cardUqIds.size() != Decks::CAPACITY) throw Refusal{APIStatus::ERRORS_BATTLESTART_DECKINCOMPLETE};
  std::vector<std::string> cardIds;
  int cost = 0;
  // Gathers the card ids for the check of copies while it adds up the cost. Me.Card refuses a card
  // that the player does not own.
  for (const std::string& card : deck.cardUqIds)
    cost += CostUnder(stage.members, call.catalog.Card(cardIds.emplace_back(me.Card(card).cardId)));
  // Without a limit the cost is compared with itself, which is never too much.
  if (cost > rule("deck_cost").value_or(cost)) throw Refusal{APIStatus::ERRORS_BATTLESTART_DECKCOSTOVER};
  if (HasTooManyCopies(call.catalog, cardIds, stage.members))
    throw Refusal{APIStatus::ERRORS_BATTLESTART_CARDSETLIMITOVER};
}

// A stage that was skipped is passed but not cleared, so its stored value matters here, while
// IsPassed asks merely whether there is one.
bool Quests::IsCleared(Records& records, std::int64_t playerId, const QuestStage& stage) {
  const JsonNode passed = StageProgress(records, playerId)[ProgressKey(records, stage)];
  return passed && passed.Value() != "skipped";
}

bool Quests::IsPassed(Records& records, std::int64_t playerId, const QuestStage& stage) {
  return StageProgress(records, playerId).Has(ProgressKey(records, stage));
}

bool Quests::IsCleared(Call& call, const QuestStage& stage) {
  return IsCleared(call, call.Me().id, stage);
}

bool Quests::IsPassed(Call& call, const QuestStage& stage) {
  return IsPassed(call, call.Me().id, stage);
}

// Counts the areas whose last stage is passed, skipped ones included. It goes through the bare
// table and numbers the stages as Reader does, so that the ids match those in the progress.
int Quests::ClearedAreas(Call& call) {
  const JsonNode progress = StageProgress(call, call.Me().id);
  int cleared = 0, stages = 0;
  bool isCleared = false;  // the area's last stage so far
  std::string_view area;
  for (const Words& words : call.catalog.Table("quests.txt")) {
    if (words[0] == "area") {
      // A new area closes the one before. The flag is reset at the same time, or an area without
      // stages would count like its predecessor.
      cleared += std::exchange(isCleared, false);
      area = words.at(1);
      stages = 0;
    } else if (words[0] == "stage") {
      // Each stage overwrites the flag, so what remains is the answer for the last one.
      isCleared = progress.Has(StageId(area, ++stages));
    }
  }
  // No further "area" line closes the last area, so it is added here.
  return cleared + isCleared;
}

// The top is the last stage of the last area of a tower event.
bool Quests::IsTopOfTower(const Catalog& catalog, const QuestStage& stage) {
  return stage.isFloor && std::ranges::any_of(Events(catalog), [&](const StageRow& event) {
           return event.IsTower() && event.areas.back().stages.back().id == stage.id;
         });
}

// True if the stage had not been cleared before, which for a monthly stage means in this season. A
// skipped stage counts as not cleared and is turned into a cleared one.
bool Quests::MarkCleared(Call& call, const QuestStage& stage) {
  if (IsCleared(call, stage)) return false;
  StageProgress(call, call.Me().id).Set(ProgressKey(call, stage), true);
  return true;
}

// Opens what comes next without counting as a clear, so a later MarkCleared still returns true.
void Quests::MarkSkipped(Call& call, const QuestStage& stage) {
  StageProgress(call, call.Me().id).Set(ProgressKey(call, stage), "skipped");
}

JsonNode Quests::StageJson(const QuestStage& stage, int no, std::string_view flag) {
  JsonNode json = JsonNode::Object({{"stage_id", stage.id},
                                    {"stage_no", no},
                                    {"stage_name", stage.name},
                                    {"flag", flag},
                                    {"stamina", stage.stamina},
                                    {"battle", stage.waves.size()},
                                    {"is_boss", !stage.linesBefore.Items().empty()},
                                    {"stage_boss_element", stage.bossTribe},
                                    {"map_type_id", stage.waves.at(0).mapId},
                                    {"retry_enable", stage.canRetry},
                                    {"hint_text", stage.hint}});
  if (!stage.hiddenOffer.empty()) json.Set("extra_battle_from", stage.waves.size());
  // One reward is told: a card goes before star pieces. Without a card, star pieces and prize are
  // added up, so 5 and 20 are told as 25.
  if (!stage.firstClearCard.empty()) {
    json.Set("reward", JsonNode::Object({{"reward_type", "CARD"},
                                         {"card_id", stage.firstClearCard},
                                         {"level", 1},
                                         {"skill1_level", 1},
                                         {"skill2_level", 1}}));
  } else if (stage.starPieces + stage.prize > 0) {
    json.Set("reward", JsonNode::Object({{"reward_type", "VC"}, {"amount", stage.starPieces + stage.prize}}));
  }
  // Set last, so that a member from the table can replace one of those above.
  SetMembers(json, stage.members);
  return json;
}

void SetMembers(JsonNode& record, const JsonNode& members) {
  for (const JsonMember& member : members.Members()) record.Set(member.Key(), member.value);
}

}  // namespace standin
