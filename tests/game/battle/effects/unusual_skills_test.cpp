// Skills that the samples have none of: two of a kind, odd conditions, and amounts at the end of what an int holds.
#include <gtest/gtest.h>

#include <limits>

#include "engine/base/crash_report.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/setup/skill_group_recovery.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_group_ids.h"
#include "tests/support/scripted_battle.h"

namespace game {
namespace {

constexpr int MOST = std::numeric_limits<int>::max();

// The heat goes into the JSON as it stands, without quotes, so it must be the text of a number:
// "100" gives "heat_low":100. The two walls of the test below thus differ in nothing but their id
// and this amount.
WrittenSkill Wall(std::string id, const std::string& heat) {
  return {.Id = std::move(id),
          .Exec = "9F",
          .Die = "5B",
          .Method = "EmptyCellPicker",
          .Value = R"({"absl":1,"heat_rate":"LOW","heat_low":)" + heat + "}",
          .Keep = true};
}

// The rule held here is that the wall placed last sets the heat, not the one that fired last. Both
// walls write to the same entry of the model, so the order of the moves is what is tested.
TEST(FireWalls, BurnAsTheOneThatCameLast) {
  ScriptedBattle battle("FW_S2 FW_S3", {Wall("FW_S2", "100"), Wall("FW_S3", "900")});
  // Asks the model anew at each call, so the same lambda can be used before and after every move.
  const auto lowHeat = [&] { return battle.Game.Model().HeatDamage[1]; };
  battle.Put("FW_S2", Location{2, 1});
  battle.Draw();
  // Tries the second wall on the very cell where it is really put afterwards. A simulated move
  // must leave the model alone: if its 900 leaked out, the next check would no longer find 100.
  battle.Game.PutPiece_Simulation(Region::WHITE, battle.Opponent().BackStage.GetCardByUqId("e02"), {1, 3});
  EXPECT_EQ(lowHeat(), 100);
  battle.Put("FW_S3", Location{1, 3});
  EXPECT_EQ(lowHeat(), 900);
  battle.Put("x", Location{2, 4});  // the first wall fires again
  EXPECT_EQ(lowHeat(), 900);
}

// The heal of 200 grows by heal_per, 200 x 1.3 = 260, only when the two conditions are joined by
// "&". Joined by "|", it stays at 200. Growth by poison_per would give 220, so the amounts also
// show which percentage was taken.
TEST(Enhancements, LookForTheirSkillsInAndGroupsAlone) {
  const std::pair<std::string, int> cases[] = {{"DefaultCondition&HasSkillOnBoard", 260},
                                               {"DefaultCondition|HasSkillOnBoard", 200}};
  for (const auto& [condition, healed] : cases) {
    ScriptedBattle battle("HL_S2@21 x@13 EH_S2@24", {{.Id = "EH_S2",
                                                      .Exec = "5E",
                                                      .Method = "SkillTypeDictionary",
                                                      .Cond = condition,
                                                      .Value = R"({"heal_per":30,"poison_per":10})",
                                                      .Var = R"({"skill":"HL","target":"SELF"})"}});
    battle.Play();
    EXPECT_EQ(battle.Player().CurrentHP, 7700 + healed) << condition;
  }
}

TEST(ScapeGoat, WithoutAConditionStaysWhereNobodyIsFlipped) {
  ClearCrashReports();
  // There is deliberately no Cond here. The skill has to cope with that by leaving its card on its
  // cell, and without a crash report.
  ScriptedBattle battle("SG_S2@21 x@13 x@24",
                        {{.Id = "SG_S2", .Exec = "6D", .Die = "5B", .Method = "NullCalcMethod", .Keep = true}});
  battle.Play();
  EXPECT_EQ(battle.Board().GetCellByLocation({2, 1}).CardID(), "SG_S2");
  EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
}

// A composite skill is revived by a clock bomb, and in a pass.
TEST(TimedRevivals, BringBackSkillsThatActAgain) {
  // Both halves of the composite share one Value, and each has its own entry in Exec and in Die,
  // matched by the name after "#".
  const std::vector<WrittenSkill> written = {{.Id = "DMGHL_S2",
                                              .Exec = "5F#Damage,8F#Heal",
                                              .Die = "5B#Damage,5B#Heal",
                                              .Value = R"({"absl":100})",
                                              .Keep = true},
                                             {.Id = "RV_S2",
                                              .Exec = "6I",
                                              .Die = "5B",
                                              .Method = "PiecePicker",
                                              .Value = R"({"piece_long":1,"piece_long2":1})",
                                              .Var = R"({"target":"SELF","pick":"BOARD","piece_type":"BLANK"})",
                                              .Const = R"({"clock":{"type":"clockbomb","turn":2}})",
                                              .Keep = true}};
  // Only the third move differs between the two runs. The player's next two turns after it are
  // passes, so a revival by the clock of 2 turns falls into a pass, and the last move is the
  // player's again.
  const auto opponentsHP = [&](const std::string& second) {
    ClearCrashReports();
    ScriptedBattle battle("DMGHL_S2@21 x@13 " + second + "@24 x@11 - x@20 - x x", written);
    battle.Play();
    EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
    return battle.Opponent().CurrentHP;
  };
  // The run with a plain card is the yardstick, as it contains the same attacks. Equal HP would
  // mean that the revived skill never acted again.
  EXPECT_LT(opponentsHP("RV_S2"), opponentsHP("x"));
}

// An older program meets a card whose skill has a name that it lacks: the card fights, and the others' skills work.
TEST(SkillsOfNewerCards, DoNothing) {
  // The card is played twice, first and last, with a known skill in between. Since both sides' HP
  // are compared, a DMG_S1 that fails because of its neighbour shows up as well.
  const auto hpAfter = [](const std::string& first, const std::vector<WrittenSkill>& written) {
    ScriptedBattle battle(first + "@21 x@13 DMG_S1@24 x@11 - x@20 " + first, written);
    battle.Play();
    return std::pair(battle.Player().CurrentHP, battle.Opponent().CurrentHP);
  };
  const std::string some = R"({"absl":100})";
  // Each row has one unknown name in another place: the id, Exec, Die, Birth, Method, Cond, or one
  // half of a composite. In the last row the known half has to stay silent, too, because the
  // result must equal that of a plain card.
  const WrittenSkill skills[] = {
      {.Id = "NEW_S9", .Exec = "5F", .Value = some},
      {.Id = "DMG_S9", .Exec = "4Z", .Value = some},
      {.Id = "DMG_S9", .Exec = "5F", .Die = "4Z", .Value = some},
      {.Id = "DMG_S9", .Exec = "5F", .Value = some, .Birth = "4Z"},
      {.Id = "DMG_S9", .Exec = "5F", .Method = "NewMethod", .Value = some},
      {.Id = "DMG_S9", .Exec = "5F", .Cond = "NewCondition", .Value = some},
      {.Id = "DMGHL_S9", .Exec = "5F#Damage,4Z#Heal", .Die = "5B#Damage,5B#Heal", .Value = some},
  };
  const auto without = hpAfter("x", {});
  // Each battle gets just its own row, so the rows that share the id DMG_S9 do not meet.
  for (const WrittenSkill& skill : skills) EXPECT_EQ(hpAfter(skill.Id, {skill}), without) << skill.Id << skill.Exec;
}

TEST(HugeAmounts, StopAtTheEndOfAnInt) {
  // The growth alone is already the largest int, so adding it to the card's own 500 HP and 300 ATK
  // must stop there instead of wrapping to a negative number.
  CardGrowth growth{.CardId = "c01",
                    .UqId = "u1",
                    .SkillLevelPrimary = 1,
                    .SkillLevelSecondary = 1,
                    .HpPlus = MOST,
                    .AttackPlus = MOST};
  BattleCardList cards = {SampleMaster().Generator().CreateBattleCard(growth), SampleMaster().Card("c01", "u2")};
  EXPECT_EQ(cards[0]->HP, MOST);
  EXPECT_EQ(cards[0]->ATK, MOST);
  // The second card is needed here: its 500 HP would push the sum of the deck past the limit.
  EXPECT_EQ(BattleDeck(1, "u1", cards).TotalHP, MOST);

  ScriptedBattle battle("x@21");
  battle.Play();
  BattleModel& model = battle.Game.Model();
  ModelVisitor mVisitor(battle.Game.VisitorSetup(Region::WHITE, nullptr, nullptr, TraverseContext::PASSING, false));
  // One call stays within an int. If the second adds its time to the first, a plain sum would
  // overflow, typically to -2, which is why the check below asks only for a time above 0.
  for (int i = 0; i < 2; ++i)
    model.SkillLocationRegistry.SetIce(mVisitor, model.TStateMachine, {2, 1}, Region::WHITE, MOST);
  EXPECT_GT(model.SkillLocationRegistry.GetIceTime({2, 1}, Region::WHITE), 0);
}

// The children of a composite are in no deck; those of later waves count, too.
TEST(SkillGroups, AreRecoveredFromTheDecksOfAllWaves) {
  ScriptedBattle battle("TB_S7_3", {{.Id = "TB_S7_3", .Exec = "7F", .Value = R"({"absl":1})"}});
  ScriptedBattle nextWave("x PSDR_S7_2", {{.Id = "PSDR_S7_2", .Exec = "9A#Poison,7B#Drain", .Value = R"({"absl":1})"}});
  // Registered after both battles are built, so that "lost" replaces whatever is there and the
  // right groups can only come from Recovery. The registry is static and outlives the battles.
  for (const char* id : {"TB_S7_3", "PSDR_S7_2", "DR_S"}) SkillGroupIdRegistry::Register(id, "lost");

  // The first skill is the player's, in the battle itself; the composite is the opponent's second
  // move, in the deck of the next wave.
  const std::shared_ptr<BattleDeck> waves[] = {battle.Game.OpponentsDeck, nextWave.Game.OpponentsDeck};
  SkillGroupIdRegistry::Recovery(battle.Game, waves);
  // The group is the id without its last number, TB_S7_3 becoming TB_S7. DR_S has none to drop and
  // is its own group.
  EXPECT_EQ(SkillGroupIdRegistry::ToSkillGroupID("TB_S7_3"), "TB_S7");
  EXPECT_EQ(SkillGroupIdRegistry::ToSkillGroupID("PSDR_S7_2"), "PSDR_S7");
  EXPECT_EQ(SkillGroupIdRegistry::ToSkillGroupID("DR_S"), "DR_S");
}

}  // namespace
}  // namespace game
