// A piece is placed: its skill comes to life, and the place itself reacts.
#include "game/battle/board/board.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/battle/steps/settling.h"
#include "game/battle/steps/walk.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/battles/cell_kind.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// The card's attack as the hand shows it.
class TurnState_3A final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // ATK_INIT is frozen between the registration of the attack and those of the backstage, so
  // enhancement and coercion come after the frozen value. Moving the freeze down would change what
  // it is taken from.
  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    mVisitor.SkillActivityRegistry.LockBackStage(*mVisitor.Deck_self, nullptr);
    mVisitor.RegisterATK(mVisitor.ATK_Init);
    Freeze(walk, {DmgType::ATK_INIT});
    mVisitor.RegisterBackstageEnhance();
    mVisitor.RegisterBackstageCoercion();
  }
};

// Runs also where a placement is only tried out: then it just finds out which skill the piece has.
class TurnState_3D final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    walk.machine.CreateSkillThenRegisterInvokeAndRemove(step, mVisitor, walk.Side(), true);
    const SkillPtr skill =
        ToTwinOrAlternaChildWithInvocation(PlacedSkill(walk.machine), walk.routing, mVisitor, walk.machine);
    // Later steps such as 3I and 4C dereference PlacedSkill without a test. It is never left null
    // for want of a skill, since PlacedSkill() supplies a null skill object when none was created.
    mVisitor.PlacedSkill = skill;
    mVisitor.DeadAura = KillPlacedAura(walk);

    // Asked before the skill may be killed, and used again further down.
    const bool canStart = walk.CanStart(*skill);
    // An aura that cannot start is spared by the first test, but a cell that avoids skills kills
    // it like any other.
    if ((!canStart && !skill->IsAura()) || IsAvoidedByCell(*skill, walk)) {
      mVisitor.Kill(*skill);
      mVisitor.TrapComboStatusManager.AvoidTrap(*skill);
    }

    // There may be no flip lines, or none with a head, and then no place reacts. The wedge is
    // removed in a tried-out placement as well; damage fields and the elemental zone react only to
    // a real one.
    if (mVisitor.FLines && mVisitor.FLines->Head()) {
      const Location place = mVisitor.FLines->Head()->Location();
      mVisitor.Registries.WedgeRegistry.RemoveWedge(place);
      if (!mVisitor.IsSimulation()) {
        mVisitor.Registries.DamageFieldService.Process(mVisitor, place, walk.machine, true);
        mVisitor.Registries.ElementalZoneService.RegisterElement(
            walk.Side(), place, mVisitor.GetRandomSeed(skill->UqId(), skill->IsPrimary()));
      }
    }
    if (mVisitor.IsSimulation()) return;

    // IsDead is asked although canStart is known, because the cell may have killed the skill just
    // above.
    if (canStart && IsRedraw(skill->Type()) && !mVisitor.IsDead(*skill)) ReturnCardsForRedraw(*skill, walk);
    ConsumeSoul(walk);
    if (canStart) {
      if (const std::optional<Location> location = mVisitor.GetSkillLocation(*skill)) {
        mVisitor.Registries.DesireService(walk.Side()).AddInvokedDesireSkill(*skill, *location);
      }
    }
  }

 private:
  // At most one skill may be placed. None gives a null skill object; two with the ids A and B end
  // in an exception that names them as "A,B".
  static SkillPtr PlacedSkill(TurnStateMachine& machine) {
    const SkillList& placed = machine.GetSkills(Step::S4C);
    if (placed.empty()) return SkillFactory::CreateNullSkill();
    if (placed.size() == 1) return placed.front();
    std::string ids;
    for (const SkillPtr& skill : placed) ids += (ids.empty() ? "" : ",") + skill->Id();
    throw std::logic_error("4C has multiple placed skills. <<" + ids + ">>");
  }

  // Auras work from the hand: they end when their card is placed.
  static SkillList KillPlacedAura(const Walk& walk) {
    const ModelVisitor& mVisitor = walk.mVisitor;
    // The auras are picked into a list of their own before the first is killed, so the search does
    // not run over AllSkills while KillAura is at work. A plain aura must have the card's id and a
    // location; for a composite it is enough that the aura's id contains that of the card. The
    // result starts DeadAura, to which ForgetSkills may add.
    if (mVisitor.IsSimulation() || !mVisitor.Card || !mVisitor.Card->Skill_Primary) return {};
    const ISkillDef& placed = *mVisitor.Card->Skill_Primary;
    const SkillList auras = Select(walk.machine.AllSkills, [&](const Skill& skill) {
      return skill.IsAura() && ((skill.UqId() == placed.UqId && mVisitor.HasLocation(skill)) ||
                                (placed.IsComposite && skill.UqId().find(placed.UqId) != std::string::npos));
    });
    for (const SkillPtr& aura : auras) walk.machine.KillAura(aura, walk.mVisitor);
    return auras;
  }

  // A skill that lies on no cell is not avoided. The cell works only for its owner, or for both
  // sides if it belongs to BOTH.
  static bool IsAvoidedByCell(const Skill& skill, const Walk& walk) {
    static const CellKind avoidingCell("savoid");
    const GameBoardCellModel* cell = walk.mVisitor.GetCellBySKillLocation(skill);
    return cell && avoidingCell.IsMatchCellKind(cell->SpecialCellType().Accepts) &&
           (cell->SpecialCellOwner() == Region::BOTH || cell->SpecialCellOwner() == walk.Side());
  }

  // The chosen hand cards go back into the deck, with all that their skills have done. The skill's effect draws others.
  static void ReturnCardsForRedraw(const Skill& skill, const Walk& walk) {
    ModelVisitor& mVisitor = walk.mVisitor;
    RegistryFacade& registries = mVisitor.Registries;
    BattleDeck& deck = *mVisitor.Deck_self;
    // The placed card's own slot is left out of the choice. The targets of an earlier redraw are
    // cleared before the null test, so they do not linger when nothing is chosen this time.
    const auto* slots = registries.RedrawTargetRegistry.FinalizeRedrawTarget(
        skill.UqId(), GetCurrentSlotsExceptOne(deck.BackStage, *mVisitor.Card));
    walk.routing.RedrawTargets.clear();
    if (!slots) return;

    const RandomSeed seed = mVisitor.GetRandomSeed(skill.UqId(), skill.IsPrimary());
    // Loops over a copy, because Unregister below works on the registry that the slots came from.
    // With slots 1 and 3, and no card coming back from 3, RedrawTargets ends up with an entry for
    // 1 only.
    for (int slot : std::vector<int>(*slots)) {
      const BattleCardPtr card = deck.ReturnToRestCards(slot, seed);
      if (!card) continue;
      registries.RedrawTargetRegistry.Unregister(card->UqId);
      ForgetSkills(card->UqId, walk);
      SkillUtils::RemoveCurse(card->UqId, walk.machine);
      registries.ChargedValueRegistry.RemoveChargeSkill(card->UqId);
      if (card->Skill_Primary && SkillUtils::IsCumulativeDamage(*card->Skill_Primary)) {
        registries.CumulativeDamageRegistory.ResetCumulativeDamage(card->UqId);
      }
      walk.routing.RedrawTargets[slot] = card->UqId;
    }
  }

  // Skills belong to the card if their id starts with the card's, which takes in derived ids as
  // well. The first loop runs over a copy, since killing may change AllSkills.
  static void ForgetSkills(std::string_view cardUqId, const Walk& walk) {
    TurnStateMachine& machine = walk.machine;
    const auto isOfCard = [&](const SkillPtr& skill) { return skill->UqId().starts_with(cardUqId); };
    for (const SkillPtr& skill : SkillList(machine.AllSkills)) {
      if (!isOfCard(skill)) continue;
      if (skill->IsAura()) {
        machine.KillAura(skill, walk.mVisitor);
        walk.mVisitor.DeadAura.push_back(skill);
      } else {
        walk.mVisitor.Kill(*skill);
      }
    }
    // Killing is not enough: the skills also leave AllSkills and the list of S10B, and definitions
    // still to be created at 3D or END are dropped. Otherwise a skill could come to life for a
    // card that is back in the deck.
    std::erase_if(machine.AllSkills, isOfCard);
    std::erase_if(walk.Waiting(Step::S10B), isOfCard);
    for (Step waiting : {Step::S3D, Step::END}) {
      std::erase_if(machine.Creating(waiting),
                    [&](const SkillDefPtr& definition) { return definition->UqId.starts_with(cardUqId); });
    }
  }

  // Leaders consume no soul. Spiritual power is liberated only when a soul was really consumed and
  // none is left, so a side already at 0 does not liberate again with each further card.
  static void ConsumeSoul(const Walk& walk) {
    const BattleCardPtr& card = walk.mVisitor.Card;
    if (!card || card->IsLeader) return;
    SoulRegistry& souls = walk.mVisitor.Registries.SoulRegistry;
    if (souls.ConsumeSoul(walk.Side(), card->UqId) && souls.CurrentSoul(walk.Side()) == 0) {
      walk.mVisitor.Registries.SpiritualPower.Liberate(walk.Side());
    }
  }
};

// Undead
class TurnState_3F final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  void Sort(SkillList& skills, const Walk& walk) const override { walk.routing.SortAsInvokedOrder_6A(skills); }
};

// The special cell under the piece.
class TurnState_3H final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // Besides answering, this stores the resolved cell, which Exec dereferences without a test, so
  // Exec must not run before it. Only the address is kept. The campaign is told of the cell as it
  // lies on the board, not of the resolved one.
  bool HasToBeExec(const Walk& walk) const override {
    const FlipLineList* lines = walk.mVisitor.FLines;
    if (!lines || !lines->Head()) return false;
    const SpecialCell& special = lines->Head()->SpecialCellType();
    if (!special.HasToBeExec(walk.mVisitor)) return false;
    if (!walk.mVisitor.IsSimulation())
      BattleCampaign::Tell(&CampaignModule::RegisterSpecialCellInvoke, special, walk.routing);
    walk.routing.Invoke_3H_Reason = &special.ResolveQuestionCell(walk.mVisitor);
    return true;
  }
  // The skill a cell gives, if any, is entered for S3H, and that entry makes TurnState_4C take
  // place. Buff, damage and heal of the cell are settled before the test for defeat, and the
  // counter to the heal comes last.
  void Exec(const Walk& walk) const override {
    if (const SkillPtr skill = walk.routing.Invoke_3H_Reason->Invoke(walk.routing, walk.mVisitor)) {
      walk.Invoked(step) = {skill};
    }
    // Whatever the cell does is done before all else.
    RenewVanishingOfHeal(walk, DmgType::CELL_HEAL);
    Freeze(walk, {DmgType::CELL_BUFF, DmgType::CELL_DMG});
    FreezeHeal(walk, DmgType::CELL_HEAL);
    walk.StopIfDefeated(DamageCalculationContext::CALUCULATE_ALL);
    CounterHeal(walk, DmgType::CELL_HEAL);
  }
};

// The price of the skill.
class TurnState_3I final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // In a gimmick turn PlacedSkill is not touched at all.
  bool HasToBeExec(const Walk& walk) const override {
    return !walk.mVisitor.IsGimmickTurn() && walk.mVisitor.PlacedSkill->SkillDef()->HasSacrifice;
  }
  // The price can defeat the side that pays it, so this is tested before any later step runs.
  void Exec(const Walk& walk) const override {
    const Skill& skill = *walk.mVisitor.PlacedSkill;
    walk.mVisitor.RegisterSacrifice(skill, Sacrifice::Calc(skill, walk.mVisitor.Deck_self));
    walk.StopIfDefeated(DamageCalculationContext::CALUCULATE_ALL);
  }
};

// Shows in which damage fields the piece lies.
class TurnState_3J final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // Has no Exec of its own; only its place in the path matters.
  bool HasToBeExec(const Walk& walk) const override {
    return !walk.mVisitor.IsPassTraverse() && !walk.mVisitor.IsSimulation();
  }
};

// Damage fields that are no auras.
class TurnState_3K final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override { return !walk.mVisitor.IsPassTraverse() && Collect(walk); }
  // The placed skill may have been killed at 3D, for instance by the cell, and must not lay its
  // field then.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return !walk.mVisitor.IsDead(skill) && walk.CanInvoke(skill);
  }
  void Exec(const Walk& walk) const override {
    Fire(walk);
    // A gimmick turn has to leave here, because the next statement uses the head of the flip lines
    // without a test. The same service was called at 3D with true as its last argument; this
    // second call comes after the skills have fired.
    if (walk.mVisitor.IsGimmickTurn()) return;
    walk.mVisitor.Registries.DamageFieldService.Process(walk.mVisitor, walk.mVisitor.FLines->Head()->Location(),
                                                        walk.machine, false);
  }
};

// Lets the dragon blood of the acting side take effect, then tests for defeat in a context of its
// own, so that a side brought down by it goes no further.
class TurnState_3L final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  void Exec(const Walk& walk) const override {
    walk.mVisitor.Registries.DragonBloodRegistry(walk.Side()).Process(walk.routing, walk.mVisitor, walk.machine);
    walk.StopIfDefeated(DamageCalculationContext::AFTER_DRAGONBLOOD);
  }
};

}  // namespace

// S3D has to come before the steps that read PlacedSkill, but that order is not set by the lines
// here, which only tie each class to its id.
void AddPlacementSteps(StepTable& steps) {
  steps.Add<TurnState_3A>(Step::S3A);
  steps.Add<TurnState_3D>(Step::S3D);
  steps.Add<TurnState_3F>(Step::S3F);
  steps.Add<TurnState_3H>(Step::S3H);
  steps.Add<TurnState_3I>(Step::S3I);
  steps.Add<TurnState_3J>(Step::S3J);
  steps.Add<TurnState_3K>(Step::S3K);
  steps.Add<TurnState_3L>(Step::S3L);
}

}  // namespace game
