// Two small bars with fixed content: the player's own rank above a ranking, and the foot of the start-up screen.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "engine/run/routine.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BitmapFontDisplay;

class RankingStatusBarView : public AppDisplayObjectContainer {
 public:
  static constexpr float TEXT_SHADOW_OFFSET_Y = 4;
  RankingStatusBarView();

  void SetRanking(int ranking);  // below 1: none
  float BaseHeight() const;      // without the bar's shadow
  const std::shared_ptr<MovieClip>& StatusBar() const { return statusBar_; }
  void Destroy() override;

 private:
  std::shared_ptr<MovieClip> statusBar_;
  std::shared_ptr<BitmapFontDisplay> text_, textShadow_;
};

// While the program starts: the player's contact id, which opens the support, a button to clear the cache, and how far
// the start has come. Without a player it stays empty.
class StageLockFooterView : public AppDisplayObjectContainer {
 public:
  StageLockFooterView(std::uint64_t userId, std::function<void()> contactCallback, std::function<void()> cacheCallback);

  void SetProgress(int progress);
  void Layout() override;
  void Destroy() override;

 private:
  static Steps Build(Handle<StageLockFooterView> self);
  void AddParts();
  void AddButtons();

  std::uint64_t userId_;
  std::function<void()> contactCallback_, cacheCallback_;
  std::shared_ptr<MovieClip> contactId_, clearCache_;
  std::shared_ptr<TextField> progress_;
  RoutineHandle building_;
};

}  // namespace game
