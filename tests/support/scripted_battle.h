// A small battle that is played by a script, with cards that have one sample skill each.
//
//   ScriptedBattle battle("PS_S1@21 x@13 x");
//   battle.Play();
//   EXPECT_EQ(battle.Opponent().CurrentHP, 7000);
//
// A script is the moves of both sides in turn, the player's first: "PS_S1@21" places the card with that skill at column
// 2, row 1; without a place it goes to the first legal cell. "x" is a card without skills, "-" a pass, "draw" only
// draws;
// "+PS_S1" is no move, but a card of the player's first hand. The id of a card stands for both of its skills.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "tests/support/battle_fixture.h"

namespace game {

struct Move {
  explicit Move(const std::string& text);
  bool IsCard() const { return card != "-" && card != "draw"; }
  bool StaysInHand() const { return card.starts_with('+'); }

  std::string card;
  std::optional<Location> at;
};

std::vector<Move> Moves(const std::string& script);

// A skill that a test writes down itself, in the words of the master. A script names its card by the id.
struct WrittenSkill {
  std::string Id;
  std::string Exec;
  std::string Die = "END";
  std::string Method = "DefaultCalcMethod";
  std::string Cond{};
  std::string Value{};
  std::string Var{};
  std::string Const{};
  bool Keep = false;
  std::string Birth = "3D";
};

class ScriptedBattle : public TestBattle {
 public:
  explicit ScriptedBattle(const std::string& script, const GameBoardModel& board = Flat())
      : ScriptedBattle(Moves(script), {}, SampleMaster(), board) {}
  ScriptedBattle(const std::string& script, const std::vector<WrittenSkill>& written)
      : ScriptedBattle(Moves(script), written, SampleMaster(), Flat()) {}
  // With the skills of another master, and cards as strong as the samples.
  ScriptedBattle(const std::string& script, const ContentMaster& master)
      : ScriptedBattle(Moves(script), {}, master, Flat()) {}

  void Play();

 private:
  ScriptedBattle(std::vector<Move> moves, const std::vector<WrittenSkill>& written, const ContentMaster& master,
                 const GameBoardModel& board);

  std::vector<Move> moves_;
};

}  // namespace game
