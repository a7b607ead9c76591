// What is asked of the game server: a path, its flags and its keys. endpoints.h makes those that several features use.
//
//   Task<DeckList> asking = Endpoints::DeckListAPI(true).SendAsync<DeckList>();  // DeckList(const JsonNode& data)
//   DeckList decks = co_await asking;                                            // or an APIErrorException
//
//   APIRequest("/battle/quest").With("world_id", id).Send([](const JsonNode& data) { ... }, [](const APIError&) { ...
//   });
//
// A request ends in success, in failure, or in one of the events of app_api.h, of which its sender hears nothing. It
// outlives the screen that sent it: callbacks hold their screen weakly.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/json.h"
#include "engine/run/task.h"
#include "game/services/server/api_error.h"

namespace game {

class AppAPI;

using APISuccess = std::function<void(const JsonNode& data)>;
using APIFailure = std::function<void(const APIError& error)>;

namespace APIFlags {

enum : unsigned {
  NONE = 0,
  MASTER_CHECK = 1 << 0,    // newer masters that the answer names are loaded before it is handed over
  NO_SESSION = 1 << 1,      // the envelope holds none
  PLAIN_ANSWER = 1 << 2,    // an answer that is not enciphered is accepted
  PLAIN_REQUEST = 1 << 3,   // the envelope is not enciphered
  MATCHING_HOST = 1 << 4,   // instead of the game server
  IGNORE_EVENTS = 1 << 5,   // maintenance, session and ban are ordinary failures; no forced update
  IGNORE_VERSION = 1 << 6,  // no forced update
  TRANSACTION = 1 << 7,     // "transaction_id" comes first: however often it is sent, it takes effect once
  STATIC_DATA = 1 << 8,     // the answer tells where the store is, and is registered even before a forced update
  TELLS_ERROR = 1 << 9,     // what the success callback throws is shown to the player as it stands
};

}  // namespace APIFlags

class APIRequest {
 public:
  APIRequest() = default;  // nothing: sending it does nothing
  explicit APIRequest(std::string_view path, unsigned flags = APIFlags::MASTER_CHECK);  // "/" is put in front

  // Keys keep their order, and every scalar travels as a text. What is absent is left out.
  APIRequest& With(std::string_view key, JsonNode value);
  template <class T>
  APIRequest& With(std::string_view key, const std::optional<T>& value) {
    return value ? With(key, JsonNode(*value)) : *this;
  }
  APIRequest& WithTexts(std::string_view key, const std::vector<std::string>& texts);
  APIRequest& WithUnlessEmpty(std::string_view key, std::string_view text);
  APIRequest& WithMembers(const JsonNode& object);
  APIRequest& WithRetries(int count, double intervalSeconds = 1);

  // With the session of this moment. What `success` throws, as a record does that meets an answer of the wrong shape,
  // is reported and becomes a failure.
  std::shared_ptr<AppAPI> Send(APISuccess success = nullptr, APIFailure failure = nullptr) const;
  void SendLog() const;  // loads no master, forces no update, and nobody hears of it

  // These fail with an APIErrorException. Dropping the task does not stop the request.
  Task<JsonNode> SendAsync() const;
  template <class Record>
  Task<Record> SendAsync() const {
    return SendAsync([](const JsonNode& data) { return Record(data); });
  }
  // For a record that takes more than the answer's data: `make` gives it.
  template <std::invocable<const JsonNode&> Make>
  auto SendAsync(Make make) const -> Task<std::invoke_result_t<Make&, const JsonNode&>> {
    CompletionSource<std::invoke_result_t<Make&, const JsonNode&>> source;
    Send([source, make](const JsonNode& data) { source.SetResult(make(data)); },
         FailureOf(source.GetTask().Operation()));
    return source.GetTask();
  }

  bool IsNothing() const { return path_.empty(); }
  const std::string& Path() const { return path_; }
  bool Has(unsigned flag) const { return (flags_ & flag) != 0; }
  JsonNode Data() const;
  int MaxRetryCount() const { return maxRetryCount_; }
  double RetryIntervalSeconds() const { return retryIntervalSeconds_; }

  static APIFailure FailureOf(std::shared_ptr<TaskState> task);  // ends it with an APIErrorException

 private:
  std::string path_;
  unsigned flags_ = APIFlags::NONE;
  std::vector<std::pair<std::string, JsonNode>> keys_;
  int maxRetryCount_ = 3;
  double retryIntervalSeconds_ = 1;
};

}  // namespace game
