// The kinds of things that a profile card is dressed with, and what the master says of one.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/cards/meta_card.h"

namespace game {

// The master, the lists and the shop each count in their own way.
NAMED_ENUM(ProfileCardSkinCategory, UNKNOWN = 0, BASE = 1, NAME = 2, PROFILE = 3, FRAME = 4);
NAMED_ENUM(ProfileCardItemCategory, UNKNOWN = 0, BASE = 1, FRAME = 2, CHARA = 3, NAME = 4, PROFILE = 5);
NAMED_ENUM(SkinCoinShopCategory, UNKNOWN = 0, BASE = 1, FRAME = 2, CHARA = 3, NAME = 4, PROFILE = 5, SALE = 6);

NAMED_ENUM(ProfileCardSkinSort, GETTIME, RARITY, GRADE);
NAMED_ENUM(ProfileCardCharaSort, GETTIME, REF_NO, RARITY, TRIBE);
NAMED_ENUM(ProfileCardExtraItemSortType, CATEGORY, GETTIME, RARITY, TRIBE);

// What a card's panel can tell.
NAMED_ENUM(ProfileCardPanelItemKey, UNKNOWN = -1, JOIN_TIME = 0, LOGIN_COUNT, USER_UQID, USER_COMMENT, TAG,
           BATTLE_WON_COUNT, FAVORITE_CONTENTS, USUALLY_PLAY_TIME, FAVORITE_DECK_ARCHETYPE, SKARVEL_HIGHEST_RANKING,
           CLASS_MATCH_HIGHEST_RANKING, GLORY_MODE_HIGHEST_RANKING, CUP_HIGHEST_RANKING, ROYAL_BATTLE_HIGHEST_RANKING,
           BATTLE_COUNT, FAVORITE_DECK_TYPE, PLAYSTYLE);

// A value that has no name or no counterpart raises std::invalid_argument.
namespace ProfileCardDefinition {

inline constexpr std::array AllSkinItemSorts{ProfileCardSkinSort::GETTIME, ProfileCardSkinSort::RARITY,
                                             ProfileCardSkinSort::GRADE};
inline constexpr std::array AllCharaSorts{ProfileCardCharaSort::GETTIME, ProfileCardCharaSort::REF_NO,
                                          ProfileCardCharaSort::RARITY, ProfileCardCharaSort::TRIBE};
inline constexpr std::array AllExtraItemSorts{
    ProfileCardExtraItemSortType::CATEGORY, ProfileCardExtraItemSortType::GETTIME, ProfileCardExtraItemSortType::RARITY,
    ProfileCardExtraItemSortType::TRIBE};
inline constexpr std::array AllItemCategories{ProfileCardItemCategory::BASE, ProfileCardItemCategory::FRAME,
                                              ProfileCardItemCategory::CHARA, ProfileCardItemCategory::NAME,
                                              ProfileCardItemCategory::PROFILE};
inline constexpr std::array AllSkinCategories{ProfileCardSkinCategory::BASE, ProfileCardSkinCategory::NAME,
                                              ProfileCardSkinCategory::PROFILE, ProfileCardSkinCategory::FRAME};

std::string_view GetName(ProfileCardItemCategory category);
std::string_view GetName(ProfileCardSkinSort sort);
std::string_view GetName(ProfileCardCharaSort sort);
std::string_view GetName(ProfileCardExtraItemSortType sort);
std::string_view Title(ProfileCardPanelItemKey key);

inline bool IsChara(ProfileCardItemCategory category) {
  return category == ProfileCardItemCategory::CHARA;
}
ProfileCardSkinCategory SkinCategory(ProfileCardItemCategory category);  // UNKNOWN for a character
ProfileCardItemCategory ItemCategory(SkinCoinShopCategory category);     // UNKNOWN for the sale

}  // namespace ProfileCardDefinition

struct ProfileCardItemId {
  ProfileCardItemCategory Category;
  std::string Value;  // a skin's id, or a character's card id

  ProfileCardItemId(ProfileCardItemCategory category, std::string value);  // UNKNOWN raises std::invalid_argument

  bool IsChara() const { return ProfileCardDefinition::IsChara(Category); }
  bool Equals(ProfileCardSkinCategory category, std::string_view itemId) const;
  auto operator<=>(const ProfileCardItemId&) const = default;
};

struct ProfileCardSkinModel {
  ProfileCardSkinCategory Category = ProfileCardSkinCategory::UNKNOWN;
  std::string Id{}, Name{};
  int Rarity = 0, SkinCoin = 0, SaleSkinCoin = 0;
  std::vector<JsonNode> GradeParts{};  // its look at each grade
  JsonNode Data{};

  int MaxGrade() const { return static_cast<int>(GradeParts.size()); }
  // By the copies owned.
  int Grade(std::int64_t count) const { return count < MaxGrade() ? static_cast<int>(count) : MaxGrade(); }
};

struct ProfileCardCharaModel {
  MetaCard Card;  // at its highest level
  int Rarity, SkinCoin, SaleSkinCoin;
};

// The master. What it lacks raises std::invalid_argument.
class IProfileCardModelGenerator {
 public:
  virtual ~IProfileCardModelGenerator() = default;
  virtual ProfileCardSkinModel CreateSkin(ProfileCardSkinCategory category, std::string_view id) const = 0;
  virtual ProfileCardCharaModel CreateChara(std::string_view cardId) const = 0;
};

}  // namespace game
