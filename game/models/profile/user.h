// A player as everybody may see him. The records of friends, opponents and rankings derive from it or hold one.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "game/definitions/cards/meta_card.h"
#include "game/definitions/rewards/title_ids.h"
#include "game/models/profile/display_titles.h"

namespace game {

struct ProfileCard;
struct TagDetailModel;

// The cards that a player lends to others: at most one god, one demon and one dragon.
class HelperModel {
 public:
  explicit HelperModel(const JsonNode& node = {});

  MetaCard Item(Tribe tribe) const;  // null when there is none
  bool IsExist(const MetaCardModel& card) const;

  void SetHelperCard(const MetaCard& card);
  // These tell whether the card was a helper. One whose tribe has changed is none any longer.
  bool RemoveHelperCardIfExist(std::string_view uqId);
  bool UpdateHelperCardIfExist(const MetaCard& newCard);

 private:
  std::array<MetaCard, 3> cards_;
};

struct UserModel {
  std::uint64_t UserId = 0;
  std::string Username;
  std::string UserComment;
  double LastPlayTime = 0;
  int Rank = 0;
  MetaCard LeaderCard;  // may be null
  int BattleCount = 0, BattleWonCount = 0;
  int CurrentFriend = 0, MaxFriend = 0;
  bool IsFriend = false, IsOfficial = false, IsAmbassador = false, IsNew = false;
  bool Deleted = false;

  game::CupTitleId CupTitleId = game::CupTitleId::UNKNOWN;
  ClassMatchId ClassMatchClassId = ClassMatchId::UNKNOWN;
  ClassMatchId LastHighestClassId = ClassMatchId::UNKNOWN;
  game::ClassRankId ClassRankId = game::ClassRankId::UNKNOWN;  // only rankings tell it
  game::ClassRankId LastClassRankId = game::ClassRankId::UNKNOWN;
  RoyalBattleGrade RoyalBattleGradeId = RoyalBattleGrade::UNKNOWN;
  game::GloryModeRankId GloryModeRankId = game::GloryModeRankId::UNKNOWN;
  game::EventTitleId EventTitleId = game::EventTitleId::UNKNOWN;
  game::SkarvelTitleId SkarvelTitleId = game::SkarvelTitleId::UNKNOWN;
  ImmutableDisplayTitles DisplayTitles;

  std::optional<HelperModel> Helper;
  std::shared_ptr<const TagDetailModel> Tag1, Tag2;
  std::shared_ptr<const game::ProfileCard> ProfileCard;  // his main one; null when he has none

  UserModel() = default;
  explicit UserModel(const JsonNode& node);  // needs the master if it holds cards
};

// What a player's cell shows. Of a deleted player that is next to nothing.
namespace UserDisplayConverter {

std::string UserComment(const UserModel& user);
std::string Rank(const UserModel& user);
std::string BattleWonCount(const UserModel& user);
std::string BattleCount(const UserModel& user);
const TagDetailModel* Tag1(const UserModel& user);
const TagDetailModel* Tag2(const UserModel& user);
const HelperModel* Helper(const UserModel& user);

// Whether a title is both earned and chosen.
bool VisibleSkarvel(const ImmutableDisplayTitles& titles, SkarvelTitleId skarvelTitleId);
bool VisibleCup(const ImmutableDisplayTitles& titles, CupTitleId cupTitleId);
bool VisibleClassMatch(const ImmutableDisplayTitles& titles, ClassMatchId classMatchId);
bool VisibleRoyalBattle(const ImmutableDisplayTitles& titles, RoyalBattleGrade royalBattleGrade);
bool VisibleGloryMode(const ImmutableDisplayTitles& titles, GloryModeRankId gloryModeRankId);

}  // namespace UserDisplayConverter

// A row of a ranking.
struct RankingModel {
  UserModel User;
  std::int64_t Ranking = 0, Point = 0;

  explicit RankingModel(const JsonNode& node);
};

}  // namespace game
