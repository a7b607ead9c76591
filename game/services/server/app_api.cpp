/*
 * Carries one request from sending to its end. Send() starts Run(), which posts with retries,
 * reads the answer on a worker, brings masters up to date and passes the result to CheckJSON().
 * From there it goes to the success callback, the failure callback or an event for subscribers.
 * Events, the live maintenance flag and the count of requests under way are shared by all requests
 * of the loop. Abort() cancels the token, and Run() checks it before anything is handed over.
 */
#include "game/services/server/app_api.h"

#include <map>

#include "engine/base/lenient_json.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/net/loopback.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "engine/run/workers.h"
#include "game/base/crash_report.h"
#include "game/base/loggers.h"
#include "game/base/signal_of.h"
#include "game/base/version.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/ciphers.h"
#include "game/services/server/server_client.h"

namespace game {

using namespace APIFlags;

namespace {

struct Shared {
  std::map<APIEvent, SignalOf<const APIEventArgs&>> events;
  bool isLiveMaintenance = false;
  std::shared_ptr<void> underWay = std::make_shared<char>();  // each request under way holds it too
};

Shared& SharedApi() {
  return LoopState<Shared>();
}

// One kind of master: the answer's key for its address, its short name in messages, the two
// tracking texts, and a pointer to the member of Hooks that serves it. Thus one loop can handle
// each kind.
struct MasterKind {
  std::string_view answerKey, type, will, failed;
  ServerClient::MasterHooks ServerClient::Hooks::*hooks;
};

constexpr MasterKind MASTERS[] = {
    {"card_master_url", "c", "Will UpdateCardMaster", "Did UpdateCardMaster Failed. {0}",
     &ServerClient::Hooks::CardMaster},
    {"profile_skin_master_url", "cp", "Will UpdateProfileCardMaster", "Did UpdateProfileCardMaster Failed ${0}",
     &ServerClient::Hooks::ProfileCardMaster},
};

std::string MasterUpdateErrorMessage(std::string_view type, std::string_view reason) {
  constexpr size_t longest = 200;
  // Without a reason, type "c" gives "m6000 c"; otherwise the leading namespace is cut from the
  // exception's text to keep it short.
  std::string detail = reason.empty() ? Format("m6000 {0}", {type}) : Replace(reason, "Jp.Vollmark.App.Corvane.", "");
  // Length is counted in UTF-16 units: a detail of 250 is cut to 200 and gets three dots.
  if (Utf16Length(detail) > longest) detail = std::string(Utf16Cut(detail, 0, longest)) + "...";
  return Format("データ[{0}]の取得に失敗しました。\n\n[{1}]", {type, detail});
}

// Gives the text for the player when it has failed.
Task<std::optional<std::string>> TryUpdate(const MasterKind& kind, std::string url) {
  TitleHangTracker::Track(kind.will);
  try {
    // The reference to kind stays good across this wait because it points into the static MASTERS.
    // A failure is returned as a text, not thrown, so that UpdateMasters() can show it and try
    // again.
    co_await (ServerClient::GetHooks().*kind.hooks).Update(url);
  } catch (const std::exception& error) {
    TitleHangTracker::Track(Format(kind.failed, {error.what()}));
    CrashReportHelper::LogException(error);
    co_return MasterUpdateErrorMessage(kind.type, error.what());
  }
  co_return std::nullopt;
}

// A status that is not listed here goes to the sender's failure callback.
std::optional<APIEvent> EventOf(APIStatus status) {
  switch (status) {
    case APIStatus::ERRORS_MAINTENANCE:
      return APIEvent::AppMaintenanceEvent;
    case APIStatus::ERRORS_TEMBRILPLAYERTOKEN_EXPIRED:
      return APIEvent::TembrilTokenExpiredEvent;
    case APIStatus::ERRORS_SESSION_EXPIRED:
      return APIEvent::SessionExpiredEvent;
    case APIStatus::ERRORS_SESSION_INVALID:
      return APIEvent::SessionInvalidEvent;
    case APIStatus::ERRORS_GENERATESESSION_INVALIDUSER:
      return APIEvent::AccountBanEvent;
    case APIStatus::ERRORS_UPDATETEMBRILTOKEN_OTHERID:
      return APIEvent::TembrilTokenOtherIdEvent;
    default:
      return std::nullopt;
  }
}

// Of a call that has brought no answer.
APIError TransportError(const HttpCall& call) {
  // No transport error means that the call went through but its body was empty.
  if (!call.HasError()) return APIError(APIStatus::STATUS_EMPTY);
  std::string message(ErrorMessageGenerator::NETWORK_ERROR_MESSAGE);
  const auto& isDebugMode = ServerClient::GetHooks().IsDebugMode;
  // The hook may be unset, so it is tested before it is called. The transport's own words are
  // added in debug mode only.
  if (isDebugMode && isDebugMode()) message += "\n\n[" + call.Error() + "]";
  return {APIStatus::WEB_EXCEPTION, message};
}

// A frame, and then for as long as there is no network, up to that time.
Steps WaitForNetwork(double seconds) {
  // The loop tests after yielding, so even an online device waits one frame between posts. With 1
  // second and a network that returns after 0.3, the wait ends at about 0.3.
  const double end = GameTime().RealtimeSinceStartup() + seconds;
  do {
    co_yield NEXT_FRAME;
  } while (!GamePlatform().device->IsOnline() && GameTime().RealtimeSinceStartup() < end);
}

}  // namespace

Subscription AppAPI::Subscribe(APIEvent event, std::function<void(const APIEventArgs&)> handler) {
  return SharedApi().events[event].Subscribe(std::move(handler));
}

bool AppAPI::IsLiveMaintenance() {
  return SharedApi().isLiveMaintenance;
}

// The shared state holds one reference itself: two requests under way make a count of 3, less 1.
int AppAPI::RequestsUnderWay() {
  return static_cast<int>(SharedApi().underWay.use_count()) - 1;
}

// The holder counts as a request under way until it lets go of what it gets here.
Subscription AppAPI::CountAsUnderWay() {
  return SharedApi().underWay;
}

AppAPI::AppAPI(APIRequest request, std::optional<ImmutableSessionModel> session, APISuccess success, APIFailure failure)
    : request_(std::move(request)),
      session_(std::move(session)),
      success_(std::move(success)),
      failure_(std::move(failure)) {}

// --- Sending

void AppAPI::Send() {
  // A second call during a running request changes nothing; Resend() is the way to start over.
  if (isUnderWay_) return;
  const bool isMock = ServerClient::IsWithoutAccountMode();
  // A session that has run out by the server's clock is caught before posting. The sender's
  // callbacks stay silent, and since isUnderWay_ is still false, the request can be sent again
  // with a new session.
  if (!isMock && session_ && session_->IsSessionExpire(APIClock::Now())) {
    return Raise(APIEvent::SessionExpiredEvent, {.APIError = APIError(APIStatus::ERRORS_SESSION_EXPIRED)});
  }
  isUnderWay_ = true;
  sentAt_ = GameTime().RealtimeSinceStartup();
  counted_ = CountAsUnderWay();
  // Each run needs a source of its own, as the last one may have been cancelled by Abort().
  abort_ = CancellationSource();
  Forget(Run(abort_.Token()));
}

void AppAPI::Resend() {
  // Without this, Send() would return at once while the old run is still going.
  Abort();
  Send();
}

void AppAPI::SendWithNewSession(const ImmutableSessionModel& session) {
  // A request that was made without a session gets none later and is not sent again.
  if (!session_) return;
  session_ = session;
  Resend();
}

void AppAPI::Abort() {
  isUnderWay_ = false;
  counted_.reset();
  // Cancelling comes last and works on a copy, so abort_ can be replaced meanwhile without taking
  // away the source in use.
  CancellationSource(abort_).Cancel();
}

std::string AppAPI::Url() const {
  if (!request_.Path().starts_with("/")) return Secured(request_.Path());
  const APIMode& hosts = ServerClient::Env().API();
  // For "/battle/quest" the path behind the host is "/api/battle/quest".
  return Secured((request_.Has(MATCHING_HOST) ? hosts.MatchingHost : hosts.Host) + "/api" + request_.Path());
}

std::string AppAPI::Body() const {
  const bool isIPhone = GamePlatform().device->GetKind() == Device::Kind::IPhone;
  JsonNode envelope =
      JsonNode::Object({{"os", isIPhone ? "I" : "A"}, {"version", ApplicationVersion}, {"data", request_.Data()}});
  // A request without a session leaves the key out altogether.
  if (session_) envelope.Set("session", session_->Session);
  const std::string text = envelope.Write(JsonScalars::Typed);
  return "data=" + (request_.Has(PLAIN_REQUEST) ? text : PayloadCipher::OfRequests().Encipher(text));
}

Task<> AppAPI::Run(CancellationToken token) {
  // The sender may drop its pointer at any time; this one keeps the object alive across the waits.
  const std::shared_ptr<AppAPI> self = shared_from_this();
  Answer answer;
  std::optional<APIError> failure;
  try {
    Task<Answer> asking = ServerClient::IsWithoutAccountMode() ? LoadMockJSON() : AskServer(token);
    answer = co_await asking;
  } catch (const Cancelled&) {
    // Nothing is reset here: Abort() has done so already, and after Resend() these fields belong
    // to the newer run.
    co_return;
  } catch (const APIErrorException& error) {
    failure = error.APIError;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    failure = APIError(APIStatus::UNREGISTER_ERROR);
  }
  // An abort during the worker's reading or a master update need not throw. Without this check the
  // old answer would still reach the callbacks and clear the state of a newer run.
  if (token.IsCancelled()) co_return;
  // Cleared before the callbacks run, so that one of them can send this request again.
  isUnderWay_ = false;
  counted_.reset();
  failure ? Fail(*failure) : CheckJSON(answer);
}

Task<AppAPI::Answer> AppAPI::AskServer(CancellationToken token) {
  std::string text = co_await Post(token);
  // The text and the cipher are captured by value, so the worker needs nothing of this object.
  auto read = [text = std::move(text), cipher = PayloadCipher::OfRequests()] { return Read(text, cipher); };
  Answer answer = co_await GameWorkers().Compute(std::move(read));
  // An aborted request must not load masters or bother the player with their errors.
  if (request_.Has(MASTER_CHECK) && !token.IsCancelled()) {
    co_await UpdateMasters(answer.node);
  }
  co_return answer;
}

Task<std::string> AppAPI::Post(CancellationToken token) {
  while (true) {
    // The address and body are built anew for each attempt, from the same request and so with the
    // same transaction id.
    const std::shared_ptr<HttpCall> call =
        GamePlatform().http->Send({.method = "POST",
                                   .url = Url(),
                                   .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                                   .body = Body()});
    co_await WithToken(call, token);
    // An empty body is treated like a broken connection and tried again.
    if (!call->HasError() && !call->Body().empty()) co_return call->Body();

    // The wait comes before the retry check, so the last failure is also reported after it. With a
    // limit of 3 and a count from 0, the fourth failed post throws.
    co_await WithToken(WaitForNetwork(request_.RetryIntervalSeconds()), token);
    if (retryCount_ >= request_.MaxRetryCount()) throw APIErrorException(TransportError(*call));
    ++retryCount_;
  }
}

AppAPI::Answer AppAPI::Read(const std::string& text, const PayloadCipher& cipher) {
  // Plain JSON shows by its opening brace; anything else must be deciphered. An answer that was
  // deciphered is marked as trusted for CheckJSON().
  const bool isPlain = text.starts_with('{');
  try {
    const std::string plain = isPlain ? text : cipher.Decipher(text);
    const JsonNode node = ParseOrMissing(plain);
    // Text that holds no JSON becomes an empty string node, which differs from the empty Answer
    // given when deciphering throws.
    return {node ? node : JsonNode(""), !isPlain};
  } catch (const std::runtime_error&) {
    return {};
  }
}

Task<> AppAPI::UpdateMasters(JsonNode answer) {
  for (const MasterKind& kind : MASTERS) {
    const std::string url(answer[kind.answerKey].Value());
    const ServerClient::MasterHooks& hooks = ServerClient::GetHooks().*kind.hooks;
    // Repeats until the update succeeds, with the player's answer between attempts. An empty
    // address or an unset hook skips the kind.
    while (!url.empty() && hooks.Update) {
      const std::optional<std::string> error = co_await TryUpdate(kind, url);
      if (!error) break;

      CompletionSource<> read;
      Task<> acknowledged = read.GetTask();
      counted_.reset();  // it is the player's turn
      // The run waits until a handler calls Callback, so a handler of this event must do so once
      // the player has read the message.
      Raise(APIEvent::MasterUpdateErrorEvent, {.Error = *error, .Callback = [read] { read.SetResult(); }});
      co_await acknowledged;
      // The request may have been aborted while the message was open, and then it must not be
      // counted again.
      if (isUnderWay_) counted_ = CountAsUnderWay();
      // The next attempt starts without what the failed one left. Delete is called untested, so
      // hooks that set Update need it too.
      hooks.Delete();
    }
  }
}

Task<AppAPI::Answer> AppAPI::LoadMockJSON() {
  const std::string file = ServerClient::Settings().MockFolder + "/Jsons/Dev/mock_api" + request_.Path() + ".txt";
  std::string text;
  try {
    text = co_await ServerClient::ReadTextAsync(file);
  } catch (const std::runtime_error& error) {
    // A file that cannot be read leaves the text empty and ends in the same exception as an empty
    // file.
    CrashReportHelper::Log(error.what());
  }
  if (text.empty()) throw std::runtime_error("Not found json file.\n " + file);

  // Mock files count as trusted, or CheckJSON() would refuse them as plain answers.
  const Answer answer{ParseOrMissing(text), true};
  for (const MasterKind& kind : MASTERS) {
    const std::string url(answer.node[kind.answerKey].Value());
    const auto& update = (ServerClient::GetHooks().*kind.hooks).Update;
    if (url.empty() || !update) continue;
    // There is no second attempt here: an exception goes on to Run() and becomes a failure.
    co_await update(url);
  }
  co_return answer;
}

// --- The answer

void AppAPI::CheckJSON(const Answer& answer) {
  if (answer.node == nullptr) return Fail(APIError(APIStatus::JSON_INVALID));
  const APIError error = APIError::Parse(answer.node);
  // Maintenance is announced in the clear, by whatever stands before the server.
  if (!answer.isTrusted && !request_.Has(PLAIN_ANSWER) && !APIStatusHelper::IsMaintenance(error.Status)) {
    return Fail(APIError(APIStatus::RESPONSE_TEXT_INVALID));
  }
  if (!error.IsError()) return OnAPISucceed(answer.node);
  const std::optional<APIEvent> event = EventOf(error.Status);
  // Either the event or the failure callback is used, not both: an expired session goes to the
  // subscribers, unless IGNORE_EVENTS sends it to the sender.
  event && !request_.Has(IGNORE_EVENTS) ? Raise(*event, {.APIError = error}) : Fail(error);
}

void AppAPI::OnAPISucceed(const JsonNode& answer) {
  receivedNode_ = answer;
  const JsonNode data = answer["data"];
  // The clock is set before any event or callback, so they already see the new time. An unreadable
  // time leaves it as it was.
  if (const auto time = TryReadNumber<double>(answer["time"].Value())) APIClock::ChangeLastServerTime(*time);

  const bool isLiveMaintenance = answer["live_status"].Value() == "maintenance";
  // The new value is stored before the event, which is raised only on a change; handlers that ask
  // IsLiveMaintenance() get the new state.
  if (std::exchange(SharedApi().isLiveMaintenance, isLiveMaintenance) != isLiveMaintenance) {
    Raise(APIEvent::LiveStatusEvent, {.IsLiveMaintenance = isLiveMaintenance});
  }
  if (const auto step = TryReadNumber<int>(data["firstplay_status"].Value())) {
    Raise(APIEvent::FirstPlayStatusEvent, {.FirstPlayStatus = *step});
  }

  const JsonNode& versions = answer["app_version"];
  const auto update =
      ApplicationUpdateChecker::Check(ApplicationVersion, versions["required"].Value(), versions["latest"].Value());
  // Has() tests for either of the two flags, not for both.
  if (request_.Has(IGNORE_EVENTS | IGNORE_VERSION) || !ApplicationUpdateChecker::IsForceUpdate(update))
    return Deliver(data);
  ForceUpdate(data, versions["required"].Value());
}

void AppAPI::ForceUpdate(const JsonNode& data, std::string_view newVersion) {
  const auto& registerStaticData = ServerClient::GetHooks().RegisterStaticData;
  try {
    if (request_.Has(STATIC_DATA) && registerStaticData) registerStaticData(data);
  } catch (const std::exception& error) {  // settings for a newer version may be beyond us
    CrashReportHelper::Log(error.what());
  }
  // The event follows even if registering has thrown, and the sender's callbacks are not called.
  Raise(APIEvent::AppUpdateEvent, {.NewVersion = std::string(newVersion)});
}

void AppAPI::Deliver(const JsonNode& data) {
  try {
    // When the callback throws, the failure callback runs too, so a sender may hear both for one
    // request. DeliveredEvent is then not raised.
    if (success_) success_(data);
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    return Fail(request_.Has(TELLS_ERROR) ? APIError(APIStatus::UNREGISTER_ERROR, error.what())
                                          : APIError(APIStatus::JSON_PARSING_PHASE_EXCEPTION));
  }
  Raise(APIEvent::DeliveredEvent, {});
}

void AppAPI::Fail(const APIError& error) {
  // The callback may release the last outside pointer to this object, whose failure_ is still
  // running.
  const std::shared_ptr<AppAPI> self = shared_from_this();
  if (failure_) failure_(error);
}

void AppAPI::Raise(APIEvent event, APIEventArgs args) {
  // Handlers get the request itself, so that they can call Resend() or SendWithNewSession() once
  // the cause is dealt with.
  args.API = shared_from_this();
  SharedApi().events[event].Raise(args);
}

}  // namespace game
