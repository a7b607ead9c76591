#include "tools/drive/sight.h"

#include <algorithm>
#include <ranges>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/display/stage.h"
#include "engine/draw/text_reader.h"
#include "game/ui/widgets/input/pointer_events.h"

namespace drive {

using namespace engine;

namespace {

Rectangle WholeScreen() {
  return {0, 0, static_cast<float>(GameScreen().Width()), static_cast<float>(GameScreen().Height())};
}

// Notes the texts of a frame, and forgets those that a background or a dialog's shade is painted over.
class Reader final : public Painter, public TextReader {
 public:
  explicit Reader(std::vector<Sight::Text>& texts) : texts_(texts) { SetClip(WholeScreen()); }
  int Width() const override { return GameScreen().Width(); }
  int Height() const override { return GameScreen().Height(); }
  void Clear(const Color&) override { Cover(clip_); }

  void Draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t>, Blend blend) override {
    if (vertices.empty() || blend != Blend::NORMAL) return;
    const auto [left, right] = std::ranges::minmax(vertices, {}, &Vertex::x);
    const auto [top, bottom] = std::ranges::minmax(vertices, {}, &Vertex::y);
    const Rectangle area = Intersection({left.x, top.y, right.x - left.x, bottom.y - top.y}, clip_);
    if (area.width < Width() * 0.9f || area.height < Height() * 0.6f) return;
    const auto isDense = [](const Vertex& vertex) { return vertex.tint >> 24 >= DENSE * 255; };
    if (!std::ranges::any_of(vertices, isDense)) return;
    if (!texture || texture->GetPixel(texture->Width() / 2, texture->Height() / 2).a >= DENSE) Cover(area);
  }

  void Read(std::string words, const Rectangle& pixels, float alpha) override {
    const Rectangle area = Intersection(pixels, clip_);
    if (alpha < DENSE || area.IsEmpty() || area.height < pixels.height / 2) return;
    // A rim or a shadow is the same text once more.
    if (!texts_.empty() && texts_.back().words == words && texts_.back().area.Contains(MiddleOf(area)))
      texts_.pop_back();
    texts_.push_back({std::move(words), area});
  }

 private:
  static constexpr float DENSE = 0.3f;
  void Cover(const Rectangle& area) {
    std::erase_if(texts_, [&](const Sight::Text& text) { return area.Contains(MiddleOf(text.area)); });
  }
  std::vector<Sight::Text>& texts_;
};

bool IsControl(const SceneObject& object) {
  return std::ranges::any_of(object.Components(), [](const Component* component) {
    const auto* receiver = dynamic_cast<const PointerReceiver*>(component);
    const auto* control = dynamic_cast<const engine::Control*>(component);
    return receiver && component->IsActiveAndEnabled() && (!control || control->interactable) &&
           (receiver->Takes(PointerEvent::Kind::CLICK) || receiver->Takes(PointerEvent::Kind::DOWN));
  });
}

bool IsControl(const DisplayObject& object) {
  const auto* trigger = game::DisplayObjectEventTrigger::GetActiveTrigger(object);
  return (trigger && trigger->Takes(PointerEvent::Kind::CLICK)) || object.hasEventListener(Event::CLICK) ||
         object.hasEventListener(Event::MOUSE_DOWN);
}

// The control that a touch there would go to; null when nothing is there, or something that only shields.
const void* ControlAt(Vector2 place) {
  const std::vector<Camera*> cameras = Camera::All();
  for (Camera* camera : cameras | std::views::reverse) {
    if (const CanvasElement* hit = CanvasPointers::Hit(*camera, {place.x, GameScreen().Height() - place.y})) {
      const SceneObject* object = &hit->Object();
      while (object && !IsControl(*object)) object = object->Parent();
      return object;
    }
    const auto* owner = camera->Object().GetComponent<StageCamera>();
    if (!owner || !owner->touchEnabled) continue;
    if (const DisplayObject* object = owner->stage->GetObjectUnderPoint(place.x, place.y)) {
      while (object && !IsControl(*object)) object = object->parent();
      return object;
    }
  }
  return nullptr;
}

void AddIfReachable(std::vector<Sight::Control>& controls, const void* identity, const std::string& name,
                    Rectangle area) {
  area = Intersection(area, WholeScreen());
  if (area.IsEmpty() || std::ranges::count(controls, identity, &Sight::Control::identity)) return;
  for (Vector2 share : {Vector2{0.5f, 0.5f}, {0.5f, 0.15f}, {0.5f, 0.85f}, {0.15f, 0.5f}, {0.85f, 0.5f}}) {
    const Vector2 place{std::round(area.x + area.width * share.x), std::round(area.y + area.height * share.y)};
    if (ControlAt(place) == identity) return controls.push_back({identity, name, area, place});
  }
}

void Gather(SceneObject& object, const Camera& camera, const std::string* name, std::vector<Sight::Control>& controls) {
  if (!object.ActiveSelf()) return;
  auto* rect = !name || *name == object.name ? object.GetComponent<CanvasRect>() : nullptr;
  if (rect && IsControl(object)) {
    AddIfReachable(controls, &object, object.name, rect->ScreenArea(camera));
  }
  for (SceneObject* child : object.Children()) Gather(*child, camera, name, controls);
}

void Gather(const DisplayObject& object, const std::string* name, std::vector<Sight::Control>& controls) {
  if (!object.visible) return;
  if ((!name || *name == object.name) && IsControl(object))
    AddIfReachable(controls, &object, object.name, object.GetBounds(object.stage()));
  if (const auto* container = dynamic_cast<const DisplayObjectContainer*>(&object)) {
    for (const auto& child : container->Children()) Gather(*child, name, controls);
  }
}

// Without a name: all.
std::vector<Sight::Control> ControlsNamed(const std::string* name) {
  std::vector<Sight::Control> controls;
  for (Camera* camera : Camera::All()) {
    for (Renderer* renderer : RenderersSeenBy(*camera)) {
      const auto* canvas = dynamic_cast<Canvas*>(renderer);
      if (canvas && canvas->billboardUnit == 0) Gather(renderer->Object(), *camera, name, controls);
      if (const auto* owner = dynamic_cast<StageCamera*>(renderer)) Gather(*owner->stage, name, controls);
    }
  }
  return controls;
}

}  // namespace

Vector2 MiddleOf(const Rectangle& area) {
  return {std::round(area.x + area.width / 2), std::round(area.y + area.height / 2)};
}

const std::vector<Sight::Text>& Sight::Texts() const {
  if (!texts_) {
    Reader reader(texts_.emplace());
    DrawCameras(reader);
  }
  return *texts_;
}

const std::vector<Sight::Control>& Sight::Controls() const {
  if (!controls_) controls_ = ControlsNamed(nullptr);
  return *controls_;
}

bool Sight::Shows(const std::string& words) const {
  return std::ranges::any_of(Texts(), [&](const Text& text) { return Contains(text.words, words); }) ||
         !ControlsNamed(&words).empty();
}

std::vector<Vector2> Sight::Find(const std::string& words) const {
  std::vector<Vector2> places;
  const auto addTexts = [&](bool isWhole) {
    std::vector<const void*> found;
    for (const Text& text : Texts()) {
      if (isWhole ? text.words != words : !Contains(text.words, words)) continue;
      const void* control = ControlAt(MiddleOf(text.area));
      if (!control || std::ranges::count(found, control)) continue;
      found.push_back(control);
      places.push_back(MiddleOf(text.area));
    }
  };
  addTexts(true);
  if (places.empty()) {
    for (const Control& control : ControlsNamed(&words)) places.push_back(control.place);
  }
  if (places.empty()) addTexts(false);
  std::ranges::sort(places, {}, [](Vector2 place) { return std::pair(place.y, place.x); });
  return places;
}

std::string Sight::Describe() const {
  std::string lines, loose;
  std::map<const void*, std::string> labels;
  for (const Text& text : Texts()) {
    const void* control = ControlAt(MiddleOf(text.area));
    (std::ranges::count(Controls(), control, &Control::identity) ? labels[control] : loose) +=
        " \"" + text.words + "\"";
  }
  for (const Control& control : Controls()) {
    lines += Format("  [{0}] at {1} {2}{3}\n",
                    {control.name, NumberText(control.place.x), NumberText(control.place.y), labels[control.identity]});
  }
  return "  texts:" + loose + "\n" + lines;
}

}  // namespace drive
