#include "game/screens/battle/lent_views.h"

#include "game/ui/chrome/navigation_bar.h"

namespace game {
namespace {

using Part = std::shared_ptr<DisplayObject>;

Part CreateNavigationBar(const std::string& title) {
  const auto bar = std::make_shared<NavigationBar>(NavigationBarKind::PLAIN, [] {});
  bar->SetTitle(title);
  bar->SetIsBackable(false);
  return bar;
}

void Destroy(Part& part) {
  if (auto* view = dynamic_cast<AppDisplayObjectContainer*>(part.get())) view->Destroy();
}

}  // namespace

BattleStartView::Frame StartViewFrame() {
  BattleStartView::Frame frame;
  frame.createNavigationBar = CreateNavigationBar;
  frame.destroy = Destroy;
  return frame;
}

ResultActions ResultScreenActions() {
  ResultActions actions;
  actions.createNavigationBar = CreateNavigationBar;
  actions.destroy = Destroy;
  return actions;
}

}  // namespace game
