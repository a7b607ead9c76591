// Recorded games of other players that the server has picked for watching, and the votes on who wins them.
#pragma once

#include "game/models/profile/user.h"
#include "game/models/selection/battle_category_info.h"

namespace game {

NAMED_ENUM(VoteTarget, Non, OWNER, OPPONENT);
NAMED_ENUM(VoteDisableReason, OK = 1, TODAY_LIMIT = 2, WATCHED = 3);

// Spectators never see his name.
struct ViewingPlayerModel : UserModel {
  bool IsFirstTurn;
  std::int64_t Ranking = 0;
  int VoteTotalCount = 0, ContinuousWinCount = 0;

  ViewingPlayerModel(const JsonNode& node, bool isFirstTurn);
};

struct ViewingPickupModel {
  std::string BattleNo;
  PvPReadyType PvPType = PvPReadyType::UNKNOWN;
  std::optional<ViewingPlayerModel> Owner, Opponent;
  bool Watched = false;
  game::VoteTarget VoteTarget = game::VoteTarget::Non;

  explicit ViewingPickupModel(const JsonNode& node);

  std::string_view Vote() const;  // as the server wants it; empty: none
  const ViewingPlayerModel* ViewingPlayer(game::VoteTarget target) const;
  void OnVote(game::VoteTarget target);  // the same one again withdraws the vote
};

// The answer of "/viewing/info".
struct ViewingInfoModel {
  double PickupTerm = 0;                                     // the digits yyyyMMddHHmm, in Japan
  std::vector<std::shared_ptr<ViewingPickupModel>> Pickups;  // each has both players
  std::shared_ptr<ViewingPickupModel> SelectedPickup;
  int ContinuousWinCount = 0, TodayVoteCount = 0, VoteCountLimit = 0;
  double VoteCountResetTime = 0;

  explicit ViewingInfoModel(const JsonNode& node);

  int TodayRemainVoteCount() const { return VoteCountLimit - TodayVoteCount; }
  game::VoteDisableReason VoteDisableReason() const;
  void ShufflePickups(std::uint64_t userId);  // for one player always alike
  bool IsExpired(double now) const;
};

class ViewingMetaModel : public BattleCategoryMetaModel {
 public:
  ViewingMetaModel(const JsonNode& node, double now);

  double PickupTime = 0;

  void Update(double now) override;
};

}  // namespace game
