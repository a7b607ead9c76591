#include "game/services/data/user_manager.h"

#include "engine/run/loop_state.h"

namespace game {

UserManager& UserManager::Instance() {
  return LoopState<UserManager>();
}

}  // namespace game
