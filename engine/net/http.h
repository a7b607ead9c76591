// Requests to web servers. Everything here belongs to the main thread; the transfers run elsewhere.
//
//   std::shared_ptr<HttpCall> call = http.Send({.url = address});
//   co_yield call;
//   if (call->HasError()) ...
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/run/routine.h"

namespace engine {

struct HttpRequest {
  std::string method = "GET";
  std::string url = {};
  std::vector<std::pair<std::string, std::string>> headers = {};
  std::string body = {};
  double timeoutSeconds = 0;  // for the whole transfer, in real time; 0 is none
  bool allowFile = false;     // also "file://" followed by a path as it stands, not escaped

  // With onBlock the answer is not collected: its parts arrive here during Poll, and the server has to wait while a few
  // lie ready. False stops the transfer. The body of an answer with an error status never arrives here.
  std::function<bool(std::string_view block)> onBlock = {};
  size_t blockSize = 512 * 1024;
};

enum class HttpResult {
  InProgress,
  Success,
  ConnectionError,      // no connection, or one that broke, stalled or was aborted
  ProtocolError,        // an answer with an error status
  DataProcessingError,  // the answer arrived and could not be taken
};

// A request under way or done. Dropping the last handle aborts it.
class HttpCall : public AsyncOperation {
 public:
  HttpResult Result() const { return result_; }
  bool IsDone() final { return result_ != HttpResult::InProgress; }
  bool HasError() const { return result_ != HttpResult::InProgress && result_ != HttpResult::Success; }
  int ResponseCode() const { return responseCode_; }  // 0 without an answer and for files
  const std::string& Url() const { return url_; }
  const std::string& Error() const { return error_; }
  const std::string& Body() const { return body_; }
  uint64_t ReceivedBytes() const { return receivedBytes_; }
  float Progress() final;  // 0 to 1; 0 while no length is known

  virtual void Abort() = 0;  // nothing once done; otherwise done at once, with a connection error
  virtual void Wait() = 0;   // blocks until done

 protected:
  HttpResult result_ = HttpResult::InProgress;
  int responseCode_ = 0;
  std::string url_, error_, body_;
  uint64_t receivedBytes_ = 0;
  std::optional<uint64_t> contentLength_;
};

class HttpTransport {
 public:
  virtual ~HttpTransport() = default;
  virtual std::shared_ptr<HttpCall> Send(HttpRequest request) = 0;
  virtual void Poll() = 0;  // once a frame: calls progress and end here, never in between
};

struct HttpOptions {
  double connectSeconds = 30;
  double stallSeconds = 60;                  // without a single byte received or sent
  uint64_t largestBody = uint64_t{1} << 30;  // of a collected answer
};

// The real network. Destroying it aborts what is under way.
std::unique_ptr<HttpTransport> MakeHttpTransport(HttpOptions options = {});

}  // namespace engine
