// Tells the player, one after another, of the notices that an answer has brought, and has the features announce what
// their last seasons have brought him (season_result.h).
#pragma once

#include <optional>

#include "engine/run/object.h"
#include "engine/run/task.h"
#include "game/definitions/rewards/result_messages.h"

namespace game {
class Alert;
}

namespace game::ResultMessagesController {

// First applies them to the user. It ends early with the link that the player chooses. Where there was something to
// tell, the lock is off afterwards.
Task<std::optional<ResultMessageCallbackInfo>> Present(ResultMessageListModel list);

Task<Handle<Alert>> OpenResultMessage(ResultMessageModel message);  // one alone, as it is told above

}  // namespace game::ResultMessagesController
