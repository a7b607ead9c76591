// What other features open of the card box with arguments, as entries of the table of screens.
#pragma once

namespace game {

struct GloryModeSkillBadgeScreen {
  int tab = 0;  // 1: the cards that are banned
};

}  // namespace game
