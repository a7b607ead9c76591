/*
 * Passes one cancellation from a source to the tokens and callbacks that share its state. A token
 * made by default has no state and takes no callbacks.
 */
#include "engine/run/cancellation.h"

#include "engine/run/frame_parts.h"

namespace engine {

struct CancellationState {
  bool isCancelled = false;
  Signal cancelled;

  void Cancel() {
    // Set before the callbacks run, so a second call, even from one of them, raises nothing.
    if (std::exchange(isCancelled, true)) return;
    cancelled.Raise();
  }
};

bool CancellationToken::IsCancelled() const {
  return state_ && state_->isCancelled;
}

Subscription CancellationToken::OnCancel(std::function<void()> callback) const {
  if (!state_) return nullptr;
  if (!state_->isCancelled) return state_->cancelled.Subscribe(std::move(callback));
  callback();
  return nullptr;
}

CancellationSource::CancellationSource() : state_(std::make_shared<CancellationState>()) {}

CancellationToken CancellationSource::Token() const {
  CancellationToken token;
  token.state_ = state_;
  return token;
}

bool CancellationSource::IsCancelled() const {
  return state_->isCancelled;
}

void CancellationSource::Cancel() {
  // Keeps the state alive while callbacks run, even if one of them destroys this source.
  auto kept = state_;
  kept->Cancel();
}

void CancellationSource::CancelAfter(float seconds) {
  // Held weakly: a pending time-out does not prolong the state's life.
  LoopParts().tasks.CallLater(seconds, [state = std::weak_ptr(state_)] {
    if (auto kept = state.lock()) kept->Cancel();
  });
}

}  // namespace engine
