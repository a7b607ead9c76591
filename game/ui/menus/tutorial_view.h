// How a screen leads a beginner through one step: what can be tapped is lit, and words and a hand point it out. The
// screen says where the target is and decides what the tap does; nothing here knows of flags or servers.
//
//   Task<int> tapping = ShowTutorial(TutorialStep::GachaExecButton, {executeRect, detailRect});
//   if (const int target = co_await tapping; target == 0) Draw();
#pragma once

#include <functional>
#include <vector>

#include "engine/draw/rectangle.h"
#include "engine/run/signal.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace engine {
class DisplayObjectContainer;
}

namespace game {

// Named after the target. Those that tell more than they ask for end with a tap anywhere.
enum class TutorialStep {
  HomeGachaButton,
  HomeGuideButton,
  Gacha,
  GachaDetailButton,
  GachaExecButton,  // targets: its first execute button, its detail button
  GuideReward,
  GuidePanel,
  GuideComplete,
  PowerUpSelectTarget,
  PowerUpTopReinforceButton,
  PowerUpSelectMaterial,
  PowerUpFixMaterialCard,
  PowerUpExecButton,
  PowerUpCharaDetail,
  EvolutionSelectTarget,
  EvolutionSelectItem,
  EvolutionAfterExec,
  EvolutionExecButton,
  EvolutionCharaDetail,
  ReverseCoinBuy,
  ReverseCoinComplete,  // without a target
};

// Ends with the number of the target that the player has tapped; 0 after a tap anywhere, where that is enough. Then the
// first target is what the words tell of, and any others lie in it and can be tapped. All are stage pixels.
// It goes when the task is dropped. It stands on the modal layer, or on that container (the card detail's own view).
Task<int> ShowTutorial(TutorialStep step, std::vector<Rectangle> targets, DisplayObjectContainer* container = nullptr);
Task<int> ShowTutorial(TutorialStep step, const Rectangle& target);

// For screens whose own parts should rest meanwhile.
bool IsTutorialShown();

}  // namespace game
