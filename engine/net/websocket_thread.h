// What the WebSocket client and server share: the thread on which everything that touches the library happens.
#pragma once

#include <functional>
#include <memory>
#include <string>

struct lws;
struct lws_context;
struct lws_context_creation_info;

namespace engine {

class WebSocketThread {
 public:
  explicit WebSocketThread(const std::function<void(lws_context_creation_info&)>& setUp);
  ~WebSocketThread();

  void Start();                          // after the owner is complete
  void Stop();                           // cuts what is still open and tells the callbacks
  bool Do(std::function<void()> order);  // false once stopped
  bool IsCurrent() const;
  lws_context* Context() const { return context_; }

 private:
  void Run();
  void FollowOrders();

  lws_context* context_;
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

// Adds a part of a message. True once the message is whole; raises std::length_error when it is too large.
bool GatherMessage(lws* wsi, std::string& message, const void* part, size_t size);
bool WriteMessage(lws* wsi, const std::string& text);
void SetGoodbye(lws* wsi, int code, std::string reason);  // said when the callback then returns -1

}  // namespace engine
