// The materials spiral into a card, which becomes its figure; then what has risen is told. Needs the artwork
// CARD_POWERUP and CHARACTER.
#pragma once

#include "engine/base/easing.h"
#include "game/models/growth/growth_results.h"
#include "game/ui/cards/growth/growth_show.h"

namespace game {

class PowerUpAnimationView : public GrowthShow {
 public:
  PowerUpAnimationView(MetaCard beforeCard, std::vector<MetaCard> materials, PowerUpResultModel result,
                       const GrowthLayers& layers);
  Steps Play() override;
  void Destroy() override;

 private:
  Steps ShowBeforeCard();
  void PoseMaterials(float elapsed);
  void RemoveMaterials();
  Steps ShowAfterCard();
  Steps ShowDegree();
  Steps ShowLevelUpSkillFailure();
  Steps ShowLevelUp();
  Steps FillBar(MovieClip& progress, float fromPercent, float toPercent, Easing easing);
  Steps ShowLevelUpSkill(ImmutableBeforeAfterModel<int> level, bool isCombo);
  MovieClip& BeginNotice(std::string_view symbol);  // a scene, in place of the last notice
  Steps EndNotice();

  MetaCard beforeCard_;
  std::vector<MetaCard> materials_;
  PowerUpResultModel result_;
  std::shared_ptr<FlyingThumbnail> piece_;
  std::vector<std::shared_ptr<FlyingThumbnail>> flying_;
  std::shared_ptr<CharacterView> figure_;
  std::shared_ptr<MovieClip> magicSquare_, notice_;
};

}  // namespace game
