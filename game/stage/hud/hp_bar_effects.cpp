/*
 * Turns the skills and temporary effects that guard a side into bit masks, and draws these at the
 * HP bar as a scrolling strip of protections and a plate of counters. HpBarViewFx routes a skill
 * or effect by its type to the strip's half or the counters' half, and ShowFx then brings the
 * display in line with what is wanted. The masks are cached, so a skill that freezes or dies
 * changes the picture only after an update call followed by ShowFx.
 */
#include "game/stage/hud/hp_bar_effects.h"

#include <algorithm>

#include "engine/canvas/canvas_element.h"
#include "engine/run/time.h"
#include "game/base/waiting/tween.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/shows/hand_effects.h"

namespace game {
namespace {

using Kind = AntiDamageInterest;

enum StripSlot { ICON_ROOT, BAR_ROOT, BRAKE_INTRO };
constexpr int NORMAL_BAR_SPRITE = 7, CRACKED_BAR_SPRITE = 8;

struct ProtectionFxStyle {
  Kind kind;
  int sprite, color;
};
// In the order of the strip.
constexpr ProtectionFxStyle STYLES[] = {{Kind::Fire, 4, 4},        {Kind::Atk, 0, 0},   {Kind::Skill, 1, 1},
                                        {Kind::Drain, 3, 3},       {Kind::Curse, 2, 2}, {Kind::Poison, 5, 5},
                                        {Kind::Thunderbolt, 6, 6}, {Kind::Wave, 9, 7}};

enum CounterSlot { COUNTER_HEAL_PLATE, COUNTER_PLATE };
constexpr std::pair<Kind, int> COUNTER_ICONS[] = {{Kind::Atk, 3},          {Kind::Skill, 4}, {Kind::Drain, 5},
                                                  {Kind::Poison, 7},       {Kind::Fire, 8},  {Kind::Curse, 9},
                                                  {Kind::Thunderbolt, 10}, {Kind::Wave, 11}};

// Gives the end of STYLES for a kind without a style. Code that dereferences the result relies on
// UpdateProtectionTypes, which drops such kinds before they reach actives_. As a sort key, the
// pointer yields the order of the table.
const ProtectionFxStyle* StyleOf(Kind kind) {
  return std::ranges::find(STYLES, kind, &ProtectionFxStyle::kind);
}

Kind Both(Kind a, Kind b) {
  return static_cast<Kind>(static_cast<int>(a) | static_cast<int>(b));
}

Kind InterestOf(const SkillList& skills) {
  Kind all = Kind::None;
  for (const SkillPtr& skill : skills) all = Both(all, ToAntiDamageInterest(*skill));
  return all;
}

bool Has(const std::vector<Kind>& kinds, Kind kind) {
  return std::ranges::find(kinds, kind) != kinds.end();
}

bool IsCounter(AntiDamageType type) {
  return type == AntiDamageType::COUNTER || type == AntiDamageType::COUNTERHEAL;
}

void MoveTo(SceneObject& node, float Vector3::*axis, float place) {
  Vector3 position = RectOf(node).AnchoredPosition();
  position.*axis = place;
  RectOf(node).SetAnchoredPosition(position);
}

void Replay(SceneObject& effect) {
  effect.SetActive(false);
  effect.SetActive(true);
}

}  // namespace

bool KeptGuards::Add(const SkillPtr& skill) {
  if (std::ranges::any_of(skills_, [&](const SkillPtr& kept) { return *kept == *skill; })) return false;
  skills_.push_back(skill);
  return true;
}

bool KeptGuards::Remove(const SkillPtr& skill) {
  return std::erase_if(skills_, [&](const SkillPtr& kept) { return *kept == *skill; }) > 0;
}

// A prevented skill is dropped for good here, whereas a frozen one stays and is merely left out by
// Acting, so it counts again once it thaws. With onlyAura, skills that are no auras are kept even
// when dead.
void KeptGuards::RemoveDead(const SkillActivityRegistry& activity, bool onlyAura) {
  std::erase_if(skills_, [&](const SkillPtr& skill) {
    return (!onlyAura || skill->IsAura()) && (activity.IsDead(*skill) || activity.IsPrevented(*skill));
  });
}

SkillList KeptGuards::Acting(const SkillActivityRegistry& activity) const {
  SkillList acting = skills_;
  std::erase_if(acting,
                [&](const SkillPtr& skill) { return activity.IsFrozen(*skill) || activity.IsPrevented(*skill); });
  return acting;
}

// --- the strip. Segment i is child i of the icons and of the bars; an icon holds a break marker and a shatter effect.

void ProtectionFxController::Initialize(bool isPlayerUI) {
  // Read before any intro has run, since the intro moves this node to 0. Taking the absolute value
  // before the sign lets Initialize run again for either side: 200 or -200 becomes 200 for the
  // player and -200 for the other side.
  if (introHeight_ == 0) introHeight_ = RectOf(Slot(BRAKE_INTRO)).AnchoredPosition().y;
  introHeight_ = std::abs(introHeight_) * (isPlayerUI ? 1 : -1);
  actives_.clear();
  brakes_.clear();
  RebuildProtectionBarUI();
}

// A carousel begins with a copy of its last kind, left of the strip.
ProtectionFxController::Kinds ProtectionFxController::Drawn() const {
  // The kinds A, B, C give C, A, B, C: the extra C slides in from the left while the last one
  // leaves on the right. The cut to the number of child nodes keeps later index accesses in range.
  Kinds drawn = actives_;
  if (drawn.size() > 1) drawn.insert(drawn.begin(), actives_.back());
  drawn.resize(std::min({drawn.size(), Slot(ICON_ROOT).Children().size(), Slot(BAR_ROOT).Children().size()}));
  return drawn;
}

void ProtectionFxController::UpdateProtectionTypes(Kinds types) {
  std::erase_if(types, [](Kind kind) { return StyleOf(kind) == std::end(STYLES); });
  // Compares without regard to order, because the carousel keeps rotating actives_; a plain
  // comparison would put the strip back in table order while nothing has changed.
  if (std::ranges::is_permutation(types, actives_)) return;
  std::ranges::sort(types, {}, StyleOf);
  actives_ = std::move(types);
  RebuildProtectionBarUI();
}

// Has to run after each change of actives_, rotation included, since sprites, colours and cracks
// sit on fixed nodes while the kinds move across them. Without kinds the loop continues before it
// divides by their number, and the whole strip is switched off.
void ProtectionFxController::RebuildProtectionBarUI() {
  const Kinds drawn = Drawn();
  const auto icons = Slot(ICON_ROOT).Children(), bars = Slot(BAR_ROOT).Children();
  for (std::size_t i = 0; i < std::min(icons.size(), bars.size()); ++i) {
    icons[i]->SetActive(i < drawn.size());
    bars[i]->SetActive(i < drawn.size());
    if (i >= drawn.size()) continue;
    icons[i]->GetOrAddComponent<CanvasImage>().sprite = SpriteAt(StyleOf(drawn[i])->sprite);
    bars[i]->GetOrAddComponent<CanvasImage>().color = ColorAt(StyleOf(drawn[i])->color);
    RectOf(*bars[i]).sizeDelta.x = WIDTH / static_cast<float>(actives_.size());
  }
  UpdateItemBrakes(false);
  PlaceSegments();
  Object().SetActive(!actives_.empty());
}

void ProtectionFxController::PlaceSegments() {
  const std::size_t count = Drawn().size();
  for (std::size_t i = 0; i < count; ++i) {
    const float width = WIDTH / static_cast<float>(actives_.size());
    // Measured from the middle of the strip. Two kinds are 550 wide each, so at scroll 0 the three
    // nodes stand at -825, -275 and 275: the first lies just outside the left edge at -550, the
    // others fill the strip. A single kind stays centred.
    const float x = actives_.size() > 1 ? WIDTH * (scrollPerc_ - 0.5f) + (static_cast<float>(i) - 0.5f) * width : 0;
    MoveTo(*Slot(ICON_ROOT).Children()[i], &Vector3::x, x);
    MoveTo(*Slot(BAR_ROOT).Children()[i], &Vector3::x, x);
  }
}

void ProtectionFxController::OnUpdate() {
  if (actives_.size() <= 1) return;
  scrollPerc_ += SCROLL_SPEED * GameTime().DeltaTime() / WIDTH;
  // One segment's width has passed once the scroll exceeds 1 / count, which is 0.5 or 550 units
  // with two kinds. The last kind then becomes the first and the scroll restarts at 0, which shows
  // the same kinds at nearly the same places.
  if (scrollPerc_ <= 1 / static_cast<float>(actives_.size())) return PlaceSegments();
  std::ranges::rotate(actives_, actives_.end() - 1);
  scrollPerc_ = 0;
  RebuildProtectionBarUI();
}

void ProtectionFxController::UpdateItemBrakes(bool withEffects) {
  const Kinds drawn = Drawn();
  bool hasShattered = false;
  for (std::size_t i = 0; i < drawn.size(); ++i) {
    const bool isBroken = Has(brakes_, drawn[i]);
    auto& bar = Slot(BAR_ROOT).Children()[i]->GetOrAddComponent<CanvasImage>();
    bar.sprite = SpriteAt(isBroken ? CRACKED_BAR_SPRITE : NORMAL_BAR_SPRITE);
    bar.kind = isBroken ? CanvasImage::Kind::TILED : CanvasImage::Kind::SIMPLE;
    const auto marks = Slot(ICON_ROOT).Children()[i]->Children();
    if (marks.size() < 2) continue;
    if (!withEffects) marks[1]->SetActive(false);
    // A break is new when its marker is not active yet, so this test has to come before the marker
    // is switched on below. A carousel can show a kind twice; both nodes then shatter, but the
    // flag lets the sound play once.
    if (withEffects && isBroken && !marks[0]->ActiveSelf()) {
      marks[1]->GetOrAddComponent<CanvasImage>().color = ColorAt(StyleOf(drawn[i])->color);
      Replay(*marks[1]);
      hasShattered = true;
    }
    marks[0]->SetActive(isBroken);
  }
  if (hasShattered) AudioManager::PlayAudioEvent(SE::BREAK);
}

// Compares wanted and stored brakes in both directions before replacing them. A removal repaints
// at once, and an addition returns the intro, which repaints at its end. As brakes_ changes
// immediately, a repeated call with the same kinds gives an empty routine.
Routine2Ptr ProtectionFxController::UpdateBrakeTypes(Kinds types) {
  std::erase_if(types, [this](Kind kind) { return !Has(actives_, kind); });
  const bool isAdded = std::ranges::any_of(types, [this](Kind kind) { return !Has(brakes_, kind); });
  const bool isRemoved = std::ranges::any_of(brakes_, [&](Kind kind) { return !Has(types, kind); });
  brakes_ = std::move(types);
  if (isRemoved) UpdateItemBrakes(true);
  return isAdded ? PlayBrakeFxIntro() : Routine2::Empty();
}

Routine2Ptr ProtectionFxController::PlayBrakeFxIntro() {
  // Captures a checked reference and the height instead of this view, so the tween can outlive
  // both view and node. The value 0 means full height, 1 means y 0.
  const auto fly = [intro = ObjectRef(&Slot(BRAKE_INTRO)), height = introHeight_](float value) {
    if (intro) MoveTo(*intro, &Vector3::y, Lerp(height, 0, value));
  };
  return Routine2::Serial(Func([this, fly] {
                            // Moved before it is switched on, because the last intro left it at y
                            // 0 and it would appear there first.
                            fly(0);
                            Replay(Slot(BRAKE_INTRO));
                          }),
                          Tween::Create(0, 1, 0.3f, 0.15f, Easing::easeInBack)->OnUpdate(fly)->ToRoutine(),
                          Func([this] {
                            Slot(BRAKE_INTRO).SetActive(false);
                            UpdateItemBrakes(true);
                          }));
}

HpBarProtectionFx::HpBarProtectionFx(SceneObject& strip, bool isPlayerUI)
    : controller_(&HudView::AddTo<ProtectionFxController>(strip)) {
  controller_->Initialize(isPlayerUI);
}

void HpBarProtectionFx::UpdateKeepFx(const SkillActivityRegistry& activity) {
  keepInterest_ = InterestOf(keepSkills.Acting(activity));
}

// Brakes for which HasDeIcedNow holds are left out of the mask but stay in brakeSkills, so a later
// call can count them again.
void HpBarProtectionFx::UpdateBrake(const SkillActivityRegistry& activity) {
  SkillList acting = brakeSkills.Acting(activity);
  std::erase_if(acting, [](const SkillPtr& skill) { return BrakePresentation::HasDeIcedNow(*skill); });
  brake_ = InterestOf(acting);
}

void HpBarProtectionFx::UpdateDeadSkills(const SkillActivityRegistry& activity, bool onlyAura) {
  brakeSkills.RemoveDead(activity, onlyAura);
  keepSkills.RemoveDead(activity, onlyAura);
  UpdateBrake(activity);
  UpdateKeepFx(activity);
}

Routine2Ptr HpBarProtectionFx::ShowBrakes() {
  return controller_->UpdateBrakeTypes(SplitFlags(brake_));
}

void HpBarProtectionFx::ShowKinds() {
  controller_->UpdateProtectionTypes(SplitFlags(Both(temporaryInterest, keepInterest_)));
}

void HpBarProtectionFx::ClearFx() {
  temporaryInterest = keepInterest_ = brake_ = Kind::None;
  keepSkills.Clear();
  brakeSkills.Clear();
  controller_->Clear();
}

// --- the counters

void HpBarCounterFx::Initialize(bool isPlayerUI) {
  const float distance = std::abs(Rect().AnchoredPosition().y);  // towards the board
  MoveTo(Object(), &Vector3::y, isPlayerUI ? distance : -distance);
  ClearFx();
}

void HpBarCounterFx::UpdateKeepFx(const SkillActivityRegistry& activity) {
  const SkillList acting = keepSkills.Acting(activity);
  keep_ = {static_cast<int>(InterestOf(acting)), 0};
  // Types and interests are joined in separate masks, so the result does not tell which interest
  // belongs to which type.
  for (const SkillPtr& skill : acting) keep_.type |= static_cast<int>(ToAntiDamageType(*skill));
}

void HpBarCounterFx::UpdateAllFx(const SkillActivityRegistry& activity) {
  temporary_ = {};
  keepSkills.RemoveDead(activity, false);
  UpdateKeepFx(activity);
}

void HpBarCounterFx::AddTemporaryFx(AntiDamageInterest interest, AntiDamageType type) {
  temporary_.interest |= static_cast<int>(interest);
  temporary_.type |= static_cast<int>(type);
}

void HpBarCounterFx::RemoveTemporaryFx(AntiDamageInterest interest, AntiDamageType type) {
  // The type goes only with the last interest, as it is not stored for each of them. If Atk and
  // Skill are both countered, removing Atk keeps the type for Skill; removing Skill as well clears
  // it.
  temporary_.interest &= ~static_cast<int>(interest);
  if (temporary_.interest == 0) temporary_.type &= ~static_cast<int>(type);
}

Routine2Ptr HpBarCounterFx::ShowFx() {
  const Guards wanted{temporary_.interest | keep_.interest, temporary_.type | keep_.type};
  // Stores the wanted state now, and needs a routine only if it differs from the old one. Show
  // reads current_ when it runs, so a routine that starts late draws the newest state.
  return std::exchange(current_, wanted) == wanted ? Routine2::Empty() : Func([this] { Show(); });
}

void HpBarCounterFx::Show() {
  const auto type = static_cast<AntiDamageType>(current_.type);
  Slot(COUNTER_HEAL_PLATE).SetActive(Flag(type, AntiDamageType::COUNTERHEAL));
  Slot(COUNTER_PLATE).SetActive(Flag(type, AntiDamageType::COUNTERHEAL) || Flag(type, AntiDamageType::COUNTER));
  for (const auto& [kind, slot] : COUNTER_ICONS) Slot(slot).SetActive(Flag(static_cast<Kind>(current_.interest), kind));
}

void HpBarCounterFx::ClearFx() {
  current_ = temporary_ = keep_ = {};
  keepSkills.Clear();
  Show();
}

// --- both

void HpBarViewFx::Initialize(SceneObject& protectionStrip, SceneObject& counterPlate, bool isPlayerUI) {
  protection_ = std::make_unique<HpBarProtectionFx>(protectionStrip, isPlayerUI);
  counter_ = &AddTo<HpBarCounterFx>(counterPlate);
  counter_->Initialize(isPlayerUI);
}

// AddKeepSkill and RemoveKeepSkill share this path, and the member pointer decides between them.
// Protections and brakes recompute their mask even if the list stayed the same, counters only
// after a change.
void HpBarViewFx::Keep(const SkillPtr& skill, const SkillActivityRegistry& activity,
                       bool (KeptGuards::*change)(const SkillPtr&)) {
  switch (skill->Type()) {
    case SkillType::PROTECTION:
    case SkillType::DRAGON_SCALE:
    case SkillType::CURSE_SCALE:
      (protection_->keepSkills.*change)(skill);
      return protection_->UpdateKeepFx(activity);
    case SkillType::BRAKE:
      (protection_->brakeSkills.*change)(skill);
      return protection_->UpdateBrake(activity);
    case SkillType::COUNTER:
      if ((counter_->keepSkills.*change)(skill)) counter_->UpdateKeepFx(activity);
      return;
    default:
      return;
  }
}

void HpBarViewFx::AddTemporaryFx(AntiDamageInterest interest, AntiDamageType type) {
  if (IsCounter(type)) counter_->AddTemporaryFx(interest, type);
  if (type == AntiDamageType::PROTECTION)
    protection_->temporaryInterest = Both(protection_->temporaryInterest, interest);
}

void HpBarViewFx::RemoveTemporaryFx(AntiDamageInterest interest, AntiDamageType type) {
  // A temporary protection is not withdrawn here; it lasts until UpdateAllFx or ClearFx sets its
  // mask to None.
  if (IsCounter(type)) counter_->RemoveTemporaryFx(interest, type);
}

void HpBarViewFx::UpdateDeadAuras(const SkillActivityRegistry& activity) {
  protection_->UpdateDeadSkills(activity, true);
}

void HpBarViewFx::UpdateKeepFx(const SkillActivityRegistry& activity) {
  protection_->UpdateKeepFx(activity);
  protection_->UpdateBrake(activity);
  counter_->UpdateKeepFx(activity);
}

void HpBarViewFx::UpdateAllFx(const SkillActivityRegistry& activity) {
  protection_->temporaryInterest = Kind::None;
  protection_->UpdateDeadSkills(activity, false);
  counter_->UpdateAllFx(activity);
}

Routine2Ptr HpBarViewFx::ShowFx() {
  // ShowBrakes runs while the routine is being built, and so filters by the kinds on the strip at
  // that moment. ShowKinds waits until the routine runs, and the intro follows it while the
  // counters change in parallel.
  const Routine2Ptr brakes = protection_->ShowBrakes();
  return Routine2::Parallel(Routine2::Serial(Func([this] { protection_->ShowKinds(); }), brakes), counter_->ShowFx());
}

void HpBarViewFx::ClearFx() {
  protection_->ClearFx();
  counter_->ClearFx();
}

}  // namespace game
