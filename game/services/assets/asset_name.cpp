/*
 * Builds the bundle and asset pair that addresses a piece of content, from a fixed directory
 * pattern and the id or enum value passed in. Nothing here loads or looks anything up, so a pair
 * comes back even for content that does not exist.
 */
#include "game/services/assets/asset_name.h"

#include "engine/base/text.h"
#include "game/definitions/rewards/shop_item.h"

namespace game::AssetNameTable {

AssetName Card(const std::string& cardAssetId) {
  // The capital P counts in Material(): id "7" gives "chara/Piece/7_7", a different key from one
  // built on "chara/piece/7".
  return {"chara/Piece/" + cardAssetId, cardAssetId};
}
AssetName CardDetailBackground(Tribe tribe) {
  return {"canvas/card_detail_bg", std::string(EnumName(tribe))};
}
AssetName ScrollBar() {
  return {"canvas/scrollbar", "ScrollbarVertical"};
}
AssetName SectionTable() {
  return {"canvas/sectiontableview", "SectionTableView"};
}
AssetName Thumbnail(const std::string& assetName) {
  return {ThumbnailBundleName, assetName};
}
AssetName TagBase(const std::string& baseName) {
  return {"tag/baselevel/" + baseName, baseName};
}
AssetName TagIcon(const std::string& iconName) {
  return {"tag/icon/" + iconName, iconName};
}
AssetName CoinIcon(const std::string& iconName) {
  return {"sprite/coin", iconName};
}
AssetName CoinIcon(ShopType shopType) {
  // SKIN_COIN_CHARA borrows the icon of SKIN_COIN; other types use their own enum name in lower
  // case, so renaming an enumerator changes the asset asked for.
  return CoinIcon(ToLower(EnumName(shopType == ShopType::SKIN_COIN_CHARA ? ShopType::SKIN_COIN : shopType)));
}
AssetName EventCoinIcon(const std::string& eventCoinId, const std::string& size) {
  return {"eventcoin/" + eventCoinId, size};
}
AssetName CustomBattleConceptBanner(const std::string& bannerName) {
  return {"custombattlebanner/custom_" + bannerName, "custom_" + bannerName};
}
AssetName SeasonMatchRuleBanner(const std::string& bannerName) {
  return {"sesonmatchrulebanner/" + bannerName, bannerName};
}
AssetName GachaTicket(const std::string& gachaTicketDesign) {
  return {"gachaticket/" + gachaTicketDesign, gachaTicketDesign};
}
AssetName ProfileCardBox(const std::string& boxId) {
  // Boxes differ by bundle alone; the asset inside is "1" for each.
  return {"profilecardbox/" + boxId, "1"};
}
AssetName TrialDeck(const std::string& name) {
  return {"trialdeck/" + name, name};
}

}  // namespace game::AssetNameTable
