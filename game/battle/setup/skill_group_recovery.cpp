/*
 * Hands the cards of the player's deck and of the given enemy decks to the Recovery overload that
 * works on cards, with a callback that builds the children of a composite skill, so that skills
 * nested in composites can be reached too.
 */
#include "game/battle/setup/skill_group_recovery.h"

#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/effects/composite_effect.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_group_ids.h"

namespace game::SkillGroupIdRegistry {

void Recovery(GameMaster& battle, std::span<const std::shared_ptr<BattleDeck>> enemyDecks) {
  // Borrowed pointers: the decks own the cards and must outlive this call.
  std::vector<const ICard*> cards;
  const auto gather = [&](const BattleDeck& deck) {
    for (const BattleCardPtr& card : deck.AllCards) cards.push_back(card.get());
  };
  gather(*battle.PlayersDeck);
  for (const auto& deck : enemyDecks) gather(*deck);

  SkillLocationRegistry locations = battle.Model().SkillLocationRegistry;  // making children may number them
  Recovery(cards, [&](const ISkillDef& composite) {
    const SkillDefList children = CreateCompositeSkillChildren(composite, locations);
    return std::vector<std::shared_ptr<const ISkillDef>>(children.begin(), children.end());
  });
}

}  // namespace game::SkillGroupIdRegistry
