// What it costs to show a battle: to set its stage up, to run and to draw its frames, and to begin the hints of a turn.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/base/log.h"
#include "game/battle/setup/battle_deck.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/combo_hints.h"
#include "tests/game/stage/stage_harness.h"

namespace game {
namespace {

constexpr int LATE_TURN = 16;

template <class Work>
double Milliseconds(Work work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

double Percentile(std::vector<double> times, double share) {
  std::ranges::sort(times);
  return times.empty() ? 0 : times[static_cast<size_t>(share * static_cast<double>(times.size() - 1))];
}

// Calls `frame` in place of each frame of the late turns of a few battles.
template <class Frame>
void PlayLateTurns(benchmark::State& state, Frame frame) {
  LogCapture log;
  StageHarness harness;
  for (auto _ : state) {
    for (const int seed : {1, 2, 3}) {
      gallery::SampleBattle battle(SampleMaster(), {seed, "keepers", "player"});
      harness.Build(battle.Game);
      StartStageRoutine(battle.Play([](const BattleCard*) {}));
      while (!battle.Game.CheckEndOfGame()) {
        harness.Frame();
        if (battle.Game.TurnCount >= LATE_TURN) frame(harness, battle.Game);
      }
      harness.Close();
    }
  }
}

// Aim: below 2 ms for 99 of 100 frames.
void StageFrameLogic(benchmark::State& state) {
  std::vector<double> times;
  PlayLateTurns(state, [&](StageHarness& harness, GameMaster&) {
    times.push_back(Milliseconds([&] { GameLoop().Frame(harness.FrameSeconds); }));
  });
  state.counters["median_ms"] = Percentile(times, 0.5);
  state.counters["p99_ms"] = Percentile(times, 0.99);
}
BENCHMARK(StageFrameLogic)->Iterations(1)->Unit(benchmark::kMillisecond);

// In memory, 1024 by 1536. Aim: a median below 33 ms.
void StageFrameDrawn(benchmark::State& state) {
  std::vector<double> times;
  int frames = 0;
  PlayLateTurns(state, [&](StageHarness&, GameMaster&) {
    if (++frames % 40 == 0) times.push_back(Milliseconds([] { GameScreen().Draw(); }));
  });
  state.counters["median_ms"] = Percentile(times, 0.5);
  state.counters["p99_ms"] = Percentile(times, 0.99);
}
BENCHMARK(StageFrameDrawn)->Iterations(1)->Unit(benchmark::kMillisecond);

// Pools, atlases, board and HUDs, from bundles in the cache. Aim: below 500 ms.
void StageSetUp(benchmark::State& state) {
  LogCapture log;
  StageHarness harness;
  gallery::SampleBattle battle(SampleMaster(), {1, "fighters", "keepers"});
  harness.Build(battle.Game);
  for (auto _ : state) {
    state.PauseTiming();
    harness.Close();
    state.ResumeTiming();
    harness.Build(battle.Game);
  }
  harness.Close();
}
BENCHMARK(StageSetUp)->Iterations(5)->UseRealTime()->Unit(benchmark::kMillisecond);

// All trial placements of a first hand. Here they run at once; in the game only the copies cost the main thread time.
void ComboHintsOfATurn(benchmark::State& state) {
  FrameLoop loop;
  const gallery::SampleBattle battle(SampleMaster(), {1, "fighters", "keepers"});
  const BattleCardList& cards = battle.Game.PlayersDeck->AllCards;
  for (auto _ : state)
    benchmark::DoNotOptimize(ComboableWorker::Start(battle.Game, {cards.begin(), cards.begin() + 4}));
}
BENCHMARK(ComboHintsOfATurn)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
