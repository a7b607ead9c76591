/*
 * Checks how a card's skills are changed by adjustment rows and how the change is shown to
 * players. Rows parsed from JSON form a SkillAdjustCollection, which turns a card into a
 * CardSkillAdjust holding changed copies of its skills; a SkillBadgeRegistry then applies and
 * remembers that result, and SkillDescription reads the registry to colour the changed numbers.
 * The later tests need no fixture: they cover filling placeholders in descriptions, the rules of
 * deck kinds and match types, and the time-limited store of reference cards.
 */
#include "game/definitions/skills/skill_adjust.h"

#include <gtest/gtest.h>

#include "game/definitions/app/navigation_styles.h"
#include "game/definitions/cards/content_master.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/definitions/skills/skill_builder.h"
#include "game/definitions/skills/skill_description.h"
#include "tools/folders.h"

namespace game {
namespace {

class SkillAdjusts : public testing::Test {
 protected:
  // The rows are pasted between the brackets of a JSON array, so pass objects separated by commas,
  // without brackets of their own.
  static SkillAdjustCollection Collection(std::string_view rows) {
    return SkillAdjustCollection::FromRoyalBattle(JsonNode::Parse(R"({"skill_adjust":[)" + std::string(rows) + "]}"));
  }

  ContentMaster master_{SourcePath("tests/support/master")};
};

// The badge depends on both skills together: two different directions such as "up" and "down" give
// ADJUST, while one direction with an empty partner keeps its own badge. Matching is
// case-sensitive: "Up" is not taken for "up", so with "down" the result is MINUS and not ADJUST.
TEST_F(SkillAdjusts, ChooseTheBadgeOfACard) {
  const std::tuple<const char*, const char*, SkillAdjustType> cases[] = {
      {"up", "down", SkillAdjustType::ADJUST}, {"up", "up", SkillAdjustType::PLUS},
      {"up", "", SkillAdjustType::PLUS},       {"Up", "down", SkillAdjustType::MINUS},
      {"adjust", "", SkillAdjustType::ADJUST}, {"", "", SkillAdjustType::NONE},
  };
  for (const auto& [skill, combo, badge] : cases) {
    const JsonNode row = JsonNode::Object({{"skill1_adjust", JsonNode::Object({{"skill_adjust_type", skill}})},
                                           {"skill2_adjust", JsonNode::Object({{"skill_adjust_type", combo}})}});
    EXPECT_EQ(SkillAdjust(row).AdjustType(), badge) << skill << combo;
  }
}

TEST_F(SkillAdjusts, ReplaceValuesOrWholeSkills) {
  // The first row names the card but changes nothing, and must not hide the second row for the
  // same card. In the second, the primary skill gets new values and the secondary is replaced
  // through its skill_id.
  const SkillAdjustCollection adjusts = Collection(
      R"({"card_id":"c02"},
         {"card_id":"c02","skill1_adjust":{"skill_adjust_type":"up","value":{"absl":900,"new":1},"const":{"x":1}},
          "skill2_adjust":{"skill_adjust_type":"adjust","skill_id":"DMG_SC1","value":{"mlt":9}}})");
  const auto card = master_.Card("c02");
  const auto adjusted = adjusts.CreateCardSkillAdjust(*card, master_.Generator());
  ASSERT_TRUE(adjusted);
  // Just the parameters the skill already has are replaced: absl goes from 500 to 900, while "new"
  // and the const "x" are not added. ParamStr still gives the text from before the adjustment, so
  // the two must not be used interchangeably.
  EXPECT_EQ(adjusted->Primary->Param.Write(), R"({"param":{"absl":"900"}})");
  EXPECT_EQ(adjusted->Primary->ParamStr(), R"({"param":{"absl":"500"}})");
  // The adjustment works on a copy, so the card passed in keeps its 500.
  EXPECT_EQ(card->Skill_Primary->Param["param"]["absl"].Value(), "500");
  EXPECT_EQ(adjusted->Secondary->Id, "DMG_SC1");
  EXPECT_TRUE(adjusted->IsAlternativeSecondary);
  // "up" on one skill and "adjust" on the other make the second row ADJUST; the row without
  // changes adds no card id to the result.
  EXPECT_EQ(adjusts.GetCardIds(SkillAdjustType::ADJUST).size(), 1);
  // A card without a row gives a null result, which callers have to expect.
  EXPECT_EQ(adjusts.CreateCardSkillAdjust(*master_.Card("c01"), master_.Generator()), nullptr);
}

// Values for the second half of a twin are nested under "skill_value2". The 7 lands in the half's
// "var" section, because that is where the half keeps "a". The outer 5 changes neither the twin
// itself nor its first half, so only the second half gets a badge.
TEST_F(SkillAdjusts, ReachTheHalvesOfTwins) {
  BattleCard card;
  card.Id = "T";
  card.Skill_Primary =
      ReadSkill(JsonNode::Parse(R"({"id":"TWN_S1","value":{"a":1},"skill_id1":{"id":"DMG_S1","value":{"a":1}},
      "skill_id2":{"id":"HL_S1","var":{"a":1}}})"),
                "u", true, {});
  const SkillAdjustCollection adjusts = Collection(
      R"({"card_id":"T","skill1_adjust":{"skill_adjust_type":"up","value":{"a":5,"skill_value2":{"a":7}}}})");
  const auto adjusted = adjusts.CreateCardSkillAdjust(card, master_.Generator());
  const TwinSkillModel* twin = adjusted->Primary->AsTwin();
  EXPECT_EQ(twin->Param["param"]["a"].Value(), "1");
  EXPECT_EQ(twin->TwinChild_First->Param["param"]["a"].Value(), "1");
  EXPECT_EQ(twin->TwinChild_Second->Param["var"]["a"].Value(), "7");
  EXPECT_EQ(adjusted->Child1AdjustType, SkillAdjustType::NONE);
  EXPECT_EQ(adjusted->Child2AdjustType, SkillAdjustType::PLUS);
}

TEST_F(SkillAdjusts, ShowInDescriptionsAsBadges) {
  const SkillAdjustCollection adjusts =
      Collection(R"({"card_id":"c02","skill1_adjust":{"skill_adjust_type":"up","value":{"absl":900}}})");
  const auto card = master_.Card("c02");
  SkillBadgeRegistry badges;
  // Passed on as a factory too, so that the registry can ask for the adjustment of further cards
  // it reaches.
  const auto badgeOf = [&](const ICard& c) { return adjusts.CreateCardSkillAdjust(c, master_.Generator()); };
  // The temporary that owns the adjustment lives until the end of this statement, so the raw
  // pointer is good for this call alone.
  badges.ApplySkillBadge(badgeOf(*card).get(), *card, badgeOf);
  EXPECT_EQ(badges.UqIdToCardId("u01").first, "c02");
  EXPECT_EQ(badges.GetSkillBadgeType("c02", true), SkillAdjustType::PLUS);
  const SkillDescription texts(badges);
  EXPECT_EQ(texts.GenerateCompText(SkillDescriptionInfo::Create(*card->Skill_Primary, badges)),
            "HPを<font color=#9cff00>900</font>回復する");
  // Reset forgets the badge but does not put the old skill back: the text still says 900, now
  // without the colour.
  badges.Reset();
  EXPECT_EQ(texts.GenerateCompText(SkillDescriptionInfo::Create(*card->Skill_Primary, badges)), "HPを900回復する");
}

TEST(SkillDescription, FillsInValuesInWords) {
  const SkillBadgeRegistry badges;
  const SkillDescription texts(badges);
  // Each case holds a description, its parameters and the expected text. Whole amounts are cut off
  // and do not go below zero (12.9 gives 12, -3 gives 0), while rates keep up to two decimals,
  // with 1.005 rounded up to 1.01 although its nearest double lies just below. Placeholders
  // without a match stay as written, and brackets matter: {tribe} and [symbol] are filled, [tribe]
  // and {symbol} are not. One unknown entry in a {skill} list empties the whole list.
  const std::array<const char*, 3> cases[] = {
      {"{absl}", R"({"absl":12.9})", "12"},
      {"{absl}", R"({"absl":-3})", "0"},
      {"{per}/{mlt}/{step1}", R"({"per":1.50,"mlt":2,"step1":1.005})", "1.5/2/1.01"},
      {"{piece_long} {piece_long2}", R"({"piece_long":-1,"piece_long2":2})", "すべてに ランダムで2つ"},
      {"[tribe] {tribe} {symbol}", R"({"tribe":"god","symbol":"x"})", "[tribe] 神 {symbol}"},
      {"[symbol] {absl@2} {none}", R"({"symbol":"x","absl@2":4.5})", "x 4 {none}"},
      {"{cell_to} {cell_from}", R"({"cell_to":"god","cell_from":"corner"})", "いずれかの神強化 角"},
      {"{skill}", R"({"skill":"CSCL,DSCL"})", "呪鱗スキル、竜鱗スキル"},
      {"{skill}", R"({"skill":"CSCL,odd"})", ""},
      {"{mana_ga} {mana_wo}", R"({"mana_ga":"Both","mana_wo":"White"})", "白マナと黒マナがそれぞれ 白マナを"},
      {"{summon}", R"({"summon":"c01@A B"})", " A B"},
      {"{bsindex_fx} {pick} {pick2}", R"({"bsindex_fx":3,"pick":"odd","pick2":"any"})", "一番右にある odd "},
  };
  for (const auto& [description, values, text] : cases) {
    ImmutableSkillModel skill;
    skill.Description = description;
    skill.Param = JsonNode::Object({{"param", JsonNode::Parse(values)}});
    EXPECT_EQ(texts.GenerateCompText({"", &skill}), text) << description;
  }

  // The text of the wish replaces {wish} after its opening words about the board and its "every
  // turn" are dropped. Its absl of 5 comes from the wish's own values, so the outer max_value of 1
  // does not show even in the maximum text.
  const auto wishing = ReadSkill(
      JsonNode::Parse(R"({"id":"DMG_S1","desc":"[ディザイア]{wish}!","max_value":{"absl":1},"value":{"wish":"HL_S1"},
          "wish":{"id":"HL_S1","desc":"盤面で表になっている3ターンの間、毎ターン{absl}","value":{"absl":5}}})"),
      "u", true, {});
  EXPECT_EQ(texts.GenerateCompText({"", wishing.get()}), "[ディザイア]3ターンの間、5!");
  EXPECT_EQ(texts.GenerateMaxText({"", wishing.get()}), "[ディザイア]3ターンの間、5!");

  // A half's id inside the twin's description is replaced by that half's coloured name.
  const auto twin =
      ReadSkill(JsonNode::Parse(R"({"id":"TWN_S1","desc":"DMG_S1か","skill_id1":{"id":"DMG_S1","name":"斬"},
      "skill_id2":{"id":"HL_S1"}})"),
                "u", true, {});
  EXPECT_EQ(texts.GenerateCompText({"", twin.get()}), "<font color=#ff7a6a>斬</font>か");
}

TEST(DeckKinds, HaveTheirRules) {
  using namespace DeckDefinition;
  // 6 has no name of its own, so numbers outside the known kinds must be handled without failing.
  EXPECT_EQ(Name(static_cast<DeckKind>(6)), "UNKNOWN");
  EXPECT_EQ(DeckDefinition::ToLower(DeckKind::CLASS_MATCH), "class_match");
  EXPECT_TRUE(EditableDeck(DeckKind::UNKNOWN) && IsSpecialDeck(DeckKind::TOWER));
  EXPECT_FALSE(IsSpecialDeck(DeckKind::NORMAL) || IsSpecialDeck(DeckKind::TRIAL_DECK));
  EXPECT_TRUE(UseSkillAdjust(DeckKind::NORMAL, true) && UseSkillAdjust(DeckKind::CLASS_MATCH, false));

  using namespace PvPReadyDefinitionExtentions;
  const BattleAreaFacts cup{.BattleType = BattleType::CUP, .Category = BattleCategory::CUP};
  EXPECT_TRUE(PvPReadyDefinitionExtentions::IsRoyalBattle(PvPReadyType::L3) && IsSkarvelRound(PvPReadyType::L3));
  EXPECT_FALSE(IsFirstSelectDeckPvPType(PvPReadyType::L3) || IsAutoMatchingReadyType(static_cast<PvPReadyType>(9)));
  // The same match type has two subtitles: the general one without area facts, and the cup's when
  // the facts say so. A null area is valid input.
  EXPECT_EQ(NavBarSubTitle(PvPReadyType::CS, nullptr), "イベント");
  EXPECT_EQ(NavBarSubTitle(PvPReadyType::CS, &cup), "カップ戦");
  EXPECT_EQ(NavBarSubTitle(PvPReadyType::L1, nullptr), "チャンピオン");
  EXPECT_EQ(NavBarTitleIcon(PvPReadyType::SLEEPING, nullptr), NavigationBarTitleIcon::UNKNOWN);
}

TEST(ReferenceCards, AreKeptForHalfAMinute) {
  const ContentMaster master(SourcePath("tests/support/master"));
  const ReferenceMetaCardUseCase cards(master.Generator(), master.Registries());
  EXPECT_EQ(cards.CreateReferenceMetaCard("c01", true)->ATK, 345);
  EXPECT_EQ(cards.CreateReferenceMetaCard("c01", false)->ATK, 300);
  // In a list, an unknown id is left out and the others are still made; asking a CardReference for
  // one unknown card throws instead.
  const std::string ids[] = {"c01", "none"};
  EXPECT_EQ(cards.CreateReferenceMetaCards(ids, 5.0).size(), 1);

  CardReference reference(cards);
  // One step short of 30000 the full list is still empty. After the next update it has as many
  // cards as there are DTOs, and a card fetched earlier is replaced by a new object, so callers
  // should not compare cards by pointer across updates.
  reference.Update(29999);
  EXPECT_TRUE(reference.GenerateAllCards().empty());
  const auto card = reference.GetCardAt("c03");
  reference.Update(30000);
  EXPECT_EQ(reference.GenerateAllCards().size(), master.Registries().Cards.GetReferenceCardDTOs(1).size());
  EXPECT_NE(reference.GetCardAt("c03"), card);
  // An empty id means no card and gives null, whereas an id that cannot be found is an error.
  EXPECT_EQ(reference.GetCardAt(""), nullptr);
  EXPECT_THROW(reference.GetCardAt("none"), std::invalid_argument);
}

}  // namespace
}  // namespace game
