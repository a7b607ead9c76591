// What the two small games before a gacha look like. Their screen asks the server, and says when each step begins.
#pragma once

#include <memory>
#include <string>

#include "engine/run/task.h"
#include "game/models/gacha/gacha_game.h"
#include "game/services/assets/asset_name.h"

namespace game {

class GachaGameView {
 public:
  virtual ~GachaGameView() = default;

  virtual AssetName Template() const = 0;
  virtual std::string Question(int tries) const = 0;  // before the first play
  virtual std::string_view Measure() const = 0;       // by which the server knows what Play gives

  virtual void Build(SceneObject& view) = 0;  // on a copy of the template, once
  virtual Task<int> Play(int tryCount) = 0;   // from the fade-in to the player's last touch
  virtual Task<> ShowVerdict(GachaGameEndResultModel result) = 0;
  virtual Task<> Hide() = 0;  // before he plays again
};

std::unique_ptr<GachaGameView> MakeMashGachaView();
std::unique_ptr<GachaGameView> MakeTimerGachaView();

}  // namespace game
