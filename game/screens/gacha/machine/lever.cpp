/*
 * Moves an arm between rest, up and pulled, by timed motions or by the finger. SetupArm comes
 * first; Rise then brings the arm up and sets isReady_, and while that is false, touches and hints
 * are ignored, so they can't disturb a motion. A drag becomes a distance, Pan turns it into a
 * share from 1 to 0, and PlaceArm sets height and angle from that. Both the finger and SlideDown
 * end in Pull, which completes pulled_ for whoever waits.
 */
#include "game/screens/gacha/machine/lever.h"

#include <algorithm>
#include <cmath>

#include "game/screens/gacha/motions.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

constexpr float UP_Y = 1.27f, DOWN_Y = 1.128518f, UP_ANGLE = 25, DOWN_ANGLE = -18;
constexpr float RESTING_Y = 1.15f, RESTING_ANGLE = -20;
constexpr int FIRST_HINT = 80, NEXT_HINT = 99, HINT_CYCLE = 110;  // frames; the first one comes sooner
constexpr float WAY = 0.4f;                                       // of the finger, from up to down
constexpr float PULLED_BELOW = 0.2f;                              // of the pan

float Blend(float from, float to, float share) {
  return from + (to - from) * share;
}

}  // namespace

void GachaMachineLever::SetupArm(SceneObject& lever, Camera& camera, GachaMotions& motions) {
  arm_ = &NodeAt(lever, "Arm");
  attention_ = &NodeAt(lever, "Attention");
  camera_ = &camera;
  motions_ = &motions;
  PlaceArm(RESTING_Y, RESTING_ANGLE);
  HideHints();
  // After HideHints, which sets it to 0. From 80 the first hint comes at the 20th frame that the
  // arm is ready, later ones at the 100th.
  hintFrame_ = FIRST_HINT;
}

void GachaMachineLever::PlaceArm(float height, float angle) {
  armAngle_ = angle;
  Vector3 place = arm_->transform.LocalPosition();
  place.y = height;
  arm_->transform.SetLocalPosition(place);
  arm_->transform.SetLocalEuler({angle, 0, 0});
}

void GachaMachineLever::PlaceArm(float pan) {
  PlaceArm(Blend(DOWN_Y, UP_Y, pan), Blend(DOWN_ANGLE, UP_ANGLE, pan));
}

Task<> GachaMachineLever::MoveArm(float height, float angle, float seconds, EaseType::Curve curve) {
  // The start is taken at the call, so the motion goes on from wherever a finger or a nod left the
  // arm.
  return motions_->Begin(
      seconds, curve, [this, fromY = arm_->transform.LocalPosition().y, from = armAngle_, height, angle](float share) {
        PlaceArm(Blend(fromY, height, share), Blend(from, angle, share));
      });
}

float GachaMachineLever::Pan() const {
  // 0.1 down gives 0.75; 0.4 or more gives 0, and a finger above its start stays at 1.
  return std::clamp((panDistance_ + WAY) / WAY, 0.0f, 1.0f);
}

Task<> GachaMachineLever::StartAttention() {
  constexpr float RISING = 0.7f;
  return Rise(RISING);
}

Task<> GachaMachineLever::Rise(float seconds) {
  isReady_ = false;
  panDistance_ = 0;
  AudioManager::PlayAudioEvent(SE::GACHA_TURN_ON);
  constexpr float OVERSHOOT = 0.02f;
  co_await MoveArm(UP_Y + OVERSHOOT, UP_ANGLE, std::max(seconds, 0.3f), EaseType::easeInQuad);
  co_await MoveArm(UP_Y, UP_ANGLE, 0.25f, EaseType::easeOutBounce);
  isReady_ = true;
  // PullByItself during the rise just leaves its flag, which is honoured here.
  if (!pullsItself_) co_return;
  co_await SlideDown();
}

bool GachaMachineLever::Takes(PointerEvent::Kind kind) const {
  using enum PointerEvent::Kind;
  return kind == DOWN || kind == UP || kind == POTENTIAL_DRAG || kind == BEGIN_DRAG || kind == DRAG || kind == END_DRAG;
}

void GachaMachineLever::OnPointer(const PointerEvent& event) {
  if (!isReady_ || pullsItself_) return;
  const float distance = std::abs(arm_->transform.Position().z - camera_->GetTransform().Position().z);
  // Projected to the depth of the arm, so that the way of the finger is measured in the same units
  // as WAY.
  const float height = camera_->ScreenToWorld({event.position.x, event.position.y, distance}).y;
  switch (event.kind) {
    case PointerEvent::Kind::DOWN:
      isTouched_ = true;
      panStart_ = height;
      panDistance_ = 0;
      HideHints();
      break;
    case PointerEvent::Kind::DRAG:
      // A finger that came down before the arm was ready has no valid panStart_.
      if (!isTouched_) return;
      panDistance_ = height - panStart_;
      PlaceArm(Pan());
      break;
    case PointerEvent::Kind::UP:
      if (!std::exchange(isTouched_, false)) return;
      // Reached when the finger ends more than 0.32 below its start. From less the arm rises
      // again, in a time that fits the way left; a plain tap moves nothing.
      if (Pan() < PULLED_BELOW)
        Pull();
      else if (panDistance_ != 0)
        moving_ = Rise((1 - Pan()) * 0.7f);
      break;
    default:
      break;
  }
}

void GachaMachineLever::PullByItself() {
  if (!std::exchange(pullsItself_, true) && isReady_) moving_ = SlideDown();
}

Task<> GachaMachineLever::SlideDown() {
  isReady_ = false;
  HideHints();
  // Half a second from the top, less from farther down, but at least 0.2.
  co_await MoveArm(DOWN_Y, DOWN_ANGLE, std::max(0.5f * Pan(), 0.2f), EaseType::easeInQuad);
  Pull();
}

void GachaMachineLever::Pull() {
  isReady_ = false;
  HideHints();
  PlaceArm(0);
  AudioManager::PlayAudioEvent(SE::GACHA_TURN_ON);
  AudioManager::PlayAudioEvent(SE::GACHA_ENV_LEVER);
  const Handle<Camera> camera = camera_;
  const Vector3 resting = camera->GetTransform().Position();
  static_cast<void>(motions_->Begin(0.2f, EaseType::easeOutBounce, [camera, resting](float share) {
    constexpr float JOLT = 0.03f;
    if (camera) camera->GetTransform().SetPosition(resting + Vector3{0, JOLT * (1 - share), 0});
  }));
  pulled_.SetResult();
}

// Three arrows, one after the other, while nobody touches the lever; the arm nods to them.
void GachaMachineLever::OnUpdate() {
  if (!isReady_ || isTouched_) return;
  if (++hintFrame_ <= NEXT_HINT) return;
  attention_->SetActive(true);
  const float phase = static_cast<float>((hintFrame_ - NEXT_HINT) % HINT_CYCLE) / static_cast<float>(HINT_CYCLE);
  constexpr float NOD = 0.16f, SHARE = 0.4f;
  // It dips to 0.84 at a phase of 0.2 and is up again from 0.4 until the next round.
  PlaceArm(phase < SHARE ? 1 - NOD * std::sin(phase / SHARE * 3.14159f) : 1);
}

void GachaMachineLever::HideHints() {
  attention_->SetActive(false);
  hintFrame_ = 0;
}

}  // namespace game
