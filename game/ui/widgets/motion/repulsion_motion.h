// Keeps floating displays of one group from covering each other: they push each other apart, ever more weakly.
#pragma once

#include <string>

#include "engine/run/vector.h"
#include "game/base/names.h"

namespace game {

struct RepulsionMotionInfo {
  std::string GroupId;
  float Speed = 12;  // of the first push, in units a frame
  Vector2 Offset = {};
};

// A member of its group as long as it lives.
class RepulsionMotion {
 public:
  explicit RepulsionMotion(RepulsionMotionInfo info);
  ~RepulsionMotion();
  RepulsionMotion(const RepulsionMotion&) = delete;
  RepulsionMotion& operator=(const RepulsionMotion&) = delete;

  void Reset();      // to a place near the middle, drawn by chance, with full force
  Vector2 Update();  // one frame; where the display stands from its own place
  static void ResetAll();

 private:
  RepulsionMotionInfo info_;
  Vector2 position_;
  float force_ = 0;
};

}  // namespace game
