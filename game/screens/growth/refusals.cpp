/*
 * Maps the reason why a card cannot be spent to the alert for it, with one table for power-ups and
 * one for evolutions. TellWhyItStays looks a known reason up and opens its alert. RefuseToSpend
 * finds the reason itself, by checking the chosen cards against the decks and their protection,
 * and then passes it to TellWhyItStays.
 */
#include "game/screens/growth/refusals.h"

#include <map>

#include "game/models/cards/card_box.h"
#include "game/models/decks/deck_store.h"
#include "game/ui/alerts/growth_alerts.h"
#include "game/ui/cards/card_parting.h"

namespace game {
namespace {

struct Refusals {
  // Alerts that need nothing but a callback. The two below stand apart because they also take a
  // deck name or a number.
  std::map<CardDisableReason, Alert& (*)(const CanvasAlert::Callback&)> plain;
  Alert& (*leader)(const std::string& deckName, const CanvasAlert::Callback&);
  Alert& (*tooMany)(int most, const CanvasAlert::Callback&);
};

// Each table is built on the first call and kept. MAX_LEVEL is found only in the one for
// power-ups, MISMATCH_ITEM only in the one for evolutions.
const Refusals& RefusalsOf(SpentFor purpose) {
  using enum CardDisableReason;
  static const Refusals powerUp{{{PROTECTED, PowerUpAlertFactory::CreateCantPowerUpForProtectedMaterial},
                                 {MAX_LEVEL, PowerUpAlertFactory::CreateMaxLevelAfterPowerUp},
                                 {POWERUP_TARGET, PowerUpAlertFactory::CreateCantPowerUpForTarget},
                                 {DECK, PowerUpAlertFactory::CreateCantPowerUpForDeckCreate},
                                 {FAVORITE, PowerUpAlertFactory::CreateCantPowerUpForFavoriteCard}},
                                PowerUpAlertFactory::CreateCantPowerUpForUsingLeaderCard,
                                PowerUpAlertFactory::CreateCantPowerUpForTooMany};
  static const Refusals evolution{{{PROTECTED, EvolutionAlertFactory::CreateCantEvolutionForProtect},
                                   {EVOLUTION_TARGET, EvolutionAlertFactory::CreateCantEvolutionForTarget},
                                   {MISMATCH_ITEM, EvolutionAlertFactory::CreateCantEvolutionForMismatchItem},
                                   {DECK, EvolutionAlertFactory::CreateCantEvolutionForCreateDeck},
                                   {FAVORITE, EvolutionAlertFactory::CreateCantEvolutionForFavoriteCard}},
                                  EvolutionAlertFactory::CreateCantEvolutionForUsingLeaderCard,
                                  EvolutionAlertFactory::CreateCantEvolutionForTooManyItem};
  return purpose == SpentFor::POWER_UP ? powerUp : evolution;
}

}  // namespace

void TellWhyItStays(SpentFor purpose, CardDisableReason reason, const MetaCardModel& card, const IDeckStore& deckStore,
                    int most) {
  const Refusals& refusals = RefusalsOf(purpose);
  // The table is asked first; LEADER and MAX_SELECTED are not in it and get their extra argument
  // here. The null callback means that nothing follows when the alert is closed.
  if (const auto plain = refusals.plain.find(reason); plain != refusals.plain.end())
    plain->second(nullptr);
  else if (reason == CardDisableReason::LEADER)
    refusals.leader(deckStore.FirstDeckNameContainingLeader(card).value_or(""), nullptr);
  else if (reason == CardDisableReason::MAX_SELECTED)
    refusals.tooMany(most, nullptr);
}

bool RefuseToSpend(SpentFor purpose, const MetaCards& materials, const IDeckStore& deckStore) {
  MetaCards owned = materials;
  // Cards from the bank are exempt from the checks. They are removed from a copy, so the caller's
  // list stays whole.
  std::erase_if(owned, [](const MetaCard& card) { return card->HasCardBankUqId(); });
  CardParting::Objection objection = CardParting::FirstObjection(owned, deckStore);
  // Protection outranks whatever was found before: with a favourite first and a protected card
  // third, the player hears about the third.
  if (const auto kept = std::ranges::find(owned, true, &MetaCardModel::IsProtect); kept != owned.end())
    objection = {CardDisableReason::PROTECTED, *kept};
  if (!objection.Card) return false;
  TellWhyItStays(purpose, objection.Reason, *objection.Card, deckStore);
  return true;
}

}  // namespace game
