// Conditions about skills in play, curses, burning and frozen pieces, traps, wedges, mana and barriers.
#include <algorithm>
#include <stdexcept>
#include <unordered_set>

#include "game/battle/board/board.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/condition_kinds.h"
#include "game/battle/skills/element_table.h"
#include "game/battle/skills/skill_filter.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/skill_words.h"
#include "game/battle/skills/wedge_count.h"
#include "game/battle/states/barrier_service.h"
#include "game/battle/states/curse_extractor.h"
#include "game/battle/states/dragon_blood.h"
#include "game/battle/states/mana_registry.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/battle/states/twin_skill_selection.h"
#include "game/battle/states/wedge_registry.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// --- skills in play

class CountSkillOnBoard : public TurnFreeCondition {
 public:
  explicit CountSkillOnBoard(const JsonNode& param)
      : CountSkillOnBoard(param, Parse("piece", param, 1), ReadText("compare", param, ">=")) {}

  // Counts the other skills in play that pass the filter and stand on the wanted side, seen from
  // the owner of `skill`. Without a visitor there is no list to search, so it fails.
  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const override {
    if (!visitor) return false;
    const Region side = SideOf(target_, skill.Region());
    // Distinct uqids are counted, not skills: matches with a, a and b make 2. The set holds views,
    // so the texts behind UqId() must outlive it.
    std::unordered_set<std::string_view> uqIds;
    for (const SkillPtr& other : visitor->StateMachine.AllSkills) {
      // The skill itself is left out by address, so another skill object with the same uqid still
      // counts.
      if (other.get() != &skill && (target_ == SkillTarget::BOTH || other->Region() == side) &&
          filter_.Match(*other, mVisitor)) {
        uqIds.insert(other->UqId());
      }
    }
    return compare_.Strict(static_cast<int>(uqIds.size()), piece_);
  }

  const SkillFilter& Filter() const { return filter_; }

 protected:
  // Takes the threshold from the caller so that HasSkillOnBoard can fix it, whatever "piece" and
  // "compare" say.
  CountSkillOnBoard(const JsonNode& param, int piece, std::string_view compare)
      : filter_(param), target_(Parse("target", param, SkillTarget::BOTH)), piece_(piece), compare_(compare) {}

  SkillFilter filter_;

 private:
  SkillTarget target_;
  int piece_;
  Comparison compare_;
};

struct HasSkillOnBoard final : CountSkillOnBoard {
  explicit HasSkillOnBoard(const JsonNode& param) : CountSkillOnBoard(param, 1, ">=") {}

  // A fire goes on burning when its skill is gone.
  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const override {
    // The cells are searched only if the count fails and the filter asks for FIRE_WALL. This
    // search needs no visitor and ignores the target: heat against either side, under a piece of
    // either side, is enough.
    return CountSkillOnBoard::Holds(skill, mVisitor, visitor) ||
           (filter_.IsTargetSkillType(SkillType::FIRE_WALL) &&
            std::ranges::any_of(mVisitor.Board.AllCells(), [](const GameBoardCellModel& cell) {
              return !cell.IsEmpty() &&
                     (cell.HeatRate(Region::BLACK) != HeatRate::NONE || cell.HeatRate(Region::WHITE) != HeatRate::NONE);
            }));
  }
};

// Cards by the types of their skills.
class CountSkillOwnerOnBoard final : public TurnFreeCondition {
 public:
  explicit CountSkillOwnerOnBoard(const JsonNode& param)
      : target_(Parse("target", param, SkillTarget::BOTH)),
        piece_(Parse("piece", param, 1)),
        compare_(ReadText("compare", param, ">=")),
        types_(SkillParamParser::ParseArray("skill", param, SkillType::UNKNOWN)),
        range_(Parse("range", param, SkillRange::BOARD)) {
    // Holds takes each range but BOARD for the hand, so others are refused while the condition is
    // built.
    if (range_ != SkillRange::BOARD && range_ != SkillRange::BACKSTAGE) {
      throw std::out_of_range(std::string(EnumName(range_)) + " is not support any skill.");
    }
  }

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    int count = 0;
    // The `||` yields a bool, so a card adds 1 at most, even when both its skills match.
    auto use = [&](const BattleCard& card) {
      count += IsMatchSkillType(card.Skill_Primary.get(), mVisitor) ||
               IsMatchSkillType(card.Skill_Secondary.get(), mVisitor);
    };
    const bool isBoth = target_ == SkillTarget::BOTH;
    if (range_ == SkillRange::BOARD) {
      const Region side = SideOf(target_, skill.Region());
      // A piece placed in this turn is not yet among these cells.
      for (const GameBoardCellModel& cell : mVisitor.Board.FilledCells_AtTurnStart) {
        if (cell.HasCard() && (isBoth || cell.Region() == side)) use(*cell.Card());
      }
    } else {
      // Deck_self belongs to the side whose turn it is, not to the owner, so the target is
      // translated. SELF in the owner's turn is true == true and picks Deck_self; SELF in the
      // other turn is true == false and picks Deck_opponent, then the owner's. ENEMY gives the
      // reverse.
      const bool isTurnSide = (target_ == SkillTarget::SELF) == IsOwnersTurn(skill, mVisitor);
      for (BattleDeck* deck : {mVisitor.Deck_self, mVisitor.Deck_opponent}) {
        if (!isBoth && isTurnSide != (deck == mVisitor.Deck_self)) continue;
        for (const BattleCardPtr& card : deck->BackStage.AllEntries()) use(*card);
      }
    }
    return compare_.Strict(count, piece_);
  }

 private:
  // A missing skill matches nothing. Of a twin skill the child selected at present is tested, so
  // the answer can change during a battle.
  bool IsMatchSkillType(const ISkillDef* skill, const ModelVisitor& mVisitor) const {
    if (!skill) return false;
    if (const TwinSkillModel* twin = skill->AsTwin())
      skill = &mVisitor.Registries.TwinSkillSelectionRegistry.GetCurrentTwinChild(*twin);
    // Dragon blood is looked up as UNKNOWN: a list with BOLIDE does not match it, a list with
    // UNKNOWN does.
    const bool isBlood = skill->Type == SkillType::BOLIDE && IsDragonBlood(*skill);
    return std::ranges::find(types_, isBlood ? SkillType::UNKNOWN : skill->Type) != types_.end();
  }

  SkillTarget target_;
  int piece_;
  Comparison compare_;
  std::vector<SkillType> types_;
  SkillRange range_;
};

// An aura of a card in the hand.
struct HasAura final : TurnFreeCondition {
  explicit HasAura(const JsonNode& param)
      : type(CommonDefinition::EffectStrToSkillType(param["var"]["skill"].Value())) {
    // A missing target stays UNKNOWN; a text that names no member makes ToEnum throw, and the
    // condition is not built.
    const JsonNode& node = param["var"]["target"];
    if (node != nullptr) target = SkillUtils::ToEnum<SkillTarget>(node);
  }

  // Ties an aura in play to the hand by uqid, compared with the primary skill of each card;
  // secondary skills are not looked at. Dead or prevented auras do not count, and a type of
  // UNKNOWN admits auras of every type.
  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor* visitor) const override {
    if (!visitor) return false;
    // Only SELF is told apart here: another target, or none, means the hand of the side opposite
    // to the owner.
    const bool isTurnSide = (target == SkillTarget::SELF) == IsOwnersTurn(skill, mVisitor);
    const BattleDeck& deck = isTurnSide ? *mVisitor.Deck_self : *mVisitor.Deck_opponent;
    const BattleCardList& hand = deck.BackStage.AllEntries();
    return std::ranges::any_of(visitor->StateMachine.AllSkills, [&](const SkillPtr& aura) {
      return aura->IsAura() && (type == SkillType::UNKNOWN || aura->Type() == type) && !mVisitor.IsPrevented(*aura) &&
             !mVisitor.IsDead(*aura) && std::ranges::any_of(hand, [&](const BattleCardPtr& card) {
               return card->Skill_Primary && card->Skill_Primary->UqId == aura->UqId();
             });
    });
  }

  SkillType type;
  SkillTarget target = SkillTarget::UNKNOWN;
};

// --- curses

struct HasCursed final : TurnFreeCondition {
  // Without "piece_cond" and "compare" this asks for == 0, no cursed piece at all. The target must
  // be given, as Holds refuses UNKNOWN.
  explicit HasCursed(const JsonNode& param)
      : target(Parse("target_cond", param, SkillTarget::UNKNOWN)),
        compare(ReadText("compare", param, "==")),
        piece(Parse("piece_cond", param, 0)) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    if (target == SkillTarget::UNKNOWN) return false;
    const CursedPiecesInfo cursed = mVisitor.GetAllCursedPieces(mVisitor.Card);
    std::size_t count = 0;
    // BOTH passes the two tests and adds both sides: with 2 cursed pieces of self and 3 of the
    // enemy, SELF gives 2, ENEMY 3, BOTH 5.
    if (target != SkillTarget::ENEMY) count += cursed.Result_self.size();
    if (target != SkillTarget::SELF) count += cursed.Result_enemy.size();
    return compare.OrEqual(static_cast<int>(count), piece);
  }

  SkillTarget target;
  Comparison compare;
  int piece;
};

struct IsCursed final : TurnFreeCondition {
  explicit IsCursed(const JsonNode&) {}
  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    return mVisitor.IsCursedSkill(skill);
  }
};

// --- pieces and resources. Targets are seen from the side whose turn it is.

struct BurningChara final : TurnFreeCondition {
  explicit BurningChara(const JsonNode& param)
      : target(Parse("target", param, SkillTarget::SELF)),
        tribe(Parse("tribe", param, Tribe::ALL)),
        amount(Parse("piece", param, 0)),
        compare(ReadText("compare", param, "==")) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    const Region turn = mVisitor.TurnRegion, other = BattleUtils::Invert(turn);
    // The heat side is the one not on turn for each target; the target only picks whose pieces are
    // counted. The skill's owner plays no part.
    const CellList burning = SkillUtils::GetBurningCell(mVisitor, other, target == SkillTarget::SELF ? turn : other,
                                                        SkillInvokeContext::TURN_START);
    const auto count = std::ranges::count_if(
        burning, [&](const GameBoardCellModel* cell) { return cell->HasCard() && Matches(tribe, cell->CardTribe()); });
    return compare.Strict(static_cast<int>(count), amount);
  }

  SkillTarget target;
  Tribe tribe;
  int amount;
  Comparison compare;
};

struct IcedSkillCount final : TurnFreeCondition {
  explicit IcedSkillCount(const JsonNode& param)
      : target(Parse("target", param, SkillTarget::SELF)),
        amount(Parse("piece", param, 0)),
        compare(ReadText("compare", param, "==")) {}

  // Ice is entered under the side opposite to the frozen piece's.
  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    const Region turn = mVisitor.TurnRegion;
    // In black's turn SELF thus counts the entries under WHITE, which are ice on black pieces.
    const Region side = target == SkillTarget::SELF ? BattleUtils::Invert(turn) : turn;
    const auto count = std::ranges::count_if(mVisitor.ICedPieces_BeforePutPiece,
                                             [&](const IceInfo& ice) { return ice.Time > 0 && ice.Region == side; });
    return compare.Strict(static_cast<int>(count), amount);
  }

  SkillTarget target;
  int amount;
  Comparison compare;
};

struct TrapCount final : TurnFreeCondition {
  explicit TrapCount(const JsonNode& param)
      : piece(Parse("piece", param, 1)), compare(ReadText("compare", param, ">=")), counter(param) {}

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    // The side is the owner's here, not that of the turn.
    return compare.Strict(counter.Count(skill.Region(), mVisitor), piece);
  }

  int piece;
  Comparison compare;
  TrapCounter counter;
};

struct CountWedge final : TurnFreeCondition {
  explicit CountWedge(const JsonNode& param)
      : wedges(param),
        amount(ParseFirst({"wedge_min", "piece"}, param, 1)),
        compare(ReadText("compare", param, ">=")) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    return compare.Strict(wedges.Count(mVisitor), amount);
  }

  WedgeCount wedges;
  int amount;
  Comparison compare;
};

struct HasMana final : TurnFreeCondition {
  explicit HasMana(const JsonNode& param)
      : target(Parse("target", param, SkillTarget::ENEMY)),
        mana(Parse("mana_ga", param, ManaColor::Both)),
        amount(Parse("amount", param, 0)),
        compare(ReadText("compare", param, "==")) {}

  // Of both colours each must compare.
  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    // None has to be refused: it shares no bit with either colour, so has() would pass twice and
    // the condition would hold.
    if (target == SkillTarget::UNKNOWN || mana == ManaColor::None) return false;
    const Region side = SideOf(target, mVisitor.TurnRegion);
    // The colours are bits: Black 1, White 2, Both 3. A colour not asked for passes: White & Black
    // is 2 & 1 = 0, so the white count alone decides. For Both with == 2, counts of 2 and 2 hold,
    // 2 and 3 do not.
    auto has = [&](ManaColor color) {
      return (static_cast<int>(mana) & static_cast<int>(color)) == 0 ||
             compare.Strict(mVisitor.Registries.ManaRegistry.CountAtTurnStart(side, color), amount);
    };
    return has(ManaColor::Black) && has(ManaColor::White);
  }

  SkillTarget target;
  ManaColor mana;
  int amount;
  Comparison compare;
};

struct HasBarrier final : TurnFreeCondition {
  explicit HasBarrier(const JsonNode&) {}
  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    return mVisitor.Registries.BarrierService.GetTotalBarrier(skill.Region()) > 0;
  }
};

// Maps the name in a definition to the class built for it. Two names may share a class, as
// IsCursed and PlacedCursedPiece do.
constexpr ConditionClass STATUS_CONDITION_TABLE[] = {
    ConditionNamed<CountSkillOnBoard>("CountSkillOnBoard"),
    ConditionNamed<HasSkillOnBoard>("HasSkillOnBoard"),
    ConditionNamed<CountSkillOwnerOnBoard>("CountSkillOwnerOnBoard"),
    ConditionNamed<HasAura>("HasAura"),
    ConditionNamed<HasCursed>("HasCursed"),
    ConditionNamed<IsCursed>("IsCursed"),
    ConditionNamed<IsCursed>("PlacedCursedPiece"),
    ConditionNamed<BurningChara>("BurningChara"),
    ConditionNamed<IcedSkillCount>("IcedSkillCount"),
    ConditionNamed<TrapCount>("TrapCount"),
    ConditionNamed<CountWedge>("CountWedge"),
    ConditionNamed<HasMana>("HasMana"),
    ConditionNamed<HasBarrier>("HasBarrier"),
};

}  // namespace

std::span<const ConditionClass> StatusConditions() {
  return STATUS_CONDITION_TABLE;
}

// The filter of a HasSkillOnBoard condition, or null if the skill has none or keeps it in an OR
// group, which GetCondition does not search. A CountSkillOnBoard is not found either. The pointer
// leads into the condition, so it must not outlive it.
const SkillFilter* FilterOfSkillsOnBoard(const Skill& skill) {
  const auto* condition = SkillUtils::GetCondition<HasSkillOnBoard>(skill);
  return condition ? &condition->Filter() : nullptr;
}

}  // namespace game
