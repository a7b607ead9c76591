/*
 * Checks how SkillBadgeRegistry remembers which skills of a card were adjusted. Each test builds
 * cards whose two skills share the card's unique id, then registers the fixture's adjustment,
 * which touches the secondary skill alone. Registration hands back the replacing skill, and
 * lookups go by card id or by unique id. The registry gathers state from call to call, so the
 * order of registrations and resets decides the results.
 */
#include "game/definitions/skills/skill_badges.h"

#include <gtest/gtest.h>

#include "game/definitions/skills/skill_builder.h"

namespace game {
namespace {

class SkillBadges : public testing::Test {
 protected:
  static std::shared_ptr<ISkillDef> Skill(const std::string& id, const char* uqId, bool isPrimary, int amount) {
    return ReadSkill(JsonNode::Parse(R"({"id":")" + id + R"(","value":{"absl":)" + std::to_string(amount) + "}}"), uqId,
                     isPrimary, {});
  }

  static BattleCard Card(const char* id, const char* uqId) {
    BattleCard card;
    card.Id = id;
    card.UqId = uqId;
    card.Override_Skill(Skill("DMG_S1", uqId, true, 5), Skill("HL_SC1", uqId, false, 5));
    return card;
  }

  // The badge's skill has 9 where the card's has 5. The primary side stays at its defaults, which
  // the tests rely on as "not adjusted".
  SkillBadges() {
    badge_.SecondaryAdjustType = SkillAdjustType::PLUS;
    badge_.Secondary = Skill("HL_SC1", "", false, 9);
  }

  SkillBadgeRegistry badges_;
  CardSkillAdjust badge_;
};

TEST_F(SkillBadges, OnOneSkillLeaveTheOther) {
  BattleCard card = Card("c1", "u1");
  const std::shared_ptr<ISkillDef> skill = card.Skill_Primary;
  badges_.ApplySkillBadge(&badge_, card, {});
  // Compares pointers: the untouched skill has to be the same object, not an equal copy.
  EXPECT_EQ(card.Skill_Primary, skill);
  EXPECT_EQ(card.Skill_Secondary, badge_.Secondary);
  EXPECT_TRUE(badges_.HasAnyBadge("c1"));
  EXPECT_TRUE(badges_.HasBadge("c1", badges_.GetSkillBadgeInfo("c1", false).Variables.at(0), false, false));
  EXPECT_EQ(badges_.UqIdToCardId("u1"), std::pair(std::string(), std::string("c1")));  // the skill's type is NONE
  EXPECT_TRUE(badges_.GetSkillBadgeInfo("", false).CardId.empty());
}

TEST_F(SkillBadges, AreRegisteredOnceForEachSkillOfACard) {
  const BattleCard first = Card("c1", "u1"), second = Card("c1", "u2"), unnamed = Card("c1", "");
  const auto add = [&](const BattleCard& card, const CardSkillAdjust& badge) {
    return badges_.RegisterBadgeInfo(&card, card.Skill_Secondary, &badge, true, {});
  };
  // The first registration of a unique id returns the skill to use; repeating it returns null, so
  // null here means "already known" and not a failure.
  EXPECT_EQ(add(first, badge_), badge_.Secondary);
  EXPECT_EQ(add(first, badge_), nullptr);
  CardSkillAdjust other = badge_;
  other.SecondaryAdjustType = SkillAdjustType::MINUS;
  // Another copy of the card is accepted under its own unique id, but the card id keeps the type
  // registered first: PLUS, not MINUS.
  EXPECT_EQ(add(second, other), badge_.Secondary);
  EXPECT_EQ(badges_.GetSkillBadgeType("c1", false), SkillAdjustType::PLUS);

  // Skills without an id get one each.
  EXPECT_TRUE(add(unnamed, badge_));
  // The same card passes twice because each call invents a new id. That makes four in all: u1, u2
  // and two invented ones.
  EXPECT_TRUE(add(unnamed, badge_));
  EXPECT_EQ(badges_.GetSkillBadgeInfo("c1", false).UqId.size(), 4);

  // Ids are renamed in place; after "u2" becomes "battle", the old id finds nothing.
  badges_.ConvertUqId([](const std::string& uqId) { return uqId == "u2" ? "battle" : uqId; });
  EXPECT_EQ(badges_.UqIdToCardId("battle").second, "c1");
  EXPECT_EQ(badges_.UqIdToCardId("u2").second, "");
}

TEST_F(SkillBadges, OfAlternativesNameNoVariables) {
  const BattleCard card = Card("c1", "u1");
  badge_.IsAlternativeSecondary = true;
  badge_.Secondary = NullSkillDef::Instance();
  EXPECT_EQ(badges_.RegisterBadgeInfo(&card, card.Skill_Secondary, &badge_, false, {}), badge_.Secondary);
  EXPECT_TRUE(badges_.IsAlternativeBadge("c1", false));
  EXPECT_TRUE(badges_.GetSkillBadgeInfo("c1", false).Variables.empty());
}

TEST_F(SkillBadges, ReachSummonedCardsOutsideBattles) {
  const BattleCard card = Card("c1", "u1");
  const auto summoned = std::make_shared<BattleCard>(Card("c2", "u2"));
  card.Skill_Secondary->Summon = summoned;
  // Gives a badge for whatever card it is asked about, so c2 lacks one only if the registry did
  // not follow the summon.
  const auto factory = [&](const ICard&) { return std::make_shared<const CardSkillAdjust>(badge_); };
  badges_.RegisterBadgeInfo(&card, card.Skill_Secondary, &badge_, true, factory);
  EXPECT_FALSE(badges_.HasAnyBadge("c2"));
  // Without this, u1 would count as already registered and the second call would be turned away.
  badges_.Reset();
  badges_.RegisterBadgeInfo(&card, card.Skill_Secondary, &badge_, false, factory);
  EXPECT_TRUE(badges_.HasAnyBadge("c2"));
}

}  // namespace
}  // namespace game
