/*
 * Builds the routines that show heals, chakras and reversal damage on the stage. Heals are
 * gathered into a group that ShowHeals plays, while the chakra builders check hit points first and
 * then hand over to ShowChakras. Both ask TurnedHeal what becomes of the numbers and which
 * counters answer them. Part of the model is read when a routine is built and part inside Lazy
 * when it runs, so visitors captured by reference must still exist then. AtkChakra leaves its
 * routine in the state of the presentation visitor, where WaitAtkChakraTask looks for it.
 */
#include "game/stage/shows/heals.h"

#include <algorithm>

#include "game/base/numbers/rounding.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/chakra_skill_registry.h"
#include "game/battle/states/summon_presentation_count.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/assets/trail_settings.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/skill_display.h"
#include "game/stage/board/vanishing.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/shows/conversions.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/props.h"

namespace game {
namespace {

using R = Routine2;
using Stage = DamageCalculationContext;
namespace Numbers = SkillDisplayPresentation;

// Numbers that are shown and flown together, with the sum from which DamageOf works out the damage
// of a turned heal.
struct HealGroup {
  SkillDisplayList displays;
  // Stays a Decimal while values are added, so rounding starts in DamageOf.
  Decimal total;  // before it is turned
  // Handed on in the SpecifyDamageObject; HealTask sets it for order 0.
  bool isFirst = false;
};

// The value and its display are added together or not at all: without an attack display the
// converted value is left out of the total as well.
void AddConvertedAttack(HealGroup& group, ModelVisitor& mVisitor, const PresentationVisitor& pVisitor) {
  if (!mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_HEAL) || !pVisitor.ATKDisp) return;
  group.total += mVisitor.ConversionRegistry.GetConvertToHealValue(mVisitor);
  // The adapter lets the attack's number stand in a list of skill displays, so ShowHeals treats it
  // like the others.
  group.displays.push_back(std::make_shared<ATKDisplayToHealDisplayAdapter>(pVisitor.ATKDisp, mVisitor));
}

// What the group's turned heal deals: each group is countered by itself.
SpecifyDamageObject DamageOf(const HealGroup& group, const TurnedHeal& turned, const ModelVisitor& mVisitor) {
  // The status of the turned heal picks the protection: one kind for poison, another for
  // everything else.
  const DmgType protection = IsPoison(turned.Undead.Status) ? DmgType::PROTECTION_POISON_SELF_WITH_BRAKE
                                                            : DmgType::PROTECTION_SKILL_DMG_SELF_WITH_BRAKE;
  // With a total of 1000 and a coefficient of 0.5 this is 500; a protection value of 0.8 then
  // leaves 400.
  const int damage = KWMath::RoundDecimalToInt(group.total * turned.Undead.Coefficient);
  // This second rounding starts from the already rounded damage. Merging both products into one
  // rounding could change the result.
  return {KWMath::RoundDecimalToInt(damage * mVisitor.DmgRegistry.Value(protection)), group.isFirst};
}

// Common end of the heal builders. The turning and the counters are settled at the call; the
// displays are played when the routine runs.
Routine2Ptr ShowHeals(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                      const HealGroup& group) {
  // A heal during a clock bomb is looked up under its own damage kind.
  const TurnedHeal turned =
      TurnedHeal::Of(mVisitor, mVisitor.IsClockBombTraverse ? DmgType::CLOCKBOMB_HEAL : DmgType::HEAL);
  const CounterRoutines answers = turned.Counters(rVisitor, mVisitor, pVisitor, DamageOf(group, turned, mVisitor));
  // The group is copied, since callers pass locals and temporaries. The turn count is copied too,
  // so the lambda needs no model visitor.
  return R::Lazy([=, &pVisitor, turnCount = mVisitor.TurnCount] {
    // Every display of the group is shown, but just this list is enhanced, counted, turned and
    // sent to the bar.
    const SkillDisplayList healing = Numbers::WithValue(group.displays);
    const Routine2Ptr show = ParallelOver(group.displays, [](const SkillDisplayPtr& display) -> Steps {
      // A display without a value is hidden again as soon as it has been shown.
      return display->HasValue() ? display->Show() : R::Serial({display->Show(), display->Hide()});
    });
    // The wait for conversions comes before the enhancing and counting, as a converted attack may
    // be among the numbers. If the heal vanishes, neither traps nor counters are played; otherwise
    // the traps come before the flight and the counters after it.
    return R::Serial(
        {show, ConvertPresentation::WaitConvertTask(pVisitor), HealPresentation::HealDisplayTask(healing, turned),
         turned.Vanishes ? turned.Vanish(healing)
                         : R::Serial({answers.Traps, Numbers::GoToHPBar(healing, turnCount), answers.Counters})});
  });
}

// State of one kind in the presentation visitor, shared by AtkChakra and WaitAtkChakraTask.
struct ActionChakras {
  // May be null, namely when AtkChakra stored nothing; the wait then ends at once.
  Routine2Ptr againstAttack;
};

// Common end of the chakra builders. It checks neither for an empty list nor for hit points, so
// each caller does that first. The model is read at the call, not when the routine runs.
Routine2Ptr ShowChakras(const SkillList& skills, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                        RoutingVisitor& rVisitor, DmgType kind) {
  const SkillDisplayList displays = Numbers::WithValue(Numbers::CreateSkillDisplays(skills, mVisitor));
  const TurnedHeal turned = TurnedHeal::Of(mVisitor, kind);
  const CounterRoutines answers = turned.Counters(rVisitor, mVisitor, pVisitor);
  // Unlike in ShowHeals, traps and counters are played even if the numbers vanish. The end time of
  // 0.5 applies to the flight alone.
  return R::Serial(
      {Numbers::ShowAll(displays), Numbers::EnhanceAll(displays), turned.Turn(displays), answers.Traps,
       turned.Vanishes ? turned.Vanish(displays) : Numbers::GoToHPBar(displays, mVisitor.TurnCount)->EndTime(0.5f),
       answers.Counters});
}

// Tells whether the side that owns the chakra has hit points left at the stage that belongs to
// this kind. A kind without such a stage counts as surviving.
bool OwnerSurvives(const ModelVisitor& mVisitor, DmgType chakra, bool isTurnOwners) {
  const std::optional<StageOfSide> at = ToDamageCalculationContext(chakra, isTurnOwners);
  return !at || mVisitor.CalculateHP(at->Side, at->Stage) > 0;
}

// Displays and chakras are collected at the call, while damage, hit points and vanishing are read
// when the routine starts.
Routine2Ptr ShowReversalEnergy(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor,
                               const TimeKeeper& predatorHeal) {
  constexpr DmgType KIND = DmgType::SKILL_DMG_BY_REVERSAL;
  const SkillDisplayList displays = Numbers::CreateAuraAndSkillDisplays(rVisitor.Invoked(Step::S5P), mVisitor);
  // Copied out of the registry, because the list is used when the lambda runs.
  const SkillList chakras = mVisitor.AntiDamageSkillRegistry.InvokedChakra(AntiDamageInterest::Skill);
  // Its counters fire at a later step.
  return R::Lazy([=, &mVisitor, &rVisitor, &pVisitor] {
    CounterRoutines answers;
    // Without damage left after protection, the answers stay as they were made and no counters are
    // asked for.
    if (mVisitor.DmgRegistry.Value(WithProtection(KIND)) > 0)
      answers =
          CounterPresentation::IndependentPresentation(rVisitor, mVisitor, pVisitor, AntiDamageInterest::Skill, KIND);
    // At less than 1 hit point after the reversal the counters are dropped, but the traps are
    // kept.
    if (mVisitor.CalculateHP(SkillTarget::SELF, Stage::AFTER_SKILL_DAMAGE_BY_REVERSAL) < 1)
      answers.Counters = R::Empty();
    // Vanishing numbers do not fly, so they need not wait for the predator heal either.
    const Routine2Ptr end =
        mVisitor.DmgRegistry.HasVanish(ToVanishType(KIND))
            ? DamageVanishingDisplay::DamageVanishing(
                  mVisitor.AntiDamageSkillService.GetDamageVanishingSkills(ToVanishType(KIND)), displays)
            : R::Serial({BattlePresentation::WaitPredatorHeal(pVisitor, predatorHeal, 0),
                         Numbers::GoToHPBar(displays, mVisitor.TurnCount)});
    // The pointer is read anew at each check, so a missing presentation ends the wait and one that
    // appears meanwhile is noticed.
    const Routine2Ptr summons = WaitWhile("summoned pieces", [&pVisitor] {
      return pVisitor.SummonPresentation && !pVisitor.SummonPresentation->IsFinished();
    });
    // The attack and its physical counters have to be over before the numbers appear. The player's
    // own chakra comes last because it answers this damage.
    return R::Serial({BattlePresentation::WaitATKFix(pVisitor, false), pVisitor.WaitPhysicalCounterPresentation(),
                      Numbers::ShowAll(displays), Numbers::EnhanceAll(displays), Numbers::CountOnBoard(displays),
                      summons, answers.Traps, end, answers.Counters,
                      ChakraPresentation::SkillDmgChakra(SkillTarget::SELF, chakras, mVisitor, pVisitor, rVisitor)});
  });
}

}  // namespace

namespace HealPresentation {

// Sums up the values of the heals, adds a converted attack to the first group and leaves the rest
// to ShowHeals.
Routine2Ptr HealTask(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor, HealType type,
                     int order, const SkillList& heals) {
  // Aura is the one type with displays of its own kind; the other types all take the branch for
  // skill displays.
  HealGroup group{type == HealType::Aura
                      ? Numbers::CreateAuraDisplays(SkillDisplayType::BACKSTAGE, heals, mVisitor, false)
                      : Numbers::CreateSkillDisplays(heals, mVisitor),
                  0, order == 0};
  for (const SkillPtr& heal : heals) {
    const auto value = mVisitor.EffectToValue.find(ModelVisitor::ToEffectToValueKey(*heal));
    // A heal without an entry adds nothing to the total, though its display has already been
    // created.
    if (value != mVisitor.EffectToValue.end()) group.total += value->second;
  }
  // Tied to order 0, so an attack is not counted again in the later groups of the same action.
  if (group.isFirst) AddConvertedAttack(group, mVisitor, pVisitor);
  return ShowHeals(rVisitor, mVisitor, pVisitor, group);
}

// With no heals and order 0, the group holds nothing but the converted attack, or stays empty if
// there is none.
Routine2Ptr ConvertHealOnly(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  return HealTask(rVisitor, mVisitor, pVisitor, HealType::Single, 0, {});
}

// The total is 0, so DamageOf yields 0 whatever the coefficient, and the group does not count as
// the first.
Routine2Ptr SoulUserHeal(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                         SkillDisplayList displays) {
  return ShowHeals(rVisitor, mVisitor, pVisitor, {std::move(displays), 0});
}

// The time keeper completes after the turning, so whoever waits on it goes on before the numbers
// fly. The lambda is mutable because it completes its own copy.
Routine2Ptr HealDisplayTask(const SkillDisplayList& displays, const TurnedHeal& turned, TimeKeeper timeKeeper) {
  return R::Serial({Numbers::EnhanceAll(displays), Numbers::CountOnBoard(displays), turned.Turn(displays),
                    R::Func([timeKeeper]() mutable { timeKeeper.Complete(); })});
}

}  // namespace HealPresentation

namespace ChakraPresentation {

Routine2Ptr AtkChakra(const SkillList& skills, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                      RoutingVisitor& rVisitor) {
  // Without an attack display there is nothing to answer, and an enemy already beaten by the
  // physical counters does not heal.
  if (skills.empty() || !pVisitor.ATKDisp ||
      mVisitor.CalculateHP(SkillTarget::ENEMY, Stage::AFTER_PHYSICAL_COUNTER) <= 0)
    return R::Empty();
  const Routine2Ptr heal = ShowChakras(skills, mVisitor, pVisitor, rVisitor, DmgType::ATK_CHAKRA);
  // One and the same routine is stored and returned: the caller plays it while WaitAtkChakraTask
  // watches it. The heal itself is already built; only the wait before it is lazy.
  return pVisitor.State<ActionChakras>().againstAttack = R::Lazy([heal, &pVisitor] {
           return R::Serial({pVisitor.WaitPhysicalCounterPresentation(), heal});
         });
}

// Looks up the stored routine at every check and ends as soon as there is none or it is no longer
// in time.
Routine2Ptr WaitAtkChakraTask(PresentationVisitor& pVisitor) {
  return WaitWhile("the chakras against an attack", [&pVisitor] {
    const Routine2Ptr& task = pVisitor.State<ActionChakras>().againstAttack;
    return task && task->InTime();
  });
}

Routine2Ptr SkillDmgChakra(SkillTarget target, const SkillList& skills, ModelVisitor& mVisitor,
                           PresentationVisitor& pVisitor, RoutingVisitor& rVisitor) {
  const bool isOwn = target == SkillTarget::SELF, isBomb = mVisitor.IsClockBombTraverse;
  // The own side is tested first, so a clock bomb changes the kind for the enemy's chakra alone.
  const DmgType kind = isOwn    ? DmgType::SKILLDMG_CHAKRA_SELF
                       : isBomb ? DmgType::CLOCKBOMB_SKILLDMG_CHAKRA
                                : DmgType::SKILLDMG_CHAKRA;
  if (skills.empty() || !OwnerSurvives(mVisitor, kind, isOwn)) return R::Empty();
  // Outside a clock bomb the other side must be alive too. For target SELF that is the enemy after
  // its attack chakra, for ENEMY it is SELF after the chakra by reversal.
  if (!isBomb && mVisitor.CalculateHP(Invert(target),
                                      isOwn ? Stage::AFTER_ATK_CHAKRA : Stage::AFTER_SKILLDMG_CHAKRA_BY_REVERSAL) < 1)
    return R::Empty();
  const Routine2Ptr heal = ShowChakras(skills, mVisitor, pVisitor, rVisitor, kind);
  // The own chakra is returned without a wait of its own; ShowReversalEnergy places it behind its
  // counters.
  return isOwn ? heal : R::Lazy([heal, &pVisitor] { return R::Serial({pVisitor.WaitCounterPresentation(), heal}); });
}

// Also plays the normal attack, so even an owner who does not survive gets that part, just without
// the chakra. With no skills nothing is played, not even the attack.
Routine2Ptr ThunderboltChakra(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor) {
  const SkillList& skills = mVisitor.AntiDamageSkillRegistry.InvokedChakra(AntiDamageInterest::Thunderbolt);
  if (skills.empty()) return R::Empty();
  // Given to the attack task and to the wait below, which ties the chakra to the attack's predator
  // heal.
  const TimeKeeper predatorHeal;
  const Routine2Ptr attack = BattlePresentation::GetNormalATKTask(pVisitor, rVisitor, mVisitor, predatorHeal);
  const DmgType kind =
      mVisitor.IsClockBombTraverse ? ToClockBomb(DmgType::THUNDERBOLT_CHAKRA) : DmgType::THUNDERBOLT_CHAKRA;
  Routine2Ptr chakra = R::Empty();
  if (OwnerSurvives(mVisitor, kind, false)) {
    // The heal is built in the capture list, hence at the call, while the waits are made when the
    // routine starts.
    chakra = R::Lazy([=, &pVisitor, isPass = mVisitor.IsPassTraverse(),
                      heal = ShowChakras(skills, mVisitor, pVisitor, rVisitor, kind)] {
      return R::Serial({BattlePresentation::WaitATKFix(pVisitor, isPass), pVisitor.WaitCounterPresentation(),
                        BattlePresentation::WaitPredatorHeal(pVisitor, predatorHeal, 0), heal});
    });
  }
  // The interface is brought up here only if the action has no skill damage.
  return R::Parallel({mVisitor.HasSkillDamage() ? R::Empty() : BattlePresentation::ShowUI(), attack, chakra});
}

// Adds no waits of its own, so the caller has to place it after the fire it answers.
Routine2Ptr FireWallChakra(SkillTarget target, const SkillList& skills, ModelVisitor& mVisitor,
                           PresentationVisitor& pVisitor, RoutingVisitor& rVisitor) {
  const bool isOwn = target == SkillTarget::SELF;
  const DmgType kind = isOwn                          ? DmgType::FW_CHAKRA_SELF
                       : mVisitor.IsClockBombTraverse ? ToClockBomb(DmgType::FW_CHAKRA_ENEMY)
                                                      : DmgType::FW_CHAKRA_ENEMY;
  return !skills.empty() && OwnerSurvives(mVisitor, kind, isOwn)
             ? ShowChakras(skills, mVisitor, pVisitor, rVisitor, kind)
             : R::Empty();
}

// Here even the skills and hit points are read when the routine starts. All three visitors are
// captured by reference and must live until then.
Routine2Ptr CurseChakra(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor) {
  return R::Lazy([&] {
    const SkillList& skills = mVisitor.AntiDamageSkillRegistry.InvokedChakra(AntiDamageInterest::Curse);
    // With nothing to show, the step still takes a wait of 1 instead of ending at once.
    if (skills.empty() || mVisitor.CalculateHP(SkillTarget::SELF, Stage::AFTER_CURSE_COUNTER) < 1) return R::Wait(1);
    return ShowChakras(skills, mVisitor, pVisitor, rVisitor, DmgType::CURSE_CHAKRA)
        ->EndTime(ChargePresentation::HasChargeView() ? 3.5f : 2);
  });
}

}  // namespace ChakraPresentation

namespace ReversalPresentation {

Routine2Ptr ShowExclamationMark(std::optional<Location> location) {
  return BattleParticleUtils::LoadOnce("ESC_FX", 0.1f, [location](SceneObject& effects) {
    // The loaded effects are switched off as a whole; just the mark found in them is placed and
    // played.
    effects.SetActive(false);
    SceneObject* mark = effects.Find("icon_Exclamation");
    GameBoardCellView* cell = Props::Cell(location);
    // Without a mark or a cell the sound is left out as well.
    if (!mark || !cell) return;
    Props::PlaceLit(*mark, cell->Object(), EscapeParamSettings().exclamationIconPosition);
    BattleParticleUtils::PlayParticle(*mark, false);
    mark->Destroy(2);
    AudioManager::PlayAudioEvent(SE::SWAP_EXCLAMATION);
  });
}

// Takes the first reversal child among the composite brothers of the skill; if there is none,
// nothing is shown.
Routine2Ptr ShowReversalBoardEffectIfNeed(const TurnStateMachine& stm, const Skill& skill,
                                          std::optional<Location> location) {
  const SkillList brothers = SkillUtils::GetCompositeBrotherSkills(stm, skill);
  const auto reversal =
      std::ranges::find_if(brothers, [](const SkillPtr& brother) { return IsChildReversalSkill(*brother); });
  return reversal == brothers.end() ? R::Empty() : ShowReversalBoardEffect(*reversal, location);
}

// A null skill is allowed and shows nothing.
Routine2Ptr ShowReversalBoardEffect(const SkillPtr& skill, std::optional<Location> location) {
  return skill ? Props::ShowMark(IsChildHealOfReversalHeal(*skill) ? "B_RH" : "B_RE", location, skill) : R::Empty();
}

// Neither clock bombs nor passes show a reversal.
Routine2Ptr ReversalEnergy(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor) {
  if (mVisitor.IsClockBombTraverse || mVisitor.IsPassTraverse()) return R::Empty();
  const TimeKeeper predatorHeal;
  // Elements in braces are evaluated from left to right, so the attack task is requested before
  // the reversal is built. Both then run side by side and meet at the predator heal.
  return R::Parallel({BattlePresentation::GetNormalATKTask(pVisitor, rVisitor, mVisitor, predatorHeal),
                      R::Serial({BattlePresentation::ShowUI(), R::Wait(0.1f),
                                 ShowReversalEnergy(mVisitor, rVisitor, pVisitor, predatorHeal)})});
}

}  // namespace ReversalPresentation

}  // namespace game
