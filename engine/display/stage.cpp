/*
 * Keeps the list of living stages, steps and draws them, and passes pointer input into them. One
 * step moves the tweens first, then tells the objects of active stages about the new frame, then
 * advances the clips by whole frames. A pointer's place leads to one object, and from there Bubble
 * carries the event up through the parents. Drawing begins with the stage's own matrix, colour and
 * alpha. Listeners may change the display list while they are told, so objects are held by shared
 * pointers for as long as an event needs them.
 */
#include "engine/display/stage.h"

#include <algorithm>
#include <cmath>

#include "engine/base/crash_report.h"
#include "engine/display/tweener.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "engine/run/time.h"

namespace engine {

namespace {

// Never destroyed: stages that live as long as the program still sign off here.
std::vector<Stage*>& Stages() {
  static auto& stages = *new std::vector<Stage*>;
  return stages;
}

constexpr float CLIP_FRAMES_PER_SECOND = 60;

}  // namespace

Stage::Stage() {
  Stages().push_back(this);
}
Stage::~Stage() {
  std::erase(Stages(), this);
}

// The new focus is stored before either event goes out, so a listener that asks for it sees the
// new object. The object must be owned by a shared pointer. A focused object that has died counts
// as none.
void Stage::SetFocus(DisplayObject* object) {
  auto before = focus_.lock(), after = object ? object->shared_from_this() : nullptr;
  if (before == after) return;
  focus_ = after;
  if (before) before->dispatchEvent(Event(Event::FOCUS_OUT));
  // A listener may have moved the focus on.
  if (after && focus_.lock() == after) after->dispatchEvent(Event(Event::FOCUS_IN));
}

DisplayObject* Stage::GetObjectUnderPoint(float stageX, float stageY) {
  return visible ? Hit(matrix().Inverse() * Vector2{stageX, stageY}) : nullptr;
}

bool Bubble(DisplayObject& target, Event& event) {
  bool isHeard = false;
  event.target = &target;
  // Held fast: listeners take objects off the stage.
  std::shared_ptr<DisplayObject> object = target.shared_from_this(), kept = object;
  while (object && !event.isCancelled) {
    // The parent is looked up before the listeners run, so an object that one of them removes
    // still passes the event on to the parent it had.
    DisplayObject* above = object->parent();
    std::shared_ptr<DisplayObject> next = above ? above->shared_from_this() : nullptr;
    event.currentTarget = object.get();
    // The call stands before the "or": the other way round, ancestors would not be told once
    // somebody had listened.
    isHeard = object->dispatchEvent(event) || isHeard;
    object = next;
  }
  return isHeard;
}

bool Stage::PointerDown(float stageX, float stageY) {
  DisplayObject* hit = GetObjectUnderPoint(stageX, stageY);
  pressed_ = hit ? hit->weak_from_this() : std::weak_ptr<DisplayObject>();
  if (!hit) return false;
  Event event(Event::MOUSE_DOWN);
  event.stageX = stageX, event.stageY = stageY;
  Bubble(*hit, event);
  return true;
}

bool Stage::PointerUp(float stageX, float stageY) {
  auto pressed = pressed_.lock();
  // The press ends with any release, even one over nothing, so a later release cannot make a click
  // of it.
  pressed_.reset();
  DisplayObject* hit = GetObjectUnderPoint(stageX, stageY);
  if (!hit) return false;
  auto kept = hit->shared_from_this();
  for (std::string_view type : {Event::MOUSE_UP, Event::CLICK}) {
    // Pressing one object and releasing over another gives a mouse-up but no click. Each of the
    // two gets a fresh event, so cancelling the mouse-up does not cancel the click.
    if (type == Event::CLICK && pressed != kept) break;
    Event event(type);
    event.stageX = stageX, event.stageY = stageY;
    Bubble(*kept, event);
  }
  return true;
}

static void DrawStage(Stage& stage, Painter& painter, const Matrix& toPicture) {
  if (!stage.visible) return;
  DisplayObject::Look look{stage.colorTransform};
  look.tint.a *= std::clamp(stage.alpha, 0.0f, 1.0f);
  stage.Paint(painter, toPicture * stage.matrix(), look);
}

void Stage::Draw(Painter& painter) {
  DrawStage(*this, painter, {});
}

StageCamera::StageCamera() : stage(std::make_shared<Stage>()) {
  stage->isActive = false;  // until its object is active
}

void StageCamera::Draw(const View& view) {
  // The picture may be a smaller one than the screen that the stage is made for.
  const auto& target = view.camera.targetTexture;
  // The size the stage is laid out for: the camera's texture, else the game screen, else the
  // painter itself. With a painter 960 wide and a screen of 1920 the stage is drawn at scale 0.5.
  const int width = target ? target->Width() : HasGameScreen() ? GameScreen().Width() : view.painter.Width();
  const int height = target ? target->Height() : HasGameScreen() ? GameScreen().Height() : view.painter.Height();
  DrawStage(*stage, view.painter,
            Matrix::Scaled(static_cast<float>(view.painter.Width()) / static_cast<float>(width),
                           static_cast<float>(view.painter.Height()) / static_cast<float>(height)));
}

bool StageCamera::IsSeenBy(const Camera& camera) const {
  return &camera.Object() == &Object();
}

void StepDisplayLists(float seconds) {
  StepTweens(seconds);
  std::vector<std::shared_ptr<DisplayObject>> told;
  for (Stage* stage : Stages())
    if (stage->isActive) stage->Collect(Event::ENTER_FRAME, told);
  // The objects were gathered from the active stages beforehand, so listeners can add and remove
  // objects without disturbing this loop. An exception is reported and the next object still gets
  // its event.
  for (auto& object : told) {
    if (!object->stage()) continue;  // taken off meanwhile
    try {
      object->dispatchEvent(Event(Event::ENTER_FRAME));
    } catch (...) {
      ReportException(std::current_exception());
    }
  }
  static float owed = 0;
  // The debt is shared by the stages, and a long pause is cut to 30 frames, half a second.
  owed = std::min(owed + seconds * CLIP_FRAMES_PER_SECOND, 30.0f);
  // Slightly short frames must not make clips stutter.
  int frames = static_cast<int>(std::floor(owed + 0.05f));
  if (frames < 1) return;
  // May go slightly below zero: a step of 0.0163 seconds owes 0.978, counts as one frame and
  // leaves -0.022 for the next step to make up.
  owed -= static_cast<float>(frames);
  for (Stage* stage : Stages())
    if (stage->isActive) stage->Advance(frames);
}

Subscription RunDisplayLists(FrameLoop& loop) {
  return loop.On(FrameLoop::Stage::ANIMATE, [] { StepDisplayLists(GameTime().UnscaledDeltaTime()); });
}

}  // namespace engine
