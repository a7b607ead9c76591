// Cards: what collection and battle know of one, and the card as it exists inside a battle.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/json.h"
#include "game/base/names.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/skills/skill_def.h"

namespace game {

struct ICard : Described {
  std::string Id;       // of the card in the master
  std::string AssetId;  // of its pictures
  std::string UqId;     // of this very card
  std::string Name_JP;
  game::Tribe Tribe = game::Tribe::UNKNOWN;
  int ATK = 0;
  int HP = 0;  // what the card adds to its deck
  int Level = 0;
  int MaxLevel = 0;
  int Cost = 0;
  std::string CharacterVoice;  // empty: the card has no voice
  bool HasRichVoice = false;
  int CardType = 0;  // index into CardTypeInfoList
  game::Rarity Rarity = game::Rarity::UNKNOWN;
  int ReferenceNo = 0;
  double VoiceToTime = 0;  // server time from which the voice is no longer played; 0: always

  // NullSkillDef stands for "no skill". Null only in a card that has not been given its skills.
  std::shared_ptr<ISkillDef> Skill_Primary;
  std::shared_ptr<ISkillDef> Skill_Secondary;

  bool IsMaxLevel() const { return Level >= MaxLevel; }
  game::RarityType RarityType() const { return CommonDefinition::GetRarityType(Rarity); }

  void Describe(Members& m) override;

 protected:
  void Parse(const JsonNode& json);  // a card object of a server's answer or of a scripted deck, with its skills
};

// The card as it exists inside a battle.
struct BattleCard : ICard {
  static constexpr int ExtraAtlasIndex = 99;  // of cards that skills bring into play

  bool IsLeader = false;
  bool IsHelper = false;  // lent to the deck by another player
  bool IsSummoned = false;
  bool IsMetamorphosed = false;
  int PutIndex = 0;  // the order in which the computer likes to play the card; -1: none

  BattleCard() = default;
  BattleCard(const BattleCard& other);  // skills are cloned
  explicit BattleCard(const ICard& record) : ICard(record) {}

  static std::shared_ptr<BattleCard> InitializeWithJSON(const JsonNode& json);
  BattleCard& operator=(const BattleCard&) = delete;

  int AtlasIndex() const { return atlasIndex_; }  // of its picture in the battle's atlas; -1: none yet
  void SetAtlasIndex(int index) {                 // the first one stays
    if (atlasIndex_ < 0) atlasIndex_ = index;
  }
  bool IsGenerated() const { return IsSummoned || IsMetamorphosed; }

  std::shared_ptr<BattleCard> Clone() const;
  std::shared_ptr<BattleCard> CloneWithNewUqid(std::string_view newUqId) const;

  // Replaces both skills. The cards that they summon or turn into become battle cards.
  void Override_Skill(std::shared_ptr<ISkillDef> skill, std::shared_ptr<ISkillDef> combo);

  // Renames the card, its skills and, by their own endings, the cards that its skills turn it into. `renamed` hears
  // each pair of the old and the new name.
  using Renamed = std::function<void(std::string_view from, std::string_view to)>;
  void Override_UqId(std::string_view newUqId, const Renamed& renamed);

  void UpdateVoiceEnable(double now);

  // For messages to developers: the card's U uqid, I id, N name or N1 name in brackets; behind a '#' each the formats
  // of its skill and its combo skill.
  std::string ToString(std::string_view format = "IN1") const;

  void Describe(Members& m) override;

 private:
  int atlasIndex_ = -1;
};

// The same card of a deck.
inline bool operator==(const BattleCard& a, const BattleCard& b) {
  return a.UqId == b.UqId;
}

// A battle card of `card`, with skills of its own. `overrideUqId` is a new name for the card alone.
std::shared_ptr<BattleCard> ConvertFromICard(const ICard& card, std::string_view overrideUqId = {});

// A hand card with its attack as buffs and coercion leave it.
struct ICardATKComparable {
  ICardATKComparable(const ICard& card, const Decimal& buff, int coercion);

  int Value;
  const ICard* Card;

  bool operator<(const ICardATKComparable& other) const { return Value < other.Value; }
};

// The classes of battle cards and their skills, for snapshots.
void AddCardTypes(DescribedTypes& types);

}  // namespace game
