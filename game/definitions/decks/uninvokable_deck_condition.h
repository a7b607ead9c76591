// Which skills of a deck can never fire with it, because the deck itself does not meet their conditions.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "game/definitions/cards/card.h"

namespace game {

namespace UnInvokableFlag {
enum Flag : unsigned {
  None = 0,
  Skill_1st = 1,   // the skill, or a twin's first half
  Combo_1st = 2,   // the same for the combo skill
  Skill_2nd = 4,   // a twin's second half, or the skill of the card that this one turns into
  Combo_2nd = 8,   // the same for the combo skill, or that of a card that the skill summons
  Combo_3rd = 16,  // the combo skill of the card that the card it turns into turns into
};
}  // namespace UnInvokableFlag

// The rules of a battle judge a skill by those of its conditions that ask about the deck alone.
using DeckConditions = std::function<bool(const ISkillDef& skill)>;
// Sets the rules up for a deck, which plays black.
using DeckConditionsOf = std::function<DeckConditions(const std::vector<std::shared_ptr<BattleCard>>& deck)>;

// The flags of each card, in their order. The cards stay as they are.
std::vector<unsigned> ToUninvokableDeckCondition(std::span<const std::shared_ptr<ICard>> cards,
                                                 const DeckConditionsOf& conditionsOf);

}  // namespace game
