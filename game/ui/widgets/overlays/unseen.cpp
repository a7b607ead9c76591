#include "game/ui/widgets/overlays/unseen.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/run/time.h"

namespace game {

UnseenShield& UnseenShield::Over(SceneObject& surface) {
  CanvasRect& place = AddRect(surface, "Unseen");
  place.Fill();
  place.Object().SetActive(false);
  return place.Object().AddComponent<UnseenShield>();
}

void UnseenShield::Raise() {
  left_ = SECONDS;
  Object().SetActive(true);
}

// A frame that takes long shows nothing new in its course.
void UnseenShield::OnUpdate() {
  constexpr float LONGEST_GLANCE = 0.1f;
  left_ -= std::min(GameTime().UnscaledDeltaTime(), LONGEST_GLANCE);
  if (left_ <= 0) Lower();
}

}  // namespace game
