// The two screens of an evolution that follow the choice of the card.
#pragma once

#include "game/screens/growth/evolution_use_case.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

// Into the only card that it can become, or first the choice among several. The use case knows the card.
ScreenPtr MakeEvolution(DisplayObjectContainer& container, std::shared_ptr<EvolutionCardUseCase> useCase,
                        bool hasChoice);

// Where the cards for one requirement are picked.
ScreenPtr MakeEvolutionMaterials(DisplayObjectContainer& container, std::shared_ptr<EvolutionCardUseCase> useCase,
                                 int evolutionCardIndex, std::shared_ptr<EvolutionNeedItemModel> needItem);

}  // namespace game
