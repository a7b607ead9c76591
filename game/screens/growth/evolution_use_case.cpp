/*
 * Holds the state that the screens of one evolution share: the card, its check, the dirty marks
 * and the answer on which cards can evolve. A card is set, its check is fetched, purchases and
 * removals change that check meanwhile, and Evolve turns the choices in it into a request. A
 * success leaves its mark in the status, at which RefreshCards throws until Clear wipes it.
 */
#include "game/screens/growth/evolution_use_case.h"

#include "game/models/decks/deck_store.h"
#include "game/screens/growth/growth_requests.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"

namespace game {

void EvolutionCardUseCase::RefreshCards() {
  const std::shared_ptr<DeckStore>& store = UserManager::Instance().LastDeckStore();
  // Looked up anew by UqId, so that targetCard_ is what the box holds now. Without a store or a
  // card it becomes null, which the next line reports.
  targetCard_ = store && targetCard_ ? store->CardBox().Item(targetCard_->UqId) : nullptr;
  if (!targetCard_) throw EvolutionException("別の画面で売却されたなどの理由で進化対象駒が既に存在しません。");
  if (status_.Contains(EvolutionStatusDirtyType::EVOLUTION_SUCCESS))
    throw EvolutionException("進化後のため続けて進化できません。");
}

// Needs a check already retrieved. EvolutionCardCount gives 0 without one, so an index below that
// count never meets a null check.
const EvolutionCardModel& EvolutionCardUseCase::EvolutionCardAt(int index) const {
  return EvolutionCheck()->GetEvolutionCardAt(static_cast<std::size_t>(index));
}

Task<> EvolutionCardUseCase::RetrieveEvolutionCheck() {
  // A lent card gets its check from the tutorial model, so no request goes out for it.
  if (!status_.EvolutionCheck && IsLentForEvolution(*targetCard_))
    status_.EvolutionCheck = TutorialEvolutionModel(APIClock::Now()).Check;
  if (status_.EvolutionCheck) co_return;
  // Keeps this object alive while the coroutine waits, for the result is written into a member
  // afterwards.
  const auto self = shared_from_this();
  status_.EvolutionCheck = co_await EvolutionAPIRepository::EvolutionCheck(targetCard_->UqId);
}

Task<> EvolutionCardUseCase::RetrieveCanEvolution() {
  if (canEvolution_) co_return;
  const auto self = shared_from_this();
  canEvolution_ = co_await AsyncAPICache::RetrieveAsync<CanEvolutionModel>(APICacheKeys::CAN_EVOLUTION,
                                                                           EvolutionAPIRepository::CanEvolution);
}

// Both copies must go: if only the member were cleared, the next RetrieveCanEvolution could get
// the old answer from the cache.
void EvolutionCardUseCase::ClearCanEvolution() {
  canEvolution_ = nullptr;
  APICacheTable::Unset(APICacheKeys::CAN_EVOLUTION);
}

void EvolutionCardUseCase::Remove(const MetaCardModel& card) {
  if (status_.EvolutionCheck) status_.EvolutionCheck->RemoveSaledCard(card);
  SetStatusDirty(EvolutionStatusDirtyType::OTHER);
}

void EvolutionCardUseCase::BoughtEvoItem(const EvoItemModel& item, int buyCount) {
  SetStatusDirty(EvolutionStatusDirtyType::OTHER);
  if (!status_.EvolutionCheck) return;
  // With 3 held, 2 bought and an Amount of 5 the new count is 13; an Amount of 0 counts as 1 and
  // gives 5.
  status_.EvolutionCheck->ChangeEvoItemCount(item.Id, item.Count + buyCount * std::max(item.Amount, 1));
  if (targetCard_->IsMaxLevel() && canEvolution_)
    canEvolution_->ChangeEvolutionType(targetCard_->UqId, status_.EvolutionCheck->GetAllEvolutionPossibilityCheck());
}

Task<EvolutionResultModel> EvolutionCardUseCase::Evolve(int index, bool isGeneralEvolution) {
  const auto self = shared_from_this();
  // The lesson ignores the index and brings no new list here, so the known one is dropped and
  // fetched again when next needed.
  if (IsLentForEvolution(*targetCard_)) {
    EvolutionResultModel result = co_await GrowthLessons::EndEvolution();
    ClearCanEvolution();
    SetStatusDirty(EvolutionStatusDirtyType::EVOLUTION_SUCCESS);
    co_return result;
  }
  // This refers into the check, which Clear may drop during the wait, so it is not read after the
  // answer.
  const EvolutionCardModel& target = EvolutionCardAt(index);
  MetaCards materials;  // substitutes take the place of all of them
  if (!isGeneralEvolution) {
    for (const auto& need : target.GetNeedItems(false))
      materials.insert(materials.end(), need->SelectedCards.begin(), need->SelectedCards.end());
  }
  EvolutionResultModel result =
      co_await EvolutionAPIRepository::Evolution(isGeneralEvolution, targetCard_, target.Card->Id, materials);
  // A failed request leaves through the co_await above, so the record, the list and the success
  // mark change only after an answer.
  UserManager::Instance().UpdateEvolutionResult(result, materials);
  canEvolution_ = std::make_shared<CanEvolutionModel>(result.CanEvoluitoin);
  SetStatusDirty(EvolutionStatusDirtyType::EVOLUTION_SUCCESS);
  co_return result;
}

void EvolutionCardUseCase::Clear() {
  status_.Clear();
  targetCard_ = nullptr;
}

}  // namespace game
