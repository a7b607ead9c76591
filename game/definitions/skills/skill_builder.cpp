/*
 * Turns the texts of a skill into a definition with a parameter tree that has defaults and card
 * names worked in. ReadSkill picks the kind from the id and the description, and Fill sets the
 * fields shared by the kinds that come from texts. Build then sends a plain skill through a chain
 * of passes over that tree; a twin skips the chain, but its halves go through it. JsonNode acts as
 * a handle, so a pass can write into the tree through a copy of the node. The metamorphosis pass
 * comes last, since it swaps the tree for a clone. CreateGeneratedSkill goes a shorter way, with
 * ready nodes and few of the passes.
 */
#include "game/definitions/skills/skill_builder.h"

#include <algorithm>

#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/cards/card_json.h"
#include "game/definitions/skills/skill_codes.h"
#include "game/definitions/skills/skill_group_ids.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

// Null stands both for no text and for text that can't be parsed, so Fill leaves the section out
// in either case and the build goes on.
JsonNode ParseValues(std::string_view text) {
  if (text.empty()) return nullptr;
  try {
    return JsonNode::Parse(text);
  } catch (const JsonError& error) {
    CrashReportHelper::LogException(error);  // the skill goes without these values
    return nullptr;
  }
}

// The member of `node`, made as an object when it is missing. Empty when something else stands there.
JsonNode ObjectIn(JsonNode& node, std::string_view key) {
  if (!node.Has(key)) node.Set(key, JsonNode::Object());
  return node[key].Kind() == JsonKind::Object ? node[key] : JsonNode();
}

// `values` is a copy of the handle, yet the write reaches `param`. When the section holds
// something other than an object, nothing is written.
void SetIn(JsonNode& param, std::string_view section, std::string_view key, std::string_view value) {
  if (JsonNode values = ObjectIn(param, section)) values.Set(key, value);
}

// Works on skill.Id, so that must be set first. "PR_T1" gives the code "PR", hence the effect
// "Protection", and "_T" makes it a trap; an id without '_' is its own code. IsAura is left to the
// callers, because a generated skill brings its own flag.
void ReadId(ISkillDef& skill) {
  const std::string_view id = skill.Id;
  skill.Type = CommonDefinition::SkillIdToSkillType(id);
  skill.Effect = SkillUtils::ResolveEffect(id.substr(0, id.find('_')));
  skill.Comboable = Contains(id, "_SC") || Contains(id, "_C");
  skill.IsTrap = Contains(id, "_T");
}

void ReadSacrifice(ISkillDef& skill) {
  for (std::string_view section : {"var", "param"}) {
    const JsonNode& values = skill.Param[section];
    if (values.Has("sacrifice_absl") || values.Has("sacrifice_per")) skill.HasSacrifice = true;
  }
}

// Replaces the whole list of steps, so it must run after Exec was split and IsPrimary was set.
void TimeComboBuffs(ISkillDef& skill) {
  if (skill.Id.starts_with("BF_SC")) skill.InvokeTiming = {skill.IsPrimary ? "4D" : "4F"};
}

// What all kinds of definitions have in common. The parameter tree is new: whoever builds the definition may change it.
void Fill(ISkillDef& skill, const SkillTexts& texts, std::string_view uqId, bool isPrimary) {
  skill.Id = texts.Id;
  skill.UqId = uqId;
  skill.Name = texts.Name;
  skill.Description = SkillUtils::AliasNameToOriginalName(texts.Description);
  skill.Level = texts.Level;
  skill.MaxLevel = texts.MaxLevel;
  skill.Keep = texts.Keep;
  skill.Icon = texts.Icon;
  skill.LifeTime_Begin = texts.Birth;
  skill.LifeTime_End = texts.Die;
  skill.InvokeTiming = Split(texts.Exec, ",");
  skill.Method = SkillUtils::AliasNameToOriginalName(texts.Method);
  skill.Condition_Start = texts.CondSt;
  skill.Condition = texts.Cond;
  skill.IsPrimary = isPrimary;
  ReadId(skill);
  skill.IsAura = Contains(skill.Id, "_A");
  SkillGroupIdRegistry::Register(texts.Id, texts.GroupId);

  skill.Param = JsonNode::Object();
  const std::pair<std::string_view, const std::string&> sections[] = {
      {"param", texts.Value}, {"var", texts.Var}, {"const", texts.Const}};
  // Aliases are replaced in the raw JSON, which catches keys and values alike. A section without
  // values gets no member: with only Value given as {"atk":1} the tree is {"param":{"atk":1}}, and
  // later passes add "const" where they need it.
  for (const auto& [key, text] : sections) {
    if (JsonNode values = ParseValues(SkillUtils::AliasNameToOriginalName(text))) skill.Param.Set(key, values);
  }
  // The extra level "max_value" gives this tree the same section and key shape as Param, so SetIn
  // and the naming passes work on both.
  if (JsonNode values = ParseValues(texts.MaxValue)) skill.MaxParam = JsonNode::Object({{"max_value", values}});
}

// The effect is searched for a part, so a composite such as "Burn&Protection" counts as a guard
// too. The condition changes only if IsAllowConvertChildCondition agrees, which needs the finished
// Param.
void LetGuardsWorkInBothTurns(ISkillDef& skill) {
  const bool guards = Contains(skill.Effect, "Protection") || Contains(skill.Effect, "Counter") || skill.IsTrap;
  if (guards && IsAllowConvertChildCondition(skill.Condition, skill.Param))
    skill.Condition = Replace(skill.Condition, "OpponentTurn", "BothTurn");
}

// A clock type that the texts already give is kept. Otherwise const.clock.type becomes "lifetime",
// and the objects on the way there are made when missing.
void GiveAurasAClock(ISkillDef& skill) {
  if (!skill.IsAura || SkillParamParser::ExtractJsonNode("clock.type", skill.Param) != nullptr) return;
  if (JsonNode constants = ObjectIn(skill.Param, "const")) SetIn(constants, "clock", "type", "lifetime");
}

void ChooseWhatToConvert(ISkillDef& skill) {
  if (skill.Type != SkillType::PARAM_CHANGE) return;
  static constexpr const char* option = "convert_skill_option";
  JsonNode constants = ObjectIn(skill.Param, "const");
  if (constants == nullptr) return;
  // "CNV" overrides an option that is already there, while "also_convert_skill" is just a default
  // for skills that name none.
  if (skill.Param["var"]["skill"].Value() == "CNV")
    constants.Set(option, "only_convert_skill");
  else if (!constants.Has(option))
    constants.Set(option, "also_convert_skill");
}

// A plain bounce gives up its own steps for the bounce step, but a composite keeps them for its
// other effect and gets a marked one on top. With the bounce "Flip", "BOC" ends up with {"6L"},
// and "FBBOC" with Exec "4E" has {"4E", "6L#Bounce"}. An unknown bounce changes nothing.
void TimeBounces(ISkillDef& skill) {
  const bool isComposite = skill.Type == SkillType::BOUNCE_THUNDERBOLT || skill.Type == SkillType::BOUNCE_POISON ||
                           skill.Type == SkillType::BOUNCE_BOLIDE;
  if (skill.Type != SkillType::BOUNCE && !isComposite) return;
  const std::string_view bounce = skill.Param["var"]["bounce"].Value();
  const std::string step = bounce == "CountDown" ? "10B" : bounce == "Flip" ? "6L" : bounce == "Combo" ? "4E" : "";
  if (step.empty()) return;
  if (isComposite) {
    skill.InvokeTiming.push_back(step + "#Bounce");
  } else {
    skill.InvokeTiming = {step};
    skill.LifeTime_End = "5B";
  }
}

// Values for "all damage" also stand for attack damage and for skill damage. False when the section has none.
bool SpreadTotalDamage(JsonNode section) {
  static constexpr std::string_view total = "@ByTotalDamaged";
  // Collected first, because adding members to the section while walking through them would
  // disturb the walk. The original key stays: "x@ByTotalDamaged" gains "x@ByPhysicalDamaged" and
  // "x@BySkillDamaged" with the same value, stored as text.
  std::vector<std::pair<std::string, std::string>> found;
  for (const JsonMember& member : section.Members()) {
    if (Contains(member.Key(), total)) found.emplace_back(member.Key(), member.value.Value());
  }
  for (const auto& [key, value] : found) {
    section.Set(Replace(key, total, "@ByPhysicalDamaged"), std::string_view(value));
    section.Set(Replace(key, total, "@BySkillDamaged"), std::string_view(value));
  }
  return !found.empty();
}

void NameSummonedCards(ISkillDef& skill, const SummonedCards* cards) {
  if (skill.Type != SkillType::SUMMON) return;
  const auto set = [&](JsonNode& param, std::string_view section, std::shared_ptr<ICard>& summon) {
    // The bare id must be read before the next line overwrites it with "id@name". When no card is
    // found, the text is made from the id of the skill instead, and `summon` stays null if cards
    // were given.
    if (cards) summon = cards->Find(param[section]["summon"].Value());
    SetIn(param, section, "summon", summon ? summon->Id + "@" + summon->Name_JP : skill.Id + "@自分の分身");
  };
  set(skill.Param, "param", skill.Summon);
  if (skill.MaxParam) set(skill.MaxParam, "max_value", skill.MaxSummon);
}

// Traps without one of these two effects are left out here, unlike in LetGuardsWorkInBothTurns. An
// interest given by the texts wins; a method that ToAntiDamageInterest doesn't list writes the
// name of None.
void NameGuardInterest(ISkillDef& skill) {
  const bool guards = Contains(skill.Effect, "Protection") || Contains(skill.Effect, "Counter");
  if (!guards || skill.Method.empty() || skill.Param["const"].Has("interest")) return;
  SetIn(skill.Param, "const", "interest", EnumName(ToAntiDamageInterest(skill.Method)));
}

// The root is a possible target as well, so a card can turn back into it. The result is borrowed
// from `root` or `cards` and holds no longer than they do.
const ICard* FindMetamorphosisTarget(std::string_view trans, const ICard& root,
                                     const std::vector<std::shared_ptr<ICard>>& cards) {
  if (trans.empty()) return nullptr;
  if (root.Id == trans) return &root;
  for (const std::shared_ptr<ICard>& card : cards) {
    if (card->Id == trans) return card.get();
  }
  return nullptr;
}

// Writes the name of the card into the tree, which others may share by now.
void NameTarget(JsonNode& tree, std::string_view section, const ICard& target) {
  tree = tree.Clone();
  SetIn(tree, section, "trans", target.Id + "@" + target.Name_JP);
}

void SetUpMetamorphosis(ISkillDef& skill, const ICard& root, const std::vector<std::shared_ptr<ICard>>& cards) {
  if (const ICard* target = FindMetamorphosisTarget(skill.Param["param"]["trans"].Value(), root, cards)) {
    skill.MetamorphosisId = target->Id;
    skill.IsMetamorphosis = true;
    NameTarget(skill.Param, "param", *target);
    // NameTarget gave Param a new tree, while BuiltParam still points to the one without the name;
    // this brings them together again.
    skill.BuiltParam = skill.Param;
  }
  if (const ICard* target = FindMetamorphosisTarget(skill.MaxParam["max_value"]["trans"].Value(), root, cards)) {
    skill.MaxMetamorphosisId = target->Id;
    NameTarget(skill.MaxParam, "max_value", *target);
  }
}

void BecomeMetamorphosisRoot(ISkillDef& skill, const SummonedCards* cards) {
  if (!cards || !skill.IsPrimary || !skill.Param["param"].Has("trans")) return;
  if (!cards->Root || cards->Cards.empty()) return;
  skill.GenerativeCards = cards->Cards;
  SetUpMetamorphosis(skill, *cards->Root, cards->Cards);
  skill.IsMetamorphosisRoot = true;
  // The cards' own primary skills are set up against the same root and the same cards, so one form
  // can lead to another. Null definitions and twins are passed over.
  for (const std::shared_ptr<ICard>& card : cards->Cards) {
    ISkillDef* own = card->Skill_Primary.get();
    if (own && !own->IsNull() && !own->AsTwin()) SetUpMetamorphosis(*own, *cards->Root, cards->Cards);
  }
}

}  // namespace

// The first card wins when several have the same id.
std::shared_ptr<ICard> SummonedCards::Find(std::string_view id) const {
  const auto found = std::ranges::find(Cards, id, [](const auto& card) -> std::string_view { return card->Id; });
  return found == Cards.end() ? nullptr : *found;
}

// The string views point into `skill`, which must outlive the result. The value sections are
// written out as text and parsed again by Fill, so a definition can change its tree without
// touching the card JSON.
SkillTexts ReadSkillTexts(const JsonNode& skill) {
  const auto values = [&](std::string_view key) { return skill.Has(key) ? skill[key].Write() : std::string(); };
  return {
      .Id = skill["id"].Value(),
      .GroupId = skill["group_id"].Value(),
      .Name = skill["name"].Value(),
      .Description = skill["desc"].Value(),
      .Level = CardInteger(skill["level"]),
      .MaxLevel = CardInteger(skill["max_level"]),
      .Keep = CardFlag(skill["keep"]),
      .Icon = CardFlag(skill["icon"]),
      .Birth = skill["birth"].Value(),
      .Die = skill["die"].Value(),
      .Exec = skill["exec"].Value(),
      .Method = skill["method"].Value(),
      .CondSt = skill["cond_st"].Value(),
      .Cond = skill["cond"].Value(),
      .Value = values("value"),
      .Var = values("var"),
      .Const = values("const"),
      .MaxValue = values("max_value"),
  };
}

void Build(ImmutableSkillModel& skill, const SkillTexts& texts, std::string_view uqId, bool isPrimary,
           const SummonedCards* cards) {
  Fill(skill, texts, uqId, isPrimary);
  LetGuardsWorkInBothTurns(skill);
  GiveAurasAClock(skill);
  ChooseWhatToConvert(skill);
  TimeBounces(skill);
  // "var" is searched only when "param" has no values for total damage.
  if (skill.Id.starts_with("DMGPR") && !SpreadTotalDamage(skill.Param["param"])) SpreadTotalDamage(skill.Param["var"]);
  NameSummonedCards(skill, cards);
  ReadSacrifice(skill);
  skill.IsWedgeConsumer = SkillParamParser::Parse("consume_wedge", skill.Param, false);
  skill.IsComposite = Contains(skill.Effect, "&");
  TimeComboBuffs(skill);
  NameGuardInterest(skill);
  // Must follow TimeBounces and TimeComboBuffs, which would otherwise put steps back into the
  // list.
  if (Contains(skill.Description, "チャクラ：")) skill.InvokeTiming.clear();  // fires at no step of its own
  if (skill.Type == SkillType::ICE) skill.Icon = true;
  // Shares the tree with Param, so it holds what the passes above have written. Whoever changes
  // Param after this must clone it first, as NameTarget does.
  skill.BuiltParam = skill.Param;
  BecomeMetamorphosisRoot(skill, cards);
}

void Build(TwinSkillModel& skill, const SkillTexts& texts, std::string_view uqId) {
  Fill(skill, texts, uqId, true);
  skill.BuiltParam = skill.Param;
}

// Fill marks the skill as primary whatever the caller says, so the real flag is handed over
// afterwards.
void Build(AlternaSkillModel& skill, const SkillTexts& texts, std::string_view uqId, bool isPrimary) {
  Build(static_cast<TwinSkillModel&>(skill), texts, uqId);
  skill.OverrideAlternaParameters(isPrimary);
}

// Guards, auras and bounces get no defaults here, so the source must bring its own condition,
// clock and steps. One exception is an id that begins with "BF_SC", where TimeComboBuffs replaces
// the steps from Exec.
std::shared_ptr<ImmutableSkillModel> CreateGeneratedSkill(GeneratedSkill source) {
  auto skill = std::make_shared<ImmutableSkillModel>();
  skill->Id = std::move(source.Id);
  skill->UqId = std::move(source.UqId);
  skill->ParentSkillId = std::move(source.ParentSkillId);
  skill->Name = std::move(source.Name);
  skill->Description = std::move(source.Description);
  skill->Level = source.Level;
  skill->MaxLevel = source.MaxLevel;
  skill->Keep = source.Keep;
  skill->Icon = source.Icon;
  skill->LifeTime_Begin = std::move(source.LifeTime_Begin);
  skill->LifeTime_End = std::move(source.LifeTime_End);
  skill->InvokeTiming = Split(source.Exec, ",");
  skill->Method = std::move(source.Method);
  skill->Condition_Start = std::move(source.Condition_Start);
  skill->Condition = std::move(source.Condition);
  skill->IsPrimary = source.IsPrimary;
  skill->IsMetamorphosis = source.IsMetamorphosis;
  ReadId(*skill);
  skill->IsAura = source.IsAura;
  skill->Param = JsonNode::Object({{"param", source.Param}, {"var", source.Var}, {"const", source.Const}});
  skill->BuiltParam = skill->Param;
  ReadSacrifice(*skill);
  TimeComboBuffs(*skill);
  SkillGroupIdRegistry::Register(skill->Id, skill->Id);
  return skill;
}

// Keeps the wish apart from its skill, while its id can still be worked out from that of the
// skill: "u1" becomes "u1_desirechild".
std::string ToDesireChildUqId(std::string_view uqId) {
  return std::string(uqId).append("_desirechild");
}

std::shared_ptr<ISkillDef> ReadSkill(const JsonNode& skill, std::string_view uqId, bool isPrimary,
                                     const SummonedCards& cards) {
  static const Regex desire(R"(^.*?\[ディザイア\])");
  if (skill == nullptr) return NullSkillDef::Instance();
  const SkillTexts texts = ReadSkillTexts(skill);
  const auto readPlain = [&](const JsonNode& node, std::string_view childUqId, bool childIsPrimary) {
    auto plain = std::make_shared<ImmutableSkillModel>();
    Build(*plain, ReadSkillTexts(node), childUqId, childIsPrimary, &cards);
    return plain;
  };

  std::shared_ptr<TwinSkillModel> twin;
  if (texts.Id.starts_with("TWN")) {
    twin = std::make_shared<TwinSkillModel>();
    Build(*twin, texts, uqId);
  } else if (texts.Id.starts_with("ALT")) {
    auto alterna = std::make_shared<AlternaSkillModel>();
    Build(*alterna, texts, uqId, isPrimary);
    twin = alterna;
  }
  if (twin) {
    // Both halves carry the unique id of the twin, so that id alone doesn't tell them apart. They
    // get the caller's isPrimary, though the twin itself was filled as primary.
    twin->TwinChild_First = readPlain(skill["skill_id1"], uqId, isPrimary);
    twin->TwinChild_Second = readPlain(skill["skill_id2"], uqId, isPrimary);
    return twin;
  }

  // Reached only by ids that begin with neither "TWN" nor "ALT", so the mark of a wish has no
  // effect on a twin.
  if (!desire.IsMatch(texts.Description)) return readPlain(skill, uqId, isPrimary);
  auto wishing = std::make_shared<DesireSkillModel>();
  Build(*wishing, texts, uqId, isPrimary, &cards);
  // A wish is built as a primary skill even when the skill that holds it is a combo skill. It then
  // takes over that skill's name.
  wishing->DesireChild = readPlain(skill["wish"], ToDesireChildUqId(uqId), true);
  wishing->DesireChild->Name = wishing->Name;
  return wishing;
}

}  // namespace game
