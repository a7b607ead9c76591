#include "game/ui/widgets/canvas/template_nodes.h"

#include <stdexcept>
#include <string>

#include "engine/canvas/canvas_rect.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/canvas/ui_container.h"

namespace game {
namespace {

SceneObject& RequiredNode(SceneObject* node, const SceneObject& root, std::string_view name) {
  if (!node) throw std::runtime_error("The template of " + root.name + " has no " + std::string(name));
  return *node;
}

}  // namespace

SceneObject& NodeAt(const SceneObject& root, std::string_view path) {
  return RequiredNode(root.Find(path), root, path);
}

SceneObject& ListedNode(const SceneObject& owner, std::string_view name) {
  auto* container = owner.GetComponent<UIContainer>();
  if (container && container->isStandIn) container->GetObject<CanvasRect>(name);  // which grows it
  return RequiredNode(container ? container->GetObject(name) : nullptr, owner, name);
}

void ScrollOver(const SceneObject& list, SceneObject& sheet) {
  CanvasRect& scrolled = *list.GetComponent<ScrollRect>()->content;
  RebuildLayout(sheet);
  scrolled.sizeDelta.y = RectOf(sheet).Size().y;
  sheet.SetParent(&scrolled.Object(), false);
  RectOf(sheet).SetAnchoredPosition({});
}

}  // namespace game
