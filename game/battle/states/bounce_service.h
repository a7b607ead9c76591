// Pieces that go back into a hand: which bounce skills fire. The hand always keeps to its size.
#pragma once

#include "game/battle/fwd.h"
#include "game/battle/states/action_infos.h"

namespace game::BounceService {

// Queues the bounce skill of the card whose combo has fired or whose time is over.
void FindAndSet(BounceType type, const Skill& skill, RoutingVisitor& routing);

// Fires what is queued.
void Invoke(BounceType type, RoutingVisitor& routing);

// Whether a flipped piece may go back into the hand of the side that is not acting.
bool IsInvokableFlipBounce(const ModelVisitor& mVisitor, const Skill& skill);

}  // namespace game::BounceService
