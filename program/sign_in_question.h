// A provider has a page on which the player signs in. On a desktop the game asks in its place.
#pragma once

namespace program {

// From here on each sign-in asks him for his name there and his word. Before, everybody is the same person there.
void AskWhoSignsIn();

}  // namespace program
