/*
 * Reads from JSON what the decks of a kind share, and answers questions about cards from it.
 * DeckKindInfoModel holds the rule and, where the node names one, the colosseum;
 * GetCardSpecialInfo weighs one card against both and gathers its marks. Inject overwrites parts
 * of the rule later, and marks asked for afterwards follow the new values. DeckLimitCardService
 * picks the forbidden pairs that apply to such a kind.
 */
#include "game/models/decks/deck_kind_info.h"

#include <algorithm>

#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/mode_rules.h"

namespace game {

DeckKindInfoColosseum::DeckKindInfoColosseum(const JsonNode& node)
    : ColosseumId(node["colosseum_id"].Value()),
      ColosseumName(node["colosseum_name"].Value()),
      IsTagBattle(AppModel::ParseJSONValue(node, "tag_battle", false)),
      IsTavelab(AppModel::ParseJSONValue(node, "tavelab", false)),
      DeckLimitCardType(AppModel::ParseEnum(node, "deck_limit_card_type", game::DeckLimitCardType::UNKNOWN)),
      RentalLendCards(MetaCardModel::ListFromMaster(node["rental_lend_card"])) {
  for (const JsonNode& bonus : node["card_bonus"].Items()) CardBonus.emplace_back(bonus);
}

DeckKindInfoModel::DeckKindInfoModel(game::DeckKind kind, const JsonNode& node)
    : DeckRule(node, kind),
      BoardId(TextIfSent(node["board_id"])),
      Date(TextIfSent(node["date"])),
      UpdateLabel(node["rule_update"].Value()),
      Url(node["rule_url"].Value()) {
  // A cost below 1 stands for no limit, not for a limit of nothing. Trial decks have no limit,
  // whatever cost is sent.
  if (DeckRule.DeckCost < 1 || DeckDefinition::IsTrialDeck(kind)) DeckRule.SetInfinityDeckCost();
  if (node.Has("colosseum_id")) Colosseum.emplace(node);
}

const MetaCards& DeckKindInfoModel::RentalLendCards() const {
  // A static list, since the method returns a reference and has to point at something when there
  // is no colosseum.
  static const MetaCards none;
  return Colosseum ? Colosseum->RentalLendCards : none;
}

CardSpecialInfo DeckKindInfoModel::GetCardSpecialInfo(const MetaCardModel& card, const DeckBattleArea* area) const {
  using enum CardSpecialInfoType;
  CardSpecialInfo info;
  // A change of 0 leaves no mark. A cost cut of 2 gives COST_DOWN and one of -1 COST_UP, while an
  // HP coefficient of 1.5 comes in as 0.5 and gives HP_UP.
  const auto mark = [&](auto change, CardSpecialInfoType above, CardSpecialInfoType below) {
    if (change != 0) info.Types.push_back(change > 0 ? above : below);
  };
  info.DeckKind = DeckKind();
  info.HasSpecialDeckCardLimit = DeckRule.DeckLimitCount.HasRuleAt(card.RarityType());
  info.CostCut = DeckRule.GetCostCut(card);
  mark(info.CostCut, COST_DOWN, COST_UP);
  if (DeckRule.ElementCorrection) {
    const auto coefficients = DeckRule.ElementCorrection->Of(card.Tribe);
    mark(coefficients.HP - 1, HP_UP, HP_DOWN);
    mark(coefficients.Attack - 1, ATK_UP, ATK_DOWN);
  }
  if (Colosseum) {
    const auto bonus = std::ranges::find(Colosseum->CardBonus, card.Id, &DeckCardBonusModel::CardId);
    if (bonus != Colosseum->CardBonus.end()) {
      info.PointBonus = *bonus;
      info.Types.push_back(POINT_UP);
    }
  }
  if (area && area->DeckRule.RequiredCardRule.IsRequiredCard(card.Id)) info.Types.push_back(REQUIRED);
  if (!DeckDefinition::UseSkillAdjust(DeckKind(), DeckRule.IsSkarvelRule)) return info;
  return info.CreateWithSkillAdjust(ModeRules::SkillAdjustsOf(DeckKind()).GetSkillAdjustType(card.Id));
}

void DeckKindInfoModel::Inject(std::optional<ElementCorrectionModel> correction,
                               std::vector<ImmutableDeckCostCutModel> costCuts) {
  // Without a correction a default one is stored, so an earlier correction doesn't linger. The
  // cost cuts are replaced as well, not added to.
  DeckRule.ElementCorrection = correction.value_or(ElementCorrectionModel());
  DeckRule.DeckCostCuts = std::move(costCuts);
}

DeckLimitCardService DeckLimitCardService::Default() {
  return {{SkarvelSetting::MonthlyDeckLimitCardPairs().CardPairs},
          {GloryModeSetting::DeckLimitCardPairs()},
          {RoyalBattleSetting::DeckLimitCardPairs()}};
}

// A colosseum deck borrows the pairs of the kind that its DeckLimitCardType names. The pointer
// leads into this service and is good only while the service lives.
const DeckLimitCardPairRule* DeckLimitCardService::Rule(const DeckKindInfoModel& info) const {
  DeckKind kind = info.DeckKind();
  if (DeckDefinition::IsColosseumDeck(kind) && info.Colosseum)
    kind = DeckDefinition::ToDeckKind(info.Colosseum->DeckLimitCardType);
  switch (kind) {
    case DeckKind::CLASS_MATCH:
      return &Skarvel;
    case DeckKind::GLORY_MODE:
      return &GloryMode;
    case DeckKind::ROYAL_BATTLE:
      return &RoyalBattle;
    default:
      return nullptr;
  }
}

DeckLimitCardPairs DeckLimitCardService::CardPairs(const DeckKindInfoModel& info) const {
  const DeckLimitCardPairRule* rule = Rule(info);
  return rule ? rule->CardPairs : DeckLimitCardPairs();
}

}  // namespace game
