// The record of the player who is logged in. The UserManager owns it and alone changes it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "game/definitions/app/first_play_status.h"
#include "game/models/profile/user.h"

namespace game {

// The player's favourite cards in his order, as copies. The first is his leader.
class FavoriteSelectionModel {
 public:
  explicit FavoriteSelectionModel(const JsonNode& array = {});

  const MetaCards& ToList() const { return cards_; }
  int Count() const { return static_cast<int>(cards_.size()); }
  MetaCards ToHomeList() const;  // each followed by the card that it turns into
  bool IsExist(const MetaCardModel& card) const;

  void SetFavorites(const MetaCards& cards);  // each once
  bool UpdateFavoriteIfExists(const MetaCardModel& newCard);

 private:
  MetaCards cards_;
};

struct ClassMatchClass {
  std::string Name;
  ClassMatchId Id = ClassMatchId::UNKNOWN;

  static ClassMatchClass Read(const JsonNode& node, const std::string& prefix);  // of "_name" and "_id"
};

struct LoginUserClassMatchStatus {
  int ClassPoint = 0;
  game::ClassRankId ClassRankId = game::ClassRankId::UNKNOWN;
  game::ClassRankId LastClassRankId = game::ClassRankId::UNKNOWN;
  ClassMatchClass CurrentClass, LastHighestClass;

  LoginUserClassMatchStatus() = default;
  explicit LoginUserClassMatchStatus(const JsonNode& node);
};

// What the player has not read yet.
struct SummaryModel {
  bool NewsUpdate = false, CorvaneChannelUpdate = false;
};

// Times are the server's Unix milliseconds.
struct LoginUserModel : UserModel {
  std::string UserUqId;
  double JoinTime = 0;
  int LoginCount = 0;
  int MaxRank = 0;
  std::int64_t Exp = 0, ExpProgress = 0, NextRankExp = 0;
  int Strength = 0;
  int MaxCost = 0;

  int CurrentStamina = 0, MaxStamina = 0;
  int RecoverySpeed = 0;         // seconds for a point
  double FirstRecoveryTime = 0;  // of the next point

  int VC = 0;  // the paid currency
  std::int64_t Gold = 0, ReverseCoin = 0, BattleCoin = 0, SkinCoin = 0;
  std::int64_t RoyalMedal1 = 0, RoyalMedal2 = 0, RoyalMedal3 = 0;

  int MaxBoxSlot = 0;  // of each of the two boxes
  int CurrentNormalCard = 0, CurrentReinforceCard = 0;
  FavoriteSelectionModel Favorite;

  SummaryModel Summary;
  LoginUserClassMatchStatus ClassMatch;
  std::optional<std::string> BattleNo, PvPBattleNo, GameNo;  // of battles that have not ended
  std::string TutorialStatus;                                // a digit for each flag of tutorial_flags.h
  game::FirstPlayStatus FirstPlayStatus = game::FirstPlayStatus::INTRO;

  bool RemindChangeDeviceLink = false;
  bool TrainingBattlePush = false, CustomBattleInvitePush = false;
  bool StampDisabled = false, IsShowLike = false, IsPowerUpSuccessEnabled = false;

  LoginUserModel();  // nobody. Like every login user it has a Helper
  explicit LoginUserModel(const JsonNode& node);

  std::string DisplayUserUqId() const;  // in groups of four
  bool IsMaxStamina() const { return CurrentStamina >= MaxStamina; }
  double RecoveryCompleteTime() const;  // 0 when it is full
  bool CanApplyFriend() const { return CurrentFriend < MaxFriend; }
  bool IsOverMaxNormalBoxSlot() const { return CurrentNormalCard > MaxBoxSlot; }
  bool IsOverMaxReinforceBoxSlot() const { return CurrentReinforceCard > MaxBoxSlot; }
  bool IsMaxNormalBoxSlot() const { return CurrentNormalCard >= MaxBoxSlot; }
  bool IsMaxReinforceBoxSlot() const { return CurrentReinforceCard >= MaxBoxSlot; }

  // Changes that reach more than one member: the leader follows the favourites, the classes the status, and the profile
  // card the comment and the tags.
  void SetFavorites(const MetaCards& cards);
  bool UpdateCardIfRequired(const MetaCard& card);  // whether it is a helper or a favourite
  void ChangeClassMatchStatus(LoginUserClassMatchStatus status);
  void ChangeUserComment(std::string comment);
  void ChangeTags(std::shared_ptr<const TagDetailModel> tag1, std::shared_ptr<const TagDetailModel> tag2);

 private:
  void FollowFavorites();
};

}  // namespace game
