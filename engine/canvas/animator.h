// Animators: parameters go in; states, events and driven values come out.
//
// What an animator does is described as text:
//
//   state Shown 0.3            a state that lasts that long; its time runs on afterwards
//     event end shown          a message at that second of it, or at its end
//     value alpha              driven from 0 to 1 meanwhile
//     speed BarSpeed           a float parameter that its clock runs at
//     loops                    its values begin again at its end; its events come once
//   visible on -> Shown        when the bool becomes true; "off": false; "set": a trigger, or any new number
//
// States of other layers are named with them: "state Effect Layer/Flash 0.5".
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
    std::size_t events = 0;  // that were sent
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
  void Enter(int layer, int state, double time = 0);

  std::shared_ptr<const AnimatorDescription> description_;
  std::vector<Parameter> parameters_;
  std::vector<Playing> layers_;
};

// One frame of every active animator.
void StepAnimators(float seconds);
// Does that in every frame of the loop, in game time.
[[nodiscard]] Subscription RunAnimators(FrameLoop& loop);

}  // namespace engine
