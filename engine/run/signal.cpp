/*
 * Keeps callbacks weakly and calls those whose subscription still lives.
 */
#include "engine/run/signal.h"

#include <utility>

#include "engine/base/crash_report.h"

namespace engine {

Subscription Signal::Subscribe(std::function<void()> callback) {
  // Nothing is erased during a raise: Raise walks by index and would miss what moved up.
  std::erase_if(callbacks_, [this](const auto& known) { return !isRaising_ && known.expired(); });
  auto kept = std::make_shared<std::function<void()>>(std::move(callback));
  callbacks_.push_back(kept);
  return kept;
}

void Signal::Raise() {
  bool wasRaising = std::exchange(isRaising_, true);
  size_t count = callbacks_.size();
  for (size_t i = 0; i < count; ++i) {
    // Keeps the callback alive even if it drops its own subscription while it runs.
    auto callback = callbacks_[i].lock();
    if (!callback) continue;
    try {
      (*callback)();
    } catch (...) {
      ReportException(std::current_exception());
    }
  }
  isRaising_ = wasRaising;
}

}  // namespace engine
