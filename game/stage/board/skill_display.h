// The numbers that rise when a skill acts, below the skill's name.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/services/assets/skill_assets.h"
#include "game/stage/board/damage_display.h"

namespace game {

class SubTotalDMGDisplay;

// A skill's number, or an attack that is handled among such.
class ISkillDisplay : public virtual IHpBarEffector {
 public:
  virtual Steps Show() = 0;
  virtual Steps Hide() = 0;
  virtual void Destroy() = 0;

  virtual std::string SkillId() const { return {}; }
  virtual bool HasOnBoardEffect() const { return false; }
  // Counts cells on the board; `callback`, which may be null, runs when the last of several is reached.
  virtual Routine2Ptr FxOnBoard(Steps callback);
  virtual void AddEnhance(Decimal /*enhance*/) {}
  virtual Routine2Ptr EnhanceExpressions() = 0;  // shows what AddEnhance has added; empty before
};

class SkillDisplay : public DamageDisplay, public ISkillDisplay {
 public:
  // Style and kind go by the skill unless they are given. Without a skill there is no name above the number.
  struct Look {
    std::optional<SkillIconAssetData> skill = std::nullopt;
    std::string skillName = {};
    std::optional<NumberStyle> style = std::nullopt;
    std::optional<HP_ModifierType> type = std::nullopt;
  };

  static std::shared_ptr<SkillDisplay> Create(const Look& look, const Setup& setup);

  // One of these may be called before it is shown. A null object changes nothing.
  void SetUpRepulsionForAura(SceneObject* backstagePiece);
  void SetUpRepulsionForDesire(SceneObject* ui);
  void RemoveRepulsion() { repulsionInfo_ = {}; }

  Steps Show() override;
  Steps Hide() override { return DamageDisplay::Hide(); }
  void Destroy() override;
  std::string SkillId() const override { return skillId_; }
  void AddEnhance(Decimal enhance) override;
  Routine2Ptr EnhanceExpressions() override;

 protected:
  template <class Kind>
  static std::shared_ptr<Kind> Make(const Look& look, const Setup& setup);

 private:
  void FollowOnHud(SceneObject* hudPart, float speed, Vector2 offset);

  std::string skillId_;
  RepulsionMotionInfo repulsionInfo_;
  std::optional<Decimal> enhance_;
};

class SkillDisplay_CellHeal : public SkillDisplay {
 public:
  static std::shared_ptr<SkillDisplay_CellHeal> Create(const Look& look, const Setup& setup);
};

// The number of a skill that spends souls.
class SoulUSerSkillDisplay : public SkillDisplay {
 public:
  static std::shared_ptr<SoulUSerSkillDisplay> Create(const Look& look, const Setup& setup);
};

// Its value is that for one cell; each cell lights up and adds one to the factor.
class SkillDisplay_Count : public SkillDisplay {
 public:
  enum class CountType {
    None,
    BoardPieceCountSkillDmg,
    FlipCountSkillDmg,
    BoardPieceCountHeal,
    FlipCountHeal,
    BoardPieceCountThunderbolt,
    BoardPieceCountPoison,
    BoardPieceCountzBolide,
  };
  using Places = std::vector<ObjectRef>;

  static std::shared_ptr<SkillDisplay_Count> Create(CountType countType, const Look& look, const Setup& setup,
                                                    Places pieces);
  static std::string ToTemplateName(CountType countType);  // empty for None

  Places Locations() const { return locations_(); }
  bool HasOnBoardEffect() const override { return true; }
  Routine2Ptr FxOnBoard(Steps callback) override;

 protected:
  CountType countType_ = CountType::None;
  std::function<Places()> locations_;
};

// The same with cells that are found only when they light up, and a limit for each calculation.
class SkillDisplay_LimitedCount : public SkillDisplay_Count {
 public:
  static std::shared_ptr<SkillDisplay_LimitedCount> Create(CountType countType, const Look& look, const Setup& setup,
                                                           std::function<Places()> lazyLocation, int calc_max,
                                                           int enhanced_calc_max);
  Routine2Ptr Calc(std::optional<int> ignored = std::nullopt) override;

 private:
  std::deque<int> maxValues_;
};

// Takes its value from the other side's bar when it is shown, and brings it to its own as a heal.
class SkillDisplay_Drain : public SkillDisplay {
 public:
  static std::shared_ptr<SkillDisplay_Drain> Create(Look look, Setup setup, HPBarView* dest_opposite, int turnCount,
                                                    Decimal globalTotal, bool forceDrainStyle);

  // Where the drain is nullified, a sub-total at the other side's bar is what vanishes.
  void CreateSubTotalDMGDisplayForVanish();
  Routine2Ptr DrainEffectForVanish(bool isConvert);

  Steps Show() override;
  void AddEnhance(Decimal enhance) override;
  Routine2Ptr HealToPoison(Decimal coefficient) override;
  Routine2Ptr HealToSkillDamage(Decimal coefficient) override;
  Routine2Ptr GoToHPBar(int turnCount, float delay = 0, bool yAxisOnly = false) override;
  Vector2 GetVanishingTargetScreenPosition(Vector2 offset) const override;
  Routine2Ptr DamageVanishing() override;

 private:
  DamagePresentationVO Drained() const;
  void ShowValue(DValue value);
  void PrepareDrainHeal();

  Handle<HPBarView> destOpposite_;
  int turnCount_ = 0;
  Decimal globalTotal_;
  std::optional<DamagePresentationVO> enhanced_;
  bool preparedDrainHeal_ = false;
  std::shared_ptr<SubTotalDMGDisplay> dmgDetail_;
};

// An attack that was converted into a heal, as the heals see it.
class ATKDisplayToHealDisplayAdapter : public ISkillDisplay {
 public:
  ATKDisplayToHealDisplayAdapter(std::shared_ptr<ATKDisplay> atkDisp, ModelVisitor& mVisitor)
      : atk_(std::move(atkDisp)), mVisitor_(mVisitor) {}

  Steps Show() override { return atk_->Show(); }
  Steps Hide() override { return atk_->Hide(); }
  void Destroy() override { atk_->Destroy(); }
  Routine2Ptr EnhanceExpressions() override;
  bool HasValue() const override { return true; }
  void SetPosition(float x, float y) override { atk_->SetPosition(x, y); }
  Routine2Ptr PoisonToHeal() override { return atk_->PoisonToHeal(); }
  Routine2Ptr HealToPoison(Decimal factor) override { return atk_->HealToPoisonByConvertHeal(factor); }
  Routine2Ptr HealToSkillDamage(Decimal factor) override { return atk_->HealToSkillDamageByConvertHeal(factor); }
  Routine2Ptr ConvertTo(SkillType type, Decimal rate, Decimal more) override {
    return atk_->ConvertTo(type, rate, more);
  }
  Routine2Ptr SpiritualPowerTo(DamageElement kind, int power) override { return atk_->SpiritualPowerTo(kind, power); }
  Routine2Ptr GoToHPBar(int turn, float delay, bool) override { return atk_->GoToHPBarByConvertHeal(turn, delay); }
  bool HasVanishingTarget() const override { return atk_->HasVanishingTarget(); }
  Vector2 GetVanishingTargetScreenPosition(Vector2 by) const override {
    return atk_->GetVanishingTargetScreenPosition(by);
  }
  Routine2Ptr DamageVanishing() override { return atk_->DamageVanishing(); }

 private:
  const std::shared_ptr<ATKDisplay> atk_;
  ModelVisitor& mVisitor_;
};

// Holds an attack's place among the skills' numbers: it shows nothing, never flies, and only vanishes with the attack.
class SkillDisplay_NoSkill : public SkillDisplay {
 public:
  explicit SkillDisplay_NoSkill(std::shared_ptr<ATKDisplay> dmgDisp) : DMGDisp(std::move(dmgDisp)) {}

  const std::shared_ptr<ATKDisplay> DMGDisp;  // may be null

  void SetPosition(float x, float y) override;
  bool HasVanishingTarget() const override { return DMGDisp && DMGDisp->HasVanishingTarget(); }
  Vector2 GetVanishingTargetScreenPosition(Vector2 offset) const override;
  Routine2Ptr DamageVanishing() override;
};

}  // namespace game
