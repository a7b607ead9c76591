#include "game/screens/tournaments/tournament_screens.h"
#include "game/ui/frame/screen_table.h"

namespace game {

ScreenPtr MakeCustomBattleSearch(DisplayObjectContainer& /*container*/, CustomBattleInfoPtr /*info*/,
                                 CustomBattleReservations /*reservations*/) {
  Screens::Refuse(Content::CUSTOM_BATTLE_SEARCH);
  return nullptr;
}

}  // namespace game
