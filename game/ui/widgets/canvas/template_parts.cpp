/*
 * Sizes, places and blends parts of canvas templates, and registers these and related components
 * under the names that template descriptions use. RegisterTemplateParts ties each name to a
 * function that adds the component to a node and reads its settings from the words of the line.
 * After that the components run by themselves: fitting and blending happen in OnLateUpdate,
 * animated lining-up in OnUpdate, and stretching when the object is enabled or gets its anchors.
 * Their CopyFrom methods take over the settings but not the running state, such as a blend's
 * alpha.
 */
#include "game/ui/widgets/canvas/template_parts.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/clip_overrides.h"
#include "engine/canvas/moves.h"
#include "engine/canvas/ui_container.h"
#include "game/ui/widgets/canvas/animator_hook.h"
#include "game/ui/widgets/canvas/driven_parts.h"
#include "game/ui/widgets/icons/skill_icon_view.h"
#include "game/ui/widgets/input/kw_button.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {
namespace {

constexpr float STRETCHED_HEIGHT = 1024;
constexpr float SCREEN_MARGIN = 10;
constexpr float SMALLEST_FONT = 12;

// In full-width characters.
float WidthOf(std::string_view text) {
  float count = 0;
  for (const char byte : text) {
    const auto code = static_cast<unsigned char>(byte);
    // Counts UTF-8 by bytes: ASCII is 0.6, the lead byte of a longer character is 1 and its
    // continuation bytes are 0. One Latin letter and one kanji make 1.6.
    count += code < 0x80 ? 0.6f : code >= 0xC0 ? 1 : 0;
  }
  return count;
}

template <class T>
T& PartAt(SceneObject& node, const std::string& path) {
  const SceneObject* part = node.Find(path);
  T* component = part ? part->GetComponent<T>() : nullptr;
  // The path is looked up while the line is being read, so the part has to be described before the
  // component that refers to it.
  if (!component) throw std::invalid_argument("there is no such node " + path + " above");
  return *component;
}

// The describe functions are plain function pointers, so the lambdas passed here must not capture
// anything. The words are read strictly in order, and End() comes after describe has taken its
// share.
template <class T>
void Register(const char* name, void (*describe)(T&, LineWords&) = nullptr) {
  CanvasTemplates::RegisterComponent(name, [describe](SceneObject& node, const std::vector<std::string>& all) {
    LineWords words(all);
    T& component = node.GetOrAddComponent<T>();
    if (describe) describe(component, words);
    words.End();
  });
}

}  // namespace

void UITemplateInstance::SetTrigger(std::string_view trigger) {
  Animator& animator = GetInstance<Animator>();
  // While inactive, the trigger set before is taken back first: after "a" and then "b", only "b"
  // is still set. OnEnable forgets the pending name, so that a later inactive spell does not reset
  // a trigger from an earlier one.
  if (!Object().ActiveInHierarchy()) animator.ResetTrigger(std::exchange(pendingTrigger_, trigger));
  animator.SetTrigger(trigger);
}

void KWHorizontalLayout::Layout() {
  Vector3 cursor{padding_left, 0, 0};
  for (SceneObject* child : Object().Children()) {
    if (!child->ActiveSelf()) continue;
    CanvasRect& rect = RectOf(*child);
    rect.pivot = pivot;
    child->transform.SetLocalPosition(isAnimated_ ? Lerp(child->transform.LocalPosition(), cursor, alpha_) : cursor);
    // Inactive children take no room. With padding 10, spacing 5 and widths 100 and 50, the
    // children stand at 10 and 115, and a third would stand at 170.
    cursor.x += rect.Size().x + spacing;
  }
}

// Moves nothing itself; OnUpdate does the steps. Called in the middle of a run, it starts again
// from where the children stand.
void KWHorizontalLayout::LayoutAnimated() {
  alpha_ = 0;
  isAnimated_ = true;
}

void KWHorizontalLayout::OnUpdate() {
  if (!LayoutPerFrame && !isAnimated_) return;
  // Each step covers the share alpha_ of the distance still left, so the move speeds up and then
  // settles: a child 80 away is 80, 70, 52.5 and then about 32.8 away. The ninth update has alpha_
  // 1 and arrives; the tenth, at 1.125, ends the animation and places the children directly.
  if (alpha_ > 1) isAnimated_ = false;
  Layout();
  alpha_ += 1.0f / ANIMATED_FRAME;
}

void KWHorizontalLayout::CopyFrom(const KWHorizontalLayout& original, const Copies&) {
  padding_left = original.padding_left;
  spacing = original.spacing;
  pivot = original.pivot;
  LayoutPerFrame = original.LayoutPerFrame;
}

void StretchToAnchor::SetAnchors(CanvasRect& top, CanvasRect& bottom) {
  topAnchor_ = &top;
  bottomAnchor_ = &bottom;
  Stretch();
}

void StretchToAnchor::Stretch() {
  if (!topAnchor_ || !bottomAnchor_) return;
  // Both anchors are placed first, because their local positions are read right below.
  topAnchor_->Place();
  bottomAnchor_->Place();
  const float top = topAnchor_->GetTransform().LocalPosition().y - topOffset;
  const float bottom = bottomAnchor_->GetTransform().LocalPosition().y + bottomOffset;
  // Positive offsets shorten the gap at both ends. If top is 300 and bottom is -212 after them,
  // the scale is 512 / 1024 = 0.5 and the centre lies at y 44.
  const float height = (top - bottom) / STRETCHED_HEIGHT;
  Transform& own = GetTransform();
  own.SetLocalPosition({own.LocalPosition().x, (top + bottom) / 2, 0});
  own.SetLocalScale({isFixAspectRatio ? height : 1, height, 1});
}

// The anchors are not taken over, so a copy stays as it is until it gets its own through
// SetAnchors.
void StretchToAnchor::CopyFrom(const StretchToAnchor& original, const Copies&) {
  topOffset = original.topOffset;
  bottomOffset = original.bottomOffset;
  isFixAspectRatio = original.isFixAspectRatio;
}

void UIRichTextFitter::Fit() {
  if (!text) return;
  CanvasRect& rect = RectOf(Object());
  // The cap is the reference width less a margin on both sides, so that a long caption can still
  // fit between the edges.
  rect.sizeDelta.x = std::min(WidthOf(text->text) * charaWidth + offset, Canvas::REFERENCE_WIDTH - 2 * SCREEN_MARGIN);
  const Canvas* canvas = fit && Object().Parent() ? Object().GetComponentInParent<Canvas>() : nullptr;
  if (!canvas) return;
  const float origin = canvas->GetTransform().ToLocal(Object().Parent()->transform.Position()).x;
  const float left = origin + rect.Area().x, right = left + rect.sizeDelta.x;
  const float edge = RectOf(canvas->Object()).Size().x / 2 - SCREEN_MARGIN;
  // The canvas is measured from its middle. With edge 500, a plate from 450 to 550 gets the shift
  // -50, and one from -530 gets 30. If it sticks out on both sides, the left edge wins; if it
  // fits, the shift is 0.
  const float shift = left < -edge ? -edge - left : std::min(edge - right, 0.0f);
  GetTransform().SetLocalPosition({shift, GetTransform().LocalPosition().y, 0});
}

void UIRichTextFitter::CopyFrom(const UIRichTextFitter& original, const Copies& copies) {
  text = copies(original.text);
  offset = original.offset;
  charaWidth = original.charaWidth;
  fit = original.fit;
}

void ScaleAnimation::Reflesh() {
  GetTransform().SetLocalScale(fromVal);
  prevAlpha_ = -1;
}

void ScaleAnimation::OnAnimatorValue(std::string_view name, float value) {
  if (name == "alpha") alpha = value;
}

void ScaleAnimation::OnLateUpdate() {
  // The scale is written only when alpha has changed, or after Reflesh has set prevAlpha_ to -1.
  // While the animator rests, a scale set by other code stays.
  if (std::exchange(prevAlpha_, alpha) != alpha) GetTransform().SetLocalScale(Current());
}

void ScaleAnimation::CopyFrom(const ScaleAnimation& original, const Copies&) {
  fromVal = original.fromVal;
  toVal = original.toVal;
}

void EnemyCharaAttacher::SetMaterial(std::shared_ptr<Texture> texture) {
  CanvasImage& shown = image ? *image : Object().GetOrAddComponent<CanvasImage>();
  shown.sprite = WholeSprite(std::move(texture));
  // Without a texture the image becomes fully transparent, so that no plain rectangle stands in
  // place of the picture.
  shown.color = Color().WithAlpha(shown.sprite ? 1 : 0);
}

void ContentSizeRestrict::Restrict() {
  auto* text = Object().GetComponent<CanvasText>();
  // Runs every frame, so the costly measuring is done only for a new text. A change of FontSize or
  // MaxContentSize alone does not fit the same text again.
  if (!text || text->text == fitted_) return;
  fitted_ = text->text;
  // Starts from the full size each time, so a short text after a long one gets its large letters
  // back. The loop then takes off 1 at a time until the height fits or SMALLEST_FONT is reached;
  // the box keeps its greatest height even if the text is still taller.
  text->fontSize = FontSize;
  while (text->fontSize > SMALLEST_FONT && text->PreferredSize(MaxContentSize.x).y > MaxContentSize.y) --text->fontSize;
  RectOf(Object()).SetSize({MaxContentSize.x, std::min(text->PreferredSize(MaxContentSize.x).y, MaxContentSize.y)});
}

void ContentSizeRestrict::CopyFrom(const ContentSizeRestrict& original, const Copies&) {
  MaxContentSize = original.MaxContentSize;
  FontSize = original.FontSize;
}

std::shared_ptr<const SpriteImage> WholeSprite(std::shared_ptr<Texture> texture) {
  if (!texture) return nullptr;
  auto sprite = std::make_shared<SpriteImage>();
  // The name has to be read before the texture is moved away in the next step.
  sprite->name = texture->Name();
  sprite->texture = std::move(texture);
  return sprite;
}

void RegisterTemplateParts() {
  Register<AnimatorHook>("AnimatorHook");
  Register<UITemplateInstance>("UITemplateInstance");
  Register<ScaleAnimation>("ScaleAnimation");
  Register<Billboard>("Billboard");
  // FROM TO: degrees about z; units upwards.
  const auto readEnds = [](auto& animation, LineWords& words) {
    animation.fromVal = words.Number();
    animation.toVal = words.Number();
  };
  Register<RotateAnimation>("RotateAnimation", readEnds);
  Register<TranslateAnimation>("TranslateAnimation", readEnds);
  // WIDTH
  Register<UIContentMaxSize>("UIContentMaxSize",
                             [](UIContentMaxSize& cap, LineWords& words) { cap.MaxWidth = words.Number(); });
  // STATE CONTROLLER OTHER_STATE, as often as needed.
  Register<AnimationClipOverrides>("AnimationClipOverrides", [](AnimationClipOverrides& overrides, LineWords& words) {
    while (!words.IsEmpty()) overrides.clipOverrides.push_back({words.Word(), {words.Word(), words.Word()}});
  });
  Register<SkillIconView>("SkillIconView");
  // Registered directly and not through Register, because Describe takes the whole list of words
  // itself.
  CanvasTemplates::RegisterComponent("RichTextCountAnimation", [](SceneObject& node, const auto& words) {
    node.AddComponent<RichTextCountAnimation>().Describe(words);
  });
  // [SECONDS]: of the animation with which its animator answers "isTouch".
  Register<KWButton>("KWButton", [](KWButton& button, LineWords& words) {
    // The assignment inside the condition is meant: a word on the line both switches the animation
    // on and gives its duration. Without one, duration keeps its default.
    if ((button.isButtonAnimation = !words.IsEmpty())) button.duration = words.Number();
  });
  // Shows the node's sprites 0 for on and 1 for off, which are listed above.
  Register<KWToggleButton>("KWToggleButton", [](KWToggleButton& toggle, LineWords&) {
    const auto& slots = toggle.Object().GetOrAddComponent<UIContainer>();
    toggle.imageOn = slots.GetSprite(0);
    toggle.imageOff = slots.GetSprite(1);
  });
  // PADDING SPACING PIVOT_X PIVOT_Y ["always"]
  Register<KWHorizontalLayout>("KWHorizontalLayout", [](KWHorizontalLayout& layout, LineWords& words) {
    layout.padding_left = words.Number();
    layout.spacing = words.Number();
    // Braces guarantee evaluation from left to right, so x is read before y. As arguments of an
    // ordinary call in parentheses, the two reads could swap.
    layout.pivot = {words.Number(), words.Number()};
    layout.LayoutPerFrame = words.Take("always");
  });
  // TOP BOTTOM ["evenly"]: the distances from the anchors.
  Register<StretchToAnchor>("StretchToAnchor", [](StretchToAnchor& stretch, LineWords& words) {
    stretch.topOffset = words.Number();
    stretch.bottomOffset = words.Number();
    stretch.isFixAspectRatio = words.Take("evenly");
  });
  // PATH CHARACTER_WIDTH ADDED_WIDTH ["inside"]
  Register<UIRichTextFitter>("UIRichTextFitter", [](UIRichTextFitter& fitter, LineWords& words) {
    fitter.text = &PartAt<CanvasText>(fitter.Object(), words.Word());
    fitter.charaWidth = words.Number();
    fitter.offset = words.Number();
    fitter.fit = words.Take("inside");
  });
  // PATH: of the image.
  Register<EnemyCharaAttacher>("EnemyCharaAttacher", [](EnemyCharaAttacher& attacher, LineWords& words) {
    attacher.image = &PartAt<CanvasImage>(attacher.Object(), words.Word());
  });
  // WIDTH HEIGHT FONT_SIZE
  Register<ContentSizeRestrict>("ContentSizeRestrict", [](ContentSizeRestrict& box, LineWords& words) {
    box.MaxContentSize = {words.Number(), words.Number()};
    box.FontSize = words.Number();
  });
}

}  // namespace game
