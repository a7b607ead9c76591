// Asks for the records of the battle menus. The tasks fail with an APIErrorException.
#pragma once

#include "engine/run/task.h"
#include "game/models/selection/board_detail.h"
#include "game/models/selection/practice.h"
#include "game/models/selection/quest.h"
#include "game/models/selection/vs_player.h"
#include "game/services/data/user_manager.h"

namespace game {

class DeckStore;

// A record with rewards in it, made from an answer alone: request.SendAsync<ReadNow<TowerAreaModel>>().
template <class Record>
struct ReadNow : Record {
  explicit ReadNow(const JsonNode& node) : Record(node, CurrentRewardReader()) {}
};

namespace QuestAPIRepository {
Task<QuestModel> GetQuest();
Task<std::shared_ptr<QuestModel>> GetCachedQuest();
}  // namespace QuestAPIRepository

namespace VsPlayerTopRepository {
Task<PvPBattleStatusModel> GetPvpBattleStatus();
}

namespace BoardAPIRepository {
Task<BoardDetailListModel> GetList(const std::vector<std::string>& boardIds);
}

// Of one screen of the practice battles. The kind of deck that was chosen last is remembered.
class PracticeBattleTopUseCase {
 public:
  PracticeBattleTopUseCase();

  Task<> RetrieveInfo();  // once; a chosen kind without a valid deck becomes NORMAL
  DeckKind SelectedDeckKind() const { return selectedDeckKind_; }
  void ChangeSelectedDeck(DeckKind kind);
  bool IsValidDeck(DeckKind kind) const { return info_ && info_->IsValidDeck(kind); }
  bool CanPlayBattle(PvPReadyType readyType) const;  // against a friend only with a valid deck
  std::vector<BattleDeckKindMenu> BattleDeckKindMenus() const;
  bool CheckNewStatuses(const DeckStore* store);  // from the player's decks; whether that has changed anything

 private:
  std::optional<PracticeBattleInfoModel> info_;
  DeckKind selectedDeckKind_;
};

}  // namespace game
