// What a request costs the client itself: envelope, cipher and parsing, with the network taken away.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "engine/base/crypt.h"
#include "engine/device/platform.h"
#include "engine/net/fake_http.h"
#include "engine/run/frame_loop.h"
#include "game/services/server/ciphers.h"
#include "game/services/server/endpoints.h"
#include "game/services/server/server_client.h"

namespace game {
namespace {

// Every request is answered with a card box of that many bytes.
struct Client {
  Client(size_t answerBytes, int workers) : loop(workers) {
    ServerSettings settings;
    settings.PayloadKey = ToHex("0123456789abcdef");
    ServerClient::Configure(settings);
    ServerClient::GetHooks().Session = [] { return ImmutableSessionModel(); };

    JsonNode cards = JsonNode::Array();
    // Only the written cards count towards answerBytes. The envelope and the cipher come on top,
    // so the body is somewhat larger than asked for.
    for (size_t bytes = 0, i = 0; bytes < answerBytes; ++i) {
      const JsonNode card = JsonNode::Object({{"card_uqid", i * 7919},
                                              {"card_id", i % 300},
                                              {"level", i % 99},
                                              {"hash", ToHex(RandomBytes(8))},
                                              {"get_time", 1750000000000 + i}});
      bytes += card.Write().size();
      cards.Add(card);
    }
    const FakeHttpAnswer answer{
        .body = PayloadCipher::OfRequests().Encipher(JsonNode::Object({{"status", "0"}, {"data", cards}}).Write())};
    // The answer is enciphered once, above, and the handler holds its own copy, so the time of a
    // request does not include preparing it.
    StandIn<FakeHttpTransport>(platform.http).Handle("/", [answer](const HttpRequest&) { return answer; });
  }

  // Gives the longest frame in milliseconds.
  double Ask() {
    std::chrono::duration<double, std::milli> longest{};
    // The request is sent within the first timed frame, so the cost of sending counts as well. The
    // loop ends only when the callback has run, which is why the callback may hold isAnswered by
    // reference.
    for (bool isAnswered = false, isSent = false; !isAnswered; isSent = true) {
      const auto start = std::chrono::steady_clock::now();
      if (!isSent) Endpoints::DeckListAPI(true).Send([&](const JsonNode&) { isAnswered = true; });
      loop.Frame();
      // The template argument is needed because the clock's difference has another duration type
      // than longest, and std::max would not find one type for both.
      longest = std::max<decltype(longest)>(longest, std::chrono::steady_clock::now() - start);
    }
    return longest.count();
  }

  FrameLoop loop;
  Platform platform;
};

// To stay under 1 ms.
void RequestWithAnswerOf10KB(benchmark::State& state) {
  Client client(10'000, 0);
  for (auto _ : state) client.Ask();
}
BENCHMARK(RequestWithAnswerOf10KB)->Unit(benchmark::kMillisecond);

// No frame may take more than 33 ms.
void RequestWithAnswerOf1MB(benchmark::State& state) {
  Client client(1'000'000, 2);
  double longest = 0;
  // Kept as a maximum over all requests, since a single slow frame would vanish in a mean.
  for (auto _ : state) longest = std::max(longest, client.Ask());
  state.counters["longest_frame_ms"] = longest;
}
// With two workers, part of the work may run outside the main thread, whose CPU time alone would
// count without UseRealTime.
BENCHMARK(RequestWithAnswerOf1MB)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace game
