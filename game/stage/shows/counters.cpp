/*
 * Builds the routines that show how guards answer damage: plates light up, traps spring, and
 * counter numbers fly to the HP bar. IndependentPresentation picks the invoked skills by a filter
 * and hands them to CounterTask, which reveals the guards and then makes the numbers. A heal that
 * undeath turns into damage is a TurnedHeal and can be answered in turn, so SecondCounterTask may
 * lead back into CounterTask. The results go to the caller as CounterRoutines or into a queue of
 * the PresentationVisitor, which also remembers the skills already shown.
 */
#include "game/stage/shows/counters.h"

#include <algorithm>

#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/protection_counter_model.h"
#include "game/definitions/battles/sides.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/skill_display.h"
#include "game/stage/board/vanishing.h"
#include "game/stage/hud/combo_icon.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/lights.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/skill_looks.h"
#include "game/stage/shows/status_presentation.h"

namespace game {
namespace {

using R = Routine2;
using Interest = AntiDamageInterest;

// Kept in stage state, so the random sequence goes on from one display to the next. Between(-30,
// 30) with a draw of 0.25 gives -15.
struct Jitter {
  LegacyRandom random;
  float Between(float low, float high) { return low + (high - low) * static_cast<float>(random.NextDouble()); }
};

bool IsOneOf(DmgType kind, std::initializer_list<DmgType> kinds) {
  return std::ranges::count(kinds, kind) > 0;
}

// Whether damage of this kind lands on the side that is not acting.
bool HitsOtherSide(DmgType kind) {
  using enum DamageElement;
  if (IsOneOf(kind, {CLOCKBOMB_SKILL_DMG, SKILL_DMG, POISON, CLOCKBOMB_POISON, FIRE_WALL_TO_ENEMY,
                     ToClockBomb(FIRE_WALL_TO_ENEMY)}))
    return true;
  // Heals count only once undeath has turned them: ATK_CHAKRA itself gives false, while
  // ToSkillAntiHeal(ATK_CHAKRA) and ToPoisonAntiHeal(ATK_CHAKRA) give true. Damage that matches
  // neither list is taken to land on the acting side.
  const DmgType theirHeals[] = {CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY,
                                CLOCKBOMB_SKILLDMG_CHAKRA,
                                PHYSICAL_HEAL_TRAP,
                                ATK_CHAKRA,
                                SKILL_HEAL_TRAP_ENEMY,
                                SKILLDMG_CHAKRA,
                                THUNDERBOLT_CHAKRA,
                                FW_CHAKRA_ENEMY,
                                ToClockBomb(THUNDERBOLT_CHAKRA),
                                ToClockBomb(FW_CHAKRA_ENEMY)};
  return std::ranges::any_of(
      theirHeals, [&](DmgType heal) { return kind == ToSkillAntiHeal(heal) || kind == ToPoisonAntiHeal(heal); });
}

// Asking also marks the skill, so a second question about the same id gives false. Ask only when
// the showing will really be built.
bool IsFirstTime(std::vector<std::string>& shown, const Skill& skill) {
  if (std::ranges::count(shown, skill.UqId()) > 0) return false;
  shown.push_back(skill.UqId());
  return true;
}

// A guard against several kinds of damage lights the plates of all of them.
void LightGuards(const ModelVisitor& mVisitor, const Skill& skill, Interest interest, bool isAlone) {
  IBattleUI& hud = Props::Hud(skill.Region() == mVisitor.PlayersRegion);
  // `interest` serves a guard that stands alone; the children of a group bring their own. Plates
  // are only added here, and the callers run ShowFx right after to show them.
  const MultipleAntiDamageSkillInfo* group =
      isAlone ? nullptr : mVisitor.AntiDamageSkillService.GetMultipleInterestFromChild(skill);
  if (!group) return hud.AddTemporaryFx(interest, ToAntiDamageType(skill));
  for (const SkillPtr& child : group->Children)
    hud.AddTemporaryFx(ToAntiDamageInterest(*child), ToAntiDamageType(*child));
}

Routine2Ptr LoadBiteParticle() {
  return BattleParticleUtils::LoadOnce(
      "T2", 3, [](SceneObject& bite) { OverlayParticlesCamera::AddSceneObject(bite, Props::ScreenSize() * 0.5f); });
}

// The trap's character stands up, and lies down again as an ordinary piece.
Routine2Ptr RaiseTrap(const SkillPtr& trap, GameBoardCellView& cell, const SkillDisplayPtr& name,
                      const ModelVisitor& mVisitor) {
  const Handle<GamePiece> piece = cell.Piece();
  const Handle<GameChara> chara = cell.Chara();
  const auto mode = SubstanceMode::WITHOUT_CAMERAZOOM;
  // Runs 1.2 after the trap began to rise, when the piece may be gone; hence the handles and the
  // test.
  const Routine2Ptr lieDown = R::Lazy([=] {
    if (piece) piece->SetTrapStatus(false, true);
    return BattlePresentation::RevertCharaSubstantial(piece, chara, mode, true);
  });
  const Routine2Ptr clean = R::Lazy([=] {
    return R::Parallel({BoardComboIconView::ShowAll(), StatusIconPresentation::RemoveStatusIcon(trap),
                        R::Serial({name->Hide(), R::Func([name] { name->Destroy(); })})});
  });
  // Done at once, not as a step of the routine. InvokeTrap calls this function from within a Lazy,
  // so the board effect and the clock go when the trap springs, not when its routine is built.
  BoardEffects::Instance().RemoveBoardEffect(SkillUtils::TrimCompositeSkillUqIDPostfix(trap->UqId()));
  cell.DestroyClockView();
  return R::Parallel({name->Show(),
                      BattlePresentation::CharaSubstantialTask(piece, chara, cell.Location(), mode, false),
                      mVisitor.IsPlayersTurn()
                          ? R::Then(0.3f, StatusIconPresentation::AddStatusIcon(trap, mVisitor.PlayersRegion, true))
                          : R::Empty(),
                      R::Then(1.2f, R::Parallel({lieDown, clean}))});
}

Routine2Ptr RevealGuard(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const SkillPtr& skill, Interest sequence,
                        bool isIndependent) {
  // Comes before the trap test: a guard set off by its piece, trap or not, goes to the hooks of
  // its cell and leaves the caller nothing to play.
  if (ToAntiDamageTriggerType(*skill) == AntiDamageTriggerType::Piece) {
    CounterPresentation::PieceCounterTask(pVisitor, mVisitor, skill);
    return R::Empty();
  }
  if (!skill->IsTrap()) return R::Empty();
  const Routine2Ptr trap = CounterPresentation::TrapTask(pVisitor, mVisitor, skill, ToAntiDamageInterest(*skill));
  // A trap goes to one place, into a queue or back to the caller; both would play it twice. Atk is
  // tested before Skill, so a dependent sequence with both flags joins the attack's queue.
  if (isIndependent && Flag(sequence, Interest::Thunderbolt))
    pVisitor.AddThunderboltCounterTrapTask(trap);
  else if (!isIndependent && Flag(sequence, Interest::Atk))
    pVisitor.AddPhysicalCounterTrapTask(trap);
  else if (!isIndependent && Flag(sequence, Interest::Skill))
    pVisitor.AddSkillCounterTrapTask(trap);
  else
    return trap;
  return R::Empty();
}

bool CanAnswer(const ModelVisitor& mVisitor, Interest sequence, Region side, DmgType damage) {
  const bool needsSurvivor = std::ranges::any_of(
      std::array{Interest::Atk, Interest::Skill, Interest::Thunderbolt, Interest::Fire, Interest::Poison},
      [&](Interest interest) { return Flag(sequence, interest); });
  // Compares the whole value, not a flag: a pure attack sequence asks as plain ATK whatever kind
  // it was given, except UNKNOWN, which is passed on as it is.
  if (sequence == Interest::Atk && damage != DmgType::UNKNOWN) damage = DmgType::ATK;
  return !needsSurvivor || mVisitor.AntiDamageSkillService.CounterService.CanInvoke(side, damage);
}

bool IsAttackUnanswerable(const ModelVisitor& mVisitor) {
  return mVisitor.IsPenetrating() || mVisitor.DmgRegistry.HasVanish(ToVanishType(DmgType::ATK)) ||
         mVisitor.ConversionRegistry.HasConvertInfo();
}

DmgType HealTrapKind(const ModelVisitor& mVisitor, const Skill& heal, DmgType damage) {
  // The order decides: a heal on oneself comes before the rest, and the heal trap of an attack
  // stays PHYSICAL_HEAL_TRAP even in a clock bomb traverse.
  if (HasAny(damage, DamageElement::Self)) return DmgType::SKILL_HEAL_TRAP_SELF;
  if (ToAntiDamageInterest(heal) == Interest::Atk) return DmgType::PHYSICAL_HEAL_TRAP;
  return mVisitor.IsClockBombTraverse ? DmgType::CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY : DmgType::SKILL_HEAL_TRAP_ENEMY;
}

// At its side's bar, unless it belongs to a cell.
SkillDisplayPtr CreateCounterDisplay(ModelVisitor& mVisitor, const Skill& skill, DmgType damage,
                                     std::optional<SpecifyDamageObject> specified, bool isOneOfSeveral) {
  const SkillDisplayType kind =
      skill.Type() == SkillType::HEAL
          ? ToSkillDisplayType(skill)
          : ToSkillDisplayType(ToAntiDamageInterest(skill), skill.Region() == mVisitor.TurnRegion);
  const auto display = std::dynamic_pointer_cast<SkillDisplay>(
      SkillDisplayPresentation::CreateSkillDisplay(kind, skill, mVisitor, damage, true, specified));
  if (!display) return nullptr;
  if (kind != SkillDisplayType::SINGLE) {
    Vector2 at = Props::Hud(skill.Region() == mVisitor.PlayersRegion).Hpbar().HpViewCenter();
    // Several numbers at one bar are scattered, up to 30 to either side and up to 30 along y, so
    // that they do not cover one another; a single one stays centred.
    if (isOneOfSeveral) at = at + Vector2{StageState<Jitter>().Between(-30, 30), StageState<Jitter>().Between(0, 30)};
    display->SetPosition(at.x, at.y);
  }
  return Overlay2DCamera::AddToDisplayList(display, true, Layer::OVERLAY);
}

// What answers the heal of a heal trap that was turned into damage.
CounterRoutines SecondCounterTask(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                                  DmgType damage) {
  // Goes from the damage back to the heal it would have come from. A kind outside the first three
  // is taken for that of an attack's heal trap.
  const DmgType heal = damage == DmgType::CLOCKBOMB_SKILL_DMG     ? DmgType::CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY
                       : damage == DmgType::SKILL_DMG             ? DmgType::SKILL_HEAL_TRAP_ENEMY
                       : damage == DmgType::SKILL_DMG_BY_REVERSAL ? DmgType::SKILL_HEAL_TRAP_SELF
                                                                  : DmgType::PHYSICAL_HEAL_TRAP;
  const TurnedHeal turned = TurnedHeal::Of(mVisitor, heal);
  // The comparison with `damage` ends the chain. The turned heal of an attack's trap maps to
  // PHYSICAL_HEAL_TRAP above and so comes back as the damage just answered; without the test
  // CounterTask would be entered for it again and again.
  if (!turned.IsTurned() || turned.Vanishes || turned.Kind == damage || !(mVisitor.DmgRegistry.Value(turned.Kind) > 0))
    return {};
  return turned.Counters(rVisitor, mVisitor, pVisitor);
}

}  // namespace

namespace CounterPresentation {

CounterRoutines IndependentPresentation(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                                        AntiDamageInterest interest, DmgType triggeredDamage,
                                        std::optional<SpecifyDamageObject> specifyDamage) {
  using enum DamageElement;
  // Guards are sought on the side that the damage hits, among normal ones and traps, unless a case
  // below changes the filter.
  GuardFilter filter{
      .Side = HitsOtherSide(triggeredDamage) ? BattleUtils::Invert(mVisitor.TurnRegion) : mVisitor.TurnRegion,
      .Interest = interest,
      .SkillType = AntiDamageType::COUNTER,
      .Category = GuardFilter::NormalAndTrap,
      .Element = triggeredDamage};
  bool isInvokingTwice = false;
  // Poison is answered by traps alone and a turned heal trap by normal guards alone, both with
  // COUNTER only. Fire walls leave the filter as it stands. Other damage also admits COUNTERHEAL,
  // joined to COUNTER as a bit.
  if (interest == Interest::Poison) {
    filter.Category = SkillCategory::TRAP;
  } else if (IsOneOf(triggeredDamage, {ToSkillAntiHeal(CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY),
                                       ToSkillAntiHeal(PHYSICAL_HEAL_TRAP), ToSkillAntiHeal(SKILL_HEAL_TRAP_ENEMY)})) {
    filter.Category = SkillCategory::NORMAL;
    isInvokingTwice = true;
  } else if (!IsOneOf(triggeredDamage, {FIRE_WALL_TO_SELF, FIRE_WALL_TO_ENEMY, ToClockBomb(FIRE_WALL_TO_ENEMY)})) {
    filter.SkillType = static_cast<AntiDamageType>(static_cast<int>(AntiDamageType::COUNTER) |
                                                   static_cast<int>(AntiDamageType::COUNTERHEAL));
  }
  return CounterTask(rVisitor, mVisitor, pVisitor, rVisitor.PCHelper().GetInvokedSkills(filter), interest, filter.Side,
                     triggeredDamage, specifyDamage, true, isInvokingTwice);
}

CounterRoutines CounterTask(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                            const SkillList& invokedSkills, AntiDamageInterest sequenceInterest,
                            Region counterSkillRegion, DmgType triggeredDamage,
                            std::optional<SpecifyDamageObject> specifyDamage, bool isIndependent,
                            bool isInvokingTwice) {
  SkillList skills = invokedSkills;
  std::erase_if(skills, [&](const SkillPtr& skill) { return NotFlag(ToAntiDamageInterest(*skill), sequenceInterest); });
  if (skills.empty()) return {};
  // Built before the checks that follow, so a trap still springs when no counter may come of it.
  const Routine2Ptr traps = ParallelOver(skills, [&](const SkillPtr& skill) {
    return RevealGuard(pVisitor, mVisitor, skill, sequenceInterest, isIndependent);
  });
  if (!CanAnswer(mVisitor, sequenceInterest, counterSkillRegion, triggeredDamage)) return {traps};
  if (IsOneOf(triggeredDamage, {DmgType::POISON, DmgType::CLOCKBOMB_POISON}) &&
      mVisitor.DmgRegistry.HasVanish(ToVanishType(triggeredDamage)))
    return {traps};

  const auto isReversal = [](const SkillPtr& skill) { return IsChildHealOfReversalHeal(*skill); };
  // Both values are taken before the erasure below. So the guards that were invoked, not the
  // numbers that remain, decide on the scatter and on whether a second round is sought.
  const bool areSeveral = std::ranges::count_if(skills, std::not_fn(isReversal)) > 1;
  const bool hasHeal = std::ranges::count(skills, SkillType::HEAL, &Skill::Type) > 0;
  // An attack that cannot be answered keeps just the child heals of a reversal.
  if (sequenceInterest == Interest::Atk && IsAttackUnanswerable(mVisitor))
    std::erase_if(skills, std::not_fn(isReversal));

  SkillDisplayList displays;
  std::vector<Steps> turnings, flights;
  for (const SkillPtr& skill : skills) {
    const SkillDisplayPtr display = CreateCounterDisplay(mVisitor, *skill, triggeredDamage, specifyDamage, areSeveral);
    if (!display) continue;
    // Only heals can be turned. Other skills get an empty TurnedHeal, so their number does not
    // change and flies straight to the bar.
    const TurnedHeal turned = skill->Type() == SkillType::HEAL
                                  ? TurnedHeal::Of(mVisitor, HealTrapKind(mVisitor, *skill, triggeredDamage))
                                  : TurnedHeal();
    const Routine2Ptr flight =
        turned.Vanishes ? turned.Vanish({display}) : SkillDisplayPresentation::GoToHPBar({display}, mVisitor.TurnCount);
    if (isReversal(skill)) pVisitor.SetLastReversalHealTask(flight);
    displays.push_back(display);
    turnings.push_back(turned.Turn({display}));
    flights.push_back(flight);
  }
  const CounterRoutines second =
      hasHeal ? SecondCounterTask(rVisitor, mVisitor, pVisitor, triggeredDamage) : CounterRoutines();
  // Turned heals must change before the second round's traps spring against them, and the numbers
  // land before the second counters appear. The running counter is reported complete as the last
  // step, so that what waits for it does not start early.
  const Routine2Ptr counters =
      R::Serial({SkillDisplayPresentation::ShowAll(displays), SkillDisplayPresentation::EnhanceAll(displays),
                 R::Parallel(std::move(turnings)), second.Traps, R::Parallel(std::move(flights)), second.Counters,
                 isIndependent ? R::Empty() : pVisitor.CompleteRunningCountetTask(sequenceInterest)});
  // Counters that join a queue are not returned as well, or they would play twice. `traps` goes
  // back in either case, since RevealGuard has already left out those it queued.
  const bool hasLane = !isIndependent && !isInvokingTwice;
  if (hasLane && sequenceInterest == Interest::Skill)
    pVisitor.AddSkillCounterTask(counters);
  else if (hasLane && sequenceInterest == Interest::Atk)
    pVisitor.AddPhysicalCounterTask(counters);
  else
    return {traps, counters};
  return {traps};
}

void PieceCounterTask(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const SkillPtr& skill) {
  const std::optional<Location> location = mVisitor.GetSkillLocation(*skill);
  if (!location) return;
  const Routine2Ptr light = R::Lazy([&mVisitor, skill] {
    LightGuards(mVisitor, *skill, ToAntiDamageInterest(*skill), false);
    return Props::Hud(skill->Region() == mVisitor.PlayersRegion).ShowFx();
  });
  // The light is set on each call, but the breaking or the trap below on the first call for a
  // skill only, so that one piece is not killed twice.
  pVisitor.SetHock_5A(*location, light);
  if (!IsFirstTime(pVisitor.InvokedPieceCounter, *skill)) return;
  const Routine2Ptr kill = R::Func(
      [&pVisitor, &mVisitor, location] { BattlePresentation::KillFlippedChara(pVisitor, mVisitor, *location); });
  if (!skill->IsTrap())
    return pVisitor.SetHock_5A(
        *location, R::Parallel({BattlePresentation::BreakParticle(skill, mVisitor.SkillLocationRegistry), kill}));
  // The trap is registered as in process just while it plays, and its piece is killed after that.
  // An ordinary guard breaks and is killed at the same time.
  pVisitor.SetHock_5A(
      *location,
      R::Serial({R::Func([&pVisitor, skill] { pVisitor.AddProcessingPieceCounterTrapPresentation(skill); }),
                 InvokeTrap(skill, mVisitor),
                 R::Func([&pVisitor, skill] { pVisitor.removeProcessingPieceCounterTrapPresentation(skill); }), kill}));
}

Routine2Ptr TrapTask(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const SkillPtr& skill,
                     AntiDamageInterest interest) {
  const Routine2Ptr light = R::Lazy([&mVisitor, skill, interest] {
    LightGuards(mVisitor, *skill, interest, SkillUtils::IsClockBombSkill(*skill));
    return Props::Hud(skill->Region() == mVisitor.PlayersRegion).ShowFx();
  });
  // IsFirstTime is asked while the routine is built, not when it runs: of two tasks built in
  // advance for one trap, the first springs it and both light the plates. A clock bomb skill
  // lights its own plate, without its group.
  return R::Parallel(
      {light, IsFirstTime(pVisitor.InvokedCounterTrap, *skill) ? InvokeTrap(skill, mVisitor) : R::Empty()});
}

Routine2Ptr InvokeTrap(const SkillPtr& trap, ModelVisitor& mVisitor) {
  // The name and the location are taken now, while the cell is looked up when the trap springs. If
  // the name or the cell is missing, no character rises and just the status icon is removed.
  const SkillDisplayPtr name = SkillDisplayPresentation::CreateTrapDisplay(*trap, mVisitor);
  return R::Lazy([&mVisitor, trap, name, location = mVisitor.GetSkillLocation(*trap)] {
           GameBoardCellView* cell = Props::Cell(location);
           return R::Parallel({LightsManager::ToDark(), LoadBiteParticle(),
                               R::Then(0.8f, R::Parallel({PlaySound(SE::FIRE_TRAP),
                                                          SkillPresentation::ShowTrapEffectText(trap->SkillDef())})),
                               cell && name ? RaiseTrap(trap, *cell, name, mVisitor)
                                            : StatusIconPresentation::RemoveStatusIcon(trap)});
         })
      ->EndTime(2);
}

}  // namespace CounterPresentation

// Kind stays the heal itself when undeath does not apply; otherwise it becomes the damage made of
// it. That damage vanishes only if the registry has both a value and a vanish for its type, and
// only then are the vanishing skills collected.
TurnedHeal TurnedHeal::Of(const ModelVisitor& mVisitor, DmgType heal) {
  TurnedHeal turned{mVisitor.GetUndeadInfo(heal), heal, false, {}};
  if (!turned.IsTurned()) return turned;
  TurnUndead(turned.Kind, turned.Undead.Status);
  const DmgType vanish = ToVanishType(turned.Kind);
  turned.Vanishes = mVisitor.DmgRegistry.HasValue(vanish) && mVisitor.DmgRegistry.HasVanish(vanish);
  if (turned.Vanishes) turned.VanishingSkills = mVisitor.AntiDamageSkillService.GetDamageVanishingSkills(vanish);
  return turned;
}

CounterRoutines TurnedHeal::Counters(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                                     std::optional<SpecifyDamageObject> specifyDamage) const {
  if (!IsTurned()) return {};
  // The status picks the interest. A heal turned to poison can thus be answered by traps alone, as
  // the filter there narrows for Poison.
  return CounterPresentation::IndependentPresentation(rVisitor, mVisitor, pVisitor,
                                                      IsSkillDamage(Undead.Status) ? Interest::Skill : Interest::Poison,
                                                      Kind, specifyDamage);
}

Routine2Ptr TurnedHeal::Turn(const SkillDisplayList& displays) const {
  if (!IsTurned()) return R::Empty();
  // Captures the values rather than `this`: in CounterTask the TurnedHeal is a local of the loop
  // and is gone before the routine runs. Vanish copies its skills for the same reason.
  return R::Lazy([displays, toPoison = IsPoison(Undead.Status), factor = Undead.Coefficient] {
    return ParallelOver(displays, [&](const SkillDisplayPtr& display) {
      return toPoison ? display->HealToPoison(factor) : display->HealToSkillDamage(factor);
    });
  });
}

Routine2Ptr TurnedHeal::Vanish(const SkillDisplayList& displays) const {
  if (!Vanishes) return R::Empty();
  return R::Lazy(
      [displays, skills = VanishingSkills] { return DamageVanishingDisplay::DamageVanishing(skills, displays); });
}

}  // namespace game
