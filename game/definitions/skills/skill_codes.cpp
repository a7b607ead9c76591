/*
 * Translates the short codes at the front of skill ids into skill types and effect names, and
 * types back into a code. Both ways are binary searches in tables fixed at compile time, so
 * nothing here has state or needs setting up. An id is cut at its first '_' and the rest goes
 * through FindCode; a miss gives a neutral value instead of an error. The last two functions serve
 * guards: one reads from the method which damage they answer, the other decides whether their
 * condition may be widened to both turns.
 */
#include "game/definitions/skills/skill_codes.h"

#include <algorithm>

#include "engine/base/json.h"
#include "engine/base/text.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

// One row of the table, made of views on string literals, so a row or its effect can be handed out
// without a copy.
struct Code {
  // The part of an id before the first '_', spelled exactly so; case counts.
  std::string_view code;
  // Several codes may share a type, as "AUP", "HAUP" and "HUP" share STATUSUP. The table therefore
  // can't be turned round, and GROUP_IDS exists for the way back.
  SkillType type;
  // Parts are joined by '&', and callers search for them: "Burn&Protection" makes a skill both
  // composite and a guard in the builder. Renaming a part here would silently change those tests.
  std::string_view effect;
};

// Sorted by code. Some codes have a type but no effect, others the reverse.
constexpr auto CODES = [] {
  using enum SkillType;
  // clang-format off
  return std::to_array<Code>({
    {"ALT", TWIN, "Twin"}, {"ANYDSCL", DRAGON_SCALE, "NONE"}, {"AUP", STATUSUP, "StatusUp"}, {"AV", AVOID, "Avoid"},
    {"AVTDMG", AVOIDTRAP_DAMAGE, "Avoid&Burn"}, {"BB", BURST_BARRIER, "BurstBarrier"}, {"BF", BUFF, "Buff"},
    {"BOC", BOUNCE, "Bounce"}, {"BRK", BRAKE, "Brake"}, {"BSL", LOCK_BS, "LockEntry"},
    {"CC", CELL_MODIFY, "CellModifier"}, {"CLPS", COLLAPSE, "Wave&Burn&Manacide"},
    {"CMANA", MANA_COMSUMER, "ManaComsumer"}, {"CMANADMG", MANA_COMSUMER_DMG, "Burn&ManaComsumer"},
    {"CMANAHL", MANA_COMSUMER_HL, "Heal&ManaComsumer"}, {"CMANAPS", MANA_COMSUMER_PS, "Poison&ManaComsumer"},
    {"CMANAWAV", MANA_COMSUMER_WAV, "Wave&ManaComsumer"}, {"CNF", CONFUSION, "Confusion"},
    {"CNVDMG", CONVERT_DAMAGE, "Convert"}, {"CNVDR", CONVERT_DRAIN, "Convert"},
    {"CNVFW", CONVERT_FIREWALL, "Convert"}, {"CNVHL", CONVERT_HEAL, "Convert"}, {"CNVPS", CONVERT_POISON, "Convert"},
    {"CNVTB", CONVERT_THUNDERBOLT, "Convert"}, {"COER", COERCION, "Coercion"}, {"CRS", CURSE, "Curse"},
    {"CRSBF", CURSE_BUFF, "Curse&Buff"}, {"CRSDMG", CURSE_DAMAGE, "Curse&Burn"},
    {"CRSDSCLBF", DRAGON_SCALE_CURSE_BUFF, "DragonScale&Curse&Buff"}, {"CSCL", CURSE_SCALE, "CurseScale"},
    {"CSCLBF", CURSE_SCALE_BUFF, "CurseScale&Buff"}, {"CTR", COUNTER, "Counter"},
    {"CTRDR", COUNTER_DRAIN, "Counter&Drain"}, {"CWDG", THUNDERBOLT, "Thunderbolt"}, {"DBF", DEBUFF, "DeBuff"},
    {"DBFBF", DEBUFF_BUFF, "DeBuff&Buff"}, {"DBFDMG", DEBUFF_DAMAGE, "DeBuff&Burn"},
    {"DBFHL", DEBUFF_HEAL, "DeBuff&Heal"}, {"DEMON", BUFF, "NONE"}, {"DF", DAMAGE_FIELD, "DamageField"},
    {"DLY", DELAY, "ChangeClockCount"}, {"DMG", DAMAGE, "Burn"}, {"DMGCC", CELL_GENERATOR, "Burn&CellModifier"},
    {"DMGHL", HOLY, "Burn&Heal"}, {"DMGPR", DAMAGE_PROTECTION, "Burn&Protection"}, {"DR", DRAIN, "Drain"},
    {"DRAGON", BUFF, "NONE"}, {"DRDBF", DRAIN_DEBUFF, "Drain&DeBuff"}, {"DSCL", DRAGON_SCALE, "DragonScale"},
    {"DSCLBF", DRAGON_SCALE_BUFF, "DragonScale&Buff"}, {"EATK", EXTRA_ATK, "ExtraAtk"},
    {"EATKFB", EXTRA_ATK_BOLIDE, "ExtraAtk&Bolide"}, {"EH", PARAM_CHANGE, "SkillParamChanger"},
    {"ELEM", ELEMENTALZONE, "ElementalZone"}, {"ENEPS", POISON_DAMAGE, "Poison&Burn"},
    {"ENETB", THUNDERBOLT_DAMAGE, "Thunderbolt&Burn"}, {"ESC", ESCAPE, "Escape"},
    {"ETR", ETHER, "Wave&Manalize&Heal"}, {"FB", BOLIDE, "Bolide"}, {"FBBOC", BOUNCE_BOLIDE, "Bounce&Bolide"},
    {"FBHL", BOLIDE_HEAL, "Heal&Bolide"}, {"FBHLY", BOLIDE_HEAL, "Heal&Bolide"}, {"FW", FIRE_WALL, "FireWall"},
    {"FWCOER", FIRE_WALL_COERCION, "FireWall&Coercion"}, {"GOD", BUFF, "NONE"}, {"HAUP", STATUSUP, "StatusUp"},
    {"HEAL", HEAL, "NONE"}, {"HKSG", HUKASETSUGETSU, "HuKaSetsuGetsu"}, {"HL", HEAL, "Heal"},
    {"HLFW", HEAL_FIRE_FALL, "FireWall&Heal"}, {"HS", HOROSCOPE, "Horoscope"},
    {"HSDMGHL", HOROSCOPE_DMGHL, "HoroscopeDMGHL"}, {"HSDRDMG", HOROSCOPE_DRDMG, "HoroscopeDRDMG"},
    {"HSDRPS", HOROSCOPE_DRPS, "HoroscopeDRPS"}, {"HST", HASTE, "ChangeClockCount"},
    {"HSTBHL", HOROSCOPE_TBHL, "HoroscopeTBHL"}, {"HUP", STATUSUP, "StatusUp"}, {"ICE", ICE, "Ice"},
    {"IHP", EXPAND_HP, "ExpandHP"}, {"IPCT", IMPACT, "Burn&Brake"}, {"ISPR", INSPIRATION, "Buff&Brake"},
    {"ISPRDMG", ISPRDMG, "Buff&Brake&Burn"}, {"MANA", MANALIZE, "Manalize"}, {"MANAC", MANACIDE, "Manacide"},
    {"MANADMG", MANALIZE_DAMAGE, "Manalize&Burn"}, {"MANAPS", MANALIZE_POISON, "Manalize&Poison"},
    {"MANAWAV", MANALIZE_WAVE, "Manalize&Wave"}, {"MOCK", UNKNOWN, "MockEffect"}, {"MZ", UNKNOWN, "Masochistic"},
    {"OD", ORDER, "Order"}, {"ORCL", ORACLE, "Wave&Protection&Heal"}, {"PEN", PENETRATE, "Penetrate"},
    {"PENP", PENETRATE_PREDATOR, "Penetrate&Heal"}, {"PR", PROTECTION, "Protection"}, {"PRE", PREDATOR, "Buff&Heal"},
    {"PS", POISON, "Poison"}, {"PSBOC", BOUNCE_POISON, "Bounce&Poison"}, {"PSDBF", POISON_DEBUFF, "Poison&DeBuff"},
    {"PSDMG", POISON_DAMAGE, "Poison&Burn"}, {"PSDR", POISON_DRAIN, "Poison&Drain"},
    {"PSHL", POISON_HEAL, "Heal&Poison"}, {"RA", REACT, "React"}, {"RD", REDRAW, "Redraw"},
    {"RDDMG", REDRAW_DAMAGE, "Redraw&Burn"}, {"RDFB", REDRAW_BOLIDE, "Redraw&Bolide"},
    {"RDHL", REDRAW_HEAL, "Redraw&Heal"}, {"RDPS", REDRAW_POISON, "Redraw&Poison"},
    {"RDTB", REDRAW_THUNDERBOLT, "Redraw&Thunderbolt"}, {"REHL", REVERSAL_ENERGY_HEAL, "Burn&Heal"},
    {"REP", REPAIRTRAP, "RepairTrap"}, {"REPDMG", REPAIRTRAP_DAMAGE, "RepairTrap&Burn"},
    {"REPDR", REPAIRTRAP_DRAIN, "RepairTrap&Drain"}, {"REPHL", REPAIRTRAP_HEAL, "RepairTrap&Heal"},
    {"REPPS", REPAIRTRAP_POISON, "RepairTrap&Poison"}, {"RHDMG", REVERSAL_HEAL_DAMAGE, "Heal&Burn"},
    {"RSNMONO", RESONANCE_MONO, "ResonanceMono"}, {"RSNTRI", RESONANCE_TRI, "ResonanceTri"},
    {"RV", REVIVAL, "Revival"}, {"SFT", SHIFT_CURSE, "ShiftCurse"}, {"SG", SCAPEGOAT, "ScapeGoat"},
    {"SHBK", SAKURAHUBUKI, "SakuraHubuki"}, {"SKK", SENKIKAIHOU, "SenkiKaihou"}, {"SKOR", SHIKIORIORI, "ShikiOriori"},
    {"SKST", SHUNKASHUTO, "HuKaSetsuGetsu&ShikiOriori"}, {"SLCSMR", SOUL_CONSUMER, "SoulConsumer"},
    {"SLLBR", SOUL_LIBERATOR, "SoulLiberator"}, {"SLU", EXTENTION, "SkillExtention"},
    {"SLUSR", SOUL_USER, "SoulUser"}, {"SLUSRP", SOUL_PROTECTION, "SoulUser&Protection"}, {"SMN", SUMMON, "Summon"},
    {"SS", STELLARSTREAM, "StellarStream"}, {"SSN", SHISEN, "Shisen"}, {"TB", THUNDERBOLT, "Thunderbolt"},
    {"TBBOC", BOUNCE_THUNDERBOLT, "Bounce&Thunderbolt"}, {"TBDMG", THUNDERBOLT_DAMAGE, "Thunderbolt&Burn"},
    {"TBHL", THUNDERBOLT_HEAL, "Heal&Thunderbolt"}, {"TRDMG", TRANS_DAMAGE, "TransDamage"},
    {"TRHL", TRANS_HEAL, "TransHeal"}, {"TRPSFB", TRANS_POISON_BOLIDE, "TransPoisonBolide"}, {"TWN", TWIN, "Twin"},
    {"UND", UNDEAD, "Undead"}, {"VNS", DAMAGE_VANISHING, "DamageVanishing"}, {"WAV", WAVE, "Wave"},
    {"WDG", WEDGE_GENERATOR, "WedgeGenerator"}, {"WDGDMG", WEDGE_DAMAGE, "WedgeGenerator&Burn"},
    {"WDGTB", WEDGE_THUNDERBOLT, "WedgeGenerator&Thunderbolt"},
  });
  // clang-format on
}();

// One code for each listed type, in the order of the enum's values and not of the alphabet. It is
// no exact inverse of CODES: "HUP" leads to STATUSUP and from there to "HAUP", and "ALT" leads to
// TWIN and then "TWN". Types such as HASTE and DELAY have no row.
constexpr auto GROUP_IDS = [] {
  using enum SkillType;
  // clang-format off
  return std::to_array<std::pair<SkillType, std::string_view>>({
    {DEBUFF, "DBF"}, {BUFF, "BF"}, {PROTECTION, "PR"}, {COUNTER, "CTR"}, {HEAL, "HL"}, {DAMAGE, "DMG"},
    {MOCK, "MOCK"}, {POISON, "PS"}, {AVOID, "AV"}, {PARAM_CHANGE, "EH"}, {LOCK_BS, "BSL"}, {DRAIN, "DR"},
    {EXPAND_HP, "IHP"}, {CELL_MODIFY, "CC"}, {EXTENTION, "SLU"}, {UNDEAD, "UND"}, {PENETRATE, "PEN"}, {SUMMON, "SMN"},
    {CONFUSION, "CNF"}, {CURSE, "CRS"}, {SHIFT_CURSE, "SFT"}, {DRAGON_SCALE, "DSCL"}, {CURSE_SCALE, "CSCL"},
    {ESCAPE, "ESC"}, {SCAPEGOAT, "SG"}, {FIRE_WALL, "FW"}, {BOLIDE, "FB"}, {DAMAGE_VANISHING, "VNS"}, {ICE, "ICE"},
    {COERCION, "COER"}, {REPAIRTRAP, "REP"}, {CONVERT_DAMAGE, "CNVDMG"}, {CONVERT_DRAIN, "CNVDR"},
    {CONVERT_POISON, "CNVPS"}, {CONVERT_FIREWALL, "CNVFW"}, {CONVERT_HEAL, "CNVHL"}, {CONVERT_THUNDERBOLT, "CNVTB"},
    {REVIVAL, "RV"}, {WEDGE_GENERATOR, "WDG"}, {THUNDERBOLT, "TB"}, {BRAKE, "BRK"}, {MANALIZE, "MANA"}, {WAVE, "WAV"},
    {MANACIDE, "MANAC"}, {COLLAPSE, "CLPS"}, {ETHER, "ETR"}, {BOUNCE, "BOC"}, {HUKASETSUGETSU, "HKSG"},
    {SHUNKASHUTO, "SKST"}, {SHIKIORIORI, "SKOR"}, {SAKURAHUBUKI, "SHBK"}, {SHISEN, "SSN"}, {SENKIKAIHOU, "SKK"},
    {EXTRA_ATK, "EATK"}, {EXTRA_ATK_BOLIDE, "EATKFB"}, {HOLY, "DMGHL"}, {HEAL_FIRE_FALL, "HLFW"},
    {POISON_DEBUFF, "PSDBF"}, {TWIN, "TWN"}, {DEBUFF_DAMAGE, "DBFDMG"}, {BURST_BARRIER, "BB"},
    {SOUL_CONSUMER, "SLCSMR"}, {SOUL_USER, "SLUSR"}, {SOUL_LIBERATOR, "SLLBR"}, {DAMAGE_FIELD, "DF"},
    {SOUL_PROTECTION, "SLUSRP"}, {MANA_COMSUMER, "CMANA"}, {MANA_COMSUMER_DMG, "CMANADMG"},
    {MANA_COMSUMER_PS, "CMANAPS"}, {MANA_COMSUMER_WAV, "CMANAWAV"}, {MANA_COMSUMER_HL, "CMANAHL"}, {REDRAW, "RD"},
    {ORDER, "OD"}, {ELEMENTALZONE, "ELEM"}, {REACT, "RA"}, {TRANS_HEAL, "TRHL"}, {TRANS_POISON_BOLIDE, "TRPSFB"},
    {TRANS_DAMAGE, "TRDMG"}, {RESONANCE_MONO, "RSNMONO"}, {RESONANCE_TRI, "RSNTRI"}, {STELLARSTREAM, "SS"},
    {HOROSCOPE, "HS"}, {HOROSCOPE_TBHL, "HSTBHL"}, {HOROSCOPE_DMGHL, "HSDMGHL"}, {HOROSCOPE_DRPS, "HSDRPS"},
    {HOROSCOPE_DRDMG, "HSDRDMG"}, {CELL_GENERATOR, "DMGCC"}, {WEDGE_DAMAGE, "WDGDMG"}, {WEDGE_THUNDERBOLT, "WDGTB"},
    {STATUSUP, "HAUP"},
  });
  // clang-format on
}();

// The binary search would miss rows that stand out of order, so a misplaced one stops the build. A
// code comes before its longer forms, as "CMANA" before "CMANADMG". Equal codes would pass this
// check, and the search would then find the first of them.
static_assert(std::ranges::is_sorted(CODES, {}, &Code::code));
// Depends on the values of SkillType, so reordering that enum means reordering GROUP_IDS.
static_assert(std::ranges::is_sorted(GROUP_IDS, {}, [](const auto& row) { return row.first; }));

// The result points into the static table and stays valid; null means that the code is unknown.
const Code* FindCode(std::string_view code) {
  const auto found = std::ranges::lower_bound(CODES, code, {}, &Code::code);
  // The search gives the first code that isn't smaller, which needn't be the one asked for: "DMGX"
  // lands on "DR" and is turned down here, and an empty code lands on "ALT". A code beyond the
  // last row gives the end, which must be ruled out before it is read.
  return found != CODES.end() && found->code == code ? &*found : nullptr;
}

}  // namespace

// Wants the bare code, as ReadId cuts it; a whole id such as "BF_1" isn't found. "NONE" doesn't
// prove a code unknown, since "DEMON" and "HEAL" have it in their rows.
std::string_view SkillUtils::ResolveEffect(std::string_view effectCode) {
  const Code* code = FindCode(effectCode);
  return code ? code->effect : "NONE";
}

// Empty for a type without a row, so callers must be ready for that. The search lands on the next
// higher type in such a case, hence the second comparison.
std::string_view SkillUtils::SkillTypeToGroupId(SkillType type) {
  const auto found = std::ranges::lower_bound(GROUP_IDS, type, {}, [](const auto& row) { return row.first; });
  return found != GROUP_IDS.end() && found->first == type ? found->second : "";
}

// The new name doesn't contain the old one, so text that has been through here once comes out
// unchanged the second time. The builder also runs whole JSON texts through it before they are
// parsed.
std::string SkillUtils::AliasNameToOriginalName(std::string_view text) {
  return Replace(text, "RangeByCursed", "RangeValueByCursedPieces");
}

// Expects a code and not the name of an effect: "DMG" gives DAMAGE, but "Burn" gives UNKNOWN.
// UNKNOWN can also come from a row, as for "MOCK" and "MZ".
SkillType CommonDefinition::EffectStrToSkillType(std::string_view effectStr) {
  const Code* code = FindCode(effectStr);
  return code ? code->type : SkillType::UNKNOWN;
}

// The table knows this type as "AV", so the whole word "AVOID" needs a case of its own, and it
// holds only when nothing follows the word. Other ids are cut first: "DMGCC_1" becomes "DMGCC" and
// gives CELL_GENERATOR. Without a '_', find returns npos and the id is looked up whole.
SkillType CommonDefinition::SkillIdToSkillType(std::string_view id) {
  return id == "AVOID" ? SkillType::AVOID : EffectStrToSkillType(id.substr(0, id.find('_')));
}

// Gives one type for each input in the same order. Duplicates and unknown codes keep their place,
// so the indexes of both lists match.
std::vector<SkillType> CommonDefinition::EffectStrToSkillTypes(std::span<const std::string_view> effectStrings) {
  std::vector<SkillType> types;
  for (std::string_view effect : effectStrings) types.push_back(EffectStrToSkillType(effect));
  return types;
}

// Compares the method as a whole, so the order of its parts, the commas and the '#' marks all
// count.
AntiDamageInterest ToAntiDamageInterest(std::string_view method) {
  using enum AntiDamageInterest;
  // Where a method has one part for damage and one for protection, the protection part decides:
  // "DefaultCalcMethod#Damage,BySkillDamaged#Protection" gives Skill.
  static constexpr std::pair<std::string_view, AntiDamageInterest> methods[] = {
      {"ByPhysicalDamaged", Atk},
      {"BySkillDamaged", Skill},
      {"ByTotalDamaged", Both},
      {"ByPoisonDamaged", Poison},
      {"ByPhysicalDamaged,DefaultCalcMethod", Atk},
      {"BySkillDamaged,DefaultCalcMethod", Skill},
      {"ByPoisonDamaged,DefaultCalcMethod", Poison},
      {"DefaultCalcMethod#Damage,ByPhysicalDamaged#Protection", Atk},
      {"DefaultCalcMethod#Damage,BySkillDamaged#Protection", Skill},
      {"DefaultCalcMethod#Damage,ByTotalDamaged#Protection", Both},
  };
  for (const auto& [text, interest] : methods) {
    if (text == method) return interest;
  }
  // Stands for any text outside the list, including an empty one or "DefaultCalcMethod" alone.
  return None;
}

// Tells whether a guard's "OpponentTurn" may become "BothTurn"; the replacing is left to the
// caller. `param` is the whole tree of the skill, not one of its sections.
bool IsAllowConvertChildCondition(std::string_view condition, const JsonNode& param) {
  // Without this word there is nothing to replace, so the other tests don't matter.
  if (!Contains(condition, "OpponentTurn")) return false;
  for (std::string_view flips : {"FlipCount", "ATKDMGGreater"}) {  // "ExactlyFlipCount" and "ExFlipCount" included
    if (Contains(condition, flips)) return false;
  }
  // A limit on damage blocks the change unless the skill's type is "skill". So
  // "OpponentTurn,DMGLesser" passes with that type and fails with another, while plain
  // "OpponentTurn" passes without a look at the type.
  return !Contains(condition, "DMGLesser") || SkillParamParser::Parse<std::string>("type", param) == "skill";
}

}  // namespace game
