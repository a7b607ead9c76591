// Lets a task wait for a callback, such as the button of an alert.
//
//   CallbackAwaiter<Choice> chosen;
//   Show(alert, [&](Choice choice) { chosen.OnCompleted(choice); });
//   Task<Choice> waiting = chosen.CallbackAsync(token);
//   Choice choice = co_await waiting;
//
// A callback counts only while someone waits: begin to wait before it can come.
#pragma once

#include <optional>
#include <utility>

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

template <class T = void>
class CallbackAwaiter {
 public:
  // Ends with the next call of OnCompleted. A wait begun before this one can no longer end that way.
  Task<T> CallbackAsync(CancellationToken token) {
    pending_.emplace();
    return WithToken(pending_->GetTask(), std::move(token));
  }

  template <class... Result>
  void OnCompleted(Result&&... result) {
    if (auto pending = std::exchange(pending_, std::nullopt)) pending->SetResult(std::forward<Result>(result)...);
  }

 private:
  std::optional<CompletionSource<T>> pending_;
};

}  // namespace game
