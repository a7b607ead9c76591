// What a finished ready room leaves for its battle: the session (PvP::Instance()), the BattleContext, and the opponent.
#pragma once

#include <cstdint>

#include "engine/run/task.h"
#include "game/services/online/ready/ready_events.h"

namespace game::MainBattleBridge {

void SetBattleInfo(const PvPReadyCompleteEventArgs& room, const AbstractPvPReadyInfoModel& readyInfo);
// Without decks: each game of the series has its own.
void SetRoyalBattleInfo(const RoyalBattleReadyCompleteEventArgs& room, const AbstractPvPReadyInfoModel& readyInfo);
void SetRoyalBattleDecks(const CardDeckModel& own, const CardDeckModel& opponents);  // corrected for that game

PvPOpponentPtr& PvPOpponent();  // as he was matched; null outside online battles
// For a battle that was left unfinished: asks for him unless he is known. Null when the server does not tell.
Task<PvPOpponentPtr> GetOpponentInfo(std::uint64_t userId, bool isNPC);

}  // namespace game::MainBattleBridge
