/*
 * Remembers how far the visible lists of a view are scrolled and gives these positions to the view
 * built in its place. Lists are matched by their order in the tree alone, so nothing is put back
 * when the two views differ in their number of lists.
 */
#include "game/ui/widgets/lists/list_places.h"

#include <utility>

#include "game/ui/widgets/lists/scroll_view.h"

namespace game {
namespace {

// Goes depth first, a list before those inside it. A hidden container is skipped with all it
// holds.
void GatherLists(const DisplayObjectContainer& container, std::vector<ScrollView*>& lists) {
  for (const auto& child : container.Children()) {
    const auto* inner = dynamic_cast<const DisplayObjectContainer*>(child.get());
    if (!inner || !inner->visible) continue;
    if (auto* list = dynamic_cast<ScrollView*>(child.get())) lists.push_back(list);
    GatherLists(*inner, lists);
  }
}

}  // namespace

void ListPlaces::Note(const DisplayObjectContainer& view) {
  std::vector<ScrollView*> lists;
  GatherLists(view, lists);
  places_.clear();
  for (const ScrollView* list : lists) places_.push_back(list->ScrollY());
}

void ListPlaces::PutBack(const DisplayObjectContainer& view) {
  const std::vector<float> places = std::exchange(places_, {});
  std::vector<ScrollView*> lists;
  GatherLists(view, lists);
  for (std::size_t i = 0; i < lists.size() && lists.size() == places.size(); ++i)
    if (lists[i]->ScrollY() >= lists[i]->MaxScrollY()) lists[i]->SetScrollY(places[i]);
}

}  // namespace game
