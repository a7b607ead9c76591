// The skins and characters that a player owns. Copies raise a skin's grade; those beyond its highest, and a character's
// second, are surplus and can be sold.
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "game/models/profile/profile_card_looks.h"

namespace game {

struct ProfileCardPossession {
  ProfileCardItemId ItemId;
  std::int64_t Count = 0;
  double LatestGetTime = 0;  // 0: not known

  static ProfileCardPossession Read(const JsonNode& node, ProfileCardItemCategory category);

  int Grade(int maxGrade) const { return Count < maxGrade ? static_cast<int>(Count) : maxGrade; }
};
using ProfileCardPossessionSkinItem = ProfileCardPossession;
using ProfileCardPossessionChara = ProfileCardPossession;
using ProfileCardPossessions = std::vector<ProfileCardPossession>;

class ProfileCardItemList {
 public:
  explicit ProfileCardItemList(const JsonNode& node);  // a category of skins that comes twice is a FormatError

  const ProfileCardPossessions& GetAllItems(ProfileCardItemCategory category) const;  // empty when none was told
  const ProfileCardPossessions& GetAllCharas() const { return GetAllItems(ProfileCardItemCategory::CHARA); }
  // Null for what he does not own.
  const ProfileCardPossession* Find(ProfileCardItemCategory category, std::string_view itemId) const;
  const ProfileCardPossession* FindChara(std::string_view cardId) const {
    return Find(ProfileCardItemCategory::CHARA, cardId);
  }

 private:
  std::map<ProfileCardItemCategory, ProfileCardPossessions> items_;
};

struct ProfileCardExtraItemModel {
  ProfileCardItemId ItemId;
  std::int64_t ExtraCount;

  JsonNode ToJSON() const;  // as a sale names it
};

// Characters first. What the masters lack is left out.
struct ProfileCardExtraItemListModel {
  std::vector<ProfileCardExtraItemModel> AllExtraItems;

  ProfileCardExtraItemListModel(const std::vector<ProfileCardCharaModel>& charaMasters,
                                const ProfileCardPossessions& charas,
                                const std::vector<ProfileCardSkinModel>& skinMasters,
                                const ProfileCardPossessions& skins);
};

struct ProfileCardItemSaleResultModel {
  ImmutableDistRewardsModel DistRewards;
  std::vector<ImmutableBeforeAfterModel<std::int64_t>> ProfileCardItem;  // how many of each are owned

  ProfileCardItemSaleResultModel(const JsonNode& node, const RewardReader& reader);
};

// Describes an item, owned or not.
class ProfileCardItemService {
 public:
  // The generator must outlive this.
  ProfileCardItemService(const IProfileCardModelGenerator& generator, ProfileCardPossessions skins,
                         const ProfileCardPossessions& charas);

  PossessionSkinItemDetailDTO DetailSkinDTO(const ProfileCardItemId& id) const;
  PossessionCharaDetailDTO DetailCharaDTO(const ProfileCardItemId& id) const;

 private:
  ProfileCardPossession PossessionOf(const ProfileCardItemId& id) const;

  const IProfileCardModelGenerator& generator_;
  ProfileCardPossessions owned_;
};

}  // namespace game
