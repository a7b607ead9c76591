// A player's profile card as the server keeps it, and the list of his cards. A card never changes: an edit makes
// another one.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/app/feature_status.h"
#include "game/models/profile/profile_card_panel.h"

namespace game {

struct ProfileCard;
struct TagDetailModel;
using ProfileCardPtr = std::shared_ptr<const ProfileCard>;

// A part that the card wears.
struct ProfileCardSkin {
  std::string ItemId;
  int Grade = 0;
};

// The figure, and where the player has put it.
struct ProfileCardChara {
  std::string CardId;
  float X = 0, Y = 0, Size = 1;
};

struct ProfileCardLike {
  int LikeCount = 0;
  bool AlreadyLike = false;  // by whoever is looking
  bool LikeEnabled = false;  // the owner shows the number
};

struct ProfileCard {
  ProfileCardSkin Base, Name, Profile;
  std::optional<ProfileCardSkin> Frame;
  ProfileCardChara Chara;
  std::vector<ProfileCardPanelItem> Items;  // of the panel, from one to six
  ProfileCardLike Like;

  static ProfileCardPtr FromJSON(const JsonNode& node);  // an incomplete or unknown card raises std::invalid_argument
  // Null when the node tells no card; of one that cannot be read a report is made.
  static ProfileCardPtr ReadIfSent(const JsonNode& node);

  // Empty for a frame that is not there. UNKNOWN raises std::invalid_argument.
  std::string ItemId(ProfileCardItemCategory category) const;
  int ItemGrade(ProfileCardItemCategory category) const;  // 0 for a character

  ProfileCardPtr WithSkin(ProfileCardItemCategory category, std::optional<ProfileCardSkin> skin) const;
  ProfileCardPtr WithChara(ProfileCardChara chara) const;
  ProfileCardPtr WithItems(std::vector<ProfileCardPanelItem> items) const;
  // The same card when its panel does not tell these.
  ProfileCardPtr WithNewUserComment(const std::string& comment) const;
  ProfileCardPtr WithNewPlayerTag(const TagDetailModel* tag1, const TagDetailModel* tag2) const;

 private:
  ProfileCardPtr WithValue(ProfileCardPanelItemKey key, const PanelItemValue& value) const;
};

// The player's own cards by their places, which are all that the server knows them by. The first is the main one.
class ProfileCardList {
 public:
  static constexpr int MainCardIndex = 0;

  explicit ProfileCardList(const JsonNode& node);  // a closed feature may send no cards

  StatusModel Status;
  double SurplusProfileCardItemLatestGetTime;  // 0: there is no surplus

  int Count() const { return static_cast<int>(cards_.size()); }
  ProfileCardPtr Find(int index) const { return index >= 0 && index < Count() ? cards_[index] : nullptr; }
  ProfileCardPtr Main() const { return Find(MainCardIndex); }  // null without cards
  void SetMainCard(int index);                                 // it moves to the front
  void SetProfileCard(int index, ProfileCardPtr card) { cards_.at(index) = std::move(card); }

 private:
  std::vector<ProfileCardPtr> cards_;
};

}  // namespace game
