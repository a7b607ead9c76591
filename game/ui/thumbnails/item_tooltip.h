// The name plate that rises above an evolution item.
#pragma once

#include <string>

#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BundlePicture;

class EvolutionItemTooltip : public AppDisplayObjectContainer {
 public:
  explicit EvolutionItemTooltip(bool autoHidden);  // after two seconds

  // Above that point. No id hides it, and so does that of the item which it shows.
  void Update(const std::string& itemId, float centerX, float centerY, std::function<void()> loadedCallback = nullptr);
  const std::string& ItemId() const { return itemId_; }
  void Destroy() override;

 private:
  void Rise();  // once its picture is there

  const bool autoHidden_;
  std::string itemId_;
  std::function<void()> loaded_;
  std::shared_ptr<BundlePicture> plate_;
  TimmingSync hiding_;
};

}  // namespace game
