// Spending money, and spending star pieces at once: for stamina, room for cards, and another try of a lost battle.
#pragma once

namespace game {

void RegisterPurchaseScreens();

}  // namespace game
