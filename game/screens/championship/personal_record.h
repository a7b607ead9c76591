// How the player stands in a season of the championship: in the portal, above the screens of its terms, and above a
// report. It needs LinkageSWF::SKARVEL.
#pragma once

#include <functional>

#include "game/models/modes/skarvel.h"
#include "game/ui/widgets/views/view.h"

namespace game {

Color TapestryColorOf(std::int64_t ranking);

class PersonalRecordView : public AppDisplayObjectContainer {
 public:
  static constexpr float TOP = 14;  // above it lies the shadow of the navigation bar
  static constexpr float HEIGHT = 180, HEIGHT_WITH_FOOTER = 226;

  // Without `selected` only the ranking's button takes taps.
  PersonalRecordView(const SkarvelSeasonModel& season, SkarvelTerm term, std::function<void()> selected,
                     std::function<void()> ranking);
  void ShowTimes(std::string_view duration, std::string_view rest);  // in a footer

 private:
  void AddQualifyingTerm(const SkarvelSeasonModel& season);
  void AddRoundTerm(const SkarvelSeasonModel& season, bool isTotalization);

  std::shared_ptr<MovieClip> plate_, footer_;
};

}  // namespace game
