// What the card detail works out about the card that it shows.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/definitions/cards/meta_card.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/skills/skill_adjust.h"

namespace game {

class CardBankModel;
class ReferenceMetaCardUseCase;

// One of a card's two skills, as the deck's rule has it.
struct CardSkillDTO {
  std::shared_ptr<ISkillDef> Skill;  // never null
  SkillAdjustType AdjustType = SkillAdjustType::NONE;
  std::shared_ptr<ISkillDef> LevelMaxSkill;  // differs only for a twin: every other skill knows its highest values

  CardSkillDTO(const MetaCardModel& card, bool isPrimary, const CardSkillAdjust* skillAdjust);

  bool IsTwin() const { return Skill->AsTwin() != nullptr; }
  const std::shared_ptr<ISkillDef>& SkillAt(bool isMaxLevel) const { return isMaxLevel ? LevelMaxSkill : Skill; }
};

struct CardSkillsDTO {
  CardSkillDTO Primary, Secondary;
  unsigned UnInvokableFlag;

  CardSkillsDTO(const MetaCardModel& card, const CardSkillAdjust* skillAdjust, unsigned unInvokableFlag)
      : Primary(card, true, skillAdjust), Secondary(card, false, skillAdjust), UnInvokableFlag(unInvokableFlag) {}
};

// Finds the card that a skill summons or turns its own into.
class GenerativeCardFactory {
 public:
  // The skills of the card with which the detail began, and the cards through which the player has come since.
  GenerativeCardFactory(CardSkillsDTO originalSkills, MetaCards openCards)
      : originalSkills_(std::move(originalSkills)), openCards_(std::move(openCards)) {}

  MetaCard Generate(const ISkillDef& skill, bool isMaxLevel) const;  // null also when it would lead back

 private:
  CardSkillsDTO originalSkills_;
  MetaCards openCards_;
};

// The cards that may not stand beside one in a kind of deck; or, without cards, a kind that follows another's rule.
struct DeckLimitCountTableSection {
  DeckKind Kind;
  std::string Title;
  MetaCards Cards;

  bool IsReferenceDeckKind() const { return Cards.empty(); }
};

struct DeckLimitCountDTO {
  std::vector<DeckLimitCountTableSection> Sections;

  DeckLimitCountDTO(const DeckLimitCardId& cardId, double now,
                    const std::map<DeckKind, DeckLimitCardType>& colosseumDeckLimitCardTypeMap,
                    const ReferenceMetaCardUseCase& cardGenerator);

  bool Exists() const { return !Sections.empty(); }
};

namespace CardDetailPosessionService {

// Those of an evolution line that the player has: copies, each with its CardCount.
struct Owned {
  MetaCards InCardBox, InCardBank;

  bool Empty() const { return InCardBox.empty() && InCardBank.empty(); }
};
Owned GetPosessionEvolutionCards(const MetaCards& evolutionCards, const std::vector<std::string>& posessionCardIds,
                                 const CardBankModel& cardBank);

}  // namespace CardDetailPosessionService
}  // namespace game
