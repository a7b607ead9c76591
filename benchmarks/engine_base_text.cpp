/*
 * Measures how fast structured data becomes text or bytes and comes back, and how fast two names
 * are compared. Answer() builds one JSON text, which ParseAnswer parses again and again, while
 * ReadMembers parses it once and then only looks members up. Card, Skill, Definition and Battle
 * list their members in Describe, and LargeBattle() links them so that a snapshot reaches the same
 * object by several paths. StoreSnapshot writes that graph, RestoreSnapshot rebuilds it from the
 * text, and both must add Skill to their DescribedTypes first. ReadMasterRows does the same kind
 * of reading for flat rows in MessagePack.
 */
#include <benchmark/benchmark.h>

#include "engine/base/json.h"
#include "engine/base/message_pack.h"
#include "engine/base/number_text.h"
#include "engine/base/snapshot.h"
#include "engine/base/text.h"

namespace engine {
namespace {

// An answer such as the server gives: a list of a player's cards.
const std::string& Answer() {
  // Built on the first call only. Later calls return a reference to the same text.
  static const std::string answer = [] {
    JsonNode cards = JsonNode::Array();
    // Each round adds one card, so i runs from 0 to 4299 and makes the cards differ.
    for (int i = 0; cards.Count() < 4300; ++i) {
      cards.Add(JsonNode::Object(
          {{"card_uqid", "6f1c" + NumberText(i * 7919, 8) + "-a8f2-4e51-9d0c"},
           {"card_id", "CHR_" + NumberText(i % 900, 5)},
           {"level", i % 80},
           {"exp", i * 371},
           {"hp_plus", i % 3 ? 0 : 120},
           {"skill_level", 1 + i % 10},
           {"got_time", 1734500000000.0 + i},
           {"is_protected", i % 5 == 0},
           {"name", "竜王の騎士"},
           {"skill", JsonNode::Object({{"type", "DMG"}, {"param", "1.25"}, {"target", JsonNode::Array({1, 2, 3})}})}}));
    }
    // ReadMembers follows this path, data and then cards, so the names have to agree.
    return JsonNode::Object({{"status", "0"}, {"data", JsonNode::Object({{"cards", cards}})}})
        .Write(JsonScalars::Typed);
  }();
  return answer;
}

void ParseAnswer(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(JsonNode::Parse(Answer()));
  // Bytes over all iterations, from which the library derives a rate. The counter below holds the
  // size of one answer.
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * Answer().size()));
  state.counters["bytes"] = static_cast<double>(Answer().size());
}
BENCHMARK(ParseAnswer)->Unit(benchmark::kMillisecond);

void ReadMembers(benchmark::State& state) {
  // Parsed ahead of the loop, so only the lookups by name and the conversions to int are timed.
  JsonNode tree = JsonNode::Parse(Answer());
  for (auto _ : state) {
    int sum = 0;
    for (const JsonNode& card : tree["data"]["cards"].Items()) {
      // Card 83, for example, adds level 3 and skill level 4. At most 89 a card, the sum stays far
      // within an int.
      sum += ReadNumber<int>(card["level"].Value()) + ReadNumber<int>(card["skill_level"].Value());
    }
    benchmark::DoNotOptimize(sum);
  }
  // Two numbers are read from each card, 8,600 an iteration.
  state.SetItemsProcessed(static_cast<std::int64_t>(state.iterations() * 2 * tree["data"]["cards"].Count()));
}
BENCHMARK(ReadMembers)->Unit(benchmark::kMillisecond);

// A battle's worth of objects: skills that share definitions and point back to their cards.
struct Card;

struct Definition {
  std::string id = "DMG_SC3_12", name = "炎の一撃";
  int type = 3, effect = 5;
  std::map<std::string, int> parameters = {{"per", 5}, {"count", 2}};
  void Describe(Members& m) { m("Id", id)("Name", name)("Type", type)("Effect", effect)("Parameters", parameters); }
};

// The one type here that derives from Described and overrides its Describe, and the one that the
// snapshot benchmarks add to DescribedTypes by name.
struct Skill : Described {
  std::shared_ptr<Definition> definition;
  // Does not own the card. The card owns its skills, so a shared pointer back would form a cycle
  // that is never freed.
  Card* card = nullptr;
  int serial = 0, turn = 0, wave = 0, count = 0, power = 0, cost = 0, kind = 0, rank = 0;
  bool isPrimary = false, isSummoned = false, isComposite = false;
  void Describe(Members& m) override {
    m("Definition", definition)("Card", card)("Serial", serial)("Turn", turn)("Wave", wave)("Count", count);
    m("Power", power)("Cost", cost)("Kind", kind)("Rank", rank)("IsPrimary", isPrimary)("IsSummoned", isSummoned);
    m("IsComposite", isComposite);
  }
};

struct Card {
  std::string uqid = "6f1c2b7a-a8f2-4e51-9d0c";
  int hp = 1200, attack = 500;
  std::vector<std::shared_ptr<Skill>> skills;
  void Describe(Members& m) { m("UqId", uqid)("HP", hp)("ATK", attack)("Skills", skills); }
};

struct Battle {
  std::vector<std::shared_ptr<Card>> cards;
  void Describe(Members& m) { m("Cards", cards); }
};

Battle LargeBattle() {
  Battle battle;
  std::vector<std::shared_ptr<Definition>> definitions(200);
  // The vector starts with null pointers, hence the reference, which fills them in place.
  for (auto& definition : definitions) definition = std::make_shared<Definition>();
  for (int i = 0; i < 3000; ++i) {
    // A copy of the shared pointer, not a reference into the vector.
    auto card = battle.cards.emplace_back(std::make_shared<Card>());
    for (int k = 0; k < 9; ++k) {
      auto skill = card->skills.emplace_back(std::make_shared<Skill>());
      // Spreads the definitions evenly, 135 skills to each: skill 7 of card 195 takes number 202 %
      // 200 = 2.
      skill->definition = definitions[(i + k) % definitions.size()];
      skill->card = card.get();
      skill->serial = i * 9 + k;
      skill->power = 120;
    }
  }
  // 3,000 cards, 27,000 skills and 200 definitions. The cards stay where they are on the heap when
  // the battle is handed over, so the skills' pointers to them remain valid.
  return battle;  // 30,200 objects
}

void StoreSnapshot(benchmark::State& state) {
  Battle battle = LargeBattle();
  DescribedTypes types;
  types.Add<Skill>("Skill");
  std::size_t size = 0;
  for (auto _ : state) size = WriteSnapshot(battle, types).size();
  state.counters["bytes"] = static_cast<double>(size);
}
BENCHMARK(StoreSnapshot)->Unit(benchmark::kMillisecond);

void RestoreSnapshot(benchmark::State& state) {
  DescribedTypes types;
  types.Add<Skill>("Skill");
  std::string text = WriteSnapshot(LargeBattle(), types);
  for (auto _ : state) {
    // A new, empty battle each time, so every restore has to create all the objects.
    Battle battle;
    ReadSnapshot(text, battle, types);
    state.PauseTiming();
    // Frees the restored objects while the timer stands still. Only an empty vector is left for
    // the timed end of the body.
    battle.cards.clear();
    state.ResumeTiming();
  }
}
BENCHMARK(RestoreSnapshot)->Unit(benchmark::kMillisecond);

struct Row {
  std::string id = "CHR_00123", name = "竜王の騎士", text = "説明文がここに入る。";
  // The three given values are ones that MessagePack can store in one, two and five bytes. The
  // other seventeen are 0.
  std::array<int, 20> numbers{1, 200, 70000};
  void Describe(Members& m) {
    m("Id", id)("Name", name)("Text", text);
    // All twenty go under one name, so only their order tells them apart.
    for (int& number : numbers) m("Number", number);
  }
};

void ReadMasterRows(benchmark::State& state) {
  std::vector<std::uint8_t> bytes = WriteMessagePack(std::vector<Row>(10000));
  for (auto _ : state) benchmark::DoNotOptimize(ReadMessagePack<std::vector<Row>>(bytes));
}
BENCHMARK(ReadMasterRows)->Unit(benchmark::kMillisecond);

void OrderNames(benchmark::State& state) {
  // The first 22 characters are equal and only the last one differs, so the comparison cannot
  // decide early.
  for (auto _ : state) benchmark::DoNotOptimize(CompareNames("6f1c2b7a-a8f2-4e51-9d0c", "6f1c2b7a-a8f2-4e51-9d0d"));
}
BENCHMARK(OrderNames);

}  // namespace
}  // namespace engine
