// The stamps of online battles: which of them lie on the pages that a battle offers, and in which order.
#pragma once

namespace game {

void RegisterStampScreens();

}  // namespace game
