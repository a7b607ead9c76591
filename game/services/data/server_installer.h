// Joins the server client to the rest of the program.
#pragma once

#include "engine/run/container.h"
#include "game/services/server/server_settings.h"

namespace game {

// Once at the start, with a platform and a data directory. Afterwards requests go out with the user's session, keep the
// card master current, and carry the logs. Binds the platform's HttpTransport, the masters (MasterInstaller) and the
// IMoveScoringService into the container, which must outlive the requests, and starts the platform's SDK: when that
// refuses, the program quits.
void StartServerClient(Container& container, const ServerSettings& settings);

}  // namespace game
