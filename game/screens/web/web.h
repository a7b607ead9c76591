// The web pages inside the game. Others open them with PresentModalWebViewController.
#pragma once

namespace game {

void RegisterWebScreens();  // in the table of screens

}  // namespace game
