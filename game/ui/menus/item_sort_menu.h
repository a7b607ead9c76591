// The menu that orders lists of evolution items. The device remembers the choice.
#pragma once

#include "game/definitions/rewards/evo_item.h"
#include "game/ui/menus/select_menu.h"

namespace game {

class EvoItemSortViewController : public RadioButtonMenuViewController {
 public:
  EvoItemSortViewController(DisplayObjectContainer& container, EvolutionItemSort activeSort);

  // On the modal layer. `changed` is not called for the order that it began with.
  static void Open(EvolutionItemSort activeSort, std::function<void(EvolutionItemSort)> changed);

 protected:
  void OnSelectMenuCell(int index) override;
  void OnSelectComplete() override;

 private:
  EvolutionItemSort activeSort_;
};

}  // namespace game
