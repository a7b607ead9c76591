// Fills and opens the popup that tells what a card does. A detail id is a card's uqid; for a summoned card, its id.
#pragma once

#include <string>

#include "game/battle/fwd.h"

namespace game::CharaDetailPresentation {

void Initialize(const RegistryFacade& registries);  // which outlive it, or Destroy
void Destroy();

void Register(const std::string& detailID, const BattleCard& card);  // and what it summons or turns into
void Show(const std::string& detailID, bool isDesireChild = false);
void Hide();
void Reset();       // the card shown last can be shown again
bool& IsPrevent();  // while set, nothing opens

}  // namespace game::CharaDetailPresentation
