// The ideas that a tournament can have, each with its banner.
#pragma once

#include "game/models/modes/custom_battle.h"
#include "game/ui/menus/select_menu.h"

namespace game {

// Its owner destroys it, when it has completed or is no longer wanted.
class ConceptBannerSelectMenuViewController : public RadioButtonMenuViewController {
 public:
  ConceptBannerSelectMenuViewController(std::vector<ConceptBannerInfo> banners, int selectedIndex);
  int SelectedIndex() const { return selected_; }

 private:
  SelectMenuCell::Icons CreateIconsAt(int index) const override;
  float GetCellHeight(int index) const override;
  void OnSelectMenuCell(int index) override;

  std::vector<ConceptBannerInfo> banners_;
  int selected_;
};

}  // namespace game
