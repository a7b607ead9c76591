// While it lives, no invitation to a battle arrives. A screen that spends cards holds one until the player has seen
// what has come of it, and drops it when he leaves.
#pragma once

#include "game/ui/frame/screen_operations.h"

namespace game {

struct InvitationPause {
  InvitationPause() { DisconnectPvP(); }
  InvitationPause(const InvitationPause&) = delete;
  ~InvitationPause() { ConnectPvP(); }
};

}  // namespace game
