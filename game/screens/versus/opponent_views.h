// The views that show opponents: the list from which one is invited, and the plate before a battle with him.
#pragma once

#include "game/screens/versus/ready_views.h"

namespace game {

class DeckView;
class PvPReadyCountDownFooter;
struct BoardDetailModel;

class OpponentListView : public AppDisplayObjectContainer {
 public:
  struct Actions {
    std::function<void(int index)> select, showLeaderCard;
    ReadyAction back, search;
  };
  OpponentListView(PvPReadyType readyType, std::vector<PvPOpponentPtr> opponents, const Actions& actions);

 private:
  void AddTable(std::vector<PvPOpponentPtr> opponents, const Actions& actions);
};

class PracticeBattlePreviewView : public AppDisplayObjectContainer {
 public:
  struct Actions {
    std::function<void(bool isTimeout)> ready;
    ReadyAction cancel, showLeaderCard, changeDeck;
  };
  PracticeBattlePreviewView(const PvPBattleOpponentModel& opponent, const BoardDetailModel* board,
                            const Actions& actions);

  void StartCountDown(int seconds);
  void ChangeDeck(const std::shared_ptr<CardDeckModel>& deck);
  void SetChoosingDeck(bool isChoosing);  // the plate makes room, and the button ends the choice
  void Lock(bool isLock) override;        // he waits for the other; never undone
  void Layout() override;

 private:
  std::shared_ptr<MovieClip> plate_;
  std::shared_ptr<PvPReadyCountDownFooter> footer_;
  std::shared_ptr<DeckView> deck_;
  std::vector<std::shared_ptr<UIButtonSwf>> changeButtons_;
};

}  // namespace game
