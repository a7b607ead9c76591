// How the player stands in a term of the royal battle: rating, wins, grade, and how far it is to the next one.
#pragma once

#include <functional>

#include "game/models/modes/royal_battle.h"
#include "game/ui/widgets/numbers/number_factory.h"
#include "game/ui/widgets/views/view.h"

namespace game {

// It needs LinkageSWF::ROYAL_BATTLE_DETAIL.
class RoyalBattleDetailView : public AppDisplayObjectContainer {
 public:
  RoyalBattleDetailView(const RoyalBattleInfoModel& info, double now, bool isReportDisplay,
                        std::function<void()> rankingSelected);

 private:
  using Align = BitmapFontDisplay::Align;
  std::shared_ptr<MovieClip> Part(std::string_view name) const { return AsMovieClip(Asset(), name); }
  std::shared_ptr<BitmapFontDisplay> AddNumber(DisplayObjectContainer& place, NumberStyle style, std::string_view text,
                                               float size, const Rectangle& rect, Align align = Align::CENTER);
  void AddRating(const RoyalBattleInfoModel& info, const BattleScheduleModel* term, double now);
  void AddWins(const RoyalBattleInfoModel& info, bool isReportDisplay);
  void AddHighestRating(const RoyalBattleEloRatingModel& rating);
  void AddBorders(const RoyalBattleInfoModel& info);
  void AddGrades(const RoyalBattleEloRatingModel& rating);
};

}  // namespace game
