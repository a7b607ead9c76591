// How a game record describes the two sides and their hands: as a turn begins, after its draw, and what the side on
// turn chose.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/battle/record/effect_records.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class BattleDeckRecord;
class OrderRegistry;
enum class ElementalZoneType : int;
enum class HoroscopeStatus : int;

// What a trial placement of a hand card has shown: its skill would start there, and which combos with it.
struct CardSkillLocationInfo {
  int Turn = 0;
  std::string CardUqId{};
  game::Region Region = game::Region::UNKNOWN;
  game::Location Location{};
  bool IsTwinSecond = false;          // tried with the second half of its twin skill
  std::vector<std::string> Combos{};  // uqids of the cards that would take part

  // Nothing when the skill would not start.
  static std::optional<CardSkillLocationInfo> Of(const ModelVisitor& trial, bool isTwinSecond);
};

// --- choices, each with its time since the turn began

struct BattleBackStageSelectingTwinChildRecord {
  int Time = -1;
  std::string Skill;

  void Describe(Members& m);
};

struct BattleBackStageSelectingConsumeSoulRecord {
  int Time = -1;
  int Consume = 1;

  void Describe(Members& m);
};

struct BattleBackStageSelectingRedrawTargetRecord {
  int Time = -1;
  int SlotIndex = 0;

  void Describe(Members& m);
};

struct BattleBackStageSelectingElementRecord {
  int Time = -1;
  std::string Element;

  void Describe(Members& m);
};

struct BattleBackStageSelectingHoroscopeStatusRecord {
  int Time = -1;
  std::string Status;

  void Describe(Members& m);
};

// A hand card, and what was chosen for it.
struct BattleBackStageSelectingCardRecord {
  int Time = -1;
  CardIndex Chara;
  std::vector<BattleBackStageSelectingTwinChildRecord> Twin;
  std::vector<BattleBackStageSelectingConsumeSoulRecord> Soul;
  std::vector<BattleBackStageSelectingRedrawTargetRecord> Redraw;
  std::vector<BattleBackStageSelectingElementRecord> Element;
  std::vector<BattleBackStageSelectingHoroscopeStatusRecord> Horoscope;

  void Describe(Members& m);
};

// --- the hand

// A cell on which the card's skill would start.
struct BattleBackStageCardSkillEnableRecord {
  int X = 0;
  int Y = 0;

  void Describe(Members& m);
};

struct BattleBackStageCardComboEnableRecord {
  int X = 0;
  int Y = 0;
  std::vector<CardIndex> Chara;  // who would take part

  void Describe(Members& m);
};

struct BattleCurseRecord {
  CardIndex Chara;
  std::string SourceOwner;  // "h" or "g"
  CardIndex SourceChara;

  void Describe(Members& m);
};

// One card of a draw.
struct DrawTotal {
  int Time = -1;
  CardIndex Chara;
  std::vector<BattleBackStageCardSkillEnableRecord> SkillEnable;
  std::vector<BattleBackStageCardSkillEnableRecord> SkillEnable_b;
  std::vector<BattleBackStageCardComboEnableRecord> ComboEnable;
  std::string UqId;

  void SetCardSkillLocationInfo(const CardSkillLocationInfo& info, const BattleDeckRecord& deck);
  void Describe(Members& m);
};

// A hand card as the turn begins. Also the draw of a turn: then the card is the first one drawn, if there is one, and
// all members count.
struct BattleBackStageCardRecord {
  BattleBackStageCardRecord() = default;
  BattleBackStageCardRecord(const BattleCard& card, const BattleDeckRecord& deck);

  int Time = -1;  // of the draw, since the battle began
  CardIndex Chara;
  std::vector<BattleBackStageSelectingCardRecord> SelectingCard;
  std::vector<BattleBackStageCardSkillEnableRecord> SkillEnable;
  std::vector<BattleBackStageCardComboEnableRecord> ComboEnable;
  std::vector<BattleBackStageCardSkillEnableRecord> SkillEnable_b;  // with the second half of a twin skill
  std::vector<BattleBackStageCardComboEnableRecord> ComboEnable_b;
  std::vector<CardIndex> Lock;
  std::vector<CardIndex> Confused;
  std::vector<BattleCurseRecord> Curse;
  std::vector<BattleCurseProtectSkillRecord> CurseDefence;
  int Pressure = 0;  // what coercions take off the card, below 0
  std::vector<game::DrawTotal> DrawTotal;
  std::string UqId;

  void AddDrawTotal(const BattleCard& card, const BattleDeckRecord& deck);
  void SetTime(int time);

  void SetSelectingCard(const BattleDeckRecord& deck, const std::string& uqId, int time);
  // The card that was chosen last; what is chosen without a card belongs to none.
  BattleBackStageSelectingCardRecord& LastSelection();

  void SetCardSkillLocationInfo(const CardSkillLocationInfo& info, const BattleDeckRecord& deck);
  void Describe(Members& m);
};

// --- the sides

struct BattlePlayStartMana {
  int White = 0;
  int Black = 0;

  void Describe(Members& m);
};

// How many elements a side has acquired.
struct BattleElementStatusRecord {
  int Ao = 0;
  int Aka = 0;
  int Midori = 0;

  bool HasData() const { return Ao > 0 || Aka > 0 || Midori > 0; }
  void Describe(Members& m);
};

// One side before its turn's draw.
struct BattlePlayerStatusRecord {
  BattlePlayerStatusRecord() = default;
  BattlePlayerStatusRecord(const GameMaster& gameMaster, bool isPlayer, const BattleDeckRecord& deck);

  std::array<std::optional<BattleBackStageCardRecord>, 4> BackStage;  // slot by slot
  int Hp = 0;                                                         // with extra HP
  int MaxHp = 0;
  int Count = 0;  // pieces
  int GodCount = 0;
  int EvilCount = 0;
  int DragonCount = 0;
  BattlePlayStartMana Mana;
  int SpiritualPower = 0;
  int Barrier = 0;
  BattleElementStatusRecord Element;
  std::vector<std::string> UnachievedOrder;

  void SetUnregisterdOrder(const OrderRegistry& orders);
  void SetCardSkillLocationInfo(const CardSkillLocationInfo& info, const BattleDeckRecord& deck);
  void Describe(Members& m);
};

struct BattleStatusRecord {
  BattleStatusRecord() = default;
  BattleStatusRecord(const GameMaster& gameMaster, bool isHost, const BattleDeckRecord& deck)
      : Host(gameMaster, isHost, deck), Guest(gameMaster, !isHost, deck) {}

  BattlePlayerStatusRecord Host;
  BattlePlayerStatusRecord Guest;

  BattlePlayerStatusRecord& Of(bool host) { return host ? Host : Guest; }
  void Describe(Members& m);
};

// Before the placement.
struct BattlePlayerSetStatusRecord {
  BattlePlayerSetStatusRecord() = default;
  BattlePlayerSetStatusRecord(const GameMaster& gameMaster, bool isPlayer);

  int Hp = 0;
  int Barrier = 0;

  void Describe(Members& m);
};

struct BattleSetStatusRecord {
  BattleSetStatusRecord() = default;
  BattleSetStatusRecord(const GameMaster& gameMaster, bool isHost)
      : Host(gameMaster, isHost), Guest(gameMaster, !isHost) {}

  BattlePlayerSetStatusRecord Host;
  BattlePlayerSetStatusRecord Guest;

  void Describe(Members& m);
};

// A piece that burns at the turn's end.
struct BattleFireWall {
  CardIndex Chara;
  int Damage = 0;

  void Describe(Members& m);
};

}  // namespace game
