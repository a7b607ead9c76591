// Boxes that hold one part of a profile card each, and what was inside; and the players who like the card.
#pragma once

#include <string>
#include <vector>

#include "game/definitions/app/app_model.h"
#include "game/models/profile/friends.h"
#include "game/models/profile/profile_card_looks.h"

namespace game {

struct ProfileCardBox {
  std::string BoxUqId, BoxId;

  static ProfileCardBox Read(const JsonNode& node);  // without an id it raises std::invalid_argument
  bool operator==(const ProfileCardBox&) const = default;
};

struct ProfileCardBoxMast {  // a kind of box
  std::string BoxId{}, Name{}, DescURL{}, BoxDesign{};
  double ToTime = 0;  // negative: it can always be opened

  static ProfileCardBoxMast Read(const JsonNode& node);
};

// The boxes that have been loaded so far, page by page.
class ProfileCardBoxList {
 public:
  explicit ProfileCardBoxList(const JsonNode& node);

  int TotalCount;  // on the server

  bool IsEmpty() const { return TotalCount < 1; }
  int CurrentCount() const { return static_cast<int>(boxes_.size()); }
  const ProfileCardBox* FindBox(int index) const;             // null outside the list
  ProfileCardBoxMast FindBoxMast(std::string_view id) const;  // an empty one, without an end, when none was told

  void AddBoxList(int rangeFrom, const ProfileCardBoxList& page);  // from 1; each box stays there once
  void RemoveBox(const std::string& boxUqId);

 private:
  std::vector<ProfileCardBox> boxes_;
  std::vector<ProfileCardBoxMast> kinds_;
};

struct ProfileCardBoxOpenResult {
  std::string BoxUqId;
  ProfileCardItemCategory Category;
  std::string CardId, ItemId;  // one of them
  ImmutableBeforeAfterModel<int> ProfileCardBoxBeforeAfter, ItemCountBeforeAfter;

  explicit ProfileCardBoxOpenResult(const JsonNode& node);

  // A first copy is none, nor is one beyond the highest grade.
  bool IsGradeUp(int maxGrade) const {
    return ItemCountBeforeAfter.After > 1 && ItemCountBeforeAfter.After <= maxGrade;
  }
};

// What the opening shows.
struct ProfileCardBoxOpenResultDTO {
  ProfileCardItemCategory ItemCategory;
  std::string ItemId, Name;  // of a character the id of its pictures
  int Rarity = 0, Grade = 1;
  bool IsGradeUp = false;
  std::optional<SkinDTO> OpenedSkinDTO{}, GradeUpSkinDTO{};  // at the first grade, and at the one that is reached

  // Something that the master lacks raises std::invalid_argument.
  static ProfileCardBoxOpenResultDTO Of(const ProfileCardBoxOpenResult& result,
                                        const IProfileCardModelGenerator& master);
};

struct ProfileCardLikedUser : UserModel {
  double LikeReceiveTime = 0;

  explicit ProfileCardLikedUser(const JsonNode& node);
};

struct ProfileCardLikeReceiveList : UserListModel<ProfileCardLikedUser> {
  explicit ProfileCardLikeReceiveList(const JsonNode& node) : UserListModel(node, "like_receive") {}
};

}  // namespace game
