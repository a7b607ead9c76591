// A small WebSocket server on the loopback address, for tests and for the stand-in of the play server.
#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {

class WebSocketServer {
 public:
  using Client = int;  // counted from 1

  // Called on the server's own thread.
  struct Events {
    std::function<void(Client, const std::string& path)> opened = {};
    std::function<void(Client, const std::string& text)> message = {};
    std::function<void(Client)> closed = {};
  };

  // On a free port when the wished one is 0 or taken; throws when it cannot listen.
  explicit WebSocketServer(Events events, int wishedPort = 0);
  ~WebSocketServer();

  int Port() const;  // never one that holds "80", which the game replaces in addresses
  std::string Url(const std::string& path = "/") const;

  // Safe from every thread; nothing for a client that is gone.
  void Send(Client client, std::string text);
  void Close(Client client, int code, std::string reason);
  void Cut(Client client);  // without a word

 private:
  class Loop;
  std::unique_ptr<Loop> loop_;
};

}  // namespace engine
