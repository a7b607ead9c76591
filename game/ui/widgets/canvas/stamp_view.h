// Plays the animation of a stamp, which lies in the stamp's own bundle.
#pragma once

#include <string>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

// On a node of a canvas. Its routines need a host of their own, such as this component.
class StampView : public Component {
 public:
  bool Loop = false;

  // Of a stamp that no content server has nothing is loaded, and nothing is played.
  Steps LoadPlayerStamp(std::string id) { return LoadStamp(std::move(id), "player"); }
  Steps LoadEnemyStamp(std::string id) { return LoadStamp(std::move(id), "enemy"); }
  Steps PlayStamp();  // ends with the animation, or when a newer play takes over

 private:
  Steps LoadStamp(std::string id, std::string type);

  std::string loadedStampId_;
  ObjectRef stamp_;
  int plays_ = 0;
};

}  // namespace game
