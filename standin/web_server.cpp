#include "standin/web_server.h"

#include <httplib.h>

#include <chrono>
#include <future>
#include <stdexcept>
#include <thread>
#include <vector>

namespace standin {
namespace {

constexpr const char* LOOPBACK = "127.0.0.1";
constexpr size_t LARGEST_REQUEST = 16 << 20, MOST_CONNECTIONS = 400;

// Each connection has a thread of its own: whoever speaks slowly holds up nobody else.
class ThreadForEach final : public httplib::TaskQueue {
 public:
  void enqueue(std::function<void()> answer) override {
    const auto isDone = [](const std::future<void>& earlier) {
      return earlier.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    if (answers_.size() >= MOST_CONNECTIONS) answers_.front().wait();
    std::erase_if(answers_, isDone);
    answers_.push_back(std::async(std::launch::async, std::move(answer)));
  }
  void shutdown() override { answers_.clear(); }  // waits for them

 private:
  std::vector<std::future<void>> answers_;
};

void Write(WebAnswer answer, httplib::Response& response) {
  response.status = answer.status;
  if (answer.isCut) {
    response.set_content_provider(1, answer.type, [](size_t, size_t, httplib::DataSink&) { return false; });
  } else {
    response.set_header("Content-Type", answer.type);
    response.body = std::move(answer.body);
  }
}

}  // namespace

struct WebServer::Parts {
  httplib::Server server;
  int port = 0;
  socket_t listener = INVALID_SOCKET;
  std::thread thread;
};

WebServer::WebServer(int wishedPort) : parts_(std::make_unique<Parts>()) {
  httplib::Server& server = parts_->server;
  server.set_keep_alive_max_count(1);  // an idle connection would hold a thread, and the end of the program
  server.set_keep_alive_timeout(1);    // and so does one that says nothing
  server.new_task_queue = [] { return new ThreadForEach; };
  server.set_tcp_nodelay(true);
  server.set_payload_max_length(LARGEST_REQUEST);
  // The library's own options would share a port with another world.
  server.set_socket_options([&listener = parts_->listener](socket_t socket) {
    listener = socket;
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });
  parts_->port =
      wishedPort > 0 && server.bind_to_port(LOOPBACK, wishedPort) ? wishedPort : server.bind_to_any_port(LOOPBACK);
  // The library lets five wait at the door. Everybody else would try again after a second.
  if (parts_->port <= 0 || listen(parts_->listener, MOST_CONNECTIONS) != 0)
    throw std::runtime_error("The stand-in server cannot listen");
}

WebServer::~WebServer() {
  if (!parts_->thread.joinable()) return;
  parts_->server.stop();
  parts_->thread.join();
}

int WebServer::Port() const {
  return parts_->port;
}

void WebServer::Serve(Handler handler) {
  httplib::Server& server = parts_->server;
  server.Get(".*", [handler](const httplib::Request& request, httplib::Response& response) {
    Write(handler(request.path, request.get_param_value("session")), response);
  });
  // By a reader, or the library would take the body for a form, and refuse a long one.
  server.Post(".*", [handler](const httplib::Request& request, httplib::Response& response,
                              const httplib::ContentReader& read) {
    std::string body;
    const bool isWhole = !request.is_multipart_form_data() && read([&](const char* bytes, size_t count) {
      body.append(bytes, count);
      return body.size() <= LARGEST_REQUEST;  // the library has counted what came packed
    });
    Write(isWhole ? handler(request.path, body) : WebAnswer{400}, response);
  });
  parts_->thread = std::thread([&server] { server.listen_after_bind(); });
  while (!server.is_running()) std::this_thread::yield();  // before that it could not be stopped
}

}  // namespace standin
