// Lets the animator beside it play other clips, while its states and the ways between them stay.
#pragma once

#include <string>
#include <vector>

#include "engine/run/component.h"

namespace engine {

// A clip is what a state does: its length, events, cues, values and moves. The animator takes the overrides, in their
// order, whenever it is enabled; one whose clip or replacement does not exist is passed over.
class AnimationClipOverrides : public Component {
 public:
  struct Clip {
    std::string controller, state;
  };
  struct AnimationClipOverride {
    std::string clipNamed;
    Clip overrideWith;
  };
  std::vector<AnimationClipOverride> clipOverrides;

  void CopyFrom(const AnimationClipOverrides& original, const Copies&) { clipOverrides = original.clipOverrides; }
};

}  // namespace engine
