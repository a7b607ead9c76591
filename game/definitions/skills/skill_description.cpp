/*
 * Turns a description with placeholders such as {turn} into the text that players read.
 * GenerateCompText and GenerateMaxText choose the parameters; Fill looks up each name in them,
 * writes the value by the entry of RULES for that name and colours it when a badge changed it. A
 * wish is filled first, as a text of its own, and then set into the {wish} of its skill. The names
 * of a twin's halves go in last. The badge registry is held by reference and must outlive the
 * SkillDescription.
 */
#include "game/definitions/skills/skill_description.h"

#include <algorithm>
#include <cmath>

#include "engine/base/decimal.h"
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/battles/cell_kind.h"

namespace game {
namespace {

constexpr std::string_view BADGE_COLOR = "#9cff00";
constexpr std::string_view TWIN_CHILD_COLOR = "#ff7a6a";

std::string Coloured(std::string_view text, std::string_view colour) {
  return Format("<font color={0}>{1}</font>", {colour, text});
}

// --- How a value is written, by the name of its placeholder

enum class Writing { Plain, Whole, Fraction, CountTo, Count, CountOf, Hand, CellFrom, CellTo, Skills, Mana, Words };

// One way of writing and the placeholder names that share it. In words, the part of an entry
// before its first colon is the raw value and the rest is the text shown for it.
struct Rule {
  std::string_view names;  // between commas
  Writing writing;
  std::string_view words = "";  // "word:text;word:text"
};

// clang-format off
constexpr Rule RULES[] = {
    {"absl,absl_1,absl_2,absl_3,absl_4,absl_cond,absl_d,absl_d_max,absl_f,absl_f_max,absl_p,absl_p_max,absl_s,absl_s_max,"
     "amount,amount_1,amount_3,append,calc_max_1,calc_max_3,coefficient_1,coefficient_3,damage_value,db_c_delta,db_c_max,"
     "db_consume,db_damage,db_gain,draw_in,draw_out,flip,flip_cond,heat_high,heat_low,heat_medium,max,piece,piece_cond,"
     "piece_max,piece_min,previous_turn_dmg_value,sacrifice_absl,turn,wedge_max,wedge_min", Writing::Whole},
    {"bird,bird_max,calc_max,calc_min,coefficient,flower,flower_max,gain_base,gain_delta,gain_max,mlt,mlt_max,mlt_max_fx,"
     "mlt_min,mlt_toggle_off,mlt_toggle_on,moon,moon_max,per,per_cond,per_max,per_max_fx,per_min,perdown_max,perdown_min,"
     "sacrifice_per,step1,step2,step3,step4,wind,wind_max", Writing::Fraction},
    {"piece_long", Writing::CountTo},
    {"piece_long2,piece_toggle_on,piece_toggle_off", Writing::Count},
    {"piece_long3", Writing::CountOf},
    {"bsindex_fx", Writing::Hand},
    {"cell_from", Writing::CellFrom},
    {"cell_to", Writing::CellTo},
    {"skill", Writing::Skills,
     "CSCL:呪鱗スキル;CSCLBF:呪鱗スキル;CRSDSCLBF:黒鱗スキル;DSCL:竜鱗スキル;DSCLBF:逆鱗スキル;ANYDSCL:竜鱗効果を持つスキル;"
     "bolide:火球;horoscope:占星;fire_wall_coercion:獄炎;buff:攻撃力アップ;element:エレメント;db:竜血;db_expansion:竜血展開;"
     "damage:特殊ダメージ;sengeki:閃撃;soul_consumer:交霊祈祷;revenge:リベンジ;elementalzone:エレメンタルゾーン;fire_wall:火炎;"
     "poison:毒;mana:マナ;soul:ソウル;damage_field:ダメージフィールド"},
    {"mana,mana_ga,mana_wo", Writing::Mana, "White:白マナ;Black:黒マナ;Both:白マナと黒マナ"},

    {"tribe,tribe_cond,tribe_filter,tribe_fx,target_tribe,pen_fx", Writing::Words, "god:神;demon:魔;dragon:竜;all:キャラ"},
    {"tribe_mix", Writing::Words, "god_demon:神駒と魔;god_dragon:神駒と竜;demon_dragon:魔駒と竜;all:神駒と魔駒と竜"},
    {"target,target_cond,target_fx,turn_cond", Writing::Words, "self:自分;opponent:相手;enemy:相手;both:自分、相手両方"},
    {"range,range_cond", Writing::Words, "board:盤面;backstage:手駒;deck:デッキ"},
    {"compare", Writing::Words, ">=:以上;==:ちょうど;<=:以下"},
    {"atk_minmax_fx", Writing::Words, "min:最もATKの小さい;max:最もATKの大きい"},
    {"pick2", Writing::Words,
     "placed_previous:直前のターンに置かれたキャラ;god:神;demon:魔;dragon:竜;chara:キャラ;blank:キャラ駒でない;"
     "clock_skill_chara:継続スキルか時限スキルを持つ"},
    {"cursedPickMode", Writing::Words, "cursed:呪い状態の;uncursed:呪い状態でない"},
    {"dmg_type,previous_turn_dmg_type", Writing::Words,
     "atk:通常攻撃ダメージ;thunderbolt:雷撃ダメージ;damage:特殊ダメージ;skill_dmg:特殊ダメージ;drain:吸収ダメージ;"
     "fire_wall:火炎ダメージ;poison:毒ダメージ"},
    {"heat_rate", Writing::Words, "low:火炎(小);medium:火炎(中);high:火炎(大)"},
    {"pic_pattern", Writing::Words,
     "left:盤面の左半分;right:盤面の右半分;top:盤面の上半分;bottom:盤面の下半分;edge:盤面の外周;notedge:盤面の外周以外;"
     "all:すべて;board:盤面;cross:この駒の十字方向;x:この駒のX字方向;horizontal:この駒の横一列;vertical:この駒の縦一列;"
     "around:この駒の周囲;neighbor:ひっくり返したあとの盤面の、自分の駒の周囲"},
    {"bounce", Writing::Words,
     "CountDown:この駒はこのスキル効果ターンカウント終了後に;Flip:この駒は盤面で表になっている間、ひっくり返されると;"
     "Combo:この駒は盤面で表になっている間、コンボスキルが発動すると"},
    {"odd_even", Writing::Words,
     "notedge_edge:奇数ターンは盤面の外周以外、偶数ターンは盤面の外周のマス;"
     "right_left:奇数ターンは盤面の右半分、偶数ターンは盤面の左半分のマス;"
     "bottom_top:奇数ターンは盤面の下半分、偶数ターンは盤面の上半分のマス"},
    {"pick", Writing::Words,
     "board:ターン開始時の盤面の駒のうち、自分の駒でキャラ駒でない;flip:ひっくり返した;"
     "any:ひっくり返したあとの自分の駒でキャラ駒でない"},
};
// clang-format on

bool IsIn(std::string_view name, std::string_view names) {
  // The commas added on both sides make only whole names match: per is found as ",per," and not
  // inside per_max or sacrifice_per.
  return Contains(Format(",{0},", {names}), Format(",{0},", {name}));
}

std::string Word(std::string_view words, std::string_view word) {
  for (const std::string& entry : Split(words, ";")) {
    const std::size_t colon = entry.find(':');
    if (std::string_view(entry).substr(0, colon) == word) return entry.substr(colon + 1);
  }
  return "";
}

// At most two digits after the point, without trailing zeros: 1.50 gives 1.5 and 2.00 gives 2.
// Zeros are cut only behind a point, so 100 stays 100. Unreadable, negative and NaN values give 0.
std::string FractionText(std::string_view text) {
  const float value = TryReadNumber<float>(text).value_or(0);
  if (!(value > 0)) return "0";
  std::string digits = NumberText(Decimal(value).Round(2, Halves::AwayFromZero));
  if (Contains(digits, ".")) digits.erase(digits.find_last_not_of('0') + 1);
  if (digits.ends_with('.')) digits.pop_back();
  return digits;
}

// One unknown name empties the whole list, so players never see a partial one. "poison,mana" gives
// "毒、マナ".
std::string SkillNames(std::string_view words, std::string_view value) {
  std::vector<std::string> names = Split(value, ",");
  for (std::string& name : names) {
    name = Word(words, name);
    if (name.empty()) return "";
  }
  return Join(names, "、");
}

std::string VariableText(std::string_view name, std::string_view value) {
  const auto rule = std::ranges::find_if(RULES, [&](const Rule& r) { return IsIn(name, r.names); });
  // A name without a rule shows its raw value.
  if (rule == std::end(RULES)) return std::string(value);
  // Cuts toward zero, so "2.9" counts as 2; unreadable text counts as 0.
  const int count = static_cast<int>(std::trunc(TryReadNumber<double>(value).value_or(0)));
  // A count of -1 stands for all pieces. For piece_long, -1 gives "すべてに" and 3 gives "にランダムで3つ".
  const auto counted = [&](const char* all, const char* some) {
    return count == -1 ? std::string(all) : Format(some, {NumberText(count)});
  };
  switch (rule->writing) {
    case Writing::Whole:
      return NumberText(std::max(0, count));
    case Writing::Fraction:
      return FractionText(value);
    case Writing::CountTo:
      return counted("すべてに", "にランダムで{0}つ");
    case Writing::Count:
      return counted("すべて", "ランダムで{0}つ");
    case Writing::CountOf:
      return counted("すべて", "{0}つ");
    case Writing::Hand: {
      static constexpr const char* hands[] = {"すべての", "一番左にある", "左から2番目の", "左から3番目の",
                                              "一番右にある"};
      // The index is shifted by one because -1, every hand piece, comes first: 0 picks "一番左にある"
      // and 3 picks "一番右にある". The check keeps other values from reading outside the array.
      return count >= -1 && count <= 3 ? hands[count + 1] : "";
    }
    case Writing::CellFrom:
      return BattleCampaign::CellKindOf(value).ToString();
    case Writing::CellTo:
      return BattleCampaign::CellKindOf(value).ToStringForCellTo();
    case Writing::Skills:
      return SkillNames(rule->words, value);
    case Writing::Mana: {
      const std::string mana = Word(rule->words, value);
      if (name == "mana") return mana;
      // The particle belongs to the placeholder's name: Both in mana_ga gives "白マナと黒マナがそれぞれ",
      // White in mana_wo gives "白マナを".
      return mana + (name == "mana_ga" ? "が" : "を") + (value == "Both" ? "それぞれ" : "");
    }
    default:
      break;
  }
  const std::string text = Word(rule->words, value);
  // Only pick falls back to its raw value; an unlisted value of another word rule leaves the place
  // empty.
  return text.empty() && name == "pick" ? std::string(value) : text;
}

// The values among which the name stands: one of the sections, or one that lies in a section.
JsonNode FindValues(const JsonNode& param, std::string_view name) {
  // Sections are searched in their order, each one's own names before those nested one level
  // deeper, and the first hit wins. Null tells Fill that the name has no value here.
  for (const JsonMember& section : param.Members()) {
    if (section.value.Has(name)) return section.value;
    for (const JsonMember& inner : section.value.Members()) {
      if (inner.value.Has(name)) return inner.value;
    }
  }
  return nullptr;
}

const char* BadgeMark(SkillAdjustType type) {
  switch (type) {
    case SkillAdjustType::PLUS:
      return "[▲]";
    case SkillAdjustType::MINUS:
      return "[▼]";
    case SkillAdjustType::ADJUST:
      return "[※]";
    default:
      return "";
  }
}

// A wish works at once, not while its card lies on the board.
std::string FixDescriptionForDesireSkill(std::string_view description) {
  static const Regex turns("盤面で表になっている(.*?ターンの間、)(毎ターン)?");
  // The plain phrase has to go first. Otherwise the pattern could start at it, run on to a later
  // "ターンの間、" and leave its "間、" behind. "盤面で表になっている{turn}ターンの間、毎ターン" becomes "{turn}ターンの間、".
  return turns.Replace(Replace(description, "盤面で表になっている間、", ""), "$1");
}

}  // namespace

// What one pass of Fill works with. It owns nothing, so the id, the tree and the wish text must
// live until that pass returns.
struct SkillDescription::Filling {
  std::string_view CardBadgeId;
  const JsonNode& Param;
  bool IsPrimary;
  bool IsTwinSecond = false;
  bool IsWish = false;
  const std::string* WishText = nullptr;  // for {wish}
};

SkillDescriptionInfo SkillDescriptionInfo::Create(const ISkillDef& def, const SkillBadgeRegistry& badges,
                                                  bool isTwinSecond) {
  const auto [primary, combo] = badges.UqIdToCardId(def.UqId);
  return {def.IsPrimary ? primary : combo, &def, isTwinSecond};
}

std::string SkillDescription::Fill(std::string_view description, const Filling& filling) const {
  static const Regex placeholders(R"((\{|\[)(.+?)(\}|\]))");
  const SkillBadgeInfo& badge = badges_.GetSkillBadgeInfo(filling.CardBadgeId, filling.IsPrimary);
  // Colour goes either on single values or, for an alternative badge, on the whole text at the
  // end. A wish is coloured by value in both cases.
  const bool coloursValues = filling.IsWish || !badge.IsAlternative;
  const bool usesSecond = filling.IsTwinSecond || filling.IsWish;

  std::string text(description);
  // Names come from the untouched description while replacements go into text, so values already
  // inserted are not scanned for new placeholders.
  for (const RegexMatch& match : placeholders.Matches(description)) {
    const std::string_view name = match[2];
    // Only symbol is replaced in square brackets. Another name found in square brackets is still
    // looked for in braces.
    const std::string placeholder = name == "symbol" ? "[symbol]" : Format("{{{0}}}", {name});
    const JsonNode values = FindValues(filling.Param, name);
    // A name without values keeps its placeholder. GenerateMaxText depends on this to fill the
    // rest in a second pass.
    if (values == nullptr) continue;
    if (name == "wish") {
      if (filling.WishText) text = Replace(text, placeholder, *filling.WishText);
      continue;
    }
    bool isBadged = coloursValues && badges_.HasBadge(filling.CardBadgeId, name, filling.IsPrimary, usesSecond);
    // The part before '@' chooses the rule while the full name finds the value: "turn@2" reads its
    // own value but is written like turn.
    std::string value = VariableText(name.substr(0, name.find('@')), values[name].Value());
    if (name == "summon" || name == "trans") {
      if (coloursValues && !badge.GenerativeName.empty()) value = badge.GenerativeName;
      // The value is a card id, then perhaps '@' and a name, then perhaps '@' and more: "12@Foo@3"
      // gives id 12 and shows Foo. Without '@' the whole value serves as both.
      const std::size_t at = value.find('@');
      const std::string cardId = value.substr(0, at);
      value = at == std::string::npos ? value : value.substr(at + 1, value.find('@', at + 1) - at - 1);
      if (Contains(value, " ")) value = " " + value;
      // From here the badge of the card that is named decides the colour, not the badge of this
      // skill. Its mark comes from the primary slot, or from the combo slot when the primary has
      // NONE.
      isBadged = badges_.HasAnyBadge(cardId);
      const SkillAdjustType own = badges_.GetSkillBadgeInfo(cardId, true).OwnnerSkillAdjustType;
      value += BadgeMark(own != SkillAdjustType::NONE ? own
                                                      : badges_.GetSkillBadgeInfo(cardId, false).OwnnerSkillAdjustType);
    }
    text = Replace(text, placeholder, coloursValues && isBadged ? Coloured(value, BADGE_COLOR) : value);
  }
  return coloursValues || text.empty() ? text : Coloured(text, BADGE_COLOR);
}

// The skill must be a DesireSkillModel, as the cast is not checked. The highest wish is read
// through its own Param, and the ordinary wish stands in when there is none. IsPrimary comes from
// the outer skill, so the badge is looked up in that skill's slot.
std::string SkillDescription::WishText(const SkillDescriptionInfo& info, bool isMax) const {
  const DesireSkillModel& skill = *info.SkillDef->AsDesire();
  const ISkillDef& wish = isMax && skill.MaxDesireChild ? *skill.MaxDesireChild : *skill.DesireChild;
  return Fill(FixDescriptionForDesireSkill(wish.Description),
              {.CardBadgeId = info.CardBadgeId, .Param = wish.Param, .IsPrimary = skill.IsPrimary, .IsWish = true});
}

// A twin skill names its halves by their ids.
static std::string WithNamesOfHalves(std::string text, const ISkillDef& skill) {
  const TwinSkillModel* twin = skill.AsTwin();
  if (!twin) return text;
  for (const auto& half : {twin->TwinChild_First, twin->TwinChild_Second})
    text = Replace(text, half->Id, Coloured(half->Name, TWIN_CHILD_COLOR));
  return text;
}

std::string SkillDescription::GenerateCompText(const SkillDescriptionInfo& info) const {
  const ISkillDef& skill = *info.SkillDef;
  const std::string wish = skill.AsDesire() ? WishText(info, false) : "";
  const std::string text = Fill(skill.Description, {.CardBadgeId = info.CardBadgeId,
                                                    .Param = skill.Param,
                                                    .IsPrimary = skill.IsPrimary,
                                                    .IsTwinSecond = info.IsTwinSecond,
                                                    .WishText = skill.AsDesire() ? &wish : nullptr});
  return WithNamesOfHalves(text, skill);
}

std::string SkillDescription::GenerateMaxText(const SkillDescriptionInfo& info) const {
  const ISkillDef& skill = *info.SkillDef;
  // The badge is looked up afresh from the skill, whatever info carries. A skill with a badge, or
  // without values for the highest level, shows its current text instead.
  const bool hasBadge = !SkillDescriptionInfo::Create(skill, badges_).CardBadgeId.empty();
  if (hasBadge || skill.MaxParam == nullptr) return GenerateCompText(info);
  const std::string wish = skill.AsDesire() ? WishText(info, true) : "";
  // Highest values go in first and Param fills what is left; the other order would use up the
  // placeholders with current values. If MaxParam has per 2 and Param has per 1.5 and turn 3,
  // "{per}/{turn}" becomes "2/{turn}" and then "2/3".
  const std::string highest =
      Fill(skill.Description, {.CardBadgeId = "", .Param = skill.MaxParam, .IsPrimary = skill.IsPrimary});
  const std::string text = Fill(highest, {.CardBadgeId = "",
                                          .Param = skill.Param,
                                          .IsPrimary = skill.IsPrimary,
                                          .WishText = skill.AsDesire() ? &wish : nullptr});
  return WithNamesOfHalves(text, skill);
}

}  // namespace game
