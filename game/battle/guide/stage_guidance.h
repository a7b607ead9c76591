// What a stage brings along for beginners.
#pragma once

#include "game/battle/guide/recommend_card.h"
#include "game/battle/guide/standard_moves.h"
#include "game/battle/guide/tutorial_panels.h"

namespace game {

struct StageGuidance {
  StandardMovesType Lesson = StandardMovesType::Unknown;  // such battles are not stored
  TutorialPanelScenario Panels;
  RecommendCard Recommends;

  void Initialize(const JsonNode& enemyDeckAnswer) {
    Lesson = ToStandardMovesType(enemyDeckAnswer["totorial_id"].Value());
    Panels.Initialize(enemyDeckAnswer["enemy_deck"]);
    Recommends.Initialize(enemyDeckAnswer["recommend_card"]);
  }

  void Describe(Members& m) { m("Panels", Panels)("Recommends", Recommends); }
};

}  // namespace game
