// 200 downloads of 1 MB over the loopback address, eight at a time: with our layer, and the network library alone.
#include <benchmark/benchmark.h>
#include <curl/curl.h>

#include <vector>

#include "engine/net/http.h"
#include "tests/engine/net/raw_server.h"

namespace {

constexpr int DOWNLOADS = 200, AT_ONCE = 8;
constexpr size_t SIZE = 1 << 20;

const std::string& Url() {
  // Headers and body are joined once, so the server only has to write. The statics are destroyed
  // in reverse order, so the server goes before the answer that it sends.
  static const std::string answer =
      "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(SIZE) + "\r\n\r\n" + std::string(SIZE, 'x');
  static RawServer server(
      [](int connection, const std::string&) { return RawServer::Write(connection, answer), true; });
  static const std::string url = server.Url();
  return url;
}

// libcurl takes any result other than the number of bytes handed over as an error and aborts the
// transfer.
size_t Append(char* data, size_t size, size_t count, void* body) {
  static_cast<std::string*>(body)->append(data, size * count);
  return size * count;
}

void DownloadsByTheLibraryAlone(benchmark::State& state) {
  // Kept across all iterations, so connections in its pool can be used again.
  CURLM* multi = curl_multi_init();
  std::vector<std::string> bodies(AT_ONCE);
  for (auto _ : state) {
    size_t received = 0;
    int started = 0;
    const auto start = [&](std::string& body) {
      CURL* easy = curl_easy_init();
      curl_easy_setopt(easy, CURLOPT_URL, Url().c_str());
      curl_easy_setopt(easy, CURLOPT_BUFFERSIZE, 128L * 1024);  // as our layer has it
      curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, Append);
      curl_easy_setopt(easy, CURLOPT_WRITEDATA, &body);
      // The same body is set twice: WRITEDATA is what Append receives, and PRIVATE is how the loop
      // below finds the body of a finished transfer.
      curl_easy_setopt(easy, CURLOPT_PRIVATE, &body);
      curl_multi_add_handle(multi, easy);
      ++started;
    };
    for (std::string& body : bodies) start(body);
    // Grows by whole bodies as transfers finish, up to 200 * 1,048,576 = 209,715,200 bytes.
    while (received < DOWNLOADS * SIZE) {
      int running = 0, left = 0;
      curl_multi_perform(multi, &running);
      while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
        // Taken out of the message first, because the message is no longer valid once the handle
        // is removed.
        CURL* easy = message->easy_handle;
        std::string* body = nullptr;
        curl_easy_getinfo(easy, CURLINFO_PRIVATE, &body);
        received += body->size();
        body->clear();
        // A handle must leave the multi handle before it is cleaned up.
        curl_multi_remove_handle(multi, easy);
        curl_easy_cleanup(easy);
        // The next download takes over the body just cleared, so at most eight run at once and no
        // more than 200 start.
        if (started < DOWNLOADS) start(*body);
      }
      // Waits for activity on the sockets, but no longer than a millisecond.
      curl_multi_poll(multi, nullptr, 0, 1, nullptr);
    }
  }
  curl_multi_cleanup(multi);
}

// Looks every so often, as a frame loop does, only more often: what is measured is the layer, not the frame rate.
void Downloads(benchmark::State& state, bool isStreamed) {
  const auto http = engine::MakeHttpTransport();
  for (auto _ : state) {
    size_t received = 0;
    int started = 0;
    const auto start = [&] {
      engine::HttpRequest request = {.url = Url()};
      // A streamed download counts its bytes as they arrive. Body() is added for it as well once
      // it is done, so the total is right only if that stays empty.
      if (isStreamed) request.onBlock = [&](std::string_view block) { return received += block.size(), true; };
      ++started;
      return http->Send(std::move(request));
    };
    std::vector<std::shared_ptr<engine::HttpCall>> calls;
    while (calls.size() < AT_ONCE) calls.push_back(start());
    while (received < DOWNLOADS * SIZE) {
      std::this_thread::sleep_for(std::chrono::microseconds(100));
      http->Poll();
      for (auto& call : calls) {
        if (!call || !call->IsDone()) continue;
        received += call->Body().size();
        // A finished call's slot goes to the next download. After the 200th start it becomes null,
        // which the test above skips.
        call = started < DOWNLOADS ? start() : nullptr;
      }
    }
  }
}

// CPU time covers all threads of the process, not just this one, and the wall clock decides how
// many iterations run.
BENCHMARK(DownloadsByTheLibraryAlone)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK_CAPTURE(Downloads, Collected, false)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK_CAPTURE(Downloads, Streamed, true)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace
