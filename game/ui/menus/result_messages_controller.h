// Tells the player, one after another, of the notices that an answer has brought, and has the features announce what
// their last seasons have brought him (season_result.h).
#pragma once

#include <optional>

#include "engine/run/object.h"
#include "engine/run/task.h"
#include "game/definitions/rewards/result_messages.h"

namespace game {
class Alert;
class AppViewController;
}  // namespace game

namespace game::ResultMessagesController {

// First applies them to the user. It ends early with the link that the player chooses. Where there was something to
// tell, the lock is off afterwards.
Task<std::optional<ResultMessageCallbackInfo>> Present(ResultMessageListModel list);

// The same on the top of a mode, between two steps under the lock. False: he has followed a link away from there.
Task<bool> PresentAt(const AppViewController& top, ResultMessageListModel list);

Task<Handle<Alert>> OpenResultMessage(ResultMessageModel message);  // one alone, as it is told above

}  // namespace game::ResultMessagesController
