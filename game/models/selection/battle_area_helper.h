// What every battle menu asks about an area, so that all show the same state and the same cost. `now` is the server's
// time; a null area gets the answer "nothing".
#pragma once

#include <string>

#include "game/models/selection/battle_area.h"

namespace game {

namespace BonusHelper {

int ConvertHalfStamina(int stamina);  // rounded down: 1 becomes 0
int GetRequiredStamina(int stamina, const ImmutableBonusListModel* bonuses, double now);

}  // namespace BonusHelper

namespace BattleAreaHelper {

using Area = const AbstractBattleAreaModel*;
using Schedule = const BattleScheduleModel*;

bool IsInSessionNow(Area area, double now);
std::string GetBannerBundleId(Area area);
std::string_view GetBannerMessagePrefix(Area area);  // before its period
bool IsBeginnerDeckUsable(Area area);
CupTitleId GetProgressCupTitleId(Area area);  // that the player's place earns

int GetBattleStaminaNow(Area area, double now);
int GetStageStaminaNow(Area area, int stageIndex, double now);  // the bonus stage behind the last one is free

Schedule GetScheduleNow(Area area, double now);
Schedule GetNextBattleSchedule(Area area, Schedule schedule);
Schedule GetNextDayFirstBattleTermSchedule(Area area, double now);
Schedule GetTargetTermSchedule(Area area, BattleScheduleTerm term);
bool EditableDeckTerm(Area area, double now);

}  // namespace BattleAreaHelper
}  // namespace game
