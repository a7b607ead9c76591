/*
 * Gives a context of the library its own thread and lets other threads hand it work. The
 * constructor creates the context, Start runs the loop, Do queues an order and wakes it, and Stop
 * ends and joins it. Both the WebSocket client and server build on this, and share the helpers for
 * whole messages and goodbyes at the end.
 */
#include "engine/net/websocket_thread.h"

#include <libwebsockets.h>
#include <signal.h>

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {
namespace {

constexpr size_t LARGEST_MESSAGE = 16 << 20;
// A control frame holds 125 bytes, and the close code takes 2 of them.
constexpr size_t LONGEST_REASON = 123;  // what a close frame holds

}  // namespace

struct WebSocketThread::Parts {
  std::mutex lock;
  std::vector<std::function<void()>> orders;
  bool isOver = false;
  std::atomic<bool> isStopping = false;
  std::thread thread;
};

WebSocketThread::WebSocketThread(const std::function<void(lws_context_creation_info&)>& setUp)
    : parts_(std::make_unique<Parts>()) {
  lws_set_log_level(0, nullptr);
  lws_retry_bo_t silence = {};  // ask whether the other side is still there, and when to give it up
  // After 15 silent seconds the library sends a ping; with nothing heard by 25 it hangs up.
  silence.secs_since_valid_ping = 15;
  silence.secs_since_valid_hangup = 25;
  static const lws_retry_bo_t policy = silence;
  lws_context_creation_info info = {};
  info.gid = info.uid = -1;
  info.retry_and_idle_policy = &policy;
  setUp(info);
  context_ = lws_create_context(&info);
  if (!context_) throw std::runtime_error("The WebSocket library did not start.");
}

WebSocketThread::~WebSocketThread() {
  Stop();
}

bool WebSocketThread::IsCurrent() const {
  return std::this_thread::get_id() == parts_->thread.get_id();
}

void WebSocketThread::Start() {
  parts_->thread = std::thread([this] { Run(); });
}

void WebSocketThread::Stop() {
  if (!context_) return;
  if (parts_->thread.joinable()) {
    {
      std::lock_guard guard(parts_->lock);  // the thread takes it before it ends the context
      parts_->isStopping = true;
      lws_cancel_service(context_);
    }
    parts_->thread.join();
  } else {
    lws_context_destroy(context_);
  }
  context_ = nullptr;
}

bool WebSocketThread::Do(std::function<void()> order) {
  std::lock_guard guard(parts_->lock);
  // Once isOver is set the context may be gone and must not be woken.
  if (parts_->isOver) return false;
  parts_->orders.push_back(std::move(order));
  lws_cancel_service(context_);
  return true;
}

void WebSocketThread::Run() {
  sigset_t brokenPipe;
  sigemptyset(&brokenPipe);
  sigaddset(&brokenPipe, SIGPIPE);
  // Writing to a broken connection would otherwise raise a signal that ends the process.
  pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);
  while (!parts_->isStopping) {
    FollowOrders();
    lws_service(context_, 0);
  }
  {
    std::lock_guard guard(parts_->lock);
    // Set under the lock before the orders run once more, so whatever Do accepted is in that last
    // batch or an earlier one.
    parts_->isOver = true;
  }
  FollowOrders();
  lws_context_destroy(context_);
}

void WebSocketThread::FollowOrders() {
  std::vector<std::function<void()>> orders;
  {
    std::lock_guard guard(parts_->lock);
    // Taken out under the lock but run without it, since an order may lead to Do, which takes the
    // same lock.
    orders.swap(parts_->orders);
  }
  for (const auto& order : orders) order();
}

bool GatherMessage(lws* wsi, std::string& message, const void* part, size_t size) {
  const size_t rest = lws_remaining_packet_payload(wsi);
  // Counts what this frame still has to bring, so a message is refused before it is gathered: 10
  // MiB held, 1 MiB here and 6 MiB to follow make 17, above the limit of 16.
  if (message.size() + size + rest > LARGEST_MESSAGE) throw std::length_error("The message is too large.");
  message.append(static_cast<const char*>(part), size);
  return rest == 0 && lws_is_final_fragment(wsi);
}

bool WriteMessage(lws* wsi, const std::string& text) {
  std::string buffer(LWS_PRE, '\0');  // the library writes its frame header in front
  buffer += text;
  auto* start = reinterpret_cast<unsigned char*>(buffer.data()) + LWS_PRE;
  return lws_write(wsi, start, text.size(), LWS_WRITE_TEXT) >= static_cast<int>(text.size());
}

void SetGoodbye(lws* wsi, int code, std::string reason) {
  reason.resize(std::min(reason.size(), LONGEST_REASON));
  lws_close_reason(wsi, static_cast<lws_close_status>(code), reinterpret_cast<unsigned char*>(reason.data()),
                   reason.size());
}

}  // namespace engine
