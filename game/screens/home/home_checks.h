// What the home asks and tells before it can be used. Each task begins and ends under the lock.
#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/draw/rectangle.h"
#include "engine/run/task.h"
#include "game/base/names.h"
#include "game/ui/frame/bridge/battle_transition.h"
#include "game/ui/frame/screen_table.h"

namespace game {

class MutableTopInfoModel;

namespace HomeChecks {

// A flow of another feature; `done` is its last member.
template <class Flow, class... Arguments>
Task<bool> Pass(Arguments&&... arguments) {
  const CompletionSource<bool> done;
  Flows::Start(Flow{std::forward<Arguments>(arguments)..., [done] { done.SetResult(true); }});
  return done.GetTask();
}

// Asks again after every failure. What the record brings once is applied, and taken out of it.
Task<std::shared_ptr<MutableTopInfoModel>> RetrieveTopInfo();

// Whether something has happened to him that the next RetrieveTopInfo tells. It asks without the lock.
Task<bool> HasNews();

Task<bool> CheckLatestBattleStatus();  // false: a battle is being resumed, and the main scene ends

Task<bool> CheckRemindChangeDeviceLink();  // false: he is on his way to the page for it
Task<> CheckCorvaneCh();
Task<> CheckUnlockContent(std::shared_ptr<MutableTopInfoModel> topInfo);
bool ForceMissionDisplayRequired(const MutableTopInfoModel& topInfo, double now);

// --- after the home is built

Task<> PresentEventMovie();  // when it is due, and then the news
// Welcomes a new player and points at the guide, if he has one. True: he has tapped it.
Task<bool> StartFirstPlayTutorial(std::optional<Rectangle> guideButton);
void FocusGachaTabButton();

}  // namespace HomeChecks
}  // namespace game
