// What the colosseum's screen opens: the cards to lend and to ask for, and the search for a partner.
#pragma once

#include <functional>
#include <optional>

#include "game/models/modes/rental_lend.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

// Each is a modal. `closed` hears whether the server has taken a change, or may have: what was shown is out of date.
using RentalPickerClosed = std::function<void(bool isChanged)>;
void PresentRentalLend(const std::string& colosseumId, const RentalInfoModel& info, RentalPickerClosed closed);
void PresentRentalRequest(const std::string& colosseumId, const RentalInfoModel& info, RentalPickerClosed closed);

ScreenPtr MakeTagSearchTop(DisplayObjectContainer& container, std::shared_ptr<const ColosseumAreaModel> colosseum);

}  // namespace game
