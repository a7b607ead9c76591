/*
 * Checks the helpers that take skill texts apart: uqid postfixes, parameters meant for one effect
 * of a composite, sets of damage flags, skill filters and numeric parameters. Most cases hand a
 * small text or JSON node to one function and compare the answer. The filter and clock bomb tests
 * also need a battle action, since they depend on the activity of skills or on the lists of the
 * state machine.
 */
#include "game/battle/skills/skill_utils.h"

#include <gtest/gtest.h>

#include "engine/base/json.h"
#include "game/battle/setup/battle_constant.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/param_values.h"
#include "game/battle/skills/seeded_order.h"
#include "game/battle/skills/skill_filter.h"
#include "tests/game/battle/states/action_fixture.h"

namespace game {
namespace {

TEST(SkillUtils, UqidsOfGeneratedSkills) {
  using namespace SkillUtils;
  EXPECT_EQ(AddCompositeSkillUqIDPostfix("u", 12), "u_comp12");
  // Only "_comp" followed by digits is a postfix, so "u_comp" stays as it is. It is also cut out
  // of the middle, as in "u_comp1_conv", and more than once.
  const std::pair<std::string_view, std::string_view> trimmed[] = {
      {"u_comp12", "u"}, {"u_comp", "u_comp"}, {"u_comp1_conv", "u_conv"}, {"u_comp1_comp2", "u"}, {"", ""}};
  for (auto& [uqId, result] : trimmed) EXPECT_EQ(TrimCompositeSkillUqIDPostfix(uqId), result) << uqId;
}

TEST(SkillUtils, TextsForOneEffectOfAComposite) {
  using namespace SkillUtils;
  constexpr std::string_view Methods = "DefaultCalcMethod#Damage,ByPhysicalDamaged#Protection";
  EXPECT_EQ(ExtractMetaParam('#', "DAMAGE", Methods), "DefaultCalcMethod");
  EXPECT_EQ(ExtractMetaParam('#', "HEAL", Methods), std::nullopt);
  // A part without a tag is meant for every effect: Counter gets 5F and its own 5D, Protection
  // just 5F. When all parts have tags and none fits, there is no result. Upper and lower case
  // don't matter.
  EXPECT_EQ(ExtractMetaParam('#', "COUNTER", "5F,5D#Counter"), "5F,5D");
  EXPECT_EQ(ExtractMetaParam('#', "PROTECTION", "5F,5D#Counter"), "5F");

  const JsonNode param = JsonNode::Parse(R"({"param":{"per@A.Burn":"5","per@A":"1","absl":"3"},"var":{"x.Burn":"2"}})");
  // The value for Burn takes the place of the plain one: "per@A" goes from 1 to 5 and stays a
  // single key.
  EXPECT_EQ(TrimMetaParam('.', "Burn", param).Write(), R"({"param":{"per@A":"5","absl":"3"},"var":{"x":"2"}})");
  EXPECT_TRUE(TrimMetaParam('.', "Heal", param).IsSameNode(param));
}

TEST(SkillUtils, GuardsAnswerSetsOfDamage) {
  using enum AntiDamageInterest;
  EXPECT_EQ(SplitFlags(SkillThunderbolt), (std::vector{Skill, Thunderbolt}));
  EXPECT_EQ(SplitFlags(Any).size(), 8);
  EXPECT_TRUE(SplitFlags(None).empty());
  // The first argument must contain all flags of the second, so None is contained in anything.
  EXPECT_TRUE(Flag(Both, Atk) && !Flag(Atk, Both) && Flag(Atk, None));
  EXPECT_EQ(ToHpModifierType("DMG_B_CELL"), HP_ModifierType::SPECIAL_CELL_DMG);
  EXPECT_EQ(ToModifierType(SkillType::WEDGE_THUNDERBOLT), HP_ModifierType::DAMAGE);
}

// The skill types that a filter takes from its parameter.
std::string TypesOf(std::string_view skill, std::string_view more = "") {
  try {
    // The second text is pasted in right behind the quoted skill, so it has to begin with its own
    // comma.
    const SkillFilter filter(
        JsonNode::Parse(R"({"var":{"skill":")" + std::string(skill) + "\"" + std::string(more) + "}}"));
    std::string names;
    for (SkillType type : filter.TargetSkillType()) names.append(EnumName(type)).append(1, ' ');
    return names;
  } catch (const std::invalid_argument& error) {
    return error.what();
  }
}

TEST(SkillFilter, KnowsOldCodesAndNewNames) {
  EXPECT_EQ(TypesOf(""), "UNKNOWN ");
  EXPECT_EQ(TypesOf("DMG"), "DAMAGE ");
  EXPECT_EQ(TypesOf("DAMAGE,heal"), "DAMAGE HEAL ");
  // One old code can stand for two types, while a new name means just one. Several new names may
  // be listed, but not several old codes, nor both kinds together.
  EXPECT_EQ(TypesOf("FW"), "FIRE_WALL BOLIDE ");
  EXPECT_EQ(TypesOf("FIRE_WALL_COERCION"), "FIRE_WALL_COERCION ");
  EXPECT_EQ(TypesOf("HL", R"(,"convert_skill_option":"ONLY_CONVERT_SKILL")"), "CONVERT_DAMAGE ");
  EXPECT_EQ(TypesOf("DMG,HL"), "The multiple parameters of the old specification are not allowed. : DMG,HL");
  EXPECT_EQ(TypesOf("DMG,DAMAGE"), "It is a mixture of old and new parameters. : DMG,DAMAGE");
}

TEST(SkillFilter, AsksOnlyTheFirstOfEqualSkills) {
  Action action;
  const SkillPtr damage = SkillOf{.IsAura = true}.Create(), heal = SkillOf{.Id = "HL_A1", .IsAura = true}.Create();
  action.Visitor->ForceResetActivity(*heal);
  const SkillFilter heals(JsonNode::Parse(R"({"var":{"skill":"HL"}})"));
  // Both skills have the uqid "X" and count as equal. With the heal in front it is tested and
  // found once; with the damage in front, that one is tested, fails, and the heal behind it is not
  // considered.
  EXPECT_EQ(heals.Filter({heal, damage, heal}, *action.Visitor), SkillList{heal});
  EXPECT_EQ(heals.Filter({damage, heal}, *action.Visitor), SkillList());
}

// Seeded choices among a clock bomb's skills depend on this order.
TEST(ClockBombs, TakeOverTheWaitingSkillsInTheirOwnOrder) {
  using enum Step;
  Action action;
  std::vector<std::string> codes;
  for (Step step : {S3F, S5K, S5D, S8B, S5E, S7D, S7H, S8A, S9O, S9K}) {
    codes.emplace_back(CodeOf(step));
    action.Machine().GetSkills(step).push_back(SkillOf{.UqId = codes.back()}.Create());
  }
  // This skill now waits in two steps but must appear once, at its earlier place. The one in S8F
  // is not taken over at all.
  action.Machine().GetSkills(S7D).push_back(action.Machine().GetSkills(S5D).front());
  action.Machine().GetSkills(S8F).push_back(SkillOf().Create());
  EXPECT_EQ(UqIdsOf(TurnStateMachine::ForClockBombs(action.Machine()).AllSkills), codes);
}

TEST(BattleUtils, ReadsSkillParameters) {
  struct Case {
    const char* param;
    float value;
  };
  // "prct" wins over "absl". The comparison is exact: 30 times 0.01f rounds to 0.29999998f,
  // whereas 30/100 would give 0.3f and fail. An "absl" of 2.5 is rounded to 3, and a text that is
  // no number counts as 0.
  for (auto [param, value] : {Case{R"({"absl":5,"prct":30})", 0.29999998f}, Case{R"({"absl":2.5})", 3},
                              Case{R"({"mlt":"1.5"})", 1.5f}, Case{R"({"piece":"many"})", 0}}) {
    EXPECT_EQ(BattleUtils::ResolveParam(JsonNode::Parse(param)), value) << param;
  }
  EXPECT_THROW(BattleUtils::ResolveParam(JsonNode()), std::invalid_argument);
  EXPECT_THROW(BattleUtils::ResolveParam(JsonNode::Parse(R"({"turn":2})")), std::invalid_argument);

  struct Constant : IBattleConstant {
    // The sides differ so that asking for the wrong deck would show.
    int DECK_CAPACITY(bool isPlayersDeck) const override { return isPlayersDeck ? 17 : 16; }
  } constant;
  EXPECT_EQ(BattleUtils::ResolveParamToInt("2.5", true, constant), 3);
  EXPECT_EQ(BattleUtils::ResolveParamToInt("x", true, constant), 0);
  EXPECT_EQ(BattleUtils::ResolveParamToInt("deck_capacity", false, constant), 16);
}

}  // namespace
}  // namespace game
