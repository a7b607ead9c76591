// Small components that place and size the parts of the battle's templates.
#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_element.h"
#include "game/base/names.h"

namespace game {

// On a node that "is" another template. Its animator keeps what it is told while it is inactive.
class UITemplateInstance : public Component {
 public:
  std::string speedTag = "Speed";

  SceneObject& Instance() const { return Object(); }
  template <class T>
  T& GetInstance() const {
    return Object().GetOrAddComponent<T>();
  }
  void SetAnimationSpeed(float speed) { GetInstance<Animator>().SetFloat(speedTag, speed); }
  void SetInteger(std::string_view parameter, int value) { GetInstance<Animator>().SetInteger(parameter, value); }
  void SetTrigger(std::string_view trigger);  // of those that come while it is inactive, the last counts
  void CopyFrom(const UITemplateInstance& original, const Copies&) { speedTag = original.speedTag; }

 private:
  void OnEnable() override { pendingTrigger_.clear(); }
  std::string pendingTrigger_;
};

// Lines up the active children from its own origin to the right.
class KWHorizontalLayout : public Component {
 public:
  static constexpr int ANIMATED_FRAME = 8;

  float padding_left = 0, spacing = 0;
  Vector2 pivot{0.5f, 0.5f};  // that the children get
  bool LayoutPerFrame = false;

  void Layout();
  void LayoutAnimated();
  void CopyFrom(const KWHorizontalLayout& original, const Copies& copies);

 private:
  void OnCreate() override { Layout(); }
  void OnUpdate() override;
  bool isAnimated_ = false;
  float alpha_ = 0;
};

// Scales an object that is 1024 high to the gap between two of its siblings.
class StretchToAnchor : public Component {
 public:
  float topOffset = 0, bottomOffset = 0;
  bool isFixAspectRatio = false;

  void SetAnchors(CanvasRect& top, CanvasRect& bottom);
  void CopyFrom(const StretchToAnchor& original, const Copies& copies);

 private:
  void OnEnable() override { Stretch(); }
  void Stretch();
  Handle<CanvasRect> topAnchor_, bottomAnchor_;
};

// Makes the plate behind a caption as wide as its words, and keeps both on their canvas.
class UIRichTextFitter : public Component {
 public:
  Handle<CanvasText> text;
  float offset = 0, charaWidth = 0;  // added to the width; of a full-width character
  bool fit = false;                  // on the canvas

  void Fit();
  void CopyFrom(const UIRichTextFitter& original, const Copies& copies);

 private:
  void OnEnable() override { Fit(); }
  void OnLateUpdate() override { Fit(); }
};

// Blends its object's scale, as an animator's "value alpha" says.
class ScaleAnimation : public Component, public AnimatorReceiver {
 public:
  float alpha = 0;
  Vector3 fromVal = Vector3::One(), toVal = Vector3::One();

  Vector3 Current() const { return Lerp(fromVal, toVal, alpha); }
  void ResetAlpha() { alpha = 0; }
  void Reflesh();  // shows the start now, and the blend again with the next picture

  void OnAnimatorEvent(const std::string&) override {}
  void OnAnimatorValue(std::string_view name, float value) override;
  void CopyFrom(const ScaleAnimation& original, const Copies& copies);

 private:
  void OnLateUpdate() override;
  float prevAlpha_ = -1;
};

// Shows the opponent's leader in a node. The picture comes cut to its shape.
class EnemyCharaAttacher : public Component {
 public:
  Handle<CanvasImage> image;  // none: that of its own object

  void SetMaterial(std::shared_ptr<Texture> texture);
  void CopyFrom(const EnemyCharaAttacher& original, const Copies& copies) { image = copies(original.image); }
};

// A text box that grows with its text up to a size; beyond that, the letters become smaller.
class ContentSizeRestrict : public Component {
 public:
  Vector2 MaxContentSize;
  float FontSize = 24;

  void Restrict();
  void CopyFrom(const ContentSizeRestrict& original, const Copies& copies);

 private:
  void OnLateUpdate() override { Restrict(); }
  std::string fitted_;  // the text for which it was done
};

std::shared_ptr<const SpriteImage> WholeSprite(std::shared_ptr<Texture> texture);  // null for none

// Makes these, the counters, the skill icons and the battle's buttons known to the templates.
void RegisterTemplateParts();

}  // namespace game
