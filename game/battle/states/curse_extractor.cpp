/*
 * Keeps its own list of the skills that wait at step S2M and answers from it which cards and which
 * sides they concern. The list changes only in UpdateInvokedCurseSkills, so curses that the
 * machine gains in between are not seen, while the decks are read as they stand at the time of the
 * call. Because a listed curse may die in the meantime, the queries ask the activity registry each
 * time. A curse is tied to its card by its SpecificPicker, and one without such a card is passed
 * over.
 */
#include "game/battle/states/curse_extractor.h"

#include <algorithm>

#include "game/battle/board/turn_state_machine.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/card_list.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/definitions/cards/card.h"

namespace game {

// Both decks are kept as references and must outlive this object.
CurseExtractor::CurseExtractor(const TurnStateMachine& machine, const BattleDeck& self, const BattleDeck& enemy)
    : self_(self), enemy_(enemy), curses_(machine.GetSkills(Step::S2M)) {}

void CurseExtractor::UpdateInvokedCurseSkills(const TurnStateMachine& machine) {
  curses_ = machine.GetSkills(Step::S2M);
}

// The card to which a curse is bound; null when it is bound to none.
static BattleCardPtr TargetOf(const Skill& curse) {
  const SpecificPicker* picker = SkillUtils::GetMethod<SpecificPicker>(curse);
  return picker ? picker->Card() : nullptr;
}

static bool Has(const BattleCardList& cards, const BattleCard& card) {
  // Compares uqids, not pointers, so another object for the same card matches too.
  return IndexOf(cards, card.UqId) >= 0;
}
static void AddOnce(BattleCardList& cards, const BattleCardPtr& card) {
  if (!Has(cards, *card)) cards.push_back(card);
}

CursedPiecesInfo CurseExtractor::GetAllCursedPieces(const SkillActivityRegistry& activity,
                                                    const BattleCardPtr& placedCard) const {
  CursedPiecesInfo cursed;
  for (const SkillPtr& curse : curses_) {
    const BattleCardPtr card = activity.IsDead(*curse) ? nullptr : TargetOf(*curse);
    if (!card) continue;
    // The placed card has a test of its own, for when neither hand nor deck holds it any more. A
    // card under several curses is listed once.
    if (Has(self_.BackStage.AllEntries(), *card) || Has(self_.RestCards, *card))
      AddOnce(cursed.Result_self, card);
    else if (placedCard && *placedCard == *card)
      AddOnce(cursed.Result_self, placedCard);
    if (Has(enemy_.BackStage.AllEntries(), *card)) AddOnce(cursed.Result_enemy, card);
  }
  return cursed;
}

CursedPiecesInfo CurseExtractor::GetAllUncursedPieces(const SkillActivityRegistry& activity) const {
  // Result_self can also hold deck cards here. They have no effect, since the erasing below starts
  // from the hands.
  const CursedPiecesInfo cursed = GetAllCursedPieces(activity, nullptr);
  CursedPiecesInfo uncursed{self_.BackStage.AllEntries(), enemy_.BackStage.AllEntries()};
  std::erase_if(uncursed.Result_self, [&](const BattleCardPtr& card) { return Has(cursed.Result_self, *card); });
  std::erase_if(uncursed.Result_enemy, [&](const BattleCardPtr& card) { return Has(cursed.Result_enemy, *card); });
  return uncursed;
}

bool IsPickingCurse(const Skill& curse) {
  constexpr std::string_view pickers[] = {"BackStagePicker", "ShiftCurseBackStagePicker", "MultipleBackstagePicker",
                                          "CursedPiecePicker", "ToggleBackStagePicker"};
  return std::ranges::any_of(pickers, [&](std::string_view name) { return SkillUtils::GetMethod(curse, name); });
}

CurseSkillsInfo CurseExtractor::GetAllCurseSkills(const SkillActivityRegistry& activity,
                                                  const BattleCardPtr& placedCard) const {
  CurseSkillsInfo result;
  for (const SkillPtr& curse : curses_) {
    const BattleCardPtr card = activity.IsDead(*curse) || IsPickingCurse(*curse) ? nullptr : TargetOf(*curse);
    if (!card || (placedCard && *placedCard == *card)) continue;
    if (!Has(self_.BackStage.AllEntries(), *card) && !Has(enemy_.BackStage.AllEntries(), *card)) continue;
    const TargetTurn* turn = SkillUtils::GetCondition<TargetTurn>(*curse);
    // The side follows from the curse's own region and its TargetTurn, not from the hand that
    // holds the card. Without a TargetTurn it is UNKNOWN, and the curse gets into neither list as
    // long as both decks have a real side.
    const Region side = turn ? turn->GetTargetRegion(curse->Region()) : Region::UNKNOWN;
    if (side == self_.Region) result.Result_self.push_back(curse);
    if (side == enemy_.Region) result.Result_enemy.push_back(curse);
  }
  return result;
}

bool CurseExtractor::IsCursedSkill(const SkillActivityRegistry& activity, const Skill& skill) const {
  // The uqid of a skill is matched with that of a card, so the postfix of a composite child has to
  // go first.
  const std::string uqId =
      skill.IsCompositeChild() ? SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId()) : skill.UqId();
  return std::ranges::any_of(curses_, [&](const SkillPtr& curse) {
    const BattleCardPtr card = activity.IsDead(*curse) ? nullptr : TargetOf(*curse);
    return card && card->UqId == uqId;
  });
}

}  // namespace game
