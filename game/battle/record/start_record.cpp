/*
 * Fills the opening record of a battle from the game master and BattleRecordInfo, and tells from
 * it who has won. A shared base holds what both kinds of battle have in common; the online kind
 * maps player and opponent onto host and guest, while the other keeps just the player's id. User
 * names are also passed on in the escaped form that EncodeUserName makes.
 */
#include "game/battle/record/start_record.h"

#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/game_master.h"

namespace game {

BattleStartRecordBase::BattleStartRecordBase(std::string_view version, const GameMaster& gameMaster,
                                             const BattleRecordInfo& info)
    : Version(version),
      ExtraHp(info.ExtraHp),
      BattleNo(gameMaster.Battle->BattleNO),
      BoardId(info.BoardId),
      StageId(info.StageID),
      StageAssetId(info.StageAssetID),
      Bgm(info.Bgm) {}

void BattleStartRecordBase::Describe(Members& m) {
  m("v", Version)("exhp", ExtraHp, !ExtraHp.empty())("no", BattleNo)("bid", BoardId)("sid", StageId);
  m("said", StageAssetId)("bgm", Bgm, !Bgm.empty());
}

BattleStartRecordPvP::BattleStartRecordPvP(std::string_view version, const GameMaster& gameMaster,
                                           const BattleRecordInfo& info)
    : BattleStartRecordBase(version, gameMaster, info), PvPMetaId(info.PvPMetaId) {
  // A computer gets the fixed NPC id, whatever OpponentID holds; its name still comes from the
  // info.
  const std::string opponent = info.IsOpponentNPC ? std::string(USER_ID_NPC) : info.OpponentID;
  Preceding = gameMaster.HasPlayerInitiative ? info.PlayerID : opponent;
  HostUserId = info.IsHost ? info.PlayerID : opponent;
  GuestUserId = info.IsHost ? opponent : info.PlayerID;
  HostUserName = info.IsHost ? info.PlayerName : info.OpponentName;
  GuestUserName = info.IsHost ? info.OpponentName : info.PlayerName;
}

std::string BattleStartRecordPvP::GetWinUserId(bool isHost, BattleResult result) const {
  if (result != BattleResult::WIN && result != BattleResult::LOSE) return {};
  // The result is that of the side given by isHost. For the guest's loss, false == false picks
  // HostUserId; for the guest's win, false == true picks GuestUserId.
  return isHost == (result == BattleResult::WIN) ? HostUserId : GuestUserId;
}

void BattleStartRecordPvP::Describe(Members& m) {
  // Describe is not virtual, so the base part has to be called here or its members would be
  // missing.
  BattleStartRecordBase::Describe(m);
  m("pre", Preceding)("guid", GuestUserId)("huid", HostUserId)("pid", PvPMetaId);
  m.Computed("gname", EncodeUserName(GuestUserName)).Computed("hname", EncodeUserName(HostUserName));
  m("_gname_", GuestUserName)("_hname_", HostUserName);
}

BattleStartRecordPvE::BattleStartRecordPvE(std::string_view version, const GameMaster& gameMaster,
                                           const BattleRecordInfo& info)
    : BattleStartRecordBase(version, gameMaster, info),
      Preceding(gameMaster.HasPlayerInitiative),
      WorldId(info.WorldID),
      AreaId(info.AreaID),
      BattleId(info.BattleID),
      UserId(info.PlayerID),
      WaveId(gameMaster.Battle->WaveID) {}

std::string BattleStartRecordPvE::GetWinUserId(BattleResult result) const {
  // CLEAR counts as a win here, whereas an online battle names no winner for it.
  if (result == BattleResult::WIN || result == BattleResult::CLEAR) return UserId;
  return result == BattleResult::LOSE ? std::string(USER_ID_NPC) : std::string();
}

void BattleStartRecordPvE::Describe(Members& m) {
  BattleStartRecordBase::Describe(m);
  m("pre", Preceding)("tcnt", TryCount)("wid", WorldId)("aid", AreaId)("batid", BattleId)("uid", UserId);
  m("wavid", WaveId);
}

void BattleChatRecord::Describe(Members& m) {
  m("u", User)("t", Turn)("stid", StampId)("ms", Time);
}

std::string EncodeUserName(std::string_view userName) {
  std::string text;
  // A character outside the basic plane is two UTF-16 units and so gives two escapes.
  for (char16_t unit : ToUtf16(userName)) text.append("\\u").append(HexText(unit, 4));
  return text;
}

std::string DecodeUserName(std::string_view unicode) {
  // The text becomes a JSON string literal, so that the parser resolves the escapes. An unescaped
  // quote inside would end the literal early.
  return JsonNode::Parse("\"" + std::string(unicode) + "\"").Value();
}

}  // namespace game
