/*
 * Reads the JSON answers to a power-up and to an evolution into plain results. The figures before
 * and after a power-up come from the answer itself, while the progress within a level and the
 * experience for the next one are looked up in the level tables through the returned card. An
 * evolution's node serves twice: for the new card, and for the lists of cards that can evolve,
 * which are merged into flags by card.
 */
#include "game/models/growth/growth_results.h"

#include "game/definitions/cards/master_registries.h"

namespace game {

// --- A power-up

PowerUpResultModel::PowerUpResultModel(const JsonNode& node, const MasterRegistries& masters)
    : BaseUqId(node["base_card_uqid"].Value()),
      Gold(ImmutableBeforeAfterModel<std::int64_t>::Read(node, "gold")),
      EXP(ImmutableBeforeAfterModel<std::int64_t>::Read(node, "exp")),
      HP(ImmutableBeforeAfterModel<int>::Read(node, "hp")),
      HPPlus(ImmutableBeforeAfterModel<int>::Read(node, "hp_plus")),
      ATK(ImmutableBeforeAfterModel<int>::Read(node, "attack")),
      ATKPlus(ImmutableBeforeAfterModel<int>::Read(node, "attack_plus")),
      SuccessDegree(AppModel::ParseEnum(node, "success_degree", PowerUpDegree::NORMAL)),
      Coefficient(AppModel::ParseJSONValue(node, "success_coefficient", 1.0f)),
      Level(ImmutableBeforeAfterModel<int>::Read(node, "level")),
      PrimarySkillLevel(ImmutableBeforeAfterModel<int>::Read(node, "skill1_level")),
      SecondarySkillLevel(ImmutableBeforeAfterModel<int>::Read(node, "skill2_level")) {
  // Without the card there is no master row and so no level table to look in; the progress and
  // NextLevelEXP keep their defaults.
  if (!node.Has("card_after")) return;
  CardAfter = MetaCardModel::FromMaster(node["card_after"]);
  const CardDTO& row = masters.Cards.GetCardDTO(CardAfter->Id);
  const auto progress = [&](int level, std::int64_t exp) {
    return masters.CardLevels.GetCardLevelData(row.ExpTableType, level, exp).Progress;
  };
  EXPProgress = {progress(Level.Before, EXP.Before), progress(Level.After, EXP.After)};
  if (CardAfter->Level < row.MaxLevel) NextLevelEXP = masters.CardLevels.GetExp(row.ExpTableType, CardAfter->Level + 1);
}

// --- An evolution

CanEvolutionModel::CanEvolutionModel(const JsonNode& node) {
  for (const auto& [key, kind] : {std::pair("can_normal_evolution_card_uqid", EvolutionType::NORMAL),
                                  std::pair("can_combat_evolution_card_uqid", EvolutionType::COMBAT),
                                  std::pair("can_hyper_evolution_card_uqid", EvolutionType::HYPER)}) {
    for (const JsonNode& uqId : node[key].Items()) {
      // A new entry starts at zero, so a card in the normal list alone gets NORMAL, and one that
      // is also in the hyper list ends as NORMAL | HYPER.
      EvolutionType& kinds = kinds_[std::string(uqId.Value())];
      kinds = kinds | kind;
    }
  }
}

// A card in none of the lists is UNKNOWN, and asking for it adds no entry.
EvolutionType CanEvolutionModel::GetEvolutionType(const std::string& uqId) const {
  const auto found = kinds_.find(uqId);
  return found == kinds_.end() ? EvolutionType::UNKNOWN : found->second;
}

// The result is handed a mere reference to the earlier card, so it keeps a clone of its own.
EvolutionResultModel::EvolutionResultModel(const JsonNode& node, const MetaCardModel& beforeCard,
                                           bool isGeneralEvolution)
    : IsGeneralEvolution(isGeneralEvolution),
      BeforeCard(beforeCard.Clone()),
      EvolutionCard(MetaCardModel::FromMaster(node)),
      CanEvoluitoin(node) {}

}  // namespace game
