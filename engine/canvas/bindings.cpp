/*
 * Reads the template lines that give a node its look, and applies the look that follows an
 * animator's parameters. ReadLookLine stores tests, fades and choices in the node's Binding, or
 * sets up its canvas components directly. The animator later calls Follow, which evaluates the
 * tests through AllHold, picks the entries for the current numbers and shows, hides or fades the
 * object. The same tests also serve the ways and cues of animators.
 */
#include "engine/canvas/bindings.h"

#include <algorithm>
#include <stdexcept>

#include "engine/canvas/animator.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"

namespace engine {
namespace {

ParameterTest ReadTest(LineWords& words) {
  using enum ParameterTest::Kind;
  const std::string& parameter = words.Word();
  // "on" means anything but 0, so an integer parameter of 2 is on as well.
  if (words.Take("on")) return {parameter, UNEQUAL, 0};
  if (words.Take("off")) return {parameter, EQUAL, 0};
  if (words.Take("set")) return {parameter, SET, 0};
  for (const auto& [sign, kind] : {std::pair{"=", EQUAL}, {"!=", UNEQUAL}, {"<", LESS}, {">", GREATER}})
    if (words.Take(sign)) return {parameter, kind, words.Number()};
  throw std::invalid_argument("a test is on, off, set, =, !=, < or >");
}

template <class T>
const T& Pick(const std::vector<T>& list, int number) {
  // Of three entries, 2 picks the last, while 3 and -1 fall back to the first. The list must not
  // be empty, which Show checks beforehand.
  return list[number > 0 && number < std::ssize(list) ? static_cast<std::size_t>(number) : 0];
}

template <class T>
T& Above(SceneObject& node, const char* line) {
  // Does not create the component: these lines refine what an earlier line of the template has
  // made, so their order matters.
  T* component = node.GetComponent<T>();
  if (!component) throw std::invalid_argument(std::string("there is no line \"") + line + "\" above");
  return *component;
}

void ReadBillboard(SceneObject& node, LineWords& words) {
  Canvas& canvas = node.GetOrAddComponent<Canvas>();
  canvas.billboardUnit = words.Number();
  canvas.sortingLayer = words.Word();
  canvas.sortingOrder = static_cast<int>(words.Number());
}

}  // namespace

std::vector<ParameterTest> ParameterTest::ReadAll(LineWords& words) {
  // Reads at least one test and stops at the first word that is not "and", which leaves "from",
  // "fades" or "->" to the caller.
  std::vector<ParameterTest> tests{ReadTest(words)};
  while (words.Take("and")) tests.push_back(ReadTest(words));
  return tests;
}

bool ParameterTest::AllHold(const std::vector<ParameterTest>& tests, const Animator& animator) {
  // An empty list holds, so a way or cue without "if" is free to go. "set" ignores the value and
  // asks only whether the parameter is new.
  return std::ranges::all_of(tests, [&](const ParameterTest& test) {
    const float now = animator.GetFloat(test.parameter);
    switch (test.kind) {
      case Kind::EQUAL:
        return now == test.value;
      case Kind::UNEQUAL:
        return now != test.value;
      case Kind::LESS:
        return now < test.value;
      case Kind::GREATER:
        return now > test.value;
      case Kind::SET:
        break;
    }
    return animator.IsNew(test.parameter);
  });
}

bool Binding::Follow(const Animator& animator, float seconds) {
  for (const Choice& choice : choices) Show(choice, animator.GetInteger(choice.parameter));
  if (when.empty()) return false;
  const bool holds = ParameterTest::AllHold(when, animator);
  // A fade of 0.5 seconds moves by 0.2 in a frame of 0.1, so it takes about five frames; without a
  // fade the step of 1 gets there at once.
  const float step = fadeSeconds > 0 ? seconds / fadeSeconds : 1;
  shown_ = std::clamp(shown_ + (holds ? step : -step), 0.0f, 1.0f);
  // Comparing exactly works because clamp ends on precisely 0 or 1.
  const bool fades = shown_ != (holds ? 1 : 0);
  if (fadeSeconds > 0) SetOpacity(Object(), shown_);
  // While fading out the object stays active, and it is switched off once shown_ reaches 0. This
  // comes last because switching may run other components' code.
  if (const bool isActive = holds || fades; isActive != Object().ActiveSelf()) Object().SetActive(isActive);
  return fades;
}

void Binding::Show(const Choice& choice, int number) const {
  if (!choice.colors.empty()) SetTint(Object(), Pick(choice.colors, number));
  if (!choice.sprites.empty()) {
    if (auto* image = Object().GetComponent<CanvasImage>()) image->sprite = Pick(choice.sprites, number);
    if (auto* renderer = Object().GetComponent<SpriteRenderer>()) renderer->sprite = Pick(choice.sprites, number);
  }
  if (!choice.texts.empty()) {
    if (auto* text = Object().GetComponent<CanvasText>()) text->text = Pick(choice.texts, number);
    if (auto* renderer = Object().GetComponent<TextRenderer>()) renderer->text = Pick(choice.texts, number);
  }
}

void Binding::CopyFrom(const Binding& original, const Copies&) {
  // shown_ is not copied, so the copy fades in from 0.
  when = original.when;
  fadeSeconds = original.fadeSeconds;
  choices = original.choices;
}

bool ReadLookLine(SceneObject& node, std::span<const std::string> line,
                  const std::function<std::shared_ptr<const SpriteImage>(const std::string&)>& findSprite) {
  LineWords words(line);
  const std::string& kind = words.Word();
  if (kind == "when") {
    Binding& binding = node.GetOrAddComponent<Binding>();
    // A second "when" line replaces the tests of the first, whereas "tints", "swaps" and "says"
    // lines add up.
    binding.when = ParameterTest::ReadAll(words);
    if (words.Take("fades")) binding.fadeSeconds = words.Number();
  } else if (kind == "tints" || kind == "swaps" || kind == "says") {
    Binding::Choice& choice = node.GetOrAddComponent<Binding>().choices.emplace_back();
    choice.parameter = words.Word();
    while (!words.IsEmpty()) {
      if (kind == "tints") choice.colors.push_back(words.ReadColor());
      if (kind == "swaps") choice.sprites.push_back(findSprite(words.Word()));
      if (kind == "says") choice.texts.push_back(words.Word());
    }
  } else if (kind == "billboard") {
    ReadBillboard(node, words);
  } else if (kind == "outline") {
    auto& text = Above<CanvasText>(node, "text");
    text.outlineWidth = words.Number();
    text.outlineColor = words.ReadColor();
  } else if (kind == "gradient") {
    auto& text = Above<CanvasText>(node, "text");
    text.hasGradient = true;
    text.gradientTop = words.ReadColor();
    text.gradientBottom = words.ReadColor();
  } else if (kind == "squeezes") {
    auto& text = Above<CanvasText>(node, "text");
    text.wraps = false;
    text.squeezes = true;
  } else if (kind == "shines") {
    Above<CanvasImage>(node, "image").isAdditive = true;
  } else {
    // Returned before End is asked, so that the caller can try the line as another kind.
    return false;
  }
  words.End();
  return true;
}

}  // namespace engine
