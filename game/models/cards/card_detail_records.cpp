/*
 * Works out facts about one card for display: its two skills under a deck's rule and at their
 * highest level, the card that a skill brings forth, the partners that a deck limit ties to it,
 * and the owned copies of its evolution line. CardSkillDTO comes first in the flow, because
 * GenerativeCardFactory looks for the forms of a metamorphosis in the records built from it. Each
 * result is computed from the arguments and the deck settings, and the given cards stay unchanged.
 */
#include "game/models/cards/card_detail_records.h"

#include <algorithm>

#include "game/definitions/cards/reference_cards.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/cards/card_bank.h"
#include "game/models/decks/mode_rules.h"

namespace game {
namespace {

// A half that the rule has replaced stays replaced at the highest level.
std::shared_ptr<ISkillDef> TwinAtItsHighest(const MetaCardModel& card, const TwinSkillModel& twin,
                                            const CardSkillAdjust* adjust) {
  std::shared_ptr<ISkillDef> skill = MetaCardModel::Generator().CreateAdjustedSkill(
      card, card.UqId, twin.Id, twin.MaxLevel, twin.MaxLevel, twin.IsPrimary);
  auto* highest = dynamic_cast<TwinSkillModel*>(skill.get());
  // Without a rule no half was replaced, so the new twin needs nothing put back.
  if (!adjust || !highest) return skill;
  const auto keep = [&](std::shared_ptr<ISkillDef> TwinSkillModel::*half, std::string_view key) {
    highest->*half = twin.*half;
    // Param is cloned before the id is written, so that the write does not reach others who hold
    // the same parameters. `values` is a handle into that clone. When both halves are kept, the
    // second clone carries the id written for the first.
    highest->Param = highest->Param.Clone();
    JsonNode values = highest->Param["param"];
    values.Set(key, (twin.*half)->Id);
  };
  if (adjust->Child1AdjustType != SkillAdjustType::NONE) keep(&TwinSkillModel::TwinChild_First, "skill_id1");
  if (adjust->Child2AdjustType != SkillAdjustType::NONE) keep(&TwinSkillModel::TwinChild_Second, "skill_id2");
  return skill;
}

std::string DeckNameOf(DeckKind kind) {
  return std::string(DeckDefinition::ShortName(kind)) + "デッキ";
}

// Each kept card is a new copy, since CardCount is written to it and the given cards are shared.
// With the ids c01, c02, c02 and the cards c01, c02, c03, the counts are 1 and 2, and c03 is left
// out.
template <class CountOf>
MetaCards CopiesWithCounts(const MetaCards& cards, CountOf countOf) {
  MetaCards counted;
  for (const MetaCard& card : cards) {
    if (const auto count = static_cast<int>(countOf(card->Id)); count > 0)
      counted.emplace_back(std::make_shared<MetaCardModel>(*card))->CardCount = count;
  }
  return counted;
}

}  // namespace

CardSkillDTO::CardSkillDTO(const MetaCardModel& card, bool isPrimary, const CardSkillAdjust* skillAdjust) {
  const std::shared_ptr<ISkillDef>& own = isPrimary ? card.Skill_Primary : card.Skill_Secondary;
  // An absent skill becomes the shared NullSkillDef, so that IsTwin can follow the pointer without
  // a test.
  Skill = own && !own->IsNull() ? MetaCardModel::ValidSkill(own, skillAdjust) : NullSkillDef::Instance();
  if (skillAdjust) AdjustType = skillAdjust->GetAdjustType(isPrimary);
  // IsTwin reads Skill, which must be set by now. For any other skill both members point to the
  // same object.
  LevelMaxSkill = IsTwin() ? TwinAtItsHighest(card, *Skill->AsTwin(), skillAdjust) : Skill;
}

MetaCard GenerativeCardFactory::Generate(const ISkillDef& skill, bool isMaxLevel) const {
  if (!skill.IsMetamorphosis)
    return std::dynamic_pointer_cast<MetaCardModel>(isMaxLevel ? skill.MaxSummon : skill.Summon);
  const std::string& id = isMaxLevel ? skill.MaxMetamorphosisId : skill.MetamorphosisId;
  // A metamorphosis names its target only by id. The forms come from the card with which the
  // detail began, on the side, primary or secondary, that the skill is on.
  const auto& forms = (skill.IsPrimary ? originalSkills_.Primary : originalSkills_.Secondary).Skill->GenerativeCards;
  const auto target = std::ranges::find(forms, id, &ICard::Id);
  if (target == forms.end() || std::ranges::count(openCards_, id, &ICard::Id) > 0) return nullptr;
  return std::dynamic_pointer_cast<MetaCardModel>(*target);
}

DeckLimitCountDTO::DeckLimitCountDTO(const DeckLimitCardId& cardId, double now,
                                     const std::map<DeckKind, DeckLimitCardType>& colosseumDeckLimitCardTypeMap,
                                     const ReferenceMetaCardUseCase& cardGenerator) {
  const auto addPartners = [&](DeckKind kind, const DeckLimitCardPairs& pairs) {
    std::vector<std::string> ids;
    for (const DeckLimitCardId& partner : pairs.PairCardIds(cardId)) ids.push_back(partner.Value());
    MetaCards cards = cardGenerator.CreateReferenceMetaCards(ids, now);
    // A kind without partners gets no section: one with an empty card list would count as a
    // reference to another kind.
    if (!cards.empty()) Sections.push_back({kind, "【" + DeckNameOf(kind) + "】", std::move(cards)});
  };
  addPartners(DeckKind::CLASS_MATCH, SkarvelSetting::MonthlyDeckLimitCardPairs().CardPairs);
  addPartners(DeckKind::GLORY_MODE, GloryModeSetting::DeckLimitCardPairs());
  addPartners(DeckKind::ROYAL_BATTLE, RoyalBattleSetting::DeckLimitCardPairs());

  // This runs after the partners are added, because a kind that follows another is listed only if
  // that other has a section. If the rule leads to GLORY_MODE and no partner was found there,
  // nothing is added.
  for (const auto& [kind, rule] : colosseumDeckLimitCardTypeMap) {
    const DeckKind followed = DeckDefinition::ToDeckKind(rule);
    if (std::ranges::count(Sections, followed, &DeckLimitCountTableSection::Kind) > 0)
      Sections.push_back({kind, "【" + DeckNameOf(kind) + "】\n「" + DeckNameOf(followed) + "」と同制限", {}});
  }
}

CardDetailPosessionService::Owned CardDetailPosessionService::GetPosessionEvolutionCards(
    const MetaCards& evolutionCards, const std::vector<std::string>& posessionCardIds, const CardBankModel& cardBank) {
  // The box is counted by how often an id occurs in the list, so that list needs one entry for
  // each copy; the bank gives its count directly.
  return {
      CopiesWithCounts(evolutionCards, [&](const std::string& id) { return std::ranges::count(posessionCardIds, id); }),
      CopiesWithCounts(evolutionCards, [&](const std::string& id) { return cardBank.CountAt(id); })};
}

}  // namespace game
