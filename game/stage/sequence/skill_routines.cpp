// The placed skill and its combos announce themselves: cut-in, voice, caption, and what they add to the attack.
#include "game/base/numbers/rounding.h"
#include "game/base/view/swf_utils.h"
#include "game/services/assets/audio_utils.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/hud/captions.h"
#include "game/stage/sequence/camera_work.h"
#include "game/stage/sequence/routine_parts.h"
#include "game/stage/shows/conversions.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/skill_looks.h"
#include "game/stage/shows/special_cells.h"

namespace game::BattlePresentation {
namespace {

constexpr float COMBO_LINE_HEIGHT = 2.6f, COMBO_TIME = 1.1f;
constexpr float NAME_TIME = 0.6f, NAME_DELAY = 0.1f;  // how long a name is read, and how long others wait for it

// The flags are read when the voice is due, so `pVisitor` must outlive the routine; the ids are
// copied. ShowComboChara sets HasComboVoice, and while it is set this stays silent.
Routine2Ptr PlaySkillVoice(const BattleCard& card, const PresentationVisitor& pVisitor) {
  return R::Func([&pVisitor, id = card.Id, voiceId = card.CharacterVoice] {
    if (IsFirstPlayHero(id) || pVisitor.HasLastShooting || pVisitor.HasComboVoice) return;
    AudioUtils::PlayBattleVoice(voiceId, "skill");
  });
}

Routine2Ptr MiniSkillCutin(const SkillDefPtr& skill, Handle<GameBoardCellView> cell) {
  return R::Lazy([=]() -> Steps {
    // Asked when the cut-in starts: either no cell was given, or it has gone since.
    if (!cell) return nullptr;
    const auto display =
        SkillDisplay::Create({SkillPresentation::ToSkillIconAssetData(*skill), skill->Name}, {&cell->Object()});
    display->RemoveRepulsion();
    return ShowForAMoment(display, 0.5f);
  });
}

// An opponent's trap keeps its secret.
Routine2Ptr SkillCutin(const SkillDefPtr& skill, const BattleCard& card, GameBoardCellView* cell,
                       const ModelVisitor& mVisitor, const PresentationVisitor& pVisitor, bool isPrimary) {
  if (skill->IsTrap && !pVisitor.IsPlayersTurn) return R::Empty();
  const Routine2Ptr voice = mVisitor.Card->HasRichVoice ? PlaySkillVoice(card, pVisitor) : R::Empty();
  if (IsRich(pVisitor)) return R::Serial({voice, SkillCutinView::Show(skill, isPrimary, card.Id)});
  return R::Parallel({MiniSkillCutin(skill, cell), voice});
}

// Buffs say theirs together with their factor.
Routine2Ptr SkillEffextText(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const SkillDefPtr& skill) {
  // These get their text from BuffDisplay and DispExpandedHP, so here it would show twice. A
  // PENETRATE skill with a clock bomb is no buff in this sense and gets its text here.
  const bool isBuff =
      skill->Type == SkillType::BUFF || skill->Type == SkillType::EXPAND_HP ||
      (skill->Type == SkillType::PENETRATE && SkillUtils::GetClockSkillType(*skill) != ClockType::CLOCKBOMB);
  if (isBuff || skill->IsAura || (skill->IsTrap && !pVisitor.IsPlayersTurn) || !pVisitor.ATKDisp) return R::Empty();
  return pVisitor.ATKDisp->ShowSkillEffectText(skill, SenkiPresentation::GetShisenSkillId(mVisitor, *skill), false,
                                               false);
}

Routine2Ptr AppearAndCutin(const SkillDefPtr& skill, const BattleCard& card, GameBoardCellView* cell,
                           const ModelVisitor& mVisitor, const PresentationVisitor& pVisitor, bool isPrimary) {
  return R::Parallel({cell && pVisitor.IsPlayersTurn ? SkillPresentation::AppearParticle(*skill, *cell) : R::Empty(),
                      SkillCutin(skill, card, cell, mVisitor, pVisitor, isPrimary)});
}

// Shows the HP total growing by a factor. The value stored under the skill's key is the total
// after the growth; the total before it is worked out backwards.
Routine2Ptr DispExpandedHP(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const SkillPtr& skill) {
  const CalcMethod* method = GetSkillCalcMethod(*skill, "ByTotalHP");
  const auto total = mVisitor.EffectToValue.find(ModelVisitor::ToEffectToValueKey(*skill));
  if (!method || total == mVisitor.EffectToValue.end() || !pVisitor.ATKDisp) return R::Empty();
  const Decimal ratio = method->Value();
  // The ratio is a divisor below, so 0 has to leave here.
  if (ratio == 0) return R::Empty();

  // A stored total of 1500 with a ratio of 1.5 gives 1000 before; the bar then grows by 1.5 * 1000
  // - 1000 = 500.
  const int before = KWMath::RoundDecimalToInt(total->second / ratio);
  HPBarView& bar = Hud(pVisitor.IsPlayersTurn).Hpbar();
  const auto hp = ATKDisplay::Create(ATKDisplayType::EXPAND_HP, before, &bar, GetDisplayableRange(pVisitor));
  const auto grow = [=, bar = Handle<HPBarView>(&bar)] {
    return R::Parallel(
        {hp->Calc(), bar->ExpandTotalHP(KWMath::RoundDecimalToInt(ratio * before) - before), PlaySound(SE::EXPAND_HP)});
  };
  // Text and factor come first, and half a second later the calculation, the bar and the sound
  // start together. 0.7 seconds after that the number is hidden, and it is destroyed once hidden.
  return R::Serial({R::Parallel({pVisitor.ATKDisp->Hide(), hp->Show(),
                                 hp->ShowSkillEffectText(skill->SkillDef(), skill->Id(), true, false),
                                 hp->AddMultiple(ExpressionType::BONUS, ratio)})
                        ->EndTime(0.5f),
                    R::Lazy(grow)->EndTime(0.7f), hp->Hide(), R::Func([hp] { hp->Destroy(); })});
}

// The partner stands up, and a line joins the two.
Routine2Ptr ShowComboChara(PresentationVisitor& pVisitor, Location location, GamePiece& piece, GameChara& partner) {
  // Much of this takes effect at once, while the routine is being built: transparency, attaching,
  // flags and sounds. That is why Combo calls it through Lazy. `pVisitor.Chara` must be set by
  // then.
  GameChara& placed = *pVisitor.Chara;
  placed.SetTransparent(0.25f);
  GameBoardView::Instance()->AttachChara(location, partner, SubstanceMode::CAMERAZOOM);
  pVisitor.HasComboVoice = true;
  // The count rises before the sound is chosen: a count of 0 asks for sound 1, the next combo for
  // sound 2.
  AudioManager::PlayAudioEvent(SE::GetComboSE(++pVisitor.ComboCount));
  if (piece.HasRichVoice) AudioUtils::PlayBattleVoice(piece.VoiceId, "combo");

  const Vector3 from = placed.GetTransform().Position(), to = partner.GetTransform().Position();
  // Halfway between the two on the ground, at a fixed height: from x 0, z 0 to x 4, z 2 the middle
  // is (2, 2.6, 1).
  const Vector3 middle{(from.x + to.x) / 2, COMBO_LINE_HEIGHT, (from.z + to.z) / 2};
  return R::Parallel(
      {placed.Line(partner.Object(), middle, Quaternion::Look(to - from), Distance(from, to), pVisitor.IsPlayersTurn),
       IsRich(pVisitor) ? CameraWork::Combo(from, to) : R::Empty(), partner.Show()});
}

}  // namespace

Routine2Ptr SkillFX(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const Skill& skill,
                    const SpecialCell* special) {
  // With a cell text, the skill's own text follows 0.3 seconds later, so that the two do not start
  // together.
  const bool hasCellText = SkillUtils::HasCellText(skill, special);
  return R::Parallel(
      {AppearAndCutin(skill.SkillDef(), *mVisitor.Card, CellAt(pVisitor.Location), mVisitor, pVisitor, true),
       hasCellText ? CellSkillEffectText(special) : R::Empty(),
       R::Then(hasCellText ? 0.3f : 0, SkillEffextText(pVisitor, mVisitor, skill.SkillDef()))});
}

Routine2Ptr CellSkillEffectText(const SpecialCell* special) {
  return special ? SpecialCellPresentation::ShowEffectTextDisplay(*special) : R::Empty();
}

// The factor is shown only when it raises the attack that is shown.
Routine2Ptr BuffDisplay(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const Decimal& bonus,
                        const SkillPtr& skill) {
  // The attack is read when this plays, since earlier steps may still change it. Both visitors are
  // held by reference and must outlive the routine.
  return R::Lazy([&pVisitor, &mVisitor, bonus, skill]() -> Steps {
    const std::shared_ptr<ATKDisplay> display = pVisitor.ATKDisp;
    if (!display) return nullptr;
    const Decimal atk = mVisitor.DmgRegistry.Value(DmgType::ATK_IN_BACKSTAGE);
    // Compared after rounding: 100 with 1.5 makes 150 and raises; 3 with 1.1 makes 3.3, rounded to
    // 3, and does not. An attack of 0 counts as raised, so its factor is shown.
    const bool raises = atk == 0 || atk < KWMath::RoundDecimalToInt(atk * bonus);
    const bool isStopped = mVisitor.DmgRegistry.Value(DmgType::FLIP_BONUS) == 0;
    return R::Serial({R::Parallel({display->ShowSkillEffectText(skill->SkillDef(), skill->Id(), raises,
                                                                mVisitor.IsInvokedCompositeChild(*skill)),
                                   raises ? display->AddMultiple(ExpressionType::BONUS, bonus) : R::Empty()})
                          ->EndTime(0.5f),
                      display->Calc(), isStopped ? R::Func(PenetrateEffect::Destroy) : R::Empty()});
  });
}

// Lazy, so that the stored total and the attack number are looked up when the turn of this step
// comes.
Routine2Ptr ExpandHP(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const SkillPtr& skill) {
  return R::Lazy([&pVisitor, &mVisitor, skill] { return DispExpandedHP(pVisitor, mVisitor, skill); });
}

Routine2Ptr Combo(PresentationVisitor& pVisitor, const SkillPtr& combo, ModelVisitor& mVisitor) {
  const std::optional<Location> location = mVisitor.GetSkillLocation(*combo);
  GameBoardCellView* cell = CellAt(location);
  if (!cell) return R::Empty();
  // Handles, because the routine plays later and the piece or figure may be gone by then.
  const Handle<GamePiece> piece = cell->Piece();
  const Handle<GameChara> partner = cell->Chara();
  const BattleCardPtr& card = mVisitor.Board.GetCellByLocation(*location).Card();
  if (IsRich(pVisitor)) CameraWork::ExpectRevert();  // also where the placed card had no close-up of its own
  const auto standUp = [&pVisitor, location, piece, partner]() -> Steps {
    return piece && partner ? ShowComboChara(pVisitor, *location, *piece, *partner) : nullptr;
  };
  // The partner's figure goes back 1.1 seconds after the start, however far the cut-in has come.
  return R::Parallel({R::Lazy(standUp),
                      AppearAndCutin(combo->SkillDef(), card ? *card : *mVisitor.Card, cell, mVisitor, pVisitor, false),
                      SkillEffextText(pVisitor, mVisitor, combo->SkillDef()),
                      StatusIconPresentation::AddStatusIcon(combo, mVisitor.PlayersRegion),
                      R::Then(COMBO_TIME, RevertCharaSubstantial(piece, partner, SubstanceMode::CAMERAZOOM, false))});
}

// The last lambda holds the display, so it stays alive until it is destroyed after hiding. Null
// shows nothing.
Routine2Ptr ShowForAMoment(const std::shared_ptr<ISkillDisplay>& display, float hold) {
  if (!display) return R::Empty();
  return R::Serial({display->Show(), R::Wait(hold), display->Hide(), R::Func([display] { display->Destroy(); })});
}

Routine2Ptr ShowSkillName(const SkillPtr& skill, ModelVisitor& mVisitor) {
  const auto display = std::dynamic_pointer_cast<SkillDisplay>(
      SkillDisplayPresentation::CreateSkillDisplay(SkillDisplayType::NO_VALUE, *skill, mVisitor));
  if (!display) return R::Empty();
  // The name stays for 0.6 seconds, but what follows waits just 0.1, so names in a row overlap.
  return ShowForAMoment(SwfUtils::AddToDisplayList(display, true, Layer::OVERLAY), NAME_TIME)->EndTime(NAME_DELAY);
}

Routine2Ptr ShowLifetimeSkillNames(const SkillList& skills, ModelVisitor& mVisitor) {
  // The routines are built before this returns, so the lambda may capture by reference.
  return ParallelOver(skills, [&](const SkillPtr& skill) {
    const bool isLifetime = SkillUtils::GetClockSkillType(*skill) == ClockType::LIFETIME;
    return isLifetime && !IsPlacedSkill(*skill, mVisitor) ? ShowSkillName(skill, mVisitor) : R::Empty();
  });
}

}  // namespace game::BattlePresentation
