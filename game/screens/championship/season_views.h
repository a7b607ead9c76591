// How a season of the championship has ended: its champions, its review, and the player's own battles. They need
// LinkageSWF::SKARVEL and BATTLE_COMMON.
#pragma once

#include "game/models/modes/skarvel.h"
#include "game/screens/championship/scrolled_view.h"

namespace game {

using ChampionCallback = std::function<void(const UserModel& champion)>;

// The best, in the order of their places. Who shares a place shares its header.
class SkarvelPodiumView : public ScrolledView {
 protected:
  void AddChampions(const std::vector<SkarvelSeasonRankerModel>& champions, const std::string& tieText,
                    const ChampionCallback& selected);
  void AddAwardButton(std::function<void()> selected);

  float bottom_ = 0;  // of what there is
};

struct SkarvelSeasonResultView : SkarvelPodiumView {
  SkarvelSeasonResultView(const SkarvelSeasonResultModel& result, const Rectangle& rect, const ScrollMemory& memory,
                          const ChampionCallback& selected, std::function<void()> award, std::function<void()> report);
};

struct SkarvelSeasonSummaryView : SkarvelPodiumView {
  SkarvelSeasonSummaryView(const std::string& seasonName, const SkarvelSeasonSummaryModel& summary,
                           const Rectangle& rect, const ChampionCallback& selected);

 private:
  void AddSummaryText(const std::string& title, const std::string& text);
};

struct SkarvelReportDetailView : SkarvelPodiumView {
  // Without `award` the season's awards are not known yet.
  SkarvelReportDetailView(const SkarvelReportDetailModel& report, double now, const Rectangle& rect,
                          const ScrollMemory& memory, std::function<void()> award);
};

}  // namespace game
