// The easing curves of every tween. All arithmetic is single precision; only `linear` and `spring` clamp `value`.
#pragma once

#include <string_view>

namespace engine {

// What code stores and passes; a value outside the list eases linearly.
enum class Easing : int {
  linear,
  easeInQuad,
  easeOutQuad,
  easeInOutQuad,
  easeInExpo,
  easeOutExpo,
  easeInOutExpo,
  easeInBack,
  easeOutBack,
  easeInOutBack,
  easeInOutCirc,
  easeInSine,
  easeOutSine,
  easeInOutSine,
  easeOutBounce,
};

namespace EaseType {

using Curve = float (*)(float start, float end, float value);

Curve GetEasing(Easing easing);
Curve FindEasing(std::string_view name);  // any curve below by its name, or null

float linear(float start, float end, float value);
float clerp(float start, float end, float value);  // angles in degrees, along the shorter arc
float spring(float start, float end, float value);
float easeInQuad(float start, float end, float value);
float easeOutQuad(float start, float end, float value);
float easeInOutQuad(float start, float end, float value);
float easeInCubic(float start, float end, float value);
float easeOutCubic(float start, float end, float value);
float easeInOutCubic(float start, float end, float value);
float easeInQuart(float start, float end, float value);
float easeOutQuart(float start, float end, float value);
float easeInOutQuart(float start, float end, float value);
float easeInQuint(float start, float end, float value);
float easeOutQuint(float start, float end, float value);
float easeInOutQuint(float start, float end, float value);
float easeInSine(float start, float end, float value);
float easeOutSine(float start, float end, float value);
float easeInOutSine(float start, float end, float value);
float easeInExpo(float start, float end, float value);
float easeOutExpo(float start, float end, float value);
float easeInOutExpo(float start, float end, float value);
float easeInCirc(float start, float end, float value);
float easeOutCirc(float start, float end, float value);
float easeInOutCirc(float start, float end, float value);
float easeInBounce(float start, float end, float value);
float easeOutBounce(float start, float end, float value);
float easeInOutBounce(float start, float end, float value);
float easeInBack(float start, float end, float value);
float easeOutBack(float start, float end, float value);
float easeInOutBack(float start, float end, float value);
float easeInElastic(float start, float end, float value);
float easeOutElastic(float start, float end, float value);
float easeInOutElastic(float start, float end, float value);

}  // namespace EaseType
}  // namespace engine
