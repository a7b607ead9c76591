// A running series of the royal battle, or of the championship's third round: its progress and the result of a game.
#pragma once

#include "game/definitions/decks/room_kinds.h"
#include "game/models/decks/deck_rule.h"
#include "game/models/modes/mode_results.h"
#include "game/models/profile/user.h"

namespace game {

// What a game has brought the account.
struct ImmutableExpModel {
  int MaxRank = 0, NextRankExp = 0;
  ImmutableBeforeAfterModel<int> Rank, MaxStaminaBeforAfter, MaxCost, MaxFriend, MaxBoxSlot;
  ImmutableBeforeAfterModel<std::int64_t> Exp, ExpProgress;
  std::vector<int> ExpTable;
  std::vector<std::string> RecommendContents;
  std::string TutorialStatus;
  int CurrentStamina = 0, MaxStamina = 0, RecoverySpeed = 0;
  double FirstRecoveryTime = 0;

  explicit ImmutableExpModel(const JsonNode& node);
};

struct ImmutableRoyalBattleGameResultModel {
  game::GameResultNo GameResultNo;
  ImmutableBeforeAfterModel<int> BO1GameWinCount, BO1GamePlayCount, BO3GameWinCount, BO3GamePlayCount;
  ImmutableBeforeAfterModel<int> GameContinuousWinCount, RoyalEloRating;
  int TemporaryGamePlayCount = 0;  // how many games of a term are provisional
  std::optional<int> RoyalEloRatingRanking, ValidUserCount;
  std::optional<int> HighestRoyalEloRatingBefore, HighestRoyalEloRatingAfter, HighestRoyalEloRatingRanking;
  ImmutableExpModel ExpModel;

  explicit ImmutableRoyalBattleGameResultModel(const JsonNode& gameResult);
};

struct ImmutableSkarvelRound3GameResultModel {
  game::GameResultNo GameResultNo;
  std::optional<int> GameCount, GameCountLimit, OpponentRankingBefor, Ranking, PointBefor, PointAfter;
  ImmutableBeforeAfterModel<int> GameWinCount, GamePlayCount, GameContinuousWinCount;
  std::optional<std::vector<ImmutablePointDetailModel>> PointDetails;
  ImmutableExpModel ExpModel;

  explicit ImmutableSkarvelRound3GameResultModel(const JsonNode& gameResult);

  std::optional<int> TotalBonus() const;
  std::optional<int> BattleWinBonus() const { return Bonus(PointType::WIN); }
  std::optional<int> BattleLoseBonus() const { return Bonus(PointType::LOSE); }
  std::optional<int> ContinuousWinCountBonus() const { return Bonus(PointType::CONTINUOUS_WIN_CNT); }

 private:
  std::optional<int> Bonus(PointType type) const;
};

struct ImmutableRoyalBattleDeckModel {
  struct DeckCard {
    std::string OwnerShip, CardUqid;
  };

  int DeckNo = 0;  // within its group
  std::string Name;
  game::DeckType DeckType = game::DeckType::UNKNOWN;
  std::vector<DeckCard> DeckCards;
  bool Locked = false;  // it has played in this series

  explicit ImmutableRoyalBattleDeckModel(const JsonNode& node);
};

struct ImmutableRoyalBattleUserInfoModel {
  int RoyalEloRating = 0, BO1GameWinCount = 0, BO3GameWinCount = 0;
  int SkarvelRanking = 0, SkarvelContinuousWinCnt = 0;
  std::vector<ImmutableRoyalBattleDeckModel> RoyalBattleDecks;

  explicit ImmutableRoyalBattleUserInfoModel(const JsonNode& node = {});

  std::optional<int> FirstUsableDeckNo() const;
  std::vector<int> LockedDeckNos() const;
  int TermTotalWinCount() const { return BO1GameWinCount + BO3GameWinCount; }
};

// The game that is about to be played.
struct ImmutableRoyalBattlePrepareModel {
  int BattleRound = 0;  // from 1
  int TotalBattleRound = 0;
  ImmutableRoyalBattleUserInfoModel PlayerInfo, OpponentInfo;
  UserModel OpponentDetail;
  std::string ProgressToken;

  ImmutableRoyalBattlePrepareModel() = default;
  ImmutableRoyalBattlePrepareModel(int totalBattleRound, const JsonNode& node);

  void IncrementBattleRound() { ++BattleRound; }
  bool IsFirstRound() const { return BattleRound == 1; }
  bool IsBo3FinalRound() const { return BattleRound > 1 && BattleRound == TotalBattleRound; }
  int RestBattleRound() const { return TotalBattleRound - BattleRound + 1; }  // with this one
  std::vector<bool> OwnLockDecks() const;
};

struct ImmutableRoyalBattleInfoModel {
  std::string RoyalBattleTermId, RoyalBattleTermName, RoyalBattleDate, SkarvelSeason;
  int SkarvelRound = 0;
  std::vector<ElementCorrectionModel> ElementCorrections;  // one for each game

  ImmutableRoyalBattleInfoModel() = default;
  explicit ImmutableRoyalBattleInfoModel(const JsonNode& node);
  ElementCorrectionModel RoundElementCorrection(int round) const;  // from 1; one that was not sent corrects nothing
};

// The answer of "/pvpgame/progress".
struct ImmutableRoyalBattleGameModel {
  static constexpr int SelectDeckLimitSeconds = 30;

  std::string GameNo;
  RoyalBattleGameMode GameMode = RoyalBattleGameMode::NONE;
  ImmutableRoyalBattlePrepareModel BattlePrepare;
  ImmutableRoyalBattleInfoModel RoyalBattleInfo;
  std::vector<BattleResult> GameProgress;
  std::optional<ImmutableRoyalBattleGameResultModel> RoyalBattleResult;
  std::optional<ImmutableSkarvelRound3GameResultModel> SkarvelRoun3Result;

  ImmutableRoyalBattleGameModel(std::string gameNo, const JsonNode& node);

  bool IsMultipleBattleRound() const { return GameMode == RoyalBattleGameMode::BO3; }
  bool IsCancelableBattleRound() const { return BattlePrepare.BattleRound > 1; }  // he may surrender the series
};

// The answer of "/pvpgame/check". An id that is no number raises a FormatError.
struct ImmutableRoyalBattleCheckModel {
  std::string GameNo;
  RoyalBattleGameStatus GameStatus = RoyalBattleGameStatus::UNKNOWN;
  std::string PvPBattleNo, PvPType = "UNKNOWN";
  std::uint64_t OwnerUserId = 0, OpponentUserId = 0;

  ImmutableRoyalBattleCheckModel(std::string gameNo, const JsonNode& node);
};

// While the player chooses the deck of the next game.
struct RoyalBattleGameContext {
  game::PvPReadyType PvPReadyType = game::PvPReadyType::RB;
  int DeckGroupNo = 0, SelectedDeckNo = 0, PrepareDeckTimeSeconds = 0;

  bool InvalidSelectedDeckNo() const { return SelectedDeckNo < 1; }
};

}  // namespace game
