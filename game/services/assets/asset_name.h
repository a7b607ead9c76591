// What addresses one asset, and the names of those that several screens share.
#pragma once

#include <compare>
#include <string>
#include <string_view>

#include "game/definitions/battles/sides.h"

namespace game {

enum class ShopType;

struct AssetName {
  std::string Bundle, Asset;
  std::string Material() const { return Bundle + "_" + Asset; }  // under which its material is kept
  auto operator<=>(const AssetName&) const = default;
};

// Bundles are found in any letter case, materials are not.
namespace AssetNameTable {

inline const AssetName AlertCoinIcon{"canvas/alert/coiniconview", "coiniconview"};
inline const std::string ThumbnailBundleName = "canvas/thumbnail";

AssetName Card(const std::string& cardAssetId);
AssetName CardDetailBackground(Tribe tribe);
AssetName ScrollBar();
AssetName SectionTable();
AssetName Thumbnail(const std::string& assetName);
AssetName TagBase(const std::string& baseName);
AssetName TagIcon(const std::string& iconName);
AssetName CoinIcon(const std::string& iconName);
AssetName CoinIcon(ShopType shopType);  // of what that shop takes
AssetName EventCoinIcon(const std::string& eventCoinId, const std::string& size);
AssetName CustomBattleConceptBanner(const std::string& bannerName);
AssetName SeasonMatchRuleBanner(const std::string& bannerName);
AssetName GachaTicket(const std::string& gachaTicketDesign);
AssetName ProfileCardBox(const std::string& boxId);
AssetName TrialDeck(const std::string& name);

}  // namespace AssetNameTable
}  // namespace game
