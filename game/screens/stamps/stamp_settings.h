// What the stamp screens share while the settings are open, and how they make each other.
#pragma once

#include "engine/run/task.h"
#include "game/models/profile/stamps.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

using StampPtr = std::shared_ptr<StampModel>;

struct StampSettings {
  StampSetModel Stamps;
  int Page = 0;            // shown last
  bool IsInDoubt = false;  // the server has not said whether it has taken a change

  StampPtr At(StampSetIndex index, const StampSetModel::PendingIndexes& pending = {}) const;  // null: none lies there
  // They move when the server has accepted them all.
  Task<> Save(StampSetModel::PendingIndexes changes);
};
using StampSettingsPtr = std::shared_ptr<StampSettings>;

ScreenPtr MakeStampOrder(DisplayObjectContainer& container, StampSettingsPtr settings);
ScreenPtr MakeStampBox(DisplayObjectContainer& container, StampSettingsPtr settings);
ScreenPtr MakeStampChangeAll(DisplayObjectContainer& container, StampSettingsPtr settings, int page);
ScreenPtr MakeStampChangeSolo(DisplayObjectContainer& container, StampSettingsPtr settings, StampSetIndex slot);

void PresentStampDetail(const StampModel& stamp);

}  // namespace game
