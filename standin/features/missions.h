// What a player does counts for his missions, for whichever of them asks for it (world/missions.json).
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/json.h"
#include "standin/names.h"

namespace standin {

class Call;
class Records;

// "battle", "win" and "online_battle"; "challenge" of an online battle; "draw" for each card that is drawn, "power_up",
// "evolve", "buy" ... A word that no mission asks for is remembered all the same.
void CountMission(Call& call, std::string_view deed, std::int64_t times = 1);

// Since that day's beginning, which lies no more than a hundred days back; 0: ever.
std::int64_t CountOf(Records& records, std::int64_t playerId, std::string_view deed, std::int64_t since = 0);
std::int64_t CountOf(Call& call, std::string_view deed, std::int64_t since = 0);  // of the caller

// A reward as the game reads it: with what world/items.json knows about its item.
JsonNode Described(const Call& call, const JsonNode& reward);

// For the home.
JsonNode MissionInfo(Call& call);
JsonNode PanelMissionInfo(Call& call);  // missing while no board runs
JsonNode GiftBoxInfo(Call& call);

}  // namespace standin
