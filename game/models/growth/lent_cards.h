// What the lessons in growing cards lend: cards that this device alone knows, and what a server would say about them.
// No request may name these cards. When a lesson is over they go, and the server gives a real one; with that, or with
// null if it has given none, the lessons tell what has come of them.
#pragma once

#include <string_view>

#include "game/models/growth/evolution.h"
#include "game/models/growth/power_up.h"

namespace game {

struct MasterRegistries;

struct TutorialPowerUpModel {
  static constexpr const char* TARGET_CARD_UQID = "TUTORIAL_POWERUP_TARGET";
  static constexpr const char* MATERIAL_CARD_UQID = "TUTORIAL_POWERUP_MATERIAL";

  explicit TutorialPowerUpModel(const MasterRegistries& masters);  // which must outlive it

  MetaCard DistTargetCard, DistMaterialCard;
  std::shared_ptr<const PowerUpCheckModel> Check;

  std::int64_t NeedGold() const { return Check->CalculateNeedGold(*DistTargetCard, 1); }  // which is lent, too
  PowerUpResultModel ResultWith(const MetaCard& given) const;
};

struct TutorialEvolutionModel {
  static constexpr const char* TARGET_CARD_UQID = "TUTORIAL_EVOLUTION_TARGET";

  explicit TutorialEvolutionModel(double now);

  MetaCard DistTargetCard;
  std::shared_ptr<EvolutionCheckModel> Check;

  EvolutionResultModel ResultWith(const MetaCard& given) const;
};

inline bool IsLentForPowerUp(const MetaCardModel& card) {
  return card.UqId == TutorialPowerUpModel::TARGET_CARD_UQID;
}
inline bool IsLentForEvolution(const MetaCardModel& card) {
  return card.UqId == TutorialEvolutionModel::TARGET_CARD_UQID;
}

}  // namespace game
