// Which deck the player chose last, as this device remembers it, and which one a screen shows first.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "game/models/decks/deck_validation.h"

namespace game {

class DeckStore;

namespace LastUseDeckService {

bool SaveLastUseDeckNo(const CardDeckListModel& list, int deckNo);  // false when it has no such deck
void SaveLastUseDeckNo(DeckKind kind, std::optional<int> groupNo, int deckNo);

// The deck last chosen, else the one that last fought, else the first that is usable, else the first.
int GetDeckNo(const CardDeckListModel& list, const IDeckUsableSpecification& specification);
int GetLastDeckNo(const CardDeckListModel& list, const IDeckUsableSpecification& specification);  // of trial decks too
int GetLastUseTrialDeckNo(const CardDeckListModel* trialList);                                    // 0 without any

void SaveLastBattleDeckNo(const CardDeckModel& deck, std::optional<int> groupNo = std::nullopt);
int RestoreBattleLastUseDeckNo(DeckKind kind, std::optional<int> groupNo = std::nullopt);
void SaveRoyalBattleDeckGroupNo(int groupNo);
int RestoreRoyalBattleDeckGroupNo();

}  // namespace LastUseDeckService

// A trial deck is new until it has been chosen.
namespace TrialDeckService {

double GetTrialDeckListDisplayTime();
void SaveTrialDeckListDisplayTime(double now);
void SaveTrialDeckDisplayTime(double now, std::string_view trialDeckId);
bool IsNewTrialDeck(const CardDeckModel& deck);
bool ExistsNewTrialDeck(const CardDeckListModel* list);
int GetNewTrialDeckNo(const CardDeckListModel* list);  // the oldest new one, else the first; 0 without any

}  // namespace TrialDeckService

namespace FirstDisplayDeckService {

DeckKind GetDisplayDeckKind(const CardDeckListModel* trialList);  // UNKNOWN: the screen's own default
// A trial deck that has come since the player last looked, unless `forceLastDeck`; else the last one.
int GetFirstDisplayDeckNo(const CardDeckListModel& list, const IDeckUsableSpecification& specification,
                          bool forceLastDeck);

}  // namespace FirstDisplayDeckService

// The order in which screens show the kinds. The royal battle moves up once it is recommended to the player.
namespace DeckKindsOrder {

std::vector<DeckKind> AllDeckKinds();
std::vector<DeckKind> ValidAllDeckKinds(const DeckStore& store);  // those that it has

}  // namespace DeckKindsOrder
}  // namespace game
