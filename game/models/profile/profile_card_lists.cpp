/*
 * Joins owned items with their master data into rows for the grids, and sorts those rows. Each
 * order is a key of doubles that is compared place by place, so a later place counts only when the
 * earlier ones are equal. Characters and surplus items sort upwards and negate what should come
 * highest first; skins sort downwards and need no negation. The sorts are stable, take their list
 * by value and return it. What the master raises for an unknown item passes through to the caller.
 */
#include "game/models/profile/profile_card_lists.h"

#include <algorithm>
#include <climits>

namespace game {

ProfileCardPossessionCharaDTO ProfileCardPossessionCharaDTO::Of(const ProfileCardPossession& owned,
                                                                const ProfileCardCharaModel& master, bool isChecked) {
  const MetaCardModel& card = *master.Card;
  return {owned.ItemId.Value, card.AssetId, card.Name_JP,        card.KanaName, master.Rarity,
          card.ReferenceNo,   card.Tribe,   owned.LatestGetTime, owned.Count,   isChecked};
}

// The grade is the caller's choice and need not follow from the copies owned. It must lie between
// 1 and the skin's highest, or SkinDTO raises std::out_of_range.
ProfileCardPossessionSkinDTO ProfileCardPossessionSkinDTO::Of(const ProfileCardPossession& owned,
                                                              const ProfileCardSkinModel& master, int grade,
                                                              bool isChecked) {
  return {
      owned.ItemId.Value,  master.Rarity, grade,
      owned.LatestGetTime, isChecked,     ProfileCardSkinAssetDTO::WithSkin(master.Category, SkinDTO(master, grade))};
}

ProfileCardExtraItemDTO ProfileCardExtraItemDTO::Of(const ProfileCardExtraItemModel& extra,
                                                    const ProfileCardPossession& owned,
                                                    const IProfileCardModelGenerator& master) {
  // Tribe stays UNKNOWN for a skin, and SortExtraItems depends on that to place skins after
  // characters.
  ProfileCardExtraItemDTO item{.ExtraItem = extra, .LatestGetTime = owned.LatestGetTime};
  if (extra.ItemId.IsChara()) {
    const ProfileCardCharaModel chara = master.CreateChara(extra.ItemId.Value);
    item.Rarity = chara.Rarity;
    item.SaleSkinCoin = chara.SaleSkinCoin;
    item.Tribe = chara.Card->Tribe;
    item.CharaAssetId = chara.Card->AssetId;
  } else {
    const ProfileCardSkinCategory category = ProfileCardDefinition::SkinCategory(extra.ItemId.Category);
    const ProfileCardSkinModel skin = master.CreateSkin(category, extra.ItemId.Value);
    item.Rarity = skin.Rarity;
    item.SaleSkinCoin = skin.SaleSkinCoin;
    item.Asset = ProfileCardSkinAssetDTO::WithSkin(category, SkinDTO(skin, 1));
  }
  return item;
}

namespace ProfileCardSorter {

// Places that an order leaves out are 0 and so decide nothing. For RARITY, a character of rarity
// 4, tribe 2 and number 120 gets {-4, 2, -120, 0}: higher rarity first, then the lower tribe, then
// the higher number. REF_NO negates twice and so runs upwards from the lowest number. With the
// default time of 0, GETTIME falls to tribe, rarity and number.
CharaKey KeyOfChara(ProfileCardCharaSort sort, Tribe tribe, int rarity, int referenceNo, double latestGetTime) {
  const double byTribe = static_cast<int>(tribe), rarest = -rarity, latest = -referenceNo;
  switch (sort) {
    case ProfileCardCharaSort::REF_NO:
      return {-latest};
    case ProfileCardCharaSort::RARITY:
      return {rarest, byTribe, latest};
    case ProfileCardCharaSort::TRIBE:
      return {byTribe, rarest, latest};
    default:
      return {-latestGetTime, byTribe, rarest, latest};
  }
}

Charas SortProfileCardCharaList(Charas charas, ProfileCardCharaSort sort) {
  std::ranges::stable_sort(charas, {}, [sort](const ProfileCardPossessionCharaDTO& chara) {
    return KeyOfChara(sort, chara.Tribe, chara.Rarity, chara.ReferenceNo, chara.LatestGetTime);
  });
  return charas;
}

Skins SortProfileCardSkinList(Skins skins, ProfileCardSkinSort sort) {
  // std::greater puts the largest key first, yet equal skins still keep their incoming order. By
  // RARITY, {3, 2, 100} comes before {3, 1, 900}: the grade decides before the time is looked at.
  std::ranges::stable_sort(skins, std::greater(), [sort](const ProfileCardPossessionSkinDTO& skin) {
    const double rarity = skin.Rarity, grade = skin.Grade;
    if (sort == ProfileCardSkinSort::RARITY) return std::array{rarity, grade, skin.LatestGetTime};
    // The constant 0.0 only fills the array to the common length; skins of equal grade and rarity
    // stay in the order they came in, whatever their time.
    if (sort == ProfileCardSkinSort::GRADE) return std::array{grade, rarity, 0.0};
    return std::array{skin.LatestGetTime, rarity, grade};
  });
  return skins;
}

ExtraItems SortExtraItems(ExtraItems items, ProfileCardExtraItemSortType sort) {
  std::ranges::stable_sort(items, {}, [sort](const ProfileCardExtraItemDTO& item) {
    const double category = static_cast<int>(item.ExtraItem.ItemId.Category), rarest = -item.Rarity;
    // INT_MAX stands in for the missing tribe and is larger than any tribe's number. Under TRIBE
    // all characters therefore precede all skins, which are then ordered among themselves by
    // category, rarity and time.
    const double tribe = item.Tribe == Tribe::UNKNOWN ? INT_MAX : static_cast<int>(item.Tribe);  // skins come last
    const double newest = -item.LatestGetTime;
    switch (sort) {
      case ProfileCardExtraItemSortType::GETTIME:
        return std::array{newest, category, tribe, rarest};
      case ProfileCardExtraItemSortType::RARITY:
        return std::array{rarest, category, tribe, newest};
      case ProfileCardExtraItemSortType::TRIBE:
        return std::array{tribe, category, rarest, newest};
      default:
        return std::array{category, tribe, rarest, 0.0};
    }
  });
  return items;
}

}  // namespace ProfileCardSorter
}  // namespace game
