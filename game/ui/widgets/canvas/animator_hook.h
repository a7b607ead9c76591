// What the animations of a template report: short messages such as "shown".
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/animator.h"
#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

// Beside the animator.
class AnimatorHook : public Component, public AnimatorReceiver {
 public:
  using Action = std::function<void(const std::string& message)>;
  // Told of every message, in the order in which they asked.
  [[nodiscard]] Subscription AddAction(Action action);
  // Called after those, each for its own message.
  std::map<std::string, std::function<void()>> eventMap;

  // For animations that carry a value: set the animator's parameter of that name.
  void SetParamTarget(std::string target) { targetParam_ = std::move(target); }
  void SetFloat(float value) { Object().GetOrAddComponent<Animator>().SetFloat(targetParam_, value); }
  void SetInteger(int value) { SetFloat(static_cast<float>(value)); }
  void SetBool(bool value) { SetFloat(value ? 1 : 0); }

  void OnAnimatorEvent(const std::string& message) override;

 private:
  std::string targetParam_;
  std::vector<std::weak_ptr<Action>> actions_;
};

// Lets routines wait for a message. It hears nothing that comes before the wait.
class AnimatorHookListener {
 public:
  explicit AnimatorHookListener(AnimatorHook& hook) : hook_(&hook) {}

  // Ends after the message, with a new wait, and when the hook is gone: then nothing will come any more.
  Steps ListenMessage(std::string message);

 private:
  Handle<AnimatorHook> hook_;
  std::shared_ptr<bool> waits_ = std::make_shared<bool>();  // of the last wait
};

}  // namespace game
