/*
 * Passes an animator's messages to its subscribers, then to the entry of eventMap for that
 * message, and lets routines wait for one. The hook holds actions weakly: the Subscription owns
 * the action, and dropping it ends the calls.
 */
#include "game/ui/widgets/canvas/animator_hook.h"

#include <algorithm>

#include "engine/base/crash_report.h"

namespace game {

Subscription AnimatorHook::AddAction(Action action) {
  auto kept = std::make_shared<Action>(std::move(action));
  actions_.push_back(kept);
  return kept;
}

void AnimatorHook::OnAnimatorEvent(const std::string& message) {
  std::erase_if(actions_, [](const auto& action) { return action.expired(); });
  const Handle<AnimatorHook> self = this;
  // A copy is walked because an action may add others or destroy the hook. lock() keeps the
  // running action alive even if it drops its own subscription.
  for (const auto& weak : std::vector(actions_)) {
    const auto action = weak.lock();
    if (!action) continue;
    try {
      (*action)(message);
    } catch (...) {
      ReportException(std::current_exception());
    }
  }
  if (!self) return;  // one of them has destroyed it
  const auto found = eventMap.find(message);
  if (found == eventMap.end()) return;
  const std::function<void()> event = found->second;
  if (event) event();
}

namespace {

Steps Listen(Handle<AnimatorHook> hook, std::string message, std::shared_ptr<bool> waits) {
  if (!hook) co_return;
  // Capturing by reference works because the subscription lives in the same routine as what it
  // refers to.
  const Subscription heard = hook->AddAction([&](const std::string& last) {
    if (last == message) *waits = false;
  });
  while (hook && *waits) co_yield NEXT_FRAME;
}

}  // namespace

Steps AnimatorHookListener::ListenMessage(std::string message) {
  *waits_ = false;
  // The earlier routine holds the old flag, now false, and ends; the new one needs a flag of its
  // own.
  waits_ = std::make_shared<bool>(true);
  return Listen(hook_, std::move(message), waits_);
}

}  // namespace game
