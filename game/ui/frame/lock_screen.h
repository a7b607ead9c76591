// What the player sees of the lock: a sheet that takes all touches, the sign that the program is busy, and during the
// start a footer.
#pragma once

#include <cstdint>
#include <functional>

#include "game/services/app/application_lock.h"

namespace engine {
class DisplayObjectContainer;
}

namespace game::ApplicationLock {

inline constexpr float CAMERA_DEPTH = 98;  // above every screen, below the alerts

// Once, when the shipped artwork is loaded. It stays across all scenes.
void CreateScreen();
DisplayObjectContainer& AlertLayer();  // for vector views that stay usable under the lock

// Tells the stages of the start; without a player it stays empty.
void ShowFooter(std::uint64_t userId, std::function<void()> contactAction, std::function<void()> cacheAction);
void HideFooter();

}  // namespace game::ApplicationLock
