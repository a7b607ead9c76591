// What the beginner's guide asks of the server. The tasks fail with an APIErrorException.
#pragma once

#include "engine/run/task.h"
#include "game/models/modes/guide.h"

namespace game::GuideAPIRepository {

Task<GuideListModel> List();
Task<GuidePanelModel> ClearPanel(const GuidePanelModel& panel);  // one that is done by looking at its page
Task<GuideReceiveRewardModel> ReceiveReward(const GuidePanelModel& panel);
void Link(const GuidePanelModel& panel);  // it was looked at; nobody waits

}  // namespace game::GuideAPIRepository
