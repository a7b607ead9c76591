// The rules of the competitive modes, which change by period. The static settings bring all periods; which one is in
// force changes only when Update is called. What is handed out by reference holds until the next Register.
#pragma once

#include <string>
#include <vector>

#include "game/definitions/battles/skarvel_season.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/models/decks/deck_rule.h"

namespace game {

// What a period of the glory mode and one of the royal battle have in common.
struct ModePeriod {
  double FromTime = 0, ToTime = 0;
  game::SkillAdjustCollection SkillAdjustCollection;
  DeckUnusableOtherTypeRule OtherTypeDeck;
  game::DeckLimitCardPairs DeckLimitCardPairs;

  explicit ModePeriod(const JsonNode& node);
};

struct GloryMode : ModePeriod {
  std::string Season;
  GloryModeBanCardRule BanCardRule;
  DeckLeaderOnlyRule LeaderOnlyRule;
  DeckRarityRule RarityRule;
  DeckAuraLimitCountRule AuraLimitCountRule;
  JsonNode Extra;

  explicit GloryMode(const JsonNode& node);
};

struct RoyalBattle : ModePeriod {
  std::vector<std::string> BanCardIds;

  explicit RoyalBattle(const JsonNode& node);
};

// Outside of every period the lists and collections are empty.
namespace GloryModeSetting {

void Register(const JsonNode& array, double now);
void Update(double now);
const GloryMode* ActiveRule();
const game::DeckLimitCardPairs& DeckLimitCardPairs();
const game::SkillAdjustCollection& SkillAdjustCollection();
inline bool IsValidTime(double time, double now) {
  return time > 0 && time <= now;
}

}  // namespace GloryModeSetting

namespace RoyalBattleSetting {

void Register(const JsonNode& array, double now);
void Update(double now);
std::vector<std::string> GetBanCardIds();
const game::DeckLimitCardPairs& DeckLimitCardPairs();
const game::SkillAdjustCollection& SkillAdjustCollection();

}  // namespace RoyalBattleSetting

namespace SkarvelSetting {

void Register(const JsonNode& array, double now);
void Update(double now);
const SkarvelModel* ActiveSeason();
std::string SeasonId();
std::string SeasonName();
int SeasonYear();
std::vector<std::string> GetBanCardIds();
const game::MonthlyDeckLimitCardPairs& MonthlyDeckLimitCardPairs();
const game::SkillAdjustCollection& SkillAdjustCollection();

}  // namespace SkarvelSetting

namespace ModeRules {

void Update(double now);  // all three
const SkillAdjustCollection& SkillAdjustsOf(DeckKind kind);

// The cards of which a deck must hold one under the special rule of the class match.
const SeasonCardIds& RequiredSeasonCards();
void SetRequiredSeasonCards(SeasonCardIds cardIds);

}  // namespace ModeRules
}  // namespace game
