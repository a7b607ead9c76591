// Whoever else uses this computer can speak to it.
#include "standin/web_server.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>

#include "engine/base/compress.h"
#include "engine/base/number_text.h"
#include "engine/net/http.h"

namespace standin {
namespace {

using namespace engine;

// Each at once.
std::vector<int> Connect(const WebServer& server, int count) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<std::uint16_t>(server.Port()));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  // On Linux the send timeout limits connect() too, so a full queue shows as a failure after half
  // a second and not as a long wait.
  constexpr timeval PATIENCE{.tv_sec = 0, .tv_usec = 500'000};
  std::vector<int> connections;
  for (int i = 0; i < count; ++i) {
    const int connection = connections.emplace_back(socket(AF_INET, SOCK_STREAM, 0));
    setsockopt(connection, SOL_SOCKET, SO_SNDTIMEO, &PATIENCE, sizeof PATIENCE);
    EXPECT_EQ(connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0) << i;
  }
  // The sockets are still open; whoever calls must close them.
  return connections;
}

struct WebServerTest : testing::Test {
  // The answer is the length of the body as the handler receives it, so a test can tell that it
  // arrived whole and unpacked.
  WebServerTest() {
    server.Serve(
        [](const std::string&, const std::string& body) { return WebAnswer{.body = NumberText(body.size())}; });
  }
  std::string Send(std::string body, const char* encoding) {
    const auto call = http->Send({.method = "POST",
                                  .url = "http://127.0.0.1:" + NumberText(server.Port()) + "/",
                                  .headers = {{"Content-Encoding", encoding}},
                                  .body = std::move(body)});
    call->Wait();
    return call->HasError() ? "refused" : call->Body();
  }

  // Port 0 lets the system choose a free one, which Port() then tells.
  WebServer server{0};
  std::unique_ptr<HttpTransport> http = MakeHttpTransport();
};

TEST_F(WebServerTest, RefusesWhatIsTooLongHoweverItComes) {
  // 16 << 20 is 16,777,216 bytes. A run of one letter packs into very little, so the refusal of
  // one byte more must come from the unpacked size.
  const std::string most(16 << 20, 'x');
  EXPECT_EQ(Send(Gzip(most), "gzip"), NumberText(most.size()));
  EXPECT_EQ(Send(Gzip(most + 'x'), "gzip"), "refused");
}

TEST_F(WebServerTest, IsNotHeldUpByThoseWhoSayNothingOrBreakOff) {
  constexpr std::string_view BEGINNING = "POST / HTTP/1.1\r\n";
  const std::vector<int> silent = Connect(server, 100);
  // Those with an even descriptor send a request line without the rest, the others nothing at all.
  for (const int connection : silent)
    if (connection % 2 == 0) send(connection, BEGINNING.data(), BEGINNING.size(), 0);
  const auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(Send("hello", "identity"), "5");
  // A server that served one caller after another, waiting for each, would answer this one late or
  // not at all.
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
  for (const int connection : silent) close(connection);
}

TEST(WebServerAtItsDoor, LetsManyWaitWhoComeAtTheSameMoment) {
  // Serve is not called, so the hundred connections must all fit into the queue of the listening
  // socket.
  const WebServer busy(0);  // it lets nobody in yet
  for (const int connection : Connect(busy, 100)) close(connection);
}

}  // namespace
}  // namespace standin
