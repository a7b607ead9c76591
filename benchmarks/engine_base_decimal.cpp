// Decimals beside __int128, which is what they cost at least. Every measured step runs 1024 operations.
#include <benchmark/benchmark.h>

#include <random>

#include "engine/base/decimal.h"

namespace engine {
namespace {

constexpr std::size_t COUNT = 1024;

enum class Numbers { Whole, Mixed, Large };
// Indexed by the value of Numbers, so both lists must keep the same order.
constexpr const char* NAMES[] = {"/Below100000", "/With0To2Digits", "/Below2^63"};  // the last: times below 2^32

template <class T>
std::vector<T> Draw(Numbers numbers, bool isSecond) {
  // Seed 0 for the first operands and 1 for the second: the two lists differ, yet every run draws
  // the same ones.
  std::mt19937_64 random(isSecond);
  std::vector<T> values;
  for (std::size_t i = 0; i < COUNT; ++i) {
    // A shift by 1 leaves 63 bits and a shift by 32 leaves 32, so a product stays below 2^95 and
    // fits into an Int128.
    T value = numbers == Numbers::Large ? random() >> (isSecond ? 32 : 1) : random() % 100'000;
    if constexpr (std::same_as<T, Decimal>) {
      // Half of the values stay whole, a quarter get one digit and a quarter two: 12345 becomes
      // 1234.5 or 123.45. Numbers::Mixed is tested first, so the other kinds draw nothing extra
      // here and both types get equal operands.
      if (numbers == Numbers::Mixed && random() % 2) value *= random() % 2 ? 0.1_d : 0.01_d;
    }
    // About one value in four is negated, after its conversion to the signed T.
    values.push_back(random() % 4 == 0 ? -value : value);
  }
  return values;
}

template <class T, class Operation>
void Register(const std::string& name, Numbers numbers, Operation operation) {
  // Captures by value, because the benchmark runs long after Register has returned.
  benchmark::RegisterBenchmark((name + NAMES[static_cast<int>(numbers)]).c_str(), [=](benchmark::State& state) {
    std::vector<T> a = Draw<T>(numbers, false), b = Draw<T>(numbers, true), results(COUNT);
    for (auto _ : state) {
      for (std::size_t i = 0; i < COUNT; ++i) results[i] = operation(a[i], b[i]);
      // Hands out the address of the results, and ClobberMemory then makes the compiler assume
      // they are read. Otherwise the loop above could be removed.
      benchmark::DoNotOptimize(results.data());
      benchmark::ClobberMemory();
    }
  });
}

// __extension__ keeps GCC and Clang from warning about a type outside the standard.
__extension__ using Int128 = __int128;

template <class Operation>
bool Compare(const std::string& name, Operation operation) {
  for (Numbers numbers : {Numbers::Whole, Numbers::Mixed, Numbers::Large}) {
    // An integer cannot hold the digits after the point, so Mixed has no counterpart here.
    if (numbers != Numbers::Mixed) Register<Int128>("Int128/" + name, numbers, operation);
    Register<Decimal>("Decimal/" + name, numbers, operation);
  }
  // Always true, since the chain of && below would stop at the first false and leave the remaining
  // operations unregistered.
  return true;
}

// Its initialization registers the benchmarks before main runs. Divide returns the zero divisor
// itself instead of dividing, because the draws below 100,000 can contain 0.
const bool IS_REGISTERED = Compare("Add", std::plus()) && Compare("Subtract", std::minus()) &&
                           Compare("Multiply", std::multiplies()) &&
                           Compare("Least", [](auto a, auto b) { return b < a ? b : a; }) &&
                           Compare("Divide", [](auto a, auto b) { return b == 0 ? b : a / b; });

void Percentage(benchmark::State& state) {
  Decimal attack = 1234, percent = 35;
  for (auto _ : state) {
    benchmark::DoNotOptimize(attack);
    // 35 / 100 is 0.35, so the result is 1234 * 1.35 = 1665.9, by one division, one addition and
    // one multiplication.
    Decimal result = attack * (1 + percent / 100);
    benchmark::DoNotOptimize(result);
  }
}
BENCHMARK(Percentage);

void RoundAwayToInt(benchmark::State& state) {
  Decimal value = 1234.56_d;
  for (auto _ : state) {
    benchmark::DoNotOptimize(value);
    // 1234.56 becomes 1235.
    benchmark::DoNotOptimize(value.Round(0, Halves::AwayFromZero).ToInt());
  }
}
BENCHMARK(RoundAwayToInt);

void FromDouble(benchmark::State& state) {
  // volatile forces a real read on each iteration, so the conversion cannot be worked out at
  // compile time.
  volatile double value = 1.728;
  for (auto _ : state) {
    Decimal result(static_cast<double>(value));
    benchmark::DoNotOptimize(result);
  }
}
BENCHMARK(FromDouble);

void ToDouble(benchmark::State& state) {
  Decimal value = 1.728_d;
  for (auto _ : state) {
    benchmark::DoNotOptimize(value);
    benchmark::DoNotOptimize(value.ToDouble());
  }
}
BENCHMARK(ToDouble);

void Text(benchmark::State& state) {
  Decimal value = 1234.56_d;
  for (auto _ : state) benchmark::DoNotOptimize(NumberText(value));
}
BENCHMARK(Text);

void Read(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(ReadNumber<Decimal>("1234.56"));
}
BENCHMARK(Read);

}  // namespace
}  // namespace engine
