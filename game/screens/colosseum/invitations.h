// Partners by invitation: the screens that the search's top opens.
#pragma once

#include "game/models/modes/colosseum.h"
#include "game/models/modes/tag_colosseum.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

using TagInfo = std::shared_ptr<TagColosseumInfoModel>;

// Those who have invited the player, and those whom he has.
ScreenPtr MakeTagReceiveList(DisplayObjectContainer& container, const ColosseumAreaModel& colosseum, TagInfo info);
ScreenPtr MakeTagRequestList(DisplayObjectContainer& container, const ColosseumAreaModel& colosseum, TagInfo info);

// As many as he may still invite.
ScreenPtr MakeTagFriendList(DisplayObjectContainer& container, const ColosseumAreaModel& colosseum, int restCount);
ScreenPtr MakeTagPlayerIdSearch(DisplayObjectContainer& container, const ColosseumAreaModel& colosseum, int restCount);

}  // namespace game
