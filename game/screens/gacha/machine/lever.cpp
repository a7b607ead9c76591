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
constexpr float WAY = 0.4f;           // of the finger, from up to down
constexpr float PULLED_BELOW = 0.2f;  // of the pan

float Blend(float from, float to, float share) {
  return from + (to - from) * share;
}

}  // namespace

void GachaMachineLever::SetupArm(SceneObject& lever, Camera& camera, GachaMotions& motions) {
  arm_ = &NodeAt(lever, "Arm");
  attention_ = &NodeAt(lever, "Attention");
  camera_ = &camera;
  motions_ = &motions;
  constexpr float RESTING = 0.15f;
  PlaceArm(RESTING);
  ShowHints(false);
}

void GachaMachineLever::PlaceArm(float pan) {
  armPan_ = pan;
  Vector3 place = arm_->transform.LocalPosition();
  place.y = Blend(DOWN_Y, UP_Y, pan);
  arm_->transform.SetLocalPosition(place);
  arm_->transform.SetLocalEuler({Blend(DOWN_ANGLE, UP_ANGLE, pan), 0, 0});
}

float GachaMachineLever::Pan() const {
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
  constexpr float OVERSHOOT = 1.14f;
  Task<> rising = motions_->Begin(std::max(seconds, 0.3f), EaseType::easeInQuad,
                                  [this, from = armPan_](float share) { PlaceArm(Blend(from, OVERSHOOT, share)); });
  co_await rising;
  Task<> settling =
      motions_->Begin(0.25f, EaseType::easeOutBounce, [this](float share) { PlaceArm(Blend(OVERSHOOT, 1, share)); });
  co_await settling;
  isReady_ = true;
  hintFrame_ = 0;
  if (!pullsItself_) co_return;
  Task<> sliding = SlideDown();
  co_await sliding;
}

bool GachaMachineLever::Takes(PointerEvent::Kind kind) const {
  using enum PointerEvent::Kind;
  return kind == DOWN || kind == UP || kind == POTENTIAL_DRAG || kind == BEGIN_DRAG || kind == DRAG || kind == END_DRAG;
}

void GachaMachineLever::OnPointer(const PointerEvent& event) {
  if (!isReady_ || pullsItself_) return;
  const float distance = std::abs(arm_->transform.Position().z - camera_->GetTransform().Position().z);
  const float height = camera_->ScreenToWorld({event.position.x, event.position.y, distance}).y;
  switch (event.kind) {
    case PointerEvent::Kind::DOWN:
      isTouched_ = true;
      panStart_ = height;
      panDistance_ = 0;
      ShowHints(false);
      break;
    case PointerEvent::Kind::DRAG:
      if (!isTouched_) return;
      panDistance_ = height - panStart_;
      PlaceArm(Pan());
      break;
    case PointerEvent::Kind::UP:
      if (!std::exchange(isTouched_, false)) return;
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
  ShowHints(false);
  Task<> sliding = motions_->Begin(std::max(0.5f * armPan_, 0.2f), EaseType::easeInQuad,
                                   [this, from = armPan_](float share) { PlaceArm(Blend(from, 0, share)); });
  co_await sliding;
  Pull();
}

void GachaMachineLever::Pull() {
  isReady_ = false;
  ShowHints(false);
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
  constexpr int FIRST = 20, CYCLE = 110;
  if (++hintFrame_ == FIRST) ShowHints(true);
  if (hintFrame_ < FIRST) return;
  const float phase = static_cast<float>((hintFrame_ - FIRST) % CYCLE) / static_cast<float>(CYCLE);
  constexpr float NOD = 0.16f, SHARE = 0.4f;
  PlaceArm(phase < SHARE ? 1 - NOD * std::sin(phase / SHARE * 3.14159f) : 1);
}

void GachaMachineLever::ShowHints(bool isShown) {
  attention_->SetActive(isShown);
  if (!isShown) hintFrame_ = 0;
}

}  // namespace game
