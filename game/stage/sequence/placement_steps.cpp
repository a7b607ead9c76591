// The steps of a placement up to its last flip: the piece, its cell, its skill and combos, and the shots.
#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/sequence/routine_parts.h"
#include "game/stage/sequence/step_table.h"
#include "game/stage/shows/damage_fields.h"
#include "game/stage/shows/departures.h"
#include "game/stage/shows/desire.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/heals.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/special_cells.h"
#include "game/stage/shows/star_skills.h"

namespace game {
namespace {

using namespace BattlePresentation;

// Being placed as a trap is not enough: a trap that has already died counts as no trap, so
// DropPiece does not flag it and FigureRises gives it the ordinary rise.
bool IsLiveTrap(const ModelVisitor& m) {
  return m.PlacedSkill->IsTrap() && !m.IsDead(*m.PlacedSkill);
}

HPBarView& OwnBar(const StepContext& at) {
  return Hud(at.pVisitor.IsPlayersTurn).Hpbar();
}

// --- the piece and its cell

// Any other card has left the hand before its placement is shown.
Routine2Ptr RedrawCardLeaves(const StepContext& at) {
  const BattleCard& card = *at.mVisitor.Card;
  if (!IsRedraw(card.Skill_Primary->Type)) return R::Empty();
  const bool isPlayers = at.pVisitor.IsPlayersTurn;
  // The lookup can miss, or find something that is not a PieceView; the cast then gives null, the
  // piece's own finish is skipped, and the card is still submitted. The id is copied into the
  // function because that runs after this method has returned.
  auto* piece = dynamic_cast<PieceView*>(Hud(isPlayers).GetBackStagePieceByUqID(card.UqId));
  return R::Serial({piece ? piece->RedrawTargetFinalize() : R::Empty(),
                    R::Func([isPlayers, uqId = card.UqId] { BackstagePresentation::Of(isPlayers).Submit(uqId); })});
}

Routine2Ptr TakePiece(StepContext at) {
  return R::Serial({RedrawCardLeaves(at), PutPiece_Begin(at.mVisitor, at.pVisitor, at.mVisitor.Card)});
}

// What the card had in the hand goes with it.
Routine2Ptr HandMarksGo(const StepContext& at) {
  ModelVisitor& m = at.mVisitor;
  return R::Parallel(
      {StatusIconPresentation::RemoveStatusIcons(m.DeadAura),
       R::Lazy([&m] { return Hud(m.IsPlayersTurn()).RefreshDeadAuraFx(m.SkillActivityRegistry); }),
       ChargePresentation::RemoveChargeEffect(m.PlacedSkill->UqId()), CursePresentation::RemoveCurse(m),
       StatusIconPresentation::RemoveStatusIcons(DeadAmong(at.rVisitor.StateMachine.GetSkills(Step::S2G), m)),
       R::Func(ChargePresentation::ClearValue)});
}

Routine2Ptr CountersFollow(ModelVisitor& m) {
  const RegistryFacade& registries = m.Registries;
  const bool isPlayers = m.IsPlayersTurn();
  // All counters of the acting side move together. The soul display is hidden, and its pending
  // decrease set back to 0, only while souls are not activated for that side. Horoscope differs by
  // turn: on the player's own turn its effect is just hidden, on the opponent's turn the icon is
  // added and the board effect updated.
  return R::Parallel({SenkiPresentation::UpdateCounter(PlayerTypeOf(isPlayers), m.TurnRegion, registries.SenkiRegistry),
                      SoulCounterPresentation::UpdateSoul(m),
                      registries.SoulRegistry.IsActivated(m.TurnRegion)
                          ? R::Empty()
                          : R::Parallel({BackstageSoulPresentation::HideSoul(m),
                                         R::Func([] { SoulCounterPresentation::SetDecreaseSoulAmount(0); })}),
                      OrderPresentation::UpdateView(isPlayers, registries.OrderRegistry(m.TurnRegion)),
                      ElementPresentation::UpdateCounter(registries.ElementalZoneService, m.TurnRegion, isPlayers),
                      ElementPresentation::HideElementOnBoard(registries.ElementalZoneService, isPlayers),
                      isPlayers ? HoroscopePresentation::HideHoroscopeStatusEffect(m.PlacedSkill)
                                : R::Parallel({HoroscopePresentation::AddStatusIcon(m.TurnRegion, m.PlayersRegion),
                                               HoroscopePresentation::UpdateStatusIconAndBoardEffect(
                                                   m.TurnRegion, m.PlayersRegion, m.SkillActivityRegistry,
                                                   m.SkillLocationRegistry)})});
}

Routine2Ptr DropPiece(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // These two flags and the two calls below take effect while the step is being built, not when
  // its routine plays, so whatever is built after this step already finds them set.
  at.rVisitor.IsPlacedSkillTrap = IsLiveTrap(m);
  at.rVisitor.HasDamageFieldEffect = !m.Registries.DamageFieldService.IsEmpty(m.TurnRegion);
  BrakePresentation::RegisterDeiced(at.rVisitor.StateMachine.GetSkills(Step::S5L), m.SkillLocationRegistry);
  DamageFieldPresentation::ResetPieceSelectPresentation();
  return R::Parallel({PutPiece_End(at.pVisitor, m, *m.PlacedSkill), HandMarksGo(at), CountersFollow(m)});
}

Routine2Ptr SpecialCellActs(StepContext at) {
  GameBoardCellView* cell = CellAt(at.pVisitor.Location);
  // Without a cell under the piece, or without a special cell as the reason, there is nothing to
  // show.
  if (!cell || !at.rVisitor.Invoke_3H_Reason) return nullptr;
  // The campaign is asked first and may answer with a show of its own. A null answer falls through
  // to the shared presentation, which gets the same cell and the same HP bar.
  if (Routine2Ptr own = BattleCampaign::Ask(&CampaignModule::CampaignSpecialCellPresentation, at.rVisitor, at.mVisitor,
                                            at.pVisitor, *cell, OwnBar(at)))
    return own;
  return SpecialCellPresentation::Presentaion(*at.rVisitor.Invoke_3H_Reason, at.rVisitor, at.mVisitor, at.pVisitor,
                                              *cell, OwnBar(at));
}

Routine2Ptr PaySacrifice(StepContext at) {
  // The cost of the placed skill is read from the damage registry, as a whole number. A combo's
  // sacrifice takes another way: ComboFires calculates it from the skill definition and the deck.
  const int cost = at.mVisitor.DmgRegistry.Value(DmgType::SACRIFICE).ToInt();
  return R::Serial({OwnBar(at).ShowSacrificeFX(at.mVisitor.TurnCount, cost), R::Wait(1.3f)});
}

Routine2Ptr DamageFieldActs(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  const DamageFieldService& fields = m.Registries.DamageFieldService;
  // Used on both ways out, so the field presentation is removed even if the piece has no cell or
  // its side has no damage field. When a field does act, the removal waits 0.2 so that the effect
  // on the cell is seen to start first.
  const Routine2Ptr remove = R::Func(DamageFieldPresentation::RemoveAllPresentation);
  GameBoardCellView* cell = CellAt(at.pVisitor.Location);
  if (!cell || fields.IsEmpty(m.TurnRegion)) return remove;
  const auto kinds = fields.GetDamageType(m.TurnRegion, cell->Location(), m.SummonInfos, m.SkillActivityRegistry);
  return R::Parallel({DamageFieldPresentation::ShowInvokeEffect(*cell, kinds), R::Then(0.2f, remove)})->EndTime(0.5f);
}

Routine2Ptr DragonBlood(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  return DragonBloodPresentation::UpdateCounter(m.IsPlayersTurn(), m.Registries.DragonBloodRegistry(m.TurnRegion),
                                                m.TurnCount);
}

// --- the close-up

Routine2Ptr FireWallsForZoom(const StepContext& at, bool zoomIn) {
  // ZoomIn passes true and ZoomOut passes false, so the two calls belong together: a change to the
  // condition here affects both the change of the walls and their return.
  if (!IsRich(at.pVisitor)) return R::Empty();
  return R::Func([zoomIn] {
    for (GameBoardCellView* cell : GameBoardView::Instance()->AllCells()) cell->ChangeFireWallEffect(zoomIn);
  });
}

Routine2Ptr RedrawnCardsLeave(const StepContext& at) {
  // ZoomIn wraps this method in R::Lazy, so the targets are read when the close-up plays, not when
  // it is built. The map goes from slot to card id; drawing out needs both, while the charge
  // effects and icons are removed by id alone.
  const std::map<int, std::string>& targets = at.rVisitor.RedrawTargets;
  std::vector<std::string> uqIds;
  for (const auto& [slot, uqId] : targets) uqIds.push_back(uqId);
  return R::Parallel({BackstagePresentation::Of(at.pVisitor.IsPlayersTurn).DrawOut(targets),
                      ParallelOver(uqIds, ChargePresentation::RemoveChargeEffect),
                      StatusIconPresentation::RemoveStatusIcons(uqIds)});
}

Routine2Ptr ZoomIn(StepContext at) {
  const Skill& skill = *at.mVisitor.PlacedSkill;
  // Stored for later steps as well: the camera uses it here and FigureRises passes it on to
  // Substance, so ZoomIn has to be built first. A null skill is ruled out before IsDead is asked.
  at.rVisitor.InvokedPlacedSkill = !skill.IsNull() && !at.mVisitor.IsDead(skill);
  const bool redraws = IsRedraw(skill.Type());
  return R::Parallel({redraws ? R::Lazy([at] { return RedrawnCardsLeave(at); }) : R::Empty(),
                      R::Then(redraws ? 0.6f : 0, CameraZoom(at.pVisitor, at.rVisitor.InvokedPlacedSkill)),
                      FireWallsForZoom(at, true)});
}

Routine2Ptr FigureRises(StepContext at) {
  // Only a live trap on the opponent's turn is set this way. The player's own trap rises like any
  // other piece, and so does an opponent's trap that is already dead, since IsLiveTrap is false
  // for it.
  if (IsLiveTrap(at.mVisitor) && !at.pVisitor.IsPlayersTurn) return SetTrapByOpponent(at.mVisitor, at.pVisitor);
  return Substance(at.pVisitor, at.mVisitor, at.rVisitor.InvokedPlacedSkill, at.rVisitor.Invoke_3H_Reason);
}

Routine2Ptr ZoomOut(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // A pass has no close-up to return from. TrapsAvoidedOrRepaired makes the same check and then
  // plays its routines itself, so the two conditions must stay alike.
  if (m.IsPassTraverse()) return nullptr;
  // Bounces caused by combos are handed to the task for the end of the turn instead of playing
  // within this step; FlipBounce, by contrast, returns its bounces directly.
  at.pVisitor.TurnCompleteTask->Add(BouncePresentation::Presentation(m.BounceInfos, BounceType::Combo, m));
  const bool quits = at.rVisitor.QuitTraverse;
  // When the traverse quits, the lines are destroyed while the camera moves back, and the UI
  // appears only after both are done. The fire walls change back last.
  return R::Serial({R::Parallel({RevertCamZoom(at.pVisitor, !at.rVisitor.Invoked(Step::S4C).empty()),
                                 quits ? R::Lazy(GameChara::Destroy_Lines) : R::Empty()}),
                    quits ? ShowUI() : R::Empty(), FireWallsForZoom(at, false)});
}

// --- the skill and its combos

bool BindsOthers(const Skill& skill) {
  const SkillType type = skill.Type();
  return type == SkillType::LOCK_BS || type == SkillType::PARAM_CHANGE || type == SkillType::CURSE ||
         type == SkillType::ICE;
}

// Others get their icon together with their mark on the board.
bool GetsIconAtOnce(const Skill& skill) {
  // Two types pass only under a condition: a buff has to be a kept one, and a fire wall has to
  // have the id of a cell skill.
  return BindsOthers(skill) || (skill.Type() == SkillType::BUFF && skill.IsKeep()) ||
         (skill.Type() == SkillType::FIRE_WALL && IsCellSkill(skill.Id()));
}

Routine2Ptr SkillFires(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  const SkillPtr skill = m.PlacedSkill;
  if (m.IsDead(*skill)) return nullptr;
  const SpecialCell* cell = at.rVisitor.Invoke_3H_Reason;
  const auto icons = [&m](const SkillList& skills) { return AddStatusIcons(Where(skills, GetsIconAtOnce), m); };
  // There are three cases. A dead skill shows nothing; a live one that has not started shows just
  // the text of the special cell and the icons of the skills invoked in S3H; a started one goes on
  // to the full effect below.
  if (!m.IsStarted(*skill)) return R::Serial({CellSkillEffectText(cell), icons(at.rVisitor.Invoked(Step::S3H))});

  const SkillList parts = PartsOf(skill, m);
  // The list of parts is copied because the function runs after this method has returned. The
  // visitor is held by reference and must outlive the routine.
  const auto guards = [&m, parts] {
    return ParallelOver(parts, [&](const SkillPtr& part) { return ShowProtectionCounterFx(m, part); });
  };
  // GetsIconAtOnce does not let PENETRATE through, so a kept one gets its icon from here. This
  // icon runs beside the serial chain and does not wait for the guards or the skill effect.
  const bool isLastingBuff =
      skill->IsKeep() && (skill->Type() == SkillType::BUFF || skill->Type() == SkillType::PENETRATE);
  return R::Parallel({R::Serial({R::Lazy(guards), SkillFX(at.pVisitor, m, *skill, cell),
                                 R::Parallel({icons(parts), icons(at.rVisitor.Invoked(Step::S3H))}),
                                 DesirePresentation::UpdatePieceList(m.TurnRegion, m, at.rVisitor.StateMachine)}),
                      isLastingBuff ? AddStatusIcons({skill}, m) : R::Empty()});
}

Routine2Ptr Strengthens(const StepContext& at, const SkillPtr& skill) {
  ModelVisitor& m = at.mVisitor;
  // Callers pass the result of FirstOf, which is null when the step invoked no skill.
  if (!skill) return R::Empty();
  if (skill->Type() == SkillType::EXPAND_HP) return ExpandHP(at.pVisitor, m, skill);
  if (skill->Type() != SkillType::BUFF && skill->Type() != SkillType::PENETRATE) return R::Empty();
  // The buff is looked up under the placed card, also when the skill comes from a combo, because
  // the strength shown is that of the piece just placed.
  return BuffDisplay(at.pVisitor, m, m.Registries.BuffRegistry.GetBuffAt(m.Card->UqId, *skill), skill);
}

Routine2Ptr SkillBuffs(StepContext at) {
  const SkillPtr& placed = at.mVisitor.PlacedSkill;
  return R::Serial(
      {InspirationPresentation::WaitPresentation(at.pVisitor),
       Strengthens(at, SkillUtils::IsCompositeSkill(*placed) ? FirstOf(at.rVisitor.Invoked(at.step)) : placed)});
}

Routine2Ptr ComboFires(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  if (at.rVisitor.Invoked_Combos.empty()) return nullptr;
  // The newest combo is the one being shown, as the list holds the earlier ones too.
  const SkillPtr combo = at.rVisitor.Invoked_Combos.back();
  // A part belongs to this combo if its id contains the combo's id. Without that test, the parts
  // of other composite skills in the shared list would get their icons here as well.
  const auto isShownPart = [&](const Skill& part) { return BindsOthers(part) && Contains(part.UqId(), combo->UqId()); };
  const ISkillDef& definition = *combo->SkillDef();
  return R::Parallel(
      {Combo(at.pVisitor, combo, m),
       SkillUtils::IsCompositeSkill(*combo) ? AddStatusIcons(Where(m.InvokedCompositeChildSkill, isShownPart), m)
                                            : R::Empty(),
       definition.HasSacrifice ? OwnBar(at).ShowSacrificeFX(m.TurnCount, Sacrifice::Calc(definition, m.Deck_self))
                               : R::Empty()});
}

Routine2Ptr ComboBuffs(StepContext at) {
  return ParallelOver(at.rVisitor.Invoked(at.step), [&](const SkillPtr& skill) { return Strengthens(at, skill); });
}

Routine2Ptr SkillMarksBoard(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // The skills come from S4C, not from the step this is registered for: the mark belongs to the
  // skill that fired before the camera went back. With no such skill, or no location for it, the
  // board stays unmarked.
  const SkillPtr skill = FirstOf(at.rVisitor.Invoked(Step::S4C));
  const std::optional<Location> location = skill ? m.GetSkillLocation(*skill) : std::nullopt;
  if (!location) return nullptr;
  const std::string fxId = BoardEffects::GetBoardFxIdBySkill(*skill, m.TrapComboStatusManager, m.PlayersRegion);
  return R::Serial({FXOnBoard(*location, m.PlayersRegion, skill, fxId, m.ClockSkillWatcherRegistry),
                    SkillUtils::IsCompositeSkill(*skill) ? AddStatusIcons(m.InvokedCompositeChildSkill, m) : R::Empty(),
                    R::Func([&m, skill, location] {
                      DamageFieldPresentation::ShowPatternIcon(*skill, m.Registries.DamageFieldService, m.TurnRegion,
                                                               m.TurnCount, location);
                    })});
}

// These play while the camera returns, which was built earlier; so they must be there before anything is played.
Routine2Ptr TrapsAvoidedOrRepaired(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // Normally the routines join the shared trap task and this step returns nothing of its own. On a
  // pass ZoomOut has returned early, so a fresh serial routine collects them and is returned for
  // playing.
  const Routine2Ptr all = m.IsPassTraverse() ? R::Serial() : at.pVisitor.AvoidRepairTask_Trap;
  for (const SkillPtr& skill : at.rVisitor.Invoked(at.step)) {
    const bool repairs = GetSkillCalcMethod(*skill, "FetchTraps") != nullptr;
    // The traps are fetched now, while the step is built, and kept in the function; only their
    // animations are made later. A skill with a FetchTraps calculation repairs its traps, any
    // other avoids them.
    all->Add(R::Lazy([&m, repairs, traps = repairs ? m.GetRepairedTraps(*skill) : m.GetAvoidedTraps(*skill)] {
      return ParallelOver(traps,
                          [&](const SkillPtr& trap) { return repairs ? RepairTrap(m, trap) : AvoidTrap(m, trap); });
    }));
  }
  return m.IsPassTraverse() ? all : nullptr;
}

Routine2Ptr LifetimeSkillNames(StepContext at) {
  // Registered for both S4K and S5I; the step in the context decides whose names are shown.
  return ShowLifetimeSkillNames(at.rVisitor.Invoked(at.step), at.mVisitor);
}

Routine2Ptr ConsumeMana(StepContext at) {
  return ManaPresentation::UpdateCounter(at.mVisitor.TurnRegion, at.mVisitor.PlayersRegion,
                                         at.mVisitor.Registries.ManaRegistry);
}

// --- the flips

Routine2Ptr Shoot(StepContext at) {
  const std::vector<GameBoardCellModel*>& flipped = at.rVisitor.Flipped;
  if (flipped.empty()) return nullptr;
  // The cell and index are fixed now, since further flips may extend the list before this plays:
  // with three flipped cells the index is 2. The piece counter is looked up only on playing.
  return R::Lazy([at, cell = flipped.back()->Location(), index = static_cast<int>(flipped.size()) - 1] {
    const bool hasPieceCounter = at.rVisitor.PCHelper().HasPieceCounter(cell, at.mVisitor.SkillLocationRegistry);
    return ShootAndFlip(at.pVisitor, at.mVisitor, at.rVisitor, cell, index, hasPieceCounter, at.rVisitor.ShootEnd);
  });
}

Routine2Ptr PieceProtects(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  if (at.rVisitor.Flipped.empty()) return nullptr;
  const Location cell = at.rVisitor.Flipped.back()->Location();
  // The filter asks for protections of the side that is not acting, triggered by a piece and of
  // any damage interest. They are then narrowed to the skills located on the cell flipped last.
  const GuardFilter protections{OtherSide(m), AntiDamageInterest::Any, AntiDamageTriggerType::Piece,
                                AntiDamageType::PROTECTION, SkillCategory::NORMAL};
  const SkillList skills = Where(at.rVisitor.PCHelper().GetInvokedSkills(protections),
                                 [&](const Skill& skill) { return m.IsLocationAt(cell, skill); });
  if (!skills.empty()) PieceProtection(at.pVisitor, m, skills, cell);
  return nullptr;
}

Routine2Ptr Escape(StepContext at) {
  const std::vector<SwapInfo>& swaps = at.mVisitor.SwapList_ESC;
  if (swaps.empty()) return nullptr;
  // The newest swap is shown, with a time that grows by 0.3 for each entry: 0.3 for the first, 0.6
  // for the second.
  return SwapPiecePresentation::Swap(swaps.back(), 0.3f * static_cast<float>(swaps.size()), at.mVisitor);
}

Routine2Ptr Scapegoat(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  const SkillPtr skill = FirstOf(at.rVisitor.Invoked(at.step));
  const std::vector<SwapInfo>& swaps = m.SwapList_SG;
  // The icon goes only if the skill has died; the swap is shown regardless of that. Its time
  // starts at 0 for the first swap and grows by 1.3 with each further one.
  return R::Parallel({skill && m.IsDead(*skill) ? StatusIconPresentation::RemoveStatusIcon(skill, true) : R::Empty(),
                      swaps.empty()
                          ? R::Empty()
                          : SwapPiecePresentation::Swap(swaps.back(), 1.3f * static_cast<float>(swaps.size() - 1), m)});
}

Routine2Ptr FlipBounce(StepContext at) {
  return BouncePresentation::Presentation(at.mVisitor.BounceInfos, BounceType::Flip, at.mVisitor);
}

Routine2Ptr Reversal(StepContext at) {
  const SkillList& skills = at.rVisitor.Invoked(at.step);
  if (skills.empty()) return nullptr;
  // Each further reversal starts 0.3 later so that the marks follow one another: the first at
  // once, the third after 0.6. Only the newest skill is shown.
  return R::Then(0.3f * static_cast<float>(skills.size() - 1),
                 {ReversalPresentation::ShowExclamationMark(at.mVisitor.GetSkillLocation(*skills.back())), R::Wait(1),
                  StatusIconPresentation::RemoveStatusIcon(skills.back(), true)->EndTime(0.01f)});
}

// Whether its piece got away, or another stood in for it.
bool Survived(const Skill& skill, const ModelVisitor& m) {
  const auto saves = [&](const SwapInfo& swap) {
    // A swap lacking its skill or its location saves nobody.
    if (!swap.targetSkill || !swap.targetLocation) return false;
    const Skill& saved = *swap.targetSkill;
    // A saved composite child is reduced to its parent's id by cutting the postfix. Every child
    // whose own id contains that parent id then counts as saved too, so the parts of one composite
    // skill survive together.
    const std::string uqId =
        saved.IsCompositeChild() ? SkillUtils::TrimCompositeSkillUqIDPostfix(saved.UqId()) : saved.UqId();
    return skill.UqId() == uqId || (skill.IsCompositeChild() && Contains(skill.UqId(), uqId));
  };
  return std::ranges::any_of(m.SwapList_SG, saves) || std::ranges::any_of(m.SwapList_ESC, saves);
}

Routine2Ptr FlippedSkillsGo(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  // The fire wall presentation is requested while the step is built; everything inside the
  // function, including the check for survivors, waits until it plays.
  return R::Lazy([at, &m, fireWalls = FireWallPresentation::Presentation(m.Board, false)] {
    const SkillList gone =
        Where(at.rVisitor.Invoked(Step::S5B), [&](const Skill& skill) { return !Survived(skill, m); });
    const SkillList barriers = m.Registries.BarrierService.GetBarrierSkillIfExist(OtherSide(m), BurstType::UNKNOWN);
    const auto losesIcon = [&](const Skill& skill) {  // a barrier outlives its piece; its clock and its bomb do not
      const auto isOfBarrier = [&](const SkillPtr& barrier) {
        return StatusIconPresentation::GetUqId(*barrier) == StatusIconPresentation::GetUqId(skill);
      };
      return StatusIconPresentation::ShouldBeRemoveByFlip(skill) && std::ranges::none_of(barriers, isOfBarrier);
    };
    for (const SkillPtr& skill : DeadAmong(gone, m)) {
      // A brake skill is counted on the opposite side's HUD. A player's ordinary skill gives true
      // != false, so the player's HUD; a player's brake skill gives true != true, so the
      // opponent's.
      const bool isPlayers = (skill->Region() == m.PlayersRegion) != IsBrakeSkill(skill->Type());
      Hud(isPlayers).RemoveProtectionCounterSkill(skill, m.SkillActivityRegistry);
    }
    return R::Parallel(
        {StatusIconPresentation::RemoveStatusIcons(Where(gone, losesIcon)), OnBothHuds(&IBattleUI::ShowFx), fireWalls});
  });
}

// --- skills that are avoided

bool IsScale(const SkillPtr& skill) {
  return skill->Type() == SkillType::DRAGON_SCALE || skill->Type() == SkillType::CURSE_SCALE;
}

Routine2Ptr AvoidPresentation(ModelVisitor& m, const SkillPtr& skill) {
  const SkillType type = skill->Type();
  // This test comes first, so a combo skill never reaches the choice by type below, even if it is
  // a poison or a heal.
  if (!skill->IsPrimary()) return AvoidComboSkill(m, skill);
  if (type == SkillType::POISON || type == SkillType::HEAL || IsScale(skill)) return AvoidSkill(m, skill);
  if (type == SkillType::FIRE_WALL || type == SkillType::FIRE_WALL_COERCION) return AvoidFire(m, skill);
  // Skills derived from these parents have no avoid animation of their own here and merely lose
  // their icon.
  for (std::string_view parent : {"FWCOER_", "DSCL", "CSCL"}) {
    if (Contains(skill->ParentSkillId(), parent)) return StatusIconPresentation::RemoveStatusIcon(skill, true);
  }
  // An unexpected skill is logged, not thrown, and yields an empty routine, so the other avoided
  // skills still play.
  CrashReportHelper::LogException(std::invalid_argument("avoid presentation failed.\n" + skill->ToString()));
  return R::Empty();
}

Routine2Ptr SkillsAvoided(StepContext at) {
  ModelVisitor& m = at.mVisitor;
  const Routine2Ptr avoids =
      ParallelOver(m.InvokedAvoidSkills, [&](const SkillPtr& skill) { return AvoidPresentation(m, skill); });
  // Avoided scales change the kept-skill effects on the HUD of the side that is not acting. The
  // refresh is lazy, so it reads the registry as it is when played.
  const auto refresh = [&m] { return Hud(!m.IsPlayersTurn()).RefreshKeepSkillFx(m.SkillActivityRegistry); };
  return R::Serial({at.pVisitor.WaitRevivalPresentation(),
                    R::Parallel({avoids->EndTime(0),
                                 std::ranges::any_of(m.InvokedAvoidSkills, IsScale) ? R::Lazy(refresh) : R::Empty()})});
}

}  // namespace

// Ties each step to the function that builds its routine. The functions pass data through the
// shared visitors, so the assignment matters: S4A stores what S4B reads, S4J adds to the trap task
// that plays with the camera return of S4G, and S4H looks back at the skills of S4C.
void AddPlacementPresentations(TurnStatePresentation& table) {
  using enum Step;
  table.Add(S3A, TakePiece);
  table.Add(S3D, DropPiece);
  table.Add(S3H, SpecialCellActs);
  table.Add(S3I, PaySacrifice);
  table.Add(S3J, DamageFieldActs);
  table.Add(S3L, DragonBlood);
  table.Add(S4A, ZoomIn);
  table.Add(S4B, FigureRises);
  table.Add(S4C, SkillFires);
  table.Add(S4D, SkillBuffs);
  table.Add(S4E, ComboFires);
  table.Add(S4F, ComboBuffs);
  table.Add(S4G, ZoomOut);
  table.Add(S4H, SkillMarksBoard);
  table.Add(S4J, TrapsAvoidedOrRepaired);
  table.Add(S4K, LifetimeSkillNames);
  table.Add(S4M, ConsumeMana);
  table.Add(S5A, Shoot);
  table.Add(S5C, PieceProtects);
  table.Add(S5I, LifetimeSkillNames);
  table.Add(S6C, Escape);
  table.Add(S6D, Scapegoat);
  table.Add(S6E, FlippedSkillsGo);
  table.Add(S6J, SkillsAvoided);
  table.Add(S6L, FlipBounce);
  table.Add(S6O, Reversal);
}

}  // namespace game
