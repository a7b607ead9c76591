// From the moment a card is placed until its figure has gone back into its piece.
#include "engine/draw/window.h"
#include "engine/run/scene.h"
#include "game/base/scene_objects.h"
#include "game/base/waiting/tween.h"
#include "game/battle/board/flip_lines.h"
#include "game/services/assets/audio_utils.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/animation_scheduler.h"
#include "game/stage/sequence/camera_work.h"
#include "game/stage/sequence/lights.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/routine_parts.h"
#include "game/stage/sequence/warmup.h"
#include "game/stage/shows/confusion.h"
#include "game/stage/shows/conversions.h"
#include "game/stage/shows/desire.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/late_damage.h"
#include "game/stage/shows/skill_looks.h"

namespace game::BattlePresentation {
namespace {

void MoveBoardParticlesTo(int layer) {
  // Works on all board particles by their tag. CameraZoom sends them to the hidden layer, and
  // RevertCamZoom brings them back.
  for (SceneObject* particle : GameScenes().FindAllWithTag(BattleParticleUtils::BOARD_PARTICLE)) {
    EngineUtils::SetLayer(*particle, layer);
  }
}

Routine2Ptr HideIconsAndCounts() {
  return R::Parallel({R::Lazy(BoardComboIconView::HideAll), R::Func(CountView::HideAll)});
}

void SayFinishingBlow(const ModelVisitor& mVisitor, PresentationVisitor& pVisitor, const BattleCard& card) {
  // Speaks only if the model already has the opponent at 0 HP or less, that is, when this
  // placement ends the battle. PvP and cards without a rich voice stay silent and leave
  // HasLastShooting alone.
  if (!card.HasRichVoice || CurrentScene().IsGameModePvP() || mVisitor.Deck_opponent->CurrentHP > 0) return;
  pVisitor.HasLastShooting = true;
  if (IsFirstPlayHero(card.Id)) {
    AudioManager::PlayAudioEvent(SE::FIRST_BATTLE_LAST_SHOOT);
  } else {
    AudioUtils::PlayBattleVoice(card.CharacterVoice, "lastShoot");
  }
}

// The placed piece, and those that enclose or are enclosed, as they stand before any has turned.
Routine2Ptr ForEmphasizedPieces(const PresentationVisitor& pVisitor, Routine2Ptr (GamePiece::*effect)()) {
  // The placed piece leads the list and is skipped when the flip lines name it again, so that it
  // does not get the effect twice. Cells without a piece are passed over. The visitor's piece must
  // be set, which PutPiece_Begin does.
  std::vector<GamePiece*> pieces = {&*pVisitor.Piece};
  for (const CellPtr cell : pVisitor.Flist->AllCells()) {
    GamePiece* piece = PieceAt(cell->Location());
    if (piece && piece != pieces.front()) pieces.push_back(piece);
  }
  return ParallelOver(pieces, [&](GamePiece* piece) { return (piece->*effect)(); });
}

void PrepareShots(const PresentationVisitor& pVisitor) {
  // One shot for each piece that is flipped.
  pVisitor.Chara->PrepareShoot(static_cast<int>(pVisitor.Flist->Flips().size()));
}

Routine2Ptr ShowAttack(ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  return R::Parallel({ShowATKDisp(mVisitor, pVisitor, SkillType::UNKNOWN), R::Lazy([&]() -> Steps {
                        // Checked when played: the effect needs both a penetrating attack and the
                        // display that ShowATKDisp has made, as it is attached to that display's
                        // number.
                        if (!mVisitor.IsPenetrating() || !pVisitor.ATKDisp) return nullptr;
                        return PenetrateEffect::Create(pVisitor.ATKDisp->NumDisp, pVisitor.IsPlayersTurn);
                      })});
}

Routine2Ptr MakeOpaque(std::shared_ptr<ATKDisplay> display) {
  // A missing display or one that is already opaque needs no tween. RevertCamZoom calls this from
  // a Lazy, so the alpha is the one of that moment.
  if (!display || display->alpha >= 1) return R::Empty();
  return Tween::Create(display->alpha, 1, 0.4f, 0, Easing::easeInOutExpo)
      ->OnStart([display] { display->visible = true; })
      ->OnUpdate([display](float alpha) { display->alpha = alpha; })
      ->ToRoutine();
}

}  // namespace

// --- the piece

Routine2Ptr PutPiece_Begin(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, const BattleCardPtr& card) {
  // Fetches piece and figure while the routine is being built and stores them in the visitor,
  // where the functions below expect them. This must come before any of them. Only the voice waits
  // for the routine to play.
  const CharaAssetPool assets =
      BattleWarmup::RequireCharaAssetPool(mVisitor.WaveID(), card, mVisitor.TurnRegion, pVisitor.IsPlayersTurn);
  pVisitor.Piece = assets.Piece;
  pVisitor.Chara = assets.Chara;
  CameraWork::RegisterLayoutObj(*assets.Chara);
  if (GameBoardCellView* cell = CellAt(pVisitor.Location)) cell->SetChara(assets.Chara.Get());
  return R::Func([&, card] { SayFinishingBlow(mVisitor, pVisitor, *card); });
}

Routine2Ptr PutPiece_End(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const Skill& skill) {
  const Handle<GamePiece> piece = pVisitor.Piece;
  // The location must be set here; unlike PutPiece_Begin, this function has no way round a missing
  // one.
  const Location location = pVisitor.Location.value();
  // A trap that the model already counts as dead is not marked as one.
  piece->SetTrapStatus(skill.IsTrap() && !mVisitor.IsDead(skill), pVisitor.IsPlayersTurn);
  const auto put = [=] {
    GameBoardView::Instance()->PutPieceWithChara(location, piece.Get());
    SelectedCellPresentation::ChangeLocation(location);
    SelectedCellPresentation::Show();
    AudioManager::PlayAudioEvent(piece->IsSecret() ? SE::SET_TRAP : SE::PIECE_PLACE);
  };
  // The piece must be put on its cell before the drop is played, since AppearPieceAnimationTask
  // takes the place where it finds the piece as its target. The marker shown by put stays until
  // the drop has ended. The wedge goes and the hand is unlocked meanwhile.
  return R::Parallel(
      {R::Func([&] { Hud(pVisitor.IsPlayersTurn).UnLockPieces(); }), WedgePresentation::RemoveWedge(location),
       R::Serial({R::Func(put),
                  R::Parallel({GamePieceBehaviour::AppearPieceAnimationTask(*piece), HideIconsAndCounts()}),
                  R::Func(SelectedCellPresentation::Hide), ConfusePresentation::HideConfusionEffect()})});
}

// --- the close-up

Routine2Ptr CameraZoom(PresentationVisitor& pVisitor, bool hasSkill) {
  const GameBoardCellView* cell = CellAt(pVisitor.Location);
  // The close-up needs a cell, a skill and a rich presentation. If one is lacking, the camera
  // makes its plain move and HUDs, icons and particles stay as they are.
  if (!cell || !hasSkill || !IsRich(pVisitor)) return CameraWork::Zoom_For_NoSkill();
  // The figure is turned straight and the board's particles go to a hidden layer. RevertCamZoom
  // must follow, or they would stay unseen.
  const auto hideParticles = [&] {
    pVisitor.Chara->GetTransform().SetLocalRotation({});
    MoveBoardParticlesTo(StageLayer::HIDDEN_BOARD_PARTICLE);
  };
  return R::Parallel({DesirePresentation::LockUI(), UIPresentation::SlideOut(PlayerType::PLAYER_AND_OPPONENT, false),
                      HideIconsAndCounts(), R::Func(hideParticles),
                      CameraWork::ZoomToFigure(cell->GetTransform().Position())});
}

Routine2Ptr RevertCamZoom(PresentationVisitor& pVisitor, bool hasInvokedAt4C) {
  // The skill's lights go with the camera's first step, which is wide: before it, they would be seen to vanish.
  const auto leave = [] {
    return R::Parallel(CameraWork::Revert(),
                       R::Serial({R::WaitOneFrame(), R::Func(SkillPresentation::EndAppearParticles)}));
  };
  // Whether the camera is zoomed is asked while this routine is being built. If it is not, neither
  // the camera nor the layers are touched.
  const Routine2Ptr camera =
      CameraWork::IsZoom() ? R::Serial({leave(), R::Func([] { MoveBoardParticlesTo(StageLayer::BOARD_PARTICLE); })})
                           : R::Empty();
  // Camera, figure, attack display and the trap's task run side by side. Only when the last of
  // them is done do the flares go out and the UI unlock, which ends the lock set by CameraZoom.
  return R::Serial(
      {R::Parallel({camera, RevertCharaSubstantial(pVisitor.Piece, pVisitor.Chara, ModeOf(hasInvokedAt4C), false),
                    R::Lazy([&] { return MakeOpaque(pVisitor.ATKDisp); }), pVisitor.AvoidRepairTask_Trap}),
       ForEmphasizedPieces(pVisitor, &GamePiece::HideFrare), DesirePresentation::UnlockUI()});
}

// --- the figure

Routine2Ptr Substance(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, bool skillInvoked,
                      const SpecialCell* special) {
  const SkillPtr skill = mVisitor.PlacedSkill;
  // The attack number waits 0.5, a further 0.6 for an invoked penetrating skill and 0.3 more if
  // the cell has a text: 1.4 when all apply.
  const float delay = 0.5f + (skillInvoked && skill->Type() == SkillType::PENETRATE ? 0.6f : 0) +
                      (SkillUtils::HasCellText(*skill, special) ? 0.3f : 0);
  // Asked only after the figure has risen. The skill is captured by value, since its pointer is a
  // local of this function. Auras are left out, and so is poison that nothing prevents.
  const auto showPrevented = [&, skill]() -> Steps {
    const bool isPrevented = skill->Type() == SkillType::POISON && !skill->IsAura() && mVisitor.IsPrevented(*skill);
    return isPrevented ? pVisitor.Piece->Prevent() : nullptr;
  };
  // The delay runs from the start of the step, beside the rise of the figure and not after it.
  return R::Parallel({R::Serial({R::Func([&] { PrepareShots(pVisitor); }),
                                 CharaSubstantialTask(pVisitor.Piece, pVisitor.Chara, pVisitor.Location.value(),
                                                      ModeOf(skillInvoked), true),
                                 ForEmphasizedPieces(pVisitor, &GamePiece::ShowFrare), R::Lazy(showPrevented)}),
                      R::Then(delay, ShowAttack(mVisitor, pVisitor))});
}

// Of a trap only the fireballs are seen.
Routine2Ptr SetTrapByOpponent(ModelVisitor& mVisitor, PresentationVisitor& pVisitor) {
  const Handle<GameChara> chara = pVisitor.Chara;
  const auto prepare = [&pVisitor, chara] {
    PrepareShots(pVisitor);
    chara->ActiveOnlyFireBall();
    chara->ShowFireBall(0, true);
  };
  // The figure is set to show its fireballs only, and this is taken back 3 after the attack has
  // been shown, so that it can be seen whole in later use.
  return R::Serial({R::Func(prepare), ForEmphasizedPieces(pVisitor, &GamePiece::ShowFrare),
                    ShowAttack(mVisitor, pVisitor),
                    R::Then(3, R::Func([chara] { chara->Revert_ActiveOnlyFireBall(); }))});
}

Routine2Ptr CharaSubstantialTask(Handle<GamePiece> piece, Handle<GameChara> chara, Location location,
                                 SubstanceMode mode, bool withFireBall) {
  // With the piece or the figure gone there is nothing to show, and the step passes at once.
  if (!piece || !chara) return R::Empty();
  const auto rise = [=] {
    if (withFireBall) chara->ShowFireBall(0, true);
    AudioManager::PlayAudioEvent(mode == SubstanceMode::CAMERAZOOM ? SE::CHARA_SUBSTANCE2 : SE::CHARA_SUBSTANCE);
  };
  // The figure is attached to the board at the start, along with particles, sound and darkening
  // lights.
  return R::Parallel({R::Func([=] { GameBoardView::Instance()->AttachChara(location, *chara, mode); }),
                      chara->ShowParticles(), R::Then(0.15f, R::Lazy([=] {
                                                        // The picture on the piece goes as the figure comes,
                                                        // 0.15 after the start, so that the character is not
                                                        // left in both places.
                                                        return R::Parallel({piece->GoneCharaThumb(), chara->Show()});
                                                      })),
                      R::Func(rise), R::Lazy(LightsManager::ToDark)});
}

Routine2Ptr RevertCharaSubstantial(Handle<GamePiece> piece, Handle<GameChara> chara, SubstanceMode mode,
                                   bool disableAfterCharaHidding) {
  if (!piece || !chara) return R::Empty();
  // The reverse of the rise: the picture returns to the piece while the figure hides.
  return R::Parallel({piece->BackCharaThumb(mode), R::Lazy([=] { return chara->Hide(disableAfterCharaHidding); })});
}

// --- its attack

Routine2Ptr ShowATKDisp(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, SkillType skillType) {
  // One display for each visitor: a later call shows the same one again, and its skill type no
  // longer has any effect. The value is read when the display is made, and a label is added only
  // for a known type.
  if (!pVisitor.ATKDisp) {
    const ATKDisplayType type = ATKDisplay::SkillTypeToATKDisplayType(skillType);
    pVisitor.ATKDisp =
        SkillDisplayPresentation::CreateATKDisplay(mVisitor.DmgRegistry.Value(DmgType::ATK_IN_BACKSTAGE), type,
                                                   pVisitor.IsPlayersTurn, GetDisplayableRange(pVisitor));
    if (skillType != SkillType::UNKNOWN) pVisitor.ATKDisp->AddLabel(type);
  }
  return R::Parallel(
      {pVisitor.ATKDisp->Show(), R::Lazy([&] { return InspirationPresentation::Presentation(mVisitor, pVisitor); })});
}

void ReturnATKDisplays() {
  // Takes back the displays of the whole pool, not those of one placement.
  BattleObjectPool::ATKDispPool().ReturnAll();
}

std::optional<Rectangle> GetDisplayableRange(const PresentationVisitor& pVisitor) {
  // A rich presentation sets no limits. Otherwise the number must keep below the guide line of the
  // enemy's HUD: with that line at 200 on a screen 1000 high, the range starts at 200 and is 800
  // high.
  if (IsRich(pVisitor)) return std::nullopt;
  const float top = EnemyUIView::GuideRangeY();
  return Rectangle{0, top, static_cast<float>(GameScreen().Width()), static_cast<float>(GameScreen().Height()) - top};
}

}  // namespace game::BattlePresentation
