// What a game record says of the battle itself: who fights whom, where, and who has won.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/describe.h"
#include "game/battle/fwd.h"

namespace game {

enum class BattleResult : int;

// What a record has to be told when it starts.
struct BattleRecordInfo {
  bool IsHost = true;          // of the player; a quest's player is always the host
  bool IsOpponentNPC = false;  // a computer
  std::string OpponentID{};
  std::string PlayerID{};
  std::string PlayerName{};
  std::string OpponentName{};
  std::string WorldID{};
  std::string AreaID{};
  std::string StageID{};
  std::string StageAssetID{};
  std::string Bgm{};
  std::string BattleID{};
  std::string BoardId{};
  std::string ExtraHp{};    // the handicap without its percent sign
  BattleCardPtr Helper{};   // lent to the player
  std::string PvPMetaId{};  // of the event to which an online battle belongs
  bool IsPvP = false;       // how the record orders the player's cards and names its members
  std::string Badge{};      // the skill adjustments in force, a JSON text; empty for none
};

struct BattleStartRecordBase {
  static constexpr std::string_view USER_ID_NPC = "NPC";

  std::string Version;
  std::string ExtraHp;
  std::string BattleNo;
  std::string BoardId;
  std::string StageId;
  std::string StageAssetId;
  std::string Bgm;

  void Describe(Members& m);

 protected:
  BattleStartRecordBase() = default;
  BattleStartRecordBase(std::string_view version, const GameMaster& gameMaster, const BattleRecordInfo& info);
};

// Of an online battle.
struct BattleStartRecordPvP : BattleStartRecordBase {
  BattleStartRecordPvP() = default;
  BattleStartRecordPvP(std::string_view version, const GameMaster& gameMaster, const BattleRecordInfo& info);

  std::string Preceding;  // the user who moves first
  std::string GuestUserId;
  std::string HostUserId;
  std::string PvPMetaId;
  std::string GuestUserName;
  std::string HostUserName;

  std::string GetWinUserId(bool isHost, BattleResult result) const;  // empty: nobody

  void Describe(Members& m);
};

// Of a battle of one player.
struct BattleStartRecordPvE : BattleStartRecordBase {
  BattleStartRecordPvE() = default;
  BattleStartRecordPvE(std::string_view version, const GameMaster& gameMaster, const BattleRecordInfo& info);

  bool Preceding = false;  // the player moves first
  int TryCount = 0;
  std::string WorldId;
  std::string AreaId;
  std::string BattleId;
  std::string UserId;
  int WaveId = 0;

  std::string GetWinUserId(BattleResult result) const;

  void Describe(Members& m);
};

// A stamp that a player sent.
struct BattleChatRecord {
  std::string User;  // "h" or "g"
  int Turn = 0;
  std::string StampId;
  int Time = 0;  // since the turn began

  void Describe(Members& m);
};

// Names are written as \u0061\u0062, one such escape for each UTF-16 unit.
std::string EncodeUserName(std::string_view userName);
std::string DecodeUserName(std::string_view unicode);

}  // namespace game
