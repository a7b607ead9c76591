// The small menus in which a player settles the rules of a tournament, or the conditions of a search for one. Each lies
// on the modal layer and is gone when it answers; the present value again is no answer. Wrap what they call in
// WhileAlive.
#pragma once

#include "game/models/modes/custom_battle_input.h"

namespace game::CustomBattleMenus {

template <class Value>
using Chosen = std::function<void(Value)>;

void PresentBattleDuration(const std::vector<int>& minutes, int active, Chosen<int> chosen);  // 0: any
void PresentEntryDuration(const std::vector<int>& minutes, int active, Chosen<int> chosen);
void PresentBattleCount(int active, int least, int most, Chosen<int> chosen);      // 0 stands for no limit
void PresentDeckCost(std::optional<int> noLimit, int active, Chosen<int> chosen);  // the cost that stands for none
void PresentReserveDate(const CustomBattleReserveTimeService& times, Chosen<int> chosen);  // its index
void PresentReserveHour(const CustomBattleReserveTimeService& times, Chosen<int> chosen);
void PresentReserveMinute(const CustomBattleReserveTimeService& times, Chosen<int> chosen);

void PresentAllowJoinAfterStart(std::optional<bool> active, Chosen<std::optional<bool>> chosen);
void PresentBetType(CustomBattleBetType active, Chosen<CustomBattleBetType> chosen);
void PresentCardLimitation(CustomBattleCardLimitation active, Chosen<CustomBattleCardLimitation> chosen);
void PresentConcept(const std::vector<CustomBattleConceptModel>& concepts, const CustomBattleConceptId& active,
                    Chosen<CustomBattleConceptId> chosen);  // an empty one: any
void PresentEntryRemain(CustomBattleRemainMinutes active, Chosen<CustomBattleRemainMinutes> chosen);
void PresentUserNum(const std::vector<int>& steps, int active, Chosen<int> chosen);

// These two answer with the present choice, too. Of the types of deck none stands for any.
void PresentDeckTypes(const std::vector<DeckType>& active, Chosen<std::vector<DeckType>> chosen);
// Kinds of deck that are not choosable say why.
void PresentDeckKind(bool isReservation, const std::string& gloryModeMessage, const std::vector<DeckKind>& choosable,
                     DeckKind active, Chosen<DeckKind> chosen);
std::vector<DeckKind> FilterUsableDeckKinds(bool isReservation, std::vector<DeckKind> kinds);

// What the fields and the menus say alike.
std::string MinutesText(int minutes);  // "60分"
std::string DateText(const DateTime& date);
std::string TimeText(int value, std::string_view unit);  // "07時"

}  // namespace game::CustomBattleMenus
