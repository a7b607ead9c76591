// What an evolution takes falls into the old figure, and the new one comes out of a flash. Needs the artwork
// CARD_EVOLVE, CHARACTER and CARD_DETAIL.
#pragma once

#include "game/models/growth/evolution.h"
#include "game/ui/cards/growth/growth_show.h"

namespace game {

class EvolutionAnimationView : public GrowthShow {
 public:
  EvolutionAnimationView(EvolutionType type, EvolutionCardModel::NeedItems needItems,
                         const EvolutionResultModel& result, const GrowthLayers& layers);
  Steps Play() override;
  void Destroy() override;

 private:
  Steps ShowItems();
  void PoseItems(float elapsed);
  void ShowColumnOfLight();
  void RemoveItems();
  void ShowAfterCard();

  EvolutionType type_;
  EvolutionCardModel::NeedItems needItems_;
  MetaCard before_, after_;
  std::vector<std::shared_ptr<FlyingThumbnail>> flying_;
};

}  // namespace game
