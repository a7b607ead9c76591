/*
 * Collects what to ask of the server and hands it to an AppAPI, which does the sending. Values are
 * stored as they were given and become texts in Data(). Send() takes the session at that moment,
 * and the awaitable forms go through it too, with FailureOf() turning an error into an exception
 * for the task.
 */
#include "game/services/server/api_request.h"

#include <cmath>

#include "engine/base/crypt.h"
#include "engine/base/number_text.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/app_api.h"
#include "game/services/server/request_values.h"
#include "game/services/server/server_client.h"

namespace game {
namespace {

// The clock's milliseconds are rounded to seconds: 2600 gives "3-", followed by four random bytes
// in hex that keep ids of the same second apart.
std::string NewTransactionId() {
  return NumberText(static_cast<std::int64_t>(std::nearbyint(APIClock::Now() / 1000))) + "-" + ToHex(RandomBytes(4));
}

// The server wants every scalar as a text, but a free place as null.
JsonNode AsTexts(const JsonNode& node) {
  if (node.Kind() == JsonKind::Null || node.Kind() == JsonKind::String) return node;
  if (!node.IsContainer()) return node.Value();
  // Containers are rebuilt level by level: [1, null] becomes ["1", null].
  JsonNode copy = node.Kind() == JsonKind::Array ? JsonNode::Array() : JsonNode::Object();
  for (const JsonNode& item : node.Items()) copy.Add(AsTexts(item));
  for (const JsonMember& member : node.Members()) copy.Set(member.Key(), AsTexts(member.value));
  return copy;
}

}  // namespace

APIRequest::APIRequest(std::string_view path, unsigned flags) : path_(path), flags_(flags) {
  if (!path.starts_with("/") && !path.starts_with("http://")) path_.insert(0, 1, '/');
  // The id is made once, with the request, so retries and copies repeat it and the server can
  // recognise them.
  if (Has(APIFlags::TRANSACTION)) With("transaction_id", NewTransactionId());
}

// A null value is dropped here, but nulls inside an array or object stay.
APIRequest& APIRequest::With(std::string_view key, JsonNode value) {
  if (value != nullptr) keys_.emplace_back(key, std::move(value));
  return *this;
}

APIRequest& APIRequest::WithTexts(std::string_view key, const std::vector<std::string>& texts) {
  return With(key, Endpoints::ArrayOf(texts));
}

APIRequest& APIRequest::WithUnlessEmpty(std::string_view key, std::string_view text) {
  return text.empty() ? *this : With(key, text);
}

APIRequest& APIRequest::WithMembers(const JsonNode& object) {
  for (const JsonMember& member : object.Members()) With(member.Key(), member.value);
  return *this;
}

// The first post is not counted: 3 retries mean up to four posts.
APIRequest& APIRequest::WithRetries(int count, double intervalSeconds) {
  maxRetryCount_ = count;
  retryIntervalSeconds_ = intervalSeconds;
  return *this;
}

JsonNode APIRequest::Data() const {
  JsonNode data = JsonNode::Object();
  for (const auto& [key, value] : keys_) data.Set(key, AsTexts(value));
  return data;
}

std::shared_ptr<AppAPI> APIRequest::Send(APISuccess success, APIFailure failure) const {
  // The caller gets a null pointer here and must be ready for it.
  if (IsNothing()) return nullptr;
  std::optional<ImmutableSessionModel> session;
  if (!Has(APIFlags::NO_SESSION)) {
    const auto& current = ServerClient::GetHooks().Session;
    if (!current) throw std::logic_error("no session.");
    session = current();
  }
  // The AppAPI gets its own copy, so this request may change or go after the call.
  auto api = std::make_shared<AppAPI>(*this, std::move(session), std::move(success), std::move(failure));
  api->Send();
  return api;
}

void APIRequest::SendLog() const {
  APIRequest log = *this;
  // The other flags stay: the default MASTER_CHECK, 1, becomes IGNORE_VERSION, 64.
  log.flags_ = (flags_ & ~APIFlags::MASTER_CHECK) | APIFlags::IGNORE_VERSION;
  log.Send();
}

Task<JsonNode> APIRequest::SendAsync() const {
  if (!IsNothing()) return SendAsync<JsonNode>();
  // Send() calls nobody back for an empty request, so its task would wait forever; it is ended
  // here instead.
  CompletionSource<JsonNode> nothing;
  nothing.SetResult();
  return nothing.GetTask();
}

APIFailure APIRequest::FailureOf(std::shared_ptr<TaskState> task) {
  return [task = std::move(task)](const APIError& error) {
    task->Finish(std::make_exception_ptr(APIErrorException(error)));
    task->Error();  // counts as seen: it is no fault of the program when the screen that asked has gone
  };
}

// Given nullopt, With() leaves the key out.
std::optional<std::string> Endpoints::WordUnlessTrial(DeckKind kind) {
  return kind == DeckKind::TRIAL_DECK ? std::nullopt : std::optional(WordOf(kind));
}

JsonNode Endpoints::ArrayOf(const Texts& texts) {
  JsonNode array = JsonNode::Array();
  for (const std::string& text : texts) array.Add(text);
  return array;
}

}  // namespace game
