// The picture of a thumbnail on a canvas.
#pragma once

#include <optional>

#include "engine/canvas/canvas_element.h"
#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/base/names.h"
#include "game/services/assets/asset_name.h"

namespace game {

// Only the last request counts; one that fails leaves it empty.
class ThumbnailTexture : public Component {
 public:
  void Load(const std::optional<AssetName>& name, Vector2 offset = {}, float scale = 1);
  CanvasRawImage& Image() const { return Object().GetOrAddComponent<CanvasRawImage>(); }
  bool IsSettled() const { return !isLoading_; }  // the picture is there, or will not come

  bool HasOwnSize = true;  // else it keeps the size and the place of its node
  bool KeepsLast = false;  // until the next one is there
  float DelaySeconds = 0;  // before a bundle is fetched, so that cells which only scroll past fetch none

 private:
  Task<> Fetch(AssetName name, Vector2 offset, float scale);
  std::optional<AssetName> requested_;
  bool isLoading_ = false;
};

}  // namespace game
