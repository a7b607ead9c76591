// A screen of one list, which is built anew at each appearance and stands where the player has left it.
#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

class SectionTableView;

class TableViewController : public AppViewController {
 public:
  using AppViewController::AppViewController;

  void Disappear(bool animated) override;

 protected:
  // In place of the last one, below all other views. Its cells are told before.
  void ShowTable(std::shared_ptr<SectionTableView> table);
  std::shared_ptr<SectionTableView> table_;

 private:
  void RemoveTable();

  std::optional<float> scrollY_;
};

}  // namespace game
