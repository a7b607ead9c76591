/*
 * Shows the turns left on a clock, a bomb or ice, with views lent from a pool. GetView takes a
 * view and fills it from a Property, and ReturnView clears it and takes it back. Count changes are
 * queued as animations: an event from the art applies the new number, another ends the animation
 * and starts the next. Finishing early runs the same callbacks, so the numbers come out the same.
 * What a view is lives in the animator's parameters; isShow_ remembers whether it is meant to be
 * seen while HideAll hides it.
 */
#include "game/stage/hud/count_view.h"

#include <algorithm>

#include "engine/run/time.h"
#include "game/base/scene_objects.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {
namespace {

enum CountSlot { COUNT, ICE_COUNT };

// RemoveClock and MoveExceptIce go through these names, so a parameter that belongs to the clock
// rather than the ice has its place here.
constexpr std::string_view CLOCK_PARTS[] = {"isClock", "isBomb", "isMTMR"};
constexpr std::string_view CLOCK_MARKS[] = {"SkillColor", "BombSkillType", "BombSkillTypeSub"};
// Keeps the queue, and a routine that waits for it, from hanging when the closing event does not
// come.
constexpr float LONGEST_ANIMATION = 2;  // seconds; then it counts as finished, whatever its art says

struct CountViewPool {
  ObjectRef root, original;
  std::vector<Handle<CountView>> free, lent;

  ~CountViewPool() { Clear(); }
  void Clear() {
    // Lent views hang below their targets, not below the root, and so have to be destroyed one by
    // one.
    for (const auto& view : std::exchange(lent, {}))
      if (view) view->Object().Destroy();
    free.clear();
    if (root) std::exchange(root, nullptr)->Destroy();
    original = nullptr;
  }
};

CountViewPool& Pool() {
  return StageState<CountViewPool>();
}

}  // namespace

// --- the pool

Routine2Ptr CountView::Initialize() {
  return Routine2::Lazy([] {
    // Asked when the routine runs, not when it is made, so a second Initialize leaves the existing
    // pool alone.
    if (Pool().root) return Routine2::Empty();
    Pool().root = &SceneObject::Create("_COUNT_VIEW_POOL_");
    return CreateFromBundle("ui/battle/countdown", "CountDownView", Pool().root, [](SceneObject& original) {
      original.SetActive(false);
      // Must be set before the loop, as CreateOwn clones it.
      Pool().original = &original;
      for (int i = 0; i < InstanceCount && Pool().root; ++i) Pool().free.emplace_back(CreateOwn(*Pool().root));
    });
  });
}

void CountView::Finalizer() {
  Pool().Clear();
}

// Gives null until the template is loaded and again after Finalizer. The new view takes the layer
// of its parent.
CountView* CountView::CreateOwn(SceneObject& parent) {
  if (!Pool().original) return nullptr;
  CountView& view = AddTo<CountView>(Pool().original->Clone(&parent));
  view.SetLayerAllChildren(parent.layer);
  return &view;
}

CountView* CountView::GetView(SceneObject& target, const Property& property) {
  CountViewPool& pool = Pool();
  // With no free view left a new one is cloned below the target. It joins the free ones when
  // returned, so the pool can grow beyond InstanceCount.
  CountView* view = pool.free.empty() ? CreateOwn(target) : pool.free.back().Get();
  if (!pool.free.empty()) pool.free.pop_back();
  if (!view) return nullptr;
  pool.lent.emplace_back(view);
  view->SetParent(target);
  view->Object().SetActive(true);
  view->SetProperty(property);
  return view;
}

void CountView::ReturnView(CountView* view) {
  CountViewPool& pool = Pool();
  // Being on the lent list is the condition: null, a view from elsewhere or one returned already
  // is ignored, so none can become free twice.
  if (!view || std::erase(pool.lent, Handle<CountView>(view)) == 0) return;
  view->Remove();
  view->Object().SetActive(false);
  if (pool.root) view->SetParent(*pool.root);
  view->SetLayerAllChildren(0);
  pool.free.emplace_back(view);
}

int CountView::LentCount() {
  std::erase(Pool().lent, nullptr);
  return static_cast<int>(Pool().lent.size());
}

Routine2Ptr CountView::ShowAll() {
  return Routine2::Lazy([] {
    if (LentCount() == 0) return Routine2::Empty();
    return Routine2::Serial(Routine2::WaitOneFrame(), Routine2::Func([] {
                              // A view can vanish during the frame of waiting, hence the test. Ice
                              // is shown even if the clock below it has run out.
                              for (const auto& view : Pool().lent)
                                if (view) view->GetAnimator().SetBool("isShow", view->isShow_ || view->IsIce());
                            }));
  });
}

void CountView::HideAll() {
  // isShow_ is left alone, which lets ShowAll restore the view.
  for (const auto& view : Pool().lent)
    if (view) view->GetAnimator().SetBool("isShow", false);
}

// --- one view

void CountView::SetReference() {
  OnAnimationEvents([this](const std::string& event) { OnAnimationEvent(event); });
}

void CountView::SetParent(SceneObject& parent) {
  // The view keeps its own layer when it moves to another parent.
  const int layer = Object().layer;
  PlaceBelow(Object(), parent);
  SetLayerAllChildren(layer);
}

void CountView::SetLayerAllChildren(int layer) {
  EngineUtils::SetLayer(Object(), layer);
}

void CountView::SetProperty(const Property& property) {
  // Runs out what is still queued, which could otherwise overwrite the new values later.
  FinishAll();
  Animator& animator = GetAnimator();
  isShow_ = true;
  if (property.clockType == ClockViewType::ICE) {
    SetIce(property.turn);
  } else if (property.clockType != ClockViewType::UNKNOWN) {
    const bool isBomb = property.clockType == ClockViewType::CLOCK_BOMB;
    animator.SetBool("isShowClockImmediately", !isBomb && property.isShowClockImmediately);
    animator.SetBool("isClock", !isBomb);
    animator.SetBool("isBomb", isBomb);
    // A bomb at 0 turns is shown with 1.
    SetCount(isBomb && property.turn == 0 ? 1 : property.turn);
  }
  animator.SetBool("isBombStarted", false);
  animator.SetBool("isMTMR", property.isMetamorphosis);
  animator.SetInteger("SkillColor", static_cast<int>(SkillColorExtention::Flatten(property.color)));
  animator.SetInteger("BombSkillType", static_cast<int>(property.clockBombSkillType));

  const AntiDamageInterest guarded = property.clockBombProtectionType;
  // Protection gives 1 for Skill, 2 for Both, else 0. A known penetrate type overrides that with 0
  // for NO_BUFF and 1 for the others: Both together with NO_BUFF ends as 0.
  int mark = guarded == AntiDamageInterest::Skill ? 1 : guarded == AntiDamageInterest::Both ? 2 : 0;
  if (property.clockBombPenetrateType != PenetrateType::UNKNOWN)
    mark = property.clockBombPenetrateType != PenetrateType::NO_BUFF;
  animator.SetInteger("BombSkillTypeSub", mark);
}

void CountView::Show() {
  isShow_ = true;
  GetAnimator().SetBool("isShow", true);
}

void CountView::Remove() {
  // Unlike FinishAll, this drops the queue without running its callbacks; the trigger is reset so
  // that it cannot fire later.
  if (!animations_.empty()) GetAnimator().ResetTrigger(animations_.front().trigger);
  animations_.clear();
  isShow_ = false;
  GetAnimator().SetBool("isShow", false);
  RemoveClock();
  RemoveIce();
  SetIceCount(0);
}

void CountView::RemoveClock() {
  for (const std::string_view part : CLOCK_PARTS) GetAnimator().SetBool(part, false);
  GetAnimator().SetBool("isShowClockImmediately", false);
}

// Without a clock below the ice, nothing is left to count.
void CountView::RemoveIce() {
  Animator& animator = GetAnimator();
  animator.SetBool("isIce", false);
  if (animator.GetBool("isClock") || IsBomb()) return;
  isShow_ = false;
  animator.SetBool("isShow", false);
}

void CountView::SetIce(int turn) {
  // A thaw still in the queue would otherwise take off the new ice.
  FinishAll();
  GetAnimator().SetBool("isIce", true);
  SetIceCount(turn);
}

void CountView::ChangeCount(int count) {
  if (count != 0) return Play("CountDown", [this, count] { SetCount(count); });
  // A bomb at 0 keeps its number and starts to go off, outside the queue; Fire later plays the
  // explosion. The sound needs an active object to run its routine.
  if (IsBomb()) {
    GetAnimator().SetTrigger("BombStart");
    if (Object().ActiveInHierarchy()) StartRoutine(Routine2::Then(0.2f, PlaySound(SE::CLOCKBOMB_FIRE)));
    return;
  }
  // At 0 a clock keeps its last number and fades instead. Ice above it keeps the view in sight,
  // and the clock's parts go when the animation ends.
  const auto hide = [this] {
    isShow_ = false;
    if (!IsIce()) GetAnimator().SetBool("isShow", false);
  };
  Play("CountDown", hide, [this] { RemoveClock(); });
}

void CountView::ChangeIceCount(int count) {
  // Runs at the end of each ice animation but acts only at 0. If a clock or bomb lies below,
  // RemoveIce leaves isShow_ as it was and the view can stay.
  const auto thaw = [this] {
    if (iceCount_ != 0) return;
    RemoveIce();
    GetAnimator().SetBool("isShow", isShow_);
  };
  Play(
      count == 0 ? "RemoveIce" : "CountDown", [this, count] { SetIceCount(count); }, thaw);
}

Routine2Ptr CountView::HasteOrDelay(int count, SceneObject& parent, bool isHaste) {
  const Routine2Ptr arrow = BattleParticleUtils::LoadOnce(isHaste ? "B_HST" : "B_DLY", 2.5f,
                                                          [parent = ObjectRef(&parent)](SceneObject& effect) {
                                                            if (parent)
                                                              BattleParticleUtils::PlaceUnder(effect, *parent);
                                                          });
  const Routine2Ptr change = Func([this, count] { Play("HasteOrDelay", [this, count] { SetCount(count); }); });
  // The number changes 0.6 seconds into the arrow effect, and the routine lasts until both are
  // over.
  return Routine2::Parallel(arrow, Routine2::Then(0.6f, change, WaitForAnimation()));
}

Routine2Ptr CountView::Fire() {
  return Routine2::Serial(Routine2::WaitOneFrame(), PlaySound(SE::CLOCKBOMB_EXEC),
                          Func([this] { Play("BombFire", nullptr, [this] { Remove(); }); }), WaitForAnimation());
}

Routine2Ptr CountView::WaitForAnimation() {
  return While("a counter", [this] {
    // A view that is switched off gets no more updates to end its animations, so they are finished
    // here and the wait can end.
    if (!IsActiveAndEnabled()) FinishAll();
    return !animations_.empty();
  });
}

void CountView::MoveExceptIce(CountView* source) {
  // Both queues are run out first, so that the count taken over is the final one.
  FinishAll();
  if (source) source->FinishAll();
  Animator& animator = GetAnimator();
  for (const auto& parameters : {CLOCK_PARTS, CLOCK_MARKS}) {
    // In the braced list both tables decay to pointers, so their length is written out; each must
    // have exactly three names.
    for (const std::string_view name : std::span(parameters, 3))
      animator.SetFloat(name, source ? source->GetAnimator().GetFloat(name) : 0);
  }
  if (!source) {
    isShow_ = false;
    return animator.SetBool("isShow", false);
  }
  // The source loses its clock after the parameters have been read, and keeps its ice.
  source->RemoveClock();
  SetCount(source->count_);
  isShow_ = std::exchange(source->isShow_, false);
}

// --- animations, one after the other. On a view that is not seen they are over at once.

void CountView::Play(std::string_view trigger, std::function<void()> update, std::function<void()> finish) {
  animations_.push_back({std::string(trigger), std::move(update), std::move(finish)});
  if (!IsActiveAndEnabled()) return FinishAll();
  // Another animation is running; FinishAnimation will start this one in its turn.
  if (animations_.size() > 1) return;
  animationTime_ = 0;
  GetAnimator().SetTrigger(trigger);
}

void CountView::OnAnimationEvent(const std::string& event) {
  if (animations_.empty()) return;
  if (event == "UpdateCount" || event == "HasteOrDelayCount") {
    // The update is taken out before it runs, so FinishAnimation does not apply it a second time.
    if (const auto update = std::exchange(animations_.front().update, nullptr)) update();
  } else if (event == (animations_.front().trigger == "BombFire" ? "FinishBomb" : "FinishCountDown")) {
    FinishAnimation();
  }
}

void CountView::OnUpdate() {
  if (!animations_.empty() && (animationTime_ += GameTime().DeltaTime()) > LONGEST_ANIMATION) FinishAnimation();
}

void CountView::FinishAnimation() {
  // Taken off the queue before its callbacks run, because they may empty it: the one of Fire calls
  // Remove. An update whose event never came is made up for here.
  const Animation ended = std::move(animations_.front());
  animations_.erase(animations_.begin());
  GetAnimator().ResetTrigger(ended.trigger);
  if (ended.update) ended.update();
  if (ended.finish) ended.finish();
  animationTime_ = 0;
  if (!animations_.empty()) GetAnimator().SetTrigger(animations_.front().trigger);
}

void CountView::FinishAll() {
  while (!animations_.empty()) FinishAnimation();
}

// --- what it shows

void CountView::ShowLabel(int slot, int count) {
  auto& label = Slot<RichTextCountAnimation>(slot);
  // The label has two parts, the number and the one for ENDLESS, and one of them is always
  // skipped.
  label.SetSkip(0, count == ENDLESS);
  label.SetSkip(1, count != ENDLESS);
  label.SetBoth(0, count);
  label.UpdateText();
}

void CountView::SetCount(int count) {
  // The number is kept as well, for MoveExceptIce to hand on.
  ShowLabel(COUNT, count_ = count);
}

void CountView::SetIceCount(int count) {
  ShowLabel(ICE_COUNT, iceCount_ = count);
}

bool CountView::IsIce() const {
  return GetAnimator().GetBool("isIce");
}

bool CountView::IsBomb() const {
  return GetAnimator().GetBool("isBomb");
}

bool CountView::IsClock() const {
  return GetAnimator().GetBool("isClock");
}

bool CountView::IsMetamorphosis() const {
  return GetAnimator().GetBool("isMTMR");
}

}  // namespace game
