/*
 * Registers the readers that turn a component's line in a template into a scrolling, paging or
 * zooming component. A reader adds its component to the node, then goes through the words: an
 * option, followed by the number, path or button it takes. The readers for tables, rows and pages
 * build on a ScrollRect that the node must already have, while the zoom reader makes its own. An
 * unknown option, a missing word or a path that leads nowhere throws std::invalid_argument.
 */
#include "game/ui/widgets/lists/scroll_templates.h"

#include <stdexcept>
#include <string>
#include <vector>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_templates.h"
#include "game/ui/widgets/input/pinch_zoom.h"
#include "game/ui/widgets/lists/canvas_paging.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"

namespace game {
namespace {

// The words of a line, read one after the other.
class Words {
 public:
  // Keeps references to the node and the words, so it must not outlive the call that reads the
  // line.
  Words(SceneObject& node, const std::vector<std::string>& words) : node_(node), words_(words) {}

  // The end of the line is normal here and ends the reader's loop; a value missing after its
  // option throws in Word instead.
  bool Read(std::string& option) {
    if (next_ >= words_.size()) return false;
    option = words_[next_++];
    return true;
  }
  // std::stof and std::stoi stop at the first character that does not fit, so "4px" reads as 4; a
  // word that does not begin with a number throws.
  float Number() { return std::stof(Word("a number")); }
  int Count() { return std::stoi(Word("a number")); }
  SceneObject& Node() {
    const std::string& path = Word("a path");
    // The search starts at the parent, so siblings can be named; a node without a parent finds
    // nothing and is refused. The target has to exist when this line is read.
    SceneObject* found = node_.Parent() ? node_.Parent()->Find(path) : nullptr;
    if (!found) throw std::invalid_argument("there is no node " + path);
    return *found;
  }
  Button* ButtonAt() {
    SceneObject& node = Node();
    if (auto* button = node.GetComponent<Button>()) return button;
    throw std::invalid_argument(node.name + " is no button");
  }

 private:
  const std::string& Word(const char* what) {
    if (next_ >= words_.size()) throw std::invalid_argument(std::string(what) + " is missing");
    return words_[next_++];
  }

  SceneObject& node_;
  const std::vector<std::string>& words_;
  size_t next_ = 0;
};

[[noreturn]] void Refuse(const std::string& option) {
  throw std::invalid_argument("it has no \"" + option + "\"");
}

ScrollRect& ScrollOf(SceneObject& node) {
  if (auto* scroll = node.GetComponent<ScrollRect>()) return *scroll;
  throw std::invalid_argument("a line \"scrolls\" has to stand before it");
}

// A row that begins at the left edge of its window.
ScrollRect& RowOf(SceneObject& node) {
  ScrollRect& scroll = ScrollOf(node);
  scroll.horizontal = true;
  scroll.vertical = scroll.isElastic = false;
  const Vector2 size = RectOf(node).Size();
  // Anchors that coincide make sizeDelta the size itself. With the pivot at the same left middle
  // point, position zero lays the content's left edge on the window's.
  scroll.content->SetAnchors({0, 0.5f}, {0, 0.5f});
  scroll.content->pivot = {0, 0.5f};
  scroll.content->sizeDelta = size;
  scroll.content->SetAnchoredPosition({});
  return scroll;
}

void ReadTable(SceneObject& node, Words words) {
  // Looked up first, so that a node without a ScrollRect is refused before the table is added.
  ScrollRect& scroll = ScrollOf(node);
  node.AddComponent<CanvasSectionTableView>();
  for (std::string option; words.Read(option);) {
    if (option != "bar") Refuse(option);
    scroll.verticalHandle = &RectOf(words.Node());
  }
}

void ReadInfiniteScroll(SceneObject& node, Words words) {
  auto& row = node.AddComponent<InfiniteScroll>();
  row.content = RowOf(node).content;
  for (std::string option; words.Read(option);) {
    if (option == "item") {
      CanvasRect& item = RectOf(words.Node());
      // Moves the item below the row's content, so a path read later no longer finds it at its old
      // place.
      item.Object().SetParent(&row.content->Object(), false);
      // Anchored like the content in RowOf, so that the item's position counts from the row's left
      // edge.
      item.SetAnchors({0, 0.5f}, {0, 0.5f});
      item.pivot = {0, 0.5f};
      row.originalItem = &item;
    } else if (option == "copies") {
      row.instantateItemCount = words.Count();
    } else if (option == "offset") {
      row.offset = words.Number();
    } else {
      Refuse(option);
    }
  }
  // Can be checked only after the loop, since options may come in any order.
  if (!row.originalItem) throw std::invalid_argument("its item is missing");
}

void ReadSnap(SceneObject& node, Words words) {
  auto& snap = node.AddComponent<ScrollRectSnap>();
  // InfiniteScroll and ScrollRectSnap on one node work on the same content, as both take it from
  // the node's one ScrollRect.
  snap.Content = RowOf(node).content;
  for (std::string option; words.Read(option);) {
    if (option == "unit") {
      snap.unit = words.Number();
    } else if (option == "length") {
      snap.length = words.Count();
    } else if (option == "limited") {
      snap.limited = true;
    } else if (option == "threshold") {
      snap.dragThreshold = words.Number();
    } else if (option == "seconds") {
      snap.durationPerUnit = words.Number();
    } else if (option == "auto") {
      snap.autoTime = words.Number();
    } else if (option == "mark") {
      SceneObject& mark = words.Node();
      auto& toggle = mark.GetOrAddComponent<Toggle>();
      // The first child is what the toggle shows and hides; a mark without children leaves it
      // unset.
      if (!mark.Children().empty()) toggle.mark = mark.Children()[0]->GetComponent<CanvasElement>();
      // Begins unmarked, without telling listeners.
      toggle.SetIsOnWithoutNotify(false);
      snap.originalToggle = &toggle;
    } else if (option == "previous") {
      snap.prevButton = words.ButtonAt();
    } else if (option == "next") {
      snap.nextButton = words.ButtonAt();
    } else {
      Refuse(option);
    }
  }
}

void ReadPages(SceneObject& node, Words words) {
  auto& pages = node.AddComponent<PageController>();
  pages.scrollRect = &ScrollOf(node);
  for (std::string option; words.Read(option);) {
    if (option == "horizontal") {
      // Sets the direction of the pages alone; the ScrollRect keeps its own settings.
      pages.horizontal = true;
    } else if (option == "vertical") {
      pages.vertical = true;
    } else if (option == "previous") {
      pages.prevButton = words.ButtonAt();
    } else if (option == "next") {
      pages.nextButton = words.ButtonAt();
    } else {
      Refuse(option);
    }
  }
}

void ReadZoom(SceneObject& node, Words words) {
  node.AddComponent<CanvasClip>();
  auto& scroll = node.AddComponent<ScrollRectForPinchZoom>();
  scroll.horizontal = true;
  // The node itself is the window, and a new child, at first of the same size, is what moves in
  // it.
  scroll.viewport = &RectOf(node);
  scroll.content = &AddRect(node, "Content", scroll.viewport->Size());
  auto& zoom = node.AddComponent<PinchZoom>();
  for (std::string option; words.Read(option);) {
    if (option == "target") {
      // The target also serves as the pivot's rectangle, and the content takes the size it has at
      // this moment.
      zoom.Target = zoom.PivotRect = &RectOf(words.Node());
      scroll.content->sizeDelta = zoom.Target->Size();
    } else if (option == "min") {
      zoom.minScale = words.Number();
    } else if (option == "max") {
      zoom.maxScale = words.Number();
    } else if (option == "inches") {
      zoom.screenScaleUnit = words.Number();
    } else if (option == "seconds") {
      zoom.elasticity = words.Number();
    } else if (option == "noTaps") {
      zoom.doubleTapEnabled = false;
    } else {
      Refuse(option);
    }
  }
  // Without a target there is nothing to scale, so the line is refused even if its other options
  // are right.
  if (!zoom.Target) throw std::invalid_argument("its target is missing");
}

template <class T>
void ReadPlain(SceneObject& node, Words words) {
  node.AddComponent<T>();
  // These components take no options: the first further word is refused.
  for (std::string option; words.Read(option);) Refuse(option);
}

}  // namespace

void RegisterScrollTemplates() {
  const auto add = [](const char* name, void (*read)(SceneObject&, Words)) {
    // A fresh Words for each node starts again at the first word; the reader itself is a plain
    // function and keeps no state between nodes.
    CanvasTemplates::RegisterComponent(
        name, [read](SceneObject& node, const std::vector<std::string>& words) { read(node, Words(node, words)); });
  };
  // These names are what template lines call the components by, so renaming one breaks the
  // templates that use it.
  add("CanvasSectionTableView", ReadTable);
  add("InfiniteScroll", ReadInfiniteScroll);
  add("ScrollRectSnap", ReadSnap);
  add("PageController", ReadPages);
  add("PinchZoom", ReadZoom);
  add("MultiScroll", ReadPlain<MultiScroll>);
  add("ScrollFocus", ReadPlain<ScrollFocus>);
  add("ScrollRectVelocityMultiplyer", ReadPlain<ScrollRectVelocityMultiplyer>);
}

}  // namespace game
