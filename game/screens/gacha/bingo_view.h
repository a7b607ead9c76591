// The board of a bingo sheet and its movements. The screen says when each begins.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "engine/run/task.h"
#include "game/models/gacha/gacha_bingo.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class Banner;

class GachaBingoView : public AppDisplayObjectContainer {
 public:
  GachaBingoView(std::shared_ptr<const ImmutableGachaBingoModel> sheet, std::function<void()> rewardSelected);

  Task<> Appear();           // slides in
  Task<> Roulette();         // a light runs over the closed cells and stops on the one that opens
  Task<> ShowGotLocation();  // which gets its mark
  Task<> ShowLines();        // those that are complete, or lack one cell
  void BlinkOpenCells();
  void EnableButtons(std::function<void()> detail, std::function<void()> close);

 private:
  struct Cell {
    std::shared_ptr<MovieClip> clip, light;
    std::shared_ptr<DisplayObject> reward;  // null when it is open
  };

  std::shared_ptr<MovieClip> Place(const std::string& name) const;
  static void BlinkLight(const Cell& cell);
  void AddCell(int index);
  void ShowReward(Cell& cell, int index);
  void AddBanner();
  void AddBingoRewards(const std::function<void()>& selected);
  bool IsOpen(int cell) const { return sheet_->GotLayout[static_cast<size_t>(cell)] > 0; }

  std::shared_ptr<const ImmutableGachaBingoModel> sheet_;
  std::vector<Cell> cells_;
  std::shared_ptr<Banner> banner_;
  Subscription images_;
};

// Fills the screen for a moment.
class GachaBingoEffectView : public AppDisplayObjectContainer {
 public:
  explicit GachaBingoEffectView(bool isBingo);
  Task<> Appear();
  void Destroy() override;

 private:
  bool isBingo_;
  std::shared_ptr<MovieClip> text_;
  ObjectRef stars_;
};

}  // namespace game
