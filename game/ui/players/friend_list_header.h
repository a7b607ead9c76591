// What lists of friends have above them: the choice of the protected ones, of the order, and the search for a name.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/models/profile/friends.h"

namespace game {

class BoxHeader;

namespace FriendListHeaderView {

// It needs LinkageSWF::MAIN_ASSETS and CARD_BOX. `searched` hears each change of the name, `searchShown` when its field
// opens or closes, which changes the header's height.
std::shared_ptr<BoxHeader> Create(std::function<void()> protectedOnly, std::function<void()> sort,
                                  std::function<void(const std::string&)> searched,
                                  std::function<void(bool)> searchShown);

}  // namespace FriendListHeaderView

void PresentFriendSortMenu(FriendSort active, std::function<void(FriendSort)> chosen);

}  // namespace game
