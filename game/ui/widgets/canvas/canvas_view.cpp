/*
 * Turns templates into views and gives code the means to find the parts in them. A creation
 * operation loads the template, clones it below the parent and adds the wanted view class to the
 * clone on request. The containers hold nodes, copy sources and sprites under names, and CopyFrom
 * carries their settings over to a clone. RegisterCanvasWidgets connects the component names used
 * in templates with functions that add the component to a node and set it up from the words of the
 * line, so it has to run before such a template is read.
 */
#include "game/ui/widgets/canvas/canvas_view.h"

#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/draw/scene_template.h"
#include "game/base/scene_objects.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/canvas/canvas_behaviours.h"
#include "game/ui/widgets/canvas/canvas_layout.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/icons/title_icons.h"
#include "game/ui/widgets/lists/scroll_templates.h"
#include "game/ui/widgets/texts/dynamic_fonts.h"

namespace game {

// --- creation

CreateViewOperation::CreateViewOperation(std::string_view directory, std::string assetName, SceneObject& parent)
    : assetName_(std::move(assetName)),
      load_(AssetBundleUtils::LoadCanvasAsset(std::string(directory), assetName_)),
      parent_(&parent) {}

bool CreateViewOperation::IsDone() {
  return !load_->keepWaiting();
}

void CreateViewOperation::OnUpdateEnd() {
  if (load_->keepWaiting()) return;  // it was given up
  const auto asset = load_->GetAsset<SceneTemplate>();
  std::string error = load_->error();
  // Only when the load itself reported nothing, so that its own message is not replaced.
  if (error.empty() && !asset) error = "there is no template " + assetName_;
  if (!error.empty()) return SetError("CanvasAssetRequest Error: " + error);
  // Comes after the errors, so a failed load is reported even when the parent has gone in the
  // meantime.
  if (!parent_) return;
  view_ = &asset->Object().Clone(parent_.Get());
  // The clone brings the layer of its template; it has to take that of the parent it now stands
  // under.
  EngineUtils::SetLayer(*view_, parent_->layer);
}

// Needs a view; GetView checks for one before it calls this. With three children the indices 0 to
// 2 are valid, others throw.
SceneObject& CreateViewOperation::Child(int index) const {
  const auto children = view_->Children();
  if (index < 0 || static_cast<std::size_t>(index) >= children.size())
    throw std::out_of_range(view_->name + " has no child " + NumberText(index));
  return *children[static_cast<std::size_t>(index)];
}

// The described children come first, then the slots of a UIContainer. The second way is also taken
// when a ChildContainer is there but does not know the name.
SceneObject& CanvasView::Child(std::string_view name) const {
  const auto* container = Object().GetComponent<ChildContainer>();
  if (SceneObject* child = container ? container->GetChildByName(name) : nullptr) return *child;
  // Where nobody has described the template, the child is made up.
  if (auto* slots = Object().GetComponent<UIContainer>()) return slots->GetObject<CanvasRect>(name)->Object();
  throw std::out_of_range(Object().name + " has no child " + std::string(name));
}

// --- containers

SceneObject* ChildContainer::GetChildByName(std::string_view name) const {
  // Compares the names of the nodes themselves, not the keys of namedComponents. Empty references
  // are skipped, and of several nodes with the same name the first one listed is found.
  for (const ObjectRef& child : childs)
    if (child && child->name == name) return child.Get();
  return nullptr;
}

void ChildContainer::CopyFrom(const ChildContainer& original, const Copies& copies) {
  // Node references go through copies, unlike plain values, because a clone has nodes of its own.
  childs = copies(original.childs);
  for (const auto& [name, part] : original.namedComponents) namedComponents[name] = copies(part);
}

SceneObject& TemplateContainer::Instantiate(const SceneObject& original, SceneObject& parent,
                                            std::string_view instanceName) {
  SceneObject& copy = original.Clone(&parent);
  if (!instanceName.empty()) copy.name = instanceName;
  EngineUtils::SetLayer(copy, parent.layer);
  copy.SetActive(true);  // the original is hidden in its own template
  return copy;
}

// Gives the same instance again for the same key. A copy is made only while the reference under
// the key is empty, as it is on first use. A missing original is noticed before the map is
// touched, so it leaves no empty entry behind.
SceneObject* TemplateContainer::Keep(const ObjectRef& original, std::string key, std::string_view instanceName) {
  if (!original) return nullptr;
  ObjectRef& instance = namedInstances_[std::move(key)];
  if (!instance) {
    instance = &Instantiate(*original, Object(), instanceName);
    instances_.push_back(instance);
  }
  return instance.Get();
}

SceneObject* TemplateContainer::Instantiate(std::string_view instanceName) {
  // The instance name serves as the key. OnStart uses the empty name, so a later call without a
  // name gets the copy made then.
  return Keep(defaultTemplate, std::string(instanceName), instanceName);
}

SceneObject* TemplateContainer::InstantiateWithName(std::string_view templateName, std::string_view instanceName) {
  const auto found = namedTemplates.find(templateName);
  if (found == namedTemplates.end()) return nullptr;
  // Template "Row" with the instance name "First" is kept under "Row_First", so two templates can
  // each have a "First"; the object itself is just called "First".
  return Keep(found->second, std::string(templateName) + "_" + std::string(instanceName), instanceName);
}

// Only the templates are carried over. Instances already made stay with the original, and the
// clone makes its own.
void TemplateContainer::CopyFrom(const TemplateContainer& original, const Copies& copies) {
  defaultTemplate = copies(original.defaultTemplate);
  for (const auto& [name, part] : original.namedTemplates) namedTemplates[name] = copies(part);
}

std::shared_ptr<const SpriteImage> SpriteContainer::SetSprite(std::string_view name) {
  for (const auto& sprite : sprites) {
    if (!sprite || sprite->name != name) continue;
    // Without an image the sprite is still looked up and returned.
    if (image) {
      image->sprite = sprite;
      // After the assignment, because the size is that of the new sprite.
      image->SetNativeSize();
    }
    return sprite;
  }
  return nullptr;
}

void SpriteContainer::CopyFrom(const SpriteContainer& original, const Copies& copies) {
  image = copies(original.image);
  // The list is copied but the sprites in it are shared, as they are constant.
  sprites = original.sprites;
}

// --- content

void UIContent::SetPreferredHeaderHeight(float height) {
  // An unchanged height costs no new layout.
  if (height == headerHeight_) return;
  headerHeight_ = height;
  UpdateRect();
}

void UIContent::SetPreferredFooterHeight(float height) {
  if (height == footerHeight_) return;
  footerHeight_ = height;
  UpdateRect();
}

// Works for a rectangle anchored to both the lower and the upper edge of its parent, where
// sizeDelta.y is the difference to the parent's height. At a width of 512 the scale is 0.5: a
// header of 100 and a footer of 60 give top = -50, bottom = 30 and a difference of -80. With the
// pivot at 0.5 the position is 30 - 40 = -10, the middle between both borders. When the width
// changes, this has to be called again.
void UIContent::UpdateRect() {
  CanvasRect& rect = RectOf(Object());
  const float scale = rect.Size().x / ORIGINAL_WIDTH;
  const float bottom = scale * footerHeight_, top = -scale * headerHeight_;
  rect.sizeDelta.y = top - bottom;
  Vector3 position = rect.AnchoredPosition();
  position.y = bottom + rect.sizeDelta.y * rect.pivot.y;
  rect.SetAnchoredPosition(position);
}

void UIContent::CopyFrom(const UIContent& original, const Copies&) {
  headerHeight_ = original.headerHeight_;
  footerHeight_ = original.footerHeight_;
}

// --- templates

namespace {

using Words = std::vector<std::string>;

// Places count from 0. The text in what completes the message: a UIContent line with one word
// fails with "it needs the footer's height".
const std::string& WordAt(const Words& words, std::size_t place, const char* what) {
  if (place >= words.size()) throw std::invalid_argument(std::string("it needs ") + what);
  return words[place];
}

// A single dot means the node that carries the component. Other paths are searched from that node,
// and their target has to exist when the line is read, so it must stand earlier in the template.
SceneObject& PartOf(SceneObject& node, const std::string& path) {
  SceneObject* part = path == "." ? &node : node.Find(path);
  if (!part) throw std::invalid_argument("there is no node " + path + " above");
  return *part;
}

}  // namespace

void RegisterCanvasWidgets() {
  using CanvasTemplates::RegisterComponent;

  RegisterScrollTemplates();
  RegisterTitleIcons();
  RegisterTemplateParts();
  // PATH [NAME]: a child for code to find, with a name also its components by that. One line for each.
  RegisterComponent("ChildContainer", [](SceneObject& node, const Words& words) {
    // Several lines on a node fill one container, so an existing one is used again.
    auto& container = node.GetOrAddComponent<ChildContainer>();
    SceneObject& part = PartOf(node, WordAt(words, 0, "the path of a node"));
    container.childs.emplace_back(&part);
    // A later line with the same name replaces the entry here, while childs keeps both nodes.
    if (words.size() > 1) container.namedComponents[words[1]] = &part;
  });
  // PATH [NAME]: a hidden node to be copied, by default or under that name. One line for each.
  RegisterComponent("TemplateContainer", [](SceneObject& node, const Words& words) {
    auto& container = node.GetOrAddComponent<TemplateContainer>();
    // This does not hide the part; the template has to do that, and Instantiate shows each copy.
    SceneObject& part = PartOf(node, WordAt(words, 0, "the path of a node"));
    (words.size() > 1 ? container.namedTemplates[words[1]] : container.defaultTemplate) = &part;
  });
  // PATH: the image that shows one of the node's sprites, which are listed above.
  RegisterComponent("SpriteContainer", [](SceneObject& node, const Words& words) {
    auto& container = node.AddComponent<SpriteContainer>();
    container.image = PartOf(node, WordAt(words, 0, "the path of an image")).GetComponent<CanvasImage>();
    // Fails while the template is read instead of leaving a container that shows nothing.
    if (!container.image) throw std::invalid_argument(words[0] + " is no image");
    // Copied at this moment, so sprites listed further down would not arrive. Without a
    // UIContainer the list stays empty and SetSprite finds nothing.
    if (const auto* slots = node.GetComponent<UIContainer>()) container.sprites = slots->sprites;
  });
  // [HEADER FOOTER]: the heights that it leaves free.
  RegisterComponent("UIContent", [](SceneObject& node, const Words& words) {
    auto& content = node.AddComponent<UIContent>();
    // Without words both heights stay 0 and the content fills its parent.
    if (words.empty()) return;
    content.SetPreferredHeaderHeight(std::stof(words[0]));
    // Once a header is given, the footer is required, even if it is 0. A word that does not begin
    // with a number makes std::stof throw.
    content.SetPreferredFooterHeight(std::stof(WordAt(words, 1, "the footer's height")));
  });
  // ["sized"] [PATH]: takes the picture's size; a node that is shown while there is no picture.
  RegisterComponent("MaterialImage", [](SceneObject& node, const Words& words) {
    auto& image = node.AddComponent<MaterialImage>();
    // The words may come in either order. "sized" is reserved, so a node of that name cannot be
    // given as the indicator; of several paths the last one counts.
    for (const std::string& word : words) {
      if (word == "sized")
        image.updateSize = true;
      else
        image.indicator = &PartOf(node, word);
    }
  });
  // FONT: by its name among the named fonts, for the text above.
  RegisterComponent("DynamicFont", [](SceneObject& node, const Words& words) {
    node.AddComponent<DynamicFont>().fontName = WordAt(words, 0, "the font's name");
  });
  RegisterComponent("SafeAreaContent", [](SceneObject& node, const Words&) { node.AddComponent<SafeAreaContent>(); });
  // [X Y]: the share of the node that the particles take.
  RegisterComponent("ParticleRectShape", [](SceneObject& node, const Words& words) {
    auto& shape = node.AddComponent<ParticleRectShape>();
    if (words.empty()) return;
    shape.scaleX = std::stof(words[0]);
    shape.scaleY = std::stof(WordAt(words, 1, "the share of the height"));
  });
  // [SOUND]: for every use of the button or toggle above; by default that of a tap on a selection.
  for (const char* name : {"ButtonSE", "ToggleButtonSE"}) {
    // One function serves both names, because ToggleButtonSE is an alias of ButtonSE.
    RegisterComponent(name, [](SceneObject& node, const Words& words) {
      auto& sound = node.AddComponent<ButtonSE>();
      // Without a word seClick stays empty, which selects the default sound.
      if (!words.empty()) sound.seClick = words[0];
    });
  }
  RegisterComponent("BlinkChildren", [](SceneObject& node, const Words&) { node.AddComponent<BlinkChildren>(); });
  // PATH PATH PATH: where the film is seen, and what is shown while it loads and while it is paused.
  RegisterComponent("MovieDisplay", [](SceneObject& node, const Words& words) {
    auto& movie = node.AddComponent<MovieDisplay>();
    // The node for the film may be a plain one; it gets a raw image if it has none. All three
    // paths are required, while player and videoPath are left for code to set.
    movie.display = &PartOf(node, WordAt(words, 0, "a node for the film")).GetOrAddComponent<CanvasRawImage>();
    movie.indicator = &PartOf(node, WordAt(words, 1, "what shows that it is loading"));
    movie.pauseIcon = &PartOf(node, WordAt(words, 2, "what shows that it is paused"));
  });
  RegisterComponent("UIButton", [](SceneObject& node, const Words&) { node.AddComponent<UIButton>(); });
  // Moves the object "Base" of the node's list while it is pressed.
  RegisterComponent("UIShiftDownButton",
                    [](SceneObject& node, const Words&) { node.AddComponent<UIShiftDownButton>(); });
}

}  // namespace game
