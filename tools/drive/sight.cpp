/*
 * Answers what a player could read and press on the current frame by drawing the cameras again
 * into painters that keep texts and areas instead of pixels. Reader yields the texts left after
 * everything painted later, while CoverFinder keeps sample points on each text to tell how much of
 * it is hidden. Layers goes through the touchable layers from the top down to find the control at
 * a point, and controls are compared by address. The Sight methods combine the three: they tie
 * texts to controls, look up places to press, and report texts that are covered or too faint.
 * Pixel coordinates run from the top downwards, so canvas hits and picture rows are flipped where
 * they are used.
 */
#include "tools/drive/sight.h"

#include <algorithm>
#include <array>
#include <cmath>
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

// How much a triangle hides of what is behind that point: 0 outside of it.
float DensityAt(const Texture* texture, const Vertex (&corners)[3], Vector2 point) {
  // Barycentric shares decide whether the point is inside. With corners (0,0), (10,0), (0,10) and
  // the point (2,3), whole is 100, toB 0.2 and toC 0.3; their sum of 0.5 is below 1, so it is
  // inside. Dividing by the signed area makes either winding work.
  const auto& [a, b, c] = corners;
  const float whole = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
  // A triangle without area covers nothing, and would divide by zero below.
  if (whole == 0) return 0;
  const float toB = ((point.x - a.x) * (c.y - a.y) - (c.x - a.x) * (point.y - a.y)) / whole;
  const float toC = ((b.x - a.x) * (point.y - a.y) - (point.x - a.x) * (b.y - a.y)) / whole;
  if (toB < 0 || toC < 0 || toB + toC > 1) return 0;
  // The top byte of the tint is its alpha. The first corner speaks for the whole triangle, so a
  // fade between corners is not followed.
  const float alpha = (a.tint >> 24) / 255.0f;
  if (!texture) return alpha;
  const float u = a.u + toB * (b.u - a.u) + toC * (c.u - a.u), v = a.v + toB * (b.v - a.v) + toC * (c.v - a.v);
  // The nearest texel is read without blending. A coordinate of exactly 1 would land one past the
  // edge, hence the clamp.
  const int x = static_cast<int>(u * texture->Width()), y = static_cast<int>(v * texture->Height());
  return alpha * texture->GetPixel(std::clamp(x, 0, texture->Width() - 1), std::clamp(y, 0, texture->Height() - 1)).a;
}

// Notes the texts of a frame, and forgets those that a background, a dialog's shade or a bar is painted over.
class Reader final : public Painter, public TextReader {
 public:
  // The texts go straight into the caller's vector, which must outlive the reader. The clip starts
  // as the whole screen, since every area below is cut to it.
  explicit Reader(std::vector<Sight::Text>& texts) : texts_(texts) { SetClip(WholeScreen()); }
  int Width() const override { return GameScreen().Width(); }
  int Height() const override { return GameScreen().Height(); }
  void Clear(const Color&) override { Cover(clip_); }
  // Uses the same width limit as Draw, which ignores narrower shapes anyway.
  bool Sees(const Rectangle& pixels) const override { return Intersection(pixels, clip_).width >= Width() * BROAD; }

  void Draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> triangles,
            Blend blend) override {
    // Other blend modes are taken as not hiding what is below them.
    if (vertices.empty() || blend != Blend::NORMAL) return;
    const auto [left, right] = std::ranges::minmax(vertices, {}, &Vertex::x);
    const auto [top, bottom] = std::ranges::minmax(vertices, {}, &Vertex::y);
    const Rectangle area = Intersection({left.x, top.y, right.x - left.x, bottom.y - top.y}, clip_);
    // Shapes narrower than 90% of the screen hide nothing here; CoverFinder is the one that looks
    // at small covers. On a screen 1000 pixels wide the limit is 900.
    if (area.width < Width() * BROAD) return;
    // Below 60% of the screen's height it counts as a bar and is tested triangle by triangle; a
    // taller shape is judged as a whole.
    if (area.height < Height() * 0.6f) return CoverWithBar(texture, vertices, triangles);
    // 0.3 of 255 is 76.5, so an alpha of 77 is the first that counts as dense.
    const auto isDense = [](const Vertex& vertex) { return vertex.tint >> 24 >= DENSE * 255; };
    if (!std::ranges::any_of(vertices, isDense)) return;
    // The middle pixel stands for the whole texture, which spares testing each text against each
    // triangle.
    if (!texture || texture->GetPixel(texture->Width() / 2, texture->Height() / 2).a >= DENSE) Cover(area);
  }

  void Read(std::string words, const Rectangle& pixels, const Color& color) override {
    const Rectangle area = Intersection(pixels, clip_);
    // Text that is nearly transparent, or of which less than half the height is left inside the
    // clip, is not noted.
    if (color.a < DENSE || area.IsEmpty() || area.height < pixels.height / 2) return;
    // A rim or a shadow is the same text once more.
    if (!texts_.empty() && texts_.back().words == words && texts_.back().area.Contains(MiddleOf(area)))
      texts_.pop_back();
    // The visible part is stored, not the full area, so that its middle is a point that can be
    // touched.
    texts_.push_back({std::move(words), area});
  }

 private:
  static constexpr float DENSE = 0.3f, BROAD = 0.9f;
  void Cover(const Rectangle& area) {
    // Called while the frame is being drawn, so it removes earlier texts and leaves those drawn
    // later on top of the cover.
    std::erase_if(texts_, [&](const Sight::Text& text) { return area.Contains(MiddleOf(text.area)); });
  }
  // What is scrolled under a bar is not there for a finger, either.
  void CoverWithBar(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> triangles) {
    // Far stricter than DENSE: text below a half-transparent bar is still noted. Each triangle is
    // judged alone, so two faint ones do not add up.
    constexpr float OPAQUE = 0.9f;
    std::erase_if(texts_, [&](const Sight::Text& text) {
      const Vector2 middle = MiddleOf(text.area);
      for (std::size_t i = 0; clip_.Contains(middle) && i + 2 < triangles.size(); i += 3) {
        const Vertex corners[] = {vertices[triangles[i]], vertices[triangles[i + 1]], vertices[triangles[i + 2]]};
        if (DensityAt(texture, corners, middle) >= OPAQUE) return true;
      }
      return false;
    });
  }
  std::vector<Sight::Text>& texts_;
};

// The numbers of the vector screens are drawn sign by sign.
void JoinSigns(std::vector<Sight::Text>& texts) {
  // Merges a one-byte text into the one before it when that also ended a run of single signs. A
  // sign outside ASCII takes several bytes in UTF-8 and so is never joined.
  std::vector<Sight::Text> joined;
  bool isInNumber = false;
  for (Sight::Text& text : texts) {
    const bool isSign = text.words.size() == 1;
    // When isInNumber is set, the previous round has pushed or extended an entry, so back()
    // exists.
    Sight::Text* last = isSign && isInNumber ? &joined.back() : nullptr;
    const Vector2 middle = MiddleOf(text.area);
    // The tops must be within 2 pixels, and the sign must follow closely on the right. If the last
    // area ends at 110 and the next sign starts at 112, 10 wide and 20 high, its middle 117 is
    // beyond 105 and 112 is before 120, so they join.
    if (last && std::abs(last->area.y - text.area.y) < 2 && middle.x > last->area.Right() - text.area.width / 2 &&
        text.area.x < last->area.Right() + text.area.height / 2) {
      last->words += text.words;
      // The width is measured from the first sign to the right edge of the new one, so gaps are
      // included.
      last->area.width = text.area.Right() - last->area.x;
    } else {
      joined.push_back(std::move(text));
    }
    isInNumber = isSign;
  }
  texts = std::move(joined);
}

// One active component that takes a click or a press is enough. A Control that is not interactable
// does not count, though it may still shield what lies below it.
bool IsControl(const SceneObject& object) {
  return std::ranges::any_of(object.Components(), [](const Component* component) {
    const auto* receiver = dynamic_cast<const PointerReceiver*>(component);
    if (!receiver) return false;
    const auto* control = dynamic_cast<const engine::Control*>(component);
    return component->IsActiveAndEnabled() && (!control || control->interactable) &&
           (receiver->Takes(PointerEvent::Kind::CLICK) || receiver->Takes(PointerEvent::Kind::DOWN));
  });
}

// Either an active trigger that takes clicks or a mouse listener on the object itself makes it a
// control; listeners on its parents are found by the climb in ControlAt.
bool IsControl(const DisplayObject& object) {
  const auto* trigger = game::DisplayObjectEventTrigger::GetActiveTrigger(object);
  return (trigger && trigger->Takes(PointerEvent::Kind::CLICK)) || object.hasEventListener(Event::CLICK) ||
         object.hasEventListener(Event::MOUSE_DOWN);
}

// What takes touches, in the order in which it is drawn.
class Layers {
 public:
  Layers() {
    for (Camera* camera : Camera::All()) {
      // A camera's stage goes in before its canvases, so the backward walk in ControlAt asks the
      // canvases first.
      if (auto* owner = camera->Object().GetComponent<StageCamera>(); owner && owner->touchEnabled)
        layers_.push_back({camera, nullptr, owner});
      for (Canvas* canvas : CanvasesSeenBy(*camera)) layers_.push_back({camera, canvas, nullptr});
    }
  }

  // The control that a touch there would go to; null when nothing is there, or something that only shields.
  const void* ControlAt(Vector2 place) const {
    // Drawn last means touched first, so the walk is backwards and the first layer that is hit
    // decides.
    for (const auto& [camera, canvas, owner] : layers_ | std::views::reverse) {
      if (owner) {
        const DisplayObject* object = owner->stage->GetObjectUnderPoint(place.x, place.y);
        if (!object) continue;
        while (object && !IsControl(*object)) object = object->parent();
        // This may be null after the climb: something was hit, but neither it nor a parent is a
        // control. The search must not go on to lower layers then, because the touch is swallowed
        // here.
        return object;
      }
      // Canvases count y from the bottom, so the place is flipped for them.
      if (const CanvasElement* hit = canvas->Hit({place.x, GameScreen().Height() - place.y})) {
        const SceneObject* object = &hit->Object();
        while (object && !IsControl(*object)) object = object->Parent();
        return object;
      }
    }
    return nullptr;
  }

  // Without a name: all.
  std::vector<Sight::Control> Controls(const std::string* name) const {
    // Goes forward through the layers, so the result is in drawing order, parents before their
    // children.
    Search search{name};
    for (const auto& [camera, canvas, owner] : layers_) {
      if (owner) Gather(*owner->stage, search);
      // Canvases with a billboardUnit are left out of the list, though ControlAt can still return
      // their controls.
      if (canvas && canvas->billboardUnit == 0) Gather(canvas->Object(), *camera, search);
    }
    // A member of a local is not moved by itself on return; without std::move the vector would be
    // copied.
    return std::move(search.found);
  }

 private:
  // Exactly one of canvas and owner is set. The pointers are borrowed from the scene, so a Layers
  // object must not be kept while the scene changes.
  struct Layer {
    Camera* camera;
    Canvas* canvas;  // or else
    StageCamera* owner;
  };
  struct Search {
    const std::string* name;
    std::vector<Sight::Control> found = {};
    bool Wants(const std::string& called) const { return !name || *name == called; }
  };

  // Lists a control only if a touch can really reach it, and remembers where.
  void AddIfReachable(Search& search, const void* identity, const std::string& name, Rectangle area) const {
    area = Intersection(area, WholeScreen());
    // The same object may be met more than once, for instance through several cameras; its address
    // keeps it from being listed twice.
    if (area.IsEmpty() || std::ranges::count(search.found, identity, &Sight::Control::identity)) return;
    // The middle is tried first, then points near the four edges, as a control may be half
    // covered. An area of 100 by 40 at (10,20) is tried at (60,40), (60,26), (60,54), (25,40) and
    // (95,40).
    for (Vector2 share : {Vector2{0.5f, 0.5f}, {0.5f, 0.15f}, {0.5f, 0.85f}, {0.15f, 0.5f}, {0.85f, 0.5f}}) {
      const Vector2 place{std::round(area.x + area.width * share.x), std::round(area.y + area.height * share.y)};
      if (ControlAt(place) == identity) return search.found.push_back({identity, name, area, place});
    }
  }

  // An inactive object hides its children too, so the whole branch is left out.
  void Gather(SceneObject& object, const Camera& camera, Search& search) const {
    if (!object.ActiveSelf()) return;
    if (search.Wants(object.name) && IsControl(object)) {
      if (auto* rect = object.GetComponent<CanvasRect>())
        AddIfReachable(search, &object, object.name, rect->ScreenArea(camera));
    }
    for (SceneObject* child : object.Children()) Gather(*child, camera, search);
  }

  // The same walk for display objects, where an invisible one ends its branch.
  void Gather(const DisplayObject& object, Search& search) const {
    if (!object.visible) return;
    // The artwork of a view has no name of its own.
    const std::string& name = object.name.empty() && object.parent() ? object.parent()->name : object.name;
    if (search.Wants(name) && IsControl(object))
      AddIfReachable(search, &object, name, object.GetBounds(object.stage()));
    if (const auto* container = dynamic_cast<const DisplayObjectContainer*>(&object)) {
      for (const auto& child : container->Children()) Gather(*child, search);
    }
  }

  std::vector<Layer> layers_;
};

// Notes what is drawn over the texts of a frame: hands, bubbles, badges, shades.
class CoverFinder final : public Painter, public TextReader {
 public:
  // A part of a line that has its own colour; Unreadable checks its contrast separately.
  struct Colored {
    std::string words;
    Rectangle area;
    Color color;
  };
  struct Line {
    std::string words;
    Rectangle area;
    Color color;
    std::optional<Color> rim;
    // Starts with POINTS sample points; Draw takes away those that something is painted over.
    std::vector<Vector2> free;  // of its points
    std::vector<Colored> colored = {};
    bool isShiny = false;  // its colour is a guess between two
    bool isOverwritten = false;
    bool isScrolledAway = false;  // below a bar across the whole screen, or cut off at the edge of its list

    // At least 16 of the 20 points must still be free.
    bool IsLegible() const { return !isOverwritten && std::ssize(free) >= POINTS * 0.8; }
  };
  std::vector<Line> lines;

  CoverFinder() { SetClip(WholeScreen()); }
  int Width() const override { return GameScreen().Width(); }
  int Height() const override { return GameScreen().Height(); }
  void Clear(const Color&) override { lines.clear(); }
  // Only what touches a text noted so far matters, as a cover has to be painted after the text.
  bool Sees(const Rectangle& pixels) const override {
    const Rectangle area = Intersection(pixels, clip_);
    return std::ranges::any_of(lines, [&](const Line& line) { return !Intersection(area, line.area).IsEmpty(); });
  }

  void Draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const uint16_t> triangles,
            Blend blend) override {
    if (vertices.empty() || blend != Blend::NORMAL) return;
    const auto [first, last] = std::ranges::minmax(vertices, {}, &Vertex::x);
    const auto [highest, lowest] = std::ranges::minmax(vertices, {}, &Vertex::y);
    if (!Sees({first.x, highest.y, last.x - first.x, lowest.y - highest.y})) return;
    // Only the width is tested, so a shade over the whole screen counts as well as a bar.
    const bool isBar = last.x - first.x > static_cast<float>(Width()) * 0.85f;
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
      const Vertex corners[] = {vertices[triangles[i]], vertices[triangles[i + 1]], vertices[triangles[i + 2]]};
      const auto [left, right] = std::ranges::minmax(corners, {}, &Vertex::x);
      const auto [top, bottom] = std::ranges::minmax(corners, {}, &Vertex::y);
      const Rectangle area = Intersection({left.x, top.y, right.x - left.x, bottom.y - top.y}, clip_);
      for (Line& line : lines) {
        if (Intersection(area, line.area).IsEmpty()) continue;
        // The bounding box is the cheap test and comes before DensityAt. A point goes as soon as
        // one triangle hides it by 0.3 or more.
        const auto hidden = std::erase_if(line.free, [&](Vector2 point) {
          return area.Contains(point) && DensityAt(texture, corners, point) >= DENSE;
        });
        // One hidden point is enough. Unreadable then leaves the line out instead of reporting it
        // as covered.
        if (isBar && hidden > 0) line.isScrolledAway = true;
      }
    }
  }

  void Read(std::string words, const Rectangle& pixels, const Color& color) override {
    const Rectangle area = Intersection(pixels, clip_);
    if (color.a < DENSE || area.IsEmpty()) return;
    const auto isSame = [&](const Line& line) { return line.words == words && line.area.Contains(MiddleOf(area)); };
    // The same words drawn again, but not quite solid, are a sheen over the line: its colour
    // becomes the mean, so red values of 1.0 and 0.5 give 0.75. The line stays where it is and
    // keeps its points.
    if (const auto same = std::ranges::find_if(lines, isSame); color.a < SOLID && same != lines.end()) {
      for (float Color::*part : {&Color::r, &Color::g, &Color::b})  // a sheen that ends half-way down
        same->color.*part = (same->color.*part + color.*part) / 2;
      same->isShiny = true;
      return;
    }
    std::optional<Color> rim;
    // The earlier copy is dropped but its colour is kept as the rim, since letters may stand out
    // against their rim even where the ground is too similar.
    std::erase_if(lines, [&](const Line& line) {  // a rim or a shadow is the same text once more
      const bool isRim = isSame(line);
      if (isRim) rim = line.color;
      return isRim;
    });
    for (Line& line : lines) {
      const Rectangle common = Intersection(line.area, area);
      // Boxes of neighbouring lines often touch a little. With heights of 30 and 24 the overlap
      // must exceed 8 pixels in both directions to count as writing over the older line.
      const float letter = std::min(line.area.height, area.height) / 3;
      if (!common.IsEmpty() && common.width > letter && common.height > letter) line.isOverwritten = true;
    }
    // The words are moved only now, because isSame still reads them through a reference above.
    Line& line = lines.emplace_back(Line{std::move(words), area, color, rim, {}});
    line.isScrolledAway = area.height < pixels.height * 0.8f;
    for (int i = 0; i < POINTS; ++i)
      line.free.push_back({area.x + area.width * (i + 0.5f) / POINTS, area.y + area.height * (i % 2 ? 0.4f : 0.6f)});
  }

  void ReadColored(std::string words, const Rectangle& pixels, const Color& color) override {
    const Rectangle area = Intersection(pixels, clip_);
    // The part belongs to the line read last, so it must arrive after that line; words that the
    // line does not contain are ignored.
    if (color.a < SOLID || area.IsEmpty() || lines.empty() || !Contains(lines.back().words, words)) return;
    lines.back().colored.push_back({std::move(words), area, color});
  }

 private:
  static constexpr int POINTS = 20;
  static constexpr float DENSE = 0.3f, SOLID = 0.95f;
};

}  // namespace

// Rounded to whole pixels, as the result is used as a place to touch.
Vector2 MiddleOf(const Rectangle& area) {
  return {std::round(area.x + area.width / 2), std::round(area.y + area.height / 2)};
}

// Both axes use the scale of the width, so proportions are kept whatever the screen's height. On a
// screen twice as wide as the reference, 100 units become 200 pixels.
Vector2 Sight::FromUnits(Vector2 place) {
  const float scale = GameScreen().Width() / Canvas::REFERENCE_WIDTH;
  return {std::round(place.x * scale), std::round(place.y * scale)};
}

Vector2 Sight::ToUnits(Vector2 place) {
  const float scale = Canvas::REFERENCE_WIDTH / GameScreen().Width();
  return {std::round(place.x * scale), std::round(place.y * scale)};
}

const std::vector<Sight::Text>& Sight::Texts() const {
  // The frame is drawn on the first call and the result is kept. The joining comes after the
  // drawing, because the Reader compares each text with the one just before it.
  if (!texts_) {
    Reader reader(texts_.emplace());
    DrawCameras(reader);
    JoinSigns(*texts_);
  }
  return *texts_;
}

const std::vector<Sight::Control>& Sight::Controls() const {
  // Kept like the texts, as probing each control for a free point is costly.
  if (!controls_) controls_ = Layers().Controls(nullptr);
  return *controls_;
}

// A text needs only to contain the words, while a control's name must equal them.
bool Sight::Shows(const std::string& words) const {
  return std::ranges::any_of(Texts(), [&](const Text& text) { return Contains(text.words, words); }) ||
         !Layers().Controls(&words).empty();
}

// Gives places to press, the best kind of match first: whole texts, then names of controls, then
// parts of texts. A looser kind is tried only when the stricter ones found nothing, so "Play" does
// not also yield "Play again".
std::vector<Vector2> Sight::Find(const std::string& words) const {
  const Layers layers;
  std::vector<Vector2> places;
  const auto addTexts = [&](bool isWhole) {
    std::vector<const void*> found;
    for (const Text& text : Texts()) {
      if (isWhole ? text.words != words : !Contains(text.words, words)) continue;
      const void* control = layers.ControlAt(MiddleOf(text.area));
      // Text that lies on no control cannot be pressed, and a control with several matching texts
      // gives one place per pass.
      if (!control || std::ranges::count(found, control)) continue;
      found.push_back(control);
      places.push_back(MiddleOf(text.area));
    }
  };
  addTexts(true);
  if (places.empty()) {
    for (const Control& control : layers.Controls(&words)) places.push_back(control.place);
  }
  if (places.empty()) addTexts(false);
  // From top to bottom, then from left to right, so the order does not depend on how the frame was
  // drawn.
  std::ranges::sort(places, {}, [](Vector2 place) { return std::pair(place.y, place.x); });
  return places;
}

std::vector<std::string> Sight::CoveredWords(Vector2 place) const {
  CoverFinder finder;
  DrawCameras(finder);
  const Layers layers;
  // This may be null; then the lines that lie on no control are the ones compared.
  const void* control = layers.ControlAt(place);
  // Texts() has already dropped what a dialog or bar is painted over. A line that is no longer
  // there is hidden on purpose and not reported.
  const auto isBehindDialog = [this](const CoverFinder::Line& line) {
    return std::ranges::none_of(Texts(), [&](const Text& text) {
      return Contains(text.words, line.words) && text.area.Contains(MiddleOf(line.area));
    });
  };
  std::vector<std::string> covered;
  for (const CoverFinder::Line& line : finder.lines) {
    if (!line.IsLegible() && layers.ControlAt(MiddleOf(line.area)) == control && !isBehindDialog(line))
      covered.push_back(line.words);
  }
  return covered;
}

// One legible line with the words is enough, even if another copy is covered.
bool Sight::IsLegible(const std::string& words) const {
  CoverFinder finder;
  DrawCameras(finder);
  return std::ranges::any_of(
      finder.lines, [&](const CoverFinder::Line& line) { return line.IsLegible() && Contains(line.words, words); });
}

namespace {

float Luminance(const Color& color) {
  // The curve is worked out once for the 256 steps of a channel, because GroundOf asks for the
  // luminance of each pixel and std::pow is slow.
  static const auto LINEAR = [] {
    std::array<float, 256> shares{};
    for (std::size_t i = 0; i < shares.size(); ++i) {
      const float share = static_cast<float>(i) / 255;
      shares[i] = share <= 0.03928f ? share / 12.92f : std::pow((share + 0.055f) / 1.055f, 2.4f);
    }
    return shares;
  }();
  const auto linear = [](float share) {
    return LINEAR[static_cast<std::uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f)];
  };
  return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
}

// The order of the two does not matter. Black on white gives 1.05 / 0.05 = 21, and equal colours
// give 1.
float Contrast(float luminance, float other) {
  const float first = luminance + 0.05f, second = other + 0.05f;
  return std::max(first / second, second / first);
}
float Contrast(const Color& a, const Color& b) {
  return Contrast(Luminance(a), Luminance(b));
}

// One letter alone is a picture, as on medals and on the icons of skills; a digit is a number.
bool IsSign(std::string_view words) {
  // Bytes of the form 10xxxxxx continue a UTF-8 character, so this counts characters rather than
  // bytes.
  const auto startsLetter = [](char unit) { return (unit & 0xC0) != 0x80; };
  // front() is reached only when the count is 1, so empty words do no harm.
  return std::ranges::count_if(words, startsLetter) == 1 && !std::isdigit(static_cast<unsigned char>(words.front()));
}

std::string Written(const Color& color) {  // as descriptions of art write it
  const auto part = [](float share) { return HexText(static_cast<std::uint64_t>(std::lround(share * 255)), 2); };
  return "#" + part(color.r) + part(color.g) + part(color.b);
}

// What lies between and around letters of that colour, which is at least a third of their area.
Color GroundOf(const Texture& picture, const Rectangle& area, const Color& letters) {
  struct Seen {
    Color color;
    float contrast;
  };
  std::vector<Seen> pixels;
  pixels.reserve(static_cast<std::size_t>((area.width + 1) * (area.height + 1)));
  const float luminance = Luminance(letters);
  for (int y = static_cast<int>(area.y); y < static_cast<int>(area.Bottom()); ++y) {
    for (int x = static_cast<int>(area.x); x < static_cast<int>(area.Right()); ++x) {
      // Rows of the picture count from the bottom, areas from the top.
      const Color color = picture.GetPixel(x, picture.Height() - 1 - y);
      pixels.push_back({color, Contrast(luminance, Luminance(color))});
    }
  }
  if (pixels.empty()) return letters;
  // Ranks the pixels by contrast with the letters, strongest first, and takes the one a third of
  // the way down: the 101st of 300. Stray pixels with more contrast are passed over, and the
  // letters themselves rank at the end.
  const auto third = pixels.begin() + std::ssize(pixels) / 3;
  std::ranges::nth_element(pixels, third, std::greater(), &Seen::contrast);
  return third->color;
}

}  // namespace

std::vector<std::string> Sight::Unreadable(const Texture& picture) const {
  constexpr float ENOUGH = 4.5f, SHINY_ENOUGH = 3.8f, SOLID = 0.95f, THIN = 4;
  CoverFinder finder;
  DrawCameras(finder);
  std::vector<std::string> found;
  const auto named = [](const std::string& words, const Rectangle& area) {
    const Vector2 place = ToUnits(MiddleOf(area));
    return Format("\"{0}\" at {1} {2}", {words, NumberText(place.x), NumberText(place.y)});
  };
  const auto check = [&](const CoverFinder::Colored& part, const std::optional<Color>& rim, float enough) {
    const Color ground = GroundOf(picture, part.area, part.color);
    // What is greyed out need not be read.
    const auto isDull = [](const Color& color) { return std::max({color.r, color.g, color.b}) < 0.72f; };
    // The better of ground and rim counts, since a strong outline keeps letters readable on any
    // ground.
    const float contrast = std::max(Contrast(part.color, ground), rim ? Contrast(part.color, *rim) : 0);
    if (contrast >= enough || (isDull(part.color) && isDull(ground))) return;
    found.push_back(
        Format("faint {0} {1}: {2} on {3}", {NumberText(std::round(contrast * 10) / 10), named(part.words, part.area),
                                             Written(part.color), Written(ground)}));
  };
  for (const CoverFinder::Line& line : finder.lines) {
    // A line with no free point is taken as lying behind something, so only partly hidden ones are
    // reported. Lines under a bar, cut off by their list or still fading are no faults either.
    if (line.free.empty() || line.isScrolledAway || line.color.a < SOLID) continue;
    if (line.area.height < THIN) continue;  // shrunk or turned away
    if (IsSign(line.words)) continue;
    if (!line.IsLegible()) {
      found.push_back("covered " + named(line.words, line.area));
      // The colours are not checked for a covered line, as its pixels belong partly to the cover.
      continue;
    }
    // A shiny line needs less contrast because its colour is only a mean.
    check({line.words, line.area, line.color}, line.rim, line.isShiny ? SHINY_ENOUGH : ENOUGH);
    for (const CoverFinder::Colored& part : line.colored) check(part, line.rim, ENOUGH);
  }
  return found;
}

std::string Sight::Describe() const {
  const Layers layers;
  std::string lines, loose;
  std::map<const void*, std::string> labels;
  for (const Text& text : Texts()) {
    const void* control = layers.ControlAt(MiddleOf(text.area));
    (std::ranges::count(Controls(), control, &Control::identity) ? labels[control] : loose) +=
        " \"" + text.words + "\"";
  }
  for (const Control& control : Controls()) {
    const Vector2 place = ToUnits(control.place);
    lines += Format("  [{0}] at {1} {2}{3}\n",
                    {control.name, NumberText(place.x), NumberText(place.y), labels[control.identity]});
  }
  return "  texts:" + loose + "\n" + lines;
}

}  // namespace drive
