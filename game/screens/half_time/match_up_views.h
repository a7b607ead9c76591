// How far a series has come, and who plays its next game. They need LinkageSWF::ROYAL_BATTLE_GAME_READY.
#pragma once

#include <functional>
#include <vector>

#include "game/definitions/battles/match_results.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/models/modes/royal_battle_series.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class RoyalBattleGameProgressView : public AppDisplayObjectContainer {
 public:
  RoyalBattleGameProgressView(const std::vector<BattleResult>& games, int round, bool isFinalRound);
};

// One above the other, fitted into that rectangle.
class RoyalBattleGameReadyView : public AppDisplayObjectContainer {
 public:
  struct Side {
    const UserModel& user;
    const ImmutableRoyalBattleUserInfoModel& info;
    std::function<void()> leaderTapped;
  };
  RoyalBattleGameReadyView(const Rectangle& area, PvPReadyType readyType, const Side& opponent, const Side& own);

  void StartVsIconAnimation();

 private:
  std::shared_ptr<MovieClip> versus_;
};

}  // namespace game
