// What an animator's values do to the nodes of its template: fade, move, grow, turn or fill them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/animator.h"
#include "engine/canvas/moves.h"

namespace engine {

// On the animator's object. The first motion of a node's property also gives the value with which it begins.
class Motions : public Component, public AnimatorReceiver {
 public:
  struct Motion {
    std::string value;  // of the animator
    ObjectRef node;
    NodeMove move;
  };

  void Add(Motion motion) { motions_.push_back(std::move(motion)); }

  void OnAnimatorEvent(const std::string&) override {}
  void OnAnimatorValue(std::string_view name, float share) override;
  void CopyFrom(const Motions& original, const Copies& copies);

 private:
  void OnCreate() override;
  std::vector<Motion> motions_;
};

}  // namespace engine
