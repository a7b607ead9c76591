#include "engine/draw/painter.h"

namespace engine {

// Stores the clip before the call, so that an override of ClipChanged finds the new one in clip_.
void Painter::SetClip(const Rectangle& clip) {
  clip_ = clip;
  ClipChanged();
}

}  // namespace engine
