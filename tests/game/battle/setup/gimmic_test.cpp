/*
 * Checks that cards can stand on the board as gimmics before the first turn, with their skills at
 * work. BoardWith writes gimmic numbers into two corner cells, TestBattle builds a battle on that
 * board, and Gimmic::SetupGimmicModels turns the numbers into pieces. Changes to a card's skill
 * have to come before that call, since it starts the skills.
 */
#include "game/battle/setup/gimmic.h"

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/number_text.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/setup/card_list.h"
#include "game/battle/skills/skill.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

constexpr Location CORNER{0, 0}, OTHER_CORNER{5, 5};

// 115 stands for index 15 of the player's deck, 15 and 14 for those indexes of the opponent's, and
// 0 for no gimmic.
GameBoardModel BoardWith(int gimmic, int otherGimmic = 0) {
  GameBoardModel board = TestBattle::Flat();
  board.GetCellByLocation(CORNER).GimmicIndex = gimmic;
  board.GetCellByLocation(OTHER_CORNER).GimmicIndex = otherGimmic;
  return board;
}

// Sixteen times the same card, so that it stands at any place of the deck.
TestBattle::CardIds All(std::string_view id) {
  return TestBattle::CardIds(16, id);
}

TEST(Gimmics, StandOnTheBoardAndAreNeverDrawn) {
  TestBattle battle({}, {}, BoardWith(115, 14));
  Gimmic::SetupGimmicModels(battle.Game);
  const GameBoardCellModel& own = battle.Board().GetCellByLocation(CORNER);
  EXPECT_EQ(own.Region(), Region::BLACK);
  // The index counts from 0 and the UqIds from 1, hence p16 for 115 and e15 for 14.
  EXPECT_EQ(own.CardUqID(), "p16");
  const GameBoardCellModel& other = battle.Board().GetCellByLocation(OTHER_CORNER);
  EXPECT_EQ(other.Region(), Region::WHITE);
  EXPECT_EQ(other.CardUqID(), "e15");
  // The card leaves the cards still to be drawn but keeps its index in the deck.
  EXPECT_EQ(IndexOf(battle.Player().RestCards, "p16"), -1);
  EXPECT_EQ(battle.Player().GetCardByIndex(15)->UqId, "p16");
  EXPECT_EQ(battle.Game.TurnCount, 1);
}

TEST(Gimmics, HeatCellsBeforeTheFirstTurn) {
  TestBattle battle({}, All("c07"), BoardWith(0, 15));
  Gimmic::SetupGimmicModels(battle.Game);
  // The gimmic belongs to the opponent, so only the heat for BLACK, the player, may be set.
  const auto hot = [&](Region side) {
    return std::ranges::count_if(battle.Board().AllCells(),
                                 [&](const GameBoardCellModel& cell) { return cell.HeatRate(side) != HeatRate::NONE; });
  };
  EXPECT_GT(hot(Region::BLACK), 0);
  EXPECT_EQ(hot(Region::WHITE), 0);
  // The deck plays in the next wave, too.
  EXPECT_EQ(battle.Opponent().GetCardByIndex(15)->Skill_Primary->Condition_Start, "");
}

TEST(Gimmics, CurseTheFirstTurn) {
  // Against the enemy, whose turn the first one is only for WHITE.
  for (const auto& [isPlayers, isKeep, curses] : {std::tuple(false, true, 1), {true, true, 0}, {false, false, 0}}) {
    TestBattle battle(All("c06"), All("c06"), BoardWith(isPlayers ? 115 : 15));
    BattleDeck& deck = isPlayers ? battle.Player() : battle.Opponent();
    // A reference into the deck's own card, so that the changes below reach the skill that the
    // setup starts.
    ISkillDef& skill = *deck.GetCardByIndex(15)->Skill_Primary;
    skill.Keep = isKeep;
    JsonNode param = skill.Param.Clone();
    param.Set("const", JsonNode::Object({{"turn_cond", "ENEMY"}}));
    skill.Override_Param(param);
    Gimmic::SetupGimmicModels(battle.Game);
    // A kept skill waits in S5I whichever side owns it. S2M gets the curse only if the turn
    // condition holds at once: 1 for the opponent's gimmic, 0 for the player's.
    EXPECT_EQ(battle.Game.TStateMachine().GetSkills(Step::S5I).size(), isKeep ? 1u : 0u);
    EXPECT_EQ(battle.Game.TStateMachine().GetSkills(Step::S2M).size(), static_cast<std::size_t>(curses));
  }
}

// So it is where this program lacks a name that the skill has.
TEST(Gimmics, OfNewerCardsStandWithoutTheirSkills) {
  TestBattle battle({}, All("c07"), BoardWith(0, 15));
  // An unknown method must cost only the skill: the piece still stands, and a card can be put
  // afterwards.
  battle.Opponent().GetCardByIndex(15)->Skill_Primary->Method = "NewMethod";
  Gimmic::SetupGimmicModels(battle.Game);
  EXPECT_EQ(battle.Board().GetCellByLocation(OTHER_CORNER).CardID(), "c07");
  battle.Put("plain");
}

// Every sample card can stand there from the start, and the battle goes on.
TEST(Gimmics, StartTheirSkillsWithoutErrors) {
  // Reports outlast a test, so leftovers would make the first card fail.
  ClearCrashReports();
  for (int number = 1; number <= 75; ++number) {
    const std::string id = "c" + NumberText(number, 2);
    TestBattle battle({}, All(id), BoardWith(0, 15));
    Gimmic::SetupGimmicModels(battle.Game);
    battle.Put("plain");
    battle.Put(id);
    // The message is built only when the check fails, so front() is not called on an empty list.
    EXPECT_TRUE(CrashReports().empty()) << id << ": " << CrashReports().front().message;
    ClearCrashReports();
  }
}

TEST(Gimmics, ActBeforeTheFirstTurn) {
  // Counts the skills waiting at a step right after the setup, before any card is placed.
  const auto waiting = [](std::string_view id, Step step) {
    TestBattle battle({}, All(id), BoardWith(0, 15));
    Gimmic::SetupGimmicModels(battle.Game);
    return battle.Game.TStateMachine().GetSkills(step).size();
  };
  EXPECT_EQ(waiting("c21", Step::S3F), 1u);  // undead from the first placement on
  EXPECT_EQ(waiting("c42", Step::S6B), 1u);
  EXPECT_EQ(waiting("c23", Step::S5N), 1u);

  // Two cards work together here, the gimmic at index 15 and the leader at index 0, so the deck
  // cannot be all alike.
  TestBattle::CardIds stars = All("c72");
  stars[0] = "c71";  // the leader brings the day
  TestBattle battle({}, stars, BoardWith(0, 15));
  Gimmic::SetupGimmicModels(battle.Game);
  const HoroscopeService& horoscope = battle.Game.Model().Registries.HoroscopeService;
  EXPECT_EQ(horoscope.Status(Region::WHITE), HoroscopeStatus::DIURNAL);
  EXPECT_EQ(horoscope.InvokedAllKeepSkills_BothRegion().size(), 1u);
}

}  // namespace
}  // namespace game
