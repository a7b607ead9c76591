// Fetches the operator's new messages, at most once a minute, and shows them one after another.
#pragma once

#include <string>

#include "engine/run/task.h"
#include "game/base/names.h"
#include "game/definitions/app/screens.h"

namespace game {

namespace MessagesController {

inline constexpr double MESSAGE_API_INTERVAL = 60000;

// Where the player wants to go from a message: nowhere (UNKNOWN), to FRIEND_REQUEST_LIST, to a WEBVIEW of the address
// in the options, or along the link in them (OTHERS).
struct Outcome {
  game::Content::Name Content{};
  std::string Options{};
};

bool ValidMessageAPICallTime();
// Their rewards are taken even when they are not shown. A failed request ends it quietly.
Task<Outcome> Run(bool skipMessageDisplay);

void RegisterFlow();  // that of the home, which also goes where the outcome says

}  // namespace MessagesController

}  // namespace game
