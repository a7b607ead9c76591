// Components that keep their object turned, moved, sized or filled after something else.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/animator.h"
#include "engine/draw/renderers.h"
#include "engine/run/curve.h"
#include "game/base/names.h"

namespace game {

struct SkillIconInfo;

// Blends between two values along an axis, as an animator's "value alpha" says.
class AxisAnimation : public Component, public AnimatorReceiver {
 public:
  float alpha = 0, fromVal = 0, toVal = 0;
  Vector3 axis;

  float Current() const { return toVal * alpha + fromVal * (1 - alpha); }
  void ResetAlpha() { alpha = 0; }
  void Reflesh();  // shows the start now, and the blend again with the next picture

  void OnAnimatorEvent(const std::string&) override {}
  void OnAnimatorValue(std::string_view name, float value) override;
  void CopyFrom(const AxisAnimation& original, const Copies& copies);

 private:
  virtual void Show(const Vector3& value) = 0;
  void OnLateUpdate() override;
  float prevAlpha_ = -1;
};

class RotateAnimation : public AxisAnimation {
 public:
  RotateAnimation() { axis = {0, 0, 1}; }

 private:
  void Show(const Vector3& degrees) override { GetTransform().SetLocalEuler(degrees); }
};

class TranslateAnimation : public AxisAnimation {
 public:
  TranslateAnimation() { axis = {0, 1, 0}; }

 private:
  void Show(const Vector3& position) override;
};

class AnimationCurves : public Component {
 public:
  struct CurveAndDuration {
    std::string name;
    AnimationCurve curve;
    float duration = 0;  // seconds
  };
  std::vector<CurveAndDuration> Curves;

  const CurveAndDuration* GetCurve(std::string_view name) const;  // the first of that name; null without
  void CopyFrom(const AnimationCurves& original, const Copies&) { Curves = original.Curves; }
};

// Its object fits its content up to that width.
class UIContentMaxSize : public Component {
 public:
  float MaxWidth = 0;
  void CopyFrom(const UIContentMaxSize& original, const Copies&) { MaxWidth = original.MaxWidth; }

 private:
  void OnUpdate() override;
};

// A sprite in the world whose colour runs from one corner to the other.
class QuadMeshSprite : public MeshRenderer {
 public:
  std::shared_ptr<const SpriteImage> sprite;
  Color TopLeftColor, BottomRightColor;
  float glow = 0;  // the share of its light that is added once more

  void Draw(const View& view) override;
  void CopyFrom(const QuadMeshSprite& original, const Copies& copies);
};

// Shows the layers of a skill's icon on the sprites that its container lists.
class SkillIconCreator : public Component {
 public:
  void UpdateSkillIcon(const SkillIconInfo& info);
};

// Looks at a point beside the main camera.
class Billboard : public Component {
 public:
  Vector3 Offset{0, -5, 0};
  void CopyFrom(const Billboard& original, const Copies&) { Offset = original.Offset; }

 private:
  void OnUpdate() override;
};

// The camera beside it sees what another one sees.
class DuplicateCamera : public Component {
 public:
  Handle<Camera> Target;
  void CopyFrom(const DuplicateCamera& original, const Copies& copies) { Target = copies(original.Target); }

 private:
  void OnLateUpdate() override;
};

}  // namespace game
