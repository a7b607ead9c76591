/*
 * Executes one step of a turn and then copies what it left behind into the battle records.
 * RunRecorded lets the step run, wraps the step and the two visitors in a Ran, and RecordStep
 * chooses by step what to write; a step without a case adds nothing. The helpers read the routing
 * visitor's lists, the registries and the damage values, and write through BattleRecords or
 * straight into its last set record. Soul damage that may still vanish is not written at once but
 * queued in TraverseEndCallBacks, with the numbers known at that moment.
 */
#include "game/battle/record/step_recorders.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/board/cell.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/damage/undead_service.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/states/clock_skill_watcher_registry.h"

namespace game {
namespace {

// A step that has just run.
struct Ran {
  // Callers give the first three members; the others are initialised from mVisitor, so it has to
  // stay declared above them. The side is a copy taken when the Ran is built, after the step,
  // while records, watchers and registries refer to the live objects.
  Step step;
  RoutingVisitor& routing;
  ModelVisitor& mVisitor;
  BattleRecords& records = *mVisitor.BattleRecords;
  const ClockSkillWatcherRegistry& watchers = mVisitor.ClockSkillWatcherRegistry;
  RegistryFacade& registries = mVisitor.Registries;
  const Region side = mVisitor.TurnRegion;

  // Dereferences the last set record, so one must exist before any step that writes to it.
  BattleSetRecord& Set() const { return *records.LastSet(); }
  const SkillList& Invoked() const { return routing.Invoked(step); }
};

void RecordHandSkillChanges(const Ran& ran) {
  // The loop walks a copy of the invoked list, so a change to the routing visitor's own list while
  // records are written cannot break the iteration. The same is done wherever RecordStep loops
  // over Invoked().
  for (const SkillPtr& skill : SkillList(ran.Invoked())) {
    ran.records.SetSkillAltEffectRate(*skill, skill->Effect()->GetKihu(*skill, ran.mVisitor), ran.watchers);
  }
}

// The acting side has beaten itself before its placement took effect.
void RecordDefeat(const Ran& ran, DamageCalculationContext stage) {
  // Simulated runs leave no mark. Zero HP already counts as beaten, and the stage decides which
  // damage the HP takes into account. The flag is only ever raised here, so a later check with HP
  // above zero does not take it back.
  if (!ran.mVisitor.IsSimulation() && ran.mVisitor.CalculateHP(SkillTarget::SELF, stage) <= 0) {
    ran.Set().BattleEndBeforePutPiece = true;
  }
}

void RecordQuestionCell(const Ran& ran) {
  // Both the reason and the flip lines may be null. A result is written only if the reason has an
  // effect and the head of the lines is itself a question cell.
  const SpecialCell* reason = ran.routing.Invoke_3H_Reason;
  const GameBoardCellModel* head = ran.mVisitor.FLines ? ran.mVisitor.FLines->Head() : nullptr;
  if (reason && reason->HasEffect() && head && head->IsQuestionCell()) {
    ran.records.SetQuestionCellResult(head->Location(), *reason);
  }
}

// Those of the bounce skills that still wait.
void RecordBounces(const Ran& ran, const SkillList& skills, bool addToSet) {
  for (const SkillPtr& skill : skills) {
    if (skill->Type() != SkillType::BOUNCE) continue;
    // A duration of 0 means nothing is left to wait for, so the skill is passed over.
    const int duration = ran.watchers.GetDuration(*skill);
    if (duration != 0) ran.records.SetBounce(*skill, -1, duration, ran.watchers, addToSet);
  }
}

void RecordPlacedSkill(const Ran& ran) {
  if (!ran.Invoked().empty()) {
    // Only the first invoked skill is recorded as the placed one. A composite is replaced by its
    // invoked children for the bounce check, since its own type would hide a BOUNCE among them; a
    // plain skill goes in as a list of one and is filtered by type.
    const SkillPtr skill = ran.Invoked().front();
    ran.records.SetInvokedSkill(*skill, ran.watchers);
    RecordBounces(ran, skill->IsComposite() ? ran.mVisitor.GetInvokedCompositeChildSkills(*skill) : SkillList{skill},
                  true);
    const auto slots = ran.registries.RedrawTargetRegistry.GetRedrawTargetSlots(skill->UqId());
    // The registry may hold no slots for this skill, and then no redraw is written even if the
    // type fits.
    if (IsRedraw(skill->Type()) && slots) {
      ran.records.SetSkillAltEffectRedraw(*skill, ran.watchers, *slots, ran.routing.RedrawTargets);
    }
  }
  // Stands outside the check above, so chakra skills are recorded even when the step itself
  // invoked nothing.
  for (const SkillPtr& skill : ran.routing.Invoked_AllSkills) {
    if (IsChakra(*skill)) ran.records.SetChakraSkill(*skill, ran.watchers);
  }
}

void RecordAdditionalAttack(const Ran& ran) {
  ran.Set().AdditionalAttack = ran.mVisitor.DmgRegistry.Value(DmgType::EXTRA_ATK).ToInt();
}

// --- souls: the damage that they had reserved has been dealt

template <class Write>
void ForEachSoulDamage(const Ran& ran, DmgType type, Write write) {
  // Both registries are read through their common SoulDamage interface. The reservation is asked
  // for only after HasDamageReservation has confirmed it for this side and type.
  const auto visit = [&](const SoulDamage& souls) {
    if (!souls.HasDamageReservation(ran.side, type)) return;
    for (const DamageReservation& reserved : souls.GetDamageReservation(ran.side, type)) {
      const auto& values = ran.mVisitor.EffectToValue;
      const auto value = values.find(ModelVisitor::ToEffectToValueKey(*reserved.Skill));
      // A reservation whose skill has no entry in EffectToValue is skipped rather than recorded as
      // 0.
      if (value != values.end()) write(reserved.Skill, KWMath::RoundDecimalToInt(value->second));
    }
  };
  visit(ran.registries.SoulRegistry);
  visit(ran.registries.SpiritualPower);
}

void RecordSoulDamage(const Ran& ran, BattleRecords::SoulOutcome outcome) {
  const int power = ran.registries.SpiritualPower.CurrentPower(ran.side);
  ForEachSoulDamage(ran, outcome.Type, [&](const SkillPtr& skill, int damage) {
    // One outcome is reused for all skills; just the damage changes between the calls.
    outcome.Damage = damage;
    ran.records.SetSoulSkillSpiritualPowerAndDamage(*skill, power, outcome);
  });
}

// Once it is known whether the damage has vanished.
void RecordSoulDamageLater(const Ran& ran, BattleRecords::SoulOutcome outcome, DamageElement dealt) {
  // Power is read now and travels with the callback, so the record shows the power of this step
  // and not that of the end of the traversal.
  const int power = ran.registries.SpiritualPower.CurrentPower(ran.side);
  ForEachSoulDamage(ran, outcome.Type, [&](const SkillPtr& skill, int damage) {
    outcome.Damage = damage;
    // The callback outlives this function, so it captures copies: the skill pointer, the power,
    // the element and an outcome of its own with this skill's damage. It is mutable because it may
    // change that outcome.
    ran.records.TraverseEndCallBacks.push_back([=](ModelVisitor& mVisitor) mutable {
      // Vanished damage is kept with its sign turned: 300 is recorded as -300, so the amount stays
      // readable.
      if (mVisitor.DmgRegistry.HasVanish(ToVanishType(dealt))) outcome.Damage = -outcome.Damage;
      mVisitor.BattleRecords->SetSoulSkillSpiritualPowerAndDamage(*skill, power, outcome);
    });
  });
}

void RecordSoulHeal(const Ran& ran) {
  const UndeadStatus status = ran.mVisitor.GetUndeadInfo(DmgType::HEAL).Status;
  BattleRecords::SoulOutcome outcome{.Type = DmgType::HEAL, .Damage = 0};
  outcome.IsToPoison = IsPoison(status);
  outcome.IsToSkillDmg = IsSkillDamage(status);
  // A heal that stays a heal is written at once. One turned into poison or skill damage can vanish
  // like other damage, so it has to wait.
  if (!outcome.IsToPoison && !outcome.IsToSkillDmg) return RecordSoulDamage(ran, outcome);
  DamageElement turned = DmgType::HEAL;
  // Changes the element in place, so that the callback asks about the vanishing of what was really
  // dealt and not of a heal.
  TurnUndead(turned, status);
  RecordSoulDamageLater(ran, outcome, turned);
}

void RecordSoulPoison(const Ran& ran) {
  BattleRecords::SoulOutcome outcome{.Type = DmgType::POISON, .Damage = 0};
  // The mirror of the heal: poison that heals the undead is written at once, real poison waits for
  // the vanish check.
  outcome.IsToHeal = ran.mVisitor.ReqUndeadHealByPoison();
  if (outcome.IsToHeal)
    RecordSoulDamage(ran, outcome);
  else
    RecordSoulDamageLater(ran, outcome, DmgType::POISON);
}

// --- the end of the turn

void RecordEndOfTurn(const Ran& ran) {
  SkillList bounces;
  for (const SkillPtr& skill : ran.routing.StateMachine.GetSkills(Step::S10B)) {
    // Skills of S10B that are dead by now get no bounce record. The two lists of invoked bounces
    // below are passed on without this test.
    if (!ran.mVisitor.IsDead(*skill)) bounces.push_back(skill);
  }
  RecordBounces(ran, bounces, false);
  RecordBounces(ran, ran.routing.Invoked_BounceSkills_Opponent, false);
  RecordBounces(ran, ran.routing.Invoked_BounceSkills_Self, false);

  const SenkiRegistry& senki = ran.registries.SenkiRegistry;
  // Emptied first, so a repeated call does not append a second set. The place in the list tells
  // the kind, so the order wind, flower, bird, moon must stay.
  ran.Set().Senki.clear();
  for (Senki kind : {Senki::Wind, Senki::Flower, Senki::Bird, Senki::Moon}) {
    ran.Set().Senki.push_back(NumberText(senki.GetSenki(ran.side, kind)));
  }
  for (const auto& blood : ran.registries.DragonBloodRegistry(ran.side).RegisteredValue()) {
    ran.records.SetDragonBloodValue(*blood.Skill, blood.Value, blood.Damage, ran.watchers);
  }
  ran.Set().HoroscopeStatus = ToSingleString(ran.registries.HoroscopeService.Status(ran.side));
}

void RecordStep(const Ran& ran) {
  switch (ran.step) {
    case Step::S2A:
      // New entries count as drawn cards from turn count 3 on: at 2 nothing is written, at 3 each
      // new entry is.
      if (ran.mVisitor.TurnCount < 3) return;
      for (const BattleCardPtr& card : ran.routing.NewEntry_self) ran.records.SetDrawnCard(card);
      return;
    case Step::S2J:
      return ran.records.SetIced(ran.mVisitor);
    case Step::S2K:
      return ran.records.SetUnregisterdOrder(ran.mVisitor);
    case Step::S2L:
      return ran.records.SetClockBombResult(ran.mVisitor);
    case Step::S2Q:
      return RecordHandSkillChanges(ran);
    case Step::S2X:
      for (const SkillPtr& skill : SkillList(ran.Invoked())) {
        ran.records.SetWedgeGeneratorSkill(*skill, {}, ran.watchers);
      }
      return;
    case Step::S3D:
      // Stored before the defeat check, so it is there whether or not the side has beaten itself.
      ran.Set().ConsumedSoul = ran.registries.SoulRegistry.ConsumedSoul(ran.side);
      return RecordDefeat(ran, DamageCalculationContext::CALUCULATE_ALL);
    case Step::S3H:
      return RecordQuestionCell(ran);
    case Step::S3I:
      return RecordDefeat(ran, DamageCalculationContext::CALUCULATE_ALL);
    case Step::S3L:
      return RecordDefeat(ran, DamageCalculationContext::AFTER_DRAGONBLOOD);
    case Step::S4C:
      return RecordPlacedSkill(ran);
    case Step::S4E:
      for (const SkillPtr& skill : SkillList(ran.Invoked())) ran.records.SetInvokedSkill(*skill, ran.watchers);
      return;
    case Step::S4L:
      // Without an extra attack among the invoked skills the field is left alone. S6M writes the
      // same field with no such condition, so its value replaces this one.
      if (std::ranges::find(ran.Invoked(), SkillType::EXTRA_ATK, &Skill::Type) != ran.Invoked().end()) {
        RecordAdditionalAttack(ran);
      }
      return;
    case Step::S5F:
      // Soul skill damage may yet vanish, hence the delayed form; the thunderbolt of S7F is
      // written directly.
      return RecordSoulDamageLater(ran, {.Type = DmgType::SKILL_DMG, .Damage = 0}, DmgType::SKILL_DMG);
    case Step::S6M:
      return RecordAdditionalAttack(ran);
    case Step::S7A:
      for (const SkillPtr& skill : SkillList(ran.Invoked())) {
        ran.records.SetInvokedClockBombProtectionSkill(*skill, ran.watchers);
      }
      return;
    case Step::S7F:
      ran.Set().WedgeCount = static_cast<int>(ran.registries.WedgeRegistry.GetWedgeInfos(ran.side).size());
      return RecordSoulDamage(ran, {.Type = DmgType::THUNDERBOLT, .Damage = 0});
    case Step::S8F:
      return RecordSoulHeal(ran);
    case Step::S9A:
      return RecordSoulPoison(ran);
    case Step::S9E:
    case Step::S9I:
      return ran.records.SetFirewallDamage(ran.mVisitor);
    case Step::S10F:
      return RecordEndOfTurn(ran);
    default:
      return;
  }
}

}  // namespace

void RunRecorded(const TurnState& state, RoutingVisitor& routing, ModelVisitor& mVisitor) {
  // Skills that the step fires are already those of the placed one.
  if (state.step == Step::S4C) mVisitor.BattleRecords->LastSet()->CardUqId = mVisitor.PlacedSkill->UqId();
  // The step must run before the Ran is built, because its side and all that RecordStep reads are
  // meant to show the state after the step.
  state.Exec(routing, mVisitor);
  RecordStep({state.step, routing, mVisitor});
}

}  // namespace game
