// The one way from the main scene into a battle, and what says which screen opens afterwards.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/run/task.h"
#include "game/definitions/battles/match_results.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/services/data/navigation_link.h"

namespace game {

class CardDeckModel;
struct AbstractPvPReadyInfoModel;
struct ImmutableBattleModel;

struct MainStartNavigation {
  TabContent StartTab = TabContent::PVP_BATTLE;
  Content::Name StartContent{};
  NavigationOptions StartNavigationOptinos{};
};

namespace BattleNavigator {

// Each of these forgets the last battle, hands the new one over, and leaves the main scene within some frames. The
// caller has checked that it may be played.
void MoveToCpuBattle(const ImmutableBattleModel& battle);
void MoveToFirstPlay();
Task<> MoveToHowToBattle(
    CardDeckModel deck);  // asks for the lesson first; after an APIErrorException nothing has moved
// `handOver` gives the online session its players and the decks, which have been corrected for the mode by then.
void MoveToPvPBattle(PvPReadyType readyType, const AbstractPvPReadyInfoModel& readyInfo, CardDeckModel& deck,
                     CardDeckModel& opponentsDeck, const std::function<void()>& handOver);
void MoveToRoyalBattle(PvPReadyType readyType, const std::function<void()>& handOver);
void StartViewing(double pickUpTerm, std::string battleNo, std::optional<std::string> vote, PvPReadyType readyType);
// The battle scene finds these in their snapshots.
void ResumeQuestBattle();
void ResumePvPBattle();

// The battle may change it; the next main scene reads it once.
struct WayBack {
  Content::Name ToMain{};
  std::string Link;  // counts instead, unless it is empty
  std::shared_ptr<const AbstractBattleAreaModel> BattleAreaJustBefore;
  std::shared_ptr<const BattleStageModel> BattleStageJustBefore;
  BattleResult QuestResult = BattleResult::UNKNOWN;  // WIN when the stage was cleared
  std::string AreaId{};                              // of a resumed battle, whose area as it was before is not known
};
WayBack& Return();
MainStartNavigation GetMainStartNavigation();  // by ToMain
void ResetBattleJustBefore();

}  // namespace BattleNavigator
}  // namespace game
