// What is asked of the server about cards that grow. Every task fails with an APIErrorException.
#pragma once

#include "engine/run/task.h"
#include "game/models/growth/evolution.h"
#include "game/models/growth/lent_cards.h"

namespace game {

namespace PowerUpAPIRepository {

Task<PowerUpCheckModel> Check(std::string targetCardId);
Task<PowerUpResultModel> PowerUp(const MetaCardModel& card, const MetaCards& materials,
                                 const PowerUpForecast& forecast);

}  // namespace PowerUpAPIRepository

namespace EvolutionAPIRepository {

Task<CanEvolutionModel> CanEvolution();
Task<std::shared_ptr<EvolutionCheckModel>> EvolutionCheck(const std::string& cardUqId);
Task<EvolutionResultModel> Evolution(bool isGeneralEvolution, const MetaCard& card, const std::string& evolutionCardId,
                                     const MetaCards& materials);

}  // namespace EvolutionAPIRepository

// The lessons' ends. What was lent goes at once, whatever the server says.
namespace GrowthLessons {

TutorialPowerUpModel PowerUp();
Task<PowerUpResultModel> EndPowerUp();
Task<EvolutionResultModel> EndEvolution();

}  // namespace GrowthLessons
}  // namespace game
