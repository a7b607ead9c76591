// For whatever would add cards to a box that is full.
#pragma once

#include <functional>

namespace game::MaxBoxSlotAlertController {

// Tells the counts and offers the ways out. `boxExpanded` is called once; `buttonChosen` gets the index of
// MaxBoxSlotAlert as soon as the choice has been acted on.
void Confirm(std::function<void(bool isExpanded)> boxExpanded, std::function<void(int index)> buttonChosen = nullptr);

}  // namespace game::MaxBoxSlotAlertController
