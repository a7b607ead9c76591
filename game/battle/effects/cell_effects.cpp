// Effects on cells: special cells, fire walls and ice; also waves and confusion.
#include "engine/base/json.h"
#include "game/battle/board/board.h"
#include "game/battle/board/cell_filter.h"
#include "game/battle/board/cell_modify_registroy.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/battles/cell_kind.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

using SkillParamParser::Parse;

// Takes the address of each cell as the loop passes it, so the range that the board hands out must
// hold lasting cells, not temporaries.
CellList AllCells(const GameBoardModel& board) {
  CellList cells;
  for (const GameBoardCellModel& cell : board.AllCells()) cells.push_back(&cell);
  return cells;
}

// Turns cells into special ones, or back. The board changes when the action is over.
class CellModifier final : public SkillEffect {
 public:
  explicit CellModifier(const JsonNode& param) : filter_(param), modifyTo_(KindIn(param)) {}

  SkillType Type() const override { return SkillType::CELL_MODIFY; }

  // The steps narrow one list: first the cells that are open, then those the filter lets through,
  // then those the method picks. Closed cells have to go before the method picks, or a method that
  // takes a limited number could spend a pick on a cell that can't change.
  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    CellList cells = AllCells(mVisitor.Board);
    std::erase_if(cells, [&](const GameBoardCellModel* cell) { return !IsOpen(*cell, skill->Region(), mVisitor); });
    cells = filter_.Filter(std::move(cells), skill->Region(), mVisitor.GetSkillLocation(*skill), mVisitor.Board);

    // One seed, made from the skill's UqId and its primary flag, serves both the pick of the cells
    // and the choice of their final kind.
    const RandomSeed seed = mVisitor.GetRandomSeed(skill->UqId(), skill->IsPrimary());
    for (const GameBoardCellModel* cell : method.Cells(std::move(cells), &seed)) {
      // The final kind is worked out for each cell by itself. A cell for which there is none stays
      // as it is, though the method picked it.
      const auto kind = modifyTo_.GetFinalCellKind(cell->Facts(), skill->Region(), seed);
      if (kind) Modify(*skill, cell->Location(), *kind, mVisitor);
    }
  }

 private:
  // An empty cell_to counts as "empty", so a skill that names no kind clears cells.
  static CellKind KindIn(const JsonNode& param) {
    const std::string_view to = param["var"]["cell_to"].Value();
    return BattleCampaign::CellKindOf(to.empty() ? "empty" : to);
  }

  // A special cell is only made of an empty one that is not of that kind already.
  bool IsOpen(const GameBoardCellModel& cell, Region skillRegion, const ModelVisitor& mVisitor) const {
    // A cell with a modification already registered is closed to further ones, whatever kind they
    // would make, so the first one stands.
    if (mVisitor.CellModifyRegistroy.ContainsCell(cell.Location())) return false;
    // Kinds that pass this test skip the checks below, so occupied cells and holes are open to
    // them too.
    if (modifyTo_.Has(CellKind::IsEmpty | CellKind::IsAny)) return true;
    return cell.IsEmpty() && !cell.IsHole() && !modifyTo_.IsMatch(cell.Facts(), skillRegion);
  }

  // Special kinds are tested first, so a kind that also carries IsEmpty is still registered as a
  // special cell. A kind with neither flag registers nothing.
  static void Modify(const Skill& skill, Location cell, const CellKind& kind, ModelVisitor& mVisitor) {
    if (kind.Has(CellKind::SpecialKinds)) {
      // The owner is relative to the skill's side: self-only gives that side, enemy-only the
      // inverted one, and a kind with neither flag belongs to BOTH. If a kind had both flags,
      // self-only would win.
      const Region owner = kind.Has(CellKind::IsSelfOnly)    ? skill.Region()
                           : kind.Has(CellKind::IsEnemyOnly) ? BattleUtils::Invert(skill.Region())
                                                             : Region::BOTH;
      mVisitor.CellModifyRegistroy.RegisterModification(skill, cell, SpecialCell::Create(kind), owner);
    } else if (kind.Has(CellKind::IsEmpty)) {
      mVisitor.CellModifyRegistroy.RegisterModification(skill, cell);
    }
  }

  CellFilter filter_;
  CellKind modifyTo_;
};

// Heats cells against the other side, whose pieces there burn in later turns.
class FireWall final : public SkillEffect {
 public:
  // The damage table is indexed by heat level, with 0 for no heat. Values of 1, 2 and 3 for low,
  // medium and high give {0, 1, 2, 3}; a level that the parameters leave out does 0 damage.
  explicit FireWall(const JsonNode& param)
      : damage_{0, Parse<int>("heat_low", param, 0), Parse<int>("heat_medium", param, 0),
                Parse<int>("heat_high", param, 0)},
        rate_(Parse<HeatRate>("heat_rate", param, HeatRate::NONE)),
        filter_(param) {}

  SkillType Type() const override { return SkillType::FIRE_WALL; }
  EffectParameters Parameters() const override { return {.Pattern = filter_.Pattern(), .Heat = rate_}; }
  const std::array<int, 4>& Damage() const { return damage_; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    // The method is recognised by its name, not its class. With any other method the wall heats
    // nothing.
    if (method.Name() != "EmptyCellPicker") return;
    CellList cells =
        filter_.Filter(AllCells(mVisitor.Board), skill->Region(), mVisitor.GetSkillLocation(*skill), mVisitor.Board);
    // The picker chooses among the filtered cells without a seed, unlike in CellModifier.
    for (const GameBoardCellModel* cell : method.Cells(std::move(cells), nullptr)) {
      // The picked cells are const, so the one to change is fetched again by its location. The
      // region passed is the inverted one: heat is aimed at the side that didn't play the skill.
      mVisitor.Board.GetCellByLocation(cell->Location())
          .AddHeat(skill->UqId(), rate_, BattleUtils::Invert(skill->Region()));
    }
  }

 private:
  std::array<int, 4> damage_;
  HeatRate rate_;
  CellFilter filter_;
};

class Ice final : public SkillEffect {
 public:
  explicit Ice(const JsonNode& param) : turn_(Parse<int>("turn", param, 0)) {}

  SkillType Type() const override { return SkillType::ICE; }
  EffectParameters Parameters() const override { return {.Turns = turn_}; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    // The method gets all skills of the state machine and picks the cells itself; no filter
    // narrows them first. Each picked cell gets the same number of turns, which is 0 if the
    // parameters have no "turn".
    for (const GameBoardCellModel* cell : method.Cells(mVisitor, *skill, stateMachine.AllSkills, {})) {
      mVisitor.SkillLocationRegistry.SetIce(mVisitor, stateMachine, cell->Location(), skill->Region(), turn_);
    }
  }

 private:
  int turn_;
};

class Wave final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::WAVE; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    // The value is turned into a whole number before it is dealt, so the opponent takes an integer
    // amount of damage.
    mVisitor.WaveDMGToOpponent(*skill, method.Value(mVisitor, *skill).ToInt());
  }
};

// Whoever plays a confused card places it at random.
class Confusion final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::CONFUSION; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    // Only a BackStagePicker can offer cards here; with another method the skill does nothing.
    const auto* picker = dynamic_cast<const BackStagePicker*>(&method);
    if (!picker) return;
    ConfusionRegistry& confusion = mVisitor.Registries.ConfusionRegistry;
    BattleCardList confused = picker->Entries(mVisitor, *skill);
    // Cards that can't be confused are dropped before the picker makes its choice, so they take up
    // none of its picks.
    std::erase_if(confused, [&](const BattleCardPtr& card) { return !confusion.IsConfusing(card->UqId); });
    for (const BattleCardPtr& card : picker->Cards(mVisitor, *skill, confused)) confusion.Register(card->UqId);
  }
};

}  // namespace

// Accepts null and effects of other types, and leaves the visitor as it was for them. A simulation
// doesn't write the table either. Otherwise the wall's damage table replaces the one noted before,
// so the last wall counts.
void NoteHeatDamage(const SkillEffect* effect, ModelVisitor& mVisitor) {
  if (!effect || effect->Type() != SkillType::FIRE_WALL || mVisitor.IsSimulation()) return;
  if (const auto* wall = dynamic_cast<const FireWall*>(effect)) mVisitor.HeatDamage = wall->Damage();
}

std::span<const EffectClass> CellEffects() {
  // The rows are static because the returned span only points to them and has to stay valid after
  // the call.
  static constexpr EffectClass Rows[] = {
      EffectNamed<CellModifier>("CellModifier"),
      EffectNamed<FireWall>("FireWall"),
      EffectNamed<Ice>("Ice"),
      EffectNamed<Wave>("Wave"),
      EffectNamed<Confusion>("Confusion"),
  };
  return Rows;
}

}  // namespace game
