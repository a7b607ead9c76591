/*
 * Loads the name picture of an item, then fades it in while it rises. Update sets the target and
 * starts the loading, Rise does the showing, and a timer may call Update again to hide it.
 */
#include "game/ui/thumbnails/item_tooltip.h"

#include "game/services/assets/asset_name.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {

EvolutionItemTooltip::EvolutionItemTooltip(bool autoHidden) : autoHidden_(autoHidden) {
  AddAsset();
  plate_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<BundlePicture>()));
}

void EvolutionItemTooltip::Update(const std::string& itemId, float centerX, float centerY,
                                  std::function<void()> loadedCallback) {
  hiding_.Stop();
  RemoveTweens();
  // The id already shown turns into an empty one, so a second tap on an item closes its plate and
  // a third opens it again.
  itemId_ = itemId == itemId_ ? "" : itemId;
  Asset()->visible = false;
  if (itemId_.empty()) return;
  x = centerX;
  y = centerY;
  loaded_ = std::move(loadedCallback);
  plate_->Load({"evitem/evitem", itemId_ + "_name"}, {}, [this] { Rise(); });
}

void EvolutionItemTooltip::Rise() {
  // The plate may have been hidden while its picture was loading.
  if (itemId_.empty()) return;
  Asset()->visible = true;
  plate_->x = -plate_->width() / 2;
  // Starts 40 units below the place where the movement ends.
  plate_->y = 40 - plate_->height();
  if (loaded_) loaded_();
  FadeIn(nullptr, 0.2f, 0, true);
  MoveTo(plate_->x, -plate_->height(), 0.3f, plate_.get(), 0, true);
  if (autoHidden_) hiding_.Start(2, [this] { Update("", 0, 0); });
}

void EvolutionItemTooltip::Destroy() {
  hiding_.Stop();
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
