// Chooses materials by itself, so that a card's level or plus values reach their highest.
//
// It takes only cards that exist to be spent, the box's before the bank's, and none that a deck or a helper's place
// holds. What it is given must outlive it.
#pragma once

#include <functional>

#include "game/models/growth/power_up.h"

namespace game {

class DeckStore;

class AutoPowerUpService {
 public:
  // What is chosen already stays.
  using Selection = PowerUpMaterials;
  struct Maximized {
    bool Level, HPPlus, ATKPlus;
    bool All() const { return Level && HPPlus && ATKPlus; }
  };

  AutoPowerUpService(const PowerUpCheckModel& check, const DeckStore& deckStore, const LoginUserModel& user,
                     const CardBankModel& cardBank, CardBankCardConverter& converter)
      : check_(check), deckStore_(deckStore), user_(user), cardBank_(cardBank), converter_(converter) {}

  static Maximized CheckResultStatus(const PowerUpCheckModel& check, const MetaCardModel& target,
                                     const Selection& selection);

  Selection SelectHPPlusMaterials(const MetaCardModel& target, Selection selection) const;
  Selection SelectATKPlusMaterials(const MetaCardModel& target, Selection selection) const;
  Selection SelectExpMaterials(const MetaCardModel& target, Selection selection) const;

 private:
  using CardIds = std::vector<std::string_view>;  // the first choice first
  using Test = std::function<bool(const MetaCard& candidate, const Selection& selection)>;

  Selection CheckMaterials(const MetaCardModel& target, Selection selection, const CardIds& priority,
                           const Test& accepts) const;

  const PowerUpCheckModel& check_;
  const DeckStore& deckStore_;
  const LoginUserModel& user_;
  const CardBankModel& cardBank_;
  CardBankCardConverter& converter_;
};

}  // namespace game
