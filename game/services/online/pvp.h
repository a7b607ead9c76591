// The online battle in progress, from the end of its ready room until it has been registered. See README.md.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <variant>

#include "engine/run/task.h"
#include "game/definitions/rewards/bonuses.h"
#include "game/models/online/pvp_battle_check.h"
#include "game/models/online/pvp_record.h"
#include "game/services/online/play_connection.h"
#include "game/services/server/api_status.h"

namespace game {

class APIRequest;
class PlaceCommand;
class PvPSequence;
class PvPStatusChecker;
struct BattleContext;

// The scene in which a session is played: what it shows, keeps and asks for.
class IPvPScene {
 public:
  virtual ~IPvPScene() = default;

  virtual BattleContext& Context() = 0;
  virtual GameMaster& Game() = 0;

  virtual Task<JsonNode> Ask(const APIRequest& request) = 0;            // fails with an APIErrorException
  virtual Task<std::string> LoadBoard(const std::string& boardId) = 0;  // into the context; ends with its error, or ""
  virtual Task<PlaceCommand> AskAdvancedAI() = 0;
  virtual void ConvertSkillBadges() = 0;  // the cards have new uqids
  virtual void SavePvPHistory() = 0;
  virtual void DeletePvPHistory() = 0;

  virtual void ShowWaitingOpponent(bool isShown) = 0;
  virtual void ShowThinking(bool isShown) = 0;
  virtual void ShowRemainTime(std::function<void()> expired) = 0;  // this display is the turn's only clock
  virtual void HideRemainTime() = 0;
  virtual double ThinkingTime() = 0;  // of a computer that plays for the opponent, in seconds
};

enum class PvPOpponentState { ONLINE, BUSY, ADVANCED_AI };

class PvP : public PvPRecord {
 public:
  static PvP& Instance();  // the program's own; empty between two battles

  PvP();
  PvP(const PvP&) = delete;
  ~PvP();

  std::shared_ptr<PvPPlayConnection> PlayServer;  // null in a replay; it has no socket against a computer player
  std::optional<ImmutableBonusListModel> AllBonusList;
  JsonNode ChallengeList;  // of the battle, as the server has given it to the host
  bool IsVSAdvancedAI = false;
  bool IsBetweenGames = false;  // of a series: an opponent who has lost his connection may take his time to come back
  double SilenceLimitSeconds = 120;  // an opponent who stays connected and lets us wait longer counts as gone

  // The record's PvPType follows from its PvPTypeDetail. Without a connection it is a replay or a settled battle.
  void Initialize(PvPRecord record, std::shared_ptr<PvPPlayConnection> play = nullptr);
  void SetScene(IPvPScene* scene) { scene_ = scene; }  // which outlives the routines below
  IPvPScene& Scene() const;                            // throws when there is none
  void Destroy();                                      // it is empty afterwards

  // --- turns. Whoever runs one of these routines may drop it at any time.
  // Ends when the other side has `command`, which the caller fills after `allowInput` or, at the latest, in `timeout`.
  Steps Game_TurnOwner(PlaceCommand& command, std::function<void()> allowInput, std::function<void()> timeout);
  // Ends with the opponent's placement in `command`, or without one and IsTimeout set: then the computer is to move.
  Steps Game_Opponent(PlaceCommand& command);

  // --- the opponent
  PvPOpponentState OpponentState() const;
  void ChangeState(PvPOpponentState state);
  void OnDisconnectEnemy();  // the computer plays for him, for good
  void ForgetLastGame();     // before another one of the same series
  std::shared_ptr<PvPSequence> Sequence();
  bool IsCurrent(const PvPSequence& sequence) const { return &sequence == sequence_.get(); }
  bool IsNetworkOnline();  // not when the device has been unreachable at two calls in a row

  // --- the game server's view of the battle; nothing against a computer player
  using StatusFailure = std::variant<PvPCheckStatus, APIStatus>;  // it has settled the battle, or refuses to tell
  void StartPvPStatusCheck(std::function<void(StatusFailure)> failed);
  void StopPvPStatusCheck();
  void CheckPvPStatusImmediatly();
  std::optional<PvPCheckStatus> CurrentPvPStatus() const;
  double LastPvPStatusCheckTimeBefore() const;  // Unix milliseconds

  void StopHeartBeat();
  Steps Leave();  // the room

 private:
  IPvPScene* scene_ = nullptr;
  std::shared_ptr<PvPSequence> sequence_;
  std::unique_ptr<PvPStatusChecker> statusChecker_;
  Subscription enemyDisconnects_;
  int unreachableCount_ = 0;
};

}  // namespace game
