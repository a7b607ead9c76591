// The client's record of one series of the royal battle: the games so far, and what the server has last said of it.
#pragma once

#include <stdexcept>

#include "game/definitions/battles/match_results.h"
#include "game/models/modes/royal_battle_series.h"
#include "game/services/server/request_values.h"

namespace game {

class APIRequest;

enum class RecoveryStatus { Unknown, RecoveryFromInBattle, RecoveryFromOutBattle };

// The one error after which a series still shows its result.
struct RoyalBattleNoGameException : std::runtime_error {
  using std::runtime_error::runtime_error;
  RoyalBattleNoGameException();
};

class RoyalBattleModel {
 public:
  struct Match {
    std::string GameToken, RoomId;
    int PlayerDeckGroupNo = 0, EnemyDeckGroupNo = 0;
    PvPReadyType ReadyType = PvPReadyType::RB;
  };

  explicit RoyalBattleModel(Match match) : Matched(std::move(match)) {}
  RoyalBattleModel(std::string gameNo, bool isBattleStarted);  // of one that was left unfinished

  Match Matched;
  std::string GameNo;        // empty until the server has opened the series
  std::string LastBattleNo;  // of the last game that was played
  RecoveryStatus IsRecovery = RecoveryStatus::Unknown;
  int PlayerPrepareDeckTimeSeconds = -1;
  std::optional<ImmutableRoyalBattleGameModel> Situation;

  // BYE_PLAYER: he wins because the opponent has left. GIVEUP_PLAYER: he has surrendered.
  const std::vector<BattleResult>& BattleResults() const { return battleResults_; }
  BattleResult LastResult() const;  // UNKNOWN before the first
  void RegisterBattleResult(BattleResult result);

  void RegisterError(std::shared_ptr<const std::exception> error) { error_ = std::move(error); }
  const std::exception* Error() const { return error_.get(); }  // the last one
  bool HasError() const { return error_ != nullptr; }
  bool HasFailed() const;  // with an error after which there is no result to show

  // --- as the server has it
  APIRequest ProgressRequest(std::optional<RoyalBattleAbendStatus> how = {}) const;  // else as the last game ended
  void SetBattleSituation(const JsonNode& answer);
  bool IsClosed() const;  // it has sent the result of the series
  GameResultNo ResultNo() const;
  RoyalBattleGameMode GameMode() const;
  std::vector<BattleResult> GameProgress() const;
  int Round() const;
  std::string ProgressToken() const;
  const ImmutableExpModel* ExpModel() const;
  BattleResult FinalResult() const;  // of the series; unknown while it is open
  BattleResult GameResult() const;   // the same, or of the last game while it is open
  // What the player reads first. A last game that was drawn is told as such, and then explained.
  BattleResult ShownResult() const;

  // --- as the client counts: only to tell the server how a game has ended, and whether to go on playing
  RoyalBattleAbendStatus AbendStatus() const;
  bool HasNextRound() const;

 private:
  BattleResult LastGameProgress() const;

  std::vector<BattleResult> battleResults_;
  std::shared_ptr<const std::exception> error_;
};

}  // namespace game
