// The square pictures of items on the vector screens: their base, and the kinds that show one symbol or one picture.
// They stay blank unless the artwork MAIN_ASSETS and MAIN_PIECE is loaded, as it is in the main scene.
#pragma once

#include <cstdint>
#include <functional>

#include "game/definitions/app/common_definition.h"
#include "game/definitions/rewards/rewards.h"
#include "game/services/assets/asset_name.h"
#include "game/ui/widgets/lists/index_path.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BitmapText;
class BundlePicture;

// Of both families of thumbnails: darkness marks what is done, checked or not to be had.
namespace ThumbnailColor {
inline constexpr Color NORMAL_COLOR{1, 1, 1, 1};
inline constexpr Color DARKNESS_COLOR{120 / 255.0f, 120 / 255.0f, 120 / 255.0f, 1};
inline constexpr Color Of(bool isDark) {
  return isDark ? DARKNESS_COLOR : NORMAL_COLOR;
}
}  // namespace ThumbnailColor

class ThumbnailSwf : public AppDisplayObjectContainer {
 public:
  using Action = std::function<void()>;
  using AppDisplayObjectContainer::AppDisplayObjectContainer;

  // For the list that owns it.
  int Index = 0;
  game::IndexPath IndexPath{};

  void UpdateAmount(std::int64_t amount, bool useCross);
  void HideAmount();
  void RemoveAmount();
  void SetCustomAmountIcon(std::shared_ptr<MovieClip> icon, int rightMarginOffset);  // left of the next amount

  void AddHole();  // a shadow below the item
  void RemoveHole();
  void SetCallback(Action callback);  // of a tap; none changes nothing
  void Destroy() override;

 protected:
  UIButtonSwf* BaseButton() const { return baseButton_.get(); }

 private:
  std::shared_ptr<MovieClip> hole_, amountIcon_;
  std::shared_ptr<BitmapText> amount_;
  std::shared_ptr<UIButtonSwf> baseButton_;
  float amountIconMargin_ = 0;
};

// Gold, coins, medals and whatever else always looks the same.
class SymbolThumbnailSwf : public ThumbnailSwf {
 public:
  explicit SymbolThumbnailSwf(std::shared_ptr<MovieClip> symbol);

  static std::shared_ptr<SymbolThumbnailSwf> Of(RewardType type);  // null for a type whose items differ in looks
  static std::shared_ptr<SymbolThumbnailSwf> StarPiece(bool isSale);
  static std::shared_ptr<SymbolThumbnailSwf> Set();
  static std::shared_ptr<SymbolThumbnailSwf> SaleBox();  // of the artwork PURCHASE
  static std::shared_ptr<SymbolThumbnailSwf> OtherReward(std::string_view id);
};

class BeginnerPackThumbnailSwf : public ThumbnailSwf {
 public:
  BeginnerPackThumbnailSwf(std::string_view assetName, Action selectCallback);
  bool ButtonEnabled() const;
  void SetButtonEnabled(bool enabled);
  void Destroy() override;
};

// A picture out of a bundle on a plate.
class MaterialThumbnailSwf : public ThumbnailSwf {
 public:
  MaterialThumbnailSwf();
  void Update(const AssetName& name, bool keepPrevThumbnail = false);  // the last one counts; an empty name shows none
  void SetMaterialScale(float scale);
  void SetMaterialOffset(float offsetX, float offsetY);
  void HideBase();

 private:
  std::shared_ptr<MovieClip> target_;
  std::shared_ptr<BundlePicture> picture_;
};

// The reverse of a piece, which tells its rarity. That of the rarest shimmers.
class PieceBack : public AppDisplayObjectContainer {
 public:
  explicit PieceBack(game::RarityType rarityType);
  const game::RarityType RarityType;
};

}  // namespace game
