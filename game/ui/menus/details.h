// What tells more about one thing, opened from anywhere: the flows that features offer for it, and which of them fits a
// reward. Each flow calls `closed`, if there is one, when the player is back.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "game/definitions/rewards/rewards.h"

namespace game {

class AppViewController;

struct ReferenceCardDetailFlow {  // as the catalogue shows it
  std::string cardId;
  std::function<void()> closed{};
};

struct OtherCardDetailFlow {  // a card that is not the player's
  MetaCard card;
  std::function<void()> closed{};
};

struct PossessionCardDetailFlow {  // one of his own, which he can protect; there is no menu
  MetaCard card;
  std::function<void(const MetaCard& card)> closed{};  // with a copy as it is now
};

struct TagDetailFlow {
  std::string tagId;
  std::function<void()> closed{};
  std::optional<std::uint64_t> userId{};                       // whose it is; none: the player's own
  std::function<void(int achievementId)> achievementChosen{};  // after `closed`; without it none is offered
};

struct PlayerInfoFlow {
  std::uint64_t userId;
  std::string contentKey;  // where it was opened, for the server's statistics
  std::function<void()> closed{};
};

struct ProfileCardItemDetailFlow {
  std::string category, itemId;
  std::function<void()> closed{};
};

struct MovieFlow {
  std::string url;
  bool showsControls;
  std::function<void()> closed{};
};

namespace RewardDetailViewControllerFactory {
void Present(const ImmutableRewardModel& reward, AppViewController& controller);  // nothing for one without a page
}

}  // namespace game
