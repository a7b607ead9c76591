/*
 * Shows a piece leaving its cell: a warning, a burst, a trail to its goal and, for the swaps, a
 * burst on arrival. Initialize loads a template and hides it; Play and SendTrail then build steps
 * that clone named parts of it onto cells through Copy. The delays between the stages come from
 * settings_, while the flight itself runs in TrailDisplay, outside the routine. Steps hold the
 * display by shared pointer, so it must be owned by one, and cells by ObjectRef, so a cell that is
 * gone by then shows nothing.
 */
#include "game/stage/hud/swap_displays.h"

#include "engine/draw/camera.h"
#include "engine/run/time.h"
#include "game/services/assets/sounds.h"
#include "game/stage/hud/hud_view.h"
#include "game/stage/pools/board_effects.h"
#include "game/stage/pools/particles.h"
#include "game/stage/sequence/effect_components.h"
#include "game/stage/sequence/routines.h"

namespace game {
namespace {

constexpr float PART_LIFE = 2.5f;  // seconds

// Flies its object to a place, swinging aside, and destroys it a while later.
class TrailDisplay : public Component {
 public:
  TrailDisplay(EscapeParamSettings settings, const Vector3& start, const Vector3& target)
      : settings_(std::move(settings)), start_(start), target_(target) {}

 private:
  void OnUpdate() override {
    time_ += GameTime().DeltaTime();
    // With a duration of 0.2 s, t is 0.25 after 0.05 s. The cap keeps a long frame from carrying
    // the trail past its target.
    const float t = std::min(time_ / settings_.duration, 1.0f);
    // The direction of flight, turned by a right angle about the vertical axis.
    const Vector3 aside = Quaternion::FromEuler({0, 90, 0}) * Normalized(target_ - start_);
    GetTransform().SetPosition(Lerp(start_, target_, t) + aside * (settings_.curve.At(t) * settings_.waveSize));
    if (t < 1) return;
    // Disabled first, so that no further update asks for the destruction again while the object
    // lingers for destroyDelay.
    SetEnabled(false);
    Object().Destroy(settings_.destroyDelay);
  }

  EscapeParamSettings settings_;
  Vector3 start_, target_;
  float time_ = 0;
};

// The object is tested when the step runs, since it may have been destroyed after the routine was
// built; then nothing is switched.
Routine2Ptr Switch(const ObjectRef& object, bool isActive) {
  return Routine2::Func([object, isActive] {
    if (object) object->SetActive(isActive);
  });
}

Routine2Ptr TrailSounds() {
  return Routine2::Serial(PlaySound(SE::SWAP_TRAIL_END), PlaySound(SE::PIECE_PLACE));
}

// Fields not set here keep the defaults of EscapeParamSettings. The burst comes 0.7 s after the
// exclamation stage, and the trail flies for 0.2 s.
EscapeParamSettings BounceSettings() {
  EscapeParamSettings settings;
  settings.durationFromShowUp = 0.7f;
  settings.durationToShowUp = 0.12f;
  settings.exclamationIconPosition = {0, 1.4f, 0};
  settings.trailFXStartPosition = {0, 1.5f, 0};
  settings.duration = 0.2f;
  settings.curve = {{{0, 0, 0.075f, 0.075f}, {1, 1, 0.038f, 0.038f}}};
  return settings;
}

}  // namespace

// The callback holds the display by shared pointer, which keeps it alive through the loading.
// Destroy drops the template of an earlier call before the new one is stored.
Routine2Ptr AbstractSwapDisplay::Initialize() {
  return Routine2::Serial(CreateBattleParticle(templateName_,
                                               [self = shared_from_this()](SceneObject& parts) {
                                                 self->Destroy();
                                                 parts.SetActive(false);
                                                 self->skillparticle_ = &parts;
                                               }),
                          Routine2::WaitOneFrame());
}

// The reference is emptied before the object is destroyed, so a second call, such as the
// destructor's after an explicit one, does nothing.
void AbstractSwapDisplay::Destroy() {
  if (skillparticle_) std::exchange(skillparticle_, nullptr)->Destroy();
}

// Looks through the cell's direct children that have a ParticleSynchronizer and gives the first
// match for fxName, or null.
SceneObject* AbstractSwapDisplay::FindIcon(const SceneObject& cell, std::string_view fxName) {
  for (const SceneObject* effect : cell.Children()) {
    if (SceneObject* icon = effect->GetComponent<ParticleSynchronizer>() ? effect->Find(fxName) : nullptr) return icon;
  }
  return nullptr;
}

// Null if the template is not there, lacks the part, or the cell is gone; Play and SendTrail test
// for that. The caller has to see to the clone's end.
SceneObject* AbstractSwapDisplay::Copy(const std::string& part, const ObjectRef& cell, const Vector3& position) const {
  const SceneObject* original = skillparticle_ && cell ? skillparticle_->Find(part) : nullptr;
  if (!original) return nullptr;
  SceneObject& copy = original->Clone();
  BattleParticleUtils::PlaceUnder(copy, *cell, position);
  BattleParticleUtils::PlayParticle(copy, false);
  return &copy;
}

Routine2Ptr AbstractSwapDisplay::Play(std::string part, SceneObject& cell, const Vector3& position) {
  return Routine2::Func([self = shared_from_this(), part, cell = ObjectRef(&cell), position] {
    if (SceneObject* effect = self->Copy(part, cell, position)) effect->Destroy(PART_LIFE);
  });
}

Routine2Ptr AbstractSwapDisplay::SendTrail(std::string part, SceneObject& cell,
                                           std::function<Vector3(const Vector3& start)> target) {
  return Routine2::Func([self = shared_from_this(), part, cell = ObjectRef(&cell), target] {
    // The clone is placed first, because both ends of the flight are worked out from its world
    // position there. TrailDisplay destroys it later, so PART_LIFE is not used.
    SceneObject* trail = self->Copy(part, cell, self->settings_.trailFXStartPosition);
    if (trail)
      trail->AddComponent<TrailDisplay>(self->settings_, trail->transform.Position(),
                                        target(trail->transform.Position()));
  });
}

Routine2Ptr AbstractSwapDisplay::ClearCells(std::vector<Location> locations) {
  return Routine2::Func([locations] {
    for (const Location& location : locations) BoardEffects::Instance().RemoveBoardEffect(location);
  });
}

// The piece's own icon gives way to the exclamation mark. Where there is a cell to go to, the
// callers switch it on again in their last stage.
Routine2Ptr ISwapDisplay::Warn(SceneObject& cell, const ObjectRef& skillIcon) {
  return Routine2::Serial(Play("icon_Exclamation", cell, settings_.exclamationIconPosition), Switch(skillIcon, false),
                          PlaySound(SE::SWAP_EXCLAMATION));
}

// The trail flies level: x and z come from the goal, y from the start. From (0, 1.5, 0) to a cell
// at (3, 0, 2) it ends at (3, 1.5, 2). The goal's position is read while the routine is built.
Routine2Ptr ISwapDisplay::SendTrailTo(std::string part, SceneObject& from, SceneObject& to) {
  return SendTrail(std::move(part), from, [end = to.transform.Position()](const Vector3& start) {
    return Vector3{end.x, start.y, end.z};
  });
}

Routine2Ptr EscapeDisplay::ShowExclamationMark(Location fromLocation, SceneObject& fromCell, Location toLocation,
                                               SceneObject* toCell) {
  // Found before any step runs and kept as an ObjectRef, so the last Switch does nothing if the
  // icon has been destroyed meanwhile.
  const ObjectRef icon = FindIcon(fromCell, "Icon_ESC");
  if (!toCell) return Warn(fromCell, icon);
  return Routine2::Serial(
      Warn(fromCell, icon),
      Routine2::Then(DurationFromShowUp(), ClearCells({fromLocation, toLocation}),
                     Play("ESC_FX_Blue", fromCell, settings_.fromShowUpFXPosition), PlaySound(SE::SWAP_TRAIL_START)),
      Routine2::Then(DurationStartTrail(), SendTrailTo("ESC_TRAIL_Blue", fromCell, *toCell), TrailSounds()),
      Routine2::Then(DurationToShowUp(), Play("ESC_FX_Blue", *toCell, settings_.toShowUpFXPosition),
                     Switch(icon, true)));
}

Routine2Ptr ScapeGoatDisplay::ShowExclamationMark(Location fromLocation, SceneObject& fromCell, Location toLocation,
                                                  SceneObject* toCell) {
  const ObjectRef icon = FindIcon(fromCell, "Icon_SG");
  if (!toCell) return Warn(fromCell, icon);
  // Called while the routine is built, not later. Its first cell gets the blue burst; on arrival
  // the cells are passed the other way round, as blue has flown to toCell and red to fromCell.
  const auto showUp = [this](SceneObject& blue, SceneObject& red) {
    return Routine2::Serial(Play("SG_FX_Blue", blue, settings_.toShowUpFXPosition),
                            Play("SG_FX_Red", red, settings_.toShowUpFXPosition));
  };
  return Routine2::Serial(Warn(fromCell, icon),
                          Routine2::Then(DurationFromShowUp(), ClearCells({fromLocation, toLocation}),
                                         showUp(fromCell, *toCell), PlaySound(SE::SWAP_TRAIL_START)),
                          Routine2::Then(DurationStartTrail(), SendTrailTo("SG_TRAIL_Blue", fromCell, *toCell),
                                         SendTrailTo("SG_TRAIL_Red", *toCell, fromCell), TrailSounds()),
                          Routine2::Then(DurationToShowUp(), showUp(*toCell, fromCell), Switch(icon, true)));
}

BounceDisplay::BounceDisplay() : AbstractSwapDisplay("BOC_FX", BounceSettings()) {}

// The trail stays in the world, and flies to where the slot is seen.
Routine2Ptr BounceDisplay::ShowBounceFx(Location fromLocation, SceneObject& fromCell, SceneObject& toSlot) {
  // Worked out when the trail starts, as the slot may have moved by then. The slot's y is flipped
  // against the camera's pixel height, 200 of 1080 becoming 880, and the start's depth is kept, so
  // the trail ends as deep in the view as it began. Without a slot or a camera the goal is the
  // start itself.
  const auto behindSlot = [slot = ObjectRef(&toSlot)](const Vector3& start) {
    const Camera* camera = Camera::Main();
    if (!slot || !camera) return start;
    const Vector2 screen = ScreenPointOf(*slot);
    return camera->ScreenToWorld(
        {screen.x, static_cast<float>(camera->PixelHeight()) - screen.y, camera->WorldToScreen(start).z});
  };
  // Here the cell is cleared before the exclamation, not after it as in the swaps. The slot gets
  // no burst; a plain wait stands in its place.
  return Routine2::Serial(
      ClearCells({fromLocation}), Play("icon_Bounce", fromCell, settings_.exclamationIconPosition),
      PlaySound(SE::SWAP_EXCLAMATION),
      Routine2::Then(DurationFromShowUp(), Play("ESC_FX_Red", fromCell, settings_.fromShowUpFXPosition),
                     PlaySound(SE::SWAP_TRAIL_START)),
      Routine2::Then(DurationStartTrail(), SendTrail("ESC_TRAIL_Red", fromCell, behindSlot), TrailSounds()),
      Routine2::Wait(DurationToShowUp()));
}

}  // namespace game
