/*
 * Builds thumbnails out of a frame or plate and pictures that are loaded by asset name. The
 * constructors lay out the fixed parts, and Update then picks the frame for the rarity and starts
 * the loading. Skins and characters share Show, which replaces the picture and leaves size and
 * offset to its callers. Tags stay hidden until their plate has arrived.
 */
#include "game/ui/thumbnails/item_thumbnails.h"

#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/icons/title_icons.h"
#include "game/ui/widgets/motion/loops.h"
#include "game/ui/widgets/views/bundle_picture.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

// --- Evolution items

EvolutionItemThumbnailSwf::EvolutionItemThumbnailSwf(bool enabledRarity)
    : ThumbnailSwf(ItemSymbol("EvolutionItemThumbnail")) {
  base_ = PartOf(*Asset(), "base_mc");
  base_->Stop();
  image_ = AddDestroyableItem(AddAt(*Asset(), Untouchable(std::make_shared<BundlePicture>()), -43, -73.1f));
  if (!enabledRarity) return;
  rarity_ = AddDestroyableItem(
      AddAt(*Asset(), std::make_shared<RarityStarViewSwf>(RarityStarStyle::EMBOSS), 0, base_->height() - 40));
}

// The rarity is used directly as the frame number of the base. The stars exist only if the
// constructor was asked for them, and are centred anew because their width may change: 100 units
// on a base of 170 start at 35.
void EvolutionItemThumbnailSwf::Update(const EvoItemModel& evoItem, bool forceHiddenBase) {
  base_->visible = !forceHiddenBase;
  base_->gotoAndStop(evoItem.Rarity);
  image_->Load({"evitem/evitem", evoItem.Id});
  if (!rarity_) return;
  rarity_->Update(evoItem.Rarity);
  rarity_->x = (base_->width() - rarity_->width()) / 2;
}

// --- Profile cards

ProfileCardBoxThumbnailSwf::ProfileCardBoxThumbnailSwf(Action selectCallback) : ThumbnailSwf(nullptr) {
  thumb_ = AddDestroyableItem(Asset()->AddChild(std::make_shared<MaterialThumbnailSwf>()));
  thumb_->SetMaterialOffset(0, 12);
  SetCallback(std::move(selectCallback));
}

void ProfileCardBoxThumbnailSwf::Update(const std::string& boxDesign) {
  thumb_->Update(AssetNameTable::ProfileCardBox(boxDesign));
}

// Takes the picture named 2 from the bundle of the closed box, then lets the view spring from y
// -10 back to 0.
void ProfileCardBoxThumbnailSwf::OpenBox(const std::string& boxDesign) {
  thumb_->Update({AssetNameTable::ProfileCardBox(boxDesign).Bundle, "2"}, true);
  Asset()->y = -10;
  MoveTo(0, 0, 0.6f, Asset().get(), 0.01f, true, "easeOutElastic");
}

ProfileCardSkinItemThumbnailSwf::ProfileCardSkinItemThumbnailSwf(Action selectedCallback)
    : ThumbnailSwf(ItemSymbol("ProfileCardSkinThumbnail")), base_(PartOf(*Asset(), "base_mc")) {
  base_->Stop();
  SetCallback(std::move(selectedCallback));
}

// Offset and icon are set after Show, since that makes a new inner thumbnail which knows nothing
// of earlier settings.
void ProfileCardSkinItemThumbnailSwf::Update(const AssetName& thumbnail, int rarity) {
  Show(thumbnail, rarity);
  thumb_->SetMaterialOffset(48, 75);
  SetCustomAmountIcon(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, "Grade"), -8);
}

void ProfileCardSkinItemThumbnailSwf::UpdateChara(const std::string& cardAssetId, int rarity) {
  Show(AssetNameTable::Card(cardAssetId), rarity);
  thumb_->SetMaterialScale(0.6f);
  thumb_->SetMaterialOffset(51, 81);
}

// Puts the new picture directly above the base, whatever else lies on top. It takes over the tint
// of the base, so a colour set by UpdateColor outlasts a change of picture.
void ProfileCardSkinItemThumbnailSwf::Show(const AssetName& picture, int rarity) {
  EndView(thumb_);
  thumb_ = AddDestroyableItem(
      Asset()->AddChildAt(std::make_shared<MaterialThumbnailSwf>(), Asset()->GetChildIndex(base_.get()) + 1));
  thumb_->HideBase();
  thumb_->Update(picture);
  thumb_->colorTransform = base_->colorTransform;
  base_->gotoAndStop(rarity);
}

void ProfileCardSkinItemThumbnailSwf::UpdateColor(bool isBuyable) {
  base_->colorTransform = ThumbnailColor::Of(!isBuyable);
  // Before the first Show there is no picture to tint. Show will copy the colour from the base.
  if (thumb_) thumb_->colorTransform = base_->colorTransform;
}

// --- Tags

TagThumbnailSwf::TagThumbnailSwf() : AppDisplayObjectContainer(nullptr) {
  base_ = AddDestroyableItem(AddAt(*Asset(), std::make_shared<BundlePicture>(), -2, -1));
  icon_ = AddDestroyableItem(AddAt(*Asset(), std::make_shared<BundlePicture>(), 10, 7));
  Scale(*icon_, 0.83f);
}

// With a plate, everything is hidden until the plate has loaded; without one, it is visible at
// once. The effect begins at level 5: level 4 ends a running one, and a further update at level 5
// keeps it.
void TagThumbnailSwf::Update(const TagModel& tag, bool isShowEffect) {
  constexpr int LAST_PLAIN_LEVEL = 4;
  Asset()->visible = !base_->visible;
  if (base_->visible) {
    base_->Load(AssetNameTable::TagBase(tag.IconBaseName()), {}, [asset = Handle<DisplayObject>(Asset().get())] {
      if (asset) asset->visible = true;
    });
  }
  icon_->Load(AssetNameTable::TagIcon(tag.Icon));
  if (!isShowEffect || tag.BaseLevel <= LAST_PLAIN_LEVEL) return EndView(effect_);
  if (effect_) return;
  if (const auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::TAG_CELL, "TagIcon_Lv5"))
    effect_ = Asset()->AddChild(std::make_shared<EffectView>(clip));
}

// Call this before Update, which reads the visibility to decide whether to load the plate and wait
// for it.
void TagThumbnailSwf::HideBase(bool hide) {
  base_->visible = !hide;
}

void TagThumbnailSwf::Destroy() {
  EndView(effect_);
  AppDisplayObjectContainer::Destroy();
}

TagRewardThumbnailSwf::TagRewardThumbnailSwf(Action selectCallback) : ThumbnailSwf(ItemSymbol("MaterialThumbnail")) {
  thumb_ = AddDestroyableItem(AddAt(*Asset(), std::make_shared<TagThumbnailSwf>(), 10, 10));
  Scale(*thumb_, 1.2f);
  SetCallback(std::move(selectCallback));
}

}  // namespace game
