// The two menus that the header of a list of cards opens.
#pragma once

#include "game/models/cards/card_box_state.h"
#include "game/ui/menus/select_menu.h"

namespace game {

class CardSortMenuViewController : public RadioButtonMenuViewController {
 public:
  CardSortMenuViewController(DisplayObjectContainer& container, std::vector<CardSort> keys, CardSort active);

  const std::vector<CardSort> CardSortList;
  CardSort ActiveCardSort;  // read it when the menu completes

 protected:
  void OnSelectMenuCell(int index) override;
};

// Shows one of them at a time on the modal layer, and calls back when the player has changed something.
class CardListMenus {
 public:
  void OpenSort(const ICardSortInfo& info, std::function<void(CardSort)> changed);
  void OpenFilter(std::shared_ptr<IFilterInfoList> filters, std::function<void()> changed);
  void Close();  // without a call

 private:
  std::weak_ptr<SelectMenuViewController> menu_;
};

}  // namespace game
