/*
 * Runs the vector stage from one shared State: Initialize takes the stage from a named camera and
 * builds the layer containers on it, and the other functions place, draw, measure and play
 * objects. Without a stage, StageRef and GetLayer give null and placing on STAGE does nothing.
 * Loading a picture from the web also needs the manager given to SetMaterialManager. Clip playing
 * and image loading are coroutines that span several frames, so they hold their arguments by
 * value.
 */
#include "game/base/view/swf_utils.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/draw/window.h"
#include "engine/run/scene.h"
#include "engine/run/time.h"
#include "game/base/view/camera_points.h"
#include "game/base/waiting/routine_host.h"

namespace game::SwfUtils {
namespace {

struct State {
  Handle<StageCamera> camera;
  std::shared_ptr<Stage> stage;
  std::vector<std::shared_ptr<DisplayObjectContainer>> layers;
  float fluidScale = 1;
  std::shared_ptr<IMaterialManager> materials;
};

State& Shared() {
  static State state;
  return state;
}

void SetInteraction(bool isOn) {
  if (auto& camera = Shared().camera) camera->mouseEnabled = camera->touchEnabled = isOn;
}

// How many clip frames pass in one frame of the program.
int ClipFrames() {
  // The division drops the remainder: a target rate of 30 gives 2, 45 gives 1. The inner limit
  // prevents a division by zero. The outer one keeps the step at 1 for rates above 60, since a
  // step of 0 would keep the playing loops on one frame forever.
  return std::max(1, 60 / std::max(1, GameTime().TargetFrameRate()));
}

std::string Label(const DisplayObject& object) {
  return object.name.empty() ? "(no name)" : object.name;
}

void Dump(const DisplayObject& object, const Describer& describe, std::size_t depth, std::string& text) {
  text += "\n" + std::string(2 * (depth + 1), ' ') + Label(object) + "<" + (describe ? describe(object) : "") + ">";
  if (auto* container = dynamic_cast<const DisplayObjectContainer*>(&object)) {
    for (auto& child : container->Children()) Dump(*child, describe, depth + 1, text);
  }
}

}  // namespace

void Initialize(std::string_view cameraName) {
  SceneObject* object = GameScenes().FindObject(cameraName.empty() ? CAMERA_FOR_SWF : cameraName);
  StageCamera* camera = object ? object->GetComponent<StageCamera>() : nullptr;
  // Raised before the shared state is touched, so a failed call leaves an earlier setup's stage
  // and layers in place.
  if (!camera) throw std::invalid_argument("No stage camera is named " + std::string(cameraName));
  camera->keyboardEnabled = camera->mouseOverEnabled = false;

  State& state = Shared();
  state.camera = camera;
  state.stage = camera->stage;
  // Clearing the stage and the list first lets a repeated call rebuild the layers instead of
  // stacking a second set.
  state.stage->RemoveAllChildren();
  state.layers.clear();
  // This order does two jobs: later containers stand in front, and each position in the list
  // equals the value of its Layer, which PlaceOnLayer uses as an index.
  for (Layer layer : {Layer::BACKGROUND, Layer::CONTENT, Layer::OVERLAY, Layer::STAGE}) {
    auto container = std::make_shared<DisplayObjectContainer>();
    container->name = EnumName(layer);
    state.layers.push_back(state.stage->AddChild(container));
  }
  // A screen 2048 wide gives 2, one 512 wide gives 0.5. The cast comes before the division to keep
  // the fraction.
  state.fluidScale = static_cast<float>(GameScreen().Width()) / 1024;
}

void SetMaterialManager(std::shared_ptr<IMaterialManager> manager) {
  Shared().materials = std::move(manager);
}

std::shared_ptr<Stage> StageRef() {
  return Shared().stage;
}

float fluidScale() {
  return Shared().fluidScale;
}

std::shared_ptr<DisplayObjectContainer> GetLayer(Layer layer) {
  auto& stage = Shared().stage;
  return stage ? std::dynamic_pointer_cast<DisplayObjectContainer>(stage->GetChildByName(EnumName(layer))) : nullptr;
}

void ClearAll() {
  if (auto& stage = Shared().stage) stage->RemoveAllChildren();
  StartInteraction();
  if (auto& materials = Shared().materials) materials->UnloadAllMaterials();
}

// Empties the containers but leaves them on the stage, whereas ClearAll takes the containers off
// as well.
void ClearAllLayers() {
  for (auto& layer : Shared().layers) layer->RemoveAllChildren();
}

void DisposeStage() {
  // The shared pointer is emptied first, so a second call finds nothing to do.
  if (auto stage = std::exchange(Shared().stage, nullptr)) stage->RemoveAllChildren();
}

void StartInteraction() {
  SetInteraction(true);
}
void StopInteraction() {
  SetInteraction(false);
}
bool CanInteraction() {
  // SetInteraction switches mouse and touch together, so the mouse flag answers for both.
  return Shared().camera && Shared().camera->mouseEnabled;
}

void PlaceOnLayer(const std::shared_ptr<DisplayObject>& object, bool isFluid, Layer layer) {
  State& state = Shared();
  // Replaces whatever scale the object had; it does not multiply it.
  if (isFluid) object->scaleX = object->scaleY = state.fluidScale;
  if (layer == Layer::STAGE) {
    if (state.stage) state.stage->AddChild(object);
  } else if (!state.layers.empty()) {
    state.layers.at(static_cast<std::size_t>(layer))->AddChild(object);
  }
}

// An object without a parent is left untouched, so a clip that stands nowhere is not stopped
// either.
void RemoveFromDisplayList(const std::shared_ptr<DisplayObject>& object) {
  if (!object || !object->parent()) return;
  if (auto* clip = dynamic_cast<MovieClip*>(object.get())) clip->Stop();
  object->RemoveFromParent();
}

void DrawMaterial(const std::shared_ptr<Material>& material, Sprite* canvas) {
  if (!canvas) return;
  // Cleared before the material is checked, so passing none wipes the canvas. DrawTexture keeps
  // the same order.
  canvas->graphics.Clear();
  if (!material || !material->MainTexture()) return;
  const Texture& texture = *material->MainTexture();
  canvas->graphics.DrawMaterial(material, {0, 0, 1, 1},
                                {0, 0, static_cast<float>(texture.Width()), static_cast<float>(texture.Height())});
}

void DrawTexture(const std::shared_ptr<Texture>& texture, Sprite* canvas) {
  if (!canvas) return;
  canvas->graphics.Clear();
  if (!texture) return;
  canvas->graphics.DrawTexture(texture, {0, 0, 1, 1},
                               {0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())});
}

void DrawExternalImage(std::string url, std::shared_ptr<DisplayObjectContainer> holder, float width, float height) {
  EngineUtils::StartAsyncRoutine(LoadImageThenDraw(std::move(url), std::move(holder), width, height));
}

Steps LoadImageThenDraw(std::string url, std::shared_ptr<DisplayObjectContainer> holder, float width, float height) {
  if (!Shared().materials) throw std::logic_error("Nobody loads materials.");
  Task<std::shared_ptr<Material>> loading = Shared().materials->LoadMaterialFromWebAsync(std::move(url));
  co_yield loading.Operation();
  // A failed load raises here, before the sprite is made, so the holder never gets an empty one.
  loading.Operation()->ThrowIfFailed();
  auto sprite = holder->AddChild(std::make_shared<Sprite>());
  Rectangle whole(0, 0, 1, 1), target(0, 0, width, height);
  sprite->graphics.DrawMaterial(*loading.Operation()->value, whole, target);
}

// Both frames count from 1 and the end is included; -1 stands for the clip's last frame. The start
// must lie before the end, so a clip with a single frame is refused.
Steps PlayOneShoot(std::shared_ptr<MovieClip> clip, int beginFrame, int endFrame) {
  if (endFrame == -1) endFrame = clip->totalFrames();
  if (beginFrame <= 0 || beginFrame >= endFrame || endFrame > clip->totalFrames()) {
    throw std::invalid_argument("invalid param");
  }
  co_yield NEXT_FRAME;
  for (int frame = beginFrame; frame <= endFrame; frame += ClipFrames()) {
    clip->gotoAndStop(frame);
    co_yield NEXT_FRAME;
  }
  // Steps larger than 1 can jump over the end: from 1 to 10 by 2 the loop shows 1, 3, 5, 7, 9, and
  // this line shows 10.
  clip->gotoAndStop(endFrame);
}

Steps PlayLoop(std::shared_ptr<MovieClip> clip) {
  // A clip without frames ends the routine; otherwise the inner loop would never yield and this
  // one would spin within a single frame.
  while (clip->totalFrames() > 0) {
    for (int frame = 1; frame <= clip->totalFrames(); frame += ClipFrames()) {
      clip->gotoAndStop(frame);
      co_yield NEXT_FRAME;
    }
  }
}

float GetActualWidth(const std::shared_ptr<DisplayObject>& object) {
  if (!object) return 0;
  // Read before the removal, which detaches the object; it is needed to put the object back.
  DisplayObjectContainer* parent = object->parent();
  // Sets both scales to 1 for measuring and keeps the old ones, which are restored before the
  // object returns to its parent.
  float scaleX = std::exchange(object->scaleX, 1), scaleY = std::exchange(object->scaleY, 1);
  RemoveFromDisplayList(object);
  float width = object->width();
  object->scaleX = scaleX;
  object->scaleY = scaleY;
  if (parent) parent->AddChild(object);
  return width;
}

// Dividing the present size by the present scale gives the size at scale 1, so the result does not
// depend on earlier fitting. For AUTO the smaller factor wins: a 100 by 150 object in a 300 by 300
// range gets min(2, 3) = 2, and both sides fit.
void FitToRange(const Rectangle& range, DisplayObject& object, FitType fitType) {
  Matrix whole = object.fullMatrix();
  float scale = 100;
  if (fitType != FitType::HEIGHT) scale = range.width / (object.width() / whole.ScaleX());
  if (fitType != FitType::WIDTH) scale = std::min(range.height / (object.height() / whole.ScaleY()), scale);
  object.scaleX = object.scaleY = scale;
}

void ForceInStageRect(DisplayObject& object) {
  Rectangle bounds = object.GetBounds(Shared().stage.get());
  float width = static_cast<float>(GameScreen().Width());
  if (bounds.x < 0) {
    object.x = 40;
  } else if (bounds.Right() > width) {
    // For an object centred on its x this leaves a gap of 10: on a screen 1000 wide, bounds 200
    // wide give x 890 and a right edge at 990.
    object.x = width - bounds.width * 0.5f - 10;
  }
}

Vector3 ScreenToWorld(Vector2 screen) {
  SceneObject* object = GameScenes().FindObject(CAMERA_FOR_SWF);
  return EngineUtils::ScreenToWorld(screen, object ? object->GetComponent<Camera>() : nullptr);
}

// Each call puts its own line before the text so far and hands it to the parent, so the root comes
// first, the object last, and the caller's text below them.
std::string DOTree(const DisplayObject& object, const std::string& text) {
  std::string line = Label(object) + "(" + NumberText(object.scaleX) + "," + NumberText(object.scaleY) + ")\n" + text;
  return object.parent() ? DOTree(*object.parent(), line) : line;
}

std::string DumpChildren(const DisplayObject& object, const Describer& describe) {
  std::string text = "------- DumpChildren --------";
  Dump(object, describe, 0, text);
  return text;
}

}  // namespace game::SwfUtils
