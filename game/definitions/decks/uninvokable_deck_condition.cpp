/*
 * Works out, for each card of a deck, a bit mask of the skills whose deck conditions fail. The
 * entry point first builds a private battle copy of each card with its skills set to black, then
 * hands the complete deck to conditionsOf once. The predicate it gets back judges the skills of
 * one card after another, including those of cards that it summons or turns into.
 */
#include "game/definitions/decks/uninvokable_deck_condition.h"

#include <algorithm>

namespace game {
namespace {

// Looks only at the root and at what its primary skill generates, so the primary skill must exist
// unless the id is the root's own. The result belongs to root.
const ICard* FindTargetGenerative(const BattleCard& root, std::string_view id) {
  if (root.Id == id) return &root;
  const auto& cards = root.Skill_Primary->GenerativeCards;
  const auto found = std::ranges::find(cards, id, [](const auto& card) -> std::string_view { return card->Id; });
  return found == cards.end() ? nullptr : found->get();
}

unsigned FlagsOf(const BattleCard& card, const DeckConditions& canInvoke) {
  using namespace UnInvokableFlag;
  unsigned flags = None;
  // A missing skill raises no flag. The region is set on a clone, since the skills of summoned or
  // generated cards reach this point unprepared and must not change.
  const auto check = [&](const ISkillDef* skill, Flag flag) {
    if (!skill) return;
    std::shared_ptr<ISkillDef> black = skill->Clone();
    black->SetRegion(Region::BLACK);
    if (!canInvoke(*black)) flags |= flag;
  };
  // An alternate skill is judged as one skill, a twin by its halves.
  const auto checkHalves = [&](const ISkillDef* skill, Flag first, Flag second) {
    const TwinSkillModel* twin = skill ? skill->AsTwin() : nullptr;
    if (twin && !twin->IsAlterna()) {
      check(twin->TwinChild_Second.get(), second);
      skill = twin->TwinChild_First.get();
    }
    check(skill, first);
    return skill;
  };
  // For a twin this is the first half, so summons and metamorphoses below are followed from that
  // half alone. The combo's result is not needed.
  const ISkillDef* skill = checkHalves(card.Skill_Primary.get(), Skill_1st, Skill_2nd);
  checkHalves(card.Skill_Secondary.get(), Combo_1st, Combo_2nd);
  if (!skill) return flags;

  if (skill->Type == SkillType::SUMMON && skill->Summon) check(skill->Summon->Skill_Secondary.get(), Combo_2nd);
  if (skill->IsMetamorphosis) {
    if (const ICard* next = FindTargetGenerative(card, skill->MetamorphosisId)) {
      check(next->Skill_Primary.get(), Skill_2nd);
      check(next->Skill_Secondary.get(), Combo_2nd);
      const ISkillDef* combo = next->Skill_Secondary.get();
      // The third form is looked up among the first card's generated cards, not among those of the
      // second form.
      const ICard* last =
          combo && combo->IsMetamorphosis ? FindTargetGenerative(card, combo->MetamorphosisId) : nullptr;
      if (last) check(last->Skill_Secondary.get(), Combo_3rd);
    }
  }
  return flags;
}

}  // namespace

std::vector<unsigned> ToUninvokableDeckCondition(std::span<const std::shared_ptr<ICard>> cards,
                                                 const DeckConditionsOf& conditionsOf) {
  std::vector<std::shared_ptr<BattleCard>> deck;
  for (const std::shared_ptr<ICard>& card : cards) {
    const auto battleCard = std::dynamic_pointer_cast<BattleCard>(card);
    std::shared_ptr<BattleCard> own = battleCard ? battleCard->Clone() : ConvertFromICard(*card);
    for (const auto& skill : {own->Skill_Primary, own->Skill_Secondary}) {
      if (skill) skill->SetRegion(Region::BLACK);
    }
    deck.push_back(std::move(own));
  }
  // An empty deck ends here, before conditionsOf is called.
  if (deck.empty()) return {};
  const DeckConditions canInvoke = conditionsOf(deck);
  std::vector<unsigned> flags;
  for (const std::shared_ptr<BattleCard>& card : deck) flags.push_back(FlagsOf(*card, canInvoke));
  return flags;
}

}  // namespace game
