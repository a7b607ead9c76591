/*
 * Reads animator text into descriptions and plays them frame by frame. The reader turns lines into
 * states, cues, events and ways between states; the result is shared as const, while each animator
 * keeps its own parameters and one playing position per layer. In a frame an animator first
 * answers changed parameters, then moves the clock of each layer, does what has fallen due, sends
 * events and goes on to a next state, and lastly lets its bindings follow. Cues and receivers run
 * foreign code in between, which may destroy the animator or send it elsewhere, so handles and
 * local copies are checked again after such calls.
 */
#include "engine/canvas/animator.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

#include "engine/base/crash_report.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/canvas/bindings.h"
#include "engine/canvas/clip_overrides.h"
#include "engine/run/frame_loop.h"
#include "engine/run/time.h"

namespace engine {

// States refer to one another by their index in `states`, and a playing layer holds such an index
// too. An index therefore means something only together with the description it came from.
struct AnimatorDescription {
  struct Event {
    float time;
    std::string message;
  };
  using Tests = std::vector<ParameterTest>;
  struct Cue {
    // The order must match KINDS in TakeCue, which casts a position in that list to this type.
    enum class Kind : uint8_t { SHOWS, HIDES, PLAYS, SETS, TRIGGERS } kind = Kind::SHOWS;
    std::string subject;  // a path or a parameter
    float value = 0, time = 0;
    Tests tests;
  };
  struct Value {
    std::string name, path;
  };
  // A way into a state. Names are looked up when all states are known.
  struct Way {
    Tests tests;
    std::string toName, fromName;
    // Both are indices into `states`. A `from` that stays -1 lets the way be taken from whatever
    // state the layer is in.
    int to = -1, from = -1;
  };
  struct State {
    std::string name;
    int layer = 0;
    float duration = 0;
    // StepLayer stops at the first event that is not due, so an unsorted list would hold back
    // later entries.
    std::vector<Event> events;  // by time
    // Pose counts the cues that are due and takes that count as the end of a range, which is right
    // only while they are sorted.
    std::vector<Cue> cues;      // by time
    std::vector<Value> values;
    std::vector<NodeMove> moves;
    std::vector<Way> next;
    std::string speed;  // a parameter; none: always 1
    bool loops = false, isEntry = false;
  };
  std::vector<std::string> layers{"Base Layer"};
  std::vector<State> states;
  std::vector<Way> answers;

  // A negative layer searches all layers, and the first state of that name in the order of the
  // text wins. Gives -1 when there is none.
  int FindState(std::string_view name, int layer) const {
    for (std::size_t i = 0; i < states.size(); ++i)
      if (states[i].name == name && (layer < 0 || states[i].layer == layer)) return static_cast<int>(i);
    return -1;
  }
};

namespace {

constexpr int FEWEST_FRAMES = 3;  // before the first event: whoever changes a parameter begins to wait after that

// Goes through the same reader as registered text. All its states share the base layer, so
// entering one replaces the one before: "visible off" ends Shown by entering Hidden.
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

class AnimatorReader {
 public:
  // Works in two passes: the lines are taken one by one, and names become indices only afterwards,
  // so a way may lead to a state that is described further down.
  explicit AnimatorReader(std::string_view text) {
    int line = 0;
    for (const std::string& raw : Split(text, "\n")) {
      // Counted before empty lines and "#" lines are skipped, so that these count too in the
      // number an error reports.
      ++line;
      const std::string_view content = Trim(raw);
      if (content.empty() || content.starts_with('#')) continue;
      try {
        Take(content);
      } catch (const std::exception& error) {
        throw std::invalid_argument("Line " + NumberText(line) + " of an animator: " + error.what());
      }
    }
    for (auto& state : read_->states) {
      // Stable, so that entries of the same time keep the order of the text; cues without "at" all
      // have time 0.
      std::ranges::stable_sort(state.events, {}, &AnimatorDescription::Event::time);
      std::ranges::stable_sort(state.cues, {}, &AnimatorDescription::Cue::time);
      // A next state is sought in the state's own layer, because the way is entered in that layer.
      for (auto& way : state.next) way.to = NumberOf(way.toName, state.layer);
    }
    for (auto& way : read_->answers) {
      way.to = NumberOf(way.toName, -1);
      // The target decides the layer: the state after "from" is sought beside it, since Answer
      // compares it with what that layer is playing.
      if (!way.fromName.empty())
        way.from = NumberOf(way.fromName, read_->states[static_cast<std::size_t>(way.to)].layer);
    }
  }

  std::shared_ptr<const AnimatorDescription> Result() const { return read_; }

 private:
  AnimatorDescription::State& Last() {
    if (read_->states.empty()) throw std::invalid_argument("there is no state yet");
    return read_->states.back();
  }

  int NumberOf(const std::string& name, int layer) const {
    const int state = read_->FindState(name, layer);
    if (state < 0) throw std::invalid_argument("An animator has no state \"" + name + "\"");
    return state;
  }

  // An arrow marks an answer wherever the line stands, so a line that belongs to a state must not
  // contain " -> ". Other lines that do not begin with "state" add to the state read last.
  void Take(std::string_view line) {
    std::vector<std::string> all = Split(line, " ");
    std::erase(all, "");
    LineWords words(all);
    if (line.find(" -> ") != std::string_view::npos) return TakeAnswer(words);
    // Passed on as text instead of words, because names of states and layers may contain spaces.
    if (words.Take("state")) return TakeState(Trim(line.substr(all.front().size())));
    TakeInState(Last(), words);
    words.End();
  }

  // "end" becomes a number at once, which works because the length stands on the state's own line:
  // in "state Shown 0.3", "event end shown" gets time 0.3.
  static float ReadTime(const AnimatorDescription::State& state, LineWords& words) {
    return words.Take("end") ? state.duration : words.Number();
  }

  static void TakeInState(AnimatorDescription::State& state, LineWords& words) {
    const std::string& word = words.Word();
    if (word == "loops") {
      state.loops = true;
    } else if (word == "entry") {
      state.isEntry = true;
    } else if (word == "event") {
      auto& event = state.events.emplace_back();
      event.time = ReadTime(state, words);
      event.message = words.Word();
      while (!words.IsEmpty()) event.message += " " + words.Word();
    } else if (word == "value") {
      auto& value = state.values.emplace_back();
      value.name = words.Word();
      if (words.Take("of")) value.path = words.Word();
    } else if (word == "moves") {
      NodeMove& move = state.moves.emplace_back(NodeMove::ReadChange(words));
      // Set before the options are read, so that the whole state is the default and "during" can
      // still change it.
      move.end = state.duration;
      move.ReadOptions(words);
    } else if (word == "speed") {
      state.speed = words.Word();
    } else if (word == "next") {
      auto& way = state.next.emplace_back();
      // One word only, as "if" may follow; a state whose name has spaces cannot be reached this
      // way.
      way.toName = words.Word();
      if (words.Take("if")) way.tests = ParameterTest::ReadAll(words);
    } else {
      TakeCue(state, word, words);
    }
  }

  static void TakeCue(AnimatorDescription::State& state, const std::string& word, LineWords& words) {
    constexpr std::string_view KINDS[] = {"shows", "hides", "plays", "sets", "triggers"};
    const auto kind = std::ranges::find(KINDS, word);
    if (kind == std::end(KINDS)) throw std::invalid_argument("\"" + word + "\" is unknown");
    auto& cue = state.cues.emplace_back();
    // The position in the list is the kind: "hides" is at 1, which is HIDES. "at" has to come
    // before "if" in the line, since they are asked for in that order.
    cue.kind = static_cast<AnimatorDescription::Cue::Kind>(kind - std::begin(KINDS));
    cue.subject = words.Word();
    if (cue.kind == AnimatorDescription::Cue::Kind::SETS) cue.value = words.Number();
    if (words.Take("at")) cue.time = ReadTime(state, words);
    if (words.Take("if")) cue.tests = ParameterTest::ReadAll(words);
  }

  void TakeState(std::string_view text) {
    // The last space parts the length from the name. "Effect Layer/Flash 0.5" gives 0.5 and
    // "Effect Layer/Flash", and the slash then splits that into layer "Effect Layer" and state
    // "Flash".
    const std::size_t space = text.rfind(' ');
    if (space == std::string_view::npos) throw std::invalid_argument("a state needs a length");
    AnimatorDescription::State state;
    state.duration = ReadNumber<float>(text.substr(space + 1));
    state.name = Trim(text.substr(0, space));
    if (const std::size_t slash = state.name.find('/'); slash != std::string::npos) {
      const std::string layer = state.name.substr(0, slash);
      state.name.erase(0, slash + 1);
      const auto found = std::ranges::find(read_->layers, layer);
      // For a new layer this is the old size of the list, which is the index it gets from
      // push_back: the first layer after the base layer becomes 1. It is computed first because
      // push_back would invalidate `found`.
      state.layer = static_cast<int>(found - read_->layers.begin());
      if (found == read_->layers.end()) read_->layers.push_back(layer);
    }
    read_->states.push_back(std::move(state));
  }

  void TakeAnswer(LineWords& words) {
    auto& way = read_->answers.emplace_back();
    way.tests = ParameterTest::ReadAll(words);
    if (words.Take("from")) way.fromName = words.Word();
    if (!words.Take("->")) throw std::invalid_argument("tests are joined by \"and\"");
    // Nothing follows the target, so the rest of the line is its name, spaces included; after
    // "from" a single word is taken.
    way.toName = words.Word();
    while (!words.IsEmpty()) way.toName += " " + words.Word();
  }

  std::shared_ptr<AnimatorDescription> read_ = std::make_shared<AnimatorDescription>();
};

std::map<std::string, std::shared_ptr<const AnimatorDescription>, std::less<>>& Descriptions() {
  static std::map<std::string, std::shared_ptr<const AnimatorDescription>, std::less<>> descriptions;
  return descriptions;
}

const std::shared_ptr<const AnimatorDescription>& Standard() {
  static const std::shared_ptr<const AnimatorDescription> standard = AnimatorReader(STANDARD).Result();
  return standard;
}

// Works on a copy, as other animators may share the original. A replaced state keeps its name,
// layer, speed parameter and ways, so the flow between states stays the same. Overrides whose
// source or target is not found are passed over.
std::shared_ptr<const AnimatorDescription> Overridden(const AnimatorDescription& original,
                                                      const AnimationClipOverrides& overrides) {
  const auto changed = std::make_shared<AnimatorDescription>(original);
  for (const auto& [name, clip] : overrides.clipOverrides) {
    const auto source = Descriptions().find(clip.controller);
    const int from = source == Descriptions().end() ? -1 : source->second->FindState(clip.state, -1);
    const int to = changed->FindState(name, -1);
    if (from < 0 || to < 0) continue;
    const AnimatorDescription::State& other = source->second->states[static_cast<std::size_t>(from)];
    AnimatorDescription::State& state = changed->states[static_cast<std::size_t>(to)];
    // Length and times go together: "end" was already turned into seconds of the other state.
    state.duration = other.duration, state.loops = other.loops;
    state.events = other.events, state.cues = other.cues;
    state.values = other.values, state.moves = other.moves;
  }
  return changed;
}

template <class Call>
void TellReceivers(const ObjectRef& object, Call call) {
  if (!object) return;
  // Walks a copy of the list, since a receiver may add or remove components. An exception from one
  // receiver is reported and the others are still told.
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

void Do(const AnimatorDescription::Cue& cue, Animator& animator) {
  using enum AnimatorDescription::Cue::Kind;
  // Tested at the moment the cue falls due. If the tests fail, the cue is dropped for this run of
  // the state, because Pose has already counted it as done.
  if (!ParameterTest::AllHold(cue.tests, animator)) return;
  // A changed parameter is new from here on, but this frame's Answer is over, so what it sets off
  // begins with the next step.
  if (cue.kind == SETS) return animator.SetFloat(cue.subject, cue.value);
  if (cue.kind == TRIGGERS) return animator.SetTrigger(cue.subject);
  SceneObject* node = cue.subject == "." ? &animator.Object() : animator.Object().Find(cue.subject);
  if (!node) return;
  if (cue.kind != PLAYS) return node->SetActive(cue.kind == SHOWS);
  if (auto* particles = node->GetComponentInChildren<ParticleSystem>()) particles->Play();
}

// Starts below the object, so a binding on the animator's own object is left to an animator
// further up. A child with its own animator still has its binding taken here, but the nodes
// beneath it are not searched.
void CollectBindings(const SceneObject& object, std::vector<Handle<Binding>>& bindings) {
  for (const SceneObject* child : object.Children()) {
    if (Binding* binding = child->GetComponent<Binding>()) bindings.emplace_back(binding);
    if (!child->GetComponent<Animator>()) CollectBindings(*child, bindings);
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
  // The right side is evaluated first, so a faulty text throws before the map changes. Animators
  // already playing an earlier description of that name keep it through their shared pointer.
  Descriptions()[std::move(name)] = AnimatorReader(description).Result();
}

void Animator::CheckController(std::string_view description) {
  AnimatorReader reader(description);
}

// Parameters and their new marks survive the change; only the playing positions begin again.
void Animator::SetController(std::string_view name) {
  const auto found = Descriptions().find(name);
  description_ = found == Descriptions().end() ? Standard() : found->second;
  Rewind();
}

// --- parameters

Animator::Parameter& Animator::Find(std::string_view name) {
  // Naming a parameter for the first time creates it with value 0. The reference lasts only until
  // another one is added, which may move the vector.
  const auto found = std::ranges::find(parameters_, name, &Parameter::name);
  return found == parameters_.end() ? parameters_.emplace_back(Parameter{std::string(name)}) : *found;
}

float Animator::GetFloat(std::string_view name) const {
  const auto found = std::ranges::find(parameters_, name, &Parameter::name);
  return found == parameters_.end() ? 0 : found->value;
}

void Animator::Set(std::string_view name, float value) {
  Parameter& parameter = Find(name);
  // Only a real change counts. SetBool("visible", false) on a fresh animator finds 0 already there
  // and sets nothing off. Going from 0 to 1 and back within a frame stays new, with the value 0.
  if (parameter.value != value) parameter.isNew = areBindingsStale_ = true;
  parameter.value = value;
}

bool Animator::IsNew(std::string_view name) const {
  const auto found = std::ranges::find(parameters_, name, &Parameter::name);
  return found != parameters_.end() && found->isNew;
}

void Animator::SetBool(std::string_view parameter, bool value) {
  Set(parameter, value ? 1 : 0);
}
void Animator::SetInteger(std::string_view parameter, int value) {
  // Exact up to 16777216; larger whole numbers may be rounded as floats.
  Set(parameter, static_cast<float>(value));
}
void Animator::SetFloat(std::string_view parameter, float value) {
  Set(parameter, value);
}
void Animator::SetTrigger(std::string_view parameter) {
  // The value stays untouched; the mark alone is the trigger, and the next Answer uses it up.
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
  // Without a state there is no length to divide by, so this is the plain time in seconds.
  if (playing.state < 0) return {"Idle", path + "Idle", static_cast<float>(playing.time)};
  const AnimatorDescription::State& state = description_->states[static_cast<std::size_t>(playing.state)];
  // Keeps a state of length 0 from dividing by zero. Time runs on past the end: 0.45 seconds in a
  // state of 0.3 give 1.5.
  const double length = std::max(state.duration, 0.001f);
  return {state.name, path + state.name, static_cast<float>(playing.time / length)};
}

void Animator::Play(std::string_view name, int layer, float normalizedTime) {
  if (layer < 0 || layer >= LayerCount()) return;
  // An unknown name gives -1, which puts the layer into "Idle". For Shown, a normalizedTime of 0.5
  // starts at 0.15 seconds.
  const int state = description_->FindState(name, layer);
  const double length = state < 0 ? 0 : description_->states[static_cast<std::size_t>(state)].duration;
  Enter(layer, state, length * normalizedTime);
}

void Animator::Enter(int layer, int state, double time) {
  Playing& playing = layers_[static_cast<std::size_t>(layer)];
  // Resets frames, events, cues and isOver as well, so entering the same state again plays it from
  // the start. StepLayer relies on frames being 0 to notice that.
  playing = {.state = state, .time = time};
  if (state < 0) return;
  // Events before the starting time are skipped: CountUp entered at 0.25 does not send its "spin"
  // of 0.2. Cues are not skipped; the next Pose does those that are already due.
  const auto& events = description_->states[static_cast<std::size_t>(state)].events;
  while (playing.events < events.size() && events[playing.events].time < time) ++playing.events;
}

void Animator::Rewind() {
  // Must come first, since Enter indexes the layers. Should a layer have several entry states, the
  // last one stays.
  layers_.assign(description_->layers.size(), {});
  for (std::size_t i = 0; i < description_->states.size(); ++i)
    if (description_->states[i].isEntry) Enter(description_->states[i].layer, static_cast<int>(i));
}

// An animator that comes back begins anew with the parameters that it has.
void Animator::OnEnable() {
  if (const auto* overrides = Object().GetComponent<AnimationClipOverrides>())
    description_ = Overridden(*description_, *overrides);
  Rewind();
  // Marks what is not 0 as new, so that the first step answers it again: a "visible" of 1 leads
  // back to Shown. A parameter of 0 is not announced.
  for (Parameter& parameter : parameters_) parameter.isNew |= parameter.value != 0;
  bindings_.clear();
  CollectBindings(Object(), bindings_);
  areBindingsStale_ = true;
  const Handle<Animator> self = this;
  // With 0 seconds a fade does not advance, while bindings without a fade take their final look.
  // Together with the poses below, the object looks right before its first step.
  FollowBindings(0);
  for (std::size_t layer = 0; self && layer < layers_.size(); ++layer) Pose(layer);
}

void Animator::FollowBindings(float seconds) {
  // Cleared before the loop, so that a parameter changed during it, or a fade still under way,
  // asks for another round in the next frame.
  if (!std::exchange(areBindingsStale_, false)) return;
  const Handle<Animator> self = this;
  for (std::size_t i = 0; self && i < bindings_.size(); ++i) {
    if (bindings_[i] && bindings_[i]->Follow(*this, seconds) && self) areBindingsStale_ = true;
  }
}

void Animator::Answer() {
  if (std::ranges::none_of(parameters_, &Parameter::isNew)) return;
  // "from" is compared with the states at the start of the frame, so an earlier answer cannot open
  // or close the way for a later one. If Show and Start both fire, ShowEnd is entered and then
  // replaced by Start.
  const std::vector<Playing> before = layers_;
  for (const auto& way : description_->answers) {
    const int layer = description_->states[static_cast<std::size_t>(way.to)].layer;
    if (way.from >= 0 && before[static_cast<std::size_t>(layer)].state != way.from) continue;
    const auto isNew = [this](const ParameterTest& test) { return IsNew(test.parameter); };
    // One new parameter is enough, but all tests must hold: "Kind = 2 and isShow on" fires when
    // either changes and both fit.
    if (std::ranges::any_of(way.tests, isNew) && ParameterTest::AllHold(way.tests, *this)) Enter(layer, way.to);
  }
  // Cleared even if no way was taken, so a trigger does not wait for a fitting state. It has to
  // follow the loop, because "set" tests read these marks.
  for (Parameter& parameter : parameters_) parameter.isNew = false;
}

// Does the cues that are due, and shows the moves and values of the layer's time.
void Animator::Pose(std::size_t layer) {
  // A copy, because cues and receivers may change the layer while this runs.
  const Playing now = layers_[layer];
  if (now.state < 0 || now.isOver) return;
  const Handle<Animator> self = this;
  const auto description = description_;
  const AnimatorDescription::State& state = description->states[static_cast<std::size_t>(now.state)];
  const double length = std::max(state.duration, 0.001f);
  // The small margin absorbs rounding from adding up frame times.
  const auto isDue = [&](const auto& cue) { return cue.time <= now.time + 0.0001; };
  const auto due = static_cast<std::size_t>(std::ranges::count_if(state.cues, isDue));
  // Stored before any cue runs, so that a cue is not done twice. The count never falls back when a
  // state loops, so cues come once per entry.
  layers_[layer].cues = due;
  layers_[layer].isOver = !state.loops && now.time >= length;

  for (std::size_t i = now.cues; self && i < due; ++i) Do(state.cues[i], *this);
  // In a loop of 0.3 seconds, 0.7 shows the picture of 0.1. Other states stop at their end, and
  // isOver lets that last picture be shown just once.
  const double time = state.loops ? std::fmod(now.time, length) : std::clamp(now.time, 0.0, length);
  for (const NodeMove& move : state.moves)
    if (self) move.ShowAt(Object(), static_cast<float>(time));
  for (const auto& value : state.values) {
    if (!self) return;
    TellReceivers(value.path.empty() ? &Object() : Object().Find(value.path), [&](AnimatorReceiver& receiver) {
      receiver.OnAnimatorValue(value.name, static_cast<float>(time / length));
    });
  }
}

void Animator::StepLayer(std::size_t layer, float seconds) {
  Playing& playing = layers_[layer];
  ++playing.frames;
  if (playing.state < 0) {
    playing.time += seconds * speed;
    return;
  }
  const Handle<Animator> self = this;
  const auto description = description_;  // a receiver may replace it
  const int number = playing.state;
  const AnimatorDescription::State& state = description->states[static_cast<std::size_t>(number)];
  // A speed parameter that was never set reads as 0, so the state stands still until it gets a
  // value.
  playing.time += static_cast<double>(seconds) * speed * (state.speed.empty() ? 1 : GetFloat(state.speed));
  // `playing` must not be used after this call, as the code it reaches may replace the layers.
  Pose(layer);

  // A receiver may destroy the animator, or send it into another state.
  const auto isPlaying = [&] {
    // The description is compared before the layer is indexed, since another one may have fewer
    // layers. frames is 0 after Enter, which shows that the same state was entered anew.
    return self && description_ == description && layers_[layer].state == number && layers_[layer].frames > 0;
  };
  // Entering in Answer and stepping in the same frame makes that frame 1, so events come from the
  // third on. Those overdue by then are sent together, in order.
  while (isPlaying() && layers_[layer].frames >= FEWEST_FRAMES && layers_[layer].events < state.events.size() &&
         state.events[layers_[layer].events].time <= layers_[layer].time + 0.0001) {
    // Counted as sent before the receivers hear of it, so that a call coming back here does not
    // repeat it.
    const std::string& message = state.events[layers_[layer].events++].message;
    TellReceivers(&Object(), [&](AnimatorReceiver& receiver) { receiver.OnAnimatorEvent(message); });
  }

  // A very short state still waits for its events before it goes on. If no way holds, they are
  // tried again in each later frame.
  if (!isPlaying() || layers_[layer].time < state.duration || layers_[layer].events < state.events.size()) return;
  for (const auto& way : state.next)
    if (ParameterTest::AllHold(way.tests, *this)) return Enter(state.layer, way.to);
}

void Animator::Step(float seconds) {
  // Comes first so that a state entered now is posed in the same frame; bindings come last so that
  // they see what cues and receivers have set.
  Answer();
  const Handle<Animator> self = this;
  for (std::size_t layer = 0; self && layer < layers_.size(); ++layer) StepLayer(layer, seconds);
  if (self) FollowBindings(seconds);
}

void Animator::CopyFrom(const Animator& original, const Copies&) {
  speed = original.speed;
  description_ = original.description_;
  parameters_ = original.parameters_;
  // The copy starts its states afresh but keeps the parameters. Bindings are not taken over, as
  // they belong to the original's nodes; OnEnable collects its own.
  Rewind();
}

void StepAnimators(float seconds) {
  // Handles in a list of their own, because a step may create or destroy animators. New ones wait
  // for the next frame, and each is checked when its turn comes.
  std::vector<Handle<Animator>> animators;
  for (Animator* animator : Animators()) animators.emplace_back(animator);
  for (const Handle<Animator>& animator : animators)
    if (animator && animator->IsActiveAndEnabled()) animator->Step(seconds);
}

Subscription RunAnimators(FrameLoop& loop) {
  return loop.On(FrameLoop::Stage::ANIMATE, [] { StepAnimators(GameTime().DeltaTime()); });
}

}  // namespace engine
