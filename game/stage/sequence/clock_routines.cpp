// What lasts for some turns: guards at the HP bars, marks and clocks on the board, their count-downs, and ice.
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/states/clock_skill_watcher_registry.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/effect_components.h"
#include "game/stage/sequence/lights.h"
#include "game/stage/sequence/routine_parts.h"
#include "game/stage/shows/arrivals.h"
#include "game/stage/shows/departures.h"
#include "game/stage/shows/desire.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/heals.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/star_skills.h"

namespace game::BattlePresentation {
namespace {

using IceFxType = BoardEffects::IceFxType;

// --- count-downs

std::optional<Location> CountingLocation(const Skill& skill, const ModelVisitor& mVisitor) {
  // A skill without a cell of its own borrows the target cell of its metamorphosis info. If that
  // has none either, the result is empty and SkillCountDown deals with the status icon alone.
  if (const std::optional<Location> location = mVisitor.GetSkillLocation(skill)) return location;
  const GenerativeInfo* info = GetGenerativeOrGeneratedChildrenInfo(mVisitor.MetamorphosisInfos, skill);
  return info && info->TargetCell ? std::optional(info->TargetCell->Location()) : std::nullopt;
}

bool HasNoClockView(const Skill& skill) {
  return skill.Type() == SkillType::BOUNCE || IsChildReversalSkill(skill);
}

bool CountsDown(const Skill& skill, const ModelVisitor& mVisitor) {
  // A skill that is no aura, no desire child and has no cell counts down exactly when a
  // metamorphosis info is found for it; its clock type and duration are not asked.
  if (!skill.IsAura() && !IsDesireChild(skill) && !mVisitor.HasLocation(skill)) {
    return GetGenerativeOrGeneratedChildrenInfo(mVisitor.MetamorphosisInfos, skill) != nullptr;
  }
  const SkillType clock = skill.Effect()->Type();
  // The limit is inclusive: a duration equal to MAX_DURATION still counts, one above it does not.
  return (clock == SkillType::CLOCK || clock == SkillType::METAMORPHOSIS) && !HasNoClockView(skill) &&
         mVisitor.ClockSkillWatcherRegistry.GetDuration(skill) <= ClockSkillWatcherRegistry::MAX_DURATION;
}

Routine2Ptr RemoveIconAtZero(const SkillPtr& skill) {
  return SkillUtils::ShouldRemoveStatusIconAtCountZero(*skill) ? StatusIconPresentation::RemoveStatusIcon(skill, true)
                                                               : R::Empty();
}

// The children of a composite aura are counted in the turn in which their side's are, and not all of them.
bool IsCountedLater(const Skill& aura, const ModelVisitor& mVisitor) {
  constexpr std::string_view CountedAtOnce[] = {"DMGHL_A", "MANAWAV_A", "PRE_A",  "PSDR_A",
                                                "SKST_A",  "WDGDMG_A",  "WDGTB_A"};
  // Skills that are not composite children are never put off. A child of BLACK is skipped in
  // BLACK's turn unless its parent's id starts with one of the prefixes: a parent "PRE_A..." is
  // counted there, too. A child of the other side is skipped in BLACK's turn and also in turn 1,
  // whoever's turn that is.
  if (!aura.IsCompositeChild()) return false;
  const bool isBlacksTurn = mVisitor.TurnRegion == Region::BLACK;
  if (aura.Region() != Region::BLACK) return isBlacksTurn || mVisitor.TurnCount == 1;
  return isBlacksTurn &&
         std::ranges::none_of(CountedAtOnce, [&](std::string_view id) { return aura.ParentSkillId().starts_with(id); });
}

Routine2Ptr AuraCountDown(const SkillPtr& aura, int count, const ModelVisitor& mVisitor) {
  if (IsCountedLater(*aura, mVisitor)) return R::Empty();
  const bool isPlayers = aura->Region() == mVisitor.PlayersRegion;
  // At zero the aura ends, and its clock is not changed to 0 first; any other count only changes
  // the clock.
  if (count == 0) return AuraEnds(aura, isPlayers);
  return R::Func([=] { BackstagePresentation::ChangeClockCount(aura, count, isPlayers); });
}

Routine2Ptr SkillCountDown(const SkillPtr& skill, int count, RoutingVisitor& rVisitor, const ModelVisitor& mVisitor) {
  const std::optional<Location> location = CountingLocation(*skill, mVisitor);
  // Without a cell there is no clock to change and no board effect to remove, so a count above
  // zero has nothing to show.
  if (!location) return count == 0 ? RemoveIconAtZero(skill) : R::Empty();
  const Routine2Ptr change =
      IsCellSkill(skill->Id()) ? R::Empty() : R::Func([=] { ChangeClockCount(*location, count); });
  if (count != 0) return change;
  // The order matters: the old board effect and the icon go before a bounce or a reversal shows
  // its own effect on the same cell. Played the other way round, RemoveBoardEffect could take the
  // new effect away.
  return R::Serial(
      {change, R::Func([location] { BoardEffects::Instance().RemoveBoardEffect(location); }), RemoveIconAtZero(skill),
       R::Parallel({BouncePresentation::ShowBounceBoardEffectIfNeed(rVisitor.StateMachine, skill, *location),
                    ReversalPresentation::ShowReversalBoardEffectIfNeed(rVisitor.StateMachine, *skill, *location)})});
}

// The changes of one cell's clock at one priority: it goes as far as the strongest of them.
Routine2Ptr HasteOrDelay(const std::vector<ChangedClock>& changes) {
  // Needs at least one change, and takes cell and direction from the first. Haste goes to the
  // smallest After, delay to the largest: with After values 3 and 1, a haste ends at 1 and a delay
  // at 3.
  GameBoardCellView* cell = CellAt(changes.front().Location);
  const bool isHaste = changes.front().Type == SkillType::HASTE;
  const auto [least, most] = std::ranges::minmax(changes, {}, &ChangedClock::After);
  return cell ? cell->HasteOrDelay(isHaste ? least.After : most.After, isHaste) : R::Empty();
}

// --- ice

int ShownIceCount(const GameBoardCellView& cell) {
  // Zero stands both for a cell without a counter and for one whose counter is an ordinary clock,
  // so Ice can compare the result directly with the time in the model.
  return cell.Count() && cell.Count()->IsIce() ? cell.Count()->IceCount() : 0;
}

// Takes the effect when it is played, and gives it back that many seconds after `midway`.
Routine2Ptr WithIceEffect(IceFxType type, Handle<GameBoardCellView> cell, Routine2Ptr midway, float seconds) {
  return R::Lazy([=] {
    const ObjectRef ice = BoardEffects::GetIceFX(type, cell->Object());
    // Without an effect object `midway` and the wait still run, so the change on the board does
    // not depend on the effect.
    if (ice) ice->SetActive(true);
    return R::Then(0, {midway, R::Wait(seconds), R::Func([=] { BoardEffects::ReturnIceFX(type, ice.Get()); })});
  });
}

Routine2Ptr Freeze(Handle<GameBoardCellView> cell, int count, Region playersRegion) {
  const auto cover = [=] {
    cell->AddClockIceView(count);
    BoardEffects::Instance().SetIceParticle(*cell, playersRegion);
    // The piece is asked for when the cover is played, not when the routine is built, so it is the
    // one that stands there at that moment.
    if (cell->HasPiece()) cell->Piece()->SetIce();
  };
  return R::Then(0.1f, WithIceEffect(IceFxType::INTRO, cell, R::Then(0.15f, R::Func(cover)), 1.5f));
}

Routine2Ptr CountIceDown(Handle<GameBoardCellView> cell) {
  if (!cell || !cell->Count() || !cell->Count()->IsIce()) return R::Empty();
  // The rest is worked out while the routine is built. Ice at 2 goes to 1 and only its number
  // changes; ice at 1 goes to 0 and the melting below follows.
  const int rest = ShownIceCount(*cell) - 1;
  const Routine2Ptr counted =
      R::Serial({R::Func([=] { cell->ChangeCountClockIceView(rest); }), cell->Count()->WaitForAnimation()});
  if (rest > 0) return counted;
  // Runs after the count's animation and a wait on the particle cycle, so the piece stays iced
  // until the counter has finished.
  const auto melt = [cell] {
    BoardEffects::Instance().RemoveIceParticle(*cell);
    if (cell->HasPiece()) cell->Piece()->RemoveIce();
  };
  return R::Serial(
      {counted, WithIceEffect(IceFxType::OUTRO, cell,
                              R::Serial({ParticleSynchronizer::WaitParticleCycle(), R::Func(melt)}), 1.4f)});
}

// Skills that freeze or thaw stop or resume what they keep up.
Routine2Ptr ShowWhatActsNow(ModelVisitor& mVisitor) {
  // Only ShowAll is put off until the routine is played. The fire walls and the HUDs are asked at
  // once, so they work from the board and the activity registry as they stand at the call.
  return R::Parallel(
      {R::Lazy(CountView::ShowAll), FireWallPresentation::Presentation(mVisitor.Board, false),
       OnBothHuds([&](IBattleUI& hud) { return hud.RefreshKeepSkillFx(mVisitor.SkillActivityRegistry); })});
}

}  // namespace

// --- guards

Routine2Ptr ShowProtectionCounterFx(ModelVisitor& mVisitor, const SkillPtr& skill) {
  if (!IsKeepProtectionCounterSkill(*skill)) return R::Empty();
  // A guard belongs to the HUD of the skill's own side; ShowBrakeFx picks the opposite one,
  // because a brake is shown at the side it acts on.
  IBattleUI& hud = Hud(skill->Region() == mVisitor.PlayersRegion);
  const SkillActivityRegistry& activity = mVisitor.SkillActivityRegistry;
  const bool isSplit = IsMultipleAntiDamageInterest(*skill) && !SkillUtils::IsClockBombSkill(*skill);
  const MultipleAntiDamageSkillInfo* split =
      isSplit ? mVisitor.AntiDamageSkillService.GetMultipleInterest(*skill) : nullptr;
  // A skill with several guard interests is shown as its children, so the parent is taken off
  // before they are added. Clock bombs, and skills for which the service has no info, stay whole
  // and are added as they are.
  if (split) hud.RemoveProtectionCounterSkill(skill, activity);
  for (const SkillPtr& guard : split ? split->Children : SkillList{skill})
    hud.AddProtectionCounterSkill(guard, activity);
  return hud.ShowFx();
}

Routine2Ptr ShowBrakeFx(ModelVisitor& mVisitor, const SkillPtr& skill) {
  if (!IsBrakeSkill(skill->Type())) return R::Empty();
  IBattleUI& hud = Hud(skill->Region() != mVisitor.PlayersRegion);
  hud.AddProtectionCounterSkill(skill, mVisitor.SkillActivityRegistry);
  return hud.ShowFx();
}

Routine2Ptr ClockbombProtection(ModelVisitor& mVisitor, const SkillPtr& skill) {
  const Handle<GameBoardCellView> cell = CellAt(mVisitor.GetSkillLocation(*skill));
  // Checked while the routine is built: a skill without a cell, or one that is dead, shows nothing
  // at all, not even its name.
  if (!cell || mVisitor.IsDead(*skill)) return R::Empty();
  const std::string fxId =
      BoardEffects::GetBoardFxIdBySkill(*skill, mVisitor.TrapComboStatusManager, mVisitor.PlayersRegion);
  // The clock view is destroyed only after the parallel part, which includes its own firing
  // animation, has come to its end.
  return R::Serial(
      {R::Parallel({cell->FireClockView(), ShowSkillName(skill, mVisitor), ShowProtectionCounterFx(mVisitor, skill),
                    BoardEffects::Instance().ShowBoardFX(fxId, *cell, skill),
                    StatusIconPresentation::AddStatusIcon(skill, mVisitor.PlayersRegion, true)}),
       R::Func([cell] { cell->DestroyClockView(); })});
}

// --- marks and clocks

Routine2Ptr FXOnBoard(Location location, Region playersRegion, const SkillPtr& skill, const std::string& fxID,
                      const ClockSkillWatcherRegistry& watchers, bool withoutStatusIcon, bool withoutFlash) {
  GameBoardCellView* cell = CellAt(location);
  const bool isMarked = cell && (skill->IsTrap() || SkillUtils::GetClockSkillType(*skill) == ClockType::LIFETIME);
  const bool hasIcon = !withoutStatusIcon && !SkillUtils::IsCompositeSkill(*skill);
  // The three parts are independent: a skill can have an icon without a mark, or a clock without
  // either. The initial duration is read when the routine is played, through a reference, so
  // `watchers` must outlive the routine.
  return R::Parallel(
      {isMarked ? BoardEffects::Instance().ShowBoardFX(fxID, *cell, skill) : R::Empty(),
       hasIcon ? StatusIconPresentation::AddStatusIcon(skill, playersRegion, false, withoutFlash) : R::Empty(),
       skill->IsKeep() ? R::Func([=, &watchers] { AddClockView(skill, location, watchers.GetInitialDuration(*skill)); })
                       : R::Empty()});
}

// A composite skill counts as LIFETIME whatever its own clock type is. Types other than LIFETIME
// and CLOCKBOMB give UNKNOWN, which does not keep ClockOf from returning a clock.
ClockViewType ClockTypeOf(const Skill& skill) {
  const ClockType type =
      SkillUtils::IsCompositeSkill(skill) ? ClockType::LIFETIME : SkillUtils::GetClockSkillType(skill);
  return type == ClockType::LIFETIME    ? ClockViewType::LIFETIME
         : type == ClockType::CLOCKBOMB ? ClockViewType::CLOCK_BOMB
                                        : ClockViewType::UNKNOWN;
}

SkillColor ClockColorOf(const Skill& skill) {
  // The parent goes first, so a composite child that changes parameters takes its parent's colour
  // and not that of its target.
  if (skill.IsCompositeChild()) return SkillAssetMapper::GetSkillColor(std::string_view(skill.ParentSkillId()));
  if (skill.Type() == SkillType::PARAM_CHANGE) return SkillColorUtils::GetEnhanceSkillTargetColor(skill);
  return SkillAssetMapper::GetSkillColor(skill);
}

std::optional<CountView::Property> ClockOf(const Skill& skill, int duration) {
  if (HasNoClockView(skill)) return std::nullopt;
  // Comes before the cast, so a trap gets its clock whatever its definition's class is. The
  // `duration` passed in is ignored here, as a trap's clock is endless.
  if (skill.IsTrap()) return CountView::Property{ClockViewType::LIFETIME, CountView::ENDLESS, SkillColor::Purple};
  if (!dynamic_cast<const AbstractClockSkillDef*>(skill.SkillDef().get())) return std::nullopt;

  CountView::Property clock{ClockTypeOf(skill), duration, ClockColorOf(skill),
                            skill.SkillDef()->IsMetamorphosis && !skill.IsAura()};
  // Only a parameter change is dropped for want of a colour; other skills keep their clock with
  // the colour Unknown.
  if (clock.color == SkillColor::Unknown && skill.Type() == SkillType::PARAM_CHANGE) return std::nullopt;
  if (clock.clockType == ClockViewType::CLOCK_BOMB) {
    clock.clockBombSkillType = skill.Type();
    clock.clockBombProtectionType = ToAntiDamageInterest(skill);
    clock.clockBombPenetrateType = SkillUtils::GetPenetrateType(skill);
  }
  return clock;
}

void AddClockView(const SkillPtr& skill, std::optional<Location> location, int duration) {
  GameBoardCellView* cell = CellAt(location);
  // A null skill, a cell that is not found, or a skill without a clock of its own leaves the board
  // as it is.
  const auto clock = skill && cell ? ClockOf(*skill, duration) : std::nullopt;
  if (clock) cell->AddClockView(*clock);
}

void ChangeClockCount(Location location, int count) {
  if (GameBoardCellView* cell = CellAt(location)) cell->ChangeCountClockView(count);
}

Routine2Ptr FireClockView(ModelVisitor& mVisitor, const SkillList& skills) {
  return ParallelOver(skills, [&](const SkillPtr& skill) {
    GameBoardCellView* cell = CellAt(mVisitor.GetSkillLocation(*skill));
    return cell ? cell->FireClockView() : R::Empty();
  });
}

// --- the end of a turn

void CountDown(RoutingVisitor& rVisitor, PresentationVisitor& pVisitor, ModelVisitor& mVisitor) {
  // Called while the task is being built: counts and cells are read now, and the routines made
  // from them play later with TurnCompleteTask. A change to the watchers after this call is not
  // shown.
  const auto countDown = [&](const SkillPtr& skill) {
    if (!CountsDown(*skill, mVisitor)) return R::Empty();
    const int count = mVisitor.ClockSkillWatcherRegistry.GetDuration(*skill);
    // A desire child has no clock changed here; all that can happen is that its icon goes at zero.
    if (IsDesireChild(*skill)) return count == 0 ? RemoveIconAtZero(skill) : R::Empty();
    return skill->IsAura() ? AuraCountDown(skill, count, mVisitor) : SkillCountDown(skill, count, rVisitor, mVisitor);
  };
  pVisitor.TurnCompleteTask->Add(
      R::Parallel(
          {ParallelOver(rVisitor.Invoked(Step::S10B), countDown),
           DesirePresentation::UpdatePieceList(OtherSide(mVisitor), mVisitor, rVisitor.StateMachine),
           MetamorphosisPresentation::Presentation(mVisitor),
           R::Then(0.3f, BouncePresentation::Presentation(mVisitor.BounceInfos, BounceType::CountDown, mVisitor))})
          ->EndTime(1.5f));
}

Routine2Ptr ChangeCount(const std::vector<ChangedClock>& changes) {
  const auto ofOnePriority = [](const std::vector<ChangedClock>& group) {
    // Put off with Lazy so that each priority looks at the cells only when its turn comes, after
    // the earlier ones have played. Two changes of one cell at different priorities are thus shown
    // one after the other, while those of the same priority are merged into one move by
    // HasteOrDelay.
    return R::Lazy([group] {
             return ParallelOver(GroupBy(group, [](const ChangedClock& change) { return change.Location; }),
                                 HasteOrDelay);
           })
        ->EndTime(1.9f);
  };
  return R::Serial(
      {R::Lazy(CountView::ShowAll), R::Wait(0.1f),
       SerialOver(GroupBy(changes, [](const ChangedClock& change) { return change.Priotity; }), ofOnePriority),
       changes.empty() ? R::Empty() : R::Wait(1)});
}

Routine2Ptr RevertUIAndLight(RoutingVisitor& rVisitor, PresentationVisitor& pVisitor) {
  // Decided when played, so it sees whether the traverse has been quit by then; in that case the
  // lights go back but TurnCompleteTask is not played. Both visitors are held by reference and
  // must live until then.
  return R::Lazy([&] {
    if (rVisitor.QuitTraverse) return LightsManager::Revert();
    return R::Serial({LightsManager::Revert(), CountView::ShowAll(), pVisitor.TurnCompleteTask});
  });
}

// --- ice

Routine2Ptr Ice(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, const SkillList& allSkills) {
  const Routine2Ptr spentIcons = StatusIconPresentation::RemoveStatusIcons(
      Where(rVisitor.Invoked(Step::S2J), [](const Skill& skill) { return !skill.IsKeep(); }));
  const Routine2Ptr freezes = R::Parallel();
  for (const IceInfo& ice : mVisitor.SkillLocationRegistry.GetAllIcedPiece()) {
    GameBoardCellView* cell = CellAt(ice.Location);
    // Only ice that differs from what the cell shows is played: with a time of 2, a cell showing 2
    // is skipped, and one showing 0 or 1 is frozen.
    if (cell && ice.Region == OtherSide(mVisitor) && ShownIceCount(*cell) != ice.Time) {
      freezes->Add(Freeze(cell, ice.Time, mVisitor.PlayersRegion));
    }
  }
  // With nothing to freeze, the counters are not hidden and no sound is played; only the icons of
  // spent skills go.
  if (freezes->IsEmpty()) return spentIcons;

  const SkillList frozen = Where(allSkills, [&](const Skill& skill) { return mVisitor.IsFrozen(skill); });
  // HideAll is undone by the ShowAll inside ShowWhatActsNow, so that step has to stay last in this
  // series, or the clocks would remain hidden.
  return R::Parallel({spentIcons, R::Serial({R::Func(CountView::HideAll),
                                             R::Parallel({freezes, StatusIconPresentation::RemoveStatusIcons(frozen),
                                                          R::Then(0.1f, PlaySound(SE::ICE))}),
                                             ShowWhatActsNow(mVisitor)->EndTime(1)})});
}

void IceCountDown(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, const SkillList& deIced) {
  const auto countDown = [](const GameBoardCellModel* cell) { return CountIceDown(CellAt(cell->Location())); };
  const auto showAgain = [&](const SkillPtr& skill) {
    if (!skill->IsPrimary()) return R::Empty();
    // A burst barrier counts as spent when its whole side has no barrier left. Its icon then stays
    // away, but the horoscope update still runs.
    const bool isSpent = skill->Type() == SkillType::BURST_BARRIER &&
                         mVisitor.Registries.BarrierService.GetTotalBarrier(skill->Region()) == 0;
    return R::Parallel({isSpent ? R::Empty() : StatusIconPresentation::AddStatusIcon(skill, mVisitor.PlayersRegion),
                        HoroscopePresentation::UpdateStatusIconAndBoardEffect(skill, mVisitor.SkillLocationRegistry)});
  };
  // The steps are serial: every cell counts down and melts first, then the brakes are cleared, and
  // only then do the icons of thawed skills and the clocks come back.
  pVisitor.TurnCompleteTask->Add(
      R::Serial({ParallelOver(mVisitor.Board.GetRegionCells(OtherSide(mVisitor)), countDown),
                 R::Func(BrakePresentation::ClearDeiced),
                 R::Parallel({ParallelOver(deIced, showAgain), ShowWhatActsNow(mVisitor)})}));
}

}  // namespace game::BattlePresentation
