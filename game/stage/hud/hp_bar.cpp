/*
 * Shows a fighter's health as three stacked layers, barrier over extra HP over HP, with lagging
 * trails, count-up texts and effects. Damage waits in pendingDamage_ until ApplyUpdate has
 * SetCurrentHP spread it over the layers, while healing is written to HP directly; ShowDamage or
 * ShowHeal then aims the gauges and fires animator triggers. The second half of a movement waits
 * in the single settle_ slot, which OnUpdate runs when its time has come. Each layer's previous
 * value tells later steps what a hit touched, so it must be read before the layer is set again.
 * GotoHPBarBehaviour flies a damage number to the bar and then plays the hit.
 */
#include "game/stage/hud/hp_bar.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/moves.h"
#include "engine/run/time.h"
#include "game/base/numbers/legacy_random.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/base/waiting/tween.h"
#include "game/battle/setup/boss_serif.h"
#include "game/battle/states/barrier_service.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/sub_total.h"
#include "game/stage/hud/damage_detail_settings.h"
#include "game/stage/hud/hp_bar_effects.h"
#include "game/stage/hud/impact.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/pools/battle_audio.h"
#include "game/stage/sequence/protection_values.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {
namespace {

// The values index the view's slots, so order matters: BARRIER_BAR is 13, which makes the burst
// slots 14 to 17, both ends included.
enum BarSlot {
  EXP_BAR,
  DMG_BAR,
  HEAL_BAR,
  HP_BAR,
  HP_TEXT,
  EXTRA_DMG_BAR,
  EXTRA_HP_BAR,
  EXTRA_OVER_HP_BAR,
  FX,
  PROTECTION_STRIP,
  COUNTERS,
  BARRIER_TEXT,
  BARRIER_DMG_BAR,
  BARRIER_BAR,
  FIRST_BURST,
  LAST_BURST = 17
};
// Exactly one of PLAIN_TOTAL and RAISED_TOTAL is skipped at a time; ShowRaisedTotal picks which.
enum HpTextSegment { SHOWN_HP = 1, PLAIN_TOTAL, RAISED_TOTAL, TOTAL };

// A fill with the trail that lags behind it.
struct Fill {
  int bar, trail;
  std::string_view trigger, trailTrigger, speed;
};
// Listed in the order in which damage eats through the layers.
constexpr Fill FILLS[] = {{BARRIER_BAR, BARRIER_DMG_BAR, "BarrierBar", "BarrierDamageBar", "BarrierBarSpeed"},
                          {EXTRA_HP_BAR, EXTRA_DMG_BAR, "ExtraHPBar", "ExtraDMGBar", "ExtraBarSpeed"},
                          {HP_BAR, DMG_BAR, "HPBar", "DMGBar", "BarSpeed"}};

// What the animator is told of a layer that was emptied: where the damage went on.
constexpr float STOPPED = -1, INTO_NEXT_LAYER = -2, INTO_HP_FROM_BARRIER = -3;
// Animator speeds. HOLD lets a bar be triggered yet stay where it is until a later step gives it a
// real speed.
constexpr float QUICK = 5, HOLD = 0;
constexpr float TRAIL_WAIT = 0.7f;
constexpr int BURST_LAYER = 13;
constexpr float LANDING_INSET = 20;

// How fast the bar blends over when it changes by that many HP.
float SpeedFor(float change) {
  // The clamp keeps the blend between 0.1 and 0.5 seconds: a change of 1000 or less gives speed
  // 10, 3000 gives about 3.3, and 5000 or more gives 2.
  return 1 / std::clamp(std::abs(change) * 0.0001f, 0.1f, 0.5f);
}

// Resetting alpha marks the gauge as not yet started, which is what FinishFills looks for. Aiming
// alone moves nothing to the target; a trigger has to follow.
void Aim(ScaleAnimation& gauge, float from, float to) {
  gauge.fromVal.x = from;
  gauge.toVal.x = to;
  gauge.ResetAlpha();
  gauge.Reflesh();
}

// Starts from where the gauge is drawn now, so a new target in mid-movement causes no jump.
void Aim(ScaleAnimation& gauge, float to) {
  Aim(gauge, gauge.Current().x, to);
}

// Equal ends leave nothing to animate, so FinishFills passes over a gauge that was put in place.
void Put(ScaleAnimation& gauge, float at) {
  Aim(gauge, at, at);
}

void Aim(RichTextCountAnimation& text, int segment, double to) {
  text.SetFrom(segment, text.GetCurrent(segment));
  text.SetTo(segment, to);
  text.ResetAlpha();
  text.Refresh();
}

Vector2 Direction(float angle) {
  return {std::cos(angle), std::sin(angle)};
}

struct ProtectedNumbers {
  int count = 0;
};

}  // namespace

std::string_view HPModifierTypeExtensions::ToSoundId(HP_ModifierType type) {
  switch (type) {
    case HP_ModifierType::DAMAGE:
      return SE::HP_SPECIAL;
    case HP_ModifierType::COUNTER:
      return SE::HP_COUNTER;
    case HP_ModifierType::FIRE_WALL:
      return SE::HP_FIRE;
    case HP_ModifierType::THUNDERBOLT:
      return SE::HP_THUNDERBOLT;
    case HP_ModifierType::WAVE:
      return SE::WAVE;
    default:
      return SE::HP_NORMAL;
  }
}

void TotalDamageView::BeginTurn() {
  for (const int slot : {0, 1}) {
    auto& text = Slot<RichTextCountAnimation>(slot);
    text.SetBoth(1, 0);
    text.UpdateText();
  }
}

// Adds to the target and not to the number shown, so amounts that arrive during a count are kept:
// 100 and then 50 aim at 150 even if the text still reads 30.
void TotalDamageView::Add(int slot, std::string_view trigger, int amount) {
  auto& text = Slot<RichTextCountAnimation>(slot);
  Aim(text, 1, text.Segment(1).valTo + amount);
  GetAnimator().SetTrigger(trigger);
}

// --- values

void HPBarView::Layer::Set(DValue value, int most) {
  // Every call moves previous on, even when the value stays the same, so a second Set wipes out
  // the difference made by the first. A negative maximum becomes 0 because std::clamp needs its
  // bounds in order.
  previous = std::exchange(current, std::clamp(value, DValue(0), DValue(std::max(most, 0))));
}

// Has to run before Initialize, which uses hpBarFx_ and passes it the real side in place of this
// false.
void HPBarView::SetReference() {
  hpBarFx_ = &AddTo<HpBarViewFx>(Slot(FX));
  hpBarFx_->Initialize(Slot(PROTECTION_STRIP), Slot(COUNTERS), false);
}

ScaleAnimation& HPBarView::Gauge(int slot) const {
  return Slot<ScaleAnimation>(slot);
}

RichTextCountAnimation& HPBarView::Text(int slot) const {
  return Slot<RichTextCountAnimation>(slot);
}

float HPBarView::Share(DValue value) const {
  // A total of 0 gives an empty bar instead of a division by zero. With a total of 10000, 2500
  // gives 0.25 and 12000 is cut to 1.
  return total_ > 0 ? std::clamp(value.ToFloat() / static_cast<float>(total_), 0.0f, 1.0f) : 0;
}

void HPBarView::Trigger(std::initializer_list<std::string_view> triggers) const {
  for (const std::string_view trigger : triggers) GetAnimator().SetTrigger(trigger);
}

void HPBarView::SetCurrent(DValue value) {
  hp_.Set(value, total_);
  GetAnimator().SetFloat("HP", Per());
  // Aims again only when the target differs, so setting the same value does not restart a fill
  // that is on its way.
  if (Gauge(HP_BAR).toVal.x != Per()) Aim(Gauge(HP_BAR), Per());
}

void HPBarView::SetCurrentExtra(DValue value) {
  // Extra HP is capped by the original total, not the raised one: with 8000 raised to 10000 it
  // still stops at 8000.
  extra_.Set(value, originalTotal_);
  if (Gauge(EXTRA_HP_BAR).toVal.x != PerExtra()) Aim(Gauge(EXTRA_HP_BAR), PerExtra());
}

void HPBarView::SetCurrentBarrier(DValue value) {
  barrier_.Set(value, total_);
  Aim(Text(BARRIER_TEXT), Text(BARRIER_TEXT).defaultIndex, DisplayValue(barrier_.current));
  Aim(Gauge(BARRIER_BAR), PerBarrier());
}

void HPBarView::Initialize(int current, int total, int original, game::PlayerType type, int extraHpCurrent) {
  Reset();
  type_ = type;
  originalTotal_ = original;
  // The totals must be in place before the setters below, since those clamp against them.
  total_ = total;
  SetCurrent(current);
  // Makes the starting value count as no change; otherwise previous would still hold what the bar
  // had before.
  hp_.previous = hp_.current;
  Put(Gauge(HP_BAR), Per());
  RichTextCountAnimation& text = Text(HP_TEXT);
  text.SetBoth(SHOWN_HP, current);
  text.SetBoth(TOTAL, total);
  ShowRaisedTotal();
  text.UpdateText();

  const bool isPlayer = type == game::PlayerType::PLAYER;
  if (totalDamageView) totalDamageView->GetAnimator().SetBool("isPlayer", isPlayer);
  hpBarFx_->Initialize(Slot(PROTECTION_STRIP), Slot(COUNTERS), isPlayer);

  SetCurrentExtra(extraHpCurrent);
  SetCurrentBarrier(0);
  // Overrides the aims just made by the two setters: extra HP has its value already but is drawn
  // empty until FillExtraHP lets it grow.
  for (const int slot : {EXTRA_HP_BAR, EXTRA_OVER_HP_BAR, EXTRA_DMG_BAR, BARRIER_BAR, BARRIER_DMG_BAR})
    Put(Gauge(slot), 0);
  GetAnimator().SetFloat("ExtraHP", PerExtra());
  GetAnimator().SetFloat("Barrier", 0);
  GetAnimator().SetBool("BurstBarrierToPlayer", !isPlayer);
}

void HPBarView::ShowRaisedTotal() {
  // The extension bar covers the share that was added: an original 8000 raised to 10000 gives 0.2.
  // When nothing was added, that bar is left as it is.
  const bool isRaised = total_ > originalTotal_;
  Text(HP_TEXT).SetSkip(PLAIN_TOTAL, isRaised);
  Text(HP_TEXT).SetSkip(RAISED_TOTAL, !isRaised);
  if (!isRaised) return;
  Aim(Gauge(EXP_BAR), Share(total_ - originalTotal_));
  Trigger({"EXPBar"});
}

void HPBarView::Reset() {
  for (const int slot : {EXP_BAR, HEAL_BAR, DMG_BAR}) Put(Gauge(slot), 0);
  // A turn count of -1 differs from ordinary turn numbers, so the next update begins a turn and
  // clears the running totals.
  currentTurnCount_ = -1;
  pendingDamage_ = 0;
  // Cancels the delayed step, which also ends the waiting loop of an UpdateBar still in progress.
  settle_ = nullptr;
}

void HPBarView::UpdateWithoutAnim(int hp, int extraHP) {
  SetCurrent(hp);
  SetCurrentExtra(extraHP);
  extra_.previous = extra_.current;
  // Putting fills and trails at the same place leaves a settle step that is still waiting with no
  // HP or extra HP fill to start.
  for (const int slot : {HP_BAR, DMG_BAR, HEAL_BAR}) Put(Gauge(slot), Per());
  for (const int slot : {EXTRA_HP_BAR, EXTRA_DMG_BAR}) Put(Gauge(slot), PerExtra());
  Text(HP_TEXT).SetBoth(SHOWN_HP, ShownHP());
  Text(HP_TEXT).UpdateText();
}

void HPBarView::RoundCurrent() {
  SetCurrent(DisplayValue(hp_.current));
  SetCurrentExtra(DisplayValue(extra_.current));
  // Rounding may have aimed a fill anew without a trigger. A waiting settle step will start it
  // anyway, so it is started here only when there is none.
  if (!settle_) FinishFills(QUICK);
}

void HPBarView::FillExtraHP() {
  Aim(Gauge(EXTRA_HP_BAR), 0, PerExtra());
  Aim(Text(HP_TEXT), SHOWN_HP, ShownHP());
  GetAnimator().SetFloat("ExtraBarSpeed", 1);
  GetAnimator().SetFloat("HPTextSpeed", 1);
  Trigger({"ExtraHPBar", "HPText"});
}

// The text waits at its start until the trails move.
void HPBarView::AimText() {
  RichTextCountAnimation& text = Text(HP_TEXT);
  text.SetBoth(TOTAL, total_);
  // A count already under way is taken to its end first, so the new one begins at the earlier
  // target and not at a number in between.
  if (text.alpha != 0) text.alpha = 1;
  Aim(text, SHOWN_HP, ShownHP());
  Trigger({"HPTextUpdating"});
}

void HPBarView::HealHP(DValue heal) {
  // The heal arrives negative, as Damaged flips its sign: 5000 - (-300) gives 5300, capped at the
  // total.
  SetCurrent(hp_.current - heal);
  AimText();
}

void HPBarView::SetCurrentHP() {
  if (pendingDamage_ == 0) return;
  // Emptying the store here means that another update in the same frame finds 0 and does not apply
  // the damage twice.
  const DValue damage = std::exchange(pendingDamage_, 0);
  // Both remainders are worked out before a layer is set, because the setters change the values
  // read here. Damage 1000 against barrier 300 and extra HP 200 leaves 700 past the barrier and
  // 500 for HP.
  const DValue pastBarrier = std::max(damage - barrier_.current, DValue(0));
  const DValue pastExtra = std::max(pastBarrier - extra_.current, DValue(0));
  // All three layers are set even if the hit stops early, so that each previous value belongs to
  // this hit. Going below zero is fine, as Set clamps it.
  SetCurrentBarrier(barrier_.current - damage);
  SetCurrentExtra(extra_.current - pastBarrier);
  SetCurrent(hp_.current - pastExtra);
  AimText();
}

// --- hits

DamagePresentationVO HPBarView::OwnRecord(HP_ModifierType type, int value, bool isShownWhenZero) const {
  return DamagePresentationVO::Create(type, value, type_, isShownWhenZero, 1);
}

Routine2Ptr HPBarView::Hit(int turnCount, const DamagePresentationVO& dmgVO, DValue amount, bool hasProtection,
                           float wait) {
  // The damage is handed over before the bar's wait begins; ApplyUpdate gives up on a hit when
  // none is pending.
  return Routine2::Serial(Func([this, amount] { DamageHP(amount); }), UpdateBar(turnCount, dmgVO, hasProtection, wait));
}

Routine2Ptr HPBarView::Damaged(int turnCount, DamagePresentationVO damageVO) {
  using enum HP_ModifierType;
  const HP_ModifierType type = damageVO.Type;
  const DValue finalDmg = ProtectionPresentation::ValueWithProtection(damageVO, true);
  const bool hasValue = damageVO.ForceDisplayButZeroValue || damageVO.Value_base > 0;
  // A standard attack or converted damage is played even at value 0.
  const bool alwaysHits = damageVO.IsConvertDamage || type == STANDARD_ATK;
  const bool hasProtection = ProtectionPresentation::ValueReducedByProtection(damageVO) > 0 ||
                             (alwaysHits && ProtectionPresentation::HasProtection(damageVO));
  const Routine2Ptr hit = Routine2::Parallel();
  if (type == HEAL && hasValue) {
    // The record is a copy, so the flip stays here. ShowHeal negates the final value once more to
    // add a positive number to the heal total.
    damageVO.Value_base = -damageVO.Value_base;
    damageVO.Value_final = -damageVO.Value_final;
    // UpdateBar starts by waiting a frame, so although the two run in parallel, the HP is already
    // raised when it compares values.
    hit->Add(Func([this, heal = damageVO.Value_base] { HealHP(heal); }));
    hit->Add(UpdateBar(turnCount, damageVO, false));
    hit->Add(ShowHealFX());
  } else if (type != HEAL && (hasValue || alwaysHits)) {
    if (type == POISON) hit->Add(ShowPoisonFX());
    // The types left out get their sound elsewhere: a protected hit from ProtectionFX, poison and
    // curse from their own effects, drain from Flash.
    if (!hasProtection && type != POISON && type != DRAIN && type != CURSE) {
      hit->Add(Routine2::Func([sound = HPModifierTypeExtensions::ToSoundId(type)] {
        if (!LimitSimultaneousSound::Register(sound)) AudioManager::PlayAudioEvent(sound);
      }));
    }
    hit->Add(Hit(turnCount, damageVO, finalDmg, hasProtection));
  }
  // Added outside the branches, so the owner can react even when the bar itself shows nothing.
  hit->Add(BossAnim(DisplayValue(finalDmg), type));
  return hit;
}

Routine2Ptr HPBarView::BossAnim(int finalDmg, HP_ModifierType type) {
  using enum HP_ModifierType;
  // The order matters: recovery and poison effects come before the zero check and so play even for
  // 0 damage, while other types need a real hit.
  if (!owner || type == UNKNOWN || type == DRAGONBLOOD_DMG || type == SACRIFICE) return Routine2::Empty();
  if (type == HEAL || type == DRAIN) return owner->ShowEffect(BattleUIAction::EFFECT_RECOVERY);
  if (type == POISON) return owner->ShowEffect(BattleUIAction::EFFECT_POISON);
  if (finalDmg == 0) return Routine2::Empty();
  // The strength follows the share of the total: 2000 of 8000 strikes with 0.25.
  const float share = Share(finalDmg);
  const bool isUpwards = type_ == game::PlayerType::OPPONENT;
  return Routine2::Parallel(owner->DamageEffect(share), Routine2::Func([=] { StrikeStage(share, isUpwards); }));
}

Routine2Ptr HPBarView::RecoverHP(int turnCount, int recoverHP) {
  return recoverHP == 0 ? Routine2::Empty() : Damaged(turnCount, OwnRecord(HP_ModifierType::HEAL, recoverHP, true));
}

Routine2Ptr HPBarView::UpdateBar(int turnCount, const DamagePresentationVO& dmgVO, bool hasProtection,
                                 float waitSubTotalBeforeUpdate) {
  // Runs lazily after the wait, so it works with the layers as they are then, not as they were
  // when the routine was built.
  const auto update = [this, turnCount, dmgVO, hasProtection] {
    if (hasProtection) ProtectionFX(dmgVO);
    if (!ApplyUpdate(turnCount, dmgVO)) return Routine2::Empty();
    // Picks the outermost layer that held something before the hit: a barrier that fell from 300
    // to 0 still flashes as a barrier. It is chosen now because another hit may change the
    // previous values during the next frame.
    const std::string_view hitTrigger = barrier_.previous > 0 ? "BarrierDamage"
                                        : extra_.previous > 0 ? "ExtraDmg"
                                                              : "Dmg";
    return Routine2::Serial(Routine2::WaitOneFrame(),
                            Func([this, type = dmgVO.Type, hitTrigger] { Flash(type, hitTrigger); }),
                            While("an HP bar", [this] {
                              OnUpdate();  // also while it is inactive
                              return settle_ != nullptr;
                            }));
  };
  return Routine2::Serial(Routine2::WaitOneFrame(), Func([this, turnCount, dmgVO] { ShowSubTotal(turnCount, dmgVO); }),
                          Routine2::Then(waitSubTotalBeforeUpdate, Lazy(update)));
}

void HPBarView::ShowSubTotal(int turnCount, const DamagePresentationVO& dmgVO) const {
  const auto subTotal = SubTotalDMGDisplayFactory::Create(dmgVO.Type, dmgVO, type_, turnCount, true);
  if (!subTotal) return;
  subTotal->SetLocation(type_);
  // Runs on the stage on its own; the bar update does not wait for it to end.
  StartStageRoutine(subTotal->Show());
}

// False when there is nothing to show.
bool HPBarView::ApplyUpdate(int turnCount, const DamagePresentationVO& dmgVO) {
  const bool isHeal = dmgVO.Type == HP_ModifierType::HEAL;
  // Read first, because SetCurrentHP empties the store.
  const DValue pending = pendingDamage_;
  if (!isHeal && pending == 0) return false;
  SetCurrentHP();
  if (turnCount != currentTurnCount_) BeginTurn(turnCount);
  // Only the HP change counts. A hit that the barrier swallows whole has a change of 0 and gets
  // the fastest speed, 10.
  const float speed = SpeedFor((hp_.current - hp_.previous).ToFloat());
  GetAnimator().SetFloat("HPTextSpeed", speed);
  GetAnimator().SetFloat("BarrierTextSpeed", speed);
  if (pending != 0) ShowDamage(pending, speed);
  // With damage and a heal in the same update, this comes last and its settle step replaces the
  // one from ShowDamage.
  if (isHeal) ShowHeal(dmgVO.Value_final, speed);
  return true;
}

void HPBarView::BeginTurn(int turnCount) {
  currentTurnCount_ = turnCount;
  if (totalDamageView) totalDamageView->BeginTurn();
  Put(Gauge(HEAL_BAR), Gauge(HP_BAR).Current().x);
  // The setters have aimed the fills but not moved them, so Current is still the place before this
  // hit, and the trails of the new turn start there.
  for (const Fill& fill : FILLS) Put(Gauge(fill.trail), Gauge(fill.bar).Current().x);
}

// The trail shows the gain at once, and the fill follows.
void HPBarView::ShowHeal(DValue amount, float speed) {
  for (const Fill& fill : FILLS) Put(Gauge(fill.trail), Gauge(fill.bar).toVal.x);
  Aim(Gauge(HP_BAR), Per());
  // Keeps the damage trail from sticking out past the fill. For a heal from 0.4 to 0.6 it sits at
  // 0.4, the heal trail runs to 0.6, and the fill stays at 0.4 until the settle step.
  Put(Gauge(DMG_BAR), std::min(Gauge(HP_BAR).fromVal.x, Per()));
  Aim(Gauge(HEAL_BAR), Per());
  GetAnimator().SetFloat("BarSpeed", HOLD);
  GetAnimator().SetFloat("BarDiffSpeed", QUICK);
  Trigger({"DmgCancel", "HPBar", "HEALBar"});
  if (totalDamageView) totalDamageView->AddHeal(-DisplayValue(amount));
  SettleAfter(TRAIL_WAIT, [this, speed] {
    FinishFills(speed);
    Trigger({"HPText", "BarrierText"});
  });
}

// The fills fall at once, the outermost first, and their trails follow.
void HPBarView::ShowDamage(DValue amount, float speed) {
  Animator& animator = GetAnimator();
  Put(Gauge(HEAL_BAR), 0);
  for (const Fill& fill : FILLS) {
    // The larger of the two keeps a trail that has not yet moved: after hits from 0.8 to 0.6 and
    // on to 0.5 in one turn, it still starts at 0.8 and shows the whole loss.
    Aim(Gauge(fill.trail), std::max(Gauge(fill.trail).Current().x, Gauge(fill.bar).Current().x),
        Gauge(fill.bar).toVal.x);
    Aim(Gauge(fill.bar), Gauge(fill.bar).toVal.x);
    animator.SetFloat(fill.speed, QUICK);
    Trigger({fill.trailTrigger});
  }
  // The trails are triggered above but stand still until LetTrailsFollow gives them a speed.
  animator.SetFloat("BarDiffSpeed", HOLD);

  // Extra HP is compared as displayed, so a change too small to show does not send the animator
  // through that layer.
  const bool hitsExtra = DisplayValue(extra_.current) != DisplayValue(extra_.previous),
             hitsHP = hp_.current != hp_.previous;
  // Shares are 0 or more, so negative values are free to act as signals. A barrier of 300 broken
  // by 1000 with no extra HP sends INTO_HP_FROM_BARRIER; one that absorbs its last point exactly
  // sends STOPPED.
  if (barrier_.previous > 0)
    animator.SetFloat("Barrier", barrier_.current > 0 ? PerBarrier()
                                 : hitsExtra          ? INTO_NEXT_LAYER
                                 : hitsHP             ? INTO_HP_FROM_BARRIER
                                                      : STOPPED);
  if (extra_.previous > 0)
    animator.SetFloat("ExtraHP", extra_.current > 0 ? PerExtra() : hitsHP ? INTO_NEXT_LAYER : STOPPED);
  // Only the outermost layer hit is started here; the fills below it that are still waiting are
  // started by FinishFills at the latest.
  Trigger({"HealCancel", barrier_.previous > 0 ? "BarrierBar" : extra_.previous > 0 ? "ExtraHPBar" : "HPBar"});

  if (totalDamageView) totalDamageView->AddDamage(DisplayValue(amount));
  SettleAfter(TRAIL_WAIT, [this, speed] { LetTrailsFollow(speed); });
}

void HPBarView::LetTrailsFollow(float speed) {
  // Comes before the trails are released, so that no trail closes in on a fill that has not fallen
  // yet.
  FinishFills(QUICK);
  GetAnimator().SetFloat("BarDiffSpeed", speed);
  Trigger({"HPText", "BarrierText"});
}

// Starts each fill that still waits: so whatever came between, it ends where its value is.
void HPBarView::FinishFills(float speed) {
  for (const Fill& fill : FILLS) {
    const ScaleAnimation& gauge = Gauge(fill.bar);
    // A nonzero alpha means that the fill has already started, and equal ends mean that it has
    // nowhere to go; triggering either would replay it.
    if (gauge.alpha != 0 || gauge.fromVal.x == gauge.toVal.x) continue;
    GetAnimator().SetFloat(fill.speed, speed);
    Trigger({fill.trigger});
  }
}

void HPBarView::SettleAfter(float seconds, std::function<void()> settle) {
  // There is one slot only: a new step drops the earlier one unrun and starts the wait afresh. The
  // steps therefore finish whatever fills still wait, not just their own.
  settle_ = std::move(settle);
  settleAt_ = GameTime().RealtimeSinceStartup() + seconds;
}

void HPBarView::OnUpdate() {
  // The slot is emptied before the call, so the step may itself set a new one without losing it.
  if (settle_ && GameTime().RealtimeSinceStartup() >= settleAt_) std::exchange(settle_, nullptr)();
  const ScaleAnimation& fill = Gauge(HP_BAR);
  // The sparks show only between a loss of HP and its settle step.
  if (SceneObject* sparks = fill.Object().Find("Bar/Dmg")) sparks->SetActive(settle_ && fill.toVal.x < fill.fromVal.x);
}

void HPBarView::Flash(HP_ModifierType type, std::string_view hitTrigger) {
  struct Kind {
    HP_ModifierType type;
    std::string_view trigger, sound;
  };
  using enum HP_ModifierType;
  constexpr Kind KINDS[] = {{DRAGONBLOOD_DMG, "DragonBlood", SE::SACRIFICE},
                            {SACRIFICE, "Sacrifice", ""},
                            {POISON, "Poison", ""},
                            {DRAIN, "Drain", SE::DRAIN},
                            {CURSE, "Curse", ""}};
  const auto kind = std::ranges::find(KINDS, type, &Kind::type);
  // Types without an entry flash by the layer hit. A heal is left out because ShowHealFX has its
  // trigger.
  if (type != HEAL) Trigger({kind == std::end(KINDS) ? hitTrigger : kind->trigger});
  if (kind != std::end(KINDS) && !kind->sound.empty()) AudioManager::PlayAudioEvent(kind->sound);
  if (owner) owner->SetHPRate(Per());
}

Routine2Ptr HPBarView::FlashWithSound(std::string_view trigger, std::string_view sound) {
  return Routine2::Serial(Func([this, trigger] { Trigger({trigger}); }), PlaySound(sound));
}

Routine2Ptr HPBarView::ShowPoisonFX() {
  return FlashWithSound("Poison", SE::POISON);
}

Routine2Ptr HPBarView::ShowHealFX() {
  return FlashWithSound("Heal", SE::HEAL);
}

Routine2Ptr HPBarView::ShowCurseFX(int turnCount, int curseValue) {
  return Routine2::Serial(FlashWithSound("Curse", SE::SACRIFICE), Func([this, turnCount, curseValue] {
                            // The hit runs on the stage by itself, so the curse routine ends
                            // without waiting for the bar.
                            StartProtectedHit(turnCount, OwnRecord(HP_ModifierType::CURSE, curseValue, true), 0);
                          }));
}

Routine2Ptr HPBarView::ShowDrainFX(int turnCount, const DamagePresentationVO& drain) {
  return Func([this, turnCount, drain] {
    if (drain.Value_base == 0) return;
    // Without the delay the bar moves at once; otherwise it waits for the enhanced number to be
    // shown first.
    StartProtectedHit(turnCount, drain, drain.Enhance == 1 ? 0 : Setting_DMGDetail_Type3::Instance().Enhance_Delay);
  });
}

void HPBarView::StartProtectedHit(int turnCount, const DamagePresentationVO& dmgVO, float wait) {
  StartStageRoutine(Hit(turnCount, dmgVO, ProtectionPresentation::ValueWithProtection(dmgVO, true),
                        ProtectionPresentation::HasProtection(dmgVO), wait));
}

Routine2Ptr HPBarView::StartPayment(int turnCount, HP_ModifierType type, int value) {
  return Func([this, turnCount, type, value] {
    // The value is taken in full, with no reduction by protection, as this is a price paid and not
    // an attack.
    StartStageRoutine(Hit(turnCount, OwnRecord(type, value, false), value, false));
  });
}

Routine2Ptr HPBarView::ShowSacrificeFX(int turnCount, int sacrificeValue) {
  // StartPayment only launches the hit, so the flash and sound follow at once, alongside the
  // falling bar.
  return Routine2::Serial(StartPayment(turnCount, HP_ModifierType::SACRIFICE, sacrificeValue),
                          FlashWithSound("Sacrifice", SE::SACRIFICE));
}

Routine2Ptr HPBarView::ShowDragonBloodFX(int turnCount, int dragonBloodDebt) {
  return StartPayment(turnCount, HP_ModifierType::DRAGONBLOOD_DMG, dragonBloodDebt);
}

// The blue number that a protection has taken off jumps away from the bar.
void HPBarView::ProtectionFX(const DamagePresentationVO& dmgVO) {
  const auto number =
      BitmapFontDisplay::Create(LinkageSWF::COMMON_NUMBER, NumberStyle::BLUE84, BitmapFontDisplay::Align::CENTER, 1);
  number->SetSize(80);
  number->SetNum(ProtectionPresentation::ValueReducedByProtection(dmgVO));
  SwfUtils::AddToDisplayList(number, true, game::Layer::OVERLAY);
  const Vector2 start{0.8f * LayoutUtils::STAGE_W, ProtectionDestination().y};
  // The number heads from 80% of the stage width towards a point 30% of the width further right,
  // at half height: always to the right, and up or down depending on where the bar is.
  const Vector2 way = Direction(std::atan2(0.5f * LayoutUtils::STAGE_H - start.y, 0.3f * LayoutUtils::STAGE_W));
  number->x = start.x + way.x * 20;
  number->y = start.y + way.y * 20;
  float speed = static_cast<float>(20 + LegacyRandom().Next(6)) * SwfUtils::fluidScale();
  // The shared counter makes successive numbers spin in opposite directions.
  const float turn = StageState<ProtectedNumbers>().count++ % 2 == 0 ? 0.8f : -0.8f;
  AudioManager::PlayAudioEvent(dmgVO.Type == HP_ModifierType::DRAIN || dmgVO.Type == HP_ModifierType::CURSE
                                   ? SE::DRAGON_SCALE
                                   : SE::SKILL_PROTECTION);

  // The value runs from 1 to 0, so the number shrinks to 0.9 and fades by the square: at 0.5 its
  // alpha is 0.25. The lambda is mutable because it carries the speed on between updates, losing
  // 12% at each one.
  const auto drift = [number, way, speed, turn](float value) mutable {
    number->scaleX = number->scaleY = (0.9f + 0.1f * std::clamp(value, 0.0f, 1.0f)) * SwfUtils::fluidScale();
    number->alpha = value * value;
    number->x += way.x * speed;
    number->y += way.y * speed;
    number->rotation += turn * value;
    speed *= 0.88f;
  };
  StartStageRoutine(Tween::Create(1, 0, 1.8f, 0, Easing::easeInOutExpo)
                        ->OnUpdate(std::function<void(float)>(drift))
                        ->OnComplete([number] { number->Destroy(); })
                        ->ToRoutine());
}

// --- the total

Routine2Ptr HPBarView::ExpandTotalHP(int increase) {
  return Lazy([this, increase] {
    // Finishes an earlier hit right away; its delayed step would otherwise run in the middle of
    // the expansion.
    if (settle_) std::exchange(settle_, nullptr)();
    RaiseTotal(increase);
    return extra_.current == 0 ? Routine2::Wait(1) : ExpandExtraHP(increase);
  });
}

void HPBarView::RaiseTotal(int increase) {
  // Taken before the total grows, as the same HP is then a smaller share: 6000 of 8000 is 0.75,
  // but 0.6 after adding 2000. The fill shrinks from the one to the other.
  const float before = Per();
  RichTextCountAnimation& text = Text(HP_TEXT);
  text.SetBoth(SHOWN_HP, ShownHP());
  text.SetBoth(TOTAL, total_);
  total_ += increase;
  Aim(text, TOTAL, total_);
  ShowRaisedTotal();
  Aim(Gauge(HP_BAR), before, Per());
  Put(Gauge(HEAL_BAR), 0);
  Put(Gauge(DMG_BAR), Per());
  Aim(Gauge(EXTRA_HP_BAR), PerExtra());
  Put(Gauge(EXTRA_DMG_BAR), 0);
  Aim(Gauge(BARRIER_BAR), PerBarrier());
  Put(Gauge(BARRIER_DMG_BAR), 0);
  GetAnimator().SetFloat("HPTextSpeed", 1);
  Trigger({"HPText"});
  // The fills were only aimed above; this sets them moving.
  FinishFills(1);
}

// Extra HP fills the new room.
Routine2Ptr HPBarView::ExpandExtraHP(int increase) {
  const Routine2Ptr convert = Func([this, increase] {
    // Moves no more than there is: for an increase of 2000, extra HP of 500 moves whole, while
    // 3000 gives 2000 and keeps 1000. The subtraction below may go under zero and is clamped.
    const DValue moved = DisplayValue(increase - extra_.current) >= 1 ? extra_.current : increase;
    SetCurrent(hp_.current + moved);
    SetCurrentExtra(extra_.current - increase);
    Aim(Gauge(HP_BAR), Per());
    Aim(Gauge(EXTRA_OVER_HP_BAR), Gauge(HP_BAR).fromVal.x, Per());
    GetAnimator().SetFloat("ExtraHP", PerExtra());
    // The HP fill is held while the overlay covers the stretch it will gain; the last step below
    // then lets it follow.
    GetAnimator().SetFloat("BarSpeed", HOLD);
    GetAnimator().SetFloat("ExtraBarSpeed", QUICK);
    Trigger({"ExtraOverHPBar", "ExtraExpBar", "HPBar"});
  });
  return Routine2::Then(0.8f, convert, Routine2::Wait(TRAIL_WAIT),
                        Func([this, increase] { FinishFills(SpeedFor(static_cast<float>(increase))); }));
}

Routine2Ptr HPBarView::TransitionToZero() {
  return Routine2::Then(0.5f, Func([this] {
                          constexpr float SPEED = 2;
                          // A delayed step left over from an earlier hit must not run into this
                          // movement.
                          settle_ = nullptr;
                          // Setting the layers also saves their last values as previous, from
                          // which the trigger at the end picks the layer to start with.
                          SetCurrentBarrier(0);
                          SetCurrentExtra(0);
                          SetCurrent(0);
                          if (owner) owner->SetHPRate(0);
                          Aim(Text(HP_TEXT), SHOWN_HP, 0);
                          Put(Gauge(HEAL_BAR), 0);
                          Animator& animator = GetAnimator();
                          for (const Fill& fill : FILLS) {
                            Aim(Gauge(fill.bar), 0);
                            Put(Gauge(fill.trail), 0);
                            animator.SetFloat(fill.speed, SPEED);
                          }
                          animator.SetFloat("HPTextSpeed", SPEED);
                          animator.SetFloat("BarrierTextSpeed", SPEED);
                          animator.SetFloat("Barrier", INTO_NEXT_LAYER);
                          animator.SetFloat("ExtraHP", INTO_NEXT_LAYER);
                          Trigger({"HPText", "BarrierText",
                                   barrier_.previous > 0 ? "BarrierBar"
                                   : extra_.previous > 0 ? "ExtraHPBar"
                                                         : "HPBar"});
                        }));
}

// --- the barrier

void HPBarView::ShowBarrier() {
  RichTextCountAnimation& text = Text(BARRIER_TEXT);
  // Text and fill both grow from zero to the barrier already stored, so the value has to be set
  // before this is called.
  text.SetValue(0);
  Aim(text, text.defaultIndex, DisplayValue(barrier_.current));
  Put(Gauge(BARRIER_DMG_BAR), 0);
  Aim(Gauge(BARRIER_BAR), 0, PerBarrier());
  GetAnimator().SetFloat("Barrier", PerBarrier());
  GetAnimator().SetFloat("BarrierBarSpeed", 1);
  GetAnimator().SetFloat("BarrierTextSpeed", 1);
  Trigger({"ShowBarrier"});
}

void HPBarView::HideBarrier() {
  SetCurrentBarrier(0);
  Put(Gauge(BARRIER_BAR), 0);
  Put(Gauge(BARRIER_DMG_BAR), 0);
  GetAnimator().SetFloat("Barrier", STOPPED);
}

// A final burst takes the barrier now; its fill goes when it is fired.
void HPBarView::BurstBarrierStandBy(BurstType type, bool isFinal) {
  if (barrier_.current == 0) return;
  // Sets the value alone, not through SetCurrentBarrier, so text and fill stay visible until
  // BurstBarrier hides them.
  if (isFinal) barrier_.Set(0, total_);
  // Burst types below SKILL_DMG share the first colour.
  const Color color = ColorAt(std::max(static_cast<int>(type) - static_cast<int>(BurstType::SKILL_DMG), 0));
  for (int slot = FIRST_BURST; slot <= LAST_BURST; ++slot) SetTint(Slot(slot), color);
  GetAnimator().SetBool("isFinalBurst", isFinal);
  Trigger({"BurstBarrierStandBy"});
}

void HPBarView::BurstBarrierStandByStop() {
  Trigger({"BurstBarrierStandByStop"});
}

void HPBarView::BurstBarrier() {
  Trigger({"BurstBarrier"});
  // Zero here means that a final burst has taken the barrier; after any other burst it stays on
  // screen.
  if (barrier_.current == 0) HideBarrier();
  StartStageRoutine(Routine2::Then(0.15f, PlaySound(SE::WEDGE_CONSUME)));
}

bool HPBarView::IsBurstStateIdle() const {
  const std::string state = GetAnimator().GetState(BURST_LAYER).name;
  // A hidden bar counts as idle, so that nobody waits for an animation that is not playing.
  return !Object().ActiveInHierarchy() || state == "BBHpBarIdleVFX" || state == "Exit";
}

// --- where numbers land

float HPBarView::EndOf(int gauge) const {
  // Measured from the bar's middle and pulled in a little: a fill of 0.75 on a width of 400 ends
  // at 0.25 * 400 - 20 = 80. It follows the drawn fill, even in mid-movement.
  return (Gauge(gauge).Current().x - 0.5f) * Rect().Size().x - LANDING_INSET;
}

Vector2 HPBarView::DamageDisplayDestination() const {
  // Aims at the outermost layer that still has something in it.
  return ScreenPointOf(Object(), {EndOf(barrier_.current > 0 ? BARRIER_BAR
                                        : extra_.current > 0 ? EXTRA_HP_BAR
                                                             : HP_BAR),
                                  0, 0});
}

Vector2 HPBarView::ProtectionDestination() const {
  // The number asking has already counted itself, hence the -1; the max covers ProtectionFX, which
  // may ask when none is counted. With x at 80, a third number lands 600 further right, while from
  // 200 on they spread left by 150 each.
  const float x = EndOf(HP_BAR), others = static_cast<float>(std::max(ProgressingDmgCount - 1, 0));
  return ScreenPointOf(Object(), {x + (x < 200 ? 300 : -150) * others, 0, 0});
}

GotoHPBarBehaviour::GotoHPBarBehaviour(HPBarView& target, std::shared_ptr<DisplayObject> display)
    : target_(&target), display_(std::move(display)), initialScale_(display_->scaleX) {}

Routine2Ptr GotoHPBarBehaviour::Behave(float delay, int turnCount, const DamagePresentationVO& damageVO,
                                       std::function<void()> onStart, std::function<void()> reachedHPBar,
                                       bool yAxisOnly) const {
  // Shared by the steps of one flight, so that what take-off finds out reaches the later ones.
  struct Flight {
    Vector2 from, to;
    Handle<HPBarView> counted;  // among the bar's protected hits
    void Land() {
      // Clearing the handle as it is used makes a second call harmless, so the count drops once
      // per flight.
      if (counted) --std::exchange(counted, nullptr)->ProgressingDmgCount;
    }
    // Gives the place back even if the routine is dropped before it lands.
    ~Flight() { Land(); }
  };
  const auto flight = std::make_shared<Flight>();
  const auto takeOff = [flight, bar = target_, display = display_, damageVO, onStart] {
    if (onStart) onStart();
    // With both ends alike, the number shrinks on the spot if there is no bar to fly to.
    flight->from = flight->to = {display->x, display->y};
    if (!bar) return;
    // Must come before the destination is asked for, since ProtectionDestination expects this
    // number to be in the count.
    if (ProtectionPresentation::HasProtection(damageVO)) ++(flight->counted = bar)->ProgressingDmgCount;
    flight->to = flight->counted ? bar->ProtectionDestination() : bar->DamageDisplayDestination();
  };
  // easeInBack dips below 0 at first, so the number draws back and swells slightly before it flies
  // in and shrinks to nothing.
  const auto fly = [flight, display = display_, scale = initialScale_, yAxisOnly](float value) {
    const Vector2 place = Lerp(flight->from, flight->to, value);
    if (!yAxisOnly) display->x = place.x;
    display->y = place.y;
    display->scaleX = display->scaleY = (1 - value) * scale;
  };
  return Routine2::Serial(
      Tween::Create(0, 1, 0.45f, delay, Easing::easeInBack)->OnStart(takeOff)->OnUpdate(fly)->ToRoutine(),
      Routine2::Lazy(
          [bar = target_, turnCount, damageVO] { return bar ? bar->Damaged(turnCount, damageVO) : Routine2::Empty(); }),
      Routine2::Func([flight, reachedHPBar] {
        // Reached only after the bar has finished the hit, so the place stays taken until then and
        // later numbers land beside it.
        flight->Land();
        if (reachedHPBar) reachedHPBar();
      }));
}

}  // namespace game
