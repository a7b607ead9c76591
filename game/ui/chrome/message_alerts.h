// Alerts for the server's messages that show more than words. A button that is not CLOSE tells the position of its
// link.
#pragma once

#include "game/ui/alerts/alert.h"

namespace game {

struct TagDetailModel;

// These dim the screen at once and are there when the task ends; when their pictures cannot be loaded it raises that.
namespace TagGetAlert {

Task<Handle<Alert>> CreateAsync(std::string title, std::string message, std::vector<TagDetailModel> tags,
                                std::vector<ButtonLinkInfo> links, CanvasAlert::Callback callback);
Task<Handle<Alert>> CreateAsync(ResultMessageModel message, CanvasAlert::Callback callback);  // with its PlayerTags

}  // namespace TagGetAlert

namespace AlertsFactory {
Task<Handle<Alert>> CreateLevelUpTagAlert(const TagDetailModel& tag, CanvasAlert::Callback callback = nullptr);
}

// With the decoration of the championship, and its ticket when a round begins.
namespace SkarvelAlert {
Alert& Create(const ResultMessageModel& message, const std::string& closeLabel, CanvasAlert::Callback callback);
}

}  // namespace game
