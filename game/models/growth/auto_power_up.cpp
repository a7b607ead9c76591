/*
 * Picks materials for a card by walking a fixed list of card ids, which depends on the card's
 * tribe. The three Select methods differ in the list they use and in an extra test; CheckMaterials
 * does the walk for all of them. It offers each matching card to the validator together with what
 * is chosen so far, and adds it if nothing speaks against it. The selection that comes in is
 * extended and returned, so the result of one method can be passed to the next.
 */
#include "game/models/growth/auto_power_up.h"

#include <algorithm>
#include <map>

#include "game/models/cards/card_bank.h"
#include "game/models/decks/deck_store.h"
#include "game/models/profile/login_user.h"

namespace game {
namespace {

// Ids are tried from front to back, so their order decides what is spent first.
struct AutoPowerUpPriority {
  std::vector<std::string_view> EXPCardIds, HPPlusCardIds, ATKPlusCardIds;
};

// Those of the card's own tribe teach it most, and some feed no other. Null for a tribe that has none.
const AutoPowerUpPriority* PriorityOf(Tribe tribe) {
  // The table is built once, on the first call, and the pointers handed out stay valid because it
  // is static.
  static const std::map<Tribe, AutoPowerUpPriority> priorities{
      {Tribe::GOD,
       {{"g903", "g902", "g901", "g900", "e903", "e902", "e901", "e900", "d903", "d902", "d901", "d900"},
        {"g30410", "g30113", "g20458"},
        {"g30411", "g30116", "g20461"}}},
      {Tribe::DEMON,
       {{"e903", "e902", "e901", "e900", "d903", "d902", "d901", "d900", "g903", "g902", "g901", "g900"},
        {"e30114", "g30113", "g20458"},
        {"e30117", "g30116", "g20461"}}},
      {Tribe::DRAGON,
       {{"d903", "d902", "d901", "d900", "g903", "g902", "g901", "g900", "e903", "e902", "e901", "e900"},
        {"d30115", "g30113", "g20458"},
        {"d30118", "g30116", "g20461"}}},
      {Tribe::GIANT,  // who have no materials of their own
       {{"g903", "g902", "g901", "g900", "e903", "e902", "e901", "e900", "d903", "d902", "d901", "d900"},
        {"g30113", "g20458"},
        {"g30116", "g20461"}}},
  };
  const auto found = priorities.find(tribe);
  return found == priorities.end() ? nullptr : &found->second;
}

// Nothing would be lost, and there is room left. The last one may go beyond the highest value.
bool ValidatePlusMaterials(const MetaCardModel& target, const PowerUpMaterials& selection, const MetaCard& material,
                           bool isForHP) {
  // Both gains are worked out whichever is asked for, since the check below needs the two
  // together.
  const int hp = PowerUpCheckModel::CalculateHPPlus(selection.Cards(), target);
  const int atk = PowerUpCheckModel::CalculateATKPlus(selection.Cards(), target);
  // If the highest value is 99, the card has 90 and the chosen ones give 8, the room is 1 and
  // another material is still considered. At 9 the room is 0 and it is refused.
  const int room = isForHP ? target.MaxHPPlus - target.HPPlus - hp : target.MaxAttackPlus - target.AttackPlus - atk;
  if (room <= 0) return false;
  // The status is a list of objections to this material, so an empty one means yes.
  return PowerUpValidator::GetPowerUpMaterialStatusWhenCheckedPlus(
             target, *material, PowerUpCheckModel::CalculateHPPlus({material}, target),
             PowerUpCheckModel::CalculateATKPlus({material}, target), hp, atk)
      .empty();
}

}  // namespace

AutoPowerUpService::Maximized AutoPowerUpService::CheckResultStatus(const PowerUpCheckModel& check,
                                                                    const MetaCardModel& target,
                                                                    const Selection& selection) {
  // Each value is the card's own plus what the selection adds. Reaching or passing the highest
  // counts, as the last material may overshoot.
  return {check.CalculateAtainLevelAfter(target, selection.Cards()) >= target.MaxLevel,
          target.HPPlus + check.CalculateHPPlus(selection.Cards(), target) >= target.MaxHPPlus,
          target.AttackPlus + check.CalculateATKPlus(selection.Cards(), target) >= target.MaxAttackPlus};
}

AutoPowerUpService::Selection AutoPowerUpService::SelectHPPlusMaterials(const MetaCardModel& target,
                                                                        Selection selection) const {
  const AutoPowerUpPriority* priority = PriorityOf(target.Tribe);
  // A tribe without a list gets back the selection it came with.
  if (!priority) return selection;
  return CheckMaterials(
      target, std::move(selection), priority->HPPlusCardIds,
      [&](const auto& card, const auto& chosen) { return ValidatePlusMaterials(target, chosen, card, true); });
}

AutoPowerUpService::Selection AutoPowerUpService::SelectATKPlusMaterials(const MetaCardModel& target,
                                                                         Selection selection) const {
  const AutoPowerUpPriority* priority = PriorityOf(target.Tribe);
  if (!priority) return selection;
  return CheckMaterials(
      target, std::move(selection), priority->ATKPlusCardIds,
      [&](const auto& card, const auto& chosen) { return ValidatePlusMaterials(target, chosen, card, false); });
}

AutoPowerUpService::Selection AutoPowerUpService::SelectExpMaterials(const MetaCardModel& target,
                                                                     Selection selection) const {
  const AutoPowerUpPriority* priority = PriorityOf(target.Tribe);
  if (!priority) return selection;
  // Experience needs no extra test: the walk ends when the validator reports the highest level or
  // a useless material.
  return CheckMaterials(target, std::move(selection), priority->EXPCardIds, [](auto&&...) { return true; });
}

AutoPowerUpService::Selection AutoPowerUpService::CheckMaterials(const MetaCardModel& target, Selection selection,
                                                                 const CardIds& priority, const Test& accepts) const {
  // TAKEN goes on to the next card, REFUSED passes over this one, and ENOUGH ends the whole walk.
  enum class Answer { TAKEN, REFUSED, ENOUGH };
  const auto offer = [&](const MetaCard& card) {
    // A card chosen earlier counts as taken and not as refused, or the bank's loop would stop at
    // it and miss the copies behind it.
    if (selection.Contains(card->UqId)) return Answer::TAKEN;
    // The validator is made anew for each card because the selection may have grown since the last
    // one.
    const PowerUpMaterialValidator validator(check_, target, selection);
    const CardDisableReason reason = validator.Validate(deckStore_, user_, card);
    if (reason == CardDisableReason::MAX_LEVEL || reason == CardDisableReason::USELESS) return Answer::ENOUGH;
    // Decks and the helper's places are looked up here as well, so a card held there is refused
    // even if the validator says OK.
    const bool isFree = !deckStore_.ContainsCardInDeck(card->UqId) && !(user_.Helper && user_.Helper->IsExist(*card));
    if (reason != CardDisableReason::OK || !isFree || !accepts(card, selection)) return Answer::REFUSED;
    // Add returns a new selection. It replaces the captured one, which the loops and the next
    // offers then see.
    selection = selection.Add(card);
    return Answer::TAKEN;
  };

  for (const std::string_view cardId : priority) {
    if (selection.MaxSelected()) return selection;
    // Cards in the box can differ from each other even with the same id, so a refusal passes over
    // just that card and the next one is still offered.
    for (const MetaCard& card : deckStore_.CardBox().Cards())
      if (card->Id == cardId && offer(card) == Answer::ENOUGH) return selection;
    // The bank's copies are alike: what holds for one does for the others.
    for (int number = 0, count = cardBank_.CountAt(cardId); number < count; ++number) {
      const MetaCard copy = converter_.ToMetaCard(number, std::string(cardId));
      const Answer answer = offer(copy);
      if (answer == Answer::ENOUGH) return selection;
      if (answer == Answer::REFUSED) break;
    }
  }
  return selection;
}

}  // namespace game
