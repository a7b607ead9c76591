// The opponent whose moves a server scores: of all scored moves one is drawn, from the strong or the weak end as the
// wave says.
#pragma once

#include <map>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/json.h"
#include "engine/run/task.h"
#include "game/battle/board/place_command.h"
#include "game/battle/fwd.h"

namespace game {

class BattleEnvironment;
class LegacyRandom;

// How a wave uses the server.
struct AIInfo {
  std::string composedID;  // the player that the server plays; empty: the wave does without
  int weight = 0;          // the server chooses weight + 1 of 100 moves
  int rangeMin = 0;        // from which part of the scored moves one is drawn, in percent; the strongest are at 100
  int rangeMax = 0;
  int errorCount = 0;
  int timeoutCount = 0;  // of the errors
  int retryCount = 0;

  bool HasData() const { return !composedID.empty(); }
  static AIInfo SetAIInfo(const JsonNode& json);
  void Describe(Members& m);
};

// A scored move, with its share of all scores in percent.
struct QValue {
  float q = 0;
  int x = 0;
  int y = 0;
  int card_index = 0;      // in the side's AllCards
  int optional_index = 0;  // 1 or 2: the half of a twin, or few souls or many; 0: whichever
  std::vector<int> redraw_index;
  float min = 0;
  float max = 0;
};

// The server could not be asked, or its answer could not be played; then the message is empty.
class AIServerException : public std::runtime_error {
 public:
  explicit AIServerException(const std::string& message, bool isTimeout = false)
      : std::runtime_error(message), IsTimeout(isTimeout) {}
  const bool IsTimeout;
};

struct MoveScoringRequest {
  std::string ComposedId;
  std::string KifuMode;
  std::string Kifu;        // the game record so far
  std::string MasterData;  // the board and the cards
};

class IMoveScoringService {
 public:
  virtual ~IMoveScoringService() = default;
  virtual Task<JsonNode> Send(MoveScoringRequest request) = 0;  // fails with an AIServerException
};

class AdvancedGameAI {
 public:
  std::map<int, AIInfo> AIInfos;  // by wave; all that a snapshot keeps

  // From the enemy decks of a quest; a missing node changes nothing.
  void RegisterAIInfo_PvE(const JsonNode& enemyDecks);
  void Reset() { masterData_.clear(); }  // a wave is over

  bool IsAdvancedAIMode(int waveId) const;  // wave 0: any wave
  bool ReqiredPutPiece(int waveId) const;   // whether the server chooses this move: by chance
  static std::string KifuMode(const BattleEnvironment& environment);

  struct Move {
    const GameMaster& Battle;
    IMoveScoringService& Service;
    std::string KifuMode;
    std::string Kifu;
    JsonNode Board;  // its definition
    bool IsRetry = false;
  };
  // Battle, service and this object must outlive the task, which fails with an AIServerException.
  Task<PlaceCommand> PutPiece(Move move);

  // --- its parts
  static std::vector<QValue> GetQValues(const JsonNode& response);  // the weakest first
  static PlaceCommand ToPlaceCommand(const GameMaster& battle, std::span<const QValue> values, int rangeMin,
                                     int rangeMax, LegacyRandom& random);
  static std::string CreateMasterData(const JsonNode& board, const GameMaster& battle);

  void Describe(Members& m) { m("AIInfos", AIInfos); }

 private:
  std::string masterData_;  // of the current wave
};

}  // namespace game
