// A web server on the loopback address that behaves as badly as a test wants.
#pragma once

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// One thread accepts connections, and each connection gets a thread of its own that collects
// requests and passes them to the Answer. Several Answers may therefore run at once and must guard
// what they share. Sockets and threads are kept until the destructor.
class RawServer {
 public:
  // Gets each request with its body; returns whether the connection stays open. Runs on a thread for each connection.
  using Answer = std::function<bool(int connection, const std::string& request)>;

  // The port is left at 0, so the system picks a free one and getsockname reads it back. The
  // socket listens before the constructor returns, so a client may connect at once.
  explicit RawServer(Answer answer) : answer_(std::move(answer)), listener_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    listen(listener_, 64);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    acceptor_ = std::thread([this] { Accept(); });
  }

  // The order matters: the flag, then the shutdown that wakes accept, then the join, after which
  // the lists no longer grow. Shutting the connections down wakes their recv. They are closed only
  // after their threads have ended, so no thread uses a number that was given away again. An
  // Answer that is still sleeping delays all this.
  ~RawServer() {
    isStopping_ = true;
    shutdown(listener_, SHUT_RDWR);
    acceptor_.join();
    {
      std::lock_guard guard(lock_);
      for (int connection : connections_) shutdown(connection, SHUT_RDWR);
    }
    for (std::thread& thread : threads_) thread.join();
    for (int connection : connections_) close(connection);
    close(listener_);
  }

  std::string Url(const std::string& path = "/") const { return "http://127.0.0.1:" + std::to_string(port_) + path; }

  // Send may take only a part, hence the loop. MSG_NOSIGNAL turns a client that has hung up into
  // an error return instead of a signal that would end the test program.
  static void Write(int connection, const std::string& text) {
    for (size_t at = 0; at < text.size();) {
      const ssize_t sent = send(connection, text.data() + at, text.size() - at, MSG_NOSIGNAL);
      if (sent <= 0) return;
      at += sent;
    }
  }

  // Ends the connection with a reset instead of a goodbye.
  static void Reset(int connection) {
    // Lingering for zero seconds makes the close drop unsent data and send a reset.
    const linger now = {1, 0};
    setsockopt(connection, SOL_SOCKET, SO_LINGER, &now, sizeof now);
    const int nowhere = socket(AF_INET, SOCK_STREAM, 0);
    dup2(nowhere, connection);  // closes it; the number stays ours until the server ends
    close(nowhere);
  }

 private:
  void Accept() {
    while (!isStopping_) {
      const int connection = accept(listener_, nullptr, nullptr);
      if (connection < 0) continue;
      const int yes = 1;
      setsockopt(connection, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
      std::lock_guard guard(lock_);
      connections_.push_back(connection);
      threads_.emplace_back([this, connection] { Serve(connection); });
    }
  }

  // Collects bytes until a request is complete, answers it and goes on with what remains, so one
  // connection can carry several requests.
  void Serve(int connection) {
    std::string received;
    char part[65536];
    while (true) {
      const size_t end = received.find("\r\n\r\n");
      if (end != std::string::npos) {
        size_t length = end + 4;
        const size_t header = received.find("Content-Length: ");
        // The header's name, colon and space make 16 characters, and stoul stops at the line's
        // end. A header that is missing, or whose text first appears in the body, is not below end
        // and adds nothing.
        if (header < end) length += std::stoul(received.substr(header + 16));
        if (received.size() >= length) {
          if (!answer_(connection, received.substr(0, length))) {
            shutdown(connection, SHUT_RDWR);
            return;
          }
          received.erase(0, length);
          continue;
        }
      }
      const ssize_t size = recv(connection, part, sizeof part, 0);
      if (size <= 0) return;
      received.append(part, size);
    }
  }

  Answer answer_;
  int listener_, port_ = 0;
  std::atomic<bool> isStopping_ = false;
  std::mutex lock_;
  std::vector<int> connections_;
  std::vector<std::thread> threads_;
  std::thread acceptor_;
};
