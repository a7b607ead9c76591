// A signal that carries values.
//
//   SignalOf<bool> shown;
//   subscription_ = shown.Subscribe([this](bool isShown) { ... });
//   shown.Raise(true);
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/crash_report.h"
#include "engine/run/signal.h"
#include "game/base/names.h"

namespace game {

template <class... Values>
class SignalOf {
 public:
  using Handler = std::function<void(Values...)>;

  [[nodiscard]] Subscription Subscribe(Handler handler) {
    std::erase_if(handlers_, [](const auto& known) { return known.expired(); });
    auto kept = std::make_shared<Handler>(std::move(handler));
    handlers_.push_back(kept);
    return kept;
  }

  // In order of subscription. Who subscribes meanwhile waits for the next time; who leaves is skipped. What a handler
  // throws is reported, and the others are still called.
  void Raise(Values... values) const {
    for (const auto& known : std::vector(handlers_)) {
      try {
        if (const auto handler = known.lock()) (*handler)(values...);
      } catch (...) {
        ReportException(std::current_exception());
      }
    }
  }

 private:
  std::vector<std::weak_ptr<Handler>> handlers_;
};

}  // namespace game
