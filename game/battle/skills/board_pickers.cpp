// Choices of cells and skills on the board.
#include <algorithm>

#include "game/battle/board/board.h"
#include "game/battle/board/flip_counter.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/board_area.h"
#include "game/battle/skills/element_table.h"
#include "game/battle/skills/method_kinds.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/seeded_order.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Some of them in the order of chance, or all as they are for -1.
CellList ChooseCells(const ModelVisitor& mVisitor, const Skill& skill, CellList cells, int amount) {
  // Must precede the next test, which would take -1 for an amount that chooses nothing.
  if (amount == -1) return cells;
  if (amount <= 0) return {};
  // The seed is asked for by uqid and by primary or secondary, so that the two skills of a card
  // can be told apart.
  return ChooseSeeded(mVisitor.GetRandomSeed(skill.UqId(), skill.IsPrimary()).Seed, cells, amount);
}

// Does not test for emptiness itself: the caller passes the cells that may be chosen. Without an
// "absl" it takes one.
struct EmptyCellPicker final : CalcMethod {
  explicit EmptyCellPicker(const JsonNode& param) : amount(Parse("absl", param, 1)) {}

  using CalcMethod::Cells;
  CellList Cells(CellList cells, const RandomSeed* seed) const override {
    if (amount == -1) return cells;
    // The amount is raised to 0 before it becomes unsigned; otherwise -2 would turn into a huge
    // number and min would take all cells. With 3 cells an amount of 5 gives 3.
    const std::size_t wanted = std::min<std::size_t>(std::max(amount, 0), cells.size());
    // Without a seed the choice is not left to chance: the first cells of the list are kept.
    if (seed && wanted > 0) return ChooseSeeded(seed->Seed, cells, wanted);
    cells.resize(wanted);
    return cells;
  }

  int amount;
};

// --- pieces

// What a category means.
Tribe Pick2_to_Tribe(PiecePickerType category) {
  // Categories that name no tribe, such as ANY and CHARA, put no limit on it.
  switch (category) {
    case PiecePickerType::BLANK:
      return Tribe::UNKNOWN;
    case PiecePickerType::GOD:
      return Tribe::GOD;
    case PiecePickerType::DEMON:
      return Tribe::DEMON;
    case PiecePickerType::DRAGON:
      return Tribe::DRAGON;
    default:
      return Tribe::ALL;
  }
}

// Every category except ANY and BLANK asks for a piece with a card, including those by tribe and
// those that AdvancedPiecePicker narrows later.
PieceType Pick2_to_PieceType(PiecePickerType category) {
  return category == PiecePickerType::ANY     ? PieceType::ANY
         : category == PiecePickerType::BLANK ? PieceType::BLANK
                                              : PieceType::CHARA;
}

// Pieces by side, kind and whether the placement flipped them.
class PiecePicker : public CalcMethod {
 public:
  // The defaults choose nothing: an unknown "pick" has no candidates, and a missing "piece_long"
  // means an amount of 0. Since "piece_type" falls back to BLANK, a "tribe" has an effect only
  // together with the type CHARA.
  explicit PiecePicker(const JsonNode& param)
      : PiecePicker(param, Parse("pick", param, PickType::UNKNOWN), Parse("tribe", param, Tribe::ALL),
                    Parse("piece_type", param, PieceType::BLANK),
                    Parse("count_phase", param, CountPhaseType::AFTER_FLIPPED)) {
    amount_ = Parse("piece_long", param, 0);
  }

  using CalcMethod::Cells;
  CellList Cells(ModelVisitor& mVisitor, const Skill& skill, const CellList& exceptions) const override {
    return ChooseCells(mVisitor, skill, Candidates(mVisitor, target_, exceptions), amount_);
  }

 protected:
  // For subclasses that derive the criteria from other settings; only "target" is still read from
  // the parameters here.
  PiecePicker(const JsonNode& param, PickType pick, Tribe tribe, PieceType pieceType, CountPhaseType countPhase)
      : target_(Parse("target", param, SkillTarget::SELF)),
        pick_(pick),
        tribe_(tribe),
        pieceType_(pieceType),
        countPhase_(countPhase) {}

  // The side is an argument, though target_ holds one, because AdvancedPiecePicker may ask for the
  // reverse.
  CellList Candidates(const ModelVisitor& mVisitor, SkillTarget target, const CellList& exceptions) const {
    CellList result;
    if (pick_ == PickType::UNKNOWN) return result;
    // SELF is the side whose turn it is, not the owner of the skill, unlike in FetchTraps and
    // FetchSkills below. Any target other than SELF and ENEMY means both sides.
    const Region turn = mVisitor.TurnRegion;
    const Region side = target == SkillTarget::SELF    ? turn
                        : target == SkillTarget::ENEMY ? BattleUtils::Invert(turn)
                                                       : Region::BOTH;
    auto use = [&](const GameBoardCellModel& cell) {
      if (cell.IsEmpty() || (side != Region::BOTH && cell.Region() != side) || !IsOfKind(cell)) return;
      // FLIP wants the flipped pieces and every other value except ANY the rest. For BOARD a
      // flipped piece compares true with false, differs, and is left out.
      if (pick_ != PickType::ANY && mVisitor.IsFlippedLocation(cell.Location()) != (pick_ == PickType::FLIP)) return;
      // Exceptions are compared by value, not by address, as the candidates may come from the list
      // kept before the placement and the exceptions from the board.
      if (std::ranges::none_of(exceptions, [&](const GameBoardCellModel* other) { return *other == cell; }))
        result.push_back(&cell);
    };
    // Side and kind are read from the chosen list, so any phase but AFTER_FLIPPED judges pieces by
    // their state before the placement. The result points into that list and holds no copies.
    if (countPhase_ == CountPhaseType::AFTER_FLIPPED)
      std::ranges::for_each(mVisitor.Board.AllCells(), use);
    else
      std::ranges::for_each(mVisitor.FilledCell_BeforePutPiece, use);
    return result;
  }

  SkillTarget target_;

 private:
  // The tribe counts only for pieces with a card; BLANK means a piece without one, as empty cells
  // were dropped before.
  bool IsOfKind(const GameBoardCellModel& cell) const {
    if (pieceType_ == PieceType::ANY) return true;
    if (pieceType_ == PieceType::BLANK) return !cell.HasCard();
    return cell.HasCard() && (tribe_ == Tribe::ALL || cell.CardTribe() == tribe_);
  }

  PickType pick_;
  // The public constructor replaces this value; AdvancedPiecePicker has an amount of its own and
  // does not use this one.
  int amount_ = -1;
  Tribe tribe_;
  PieceType pieceType_;
  CountPhaseType countPhase_;
};

// A side's pieces of one category, as they were before the placement and without those that it flipped.
class AdvancedPiecePicker final : public PiecePicker {
 public:
  // Delegates so that the category is parsed once and can supply the arguments of the base class.
  explicit AdvancedPiecePicker(const JsonNode& param)
      : AdvancedPiecePicker(param, Parse("pick2", param, PiecePickerType::ANY)) {}

  using PiecePicker::Cells;
  CellList Cells(ModelVisitor& mVisitor, const Skill& skill, const SkillList& targetSkills,
                 const CellList& exceptions) const override {
    const SkillTarget target = isReverseTarget_ ? SkillUtils::InvertSkillTarget(target_) : target_;
    CellList cells = Candidates(mVisitor, target, exceptions);
    // Keeps a piece if one of the target skills lies on its cell, is neither dead nor prevented,
    // and is a trap, a life time clock or a clock bomb. With no target skills nothing remains.
    if (category_ == PiecePickerType::CLOCK_SKILL_CHARA) {
      std::erase_if(cells, [&](const GameBoardCellModel* cell) {
        return std::ranges::none_of(targetSkills, [&](const SkillPtr& other) {
          return mVisitor.IsLocationAt(cell->Location(), *other) && !mVisitor.IsDead(*other) &&
                 !mVisitor.IsPrevented(*other) &&
                 (other->IsTrap() || SkillUtils::IsLifeTimeClockSkill(*other) || SkillUtils::IsClockBombSkill(*other));
        });
      });
    } else if (category_ == PiecePickerType::PLACED_PREVIOUS) {
      const bool isPlayers = skill.Region() == mVisitor.PlayersRegion;
      // The last placement of the side opposed to the skill's owner. Before any placement this is
      // empty, which differs from every location, so that all cells are erased.
      const std::optional<Location> last =
          mVisitor.FlipCounter.LastPlacedLocation(isPlayers ? PlayerType::OPPONENT : PlayerType::PLAYER);
      std::erase_if(cells, [&](const GameBoardCellModel* cell) { return last != cell->Location(); });
    }
    return ChooseCells(mVisitor, skill, std::move(cells), amount_);
  }

 private:
  // BOARD and TURN_START together give the pieces that stood before the placement and were not
  // flipped by it. Unlike "piece_long" in the base class, a missing "piece_long2" means all of
  // them.
  AdvancedPiecePicker(const JsonNode& param, PiecePickerType category)
      : PiecePicker(param, PickType::BOARD, Pick2_to_Tribe(category), Pick2_to_PieceType(category),
                    CountPhaseType::TURN_START),
        category_(category),
        amount_(Parse("piece_long2", param, -1)),
        isReverseTarget_(Parse("is_reverse_target", param, false)) {}

  PiecePickerType category_;
  int amount_;
  bool isReverseTarget_;
};

// The pieces that ByPiecesOnBoard counts, or some of them.
class AdvancedBoardPiecePicker final : public ByPiecesOnBoard {
 public:
  explicit AdvancedBoardPiecePicker(const JsonNode& param)
      : ByPiecesOnBoard(param), amount_(Parse("piece_long2", param, -1)) {
    // These settings replace what the base class took from the same parameters, so they have to be
    // made in the body, after its constructor.
    const PiecePickerType category = Parse("pick2", param, PiecePickerType::ANY);
    tribe_ = Pick2_to_Tribe(category);
    onlyCountChara_ = category == PiecePickerType::CHARA;
    countPhase_ = Parse("count_phase", param, CountPhaseType::SKILL_INVOKING);
  }

  using CalcMethod::Cells;
  CellList Cells(ModelVisitor& mVisitor, const Skill& skill, const CellList&) const override {
    return ChooseCells(mVisitor, skill, FilterCells(mVisitor), amount_);
  }

 private:
  int amount_;
};

// --- the half or ring of the board that has its turn; they change every two turns

CellList CellsOfTurn(CellPatternPair halves, CellList cells, const ModelVisitor& mVisitor) {
  // Turns 1 and 2 give 1, which is odd; turns 3 and 4 give 2, which is even; turn 5 gives 3. For
  // RIGHT_LEFT this means right, right, left, left, right.
  const bool isEven = (mVisitor.TurnCount + 1) / 2 % 2 == 0;
  const CellPattern pattern = SingleByOddEven(halves, isEven);
  // Without a pair of halves the pattern is NONE and the cells stay unfiltered.
  if (pattern != CellPattern::NONE)
    std::erase_if(cells, [&](const GameBoardCellModel* cell) { return !IsInArea(cell->Location(), pattern); });
  return cells;
}

struct OddEvenCellPicker final : CalcMethod {
  explicit OddEvenCellPicker(const JsonNode& param) : halves(Parse("odd_even", param, CellPatternPair::NONE)) {}

  using CalcMethod::Cells;
  // Takes every cell in the area, whether a piece lies on it or not.
  CellList Cells(ModelVisitor& mVisitor, const Skill&, const CellList&) const override {
    CellList all;
    for (const GameBoardCellModel& cell : mVisitor.Board.AllCells()) all.push_back(&cell);
    return CellsOfTurn(halves, std::move(all), mVisitor);
  }

  CellPatternPair halves;
};

// --- traps

class FetchTraps final : public CalcMethod {
 public:
  // Without a "target" no trap is found. Any "trap_status" other than TRAPPING asks for the traps
  // that are not active.
  explicit FetchTraps(const JsonNode& param)
      : target_(Parse("target", param, SkillTarget::UNKNOWN)),
        amount_(ParseFirst({"piece_long2", "piece_long3"}, param, 0)),
        isTrapping_(Parse("trap_status", param, TrapComboStatus::TRAPPING) == TrapComboStatus::TRAPPING) {}

  // Of the traps of one uqid the first.
  SkillList Skills(ModelVisitor& mVisitor, const Skill& skill, const SkillList& targetSkills) const override {
    SkillList traps;
    if (target_ == SkillTarget::UNKNOWN) return traps;
    // Sides are seen from the skill's owner, so the result does not depend on whose turn it is.
    const Region owner = skill.Region();
    const Region side = target_ == SkillTarget::SELF ? owner : BattleUtils::Invert(owner);
    for (const SkillPtr& trap : targetSkills) {
      // Null entries are skipped, as are life time watchers and traps without a place on the
      // board. The search for an equal uqid comes last, being the only test that runs through the
      // traps found so far.
      if (trap && trap->IsTrap() && !SkillUtils::IsLifeTimeWatcherSkill(*trap) &&
          (target_ == SkillTarget::BOTH || trap->Region() == side) && mVisitor.HasLocation(*trap) &&
          mVisitor.TrapComboStatusManager.IsActiveTrap(trap->UqId()) == isTrapping_ &&
          std::ranges::none_of(traps, [&](const SkillPtr& other) { return other->UqId() == trap->UqId(); })) {
        traps.push_back(trap);
      }
    }
    return SkillUtils::GetRandomElements(mVisitor.GetRandomSeed(skill.UqId(), skill.IsPrimary()).Seed, traps, amount_);
  }

 private:
  SkillTarget target_;
  int amount_;
  bool isTrapping_;
};

constexpr MethodClass BOARD_PICKER_TABLE[] = {
    MethodNamed<PiecePicker>("PiecePicker"),
    MethodNamed<AdvancedPiecePicker>("AdvancedPiecePicker"),
    MethodNamed<AdvancedBoardPiecePicker>("AdvancedBoardPiecePicker"),
    MethodNamed<EmptyCellPicker>("EmptyCellPicker"),
    MethodNamed<OddEvenCellPicker>("OddEvenCellPicker"),
    MethodNamed<ByOddEvenPieces>("ByOddEvenPieces"),
    MethodNamed<FetchSkills>("FetchSkills"),
    MethodNamed<FetchTraps>("FetchTraps"),
};

}  // namespace

// The table has static storage, so the span stays valid for the whole run.
std::span<const MethodClass> BoardPickers() {
  return BOARD_PICKER_TABLE;
}

// Both parts read the same parameters: the picker its category and amount, this class its halves.
// The name must stay the one in the table above.
ByOddEvenPieces::ByOddEvenPieces(const JsonNode& param)
    : pieces_(SkillFactory::Method("AdvancedBoardPiecePicker", param)),
      halves_(Parse("odd_even", param, CellPatternPair::NONE)) {}

// The amount is applied before the area: if "piece_long2" is 2 and one of the two chosen pieces
// lies outside the current half, one cell is left.
CellList ByOddEvenPieces::GetTargetCells(ModelVisitor& mVisitor, const Skill& skill) const {
  return CellsOfTurn(halves_, pieces_->Cells(mVisitor, skill, {}), mVisitor);
}

Decimal ByOddEvenPieces::Value(ModelVisitor& mVisitor, const Skill& skill) const {
  return GetTargetCells(mVisitor, skill).size();
}

// --- FetchSkills

FetchSkills::FetchSkills(const JsonNode& param)
    : filter_(param),
      amount_(ParseFirst({"piece_long2", "absl", "piece_long3"}, param, 1)),
      target_(Parse("target", param, SkillTarget::SELF)),
      tribe_(Parse("tribe_filter", param, Tribe::ALL)) {}

// The amount comes from the caller here, not from amount_. The definition's filter runs first,
// then side and tribe, and chance decides among what is left.
SkillList FetchSkills::Skills(ModelVisitor& mVisitor, const Skill& skill, const SkillList& targetSkills,
                              int amount) const {
  // Any target other than SELF, thus also BOTH, gives the opponent's side, but for BOTH the side
  // is not compared below.
  const Region side = target_ == SkillTarget::SELF ? skill.Region() : BattleUtils::Invert(skill.Region());
  SkillList candidates = filter_.Filter(targetSkills, mVisitor);
  std::erase_if(candidates, [&](const SkillPtr& other) {
    return (target_ != SkillTarget::BOTH && other->Region() != side) ||
           (tribe_ != Tribe::ALL &&
            std::ranges::none_of(mVisitor.Board.AllCells(), [&](const GameBoardCellModel& cell) {
              // A skill has no tribe itself; it takes that of a card on the board that holds it as
              // primary or secondary skill. With a tribe filter, skills whose card is not on the
              // board therefore drop out.
              if (!cell.HasCard() || cell.CardTribe() != tribe_) return false;
              const BattleCard& card = *cell.Card();
              return (card.Skill_Primary && SkillUtils::IsSameSkill(*other, *card.Skill_Primary)) ||
                     (card.Skill_Secondary && SkillUtils::IsSameSkill(*other, *card.Skill_Secondary));
            }));
  });
  return SkillUtils::GetRandomElements(mVisitor.GetRandomSeed(skill.UqId(), skill.IsPrimary()).Seed, candidates,
                                       amount);
}

}  // namespace game
