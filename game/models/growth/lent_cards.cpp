/*
 * Builds the cards and check models of the two growth lessons from fixed JSON, and works out their
 * outcomes on the device. Each ResultWith takes the real card if there is one and otherwise makes
 * a grown card under the lent card's id. The power-up lesson takes its experience from the same
 * forecast that real power-ups use, while the evolution lesson takes its new card from the first
 * entry of its check model.
 */
#include "game/models/growth/lent_cards.h"

#include "game/definitions/cards/master_registries.h"

namespace game {
namespace {

// The id is set here and not written in the document, so that it is the very constant with which
// IsLentForPowerUp and IsLentForEvolution compare.
MetaCard Lend(const char* uqId, const char* document) {
  return MetaCardModel::FromMaster(JsonNode::Parse(document).Set("card_uqid", uqId));
}

// The grown card keeps the lent one's UqId, and both its skills are at level 1.
MetaCard Grown(const MetaCardModel& lent, const std::string& cardId, int level) {
  return MetaCardModel::FromMaster(JsonNode::Object(
      {{"card_id", cardId}, {"card_uqid", lent.UqId}, {"level", level}, {"skill1_level", 1}, {"skill2_level", 1}}));
}

}  // namespace

// --- A power-up

TutorialPowerUpModel::TutorialPowerUpModel(const MasterRegistries& masters)
    : DistTargetCard(Lend(TARGET_CARD_UQID, R"({
        "card_id": "g409", "level": 1, "exp": 0, "skill1_level": 1, "skill2_level": 2, "hp_plus": 0, "attack_plus": 0,
        "deck_limit_count": 2, "get_time": 1529486848000, "is_new": true, "is_first_get": true})")),
      DistMaterialCard(Lend(MATERIAL_CARD_UQID, R"({
        "card_id": "g903", "cv_type": "g903", "level": 50, "exp": 260751, "hp_plus": 0, "attack_plus": 0,
        "get_time": 1529486898000, "is_new": true})")),
      Check(std::make_shared<PowerUpCheckModel>(DistTargetCard->Id, JsonNode::Parse(R"({
        "exp_max_level_rate": 1.2, "exp_multiply_rate": 0.05, "exp_element_bonus_rate": 1.5,
        "event_exp_rate": 1.0, "event_gold_rate": 1.0,
        "skill1_level_up_base_rate": [null], "skill1_level_up_add_rate": [0.15, 0.1, 0.05],
        "skill2_level_up_base_rate": [null], "skill2_level_up_add_rate": [0.15, 0.1, 0.05]})"),
                                                masters.Cards, masters.CardLevels)) {}

// A given card decides the level after, even where the forecast differs; the experience comes from
// the forecast in both cases.
PowerUpResultModel TutorialPowerUpModel::ResultWith(const MetaCard& given) const {
  const PowerUpForecast forecast(*Check, *DistTargetCard, {DistMaterialCard});
  // Gold, HP, attack and the skill levels are not filled in and keep the defaults of an empty
  // result, as do the degree NORMAL and the coefficient 1.
  PowerUpResultModel result;
  result.CardAfter = given ? given->Clone() : Grown(*DistTargetCard, DistTargetCard->Id, forecast.Level);
  result.BaseUqId = result.CardAfter->UqId;
  result.Level = {DistTargetCard->Level, result.CardAfter->Level};
  // ActualEXP is already cut to the room that the card has left, so the sum does not pass the
  // maximum.
  result.EXP = {DistTargetCard->EXP, DistTargetCard->EXP + forecast.ActualEXP};
  result.EXPProgress = {DistTargetCard->EXPProgress, result.CardAfter->EXPProgress};
  return result;
}

// --- An evolution

TutorialEvolutionModel::TutorialEvolutionModel(double now)
    : DistTargetCard(Lend(TARGET_CARD_UQID, R"({
        "card_id": "d701", "level": 80, "exp": 113805, "skill1_level": 1, "skill2_level": 1, "hp_plus": 0,
        "attack_plus": 0, "get_time": 1529659256000, "flag": "new"})")),
      Check(std::make_shared<EvolutionCheckModel>(JsonNode::Parse(R"({"base_card_id": "d701", "evolution_card": [{
        "card_id": "d701b", "evolution_type": "normal", "level": "1", "skill1_level": 1, "skill2_level": 1, "attack_plus": "0", "hp_plus": "0",
        "need_item": [
          {"item_type": "evoitem", "evoitem_id": "201", "need_count": "5", "count": "5", "type": "metal", "rarity": "1",
           "evoitem_name": "カッパーインゴット"},
          {"item_type": "evoitem", "evoitem_id": "204", "need_count": "3", "count": "3", "type": "metal", "rarity": "2",
           "evoitem_name": "ゴールドリング"},
          {"item_type": "evoitem", "evoitem_id": "210", "need_count": "5", "count": "5", "type": "metal", "rarity": "2",
           "evoitem_name": "チャンドラヴァルマン鋼"},
          {"item_type": "evoitem", "evoitem_id": "309", "need_count": "3", "count": "3", "type": "card", "rarity": "2",
           "evoitem_name": "魔女の眠り薬"}]}]})"),
                                                  now)) {}

// The result's constructor dereferences the evolved card, so a null must be replaced first. The
// check model lists a single evolution, hence index 0.
EvolutionResultModel TutorialEvolutionModel::ResultWith(const MetaCard& given) const {
  const MetaCard evolved = given ? given : Grown(*DistTargetCard, Check->GetEvolutionCardAt(0).Card->Id, 1);
  return EvolutionResultModel(*DistTargetCard, evolved);
}

}  // namespace game
