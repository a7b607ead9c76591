/*
 * Puts the board's small effects in motion: wedges that come and go, fireballs that fly to a
 * target, spiritual power marks that travel to a counter, and cells that shimmer. Movement runs in
 * stage routines or frame updates, with handles checked again because an object may go while its
 * routine is still running. Marks, fireballs, trails and stars return to battle pools at the end
 * of their path. Wedges instead report their progress through flags set by animation events, with
 * a time limit in case no event arrives.
 */
#include "game/stage/hud/board_marks.h"

#include <cmath>
#include <numbers>

#include "engine/draw/renderers.h"
#include "engine/run/time.h"
#include "game/base/view/camera_points.h"
#include "game/base/view/swf_utils.h"
#include "game/base/waiting/tween.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/particles.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/soul_damage.h"

namespace game {
namespace {

// Indexes for Slot(), so their order has to match the slots of the template.
enum WedgeSlot { WEDGE, WEDGE_EFFECT, WEDGE_SHADOW };
constexpr double LONGEST_CLIP = 3;  // seconds
constexpr Vector3 WEDGE_PLACE{0, -0.1224251f, 0};

constexpr Vector3 FIREBALL_REST{0, 0.55f, 0};
// Dividing by it turns a size into a scale: 15 becomes 3, 5 becomes 1 and 3 becomes 0.6.
constexpr float FIREBALL_UNIT = 5;  // the size at which its particles are as they were described
constexpr float FIREBALL_TIME = 0.4f, FIREBALL_BULGE = 10;

// Kept in the stage's state; a light created later replaces the earlier one.
struct TheLight {
  Handle<WedgeLight> light;
};

// On the board's plane, where it is seen near the side's counter.
Vector3 PlaceOfSoulCounter(bool isPlayersTurn) {
  SceneObject* counter = SoulCounterPresentation::GetSpiritualPowerPlace(isPlayersTurn);
  // Without a counter the mark flies to the world's origin, and its power is still added.
  if (!counter) return {};
  const Vector2 screen = ScreenPointOf(*counter) + Vector2{0, (isPlayersTurn ? 140 : -70) * SwfUtils::fluidScale()};
  const Vector3 world = EngineUtils::ScreenToWorld(screen);
  return {world.x, 0, world.z};
}

// The mark shrinks as it leaves, and flies as far as it has shrunk.
Steps FlyToCounter(ObjectRef mark, Vector3 destination, bool isPlayersTurn, int flipPower) {
  // The parameters are taken by value because the routine outlives the call that made it.
  if (!mark) co_return;
  const Vector3 start = mark->transform.Position();
  const Handle<Animator> animator = &mark->GetOrAddComponent<Animator>();
  animator->SetTrigger("SP_COUNT_SHOW");
  // One limit for both loops together, so a stuck animation cannot hold back the power for longer.
  const double giveUpAt = GameTime().Time() + LONGEST_CLIP;
  // With false it waits for the leaving state to begin, with true for it to end. A lost or
  // disabled animator, or the time limit, ends both.
  const auto goesOn = [&](bool whileLeaving) {
    return animator && animator->IsActiveAndEnabled() && GameTime().Time() < giveUpAt &&
           (animator->GetState().name == "SP_COUNT_GONE") == whileLeaving;
  };
  while (goesOn(false)) co_yield NEXT_FRAME;
  // The first child's scale drives the flight: at scale 0.25 the mark is at 0.75 of the way.
  while (goesOn(true)) {
    if (!mark->Children().empty())
      mark->transform.SetPosition(Lerp(start, destination, 1 - mark->Children().front()->transform.LocalScale().x));
    co_yield NEXT_FRAME;
  }
  // Comes before the check of the mark, so the side gets its power even if the mark vanished on
  // the way.
  SoulCounterPresentation::AddPower(isPlayersTurn, flipPower);
  if (!mark) co_return;
  // The pooled object goes back without this component.
  if (auto* view = mark->GetComponent<SpiritualPowerBoardEffectView>()) view->RemoveFromObjectNow();
  BattleObjectPool::Get(PoolId::SpiritualPowerBoardEffectPool).Return(mark.Get());
}

}  // namespace

// --- wedges. Their animator drives them in from aside.

void WedgeDisplay::PlayGenerateSound() {
  AudioManager::PlayAudioEvent(SE::WEDGE_GENERATE);
}

void WedgeDisplay::PlayConsumeSound() {
  AudioManager::PlayAudioEvent(SE::WEDGE_CONSUME);
}

// May be called again for each use: the event handler is added only the first time, while flags,
// slots and clock start afresh every time.
void WedgeDisplay::Initialize(SceneObject& target) {
  if (!std::exchange(isListening_, true)) {
    OnAnimationEvents([this](const std::string& event) {
      isShowFinished_ |= event == "GenerateFinished";
      isConsumeFinished_ |= event == "ConsumeFinished";
    });
  }
  PlaceBelow(Object(), target, WEDGE_PLACE);
  Object().SetActive(true);
  for (const int slot : {WEDGE, WEDGE_EFFECT, WEDGE_SHADOW}) Slot(slot).SetActive(false);
  isShowFinished_ = isConsumeFinished_ = false;
  playingSince_.reset();
}

// No clip plays here, so no event would report the end. The flag is set by hand, and after
// Initialize, which clears it.
void WedgeDisplay::Recovery(SceneObject& target, Region region) {
  Initialize(target);
  SwitchColor(region);
  for (const int slot : {WEDGE, WEDGE_EFFECT, WEDGE_SHADOW}) Slot(slot).SetActive(true);
  isShowFinished_ = true;
}

// Its back has the other side's colour.
void WedgeDisplay::SwitchColor(Region region) {
  Transform& wedge = Slot(WEDGE).transform;
  wedge.SetLocalEuler({0, region == Region::BLACK ? 180.0f : 0.0f, 0});
}

// Flag and clock are cleared at the call, not when the routine runs, so someone polling in between
// does not see the end of an earlier show.
Routine2Ptr WedgeDisplay::Show(Region region) {
  isShowFinished_ = false;
  playingSince_.reset();
  return Func([this, region] {
    SwitchColor(region);
    Slot(WEDGE).SetActive(true);
    Generate();
  });
}

// The clock left by Show must go too, or IsConsumeFinished() could be true before the clip has
// begun.
Routine2Ptr WedgeDisplay::Hide() {
  isConsumeFinished_ = false;
  playingSince_.reset();
  return Func([this] { Consume(); });
}

// Only layer 0 starts the clock, so the camera clips on layer 1 do not extend the limit. It starts
// even on an inactive object, which then counts as given up at once.
void WedgeDisplay::Play(std::string_view clip, int layer) {
  if (layer == 0) playingSince_ = GameTime().Time();
  if (Object().ActiveInHierarchy()) GetAnimator().Play(clip, layer);
}

// A clip started at 10.0 has given up at 13.5, or as soon as the object is inactive. With no clip
// started it is false.
bool WedgeDisplay::HasGivenUp() const {
  return playingSince_ && (!Object().ActiveInHierarchy() || GameTime().Time() - *playingSince_ > LONGEST_CLIP);
}

WedgeLight* WedgeLight::Instance() {
  return StageState<TheLight>().light.Get();
}

void WedgeLight::OnCreate() {
  StageState<TheLight>().light = this;
}

// --- fireballs

void FireBall::SetSize(float size) {
  // The lower bound keeps the scale above zero when a ball grows from size 0.
  GetTransform().SetLocalScale(Vector3::One() * std::max(size / FIREBALL_UNIT, 0.01f));
}

void FireBall::Show(bool withAnimation) {
  Object().SetActive(true);
  GetTransform().SetLocalPosition(FIREBALL_REST);
  SetSize(withAnimation ? 0 : FIREBALL_UNIT);
  if (auto* particles = Object().GetComponent<ParticleSystem>()) particles->Play();
  if (!withAnimation) return;
  // The easing swells a little past full size before it settles.
  StartStageRoutine(Tween::Create(0, FIREBALL_UNIT, FIREBALL_TIME, 0, Easing::easeOutBack)
                        ->OnUpdate([self = Handle<FireBall>(this)](float size) {
                          if (self) self->SetSize(size);
                        })
                        ->ToRoutine());
}

// Lazy, so the starting point is where the ball is when the routine begins, not when Shoot is
// called. A hidden ball is first shown at full size.
Routine2Ptr FireBall::Shoot(const Vector3& dest, bool withStar) {
  return Routine2::Lazy([self = Handle<FireBall>(this), dest, withStar] {
    if (!self) return Routine2::Empty();
    if (!self->Object().ActiveSelf()) self->Show(false);
    const ObjectRef trail = BattleObjectPool::Get(PoolId::FBSubPool).New();
    if (trail) {
      // Hung under the ball, the trail moves along without steps of its own.
      BattleParticleUtils::PlaceUnder(*trail, self->Object());
      BattleParticleUtils::PlayParticle(*trail, false);
    }
    const auto fly = [self, begin = self->GetTransform().Position(), dest](float t) {
      if (self) self->Fly(t, begin, dest);
    };
    return Routine2::Serial(Tween::Create(0, 1, FIREBALL_TIME)->OnUpdate(fly)->ToRoutine(), Routine2::Func([=] {
                              if (self) self->Land(dest, withStar, trail);
                            }));
  });
}

// The sine is 0 at both ends, so the curve meets start and target exactly. Halfway the ball is 10
// aside on x and -10 on z, with size 9.
void FireBall::Fly(float t, const Vector3& begin, const Vector3& end) {
  const float bulge = std::sin(std::numbers::pi_v<float> * t) * FIREBALL_BULGE;
  GetTransform().SetPosition(Lerp(begin, end, t) + Vector3{bulge, 0, -bulge});
  SetSize(Lerp(MAX_SIZE, MIN_SIZE, t));
}

// The star has its own timed return, so it stays visible after the ball has gone. The trail is
// given back before the ball it hangs under.
void FireBall::Land(const Vector3& dest, bool withStar, const ObjectRef& trail) {
  SceneObjectPool& stars = BattleObjectPool::Get(PoolId::StarPool);
  if (SceneObject* star = withStar ? stars.New() : nullptr) {
    star->transform.SetPosition(dest + Vector3::Up());
    BattleParticleUtils::PlayParticle(*star, false);
    ReturnToPool::After(1.5f, *star, stars);
  }
  BattleObjectPool::Get(PoolId::FBSubPool).Return(trail.Get());
  BattleObjectPool::FBPool().Return(this);
}

// The destination is fixed at the call. The same routine is handed to SoulPresentation and started
// here.
void SpiritualPowerBoardEffectView::Show(Region, bool isPlayersTurn, int flipPower) {
  const Routine2Ptr flight =
      ToRoutine(FlyToCounter(&Object(), PlaceOfSoulCounter(isPlayersTurn), isPlayersTurn, flipPower));
  SoulPresentation::AddPowerTask(flight);
  StartStageRoutine(flight);
}

// Phase 0 is where the cosine peaks, so a cell that is enabled later starts from this brightness
// without a jump.
void TribeCellBlink::Reset() {
  t_ = 0;
  Shine(maxShiness);
  SetEnabled(false);
}

// Maps the cosine from -1..1 to 0..1 between the two limits. At speed 0.05 a full cycle takes
// about 126 frames, so its pace depends on the frame rate.
void TribeCellBlink::OnUpdate() {
  Shine(Lerp(minShiness, maxShiness, (std::cos(t_) + 1) / 2));
  t_ += speed;
}

void TribeCellBlink::Shine(float shininess) {
  if (auto* renderer = Object().GetComponent<Renderer>()) renderer->OwnMaterial().SetFloat("_Shininess", shininess);
}

}  // namespace game
