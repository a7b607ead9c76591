// What a draw shows in the hands: new pieces, auras that come and go, and all that its steps have left for its end.
#include "game/battle/board/turn_state.h"
#include "game/stage/sequence/routine_parts.h"
#include "game/stage/shows/confusion.h"
#include "game/stage/shows/conversions.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/heals.h"

namespace game::BattlePresentation {
namespace {

using enum HandSlot;

Routine2Ptr Slots(PresentationVisitor& pVisitor, std::initializer_list<HandSlot> slots) {
  // Each slot is asked for only when its turn comes, so what earlier steps put there is seen.
  // `pVisitor` is held by reference and has to outlive the routine.
  return SerialOver(slots, [&](HandSlot slot) { return R::Lazy([&pVisitor, slot] { return pVisitor.Slot(slot); }); });
}

Routine2Ptr GetDragonScalePresentation(const SkillList& scales, ModelVisitor& mVisitor) {
  // False only in the opponent's turn with a count of 1; the scales then show their counter
  // without the aura text.
  const bool isIntroduced = mVisitor.TurnCount != 1 || mVisitor.IsPlayersTurn();
  return R::Lazy([=, &mVisitor] {
    return ParallelOver(scales, [&](const SkillPtr& scale) {
      return R::Parallel({ShowProtectionCounterFx(mVisitor, scale),
                          isIntroduced ? AuraText(scale, mVisitor)->EndTime(0.6f) : R::Empty()});
    });
  });
}

Routine2Ptr GetCoercionPresentation(const SkillList& coercions, ModelVisitor& mVisitor) {
  if (coercions.empty()) return R::Empty();
  const bool isPlayers = mVisitor.IsPlayersTurn();
  // Runs when played, so the hand shows the registry as it is at that moment, not as it was when
  // the end of the draw was put together.
  const auto show = [=, &mVisitor] {
    const auto flash = [&](const SkillPtr& skill) { return StatusIconPresentation::FlashStatusIcon(skill, isPlayers); };
    return R::Parallel({ParallelOver(coercions, flash),
                        BackstagePresentation::Of(isPlayers).BackStageCoercion(mVisitor.Registries.BuffRegistry)});
  };
  return R::Lazy(show)->EndTime(1);
}

// How a draw and a pass both begin their end.
Routine2Ptr DamagingAuras(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  return R::Serial(
      {Slots(pVisitor, {EnhanceAuraTask, SkillDamageAuraTask, ThunderboltAuraTask, WaveAuraTask, WedgeGeneratorAuraTask,
                        DrainAuraTask, HealAuraTask, PoisonAuraTask, BolideAuraTask}),
       GetDragonScalePresentation(rVisitor.Invoked(Step::S2O), mVisitor)});
}

Routine2Ptr Curses(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                   Routine2Ptr counter) {
  return R::Serial({CursePresentation::CurseDamage(rVisitor, mVisitor, std::move(counter)),
                    ChakraPresentation::CurseChakra(mVisitor, pVisitor, rVisitor)});
}

}  // namespace

// What is going to be modified again in this draw keeps what it shows; the rest is cleared.
Routine2Ptr UpdateBackStage(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, Region turnRegion,
                            const BattleCardList& entry, bool isInit) {
  const bool isPlayers = turnRegion == mVisitor.PlayersRegion;
  const BuffRegistry& buffs = mVisitor.Registries.BuffRegistry;
  const auto wouldRun = [&rVisitor, &mVisitor](Step step) { return TurnState::Of(step).WouldExec(rVisitor, mVisitor); };
  // Called only when the step for the pieces lets the series go on, whereas the checks for debuffs
  // and coercion further down are made while the routine is built. Null means there is nothing to
  // play.
  const auto clearBuffs = [=, &rVisitor, &mVisitor, &buffs]() -> Steps {
    const bool hasAura = !EnteredAuras(mVisitor, SkillType::BUFF, mVisitor.PlayersRegion).empty();
    // Any one of the three is enough to keep what is shown: an entered buff aura, step S2D still
    // to run, or skills invoked by a clock bomb.
    if (hasAura || wouldRun(Step::S2D) || !rVisitor.Invoked_2D_Clockbomb.empty()) return nullptr;
    return BackstagePresentation::Of(isPlayers).BackStageBuff(buffs);
  };
  // Having entered is not enough here, as it is for the buff auras above: the debuff aura must
  // also be able to invoke now.
  const bool hasDebuffAura =
      std::ranges::any_of(EnteredAuras(mVisitor, SkillType::DEBUFF, mVisitor.OpponentsRegion),
                          [&](const SkillPtr& aura) { return aura->CanInvoke(mVisitor, rVisitor); });

  // A drawn piece goes on coming in while the rest of the draw plays.
  constexpr float COMES_IN = 0.2f;
  BackstagePresentation& hand = BackstagePresentation::Of(isPlayers);
  const Routine2Ptr pieces = hand.UpdateBackstage(turnRegion, entry, true, isInit);
  // At the start, or with nothing drawn, the pieces are waited for in full. In other draws the
  // next step begins after 0.2.
  return R::Serial({isInit || entry.empty() ? pieces : pieces->EndTime(COMES_IN), R::Lazy(clearBuffs),
                    hasDebuffAura || wouldRun(Step::S2F) ? R::Empty() : hand.BackStageDeBuff(buffs),
                    wouldRun(Step::S2T) ? R::Empty() : hand.BackStageCoercion(buffs),
                    isPlayers ? ChargePresentation::AddChargeEffect(entry) : R::Empty()});
}

Routine2Ptr HideAuraEffect(ModelVisitor& mVisitor, const TurnStateMachine& stateMachine) {
  const auto hasLeft = [&](const Skill& aura) {
    // The id of a composite child without its postfix is the id of its parent. The parent's effect
    // stays as long as one such child is among the current skills, even if the parent itself is no
    // longer entered.
    const auto isChild = [&](const SkillPtr& skill) {
      return skill->IsCompositeChild() && SkillUtils::TrimCompositeSkillUqIDPostfix(skill->UqId()) == aura.UqId();
    };
    return std::ranges::none_of(mVisitor.EntriedAura, [&](const SkillPtr& entered) { return *entered == aura; }) &&
           std::ranges::none_of(stateMachine.AllSkills, isChild);
  };
  // The introduced auras of both regions come in one list, so each one that has left is hidden in
  // both hands without asking whose it was.
  return ParallelOver(Where(AuraPresentation::IntroducedAuras_BothRegion(), hasLeft), [](const SkillPtr& aura) {
    return R::Parallel({StatusIconPresentation::RemoveStatusIcon(aura, true),
                        BackstagePresentation::Of(true).HideAuraEffect(aura),
                        BackstagePresentation::Of(false).HideAuraEffect(aura)});
  });
}

Routine2Ptr AuraEnds(const SkillPtr& aura, bool isPlayers) {
  // The clock is set to 0 before the icon and the hand's effect go. A self-cursed skill keeps its
  // icon here.
  return R::Serial(
      {R::Func([=] { BackstagePresentation::ChangeClockCount(aura, 0, isPlayers); }),
       SkillUtils::IsSelfCursedSkill(*aura) ? R::Empty() : StatusIconPresentation::RemoveStatusIcon(aura, true),
       BackstagePresentation::Of(isPlayers).HideAuraEffect(aura)});
}

Routine2Ptr AddAuraEffect(const SkillList& auras, PlayerType pType, const ClockSkillWatcherRegistry& watchers) {
  return ParallelOver(auras, [&](const SkillPtr& aura) {
    // The auras start together, and each holds up what follows for only 0.01.
    return BackstagePresentation::AddAuraEffect(pType, aura, watchers)->EndTime(0.01f);
  });
}

Routine2Ptr BackStageDebuffEffect(const SkillList& debuffs, Region playersRegion, PlayerType pType,
                                  const BuffRegistry& buff) {
  if (debuffs.empty()) return R::Empty();
  const auto announce = [=](const SkillPtr& debuff) {
    // Asked when played: a debuff whose icon is already up only flashes it, one without an icon is
    // introduced with its text.
    return BackstagePresentation::IsAddedStatusIcon(pType, debuff)
               ? StatusIconPresentation::FlashStatusIcon(debuff, pType == PlayerType::PLAYER)
               : BackstagePresentation::ShowAuraTextAndStatusIcon(debuff, playersRegion);
  };
  // `buff` is held by reference and must outlive the routine, while the list of debuffs is copied.
  const auto show = [=, &buff] {
    return R::Parallel(
        {ParallelOver(debuffs, announce), BackstagePresentation::GetBackStage(pType).BackStageDeBuff(buff)});
  };
  return R::Lazy(show)->EndTime(0.6f);
}

Routine2Ptr BackStageLock(ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  // This test is made on the call, the locking on play. AllBackStageEffects calls it from a lazy
  // step, so a forced piece set by an earlier step still counts.
  if (pVisitor.ForceEntrieUqID.empty()) return R::Empty();
  const bool isPlayers = mVisitor.IsPlayersTurn();
  return R::Serial({R::Func([=, &pVisitor] { Hud(isPlayers).LockPiecesExcept(pVisitor.ForceEntrieUqID, true); }),
                    PlaySound(SE::LOCK), isPlayers ? R::Empty() : R::Wait(2)});
}

Routine2Ptr AllBackStageEffects(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                                Routine2Ptr curseCounterTask) {
  const auto whileAlive = [&mVisitor](std::function<Steps()> show) {
    // Life is checked when the step is reached, after the curses, whose damage may have ended it.
    // Checked while the list is built, a side that dies on the way would still get its charges,
    // lock and confusion.
    return R::Lazy([=, &mVisitor] {
      return IsAlive(mVisitor, SkillTarget::SELF, DamageCalculationContext::DRAW) ? show() : nullptr;
    });
  };
  // The list gives the order of play. What goes through Slots is fetched when it is reached, but
  // ClockBombTask and the invoked skills of S2T are read while the list is built, so both have to
  // be in place before this call. The steps that need a living side stand last, behind all the
  // damage.
  return R::Serial(
      {UndeadEffect::Refresh(*CurrentScene().Game), CursePresentation::CurseEffect(rVisitor, mVisitor),
       DamagingAuras(rVisitor, mVisitor, pVisitor),
       Slots(pVisitor,
             {ManalizeAuraTask, HuKaSetsuGetsuTask, ShikiorioriAuraTask, SoulConsumerTask, DamageFieldAuraTask,
              ElementalZoneTask, OrderTask, StellarStreamAuraTask, HoroscopeTask, CellModifyAuraTask}),
       pVisitor.ClockBombTask, GetCoercionPresentation(rVisitor.Invoked(Step::S2T), mVisitor),
       Slots(pVisitor, {DebbuffAuraToEnemyTask}), BuffPresentation::GetBuffPresentation(rVisitor, mVisitor, true),
       R::Parallel({Slots(pVisitor, {DebbuffAuraToSelfTask}), Slots(pVisitor, {DebuffToSelfTask})}),
       Slots(pVisitor, {SenkiTask, SoulTask, ElementTask, DesireTask}),
       Curses(rVisitor, mVisitor, pVisitor, std::move(curseCounterTask)),
       whileAlive([&] { return ChargePresentation::FlashAll(mVisitor.TurnCount, mVisitor.IsPlayersTurn()); }),
       whileAlive([&] { return BackStageLock(mVisitor, pVisitor); }),
       whileAlive([&] { return ConfusePresentation::UpdateConfuseEffect(mVisitor); })});
}

Routine2Ptr AllBackStageEffects_PassTraverse(RoutingVisitor& rVisitor, ModelVisitor& mVisitor,
                                             PresentationVisitor& pVisitor, Routine2Ptr curseCounterTask) {
  // A pass shares the damaging auras, the clock bomb and the curses with a draw, but has no
  // coercion, buffs, debuffs to self, lock or confusion. ClockBombTask is read while the list is
  // built here too. The curse effect holds up the rest for 0.6.
  return R::Serial({UndeadEffect::Refresh(*CurrentScene().Game),
                    CursePresentation::CurseEffect(rVisitor, mVisitor)->EndTime(0.6f),
                    DamagingAuras(rVisitor, mVisitor, pVisitor),
                    Slots(pVisitor, {ManalizeAuraTask, ShikiorioriAuraTask, DamageFieldAuraTask, OrderTask,
                                     StellarStreamAuraTask, HoroscopeTask, CellModifyAuraTask}),
                    pVisitor.ClockBombTask, Slots(pVisitor, {DebbuffAuraToEnemyTask, DesireTask}),
                    Curses(rVisitor, mVisitor, pVisitor, std::move(curseCounterTask)),
                    ChargePresentation::FlashAll(mVisitor.TurnCount, mVisitor.IsPlayersTurn())});
}

}  // namespace game::BattlePresentation
