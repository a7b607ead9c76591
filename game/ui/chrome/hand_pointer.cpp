/*
 * Plays an endless tap by working out the whole pose from the time elapsed, at each ENTER_FRAME.
 * No pose builds on the one before, so a slow frame skips ahead.
 */
#include "game/ui/chrome/hand_pointer.h"

#include "engine/base/easing.h"
#include "engine/run/time.h"
#include "game/services/assets/linkage_swf.h"

namespace game {

HandCursorSwf::HandCursorSwf()
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "HandCursor")) {
  Lock(true);
  alpha = 0;
  StartMotion();
}

void HandCursorSwf::StartMotion() {
  // Without this, a second start would leave two listeners posing the same clips.
  StopMotion();
  addEventListener(Event::ENTER_FRAME, [this, begin = GameTime().Time() + 1] {
    if (GameTime().Time() >= begin) Pose(static_cast<float>(GameTime().Time() - begin));
  });
}

// Each second the hand rises and sinks; the ring flashes just after it has been at the top.
void HandCursorSwf::Pose(float time) {
  constexpr float STROKE = 20, FLASH_AT = 0.6f;
  using namespace EaseType;
  alpha = 1;
  // At 0.25 seconds the stroke is 0.5 and the hand is on its way from 20 up to 0; at 0.75 it is
  // 1.5 and sinking.
  const float stroke = 2 * std::fmod(time, 1.0f);
  AsMovieClip(Asset(), "hand_mc")->y = stroke < 1 ? easeInExpo(STROKE, 0, stroke) : easeOutExpo(0, STROKE, stroke - 1);
  // Before the first flash the value 1 keeps the ring fully faded.
  const float flash = time < FLASH_AT ? 1 : std::fmod(time - FLASH_AT, 1.0f);
  const auto light = AsMovieClip(Asset(), "light_mc");
  light->alpha = easeOutQuad(1, 0, std::min(flash / 0.8f, 1.0f));
  Scale(*light, easeOutQuad(1, 1.3f, std::min(flash / 0.4f, 1.0f)));
}

}  // namespace game
