#include "game/screens/friends/friends.h"

#include "game/definitions/app/screens/friends.h"
#include "game/screens/friends/friend_tables.h"

namespace game {

void RegisterFriendScreens() {
  Screens::Register(Content::FRIEND_LIST, MakeFriendList);
  Screens::Register(Content::FRIEND_REQUEST_LIST, MakeFriendRequestList);
  // The menu's "戦友申請" begins with the search, too.
  Screens::Register(Content::FRIEND_APPLY, MakeFriendSearch);
}

}  // namespace game
