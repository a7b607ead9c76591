// A cup: an online event with a deck of its own, terms, points, and titles for the places of its ranking.
#pragma once

#include "game/definitions/rewards/result_messages.h"
#include "game/models/decks/deck_kind_info.h"
#include "game/models/selection/practice.h"
#include "game/models/selection/rankings.h"

namespace game {

class CupAreaModel : public AbstractBattleAreaModel {
 public:
  CupAreaModel(const JsonNode& node, const RewardReader& reader);

  bool IsTavelab = false;
};

// Its entry in the versus menu follows one area.
class CupMetaModel : public BattleCategoryMetaModel {
 public:
  CupMetaModel(const JsonNode& node, double now) : BattleCategoryMetaModel(BattleCategory::CUP, node, now) {}

  BattleAreaPtr TargetBattle;
  bool IsCupOpen = false;

  void Update(double now) override;
};

// The answer of "/cup/info".
struct CupInfoModel {
  BattleAreaPtr BattleArea;  // null when the answer is none
  DeckKindInfoModel DeckKindInfo;
  int BattleCount = -1, BattleCountLimit = -1;
  // To be applied once, then reset.
  std::optional<ResultMessageListModel> ResultMessageList;
  std::optional<std::string> TutorialStatus;
  std::optional<std::vector<BattleCategory>> UnlockContents;

  CupInfoModel(const JsonNode& node, const RewardReader& reader);

  bool IsCountLimited() const { return BattleCountLimit != -1; }
  int GetBattleRestCount() const { return IsCountLimited() ? BattleCountLimit - BattleCount : -1; }
  bool IsReachCupBattleLimitCount() const { return IsCountLimited() && GetBattleRestCount() < 1; }
};

struct CupRankingModel : TopRankingModel {
  CupTitleId CurrentCupTitleId = CupTitleId::UNKNOWN;

  explicit CupRankingModel(const JsonNode& node);
};

struct CupRankingListModel {
  std::vector<CupRankingModel> Rankings;

  explicit CupRankingListModel(const JsonNode& node);
};

// How the player has finished.
struct CupResultModel {
  std::string CupId;
  game::CupTitleId CupTitleId = game::CupTitleId::UNKNOWN;
  std::int64_t Ranking = 0, Point = 0;

  explicit CupResultModel(const JsonNode& node);
};

struct CupReadyInfoModel : AbstractPvPReadyInfoModel {
  explicit CupReadyInfoModel(const BattleAreaPtr& area) : AbstractPvPReadyInfoModel(area) {}
};

}  // namespace game
