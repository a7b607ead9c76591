/*
 * Shows the big numbers of a battle, with their labels and rows of calculation, from the moment
 * they appear until they reach an HP bar. DmgVO holds the kind and value, and NumDisp holds the
 * digits drawn from it, so a conversion first changes DmgVO and then has the digits made anew.
 * Most steps are lazy routines that look at the state when they run and hold the display alive
 * until then. The flags for shown, gone and label shown keep a step from running twice. Attack
 * displays are pooled and pass through Initialize again at each use, while the caption of a
 * special cell stands on its own at the end.
 */
#include "game/stage/board/damage_display.h"

#include <cmath>

#include "game/base/view/camera_points.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/base/waiting/tween.h"
#include "game/battle/damage/damage_vanishing_registry.h"
#include "game/battle/damage/dmg_type.h"
#include "game/definitions/skills/skill_def.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/vanishing.h"
#include "game/stage/hud/captions.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/hud_types.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/conversions.h"
#include "game/stage/shows/soul_damage.h"
#include "game/ui/widgets/icons/skill_style.h"
#include "game/ui/widgets/motion/presentation.h"

namespace game {
namespace {

using Kind = HP_ModifierType;

constexpr float DMGNUM_DEFAULT_X = -18, DMGNUM_DEFAULT_Y = 30;

void SetScale(DisplayObject* object, float scale) {
  // Null is allowed, as Reset also runs for displays without a number or a label.
  if (object) object->scaleX = object->scaleY = scale;
}

Routine2Ptr FadeTo(const std::shared_ptr<DisplayObject>& object, float from, float to, float seconds, float delay = 0,
                   Easing easing = Easing::easeInOutExpo) {
  // The tween holds the object itself, so the object lives as long as the fade does.
  return Tween::Create(from, to, seconds, delay, easing)
      ->OnUpdate([object](float alpha) { object->alpha = alpha; })
      ->ToRoutine();
}

ExpressionType ConversionRowOf(Kind type) {
  constexpr std::pair<Kind, ExpressionType> ROWS[] = {
      {Kind::POISON, ExpressionType::CONVERT_POISON},      {Kind::DAMAGE, ExpressionType::CONVERT_DAMAGE},
      {Kind::HEAL, ExpressionType::CONVERT_HEAL},          {Kind::DRAIN, ExpressionType::CONVERT_DRAIN},
      {Kind::FIRE_WALL, ExpressionType::CONVERT_FIREWALL}, {Kind::THUNDERBOLT, ExpressionType::CONVERT_THUNDERBOLT}};
  for (auto [kind, row] : ROWS)
    if (kind == type) return row;
  // A kind without a row of its own is shown in the BONUS row.
  return ExpressionType::BONUS;
}

VanishType VanishTypeOf(Kind type) {
  if (type == Kind::POISON) return VanishType::VANISH_POISON;
  if (type == Kind::DAMAGE) return VanishType::VANISH_SKILL;
  return type == Kind::DRAIN ? VanishType::VANISH_DRAIN : VanishType::VANISH_ATK;
}

}  // namespace

// Initialize needs shared_from_this, which works only once a shared pointer owns the display. That
// is why it is not done in a constructor.
std::shared_ptr<DamageDisplay> DamageDisplay::Create(NumberStyle style, Kind type, const Setup& setup) {
  const auto display = std::make_shared<DamageDisplay>();
  display->Initialize(style, type, setup);
  return display;
}

void DamageDisplay::Initialize(NumberStyle style, Kind type, const Setup& setup) {
  SetRange(setup.range);
  if (setup.cell) Follow(*setup.cell, nullptr);
  dest_ = setup.dest;
  // Without a bar to go to, the value counts as the player's.
  const PlayerType side = setup.dest ? setup.dest->PlayerType() : PlayerType::PLAYER;
  DmgVO = DamagePresentationVO::Create(type, setup.value, side, setup.forceDisplayATK, 1);
  // A pooled display still has the digits and the container of its last use. Both are replaced,
  // and a tween that still holds the old container can no longer touch the new one.
  DropNumber();
  container_->RemoveFromParent();
  container_ = AddChild(std::make_shared<DisplayObjectContainer>());
  // An attack gets its digits even at zero, but another kind needs a value and a bar unless it is
  // forced. A heal without dest therefore has no NumDisp, and the methods below have to check for
  // that.
  if (type == Kind::STANDARD_ATK || setup.forceDisplayATK || (HasValue() && setup.dest)) {
    const auto rows = container_->AddChild(std::make_shared<DisplayObjectContainer>());
    rows->x = DMGNUM_DEFAULT_X;
    rows->y = DMGNUM_DEFAULT_Y + static_cast<float>(PrimaryDispSize());
    ShowRowsIn(rows);
    NumDisp = CreateNumber(style, setup.value);
  }
  Reset();
  StartFloating();
  isGone_ = isShow_ = isLabelShow_ = false;
  SwfUtils::AddToDisplayList(shared_from_this(), true, Layer::CONTENT);
}

// The number is added to the container but not stored in NumDisp. RecreateNumberDisplay needs
// that, as for a while it has the old and the new digits side by side.
std::shared_ptr<BitmapFontDisplay> DamageDisplay::CreateNumber(NumberStyle style, DValue value) {
  const auto number = std::make_shared<BitmapFontDisplay>(style, BitmapFontDisplay::Align::CENTER, 0.9f);
  number->SetSize(static_cast<float>(PrimaryDispSize()));
  number->SetNum(DisplayValue(value));
  number->name = "ATK";
  number->x = DMGNUM_DEFAULT_X, number->y = DMGNUM_DEFAULT_Y;
  return container_->AddChild(number);
}

void DamageDisplay::DropNumber() {
  // The rows are detached before the digits go.
  ShowRowsIn(nullptr);
  if (const auto number = std::exchange(NumDisp, nullptr)) number->Destroy();
}

void DamageDisplay::FloatAt(Vector2 place) {
  SetLocation(place);
  x = place.x, y = place.y;
}

void DamageDisplay::Follow(SceneObject& object, Camera* camera) {
  // There is at most one SyncLocation2D for each display, so the former one is removed first.
  StopFollowing();
  Sync = &object.AddComponent<SyncLocation2D>();
  Sync->Display = this;
  Sync->Cam = camera;
  // The place is also set at once, so the display does not wait for the first sync to stand right.
  FloatAt(EngineUtils::WorldToScreen(object.transform.Position(), camera));
}

void DamageDisplay::StopFollowing() {
  if (const auto sync = std::exchange(Sync, nullptr)) sync->RemoveFromObjectNow();
}

// This shifts the container within the display, so it adds to the place set by FloatAt or by
// following.
void DamageDisplay::SetPosition(float toX, float toY) {
  container_->x = toX, container_->y = toY;
}

// --- Coming and going

Steps DamageDisplay::Show() {
  return Routine2::Lazy([this, kept = shared_from_this()] {
    // A second Show does nothing until Hide has cleared the flag. Otherwise Reset would shrink a
    // number that is already on the screen.
    if (std::exchange(isShow_, true)) return Routine2::Empty();
    Reset();
    return Routine2::Parallel(Show_Label(), BasicAnimation::ZoomUp(NumDisp, {}));
  });
}

Steps DamageDisplay::Hide() {
  return Routine2::Lazy([this, kept = shared_from_this()] {
    HideSkillName();
    isShow_ = isLabelShow_ = false;
    return FadeTo(kept, 1, 0, 0.4f);
  });
}

void DamageDisplay::Reset() {
  alpha = 1;
  SetScale(NumDisp.get(), 0);
  // A label that is already shown keeps its size, so showing the number afterwards does not make
  // it vanish.
  if (!isLabelShow_) SetScale(label_.get(), 0);
}

// Puts the display away but keeps its digits. Destroy drops them right after this, and a pooled
// attack display drops them in its next Initialize.
void DamageDisplay::Sleep() {
  RemoveLabel();
  ResetExpression();
  StopFollowing();
  StopFloating();
  RemoveFromParent();
  Reset();
}

void DamageDisplay::Destroy() {
  // Leaving the parent may let go of the last other reference, so one is held until the end.
  const auto kept = shared_from_this();
  Sleep();
  DropNumber();
  FloatingObject2D::Destroy();
}

// The flag is taken at the call and not when the routine runs, so only the first call gets a
// flight. An UNKNOWN kind, such as an attack display of type BRAKE, gets none. Without a bar the
// number arrives at once.
Routine2Ptr DamageDisplay::GoToHPBar(int turnCount, float delay, bool yAxisOnly) {
  if (std::exchange(isGone_, true) || Type() == Kind::UNKNOWN) return Routine2::Empty();
  const auto fly = [=, this, self = Self<DamageDisplay>()] {
    const auto arrive = [self] { self->ReachedHPBar(); };
    if (!dest_) return Routine2::Func(arrive);
    StopFloating();
    alpha = 1;
    // Following ends through a callback, so the flight decides when the number lets go of its
    // object.
    const auto leave = [self] { self->StopFollowing(); };
    return Routine2::Parallel(
        HideLabel(), GotoHPBarBehaviour(*dest_, self).Behave(delay, turnCount, DmgVO, leave, arrive, yAxisOnly));
  };
  return Routine2::Lazy(fly)->EndTime(0.5f);
}

Vector2 DamageDisplay::GetVanishingTargetScreenPosition(Vector2 offset) const {
  return container_->localToGlobal(NumDisp ? Vector2{NumDisp->x, NumDisp->y} + offset : offset);
}

Routine2Ptr DamageDisplay::DamageVanishing() {
  // The digits and the kind are read when the explosion starts, so a conversion that ran before it
  // counts.
  const auto explode = [self = Self<DamageDisplay>()] {
    return DamageVanishingDisplay::DamageVanishingExplodingEffect(self->NumDisp, VanishTypeOf(self->Type()));
  };
  return Routine2::Serial(Routine2::Lazy(explode), Hide());
}

// --- Labels

void DamageDisplay::AddLabel(Handle<SkillNameView> skillName) {
  // The plate is only borrowed: it does not become a child, and RemoveLabel hides and forgets it
  // without destroying it.
  skillName_ = skillName;
}

void DamageDisplay::AddLabel(std::shared_ptr<Display> label, std::string labelName) {
  // This also forgets a skill name. Show_Label prefers the name when both are there, so a name
  // left over would hide the new label.
  RemoveLabel();
  label_ = container_->AddChild(std::move(label));
  label_->name = std::move(labelName);
  SetScale(label_.get(), 0);
}

void DamageDisplay::RemoveLabel() {
  HideSkillName();
  // The tween must stop before its label is destroyed.
  PlayOnLabel(nullptr);
  if (const auto label = std::exchange(label_, nullptr)) label->Destroy();
  skillName_ = nullptr;
  isLabelShow_ = false;
}

// The plates are handed out in turn: one that does not show this name is another number's by now.
void DamageDisplay::HideSkillName() {
  // The flag is cleared only when there is a skill name. For a plain label it stays set, and
  // HideLabel relies on that to know that it still has something to fade.
  if (skillName_ && std::exchange(isLabelShow_, false)) skillName_->Hide();
}

// One tween at a time may move the label, so a fade stops a zoom that is still running. Null just
// stops the current one.
Routine2Ptr DamageDisplay::PlayOnLabel(Routine2Ptr routine) {
  if (const Routine2Ptr before = std::exchange(labelTween_, routine)) before->Stop();
  return routine;
}

Routine2Ptr DamageDisplay::Show_Label() {
  return Routine2::Lazy([this, kept = shared_from_this()] {
    // Without any label the flag stays false, so one added later can still be shown.
    if ((!skillName_ && !label_) || std::exchange(isLabelShow_, true)) return Routine2::Empty();
    if (skillName_) {
      skillName_->SetDisplayForSyncLocation(kept);
      skillName_->Show();
      return Routine2::Empty();
    }
    label_->alpha = 1;
    SetScale(label_.get(), 0);
    return PlayOnLabel(BasicAnimation::ZoomUp(label_, {}));
  });
}

Routine2Ptr DamageDisplay::HideLabel() {
  return Routine2::Lazy([this, kept = shared_from_this()] {
    HideSkillName();
    if (!label_ || !std::exchange(isLabelShow_, false)) return Routine2::Empty();
    return PlayOnLabel(FadeTo(label_, label_->alpha, 0, 0.4f));
  });
}

// --- Changes of kind

void DamageDisplay::ChangeType(Kind type, Decimal coefficient) {
  DmgVO.Type = type;
  // The value changes at once, before any digits do: 200 with a coefficient of 0.5 is 100 from
  // here on.
  DmgVO.Value_final *= coefficient;
  DmgVO.ForceDisplayButZeroValue = true;
}

// One turn about its middle line; the new digits take the old ones' place while these are seen from the edge.
Routine2Ptr DamageDisplay::RecreateNumberDisplay(bool hideLabel) {
  // The angle runs down from a full turn to 0, and its cosine is the vertical scale. It is 1 at
  // the start, 0 at EDGE_ON, -1 at half a turn and 1 again at the end.
  constexpr float FULL_TURN = 6.2831855f, EDGE_ON = 4.712389f;
  return Routine2::Lazy([this, kept = shared_from_this(), hideLabel] {
    if (!NumDisp) return Routine2::Empty();
    // The digits come from DmgVO as it is now, so callers must change kind and value before this
    // routine runs.
    const auto next = CreateNumber(SkillStyle::ToNumberStyle(Type()), DmgVO.Value_final);
    next->visible = false;
    const auto turn = [this, kept, next, height = next->height()](float angle) {
      if (!NumDisp || next->parent() != container_.get()) return;  // it was given up meanwhile
      // The exchange on visible makes the swap happen once, at the first step at or past EDGE_ON.
      if (angle <= EDGE_ON && !std::exchange(next->visible, true)) std::exchange(NumDisp, next)->Destroy();
      NumDisp->scaleY = std::cos(angle);
      // The shift keeps the middle line still. With a height of 40, y is 30 at scale 1, 50 at
      // scale 0 and 70 at scale -1.
      NumDisp->y = DMGNUM_DEFAULT_Y + (1 - NumDisp->scaleY) * height / 2;
    };
    return Routine2::Parallel(PlaySound(SE::UNDEAD_EXCHANGE), hideLabel ? HideLabel() : Routine2::Empty(),
                              Tween::Create(FULL_TURN, 0, 0.6f, 0, Easing::easeInOutQuad)->OnUpdate(turn)->ToRoutine());
  });
}

Routine2Ptr DamageDisplay::PoisonToHeal() {
  return Routine2::Lazy([this, kept = shared_from_this()] {
    if (Type() != Kind::POISON || !NumDisp || DmgVO.Value_final == 0) return Routine2::Empty();
    ChangeType(Kind::HEAL, 1);
    return Routine2::Serial({UndeadExchangeSmoke::Create(NumDisp), RecreateNumberDisplay(true)});
  });
}

Routine2Ptr DamageDisplay::HealTo(Kind type, Decimal coefficient) {
  // The kind is checked only after a running calculation has ended. ChangeType then takes HEAL
  // away at once, so a second conversion that comes later finds nothing to do.
  const auto change = [=, this, kept = shared_from_this()] {
    ResetExpression();
    if (Type() != Kind::HEAL || !NumDisp) return Routine2::Empty();
    ChangeType(type, coefficient);
    const Routine2Ptr steps = Routine2::Serial();
    if (coefficient != 1) {
      steps->Add(GetExpression(ConversionRowOf(type))->Multiplication(coefficient, false, false));
      // The base version is named so that ATKDisplay::Calc is not used; the label is hidden later,
      // by RecreateNumberDisplay(true).
      steps->Add(CalculatableDisplay::Calc());
    }
    steps->Add(type == Kind::POISON ? UndeadExchangeSmoke::Create(NumDisp) : Routine2::Func([number = NumDisp] {
      UndeadExchangeSmoke::AntiHeal_Skill_Smoke(*number);
    }));
    steps->Add(RecreateNumberDisplay(true));
    return steps;
  };
  return Routine2::Serial(WaitCalcurating(), Routine2::Lazy(change));
}

Routine2Ptr DamageDisplay::HealToPoison(Decimal coefficient) {
  return HealTo(Kind::POISON, coefficient);
}

Routine2Ptr DamageDisplay::HealToSkillDamage(Decimal coefficient) {
  return HealTo(Kind::DAMAGE, coefficient);
}

Routine2Ptr DamageDisplay::ConvertTo(SkillType type, Decimal rate, Decimal enhance) {
  return Convert(ToModifierType(type), rate, enhance);
}

Routine2Ptr DamageDisplay::Convert(Kind type, Decimal rate, Decimal enhance) {
  // Unlike HealTo, this looks at the kind when it is called and not when the routine runs.
  if (Type() != Kind::STANDARD_ATK || !NumDisp) return Routine2::Empty();
  const auto self = Self<DamageDisplay>();
  const Routine2Ptr steps = Routine2::Serial();
  // The main row appears even for a rate of 1 if there is an enhancement, since that goes into a
  // sub row. Rate 1.5 with enhance 1 gives one row, rate 1 with enhance 1.2 gives both, and 1 with
  // 1 gives none.
  if (rate != 1 || enhance != 1) steps->Add(GetExpression(ConversionRowOf(type))->Multiplication(rate, false, false));
  if (enhance != 1)
    steps->Add(Routine2::Lazy([=] { return self->AddSubExpression()->Multiplication(enhance, false, false); }));
  // Sets the kind but leaves Value_final alone, unlike ChangeType. It runs after the sums, so the
  // rows are worked out while the number is still an attack.
  const auto change = [self, type] {
    self->DmgVO.Type = type;
    self->DmgVO.IsConvertDamage = true;
    if (self->NumDisp) ConvertPresentation::ConvertSmokeEffect(*self->NumDisp, type);
  };
  return Routine2::Serial(
      {steps, CalcSub(), WaitCalcurating(), Calc(), Routine2::Func(change), RecreateNumberDisplay(false)});
}

Routine2Ptr DamageDisplay::SpiritualPowerTo(DamageElement element, int power) {
  constexpr std::tuple<DamageElement, Kind, ExpressionType> USES[] = {
      {DamageElement::SkillDmg, Kind::DAMAGE, ExpressionType::SP_DAMAGE},
      {DamageElement::Thunder, Kind::THUNDERBOLT, ExpressionType::SP_THUNDERBOLT},
      {DamageElement::Poison, Kind::POISON, ExpressionType::SP_POISON}};
  if (Type() != Kind::SPIRITUAL_POWER || !NumDisp) return Routine2::Empty();
  for (const auto& [used, kind, row] : USES) {
    if (used != element) continue;
    // The kind is copied into the closure, because the table is gone by the time the routine runs.
    const auto change = [self = Self<DamageDisplay>(), type = kind] {
      self->DmgVO.Type = type;
      if (self->NumDisp) SoulPresentation::SmokeEffect(*self->NumDisp, type);
    };
    return Routine2::Serial({GetExpression(row)->Multiplication(power, false, true), Calc(), Routine2::Func(change),
                             RecreateNumberDisplay(false)});
  }
  // An element without a row in the table leaves the number as it is.
  return Routine2::Empty();
}

// --- The attack

ATKDisplayType ATKDisplay::SkillTypeToATKDisplayType(SkillType type) {
  if (type == SkillType::UNKNOWN || type == SkillType::BUFF) return ATKDisplayType::BUFF;
  if (type == SkillType::INSPIRATION || type == SkillType::ISPRDMG) return ATKDisplayType::BRAKE;
  if (type == SkillType::EXPAND_HP) return ATKDisplayType::EXPAND_HP;
  return type == SkillType::PENETRATE ? ATKDisplayType::PENETRATE : ATKDisplayType::UNKNOWN;
}

Kind ATKDisplay::ATKDisplayTypeToHPModifierType(ATKDisplayType type) {
  // BRAKE and EXPAND_HP have no kind of damage, and so GoToHPBar does not send them to a bar.
  return type == ATKDisplayType::BUFF || type == ATKDisplayType::PENETRATE ? Kind::STANDARD_ATK : Kind::UNKNOWN;
}

std::shared_ptr<ATKDisplay> ATKDisplay::Create(ATKDisplayType type, Decimal value, HPBarView* dest,
                                               std::optional<Rectangle> range, bool forceDisplay) {
  // The pool may have nothing to give, and then a fresh display is made.
  ATKDisplay* pooled = BattleObjectPool::ATKDispPool().New();
  const auto display = pooled ? pooled->Self<ATKDisplay>() : std::make_shared<ATKDisplay>();
  display->Initialize(type == ATKDisplayType::EXPAND_HP ? NumberStyle::WHITE114 : NumberStyle::ORANGE114,
                      ATKDisplayTypeToHPModifierType(type), {nullptr, value, dest, range, forceDisplay});
  // No cell was passed to Initialize, so the display follows nothing and needs a place of its own.
  display->FloatAt({LayoutUtils::STAGE_W * 0.5f, LayoutUtils::STAGE_H * 0.2f});
  return display;
}

// Goes back to the pool instead of being destroyed; the digits stay until the next Initialize.
void ATKDisplay::Destroy() {
  const auto kept = shared_from_this();
  Sleep();
  BattleObjectPool::ATKDispPool().Return(this);
}

void ATKDisplay::AddLabel(ATKDisplayType type) {
  constexpr int BRAKE_FRAME = 3;
  const int frame = type == ATKDisplayType::BRAKE ? BRAKE_FRAME : type == ATKDisplayType::EXPAND_HP ? 2 : 1;
  if (!label_) {
    const auto clip = LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_UI_COMMON, "atkDisplay");
    clip->GetMovieClip("effectTxt")->gotoAndStop(frame);
    clip->GetMovieClip("inspiration")->visible = frame == BRAKE_FRAME;
    const auto label = std::make_shared<Display>(clip);
    label->y = -LayoutUtils::STAGE_H * 0.01f;
    return AddLabel(label, "label_atk");
  }
  const auto clip = std::dynamic_pointer_cast<MovieClip>(label_->Child());
  const auto words = clip ? clip->GetMovieClip("effectTxt") : nullptr;
  // A label that is already there changes only when it leaves BRAKE. From BRAKE to BUFF, the words
  // wait 0.3 s, fade out in 0.1 s, jump to frame 1 and fade in again in 0.3 s. In other cases the
  // old words stay.
  if (!words || words->currentFrame() != BRAKE_FRAME || frame == BRAKE_FRAME) return;
  StartStageRoutine(Routine2::Serial(FadeTo(words, 1, 0, 0.1f, 0.3f, Easing::easeInQuad),
                                     Routine2::Func([words, frame] { words->gotoAndStop(frame); }),
                                     FadeTo(words, 0, 1, 0.3f, 0, Easing::easeOutQuad)));
}

Routine2Ptr ATKDisplay::AddMultiple(ExpressionType type, Decimal multiple) {
  return Routine2::Then(0.3f, GetExpression(type)->Multiplication(multiple, false, false));
}

Routine2Ptr ATKDisplay::AddExtraATK(Decimal extra) {
  return Routine2::Then(0.1f, GetExpression(ExpressionType::BONUS)->Addition(extra, true));
}

Routine2Ptr DamageDisplay::GetEnhanceExpression(Decimal enhance) {
  return Routine2::Parallel(GetExpression(ExpressionType::BONUS)->Multiplication(enhance, true, false),
                            Routine2::Then(0.1f, CalculatableDisplay::Calc()));
}

Routine2Ptr ATKDisplay::Calc(std::optional<int> maxValue) {
  return Routine2::Parallel(HideLabel(), DamageDisplay::Calc(maxValue));
}

Routine2Ptr ATKDisplay::ShowATK(float delay) {
  return Tween::Create(0, 1, 0.4f, delay, Easing::easeInOutExpo)
      ->OnUpdate([body = container_](float opacity) {
        body->visible = true;
        body->alpha = opacity;
      })
      ->ToRoutine();
}

Routine2Ptr ATKDisplay::ShowSkillEffectText(SkillDefPtr skill, const std::string& skillId, bool hasBuffEffect,
                                            bool isCompositeChild) {
  using enum ATKDisplayType;
  if (skillId.empty() || !skill) return Routine2::Empty();
  return Routine2::Lazy([=, this, kept = shared_from_this()] {
    // A caption that is still playing is stopped and its view reset, so that two skills in quick
    // succession do not share it.
    if (const Routine2Ptr before = effectTextTask_.lock(); before && !before->IsEmpty()) {
      before->Stop();
      SkillEffectTextView::Reset();
    }
    const ATKDisplayType type = SkillTypeToATKDisplayType(skill->Type);
    const bool isPlain = type == BUFF || (type == PENETRATE && isCompositeChild);
    // BUFF with a buff effect shows the label alone, and so does PENETRATE inside a composite.
    // PENETRATE on its own with a buff effect gets caption and label. BUFF without the effect only
    // fades the number in.
    const bool hasOnlyLabel = (hasBuffEffect && isPlain) || type == EXPAND_HP || type == BRAKE;
    visible = true, alpha = 1;
    // Unless only the label is wanted, the number starts hidden, and ShowATK brings it in from
    // zero.
    container_->visible = hasOnlyLabel;
    container_->alpha = hasOnlyLabel ? 1 : 0;
    if (!hasOnlyLabel) return isPlain ? ShowATK(0.5f) : ShowCaption(skill, type, type == PENETRATE && hasBuffEffect);
    AddLabel(type);
    // Show brings the label along, so Show_Label is needed only when the number is already there.
    return ToRoutine(IsShow() ? Show_Label() : Show());
  });
}

Routine2Ptr ATKDisplay::ShowCaption(const SkillDefPtr& skill, ATKDisplayType type, bool withLabel) {
  if (withLabel) AddLabel(type);
  const Routine2Ptr task = Routine2::Parallel(ShowATK(withLabel ? 0.1f : 0.5f));
  if (!IsShow())
    task->Add(Show());
  else if (withLabel)
    task->Add(Show_Label());
  if (SkillEffectTextView::Init(*skill, false, false))
    task->Add(SkillEffectTextView::PlayOneShoot(0, withLabel ? 0.2f : 0.4f, 0.7f));
  // The member does not keep the task alive; it only lets the next ShowSkillEffectText find and
  // stop it.
  effectTextTask_ = task;
  return task;
}

Routine2Ptr ATKDisplay::GoToHPBarByConvertHeal(int turnCount, float delay) {
  const bool isAtPlayer = dest_ && dest_->PlayerType() == PlayerType::PLAYER;
  IBattleUI* other = isAtPlayer ? static_cast<IBattleUI*>(EnemyUIView::Instance()) : PlayerUIView::Instance();
  // The heal changes sides: a bar of the player is swapped for the enemy's, while an enemy's bar
  // or none gives the player's. Once the number has left, dest_ must stay, because the flight
  // reads it only when it starts.
  if (other && !IsGone()) dest_ = &other->Hpbar();
  return GoToHPBar(turnCount, delay);
}

Routine2Ptr ATKDisplay::HealToPoisonByConvertHeal(Decimal coefficient) {
  // The flag flips at the call, before the routine runs, so two calls cancel each other out.
  DmgVO.IsConcernedWithPlayersProtection ^= true;
  return HealToPoison(coefficient);
}

Routine2Ptr ATKDisplay::HealToSkillDamageByConvertHeal(Decimal coefficient) {
  DmgVO.IsConcernedWithPlayersProtection ^= true;
  return HealToSkillDamage(coefficient);
}

// --- The caption of a special cell

std::shared_ptr<SkillEffectName> SkillEffectName::Create(const std::string& skillID) {
  // No caption is made for an empty ID or the word null, so the caller has to expect a null
  // pointer.
  if (skillID.empty() || skillID == "null") return nullptr;
  const auto caption = std::make_shared<SkillEffectName>();
  caption->visible = false;
  caption->container_ = caption->AddChild(std::make_shared<DisplayObjectContainer>());
  const auto clip =
      caption->container_->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_EFFECT, "effectDisplay"));
  clip->gotoAndStop(14);
  clip->GetMovieClip("base")->gotoAndStop(skillID);
  return caption;
}

// The delay is the time the caption stands still between coming and going, not a wait before it.
// With a delay of 1, time_in 0.3 and time_out 0.5 it leaves its parent after 1.8 s. The closures
// hold the caption until then.
Routine2Ptr SkillEffectName::PlayOneShoot(float delay, float time_in, float time_out) {
  const auto self = shared_from_this();
  const auto show = [self, body = container_](float value) {
    self->visible = true;
    body->alpha = body->scaleX = body->scaleY = value;
  };
  return Routine2::Serial(Tween::Create(0, 1, time_in, 0, Easing::easeOutBack)->OnUpdate(show)->ToRoutine(),
                          Routine2::Wait(delay),
                          Tween::Create(1, 0, time_out, 0, Easing::easeOutExpo)->OnUpdate(show)->ToRoutine(),
                          Routine2::Func([self] { self->RemoveFromParent(); }));
}

}  // namespace game
