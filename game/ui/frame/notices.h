// How the player hears that something has gone wrong. Each of these ends the lock.
#pragma once

#include <exception>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

struct APIError;

// A bundle that a screen needs could not be had.
struct DownloadException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

Task<> Tell(std::optional<std::string> title, const std::string& message);  // ends when the alert is closed

// Ends when the alert is closed; never when the alert itself leads out of the screen or the program.
Task<> TellAPIError(const APIError& error, std::string buttonLabel = "閉じる");

// When a request has left it in doubt what the player owns (game/services/data/paying.h), it is fetched anew under the
// lock. If that fails he is told, and the next refresh tries again.
Task<> SettlePossessions();

// The alert that suits an exception: of a request, a closed feature or a download. Any other is a fault of ours, and
// is reported too. Then possessions are settled, before `closed`.
void ShowFailure(const std::exception_ptr& failure, std::function<void()> closed = nullptr);

// Waits for the work, and does that if it fails. For a request that may have taken effect all the same, `closed` asks
// how things stand.
Task<> ShowFailureOf(Task<> work, std::function<void()> closed);

}  // namespace game
