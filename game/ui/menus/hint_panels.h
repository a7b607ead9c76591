// What is explained once: a card with a title, a picture and an OK button, on the modal layer.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/run/routine.h"
#include "engine/run/task.h"
#include "game/services/data/tutorial_flags.h"

namespace game {

namespace HintPanelFactory {

using Callback = std::function<void()>;

// The picture is the one of that name in the bundle "tutorial/NAME". The panel is gone when the callback comes.
void Present(std::string title, std::string picture, Callback completeCallback);

// --- The hint of a flag. Closing it has the server set the flag, if that was still due.

// For the steps of a screen's appearance: when the hint is due, the lock is lifted for it and taken again.
Steps PresentTutorialHintIfRequired(TutorialFlag tutorialFlag);
Steps PresentTutorialHintIfRequired(TutorialFlag tutorialFlag, std::optional<int> progressValue);
// For a button that shows it again.
void PresentTutorialHint(const TutorialFlag& tutorialFlag);
void PresentTutorialHint(const TutorialFlag& tutorialFlag, std::optional<int> progressValue);
Steps PresentTutorialHint(TutorialFlag tutorialFlag, bool forceDisplay, std::optional<int> progressValue);

// --- Panels that set no flag

Steps PresentUnlockContentIfRequired(std::vector<BattleCategory> unlockContents);  // one after another
// The openings of the lessons; they call back at once when theirs is not due.
void PresentDeckIfRequired(Callback completeCallback);
void PresentPowerUpIfRequired(Callback completeCallback);
void PresentEvolutionIfRequired(Callback completeCallback);
void PresentReverseCoinIfRequired(Callback completeCallback);

// The default board of missions is explained once to a player, any other once on a device.
Steps PresentPanelMissionIfRequired(bool isDefault, std::string panelId, std::string title, std::string image);
Steps PresentPanelMission(std::string title, std::string image);

}  // namespace HintPanelFactory
}  // namespace game
