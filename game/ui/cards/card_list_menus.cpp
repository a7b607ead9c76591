/*
 * Opens the sort and the filter menu and tells the caller when the player has changed something.
 * Opening either one first closes the last, which is remembered by a weak pointer and so not kept
 * alive from here. On completion the menu is destroyed, and after that the caller is called if the
 * result differs from the start.
 */
#include "game/ui/cards/card_list_menus.h"

#include "game/ui/frame/main_scene.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {
namespace {

MenuEntries SortEntries(const std::vector<CardSort>& keys, CardSort active) {
  MenuEntries entries;
  for (const CardSort key : keys)
    entries.push_back(RadioButtonInfo(std::string(CardSorter::GetSortTitle(key)), key == active));
  return entries;
}

}  // namespace

// The entries are built before the keys are moved away, because the base is initialised ahead of
// the members. Both keep the same order, so a cell's index is also the index of its key.
CardSortMenuViewController::CardSortMenuViewController(DisplayObjectContainer& container, std::vector<CardSort> keys,
                                                       CardSort active)
    : RadioButtonMenuViewController(container, "並び替え", SortEntries(keys, active)),
      CardSortList(std::move(keys)),
      ActiveCardSort(active) {
  FooterType = SelectMenuFooterType::COMPLETE;
  TitleIconCallback = [this](int index) {
    return SelectMenuIconFactory::CardSortAt(CardSortList.at(static_cast<std::size_t>(index)));
  };
}

void CardSortMenuViewController::OnSelectMenuCell(int index) {
  ActiveCardSort = CardSortList.at(static_cast<std::size_t>(index));
  RadioButtonMenuViewController::OnSelectMenuCell(index);
}

void CardListMenus::OpenSort(const ICardSortInfo& info, std::function<void(CardSort)> changed) {
  Close();
  const CardSort before = info.GetCardSort();
  const auto menu = std::make_shared<CardSortMenuViewController>(*CameraHelper::ModalLayer(), info.List(), before);
  // A raw pointer, since a shared one inside the menu's own callback would make the menu own
  // itself.
  menu->CompleteCallback = [menu = menu.get(), before, changed = std::move(changed)] {
    menu->Destroy();
    if (menu->ActiveCardSort != before) changed(menu->ActiveCardSort);
  };
  menu_ = menu;
  AppViewController::Present(menu);
}

void CardListMenus::OpenFilter(std::shared_ptr<IFilterInfoList> filters, std::function<void()> changed) {
  Close();
  if (!filters) return;
  const auto menu = std::make_shared<MultiFilterViewController>(*CameraHelper::ModalLayer(), std::move(filters));
  menu->CompleteCallback = [menu = menu.get(), changed = std::move(changed)] {
    menu->Destroy();
    if (menu->IsUpdatedState()) changed();
  };
  menu_ = menu;
  AppViewController::Present(menu);
}

void CardListMenus::Close() {
  // A completed menu has been destroyed but may still lock, hence the second test.
  if (const auto menu = std::exchange(menu_, {}).lock(); menu && !menu->IsDestroyed()) menu->Destroy();
}

}  // namespace game
