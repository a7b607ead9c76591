// The footer below both pages of the season match: the deck of the shown mode, the start of a battle, and the way to
// the other page.
#pragma once

#include <functional>

#include "engine/run/task.h"
#include "game/ui/chrome/plates.h"

namespace game {

class ClassMatchTopModeUseCase;
class RecommendRankLabel;
class UIButtonSwf;

// That a battle is free today, and that the class cannot fall. Null: there is nothing to say.
std::shared_ptr<DisplayObject> CreateSeasonMatchBalloon(int stamina, bool isSaftyEnable, bool isReliefEnable);

// The dark start button still takes taps: the screen says why.
class GloryModeBattleStartFooter : public AbstractFooterView {
 public:
  static constexpr float PSD_FOOTER_HEIGHT = 227;
  GloryModeBattleStartFooter(std::function<void()> start, std::function<void()> deck, std::function<void()> movePage);

  void Update(const ClassMatchTopModeUseCase& mode);
  Task<> StartUnlockAnimation();
  float BaseHeight() const override { return PSD_FOOTER_HEIGHT * Asset()->scaleX; }
  void Layout() override;
  void Destroy() override;

 private:
  std::shared_ptr<MovieClip> content_, deck_;
  std::shared_ptr<UIButtonSwf> startButton_;
  std::shared_ptr<AppDisplayObjectContainer> lock_;
  std::shared_ptr<RecommendRankLabel> recommend_;
  std::shared_ptr<BitmapFontDisplay> stamina_;
  std::shared_ptr<DisplayObject> balloon_;
};

}  // namespace game
