// How work in progress learns that nobody wants it any more.
#pragma once

#include <exception>
#include <functional>
#include <memory>

#include "engine/run/signal.h"

namespace engine {

// Raised at the await whose token is cancelled. It ends a task quietly: nobody reports it.
class Cancelled : public std::exception {
 public:
  const char* what() const noexcept override { return "cancelled"; }
};

struct CancellationState;

class CancellationToken {
 public:
  CancellationToken() = default;  // is never cancelled
  bool IsCancelled() const;
  // Called once, at the cancellation, or at once if that has been. Ends with the subscription.
  [[nodiscard]] Subscription OnCancel(std::function<void()> callback) const;

 private:
  friend class CancellationSource;
  std::shared_ptr<CancellationState> state_;
};

class CancellationSource {
 public:
  CancellationSource();
  CancellationToken Token() const;
  bool IsCancelled() const;
  void Cancel();
  void CancelAfter(float seconds);  // of game time: a time-out

 private:
  std::shared_ptr<CancellationState> state_;
};

}  // namespace engine
