// An element of a canvas that counts every finger at once, not only a click.
#pragma once

#include <functional>

#include "engine/canvas/pointer.h"
#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

class TapSheet : public Component, public PointerReceiver {
 public:
  std::function<void()> onDown;

  bool Takes(PointerEvent::Kind kind) const override { return kind == PointerEvent::Kind::DOWN; }
  void OnPointer(const PointerEvent&) override {
    if (onDown) onDown();
  }
};

}  // namespace game
