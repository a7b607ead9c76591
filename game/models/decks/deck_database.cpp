/*
 * Reads from the server's JSON a published deck, stored as a NORMAL deck, and the card rankings,
 * one list for each class.
 */
#include "game/models/decks/deck_database.h"

#include "game/definitions/app/app_model.h"

namespace game {

DatabaseDeckModel::DatabaseDeckModel(const JsonNode& node)
    : ArchetypeId(node["archetype_id"].Value()),
      UpdateTime(AppModel::ParseJSONValue(node, "update_time", 0.0)),
      DeckType(AppModel::ParseEnum(node, "deck_type", game::DeckType::UNKNOWN)),
      Deck(std::make_shared<CardDeckModel>(CardDeckModel::DeckDatabase(DeckKind::NORMAL, node))) {}

DeckDatabaseRankingModel::DeckDatabaseRankingModel(const JsonNode& node) {
  constexpr std::array KEYS{"s_plus", "a_plus", "b"};
  // The index ties key to class: "s_plus" fills Lists[0] and "b" fills Lists[2].
  for (std::size_t i = 0; i < KEYS.size(); ++i) {
    for (const JsonNode& entry : node[KEYS[i]].Items())
      Lists[i].push_back({MetaCardModel::FromMaster(entry), AppModel::ParseJSONValue(entry, "ranking", 0)});
  }
}

}  // namespace game
