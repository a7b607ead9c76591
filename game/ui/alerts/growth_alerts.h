// The ready-made alerts of powering up and evolving cards.
#pragma once

#include "game/ui/alerts/alert.h"

namespace game {

namespace PowerUpAlertFactory {

Alert& CreatePowerUpReinforeceType(const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePowerUpMaxLevelAlready(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateMaxLevelAfterPowerUp(const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePowerUpARankNormalCards(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateOverflowPlus(int overflowHpPlus, int overflowAtkPlus, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantPowerUpForTooMany(int maxCount, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantPowerUpForUsingLeaderCard(const std::string& usingDeckName,
                                           const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantPowerUpForFavoriteCard(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantPowerUpForDeckCreate(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantPowerUpForTarget(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantPowerUpForProtectedMaterial(const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePowerUpToEvolution(const CanvasAlert::Callback& callback = nullptr);

}  // namespace PowerUpAlertFactory

namespace EvolutionAlertFactory {

Alert& CreateEvolutionToPowerUp(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCannotEvolutionCard(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEvolutionForTooManyItem(int maxCount, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEvolutionForTarget(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEvolutionForMismatchItem(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEvolutionForUsingLeaderCard(const std::string& usingDeckName,
                                             const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEvolutionForFavoriteCard(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEvolutionForCreateDeck(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantEvolutionForProtect(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateEvolutionStateCheck(const std::string& message, const std::string& typeName,
                                 const CanvasAlert::Callback& callback = nullptr);

}  // namespace EvolutionAlertFactory

}  // namespace game
