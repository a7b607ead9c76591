/*
 * Prints a battle to standard output as it is played. The engine asks for a visitor when an action
 * begins, and Presentation notes the skills invoked on the way in fired_. When the visitor of a
 * placed piece or a pass is asked for its own presentation, TurnEnded prints the move, the skills
 * and the board, and then starts the next turn's record. Watch has to come first, since it sets
 * the battle from which the rest is read; End comes last and tells what is still in fired_.
 */
#include "tools/battle/narrator.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/board/board.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

void Print(const std::string& line) {
  std::printf("%s\n", line.c_str());
}

std::string_view Symbol(Region region) {
  return region == Region::BLACK ? "●" : "○";
}

// The order of the questions counts: a piece hides the special cell under it, so an effect shows
// only while its cell is empty.
std::string Symbol(const GameBoardCellModel& cell) {
  if (cell.IsHole()) return " ";
  if (!cell.IsEmpty()) return std::string(Symbol(cell.Region()));
  return cell.SpecialCellType().HasEffect() ? cell.ToDebugString() : "·";
}

// Columns become letters and rows count from 1: Col 2 and Row 3 give "C4".
std::string CellName(Location location) {
  return std::string(1, static_cast<char>('A' + location.Col)) + NumberText(location.Row + 1);
}

// Rounds up, so that a side with any HP left shows at least one block: 1 of 3000 gives (20 + 2999)
// / 3000 = 1, while 0 gives none. The clamp holds the bar to its width when HP lies outside 0 to
// TotalHP, and the max keeps a total of 0 from dividing.
std::string Bar(const BattleDeck& deck) {
  constexpr int Width = 20;
  const int full = std::clamp((deck.CurrentHP * Width + deck.TotalHP - 1) / std::max(1, deck.TotalHP), 0, Width);
  std::string bar;
  for (int i = 0; i < Width; ++i) bar += i < full ? "█" : "░";
  return bar;
}

// The change is measured against `before`, and the bracket is left out when nothing changed. Only
// a gain has its sign added here.
std::string HPLine(const BattleDeck& deck, std::string_view name, int before) {
  const int change = deck.CurrentHP - before;
  return Format("{0} {1}  {2} {3} of {4} HP{5}",
                {Symbol(deck.Region), name, Bar(deck), GroupedText(deck.CurrentHP), GroupedText(deck.TotalHP),
                 change == 0  ? ""
                 : change > 0 ? " (+" + GroupedText(change) + ")"
                              : " (" + GroupedText(change) + ")"});
}

std::string HandLine(const BattleDeck& deck) {
  std::vector<std::string> names;
  for (const BattleCardPtr& card : deck.BackStage.AllEntries()) names.push_back(card->Name_JP);
  return Format("  {0}; {1} more to draw",
                {names.empty() ? "no card in hand" : Join(names, ", "), NumberText(deck.RestCards.size())});
}

}  // namespace

std::string_view SideName(const GameMaster& battle, Region region) {
  return region == battle.PlayersRegion() ? "player" : "enemy";
}

// Calls when an action is over; what happened in it was told step by step.
class Narrator::ActionEnd final : public IPresentationVisitor {
 public:
  // An empty function is allowed: the action then ends without a word.
  explicit ActionEnd(std::function<void()> ended) : ended_(std::move(ended)) {}
  void AddPresentation(Step, Routine2Ptr, int, RoutingVisitor&, int, int) override {}
  Routine2Ptr Presentation() override {
    if (ended_) ended_();
    return Routine2::Empty();
  }

 private:
  std::function<void()> ended_;
};

// Keeps a pointer to the battle, which must therefore outlive the telling. HP is noted before the
// first TellSituation, so that the opening lines show no change. A battle that is taken up after
// its first turn gets no line about who begins.
void Narrator::Watch(const GameMaster& battle) {
  battle_ = &battle;
  turn_ = battle.TurnCount;
  hpBefore_ = {battle.PlayersDeck->CurrentHP, battle.OpponentsDeck->CurrentHP};
  if (turn_ == 1) Print(Format("The {0} moves first.\n", {SideName(battle, Region::BLACK)}));
  TellSituation();
}

void Narrator::End(const std::string& verdict) {
  // TurnEnded empties fired_, so whatever is in it now was invoked after the last finished turn.
  if (!fired_.empty()) {  // a draw has decided the battle
    move_ = "draws";
    TurnEnded();
  }
  Print(verdict);
}

// A draw doesn't end the turn. Skills that it invokes stay in fired_ and are told with the move
// that follows, or by End if none does.
std::shared_ptr<IPresentationVisitor> Narrator::CreateForDraw(TraverseContext, int, bool, const FlipLineList&) {
  return std::make_shared<ActionEnd>(nullptr);
}

// The sentence is put together now, while the flips are at hand, but printed by TurnEnded when the
// action is over and the HP has changed. The visitor holds `this`, so the narrator must live
// longer than the visitors it hands out.
std::shared_ptr<IPresentationVisitor> Narrator::CreateForPutPiece(TraverseContext, int, bool,
                                                                  const FlipLineList& flips) {
  const std::size_t count = flips.Flips().size();
  move_ = Format("puts {0} on {1} and turns {2}", {flips.Head()->Card()->Name_JP, CellName(flips.Head()->Location()),
                                                   count == 1 ? "one piece" : NumberText(count) + " pieces"});
  return std::make_shared<ActionEnd>([this] { TurnEnded(); });
}

std::shared_ptr<IPresentationVisitor> Narrator::Create_For_Pass(TraverseContext, int, bool) {
  move_ = "passes";
  return std::make_shared<ActionEnd>([this] { TurnEnded(); });
}

// Makes no visitor for the bombs; those that go off reach fired_ through step S2D in Presentation.
std::shared_ptr<IPresentationVisitor> Narrator::Create_For_ClockBombTraverse(int, bool, bool,
                                                                             const SkillActivityRegistry&) {
  return nullptr;
}

// Only collects, and returns an empty routine as there is nothing to play. Skills invoked at S5B
// are left out. Clock bombs stand in a list of their own, which is read in addition at S2D.
Routine2Ptr Narrator::Presentation(Step step, RoutingVisitor& routing, ModelVisitor&, IPresentationVisitor&) {
  constexpr Step EndOfFlippedSkills = Step::S5B;
  if (step != EndOfFlippedSkills) {
    for (const SkillPtr& skill : routing.Invoked(step)) Fired(*skill);
  }
  if (step == Step::S2D) {
    for (const SkillPtr& bomb : routing.Invoked_2D_Clockbomb) Fired(*bomb);
  }
  return Routine2::Empty();
}

// A skill equal to one already noted in this turn is dropped, so one that is invoked at several
// steps counts once. The list shares ownership, which keeps the skill alive until the turn is
// told; for that the skill must itself be held by a shared_ptr.
void Narrator::Fired(const Skill& skill) {
  const bool isKnown = std::ranges::any_of(fired_, [&](const SkillPtr& other) { return *other == skill; });
  if (!isKnown && !skill.IsNull()) fired_.push_back(std::const_pointer_cast<Skill>(skill.shared_from_this()));
}

// "Hex, Strike x2"
std::string Narrator::FiredNames(Region side, bool isOwn) const {
  std::vector<std::pair<std::string, int>> counted;
  for (const SkillPtr& skill : fired_) {
    // Keeps the skills of `side` if isOwn is true and those of the other side if it is false.
    if ((skill->Region() == side) != isOwn) continue;
    const std::string& name = skill->Name().empty() ? skill->Id() : skill->Name();
    // A vector with a search, and not a map, keeps the names in the order in which they first
    // fired.
    const auto known = std::ranges::find(counted, name, &std::pair<std::string, int>::first);
    if (known == counted.end()) {
      counted.emplace_back(name, 1);
    } else {
      ++known->second;
    }
  }
  std::vector<std::string> names;
  for (const auto& [name, count] : counted) names.push_back(count == 1 ? name : name + " x" + NumberText(count));
  return Join(names, ", ");
}

// Odd turns are BLACK's and even ones WHITE's, so turn_ must keep step with the battle. The record
// is cleared and hpBefore_ renewed only after the printing, because FiredNames and HPLine still
// need the old values.
void Narrator::TurnEnded() {
  const Region side = turn_ % 2 != 0 ? Region::BLACK : Region::WHITE;
  Print(Format("Turn {0}: {1} {2} {3}.", {NumberText(turn_), Symbol(side), SideName(*battle_, side), move_}));
  for (const bool isOwn : {true, false}) {
    const std::string names = FiredNames(side, isOwn);
    if (!names.empty()) Print((isOwn ? "  Skills: " : "  The other side's: ") + names);
  }
  Print("");
  TellSituation();
  fired_.clear();
  ++turn_;
  hpBefore_ = {battle_->PlayersDeck->CurrentHP, battle_->OpponentsDeck->CurrentHP};
}

void Narrator::TellSituation() {
  const BattleDeck &player = *battle_->PlayersDeck, &enemy = *battle_->OpponentsDeck;
  // One text for each board row, printed to its right: the player's two lines, a gap, then the
  // enemy's. The blank in "enemy " brings both bars to the same column.
  const std::string beside[GameBoardModel::ROWS] = {HPLine(player, "player", hpBefore_[0]), HandLine(player), "",
                                                    HPLine(enemy, "enemy ", hpBefore_[1]),  HandLine(enemy),  ""};
  // The letters are fixed for six columns; each stands above its cells, since a row begins with
  // two blanks, its number and a blank.
  Print("    A B C D E F");
  for (int row = 0; row < GameBoardModel::ROWS; ++row) {
    std::string line = "  " + NumberText(row + 1);
    for (int column = 0; column < GameBoardModel::COLS; ++column) {
      line += " " + Symbol(battle_->Board().GetCellByLocation({column, row}));
    }
    Print(beside[row].empty() ? line : line + "    " + beside[row]);
  }
  Print("");
}

}  // namespace game
