/*
 * Turns a user into the status that is drawn, with either his highest or his current class. The
 * variants start from HighestClass and overwrite single fields.
 */
#include "game/models/profile/user_status.h"

namespace game::UserStatusTransformer {

UserStatusViewDTO HighestClassWithIgnoreDeleted(const UserModel& user) {
  // Filled by position, so the order must match the fields of UserStatusViewDTO.
  return {user.Username,      user.IsFriend,       user.IsOfficial,         user.IsAmbassador,
          user.DisplayTitles, user.CupTitleId,     user.LastHighestClassId, user.LastClassRankId,
          user.EventTitleId,  user.SkarvelTitleId, user.RoyalBattleGradeId, user.GloryModeRankId};
}

UserStatusViewDTO HighestClass(const UserModel& user) {
  // The remaining fields keep their defaults.
  if (user.Deleted) return {.Username = "存在しないアカウント", .DisplayTitles = user.DisplayTitles};
  return HighestClassWithIgnoreDeleted(user);
}

UserStatusViewDTO CurrentClass(const UserModel& user) {
  UserStatusViewDTO status = HighestClass(user);
  // Without this return a deleted player would get his class back.
  if (user.Deleted) return status;
  status.ClassId = user.ClassMatchClassId;
  status.ClassRankId = user.ClassRankId;
  return status;
}

UserStatusViewDTO SkarvelSeasonAward(const UserModel& user, SkarvelTitleId seasonTitle) {
  UserStatusViewDTO status = HighestClass(user);
  if (user.Deleted) return status;
  status.SkarvelTitleId = seasonTitle;
  // For these titles the player's own choice is replaced, so that the Skarvel title shows even if
  // he had not chosen it, and no other does.
  if (seasonTitle >= SkarvelTitleId::CHAMP_1 && seasonTitle <= SkarvelTitleId::CHAMP_3)
    status.DisplayTitles = ImmutableDisplayTitles({DisplayTitle::SKARVEL});
  return status;
}

}  // namespace game::UserStatusTransformer
