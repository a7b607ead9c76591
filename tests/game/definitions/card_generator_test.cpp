/*
 * Builds cards from small tables of rows and checks what the generator makes of them: amounts,
 * skills, summoned cards, transformations, twins and wishes. Tests of the fixture first add skills
 * and cards, then call Generator(), which loads the rows into the registries, and then create
 * cards from a growth or from JSON. The last tests need no fixture and cover conversion, JSON,
 * snapshots and memory.
 */
#include "game/definitions/cards/card_generator.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include <stdexcept>

#include "engine/base/decimal.h"
#include "engine/base/snapshot.h"
#include "game/definitions/cards/content_master.h"
#include "tools/folders.h"

namespace game {
namespace {

// A small master: cards with one skill each.
class CardGenerator : public testing::Test {
 protected:
  // Each value becomes one skill level, counted from 1, so the last value is that of the highest
  // level.
  void AddSkill(const std::string& id, std::vector<std::string> values, const std::string& var = "") {
    rows_.Skills.push_back({id, id, "Skill " + id, var});
    rows_.SkillGroups.push_back({id, "", "N", "N", "3D", "5F", "END", "", "", "", ""});
    for (std::size_t i = 0; i < values.size(); ++i)
      rows_.SkillLevels.push_back({id, static_cast<int>(i) + 1, values[i]});
  }

  // The reference points into a vector and is valid only until the next AddCard or Generator(), so
  // fields have to be set at once.
  CardDTO& AddCard(const std::string& id, const std::string& skill, int levels = 1, bool combo = false) {
    CardDTO card;
    card.Id = id;
    card.Name = "Card " + id;
    card.MaxLevel = 10;
    (combo ? card.ComboSkillId : card.SkillId) = skill;
    (combo ? card.ComboSkillMaxLevel : card.SkillMaxLevel) = levels;
    rows_.Cards.push_back(card);
    return rows_.Cards.back();
  }

  const CardGeneratorFacade& Generator() {
    rows_.CardLevels = {{0, 1, 0}, {0, 2, 100}, {0, 3, 200}};
    // The rows are moved away, so this can be called only once in a test, after everything has
    // been added.
    UpdateMasters(registries_, std::move(rows_));
    return generator_;
  }

  static CardGrowth Grown(std::string_view id, int level = 1) {
    CardGrowth growth;
    growth.CardId = id;
    growth.UqId = "U";
    growth.Level = level;
    growth.SkillLevelPrimary = growth.SkillLevelSecondary = 1;
    return growth;
  }

  MasterRows rows_;
  // The generator is built on these registries before they are filled and must see the rows loaded
  // later. They have to be declared before it.
  MasterRegistries registries_;
  CardGeneratorFacade generator_{registries_, [] { return 5000.0; }};
};

TEST_F(CardGenerator, RoundsAmountsInSinglePrecisionHalvesToEven) {
  CardDTO& card = AddCard("A", "");
  card.BaseAttack = 500;
  card.CoefficientAttack = 12.5f;
  card.BaseHp = 100;
  card.CoefficientHp = 0.1f;
  const CardGeneratorFacade& generator = Generator();
  CardGrowth growth = Grown("A", 2);
  growth.AttackPlus = 7;
  // 500 + 12.5 is 512.5, which goes to the even 512, and the plus of 7 is added after rounding. At
  // level 4, 537.5 goes to the even 538.
  EXPECT_EQ(generator.CreateBattleCard(growth)->ATK, 519);
  EXPECT_EQ(generator.CreateBattleCard(Grown("A", 4))->ATK, 538);
  // In single precision 0.1 x 45 is exactly 4.5, and 104.5 goes to 104. In double precision the
  // float 0.1 gives slightly more, and the result would be 105.
  EXPECT_EQ(generator.CreateBattleCard(Grown("A", 46))->HP, 104);
  // An attack that is given replaces the computed one, even if it is 0, and the plus is not added.
  growth.Attack = 0;
  EXPECT_EQ(generator.CreateMetaCard(growth)->ATK, 0);
}

TEST_F(CardGenerator, ReadsWhatTheServerSaysOfACard) {
  AddSkill("DMG_S1", {R"({"absl":1})", R"({"absl":2})", R"({"absl":3})"});
  CardDTO& card = AddCard("A", "DMG_S1", 3);
  card.CvType = "voice";
  // One less than the 5000 that the clock of the fixture tells. The meta card keeps the voice all
  // the same.
  card.VoiceEndDt = 4999;
  const JsonNode json = JsonNode::Parse(
      R"({"card_id":"A","card_uqid":"u7","level":2,"skill1_level":2,"exp":130,"is_new":true,"order":4})");
  const CardGeneratorFacade& generator = Generator();

  const auto meta = generator.CreateMetaCard(json);
  EXPECT_TRUE(meta->IsNew);
  // Level 2 begins at 100 and level 3 at 200, so 130 is 30 into the level with 70 to go.
  EXPECT_EQ(meta->EXPProgress, 30);
  EXPECT_EQ(meta->NextLevelEXP, 70);
  EXPECT_EQ(meta->CharacterVoice, "voice");
  EXPECT_EQ(meta->Skill_Primary->Param["param"]["absl"].Value(), "2");
  EXPECT_EQ(meta->Skill_Primary->MaxParam["max_value"]["absl"].Value(), "3");
  EXPECT_EQ(meta->Skill_Primary->UqId, "u7");
  EXPECT_TRUE(meta->Skill_Secondary->IsNull());

  const auto battle = generator.CreateBattleCard(json);
  EXPECT_EQ(battle->PutIndex, 4);
  EXPECT_EQ(battle->CharacterVoice, "");  // the voice ended
  EXPECT_THROW(generator.CreateBattleCard(Grown("B")), std::invalid_argument);
  CardGrowth noSuchLevel = Grown("A");
  noSuchLevel.SkillLevelPrimary = 9;
  EXPECT_THROW(generator.CreateBattleCard(noSuchLevel), std::invalid_argument);
}

TEST_F(CardGenerator, SummonsBattleCards) {
  AddSkill("SMN_S1", {R"({"summon":"B"})", R"({"summon":"C"})"});
  AddSkill("SMN_S2", {R"({"summon":"A"})"});
  AddCard("A", "SMN_S1", 2);
  AddCard("B", "SMN_S2");  // and back again: this must end
  AddCard("C", "");
  // Only one step of summoning is built: A gets its B, but that B has no summoned card of its own,
  // or A and B would call each other forever. The summoned card has level 1 and not the 3 of its
  // summoner.
  const auto card = Generator().CreateBattleCard(Grown("A", 3));
  ASSERT_TRUE(card->Skill_Primary->Summon);
  EXPECT_EQ(card->Skill_Primary->Param["param"]["summon"].Value(), "B@Card B");
  EXPECT_EQ(card->Skill_Primary->MaxParam["max_value"]["summon"].Value(), "C@Card C");
  const auto summoned = std::dynamic_pointer_cast<BattleCard>(card->Skill_Primary->Summon);
  ASSERT_TRUE(summoned);
  EXPECT_TRUE(summoned->IsSummoned);
  EXPECT_EQ(summoned->AtlasIndex(), BattleCard::ExtraAtlasIndex);
  EXPECT_EQ(summoned->Level, 1);
  EXPECT_FALSE(summoned->Skill_Primary->Summon);
}

TEST_F(CardGenerator, TurnsCardsIntoEachOther) {
  AddSkill("DMG_S1", {R"({"trans":"B"})"});
  AddSkill("DMG_S2", {R"({"trans":"A"})"});
  AddCard("A", "DMG_S1").BaseHp = 10;
  AddCard("B", "DMG_S2").BaseHp = 20;
  // The other form takes over the level and the plus of this growth, but has its own base: 20 + 3
  // = 23 HP.
  CardGrowth growth = Grown("A", 5);
  growth.HpPlus = 3;
  const auto card = Generator().CreateBattleCard(growth);
  const ISkillDef& skill = *card->Skill_Primary;
  EXPECT_TRUE(skill.IsMetamorphosisRoot && skill.IsMetamorphosis);
  EXPECT_EQ(skill.MetamorphosisId, "B");
  ASSERT_EQ(skill.GenerativeCards.size(), 2);  // for this level and for the highest
  const ICard& other = *skill.GenerativeCards[0];
  EXPECT_EQ(other.UqId, "U_mtmr0");
  EXPECT_EQ(other.HP, 23);
  EXPECT_EQ(other.Level, 5);
  EXPECT_EQ(other.Skill_Primary->MetamorphosisId, "A");
  EXPECT_EQ(other.Skill_Primary->Param["param"]["trans"].Value(), "A@Card A");
  EXPECT_FALSE(other.Skill_Primary->IsMetamorphosisRoot);

  std::vector<std::string> names;
  // Renaming must reach the generated cards as well, keep their suffixes and tell the callback
  // about each change.
  card->Override_UqId("N", [&](std::string_view from, std::string_view to) {
    names.push_back(std::string(from).append(">").append(to));
  });
  EXPECT_EQ(names, (std::vector<std::string>{"U>N", "U_mtmr0>N_mtmr0", "U_mtmr1>N_mtmr1"}));
  EXPECT_EQ(skill.UqId, "N");
}

TEST_F(CardGenerator, BuildsTwinsAndWishes) {
  AddSkill("TWN_S1", {R"({"skill_id1":"DMG_S1","skill_id2":"HL_S1"})"});
  AddSkill("DMG_S1", {R"({"absl":1})"});
  AddSkill("HL_S1", {R"({"wish":"DMG_S1"})", R"({"wish":"HL_S2"})"});
  AddSkill("HL_S2", {"{}"});
  AddSkill("PS_S1", {"{}"}, R"({"wish":"PS_S1"})");
  AddCard("A", "TWN_S1");
  AddCard("B", "HL_S1", 2);
  // The twin is the combo skill here, and twins are built for the primary skill only.
  AddCard("C", "TWN_S1", 1, true);
  AddCard("D", "PS_S1");
  const CardGeneratorFacade& generator = Generator();

  const auto twin = generator.CreateBattleCard(Grown("A"));
  ASSERT_TRUE(twin->Skill_Primary->AsTwin());
  EXPECT_EQ(twin->Skill_Primary->AsTwin()->TwinChild_First->Id, "DMG_S1");
  EXPECT_TRUE(twin->Skill_Primary->AsTwin()->TwinChild_Second->AsDesire());
  EXPECT_FALSE(generator.CreateBattleCard(Grown("C"))->Skill_Secondary->AsTwin());

  const auto wishing = generator.CreateBattleCard(Grown("B"));
  const DesireSkillModel* desire = wishing->Skill_Primary->AsDesire();
  ASSERT_TRUE(desire);
  EXPECT_EQ(desire->DesireChild->Id, "DMG_S1");
  // The granted skill keeps its own id but goes by the name of the skill that wishes for it.
  EXPECT_EQ(desire->DesireChild->Name, "Skill HL_S1");
  EXPECT_EQ(desire->DesireChild->UqId, "U_desirechild");
  EXPECT_EQ(desire->MaxDesireChild->Id, "HL_S2");
  EXPECT_THROW(generator.CreateBattleCard(Grown("D")), std::invalid_argument);  // wishes for itself
}

TEST(BattleCards, LeaveTheCollectionAsItIs) {
  const ContentMaster master(SourcePath("tests/support/master"));
  const auto owned = master.Generator().CreateMetaCard(master.DeckCards("player")[0]);
  // The battle card needs skills of its own: renaming them or giving them a region must not reach
  // the card in the collection.
  const auto card = ConvertFromICard(*owned);
  card->Override_UqId("N", nullptr);
  card->Skill_Primary->SetRegion(Region::WHITE);
  EXPECT_EQ(owned->Skill_Primary->UqId, "p01");
  EXPECT_EQ(owned->Skill_Primary->Region, Region::UNKNOWN);
}

TEST(BattleCards, AreReadFromJson) {
  const auto card =
      BattleCard::InitializeWithJSON(JsonNode::Parse(R"({"card_id":"A","card_uqid":"u","rarity":"RATE_6_1",
      "attack":1000,"element":2,"card_name":"Ann","generative_card":[{"card_id":"B","card_name":"Bob"}],
      "skill1":{"id":"SMN_S1","name":"Call","value":{"summon":"B"}}})"));
  EXPECT_EQ(card->AssetId, "A");
  EXPECT_EQ(card->RarityType(), RarityType::A_plus);
  EXPECT_EQ(card->Tribe, Tribe::DEMON);
  EXPECT_EQ(card->PutIndex, -1);
  // The skill only names "B"; the card itself is found in generative_card. The same must work for
  // a skill inside a twin.
  ASSERT_TRUE(card->Skill_Primary->Summon);
  EXPECT_TRUE(dynamic_cast<BattleCard&>(*card->Skill_Primary->Summon).IsSummoned);
  const auto twin = BattleCard::InitializeWithJSON(JsonNode::Parse(R"({"generative_card":[{"card_id":"B"}],
      "skill1":{"id":"TWN_S1","skill_id1":{"id":"SMN_S1","value":{"summon":"B"}},"skill_id2":{"id":"HL_S1"}}})"));
  EXPECT_TRUE(dynamic_cast<BattleCard&>(*twin->Skill_Primary->AsTwin()->TwinChild_First->Summon).IsSummoned);
  EXPECT_EQ(card->ToString("IN1#I#I"), "A （Ann） SMN_S1 NullSkill");

  EXPECT_EQ(ICardATKComparable(*card, 1.25_d, 0).Value, 1250);
  EXPECT_EQ(ICardATKComparable(*card, 1.25_d, 1200).Value, 0);
  card->ATK = 5;
  // 5 x 0.5 = 2.5 is rounded up to 3, not to the even 2.
  EXPECT_EQ(ICardATKComparable(*card, 0.5_d, 0).Value, 3);
}

TEST(BattleCards, SurviveASnapshot) {
  const ContentMaster master(SourcePath("tests/support/master"));
  std::vector<std::shared_ptr<BattleCard>> deck = master.Deck("player"), restored;
  deck[1]->Skill_Secondary = NullSkillDef::Instance();
  DescribedTypes types;
  AddCardTypes(types);
  ReadSnapshot(WriteSnapshot(deck, types), restored, types);
  ASSERT_EQ(restored.size(), deck.size());
  EXPECT_EQ(restored[0]->Skill_Primary->ParamStr(), deck[0]->Skill_Primary->ParamStr());
  EXPECT_EQ(restored[0]->Skill_Primary->Type, SkillType::BUFF);
  // This compares pointers: the null skill has to come back as the one shared instance, not as a
  // copy.
  EXPECT_EQ(restored[1]->Skill_Secondary, NullSkillDef::Instance());
}

TEST(Collection, OfFiveThousandCardsTakesLittleMemory) {
#ifdef __SANITIZE_ADDRESS__
  GTEST_SKIP() << "the sanitizer keeps a heap of its own";
#endif
  // Adds the blocks that malloc maps separately to those in its ordinary heap; large vectors would
  // be missed otherwise.
  const auto used = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
  const ContentMaster master(SourcePath("content/master"));
  const auto rows = ReadMasterTables(SourcePath("content/master")).Cards;
  std::vector<std::shared_ptr<BattleCard>> cards;
  // Measured after the master and the rows have been read, so that only the cards count. The limit
  // allows 25,000,000 / 5000 = 5000 bytes for each.
  const std::size_t before = used();
  for (std::size_t i = 0; i < 5000; ++i)
    cards.push_back(master.Card(rows[i % rows.size()].Id, "u" + std::to_string(i)));
  const std::size_t bytes = used() - before;
  RecordProperty("bytes", std::to_string(bytes));
  EXPECT_LT(bytes, 25'000'000u);
}

}  // namespace
}  // namespace game
