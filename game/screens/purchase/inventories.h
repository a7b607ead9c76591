#pragma once

namespace game {

void RegisterStoreInventories();

}  // namespace game
