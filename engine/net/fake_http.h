// A network inside the process, for tests and for playing without servers.
#pragma once

#include <map>

#include "engine/net/http.h"

namespace engine {

struct FakeHttpAnswer {
  int status = 200;
  std::string body = {};
  std::string connectionError = {};  // not empty: no answer at all
  int polls = 1;                     // the answer comes with this many polls; below 0 it never comes
};

class FakeHttpTransport : public HttpTransport {
 public:
  using Handler = std::function<FakeHttpAnswer(const HttpRequest& request)>;

  // A prefix is a whole address ("https://host/api/") or a path on any host ("/api/"). The longest that fits wins;
  // what fits none answers 404.
  void Handle(std::string prefix, Handler handler);
  void HostDirectory(std::string prefix, std::string folder);  // the rest of the path names a file below the folder

  std::shared_ptr<HttpCall> Send(HttpRequest request) override;
  void Poll() override;

  const std::vector<HttpRequest>& Requests() const { return requests_; }  // all that were sent, in order

 private:
  class Call;
  FakeHttpAnswer Answer(const HttpRequest& request) const;

  std::map<std::string, Handler> handlers_;
  std::vector<HttpRequest> requests_;
  std::vector<std::weak_ptr<Call>> calls_;
};

}  // namespace engine
