// Amounts that count: pieces, flips, wedges, mana, traps, curses, barriers.
#include <algorithm>
#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/battle/board/board.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/element_table.h"
#include "game/battle/skills/method_kinds.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/skills/wedge_count.h"
#include "game/battle/states/barrier_service.h"
#include "game/battle/states/curse_extractor.h"
#include "game/battle/states/mana_registry.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/battle/states/wedge_registry.h"
#include "game/definitions/cards/card.h"

namespace game {

// --- pieces on the board

ByPiecesOnBoard::ByPiecesOnBoard(const JsonNode& param)
    : target_(Parse("target", param, SkillTarget::SELF)),
      tribe_(Parse("tribe", param, Tribe::ALL)),
      countPhase_(Parse("count_phase", param, CountPhaseType::AFTER_FLIPPED)),
      onlyCountChara_(Parse("onlyCountChara", param, false)) {}

// The result points into the board or into its cells kept from the turn start, so it must not
// outlive them.
CellList ByPiecesOnBoard::FilterCells(const ModelVisitor& mVisitor) const {
  const Region turn = mVisitor.TurnRegion;
  // Sides are seen from the turn, not from the owner of a skill. For BOTH this value is not used.
  const Region side = target_ == SkillTarget::SELF ? turn : BattleUtils::Invert(turn);
  CellList result;
  auto use = [&](const GameBoardCellModel& cell) {
    // BOTH takes a filled cell of either side. The two tribe filters add up: onlyCountChara drops
    // cells whose tribe is UNKNOWN, and a tribe other than ALL keeps its own cells alone.
    if ((target_ == SkillTarget::BOTH ? !cell.IsEmpty() : cell.Region() == side) &&
        (!onlyCountChara_ || cell.CardTribe() != Tribe::UNKNOWN) &&
        (tribe_ == Tribe::ALL || cell.CardTribe() == tribe_)) {
      result.push_back(&cell);
    }
  };
  // These two phases read the cells that were filled when the turn began, so flips made since then
  // do not change the sides counted. Other phases, the default AFTER_FLIPPED among them, read the
  // board as it is now.
  if (countPhase_ == CountPhaseType::TURN_START || countPhase_ == CountPhaseType::SKILL_INVOKING) {
    for (const GameBoardCellModel& cell : mVisitor.Board.FilledCells_AtTurnStart) use(cell);
    // The piece placed this turn is not among the cells from the turn start, so it is added by
    // hand. With 5 matching pieces at the start and a matching new one, TURN_START finds 5 and
    // SKILL_INVOKING 6. Without flip lines, or without a head in them, nothing is added.
    const bool withPlaced = countPhase_ == CountPhaseType::SKILL_INVOKING && mVisitor.FLines && mVisitor.FLines->Head();
    if (withPlaced) use(*mVisitor.FLines->Head());
  } else {
    for (const GameBoardCellModel& cell : mVisitor.Board.AllCells()) use(cell);
  }
  return result;
}

Decimal ByPiecesOnBoard::Value(ModelVisitor& mVisitor) const {
  return FilterCells(mVisitor).size();
}

ByTotalPieces::ByTotalPieces(const JsonNode& param) : target_(SkillTarget::UNKNOWN) {
  // Without this node the target stays UNKNOWN, and Value answers 0 instead of falling back to
  // SELF as ByPiecesOnBoard does.
  const JsonNode& node = param["var"]["target"];
  if (node != nullptr) target_ = SkillUtils::ToEnum<SkillTarget>(node);
}

Decimal ByTotalPieces::Value(ModelVisitor& mVisitor) const {
  if (target_ == SkillTarget::UNKNOWN) return 0;
  const Region turn = mVisitor.TurnRegion;
  const Region side = target_ == SkillTarget::SELF ? turn : BattleUtils::Invert(turn);
  // Counts on the current board, with no filter for tribe or phase. With 4 pieces on the turn's
  // side and 3 on the other, SELF gives 4, ENEMY 3 and BOTH 7.
  return std::ranges::count_if(mVisitor.Board.AllCells(), [&](const GameBoardCellModel& cell) {
    return target_ == SkillTarget::BOTH ? !cell.IsEmpty() : cell.Region() == side;
  });
}

// --- wedges

WedgeCount::WedgeCount(const JsonNode& param)
    : target_(Parse("target", param, SkillTarget::SELF)),
      phase_(Parse("count_phase", param, CountPhaseType::TURN_START)) {}

// The default phase reads the wedges as they were before the piece was put, so a wedge made by
// this placement is left out. With another phase the registry's present wedges are counted.
int WedgeCount::Count(const ModelVisitor& mVisitor) const {
  const auto& wedges = phase_ == CountPhaseType::TURN_START ? mVisitor.WedgeInfos_BeforePutPiece
                                                            : mVisitor.Registries.WedgeRegistry.WedgeInfos();
  const Region turn = mVisitor.TurnRegion;
  const Region side = target_ == SkillTarget::SELF ? turn : BattleUtils::Invert(turn);
  // Anything other than SELF or ENEMY, UNKNOWN included, counts the wedges of both sides.
  const bool isOfOneSide = target_ == SkillTarget::SELF || target_ == SkillTarget::ENEMY;
  return static_cast<int>(
      std::ranges::count_if(wedges, [&](const WedgeInfo& wedge) { return !isOfOneSide || wedge.Region == side; }));
}

namespace {

constexpr Decimal NO_LIMIT = 79228162514264337593543950335_d;  // the largest there is

// A count becomes an amount that grows with it up to a limit.
struct Growth {
  // With none of the three parameters given, the amount equals the count.
  explicit Growth(const JsonNode& param)
      : coefficient(Parse<Decimal>("coefficient", param, 1)),
        least(Parse<Decimal>("calc_min", param, 0)),
        most(Parse<Decimal>("calc_max", param, NO_LIMIT)) {}

  // The least amount is a base that is added, not a floor, and the limit cuts the finished sum.
  // With coefficient 2, calc_min 10 and calc_max 15, a count of 2 gives 14, and a count of 3 gives
  // 16, cut to 15.
  Decimal Of(const Decimal& count) const { return std::min(coefficient * count + least, most); }
  // Gives a pointer to the field itself so that its value can be replaced; an unknown name gives
  // null. The names carry a leading underscore that the parameter keys lack.
  Decimal* Input(std::string_view name) {
    return name == "_coefficient" ? &coefficient : name == "_calc_min" ? &least : name == "_calc_max" ? &most : nullptr;
  }

  Decimal coefficient;
  Decimal least;
  Decimal most;
};

// What Whisper counts.
NAMED_ENUM(CellStatus, ANY = 0, BURNING = 1, ADVANCED = 2);

struct Whisper final : Piped<Whisper, CalcMethod> {
  explicit Whisper(const JsonNode& param) : growth(param) {
    const CellStatus status = Parse("cell_status", param, CellStatus::ANY);
    // Set before the method is chosen, because the choice below reads it. Value reads it again to
    // know whether the method has to be asked for cells or for an amount.
    pickCells = status == CellStatus::ADVANCED;
    // The chosen method gets the same parameters, so it reads its own keys, such as target and
    // tribe, from the node that also holds the growth.
    countMethod = SkillFactory::Method(status == CellStatus::BURNING ? "ByBurningChara"
                                       : pickCells                   ? "AdvancedBoardPiecePicker"
                                                                     : "ByPiecesOnBoard",
                                       param);
  }

  // A null skill stands in, since picking cells needs a skill to be passed.
  Decimal Value(ModelVisitor& mVisitor) const override { return Value(mVisitor, *SkillFactory::CreateNullSkill()); }
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    // A count handed in by a pipe wins over counting. The test is against -1, so that a handed-in
    // 0 is still used as a count and gives the least amount, unless the limit is lower.
    return growth.Of(amount > -1 ? amount
                     : pickCells ? Decimal(countMethod->Cells(mVisitor, skill, {}).size())
                                 : countMethod->Value(mVisitor));
  }
  // "amount" replaces the count; other names are looked up in the growth.
  Decimal* Input(std::string_view name) { return name == "amount" ? &amount : growth.Input(name); }

  Growth growth;
  bool pickCells;
  CalcMethodPtr countMethod;
  Decimal amount = -1;  // a count that a pipe hands in
};

struct WedgeWhisper final : Piped<WedgeWhisper, ActionValue> {
  explicit WedgeWhisper(const JsonNode& param) : growth(param), wedges(param) {}
  // With coefficient 50, no other growth parameter and 3 wedges counted, this gives 150.
  Decimal Value(ModelVisitor& mVisitor) const override { return growth.Of(wedges.Count(mVisitor)); }
  // A pipe can replace the factors of the growth here but not the count, which has no input name.
  Decimal* Input(std::string_view name) { return growth.Input(name); }

  Growth growth;
  WedgeCount wedges;
};

struct ByWedgeCount final : CalcMethod {
  explicit ByWedgeCount(const JsonNode&) {}
  // Needs the skill, because the registry is asked about that skill's consumption. The forms
  // without a skill keep the base's answer.
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    return mVisitor.Registries.WedgeRegistry.GetConsumeInfo(skill);
  }
};

struct ByWedgeCountAtTurn final : CalcMethod {
  explicit ByWedgeCountAtTurn(const JsonNode&) {}
  // The skill is ignored: the registry's total is taken, whichever skill asks.
  Decimal Value(ModelVisitor& mVisitor, const Skill&) const override {
    return mVisitor.Registries.WedgeRegistry.GetTotalConsumptionCount();
  }
};

// --- flips and pieces that burn or are cursed

struct ByFlip final : Piped<ByFlip, ActionValue> {
  explicit ByFlip(const JsonNode& param) : value(ReadFixed(param)) {}

  Decimal Value(ModelVisitor& mVisitor) const override {
    // The fixed value is paid once per flip: 3 flips with a value of 200 give 600.
    if (mVisitor.FLines) return Decimal(mVisitor.FLines->Flips().size()) * value;
    // Flip lines may be absent in a pass. In another traverse their absence is logged, but the
    // answer is 0 there too, so the calculation goes on.
    if (!mVisitor.IsPassTraverse())
      CrashReportHelper::LogException(std::logic_error("flips is null, but it's not pass traverse."));
    return 0;
  }
  Decimal* Input(std::string_view name) { return name == "_value" ? &value : nullptr; }

  Decimal value;
};

// Both targets are seen from the side whose turn it is.
struct ByBurningChara final : CalcMethod {
  // By default this counts the pieces of the side whose turn it is that burn in the other side's
  // heat.
  explicit ByBurningChara(const JsonNode& param)
      : target(Parse("target", param, SkillTarget::SELF)),
        heatTarget(Parse("heat_target", param, SkillTarget::ENEMY)),
        tribe(Parse("tribe", param, Tribe::ALL)) {}

  Decimal Value(ModelVisitor& mVisitor) const override {
    // Heat has to come from one definite side, so BOTH is refused for it along with UNKNOWN.
    if (target == SkillTarget::UNKNOWN || heatTarget == SkillTarget::UNKNOWN || heatTarget == SkillTarget::BOTH)
      return 0;
    const Region turn = mVisitor.TurnRegion, other = BattleUtils::Invert(turn);
    const CellList burning =
        SkillUtils::GetBurningCell(mVisitor, heatTarget == SkillTarget::SELF ? turn : other,
                                   target == SkillTarget::SELF ? turn : other, SkillInvokeContext::TURN_END);
    // A burning cell may have no card. It is left out even for Tribe::ALL.
    return std::ranges::count_if(burning, [&](const GameBoardCellModel* cell) {
      return cell->HasCard() && (tribe == Tribe::ALL || cell->CardTribe() == tribe);
    });
  }

  SkillTarget target;
  SkillTarget heatTarget;
  Tribe tribe;
};

struct CursedPieceCount final : CalcMethod {
  explicit CursedPieceCount(const JsonNode& param) : target(Parse("target", param, SkillTarget::SELF)) {}

  Decimal Value(ModelVisitor& mVisitor) const override {
    // UNKNOWN has to leave here: it differs from both ENEMY and SELF, so the sum below would count
    // both lists.
    if (target == SkillTarget::UNKNOWN) return 0;
    const CursedPiecesInfo cursed = mVisitor.GetAllCursedPieces(nullptr);
    // Each test excludes the opposite target, so BOTH passes the two of them. With 2 cursed pieces
    // in the first list and 3 in the second, SELF gives 2, ENEMY 3 and BOTH 5.
    return (target != SkillTarget::ENEMY ? cursed.Result_self.size() : 0) +
           (target != SkillTarget::SELF ? cursed.Result_enemy.size() : 0);
  }

  SkillTarget target;
};

// --- traps

struct ByTrapCount final : CalcMethod {
  explicit ByTrapCount(const JsonNode& param) : counter(param) {}
  // The counter is given the side whose turn it is, not the side of a skill.
  Decimal Value(ModelVisitor& mVisitor) const override { return counter.Count(mVisitor.TurnRegion, mVisitor); }

  TrapCounter counter;
};

struct ByAvoidedTrapCount final : CalcMethod {
  explicit ByAvoidedTrapCount(const JsonNode&) {}
  // The list of avoided traps is asked for per skill, so the amount exists only in this form.
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    return mVisitor.GetAvoidedTraps(skill).size();
  }
};

struct ByRepairedTrapCount final : CalcMethod {
  explicit ByRepairedTrapCount(const JsonNode&) {}
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    return mVisitor.GetRepairedTraps(skill).size();
  }
};

// --- mana and barriers

struct ByManaCount final : CalcMethod {
  explicit ByManaCount(const JsonNode& param)
      : target(Parse("target", param, SkillTarget::ENEMY)), mana(Parse("mana", param, ManaColor::Both)) {}

  // The side is seen from the skill's owner, so the forms without a skill cannot be answered. They
  // raise an error, where the base class would quietly give 0.
  Decimal Value() const override { throw std::logic_error("Not support Value() in ByManaCount."); }
  Decimal Value(ModelVisitor&) const override {
    throw std::logic_error("Not support Value(ModelVisitor turnModel) in ByManaCount.");
  }
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    if (target == SkillTarget::UNKNOWN) return 0;
    // Unlike the counts of pieces and wedges, SELF stays the owner's side even in the opponent's
    // turn.
    const Region side = target == SkillTarget::SELF    ? skill.Region()
                        : target == SkillTarget::ENEMY ? BattleUtils::Invert(skill.Region())
                                                       : Region::BOTH;
    return mVisitor.Registries.ManaRegistry.Count(side, mana);
  }

  SkillTarget target;
  ManaColor mana;
};

struct ByManaComsumeCount final : CalcMethod {
  // Reads "mana_wo" and falls back to None, while ByManaCount reads "mana" and falls back to Both.
  explicit ByManaComsumeCount(const JsonNode& param) : mana(Parse("mana_wo", param, ManaColor::None)) {}
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    return mVisitor.Registries.ManaConsumption.ComsumeCount(skill, mVisitor.TurnRegion, mana);
  }

  ManaColor mana;
};

struct BurstValue final : CalcMethod {
  explicit BurstValue(const JsonNode&) {}
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    return mVisitor.Registries.BarrierService.GetBurstDamage(skill);
  }
};

// Whisper asks the factory for "ByBurningChara" and "ByPiecesOnBoard" by these texts, so renaming
// either entry means changing Whisper as well.
constexpr MethodClass COUNTING_METHOD_TABLE[] = {
    MethodNamed<ByPiecesOnBoard>("ByPiecesOnBoard"),
    MethodNamed<ByTotalPieces>("ByTotalPieces"),
    MethodNamed<ByFlip>("ByFlip"),
    MethodNamed<Whisper>("Whisper"),
    MethodNamed<WedgeWhisper>("WedgeWhisper"),
    MethodNamed<ByWedgeCount>("ByWedgeCount"),
    MethodNamed<ByWedgeCountAtTurn>("ByWedgeCountAtTurn"),
    MethodNamed<ByBurningChara>("ByBurningChara"),
    MethodNamed<CursedPieceCount>("CursedPieceCount"),
    MethodNamed<ByTrapCount>("ByTrapCount"),
    MethodNamed<ByAvoidedTrapCount>("ByAvoidedTrapCount"),
    MethodNamed<ByRepairedTrapCount>("ByRepairedTrapCount"),
    MethodNamed<ByManaCount>("ByManaCount"),
    MethodNamed<ByManaComsumeCount>("ByManaComsumeCount"),
    MethodNamed<BurstValue>("BurstValue"),
};

}  // namespace

// The span refers to a constant table of static lifetime, so callers may keep it.
std::span<const MethodClass> CountingMethods() {
  return COUNTING_METHOD_TABLE;
}

}  // namespace game
