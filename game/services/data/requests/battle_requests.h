// The requests that tell the server of a battle: its start, its waves, its result and its record.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/battles/match_results.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/services/server/endpoints.h"

namespace game {

class BattleKPIDTO;
class ImmutableBonusListModel;
class AllBattleKPIs;
class BattleEnvironment;
class ExtraHP;

enum class BattleRecordPvEResult { LOSE = -1, ABORT = 0, CLEAR = 1 };

namespace Endpoints {

// --- Against the computer

APIRequest EnemyDeckAPI(const BattleEnvironment& environment);  // refuses one without a stage
APIRequest BattleStartAPI(const BattleEnvironment& environment, int deckNo, int totalHP, int totalAttack,
                          double assetLastModified);

struct WaveReport {
  std::string BattleNo;
  int WaveId = 0, TryCount = 0;
  BattleResult Result = BattleResult::UNKNOWN;
  int HpRemain = 0, EnemyHpRemain = 0, ReversalCount = 0;
};
APIRequest BattleProgressAPI(const WaveReport& wave, const BattleKPIDTO& statistics);

// What every result carries beside its own values.
struct ResultExtras {
  const BattleKPIDTO& Statistics;
  const game::ExtraHP& ExtraHP;
  JsonNode CampaignKeys = {};  // an object: what the campaigns that ran in the battle add
};

// Refuses every result but LOSE and CLEAR.
APIRequest BattleResultAPI(Text battleNo, int diffEnemyHP, BattleResult result, const ResultExtras& extras,
                           const AllBattleKPIs& waves);
APIRequest PvEBattleGameRecordAPI(Text battleNo, Text battleId, int tryCount, BattleRecordPvEResult result,
                                  Text recordJSON);

// --- Online

struct PvPStartSide {
  DeckKind Kind = DeckKind::NORMAL;
  int DeckNo = 0;
  std::string TrialDeckId = {};  // in place of the number
  int TotalHp = 0, TotalAttack = 0;
};

struct PvPStart {
  PvPReadyType Type = PvPReadyType::UNKNOWN;
  int BoardId = 0;
  std::uint64_t OpponentId = 0;
  std::int64_t RoomId = 0;
  double MatchingTimeSec = 0;
  PvPStartSide Owner, Opponent;
  std::optional<std::string> NpcDeckToken;  // the opponent is a computer player
  std::string EventBattleId;                // of the custom battle, cup or colosseum
  const ImmutableBonusListModel* AllBonusList = nullptr;
  std::string ClassMatchSeason, ClassMatchDate, SkarvelSeason, PvPGroup;
  double AssetLastModified = 0;
  std::string GameNo;  // of a royal battle, with the next two
  int GameBattleRound = 0, GameBattlePrepareTimeSec = 0;
};
APIRequest PvPBattleStartAPI(const PvPStart& start);

struct PvPResult {
  std::string BattleNo;
  BattleResult Result = BattleResult::UNKNOWN;
  bool UseAuto = false, IsHost = false, IsNPCPenalty = false;
  int PlayerHpRemain = 0, OpponentHpRemain = 0, PlayerHpRemainPercent = 0, ReversalCount = 0;
  std::optional<bool> OpponentDisconnect;
  std::optional<std::vector<int>> ClearedChallengeIds;  // absent: the battle had no challenges
  JsonNode TutorialPanelIds;                            // an array
};
APIRequest PvPBattleRegistAPI(const PvPResult& result, const ResultExtras& extras);
APIRequest PvPBattleGameRecordAPI(Text pvpBattleNo, Text recordJSON, JsonNode stampLog, bool hasPlayerInitiative);

}  // namespace Endpoints
}  // namespace game
