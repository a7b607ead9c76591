#include "standin/quests.h"

#include <map>
#include <ranges>
#include <stdexcept>

#include "engine/base/text.h"

namespace standin {
namespace {

using Words = std::vector<std::string>;

constexpr std::size_t BOARD_SIDE = 6, TROOP_SIZE = 15;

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
  };
  if (sign >= '1' && sign <= '9') return JsonNode::Object({{"c", sign - '0'}});
  return JsonNode::Parse(cells.at(sign));
}

// The client finds a board by its text, so "id" comes first.
JsonNode BoardJson(const Words& words) {
  JsonNode cells = JsonNode::Array();
  const auto isEdge = [](std::size_t index) { return index == 0 || index == BOARD_SIDE - 1; };
  for (std::size_t row = 0; row < BOARD_SIDE; ++row) {
    for (std::size_t column = 0; column < BOARD_SIDE; ++column) {
      JsonNode cell = CellJson(words.at(2 + row).at(column));
      if (isEdge(row) && isEdge(column)) cell.Set("k", 1);
      cells.Add(cell);
    }
  }
  return JsonNode::Object({{"id", words.at(1)}, {"w", 1}, {"b", cells}});
}

class Reader {
 public:
  explicit Reader(const Catalog& catalog) : catalog_(catalog) {}

  std::vector<QuestArea> areas;

  void Read(const Words& words) {
    const std::string& kind = words.at(0);
    if (kind == "board") {
      boards_[words.at(1)] = BoardJson(words);
    } else if (kind == "troop") {
      ReadTroop(words);
    } else if (kind == "area") {
      areas.push_back({words.at(1), words.at(2), words.at(3), {}});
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
    } else if (kind == "drop") {
      for (const std::string& id : words | std::views::drop(1)) LastStage().drops.push_back(KnownCard(id));
    } else if (kind == "hidden") {
      LastStage().hiddenOffer = words.at(1);
    } else if (kind == "noretry") {
      LastStage().canRetry = false;
    } else if (kind == "prize") {
      LastStage().prize = std::stoi(words.at(1));
    } else if (kind == "message") {
      LastStage().messages.Add(JsonNode::Object({{"title", words.at(1)}, {"text", words.at(2)}}));
    } else if (kind == "before") {
      LastStage().linesBefore.Add(BossLine(words.at(1)));
    } else if (kind == "win" || kind == "lose") {
      JsonNode line = BossLine(words.at(1));
      line.Set("result", kind);
      LastStage().linesAfter.Add(line);
    } else {
      throw std::invalid_argument("no such kind of line");
    }
  }

 private:
  QuestArea& LastArea() { return areas.at(areas.size() - 1); }
  QuestStage& LastStage() { return LastArea().stages.at(LastArea().stages.size() - 1); }
  std::string KnownCard(const std::string& id) const { return catalog_.Card(id).Id; }

  void ReadTroop(const Words& words) {
    Words& cards = troops_[words.at(1)];
    for (std::size_t i = 2; i < words.size(); ++i) {
      const Words parts = Split(words[i], "*");
      cards.insert(cards.end(), parts.size() > 1 ? std::stoul(parts[1]) : 1, KnownCard(parts.at(0)));
    }
    if (cards.size() != TROOP_SIZE) throw std::invalid_argument("a troop has fifteen cards");
  }

  void ReadStage(const Words& words) {
    QuestArea& area = LastArea();
    QuestStage& stage = area.stages.emplace_back();
    stage.id = area.id + "-" + std::to_string(area.stages.size());
    stage.name = words.at(1);
    stage.stamina = std::stoi(words.at(2));
    stage.exp = std::stoi(words.at(3));
    stage.gold = std::stoi(words.at(4));
  }

  void ReadWave(const Words& words) {
    QuestWave wave{words.at(1), boards_.at(words.at(2)), std::stoi(words.at(3)), troops_.at(words.at(5))};
    wave.cardIds.insert(wave.cardIds.begin(), KnownCard(words.at(4)));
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
};

JsonNode Progress(Call& call) {
  return call.Document("quests");
}

}  // namespace

JsonNode QuestStage::EnemyDeckJson() const {
  JsonNode decks = JsonNode::Array(), boards = JsonNode::Array();
  for (const QuestWave& wave : waves) {
    JsonNode cards = JsonNode::Array();
    for (const std::string& cardId : wave.cardIds) {
      cards.Add(
          JsonNode::Object({{"card_id", cardId}, {"level", wave.level}, {"skill1_level", 1}, {"skill2_level", 1}}));
    }
    decks.Add(
        JsonNode::Object({{"map_type_id", wave.mapId}, {"board_type_id", wave.board["id"]}, {"deck_card", cards}}));
    boards.Add(wave.board);
  }
  const auto said = [](const JsonNode& lines) { return JsonNode::Object({{"serifs", lines}}); };
  const JsonNode speech =
      JsonNode::Object({{"before", said(linesBefore)}, {"after", said(linesAfter)}, {"extra_after", said(linesAfter)}});
  return JsonNode::Object(
      {{"enemy_deck", decks}, {"board", boards}, {"extra", JsonNode::Object({})}, {"speech", speech}});
}

std::vector<QuestArea> Quests::Areas(const Catalog& catalog) {
  Reader reader(catalog);
  for (const Words& words : catalog.Table("quests.txt")) {
    try {
      reader.Read(words);
    } catch (const std::logic_error& mistake) {
      throw std::invalid_argument("quests.txt: " + Join(words, " ") + ": " + mistake.what());
    }
  }
  return std::move(reader.areas);
}

QuestStage Quests::Stage(const Catalog& catalog, std::string_view stageId) {
  for (QuestArea& area : Areas(catalog)) {
    for (QuestStage& stage : area.stages) {
      if (stage.id == stageId) return std::move(stage);
    }
  }
  throw Refusal{APIStatus::ERRORS_BATTLESTART_NOSUCHSTAGE};
}

QuestStage Quests::OpenStage(Call& call, std::string_view stageId) {
  bool isReached = true;
  for (QuestArea& area : Areas(call.catalog)) {
    for (QuestStage& stage : area.stages) {
      if (stage.id == stageId && !isReached) throw Refusal{APIStatus::ERRORS_BATTLESTART_UNAVAILABLESTAGE};
      if (stage.id == stageId) return std::move(stage);
      isReached = IsCleared(call, stage.id);
    }
  }
  throw Refusal{APIStatus::ERRORS_BATTLESTART_NOSUCHSTAGE};
}

bool Quests::IsCleared(Call& call, std::string_view stageId) {
  return Progress(call).Has(stageId);
}

bool Quests::MarkCleared(Call& call, std::string_view stageId) {
  if (IsCleared(call, stageId)) return false;
  Progress(call).Set(stageId, true);
  return true;
}

}  // namespace standin
