// The cells of the quest screens and the lists that hold them. They show what they are given and report taps by their
// place. Their templates are in the bundle "canvas/vscpu/quest".
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "game/models/selection/quest.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"

namespace game {

using SelectIndex = std::function<void(int index)>;
using QuestAreas = std::vector<std::shared_ptr<QuestAreaModel>>;
using QuestStages = std::vector<std::shared_ptr<BattleStageModel>>;

class QuestListView : public Component {
 public:
  void UpdateView(QuestAreas areas, float topPadding, std::optional<float> scrollY, SelectIndex selected);
  float ScrollY() const { return table_ ? table_->ScrollY() : 0; }

 private:
  Handle<CanvasSectionTableView> table_;
};

// The area's banner, above its stages.
class QuestHeaderView : public Component {
 public:
  void ShowBanner(const QuestAreaModel& area);
};

class QuestStageListView : public Component {
 public:
  // An empty tap sound leaves the usual one.
  void ShowStageCells(QuestStages stages, const std::string& tapSound, SelectIndex selected,
                      SelectIndex selectedReward);
  void UpdateStamina();  // to what the stages say now

 private:
  QuestStages stages_;
  Handle<CanvasSectionTableView> table_;
};

}  // namespace game
