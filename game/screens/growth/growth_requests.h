// What is asked of the server about cards that grow. Every task fails with an APIErrorException.
#pragma once

#include "engine/run/task.h"
#include "game/models/growth/evolution.h"
#include "game/models/growth/power_up.h"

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
}  // namespace game
