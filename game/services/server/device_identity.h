// Who this device is: the uuid and salt with which the next login asks. Nobody else keeps an answer to that, for an
// account can be moved here, or deleted, while an older session is still in use.
#pragma once

#include "game/definitions/app/session.h"

namespace game::DeviceIdentity {

// Nothing but uuid and salt; neither on a new device. What the protected storage has lost, the last session may know.
ImmutableSessionModel Current();

// It had an account, and nobody here knows which. Asking for a new one would take the place of his.
bool IsLost();

}  // namespace game::DeviceIdentity
