// Thumbnails of the vector screens that are more than one symbol: evolution items, parts of profile cards, player tags.
#pragma once

#include "game/ui/thumbnails/thumbnail.h"

namespace game {

class EffectView;
class RarityStarViewSwf;

class EvolutionItemThumbnailSwf : public ThumbnailSwf {
 public:
  static constexpr float SIZE = 170, TEX_SIZE = 256;
  explicit EvolutionItemThumbnailSwf(bool enabledRarity);
  void Update(const EvoItemModel& evoItem, bool forceHiddenBase);

 private:
  std::shared_ptr<MovieClip> base_;
  std::shared_ptr<BundlePicture> image_;
  std::shared_ptr<RarityStarViewSwf> rarity_;
};

class ProfileCardBoxThumbnailSwf : public ThumbnailSwf {
 public:
  explicit ProfileCardBoxThumbnailSwf(Action selectCallback);
  void Update(const std::string& boxDesign);
  void OpenBox(const std::string& boxDesign);

 private:
  std::shared_ptr<MaterialThumbnailSwf> thumb_;
};

// A skin or a character for profile cards, in the frame of its rarity. The amount of a skin is its grade.
class ProfileCardSkinItemThumbnailSwf : public ThumbnailSwf {
 public:
  explicit ProfileCardSkinItemThumbnailSwf(Action selectedCallback);
  void Update(const AssetName& thumbnail, int rarity);
  void UpdateChara(const std::string& cardAssetId, int rarity);
  void UpdateColor(bool isBuyable);

 protected:
  void Show(const AssetName& picture, int rarity);

 private:
  std::shared_ptr<MaterialThumbnailSwf> thumb_;
  std::shared_ptr<MovieClip> base_;
};

// The icon of a tag on the plate of its grade. It appears when the plate has been drawn.
class TagThumbnailSwf : public AppDisplayObjectContainer {
 public:
  TagThumbnailSwf();
  void Update(const TagModel& tag, bool isShowEffect);
  void HideBase(bool hide);
  void Destroy() override;

 private:
  std::shared_ptr<BundlePicture> base_, icon_;
  std::shared_ptr<EffectView> effect_;
};

class TagRewardThumbnailSwf : public ThumbnailSwf {
 public:
  explicit TagRewardThumbnailSwf(Action selectCallback);
  void Update(const TagModel& tag) { thumb_->Update(tag, true); }

 private:
  std::shared_ptr<TagThumbnailSwf> thumb_;
};

}  // namespace game
