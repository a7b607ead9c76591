// The back key of the device; on a desk it is Escape.
//
// A press goes to the newest one-shot receiver alone, which is then forgotten; without one it goes to all ordinary
// handlers. Both stay registered as long as their subscription is held.
#pragma once

#include <functional>
#include <string>

#include "engine/run/signal.h"
#include "game/base/names.h"

namespace game {

namespace HardKeyInputService {

// Looks at the keys in every frame, as long as the subscription is held. A release is passed on in the next frame.
[[nodiscard]] Subscription Listen();
void SetEnabled(bool isEnabled);
void Dispatch();  // one press, now

[[nodiscard]] Subscription RegisterBackEvent(std::function<void()> handler);
// Who wants the next press as well registers again from the callback.
[[nodiscard]] Subscription RegisterOneShot(std::function<void()> onTapHardKeyBackButton);
// The same for what the key closes: while the lock is on nothing happens, and it goes on waiting.
[[nodiscard]] Subscription RegisterClosing(std::function<void()> close);
void UnregisterAllOneShot();

}  // namespace HardKeyInputService

// Addresses of the program's own scheme, by which other programs call it.
namespace CustomURLSchemePublisher {

void Publish(const std::string& url);
[[nodiscard]] Subscription Subscribe(std::function<void(const std::string& url)> action);

}  // namespace CustomURLSchemePublisher
}  // namespace game
