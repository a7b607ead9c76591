/*
 * Tests the WebSocket client against the engine's own server and against raw servers that never
 * complete the handshake. Events arrive on other threads and become lines in a Diary, on which the
 * test waits before it compares. Two functions of libwebsockets are also replaced by wrappers that
 * can slow down a wake-up and notice one that comes after its context was ended.
 */
#include "engine/net/websocket.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <libwebsockets.h>

#include <atomic>
#include <condition_variable>
#include <mutex>

#include "engine/net/websocket_server.h"
#include "tests/engine/net/raw_server.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {

// Lines that threads leave and the test waits for.
class Diary {
 public:
  void Write(const std::string& line) {
    std::lock_guard guard(lock_);
    lines_.push_back(line);
    changed_.notify_all();
  }
  // Waits up to five seconds for count lines, then returns all there are, which may be more or
  // fewer. A missing event thus fails a comparison instead of hanging the test, and Read(0)
  // returns at once.
  std::vector<std::string> Read(size_t count) {
    std::unique_lock guard(lock_);
    changed_.wait_for(guard, 5s, [&] { return lines_.size() >= count; });
    return lines_;
  }

 private:
  std::mutex lock_;
  std::condition_variable changed_;
  std::vector<std::string> lines_;
};

// The callbacks hold a reference, so the diary has to live as long as events can come. The text of
// an error is left out, and the reason follows the code without a space: 4001 with " maintenance"
// gives "closed 4001 maintenance clean".
WebSocketEvents EventsFor(Diary& diary) {
  return {.opened = [&] { diary.Write("opened"); },
          .message = [&](const std::string& text) { diary.Write("message " + text); },
          .error = [&](const std::string&) { diary.Write("error"); },
          .closed =
              [&](int code, const std::string& reason, bool wasClean) {
                diary.Write("closed " + std::to_string(code) + reason + (wasClean ? " clean" : ""));
              }};
}

using Lines = std::vector<std::string>;

// While this is on, the library is slow to wake its thread, and remembers whom it has ended.
std::atomic<bool> isSlow = false, isWokenAfterItsEnd = false;
// Kept only to be compared; the context behind it may be gone.
std::atomic<lws_context*> lastEnded = nullptr;

using OfContext = void (*)(lws_context*);

}  // namespace

// A definition in the test program takes precedence over the one in the shared library, and
// RTLD_NEXT finds the library's own. The sleep widens the gap between the decision to wake a
// thread and the wake-up itself. A context that has ended is noted and not passed on.
extern "C" void lws_cancel_service(lws_context* context) {
  static const auto wake = reinterpret_cast<OfContext>(dlsym(RTLD_NEXT, "lws_cancel_service"));
  if (isSlow) std::this_thread::sleep_for(100ms);
  if (isSlow && context == lastEnded)
    isWokenAfterItsEnd = true;
  else
    wake(context);
}

// The context is noted before it is destroyed, so a wake-up during its destruction counts as too
// late as well.
extern "C" void lws_context_destroy(lws_context* context) {
  static const auto end = reinterpret_cast<OfContext>(dlsym(RTLD_NEXT, "lws_context_destroy"));
  if (isSlow) lastEnded = context;
  end(context);
}

TEST(WebSocket, TalksBothWays) {
  // The handlers need the server that is only being built from them, so they go through this
  // pointer, which is set before a client connects.
  WebSocketServer* self = nullptr;
  Diary serverDiary, diary;
  WebSocketServer server(
      {.opened = [&](int client, const std::string& path) { serverDiary.Write(std::to_string(client) + path); },
       .message = [&](int client, const std::string& text) { self->Send(client, text); },
       .closed = [&](int client) { serverDiary.Write("closed " + std::to_string(client)); }});
  self = &server;
  // The digits 80 may not appear anywhere in the port: 48031 would fail.
  EXPECT_EQ(std::to_string(server.Port()).find("80"), std::string::npos);

  WebSocketClient client;
  const auto socket = client.ConnectAsync(server.Url("/play?x=1"), EventsFor(diary));
  EXPECT_EQ(diary.Read(1), Lines{"opened"});
  EXPECT_TRUE(socket->IsAlive());
  const std::string large(300000, 'x');  // arrives in parts
  for (const std::string& text : {std::string("カード"), large, std::string("last")}) {
    socket->SendAsync(text, [&](bool sent) { serverDiary.Write(sent ? "sent" : "not sent"); });
  }
  EXPECT_EQ(diary.Read(4), (Lines{"opened", "message カード", "message " + large, "message last"}));
  socket->Close();
  EXPECT_FALSE(socket->IsAlive());
  EXPECT_EQ(diary.Read(5).back(), "closed 1000 clean");
  socket->SendAsync("late", [&](bool sent) { serverDiary.Write(sent ? "sent" : "not sent"); });
  // Six lines: the opening with its path, three "sent", one "not sent" and "closed 1". They come
  // from different threads, so they are counted and not compared in order.
  const Lines told = serverDiary.Read(6);
  EXPECT_EQ(std::count(told.begin(), told.end(), "sent"), 3);
  EXPECT_EQ(std::count(told.begin(), told.end(), "not sent"), 1);
  EXPECT_EQ(std::count(told.begin(), told.end(), "closed 1"), 1);
}

// Every connection must report its end exactly once: as an error if it never opened, otherwise as
// closed. 1006 is the protocol's code for a connection lost without a closing message.
TEST(WebSocket, TellsHowItEndedOnce) {
  WebSocketServer* self = nullptr;
  WebSocketServer server({.opened = [&](int client, const std::string& path) {
    if (path == "/close") self->Close(client, 4001, " maintenance");
    if (path == "/cut") self->Cut(client);
  }});
  self = &server;
  // Drops the connection after the request, so the handshake gets no answer. Its URL starts with
  // "http", and the cases put "ws" in place of those 4 letters.
  RawServer deaf([](int, const std::string&) { return false; });
  RawServer slow([](int, const std::string&) {
    std::this_thread::sleep_for(300ms);
    return false;
  });
  const struct {
    std::string url;
    Lines expected;
  } cases[] = {
      {server.Url("/close"), {"opened", "closed 4001 maintenance clean"}},
      {server.Url("/cut"), {"opened", "closed 1006"}},
      {"ws" + deaf.Url().substr(4), {"error"}},
      {"ws://127.0.0.1:1/", {"error"}},
      {"http://127.0.0.1/", {"error"}},
      {"", {"error"}},
  };
  WebSocketClient client;
  for (const auto& [url, expected] : cases) {
    Diary diary;
    const auto socket = client.ConnectAsync(url, EventsFor(diary));
    EXPECT_EQ(diary.Read(expected.size()), expected) << url;
    // Leaves time for a second report of the end, which the comparison of the whole diary would
    // then show.
    std::this_thread::sleep_for(50ms);
    EXPECT_EQ(diary.Read(0), expected) << url;
  }
  Diary diary;
  client.ConnectAsync("ws" + slow.Url().substr(4), EventsFor(diary));  // dropped while it connects
  EXPECT_EQ(diary.Read(1), Lines{"error"});
}

TEST(WebSocket, EndingTheClientCutsItsSockets) {
  WebSocketServer server({});
  Diary diary;
  auto client = std::make_unique<WebSocketClient>();
  const auto socket = client->ConnectAsync(server.Url(), EventsFor(diary));
  diary.Read(1);
  client.reset();
  EXPECT_EQ(diary.Read(2).size(), 2u);
  EXPECT_FALSE(socket->IsAlive());
  // Starts as true, so the check fails if the callback does not run. It has to run before
  // SendAsync returns, for nothing waits for it here.
  bool wasSent = true;
  socket->SendAsync("late", [&](bool sent) { wasSent = sent; });
  EXPECT_FALSE(wasSent);
}

// The first error handler keeps the client's thread busy for 20 ms while the client is ended. The
// wake-up then takes 100 ms, long enough for the thread to finish, see that it should end and
// destroy its context. Ending the client must not let the wake-up reach that context.
TEST(WebSocket, AThreadThatIsAwakeWhenTheClientEndsIsNotWokenTooLate) {
  Diary diary;
  auto client = std::make_unique<WebSocketClient>();
  client->ConnectAsync("", {.error = [&](const std::string&) {
                         diary.Write("busy");
                         std::this_thread::sleep_for(20ms);
                       }});
  EXPECT_EQ(diary.Read(1), Lines{"busy"});
  client->ConnectAsync("", {});  // it will not sleep before it looks whether it is to end
  isSlow = true;
  client.reset();
  isSlow = false;
  EXPECT_FALSE(isWokenAfterItsEnd);
}

TEST(WebSocket, ServersOnThisMachineAreForItAlone) {
  // The proxy is named while the server and the client are built, and removed again before the
  // connection. The client must still reach this machine directly.
  setenv("http_proxy", "http://127.0.0.1:1", 1);
  WebSocketServer server({});
  Diary diary;
  WebSocketClient client;
  unsetenv("http_proxy");
  const auto socket = client.ConnectAsync(server.Url(), EventsFor(diary));
  EXPECT_EQ(diary.Read(1), Lines{"opened"});

  // Every address of 127.0.0.0/8 is ours, but it listens on one: so it does on no other interface.
  sockaddr_in other = {};
  other.sin_family = AF_INET;
  other.sin_addr.s_addr = htonl(INADDR_LOOPBACK + 1);
  other.sin_port = htons(static_cast<uint16_t>(server.Port()));
  const int stranger = ::socket(AF_INET, SOCK_STREAM, 0);
  EXPECT_NE(connect(stranger, reinterpret_cast<const sockaddr*>(&other), sizeof other), 0);
  close(stranger);
}
