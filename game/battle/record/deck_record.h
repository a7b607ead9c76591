// Both sides' cards as a game record lists them, and the identifiers by which the rest of the record names them.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/battle/record/card_identifier.h"

namespace game {

class MasterUqidRegistry;
struct BattleRecordInfo;
struct ICard;

struct BattleCardRecord {
  BattleCardRecord() = default;
  BattleCardRecord(const ICard& card, const MasterUqidRegistry* uqids);

  std::string UqId;  // in the battle
  std::string CharaId;
  int Level = 0;
  int ATK = 0;
  int HP = 0;
  int SkillLevel = -1;  // -1: the card has none
  int ComboLevel = -1;
  std::string MasterUqId;  // in its owner's collection

  void Describe(Members& m);
};

class BattleDeckRecord {
 public:
  BattleDeckRecord() = default;  // for snapshots
  BattleDeckRecord(const GameMaster& gameMaster, const BattleRecordInfo& info, const MasterUqidRegistry* uqids);

  std::vector<BattleCardRecord> Host;  // at their identifiers' positions
  std::vector<BattleCardRecord> HostGenerative;
  std::vector<BattleCardRecord> Guest;
  std::vector<BattleCardRecord> GuestGenerative;
  std::optional<BattleCardRecord> Helper;  // lent to the player
  std::string Badge;                       // the skill adjustments in force, a JSON text

  // By the uqid of the card, or of a skill of it: those that others make up have its uqid with an ending.
  CardIndex GetCardIndentifier(const std::string& uqId) const;
  bool IsCardHost(const std::string& uqId) const;
  std::optional<std::string> CardTextOn(const GameBoardCellModel& cell) const;  // "-1": no card lies there

  // A card comes into play. Raises an error for a card that no skill of that side's cards can generate.
  void AddGenerativeCardIndex(const std::string& cardId, const std::string& uqId, bool isPlayersCard);

  // The hand cards that a lock holds, and confused cards: identifiers in the order of their texts.
  std::vector<CardIndex> SortedIndices(const std::vector<std::string>& uqIds) const;

  void Describe(Members& m);

 private:
  struct Side {
    std::map<std::string, BattleRecordsCardIdentifier> indices;  // by uqid
    std::vector<int> copies;                                     // of each card that can be generated

    void Describe(Members& m);
  };

  const BattleRecordsCardIdentifier* Find(const std::string& uqId) const;

  Side player_;
  Side enemy_;
  bool isHost_ = true;  // the player is
};

// The uqid of the card that owns the skill of this one.
std::string ValidateUqId(std::string_view uqId);

}  // namespace game
