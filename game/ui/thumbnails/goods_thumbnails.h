// Thumbnails of the vector screens for what is bought, drawn, staked, or needed for an evolution.
#pragma once

#include "game/ui/thumbnails/item_thumbnails.h"

namespace game {

class BitmapFontDisplay;
class NewIcon;
struct EvolutionNeedItemModel;

// Any goods as the thumbnail of their kind. Events have none.
class ShopThumbnailSwf : public AppDisplayObjectContainer {
 public:
  // Told the index at a tap on goods that have a page about them.
  explicit ShopThumbnailSwf(std::function<void(int)> thumbnailCallback);
  void Update(const AbstractShopItemModel& item);
  void SetIndex(int index) { index_ = index; }
  void Destroy() override;

 private:
  std::function<void(int)> callback_;
  std::shared_ptr<AppDisplayObjectContainer> thumb_;
  int index_ = 0;
};

// With how many are held and needed. A hand points at cards that are there but have yet to be chosen.
class EvolutionNeedItemThumbnailSwf : public ThumbnailSwf {
 public:
  static constexpr float SCALE = 0.9f, BaseWidth = 153;

  EvolutionNeedItemThumbnailSwf();
  void Update(std::shared_ptr<const EvolutionNeedItemModel> needItem);
  void UpdateCount();
  MovieClip& ButtonArea() const { return *buttonArea_; }  // unseen
  void Destroy() override;

 private:
  void Blink();

  std::shared_ptr<const EvolutionNeedItemModel> needItem_;
  std::shared_ptr<ThumbnailSwf> thumb_;
  std::shared_ptr<BitmapFontDisplay> enough_, tooFew_;
  std::shared_ptr<MovieClip> hand_, buttonArea_;
};

// A reward behind a star piece.
class ClassMatchStockEventThumbnailSwf : public ThumbnailSwf {
 public:
  ClassMatchStockEventThumbnailSwf();
  void Update(const ImmutableRewardModel& reward);
  void Destroy() override;

 private:
  std::shared_ptr<AppDisplayObjectContainer> reward_;
};

// Something drawn that is no card: it lies on its back until it is turned over. Needs the artwork GACHA.
class GachaResultItemThumbnailSwf : public ThumbnailSwf {
 public:
  GachaResultItemThumbnailSwf(RarityType grade, bool isFirstGet,
                              std::function<void(GachaResultItemThumbnailSwf&)> callback);
  void ShowItem(bool state) { item_->visible = state; }
  void ShowBack(bool state) { back_->visible = state; }

 private:
  std::shared_ptr<PieceBack> back_;
  std::shared_ptr<MovieClip> item_;
};

// A price in skin coins.
class SkinCoinTextView : public AppDisplayObjectContainer {
 public:
  SkinCoinTextView();
  void Update(std::int64_t price);

 private:
  std::shared_ptr<BitmapFontDisplay> price_;
};

// A character for profile cards as the shop lists it.
class ProfileCardSkinItemCharaThumbnailSwf : public ProfileCardSkinItemThumbnailSwf {
 public:
  explicit ProfileCardSkinItemCharaThumbnailSwf(
      std::function<void(ProfileCardSkinItemCharaThumbnailSwf&)> selectAction);

  void Update(const std::string& cardAssetId, int rarity, float delaySeconds);  // of a picture that has to be loaded
  bool IsLongTouch() const;
  bool IsNew() const;
  void SetIsNew(bool isNew);
  void Price(int price);
  void Destroy() override;

 private:
  std::shared_ptr<NewIcon> new_;
  std::shared_ptr<SkinCoinTextView> price_;
  int delay_ = 0;
};

}  // namespace game
