/*
 * Remembers which deck the player last chose, which one last fought and when trial decks were
 * displayed, and works out from that the deck to show first. The choice is kept in UserPrefs, by
 * number for ordinary decks and by id for trial decks; the last fight and the display times are in
 * the UserCache. GetFirstDisplayDeckNo looks for a newly come trial deck and falls back on
 * LastUseDeckService.
 */
#include "game/services/data/deck_choices.h"

#include <algorithm>

#include "engine/run/loop_state.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_store.h"
#include "game/services/app/app_cache.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/server/api_clock.h"

namespace game {
namespace {

constexpr std::string_view BATTLE_DECKS = "last_battle_deck", GROUPS = "last_deck_group_no", TRIAL_DECKS = "TRIAL_DECK";
constexpr std::string_view TRIAL_LIST_TIME = "trial_deck_list_display_time";

// For ROYAL_BATTLE and group 2 the key is "ROYAL_BATTLE_2", without a group "ROYAL_BATTLE".
// Renaming an enumerator thus loses what devices have saved under it.
std::string SavedKey(DeckKind kind, std::optional<int> groupNo = std::nullopt) {
  return std::string(EnumName(kind)) + (groupNo ? "_" + NumberText(*groupNo) : "");
}

bool IsTrialList(const CardDeckListModel* list) {
  return list && DeckDefinition::IsTrialDeck(list->Kind());
}

int FirstNoOf(const CardDeckListModel& list, int withoutDecks) {
  return list.DeckCount() > 0 ? list.DeckAtIndex(0)->No : withoutDecks;
}

// Of the new trial decks that have come after `time`, the one that came first.
CardDeck OldestNewDeck(const CardDeckListModel& list, double time) {
  // Stays null if no deck fits. With new decks from 100, 300 and 200 and a `time` of 150, the one
  // from 200 wins. Of two with the same FromTime the first in the list stays.
  CardDeck oldest;
  for (const CardDeck& deck : list.AllDecks()) {
    if (TrialDeckService::IsNewTrialDeck(*deck) && deck->FromTime > time &&
        (!oldest || deck->FromTime < oldest->FromTime))
      oldest = deck;
  }
  return oldest;
}

}  // namespace

namespace LastUseDeckService {

bool SaveLastUseDeckNo(const CardDeckListModel& list, int deckNo) {
  const CardDeck deck = list.DeckByNo(deckNo);
  if (!deck) return false;
  if (IsTrialList(&list))
    UserPrefs::SaveLastUseTrialDeckId(deck->TrialDeckId);
  else
    SaveLastUseDeckNo(list.Kind(), list.GroupNo(), deckNo);
  // Saved for GetDisplayDeckKind. The overload that takes a kind leaves this setting alone.
  UserPrefs::SaveLastUseDeckKind(list.Kind());
  return true;
}

void SaveLastUseDeckNo(DeckKind kind, std::optional<int> groupNo, int deckNo) {
  UserPrefs::SaveLastUseDeckNo(SavedKey(kind, groupNo), deckNo);
}

int GetDeckNo(const CardDeckListModel& list, const IDeckUsableSpecification& specification) {
  // The last choice comes before the last fight. A saved number whose slot is empty by now is
  // passed over.
  for (int no : {UserPrefs::GetLastUseDeckNo(SavedKey(list.Kind(), list.GroupNo())),
                 RestoreBattleLastUseDeckNo(list.Kind(), list.GroupNo())}) {
    if (!list.IsEmptyDeckNo(no)) return no;
  }
  const CardDeck usable = specification.GetUsableDeck(list);
  // With no usable deck the first one is taken, and number 1 if the list is empty.
  return usable ? usable->No : FirstNoOf(list, 1);
}

int GetLastDeckNo(const CardDeckListModel& list, const IDeckUsableSpecification& specification) {
  // GetLastUseTrialDeckNo gives 0 for an empty list, which max raises to 1.
  return IsTrialList(&list) ? std::max(GetLastUseTrialDeckNo(&list), 1) : GetDeckNo(list, specification);
}

int GetLastUseTrialDeckNo(const CardDeckListModel* trialList) {
  if (!IsTrialList(trialList)) return 0;
  const std::optional<std::string> chosen = UserPrefs::GetLastUseTrialDeckId();
  // With no saved id nothing matches, and the deck that last fought is tried next.
  for (const CardDeck& deck : trialList->AllDecks()) {
    if (deck->TrialDeckId == chosen) return deck->No;
  }
  const int fought = RestoreBattleLastUseDeckNo(DeckKind::TRIAL_DECK);
  return trialList->IsEmptyDeckNo(fought) ? FirstNoOf(*trialList, 0) : fought;
}

void SaveLastBattleDeckNo(const CardDeckModel& deck, std::optional<int> groupNo) {
  UserCache::SetDouble(BATTLE_DECKS, SavedKey(deck.Kind(), groupNo), deck.No);
}
int RestoreBattleLastUseDeckNo(DeckKind kind, std::optional<int> groupNo) {
  return UserCache::AsInt(BATTLE_DECKS, SavedKey(kind, groupNo), 1);
}
void SaveRoyalBattleDeckGroupNo(int groupNo) {
  UserCache::SetDouble(GROUPS, SavedKey(DeckKind::ROYAL_BATTLE), groupNo);
}
int RestoreRoyalBattleDeckGroupNo() {
  return UserCache::AsInt(GROUPS, SavedKey(DeckKind::ROYAL_BATTLE), 1);
}

}  // namespace LastUseDeckService

namespace TrialDeckService {

double GetTrialDeckListDisplayTime() {
  return APIClock::Happened(UserCache::GetDouble(TRIAL_DECKS, TRIAL_LIST_TIME));
}
void SaveTrialDeckListDisplayTime(double now) {
  UserCache::SetDouble(TRIAL_DECKS, TRIAL_LIST_TIME, now);
}

void SaveTrialDeckDisplayTime(double now, std::string_view trialDeckId) {
  if (!trialDeckId.empty()) UserCache::SetDouble(TRIAL_DECKS, trialDeckId, now);
}

bool IsNewTrialDeck(const CardDeckModel& deck) {
  // A deck whose FromTime is not above zero is never new. If Happened gives 500, a deck from 700
  // is new and one from 500 is not.
  return deck.IsTrialDeck() && deck.FromTime > 0 &&
         APIClock::Happened(UserCache::GetDouble(TRIAL_DECKS, deck.TrialDeckId)) < deck.FromTime;
}

bool ExistsNewTrialDeck(const CardDeckListModel* list) {
  return IsTrialList(list) && OldestNewDeck(*list, 0);
}

int GetNewTrialDeckNo(const CardDeckListModel* list) {
  if (!list) return 0;
  const CardDeck oldest = OldestNewDeck(*list, 0);
  return oldest ? oldest->No : FirstNoOf(*list, 0);
}

}  // namespace TrialDeckService

namespace FirstDisplayDeckService {

DeckKind GetDisplayDeckKind(const CardDeckListModel* trialList) {
  const bool wasTrial = DeckDefinition::IsTrialDeck(UserPrefs::GetLastUseDeckKind());
  // An empty or missing trial list gives 0 and so leads to UNKNOWN, even if a trial deck was
  // chosen last.
  return wasTrial && LastUseDeckService::GetLastUseTrialDeckNo(trialList) >= 1 ? DeckKind::TRIAL_DECK
                                                                               : DeckKind::UNKNOWN;
}

int GetFirstDisplayDeckNo(const CardDeckListModel& list, const IDeckUsableSpecification& specification,
                          bool forceLastDeck) {
  // Two times count here: a deck may be new, not having been chosen itself, and yet have been
  // there when the list was last shown. If that was at 500, a new deck from 400 is passed over and
  // one from 600 is shown.
  const CardDeck unseen =
      forceLastDeck ? nullptr : OldestNewDeck(list, TrialDeckService::GetTrialDeckListDisplayTime());
  return unseen ? unseen->No : LastUseDeckService::GetLastDeckNo(list, specification);
}

}  // namespace FirstDisplayDeckService

namespace DeckKindsOrder {
namespace {

struct DeckChoicesState {
  bool isRoyalBattleRecommended = false;  // for the rest of the run
};

}  // namespace

std::vector<DeckKind> AllDeckKinds() {
  using enum DeckKind;
  // A reference into the state, which can turn true but not back: once recommended, the royal
  // battle keeps its place for the run, whatever the flag says later.
  bool& isRecommended = LoopState<DeckChoicesState>().isRoyalBattleRecommended;
  isRecommended |= TutorialFlagList::CLEARMARK_ROYALBATTLE.Greater(TutorialClearMarkFlag::UNRECOMMEND_AND_BATTLE);
  std::vector kinds = {NORMAL, CLASS_MATCH, GLORY_MODE, CUP, COLOSSEUM_A, COLOSSEUM_B, COLOSSEUM_C, TOWER, TRIAL_DECK};
  // It goes in before the kind that is found: between GLORY_MODE and CUP when recommended, else
  // between TOWER and TRIAL_DECK.
  kinds.insert(std::ranges::find(kinds, isRecommended ? CUP : TRIAL_DECK), ROYAL_BATTLE);
  return kinds;
}

std::vector<DeckKind> ValidAllDeckKinds(const DeckStore& store) {
  std::vector<DeckKind> kinds = AllDeckKinds();
  std::erase_if(kinds, [&](DeckKind kind) { return !store.DeckKindExists(kind); });
  return kinds;
}

}  // namespace DeckKindsOrder
}  // namespace game
