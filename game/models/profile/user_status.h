// A player's name with the marks and titles that are shown beside it.
#pragma once

#include "game/models/profile/user.h"

namespace game {

struct UserStatusViewDTO {
  std::string Username{};
  bool IsFriend = false, IsOfficial = false, IsAmbassador = false;
  ImmutableDisplayTitles DisplayTitles;
  game::CupTitleId CupTitleId = game::CupTitleId::UNKNOWN;
  ClassMatchId ClassId = ClassMatchId::UNKNOWN;
  game::ClassRankId ClassRankId = game::ClassRankId::UNKNOWN;
  game::EventTitleId EventTitleId = game::EventTitleId::UNKNOWN;
  game::SkarvelTitleId SkarvelTitleId = game::SkarvelTitleId::UNKNOWN;
  RoyalBattleGrade RoyalBattleGradeId = RoyalBattleGrade::UNKNOWN;
  game::GloryModeRankId GloryModeRankId = game::GloryModeRankId::UNKNOWN;
};

// A deleted player has neither name nor marks, unless that is ignored.
namespace UserStatusTransformer {
UserStatusViewDTO HighestClass(const UserModel& user);
UserStatusViewDTO CurrentClass(const UserModel& user);
UserStatusViewDTO HighestClassWithIgnoreDeleted(const UserModel& user);
UserStatusViewDTO SkarvelSeasonAward(const UserModel& user, SkarvelTitleId seasonTitle);
}  // namespace UserStatusTransformer

}  // namespace game
