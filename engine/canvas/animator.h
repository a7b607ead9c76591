// Animators: parameters go in; states, events and driven values come out.
//
// What an animator does is described as text:
//
//   state Shown 0.3            a state that lasts that long; its time runs on afterwards
//     entry                    its layer begins in it whenever the animator is enabled
//     event end shown          a message at that second of it, or at its end
//     value alpha of Bar       driven from 0 to 1 meanwhile, for the components of this object or of that node
//     moves y -80 0 of Face    see moves.h; without "during" it takes the whole state
//     shows Face at 0.1        also "hides PATH", "plays PATH" (particles), "sets PARAMETER NUMBER" and
//                              "triggers PARAMETER": at its beginning, at a second or "at end"; "if" tests may follow
//     speed BarSpeed           a float parameter that its clock runs at
//     loops                    its values and moves begin again at its end; its events come once
//     next Idle if HP > 0      where it goes on at its end; the first whose tests hold
//   visible on -> Shown        when the bool becomes true; "off": false; "set": a trigger, or any new number
//   Kind = 2 and isShow on from Idle -> Shown     when one of them changes and all hold (bindings.h), in that state
//
// States of other layers are named with them: "state Effect Layer/Flash 0.5". Of two answers in one frame the later
// line wins.
//
// An animator without a description of its own gets the standard one, which answers the parameters that programs wait
// for. So nothing waits for ever because its art is missing.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/run/component.h"
#include "engine/run/signal.h"

namespace engine {

class Binding;
class FrameLoop;
struct AnimatorDescription;

// A component beside the animator that is told what happens.
class AnimatorReceiver {
 public:
  virtual ~AnimatorReceiver() = default;
  virtual void OnAnimatorEvent(const std::string& message) = 0;
  virtual void OnAnimatorValue(std::string_view /*name*/, float /*value*/) {}
};

class Animator : public Component {
 public:
  struct State {
    std::string name;          // "Shown"
    std::string fullPath;      // "Base Layer.Shown"
    float normalizedTime = 0;  // 1 at its end, and more afterwards
  };

  Animator();
  ~Animator() override;

  float speed = 1;

  // By the name under which its description is registered; an unknown or empty one gives the standard description.
  void SetController(std::string_view name);
  bool HasController() const { return description_ != nullptr; }

  // Parameters are kept while the animator is inactive. What a change sets off begins with the next frame, and no event
  // comes earlier than the third one.
  void SetBool(std::string_view parameter, bool value);
  void SetInteger(std::string_view parameter, int value);
  void SetFloat(std::string_view parameter, float value);
  void SetTrigger(std::string_view parameter);
  void ResetTrigger(std::string_view parameter);
  bool GetBool(std::string_view parameter) const { return GetFloat(parameter) != 0; }
  int GetInteger(std::string_view parameter) const { return static_cast<int>(GetFloat(parameter)); }
  float GetFloat(std::string_view parameter) const;
  bool IsNew(std::string_view parameter) const;  // changed or triggered, and not answered yet

  int LayerCount() const;
  int GetLayerIndex(std::string_view layer) const;  // -1: none
  State GetState(int layer = 0) const;              // a layer that nobody described stands in "Exit", at its end
  void Play(std::string_view state, int layer = 0, float normalizedTime = 0);

  void CopyFrom(const Animator& original, const Copies& copies);

  // Errors in a description are exceptions that name the line.
  static void RegisterController(std::string name, std::string_view description);
  static void CheckController(std::string_view description);

 private:
  friend void StepAnimators(float seconds);
  struct Playing {
    int state = -1;  // none yet: "Idle"
    double time = 0;
    int frames = 0;
    std::size_t events = 0, cues = 0;  // that were sent, and done
    bool isOver = false;               // its last picture was shown
  };
  struct Parameter {
    std::string name;
    float value = 0;
    bool isNew = false;  // has not been answered yet
  };

  void OnEnable() override;
  Parameter& Find(std::string_view name);
  void Set(std::string_view name, float value);
  void Answer();
  void Step(float seconds);
  void StepLayer(std::size_t layer, float seconds);
  void Pose(std::size_t layer);
  void Enter(int layer, int state, double time = 0);
  void Rewind();
  void FollowBindings(float seconds);

  std::shared_ptr<const AnimatorDescription> description_;
  std::vector<Parameter> parameters_;
  std::vector<Playing> layers_;
  std::vector<Handle<Binding>> bindings_;
  bool areBindingsStale_ = false;
};

// One frame of every active animator.
void StepAnimators(float seconds);
// Does that in every frame of the loop, in game time.
[[nodiscard]] Subscription RunAnimators(FrameLoop& loop);

}  // namespace engine
