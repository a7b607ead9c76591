// What other features ask of the season match.
#pragma once

#include "standin/call.h"
#include "standin/standings.h"

namespace standin {

void EnterSeason(Call& call);  // it begins for him as things stand then, whatever a clock that is wrong brings later
// As others meet him: with his classes and his streak.
void AddClass(Records& call, std::int64_t playerId, JsonNode json);
JsonNode ClassMatchStatusOf(Call& call);            // of the caller
void RequireSeason(Call& call, bool isGloryMode);   // refuses a search that is not of this day
void AddSeason(Call& call, JsonNode json);          // the present one, for the versus menu
JsonNode SeasonRuleOf(const Records& records);      // of the day: how it corrects HP and ATK, in both modes
void TellLastSeason(Call& call, JsonNode& answer);  // once, after its end
// Adds to the answer what the battle has changed; nothing for one of another type than CM and GM.
// With the mode's deck of that number.
void RecordRankedBattle(Call& call, std::string_view type, int deckNo, bool hasWon, JsonNode& answer);

JsonNode GloryStandingOf(Records& call, std::int64_t playerId);  // before a battle: how his challenge stands
Honours ClassMatchHonoursOf(Records& call, std::int64_t playerId);
Honours GloryHonoursOf(Records& call, std::int64_t playerId);

bool HasReachedClass(Call& call, std::string_view id);    // the caller, in this season or in the last one
int ClassesReachedFrom(Call& call, std::string_view id);  // by the caller, in any season: that one and those above it
JsonNode DeckMastersOf(Call& call);  // the types of decks with which the caller has ever won often enough in a season

// Adds a battle to a record by types of decks, as reports tell it: to the total and to that of the caller's deck.
void CountByDeckType(Call& call, BattleRecord& record, const std::string& deckKind, int deckNo, bool hasWon);

}  // namespace standin
