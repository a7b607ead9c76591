/*
 * Offers the orders for evolution items as radio buttons and hands on the one chosen. A row's
 * index is also its place in SORT_LIST, which ties rows, icons and selection together. A tap
 * changes only the order that the menu holds; completing writes it to the cache, and the callback
 * set in Open closes the menu and reports a changed order.
 */
#include "game/ui/menus/item_sort_menu.h"

#include "game/ui/frame/main_scene.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {
namespace {

// An index outside the list raises std::out_of_range.
EvolutionItemSort SortAt(int index) {
  return EvoItemSortHelper::SORT_LIST.at(static_cast<std::size_t>(index));
}

MenuEntries SortEntries(EvolutionItemSort active) {
  MenuEntries entries;
  for (const EvolutionItemSort sort : EvoItemSortHelper::SORT_LIST)
    entries.push_back(RadioButtonInfo(std::string(EvoItemSortHelper::GetSortTitle(sort)), sort == active));
  return entries;
}

}  // namespace

EvoItemSortViewController::EvoItemSortViewController(DisplayObjectContainer& container, EvolutionItemSort activeSort)
    : RadioButtonMenuViewController(container, "並び順", SortEntries(activeSort)), activeSort_(activeSort) {
  FooterType = SelectMenuFooterType::COMPLETE;
  TitleIconCallback = [](int index) -> MenuIcon {
    using enum EvolutionItemSort;
    const EvolutionItemSort sort = SortAt(index);
    return sort == RARITY ? SelectMenuIconFactory::ItemRarity()
           : sort == TYPE ? SelectMenuIconFactory::ItemType()
                          : SelectMenuIconFactory::New();
  };
}

void EvoItemSortViewController::OnSelectMenuCell(int index) {
  activeSort_ = SortAt(index);
  RadioButtonMenuViewController::OnSelectMenuCell(index);
}

void EvoItemSortViewController::OnSelectComplete() {
  // Stored before the base class goes on, so whatever runs from there already finds the new order
  // in the cache.
  EvoItemSortHelper::SetSortCache(activeSort_);
  RadioButtonMenuViewController::OnSelectComplete();
}

void EvoItemSortViewController::Open(EvolutionItemSort activeSort, std::function<void(EvolutionItemSort)> changed) {
  const auto menu = std::make_shared<EvoItemSortViewController>(*CameraHelper::ModalLayer(), activeSort);
  // The callback holds a raw pointer, because a shared one stored in the menu itself would keep
  // the menu alive for good.
  menu->CompleteCallback = [menu = menu.get(), activeSort, changed = std::move(changed)] {
    const EvolutionItemSort chosen = menu->activeSort_;
    menu->Destroy();
    if (chosen != activeSort) changed(chosen);
  };
  AppViewController::Present(menu);
}

}  // namespace game
