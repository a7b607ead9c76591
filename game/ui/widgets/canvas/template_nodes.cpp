/*
 * Finds nodes in a template's copy by path, or in an owner's container by name. NodeAt and
 * ListedNode throw through RequiredNode when the node is missing, while OptionalNode builds an
 * invisible one in its place and logs the gap once per path and template name. ScrollOver moves a
 * found sheet into the content of a scrolling list.
 */
#include "game/ui/widgets/canvas/template_nodes.h"

#include <set>
#include <stdexcept>
#include <string>

#include "engine/base/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_rect.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/canvas/ui_container.h"
#include "engine/run/loop_state.h"

namespace game {
namespace {

SceneObject& RequiredNode(SceneObject* node, const SceneObject& root, std::string_view name) {
  if (!node) throw std::runtime_error("The template of " + root.name + " has no " + std::string(name));
  return *node;
}

struct MissingNodes {
  std::set<std::string> told;  // each copy of a template lacks the same
};

}  // namespace

SceneObject& NodeAt(const SceneObject& root, std::string_view path) {
  return RequiredNode(root.Find(path), root, path);
}

SceneObject& OptionalNode(SceneObject& root, std::string_view path) {
  if (SceneObject* node = root.Find(path)) return *node;
  const std::string missing = std::string(path) + " in the template " + root.name;
  if (LoopState<MissingNodes>().told.insert(missing).second) LogInfo("Art to be described: " + missing);
  const std::size_t slash = path.rfind('/');
  // Missing parents are built first: if only "a" exists of "a/b/c", the call for "a/b" makes "b",
  // and "c" then goes into it. Without a slash, npos + 1 wraps to 0, so the whole path is the
  // name.
  SceneObject& parent = slash == path.npos ? root : OptionalNode(root, path.substr(0, slash));
  SceneObject& unseen = AddRect(parent, std::string(path.substr(slash + 1)), {}).Object();
  unseen.AddComponent<CanvasGroup>().alpha = 0;
  return unseen;
}

SceneObject& ListedNode(const SceneObject& owner, std::string_view name) {
  auto* container = owner.GetComponent<UIContainer>();
  if (container && container->isStandIn) container->GetObject<CanvasRect>(name);  // which grows it
  return RequiredNode(container ? container->GetObject(name) : nullptr, owner, name);
}

void ScrollOver(const SceneObject& list, SceneObject& sheet) {
  CanvasRect& scrolled = *list.GetComponent<ScrollRect>()->content;
  // Must come before Size() is read, or the list would get a height from before the layout.
  RebuildLayout(sheet);
  scrolled.sizeDelta.y = RectOf(sheet).Size().y;
  sheet.SetParent(&scrolled.Object(), false);
  RectOf(sheet).SetAnchoredPosition({});
}

}  // namespace game
