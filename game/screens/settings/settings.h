// What concerns the player's account and his device: settings, his code for events, and the end of the account.
#pragma once

namespace game {

void RegisterSettingsScreens();

}  // namespace game
