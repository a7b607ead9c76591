// A web server on the loopback address, with threads of its own.
#pragma once

#include <functional>
#include <memory>
#include <string>

namespace standin {

struct WebAnswer {
  int status = 200;
  std::string body = {};
  std::string type = "text/plain";
  bool isCut = false;  // the connection breaks before the body
};

class WebServer {
 public:
  // Called on several threads at once. A GET has no body: in its place stands the session that its address names.
  using Handler = std::function<WebAnswer(const std::string& path, const std::string& body)>;

  explicit WebServer(int wishedPort);  // a free one when that is 0 or taken; throws when there is none
  ~WebServer();                        // waits for the handlers that run

  int Port() const;
  void Serve(Handler handler);  // once

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace standin
