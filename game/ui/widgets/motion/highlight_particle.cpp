/*
 * Lays a pulsing glow and twinkling stars over a container and keeps them moving until Destroy.
 * The clips become children of the container and not of this object, so Destroy has to take them
 * out itself. The glow follows the clock in a frame listener, while each star runs a chain of
 * tweens whose last step calls Twinkle again.
 */
#include "game/ui/widgets/motion/highlight_particle.h"

#include <cmath>
#include <stdexcept>

#include "engine/run/time.h"
#include "game/base/numbers/chance.h"
#include "game/base/numbers/motion.h"
#include "game/services/assets/linkage_swf.h"

namespace game {
namespace {

constexpr int ADDITIVE = 1000;

float Between(float least, float most) {
  return least + (most - least) * static_cast<float>(MathUtils::RandomNumber(0, 10000)) / 10000;
}

std::shared_ptr<MovieClip> CreateUntouchable(std::string_view symbol) {
  auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_PARTICLES, symbol);
  if (!clip) throw std::logic_error("A highlight needs the artwork of particles");
  clip->mouseEnabled = clip->mouseChildrenEnabled = false;
  return clip;
}

}  // namespace

HighlightParticle::HighlightParticle(DisplayObjectContainer& container) {
  // Measured before the clips are added, so that they do not count towards the size.
  const Rectangle bounds = container.GetBounds(&container);
  const float width = bounds.width, height = bounds.height;
  AddAsset();
  for (auto& star : stars_) {
    star = container.AddChildAt(CreateUntouchable("Star_1"), 10);
    Twinkle(star.get(), width, height);
  }
  highlight_ = container.AddChildAt(CreateUntouchable("Highlight"), 1);
  highlight_->SetWidth(width);
  highlight_->SetHeight(height);
  highlight_->x = width / 2, highlight_->y = height / 2;
  highlight_->blendMode = ADDITIVE;
  highlight_->addEventListener(Event::ENTER_FRAME, [highlight = highlight_.get()] {
    // The absolute cosine repeats every π/3, about 1.05 seconds, and as it reads the clock all
    // highlights pulse in step.
    highlight->alpha = static_cast<float>(std::abs(std::cos(3 * GameTime().RealtimeSinceStartup())));
  });
}

void HighlightParticle::Twinkle(const Handle<MovieClip>& star, float width, float height) {
  // The callbacks hold only a handle, so the chain ends here once the star is gone.
  if (!star) return;
  star->scaleX = star->scaleY = 0;
  star->x = Between(0.1f, 0.9f) * width;
  star->y = Between(0.3f, 0.6f) * height;
  AddTween(*star, {.y = star->y - 40}, 1.6f, 0, "easeInSine");
  const float scale = Between(0.1f, 0.4f);
  // The scaling sets the length of a round, not the rise: at most 0.5 + 0.4 = 0.9 seconds.
  AddTween(*star, {.scaleX = scale, .scaleY = scale}, Between(0.1f, 0.5f), 0, "easeInQuint")->OnComplete([=] {
    AddTween(*star, {.scaleX = 0, .scaleY = 0}, 0.4f, 0, "easeInQuint")->OnComplete([=] {
      Twinkle(star, width, height);
    });
  });
}

void HighlightParticle::Destroy() {
  if (highlight_) highlight_->RemoveFromParent();
  highlight_ = nullptr;
  for (auto& star : stars_) {
    if (!star) continue;
    // Before the star is let go, so that no completed tween starts another round.
    engine::RemoveTweens(*star);
    star->RemoveFromParent();
    star = nullptr;
  }
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
