#include "engine/canvas/animator.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

#include "engine/base/crash_report.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/run/frame_loop.h"
#include "engine/run/time.h"

namespace engine {

struct AnimatorDescription {
  struct Event {
    float time;
    std::string message;
  };
  struct State {
    std::string name;
    int layer = 0;
    float duration = 0;
    std::vector<Event> events;  // by time
    std::vector<std::string> values;
    std::string speed;  // a parameter; none: always 1
    bool loops = false;
  };
  struct Answer {
    enum class When : uint8_t { ON, OFF, SET } when;
    std::string parameter;
    int state;
  };
  std::vector<std::string> layers{"Base Layer"};
  std::vector<State> states;
  std::vector<Answer> answers;

  int FindState(std::string_view name, int layer) const {
    for (std::size_t i = 0; i < states.size(); ++i)
      if (states[i].name == name && (layer < 0 || states[i].layer == layer)) return static_cast<int>(i);
    return -1;
  }
};

namespace {

constexpr int FEWEST_FRAMES = 3;  // before the first event: whoever changes a parameter begins to wait after that

constexpr std::string_view STANDARD = R"(
state Shown 0.3
  event end shown
state Hidden 0.3
  event end hidden
visible on -> Shown
visible off -> Hidden
isFade on -> Shown
isFade off -> Hidden

state ShowEnd 0.3
  event end ShowEnd
state HideEnd 0.3
  event end HideEnd
Show on -> ShowEnd
Show off -> HideEnd

state Start 0.6
  event 0.1 PlaySound
  event end AnimationEnd
Start set -> Start

state CountUp 0.5
  event 0.2 spin
count_up set -> CountUp

state CountDown 0.5
  event 0.2 UpdateCount
  event end FinishCountDown
CountDown set -> CountDown
RemoveIce set -> CountDown

state HasteOrDelay 0.5
  event 0.2 HasteOrDelayCount
  event end FinishCountDown
HasteOrDelay set -> HasteOrDelay

state BombFire 0.6
  event end FinishBomb
BombFire set -> BombFire
)";

std::vector<Animator*>& Animators() {
  static std::vector<Animator*> animators;
  return animators;
}

class Reader {
 public:
  explicit Reader(std::string_view text) {
    int line = 0;
    for (const std::string& raw : Split(text, "\n")) {
      ++line;
      const std::string_view content = Trim(raw);
      if (content.empty() || content.starts_with('#')) continue;
      try {
        Take(content);
      } catch (const std::exception& error) {
        throw std::invalid_argument("Line " + NumberText(line) + " of an animator: " + error.what());
      }
    }
    for (auto& state : read_->states)
      std::ranges::stable_sort(state.events, {}, [](const AnimatorDescription::Event& event) { return event.time; });
  }

  std::shared_ptr<const AnimatorDescription> Result() const { return read_; }

 private:
  AnimatorDescription::State& Last() {
    if (read_->states.empty()) throw std::invalid_argument("there is no state yet");
    return read_->states.back();
  }

  void Take(std::string_view line) {
    if (const std::size_t arrow = line.find(" -> "); arrow != std::string_view::npos) {
      TakeAnswer(line.substr(0, arrow), Trim(line.substr(arrow + 4)));
      return;
    }
    const std::size_t space = line.find(' ');
    const std::string_view word = line.substr(0, space);
    const std::string_view rest = space == std::string_view::npos ? "" : Trim(line.substr(space));
    if (word == "loops" && rest.empty()) {
      Last().loops = true;
      return;
    }
    if (rest.empty()) throw std::invalid_argument("\"" + std::string(word) + "\" says nothing");
    if (word == "state") {
      TakeState(rest);
    } else if (word == "event") {
      const std::size_t behind = rest.find(' ');
      if (behind == std::string_view::npos) throw std::invalid_argument("an event needs a time and a message");
      const std::string_view time = rest.substr(0, behind);
      Last().events.push_back(
          {time == "end" ? Last().duration : ReadNumber<float>(time), std::string(Trim(rest.substr(behind)))});
    } else if (word == "value") {
      Last().values.emplace_back(rest);
    } else if (word == "speed") {
      Last().speed = rest;
    } else {
      throw std::invalid_argument("\"" + std::string(word) + "\" is unknown");
    }
  }

  void TakeState(std::string_view text) {
    const std::size_t space = text.rfind(' ');
    if (space == std::string_view::npos) throw std::invalid_argument("a state needs a length");
    AnimatorDescription::State state;
    state.duration = ReadNumber<float>(text.substr(space + 1));
    state.name = Trim(text.substr(0, space));
    if (const std::size_t slash = state.name.find('/'); slash != std::string::npos) {
      const std::string layer = state.name.substr(0, slash);
      state.name.erase(0, slash + 1);
      const auto found = std::ranges::find(read_->layers, layer);
      state.layer = static_cast<int>(found - read_->layers.begin());
      if (found == read_->layers.end()) read_->layers.push_back(layer);
    }
    read_->states.push_back(std::move(state));
  }

  void TakeAnswer(std::string_view change, std::string_view name) {
    using enum AnimatorDescription::Answer::When;
    const std::size_t space = change.rfind(' ');
    const std::string_view when = space == std::string_view::npos ? "" : change.substr(space + 1);
    if (when != "on" && when != "off" && when != "set") throw std::invalid_argument("a change is on, off or set");
    const int state = read_->FindState(name, -1);
    if (state < 0) throw std::invalid_argument("there is no state \"" + std::string(name) + "\" above");
    read_->answers.push_back({when == "on"    ? ON
                              : when == "off" ? OFF
                                              : SET,
                              std::string(Trim(change.substr(0, space))), state});
  }

  std::shared_ptr<AnimatorDescription> read_ = std::make_shared<AnimatorDescription>();
};

std::map<std::string, std::shared_ptr<const AnimatorDescription>, std::less<>>& Descriptions() {
  static std::map<std::string, std::shared_ptr<const AnimatorDescription>, std::less<>> descriptions;
  return descriptions;
}

const std::shared_ptr<const AnimatorDescription>& Standard() {
  static const std::shared_ptr<const AnimatorDescription> standard = Reader(STANDARD).Result();
  return standard;
}

template <class Call>
void TellReceivers(const ObjectRef& object, Call call) {
  if (!object) return;
  for (Component* component : std::vector<Component*>(object->Components().begin(), object->Components().end())) {
    auto* receiver = dynamic_cast<AnimatorReceiver*>(component);
    if (!receiver) continue;
    try {
      call(*receiver);
    } catch (...) {
      ReportException(std::current_exception());
    }
    if (!object) return;  // it has destroyed itself
  }
}

}  // namespace

Animator::Animator() : description_(Standard()), layers_(1) {
  Animators().push_back(this);
}

Animator::~Animator() {
  std::erase(Animators(), this);
}

void Animator::RegisterController(std::string name, std::string_view description) {
  Descriptions()[std::move(name)] = Reader(description).Result();
}

void Animator::CheckController(std::string_view description) {
  Reader reader(description);
}

void Animator::SetController(std::string_view name) {
  const auto found = Descriptions().find(name);
  description_ = found == Descriptions().end() ? Standard() : found->second;
  layers_.assign(description_->layers.size(), {});
}

// --- parameters

Animator::Parameter& Animator::Find(std::string_view name) {
  const auto found = std::ranges::find(parameters_, name, &Parameter::name);
  return found == parameters_.end() ? parameters_.emplace_back(Parameter{std::string(name)}) : *found;
}

float Animator::GetFloat(std::string_view name) const {
  const auto found = std::ranges::find(parameters_, name, &Parameter::name);
  return found == parameters_.end() ? 0 : found->value;
}

void Animator::Set(std::string_view name, float value) {
  Parameter& parameter = Find(name);
  if (parameter.value != value) parameter.isNew = true;
  parameter.value = value;
}

void Animator::SetBool(std::string_view parameter, bool value) {
  Set(parameter, value ? 1 : 0);
}
void Animator::SetInteger(std::string_view parameter, int value) {
  Set(parameter, static_cast<float>(value));
}
void Animator::SetFloat(std::string_view parameter, float value) {
  Set(parameter, value);
}
void Animator::SetTrigger(std::string_view parameter) {
  Find(parameter).isNew = true;
}
void Animator::ResetTrigger(std::string_view parameter) {
  Find(parameter).isNew = false;
}

// --- states

int Animator::LayerCount() const {
  return static_cast<int>(layers_.size());
}

int Animator::GetLayerIndex(std::string_view layer) const {
  const auto found = std::ranges::find(description_->layers, layer);
  return found == description_->layers.end() ? -1 : static_cast<int>(found - description_->layers.begin());
}

Animator::State Animator::GetState(int layer) const {
  if (layer < 0 || layer >= LayerCount()) return {"Exit", "Exit", 1};
  const Playing& playing = layers_[static_cast<std::size_t>(layer)];
  const std::string path = description_->layers[static_cast<std::size_t>(layer)] + ".";
  if (playing.state < 0) return {"Idle", path + "Idle", static_cast<float>(playing.time)};
  const AnimatorDescription::State& state = description_->states[static_cast<std::size_t>(playing.state)];
  const double length = std::max(state.duration, 0.001f);
  return {state.name, path + state.name, static_cast<float>(playing.time / length)};
}

void Animator::Play(std::string_view name, int layer, float normalizedTime) {
  if (layer < 0 || layer >= LayerCount()) return;
  const int state = description_->FindState(name, layer);
  const double length = state < 0 ? 0 : description_->states[static_cast<std::size_t>(state)].duration;
  Enter(layer, state, length * normalizedTime);
}

void Animator::Enter(int layer, int state, double time) {
  Playing& playing = layers_[static_cast<std::size_t>(layer)];
  playing = {state, time, 0, 0};
  if (state < 0) return;
  const auto& events = description_->states[static_cast<std::size_t>(state)].events;
  while (playing.events < events.size() && events[playing.events].time < time) ++playing.events;
}

// An animator that comes back begins anew with the parameters that it has.
void Animator::OnEnable() {
  std::ranges::fill(layers_, Playing{});
  for (Parameter& parameter : parameters_) parameter.isNew |= parameter.value != 0;
}

void Animator::Answer() {
  for (Parameter& parameter : parameters_) {
    if (!std::exchange(parameter.isNew, false)) continue;
    using enum AnimatorDescription::Answer::When;
    for (const auto& answer : description_->answers) {
      if (answer.parameter != parameter.name) continue;
      if (answer.when != SET && (answer.when == ON) != (parameter.value != 0)) continue;
      Enter(description_->states[static_cast<std::size_t>(answer.state)].layer, answer.state);
    }
  }
}

void Animator::Step(float seconds) {
  Answer();
  const ObjectRef object = &Object();
  const Handle<Animator> self = this;
  const auto description = description_;  // a receiver may replace it
  for (std::size_t layer = 0; self && layer < layers_.size(); ++layer) {
    Playing& playing = layers_[layer];
    ++playing.frames;
    if (playing.state < 0) {
      playing.time += seconds * speed;
      continue;
    }
    const int number = playing.state;
    const AnimatorDescription::State& state = description->states[static_cast<std::size_t>(number)];
    playing.time += static_cast<double>(seconds) * speed * (state.speed.empty() ? 1 : GetFloat(state.speed));
    const double rounds = playing.time / std::max(state.duration, 0.001f);
    const float share = static_cast<float>(state.loops ? rounds - std::floor(rounds) : std::clamp(rounds, 0.0, 1.0));
    for (const std::string& value : state.values)
      TellReceivers(object, [&](AnimatorReceiver& receiver) { receiver.OnAnimatorValue(value, share); });

    // A receiver may destroy the animator, or send it into another state.
    const auto isPlaying = [&] {
      return self && description_ == description && layers_[layer].state == number && layers_[layer].frames > 0;
    };
    while (isPlaying() && layers_[layer].frames >= FEWEST_FRAMES && layers_[layer].events < state.events.size() &&
           state.events[layers_[layer].events].time <= layers_[layer].time + 0.0001) {
      const std::string& message = state.events[layers_[layer].events++].message;
      TellReceivers(object, [&](AnimatorReceiver& receiver) { receiver.OnAnimatorEvent(message); });
    }
  }
}

void Animator::CopyFrom(const Animator& original, const Copies&) {
  speed = original.speed;
  description_ = original.description_;
  parameters_ = original.parameters_;
  layers_.assign(original.layers_.size(), {});
}

void StepAnimators(float seconds) {
  std::vector<Handle<Animator>> animators;
  for (Animator* animator : Animators()) animators.emplace_back(animator);
  for (const Handle<Animator>& animator : animators)
    if (animator && animator->IsActiveAndEnabled()) animator->Step(seconds);
}

Subscription RunAnimators(FrameLoop& loop) {
  return loop.On(FrameLoop::Stage::ANIMATE, [] { StepAnimators(GameTime().DeltaTime()); });
}

}  // namespace engine
