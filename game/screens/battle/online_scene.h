// The battle scene's side of an online battle. The conversation itself lies in game/services/online.
#pragma once

#include "game/battle/board/place_command.h"
#include "game/screens/battle/states.h"
#include "game/services/online/battle_guards.h"
#include "game/services/online/pvp.h"

namespace game {

struct ImmutableBattleResultModel;
struct StageLook;

// Lives as long as the scene, and takes the session with it.
class OnlineScene final : public IPvPScene {
 public:
  explicit OnlineScene(BattleMain& main);
  ~OnlineScene() override;

  void ListenToConnection();  // the scene does from its beginning, until StopWatching
  // From the start to the end, a lost connection ends the battle wherever it is: also one that was lost before.
  void WatchConnection();
  void StartReceiving();                      // the opponent's choices, and the server's view of the battle
  void StopWatching();                        // and forget what was lost
  void Disconnect(std::string message = {});  // in the next frame; without a message the usual one
  void OnPause(bool isPaused);

  Steps StartTurn(bool isPlayers);  // never ends when the device has lost its network

  BattleContext& Context() override;
  GameMaster& Game() override;
  Task<JsonNode> Ask(const APIRequest& request) override;
  Task<std::string> LoadBoard(const std::string& boardId) override;
  Task<PlaceCommand> AskAdvancedAI() override;
  void ConvertSkillBadges() override;
  void SavePvPHistory() override;
  void DeletePvPHistory() override;
  void ShowWaitingOpponent(bool isShown) override;
  void ShowThinking(bool isShown) override;
  void ShowRemainTime(std::function<void()> expired) override;
  void HideRemainTime() override;
  double ThinkingTime() override;

 private:
  Task<> EndWhenDisconnected();
  void ShowNotices() const;

  BattleMain& main_;
  PvP& session_ = PvP::Instance();
  const std::shared_ptr<PvPNetwork> network_ = PvPNetwork::Own();
  BattleBackgroundResumeKeeper resumeKeeper_;  // a new one for each game
  std::optional<std::string> disconnection_;
  std::vector<Subscription> subscriptions_;
  Task<> watching_;
};

// What runs beside the player's turn: its start is agreed on, its clock runs, and its placement goes to the other side.
class OnlineTurn {
 public:
  explicit OnlineTurn(std::function<void()> timeout);  // which has to Place

  Steps WaitStartPvPInteraction() const;
  void Place(GameMaster& game, const BattleCard& card, Location cell);  // with the choices that lie in the registries
  const PlaceCommand& Command() const { return command_; }
  Steps WaitAllowNextState() const;
  void ThrowIfFailed() const;

 private:
  Steps Communicate(std::function<bool()> isOver) const;

  PlaceCommand command_;
  bool canInteract_ = false;
  Task<> protocol_;
};

// --- for the set-up

void DressForVersus(StageLook& look);
Steps RevealVersus(GameMaster& game);  // from the matching screen through the two leaders to the board

// --- a battle that was left unfinished

// What the main scene has settled with the server, and the battle scene is to show.
struct SettledPvPBattle {
  std::string BattleNo;
  BattleResult Result;
  std::shared_ptr<const ImmutableBattleResultModel> Answer;  // null for a no-game

  static std::optional<SettledPvPBattle>& Waiting();
};
void RegisterOnlineSettlement();

}  // namespace game
