#include "engine/net/websocket_thread.h"

#include <libwebsockets.h>
#include <signal.h>

namespace engine {
namespace {

constexpr size_t LARGEST_MESSAGE = 16 << 20;
constexpr size_t LONGEST_REASON = 123;  // what a close frame holds

}  // namespace

WebSocketThread::WebSocketThread(const std::function<void(lws_context_creation_info&)>& setUp) {
  lws_set_log_level(0, nullptr);
  lws_retry_bo_t silence = {};  // ask whether the other side is still there, and when to give it up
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

void WebSocketThread::Start() {
  thread_ = std::thread([this] { Run(); });
}

void WebSocketThread::Stop() {
  if (!context_) return;
  if (thread_.joinable()) {
    isStopping_ = true;
    lws_cancel_service(context_);
    thread_.join();
  } else {
    lws_context_destroy(context_);
  }
  context_ = nullptr;
}

bool WebSocketThread::Do(std::function<void()> order) {
  std::lock_guard guard(lock_);
  if (isOver_) return false;
  orders_.push_back(std::move(order));
  lws_cancel_service(context_);
  return true;
}

void WebSocketThread::Run() {
  sigset_t brokenPipe;
  sigemptyset(&brokenPipe);
  sigaddset(&brokenPipe, SIGPIPE);
  pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);
  while (!isStopping_) {
    FollowOrders();
    lws_service(context_, 0);
  }
  {
    std::lock_guard guard(lock_);
    isOver_ = true;
  }
  FollowOrders();
  lws_context_destroy(context_);
}

void WebSocketThread::FollowOrders() {
  std::vector<std::function<void()>> orders;
  {
    std::lock_guard guard(lock_);
    orders.swap(orders_);
  }
  for (const auto& order : orders) order();
}

bool GatherMessage(lws* wsi, std::string& message, const void* part, size_t size) {
  const size_t rest = lws_remaining_packet_payload(wsi);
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
