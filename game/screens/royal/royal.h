// The royal battle: its top with decks, stock challenges and reports, its ranking, and how a term has ended.
#pragma once

namespace game {

void RegisterRoyalBattleScreens();
void RegisterRoyalBattleResult();  // a part of them

}  // namespace game
