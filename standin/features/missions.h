// What a player does counts for his missions, for whichever of them asks for it (world/missions.json).
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "standin/names.h"

namespace standin {

class Call;
class Records;
struct Due;

// "challenge" of an online battle; "power_up", "evolve", "buy" ... A word that no mission asks for is remembered all
// the same. A deed is noted where it takes effect, so that each way to do it counts, and counts once: a battle in
// CountBattle, a card's sale in SellCards (cards.cpp), a card that was drawn where the player gets it (gacha.cpp).
void CountMission(Call& call, std::string_view deed, std::int64_t times = 1);

// One that has been fought to its end: "battle" and "win", "event_win", "online_battle", "online_win", "season_battle".
struct FoughtBattle {
  bool hasWon, isOfEvent = false, isOnline = false, isOfSeason = false;
};
void CountBattle(Call& call, const FoughtBattle& battle);

// From that day on, which lies no more than a hundred days back, and before `until`; 0: ever, and now.
std::int64_t CountOf(Records& records, std::int64_t playerId, std::string_view deed, int since = 0, int until = 0);
std::int64_t CountOf(Call& call, std::string_view deed, int since = 0, int until = 0);  // of the caller
std::int64_t CountToday(Call& call, std::string_view deed);

void CountLogin(Call& call);  // once a day

void LeaveMissions(Records& records, std::int64_t playerId);  // what all have done together stays without him

// A reward as the game reads it: with what world/items.json knows about its item.
JsonNode Described(const Call& call, const JsonNode& reward);

// A mission with the link to where its deed is done, unless it has one of its own.
JsonNode WithWay(const JsonNode& mission);

// For the home.
JsonNode MissionInfo(Call& call);
JsonNode PanelMissionInfo(Call& call);  // missing while no board runs
double EndOfPanelBoard(Call& call);     // 0 while none runs
void SendRestOfPanelBoard(Call& call);  // what he has reached there and not opened

void AddEndedMissions(Call& call, std::vector<Due>& due);  // settling.h
JsonNode GiftBoxInfo(Call& call);

}  // namespace standin
