// What the rules of a battle cost, with the sample decks.
#include <benchmark/benchmark.h>

#include "game/base/numbers/legacy_random.h"
#include "game/battle/opponent/legacy_ai_worker.h"
#include "game/definitions/cards/card.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

// A battle in which some pieces and skills lie on the board already.
std::unique_ptr<TestBattle> MiddleOfABattle() {
  // Decks and moves both start from seed 1, so the benchmarks that share this position measure the
  // same one from run to run.
  auto battle = std::make_unique<TestBattle>(TestBattle::SampleDecks{1});
  LegacyRandom random(1);
  for (int turn = 1; turn <= 10; ++turn) battle->PlayRandomTurn(random);
  battle->Draw();
  return battle;
}

void WholeRandomBattle(benchmark::State& state) {
  int seed = 0;
  for (auto _ : state) {
    state.PauseTiming();
    // The increment comes before the remainder: the seeds run 1, 2, up to 99, then 0, and repeat.
    // The next line uses the same number without a second increment, so the time is an average
    // over a hundred battles.
    auto battle = std::make_unique<TestBattle>(TestBattle::SampleDecks{++seed % 100});
    LegacyRandom random(seed % 100);
    state.ResumeTiming();
    // The call does the whole work and returns false once the battle can go no further, hence the
    // empty body.
    while (battle->PlayRandomTurn(random)) {
    }
    state.PauseTiming();
    // Destroyed by hand while the timer stands still. Left to the end of the body, the destruction
    // would be timed.
    battle.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(WholeRandomBattle)->Unit(benchmark::kMicrosecond);

void CloneOfABattle(benchmark::State& state) {
  const auto battle = MiddleOfABattle();
  for (auto _ : state) benchmark::DoNotOptimize(battle->Game.Clone());
}
BENCHMARK(CloneOfABattle)->Unit(benchmark::kMicrosecond);

void SimulatedPlacement(benchmark::State& state) {
  const auto battle = MiddleOfABattle();
  const Region side = battle->Game.CurrentRegion();
  // front() needs at least one card here and one legal cell on the next line. Both are looked up
  // once, outside the timing.
  const BattleCardPtr card = battle->Game.GetBackStage(side).AllEntries().front();
  const Location cell = battle->Board().PuttableCells(side).front();
  // The same card goes to the same cell on every iteration, which relies on the simulation leaving
  // the battle as it was.
  for (auto _ : state) benchmark::DoNotOptimize(battle->Game.PutPiece_Simulation(side, card, cell));
}
BENCHMARK(SimulatedPlacement)->Unit(benchmark::kMicrosecond);

void LegalCells(benchmark::State& state) {
  const auto battle = MiddleOfABattle();
  // Asks for BLACK whoever is to move after ten turns, unlike SimulatedPlacement, which takes the
  // current side.
  for (auto _ : state) benchmark::DoNotOptimize(battle->Board().PuttableBits(Region::BLACK));
}
BENCHMARK(LegalCells);

void FlipsOfAPlacement(benchmark::State& state) {
  const auto battle = MiddleOfABattle();
  const Location cell = battle->Board().PuttableCells(Region::BLACK).front();
  for (auto _ : state) benchmark::DoNotOptimize(battle->Board().TestPuttingPiece(Region::BLACK, cell));
}
BENCHMARK(FlipsOfAPlacement);

void ChoiceOfTheComputer(benchmark::State& state) {
  const auto battle = MiddleOfABattle();
  // A new worker with a new generator of seed 1 each time, so every choice starts from the same
  // random state. Building the worker is part of the time.
  for (auto _ : state) benchmark::DoNotOptimize(LegacyAIWorker(battle->Game, false, LegacyRandom(1)).DoWork());
}
BENCHMARK(ChoiceOfTheComputer)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
