#include <benchmark/benchmark.h>

#include "game/definitions/content_master.h"

namespace game {
namespace {

void TenThousandBattleCards(benchmark::State& state) {
  const ContentMaster master(SOURCE_DIR "/content/master");
  const std::vector<CardGrowth> deck = master.DeckCards("player");
  for (auto _ : state) {
    for (int i = 0; i < 10'000; ++i) benchmark::DoNotOptimize(master.Generator().CreateBattleCard(deck[i % 16]));
  }
}
BENCHMARK(TenThousandBattleCards)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
