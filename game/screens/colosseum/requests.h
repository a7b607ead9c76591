// How the requests of a tag colosseum end, and the base of the screens on the way to a partner.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "game/models/modes/tag_colosseum.h"
#include "game/services/server/api_request.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

class Alert;

// What the server or the network has refused; nothing when all went well.
Task<std::optional<APIError>> ErrorOf(Task<> work);

class AbstractTagSearchViewController : public AppViewController {
 protected:
  // Where the player finds himself when a request has ended.
  enum class Way { DONE, STAY, GONE, BACK, TO_COLOSSEUM };  // GONE: he stays, and the other player is not to be had
  struct Refusal {
    APIStatus status;
    Way way;
    std::function<Alert&()> alert{};  // in place of that of all errors
  };
  using Refusals = std::vector<Refusal>;

  AbstractTagSearchViewController(DisplayObjectContainer& container, game::Content content, std::string title);

  // Under the lock. He reads why it was refused, and is led there. Whoever has a partner already is always led to the
  // colosseum.
  Task<Way> Follow(Task<> work, Refusals refusals, Way otherwise);

  void ReturnToColosseum(const std::string& tab = "");
  void ShowPlayer(const UserModel& player) const;
};

}  // namespace game
