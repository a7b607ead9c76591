#include "game/models/profile/profile_card_lists.h"

#include <algorithm>

namespace game::ProfileCardSorter {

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
  std::ranges::stable_sort(skins, std::greater(), [sort](const ProfileCardPossessionSkinDTO& skin) {
    const double rarity = skin.Rarity, grade = skin.Grade;
    if (sort == ProfileCardSkinSort::RARITY) return std::array{rarity, grade, skin.LatestGetTime};
    if (sort == ProfileCardSkinSort::GRADE) return std::array{grade, rarity, 0.0};
    return std::array{skin.LatestGetTime, rarity, grade};
  });
  return skins;
}

}  // namespace game::ProfileCardSorter
