// What the screens of the championship's terms are made of. They need LinkageSWF::SKARVEL and BATTLE_COMMON.
#pragma once

#include "game/screens/championship/personal_record.h"
#include "game/screens/championship/scrolled_view.h"
#include "game/ui/chrome/plates.h"

namespace game {

class TabView;

// A tab for each season and the player's record. It hangs below the navigation bar.
class SkarvelHeaderView : public AppDisplayObjectContainer {
 public:
  using Seasons = std::vector<std::shared_ptr<const SkarvelSeasonModel>>;

  SkarvelHeaderView(const Seasons& tabs, int selected, std::function<void(int index)> tab,
                    std::function<void()> ranking);
  void Update(const SkarvelSeasonModel& season, SkarvelTerm term, double now);
  Rectangle ContentRect() const;  // from here to the tab bar
  void Destroy() override;

 private:
  std::function<void()> ranking_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<PersonalRecordView> record_;
};

// The missions that bring the points with which one qualifies.
class SkarvelQualifyingView : public AppDisplayObjectContainer {
 public:
  SkarvelQualifyingView(const SkarvelQualifyingModel& qualifying, double now, const Rectangle& rect,
                        const ScrollMemory& memory, std::function<void(const std::string& link)> mission,
                        std::function<void()> report);
};

// The rules of a round and the player's victories. Whoever has not qualified sees it dark.
class SkarvelRoundView : public ScrolledView {
 public:
  // Without a term it is between two of them.
  SkarvelRoundView(const SkarvelSeasonModel& season, const AbstractSkarvelRoundModel& round,
                   const BattleScheduleModel* term, const Rectangle& rect, const ScrollMemory& memory,
                   std::function<void()> rule, std::function<void()> report);

 private:
  void AddRules(const AbstractSkarvelRoundModel& round, bool isPreparation);
  void AddWinCounts(const SkarvelSeasonModel& season, bool isPreparation);

  std::shared_ptr<MovieClip> plate_;
};

struct SkarvelTotalizationView : ScrolledView {
  SkarvelTotalizationView(const Rectangle& rect, std::function<void()> report);
};

// For whoever cannot enter the rounds: the way to others' games.
struct SkarvelViewingFooterView : AbstractFooterView {
  explicit SkarvelViewingFooterView(std::function<void()> start);
  float BaseHeight() const override { return base_->height() * Asset()->scaleX; }
};

}  // namespace game
