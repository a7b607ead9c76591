// The words for cards and skills that battles and screens share, and the tables behind them.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "game/base/names.h"
#include "game/definitions/battles/sides.h"

namespace game {

// GetTribeFilter uses OTHER for whatever it does not recognise, so UNKNOWN has to be set by other
// means.
NAMED_ENUM(TribeFilter, UNKNOWN = 0, GOD = 1, DEMON = 2, DRAGON = 3, OTHER = 4);

// Ten times the rate, plus 1 for the "_1" variants, which places RATE_6_1 (61) between RATE_6 (60)
// and RATE_7 (70) when sorted by number. GetRarityByText accepts these numbers as text, so
// changing one changes which texts are understood.
NAMED_ENUM(Rarity, UNKNOWN = 0, RATE_1 = 10, RATE_2 = 20, RATE_3 = 30, RATE_4 = 40, RATE_5 = 50, RATE_6 = 60,
           RATE_6_1 = 61, RATE_7 = 70, RATE_7_1 = 71, RATE_8 = 80, RATE_8_1 = 81, RATE_9 = 90, RATE_9_1 = 91,
           RATE_10 = 100);

// The grade that a rarity is shown with.
NAMED_ENUM(RarityType, UNKNOWN = 0, C = 1, C_plus = 2, B = 3, B_plus = 4, A = 5, A_plus = 6, S = 7, S_plus = 8);

// The kind of a skill, told by the code that its id begins with.
NAMED_ENUM(SkillType, UNKNOWN = 0, DEBUFF = 10, BUFF = 11, PROTECTION = 12, COUNTER = 13, HEAL = 14, DAMAGE = 15,
           MOCK = 16, POISON = 17, AVOID = 18, PARAM_CHANGE = 19, LOCK_BS = 20, DRAIN = 21, EXPAND_HP = 22,
           CELL_MODIFY = 23, EXTENTION = 24, CLOCK = 25, UNDEAD = 26, PENETRATE = 300, PENETRATE_PREDATOR = 301,
           SUMMON = 400, CONFUSION = 500, CURSE = 600, CURSE_BUFF = 601, CURSE_DAMAGE = 602, SHIFT_CURSE = 603,
           HASTE = 700, DELAY = 701, DRAGON_SCALE = 800, DRAGON_SCALE_BUFF = 801, DRAGON_SCALE_CURSE_BUFF = 802,
           CURSE_SCALE = 803, CURSE_SCALE_BUFF = 804, PREDATOR = 900, ESCAPE = 1000, SCAPEGOAT = 1001, FIRE_WALL = 1100,
           FIRE_WALL_COERCION = 1101, BOLIDE = 1102, DAMAGE_VANISHING = 1200, AVOIDTRAP_DAMAGE = 1300, ICE = 1400,
           COERCION = 1500, REPAIRTRAP = 1600, REPAIRTRAP_DAMAGE = 1601, REPAIRTRAP_DRAIN = 1602,
           REPAIRTRAP_HEAL = 1603, REPAIRTRAP_POISON = 1604, CONVERT_DAMAGE = 1700, CONVERT_DRAIN = 1701,
           CONVERT_POISON = 1702, CONVERT_FIREWALL = 1703, CONVERT_HEAL = 1704, CONVERT_THUNDERBOLT = 1705,
           REVIVAL = 1800, DAMAGE_PROTECTION = 1900, WEDGE_GENERATOR = 2000, DRAIN_DEBUFF = 2100, WEDGE_CONSUMER = 2200,
           THUNDERBOLT = 2201, POISON_DRAIN = 2300, METAMORPHOSIS = 2500, BRAKE = 2600, INSPIRATION = 2700,
           MANALIZE = 2800, WAVE = 2900, ORACLE = 3000, MANACIDE = 3100, COLLAPSE = 3200, ETHER = 3300, BOUNCE = 3400,
           BOUNCE_THUNDERBOLT = 3401, BOUNCE_POISON = 3402, BOUNCE_BOLIDE = 3403, BOLIDE_HEAL = 3500,
           POISON_HEAL = 3600, THUNDERBOLT_HEAL = 3700, COUNTER_DRAIN = 3800, HUKASETSUGETSU = 4000, SHUNKASHUTO = 4001,
           SHIKIORIORI = 4100, SAKURAHUBUKI = 4200, SHISEN = 4300, SENKIKAIHOU = 4400, EXTRA_ATK = 4500,
           EXTRA_ATK_BOLIDE = 4510, HOLY = 4600, HEAL_FIRE_FALL = 4700, POISON_DEBUFF = 4800, DEBUFF_HEAL = 4900,
           DEBUFF_BUFF = 5000, TWIN = 5100, ISPRDMG = 5200, DEBUFF_DAMAGE = 5300, BURST_BARRIER = 5400, IMPACT = 5500,
           SOUL_CONSUMER = 5600, SOUL_USER = 5601, SOUL_LIBERATOR = 5602, DAMAGE_FIELD = 5700,
           THUNDERBOLT_DAMAGE = 5800, POISON_DAMAGE = 5900, SOUL_PROTECTION = 6000, MANA_COMSUMER = 6100,
           MANA_COMSUMER_DMG = 6200, MANA_COMSUMER_PS = 6300, MANA_COMSUMER_WAV = 6400, MANALIZE_DAMAGE = 6500,
           MANALIZE_POISON = 6600, MANALIZE_WAVE = 6700, MANA_COMSUMER_HL = 6800, REVERSAL_HEAL_DAMAGE = 6900,
           REVERSAL_ENERGY_HEAL = 6910, REDRAW = 7000, REDRAW_DAMAGE = 7100, REDRAW_THUNDERBOLT = 7200,
           REDRAW_HEAL = 7300, REDRAW_POISON = 7400, REDRAW_BOLIDE = 7500, ORDER = 7600, DB_EXPANSION = 7700,
           ELEMENTALZONE = 7800, REACT = 7900, TRANS_HEAL = 8000, TRANS_POISON_BOLIDE = 8100, TRANS_DAMAGE = 8200,
           RESONANCE_MONO = 8300, RESONANCE_TRI = 8400, STELLARSTREAM = 8500, HOROSCOPE = 8600, HOROSCOPE_TBHL = 8601,
           HOROSCOPE_DMGHL = 8602, HOROSCOPE_DRPS = 8603, HOROSCOPE_DRDMG = 8604, CELL_GENERATOR = 8700,
           WEDGE_DAMAGE = 8800, WEDGE_THUNDERBOLT = 8900, COMPOSISION = 800000, STATUSUP = 900000);

namespace CommonDefinition {

// Being inline, it is one and the same constant in every source file that includes this header.
inline constexpr int DECK_CAPACITY = 16;  // the cards of a deck

// The name is tried before the number: "RATE_6_1" and "61" both give RATE_6_1, while "65" has no
// member and gives UNKNOWN.
Rarity GetRarityByText(std::string_view rarityText);  // a member's name or number, else UNKNOWN
// RATE_1 to RATE_3 are C, RATE_4 and RATE_5 are B, RATE_6 to RATE_8 are A, RATE_9 and RATE_10 are
// S, and a "_1" variant gets the plus. Grades do not rise steadily with rarity: RATE_7_1 is A_plus
// but RATE_8 is A, and RATE_9_1 is S_plus but RATE_10 is S. Sorting by one is therefore not
// sorting by the other.
RarityType GetRarityType(Rarity rarity);
// The view points at constant text and stays valid for the whole run. A value outside the enum
// gives "" too.
std::string_view GetRarityTypeName(RarityType value);  // "A+"; "" for UNKNOWN

// Takes the total experience, not what was gained since the last level: 34 is still level 2 and 35
// is level 3. Negative values give 1, and the level stays at 70 from 10748 on.
int GetCardLevelByExp(int exp);  // 1 to 70

// UNKNOWN gives the text "UNKNOWN", not an empty one, so check for it before showing the name. A
// value outside the table throws std::out_of_range.
std::string_view GetName(Tribe tribe);
// A key for ascending sorts: UNKNOWN gets the largest int, the other tribes their own number.
int SortOrder(Tribe tribe);  // UNKNOWN comes last

// The server's words for tribes: "god", "evil", "dragon", "other".
TribeFilter GetTribeFilter(std::string_view value);
// Takes the same lower-case words as GetTribeFilter, matched exactly, but returns "" for "other"
// and unlisted words. A new tribe word needs a case in both functions.
std::string_view GetTribeName_JP(std::string_view value);

SkillType SkillIdToSkillType(std::string_view id);
SkillType EffectStrToSkillType(std::string_view effectStr);  // the code before the first "_" of a skill id
// The span and its views own nothing: the array and the texts must stay alive during the call.
std::vector<SkillType> EffectStrToSkillTypes(std::span<const std::string_view> effectStrings);

}  // namespace CommonDefinition

}  // namespace game
