/*
 * Drives two marks on a piece in the hand: the curse counter, with the mark that flies off when
 * the curse drops, and the label with the charge of a skill. CurseDisplay notes a new amount at
 * once but redraws only when its routine runs, and derives its status from the amounts before and
 * after. A drop starts a CurseShifDisplay, whose closing callback may hide the curse on the piece.
 * ChargeView styles the piece's label in Initialize, which must come before values or flashes can
 * show.
 */
#include "game/stage/hud/hand_marks.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/run/time.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/hand_piece.h"

namespace game {
namespace {

constexpr int MAX_CURSE_SHOWN = 99;
constexpr float DIGIT_PITCH = 0.56f;  // of the letters' size

// Without a digit the node is switched off. The place counts in digit widths: at font size 50 a
// place of 0.5 moves the text 0.5 * 0.56 * 50 = 14 units to the right.
void ShowDigit(SceneObject* node, std::optional<int> digit, float place) {
  auto* text = node ? node->GetComponent<CanvasText>() : nullptr;
  if (!text) return;
  node->SetActive(digit.has_value());
  text->text = NumberText(digit.value_or(0));
  RectOf(*node).SetAnchoredPosition({place * DIGIT_PITCH * text->fontSize, 0, 0});
}

}  // namespace

// The amount changes at the call, so a second call before the first routine runs still compares
// with the right previous amount. The routine holds the display itself, but only a handle to the
// piece, which may be gone by then.
Routine2Ptr CurseDisplay::DoEffect(IBackStagePiece& piece, int curseAmount) {
  const int previous = std::exchange(amount_, curseAmount);
  return Routine2::Func([self = shared_from_this(), piece = Handle<IBackStagePiece>(&piece), previous, curseAmount] {
    if (piece && self->mark_) self->Change(*piece, previous, curseAmount);
  });
}

void CurseDisplay::Change(IBackStagePiece& piece, int previous, int amount) {
  using enum CurseDisplayStatus;
  // The order of the tests matters: from 0 the status is NEW whatever the amount. From 3, an
  // amount of 3 gives STAY, 5 gives MORE and 1 gives SHIFT.
  status_ = previous == 0 ? NEW : amount == previous ? STAY : amount > previous ? MORE : SHIFT;
  Animator& animator = mark_->GetOrAddComponent<Animator>();
  animator.SetBool("isZero", status_ != NEW && amount < 1);
  ChangeCurseNum(amount);
  if (status_ == MORE) animator.SetTrigger("Overlay");
  if (status_ != SHIFT) return;
  animator.SetTrigger("Decrease");
  CurseShifDisplay::Create(
      CurseShifParam::Instance().Dest, *mark_, [self = shared_from_this(), piece = Handle<IBackStagePiece>(&piece)] {
        // The flight takes time, so the state is read again on landing. A curse renewed meanwhile,
        // or another display on the piece, keeps the mark visible. A piece that has dropped its
        // display counts as still belonging to this one.
        if (piece && self->amount_ <= 0 && (!piece->CurseDisplay() || piece->CurseDisplay() == self.get()))
          piece->HideCurse();
      });
}

void CurseDisplay::Reset() {
  ChangeCurseNum(1);
  amount_ = 0;
  status_ = CurseDisplayStatus::NONE;
}

// 7 stands alone in the centre. 42 puts the 2 half a pitch to the right and the 4 half a pitch to
// the left. A number above 99 leaves the digits as they are, and one below 0 shows as 0.
void CurseDisplay::ChangeCurseNum(int number) {
  if (!mark_ || number > MAX_CURSE_SHOWN) return;
  number = std::max(number, 0);
  const bool hasTens = number >= 10;
  ShowDigit(mark_->Find("ovrd/number_digit1"), number % 10, hasTens ? 0.5f : 0);
  ShowDigit(mark_->Find("ovrd/number_digit2"), hasTens ? std::optional(number / 10) : std::nullopt, -0.5f);
}

CurseShifParam& CurseShifParam::Instance() {
  return StageState<CurseShifParam>();
}

void CurseShifDisplay::Create(const Vector3& destination, SceneObject& from, std::function<void()> onDestroyCallback) {
  const Canvas* canvas = from.GetComponentInParent<Canvas>();
  // Without a canvas there is nothing to fly over, so the callback comes at once and the caller's
  // closing step still happens.
  if (!canvas) return onDestroyCallback();
  const Vector3 start = canvas->GetTransform().ToLocal(from.transform.Position());
  StartStageRoutine(
      CreateFromBundle("battleparticle/battleparticle", "CRS_Shift", &canvas->Object(), [=](SceneObject& object) {
        auto& shift = object.AddComponent<CurseShifDisplay>();
        shift.start_ = start;
        shift.dest_ = destination;
        shift.destroyCallBack_ = onDestroyCallback;
        object.transform.SetLocalPosition(start);
      }));
}

void CurseShifDisplay::OnUpdate() {
  const CurseShifParam& param = CurseShifParam::Instance();
  time_ += GameTime().DeltaTime();
  const float t = std::min(time_ / param.Duration, 1.0f);
  const Vector3 way = Normalized(dest_ - start_);
  // The sideways swing is 0 at both ends while WaveTimes is whole. With WaveTimes 1 and WaveSize
  // 40 it is -40 at t = 0.25 and 40 at t = 0.75, measured along the normal of the way.
  const float wave = std::sin((t * 2 * param.WaveTimes - 1) * std::numbers::pi_v<float>) * param.WaveSize;
  GetTransform().SetLocalPosition(Lerp(start_, dest_, param.Easing.At(t)) + Vector3{-way.y, way.x, 0} * wave);
  // After arriving, the mark rests at its goal for the extra delay: with the defaults it ends
  // after 0.6 + 0.2 = 0.8 seconds.
  if (time_ < param.Duration + param.ShiftDisplayDestroyDelay) return;
  SetEnabled(false);
  Object().Destroy();
  destroyCallBack_();
}

bool UsePercent(ChargeViewType type) {
  return type == ChargeViewType::SkillPercent || type == ChargeViewType::PredetprPercent;
}

bool UseMultiply(ChargeViewType type) {
  return type == ChargeViewType::PredatorFix || type == ChargeViewType::Buff;
}

// usePercent matters only for DAMAGE and PREDATOR; the other types map to one view each.
ChargeViewType ToChargeViewType(SkillType type, bool usePercent) {
  using enum SkillType;
  switch (type) {
    case BUFF:
    case PENETRATE:
    case CURSE_BUFF:
    case INSPIRATION:
    case ISPRDMG:
      return ChargeViewType::Buff;
    case DAMAGE:
      return usePercent ? ChargeViewType::SkillPercent : ChargeViewType::SkillFix;
    case PREDATOR:
      return usePercent ? ChargeViewType::PredetprPercent : ChargeViewType::PredatorFix;
    case DRAIN:
      return ChargeViewType::Drain;
    case POISON:
      return ChargeViewType::Poison;
    case BOLIDE:
      return ChargeViewType::Bolied;
    case THUNDERBOLT:
      return ChargeViewType::Thunderbolt;
    case HEAL:
      return ChargeViewType::Heal;
    default:
      throw std::invalid_argument(std::string(EnumName(type)));
  }
}

void ChargeView::Initialize(ChargeViewType type, PieceView& piece) {
  target_ = &piece;
  piece.HideCharge();
  const Style style = piece.ChargeViewStyle(type);
  RichTextCountAnimation& label = piece.ChargeValue();
  SkillColorPicker::NameColor{true, {style.top, style.bottom}, Color()}.ApplyTo(label.Target());
  // The label has four segments: 0 the icon words, 1 shown only for UseMultiply types, 2 the
  // number, 3 shown only for UsePercent types.
  label.Segment(0).text = style.IconString;
  label.SetSkip(1, !UseMultiply(type));
  label.Segment(2).type = style.NumberType;
  label.SetSkip(3, !UsePercent(type));
}

void ChargeView::SetChargedValue(const Decimal& value) {
  chargeValue_ = value;
  if (!target_) return;
  using enum RichTextCountAnimation::DATATYPE;
  // This overrides the number type from the style: 3 is shown as INT, 2.5 leaves a remainder of
  // 0.5 and is shown as FLOAT. It must precede SetChargeValue, which refreshes the label.
  target_->ChargeValue().Segment(2).type = value % 1 == 0 ? INT : FLOAT;
  target_->SetChargeValue(value);
}

Routine2Ptr ChargeView::Flash(bool isKeep) {
  if (!target_) return Routine2::Empty();
  target_->ShowCharge(IsMax);
  AudioManager::PlayAudioEvent(IsMax ? SE::CHARGE_MAX : SE::CHARGE);
  // The charge is already visible here; the routine only waits and then hides it, unless isKeep is
  // set. The target is tested again because the piece may vanish during that second.
  return Routine2::Then(1, Routine2::Func([target = target_, isKeep] {
                          if (target && !isKeep) target->HideCharge();
                        }));
}

void ChargeView::HideValue_Immediately() {
  if (target_) target_->HideCharge();
}

}  // namespace game
