/*
 * Runs WebSocket connections on a single service thread. A handle posts orders to that thread,
 * where Loop changes the Line and asks the library for a chance to write; the library reports back
 * through OnEvent. The loop's list holds a Line until End takes it out and tells its last event.
 * Of a Line, other threads read only phase and the end flag with its lock; the rest belongs to the
 * service thread once the connect order is posted.
 */
#include "engine/net/websocket.h"

#include <libwebsockets.h>

#include <atomic>
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>

#include "engine/net/loopback.h"
#include "engine/net/websocket_thread.h"

namespace engine {
namespace {

constexpr int NO_STATUS = 1005, CUT_OFF = 1006;  // close codes that are never sent
constexpr std::chrono::seconds PATIENCE{1};      // with the other side's goodbye, when somebody waits for it

// A connection. It lives until it has ended, whoever still holds a handle.
struct Line {
  enum Phase { CONNECTING, OPEN, OVER };

  // The service thread's own.
  WebSocketEvents events;
  lws* wsi = nullptr;
  std::string incoming;
  std::deque<std::pair<std::string, std::function<void(bool)>>> outgoing;
  std::shared_ptr<std::promise<void>> waiter;  // for the answer to a ping; woken when the last line lets go of it
  bool wantsPing = false, wantsClose = false, isClean = false;
  int closeCode = CUT_OFF;
  std::string closeReason;

  std::atomic<Phase> phase = CONNECTING;
  std::mutex lock;
  std::condition_variable ended;
  bool hasEnded = false;
};

}  // namespace

class WebSocketClient::Loop {
 public:
  Loop()
      : thread_([this](lws_context_creation_info& info) {
          info.options = LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT | LWS_SERVER_OPTION_EXPLICIT_VHOSTS;
          info.user = this;
          outside_ = info.retry_and_idle_policy;
        }) {
    thread_.Start();
  }

  class Handle;

  void Connect(std::shared_ptr<Line> line, std::string url) {
    const char *scheme = "", *host = "", *path = "";
    int port = 0;
    const bool isHere = IsLoopback(url);  // before the address is taken to pieces
    // The parser writes zeros into url and returns pointers into it, so url must live until the
    // connect call has returned. It drops the slash before the path, which is put back below.
    const bool isAddress = !lws_parse_uri(url.data(), &scheme, &host, &port, &path) && *host && *host != '+';
    const bool isSecure = !strcmp(scheme, "wss");
    // Listed before the checks, because End reports only lines that it finds in the list.
    lines_.push_back(line);
    if (!isOnline_) return End(*line, "There is no network.");
    if (!isAddress || (!isSecure && strcmp(scheme, "ws"))) return End(*line, "This is no WebSocket address.");

    const std::string fullPath = std::string("/") + path;
    lws_client_connect_info info = {};
    info.context = thread_.Context();
    info.address = info.host = info.origin = host;
    info.port = port;
    info.path = fullPath.c_str();
    info.ssl_connection = isSecure ? LCCSCF_USE_SSL : 0;
    info.local_protocol_name = "client";
    info.userdata = line.get();
    info.pwsi = &line->wsi;
    info.vhost = Surroundings(isHere, isSecure || !isHere);
    // The library may have reported the failure to OnEvent already; then this End finds nothing
    // and the first text stands.
    if (!info.vhost || !lws_client_connect_via_info(&info)) End(*line, "The connection could not be started.");
  }

  // Takes a message only while the line is open and no close was asked for. One sent while it
  // still connects is not kept for later: completed hears false.
  static void Send(Line& line, std::string text, std::function<void(bool)> completed) {
    if (line.phase == Line::OPEN && !line.wantsClose) {
      line.outgoing.emplace_back(std::move(text), std::move(completed));
      lws_callback_on_writable(line.wsi);
    } else if (completed) {
      completed(false);
    }
  }

  // Gives every line a share of the waiter. A pong or the end of a line drops its share, and with
  // the last one the promise is destroyed, which wakes the future; without lines that happens at
  // once. A line that still connects sends its ping once open.
  void Ping(const std::shared_ptr<std::promise<void>>& waiter) {
    for (const auto& line : lines_) {
      line->waiter = waiter;
      line->wantsPing = true;
      if (line->phase == Line::OPEN) lws_callback_on_writable(line->wsi);
    }
  }

  // An open line says goodbye in Write, after its waiting messages and ping; one that still
  // connects has nobody to say it to and is cut.
  static void Close(Line& line) {
    line.wantsClose = true;
    if (line.phase == Line::OPEN) lws_callback_on_writable(line.wsi);
    if (line.phase == Line::CONNECTING) Cut(line);
  }

  static void Cut(Line& line) {
    // The asynchronous kill ends the line later, from the service loop. Were End to run inside
    // this call, it would erase from lines_ while SetOnline walks through it.
    if (line.phase != Line::OVER) lws_set_timeout(line.wsi, PENDING_TIMEOUT_USER_OK, LWS_TO_KILL_ASYNC);
  }

  void SetOnline(bool isOnline) {
    isOnline_ = isOnline;
    if (isOnline) return;
    for (const auto& line : lines_) Cut(*line);
  }

  static int OnEvent(lws* wsi, lws_callback_reasons reason, void* user, void* in, size_t size) {
    if (!user) return 0;
    Line& line = *static_cast<Line*>(user);
    Loop& loop = *static_cast<Loop*>(lws_context_user(lws_get_context(wsi)));
    switch (reason) {
      case LWS_CALLBACK_CLIENT_ESTABLISHED:
        line.phase = Line::OPEN;
        if (line.events.opened) line.events.opened();
        if (line.wantsPing) lws_callback_on_writable(wsi);
        return 0;
      case LWS_CALLBACK_CLIENT_RECEIVE_PONG:
        line.waiter = nullptr;
        return 0;
      case LWS_CALLBACK_CLIENT_RECEIVE:
        return Receive(wsi, line, in, size);
      case LWS_CALLBACK_CLIENT_WRITEABLE:
        return Write(wsi, line);
      case LWS_CALLBACK_WS_PEER_INITIATED_CLOSE: {
        const auto* bytes = static_cast<const unsigned char*>(in);
        line.isClean = true;
        // The code arrives high byte first: 3 and 232 give 3 * 256 + 232 = 1000.
        line.closeCode = size >= 2 ? bytes[0] << 8 | bytes[1] : NO_STATUS;
        if (size > 2) line.closeReason.assign(reinterpret_cast<const char*>(bytes) + 2, size - 2);
        return 0;
      }
      case LWS_CALLBACK_CLIENT_CONNECTION_ERROR:
        loop.End(line, in ? std::string(static_cast<const char*>(in), size) : "The connection failed.");
        return 0;
      case LWS_CALLBACK_CLIENT_CLOSED:
      case LWS_CALLBACK_WSI_DESTROY:  // all that is told of one that is cut before it has connected
        loop.End(line, "The connection was given up.");
        return 0;
      default:
        return 0;
    }
  }

  static int Receive(lws* wsi, Line& line, const void* part, size_t size) {
    try {
      if (!GatherMessage(wsi, line.incoming, part, size)) return 0;
    } catch (const std::length_error&) {
      // An exception must not pass through the library's C code, so it becomes a goodbye here.
      // closeCode is left at CUT_OFF.
      SetGoodbye(wsi, LWS_CLOSE_STATUS_MESSAGE_TOO_LARGE, "");
      return -1;
    }
    const std::string message = std::exchange(line.incoming, {});
    if (line.events.message) line.events.message(message);
    return 0;
  }

  // Writes at most one frame for each writable event and asks for another while more waits.
  // Messages go first, then a ping, then the goodbye. Returning -1 makes the library close the
  // connection.
  static int Write(lws* wsi, Line& line) {
    if (!line.outgoing.empty()) {
      const auto [text, completed] = std::move(line.outgoing.front());
      line.outgoing.pop_front();
      const bool isSent = WriteMessage(wsi, text);
      if (completed) completed(isSent);
      if (!isSent) return -1;
    } else if (std::exchange(line.wantsPing, false)) {
      unsigned char empty[LWS_PRE + 1];
      if (lws_write(wsi, empty + LWS_PRE, 0, LWS_WRITE_PING) < 0) return -1;
    }
    if (!line.outgoing.empty() || line.wantsPing) {
      lws_callback_on_writable(wsi);
    } else if (line.wantsClose) {
      line.isClean = true;
      line.closeCode = LWS_CLOSE_STATUS_NORMAL;
      SetGoodbye(wsi, LWS_CLOSE_STATUS_NORMAL, "");
      return -1;
    }
    return 0;
  }

  // Tells the end of a line once. The library can report the same ending twice, as closed and then
  // destroyed, so the line is looked up by its address before anything in it is read: by the
  // second time it may be gone.
  void End(Line& line, const std::string& error) {
    const auto found = std::find_if(lines_.begin(), lines_.end(), [&](const auto& l) { return l.get() == &line; });
    if (found == lines_.end()) return;  // told already
    // Keeps the line alive through the handlers and until the guard below has let go of its lock.
    const std::shared_ptr<Line> keep = std::move(*found);
    lines_.erase(found);

    const bool wasOpen = line.phase.exchange(Line::OVER) == Line::OPEN;
    for (const auto& [text, completed] : line.outgoing) {
      if (completed) completed(false);
    }
    if (wasOpen && line.events.closed) line.events.closed(line.closeCode, line.closeReason, line.isClean);
    if (!wasOpen && line.events.error) line.events.error(error);
    line.events = {};
    line.waiter = nullptr;
    // Last, so that a Close that waits returns only after the closing event was told.
    std::lock_guard guard(line.lock);
    line.hasEnded = true;
    line.ended.notify_all();
  }

  // What connections have in common. Reading whom to trust takes longer than a frame, so it waits until somebody needs
  // it. Null when the library refuses.
  lws_vhost* Surroundings(bool isHere, bool isSecure) {
    static const lws_protocols protocols[] = {{"client", OnEvent, 0, 65536, 0, nullptr, 0}, {}};
    lws_vhost*& known = surroundings_[isHere][isSecure];
    if (known) return known;
    lws_context_creation_info info = {};
    info.vhost_name = isHere ? isSecure ? "here, secure" : "here" : "outside";
    info.port = CONTEXT_PORT_NO_LISTEN;
    info.options = isSecure ? LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT : 0;
    info.protocols = protocols;
    info.retry_and_idle_policy = isHere ? nullptr : outside_;
    known = lws_create_vhost(thread_.Context(), &info);
    if (known && isHere) lws_set_proxy(known, ":0");  // else it takes the one that the environment names
    return known;
  }

  // The service thread's own.
  std::vector<std::shared_ptr<Line>> lines_;
  bool isOnline_ = true;
  lws_vhost* surroundings_[2][2] = {};
  const lws_retry_bo_t* outside_ = nullptr;  // when a silent server counts as gone
  std::atomic<bool> hasSpoken_ = false;
  // Last on purpose: its constructor runs the lambda that sets outside_, which a later initializer
  // would undo, and its destructor ends the context while lines_ still stands for the closing
  // events.
  WebSocketThread thread_;
};

// What the program holds of a connection.
class WebSocketClient::Loop::Handle final : public WebSocket {
 public:
  Handle(std::shared_ptr<Loop> loop, std::shared_ptr<Line> line) : loop_(std::move(loop)), line_(std::move(line)) {}
  ~Handle() override { CloseAsync(); }

  void SendAsync(std::string text, std::function<void(bool)> completed) override {
    loop_->hasSpoken_ = true;
    // completed is copied, not moved, so that it can still be called below when the thread is
    // over.
    const bool isTaken = loop_->thread_.Do(
        [line = line_, text = std::move(text), completed] { Loop::Send(*line, std::move(text), completed); });
    if (!isTaken && completed) completed(false);
  }

  bool IsAlive() const override { return line_->phase == Line::OPEN; }

  void CloseAsync() override {
    loop_->hasSpoken_ = true;
    loop_->thread_.Do([line = line_] { Loop::Close(*line); });
  }

  // Allows one second for the goodbye, then cuts and waits up to one second more. On the service
  // thread it returns at once, for that thread would be waiting for itself.
  void Close() override {
    CloseAsync();
    if (loop_->thread_.IsCurrent() || WaitForEnd()) return;
    loop_->thread_.Do([line = line_] { Loop::Cut(*line); });
    WaitForEnd();
  }

 private:
  bool WaitForEnd() {
    std::unique_lock guard(line_->lock);
    return line_->ended.wait_for(guard, PATIENCE, [&] { return line_->hasEnded; });
  }

  std::shared_ptr<Loop> loop_;
  std::shared_ptr<Line> line_;
};

WebSocketClient::WebSocketClient() : loop_(std::make_shared<Loop>()) {}

WebSocketClient::~WebSocketClient() {
  // Handles may keep the loop alive beyond the client, so the thread is stopped here and not left
  // to the loop's destructor.
  loop_->thread_.Stop();
}

std::shared_ptr<WebSocket> WebSocketClient::ConnectAsync(const std::string& url, WebSocketEvents events) {
  auto line = std::make_shared<Line>();
  line->events = std::move(events);
  loop_->hasSpoken_ = true;
  loop_->thread_.Do([loop = loop_.get(), line, url] { loop->Connect(line, url); });
  return std::make_shared<Loop::Handle>(loop_, std::move(line));
}

void WebSocketClient::SetOnline(bool isOnline) {
  loop_->thread_.Do([loop = loop_.get(), isOnline] { loop->SetOnline(isOnline); });
}

// The answer to one ping may overtake the messages that wait to be written; that to a second one comes after them.
void WebSocketClient::AwaitQuiet() {
  constexpr int PINGS = 2;
  constexpr std::chrono::seconds LONGEST_WAIT{3};
  // Reset before the pings, so that whatever handlers say during the wait sets it again and shows
  // in HasSpokenSinceQuiet.
  loop_->hasSpoken_ = false;
  for (int ping = 0; ping < PINGS; ++ping) {
    auto waiter = std::make_shared<std::promise<void>>();
    const std::future<void> answered = waiter->get_future();
    // The exchange takes the waiter out of the order, which would otherwise hold a share until the
    // whole batch has run.
    loop_->thread_.Do(
        [loop = loop_.get(), waiter = std::move(waiter)]() mutable { loop->Ping(std::exchange(waiter, {})); });
    answered.wait_for(LONGEST_WAIT);
  }
}

bool WebSocketClient::HasSpokenSinceQuiet() const {
  return loop_->hasSpoken_;
}

}  // namespace engine
