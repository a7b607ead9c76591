/*
 * Turns the terms into a select menu, one entry for each in the same order, so the index chosen
 * there is also the index into `terms`.
 */
#include "game/ui/menus/report_menu.h"

#include "game/ui/frame/main_scene.h"
#include "game/ui/menus/select_menu.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {

void PresentReportMenu(std::string title, const std::vector<ReportMenuEntry>& terms,
                       std::function<void(std::size_t index)> selected) {
  MenuEntries entries;
  for (const ReportMenuEntry& entry : terms) {
    entries.push_back(std::make_shared<SelectMenuInfo>(
        SelectMenuInfo{.Title = entry.term + (entry.isRunning ? "[開催中]" : ""), .ButtonEnabled = entry.hasReport}));
  }
  const auto menu =
      std::make_shared<SelectMenuViewController>(*CameraHelper::ModalLayer(), std::move(title), std::move(entries));
  menu->TitleIconCallback = [](int) { return SelectMenuIconFactory::Season(); };
  // Weak, because the menu itself holds this callback; a shared pointer would keep the menu alive
  // in a cycle.
  const auto close = [menu = std::weak_ptr(menu)] {
    if (const auto closed = menu.lock()) closed->Destroy();
  };
  menu->CloseCallback = close;
  menu->SelectMenuCellCallback = [selected = std::move(selected), close](int index, SelectMenuInfo&) {
    // Copied to the stack first, since closing destroys the menu that holds this callback and its
    // captures.
    const auto choose = selected;
    close();
    choose(static_cast<std::size_t>(index));
  };
  AppViewController::Present(menu);
}

}  // namespace game
