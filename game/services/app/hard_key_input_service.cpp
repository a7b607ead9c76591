/*
 * Turns released keys into calls of the registered handlers. Listen runs LookAtKeys at the input
 * stage of each frame, and it calls Dispatch one frame after a release. Dispatch serves the newest
 * living one-shot receiver, or else raises backEvent for the ordinary handlers. The URL publisher
 * below is a separate signal.
 */
#include "game/services/app/hard_key_input_service.h"

#include <memory>
#include <utility>
#include <vector>

#include "engine/draw/input.h"
#include "engine/run/frame_loop.h"
#include "engine/run/loop_state.h"
#include "game/base/signal_of.h"
#include "game/services/app/application_lock.h"

namespace game {
namespace {

struct BackKey {
  Signal backEvent;
  // Weak, because the subscription handed to the caller owns the function; dropping it ends the
  // registration.
  std::vector<std::weak_ptr<std::function<void()>>> oneShots;  // the newest last
  bool isEnabled = true, wasReleased = false;
};

struct SchemeUrls {
  SignalOf<const std::string&> published;
};

void LookAtKeys() {
  BackKey& key = LoopState<BackKey>();
  if (!key.isEnabled) return;
  // The mark is cleared before the call, so one release leads to one Dispatch.
  if (std::exchange(key.wasReleased, false)) HardKeyInputService::Dispatch();
  const Input& input = GameInput();
  key.wasReleased = input.WasReleased("Escape") || input.WasReleased("Home") || input.WasReleased("Menu");
}

}  // namespace

Subscription HardKeyInputService::Listen() {
  return GameLoop().On(FrameLoop::Stage::INPUT, LookAtKeys);
}

void HardKeyInputService::SetEnabled(bool isEnabled) {
  LoopState<BackKey>().isEnabled = isEnabled;
}

void HardKeyInputService::Dispatch() {
  BackKey& key = LoopState<BackKey>();
  while (!key.oneShots.empty()) {
    const auto receiver = key.oneShots.back().lock();
    // Removed before the call, so that a callback may register again without its new entry being
    // taken away. Expired receivers are dropped on the way to a living one. The shared pointer
    // keeps the function alive while it runs.
    key.oneShots.pop_back();
    if (receiver) return (*receiver)();
  }
  key.backEvent.Raise();
}

Subscription HardKeyInputService::RegisterBackEvent(std::function<void()> handler) {
  return LoopState<BackKey>().backEvent.Subscribe(std::move(handler));
}

Subscription HardKeyInputService::RegisterOneShot(std::function<void()> onTapHardKeyBackButton) {
  auto& oneShots = LoopState<BackKey>().oneShots;
  // Clears out what callers have let go, so that the list does not grow with dead entries.
  std::erase_if(oneShots, [](const auto& receiver) { return receiver.expired(); });
  auto receiver = std::make_shared<std::function<void()>>(std::move(onTapHardKeyBackButton));
  oneShots.push_back(receiver);
  return receiver;
}

Subscription HardKeyInputService::RegisterClosing(std::function<void()> close) {
  // Made empty first, so that the function can hold a pointer to itself. That pointer is weak,
  // since a strong one would keep the function alive for good.
  const auto receiver = std::make_shared<std::function<void()>>();
  *receiver = [self = std::weak_ptr(receiver), close = std::move(close)] {
    if (!ApplicationLock::IsLocked()) return close();
    // Dispatch has already removed it, so it goes back as the newest. The press is used up and
    // reaches no other handler.
    LoopState<BackKey>().oneShots.push_back(self);
  };
  LoopState<BackKey>().oneShots.push_back(receiver);
  return receiver;
}

void HardKeyInputService::UnregisterAllOneShot() {
  LoopState<BackKey>().oneShots.clear();
}

void CustomURLSchemePublisher::Publish(const std::string& url) {
  LoopState<SchemeUrls>().published.Raise(url);
}

Subscription CustomURLSchemePublisher::Subscribe(std::function<void(const std::string&)> action) {
  return LoopState<SchemeUrls>().published.Subscribe(std::move(action));
}

}  // namespace game
