/*
 * Checks how a board cell, given as a few facts, is matched against the word for a cell kind,
 * which word a changed cell ends up with, and how squares and kinds are named. Matching and
 * changing are done from the side of Black, so the expected values for self and enemy swap if that
 * side is changed. Choices left to chance draw on a RandomSeed built from fixed parts, which makes
 * them repeatable from run to run.
 */
#include "game/definitions/battles/cell_kind.h"

#include <gtest/gtest.h>

#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/random_seed.h"
#include "game/definitions/battles/sides.h"

namespace game {
namespace {

// The tribe and buff bits come along with the god bit, so such a cell matches "buff" as well as
// "god", but not "demon".
constexpr std::uint32_t GOD = CellKind::IsSpecial | CellKind::IsBuff | CellKind::IsTribe | CellKind::IsGod;

CellFacts GodCell(Region owner) {
  return {.Accepts = GOD, .SpecialCellOwner = owner};
}

TEST(BattleUtils, EverySideHasAnOpposite) {
  EXPECT_EQ(BattleUtils::Invert(Region::WHITE), Region::BLACK);
  // UNKNOWN turns into BLACK just as WHITE does, so inverting twice does not bring every value
  // back.
  EXPECT_EQ(BattleUtils::Invert(Region::UNKNOWN), Region::BLACK);
  EXPECT_EQ(BattleUtils::Invert(Region::BOTH), Region::BOTH);
  EXPECT_EQ(BattleUtils::GetUndeadRegion(Region::WHITE, SkillTarget::ENEMY), Region::BLACK);
  EXPECT_EQ(BattleUtils::GetUndeadRegion(Region::BLACK, SkillTarget::UNKNOWN), Region::UNKNOWN);
}

TEST(CellKind, MatchesCells) {
  // The corner accepts GOD but names no owner. It still matches "any", which asks for neither hole
  // nor piece, yet not "empty".
  const CellFacts plain, hole{.IsHole = true}, taken{.HasPiece = true}, corner{.IsCorner = true, .Accepts = GOD};
  const struct {
    const char* kind;
    CellFacts cell;
    bool matches;
  } cases[] = {
      {"all", hole, true},
      {"any", hole, false},
      {"any", taken, false},
      {"any", corner, true},
      {"corner", corner, true},
      {"corner", plain, false},
      {"random", corner, false},
      {"empty", plain, true},
      {"empty", corner, false},
      {"no such word", plain, true},
      {"god", GodCell(Region::WHITE), true},
      {"demon", GodCell(Region::WHITE), false},
      {"buff", GodCell(Region::BOTH), true},
      {"god_self", GodCell(Region::BLACK), true},
      {"god_self", GodCell(Region::WHITE), false},
      {"god_enemy", GodCell(Region::WHITE), true},
      {"god_private", GodCell(Region::WHITE), true},
      {"god_private", GodCell(Region::BOTH), false},
      {"god_public", GodCell(Region::BOTH), true},
      {"god_self_enemy", GodCell(Region::BLACK), false},
  };
  // Private means owned by one side, whichever it is, and public means owned by BOTH.
  for (const auto& c : cases) EXPECT_EQ(CellKind(c.kind).IsMatch(c.cell, Region::BLACK), c.matches) << c.kind;
}

TEST(CellKind, SettlesWhatACellBecomes) {
  // An empty string stands for no resulting kind, so the cases can be compared as plain text.
  const auto become = [](const char* kind, const CellFacts& target, int turn = 1) {
    const auto final = CellKind(kind).GetFinalCellKind(target, Region::BLACK, RandomSeed("1", "u", true, turn, 1));
    return final ? final->InitStr() : "";
  };
  EXPECT_EQ(become("buff", {}), "");
  EXPECT_EQ(become("god_self", {}), "god_self");
  EXPECT_EQ(become("question", {}), "question");
  // A private cell changes hands: what Black owns goes to the enemy, and what White owns goes to
  // Black.
  EXPECT_EQ(become("god_private", GodCell(Region::BLACK)), "god_enemy");
  EXPECT_EQ(become("god_private", GodCell(Region::WHITE)), "god_self");

  std::set<std::string> own, other, random;
  // The turn is part of the seed, so 200 turns give enough different draws to meet every possible
  // outcome. Black's own god cell never becomes "god_self" again, while "demon" may still take all
  // three owners.
  for (int turn = 0; turn < 200; ++turn) {
    own.insert(become("god", GodCell(Region::BLACK), turn));
    other.insert(become("demon", GodCell(Region::BLACK), turn));
    random.insert(become("random", GodCell(Region::BLACK), turn));
  }
  EXPECT_EQ(own, (std::set<std::string>{"god_enemy", "god_public"}));
  EXPECT_EQ(other, (std::set<std::string>{"demon_enemy", "demon_public", "demon_self"}));
  EXPECT_EQ(random.size(), 14 * 2 + 1);  // every word but god, shared and for the enemy, and "question"
  EXPECT_EQ(random.count("heal_self") + random.count("god"), 0);
}

TEST(CellKind, IsWordedForPlayers) {
  const std::array<const char*, 3> cases[] = {
      {"god_private", "専用の神強化", "いずれかの専用の神強化"}, {"fireS", "火炎(小)", "いずれかの火炎(小)"},
      {"dmg_public", "共用のダメージ", "共用のダメージ"},        {"corner", "角", "broken cell kind."},
      {"any", "まだ駒が置かれていない", "いずれかの"},           {"all", "broken cell kind.", "broken cell kind."},
  };
  // The second text names a cell that is picked, the third one that is created. A word without a
  // wording gives the "broken" text instead of an exception.
  for (const auto& [kind, picked, created] : cases) {
    EXPECT_EQ(CellKind(kind).ToString(), picked);
    EXPECT_EQ(CellKind(kind).ToStringForCellTo(), created);
  }
}

TEST(Location, HasTheNamesOfTheBoard) {
  // The letter gives the first coordinate and the digit less one the second, so D3 is {3,2}. F6 is
  // {5,5} with index 5 * 6 + 5 = 35.
  EXPECT_EQ(ToBoardLocation("D3"), (Location{3, 2}));
  EXPECT_EQ(ToBoardLocation("F6")->Index(), 35);
  for (const char* wrong : {"", "a1", "G1", "A7", "A0", "A1 "}) EXPECT_FALSE(ToBoardLocation(wrong)) << wrong;
  const auto around = Location{0, 0}.GetAround();
  // The squares around a corner include some off the board, so callers have to filter them.
  EXPECT_EQ(std::ranges::count_if(around, &Location::IsOnBoard), 3);
  EXPECT_EQ((Location{2, 5}).ToString(), "[2,5]");
}

}  // namespace
}  // namespace game
