// A player's tag on a canvas screen: its plate, its icon and its name.
#pragma once

#include "engine/run/component.h"
#include "game/definitions/rewards/tag.h"

namespace game {

class LoadMaterialOperation;

// On a template with the nodes "Base", "Icon", "Name" and "Highlight". A picture that is missing is left out.
class TagLabel : public Component {
 public:
  void UpdateTag(const TagModel* tag, float minFontSize, float maxFontSize);  // null hides it
  void Hide() { UpdateTag(nullptr, 0, 0); }

 private:
  void Release();
  void OnUpdate() override;
  void OnDestroy() override { Release(); }

  std::shared_ptr<LoadMaterialOperation> base_, icon_;
};

}  // namespace game
