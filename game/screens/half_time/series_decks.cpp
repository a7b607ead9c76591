/*
 * Picks the decks for the next game, applies the usability rule to them and remembers which one is
 * selected. Load fills the list and the rule that the other methods read, so it has to finish
 * before they are called.
 */
#include "game/screens/half_time/series_decks.h"

#include <algorithm>

#include "game/models/decks/deck_store.h"
#include "game/services/data/deck_choices.h"
#include "game/services/data/user_manager.h"

namespace game {

Task<> SeriesDecks::Load() {
  UserManager& user = UserManager::Instance();
  std::shared_ptr<DeckStore> store = user.LastDeckStore();
  // The store at hand is used again unless it is missing, dirty or has too few groups: group 3
  // with two groups held leads to a fresh request.
  if (!store || store->IsDirty() || groupNo_ > std::ssize(store->RoyalBattleDeckGroups())) {
    store =
        co_await user.RefreshDeckStoreAsync(DeckStoreRequestContext(DeckKind::ROYAL_BATTLE, false, PvPReadyType::RB));
  }
  store->ChangeRoyalDeckGroupContext(groupNo_);
  list_ = store->GetDeckListModel(DeckKind::ROYAL_BATTLE);
  if (!list_) throw APIErrorException(APIStatus::ERRORS_DECK_NOSUCHDECK);
  const int round = Situation.BattlePrepare.BattleRound;
  list_->Info()->Inject(Situation.RoyalBattleInfo.RoundElementCorrection(round), {});
  store->ChangeRoyalDeckGroupContext(groupNo_, true);

  const ImmutableRoyalBattleUserInfoModel& own = Situation.BattlePrepare.PlayerInfo;
  rule_.emplace(list_->AllDecks(), own.LockedDeckNos());
  const CardDeck first = rule_->FirstUsableDeck();
  // This stands only when the rule finds no usable deck; otherwise Select replaces it and saves
  // the choice.
  selectedNo_ = own.FirstUsableDeckNo().value_or(1);
  if (first) Select(first->No);
}

void SeriesDecks::Select(int deckNo) {
  const CardDeck deck = list_->DeckByNo(deckNo);
  // An unknown or unusable deck leaves both the earlier selection and the saved number as they
  // were.
  if (!deck || !rule_->Usable(*deck)) return;
  selectedNo_ = deckNo;
  LastUseDeckService::SaveLastUseDeckNo(DeckKind::ROYAL_BATTLE, groupNo_, deckNo);
}

bool SeriesDecks::IsLocked(const CardDeckModel& deck) const {
  const std::vector<int> locked = Situation.BattlePrepare.PlayerInfo.LockedDeckNos();
  return std::ranges::count(locked, deck.No) > 0;
}

std::string SeriesDecks::UnusableReason(const CardDeckModel& deck) const {
  return rule_->UnusableCustomReason(deck).value_or("");
}

}  // namespace game
