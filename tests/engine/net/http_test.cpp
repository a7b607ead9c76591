/*
 * Drives the HTTP transport against a raw socket server on the loopback address, and its fake
 * against handlers and folders held in memory or on disk. Send hands back a call at once; the test
 * then brings it to its end with Wait or with repeated Poll and only afterwards reads result,
 * status code, error and body. Receivers given as onBlock run inside Poll, on the test's own
 * thread. Server handlers run on other threads, so flags shared with them are atomic or are
 * written before the answer goes out.
 */
#include "engine/net/http.h"

#include <gtest/gtest.h>

#include <chrono>

#include "engine/net/fake_http.h"
#include "tests/engine/net/raw_server.h"
#include "tests/temporary_directory.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {

// The length is counted from the body, so bodies with zero bytes or none at all are framed
// exactly: Ok("good") announces 4.
std::string Ok(const std::string& body) {
  return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

bool Has(const std::string& text, const std::string& part) {
  return text.find(part) != std::string::npos;
}

// What one finds under each path of a server that does nothing right, and one thing right.
bool Misbehave(int connection, const std::string& request) {
  // This answer is complete, and returning true keeps the connection open for a further request.
  if (Has(request, "GET /good")) {
    RawServer::Write(connection, Ok("good"));
    return true;
  }
  // 1500 ms outlasts the one second that the test grants, so the client gives up before the server
  // closes. No status line was sent, hence the expected code 0.
  if (Has(request, "GET /silent")) {
    std::this_thread::sleep_for(1500ms);
  } else if (Has(request, "GET /stalls")) {
    // The status line and 4 of 100 bytes arrive before the pause, so the call fails although it
    // already knows the code 200.
    RawServer::Write(connection, "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
    std::this_thread::sleep_for(1500ms);
  } else if (Has(request, "GET /resets")) {
    RawServer::Write(connection, "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
    RawServer::Reset(connection);
  } else if (Has(request, "GET /promises-more")) {
    // Falls through to the false below, so the connection ends in the ordinary way with 96 bytes
    // still owed.
    RawServer::Write(connection, "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
  } else if (Has(request, "GET /promises-the-moon")) {
    // The length is the largest signed 64-bit number. It exceeds largestBody as well, yet the test
    // expects the broken connection to be reported and not a body that is too large.
    RawServer::Write(connection, "HTTP/1.1 200 OK\r\nContent-Length: 9223372036854775807\r\n\r\nhalf");
  } else if (Has(request, "GET /bad-chunks")) {
    // "zz" is no hexadecimal chunk size, so the body cannot be decoded after headers that were in
    // order.
    RawServer::Write(connection, "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\nzz\r\nhalf\r\n");
  } else if (Has(request, "GET /no-http")) {
    RawServer::Write(connection, "SSH-2.0-hello\r\n");
  } else if (Has(request, "GET /to-file")) {
    // A redirect must not lead from the network to a local file. The call ends with the 302 itself
    // as its code.
    RawServer::Write(connection, "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n");
  } else if (Has(request, "GET /too-large")) {
    // Twice the 50000 bytes that the test allows as largestBody, and otherwise a correct answer.
    RawServer::Write(connection, Ok(std::string(100000, 'x')));
  } else if (Has(request, "GET /error")) {
    RawServer::Write(connection, "HTTP/1.1 503 Busy\r\nContent-Length: 5\r\n\r\nsorry");
    // An error status with its whole body leaves the connection in a usable state, so it stays
    // open.
    return true;
  }
  return false;
}

}  // namespace

// Each case sends a request that must fail and then a good one through the same transport. That
// shows that a broken connection or leftover bytes do not spoil what follows. Code 0 stands for an
// answer without a status line; the other codes survive the failure of the body.
TEST(Http, EveryMisbehaviourOfAServerIsAFailureAndTheNextRequestWorks) {
  RawServer server(Misbehave);
  const auto http = MakeHttpTransport({.connectSeconds = 1, .stallSeconds = 1, .largestBody = 50000});
  const struct {
    const char* path;
    HttpResult result;
    int code;
  } cases[] = {
      {"/silent", HttpResult::ConnectionError, 0},
      {"/stalls", HttpResult::ConnectionError, 200},
      {"/resets", HttpResult::ConnectionError, 200},
      {"/promises-more", HttpResult::ConnectionError, 200},
      {"/promises-the-moon", HttpResult::ConnectionError, 200},
      {"/bad-chunks", HttpResult::ConnectionError, 200},
      {"/no-http", HttpResult::ConnectionError, 0},
      {"/to-file", HttpResult::ConnectionError, 302},
      {"/too-large", HttpResult::DataProcessingError, 200},
      {"/error", HttpResult::ProtocolError, 503},
  };
  for (const auto& [path, result, code] : cases) {
    const auto call = http->Send({.url = server.Url(path)});
    call->Wait();
    EXPECT_EQ(call->Result(), result) << path << ": " << call->Error();
    EXPECT_EQ(call->ResponseCode(), code) << path;
    EXPECT_FALSE(call->Error().empty()) << path;

    const auto next = http->Send({.url = server.Url("/good")});
    next->Wait();
    EXPECT_EQ(next->Body(), "good") << "after " << path << ": " << next->Error();
  }
  // No server of this test listens on port 1, so here even the connection fails.
  const auto refused = http->Send({.url = "http://127.0.0.1:1/"});
  refused->Wait();
  EXPECT_EQ(refused->Result(), HttpResult::ConnectionError);
}

TEST(Http, PostsTheBodyAsItStands) {
  std::string request;
  RawServer server([&](int connection, const std::string& text) {
    // Stored before the answer is written, so the test finds the whole request once Wait has
    // returned.
    request = text;
    RawServer::Write(connection, Ok("{}"));
    return true;
  });
  const auto http = MakeHttpTransport();
  // The explicit length 3 keeps the zero byte, at which a plain C string would end. The body has 5
  // + 100000 + 3 = 100008 bytes and must not be cut, escaped or encoded on its way.
  const std::string body = "data=" + std::string(100000, 'f') + std::string("\0&%", 3);
  const auto call = http->Send({.method = "POST",
                                .url = server.Url("/api/auth/session"),
                                .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                                .body = body});
  EXPECT_FALSE(call->IsDone());
  call->Wait();
  EXPECT_EQ(call->Body(), "{}");
  EXPECT_TRUE(request.starts_with("POST /api/auth/session HTTP/1.1\r\n"));
  EXPECT_TRUE(Has(request, "Content-Type: application/x-www-form-urlencoded\r\n"));
  // RawServer calls its handler only when the body is in and sends no 100 Continue, so a client
  // that asked for one would hold its body back for nothing.
  EXPECT_FALSE(Has(request, "Expect"));
  EXPECT_TRUE(request.ends_with("\r\n\r\n" + body));
}

// The server has 20 MiB to send while nobody polls. The transport has to stop reading instead of
// storing it all, and must not take its own pause for a stalled server.
TEST(Http, StreamsOnThePollingThreadAndHoldsTheServerBackMeanwhile) {
  std::string content(20 << 20, ' ');
  // i * 7 alone repeats every 256 bytes; i / 1000 shifts the pattern, so that blocks lost or
  // swapped show up in the comparison.
  for (size_t i = 0; i < content.size(); ++i) content[i] = static_cast<char>(i * 7 + i / 1000);
  const std::string answer = Ok(content);  // a server that makes it first may look stalled itself
  std::atomic<bool> isAllSent = false;
  RawServer server([&](int connection, const std::string&) {
    RawServer::Write(connection, answer);
    // Reached only when the system has accepted the last byte from Write, which blocks while the
    // buffers on the way are full.
    isAllSent = true;
    return true;
  });
  const auto http = MakeHttpTransport({.stallSeconds = 2});
  std::string received;
  size_t largest = 0;
  const auto call = http->Send({.url = server.Url(), .onBlock = [&](std::string_view block) {
                                  largest = std::max(largest, block.size());
                                  received += block;
                                  return true;
                                }});
  std::this_thread::sleep_for(3500ms);  // longer than a stalled server may take
  EXPECT_FALSE(isAllSent);
  while (!call->IsDone()) {
    http->Poll();
    if (!call->IsDone() && !received.empty()) {
      // Progress is a fraction of the announced length: 5 of 20 MiB should read about 0.25.
      EXPECT_NEAR(call->Progress(), static_cast<float>(received.size()) / content.size(), 0.1f);
    }
  }
  EXPECT_EQ(call->Result(), HttpResult::Success) << call->Error();
  EXPECT_TRUE(received == content);
  EXPECT_LE(largest, 512u * 1024);
  EXPECT_EQ(call->ReceivedBytes(), content.size());
  // Bytes given to onBlock are not collected in the body a second time.
  EXPECT_EQ(call->Body(), "");
}

TEST(Http, AReceiverCanStopRaiseOrAbort) {
  RawServer server([&](int connection, const std::string& request) {
    RawServer::Write(connection, Has(request, "/error") ? "HTTP/1.1 404 No\r\nContent-Length: 4\r\n\r\nnone"
                                                        : Ok(std::string(5 << 20, 'x')));
    return true;
  });
  const auto http = MakeHttpTransport();
  // Declared before the cases because two receivers reach through it to the call that is just
  // delivering to them: one aborts it, the other drops the test's handle to it.
  std::shared_ptr<HttpCall> call;
  const struct {
    const char* path;
    std::function<bool(std::string_view)> receiver;
    HttpResult result;
    std::string error;
  } cases[] = {
      {"/", [](auto) { return false; }, HttpResult::DataProcessingError, "The receiver stopped the transfer."},
      {"/", [](auto) -> bool { throw std::runtime_error("disk full"); }, HttpResult::DataProcessingError, "disk full"},
      {"/", [&](auto) { return call->Abort(), true; }, HttpResult::ConnectionError, "The request was aborted."},
      {"/", [&](auto) { return call.reset(), true; }, HttpResult::ConnectionError, "The request was aborted."},
      {"/error", [](auto) { return ADD_FAILURE(), true; }, HttpResult::ProtocolError, "HTTP status 404"},
  };
  for (const auto& [path, receiver, result, error] : cases) {
    int blocks = 0;
    call = http->Send({.url = server.Url(path), .onBlock = [&, receiver = receiver](std::string_view block) {
                         ++blocks;
                         return receiver(block);
                       }});
    std::this_thread::sleep_for(20ms);  // several blocks lie ready
    while (call && !call->IsDone()) http->Poll();
    // More blocks may still be waiting after the end. Further polls must not hand them to a
    // receiver that has stopped, thrown or aborted.
    for (int i = 0; i < 3; ++i) http->Poll();
    // The body of an error status never reaches the receiver, so the 404 case counts no block and
    // the others exactly one.
    EXPECT_EQ(blocks, result == HttpResult::ProtocolError ? 0 : 1);
    // The case that resets the call leaves nothing to ask for a result, so only its block count is
    // checked.
    if (!call) continue;
    EXPECT_EQ(call->Result(), result);
    EXPECT_EQ(call->Error(), error);
  }
}

// The server holds every answer back until isOver is set, so the first call can end only by its
// own timeout and the second only because its transport goes.
TEST(Http, EndsInTimeAndWithItsTransport) {
  std::atomic<bool> isOver = false;
  RawServer server([&](int, const std::string&) {
    while (!isOver) std::this_thread::sleep_for(1ms);
    return false;
  });
  auto http = MakeHttpTransport();
  const auto late = http->Send({.url = server.Url(), .timeoutSeconds = 0.1});
  late->Wait();
  EXPECT_EQ(late->Result(), HttpResult::ConnectionError);
  const auto orphan = http->Send({.url = server.Url()});
  http.reset();
  // The call outlives the transport and can still be asked how it ended, without Wait or Poll.
  EXPECT_EQ(orphan->Result(), HttpResult::ConnectionError);
  // Releases the handlers. The server's destructor joins their threads and would wait forever
  // without this.
  isOver = true;
}

TEST(Http, ReadsFilesOnlyWhereAllowed) {
  const TemporaryDirectory folder;
  // The path goes into the URL unescaped, so "%" must not start an escape, "#" must not start a
  // fragment, and the space and the Japanese letters must pass as they are.
  const std::string path = folder / "カード 100%#1.dat";
  WriteFile(path, "local");
  FakeHttpTransport fake;
  const auto real = MakeHttpTransport();
  // The fake and the real transport go through the same checks, so that tests built on the fake
  // meet the same rules for files.
  for (HttpTransport* http : {static_cast<HttpTransport*>(&fake), real.get()}) {
    const auto allowed = http->Send({.url = "file://" + path, .allowFile = true});
    allowed->Wait();
    EXPECT_EQ(allowed->Body(), "local") << allowed->Error();
    const auto missing = http->Send({.url = "file://" + path + "x", .allowFile = true});
    missing->Wait();
    EXPECT_EQ(missing->Result(), HttpResult::ConnectionError);
    const auto forbidden = http->Send({.url = "file://" + path});
    forbidden->Wait();
    EXPECT_TRUE(forbidden->HasError());
  }
}

// Shows how the fake picks its answers: a hosted folder answers below its URL prefix, and handlers
// answer by path on whatever host is named. "/api/echo" matches "/api/" too but gets its own
// handler, while "/api/other" falls to the general one.
TEST(FakeHttp, AnswersFromHandlersAndFolders) {
  const TemporaryDirectory folder;
  WriteFile(folder / "Android/manifesthash", "0123");
  WriteFile(folder / "Android/empty", "");
  WriteFile(folder / "secret", "");
  FakeHttpTransport http;
  http.HostDirectory("https://content.example/", folder / "Android");
  http.Handle("/api/", [](const HttpRequest&) { return FakeHttpAnswer{.status = 500}; });
  // With polls = 3 the answer is there after the third Poll and not before; -1 below means that it
  // never comes.
  http.Handle("/api/echo", [](const HttpRequest& r) { return FakeHttpAnswer{.body = r.body, .polls = 3}; });
  http.Handle("/dead", [](const HttpRequest&) { return FakeHttpAnswer{.connectionError = "no route"}; });
  http.Handle("/never", [](const HttpRequest&) { return FakeHttpAnswer{.polls = -1}; });

  const auto get = [&](const std::string& url) {
    auto call = http.Send({.url = url});
    call->Wait();
    return call;
  };
  EXPECT_EQ(get("https://content.example/manifesthash?v=1")->Body(), "0123");
  EXPECT_EQ(get("https://content.example/empty")->Result(), HttpResult::Success);
  // The file exists one level above the hosted folder, so the 404 shows that ".." is refused and
  // not merely that nothing was found.
  EXPECT_EQ(get("https://content.example/../secret")->ResponseCode(), 404);
  EXPECT_EQ(get("https://content.example/")->ResponseCode(), 404);
  EXPECT_EQ(get("https://any.example/api/other")->ResponseCode(), 500);
  EXPECT_EQ(get("https://any.example/dead")->Error(), "no route");

  const auto echo = http.Send({.method = "POST", .url = "https://any.example/api/echo", .body = "hello"});
  const auto never = http.Send({.url = "https://any.example/never"});
  http.Poll();
  http.Poll();
  EXPECT_FALSE(echo->IsDone());
  http.Poll();
  EXPECT_EQ(echo->Body(), "hello");
  EXPECT_FALSE(never->IsDone());
  // Six requests through get, then echo and never: requests count even when they failed or are
  // still open.
  EXPECT_EQ(http.Requests().size(), 8u);
}
