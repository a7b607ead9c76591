// Text messages over WebSocket.
#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {

// Called on the client's own thread, also after the handle is gone: capture nothing that may be gone by then.
// A socket ends with one of error, when it never opened, or closed.
struct WebSocketEvents {
  std::function<void()> opened = {};
  std::function<void(const std::string& text)> message = {};
  std::function<void(const std::string& message)> error = {};
  std::function<void(int code, const std::string& reason, bool wasClean)> closed = {};
};

// Safe from every thread. Dropping the handle closes the connection as CloseAsync does.
class WebSocket {
 public:
  virtual ~WebSocket() = default;
  virtual void SendAsync(std::string text, std::function<void(bool sent)> completed = {}) = 0;
  virtual bool IsAlive() const = 0;  // open, and the other side still answers
  virtual void CloseAsync() = 0;
  virtual void Close() = 0;  // returns when closed; at once from an event
};

// One thread serves all sockets of a client. Destroying it cuts those that are still open.
class WebSocketClient {
 public:
  WebSocketClient();
  ~WebSocketClient();
  std::shared_ptr<WebSocket> ConnectAsync(const std::string& url, WebSocketEvents events);  // ws:// or wss://

  // Without a network all sockets break, and no other opens until it is back.
  void SetOnline(bool isOnline);

  // For whoever drives time instead of waiting for it. Returns when the other side of every socket has read what was
  // sent, and what it had to say by then has been told; after some seconds at the latest.
  void AwaitQuiet();
  bool HasSpokenSinceQuiet() const;  // connected, sent or closed

 private:
  class Loop;
  std::shared_ptr<Loop> loop_;
};

}  // namespace engine
