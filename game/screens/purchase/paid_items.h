#pragma once

namespace game {

void RegisterPaidItems();

}  // namespace game
