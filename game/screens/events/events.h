// Films and pictures of events, which the home, battles and web pages show over the whole screen.
#pragma once

namespace game {

void RegisterEventShows();

}  // namespace game
