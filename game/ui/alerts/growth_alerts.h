// The ready-made alerts of powering up and evolving cards.
#pragma once

#include "game/ui/alerts/alert.h"

namespace game {

// A declaration is enough for the references below. Code that reads members needs the full class,
// as growth_alerts.cpp does for EvoType and Card.
class EvolutionCardModel;
class IDeckStore;
// An enum class declared without a type is based on int, so its size is known and vectors of it
// can be named here. The full definitions of this enum and the next must keep that type.
enum class DisableUselessReason;
enum class PowerUpMaterialStatus;

namespace PowerUpAlertFactory {

Alert& CreatePowerUpReinforeceType(const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePowerUpMaxLevelAlready(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateMaxLevelAfterPowerUp(const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePowerUpARankNormalCards(const CanvasAlert::Callback& callback = nullptr);
// A value below 1 leaves out its line, so the caller can pass both without checking which one
// overflows.
Alert& CreateOverflowPlus(int overflowHpPlus, int overflowAtkPlus, const CanvasAlert::Callback& callback = nullptr);
// maxCount is only shown in the text; the caller has to do the counting.
Alert& CreateCantPowerUpForTooMany(int maxCount, const CanvasAlert::Callback& callback = nullptr);
// usingDeckName is put at the start of the sentence, so it must not be empty for the text to make
// sense.
Alert& CreateCantPowerUpForUsingLeaderCard(const std::string& usingDeckName,
                                           const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantPowerUpForFavoriteCard(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantPowerUpForDeckCreate(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantPowerUpForTarget(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantPowerUpForProtectedMaterial(const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePowerUpToEvolution(const CanvasAlert::Callback& callback = nullptr);
// Several reasons give one alert with all their lines, in the order given. The last reason decides
// the title.
Alert& CreateCantPowerUpUseless(const std::vector<DisableUselessReason>& reasons,
                                const CanvasAlert::Callback& callback = nullptr);
// The overflows are by how much the chosen materials' plus values exceed what the card can take.
Alert& CreatePowerUpStateCheck(const IDeckStore& deckStore, const std::vector<PowerUpMaterialStatus>& statuses,
                               const MetaCardModel& material, int overflowHPPlus, int overflowATKPlus,
                               const CanvasAlert::Callback& callback = nullptr);
// Tells whether the card can be powered up: at once, or after the alert that says why not.
void ShowDisablePowerUpCheckAlertIfRequired(const MetaCardModel& card, const std::function<void(bool)>& callback);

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
// message holds the reasons and typeName the kind of evolution, which is put into the final
// question.
Alert& CreateEvolutionStateCheck(const std::string& message, const std::string& typeName,
                                 const CanvasAlert::Callback& callback = nullptr);
// Warns in addition when the evolution would take the card out of the helpers, which depends on
// the current user's data and not only on the arguments.
Alert& CreateConfirmEvolution(const MetaCardModel& targetCard, const EvolutionCardModel& evolutionCard,
                              const CanvasAlert::Callback& callback = nullptr);
// Calls back with true at once if the card has an evolution at the time now, or with false after
// the alert that says it cannot evolve. A caller must be ready for both, since the callback may
// run before this returns.
void ShowEvolveCardCheckAlertIfRequired(const MetaCardModel& card, double now,
                                        const std::function<void(bool)>& callback);

}  // namespace EvolutionAlertFactory

}  // namespace game
