/*
 * Passes usage events on to four receivers: the game's log server, the attribution service, the
 * platform's server SDK and the crash reports. The senders build a small JSON object or event and
 * hand it over without returning a result. The log server and the attribution setting sit in
 * statics that start empty: server logs are dropped silently until SetLogServer has run, and
 * TrackEvent does nothing until Initialize has. TitleHangTracker has its own state with a mutex
 * and writes only for an active player whose id is in the registered list.
 */
#include "game/base/loggers.h"

#include <algorithm>
#include <mutex>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "engine/device/platform.h"
#include "game/base/crash_report.h"

namespace game {
namespace {

std::shared_ptr<ILogServer>& LogServer() {
  static std::shared_ptr<ILogServer> server;
  return server;
}

}  // namespace

void SetLogServer(std::shared_ptr<ILogServer> server) {
  LogServer() = std::move(server);
}

namespace AttributionLogger {
namespace {

std::optional<AttributionSetting>& Current() {
  static std::optional<AttributionSetting> setting;
  return setting;
}

}  // namespace

void Initialize(AttributionSetting setting) {
  AttributionSettings start;
  // The token is copied here because the setting itself is moved away below. It is stored before
  // the service starts, so TrackEvent finds it from then on.
  start.appToken = setting.AppToken;
  start.environment = AttributionSettings::Environment::Production;
  start.sendsInBackground = start.opensDeferredLinks = true;
  start.onDeferredLink = [](const std::string& link) { GamePlatform().attribution->OpenUrl(link); };
  Current() = std::move(setting);
  GamePlatform().attribution->Start(std::move(start));
}

// Before Initialize this gives a setting of empty tokens, which TrackEvent ignores, so callers
// need no check of their own.
const AttributionSetting& Setting() {
  static const AttributionSetting none;
  return Current() ? *Current() : none;
}

void SetDeviceToken(const std::string& token) {
  if (!token.empty()) GamePlatform().attribution->SetPushToken(token);
}

// An empty token marks a step that is not counted. A price of 480 becomes a revenue of 480.0 JPY;
// without a price, the revenue is left untouched.
void TrackEvent(const std::string& eventToken, std::optional<int> priceInYen) {
  if (eventToken.empty() || !Current()) return;
  AttributionEvent event{eventToken};
  if (priceInYen) event.revenue = {static_cast<double>(*priceInYen), "JPY"};
  GamePlatform().attribution->TrackEvent(event);
}

}  // namespace AttributionLogger

namespace AdLogger {
namespace {

void Call(std::string_view entryPoint, const JsonNode& parameters) {
  GamePlatform().serverSdk->Call(entryPoint, 0, parameters.Write(JsonScalars::Typed));
}

// The payload is JSON text inside JSON: it is written to a string here, and SendAnalyticsEvent
// puts that string into one field of its own object. The size travels as text too, not as a
// number.
void SendDownload(std::string_view eventId, float megabytes) {
  SendAnalyticsEvent(eventId, JsonNode::Object({{"order", "1"}, {"size", NumberText(megabytes)}}).Write());
}

}  // namespace

void SendLaunch() {
  Call("TembrilAdSendLaunchEventWithoutBrowserTracking", JsonNode::Object({{"payloadJson", ""}}));
}
void SendResume() {
  Call("TembrilAdSendResumeEvent", JsonNode::Object({{"payloadJson", ""}}));
}
void SendStartDownloadBundle(float megabytes) {
  SendDownload("download_start", megabytes);
}
void SendCompleteDownloadBundle(float megabytes) {
  SendDownload("download_complete", megabytes);
}
void SendCompleteHowToBattle() {
  SendAnalyticsEvent("corevalue_complete", "");
}
void SendCompleteFirstPlay() {
  SendAnalyticsEvent("tutorial_complete", "");
}

void SendAnalyticsEvent(std::string_view eventId, std::string_view payloadJson) {
  Call("TembrilAdSendAnalyticsEvent", JsonNode::Object({{"eventId", eventId}, {"payloadJson", payloadJson}}));
}

void SetLaunchURL(std::optional<std::string_view> url) {
  // Without a URL the key is left out altogether instead of being sent empty.
  Call("TembrilAdSetLaunchURL", url ? JsonNode::Object({{"url", *url}}) : JsonNode::Object());
}

}  // namespace AdLogger

void KPILogger::SendWithUserDetail(std::string_view pageLarge, std::string_view pageSmall) {
  if (!LogServer()) return;
  JsonNode taps = JsonNode::Object({{"tap_page_large", pageLarge}, {"tap_page_small", pageSmall}});
  LogServer()->SendLog("kpilog/withuserdetail", JsonNode::Object({{"log_id", "010811"}, {"log_data", taps}}));
}

void KPILogger::SendWithoutUserDetail() {
  if (LogServer()) LogServer()->SendLog("kpilog/withoutuserdetail", JsonNode::Object({{"log_id", "010812"}}));
}

namespace WebPageViewLogger {
namespace {

void Send(std::string_view path, std::string_view key, std::string_view value) {
  if (LogServer()) LogServer()->Send(path, JsonNode::Object({{key, value}}));
}

// Translates the way into the server's short code, so "twitter" is sent as from = "t". A way that
// is not in the table matches nothing, and no request is made.
void SendWay(std::string_view path, std::string_view way) {
  static constexpr std::pair<std::string_view, std::string_view> codes[] = {
      {"facebook", "f"}, {"line", "line"}, {"twitter", "t"}, {"mail", "m"}, {"copy", "copy"}};
  for (auto& [name, code] : codes) {
    if (name == way) Send(path, "from", code);
  }
}

}  // namespace

// The target, a server and a valid session are all required. The origin is optional, and its key
// is left out when there is none. The other logs in this namespace check for the server alone.
void SendIfPossible(std::optional<std::string_view> callFrom, std::optional<std::string_view> callTo) {
  if (!callTo || !LogServer() || !LogServer()->HaveValidSession()) return;
  JsonNode data = JsonNode::Object();
  if (callFrom) data.Set("call_from", *callFrom);
  LogServer()->Send("/member/pageview", data.Set("call_to", *callTo));
}

void SendFriendInviteLog(std::string_view way) {
  SendWay("/member/invitelog", way);
}
void SendCustomBattleShareLog(std::string_view way) {
  SendWay("/custombattle/sharelog", way);
}
void SendCustomBattleSNSLog(std::string_view timing) {
  Send("/custombattle/snslog", "timing", timing);
}

}  // namespace WebPageViewLogger

namespace TitleHangTracker {
namespace {

// Never thrown: Send builds one only to give these reports an exception type of their own.
class TitleHangTrackerException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

struct LoggerState {
  std::mutex mutex;
  std::vector<std::string> listed;
  std::string userId;
  bool isActive = false;
};

LoggerState& Shared() {
  static LoggerState state;
  return state;
}

}  // namespace

void Register(const JsonNode& userIds) {
  // The new list is built before the lock is taken, so the mutex is held only while it replaces
  // the old one.
  std::vector<std::string> listed;
  for (const JsonNode& id : userIds.Items()) listed.emplace_back(id.Value());
  const std::lock_guard lock(Shared().mutex);
  Shared().listed = std::move(listed);
}

void Activate(std::string_view userId) {
  const std::lock_guard lock(Shared().mutex);
  Shared().userId = userId;
  Shared().isActive = true;
}

// The id and the list stay in place, so the next Activate resumes tracking without another
// Register.
void Deactivate() {
  const std::lock_guard lock(Shared().mutex);
  Shared().isActive = false;
}

// Takes the mutex itself. A std::mutex must not be locked twice by one thread, so never call this,
// Track or Send while holding it.
bool IsTrackable() {
  LoggerState& state = Shared();
  const std::lock_guard lock(state.mutex);
  return state.isActive && !state.userId.empty() && std::ranges::find(state.listed, state.userId) != state.listed.end();
}

void Track(std::string_view step) {
  if (IsTrackable()) CrashReportHelper::Log(step);
}

void Send() {
  if (IsTrackable()) CrashReportHelper::LogException(TitleHangTrackerException(Shared().userId + " tracked"));
}

}  // namespace TitleHangTracker
}  // namespace game
