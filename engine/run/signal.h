// Callbacks that end with whoever asked for them.
#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace engine {

// Keeps a callback registered: dropping it ends the registration.
using Subscription = std::shared_ptr<void>;

class Signal {
 public:
  [[nodiscard]] Subscription Subscribe(std::function<void()> callback);
  // Calls everyone in order of subscription. Who subscribes meanwhile waits for the next time; who leaves is skipped.
  // What a callback throws is reported, and the others are still called.
  void Raise();

 private:
  std::vector<std::weak_ptr<std::function<void()>>> callbacks_;
  bool isRaising_ = false;
};

}  // namespace engine
