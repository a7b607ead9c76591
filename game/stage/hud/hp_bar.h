// A side's HP bar: barrier, extra HP and HP as three layers, with trails that lag behind and a counting text. The rules
// decide every number; amounts that arrive here are collected, and an update takes them from the layers.
#pragma once

#include <functional>
#include <memory>

#include "game/battle/setup/display_values.h"
#include "game/stage/hud/hud_view.h"

namespace engine {
class DisplayObject;
}

namespace game {

class HpBarViewFx;
class IBattleUI;
class RichTextCountAnimation;
class ScaleAnimation;
enum class BurstType;

namespace HPModifierTypeExtensions {
std::string_view ToSoundId(HP_ModifierType type);
}

// What a side has lost and gained in this turn.
class TotalDamageView : public HudView {
 public:
  void BeginTurn();
  void AddDamage(int damage) { Add(0, "DmgText", damage); }
  void AddHeal(int heal) { Add(1, "HealText", heal); }

 private:
  void Add(int slot, std::string_view trigger, int amount);
};

class HPBarView : public HudView {
 public:
  Handle<IBattleUI> owner;
  Handle<TotalDamageView> totalDamageView;
  int ProgressingDmgCount = 0;  // protected hits that are flying to it

  void Initialize(int current, int total, int original, game::PlayerType type, int extraHpCurrent);
  void Reset();
  void UpdateWithoutAnim(int hp, int extraHP);
  void RoundCurrent();

  game::PlayerType PlayerType() const { return type_; }
  HpBarViewFx& HpBarFx() const { return *hpBarFx_; }
  int Total() const { return total_; }
  DValue Current() const { return hp_.current; }
  DValue CurrentExtra() const { return extra_.current; }
  DValue CurrentBarrier() const { return barrier_.current; }
  void SetCurrent(DValue value);
  void SetCurrentExtra(DValue value);
  void SetCurrentBarrier(DValue value);
  float Per() const { return Share(hp_.current); }
  float PerExtra() const { return Share(extra_.current); }
  float PerBarrier() const { return Share(barrier_.current); }

  void DamageHP(DValue damage) { pendingDamage_ += damage; }
  void HealHP(DValue heal);  // which is negative

  Routine2Ptr Damaged(int turnCount, DamagePresentationVO damageVO);
  Routine2Ptr RecoverHP(int turnCount, int recoverHP);
  Routine2Ptr UpdateBar(int turnCount, const DamagePresentationVO& dmgVO, bool hasProtection,
                        float waitSubTotalBeforeUpdate = 0);
  Routine2Ptr ExpandTotalHP(int increase);
  void FillExtraHP();
  Routine2Ptr TransitionToZero();

  void ShowBarrier();
  void HideBarrier();
  void BurstBarrierStandBy(BurstType type, bool isFinal);
  void BurstBarrierStandByStop();
  void BurstBarrier();
  bool IsBurstStateIdle() const;

  void ProtectionFX(const DamagePresentationVO& dmgVO);
  Routine2Ptr ShowPoisonFX();
  Routine2Ptr ShowHealFX();
  // These end with their first step, and leave their update running.
  Routine2Ptr ShowCurseFX(int turnCount, int curseValue);
  Routine2Ptr ShowDrainFX(int turnCount, const DamagePresentationVO& drain);
  Routine2Ptr ShowSacrificeFX(int turnCount, int sacrificeValue);
  Routine2Ptr ShowDragonBloodFX(int turnCount, int dragonBloodDebt);

  // Pixels from the upper left corner.
  Vector2 DamageDisplayDestination() const;
  Vector2 ProtectionDestination() const;
  Vector2 HpViewCenter() const { return ScreenPointOf(Object()); }

 private:
  struct Layer {
    DValue current, previous;
    void Set(DValue value, int most);
  };

  void SetReference() override;
  void OnUpdate() override;
  ScaleAnimation& Gauge(int slot) const;
  RichTextCountAnimation& Text(int slot) const;
  float Share(DValue value) const;
  int ShownHP() const { return DisplayValue(hp_.current + extra_.current); }
  float EndOf(int gauge) const;
  void Trigger(std::initializer_list<std::string_view> triggers) const;
  void ShowRaisedTotal();
  void AimText();
  void SetCurrentHP();
  void ShowSubTotal(int turnCount, const DamagePresentationVO& dmgVO) const;
  bool ApplyUpdate(int turnCount, const DamagePresentationVO& dmgVO);
  void BeginTurn(int turnCount);
  void ShowHeal(DValue amount, float speed);
  void ShowDamage(DValue amount, float speed);
  void Flash(HP_ModifierType type, std::string_view hitTrigger);
  Routine2Ptr FlashWithSound(std::string_view trigger, std::string_view sound);
  void SettleAfter(float seconds, std::function<void()> settle);
  void LetTrailsFollow(float speed);
  void FinishFills(float speed);
  void RaiseTotal(int increase);
  Routine2Ptr ExpandExtraHP(int increase);
  Routine2Ptr Hit(int turnCount, const DamagePresentationVO& dmgVO, DValue amount, bool hasProtection, float wait = 0);
  void StartProtectedHit(int turnCount, const DamagePresentationVO& dmgVO, float wait);
  Routine2Ptr StartPayment(int turnCount, HP_ModifierType type, int value);
  Routine2Ptr BossAnim(int finalDmg, HP_ModifierType type);
  DamagePresentationVO OwnRecord(HP_ModifierType type, int value, bool isShownWhenZero) const;

  Layer hp_, extra_, barrier_;
  DValue pendingDamage_;
  int total_ = 0, originalTotal_ = 0, currentTurnCount_ = -1;
  game::PlayerType type_ = game::PlayerType::OPPONENT;
  Handle<HpBarViewFx> hpBarFx_;
  // The trails hold until this is done; a later update takes its place, and all who wait then wait for that.
  std::function<void()> settle_;
  double settleAt_ = 0;
};

// Flies a number into a bar, and lets it hit.
class GotoHPBarBehaviour {
 public:
  GotoHPBarBehaviour(HPBarView& target, std::shared_ptr<DisplayObject> display);
  // The routine does not need this object any more.
  Routine2Ptr Behave(float delay, int turnCount, const DamagePresentationVO& damageVO,
                     std::function<void()> onStart = nullptr, std::function<void()> reachedHPBar = nullptr,
                     bool yAxisOnly = false) const;

 private:
  Handle<HPBarView> target_;
  std::shared_ptr<DisplayObject> display_;
  float initialScale_;
};

}  // namespace game
