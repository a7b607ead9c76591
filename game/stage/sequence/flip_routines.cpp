// The shots that turn the enclosed pieces, and the skills and traps that are avoided or repaired on the way.
#include "game/battle/board/flip_lines.h"
#include "game/services/assets/audio_utils.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/routine_parts.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/skill_looks.h"

namespace game::BattlePresentation {
namespace {

// The clean-up of an avoided or repaired trap starts at 0.4 seconds, ahead of the 0.7 that both
// trap routines are given as their end time.
constexpr float CLEAN_UP_DELAY = 0.4f, TRAP_END_TIME = 0.7f;

// --- shots

SE::Name ShotSound(const ModelVisitor& mVisitor) {
  const Decimal damage = mVisitor.TotalDMG_ToOpponent_WithProtection();
  const Decimal total = mVisitor.DmgRegistry.Value(DmgType::ENEMY_INCLEASED_TOTAL_HP);
  // Compares shares of the total without dividing, so a total of 0 is no special case. With a
  // total of 1000, damage of 301 gives the large sound, 300 the medium one and 150 the small one.
  return damage * 100 > total * 30   ? SE::CHARA_SHOOT_L
         : damage * 100 > total * 15 ? SE::CHARA_SHOOT_M
                                     : SE::CHARA_SHOOT_S;
}

// Whether a trap that this placement meets is avoided or repaired first.
bool ChangesTrapsAhead(const ModelVisitor& mVisitor, const RoutingVisitor& rVisitor) {
  const SkillList invoked = rVisitor.PCHelper().GetAllInvokedTraps();
  const auto isMet = [&](const SkillPtr& trap) {
    // A trap counts as met when its piece is flipped by this placement or when it is among the
    // invoked traps. Those are matched by UqId, not by pointer.
    return mVisitor.IsFlipped(*trap) || std::ranges::count(invoked, trap->UqId(), &Skill::UqId) > 0;
  };
  return std::ranges::any_of(mVisitor.GetAllAvoidedTraps(), isMet) ||
         std::ranges::any_of(mVisitor.GetAllRepairedTraps(), isMet);
}

// The first line that contains the cell decides, even if several do. The board's y runs against
// the scene's z, so a line with Dx 1 and Dy 1 gives about (0.71, 0, -0.71). A cell on no line
// falls back to the right.
Vector3 FlipDirection(const FlipLineList& lines, Location cell) {
  for (const FlipLine& line : lines.Lines()) {
    if (line.Contains(cell)) return Normalized(Vector3{static_cast<float>(line.Dx), 0, static_cast<float>(-line.Dy)});
  }
  return Vector3::Right();
}

// --- avoiding

// Where the piece of an avoided or repaired skill stands; null where none does.
GameBoardCellView* CarrierOf(const ModelVisitor& mVisitor, const Skill& skill) {
  const std::optional<Location> location =
      mVisitor.IsScapeGoatTarget(skill) ? mVisitor.GetScapeGoatTargetLocation(skill) : mVisitor.GetSkillLocation(skill);
  // The model's board decides whether the cell is empty, not the view, so a view may still lack
  // the piece when this returns a cell.
  return location && !mVisitor.Board.GetCellByLocation(*location).IsEmpty() ? CellAt(location) : nullptr;
}

bool IsFrozen(const ModelVisitor& mVisitor, const GameBoardCellView& cell) {
  // HasPiece() has to come first, because the lookup reads the piece. The ice is registered under
  // the side opposite to the piece's own.
  return cell.HasPiece() &&
         mVisitor.SkillLocationRegistry.GetIceTime(cell.Location(), BattleUtils::Invert(cell.Piece()->Region())) > 0;
}

// Belongs after the step that removes a cell's board effects: a cell that is still frozen gets its
// ice back there.
void RestoreIce(const ModelVisitor& mVisitor, GameBoardCellView& cell) {
  if (IsFrozen(mVisitor, cell)) BoardEffects::Instance().SetIceParticle(cell, mVisitor.PlayersRegion);
}

void RemoveMarks(GameBoardCellView& cell) {
  BoardEffects::Instance().RemoveBoardEffect(cell.Location());
  cell.DestroyClockView();
}

void SetTrapMark(const GameBoardCellView& cell, bool isTrap, bool showsIcon) {
  if (!cell.HasPiece()) return;
  cell.Piece()->SetTrapStatus(isTrap, showsIcon);
  cell.Piece()->SyncAtlasToThumb();
}

void Flash(GamePiece& piece) {
  SceneObject& flash = BattleEmbededResourceLoader::Instantiate(BattleEmbededResource::AvoidFX, &piece.Body());
  // Position, scale and angle are local to the piece's body, under which the flash is created;
  // black pieces need the opposite offset to the others.
  flash.transform.SetLocalPosition({0, piece.Region() == Region::BLACK ? 0.3f : -0.3f, 0});
  flash.transform.SetLocalScale(Vector3::One());
  flash.transform.SetLocalEuler({0, 0, 45});
  flash.Destroy(2.5f);
  AudioManager::PlayAudioEvent(SE::SKILL_DISENABLE);
}

// The piece flashes, and a little later `cleanUp` follows. It is the piece that stands there by then: one that has just
// been revived or summoned is not there when this is built.
Routine2Ptr AvoidEffect(GameBoardCellView& carrier, std::function<Steps(GameBoardCellView&)> cleanUp) {
  const Handle<GameBoardCellView> cell = &carrier;
  const auto flash = [cell] {
    if (cell->HasPiece()) Flash(*cell->Piece());
  };
  // The clean-up is called even if the cell has no piece by then, so a `cleanUp` that touches the
  // piece must test for it.
  return R::Parallel({R::Func(flash), R::Then(CLEAN_UP_DELAY, R::Lazy([=] { return cleanUp(*cell); }))});
}

}  // namespace

// Builds one shot as a series: wait for traps to be avoided or repaired, shoot with its sound,
// then turn the piece, and after the last shot show the combo icons. The sound and the need to
// wait are settled while this is built; the target piece and the hooks are looked up when their
// step runs. The lambdas hold the visitors by reference, so these must outlive the routine.
Routine2Ptr ShootAndFlip(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, RoutingVisitor& rVisitor, Location cell,
                         int idx, bool hasPieceCounter, bool isLastShoot) {
  const auto shoot = [&pVisitor, cell, idx, hasPieceCounter]() -> Steps {
    const GamePiece* piece = PieceAt(cell);
    if (!piece) return nullptr;
    return pVisitor.Chara->Shoot(idx, piece->GetTransform().Position(), !hasPieceCounter, pVisitor.Piece->IsSecret());
  };
  const auto addBonus = [&pVisitor]() -> Steps {
    if (!pVisitor.ATKDisp) return nullptr;
    return pVisitor.ATKDisp->GetExpression(ExpressionType::BONUS)->Multiplication(Decimal(12) / 10, true, false);
  };
  const auto playHooks = [&pVisitor, cell]() -> Steps {
    const auto hooks = pVisitor.Hock_5A.find(cell.Index());
    return hooks == pVisitor.Hock_5A.end() ? nullptr : ToParallelRoutine(hooks->second);
  };
  // The first shot, idx 0, leaves the attack display as it is; later ones multiply its bonus by
  // 12/10. The hooks that PieceProtection stored for the cell follow the shot, so a protection
  // shows after the hit. With a piece counter the piece is not turned here.
  return R::Serial({ChangesTrapsAhead(mVisitor, rVisitor) ? WaitAvoidRepairTask(pVisitor) : R::Empty(),
                    R::Parallel({R::Then(0.2f, PlaySound(ShotSound(mVisitor))),
                                 R::Serial({R::Lazy(shoot), idx == 0 ? R::Empty() : R::Lazy(addBonus)->EndTime(0.03f),
                                            R::Lazy(playHooks)})}),
                    hasPieceCounter ? R::Empty() : R::Func([&, cell] { KillFlippedChara(pVisitor, mVisitor, cell); }),
                    isLastShoot ? BoardComboIconView::ShowAll()->EndTime(0.01f) : R::Empty()});
}

void KillFlippedChara(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, Location location) {
  GamePiece* piece = PieceAt(location);
  if (!piece) return;
  // Both answers are taken before anything is changed, because the steps below turn the piece and
  // strip it of its card and voice.
  const bool bounces =
      std::ranges::any_of(mVisitor.BounceInfos, [&](const BounceInfo& info) { return info.IsFlipBounce(location); });
  const bool speaks = !piece->IsSecret() && piece->HasRichVoice && !bounces;

  piece->Flip(mVisitor.TurnRegion, FlipDirection(*pVisitor.Flist, location));
  CellAt(location)->RemoveChara(true);
  // The asset pool of a bounced piece's card is kept, while that of other flipped pieces is given
  // up.
  if (!bounces) BattleWarmup::RemoveCharaAssetPool(mVisitor.WaveID(), piece->CardUqId);
  BoardEffects::Instance().RemoveBoardEffect(location);
  AudioManager::PlayAudioEvent(SE::PIECE_FLIP);
  // Has to come before RemoveVoice().
  if (speaks) AudioUtils::PlayBattleVoice(piece->VoiceId, "damage");
  piece->RemoveCard();
  piece->RemoveVoice();

  const SoulRegistry& souls = mVisitor.Registries.SoulRegistry;
  if (souls.IsActivated(mVisitor.TurnRegion)) {
    piece->ShowSoulEffect(mVisitor.TurnRegion, mVisitor.IsPlayersTurn(), souls.FlipPower(mVisitor.TurnRegion));
  }
}

// Records which kinds of damage the side that is not on turn is protected from, and leaves the
// display to the hook that ShootAndFlip plays for this cell. `skills` must not be empty, since the
// first one supplies the break effect and the name. The flags are only ever raised here, so
// several skills add up.
void PieceProtection(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const SkillList& skills, Location cell) {
  const bool isPlayers = !mVisitor.IsPlayersTurn();
  for (const SkillPtr& skill : skills) {
    const AntiDamageInterest interest = ToAntiDamageInterest(*skill);
    Hud(isPlayers).AddTemporaryFx(interest, AntiDamageType::PROTECTION);
    if (Flag(interest, AntiDamageInterest::Thunderbolt)) pVisitor.HasThunderboltPretection = true;
    if (Flag(interest, AntiDamageInterest::Skill)) pVisitor.HasSkillProtection = true;
    // A penetrating attack leaves the physical flag as it was, although the temporary effect has
    // already been added to the HUD.
    if (Flag(interest, AntiDamageInterest::Atk) && !mVisitor.IsPenetrating()) pVisitor.HasPhysicalProtection = true;
  }
  pVisitor.SetHock_5A(cell, R::Parallel({R::Lazy([isPlayers] { return Hud(isPlayers).ShowFx(); }),
                                         BreakParticle(skills.front(), mVisitor.SkillLocationRegistry),
                                         ShowSkillName(skills.front(), mVisitor)})
                                ->EndTime(0.01f));
}

Routine2Ptr BreakParticle(const SkillPtr& skill, const SkillLocationRegistry& locations) {
  GameBoardCellView* cell = CellAt(locations.GetLocation(*skill));
  // Besides a skill without a cell, this leaves out traps and skills that are not triggered by the
  // flip of their piece.
  if (!cell || skill->IsTrap() || !SkillUtils::IsPieceFlippedTrigger(*skill)) return R::Empty();
  return R::Parallel({BoardEffects::Instance().ShowBoardFX("BreakFx", *cell, skill, true), PlaySound(SE::BREAK)});
}

Routine2Ptr AvoidComboSkill(ModelVisitor& mVisitor, const SkillPtr& avoided) {
  GameBoardCellView* carrier = CarrierOf(mVisitor, *avoided);
  if (!carrier) return R::Empty();
  // Asks for the piece again at clean-up time, since the cell may have been emptied or filled in
  // between.
  return AvoidEffect(
      *carrier, [](GameBoardCellView& cell) { return cell.HasPiece() ? cell.Piece()->EternalPrevent() : nullptr; });
}

// An aura is handled first, as it ends through AuraEnds and needs no piece on the board. For other
// skills the marks go before the ice is restored; the other way round, the removal could take the
// new ice with it. `mVisitor` is held by reference until the clean-up has run.
Routine2Ptr AvoidSkill(ModelVisitor& mVisitor, const SkillPtr& avoided) {
  if (avoided->IsAura()) return AuraEnds(avoided, avoided->Region() == mVisitor.PlayersRegion);
  GameBoardCellView* carrier = CarrierOf(mVisitor, *avoided);
  if (!carrier) return R::Empty();
  const auto cleanUp = [&mVisitor](GameBoardCellView& cell) {
    RemoveMarks(cell);
    RestoreIce(mVisitor, cell);
    return nullptr;
  };
  return R::Parallel({AvoidEffect(*carrier, cleanUp), StatusIconPresentation::RemoveStatusIcon(avoided, true)});
}

Routine2Ptr AvoidFire(ModelVisitor& mVisitor, const SkillPtr& avoided) {
  // Without a carrier the wall of fire is left alone too, not just the flash.
  if (!CarrierOf(mVisitor, *avoided)) return R::Empty();
  return R::Parallel({AvoidSkill(mVisitor, avoided), FireWallPresentation::Presentation(mVisitor.Board, false)});
}

Routine2Ptr AvoidTrap(ModelVisitor& mVisitor, const SkillPtr& avoided) {
  GameBoardCellView* carrier = CarrierOf(mVisitor, *avoided);
  if (!carrier) return R::Empty();
  // The piece keeps its place and side if it is a scapegoat target or is not flipped, and then the
  // combo icons are shown again after the clean-up. For a flipped piece that is left to
  // ShootAndFlip, which shows them after the last shot.
  const bool stays = mVisitor.IsScapeGoatTarget(*avoided) || !mVisitor.IsFlipped(*avoided);
  const auto cleanUp = [&mVisitor, stays](GameBoardCellView& cell) {
    RemoveMarks(cell);
    RestoreIce(mVisitor, cell);
    SetTrapMark(cell, false, true);
    return stays ? BoardComboIconView::ShowAll() : nullptr;
  };
  return R::Parallel({AvoidEffect(*carrier, cleanUp), StatusIconPresentation::RemoveStatusIcon(avoided, true)})
      ->EndTime(TRAP_END_TIME);
}

// Takes the old mark off and plays the repair effect at once, then after 0.4 seconds puts the
// trap's mark back and renews the ice and the trap status. The cell is kept as a handle and its
// location read when the steps run.
Routine2Ptr RepairTrap(ModelVisitor& mVisitor, const SkillPtr& repaired) {
  const Handle<GameBoardCellView> cell = CarrierOf(mVisitor, *repaired);
  if (!cell) return R::Empty();
  const bool isPlayers = repaired->Region() == mVisitor.PlayersRegion;
  const auto repair = [cell] {
    BoardEffects::Instance().RemoveBoardEffect(cell->Location());
    SceneObject* effect = BoardEffects::GetRepairFX(cell->Object());
    BoardEffects::ShowRepairFX(effect);
    // The effect is handed back after 1.5 seconds, on a timer of its own that does not follow the
    // end time of this routine.
    BoardEffects::ReturnRepairFX(effect, 1.5f);
    AudioManager::PlayAudioEvent(SE::REPAIR);
  };
  const auto showMarks = [=, &mVisitor] {
    return FXOnBoard(cell->Location(), mVisitor.PlayersRegion, repaired,
                     isPlayers ? SkillPresentation::GetBoardEffectId(repaired->Id()) : "B_T",
                     mVisitor.ClockSkillWatcherRegistry, IsFrozen(mVisitor, *cell));
  };
  const auto hide = [=, &mVisitor] {
    RestoreIce(mVisitor, *cell);
    SetTrapMark(*cell, true, isPlayers);
  };
  return R::Parallel({R::Func(repair), R::Then(CLEAN_UP_DELAY, {R::Lazy(showMarks), R::Func(hide)})})
      ->EndTime(TRAP_END_TIME);
}

}  // namespace game::BattlePresentation
