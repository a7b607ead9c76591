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

// Makes a pair with that player. Of a request whose answer was lost the next attempt hears that there is a pair
// already: it may be this one.
Task<> SendForPartner(APIRequest request, std::string colosseumId, std::uint64_t partnerId);
Task<bool> IsPartner(std::string colosseumId, std::uint64_t userId);  // as the server has it

class AbstractTagSearchViewController : public AppViewController {
 protected:
  // Where the player finds himself when a request has ended.
  // GONE: he stays, and the other player is not to be had. A refusal is DONE when it says that what he asks for holds
  // already: then the answer to an earlier attempt was lost.
  enum class Way { DONE, STAY, GONE, BACK, TO_COLOSSEUM };
  struct Refusal {
    APIStatus status;
    Way way;
    std::function<Alert&()> alert{};  // in place of that of all errors
  };
  using Refusals = std::vector<Refusal>;

  AbstractTagSearchViewController(DisplayObjectContainer& container, game::Content::Name content, std::string title);

  // Under the lock. He reads why it was refused, and is led there. Whoever has a partner already is always led to the
  // colosseum.
  Task<Way> Follow(Task<> work, Refusals refusals, Way otherwise);

  void ReturnToColosseum(const std::string& tab = "");
  void ShowPlayer(const UserModel& player) const;
};

}  // namespace game
