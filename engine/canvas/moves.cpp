/*
 * Turns the words of a line into a NodeMove and applies that to a node. ReadChange has to come
 * first, as it takes the property and its two values from the front of the line; ReadOptions then
 * uses up what is left. ShowAt turns seconds into a share and finds the node, and Show bends the
 * share by the curve and writes one property. Moves along an axis count from a Home component that
 * the first of them leaves on the node.
 */
#include "engine/canvas/moves.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"

namespace engine {
namespace {

// Where a node stood before anything moved it.
struct Home : Component {
  Vector3 position;
  void CopyFrom(const Home& original, const Copies&) { position = original.position; }
};

void Shift(SceneObject& node, float Vector3::*axis, float distance) {
  CanvasRect* rect = node.GetComponent<CanvasRect>();
  Vector3 position = rect ? rect->AnchoredPosition() : node.transform.LocalPosition();
  // Home is stored once and shared by all three axes, so repeated calls do not add up: from a home
  // x of 100, a distance of 20 gives 120 each time. The other two axes keep their present values.
  Home* home = node.GetComponent<Home>();
  if (!home) (home = &node.AddComponent<Home>())->position = position;
  position.*axis = home->position.*axis + distance;
  rect ? rect->SetAnchoredPosition(position) : node.transform.SetLocalPosition(position);
}

void Stretch(SceneObject& node, float Vector3::*axis, float factor) {
  Vector3 scale = node.transform.LocalScale();
  scale.*axis = factor;
  node.transform.SetLocalScale(scale);
}

}  // namespace

const std::string& LineWords::Word() {
  if (words_.empty()) throw std::invalid_argument("a word is missing");
  // The reference points into the caller's strings, which have to outlive its use; only the span
  // gets shorter.
  const std::string& word = words_.front();
  words_ = words_.subspan(1);
  return word;
}

float LineWords::Number() {
  return ReadNumber<float>(Word());
}

Color LineWords::ReadColor() {
  const std::string& word = Word();
  uint32_t value = 0;
  const char* end = word.data() + word.size();
  // Reading has to reach the end of the word, or a stray letter after good digits would pass.
  if ((word.size() != 7 && word.size() != 9) || word[0] != '#' ||
      std::from_chars(word.data() + 1, end, value, 16).ptr != end)
    throw std::invalid_argument("\"" + word + "\" is no colour");
  // Eight digits carry alpha in the last two: #FF000080 gives the colour FF0000 and an alpha of
  // 128/255, about 0.5.
  return word.size() == 7 ? Color::FromHex(value) : Color::FromHex(value >> 8, static_cast<float>(value & 255) / 255);
}

bool LineWords::Take(std::string_view word) {
  if (words_.empty() || words_.front() != word) return false;
  words_ = words_.subspan(1);
  return true;
}

void LineWords::End() const {
  if (!words_.empty()) throw std::invalid_argument("\"" + words_.front() + "\" is too much here");
}

NodeMove NodeMove::ReadChange(LineWords& words) {
  constexpr std::string_view NAMES[] = {"alpha",  "x",    "y",    "z",    "scale", "width",
                                        "height", "turn", "spin", "fill", "tint"};
  const std::string& name = words.Word();
  const auto found = std::ranges::find(NAMES, name);
  if (found == std::end(NAMES)) throw std::invalid_argument("nothing moves by \"" + name + "\"");
  NodeMove move;
  // The place in NAMES is the value of Property, so both lists must keep the same order: "turn" is
  // at 7, as is TURN.
  move.property = static_cast<Property>(found - std::begin(NAMES));
  // A tint leaves from and to at 0 and 1, so the value that Show computes serves as the share
  // between the two colours.
  if (move.property == Property::TINT) {
    move.fromColor = words.ReadColor();
    move.toColor = words.ReadColor();
  } else {
    move.from = words.Number();
    move.to = words.Number();
  }
  return move;
}

void NodeMove::ReadOptions(LineWords& words) {
  while (!words.IsEmpty()) {
    const std::string& option = words.Word();
    if (option == "of") {
      path = words.Word();
    } else if (option == "during") {
      begin = words.Number();
      end = words.Number();
    } else if (option == "returns") {
      // The last branch assigns and tests in one: a word that is no other option must name a
      // curve, or it raises.
      returns = true;
    } else if (!(curve = EaseType::FindEasing(option))) {
      throw std::invalid_argument("there is no curve " + option);
    }
  }
}

void NodeMove::Show(SceneObject& node, float share) const {
  // The share is folded before the curve is applied: 0.25 and 0.75 both become 0.5, and 1 becomes
  // 0, so the way back mirrors the way there.
  if (returns) share = share < 0.5f ? share * 2 : 2 - share * 2;
  const float value = curve(from, to, share);
  switch (property) {
    case Property::ALPHA:
      return SetOpacity(node, value);
    case Property::X:
      return Shift(node, &Vector3::x, value);
    case Property::Y:
      return Shift(node, &Vector3::y, value);
    case Property::Z:
      return Shift(node, &Vector3::z, value);
    case Property::SCALE:
      return node.transform.SetLocalScale(Vector3::One() * value);
    case Property::WIDTH:
      return Stretch(node, &Vector3::x, value);
    case Property::HEIGHT:
      return Stretch(node, &Vector3::y, value);
    case Property::TURN:
      return node.transform.SetLocalEuler({0, 0, value});
    case Property::SPIN:
      return node.transform.SetLocalEuler({0, value, 0});
    case Property::FILL:
      if (auto* image = node.GetComponent<CanvasImage>()) image->fillAmount = value;
      return;
    case Property::TINT:
      return SetTint(node, Lerp(fromColor, toColor, value));
  }
}

void NodeMove::ShowAt(SceneObject& mover, float seconds) const {
  if (seconds < begin) return;
  // The division happens only between begin and end, so equal times cannot divide by zero; they
  // jump straight to share 1. From 1 to 3 seconds, second 2 gives 0.5. A path that finds no node
  // is passed over.
  if (SceneObject* node = path.empty() ? &mover : mover.Find(path))
    Show(*node, seconds < end ? (seconds - begin) / (end - begin) : 1);
}

void SetOpacity(SceneObject& node, float alpha) {
  if (node.GetComponent<CanvasRect>())
    node.GetOrAddComponent<CanvasGroup>().alpha = alpha;
  else
    node.GetOrAddComponent<TintGroup>().color.a = alpha;
}

void SetTint(SceneObject& node, const Color& color) {
  // Only the first kind found takes the colour, so the order of these tests decides for a node
  // with several.
  if (auto* element = node.GetComponent<CanvasElement>())
    element->color = color;
  else if (auto* sprite = node.GetComponent<SpriteRenderer>())
    sprite->color = color;
  else if (auto* text = node.GetComponent<TextRenderer>())
    text->color = color;
  else if (auto* renderer = node.GetComponent<Renderer>())
    renderer->OwnMaterial().SetColor("_Color", color);
}

}  // namespace engine
