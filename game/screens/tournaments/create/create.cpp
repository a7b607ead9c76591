/*
 * Turns both requests away through Screens::Refuse: the create screen comes back as a null
 * ScreenPtr, and the friend list passes on a callback that calls closed with an empty argument.
 */
#include "game/screens/tournaments/tournament_screens.h"
#include "game/ui/frame/screen_table.h"

namespace game {

ScreenPtr MakeCustomBattleCreate(DisplayObjectContainer& /*container*/, CustomBattleInfoPtr /*info*/,
                                 CustomBattleReservations /*reservations*/) {
  Screens::Refuse(Content::CUSTOM_BATTLE_CREATE);
  return nullptr;
}

void PresentCustomBattleInviteFriendList(AppViewController& /*from*/, InviteFriendsArguments arguments) {
  Screens::Refuse(Content::CUSTOM_BATTLE_INVITE_LIST, [closed = arguments.closed] { closed({}); });
}

}  // namespace game
