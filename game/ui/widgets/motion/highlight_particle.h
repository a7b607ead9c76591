// A pulsing glow with three twinkling stars over a clip, for what the player should notice.
#pragma once

#include <array>
#include <memory>

#include "game/ui/widgets/views/view.h"

namespace game {

class HighlightParticle : public AppDisplayObjectContainer {
 public:
  static constexpr int NUM_OF_PARTICLES = 3;
  // The glow and the stars become children of the container, which it covers as wide as that is now. It needs the
  // artwork of LinkageSWF::COMMON_PARTICLES.
  explicit HighlightParticle(DisplayObjectContainer& container);
  void Destroy() override;

 private:
  static void Twinkle(const Handle<MovieClip>& star, float width, float height);
  std::shared_ptr<MovieClip> highlight_;
  std::array<std::shared_ptr<MovieClip>, NUM_OF_PARTICLES> stars_;
};

}  // namespace game
