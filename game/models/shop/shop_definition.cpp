/*
 * Looks up the Japanese words that the exchange shops show for item kinds, sort keys and medals.
 * The tables are indexed by enum value, and the coin names and alert titles are built on GetName,
 * so a changed word there shows up in them too.
 */
#include "game/models/shop/shop_definition.h"

#include <algorithm>

#include "engine/base/number_text.h"

namespace game::ShopDefinition {

std::string GetName(ShopItemType kind) {
  // The entries must follow the order of ShopItemType. Two neighbouring kinds share one word, so
  // the repeated entry has to stay or all later names would shift.
  static constexpr std::array NAMES{" - ",
                                    "駒",
                                    "進化アイテム",
                                    "イベント",
                                    "ゴールド",
                                    "逆転コイン",
                                    "バトルコイン",
                                    "ガチャチケット",
                                    "ショップアイテム",
                                    "スキンパーツ",
                                    "スキンパーツ",
                                    "プレイヤータグ",
                                    "セット",
                                    "スキンポイント",
                                    "スキン宝箱"};
  // A negative value becomes a huge one in this cast, so the single comparison below catches both
  // ends.
  const auto place = static_cast<std::size_t>(kind);
  return place < NAMES.size() ? NAMES[place] : "ショップアイテム";
}

std::string GetName(SkinCoinShopCharaSort key) {
  static constexpr std::array NAMES{"図鑑No", "レアリティ", "属性"};
  const auto place = static_cast<std::size_t>(key);
  return place < NAMES.size() ? NAMES[place] : "Invalid key: " + NumberText(static_cast<int>(key));
}

std::string ShortCoinName(ShopItemType kind) {
  using enum ShopItemType;
  return kind == GOLD || kind == REVERSE_COIN || kind == BATTLE_COIN || kind == SKIN_COIN ? GetName(kind) : "-";
}

std::string AlertTitle(ShopItemType kind) {
  using enum ShopItemType;
  const bool isNamed = kind == CARD || kind == EVENT || kind == GACHA_TICKET || kind == PROFILE_CARD_CHARA;
  return isNamed ? GetName(kind) + "交換" : "交換確認";
}

bool IsRoyalMedalShop(ShopType shop) {
  return std::ranges::count(AllRoyalMedalShopTypes, shop) > 0;
}

std::string RoyalMedalName(ShopType shop) {
  std::string name = "ロイヤルメダル";
  // Adds one star per step until the shop is met, so ROYAL_MEDAL_2 gets two. The count rests on
  // the order of AllRoyalMedalShopTypes.
  for (const ShopType medal : AllRoyalMedalShopTypes) {
    name += "★";
    if (medal == shop) return name;
  }
  return "";
}

}  // namespace game::ShopDefinition
