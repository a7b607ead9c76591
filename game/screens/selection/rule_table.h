// The rules of one stage as a table on a panel: retries, the deck's cost, and the cards whose costs differ there. It
// needs LinkageSWF::TOWER and COMMON_SELECT_MENU.
#pragma once

#include <vector>

#include "game/ui/widgets/views/view.h"

namespace game {

struct ImmutableDeckCostCutModel;

class StitchedFrameRuleTableView : public AppDisplayObjectContainer {
 public:
  StitchedFrameRuleTableView() : AppDisplayObjectContainer(nullptr) {}
  // A cost of 0: there is no rule about it.
  void Update(bool isRetryEnabled, int maxDeckCost, const std::vector<ImmutableDeckCostCutModel>& costCuts);
  void Destroy() override;

 private:
  std::shared_ptr<AppDisplayObjectContainer> table_, frame_;
};

}  // namespace game
