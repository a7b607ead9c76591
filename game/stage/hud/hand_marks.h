// What gathers on a card while it waits in the hand: curses, and the charge of its skill.
#pragma once

#include <string>

#include "engine/base/decimal.h"
#include "engine/run/curve.h"
#include "game/base/waiting/routine2.h"
#include "game/definitions/skills/skill_codes.h"
#include "game/stage/hud/hud_types.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {

class IBackStagePiece;
class PieceView;

// The mark has an animator, and below "ovrd" the texts "number_digit1" and "number_digit2".
class CurseDisplay : public std::enable_shared_from_this<CurseDisplay> {
 public:
  CurseDisplay(SceneObject& curseUI, bool isMini) : mark_(&curseUI), isMini_(isMini) {}

  Routine2Ptr DoEffect(IBackStagePiece& piece, int curseAmount);
  void Reset();
  bool IsShowDamage() const { return !isMini_ && status_ != CurseDisplayStatus::SHIFT; }
  int CurrentCurseAmount() const { return amount_; }
  CurseDisplayStatus Status() const { return status_; }

 private:
  void Change(IBackStagePiece& piece, int previous, int amount);
  void ChangeCurseNum(int number);

  ObjectRef mark_;
  bool isMini_;
  int amount_ = 0;
  CurseDisplayStatus status_ = CurseDisplayStatus::NONE;
};

// How a curse that leaves a piece flies; in units of the canvas.
struct CurseShifParam {
  static CurseShifParam& Instance();
  Vector3 Dest;
  AnimationCurve Easing{{{0, 0, 0, 0}, {1, 1, 2, 0}}};
  float Duration = 0.6f, WaveSize = 40, WaveTimes = 1, ShiftDisplayDestroyDelay = 0.2f;
};

class CurseShifDisplay : public Component {
 public:
  // From a node of a canvas to a point of that canvas. The callback comes when it is gone.
  static void Create(const Vector3& destination, SceneObject& from, std::function<void()> onDestroyCallback);

 private:
  void OnUpdate() override;
  Vector3 start_, dest_;
  float time_ = 0;
  std::function<void()> destroyCallBack_;
};

enum class ChargeViewType {
  Unknown,
  Buff,
  SkillFix,
  SkillPercent,
  Drain,
  Poison,
  PredatorFix,
  PredetprPercent,
  Bolied,
  Thunderbolt,
  Heal
};

bool UsePercent(ChargeViewType type);
bool UseMultiply(ChargeViewType type);
ChargeViewType ToChargeViewType(SkillType type, bool usePercent);  // throws for a skill that cannot be charged

class ChargeView {
 public:
  struct Style {
    Color top, bottom;
    RichTextCountAnimation::DATATYPE NumberType = RichTextCountAnimation::DATATYPE::INT;
    std::string IconString;
  };

  bool IsMax = false;

  void Initialize(ChargeViewType type, PieceView& piece);
  const Decimal& ChargedValue() const { return chargeValue_; }
  void SetChargedValue(const Decimal& value);
  Routine2Ptr Flash(bool isKeep);  // shows it now; the routine lasts a second
  void HideValue_Immediately();
  void Reset() { HideValue_Immediately(); }
  void Destroy() { HideValue_Immediately(); }

 private:
  Handle<PieceView> target_;
  Decimal chargeValue_;
};

}  // namespace game
