// What a colosseum asks of its players, and how the two partners of a tag colosseum find each other.
#pragma once

#include "game/definitions/rewards/result_messages.h"
#include "game/models/profile/friends.h"
#include "game/models/shared/shared_records.h"

namespace game {

// --- Challenges

enum class ChallengePlayerTagType { Solo = 1, Tag = 2 };

// A tag that the challenges behind it earn. A pair has three lists of them in place of one.
struct ColosseumTagModel {
  using ChallengeList = std::vector<game::ChallengeModel>;

  TagModel Tag;
  std::int64_t TotalExp = 0, Exp = 0, NeedExp = 0;
  ChallengeStatus Status = ChallengeStatus::UNKNOWN;
  ChallengePlayerTagType ChallengeTagType;
  ChallengeList Challenges, OwnChallenges, PartnerChallenges, TeamChallenges;

  ColosseumTagModel(const JsonNode& node, const RewardReader& reader);

  bool IsTagColosseum() const { return ChallengeTagType == ChallengePlayerTagType::Tag; }
  int Count() const;
  int ClearCount() const;
  bool IsEtc() const;  // they earn things, and no tag
  bool IsNeedExpChallenge() const { return NeedExp > 0; }
  bool IsCleard() const { return Exp >= (IsNeedExpChallenge() ? NeedExp : TotalExp); }

 private:
  template <class Test>
  int CountThose(const Test& test) const;
};

// The answer of "/colosseum/challenge".
struct ColosseumChallengeInfoModel {
  std::vector<ColosseumTagModel> Tags;
  std::optional<UserModel> PartnerUser;
  bool CanDisbandTag = false;
  ResultMessageListModel Messages;

  ColosseumChallengeInfoModel(const JsonNode& node, const RewardReader& reader);
};

// --- Players who look for a partner

struct TagColosseumPlayStyleModel {
  int Id = 0;
  std::string Text;

  explicit TagColosseumPlayStyleModel(const JsonNode& node);
};
using TagPlayStyles = std::vector<TagColosseumPlayStyleModel>;

NAMED_ENUM(TagStatus, UNKNOWN = 0, AVAILABLE = 1, ESTABLISHED = 2, NOT_AVAILABLE = 3, AGREE = 4, ENABLE_CANCEL = 5);

struct TagColosseumPlayerModel : UserModel {
  TagPlayStyles PlayStyles;

  explicit TagColosseumPlayerModel(const JsonNode& node);
};

// One who has invited the player.
struct TagColosseumReceivePlayerModel : TagColosseumPlayerModel {
  std::string ReceiveNo;
  double ReceiveTime = 0;

  explicit TagColosseumReceivePlayerModel(const JsonNode& node);
};

// One whom the player has invited.
struct TagColosseumRequestPlayerModel : TagColosseumPlayerModel {
  std::string RequestNo;

  explicit TagColosseumRequestPlayerModel(const JsonNode& node);
};

// The answer of "/colosseum/tagidsearch".
struct TagColosseumSearchModel : TagColosseumPlayerModel {
  game::TagStatus TagStatus = game::TagStatus::UNKNOWN;
  double RegisterTime = 0;

  explicit TagColosseumSearchModel(const JsonNode& node);
};

struct TagColosseumFriendModel : FriendModel {
  TagPlayStyles PlayStyles;
  game::TagStatus TagStatus = game::TagStatus::UNKNOWN;

  explicit TagColosseumFriendModel(const JsonNode& node);
};

// --- The search

// The answer of "/colosseum/taginfo".
struct TagColosseumInfoModel {
  TagPlayStyles PlayStyles, SetPlayStyles;
  int TagRequestCountLimit = 0;
  std::vector<TagColosseumReceivePlayerModel> ReceivePlayers;
  std::vector<TagColosseumRequestPlayerModel> RequestPlayers;

  explicit TagColosseumInfoModel(const JsonNode& node);

  bool IsRequestLimit() const { return RestRequestCount() == 0; }
  int RestRequestCount() const;
  void ChangeSetPlayStyles(const std::vector<int>& ids);  // the first two of them, in the order of all styles
  void RemoveTagReceive(std::uint64_t userId);
  void RemoveTagRequest(std::uint64_t userId);
};

// The answer of "/colosseum/tagquicksearch".
struct TagQuickSearchResultModel {
  std::optional<std::string> Ticket, MatchToken, PlayServer;
  std::shared_ptr<const TagColosseumPlayerModel> FoundUser;  // null: nobody yet

  TagQuickSearchResultModel() = default;
  explicit TagQuickSearchResultModel(const JsonNode& node);
};

}  // namespace game
