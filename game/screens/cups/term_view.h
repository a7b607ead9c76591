// What a cup's screen shows below its banner: the way to the deck before the battles, then how the player stands and
// the start of a battle, and at last the title that he has earned. It needs LinkageSWF::CUP and BATTLE_COMMON.
#pragma once

#include <functional>

#include "engine/run/signal.h"
#include "game/models/modes/cup.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BattleStartFooterView;

struct CupTermActions {
  std::function<void()> deck, startBattle, detail, top100;
};

// How he stands on the left; on the right the places that each title takes, with his own and all lower ones lit.
class CupProgressPlate : public AppDisplayObjectContainer {
 public:
  CupProgressPlate(std::shared_ptr<MovieClip> asset, const AbstractBattleAreaModel& cup, BattleScheduleTerm term,
                   std::function<void()> top100);
  void StartAnimation(bool animated);  // hidden until then

 private:
  void AddStanding(const AbstractBattleAreaModel& cup, CupTitleId title, BattleScheduleTerm term);
  void AddTitles(const AbstractBattleAreaModel& cup, CupTitleId title);
  void SlideIn(const std::shared_ptr<MovieClip>& half, float way);

  std::shared_ptr<MovieClip> left_, right_;
};

class CupTermView : public AppDisplayObjectContainer {
 public:
  static bool Exists(BattleScheduleTerm term);
  CupTermView(const CupInfoModel& info, BattleScheduleTerm term, const Rectangle& rect, const CupTermActions& actions);
  void StartAnimation(bool animated);

 private:
  float AddPoints(std::int64_t point);
  void AddFooter(const CupInfoModel& info, const CupTermActions& actions);
  void AddTitle(CupTitleId title);

  std::shared_ptr<CupProgressPlate> plate_;
  std::shared_ptr<BattleStartFooterView> footer_;
  std::shared_ptr<DisplayObject> title_;  // or the notice that he has not taken part
  bool hasTitle_ = false;
  Subscription ticks_;
};

}  // namespace game
