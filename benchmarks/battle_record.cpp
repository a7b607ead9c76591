// What recording costs a battle, and how long a whole record takes to become text.
#include <benchmark/benchmark.h>

#include "game/base/numbers/legacy_random.h"
#include "game/battle/record/battle_records.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

void Play(TestBattle& battle, int seed, bool isRecorded) {
  // The only step in which the two variants differ, and it comes before the first turn. The gap
  // between their times is therefore the cost of recording.
  if (isRecorded) battle.Game.OnPreparePvEBattle({});
  LegacyRandom random(seed);
  while (battle.PlayRandomTurn(random)) {
  }
}

// Of all sample decks in turn.
void WholeBattle(benchmark::State& state) {
  constexpr std::string_view Decks[] = {"player", "fighters", "tricksters", "keepers", "seasons", "stars"};
  int seed = 0;
  for (auto _ : state) {
    state.PauseTiming();
    // Runs from 1 to 100 and then starts at 1 again.
    seed = seed % 100 + 1;
    // Neighbours in the list play each other, so a deck never meets itself: seed 1 gives fighters
    // against tricksters, and seed 5 gives stars against player, as 6 % 6 is 0.
    auto battle = std::make_unique<TestBattle>(TestBattle::SampleDecks{seed, Decks[seed % 6], Decks[(seed + 1) % 6]});
    state.ResumeTiming();
    Play(*battle, seed, state.range(0));
    state.PauseTiming();
    battle.reset();
    state.ResumeTiming();
  }
}
BENCHMARK(WholeBattle)->ArgName("recorded")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void RecordToJson(benchmark::State& state) {
  TestBattle battle(TestBattle::SampleDecks{1});
  Play(battle, 1, true);
  std::size_t size = 0;
  // The same finished records are written each time, and the last length is kept for the counter.
  for (auto _ : state) size = battle.Records->ToJson().size();
  state.counters["bytes"] = static_cast<double>(size);
}
BENCHMARK(RecordToJson)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
