/*
 * Keeps two accounts of a series side by side: the results that the client registers game by game,
 * and the server's last answer in Situation. Until SetBattleSituation has run, the getters over
 * Situation give neutral values, such as an empty list or round 1, so a caller need not test for
 * it. Once the answer holds a result of the series, GameResult follows that instead of the last
 * game. The client's own list feeds AbendStatus, which goes back to the server through
 * ProgressRequest, and HasNextRound, which decides whether another half time follows.
 */
#include "game/services/online/royal_battle_model.h"

#include <algorithm>

#include "game/services/server/endpoints.h"

namespace game {

RoyalBattleNoGameException::RoyalBattleNoGameException()
    : std::runtime_error("通信が切断され、再接続しましたが準備時間を過ぎました。\n無効試合となりました。") {}

RoyalBattleModel::RoyalBattleModel(std::string gameNo, bool isBattleStarted)
    : GameNo(std::move(gameNo)),
      IsRecovery(isBattleStarted ? RecoveryStatus::RecoveryFromInBattle : RecoveryStatus::RecoveryFromOutBattle) {}

BattleResult RoyalBattleModel::LastResult() const {
  return battleResults_.empty() ? BattleResult::UNKNOWN : battleResults_.back();
}

void RoyalBattleModel::RegisterBattleResult(BattleResult result) {
  battleResults_.push_back(result);
  PlayerPrepareDeckTimeSeconds = -1;
}

bool RoyalBattleModel::HasFailed() const {
  return error_ && !dynamic_cast<const RoyalBattleNoGameException*>(error_.get());
}

// --- as the server has it

APIRequest RoyalBattleModel::ProgressRequest(std::optional<RoyalBattleAbendStatus> how) const {
  // Without `how` the status comes from the last registered result, so a game's result must be
  // registered before this is called for it.
  return Endpoints::RoyalBattleGameAPI(GameNo, how.value_or(AbendStatus()), ProgressToken());
}

void RoyalBattleModel::SetBattleSituation(const JsonNode& answer) {
  Situation.emplace(GameNo, answer);
}

bool RoyalBattleModel::IsClosed() const {
  return Situation && (Situation->RoyalBattleResult || Situation->SkarvelRoun3Result);
}

GameResultNo RoyalBattleModel::ResultNo() const {
  if (!IsClosed()) return GameResultNo::None;
  // IsClosed has shown that one of the two is there, so without the first the second can be read
  // unchecked.
  return Situation->RoyalBattleResult ? Situation->RoyalBattleResult->GameResultNo
                                      : Situation->SkarvelRoun3Result->GameResultNo;
}

RoyalBattleGameMode RoyalBattleModel::GameMode() const {
  return Situation ? Situation->GameMode : RoyalBattleGameMode::NONE;
}

std::vector<BattleResult> RoyalBattleModel::GameProgress() const {
  return Situation ? Situation->GameProgress : std::vector<BattleResult>();
}

int RoyalBattleModel::Round() const {
  return Situation ? std::max(Situation->BattlePrepare.BattleRound, 1) : 1;
}

std::string RoyalBattleModel::ProgressToken() const {
  return Situation ? Situation->BattlePrepare.ProgressToken : "";
}

const ImmutableExpModel* RoyalBattleModel::ExpModel() const {
  // The pointer leads into Situation and must not be kept across SetBattleSituation, which
  // destroys the old answer.
  if (!IsClosed()) return nullptr;
  return Situation->RoyalBattleResult ? &Situation->RoyalBattleResult->ExpModel
                                      : &Situation->SkarvelRoun3Result->ExpModel;
}

BattleResult RoyalBattleModel::LastGameProgress() const {
  std::vector<BattleResult> games = GameProgress();
  // Games without a result are dropped wherever they stand: WIN, LOSE, UNKNOWN gives LOSE.
  std::erase(games, BattleResult::UNKNOWN);
  return games.empty() ? BattleResult::UNKNOWN : games.back();
}

BattleResult RoyalBattleModel::FinalResult() const {
  return IsClosed() ? ToBattleResult(ResultNo(), GameMode()) : BattleResult::UNKNOWN;
}

BattleResult RoyalBattleModel::GameResult() const {
  return IsClosed() ? FinalResult() : LastGameProgress();
}

// A void game that the server still names as open is known to the client alone.
BattleResult RoyalBattleModel::ShownResult() const {
  const BattleResult last = IsClosed() ? LastGameProgress() : LastResult();
  return last == BattleResult::NOGAME ? last : GameResult();
}

// --- as the client counts

RoyalBattleAbendStatus RoyalBattleModel::AbendStatus() const {
  using enum RoyalBattleAbendStatus;
  if (LastResult() == BattleResult::BYE_PLAYER) return OPPONENT_DISCONNECTED;
  if (LastResult() == BattleResult::BYE_OPPONENT) return DISCONNECTED;
  // Only a void game in a series taken up again is reported as NO_GAME; which of the two depends
  // on where it was left.
  if (LastResult() != BattleResult::NOGAME || IsRecovery == RecoveryStatus::Unknown) return UNKNOWN;
  return IsRecovery == RecoveryStatus::RecoveryFromInBattle ? NO_GAME_IN_BATTLE : NO_GAME_OUT_BATTLE;
}

bool RoyalBattleModel::HasNextRound() const {
  if (!Situation || ResultNo() != GameResultNo::None) return false;
  if (GameMode() == RoyalBattleGameMode::BO1) return battleResults_.size() != 1;
  const BattleResult last = LastResult();
  if (battleResults_.empty() || last == BattleResult::NOGAME || IsRoyalBattleGiveUp(last) || IsRoyalBattleBye(last))
    return false;
  // Two wins or two losses end it: WIN, LOSE goes on, WIN, LOSE, WIN does not.
  return std::ranges::count(battleResults_, BattleResult::WIN) < 2 &&
         std::ranges::count(battleResults_, BattleResult::LOSE) < 2;
}

}  // namespace game
