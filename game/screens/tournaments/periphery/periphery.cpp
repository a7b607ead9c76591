/*
 * Both factories ignore their arguments, report the refused content through Screens::Refuse and
 * return a null ScreenPtr, which a caller must expect.
 */
#include "game/screens/tournaments/tournament_screens.h"
#include "game/ui/frame/screen_table.h"

namespace game {

ScreenPtr MakeCustomBattleChallenges(DisplayObjectContainer& /*container*/, Rectangle /*contentRect*/) {
  Screens::Refuse("CHALLENGES");
  return nullptr;
}

ScreenPtr MakeCustomBattleCreateEvent(DisplayObjectContainer& /*container*/, std::string /*eventId*/) {
  Screens::Refuse(Content::CUSTOM_BATTLE_CREATE_EVEMT);
  return nullptr;
}

}  // namespace game
