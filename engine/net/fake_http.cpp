/*
 * Answers HTTP requests from handlers and folders, without a network or a thread. Send works out
 * the whole answer at once, but the call holds it back until Poll has stepped it often enough or
 * Wait is called. Receivers therefore run inside Poll or Wait, and every request is kept in a list
 * without its receiver.
 */
#include "engine/net/fake_http.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace engine {
namespace {

std::optional<std::string> ReadFile(const std::string& path) {
  if (!std::filesystem::is_regular_file(path)) return std::nullopt;
  std::ifstream file(path, std::ios::binary);
  return std::string(std::istreambuf_iterator<char>(file), {});
}

std::string WithoutQuery(const std::string& url) {
  return url.substr(0, url.find_first_of("?#"));
}

std::string PathOf(const std::string& url) {
  const size_t host = url.find("://");
  const size_t path = url.find('/', host == std::string::npos ? 0 : host + 3);
  return path == std::string::npos ? "/" : WithoutQuery(url.substr(path));
}

}  // namespace

class FakeHttpTransport::Call final : public HttpCall {
 public:
  Call(HttpRequest request, FakeHttpAnswer answer) : request_(std::move(request)), answer_(std::move(answer)) {
    url_ = request_.url;
  }

  void Abort() override {
    if (!IsDone()) End(HttpResult::ConnectionError, "The request was aborted.");
  }

  void Wait() override {
    // An answer with negative polls never comes by polling; raising it to 1 lets Wait finish.
    answer_.polls = std::max(answer_.polls, 1);
    while (!IsDone()) Step();
  }

  void Step() {
    // With polls at 2 the first step only counts down and the second answers; 0 and 1 both answer
    // on the first step.
    if (IsDone() || answer_.polls < 0 || --answer_.polls > 0) return;
    if (!answer_.connectionError.empty()) return End(HttpResult::ConnectionError, answer_.connectionError);
    responseCode_ = answer_.status;
    // The whole body counts as received before the first block is handed over.
    contentLength_ = receivedBytes_ = answer_.body.size();
    if (answer_.status >= 400) {
      body_ = std::move(answer_.body);
      return End(HttpResult::ProtocolError, "HTTP status " + std::to_string(answer_.status));
    }
    if (!request_.onBlock) {
      body_ = std::move(answer_.body);
    } else {
      // A copy, because the receiver may abort the call, and End would then destroy the function
      // while it runs.
      const auto receiver = request_.onBlock;
      // Ten bytes in blocks of 4 arrive as 4, 4 and 2; an empty body does not reach the receiver
      // at all. The block size must be above 0 for the loop to advance.
      for (size_t at = 0; at < answer_.body.size(); at += request_.blockSize) {
        const bool goesOn = receiver(std::string_view(answer_.body).substr(at, request_.blockSize));
        // The receiver has aborted the call, and that result stands.
        if (IsDone()) return;
        if (!goesOn) return End(HttpResult::DataProcessingError, "The receiver stopped the transfer.");
      }
    }
    End(HttpResult::Success, "");
  }

 private:
  void End(HttpResult result, std::string error) {
    request_.onBlock = nullptr;
    result_ = result;
    error_ = std::move(error);
  }

  HttpRequest request_;
  FakeHttpAnswer answer_;
};

void FakeHttpTransport::Handle(std::string prefix, Handler handler) {
  handlers_[std::move(prefix)] = std::move(handler);
}

void FakeHttpTransport::HostDirectory(std::string prefix, std::string folder) {
  Handle(prefix, [prefix, folder](const HttpRequest& request) -> FakeHttpAnswer {
    const std::string path = prefix.starts_with('/') ? PathOf(request.url) : WithoutQuery(request.url);
    const std::string rest = path.substr(prefix.size());
    const auto content = rest.find("..") == std::string::npos ? ReadFile(folder + "/" + rest) : std::nullopt;
    if (!content) return {.status = 404};
    return {.body = *content};
  });
}

FakeHttpAnswer FakeHttpTransport::Answer(const HttpRequest& request) const {
  if (request.allowFile && request.url.starts_with("file://")) {
    const auto content = ReadFile(request.url.substr(7));
    if (!content) return {.connectionError = "Couldn't open file " + request.url.substr(7)};
    // A file has no HTTP status, so 0 stands for success here; a missing one is a connection
    // error, not a 404.
    return {.status = 0, .body = *content};
  }
  const std::string path = PathOf(request.url);
  const Handler* best = nullptr;
  size_t bestLength = 0;
  for (const auto& [prefix, handler] : handlers_) {
    // A prefix that starts with a slash is compared with the path on any host, others with the
    // whole address.
    const bool fits = prefix.starts_with('/') ? path.starts_with(prefix) : request.url.starts_with(prefix);
    // The longest prefix wins: "/a/b" beats "/a" for "/a/b/c". Allowing equality lets an empty
    // prefix match at length 0 and so catch everything.
    if (fits && prefix.size() >= bestLength) {
      best = &handler;
      bestLength = prefix.size();
    }
  }
  return best ? (*best)(request) : FakeHttpAnswer{.status = 404};
}

std::shared_ptr<HttpCall> FakeHttpTransport::Send(HttpRequest request) {
  // The handler runs before the request is listed or a call exists.
  auto answer = Answer(request);
  requests_.push_back(request);
  requests_.back().onBlock = nullptr;
  auto call = std::make_shared<Call>(std::move(request), std::move(answer));
  calls_.push_back(call);
  return call;
}

void FakeHttpTransport::Poll() {
  // A copy, since a receiver may send and so change the list; such a new call gets its first step
  // in the next Poll.
  const auto calls = calls_;
  for (const auto& weak : calls) {
    if (const auto call = weak.lock()) call->Step();
  }
  std::erase_if(calls_, [](const auto& weak) {
    const auto call = weak.lock();
    return !call || call->IsDone();
  });
}

}  // namespace engine
