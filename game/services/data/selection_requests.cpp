/*
 * Fetches the models behind the quest, versus and board menus, and holds the state of the practice
 * battle screen. The repository functions are single requests whose answers become models, with
 * the quest also available through the API cache. PracticeBattleTopUseCase loads its info once,
 * then answers from it and can refresh its deck lists from the local decks. The chosen deck kind
 * is kept both in the object and in the loop state, from which the next object starts.
 */
#include "game/services/data/selection_requests.h"

#include <utility>

#include "engine/run/loop_state.h"
#include "game/models/decks/deck_store.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/endpoints.h"

namespace game {
namespace {

// As it was chosen last, until the program ends.
struct PracticeDeckKind {
  // The choice before the player has made any; RetrieveInfo replaces it if it has no valid deck.
  DeckKind last = DeckKind::CLASS_MATCH;
};

}  // namespace

Task<QuestModel> QuestAPIRepository::GetQuest() {
  // ReadNow supplies the reward reader that the quest needs besides the JSON.
  QuestModel quest = co_await APIRequest("battle/quest").SendAsync<ReadNow<QuestModel>>();
  co_return quest;
}

Task<std::shared_ptr<QuestModel>> QuestAPIRepository::GetCachedQuest() {
  // GetQuest is handed over as the way to fetch, so cached and direct quests are built alike.
  return AsyncAPICache::RetrieveAsync<QuestModel>(APICacheKeys::QUEST, GetQuest);
}

Task<PvPBattleStatusModel> VsPlayerTopRepository::GetPvpBattleStatus() {
  return APIRequest("pvpbattle/status", APIFlags::MASTER_CHECK | APIFlags::PLAIN_ANSWER)
      .SendAsync<PvPBattleStatusModel>();
}

Task<BoardDetailListModel> BoardAPIRepository::GetList(const std::vector<std::string>& boardIds) {
  return Endpoints::GetBoardDetailAPI(boardIds).SendAsync<BoardDetailListModel>();
}

PracticeBattleTopUseCase::PracticeBattleTopUseCase() : selectedDeckKind_(LoopState<PracticeDeckKind>().last) {}

Task<> PracticeBattleTopUseCase::RetrieveInfo() {
  // A failed request throws before info_ is set, so a later call asks again.
  if (info_) co_return;
  info_ = co_await APIRequest("trainingbattle/info").SendAsync<PracticeBattleInfoModel>();
  // Can only follow the answer, as every kind counts as invalid without info_. The fallback also
  // replaces the remembered kind.
  if (!IsValidDeck(selectedDeckKind_)) ChangeSelectedDeck(DeckKind::NORMAL);
}

void PracticeBattleTopUseCase::ChangeSelectedDeck(DeckKind kind) {
  selectedDeckKind_ = kind;
  // Both copies change together, or the next screen would open with an older choice.
  LoopState<PracticeDeckKind>().last = kind;
}

bool PracticeBattleTopUseCase::CanPlayBattle(PvPReadyType readyType) const {
  // FD, FL and FN need a valid deck and are therefore refused until the info has arrived; other
  // types pass.
  const bool isFriend = readyType == PvPReadyType::FD || readyType == PvPReadyType::FL || readyType == PvPReadyType::FN;
  return !isFriend || IsValidDeck(selectedDeckKind_);
}

std::vector<BattleDeckKindMenu> PracticeBattleTopUseCase::BattleDeckKindMenus() const {
  return info_ ? info_->BattleDeckKindMenus() : std::vector<BattleDeckKindMenu>();
}

// Without decks or info nothing changes and the answer is false. The selected kind is left alone,
// even if its last usable deck is gone.
bool PracticeBattleTopUseCase::CheckNewStatuses(const DeckStore* store) {
  if (!store || !info_) return false;
  PracticeBattleInfoModel now = *info_;
  now.CanChooseDeckKinds.clear();
  now.ValidDeckKinds.clear();
  // The fixed order of the kinds makes two passes over the same decks give equal lists.
  for (const DeckKind kind : PracticeBattleInfoModel::ALL_DECK_KINDS) {
    if (store->DeckKindExists(kind)) now.CanChooseDeckKinds.push_back(kind);
    if (store->UsableDeckExists(kind)) now.ValidDeckKinds.push_back(kind);
  }
  // The old info is compared with the new. now is copied in, not moved, because it is still needed
  // for the comparison.
  return std::exchange(*info_, now) != now;
}

}  // namespace game
