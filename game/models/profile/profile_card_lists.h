// What the grids of a profile card's parts show of each, and their orders. Equal ones keep theirs.
#pragma once

#include "game/models/profile/profile_card_items.h"

namespace game {

struct ProfileCardPossessionCharaDTO {
  std::string Id{}, AssetId{}, Name{}, KanaName{};
  int Rarity = 0, ReferenceNo = 0;
  game::Tribe Tribe = game::Tribe::UNKNOWN;
  double LatestGetTime = 0;
  std::int64_t Count = 0;
  bool IsChecked = false;

  static ProfileCardPossessionCharaDTO Of(const ProfileCardPossession& owned, const ProfileCardCharaModel& master,
                                          bool isChecked);
};

struct ProfileCardPossessionSkinDTO {
  std::string Id{};
  int Rarity = 0, Grade = 0;
  double LatestGetTime = 0;
  bool IsChecked = false;
  ProfileCardSkinAssetDTO Asset{};

  static ProfileCardPossessionSkinDTO Of(const ProfileCardPossession& owned, const ProfileCardSkinModel& master,
                                         int grade, bool isChecked);
};

// Copies that can be sold.
struct ProfileCardExtraItemDTO {
  ProfileCardExtraItemModel ExtraItem;
  int Rarity = 0;
  game::Tribe Tribe = game::Tribe::UNKNOWN;
  double LatestGetTime = 0;
  int SaleSkinCoin = 0;
  ProfileCardSkinAssetDTO Asset{};  // of a skin, always at its first grade
  std::string CharaAssetId{};

  static ProfileCardExtraItemDTO Of(const ProfileCardExtraItemModel& extra, const ProfileCardPossession& owned,
                                    const IProfileCardModelGenerator& master);
};

namespace ProfileCardSorter {

using Charas = std::vector<ProfileCardPossessionCharaDTO>;
using Skins = std::vector<ProfileCardPossessionSkinDTO>;
using ExtraItems = std::vector<ProfileCardExtraItemDTO>;

Charas SortProfileCardCharaList(Charas charas, ProfileCardCharaSort sort);
Skins SortProfileCardSkinList(Skins skins, ProfileCardSkinSort sort);
ExtraItems SortExtraItems(ExtraItems items, ProfileCardExtraItemSortType sort);

// The place of a character in an order: the smallest comes first.
using CharaKey = std::array<double, 4>;
CharaKey KeyOfChara(ProfileCardCharaSort sort, Tribe tribe, int rarity, int referenceNo, double latestGetTime = 0);

}  // namespace ProfileCardSorter
}  // namespace game
