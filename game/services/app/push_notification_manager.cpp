/*
 * Fetches a push token and keeps the device's topics in line with the player's choice.
 * TryInitializeAsync must have obtained a token first; without one no topic is touched. Every wait
 * has a limit, so a slow push service cannot hold up the caller for long.
 */
#include "game/services/app/push_notification_manager.h"

#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"

namespace game::PushNotificationManager {
namespace {

constexpr std::uint64_t OPERATING_TOPICS = 10;

constexpr float MOST_SECONDS = 10;

struct Registration {
  bool wasTried = false;
  std::optional<std::string> token;
};

// Spreads the players over operating0 to operating9 by the last digit: 1234567 belongs to
// operating7.
std::string OperatingTopic(std::uint64_t number) {
  return "operating" + NumberText(number % OPERATING_TOPICS);
}

Task<> AllAnswered(std::vector<Task<>> calls) {
  for (Task<>& call : calls) {
    // Caught for each call, so that one failure does not keep the others from being awaited.
    try {
      co_await call;
    } catch (const std::exception& error) {
      LogWarning(std::string("A topic of push messages was not changed: ") + error.what());
    }
  }
}

// Ends when all have answered or after one second, whichever comes first. Failed topics are only
// logged, so the caller does not learn of them.
Task<> WaitAMomentFor(std::vector<Task<>> calls) {
  Task<> answered = AllAnswered(std::move(calls)), limit = Delay(1);
  co_await WhenAny(answered, limit);
}

Task<std::string> RenewToken() {
  co_await GamePlatform().push->DeleteToken();  // each run has one of its own
  std::string token = co_await GamePlatform().push->GetToken();
  co_return token;
}

}  // namespace

Task<bool> TryInitializeAsync() {
  // Set before the first wait, so Initialized tells of the attempt and not of its success.
  LoopState<Registration>().wasTried = true;
  try {
    Task<std::string> renewing = RenewToken();
    Task<> limit = Delay(MOST_SECONDS);
    co_await WhenAny(renewing, limit);
    // A finished task is awaited for its token, or for its exception, which goes to the handler
    // below. If the limit came first the result is still true, but PushToken stays empty.
    if (renewing.IsDone()) LoopState<Registration>().token = co_await renewing;
    co_return true;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    co_return false;
  }
}

bool Initialized() {
  return LoopState<Registration>().wasTried;
}

const std::optional<std::string>& PushToken() {
  return LoopState<Registration>().token;
}

Task<> SubscribeAll(std::uint64_t userId, bool operatingPush) {
  // Without a token this stays empty, and the wait is over at once.
  std::vector<Task<>> calls;
  if (PushToken()) {
    PushService& push = *GamePlatform().push;
    calls.push_back(push.Unsubscribe("operating"));  // of earlier versions
    calls.push_back(operatingPush ? push.Subscribe(OperatingTopic(userId)) : push.Unsubscribe(OperatingTopic(userId)));
    calls.push_back(push.Subscribe("important"));
  }
  return WaitAMomentFor(std::move(calls));
}

Task<> UnsubscribeAllOperatingTopics() {
  std::vector<Task<>> calls;
  // Goes through all ten topics, so it needs no user id.
  for (std::uint64_t i = 0; PushToken() && i < OPERATING_TOPICS; ++i)
    calls.push_back(GamePlatform().push->Unsubscribe(OperatingTopic(i)));
  return WaitAMomentFor(std::move(calls));
}

Task<bool> SubscribeOperatingTopic(std::uint64_t userId, bool enabled) {
  // Without a token there is nothing to leave, so switching off counts as done and switching on as
  // failed.
  if (!PushToken()) co_return !enabled;
  PushService& push = *GamePlatform().push;
  const std::string topic = OperatingTopic(userId);
  Task<> changing = enabled ? push.Subscribe(topic) : push.Unsubscribe(topic), limit = Delay(1);
  co_await WhenAny(changing, limit);
  // True only if the service answered within the second and without an error.
  co_return changing.IsDone() && !changing.Operation()->Error();
}

}  // namespace game::PushNotificationManager
