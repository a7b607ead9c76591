// Conditions about whose turn it is, what the placement flipped, and where pieces lie.
#include <algorithm>

#include "game/base/crash_report.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/board/board.h"
#include "game/battle/board/flip_counter.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/board/special_cell.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/board_area.h"
#include "game/battle/skills/condition_kinds.h"
#include "game/battle/skills/element_table.h"
#include "game/battle/skills/param_values.h"
#include "game/battle/skills/skill_words.h"

namespace game {

// Needs the owner's turn and a skill that is not prevented; OpponentTurn and BothTurn below keep
// the second rule and change the first.
bool DefaultCondition::CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*, bool) const {
  return IsOwnersTurn(skill, mVisitor) && !mVisitor.IsPrevented(skill);
}

// Of a side that is neither, BLACK is the other one.
static bool IsOpponentsTurn(const Skill& skill, const ModelVisitor& mVisitor) {
  return skill.Region() == (mVisitor.TurnRegion == Region::BLACK ? Region::WHITE : Region::BLACK);
}

bool OpponentTurn::CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*, bool) const {
  return IsOpponentsTurn(skill, mVisitor) && !mVisitor.IsPrevented(skill);
}

bool BothTurn::CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*, bool) const {
  return !mVisitor.IsPrevented(skill);
}

// Without "turn_cond" the target is BOTH, so the condition holds in each turn.
TargetTurn::TargetTurn(const JsonNode& param) : Target(Parse("turn_cond", param, SkillTarget::BOTH)) {}

// Looks at the turn alone: whether the skill is prevented is not asked here, unlike in the three
// conditions above. A target outside the three cases, such as UNKNOWN, never holds.
bool TargetTurn::CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*, bool) const {
  switch (Target) {
    case SkillTarget::BOTH:
      return true;
    case SkillTarget::SELF:
      return IsOwnersTurn(skill, mVisitor);
    case SkillTarget::ENEMY:
      return IsOpponentsTurn(skill, mVisitor);
    default:
      return false;
  }
}

// UNKNOWN is caught before SideOf, so that it gives no side at all, in line with CanInvoke, which
// fails for it.
Region TargetTurn::GetTargetRegion(Region skillRegion) const {
  return Target == SkillTarget::UNKNOWN ? Region::UNKNOWN : SideOf(Target, skillRegion);
}

bool FlippedSelf::CanInvoke(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*, bool) const {
  return mVisitor.IsFlipped(skill);
}

namespace {

struct NullCondition final : SkillCondition {
  explicit NullCondition(const JsonNode&) {}
  bool CanInvoke(const Skill&, const ModelVisitor&, const RoutingVisitor*, bool) const override { return false; }
};

struct AlwaysSuccess final : SkillCondition {
  explicit AlwaysSuccess(const JsonNode&) {}
  bool CanInvoke(const Skill&, const ModelVisitor&, const RoutingVisitor*, bool) const override { return true; }
};

// Derives from FlippedSelf, so a dynamic_cast to that class finds it, yet it holds whether or not
// the piece was flipped.
struct FlippedSelfMock final : FlippedSelf {
  using FlippedSelf::FlippedSelf;
  bool CanInvoke(const Skill&, const ModelVisitor&, const RoutingVisitor*, bool) const override { return true; }
};

// A float because std::clamp in FlipsWanted takes its three arguments in one type.
constexpr float NEVER_FLIPPED = 1000;  // more than a board has cells

// How many flips a definition wants.
int FlipsWanted(const JsonNode& param) {
  // The first entry present wins: "piece_cond", then "flip", then the value in "var". The first
  // two are returned as they are, without the limits below.
  if (auto count = Parse<int>("piece_cond", param)) return *count;
  if (auto count = Parse<int>("flip", param)) return *count;
  try {
    // The clamp comes before the cast, since a float beyond the range of int cannot be converted.
    // 2.7 becomes 2, 5000 becomes 1000 and -7 becomes -1, which each number of flips reaches in
    // FlipCount.
    const float count = BattleUtils::ResolveParam_ForCondition(param["var"]);
    return static_cast<int>(std::clamp(count, -1.0f, NEVER_FLIPPED));
  } catch (const std::exception& error) {
    // An error in the value is logged and the condition still gets built, but with a count that no
    // placement reaches.
    CrashReportHelper::LogException(error);
    return static_cast<int>(NEVER_FLIPPED);
  }
}

// One test for two names: with a count of 3, four flips satisfy FlipCount but not
// ExactlyFlipCount.
template <bool exactly>
struct FlipCount final : GuardedCondition {
  explicit FlipCount(const JsonNode& param) : count(FlipsWanted(param)) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const override {
    // Without a visitor or flip lines nothing can be counted, and the condition fails even for a
    // wanted count of 0.
    if (!visitor || !mVisitor.FLines) return false;
    const int flips = static_cast<int>(mVisitor.FLines->Flips().size());
    return exactly ? flips == count : flips >= count;
  }

  int count;
};

// What the other side's latest placement flipped.
struct ExFlipCount final : TurnFreeCondition {
  explicit ExFlipCount(const JsonNode& param)
      : count(Parse("flip_cond", param, 0)), compare(ReadText("compare", param, "==")) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    return compare.OrEqual(mVisitor.FlipCounter.ExFlipCount(mVisitor.IsPlayersTurn()), count);
  }

  int count;
  Comparison compare;
};

// The piece that is being flipped right now.
struct FlippedChara final : TurnFreeCondition {
  explicit FlippedChara(const JsonNode& param)
      : target(Parse("target", param, SkillTarget::SELF)), tribe(Parse("tribe", param, Tribe::ALL)) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    const GameBoardCellModel* cell = mVisitor.FlippedCell;
    // The target is seen from the side on turn, not from the skill's owner. The pointer is tested
    // first, as there may be no flipped cell.
    return cell && cell->HasCard() && LiesWithin(cell->Region(), SideOf(target, mVisitor.TurnRegion)) &&
           Matches(tribe, cell->CardTribe());
  }

  SkillTarget target;
  Tribe tribe;
};

struct PlacedCorner final : GuardedCondition {
  explicit PlacedCorner(const JsonNode&) {}

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    // The cell is found from the location of the skill itself, not from the flip lines as in
    // PlacedCell; a skill without a cell fails.
    const GameBoardCellModel* cell = mVisitor.GetCellBySKillLocation(skill);
    return cell && cell->IsCorner;
  }
};

// Counts cells of a side, seen from the owner, as they were before the placement.
template <class Test>
int CountAtTurnStart(const ModelVisitor& mVisitor, Region side, Test test) {
  // `test` runs last, so it sees only filled cells of the wanted side.
  return static_cast<int>(
      std::ranges::count_if(mVisitor.Board.FilledCells_AtTurnStart, [&](const GameBoardCellModel& cell) {
        return !cell.IsEmpty() && LiesWithin(cell.Region(), side) && test(cell);
      }));
}

// A missing node gives UNKNOWN, on which PlacedCornerCount fails; a wrong text throws in ToEnum.
SkillTarget ReadTarget(const JsonNode& node) {
  return node == nullptr ? SkillTarget::UNKNOWN : SkillUtils::ToEnum<SkillTarget>(node);
}

struct PlacedCornerCount final : GuardedCondition {
  explicit PlacedCornerCount(const JsonNode& param)
      : target(ReadTarget(param["var"]["target_cond"])), compare(Compare(param["var"]["compare"])) {
    // A number in "param" goes before the one in "var". It is rounded once, here, so Holds
    // compares whole numbers.
    const JsonNode& own = param["param"]["absl_cond"];
    count = RoundedNumber(own != nullptr ? own : param["var"]["absl_cond"]);
  }

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    if (target == SkillTarget::UNKNOWN) return false;
    const int corners = CountAtTurnStart(mVisitor, SideOf(target, skill.Region()),
                                         [](const GameBoardCellModel& cell) { return cell.IsCorner; });
    return compare.OrEqual(corners, count);
  }

  static Comparison Compare(const JsonNode& node) { return Comparison(node == nullptr ? "==" : node.Value()); }

  SkillTarget target;
  Comparison compare;
  int count;
};

struct TotalPiecesCount final : GuardedCondition {
  explicit TotalPiecesCount(const JsonNode& param)
      : target(ParseFirst({"target_cond", "target"}, param, SkillTarget::UNKNOWN)),
        count(Parse("piece_cond", param, 0)),
        compare(ReadText("compare", param, "==")) {}

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    if (target == SkillTarget::UNKNOWN) return false;
    const int pieces = CountAtTurnStart(mVisitor, SideOf(target, skill.Region()), [](auto&) { return true; });
    return compare.OrEqual(pieces, count);
  }

  SkillTarget target;
  int count;
  Comparison compare;
};

// More (or fewer) pieces of the side whose turn it is.
template <int sign>
struct PiecesDiffer final : TurnFreeCondition {
  explicit PiecesDiffer(const JsonNode&) {}

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    if (mVisitor.IsPrevented(skill)) return false;
    // The pieces of the side on turn minus those of the other. With 20 against 18 it is 2: 2 * 1 >
    // 0 holds for PiecesGreater, 2 * -1 > 0 fails for PiecesLess. At a tie it is 0 and both fail.
    int lead = 0;
    for (const GameBoardCellModel& cell : mVisitor.Board.FilledCells_AtTurnStart) {
      if (cell.Region() == mVisitor.TurnRegion) ++lead;
      if (cell.Region() == BattleUtils::Invert(mVisitor.TurnRegion)) --lead;
    }
    return lead * sign > 0;
  }
};

struct PlacedCell final : GuardedCondition {
  explicit PlacedCell(const JsonNode& param) : pattern(Parse("pic_pattern", param, CellPattern::NONE)) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const override {
    // A pass has no placed cell. The order matters: FLines is tested before Head() is called, and
    // Head() before its location is read.
    if (!visitor || mVisitor.IsPassTraverse() || !mVisitor.FLines || !mVisitor.FLines->Head()) return false;
    return IsInArea(mVisitor.FLines->Head()->Location(), pattern);
  }

  CellPattern pattern;
};

// The other side has placed a piece whose skill can fire.
struct PlacedSkill final : TurnFreeCondition {
  explicit PlacedSkill(const JsonNode&) {}

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const override {
    // The owner must be the side not on turn. The placed skill's own condition is then asked with
    // the same visitor, so the result depends on that condition as well; without a placed skill
    // this fails.
    return !mVisitor.IsPrevented(skill) && skill.Region() == BattleUtils::Invert(mVisitor.TurnRegion) &&
           mVisitor.PlacedSkill && mVisitor.PlacedSkill->CanInvoke(mVisitor, visitor);
  }
};

struct ComboInvokeCount final : GuardedCondition {
  explicit ComboInvokeCount(const JsonNode& param) : amount(Parse("amount", param, 0)) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    // An amount of 0, also the default, is refused, because a count of 0 or more would otherwise
    // always reach it.
    return amount != 0 && mVisitor.Registries.ComboInvokeCounter(mVisitor.TurnRegion).Count() >= amount;
  }

  int amount;
};

// The instances of a template stand under their own names: FlipCount<true> is ExactlyFlipCount and
// PiecesDiffer<-1> is PiecesLess. NullCondition answers to two names.
constexpr ConditionClass TURN_CONDITION_TABLE[] = {
    ConditionNamed<NullCondition>("NullCondition"),
    ConditionNamed<NullCondition>("AlwaysFails"),
    ConditionNamed<AlwaysSuccess>("AlwaysSuccess"),
    ConditionNamed<DefaultCondition>("DefaultCondition"),
    ConditionNamed<OpponentTurn>("OpponentTurn"),
    ConditionNamed<BothTurn>("BothTurn"),
    ConditionNamed<TargetTurn>("TargetTurn"),
    ConditionNamed<FlippedSelf>("FlippedSelf"),
    ConditionNamed<FlippedSelfMock>("FlippedSelfMock"),
    ConditionNamed<FlipCount<false>>("FlipCount"),
    ConditionNamed<FlipCount<true>>("ExactlyFlipCount"),
    ConditionNamed<ExFlipCount>("ExFlipCount"),
    ConditionNamed<FlippedChara>("FlippedChara"),
    ConditionNamed<PlacedCorner>("PlacedCorner"),
    ConditionNamed<PlacedCornerCount>("PlacedCornerCount"),
    ConditionNamed<TotalPiecesCount>("TotalPiecesCount"),
    ConditionNamed<PiecesDiffer<1>>("PiecesGreater"),
    ConditionNamed<PiecesDiffer<-1>>("PiecesLess"),
    ConditionNamed<PlacedCell>("PlacedCell"),
    ConditionNamed<PlacedSkill>("PlacedSkill"),
    ConditionNamed<ComboInvokeCount>("ComboInvokeCount"),
};

}  // namespace

// The table lives as long as the program, so callers may keep the span.
std::span<const ConditionClass> TurnConditions() {
  return TURN_CONDITION_TABLE;
}

}  // namespace game
