// The floating numbers of a battle: they zoom in, bob while they wait, take in their expressions, may change their
// kind, and fly into an HP bar. They are made with std::make_shared; their routines keep them.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/battle/fwd.h"
#include "game/definitions/skills/skill_codes.h"
#include "game/stage/board/expressions.h"
#include "game/ui/widgets/motion/floating.h"

namespace game {

class HPBarView;
class SkillNameView;

// A number that a skill can nullify.
class IDamageVanishingTargetable {
 public:
  virtual ~IDamageVanishingTargetable() = default;
  virtual bool HasVanishingTarget() const = 0;
  virtual Vector2 GetVanishingTargetScreenPosition(Vector2 offset) const = 0;
  virtual Routine2Ptr DamageVanishing() = 0;
};

// A number on its way to an HP bar. A conversion does nothing to a number of another kind.
class IHpBarEffector : public IDamageVanishingTargetable {
 public:
  virtual bool HasValue() const = 0;
  virtual void SetPosition(float x, float y) = 0;
  virtual Routine2Ptr PoisonToHeal() = 0;
  virtual Routine2Ptr HealToPoison(Decimal coefficient) = 0;
  virtual Routine2Ptr HealToSkillDamage(Decimal coefficient) = 0;
  virtual Routine2Ptr ConvertTo(SkillType type, Decimal rate, Decimal enhance) = 0;  // of a normal attack
  virtual Routine2Ptr SpiritualPowerTo(DamageElement element, int power) = 0;
  // Once only. What follows it in a series begins after half a second.
  virtual Routine2Ptr GoToHPBar(int turnCount, float delay = 0, bool yAxisOnly = false) = 0;
};

class DamageDisplay : public FloatingObject2D, public CalculatableDisplay, public virtual IHpBarEffector {
 public:
  struct Setup {
    SceneObject* cell = nullptr;  // which it follows on the screen
    Decimal value = 0;
    HPBarView* dest = nullptr;
    std::optional<Rectangle> range = std::nullopt;  // that it stays in
    bool forceDisplayATK = false;                   // also shown when it is 0
  };

  // Without a value above 0 and an HP bar, only a normal attack or a forced one has a number.
  static std::shared_ptr<DamageDisplay> Create(NumberStyle style, HP_ModifierType type, const Setup& setup);

  Handle<SyncLocation2D> Sync;

  HP_ModifierType Type() const { return DmgVO.Type; }
  DValue Value_base() const { return DmgVO.Value_base; }
  HPBarView* Dest() const { return dest_.Get(); }
  bool IsShow() const { return isShow_; }
  bool IsGone() const { return isGone_; }
  bool HasLabel() const { return label_ != nullptr; }
  bool IsLabelShow() const { return isLabelShow_; }

  Steps Show() override;
  Steps Hide() override;
  void Destroy() override;
  void Reset();  // opaque, with number and label still to zoom in
  void Sleep();  // off the stage, until it is initialized again

  void AddLabel(Handle<SkillNameView> skillName);
  void AddLabel(std::shared_ptr<Display> label, std::string labelName);
  void RemoveLabel();
  Routine2Ptr Show_Label();
  Routine2Ptr HideLabel();
  Routine2Ptr GetEnhanceExpression(Decimal enhance);  // shows the factor and takes it in; the label stays

  bool HasValue() const override { return DmgVO.Value_base > 0; }
  void SetPosition(float x, float y) override;  // from where it floats
  Routine2Ptr PoisonToHeal() override;
  Routine2Ptr HealToPoison(Decimal coefficient) override;
  Routine2Ptr HealToSkillDamage(Decimal coefficient) override;
  Routine2Ptr ConvertTo(SkillType type, Decimal rate, Decimal enhance) override;
  Routine2Ptr Convert(HP_ModifierType type, Decimal rate, Decimal enhance);
  Routine2Ptr SpiritualPowerTo(DamageElement element, int power) override;
  Routine2Ptr GoToHPBar(int turnCount, float delay = 0, bool yAxisOnly = false) override;

  bool HasVanishingTarget() const override { return NumDisp != nullptr; }
  Vector2 GetVanishingTargetScreenPosition(Vector2 offset) const override;
  Routine2Ptr DamageVanishing() override;

 protected:
  void Initialize(NumberStyle style, HP_ModifierType type, const Setup& setup);  // puts it on the stage
  virtual int PrimaryDispSize() const { return 90; }
  void ReachedHPBar() { Destroy(); }
  void UpdateValue(DValue finalValue) override { DmgVO.Value_base = DmgVO.Value_final = finalValue; }
  std::shared_ptr<CalculatableDisplay> AsCalculatable() override { return Self<DamageDisplay>(); }
  void FloatAt(Vector2 place);
  void Follow(SceneObject& object, Camera* camera);  // null: as the main camera sees it
  void StopFollowing();
  template <class T>
  std::shared_ptr<T> Self() {
    return std::static_pointer_cast<T>(shared_from_this());
  }

  Handle<HPBarView> dest_;
  std::shared_ptr<DisplayObjectContainer> container_ = std::make_shared<DisplayObjectContainer>();
  std::shared_ptr<Display> label_;

 private:
  std::shared_ptr<BitmapFontDisplay> CreateNumber(NumberStyle style, DValue value);
  void DropNumber();
  void HideSkillName();
  Routine2Ptr PlayOnLabel(Routine2Ptr routine);
  void ChangeType(HP_ModifierType type, Decimal coefficient);
  Routine2Ptr HealTo(HP_ModifierType type, Decimal coefficient);
  Routine2Ptr RecreateNumberDisplay(bool hideLabel);

  Handle<SkillNameView> skillName_;
  Routine2Ptr labelTween_;
  bool isShow_ = false, isGone_ = false, isLabelShow_ = false;
};

enum class ATKDisplayType { UNKNOWN, BUFF, PENETRATE, EXPAND_HP, BRAKE };

// The attack of a placement, in the middle of the screen. Pooled: it goes back when it has reached its HP bar.
class ATKDisplay : public DamageDisplay {
 public:
  // Out of the pool; one of its own while there is none.
  static std::shared_ptr<ATKDisplay> Create(ATKDisplayType type, Decimal value, HPBarView* dest,
                                            std::optional<Rectangle> range = std::nullopt, bool forceDisplay = false);
  static ATKDisplayType SkillTypeToATKDisplayType(SkillType type);
  static HP_ModifierType ATKDisplayTypeToHPModifierType(ATKDisplayType type);

  using DamageDisplay::AddLabel;
  void AddLabel(ATKDisplayType type);
  Routine2Ptr AddMultiple(ExpressionType type, Decimal multiple);
  Routine2Ptr AddExtraATK(Decimal extra);
  Routine2Ptr Calc(std::optional<int> maxValue = std::nullopt) override;
  Routine2Ptr ShowSkillEffectText(SkillDefPtr skill, const std::string& skillId, bool hasBuffEffect,
                                  bool isCompositeChild);
  Routine2Ptr ShowATK(float delay);

  // For an attack that was converted into a heal, which goes to the other side.
  Routine2Ptr GoToHPBarByConvertHeal(int turnCount, float delay = 0);
  Routine2Ptr HealToPoisonByConvertHeal(Decimal coefficient);
  Routine2Ptr HealToSkillDamageByConvertHeal(Decimal coefficient);

  void Destroy() override;  // back into the pool

 private:
  int PrimaryDispSize() const override { return 100; }
  Routine2Ptr ShowCaption(const SkillDefPtr& skill, ATKDisplayType type, bool withLabel);

  std::weak_ptr<Routine2> effectTextTask_;
};

// The caption of a special cell's effect; it pops in, shrinks away and leaves the stage.
class SkillEffectName : public DisplayObjectContainer {
 public:
  static std::shared_ptr<SkillEffectName> Create(const std::string& skillID);  // null for an empty id and for "null"
  Routine2Ptr PlayOneShoot(float delay, float time_in, float time_out);

 private:
  std::shared_ptr<DisplayObjectContainer> container_;
};

}  // namespace game
