/*
 * Measures how long it takes to make battle cards and skills. Cards come from the generator of a
 * loaded ContentMaster, one skill is built from a written-out description, and another is cloned
 * from the primary skill of a master card. Master data and parameters are prepared before each
 * loop, so loading them is not timed.
 */
#include <benchmark/benchmark.h>

#include "game/definitions/cards/content_master.h"
#include "game/definitions/skills/skill_builder.h"
#include "tools/folders.h"

namespace game {
namespace {

void TenThousandBattleCards(benchmark::State& state) {
  const ContentMaster master(SourcePath("tests/support/master"));
  const std::vector<CardGrowth> deck = master.DeckCards("player");
  for (auto _ : state) {
    // A pass makes 10,000 cards, so a result of 5 ms means 500 ns a card. The index runs through
    // the first 16 entries 625 times, so the deck needs at least that many.
    for (int i = 0; i < 10'000; ++i) benchmark::DoNotOptimize(master.Generator().CreateBattleCard(deck[i % 16]));
  }
}
BENCHMARK(TenThousandBattleCards)->Unit(benchmark::kMillisecond);

// Searches of the computer opponent build such skills all the time.
void GeneratedSkill(benchmark::State& state) {
  const JsonNode param = JsonNode::Object({{"absl", 100}});
  for (auto _ : state) {
    // Only param is made beforehand; filling in the rest of the description is part of the
    // measured time.
    benchmark::DoNotOptimize(CreateGeneratedSkill({.UqId = "p01_skill_ElementalZoneType_Ao_DAMAGE",
                                                   .Id = "DMG_S",
                                                   .Name = "Strike",
                                                   .LifeTime_Begin = "3D",
                                                   .LifeTime_End = "7E",
                                                   .Exec = "5F",
                                                   .Method = "DefaultCalcMethod",
                                                   .Condition_Start = "DefaultCondition",
                                                   .Condition = "DefaultCondition",
                                                   .Param = param}));
  }
}
BENCHMARK(GeneratedSkill);

void CloneOfASkill(benchmark::State& state) {
  const ContentMaster master(SourcePath("tests/support/master"));
  const auto card = master.Card("c03");
  for (auto _ : state) benchmark::DoNotOptimize(card->Skill_Primary->Clone());
}
BENCHMARK(CloneOfASkill);

}  // namespace
}  // namespace game
