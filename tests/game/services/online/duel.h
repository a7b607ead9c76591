// Two clients that play one online battle without screens: the real session, handshake and rules on both sides, and in
// place of the scene a player who chooses by chance.
#pragma once

#include <map>
#include <optional>
#include <random>

#include "game/battle/board/game_master.h"
#include "game/battle/board/place_command.h"
#include "game/battle/setup/battle_context.h"
#include "game/services/online/pvp_handshake.h"
#include "tests/game/services/online/test_network.h"

namespace game {

const std::vector<std::string>& DuelDecks();  // all sample decks
int NumberInEnvironment(const char* name, int otherwise);

// The game server, as far as a battle asks it.
struct DuelServer {
  virtual ~DuelServer() = default;

  std::string battleNo = "7001", extraHp = "10%", firstTurn{}, result = "unsettled";
  std::map<std::string, APIStatus> refusals{};  // by path
  bool hasStarted = false;
  std::vector<std::string> asked{};

  virtual Task<JsonNode> Answer(const APIRequest& request);
};

struct Habits {
  double leastThought = 0.2, mostThought = 4;  // the clock gives 20 s
  double shareAtTheLimit = 0;                  // of turns in which he decides just as it runs out
  double mostShow = 4;                         // for which his screen shows an action
};

class Duelist final : public IPvPScene {
 public:
  static constexpr double TURN_SECONDS = 20;
  static constexpr std::string_view DATA_SYNC_FAILURE = "5023", OPPONENT_LEAVE = "left";

  struct Seat {
    bool isHost;
    std::string id, opponentId, deck, opponentsDeck;
    std::shared_ptr<PvPPlayConnection> play;
    bool isOpponentNPC = false;
  };
  Duelist(const Seat& seat, DuelServer& server, Habits habits, unsigned seed);
  ~Duelist() override;

  void Start(double afterSeconds = 0);
  void Kill();  // without a word

  // For whoever leads him through several games in one room.
  Steps PlayGame();           // until it has a result, or there is an Error
  void ListenToConnection();  // a loss is an error from then on, until the game has ended
  void TakeFreshDecks();
  bool HasEnded() const { return Result != BattleResult::UNKNOWN || Error || isKilled_; }

  PvP Session;
  BattleResult Result = BattleResult::UNKNOWN;
  std::optional<std::string> Error;  // that has ended his battle: a message, or the code of a refused placement
  std::optional<PvPStartFailure> StartFailure;
  bool WasOpponentGone = false;     // in the end
  std::vector<std::string> States;  // the whole battle before the first turn and after each, while he was online
  std::vector<std::int64_t> PlacedAt, ReceivedAt;  // frames
  int TimeOuts = 0;
  int ForeignChanges = 0;  // of his side, outside the actions of the rules
  bool HasHistory = false;

  bool HasGame() const { return game_ != nullptr; }
  GameMaster& Game() override { return *game_; }
  BattleContext& Context() override { return context_; }

 private:
  Task<JsonNode> Ask(const APIRequest& request) override { return server_.Answer(request); }
  Task<std::string> LoadBoard(const std::string& boardId) override;
  Task<PlaceCommand> AskAdvancedAI() override;
  void ConvertSkillBadges() override {}
  void SavePvPHistory() override { HasHistory = true; }
  void DeletePvPHistory() override { HasHistory = false; }
  void ShowWaitingOpponent(bool) override {}
  void ShowThinking(bool) override {}
  void ShowRemainTime(std::function<void()> expired) override;
  void HideRemainTime() override { clock_ = {}; }
  double ThinkingTime() override { return Between(0, 3); }

  Steps Live(double afterSeconds);
  Steps Play();
  Steps Begin();
  Steps TakeTurn();
  Steps MakeOwnMove();
  Steps TakeOpponentsMove();
  BattleCardPtr ChooseInHand();
  PlaceCommand MoveByChance();
  void Apply(const PlaceCommand& command);
  void Act(const std::function<void()>& action);
  void NoteState();
  std::string OwnSide();
  BattleCardList Hand();
  double Between(double least, double most);
  template <class List>
  auto OneOf(const List& list);

  DuelServer& server_;
  const Seat seat_;
  const Habits habits_;
  std::mt19937 random_;
  BattleContext context_;
  std::shared_ptr<GameMaster> game_;
  std::string ownSide_;
  std::optional<std::string> failure_;
  bool isKilled_ = false;
  std::vector<Subscription> subscriptions_;
  Task<> clock_, life_;
};

struct DuelTerms {
  unsigned seed = 1;  // also chooses the decks
  Habits habits{};
};

class Duel {
 public:
  static constexpr const char *HOST = "11", *GUEST = "22";

  Duel(ITestNetwork& network, DuelTerms terms);  // they are in their room

  void Start(double hostAfter = 0, double guestAfter = 0);
  bool PlayToTheEnd(const std::function<void()>& eachFrame = {});  // false: it hangs
  std::string FirstDifference() const;                             // of their states; empty when there is none

  DrivenTime Time;
  DuelServer Server;
  std::optional<Duelist> Host, Guest;
};

}  // namespace game
